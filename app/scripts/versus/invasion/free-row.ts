import type { Grid } from '../../game/board/types';
import { isBoardCollectibleType, PORTAL_TYPE } from '../../rules/block-table';

/**
 * Where a piece goes on after blocks may have come into its place: in its row, or above them, −1 when there is no
 * room. Items and portals are not in its way.
 */
export function freeRowFrom(grid: Grid, row: number, col: number): number {
  const isFilled = (at: number): boolean => {
    const cell = grid[at][col];
    return Boolean(cell && cell.type !== PORTAL_TYPE && !isBoardCollectibleType(cell.type));
  };
  let free = row;
  while (free >= 0 && isFilled(free)) free--;
  return free;
}
