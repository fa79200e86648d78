import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { localSub } from '../outside/local-identity';
import { createTestClient, startTestService, type TestService } from '../service.fixture';
import { readDesign } from '../worlds/design';
import { seed } from './seed';

let service: TestService;
beforeAll(async () => {
  service = await startTestService({ prepare: seed });
});
afterAll(() => service.close());

const subOf = (name: string) => localSub(`${name}@quorravel.local`);

function signIn(name: string) {
  const account = { sub: subOf(name), name, email: `${name}@quorravel.local` };
  return createTestClient(
    service.origin,
    async () => `Bearer ${await service.services.outside.localIdentity?.issueToken(account)}`,
  );
}

it('fills every list, with worlds that the editor could have made', async () => {
  const get = async (path: string) => (await signIn('admin').get(path)).body;
  const { worlds } = await get('/worlds/public');
  expect(worlds).toHaveLength(30);
  for (const { worldId } of worlds) {
    const { world } = await get(`/worlds/public?worldId=${worldId}`);
    expect(readDesign(world).levels).toHaveLength(5);
  }
  expect(worlds[0]).toMatchObject({ name: { en: 'Origami Realm' }, bgCustom: true, mapCustom: true });

  const { campaigns } = await get('/campaigns/public');
  const shapes = campaigns.map(
    (one: { worldIds: string[]; coverMode: string }) => `${one.worldIds.length} ${one.coverMode}`,
  );
  expect(shapes.sort()).toEqual(['2 custom', '4 auto', '6 generic']);
  expect((await get('/editor/worlds')).moderationWorlds).toHaveLength(32);
  expect((await get('/highscores/top?worldId=coop&limit=1000')).scores).toHaveLength(120);
  expect((await get('/social/users?view=friends')).users).toHaveLength(5);
  expect(await get('/social/users')).toMatchObject({
    incomingCount: 2,
    outgoingCount: 2,
    nextCursor: expect.any(String),
  });
  expect(await get('/stats?levelKey=campaign:g0')).toMatchObject({ timesPlayed: 200, timesCompleted: 12 });
});

it.each([
  ['hana', undefined],
  ['ivan', 'EDITOR_STRIKES_BLOCKED'],
  ['jude', 'EDITOR_TERMS_REQUIRED'],
])('has %s at the gate of the editor with %s', async (name, code) => {
  expect((await signIn(name).get('/editor/worlds')).body.code).toBe(code);
});

it('makes the same each time', async () => {
  const again = await startTestService({ prepare: seed });
  try {
    for (const path of ['/worlds/public', '/highscores/top', '/social/leaderboard']) {
      expect((await again.guest.get(path)).body).toEqual((await service.guest.get(path)).body);
    }
  } finally {
    await again.close();
  }
});

it('has a demo friend decline after five seconds', async () => {
  const ana = signIn('ana');
  const invitation = {
    action: 'create',
    challengeId: randomUUID(),
    sessionId: 's',
    gameMode: 'versus',
    piece: 'pawn',
    participants: [subOf('bruno')],
  };
  expect((await ana.post('/social/challenges', invitation)).body.challenge.participants[0].status).toBe(
    'pending',
  );
  service.advance(5000);
  await vi.waitFor(async () => {
    expect((await ana.get('/social/challenges')).body.hosted.participants[0].status).toBe('declined');
  }, 60_000);
});
