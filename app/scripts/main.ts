// The page's one module: it makes the music and starts the player's own game.
import { version } from '../../package.json';
import { startPageRuntime } from './app/page-runtime';
import { showTitleStage } from './app/title-stage';
import { createMusicEngine } from './audio/music-engine';
import { resolveRuntimeEnvironment } from './runtime/runtime-environment';
import type { RuntimeWindow } from './runtime/runtime-environment-types';

const page = window as RuntimeWindow;
page.ZUZeziz = createMusicEngine({
  startTimeout: (callback, delayMs) => page.setTimeout(callback, delayMs),
  cancelTimeout: (handle) => page.clearTimeout(handle ?? undefined),
});

// A failed start is left uncaught, so that the error reporter hears of it.
void startPageRuntime({
  window: page,
  version,
  showTitle: () => showTitleStage(resolveRuntimeEnvironment()),
  loadComposition: async () => (await import('./app/composition-root')).createQuorravelRuntimeComposition,
});
