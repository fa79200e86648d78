import type { RankingsRuntimeDomain } from '../../rankings/hall-of-fame-types';

/** Stands in for the Hall of Fame until it is built: it never opens, and nobody wears a medal. */
export const createRankingsRuntimeDomain = (api: { showStartScreen(): void }): RankingsRuntimeDomain => ({
  store: { clear() {} },
  cursor: { update() {}, refresh: async () => {}, release() {} },
  renderer: { renderWorldScores: () => false },
  screen: {
    mode: 'scores',
    returnTimer: null,
    openRankings: async () => {},
    openRankingsAfterRecord() {
      // It is every game's way back to the menu.
      api.showStartScreen();
      return true;
    },
    closeRankings() {},
    scheduleRankingsReturnToMenu() {},
    stopRankingsReturnTimer() {},
    stopRankingsAutoScroll() {},
    handleGamepad: () => false,
  },
  refreshCursor: async () => {},
});
