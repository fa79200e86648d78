import type { LocalizedContent } from '../../campaign/campaign-data-types';
import type { WorldArtRecord } from '../../game/render/world-asset-resolver';
import type { OpenControllerFriendlyFile } from '../../input/gamepad/controller-file-runtime';
import type { BodyPoint } from '../../runtime/logical-viewport';
import type { FetchWorlds } from '../persistence/world-requests';

export type CampaignCoverMode = 'auto' | 'custom' | 'generic';
export type CampaignStep = 'info' | 'worlds' | 'details';
export type CampaignListSide = 'available' | 'selected';

export interface UserCampaign {
  campaignId: string;
  name?: LocalizedContent;
  description?: LocalizedContent;
  endingText?: LocalizedContent;
  /** In the order of play. */
  worldIds?: readonly string[];
  coverMode?: CampaignCoverMode;
  coverKey?: string | null;
  userId?: string;
  /** Another designer's campaign, which an administrator sees. */
  moderation?: boolean;
}

/** A world of the designer's own list, or of the catalogue. */
export interface CampaignWorld extends WorldArtRecord {
  name?: LocalizedContent;
  creatorName?: string;
  levelCount?: number;
  levels?: readonly unknown[];
  isPublic?: boolean;
  approved?: boolean;
}

export interface CataloguePage {
  worlds: readonly CampaignWorld[];
  busy: boolean;
  hasMore: boolean;
  error: unknown;
  query: string;
}

/** What the picker needs of the community's client of public worlds. */
export type CreateCatalogueClient = (options: {
  fetch: FetchWorlds;
  apiUrl: string;
  signal: AbortSignal;
  seed: CampaignWorld[];
  onChange(page: CataloguePage): void;
}) => {
  loadMore(): unknown;
  search(text: string, options?: { immediate?: boolean }): unknown;
  ensure(ids: string[]): Promise<unknown>;
  get(id: string): CampaignWorld | null | undefined;
  release(): void;
};

export interface EditorCampaignsDeps {
  document: Document;
  translate(key: string): string;
  fetchWorlds: FetchWorlds;
  /** Ends in "/editor/worlds". */
  apiUrl: string;
  assetUrl(key: string): string;
  /** A content text in the player's language. */
  worldName(text: unknown): string;
  mapUrl?(world: CampaignWorld): string;
  /** Without it, nothing is dragged and nothing slides. */
  clientToBodyPoint?(clientX: number, clientY: number): BodyPoint;
  openFile?: OpenControllerFriendlyFile;
  createPublicWorldsClient: CreateCatalogueClient;
  /** Selects the approved category and loads the worlds list again. */
  reload(): unknown;
}

/** What the parts of one opening of the dialog share. */
export interface CampaignDialogState {
  /** The chosen worlds' ids. The picker changes the list in place. */
  readonly selected: string[];
  step: CampaignStep;
  /** A save or a delete is under way. */
  busy: boolean;
  /** It has been under way for so long that the designer need wait no more. */
  overdue: boolean;
  /** Aborted when this opening closes. */
  readonly signal: AbortSignal;
}
