import { type FetchWorlds, readAnswer } from '../persistence/world-requests';
import type { CampaignCoverMode, UserCampaign } from './types';

export interface CampaignBody {
  name: string;
  description: string;
  endingText: string;
  language: string;
  worldIds: readonly string[];
  coverMode: CampaignCoverMode;
  /** A data address, only when a picture was just chosen. */
  cover?: string;
  /** The same for each try of one creation: an earlier one may have made the campaign, and its answer been lost. */
  requestId?: string;
}

const NOT_FOUND = 404;
const REFUSAL_KEYS = new Map<unknown, string>([
  ['CAMPAIGN_TOO_MANY_WORLDS', 'campaigns.maximumWorlds'],
  ['EDITOR_CHANGED', 'campaigns.changed'],
  ['CAMPAIGN_WORLDS_UNAVAILABLE', 'campaigns.changed'],
  ['TEXT_MODERATION_REJECTED', 'campaigns.textRejected'],
  ['MODERATION_UNAVAILABLE', 'campaigns.moderationUnavailable'],
  ['TRANSLATION_UNAVAILABLE', 'campaigns.translationUnavailable'],
  ['CAMPAIGN_COVER_UNAVAILABLE', 'campaigns.coverGenerationError'],
  ['INVALID_CAMPAIGN_COVER', 'campaigns.imageError'],
  ['IMAGE_MODERATION_REJECTED', 'campaigns.imageError'],
]);

export const publicWorldsUrl = (apiUrl: string): string =>
  apiUrl.replace(/\/editor\/worlds\/?$/, '/worlds/public');

function campaignUrl(apiUrl: string, campaign: UserCampaign | null): string {
  const campaigns = apiUrl.replace(/\/worlds\/?$/, '/campaigns');
  if (!campaign) return campaigns;
  const owner =
    campaign.moderation && campaign.userId ? `?userId=${encodeURIComponent(campaign.userId)}` : '';
  return `${campaigns}/${encodeURIComponent(campaign.campaignId)}${owner}`;
}

/** Creates or changes a campaign; deletes it without a body. Answers the text key of a failure, else null. */
export async function sendCampaign(
  service: { fetchWorlds: FetchWorlds; apiUrl: string },
  campaign: UserCampaign | null,
  body: CampaignBody | null,
): Promise<string | null> {
  const request = body
    ? { method: campaign ? 'PUT' : 'POST', body: JSON.stringify(body) }
    : { method: 'DELETE' };
  try {
    const response = await service.fetchWorlds(campaignUrl(service.apiUrl, campaign), {
      ...request,
      headers: { 'Content-Type': 'application/json' },
    });
    // Gone already: the answer to an earlier try was lost.
    if (response.ok || (!body && response.status === NOT_FOUND)) return null;
    return REFUSAL_KEYS.get((await readAnswer(response)).code) ?? 'campaigns.error';
  } catch {
    return 'campaigns.error';
  }
}
