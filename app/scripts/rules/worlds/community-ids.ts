/** The ids under which the community's worlds and campaigns are filed. */

/** A community campaign's board is this and the campaign's id. */
export const COMMUNITY_CAMPAIGN_PREFIX = 'community-campaign:';

const CATALOGUE_ID = /^[\p{L}\p{N}_-]{1,100}$/u;

/** A score id is none: it holds a colon. */
export const isCatalogueId = (id: string): boolean => CATALOGUE_ID.test(id);

/** Stands for a campaign wherever a world's id is expected: records, ratings, play time. */
export const communityCampaignScoreId = (campaignId: string): string =>
  `${COMMUNITY_CAMPAIGN_PREFIX}${campaignId}`;

/** The level key that counts a campaign's started and finished runs. */
export const communityCampaignTelemetryKey = (campaignId: string): string =>
  `user:${communityCampaignScoreId(campaignId)}:g0`;
