/*
 * Drives the social connection through its life on a fake clock: confirmation, renewal, loss and
 * retry. `signedIn` starts a client whose sockets are fakes, and each test plays the service by
 * calling their handlers and moving the time. The last test checks the retry delays on their own.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { VERSUS_CONNECTION_LOSS_GRACE_MS } from '../../match/connection-guard';
import { timers } from '../stream.fixture';
import { createSocialRealtime } from './social-realtime';
import { socialRetryDelay, waitForSocialRetry } from './social-retry';

// The clock starts at 0 because some tickets below depend on `Date.now()`, and the traced times
// count from there.
beforeEach(() => void vi.useFakeTimers({ now: 0 }));
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

function signedIn(ticket: () => Promise<unknown>, isInMatch = false) {
  const sockets: FakeSocket[] = [];
  class FakeSocket {
    /**
     * Open from the start, so when `send` gives false before a pong, it is for want of
     * confirmation, not because of the socket's state.
     */
    readyState = 1;
    onopen?: () => void;
    onmessage?: (event: { data: string }) => void;
    onclose?: () => void;
    send = vi.fn();
    close = vi.fn();
    constructor() {
      sockets.push(this);
    }
  }
  vi.stubGlobal('WebSocket', FakeSocket);
  const options = {
    request: vi.fn(ticket),
    onReady: vi.fn(),
    onChange: vi.fn(),
    onState: vi.fn(),
    user: () => ({ sub: 'me' }),
    active: () => true,
    isInMatch: () => isInMatch,
  };
  const client = createSocialRealtime({ ...options, environment: { ...timers, window: globalThis } });
  client.sync();
  return { client, sockets, ...options };
}

const PONG = { data: '{"type":"pong"}' };

it('sends after the first pong, renews, replaces a deaf socket, and leaves nothing behind', async () => {
  const { client, sockets, onReady, onChange } = signedIn(async () => ({
    available: true,
    url: 'ws://localhost:1/',
    renewAfterMs: Date.now() === 0 ? 30_000 : undefined,
  }));
  await vi.advanceTimersByTimeAsync(0);
  sockets[0].onopen?.();
  expect(client.send({ action: 'ping' })).toBe(false);
  // The first two aren't service messages, and a revision in a string isn't a safe integer, so
  // none reaches `onChange`. The first pong confirms the socket; the second finds no successor to
  // confirm, so `onReady` stays at one call.
  const messages = ['{', 'null', '{"type":"social.changed","revision":"4"}', PONG.data, PONG.data];
  for (const data of messages) sockets[0].onmessage?.({ data });
  expect([client.send({ action: 'ping' }), onReady.mock.calls.length]).toEqual([true, 1]);
  await vi.advanceTimersByTimeAsync(30_000);
  sockets[1].onopen?.();
  // The old socket is heard until the new one gets its pong, so revision 6 still counts.
  sockets[0].onmessage?.({ data: '{"type":"social.changed","revision":6}' });
  sockets[1].onmessage?.(PONG);
  expect([sockets[0].close.mock.calls.length, onReady.mock.calls.length, onChange.mock.calls]).toEqual([
    1,
    2,
    [[6]],
  ]);
  // The next ping is never answered.
  await vi.advanceTimersByTimeAsync(56_500);
  client.stop();
  // The second socket opened at 30 s, pings at 70 s and is given up at 85 s. The retry comes 1 to
  // 1.5 s later, so the third exists by 86.5 s, and `stop` closes it.
  expect(sockets.map(({ close }) => close.mock.calls.length)).toEqual([1, 1, 1]);
  expect(vi.getTimerCount()).toBe(0);
});

it('keeps a connection that works until its successor does, and is lost only with the last', async () => {
  const { client, sockets, onState } = signedIn(
    async () => ({ available: true, url: 'ws://localhost:1/', renewAfterMs: 30_000 }),
    true,
  );
  await vi.advanceTimersByTimeAsync(0);
  sockets[0].onopen?.();
  sockets[0].onmessage?.(PONG);
  onState.mockClear();
  await vi.advanceTimersByTimeAsync(30_000);
  // The successor stays deaf for longer than a match waits for a player.
  await vi.advanceTimersByTimeAsync(8000);
  expect([sockets.length, client.send({ action: 'ping' }), onState.mock.calls]).toEqual([2, true, []]);
  // Losing an unconfirmed successor reports no state, as the first socket still works. It only
  // starts a retry, due within 1.5 s.
  sockets[1].onclose?.();
  await vi.advanceTimersByTimeAsync(1500);
  expect([sockets.length, client.send({ action: 'ping' }), onState.mock.calls]).toEqual([3, true, []]);
  // Now the last confirmed socket goes, which is reported at once. The third is already on its
  // way, so no further one is opened.
  sockets[0].onclose?.();
  expect([client.connected(), onState.mock.calls]).toEqual([false, [[false]]]);
  sockets[2].onopen?.();
  sockets[2].onmessage?.(PONG);
  expect([sockets.length, client.connected(), onState.mock.lastCall]).toEqual([3, true, [true]]);
  client.stop();
  expect(vi.getTimerCount()).toBe(0);
});

// Doubling waits put the requests at about 0, 1, 3, 7 and 15 s plus jitter, which makes five.
// Without an offer the next comes after a minute. An unanswered request is dropped at 15 s and
// repeated about a second later.
it.each([
  ['a plain socket elsewhere', async () => ({ available: true, url: 'ws://elsewhere.example/' }), 5],
  ['no socket on offer', async () => ({}), 1],
  ['no answer', () => new Promise(() => {}), 2],
])('waits between attempts after %s', async (_, ticket, requests) => {
  const { sockets, request } = signedIn(ticket);
  await vi.advanceTimersByTimeAsync(20_000);
  expect([sockets.length, request.mock.calls.length]).toEqual([0, requests]);
});

it.each([3000, 4000, 5000])(
  'is back before a match is forfeited when the service is away for %i ms',
  async (awayMs) => {
    const { sockets } = signedIn(async () => {
      if (Date.now() <= awayMs) throw new Error('No connection');
      return { available: true, url: 'ws://localhost:1/' };
    }, true);
    // In a match the early waits stay between 1 and 1.5 s. After 5000 ms away, the request that
    // succeeds therefore comes by 6500 ms; doubled waits could take until 7 s or more.
    await vi.advanceTimersByTimeAsync(VERSUS_CONNECTION_LOSS_GRACE_MS - 400);
    expect(sockets).toHaveLength(1);
  },
);

it('retries what may pass, until it is aborted', async () => {
  const delays = [
    socialRetryDelay(-1, null, () => 0.999),
    socialRetryDelay(6),
    socialRetryDelay(0, { status: 429, retryAfterMs: 200 }),
  ];
  // Attempt -1 counts as 0: 1000 plus 249 of jitter. Attempt 6 would give 64,000 and is capped,
  // and the hint of 200 is raised to the shortest wait.
  expect(delays).toEqual([1249, 60_000, 1000]);
  const account = new AbortController();
  // 404 is final and gives false at once. 408 waits at most 1249 ms, so it is through before the
  // abort; 429 without a hint waits a minute and is cut short.
  const waits = [404, 408, 429].map((status) => waitForSocialRetry(timers, 0, { status }, account.signal));
  await vi.advanceTimersByTimeAsync(1250);
  account.abort();
  expect(await Promise.all(waits)).toEqual([false, true, false]);
});
