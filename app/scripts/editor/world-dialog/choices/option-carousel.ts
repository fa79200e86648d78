/*
 * Scrolls a strip of choices by arrow, drag and flick, and reports taps and clicks through
 * `onSelect`. A press opens a drag, moves scroll the strip and measure its velocity, and the
 * release selects, coasts or merely updates the arrows. The drag, the scheduled frames and timer,
 * and the click guard are shared state that `stopInteraction` resets together. `bind` attaches the
 * listeners to the strip present at that time, so it must be called again when the strip element
 * is replaced; `release` undoes it.
 */
import type { RuntimeEnvironment } from '../../../runtime/runtime-environment-types';
import { consume } from '../../events';

export type CarouselClock = Pick<
  RuntimeEnvironment,
  'performance' | 'requestFrame' | 'cancelFrame' | 'startTimeout' | 'cancelTimeout'
>;

/** Without a clock of its own, the carousel takes that of the document's window. */
export interface WorldOptionCarouselDeps extends Partial<CarouselClock> {
  document: Document;
  gridId: string;
  leftId: string;
  rightId: string;
  /** True when the element lies in a choice, and that choice was taken. */
  onSelect(element: Element): boolean;
  isLocked(): boolean;
}

/** A strip of choices that pages by arrows, follows a drag and coasts after a flick. */
export interface WorldOptionCarousel {
  bind(): void;
  updateArrows(): void;
  /** Updates the arrows once fresh choices have taken their size. */
  scheduleUpdate(): void;
  /** Ends a drag, the coasting and whatever is scheduled. */
  stopInteraction(): void;
  release(): void;
}

interface Drag {
  pointerId: number;
  startX: number;
  lastX: number;
  lastTime: number;
  /** Surface pixels per millisecond. */
  velocity: number;
  moved: boolean;
  startTarget: Element;
}

/**
 * Pixels from an end that still count as being there. With 500 pixels to scroll, the left arrow
 * shows above 2 and the right one below 498.
 */
const END_SLACK = 2;
/**
 * An arrow scrolls 72 percent of the visible width, but at least 260 pixels: a strip 500 wide
 * moves 360, while one 300 wide would give 216 and so moves 260.
 */
const PAGE = { least: 260, share: 0.72, settleMs: 180 };
const DRAG_THRESHOLD = 5;
const CLICK_GUARD_MS = 240;
/**
 * Speeds here are pixels per frame. A flick of 0.5 pixels per millisecond becomes 0.5 * 18 = 9,
 * and the first frame moves the strip by 9 * 0.92 = 8.28.
 */
const COAST = { msPerFrame: 18, startsAbove: 0.2, friction: 0.92, stopsBelow: 0.18 };

const maxScroll = (strip: HTMLElement): number => Math.max(0, strip.scrollWidth - strip.clientWidth);

export function createWorldOptionCarousel(deps: WorldOptionCarouselDeps): WorldOptionCarousel {
  const { document } = deps;
  const window = document.defaultView;
  if (!window) throw new Error('A carousel needs a document in a window');
  const {
    performance = window.performance,
    requestFrame = (callback) => window.requestAnimationFrame(callback),
    cancelFrame = (handle) => window.cancelAnimationFrame(handle),
    startTimeout = (callback, delayMs) => window.setTimeout(callback, delayMs),
    cancelTimeout = (handle) => window.clearTimeout(handle ?? 0),
  } = deps;
  // Taken from the document's own window, so the signal belongs to the same realm as the elements
  // that listen with it.
  const AbortSource = window.AbortController;

  let drag: Drag | null = null;
  let inertiaFrame = 0;
  let arrowFrame = 0;
  let arrowTimer = 0;
  // A time on the `performance` clock, before which clicks are swallowed; 0 means no guard.
  let suppressClickUntil = 0;
  let listeners: AbortController | null = null;

  const findStrip = () => document.getElementById(deps.gridId);
  const findArrows = () => [deps.leftId, deps.rightId].map((id) => document.getElementById(id));

  function updateArrows(): void {
    const strip = findStrip();
    const [left, right] = findArrows();
    if (!strip || !left || !right) return;
    const end = maxScroll(strip);
    // Elastic overscroll can make `scrollLeft` negative for a moment.
    const position = Math.max(0, strip.scrollLeft);
    left.classList.toggle('visible', end > END_SLACK && position > END_SLACK);
    right.classList.toggle('visible', end > END_SLACK && position < end - END_SLACK);
  }

  /** The browser leaves a choice that has got the focus half under an arrow. A pressed one stays where it is. */
  function reveal(choice: Element): void {
    if (!drag) choice.scrollIntoView({ block: 'nearest', inline: 'nearest' });
  }

  function cancelArrowUpdates(): void {
    cancelFrame(arrowFrame);
    cancelTimeout(arrowTimer);
    arrowFrame = arrowTimer = 0;
  }

  function page(strip: HTMLElement, direction: number): void {
    if (deps.isLocked()) return;
    const left = direction * Math.max(PAGE.least, PAGE.share * strip.clientWidth);
    strip.scrollBy({ left, behavior: 'smooth' });
    cancelTimeout(arrowTimer);
    // A page at the very end scrolls nothing and fires no scroll event, so the arrows are also
    // updated by this timer.
    arrowTimer = startTimeout(updateArrows, PAGE.settleMs);
  }

  function stopInertia(): void {
    cancelFrame(inertiaFrame);
    inertiaFrame = 0;
  }

  function coast(strip: HTMLElement, lastSpeed: number): void {
    inertiaFrame = requestFrame(() => {
      // The handle is spent once the callback runs; the recursive call below stores the next one,
      // so `stopInertia` can end the coasting at any frame.
      inertiaFrame = 0;
      const speed = lastSpeed * COAST.friction;
      const next = Math.max(0, Math.min(maxScroll(strip), strip.scrollLeft + speed));
      // Coasting ends when friction has worn the speed down, or when clamping at an end leaves the
      // position unchanged.
      if (Math.abs(speed) >= COAST.stopsBelow && next !== strip.scrollLeft) {
        strip.scrollLeft = next;
        coast(strip, speed);
      }
      updateArrows();
    });
  }

  function endDrag(): void {
    const strip = findStrip();
    const pointerId = drag?.pointerId;
    // Cleared before the capture is released: `lostpointercapture` then finds no drag and does not
    // call `stopInteraction`, which would end the coasting and drop the click guard.
    drag = null;
    strip?.classList.remove('is-dragging');
    if (pointerId !== undefined && strip?.hasPointerCapture(pointerId))
      strip.releasePointerCapture(pointerId);
  }

  function press(strip: HTMLElement, event: PointerEvent): void {
    const isActive = document.getElementById('create-world-modal')?.classList.contains('active');
    // Any button but the primary one has a nonzero number and starts no drag.
    if (deps.isLocked() || !isActive || event.button) return;
    stopInertia();
    drag = {
      pointerId: event.pointerId,
      startX: event.clientX,
      lastX: event.clientX,
      lastTime: performance.now(),
      velocity: 0,
      moved: false,
      startTarget: event.target as Element,
    };
    strip.classList.add('is-dragging');
    // With the pointer captured, moves and the release reach the strip even when the pointer has
    // left it.
    strip.setPointerCapture(event.pointerId);
  }

  function move(strip: HTMLElement, event: PointerEvent): void {
    if (!drag || drag.pointerId !== event.pointerId) return;
    // Pointer positions are in screen pixels, scrolling in layout pixels. A strip laid out 400
    // wide but drawn 800 wide has scale 2, so 10 pixels of pointer travel scroll it by 5. A width
    // of zero falls back to 1.
    const scale = (strip.offsetWidth && strip.getBoundingClientRect().width / strip.offsetWidth) || 1;
    const now = performance.now();
    const dx = (event.clientX - drag.lastX) / scale;
    strip.scrollLeft -= dx;
    // At least one millisecond is counted, since two moves can carry the same time. The velocity
    // comes from the latest move alone.
    drag.velocity = dx / Math.max(1, now - drag.lastTime);
    drag.lastX = event.clientX;
    drag.lastTime = now;
    // Once set it stays set, so dragging back to the start does not turn the drag into a tap.
    // Exactly 5 pixels is still a tap.
    drag.moved ||= Math.abs(event.clientX - drag.startX) > DRAG_THRESHOLD;
    updateArrows();
    if (drag.moved) consume(event);
  }

  function letGo(strip: HTMLElement, event: PointerEvent): void {
    if (!drag || drag.pointerId !== event.pointerId) return;
    const { moved, startTarget, velocity } = drag;
    endDrag();
    // The captured pointer's click goes to the strip, not to the choice: so a tap selects here.
    const selected = !moved && deps.onSelect(startTarget);
    // The browser sends a click after the release. Without the guard it would select at the end of
    // a drag, or select a second time after a tap.
    if (moved || selected) suppressClickUntil = performance.now() + CLICK_GUARD_MS;
    // The strip moves against the pointer: a drag to the left has a negative velocity and so
    // coasts towards higher `scrollLeft`.
    const speed = -velocity * COAST.msPerFrame;
    if (selected) consume(event);
    else if (Math.abs(speed) > COAST.startsAbove) coast(strip, speed);
    else updateArrows();
  }

  function click(event: MouseEvent): void {
    // Clicks made by the keyboard come without a drag and are selected here.
    if (performance.now() < suppressClickUntil || deps.onSelect(event.target as Element)) consume(event);
  }

  function stopInteraction(): void {
    cancelArrowUpdates();
    stopInertia();
    endDrag();
    suppressClickUntil = 0;
  }

  return {
    updateArrows,
    stopInteraction,

    scheduleUpdate() {
      cancelArrowUpdates();
      // The second frame runs after the browser has laid out the choices for the first. Both
      // handles share `arrowFrame`, so a cancel works at either stage.
      arrowFrame = requestFrame(() => {
        arrowFrame = requestFrame(updateArrows);
      });
    },

    bind() {
      // Aborting the earlier listeners first keeps a second `bind` from doubling them. They are
      // gone even if no strip is found.
      listeners?.abort();
      const strip = findStrip();
      if (!strip) return;
      listeners = new AbortSource();
      const { signal } = listeners;
      strip.addEventListener('click', click, { signal });
      strip.addEventListener('scroll', updateArrows, { signal, passive: true });
      strip.addEventListener('focusin', ({ target }) => reveal(target as Element), { signal });
      strip.addEventListener('pointerdown', (event) => press(strip, event), { signal });
      strip.addEventListener('pointermove', (event) => move(strip, event), { signal });
      strip.addEventListener('pointerup', (event) => letGo(strip, event), { signal });
      strip.addEventListener('pointercancel', stopInteraction, { signal });
      // A capture lost in the middle of a drag would otherwise leave the drag open with no release
      // to end it.
      strip.addEventListener('lostpointercapture', () => drag && stopInteraction(), { signal });
      const [left, right] = findArrows();
      left?.addEventListener('click', () => page(strip, -1), { signal });
      right?.addEventListener('click', () => page(strip, 1), { signal });
    },

    release() {
      stopInteraction();
      listeners?.abort();
      listeners = null;
    },
  };
}
