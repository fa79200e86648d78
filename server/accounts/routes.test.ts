/*
 * Tries the account routes over HTTP against one service that is started for all tests. Rows stay
 * from one test to the next, so the tests keep apart by using different player names. Only ana
 * appears in two of them, and the later one first saves the settings that it starts from. The
 * campaigns inserted at the start serve both the play counts and the favourites.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { createTestClient, startTestService, TEST_EPOCH, type TestService } from '../service.fixture';
import { addStrike } from './editor-standing';

let service: TestService;
beforeAll(async () => {
  service = await startTestService();
  const campaign = {
    userId: 'x',
    name: '{}',
    description: '{}',
    endingText: '{}',
    createdAt: 0,
    updatedAt: 0,
  };
  // Ten campaigns are one more than the favourites allow, so that c9 exists and can be refused for
  // the limit alone.
  for (let index = 0; index < 10; index++) {
    await service.services.db
      .insertInto('campaign')
      .values({ ...campaign, campaignId: `c${index}`, coverMode: 'generic' })
      .execute();
  }
});
afterAll(() => service.close());

const stateOf = async (name: string) => (await service.as(name).get('/user/profile')).body.state;

it('gives a new player a complete state without made-up settings', async () => {
  const state = await stateOf('new');
  expect(state).toMatchObject({
    profile: { name: 'new', elo: 300 },
    progress: { worlds: {}, levels: {} },
    ownedCards: [],
  });
  expect(state.settings).toEqual({});
  // The categories must be there before anything was played.
  expect(Object.keys(state.gameStats.hoursPlayed.byCategorySeconds)).toHaveLength(9);
  expect(state.gameStats.communityContentSeconds).toEqual({ campaigns: {} });
});

it('keeps a public name that is not sent again, and only valid settings', async () => {
  const ana = service.as('ana');
  // The name holds a right-to-left override and spare spaces, which must be gone when it is read
  // back as "Ana the 1st".
  await ana.put('/user/profile', { name: 'Ana', publicName: '  Ana \u202E  the 1st ' });
  // The public name is left out here and must survive, while a picture with a script address must
  // end up empty.
  await ana.put('/user/profile', { name: 'Ana B\u202E', picture: 'javascript:alert(1)' });
  expect((await ana.put('/user/profile', { publicName: '😀😀' })).status).toBe(400);
  await ana.put('/user/settings', { settings: { fxVol: 3 } });
  // Of the two calls only the language may be left at the end: 101 is no valid volume and "other"
  // is no known setting.
  await ana.put('/user/settings', { settings: { musicVol: 101, language: 'es', other: 1 } });
  const { profile, settings } = await stateOf('ana');
  expect(profile).toMatchObject({ name: 'Ana B', publicName: 'Ana the 1st', picture: '' });
  expect(settings).toEqual({ language: 'es' });
});

it('takes over only the settings that a device names as changed, and those that it has none of', async () => {
  const ana = service.as('ana');
  await ana.put('/user/settings', { settings: { language: 'es', musicVol: 10 } });
  const sent = { language: 'en', musicVol: 30, fxVol: 60, displayMode: 'tiny' };
  // The language is stored and not named as changed, so it stays "es". The music volume is named
  // and goes from 10 to 30. The effects volume isn't named, but nothing is stored for it, so 60 is
  // taken. The display mode is named, yet "tiny" is not a valid value and is dropped.
  const { body } = await ana.put('/user/settings', { settings: sent, changed: ['musicVol', 'displayMode'] });
  const merged = { language: 'es', musicVol: 30, fxVol: 60 };
  expect([body.settings, (await stateOf('ana')).settings]).toEqual([merged, merged]);
});

it('counts play once for each operation, classic games apart, and never refuses it', async () => {
  const post = (body: object) =>
    service.as('bo').post('/user/progress', { playTimeSeconds: 10, gamesPlayed: 1, ...body });
  const campaignId = 'community-campaign:c1';
  // The calls are awaited one after the other, so the second "a" comes when the first has already
  // been counted.
  const answers = [
    await post({ event: 'gameStats', operationId: 'a', category: 'coop' }),
    await post({ event: 'gameStats', operationId: 'a', category: 'coop' }),
    await post({ event: 'gameStats', operationId: 'b', category: 'classic', playTimeSeconds: 999 }),
    await post({ event: 'gameStats', operationId: 'c', category: 'nonsense' }),
    await post({ event: 'communityContentTime', operationId: 'd', campaignId }),
    await post({ event: 'communityContentTime', operationId: 'e', campaignId: 'community-campaign:gone' }),
  ];
  for (const answer of answers) expect(answer).toMatchObject({ status: 200, body: { ok: true } });
  const { gameStats } = await stateOf('bo');
  // The 310 seconds are 10 from operation "a", counted once, and 300 from the classic game, whose
  // 999 are cut to the most that one update may bring. The classic game adds no game to the total,
  // and the unknown category adds nothing at all. Community time isn't part of these hours either.
  expect(gameStats).toMatchObject({ gamesPlayed: { total: 1 }, hoursPlayed: { totalSeconds: 310 } });
  // The campaign that doesn't exist was answered like the others but left no entry.
  expect(gameStats.communityContentSeconds.campaigns).toEqual({ [campaignId]: 10 });
});

it('holds nine favourites that still exist, the newest in front', async () => {
  const cy = service.as('cy');
  for (let index = 0; index < 9; index++) await cy.put(`/user/favorite-campaigns/c${index}`);
  const tenth = await cy.put('/user/favorite-campaigns/c9');
  expect([tenth.status, tenth.body.error]).toEqual([409, expect.stringContaining('Favorite limit reached')]);
  // A favourite that is already in the full list is accepted again and keeps its place, as c0 at
  // the end of the next answer shows.
  expect((await cy.put('/user/favorite-campaigns/c0')).status).toBe(200);
  expect((await cy.delete('/user/favorite-campaigns/c8')).body.favoriteCampaignIds.join('')).toBe(
    'c7c6c5c4c3c2c1c0',
  );

  // This fills the list to nine again. Deleting two campaigns then makes room, so that c9 is
  // accepted and eight remain.
  await cy.put('/user/favorite-campaigns/c8');
  await service.services.db.deleteFrom('campaign').where('campaignId', 'in', ['c3', 'c4']).execute();
  expect((await cy.put('/user/favorite-campaigns/c9')).body.favoriteCampaignIds?.join('')).toBe(
    'c9c8c7c6c5c2c1c0',
  );
});

it('locks the editor at three strikes until the oldest has expired', async () => {
  const days = (count: number) => count * 86_400_000;
  for (const age of [100, 30, 2, 1])
    await addStrike(service.services.db, 'di', 'nudity', TEST_EPOCH - days(age));
  const { body } = await service.as('di').post('/user/editor-terms/accept', { version: '1.0' });
  expect(body.editorTermsStatus.accepted).toBe(true);
  // Four strikes were added, but the one of 100 days has run out. The block ends when the oldest
  // active one, of 30 days, expires, and is given in seconds, not milliseconds.
  expect(body.editorAccess).toMatchObject({
    canAccessEditor: false,
    activeStrikes: 3,
    blockedUntil: Date.UTC(2026, 10, 2) / 1000,
  });
});

it('keeps a refresh token until its successor is used, and ends them all on revocation', async () => {
  const refresh = ({ refreshToken }: { refreshToken: string }) =>
    service.guest.post('/auth/refresh', { refreshToken });
  const holder = ({ accessToken }: { accessToken: string }) =>
    createTestClient(service.origin, `QuorravelSession ${accessToken}`);
  const first = (await service.as('ed').post('/auth/session')).body;
  // An access token is good for calls, but not for opening another session.
  expect((await holder(first).post('/auth/session')).status).toBe(401);
  // The clock moves to the very moment at which the access token ends, and that moment already
  // counts as expired.
  service.advance(first.expiresIn * 1000);
  expect((await holder(first).get('/user/profile')).status).toBe(401);

  // This answer is thrown away as if it had got lost, so the same token must work once more. Only
  // the use of the second token, two lines on, ends the first.
  await refresh(first);
  const second = (await refresh(first)).body;
  const third = (await refresh(second)).body;
  expect(third.user).toMatchObject({ sub: 'ed', email: 'ed@quorravel.local' });
  expect((await refresh(first)).status).toBe(401);
  expect((await holder(third).get('/user/profile')).status).toBe(200);

  // The second token still counts, since the refresh token of the third was never used. Revoking
  // it ends the third as well, both its refresh and its access token.
  await service.guest.post('/auth/revoke', second);
  expect((await refresh(third)).status).toBe(401);
  expect((await holder(third).get('/user/profile')).status).toBe(401);
});
