import { expect, test } from 'vitest';
import { scrollTargetOf, type TilePlace, tileAcross, tileBeside } from './tile-moves';

/** Two sections: a full row of three with one more below, and a row of two. */
const TILES: TilePlace[] = [
  [0, 0, 'a'],
  [100, 0, 'a'],
  [200, 0, 'a'],
  [0, 100, 'a'],
  [0, 240, 'b'],
  [100, 240, 'b'],
].map(([x, y, section]) => ({ x: Number(x), y: Number(y), height: 90, section }));

test.each([
  { from: 0, direction: 1, to: 1 },
  { from: 2, direction: 1, to: -1 },
  { from: 3, direction: 1, to: -1 },
  { from: 0, direction: -1, to: -1 },
])('beside $from: $to', ({ from, direction, to }) => {
  expect(tileBeside(TILES, from, direction)).toBe(to);
});

test.each([
  { from: 0, direction: 1, to: 3 },
  // The next row ends before this column, so the column counts more than the row.
  { from: 1, direction: 1, to: 5 },
  { from: 4, direction: -1, to: 3 },
  { from: 5, direction: -1, to: 1 },
  { from: 1, direction: -1, to: -1 },
  { from: 5, direction: 1, to: -1 },
])('across from $from: $to', ({ from, direction, to }) => {
  expect(tileAcross(TILES, from, direction)).toBe(to);
});

test('the first and the last row bring the ends of the list with them', () => {
  expect([2, 3, 5].map((tile) => scrollTargetOf(TILES, tile))).toEqual(['top', 'nearest', 'bottom']);
});
