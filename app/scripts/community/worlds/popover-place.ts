/** Where the practice popover stands, in surface pixels. */

const SURFACE = { width: 1920, height: 1080 };
const MARGIN = { top: 20, other: 24 };
const GAP = 16;
const TAIL_INSET = 18;
/** The list fades out at its ends. */
const FADE = { top: 25, bottom: 120 };

type Edges = Record<'left' | 'right' | 'top' | 'bottom', number>;

export interface PopoverPlace {
  left: number;
  top: number;
  /** Of the point towards the button, from the popover's left edge. */
  tailX: number;
  isBelow: boolean;
}

const within = (value: number, least: number, most: number) => Math.max(least, Math.min(most, value));

/** Null when the button has scrolled out of sight. */
export function popoverPlace(anchor: Edges, list: Edges, width: number, height: number): PopoverPlace | null {
  if (anchor.bottom < list.top + FADE.top || anchor.top > list.bottom - FADE.bottom) return null;
  const centre = (anchor.left + anchor.right) / 2;
  const left = within(centre - width / 2, MARGIN.other, SURFACE.width - width - MARGIN.other);
  const above = anchor.top - height - GAP;
  const isBelow = above < MARGIN.top;
  const top = within(
    isBelow ? anchor.bottom + GAP : above,
    MARGIN.top,
    SURFACE.height - height - MARGIN.other,
  );
  return { left, top, tailX: within(centre - left, TAIL_INSET, width - TAIL_INSET), isBelow };
}
