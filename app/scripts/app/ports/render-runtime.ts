/*
 * Declares what the render runtime hands to the rest of the game and which ports it names in
 * return. Apart from the two name lists it holds only types, and its imports are type-only, so
 * loading it pulls in neither three nor the render modules. Each list entry is checked by
 * satisfies, so a misspelt name fails to compile, but a call left out of renderCallsNames goes
 * unreported. The last type takes the runtime's own members out of GamePorts, which keeps it from
 * asking the game for something it has to supply itself.
 */
import type { Scene } from 'three';
import type { GameplayCameraSession } from '../../game/render/gameplay-camera';
import type { GpuContextRecoverySession } from '../../game/render/gpu-context-recovery';
import type { GameplayLayoutController } from '../../game/stage/gameplay-layout';
import type { GameplayViewLifecycle } from '../../game/stage/gameplay-view-lifecycle';
import type { LogicalViewport } from '../../runtime/logical-viewport';
import type { StableResizeSession } from '../../runtime/stable-resize';
import type { GamePorts } from './game-ports';

/** What the render runtime gives to the rest of the game. */
export interface RenderRuntimeComposition {
  /**
   * The four board values are plain numbers, not calls, and renderCallsNames leaves them out: a
   * number cannot be handed over before it exists.
   */
  BOARD_BACKGROUND_ALPHA: number;
  BOARD_BACKGROUND_COLOR: number;
  BOARD_EDGE_ALPHA: number;
  BOARD_GRID_ALPHA: number;
  clientToBodyPoint: LogicalViewport['clientToBodyPoint'];
  clientToRenderedBodyPoint: LogicalViewport['clientToRenderedBodyPoint'];
  _ensureGameplayRenderer: GameplayViewLifecycle['ensureRenderer'];
  _ensureGameplayStage: GameplayViewLifecycle['ensureStage'];
  _gameplayCamera: GameplayCameraSession;
  _gameplayLayout: GameplayLayoutController;
  _gameplayViewLifecycle: GameplayViewLifecycle;
  getBodyTransformInfo: LogicalViewport['getBodyTransformInfo'];
  onResize: () => void;
  rectToBodyRect: LogicalViewport['rectToBodyRect'];
  rectToRenderedBodyRect: LogicalViewport['rectToRenderedBodyRect'];
  _releaseGameplayRenderer: () => void;
  _releaseGameplayStage: () => void;
  /**
   * RewardSystemAssembly names scene, _gameplayCamera, getBodyTransformInfo and rectToBodyRect
   * among its shared ports, so a rename here has to be carried into that list.
   */
  scene: Scene;
  _stableResizeSession: StableResizeSession;
  _warmVersusGpuTextures: () => void;
  _webglRecovery: GpuContextRecoverySession;
}

/** Operations that others may hold before this assembly exists. */
export const renderCallsNames = [
  '_ensureGameplayRenderer',
  '_ensureGameplayStage',
  '_releaseGameplayRenderer',
  '_releaseGameplayStage',
  '_warmVersusGpuTextures',
  'clientToBodyPoint',
  'clientToRenderedBodyPoint',
  'getBodyTransformInfo',
  'onResize',
  'rectToBodyRect',
  'rectToRenderedBodyRect',
] as const satisfies readonly (keyof RenderRuntimeComposition)[];

/** What it names of the game around it; it may read any port. */
export const sharedRuntimePortsForRenderRuntimeComposition = [
  'CAM_H',
  'GAME_H',
  'GAME_W',
  'PLANE_GEO',
  '_boardDimensions',
  '_botRunnerMode',
  '_cursedStatueSpread',
  '_gameplayModeViews',
  '_heldGameplayInput',
  '_isDeathmatchMode',
  '_languagePreferences',
  '_runMode',
  '_runProgress',
  '_textureRefs',
  '_versusOpponentUiSession',
  'blockLuckyTextures',
  'blockOrientationLuckyTextures',
  'blockTextures',
  'cancelFrame',
  'cancelTimeout',
  'document',
  'computedStyle',
  'hiddenRewardHoleTextures',
  'requestFrame',
  'resumeGameplayIfNotPaused',
  'startTimeout',
  'window',
] as const satisfies readonly (keyof GamePorts)[];

/** The rest of the game, as it stands when it is asked. */
export type RenderRuntimeCompositionPorts = Omit<GamePorts, keyof RenderRuntimeComposition>;
