import type { FallingPiece } from '../../piece/types';
import type { BoardCell, GravityBlocker, Grid } from '../types';
import { isHeld } from './gravity';
import type { GravityOptions } from './runtime';

export interface CollectibleSupportGravityDeps {
  grid(): Grid;
  current(): FallingPiece | null;
  /** Slots that the falling piece covers. */
  currentBlockers(): readonly GravityBlocker[];
  /** Slots of pushed cells that are still sliding. */
  holdBlockers(): readonly GravityBlocker[];
  applyGravity(options: GravityOptions): boolean;
  markLanding(cell: BoardCell, row: number, col: number): void;
}

export interface CollectibleSupportGravity {
  /** Lets the column down after the item in this slot was collected. */
  release(row: number, col: number): void;
}

export function createCollectibleSupportGravity(
  deps: CollectibleSupportGravityDeps,
): CollectibleSupportGravity {
  function looseCellsAbove(row: number, col: number): BoardCell[] {
    const grid = deps.grid();
    const loose: BoardCell[] = [];
    for (let above = row - 1; above >= 0; above--) {
      const cell = grid[above][col];
      if (!cell) continue;
      if (isHeld(cell)) break;
      loose.push(cell);
    }
    return loose;
  }

  return {
    release(row, col) {
      const released = looseCellsAbove(row, col);
      const piece = deps.current();
      const pieceBlockers = piece ? deps.currentBlockers() : [];
      // From now on the piece is a moving floor: the column follows it down.
      if (piece && released.length > 0) piece.pickupGravityActive = true;
      deps.applyGravity({ blockers: [...pieceBlockers, ...deps.holdBlockers()] });
      if (piece?.col !== col || released.length === 0 || pieceBlockers.length === 0) return;

      const rowAbovePiece = Math.min(...pieceBlockers.map((blocker) => blocker.row)) - 1;
      const resting = deps.grid()[rowAbovePiece]?.[col];
      if (!resting || !released.includes(resting)) return;
      resting._pickupSupportLost = true;
      deps.markLanding(resting, rowAbovePiece, col);
    },
  };
}
