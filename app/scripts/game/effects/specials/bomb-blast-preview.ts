import { DIAGONAL_RAYS, STRAIGHT_RAYS, stopsBlast } from '../../blocks/bomb/blast-rays';
import type { Grid } from '../../board/types';

/** One cell that a blast would reach, and by how many rays. */
export interface BlastPreviewCell {
  row: number;
  col: number;
  hits: number;
}

export interface BlastPreviewOptions {
  grid: Grid;
  /** Where the falling bomb will land. */
  row: number;
  col: number;
  rows: number;
  cols: number;
  isBombType(type: unknown): boolean;
  /** Active Expanded Explosion cards. */
  radiusBonus?: number;
}

/**
 * The whole reach of the blast that a landing bomb may set off, empty cells too, in the order in which its
 * rays get there. Empty when no bomb lies beside the landing place.
 */
export function bombBlastPreviewCells(options: BlastPreviewOptions): BlastPreviewCell[] {
  const { grid, rows, cols, isBombType, radiusBonus = 0 } = options;
  const isInside = (row: number, col: number) => row >= 0 && row < rows && col >= 0 && col < cols;
  const isBomb = (row: number, col: number) =>
    isInside(row, col) && Boolean(grid[row]?.[col]) && isBombType(grid[row][col]?.type);
  if (!STRAIGHT_RAYS.some(([down, right]) => isBomb(options.row + down, options.col + right))) return [];

  const keyOf = (row: number, col: number) => row * cols + col;
  const bombs = [{ row: options.row, col: options.col }];
  const goingOff = new Set([keyOf(options.row, options.col)]);
  const reached = new Map<number, BlastPreviewCell>();

  function add(row: number, col: number): void {
    goingOff.add(keyOf(row, col));
    bombs.push({ row, col });
  }

  function castRay(fromRow: number, fromCol: number, down: number, right: number, length: number): void {
    for (let step = 1; step <= length; step++) {
      const row = fromRow + down * step;
      const col = fromCol + right * step;
      if (!isInside(row, col)) return;
      const key = keyOf(row, col);
      if (goingOff.has(key)) continue;
      const entry = reached.get(key);
      if (entry) entry.hits += 1;
      else reached.set(key, { row, col, hits: 1 });
      if (stopsBlast(grid[row]?.[col])) return;
      if (isBomb(row, col)) add(row, col);
    }
  }

  // Both lists grow while they are read: first by the bombs that touch, then by those that the blast reaches.
  for (const { row, col } of bombs) {
    for (const [down, right] of STRAIGHT_RAYS) {
      if (isBomb(row + down, col + right) && !goingOff.has(keyOf(row + down, col + right))) {
        add(row + down, col + right);
      }
    }
  }
  for (const { row, col } of bombs) {
    for (const [down, right] of STRAIGHT_RAYS) castRay(row, col, down, right, 1 + radiusBonus);
    for (const [down, right] of DIAGONAL_RAYS) castRay(row, col, down, right, radiusBonus);
  }
  return [...reached.values()];
}
