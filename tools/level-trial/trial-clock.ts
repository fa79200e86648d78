/*
 * Runs a game's timers and frame callbacks on a counter of milliseconds instead of real time. Each
 * call of frame moves the counter, runs the due timers, then the waiting frame callbacks, and all
 * of them read the same time.
 */
import type { RuntimeEnvironment } from '../../app/scripts/runtime/runtime-environment-types';

interface Timer {
  due: number;
  callback(): void;
  periodMs?: number;
}

/** Time that passes only when it is told to: a game on it plays as fast as the machine can. */
export function createTrialClock() {
  let now = 0;
  let handles = 0;
  const timers = new Map<number, Timer>();
  let frames = new Map<number, (timeMs: number) => void>();

  function startTimer(timer: Timer): number {
    timers.set(++handles, timer);
    return handles;
  }
  // Handles start at 1, so 0 matches no timer.
  const cancelTimer = (handle?: number | null) => void timers.delete(handle ?? 0);

  function runTimers(): void {
    // The loop walks a copy: a timer started by a callback waits for the next frame, and one
    // cancelled by a callback is skipped.
    for (const [handle, timer] of [...timers]) {
      if (timer.due > now || !timers.has(handle)) continue;
      // An interval runs at most once a frame: with a period of 100, a frame from 0 to 250 calls
      // it once and sets it due at 350.
      if (timer.periodMs === undefined) timers.delete(handle);
      else timer.due = now + timer.periodMs;
      timer.callback();
    }
  }

  const environment = {
    performance: { now: () => now },
    requestFrame(callback) {
      frames.set(++handles, callback);
      return handles;
    },
    cancelFrame: (handle) => void frames.delete(handle),
    startTimeout: (callback, delayMs = 0) => startTimer({ callback, due: now + delayMs }),
    cancelTimeout: cancelTimer,
    startInterval: (callback, periodMs = 0) => startTimer({ callback, due: now + periodMs, periodMs }),
    cancelInterval: cancelTimer,
  } satisfies Partial<RuntimeEnvironment>;

  return {
    environment,
    get now() {
      return now;
    },
    /** One frame, so many milliseconds after the last one. */
    frame(deltaMs: number): void {
      now += deltaMs;
      runTimers();
      // Swapped before the calls, so a callback that requests another frame gets the next one.
      const due = frames;
      frames = new Map();
      for (const callback of due.values()) callback(now);
    },
  };
}
