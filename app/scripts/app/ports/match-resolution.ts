import type { BombEarthquakeQueue } from '../../game/blocks/bomb-earthquake-queue';
import type { EarthquakeSession } from '../../game/blocks/earthquake-session';
import type { JokerTransformSession } from '../../game/blocks/joker-transform';
import type { PortalTravelerSession } from '../../game/blocks/portal-traveler';
import type { SkullDeathSequence } from '../../game/blocks/skull-death-sequence';
import type { BoardIceContactSession } from '../../game/board/board-contacts-ice';
import type { BoardLandingContactSession } from '../../game/board/board-contacts-landing';
import type { BoardCascadeResolver } from '../../game/board/cascade-resolver';
import type { BoardGravityRuntime } from '../../game/board/gravity-runtime';
import type { BoardGravitySession } from '../../game/board/gravity-session';
import type { BoardGravityView } from '../../game/board/gravity-view';
import type { MatchWave } from '../../game/board/match-wave';
import type { PushedBoardSettlement } from '../../game/board/pushed-board';
import type { ScoreAccounting } from '../../game/board/score-accounting';
import type { GamePorts } from './game-ports';
import type { Unbuilt } from './unbuilt';

/** What the match resolution gives to the rest of the game. */
export interface MatchResolutionAssembly {
  _accumulateHighscoreRunDuration: Unbuilt;
  applyGravity: BoardGravityRuntime['apply'];
  applyScoreGain: ScoreAccounting['applyGain'];
  _applyTreasureChestScore: ScoreAccounting['applyTreasureChestScore'];
  _beginInfernoVictory: Unbuilt;
  _boardClearSession: Unbuilt;
  boardGravitySettledReady: BoardGravitySession['settledReady'];
  _boardGravityView: BoardGravityView;
  _bombEarthquakeQueue: BombEarthquakeQueue;
  checkAndShowHighscore: Unbuilt;
  _clearBoardClearState: Unbuilt;
  _clearEarthquakeResolutionState: Unbuilt;
  closeHsModal: Unbuilt;
  closeWorldScoresModal: Unbuilt;
  _communityPlayTime: Unbuilt;
  _communityRating: Unbuilt;
  _continueCoopRankingFlow: Unbuilt;
  _currentHighscoreDurationSeconds: Unbuilt;
  _earthquakeSession: EarthquakeSession;
  _fetchCommunityRatingEligibility: Unbuilt;
  _fetchHighscoresTop: Unbuilt;
  _formatRankingDuration: Unbuilt;
  _formatSurvivalRankingDuration: Unbuilt;
  _gameOver: Unbuilt;
  gridPiecesSettled: BoardGravitySession['piecesSettled'];
  _hasPlayedCommunityWorld: Unbuilt;
  hideGameoverImg: Unbuilt;
  hideOverlay: Unbuilt;
  _highscorePrompt: Unbuilt;
  HS_API: Unbuilt;
  _infernoVictoryFlow: Unbuilt;
  _isBoardClearTarget: Unbuilt;
  _isHighscoresCacheFresh: Unbuilt;
  _isLastSubmittedHighscore: Unbuilt;
  _loadPublicProfileMap: Unbuilt;
  _markBoardGravityLanding: BoardLandingContactSession['markGravityLanding'];
  _markBoardGravityMotion: BoardGravitySession['markMotion'];
  openRatingModal: Unbuilt;
  playSkullDeathSound: Unbuilt;
  _postGameRankingTransition: Unbuilt;
  _prepareAutomaticCommunityRating: Unbuilt;
  processMatchWave: MatchWave['processMatchWave'];
  _rankingDuration: Unbuilt;
  _rankingDurationSeconds: Unbuilt;
  _readHighscoresCache: Unbuilt;
  _readHighscoresCacheMeta: Unbuilt;
  refreshHighscoresInBackground: Unbuilt;
  _resetHighscoreRunDuration: Unbuilt;
  resolveBoardIceLandingsIfSettled: BoardIceContactSession['resolveIfSettled'];
  resolveBoardJokersIfSettled: JokerTransformSession['resolveBoardJokersIfSettled'];
  resolveBoardPortalEntries: PortalTravelerSession['resolveBoardEntries'];
  resolveBoardSkullDeathsIfSettled: BoardLandingContactSession['resolveSkullDeathsIfSettled'];
  resolveComboIfSettled: BoardCascadeResolver['resolveComboIfSettled'];
  resolveEarthquakeConsequencesIfSettled: EarthquakeSession['resolveConsequencesIfSettled'];
  resolvePushedBoardMatchesIfSettled: BoardCascadeResolver['resolvePushedBoardMatchesIfSettled'];
  resolvePushedSkullDeathsIfSettled: PushedBoardSettlement['resolveSkullDeaths'];
  _resultOverlays: Unbuilt;
  _savePendingRating: Unbuilt;
  scoreGainAmount: ScoreAccounting['gainAmount'];
  showOverlay: Unbuilt;
  _skullDeathSequence: SkullDeathSequence;
  _startPendingBombEarthquakeIfReady: BombEarthquakeQueue['startIfReady'];
  submitClassicRecord: Unbuilt;
  _syncPendingHighscores: Unbuilt;
  triggerEarthquake: EarthquakeSession['trigger'];
  triggerGameOver: Unbuilt;
  triggerSkullGameOver: SkullDeathSequence['trigger'];
  triggerTimeOver: Unbuilt;
  updateBoardClear: Unbuilt;
  updateEarthquake: EarthquakeSession['update'];
  updateGravityLerp: BoardGravityView['update'];
  updateSkullDeathAnim: SkullDeathSequence['update'];
  _useBoardClearCard: Unbuilt;
}

/** Operations that others may hold before this assembly exists. */
export const matchCallsNames = [
  '_accumulateHighscoreRunDuration',
  '_applyTreasureChestScore',
  '_beginInfernoVictory',
  '_clearBoardClearState',
  '_clearEarthquakeResolutionState',
  '_continueCoopRankingFlow',
  '_currentHighscoreDurationSeconds',
  '_formatRankingDuration',
  '_formatSurvivalRankingDuration',
  '_gameOver',
  '_isBoardClearTarget',
  '_isLastSubmittedHighscore',
  '_markBoardGravityLanding',
  '_markBoardGravityMotion',
  '_rankingDurationSeconds',
  '_resetHighscoreRunDuration',
  '_startPendingBombEarthquakeIfReady',
  '_useBoardClearCard',
  'applyGravity',
  'applyScoreGain',
  'boardGravitySettledReady',
  'checkAndShowHighscore',
  'submitClassicRecord',
  'closeHsModal',
  'gridPiecesSettled',
  'hideGameoverImg',
  'hideOverlay',
  'playSkullDeathSound',
  'processMatchWave',
  'resolveBoardIceLandingsIfSettled',
  'resolveBoardJokersIfSettled',
  'resolveBoardPortalEntries',
  'resolveBoardSkullDeathsIfSettled',
  'resolveComboIfSettled',
  'resolveEarthquakeConsequencesIfSettled',
  'resolvePushedBoardMatchesIfSettled',
  'resolvePushedSkullDeathsIfSettled',
  'scoreGainAmount',
  'showOverlay',
  'triggerEarthquake',
  'triggerGameOver',
  'triggerSkullGameOver',
  'triggerTimeOver',
  'updateBoardClear',
  'updateEarthquake',
  'updateGravityLerp',
  'updateSkullDeathAnim',
] as const satisfies readonly (keyof MatchResolutionAssembly)[];

/** What it takes from the shared port map. */
export const sharedRuntimePortsForMatchResolutionAssembly = [
  'CARD_DEFS',
  'EDITOR_API',
  'LEVELS_PER_WORLD',
  'MATCH_BREAK_DURATION_MS',
  'STATS_API',
  'ZUZeziz',
  '_abortSpecialIntroForMatchEnd',
  '_addCascadeWaveScore',
  '_appAudio',
  '_applyPendingSurvivalHazard',
  '_attractorReset',
  '_attractorStop',
  '_awardPotion',
  '_boardDimensions',
  '_boardGravitySession',
  '_boardLevelState',
  '_bombBlastOverlay',
  '_campaignEndgameStats',
  '_cardState',
  '_cardText',
  '_cascadeWaveHadMatches',
  '_clearFloatingTexts',
  '_clearLavaHeatBeforeCellRemoval',
  '_clearVersusInvasionState',
  '_closeControlsIntro',
  '_controlsIntro',
  '_coopSend',
  '_coopSessionState',
  '_cssAssetUrl',
  '_currentGravityBlockers',
  '_currentPublicName',
  '_currentUserAvatarDisplayUrl',
  '_cursedStatueCanWake',
  '_cursedStatueRefreshTexture',
  '_editorFetch',
  '_editorMode',
  '_gameBoard',
  '_gameplayLeaderboard',
  '_gameplayTiming',
  '_hasPendingBoardResolution',
  '_holdLevelCompletionForXPRewardIfNeeded',
  '_horizontalMotionState',
  '_identity',
  '_infernoVictoryView',
  '_inventoryItemMeta',
  '_isAdminModeActive',
  '_isDeathmatchMode',
  '_isGearOrientableCell',
  '_isGoogleCredentialUsable',
  '_isOnlineFeatureAvailable',
  '_isPotionAvailable',
  '_isSkullLethalVictim',
  '_jackpotRuntimeState',
  '_jokerTransformSession',
  '_killBlockEffect',
  '_legendaryTrophyName',
  '_levelCompletionState',
  '_materialConversionView',
  '_missionState',
  '_mysteryRevealSession',
  '_newCascadeState',
  '_normalizedBlockRotation',
  '_ownedProfileCards',
  '_pendingGearMatchResolutions',
  '_potionLevelCompletion',
  '_presentLevelCompletion',
  '_profileStateSession',
  '_pushedBoardState',
  '_releaseAllVersusParasites',
  '_resetLegendaryResonance',
  '_returnToEditor',
  '_runMode',
  '_runProgress',
  '_sendDeathmatchDamage',
  '_setAdminBotMode',
  '_setNetworkAvailable',
  '_setSocialGameplaySession',
  '_skullPotionProgress',
  '_skullShieldRetention',
  '_steamAchievement',
  '_survivalProgress',
  '_trackCampaignEndgameStats',
  '_updateRankDisplay',
  '_versusAttackState',
  '_versusInventoryExchangeSession',
  '_webglRecovery',
  '_worldHudView',
  '_worldRunContent',
  '_xpState',
  'advanceLevelFromMissions',
  'applyI18n',
  'applyPosTilt',
  'blockAssetUrl',
  'cellPos',
  'clearCurrent',
  'cancelTimeout',
  'document',
  'escHtml',
  'fetch',
  'getAudioCtx',
  'getCampaignMapWorlds',
  'isBombType',
  'isHiddenRewardContainerCell',
  'persistentStore',
  'localeForLang',
  'localizedContentText',
  'missionsComplete',
  'navigator',
  'performance',
  'playLandSound',
  'playMatchSound',
  'removeSceneObject',
  'resetTimeWarningState',
  'returnFromPractice',
  'revealBrickHiddenReward',
  'scene',
  'startTimeout',
  'showFloatingText',
  'showStartScreen',
  'spawnBlock',
  'syncBrickRewardOverlay',
  't',
  'triggerScoreCounter',
  'updateMissionUI',
  'updatePortalGlow',
  'updateTimerUI',
  'updateUI',
  'window',
  'worldUiAsset',
] as const satisfies readonly (keyof GamePorts)[];

/** What it takes besides. */
export const localRuntimePortsForMatchResolutionAssembly = [
  'AbortSource',
  'CAMPAIGN_ENDGAME_TELEMETRY_KEY',
  'CARD_STACK_LIMITS',
  'PUSH_SETTLE_DELAY_MS',
  '_legendaryCollectibleDefs',
  '_legendaryMysteryAsset',
  'createFixedBrickDamagedGroup',
  'dyingBlocks',
  'playBombExplosionSound',
  'playBonusTick',
  'playEarthquakeSound',
  'playIceSlideSound',
  'playLinkMultSound',
  'playSecretFoundSound',
  '_bombBlastFxActive',
  '_botMovement',
  '_demoRandomCampaignLevel',
  '_portalTravelerSession',
  '_restartGameplayDemoLevel',
  '_communitySlot',
  '_rankingCursorController',
  'openRankingsAfterRecord',
  'renderWorldScores',
  '_gameplayStats',
  '_checkPushedSkullDeaths',
  '_clearCurrentPushBlockedTilt',
  '_hideCreatorLevelHint',
  '_resolveTurnEndBoardEffects',
  '_showBombTripleFx',
  '_showSecretMatchNotice',
  '_showSecretMatchTrace',
  'addAnvilFallStrength',
  'boardGravityCellsPerSecond',
  'bombBlastCellsForGroup',
  'cellKey',
  'cellPassesCurrent',
  'currentTouchedRows',
  'findMatchGroups',
  'findMatchGroupsForAnchors',
  'findSecretMatchesForAnchors',
  'groupCenter',
  'registerMissionMatch',
  'visualCurrentRow',
  '_beginIceFrostTrail',
  '_checkLevelSecretPattern',
  '_clearAllLavaHeatVisuals',
  '_collectFallingSecretReward',
  '_emitIceFrostTrail',
  '_finishIceFrostTrail',
  '_isRuntimeStructuralObstacleCell',
  '_queueDeathmatchTripleReward',
  '_registerSurvivalMatchPoints',
  '_releasePendingDeathmatchTripleRewards',
  '_releasePendingSecretRewards',
  '_secretRewardsNeedResolution',
  '_spawnIceFrostContact',
  '_finalizeCascadeScore',
  '_flushDeferredXPRewardIfReady',
  '_flushScoreArrivalPoints',
  '_maybeStartJackpotSequence',
  '_ownsProfileCard',
  '_recordLegendaryEarthquake',
  '_revealScoreAtFlightArrival',
  '_saveOwnedProfileCard',
  'showScoreGain',
  '_applyLeaderboardScores',
  '_cancelDeathFlowForAutoPotion',
  '_computeRank',
  '_tryAutoPotionRescue',
  '_destroyVersusParasitesForHostObject',
  '_registerVersusInvasionAward',
  '_resolveSettledVersusInvaderSkullDeath',
  '_versusInvasionGravityBlockers',
  '_postCampaignEndgameTelemetry',
  '_reportLevelFinished',
  '_setMainDataRefreshingSafe',
  '_refreshRankingCursor',
  '_qvLoadingBar',
  'openCommunityRankings',
  '_coopEnsureBoardCellIds',
  '_tagCoopCascadeState',
  '_registerVersusDuelCombo',
  '_buildCurrentAuthHeader',
  'freezeTimerVisuals',
] as const satisfies readonly (keyof GamePorts)[];

export type MatchResolutionAssemblyPorts = Pick<
  GamePorts,
  | (typeof sharedRuntimePortsForMatchResolutionAssembly)[number]
  | (typeof localRuntimePortsForMatchResolutionAssembly)[number]
>;
