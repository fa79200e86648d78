/*
 * Sets what the gameplay engine hands out, from piece movement and match finding to level flow,
 * bots and effects, and what it reads in return. Members are typed by indexing the composition,
 * session or view that supplies them, so those types stay the single source of each signature.
 * `gameplayCallsNames` picks out the operations that may be held before the engine exists; whole
 * sessions, views and constants are left off it. The shared-ports list names what the engine
 * reads, checked against every key of `GamePorts`, while the final type removes the engine's own
 * keys from its inputs. A new export therefore appears on `GamePorts` and leaves the engine's
 * input type in the same edit.
 */
import type { AnvilBoardActions } from '../../game/blocks/anvil/board-actions';
import type { addAnvilFallStrength, cellKey } from '../../game/blocks/anvil/cell';
import type { AnvilChainSession } from '../../game/blocks/anvil/chains';
import type { BlastCells } from '../../game/blocks/bomb/blast';
import type { HiddenRewardReveal } from '../../game/blocks/hidden-reward/reveal';
import type { JokerTargeting } from '../../game/blocks/joker/targeting';
import type { JokerTransformSession } from '../../game/blocks/joker/transform';
import type { MysteryRevealSession } from '../../game/blocks/mystery/reveal';
import type { PortalCloseView } from '../../game/blocks/portal/close-view';
import type { PortalTravelerSession } from '../../game/blocks/portal/traveler';
import type { MatchDetector } from '../../game/board/matching/match-detector';
import type { BoardMatchRules } from '../../game/board/matching/match-rules';
import type { TransformResolutionSession } from '../../game/board/transform-resolution';
import type { GridPosition } from '../../game/board/types';
import type { AutomatedPlayComposition } from '../../game/bot/automated-play-types';
import type { FloatingNoticeView } from '../../game/effects/floating-notice-view';
import type { MatchEffectsView } from '../../game/effects/match-effects-view';
import type { OrientationMismatchView } from '../../game/effects/orientation-mismatch-view';
import type { HookShieldView } from '../../game/effects/specials/hook-shield-view';
import type { MaterialConversionFx } from '../../game/effects/specials/sand-metal-view';
import type { PieceInteractionComposition } from '../../game/piece/fall/piece-interaction-types';
import type { BotForecastSession } from '../../game/piece/spawn/next-piece-forecast';
import type { PieceMovementComposition } from '../../game/piece/steering/piece-movement-types';
import type { StageProjection } from '../../game/render/stage-projection';
import type { MatchEffectsComposition } from '../assemblies/board/match-effects-types';
import type { GameplayActionAssembly } from '../assemblies/engine/gameplay-action-assembly';
import type { LaunchRuntimeComposition } from '../assemblies/flow/launch-runtime-composition';
import type { LevelFlowComposition } from '../assemblies/flow/level-flow-types';
import type { LevelIntroComposition } from '../assemblies/flow/level-intro-composition';
import type { GamePorts } from './game-ports';

/** What the gameplay engine gives to the rest of the game. */
export interface GameplayEngineAssembly {
  /**
   * `typeof` on a type-only import copies the function's signature without loading its module, so
   * the value must come from whoever builds the assembly. `cellKey` below works the same way.
   */
  addAnvilFallStrength: typeof addAnvilFallStrength;
  /**
   * The forecast goes out in three forms: `consume` and `ensure` as single operations that can be
   * held early, and the whole `_adminBotForecast` session, which is not on that list.
   */
  _adminBotConsumeForecastChoice: BotForecastSession['consume'];
  _adminBotEnsureForecastChoices: BotForecastSession['ensure'];
  _adminBotForecast: BotForecastSession;
  _adminBotModeController: AutomatedPlayComposition['_adminBotModeController'];
  advanceLevelFromMissions: LevelFlowComposition['advanceLevelFromMissions'];
  /**
   * Four members here have their types from `MatchDetector`: this one, `findMatchGroups`,
   * `findMatchGroupsForAnchors` and `findSecretMatchesForAnchors`. Predicates about a single cell
   * or type come from `BoardMatchRules` instead.
   */
  anchoredMatchGroup: MatchDetector['anchoredMatchGroup'];
  /**
   * Supplier method `start` under a more telling key. If the supplier implements it as a method
   * that uses `this`, it has to be bound before being placed here, because a call through the
   * ports object would otherwise make that object the receiver.
   */
  _animatePortalClose: PortalCloseView['start'];
  /**
   * The whole session, which gameplay control lists among its own inputs. Two of its methods,
   * `resolveBoardAnvilImpactsIfSettled` and `updateAnvilSequences`, are also exported singly and
   * can be held early.
   */
  _anvilChains: AnvilChainSession;
  /**
   * This and `BLOCK_COLLISION_HALF` are typed from the same composition as queries such as
   * `canMoveCurrentToAtY`. Code that does its own overlap arithmetic should read them here, since
   * a private copy could drift from the exported values.
   */
  BLOCK_COLLISION_EPS: PieceMovementComposition['BLOCK_COLLISION_EPS'];
  BLOCK_COLLISION_HALF: PieceMovementComposition['BLOCK_COLLISION_HALF'];
  blockRowsAtY: PieceMovementComposition['blockRowsAtY'];
  boardGravityCellsPerSecond: PieceMovementComposition['boardGravityCellsPerSecond'];
  /**
   * The parameter is a `readonly` array, so an implementation cannot reorder or extend the
   * caller's group without a cast, and callers may pass mutable or read-only arrays alike.
   */
  bombBlastCellsForGroup(group: readonly GridPosition[]): BlastCells;
  /**
   * Despite its name this is not declared as a boolean: it has whatever type the effects view
   * gives its `bombs` member. It is not among the early-held operations either.
   */
  _bombBlastFxActive: MatchEffectsView['bombs'];
  /**
   * Listed with the operations in `gameplayCallsNames`, so call it for an answer; the bare
   * function would count as true in any condition. `_isLevelStarting` follows the same rule.
   */
  _bonusAllDone: LevelFlowComposition['_bonusAllDone'];
  _bonusSequence: LevelFlowComposition['_bonusSequence'];
  _botDebugApi: AutomatedPlayComposition['_botDebugApi'];
  _botMovement: AutomatedPlayComposition['_botMovement'];
  BUFFERED_MOVE_DURATION_MS: PieceMovementComposition['BUFFERED_MOVE_DURATION_MS'];
  calcGhostRow: PieceMovementComposition['calcGhostRow'];
  /**
   * Gameplay control lists this as an input and `gameplayCallsNames` includes it, so control can
   * hold the operation before the engine is built.
   */
  _cancelLevelIntro: LevelIntroComposition['_cancelLevelIntro'];
  canMoveCurrentToAtY: PieceMovementComposition['canMoveCurrentToAtY'];
  cellBlocksCurrentAt: PieceMovementComposition['cellBlocksCurrentAt'];
  cellKey: typeof cellKey;
  cellPassesCurrent: PieceMovementComposition['cellPassesCurrent'];
  _checkPushedSkullDeaths: PieceMovementComposition['_checkPushedSkullDeaths'];
  /**
   * Choosing a target and carrying out the change have separate suppliers: this comes from
   * `JokerTargeting`, while `_jokerTransformSession` and `updateJokerTransforms` are typed from
   * the transform session.
   */
  chooseJokerTargetType: JokerTargeting['chooseTargetType'];
  _clearBufferedMove: PieceMovementComposition['_clearBufferedMove'];
  _clearCurrentPushBlockedTilt: PieceMovementComposition['_clearCurrentPushBlockedTilt'];
  /**
   * Written out as a plain `() => void`, unlike `_drainFloatingTextQueue`, `_floatingTextQueue`
   * and `_layoutFloatingTextEntry`, which follow `FloatingNoticeView`. A change to that view's
   * types therefore does not alter this signature.
   */
  _clearFloatingTexts: () => void;
  _clearMaterialConversionFx: MaterialConversionFx['clear'];
  _closeControlsIntro: LevelIntroComposition['_closeControlsIntro'];
  _collectBoardItemAt: PieceMovementComposition['_collectBoardItemAt'];
  _continueCreatorLevelHint: LevelIntroComposition['_continueCreatorLevelHint'];
  _controlsIntro: LevelIntroComposition['_controlsIntro'];
  _controlsIntroHelperKey: LevelIntroComposition['_controlsIntroHelperKey'];
  _creatorHint: LevelIntroComposition['_creatorHint'];
  /**
   * One of three separate rates on this interface, beside `normalFallCellsPerSecond` and
   * `boardGravityCellsPerSecond`. Gameplay control lists just this one, so check which rate a
   * caller means before swapping them.
   */
  currentFallCellsPerSecond: PieceMovementComposition['currentFallCellsPerSecond'];
  _currentGravityBlockers: PieceMovementComposition['_currentGravityBlockers'];
  currentTouchedCols: PieceMovementComposition['currentTouchedCols'];
  currentTouchedRows: PieceMovementComposition['currentTouchedRows'];
  /**
   * An operation, not a stored number. Ask again whenever the value is needed, because a result
   * kept from an earlier call does not follow later changes.
   */
  currentY: PieceMovementComposition['currentY'];
  _cycleAdminBotMode: AutomatedPlayComposition['_cycleAdminBotMode'];
  _demoExitInput: AutomatedPlayComposition['_demoExitInput'];
  _demoRandomCampaignLevel: AutomatedPlayComposition['_demoRandomCampaignLevel'];
  /**
   * Typed from `AnvilBoardActions`, apart from the chain session that supplies the other anvil
   * operations; a signature change in the chain session does not reach this one.
   */
  detonateBombCellByAnvil: AnvilBoardActions['detonateBombCellByAnvil'];
  _drainFloatingTextQueue: FloatingNoticeView['drain'];
  /**
   * Typed from `GameplayActionAssembly`, as is `_syncEnvironmentalProtectionVisuals`. This one is
   * a whole session and absent from the early list, whereas the sync operation is on it.
   */
  _effectResizeSession: GameplayActionAssembly['_effectResizeSession'];
  _findGridCellRef: PieceMovementComposition['_findGridCellRef'];
  findMatchGroups: MatchDetector['findMatchGroups'];
  findMatchGroupsForAnchors: MatchDetector['findMatchGroupsForAnchors'];
  findSecretMatchesForAnchors: MatchDetector['findSecretMatchesForAnchors'];
  _floatingTextQueue: FloatingNoticeView['queue'];
  /**
   * Queueing and flushing jackpot notices are separate operations, this one and
   * `_queueJackpotRewardNotice`. Both can be held early, and nothing in these types promises that
   * queueing also flushes.
   */
  _flushJackpotRewardNotices: MatchEffectsComposition['_flushJackpotRewardNotices'];
  groupCenter: BoardMatchRules['groupCenter'];
  _handleLevelCompleteAdvanceInput: LevelFlowComposition['_handleLevelCompleteAdvanceInput'];
  hardDrop: PieceMovementComposition['hardDrop'];
  _hideCreatorLevelHint: LevelIntroComposition['_hideCreatorLevelHint'];
  hideLevelCompleteBanner: LevelFlowComposition['hideLevelCompleteBanner'];
  _hookShieldView: HookShieldView;
  /**
   * Exported as state instead of an operation, and gameplay control lists it as an input. It is
   * not on the early list, so readers need the built engine before using it.
   */
  _horizontalMotionState: PieceMovementComposition['_horizontalMotionState'];
  _infernoIntro: LevelIntroComposition['_infernoIntro'];
  _infernoVictoryView: LevelIntroComposition['_infernoVictoryView'];
  _invalidateAdminBotPlanAfterBoardChange: AutomatedPlayComposition['_invalidateAdminBotPlanAfterBoardChange'];
  /**
   * This, `isMatchableCell` and `groupCenter` index `BoardMatchRules`, so outside code can apply
   * the exported matching rules without repeating them.
   */
  isBombType: BoardMatchRules['isBombType'];
  isMatchableCell: BoardMatchRules['isMatchableCell'];
  _isLevelStarting: LevelFlowComposition['_isLevelStarting'];
  _settleLevelBonus: LevelFlowComposition['_settleLevelBonus'];
  _wayOnFromLevel: LevelFlowComposition['_wayOnFromLevel'];
  /**
   * Sits beside `isMatchableCell` in use but is typed from the piece-interaction composition,
   * together with `resolveMysteryRevealsIfSettled` and `revealMysteriesNearCurrent`.
   */
  isMysteryCell: PieceInteractionComposition['isMysteryCell'];
  _isPushEffectEnabled: PieceMovementComposition['_isPushEffectEnabled'];
  _isSkullLethalVictim: PieceMovementComposition['_isSkullLethalVictim'];
  _jokerTransformSession: JokerTransformSession;
  _layoutFloatingTextEntry: FloatingNoticeView['layoutEntry'];
  _levelIntroSequence: LevelIntroComposition['_levelIntroSequence'];
  _levelIntroTimeBonus: LevelIntroComposition['_levelIntroTimeBonus'];
  /**
   * The complete effects object; its `clear` and `update` also go out as
   * `_clearMaterialConversionFx` and `updateMaterialConversionFx`. Those two can be held early,
   * while this object cannot be counted on before the engine exists.
   */
  _materialConversionView: MaterialConversionFx;
  missionsComplete: LevelFlowComposition['missionsComplete'];
  moveLeft: PieceMovementComposition['moveLeft'];
  moveRight: PieceMovementComposition['moveRight'];
  _mysteryRevealSession: MysteryRevealSession;
  normalFallCellsPerSecond: PieceMovementComposition['normalFallCellsPerSecond'];
  _normalizedBlockRotation: PieceMovementComposition['_normalizedBlockRotation'];
  /**
   * Level completion has several entry points from the same composition. Gameplay control lists
   * `_presentLevelCompletion`, `advanceLevelFromMissions` and `missionsComplete` but not this one,
   * so those three need care on both sides when changed.
   */
  _nudgePendingLevelCompletion: LevelFlowComposition['_nudgePendingLevelCompletion'];
  _orientationMismatchView: OrientationMismatchView;
  _pieceTurnController: PieceMovementComposition['_pieceTurnController'];
  _portalCloseView: PortalCloseView;
  /**
   * `_setPortalTravelerForeground` exposes this session's `setForeground` alone. Prefer that name
   * where a caller must hold the operation early, since the session itself is not on the list.
   */
  _portalTravelerSession: PortalTravelerSession;
  _presentLevelCompletion: LevelFlowComposition['_presentLevelCompletion'];
  previewCommunityCampaignEnding: LevelFlowComposition['previewCommunityCampaignEnding'];
  PUSH_SETTLE_DELAY_MS: PieceMovementComposition['PUSH_SETTLE_DELAY_MS'];
  /**
   * Shared pushed-cell state that gameplay control also lists. The operations around it, such as
   * `_refreshPushGravity` and `_pushedGravityHoldBlockers`, index the same composition, so the
   * state and its operations change type together.
   */
  _pushedBoardState: PieceMovementComposition['_pushedBoardState'];
  _pushedGravityHoldBlockers: PieceMovementComposition['_pushedGravityHoldBlockers'];
  _queueJackpotRewardNotice: MatchEffectsComposition['_queueJackpotRewardNotice'];
  _queueLevelIntroTimeBonus: LevelIntroComposition['_queueLevelIntroTimeBonus'];
  _refreshPushGravity: PieceMovementComposition['_refreshPushGravity'];
  _registerCascadeComboMission: LevelFlowComposition['_registerCascadeComboMission'];
  registerMissionMatch: LevelFlowComposition['registerMissionMatch'];
  _resetAdminBotState: AutomatedPlayComposition['_resetAdminBotState'];
  _resetVersusHorizontalControlInput: PieceMovementComposition['_resetVersusHorizontalControlInput'];
  resolveBoardAnvilImpactsIfSettled: AnvilChainSession['resolveBoardAnvilImpactsIfSettled'];
  /**
   * The similarly named anvil operation has its type from `AnvilChainSession`, this one from piece
   * interaction. They are separate calls with separate signatures, so one does not stand in for
   * the other.
   */
  resolveMysteryRevealsIfSettled: PieceInteractionComposition['resolveMysteryRevealsIfSettled'];
  _resolveTurnEndBoardEffects: PieceMovementComposition['_resolveTurnEndBoardEffects'];
  _restartElementPulse: LevelFlowComposition['_restartElementPulse'];
  _restartGameplayDemoLevel: AutomatedPlayComposition['_restartGameplayDemoLevel'];
  resumeAfterLevelComplete: LevelFlowComposition['resumeAfterLevelComplete'];
  revealBrickHiddenReward: HiddenRewardReveal['reveal'];
  revealMysteriesNearCurrent: PieceInteractionComposition['revealMysteriesNearCurrent'];
  _setAdminBotLevel: AutomatedPlayComposition['_setAdminBotLevel'];
  _setAdminBotMode: AutomatedPlayComposition['_setAdminBotMode'];
  _setDemoMode: AutomatedPlayComposition['_setDemoMode'];
  _setDemoPromptVisible: AutomatedPlayComposition['_setDemoPromptVisible'];
  _setPortalSlideDirFromInput: PieceMovementComposition['_setPortalSlideDirFromInput'];
  _setPortalTravelerForeground: PortalTravelerSession['setForeground'];
  _showBombTripleFx: MatchEffectsView['showBomb'];
  _showControlsIntro: LevelIntroComposition['_showControlsIntro'];
  _showCreatorLevelHint: LevelIntroComposition['_showCreatorLevelHint'];
  showFloatingText: MatchEffectsComposition['showFloatingText'];
  _showItemPickup: MatchEffectsComposition['_showItemPickup'];
  _showSecretFoundNotice: MatchEffectsComposition['_showSecretFoundNotice'];
  /**
   * Secret matches are spread over three names with three suppliers: this from the floating
   * notices, `_showSecretMatchTrace` from the match effects view, and `_showSecretFoundNotice`
   * from the match effects composition. Keep the suppliers apart when changing one.
   */
  _showSecretMatchNotice: FloatingNoticeView['showSecretMatch'];
  _showSecretMatchTrace: MatchEffectsView['showSecret'];
  _skipAllBonus: LevelFlowComposition['_skipAllBonus'];
  /**
   * Supplied by piece movement, although gameplay control lists it too. A changed parameter
   * therefore has to be checked against callers on both sides.
   */
  spawnBlock: PieceMovementComposition['spawnBlock'];
  /**
   * Just `pointFromWorld` of the projection goes out, under a name that says which space the
   * result is in. Gameplay control lists it as an input.
   */
  stagePointFromWorld: StageProjection['pointFromWorld'];
  startFastDrop: PieceMovementComposition['startFastDrop'];
  /**
   * Starting a game and starting survival index the launch composition, not level flow; moving on
   * from a level uses level-flow names such as `advanceLevelFromMissions`.
   */
  startGame: LaunchRuntimeComposition['startGame'];
  _startGameplayDemo: AutomatedPlayComposition['_startGameplayDemo'];
  _startLevelIntroTimeBonusAnimation: LevelIntroComposition['_startLevelIntroTimeBonusAnimation'];
  startSurvivalMode: LaunchRuntimeComposition['startSurvivalMode'];
  _startTimeBonusAnim: LevelFlowComposition['_startTimeBonusAnim'];
  /**
   * Gameplay control lists this as an input. It is absent from `gameplayCallsNames`, as are
   * `_startGameplayDemo` and `_restartGameplayDemoLevel`, so take it from the ports when it is
   * needed instead of storing it early.
   */
  _stopGameplayDemo: AutomatedPlayComposition['_stopGameplayDemo'];
  _syncEnvironmentalProtectionVisuals: GameplayActionAssembly['_syncEnvironmentalProtectionVisuals'];
  _syncVersusLevelAdvance: LevelFlowComposition['_syncVersusLevelAdvance'];
  _tickHookScoreAnim: PieceInteractionComposition['_tickHookScoreAnim'];
  /**
   * Given as a whole session and listed by gameplay control among its inputs; no single operation
   * of it is exported beside it.
   */
  _transformResolution: TransformResolutionSession;
  _updateAdminBot: AutomatedPlayComposition['_updateAdminBot'];
  _updateAdminBotDecisions: AutomatedPlayComposition['_updateAdminBotDecisions'];
  updateAnvilSequences: AnvilChainSession['updateAnvilSequences'];
  /**
   * Five suppliers each have a method called `update`: the portal, joker, material, mystery and
   * orientation ones. In a flat namespace they would collide, so each gets a key naming what it
   * advances.
   */
  updateClosingPortals: PortalCloseView['update'];
  _updateDemoBot: AutomatedPlayComposition['_updateDemoBot'];
  /**
   * Typed from piece interaction, while rates and collision queries such as
   * `currentFallCellsPerSecond` and `cellBlocksCurrentAt` come from piece movement. A change to
   * falling can therefore touch both compositions.
   */
  updateFall: PieceInteractionComposition['updateFall'];
  _updateHookStealTimers: PieceInteractionComposition['_updateHookStealTimers'];
  updateJokerTransforms: JokerTransformSession['update'];
  updateMaterialConversionFx: MaterialConversionFx['update'];
  updateMysteryReveals: MysteryRevealSession['update'];
  updateOrientationMismatchShakes: OrientationMismatchView['update'];
  /**
   * This and `_versusHorizontalInputTargetCol` read like stored values, yet both are listed as
   * operations and must be called. Gameplay control lists the direction but not the target column.
   */
  _versusHorizontalInputDirection: PieceMovementComposition['_versusHorizontalInputDirection'];
  _versusHorizontalInputTargetCol: PieceMovementComposition['_versusHorizontalInputTargetCol'];
  /**
   * Kept apart from `currentY` and `blockRowsAtY`, though all three index piece movement; treat it
   * as its own answer, not as a rounding to be repeated by hand.
   */
  visualCurrentRow: PieceMovementComposition['visualCurrentRow'];
}

/** Operations that others may hold before this assembly exists. */
export const gameplayCallsNames = [
  '_adminBotConsumeForecastChoice',
  '_adminBotEnsureForecastChoices',
  '_animatePortalClose',
  '_bonusAllDone',
  '_cancelLevelIntro',
  '_checkPushedSkullDeaths',
  '_clearBufferedMove',
  '_clearCurrentPushBlockedTilt',
  '_clearFloatingTexts',
  '_clearMaterialConversionFx',
  '_closeControlsIntro',
  '_collectBoardItemAt',
  '_continueCreatorLevelHint',
  '_controlsIntroHelperKey',
  '_currentGravityBlockers',
  '_cycleAdminBotMode',
  '_drainFloatingTextQueue',
  '_findGridCellRef',
  '_flushJackpotRewardNotices',
  '_handleLevelCompleteAdvanceInput',
  '_hideCreatorLevelHint',
  '_invalidateAdminBotPlanAfterBoardChange',
  '_isPushEffectEnabled',
  '_isSkullLethalVictim',
  '_layoutFloatingTextEntry',
  '_normalizedBlockRotation',
  '_nudgePendingLevelCompletion',
  '_presentLevelCompletion',
  '_pushedGravityHoldBlockers',
  '_queueJackpotRewardNotice',
  '_queueLevelIntroTimeBonus',
  '_refreshPushGravity',
  '_registerCascadeComboMission',
  '_resetAdminBotState',
  '_resetVersusHorizontalControlInput',
  '_resolveTurnEndBoardEffects',
  '_restartElementPulse',
  '_setAdminBotLevel',
  '_setAdminBotMode',
  '_setDemoMode',
  '_setDemoPromptVisible',
  '_setPortalSlideDirFromInput',
  '_setPortalTravelerForeground',
  '_showBombTripleFx',
  '_showControlsIntro',
  '_showCreatorLevelHint',
  '_showItemPickup',
  '_showSecretFoundNotice',
  '_showSecretMatchNotice',
  '_showSecretMatchTrace',
  '_skipAllBonus',
  '_startLevelIntroTimeBonusAnimation',
  '_startTimeBonusAnim',
  '_syncEnvironmentalProtectionVisuals',
  '_syncVersusLevelAdvance',
  '_tickHookScoreAnim',
  '_updateAdminBot',
  '_updateAdminBotDecisions',
  '_updateDemoBot',
  '_updateHookStealTimers',
  '_versusHorizontalInputDirection',
  '_versusHorizontalInputTargetCol',
  'addAnvilFallStrength',
  'advanceLevelFromMissions',
  'anchoredMatchGroup',
  'blockRowsAtY',
  'boardGravityCellsPerSecond',
  'bombBlastCellsForGroup',
  'calcGhostRow',
  'canMoveCurrentToAtY',
  'cellBlocksCurrentAt',
  'cellKey',
  'cellPassesCurrent',
  'chooseJokerTargetType',
  'currentFallCellsPerSecond',
  'currentTouchedCols',
  'currentTouchedRows',
  'currentY',
  'detonateBombCellByAnvil',
  'findMatchGroups',
  'findMatchGroupsForAnchors',
  'findSecretMatchesForAnchors',
  'groupCenter',
  'hardDrop',
  'hideLevelCompleteBanner',
  'isBombType',
  'isMatchableCell',
  'isMysteryCell',
  'missionsComplete',
  'moveLeft',
  'moveRight',
  'normalFallCellsPerSecond',
  'registerMissionMatch',
  'resolveBoardAnvilImpactsIfSettled',
  'resolveMysteryRevealsIfSettled',
  '_isLevelStarting',
  '_settleLevelBonus',
  '_wayOnFromLevel',
  'resumeAfterLevelComplete',
  'revealBrickHiddenReward',
  'revealMysteriesNearCurrent',
  'showFloatingText',
  'spawnBlock',
  'stagePointFromWorld',
  'startFastDrop',
  'startGame',
  'startSurvivalMode',
  'updateAnvilSequences',
  'updateClosingPortals',
  'updateFall',
  'updateJokerTransforms',
  'updateMaterialConversionFx',
  'updateMysteryReveals',
  'updateOrientationMismatchShakes',
  'visualCurrentRow',
] as const satisfies readonly (keyof GameplayEngineAssembly)[];

/** What it names of the game around it; it may read any port. */
export const sharedRuntimePortsForGameplayEngineAssembly = [
  'ATTRACTOR_MAIN_IDLE_MS',
  'CARD_DEFS',
  'HH',
  'LEVELS_PER_WORLD',
  'LEVEL_HINT_MAX_LENGTH',
  'ZUZeziz',
  'URL',
  '_addCascadeWaveScore',
  '_appAudio',
  '_applyPendingSurvivalHazard',
  '_attractorSchedule',
  '_attractorStop',
  '_attractorTick',
  '_awardPotion',
  '_boardDimensions',
  '_boardFlipActive',
  '_boardLevelState',
  '_bombBlastOverlay',
  '_bombDrought',
  '_bombEarthquakeQueue',
  '_botRunnerMode',
  '_campaignEndgameStats',
  '_campaignSession',
  '_canUseTestingShortcuts',
  '_cardState',
  '_cascadeWaveHadMatches',
  '_clearLavaHeatBeforeCellRemoval',
  '_clearVersusInvasionState',
  '_clearVersusQuickMessagesUI',
  '_completeFinishedMissionsBeforeResume',
  '_controllerInputState',
  '_coopSend',
  '_coopSessionState',
  '_cursedStatueCanWake',
  '_cursedStatueRefreshTexture',
  '_cursedStatueSpread',
  '_deathmatchRunState',
  '_earthquakeSession',
  '_editorMode',
  '_gameBoard',
  '_gamepadButtonEdge',
  '_gamepadButtonPressed',
  '_gameplayCamera',
  '_gameplayHelperSession',
  '_gameplayLeaderboard',
  '_gameplayModeViews',
  '_gameplayTiming',
  '_gameplayViewLifecycle',
  '_hasBlockingOverlayOpen',
  '_hasPendingBoardResolution',
  '_hasSeenHelper',
  '_heldGameplayInput',
  '_latestPhysicalKeyboardGameplayHold',
  '_hideGamepadDisconnectDialog',
  '_holdLevelCompletionForXPRewardIfNeeded',
  '_hudAwards',
  '_identity',
  '_inferno',
  '_inputModeSession',
  '_inventoryItemMeta',
  '_inventoryState',
  '_isAdminModeActive',
  '_isAttractorMainMenuEligible',
  '_isBackActionKey',
  '_isDeathmatchMode',
  '_isGearOrientableCell',
  '_isGearRotationActiveFor',
  '_isLegalCampaignProgressSession',
  '_isMainMenuScreenActive',
  '_isPotionAvailable',
  '_jackpotRuntimeState',
  '_killBlockEffect',
  '_launchPreparedGameplay',
  '_levelCompletionState',
  '_levelOvertime',
  '_markBoardGravityMotion',
  '_markSeenHelper',
  '_missionState',
  '_newCascadeState',
  '_nextPieceChoices',
  '_normalizeMissionComboSize',
  '_pauseSessionController',
  '_potionLevelCompletion',
  '_resetCards',
  '_resetCoopRuntime',
  '_resetGameplayInputState',
  '_resetLegendaryResonance',
  '_returnToEditor',
  '_runMode',
  '_runProgress',
  '_sendVersusInvasionControl',
  '_setControlInputMode',
  '_setSocialGameplaySession',
  '_skullDeathSequence',
  '_skullShieldRetention',
  '_specialIntroSession',
  '_stopHeldMove',
  '_survivalProgress',
  '_syncHeldFastDrop',
  '_trackCampaignEndgameStats',
  '_trailerCapture',
  '_updateGearIndicators',
  '_updateItemsPanel',
  '_updateRankDisplay',
  '_updateXPUI',
  '_versusAttackState',
  '_versusBoardSnapshot',
  '_versusExpandZoneMaxCols',
  '_versusHallucinations',
  '_versusInvasionState',
  '_versusInventoryExchangeSession',
  '_versusMatchCaptureEffects',
  '_versusOpponentReveal',
  '_versusOpponentUiSession',
  '_versusRules',
  '_versusWorldShift',
  '_worldHudView',
  '_worldRunContent',
  '_xpState',
  'activeTypeCount',
  'applyGravity',
  'applyI18n',
  'applyPosTilt',
  'applyScoreGain',
  'boardGravitySettledReady',
  'campaignTotalLevels',
  'cancelFrame',
  'cellPos',
  'clearCurrent',
  'cancelInterval',
  'clearMainMenuMusicTimer',
  'cancelTimeout',
  'createBlockGroup',
  'createFixedObstacleCell',
  'createGhostGroup',
  'crypto',
  'document',
  'getActiveWorldData',
  'getAudioCtx',
  'getCampaignMapWorlds',
  'getLevelConfig',
  'hideOverlay',
  'isAppAudioActive',
  'isHiddenRewardContainerCell',
  'localeForLang',
  'onResize',
  'performance',
  'playActiveLevelMusicTheme',
  'playCampaignPracticeAdvanceSound',
  'playLandSound',
  'playMatchSound',
  'preloadWorldUiAssets',
  'processMatchWave',
  'randomConfiguredStandardType',
  'rectToBodyRect',
  'refreshNextDisplay',
  'removeSceneObject',
  'requestFrame',
  'resetScoreDisplay',
  'resetTimeWarningState',
  'returnFromPractice',
  'scene',
  'startInterval',
  'startTimeout',
  'showStartScreen',
  'syncBrickRewardOverlay',
  't',
  'triggerSkullGameOver',
  'updateMissionUI',
  'updatePortalGlow',
  'updateTimerUI',
  'updateUI',
  'window',
] as const satisfies readonly (keyof GamePorts)[];

/** The rest of the game, as it stands when it is asked. */
export type GameplayEngineAssemblyPorts = Omit<GamePorts, keyof GameplayEngineAssembly>;
