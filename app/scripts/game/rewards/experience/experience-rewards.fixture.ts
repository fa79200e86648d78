/*
 * Runs the real state, flow session and reward domain against small fakes for the rest of the
 * game. A test sets the flags on `board`, calls the domain, and moves time on with `wait`. It then
 * reads `stage()` for where the choice stands and the log for what the player would have seen. The
 * domain and the fakes share the same state objects, so a change made by a test takes effect on
 * the next call.
 */
import { vi } from 'vitest';
import type { OfferedCard } from '../../cards/types';
import { createExperienceFlowSession } from './experience-flow-session';
import { createExperienceRewardDomain } from './experience-reward-domain';
import type { ExperienceRewardActions } from './experience-reward-types';
import { createExperienceRuntimeState } from './experience-state';

/**
 * The flow of rewards around a board that a test holds busy, with a dialog that opens and closes at its word.
 * Needs fake timers.
 */
export function createRewardsBench(overrides: Partial<ExperienceRewardActions> = {}) {
  // A bar of 1000 instead of the usual 1500, so that points and full bars are easy to count in the
  // tests.
  const state = createExperienceRuntimeState(1000);
  // The timers are looked up on `globalThis` at each call, so the fake ones are used once a test
  // has installed them. `Number` turns the handle object that Node returns into a plain number.
  const flow = createExperienceFlowSession({
    startTimeout: (callback, delay) => Number(globalThis.setTimeout(callback, delay)),
    cancelTimeout: (handle) => globalThis.clearTimeout(handle ?? undefined),
    AbortSource: AbortController,
  });
  // Holds only what a test cares about the order of: dialogs, the emptied bar, resumed play,
  // nudges and banners.
  const log: string[] = [];
  const board = { busy: false, earthquake: false, jackpot: false };
  const levelCompletion = {
    waitingForXPReward: false,
    timerFrozen: false,
    pendingAdvance: null as object | null,
    pendingCascade: false,
  };
  const runMode = { running: true };
  const hudAwards = { pendingXPFlightAwards: 0 };
  const cardState = { pendingCardRoll: [] as OfferedCard[] };
  // `void` drops the new length that `push` returns, so the action answers nothing.
  const note = (what: string) => () => void log.push(what);
  const noHint = () => false;
  let hands = 0;

  const actions: ExperienceRewardActions = {
    preloadAssets: () => Promise.resolve(),
    boostedAmount: (points) => points,
    onEarned: () => {},
    updateUI: () => {},
    resetXPBarInstantly: note('bar emptied'),
    trailerCaptureMode: () => false,
    trailerUpgradeShowcaseArmed: () => false,
    boardResolutionBlocking: () => board.busy,
    earthquakeActive: () => board.earthquake,
    bombEarthquakeQueued: () => false,
    earthquakeResolutionPending: () => false,
    screenTaken: () => board.jackpot,
    rollSynchronizedOffer(_source, options) {
      // A reused offer keeps its number. The id in the log therefore tells whether a hand was
      // drawn anew or put off and shown later.
      if (!options?.reuse) hands++;
      return [{ id: `hand ${hands}` }] as OfferedCard[];
    },
    // Leaves the marks of an open choice: no timers in the flow, a new cycle, play stopped and the
    // hand kept as the pending roll. An override replaces all of this, the log entry included.
    showDialog(hand) {
      flow.release();
      state.dialogCycle++;
      state.dialogOpen = true;
      runMode.running = false;
      cardState.pendingCardRoll = hand;
      log.push(`open ${hand[0]?.id}`);
      return true;
    },
    cancelVersusSkipCountdown: () => {},
    releaseReroll: () => {},
    resetView: () => true,
    releaseView: () => {},
    releaseDecodedCardImages: () => {},
    // The bench knows no pause, so play resumes unconditionally.
    resumeGameplayIfNotPaused() {
      runMode.running = true;
      log.push('play');
    },
    showPendingSecretHint: noHint,
    showLegendarySecretsTip: noHint,
    showPendingUpgradeCardsTip: noHint,
    nudgePendingLevelCompletion: note('nudge'),
    presentLevelCompletion: note('banner'),
    ...overrides,
  };
  const domain = createExperienceRewardDomain({
    document: {} as Document,
    cancelTimeout: (handle) => globalThis.clearTimeout(handle ?? undefined),
    xpState: state,
    cardState,
    flowSession: flow,
    cardAssets: (hand) => hand.map(({ id }) => `${id}.png`),
    levelCompletion,
    runMode,
    hudAwards,
    constants: { assetWaitMs: 3000, revealDelayMs: 420 },
    actions,
  });

  return {
    ...domain,
    actions,
    state,
    flow,
    board,
    levelCompletion,
    runMode,
    hudAwards,
    cardState,
    log,
    // Empties the same array in place, so the next look shows only what has happened since.
    takeLog: () => log.splice(0),
    // The async form also lets promises settle between timers, which the preloading of pictures
    // depends on.
    wait: (ms: number) => vi.advanceTimersByTimeAsync(ms),
    /** The state of the choice, as its marks tell it. */
    stage() {
      // An open dialog outranks the other marks, and a queued choice outranks an owed one.
      if (state.dialogOpen) return state.dialogClosing ? 'closing' : 'open';
      if (state.rewardQueued) return 'queued';
      return state.rewardDeferred ? 'deferred' : 'idle';
    },
  };
}

export type RewardsBench = ReturnType<typeof createRewardsBench>;
