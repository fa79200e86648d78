import { drawMatchBreak } from '../../game/effects/match-break-drawing';
import type { VersusBoardExchangePorts, VersusBoardExchangeRuntime } from '../../versus/board-exchange-types';
import type { GamePorts } from '../ports/game-ports';

/** Stands in for what rivals do with whole boards until that is built. */

/** Every board stays where it is. */
export const createVersusBoardExchangeRuntime = (
  _: VersusBoardExchangePorts,
): VersusBoardExchangeRuntime => ({
  board: { capture: () => null, normalize: () => null },
  session: {
    state: () => null,
    startSender: () => null,
    completeSender: () => false,
    cancelSender: () => false,
    update: () => false,
  },
  applyAttack: () => ({ busy: true }),
  restoreFailed: () => false,
  clearState() {},
});

/** Nobody invades, clings to a block or sees things. */
export const ABSENT_VERSUS_BOARD: Pick<
  GamePorts,
  | '_clearVersusParasiteState'
  | '_destroyVersusParasitesForHostObject'
  | '_drawVersusOpponentMatch'
  | '_registerVersusInvasionAward'
  | '_releaseAllVersusParasites'
  | '_resolveSettledVersusInvaderSkullDeath'
  | '_sendVersusInvasionControl'
  | '_versusHallucinations'
  | '_versusInvasionGravityBlockers'
  | '_versusInvasionState'
> = {
  _clearVersusParasiteState() {},
  _destroyVersusParasitesForHostObject() {},
  /** The hints' previews draw with it too. */
  _drawVersusOpponentMatch: drawMatchBreak,
  _registerVersusInvasionAward: () => false,
  _releaseAllVersusParasites() {},
  _resolveSettledVersusInvaderSkullDeath: () => false,
  _sendVersusInvasionControl: () => false,
  _versusHallucinations: {
    active: false,
    secondsRemaining: 0,
    start: () => false,
    clear() {},
    tick() {},
    restore() {},
  },
  _versusInvasionGravityBlockers: () => [],
  _versusInvasionState: { outbound: null },
};
