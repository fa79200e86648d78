import type { VersusBoardExchangePorts, VersusBoardExchangeRuntime } from '../../versus/board-exchange-types';

/** Stands in for the exchange of whole boards between rivals until that is built: every board stays where it is. */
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
