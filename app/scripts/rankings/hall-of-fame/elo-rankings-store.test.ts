/*
 * Runs the store against a replaced fetch and a clock fixed at 77, and checks that callers share a
 * request, that clearing drops a late answer and that a silent request times out.
 */
import { expect, test, vi } from 'vitest';
import { createEloRankingsStore } from './elo-rankings-store';

/**
 * setTimeout is looked up when the store starts a timer, but clearTimeout when the bench is built,
 * so fake timers have to be on before this is called.
 */
function createBench(fetch: () => Promise<Response>) {
  const onChange = vi.fn();
  const request = vi.fn(fetch);
  const store = createEloRankingsStore({
    fetch: request,
    startTimeout: ((run: () => void, ms: number) => setTimeout(run, ms)) as never,
    cancelTimeout: clearTimeout as never,
    apiBase: '',
    onChange,
    now: () => 77,
  });
  return { store, request, onChange };
}

const answer = async () => Response.json({ ok: true, players: [{ id: 'a', avatar: 'https://a' }] });

test('asks once for all who wait, and keeps what comes', async () => {
  const { store, request } = createBench(answer);
  const [players] = await Promise.all([store.load(), store.load()]);
  expect(request).toHaveBeenCalledOnce();
  expect(players).toEqual([{ id: 'a', avatar: 'https://a', avatarUrl: 'https://a', avatarProvider: '' }]);
  expect(store.getCache()).toEqual({ players, cachedAt: 77 });
  store.invalidate();
  expect(store.getCache()).toEqual({ players, cachedAt: 0 });
});

test('after a sign-out the players still reach who asked, and nobody else', async () => {
  const { store } = createBench(answer);
  const loading = store.load();
  store.clear();
  expect(await loading).toHaveLength(1);
  expect(store.getCache()).toBeNull();
});

test('gives up after 8 s, also when the request doesn’t', async () => {
  vi.useFakeTimers();
  const { store } = createBench(() => new Promise(() => {}));
  // The expectation is attached before the clock moves, so the rejection already has a handler
  // when it comes. Awaiting it here would hang, as the faked time stands still until the next
  // line.
  const failed = expect(store.load()).rejects.toThrow('8000 ms');
  await vi.advanceTimersByTimeAsync(8000);
  await failed;
  vi.useRealTimers();
});
