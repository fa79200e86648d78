/*
 * Settles the end of an invader on the invaded board and tells its sender. A falling invader is
 * reported from the inbound session and then removed from it. One that has already landed is known
 * only by the owner, portal and piece ids on its cell, so a later death on a skull is reported
 * from those. Both ways queue the same kind of packet.
 */
import type { GamePorts } from '../../app/ports/game-ports';
import { findCellRef } from '../../game/board/board-interaction';
import { standsOnDeadlySkull } from '../../game/board/contacts/skull';
import type { BoardCell, GravityBlocker, GridSlot } from '../../game/board/types';
import type { InvasionOutcome, InvasionOutcomeReport } from './invasion-packets';
import type { VersusInvasionRuntimeState } from './invasion-session';
import type { InvasionView } from './invasion-view';

export interface InvasionPieceOutcomeDeps
  extends Pick<
    GamePorts,
    | '_gameBoard'
    | '_invalidateAdminBotPlanAfterBoardChange'
    | '_isSkullLethalVictim'
    | '_killBlockEffect'
    | '_markBoardGravityMotion'
    | 'applyGravity'
    | 'playSkullDeathSound'
  > {
  state: VersusInvasionRuntimeState;
  view: Pick<InvasionView, 'removeBubble' | 'sync'>;
  newId(): string;
  queueOutcome(targetId: string, packet: InvasionOutcomeReport): boolean;
  /** Those of the player's own falling piece. */
  pieceBlockers(): readonly GravityBlocker[];
}

export interface InvasionPieceOutcome {
  /** Tells the attacker what became of the invader, once for each outcome. */
  report(outcome?: InvasionOutcome): boolean;
  /** Ends the invader, and with it the session of a closed portal. */
  finish(outcome?: InvasionOutcome): boolean;
  /** True when the cell was an invader's and has died: its sender pays for that, not this player. */
  resolveSettledSkullDeath(cell: BoardCell, supportingSkull: GridSlot | undefined): boolean;
}

export function createVersusInvasionPieceOutcome(deps: InvasionPieceOutcomeDeps): InvasionPieceOutcome {
  const { state, view } = deps;

  const tell = (attackerId: string, portalId: string, pieceId: string, outcome: InvasionOutcome): boolean =>
    deps.queueOutcome(attackerId, { id: deps.newId(), kind: 'invasion_outcome', portalId, pieceId, outcome });

  // The outcome is marked as reported only once it has been queued, so a failed attempt can be
  // repeated. A repeat of the same outcome is a success without a second packet, while a different
  // one, such as skull after landed, still goes out.
  function report(outcome: InvasionOutcome = 'landed'): boolean {
    const piece = state.inbound?.activePiece;
    if (!piece) return false;
    if (piece.outcomeReported === outcome) return true;
    if (!tell(piece.attackerId, piece.portalId, piece.pieceId, outcome)) return false;
    piece.outcomeReported = outcome;
    return true;
  }

  return {
    report,

    finish(outcome = 'landed') {
      const session = state.inbound;
      if (!session?.activePiece) return false;
      view.removeBubble(session.activePiece);
      // Must come before the piece is cleared, because report reads it from the session.
      report(outcome);
      session.activePiece = null;
      // An open portal keeps its session for the next piece.
      if (!session.portalOpen) state.setInbound(null);
      view.sync();
      deps._invalidateAdminBotPlanAfterBoardChange();
      return true;
    },

    // False leaves the cell to the caller: it has no owner, was dealt with before, or doesn't
    // stand on a deadly skull.
    resolveSettledSkullDeath(cell, supportingSkull) {
      const { _versusInvasionOwnerId: ownerId, _versusInvasionPortalId: portalId } = cell;
      if (!ownerId || !portalId || cell._versusInvasionSkullResolved) return false;
      if (!standsOnDeadlySkull(cell, supportingSkull, { isSkullLethalVictim: deps._isSkullLethalVictim })) {
        return false;
      }
      // Marked before anything else happens, so a second check of the same cell can't report the
      // death twice.
      cell._versusInvasionSkullResolved = true;
      const { grid } = deps._gameBoard;
      const slot = findCellRef(grid, cell);
      // The cell has to be out of the grid before gravity runs, or the blocks above would stay up
      // on it.
      if (slot) grid[slot.row][slot.col] = null;
      deps._killBlockEffect(cell.obj);
      tell(ownerId, portalId, cell._versusInvasionPieceId ?? '', 'skull');
      deps.playSkullDeathSound();
      deps._markBoardGravityMotion();
      // The player's own falling piece is passed as a blocker, so that settling blocks take it
      // into account.
      deps.applyGravity({ blockers: deps.pieceBlockers() });
      return true;
    },
  };
}
