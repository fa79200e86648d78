/*
 * Turns a published community campaign into a run that the game can play.
 * buildCommunityCampaignRun checks the campaign, localizes its texts and derives the score id,
 * while communityRunData marks the worlds as community content and gathers their boards into one
 * lookup. Neither changes the campaign it is given.
 */
import type { CampaignData, LocalizedContent, WorldEntry } from '../../campaign/campaign-data-types';
import type { OnlineWorldRun } from '../../game/stage/world-run-content';
import { communityCampaignScoreId } from '../../rules/worlds/community-ids';

const FEWEST_WORLDS = 2;

export type LocalizeText = (value: LocalizedContent | undefined) => string;

/** What a run needs of a published campaign. */
export interface RunnableCampaign {
  campaignId?: string;
  name?: LocalizedContent;
  endingText?: LocalizedContent;
  creatorName?: string;
  worlds?: readonly WorldEntry[];
}

/** The worlds as a level source, with their boards by "<world id>:<level id>". */
export function communityRunData(worlds: readonly WorldEntry[]): CampaignData {
  // A world "a" with a board for level "1" gives the key "a:1". Where two keys are equal, the
  // later board wins.
  const boards = worlds.flatMap(({ worldId, cells }) =>
    Object.entries(cells ?? {}).map(([levelId, board]) => [`${worldId}:${levelId}`, board] as const),
  );
  return {
    worlds: worlds.map((world) => ({ ...world, isCommunity: true })),
    cells: Object.fromEntries(boards),
  };
}

export function buildCommunityCampaignRun(
  campaign: RunnableCampaign,
  localizedText: LocalizeText,
): OnlineWorldRun {
  const { campaignId, worlds = [] } = campaign;
  // One world without an id or without levels rules out the whole campaign.
  const playable =
    worlds.length >= FEWEST_WORLDS && worlds.every((world) => world.worldId && world.levels?.length);
  if (!campaignId || !playable) throw new Error('Invalid community campaign');
  return {
    campaignId,
    worldId: communityCampaignScoreId(campaignId),
    name: localizedText(campaign.name),
    endingText: localizedText(campaign.endingText),
    creatorName: campaign.creatorName,
    isCommunity: true,
    isCommunityCampaign: true,
    data: communityRunData(worlds),
  };
}
