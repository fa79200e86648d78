import type { RuntimeEnvironment, TimerHandle } from '../runtime/runtime-environment-types';

export interface FocusRecoveryDeps extends Pick<RuntimeEnvironment, 'startTimeout' | 'cancelTimeout'> {
  /** When to try, in ms after the focus came back. */
  delays?: readonly number[];
  isVisible(): boolean;
  hasFocus(): boolean;
  setFocused(value: boolean): void;
  /** Tells whether there was anything to bring back. */
  restore(): boolean;
  isContextRunning(): boolean;
  /** The last try of a series found everything running. */
  onRestored(): void;
}

export interface FocusRecoveryScheduler {
  /** Starts a new series of tries in place of the one before. */
  schedule(): void;
  cancel(): void;
}

/** Repairs a focus that the platform reported late or out of order by trying again a few times. */
export function createFocusRecoveryScheduler(deps: FocusRecoveryDeps): FocusRecoveryScheduler {
  const { delays = [80, 260, 600] } = deps;
  const timers = new Set<TimerHandle>();
  let generation = 0;

  function cancel(): void {
    generation += 1;
    for (const timer of timers) deps.cancelTimeout(timer);
    timers.clear();
  }

  function attempt(isLast: boolean): void {
    if (!deps.isVisible()) return;
    if (deps.hasFocus()) deps.setFocused(true);
    const restored = deps.restore();
    if (isLast && restored && deps.isContextRunning()) deps.onRestored();
  }

  return {
    schedule() {
      cancel();
      const series = generation;
      delays.forEach((delay, index) => {
        const timer = deps.startTimeout(() => {
          timers.delete(timer);
          if (series === generation) attempt(index === delays.length - 1);
        }, delay);
        timers.add(timer);
      });
    },
    cancel,
  };
}
