/** What the backend knows about published content: its votes, its levels' figures, how far the player came. */
import { communityCampaignScoreId } from '../rules/worlds/community-ids';
import type { PublicCampaign, PublicWorld } from './catalog-types';
import type { RatingSummary } from './rating-badge';

export type RatingsById = Partial<Record<string, RatingSummary>>;
/** By level id; null where nothing could be learnt. */
export type LevelStatsById = Partial<
  Record<string, { timesPlayed?: number; timesCompleted?: number } | null>
>;

export interface CommunityStatsDeps {
  fetch(url: string, options: RequestInit): Promise<Response>;
  ratingsApi(): string;
  statsApi(): string;
  getSignal(): AbortSignal | undefined;
}

export interface CommunityStats {
  /** The only one of these that can fail. Ids without votes may be missing. */
  fetchWorldRatings(ids: readonly unknown[]): Promise<RatingsById>;
  fetchLevelStats(world: PublicWorld): Promise<LevelStatsById>;
  /** According to the best hundred scores; 0 for a player who isn't among them. */
  fetchReachedLevel(world: PublicWorld, userSub: string | null | undefined): Promise<number>;
  /** Counted through all worlds of the route. */
  fetchReachedCampaignLevel(campaign: PublicCampaign, userSub: string | null | undefined): Promise<number>;
}

export function createCommunityStats(deps: CommunityStatsDeps): CommunityStats {
  const { fetch, getSignal } = deps;
  const askScores = (path: string) =>
    fetch(`${deps.ratingsApi()}/highscores/${path}`, { cache: 'no-store', signal: getSignal() });

  // Without a user, world or level id there is no key to ask by, so the answer is null and no
  // request goes out.
  async function levelStats({ userId, worldId }: PublicWorld, levelId: unknown) {
    if (!userId || !worldId || !levelId) return null;
    // The joined key is encoded as a whole, colons included: u1, w1 and level 3 give
    // user%3Au1%3Aw1%3A3.
    const key = encodeURIComponent(`user:${userId}:${worldId}:${levelId}`);
    try {
      // The outer await keeps a failure to parse the body inside this try; returning the bare
      // promise would let it escape to the caller.
      return await (await fetch(`${deps.statsApi()}?levelKey=${key}`, { signal: getSignal() })).json();
    } catch {
      return null;
    }
  }

  const fetchReachedLevel: CommunityStats['fetchReachedLevel'] = async (
    { worldId, levels = [] },
    userSub,
  ) => {
    if (!userSub || !worldId) return 0;
    try {
      const response = await askScores(`top?limit=100&worldId=${encodeURIComponent(worldId)}`);
      const { ok, scores } = await response.json();
      if (!response.ok || ok !== true || !Array.isArray(scores)) return 0;
      const own = scores.filter((score) => score?.userSub === userSub && Number.isInteger(score.level));
      // The leading 0 covers a player without scores, and the world's level count is the ceiling:
      // levels 3 and 7 in a world of 5 levels give 5. A world without levels gives 0.
      return Math.min(levels.length, Math.max(0, ...own.map(({ level }) => level)));
    } catch {
      return 0;
    }
  };

  return {
    async fetchWorldRatings(ids) {
      // Ids are trimmed before the Set compares them, and blanks go last, so ' a ', 'a' and null
      // leave just 'a'.
      const wanted = [...new Set(ids.map((id) => String(id ?? '').trim()))].filter(Boolean);
      if (!wanted.length) return {};
      const answer = await (
        await askScores(`ratings?worldIds=${encodeURIComponent(wanted.join(','))}`)
      ).json();
      // A refusal in the answer counts as no ratings, whereas a failed request or an unreadable
      // body rejects to the caller.
      return (answer?.ok === true && answer.ratings) || {};
    },
    async fetchLevelStats(world) {
      // levelStats turns its own failures into null, so one bad level can't make Promise.all
      // reject and lose the figures of the others.
      const asked = (world.levels ?? []).map(async ({ id }) => [id, await levelStats(world, id)]);
      return Object.fromEntries(await Promise.all(asked));
    },
    fetchReachedLevel,
    async fetchReachedCampaignLevel({ campaignId, worlds = [] }, userSub) {
      if (!campaignId) return 0;
      // The levels of all worlds are joined because their count is the ceiling in
      // fetchReachedLevel: worlds of 3 and 4 levels allow up to 7.
      const levels = worlds.flatMap((world) => world.levels ?? []);
      return fetchReachedLevel({ worldId: communityCampaignScoreId(campaignId), levels }, userSub);
    },
  };
}
