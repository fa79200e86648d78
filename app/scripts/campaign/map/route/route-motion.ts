/*
 * Moves the route by one of two means: a chase, which steps frame by frame towards a target that
 * may change, and a slide, which is a browser animation with a promise. Both begin or end by
 * writing a plain inline offset, so that the next movement can start from what the computed
 * transform says. The chase state, the open slides and the timers live in the closure, and
 * stopping clears all of them. Freezing ends the movement but leaves scheduled timers alone.
 */
import type { RuntimeEnvironment, TimerHandle } from '../../../runtime/runtime-environment-types';
import type { CampaignRouteMotion } from '../types';
import { campaignSetRouteX, campaignTranslateXFromTransform, cancelAnimationsOf } from './route-geometry';

export interface CampaignRouteMotionDeps
  extends Pick<RuntimeEnvironment, 'requestFrame' | 'cancelFrame' | 'startTimeout' | 'cancelTimeout'> {
  computedStyle(element: Element): Pick<CSSStyleDeclaration, 'transform'>;
  /** Levels are being chosen. The chase ends when they no longer are. */
  isPracticeMode(): boolean;
}

const CHASE_TIME_CONSTANT_MS = 185;
const FIRST_STEP_MS = 16;
/** A frame that came late moves the route no further than this long would. */
const LONGEST_STEP_MS = 48;
const ARRIVED_PX = 0.35;
const FINISH_GRACE_MS = 80;

export function createCampaignRouteMotion(deps: CampaignRouteMotionDeps): CampaignRouteMotion {
  const { requestFrame, cancelFrame, startTimeout, cancelTimeout } = deps;
  const timers = new Set<TimerHandle>();
  // One function for each unsettled slide; calling it settles that slide as not arrived.
  const slideEnds = new Set<() => void>();
  let chaseFrame = 0;
  let chased: HTMLElement | null = null;
  let chaseTarget = 0;
  // Zero until the chase has made its first step, which then counts as 16 ms.
  let lastStepAt = 0;

  const offsetOf = (route: HTMLElement) =>
    campaignTranslateXFromTransform(deps.computedStyle(route).transform);

  function schedule(callback: () => void, delayMs: number): TimerHandle {
    const timer = startTimeout(() => {
      timers.delete(timer);
      callback();
    }, delayMs);
    timers.add(timer);
    return timer;
  }

  function endChase(): void {
    if (chaseFrame) cancelFrame(chaseFrame);
    chaseFrame = 0;
    chased = null;
  }

  function endSlides(): void {
    // Goes through a copy, because each end removes itself from the set.
    for (const end of [...slideEnds]) end();
  }

  /** Whatever moves the route ends where it has brought it. */
  function pin(route: HTMLElement): number {
    // Must be read first: ending a slide cancels its animation, and the computed transform would
    // no longer show the place reached.
    const x = offsetOf(route);
    endSlides();
    cancelAnimationsOf(route);
    route.classList.remove('is-idle-scroll');
    campaignSetRouteX(route, x);
    return x;
  }

  function chaseStep(now: number): void {
    chaseFrame = 0;
    if (!chased?.isConnected || !deps.isPracticeMode()) {
      chased = null;
      return;
    }
    const elapsed = lastStepAt ? Math.min(LONGEST_STEP_MS, now - lastStepAt) : FIRST_STEP_MS;
    lastStepAt = now;
    const difference = chaseTarget - offsetOf(chased);
    // The way left shrinks by the same share for the same time, whatever the frame rate: of 1000
    // px, about 917 are left after 16 ms.
    const left = difference * Math.exp(-elapsed / CHASE_TIME_CONSTANT_MS);
    const arrived = Math.abs(left) < ARRIVED_PX;
    campaignSetRouteX(chased, arrived ? chaseTarget : chaseTarget - left);
    if (arrived) chased = null;
    else chaseFrame = requestFrame(chaseStep);
  }

  return {
    schedule,

    stop() {
      endChase();
      endSlides();
      for (const timer of timers) cancelTimeout(timer);
      timers.clear();
    },

    freeze(route) {
      if (!route) return 0;
      endChase();
      return pin(route);
    },

    async chase(route, targetX) {
      if (!route) return;
      pin(route);
      chased = route;
      chaseTarget = targetX;
      // A frame already pending serves the new target too. Its last time is kept, so the chase
      // goes on without a fresh first step.
      if (chaseFrame) return;
      lastStepAt = 0;
      chaseFrame = requestFrame(chaseStep);
    },

    animate(route, fromX, targetX, { duration, easing, fill = 'both', fallbackMs }) {
      if (!route) return Promise.resolve(false);
      return new Promise((resolve) => {
        const slide = route.animate?.(
          [{ transform: `translateX(${fromX}px)` }, { transform: `translateX(${targetX}px)` }],
          { duration, easing, fill },
        );
        const settle = (finished: boolean): void => {
          // The finish event, the fallback timer and an interruption may all call this; only the
          // first finds its entry in the set.
          if (!slideEnds.delete(cancel)) return;
          timers.delete(fallback);
          cancelTimeout(fallback);
          slide?.removeEventListener('finish', finish);
          const arrived = finished && route.isConnected;
          // The target is written before the animation is cancelled, or the route would fall back
          // to its older inline offset.
          if (arrived) campaignSetRouteX(route, targetX);
          slide?.cancel();
          resolve(arrived);
        };
        const cancel = () => settle(false);
        const finish = () => settle(true);
        slideEnds.add(cancel);
        slide?.addEventListener('finish', finish);
        const fallback = schedule(finish, fallbackMs ?? duration + FINISH_GRACE_MS);
      });
    },
  };
}
