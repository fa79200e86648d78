/** The community's worlds, or its campaigns, that the player has played last. */
import { COMMUNITY_CAMPAIGN_PREFIX, isCatalogueId } from '../../rules/worlds/community-ids';
import { type PlayerStoreDeps, playerKey, readJson, writeJson } from './player-store';

const WORLDS = 'qv_community_recent_worlds';
const CAMPAIGNS = 'qv_community_recent_campaigns';
/** Older releases listed finished worlds only. */
const FINISHED_WORLDS = 'qv_community_finished_worlds';
const MOST_SHOWN = 9;

export interface CommunityRecentWorldsDeps extends PlayerStoreDeps {
  campaigns?: boolean;
}

export interface CommunityRecentWorlds {
  /** The few that are shown; only those of `publicIds` when that is given. */
  order(publicIds?: ReadonlySet<string>): string[];
  /** The latest first. */
  all(): string[];
  /** A campaign's score id goes to the campaigns. Nothing is kept when `ownerKey` is another player's. */
  remember(worldId: string, ownerKey?: string): void;
  ownerKey(): string;
}

const validIds = (...lists: string[][]): string[] => [...new Set(lists.flat())].filter(isCatalogueId);

const campaignIdsAmong = (ids: string[]): string[] =>
  validIds(
    ids
      .filter((id) => id.startsWith(COMMUNITY_CAMPAIGN_PREFIX))
      .map((id) => id.slice(COMMUNITY_CAMPAIGN_PREFIX.length)),
  );

export function createCommunityRecentWorlds(deps: CommunityRecentWorldsDeps): CommunityRecentWorlds {
  const own = deps.campaigns ? CAMPAIGNS : WORLDS;
  const ownerKey = () => playerKey(own, deps);
  const write = (list: string, ids: string[]) => writeJson(deps.storage, playerKey(list, deps), ids);

  function read(list: string): string[] {
    const stored = readJson(deps.storage, playerKey(list, deps));
    return Array.isArray(stored) ? stored.filter((id) => typeof id === 'string').map((id) => id.trim()) : [];
  }

  /** Campaigns that were once filed among the worlds move to their own list on the way. */
  function idsOf(list: string): string[] {
    const [worlds, finished] = [read(WORLDS), read(FINISHED_WORLDS)];
    const misplaced = campaignIdsAmong([...worlds, ...finished]);
    const campaigns = validIds(read(CAMPAIGNS), misplaced);
    if (misplaced.length && write(CAMPAIGNS, campaigns)) {
      write(WORLDS, validIds(worlds));
      write(FINISHED_WORLDS, validIds(finished));
    }
    return list === CAMPAIGNS ? campaigns : validIds(worlds, finished);
  }

  return {
    ownerKey,
    all: () => idsOf(own),
    order: (publicIds) =>
      idsOf(own)
        .filter((id) => publicIds?.has(id) ?? true)
        .slice(0, MOST_SHOWN),
    remember(worldId, expectedOwner = ownerKey()) {
      if (expectedOwner !== ownerKey()) return;
      const given = worldId.trim();
      const [campaignId] = campaignIdsAmong([given]);
      const [list, id] = campaignId ? [CAMPAIGNS, campaignId] : [own, given];
      if (isCatalogueId(id)) write(list, validIds([id], idsOf(list)));
    },
  };
}
