import type { GamePorts } from './game-ports';
import type { Unbuilt } from './unbuilt';

/** What the block visual runtime gives to the rest of the game. */
export interface BlockVisualRuntimeShell {
  applyPosTilt: Unbuilt;
  _awakeningWarningsView: Unbuilt;
  _blackHoleVisuals: Unbuilt;
  _blockMaterials: Unbuilt;
  _blockVisuals: Unbuilt;
  _bombBlastOverlay: Unbuilt;
  BOX: Unbuilt;
  cellPos: Unbuilt;
  _coopOwnerGlow: Unbuilt;
  _coopOwnerGlowTexture: Unbuilt;
  createBlockGroup: Unbuilt;
  createFixedBrickDamagedGroup: Unbuilt;
  createFixedBrickGroup: Unbuilt;
  createFixedCursedStatueGroup: Unbuilt;
  createFixedObstacleGroup: Unbuilt;
  createFixedSteelGroup: Unbuilt;
  _createGameplayHintPreview: Unbuilt;
  createGhostGroup: Unbuilt;
  detachLuckyHalo: Unbuilt;
  dyingBlocks: Unbuilt;
  EDGE_GEO: Unbuilt;
  _environmentFxTextures: Unbuilt;
  _hintPreviews: Unbuilt;
  _killBlockEffect: Unbuilt;
  MATCH_BREAK_DURATION_MS: Unbuilt;
  PLANE_GEO: Unbuilt;
  _releaseBlockDeathSceneEffects: Unbuilt;
  removeSceneObject: Unbuilt;
  _setBlockVisualRotation: Unbuilt;
  _setCoopOwnershipHalo: Unbuilt;
  setObjOpacity: Unbuilt;
  SHARD_GEO: Unbuilt;
  _updateBombBlastOverlay: Unbuilt;
  updateDyingBlocks: Unbuilt;
  updateLuckyHalo: Unbuilt;
  _versusMatchCaptureEffects: Unbuilt;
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

/** What it takes from the shared port map. */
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

/** What it takes besides. */
export const localRuntimePortsForBlockVisualRuntimeShell = [
  'blockGlowTextures',
  'blockSymbolTextures',
  '_destroyVersusParasitesForHostObject',
  '_drawVersusOpponentMatch',
  'attachPortalGlow',
  'calcGhostRow',
] as const satisfies readonly (keyof GamePorts)[];

export type BlockVisualRuntimeShellPorts = Pick<
  GamePorts,
  | (typeof sharedRuntimePortsForBlockVisualRuntimeShell)[number]
  | (typeof localRuntimePortsForBlockVisualRuntimeShell)[number]
>;
