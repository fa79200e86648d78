/*
 * Decides which world achievements a player has earned. One function judges a single level against
 * the length of its world; the other goes through saved progress and uses the first for each
 * completed entry. Both accept whole world numbers from 1 to 8, and the ids are a mode's prefix
 * plus that number.
 */
import type { ProfileProgress } from '../rules/profile-progress';
import type { WorldEntry } from './campaign-data-types';

export type WorldAchievementMode = 'campaign' | 'coop' | 'versus';

const WORLD_COUNT = 8;

const ID_PREFIXES: Readonly<Record<WorldAchievementMode, string>> = {
  campaign: 'WORLD_',
  coop: 'COOP_WORLD_',
  versus: 'VERSUS_WORLD_',
};

const isOfficialWorld = (world: unknown): world is number =>
  Number.isInteger(world) && (world as number) >= 1 && (world as number) <= WORLD_COUNT;

/** The achievement for a world whose last level this is, else null. */
export function completedCampaignWorld(
  config: { world?: unknown; level?: unknown },
  worlds: readonly WorldEntry[] | null | undefined,
  fallbackLength?: number,
  mode: WorldAchievementMode = 'campaign',
): string | null {
  // Turns '1' into 1, while 'deathmatch' becomes NaN and is rejected below.
  const world = Number(config.world);
  if (!isOfficialWorld(world) || !Object.hasOwn(ID_PREFIXES, mode)) return null;
  // An empty level list has length 0 and so also takes the fallback; with no fallback either, the
  // answer is null.
  const length = worlds?.[world - 1]?.levels?.length || fallbackLength;
  return length && Number(config.level) === length ? `${ID_PREFIXES[mode]}${world}` : null;
}

/** What saved progress proves, also after a release has moved the worlds' last levels. */
export function campaignAchievementsFromProgress(
  progress: Partial<ProfileProgress> | null | undefined,
  worlds: readonly WorldEntry[] | null | undefined,
): string[] {
  // A set, since several levels of one world prove the same achievements.
  const earned = new Set<string>();
  for (const entry of Object.values(progress?.levels ?? {})) {
    const world = entry?.worldNumber;
    // An entry without a mode counts as campaign.
    if (entry?.type !== 'campaign' || (entry.mode ?? 'campaign') !== 'campaign') continue;
    if (!isOfficialWorld(world)) continue;
    const isCompleted = Number(entry.timesCompleted) > 0;
    if (isCompleted || Number(entry.timesPlayed) > 0 || Number(entry.unlockedAt) > 0) {
      // Whoever has entered a world has finished those before it.
      for (let before = 1; before < world; before++) earned.add(`${ID_PREFIXES.campaign}${before}`);
    }
    if (!isCompleted) continue;
    earned.add('FIRST_LEVEL');
    // No fallback length is passed, so a world with no known levels earns nothing here.
    const finished = completedCampaignWorld({ world, level: entry.levelNumber }, worlds);
    if (finished) earned.add(finished);
  }
  return [...earned];
}
