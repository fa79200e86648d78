import type { CampaignData } from '../../campaign/campaign-data-types';
import type { WorldArtRecord } from '../render/world-asset-resolver';

/** A world that isn't the official campaign's: a community's, the editor's, or one that two play. */
export interface OnlineWorldRun extends WorldArtRecord {
  creatorName?: string | null;
  mapUrl?: string | null;
  accent?: string | null;
  isCommunityCampaign?: boolean;
  /** A versus match that goes through a community world's levels. */
  isCommunityJourney?: boolean;
  campaignId?: string | null;
  endingText?: unknown;
  data?: CampaignData | null;
}

/** What the current run plays. Read its fields when they are needed: each run sets them anew. */
export interface WorldRunContent {
  /** The official campaign; outlasts the runs. Null until it has loaded. */
  campaignData: CampaignData | null;
  /** Null in the official campaign, survival, deathmatch and the boss encounter. */
  onlineWorld: OnlineWorldRun | null;
  communityCampaign: OnlineWorldRun | null;
  levelsCompletedThisRun: number;
  beginRun(onlineWorld?: OnlineWorldRun | null): void;
  clearOnlineWorld(): void;
  /** Where the level being played comes from. */
  activeData(): CampaignData | null;
}

export function createWorldRunContentState(): WorldRunContent {
  const content: WorldRunContent = {
    campaignData: null,
    onlineWorld: null,
    communityCampaign: null,
    levelsCompletedThisRun: 0,
    beginRun(onlineWorld = null) {
      const isCampaign = onlineWorld?.isCommunityCampaign || onlineWorld?.isCommunityJourney;
      content.onlineWorld = onlineWorld;
      content.communityCampaign = isCampaign ? onlineWorld : null;
      content.levelsCompletedThisRun = 0;
    },
    clearOnlineWorld() {
      content.onlineWorld = null;
      content.communityCampaign = null;
    },
    activeData: () => content.onlineWorld?.data || content.campaignData,
  };
  return content;
}
