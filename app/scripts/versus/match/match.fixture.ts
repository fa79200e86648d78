import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';

/** Looked up for each call, so that they follow a faked clock. */
export const timers: Pick<RuntimeEnvironment, 'startTimeout' | 'cancelTimeout'> = {
  startTimeout: (callback, delayMs) => Number(setTimeout(callback, delayMs)),
  cancelTimeout: (timer) => clearTimeout(timer ?? undefined),
};
