/*
 * Prepares and runs what a player sees between a ready board and the first piece. A router picks
 * the intro for the mode, such as a boss dialogue, a survival intro, a creator's hint or the
 * countdown, and calls back when play may begin. Starting an intro and cancelling one share a
 * single function that ends all parts, so an overtaken intro does not call back. Extra seconds are
 * queued apart from this, then consumed and counted onto the clock by the countdown sequence. The
 * controls guide and the inferno's victory view are built here as well, but are opened by others.
 */
import { playLevelIntroCue } from '../../../audio/cues/contextual-cues';
import { type CreatorHint, createCreatorHint } from '../../../game/launch/intros/creator-hint';
import {
  CONTROLS_INTRO_HELPER_KEY,
  CONTROLS_INTRO_HELPER_VERSION,
  CONTROLS_TOUCH_INTRO_HELPER_KEY,
  COOP_CONTROLS_INTRO_HELPER_KEY,
  COOP_CONTROLS_INTRO_HELPER_VERSION,
  VERSUS_CONTROLS_INTRO_HELPER_KEY,
  VERSUS_CONTROLS_INTRO_HELPER_VERSION,
} from '../../../game/launch/intros/helper-keys';
import { createLevelIntroRouter, type ShowLevelIntro } from '../../../game/launch/intros/level-intro-router';
import {
  createLevelIntroTimeBonus,
  type LevelIntroTimeBonus,
} from '../../../game/launch/intros/level-intro-time-bonus';
import { createLevelIntroSequence, type LevelIntroSequence } from '../../../game/launch/intros/ready-set-go';
import { translateMountedDom } from '../../../i18n/translate-mounted-dom';
import { createInfernoIntroDialogue } from '../../../inferno/ending/story-dialogue';
import type { InfernoIntroDialogue, InfernoVictoryView } from '../../../inferno/ending/story-view-types';
import { createInfernoVictoryView } from '../../../inferno/ending/victory-view';
import { type ControlsIntroController, createControlsIntroController } from '../../../input/controls-intro';
import type { GamePorts } from '../../ports/game-ports';

/** From the start of play to the glints of the level's secret. */
export const SECRET_CLUE_START_DELAY_MS = 500;

/**
 * Code here can read just the ports named in this list, so a new dependency has to be added to it
 * before it compiles.
 */
export type LevelIntroPorts = Pick<
  GamePorts,
  | 'LEVEL_HINT_MAX_LENGTH'
  | '_appAudio'
  | '_boardArrival'
  | '_clearFloatingTexts'
  | '_clearSecretClueFlash'
  | '_controllerInputState'
  | '_createGameplayHintPreview'
  | '_drainCoopHelperOpens'
  | '_gamepadAxisDir'
  | '_gamepadButtonEdge'
  | '_gamepadButtonPressed'
  | '_gameplayTiming'
  | '_gameplayTipsEnabledForSession'
  | '_hasSeenHelper'
  | '_inputModeSession'
  | '_isBackActionKey'
  | '_levelOvertime'
  | '_markGameplayHelperPresented'
  | '_markSeenHelper'
  | '_maybeShowFixedObstacleIntrosBeforeSpawn'
  | '_maybeShowMissionIntroBeforeSpawn'
  | '_onCoopHelperOpened'
  | '_pauseLevelTitleParts'
  | '_revealLevelSecretClues'
  | '_runMode'
  | '_runProgress'
  | '_sendCoopHelperClose'
  | '_setControlInputMode'
  | '_shouldPersistGameplayHelperSeen'
  | '_showGearRotationHelp'
  | '_showLegendarySecretsTip'
  | '_showSurvivalIntro'
  | '_showXPIntro'
  | '_trailerCapture'
  | 'applyI18n'
  | 'cancelInterval'
  | 'cancelTimeout'
  | 'document'
  | 'getAudioCtx'
  | 'playActiveLevelMusicTheme'
  | 'playCampaignPracticeAdvanceSound'
  | 'playCreatorHintSound'
  | 'playTimeBonusCountSound'
  | 'rectToBodyRect'
  | 'startInterval'
  | 'startTimeout'
  | 't'
  | 'updateTimerUI'
  | 'window'
>;

/** What stands between a prepared board and its first piece. */
export interface LevelIntroComposition {
  /** Runs the intro of the mode that is played, then calls back; never after a cancel. */
  showLevelIntro: ShowLevelIntro;
  /** Ends the intro under way. Seconds that wait for the next one stay. */
  _cancelLevelIntro(): void;
  /**
   * The controller as a whole; the three entries below are its own functions under names of their
   * own, so both ways act on the same guide.
   */
  _controlsIntro: ControlsIntroController;
  _showControlsIntro: ControlsIntroController['show'];
  _closeControlsIntro: ControlsIntroController['close'];
  _controlsIntroHelperKey: ControlsIntroController['helperKey'];
  /**
   * The hint as a whole, sharing its state with the three functions below.
   */
  _creatorHint: CreatorHint;
  _showCreatorLevelHint: CreatorHint['show'];
  _hideCreatorLevelHint: CreatorHint['hide'];
  _continueCreatorLevelHint: CreatorHint['continueHint'];
  /**
   * The countdown that ends with the first piece. It draws on the time bonus below for the seconds
   * it adds.
   */
  _levelIntroSequence: LevelIntroSequence;
  _levelIntroTimeBonus: LevelIntroTimeBonus;
  /**
   * Takes seconds, not milliseconds: 2 queued ones raise the clock by 1000 ms twice during the
   * next countdown.
   */
  _queueLevelIntroTimeBonus: LevelIntroTimeBonus['queue'];
  _startLevelIntroTimeBonusAnimation: LevelIntroTimeBonus['animate'];
  _infernoIntro: InfernoIntroDialogue;
  /**
   * Made here because it shares its page, sound and input ports with the intro dialogue, though it
   * belongs to the end of the inferno.
   */
  _infernoVictoryView: InfernoVictoryView;
}

export function createLevelIntroComposition(api: LevelIntroPorts): LevelIntroComposition {
  // Taken from the ports once, and called without them, so a port replaced later is not noticed.
  // What may change during a run is read through functions instead.
  const { document, window, t: translate, getAudioCtx, startTimeout, cancelTimeout } = api;
  const { _sendCoopHelperClose, _onCoopHelperOpened, _drainCoopHelperOpens } = api;
  // Read at each question, since one composition serves runs of different modes.
  const isCoop = () => api._runMode.coop;
  const getFxGain = () => api._appAudio.effectsGain();
  const getMaxHintLength = () => api.LEVEL_HINT_MAX_LENGTH;

  const controlsIntro = createControlsIntroController({
    document,
    window,
    translate,
    translateMountedDom,
    getCoopMode: isCoop,
    sendCoopHelperClose: _sendCoopHelperClose,
    onCoopHelperOpened: _onCoopHelperOpened,
    drainCoopHelperOpens: _drainCoopHelperOpens,
    shouldPersistGameplayHelperSeen: api._shouldPersistGameplayHelperSeen,
    markSeenHelper: api._markSeenHelper,
    gameplayTipsEnabledForSession: api._gameplayTipsEnabledForSession,
    hasSeenHelper: api._hasSeenHelper,
    markGameplayHelperPresented: api._markGameplayHelperPresented,
    setControlInputMode: api._setControlInputMode,
    isBackActionKey: api._isBackActionKey,
    resetGamepadMenuRepeat: () => api._controllerInputState.resetRepeat(),
    gamepad: {
      buttonEdge: api._gamepadButtonEdge,
      buttonPressed: api._gamepadButtonPressed,
      axisDir: api._gamepadAxisDir,
      playMoveSound: api.playCampaignPracticeAdvanceSound,
      // The repeat state belongs to the controller input and is only renamed on the way:
      // menuDirKey becomes key and menuRepeatAt becomes at. No copy is kept, so the guide and the
      // other readers of that state agree on which direction is held and when it repeats.
      getRepeat() {
        const { menuDirKey: key, menuRepeatAt: at } = api._controllerInputState;
        return { key, at };
      },
      // Writes both fields together, into the existing object. A new direction with the old time
      // would repeat at the wrong moment.
      setRepeat({ key, at }) {
        Object.assign(api._controllerInputState, { menuDirKey: key, menuRepeatAt: at });
      },
    },
    CONTROLS_INTRO_HELPER_KEY,
    CONTROLS_TOUCH_INTRO_HELPER_KEY,
    CONTROLS_INTRO_HELPER_VERSION,
    VERSUS_CONTROLS_INTRO_HELPER_KEY,
    VERSUS_CONTROLS_INTRO_HELPER_VERSION,
    COOP_CONTROLS_INTRO_HELPER_KEY,
    COOP_CONTROLS_INTRO_HELPER_VERSION,
  });

  const creatorHint = createCreatorHint({
    document,
    translate,
    // Asked when needed, because the run moves on to other levels while this hint object stays the
    // same.
    getLevel: () => api._runProgress.level,
    getMaxLength: getMaxHintLength,
    isCoop,
    sendCoopClose: _sendCoopHelperClose,
    onCoopOpened: _onCoopHelperOpened,
    drainCoopOpens: _drainCoopHelperOpens,
    playSound: api.playCreatorHintSound,
  });

  // Has to exist before the sequence below, which takes its consume and animate functions at once.
  const timeBonus = createLevelIntroTimeBonus({
    document,
    // The time that the level's configuration grants, not what is left on the clock.
    levelTimeMs: () => api._runProgress.activeLevelConfig.timeMs,
    // The clock is raised first, so that the overtime gets the amount and the new total. From
    // 60000 ms one second gives 1000 and 61000; in the other order it would be told the old 60000.
    addTime(amountMs) {
      api._gameplayTiming.timeLeftMs += amountMs;
      api._levelOvertime.addExtraTime(amountMs, api._gameplayTiming.timeLeftMs);
    },
    updateTimerUI: api.updateTimerUI,
    playCount: api.playTimeBonusCountSound,
    startInterval: api.startInterval,
    cancelInterval: api.cancelInterval,
    startTimeout,
    cancelTimeout,
  });

  // The mission, obstacle, gear and XP intros are handed over as functions, so the sequence
  // decides whether and when they come. It receives the timers too, which lets its cancel stop a
  // step that is still waiting.
  const sequence = createLevelIntroSequence({
    document,
    translate,
    applyI18n: api.applyI18n,
    levelTitleParts: api._pauseLevelTitleParts,
    // Passes on the functions for context and volume, not their present values, so a cue gets the
    // ones that hold when it plays. The context may be null.
    playCue: (cue) => playLevelIntroCue(getAudioCtx, getFxGain, cue),
    consumeTimeBonus: timeBonus.consume,
    startTimeBonus: timeBonus.animate,
    showXPIntro: api._showXPIntro,
    showMissionIntro: api._maybeShowMissionIntroBeforeSpawn,
    showFixedObstacleIntros: api._maybeShowFixedObstacleIntrosBeforeSpawn,
    showGearRotationHelp: api._showGearRotationHelp,
    showLegendarySecretsTip: api._showLegendarySecretsTip,
    revealSecretClues: api._revealLevelSecretClues,
    clueStartDelayMs: SECRET_CLUE_START_DELAY_MS,
    startTimeout,
    cancelTimeout,
  });

  // Shared by the dialogue before the boss and the view after the victory, so both follow the same
  // language, sound and input source.
  const infernoStory = {
    document,
    window,
    translate,
    rectToBodyRect: api.rectToBodyRect,
    // The player can change devices while a dialogue is open, so the source is not remembered.
    isGamepadMode: () => api._inputModeSession.source() === 'gamepad',
    getAudioCtx,
    getFxGain,
  };
  const infernoIntro = createInfernoIntroDialogue(infernoStory);
  const infernoVictoryView = createInfernoVictoryView({
    ...infernoStory,
    createLinkPreviewAnimation: api._createGameplayHintPreview,
  });

  // Ends the parts without asking which one is under way, so each must bear being cancelled when
  // it never ran. The router gets the same function, which keeps an old intro from calling back
  // into a new level: one overtaken after 900 ms of its 1200 stays silent.
  function cancelLevelIntro(): void {
    infernoIntro.cancel();
    // The guide of a match belongs to all its players.
    if (controlsIntro.mode() === 'campaign') controlsIntro.close({ synchronized: true });
    // Clears the glints and floating texts that an intro may have left over the board, which the
    // cancels of the other parts are not relied on to remove.
    api._clearSecretClueFlash();
    api._clearFloatingTexts();
    creatorHint.hide(false, { synchronized: true });
    sequence.cancel();
    // Stops the counting under way. Seconds that are queued and not yet consumed remain for the
    // next intro.
    timeBonus.cancel();
  }

  // The modes are passed as questions and not as values, so one router serves campaign, versus,
  // coop and inferno in turn.
  const showLevelIntro = createLevelIntroRouter({
    cancel: cancelLevelIntro,
    isVersus: () => api._runMode.versus,
    isInferno: () => api._runMode.inferno,
    isCoop,
    // Demo runs and trailer captures have no player who could confirm a hint or close a dialogue.
    isUnattended: () => api._runMode.demo || api._trailerCapture.active,
    // Just the first level of a survival run qualifies; from level 2 on the answer is false.
    isSurvivalStart: () => api._runMode.survival && api._runProgress.level === 1,
    startMusic() {
      // Called for its effect alone, before the theme is asked for, and the result is dropped.
      getAudioCtx();
      api.playActiveLevelMusicTheme();
    },
    showBossDialogue: infernoIntro.show,
    showSurvivalIntro: api._showSurvivalIntro,
    showCreatorHint: creatorHint.show,
    // The hint of the level now active; a caller of showLevelIntro can pass a text of its own as
    // second argument.
    levelHint: () => api._runProgress.activeLevelConfig.hint,
    getMaxHintLength,
    // The board's arrival and the countdown begin together. Only the sequence receives goOn, so
    // its end and not that of the arrival releases the first piece.
    playCountdown(goOn) {
      api._boardArrival.play();
      sequence.play(goOn);
    },
  });

  // Functions are listed beside the objects they come from, and calling either has the same
  // effect. They are passed without their object, so they must not rely on this.
  return {
    showLevelIntro,
    _cancelLevelIntro: cancelLevelIntro,
    _controlsIntro: controlsIntro,
    _showControlsIntro: controlsIntro.show,
    _closeControlsIntro: controlsIntro.close,
    _controlsIntroHelperKey: controlsIntro.helperKey,
    _creatorHint: creatorHint,
    _showCreatorLevelHint: creatorHint.show,
    _hideCreatorLevelHint: creatorHint.hide,
    _continueCreatorLevelHint: creatorHint.continueHint,
    _levelIntroSequence: sequence,
    _levelIntroTimeBonus: timeBonus,
    _queueLevelIntroTimeBonus: timeBonus.queue,
    _startLevelIntroTimeBonusAnimation: timeBonus.animate,
    _infernoIntro: infernoIntro,
    _infernoVictoryView: infernoVictoryView,
  };
}
