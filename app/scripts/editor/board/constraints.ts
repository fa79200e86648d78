/*
 * Answers whether a block may be put at a place, judged by its neighbours, by a skull above or
 * below it and by potions elsewhere on the board. The placement checks read the board through
 * `valueAt`, so a dragged block does not get in its own way. Nothing here changes the board.
 */
import type { BlockType } from '../../game/board/types';
import { cellHiddenRewardType, cellMysteryTargetType, editorCellType } from '../../rules/authored-cell-rules';
import {
  isBoardCollectibleType,
  isFixedEditorBlockType,
  MISTERY_TYPE,
  POTION_TYPE,
  SKULL_TYPE,
  UNKNOWN_BLOCK_TYPE,
} from '../../rules/block-table';
import { BOARD_ROWS } from '../../rules/board-tuning';
import type { EditorBoard } from '../document/types';
import { type CellPlace, positionKey } from '../grid/cells';

/** A block that is about to be put on a board. */
export interface Placement {
  cells: EditorBoard;
  row: number;
  col: number;
  blockType: BlockType;
  /** Where a dragged block comes from; counts as empty. */
  sourceCell?: CellPlace | null;
}

/**
 * Both kinds of exception apply together: a cell named by either is skipped, whether its potion is
 * placed or hidden.
 */
export interface PotionSearch {
  cells: EditorBoard;
  exceptPosition?: string;
  exceptPositions?: readonly string[];
}

const NEIGHBOUR_STEPS = [
  [-1, 0],
  [1, 0],
  [0, -1],
  [0, 1],
] as const;

function valueAt({ cells, sourceCell }: Placement, row: number, col: number) {
  // Reads the dragged block's old cell and rows outside the board as empty. Columns are not
  // checked here, since the width is not part of a placement.
  const isSource = sourceCell?.r === row && sourceCell.c === col;
  return isSource || row < 0 || row >= BOARD_ROWS ? undefined : cells[positionKey(row, col)];
}

/** A mystery block counts as what it is forced to become. */
export function touchesMatchingNeighbour(placement: Placement & { columns: number }): boolean {
  const { row, col, blockType, columns } = placement;
  return NEIGHBOUR_STEPS.some(([dr, dc]) => {
    // The width comes from the caller, and cells beyond it do not count as neighbours.
    if (col + dc < 0 || col + dc >= columns) return false;
    const value = valueAt(placement, row + dr, col + dc);
    const type = editorCellType(value);
    // A bomb beside a mystery block with the target bomb matches; beside a plain mystery block it
    // does not.
    return type === blockType || (type === MISTERY_TYPE && cellMysteryTargetType(value) === blockType);
  });
}

export const usesGravityRules = (type: BlockType): boolean =>
  Number.isInteger(type) && type !== UNKNOWN_BLOCK_TYPE && !isFixedEditorBlockType(type);

/**
 * Collectibles fall too, yet may rest on a skull.
 */
const weighsOnSkull = (type: BlockType): boolean => usesGravityRules(type) && !isBoardCollectibleType(type);

/** No falling block may start right on a skull, whichever of the two comes first. */
export function conflictsWithSkullSupport(placement: Placement): boolean {
  const { row, col, blockType } = placement;
  const typeAt = (otherRow: number) => editorCellType(valueAt(placement, otherRow, col));
  // A bomb for row 7 looks for a skull in row 8, and a skull for row 8 looks for a falling block
  // in row 7. Both orders of placing are refused alike.
  return (
    (weighsOnSkull(blockType) && typeAt(row + 1) === SKULL_TYPE) ||
    (blockType === SKULL_TYPE && weighsOnSkull(typeAt(row - 1)))
  );
}

/** Placed or hidden. */
export const hasOtherPotion = ({ cells, exceptPosition, exceptPositions = [] }: PotionSearch): boolean =>
  Object.entries(cells).some(
    ([position, value]) =>
      position !== exceptPosition &&
      !exceptPositions.includes(position) &&
      (editorCellType(value) === POTION_TYPE || cellHiddenRewardType(value) === POTION_TYPE),
  );
