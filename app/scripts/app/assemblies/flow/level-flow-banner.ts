/*
 * Wires together the bonus count, the step that follows it, the player's input and the display of
 * a won level's banner. The count ends in the completion step, which can set the shared waiting
 * flag; the input reads and changes that flag, and the display can clear it. Since these parts
 * refer to each other in a ring, some references are wrapped in functions and work only once all
 * of them are built. The versus barrier supplies the waiting, the countdown and the earned XP of a
 * duel.
 */
import { cancelHookSteals } from '../../../game/blocks/hook-steal-end';
import { createBonusCompletionRuntime } from '../../../game/outcome/bonus/completion';
import { levelCompleteRowBarStyle } from '../../../game/outcome/bonus/row-bar';
import { type BonusTally, createLevelCompleteBonusSession } from '../../../game/outcome/bonus/tally';
import { createLevelCompleteBonusView } from '../../../game/outcome/bonus/tally-view';
import {
  createLevelCompleteInput,
  type LevelCompleteInput,
} from '../../../game/outcome/level-complete-banner-input';
import {
  createLevelCompletePresentation,
  type LevelCompletePresentation,
} from '../../../game/outcome/level-complete-banner-presentation';
import {
  isLevelCompleteBannerVisible,
  setLevelCompleteHint,
} from '../../../game/outcome/level-complete-banner-view';
import type { LevelCompletionState } from '../../../game/outcome/types';
import { activeChallenge } from '../../../runtime/lobby-window';
import type { LevelFlowPorts } from './level-flow-types';
import type { VersusBarrier } from './level-flow-versus';

/** The banner of a won level, what is counted on it, and what leads away from it. */
export interface LevelFlowBanner {
  tally: Readonly<BonusTally>;
  presentation: Readonly<LevelCompletePresentation>;
  input: Readonly<LevelCompleteInput>;
  skipAllBonus(): void;
  bonusAllDone(): void;
}

export function createLevelFlowBanner(
  api: LevelFlowPorts,
  versus: VersusBarrier,
  resumeGameplay: () => void,
): LevelFlowBanner {
  const { document, _runMode: runMode, _gameplayTiming: timing, _gameBoard: board } = api;
  // The state object is shared with the code that completes the level, so a flag set here is seen
  // there at once. It must be changed in place.
  const gates: LevelCompletionState = api._levelCompletionState;
  const pendingCoopAdvanceKey = () => api._pendingCoopLevelAdvanceKey();

  const tally = createLevelCompleteBonusSession({
    startTimeout: api.startTimeout,
    cancelTimeout: api.cancelTimeout,
    startInterval: api.startInterval,
    cancelInterval: api.cancelInterval,
    view: createLevelCompleteBonusView({
      document,
      rowBarStyle: (row) =>
        levelCompleteRowBarStyle({
          document,
          camera: api._gameplayCamera.camera,
          cellPos: api.cellPos,
          cols: api._boardDimensions.cols,
          row,
        }),
      renderVersusXP: () => versus.waitXPView.render(versus.waitXP.earned),
    }),
    getTimeLeft: () => timing.timeLeftMs,
    // Writes to the same field that is read above, so counting the time bonus can run down the
    // level's own clock.
    setTimeLeft(ms) {
      timing.timeLeftMs = ms;
    },
    updateTimerUI: api.updateTimerUI,
    applyScoreGain: api.applyScoreGain,
    playTimeTick: api.playBonusTick,
    playRowTick: api.playRowBonusTick,
    // A versus race counts as not versus for the tally, so only the other duels get its versus
    // treatment.
    isVersus: () => runMode.versus && !versus.isRace(),
    // The completion step is declared below and itself needs the tally's markDone, so this side of
    // the pair has to wait until the call.
    onDone: () => bonusAllDone(),
  });

  const bonusAllDone = createBonusCompletionRuntime({
    markBonusDone: tally.markDone,
    versusWaiting: versus.advance.isPending,
    isVersusRace: versus.isRace,
    setLevelCompleteHint: (wait, visible) => setLevelCompleteHint(document, api.t, wait, visible),
    setWaitingForSpace() {
      gates.waitingForSpace = true;
    },
    // Outside coop the condition ends the expression, and nobody is reported as ready.
    markCoopReady: () => runMode.coop && api._markCoopLevelReady(),
    // The result is dropped, so the completion step does not wait for the synchronisation.
    syncVersusAdvance: () => void versus.advance.sync(activeChallenge(api.window)),
  });

  // Order matters. The tally is skipped first, so points it still adds are in the score that is
  // read afterwards. The running score counter is cleared before the final score is set, which
  // keeps an unfinished count from standing in its way.
  function skipAllBonus(): void {
    tally.skip();
    api._hudAwards.clearScoreCounter();
    api._hudAwards.syncScore(api._runProgress.score);
    api.updateUI();
    api.ZUZeziz.stop();
  }

  // Built before the display, because the display takes the input's pointer handling as a finished
  // value. The opposite direction, hiding the banner, goes through a function for that reason.
  const input = createLevelCompleteInput({
    versusWaiting: versus.advance.isPending,
    isVersusRace: versus.isRace,
    bonusPhase: () => tally.phase,
    skipBonus: skipAllBonus,
    bonusDone: bonusAllDone,
    isCoop: () => runMode.coop,
    requestCoopContinue: api._requestCoopLevelContinue,
    waitingForSpace: () => gates.waitingForSpace,
    setWaitingForSpace(waiting) {
      gates.waitingForSpace = waiting;
    },
    isEditorPlaytest: () => api._editorMode.playtest,
    // Sets only the shared flag; hiding the banner and returning to the editor are separate
    // operations below.
    dismissEditorCompletion() {
      gates.dismissed = true;
    },
    hideBanner: () => presentation.hide(),
    prepareRating: () => api._prepareAutomaticCommunityRating(),
    ratingPending: () => Boolean(api._communityRating.pending),
    openRating: (onClose) => api.openRatingModal(onClose),
    returnToEditor: () => api._returnToEditor(),
    resumeGameplay,
    pendingCoopAdvanceKey,
    bannerVisible: () => isLevelCompleteBannerVisible(document),
    getAudioContext: api.getAudioCtx,
  });

  const presentation: Readonly<LevelCompletePresentation> = createLevelCompletePresentation({
    document,
    tally,
    translate: api.t,
    imageSrc: () => api._worldHudView.levelCompleteImageSrc(),
    applyI18n: api.applyI18n,
    pointer: input.pointer,
    clearLavaHeat: api._clearAllLavaHeatVisuals,
    stopGame() {
      runMode.running = false;
      // What a hook was about to take stays with the player.
      const views = { shield: api._hookShieldView, awards: api._hudAwards };
      cancelHookSteals(board.grid, views, api.performance.now());
    },
    // Takes back the flag that the completion step may have set for an earlier banner, so an old
    // permission to go on does not carry over.
    clearWaiting() {
      gates.waitingForSpace = false;
    },
    board: () => board.grid,
    timeLeft: () => timing.timeLeftMs,
    isVersus: () => runMode.versus,
    isBotRunner: () => api._botRunnerMode,
    startWaitTimer() {
      // In a race no waiting XP is started. The cancel below has no such condition and may be
      // called there too.
      if (!versus.isRace()) versus.waitXP.start();
    },
    cancelWaitTimer: versus.waitXP.cancel,
    playVictory: () => api.ZUZeziz.victory(),
    stopVictory: () => api.ZUZeziz.stop(),
    pendingCoopAdvanceKey,
    confirmedCoopAdvanceKey: () => api._coopLevelAdvance.continueKey,
    bonusAllDone,
    cancelSettleFrame: versus.advance.cancelScoreReport,
    cancelVersusCountdown: versus.countdown.cancel,
  });

  return { tally, presentation, input, skipAllBonus, bonusAllDone };
}
