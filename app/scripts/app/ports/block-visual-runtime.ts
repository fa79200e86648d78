/*
 * Sets the contract between the code that draws blocks and the rest of the game; at run time only
 * two arrays of names remain. Members typed by indexed access follow their source type, so a
 * changed signature there shows up at compile time in the code that uses the port. The satisfies
 * clauses reject a name that is not a member, but they do not notice one that was left out of a
 * list. This shell reads textures from the board presentation, which in turn reads PLANE_GEO from
 * here, so neither can count on the other being complete while it is built.
 */
import type { BoxGeometry, Mesh, Vector3 } from 'three';
import type { SceneObject } from '../../game/board/types';
import type { CoopOwnerGlow } from '../../game/coop/board/owner-glow';
import type { BlockDeathEffects } from '../../game/effects/block-death-effects';
import type { AwakeningWarningsView } from '../../game/effects/obstacles/awakening-warnings-view';
import type { BlackHoleVisuals } from '../../game/effects/obstacles/black-hole-visuals';
import type { BombBlastOverlay } from '../../game/effects/specials/bomb-blast-overlay';
import type { GameplayHintPreviews } from '../../game/launch/hints/gameplay-hint-previews';
import type { MissionPreviewAnimation } from '../../game/launch/hints/mission-preview-animation';
import type { BlockMaterials } from '../../game/render/block-materials';
import type { BlockVisuals } from '../../game/render/block-visuals';
import type { FixedBlockVisuals } from '../../game/render/fixed-block-visuals';
import type { BlockGeometries } from '../../game/render/scene-primitives';
import type { EnvironmentFxTextures } from '../../game/render/textures/environment-fx-textures';
import type { GamePorts } from './game-ports';

/** What the block visual runtime gives to the rest of the game. */
export interface BlockVisualRuntimeShell {
  applyPosTilt: (object: SceneObject) => void;
  _awakeningWarningsView: AwakeningWarningsView;
  _blackHoleVisuals: BlackHoleVisuals;
  _blockMaterials: BlockMaterials;
  _blockVisuals: BlockVisuals;
  _bombBlastOverlay: BombBlastOverlay;
  BOX: BlockGeometries['box'];
  /**
   * Row comes before column. Both are plain numbers, so swapped arguments compile and give the
   * wrong place: row 2, column 5 is cellPos(2, 5).
   */
  cellPos: (row: number, col: number) => Vector3;
  _coopOwnerGlow: CoopOwnerGlow;
  /**
   * This is textureFor of the CoopOwnerGlow type under another name, as _setCoopOwnershipHalo is
   * its attach. Callers use them without the object, so an implementation that relies on this has
   * to be bound first.
   */
  _coopOwnerGlowTexture: CoopOwnerGlow['textureFor'];
  createBlockGroup: BlockVisuals['createBlockGroup'];
  createFixedBrickDamagedGroup: FixedBlockVisuals['createFixedBrickDamagedGroup'];
  createFixedBrickGroup: FixedBlockVisuals['createFixedBrickGroup'];
  createFixedCursedStatueGroup: FixedBlockVisuals['createFixedCursedStatueGroup'];
  createFixedObstacleGroup: FixedBlockVisuals['createFixedObstacleGroup'];
  createFixedSteelGroup: FixedBlockVisuals['createFixedSteelGroup'];
  _createGameplayHintPreview: () => MissionPreviewAnimation;
  createGhostGroup: BlockVisuals['createGhostGroup'];
  detachLuckyHalo: BlockVisuals['detachLuckyHalo'];
  /**
   * Five members here are typed from BlockDeathEffects. They need one instance behind them, or
   * updateDyingBlocks could work on other blocks than the ones exposed here.
   */
  dyingBlocks: BlockDeathEffects['dyingBlocks'];
  EDGE_GEO: BlockGeometries['edges'];
  _environmentFxTextures: EnvironmentFxTextures;
  _hintPreviews: GameplayHintPreviews<MissionPreviewAnimation>;
  _killBlockEffect: BlockDeathEffects['killBlock'];
  MATCH_BREAK_DURATION_MS: number;
  /**
   * The board presentation and the board session name this geometry in their own port lists. It is
   * shared, so changing its vertices or disposing of it for one mesh affects the others that use
   * it.
   */
  PLANE_GEO: BlockGeometries['plane'];
  _releaseBlockDeathSceneEffects: BlockDeathEffects['releaseSceneEffects'];
  removeSceneObject: BlockMaterials['removeSceneObject'];
  /**
   * The front mesh may be null or undefined but its place must be filled, because the angle
   * follows it.
   */
  _setBlockVisualRotation: (object: SceneObject, front: Mesh | null | undefined, angle: number) => void;
  _setCoopOwnershipHalo: CoopOwnerGlow['attach'];
  setObjOpacity: (object: SceneObject, opacity: number) => void;
  SHARD_GEO: BoxGeometry;
  _updateBombBlastOverlay: BombBlastOverlay['update'];
  updateDyingBlocks: BlockDeathEffects['updateDyingBlocks'];
  updateLuckyHalo: BlockVisuals['updateLuckyHalo'];
  _versusMatchCaptureEffects: BlockDeathEffects['matchCaptureEffects'];
}

/** Operations that others may hold before this assembly exists. */
export const blockVisualCallsNames = [
  '_coopOwnerGlowTexture',
  '_setBlockVisualRotation',
  '_setCoopOwnershipHalo',
  '_updateBombBlastOverlay',
  'applyPosTilt',
  'cellPos',
  'setObjOpacity',
] as const satisfies readonly (keyof BlockVisualRuntimeShell)[];

/** What it names of the game around it; it may read any port. */
export const sharedRuntimePortsForBlockVisualRuntimeShell = [
  'HH',
  'ROWS',
  '_boardDimensions',
  '_cardState',
  '_cursedStatueCanWake',
  '_gameBoard',
  '_isSkullLethalVictim',
  '_missionComboTargetLabel',
  '_missionTeamComboTargetLabel',
  '_runMode',
  '_skullDeathSequence',
  '_skullShieldRetention',
  '_textureRefs',
  'blockLuckyTextures',
  'blockOrientationLuckyTextures',
  'blockPreviewURLs',
  'blockTextures',
  'currentY',
  'document',
  'hiddenRewardHoleKey',
  'hiddenRewardHoleTextures',
  'isBombType',
  'performance',
  'enqueueMicrotask',
  'scene',
  'textureFromCanvas',
  'window',
] as const satisfies readonly (keyof GamePorts)[];

/** The rest of the game, as it stands when it is asked. */
export type BlockVisualRuntimeShellPorts = Omit<GamePorts, keyof BlockVisualRuntimeShell>;
