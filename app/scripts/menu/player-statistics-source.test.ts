/*
 * Checks the statistics source against a fake API: cached boards are read at once, a whole board
 * comes by request, and a bad answer, a timeout or an abort rejects the load. Fake timers let the
 * ten seconds pass without waiting and show whether a timer was left behind.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createPlayerStatisticsSource } from './player-statistics-source';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/**
 * The timer functions are looked up in here, after beforeEach has put the fake ones in place.
 */
function createSource(answer: () => Promise<unknown>) {
  const fetch = vi.fn((_: string, _options: RequestInit) => answer());
  const api = {
    HS_API: 'https://scores',
    fetch,
    startTimeout: setTimeout,
    cancelTimeout: clearTimeout,
    // Only coop has a cache; the null of the other modes has to come out as an empty list.
    _readHighscoresCache: (mode: string) => (mode === 'coop' ? [{ score: 7 }] : null),
  };
  type Ports = Parameters<typeof createPlayerStatisticsSource>[0];
  return { fetch, source: createPlayerStatisticsSource(api as unknown as Ports) };
}

const respond = (body: unknown, ok = true) => Promise.resolve({ ok, json: async () => body });

test('the cached boards are there at once, and each can be loaded whole', async () => {
  const { source, fetch } = createSource(() => respond({ ok: true, scores: [{ score: 9 }] }));
  expect(source.readScores()).toEqual({ campaign: [], coop: [{ score: 7 }], survival: [], classic: [] });
  expect(await source.loadScores('coop', new AbortController().signal)).toEqual([{ score: 9 }]);
  expect(fetch.mock.calls[0]![0]).toBe('https://scores/highscores/top?limit=1000&worldId=coop');
  // The answer came long before the limit, so the load must have cancelled its timer.
  expect(vi.getTimerCount()).toBe(0);
});

test.each([
  ['an error', () => respond({ ok: true, scores: [] }, false)],
  ['a refusal', () => respond({ ok: false, scores: [] })],
  ['no list', () => respond({ ok: true })],
])('%s is no board', async (_, answer) => {
  const { source } = createSource(answer);
  await expect(source.loadScores('campaign', new AbortController().signal)).rejects.toThrow(
    'player-statistics-scores',
  );
});

test('a request that never answers is given up, by the clock or by the dialog', async () => {
  const { source } = createSource(() => new Promise(() => {}));
  // The expectation is attached before the clock moves, so that the rejection finds a handler.
  const late = expect(source.loadScores('campaign', new AbortController().signal)).rejects.toThrow('timeout');
  await vi.advanceTimersByTimeAsync(10_000);
  await late;
  const dialog = new AbortController();
  const closed = expect(source.loadScores('campaign', dialog.signal)).rejects.toThrow('closed');
  dialog.abort(new Error('closed'));
  await closed;
  expect(vi.getTimerCount()).toBe(0);
});
