/*
 * Sets what the running board offers to the game: cells that hold rewards, gears, lava heat, black
 * holes, secrets, survival hazards and the versus board exchange. It draws on small sessions and
 * views as well as on four grouped compositions from board-mechanics-types. The operations are
 * repeated by name in boardCallsNames so that they can be held early; the objects that carry
 * state, such as _lavaHeatController, are not. The port list leans on both the block visuals and
 * the board presentation, and each of those names operations from here, so the early handles are
 * what lets the three be joined in a circle.
 */
import type { WoodenCrateCollapse } from '../../game/blocks/crate-collapse';
import type { HiddenRewardCellSession } from '../../game/blocks/hidden-reward/cells';
import type { FallingRewardReleaseSession } from '../../game/board/contacts/falling-reward-release';
import type { InitialBoardPlacer } from '../../game/board/initial-board-placer';
import type { BoardCell } from '../../game/board/types';
import type { LavaSizzleView } from '../../game/effects/obstacles/lava-sizzle-view';
import type { HiddenRewardOverlayView } from '../../game/effects/specials/hidden-reward-overlay-view';
import type { IceFrostTrailView } from '../../game/effects/specials/ice-frost-trail-view';
import type { SecretRewardComposition } from '../../game/outcome/secrets/reward-types';
import type { UnlockedSurvivalHazard } from '../../game/survival/survival-hazard-session';
import type { RandomSource } from '../../rules/seeded-random';
import type { VersusBoardExchangeRuntime } from '../../versus/exchanges/board/board-exchange-runtime';
import type { VersusBoardExchangeSession } from '../../versus/exchanges/board/board-exchange-session';
import type {
  BoardHazardComposition,
  BoardMechanicsRuntimeComposition,
  BoardSetupComposition,
  GearRuntimeComposition,
} from '../assemblies/board/board-mechanics-types';
import type { GamePorts } from './game-ports';

/** What the board session gives to the rest of the game. */
export interface BoardSessionAssembly {
  /**
   * The block and container operations typed from HiddenRewardCellSession belong with
   * _hiddenRewardCells. They need that same instance behind them, or cells created through one
   * would be unknown to the unique rewards kept by another.
   */
  applyHiddenRewardToBlockCell: HiddenRewardCellSession['applyHiddenRewardToBlockCell'];
  /**
   * The boolean is the only report the caller gets, and ignoring it still compiles. Keep passing
   * it on when this call is wrapped.
   */
  _applyPendingSurvivalHazard: () => boolean;
  /**
   * The exchange is split over two source types: applying, clearing and restoring come from
   * VersusBoardExchangeRuntime, while starting, completing and updating a sender come from
   * VersusBoardExchangeSession. Both sides have to work on the same exchange, so neither should be
   * replaced alone.
   */
  _applyVersusBoardExchangeAttack: VersusBoardExchangeRuntime['applyAttack'];
  /**
   * The begin, emit, finish, contact and update operations all come from IceFrostTrailView. A
   * trail begun on one view has to be continued and finished on that same view, so these ports
   * must not be bound to different instances.
   */
  _beginIceFrostTrail: IceFrostTrailView['begin'];
  _blackHoleField: BoardMechanicsRuntimeComposition['_blackHoleField'];
  /**
   * Not in boardCallsNames, although resetGrid, which shares its source type, is. Code that is set
   * up early can hold resetGrid but has to read the slot later.
   */
  _boardResetSlot: BoardSetupComposition['_boardResetSlot'];
  _canRotateCurrentBlock: GearRuntimeComposition['_canRotateCurrentBlock'];
  _checkLevelSecretPattern: SecretRewardComposition['_checkLevelSecretPattern'];
  _clearAllLavaHeatVisuals: BoardHazardComposition['_clearAllLavaHeatVisuals'];
  clearCurrent: () => void;
  _clearLavaHeatBeforeCellRemoval: BoardHazardComposition['_clearLavaHeatBeforeCellRemoval'];
  _clearSecretClueFlash: SecretRewardComposition['_clearSecretClueFlash'];
  _clearVersusBoardExchangeState: VersusBoardExchangeRuntime['clearState'];
  _collectFallingSecretReward: FallingRewardReleaseSession['collectFallingReward'];
  _completeVersusBoardExchangeSender: VersusBoardExchangeSession['completeSender'];
  _coolLavaHeat: BoardHazardComposition['_coolLavaHeat'];
  createBrickCell: HiddenRewardCellSession['createBrickCell'];
  createFixedObstacleCell: HiddenRewardCellSession['createFixedObstacleCell'];
  /**
   * The block visuals name this operation while the board session names several of theirs. Since
   * it is in boardCallsNames, they can be given it before the board session exists.
   */
  _cursedStatueCanWake: BoardHazardComposition['_cursedStatueCanWake'];
  _cursedStatueEffects: BoardMechanicsRuntimeComposition['_cursedStatueEffects'];
  _cursedStatueRefreshTexture: BoardHazardComposition['_cursedStatueRefreshTexture'];
  _cursedStatueSpread: BoardMechanicsRuntimeComposition['_cursedStatueSpread'];
  _deactivateUnsupportedCursedStatues: BoardHazardComposition['_deactivateUnsupportedCursedStatues'];
  _deferMatchesUntilGearAnimationsFinish: GearRuntimeComposition['_deferMatchesUntilGearAnimationsFinish'];
  _emitIceFrostTrail: IceFrostTrailView['emit'];
  _finishIceFrostTrail: IceFrostTrailView['finish'];
  _gearAnimations: GearRuntimeComposition['_gearAnimations'];
  /**
   * Listed in boardCallsNames, so treat it as an operation to call and not as a mesh to keep.
   * Asking again avoids holding on to an earlier answer.
   */
  _gearIndicatorFrontMesh: GearRuntimeComposition['_gearIndicatorFrontMesh'];
  _gearOrientationNotchEligible: GearRuntimeComposition['_gearOrientationNotchEligible'];
  _gearOrientationView: GearRuntimeComposition['_gearOrientationView'];
  _hiddenRewardCells: HiddenRewardCellSession;
  hiddenRewardContainerIdForCell: HiddenRewardCellSession['hiddenRewardContainerIdForCell'];
  _iceFrostTrailView: IceFrostTrailView;
  _isGearOrientableCell: GearRuntimeComposition['_isGearOrientableCell'];
  _isGearRotationActiveFor: GearRuntimeComposition['_isGearRotationActiveFor'];
  /**
   * The board presentation depends on this and on syncBrickRewardOverlay, while the board session
   * reads textures and the level state from the presentation. Both operations are in
   * boardCallsNames; dropping either would remove the early handle that this mutual use relies on.
   */
  isHiddenRewardContainerCell: HiddenRewardCellSession['isHiddenRewardContainerCell'];
  isHiddenRewardContainerType: HiddenRewardCellSession['isHiddenRewardContainerType'];
  /**
   * Empty cells may be passed as null or undefined. The result is a plain boolean and not a type
   * guard, so a true answer does not narrow the cell for the compiler; the caller still needs its
   * own check before reading fields.
   */
  _isRuntimeStructuralObstacleCell: (cell: BoardCell | null | undefined) => boolean;
  _isStandardBlockCell: GearRuntimeComposition['_isStandardBlockCell'];
  _lavaHeatController: BoardHazardComposition['_lavaHeatController'];
  _lavaHeatEligibleCell: BoardHazardComposition['_lavaHeatEligibleCell'];
  _lavaHeatStepForCell: BoardHazardComposition['_lavaHeatStepForCell'];
  _lavaHeatVisuals: BoardHazardComposition['_lavaHeatVisuals'];
  _lavaSizzleView: LavaSizzleView;
  /**
   * This is uniqueHiddenRewards of HiddenRewardCellSession under a longer name. It is state, not
   * an operation, and so is absent from boardCallsNames.
   */
  _levelUniqueHiddenRewards: HiddenRewardCellSession['uniqueHiddenRewards'];
  _normalizeLevelSecret: SecretRewardComposition['_normalizeLevelSecret'];
  /**
   * This is place of InitialBoardPlacer under a port name. A search for the method name alone will
   * miss the users of the port, so look for both before changing its parameters.
   */
  placeFixedBricksForLevel: InitialBoardPlacer['place'];
  /**
   * Queuing comes from SecretRewardComposition, but _releasePendingDeathmatchTripleRewards comes
   * from FallingRewardReleaseSession. The two must share one store of waiting rewards, or a queued
   * reward would never be found by the release.
   */
  _queueDeathmatchTripleReward: SecretRewardComposition['_queueDeathmatchTripleReward'];
  refreshBrickRewardOverlays: HiddenRewardOverlayView['refresh'];
  /**
   * The argument is the size of the match and not a number of points: a match of four is passed as
   * 4. Converting it beforehand would still compile, because both are numbers.
   */
  _registerSurvivalMatchPoints: (matchSize: number) => boolean;
  _releasePendingDeathmatchTripleRewards: FallingRewardReleaseSession['releaseDeathmatchTripleRewards'];
  _releasePendingSecretRewards: FallingRewardReleaseSession['releaseSecretRewards'];
  resetGrid: BoardSetupComposition['resetGrid'];
  resetSkullTriplePotionProgress: () => void;
  _resolveInitialBlockGravity: () => void;
  _restoreFailedVersusBoardExchange: VersusBoardExchangeRuntime['restoreFailed'];
  _revealLevelSecretClues: SecretRewardComposition['_revealLevelSecretClues'];
  /**
   * The string and false are the two possible outcomes, so compare with false; a plain truth test
   * would also reject an empty string. A caller may pass its own random source, which makes the
   * roll repeatable when that source is.
   */
  _rollSurvivalHazardForTurn: (random?: RandomSource) => string | false;
  _rotateCurrentBlockClockwise: GearRuntimeComposition['_rotateCurrentBlockClockwise'];
  _secretGogglesAvailableForActiveLevel: () => boolean;
  _secretRevealView: SecretRewardComposition['_secretRevealView'];
  /**
   * The falling-reward operations share FallingRewardReleaseSession as their source. This question
   * is only useful if it is put to the same instance that collects and releases the rewards.
   */
  _secretRewardsNeedResolution: FallingRewardReleaseSession['needsResolution'];
  _secretRewardSweptContact: FallingRewardReleaseSession['sweptContact'];
  _setGearIndicatorOnCell: GearRuntimeComposition['_setGearIndicatorOnCell'];
  _setLavaHeatVisual: BoardHazardComposition['_setLavaHeatVisual'];
  _spawnIceFrostContact: IceFrostTrailView['contact'];
  _startVersusBoardExchangeSender: VersusBoardExchangeSession['startSender'];
  /**
   * The level may be left out, but level 0 is a given value and differs from no level. An
   * implementation that falls back with || would treat the two alike.
   */
  _survivalUnlockedHazards: (level?: number) => UnlockedSurvivalHazard[];
  syncBrickRewardOverlay: HiddenRewardOverlayView['sync'];
  _syncLavaHeatVisuals: BoardHazardComposition['_syncLavaHeatVisuals'];
  _triggerGearRotationAnim: GearRuntimeComposition['_triggerGearRotationAnim'];
  _triggerGearTwitchAnim: GearRuntimeComposition['_triggerGearTwitchAnim'];
  /**
   * This is trigger of WoodenCrateCollapse, renamed so that it stays clear among the other ports.
   * Its parameters follow that method, so a change there reaches the users of this port at compile
   * time.
   */
  _triggerWoodenCrateCollapse: WoodenCrateCollapse['trigger'];
  _updateBlackHoleField: BoardMechanicsRuntimeComposition['_updateBlackHoleField'];
  _updateBlackHoleVisuals: BoardMechanicsRuntimeComposition['_updateBlackHoleVisuals'];
  updateCentinelBrickGlow: BoardSetupComposition['updateCentinelBrickGlow'];
  _updateCursedStatueTimer: BoardMechanicsRuntimeComposition['_updateCursedStatueTimer'];
  _updateGearIndicatorAnims: GearRuntimeComposition['_updateGearIndicatorAnims'];
  _updateGearIndicators: GearRuntimeComposition['_updateGearIndicators'];
  _updateGearRotationAnims: GearRuntimeComposition['_updateGearRotationAnims'];
  updateIceFrostTrailFx: IceFrostTrailView['update'];
  _updateLavaHeatTimer: BoardHazardComposition['_updateLavaHeatTimer'];
  /**
   * The update is in boardCallsNames but _lavaSizzleView is not. A loop set up early can keep the
   * operation, while direct access to the view has to wait for the assembly.
   */
  updateLavaSizzleFx: LavaSizzleView['update'];
  _updateSecretClueFlash: SecretRewardComposition['_updateSecretClueFlash'];
  _updateSecretGogglesPreview: SecretRewardComposition['_updateSecretGogglesPreview'];
  updateVersusBoardExchange: VersusBoardExchangeSession['update'];
  _useBlackHoleCard: BoardMechanicsRuntimeComposition['_useBlackHoleCard'];
  _useSecretGoggles: SecretRewardComposition['_useSecretGoggles'];
  /**
   * The board and the session are objects, so boardCallsNames leaves both out. Code that only
   * needs to start, complete or update an exchange can use the separate operations and avoid
   * depending on when these objects appear.
   */
  _versusBoardExchangeBoard: VersusBoardExchangeRuntime['board'];
  _versusBoardExchangeSession: VersusBoardExchangeSession;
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

/** What it names of the game around it; it may read any port. */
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

/** The rest of the game, as it stands when it is asked. */
export type BoardSessionAssemblyPorts = Omit<GamePorts, keyof BoardSessionAssembly>;
