/*
 * Drives the invader on this board from frame to frame: it slides in through the edge, then falls,
 * walks towards a chosen column and finally asks to land. `update` picks the course for the frame,
 * and a running portal animation takes the place of walking and falling. `move` makes a sideways
 * step both for callers and for the walk itself. All of it works on the one piece in
 * `state.inbound.activePiece`.
 */
import type { GamePorts } from '../../app/ports/game-ports';
import { rowAtY } from '../../game/piece/fall/row-at-y';
import { CURRENT_LANDING_GRACE_SECONDS } from '../../rules/board-tuning';
import { clamp } from '../../rules/numbers';
import { slotX, slotY } from '../../rules/slot-center';
import { type InvasionInboundController, isSteerable } from './inbound-controller';
import { showEntry } from './invader-look';
import type { Invader, VersusInvasionRuntimeState } from './invasion-session';
import type { InvasionView } from './invasion-view';
import type { InvasionPortalTravel } from './portal-travel';

export interface IncomingPieceMotionDeps
  extends Pick<GamePorts, '_boardDimensions' | 'applyPosTilt' | 'blockRowsAtY' | 'performance'>,
    Pick<InvasionInboundController, 'cellBlocked'> {
  state: VersusInvasionRuntimeState;
  view: Pick<InvasionView, 'positionBubble'>;
  portals: Pick<InvasionPortalTravel, 'approach' | 'update'>;
  /** In cells per second. */
  fallSpeed(piece: Invader): number;
  /** False while the board isn't ready for it. */
  land(): boolean;
}

export interface IncomingPieceMotion {
  /** One column sideways. It ends the walk to a chosen column, unless it is a step of that walk. */
  move(dir: -1 | 1, options?: { preserveTarget?: boolean }): boolean;
  /** Once per gameplay frame; `delta` in seconds. */
  update(delta: number): void;
}

/** The pace at which an invader walks to the column that the attacker has chosen. */
export const VERSUS_INVASION_TARGET_STEP_MS = 72;

export function createVersusIncomingPieceMotion(deps: IncomingPieceMotionDeps): IncomingPieceMotion {
  const { state, view, portals } = deps;

  function move(dir: -1 | 1, { preserveTarget = false } = {}): boolean {
    const piece = state.inbound?.activePiece;
    if (!isSteerable(piece)) return false;
    const col = piece.col + dir;
    // All rows at the current height are tested, so one blocked cell in the new column refuses the
    // step. Nothing has been changed by then.
    if (deps.blockRowsAtY(piece.vy).some((row) => deps.cellBlocked(row, col, piece))) return false;
    piece.col = col;
    piece.obj.position.x = slotX(col, deps._boardDimensions.cols);
    if (!preserveTarget) piece.targetCol = -1;
    portals.approach(piece);
    return true;
  }

  function enter(piece: Invader, delta: number): void {
    piece.elapsed += delta;
    const progress = clamp(piece.elapsed / piece.duration, 0, 1);
    showEntry(piece, progress);
    if (progress === 1) piece.phase = 'falling';
  }

  function stepToTarget(piece: Invader): void {
    const { targetCol, col } = piece;
    const now = deps.performance.now();
    if (targetCol < 0 || targetCol === col || now < piece.targetMoveAt) return;
    move(targetCol < col ? -1 : 1, { preserveTarget: true });
    // Set even when the step was refused, so a blocked invader tries again after 72 ms instead of
    // on the next frame. A late frame still gives a single step, with no catching up.
    piece.targetMoveAt = now + VERSUS_INVASION_TARGET_STEP_MS;
  }

  // Row numbers grow downwards. The loop ends only when `cellBlocked` answers true, so whatever
  // lies below the last row has to count as blocked.
  function landingRow(piece: Invader): number {
    let { row } = piece;
    while (!deps.cellBlocked(row + 1, piece.col, piece)) row++;
    return row;
  }

  function fall(piece: Invader, delta: number): void {
    const floorRow = landingRow(piece);
    const previousY = piece.vy;
    if (floorRow > piece.row) {
      piece.lockTimer = 0;
      // Y shrinks on the way down, so the larger value wins: a long frame heading for 3.2 with the
      // landing slot at 4 stops at 4.
      piece.vy = Math.max(previousY - deps.fallSpeed(piece) * delta, slotY(floorRow));
      if (portals.approach(piece, previousY)) return;
      // Keeps the row from going back up or past the landing row, whatever `rowAtY` answers.
      piece.row = clamp(rowAtY(piece.vy), piece.row, floorRow);
    } else {
      piece.vy = slotY(piece.row);
      piece.lockTimer += delta;
      const isDue = piece.forceDrop || piece.lockTimer >= CURRENT_LANDING_GRACE_SECONDS;
      // When `land` answers false the timer stays due, so the next resting frame asks again.
      if (isDue && deps.land()) return;
    }
    piece.obj.position.x = slotX(piece.col, deps._boardDimensions.cols);
    piece.obj.position.y = piece.vy;
    deps.applyPosTilt(piece.obj);
  }

  return {
    move,
    update(delta) {
      const piece = state.inbound?.activePiece;
      if (!piece || piece.phase === 'settling') return;
      if (piece.phase === 'entering') enter(piece, delta);
      else if (!portals.update(piece, delta)) {
        stepToTarget(piece);
        // That step may have led into a portal.
        if (!piece.portalAnim) fall(piece, delta);
      }
      view.positionBubble(piece);
    },
  };
}
