/*
 * Drives the reporter through a bare event target that stands in for the window, with a `fetch`
 * that records each body and answers with a chosen status. Time is faked, so the limits per minute
 * and the retry delay can be stepped through exactly. Sending is asynchronous, which is why the
 * tests advance the clock, if only by zero, before they look at what was sent.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { cleanText, createErrorReporter } from './error-reporter';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

function setup(address = 'https://quorravel.example/', status = 204) {
  const sent: Record<string, unknown>[] = [];
  const { hostname, protocol } = new URL(address);
  // A real `EventTarget` lets the tests raise window events, and the storage gives the same
  // remembered player for every key.
  const window = Object.assign(new EventTarget(), {
    location: { hostname, protocol },
    localStorage: { getItem: () => '{"sub":"player-1"}' },
    QUORRAVEL_VERSION: '1.0.73',
    setTimeout,
    clearTimeout,
    fetch: async (_: string, request: { body: string }) => {
      sent.push(JSON.parse(request.body));
      return { status };
    },
  });
  const reporter = createErrorReporter({
    window: window as unknown as Window,
    endpoint: 'https://api.example/errors',
    webHost: 'quorravel.example',
  });
  return { reporter, sent, window };
}

// Line and column survive only where no query or fragment stands before them, as both are cut off
// with all that follows. The word before a token keeps its own case, and addresses other than http
// and https stay whole.
test.each([
  ['sent bearer  abc.def to it', 'sent bearer [redacted] to it'],
  ['SteamTicket 14000000', 'SteamTicket [redacted]'],
  ['at f (https://q.example/build/main-x1.js?v=2#a:10:5)', 'at f (https://q.example/build/main-x1.js)'],
  ['at f (https://q.example/build/main-x1.js:10:5)', 'at f (https://q.example/build/main-x1.js:10:5)'],
  ['quorravel://app/main.js?x=1', 'quorravel://app/main.js?x=1'],
])('%s', (text, cleaned) => {
  expect(cleanText(text, 200)).toBe(cleaned);
});

test('a report says what failed, where, and for whom', async () => {
  const { reporter, sent, window } = setup();
  // The context names no user, so the id comes from storage. World 3 becomes text, 12.7 seconds
  // are floored to 12, and the negative score becomes null.
  reporter.setContextProvider(() => ({ mode: 'campaign', world: 3, playSeconds: 12.7, score: -1 }));
  const error = Object.assign(new Error('no board'), { stack: 'Error: no board\n  at tick (main.js:1:2)' });
  const event = Object.assign(new Event('error'), {
    message: 'x',
    error,
    filename: 'main.js',
    lineno: 1,
    colno: 2,
  });
  window.dispatchEvent(event);
  // This one has no message, as when a picture fails to load, and must add no report.
  window.dispatchEvent(new Event('error'));
  await vi.advanceTimersByTimeAsync(0);
  expect(sent).toEqual([
    {
      eventType: 'client_error',
      source: 'uncaught_error',
      occurredAt: new Date().toISOString(),
      version: '1.0.73',
      platform: 'web',
      message: 'no board',
      stack: error.stack,
      location: 'main.js:1:2',
      userId: 'player-1',
      mode: 'campaign',
      world: '3',
      level: null,
      playSeconds: 12,
      score: null,
    },
  ]);
});

test('a flood is held back: each failure once and five in all a minute', async () => {
  const { reporter, sent } = setup();
  // The hundred equal failures count as one. Four of the six others then fill the limit of five,
  // and the last two are dropped.
  for (let round = 0; round < 100; round++) reporter.report('step', 'same');
  for (let name = 0; name < 6; name++) reporter.report('step', `other ${name}`);
  await vi.advanceTimersByTimeAsync(0);
  expect(sent).toHaveLength(5);
  // After exactly 60000 ms both the fingerprint and the five noted times have expired, so the same
  // failure is let through again.
  await vi.advanceTimersByTimeAsync(60000);
  reporter.report('step', 'same');
  await vi.advanceTimersByTimeAsync(0);
  expect(sent).toHaveLength(6);
});

test('a report that the server fails to take is sent once more, a refused one is not', async () => {
  const failing = setup(undefined, 500);
  failing.reporter.report('step', 'a');
  // One millisecond before the retry is due there is still just the first attempt.
  await vi.advanceTimersByTimeAsync(29999);
  expect(failing.sent).toHaveLength(1);
  // The retry fails as well, and that second failure drops the report, so the long wait brings no
  // third.
  await vi.advanceTimersByTimeAsync(300000);
  expect(failing.sent).toHaveLength(2);

  const refusing = setup(undefined, 400);
  refusing.reporter.report('step', 'a');
  await vi.advanceTimersByTimeAsync(300000);
  expect(refusing.sent).toHaveLength(1);
});

// The desktop game is recognised by its protocol, as its host isn't the public one.
test.each([
  ['http://localhost:8765/', 0],
  ['quorravel://app/', 1],
])('a page at %s sends %i reports', async (address, count) => {
  const { reporter, sent } = setup(address);
  reporter.report('step', 'a');
  await vi.advanceTimersByTimeAsync(0);
  expect(sent).toHaveLength(count);
});
