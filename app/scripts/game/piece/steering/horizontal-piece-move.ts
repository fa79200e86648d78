import { ANVIL_TYPE } from '../../../rules/block-table';
import { slotX } from '../../../rules/slot-center';
import { addAnvilFallStrength } from '../../blocks/anvil/cell';
import { rowAtY } from '../fall/row-at-y';
import type { FallingPiece, HorizontalInputState, MoveDirection } from '../types';

export interface HorizontalPieceMove {
  piece: FallingPiece;
  state: HorizontalInputState;
  dir: MoveDirection;
  /** The height at which the piece changes its column. */
  y: number;
  /** Slides over with the fall instead of standing there at once. */
  animateX?: boolean;
}

export interface HorizontalPieceMoveDeps {
  cols(): number;
  wallRising(): boolean;
  collectPotion(col: number): void;
  checkPortal(col: number): void;
  syncFastDrop(): void;
  broadcastPiece(): void;
}

/** Moves the piece one column. The landing grace goes on: wriggling wins no time. */
export function applyHorizontalPieceMove(
  { piece, state, dir, y, animateX = false }: HorizontalPieceMove,
  deps: HorizontalPieceMoveDeps,
): void {
  state.clearBuffer();
  state.heldBlockedMoveDir = 0;

  piece.col += dir;
  piece.givenBack = false;
  // In a fast drop the gap can lie rows below the one that the frame began in.
  piece.row = Math.max(piece.row, rowAtY(y));
  piece.vy = y;
  piece.obj.position.y = y;
  piece.pushSlideX = animateX;
  if (!animateX) piece.obj.position.x = slotX(piece.col, deps.cols());

  state.currentLastDir = dir;
  piece.iceDir = dir;
  piece.iceStopped = false;
  if (piece.type === ANVIL_TYPE) {
    if (piece._anvilPendingSoftBreak) {
      // It leaves before the blow that it has paid for.
      addAnvilFallStrength(piece);
      piece._anvilPendingSoftBreak = null;
      piece._anvilSkipFallStrengthRow = null;
    }
    piece._anvilSettledOn = '';
    piece._anvilSkullDeathObj = null;
  }
  if (!deps.wallRising()) {
    deps.collectPotion(piece.col);
    deps.checkPortal(piece.col);
  }
  deps.syncFastDrop();
  deps.broadcastPiece();
}
