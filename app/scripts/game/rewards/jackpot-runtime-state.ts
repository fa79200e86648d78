import type { TimerHandle } from '../../runtime/runtime-environment-types';
import type { JackpotRound, JackpotSequence } from './jackpot/jackpot-types';

export type { JackpotRound, JackpotSequence } from './jackpot/jackpot-types';

/** A jackpot is under way while there is a round or a sequence. */
export interface JackpotRuntimeState {
  round: JackpotRound | null;
  sequence: JackpotSequence | null;
  exitTimer: TimerHandle | null;
  /** Keeps the closing timer. */
  clearRound(): void;
  reset(): void;
}

export function createJackpotRuntimeState(): JackpotRuntimeState {
  const state: JackpotRuntimeState = {
    round: null,
    sequence: null,
    exitTimer: null,
    clearRound() {
      state.round = null;
      state.sequence = null;
    },
    reset() {
      state.clearRound();
      state.exitTimer = null;
    },
  };
  return state;
}
