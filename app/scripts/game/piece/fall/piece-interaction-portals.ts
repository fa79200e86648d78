import type { PortalClosing } from '../../blocks/portal/close-view';
import { findCellRef } from '../../board/board-interaction';
import type { GravityOptions } from '../../board/gravity/runtime';
import type { BoardCell, GravityBlocker, Grid } from '../../board/types';
import type { FallingPiece } from '../types';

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
): (closing: Pick<PortalClosing, 'obj'>) => void {
  return ({ obj }) => {
    const grid = deps.grid();
    // A turn of the board or an earthquake may have moved the portal in the meantime.
    const cell = grid.flat().find((at) => at?.obj === obj);
    const slot = findCellRef(grid, cell);
    if (!cell || !slot) return;
    const { row, col } = slot;
    if (!deps.revealHiddenReward(row, col, cell)) grid[row][col] = null;
    const piece = deps.current();
    if (piece?.portalExitObj === obj) delete piece.portalExitObj;
    deps.applyGravity({ blockers: piece ? deps.pieceBlockers() : [] });
  };
}
