/*
 * Runs the tracker on a fake clock with a store double and a backend that the tests steer.
 * createBench builds all of it: a test changes the player, the category or the connection through
 * the play object, feeds frame times or external seconds in, and looks at the updates sent and at
 * what the store holds. Time for the timers passes only when a test advances it, while the frame
 * times are plain numbers independent of that clock.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createStoreDouble } from '../../campaign/store.fixture';
import type { StatsCategory } from '../../game/engine/gameplay-mode-session';
import type { RuntimeWindow } from '../../runtime/runtime-environment-types';
import { type PlayUpdate, readPendingPlay } from './play-statistics-record';
import { createGameplayStatsTracker } from './play-statistics-tracker';

beforeEach(() => void vi.useFakeTimers({ now: 1_000_000 }));
afterEach(() => void vi.useRealTimers());

/**
 * Has to match the key under which the tracker stores a player's counts.
 */
const key = (sub: string) => `qv_gameplay_stats_pending_v1:${sub}`;

function createBench(stored: Record<string, unknown> = {}) {
  const { store, read } = createStoreDouble(stored);
  const play = {
    sub: 'ann',
    category: 'campaign' as StatsCategory | null,
    active: true,
    online: true,
    // Runs after an update was sent and before its answer arrives, so a test can change things in
    // between.
    whileSending() {},
  };
  // A real EventTarget, so that events dispatched by a test reach the tracker's listeners.
  const document = Object.assign(new EventTarget(), { hidden: false });
  const window = new EventTarget();
  const sent: PlayUpdate[] = [];
  // Operations are numbered in the order they are staged, so a repeated op1 shows the same update
  // sent again.
  let operations = 0;
  const finished = vi.fn();
  const tracker = createGameplayStatsTracker({
    document: document as Document,
    window: window as RuntimeWindow,
    persistentStore: store,
    performance: { now: () => Date.now() },
    crypto: { randomUUID: () => `op${++operations}` } as unknown as Crypto,
    // In Node a timer is an object; Number() turns it into the id that clearTimeout takes as well.
    startTimeout: (act, delay) => Number(setTimeout(act, delay)),
    cancelTimeout: (timer) => clearTimeout(timer ?? undefined),
    startInterval: (act, period) => Number(setInterval(act, period)),
    cancelInterval: (timer) => clearInterval(timer ?? undefined),
    getUserSub: () => play.sub,
    getCategory: () => play.category,
    isActive: () => play.active,
    async sendUpdate(_, update) {
      sent.push({ ...update });
      play.whileSending();
      return play.online ? {} : null;
    },
    onConfirmed() {},
    onGameFinished: finished,
  });
  /** Frames of 16 ms from the first time to the second. */
  const playFrom = (from: number, to: number) => {
    // From 1000 to 5000 this makes 251 frames. The first only starts the clock, and the other 250
    // add 0.016 s each, 4 s together.
    for (let now = from; now <= to; now += 16) tracker.accumulate(now);
  };
  const amounts = () =>
    sent.map(({ category, playTimeSeconds, gamesPlayed }) => [category, playTimeSeconds, gamesPlayed]);
  return { tracker, play, sent, amounts, store, read, finished, playFrom, window, document };
}

test('active play counts in full, a gap for a second at most, and rest not at all', () => {
  const { tracker, play, playFrom } = createBench();
  playFrom(1000, 5000);
  expect(tracker.unconfirmedSeconds()).toBeCloseTo(4);
  // A gap of 55 s adds just one second, from 4 to 5.
  tracker.accumulate(60_000);
  expect(tracker.unconfirmedSeconds()).toBeCloseTo(5);
  play.active = false;
  playFrom(60_000, 90_000);
  play.active = true;
  // The idle frames have stopped the clock, so this first active frame starts it again and adds
  // nothing.
  tracker.accumulate(100_000);
  expect(tracker.unconfirmedSeconds()).toBeCloseTo(5);
});

test("a window that closes leaves another window's play alone", () => {
  const { tracker, window, store, read } = createBench();
  // Makes the tracker load its empty counts first. If it stored them on pagehide, they would
  // overwrite the entry written next.
  expect(tracker.unconfirmedSeconds()).toBe(0);
  store.setItem(key('ann'), '"of another window"');
  window.dispatchEvent(new Event('pagehide'));
  expect(read(key('ann'))).toBe('of another window');
});

test('a backlog goes out piece by piece', async () => {
  const { tracker, amounts } = createBench();
  tracker.addExternalSeconds('survival', 10);
  tracker.addExternalSeconds('campaign', 1000);
  expect(tracker.addExternalSeconds('chess', 10)).toBe(false);
  // The first piece leaves after 15 s. Each further one follows from a timer without delay, for
  // which the last 10 ms leave room.
  await vi.advanceTimersByTimeAsync(15_010);
  // 1000 s are cut into three pieces of 300 and one of 100. The campaign goes first although
  // survival was queued before it: the order is that of the category list.
  expect(amounts()).toEqual([
    ['campaign', 300, 0],
    ['campaign', 300, 0],
    ['campaign', 300, 0],
    ['campaign', 100, 0],
    ['survival', 10, 0],
  ]);
  expect(tracker.unconfirmedSeconds()).toBe(0);
  tracker.release();
  expect(vi.getTimerCount()).toBe(0);
});

test('an update that was not confirmed is sent again as the same operation', async () => {
  const { tracker, play, sent, window, read } = createBench();
  play.online = false;
  tracker.addExternalSeconds('classic', 7);
  expect(await tracker.flush()).toBe(false);
  // The first 7 s are staged already, so these 5 s wait in the draft instead of changing the
  // operation under way.
  tracker.addExternalSeconds('classic', 5);
  play.online = true;
  window.dispatchEvent(new Event('online'));
  await vi.advanceTimersByTimeAsync(0);
  expect(sent.map((update) => [update.operationId, update.playTimeSeconds])).toEqual([
    ['op1', 7],
    ['op1', 7],
    ['op2', 5],
  ]);
  expect(read(key('ann')).pending).toBeNull();
});

test('a game counts once, and only when it was played', async () => {
  const { tracker, finished, amounts, play } = createBench();
  expect(tracker.recordFinish()).toBe(false);
  tracker.recordStart({ challengeId: 'c1' });
  // The game has started, but no active frame was seen yet, so it doesn't count as played.
  expect(tracker.recordFinish()).toBe(false);
  // A single active frame is enough to mark the game as played.
  tracker.accumulate(1000);
  // The match goes on with its next level.
  expect(tracker.recordStart({ versusContinuation: true })).toBe(false);
  // The id of another match leaves the game unfinished, so the right id can still finish it.
  expect(tracker.recordFinish({ challengeId: 'c2' })).toBe(false);
  expect(tracker.recordFinish({ challengeId: 'c1' })).toBe(true);
  expect(tracker.recordFinish()).toBe(false);
  await vi.advanceTimersByTimeAsync(0);
  expect(amounts()).toEqual([['campaign', 0, 1]]);
  expect(finished.mock.calls).toEqual([['campaign']]);
  // Without a category the default canRecordGame refuses every game.
  play.category = null;
  expect(tracker.recordStart()).toBe(false);
});

test('each player keeps what is theirs', async () => {
  const { tracker, play, read, sent } = createBench();
  play.online = false;
  tracker.addExternalSeconds('coop', 40);
  tracker.commit();
  tracker.persist();
  play.sub = 'ben';
  play.online = true;
  await vi.advanceTimersByTimeAsync(60_000);
  expect([sent.length, tracker.unconfirmedSeconds()]).toEqual([0, 0]);
  // The 40 s are still in the draft, because no flush ran while ann was signed in. The next flush
  // for ann reads them back from the store.
  expect(read(key('ann')).draft.coop.playTimeSeconds).toBe(40);
  play.sub = 'ann';
  expect(await tracker.flush()).toBe(true);
});

test('an answer for a player who has left changes nothing', async () => {
  const { tracker, play, read } = createBench();
  tracker.addExternalSeconds('coop', 40);
  play.whileSending = () => {
    play.sub = 'ben';
    // Loads ben's counts in place of ann's while ann's update is still under way.
    tracker.addExternalSeconds('coop', 1);
  };
  expect(await tracker.flush()).toBe(false);
  // The answer no longer finds its update loaded, so op1 stays stored as pending for ann's return.
  expect(read(key('ann')).pending).toMatchObject({ operationId: 'op1', playTimeSeconds: 40 });
  expect(tracker.unconfirmedSeconds()).toBe(1);
});

// Each row gives the stored value, the campaign seconds read from it and whether a pending update
// survives. Text that doesn't parse, -4 and 'x' all become 0, 3.7 becomes 3, and a pending update
// of the unknown category chess is dropped.
test.each([
  ['{', 0, false],
  ['[]', 0, false],
  [{ draft: { campaign: { playTimeSeconds: -4 } } }, 0, false],
  [
    {
      draft: { campaign: { playTimeSeconds: 'x', gamesPlayed: 2 } },
      pending: { operationId: 'a', category: 'chess', gamesPlayed: 1 },
    },
    0,
    false,
  ],
  [
    {
      draft: { campaign: { playTimeSeconds: 3.7 } },
      pending: { operationId: 'a', category: 'coop', gamesPlayed: 1 },
    },
    3,
    true,
  ],
])('stored counts are made valid: %j', (stored, seconds, isPending) => {
  const play = readPendingPlay(typeof stored === 'string' ? stored : JSON.stringify(stored));
  expect([play.draft.campaign.playTimeSeconds, play.pending !== null]).toEqual([seconds, isPending]);
});
