/*
 * Checks the ranking, the dropping of late answers and the reuse of fresh rows on a board whose
 * fetch is a mock and whose clock stands still.
 */
import { expect, test, vi } from 'vitest';
import { createGameplayLeaderboard } from './gameplay-leaderboard';

function createBench(fetchTop = async (): Promise<unknown> => []) {
  const fetch = vi.fn(fetchTop);
  const board = createGameplayLeaderboard({
    readCache: () => null,
    fetchTop: fetch,
    onChange() {},
    // Above 0 and unchanging, so rows once marked fresh have an age of 0 and stay fresh.
    now: () => 1000,
  });
  return { board, fetch };
}

test.each([
  ['campaign', 100, 0, 2],
  ['campaign', 101, 0, 1],
  ['campaign', 40, 0, 4],
  ['survival', 100, 50, 2],
  ['survival', 100, 70, 1],
] as const)('%s: %s points after %s s take rank %s', (mode, score, durationSeconds, rank) => {
  const { board } = createBench();
  board.reset(mode);
  expect(board.computeRank(score)).toBeNull();
  // Sorted, this leaves 100, 90 and 50; 'x' drops out. The 60.9 seconds count as 60, so in
  // survival a tie at 100 comes second with 50 seconds and first with 70.
  board.applyScores([{ score: 50 }, 90, { score: 100, durationSeconds: 60.9 }, { score: 'x' }], mode);
  expect(board.computeRank(score, { durationSeconds })).toBe(rank);
});

test('rows of a mode that is no longer played are of no use', async () => {
  let answer = (_: unknown) => {};
  const { board } = createBench(() => new Promise((resolve) => (answer = resolve)));
  const loading = board.load();
  board.reset('survival');
  // Answers the campaign request that was begun before the reset.
  answer([{ score: 5 }]);
  expect(await loading).toBeNull();
  expect(board.applyScores([1], 'campaign')).toBe(false);
  expect(board.computeRank(10)).toBeNull();
});

test('what is fresh isn’t asked for again, unless it must be', async () => {
  const { board, fetch } = createBench();
  // The second call joins the request of the first.
  await Promise.all([board.load(), board.load()]);
  expect(board.computeRank(1)).toBe(1);
  await board.load();
  expect(fetch).toHaveBeenCalledTimes(1);
  await board.load({ force: true });
  expect(fetch).toHaveBeenCalledTimes(2);
});
