/*
 * Lets bound cards be dragged to a new place in their grid. A press waits until the pointer has
 * travelled far enough, then lifts the card: a ghost copy follows the pointer while the card
 * itself moves among its siblings in the DOM. Pointer moves also set a scroll speed, and a frame
 * loop goes on scrolling and reordering while the pointer rests near an edge. Every end of a press
 * runs through one finish function; after a drag it puts the old order back or hands a changed one
 * to queueOrderSave.
 */
import { holdKeysWhileCarrying } from '../../menu/card-drag-keys';
import { _worldCardTargetIndex } from '../../menu/card-drag-target';
import type { LogicalViewport } from '../../runtime/logical-viewport';
import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';
import { findWorldsBody, queryAll, WORLD_CARDS } from './screen-marks';

export interface WorldCardDragDeps
  extends Pick<RuntimeEnvironment, 'document' | 'requestFrame' | 'cancelFrame'>,
    Pick<LogicalViewport, 'rectToRenderedBodyRect' | 'clientToRenderedBodyPoint'> {
  window: Pick<Window, 'addEventListener' | 'removeEventListener'>;
  queueOrderSave(worldIds: string[], previousWorldIds: string[]): unknown;
}

export interface WorldCardDragController {
  bind(card: HTMLElement, containerId: string): void;
  /** Cancels every drag and unbinds every card. New cards can be bound afterwards. */
  destroy(): void;
}

const DRAG_THRESHOLD = 7;
const GLIDE = { duration: 170, easing: 'cubic-bezier(.2,.8,.2,1)' };

const idsOf = (cards: HTMLElement[]): string[] => cards.map((card) => card.dataset.worldId ?? '');

/** Pixels per frame, negative upwards. */
export function autoScrollSpeed(host: HTMLElement | null, y: number): number {
  if (!host || host.scrollHeight <= host.clientHeight + 1) return 0;
  const { top, bottom, height } = host.getBoundingClientRect();
  // About a sixth of the height, kept within 64 to 110 pixels: a host 500 pixels high gets a zone
  // of 80.
  const zone = Math.min(110, Math.max(64, height * 0.16));
  // Grows with the square of the depth, from 2 at the zone's inner edge to 20 at the host's edge
  // and beyond: halfway in it is 2 + 18 * 0.25 = 6.5.
  const speedAt = (depth: number) => 2 + 18 * Math.min(1, depth / zone) ** 2;
  if (y < top + zone) return -speedAt(top + zone - y);
  return y > bottom - zone ? speedAt(y - (bottom - zone)) : 0;
}

export function createWorldCardDragController(deps: WorldCardDragDeps): WorldCardDragController {
  const { document, window } = deps;
  const glides = new WeakMap<HTMLElement, Animation>();
  /** The pressed cards, each with the end of its press. */
  const presses = new Map<HTMLElement, (cancelled: boolean) => void>();
  let unbinders: (() => void)[] = [];

  function reorder(grid: HTMLElement, card: HTMLElement, x: number, y: number): void {
    const cards = queryAll(grid, WORLD_CARDS);
    // What the search has hidden lies nowhere.
    const shown = cards.filter((other) => !other.hidden);
    const target = shown[_worldCardTargetIndex(grid, shown, x, y)];
    // Leaves the DOM alone when the card is its own target or has left the grid during the drag.
    if (!target || target === card || !cards.includes(card)) return;

    const others = shown.filter((other) => other !== card);
    // Measured before the card moves in the DOM, since each glide starts from the old place.
    const places = others.map((other) => ({ other, old: other.getBoundingClientRect() }));
    // Going forwards the card lands behind its target, going backwards before it: in A B C D, A
    // over C gives B C A D, and D over B gives A D B C.
    if (cards.indexOf(card) < cards.indexOf(target)) target.after(card);
    else target.before(card);

    for (const { other, old } of places) {
      const now = other.getBoundingClientRect();
      if (Math.abs(old.left - now.left) < 1 && Math.abs(old.top - now.top) < 1) continue;
      const [from, to] = [deps.rectToRenderedBodyRect(old), deps.rectToRenderedBodyRect(now)];
      const offset = `translate(${from.left - to.left}px, ${from.top - to.top}px)`;
      glides.get(other)?.cancel();
      if (other.animate) glides.set(other, other.animate({ transform: [offset, 'none'] }, GLIDE));
    }
  }

  /** Lifts the card off its grid; answers how to move it and how to put it down. */
  function lift(grid: HTMLElement, card: HTMLElement, size: { width: number; height: number }) {
    const host = findWorldsBody(document);
    const initial = queryAll(grid, WORLD_CARDS);
    // Only the copy follows the pointer; the card stays in the grid as a placeholder, so its DOM
    // position is the order to save.
    const ghost = document.importNode(card, true);
    ghost.className = 'world-card world-card-ghost';
    ghost.style.position = 'absolute';
    ghost.style.width = `${size.width}px`;
    ghost.style.height = `${size.height}px`;
    document.body.append(ghost);
    card.classList.add('drag-placeholder');
    grid.classList.add('world-sort-active');

    let pointer = { x: 0, y: 0 };
    let speed = 0;
    let frame: number | null = null;

    function scrollAt(newSpeed: number): void {
      speed = newSpeed;
      if (speed !== 0) frame ??= deps.requestFrame(scroll);
      else if (frame !== null) {
        deps.cancelFrame(frame);
        frame = null;
      }
    }

    function scroll(): void {
      frame = null;
      if (!host) return;
      const before = host.scrollTop;
      host.scrollTop += speed;
      if (host.scrollTop === before) return;
      // The cards have moved beneath a resting pointer, so the target is sought again at its last
      // place.
      reorder(grid, card, pointer.x, pointer.y);
      scrollAt(speed);
    }

    return {
      move(x: number, y: number, left: number, top: number): void {
        pointer = { x, y };
        ghost.style.left = `${left}px`;
        ghost.style.top = `${top}px`;
        reorder(grid, card, x, y);
        scrollAt(autoScrollSpeed(host, y));
      },

      drop(cancelled: boolean): void {
        // Comes first, so that no pending frame reorders the grid after the drop.
        scrollAt(0);
        ghost.remove();
        card.classList.remove('drag-placeholder');
        grid.classList.remove('world-sort-active');
        if (cancelled) {
          // Prepending from last to first rebuilds the old order: with A B C, C goes to the front,
          // then B before it, then A. Cards that have left the grid stay out.
          for (const other of initial.toReversed()) {
            glides.get(other)?.cancel();
            if (other.parentElement === grid && other !== grid.firstChild) grid.prepend(other);
          }
          return;
        }
        const [order, previous] = [idsOf(queryAll(grid, WORLD_CARDS)), idsOf(initial)];
        // A card added or removed during the drag changes the count, and then nothing is saved.
        if (order.length === previous.length && order.some((id, index) => id !== previous[index]))
          deps.queueOrderSave(order, previous);
      },
    };
  }

  function press(grid: HTMLElement, card: HTMLElement, start: PointerEvent, onDragged: () => void): void {
    // Box and grab point are kept from the press, so the ghost hangs from the spot where it was
    // gripped: with the box at 100, grabbed at 120, a pointer at 150 puts it at 130.
    const box = deps.rectToRenderedBodyRect(card.getBoundingClientRect());
    const grab = deps.clientToRenderedBodyPoint(start.clientX, start.clientY);
    const keys = new AbortController();
    let drag: ReturnType<typeof lift> | null = null;

    function onMove({ clientX, clientY, pointerId }: PointerEvent): void {
      if (pointerId !== start.pointerId) return;
      // Counts only until the lift: 4 across and 5 down make 6.4, still a click; 5 and 5 make 7.07
      // and lift the card. Coming back afterwards doesn't end the drag.
      if (!drag && Math.hypot(clientX - start.clientX, clientY - start.clientY) < DRAG_THRESHOLD) return;
      if (!drag) {
        drag = lift(grid, card, box);
        holdKeysWhileCarrying(window, () => finish(true), keys.signal);
      }
      const { x, y } = deps.clientToRenderedBodyPoint(clientX, clientY);
      drag.move(clientX, clientY, box.left + x - grab.x, box.top + y - grab.y);
    }

    function onEnd(event: PointerEvent): void {
      if (event.pointerId === start.pointerId) finish(event.type === 'pointercancel');
    }

    // Without a lift there is nothing to drop and onDragged isn't called, so the click that
    // follows goes through.
    function finish(cancelled: boolean): void {
      presses.delete(card);
      keys.abort();
      window.removeEventListener('pointermove', onMove);
      window.removeEventListener('pointerup', onEnd);
      window.removeEventListener('pointercancel', onEnd);
      if (card.hasPointerCapture?.(start.pointerId)) card.releasePointerCapture(start.pointerId);
      if (!drag) return;
      drag.drop(cancelled);
      onDragged();
    }

    presses.set(card, finish);
    window.addEventListener('pointermove', onMove);
    window.addEventListener('pointerup', onEnd);
    window.addEventListener('pointercancel', onEnd);
    card.setPointerCapture?.(start.pointerId);
  }

  return {
    bind(card, containerId) {
      let swallowClick = false;

      function onPress(event: PointerEvent): void {
        const grid = document.getElementById(containerId);
        if (event.button !== 0 || !grid) return;
        event.preventDefault();
        // A second press on the same card would overwrite the first one's entry in presses and
        // leave its window listeners behind.
        presses.get(card)?.(true);
        // A card that has changed its place gets no click from its release: this press must not pay for that.
        swallowClick = false;
        press(grid, card, event, () => {
          swallowClick = true;
        });
      }

      function onClick(event: MouseEvent): void {
        if (!swallowClick) return;
        swallowClick = false;
        // A key's or a controller's press is no end of a drag.
        if (!event.detail) return;
        event.preventDefault();
        event.stopImmediatePropagation();
      }

      card.addEventListener('pointerdown', onPress);
      // Listens in the capture phase, to stop the click before it reaches the card's children.
      card.addEventListener('click', onClick, true);
      unbinders.push(() => {
        card.removeEventListener('pointerdown', onPress);
        card.removeEventListener('click', onClick, true);
      });
    },

    destroy() {
      for (const finish of [...presses.values()]) finish(true);
      for (const unbind of unbinders) unbind();
      unbinders = [];
    },
  };
}
