/** Which levels of the community's worlds a player has reached, and so may practise. Kept by id, not by place. */

import type { ProfileState } from '../../auth/profile-state';
import type { WorldEntry } from '../../campaign/campaign-data-types';
import type { OnlineWorldRun } from '../../game/stage/world-run-content';
import { isRecord } from '../../rules/is-record';
import { type PlayerStoreDeps, playerKey, readJson, writeJson } from './player-store';

/**
 * Two separate records, so a level reached in a campaign doesn't open the same world played on its
 * own, nor the other way round.
 */
const ON_THEIR_OWN = 'qv_community_reached_levels';
const IN_CAMPAIGNS = 'qv_community_campaign_reached_levels';

export interface CommunityLevelProgressDeps extends PlayerStoreDeps {
  getProfileState?(): ProfileState | null | undefined;
}

/** A campaign of the catalogue, or the record of its run. */
export interface ProgressCampaign extends Pick<OnlineWorldRun, 'campaignId' | 'data'> {
  worlds?: readonly WorldEntry[];
}

/** Worlds played on their own, or those of one campaign. Level numbers count from 1. */
export interface ReachedLevels {
  ownerKey(): string;
  unlockedIds(world: WorldEntry): Set<string>;
  /** This level and all before it. Nothing is kept when `expectedOwner` is another player's key. */
  rememberReached(world: WorldEntry, levelNumber: number, expectedOwner?: string): void;
  canPractice(world: WorldEntry, levelNumber: number): boolean;
}

export interface CommunityLevelProgress extends ReachedLevels {
  forCampaign(campaign: ProgressCampaign): ReachedLevels;
  /** `expectedOwner` is the key of the campaign's scope. */
  rememberCampaignReached(campaign: ProgressCampaign, globalLevel: number, expectedOwner?: string): void;
  rememberRunReached(run: OnlineWorldRun, globalLevel: number): void;
}

/**
 * Ids become strings because they are compared with ids read back from JSON and used in profile
 * keys.
 */
const levelIds = ({ levels = [] }: WorldEntry): string[] => levels.map(({ id }) => String(id));
/**
 * Refuses fractions, zero and anything past the end. With a count of 0 no level passes.
 */
const isAmong = (level: number, count: number): boolean =>
  Number.isInteger(level) && level >= 1 && level <= count;

/**
 * One sign of play is enough, but an entry whose mode starts with "practice" never counts, or
 * practising a level would unlock it.
 */
function showsReached(entry: unknown): boolean {
  if (!isRecord(entry) || String(entry.mode ?? '').startsWith('practice')) return false;
  return Boolean(entry.unlockedAt) || Number(entry.timesPlayed) > 0 || Number(entry.timesCompleted) > 0;
}

export function createCommunityLevelProgress(deps: CommunityLevelProgressDeps): CommunityLevelProgress {
  /** By key: serves while the store gives nothing. */
  const lastWritten = new Map<string, Record<string, unknown>>();
  // One scope for each campaign id. A scope holds no player's data, so it stays valid when the
  // player changes.
  const campaignScopes = new Map<string, ReachedLevels>();

  // Falls back to memory when the store is unreadable, empty or holds something other than a plain
  // record, such as a list.
  function read(key: string): Record<string, unknown> {
    const stored = readJson(deps.storage, key);
    return isRecord(stored) && !Array.isArray(stored) ? stored : (lastWritten.get(key) ?? {});
  }

  /** The profile knows only of worlds played on their own. */
  function reachedByProfile(world: WorldEntry): string[] {
    const entries = deps.getProfileState?.()?.progress?.levels;
    return levelIds(world).filter((id) =>
      showsReached(entries?.[`user:${world.userId}:${world.worldId}:${id}`]),
    );
  }

  function createScope(campaignId?: string): ReachedLevels {
    // Worked out anew on each call, so a change of player takes effect at once.
    const ownerKey = () => playerKey(campaignId ? IN_CAMPAIGNS : ON_THEIR_OWN, deps);
    // A JSON list keeps the parts apart whatever characters they contain: `["maker","a"]` on its
    // own, `["saga","maker","a"]` in a campaign.
    const nameOf = ({ userId, worldId }: WorldEntry): string =>
      JSON.stringify([...(campaignId ? [campaignId] : []), userId ?? '', worldId ?? '']);

    // A stored value that isn't a list counts as nothing reached. Campaign scopes leave the
    // profile out, since its entries don't say which campaign was played.
    function unlockedIds(world: WorldEntry): Set<string> {
      const stored = read(ownerKey())[nameOf(world)];
      const ids = Array.isArray(stored) ? stored.map(String) : [];
      return new Set(campaignId ? ids : [...ids, ...reachedByProfile(world)]);
    }

    return {
      ownerKey,
      unlockedIds,
      // A caller that waits between play and saving can pass the key it took earlier; if the
      // player has changed since, the call does nothing. Left out, it matches by default.
      rememberReached(world, levelNumber, expectedOwner = ownerKey()) {
        const key = ownerKey();
        const ids = levelIds(world);
        if (expectedOwner !== key || !world.worldId || !isAmong(levelNumber, ids.length)) return;
        // A union, so progress never shrinks: remembering level 2 after level 5 leaves all five.
        const reached = new Set([...unlockedIds(world), ...ids.slice(0, levelNumber)]);
        // The whole record is read again and spread, or the player's other worlds would be lost.
        const record = { ...read(key), [nameOf(world)]: [...reached] };
        // Kept in memory before the write, whose result is ignored, so a refused write still
        // leaves something for `read` to fall back on.
        lastWritten.set(key, record);
        writeJson(deps.storage, key, record);
      },
      // A number outside the world gives an undefined id, which the set doesn't hold, so the
      // answer is false.
      canPractice: (world, levelNumber) => unlockedIds(world).has(levelIds(world)[levelNumber - 1]),
    };
  }

  function forCampaign({ campaignId }: ProgressCampaign): ReachedLevels {
    if (!campaignId) throw new Error('Campaign progress requires a campaign ID');
    const scope = campaignScopes.get(campaignId) ?? createScope(campaignId);
    campaignScopes.set(campaignId, scope);
    return scope;
  }

  // Splits a level counted across the campaign into one count for each world. A campaign without
  // an id is passed over here, whereas `forCampaign` throws.
  function rememberCampaignReached(
    campaign: ProgressCampaign,
    globalLevel: number,
    expectedOwner?: string,
  ): void {
    const worlds = campaign.worlds ?? campaign.data?.worlds ?? [];
    if (!campaign.campaignId || !isAmong(globalLevel, worlds.flatMap(levelIds).length)) return;
    let remaining = globalLevel;
    for (const world of worlds) {
      if (remaining <= 0) break;
      const count = levelIds(world).length;
      // With worlds of 5 and 4 levels, level 7 stores 5 for the first, leaves 2, and stores 2 for
      // the second. A world without levels stores nothing and uses up nothing.
      forCampaign(campaign).rememberReached(world, Math.min(remaining, count), expectedOwner);
      remaining -= count;
    }
  }

  const onTheirOwn = createScope();
  return {
    ...onTheirOwn,
    forCampaign,
    rememberCampaignReached,
    // A run that isn't a campaign must have exactly one world. With several, the level couldn't be
    // assigned, so nothing is kept.
    rememberRunReached(run, globalLevel) {
      const worlds = run.data?.worlds ?? [];
      if (run.isCommunityCampaign) rememberCampaignReached(run, globalLevel);
      else if (worlds.length === 1) onTheirOwn.rememberReached(worlds[0], globalLevel);
    },
  };
}
