/*
 * Chooses where a piece enters by sorting the free columns into four groups, from roomy without a
 * skull on top down to merely free, and taking the column nearest the middle from the first group
 * that holds one. A forced middle or a valid last placement skips all this and allows no other
 * column.
 */
import type { BlockType, Grid } from '../types';

export interface SpawnColumnOptions {
  grid: Grid;
  rows: number;
  cols: number;
  /** −1 for none yet. */
  lastPlacedCol: number;
  forceCenter?: boolean;
  coopMode?: boolean;
  coopPlayerIndex?: number;
  skullType: BlockType;
  isBoardCollectibleType(type: unknown): boolean;
}

/** A column with this many free rows below the top one is worth spawning in. */
const ROOM_BELOW_TOP = 3;

/** The column in which the next piece enters, or null: the game is over. */
export function chooseSpawnColumn({
  grid,
  rows,
  cols,
  lastPlacedCol,
  forceCenter = false,
  coopMode = false,
  coopPlayerIndex = 0,
  skullType,
  isBoardCollectibleType,
}: SpawnColumnOptions): number | null {
  function topTaken(col: number): boolean {
    const cell = grid[0]?.[col];
    if (!cell) return false;
    // A collectible that is still falling does not block the entry.
    const fallsAsReward = (cell._secretRewardFallCellsPerSecond ?? 0) > 0;
    return !(fallsAsReward && isBoardCollectibleType(cell.type));
  }
  const ifFree = (col: number): number | null => (topTaken(col) ? null : col);

  const center = Math.floor(cols / 2);
  if (forceCenter) return ifFree(center);
  if (lastPlacedCol >= 0 && lastPlacedCol < cols) return ifFree(lastPlacedCol);

  function hasRoom(col: number): boolean {
    for (let row = 1; row <= ROOM_BELOW_TOP; row++) {
      if (row >= rows || grid[row]?.[col]) return false;
    }
    return true;
  }
  function isSafe(col: number): boolean {
    for (let row = 0; row < rows; row++) {
      const cell = grid[row]?.[col];
      if (cell) return cell.type !== skullType;
    }
    return true;
  }

  const free: number[] = [];
  for (let col = 0; col < cols; col++) if (!topTaken(col)) free.push(col);
  const roomy = free.filter(hasRoom);
  const candidates = [roomy.filter(isSafe), free.filter(isSafe), roomy, free].find((list) => list.length > 0);
  if (!candidates) return null;

  if (coopMode) {
    // The two players start one column either side of the middle, clamped to the board. Only the
    // top cell is checked here, not room or skulls; if it is taken, the nearest candidate is used.
    const side = Math.min(cols - 1, Math.max(0, center + (coopPlayerIndex === 0 ? -1 : 1)));
    if (!topTaken(side)) return side;
  }
  return candidates.reduce((best, col) => (Math.abs(col - center) < Math.abs(best - center) ? col : best));
}
