/*
 * Pins the survival rules that can be asked without a running game: specials and symbols by level,
 * hazard chances, bomb pressure, and how board and clock shift the odds of cards and hidden
 * rewards. Small boards and literal contexts go in, and worked-out numbers are expected back, so a
 * changed weight or rate shows up here as a changed figure.
 */
import { describe, expect, it, test } from 'vitest';
import { HOURGLASS_GOLD_TYPE, ICE_BOOT_TYPE } from '../../rules/block-table';
import { SPECIAL_SPAWN_WEIGHTS } from '../../rules/special-spawn-odds';
import type { BoardCell, Grid } from '../board/types';
import type { CardDefinition } from '../cards/types';
import { survivalBombPressure } from './survival-bomb-pressure';
import { SURVIVAL_HAZARD_DEFS, survivalHazardChancePercent } from './survival-hazard-table';
import {
  survivalCardWeightMultiplier,
  survivalHiddenRewardChances,
  survivalRewardContext,
} from './survival-rewards';
import { createSurvivalSpecialRules } from './survival-special-rules';
import { survivalStandardTypes } from './survival-world';

const brick = { kind: 'brick', resistance: 2 } as BoardCell;

/** A board of 14 rows with as many of the cell as told, from the bottom up. */
function boardOf(cell: BoardCell, count: number, cols = 8): Grid {
  const grid: Grid = Array.from({ length: 14 }, () => new Array(cols).fill(null));
  // Fills row by row from the bottom: with 8 columns, the cell at 8 lands in row 12, column 0.
  // Each place gets its own copy, so changing one cell leaves the others alone.
  for (let at = 0; at < count; at++) grid[13 - Math.floor(at / cols)]![at % cols] = { ...cell };
  return grid;
}

describe('the special pieces of a survival level', () => {
  const rules = createSurvivalSpecialRules({ spawnWeights: SPECIAL_SPAWN_WEIGHTS, weightForId: () => 1 });

  it.each([
    [1, 8, { skull: 8 }],
    [2, 12, { skull: 8, bomb: 4 }],
    [3, 16.5, { skull: 8, bomb: 4.5, sand: 4 }],
    [4, 20, { skull: 8, bomb: 6, sand: 4, brick: 2 }],
    [5, 21, { skull: 8, bomb: 6, sand: 0.5, brick: 4.5, ice: 2 }],
    [6, 22, { skull: 8, bomb: 6, sand: 0.4, brick: 3.1, ice: 2.5, mistery: 2 }],
    [
      15,
      29,
      {
        ...{
          skull: 8,
          bomb: 10,
          sand: 0.3,
          brick: 2.2,
          ice: 1.8,
          mistery: 0.3,
          woodencrate: 1.4,
          joker: 0.3,
        },
        ...{ metal: 0.2, hook: 0.3, anvil: 0.3, lava: 0.3, cursed_statue: 0.6, steel: 0.2 },
        ...{ steampunk_gear: 2, board_flip: 0.8 },
      },
    ],
    [
      70,
      29,
      {
        ...{
          skull: 8,
          bomb: 10,
          sand: 0.3,
          brick: 2.6,
          ice: 2.1,
          mistery: 0.4,
          woodencrate: 1.7,
          joker: 0.4,
        },
        ...{ metal: 0.2, hook: 0.4, anvil: 0.4, lava: 0.4, cursed_statue: 0.7, steel: 0.2 },
        ...{ steampunk_gear: 0.5, board_flip: 0.4, black_hole: 0.3 },
      },
    ],
  ])('level %i', (level, chance, percents) => {
    const { allowedSpecials, specialSpawnChance, specialSpawnPercents } = rules.configuration(level);
    expect(specialSpawnPercents).toEqual(percents);
    expect(specialSpawnChance).toBe(chance);
    // The table of allowed specials also holds entries set to false, so the keys are filtered
    // before they are compared with the percentages.
    const allowed = Object.keys(allowedSpecials).filter((id) => allowedSpecials[id]);
    expect(allowed.sort()).toEqual(Object.keys(percents).sort());
    // Needs an explicit false: a missing key would be undefined and fail.
    expect(allowedSpecials.portal).toBe(false);
  });

  it('shares a total to the last tenth, also where nothing weighs anything', () => {
    // A negative weight counts as none, which leaves the whole to b and c.
    expect(rules.distribute(['a', 'b', 'c'], 1, { a: -1, b: 2, c: 2 })).toEqual({ a: 0, b: 0.5, c: 0.5 });
    // With no weight left the shares are even. A third rounds to 0.3, and the tenth left over goes
    // to the first, so the sum is still 1.
    expect(rules.distribute(['a', 'b', 'c'], 1, { a: -1, b: -1, c: -1 })).toEqual({ a: 0.4, b: 0.3, c: 0.3 });
    expect(rules.distribute(['a'], 0)).toEqual({});
  });
});

test('new symbols come every four levels, up to fourteen', () => {
  // Level 4 is the last with 8 symbols and level 5 the first with 9; level 24 still has 13, and 25
  // reaches the limit.
  expect([1, 4, 5, 24, 25, 90].map(survivalStandardTypes)).toEqual([8, 8, 9, 13, 14, 14]);
});

test('hazards begin on level 10 and stop growing on level 23', () => {
  // Level 22 gives (22 - 9) * 1.5 = 19.5, while level 23 would give 21 and is held at 20.
  expect([1, 9, 10, 15, 22, 23, 99].map(survivalHazardChancePercent)).toEqual([0, 0, 1.5, 9, 19.5, 20, 20]);
  expect(SURVIVAL_HAZARD_DEFS.reduce((sum, { weight }) => sum + weight, 0)).toBeCloseTo(16);
});

describe('what the board asks for', () => {
  it('needs bombs the more, the more lies on it, and the higher', () => {
    const pressureOf = (grid: Grid) => survivalBombPressure({ grid, rows: 14, cols: grid[0]!.length });
    expect(pressureOf(boardOf(brick, 0))).toEqual({ load: 0, pressure: 0, bonusPercent: 0 });
    // 35 % of 112 cells weigh 39.2.
    expect(pressureOf(boardOf(brick, 10)).bonusPercent).toBe(5.1);
    // Twenty bricks of resistance 2 weigh 40, just over 39.2, and reach the limit. On four columns
    // ten are enough, since 35 % of 56 cells is 19.6.
    expect(pressureOf(boardOf(brick, 20)).bonusPercent).toBe(10);
    expect(pressureOf(boardOf(brick, 10, 4)).bonusPercent).toBe(10);
    const high = boardOf(brick, 0);
    high[4]![0] = { ...brick, resistance: 1 };
    high[5]![0] = { ...brick, resistance: 1 };
    // Two cells of resistance 1 would weigh 2 at the bottom; the extra 0.5 comes from their
    // height.
    expect(pressureOf(high).load).toBe(2.5);
  });

  it('knows how urgent and how crowded it is', () => {
    const contextOf = (timeLeftMs: number, cells: number) =>
      survivalRewardContext({ grid: boardOf(brick, cells), timeLeftMs });
    // 39 of 112 cells are a share of 0.348, just under the 0.35 at which crowding starts.
    expect(contextOf(180000, 39)).toMatchObject({ urgency: 0, crowding: 0, counts: { brick: 39 } });
    // 84 of 112 cells are 0.75, and (0.75 - 0.35) / 0.4 = 1. Half of the 120000 ms is left, hence
    // the urgency of 0.5.
    expect(contextOf(60000, 84)).toMatchObject({ urgency: 0.5, crowding: 1, pressure: 1 });
    expect(contextOf(Number.POSITIVE_INFINITY, 0).urgency).toBe(0);
  });

  const context = {
    counts: { black_hole: 2, ice: 3 },
    urgency: 1,
    crowding: 0.5,
    pressure: 0.5,
    iceBootActive: false,
  };

  it.each([
    ['time_1', 2.5],
    ['black_hole_reduce_1', 2],
    ['bomb_power_1', 1.5],
    ['speed_reduce_1', 1.375],
    ['centinel', 1.25],
    ['ice_1', 1.45],
    ['lava_resist_1', 1],
    ['score_x2_1', 1],
  ])('offers %s %d times as often', (id, factor) => {
    // Traced for some: time 1.25 + 1.25 * 1, black holes 1.5 + 0.25 * 2, speed 1 + 0.75 * 0.5. The
    // ice card has no case of its own and gets 1 + 0.15 * 3 for the three ice cells.
    expect(survivalCardWeightMultiplier({ id } as CardDefinition, context)).toBeCloseTo(factor);
  });

  it('hides more hourglasses when time runs out, and ice boots only for ice', () => {
    const chancesOf = (changes: object) => new Map(survivalHiddenRewardChances({ ...context, ...changes }));
    const total = (chances: Map<number, number>) => [...chances.values()].reduce((sum, one) => sum + one, 0);
    // Empty counts keep the ice boot out of the sum: 0.14 for the hourglasses and 0.17 for the
    // rest.
    expect(total(chancesOf({ urgency: 0, counts: {} }))).toBeCloseTo(0.31);
    // Full urgency lifts the hourglasses alone: 0.14 * 1.625 + 0.17 = 0.3975.
    expect(total(chancesOf({ counts: {} }))).toBeCloseTo(0.3975);
    expect(chancesOf({}).get(HOURGLASS_GOLD_TYPE)).toBeCloseTo(0.0325);
    expect(chancesOf({}).get(ICE_BOOT_TYPE)).toBe(0.005);
    expect(chancesOf({ iceBootActive: true }).has(ICE_BOOT_TYPE)).toBe(false);
  });
});
