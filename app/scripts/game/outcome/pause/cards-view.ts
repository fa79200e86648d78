/*
 * Draws the row of active cards in the pause menu and keeps its time labels current while the menu
 * is open. A render groups the active cards, builds fresh elements for the groups and swaps them
 * into the grid; the scroll part then settles, and the motion part can animate from places read
 * before the swap. The groups drawn last are shared with a repeating timeout, which rewrites the
 * timed labels without rebuilding the row. Paging and dragging go straight to the scroll part.
 */
import type { RuntimeEnvironment, TimerHandle } from '../../../runtime/runtime-environment-types';
import type { ActiveCard, CardDefinition, CardMode, LocalizedText } from '../../cards/types';
import { type CardGroup, groupActiveCards } from './cards-groups';
import { createPauseCardsMotion, readRowPlaces } from './cards-motion';
import { createPauseCardsScroll, type PauseCardsScroll } from './cards-scroll';

export interface PauseUpgradesViewDeps
  extends Pick<RuntimeEnvironment, 'requestFrame' | 'cancelFrame' | 'startTimeout' | 'cancelTimeout'> {
  document: Document;
  computedStyle(element: Element): CSSStyleDeclaration;
  /** How much smaller than its own pixels the page is shown. */
  getBodyScale(): number;
  cardDefs(): readonly CardDefinition[];
  activeCards(): readonly ActiveCard[];
  isConsumable(card: CardDefinition): boolean;
  /** What is left of a card: "3 levels", "2 uses", "45s". */
  durationLabel(entry: ActiveCard, count: number): string;
  /** The face of a card. */
  cardMarkup(card: CardDefinition, options: { mode: CardMode }): string;
  activeCardMode(): CardMode;
  cardText(text: LocalizedText): string;
  translate(key: string): string;
  /** Draws what the rival in a match has shown of his cards and items. */
  renderOpponentIntel(): void;
}

/** The row of active cards in the pause menu. */
export interface PauseUpgradesView
  extends Pick<
    PauseCardsScroll,
    'updateArrows' | 'pageMetrics' | 'scrollPage' | 'startDrag' | 'moveDrag' | 'endDrag'
  > {
  /** Starts at the left end, unless the row is to stay where it is: then the changes are animated. */
  render(options?: { preserveScroll?: boolean }): void;
  /** Call it when the active cards have changed. Answers whether the menu is open. */
  renderIfOpen(): boolean;
  release(): void;
}

/** A group in the row. */
interface ShownGroup extends CardGroup {
  article: HTMLElement;
  duration: HTMLElement;
}

const DURATION_REFRESH_MS = 200;

/**
 * Number.isFinite is false for undefined, NaN and Infinity, so a card measured in levels or uses
 * never starts the label timer.
 */
const isTimed = ({ entry }: CardGroup): boolean => Number.isFinite(entry.secondsRemaining);

export function createPauseUpgradesView(deps: PauseUpgradesViewDeps): PauseUpgradesView {
  const { document } = deps;
  /** Tell a card that moved from one that left, over all renders. */
  const cardKeys = new WeakMap<ActiveCard, string>();
  let lastKey = 0;
  let shown: ShownGroup[] = [];
  let arrowFrame: number | null = null;
  let durationTimer: TimerHandle | null = null;

  // The two parts need each other: motion refreshes the arrows, and scroll asks whether motion is
  // active. The wrapper reads scroll when it is called; passing scroll.updateArrows itself would
  // throw here, as scroll is not initialised yet.
  const motion = createPauseCardsMotion(() => scroll.updateArrows());
  const scroll = createPauseCardsScroll({
    document,
    computedStyle: deps.computedStyle,
    getBodyScale: deps.getBodyScale,
    isMoving: () => motion.active,
    startTimeout: deps.startTimeout,
    cancelTimeout: deps.cancelTimeout,
  });

  const isOpen = (): boolean =>
    document.getElementById('pause-overlay')?.classList.contains('active') ?? false;

  // The key belongs to the entry object, not to the card's id, so two copies of one card stay
  // apart and an entry keeps its key from render to render. An entry replaced by a copy gets a new
  // key.
  function keyOf(entry: ActiveCard): string {
    let key = cardKeys.get(entry);
    if (!key) {
      lastKey += 1;
      key = `card-${lastKey}`;
      cardKeys.set(entry, key);
    }
    return key;
  }

  // The text is set as textContent, so labels and translations appear literally and are not parsed
  // as markup.
  function element(className: string, text = ''): HTMLElement {
    const created = document.createElement('div');
    created.className = className;
    created.textContent = text;
    return created;
  }

  // An unchanged text leaves the page untouched, which matters because the timer comes here
  // several times a second. A changed one also renews the spoken name, for example "Luck x2 - 45s"
  // for a group of two.
  function writeDuration({ entry, card, count, article, duration }: ShownGroup): void {
    const text = deps.durationLabel(entry, count);
    if (duration.textContent === text) return;
    duration.textContent = text;
    const name = deps.cardText(card.label) + (count > 1 ? ` x${count}` : '');
    article.setAttribute('aria-label', `${name} - ${text}`);
  }

  function createCard(group: CardGroup): ShownGroup {
    const { entry, card, count } = group;
    const article = document.createElement('article');
    article.className = 'pause-active-card';
    article.dataset.cardKey = keyOf(entry);

    const frame = element(`pause-active-frame xp-card ${card.rarity ?? 'comun'}`);
    const face = element('xp-card-inner');
    face.innerHTML = deps.cardMarkup(card, { mode: deps.activeCardMode() });
    frame.append(face);
    const badge = element('pause-active-badge');
    const duration = element('pause-active-badge-text');
    if (isTimed(group)) {
      duration.classList.add('is-timed');
      // Keeps screen readers from announcing each tick of the countdown.
      duration.setAttribute('aria-live', 'off');
    }
    badge.append(duration);
    article.append(frame, badge);
    // A consumable gets no separate "x2", since its count has already gone into durationLabel.
    if (count > 1 && !deps.isConsumable(card)) article.append(element('pause-active-count', `x${count}`));

    const created = { ...group, article, duration };
    writeDuration(created);
    return created;
  }

  function stopTimers(): void {
    if (arrowFrame !== null) deps.cancelFrame(arrowFrame);
    arrowFrame = null;
    deps.cancelTimeout(durationTimer);
    durationTimer = null;
  }

  // Runs as a chain of single timeouts. Cancelling the pending one first means that at most one
  // chain exists, however often render is called; the chain ends when no timed group is shown or
  // the menu has closed, and the next render starts it again.
  function scheduleDurations(): void {
    deps.cancelTimeout(durationTimer);
    durationTimer = null;
    if (!shown.some(isTimed)) return;
    durationTimer = deps.startTimeout(() => {
      durationTimer = null;
      if (!isOpen()) return;
      for (const group of shown) if (isTimed(group)) writeDuration(group);
      scheduleDurations();
    }, DURATION_REFRESH_MS);
  }

  function render({ preserveScroll = false } = {}): void {
    const section = document.getElementById('pause-active-cards');
    const scroller = document.getElementById('pause-active-grid');
    if (!section || !scroller) return;
    motion.stop();
    // Has to come before replaceChildren, because the old cards can no longer be measured once
    // they are out of the page.
    const before = preserveScroll ? readRowPlaces(scroller) : null;

    shown = groupActiveCards(deps.activeCards(), deps.cardDefs(), deps.isConsumable).map(createCard);
    section.classList.add('visible');
    const content =
      shown.length > 0
        ? shown.map(({ article }) => article)
        : [element('pause-active-empty', deps.translate('pause.noActiveUpgrades'))];
    scroller.replaceChildren(...content);
    scroller.classList.remove('is-centered', 'at-start', 'at-end');
    // Set after the new content is in, as the browser limits scrollLeft to the width the row has
    // now.
    scroller.scrollLeft = before?.scrollLeft ?? 0;
    scroll.settle();
    scroll.updateArrows();
    if (before) motion.animateChanges(scroller, before);

    stopTimers();
    if (shown.length > 0) {
      // The row has its final width only after the page has laid it out.
      arrowFrame = deps.requestFrame(() => {
        arrowFrame = null;
        scroll.updateArrows();
      });
    }
    deps.renderOpponentIntel();
    scheduleDurations();
  }

  return {
    updateArrows: scroll.updateArrows,
    pageMetrics: scroll.pageMetrics,
    scrollPage: scroll.scrollPage,
    startDrag: scroll.startDrag,
    moveDrag: scroll.moveDrag,
    endDrag: scroll.endDrag,
    render,
    renderIfOpen() {
      const open = isOpen();
      if (open) render({ preserveScroll: true });
      return open;
    },
    release() {
      motion.stop();
      scroll.release();
      stopTimers();
      shown = [];
    },
  };
}
