import type { CommunityDetailState } from './catalog-types';

/** The community's screen. It loads when it is first opened, and each visit has objects of its own. */
export interface CommunitySlot {
  /** The open page of one world or campaign. */
  readonly detailState: CommunityDetailState | null;
  open(): Promise<void>;
  close(): unknown;
  /** For whoever opens something else: an opening that still loads never shows, and nothing of a page lies over that. */
  cancelPending(): void;
  /** Back to the list, unless `restore` is false. */
  closeDetail(options?: { restore?: boolean }): void;
  refreshDetail(): void;
  /** After a change of player, profile or language. */
  refreshReader(): void;
}
