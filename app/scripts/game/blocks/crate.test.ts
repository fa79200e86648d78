/*
 * Plays pieces onto drawn boards with wooden crates and compares the settled result, covering the
 * weight limit, what interrupts a stack and what a broken crate leaves behind. The last test skips
 * the drop and triggers the collapse directly.
 */
import { expect, it } from 'vitest';
import { expectBoard } from '../board/board-drawing.fixture';
import { impactBench } from './impact.fixture';

// The dropped `a` adds to the weight. Two drawn blocks and `a` make three and break the crate,
// while one card raises the limit to four. An item or another crate ends the count, so what lies
// above it weighs nothing.
it.each([
  ['stands under two blocks', 'b . .\nW . .', "a' . .\nb . .\nW . .", 0],
  ['breaks under the third', 'c . .\nb . .\nW . .', "a' . .\nc . .\nb . .", 0],
  ['bears one more with a card', 'c . .\nb . .\nW . .', "a' . .\nc . .\nb . .\nW . .", 1],
  [
    'bears blocks above an item',
    'd . .\nc . .\nPo . .\nb . .\nW . .',
    "a' . .\nd . .\nc . .\nPo . .\nb . .\nW . .",
    0,
  ],
  ['bears another crate', 'c . .\nW . .\nW . .', "a' . .\nc . .\nW . .\nW . .", 0],
  ['leaves what it hid', 'c . .\nb . .\nW(Gb) . .', "a' . .\nc . .\nb . .\nGb . .", 0],
  ['lets steel fall', 'c . .\n= . .\nW . .', "a' . .\nc . .\n=! . .", 0],
  ['lets nothing fall from a black hole', '@ . .\nc . .\nW . .', "a' . .\n@ . .\n. . .\nc . .", 0],
])('a crate %s', (_, before, after, crates) => {
  const game = impactBench(before, { piece: 'a', crates });
  game.bench.dropPiece();
  game.settle();
  expectBoard(game.grid(), after);
  expect(game.bench.turnEnds).toEqual(['next piece']);
});

it('crates that bear too much break together, with one sound', () => {
  const game = impactBench('a . b\nc . d\ne . f\nW = W');
  expect(game.crateCollapse.trigger()).toBe(true);
  game.settle();
  expectBoard(game.grid(), 'a . b\nc . d\ne = f');
  expect(game.events).toEqual(['crate']);
});
