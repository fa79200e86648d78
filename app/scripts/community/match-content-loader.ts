/*
 * Fetches the published world or campaign that a match was agreed on, checks it against the agreed
 * record and turns it into a playable run. A load first looks for a run kept under the same key.
 * Otherwise it asks the catalogue, repeats requests whose answers got lost, compares the worlds
 * one by one and only then builds the run. One promise is kept per loader: callers with the same
 * key share it, and a failure clears it.
 */
import type { WorldEntry } from '../campaign/campaign-data-types';
import type { OnlineWorldRun } from '../game/stage/world-run-content';
import type { Challenge, ChallengeContent } from '../rules/wire/challenge';
import type { RuntimeEnvironment } from '../runtime/runtime-environment-types';
import { withinTime } from '../runtime/time-limit';
import { waitForSocialRetry } from '../versus/stream/socket/social-retry';
import {
  buildCommunityCampaignRun,
  communityRunData,
  type LocalizeText,
  type RunnableCampaign,
} from './runs/campaign-run';

/** With their waits, about as long as a match waits for a player. */
const ATTEMPTS = 5;
/**
 * Holds for one attempt, with the reading of the body; the pauses between attempts come on top.
 */
const ANSWER_WITHIN_MS = 10_000;
const UNAVAILABLE = 'Cooperative content changed or is unavailable';

interface PublishedWorld extends WorldEntry {
  contentRevision?: number;
  creatorName?: string;
}

interface CatalogueAnswer {
  ok?: boolean;
  world?: PublishedWorld;
  campaign?: RunnableCampaign & { worlds?: PublishedWorld[] };
}

export interface CommunityMatchContentLoaderDeps
  extends Pick<RuntimeEnvironment, 'startTimeout' | 'cancelTimeout'> {
  /** The match is running: no sign-in may open over it. */
  fetch(
    url: string,
    options: { cache: RequestCache; authInteractive: false; signal: AbortSignal },
  ): Promise<Response>;
  apiUrl: string;
  localizedText: LocalizeText;
}

export interface CommunityMatchContentLoader {
  /** Fails unless the published content is still what the players agreed on. */
  load(challenge: Challenge): Promise<OnlineWorldRun>;
}

/**
 * Order counts: worlds are compared index by index, so the same two worlds swapped are a change. A
 * world missing from the answer fails at its id, before its other fields are read.
 */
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
  // Holds the promise and not its result, so that a second load during the fetch joins it. A load
  // with another key takes its place.
  let latest: { key: string; run: Promise<OnlineWorldRun> } | null = null;

  function campaignRun(campaign: RunnableCampaign, chosenId: string | undefined): OnlineWorldRun {
    const chosen = campaign.worlds?.find(({ worldId }) => worldId === chosenId);
    if (chosenId && !chosen) throw new Error('Invalid campaign world');
    const run = buildCommunityCampaignRun(campaign, deps.localizedText);
    // The run keeps the campaign's other fields, but its data shrinks to the chosen world: of a
    // and b with b chosen, only b is left.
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

  const ask = ({ type, id }: ChallengeContent): Promise<CatalogueAnswer> =>
    withinTime(deps, ANSWER_WITHIN_MS, async (signal) => {
      const route = type === 'campaign' ? '/campaigns/public?campaignId=' : '/worlds/public?worldId=';
      const response = await deps.fetch(deps.apiUrl + route + encodeURIComponent(id), {
        cache: 'no-store',
        authInteractive: false,
        signal,
      });
      // The status travels on the error, for waitForSocialRetry to judge by: the tests expect
      // another request after a 503 and none after a 404.
      if (!response.ok) throw Object.assign(new Error(UNAVAILABLE), { status: response.status });
      return (await response.json()) ?? {};
    });

  /** One lost answer would hold up the others, and then cost the player the match. */
  async function insist(content: ChallengeContent): Promise<CatalogueAnswer> {
    for (let attempt = 1; ; attempt += 1) {
      try {
        return await ask(content);
      } catch (error) {
        // Attempts count from 1, retries from 0: attempts 1 to 4 pass 0 to 3, and the fifth
        // failure is thrown without a wait.
        const isWorthMore = attempt < ATTEMPTS && (await waitForSocialRetry(deps, attempt - 1, error));
        if (!isWorthMore) throw error;
      }
    }
  }

  async function fetchRun(challenge: Challenge, content: ChallengeContent): Promise<OnlineWorldRun> {
    const isCampaign = content.type === 'campaign';
    const { ok, world, campaign } = await insist(content);
    // This check stands outside the retries: content that did arrive but has changed is refused at
    // once.
    if (ok === true && isUnchanged(content, isCampaign ? (campaign?.worlds ?? []) : [world])) {
      if (isCampaign && campaign) return campaignRun(campaign, challenge.match?.world.communityWorldId);
      if (world) return worldRun(world, challenge);
    }
    throw new Error(UNAVAILABLE);
  }

  return {
    async load(challenge) {
      const { id, content, gameMode, match } = challenge;
      if (!content || (gameMode !== 'coop' && gameMode !== 'versus'))
        throw new Error('Invalid multiplayer content');
      const key = JSON.stringify([id, content, match?.world.communityWorldId]);
      if (latest?.key === key) return latest.run;
      const own = { key, run: fetchRun(challenge, content) };
      // Set before the first await, or two loads in a row would both fetch.
      latest = own;
      try {
        return await own.run;
      } catch (error) {
        // A load with another key may have taken the place meanwhile, and its run must stay.
        if (latest === own) latest = null;
        throw error;
      }
    },
  };
}
