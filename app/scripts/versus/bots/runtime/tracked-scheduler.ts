/*
 * Wraps the page's scheduling functions so that one `close` ends all that was started through
 * them. Timeouts, intervals and frames each get a `track` of their own, which keeps the handles
 * still pending. Microtasks have no handle, so they check the shared `closed` flag when they run.
 */
import type { TimerHandle } from '../../../runtime/runtime-environment-types';

type Callback = (...values: unknown[]) => void;
type StartTimer = (callback: Callback, delayMs?: number, ...values: unknown[]) => TimerHandle;
type Cancel = (handle: TimerHandle | null | undefined) => void;

/** The page's timers, frames and microtasks, lent so that all can be ended in one stroke. */
export interface TrackedScheduler {
  readonly closed: boolean;
  startTimeout: StartTimer;
  cancelTimeout: Cancel;
  startInterval: StartTimer;
  cancelInterval: Cancel;
  requestFrame(callback: (timeMs: number) => void): number;
  cancelFrame: Cancel;
  enqueueMicrotask(callback: () => void): void;
  /** Nothing that was scheduled runs any more, and whatever is asked for later gets the handle 0. */
  close(): void;
}

export function createTrackedScheduler(page: Window): TrackedScheduler {
  let closed = false;

  function track(cancelOnPage: (handle: number) => void, { repeats = false } = {}) {
    const handles = new Set<number>();
    const cancel: Cancel = (handle) => {
      // Only a pending handle of the same kind reaches the page. Null, 0, a second cancel or a
      // handle from elsewhere does nothing.
      if (handle && handles.delete(handle)) cancelOnPage(handle);
    };
    return {
      cancel,
      cancelAll: () => handles.forEach(cancel),
      start<Values extends unknown[]>(
        callback: (...values: Values) => void,
        schedule: (run: (...values: Values) => void) => number,
      ): number {
        if (closed) return 0;
        const handle = schedule((...values) => {
          // A timeout or frame runs once, so its handle goes before the callback; otherwise the
          // set would grow with every frame. An interval keeps its handle until it is cancelled.
          if (!repeats) handles.delete(handle);
          if (!closed) callback(...values);
        });
        handles.add(handle);
        return handle;
      },
    };
  }

  const timeouts = track((handle) => page.clearTimeout(handle));
  const intervals = track((handle) => page.clearInterval(handle), { repeats: true });
  const frames = track((handle) => page.cancelAnimationFrame(handle));

  return {
    // A getter, so code that holds the scheduler sees the change made by `close`.
    get closed() {
      return closed;
    },
    startTimeout: (callback, delayMs = 0, ...values) =>
      timeouts.start(callback, (run) => page.setTimeout(run, delayMs, ...values)),
    cancelTimeout: timeouts.cancel,
    startInterval: (callback, periodMs = 0, ...values) =>
      intervals.start(callback, (run) => page.setInterval(run, periodMs, ...values)),
    cancelInterval: intervals.cancel,
    requestFrame: (callback) => frames.start(callback, (run) => page.requestAnimationFrame(run)),
    cancelFrame: frames.cancel,
    enqueueMicrotask(callback) {
      if (!closed) page.queueMicrotask(() => closed || callback());
    },
    close() {
      // The flag goes first: it refuses new requests and silences queued microtasks, which the
      // cancelling below can't reach. A second close finds the sets empty.
      closed = true;
      for (const kind of [timeouts, intervals, frames]) kind.cancelAll();
    },
  };
}
