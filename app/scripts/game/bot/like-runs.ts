/** Up, down, left, right, as [row, col]. */
export const DIRECTIONS = [
  [-1, 0],
  [1, 0],
  [0, -1],
  [0, 1],
] as const;

/** The like cells that lie in unbroken lines around a slot. */
export interface LikeRuns {
  cells: number;
  /** In how many of the four directions there are any. */
  directions: number;
}

export function countLikeRuns(
  row: number,
  col: number,
  isLike: (row: number, col: number) => boolean,
): LikeRuns {
  let cells = 0;
  let directions = 0;
  for (const direction of DIRECTIONS) {
    const down = direction[0];
    const right = direction[1];
    const before = cells;
    for (let r = row + down, c = col + right; isLike(r, c); r += down, c += right) cells++;
    if (cells > before) directions++;
  }
  return { cells, directions };
}
