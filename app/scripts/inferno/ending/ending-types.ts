import type { CampaignRunRecord } from './campaign-endgame-stats';

export interface EndingRanking {
  rank: number | null;
  /** The share of started runs that came this far, from 0.1 to 100. */
  completionPercent: number | null;
}

export interface EndingItem {
  id: string;
  label: string;
  src: string;
  acquired: number;
}

/** One family of cards. */
export interface EndingCard {
  id: string;
  label: string;
  src: string;
  count: number;
}

export interface EndingLegend {
  id: string;
  label: string;
  src: string;
  /** Its picture as long as nobody has caught it. */
  mysterySrc: string;
  captured: boolean;
  /** The boss himself. */
  inferno: boolean;
}

export interface EndingWorld {
  name: string;
  src: string;
}

/** All that the ending pages tell. */
export interface EndingData extends EndingRanking {
  score: number;
  stats: CampaignRunRecord;
  items: readonly EndingItem[];
  cards: readonly EndingCard[];
  /** None in a community campaign. */
  legends?: readonly EndingLegend[];
  worldMaps: readonly EndingWorld[];
  runDurationSeconds: number | null;
  totalPlaySeconds: number | null;
  /** For numbers. */
  locale: string;
  communityCampaign?: boolean;
  /** What the creator says at the end. */
  endingText?: string;
  coverUrl?: string;
}
