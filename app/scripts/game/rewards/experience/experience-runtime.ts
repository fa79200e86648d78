/*
 * Joins the experience state, its flow session and the reward domain to the rest of the game. It
 * takes what it needs from the shared `api` and returns its own functions under the names by which
 * the game calls them. Points come in through `_addToXP`, the domain decides when a full bar
 * becomes a choice, and its actions reach back into `api` for the board, the dialog and the bar.
 * Some of those actions call functions that this same runtime provides, such as `_updateXPUI`.
 */
import { releaseExperienceDialogView, resetExperienceDialogView } from '../card-choice/card-choice-view';
import { isScreenTaken } from '../card-choice/screen-taken';
import type { RewardPorts } from '../reward-ports';
import { resetExperienceProgressView, updateExperienceProgressView } from './experience-bar-view';
import { createExperienceFlowSession } from './experience-flow-session';
import { createExperienceRewardDomain } from './experience-reward-domain';
import type { ExperienceRewardActions } from './experience-reward-types';
import {
  activeRerollCount,
  experienceCardsModeForGame,
  experienceChoiceCount,
  experienceThresholdForGame,
  MAX_VERSUS_XP_MAX,
  XP_REWARD_ASSET_WAIT_MS,
  XP_REWARD_REVEAL_DELAY_MS,
  xpBoostedAmount,
} from './experience-rules';
import { createExperienceRuntimeState, DEFAULT_XP_MAX } from './experience-state';

/**
 * Most entries look their function up on `api` at the moment of the call. That matters because
 * parts of `api`, this runtime's own among them, needn't exist yet when the actions are built.
 * `document`, `requestFrame` and the run mode are read once, so they have to be there from the
 * start.
 */
function rewardActions(api: RewardPorts): ExperienceRewardActions {
  const { document, requestFrame, _runMode: runMode } = api;
  return {
    preloadAssets: (addresses, options) => api._preloadDecodedAssets(addresses, options),
    boostedAmount: (points) => api._xpBoostedAmount(points),
    onEarned(points) {
      // Experience counts towards the campaign's endgame figures only while these are being
      // tracked.
      if (api._trackCampaignEndgameStats()) api._campaignEndgameStats.addXP(points);
    },
    updateUI: () => api._updateXPUI(),
    resetXPBarInstantly() {
      const maximum = api._xpState.threshold;
      // When the view can't empty the bar by itself, the bar is drawn again from the state.
      if (!resetExperienceProgressView({ document, maximum, requestFrame })) api._updateXPUI();
    },
    trailerCaptureMode: () => api._trailerCapture.active,
    trailerUpgradeShowcaseArmed: () => runMode.trailerUpgradeShowcaseArmed,
    boardResolutionBlocking: () => api._hasPendingBoardResolution(),
    // The state of the earthquake is reduced to yes or no, as the domain needs nothing else of it.
    earthquakeActive: () => Boolean(api._earthquakeSession.state),
    bombEarthquakeQueued: () => Boolean(api._bombEarthquakeQueue.state()),
    earthquakeResolutionPending: () => Boolean(api._earthquakeSession.resolutionPending),
    screenTaken: () => isScreenTaken(api),
    rollSynchronizedOffer: (source, options) => api._rollSynchronizedCardOffer(source, options),
    showDialog: (hand) => api._showXPDialog(hand),
    cancelVersusSkipCountdown: () => api._cancelVersusXPSkipCountdown(),
    releaseReroll: () => api._cardReroll.release(),
    resetView: resetExperienceDialogView,
    releaseView: releaseExperienceDialogView,
    releaseDecodedCardImages: () => api._releaseDecodedCardImages(),
    resumeGameplayIfNotPaused: () => api.resumeGameplayIfNotPaused(),
    showPendingSecretHint: (onClose) => api._showPendingSecretHint(onClose),
    showLegendarySecretsTip: (onClose) => api._showLegendarySecretsTip(onClose),
    showPendingUpgradeCardsTip: (onClose) => api._showPendingUpgradeCardsTip(onClose),
    nudgePendingLevelCompletion: () => api._nudgePendingLevelCompletion(),
    presentLevelCompletion: () => api._presentLevelCompletion(),
  };
}

/** Experience: what fills the bar, and what a full bar sets going. */
export function createExperienceRuntime(api: RewardPorts) {
  const { document, _cardState: cardState } = api;
  // Starts with the usual bar of 1500. The threshold of a particular game comes from
  // `_experienceThresholdForGame` and has to be set on the state.
  const xpState = createExperienceRuntimeState();
  // `api` itself serves as the source of timers for the session.
  const flowSession = createExperienceFlowSession(api);
  // The level completion, run mode and HUD awards are handed over as live objects, not copies, so
  // the domain sees their changes. They must be on `api` before this runs.
  const { progress, queue, lifecycle, completion } = createExperienceRewardDomain({
    document,
    cancelTimeout: api.cancelTimeout,
    xpState,
    cardState,
    flowSession,
    cardAssets: (hand) => api._experienceCardAssets(hand),
    levelCompletion: api._levelCompletionState,
    runMode: api._runMode,
    hudAwards: api._hudAwards,
    constants: { assetWaitMs: XP_REWARD_ASSET_WAIT_MS, revealDelayMs: XP_REWARD_REVEAL_DELAY_MS },
    actions: rewardActions(api),
  });

  return {
    DEFAULT_XP_MAX,
    MAX_VERSUS_XP_MAX,
    _experienceThresholdForGame: experienceThresholdForGame,
    _experienceCardsModeForGame: experienceCardsModeForGame,
    _xpState: xpState,
    _xpFlowSession: flowSession,

    // The cards are read from the card state at each call, so a card gained or lost during the
    // game counts at once.
    _activeRerollCount: () => activeRerollCount(cardState.activeCards),
    _experienceChoiceCount: () => experienceChoiceCount(cardState.activeCards),
    // With two doubling cards, 50 points are worth 100, not 200, since only the presence of one
    // matters.
    _xpBoostedAmount: (points) => xpBoostedAmount(points, cardState.xpPlusCount),
    _updateXPUI: () => updateExperienceProgressView(document, xpState.value, xpState.threshold),

    _addToXP: progress.add,
    _drainXPQueue: progress.drain,
    _stageDeferredLevelBonusXP: progress.stageDeferredLevelBonus,
    _resolveLevelBonusXPAtStart: progress.resolveLevelBonusAtStart,
    _flushDeferredXPRewardIfReady: queue.flushDeferredIfReady,
    _resetXPDialogDom: lifecycle.resetDialogDom,
    _recoverXPRewardFlow: lifecycle.recover,
    _finishXPDialogAndContinue: lifecycle.finishDialogAndContinue,
    _holdLevelCompletionForXPRewardIfNeeded: completion.holdLevelCompletionIfNeeded,
    _continueLevelCompletionAfterXPReward: completion.continueLevelCompletion,
    // Puts away the co-op dialog and its reward view as well, which the domain knows nothing
    // about, before it ends the choice itself.
    _abortExperienceRewardFlowForMatchEnd() {
      api._coopModal.reset();
      api._coopRewardView.reset();
      lifecycle.abortForMatchEnd();
    },
  } satisfies Partial<RewardPorts>;
}
