import { clamp, type Size } from '../edges';

const GAP_PX = 17;
const EDGE_PX = 14;
/** Keeps the arrow off the rounded corners. */
const ARROW_INSET_PX = 24;

/** To the left of the target where there is room, else to its right. All in the screen's own units. */
export function placeBeside(
  target: { left: number; right: number; middle: number },
  tooltip: Size,
  screen: Size,
) {
  const leftOfTarget = target.left - tooltip.width - GAP_PX;
  const side = leftOfTarget < EDGE_PX ? 'right' : 'left';
  const wanted = side === 'left' ? leftOfTarget : target.right + GAP_PX;
  const top = clamp(target.middle - tooltip.height / 2, EDGE_PX, screen.height - tooltip.height - EDGE_PX);
  return {
    side,
    left: clamp(wanted, EDGE_PX, screen.width - tooltip.width - EDGE_PX),
    top,
    arrowTop: clamp(target.middle - top, ARROW_INSET_PX, tooltip.height - ARROW_INSET_PX),
  };
}
