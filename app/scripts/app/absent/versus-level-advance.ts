import type { VersusLevelAdvance, VersusLevelAdvanceDeps } from '../../versus/level-advance-types';

/** Stands in for the way from level to level in a match until it is built: no level waits for a server. */
export const createVersusLevelAdvanceCoordinator = (_: VersusLevelAdvanceDeps): VersusLevelAdvance => ({
  isPending: () => false,
  opponentsFinished: () => false,
  reportFinished: () => false,
  reportAfterBonuses: () => false,
  cancelScoreReport() {},
  finishWaitXPTransfer() {},
  completeLevel: () => false,
  sync: () => false,
});
