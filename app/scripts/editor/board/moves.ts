import { editorCellType } from '../../rules/authored-cell-rules';
import { STEEL_BLOCK_TYPE } from '../../rules/block-table';
import { EDITOR_SECRET_MIN_ROW, EDITOR_SECRET_REWARD_ROW } from '../document/limits';
import { cellPosition } from '../document/records';
import type { EditorBoard, EditorCell } from '../document/types';
import { positionKey } from '../grid/cells';
import { editorBlackHoleLayoutIsClear } from './black-hole-layout';

/** The board on which a move must fit. */
export interface BoardLimits {
  rows: number;
  cols: number;
  canPlaceAtRow(row: number): boolean;
  secretMode: boolean;
}

export interface MoveLimits extends BoardLimits {
  /** The level's other layout: the starting board beneath a secret, or the secret over the starting board. */
  otherCells: EditorBoard;
}

/** Null where the move doesn't fit; `moved` is false where there was nothing to move. */
export type MovePlan = { cells: EditorBoard; moved: boolean } | null;

export const fitsBoard = (row: number, col: number, limits: BoardLimits): boolean =>
  row >= 0 && row < limits.rows && col >= 0 && col < limits.cols && limits.canPlaceAtRow(row);

const isSteel = (value: EditorCell): boolean => editorCellType(value) === STEEL_BLOCK_TYPE;

/** Steel never makes room for the pattern of a secret, whichever of the two comes second. */
function blocksSecret(target: string, value: EditorCell, { secretMode, otherCells }: MoveLimits): boolean {
  const other = otherCells[target];
  return other !== undefined && isSteel(secretMode ? other : value);
}

/** `targetRow` answers null for a row that may not make the move. */
function planMove(
  cells: EditorBoard,
  positions: readonly string[],
  targetRow: (row: number) => number | null,
  dc: number,
  limits: MoveLimits,
): MovePlan {
  const moving = new Set(positions);
  const entries = Object.entries(cells);
  const movers = entries.filter(([position]) => moving.has(position));
  if (movers.length === 0) return { cells, moved: false };

  const next = Object.fromEntries(entries.filter(([position]) => !moving.has(position)));
  for (const [position, value] of movers) {
    const { row, col } = cellPosition(position);
    const toRow = targetRow(row);
    if (toRow === null || !fitsBoard(toRow, col + dc, limits)) return null;
    const target = positionKey(toRow, col + dc);
    if (next[target] !== undefined || blocksSecret(target, value, limits)) return null;
    next[target] = value;
  }
  return editorBlackHoleLayoutIsClear(next, limits.rows, limits.cols) ? { cells: next, moved: true } : null;
}

const isRewardRow = (row: number, { secretMode }: MoveLimits) =>
  secretMode && row === EDITOR_SECRET_REWARD_ROW;

/** Moves these positions. A secret's reward among them allows only a move sideways. */
export function planEditorAreaMove(
  cells: EditorBoard,
  positions: readonly string[],
  dr: number,
  dc: number,
  limits: MoveLimits,
): MovePlan {
  const targetRow = (row: number) => (dr !== 0 && isRewardRow(row, limits) ? null : row + dr);
  return planMove(cells, positions, targetRow, dc, limits);
}

/** Moves everything. A secret's rewards stay in their lane and follow only sideways. */
export function planEditorBoardMove(
  cells: EditorBoard,
  dr: number,
  dc: number,
  limits: MoveLimits,
): MovePlan {
  const targetRow = (row: number) => {
    if (isRewardRow(row, limits)) return row;
    return limits.secretMode && row + dr < EDITOR_SECRET_MIN_ROW ? null : row + dr;
  };
  return planMove(cells, Object.keys(cells), targetRow, dc, limits);
}
