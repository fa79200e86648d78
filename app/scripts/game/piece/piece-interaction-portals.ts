import type { PortalClosing } from '../blocks/portal-close-view';
import type { GravityOptions } from '../board/gravity-runtime';
import type { BoardCell, GravityBlocker, Grid } from '../board/types';
import type { FallingPiece } from './types';

export interface ClosedPortalRemovalDeps {
  grid(): Grid;
  current(): FallingPiece | null;
  /** True when the slot now holds what the cell was hiding. */
  revealHiddenReward(row: number, col: number, cell: BoardCell): boolean;
  pieceBlockers(): readonly GravityBlocker[];
  applyGravity(options: GravityOptions): unknown;
}

/** A portal holds its slot, and what rests on it, until it has closed. */
export function createClosedPortalRemoval(
  deps: ClosedPortalRemovalDeps,
): (closing: Pick<PortalClosing, 'obj' | 'gridRow' | 'gridCol'>) => void {
  return ({ obj, gridRow: row = -1, gridCol: col = -1 }) => {
    const grid = deps.grid();
    const cell = grid[row]?.[col];
    // The board may have been replaced in the meantime.
    if (cell?.obj !== obj) return;
    if (!deps.revealHiddenReward(row, col, cell)) grid[row][col] = null;
    const piece = deps.current();
    if (piece?.portalExitObj === obj) delete piece.portalExitObj;
    deps.applyGravity({ blockers: piece ? deps.pieceBlockers() : [] });
  };
}
