/*
 * Whole games are played from numbered seeds, and the board is checked after every turn. A seed
 * fixes the drawing, the card bonuses, the pieces and the moments of the earthquakes, so a failure
 * can be replayed from its number. While a game still runs after its last turn, the board must
 * also settle with each cell where it is seen.
 */
import { expect, it } from 'vitest';
import { seededRandom } from '../../rules/seeded-random';
import { slotX, slotY } from '../../rules/slot-center';
import { drawBoard, drawnCell } from '../board/board-drawing.fixture';
import { impactBench } from './impact.fixture';

const SYMBOLS = ['a', 'b', 'c', 'd'];
const SPECIALS = [
  'B',
  'B',
  'An',
  'S',
  'I',
  'Sa',
  'K',
  'Gb',
  'Po',
  '?',
  '#',
  '%',
  '#(Gb)',
  '=',
  '~',
  'W',
  '&',
  '*',
  '@',
];
const FALLING = [...SYMBOLS, 'B', 'B', 'An', 'An', 'S', 'I', 'K'];

function playSeed(seed: number): string {
  const random = seededRandom(seed);
  const pick = (list: readonly string[]) => list[Math.floor(random() * list.length)];
  // Gives 25% empty slots, 45% symbols and 30% specials, since the second draw splits only the
  // remaining 75%.
  const slot = () => (random() < 0.25 ? '.' : random() < 0.6 ? pick(SYMBOLS) : pick(SPECIALS));
  const cols = 3 + Math.floor(random() * 5);
  const rows = 2 + Math.floor(random() * 8);
  const drawing = Array.from({ length: rows }, () => Array.from({ length: cols }, slot).join(' ')).join('\n');
  const game = impactBench(drawing, {
    random,
    reach: Math.floor(random() * 3),
    power: Math.floor(random() * 2),
    nextPiece: () => ({ type: drawnCell(pick(FALLING)).type!, col: Math.floor(random() * cols) }),
  });
  const { bench } = game;
  bench.cardState.skullShieldCount = random() < 0.8 ? 1 : 0;
  const check = (what: string, holds: boolean) => {
    if (!holds) throw new Error(`seed ${seed}: ${what}\n${drawBoard(game.grid())}\nfrom\n${drawing}`);
  };

  bench.gravity.apply();
  bench.spawnBlock();
  for (let turn = 0; turn < 15 && bench.runMode.running; turn++) {
    const ends = bench.turnEnds.length;
    const isShaken = random() < 0.1;
    const shakenAt = Math.floor(random() * 12);
    for (let frame = 0; frame < 4000 && bench.turnEnds.length === ends; frame++) {
      if (isShaken && frame === shakenAt) game.earthquake.trigger();
      // Until the quake is due nothing is dropped, so it can strike while a piece is still in the
      // air.
      if (isShaken && frame < shakenAt) game.frame();
      else if (game.canDrop()) bench.dropPiece();
      else game.frame();
    }
    // Fails both for a turn that never ends within 4000 frames and for one that ends twice.
    check(
      `turn ${turn} ended ${bench.turnEnds.slice(ends)} after ${game.events.slice(-6)}`,
      bench.turnEnds.length === ends + 1,
    );
    const objects = game.grid().flatMap((cells) => cells.flatMap((cell) => (cell ? [cell.obj] : [])));
    check('a cell is on the board twice', new Set(objects).size === objects.length);
    check('a destroyed cell is on the board', !objects.some((obj) => bench.removed.has(obj)));
  }
  if (bench.runMode.running) {
    bench.gameBoard.current = null;
    game.settle();
    game.grid().forEach((cells, row) => {
      cells.forEach((cell, col) => {
        // An empty slot is measured against its own centre and so passes.
        const { x, y } = cell?.obj.position ?? { x: slotX(col, cols), y: slotY(row) };
        check('a cell is not where it is seen', Math.hypot(x - slotX(col, cols), y - slotY(row)) < 0.03);
        check('a cell is held by a blow that is over', !cell?._anvilImpactFxActive);
      });
    });
  }
  return game.events.join(' ');
}

it('random turns with anvils, bombs, skulls and earthquakes end once each and come to rest', () => {
  const events = new Set<string>();
  for (let seed = 1; seed <= 200; seed++) for (const event of playSeed(seed).split(' ')) events.add(event);
  // Without this the checks could pass on games in which no anvil, bomb, quake or crate ever did
  // anything.
  for (const event of ['break', 'blow', 'explosion', 'earthquake', 'crate']) expect(events).toContain(event);
});
