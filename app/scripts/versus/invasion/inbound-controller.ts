/*
 * Brings an attacker's piece onto this board and applies the attacker's commands to it. start
 * checks the session, finds a free row at the edge and stores the new invader as activePiece,
 * which rotate, applyControl and gravityBlockers then read from the shared state. cellBlocked is
 * the common test for a slot, used for the entry and offered to callers. A piece has to match the
 * attacker and portal of the open session, and a command the piece id too.
 */
import type { GamePorts } from '../../app/ports/game-ports';
import { isPortalEntrance } from '../../game/blocks/portal/travel';
import type { GravityBlocker } from '../../game/board/types';
import { isBoardCollectibleType, PORTAL_TYPE } from '../../rules/block-table';
import { BOARD_ROWS } from '../../rules/board-tuning';
import { clamp } from '../../rules/numbers';
import { slotX, slotY } from '../../rules/slot-center';
import {
  createPieceGroup,
  decorateVersusInvaderObject,
  type FaceTurnPorts,
  type PieceGroupPorts,
  showEntry,
  turnPiece,
} from './invader-look';
import type { InvasionControl, InvasionPiece } from './invasion-packets';
import {
  hasPiecesLeft,
  type Invader,
  outsideX,
  VERSUS_INVASION_ENTRY_MS,
  type VersusInvasionRuntimeState,
} from './invasion-session';
import type { InvasionView } from './invasion-view';

export interface InvasionInboundDeps
  extends PieceGroupPorts,
    FaceTurnPorts,
    Pick<
      GamePorts,
      | '_boardDimensions'
      | '_gameBoard'
      | '_gearOrientationNotchEligible'
      | '_isGearOrientableCell'
      | '_normalizedBlockRotation'
      | '_playGate'
      | '_setGearIndicatorOnCell'
      | 'blockRowsAtY'
      | 'currentTouchedRows'
      | 'scene'
    > {
  state: VersusInvasionRuntimeState;
  view: Pick<InvasionView, 'createBubble' | 'sync'>;
  closePortal(reason: string): boolean;
  move(dir: -1 | 1): boolean;
}

/** The victim's half: where an invader may be, how it comes in and how it obeys. */
export interface InvasionInboundController {
  /** Whether the player's own falling piece is there. */
  currentCollision(row: number, col: number): boolean;
  /** With `movingPiece`, an open portal is a way and not a wall. */
  cellBlocked(row: number, col: number, movingPiece?: Pick<Invader, 'type'>): boolean;
  /** The free row nearest to the one asked for, −1 when the column is full. */
  findEntryRow(requestedRow: number, col: number): number;
  /** The slots through which no cell may fall. */
  gravityBlockers(): GravityBlocker[];
  start(piece: InvasionPiece, attackerId: string): boolean;
  rotate(): boolean;
  applyControl(control: InvasionControl, attackerId: string): boolean;
}

const ENTRY_Z = 0.05;

/**
 * Fails for null, for a piece still entering or already settling, and while a portal animation
 * runs.
 */
export const isSteerable = (piece: Invader | null | undefined): piece is Invader =>
  piece?.phase === 'falling' && !piece.portalAnim;

export function createVersusInvasionInboundController(deps: InvasionInboundDeps): InvasionInboundController {
  const { state, view } = deps;

  // Compares the column first: with no falling piece it is undefined, matches nothing, and the
  // touched rows aren't asked for.
  const currentCollision = (row: number, col: number): boolean =>
    deps._gameBoard.current?.col === col && deps.currentTouchedRows().includes(row);

  function cellBlocked(row: number, col: number, movingPiece?: Pick<Invader, 'type'>): boolean {
    // Outside the board counts as blocked. The check has to come first, because the grid is
    // indexed by row below.
    if (row < 0 || row >= BOARD_ROWS || col < 0 || col >= deps._boardDimensions.cols) return true;
    if (currentCollision(row, col)) return true;
    const cell = deps._gameBoard.grid[row][col];
    if (!cell || isBoardCollectibleType(cell.type)) return false;
    // A moving portal is excluded: an entrance that lets other pieces through stops it.
    return !(movingPiece && movingPiece.type !== PORTAL_TYPE && isPortalEntrance(cell));
  }

  // Searches outwards and prefers the row above on a tie. If rows 5 and 4 are blocked and 6 is
  // free, a request for 5 tries 5, then 4, then 6.
  function findEntryRow(requestedRow: number, col: number): number {
    for (let distance = 0; distance < BOARD_ROWS; distance++) {
      if (!cellBlocked(requestedRow - distance, col)) return requestedRow - distance;
      if (!cellBlocked(requestedRow + distance, col)) return requestedRow + distance;
    }
    return -1;
  }

  function rotate(): boolean {
    const piece = state.inbound?.activePiece;
    if (!isSteerable(piece) || !deps._isGearOrientableCell(piece)) return false;
    // Quarter turns wrap around, so 270 becomes 0.
    turnPiece(deps, piece, (deps._normalizedBlockRotation(piece) + 90) % 360);
    deps._setGearIndicatorOnCell(piece, deps._gearOrientationNotchEligible(piece));
    return true;
  }

  return {
    currentCollision,
    cellBlocked,
    findEntryRow,
    rotate,

    gravityBlockers() {
      const piece = state.inbound?.activePiece;
      // Once settling, the piece is already a cell of the grid and needs no blocker of its own.
      if (!piece || piece.phase === 'settling') return [];
      return deps.blockRowsAtY(piece.vy).map((row) => ({ row, col: piece.col }));
    },

    // The refusals come before the first change, so false leaves the session and the scene as they
    // were.
    start(piece, attackerId) {
      const session = state.inbound;
      if (!session || session.attackerId !== attackerId || session.portalId !== piece.portalId) return false;
      if (session.activePiece || !hasPiecesLeft(session)) return false;
      // It would hang in the air for as long, and then perhaps beside a narrower board.
      if (deps._playGate.isHeld()) return false;
      const { cols, halfWidth } = deps._boardDimensions;
      // The entry is on the opposite edge: side right comes in at column 0, and on a board of 7
      // columns side left comes in at column 6.
      const edge = piece.side === 'right' ? 'left' : 'right';
      const col = edge === 'left' ? 0 : cols - 1;
      const row = findEntryRow(piece.row, col);
      if (row < 0) return false;

      const group = createPieceGroup(deps, piece.type, { brickColor: piece.obstacleState?.brickColor });
      const invader: Invader = {
        ...piece,
        attackerId,
        row,
        col,
        vy: slotY(row),
        obj: decorateVersusInvaderObject(group),
        phase: 'entering',
        elapsed: 0,
        duration: VERSUS_INVASION_ENTRY_MS / 1000,
        fromX: outsideX(edge, halfWidth),
        toX: slotX(col, cols),
        lockTimer: 0,
        fastDrop: false,
        forceDrop: false,
        targetCol: -1,
        targetMoveAt: 0,
        portalAnim: null,
      };
      group.position.set(invader.fromX, invader.vy, ENTRY_Z);
      showEntry(invader, 0);
      deps.scene.add(group);
      if (piece.rotation !== 0) turnPiece(deps, invader, piece.rotation);

      // The piece is stored and counted before the limit is checked, so the check includes it:
      // with one piece left, its arrival closes the portal.
      session.activePiece = invader;
      session.piecesUsed += 1;
      view.createBubble(invader, attackerId);
      if (!hasPiecesLeft(session)) deps.closePortal('limit');
      view.sync();
      return true;
    },

    applyControl(control, attackerId) {
      const piece = state.inbound?.activePiece;
      if (!piece || piece.attackerId !== attackerId) return false;
      // Drops commands meant for an earlier piece or another portal.
      if (piece.portalId !== control.portalId || piece.pieceId !== control.pieceId) return false;
      switch (control.action) {
        case 'left':
          return deps.move(-1);
        case 'right':
          return deps.move(1);
        case 'rotate':
          return rotate();
        case 'fast_on':
        case 'fast_off':
          // The fast, hard drop and target commands only set fields on the piece and don't ask for
          // its phase, unlike rotate.
          piece.fastDrop = control.action === 'fast_on';
          return true;
        case 'hard_drop':
          // A later fast_off clears fastDrop but leaves forceDrop set.
          piece.forceDrop = true;
          piece.fastDrop = true;
          return true;
        case 'target_col':
          // With 7 columns, a request for 9 becomes 6. A command can't bring back the −1 with
          // which a piece starts.
          piece.targetCol = clamp(control.col, 0, deps._boardDimensions.cols - 1);
          return true;
      }
    },
  };
}
