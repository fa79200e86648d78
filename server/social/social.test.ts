import { randomUUID } from 'node:crypto';
import { afterEach, beforeEach, expect, it } from 'vitest';
import type { Player } from '../../app/scripts/rules/wire/social';
import { comeOnline, openSocket } from '../online-play.fixture';
import { startTestService, type TestService } from '../service.fixture';

let service: TestService;
beforeEach(async () => {
  service = await startTestService();
  for (const name of ['ana', 'ben']) await comeOnline(service.as(name));
});
afterEach(() => service.close());

const friends = async (name: string, targetId: string, action: string, fields = {}) =>
  (await service.as(name).post('/social/friends', { targetId, action, operationId: randomUUID(), ...fields }))
    .body;
const list = async (query: string) => (await service.as('ana').get(`/social/users?${query}`)).body;
const idsOf = ({ users }: { users: Player[] }) => users.map(({ id }) => id);

it('makes and ends a friendship, and touches only the relationship that the player saw', async () => {
  const benLine = await openSocket(service.as('ben'));
  const sent = await friends('ana', 'ben', 'request', { operationId: 'first' });
  expect(sent).toMatchObject({ outgoingCount: 1, users: [{ id: 'ben', friendship: 'outgoing' }] });
  expect(await benLine.next('social.changed')).toMatchObject({ revision: sent.socialRevision });
  expect((await friends('ana', 'ben', 'accept')).code).toBe('REQUEST_CHANGED');
  await friends('ben', 'ana', 'decline');
  expect((await friends('ana', 'ben', 'request', { operationId: 'first' })).relationships).toEqual({});

  await friends('ben', 'ana', 'request');
  expect(idsOf(await list('view=requests'))).toEqual(['ben']);
  const stale = { relationshipId: sent.relationships.ben.id };
  expect((await friends('ana', 'ben', 'accept', stale)).code).toBe('REQUEST_CHANGED');
  expect((await friends('ana', 'ben', 'request')).relationships.ben.status).toBe('accepted');
  expect((await friends('ana', 'bot:expert', 'request')).relationships['bot:expert'].status).toBe('accepted');
  expect(idsOf(await list('view=friends'))).toEqual(['ben']);
  expect((await friends('ben', 'ana', 'remove')).relationships).toEqual({});
  expect((await friends('ana', 'ana', 'request')).code).toBe('SELF_TARGET');
  expect((await friends('ana', 'nobody', 'request')).code).toBe('PLAYER_NOT_FOUND');
});

it.each([
  ['everyone', 'available', 'available', ['ben']],
  ['friends', 'private', 'available', []],
  ['invisible', 'offline', 'offline', []],
])('shows a player who is visible to %s', async (onlineVisibility, toStranger, toFriend, found) => {
  await service.as('ben').put('/user/settings', { settings: { onlineVisibility } });
  expect(idsOf(await list('view=public&q=B%C3%89N'))).toEqual(found);
  expect((await friends('ana', 'ben', 'request')).users[0].status).toBe(toStranger);
  await friends('ben', 'ana', 'accept');
  const { body } = await service.as('ana').post('/social/status', { ids: ['ben', 'gone', 'bot:expert'] });
  expect(body).toMatchObject({ users: [{ status: toFriend }], removedIds: ['gone'] });
  expect(JSON.stringify(body)).not.toContain('@');
});

it.each(['public', 'requests'])('pages the %s list, those who are online first', async (view) => {
  for (const name of ['al', 'cy', 'dee', 'eve', 'ben']) await friends(name, 'ana', 'request');
  for (const name of ['dee', 'eve']) await comeOnline(service.as(name));
  const pages: string[][] = [];
  for (let cursor: string | undefined = ''; cursor !== undefined; ) {
    const page = await list(`view=${view}&limit=2&cursor=${cursor}`);
    pages.push(idsOf(page));
    cursor = page.nextCursor;
  }
  expect(pages).toEqual([['ben', 'dee'], ['eve', 'al'], ['cy']]);
});

it('tells friends who plays, and whose lease ran out', async () => {
  await friends('ana', 'ben', 'request');
  await friends('ben', 'ana', 'accept');
  const anaLine = await openSocket(service.as('ana'));
  await comeOnline(service.as('ben'), 'playing');
  await anaLine.next('social.refresh');
  service.advance(70_000);
  await comeOnline(service.as('ana'));
  service.advance(20_000);
  expect(await anaLine.next('presence.changed')).toMatchObject({ playerId: 'ben' });
  const { body } = await service.as('ben').post('/social/status', { ids: ['ana'] });
  expect(body.users[0].status).toBe('available');
});

it('tells a small company who comes, unless that player hides from strangers', async () => {
  const anaLine = await openSocket(service.as('ana'));
  await service.as('eve').put('/user/settings', { settings: { onlineVisibility: 'friends' } });
  for (const name of ['eve', 'cy']) await comeOnline(service.as(name));
  await anaLine.next('social.refresh');
  anaLine.send({ action: 'ping' });
  await anaLine.next('pong');
  expect(anaLine.unread).toEqual([]);
});

it('does not give away whose address it is, and finds nobody for who asks too often', async () => {
  const ana = service.as('ana');
  const ask = async (targetEmail: string) =>
    (await ana.post('/social/friends', { targetEmail, operationId: randomUUID() })).body;
  expect(await ask('nobody@quorravel.local')).toEqual(await ask('BEN@quorravel.local'));
  expect(idsOf(await list('view=requests'))).toEqual(['ben']);
  const resolve = async () =>
    (await ana.post('/social/challenges', { action: 'resolve_email', targetEmail: 'ben@quorravel.local' }))
      .status;
  for (let asked = 2; asked < 10; asked += 1) expect(await resolve()).toBe(200);
  expect(await resolve()).toBe(404);
  service.advance(60_000);
  expect(await resolve()).toBe(200);
});
