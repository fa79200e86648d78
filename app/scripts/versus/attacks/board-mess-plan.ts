/*
 * Chooses a new type for each replaceable block without touching the board. The plan walks the
 * grid row by row, filters a common pool by the rules for the place, and records each choice so
 * that the blocks after it take it into account. Obstacles and empty slots are left out, and the
 * caller carries out the swaps listed in the entries.
 */
import type { BlockType, BoardCell, Grid, GridSlot } from '../../game/board/types';
import type { RandomSource } from '../../rules/seeded-random';

export interface MessPlanEntry {
  row: number;
  col: number;
  cell: BoardCell;
  nextType: BlockType;
}

export interface MessPlannerDeps {
  /** The symbols of the level. */
  standardTypes(): readonly BlockType[];
  blockTypeCount: number;
  /** The first special. */
  normalBlockCount: number;
  /** Specials that never appear out of nothing. */
  nonDroppableTypes: ReadonlySet<BlockType>;
  skullType: BlockType;
  bombType: BlockType;
}

/** By row and column; null where nothing is replaced. */
type PlannedTypes = (BlockType | null)[][];

/** Finds another block for every one on the board, and no two alike side by side. */
export interface MessPlanner {
  replacementPool(): BlockType[];
  isReplaceable(cell: GridSlot | undefined): cell is BoardCell;
  hasPlacedTileAbove(grid: Grid, row: number, col: number): boolean;
  isTypeAllowedAt(type: BlockType, row: number, col: number, grid: Grid, plannedTypes: PlannedTypes): boolean;
  plan(grid: Grid, random: RandomSource): MessPlanEntry[];
}

const neighbours = (types: PlannedTypes, row: number, col: number): (BlockType | null | undefined)[] => [
  types[row - 1]?.[col],
  types[row + 1]?.[col],
  types[row]?.[col - 1],
  types[row]?.[col + 1],
];

export function createVersusMessBoardPlanner(deps: MessPlannerDeps): Readonly<MessPlanner> {
  const { blockTypeCount, normalBlockCount, skullType, bombType } = deps;

  function replacementPool(): BlockType[] {
    const pool = new Set(deps.standardTypes());
    // Specials begin where the normal blocks end; the set avoids doubles, which would raise a
    // type's chances.
    for (let type = normalBlockCount; type < blockTypeCount; type += 1) {
      if (!deps.nonDroppableTypes.has(type)) pool.add(type);
    }
    return [...pool];
  }

  function isReplaceable(cell: GridSlot | undefined): cell is BoardCell {
    // Fixed cells and those without an object are obstacles or empty slots to a scramble.
    if (!cell?.obj || cell.fixed) return false;
    const { type } = cell;
    return Number.isInteger(type) && type! >= 0 && type! < blockTypeCount;
  }

  const hasPlacedTileAbove = (grid: Grid, row: number, col: number): boolean =>
    grid.some((cells, above) => above < row && Boolean(cells[col]));

  function isTypeAllowedAt(
    type: BlockType,
    row: number,
    col: number,
    grid: Grid,
    plannedTypes: PlannedTypes,
  ): boolean {
    // A skull needs a free column above it, and anything there counts, obstacles included.
    if (type === skullType) return !hasPlacedTileAbove(grid, row, col);
    if (type === bombType) return !neighbours(plannedTypes, row, col).includes(bombType);
    return true;
  }

  return Object.freeze({
    replacementPool,
    isReplaceable,
    hasPlacedTileAbove,
    isTypeAllowedAt,
    plan(grid: Grid, random: RandomSource) {
      const pool = replacementPool();
      // Starts from the present types, so neighbours above and to the left count with their new
      // type, those below and to the right with their old one.
      const planned: PlannedTypes = grid.map((cells) =>
        cells.map((cell) => (isReplaceable(cell) ? cell.type! : null)),
      );
      const entries: MessPlanEntry[] = [];
      grid.forEach((cells, row) => {
        cells.forEach((cell, col) => {
          if (!isReplaceable(cell)) return;
          const others = pool.filter(
            (type) => type !== cell.type && isTypeAllowedAt(type, row, col, grid, planned),
          );
          const around = neighbours(planned, row, col);
          const unlike = others.filter((type) => !around.includes(type));
          // Being unlike the neighbours is a wish, not a must: if no such type is left, any
          // allowed one will do, and with none at all the block stays.
          const candidates = unlike.length > 0 ? unlike : others;
          if (candidates.length === 0) return;
          // Keeps the index inside the list: a draw of 1 would point past the end, and NaN becomes
          // 0. With four candidates, 0.5 picks index 2.
          const draw = Math.min(0.999999999, Math.max(0, random() || 0));
          const nextType = candidates[Math.floor(draw * candidates.length)]!;
          planned[row]![col] = nextType;
          entries.push({ row, col, cell, nextType });
        });
      });
      return entries;
    },
  });
}
