import { expect, test } from 'vitest';
import { _worldCardTargetIndex } from './card-drag-target';

// Two rows of two cards of 100 × 60 px; the second card touches the first, and there is a gap below them.
const cards = [
  [0, 0],
  [100, 0],
  [0, 100],
  [100, 100],
].map(([offsetLeft, offsetTop]) => ({ offsetLeft, offsetTop, offsetWidth: 100, offsetHeight: 60 })) as {
  offsetLeft: number;
  offsetTop: number;
  offsetWidth: number;
  offsetHeight: number;
}[];
const grid = {
  offsetWidth: 200,
  offsetHeight: 160,
  // The page is shown at half its size.
  getBoundingClientRect: () => ({ left: 30, top: 10, width: 100, height: 80 }) as DOMRect,
};

test.each([
  ['on a card', 150, 30, 1],
  ['on the edge of two', 100, 30, 1],
  ['in the gap, nearer to the lower row', 20, 85, 2],
  ['just outside', -24, 30, 0],
  ['too far outside', -25, 30, -1],
  ['below the grid', 50, 185, -1],
])('%s', (_, x, y, expected) => {
  expect(_worldCardTargetIndex(grid, cards, 30 + x / 2, 10 + y / 2)).toBe(expected);
});

test('nowhere without cards', () => {
  expect([_worldCardTargetIndex(null, cards, 40, 20), _worldCardTargetIndex(grid, [], 40, 20)]).toEqual([
    -1, -1,
  ]);
});
