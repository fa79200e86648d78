import { resolveRuntimeEnvironment } from '../runtime/runtime-environment';
import type { RuntimeEnvironment, RuntimeWindow } from '../runtime/runtime-environment-types';

/** The test's page, with timers and a clock that follow the fake ones. */
export const clockedPage = (): RuntimeEnvironment =>
  resolveRuntimeEnvironment({
    window: window as RuntimeWindow,
    performance: { now: () => Date.now() },
    startTimeout: (callback, ms) => Number(setTimeout(callback, ms)),
    cancelTimeout: (handle) => clearTimeout(handle ?? undefined),
    startInterval: (callback, ms) => Number(setInterval(callback, ms)),
    cancelInterval: (handle) => clearInterval(handle ?? undefined),
  });
