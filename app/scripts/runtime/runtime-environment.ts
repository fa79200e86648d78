import { pageStore } from './page-store';
import type { RuntimeEnvironment, RuntimeWindow } from './runtime-environment-types';

/** The page's own window. Every instance of the game runs on it, a bot's included. */
export const QUORRAVEL_HOST_WINDOW = globalThis.window as RuntimeWindow;

/** What a host may put in place of the page's own facilities when it creates a runtime instance. */
export type RuntimeEnvironmentOverrides = Partial<Omit<RuntimeEnvironment, 'fetch'>> & {
  /** Ends the resources that the host lent to the instance; called last when the instance is disposed. */
  dispose?: () => void;
};

/** The facilities that one runtime instance works with: the host's overrides, else those of its window. */
export function resolveRuntimeEnvironment(
  overrides: RuntimeEnvironmentOverrides = {},
  hostWindow: RuntimeWindow = QUORRAVEL_HOST_WINDOW,
): RuntimeEnvironment {
  const page = overrides.window || hostWindow;
  return {
    window: page,
    document: overrides.document || page.document,
    parent: overrides.parent || page.parent,
    location: overrides.location || page.location,
    persistentStore: overrides.persistentStore || pageStore(page, 'localStorage'),
    windowStore: overrides.windowStore || pageStore(page, 'sessionStorage'),
    navigator: overrides.navigator || page.navigator,
    performance: overrides.performance || page.performance,
    crypto: overrides.crypto || page.crypto,
    requestFrame: overrides.requestFrame || page.requestAnimationFrame.bind(page),
    cancelFrame: overrides.cancelFrame || page.cancelAnimationFrame.bind(page),
    startTimeout:
      overrides.startTimeout || (page.setTimeout.bind(page) as RuntimeEnvironment['startTimeout']),
    cancelTimeout:
      overrides.cancelTimeout || (page.clearTimeout.bind(page) as RuntimeEnvironment['cancelTimeout']),
    startInterval:
      overrides.startInterval || (page.setInterval.bind(page) as RuntimeEnvironment['startInterval']),
    cancelInterval:
      overrides.cancelInterval || (page.clearInterval.bind(page) as RuntimeEnvironment['cancelInterval']),
    enqueueMicrotask: overrides.enqueueMicrotask || page.queueMicrotask.bind(page),
    // Looked up at each call: the desktop shell replaces the window's request function after this moment.
    fetch: (...request) => page.fetch(...request),
    ZUZeziz: overrides.ZUZeziz || page.ZUZeziz,
  };
}
