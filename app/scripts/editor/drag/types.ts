import type { BlockType } from '../../game/board/types';
import type { CellPlace } from '../grid/cells';

/** What travels with a dragged or selected block besides its type. */
export interface BlockDetails {
  brickColor?: string;
}

export type MaybeCell = HTMLElement | null | undefined;

export interface ClientPoint {
  clientX: number;
  clientY: number;
}

/** The selected block: what a click on an empty cell places. */
export interface SelectedBlockState {
  lastDraggedBlock: BlockType | null;
  lastDraggedDetails: BlockDetails | null;
  /** The colour last chosen for each of the two bricks. */
  brickColorByType: Record<BlockType, string | undefined>;
}

/** The fields of the editor's interaction state that drags read and write. */
export interface EditorDragState extends SelectedBlockState {
  /** Null for a drag from the palette. */
  dragSourceCell: CellPlace | null;
  dragFromGrid: boolean;
  draggingHiddenReward: boolean;
  /** A native drop has landed on a cell during this drag. */
  dropWasHandled: boolean;
  recentSuppressClickUntil: number;
}

export interface PointerDragPayload {
  /** The type that will land. */
  blockIdx: BlockType;
  details: BlockDetails | null;
  /** Null for a palette tile. */
  sourceCell: CellPlace | null;
  sourceElement: HTMLElement;
  /** The type is taken out of its cell, whose own block stays. */
  hiddenRewardSource: boolean;
}
