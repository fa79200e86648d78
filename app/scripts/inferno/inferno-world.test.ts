/*
 * Checks which number the encounter's world gets and how many completed levels open it.
 */
import { expect, it } from 'vitest';
import { INFERNO_WORLD, infernoIsUnlocked, infernoWorldAfter } from './inferno-world';

// The highest number is 12 and 'mine' counts as 0, which gives 13.
it.each([
  [[{ id: 1 }, { id: 8 }], 9],
  [[{ id: 1 }, { id: 12 }, { id: 'mine' }], 13],
  [[], 1],
])('comes after the worlds %j', (worlds, id) => {
  expect(infernoWorldAfter(worlds)).toEqual({ ...INFERNO_WORLD, id });
});

it.each([
  [{ maxCompletedGlobalLevel: 77 }, true],
  [{ maxCompletedGlobalLevel: 76 }, false],
  [null, false],
])('opens after 77 levels to %j: %s', (progress, isOpen) => {
  expect(infernoIsUnlocked(progress, 77)).toBe(isOpen);
});
