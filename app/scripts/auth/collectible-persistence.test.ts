/*
 * Runs the real persistence object against an account held in memory, so a test can check what a
 * save leaves behind in the profile, the cache and the queue. Every dependency reads or writes one
 * mutable state object, which a test may also change between steps. The backend's answer comes
 * from a callback that runs inside the send, after the card has been added locally, so it can
 * stage a sign-out in the middle of a write.
 */
import { expect, test, vi } from 'vitest';
import { type CollectorProfile, createCollectiblePersistence } from './collectible-persistence';

type Answer = { status: number; ownedCards?: string[] };

function account(answer: () => Answer | Promise<Answer>) {
  const state = {
    user: { sub: 'ada' } as { sub: string } | null,
    profile: { ownedCards: ['ent'], settings: 1 } as CollectorProfile,
    cached: null as CollectorProfile | null,
    queue: [] as { userSub: string; queueType: string; body: { cardId: string } }[],
  };
  // Callbacks are kept instead of run, so a retry happens only when a test calls it, whatever
  // delay was asked for.
  const timers: (() => void)[] = [];
  // Rejects on purpose: the retry has to swallow this, or it would surface as an unhandled
  // rejection.
  const flush = vi.fn(() => Promise.reject(new Error('no ticket')));
  const { save } = createCollectiblePersistence({
    user: () => state.user,
    ownedCards: () => state.profile.ownedCards ?? [],
    profileState: () => state.profile,
    setProfileState(profile) {
      state.profile = profile;
    },
    cacheProfile(profile) {
      state.cached = profile;
    },
    unlockAchievements: () => {},
    editorApi: () => 'https://api',
    async send() {
      const { status, ownedCards } = await answer();
      return { ok: status < 300, status, json: async () => ({ ownedCards }) };
    },
    // Stamps the write with whoever is signed in at this moment, not with who began the save.
    enqueue: ({ queueType, body }) => void state.queue.push({ userSub: state.user!.sub, queueType, body }),
    flush,
    queuedWrites: () => state.queue,
    startTimeout: (callback) => timers.push(callback) as never,
  });
  return { state, save, timers, flush };
}

test('a card is the player’s before the backend answers', async () => {
  const { state, save } = account(() => ({ status: 202 }));
  // Not awaited yet: the next two checks see what save did synchronously, before its first await.
  const saved = save('golem');
  expect(state.profile).toEqual({ ownedCards: ['ent', 'golem'], settings: 1 });
  expect(state.cached).toBe(state.profile);
  expect(await saved).toBe(true);
  expect(state.queue).toEqual([]);
  state.user = null;
  expect(await save('yeti')).toBe(false);
});

test('the answer replaces the list, but for cards that still wait in the queue', async () => {
  const { state, save } = account(() => ({ status: 200, ownedCards: ['golem', 'medusa'] }));
  const waiting = (userSub: string, cardId: string) => ({
    userSub,
    queueType: 'userCollectible',
    body: { cardId },
  });
  // Only ada's kraken is put back after the confirmed golem and medusa. Bob's yeti is left out,
  // and ent goes because the answer doesn't list it.
  state.queue.push(waiting('ada', 'kraken'), waiting('bob', 'yeti'));
  await save('golem');
  expect(state.profile.ownedCards).toEqual(['golem', 'medusa', 'kraken']);
});

test.each([
  ['a refused write', () => ({ status: 400 })],
  ['a write without an answer', () => Promise.reject(new Error('offline'))],
])('%s is queued and sent again soon', async (_, answer) => {
  const { state, save, timers, flush } = account(answer);
  expect(await save('golem')).toBe(true);
  expect(state.queue.map(({ body }) => body.cardId)).toEqual(['golem']);
  expect(state.profile.ownedCards).toContain('golem');
  timers[0]!();
  expect(flush).toHaveBeenCalledOnce();
});

test('an answer for who has signed out changes nothing for the next player', async () => {
  // Without the check after the send, 200 would give bob golem in his list and 400 would queue it
  // under his name.
  for (const status of [200, 400]) {
    const { state, save } = account(() => {
      state.user = { sub: 'bob' };
      state.profile = { ownedCards: [] };
      return { status, ownedCards: ['golem'] };
    });
    expect(await save('golem')).toBe(true);
    expect([state.profile.ownedCards, state.queue]).toEqual([[], []]);
  }
});
