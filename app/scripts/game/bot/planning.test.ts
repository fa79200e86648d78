/*
 * Checks the planning of a piece step by step: which landings it can reach, what a landing sets
 * off, which shapes it completes and what all that is worth to the missions. Boards are drawn as
 * text with the last line as row 13, the bottom, so a drawing of two lines covers rows 12 and 13.
 * An "=" is a fixed cell that blocks the way. The later groups build on the earlier ones:
 * predictions from played-out landings feed the mission scores, which in turn feed the lookahead.
 */
import { describe, expect, test } from 'vitest';
import { drawnBoard, drawnCell, expectBoard } from '../board/board-drawing.fixture';
import type { Mission } from '../outcome/types';
import { simulatePlacementOnBoard } from './board-simulation';
import { futureGroupSize } from './imagined-board';
import { reachableLandingsOnBoard, routeMoves, virtualLandingRow } from './landing-routes';
import { largePatternScore, tripleCompletionTemplate, tripleGroupTemplate } from './link-shapes';
import { adminBotLookaheadScore } from './lookahead';
import { adminBotActiveLargeLinkGoals, adminBotPredictionForStrategy } from './mission-goals';
import { createAdminBotMissionPlanner } from './mission-planner';

/**
 * A symbol whose cell has no type gives -1 instead of failing the test while the file loads.
 */
const typeOf = (symbol: string): number => drawnCell(symbol).type ?? -1;
const A = typeOf('a');
const B = typeOf('b');

/**
 * Missions made here share _uid 1 unless a test sets another, so two of them in one list cannot be
 * told apart by it.
 */
const mission = (fields: Partial<Mission>): Mission => ({
  kind: 'simple',
  count: 1,
  completed: 0,
  _uid: 1,
  ...fields,
});
const TRIPLE = mission({ kind: 'triple' });

const landingsOn = (drawing: string, row: number, col: number) =>
  reachableLandingsOnBoard(drawnBoard(drawing), row, col);

describe('routes', () => {
  // Landings are ordered by distance from the start, left before right at the same distance: from
  // column 3 come 2 and 4, then 1 and 5.
  test('an empty board: every column, the near ones first, with the steps as high up as possible', () => {
    const landings = landingsOn('. . . . . . . .', 0, 3);
    expect(landings.map(({ row, col }) => [row, col])).toEqual(
      [3, 2, 4, 1, 5, 0, 6, 7].map((col) => [13, col]),
    );
    // The last landing is column 7, four sideways steps from column 3. Three of them fit into row
    // 0, the fourth comes one row lower.
    expect(routeMoves(landings.at(-1))).toEqual([
      { row: 0, col: 4 },
      { row: 0, col: 5 },
      { row: 0, col: 6 },
      { row: 1, col: 7 },
    ]);
    expect(routeMoves(landings[0])).toEqual([]);
  });

  // The fixed cells in row 11 bar columns 1 and 2 from above. The piece has to fall to row 12 in
  // column 0 and step sideways beneath them to reach 13:1 and 13:2.
  test('under an overhang, over an item, beside a portal', () => {
    const landings = landingsOn(
      `. = = .
       . . . .
       a . Po P`,
      11,
      0,
    );
    // Column 3 ends in the portal; the item in column 2 is collected on the way.
    expect(landings.map(({ row, col }) => `${row}:${col}`).sort()).toEqual(['12:0', '13:1', '13:2']);
  });

  // A start on a taken cell has no landings at all. A start at row -4 and column 9 of a
  // three-column board still finds all three, so positions outside are brought back onto the board
  // first.
  test.each([
    ['a block', 'a . .', 13, 0, 0],
    ['outside the board', '. . .', -4, 9, 3],
  ])('from %s', (_, drawing, row, col, count) => {
    expect(landingsOn(drawing, row, col)).toHaveLength(count);
  });

  test('straight down', () => {
    const board = drawnBoard(`a .\n`.repeat(14));
    // -1 means that there is no landing: column 0 is filled to the top, and column 2 lies beside
    // the two-column board.
    expect([0, 1, 2].map((col) => virtualLandingRow(board, col))).toEqual([-1, 13, -1]);
  });
});

describe('a landing played out', () => {
  // The a placed at 13:1 joins the one above it and the one to its right, a link of three. That
  // clears column 1 under the b in row 11, which falls to row 13 beside the other b and makes the
  // pair of wave 2.
  test('links, falls and links again', () => {
    const board = drawnBoard(`
      . b .
      . a .
      b . a`);
    const { board: after, matches, waves, lethal } = simulatePlacementOnBoard(board, 13, 1, A);
    expect(matches.map(({ size, type, wave }) => [size, type, wave])).toEqual([
      [3, A, 1],
      [2, B, 2],
    ]);
    expect([waves, lethal]).toEqual([2, false]);
    expectBoard(after, '. . .');
    // The simulation must work on a copy, since the planner tries many landings on one board.
    expectBoard(board, '. b .\n. a .\nb . a');
  });

  // The two b touch from the start but do not link by themselves. At column 2 the a meets none of
  // its kind and nothing happens; at column 3 it links with column 4, and the pair of b goes after
  // it.
  test('blocks that already touch wait for the first wave', () => {
    const board = drawnBoard('b b . . a');
    expect(simulatePlacementOnBoard(board, 13, 2, A).matches).toEqual([]);
    expect(simulatePlacementOnBoard(board, 13, 3, A).matches.map(({ type }) => type)).toEqual([A, B]);
  });

  test.each([
    ['a block onto a skull', 'c\na\nS', true],
    ['a portal onto a skull', 'P\na\nS', false],
    ['a skull onto one that is turned otherwise', 'S>\na\nS', true],
    ['a block that hangs', 'c-\na\nS', false],
  ])('%s', (_, column, lethal) => {
    // The second column is fixed except in row 12, where the piece lands beside the a. Their link
    // empties 12:0, so what lies in row 11 falls one row onto the skull in row 13, unless it
    // hangs.
    const drawing = column
      .split('\n')
      .map((cell, row) => `${cell} ${row === 1 ? '.' : '='}`)
      .join('\n');
    expect(simulatePlacementOnBoard(drawnBoard(drawing), 12, 1, A).lethal).toBe(lethal);
  });

  // A landing that cannot be made is reported as lethal with no waves, rather than thrown, so a
  // caller can rule it out like a deadly one.
  test.each([
    ['a taken slot', 'a', 13, 0],
    ['an item', 'Po', 13, 0],
    ['beside the board', '.', 13, 1],
  ])('nothing lands on %s', (_, drawing, row, col) => {
    expect(simulatePlacementOnBoard(drawnBoard(drawing), row, col, A)).toMatchObject({
      matches: [],
      lethal: true,
      waves: 0,
    });
  });

  test('only like blocks that are turned alike count', () => {
    const board = drawnBoard('a> . a');
    // The count includes the block itself, so 1 means no partner. Turned by 0 it matches the right
    // neighbour, by 90 the left one; 450 is a full turn more than 90 and counts the same, while
    // 180 matches neither.
    expect([0, 90, 450, 180].map((turn) => futureGroupSize(board, 13, 1, A, turn))).toEqual([2, 2, 2, 1]);
    expect(futureGroupSize(drawnBoard('I .'), 13, 1, typeOf('I'))).toBe(1);
  });
});

// A shape is a line of three with a fourth block beside its middle. The fourth may lie below, to
// the left or to the right; above the line, as in the last case, it makes no shape.
describe('shapes', () => {
  test.each([
    ['a . a\n. a .', 'V', 1],
    ['. a\na .\n. a', '<', 1],
    ['a .\n. a\na .', '>', 0],
    ['. a .\na . a\n. = .', null, 1],
  ])('%j is completed as %s', (drawing, shape, col) => {
    expect(tripleCompletionTemplate(drawnBoard(drawing), 12, col, A)).toBe(shape);
  });

  test('a straight line of four is none', () => {
    const line = [0, 1, 2, 3].map((row) => ({ row, col: 0 }));
    expect(tripleGroupTemplate(line)).toBeNull();
  });

  const board = 'a . a\n= a =';
  // The fourth value lists the types still to come. With two places missing, [A, B, A] is enough
  // because the b between does not count against it, whereas a single a scores 0. A double link
  // wants exactly three, so a gap that would join four is worth nothing to it.
  test.each([
    ['a triple link', [TRIPLE], board, [A], 13_200],
    ['one for this block', [mission({ kind: 'block', linkSize: 'triple', blockIdx: A })], board, [A], 14_200],
    ['no such piece to come', [TRIPLE], board, [B], 0],
    ['too few pieces', [TRIPLE], 'a . .\n= a =', [A], 0],
    ['enough pieces', [TRIPLE], 'a . .\n= a =', [A, B, A], 7400],
    ['turned blocks', [TRIPLE], 'a> . a>\n= a> =', [A], 0],
    ['a double link', [mission({ kind: 'double' })], 'a . a\n= = =', [A], 7200],
    ['a link too large for a double', [mission({ kind: 'double' })], 'a a . a\n= = = =', [A], 0],
    ['nothing asked for', [mission({})], board, [A], 0],
  ])('%s', (_, missions, drawing, future, score) => {
    const goals = adminBotActiveLargeLinkGoals(missions);
    expect(largePatternScore(drawnBoard(drawing), future, goals)).toBe(score);
  });
});

describe('missions', () => {
  // Builds a prediction by hand with one link per wave: linked([2, A], [3, A]) is a pair in wave 1
  // and a link of three in wave 2. No cells and no template are given, so the scores can only rest
  // on size, type and wave.
  const linked = (...links: [size: number, type: number][]) => ({
    matches: links.map(([size, type], index) => ({
      size,
      type,
      wave: index + 1,
      cells: [],
      tripleTemplate: null,
    })),
    lethal: false,
    waves: links.length,
  });
  const planner = (missions: Mission[], drawing = '.') =>
    createAdminBotMissionPlanner(drawnBoard(drawing), missions);

  // A step of progress is worth 3800 here and finishing a mission adds 1500. A link of four makes
  // three steps for a mission of kind any: 3 * 3800 with five to go, but with two to go it is cut
  // to 2 * 3800 + 1500. In the case with a block mission, the link counts for that one alone, at
  // 5200.
  test.each([
    [
      'a pair, a double link and a combo',
      [mission({ count: 5 }), mission({ kind: 'double' }), mission({ kind: 'combo', comboSize: 2 })],
      linked([2, A], [3, A]),
      3800 + 5300 + 7200,
    ],
    ['a triple link for any mission', [mission({ kind: 'any', count: 5 })], linked([4, A]), 3 * 3800],
    ['no more than it lacks', [mission({ kind: 'any', count: 2 })], linked([4, A]), 2 * 3800 + 1500],
    [
      'a mission for the block comes first',
      [
        mission({ kind: 'double', count: 2 }),
        mission({ kind: 'block', linkSize: 'double', blockIdx: A, count: 2 }),
      ],
      linked([3, A]),
      5200,
    ],
    ['a finished mission', [mission({ completed: 1 }), mission({ _removing: true })], linked([2, A]), 0],
    ['no link, the right block', [mission({ kind: 'block', linkSize: 'any', blockIdx: A })], linked(), 520],
  ])('%s', (_, missions, prediction, score) => {
    // Scoring is a trial run for many landings, so it must not advance the missions it reads.
    const before = structuredClone(missions);
    expect(planner(missions).missionScore(prediction, A)).toBe(score);
    expect(missions).toEqual(before);
  });

  // Both landings link four blocks, but only the second forms a V. With a triple link asked for,
  // the straight line is dropped from the prediction; without that goal both stay.
  test('a large link without a shape is a waste while a triple link is asked for', () => {
    const line = simulatePlacementOnBoard(drawnBoard('a a a .'), 13, 3, A);
    const shape = simulatePlacementOnBoard(drawnBoard('a . a\n= a ='), 12, 1, A);
    const kept = (missions: Mission[]) =>
      [line, shape].map(
        (result) =>
          adminBotPredictionForStrategy(result, adminBotActiveLargeLinkGoals(missions)).matches.length,
      );
    expect(kept([TRIPLE])).toEqual([0, 1]);
    expect(kept([])).toEqual([1, 1]);
  });

  // The a at 12:1 would complete the V, so that place is reserved under the key "row:col", while
  // 11:0 completes nothing and is left out.
  test('the place that completes a shape is kept for its block', () => {
    const drawing = 'a . a\n= a =';
    const { reservations, reservationScore } = planner([TRIPLE], drawing);
    const reserved = reservations([
      { row: 12, col: 1 },
      { row: 11, col: 0 },
    ]);
    expect([...reserved.keys()]).toEqual(['12:1']);
    const scoreOf = (type: number, rotation: number, prediction = linked()) =>
      reservationScore({ row: 12, col: 1, type, rotation, prediction }, reserved);
    // The fitting block earns 3600 for the place and 9800 when it links four there. The same block
    // turned by 90 degrees costs as much as a wrong one, since neither can complete the shape.
    expect([scoreOf(A, 0), scoreOf(A, 90), scoreOf(B, 0), scoreOf(A, 0, linked([4, A]))]).toEqual([
      3600, -14_000, -14_000, 9800,
    ]);
    expect(reservationScore({ row: 11, col: 0, type: A, rotation: 0, prediction: linked() }, reserved)).toBe(
      0,
    );
  });

  test.each([
    ['the next one makes a V', [TRIPLE], 'a . .\n= a =', linked(), 10_000],
    ['a pair that serves nobody', [TRIPLE], 'a . .\n= a =', linked([2, A]), -6800],
    [
      'a simple link could use the block',
      [mission({ kind: 'double' }), mission({})],
      'a . .',
      linked(),
      2480,
    ],
    ['nothing to prepare', [mission({})], 'a . .', linked(), 0],
  ])('setup: %s', (_, missions, drawing, prediction, score) => {
    // Drawings with a fixed cell have two lines, so the piece goes into row 12 there and into row
    // 13 otherwise, in column 2 both times.
    const [row, col] = drawing.includes('=') ? [12, 2] : [13, 2];
    expect(planner(missions, drawing).setupScore({ row, col, type: A, rotation: 0, prediction })).toBe(score);
  });

  test('the pieces to come are looked at in their order', () => {
    const board = drawnBoard('a . . . .\n= a = = =');
    const plan = planner([TRIPLE], 'a . . . .\n= a = = =');
    const scores = [[], [A], [A, A], [B, B]].map((future) => adminBotLookaheadScore(board, 2, future, plan));
    // The V needs 12:1 and 12:2 besides the two blocks on the board. One a to come fills only one
    // of them, the second completes the shape, hence the jump of more than 9000; two b add
    // nothing.
    expect(scores[0]).toBe(0);
    expect(scores[2]).toBeGreaterThan(scores[1]! + 9000);
    expect(scores[3]).toBe(0);
  });
});
