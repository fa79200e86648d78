import type { BoardCell, Grid, GridSlot } from '../../game/board/types';

export type ZoneSide = 'left' | 'right';
export type ZoneDirection = 'shrink' | 'expand';

export interface ZoneColumnPlan {
  nextGrid: Grid;
  nextCols: number;
  /** Null when a column is added. */
  removedCol: number | null;
  /** From top to bottom. */
  removedCells: BoardCell[];
}

/** How far every column moves when the edge on this side does. */
export function zoneColumnOffset(side: ZoneSide, direction: ZoneDirection): number {
  if (side === 'right') return 0;
  return direction === 'expand' ? 1 : -1;
}

/** The board with one column less or more at one edge. Nothing of the given one changes. */
export function planVersusZoneColumnChange(
  grid: Grid,
  rows: number,
  oldCols: number,
  side: ZoneSide,
  direction: ZoneDirection,
): ZoneColumnPlan {
  if (direction !== 'expand' && direction !== 'shrink') throw new Error('Invalid zone direction');
  if (side !== 'left' && side !== 'right') throw new Error('Invalid zone side');
  const nextCols = oldCols + (direction === 'expand' ? 1 : -1);
  if (nextCols < 1) throw new Error('Zone needs a column');

  const edge = side === 'left' ? 0 : oldCols - 1;
  const removedCol = direction === 'shrink' ? edge : null;
  const offset = zoneColumnOffset(side, direction);
  const removedCells: BoardCell[] = [];
  const nextGrid: Grid = Array.from({ length: rows }, () => Array<GridSlot>(nextCols).fill(null));
  for (let row = 0; row < rows; row += 1) {
    for (let col = 0; col < oldCols; col += 1) {
      const cell = grid[row]?.[col];
      if (!cell) continue;
      if (col === removedCol) removedCells.push(cell);
      else nextGrid[row]![col + offset] = cell;
    }
  }
  return { nextGrid, nextCols, removedCol, removedCells };
}
