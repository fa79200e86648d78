/*
 * Sends malformed bodies and wrong field values to the routes, on SQLite and on PostgreSQL, and
 * expects an answer below 500, with a code where it refuses. All tests of a block share one
 * service, and what one stores stays for the next; hence the comparison with a snapshot, and a
 * player and a level of their own for the sums at the end. That last test sends many writes at
 * once and checks that each counts as often as it should.
 */
import { sql } from 'kysely';
import { afterAll, beforeAll, describe, expect, it } from 'vitest';
import { startTestService, type TestService } from './service.fixture';

const BROKEN_TEXT = "a\0b\ud83d'); drop table score; --";
/**
 * Raw bodies: the first is no JSON, the next three are JSON but no record, the fifth has a key
 * that the JSON parser is set to refuse, and the last nests 5000 deep where 32 levels are allowed.
 */
const MALFORMED = [
  '{',
  '[]',
  'null',
  '"text"',
  '{"__proto__":{"isAdmin":true}}',
  `${'['.repeat(5000)}${']'.repeat(5000)}`,
];
/**
 * Some of these hurt in ways of their own: 'constructor' finds an inherited member when a plain
 * object is looked up by key, and { toString: 1 } throws when it is turned into a string.
 */
const HOSTILE_VALUES = [
  null,
  true,
  -1,
  0.5,
  1e300,
  '',
  'constructor',
  BROKEN_TEXT,
  'x'.repeat(5000),
  [[]],
  { toString: 1 },
];

const PLAY = { operationId: 'op', playTimeSeconds: 5 };
const LEVEL = {
  worldKey: 'campaign:w1',
  levelKey: 'campaign:g1',
  worldId: '1',
  worldName: 'Forest',
  mode: null,
};
/** Sound requests, of which each field in turn is spoilt. */
const REQUESTS: [string, string, Record<string, unknown>][] = [
  ['PUT', '/user/profile', { name: 'A', picture: '', countryCode: 'ES', publicName: 'Ana' }],
  ['PUT', '/user/settings', { settings: {} }],
  ['PUT', '/user/helpers', { seenHelpers: {} }],
  ['PUT', '/user/favorites/order', { worldIds: [] }],
  ['POST', '/user/collectibles', { cardId: 'legendary_ent' }],
  ['POST', '/user/progress', { ...PLAY, event: 'gameStats', category: 'coop', gamesPlayed: 1 }],
  ['POST', '/user/progress', { ...PLAY, event: 'communityContentTime', campaignId: '' }],
  [
    'POST',
    '/user/progress',
    { ...LEVEL, type: 'campaign', event: 'started', worldNumber: 1, globalLevel: 1, levelNumber: 1 },
  ],
  ['POST', '/user/editor-terms/accept', { version: '1.0' }],
  ['POST', '/auth/revoke', { refreshToken: 'none' }],
  ['POST', '/stats', { levelKey: 'campaign:g1', event: 'finished', completed: true }],
  ['POST', '/errors', { eventType: 'client_error', message: 'm', world: 1, score: 1 }],
  [
    'POST',
    '/highscores',
    { worldId: 'coop', score: 5, name: 'A', world: 1, level: 1, cause: null, durationSeconds: 1 },
  ],
  ['POST', '/highscores/played', { worldId: 'classic' }],
  ['POST', '/highscores/rate', { worldId: 'classic', vote: 'up' }],
  ['GET', '/stats', { levelKey: 'campaign:g1' }],
  ['GET', '/highscores/check', { worldId: 'coop', score: 1 }],
  ['GET', '/highscores/top', { worldId: 'coop', limit: 1 }],
  ['GET', '/highscores/ratings', { worldIds: 'a,b' }],
  ['GET', '/highscores/rating-eligibility', { worldId: 'a' }],
  ['GET', '/admin/client-errors', { nextToken: '' }],
];

describe.each(['sqlite', 'postgres'] as const)('on %s', (database) => {
  let service: TestService;
  let visitors = 0;
  beforeAll(async () => {
    // With one trusted hop the service takes the caller's address from x-forwarded-for, on which
    // send relies.
    service = await startTestService({ database, settings: { proxyHops: 1 } });
    // Whatever an administrator's first visit stores is thus there before a test takes its
    // snapshot.
    await service.as('admin').get('/user/profile');
  });
  afterAll(() => service.close());

  /** Each request comes from an address of its own, so that no rate limit answers for the route. */
  function send(method: string, path: string, body: unknown) {
    // The count is split into the last two bytes: visitor 300 comes from 10.0.1.44.
    visitors += 1;
    return service
      .as('admin')
      .send(method, path, body, { 'x-forwarded-for': `10.0.${visitors >> 8}.${visitors & 255}` });
  }

  // Asks the database for its tables, so that a write to a table which no test names shows too.
  async function everythingStored() {
    const { db } = service.services;
    const tables = await db.introspection.getTables();
    return Promise.all(
      tables.map(async ({ name }) => (await sql`select * from ${sql.table(name)}`.execute(db)).rows),
    );
  }

  it('refuses a malformed or oversized body with a code, and changes nothing', async () => {
    const before = await everythingStored();
    const writes = REQUESTS.filter(([method]) => method !== 'GET');
    for (const [method, path] of [...writes, ['PUT', '/admin/classic/levels'] as const]) {
      for (const body of MALFORMED) {
        const answer = await send(method, path, body);
        expect(answer.status, path).toBeLessThan(500);
        expect(answer.body, path).toMatchObject({ ok: false, code: expect.any(String) });
      }
    }
    // 17,000 letters exceed this route's own 16 KiB (16,384 bytes), though not the usual 256 KiB.
    const oversized = await send('POST', '/errors', { eventType: 'client_error', stack: 'x'.repeat(17_000) });
    expect([oversized.status, oversized.body.code]).toEqual([413, 'TOO_LARGE']);
    expect(await everythingStored()).toEqual(before);
  });

  it.each(REQUESTS)('%s %s survives any value in any field', async (method, path, sound) => {
    const ask = (fields: Record<string, unknown>) => {
      if (method !== 'GET') return send(method, path, fields);
      // In a query a text goes as it is and all else as JSON, so null arrives as the text "null".
      // URLSearchParams also replaces the half surrogate of BROKEN_TEXT by U+FFFD.
      const query = Object.entries(fields).map(([name, value]) => [
        name,
        typeof value === 'string' ? value : JSON.stringify(value),
      ]);
      return send(method, `${path}?${new URLSearchParams(query)}`, undefined);
    };
    // Without this, a refusal below could come from the request itself and not from the spoilt
    // field.
    expect(await ask(sound)).toMatchObject({ status: 200, body: { ok: true } });
    for (const field of Object.keys(sound)) {
      for (const value of HOSTILE_VALUES) {
        const { status, body } = await ask({ ...sound, [field]: value });
        expect(status, `${field} = ${JSON.stringify(value)}`).toBeLessThan(500);
        // A 200 is fine as well, since some values suit their field or are read as a default.
        if (status !== 200) expect(body.code).toBeTypeOf('string');
      }
    }
  });

  it('stores a broken text as far as it is text', async () => {
    const { body } = await send('PUT', '/user/profile', { name: BROKEN_TEXT });
    expect(body.state.profile.name).toBe("ab'); drop table score; --");
  });

  it('loses none of many writes at once', async () => {
    const times = (write: (index: number) => Promise<unknown>) =>
      Promise.all(Array.from({ length: 30 }, (_, index) => write(index)));
    const bo = service.as('bo');
    const play = { event: 'gameStats', category: 'campaign', playTimeSeconds: 1 };
    // Indexes 0 to 29 give op-0 to op-19, the first ten of them twice. An operation counts once,
    // hence 20 seconds below and not 30.
    await times((index) => bo.post('/user/progress', { ...play, operationId: `op-${index % 20}` }));
    // These carry no operation id, so all 30 count.
    await times(() => send('POST', '/stats', { levelKey: 'campaign:g7', event: 'played' }));
    await times(() => bo.post('/highscores', { worldId: 'survival', score: 9, durationSeconds: 3 }));
    expect((await bo.get('/user/profile')).body.state.gameStats.hoursPlayed.totalSeconds).toBe(20);
    expect((await bo.get('/stats?levelKey=campaign:g7')).body.timesPlayed).toBe(30);
    expect((await bo.get('/highscores/top?worldId=survival')).body.scores).toHaveLength(1);
  });
});
