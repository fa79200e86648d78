/*
 * Joins records, the highscore prompt, community ratings and the end of a game into one set of
 * calls for the runtime. The parts need each other in a circle: overlays and prompt call the game
 * result, which is itself built from them. Deferred calls break that circle, since they are handed
 * out first and look the result up later. The order of building is therefore fixed: overlays,
 * records, prompt with submission, then the result. The record runtime supplies the store,
 * duration and ranking transition that the other parts share, so they work on the same cache and
 * the same state.
 */
import { readAuthWriteQueue } from '../../../auth/queued-writes';
import { createClassicRecordSubmission } from '../../../classic/record-submission';
import { createCommunityRating } from '../../../community/ratings/community-rating';
import { createCommunityPlayTime } from '../../../community/runs/play-time';
import { createResultOverlayController } from '../../../game/outcome/game-over/result-overlays';
import { createGameplayRecordRuntime } from '../../../rankings/gameplay-record-runtime';
import { createHighscorePromptController } from '../../../rankings/highscore-prompt';
import { createHighscoreSubmission } from '../../../rankings/highscore-submission';
import type {
  GameplayRecordRuntime,
  HighscorePrompt,
  HighscoreSubmission,
} from '../../../rankings/record-types';
import { createWorldScoresModal } from '../../../rankings/world-scores-modal';
import { rankMedalForRank } from '../../../rules/rank-medal';
import { createDeferredDomainCalls } from '../../../runtime/deferred-domain-calls';
import { extendPorts } from '../../../runtime/extend-ports';
import { API_ORIGIN } from '../../../runtime/service-origins';
import type { EndFlowPorts, EndFlowRuntimeComposition } from '../board/board-resolution-assembly-parts';
import { createGameResultComposition, type GameResultComposition } from './end-flow-game-result';

/** The service that keeps records and ratings. */
export const HS_API = API_ORIGIN;

/** What overlays, prompt and submission call before the end of the game is wired. */
const resultCallsNames = [
  '_beginInfernoVictory',
  '_continueCoopRankingFlow',
  '_formatGameoverReason',
  '_gameOver',
  '_goOnToRecord',
  'closeHsModal',
  'hideGameoverImg',
  'hideOverlay',
  'playSkullDeathSound',
  'showOverlay',
  'triggerGameOver',
  'triggerSkullGameOver',
  'triggerTimeOver',
  'updateSkullDeathAnim',
  '_wayBackToResult',
] as const satisfies readonly (keyof GameResultComposition)[];

/**
 * Passes on the ports and the shared run objects. Identity, profile session and ranking cursor go
 * as getters, because they may be set or replaced after this runs; the plain fields are taken as
 * they are now.
 */
const createRecords = (api: EndFlowPorts): GameplayRecordRuntime =>
  createGameplayRecordRuntime({
    window: api.window,
    document: api.document,
    persistentStore: api.persistentStore,
    navigator: api.navigator,
    performance: api.performance,
    fetch: api.fetch,
    startTimeout: api.startTimeout,
    cancelTimeout: api.cancelTimeout,
    AbortSource: api.AbortSource,
    // The record runtime decides when to create the play time and with which dependencies. The
    // interval functions are added here, after the spread, so they win over entries of the same
    // name.
    createPlayTime: (deps) =>
      createCommunityPlayTime({
        ...deps,
        startInterval: api.startInterval,
        cancelInterval: api.cancelInterval,
      }),
    hsApi: HS_API,
    editorApi: api.EDITOR_API,
    runMode: api._runMode,
    runProgress: api._runProgress,
    worldRunContent: api._worldRunContent,
    webglRecovery: api._webglRecovery,
    getIdentity: () => api._identity,
    getProfileStateSession: () => api._profileStateSession,
    levelsPerWorld: api.LEVELS_PER_WORLD,
    updateRankDisplay: api._updateRankDisplay,
    applyLeaderboardScores: api._applyLeaderboardScores,
    gameplayLeaderboard: api._gameplayLeaderboard,
    currentUserAvatarDisplayUrl: api._currentUserAvatarDisplayUrl,
    isOnlineFeatureAvailable: api._isOnlineFeatureAvailable,
    setNetworkAvailable: api._setNetworkAvailable,
    buildCurrentAuthHeader: api._buildCurrentAuthHeader,
    backendRequest: api._editorFetch,
    rankingCursorController: () => api._rankingCursorController,
    setMainDataRefreshingSafe: api._setMainDataRefreshingSafe,
  });

/**
 * Prompt and submission refer to each other, so they are built together. The prompt must come
 * first, as the submission takes the object itself, while the prompt reaches the submission only
 * through a callback.
 */
function createRecordPrompt(
  api: EndFlowPorts,
  { store, sendRecord, submittedRecord }: GameplayRecordRuntime,
  closePrompt: GameResultComposition['closeHsModal'],
): { prompt: HighscorePrompt; submission: HighscoreSubmission } {
  const { document, t: translate } = api;
  const prompt = createHighscorePromptController({
    document,
    startTimeout: api.startTimeout,
    cancelTimeout: api.cancelTimeout,
    translate,
    rankMedal: rankMedalForRank,
    // A known user is not enough: the credential must still be usable too, so a player whose
    // sign-in has run out is treated as signed out.
    signedIn: () => Boolean(api._identity.googleUser) && api._isGoogleCredentialUsable(),
    currentPublicName: api._currentPublicName,
    // The arrow function is needed. The submission is declared further down, and reading it here
    // directly would throw; by the time a player submits a name it exists.
    onSubmit: (name: string) => submission.submit(name),
    onSkip: () => closePrompt('skipped'),
  });
  const submission: HighscoreSubmission = createHighscoreSubmission({
    fetch: api.fetch,
    startTimeout: api.startTimeout,
    cancelTimeout: api.cancelTimeout,
    navigator: api.navigator,
    hsApi: HS_API,
    prompt,
    isVersusMode: () => api._runMode.versus,
    isAdminModeActive: api._isAdminModeActive,
    // The mark belongs to the run, apart from the check whether admin mode is active now, so a run
    // once marked stays invalid after that mode is switched off.
    isRunRecordInvalid: () => api._runProgress.adminUsed,
    isOnlineFeatureAvailable: api._isOnlineFeatureAvailable,
    readHighscoresCache: store.readHighscoresCache,
    queuePendingHighscore: store.queuePendingHighscore,
    invalidateHighscoresCache: store.invalidateHighscoresCache,
    // The empty string means that nobody is signed in. It is read at each call, so a sign-in
    // during the prompt is noticed.
    getUserSub: () => api._identity.googleUser?.sub ?? '',
    sendRecord,
    rememberSubmittedHighscore: submittedRecord.remember,
    refreshRankingCursor: api._refreshRankingCursor,
    setNetworkAvailable: api._setNetworkAvailable,
    closePrompt,
  });
  return { prompt, submission };
}

/**
 * Calls the factories in the order their needs dictate, then returns a flat set of functions and
 * objects. Nothing before the creation of the result may call one of the deferred functions during
 * its own construction; they may only be stored.
 */
export function createEndFlowRuntimeComposition(api: EndFlowPorts): EndFlowRuntimeComposition {
  const { document, t: translate } = api;
  // The getter reads a constant that is declared near the end of this function. If it ran before
  // that line, it would throw a ReferenceError, so the names given here are for later use only.
  const resultCalls = createDeferredDomainCalls(() => result, resultCallsNames);

  const overlays = createResultOverlayController({
    document,
    translate,
    clearLavaHeatVisuals: api._clearAllLavaHeatVisuals,
    applyI18n: api.applyI18n,
    gameoverImageSrc: () => api._worldHudView.gameoverImageSrc(),
    formatGameoverReason: resultCalls._formatGameoverReason,
    freezeTimerVisuals: api.freezeTimerVisuals,
  });

  const records = createRecords(api);
  const { transition, submittedRecord, duration, cadence, communityTime, store } = records;
  const submitClassicRecord = createClassicRecordSubmission({
    store,
    getUser: () => api._identity.googleUser,
    currentPublicName: api._currentPublicName,
    translate,
    isAdminModeActive: api._isAdminModeActive,
  });
  // The prompt gets the deferred way to close it, since the real one belongs to the result, which
  // in turn needs this prompt.
  const { prompt, submission } = createRecordPrompt(api, records, resultCalls.closeHsModal);

  const rating = createCommunityRating({
    document,
    t: translate,
    startTimeout: api.startTimeout,
    cancelTimeout: api.cancelTimeout,
    requestFrame: api.requestFrame,
    // Ratings are tied to the owner by this id, read anew at each call. Without a user it is the
    // empty string.
    getOwner: () => api._identity.googleUser?.sub ?? '',
    editorFetch: api._editorFetch,
    write: (...write) => api._authenticatedJsonWrite(...write),
    // Reads the queue from the persistent store each time instead of keeping a copy, so writes
    // queued after the building are seen too.
    queuedWrites: () => readAuthWriteQueue(api.persistentStore),
    hsApi: HS_API,
    attractorStop: api._attractorStop,
    attractorReset: api._attractorReset,
    localizedContentText: api.localizedContentText,
    // The world, its detail state and the levels completed change from run to run. As getters they
    // give the rating the values of the run at hand, not those from the time of building.
    getOnlineWorld: () => api._worldRunContent.onlineWorld,
    getOnlineDetailState: () => api._communitySlot.detailState,
    getLevelsCompletedThisRun: () => api._worldRunContent.levelsCompletedThisRun,
    applyI18n: api.applyI18n,
  });
  const worldScores = createWorldScoresModal({
    document,
    startTimeout: api.startTimeout,
    cancelTimeout: api.cancelTimeout,
    t: translate,
    cssAssetUrl: api._cssAssetUrl,
    loadingBar: api._qvLoadingBar,
    readCache: store.readHighscoresCache,
    fetchTop: store.fetchHighscoresTop,
    // The rankings are built after this.
    renderScores: (scores) => api.renderWorldScores(scores),
  });

  // From here on the deferred calls have a target. The ports are extended by the parts built
  // above, under the names that the game result expects, so it uses the same prompt, transition
  // and rating objects that are returned below.
  const result: GameResultComposition = createGameResultComposition(
    extendPorts(api, {
      HS_API,
      _resultOverlays: overlays,
      _highscorePrompt: prompt,
      _postGameRankingTransition: transition,
      _communityRating: rating,
      _prepareAutomaticCommunityRating: rating.prepareAutomatic,
      openRatingModal: rating.open,
      _readHighscoresCache: store.readHighscoresCache,
      _invalidateHighscoresCache: store.invalidateHighscoresCache,
      checkAndShowHighscore: submission.check,
      _currentHighscoreDurationSeconds: duration.currentSeconds,
    }),
  );

  // The functions come from the deferred set and the two sequences from the result itself: these
  // are objects with state of their own, not calls, and can only be taken once the result exists.
  return {
    HS_API,

    _gameOver: resultCalls._gameOver,
    triggerGameOver: resultCalls.triggerGameOver,
    triggerTimeOver: resultCalls.triggerTimeOver,
    triggerSkullGameOver: resultCalls.triggerSkullGameOver,
    updateSkullDeathAnim: resultCalls.updateSkullDeathAnim,
    playSkullDeathSound: resultCalls.playSkullDeathSound,
    _continueCoopRankingFlow: resultCalls._continueCoopRankingFlow,
    _beginInfernoVictory: resultCalls._beginInfernoVictory,
    showOverlay: resultCalls.showOverlay,
    hideOverlay: resultCalls.hideOverlay,
    hideGameoverImg: resultCalls.hideGameoverImg,
    _wayBackToResult: resultCalls._wayBackToResult,
    _goOnToRecord: resultCalls._goOnToRecord,
    closeHsModal: resultCalls.closeHsModal,
    _resultOverlays: overlays,
    _skullDeathSequence: result._skullDeathSequence,
    _infernoVictoryFlow: result._infernoVictoryFlow,

    _postGameRankingTransition: transition,
    _rankingDuration: duration,
    _communityPlayTime: communityTime,
    _resetHighscoreRunDuration: cadence.reset,
    // One frame time feeds two counters: the duration of the run for the rankings and the play
    // time of a community world. Call it once per frame, or both run ahead; the reset above
    // touches only the first.
    _accumulateHighscoreRunDuration(frameTime) {
      cadence.accumulate(frameTime);
      communityTime.accumulate(frameTime);
    },
    _currentHighscoreDurationSeconds: duration.currentSeconds,
    _rankingDurationSeconds: duration.rankingSeconds,
    _formatRankingDuration: duration.formatMinutes,
    _formatSurvivalRankingDuration: duration.formatSurvival,
    _isLastSubmittedHighscore: submittedRecord.matches,

    checkAndShowHighscore: submission.check,
    _highscorePrompt: prompt,
    _putRecordAside: submission.putAside,
    _readHighscoresCache: store.readHighscoresCache,
    _readHighscoresCacheMeta: store.readHighscoresCacheMeta,
    _isHighscoresCacheFresh: store.isHighscoresCacheFresh,
    _fetchHighscoresTop: store.fetchHighscoresTop,
    _loadPublicProfileMap: store.loadPublicProfileMap,
    _syncPendingHighscores: store.syncPendingHighscores,
    refreshHighscoresInBackground: store.refreshHighscoresInBackground,
    submitClassicRecord,
    closeWorldScoresModal: worldScores.close,

    _communityRating: rating,
    _hasPlayedCommunityWorld: rating.hasPlayed,
    _fetchCommunityRatingEligibility: rating.fetchEligibility,
    _savePendingRating: rating.savePending,
    _prepareAutomaticCommunityRating: rating.prepareAutomatic,
    openRatingModal: rating.open,
  };
}
