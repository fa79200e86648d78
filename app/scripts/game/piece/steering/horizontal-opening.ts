import { BOARD_ROWS } from '../../../rules/board-tuning';
import { slotY } from '../../../rules/slot-center';

const SEARCH_STEP = 0.08;

/**
 * The height at which a piece that falls from one height to another can slip into the column beside it,
 * or null. A fast drop passes a gap of one row within a single frame, so the rows' centres come first.
 */
export function findCrossedHorizontalOpening(
  fromY: number,
  toY: number,
  canMoveAtY: (y: number) => boolean,
): number | null {
  for (let row = 0; row < BOARD_ROWS; row++) {
    const center = slotY(row);
    if (center <= fromY && center >= toY && canMoveAtY(center)) return center;
  }
  for (let y = fromY; y > toY; y -= SEARCH_STEP) if (canMoveAtY(y)) return y;
  return canMoveAtY(toY) ? toY : null;
}
