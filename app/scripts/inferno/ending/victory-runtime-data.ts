/*
 * Works out the player's rank and total play time. The loaded leaderboard decides the rank;
 * without it, strictly higher cached scores are counted, and with no entries the rank is null.
 */
import type { InfernoVictoryRuntimeData, InfernoVictoryRuntimeDataDeps } from './victory-types';

/** What the ending tells of the player beyond the run itself. */
export const createInfernoVictoryRuntimeData = (
  deps: InfernoVictoryRuntimeDataDeps,
): InfernoVictoryRuntimeData => ({
  liveRank() {
    const score = deps.score();
    const rank = deps.computeRank(score);
    if (rank !== null) return rank;
    const entries = deps.readCampaignScores();
    if (!entries?.length) return null;
    // A score that is not a number counts as 0.
    const scores = entries.map((entry) => Number(typeof entry === 'number' ? entry : entry.score) || 0);
    return 1 + scores.filter((other) => other > score).length;
  },

  totalPlaySeconds: () =>
    deps.userId() ? deps.confirmedPlaySeconds() + deps.unconfirmedPlaySeconds() : null,
});
