/*
 * Changes a board in place: sets the gravity of its obstacles, cuts it to a width or brings its
 * cells into saved form. Each pass walks a list of entries or keys taken beforehand, so it can
 * replace and delete cells on the way.
 */
import { authoredCellDetails } from '../../rules/authored-cell';
import { editorCellType, isStructuralObstacleType } from '../../rules/authored-cell-rules';
import { blockIndexToId } from '../../rules/block-table';
import { BOARD_ROWS } from '../../rules/board-tuning';
import { shortestCell, valueForSave } from './cell-codec';
import { cellPosition } from './records';
import type { EditorBoard } from './types';

const isStructuralCell = (value: unknown) => isStructuralObstacleType(editorCellType(value));

/** An obstacle falls exactly when it stands on another one. */
export function recomputeBoardGravity(board: EditorBoard = {}): void {
  for (const [key, value] of Object.entries(board)) {
    if (!isStructuralCell(value)) continue;
    const { row, col } = cellPosition(key);
    // The obstacle at 12,0 looks at 13,0. On the bottom row there is nothing below, so nothing
    // falls there.
    const falls = row + 1 < BOARD_ROWS && isStructuralCell(board[`${row + 1},${col}`]);
    if (falls === Boolean(authoredCellDetails(value)?.gravity)) continue;
    // A plain id or number has no details to spread and becomes a record with just its type.
    const cell = { ...authoredCellDetails(value), type: blockIndexToId(editorCellType(value)) };
    if (falls) cell.gravity = true;
    else delete cell.gravity;
    board[key] = shortestCell(cell);
  }
}

export function pruneBoard(board: EditorBoard, cols: number): void {
  for (const key of Object.keys(board)) {
    if (cellPosition(key).col >= cols) delete board[key];
  }
}

export function normalizeBoard(board: EditorBoard | undefined): void {
  if (!board) return;
  for (const [key, value] of Object.entries(board)) board[key] = valueForSave(value);
}
