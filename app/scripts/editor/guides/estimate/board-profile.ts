/*
 * Reduces the starting board to the few figures that the work estimates need: blocks already
 * there, places where a link is nearly made, and how much the layout hinders play. `boardProfile`
 * first finds the topmost filled row of each column, because the test for covered cells, the
 * penalty and the fall distance all rest on it. Row 0 is the top, so a larger row lies deeper.
 */
import { MATCHABLE_SPECIALS } from '../../../rules/authored-cell-rules';
import { BOARD_ROWS } from '../../../rules/board-tuning';
import { average, clamp, sum } from '../numbers';
import type { EstimatedLevel } from './input';
import { INITIAL_OBSTACLE_WEIGHT } from './obstacle-weights';
import { JOKER_WORTH, MYSTERY_WORTH, type SpawnProfile } from './spawn-profile';

const HAZARDS = new Set(['skull', 'lava', 'cursed_statue']);
const BURIED_WORTH = 0.58;
const RANDOM_SYMBOL_WORTH = 0.52;
const PLAYED_ROWS = 10;

/** Empty places where one more block makes a link of 2, 3 or 4, each weighed by how well it can be reached. */
export type ReadySpots = Record<'simple' | 'double' | 'triple', number>;

interface Reservoirs {
  /** Blocks that lie on the board already, by id. */
  reservoir: ReadonlyMap<string, number>;
  /**
   * Includes `wildcardReservoir`, so adding the two would count the wildcards twice.
   */
  genericReservoir: number;
  wildcardReservoir: number;
}

export interface BoardProfile extends Reservoirs {
  patternByType: ReadonlyMap<string, ReadySpots>;
  layoutPenalty: number;
  layoutMultiplier: number;
  meanFallDistance: number;
}

interface Layout extends EstimatedLevel {
  isMatchable(id: string): boolean;
  isCovered(row: number, col: number): boolean;
}

function reservoirs({ cells, isMatchable, isCovered }: Layout): Reservoirs {
  const reservoir = new Map<string, number>();
  const credit = (id: string, worth: number) => reservoir.set(id, (reservoir.get(id) ?? 0) + worth);
  let wildcardReservoir = 0;
  for (const { row, col, typeId, mysteryTargetId } of cells) {
    // Covered blocks get partial credit: one open and one buried diamond make 1.58.
    if (isMatchable(typeId)) credit(typeId, isCovered(row, col) ? BURIED_WORTH : 1);
    else if (typeId === 'joker') wildcardReservoir += JOKER_WORTH;
    else if (typeId === 'mistery' && isMatchable(mysteryTargetId)) credit(mysteryTargetId, MYSTERY_WORTH);
    else if (typeId === 'random_standard') wildcardReservoir += RANDOM_SYMBOL_WORTH;
  }
  return { reservoir, wildcardReservoir, genericReservoir: sum(reservoir.values()) + wildcardReservoir };
}

function readySpots({ cells, columns, isMatchable, isCovered }: Layout): Map<string, ReadySpots> {
  const board = Array.from({ length: BOARD_ROWS }, (): (string | undefined)[] => []);
  // Rows must lie within the board, or there is no list to write to; `normalizeInput` sees to
  // that. Of two cells in one place, the later wins.
  for (const { row, col, typeId } of cells) board[row][col] = typeId;
  const at = (row: number, col: number): string | undefined => board[row]?.[col];

  function accessibility(row: number, col: number): number {
    // Counts the empty cells beneath the place, which a piece would fall past. One such cell cuts
    // the weight to about 0.66, two to 0.43.
    let gap = 0;
    while (row + gap + 1 < BOARD_ROWS && at(row + gap + 1, col) === undefined) gap += 1;
    return Math.exp(-0.42 * gap) * (isCovered(row, col) ? 0.38 : 1);
  }

  const spots = new Map<string, ReadySpots>();
  for (let row = 1; row < BOARD_ROWS; row++) {
    for (let col = 0; col < columns; col++) {
      const weight = at(row, col) === undefined ? accessibility(row, col) : 0;
      // Skips filled cells, whose weight is 0, and places high above their support: without cover,
      // that is from a gap of 9 on.
      if (weight < 0.025) continue;
      const neighbours = [at(row - 1, col), at(row + 1, col), at(row, col - 1), at(row, col + 1)];
      // The set takes each id once, so three diamonds around a place add its weight once, to
      // `triple` alone.
      for (const id of new Set(neighbours)) {
        if (id === undefined || !isMatchable(id)) continue;
        const alike = neighbours.filter((other) => other === id).length;
        const ofId = spots.get(id) ?? { simple: 0, double: 0, triple: 0 };
        ofId[alike === 1 ? 'simple' : alike === 2 ? 'double' : 'triple'] += weight;
        spots.set(id, ofId);
      }
    }
  }
  return spots;
}

function layoutPenaltyOf({ cells, columns }: EstimatedLevel, topRows: number[], spawn: SpawnProfile): number {
  // Empty columns are left out, so mean height and roughness describe only the columns that hold
  // something.
  const heights = topRows.map((top) => BOARD_ROWS - top).filter((height) => height > 0);
  const meanHeight = average(heights);
  const roughness = Math.sqrt(average(heights.map((height) => (height - meanHeight) ** 2))) / BOARD_ROWS;
  const obstacles = sum(cells.map(({ typeId }) => INITIAL_OBSTACLE_WEIGHT.get(typeId) ?? 0));
  const hazards = cells.filter(({ typeId }) => HAZARDS.has(typeId)).length;
  const area = columns * PLAYED_ROWS;
  // Obstacles and hazards count by density. Sixteen steel cells on 8 columns weigh 19.52, and 1.85
  // × 19.52 / 80 adds about 0.45.
  const penalty =
    (1.85 * obstacles) / area +
    0.24 * clamp(meanHeight / PLAYED_ROWS, 0, 1) +
    0.22 * roughness +
    (1.2 * hazards) / area +
    0.48 * spawn.fallingObstaclePressure;
  return clamp(penalty, 0, 1.45);
}

export function boardProfile(level: EstimatedLevel, spawn: SpawnProfile): BoardProfile {
  // `BOARD_ROWS` marks a column without cells; no row is greater, so nothing in it counts as
  // covered.
  const topRows = new Array<number>(level.columns).fill(BOARD_ROWS);
  for (const { row, col } of level.cells) topRows[col] = Math.min(topRows[col], row);
  const layout: Layout = {
    ...level,
    // Looks at the whole list of ids, so a symbol beyond the first `standardTypes` still earns
    // credit for blocks on the board.
    isMatchable: (id) => MATCHABLE_SPECIALS.has(id) || level.standardIds.includes(id),
    isCovered: (row, col) => topRows[col] < row,
  };
  const layoutPenalty = layoutPenaltyOf(level, topRows, spawn);
  return {
    ...reservoirs(layout),
    patternByType: readySpots(layout),
    layoutPenalty,
    layoutMultiplier: 1 + layoutPenalty,
    meanFallDistance: clamp(average(topRows.map((top) => Math.max(1, top - 1))), 2, BOARD_ROWS - 1),
  };
}
