import type { WorldEntry } from '../campaign/campaign-data-types';
import type { OnlineWorldRun } from '../game/stage/world-run-content';
import type { Challenge, ChallengeContent } from '../rules/wire/challenge';
import {
  buildCommunityCampaignRun,
  communityRunData,
  type LocalizeText,
  type RunnableCampaign,
} from './runs/campaign-run';

interface PublishedWorld extends WorldEntry {
  contentRevision?: number;
  creatorName?: string;
}

interface CatalogueAnswer {
  ok?: boolean;
  world?: PublishedWorld;
  campaign?: RunnableCampaign & { worlds?: PublishedWorld[] };
}

export interface CommunityMatchContentLoaderDeps {
  /** The match is running: no sign-in may open over it. */
  fetch(url: string, options: { cache: RequestCache; authInteractive: false }): Promise<Response>;
  apiUrl: string;
  localizedText: LocalizeText;
}

export interface CommunityMatchContentLoader {
  /** Fails unless the published content is still what the players agreed on. */
  load(challenge: Challenge): Promise<OnlineWorldRun>;
}

const isUnchanged = (content: ChallengeContent, worlds: readonly (PublishedWorld | undefined)[]): boolean =>
  worlds.length === content.worlds.length &&
  content.worlds.every((agreed, index) => {
    const world = worlds[index];
    return (
      world?.worldId === agreed.worldId &&
      world.userId === agreed.userId &&
      world.contentRevision === agreed.revision &&
      world.levels?.length === agreed.levelCount
    );
  });

export function createCommunityMatchContentLoader(
  deps: CommunityMatchContentLoaderDeps,
): CommunityMatchContentLoader {
  let latest: { key: string; run: Promise<OnlineWorldRun> } | null = null;

  function campaignRun(campaign: RunnableCampaign, chosenId: string | undefined): OnlineWorldRun {
    const chosen = campaign.worlds?.find(({ worldId }) => worldId === chosenId);
    if (chosenId && !chosen) throw new Error('Invalid campaign world');
    const run = buildCommunityCampaignRun(campaign, deps.localizedText);
    return chosen ? { ...run, data: communityRunData([chosen]) } : run;
  }

  const worldRun = (world: PublishedWorld, { gameMode }: Challenge): OnlineWorldRun => ({
    worldId: world.worldId,
    name: deps.localizedText(world.name),
    creatorName: world.creatorName,
    isCommunity: true,
    isCommunityJourney: gameMode === 'versus',
    data: communityRunData([world]),
  });

  async function fetchRun(challenge: Challenge, content: ChallengeContent): Promise<OnlineWorldRun> {
    const isCampaign = content.type === 'campaign';
    const route = isCampaign ? '/campaigns/public?campaignId=' : '/worlds/public?worldId=';
    const response = await deps.fetch(deps.apiUrl + route + encodeURIComponent(content.id), {
      cache: 'no-store',
      authInteractive: false,
    });
    const { ok, world, campaign }: CatalogueAnswer = (await response.json()) ?? {};
    if (response.ok && ok === true && isUnchanged(content, isCampaign ? (campaign?.worlds ?? []) : [world])) {
      if (isCampaign && campaign) return campaignRun(campaign, challenge.match?.world.communityWorldId);
      if (world) return worldRun(world, challenge);
    }
    throw new Error('Cooperative content changed or is unavailable');
  }

  return {
    async load(challenge) {
      const { id, content, gameMode, match } = challenge;
      if (!content || (gameMode !== 'coop' && gameMode !== 'versus'))
        throw new Error('Invalid multiplayer content');
      const key = JSON.stringify([id, content, match?.world.communityWorldId]);
      if (latest?.key === key) return latest.run;
      const own = { key, run: fetchRun(challenge, content) };
      latest = own;
      try {
        return await own.run;
      } catch (error) {
        if (latest === own) latest = null;
        throw error;
      }
    },
  };
}
