/*
 * Checks how the backend client chooses, renews and doubts credentials for Steam, the direct
 * distribution and Google, and how it treats lost networks and time limits. `client` builds one
 * with scripted answers and records what it sends and waits for; comparing whole lists also
 * reveals a request too many. Answers and tickets are taken from their lists in order, so the
 * order of requests matters in each test. The age of a ticket follows `state.now`, which is moved
 * by hand, while time limits run on timers.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import {
  type AuthenticatedBackendClientDeps,
  createAuthenticatedBackendClient,
  type GoogleTokenRequest,
} from './authenticated-backend-client';
import { createSilentBackend } from './silent-backend.fixture';

/** A client whose waits pass at once. `sent` holds the credential of each request, `waits` what was waited. */
function client(
  answers: (number | Error)[],
  {
    tickets = ['t1', 't2', 't3'],
    ...deps
  }: Partial<AuthenticatedBackendClientDeps> & { tickets?: string[] } = {},
) {
  const sent: (string | null)[] = [];
  const waits: number[] = [];
  // Read anew at each call, so a test can change the clock, the token or the player between two
  // requests.
  const state = { now: 0, token: 'old' as string | null, isOther: false };
  const onNetworkFailure = vi.fn();
  // Past the last ticket this gives undefined, which the client takes for no ticket.
  const getSteamTicket = vi.fn(async () => tickets.shift());
  // Brings no token: that changes only when a test sets `state.token`. The calls merely show what
  // was asked for.
  const ensureGoogleToken = vi.fn(async (_: GoogleTokenRequest) => {});
  const onDirectUnauthorized = vi.fn();
  const backend = createAuthenticatedBackendClient({
    now: () => state.now,
    async wait(ms) {
      waits.push(ms);
    },
    startTimeout: (step, ms) => Number(setTimeout(step, ms)),
    cancelTimeout: (timer) => clearTimeout(timer ?? undefined),
    async request(_, options) {
      sent.push(new Headers(options?.headers).get('authorization'));
      // Once the list is used up everything succeeds, so a test names only the answers that
      // matter. An Error in the list is thrown in place of an answer.
      const answer = answers.shift() ?? 200;
      if (typeof answer !== 'number') throw answer;
      return new Response(null, { status: answer });
    },
    offline: () => false,
    onNetworkFailure,
    steamActive: () => false,
    getSteamTicket,
    directDistribution: false,
    directAccessToken: async () => 'access',
    refreshDirectAccessToken: async () => 'fresh',
    ensureGoogleToken,
    googleToken: () => state.token,
    isOtherPlayer: () => state.isOther,
    onDirectUnauthorized,
    ...deps,
  });
  const calls = { onNetworkFailure, getSteamTicket, ensureGoogleToken, onDirectUnauthorized };
  // The spies handed out are the ones made here; one that a test replaces through `deps` is never
  // called.
  return { ...backend, ...calls, state, sent, waits };
}

const onSteam = { steamActive: () => true };

// The ticket came at 0 and lives 50,000 ms: it still serves at 49,999 and is replaced at 50,000.
// The first two requests start together and share one question to Steam; otherwise the second
// would carry t2.
test('one Steam ticket serves all requests until it grows old', async () => {
  const { request, state, sent } = client([], onSteam);
  await Promise.all([request('/a'), request('/b')]);
  state.now = 49_999;
  await request('/c');
  state.now = 50_000;
  await request('/d');
  expect(sent).toEqual(['SteamTicket t1', 'SteamTicket t1', 'SteamTicket t1', 'SteamTicket t2']);
});

// The pause grows with the attempt, 250 × 1 and then 250 × 2, and none follows the third.
test('Steam is asked three times for a ticket', async () => {
  const late = client([], { ...onSteam, tickets: ['', '', 'third'] });
  expect(await late.steamTicketHex()).toBe('third');
  expect(late.waits).toEqual([250, 500]);

  // Without a ticket the request fails before anything is sent, so this mustn't count as a lost
  // network.
  const { request, getSteamTicket, sent, onNetworkFailure } = client([], { ...onSteam, tickets: [] });
  await expect(request('/a')).rejects.toMatchObject({ code: 'STEAM_AUTH_UNAVAILABLE' });
  expect([getSteamTicket.mock.calls.length, sent, onNetworkFailure.mock.calls]).toEqual([3, [], []]);
});

// Both requests are refused with t1. Whichever continues first drops it and asks for t2; the other
// no longer finds its own t1 held and leaves the new ticket alone. The repeats get 200 and 401,
// and that last 401 goes back to the caller, since a request is repeated only once. Sorting leaves
// open which of them got which.
test('a refused Steam ticket is replaced once, also for requests that were refused together', async () => {
  const { request, sent } = client([401, 401, 200, 401], onSteam);
  const answers = await Promise.all([request('/a'), request('/b')]);
  expect(answers.map(({ status }) => status).sort()).toEqual([200, 401]);
  expect(sent).toEqual(['SteamTicket t1', 'SteamTicket t1', 'SteamTicket t2', 'SteamTicket t2']);
});

// The repeat uses the token that the refresh returned. Asking for the access token again would
// still give `access` here.
test('a refused direct account is refreshed, or else has to sign in again', async () => {
  const direct = { directDistribution: true };
  const refreshed = client([401], direct);
  expect((await refreshed.request('/a')).status).toBe(200);
  expect(refreshed.sent).toEqual(['QuorravelSession access', 'QuorravelSession fresh']);

  // An empty token means that the refresh brought nothing: the first 401 is returned, and the
  // handler learns that this request may not ask.
  const ended = client([401], { ...direct, refreshDirectAccessToken: async () => '' });
  expect((await ended.request('/a', { authInteractive: false })).status).toBe(401);
  expect(ended.onDirectUnauthorized).toHaveBeenCalledExactlyOnceWith({ interactive: false });
});

// The refused token is still held, yet `authHeader` withholds it so that waiting writes don't use
// up their tries. `/b` asks for another, gets none and goes out with the old one. Its success
// clears nothing, as it was `/a` that refused; only the new token ends the refusal.
test('a refused Google token is renewed by the next request that may ask', async () => {
  const { request, authHeader, ensureGoogleToken, state, sent } = client([401]);
  expect(await authHeader()).toEqual({ Authorization: 'Bearer old' });
  expect((await request('/a', { authInteractive: false })).status).toBe(401);
  expect(await authHeader()).toEqual({});
  await request('/b');
  expect(ensureGoogleToken).toHaveBeenLastCalledWith({ interactive: true, refused: true });
  state.token = 'new';
  await request('/c');
  expect(ensureGoogleToken).toHaveBeenLastCalledWith({ interactive: true, refused: false });
  expect(sent).toEqual(['Bearer old', 'Bearer old', 'Bearer new']);
});

test('nobody is asked to sign in again once the credential serves where it was refused', async () => {
  const { request, ensureGoogleToken } = client([401, 200, 503, 200]);
  // Tells what was asked before this request went out, so an answer shows its effect only in the
  // next one.
  const asksAt = async (address: string) => {
    await request(address);
    return ensureGoogleToken.mock.lastCall?.[0].refused;
  };
  // `/mine` refuses, so the next three requests ask. `/public` succeeds but is another address,
  // and a 503 is no success. `/mine?b` clears the refusal because the query isn't part of the
  // address, so the last request asks no more.
  const asked = [];
  for (const address of ['/mine?a', '/public', '/mine?a', '/mine?b', '/mine?a'])
    asked.push(await asksAt(address));
  expect(asked).toEqual([false, true, true, true, false]);
});

// A 403 raises a doubt only when somebody else signed in and the request may ask. The doubt shows
// in the next request that may ask, and once per token: old gives false, then true, then false,
// and new the same again. Meanwhile `authHeader` still hands out the doubted token.
test('whoever signs in again as somebody else is asked once more after a 403, and nobody else is', async () => {
  // One for each request below; a tenth would get 200.
  const { request, authHeader, ensureGoogleToken, state } = client(Array(9).fill(403));
  const isAsked = async (authInteractive = true) => {
    await request('/a', { authInteractive });
    return ensureGoogleToken.mock.lastCall?.[0].refused;
  };
  expect([await isAsked(), await isAsked()]).toEqual([false, false]);
  state.isOther = true;
  expect([await isAsked(), await isAsked(false)]).toEqual([false, false]);
  expect(await authHeader()).toEqual({ Authorization: 'Bearer old' });
  expect([await isAsked(), await isAsked()]).toEqual([true, false]);
  state.token = 'new';
  expect([await isAsked(), await isAsked(), await isAsked()]).toEqual([false, true, false]);
});

test('a request without an answer tells that the network is gone; one that was given up doesn’t', async () => {
  const { request, onNetworkFailure } = client([
    new TypeError('Failed to fetch'),
    new DOMException('Enough', 'AbortError'),
  ]);
  await expect(request('/a')).rejects.toThrow('Failed to fetch');
  expect(onNetworkFailure).toHaveBeenCalledOnce();
  await expect(request('/b')).rejects.toThrow('Enough');
  // Stopped before sending, it ends as an AbortError and therefore isn't taken for a lost network.
  await expect(request('/c', { sendWhile: () => false })).rejects.toThrow();
  expect(onNetworkFailure).toHaveBeenCalledOnce();
});

test('a time limit counts from the sending, however long the player takes to sign in', async () => {
  const signIn = () => new Promise((resolve) => setTimeout(resolve, 60_000));
  const { request, sent, onNetworkFailure } = createSilentBackend({ signIn });
  const outcome = vi.fn();
  // The failure is caught before the clock moves, or it would be an unhandled rejection.
  request('/a', { answerWithinMs: 1000 }).catch(({ name }) => outcome(name));
  // The sign-in ends at 60,000 and the request goes out then, so its 1000 ms run out at 61,000.
  // Counted from the call, the limit would have passed long before the sending.
  await vi.advanceTimersByTimeAsync(60_999);
  expect([sent.mock.calls.length, outcome.mock.calls]).toEqual([1, []]);
  await vi.advanceTimersByTimeAsync(1);
  expect([outcome.mock.calls, onNetworkFailure.mock.calls]).toEqual([[['TimeoutError']], []]);
});

test('an answer that breaks off in the middle keeps nobody who has a time limit', async () => {
  vi.useFakeTimers();
  // Restores the clock for the other tests even when this one fails.
  onTestFinished(() => void vi.useRealTimers());
  // The first content never delivers a byte nor closes. After a minute the client gives up on it
  // and keeps status 201 with no content, which then can't be parsed as JSON.
  const contents = [new ReadableStream(), '{"a":1}'];
  const { request } = client([], { request: async () => new Response(contents.shift(), { status: 201 }) });
  const read = async () => {
    const answer = await request('/a', { answerWithinMs: 1000 });
    return [answer.status, await answer.json().catch(() => 'unreadable')];
  };
  const broken = read();
  await vi.runAllTimersAsync();
  // No timer may be left: a limit that was met has to be cancelled.
  expect([await broken, await read(), vi.getTimerCount()]).toEqual([[201, 'unreadable'], [201, { a: 1 }], 0]);
});

// Had both spellings of the header gone out, Headers would join them to `mine, Bearer old`.
test('the credential replaces the caller’s own, and a guest sends none', async () => {
  const { request, sent, state } = client([]);
  const headers = { authorization: 'mine', Accept: 'text/plain' };
  await request('/a', { headers });
  state.token = null;
  await request('/b');
  expect(sent).toEqual(['Bearer old', null]);
});
