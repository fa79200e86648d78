import { BOARD_FLIP_TYPE, isBoardCollectibleType, isFixedEditorBlockType } from '../../../rules/block-table';
import type { BoardCell, GravityBlocker, Grid, GridSlot } from '../types';

export type GravityMove = (cell: BoardCell, fromRow: number, toRow: number, col: number) => void;

export interface CompactBoardGravityOptions {
  grid: Grid;
  rows: number;
  cols: number;
  /** Slots that count as solid ground, whatever they hold. */
  blockers?: readonly GravityBlocker[];
  /** Everything but black holes comes loose, and blockers don't count. */
  earthquake?: boolean;
  beforeMove?: GravityMove;
  afterPlace?: GravityMove;
}

const NO_BLOCKERS: readonly GravityBlocker[] = [];

function isBlocker(blockers: readonly GravityBlocker[], row: number, col: number): boolean {
  for (let at = 0; at < blockers.length; at++) {
    if (blockers[at].row === row && blockers[at].col === col) return true;
  }
  return false;
}

/** Whether the cell stays where it is, with or without a support. */
export const isHeld = ({ kind, fixed, gravity }: BoardCell): boolean =>
  kind === 'black_hole' || fixed === true || gravity === false;

/** Whether the cell keeps its place; loosens first what always falls, or what an earthquake shakes loose. */
function staysPut(cell: BoardCell, earthquake: boolean): boolean {
  if (cell.type === BOARD_FLIP_TYPE) {
    cell.gravity = true;
    cell.fixed = false;
  }
  if (!earthquake || cell.kind === 'black_hole') return isHeld(cell);
  cell.fixed = false;
  cell.gravity = undefined;
  cell._anvilVisualFallCellsPerSecond = undefined;
  return false;
}

/** Drops every loose cell at once to the lowest slot it can reach. Answers whether anything moved. */
export function compactBoardGravity({
  grid,
  rows,
  cols,
  blockers = NO_BLOCKERS,
  earthquake = false,
  beforeMove,
  afterPlace,
}: CompactBoardGravityOptions): boolean {
  const ground = earthquake ? NO_BLOCKERS : blockers;
  let moved = false;
  for (let col = 0; col < cols; col++) {
    let bottom = rows - 1;
    for (let row = rows - 1; row >= 0; row--) {
      if (isBlocker(ground, row, col)) {
        bottom = row - 1;
        continue;
      }
      const cell = grid[row][col];
      if (!cell) continue;
      if (staysPut(cell, earthquake)) {
        bottom = row - 1;
        continue;
      }
      if (bottom !== row) {
        moved = true;
        beforeMove?.(cell, row, bottom, col);
        grid[bottom][col] = cell;
        afterPlace?.(cell, row, bottom, col);
        grid[row][col] = null;
      }
      bottom--;
    }
  }
  return moved;
}

const alwaysFalls = (cell: BoardCell): boolean =>
  cell.type === BOARD_FLIP_TYPE || isBoardCollectibleType(cell.type);

const carriesAuthoredCell = (cell: GridSlot): boolean =>
  Boolean(
    cell && (cell._authoredLevelCell || cell._blackHoleOwner?._authoredLevelCell) && !alwaysFalls(cell),
  );

/**
 * Decides which cells of a designed layout hang in the air and which rest on something.
 * Support is one slot deep: what stands on a hanging cell stands.
 * Answers whether an item hangs, so that the caller lets it drop.
 */
export function resolveAuthoredLevelGravity({
  grid,
  rows,
  cols,
}: {
  grid: Grid;
  rows: number;
  cols: number;
}): boolean {
  let itemHangs = false;
  for (let row = 0; row < rows; row++) {
    for (let col = 0; col < cols; col++) {
      const cell = grid[row][col];
      if (!cell?._authoredLevelCell || cell.kind === 'black_hole' || cell._blackHoleOwner) continue;
      const below = row < rows - 1 ? grid[row + 1][col] : null;
      const falls = alwaysFalls(cell);
      cell.gravity = falls || row === rows - 1 || carriesAuthoredCell(below);
      if (falls || isFixedEditorBlockType(cell.type)) cell.fixed = !cell.gravity;
      if (falls && row < rows - 1 && !below) itemHangs = true;
    }
  }
  return itemHangs;
}
