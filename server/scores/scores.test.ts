import { afterEach, beforeEach, expect, it, onTestFinished } from 'vitest';
import { setSwitch } from '../outside/switches';
import { createTestClient, startTestService, type TestService } from '../service.fixture';
import { BOARD_SIZE, fileScore, holdsFirstPlace } from './boards';

const RECORD = { score: 50, name: 'A', world: 1, level: 2, cause: 'skull', durationSeconds: 10 };

let service: TestService;
beforeEach(async () => {
  service = await startTestService();
});
afterEach(() => service.close());

const top = async (worldId: string) =>
  (await service.guest.get(`/highscores/top?limit=1000&worldId=${worldId}`)).body.scores;

it.each(['sqlite', 'postgres'] as const)(
  'lists a whole board anew once a row was filed, on %s',
  async (database) => {
    const own = await startTestService({ database });
    onTestFinished(own.close);
    const listed = async () => (await own.guest.get('/highscores/top?limit=1000')).body;
    expect(await listed()).toEqual({ ok: true, scores: [] });
    const sent = { ...RECORD, score: 999_999_999, name: '"},{\\ñ😀', causeLabel: 'a\nb' };
    const { record } = (await own.as('ana').post('/highscores', sent)).body;
    expect(record).toMatchObject(sent);
    expect(await listed()).toEqual({ ok: true, scores: [record] });
    // As another process would, behind this one's back.
    const second = await fileScore(own.services.db, { ...record, score: 1 });
    expect((await listed()).scores).toEqual([record, second]);
  },
);

it.each([
  ['campaign', 'CAB'],
  ['survival', 'CBA'],
])('orders the %s board', async (worldId, order) => {
  for (const change of [{ name: 'A' }, { name: 'B', durationSeconds: 20 }, { name: 'C', score: 51 }]) {
    await service.as(change.name).post('/highscores', { ...RECORD, worldId, ...change, userSub: 'claimed' });
    service.advance(1);
  }
  expect((await top(worldId)).map((row: { userSub: string }) => row.userSub).join('')).toBe(order);
  expect((await service.guest.get(`/highscores/check?score=50&worldId=${worldId}`)).body.rank).toBe(2);
  expect(await holdsFirstPlace(service.services.db, 'C')).toBe(true);
  expect(await holdsFirstPlace(service.services.db, 'A')).toBe(false);
});

it('keeps the best thousand', async () => {
  await service.services.database.transaction(async (tx) => {
    for (let index = 0; index < BOARD_SIZE; index++) {
      await fileScore(tx, { ...RECORD, worldId: 'campaign', userSub: '', score: 10 + index, createdAt: 0 });
    }
  });
  await service.guest.post('/highscores', RECORD);
  const check = async (score: number) =>
    (await service.guest.get(`/highscores/check?score=${score}`)).body.qualifies;
  expect(await top('campaign')).toHaveLength(BOARD_SIZE);
  expect([await check(11), await check(12)]).toEqual([false, true]);
});

it('refuses a record for good with a 200, and for a while with an empty body', async () => {
  for (const change of [{ worldId: 'gone' }, { score: 0 }, { worldId: 'classic', score: 50_000_001 }]) {
    expect(await service.guest.post('/highscores', { ...RECORD, ...change })).toMatchObject({
      status: 200,
      body: { ok: false },
    });
  }
  await setSwitch(service.services.db, service.services.settings, 'tickets', 'unreachable');
  const answer = await createTestClient(service.origin, 'SteamTicket ab').post('/highscores', RECORD);
  expect([answer.status, answer.body]).toEqual([503, undefined]);
});

it('counts one vote for each player, the last', async () => {
  for (const [name, vote] of [
    ['a', 'down'],
    ['a', 'up'],
    ['b', 'up'],
    ['c', 'down'],
  ]) {
    await service.as(name).post('/highscores/played', {});
    await service.as(name).post('/highscores/rate', { vote });
  }
  await service.guest.post('/highscores', RECORD);
  expect((await service.guest.get('/highscores/ratings?worldIds=campaign,other')).body.ratings).toEqual({
    campaign: { count: 3, positivePct: 67, champion: { name: 'A' } },
    other: { count: 0, positivePct: 0 },
  });
  const path = '/highscores/rating-eligibility?worldId=campaign';
  expect((await service.as('a').get(path)).body).toEqual({
    ok: true,
    played: true,
    vote: 'up',
    playCount: 2,
  });
  expect((await service.guest.get(path)).body).toEqual({
    ok: true,
    played: false,
    vote: 'none',
    playCount: 0,
  });
});
