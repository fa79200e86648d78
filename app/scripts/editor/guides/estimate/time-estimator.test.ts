/*
 * Holds the time estimator to recorded results. Most cases run the whole estimate on one shared
 * level and compare the rounded marks, so a changed constant or formula in any of its stages can
 * shift the numbers here. The rest call the spawn, board and target stages directly, or check what
 * must hold whatever the tuning: impossible missions, the order of the tiers and odd input.
 */
import { expect, test } from 'vitest';
import { STANDARD_APPEARANCE_ORDER_IDS } from '../../../rules/block-table';
import { boardProfile } from './board-profile';
import { type LevelTimeInput, normalizeInput } from './input';
import { spawnProfile } from './spawn-profile';
import { anyTargetPlan } from './target-work';
import { editorTimeTierForEstimate, estimateEditorLevelTime } from './time-estimator';

/**
 * Specials take 10 %, which leaves each of the five symbols 18 %.
 */
const LEVEL = {
  standardIds: STANDARD_APPEARANCE_ORDER_IDS,
  standardTypes: 5,
  specialPercents: { skull: 6, bomb: 4 },
  fallMs: 179,
};
/**
 * `more` is spread last and replaces whole members: its `specialPercents` drop the skulls and
 * bombs of `LEVEL`.
 */
const estimate = (missions: unknown[], more?: LevelTimeInput) =>
  estimateEditorLevelTime({ ...LEVEL, missions, ...more });

const PAIRS = { kind: 'simple', count: 10 };
const COMBOS = { kind: 'combo', comboSize: 3, count: 2 };
/**
 * Without a `linkSize` the mission asks for simple links, so a count of 5 needs ten blocks.
 */
const block = (blockIdx: string, count = 5) => ({ kind: 'block', blockIdx, count });
/**
 * `i >> 3` is 0 for the first eight cells and 1 for the rest, which fills rows 12 and 13 from
 * column 0 to 7.
 */
const STEEL_FLOOR = Array.from({ length: 16 }, (_, i) => ({
  row: 12 + (i >> 3),
  col: i % 8,
  typeId: 'steel',
}));
const TWO_DIAMONDS = [0, 3].map((col) => ({ row: 13, col, typeId: 'diamond' }));

// Each row gives a name, the missions, changes to the level, the five marks from fast to abundant
// and, for some, the expected turns.
test.each<[string, unknown[], LevelTimeInput, number[], number?]>([
  ['no missions', [], {}, [0, 0, 0, 0, 0], 0],
  ['ten pairs', [PAIRS], {}, [18, 29, 45, 74, 119], 21.1],
  ['ten pairs at top speed', [PAIRS], { fallMs: 63 }, [17, 26, 45, 71, 116], 23.2],
  ['ten pairs on steel', [PAIRS], { cells: STEEL_FLOOR }, [22, 36, 45, 81, 126], 28.6],
  ['an unknown kind', [{ kind: 'score', count: 10 }], {}, [18, 29, 45, 74, 119], 21.1],
  ['diamonds', [block('diamond')], {}, [35, 72, 90, 117, 162], 57.3],
  ['diamonds, two on the board', [block('diamond')], { cells: TWO_DIAMONDS }, [27, 57, 75, 102, 147], 44.9],
  ['skulls', [block('skull', 2)], {}, [33, 86, 105, 137, 200]],
  ['a mission without its block', [block('')], {}, [1, 1, 15, 46, 91], 0],
  ['combos', [COMBOS], {}, [23, 41, 60, 86, 131], 32.3],
  ['team combos', [{ ...COMBOS, team: true }], {}, [27, 48, 60, 93, 138]],
  ['all three kinds', [PAIRS, COMBOS, block('diamond')], {}, [44, 85, 105, 130, 175], 65.3],
])('the marks for %s', (_, missions, more, marks, turns) => {
  const result = estimate(missions, more);
  const { fastSeconds, missionSeconds, targetSeconds, comfortableSeconds, abundantSeconds } = result;
  expect([fastSeconds, missionSeconds, targetSeconds, comfortableSeconds, abundantSeconds]).toEqual(marks);
  // Compared with `undefined`, since an expected 0 must be checked too.
  if (turns !== undefined) expect(result.expectedTurns).toBe(turns);
});

test('the kinds of work are reported apart', () => {
  const { components } = estimate([PAIRS, COMBOS, block('diamond')]);
  // Apart, the three kinds add up to 110.7 turns, yet the case with all of them expects 65.3,
  // because one piece can serve several missions.
  expect(components).toEqual({ generic: 21.1, specific: 57.3, combo: 32.3 });
  expect(estimate([block('diamond')]).deviationTurns).toBe(16.2);
  expect(estimate([{ kind: 'air', count: 10 }]).expectedTurns).toBe(26.3);
  // Two equal targets are collected side by side: the second adds only about 12 % to the 57.3
  // turns of the first.
  expect(estimate([block('diamond'), block('cross')]).expectedTurns).toBe(64.1);
});

// Jokers at 10 % don't help the first two cases, as `targetProbability` is 0 for a block with no
// odds of its own. The last case has shares that add up to 100 only in tenths, so a rounding
// remainder must not pass for falling symbols.
test.each([
  ['a symbol that never falls', [block('pacman')], { joker: 10 }],
  ['a special that never falls', [block('hook')], { joker: 10, hook: 0 }],
  ['pairs where only bricks fall', [PAIRS], { brick: 100 }],
  ['combos where only obstacles fall', [COMBOS], { brick: 24.9, steel: 39.3, lava: 35.8 }],
])('no time is enough for %s', (_, missions, specialPercents) => {
  const result = estimate(missions, { specialPercents });
  expect(result).toMatchObject({ feasible: false, targetSeconds: Infinity });
  // A limit of 0 means no limit, but an impossible mission is ruled out before that is asked.
  expect(editorTimeTierForEstimate(0, result)).toBe('insufficient');
});

test('limits are graded against the marks', () => {
  // The marks for these pairs are 18, 45, 74 and 119, leaving out the mission mark. A limit equal
  // to a mark has reached it, so 45 is already tight.
  const tiers = [15, 30, 45, 60, 75, 105, 120, 0].map((limit) =>
    editorTimeTierForEstimate(limit, estimate([PAIRS])),
  );
  expect(tiers.join(' ')).toBe('insufficient scarce tight tight generous generous veryGenerous veryGenerous');
});

test('jokers raise the odds of every symbol', () => {
  const spawn = spawnProfile(normalizeInput({ ...LEVEL, specialPercents: { joker: 10 } }));
  // Symbols bring 0.9 and the jokers 0.68 × 0.1.
  expect(spawn.matchableMass).toBeCloseTo(0.968);
  expect(spawn.effectiveDiversity).toBeCloseTo(5);
  // The symbol's share of that is 0.1936; the second joker term adds 0.058 × 0.18 / 0.968, about
  // 0.0108.
  expect(spawn.targetProbability('diamond')).toBeCloseTo(0.2044, 4);
});

test('buried blocks count for less, and a cell beyond the board lies on its last column', () => {
  // Column 11 becomes 7, which puts the first diamond under the joker: 0.58 for it and 1 for the
  // open one.
  const cells = [
    { row: 13, col: 11, typeId: 'diamond' },
    { row: 12, col: 7, typeId: 'joker' },
    { row: 13, col: 5, typeId: 'diamond' },
  ];
  const level = normalizeInput({ ...LEVEL, cells });
  const board = boardProfile(level, spawnProfile(level));
  expect(board.reservoir.get('diamond')).toBeCloseTo(1.58);
  // The empty cell between the diamonds touches both, hence the double; the simple ones are to the
  // left of and above the diamond in column 5.
  expect(board.patternByType.get('diamond')).toEqual({ simple: 2, double: 1, triple: 0 });
});

// Seven need ceil(7 / 3) = 3 links, and each link takes one block more than it counts: 7 + 3 = 10.
test.each([
  [1, 1, 2],
  [3, 1, 4],
  [7, 3, 10],
])('%i of any size take %i links of %i blocks', (count, groups, units) => {
  expect(anyTargetPlan(count)).toEqual({ groups, units, creditCap: count });
});

// Specials fill 100 % in each case, so apart from rounding the symbols get their odds only from
// the wildcards.
test.each<[string, Record<string, number>]>([
  ['mysteries', { mistery: 100 }],
  ['jokers', { joker: 100 }],
  ['jokers and obstacles', { joker: 64.2, brick: 24.9, steel: 10.9 }],
])('where only %s fall, links are made of the symbols that they turn into', (_, specialPercents) => {
  for (const mission of [PAIRS, COMBOS, block('diamond')]) {
    const { targetSeconds } = estimate([mission], { specialPercents });
    expect(targetSeconds).toBeGreaterThan(estimate([mission], { specialPercents: {} }).fastSeconds);
    expect(targetSeconds).toBeLessThan(300);
  }
  expect(estimate([block('pacman')], { specialPercents }).feasible).toBe(false);
});

test('odd input still gives marks', () => {
  // The null mission becomes a single pair, and the 7 a cell without a type in the top left
  // corner.
  const result = estimateEditorLevelTime({ missions: [null], cells: [7], columns: 'x', specialPercents: [] });
  expect(Number.isFinite(result.abundantSeconds)).toBe(true);
});
