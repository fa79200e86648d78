/*
 * Keeps the gates that a won level passes through, in one object that stays the same across
 * resets, so whoever holds it sees them close.
 */
import type { LevelCompletionState } from './types';

const closedGates = (): Omit<LevelCompletionState, 'reset' | 'dismissed'> => ({
  pendingAdvance: null,
  timerFrozen: false,
  pendingCascade: false,
  waitingForXPReward: false,
  transitionStarted: false,
  waitingForSpace: false,
  advancingThroughMap: false,
});

export function createLevelCompletionRuntimeState(): LevelCompletionState {
  let dismissed = false;
  const state: LevelCompletionState = {
    ...closedGates(),
    get dismissed() {
      return dismissed;
    },
    set dismissed(value) {
      dismissed = Boolean(value);
    },
    reset() {
      Object.assign(state, closedGates());
      // `closedGates` leaves this one out, because its value lives outside the object.
      dismissed = false;
    },
  };
  return state;
}
