/*
 * Decides whether an unknown value is a solo game that can be resumed, and whether the board is at
 * rest enough for a checkpoint. The record is checked from the outside in: version and mode, then
 * the run state and the column count, and last the grid, the falling piece and the black holes,
 * which are measured against that count. Each check answers false on a wrong shape. The meaning of
 * single fields is left to the helpers from `saved-fields`.
 */
import { BOARD_ROWS } from '../../../rules/board-tuning';
import { isRecord } from '../../../rules/is-record';
import type { BoardCell } from '../../board/types';
import { boardType, cellData, cellVisual, runState } from './saved-fields';
import type { SavedCell, SavedRunState, SoloSave } from './types';

const MIN_COLS = 3;
const MAX_COLS = 12;

const isAbsent = (value: unknown): value is null | undefined => value === null || value === undefined;
/**
 * `Number.isInteger` converts nothing, so '3', NaN and 3.5 are refused before the range is looked
 * at. Both ends belong to the range.
 */
const isIntegerIn = (value: unknown, from: number, to: number): value is number =>
  Number.isInteger(value) && (value as number) >= from && (value as number) <= to;
const isFiniteNumber = (value: unknown): value is number => Number.isFinite(value);

function isOccupiedCell(cell: unknown): cell is SavedCell {
  if (!isRecord(cell) || !boardType(cell.type)) return false;
  const { data, visual } = cell;
  if (!isRecord(data) || !cellData(data) || !cellVisual(visual)) return false;
  // The type may also lie among the cell's own fields. If it does, both have to agree, or the cell
  // would be two blocks at once.
  return isAbsent(data.type) || data.type === cell.type;
}

function isGrid(grid: unknown, cols: number): boolean {
  // An empty slot has to be null. An undefined one, as in a list with gaps, is refused.
  const isSlot = (cell: unknown) => cell === null || isOccupiedCell(cell);
  const isRow = (row: unknown) => Array.isArray(row) && row.length === cols && row.every(isSlot);
  return Array.isArray(grid) && grid.length === BOARD_ROWS && grid.every(isRow);
}

function isPiece(piece: unknown, cols: number): boolean {
  if (!isOccupiedCell(piece)) return false;
  const { row, col, vy } = piece.data;
  // The fields of a plain record are unknown, so the place is checked here: with 6 columns, `col`
  // runs from 0 to 5.
  return isIntegerIn(row, 0, BOARD_ROWS - 1) && isIntegerIn(col, 0, cols - 1) && isFiniteNumber(vy);
}

function isHole(hole: unknown, cols: number): boolean {
  if (!isRecord(hole) || !isRecord(hole.bounds)) return false;
  const { row, col, size, elapsedMs, absorbed, bounds } = hole;
  if (!isIntegerIn(row, 0, BOARD_ROWS - 1) || !isIntegerIn(col, 0, cols - 1)) return false;
  // The size has to be known as good before the bounds, whose limits are worked out from it. On 6
  // columns, a hole of size 2 may have `left` up to 4, and `right` must be `left` + 1.
  if (!isIntegerIn(size, 1, Math.min(BOARD_ROWS, cols))) return false;
  if (!isFiniteNumber(elapsedMs) || elapsedMs < 0 || !isFiniteNumber(absorbed)) return false;
  const { top, left, bottom, right } = bounds;
  return (
    isIntegerIn(top, 0, BOARD_ROWS - size) &&
    isIntegerIn(left, 0, cols - size) &&
    bottom === top + size - 1 &&
    right === left + size - 1
  );
}

const isRunState = (state: unknown): state is SavedRunState => runState(state);

/** Whether a game can be taken up again from this record. */
export function validSoloSave(save: unknown): save is SoloSave {
  if (!isRecord(save) || save.version !== 1) return false;
  if (save.mode !== 'campaign' && save.mode !== 'survival') return false;
  if (!isFiniteNumber(save.savedAt) || !isRecord(save.worldRef)) return false;
  const { state, board } = save;
  // The order counts: state and column count are narrowed here, and the lines below rely on both.
  if (!isRunState(state) || !isRecord(board) || !isIntegerIn(board.cols, MIN_COLS, MAX_COLS)) return false;
  // An absent flag is accepted. A present one has to say the same as the mode, so true in a
  // campaign record is refused.
  if (state.survivalMode !== undefined && state.survivalMode !== (save.mode === 'survival')) return false;
  const { cols, grid, current } = board;
  const holes = state.boardEffects?.holes ?? [];
  return isGrid(grid, cols) && isPiece(current, cols) && holes.every((hole) => isHole(hole, cols));
}

/** Whether no turn of the board is under way, and nothing still falls after one. */
export function boardFlipCheckpointReady(active: boolean, grid: unknown): boolean {
  // A grid that isn't a list counts as not ready, and so does a row that isn't one.
  if (active || !Array.isArray(grid)) return false;
  return grid.every(
    (row) => Array.isArray(row) && row.every((cell: BoardCell | null) => !cell?._boardFlipFall),
  );
}
