/*
 * Takes in points and turns them into owed choices of cards. Points wait in pendingValue until
 * drain pours them into the bar, which never takes more than the threshold and asks the queue for
 * a choice once full. A bonus between levels skips the dialog: it is counted into deferred
 * choices, which are offered when the next level is about to start.
 */
import type {
  ExperienceCompletionBridge,
  ExperienceProgress,
  ExperienceRewardActions,
  ExperienceRewardQueue,
} from './experience-reward-types';
import type { ExperienceState } from './experience-state';

export interface ExperienceProgressDeps
  extends Pick<
    ExperienceRewardActions,
    'boostedAmount' | 'onEarned' | 'updateUI' | 'trailerCaptureMode' | 'trailerUpgradeShowcaseArmed'
  > {
  state: ExperienceState;
  queueReward: ExperienceRewardQueue['queue'];
  resumeLevelStartIfReady: ExperienceCompletionBridge['resumeLevelStartIfReady'];
}

/**
 * Turns anything that isn't a number into 0, and negative points too.
 */
const wholePoints = (points: number): number => Math.max(0, Math.round(Number(points) || 0));

export function createExperienceProgressController(deps: ExperienceProgressDeps): ExperienceProgress {
  const { state } = deps;

  function drain(): boolean {
    if (state.dialogOpen || state.rewardQueued) return false;
    if (state.levelStartContinuation && state.deferredRewardChoices > 0) return deps.queueReward(true);
    if (state.value >= state.threshold) return deps.queueReward();
    if (state.pendingValue <= 0) return false;

    // With 80 of 100 points and 50 waiting, 20 are poured and 30 stay behind for the bar after
    // this choice.
    const poured = Math.min(state.pendingValue, state.threshold - state.value);
    state.pendingValue -= poured;
    state.value += poured;
    if (state.value < state.threshold) return false;
    deps.updateUI();
    return deps.queueReward();
  }

  return {
    add(points, { alreadyBoosted = false } = {}) {
      // Written this way round so that NaN is turned away as well.
      if (!(points > 0)) return;
      const isTrailer = deps.trailerCaptureMode();
      if (isTrailer && !deps.trailerUpgradeShowcaseArmed()) return;
      const earned = alreadyBoosted ? wholePoints(points) : deps.boostedAmount(points);
      // A link of the trailer earns one choice, never two.
      const room = isTrailer ? Math.max(0, state.threshold - state.value - state.pendingValue) : earned;
      const accepted = Math.min(earned, room);
      if (accepted <= 0) return;
      deps.onEarned(accepted);
      state.pendingValue += accepted;
      drain();
      deps.updateUI();
    },
    drain,
    stageDeferredLevelBonus(points) {
      const earned = wholePoints(points);
      if (earned === 0) return false;
      // With 40 in the bar, 30 waiting, 250 earned and a threshold of 100, the total of 320 gives
      // 3 choices and leaves 20 in the bar.
      const total = Math.max(0, state.value) + Math.max(0, state.pendingValue) + earned;
      const choices = Math.floor(total / state.threshold);
      state.value = total % state.threshold;
      state.pendingValue = 0;
      if (choices > 0) {
        state.deferredRewardChoices += choices;
        state.levelBonusDeferredResolution = true;
      }
      deps.onEarned(earned);
      deps.updateUI();
      return true;
    },
    resolveLevelBonusAtStart(continuation) {
      const isStaged = state.levelBonusDeferredResolution || state.deferredRewardChoices > 0;
      if (typeof continuation !== 'function' || !isStaged) return false;
      state.levelBonusDeferredResolution = false;
      state.levelStartContinuation = continuation;
      const isQueued = drain();
      deps.updateUI();
      // When no choice could be queued, the level may start at once; the bridge still refuses if
      // something blocks it.
      if (!isQueued) deps.resumeLevelStartIfReady();
      return true;
    },
  };
}
