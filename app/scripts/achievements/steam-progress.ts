/*
 * Filters awards by game mode and sends them to the achievement service or, without one, straight
 * to Steam. Counting games takes the same two ways, and on Steam the new count leads back into
 * `award`.
 */
import type { SteamProgressDeps, SteamProgressRuntime } from '../inventory/gameplay-composition-types';
import type { AchievementRuntime } from './coop-completion';
import { STEAM_GAMES_STAT } from './steam-achievements';

/** A rival may help with any other. */
const VERSUS_ELIGIBLE_ACHIEVEMENTS: ReadonlySet<string> = new Set([
  ...[500, 1000, 2000, 3000].map((elo) => `VERSUS_ELO_${elo}`),
  ...[1, 2, 3, 4, 5, 6, 7, 8].map((world) => `VERSUS_WORLD_${world}`),
  'GAMES_1000',
  'GAMES_10000',
]);

/**
 * Catches a direct throw as well as a rejected promise, so trouble with Steam never reaches the
 * game.
 */
async function attempt(step: () => unknown): Promise<void> {
  try {
    await step();
  } catch {}
}

/** The gate that every achievement earned in play goes through. Without a service, Steam keeps them alone. */
export function createSteamProgressRuntime(deps: SteamProgressDeps): SteamProgressRuntime {
  const achievements = deps.achievements as
    | (AchievementRuntime & { recordGamePlayed?(): void })
    | null
    | undefined;

  function award(id: string): unknown {
    if (deps.isAdmin() || (deps.isVersus() && !VERSUS_ELIGIBLE_ACHIEVEMENTS.has(id))) return undefined;
    if (achievements) return achievements.award(id);
    void attempt(() => deps.steam()?.unlockAchievement?.(id));
    return undefined;
  }

  // Reads, adds one and writes back: a stored 999 becomes 1000 and asks for `GAMES_1000`.
  async function countOnSteam(): Promise<void> {
    const steam = deps.steam();
    if (!steam?.getStatInt) return;
    const stored = Number(await steam.getStatInt(STEAM_GAMES_STAT));
    const games = Math.max(0, Number.isFinite(stored) ? stored : 0) + 1;
    await steam.setStatInt?.(STEAM_GAMES_STAT, games);
    // Later games ask again, since the comparison isn't for equality. An unlock that failed once
    // thus gets another chance.
    if (games >= 10_000) award('GAMES_10000');
    else if (games >= 1000) award('GAMES_1000');
  }

  return {
    award,
    recordGamePlayed() {
      // Versus games do count; only admin games are left out.
      if (deps.isAdmin()) return undefined;
      return achievements ? achievements.recordGamePlayed?.() : attempt(countOnSteam);
    },
  };
}
