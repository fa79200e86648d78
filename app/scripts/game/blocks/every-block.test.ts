/*
 * Plays whole games on the combined board and checks that nothing is lost, doubled, torn or stuck.
 * The first two tests draw boards, pieces and moves from seeded random numbers, so a failing seed
 * can be played again. The others set up single cases by hand: black holes and portals moved by a
 * turn of the board, and blocks that a cascade sends through a portal. Loops over frames have an
 * upper limit, so a game that hangs fails instead of running on.
 */
import { expect, it } from 'vitest';
import { type RandomSource, seededRandom } from '../../rules/seeded-random';
import { slotX, slotY } from '../../rules/slot-center';
import { drawBoard, drawnCell, expectBoard } from '../board/board-drawing.fixture';
import type { BlockType } from '../board/types';
import { isInBlackHoleBounds } from './black-hole/bounds';
import { blackHoleCoreOf } from './black-hole/plan';
import { everyBlockBench } from './every-block.fixture';

const SYMBOLS = ['a', 'b', 'c', 'd'];
const BLOCKS = ['S', 'B', 'K', 'I', 'J', 'P', '?', 'Sa', 'Me', 'An', 'Fl'];
const ITEMS = ['Gb', 'Po', 'H1'];
const OBSTACLES = ['#', '%', '=', '~', 'W', '&', '*', '@'];
const SPECIALS = [...BLOCKS, ...ITEMS, ...OBSTACLES];
/**
 * Items are left out: they can lie on the drawn board but are not dealt as falling pieces.
 */
const FALLS = new Set([...BLOCKS, ...OBSTACLES]);
const TURNS = 6;
const MAX_FRAMES = 1500;

const pick = <Item>(items: readonly Item[], random: RandomSource): Item =>
  items[Math.floor(random() * items.length)];
/**
 * Draws a throwaway cell just to read the type index that belongs to the token.
 */
const typeOf = (token: string): BlockType => drawnCell(token).obj.userData.typeIdx;

/** Plays random turns on a random board that holds these special blocks, and lets them fall on it. */
function playSeed(seed: number, specials: readonly string[]): void {
  // One source feeds the board, the pieces and the moves, so an added or reordered draw changes
  // what a seed plays.
  const random = seededRandom(seed);
  // From 4 to 7 columns: a draw of 0.6 gives 4 + floor(2.4) = 6.
  const cols = 4 + Math.floor(random() * 4);
  const falling = specials.filter((token) => FALLS.has(token));
  const slot = () => {
    const chance = random();
    // A quarter of the slots stay empty, 45 in 100 get a plain symbol and 30 in 100 a special: 0.5
    // gives a symbol, 0.8 a special.
    return chance < 0.25 ? '.' : chance < 0.7 ? pick(SYMBOLS, random) : pick(specials, random);
  };
  const rows = 3 + Math.floor(random() * 5);
  const drawing = Array.from({ length: rows }, () => Array.from({ length: cols }, slot).join(' ')).join('\n');
  const game = everyBlockBench(drawing, {
    random,
    authored: random() < 0.5,
    clockSpeed: 8,
    // With two items, such as Gb and Po, the falling list is empty and pick would return
    // undefined, hence the fallback to symbols.
    nextPiece: () => ({
      type: typeOf(pick(random() < 0.5 || falling.length === 0 ? SYMBOLS : falling, random)),
      col: Math.floor(random() * cols),
    }),
  });
  const { bench, grid } = game;
  bench.cardState.skullShieldCount = random() < 0.7 ? 1 : 0;
  // The message carries seed, tokens, present board and first drawing, which is what it takes to
  // replay the failure.
  const check = (what: string, holds: boolean) => {
    if (!holds) throw new Error(`seed ${seed}, ${specials}: ${what}\n${drawBoard(grid())}\nfrom\n${drawing}`);
  };
  function checkBoard(): void {
    const objects = grid().flatMap((cells) => cells.flatMap((cell) => (cell ? [cell.obj] : [])));
    // A set drops repeats, so five cells that share one object between two slots give a size of 4
    // and fail.
    check('a cell is on the board twice', new Set(objects).size === objects.length);
    check('a destroyed cell is on the board', !objects.some((obj) => bench.removed.has(obj)));
    for (const [core, { bounds }] of game.clocks.holes.field.states()) {
      // Comparing the two answers catches both faults: a slot inside the bounds without this core,
      // and a slot outside them that still has it.
      const isWhole = grid().every((cells, row) =>
        cells.every(
          (cell, col) => (blackHoleCoreOf(cell) === core) === isInBlackHoleBounds(bounds, row, col),
        ),
      );
      check('a black hole is torn', isWhole);
    }
  }

  bench.gravity.apply();
  for (const cell of grid().flat()) {
    // Sizes of 1 to 3 are written to the cores before syncCores, which has to take them in before
    // the first piece appears.
    if (cell?.kind === 'black_hole') cell._blackHoleInitialSize = 1 + Math.floor(random() * 3);
  }
  game.clocks.holes.field.syncCores();
  bench.spawnBlock();
  for (let turn = 0; turn < TURNS && bench.runMode.running; turn++) {
    const ends = bench.turnEnds.length;
    for (let frame = 0; frame < MAX_FRAMES && bench.turnEnds.length === ends; frame++) {
      // One number picks at most one action: below 0.05 a step, half of them left; up to 0.053 a
      // flip; up to 0.07 a turn of the piece; up to 0.0705 an earthquake. Above that the frame
      // just passes.
      const chance = random();
      if (chance < 0.05) game.move(chance < 0.025 ? -1 : 1);
      else if (chance < 0.053) game.turns.flip.requestFlip();
      else if (chance < 0.07) game.turns.policy.rotateCurrentClockwise();
      else if (chance < 0.0705) game.clocks.earthquake.trigger();
      // Kept from before the frame, because afterwards current may already be the next piece.
      const piece = bench.gameBoard.current;
      game.frame();
      if (!piece || piece === bench.gameBoard.current || !bench.runMode.running) continue;
      const hasLanded = grid().some((cells) => cells.some((cell) => cell?.obj === piece.obj));
      // A piece that has given up its place must be in the grid, be removed, or be part of a
      // running pour.
      check(
        'a falling piece is lost',
        hasLanded || bench.removed.has(piece.obj) || game.conversion.pours.active(),
      );
    }
    check(`turn ${turn} never ends`, bench.turnEnds.length > ends);
    checkBoard();
  }
  // A game that has ended leaves nothing to settle, so the checks for rest do not apply.
  if (!bench.runMode.running) return;
  // Without a falling piece the remaining frames serve only to let running effects finish.
  bench.gameBoard.current = null;
  for (let frame = 0; frame < MAX_FRAMES && bench.runMode.running && !game.isAtRest(); frame++) game.frame();
  if (!bench.runMode.running) return;
  check('the board never comes to rest', game.isAtRest());
  checkBoard();
  grid().forEach((cells, row) => {
    cells.forEach((cell, col) => {
      if (!cell) return;
      const { x, y } = cell.obj.position;
      check('a cell is not where it is seen', Math.hypot(x - slotX(col, cols), y - slotY(row)) < 0.03);
    });
  });
  // One more turn from rest shows that the settled board also survives being turned.
  game.turns.turnBoard();
  checkBoard();
}

it('random turns with every pair of special blocks and obstacles end and leave the board whole', () => {
  let seed = 0;
  for (const [index, one] of SPECIALS.entries()) {
    // The slice starts at the token itself, so it is paired with itself too: 22 tokens make 253
    // games, with seeds 1 to 253.
    for (const other of SPECIALS.slice(index)) playSeed(++seed, [one, other]);
  }
}, 180_000);

it('so do turns with all of them at once', () => {
  for (let seed = 1000; seed < 1060; seed++) playSeed(seed, SPECIALS);
}, 180_000);

it.each([
  ['the design', true],
  ['the pieces', false],
])('a grown black hole of %s stays whole when the board turns', (_, authored) => {
  // The drawing fills 14 rows. The hole of size 2 covers rows 1 and 2 and columns 0 and 1; half a
  // turn takes row r to 13 - r and column c to 2 - c, hence rows 11 and 12, columns 1 and 2.
  const game = everyBlockBench(`= . .\n@ . .${'\n. . .'.repeat(12)}`, { authored });
  game.bench.gameBoard.current = null;
  game.grid()[1][0]!._blackHoleInitialSize = 2;
  game.clocks.holes.field.syncCores();
  game.turns.turnBoard();
  expectBoard(game.grid(), '. @ @\n. @ @\n. . =');
  expect(game.clocks.holes.field.states()[0][1].bounds).toMatchObject({ top: 11, left: 1, size: 2 });
});

it.each([true, false])(
  'a piece under which a turned black hole comes down lands on top of it: design %s',
  (authored) => {
    const game = everyBlockBench(`@ . .${'\n. . .'.repeat(9)}`, { authored, piece: 'c' });
    const { gameBoard, turnEnds } = game.bench;
    const piece = gameBoard.current!;
    piece.col = 2;
    piece.obj.position.x = slotX(2, 3);
    game.grid()[4][0]!._blackHoleInitialSize = 2;
    game.clocks.holes.field.syncCores();
    game.turns.turnBoard();
    game.move(1);
    // A step to the right never lowers the column, so going from 2 to 1 proves that the turn has
    // moved the piece sideways as well.
    expect(piece.col).toBe(1);
    for (let frame = 0; frame < MAX_FRAMES && turnEnds.length === 0; frame++) game.frame();
    expectBoard(game.grid(), ". c' .\n. @ @\n. @ @");
  },
);

type EveryBlockBench = ReturnType<typeof everyBlockBench>;
const turnBoard = ({ turns }: EveryBlockBench) => turns.turnBoard();
/** As after a link of the co-op partner, for which the own piece holds nothing up. */
function releasePortal({ bench, grid }: EveryBlockBench): void {
  // The four drawn rows are 10 to 13, so this is the upper portal; with gravity switched on, the
  // next apply can bring it down.
  grid()[10][0]!.gravity = true;
  bench.gravity.apply();
}

it.each([
  ['that has passed below its slot', 'P .', 5, turnBoard, ". P\n. c'"],
  ['that waits in its slot', `P- .${'\n. .'.repeat(10)}\n. P`, 4, turnBoard, "c' ."],
  ['that has just come to rest under it', 'P- .\n. .\n. .\n= P-', 12, releasePortal, "= c'"],
])('a portal that comes down draws in no piece from afar %s', (_, drawing, row, bringDown, after) => {
  const game = everyBlockBench(drawing, { piece: 'c', row });
  const piece = game.bench.gameBoard.current!;
  // True while some cell is seen more than 0.9 from the height of its slot, as when it is still on
  // its way down.
  const isFarOff = () =>
    game
      .grid()
      .some((cells, at) => cells.some((cell) => cell && Math.abs(cell.obj.position.y - slotY(at)) > 0.9));
  bringDown(game);
  // A set names each fault once, however many frames show it.
  const seen = new Set<string>();
  for (let frame = 0; frame < MAX_FRAMES && game.bench.turnEnds.length === 0; frame++) {
    const { vy } = piece;
    game.frame();
    if (piece.portalAnim && isFarOff()) seen.add('drawn in from afar');
    if (piece.vy > vy) seen.add('thrown up');
  }
  expect([...seen]).toEqual([]);
  expectBoard(game.grid(), after);
});

it.each(['Sa', 'Me', 'An'])(
  '%s that a cascade drops through a portal leaves the turn to the cascade',
  (token) => {
    const game = everyBlockBench(`${token} . . . .\nP . . . P\n= . . . .\n= . . . =`);
    const { bench } = game;
    const cascade = Object.assign(bench.cascades.newState(), { score: 70 });
    Object.assign(bench.boardLevelState, { resolvingCombo: cascade });
    bench.gameBoard.current = null;
    // Row 10 is the top drawn row, so this marks the tested block as one that the cascade dropped,
    // not the player.
    game.grid()[10][0]!._landedByBoardGravity = true;
    for (let frame = 0; frame < MAX_FRAMES && bench.boardLevelState.resolvingCombo; frame++) {
      // The next piece waits at the top: no landing of its own helps the cascade on.
      if (bench.turnEnds.length > 0) bench.frame();
      else game.frame();
    }
    // The block went in at column 0 and must come out under the other portal, on the obstacle in
    // column 4.
    expect(game.grid()[12][4]).not.toBeNull();
    // The 70 points of the cascade are paid once and the turn ends once, although the block landed
    // on its own meanwhile.
    expect([bench.score, bench.turnEnds]).toEqual([70, ['next piece']]);
  },
);
