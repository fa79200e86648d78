import type { GridPosition } from '../../board/types';

/** Play time between two pulses of one hole. */
export const BLACK_HOLE_INTERVAL_MS = 30000;
/** The last stretch before a pulse, in which every whole second is announced. */
export const BLACK_HOLE_WARNING_MS = 3000;

/** The square of cells that a hole holds; every edge belongs to it. */
export interface BlackHoleBounds {
  top: number;
  left: number;
  bottom: number;
  right: number;
  size: number;
}

export type RankedBlackHole = GridPosition & { size: number };

/** Cells that a hole of this size must swallow to grow: two full rings. */
export const blackHoleGrowthTarget = (size: number): number => 2 * (4 * size + 4);

/** The dominant hole first: the larger, then the higher, then the one further left. */
export const compareBlackHoles = (a: RankedBlackHole, b: RankedBlackHole): number =>
  b.size - a.size || a.row - b.row || a.col - b.col;

export const blackHoleSquare = (top: number, left: number, size: number): BlackHoleBounds => ({
  top,
  left,
  bottom: top + size - 1,
  right: left + size - 1,
  size,
});

/** Where a span of `size` around `at` begins: in the middle, the odd cell after it, moved onto the board. */
const spanStart = (at: number, size: number, length: number): number =>
  Math.max(0, Math.min(at - Math.floor((size - 1) / 2), length - size));

/** The square of a hole whose core is at this slot, whatever happened before. */
export const blackHoleBounds = (
  row: number,
  col: number,
  size: number,
  rows: number,
  cols: number,
): BlackHoleBounds => blackHoleSquare(spanStart(row, size, rows), spanStart(col, size, cols), size);

/** The part of a square that lies on the board. It need not be square; `size` is its shorter side. */
export function clampBlackHoleBounds(bounds: BlackHoleBounds, rows: number, cols: number): BlackHoleBounds {
  const top = Math.max(0, bounds.top);
  const left = Math.max(0, bounds.left);
  const bottom = Math.min(rows - 1, bounds.bottom);
  const right = Math.min(cols - 1, bounds.right);
  return { top, left, bottom, right, size: Math.min(bounds.size, bottom - top + 1, right - left + 1) };
}

function resizedStart(from: number, to: number, size: number, wanted: number): number {
  const flush = to - size + 1;
  return size > to - from + 1
    ? Math.max(flush, Math.min(from, wanted))
    : Math.max(from, Math.min(flush, wanted));
}

/** The new square of a hole that grows around its previous one, or shrinks inside it. */
export function resizedBlackHoleBounds(
  { row, col }: GridPosition,
  size: number,
  previous: BlackHoleBounds,
  rows: number,
  cols: number,
): BlackHoleBounds {
  const wanted = blackHoleBounds(row, col, size, rows, cols);
  const { top, left, bottom, right } = clampBlackHoleBounds(previous, rows, cols);
  return blackHoleSquare(
    resizedStart(top, bottom, size, wanted.top),
    resizedStart(left, right, size, wanted.left),
    size,
  );
}

export const isInBlackHoleBounds = (bounds: BlackHoleBounds, row: number, col: number): boolean =>
  row >= bounds.top && row <= bounds.bottom && col >= bounds.left && col <= bounds.right;

/** The ring of cells around the square, corners included, as far as it lies on the board. */
export function blackHolePerimeter(bounds: BlackHoleBounds, rows: number, cols: number): GridPosition[] {
  const ring: GridPosition[] = [];
  for (let row = Math.max(0, bounds.top - 1); row <= Math.min(rows - 1, bounds.bottom + 1); row++) {
    for (let col = Math.max(0, bounds.left - 1); col <= Math.min(cols - 1, bounds.right + 1); col++) {
      if (!isInBlackHoleBounds(bounds, row, col)) ring.push({ row, col });
    }
  }
  return ring;
}
