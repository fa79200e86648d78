import type { FallingPiece } from '../types';

/**
 * Spends the time for which a piece may rest on its support and still be moved. True once it must land.
 * It counts frames, not the clock: a paused game takes nothing off it.
 */
export function currentLandingGraceElapsed(
  piece: FallingPiece | null,
  delta: number,
  graceSeconds: number,
): boolean {
  if (!piece) return false;
  piece.fastDrop = false;
  piece.forceDrop = false;
  if (piece.landImmediatelyOnBlock) return true;
  piece.lockTimer = Math.max(0, piece.lockTimer || 0) + Math.max(0, delta);
  return piece.lockTimer >= graceSeconds;
}
