/*
 * Builds the parts that show a world and lead into a game, and returns them as one object. They
 * all draw on the same ports, and two of them also need parts built earlier: the controller works
 * through the frame and HUD views, and the launcher through the transition and the controller.
 * That fixes the order of construction.
 */
import {
  type BootLoadingController,
  type BuildInfo,
  createBootLoadingController,
} from '../../runtime/boot-loading';
import { extendPorts } from '../../runtime/extend-ports';
import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';
import {
  createGameplayLauncher,
  type GameplayLauncher,
  type GameplayLauncherDeps,
} from './gameplay-launcher';
import { createGameplayTransitionController, type GameplayTransitionController } from './gameplay-transition';
import { createWorldHudView, type WorldHudView, type WorldHudViewDeps } from './hud/world-hud-view';
import { createWorldFrameView, type WorldFrameView, type WorldFrameViewDeps } from './world-frame-view';
import {
  createWorldUiController,
  type WorldUiController,
  type WorldUiControllerDeps,
} from './world-ui-controller';

/** Most of it is read when it is needed, so that no game keeps the world of the one before. */
export interface WorldPresentationApi
  extends Pick<RuntimeEnvironment, 'document' | 'window' | 'startTimeout' | 'cancelTimeout'>,
    WorldFrameViewDeps,
    WorldHudViewDeps,
    Omit<WorldUiControllerDeps, 'window' | 'frame' | 'hud' | 'levelAssets'>,
    Omit<GameplayLauncherDeps, 'transition' | 'worldUi' | 'console'> {
  buildInfo: BuildInfo;
}

/** What shows the worlds, and the way into a game. */
export interface WorldPresentationRuntime {
  readonly frame: WorldFrameView;
  readonly hud: WorldHudView;
  readonly worldUi: WorldUiController;
  readonly transition: GameplayTransitionController;
  readonly launcher: GameplayLauncher;
  readonly bootLoading: BootLoadingController;
}

export function createWorldPresentationRuntime(api: WorldPresentationApi): WorldPresentationRuntime {
  const frame = createWorldFrameView(api);
  const hud = createWorldHudView(api);
  // Hands over the same two views that are returned below, so the controller and outside callers
  // work on one frame cache and one HUD.
  const worldUi = createWorldUiController(extendPorts(api, { frame, hud }));
  const transition = createGameplayTransitionController(api);
  // The console comes from the window that was passed in, not from the global scope.
  const launcher = createGameplayLauncher(
    extendPorts(api, { transition, worldUi, console: api.window.console }),
  );
  const bootLoading = createBootLoadingController(api);
  // Freezing keeps the parts from being swapped; their own state can still change.
  return Object.freeze({ frame, hud, worldUi, transition, launcher, bootLoading });
}
