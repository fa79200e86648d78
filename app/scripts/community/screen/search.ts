/** The chosen category and the search text, laid over whatever cards the catalogues have made. */
import { CATEGORIES, CATEGORY_LAYOUTS, type CommunityCategory, sectionId } from './categories';

/** So many cards are seen without searching. */
const AT_A_GLANCE = 6;
const CARD = '.online-world-card';

export interface CommunitySearchDeps {
  document: Document;
  translate(key: string): string;
  setSelection(index: number, options: { scroll: boolean }): void;
  keepSelection(): void;
  favoriteOrder(): readonly string[];
  /** Nothing for a world that isn't known. */
  createFavoriteCard(worldId: string): HTMLElement | null | undefined;
  viewSignal(): AbortSignal | undefined;
  /** The worlds can be searched in the backend. */
  remoteAvailable(): boolean;
  hasMore(): boolean;
  arrangeCampaigns(): void;
  onCategoryChange(): void;
  onSearchChange(text: string, category: CommunityCategory): void;
}

export interface CommunitySearch {
  /** Once for each opening of the screen; later calls keep category and text. */
  bindOnlineWorldSearch(): void;
  applyOnlineWorldSearch(): void;
  /** Puts the favourites into the player's order, then applies the search. */
  arrangeOnlineWorldCards(): void;
  setCategory(category: string | undefined): void;
}

/** Drops only the accents that stand on letters, fewer than the catalogue's own search does. */
export const _normalizeOnlineSearch = (text: string): string =>
  text
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    .toLocaleLowerCase()
    .replace(/[^\p{L}\p{N}]+/gu, ' ')
    .trim();

export const _onlineSearchTerms = (text: string): string[] =>
  _normalizeOnlineSearch(text).split(' ').filter(Boolean);

const cardsIn = (part: Element | null): HTMLElement[] => [
  ...(part?.querySelectorAll<HTMLElement>(CARD) ?? []),
];
const isLoading = (part: Element | null): boolean => !!part?.closest('[aria-busy="true"]');
const showsCard = (part: Element | null): boolean => cardsIn(part).some((card) => !card.hidden);

export function createCommunitySearch(deps: CommunitySearchDeps): CommunitySearch {
  const { document } = deps;
  let text = '';
  let category: CommunityCategory = 'explore';
  /** The cards of the shown part haven't come yet. */
  let isAwaited = false;
  let bound: { input: HTMLInputElement; signal: AbortSignal | undefined } | null = null;

  const byId = (id: string) => document.getElementById(id);
  const findInput = () => document.querySelector<HTMLInputElement>('#online-search-input');
  const findTabs = () => [...document.querySelectorAll<HTMLButtonElement>('.online-mode-tab')];
  const partOf = (name: CommunityCategory) => byId(CATEGORY_LAYOUTS[name].part);

  function offerSearch(box: HTMLElement | null): void {
    const isOffered =
      (category === 'explore' && deps.remoteAvailable()) || cardsIn(partOf(category)).length > AT_A_GLANCE;
    isAwaited = !isOffered && isLoading(partOf(category));
    if (!isOffered && !isAwaited) text = '';
    box?.toggleAttribute('hidden', !isOffered);
    box?.classList.toggle('has-value', text !== '');
    const input = findInput();
    // Writing the same text again would end a composition in progress.
    if (input && input.value !== text) input.value = text;
  }

  function markTabs(): void {
    for (const tab of findTabs()) {
      const isSelected = tab.dataset.onlineCategory === category;
      tab.setAttribute('aria-selected', String(isSelected));
      tab.tabIndex = isSelected ? 0 : -1;
    }
  }

  function filterSection(name: CommunityCategory, terms: readonly string[]): void {
    const part = partOf(name);
    for (const card of cardsIn(part)) {
      const words = _normalizeOnlineSearch(card.dataset.searchText ?? '');
      card.hidden = !terms.every((term) => words.includes(term));
    }
    for (const group of part?.querySelectorAll<HTMLElement>('.online-content-group') ?? [])
      group.hidden = !showsCard(group);
    // The button for the next page stands in these, and must stay within reach.
    const staysEmpty = name === 'campaigns' || (name === 'explore' && deps.hasMore());
    byId(sectionId(name))?.toggleAttribute('hidden', name !== category || !(staysEmpty || showsCard(part)));
  }

  function showEmptyNotice(isSearching: boolean): void {
    const notice = byId('online-search-empty');
    if (!notice) return;
    const part = partOf(category);
    notice.textContent = deps.translate(
      isSearching ? 'community.searchEmpty' : CATEGORY_LAYOUTS[category].emptyKey,
    );
    notice.classList.toggle('is-visible', !showsCard(part) && !isLoading(part));
  }

  function apply(): void {
    const box = document.querySelector<HTMLElement>('.online-search');
    const hasLists = partOf('explore') !== null;
    for (const tab of findTabs()) tab.disabled = !hasLists;
    if (!hasLists || !byId('online-favorites-grid')) {
      box?.toggleAttribute('hidden', true);
      return;
    }
    const wasAwaited = isAwaited;
    offerSearch(box);
    markTabs();
    const terms = _onlineSearchTerms(text);
    for (const name of CATEGORIES) filterSection(name, terms);
    showEmptyNotice(terms.length > 0);
    deps.keepSelection();
    // A list that was loaded anew knows nothing yet of the text that outlived it.
    if (wasAwaited && !isAwaited && text) deps.onSearchChange(text, category);
  }

  /** Other cards than before are looked at from the first one on. */
  function applyFromTop(): void {
    const body = byId('online-body');
    if (body) body.scrollTop = 0;
    apply();
    deps.setSelection(0, { scroll: false });
  }

  function setText(next: string): void {
    text = next;
    applyFromTop();
    deps.onSearchChange(text, category);
  }

  function setCategory(wanted: string | undefined): void {
    const next = CATEGORIES.find((name) => name === wanted);
    const tab = findTabs().find(({ dataset }) => dataset.onlineCategory === next);
    if (!next || next === category || !tab || tab.hidden || tab.disabled) return;
    category = next;
    applyFromTop();
    deps.onCategoryChange();
    deps.onSearchChange(text, category);
  }

  function bindOnlineWorldSearch(): void {
    const input = findInput();
    const signal = deps.viewSignal();
    if (!input || (bound?.input === input && bound.signal === signal)) return;
    bound = { input, signal };
    category = 'explore';
    text = '';
    input.value = text;

    const onClick = (selector: string, run: (event: Event) => void) =>
      document.querySelector(selector)?.addEventListener('click', run, { signal });
    input.addEventListener('input', () => setText(input.value), { signal });
    onClick('.online-search-clear', (event) => {
      event.preventDefault();
      event.stopPropagation();
      setText('');
      input.focus({ preventScroll: true });
    });
    onClick('.online-mode-tabs', ({ target }) =>
      setCategory((target as Element).closest<HTMLElement>('[data-online-category]')?.dataset.onlineCategory),
    );
    apply();
  }

  function arrangeOnlineWorldCards(): void {
    deps.arrangeCampaigns();
    const grid = byId('online-favorites-grid');
    if (!grid || !partOf('favorites') || !partOf('explore')) return;
    const order = deps.favoriteOrder();
    const cards = new Map(cardsIn(grid).map((card) => [card.dataset.worldId ?? '', card]));
    for (const [id, card] of cards) if (!order.includes(id)) card.remove();
    const wanted = order.flatMap((id) => cards.get(id) ?? deps.createFavoriteCard(id) ?? []);
    // While the player drags one of them, the order that they see is the one that the drop saves.
    const isSorting = grid.classList.contains('world-sort-active');
    // A card that is moved loses the focus, so those in their places stay.
    wanted.forEach((card, index) => {
      const stays = grid.children[index] === card || (isSorting && card.parentElement === grid);
      if (!stays) grid.insertBefore(card, grid.children[index] ?? null);
    });
    apply();
  }

  return { bindOnlineWorldSearch, applyOnlineWorldSearch: apply, arrangeOnlineWorldCards, setCategory };
}
