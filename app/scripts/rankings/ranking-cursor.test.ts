/*
 * Runs the cursor controller against plain event targets and fake timers. createBench() hands out
 * a state that the controller reads anew on each update, and spies that record the gold reports,
 * the requests and the style it sets. One test follows the medal from board to board, the other
 * counts requests from start() to release().
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { RuntimeWindow } from '../runtime/runtime-environment-types';
import type { EloCache } from './hall-of-fame/hall-of-fame-types';
import { createRankingCursorController } from './ranking-cursor';
import type { ScoreRow } from './record-types';

// The clock begins above zero because an attemptedAt of 0 means that nothing has been asked yet.
beforeEach(() => void vi.useFakeTimers({ now: 1e9 }));
afterEach(() => void vi.useRealTimers());

function createBench(sub = 'ann') {
  const window = new EventTarget();
  const setProperty = vi.fn();
  const document = Object.assign(new EventTarget(), {
    hidden: false,
    documentElement: { style: { setProperty } },
  });
  const state = { sub, elo: null as EloCache | null, boards: {} as Record<string, ScoreRow[]> };
  const gold: unknown[] = [];
  const refreshScores = vi.fn(async (_?: { force?: boolean; worldId?: string }) => null);
  const load = vi.fn(async () => []);
  const cursor = createRankingCursorController({
    window: window as unknown as RuntimeWindow,
    document: document as unknown as Document,
    startInterval: ((run: () => void, ms: number) => setInterval(run, ms)) as never,
    cancelInterval: clearInterval as never,
    getUserSub: () => state.sub,
    readModeScores: (mode) => state.boards[mode] ?? null,
    eloStore: { getCache: () => state.elo, load, invalidate() {} },
    refreshScores,
    isOnline: () => true,
    assetUrl: (path) => path,
    refreshMs: 60_000,
    eloCacheTtlMs: 60_000,
    onGoldStatusChange: (_, status) => gold.push(status),
  });
  // Reads the medal out of the last style value: cursor-gold.png gives gold, and cursor.png gives
  // an empty text.
  const shown = () => /cursor-?(\w*)\.png/.exec(setProperty.mock.lastCall?.[1])?.[1];
  return { cursor, state, gold, refreshScores, load, window, shown };
}

const rows = (...subs: string[]): ScoreRow[] => subs.map((userSub) => ({ userSub }));

test('wears the medal of the best place among five boards', () => {
  const { cursor, state, gold, shown } = createBench();
  // Third on one board and fourth on the other: a fourth place earns nothing, so bronze remains.
  state.boards = { campaign: rows('bo', 'cy', 'ann'), classic: rows('bo', 'cy', 'di', 'ann') };
  cursor.update();
  expect(shown()).toBe('bronze');
  cursor.setModeScores('coop', [{ userSub: 'bo' }, { userSub: 'cy', coopPlayers: [{ id: 'ann' }] }]);
  expect(shown()).toBe('silver');
  // The unsent row stands first but is passed over, so silver stays.
  cursor.setModeScores('survival', [{ userSub: 'ann', pendingSync: true }]);
  expect(shown()).toBe('silver');
  // An empty Elo board is still a known one. It was the last one lacking, so the report goes from
  // null to false.
  state.elo = { players: [], cachedAt: 0 };
  cursor.update();
  state.elo = { players: [{ id: 'ann' }], cachedAt: 0 };
  cursor.update();
  expect(shown()).toBe('gold');
  expect(gold).toEqual([null, false, true]);
  state.sub = '';
  cursor.update();
  expect(shown()).toBe('');
});

test('asks once a minute, at once when it must, and never after its end', async () => {
  const { cursor, refreshScores, load, window } = createBench();
  cursor.start();
  // Two calls share one run and the third comes too soon, so each of the four modes is asked once.
  await Promise.all([cursor.refresh(), cursor.refresh()]);
  await cursor.refresh();
  expect(refreshScores).toHaveBeenCalledTimes(4);
  // The first call runs at once and the other two share a single run after it: 4 + 2 × 4 = 12.
  await Promise.all([
    cursor.refresh({ force: true }),
    cursor.refresh({ force: true }),
    cursor.refresh({ force: true }),
  ]);
  expect(refreshScores).toHaveBeenCalledTimes(12);
  window.dispatchEvent(new Event('quorravel:match-finished'));
  await vi.advanceTimersByTimeAsync(0);
  expect(load).toHaveBeenCalledTimes(4);
  // The finished match brought the count to 16, and the interval's tick at 60,000 ms adds four.
  await vi.advanceTimersByTimeAsync(60_001);
  expect(refreshScores).toHaveBeenCalledTimes(20);
  cursor.release();
  expect(vi.getTimerCount()).toBe(0);
  window.dispatchEvent(new Event('online'));
  await cursor.refresh({ force: true });
  expect(refreshScores).toHaveBeenCalledTimes(20);
});
