/*
 * Draws a hand for an owed choice, loads its pictures and opens the dialog after a delay, or puts
 * the choice off while something else has the screen or the board. Only one choice can be queued
 * at a time. Before revealing, it checks that the dialog cycle and the flow generation are still
 * those of the start. A deferred choice stays marked in the state until a flush finds the way
 * clear.
 */
import type { OfferedCard } from '../../cards/types';
import type {
  ExperienceProgress,
  ExperienceRewardDeps,
  ExperienceRewardLifecycle,
  ExperienceRewardQueue,
} from './experience-reward-types';

const PICTURES_AT_A_TIME = 6;

export interface ExperienceRewardQueueLinks {
  drain: ExperienceProgress['drain'];
  recover: ExperienceRewardLifecycle['recover'];
}

export function createExperienceRewardQueue(
  deps: ExperienceRewardDeps,
  links: ExperienceRewardQueueLinks,
): ExperienceRewardQueue {
  const { xpState: state, flowSession: flow, constants, actions } = deps;
  /** The cycle in which the board put a drawn hand off: the next choice takes that hand's place. */
  let putOffIn = -1;

  const boardResolutionBlocking = () => actions.boardResolutionBlocking();

  const shouldDefer = (): boolean =>
    actions.earthquakeActive() ||
    actions.bombEarthquakeQueued() ||
    actions.earthquakeResolutionPending() ||
    actions.screenTaken() ||
    (state.deferRewardUntilBoardSettled && boardResolutionBlocking());

  const prepareAssets = (hand: readonly OfferedCard[]): Promise<boolean> =>
    flow.waitForAssets(
      (signal) => actions.preloadAssets(deps.cardAssets(hand), { concurrency: PICTURES_AT_A_TIME, signal }),
      constants.assetWaitMs,
      (error) => console.warn('XP card artwork unavailable; showing the selector', error),
    );

  function drawHand(): OfferedCard[] {
    // The players of a match draw in step: a hand that nobody saw must not count twice.
    const reuse = putOffIn === state.dialogCycle;
    // Spent with this draw. A hand put off in cycle 4 is reused by the next draw in cycle 4, but
    // not once the cycle has moved on to 5.
    putOffIn = -1;
    return actions.rollSynchronizedOffer('xp', { reuse });
  }

  function reveal(hand: OfferedCard[]): void {
    try {
      state.rewardQueued = false;
      // Has to be set first, because shouldDefer minds the board only when this is on.
      if (boardResolutionBlocking()) state.deferRewardUntilBoardSettled = true;
      if (shouldDefer()) {
        state.rewardDeferred = true;
        putOffIn = state.dialogCycle;
      } else if (!actions.showDialog(hand)) links.recover();
    } catch (error) {
      console.error('XP reward dialog recovered after an opening error', error);
      links.recover();
    }
  }

  function queue(deferredChoice = false): boolean {
    if (state.dialogOpen || state.rewardQueued) return false;
    if (deferredChoice && state.deferredRewardChoices <= 0) return false;
    if (shouldDefer()) {
      state.rewardDeferred = true;
      return false;
    }
    state.rewardDeferred = false;
    state.dialogUsesDeferredChoice = deferredChoice;
    state.rewardQueued = true;
    state.forcedLegendaryCardId = '';

    const hand = drawHand();
    // Loading starts now and runs alongside the delay, so the dialog waits for whichever takes
    // longer.
    const pictures = prepareAssets(hand);
    const { dialogCycle } = state;
    const { generation } = flow;
    flow.cancel(state.rewardTimer);
    state.rewardTimer = flow.schedule(async () => {
      state.rewardTimer = null;
      // Can't hang or fail: the wait for pictures has a limit and answers false instead of
      // throwing.
      await pictures;
      if (state.dialogCycle === dialogCycle && flow.generation === generation) reveal(hand);
    }, constants.revealDelayMs);
    return true;
  }

  return {
    prepareAssets,
    queue,
    boardResolutionBlocking,
    shouldDefer,
    flushDeferredIfReady() {
      if (!state.rewardDeferred || state.dialogOpen || state.rewardQueued || shouldDefer()) return false;
      state.rewardDeferred = false;
      // A bar that isn't full may still hide waiting points or choices staged for a level start,
      // which drain looks for.
      return state.value >= state.threshold ? queue() : links.drain();
    },
  };
}
