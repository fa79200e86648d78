/*
 * Takes a game from its cause of death to the result on screen and on to records and rankings. A
 * cause gets its translated label and enters the game-over flow, which works through the steps
 * supplied here; a skull death first runs its own pulsing sequence and enters the flow afterwards.
 * Record flow, game-over flow and the closing of the prompt share one ranking transition, which
 * tells whether a ranking step is still current. Two further calls serve a player who leaves the
 * end of a game: one finds the way back to it, the other goes straight on to the record.
 */
import { getAchievementRuntime } from '../../../achievements/achievement-service';
import { awardCoopCompletion } from '../../../achievements/coop-completion';
import { createSkullDeathSound } from '../../../audio/cues/skull-death-sound';
import type { CommunityRating } from '../../../community/ratings/rating-types';
import type { SkullDeathSequence } from '../../../game/blocks/skull/death-sequence';
import type { EliminationCause } from '../../../game/outcome/game-over/death-causes';
import { createGameOverFlow } from '../../../game/outcome/game-over/game-over-flow';
import type {
  GameOverDeps,
  GameOverFlow,
  GameOverState,
} from '../../../game/outcome/game-over/game-over-types';
import type { ResultAction, ResultOverlayController } from '../../../game/outcome/game-over/result-overlays';
import type { InfernoVictoryFlow } from '../../../inferno/ending/victory-types';
import { isOverlayOpen } from '../../../input/overlay-presence';
import { createPostGameRecordFlow } from '../../../rankings/post-game-record-flow';
import type {
  HighscorePrompt,
  HighscoreStore,
  HighscoreSubmission,
  PostGameRankingTransition,
  RankingDuration,
} from '../../../rankings/record-types';
import { activeChallenge, forgetMatch, lobbyChallenges } from '../../../runtime/lobby-window';
import type { EndFlowPorts } from '../board/board-resolution-assembly-parts';
import {
  beginCoopDefeat,
  createDeathPresenter,
  createFatalSkull,
  dropRewards,
  isGameBeingSaved,
  setupDefeat,
} from './end-flow-deaths';
import { createInfernoVictory } from './end-flow-inferno';

/** The runtime's ports, and what the end flow has built of records and ratings. */
export interface GameResultPorts extends EndFlowPorts {
  HS_API: string;
  _resultOverlays: ResultOverlayController;
  _highscorePrompt: HighscorePrompt;
  /**
   * One object for the whole end of the game. The record flow, the game-over steps and
   * closeHsModal must get this same one, or closing the prompt would not continue the flow that
   * opened it.
   */
  _postGameRankingTransition: PostGameRankingTransition;
  _communityRating: CommunityRating;
  _prepareAutomaticCommunityRating: CommunityRating['prepareAutomatic'];
  openRatingModal: CommunityRating['open'];
  _readHighscoresCache: HighscoreStore['readHighscoresCache'];
  _invalidateHighscoresCache: HighscoreStore['invalidateHighscoresCache'];
  checkAndShowHighscore: HighscoreSubmission['check'];
  _currentHighscoreDurationSeconds: RankingDuration['currentSeconds'];
}

/** What the rest of the game calls when a game ends. */
export interface GameResultComposition {
  _gameOver: GameOverFlow['gameOver'];
  /** No column is free for the next piece. */
  triggerGameOver(): void;
  /** The level's clock has run out. */
  triggerTimeOver(): void;
  /**
   * Starts the pulsing sequence and not the result itself: the game-over flow is entered only when
   * the sequence asks for it.
   */
  triggerSkullGameOver: SkullDeathSequence['trigger'];
  updateSkullDeathAnim: SkullDeathSequence['update'];
  playSkullDeathSound(): void;
  /** From a finished co-op game to its rankings. */
  _continueCoopRankingFlow(cause: string, causeLabel: string): Promise<void>;
  _beginInfernoVictory: InfernoVictoryFlow['begin'];
  /**
   * The card and the game-over image are two separate overlays: this pair of calls works on the
   * card, the pair with Img in its name on the image.
   */
  showOverlay: ResultOverlayController['showCard'];
  hideOverlay: ResultOverlayController['hideCard'];
  /** Shows nothing while a potion or the level's completion still decides the game. */
  showGameoverImg(causeLabel: string, score: number, action: ResultAction): void;
  hideGameoverImg: ResultOverlayController['hideImage'];
  /** While the screen belongs to the end of a game: what shows that end again. Null otherwise. */
  _wayBackToResult(): (() => void) | null;
  /** For a player who leaves the end of a game, and won't be back: begins to ask for its record, as a press there would. */
  _goOnToRecord(): void;
  /** "By skull" for "Skull". */
  _formatGameoverReason(causeLabel: string): string;
  /** Closes the question for a new record, and goes on. */
  closeHsModal(reason?: 'closed' | 'skipped' | 'submitted'): void;
  _skullDeathSequence: SkullDeathSequence;
  _infernoVictoryFlow: InfernoVictoryFlow;
}

/**
 * Gathers the flags from several runtime objects into one snapshot. Its plain values don't follow
 * later changes, so a step that has waited must ask for the state again.
 */
function readGameOverState(api: GameResultPorts): GameOverState {
  const { running, coop, survival, inferno, versus, demo, trailerCapture, practice } = api._runMode;
  const { _potionLevelCompletion: potion, _levelCompletionState: gates } = api;
  return {
    running,
    coop,
    survival,
    inferno,
    versus,
    demo,
    trailerCapture,
    practice,
    coopGameOverActive: api._coopSessionState.gameOverActive,
    editorPlay: api._editorMode.playtest,
    autoPotionRescueActive: potion.autoRescueActive,
    potionUseFxPending: potion.usePending,
    levelCompletePendingCascade: gates.pendingCascade,
    pendingLevelAdvance: gates.pendingAdvance,
    score: api._runProgress.score,
    onlineWorld: api._worldRunContent.onlineWorld,
    wonCampaign: api._runProgress.wonCampaign,
    activeLevelConfig: api._runProgress.activeLevelConfig,
  };
}

/**
 * The steps that need the overlays, the sound or the record flow, which exist only inside
 * createGameResultComposition. Leaving them out of the type below makes the compiler insist that
 * they are added there.
 */
type OwnGameOverSteps = 'presentDeath' | 'showGameover' | 'continueCoopRankings' | 'continueSurvivalRankings';

/**
 * Needs the challenge to be still there, because challenge and player id are read at the time of
 * the call. Both callers therefore run it before they leave the match.
 */
const awardCoop = (api: GameResultPorts, cause: string) =>
  awardCoopCompletion({
    achievements: getAchievementRuntime(api.window),
    cause,
    challenge: activeChallenge(api.window),
    playerId: api._identity.googleUser?.sub,
    isCoop: api._runMode.coop,
    isAdmin: api._isAdminModeActive(),
  });

/**
 * Translates the steps of the game-over flow into calls on the ports. They are mostly wrapped in
 * arrow functions, so the port is looked up when the step runs and not when the flow is built.
 */
function gameOverDeps(api: GameResultPorts): Omit<GameOverDeps, OwnGameOverSteps> {
  const transition = api._postGameRankingTransition;
  // Looked up at each use: a match can go away between two steps, and a stored one would then
  // still be asked.
  const match = () => lobbyChallenges(api.window)?.match;
  return {
    state: () => readGameOverState(api),
    tryAutoPotionRescue: () => api._tryAutoPotionRescue(),
    discardSavedGame: () => api._discardSoloSave(),
    recordGameFinished: () => api._gameplayStats.recordFinish(),
    beginCoopDefeat(cause) {
      // Now: a sign-in that ends or another match may take this one away before the player goes on.
      awardCoop(api, cause);
      // This is the imported function. A method in short form puts no name into scope, so it
      // doesn't call itself; the same holds for dropRewards and setupDefeat below.
      beginCoopDefeat(api);
    },
    sendCoopDefeat: (defeat) => api._coopSend('coop_gameover', defeat),
    abortSpecialIntro: () => api._abortSpecialIntroForMatchEnd(),
    controlsIntroActive: () => api._controlsIntro.active(),
    closeControlsIntro: () => void api._closeControlsIntro({ synchronized: true }),
    hideCreatorHint: () => void api._hideCreatorLevelHint(false, { synchronized: true }),
    clearVersusInvasion: () => api._clearVersusInvasionState({ notify: true }),
    stopAdminBot: () => api._setAdminBotMode(false, { announce: false }),
    setSocialGameplay: (active) => api._setSocialGameplaySession(active),
    resetLegendaryResonance: () => api._resetLegendaryResonance(),
    dropRewards: () => dropRewards(api),
    setupDefeat: () => setupDefeat(api),
    endRun() {
      api._levelCompletionState.dismissed = true;
    },
    // The movement of the bot is reset before the new level starts, so that nothing planned for
    // the old board is carried over.
    restartDemo() {
      api._botMovement.reset();
      api._restartGameplayDemoLevel(api._demoRandomCampaignLevel());
    },

    prepareCommunityRating: () => void api._prepareAutomaticCommunityRating(),
    ratingPending: () => Boolean(api._communityRating.pending),
    openRating: api.openRatingModal,
    hideGameover: () => api._resultOverlays.hideImage(),
    returnToEditor: () => api._returnToEditor(),
    reportLevelFinished: (completed) => api._reportLevelFinished(completed),
    invalidateCoopHighscores: () => api._invalidateHighscoresCache('coop'),
    // Without a match the optional chain gives undefined, and the comparison turns that into
    // false. The flow can thus tell that nobody was eliminated in a match.
    eliminateVersusPlayer: (cause) => match()?.eliminate?.('eliminate', cause) === true,
    versusMatchVisible: () => match()?.visible?.() === true,
    leaveMatch: (goOn) => api._leaveMatch(goOn),
    showStartScreen: () => api.showStartScreen(),
    returnFromPractice: (reason) => api.returnFromPractice(reason),

    currentHighscoreDuration: api._currentHighscoreDurationSeconds,
    checkAndShowHighscore: api.checkAndShowHighscore,
    openRankingsAfterRecord: (worldId) => api.openRankingsAfterRecord(worldId),
    openCommunityRankings: (worldId, worldName) => api.openCommunityRankings(worldId, worldName),
    beginPostGameRanking: transition.begin,
    // The flow passes the token along without knowing its type, while the transition counts in
    // numbers, hence the cast. Only tokens that came from transition.begin belong here.
    postGameRankingCurrent: (token) => transition.isCurrent(token as number),
    // The transition may hold null where the flow expects an optional signal, so null becomes
    // undefined.
    postGameRankingSignal: () => transition.signal ?? undefined,
    setHighscoreAfterClose: transition.setAfterClose,
    warn: (message, error) => console.warn(message, error),
  };
}

/**
 * Builds sound, record flow, game-over flow, skull and inferno ending in that order, because the
 * game-over flow needs the first two and the skull ends by calling endBy.
 */
export function createGameResultComposition(api: GameResultPorts): GameResultComposition {
  const { _resultOverlays: overlays, t: translate } = api;
  const playSkullDeathSound = createSkullDeathSound({
    getAudioCtx: api.getAudioCtx,
    getEffectsGain: () => api._appAudio.effectsGain(),
  });

  const records = createPostGameRecordFlow({
    transition: api._postGameRankingTransition,
    checkHighscore: api.checkAndShowHighscore,
    // In co-op the match has to be left first, and the rankings open as what follows the leaving.
    // In other modes they open at once.
    openRankings(worldId) {
      const open = () => void api.openRankingsAfterRecord(worldId);
      if (api._runMode.coop) api._leaveMatch(open);
      else open();
    },
    score: () => api._runProgress.score,
    durationSeconds: api._currentHighscoreDurationSeconds,
    // The level is cut to a whole number of at least 1: 7.9 gives 7, while 0, -3 and an unreadable
    // value give 1. World and world id are fixed, as survival has only this one ranking.
    survivalData: () => ({
      world: 1,
      level: Math.max(1, Math.floor(Number(api._survivalProgress.level)) || 1),
      worldId: 'survival',
    }),
    coopData() {
      const { world, level } = api._runProgress.activeLevelConfig;
      return { world, level, worldId: 'coop' };
    },
    // Drops the cached co-op scores, so the rankings don't show a list without the new result. The
    // match is left while it can still be reached, and only then forgotten.
    prepareCoop() {
      api._invalidateHighscoresCache('coop');
      lobbyChallenges(api.window)?.match?.leave({ notify: false });
      forgetMatch(api.window);
    },
    warn: (message, error) => console.warn(message, error),
  });

  // A call during a rescue is dropped, not kept for later, so nothing appears by itself when the
  // rescue ends.
  const showGameoverImg: GameResultComposition['showGameoverImg'] = (causeLabel, score, action) => {
    if (!isGameBeingSaved(api)) overlays.showImage(causeLabel, score, action);
  };

  // The spread comes first and the four missing steps after it. The returned following gives the
  // step that is still to come, or nothing, and the two leaving calls below rely on it.
  const { gameOver, following } = createGameOverFlow({
    ...gameOverDeps(api),
    presentDeath: createDeathPresenter(api, playSkullDeathSound),
    showGameover: showGameoverImg,
    continueCoopRankings: records.coop,
    continueSurvivalRankings: records.survival,
  });
  // The cause is also the end of the translation key: overflow is looked up as
  // gameover.reason.overflow. A new cause therefore needs a text of that name.
  const endBy = (cause: EliminationCause, skipSetup?: boolean) =>
    gameOver(cause, translate(`gameover.reason.${cause}`), skipSetup);

  // Setup is skipped here because beginDefeat of the sequence has already stopped play and started
  // the defeat music; a second round would repeat both.
  const skull = createFatalSkull(api, playSkullDeathSound, () => endBy('skull', true));
  const infernoVictory = createInfernoVictory(api);

  return {
    _gameOver: gameOver,
    triggerGameOver: () => endBy('overflow'),
    // The display is brought up to date first, so it is right whether the game ends or a potion
    // takes over. If a rescue begins, this returns without ending the game; in survival no rescue
    // is tried at this point.
    triggerTimeOver() {
      api.updateTimerUI();
      if (!api._runMode.survival && api._tryAutoPotionRescue()) return;
      endBy('timeout');
    },
    triggerSkullGameOver: skull.trigger,
    updateSkullDeathAnim: skull.update,
    playSkullDeathSound,
    // The award comes first, since the co-op record flow leaves and forgets the match from which
    // the award reads its challenge.
    _continueCoopRankingFlow(cause, causeLabel) {
      awardCoop(api, cause);
      return records.coop(cause, causeLabel);
    },
    _beginInfernoVictory: infernoVictory.begin,
    showOverlay: overlays.showCard,
    hideOverlay: overlays.hideCard,
    showGameoverImg,
    hideGameoverImg: overlays.hideImage,
    _wayBackToResult() {
      // The boss brings back his own ending.
      if (infernoVictory.active()) return null;
      // A result that was already shown goes before a step that is still to come. If there is
      // neither but the skull still pulses, the way back is to end the game by skull, this time
      // with the setup, as play may have to be stopped again.
      const show = overlays.again() ?? following();
      if (!show) return skull.getObject() ? () => endBy('skull') : null;
      // Chosen now, while the card is still open, and not when the returned function runs: by then
      // the overlay may be closed and a victory would get the music of a defeat.
      const music = isOverlayOpen(api.document, 'overlay-card') ? 'victory' : 'defeat';
      return () => {
        api.ZUZeziz[music]();
        show();
      };
    },
    // Goes through the end of a game without waiting for the player. With a pulsing skull, the
    // game is ended first, then the step still to come is run, and last the main action of the
    // overlay is taken, as if pressed. Demo, practice and a playtest from the editor stop at the
    // top and ask for no record.
    _goOnToRecord() {
      const { demo, inferno, practice } = api._runMode;
      const { wonCampaign } = api._runProgress;
      if (demo || practice || api._editorMode.playtest) return;
      // As long as the skull pulses, the game isn't over.
      if (skull.getObject()) endBy('skull', true);
      // Must come after the skull has ended the game, as that call may be what creates the step.
      // If there is none, nothing happens here.
      following()?.();
      if (infernoVictory.active()) void infernoVictory.register();
      // Who loses to the boss has no record but that of the campaign before him.
      else if (!inferno || wonCampaign) overlays.primaryAction()?.();
    },
    // An empty or blank label gives an empty string, without the sentence around it. With a plain
    // replacement text, a name containing $& would put {reason} back into the sentence; the
    // function inserts it as written.
    _formatGameoverReason(causeLabel) {
      const reason = causeLabel.trim();
      // A function: a name may hold the signs that a replacement text gives a meaning to.
      return reason && translate('gameover.reason.format').replace('{reason}', () => reason);
    },
    // The prompt is closed before the transition is told, so whatever the transition goes on to
    // show doesn't appear beneath an open question.
    closeHsModal() {
      api._highscorePrompt.close();
      api._postGameRankingTransition.closePrompt();
    },
    _skullDeathSequence: skull,
    _infernoVictoryFlow: infernoVictory,
  };
}
