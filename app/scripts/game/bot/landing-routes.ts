import { isBoardCollectibleType, PORTAL_TYPE, SKULL_TYPE } from '../../rules/block-table';
import type { Grid, GridPosition, GridSlot } from '../board/types';
import type { BotStep } from './automated-play-types';
import { slotAt } from './imagined-board';

/** A falling piece has no time for more sideways steps than this on one row. */
const MAX_STEPS_PER_ROW = 3;

/** A slot on the way of the falling piece. Its way is the chain of slots it came from. */
export interface RouteCell extends GridPosition {
  readonly from: RouteCell | null;
  /** Sideways steps since the piece entered this row. */
  readonly horizontalAtRow: number;
  /** Sideways steps on the whole way. */
  readonly horizontalMoves: number;
}

/** Where the falling piece can come to rest. */
export type BotLanding = RouteCell;

/** The piece may enter the slot; an item in it is collected on the way. */
const isOpen = (slot: GridSlot | undefined): boolean =>
  slot === null || (slot !== undefined && !slot.fixed && isBoardCollectibleType(slot.type));

function hasSupport(board: Grid, row: number, col: number): boolean {
  if (row + 1 >= board.length) return true;
  const below = board[row + 1]?.[col];
  // A portal sends the piece elsewhere: nothing rests on it.
  return !isOpen(below) && below?.type !== PORTAL_TYPE;
}

const clampIndex = (index: number, count: number): number => Math.max(0, Math.min(count - 1, index));

/**
 * Every slot in which a piece can land from here, each by the shortest way. Of equal ways it is the one whose
 * sideways steps come first.
 */
export function reachableLandingsOnBoard(board: Grid, startRow: number, startCol: number): BotLanding[] {
  const cols = board[0]?.length ?? 0;
  const landings: BotLanding[] = [];
  const queue: RouteCell[] = [];
  const unseen = MAX_STEPS_PER_ROW + 1;
  const fewestSteps = new Uint8Array(board.length * cols).fill(unseen);

  function enter(row: number, col: number, horizontalAtRow: number, from: RouteCell | null): void {
    if (row >= board.length || col < 0 || col >= cols) return;
    const slot = row * cols + col;
    const known = fewestSteps[slot] as number;
    // Whoever was here earlier, with as many steps left, gets everywhere first.
    if (horizontalAtRow >= known || !isOpen(board[row][col])) return;
    fewestSteps[slot] = horizontalAtRow;
    const horizontalMoves = (from?.horizontalMoves ?? 0) + (horizontalAtRow > 0 ? 1 : 0);
    const cell: RouteCell = { row, col, from, horizontalAtRow, horizontalMoves };
    queue.push(cell);
    if (known === unseen && hasSupport(board, row, col)) landings.push(cell);
  }

  enter(clampIndex(startRow, board.length), clampIndex(startCol, cols), 0, null);
  // The queue grows while it is walked.
  for (const cell of queue) {
    const { row, col, horizontalAtRow } = cell;
    if (horizontalAtRow < MAX_STEPS_PER_ROW) {
      enter(row, col - 1, horizontalAtRow + 1, cell);
      enter(row, col + 1, horizontalAtRow + 1, cell);
    }
    enter(row + 1, col, 0, cell);
  }
  return landings;
}

/** The sideways steps on the way to a landing, in their order. */
export function routeMoves(landing: RouteCell | null | undefined): BotStep[] {
  const steps: BotStep[] = [];
  for (let cell = landing; cell?.from; cell = cell.from) {
    if (cell.col !== cell.from.col) steps.unshift({ row: cell.row, col: cell.col });
  }
  return steps;
}

/** Whether the way is still open for a piece that falls this many rows between two sideways steps. */
export function isInTime(board: Grid, landing: RouteCell, start: GridPosition, rowsPerStep: number): boolean {
  let { row, col } = start;
  /** How low the piece would be at its next step, if nothing held it up. */
  let depth = row;
  for (const step of routeMoves(landing)) {
    depth = Math.max(depth, step.row);
    // Between two rows it needs room in both.
    while (row < depth && isOpen(slotAt(board, row, col)) && !hasSupport(board, row, col)) row++;
    // It has fallen into a portal.
    if (!isOpen(slotAt(board, row, col))) return false;
    if (row < depth && slotAt(board, row + 1, col)?.type === SKULL_TYPE) return false;
    // On the ground, a piece has the time for one more step only.
    if (depth > row + 1 || row > landing.row) return false;
    const upperRow = Math.min(row, Math.floor(depth));
    if (!isOpen(slotAt(board, row, step.col)) || !isOpen(slotAt(board, upperRow, step.col))) return false;
    col = step.col;
    depth += rowsPerStep;
  }
  return true;
}

/** The row in which a block that drops straight down this column stops, −1 when it can't enter. */
export function virtualLandingRow(board: Grid, col: number): number {
  let row = -1;
  while (board[row + 1]?.[col] === null) row++;
  return row;
}
