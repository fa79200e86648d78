import type { RuntimeEnvironment, TimerHandle } from '../../runtime/runtime-environment-types';

export type TimerFacilities = Pick<RuntimeEnvironment, 'startTimeout' | 'cancelTimeout'>;

/** Every timer and wait of a capture, so that one cancel ends them all. */
export interface CaptureTimers {
  timeout(callback: () => void, delay: number): TimerHandle;
  wait(ms: number): Promise<void>;
  /** Waits for the work, but no longer than a positive limit. */
  bounded(work: Promise<unknown>, limitMs?: number): Promise<unknown>;
  clearTimeouts(): void;
  /** Whoever waits goes on at once, to find the capture ended. */
  releaseWaits(): void;
}

export function createCaptureTimers({ startTimeout, cancelTimeout }: TimerFacilities): CaptureTimers {
  const timers = new Set<TimerHandle>();
  const releases = new Set<() => void>();

  function startWait(ms: number): { ended: Promise<void>; release(): void } {
    let release = () => {};
    const ended = new Promise<void>((resolve) => {
      const timer = startTimeout(() => release(), ms);
      release = () => {
        cancelTimeout(timer);
        releases.delete(release);
        resolve();
      };
      releases.add(release);
    });
    return { ended, release };
  }

  return {
    timeout(callback, delay) {
      const timer = startTimeout(() => {
        timers.delete(timer);
        callback();
      }, delay);
      timers.add(timer);
      return timer;
    },
    wait: (ms) => startWait(ms).ended,
    bounded(work, limitMs = 0) {
      if (limitMs <= 0) return work;
      const limit = startWait(limitMs);
      return Promise.race([work, limit.ended]).finally(limit.release);
    },
    clearTimeouts() {
      for (const timer of timers) cancelTimeout(timer);
      timers.clear();
    },
    releaseWaits() {
      for (const release of releases) release();
    },
  };
}
