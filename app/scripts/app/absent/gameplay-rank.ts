import type {
  GameplayRankDeps,
  GameplayRankSession,
} from '../../game/engine/session-state-composition-parts';

const nothing = (): void => {};

/** Stands in for the player's place among the records until there are records: the HUD shows none. */
export const createGameplayRankSession = (_: GameplayRankDeps): GameplayRankSession => ({
  leaderboard: {
    applyScores: () => false,
    markFresh: nothing,
    reset: nothing,
    load: async () => null,
    computeRank: () => null,
  },
  livePlacement: () => null,
  updateDisplay: nothing,
  refresh: async () => {},
});
