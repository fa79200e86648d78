/*
 * Plays the luck rules on small drawn boards with scripted random draws, so that outcomes can be
 * worked out by hand. A helper wires the rules to the real match detector and match rules, and all
 * of them read one and the same grid, because the rules try out a piece by writing it into that
 * grid for a moment. Draws are used up in the order in which the rules ask for them, so a list of
 * draws also pins when a number is taken.
 */
import { describe, expect, it } from 'vitest';
import {
  BOMB_TYPE,
  blockIdToIndex,
  configuredStandardTypes,
  HOOK_TYPE,
  PORTAL_TYPE,
  SKULL_TYPE,
} from '../../../rules/block-table';
import { matchKind } from '../../../rules/link-scoring';
import type { Mission } from '../../outcome/types';
import { drawBoard, drawnBoard } from '../board-drawing.fixture';
import { createMatchDetector } from '../matching/match-detector';
import { createBoardMatchRules } from '../matching/match-rules';
import { createLuckSpawnRules } from './luck-spawn-rules';
import type { SpecialRollEntry } from './special-spawn-rules';

const mission = (fields: Partial<Mission>): Mission => ({
  kind: 'simple',
  count: 1,
  completed: 0,
  _uid: 1,
  ...fields,
});

function luck(
  drawing: string,
  {
    cards = 1,
    missions = [] as Mission[],
    specials = [] as SpecialRollEntry[],
    /** Answers in this order, then 0 for ever. */
    draws = [] as number[],
  } = {},
) {
  const grid = drawnBoard(drawing);
  const cols = grid[0]?.length ?? 0;
  const { isMatchableCell } = createBoardMatchRules({
    getGrid: () => grid,
    getGearLandingBypassCell: () => null,
    cellPos: () => ({ x: 0, y: 0 }),
    findMatchGroups: () => [],
  });
  const { anchoredMatchGroup } = createMatchDetector({
    getGrid: () => grid,
    getCols: () => cols,
    isMatchableCell,
    normalizedRotation: (cell) => cell._rotation ?? 0,
    blockPoints: () => 0,
  });
  const picked: SpecialRollEntry[][] = [];
  const rules = createLuckSpawnRules({
    getCardCount: () => cards,
    getGrid: () => grid,
    getCols: () => cols,
    getRows: () => 14,
    getMissions: () => missions,
    activeTypeCount: () => 21,
    configuredStandardTypes,
    blockIdToIndex,
    anchoredMatchGroup,
    matchKind,
    specialRollPool: () => specials,
    weightedSpecialType: (entries) => {
      // Kept as a copy for the test, since the adjusted weights show nowhere in the returned
      // choice.
      picked.push([...entries]);
      return entries[0]?.type ?? 0;
    },
    // The 0 after the listed draws passes any chance above zero and lands on the first entry of a
    // pick.
    random: () => draws.shift() ?? 0,
    normalBlockCount: 21,
    skullType: SKULL_TYPE,
    bombType: BOMB_TYPE,
    portalType: PORTAL_TYPE,
    hookType: HOOK_TYPE,
  });
  return { rules, grid, picked, draws };
}

const EIGHT = `
  a a c d
  b b e f
`;

describe('luck', () => {
  it('strikes more often with more cards, up to three', () => {
    const chances = [0, 1, 2, 3, 5].map((cards) => luck(EIGHT, { cards }).rules.pickChance());
    expect(chances.map((chance) => Math.round(chance * 100))).toEqual([0, 20, 30, 40, 40]);
    expect(luck(EIGHT, { draws: [0.2] }).rules.randomChoice()).toBeNull();
    // Without cards the method returns before it draws, so the 0 is still in the queue.
    const unlucky = luck(EIGHT, { cards: 0, draws: [0] });
    expect([unlucky.rules.randomChoice(), unlucky.draws]).toEqual([null, [0]]);
  });

  it('counts what lies on top of the columns, or everything', () => {
    const { rules } = luck(`
      . b . #
      a a a a
    `);
    // The tops are a, b, a and the #, which is not counted but hides the fourth a.
    expect([...rules.boardCounts()]).toEqual([
      [0, 2],
      [1, 1],
    ]);
    expect([...rules.boardCounts({ accessibleOnly: false })]).toEqual([
      [1, 1],
      [0, 4],
    ]);
    expect([...rules.boardCounts({ accessibleOnly: false, excluded: [0] })]).toEqual([[1, 1]]);
  });

  // The landing piece is part of the link: two a's become three, a double, and three become four,
  // a triple. In the sums, the first number comes from the mission and the second is the fixed
  // share of the kind.
  it.each([
    ['a double for a double mission', 'a a . .', mission({ kind: 'double' }), 26 + 9],
    [
      'a triple for its block',
      'a a a .',
      mission({ kind: 'block', blockIdx: 0, linkSize: 'triple' }),
      42 + 14,
    ],
    ['a triple of any size', 'a a a .', mission({ kind: 'block', blockIdx: 0, linkSize: 'any' }), 54 + 14],
    ['a double for a combo', 'a a . .', mission({ kind: 'combo' }), 4 + 9],
    ['a double for another block', 'a a . .', mission({ kind: 'block', blockIdx: 5, linkSize: 'any' }), 9],
    ['a pair that nobody asked for', 'a . . .', mission({ kind: 'double' }), 0],
    ['a pair for a simple mission', 'a . . .', mission({ kind: 'simple' }), 26 + 3],
    ['a pair for a finished mission', 'a . . .', mission({ kind: 'simple', completed: 1 }), 0],
  ])('weighs %s', (_, drawing, wanted, weight) => {
    const { rules, grid } = luck(drawing, { missions: [wanted] });
    const before = drawBoard(grid);
    expect(rules.bestVisibleLinkWeight(0)).toBe(weight);
    expect(drawBoard(grid)).toBe(before);
  });

  it('finds no landing in a full column', () => {
    const full = new Array(14).fill('a b').join('\n');
    expect(luck(full, { missions: [mission({})] }).rules.bestVisibleLinkWeight(0)).toBe(0);
    expect(luck(full).rules.boardCounts().size).toBe(0);
  });

  it('prefers a special that links, at the usual total chance', () => {
    const specials = [
      { id: 'skull', type: SKULL_TYPE, weight: 25, percent: 6 },
      { id: 'bomb', type: BOMB_TYPE, weight: 25, percent: 4 },
    ];
    const missions = [mission({ kind: 'double' })];
    const lucky = luck('S S . .', { specials, missions, draws: [0, 0.09] });
    expect(lucky.rules.randomChoice()).toEqual({ type: SKULL_TYPE, lucky: true });
    // The skull would make a double worth 26 + 9 = 35, and 35 / 4 is capped at 4, so its 6 percent
    // become 6 * 5 = 30. The bomb links with nothing and keeps its 4.
    expect(lucky.picked[0]?.map(({ weight }) => weight)).toEqual([30, 4]);
    expect(luck('S S . .', { specials, draws: [0, 0.1] }).rules.randomChoice()).toBeNull();
    expect(
      luck('S S . .', { specials, draws: [0, 0.05] }).rules.randomChoice({ excluded: [SKULL_TYPE] }),
    ).toBeNull();
  });

  it('chooses for the missions once the board holds eight cells', () => {
    expect(luck('a a a a a a a', { draws: [0] }).rules.randomChoice()).toBeNull();
    const wanted = mission({ kind: 'block', blockIdx: 'crown' as never, linkSize: 'triple' });
    // No link is worth making here, which costs no draw, so 0.34 meets the mission chance of 0.35.
    // No crown lies on top, hence the even pick among the wanted types.
    expect(luck('a b a b a b a b', { missions: [wanted], draws: [0, 0.34] }).rules.randomChoice()).toEqual({
      type: blockIdToIndex('crown'),
      lucky: true,
    });
    // Now the mission chance misses and the tops decide: 0.9 of 4 + 4 is 7.2, which runs past the
    // four a's into the b's.
    const surface = luck('a b a b a b a b', { missions: [wanted], draws: [0, 0.35, 0.9] });
    expect(surface.rules.randomChoice()?.type).toBe(1);
  });
});
