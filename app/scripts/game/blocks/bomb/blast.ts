import { BOMB_TYPE } from '../../../rules/block-table';
import type { BombBlastOptions } from '../../board/matching/match-wave-services';
import type { BoardCell, Grid, GridPosition } from '../../board/types';
import { brickHealthAfter, crackBrick } from '../brick-damage';
import { DIAGONAL_RAYS, STRAIGHT_RAYS, stopsBlast } from './blast-rays';

/** Slots that a blast reaches, as [row, column]. */
export type BlastCells = readonly (readonly [row: number, col: number])[];

/** Puts what a destroyed container hid into its slot; false when the slot becomes empty. */
export type RevealHiddenReward = (
  row: number,
  col: number,
  cell: BoardCell,
  wasContainer?: boolean,
  options?: { passive?: boolean },
) => boolean;

export interface BombBlastReach {
  grid: Grid;
  cols: number;
  /** Active Expanded Explosion cards, 0 to 2. */
  radiusBonus?: number;
}

export interface BombBlast extends BombBlastOptions {
  revealBrickHiddenReward: RevealHiddenReward;
  /** The player didn't cause this blast and earns nothing by it. */
  passive?: boolean;
}

/**
 * The cells that the bombs of a group reach, and those that bombs reached by them reach in turn.
 * The group's own cells are the caller's to remove.
 */
export function bombBlastCellsForGroup(
  group: readonly GridPosition[],
  { grid, cols, radiusBonus = 0 }: BombBlastReach,
): BlastCells {
  const keyOf = (row: number, col: number) => row * cols + col;
  const bombs = group.filter(({ row, col }) => grid[row]?.[col]?.type === BOMB_TYPE);
  const passedOver = new Set(group.map(({ row, col }) => keyOf(row, col)));
  const reached = new Map<number, readonly [number, number]>();

  function castRay(from: GridPosition, [down, right]: readonly [number, number], length: number): void {
    for (let step = 1; step <= length; step++) {
      const row = from.row + down * step;
      const col = from.col + right * step;
      if (row < 0 || row >= grid.length || col < 0 || col >= cols) return;
      const cell = grid[row][col];
      const key = keyOf(row, col);
      if (!cell || passedOver.has(key)) continue;
      if (!reached.has(key)) reached.set(key, [row, col]);
      if (stopsBlast(cell)) return;
      if (cell.type === BOMB_TYPE) {
        passedOver.add(key);
        bombs.push({ row, col });
      }
    }
  }

  // Grows while it is read: a bomb that is reached goes off, too.
  for (const bomb of bombs) {
    for (const direction of STRAIGHT_RAYS) castRay(bomb, direction, 1 + radiusBonus);
    for (const direction of DIAGONAL_RAYS) castRay(bomb, direction, radiusBonus);
  }
  return [...reached.values()];
}

const isBlastProof = ({ kind, _freshHiddenReward }: BoardCell): boolean =>
  Boolean(_freshHiddenReward) || kind === 'anvil' || kind === 'steel' || kind === 'black_hole';

/** Whether a blast of this power takes the cell off the board. */
export const blastDestroys = (cell: BoardCell, radiusBonus: number): boolean =>
  !isBlastProof(cell) && (cell.kind !== 'brick' || brickHealthAfter(cell, 1 + radiusBonus) <= 0);

/** Does to the board what the blast does. `radiusBonus` is the power of the bombs, not their reach. */
export function resolveBombBlastCells(blast: BombBlast): void {
  const { grid, radiusBonus, passive = false } = blast;
  for (const [row, col] of blast.blastCells) {
    const cell = grid[row]?.[col];
    if (!cell || isBlastProof(cell)) continue;
    if (!blastDestroys(cell, radiusBonus)) {
      crackBrick(cell, brickHealthAfter(cell, 1 + radiusBonus), blast);
      continue;
    }
    const wasContainer = blast.isHiddenRewardContainerCell(cell);
    blast.rememberRemoval(row, col, cell);
    blast.clearLavaHeat(cell);
    blast.killBlock(cell.obj);
    if (!blast.revealBrickHiddenReward(row, col, cell, wasContainer, { passive })) grid[row][col] = null;
  }
}
