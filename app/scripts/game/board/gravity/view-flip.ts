import { BOARD_ROWS } from '../../../rules/board-tuning';
import { slotY } from '../../../rules/slot-center';
import type { FallingPiece } from '../../piece/types';
import { BLOCK_COLLISION_HALF } from '../piece-collision';
import type { BoardCell, GravityBlocker, GridPosition } from '../types';
import type { BoardGravityViewDeps } from './view';

const TOUCH = 2 * BLOCK_COLLISION_HALF;
const CONTACT_TOLERANCE = 0.025;
const EPS = 0.001;

interface BoardFlipFall {
  startedAt: number;
  fromY: number;
  durationMs: number;
}

/** Cells that fall to their new slots after a board turn, and the falling piece in their way. */
export interface FlipFallContact {
  /** Tells whether cells fall after a turn. */
  beginFrame(falling: boolean): void;
  fall(cell: BoardCell, targetY: number): void;
  /** Moves a turning cell's reservation out of the slot where the piece now is. */
  freePieceSlot(): void;
  /** Gravity around the piece, when it was pushed in this frame. */
  settleAroundPiece(): void;
  /** No cell falls any more: a slot that was kept free below the piece no longer is. */
  release(): void;
}

export function createFlipFallContact(
  deps: Pick<
    BoardGravityViewDeps,
    'getGrid' | 'current' | 'peer' | 'cellPassesCurrent' | 'applyGravity' | 'applyPosTilt' | 'now'
  >,
): FlipFallContact {
  let piecePushed = false;
  let cellRestsOnPiece = false;
  let boardFalls = false;

  const besidePiece = (cell: BoardCell, piece: FallingPiece): boolean =>
    Math.abs(cell.obj.position.x - piece.obj.position.x) < TOUCH;

  /** The lowest height to which the piece can be pushed: onto the floor or the highest support below it. */
  function lowestPieceY(piece: FallingPiece, pusher: BoardCell): number {
    const grid = deps.getGrid();
    let lowest = slotY(BOARD_ROWS - 1);
    for (let row = 0; row < grid.length; row++) {
      for (let col = 0; col < grid[row].length; col++) {
        const cell = grid[row][col];
        if (!cell?.obj || cell === pusher || !besidePiece(cell, piece)) continue;
        const { y } = cell.obj.position;
        if (y < piece.vy - CONTACT_TOLERANCE && !deps.cellPassesCurrent(cell))
          lowest = Math.max(lowest, y + 1);
      }
    }
    return lowest;
  }

  function pushPieceTo(piece: FallingPiece, y: number): void {
    piece.vy = y;
    piece.obj.position.y = y;
    piece.row = Math.min(BOARD_ROWS - 1, Math.max(0, Math.floor(slotY(0) - y + EPS)));
    piece.lockTimer = 0;
    piece.fastDrop = false;
    piece.forceDrop = false;
    piece.landImmediatelyOnBlock = false;
    deps.applyPosTilt(piece.obj);
    piecePushed = true;
  }

  /**
   * Pushes the piece down under a cell that has come onto it. True when the cell rests on the piece. A black hole can't
   * rest there with one of its cells: it comes down as a whole, and the piece lands on top of it.
   */
  function pushCurrentUnder(cell: BoardCell, previousY: number): boolean {
    const piece = deps.current();
    if (!piece?.obj || piece.portalAnim || piece.iceSlide || cell.kind === 'black_hole') return false;
    if (deps.cellPassesCurrent(cell) || !besidePiece(cell, piece)) return false;
    const { position } = cell.obj;
    const contactY = piece.vy + 1;
    if (previousY < contactY - CONTACT_TOLERANCE || position.y >= contactY) return false;

    const y = Math.max(lowestPieceY(piece, cell), position.y - 1);
    if (y < piece.vy - EPS) pushPieceTo(piece, y);
    if (position.y >= piece.vy + 1 - EPS) return false;
    position.y = piece.vy + 1;
    return true;
  }

  function flipBlocker(piece: FallingPiece): GravityBlocker {
    const row = piece._boardFlipReservedFloorRow;
    if (Number.isInteger(row) && piece._boardFlipReservedFloorCol === piece.col) {
      return { row: row as number, col: piece.col };
    }
    releaseReservedFloor();
    return { row: piece.row, col: piece.col };
  }

  function releaseReservedFloor(): void {
    const piece = deps.current();
    if (!piece || piece._boardFlipReservedFloorRow === undefined) return;
    piece._boardFlipReservedFloorRow = undefined;
    piece._boardFlipReservedFloorCol = undefined;
  }

  /** Two partners' boards must end alike: what lies on either piece comes down on both once that piece has gone. */
  function followBothPieces(pieces: readonly GridPosition[]): void {
    deps.applyGravity({ blockers: pieces });
    const grid = deps.getGrid();
    boardFalls = pieces.some(({ row, col }) => grid[row - 1]?.[col]);
  }

  return {
    beginFrame(falling) {
      boardFalls ||= falling;
      piecePushed = false;
      cellRestsOnPiece = false;
    },
    fall(cell, targetY) {
      const turn = cell._boardFlipFall as BoardFlipFall;
      const { position } = cell.obj;
      const previousY = position.y;
      const now = deps.now();
      const progress = Math.min(1, Math.max(0, (now - turn.startedAt) / turn.durationMs));
      position.y = turn.fromY + (targetY - turn.fromY) * progress * progress;
      if (pushCurrentUnder(cell, previousY)) {
        cellRestsOnPiece = true;
        // The fall goes on from here and still ends when it would have ended.
        turn.durationMs = Math.max(1, turn.startedAt + turn.durationMs - now);
        turn.startedAt = now;
        turn.fromY = position.y;
      } else if (progress === 1) {
        cell._boardFlipFall = undefined;
      }
    },
    freePieceSlot() {
      const piece = deps.current();
      const grid = deps.getGrid();
      const turning = piece && grid[piece.row]?.[piece.col];
      if (!cellRestsOnPiece || !piece || !turning?._boardFlipFall || turning.kind === 'black_hole') return;
      for (let row = piece.row - 1; row >= 0; row--) {
        if (grid[row][piece.col]) continue;
        grid[row][piece.col] = turning;
        grid[piece.row][piece.col] = null;
        piece._boardFlipReservedFloorRow = piece.row;
        piece._boardFlipReservedFloorCol = piece.col;
        piecePushed = true;
        return;
      }
    },
    settleAroundPiece() {
      const piece = deps.current();
      if (piecePushed && piece) deps.applyGravity({ blockers: [flipBlocker(piece)] });
    },
    release() {
      releaseReservedFloor();
      if (!boardFalls) return;
      const piece = deps.current();
      const peer = deps.peer?.();
      if (peer) {
        followBothPieces(piece ? [piece, peer] : [peer]);
        return;
      }
      boardFalls = false;
      // What lies above comes down once the piece leaves the slot, and now if it has left.
      if (piece) piece.pickupGravityActive = true;
      deps.applyGravity({ blockers: piece ? [{ row: piece.row, col: piece.col }] : [] });
    },
  };
}
