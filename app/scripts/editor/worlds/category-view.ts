import { WORLD_CATEGORIES, type WorldCategory } from './worlds-list';

export interface CategoryState {
  category: WorldCategory;
  campaignMode: boolean;
  loaded: boolean;
}

/** Brings tabs, panels and grids in line with the selected category. */
export function showCategory(screen: HTMLElement, { category, campaignMode, loaded }: CategoryState): void {
  screen.dataset.editorMode = campaignMode ? 'campaign' : 'levels';
  screen.querySelector('.editor-worlds-tabs')?.toggleAttribute('hidden', campaignMode);
  // The official campaign has its eight worlds, and no others.
  screen.querySelector('#btn-create-world')?.toggleAttribute('hidden', campaignMode);
  // A campaign is made of the worlds of the list.
  screen.querySelector('#btn-create-campaign')?.toggleAttribute('disabled', !loaded);

  for (const key of WORLD_CATEGORIES) {
    const selected = key === category;
    const tab = screen.querySelector<HTMLButtonElement>(`#worlds-${key}-tab`);
    if (tab) {
      tab.hidden = campaignMode || key === 'campaign';
      tab.disabled = !loaded;
      tab.tabIndex = selected ? 0 : -1;
      tab.setAttribute('aria-selected', String(selected));
    }
    screen.querySelector(`#worlds-${key}-section`)?.toggleAttribute('hidden', !selected);
    const grid = screen.querySelector<HTMLElement>(`#worlds-${key}-grid`);
    if (grid) grid.style.display = selected ? '' : 'none';
  }

  const campaignPanel = screen.querySelector('#worlds-campaign-section');
  campaignPanel?.setAttribute('role', campaignMode ? 'region' : 'tabpanel');
  campaignPanel?.setAttribute(
    'aria-labelledby',
    campaignMode ? 'editor-worlds-banner' : 'worlds-campaign-tab',
  );
}
