/*
 * Finds the community worlds and campaigns on whose top list the player stands. It loads both
 * public lists, turns campaigns into entries shaped like worlds, and lets a few workers go through
 * them: first whether the player has played the entry, then the rank on its board. The result
 * keeps the order of the lists and is cached for a short time under a key made of player, recent
 * plays and own records. One failed request fails the whole load, so a partial list isn't returned
 * or cached.
 */
import type { AuthenticatedBackendClient } from '../../auth/authenticated-backend-client';
import { isRecord } from '../../rules/is-record';
import { COMMUNITY_CAMPAIGN_PREFIX } from '../../rules/worlds/community-ids';
import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';
import type { ScoreRow, SubmittedRecordSession } from '../record-types';
import { personalRecordHistorySignature, readPersonalRecordIds } from '../submitted-records';
import type { CommunityRankingWorld } from './hall-of-fame-types';

export interface CommunityRankingWorldsDeps extends Pick<RuntimeEnvironment, 'persistentStore' | 'fetch'> {
  getUser(): { sub: string } | null;
  /** Never asks the player to sign in. */
  fetchUser: AuthenticatedBackendClient['request'];
  editorApi: string;
  scoresApi: string;
  /** What the player has played lately. */
  recentWorldIds(): readonly string[];
  /**
   * Bare ids; load gives them the boards' prefix before comparing.
   */
  recentCampaignIds(): readonly string[];
  isLastSubmittedHighscore: SubmittedRecordSession['matches'];
}

/** The worlds and campaigns of the community among whose best the player is. */
export interface CommunityRankingWorlds {
  /**
   * Rejects when the signal aborts the work, when a request fails or when the player changes
   * meanwhile. A cached list is handed out as the same array, so callers mustn't change it.
   */
  load(options: { signal: AbortSignal }): Promise<readonly CommunityRankingWorld[]>;
}

const FRESH_MS = 30_000;
const CAMPAIGNS_PER_PAGE = 25;
/**
 * How many entries are worked on at the same time.
 */
const WORKERS = 4;

export function createCommunityRankingWorlds(deps: CommunityRankingWorldsDeps): CommunityRankingWorlds {
  const { persistentStore } = deps;
  let cache: { key: string; time: number; worlds: readonly CommunityRankingWorld[] } | null = null;

  const ownSub = () => deps.getUser()?.sub ?? '';
  const campaignBoard = (id: unknown) => `${COMMUNITY_CAMPAIGN_PREFIX}${id}`;

  /** A successful answer, or the failure of that name. */
  async function read(request: Promise<Response>, failure: string): Promise<Record<string, unknown>> {
    const response = await request;
    // An unsuccessful status becomes null and so fails the check below, just like a body whose ok
    // isn't true.
    const answer: unknown = response.ok ? await response.json() : null;
    if (!isRecord(answer) || answer.ok !== true) throw new Error(failure);
    return answer;
  }

  async function loadWorlds(signal: AbortSignal): Promise<CommunityRankingWorld[]> {
    const failure = 'community-worlds-load-failed';
    const { worlds } = await read(deps.fetch(`${deps.editorApi}/worlds/public`, { signal }), failure);
    if (!Array.isArray(worlds)) throw new Error(failure);
    // An entry without an id has no board to ask for.
    return worlds.filter((world) => isRecord(world) && world.worldId);
  }

  async function loadCampaigns(signal: AbortSignal): Promise<CommunityRankingWorld[]> {
    const failure = 'community-campaigns-load-failed';
    const found: CommunityRankingWorld[] = [];
    let cursor = '';
    do {
      signal.throwIfAborted();
      // The first page has an empty cursor, which leaves the address without that parameter.
      const next = cursor && `&cursor=${encodeURIComponent(cursor)}`;
      const address = `${deps.editorApi}/campaigns/public?limit=${CAMPAIGNS_PER_PAGE}${next}`;
      const { campaigns, nextCursor } = await read(deps.fetch(address, { signal }), failure);
      if (!Array.isArray(campaigns)) throw new Error(failure);
      // A page that points to itself would keep the loop going for ever. Only the same cursor
      // twice running is noticed, not a longer circle.
      if (nextCursor && nextCursor === cursor) throw new Error('community-campaigns-stalled-cursor');
      for (const campaign of campaigns) {
        if (!isRecord(campaign) || !campaign.campaignId) continue;
        // The board's id is written after the spread, so it wins over a worldId that the campaign
        // brings along.
        found.push({ ...campaign, worldId: campaignBoard(campaign.campaignId), isCommunityCampaign: true });
      }
      cursor = String(nextCursor ?? '');
    } while (cursor);
    return found;
  }

  async function hasPlayed(worldId: string, signal: AbortSignal): Promise<boolean> {
    const address = `${deps.scoresApi}/highscores/rating-eligibility?worldId=${encodeURIComponent(worldId)}`;
    // The answer depends on who asks, so this goes through fetchUser, while the public lists use
    // plain fetch.
    const request = deps.fetchUser(address, { authInteractive: false, signal });
    return (await read(request, 'community-history-load-failed')).played === true;
  }

  /** From 1; 0 for a player who isn't among the best. */
  async function rankOn(worldId: string, sub: string, signal: AbortSignal): Promise<number> {
    const failure = 'community-rank-load-failed';
    const address = `${deps.scoresApi}/highscores/top?limit=100&worldId=${encodeURIComponent(worldId)}`;
    const { scores } = await read(deps.fetch(address, { cache: 'no-store', signal }), failure);
    if (!Array.isArray(scores)) throw new Error(failure);
    // Rows can be the player's own without carrying the sub, so stored record ids and the last
    // submitted record count too.
    const ids = readPersonalRecordIds(persistentStore, sub, worldId);
    const isOwn = (row: ScoreRow) =>
      String(row.userSub ?? '') === sub ||
      ids.includes(String(row.scoreId ?? '')) ||
      deps.isLastSubmittedHighscore(row);
    // findIndex gives -1 when no row is the player's, which makes 0; a match in the second row,
    // index 1, makes rank 2.
    return 1 + scores.findIndex((row) => isRecord(row) && isOwn(row));
  }

  return {
    async load({ signal }) {
      const sub = ownSub();
      const recent = new Set([...deps.recentWorldIds(), ...deps.recentCampaignIds().map(campaignBoard)]);
      // A new record, another player or another recent world changes the key, and the cached list
      // is passed over even when it is young.
      const key = JSON.stringify([sub, [...recent], personalRecordHistorySignature(persistentStore, sub)]);
      if (cache?.key === key && Date.now() - cache.time < FRESH_MS) return cache.worlds;

      const entries = (await Promise.all([loadWorlds(signal), loadCampaigns(signal)])).flat();
      // One slot for each entry, so the order stays that of the lists, whichever worker finishes
      // first.
      const ranked: (CommunityRankingWorld | null)[] = entries.map(() => null);
      let next = 0;
      async function work(): Promise<void> {
        while (next < entries.length) {
          signal.throwIfAborted();
          // Nothing is awaited between the check of next and this step, so two workers can't take
          // the same entry.
          const index = next++;
          const entry = entries[index]!;
          const worldId = String(entry.worldId);
          // Nobody signed in means no further requests and an empty result. A recent entry skips
          // the question to the backend.
          if (!sub || !(recent.has(worldId) || (await hasPlayed(worldId, signal)))) continue;
          const rank = await rankOn(worldId, sub, signal);
          if (rank > 0) ranked[index] = { ...entry, rank };
        }
      }
      // Waits for all workers, also after one has failed, so that none is still sending requests
      // when load rejects.
      const results = await Promise.allSettled(Array.from({ length: WORKERS }, work));
      const failed = results.find((result) => result.status === 'rejected');
      if (failed) throw failed.reason;
      signal.throwIfAborted();
      // The ranks belong to the player of the start; after a change they mustn't be shown or
      // cached for somebody else.
      if (ownSub() !== sub) throw new Error('community-identity-changed');

      const worlds = ranked.filter((entry) => entry !== null);
      // Reached only when everything succeeded, so after a failure the next call loads anew,
      // unless an earlier list still fits.
      cache = { key, time: Date.now(), worlds };
      return worlds;
    },
  };
}
