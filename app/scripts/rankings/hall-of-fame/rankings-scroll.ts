/*
 * Moves the open board, either as an automatic tour or with the momentum a player gives it. The
 * tour waits, glides down frame by frame, rests at the elite wall and, at the bottom, asks for the
 * next board or starts over on a community world. Wheel, jump and pointer go through noteUser,
 * which stops the tour and lets it resume after five seconds of quiet. Tour and momentum share one
 * exact position, and each keeps hold of its pending timer or frame so that it can be cancelled.
 */
import { clamp } from '../../rules/numbers';
import type { RuntimeEnvironment, TimerHandle } from '../../runtime/runtime-environment-types';
import { type RankingsVisit, showsCommunityWorld } from './rankings-visit';

export interface RankingsScrollDeps
  extends Pick<
    RuntimeEnvironment,
    'document' | 'startTimeout' | 'cancelTimeout' | 'requestFrame' | 'cancelFrame'
  > {
  visit: RankingsVisit;
  body(): HTMLElement | null;
  isOpen(): boolean;
  /** The tour has seen the whole board. */
  showNextBoard(): void;
  /** A pending return to the menu waits anew. */
  postponeReturn(): void;
}

/** How the open board moves: by itself while nobody touches it, else as the player wants. */
export interface RankingsScroll {
  /** The tour begins after so many ms. */
  schedule(delay?: number): void;
  /** Ends the tour where it is. */
  stop(): void;
  stopMomentum(): void;
  /** The player has done something: the tour waits until nobody does. */
  noteUser(): void;
  readonly isUserInControl: boolean;
  /** Pixels of a wheel, or with `replace` the speed itself in px/s; down is positive. */
  addMomentum(deltaPx: number, options?: { replace?: boolean }): void;
  wheel(event: WheelEvent): void;
  /** One jump up (negative) or down. */
  jump(direction: number): void;
  pointerDown(): void;
  pointerMove(): void;
  pointerUp(): void;
  toTop(): void;
  /** Nobody has touched anything, and nothing moves. */
  reset(): void;
}

/**
 * In pixels per second: a frame of 16 ms moves the board by 1.92 px.
 */
const TOUR_SPEED = 120;
/**
 * A longer gap between two frames counts as 64 ms, so the tour moves by 7.68 px at most and does
 * not leap after a stall.
 */
const LONGEST_TOUR_STEP_MS = 64;
const TOUR_DELAY_MS = 3000;
const ELITE_PAUSE_MS = 3000;
/** Where the elite wall's centre comes to rest, in heights of the surface. */
const ELITE_LINE = 0.565;
const END_PAUSE_MS = 1200;
const RANKINGS_AUTO_SCROLL_RESUME_MS = 5000;

const LEAST_JUMP = 240;
/**
 * Share of the visible height: 500 px give a jump of 360, while 300 px would give 216 and are
 * raised to 240.
 */
const JUMP = 0.72;
const WHEEL_LINE = 38;
const WHEEL_PAGE = 0.82;
/**
 * Turns pixels of the wheel into px/s. 100 px add 1600, and another 100 at once end at the limit
 * of 2600.
 */
const WHEEL_GAIN = 16;
const FASTEST_ADDED = 2600;
const FASTEST_SET = 2200;
const LONGEST_MOMENTUM_STEP_MS = 48;
/**
 * What is left of the speed after 16.67 ms. The exponent in coast scales it to the real step, so
 * 33.34 ms leave 0.81 and the glide fades alike at any frame rate.
 */
const DECAY = 0.9;
const DECAY_FRAME_MS = 16.67;
const SLOWEST = 8;

/**
 * Zero when the board fits, so that clamping to it keeps the board at the top.
 */
const endOf = (body: HTMLElement): number => Math.max(0, body.scrollHeight - body.clientHeight);

export function createRankingsScroll(deps: RankingsScrollDeps): RankingsScroll {
  const { document, visit } = deps;
  let tourTimer: TimerHandle | null = null;
  let tourFrame: number | null = null;
  let hasPausedAtElite = false;
  let isUserInControl = false;
  let idleTimer: TimerHandle | null = null;
  let isPointerDown = false;
  let velocity = 0;
  let momentumFrame: number | null = null;
  let momentumTime = 0;
  /** The browser keeps whole pixels, and a slow glide moves by less. */
  let position = 0;

  // Also takes back the inline fade of a switch that was broken off, so a board cannot stay
  // invisible.
  function stop(): void {
    deps.cancelTimeout(tourTimer);
    tourTimer = null;
    if (tourFrame !== null) deps.cancelFrame(tourFrame);
    tourFrame = null;
    const body = deps.body();
    if (!body) return;
    body.style.transition = '';
    body.style.opacity = '';
  }

  function stopMomentum(): void {
    if (momentumFrame !== null) deps.cancelFrame(momentumFrame);
    momentumFrame = null;
    velocity = 0;
    momentumTime = 0;
  }

  function positionOf(body: HTMLElement): number {
    // With an exact place of 10.4 and a scrollTop of 10, 10.4 is kept. A gap of more than one
    // pixel means that something else has moved the board, and its place is taken over.
    if (Math.abs(body.scrollTop - position) > 1) position = body.scrollTop;
    return position;
  }

  function moveTo(body: HTMLElement, place: number): void {
    position = place;
    body.scrollTop = place;
  }

  /** Where the board has to stand so that the elite wall is well in view; null without one. */
  function eliteStop(body: HTMLElement): number | null {
    const wall = body.querySelector('.rankings-elite-wall');
    if (!wall) return null;
    // Rectangles are in screen pixels, and the scale leads back to those of the layout. On an
    // unscaled surface 800 px high that begins at 0, the line lies at 452; a wall centred at 700
    // asks for 248 px more.
    const surface = document.body.getBoundingClientRect();
    const scale = surface.height / document.body.offsetHeight || 1;
    const { top, height } = wall.getBoundingClientRect();
    const offset = (top + height / 2 - surface.top - surface.height * ELITE_LINE) / scale;
    return clamp(body.scrollTop + offset, 0, endOf(body));
  }

  function wait(delay: number, next: () => void): void {
    tourTimer = deps.startTimeout(() => {
      tourTimer = null;
      next();
    }, delay);
  }

  function finishBoard(): void {
    if (isUserInControl || !deps.isOpen()) return;
    if (!showsCommunityWorld(visit)) {
      deps.showNextBoard();
      return;
    }
    toTop();
    schedule();
  }

  // Null begins a new stretch: the first frame only takes the time and does not move, so a pause
  // before it is not made up for.
  function glide(lastTime: number | null): void {
    tourFrame = deps.requestFrame((time) => {
      tourFrame = null;
      const body = deps.body();
      if (!body || !deps.isOpen() || isUserInControl) {
        stop();
        return;
      }
      const step = lastTime === null ? 0 : clamp(time - lastTime, 0, LONGEST_TOUR_STEP_MS);
      const advance = (TOUR_SPEED * step) / 1000;
      const from = positionOf(body);
      const wallStop = hasPausedAtElite ? null : eliteStop(body);
      // Rests when this step reaches the wall, give or take a pixel: from 299 with a step of 2 and
      // a stop at 300 it does. Coming from further down it does not, and a stop of 0 is skipped,
      // as the wall is in view from the start.
      if (wallStop && from <= wallStop + 1 && from + advance >= wallStop - 1) {
        hasPausedAtElite = true;
        moveTo(body, wallStop);
        wait(ELITE_PAUSE_MS, () => glide(null));
        return;
      }
      const end = endOf(body);
      moveTo(body, Math.min(end, from + advance));
      // A board that fits has its end at 0 and arrives here on the first frame, so it still stands
      // for the pause.
      if (position >= end - 1) wait(END_PAUSE_MS, finishBoard);
      else glide(time);
    });
  }

  function schedule(delay = TOUR_DELAY_MS): void {
    stop();
    const body = deps.body();
    // Nothing waits for these states to pass: whoever ends one has to schedule the tour again.
    if (!body || !deps.isOpen() || isUserInControl || visit.isSwitching || visit.isLoading) return;
    // Such a board has nowhere to scroll and no successor, so the tour would only begin again and
    // again.
    if (showsCommunityWorld(visit) && endOf(body) === 0) return;
    wait(delay, () => {
      // Cleared for each tour, so one that resumes above the wall rests there again.
      hasPausedAtElite = false;
      glide(null);
    });
  }

  function noteUser(): void {
    if (visit.isSwitching) return;
    isUserInControl = true;
    stop();
    // Each sign of the player begins the five seconds anew.
    deps.cancelTimeout(idleTimer);
    idleTimer = deps.startTimeout(() => {
      idleTimer = null;
      isUserInControl = false;
      schedule(0);
    }, RANKINGS_AUTO_SCROLL_RESUME_MS);
    deps.postponeReturn();
  }

  function coast(): void {
    momentumFrame = deps.requestFrame((time) => {
      momentumFrame = null;
      const body = deps.body();
      if (!body || !deps.isOpen()) {
        stopMomentum();
        return;
      }
      // The first frame has no earlier time and counts as 1 ms. With 0 the board would not move,
      // and the comparison below would take that for a standstill and end the glide.
      const step = clamp(time - (momentumTime || time), 1, LONGEST_MOMENTUM_STEP_MS);
      momentumTime = time;
      const end = endOf(body);
      const from = positionOf(body);
      const to = clamp(from + (velocity * step) / 1000, 0, end);
      moveTo(body, to);
      // Speed that pushes against an end is dropped at once instead of fading there.
      const isAtEdge = (to <= 0 && velocity < 0) || (to >= end && velocity > 0);
      velocity = isAtEdge || to === from ? 0 : velocity * DECAY ** (step / DECAY_FRAME_MS);
      if (Math.abs(velocity) < SLOWEST) stopMomentum();
      else coast();
    });
  }

  function addMomentum(deltaPx: number, { replace = false } = {}): void {
    if (!deps.body() || !deps.isOpen() || visit.isSwitching) return;
    stop();
    velocity = replace
      ? clamp(deltaPx, -FASTEST_SET, FASTEST_SET)
      : clamp(velocity + deltaPx * WHEEL_GAIN, -FASTEST_ADDED, FASTEST_ADDED);
    noteUser();
    // A glide that is running picks up the new speed in its next frame. A second one would move
    // the board twice per frame.
    if (momentumFrame !== null) return;
    momentumTime = 0;
    coast();
  }

  function toTop(): void {
    const body = deps.body();
    if (body) moveTo(body, 0);
  }

  return {
    schedule,
    stop,
    stopMomentum,
    noteUser,
    get isUserInControl() {
      return isUserInControl;
    },
    addMomentum,

    wheel(event) {
      const body = deps.body();
      if (!body || !deps.isOpen() || !body.contains(event.target as Node)) return;
      // Otherwise the browser would scroll as well, on top of the momentum.
      event.preventDefault();
      // A deltaMode of 0 counts pixels, 1 lines and 2 pages, so three lines make 114 px.
      const unit = [1, WHEEL_LINE, body.clientHeight * WHEEL_PAGE][event.deltaMode] ?? 1;
      addMomentum(event.deltaY * unit);
    },

    jump(direction) {
      const body = deps.body();
      if (!body || !deps.isOpen() || visit.isSwitching || visit.isLoading) return;
      // A running glide would set scrollTop on each frame and work against the smooth scrolling
      // below.
      stopMomentum();
      noteUser();
      const length = Math.max(LEAST_JUMP, Math.round(body.clientHeight * JUMP));
      const top = clamp(body.scrollTop + Math.sign(direction) * length, 0, endOf(body));
      body.scrollTo({ top, behavior: 'smooth' });
    },

    pointerDown() {
      isPointerDown = true;
      stopMomentum();
      noteUser();
    },
    pointerMove() {
      // Moving the pointer counts only while it is held down; mere hovering does not stop the
      // tour.
      if (isPointerDown) noteUser();
    },
    pointerUp() {
      if (!isPointerDown) return;
      isPointerDown = false;
      noteUser();
    },

    toTop,
    // Gives control back at once, but starts no tour: that is left to the caller.
    reset() {
      stop();
      stopMomentum();
      deps.cancelTimeout(idleTimer);
      idleTimer = null;
      isUserInControl = false;
      isPointerDown = false;
    },
  };
}
