import type { AnvilBoardActions } from '../../game/blocks/anvil-board-actions';
import type { addAnvilFallStrength, cellKey } from '../../game/blocks/anvil-cell';
import type { AnvilChainSession } from '../../game/blocks/anvil-chains';
import type { BlastCells } from '../../game/blocks/bomb-blast';
import type { HiddenRewardReveal } from '../../game/blocks/hidden-reward-reveal';
import type { JokerTargeting } from '../../game/blocks/joker-targeting';
import type { JokerTransformSession } from '../../game/blocks/joker-transform';
import type { MysteryRevealSession } from '../../game/blocks/mystery-reveal';
import type { PortalCloseView } from '../../game/blocks/portal-close-view';
import type { PortalTravelerSession } from '../../game/blocks/portal-traveler';
import type { MatchDetector } from '../../game/board/match-detector';
import type { BoardMatchRules } from '../../game/board/match-rules';
import type { TransformResolutionSession } from '../../game/board/transform-resolution';
import type { GridPosition } from '../../game/board/types';
import type { MaterialConversionFx } from '../../game/effects/sand-metal-view';
import type { BotForecastSession } from '../../game/piece/next-piece-forecast';
import type { PieceMovementComposition } from '../../game/piece/piece-movement-types';
import type { GamePorts } from './game-ports';
import type { Unbuilt } from './unbuilt';

/** What the gameplay engine gives to the rest of the game. */
export interface GameplayEngineAssembly {
  addAnvilFallStrength: typeof addAnvilFallStrength;
  _adminBotConsumeForecastChoice: BotForecastSession['consume'];
  _adminBotEnsureForecastChoices: BotForecastSession['ensure'];
  _adminBotForecast: BotForecastSession;
  _adminBotModeController: Unbuilt;
  advanceLevelFromMissions: Unbuilt;
  anchoredMatchGroup: MatchDetector['anchoredMatchGroup'];
  _animatePortalClose: PortalCloseView['start'];
  _anvilChains: AnvilChainSession;
  BLOCK_COLLISION_EPS: PieceMovementComposition['BLOCK_COLLISION_EPS'];
  BLOCK_COLLISION_HALF: PieceMovementComposition['BLOCK_COLLISION_HALF'];
  blockRowsAtY: PieceMovementComposition['blockRowsAtY'];
  boardGravityCellsPerSecond: PieceMovementComposition['boardGravityCellsPerSecond'];
  bombBlastCellsForGroup(group: readonly GridPosition[]): BlastCells;
  _bombBlastFxActive: Unbuilt;
  _bonusAllDone: Unbuilt;
  _bonusSequence: Unbuilt;
  _botDebugApi: Unbuilt;
  _botMovement: Unbuilt;
  BUFFERED_MOVE_DURATION_MS: PieceMovementComposition['BUFFERED_MOVE_DURATION_MS'];
  calcGhostRow: PieceMovementComposition['calcGhostRow'];
  _cancelLevelIntro: Unbuilt;
  _cancelTrailerCaptureState: Unbuilt;
  canMoveCurrentToAtY: PieceMovementComposition['canMoveCurrentToAtY'];
  cellBlocksCurrentAt: PieceMovementComposition['cellBlocksCurrentAt'];
  cellKey: typeof cellKey;
  cellPassesCurrent: PieceMovementComposition['cellPassesCurrent'];
  _checkPushedSkullDeaths: PieceMovementComposition['_checkPushedSkullDeaths'];
  chooseJokerTargetType: JokerTargeting['chooseTargetType'];
  _clearBufferedMove: PieceMovementComposition['_clearBufferedMove'];
  _clearCurrentPushBlockedTilt: PieceMovementComposition['_clearCurrentPushBlockedTilt'];
  _clearFloatingTexts: Unbuilt;
  _clearMaterialConversionFx: MaterialConversionFx['clear'];
  _closeControlsIntro: Unbuilt;
  _collectBoardItemAt: PieceMovementComposition['_collectBoardItemAt'];
  _continueCreatorLevelHint: Unbuilt;
  _controlsIntro: Unbuilt;
  _controlsIntroHelperKey: Unbuilt;
  _creatorHint: Unbuilt;
  currentFallCellsPerSecond: PieceMovementComposition['currentFallCellsPerSecond'];
  _currentGravityBlockers: PieceMovementComposition['_currentGravityBlockers'];
  currentTouchedCols: PieceMovementComposition['currentTouchedCols'];
  currentTouchedRows: PieceMovementComposition['currentTouchedRows'];
  currentY: PieceMovementComposition['currentY'];
  _cycleAdminBotMode: Unbuilt;
  _demoExitInput: Unbuilt;
  _demoRandomCampaignLevel: Unbuilt;
  detonateBombCellByAnvil: AnvilBoardActions['detonateBombCellByAnvil'];
  _drainFloatingTextQueue: Unbuilt;
  _effectResizeSession: Unbuilt;
  _findGridCellRef: PieceMovementComposition['_findGridCellRef'];
  findMatchGroups: MatchDetector['findMatchGroups'];
  findMatchGroupsForAnchors: MatchDetector['findMatchGroupsForAnchors'];
  findSecretMatchesForAnchors: MatchDetector['findSecretMatchesForAnchors'];
  _floatingTextQueue: Unbuilt;
  _flushJackpotRewardNotices: Unbuilt;
  groupCenter: BoardMatchRules['groupCenter'];
  _handleLevelCompleteAdvanceInput: Unbuilt;
  hardDrop: PieceMovementComposition['hardDrop'];
  _hideCreatorLevelHint: Unbuilt;
  hideLevelCompleteBanner: Unbuilt;
  _hookShieldView: Unbuilt;
  _horizontalMotionState: PieceMovementComposition['_horizontalMotionState'];
  _infernoIntro: Unbuilt;
  _infernoVictoryView: Unbuilt;
  _invalidateAdminBotPlanAfterBoardChange: Unbuilt;
  isBombType: BoardMatchRules['isBombType'];
  isMatchableCell: BoardMatchRules['isMatchableCell'];
  isMysteryCell: Unbuilt;
  _isPushEffectEnabled: PieceMovementComposition['_isPushEffectEnabled'];
  _isSkullLethalVictim: PieceMovementComposition['_isSkullLethalVictim'];
  _jokerTransformSession: JokerTransformSession;
  _layoutFloatingTextEntry: Unbuilt;
  _levelIntroSequence: Unbuilt;
  _levelIntroTimeBonus: Unbuilt;
  _materialConversionView: MaterialConversionFx;
  missionsComplete: Unbuilt;
  moveLeft: PieceMovementComposition['moveLeft'];
  moveRight: PieceMovementComposition['moveRight'];
  _mysteryRevealSession: MysteryRevealSession;
  normalFallCellsPerSecond: PieceMovementComposition['normalFallCellsPerSecond'];
  _normalizedBlockRotation: PieceMovementComposition['_normalizedBlockRotation'];
  _nudgePendingLevelCompletion: Unbuilt;
  _orientationMismatchView: Unbuilt;
  _pieceTurnController: PieceMovementComposition['_pieceTurnController'];
  _portalCloseView: PortalCloseView;
  _portalTravelerSession: PortalTravelerSession;
  _presentLevelCompletion: Unbuilt;
  previewCommunityCampaignEnding: Unbuilt;
  PUSH_SETTLE_DELAY_MS: PieceMovementComposition['PUSH_SETTLE_DELAY_MS'];
  _pushedBoardState: PieceMovementComposition['_pushedBoardState'];
  _pushedGravityHoldBlockers: PieceMovementComposition['_pushedGravityHoldBlockers'];
  _queueJackpotRewardNotice: Unbuilt;
  _queueLevelIntroTimeBonus: Unbuilt;
  _refreshPushGravity: PieceMovementComposition['_refreshPushGravity'];
  _registerCascadeComboMission: Unbuilt;
  registerMissionMatch: Unbuilt;
  _resetAdminBotState: Unbuilt;
  _resetVersusHorizontalControlInput: PieceMovementComposition['_resetVersusHorizontalControlInput'];
  resolveBoardAnvilImpactsIfSettled: AnvilChainSession['resolveBoardAnvilImpactsIfSettled'];
  resolveMysteryRevealsIfSettled: Unbuilt;
  _resolveTurnEndBoardEffects: PieceMovementComposition['_resolveTurnEndBoardEffects'];
  _restartElementPulse: Unbuilt;
  _restartGameplayDemoLevel: Unbuilt;
  resumeAfterLevelComplete: Unbuilt;
  revealBrickHiddenReward: HiddenRewardReveal['reveal'];
  revealMysteriesNearCurrent: Unbuilt;
  _setAdminBotLevel: Unbuilt;
  _setAdminBotMode: Unbuilt;
  _setDemoMode: Unbuilt;
  _setDemoPromptVisible: Unbuilt;
  _setPortalSlideDirFromInput: PieceMovementComposition['_setPortalSlideDirFromInput'];
  _setPortalTravelerForeground: PortalTravelerSession['setForeground'];
  _showBombTripleFx: Unbuilt;
  _showControlsIntro: Unbuilt;
  _showCreatorLevelHint: Unbuilt;
  showFloatingText: Unbuilt;
  _showItemPickup: Unbuilt;
  _showSecretFoundNotice: Unbuilt;
  _showSecretMatchNotice: Unbuilt;
  _showSecretMatchTrace: Unbuilt;
  _skipAllBonus: Unbuilt;
  spawnBlock: PieceMovementComposition['spawnBlock'];
  stagePointFromWorld: Unbuilt;
  startFastDrop: PieceMovementComposition['startFastDrop'];
  startGame: Unbuilt;
  _startGameplayDemo: Unbuilt;
  _startLevelIntroTimeBonusAnimation: Unbuilt;
  startSurvivalMode: Unbuilt;
  _startTimeBonusAnim: Unbuilt;
  _startTrailerCapture: Unbuilt;
  _stopGameplayDemo: Unbuilt;
  _syncEnvironmentalProtectionVisuals: Unbuilt;
  _syncVersusLevelAdvance: Unbuilt;
  _tickHookScoreAnim: Unbuilt;
  _trailerCapture: Unbuilt;
  _trailerSceneTimeout: Unbuilt;
  _transformResolution: TransformResolutionSession;
  _updateAdminBot: Unbuilt;
  _updateAdminBotDecisions: Unbuilt;
  updateAnvilSequences: AnvilChainSession['updateAnvilSequences'];
  updateClosingPortals: PortalCloseView['update'];
  _updateDemoBot: Unbuilt;
  updateFall: Unbuilt;
  _updateHookStealTimers: Unbuilt;
  updateJokerTransforms: JokerTransformSession['update'];
  updateMaterialConversionFx: MaterialConversionFx['update'];
  updateMysteryReveals: MysteryRevealSession['update'];
  updateOrientationMismatchShakes: Unbuilt;
  _versusHorizontalInputDirection: PieceMovementComposition['_versusHorizontalInputDirection'];
  _versusHorizontalInputTargetCol: PieceMovementComposition['_versusHorizontalInputTargetCol'];
  visualCurrentRow: PieceMovementComposition['visualCurrentRow'];
}

/** Operations that others may hold before this assembly exists. */
export const gameplayCallsNames = [
  '_adminBotConsumeForecastChoice',
  '_adminBotEnsureForecastChoices',
  '_animatePortalClose',
  '_bonusAllDone',
  '_cancelLevelIntro',
  '_cancelTrailerCaptureState',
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
  '_startTrailerCapture',
  '_syncEnvironmentalProtectionVisuals',
  '_syncVersusLevelAdvance',
  '_tickHookScoreAnim',
  '_trailerSceneTimeout',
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

/** What it takes from the shared port map. */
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

/** What it takes besides. */
export const localRuntimePortsForGameplayEngineAssembly = [
  'ATTRACTOR_DEMO_MS',
  'CARD_STACK_LIMITS',
  'HORIZONTAL_REPEAT_INTERVAL_MS',
  'HS_API',
  'STATS_API',
  'fetch',
  'localizedContentText',
  '_shouldPersistGameplayHelperSeen',
  '_startInferno',
  'prepareWorldUiForDisplay',
  '_campaignOvertimeEnabled',
  '_resetLevelOvertime',
  '_syncChallengePause',
  '_demoBoardEvaluation',
  'activeBlockAssetUrl',
  'campaignWorldForGlobalLevel',
  'communityMapUrl',
  '_createGameplayHintPreview',
  'createFixedBrickDamagedGroup',
  'createFixedBrickGroup',
  'createFixedSteelGroup',
  'detachLuckyHalo',
  'playBombExplosionSound',
  'playBonusTick',
  'playCoopAirImpactSound',
  'playCoopBrakeSound',
  'playCreatorHintSound',
  'playHookLandSound',
  'playIceSlideSound',
  'playJokerSuctionSound',
  'playJokerTransformSound',
  'playMetalConvertSound',
  'playMetalPourConvertSound',
  'playPortalEntrySound',
  'playPortalExitSound',
  'playPortalLandSound',
  'playPotionEarnedSound',
  'playPushDragSound',
  'playRowBonusTick',
  'playSandConvertSound',
  'playTimeBonusCountSound',
  '_versusAttackPresentationView',
  '_versusLiveRankSession',
  '_versusParasiteSession',
  '_boardArrival',
  '_gamepadGameplay',
  '_levelActivation',
  '_survivalHazards',
  '_treasureRewards',
  '_coopLevelAdvance',
  '_coopLocalPieceLifecycle',
  '_coopPeerPieceSession',
  '_blackHoleField',
  '_communityPlayTime',
  '_communityRating',
  '_highscorePrompt',
  '_postGameRankingTransition',
  '_prepareAutomaticCommunityRating',
  'openRatingModal',
  '_gameplayHudController',
  '_jackpotRoundController',
  '_legendaryNotices',
  '_menuAttractor',
  '_pauseViewController',
  '_gameplayStats',
  '_profileStateSession',
  '_challengePauseSession',
  '_infernoVictoryView',
  '_beginIceFrostTrail',
  '_checkLevelSecretPattern',
  '_clearAllLavaHeatVisuals',
  '_clearSecretClueFlash',
  '_coolLavaHeat',
  '_deactivateUnsupportedCursedStatues',
  '_deferMatchesUntilGearAnimationsFinish',
  '_emitIceFrostTrail',
  '_finishIceFrostTrail',
  '_gearIndicatorFrontMesh',
  '_isStandardBlockCell',
  '_lavaHeatEligibleCell',
  '_lavaHeatStepForCell',
  '_releasePendingDeathmatchTripleRewards',
  '_releasePendingSecretRewards',
  '_revealLevelSecretClues',
  '_rollSurvivalHazardForTurn',
  '_rotateCurrentBlockClockwise',
  '_secretGogglesAvailableForActiveLevel',
  '_secretRewardsNeedResolution',
  '_secretRewardSweptContact',
  '_setLavaHeatVisual',
  '_spawnIceFrostContact',
  '_triggerGearRotationAnim',
  '_triggerGearTwitchAnim',
  '_triggerWoodenCrateCollapse',
  'createBrickCell',
  'resetSkullTriplePotionProgress',
  '_activatePendingCards',
  '_activeLegendaryWorldKey',
  '_applyCard',
  '_applyLevelStartCardEffects',
  '_applyPracticeUpgradeCards',
  '_cardFamilyId',
  '_cardText',
  '_experienceCardsModeForGame',
  '_experienceThresholdForGame',
  '_jackpotStopNextReel',
  '_rerollExperienceCards',
  '_resolveLevelBonusXPAtStart',
  '_selectXPCard',
  '_stageDeferredLevelBonusXP',
  '_tickCardDurations',
  '_tickDeathmatchCardTurns',
  'clearScoreCounter',
  '_closeSpecialIntro',
  '_cursedStatueCurseIntervalMs',
  '_gameplayTipsEnabledForSession',
  '_lavaHeatBurnThreshold',
  '_markGameplayHelperPresented',
  '_maybeShowFixedObstacleIntrosBeforeSpawn',
  '_maybeShowMissionIntroBeforeSpawn',
  '_maybeShowSpecialIntroForCurrent',
  '_onCoopHelperOpened',
  '_showGearRotationHelp',
  '_showLegendarySecretsTip',
  '_showSurvivalIntro',
  '_showXPIntro',
  '_startAfterLevelIntro',
  '_awardBoardClear',
  '_awardEarthquake',
  '_awardGoldBag',
  '_awardHourglass',
  '_awardIceBoot',
  '_awardSecretGoggles',
  '_awardTreasureChest',
  '_awardUpgradeCard',
  '_clearAutoPotionCardConsumeFeedback',
  '_gamepadAxisDir',
  '_isInventoryCardItem',
  '_refreshLeaderboardForGameplay',
  '_trackSteamGamePlayed',
  '_useItem',
  '_clearCoopPeerPiece',
  '_coopBroadcastPieceState',
  '_coopEnsureBoardCellIds',
  '_coopMissionProgressSnapshot',
  '_coopPeerOverlaps',
  '_drainCoopHelperOpens',
  '_markCoopLevelReady',
  '_pendingCoopLevelAdvanceKey',
  '_requestCoopLevelContinue',
  '_resetCoopLevelAdvanceSync',
  '_resolveCoopAirMatch',
  '_sendCoopHelperClose',
  '_tagCoopCascadeState',
  '_continueCoopRankingFlow',
  '_currentHighscoreDurationSeconds',
  '_isBoardClearTarget',
  '_markBoardGravityLanding',
  '_resetHighscoreRunDuration',
  'checkAndShowHighscore',
  'gridPiecesSettled',
  'showOverlay',
  'triggerGameOver',
  '_cancelKeyboardGameplayForAdminBot',
  '_cancelMouseGameplayForAdminBot',
  '_mountGameplayFrameSession',
  '_pauseLevelTitleParts',
  '_startHeldMove',
  '_stopClickMove',
  '_syncMouseFastDropForCurrent',
  '_isOnlineFeatureAvailable',
  '_postCampaignEndgameTelemetry',
  '_recordUserProgress',
  '_reportLevelFinished',
  '_startCampaignEndgameTelemetry',
  'applyLevelConfig',
  '_configureVersusPieceSequence',
  '_normalizeSpawnChoice',
  '_pushLookaheadChoice',
  '_setNextChoice',
  'randomMysteryRevealType',
  'randomNextType',
  'campaignJourneyWorldForGlobalLevel',
  'campaignMaxUnlockedGlobalLevel',
  'getCampaignJourneyWorlds',
  'markCampaignLevelReached',
  'openCampaignWorldsScreen',
  '_setBlockVisualRotation',
  '_setCoopOwnershipHalo',
  '_updateBombBlastOverlay',
  'setObjOpacity',
  '_configureVersusMissionRules',
  '_missionAssigneeAllowsOwner',
  'resetMissionProgress',
  '_beginVersusInvasionCross',
  '_resolveSettledVersusInvaderSkullDeath',
  '_versusWallCurrentSupportY',
  '_ensureGameplayRenderer',
  '_warmVersusGpuTextures',
  'hideStartScreen',
  'openCommunityRankings',
  '_recordGameplayStatsGameStart',
] as const satisfies readonly (keyof GamePorts)[];

export type GameplayEngineAssemblyPorts = Pick<
  GamePorts,
  | (typeof sharedRuntimePortsForGameplayEngineAssembly)[number]
  | (typeof localRuntimePortsForGameplayEngineAssembly)[number]
>;
