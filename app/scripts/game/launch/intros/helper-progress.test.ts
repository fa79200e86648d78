/*
 * Exercises the record of seen helps and the policy that shares helps with a co-op partner. The
 * progress under test runs on in-memory stores and on a mutable object that holds user, profile
 * and queue; a test changes or reads that object while fake timers drive the delayed save.
 * Requests and packets are collected in arrays, so their order and number can be compared. The
 * policy tests at the end use doubles of their own and share no state with the progress.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { createHelperIntroPolicy } from './helper-intro-policy';
import { SEEN_HELPERS_LOCAL_KEY, SPECIAL_INTRO_SEEN_KEY } from './helper-keys';
import { createHelperProgress, type QueuedHelperWrite } from './helper-progress';
import { normalizeSeenHelpers } from './seen-helpers';

// Saves wait 350 ms on a timer, so the tests move the clock by hand.
beforeEach(() => {
  vi.useFakeTimers();
});

/**
 * Values are stored as JSON text, as the progress expects to read them. A missing key gives null,
 * like a real Storage.
 */
function store(stored: Record<string, unknown>) {
  const texts = new Map(Object.entries(stored).map(([key, value]) => [key, JSON.stringify(value)]));
  return {
    getItem: (key: string) => texts.get(key) ?? null,
    setItem: (key: string, text: string) => void texts.set(key, text),
    removeItem: (key: string) => void texts.delete(key),
  } as unknown as Storage;
}

interface Start {
  local?: object;
  window?: unknown;
  user?: string;
  profile?: { seenHelpers?: unknown };
  queue?: QueuedHelperWrite[];
}

function progressOf({ local = {}, window = [], user, profile, queue = [] }: Start) {
  const sent: unknown[] = [];
  // The dependencies below read this object at each call, so a test can sign the player out or
  // look at the queue after the progress has been created.
  const held = { user: user ? { sub: user } : null, profile: profile ?? null, queue };
  const persistentStore = store({ [SEEN_HELPERS_LOCAL_KEY]: local });
  const windowStore = store({ [SPECIAL_INTRO_SEEN_KEY]: window });
  const progress = createHelperProgress<{ seenHelpers?: unknown }, QueuedHelperWrite>({
    persistentStore,
    windowStore,
    startTimeout: (callback, delay) => setTimeout(callback, delay) as unknown as number,
    // The progress cancels before each new save, even when its handle is still null; clearTimeout
    // takes undefined instead.
    cancelTimeout: (handle) => clearTimeout(handle ?? undefined),
    getUser: () => held.user,
    getProfile: () => held.profile,
    setProfile(next) {
      held.profile = next;
    },
    loadCached: () => null,
    cache() {},
    // The body is copied through JSON, so later changes to the record can't alter what was noted.
    // The push happens during the call itself, which lets a test see a request without waiting for
    // the promise.
    writeJson: async (url, { body }) => void sent.push([url, JSON.parse(JSON.stringify(body)).seenHelpers]),
    editorApi: 'api',
    readQueue: () => held.queue,
    writeQueue(entries) {
      held.queue = entries;
    },
    clearTransient() {},
    applyLanguage() {},
  });
  const here = () => JSON.parse(persistentStore.getItem(SEEN_HELPERS_LOCAL_KEY)!);
  return { progress, held, sent, here, windowStore };
}

const waiting = (userSub: string, seenHelpers: object): QueuedHelperWrite => ({
  userSub,
  queueType: 'userHelpers',
  body: { seenHelpers },
});

// Versions end up as whole numbers from 1 to 99: 2.7 becomes 2, 150 becomes 99 and 0.5 becomes 1.
// True and 'yes' count as 1, while zero, false, negative numbers and NaN are dropped. Keys are
// trimmed, and a blank one is left out.
test.each<[unknown, object]>([
  [
    { a: true, b: 2.7, c: 150, d: 0.5, e: 'yes' },
    { a: 1, b: 2, c: 99, d: 1, e: 1 },
  ],
  [{ a: 0, b: false, c: -1, d: Number.NaN, ' ': 3, ' f ': 3 }, { f: 3 }],
  ['text', {}],
  [null, {}],
])('%o becomes %o', (raw, seen) => {
  expect(normalizeSeenHelpers(raw)).toEqual(seen);
});

test('a raised version shows its help again', () => {
  const { progress } = progressOf({ local: { controlsIntro: 1 } });
  progress.mark('xpIntro');
  expect(progress.has('xpIntro')).toBe(true);
  // The stored version 1 is below the 2 that is asked for, so the help counts as unseen.
  expect(progress.has('controlsIntro', 2)).toBe(false);
});

test('marks in a row are sent once, after the last; a lower version is not sent at all', () => {
  const { progress, sent } = progressOf({ user: 'me', profile: { seenHelpers: { c: 2 } } });
  // The profile already has version 2 of this help, so nothing rises and no save is scheduled.
  progress.mark('c', 1);
  vi.runAllTimers();
  expect(sent).toEqual([]);
  progress.mark('a');
  vi.advanceTimersByTime(300);
  progress.mark('b', 3);
  // The mark of 'b' at 300 ms restarted the delay. After 349 ms more, 649 in all, the save is
  // still 1 ms away.
  vi.advanceTimersByTime(349);
  expect(sent).toEqual([]);
  vi.advanceTimersByTime(1);
  expect(sent).toEqual([['api/user/helpers', { a: 1, b: 3, c: 2 }]]);
});

test('what a guest has seen joins the profile that loads, and never the other way', () => {
  const { progress, held, sent } = progressOf({
    local: { a: 2 },
    user: 'me',
    profile: { seenHelpers: { b: 1 } },
  });
  progress.syncAfterUserStateLoaded();
  // The second call finds nothing left to raise, so the one save that was scheduled stays the only
  // one.
  progress.syncAfterUserStateLoaded();
  vi.runAllTimers();
  expect(sent).toEqual([['api/user/helpers', { a: 2, b: 1 }]]);
  // As a guest the player is judged by this machine's record, into which the sync never writes the
  // profile's helps.
  held.user = null;
  expect([progress.has('a', 2), progress.has('b')]).toEqual([true, false]);
});

test('a profile does not bring back what the player has reset without a network', () => {
  const { progress, held } = progressOf({
    user: 'me',
    profile: { seenHelpers: { old: 1 } },
    queue: [waiting('me', { older: 1 }), waiting('me', {}), waiting('other', { x: 1 })],
  });
  // An empty record among the player's own writes stands for a reset, so the last waiting record
  // replaces the profile's instead of being merged with it. The other player's entry is ignored.
  progress.syncAfterUserStateLoaded();
  expect(held.profile).toEqual({ seenHelpers: {} });
});

test('a write that waits takes nothing back that was put away on another machine', () => {
  const { progress, held, sent } = progressOf({
    user: 'me',
    profile: { seenHelpers: { both: 2, there: 1 } },
    queue: [waiting('me', { here: 1 }), waiting('me', { both: 1, here: 1 }), waiting('other', { x: 1 })],
  });
  // Only the last waiting record is merged, and versions only rise: `both` stays at 2, `here` is
  // added and `there` survives. The player's old writes then leave the queue, since each would
  // replace the whole record, and the merged one is saved instead.
  progress.syncAfterUserStateLoaded();
  vi.runAllTimers();
  const all = { both: 2, here: 1, there: 1 };
  expect([held.profile, sent]).toEqual([{ seenHelpers: all }, [['api/user/helpers', all]]]);
  expect(held.queue).toEqual([waiting('other', { x: 1 })]);
});

test('without a profile a mark stays on this machine', () => {
  const { progress, held, sent, here } = progressOf({ user: 'me' });
  // There is neither a loaded nor a cached profile, so the mark ends in the local store and
  // schedules nothing.
  progress.mark('a');
  vi.runAllTimers();
  expect([held.profile, sent, here()]).toEqual([null, [], { a: 1 }]);
});

test('the list of an earlier release is taken over once', () => {
  // The empty id is skipped. The window's list is removed only after its ids have been written to
  // the local record, so a second read finds nothing to take over.
  const { progress, here, windowStore } = progressOf({ window: ['bomb', ''] });
  expect(progress.has('specialIntro:bomb', 1)).toBe(true);
  expect(here()).toEqual({ 'specialIntro:bomb': 1 });
  expect(windowStore.getItem(SPECIAL_INTRO_SEEN_KEY)).toBeNull();
});

test('a reset takes back what waits, and tells the backend at once', () => {
  const { progress, held, sent, here } = progressOf({
    local: { a: 1 },
    user: 'me',
    profile: { seenHelpers: { a: 1 } },
    queue: [waiting('me', { a: 1 }), waiting('other', { a: 1 }), waiting('me', { a: 1 })],
  });
  // This mark starts a save that the reset has to cancel; otherwise a second request would follow
  // once the timers run.
  progress.mark('b');
  progress.reset();
  // The empty record goes out directly, without the 350 ms delay.
  expect(sent).toEqual([['api/user/helpers', {}]]);
  expect(held.queue).toEqual([waiting('other', { a: 1 })]);
  expect([here(), held.profile, progress.hasToReset()]).toEqual([{}, { seenHelpers: {} }, false]);
  vi.runAllTimers();
  expect(sent).toHaveLength(1);
});

function policyOf(game: { coop?: boolean; seen?: boolean; remote?: boolean; language?: string }) {
  const calls: unknown[] = [];
  const policy = createHelperIntroPolicy({
    isCoop: () => Boolean(game.coop),
    language: () => game.language ?? 'en',
    tipsEnabled: () => false,
    hasSeen: () => Boolean(game.seen),
    // Each translation starts with '<', so a label that skipped the escaping would not match the
    // expected text.
    escapeHtml: (text) => text.replaceAll('<', '&lt;'),
    translate: (key) => `<${key}`,
    sendCoop: (kind, payload) => calls.push([kind, payload]),
    applyingRemoteOpen: () => Boolean(game.remote),
    notifyOpened: (key) => calls.push(key),
    applyCoopClose() {},
  });
  return { policy, calls };
}

test('only a partner who knows the help is spared the button that hides it', () => {
  const buttons = (game: object) =>
    [
      ...policyOf(game)
        .policy.optOutMarkup('x', 'k')
        .matchAll(/data-helper-action="(\w+)">([^<]*)</g),
    ].map(([, action, text]) => [action, text]);
  const hide = ['hide', '&lt;controls.hideNext'];
  const close = ['close', '&lt;controls.close'];
  expect(buttons({ coop: true, seen: true })).toEqual([close]);
  expect(buttons({ coop: true })).toEqual([hide, close]);
  // Having seen the help removes the hide button only in co-op; a player alone keeps both buttons.
  expect(buttons({ seen: true })).toEqual([hide, close]);
});

test('the partner hears of a help, but not of one that is its own or of a mission', () => {
  const opened = (game: object, type: 'xp' | 'mission') => {
    const { policy, calls } = policyOf(game);
    policy.onCoopOpened('k', { type });
    return calls;
  };
  const packet = ['coop_helper_open', { helperKey: 'k', helper: { type: 'xp', key: 'k' } }];
  // The packet goes out before the local notification, and the helper in it carries its key as
  // well.
  expect(opened({ coop: true }, 'xp')).toEqual([packet, 'k']);
  // A help opened on the partner's behalf is not sent back, or the two games would keep opening it
  // for each other.
  expect(opened({ coop: true, remote: true }, 'xp')).toEqual(['k']);
  expect(opened({ coop: true }, 'mission')).toEqual(['k']);
  expect(opened({}, 'xp')).toEqual([]);
});
