/** What the public catalogue tells of worlds and campaigns, and what its cards and pages leave for each other. */
import type { LocalizedContent, WorldEntry } from '../campaign/campaign-data-types';

interface Published {
  /** The creator's account. */
  userId?: string;
  name?: LocalizedContent;
  description?: LocalizedContent;
  creatorName?: string;
  /** Two letters. */
  creatorCountry?: string;
  /** The avatar's address, taken from the creator's public profile. */
  creatorPicture?: string;
  levelCount?: number;
  /** Came without boards or worlds: those come with the detail. */
  isSummary?: boolean;
}

export interface PublicWorld extends WorldEntry, Published {
  worldId: string;
  assetPack?: string;
  contentRevision?: number;
  isPublic?: boolean;
}

export interface PublicCampaign extends Published {
  campaignId: string;
  endingText?: LocalizedContent;
  coverKey?: string | null;
  /** The route, in order. */
  worldIds?: string[];
  /** The route's complete worlds; not in a summary. */
  worlds?: PublicWorld[];
}

export type CatalogEntry = PublicWorld | PublicCampaign;

/** The open page of one world or campaign. A page is current while the screen holds this very record. */
export interface CommunityDetailState {
  /** Of a campaign, its score id. */
  worldId: string;
  campaignId?: string;
  /** Of the card from which a campaign's page was opened. */
  instanceId?: string;
  /** From 1: the level whose practice button the keys have selected. */
  selectedLevel?: number;
  /** A practice game was started here, and its button gets the focus back. */
  practiceReturning?: boolean;
  /** True when the practice popover took the key. */
  handlePracticeKey?(event: KeyboardEvent): boolean;
  /** Something else comes before the page, which stays open behind it. */
  giveWay?(): void;
  stopLevelAutoScroll?(): void;
  /** Leads back to the campaign whose world this is, instead of to the lists. */
  returnToDetail?: () => void;
  /** The same page in the language that is spoken now. */
  redraw?(): void;
  refreshStats?(): unknown;
  refreshRatingEligibility?(): unknown;
  refreshRatingSummary?(): unknown;
}
