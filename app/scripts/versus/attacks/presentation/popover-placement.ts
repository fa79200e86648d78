import { clamp } from '../../../rules/numbers';
import type { EdgeRect } from '../../../runtime/logical-viewport';

export type Bounds = Pick<EdgeRect, 'left' | 'top' | 'right' | 'bottom'>;

export interface PopoverPlacement {
  below: boolean;
  /** Of its centre. */
  x: number;
  /** Of the edge that faces the portrait. */
  y: number;
  /** From its left edge. */
  tailX: number;
}

const SAFE_INSET = 18;
const GAP = 12;

const within = (value: number, least: number, most: number, withoutRoom: number): number =>
  least <= most ? clamp(value, least, most) : withoutRoom;

/** Above a portrait where there is room, else below it, and as far inside the bounds as can be. */
export function placePopover(
  portrait: Bounds,
  bounds: Bounds,
  width: number,
  height: number,
): PopoverPlacement {
  const anchorX = (portrait.left + portrait.right) / 2;
  const side = SAFE_INSET + width / 2;
  const x = within(anchorX, bounds.left + side, bounds.right - side, (bounds.left + bounds.right) / 2);

  const below = portrait.top - bounds.top < height + SAFE_INSET + GAP;
  const wantedY = below ? portrait.bottom + GAP : portrait.top - GAP;
  const highest = bounds.top + SAFE_INSET + (below ? 0 : height);
  const lowest = bounds.bottom - SAFE_INSET - (below ? height : 0);

  return {
    below,
    x,
    y: within(wantedY, highest, lowest, wantedY),
    tailX: clamp(anchorX - (x - width / 2), SAFE_INSET, width - SAFE_INSET),
  };
}
