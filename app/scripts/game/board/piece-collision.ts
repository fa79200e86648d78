import { isBoardCollectibleType, PORTAL_TYPE } from '../../rules/block-table';
import { BOARD_ROWS, CURRENT_LANDING_GRACE_SECONDS } from '../../rules/board-tuning';
import { HALF_HEIGHT, slotX, slotY } from '../../rules/slot-center';
import type { FallingPiece } from '../piece/types';
import type { BoardCell, Grid, GridSlot, SceneObject } from './types';

/** Half the side of the square that stands for a block in every question about contact. */
export const BLOCK_COLLISION_HALF = 0.49;
export const BLOCK_COLLISION_EPS = 0.001;

const REACH = BLOCK_COLLISION_HALF - BLOCK_COLLISION_EPS;
const LAST_ROW = BOARD_ROWS - 1;

export interface WallRise {
  /** Every cell whose scene object the rising wall is moving; the grid already holds their new slots. */
  moving: readonly { cell: BoardCell; obj: SceneObject }[];
}

export interface RivalPiece {
  phase?: string;
  col: number;
  vy: number;
  /** Seconds rested on support. */
  lockTimer: number;
  portalAnim?: unknown;
}

export interface BoardCollisionDeps {
  grid(): Grid;
  cols(): number;
  current(): FallingPiece | null;
  /** Whether the co-op partner's piece is in the way. */
  coopPeerOverlaps(col: number, y: number): boolean;
  /** The piece that a versus rival sent onto this board. */
  invasionPiece(): RivalPiece | null | undefined;
  wallRise(): WallRise | null | undefined;
}

export interface BoardCollision {
  /** Rows that a block centred at this height covers, from the top. */
  blockRowsAtY(y: number): number[];
  /** Columns that a block centred there covers, from the left. */
  blockColsAtX(x: number): number[];
  /** Height of the falling piece. */
  currentY(): number;
  currentTouchedRows(): number[];
  currentTouchedCols(): number[];
  /** Whether the falling piece may overlap what is in this slot. */
  cellPassesCurrent(cell: GridSlot | undefined): boolean;
  /** The column over which the cell is seen, -1 without a scene object. */
  cellVisualCol(cell: GridSlot | undefined): number;
  /** Whether some cell is still seen in this slot on its way to another. */
  visualCellBlocksCurrentAt(row: number, col: number): boolean;
  cellBlocksCurrentAt(row: number, col: number): boolean;
  /** Whether the slot carries a piece resting right above it. */
  cellSupportsCurrentAt(row: number, col: number): boolean;
  visualCurrentRow(): number;
  canMoveCurrentToAtY(col: number, y: number): boolean;
  canMoveCurrentTo(col: number): boolean;
  /** The row in which the piece would come to rest in its column. */
  ghostRow(): number;
}

const firstRowAtY = (y: number): number => Math.max(0, Math.floor(HALF_HEIGHT - (y + REACH)));
const lastRowAtY = (y: number): number => Math.min(LAST_ROW, Math.floor(HALF_HEIGHT - (y - REACH)));
const coversRow = (y: number, row: number): boolean => row >= firstRowAtY(y) && row <= lastRowAtY(y);

function range(first: number, last: number): number[] {
  const list: number[] = [];
  for (let at = first; at <= last; at++) list.push(at);
  return list;
}

function isBlockingKind(kind: BoardCell['kind']): boolean {
  return (
    kind === 'brick' || kind === 'steel' || kind === 'lava' || kind === 'woodencrate' || kind === 'anvil'
  );
}

/** Where the falling piece may be. Reads the live board at every question and changes nothing. */
export function createBoardCollision(deps: BoardCollisionDeps): BoardCollision {
  const blockRowsAtY = (y: number) => range(firstRowAtY(y), lastRowAtY(y));

  function blockColsAtX(x: number): number[] {
    const cols = deps.cols();
    const first = Math.max(0, Math.floor(x - REACH + cols / 2));
    return range(first, Math.min(cols - 1, Math.floor(x + REACH + cols / 2)));
  }

  function currentY(): number {
    const piece = deps.current();
    return piece?.vy ?? piece?.obj?.position.y ?? slotY(piece?.row || 0);
  }

  function cellPassesCurrent(cell: GridSlot | undefined): boolean {
    if (!cell) return true;
    if (cell.fixed || isBlockingKind(cell.kind)) return false;
    if (isBoardCollectibleType(cell.type)) return true;
    const piece = deps.current();
    if (cell.type !== PORTAL_TYPE || piece?.type === PORTAL_TYPE) return false;
    return !cell.portalClosing || (Boolean(piece?.portalExitObj) && cell.obj === piece?.portalExitObj);
  }

  function cellVisualCol(cell: GridSlot | undefined): number {
    if (!cell?.obj) return -1;
    const cols = deps.cols();
    return Math.min(cols - 1, Math.max(0, Math.floor(cell.obj.position.x + cols / 2)));
  }

  /** Leaves out what belongs below `lastSlotRow`. */
  function isCellSeenAt(row: number, col: number, lastSlotRow: number): boolean {
    const grid = deps.grid();
    for (let r = 0; r <= lastSlotRow; r++) {
      const cells = grid[r];
      for (let c = 0; c < cells.length; c++) {
        const cell = cells[c];
        if (!cell?.obj || cellVisualCol(cell) !== col || !coversRow(cell.obj.position.y, row)) continue;
        if (r === row && c === col && !cell._boardFlipFall) continue;
        if (!cellPassesCurrent(cell)) return true;
      }
    }
    return false;
  }

  const visualCellBlocksCurrentAt = (row: number, col: number): boolean => isCellSeenAt(row, col, LAST_ROW);

  /** A cell that a board turn is bringing down counts only where it is seen. */
  function slotStopsCurrent(row: number, col: number): boolean {
    const cell = deps.grid()[row]?.[col];
    return Boolean(cell) && !cell?._boardFlipFall && !cellPassesCurrent(cell);
  }

  function invasionPieceCovers(row: number, col: number): boolean {
    const invader = deps.invasionPiece();
    return (
      Boolean(invader) && invader!.phase !== 'settling' && invader!.col === col && coversRow(invader!.vy, row)
    );
  }

  function cellBlocksCurrentAt(row: number, col: number): boolean {
    if (row < 0 || row > LAST_ROW || col < 0 || col >= deps.cols()) return true;
    return invasionPieceCovers(row, col) || slotStopsCurrent(row, col) || visualCellBlocksCurrentAt(row, col);
  }

  /**
   * A rival's piece whose landing is due waits for the board to be resolved. The board may wait for the very piece
   * that lies on it, as for what a cascade has dropped through a portal: that one lands first.
   */
  function waitingInvasionPieceCovers(row: number, col: number): boolean {
    const invader = deps.invasionPiece();
    return (
      Boolean(invader) &&
      !invader!.portalAnim &&
      invader!.lockTimer >= CURRENT_LANDING_GRACE_SECONDS &&
      invasionPieceCovers(row, col)
    );
  }

  function cellSupportsCurrentAt(row: number, col: number): boolean {
    if (row > LAST_ROW) return true;
    if (row < 0 || col < 0 || col >= deps.cols()) return false;
    if (waitingInvasionPieceCovers(row, col)) return true;
    // What is still falling away from here carries nothing: a piece would land above a gap.
    return slotStopsCurrent(row, col) || isCellSeenAt(row, col, row);
  }

  function risingWallBlocksAt(rise: WallRise, col: number, y: number): boolean {
    const x = slotX(col, deps.cols());
    const touch = 1 - BLOCK_COLLISION_EPS;
    return rise.moving.some(
      ({ cell, obj }) =>
        !cellPassesCurrent(cell) &&
        Math.abs(obj.position.x - x) < touch &&
        Math.abs(obj.position.y - y) < touch,
    );
  }

  function canMoveCurrentToAtY(col: number, y: number): boolean {
    if (!deps.current() || col < 0 || col >= deps.cols()) return false;
    if (deps.coopPeerOverlaps(col, y)) return false;
    const rise = deps.wallRise();
    if (rise) return !risingWallBlocksAt(rise, col, y);
    const last = lastRowAtY(y);
    for (let row = firstRowAtY(y); row <= last; row++) {
      if (cellBlocksCurrentAt(row, col)) return false;
    }
    return true;
  }

  return {
    blockRowsAtY,
    blockColsAtX,
    currentY,
    currentTouchedRows: () => (deps.current() ? blockRowsAtY(currentY()) : []),
    currentTouchedCols() {
      const piece = deps.current();
      return piece ? blockColsAtX(piece.obj?.position.x ?? slotX(piece.col || 0, deps.cols())) : [];
    },
    cellPassesCurrent,
    cellVisualCol,
    visualCellBlocksCurrentAt,
    cellBlocksCurrentAt,
    cellSupportsCurrentAt,
    visualCurrentRow() {
      const piece = deps.current();
      if (!piece) return 0;
      return Math.min(LAST_ROW, Math.max(0, Math.round(HALF_HEIGHT - piece.vy - 0.5)));
    },
    canMoveCurrentToAtY,
    canMoveCurrentTo: (col) => canMoveCurrentToAtY(col, currentY()),
    ghostRow() {
      const piece = deps.current();
      if (!piece) return 0;
      let row = piece.row;
      while (row < LAST_ROW && !cellBlocksCurrentAt(row + 1, piece.col)) row++;
      return row;
    },
  };
}
