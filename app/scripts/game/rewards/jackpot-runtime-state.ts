import type { TimerHandle } from '../../runtime/runtime-environment-types';
import type { JackpotRound, JackpotSequence } from './jackpot/jackpot-types';

export type { JackpotRound, JackpotSequence } from './jackpot/jackpot-types';

export interface JackpotRuntimeState {
  round: JackpotRound | null;
  sequence: JackpotSequence | null;
  exitTimer: TimerHandle | null;
  /** Keeps the closing timer. */
  clearRound(): void;
  reset(): void;
}

/** Until the machine has closed, which is a while after its last round stops being active. */
export const isJackpotUnderWay = ({
  round,
  sequence,
}: Pick<JackpotRuntimeState, 'round' | 'sequence'>): boolean => Boolean(round || sequence);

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
