/*
 * Decides on each call whether the partner needs a new packet about the own falling piece. It
 * settles the speed, derives motion and landing height, and folds them with the piece's other
 * course data into a signature. A packet goes out when that signature differs from the last one
 * sent, when the silence has lasted reconcileMs, or when forced. Send time and signature are
 * stored only after a successful send, so a change that failed to go out is tried again on the
 * next call.
 */
import { flipClockOf } from '../../blocks/board-flip/timing';
import type { FallingPiece } from '../../piece/types';
import type { CoopRuntimeState } from '../runtime-state';
import type { CoopSend } from '../wire/packets';
import { coopBrakeRemaining } from './brake';

export interface CoopPieceBroadcastDeps {
  isCoop(): boolean;
  current(): FallingPiece | null;
  state: Pick<
    CoopRuntimeState,
    'localPieceId' | 'playerIndex' | 'pieceSequence' | 'lastPieceSentAt' | 'lastPieceSignature'
  >;
  /** Local monotonic milliseconds. */
  now(): number;
  networkNow(): number;
  /** Degrees. */
  rotation(piece: FallingPiece): number;
  /** The game stands still: stopped, held by a dialog, or shaken. */
  motionBlocked(): boolean;
  /** Cells per second, with drops and brake. */
  fallSpeed(): number;
  currentY(): number;
  /** The height at which the piece would land. */
  predictionFloor(piece: FallingPiece): number;
  /** The longest silence. */
  reconcileMs: number;
  send: CoopSend;
}

export interface CoopPieceBroadcastSession {
  /** True when a packet went out. */
  broadcast(force?: boolean): boolean;
}

/**
 * Infinity leaves the other operand of Math.min as it is when no contact speed is set.
 */
const contactLimit = (piece: FallingPiece): number => piece._coopContactSpeed ?? Infinity;

/**
 * Portal and ice are tested before speed, because settleSpeed gives both 0 and they would
 * otherwise read as "hold".
 */
function motionOf(piece: FallingPiece, speed: number): string {
  if (piece.portalAnim) return 'portal';
  if (piece.iceSlide) return 'ice';
  return speed > 0 ? 'fall' : 'hold';
}

/**
 * The release speed is capped like the speed itself, so the partner's prediction doesn't outrun
 * the contact limit once the reserve is spent.
 */
function brakeFields(piece: FallingPiece) {
  return {
    coopBraking: Boolean(piece.coopBraking),
    coopBrakeHeld: Boolean(piece.coopBrakeHeld),
    coopBrakeRemaining: coopBrakeRemaining(piece),
    coopBrakeRate: piece.coopBraking ? (piece.coopBrakeRate ?? 0) : 0,
    coopBrakeReleaseSpeed: Math.min(piece.coopBrakeReleaseSpeed ?? 0, contactLimit(piece)),
  };
}

function blockFields({ type, mysteryTargetType, hiddenRewardType, brickColor, obj }: FallingPiece) {
  const { boardFlipIntervalMs, boardFlipRemainingMs } = flipClockOf(obj);
  return {
    type,
    mysteryTargetType,
    hiddenRewardType: hiddenRewardType ?? undefined,
    brickColor,
    boardFlipIntervalMs,
    boardFlipRemainingMs,
  };
}

/** Tells the partner of the own piece only when its motion changes: the partner predicts the rest. */
export function createCoopPieceBroadcastSession(deps: CoopPieceBroadcastDeps): CoopPieceBroadcastSession {
  const { state } = deps;

  // A speed of 0 with braking off makes the partner's prediction hold the piece where it is.
  function settleSpeed(piece: FallingPiece): number {
    if (piece.portalAnim || piece.iceSlide || piece.lockTimer > 0 || deps.motionBlocked()) {
      piece.coopBraking = false;
      return 0;
    }
    return Math.min(deps.fallSpeed(), contactLimit(piece));
  }

  return {
    broadcast(force = false) {
      const piece = deps.current();
      const pieceId = state.localPieceId;
      if (!deps.isCoop() || !piece || !pieceId) return false;
      // Runs before the signature and brakeFields, which both read the coopBraking flag that it
      // may clear.
      const speed = settleSpeed(piece);
      const motion = motionOf(piece, speed);
      const rotation = deps.rotation(piece);
      const floorY = deps.predictionFloor(piece);
      // Speed counts in hundredths, so 1.231 and 1.234 both give 123 and cause no packet. The
      // current height is left out, as it changes throughout a plain fall.
      const signature = [
        pieceId,
        piece.col,
        rotation,
        Math.round(speed * 100),
        piece.coopBraking ? 'braking' : 'free',
        piece.coopBrakeHeld ? 'brakeHeld' : 'brakeReleased',
        piece.fastDrop ? 1 : 0,
        piece.forceDrop ? 1 : 0,
        motion,
        floorY,
      ].join(':');
      // Silence is measured on the local clock, while sentAt bears the shared one, from which the
      // partner works out the packet's age.
      const now = deps.now();
      const reconciliation = now - state.lastPieceSentAt >= deps.reconcileMs;
      if (!force && !reconciliation && signature === state.lastPieceSignature) return false;

      // Counts up even if the send fails; a gap does no harm, since the partner accepts any higher
      // number.
      const seq = ++state.pieceSequence;
      const sent = deps.send('coop_piece_state', {
        eventId: `${pieceId}:${seq}`,
        pieceId,
        seq,
        ...blockFields(piece),
        row: piece.row,
        col: piece.col,
        vy: deps.currentY(),
        rotation,
        speed,
        floorY,
        motion,
        sentAt: deps.networkNow(),
        ...brakeFields(piece),
        fastDrop: piece.fastDrop,
        forceDrop: piece.forceDrop,
        reconciliation,
        ownerIndex: state.playerIndex,
      });
      if (!sent) return false;
      state.lastPieceSentAt = now;
      state.lastPieceSignature = signature;
      return true;
    },
  };
}
