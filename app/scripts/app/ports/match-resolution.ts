/*
 * Describes the exchange between the match resolution assembly and the game around it: board
 * settling, scoring, game over, records and ratings go out, and the listed shared ports come in.
 * Dependencies run both ways. The player session names `_skullDeathSequence`, `hideOverlay` and
 * `hideGameoverImg` from here, while this side names `_gameBoard` and `_boardGravitySession` from
 * there. That circle is why some operations may be held before the assembly exists; the names in
 * matchCallsNames are the ones meant for it. Other members have to be read from the ports at the
 * time of use.
 */
import type { CommunityRating } from '../../community/ratings/rating-types';
import type { CommunityPlayTime } from '../../community/runs/play-time';
import type { BombEarthquakeQueue } from '../../game/blocks/bomb/earthquake-queue';
import type { EarthquakeSession } from '../../game/blocks/earthquake/session';
import type { JokerTransformSession } from '../../game/blocks/joker/transform';
import type { PortalTravelerSession } from '../../game/blocks/portal/traveler';
import type { SkullDeathSequence } from '../../game/blocks/skull/death-sequence';
import type { BoardClearRuntime, BoardClearSession } from '../../game/board/board-clear';
import type { BoardIceContactSession } from '../../game/board/contacts/ice';
import type { BoardLandingContactSession } from '../../game/board/contacts/landing';
import type { BoardGravityRuntime } from '../../game/board/gravity/runtime';
import type { BoardGravitySession } from '../../game/board/gravity/session';
import type { BoardGravityView } from '../../game/board/gravity/view';
import type { BoardCascadeResolver } from '../../game/board/matching/cascade-resolver';
import type { MatchWave } from '../../game/board/matching/match-wave';
import type { ScoreAccounting } from '../../game/board/matching/score-accounting';
import type { PushedBoardSettlement } from '../../game/board/pushed-board';
import type { ResultOverlayController } from '../../game/outcome/game-over/result-overlays';
import type {
  HighscorePrompt,
  HighscoreStore,
  HighscoreSubmission,
  PostGameRankingTransition,
  RankDisplayCadence,
  RankingDuration,
  SubmittedRecordSession,
  WorldScoresModal,
} from '../../rankings/record-types';
import type { GameResultComposition } from '../assemblies/flow/end-flow-game-result';
import type { GamePorts } from './game-ports';

/** What the match resolution gives to the rest of the game. */
export interface MatchResolutionAssembly {
  /**
   * Shares its source type, RankDisplayCadence, with `_resetHighscoreRunDuration`. Both should be
   * taken from one cadence object, or a reset would leave the accumulated time of the other
   * untouched.
   */
  _accumulateHighscoreRunDuration: RankDisplayCadence['accumulate'];
  applyGravity: BoardGravityRuntime['apply'];
  /**
   * One of three operations drawn from ScoreAccounting, next to `_applyTreasureChestScore` and
   * `scoreGainAmount`. Keeping all three on that type means a changed scoring signature shows up
   * as a type error at the callers.
   */
  applyScoreGain: ScoreAccounting['applyGain'];
  _applyTreasureChestScore: ScoreAccounting['applyTreasureChestScore'];
  _beginInfernoVictory: GameResultComposition['_beginInfernoVictory'];
  _boardClearSession: BoardClearSession;
  /**
   * Typed from BoardGravitySession, as are `gridPiecesSettled` and `_markBoardGravityMotion`. The
   * session object itself is no member here: it comes in as the port `_boardGravitySession`, which
   * the player session provides. All three must work on that one session, or settling would be
   * judged from different state than the motion was marked in.
   */
  boardGravitySettledReady: BoardGravitySession['settledReady'];
  _boardGravityView: BoardGravityView;
  _bombEarthquakeQueue: BombEarthquakeQueue;
  checkAndShowHighscore: HighscoreSubmission['check'];
  /**
   * The board clear session is spread over three names: `_useBoardClearCard` is its `start`,
   * `updateBoardClear` its `update`, and this its `reset`. `_isBoardClearTarget` is the exception,
   * as it comes from BoardClearRuntime.
   */
  _clearBoardClearState: BoardClearSession['reset'];
  /**
   * Written out as a plain signature, not taken from EarthquakeSession like `triggerEarthquake`
   * and `updateEarthquake`, so a change to that session's type will not reveal whether this
   * function still fits.
   */
  _clearEarthquakeResolutionState: () => void;
  closeHsModal: GameResultComposition['closeHsModal'];
  closeWorldScoresModal: WorldScoresModal['close'];
  _communityPlayTime: CommunityPlayTime;
  _communityRating: CommunityRating;
  _continueCoopRankingFlow: GameResultComposition['_continueCoopRankingFlow'];
  /**
   * Not the same value as `_rankingDurationSeconds`: this one is `currentSeconds` and the other is
   * `rankingSeconds` of RankingDuration. Both are plain numbers to the compiler, so it cannot
   * catch a mix-up.
   */
  _currentHighscoreDurationSeconds: RankingDuration['currentSeconds'];
  _earthquakeSession: EarthquakeSession;
  /**
   * The five members typed from CommunityRating are not in matchCallsNames, and neither is
   * `_communityRating` itself. Read them from the ports when needed, after the assembly has been
   * built.
   */
  _fetchCommunityRatingEligibility: CommunityRating['fetchEligibility'];
  /**
   * None of the seven members taken from HighscoreStore is in matchCallsNames, so early holding is
   * not foreseen for the record cache, its loading or its syncing.
   */
  _fetchHighscoresTop: HighscoreStore['fetchHighscoresTop'];
  /**
   * The source method is `formatMinutes`, a detail the name here drops. Survival durations have a
   * separate formatter, `formatSurvival`, so choose by run mode and not by the number passed in.
   */
  _formatRankingDuration: RankingDuration['formatMinutes'];
  _formatSurvivalRankingDuration: RankingDuration['formatSurvival'];
  /**
   * GameResultComposition uses the same key for each member taken from it here, so a rename there
   * must be repeated on both sides of the line.
   */
  _gameOver: GameResultComposition['_gameOver'];
  _goOnToRecord: GameResultComposition['_goOnToRecord'];
  gridPiecesSettled: BoardGravitySession['piecesSettled'];
  _hasPlayedCommunityWorld: CommunityRating['hasPlayed'];
  hideGameoverImg: GameResultComposition['hideGameoverImg'];
  hideOverlay: GameResultComposition['hideOverlay'];
  _highscorePrompt: HighscorePrompt;
  /**
   * A plain string, not an operation, so it cannot stand in for itself before the assembly exists.
   * Whoever copies it early would copy whatever is there at that moment.
   */
  HS_API: string;
  _infernoVictoryFlow: GameResultComposition['_infernoVictoryFlow'];
  _isBoardClearTarget: BoardClearRuntime['isTarget'];
  _isHighscoresCacheFresh: HighscoreStore['isHighscoresCacheFresh'];
  _isLastSubmittedHighscore: SubmittedRecordSession['matches'];
  _loadPublicProfileMap: HighscoreStore['loadPublicProfileMap'];
  /**
   * Comes from BoardLandingContactSession, although `_markBoardGravityMotion` comes from
   * BoardGravitySession. Landing and motion are therefore marked in two different sessions, and
   * calling one does not stand for calling the other.
   */
  _markBoardGravityLanding: BoardLandingContactSession['markGravityLanding'];
  _markBoardGravityMotion: BoardGravitySession['markMotion'];
  openRatingModal: CommunityRating['open'];
  playSkullDeathSound: GameResultComposition['playSkullDeathSound'];
  _postGameRankingTransition: PostGameRankingTransition;
  _prepareAutomaticCommunityRating: CommunityRating['prepareAutomatic'];
  processMatchWave: MatchWave['processMatchWave'];
  _putRecordAside: HighscoreSubmission['putAside'];
  _rankingDuration: RankingDuration;
  _rankingDurationSeconds: RankingDuration['rankingSeconds'];
  _readHighscoresCache: HighscoreStore['readHighscoresCache'];
  _readHighscoresCacheMeta: HighscoreStore['readHighscoresCacheMeta'];
  refreshHighscoresInBackground: HighscoreStore['refreshHighscoresInBackground'];
  _resetHighscoreRunDuration: RankDisplayCadence['reset'];
  resolveBoardIceLandingsIfSettled: BoardIceContactSession['resolveIfSettled'];
  /**
   * The resolver goes out from here, while `_jokerTransformSession` comes in as a port. The
   * session is thus created elsewhere, and this operation has to belong to that same session.
   */
  resolveBoardJokersIfSettled: JokerTransformSession['resolveBoardJokersIfSettled'];
  resolveBoardPortalEntries: PortalTravelerSession['resolveBoardEntries'];
  resolveBoardSkullDeathsIfSettled: BoardLandingContactSession['resolveSkullDeathsIfSettled'];
  resolveComboIfSettled: BoardCascadeResolver['resolveComboIfSettled'];
  resolveEarthquakeConsequencesIfSettled: EarthquakeSession['resolveConsequencesIfSettled'];
  resolvePushedBoardMatchesIfSettled: BoardCascadeResolver['resolvePushedBoardMatchesIfSettled'];
  /**
   * The source method is called `resolveSkullDeaths` and belongs to PushedBoardSettlement.
   * `resolveBoardSkullDeathsIfSettled` is a separate path through the landing contact session, so
   * a change to how skull deaths resolve may have to be made in both.
   */
  resolvePushedSkullDeathsIfSettled: PushedBoardSettlement['resolveSkullDeaths'];
  _resultOverlays: ResultOverlayController;
  _savePendingRating: CommunityRating['savePending'];
  scoreGainAmount: ScoreAccounting['gainAmount'];
  showOverlay: GameResultComposition['showOverlay'];
  /**
   * Given out whole as well as through `triggerSkullGameOver` and `updateSkullDeathAnim`. The
   * inferno, navigation and player session lists all name the object, so its type has readers far
   * outside match resolution.
   */
  _skullDeathSequence: SkullDeathSequence;
  _startPendingBombEarthquakeIfReady: BombEarthquakeQueue['startIfReady'];
  /**
   * The answer is an immediate boolean, not a promise, so it cannot report the outcome of work
   * that ends later. The parameter type `object` rules out null and primitives under strict
   * checks, but says nothing about the fields.
   */
  submitClassicRecord: (record: object) => boolean;
  _syncPendingHighscores: HighscoreStore['syncPendingHighscores'];
  triggerEarthquake: EarthquakeSession['trigger'];
  triggerGameOver: GameResultComposition['triggerGameOver'];
  /**
   * The skull route starts in SkullDeathSequence, whereas `triggerGameOver` and `triggerTimeOver`
   * come from GameResultComposition. Code meant to touch every end of a run has to consider both
   * sources.
   */
  triggerSkullGameOver: SkullDeathSequence['trigger'];
  triggerTimeOver: GameResultComposition['triggerTimeOver'];
  _wayBackToResult: GameResultComposition['_wayBackToResult'];
  updateBoardClear: BoardClearSession['update'];
  updateEarthquake: EarthquakeSession['update'];
  updateGravityLerp: BoardGravityView['update'];
  updateSkullDeathAnim: SkullDeathSequence['update'];
  _useBoardClearCard: BoardClearSession['start'];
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

/** What it names of the game around it; it may read any port. */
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
  'crypto',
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
  'createFixedObstacleCell',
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
  'requestFrame',
  'startInterval',
  'cancelInterval',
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

/** The rest of the game, as it stands when it is asked. */
export type MatchResolutionAssemblyPorts = Omit<GamePorts, keyof MatchResolutionAssembly>;
