/*
 * Moves a horizontal strip of cards by arrows, wheel, dragging and throwing, and shows an arrow
 * where there is more to see. Scrolling to a place goes through setScrollTarget, which limits the
 * offset and either eases towards it or jumps. A drag writes the offset directly and may end in a
 * coasting motion. Each motion is a frame loop of its own, and `target` is the offset that easing
 * heads for. The elements are looked up by id at each use, so the markup may be mounted anew;
 * release() must run before the strip is used afresh.
 */
import type { RuntimeEnvironment } from '../../../runtime/runtime-environment-types';

export interface UpgradeCarouselDeps
  extends Pick<RuntimeEnvironment, 'document' | 'requestFrame' | 'cancelFrame'> {
  now(): number;
  wheelEvent: Pick<typeof WheelEvent, 'DOM_DELTA_LINE' | 'DOM_DELTA_PAGE'>;
  /** Moves the cursor there without scrolling. */
  selectNearest(index: number, cards: readonly HTMLElement[]): void;
  /** Toggles the card that holds the element. False when none does. */
  activateTarget(element: Element | null): boolean;
}

/** The strip of cards, which is wider than the screen. */
export interface UpgradeCarousel {
  updateArrows(): void;
  /** The same, once the layout has settled. */
  scheduleArrows(): void;
  scrollPage(direction: -1 | 1): void;
  cancelMomentum(): void;
  setScrollTarget(target: number, behavior?: 'smooth' | 'auto'): void;
  scrollCardIntoView(card: HTMLElement, behavior?: 'smooth' | 'auto'): void;
  startDrag(event: PointerEvent): void;
  moveDrag(event: PointerEvent): void;
  endDrag(event: PointerEvent): void;
  wheel(event: WheelEvent): void;
  release(): void;
  /** Until then a click in the strip is the end of a drag. */
  suppressClickUntil(): number;
}

/**
 * Exists only while a pointer holds the strip. startTarget is what was pressed, which the final
 * event can't tell once the pointer is captured.
 */
interface Drag {
  pointerId: number;
  startX: number;
  lastX: number;
  lastTime: number;
  /** Window pixels per millisecond. */
  velocity: number;
  moved: boolean;
  startTarget: Element | null;
}

/** Less than this is rounding, not overflow. */
const SLACK = 2;
const EASING = { share: 0.22, closeEnough: 0.75, leastStep: 1 } as const;
/**
 * A page is a share of the strip but has a minimum: 1000 px wide gives 720, and 600 px gives 520
 * instead of 432.
 */
const PAGE = { least: 520, share: 0.72 } as const;
/**
 * Up to 5 px from the start still counts as a click, not as a drag.
 */
const CLICK_RADIUS = 5;
const CLICK_GUARD_MS = 240;
const LINE_PX = 34;
/** A throw goes on with the pointer's speed, in pixels per frame. */
const THROW = { frames: 18, friction: 0.92, startsAt: 0.2, endsAt: 0.18 } as const;

export function createPracticeUpgradeCarousel(deps: UpgradeCarouselDeps): UpgradeCarousel {
  const { document } = deps;
  // Follows the real offset while nothing moves the strip, and runs ahead of it during easing.
  let target = 0;
  let drag: Drag | null = null;
  // A time on the clock of deps.now(); 0 means that no click is held back.
  let clickGuard = 0;

  const find = (id: string) => document.getElementById(`practice-upgrades-${id}`);
  const findStrip = () => find('grid');
  const isActive = () => Boolean(find('modal')?.classList.contains('active'));
  const endOf = (strip: HTMLElement) => Math.max(0, strip.scrollWidth - strip.clientWidth);
  const within = (strip: HTMLElement, offset: number) => Math.min(endOf(strip), Math.max(0, offset));

  /** An animation of which one runs at most. `step` answers whether it goes on. */
  function createMotion(step: (strip: HTMLElement) => boolean) {
    // Null means idle. During a step it still holds the old handle, so start() called from within
    // a step does nothing.
    let frame: number | null = null;
    const run = (): void => {
      const strip = findStrip();
      // Set before the arrows are updated, so they already see a finished motion as stopped.
      frame = strip && step(strip) ? deps.requestFrame(run) : null;
      if (strip) updateArrows();
    };
    return {
      start() {
        frame ??= deps.requestFrame(run);
      },
      stop() {
        if (frame !== null) deps.cancelFrame(frame);
        frame = null;
      },
      isRunning: () => frame !== null,
    };
  }

  // Reads `target` in every frame, so a new target bends a running motion. With 100 px left it
  // moves 22, then 17.16 of the remaining 78, and jumps the last 0.75 px or less.
  const easing = createMotion((strip) => {
    const left = target - strip.scrollLeft;
    if (Math.abs(left) <= EASING.closeEnough) {
      strip.scrollLeft = target;
      return false;
    }
    // Pages round offsets to whole pixels: less than one would never arrive.
    strip.scrollLeft += Math.sign(left) * Math.max(EASING.leastStep, Math.abs(left) * EASING.share);
    return true;
  });

  // In pixels per frame; positive scrolls towards the end of the strip.
  let speed = 0;
  // Loses 8 percent a frame: 10 becomes 9.2, then 8.464. It ends when it is too slow or when the
  // limited offset no longer changes, as at either end.
  const coasting = createMotion((strip) => {
    speed *= THROW.friction;
    const next = within(strip, strip.scrollLeft + speed);
    if (Math.abs(speed) < THROW.endsAt || next === strip.scrollLeft) return false;
    strip.scrollLeft = next;
    return true;
  });

  // Runs for a single frame and moves the cursor to the card nearest the middle of where the strip
  // will arrive, not of where it is now. In a tie the first card wins.
  const paging = createMotion((strip) => {
    const centre = target + strip.clientWidth / 2;
    const cards = [...strip.querySelectorAll<HTMLElement>('.xp-card')];
    const distances = cards.map((card) => Math.abs(card.offsetLeft + card.offsetWidth / 2 - centre));
    // Without cards the smallest distance would be Infinity and the index -1, so nothing is
    // selected.
    if (cards.length > 0) deps.selectNearest(distances.indexOf(Math.min(...distances)), cards);
    return false;
  });

  let framesToLayout = 0;
  // Starting from 2 it runs for two frames, and each of them updates the arrows.
  const measuring = createMotion(() => --framesToLayout > 0);

  function updateArrows(): void {
    const strip = findStrip();
    const left = find('left');
    const right = find('right');
    if (!strip || !left || !right) return;
    // Scrolled from elsewhere, as by the focus.
    if (!easing.isRunning() && !coasting.isRunning() && !drag) target = strip.scrollLeft;
    const end = endOf(strip);
    const offset = Math.max(0, strip.scrollLeft);
    // With an end of 500, the right arrow is hidden from offset 498 on, and the left one appears
    // above 2.
    left.classList.toggle('visible', end > SLACK && offset > SLACK);
    right.classList.toggle('visible', end > SLACK && offset < end - SLACK);
  }

  function cancelMomentum(): void {
    easing.stop();
    coasting.stop();
  }

  function setScrollTarget(wanted: number, behavior: 'smooth' | 'auto' = 'smooth'): void {
    const strip = findStrip();
    if (!strip) return;
    // A target that isn't finite keeps the present aim: the old target during easing, otherwise
    // the current offset.
    const base = easing.isRunning() ? target : strip.scrollLeft;
    target = within(strip, Number.isFinite(wanted) ? wanted : base);
    if (behavior === 'smooth') {
      easing.start();
      return;
    }
    // Otherwise the next easing frame would still be pending after the jump.
    easing.stop();
    strip.scrollLeft = target;
    updateArrows();
  }

  function swallow(event: Event): void {
    event.preventDefault();
    event.stopPropagation();
  }

  function guardClicks(): void {
    clickGuard = deps.now() + CLICK_GUARD_MS;
  }

  return {
    updateArrows,
    scheduleArrows() {
      // start() ignores a running motion, so it is stopped first to wait two full frames from now.
      measuring.stop();
      framesToLayout = 2;
      measuring.start();
    },
    cancelMomentum,
    setScrollTarget,
    suppressClickUntil: () => clickGuard,

    scrollPage(direction) {
      const strip = findStrip();
      if (!strip) return;
      const page = Math.max(PAGE.least, strip.clientWidth * PAGE.share);
      setScrollTarget(strip.scrollLeft + Math.sign(direction) * page);
      paging.stop();
      paging.start();
    },

    scrollCardIntoView(card, behavior) {
      const strip = findStrip();
      if (strip) {
        // Centres the card: at 900 px with a width of 200, in a strip of 800, the target is 900 +
        // 100 - 400 = 600.
        setScrollTarget(card.offsetLeft + card.offsetWidth / 2 - strip.clientWidth / 2, behavior);
      }
    },

    startDrag(event) {
      const strip = findStrip();
      // Secondary mouse buttons don't drag; touch and the main button report 0.
      if (!strip || !isActive() || event.button > 0) return;
      cancelMomentum();
      const { pointerId, clientX } = event;
      drag = {
        pointerId,
        startX: clientX,
        lastX: clientX,
        lastTime: deps.now(),
        velocity: 0,
        moved: false,
        startTarget: event.target as Element | null,
      };
      strip.classList.add('is-dragging');
      // With capture, moves keep arriving when the pointer leaves the strip.
      strip.setPointerCapture?.(pointerId);
    },

    moveDrag(event) {
      const strip = findStrip();
      if (!strip || drag?.pointerId !== event.pointerId) return;
      const now = deps.now();
      const distance = event.clientX - drag.lastX;
      strip.scrollLeft -= distance;
      // Only the latest move counts: 12 px in 16 ms is 0.75. The minimum of 1 ms avoids a division
      // by zero when two events share a time.
      drag.velocity = distance / Math.max(1, now - drag.lastTime);
      drag.lastX = event.clientX;
      drag.lastTime = now;
      // Once set it stays set, so dragging back to the start doesn't turn into a click.
      drag.moved ||= Math.abs(event.clientX - drag.startX) > CLICK_RADIUS;
      if (drag.moved) swallow(event);
      updateArrows();
    },

    endDrag(event) {
      if (drag?.pointerId !== event.pointerId) return;
      const { velocity, moved, startTarget } = drag;
      // Cleared before anything else is called, so the arrows and the selection no longer see a
      // drag.
      drag = null;
      const strip = findStrip();
      strip?.classList.remove('is-dragging');
      if (strip?.hasPointerCapture?.(event.pointerId)) strip.releasePointerCapture(event.pointerId);
      // After a drag the browser may still send a click, which must not choose a card. Without a
      // drag the card is toggled right here, and the following click would toggle it back.
      if (moved) guardClicks();
      else if (deps.activateTarget(startTarget)) {
        guardClicks();
        swallow(event);
        return;
      }
      // The strip moves against the pointer: a velocity of -0.75 gives a speed of 13.5 px per
      // frame.
      speed = -velocity * THROW.frames;
      if (Math.abs(speed) > THROW.startsAt) coasting.start();
    },

    wheel(event) {
      const strip = findStrip();
      if (!strip || !isActive()) return;
      const { deltaX, deltaY, deltaMode } = event;
      // The larger axis wins, so an ordinary vertical wheel scrolls the strip sideways.
      const delta = Math.abs(deltaX) > Math.abs(deltaY) ? deltaX : deltaY;
      if (delta === 0) return;
      swallow(event);
      cancelMomentum();
      const { DOM_DELTA_LINE, DOM_DELTA_PAGE } = deps.wheelEvent;
      // Converts to pixels: 3 lines are 102 px, a page is the visible width, and any other mode is
      // taken as pixels.
      const units = new Map([
        [DOM_DELTA_LINE, LINE_PX],
        [DOM_DELTA_PAGE, strip.clientWidth],
      ]);
      setScrollTarget(strip.scrollLeft + delta * (units.get(deltaMode as 1 | 2) ?? 1), 'auto');
    },

    release() {
      // Pending frames must go as well, or they would act on a strip that is mounted later.
      for (const motion of [easing, coasting, paging, measuring]) motion.stop();
      drag = null;
      clickGuard = 0;
      target = 0;
      findStrip()?.classList.remove('is-dragging');
    },
  };
}
