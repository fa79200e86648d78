/*
 * Keeps the players of a match in step between two levels through three sessions that call one
 * another. The coordinator holds and completes the pending plan, the countdown runs to the common
 * start, and the waiting XP is staged while opponents are still playing. The plan itself is not
 * copied into them: all three reach the one in the completion state, directly or through the
 * coordinator. The match is looked up in the lobby window at each question, so news from the
 * server counts at once.
 */
import type { BonusPhase } from '../../../game/outcome/bonus/tally';
import { renderVersusLevelCountdown } from '../../../game/outcome/level-complete-banner-view';
import type { LevelStartFlow } from '../../../game/outcome/level-start-flow';
import type { LevelCompletionState } from '../../../game/outcome/types';
import { createVersusLevelCountdownSession } from '../../../game/rewards/versus/versus-waiting-countdown';
import type {
  VersusLevelCountdown,
  VersusWaitXPSession,
  VersusWaitXPView,
} from '../../../game/rewards/versus/versus-waiting-types';
import { createVersusWaitXPSession } from '../../../game/rewards/versus/versus-waiting-xp';
import { createVersusWaitXPView } from '../../../game/rewards/versus/versus-waiting-xp-view';
import { activeChallenge, lobbyChallenges } from '../../../runtime/lobby-window';
import type { VersusLevelAdvance } from '../../../versus/level-advance-types';
import { createVersusLevelAdvanceCoordinator } from '../../../versus/match/level-advance';
import type { LevelFlowPorts } from './level-flow-types';

/** What the barrier between two levels asks of things that are made after it. */
export interface VersusBarrierLinks {
  /**
   * Must not be called while the barrier is being built, because the banner behind these links is
   * made from the finished barrier.
   */
  bonusPhase(): BonusPhase;
  hideBanner(): void;
  continueCampaign: LevelStartFlow['continueAt'];
}

/** Holds the players of a match together between two levels. */
export interface VersusBarrier {
  advance: VersusLevelAdvance;
  countdown: VersusLevelCountdown;
  /**
   * Depends on advance to know whether a plan is pending and whether the opponents are done, and
   * books its points as deferred bonus XP.
   */
  waitXP: VersusWaitXPSession;
  waitXPView: VersusWaitXPView;
  /** The match runs through the campaign's levels, each player at their own pace. */
  isRace(): boolean;
}

/**
 * The coordinator is made first, though it calls the countdown and the waiting XP. Those calls are
 * wrapped in functions that run later; the two sessions take functions of the coordinator directly
 * and so have to come after it.
 */
export function createVersusBarrier(api: LevelFlowPorts, links: VersusBarrierLinks): VersusBarrier {
  const { document, window, _runMode: runMode } = api;
  const { startTimeout, cancelTimeout, startInterval, cancelInterval } = api;
  const gates: LevelCompletionState = api._levelCompletionState;
  // The window can hold another challenge, or none, by the next call, so the result is not kept.
  const challenge = () => activeChallenge(window);

  const advance: VersusLevelAdvance = createVersusLevelAdvanceCoordinator({
    pending: () => gates.pendingAdvance,
    // The old plan has to be looked at before it is overwritten. Replacing a plan by another
    // leaves dismissed alone; only clearing one marked versusWorldEnd sets it.
    setPending(plan) {
      // Nothing follows the last level of a match's world, so nothing may find it won and unfinished.
      if (!plan && gates.pendingAdvance?.versusWorldEnd) gates.dismissed = true;
      gates.pendingAdvance = plan;
    },
    isVersus: () => runMode.versus,
    challenge,
    // Undefined for a player who is not signed in.
    ownId: () => api._identity.googleUser?.sub,
    bonusPhase: links.bonusPhase,
    waitingForSpace: () => gates.waitingForSpace,
    setWaitingForSpace(waiting) {
      gates.waitingForSpace = waiting;
    },
    score: () => api._runProgress.score,
    scoreCounterActive: () => api._hudAwards.counterActive,
    // A run by the bot and a page in the background both count as unseen.
    isSeen: () => !api._botRunnerMode && !document.hidden,
    // Without a lobby, or when it answers with null or undefined, the report counts as not made. A
    // rejected call is not caught here and passes on to the coordinator.
    reportFinish: async (level) => (await lobbyChallenges(window)?.worlds.reportFinish(level)) ?? false,
    reportLevel: async (level, score) =>
      (await lobbyChallenges(window)?.worlds.reportLevel(level, score)) ?? false,
    startTimeout,
    cancelTimeout,
    // waitXP and countdown are declared below, so these links must stay functions and must not run
    // during construction.
    settleWaitXP: () => waitXP.settle(),
    transferWaitXP: (total, done) => waitXP.startTransfer(total, done),
    resolveBonusXP: api._resolveLevelBonusXPAtStart,
    cancelCountdown: () => countdown.cancel(),
    startCountdown: (plan, startAt) => countdown.start(plan, startAt),
    tickCards: api._tickCardDurations,
    hideBanner: links.hideBanner,
    continueCampaign: links.continueCampaign,
    openCampaignMap: api.openCampaignWorldsScreen,
    markMapTransition() {
      gates.advancingThroughMap = true;
    },
    worldForLevel: api.campaignJourneyWorldForGlobalLevel,
  });

  const countdown = createVersusLevelCountdownSession({
    currentPending: () => gates.pendingAdvance,
    // Players' own clocks can differ, so the common start is measured on the lobby's clock. The
    // local time serves only when there is no lobby.
    serverNow: () => lobbyChallenges(window)?.serverNow() ?? Date.now(),
    startInterval,
    cancelInterval,
    complete: advance.completeLevel,
    render: (seconds) => renderVersusLevelCountdown(document, api.t, seconds),
  });

  const waitXPView = createVersusWaitXPView({ document, getXPMax: () => api._xpState.threshold });
  const waitXP: VersusWaitXPSession = createVersusWaitXPSession({
    ...waitXPView,
    // A clock for spans of time, which does not jump when the system time is set. It cannot be
    // compared with the server time of the countdown.
    now: () => api.performance.now(),
    startTimeout,
    cancelTimeout,
    startInterval,
    cancelInterval,
    isPending: advance.isPending,
    opponentsFinished: () => advance.opponentsFinished(challenge()),
    // The values before and after must be read on either side of the staging call, which changes
    // the XP state. If it takes the value from 90 to 10 and the deferred choices from 0 to 1,
    // wrapped is true, which tells a filled bar from a loss of points.
    stageXP(points) {
      const { value: previousXP, deferredRewardChoices: choicesBefore } = api._xpState;
      api._stageDeferredLevelBonusXP(points);
      const { value: currentXP, deferredRewardChoices } = api._xpState;
      return { previousXP, currentXP, wrapped: deferredRewardChoices > choicesBefore };
    },
    playTick: api.playBonusTick,
  });

  return {
    advance,
    countdown,
    waitXP,
    waitXPView,
    // False outside versus even if a challenge is still in the window, and false while any part of
    // the match's data is missing.
    isRace: () => runMode.versus && challenge()?.match?.world?.mode === 'campaign_race',
  };
}
