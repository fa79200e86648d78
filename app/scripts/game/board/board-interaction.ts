/*
 * Answers questions about how the falling piece and the board meet, such as supports, locked input
 * and items in reach. The runtime reads grid and piece anew through its dependencies at each call
 * and stores nothing.
 */
import type { FallingPiece } from '../piece/types';
import type { BoardCell, Grid, GridPosition, GridSlot } from './types';

export interface BoardInteractionDeps {
  grid(): Grid;
  current(): FallingPiece | null;
  visualCurrentRow(): number;
  currentTouchedRows(): number[];
  collectBoardItemAt(row: number, col: number): boolean;
  /** Active Bull cards. */
  bullPushCount(): number;
}

export interface BoardInteractionRuntime {
  /** Collects every kind of item in the column that the piece enters, at the piece's height. */
  collectPotionAtCol(col: number): void;
  /** The slot that holds this very record. */
  findCellRef(cell: GridSlot | undefined): GridPosition | null;
  /** Degrees from 0 to 359. */
  normalizedRotation(cell: Pick<BoardCell, '_rotation'> | null | undefined): number;
  isSupportedByLava(row: number, col: number): boolean;
  isPushEffectEnabled(): boolean;
  isIceInputLocked(): boolean;
}

/**
 * Brings turns in either direction into one range: -90 becomes 270 and 450 becomes 90. A missing
 * or unreadable rotation gives 0.
 */
export function normalizedRotation(cell: Pick<BoardCell, '_rotation'> | null | undefined): number {
  const degrees = Number(cell?._rotation);
  return degrees ? ((degrees % 360) + 360) % 360 : 0;
}

/**
 * Compares by identity, so an equal copy of a cell is not found. An empty slot gives null at once.
 */
export function findCellRef(grid: Grid, cell: GridSlot | undefined): GridPosition | null {
  if (!cell) return null;
  for (let row = 0; row < grid.length; row++) {
    const col = grid[row].indexOf(cell);
    if (col >= 0) return { row, col };
  }
  return null;
}

export function createBoardInteractionRuntime(deps: BoardInteractionDeps): BoardInteractionRuntime {
  return {
    collectPotionAtCol(col) {
      const piece = deps.current();
      if (!piece) return;
      // The set drops repeats: piece row 5, visual row 5 and touched rows 5 and 6 lead to one
      // attempt each at 5 and 6.
      const rows = new Set([piece.row, deps.visualCurrentRow(), ...deps.currentTouchedRows()]);
      for (const row of rows) deps.collectBoardItemAt(row, col);
    },
    findCellRef: (cell) => findCellRef(deps.grid(), cell),
    normalizedRotation,
    // The lowest row has nothing beneath it and gives false.
    isSupportedByLava: (row, col) => deps.grid()[row + 1]?.[col]?.kind === 'lava',
    isPushEffectEnabled: () => deps.bullPushCount() > 0,
    isIceInputLocked() {
      const piece = deps.current();
      return Boolean(piece?.iceControlLocked || piece?.boardPortalDrop || piece?._anvilResistanceImpactFx);
    },
  };
}
