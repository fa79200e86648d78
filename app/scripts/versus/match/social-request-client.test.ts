/*
 * Runs the request client on fake timers with a stubbed `send`, so that waits and time limits pass
 * at once. `connect` gives each test a client of its own, with an account whose epoch and signal
 * the test can change in mid-request.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { timers } from './match.fixture';
import { createLobbySocialRequestClient } from './social-request-client';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

function connect() {
  const account = { epoch: 0, source: new AbortController() };
  const send = vi.fn(async (): Promise<unknown> => 'answer');
  const onAuthRejected = vi.fn();
  const { request } = createLobbySocialRequestClient({
    ...timers,
    performance,
    send,
    onAuthRejected,
    accountEpoch: () => account.epoch,
    accountSignal: () => account.source.signal,
  });
  const post = (action: string) => request('/social/challenges?x', { method: 'post', body: { action } });
  // Makes just the next `send` fail, with the given fields on the error itself, where the client
  // looks for them.
  const refuse = (fields: object) => send.mockRejectedValueOnce(Object.assign(new Error('refused'), fields));
  return { account, send, onAuthRejected, request, post, refuse };
}

// Hint and resulting wait: no hint means a minute, a short one is raised to a second, and a long
// one is cut to a minute.
test.each([
  [0, 60_000],
  [200, 1000],
  [120_000, 60_000],
])('a limit with a hint of %i ms holds its own scope for %i ms', async (retryAfterMs, heldMs) => {
  const { request, post, refuse } = connect();
  refuse({ status: 429, retryAfterMs, rateLimitScope: 'match' });
  await expect(post('accept')).rejects.toMatchObject({ message: 'refused', retryAfterMs: heldMs });
  vi.advanceTimersByTime(heldMs - 1);
  // One millisecond is left. `bot_level_complete` is held as well, although `accept` met the
  // limit, because the refusal named the `match` scope.
  await expect(post('bot_level_complete')).rejects.toMatchObject({ code: 'RATE_LIMIT', retryAfterMs: 1 });
  // `accept` counts as a write and the plain GET as a read, so neither is held.
  expect([await post('accept'), await request('/social/realtime')]).toEqual(['answer', 'answer']);
  vi.advanceTimersByTime(1);
  expect(await post('heartbeat')).toBe('answer');
});

test('a request that heeds no signal still ends with the time limit, or with the account', async () => {
  const { account, send, request } = connect();
  // Never settles, so only the client itself can end these requests.
  send.mockReturnValue(new Promise(() => {}));
  const late = request('/social/players');
  vi.advanceTimersByTime(15_000);
  await expect(late).rejects.toMatchObject({ name: 'TimeoutError' });
  const orphan = request('/social/players');
  account.source.abort();
  await expect(orphan).rejects.toMatchObject({ name: 'AbortError' });
  // The time limit's timer must be gone too, also for the request that the account ended.
  expect(vi.getTimerCount()).toBe(0);
});

test('only a 401 for the current account asks for a new sign-in', async () => {
  const { account, onAuthRejected, post, refuse } = connect();
  refuse({ status: 401 });
  const stale = post('accept');
  // The account changes between the sending and the refusal, so the 401 says nothing about the
  // present one.
  account.epoch++;
  await expect(stale).rejects.toThrow('refused');
  expect(onAuthRejected).not.toHaveBeenCalled();
  refuse({ status: 401 });
  await expect(post('accept')).rejects.toThrow('refused');
  expect(onAuthRejected).toHaveBeenCalledOnce();
});
