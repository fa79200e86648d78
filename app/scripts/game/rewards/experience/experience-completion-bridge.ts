/*
 * Keeps a finished level, or the start of the next one, waiting until no choice of cards is open,
 * queued or owed. Holding a level stops play and freezes its timer, then tries to offer what is
 * owed; the reward flow later calls back to let the level go on. All of this works on the shared
 * experience and level completion states.
 */
import type {
  ExperienceCompletionBridge,
  ExperienceProgress,
  ExperienceRewardDeps,
  ExperienceRewardQueue,
} from './experience-reward-types';

const LEVEL_START_MS = 120;

export interface ExperienceCompletionLinks {
  drain: ExperienceProgress['drain'];
  queue: Pick<ExperienceRewardQueue, 'shouldDefer' | 'flushDeferredIfReady'>;
}

export function createExperienceCompletionBridge(
  deps: ExperienceRewardDeps,
  { drain, queue }: ExperienceCompletionLinks,
): ExperienceCompletionBridge {
  const { xpState: state, levelCompletion, runMode, actions } = deps;

  const isDialogShown = () => state.dialogOpen || state.dialogClosing;
  const isExperienceLeft = () => state.pendingValue > 0 || state.value >= state.threshold;

  const blocksLevelCompletion = (): boolean =>
    isDialogShown() ||
    state.rewardQueued ||
    state.rewardDeferred ||
    (state.levelStartContinuation !== null && state.deferredRewardChoices > 0) ||
    deps.hudAwards.pendingXPFlightAwards > 0 ||
    isExperienceLeft();

  /** Offers now what can be offered now. */
  function offerWhatIsOwed(): void {
    if (queue.shouldDefer()) return;
    if (state.rewardDeferred) queue.flushDeferredIfReady();
    else if (!isDialogShown() && !state.rewardQueued && isExperienceLeft()) drain();
  }

  function holdLevelCompletionIfNeeded(): boolean {
    // A cascade that still has to run goes before the choice, unless a dialog is already on
    // screen.
    const isCascadeFirst = levelCompletion.pendingCascade && !isDialogShown();
    if (isCascadeFirst) levelCompletion.waitingForXPReward = false;
    if (isCascadeFirst || !blocksLevelCompletion()) return false;

    levelCompletion.waitingForXPReward = true;
    levelCompletion.timerFrozen = true;
    runMode.running = false;
    offerWhatIsOwed();
    // Asked again because the offer may have settled it: with 10 of 100 points and 30 waiting,
    // drain pours them in, the bar stands at 40 and nothing blocks any more.
    if (blocksLevelCompletion()) return true;
    levelCompletion.waitingForXPReward = false;
    return false;
  }

  return {
    blocksLevelCompletion,
    holdLevelCompletionIfNeeded,
    resumeLevelStartIfReady() {
      const begin = state.levelStartContinuation;
      if (!begin || blocksLevelCompletion()) return false;
      // Cleared before it is scheduled, so a second call can't start the level twice.
      state.levelStartContinuation = null;
      deps.flowSession.schedule(begin, LEVEL_START_MS);
      return true;
    },
    continueLevelCompletion() {
      if (!levelCompletion.waitingForXPReward) return false;
      if (holdLevelCompletionIfNeeded()) return true;
      levelCompletion.waitingForXPReward = false;
      runMode.running = false;
      // The timer stays frozen only if the level is to advance and its cascade is still to come.
      levelCompletion.timerFrozen = Boolean(levelCompletion.pendingAdvance && levelCompletion.pendingCascade);
      if (!levelCompletion.pendingAdvance) return false;
      if (levelCompletion.pendingCascade) actions.nudgePendingLevelCompletion();
      else actions.presentLevelCompletion();
      return true;
    },
  };
}
