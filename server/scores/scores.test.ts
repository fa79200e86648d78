/*
 * Tests the score and rating routes over HTTP, as guests and as named players. Each test gets a
 * fresh service, and those that compare the two databases start one of their own besides. Where a
 * row must get past the routes, a test calls `fileScore` directly.
 */
import { afterEach, beforeEach, expect, it, onTestFinished } from 'vitest';
import { setSwitch } from '../outside/switches';
import { createTestClient, startTestService, type TestService } from '../service.fixture';
import { BOARD_SIZE, fileScore, holdsFirstPlace } from './boards';

/**
 * Names no board, so it goes to the campaign unless a test adds a `worldId`.
 */
const RECORD = { score: 50, name: 'A', world: 1, level: 2, cause: 'skull', durationSeconds: 10 };

let service: TestService;
beforeEach(async () => {
  service = await startTestService();
});
afterEach(() => service.close());

/**
 * The limit is cut to `BOARD_SIZE`, which is the case that `createTopAnswers` answers from what it
 * kept.
 */
const top = async (worldId: string) =>
  (await service.guest.get(`/highscores/top?limit=1000&worldId=${worldId}`)).body.scores;

it.each(['sqlite', 'postgres'] as const)(
  'lists a whole board anew once a row was filed, on %s',
  async (database) => {
    const own = await startTestService({ database });
    onTestFinished(own.close);
    const listed = async () => (await own.guest.get('/highscores/top?limit=1000')).body;
    // Asking while the board is empty makes the service keep an empty answer, which the later
    // readings must not get back.
    expect(await listed()).toEqual({ ok: true, scores: [] });
    // The signs in the name and the line break would spoil JSON that was put together without
    // escaping.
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
  // C leads with 51. A and B tie at 50 with 10 and 20 seconds: the campaign puts the shorter run
  // first, survival the longer.
  for (const change of [{ name: 'A' }, { name: 'B', durationSeconds: 20 }, { name: 'C', score: 51 }]) {
    // The claimed `userSub` must have no effect, as the order is read from the subs of the listed
    // rows.
    await service.as(change.name).post('/highscores', { ...RECORD, worldId, ...change, userSub: 'claimed' });
    service.advance(1);
  }
  expect((await top(worldId)).map((row: { userSub: string }) => row.userSub).join('')).toBe(order);
  const { body } = await service.guest.get(`/highscores/check?score=50&worldId=${worldId}`);
  // One row is better than 50, so the rank is 2, and both A and B equal it.
  expect(body).toMatchObject({ rank: 2, equal: 2 });
  expect(await holdsFirstPlace(service.services.db, 'C')).toBe(true);
  expect(await holdsFirstPlace(service.services.db, 'A')).toBe(false);
});

it.each(['sqlite', 'postgres'] as const)(
  'shows the best thousand, and loses nothing to forged ones, on %s',
  async (database) => {
    const { guest, services, close } = await startTestService({ database });
    onTestFinished(close);
    const list = async () => (await guest.get('/highscores/top?limit=1000')).body.scores;
    const check = async (score: number) => (await guest.get(`/highscores/check?score=${score}`)).body;
    const { record } = (await guest.post('/highscores', RECORD)).body;
    await services.database.transaction(async (tx) => {
      // The scores run from 100 upwards and fill the board, which pushes the first record with its
      // 50 off it.
      for (let index = 0; index < BOARD_SIZE; index++)
        await fileScore(tx, { ...record, name: 'Forger', score: 100 + index });
    });
    expect((await list()).map(({ name }: { name: string }) => name)).toEqual(
      Array(BOARD_SIZE).fill('Forger'),
    );
    // Above 100 lie `BOARD_SIZE - 1` rows, so it would only tie with the last place and does not
    // qualify. 101 beats that row.
    expect([await check(100), await check(101)]).toMatchObject([
      { qualifies: false, rank: BOARD_SIZE },
      { qualifies: true, rank: BOARD_SIZE - 1 },
    ]);
    // With the forged rows gone the old record shows again, so filing must not delete what falls
    // off the board.
    await services.db.deleteFrom('score').where('score', '>=', 100).execute();
    expect(await list()).toEqual([record]);
  },
);

it("takes sixty scores a minute from one address, and a world's name as long as the podium is wide", async () => {
  // Each score differs, since equal records would be taken for repeats and not filed anew.
  const sent = Array.from({ length: 70 }, (_, score) =>
    service.guest.post('/highscores', { ...RECORD, score: score + 1, world: 'W'.repeat(100) }),
  );
  const answers = await Promise.all(sent);
  const taken = answers.filter(({ status }) => status === 200);
  expect(taken.map(({ body }) => body.record.world)).toEqual(Array(60).fill('W'.repeat(32)));
  // The game keeps a record that comes back without a word.
  expect(answers.filter(({ status, body }) => status === 503 && body === undefined)).toHaveLength(10);
});

it('refuses a record for good with a 200, and for a while with an empty body', async () => {
  // An unknown board, a score below the least, and one point above the classic limit.
  for (const change of [{ worldId: 'gone' }, { score: 0 }, { worldId: 'classic', score: 50_000_001 }]) {
    expect(await service.guest.post('/highscores', { ...RECORD, ...change })).toMatchObject({
      status: 200,
      body: { ok: false },
    });
  }
  // The player's ticket cannot be checked for now, so the record must not be refused for good.
  await setSwitch(service.services.db, service.services.settings, 'tickets', 'unreachable');
  const answer = await createTestClient(service.origin, 'SteamTicket ab').post('/highscores', RECORD);
  expect([answer.status, answer.body]).toEqual([503, undefined]);
});

it('counts one vote for each player, the last', async () => {
  // Player a votes twice and only the last vote counts, which leaves two up of three, or 67
  // percent.
  for (const [name, vote] of [
    ['a', 'down'],
    ['a', 'up'],
    ['b', 'up'],
    ['c', 'down'],
  ]) {
    await service.as(name).post('/highscores/played', {});
    await service.as(name).post('/highscores/rate', { vote });
  }
  // A guest's record is enough to make a champion. The board `other` has none, so the key is
  // missing there.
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
