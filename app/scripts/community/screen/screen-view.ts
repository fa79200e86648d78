/** The fixed markup of the community's screen. The catalogues fill its body. */
import '../../../styles/community/screen.css';
import { findStartScreen } from '../../menu/child-screens';
import { LOADING_BAR_MARKUP } from '../social-markup';
import { CATEGORIES, CATEGORY_LAYOUTS, type CommunityCategory, sectionId } from './categories';

/** The screen fades out meanwhile. */
const REMOVAL_DELAY_MS = 600;

/**
 * The Record type asks for a path for each category, so a category added without one fails to
 * compile. The paths are drawn for the 24 by 24 view box below.
 */
const ICONS: Record<CommunityCategory | 'search', string> = {
  explore: 'M3 12a9 9 0 1 0 18 0 9 9 0 1 0-18 0h18M12 3c-5 5-5 13 0 18 5-5 5-13 0-18',
  campaigns: 'M3 6.5 9 4l6 2.5L21 4v13.5L15 20l-6-2.5L3 20zM9 4v13.5m6-11V20',
  favorites: 'M12 20.5C6 16.2 3 12.8 3 9a4.8 4.8 0 0 1 9-2.3A4.8 4.8 0 0 1 21 9c0 3.8-3 7.2-9 11.5z',
  recent: 'M3 12a9 9 0 1 0 18 0 9 9 0 1 0-18 0M12 7v5l3.5 2',
  search: 'M3 10a7 7 0 1 0 14 0 7 7 0 1 0-14 0M15 15l6 6',
};

const icon = (name: keyof typeof ICONS): string =>
  `<svg class="online-line-icon" viewBox="0 0 24 24" aria-hidden="true"><path d="${ICONS[name]}"/></svg>`;

/**
 * Index 0 starts out selected and is the one tab that the Tab key reaches. The search moves both
 * marks later and finds a tab by its data-online-category. The label stays empty until the texts
 * are applied, which the controller does after mounting.
 */
const tab = (category: CommunityCategory, index: number): string => `
<button type="button" id="online-${category}-tab" class="online-mode-tab" role="tab" data-online-category="${category}"
  aria-controls="${sectionId(category)}" aria-selected="${index === 0}" tabindex="${index === 0 ? 0 : -1}"
>${icon(category)}<span data-i18n="${CATEGORY_LAYOUTS[category].labelKey}"></span></button>`;

/** Shades the upper edge of each letter, as if it were cut into stone. */
const INSET_FILTER = `
<svg width="0" height="0" aria-hidden="true"><filter id="community-title-inset">
  <feOffset in="SourceAlpha" dx="1" dy="2"/><feGaussianBlur stdDeviation="0.8" result="below"/>
  <feFlood flood-color="#6b3a08" flood-opacity="0.75"/><feComposite in2="below" operator="out"/>
  <feComposite in2="SourceGraphic" operator="atop"/>
</filter></svg>`;

/**
 * The controller and the search look these ids and classes up and mostly skip what they don't
 * find, so a renamed one fails silently. The search box starts hidden until the search offers it,
 * and the loading bar stands in the body until the lists replace it.
 */
const MARKUP = `
<header class="online-head">${INSET_FILTER}
  <h1 class="layered-screen-title" data-i18n="community.modeTitle"></h1>
  <button type="button" id="btn-online-volver" class="inv-back-btn" data-i18n="nav.back"></button>
</header>
<div class="online-toolbar">
  <div class="online-mode-tabs" role="tablist" data-i18n-aria="community.aria">${CATEGORIES.map(tab).join('')}</div>
  <div class="online-search" hidden>${icon('search')}
    <input type="search" id="online-search-input" autocomplete="off" spellcheck="false" data-gamepad-keyboard="confirm"
      data-i18n-ph="community.searchPlaceholder" data-i18n-aria="community.searchWorlds">
    <button type="button" class="online-search-clear" aria-label="×">×</button>
  </div>
</div>
<div id="online-body" class="online-body">${LOADING_BAR_MARKUP}</div>
<div class="rankings-esc-hint" data-i18n-html="nav.esc"></div>`;

/**
 * One section can outlive several mountings, while each mounting has listeners of its own.
 * `removal` is set on release and belongs to the timer that takes the section out.
 */
interface MountedView {
  section: HTMLElement;
  listeners: AbortController;
  removal?: number;
}

export interface CommunityViewOptions {
  document: Document;
  onBack(): void;
  onExitHint(event: Event): void;
}

/**
 * An entry remains during the 600 ms after a release, so that an opening within that time finds
 * the same section again.
 */
const views = new WeakMap<Document, MountedView>();

function build(document: Document): HTMLElement {
  const section = document.createElement('section');
  section.id = 'online-screen';
  section.className = 'online-screen';
  section.dataset.i18nAria = 'community.aria';
  section.innerHTML = MARKUP;
  // Without the editor's screen the reference is null and the section goes last. Without a start
  // screen it is returned unattached.
  findStartScreen(document)?.insertBefore(section, document.getElementById('editor-worlds-screen'));
  return section;
}

/** Ends the listeners and the pending removal of the document's view. */
function quietView(document: Document): MountedView | undefined {
  const view = views.get(document);
  view?.listeners.abort();
  // An undefined id is ignored, so this also serves a view that was never released.
  document.defaultView?.clearTimeout(view?.removal);
  return view;
}

export function mountCommunityView({ document, onBack, onExitHint }: CommunityViewOptions): HTMLElement {
  const previous = quietView(document)?.section;
  // A section that was taken out of the page by other means is built anew.
  const section = previous?.isConnected ? previous : build(document);
  const listeners = new AbortController();
  const { signal } = listeners;
  // A reused section keeps its buttons, so the earlier signal must have been aborted first, or one
  // click would call two handlers.
  section.querySelector('#btn-online-volver')?.addEventListener('click', onBack, { signal });
  section.querySelector('.rankings-esc-hint')?.addEventListener('click', onExitHint, { signal });
  views.set(document, { section, listeners });
  return section;
}

export function releaseCommunityView(document: Document): void {
  const view = quietView(document);
  if (!view) return;
  // Until it is removed, a button that has the focus would take Enter from the menu.
  const focused = document.activeElement as HTMLElement | null;
  if (view.section.contains(focused)) focused?.blur();
  // The id is kept on the stored entry, where the next mounting or release finds it and cancels
  // the timer.
  view.removal = document.defaultView?.setTimeout(() => {
    view.section.remove();
    views.delete(document);
  }, REMOVAL_DELAY_MS);
}
