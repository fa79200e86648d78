import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';

type Timers = Pick<RuntimeEnvironment, 'startTimeout' | 'cancelTimeout'>;

/** Waits for something that may never come. True when it came, or failed, within the time. Never rejects. */
export function arrivesWithin(
  work: PromiseLike<unknown>,
  limitMs: number,
  { startTimeout, cancelTimeout }: Timers,
): Promise<boolean> {
  return new Promise((resolve) => {
    const timer = startTimeout(() => resolve(false), limitMs);
    const arrived = () => {
      cancelTimeout(timer);
      resolve(true);
    };
    work.then(arrived, arrived);
  });
}
