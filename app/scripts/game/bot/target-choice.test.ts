/*
 * Checks how the bot values a landing and picks a target, on small boards that are drawn as text.
 * `evaluate` turns a drawing into a grid and its evaluation; `choose` adds a piece, missions and
 * pieces to come and hands the whole view to `chooseAdminBotTarget`. The last line of a drawing is
 * row 13, the bottom of the board, and pieces start in row 0. Random draws are fixed or seeded
 * wherever a result hangs on them, so that the expected columns can be repeated.
 */
import { expect, test } from 'vitest';
import { seededRandom } from '../../rules/seeded-random';
import { drawnBoard, drawnCell } from '../board/board-drawing.fixture';
import { isLinkingCell } from '../board/matching/match-rules';
import type { BotLevel } from '../engine/types';
import type { Mission } from '../outcome/types';
import { selectBotChoice } from './bot-skills';
import { createDemoBoardEvaluation } from './demo-board-evaluation';
import { adminBotEffectiveType, adminBotJokerTargetType } from './effective-type';
import { routeMoves } from './landing-routes';
import { adminBotFastDropStartRow, type BotView, chooseAdminBotTarget } from './target-choice';
import { takesItsTime } from './wary-judgement';

const typeOf = (symbol: string): number => drawnCell(symbol).type ?? -1;

function evaluate(drawing: string) {
  const grid = drawnBoard(drawing);
  // A row outside the grid gives undefined here instead of throwing, so positions beyond the edge
  // can be asked about too.
  const isMatchableCell = (row: number, col: number) => isLinkingCell(grid[row]?.[col]);
  return {
    grid,
    evaluation: createDemoBoardEvaluation({ getGrid: () => grid, isMatchableCell, random: () => 0 }),
  };
}

test.each([
  ['in the middle of an empty board', '. . . . . . . .', 'a', [13, 4], -4],
  ['at its edge', '. . . . . . . .', 'a', [13, 0], -12],
  ['a link of five from two sides', 'a a a . . .\n= = = a = =', 'a', [12, 3], 1450 + 240 + 210 + 35 - 8],
  ['one slot away from a like block', '. a . . . .', 'a', [13, 3], 34 + 28 - 4],
  ['the same with bombs', '. B . . . .', 'B', [13, 3], 34 + 28 + 176 - 4],
  ['turned otherwise', '. a> . . . .', 'a', [13, 2], 35 - 4 - 2],
] as const)('a quick look: %s', (_, drawing, symbol, [row, col], score) => {
  const { evaluation } = evaluate(drawing);
  expect(evaluation.neighborScore(row, col, typeOf(symbol))).toMatchObject({ score, lethal: false });
});

test.each([
  ['a', true],
  ['S', false],
  ['S>', true],
  ['P', false],
])('%s on a skull is deadly: %s', (piece, lethal) => {
  const { type = -1, _rotation } = drawnCell(piece);
  // The skull lies in row 13, column 0, and the piece comes to rest right on top of it in row 12.
  // Whether that is deadly depends on the piece and its rotation: `S` and `S>` differ.
  expect(evaluate('. .\nS .').evaluation.neighborScore(12, 0, type, _rotation).lethal).toBe(lethal);
});

test.each([
  ['a bomb below it', '. a .\na . .\n= B =', 'B'],
  ['the longer link', 'a a . S\n= = = =', 'a'],
  ['nothing', '. . .\n= = =', 'J'],
])('a joker copies %s', (_, drawing, copied) => {
  const { grid, evaluation } = evaluate(drawing);
  // The slot under test is column 2 beside the pair of `a`, otherwise column 1. In the bomb case
  // two `a` touch that slot as well, yet the bomb underneath wins.
  const col = copied === 'a' ? 2 : 1;
  expect(adminBotJokerTargetType(grid, 12, col, evaluation.matchPlan)).toBe(typeOf(copied));
});

test('a mystery block counts as what it hides', () => {
  // -2 differs from the -1 for no piece, so a result that came from the joker callback would stand
  // out.
  const noJoker = () => -2;
  expect(adminBotEffectiveType(drawnPiece('?(a)'), noJoker)).toBe(typeOf('a'));
  expect(adminBotEffectiveType(drawnPiece('?'), noJoker)).toBe(typeOf('?'));
  expect(adminBotEffectiveType(null, noJoker)).toBe(-1);
});

function drawnPiece(symbol: string, col = 0) {
  const { type = -1, _rotation, mysteryTargetType } = drawnCell(symbol);
  return { type, _rotation, mysteryTargetType, row: 0, col };
}

const mission = (fields: Partial<Mission>): Mission => ({
  kind: 'simple',
  count: 1,
  completed: 0,
  _uid: 1,
  ...fields,
});

interface Scene {
  piece?: string;
  col?: number;
  missions?: Mission[];
  next?: string[];
  level?: BotLevel;
  view?: Partial<BotView>;
}

/**
 * `scene.view` is spread last and therefore replaces the defaults above it, even `current`, which
 * is how a test can take the piece away.
 */
function choose(drawing: string, { piece = 'a', col = 2, missions = [], next = [], ...scene }: Scene = {}) {
  const { grid, evaluation } = evaluate(drawing);
  const upcoming = next.map((symbol) => ({ type: typeOf(symbol) }));
  return chooseAdminBotTarget({
    current: drawnPiece(piece, col),
    grid,
    missions,
    level: scene.level ?? 'expert',
    // The limit is respected as in a game: a level that asks for fewer pieces doesn't get to know
    // the rest.
    upcomingChoices: (limit) => upcoming.slice(0, limit),
    opponentPressure: 0,
    rowsPerStep: 0,
    evaluation,
    random: seededRandom(1),
    ...scene.view,
  });
}

/**
 * Eleven rows fill columns 0 and 3 from row 13 up to row 3. A piece on top of them would rest in
 * row 2 and pay for the height, while columns 1, 2 and 4 are open to the bottom.
 */
const tower = (rows: number) => new Array(rows).fill('b . . c .').join('\n');

// Each entry holds a name, a drawing, a scene and the expected column. The walls of eleven lines
// reach up to row 3: a piece that falls two rows per sideways step has dropped about six rows by
// its third step, too low to cross column 3, so it stays in column 0.
test.each<[string, string, Scene, number]>([
  ['links', '. . . . a', {}, 3],
  ['keeps away from skulls', 'S S . S S', { col: 0 }, 2],
  [
    'completes the shape that is asked for',
    'a a a . a . a\n= = = = = a =',
    { missions: [mission({ kind: 'triple' })] },
    5,
  ],
  [
    'keeps the place of another block free',
    'b . b\n= b =',
    { missions: [mission({ kind: 'triple' })], col: 1 },
    0,
  ],
  ['does not land on a mystery block for a link', '. = .\n. a .\n?(b) = =', { col: 0 }, 2],
  ['crosses a tower for a link', `${'. . . = .\n'.repeat(10)}. . . = a`, { col: 0 }, 4],
  [
    'does not when the piece falls too fast',
    `${'. . . = .\n'.repeat(10)}. . . = a`,
    { col: 0, view: { rowsPerStep: 2 } },
    0,
  ],
  ['knows that it would slide away from a link on ice', 'b . . . .\na . . . .\n= I = = a', { col: 1 }, 4],
  ['takes an item that lies in reach', '. . . . Gb', { col: 1 }, 4],
  [
    'buries a symbol that lies open twice, not one that lies open once',
    'b c d c e',
    { col: 2, next: ['e'] },
    1,
  ],
  [
    'does not pass over a portal that it would fall into',
    `. P . .\n${'. = . .\n'.repeat(11)}. = . a`,
    { col: 0, view: { rowsPerStep: 1 } },
    0,
  ],
  ['clears a portal with a portal', '. . . = P', { piece: 'P', col: 1 }, 4],
  ['stays low', tower(11), { piece: 'd' }, 2],
])('the expert %s', (_, drawing, scene, col) => {
  expect(choose(drawing, scene)?.col).toBe(col);
});

test('the expert reads the next pieces, the beginner does not', () => {
  const scene: Scene = { missions: [mission({ kind: 'triple' })], next: ['a', 'a'] };
  const best = (level: BotLevel) => choose('. a . . .\n= = a = =', { ...scene, level });
  // The property appears only when the lookahead has run for that landing, so its presence shows
  // which levels read the next pieces.
  expect(best('expert')).toHaveProperty('lookaheadScore');
  expect(best('beginner')).not.toHaveProperty('lookaheadScore');
});

test('it gets under an overhang by the steps that a player would take', () => {
  const choice = choose('. . . . .\n. . . = =\n. . . . a', { col: 1 });
  expect(choice).toMatchObject({ row: 13, col: 3 });
  // The roof over column 3 lies in row 12, so the piece can't drop in from above. It steps to
  // column 2 at the top, falls to row 13 and only then moves sideways beneath the roof, next to
  // the `a`.
  expect(routeMoves(choice?.landing)).toEqual([
    { row: 0, col: 2 },
    { row: 13, col: 3 },
  ]);
});

test('without a piece, without a way, without a safe place', () => {
  expect(choose('.', { view: { current: null } })).toBeNull();
  // Fourteen blocks fill the single column, so there is no landing and the piece keeps its own
  // column.
  expect(choose(new Array(14).fill('b').join('\n'), { col: 0 })).toEqual({ col: 0, links: 0 });
  // Every landing is on a skull here. One is still returned, with exactly the deadly score, so
  // that the caller has a target.
  expect(choose('S S S', { piece: 'a' })).toMatchObject({ row: 12, score: -1_000_000 });
});

test('weaker levels now and then take what is nearly as good', () => {
  const choices = [{ score: 1000 }, { score: 900 }, { score: 100 }];
  // Hands out the given values in turn, then 0 for each further draw.
  const draws =
    (...values: number[]) =>
    () =>
      values.shift() ?? 0;
  expect(selectBotChoice(choices, 'expert', draws(0, 0))).toBe(choices[0]);
  expect(selectBotChoice(choices, 'beginner', draws(0.5))).toBe(choices[0]);
  // The low first draw makes the beginner stray from the best. The second, almost 1, picks the
  // last of the near ones, which is 900: the choice with 100 is too far behind to be drawn.
  expect(selectBotChoice(choices, 'beginner', draws(0.1, 0.99))).toBe(choices[1]);
  expect(selectBotChoice([], 'beginner')).toBeUndefined();
});

test.each([
  [10, 0, Infinity],
  [11, 0.21, 10],
  [11, 0.22, Infinity],
  [undefined, 0, Infinity],
])('a beginner drops a piece for row %s with chance %s from row %s', (row, chance, from) => {
  // 14 rows times 0.65 is 9.1, rounded up to 10. Row 10 itself is not below that line, and a draw
  // equal to the chance of 0.22 doesn't count either.
  const skill = { fastDropStartFraction: 0.65, fastDropChance: 0.22 };
  expect(adminBotFastDropStartRow({ row }, skill, 14, chance)).toBe(from);
});

test.each([
  ['a skull beside the ice', 'a . . . .\n= I S = =', false],
  ['a skull below the end of the ice', 'a . . . .\n= I I . =\n= = = S =', false],
  ['no skull in the way', 'a . . . .\n= I = S =', true],
])('with %s, a bot goes for a link on the ice only if it is safe', (_, drawing, goes) => {
  const choice = chooseAdminBotTarget({
    ...evaluate(drawing),
    current: { type: typeOf('a'), row: 0, col: 1 },
    missions: [],
    level: 'intermediate',
    // A high draw, so that the level keeps to its best landing and the column shows the scores
    // alone.
    random: () => 0.99,
    upcomingChoices: () => [],
    rowsPerStep: 0,
    opponentPressure: 0,
  });
  // Column 1 is the slot on the ice beside the `a`. Sliding off to the right would end on a skull
  // in the first two drawings; in the third a block stands between the ice and the skull.
  expect(choice?.col === 1).toBe(goes);
});

test.each([
  ['only a cascade', [mission({ kind: 'combo' })], false],
  ['a cascade and links', [mission({ kind: 'combo' }), mission({ kind: 'simple' })], true],
  ['nothing', [], true],
])('with room on the board and %s asked for, the expert clears a lone pair: %o', (_, missions, clears) => {
  const choice = chooseAdminBotTarget({
    ...evaluate('. . . . . .\n. b a . c .'),
    current: { type: typeOf('a'), row: 0, col: 2 },
    missions,
    level: 'expert',
    random: () => 0.99,
    upcomingChoices: () => [],
    rowsPerStep: 0,
    opponentPressure: 0,
  });
  // `links` is a count, and 0 means that the pair was left alone, to be kept for the cascade.
  expect(Boolean(choice?.links)).toBe(clears);
});

test('the expert stops dropping its pieces on a crowded board, unless a mission waits', () => {
  const crowded = drawnBoard('a b\nc d\ne f');
  expect(takesItsTime(crowded, [])).toBe(true);
  // The default mission is still open, with 0 of 1 done, and that outweighs the same crowded
  // board.
  expect(takesItsTime(crowded, [mission({})])).toBe(false);
  expect(takesItsTime(drawnBoard('a b'), [])).toBe(false);
});
