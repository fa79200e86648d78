/*
 * Turns a stored JSON text into complete play counters and adds finished play to them. The
 * functions are pure: they return new objects and leave saving to the caller. `readGameStats`
 * comes first, since the adding functions expect every group to exist.
 */
import {
  GAMEPLAY_STATS_CATEGORIES,
  type GameplayStatsCategory,
} from '../../app/scripts/rules/play-categories';

export interface GameStats {
  /** Without classic games, which the client counts itself. */
  gamesPlayed: { total: number };
  hoursPlayed: { totalSeconds: number; byCategorySeconds: Record<string, number> };
  communityContentSeconds: { campaigns: Record<string, number> };
}

export interface Play {
  category: GameplayStatsCategory;
  playTimeSeconds: number;
  gamesPlayed: number;
}

/** Always complete: the client sends no play time for a counter that it doesn't find. */
export function readGameStats(stored: string): GameStats {
  const { gamesPlayed, hoursPlayed, communityContentSeconds }: Partial<GameStats> = JSON.parse(stored);
  // Built from the known categories, so a stored name outside that list is dropped and a missing
  // one starts at 0.
  const seconds = GAMEPLAY_STATS_CATEGORIES.map((name) => [
    name,
    hoursPlayed?.byCategorySeconds?.[name] ?? 0,
  ]);
  return {
    gamesPlayed: { total: gamesPlayed?.total ?? 0 },
    hoursPlayed: {
      totalSeconds: hoursPlayed?.totalSeconds ?? 0,
      byCategorySeconds: Object.fromEntries(seconds),
    },
    communityContentSeconds: { campaigns: communityContentSeconds?.campaigns ?? {} },
  };
}

/**
 * Adding 3 to `a` in `{ a: 5 }` gives 8, and a name not yet there starts from 0.
 */
const added = (counters: Record<string, number>, name: string, amount: number) => ({
  ...counters,
  [name]: (counters[name] ?? 0) + amount,
});

/**
 * Classic play adds its time but no games. The total and the category grow by the same seconds.
 */
export const withPlay = (stats: GameStats, { category, playTimeSeconds, gamesPlayed }: Play): GameStats => ({
  ...stats,
  gamesPlayed: { total: stats.gamesPlayed.total + (category === 'classic' ? 0 : gamesPlayed) },
  hoursPlayed: {
    totalSeconds: stats.hoursPlayed.totalSeconds + playTimeSeconds,
    byCategorySeconds: added(stats.hoursPlayed.byCategorySeconds, category, playTimeSeconds),
  },
});

/**
 * Touches just the campaign's own counter. The total hours grow through `withPlay` alone.
 */
export const withCampaignTime = (stats: GameStats, scoreId: string, seconds: number): GameStats => ({
  ...stats,
  communityContentSeconds: { campaigns: added(stats.communityContentSeconds.campaigns, scoreId, seconds) },
});
