/*
 * Drives a profile session against a fake backend and an in-memory store, and checks what reaches
 * the hooks, the cache and the remembered identity. profile() builds the session and hands back
 * the parts that a test may change midway: the signed-in player in identity, and the answers in
 * backend. Both the reading and the writing of a profile get backend.answer(), so one replacement
 * changes the two.
 */
import { expect, test, vi } from 'vitest';
import { createStoreDouble } from '../campaign/store.fixture';
import { createAuthIdentityState } from './auth-identity-state';
import type { PlayerRecord } from './identity-types';
import type { ProfileState } from './profile-state';
import { createProfileStateSession, type ProfileIdentity } from './profile-state-session';

function profile(user: PlayerRecord, state: ProfileState | null, cached: Record<string, unknown> = {}) {
  const identity = createAuthIdentityState();
  identity.googleUser = user;
  const hooks = {
    gameStats: vi.fn(),
    campaignProgress: vi.fn(),
    applySettings: vi.fn(),
    syncSeenHelpers: vi.fn(),
    updateUserChip: vi.fn(),
    applyEditorAccess: vi.fn(),
    applyEditorTerms: vi.fn(),
    awardLegendaryHunter: vi.fn(),
    flushStats: vi.fn(),
    scheduleSettingsSave: vi.fn(),
    // No settings are newer than the request, so the backend's settings are taken as they come.
    watchSettings: () => () => null,
  };
  const { store, read } = createStoreDouble(cached);
  const remember = vi.fn();
  const sent: ProfileIdentity[] = [];
  // A new Response is made per call, because a body can be read just once. The session reaches
  // both functions through this object, which lets a test replace them after the session exists.
  const backend = { answer: async () => Response.json({ state }), country: async () => 'ES' };
  const readProfile = vi.fn(() => backend.answer());
  const session = createProfileStateSession({
    ...hooks,
    identity,
    persistentStore: store,
    remembered: { write: remember },
    cachePrefix: 'cache:',
    lookUpCountry: () => backend.country(),
    pictureUrl: () => 'ada.png',
    writeProfile(publicIdentity) {
      sent.push(publicIdentity);
      return backend.answer();
    },
    readProfile,
    queuedWrites: () => [],
  });
  return { ...hooks, session, identity, backend, readProfile, sent, remember, read };
}

test('the backend learns the player’s country, and an empty profile gets the settings of this machine', async () => {
  const ada = profile({ sub: 'ada', name: 'Ada' }, {});
  await ada.session.syncToServer();
  expect(ada.sent[0]).toEqual({ name: 'Ada', email: undefined, picture: 'ada.png', countryCode: 'ES' });
  expect(ada.remember).toHaveBeenCalledExactlyOnceWith({ sub: 'ada', name: 'Ada', countryCode: 'ES' });
  expect(ada.scheduleSettingsSave).toHaveBeenCalledOnce();
  // The empty profile is cached as it is. The waiting statistics aren't sent, since that belongs
  // to a load and not to a sync.
  expect([ada.read('cache:ada'), ada.flushStats.mock.calls]).toEqual([{}, []]);

  // An empty country counts as unknown and is looked up, but a Steam player isn't written to the
  // remembered identity. One setting in the profile is enough to keep this machine's settings from
  // being sent.
  const steam = profile({ sub: 'steam:7', provider: 'steam', countryCode: '' }, { settings: { fxVol: 1 } });
  await steam.session.syncToServer();
  expect([steam.sent[0]?.countryCode, steam.remember.mock.calls]).toEqual(['ES', []]);
  expect(steam.scheduleSettingsSave).not.toHaveBeenCalled();

  // A failed lookup becomes an empty country and doesn't stop the write.
  const lost = profile({ sub: 'ada' }, {});
  lost.backend.country = () => Promise.reject(new Error('offline'));
  await lost.session.syncToServer();
  expect(lost.sent[0]?.countryCode).toBe('');
});

test('a profile is loaded once, unless it has to be fresh', async () => {
  const { session, readProfile, awardLegendaryHunter, flushStats } = profile(
    { sub: 'ada' },
    { ownedCards: ['ent'] },
  );
  const loaded = await session.loadFromServer();
  expect(loaded).toEqual({ ownedCards: ['ent'] });
  // The same object comes back without a request, because the held profile belongs to the current
  // player. With force the backend is asked again.
  expect(await session.loadFromServer()).toBe(session.state);
  expect(readProfile).toHaveBeenCalledOnce();
  await session.loadFromServer({ force: true });
  expect(readProfile).toHaveBeenCalledTimes(2);
  expect(awardLegendaryHunter).toHaveBeenLastCalledWith(['ent']);
  expect(flushStats).toHaveBeenCalledTimes(2);
});

// A refusal gives no answer to take over, while the other two throw, one at the request and one
// when the body is parsed. All three end at the cached profile.
test.each([
  ['refuses', async () => new Response(null, { status: 500 })],
  ['can’t be reached', () => Promise.reject(new Error('offline'))],
  ['answers nonsense', async () => new Response('<html>')],
])('the cached profile serves while the backend %s', async (_, answer) => {
  const { session, backend, applySettings } = profile({ sub: 'ada' }, null, {
    'cache:ada': { settings: { fxVol: 3 } },
  });
  backend.answer = answer;
  expect(await session.loadFromServer()).toEqual({ settings: { fxVol: 3 } });
  // The cached settings are applied before the backend is asked, so they don't depend on its
  // answer.
  expect(applySettings).toHaveBeenCalledWith({ fxVol: 3 });
});

test('a profile that comes after the sign-out is nobody’s', async () => {
  const { session, identity, backend, updateUserChip, read } = profile({ sub: 'ada' }, null);
  backend.answer = async () => {
    // The player changes while the request is under way, so the answer for ada arrives when bob is
    // current and must be dropped.
    identity.googleUser = { sub: 'bob', countryCode: 'ES' };
    return Response.json({ state: { ownedCards: ['ent'] } });
  };
  expect(await session.loadFromServer()).toBeNull();
  // Ada is put back for the second half, and the write's answer switches to bob again. Her country
  // is known here, so no lookup comes before the write.
  identity.googleUser = { sub: 'ada', countryCode: 'ES' };
  await session.syncToServer();
  expect([session.state, updateUserChip.mock.calls, read('cache:bob')]).toEqual([null, [], null]);
});
