/*
 * Checks how takenRow follows two players' scores through the table, one insertion after the
 * other.
 */
import { expect, test } from 'vitest';
import { forgetRows, insertHighScore, NO_ROW, takenRow } from './high-scores.ts';

test('a score that waits to be signed moves down for a better one, and out of the table from the last row', () => {
  const insert = (player: number, score: number) => insertHighScore(player, score, 1, 1);
  for (const score of [5000, 4000, 3000, 2000, 1000]) insert(0, score);
  /** The second player's game ends before the first one's. */
  function rowsOf(second: number, first: number): number[] {
    forgetRows();
    insert(1, second);
    insert(0, first);
    return [...takenRow];
  }
  // 1500 takes row 4, then 1600 takes the same row and pushes it out. The table carries over to
  // the next calls.
  expect(rowsOf(1500, 1600)).toEqual([4, NO_ROW]);
  expect(rowsOf(6000, 7000)).toEqual([0, 1]);
  expect(rowsOf(9000, 5500)).toEqual([3, 0]);
});
