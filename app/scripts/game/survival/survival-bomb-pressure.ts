import { blockIndexToId } from '../../rules/block-table';
import type { BoardCell, Grid } from '../board/types';

/** How much of a burden each obstacle is that a bomb would lift. */
const CELL_LOADS: Readonly<Record<string, number>> = {
  ice: 1,
  cursed_statue: 1.5,
  steampunk_gear: 1.25,
  sand: 0.75,
  metal: 0.75,
  woodencrate: 0.75,
  lava: 1,
  steel: 0.25,
  anvil: 0.25,
  black_hole: 0.25,
};
const BRICK_RESISTANCE: Readonly<Record<string, number>> = { brick: 2, brick_damaged: 1 };

/** What lies near the top presses harder. */
const TOP_FACTOR = 1.5;
/** Load per cell of the board at which the pressure is complete. */
const FULL_LOAD = 0.35;
const MAX_BONUS_PERCENT = 10;

export interface SurvivalBombPressure {
  load: number;
  /** 0 to 1. */
  pressure: number;
  /** Percentage points that the bomb's chance gains. */
  bonusPercent: number;
}

/** The id under which a cell counts: an obstacle's kind, or its block. */
export const settledCellId = ({ kind, type }: BoardCell): string =>
  kind && kind !== 'block' ? kind : blockIndexToId(type);

function cellLoad(cell: BoardCell): number {
  const id = settledCellId(cell);
  const resistance = BRICK_RESISTANCE[id];
  if (resistance) return Math.min(2, Math.max(1, cell.resistance ?? resistance));
  return CELL_LOADS[id] ?? 0;
}

/** How badly a survival board needs a bomb. */
export function survivalBombPressure({
  grid,
  rows,
  cols,
}: {
  grid: Grid;
  rows: number;
  cols: number;
}): SurvivalBombPressure {
  let load = 0;
  for (let row = 0; row < rows; row++) {
    for (let col = 0; col < cols; col++) {
      const cell = grid[row]?.[col];
      if (cell) load += cellLoad(cell) * (row < rows / 3 ? TOP_FACTOR : 1);
    }
  }
  const pressure = Math.min(1, load / (FULL_LOAD * Math.max(1, rows * cols)));
  return { load, pressure, bonusPercent: Math.round(pressure * MAX_BONUS_PERCENT * 10) / 10 };
}
