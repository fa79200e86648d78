import { slotY } from '../../rules/slot-center';
import { BLOCK_COLLISION_EPS } from '../board/piece-collision';
import type { SceneObject } from '../board/types';
import type { FallingPiece } from './types';

export interface RainLiftOptions {
  current: FallingPiece | null;
  /** The slot that a block from above is about to take. */
  col: number;
  row: number;
  /** Columns that the piece touches. */
  touchedCols(): readonly number[];
  applyPosTilt(obj: SceneObject): void;
  /** Takes the piece back from a portal that it was about to enter. */
  cancelPortalApproach(piece: FallingPiece): void;
}

/** Sets the piece on top of a block that lands where it is. True when it was in the way. */
export function liftCurrentAboveRainCell({
  current,
  col,
  row,
  touchedCols,
  applyPosTilt,
  cancelPortalApproach,
}: RainLiftOptions): boolean {
  if (!current?.obj || !touchedCols().includes(col)) return false;
  const { position } = current.obj;
  const pieceY = Number.isFinite(position.y) ? position.y : current.vy;
  if (Math.abs(pieceY - slotY(row)) >= 1 - BLOCK_COLLISION_EPS) return false;

  if (current.portalAnim) cancelPortalApproach(current);
  const y = slotY(row - 1);
  current.row = row - 1;
  current.vy = y;
  position.y = y;
  current.lockTimer = 0;
  current.landImmediatelyOnBlock = false;
  if (current.iceSlide) {
    current.iceSlide.from.y = y;
    current.iceSlide.to.y = y;
  }
  applyPosTilt(current.obj);
  return true;
}
