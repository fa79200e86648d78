/*
 * Puts together the logical viewport, the resize session, the idle texture painter and the
 * gameplay render runtime, and returns what the rest of the game needs of them. The viewport is
 * scaled first, because the later parts measure the page. The resize session is built before the
 * runtime it notifies, so it is installed only at the end. Values that can change or appear later
 * are passed as functions and read at each use.
 */
import { WebGLRenderer } from 'three';
import { createIdlePainter } from '../../../game/render/textures/idle-painter';
import { FRAME_SLICE_SRC } from '../../../game/stage/frame-slices';
import { createGameplayRenderRuntime } from '../../../game/stage/gameplay-render-runtime';
import { configuredStandardTypes } from '../../../rules/block-table';
import { createLogicalViewport } from '../../../runtime/logical-viewport';
import { createStableResizeSession } from '../../../runtime/stable-resize';
import type { RenderRuntimeComposition, RenderRuntimeCompositionPorts } from '../../ports/render-runtime';

/** The dark pane behind the board, the lines between its cells and the line around it. */
export const BOARD_BACKGROUND_COLOR = 0x050507;
export const BOARD_BACKGROUND_ALPHA = 0.72;
/**
 * The lines between the cells are kept fainter than the line around the board: 0.045 against 0.1.
 */
export const BOARD_GRID_ALPHA = 0.045;
export const BOARD_EDGE_ALPHA = 0.1;

export function createRenderRuntimeComposition(api: RenderRuntimeCompositionPorts): RenderRuntimeComposition {
  const { document, window, startTimeout, cancelTimeout } = api;
  // Read once for the viewport, the resize session and the runtime, so all three agree on the kind
  // of client.
  const isMobile = api.IS_MOBILE_CLIENT;

  const viewport = createLogicalViewport({
    document,
    window,
    width: api.GAME_W,
    height: api.GAME_H,
    isMobile,
  });
  // What follows measures the page.
  viewport.applyScale();

  // Only created here. The callbacks lead to the runtime, the editor, the campaign route and the
  // inventory, and the runtime does not exist yet at this point.
  const stableResize = createStableResizeSession({
    window,
    document,
    startTimeout,
    cancelTimeout,
    isMobile: () => isMobile,
    applyScale: viewport.applyScale,
    // The runtime is a constant declared below. The function delays the lookup; passing
    // runtime.onResize itself would throw here.
    onResize: () => runtime.onResize(),
    // If the page has no start screen, the optional chain gives undefined and the editor counts as
    // closed.
    editorOpen: () => document.getElementById('start-screen')?.classList.contains('editor-open') ?? false,
    scheduleEditorResize: () => api._editorScheduleResizeCells(),
    scheduleCampaignRoute: () => api.scheduleCampaignRouteLayout(),
    // Asks for the indicator to be moved immediately.
    snapInventorySelection: () => api._syncInventorySelectionIndicator({ immediate: true }),
  });

  const idlePainter = createIdlePainter({
    window,
    startTimeout,
    cancelTimeout,
    // Two textures for each configured type, glow before lucky, so 5 types give 10 entries. The
    // list is made at each call and follows the current number of active types.
    wanted: () =>
      configuredStandardTypes(api.activeTypeCount()).flatMap((type) => [
        api.blockGlowTextures[type],
        api.blockLuckyTextures[type],
      ]),
  });

  // Fixed sizes and limits are passed as values, and everything that depends on the run, the level
  // or the opponent as a function.
  const runtime = createGameplayRenderRuntime({
    THREE: { WebGLRenderer },
    document,
    window,
    console: window.console,
    getComputedStyle: api.computedStyle,
    requestFrame: api.requestFrame,
    cancelFrame: api.cancelFrame,
    botRunner: api._botRunnerMode,
    maxPixelRatio: api.MAX_GAME_PIXEL_RATIO,
    gameWidth: api.GAME_W,
    gameHeight: api.GAME_H,
    cameraHeight: api.CAM_H,
    frameSlice: FRAME_SLICE_SRC,
    minBoardCols: api.MIN_BOARD_COLS,
    maxBoardCols: api.MAX_BOARD_COLS,
    isMobile,
    // Collected on demand, so textures and views put on the ports after this composition is made
    // are still found.
    gpu: () => ({
      gridVisuals: api._boardGridVisuals,
      blockTextures: api.blockTextures,
      blockSymbolTextures: api.blockSymbolTextures,
      blockGlowTextures: api.blockGlowTextures,
      blockLuckyTextures: api.blockLuckyTextures,
      blockOrientationTextures: api.blockOrientationTextures,
      blockOrientationLuckyTextures: api.blockOrientationLuckyTextures,
      hiddenRewardHoleTextures: api.hiddenRewardHoleTextures,
      hiddenRewardGearObjectTextures: api.hiddenRewardGearObjectTextures,
      textureRefs: api._textureRefs,
      materials: api._blockMaterials.sharedMaterials,
      BOX: api.BOX,
      EDGE_GEO: api.EDGE_GEO,
      PLANE_GEO: api.PLANE_GEO,
      SHARD_GEO: api.SHARD_GEO,
      secretRevealView: api._secretRevealView,
      hookShieldView: api._hookShieldView,
      portalGlowView: api._portalGlowView,
      gearOrientationView: api._gearOrientationView,
      versusParasiteView: api._versusParasiteView,
    }),
    // Must not be called while the runtime is still being created: it reads the runtime's own
    // webglRecovery, and the constant has no value until the creating call returns.
    bindings: () => ({
      horizontalInputSession: api._horizontalInputSession,
      heldGameplayInput: api._heldGameplayInput,
      gameplayKeyboardHolds: api._gameplayKeyboardHolds,
      effectResizeSession: api._effectResizeSession,
      idlePainter,
      cursedStatueSpread: api._cursedStatueSpread,
      cursedStatueEffects: api._cursedStatueEffects,
      magicMirrorReflectionView: api._magicMirrorReflectionView,
      versusMissionTransferView: api._versusMissionTransferView,
      gameplayCanvasPointer: api._gameplayCanvasPointer,
      webglRecovery: runtime.webglRecovery,
    }),
    bindPointer: () => api._bindGameplayCanvasPointer(),
    // Asked for at each use, so a change of language is picked up without building the runtime
    // again.
    language: () => api._languagePreferences.language,
    runMode: api._runMode,
    resumeGameplay: api.resumeGameplayIfNotPaused,
    cols: () => api._boardDimensions.cols,
    versus: () => api._runMode.versus,
    deathmatch: () => api._isDeathmatchMode(),
    levelConfig: () => api._runProgress.activeLevelConfig,
    // Undefined while there is no level context for the opponent, so the runtime has to cope
    // without a width.
    opponentBoardCols: () => api._versusOpponentUiSession.levelContext()?.slotCols,
    ensureVersusView: () => api._gameplayModeViews.ensureVersus(),
    resizeStartCubes: api.resizeStartCubes,
  });
  const { viewLifecycle } = runtime;

  // The names under which the other assemblies find the renderer, the camera and the page
  // measurements. The board's colours are passed along so that they can be had from the ports as
  // well as by import.
  const composition: RenderRuntimeComposition = {
    BOARD_BACKGROUND_COLOR,
    BOARD_BACKGROUND_ALPHA,
    BOARD_GRID_ALPHA,
    BOARD_EDGE_ALPHA,
    scene: runtime.scene,
    _gameplayCamera: runtime.camera,
    _gameplayViewLifecycle: viewLifecycle,
    _webglRecovery: runtime.webglRecovery,
    _gameplayLayout: runtime.layout,
    _stableResizeSession: stableResize,
    // This and the four below call through the lifecycle object and return what it returns. The
    // renderer and the stage are ensured and released separately.
    _ensureGameplayRenderer: () => viewLifecycle.ensureRenderer(),
    _releaseGameplayRenderer: () => viewLifecycle.releaseRenderer(),
    _ensureGameplayStage: () => viewLifecycle.ensureStage(),
    _releaseGameplayStage: () => viewLifecycle.releaseStage(),
    _warmVersusGpuTextures: () => viewLifecycle.warmVersusTextures(),
    getBodyTransformInfo: viewport.getBodyTransformInfo,
    clientToBodyPoint: viewport.clientToBodyPoint,
    clientToRenderedBodyPoint: viewport.clientToRenderedBodyPoint,
    rectToBodyRect: viewport.rectToBodyRect,
    rectToRenderedBodyRect: viewport.rectToRenderedBodyRect,
    onResize: () => runtime.onResize(),
  };
  // Comes last because a resize leads to the runtime, which by now exists.
  stableResize.install();
  return composition;
}
