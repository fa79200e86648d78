import type { TimerHandle } from '../../app/runtime-environment-types';
import type { BlockType, CascadeState, JackpotTarget } from '../board/types';

/** The round on screen, as the rest of the game sees it. */
export interface JackpotRound {
  /** Set from the preparation until the result has been shown. */
  active: boolean;
  /** The pause menu holds the round. */
  paused: boolean;
  [detail: string]: unknown;
}

/** The rounds that one cascade has won. */
export interface JackpotSequence {
  /** Still to play, in the order of the links. */
  queue: (JackpotTarget | BlockType)[];
  /** Takes the held link scores and the bonuses. */
  cascadeState: CascadeState;
  /** Called once, after the overlay has closed. */
  continuation: (() => void) | null;
  [detail: string]: unknown;
}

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
