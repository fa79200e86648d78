/*
 * Runs the attacker's side of an invasion: it opens a portal to a rival, sends the falling piece
 * through it, forwards the steering and waits to hear what became of the piece. One session in the
 * shared runtime state holds the portal and at most one piece away, from crossing to outcome. A
 * refusal gives the piece back from a snapshot; a landing brings the next piece. Replies count
 * only if they come from the target and name the current portal or piece, and remembered ids keep
 * repeated replies from acting twice. While a piece is away the board has no current one, so each
 * ending must restore or spawn one, unless the game is over.
 */
import type { GamePorts } from '../../app/ports/game-ports';
import { type PieceTurnPorts, showPieceTurn } from '../../game/blocks/gear/piece-turn';
import { setPortalForeground } from '../../game/blocks/portal/travel';
import { dressPiece, type PieceDressPorts } from '../../game/piece/piece-dress';
import type { FallingPiece } from '../../game/piece/types';
import { isFixedEditorBlockType } from '../../rules/block-table';
import { BOARD_ROWS } from '../../rules/board-tuning';
import { clamp } from '../../rules/numbers';
import { slotX, slotY } from '../../rules/slot-center';
import { VERSUS_BOARD_ACTIVITY_PLAYING } from '../../rules/versus/board-activity';
import type { AttackSource, UncheckedPacket } from '../attacks/attack-packets';
import { glanceAtRival } from '../stream/rival-glance';
import type { VersusStream } from '../stream/stream-types';
import { freeRowFrom } from './free-row';
import { createPieceGroup, type PieceGroupPorts } from './invader-look';
import { type InvasionSide, invasionPiecePacket, isVersusInvasionTransferType } from './invasion-packets';
import {
  type CrossingSnapshot,
  createVersusInvasionSession,
  hasPiecesLeft,
  NO_PIECE_AWAY,
  type OutboundSession,
  outsideX,
  type PieceAway,
  VERSUS_INVASION_ACK_TIMEOUT_MS,
  VERSUS_INVASION_OUTCOME_TIMEOUT_MS,
  VERSUS_INVASION_OWNED_PORTAL_MS,
  type VersusInvasionRuntimeState,
  versusInvasionCanCross,
} from './invasion-session';

export interface InvasionOutboundDeps
  extends PieceGroupPorts,
    PieceDressPorts,
    PieceTurnPorts,
    Pick<
      GamePorts,
      | '_awardItem'
      | '_boardDimensions'
      | '_gameBoard'
      | '_heldGameplayInput'
      | '_normalizedBlockRotation'
      | '_resetGameplayInputState'
      | '_runMode'
      | '_startHeldMove'
      | '_syncHeldFastDrop'
      | '_syncMouseFastDropForCurrent'
      | 'applyPosTilt'
      | 'createGhostGroup'
      | 'performance'
      | 'removeSceneObject'
      | 'scene'
      | 'spawnBlock'
      | 'triggerSkullGameOver'
      | 'visualCurrentRow'
    > {
  state: VersusInvasionRuntimeState;
  stream(): Pick<VersusStream, 'selected' | 'state' | 'sendAttackTo'> | null | undefined;
  newId(): string;
  wallTime(): number;
  earthquakeActive(): boolean;
  /**
   * False for an id that has been handled before; the reply is then dropped.
   */
  rememberResultId(id: string): boolean;
  closePortal(reason: string): boolean;
  syncView(): void;
  showStatus(key: string): void;
}

export interface PieceRelease {
  /** Puts the piece back where it left. */
  restore?: boolean;
  /** Lets the portal take another. */
  decrement?: boolean;
}

/** The attacker's half. */
export interface InvasionOutboundController {
  /** Opens a portal to the selected rival. It can be used before the rival has answered. */
  sendCard(maxPieces: number, cardId?: string): boolean;
  /** Pushes the falling piece out through that edge. */
  cross(side: InvasionSide): boolean;
  /** Steers the piece on the rival's board. */
  sendControl(action: string, extras?: { col?: number }): boolean;
  /**
   * Rebuilds the piece from its snapshot, but leaves the session as it is; release does the
   * clearing. False when there is no snapshot, the run has stopped, the board already has a piece
   * or the column has no free row.
   */
  restore(session: OutboundSession): boolean;
  /** Ends the wait for the piece that is away; the board gets it back, or gets the next one. */
  release(session: OutboundSession, how?: PieceRelease): boolean;
  /** The rival's answer to the portal or to the piece. */
  receiveResult(reply: UncheckedPacket, context: AttackSource, replyId: string): boolean;
  /** What became of a piece; the report is known to be new and to come from the invaded rival. */
  settleOutcome(report: UncheckedPacket): boolean;
}

/** A piece that comes back doesn't pop up like a new one. */
const RETURNED_SPAWN_AGE = 0.3;

/**
 * Copies plain values only. The scene object is left out, since it goes off with the crossing
 * animation and a restored piece gets a new one.
 */
function snapshotOf(piece: FallingPiece, rotation: number): CrossingSnapshot {
  const { row, col, type, vy, lucky, mysteryTargetType, anvilStrength, brickColor, hiddenRewardType } = piece;
  const { obj, ...source } = piece.portalSourceCell ?? { obj: null };
  return {
    row,
    col,
    type,
    vy,
    lucky,
    mysteryTargetType,
    anvilStrength,
    rotation,
    orientationMarked: Boolean(piece._gearOrientationMarked),
    details: { brickColor, hiddenRewardType },
    portalSourceCell: obj && source,
  };
}

export function createVersusInvasionOutboundController(
  deps: InvasionOutboundDeps,
): InvasionOutboundController {
  const { state } = deps;

  // The comparison with true turns a missing stream into a plain failure, so callers can undo what
  // they have prepared.
  const send = <Packet extends { kind: string }>({ targetId }: OutboundSession, packet: Packet): boolean =>
    deps.stream()?.sendAttackTo(targetId, packet) === true;

  const needsPiece = (): boolean => deps._runMode.running && !deps._gameBoard.current;

  function playingRival(): string | null {
    const stream = deps.stream();
    return stream && glanceAtRival(stream).activity === VERSUS_BOARD_ACTIVITY_PLAYING
      ? stream.selected()
      : null;
  }

  // Drops the ownership entry as well. playOn removes only the session, so a portal that closed
  // normally stays in ownedPortals.
  function forgetPortal({ portalId }: OutboundSession): void {
    state.setOutbound(null);
    state.ownedPortals.delete(portalId);
  }

  function removeCrossingObject(session: OutboundSession): void {
    if (session.crossingVisual) deps.removeSceneObject(session.crossingVisual.obj);
    session.crossingVisual = null;
  }

  // The object leaves the scene first, because the session holds the reference to it that the
  // reset clears.
  function forgetPiece(session: OutboundSession): void {
    removeCrossingObject(session);
    Object.assign(session, NO_PIECE_AWAY);
    session.phase = session.portalOpen ? 'open' : 'closed';
  }

  // Safe to call after a restore that worked: the board then has a piece and no second one is
  // spawned.
  function playOn(session: OutboundSession): void {
    if (needsPiece()) deps.spawnBlock({ forceCenter: true });
    // The session may have been dropped or replaced meanwhile, so it is cleared only if it is
    // still the current one.
    if (!session.portalOpen && state.outbound === session) state.setOutbound(null);
    deps.syncView();
  }

  function closeWhenUsedUp(session: OutboundSession): void {
    if (!hasPiecesLeft(session)) deps.closePortal('limit');
  }

  // On a board of four columns only column 0 lets a piece out to the left and only column 3 to the
  // right. A piece inside a portal or sliding on ice stays, as does any piece during an
  // earthquake.
  function canLeave(piece: FallingPiece, side: InvasionSide): boolean {
    if (piece.portalAnim || piece.iceSlide || deps.earthquakeActive()) return false;
    const edge = side === 'left' ? 0 : deps._boardDimensions.cols - 1;
    return piece.col === edge && isVersusInvasionTransferType(piece.type);
  }

  /** A key that is held through the crossing goes on to steer the piece over there. */
  function keepOnlyHeldMove(): void {
    // Read before the reset, which would otherwise lose the direction that is to start again.
    const { direction } = deps._heldGameplayInput;
    deps._resetGameplayInputState();
    if (direction) deps._startHeldMove(direction);
  }

  function restore(session: OutboundSession): boolean {
    const snapshot = session.activePieceSnapshot;
    if (!snapshot || !needsPiece()) return false;
    const { rotation, orientationMarked, details, portalSourceCell: source, ...kept } = snapshot;
    const { _gameBoard: board, _boardDimensions: dimensions } = deps;
    const col = clamp(kept.col, 0, dimensions.cols - 1);
    // The board may have risen meanwhile.
    const leftFrom = clamp(kept.row, 0, BOARD_ROWS - 1);
    const row = freeRowFrom(board.grid, leftFrom, col);
    if (row < 0) return false;
    // In its old row the piece keeps its exact height between two cells. If it had to move, say
    // from row 5 to row 3, that height would lie inside blocks, so it takes the centre of the new
    // row.
    const vy = row === leftFrom ? kept.vy : slotY(row);

    // The crossing may still be running. Without this the board would show the piece twice.
    removeCrossingObject(session);
    const obj = createPieceGroup(deps, kept.type, { brickColor: source?.brickColor ?? details.brickColor });
    obj.position.set(slotX(col, dimensions.cols), vy, 0);
    obj.scale.setScalar(1);
    deps.applyPosTilt(obj);
    deps.scene.add(obj);
    // The order of the spreads matters: kept still carries the old row, column and height, and the
    // corrected ones below must override them.
    board.current = {
      ...kept,
      ...details,
      row,
      col,
      vy,
      obj,
      lockTimer: 0,
      fastDrop: false,
      forceDrop: false,
      spawnAge: RETURNED_SPAWN_AGE,
      iceControlLocked: false,
      givenBack: true,
      portalSourceCell: source && { ...source, obj },
    };
    // An unturned, unmarked piece gets neither field, as it had no marked orientation when it
    // left.
    if (orientationMarked || rotation !== 0) {
      board.current._rotation = rotation;
      board.current._gearOrientationMarked = true;
    }
    if (!isFixedEditorBlockType(kept.type)) {
      board.ghostObj = deps.createGhostGroup(kept.type);
      board.ghostObj.visible = false;
      deps.scene.add(board.ghostObj);
    }
    dressPiece(deps, board.current);
    showPieceTurn(deps, board);
    // The piece starts with fast drop off, so a drop key or mouse button that is still held has to
    // be applied anew.
    deps._syncHeldFastDrop();
    deps._syncMouseFastDropForCurrent();
    return true;
  }

  // The order is binding. The restore needs the snapshot, which forgetPiece wipes, and playOn
  // comes last so that it spawns the next piece if the restore failed. A refusal on a portal with
  // 1 piece used takes the count back to 0, so the portal can be tried again.
  function release(session: OutboundSession, how: PieceRelease = {}): boolean {
    if (!session.activePieceId) return false;
    if (how.decrement) session.piecesUsed = Math.max(0, session.piecesUsed - 1);
    if (how.restore) restore(session);
    forgetPiece(session);
    playOn(session);
    return true;
  }

  function portalRefused(session: OutboundSession): void {
    forgetPortal(session);
    removeCrossingObject(session);
    deps.syncView();
    if (session.cardId) deps._awardItem({ type: 'card', cardId: session.cardId, payload: {} });
    deps.showStatus('versus.invasionBlocked');
  }

  // Acceptance replaces the short wait for an answer with the longer one for the outcome. If this
  // was the last piece the portal closes now, but the session stays until the outcome is in.
  function pieceAccepted(session: OutboundSession): void {
    session.activePieceAccepted = true;
    session.activePieceDeadline = deps.wallTime() + VERSUS_INVASION_OUTCOME_TIMEOUT_MS;
    closeWhenUsedUp(session);
  }

  // The test for an empty id matters: with no piece away, a packet with an empty pieceId would
  // otherwise match.
  const namesPieceAway = (session: OutboundSession, { portalId, pieceId }: UncheckedPacket): boolean =>
    session.activePieceId !== '' && portalId === session.portalId && pieceId === session.activePieceId;

  return {
    sendCard(maxPieces, cardId = '') {
      // A player has one portal at a time, in either direction.
      if (!deps._runMode.versus || state.outbound || state.inbound) return false;
      const targetId = playingRival();
      if (!targetId) return false;
      const portalId = deps.newId();
      const now = deps.wallTime();
      const portal = createVersusInvasionSession({ portalId, targetId, maxPieces, now });
      const session: OutboundSession = { ...portal, ...NO_PIECE_AWAY, cardId };
      // Session and ownership are recorded before the packet goes out, and both are taken back if
      // it can't be sent. The portal id is also the packet's id, by which the answer is recognised
      // later.
      state.setOutbound(session);
      state.ownedPortals.set(portalId, { targetId, expiresAt: now + VERSUS_INVASION_OWNED_PORTAL_MS });
      if (!send(session, { id: portalId, kind: 'invasion_open', portalId, maxPieces: session.maxPieces })) {
        forgetPortal(session);
        return false;
      }
      session.phase = 'open';
      deps.syncView();
      deps.showStatus('versus.invasionReady');
      return true;
    },

    cross(side) {
      const session = state.outbound;
      const board = deps._gameBoard;
      const piece = board.current;
      const now = deps.wallTime();
      if (!piece || !session || session.activePieceId) return false;
      if (!versusInvasionCanCross(session, now) || !canLeave(piece, side)) return false;
      const pieceId = deps.newId();
      // Rotation and visible row are taken while the piece is still the board's current one.
      const rotation = deps._normalizedBlockRotation(piece);
      const crossing = { portalId: session.portalId, pieceId, side, row: deps.visualCurrentRow(), rotation };
      // Sent before the board is touched, so a failed send leaves the piece in play.
      if (!send(session, invasionPiecePacket(piece, crossing))) return false;

      if (board.ghostObj) deps.removeSceneObject(board.ghostObj);
      board.ghostObj = null;
      board.current = null;
      const { obj } = piece;
      setPortalForeground(obj, true);
      // Two clocks are in use: the deadline counts in wall time, the crossing animation in
      // performance time.
      const away: PieceAway = {
        activePieceId: pieceId,
        activePieceSide: side,
        activePieceType: piece.type,
        activePieceSnapshot: snapshotOf(piece, rotation),
        activePieceAccepted: false,
        activePieceDeadline: now + VERSUS_INVASION_ACK_TIMEOUT_MS,
        crossingVisual: {
          obj,
          fromX: obj.position.x,
          toX: outsideX(side, deps._boardDimensions.halfWidth),
          startedAt: deps.performance.now(),
        },
      };
      Object.assign(session, away);
      session.phase = 'crossing';
      // Counted at departure, not at landing; a refusal takes it back.
      session.piecesUsed += 1;
      // Only now: a held move that starts again must not find the piece at the edge and cross twice.
      keepOnlyHeldMove();
      deps.syncView();
      return true;
    },

    // Refused until the crossing is over, and when no piece is away.
    sendControl(action, extras = {}) {
      const session = state.outbound;
      if (!session?.activePieceId || session.phase !== 'controlling') return false;
      const { portalId, activePieceId: pieceId } = session;
      return send(session, {
        id: deps.newId(),
        kind: 'invasion_control',
        portalId,
        pieceId,
        action,
        ...extras,
      });
    },

    restore,
    release,

    // An id is remembered only after the reply has been matched to the portal or piece, so a stray
    // reply uses up nothing. Anything but a literal true counts as a refusal.
    receiveResult(reply, context, replyId) {
      const session = state.outbound;
      if (!session || context.from !== session.targetId) return false;
      const accepted = reply.accepted === true;
      if (reply.kind === 'invasion_open') {
        if (replyId !== session.portalId || !deps.rememberResultId(replyId)) return false;
        if (!accepted) portalRefused(session);
        return true;
      }
      if (reply.kind !== 'invasion_piece' || !namesPieceAway(session, reply)) return false;
      if (!deps.rememberResultId(replyId)) return false;
      if (accepted) pieceAccepted(session);
      else release(session, { restore: true, decrement: true });
      return true;
    },

    settleOutcome(report) {
      const session = state.outbound;
      const isAway = session !== null && namesPieceAway(session, report);
      if (report.outcome === 'skull') {
        // An invader that landed long ago takes its owner with it all the same.
        if (isAway) {
          // No playOn here: the game ends, so no next piece is wanted.
          forgetPiece(session);
          deps.closePortal('skull');
        }
        deps.triggerSkullGameOver(null);
        return true;
      }
      // A landing matters only for the piece that is awaited. A late report on one already written
      // off must not spawn another.
      if (!isAway || report.outcome !== 'landed') return false;
      forgetPiece(session);
      // Closing comes before playOn, which drops the session only when it finds the portal closed.
      closeWhenUsedUp(session);
      playOn(session);
      return true;
    },
  };
}
