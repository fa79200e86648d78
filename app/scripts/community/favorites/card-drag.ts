/** Lets the player drag the favourite worlds into an order of their own. */
import { holdKeysWhileCarrying } from '../../menu/card-drag-keys';
import type { CommunityRuntimePorts } from '../visit-ports';

/**
 * Pixels the pointer must travel before a press becomes a drag. A shorter move leaves the press an
 * ordinary click.
 */
const DRAG_STARTS_AT = 7;
/**
 * The id lets `slideAround` tell its own animations from others on the same card.
 */
const SLIDE = { id: 'favorite-slide', duration: 180, easing: 'cubic-bezier(.2,.8,.2,1)' };
/**
 * The zone is 16 % of the host's height, held between 62 and 105 pixels: a height of 500 gives 80,
 * 300 gives 62 and 1000 gives 105.
 */
const EDGE_ZONE = { share: 0.16, least: 62, most: 105 };
const SCROLL_SPEED = { least: 2, gain: 16 };

export interface FavoriteCardDragDeps
  extends Pick<
    CommunityRuntimePorts,
    'document' | 'requestFrame' | 'cancelFrame' | 'rectToBodyRect' | 'clientToBodyPoint'
  > {
  window: Pick<Window, 'addEventListener'>;
  /** -1 when the point is outside the grid. */
  findTargetIndex(grid: HTMLElement, cards: HTMLElement[], clientX: number, clientY: number): number;
  /**
   * Gets the ids as they stand after the drop, then those from the moment of the press. It is
   * called after a drop even if the two are equal.
   */
  saveOrder(finalIds: string[], startingIds: string[]): unknown;
}

export interface FavoriteCardDrag {
  /** Any card may be bound; only those in the favourites' grid respond. */
  bindCard(card: HTMLElement): void;
  /** Puts every card back. */
  cancelActive(): void;
}

/**
 * A fresh array in document order, so moving cards doesn't change a list already taken. The ghost
 * hangs on the body and is never counted.
 */
const cardsOf = (grid: HTMLElement) => [
  ...grid.querySelectorAll<HTMLElement>('.online-world-card[data-world-id]'),
];
const idsOf = (cards: HTMLElement[]) => cards.map(({ dataset }) => dataset.worldId ?? '');

/** Surface pixels in a frame; upwards below 0. */
function autoScrollSpeed(host: Element | null, clientY: number): number {
  // A surplus of one pixel is taken for rounding, not for something to scroll.
  if (!host || host.scrollHeight <= host.clientHeight + 1) return 0;
  const { top, bottom, height } = host.getBoundingClientRect();
  const zone = Math.min(EDGE_ZONE.most, Math.max(EDGE_ZONE.least, height * EDGE_ZONE.share));
  // Grows with the square of the depth, for fine control near the zone's border. In a zone of 80,
  // a depth of 40 gives 2 + 16 × 0.25 = 6, and 80 or more gives the full 18.
  const speedAt = (depth: number) => SCROLL_SPEED.least + SCROLL_SPEED.gain * Math.min(1, depth / zone) ** 2;
  if (clientY < top + zone) return -speedAt(top + zone - clientY);
  return clientY > bottom - zone ? speedAt(clientY - (bottom - zone)) : 0;
}

export function createFavoriteCardDrag(deps: FavoriteCardDragDeps): FavoriteCardDrag {
  const { window, document } = deps;
  // Holds the `cancel` of each press that is still going on, so that `cancelActive` can reach them
  // from outside.
  const gestures = new Set<() => void>();
  const placeOf = (card: HTMLElement) => deps.rectToBodyRect(card.getBoundingClientRect());

  function slideAround(cards: HTMLElement[], move: () => void): void {
    // Taken before the move and with slides still running, so an interrupted card goes on from
    // where it is seen and doesn't jump.
    const before = cards.map((card) => ({ card, from: placeOf(card) }));
    move();
    for (const { card, from } of before) {
      // A slide that still runs would be measured with the card.
      for (const running of card.getAnimations?.() ?? []) if (running.id === SLIDE.id) running.cancel();
      const to = placeOf(card);
      // The way back to the old place. A card that went from left 200 to left 100 gets dx = 100,
      // starts shifted by that much and slides to its real place.
      const [dx, dy] = [from.left - to.left, from.top - to.top];
      if (Math.abs(dx) >= 1 || Math.abs(dy) >= 1)
        card.animate?.({ transform: [`translate(${dx}px, ${dy}px)`, 'none'] }, SLIDE);
    }
  }

  function reorderUnder(card: HTMLElement, grid: HTMLElement, { clientX, clientY }: PointerEvent): void {
    const cards = cardsOf(grid);
    const from = cards.indexOf(card);
    const to = deps.findTargetIndex(grid, cards, clientX, clientY);
    const target = cards[to];
    // Stops when the card has left the grid, when no card lies under the point, or when the card
    // is already there.
    if (from < 0 || !target || from === to) return;
    const others = cards.filter((other) => other !== card);
    // Going forward, the card has to land behind its target, or it could never become the last:
    // with a, b, c, moving a onto c gives b, c, a. The moved card itself is left out of the slide.
    slideAround(others, () => (to > from ? target.after(card) : target.before(card)));
  }

  function follow(card: HTMLElement, grid: HTMLElement, press: PointerEvent): void {
    // The order at the press, needed both for putting the cards back and for `saveOrder`.
    const startingCards = cardsOf(grid);
    const host = card.closest('.online-body');
    const place = placeOf(card);
    const grip = deps.clientToBodyPoint(press.clientX, press.clientY);
    // One abort removes the listeners on the window and ends the holding of the keys.
    const listeners = new AbortController();
    // Stays null until the press becomes a drag, which is how `end` tells a drag from a mere
    // press.
    let ghost: HTMLElement | null = null;
    let pointer = press;
    let speed = 0;
    let frame: number | null = null;

    function lift(): HTMLElement {
      const copy = card.cloneNode(true) as HTMLElement;
      copy.classList.remove('kb-selected');
      copy.classList.add('online-world-card-ghost');
      // Outside the grid nothing gives the copy its size, so it takes the card's measures.
      Object.assign(copy.style, { width: `${place.width}px`, height: `${place.height}px` });
      document.body.append(copy);
      card.classList.add('drag-placeholder');
      grid.classList.add('world-sort-active');
      // `cancel` and `signal` are declared further down. That works because `lift` first runs from
      // a pointer event, when both have their values.
      holdKeysWhileCarrying(window, cancel, signal);
      return copy;
    }

    function stopScrolling(): void {
      if (frame !== null) deps.cancelFrame(frame);
      frame = null;
    }

    function scrollStep(): void {
      // This frame is used up. Were it still noted, `move` would take the loop for running and
      // never start it again.
      frame = null;
      if (!host) return;
      const before = host.scrollTop;
      host.scrollTop += speed;
      // The end of the scroll range is reached, so the loop stops by itself.
      if (host.scrollTop === before) return;
      // The cards have moved under a pointer that may be at rest, so the target has to be looked
      // up again.
      reorderUnder(card, grid, pointer);
      frame = deps.requestFrame(scrollStep);
    }

    function move(event: PointerEvent): void {
      pointer = event;
      // The distance counts only until the ghost exists; after that the card may come back to
      // where it started. A move of 3 and 4 pixels is 5 and too short, one of 5 and 5 is about
      // 7.07 and lifts the card.
      if (!ghost && Math.hypot(event.clientX - press.clientX, event.clientY - press.clientY) < DRAG_STARTS_AT)
        return;
      ghost ??= lift();
      const { x, y } = deps.clientToBodyPoint(event.clientX, event.clientY);
      Object.assign(ghost.style, {
        left: `${place.left + x - grip.x}px`,
        top: `${place.top + y - grip.y}px`,
      });
      reorderUnder(card, grid, event);
      speed = autoScrollSpeed(host, event.clientY);
      // `??=` keeps it to one loop; a loop that already runs picks up the new `speed` in its next
      // step.
      if (speed) frame ??= deps.requestFrame(scrollStep);
      else stopScrolling();
    }

    function end(isDropped: boolean): void {
      // The gesture is closed before anything else, so a later `pointerup` can't end it a second
      // time.
      gestures.delete(cancel);
      listeners.abort();
      stopScrolling();
      if (!ghost) return;
      ghost.remove();
      card.classList.remove('drag-placeholder');
      grid.classList.remove('world-sort-active');
      // Appending the cards in their old order moves them back. A card that has left the grid in
      // the meantime is not brought back.
      if (isDropped) deps.saveOrder(idsOf(cardsOf(grid)), idsOf(startingCards));
      else grid.append(...startingCards.filter(({ parentElement }) => parentElement === grid));
      swallowClick(card);
    }

    const cancel = () => end(false);
    const { signal } = listeners;
    gestures.add(cancel);
    // Listens on the window, because the pointer soon leaves the card it pressed.
    window.addEventListener('pointermove', move, { signal });
    window.addEventListener('pointerup', () => end(true), { signal });
    window.addEventListener('pointercancel', cancel, { signal });
  }

  return {
    bindCard(card) {
      // A second binding would start two gestures, and two ghosts, for one press.
      if (card.dataset.favoriteDragReady === '1') return;
      card.dataset.favoriteDragReady = '1';
      card.addEventListener('pointerdown', (press) => {
        // Only the main button drags, and controls inside the card keep their own presses.
        if (press.button !== 0 || (press.target as Element).closest('button, input, textarea')) return;
        const grid = card.closest<HTMLElement>('#online-favorites-grid');
        if (!grid || cardsOf(grid).length < 2) return;
        press.preventDefault();
        card.setPointerCapture?.(press.pointerId);
        follow(card, grid, press);
      });
    },
    cancelActive() {
      // Each `cancel` takes itself out of the set during this loop, which a `Set` allows without
      // skipping another.
      for (const cancel of gestures) cancel();
    },
  };
}

/** A drop must not open the world. Not every drop clicks, so a new press on the card counts again, as does a key. */
function swallowClick(card: HTMLElement): void {
  // A click made with the keyboard has a `detail` of 0 and passes. Catching in the capture phase
  // stops the click before listeners inside the card or on the grid get it.
  const stop = (click: MouseEvent) => click.detail && click.stopPropagation();
  card.addEventListener('click', stop, { capture: true, once: true });
  // The `true` must match the capture of the listener above, or nothing would be removed.
  card.addEventListener('pointerdown', () => card.removeEventListener('click', stop, true), { once: true });
}
