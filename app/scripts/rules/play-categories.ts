/** In the order in which they are sent. */
export const GAMEPLAY_STATS_CATEGORIES = [
  'campaign',
  'practice',
  'community',
  'survival',
  'coop',
  'classic',
  'versusCampaign',
  'versusDuel',
  'versusDeathmatch',
] as const;
export type GameplayStatsCategory = (typeof GAMEPLAY_STATS_CATEGORIES)[number];

export const GAMEPLAY_STATS_MAX_UPDATE_SECONDS = 300;
