/*
 * Pins the estimated game length, also for unusable input.
 */
import { expect, test } from 'vitest';
import { classicEstimatedDurationSeconds } from './estimated-duration';

// World 9 counts as 4: (28 + 2) × 90 = 2700.
test.each([
  [1, 1, 90],
  [2, 3, 1170],
  [4, 10, 3420],
  [9, 2, 2700],
  [undefined, 'x', 90],
])('portal %s, level %s: %s s', (world, level, seconds) => {
  expect(classicEstimatedDurationSeconds(world, level)).toBe(seconds);
});
