/*
 * Plays random games for each ordered pair of special blocks and checks that turns end, that a
 * falling piece does not vanish and that the board comes to rest. The filling of the board, the
 * pieces and the bench all draw from one seeded source, so the seed named in an error replays the
 * same game. The order of the draws is part of that: one draw more or less changes everything
 * after it.
 */
import { describe, expect, it } from 'vitest';
import {
  configuredStandardTypes,
  JOKER_TYPE,
  METAL_TYPE,
  MISTERY_TYPE,
  PORTAL_TYPE,
  SAND_TYPE,
} from '../../rules/block-table';
import { BOARD_ROWS } from '../../rules/board-tuning';
import { type RandomSource, seededRandom } from '../../rules/seeded-random';
import { drawBoard } from '../board/board-drawing.fixture';
import { conversionBench } from './conversion.fixture';

const SPECIALS = ['J', 'P', 'Sa', 'Me', '?(J)', '?(P)', '?(Sa)', '?(Me)', '?(d)', '?(=)', '?(Gb)', '?(#)'];
const SPECIAL_TYPES = [JOKER_TYPE, PORTAL_TYPE, SAND_TYPE, METAL_TYPE, MISTERY_TYPE];
const COLS = 6;

const pick = <Item>(items: readonly Item[], random: RandomSource): Item =>
  items[Math.floor(random() * items.length)];

/** Plays random pieces on a random board; `tokens` are the special blocks on it. */
function playSeed(seed: number, tokens: readonly string[]): string {
  const random = seededRandom(seed);
  const symbols = configuredStandardTypes(4);
  const bench = conversionBench(new Array(COLS).fill('.').join(' '), {
    random,
    randomType: symbols[0],
    nextPiece: () => ({
      type: pick(random() < 0.6 ? symbols : SPECIAL_TYPES, random),
      col: Math.floor(random() * COLS),
    }),
  });
  const check = (what: string, holds: boolean) => {
    if (!holds) throw new Error(`seed ${seed}: ${what}\n${drawBoard(bench.gameBoard.grid)}`);
  };
  for (let row = 7; row < BOARD_ROWS; row++) {
    for (let col = 0; col < COLS; col++) {
      // A quarter of the slots stay empty; of the others about 30% get one of the two special
      // blocks.
      if (random() < 0.25) continue;
      const cell = bench.put(row, col, random() < 0.3 ? pick(tokens, random) : 'a');
      // Type 0 is what the token `a` gives; it only marks a slot that still needs a random symbol.
      if (cell.type === 0) cell.type = pick(symbols, random);
    }
  }
  bench.gravity.apply();
  bench.spawnBlock();
  for (let turn = 0; turn < 8 && bench.runMode.running; turn++) {
    const turnsBefore = bench.turnEnds.length;
    // The limit of 2000 frames turns a turn that hangs into a failed check below instead of an
    // endless loop.
    for (let frame = 0; frame < 2000 && bench.turnEnds.length === turnsBefore; frame++) {
      const piece = bench.gameBoard.current;
      bench.frame();
      const now = bench.gameBoard.current;
      // Only a change of the falling piece matters. The old one must then lie on the board, have
      // been removed, or be covered by a running pour.
      if (!piece || piece === now) continue;
      const isOnBoard = bench.gameBoard.grid.flat().some((cell) => cell?.obj === piece.obj);
      check(
        'the next piece took the place of a falling one',
        isOnBoard || bench.removed.has(piece.obj) || bench.pours.active(),
      );
    }
    check(`turn ${turn} never ends`, bench.turnEnds.length > turnsBefore || !bench.runMode.running);
  }
  bench.settle(300);
  if (bench.runMode.running) {
    check('the board never settles', bench.gravitySession.settledReady() && !bench.closings.active());
    const objects = bench.gameBoard.grid.flat().flatMap((cell) => (cell ? [cell.obj] : []));
    check('a removed object is on the board', !objects.some((obj) => bench.removed.has(obj)));
    check('a cell is on the board twice', new Set(objects).size === objects.length);
  }
  // This text is never empty, so a failure can show only as a thrown error.
  return `${bench.turnEnds.length} ${bench.score}\n${drawBoard(bench.gameBoard.grid)}`;
}

describe('random turns with every pair of changing blocks', () => {
  it('go on and lose nothing', () => {
    let seed = 0;
    for (const one of SPECIALS) {
      for (const other of SPECIALS) expect(playSeed(++seed, [one, other])).toBeTruthy();
    }
  });
});
