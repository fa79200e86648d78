/*
 * Puts the worlds screen into the page, takes it out again and passes its events on to the actions
 * it is given. One section is kept for each document: a release hides it at once and removes it
 * after a delay, and a mount within that time takes the same section back with its listeners.
 * Binding is therefore meant for a fresh section only, since a second one would make each control
 * act twice.
 */
import { markSelected, queryAll } from './screen-marks';
import { WORLDS_SCREEN_MARKUP } from './worlds-markup';

const REMOVAL_DELAY_MS = 500;

export interface WorldsView {
  section: HTMLElement;
  /** Built just now: neither bound nor translated yet. */
  fresh: boolean;
}

export interface WorldsViewActions {
  closeWorlds(): unknown;
  openCreate(isCampaign: boolean): unknown;
  openCampaign(): unknown;
  isOpen(): boolean;
  campaignMode(): boolean;
  selectCategory(key: string): unknown;
  setSearch(text: string): unknown;
}

/**
 * Keyed weakly, so an entry does not keep its document alive.
 */
const views = new WeakMap<Document, { section: HTMLElement; releaseTimer?: number }>();

export function mountEditorWorldsView(document: Document): WorldsView {
  const view = views.get(document);
  // Stops a removal that is still waiting, which would otherwise take away the section just shown
  // again.
  document.defaultView?.clearTimeout(view?.releaseTimer);
  // A section that something else has removed from the page is not reused; a new one replaces its
  // entry.
  if (view?.section.isConnected) {
    view.section.hidden = false;
    return { section: view.section, fresh: false };
  }

  const section = document.createElement('section');
  section.id = 'editor-worlds-screen';
  section.className = 'editor-screen';
  section.setAttribute('data-i18n-aria', 'editor.myWorlds');
  section.innerHTML = WORLDS_SCREEN_MARKUP;
  const before = document.querySelector('#start-screen #main-data-refresh');
  if (before) before.after(section);
  else document.getElementById('start-screen')?.append(section);
  views.set(document, { section });
  return { section, fresh: true };
}

/** Removes the screen a moment later, unless it is mounted again before. */
export function releaseEditorWorldsView(document: Document): void {
  const view = views.get(document);
  if (!view) return;
  // The editor's style sheets leave at once.
  view.section.hidden = true;
  document.defaultView?.clearTimeout(view.releaseTimer);
  view.releaseTimer = document.defaultView?.setTimeout(() => {
    // Another view may have been registered meanwhile, and its entry must not be deleted.
    if (views.get(document) !== view) return;
    view.section.remove();
    views.delete(document);
  }, REMOVAL_DELAY_MS);
}

/** A hidden grid is also emptied. */
export function setEditorWorldsSection(document: Document, prefix: string, visible: boolean): void {
  const grid = document.getElementById(`${prefix}-grid`);
  if (!grid) return;
  grid.style.display = visible ? '' : 'none';
  if (!visible) grid.replaceChildren();
}

/** The listeners go with the section. */
export function bindEditorWorldsView(
  { section }: Pick<WorldsView, 'section'>,
  actions: WorldsViewActions,
): void {
  const field = section.querySelector<HTMLInputElement>('#worlds-search-input');
  const back = section.querySelector<HTMLElement>('#btn-worlds-volver');

  // Handlers attached here do nothing while the screen is closed, for the section stays in the
  // page for a while after its release.
  function whileOpen(
    selector: string,
    type: string,
    run: (control: HTMLElement, event: Event) => unknown,
  ): void {
    for (const control of queryAll(section, selector))
      control.addEventListener(type, (event) => {
        if (actions.isOpen()) run(control, event);
      });
  }

  back?.addEventListener('click', () => actions.closeWorlds());
  whileOpen('.rankings-esc-hint', 'click', (_, event) => {
    event.preventDefault();
    event.stopPropagation();
    // Goes through the back button, so both ways of leaving run the same listener.
    back?.click();
  });

  whileOpen('#worlds-search-input, .editor-worlds-tab, #btn-create-world', 'focusin', markSelected);
  const createCampaign = section.querySelector('#btn-create-campaign');
  createCampaign?.addEventListener('focusin', () => markSelected(createCampaign));

  whileOpen('#worlds-search-input', 'input', () => actions.setSearch(field?.value ?? ''));
  // The clear button belongs to the field, so the mark goes to the field.
  whileOpen('.worlds-search-clear', 'focusin', () => field && markSelected(field));
  whileOpen('.worlds-search-clear', 'click', () => {
    if (field) field.value = '';
    // Setting value by script fires no input event, so the search has to be reset by hand.
    actions.setSearch('');
    field?.focus({ preventScroll: true });
  });

  whileOpen('.editor-worlds-tab', 'click', (tab) => {
    if (!tab.matches('[hidden], [disabled]')) actions.selectCategory(tab.dataset.worldsCategory ?? '');
  });
  whileOpen('#btn-create-campaign', 'click', (button) => {
    if (!actions.campaignMode() && !button.hasAttribute('disabled')) actions.openCampaign();
  });
  whileOpen('#btn-create-world', 'click', () => actions.openCreate(actions.campaignMode()));
}
