import { clamp, type Size } from '../edges';
import type { ClockInterval } from './cell-details';
import type { RecentChoice } from './history';

export type PopupAction =
  | { kind: 'block'; choice: RecentChoice }
  | { kind: 'clock'; interval: ClockInterval }
  | { kind: 'color'; color: string }
  | { kind: 'size' }
  | { kind: 'remove'; target: 'selection' | 'object' | 'block' };

export interface PopupControl {
  element: HTMLButtonElement | HTMLInputElement;
  action: PopupAction;
}

/** The arrows walk the rows that the eye sees. */
export const CONTROLS_PER_ROW = { block: 3, clock: 4, color: 4, size: 1, remove: 1 } as const;

/** The control in the row above or below, in the same column or the last; null beyond the ends. */
export function verticalNeighbour(
  kinds: readonly PopupAction['kind'][],
  index: number,
  dy: number,
): number | null {
  const rows: number[][] = [];
  kinds.forEach((kind, at) => {
    const row = rows.at(-1);
    if (row && kinds[at - 1] === kind && row.length < CONTROLS_PER_ROW[kind]) row.push(at);
    else rows.push([at]);
  });
  const from = rows.findIndex((row) => row.includes(index));
  const to = rows[from + Math.sign(dy)];
  return to?.[rows[from]?.indexOf(index) ?? 0] ?? to?.at(-1) ?? null;
}

const CELL_GAP = 15;
const SCREEN_MARGIN = 12;
const ARROW_MARGIN = 22;

/** Above the cell where there is room. All in the screen's own pixels. */
export function placePopup(
  screen: Size,
  popup: Size,
  cell: { centreX: number; top: number; bottom: number },
) {
  const above = cell.top - CELL_GAP - popup.height;
  const side = above < SCREEN_MARGIN ? 'below' : 'above';
  const top = side === 'above' ? above : cell.bottom + CELL_GAP;
  const left = clamp(
    cell.centreX - popup.width / 2,
    SCREEN_MARGIN,
    screen.width - popup.width - SCREEN_MARGIN,
  );
  return {
    side,
    left,
    top: clamp(top, SCREEN_MARGIN, screen.height - popup.height - SCREEN_MARGIN),
    arrowX: clamp(cell.centreX - left, ARROW_MARGIN, popup.width - ARROW_MARGIN),
  };
}
