import { BOARD_ROWS } from '../../../rules/board-tuning';
import { slotX, slotY } from '../../../rules/slot-center';
import type { BoardCell, Grid, GridSlot, SceneObject } from '../../board/types';
import type { FallingPiece } from '../../piece/types';
import { cellKey } from './cell';

const ARRIVAL_TOLERANCE = 0.025;
/** An anvil keeps out of a slot that the falling piece is nearer to than this. */
const PIECE_CLEARANCE = 0.98;

export interface AnvilColumnDeps {
  getGrid(): Grid;
  getCols(): number;
  getCurrent(): FallingPiece | null;
}

/** The anvils of a column, and where they are seen. */
export interface AnvilColumn {
  cellAt(row: number, col: number): GridSlot;
  isAnvil(row: number, col: number): boolean;
  isDrawnOnSlot(cell: BoardCell, row: number, col: number): boolean;
  /** Anvils stacked directly on this slot. */
  stackedCount(row: number, col: number): number;
  /** The objects of the anvil and of all that are stacked on it. */
  stackObjects(row: number, col: number): SceneObject[];
  /** The anvils on top ride along: they have nothing to do of their own. */
  markStackSettled(row: number, col: number): void;
  /** False when the slot is taken, or about to be crossed by the falling piece. */
  moveIntoClearedCell(row: number, col: number, targetRow: number, visualFallSpeed: number): boolean;
  /** Draws everything that falls in the column at one speed, so that nothing overtakes the anvil. */
  syncFallSpeed(col: number, visualFallSpeed: number): boolean;
}

export function createAnvilColumn(deps: AnvilColumnDeps): AnvilColumn {
  const cellAt = (row: number, col: number): GridSlot => deps.getGrid()[row]?.[col] ?? null;
  const isAnvil = (row: number, col: number): boolean => cellAt(row, col)?.kind === 'anvil';

  function stackedCount(row: number, col: number): number {
    let count = 0;
    while (isAnvil(row - 1 - count, col)) count++;
    return count;
  }

  function isPieceNear(row: number, col: number): boolean {
    const piece = deps.getCurrent();
    if (piece?.col !== col) return false;
    return Math.abs((piece.vy ?? piece.obj.position.y) - slotY(row)) < PIECE_CLEARANCE;
  }

  return {
    cellAt,
    isAnvil,
    isDrawnOnSlot({ obj }, row, col) {
      if (!obj) return false;
      const { x, y } = obj.position;
      return (
        Math.abs(x - slotX(col, deps.getCols())) <= ARRIVAL_TOLERANCE &&
        Math.abs(y - slotY(row)) <= ARRIVAL_TOLERANCE
      );
    },
    stackedCount,
    stackObjects(row, col) {
      const objects: SceneObject[] = [];
      for (let at = row; isAnvil(at, col); at--) objects.push((cellAt(at, col) as BoardCell).obj);
      return objects;
    },
    markStackSettled(row, col) {
      for (let at = row - 1; isAnvil(at, col); at--) {
        (cellAt(at, col) as BoardCell)._anvilSettledOn = cellKey(at + 1, col);
      }
    },
    moveIntoClearedCell(row, col, targetRow, visualFallSpeed) {
      const anvil = cellAt(row, col);
      if (anvil?.kind !== 'anvil' || targetRow <= row || targetRow >= BOARD_ROWS) return false;
      if (cellAt(targetRow, col) || isPieceNear(targetRow, col)) return false;
      const grid = deps.getGrid();
      grid[targetRow][col] = anvil;
      grid[row][col] = null;
      if (visualFallSpeed > 0) anvil._anvilVisualFallCellsPerSecond = visualFallSpeed;
      anvil._anvilSettledOn = '';
      return true;
    },
    syncFallSpeed(col, visualFallSpeed) {
      if (!(visualFallSpeed > 0) || col < 0 || col >= deps.getCols()) return false;
      let synced = false;
      for (let row = 0; row < BOARD_ROWS; row++) {
        const cell = cellAt(row, col);
        if (!cell?.obj || Math.abs(cell.obj.position.y - slotY(row)) <= ARRIVAL_TOLERANCE) continue;
        cell._anvilVisualFallCellsPerSecond = visualFallSpeed;
        synced = true;
      }
      return synced;
    },
  };
}
