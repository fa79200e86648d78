/*
 * Assembles what a game needs to draw: one scene and camera that last as long as the runtime, and
 * the parts that mount, fit and release the stage and its renderer. Control runs in a circle that
 * ends by itself: the view lifecycle calls onResize after mounting a stage or making a renderer,
 * and onResize calls back into fitRenderer, which triggers no further resize. Recovery from a lost
 * GPU context uses the same onResize and draws with the same scene. The parts refer to one another
 * through closures, so none of these may run before the later constants are set.
 */
import { Scene } from 'three';
import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';
import type { RunMode } from '../engine/types';
import {
  type CanvasSize,
  createGameplayCameraSession,
  type GameplayCameraSession,
} from '../render/gameplay-camera';
import type { GameplayRendererOptions } from '../render/gameplay-renderer';
import {
  createGpuContextRecoverySession,
  type GpuContextRecoverySession,
} from '../render/gpu-context-recovery';
import {
  createGameplayLayoutController,
  type GameplayLayoutController,
  type GameplayLayoutDeps,
} from './gameplay-layout';
import {
  createGameplayResourceLifecycle,
  type GameplayGpuSources,
  type GameplayResourceLifecycle,
  type GameplayStageBindings,
} from './gameplay-resource-lifecycle';
import { createGameplayViewLifecycle, type GameplayViewLifecycle } from './gameplay-view-lifecycle';

export interface GameplayRenderRuntimeDeps
  extends Pick<RuntimeEnvironment, 'document' | 'requestFrame' | 'cancelFrame'>,
    Pick<
      GameplayLayoutDeps,
      | 'getComputedStyle'
      | 'gameWidth'
      | 'gameHeight'
      | 'cameraHeight'
      | 'frameSlice'
      | 'minBoardCols'
      | 'maxBoardCols'
      | 'ensureVersusView'
    > {
  THREE: GameplayRendererOptions['THREE'];
  window: Pick<Window, 'devicePixelRatio'>;
  console: Pick<Console, 'error' | 'info'>;
  botRunner: boolean;
  maxPixelRatio: number;
  /** No game is ever played on a phone. */
  isMobile: boolean;
  /**
   * Asked for again at each use, so the sources and the bindings may be created after this
   * runtime, as long as they exist when a stage is mounted or a renderer released.
   */
  gpu(): GameplayGpuSources;
  bindings(): GameplayStageBindings;
  bindPointer(): void;
  language(): string;
  runMode: Pick<RunMode, 'running' | 'paused'>;
  resumeGameplay(): void;
  /**
   * This accessor and the ones below are passed on as bare functions under other names. They must
   * not rely on `this` being the object they were supplied in.
   */
  cols: GameplayLayoutDeps['getCols'];
  versus: GameplayLayoutDeps['getVersusMode'];
  deathmatch: GameplayLayoutDeps['getDeathmatchMode'];
  levelConfig: GameplayLayoutDeps['getLevelConfig'];
  opponentBoardCols: GameplayLayoutDeps['getOpponentBoardCols'];
  resizeStartCubes(): void;
}

/** The scene and camera of a runtime instance, and the stage and renderer that come and go with its games. */
export interface GameplayRenderRuntime {
  readonly scene: Scene;
  readonly camera: GameplayCameraSession;
  readonly resourceLifecycle: GameplayResourceLifecycle;
  readonly viewLifecycle: GameplayViewLifecycle;
  readonly webglRecovery: GpuContextRecoverySession;
  readonly layout: GameplayLayoutController;
  canvasSize(): CanvasSize;
  buildCamera(): void;
  /** Fits the canvas, the camera, the frame and the boards to the page. */
  onResize(): void;
}

export function createGameplayRenderRuntime(deps: GameplayRenderRuntimeDeps): GameplayRenderRuntime {
  const { document, botRunner, runMode } = deps;
  const scene = new Scene();
  const camera = createGameplayCameraSession({ height: deps.cameraHeight });

  const resourceLifecycle = createGameplayResourceLifecycle({
    botRunner,
    getGpu: deps.gpu,
    getBindings: deps.bindings,
    bindPointer: deps.bindPointer,
  });
  // The spread works because the resource lifecycle's methods use closures and never `this`.
  const viewLifecycle = createGameplayViewLifecycle({
    ...resourceLifecycle,
    document,
    window: deps.window,
    THREE: deps.THREE,
    botRunner,
    maxPixelRatio: deps.maxPixelRatio,
    resize: onResize,
  });
  const webglRecovery = createGpuContextRecoverySession({
    document,
    console: deps.console,
    requestFrame: deps.requestFrame,
    cancelFrame: deps.cancelFrame,
    getLanguage: deps.language,
    // Read through the getter at each call, since the renderer is replaced after a release and is
    // null in between.
    getRenderer: () => viewLifecycle.renderer,
    pauseForLoss() {
      // Writes to the shared run mode, so whoever else holds that object sees the game stop.
      // Getting going again is left to resumeGameplay.
      runMode.running = false;
    },
    resize: onResize,
    isBotRunner: () => botRunner,
    // The assertion relies on buildCamera having run, which happens before this factory returns.
    render: (renderer) => renderer.render(scene, camera.camera!),
    resumeGameplay: deps.resumeGameplay,
  });
  const layout = createGameplayLayoutController({
    document,
    getComputedStyle: deps.getComputedStyle,
    gameWidth: deps.gameWidth,
    gameHeight: deps.gameHeight,
    cameraHeight: deps.cameraHeight,
    frameSlice: deps.frameSlice,
    minBoardCols: deps.minBoardCols,
    maxBoardCols: deps.maxBoardCols,
    getCols: deps.cols,
    getVersusMode: deps.versus,
    getDeathmatchMode: deps.deathmatch,
    getLevelConfig: deps.levelConfig,
    getOpponentBoardCols: deps.opponentBoardCols,
    ensureVersusView: deps.ensureVersusView,
  });

  function buildCamera(): void {
    camera.build(layout.canvasSize());
  }

  function onResize(): void {
    // The camera has its own build step at creation, so a phone still gets one although it never
    // passes this line.
    if (deps.isMobile) return;
    // Measured once, so that the renderer and the camera get the same proportions. The frame comes
    // after the renderer has been fitted and measures again by itself.
    const size = layout.canvasSize();
    viewLifecycle.fitRenderer(size);
    camera.build(size);
    deps.resizeStartCubes();
    layout.resizeGameFrame();
    layout.layoutVersusBoards();
  }

  // Both calls must stay below the creation of layout: onResize and buildCamera are hoisted, but
  // reading layout any earlier would throw. At this point a browser game without a renderer only
  // has its camera and page layout fitted.
  buildCamera();
  onResize();

  return {
    scene,
    camera,
    resourceLifecycle,
    viewLifecycle,
    webglRecovery,
    layout,
    canvasSize: layout.canvasSize,
    buildCamera,
    onResize,
  };
}
