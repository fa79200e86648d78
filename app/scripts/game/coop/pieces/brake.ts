import type { FallingPiece } from '../../piece/types';

/** Cells of normal fall that each piece can brake for. */
export const COOP_BRAKE_CAPACITY = 4;
export const COOP_BRAKE_MULTIPLIER = 0.5;

/** What rounding leaves of a spent reserve. */
const EMPTY_RESERVE = 1e-8;

export interface CoopBrakeQuery {
  piece: FallingPiece | null;
  active: boolean;
  held: boolean;
  /** The factor without the brake. */
  automatic?: number;
  /** Cells per second. */
  normalSpeed: number;
  /** Seconds of the frame; 0 only asks, and spends nothing. */
  delta?: number;
}

/** A piece that has never braked has it all. */
export function coopBrakeRemaining(piece: Pick<FallingPiece, 'coopBrakeRemaining'> | null): number {
  const reserve = piece?.coopBrakeRemaining ?? COOP_BRAKE_CAPACITY;
  return Number.isFinite(reserve) ? Math.min(COOP_BRAKE_CAPACITY, Math.max(0, reserve)) : COOP_BRAKE_CAPACITY;
}

/** The factor on the normal fall speed. Notes on the piece what the frame would cost. */
export function coopBrakeMultiplier(query: CoopBrakeQuery): number {
  const { piece, automatic = 1, delta = 0 } = query;
  if (!piece) return automatic;
  piece.coopBrakeHeld = query.active && query.held;
  piece.coopBraking = false;
  const reserve = coopBrakeRemaining(piece);
  if (!piece.coopBrakeHeld || reserve === 0 || automatic <= COOP_BRAKE_MULTIPLIER) return automatic;
  if (piece.fastDrop || piece.forceDrop || piece.portalAnim || piece.iceSlide) return automatic;

  const rate = Math.max(0, query.normalSpeed);
  const wanted = rate * delta;
  const cost = Math.min(reserve, wanted);
  const covered = wanted > 0 ? cost / wanted : 1;
  const factor = automatic + (COOP_BRAKE_MULTIPLIER - automatic) * covered;
  piece.coopBraking = true;
  piece.coopBrakeRate = rate;
  piece.coopBrakeReleaseSpeed = rate * automatic;
  if (delta > 0) piece._coopBrakeFrame = { cost, distance: wanted * factor };
  return factor;
}

/** Pays for the part of the planned way that the piece has really fallen. Answers the reserve used. */
export function spendCoopBrake(piece: FallingPiece, fromY: number): number {
  const frame = piece._coopBrakeFrame;
  piece._coopBrakeFrame = null;
  const moved = Math.max(0, fromY - piece.vy);
  const used = frame && frame.distance > 0 ? frame.cost * Math.min(1, moved / frame.distance) : 0;
  const left = coopBrakeRemaining(piece) - used;
  if (frame) piece.coopBrakeRemaining = left > EMPTY_RESERVE ? left : 0;
  if (used === 0 || left <= EMPTY_RESERVE) piece.coopBraking = false;
  return used;
}
