/*
 * Provides the boss victory flow and its figures with nothing to report: never active, no rank and
 * no play time.
 */
import type {
  InfernoVictoryDeps,
  InfernoVictoryFlow,
  InfernoVictoryRuntimeData,
  InfernoVictoryRuntimeDataDeps,
} from '../../inferno/victory-types';

/** The boss encounter isn't offered: nobody wins it. */
export const createInfernoVictoryFlow = (_: InfernoVictoryDeps): InfernoVictoryFlow => ({
  begin() {},
  reset() {},
  active: () => false,
  register() {},
  showEndgame() {},
  fetchRanking: async () => ({ rank: null, completionPercent: null }),
  endgameData: () => ({}),
  // Closes within the call itself, so whoever waits for the preview to end goes on.
  preview: (onClose) => onClose(),
});

export const createInfernoVictoryRuntimeData = (
  _: InfernoVictoryRuntimeDataDeps,
): InfernoVictoryRuntimeData => ({ liveRank: () => null, totalPlaySeconds: () => null });
