import type { FallingPiece, HorizontalInputState, MoveDirection } from '../types';
import { findCrossedHorizontalOpening } from './horizontal-opening';

export type SideDirection = -1 | 1;

/** What came of meeting the co-op partner's piece in the next column. */
export type CoopSideContact = 'none' | 'consumed' | 'moved' | 'blocked';

/** The player's piece on a rival's board. */
export interface OutboundInvasion {
  phase?: string;
}

export interface InvasionSteering {
  invasionOutbound(): OutboundInvasion | null | undefined;
  sendInvasionControl(action: string): void;
}

export const steersInvasion = (deps: InvasionSteering): boolean =>
  deps.invasionOutbound()?.phase === 'controlling';

export interface HorizontalPieceMovementDeps extends InvasionSteering {
  /** True when the piece leaves for a rival's board on that side. */
  beginInvasionCross(side: 'left' | 'right'): boolean;
  current(): FallingPiece | null;
  running(): boolean;
  columns(): number;
  /** An earthquake shakes the board, or one waits for its bomb. */
  earthquakeActive(): boolean;
  /** Ice, a portal or an anvil's blow holds the piece. */
  iceInputLocked(): boolean;
  tryCoopContact(dir: SideDirection): CoopSideContact;
  applyMove(dir: SideDirection, y?: number): void;
  canMoveTo(col: number): boolean;
  canMoveToAtY(col: number, y: number): boolean;
  isDirectionHeld(dir: MoveDirection): boolean;
  motionState: HorizontalInputState;
  /** True when the piece pushed what was in its way. */
  tryPush(dir: SideDirection): boolean;
  queueBufferedMove(dir: MoveDirection): void;
  bufferedMoveExpired(): boolean;
  clearBufferedMove(): void;
  activeHeldBlockedMoveDir(): MoveDirection;
}

export interface HorizontalPieceMovement {
  /** One column aside. A repeated or remembered press isn't remembered again when it is blocked. */
  move(dir: SideDirection, fromBuffer?: boolean): void;
  /** Makes the remembered move as soon as its column is free. Whenever the piece enters a row. */
  tryBuffered(): void;
  /** Finds the gap that the piece passes between two heights. With every step down. */
  tryBufferedThroughFall(fromY: number, toY: number): void;
}

export function createHorizontalPieceMovement(deps: HorizontalPieceMovementDeps): HorizontalPieceMovement {
  const { motionState } = deps;

  /** The piece, when the player may move it sideways. */
  function movablePiece(): FallingPiece | null {
    const piece = deps.current();
    return piece && !piece.iceSlide && !piece.portalAnim && !deps.iceInputLocked() ? piece : null;
  }

  function meetObstacle(dir: SideDirection, fromBuffer: boolean): void {
    if (deps.isDirectionHeld(dir)) motionState.heldBlockedMoveDir = dir;
    if (deps.tryPush(dir) || motionState.pushBlockedTiltHeldDir === dir) return;
    if (!fromBuffer) deps.queueBufferedMove(dir);
  }

  return {
    move(dir, fromBuffer = false) {
      const side = dir < 0 ? 'left' : 'right';
      if (steersInvasion(deps)) return deps.sendInvasionControl(side);
      if (!deps.running() || deps.earthquakeActive()) return;
      const piece = movablePiece();
      if (!piece) return;

      const edge = dir < 0 ? 0 : deps.columns() - 1;
      const mayLeave = piece.col === edge && !(fromBuffer && piece.givenBack);
      if (mayLeave && deps.beginInvasionCross(side)) return;

      const contact = deps.tryCoopContact(dir);
      if (contact !== 'none') {
        if (contact === 'moved' && deps.current()) deps.applyMove(dir);
        return;
      }
      if (!deps.canMoveTo(piece.col + dir)) return meetObstacle(dir, fromBuffer);
      motionState.pushBlockedTiltHeldDir = 0;
      deps.applyMove(dir);
    },
    tryBuffered() {
      const dir = motionState.bufferedDir;
      const piece = dir ? movablePiece() : null;
      if (!piece || dir === 0) return;
      if (deps.bufferedMoveExpired()) deps.clearBufferedMove();
      else if (deps.canMoveTo(piece.col + dir)) deps.applyMove(dir);
      else if (deps.tryPush(dir)) deps.clearBufferedMove();
    },
    tryBufferedThroughFall(fromY, toY) {
      const piece = movablePiece();
      if (!piece) return;
      let dir = motionState.bufferedDir;
      if (deps.bufferedMoveExpired()) {
        deps.clearBufferedMove();
        dir = deps.activeHeldBlockedMoveDir();
      }
      if (dir === 0) return;
      const target = piece.col + dir;
      const opening = findCrossedHorizontalOpening(fromY, toY, (y) => deps.canMoveToAtY(target, y));
      if (opening !== null) deps.applyMove(dir, opening);
    },
  };
}
