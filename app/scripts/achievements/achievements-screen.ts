/*
 * Runs the achievements screen over the start screen and ties keys, focus and pointer to one
 * selected card. `open` creates the single `OpenScreen`, `load` fetches the catalogue, and
 * `render` refills the list when the data, the language or the filter changes. Focus carries much
 * of the control: key handlers move it, and `followFocus` turns a focused tab into the filter and
 * a focused card into the selection. `dispose` sets `screen` to null, which tells late callbacks
 * that their screen is gone.
 */
import { followLanguage } from '../i18n/follow-language';
import { translateMountedDom } from '../i18n/translate-mounted-dom';
import { hasModifier, isConfirmKey } from '../runtime/dialog-keys';
import { isControllerKeyEvent } from '../runtime/gameplay-keys';
import { createNavigationScroll } from '../runtime/navigation-scroll';
import type { RuntimeWindow } from '../runtime/runtime-environment-types';
import { isMenuScreenInFront } from '../runtime/start-screen';
import { type AchievementEntry, loadAchievementCatalogue } from './achievement-catalogue';
import { type AchievementFilter, cardInNextRow, FILTERS } from './achievement-list';
import type { AchievementService } from './achievement-service';
import { type AchievementsView, createAchievementsView } from './achievements-view';

export interface AchievementsScreenDeps {
  document: Document;
  window: RuntimeWindow;
  achievements: AchievementService;
  language?(): string;
  translate(key: string): string;
  stopAttractor(): void;
  resetAttractor(): void;
  playConfirm(): void;
  /** The filter has changed. */
  playAdvance(): void;
  /** Gives the focus back to the main menu. */
  returnFocus(): void;
}

export interface AchievementsScreen {
  open(): void;
  close(): void;
  /** The menu itself ends. */
  dispose(): void;
}

/**
 * State of one opening. Its identity matters too: async work keeps the object it began with and
 * compares it with `screen`, so a load begun before closing can't draw into a screen opened later.
 */
interface OpenScreen {
  view: AchievementsView;
  filter: AchievementFilter;
  selected: number;
  /** How many cards each group shows. */
  groupSizes: readonly number[];
  listeners: AbortController;
}

const OPEN_MARK = 'achievements-open';
const SCROLL_MARGIN = 24;
const PAGE = 8;

/**
 * The infinite steps rely on `clamp`. With 5 cards and index 3 selected, End gives Infinity and
 * then 4, and PageDown gives 11 and then 4.
 */
const STEPS: Readonly<Record<string, number>> = {
  ArrowLeft: -1,
  ArrowRight: 1,
  PageUp: -PAGE,
  PageDown: PAGE,
  Home: Number.NEGATIVE_INFINITY,
  End: Number.POSITIVE_INFINITY,
};

/**
 * The lower bound is applied last, so an empty list gives 0 and not -1. An index from here may
 * therefore still have no card.
 */
const clamp = (index: number, length: number): number => Math.max(0, Math.min(index, length - 1));

/** Lists everything that can be achieved, over the main menu. */
export function createAchievementsScreen(deps: AchievementsScreenDeps): AchievementsScreen {
  const { document, window, achievements } = deps;
  const language = deps.language ?? (() => 'en');
  const scroll = createNavigationScroll(window);
  // Shared by all openings, so a later `open` can fill the list at once. It stays null after a
  // failed load, and the next opening tries again.
  let catalogue: readonly AchievementEntry[] | null = null;
  let screen: OpenScreen | null = null;

  // Selects the nearest existing card and makes it the only one the Tab key can reach. Focusing it
  // fires `followFocus`, which calls back here with `focus: false`, so the two don't loop.
  function select(index: number, { focus = true, scrolls = true } = {}): void {
    if (!screen) return;
    const opened = screen;
    const cards = opened.view.cards();
    opened.selected = clamp(index, cards.length);
    for (const [at, card] of cards.entries()) {
      const isSelected = at === opened.selected;
      card.classList.toggle('is-selected', isSelected);
      card.tabIndex = isSelected ? 0 : -1;
    }
    const card = cards[opened.selected];
    if (!card) return;
    if (focus) card.focus({ preventScroll: true });
    if (!scrolls) return;
    // Rows hold two cards. For a card in the first row of its group the heading, which stands
    // right before the card list, is passed along to the scroll.
    const isFirstRow = [...(card.parentElement?.children ?? [])].indexOf(card) < 2;
    scroll.to(card, opened.view.list, {
      padding: SCROLL_MARGIN,
      heading: isFirstRow ? card.parentElement?.previousElementSibling : null,
      isCurrent: () => screen === opened,
    });
  }

  // Redraws the open screen. Without a catalogue it only marks the tab, and the loading or error
  // message stays. The selection is kept by id, because a card's index may change; if the id is
  // gone, the old index is clamped to the new list.
  function render({ keepSelection = true } = {}): void {
    if (!screen) return;
    scroll.stop();
    const { view, filter } = screen;
    view.markFilter(filter);
    if (!catalogue) return;
    // Focus, id and scroll position are read before `fill`, which throws away every old card, the
    // focused one included.
    const hadFocus = view.list.contains(document.activeElement);
    const selectedId = keepSelection ? view.cards()[screen.selected]?.dataset.id : null;
    const { scrollTop } = view.list;
    screen.groupSizes = view.fill(catalogue, achievements.snapshot(), filter);
    const kept = view.cards().findIndex((card) => card.dataset.id === selectedId);
    const index = kept >= 0 ? kept : screen.selected;
    select(keepSelection ? index : 0, { focus: hadFocus, scrolls: false });
    view.list.scrollTop = keepSelection ? scrollTop : 0;
  }

  function setFilter(filter: AchievementFilter): void {
    // Focusing a tab and then clicking it both arrive here. The second call stops at this check,
    // so the list is drawn and the sound played once.
    if (!screen || screen.filter === filter) return;
    screen.filter = filter;
    render({ keepSelection: false });
    deps.playAdvance();
  }

  const filterOf = (tab: HTMLElement): AchievementFilter =>
    FILTERS.find((filter) => filter === tab.dataset.filter) ?? 'all';

  /** The tab beside the current one, or the current one at the end of the row. */
  function neighbourTab({ view, filter }: OpenScreen, step: number): HTMLButtonElement {
    // Works only while the tabs stand in the order of `FILTERS`. A step of 0 gives the current
    // tab.
    return view.tabs[clamp(FILTERS.indexOf(filter) + step, FILTERS.length)]!;
  }

  // Answers whether the key was used. The arrows only move the focus; the filter follows through
  // `followFocus`. ArrowUp counts as used although nothing lies above the tabs.
  function pressTabKey(opened: OpenScreen, event: KeyboardEvent, tab: HTMLElement): boolean {
    switch (event.key) {
      case 'ArrowLeft':
      case 'ArrowRight':
        neighbourTab(opened, event.key === 'ArrowLeft' ? -1 : 1).focus({ preventScroll: true });
        return true;
      case 'ArrowUp':
        return true;
      case 'Tab':
      case 'ArrowDown':
      case 'PageUp':
      case 'PageDown':
        select(0);
        return true;
      default:
        // The browser presses the button only for a real key.
        if (!isConfirmKey(event) || !isControllerKeyEvent(event)) return false;
        tab.click();
        return true;
    }
  }

  // From the first two cards ArrowUp leads to the current tab. Otherwise up and down need the
  // group sizes, since a group with an odd number of cards leaves its last row half filled, while
  // the other steps simply count through all cards.
  function pressCardKey(opened: OpenScreen, { key }: KeyboardEvent): boolean {
    const { selected, groupSizes, view } = opened;
    if (key === 'ArrowUp' && selected < 2) {
      neighbourTab(opened, 0).focus({ preventScroll: true });
    } else if (key === 'ArrowUp' || key === 'ArrowDown') {
      select(cardInNextRow(groupSizes, selected, key === 'ArrowUp' ? -1 : 1));
    } else if (Object.hasOwn(STEPS, key)) {
      select(clamp(selected + STEPS[key]!, view.cards().length));
    } else return false;
    return true;
  }

  function pressKey(event: KeyboardEvent): void {
    if (!screen || !isMenuScreenInFront(document, OPEN_MARK)) return;
    if (event.defaultPrevented || hasModifier(event)) return;
    const tab = screen.view.tabs.find((button) => button === document.activeElement);
    const letter = event.key.toLowerCase();
    let isHandled = true;
    if (letter === 'q' || letter === 'e') {
      // At either end of the row `next` is the current tab, and `setFilter` does nothing. The
      // focus moves to the tab only if a tab had it; a focused card hands it to the first card of
      // the new list.
      const next = neighbourTab(screen, letter === 'q' ? -1 : 1);
      setFilter(filterOf(next));
      if (tab) next.focus({ preventScroll: true });
    } else {
      isHandled = tab !== undefined && pressTabKey(screen, event, tab);
      // Home and End act on the cards wherever the focus is.
      if (!isHandled && (!tab || event.key === 'Home' || event.key === 'End')) {
        isHandled = pressCardKey(screen, event);
      }
    }
    if (!isHandled) return;
    event.preventDefault();
    event.stopPropagation();
  }

  function followFocus({ target }: FocusEvent): void {
    if (!screen) return;
    const { view } = screen;
    const tab = view.tabs.find((button) => button === target);
    view.section.classList.toggle('is-tab-navigation', tab !== undefined);
    if (tab) setFilter(filterOf(tab));
    // The cards are read only now, because `setFilter` may just have replaced them.
    const card = view.cards().indexOf(target as HTMLElement);
    if (card >= 0) select(card, { focus: false, scrolls: false });
  }

  // Every listener hangs on the one signal of this opening, so a single abort in `dispose` removes
  // them all. A new listener must take the signal too, or it outlives the screen.
  function bind({ view, listeners }: OpenScreen): void {
    const { signal } = listeners;
    const { section, list } = view;
    view.back.addEventListener('click', close, { signal });
    view.hint.addEventListener('click', close, { signal });
    for (const tab of view.tabs) tab.addEventListener('click', () => setFilter(filterOf(tab)), { signal });
    section.addEventListener('focusin', followFocus, { signal });
    list.addEventListener(
      'pointerdown',
      (event) => {
        const card = (event.target as Element).closest<HTMLElement>('.achievement-card');
        if (!card) return;
        // Stops a running scroll first, so the list doesn't move on under the pointer. The pressed
        // card is already in view and needs no scroll of its own.
        scroll.stop();
        select(view.cards().indexOf(card), { scrolls: false });
      },
      { signal },
    );
    list.addEventListener('wheel', scroll.stop, { signal, passive: true });
    document.addEventListener('keydown', pressKey, { signal });
    window.addEventListener(
      'focus',
      () => {
        render();
        void achievements.syncSteam();
      },
      { signal },
    );
    // The subscription starts right here; only the function it returns waits for the abort and
    // then ends it.
    signal.addEventListener(
      'abort',
      achievements.subscribe(() => render()),
    );
    followLanguage(deps, render, signal);
  }

  // Both outcomes check that the same screen is still open. A load cut short by closing therefore
  // ends without a message.
  async function load(opened: OpenScreen): Promise<void> {
    try {
      catalogue ??= await loadAchievementCatalogue(window, opened.listeners.signal);
      if (screen === opened) render();
    } catch {
      if (screen === opened) opened.view.showMessage('achievements.loadError');
    }
  }

  function setMenuInert(isInert: boolean): void {
    document.getElementById('start-center')?.toggleAttribute('inert', isInert);
  }

  function dispose(): void {
    if (!screen) return;
    const { view, listeners } = screen;
    // Cleared before the rest, so that anything set off by the abort or by removing the focused
    // section finds no open screen and returns.
    screen = null;
    scroll.stop();
    listeners.abort();
    document.getElementById('start-screen')?.classList.remove(OPEN_MARK);
    view.section.remove();
    setMenuInert(false);
  }

  // Closing by the player: sound, teardown, then focus. `dispose` must come before `returnFocus`,
  // because an inert menu can't take the focus.
  function close(): void {
    if (!screen) return;
    deps.playConfirm();
    dispose();
    deps.resetAttractor();
    deps.returnFocus();
  }

  return Object.freeze({
    close,
    dispose,
    open() {
      const startScreen = document.getElementById('start-screen');
      if (screen || !startScreen) return;
      deps.stopAttractor();
      const view = createAchievementsView({ document, translate: deps.translate, language });
      translateMountedDom(view.section, deps.translate);
      view.showMessage('achievements.loading');
      screen = { view, filter: 'all', selected: 0, groupSizes: [], listeners: new AbortController() };
      // With a catalogue from an earlier opening this already fills the list and replaces the
      // loading message. Otherwise it marks the first filter, and `load` draws the cards later.
      render();
      bind(screen);
      startScreen.append(view.section);
      // Laid out once before the mark, so that its way in is seen.
      void view.section.offsetWidth;
      startScreen.classList.add(OPEN_MARK);
      setMenuInert(true);
      view.section.focus({ preventScroll: true });
      void achievements.syncSteam();
      void load(screen);
    },
  });
}
