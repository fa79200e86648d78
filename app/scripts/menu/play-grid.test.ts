/*
 * Walks findNeighbor through a grid of two rows and three columns with one place on either side.
 */
import { expect, test } from 'vitest';
import { findNeighbor, type GridPlace } from './play-grid';

const places: Record<string, GridPlace> = {
  back: { row: null, column: -1 },
  campaign: { row: 0, column: 0 },
  survival: { row: 0, column: 1 },
  practice: { row: 0, column: 2 },
  coop: { row: 1, column: 0 },
  versus: { row: 1, column: 1 },
  community: { row: 1, column: 2 },
  classic: { row: null, column: 3 },
};
const names = Object.keys(places);

// The remembered row matters only beside the grid: from back, right leads to campaign with row 0
// and to coop with row 1. Up and down find nothing from there.
test.each([
  ['survival', 0, 'down', 'versus'],
  ['community', 1, 'up', 'practice'],
  ['campaign', 0, 'up', undefined],
  ['campaign', 0, 'left', 'back'],
  ['coop', 1, 'right', 'versus'],
  ['practice', 0, 'right', 'classic'],
  ['back', 0, 'right', 'campaign'],
  ['back', 1, 'right', 'coop'],
  ['classic', 1, 'left', 'community'],
  ['classic', 1, 'right', undefined],
  ['back', 0, 'left', undefined],
  ['classic', 0, 'down', undefined],
])('from %s, with row %i remembered, %s leads to %s', (from, row, direction, to) => {
  const step = { left: [-1, 0], right: [1, 0], up: [0, -1], down: [0, 1] }[direction] as [number, number];
  // An index of -1 reads as undefined from names, which stands for no neighbor.
  expect(names[findNeighbor(Object.values(places), names.indexOf(from), row, ...step)]).toBe(to);
});
