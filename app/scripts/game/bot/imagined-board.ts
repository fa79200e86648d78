import { isFixedEditorBlockType } from '../../rules/block-table';
import { normalizedRotation } from '../board/board-interaction';
import { isLinkingCell } from '../board/matching/match-rules';
import type { BlockType, BoardCell, Grid, GridSlot } from '../board/types';
import { countLikeRuns } from './like-runs';

/** A board to try things out on. It shares its cells with the original: nobody changes them. */
export const cloneBoard = (board: Grid): Grid => board.map((cells) => cells.slice());

/** Undefined beyond the board's edge. An index out of range would slow every later reading down. */
export function slotAt(board: Grid, row: number, col: number): GridSlot | undefined {
  if (row < 0 || row >= board.length) return undefined;
  const cells = board[row];
  return col < 0 || col >= cells.length ? undefined : cells[col];
}

/** A block on a board that nobody sees, so it has no scene object. */
export const imaginedCell = (type: BlockType, _rotation = 0): BoardCell =>
  ({ type, _rotation, fixed: isFixedEditorBlockType(type) }) as BoardCell;

/** It shares the other rows with the original: clone it before changing it. */
export function boardWithPlacement(
  board: Grid,
  row: number,
  col: number,
  type: BlockType,
  rotation = 0,
): Grid {
  const copy = board.slice();
  copy[row] = board[row].slice();
  copy[row][col] = imaginedCell(type, rotation);
  return copy;
}

/** Whether the cell links with blocks of this type that are turned this way, 0 to 359 degrees. */
export const linksWith = (cell: GridSlot | undefined, type: BlockType, rotation: number): boolean =>
  cell?.type === type && isLinkingCell(cell) && normalizedRotation(cell) === rotation;

/** Cells of the link that one more block would make there: 1 for none, 0 where no block fits. */
export function futureGroupSize(
  board: Grid,
  row: number,
  col: number,
  type: BlockType,
  _rotation = 0,
): number {
  if (board[row]?.[col] !== null) return 0;
  const rotation = normalizedRotation({ _rotation });
  return 1 + countLikeRuns(row, col, (r, c) => linksWith(slotAt(board, r, c), type, rotation)).cells;
}
