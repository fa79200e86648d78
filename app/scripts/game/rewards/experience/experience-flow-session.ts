import type { RuntimeEnvironment, TimerHandle } from '../../../runtime/runtime-environment-types';

export interface ExperienceFlowSessionDeps
  extends Pick<RuntimeEnvironment, 'startTimeout' | 'cancelTimeout'> {
  AbortSource: new () => AbortController;
}

/** Everything that the choice of cards still has to do later. One release ends all of it. */
export interface ExperienceFlowSession {
  schedule(callback: () => void, delayMs: number): TimerHandle;
  /** Schedules what follows a choice: play waits for it. */
  scheduleBeforePlay(callback: () => void, delayMs: number): TimerHandle;
  /** False for a timer that isn't its own, or is over. */
  cancel(handle: TimerHandle | null): boolean;
  /**
   * Answers true once `load` is through, and false when it fails, takes too long or isn't wanted any more.
   * Never fails itself.
   */
  waitForAssets(
    load: (signal: AbortSignal) => unknown,
    timeoutMs: number,
    onError?: (error: unknown) => void,
  ): Promise<boolean>;
  release(): void;
  /** Changes with every release: who finds another one than at the start has been overtaken. */
  readonly generation: number;
  /** A choice is over, and what follows it is on its way. */
  readonly playWaits: boolean;
  readonly pendingTimers: number;
  readonly pendingAssets: number;
}

export function createExperienceFlowSession(deps: ExperienceFlowSessionDeps): ExperienceFlowSession {
  const { startTimeout, cancelTimeout, AbortSource } = deps;
  const timers = new Set<TimerHandle>();
  /** Those of the timers for which play waits. */
  const beforePlay = new Set<TimerHandle>();
  const aborts = new Set<() => void>();
  let generation = 0;

  function forget(handle: TimerHandle): boolean {
    beforePlay.delete(handle);
    return timers.delete(handle);
  }

  function schedule(callback: () => void, delayMs: number): TimerHandle {
    const handle = startTimeout(() => {
      forget(handle);
      callback();
    }, delayMs);
    timers.add(handle);
    return handle;
  }

  function cancel(handle: TimerHandle | null): boolean {
    if (handle === null || !forget(handle)) return false;
    cancelTimeout(handle);
    return true;
  }

  return Object.freeze<ExperienceFlowSession>({
    schedule,
    scheduleBeforePlay(callback, delayMs) {
      const handle = schedule(callback, delayMs);
      beforePlay.add(handle);
      return handle;
    },
    cancel,
    waitForAssets: (load, timeoutMs, onError) =>
      new Promise((resolve) => {
        const source = new AbortSource();
        const settle = (isLoaded: boolean) => {
          if (!aborts.delete(abort)) return;
          cancel(deadline);
          resolve(isLoaded);
        };
        const abort = () => {
          source.abort();
          settle(false);
        };
        aborts.add(abort);
        const deadline = schedule(abort, timeoutMs);
        Promise.resolve()
          .then(() => (aborts.has(abort) ? load(source.signal) : undefined))
          .then(
            () => settle(true),
            (error) => {
              if (aborts.has(abort)) onError?.(error);
              settle(false);
            },
          );
      }),
    release() {
      generation++;
      for (const abort of [...aborts]) abort();
      for (const handle of [...timers]) cancel(handle);
    },
    get generation() {
      return generation;
    },
    get playWaits() {
      return beforePlay.size > 0;
    },
    get pendingTimers() {
      return timers.size;
    },
    get pendingAssets() {
      return aborts.size;
    },
  });
}
