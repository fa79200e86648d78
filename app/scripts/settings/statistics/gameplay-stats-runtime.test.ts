import { expect, test } from 'vitest';
import { createStoreDouble } from '../../campaign/store.fixture';
import type { RuntimeWindow } from '../../runtime/runtime-environment-types';
import type { GameplayStatsRuntimeDeps } from './gameplay-stats-runtime';
import { createGameplayStatsRuntime } from './gameplay-stats-runtime';

/** "ann" plays; the backend knows the category "coop". */
function createBench() {
  // The same object answers for any element id, and tests show or hide it through `display`.
  const startScreen = { style: { display: 'none' } };
  const document = Object.assign(new EventTarget(), { hidden: false, getElementById: () => startScreen });
  const window = new EventTarget();
  // Holds each posted body, parsed, in the order of sending.
  const bodies: Record<string, unknown>[] = [];
  // The keys of `byCategorySeconds` are the categories the backend knows. `ownedCards` is there to
  // show that an update leaves the rest of the profile alone.
  const profileState = {
    state: { gameStats: { hoursPlayed: { byCategorySeconds: { coop: 0 } } }, ownedCards: ['yeti'] } as object,
    loadedSub: 'ann',
  };
  const runtime = createGameplayStatsRuntime({
    document,
    window: window as RuntimeWindow,
    persistentStore: createStoreDouble().store,
    performance: { now: () => 0 },
    crypto: { randomUUID: () => 'op' },
    startTimeout: () => 0,
    cancelTimeout() {},
    startInterval: () => 0,
    cancelInterval() {},
    identity: { googleUser: { sub: 'ann' } },
    profileState,
    runMode: { running: true, paused: false },
    recovery: { lost: false },
    category: () => 'versusDuel',
    authHeader: async () => ({ Authorization: 'Bearer x' }),
    // Answers every request with the same statistics, whatever was posted.
    async fetch(_: string, { body }: { body: string }) {
      bodies.push(JSON.parse(body));
      return Response.json({ gameStats: { gamesPlayed: { total: 9 } } });
    },
    apiBase: 'https://api',
    cacheProfile() {},
    canRecordGame: () => true,
    onGameFinished() {},
    onActivePlay() {},
  } as unknown as GameplayStatsRuntimeDeps);
  return { runtime, window, startScreen, profileState, bodies };
}

test('a confirmed update takes its place in the profile', async () => {
  const { runtime, profileState, bodies } = createBench();
  runtime.addExternalSeconds('coop', 12);
  expect(await runtime.flush()).toBe(true);
  expect(bodies[0]).toMatchObject({
    event: 'gameStats',
    operationId: 'op',
    category: 'coop',
    playTimeSeconds: 12,
  });
  // The answer replaces `gameStats` as a whole: `hoursPlayed` is gone, while the cards stay.
  expect(profileState.state).toEqual({ ownedCards: ['yeti'], gameStats: { gamesPlayed: { total: 9 } } });
});

test('a category that the backend does not know yet waits', async () => {
  const { runtime, bodies } = createBench();
  runtime.addExternalSeconds('classic', 12);
  // Null, unlike true, says that nothing was sent; the 12 seconds remain unconfirmed instead of
  // being lost.
  expect(await runtime.flush()).toBeNull();
  expect([bodies.length, runtime.unconfirmedSeconds()]).toEqual([0, 12]);
});

/**
 * The case that counts. Each other row changes one thing: the mode, the state, a forfeit, or a
 * list of players without "ann".
 */
const MATCH = {
  id: 'm',
  state: 'finished',
  match: { players: [{ id: 'ann', reason: null as string | null }] },
};

test.each([
  [MATCH, true],
  [{ ...MATCH, gameMode: 'coop' }, false],
  [{ ...MATCH, state: 'started' }, false],
  [{ ...MATCH, match: { players: [{ id: 'ann', reason: 'forfeit' }] } }, false],
  [{ ...MATCH, match: { players: [{ id: 'ben' }] } }, false],
])('the end of a match counts for who has played it: %j', (detail, counts) => {
  const { runtime, window, startScreen } = createBench();
  runtime.recordStart({ challengeId: 'm' });
  // With the start screen showing, the first event must not count even though its match is valid.
  // If it did, `recordFinish` would answer false in the rows that expect true.
  startScreen.style.display = '';
  runtime.accumulate(1);
  window.dispatchEvent(Object.assign(new Event('quorravel:match-finished'), { detail: MATCH }));
  startScreen.style.display = 'none';
  // The start screen is hidden now, so this time is real play, and the second event is judged by
  // its detail alone.
  runtime.accumulate(2);
  window.dispatchEvent(Object.assign(new Event('quorravel:match-finished'), { detail }));
  // A game that is counted already can't be finished again.
  expect(runtime.recordFinish()).toBe(!counts);
});
