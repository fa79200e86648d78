/** Drives the community's screen by keys and controller. Looks its elements up at every key: the lists change. */
import { findStartScreen } from '../../menu/child-screens';
import { isControllerKeyEvent } from '../../runtime/gameplay-keys';
import { createNavigationScroll } from '../../runtime/navigation-scroll';
import { isMenuScreenInFront } from '../../runtime/start-screen';
import type { CatalogEntry, CommunityDetailState } from '../catalog-types';
import { cardsInGrid, gridColumnCount, verticalGridCardTarget } from './card-grids';
import { createDetailNavigation } from './detail-navigation';

const CARD = '.online-world-card';
const LOAD_BUTTON = '.online-load-more';
/** The arrows never select these, but Tab reaches them. */
const OWN_BUTTONS = `#btn-online-volver, ${LOAD_BUTTON}`;
/** These lie over the screen, and have the keys to themselves. */
const DIALOGS = '#practice-upgrades-modal.active, #rating-modal.active';
const IN_PLACE = { preventScroll: true };
/** Clear of the body's faded ends. */
const SCROLL_PADDING = 36;
const PRESS_KEYS = [' ', 'Enter'];
const VERTICAL_KEYS = ['ArrowUp', 'ArrowDown'];
const KEYS = [...VERTICAL_KEYS, 'ArrowLeft', 'ArrowRight', ...PRESS_KEYS];

export interface CommunityNavigationDeps {
  document: Document;
  window: Parameters<typeof createNavigationScroll>[0] & Pick<Window, 'getComputedStyle'>;
  getDetailState(): CommunityDetailState | null;
  /** Worlds and campaigns. */
  getWorldEntries(): readonly CatalogEntry[];
  getRatingHtml(worldId: string): string;
  openDetail(grid: HTMLElement | null, card: HTMLElement, entry: CatalogEntry, ratingHtml: string): unknown;
  onActivity(): void;
  playAdvance(): void;
  playConfirm(): void;
}

export interface SelectionOptions {
  /** True unless said otherwise. */
  scroll?: boolean;
  /** The card takes the focus. As `scroll`, unless said otherwise. */
  activate?: boolean;
}

export interface CommunityNavigation {
  readonly inputActive: boolean;
  detailActionIndex: number;
  mount(): void;
  release(): void;
  /** Into the visible cards; there are none while a page is open. */
  setSelection(index: number, options?: SelectionOptions): void;
  /** After the cards have changed: the mark stays on its card, or where that stood. */
  keepSelection(): void;
  syncSelectionFromCard(card: HTMLElement, options?: SelectionOptions): void;
  /** After a page has changed its actions. */
  syncDetailAction(): void;
}

const nameOf = ({ parentElement, dataset }: HTMLElement): string =>
  `${parentElement?.id} ${dataset.campaignId ?? dataset.worldId}`;

const stepOf = (key: string): number => (key === 'ArrowUp' || key === 'ArrowLeft' ? -1 : 1);

export function createCommunityNavigation(deps: CommunityNavigationDeps): CommunityNavigation {
  const { document, window, getDetailState } = deps;
  const scroll = createNavigationScroll(window);
  const isDisplayed = (element: Element) => window.getComputedStyle(element).display !== 'none';
  const detail = createDetailNavigation({ ...deps, scroll, isDisplayed });
  let listeners: AbortController | null = null;
  let selectedIndex = 0;
  /** What the player has selected, and where. It may be gone, or not have come back yet. */
  let chosen: { name: string; index: number; grid?: Element | null } = { name: '', index: 0 };
  /** False while the focus is on the tabs or the search. */
  let isListActive = false;
  /** On a card, by Tab. A click leaves the focus on its button, too, but then the keys are for the card. */
  let reachedButton: HTMLElement | null = null;

  const body = () => document.getElementById('online-body');
  const isOpen = () => findStartScreen(document)?.classList.contains('online-open') ?? false;
  const isShown = (element: Element) => !element.closest('[hidden]') && isDisplayed(element);
  const allCards = () => [...(body()?.querySelectorAll<HTMLElement>(CARD) ?? [])];
  const visibleCards = () => (isOpen() && !getDetailState() ? allCards().filter(isShown) : []);
  const selectedTab = () => document.querySelector<HTMLElement>('.online-mode-tab[aria-selected="true"]');

  function usableSearch(): HTMLElement | null {
    const input = document.querySelector<HTMLInputElement>('#online-search-input');
    const box = input?.closest('.online-search');
    return input && box && !input.disabled && isShown(input) && isDisplayed(box) ? input : null;
  }

  function renderSelection(): void {
    const selected = isListActive ? visibleCards()[selectedIndex] : null;
    for (const card of allCards()) {
      card.classList.toggle('kb-selected', card === selected);
      card.tabIndex = card === selected ? 0 : -1;
    }
  }

  const scrollTo = (card?: HTMLElement) =>
    scroll.to(card, body(), { padding: SCROLL_PADDING, isCurrent: () => !getDetailState() });

  function setSelection(
    index: number,
    { scroll: scrolls = true, activate = scrolls }: SelectionOptions = {},
  ): void {
    if (activate) isListActive = true;
    const cards = visibleCards();
    selectedIndex = Math.max(0, Math.min(index || 0, cards.length - 1));
    const card = cards[selectedIndex];
    chosen = { name: card ? nameOf(card) : '', index: selectedIndex, grid: card?.parentElement };
    renderSelection();
    if (!card) return;
    if (activate) card.focus(IN_PLACE);
    if (scrolls) scrollTo(card);
    else scroll.stop();
  }

  function keepSelection(): void {
    // Whatever had the focus may have gone with the old lists.
    if (document.activeElement === document.body) isListActive = true;
    const cards = visibleCards();
    // Whoever is still to enter the lists begins at the first card, whichever that is by then.
    const isUntouched = !isListActive && chosen.index === 0;
    const index = isUntouched ? 0 : cards.map(nameOf).indexOf(chosen.name);
    selectedIndex = index < 0 ? Math.max(0, Math.min(chosen.index, cards.length - 1)) : index;
    renderSelection();
    // Lists that are built anew stand at their top.
    if (!isListActive || chosen.grid?.isConnected !== false) return;
    scrollTo(cards[selectedIndex]);
    const grid = cards[index]?.parentElement;
    // It may come with the next page, and others may still come in above it.
    if (grid && !grid.closest('[aria-busy="true"]')) chosen.grid = grid;
  }

  /** The player moves the lists by hand. */
  function letGo(): void {
    scroll.stop();
    if (!getDetailState()) chosen.grid = null;
  }

  function syncSelectionFromCard(card: HTMLElement, options?: SelectionOptions): void {
    const index = visibleCards().indexOf(card);
    if (index < 0) return;
    isListActive = true;
    setSelection(index, options);
  }

  function leaveList(): void {
    scroll.stop();
    isListActive = false;
    renderSelection();
  }

  function moveSelection(key: string): void {
    const cards = visibleCards();
    const from = selectedIndex;
    const current = cards[from] ?? cards[0];
    if (!current) return;
    const target = VERTICAL_KEYS.includes(key)
      ? verticalGridCardTarget(cards, current, stepOf(key))
      : cards[from + stepOf(key)];
    setSelection(cards.indexOf(target ?? current));
    if (selectedIndex !== from) deps.playAdvance();
    // The selection never rests on the button below the cards.
    else if (key === 'ArrowDown') loadButton()?.click();
  }

  function openSelectedWorld(): void {
    const cards = visibleCards();
    const card = cards[selectedIndex] ?? cards[0];
    if (!card?.classList.contains('assets-ready')) return;
    const { campaignId, worldId = '' } = card.dataset;
    const entry = deps
      .getWorldEntries()
      .find((own) =>
        'campaignId' in own ? own.campaignId === campaignId : !campaignId && own.worldId === worldId,
      );
    if (!entry) return;
    deps.playConfirm();
    deps.openDetail(card.parentElement, card, entry, deps.getRatingHtml(worldId));
  }

  /** Of the list in view: for its next page, or for one that failed. */
  const loadButton = () => [...(body()?.querySelectorAll<HTMLElement>(LOAD_BUTTON) ?? [])].find(isShown);

  function enterList(index: number): void {
    setSelection(index);
    if (!visibleCards().length) loadButton()?.focus(IN_PLACE);
  }

  function onSearchKey(key: string): void {
    if (key === 'ArrowUp') selectedTab()?.focus(IN_PLACE);
    else enterList(selectedIndex);
  }

  function onTabKey(key: string, tabs: HTMLElement[], tab: HTMLElement): void {
    const search = usableSearch();
    if (PRESS_KEYS.includes(key)) tab.click();
    else if (key === 'ArrowDown' && search) search.focus(IN_PLACE);
    else if (key === 'ArrowDown') enterList(0);
    else if (key !== 'ArrowUp') {
      const next = tabs.at((tabs.indexOf(tab) + stepOf(key)) % tabs.length);
      next?.click();
      next?.focus(IN_PLACE);
    }
  }

  function onGridKey(key: string): void {
    const cards = visibleCards();
    const firstGrid = cards[0]?.parentElement;
    const tab = selectedTab();
    const isAtTop = !firstGrid || selectedIndex < gridColumnCount(firstGrid, cardsInGrid(cards, firstGrid));
    if (key === 'ArrowUp' && tab && isAtTop) {
      scroll.stop();
      (usableSearch() ?? tab).focus(IN_PLACE);
    } else if (!PRESS_KEYS.includes(key)) moveSelection(key);
    else if (cards.length) openSelectedWorld();
    else loadButton()?.click();
  }

  function handleKeydown(event: KeyboardEvent): void {
    if (!isMenuScreenInFront(document, 'online-open')) return;
    const { key } = event;
    const target = (isControllerKeyEvent(event) ? document.activeElement : event.target) as Node | null;
    const isInSearch = document.querySelector('.online-search')?.contains(target);
    if ((isInSearch && !VERTICAL_KEYS.includes(key)) || event.altKey || event.ctrlKey || event.metaKey)
      return;
    const page = getDetailState();
    if (page?.handlePracticeKey?.(event)) return;
    if (document.querySelector(DIALOGS) || !KEYS.includes(key)) return;
    event.preventDefault();
    event.stopImmediatePropagation();
    deps.onActivity();

    const tabs = [...document.querySelectorAll<HTMLElement>('.online-mode-tab:not([hidden], [disabled])')];
    const tab = tabs.find((own) => own.contains(target));
    const buttons = [...document.querySelectorAll<HTMLElement>(OWN_BUTTONS), reachedButton];
    const button = buttons.find((own) => own === target);
    if (button && PRESS_KEYS.includes(key)) button.click();
    else if (page && PRESS_KEYS.includes(key)) detail.press();
    else if (page) detail.move(key);
    else if (isInSearch) onSearchKey(key);
    else if (tab) onTabKey(key, tabs, tab);
    else onGridKey(key);
  }

  function trackFocus(event: Event): void {
    const target = event.target as HTMLElement;
    reachedButton = target.matches(`${CARD} button:focus-visible`) ? target : null;
    if (getDetailState()) {
      if (target.closest('.online-detail-actions, .online-level-row, #btn-online-volver')) detail.sync();
    } else if (isOpen()) {
      const card = target.closest<HTMLElement>(`#online-body ${CARD}`);
      if (card) syncSelectionFromCard(card, { scroll: false });
      else leaveList();
    }
  }

  return {
    get inputActive() {
      return listeners !== null;
    },
    get detailActionIndex() {
      return detail.index;
    },
    set detailActionIndex(index) {
      detail.index = index;
    },
    setSelection,
    keepSelection,
    syncSelectionFromCard,
    syncDetailAction: detail.sync,
    mount() {
      scroll.stop();
      isListActive = !document.activeElement?.closest('.online-mode-tabs, .online-search');
      listeners?.abort();
      listeners = new AbortController();
      const { signal } = listeners;
      document.addEventListener('keydown', handleKeydown, { signal, capture: true });
      for (const type of ['wheel', 'pointerdown'])
        document.addEventListener(type, letGo, { signal, capture: true, passive: true });
      document.addEventListener('focusin', trackFocus, { signal });
    },
    release() {
      leaveList();
      listeners?.abort();
      listeners = null;
      selectedIndex = 0;
      chosen = { name: '', index: 0 };
      detail.index = 0;
    },
  };
}
