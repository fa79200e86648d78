/*
 * Ends a choice of cards, whether it was made, failed or was cut off by the end of the match, and
 * decides what comes next. After a finished choice the dialog is removed and paid for, then come
 * pending hints, then another choice, a waiting level or play itself. Recovery keeps what the
 * player is owed and offers it again, while the end of a match wipes it.
 */
import type {
  ExperienceCompletionBridge,
  ExperienceProgress,
  ExperienceRewardDeps,
  ExperienceRewardLifecycle,
  ShowPendingHint,
} from './experience-reward-types';

const NEXT_CHOICE_MS = 80;
const RECOVERY_MS = 120;
const RESUME_MS = 500;

export interface ExperienceRewardLifecycleLinks {
  drain: ExperienceProgress['drain'];
  completion: Pick<ExperienceCompletionBridge, 'resumeLevelStartIfReady' | 'continueLevelCompletion'>;
}

export function createExperienceRewardLifecycle(
  deps: ExperienceRewardDeps,
  { drain, completion }: ExperienceRewardLifecycleLinks,
): ExperienceRewardLifecycle {
  const { document, xpState: state, flowSession: flow, levelCompletion, actions } = deps;

  // The start of a level goes first; completion is asked only if no start was waiting or it is
  // still blocked.
  const resumeWaitingLevel = (): boolean =>
    completion.resumeLevelStartIfReady() || completion.continueLevelCompletion();

  function resumePlaySoon(): void {
    // A level that is over waits for its banner, not for the player.
    if (levelCompletion.pendingAdvance && !levelCompletion.pendingCascade) return;
    flow.scheduleBeforePlay(() => actions.resumeGameplayIfNotPaused(), RESUME_MS);
  }

  /** True when another choice came of it. */
  function pourWaiting(): boolean {
    const isQueued = drain();
    actions.updateUI();
    return isQueued;
  }

  function continueAfterDialog(): boolean {
    // Choices staged for the level start count as well, even when no points are waiting.
    const isStagedLeft = Boolean(state.levelStartContinuation) && state.deferredRewardChoices > 0;
    if (state.pendingValue <= 0 && !isStagedLeft) return resumeWaitingLevel();
    flow.scheduleBeforePlay(() => {
      // Tried in order: another choice, then a waiting level, and only then play.
      if (!pourWaiting() && !resumeWaitingLevel()) resumePlaySoon();
    }, NEXT_CHOICE_MS);
    return true;
  }

  const hints: readonly ShowPendingHint[] = [
    (onClose) => actions.showPendingSecretHint(onClose),
    (onClose) => actions.showLegendarySecretsTip(onClose),
    (onClose) => actions.showPendingUpgradeCardsTip(onClose),
  ];

  /** Shows what hints there are, one after the other; the flow goes on when the last is closed. */
  function showHintsFrom(first: number): boolean {
    const { dialogCycle } = state;
    // Stops at the first hint that opens. Its index counts from the slice, so the next one is
    // first + index + 1: the hint at index 0 of a list begun at 1 is followed by hint 2.
    return hints.slice(first).some((show, index) =>
      show(() => {
        // Another choice has come and gone under the hint, and left play to it.
        if (state.dialogCycle !== dialogCycle) actions.resumeGameplayIfNotPaused();
        else if (!showHintsFrom(first + index + 1) && !continueAfterDialog()) resumePlaySoon();
      }),
    );
  }

  function payForDialog(): void {
    // Noted before the payment is cleared, because a choice paid for by an item must leave even a
    // full bar alone.
    const isPaidByItem = state.returnPayment !== null;
    state.returnPayment = null;
    // A deferred choice costs one from the count and leaves the bar as it is.
    if (state.dialogUsesDeferredChoice) {
      state.dialogUsesDeferredChoice = false;
      state.deferredRewardChoices = Math.max(0, state.deferredRewardChoices - 1);
      state.levelBonusDeferredResolution = state.deferredRewardChoices > 0;
    } else if (state.value >= state.threshold && !isPaidByItem) {
      state.value = 0;
      actions.resetXPBarInstantly();
      return;
    }
    actions.updateUI();
  }

  function resetDialogDom(): void {
    actions.cancelVersusSkipCountdown();
    actions.releaseReroll();
    // Without a view that could be reset, the state of the rerolls stays untouched too.
    if (!actions.resetView(document)) return;
    state.rerollsRemaining = 0;
    state.rerollAnimating = false;
    state.actionFocus = '';
  }

  function removeDialog(): void {
    actions.releaseDecodedCardImages();
    actions.releaseView(document);
  }

  /** Whatever was under way finds itself overtaken. */
  function dropDialog(): void {
    state.dialogCycle++;
    // The session answers false for a timer it doesn't hold, which is then cancelled directly.
    if (!flow.cancel(state.rewardTimer)) deps.cancelTimeout(state.rewardTimer);
    flow.release();
    state.rewardTimer = null;
    state.dialogOpen = false;
    state.dialogClosing = false;
    state.cardSelected = false;
    state.rewardQueued = false;
    state.dialogUsesDeferredChoice = false;
  }

  return {
    resetDialogDom,
    continueAfterDialog,
    recover() {
      dropDialog();
      resetDialogDom();
      removeDialog();
      // Called after the dialog is gone, and cleared first so that the payment can't be returned
      // twice.
      const { returnPayment } = state;
      state.returnPayment = null;
      returnPayment?.();
      // Must come after dropDialog, whose release would cancel this timer. Neither the bar nor the
      // deferred choices were charged, so drain can offer the same choice again.
      flow.scheduleBeforePlay(() => {
        // A choice that waits for the board needs play to go on.
        if (!pourWaiting() && !resumeWaitingLevel()) actions.resumeGameplayIfNotPaused();
      }, RECOVERY_MS);
    },
    finishDialogAndContinue() {
      // Must be false before anything drains, since drain refuses while a dialog is open.
      state.dialogOpen = false;
      state.dialogClosing = false;
      removeDialog();
      // Paid before going on; a bar still full would queue the choice just made once more.
      payForDialog();
      return showHintsFrom(0) || continueAfterDialog();
    },
    abortForMatchEnd() {
      dropDialog();
      state.rewardDeferred = false;
      state.deferRewardUntilBoardSettled = false;
      state.levelBonusDeferredResolution = false;
      state.pendingValue = 0;
      state.deferredRewardChoices = 0;
      state.levelStartContinuation = null;
      state.forcedLegendaryCardId = '';
      // Forgotten without being called, unlike in recover: nothing is given back here.
      state.returnPayment = null;
      levelCompletion.waitingForXPReward = false;
      // Emptied in place, so whoever else holds this array sees it empty too.
      deps.cardState.pendingCardRoll.length = 0;
      resetDialogDom();
      removeDialog();
    },
  };
}
