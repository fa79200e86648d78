import type { MissionLinkSize } from '../../outcome/types';

export interface PreviewPoint {
  x: number;
  y: number;
}

/** How a pair, trio or quartet plays. */
export interface LinkPreviewOptions {
  /** Both co-op players contribute to the link. */
  teamLink?: boolean;
  /** How long the board stays as it is after the link. */
  pauseSeconds?: number;
  /** Where the blocks begin to break, in pixels of the canvas. */
  onMatch?(point: PreviewPoint): void;
  /** Plays once and then calls back; absent, it plays for ever. */
  onComplete?(): void;
}

export interface ComboPreviewOptions {
  comboSize?: number;
  teamCombo?: boolean;
  showComboText?: boolean;
}

/** What a preview shows. Without anything, a pair. */
export interface MissionPreviewState extends LinkPreviewOptions, ComboPreviewOptions {
  type?: 'pair' | 'block' | 'combo';
  linkSize?: MissionLinkSize;
  /** With the type "block", the block that is linked. */
  blockId?: string;
}
