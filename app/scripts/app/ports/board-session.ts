import type { WoodenCrateCollapse } from '../../game/blocks/crate-collapse';
import type { HiddenRewardCellSession } from '../../game/blocks/hidden-reward-cells';
import type { FallingRewardReleaseSession } from '../../game/board/falling-reward-release';
import type { HiddenRewardOverlayView } from '../../game/effects/hidden-reward-overlay-view';
import type { GamePorts } from './game-ports';
import type { Unbuilt } from './unbuilt';

/** What the board session gives to the rest of the game. */
export interface BoardSessionAssembly {
  applyHiddenRewardToBlockCell: HiddenRewardCellSession['applyHiddenRewardToBlockCell'];
  _applyPendingSurvivalHazard: Unbuilt;
  _applyVersusBoardExchangeAttack: Unbuilt;
  _beginIceFrostTrail: Unbuilt;
  _blackHoleField: Unbuilt;
  _boardResetSlot: Unbuilt;
  _canRotateCurrentBlock: Unbuilt;
  _checkLevelSecretPattern: Unbuilt;
  _clearAllLavaHeatVisuals: Unbuilt;
  clearCurrent: () => void;
  _clearLavaHeatBeforeCellRemoval: Unbuilt;
  _clearSecretClueFlash: Unbuilt;
  _clearVersusBoardExchangeState: Unbuilt;
  _collectFallingSecretReward: FallingRewardReleaseSession['collectFallingReward'];
  _completeVersusBoardExchangeSender: Unbuilt;
  _coolLavaHeat: Unbuilt;
  createBrickCell: HiddenRewardCellSession['createBrickCell'];
  createFixedObstacleCell: HiddenRewardCellSession['createFixedObstacleCell'];
  _cursedStatueCanWake: Unbuilt;
  _cursedStatueEffects: Unbuilt;
  _cursedStatueRefreshTexture: Unbuilt;
  _cursedStatueSpread: Unbuilt;
  _deactivateUnsupportedCursedStatues: Unbuilt;
  _deferMatchesUntilGearAnimationsFinish: Unbuilt;
  _emitIceFrostTrail: Unbuilt;
  _finishIceFrostTrail: Unbuilt;
  _gearAnimations: Unbuilt;
  _gearIndicatorFrontMesh: Unbuilt;
  _gearOrientationNotchEligible: Unbuilt;
  _gearOrientationView: Unbuilt;
  _hiddenRewardCells: HiddenRewardCellSession;
  hiddenRewardContainerIdForCell: HiddenRewardCellSession['hiddenRewardContainerIdForCell'];
  _iceFrostTrailView: Unbuilt;
  _isGearOrientableCell: Unbuilt;
  _isGearRotationActiveFor: Unbuilt;
  isHiddenRewardContainerCell: HiddenRewardCellSession['isHiddenRewardContainerCell'];
  isHiddenRewardContainerType: HiddenRewardCellSession['isHiddenRewardContainerType'];
  _isRuntimeStructuralObstacleCell: Unbuilt;
  _isStandardBlockCell: Unbuilt;
  _lavaHeatController: Unbuilt;
  _lavaHeatEligibleCell: Unbuilt;
  _lavaHeatStepForCell: Unbuilt;
  _lavaHeatVisuals: Unbuilt;
  _lavaSizzleView: Unbuilt;
  _levelUniqueHiddenRewards: HiddenRewardCellSession['uniqueHiddenRewards'];
  _normalizeLevelSecret: Unbuilt;
  placeFixedBricksForLevel: Unbuilt;
  _queueDeathmatchTripleReward: Unbuilt;
  refreshBrickRewardOverlays: HiddenRewardOverlayView['refresh'];
  _registerSurvivalMatchPoints: Unbuilt;
  _releasePendingDeathmatchTripleRewards: FallingRewardReleaseSession['releaseDeathmatchTripleRewards'];
  _releasePendingSecretRewards: FallingRewardReleaseSession['releaseSecretRewards'];
  resetGrid: Unbuilt;
  resetSkullTriplePotionProgress: Unbuilt;
  _resolveInitialBlockGravity: Unbuilt;
  _restoreFailedVersusBoardExchange: Unbuilt;
  _revealLevelSecretClues: Unbuilt;
  _rollSurvivalHazardForTurn: Unbuilt;
  _rotateCurrentBlockClockwise: Unbuilt;
  _secretGogglesAvailableForActiveLevel: Unbuilt;
  _secretRevealView: Unbuilt;
  _secretRewardsNeedResolution: FallingRewardReleaseSession['needsResolution'];
  _secretRewardSweptContact: FallingRewardReleaseSession['sweptContact'];
  _setGearIndicatorOnCell: Unbuilt;
  _setLavaHeatVisual: Unbuilt;
  _spawnIceFrostContact: Unbuilt;
  _startVersusBoardExchangeSender: Unbuilt;
  _survivalUnlockedHazards: Unbuilt;
  syncBrickRewardOverlay: HiddenRewardOverlayView['sync'];
  _syncLavaHeatVisuals: Unbuilt;
  _triggerGearRotationAnim: Unbuilt;
  _triggerGearTwitchAnim: Unbuilt;
  _triggerWoodenCrateCollapse: WoodenCrateCollapse['trigger'];
  _updateBlackHoleField: Unbuilt;
  _updateBlackHoleVisuals: Unbuilt;
  updateCentinelBrickGlow: Unbuilt;
  _updateCursedStatueTimer: Unbuilt;
  _updateGearIndicatorAnims: Unbuilt;
  _updateGearIndicators: Unbuilt;
  _updateGearRotationAnims: Unbuilt;
  updateIceFrostTrailFx: Unbuilt;
  _updateLavaHeatTimer: Unbuilt;
  updateLavaSizzleFx: Unbuilt;
  _updateSecretClueFlash: Unbuilt;
  _updateSecretGogglesPreview: Unbuilt;
  updateVersusBoardExchange: Unbuilt;
  _useBlackHoleCard: Unbuilt;
  _useSecretGoggles: Unbuilt;
  _versusBoardExchangeBoard: Unbuilt;
  _versusBoardExchangeSession: Unbuilt;
}

/** Operations that others may hold before this assembly exists. */
export const boardCallsNames = [
  '_applyPendingSurvivalHazard',
  '_applyVersusBoardExchangeAttack',
  '_beginIceFrostTrail',
  '_canRotateCurrentBlock',
  '_checkLevelSecretPattern',
  '_clearAllLavaHeatVisuals',
  '_clearLavaHeatBeforeCellRemoval',
  '_clearSecretClueFlash',
  '_clearVersusBoardExchangeState',
  '_collectFallingSecretReward',
  '_completeVersusBoardExchangeSender',
  '_coolLavaHeat',
  '_cursedStatueCanWake',
  '_cursedStatueRefreshTexture',
  '_deactivateUnsupportedCursedStatues',
  '_deferMatchesUntilGearAnimationsFinish',
  '_emitIceFrostTrail',
  '_finishIceFrostTrail',
  '_gearIndicatorFrontMesh',
  '_gearOrientationNotchEligible',
  '_isGearOrientableCell',
  '_isGearRotationActiveFor',
  '_isRuntimeStructuralObstacleCell',
  '_isStandardBlockCell',
  '_lavaHeatEligibleCell',
  '_lavaHeatStepForCell',
  '_normalizeLevelSecret',
  '_queueDeathmatchTripleReward',
  '_registerSurvivalMatchPoints',
  '_releasePendingDeathmatchTripleRewards',
  '_releasePendingSecretRewards',
  '_resolveInitialBlockGravity',
  '_restoreFailedVersusBoardExchange',
  '_revealLevelSecretClues',
  '_rollSurvivalHazardForTurn',
  '_rotateCurrentBlockClockwise',
  '_secretGogglesAvailableForActiveLevel',
  '_secretRewardSweptContact',
  '_secretRewardsNeedResolution',
  '_setGearIndicatorOnCell',
  '_setLavaHeatVisual',
  '_spawnIceFrostContact',
  '_startVersusBoardExchangeSender',
  '_survivalUnlockedHazards',
  '_syncLavaHeatVisuals',
  '_triggerGearRotationAnim',
  '_triggerGearTwitchAnim',
  '_triggerWoodenCrateCollapse',
  '_updateBlackHoleField',
  '_updateBlackHoleVisuals',
  '_updateCursedStatueTimer',
  '_updateGearIndicatorAnims',
  '_updateGearIndicators',
  '_updateGearRotationAnims',
  '_updateLavaHeatTimer',
  '_updateSecretClueFlash',
  '_updateSecretGogglesPreview',
  '_useBlackHoleCard',
  '_useSecretGoggles',
  'applyHiddenRewardToBlockCell',
  'clearCurrent',
  'createBrickCell',
  'createFixedObstacleCell',
  'hiddenRewardContainerIdForCell',
  'isHiddenRewardContainerCell',
  'isHiddenRewardContainerType',
  'placeFixedBricksForLevel',
  'refreshBrickRewardOverlays',
  'resetGrid',
  'resetSkullTriplePotionProgress',
  'syncBrickRewardOverlay',
  'updateCentinelBrickGlow',
  'updateIceFrostTrailFx',
  'updateLavaSizzleFx',
  'updateVersusBoardExchange',
] as const satisfies readonly (keyof BoardSessionAssembly)[];

/** What it takes from the shared port map. */
export const sharedRuntimePortsForBoardSessionAssembly = [
  'PLANE_GEO',
  '_addCascadeWaveScore',
  '_anvilChains',
  '_boardDimensions',
  '_boardGravitySession',
  '_boardLevelState',
  '_bombBlastOverlay',
  '_bombEarthquakeQueue',
  '_cardState',
  '_cascadeWaveHadMatches',
  '_clearFloatingTexts',
  '_clearVersusParasiteState',
  '_clearVersusWallAttackState',
  '_currentGravityBlockers',
  '_earthquakeSession',
  '_gameBoard',
  '_gameplayCamera',
  '_gameplayTiming',
  '_hudAwards',
  '_invalidateAdminBotPlanAfterBoardChange',
  '_isDeathmatchMode',
  '_isPotionAvailable',
  '_jokerTransformSession',
  '_killBlockEffect',
  '_levelCompletionState',
  '_markBoardGravityMotion',
  '_mysteryRevealSession',
  '_newCascadeState',
  '_normalizedBlockRotation',
  '_pendingGearMatchResolutions',
  '_portalCloseView',
  '_pushedBoardState',
  '_resetGameplayInputState',
  '_resetVersusMessAttackForLevel',
  '_runMode',
  '_runProgress',
  '_sendVersusInvasionControl',
  '_setBlockVisualRotation',
  '_skullPotionProgress',
  '_startNextVersusMessAttack',
  '_startNextVersusShrinkZoneAttack',
  '_startNextVersusWallAttack',
  '_survivalProgress',
  '_survivalRun',
  '_syncEnvironmentalProtectionVisuals',
  '_textureRefs',
  '_trailerCapture',
  '_transformResolution',
  '_versusHallucinations',
  '_versusInvasionState',
  '_versusPieceRain',
  '_versusWallAttackCanStart',
  '_worldRunContent',
  'activeTypeCount',
  'applyGravity',
  'applyPosTilt',
  'blockLuckyTextures',
  'blockOrientationLuckyTextures',
  'blockTextures',
  'boardGravitySettledReady',
  'buildGridVisuals',
  'cancelFrame',
  'cellPos',
  'cancelTimeout',
  'createBlockGroup',
  'createGhostGroup',
  'currentY',
  'document',
  'editorRandomTypePool',
  'ensureHiddenRewardHole',
  'getActiveWorldData',
  'hiddenRewardHoleKey',
  'hiddenRewardHoleTextures',
  'isBombType',
  'onResize',
  'performance',
  'playMatchSound',
  'processMatchWave',
  'randomConfiguredStandardType',
  'removeSceneObject',
  'requestFrame',
  'revealBrickHiddenReward',
  'scene',
  'startTimeout',
  'showFloatingText',
  'stagePointFromWorld',
  't',
  'textureFromCanvas',
  'window',
] as const satisfies readonly (keyof GamePorts)[];

/** What it takes besides. */
export const localRuntimePortsForBoardSessionAssembly = [
  '_hiddenRewardAnimationsView',
  'blockOrientationTextures',
  'hiddenRewardGearObjectTextures',
  'randomEditorItemType',
  '_awakeningWarningsView',
  '_blackHoleVisuals',
  '_environmentFxTextures',
  '_releaseBlockDeathSceneEffects',
  'createFixedBrickGroup',
  'createFixedCursedStatueGroup',
  'createFixedObstacleGroup',
  'gridVisuals',
  'playBlackHoleGrowSound',
  'playBlackHolePulseSound',
  'playBlackHoleWarningSound',
  'playCursedStatueCurseSound',
  'playIceContactSound',
  'playLavaBurnSound',
  'playLavaSizzleSound',
  'playSecretFoundSound',
  'playSecretHintSound',
  'playSteampunkGearRotateSound',
  'playWoodenCrateBreakSound',
  '_versusPendingAttacks',
  '_survivalHazards',
  'mysteryCellData',
  '_coopPeerPieceSession',
  'BLOCK_COLLISION_HALF',
  '_orientationMismatchView',
  '_boardGravityView',
  '_clearMaterialConversionFx',
  '_collectBoardItemAt',
  '_findGridCellRef',
  '_pushedGravityHoldBlockers',
  '_showSecretFoundNotice',
  'addAnvilFallStrength',
  'calcGhostRow',
  'cellBlocksCurrentAt',
  'detonateBombCellByAnvil',
  'isMatchableCell',
  'isMysteryCell',
  '_clearBoardClearState',
  '_clearEarthquakeResolutionState',
  '_markBoardGravityLanding',
  '_cursedStatueCurseIntervalMs',
  '_gridHasFixedObstacleType',
  '_lavaHeatBurnThreshold',
  '_ownedSecretGuide',
  '_resetVersusPieceSequenceForLevel',
  '_versusGameplayRandomForEvent',
  '_versusNextGameplayRandom',
  'randomMysteryRevealType',
  'randomTypeFromPool',
  '_resetVersusFallSpeedAttackForLevel',
  '_resetVersusHideNextForLevel',
  '_resetVersusReverseControlsForLevel',
  '_resetVersusShrinkZoneAttackForLevel',
  '_resetVersusTimeSpeedAttackForLevel',
  '_cellMysteryTargetType',
  '_editorBlocksMustNotTouch',
  '_editorCellType',
  '_editorIsSecretPatternType',
  '_editorIsStructuralObstacleType',
  '_activeLegendaryWorldKey',
  '_isOfficialCampaignCardSession',
  '_campaignLevelKey',
  '_returnUnusedVersusAttackCard',
] as const satisfies readonly (keyof GamePorts)[];

export type BoardSessionAssemblyPorts = Pick<
  GamePorts,
  | (typeof sharedRuntimePortsForBoardSessionAssembly)[number]
  | (typeof localRuntimePortsForBoardSessionAssembly)[number]
>;
