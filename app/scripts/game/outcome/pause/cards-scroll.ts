/*
 * Moves the row of active cards by page or by drag and keeps its arrows and edge classes in step.
 * Paging counts from a remembered target instead of the current position, and settle brings that
 * target back to where the row really is. A drag runs from startDrag through moveDrag to endDrag
 * and belongs to one pointer. release drops the drag, the target and the pending arrow update
 * together.
 */
import type { RuntimeEnvironment, TimerHandle } from '../../../runtime/runtime-environment-types';
import { cardArticles } from './cards-motion';

export interface PauseCardsScrollDeps extends Pick<RuntimeEnvironment, 'startTimeout' | 'cancelTimeout'> {
  document: Document;
  computedStyle(element: Element): CSSStyleDeclaration;
  /** How much smaller than its own pixels the page is shown. */
  getBodyScale(): number;
  /** While it answers true, the row's width means nothing. */
  isMoving(): boolean;
}

export interface CardPage {
  visibleCards: number;
  /** One less than fits: the last card of a page is the first of the next. */
  stepCards: number;
  distance: number;
}

export interface PauseCardsScroll {
  /** Remembers the position that a render has set. */
  settle(): void;
  updateArrows(): void;
  pageMetrics(scroller: HTMLElement): CardPage;
  /** Answers whether there was somewhere to go. */
  scrollPage(direction: number): boolean;
  startDrag(event: PointerEvent): void;
  moveDrag(event: PointerEvent): void;
  endDrag(event: PointerEvent): void;
  release(): void;
}

/** Less than this is rounding, not overflow. */
const SLACK = 2;
const CLICK_RADIUS = 4;
const SMOOTH_SCROLL_MS = 180;

/**
 * The largest scrollLeft the row can reach, or 0 when all cards fit.
 */
const overflowOf = (scroller: HTMLElement): number =>
  Math.max(0, scroller.scrollWidth - scroller.clientWidth);

export function createPauseCardsScroll(deps: PauseCardsScrollDeps): PauseCardsScroll {
  const { document } = deps;
  /** Where the last page or drag went. A smooth scroll may still be on its way there. */
  let target = 0;
  let drag: { pointerId: number; startX: number; lastX: number; moved: boolean } | null = null;
  let arrowTimer: TimerHandle | null = null;

  const find = (id: string) => document.getElementById(id);
  const row = () => find('pause-active-grid');

  function settle(): void {
    target = row()?.scrollLeft ?? 0;
  }

  function updateArrows(): void {
    const scroller = row();
    const left = find('pause-active-left');
    const right = find('pause-active-right');
    if (!scroller || !left || !right || deps.isMoving()) return;
    const overflow = overflowOf(scroller);
    const overflows = overflow > SLACK;
    // A row without overflow counts as being at both ends, which hides both arrows.
    const atStart = !overflows || scroller.scrollLeft <= SLACK;
    const atEnd = !overflows || scroller.scrollLeft >= overflow - SLACK;
    scroller.classList.toggle('has-overflow', overflows);
    scroller.classList.toggle('is-centered', !overflows);
    scroller.classList.toggle('at-start', atStart);
    scroller.classList.toggle('at-end', atEnd);
    left.classList.toggle('visible', overflows && !atStart);
    right.classList.toggle('visible', overflows && !atEnd);
  }

  function pageMetrics(scroller: HTMLElement): CardPage {
    const [first] = cardArticles(scroller);
    if (!first) return { visibleCards: 0, stepCards: 0, distance: 0 };
    const style = deps.computedStyle(scroller);
    const gap = Number.parseFloat(style.columnGap) || Number.parseFloat(style.gap) || 0;
    const padding =
      (Number.parseFloat(style.paddingLeft) || 0) + (Number.parseFloat(style.paddingRight) || 0);
    const width = first.offsetWidth || first.getBoundingClientRect().width || 1;
    const stride = width + gap;
    // Even a row narrower than one card counts as one card wide, so a page is never empty.
    const usable = Math.max(width, scroller.clientWidth - padding);
    // The last card needs no gap after it, so one gap is added before dividing. With cards of 100,
    // a gap of 10 and 320 usable pixels, 330.5 / 110 gives 3 cards, a step of 2 and a distance of
    // 220. The half pixel absorbs rounding.
    const visibleCards = Math.max(1, Math.floor((usable + gap + 0.5) / stride));
    const stepCards = Math.max(1, visibleCards - 1);
    return { visibleCards, stepCards, distance: stepCards * stride };
  }

  function endDrag(scroller: HTMLElement | null): void {
    if (!drag) return;
    const { pointerId } = drag;
    drag = null;
    scroller?.classList.remove('is-dragging');
    // Releasing a capture throws when the pointer is no longer active.
    try {
      scroller?.releasePointerCapture(pointerId);
    } catch {
      // The pointer is gone already.
    }
  }

  return {
    settle,
    updateArrows,
    pageMetrics,
    scrollPage(direction) {
      const step = Math.sign(direction);
      const scroller = row();
      if (!step || !scroller) return false;
      const overflow = overflowOf(scroller);
      const { distance } = pageMetrics(scroller);
      if (overflow <= SLACK || distance <= 0) return false;
      const within = (left: number) => Math.min(overflow, Math.max(0, left));
      // Starting from the target lets a second press during a smooth scroll add a whole page: from
      // 220 it goes on to 440, however far the row has got. It is clamped again because the
      // overflow may have shrunk since.
      const from = within(target);
      const to = within(from + step * distance);
      if (Math.abs(to - from) <= 0.5) return false;
      target = to;
      scroller.scrollTo({ left: to, behavior: 'smooth' });
      // Quick presses leave only one timer, so the arrows are updated after the last of them.
      deps.cancelTimeout(arrowTimer);
      arrowTimer = deps.startTimeout(updateArrows, SMOOTH_SCROLL_MS);
      return true;
    },
    startDrag(event) {
      const scroller = row();
      // Button 0 is the main mouse button or a touch; higher numbers don't drag.
      if (!scroller || event.button > 0 || overflowOf(scroller) <= SLACK) return;
      settle();
      drag = { pointerId: event.pointerId, startX: event.clientX, lastX: event.clientX, moved: false };
      scroller.classList.add('is-dragging');
      scroller.setPointerCapture(event.pointerId);
    },
    moveDrag(event) {
      const scroller = row();
      if (!scroller || drag?.pointerId !== event.pointerId) return;
      // The lower bound keeps the division below from blowing up at a tiny scale, and a scale of 0
      // or NaN counts as 1.
      const scale = Math.max(0.01, deps.getBodyScale() || 1);
      // Pointer movement is in screen pixels and scrollLeft in the row's own: at scale 0.5, 10
      // pixels of movement scroll by 20.
      scroller.scrollLeft -= (event.clientX - drag.lastX) / scale;
      drag.lastX = event.clientX;
      // Once set, this stays set, so returning to the starting point doesn't turn the drag back
      // into a click.
      drag.moved ||= Math.abs(event.clientX - drag.startX) > CLICK_RADIUS;
      if (drag.moved) {
        event.preventDefault();
        event.stopPropagation();
      }
      updateArrows();
    },
    endDrag(event) {
      if (drag?.pointerId !== event.pointerId) return;
      // The next page starts from where the drag left the row.
      settle();
      // This calls the function above, not this method, and that function also copes with a
      // missing row.
      endDrag(row());
      updateArrows();
    },
    release() {
      endDrag(row());
      target = 0;
      deps.cancelTimeout(arrowTimer);
      arrowTimer = null;
    },
  };
}
