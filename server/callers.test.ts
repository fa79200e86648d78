/*
 * Checks who is let in where, by calling the service's routes as guests, players, the
 * administrator and holders of bad credentials. The main test takes the routes from the running
 * service and compares each with the table of callers, so a new route has to be entered there. The
 * other tests cover claims to be somebody else, CORS headers, and refusals that come before a
 * large body has been sent.
 */
import { once } from 'node:events';
import { request } from 'node:http';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { createTestClient, startTestService, type TestService } from './service.fixture';

/** A guest shows no credential; somebody whose credential is no longer good is none. */
type Who = 'any' | 'guest' | 'player' | 'admin';

/** Who may call what; the first line that fits holds. A route that fits none fails the test. */
const CALLERS: [RegExp, Who][] = [
  [/^\w+ \/admin\//, 'admin'],
  [/^GET \/social\/(leaderboard|socket)$/, 'any'],
  [/^\w+ \/(user|editor|social)\//, 'player'],
  [/^POST \/(auth\/session|highscores\/(played|rate))$/, 'player'],
  [/^POST \/highscores$/, 'guest'],
  [/^POST \/(auth\/(refresh|revoke)|stats|errors)$/, 'any'],
  [/^GET \/(campaign|stats|country|classic\/levels|(worlds|campaigns)\/public)$/, 'any'],
  [/^GET \/highscores\/(check|top|ratings|rating-eligibility)$/, 'any'],
];

let service: TestService;
beforeAll(async () => {
  service = await startTestService();
});
afterAll(() => service.close());

it('lets every route be called by those who may, and by nobody else', async () => {
  const good = await service.authorization('ana');
  // The forged client has the last eight characters of a good credential replaced, and the expired
  // one gets a credential that has already run out. The bad ones are named neither guest nor
  // player, so that they count as neither below.
  const clients = {
    guest: service.guest,
    forged: createTestClient(service.origin, `${good.slice(0, -8)}AAAAAAAA`),
    expired: createTestClient(service.origin, await service.authorization('ana', -1)),
    badTicket: createTestClient(service.origin, `SteamTicket ${'ab'.repeat(60)}`),
    badSession: createTestClient(service.origin, 'QuorravelSession nothing'),
    player: service.as('ana'),
    admin: service.as('admin'),
  };
  // The administrator is let in everywhere. A bad credential gives 401 even where a guest may
  // call, so sending none is better than sending a bad one. A good player gets 403 on
  // administrator routes and is let in elsewhere, guest routes included.
  const expected = (who: Who | undefined, client: string) => {
    if (who === 'any' || client === 'admin' || client === who) return 'let in';
    if (client !== 'player') return 401;
    return who === 'admin' ? 403 : 'let in';
  };
  // Editor routes answer 403 to a player who hasn't accepted the terms, which would look like a
  // wrong refusal here.
  await clients.player.post('/user/editor-terms/accept', { version: '1.0' });

  const routes = service.routes.filter((route) => !/^(HEAD|OPTIONS) |\/social\/socket$/.test(route));
  // With an empty list the loop below would pass without having checked anything.
  expect(routes.length).toBeGreaterThan(25);
  for (const route of routes) {
    // The first match wins, which is why the open social routes stand before the line that keeps
    // the rest of them for players.
    const who = CALLERS.find(([pattern]) => pattern.test(route))?.[1];
    expect(who, route).toBeDefined();
    const [method, path] = route.replace(/:\w+/g, 'some-id').split(' ');
    for (const [name, client] of Object.entries(clients)) {
      // A claim in a header proves nothing.
      const claim = { 'x-user-email': 'admin@quorravel.local' };
      const { status } = await client.send(method, path, method === 'GET' ? undefined : {}, claim);
      // Only 401 and 403 count as being turned away. The made-up id and the empty body may well
      // lead to other errors, and these show that the caller got past the door. Soft checks let
      // the loop go on and report every wrong pair.
      expect
        .soft(status === 401 || status === 403 ? status : 'let in', `${route} as ${name}`)
        .toBe(expected(who, name));
    }
  }
});

it("keeps one player's record from another, whatever he claims", async () => {
  await service
    .as('bo')
    .put('/user/profile?userId=cy', { publicName: 'Taken', sub: 'cy', email: 'admin@quorravel.local' });
  // The name that bo sent must not have reached cy, and cy gets his own record although he asks
  // for that of bo.
  expect((await service.as('cy').get('/user/profile?userId=bo')).body.state.profile.publicName).toBe('');
  expect((await service.as('bo').get('/admin/client-errors')).status).toBe(403);
  expect((await service.as('campaign').get('/user/profile')).status).toBe(401);
});

it('puts CORS headers on refusals too, for allowed origins only', async () => {
  const allowed = async (origin: string, path: string) =>
    (await service.guest.send('GET', path, undefined, { origin })).headers.get('access-control-allow-origin');
  // One path needs a player, one matches no route and one can't even be decoded, so the refusals
  // arise at different stages.
  for (const path of ['/user/profile', '/nowhere', '/%zz']) {
    expect(await allowed('quorravel://app', path)).toBe('quorravel://app');
    expect(await allowed('http://[::1]:5000', path)).toBe('http://[::1]:5000');
    // A host that merely begins with "localhost" is a foreign one.
    expect(await allowed('http://localhost.example.org', path)).toBeNull();
  }
  // A browser asks this before it sends a PUT from another origin, and won't send it unless the
  // answer allows the method.
  const { headers } = await service.guest.send('OPTIONS', '/user/settings', undefined, {
    origin: 'http://localhost:8767',
    'access-control-request-method': 'PUT',
    'access-control-request-private-network': 'true',
  });
  expect(headers.get('access-control-allow-methods')).toContain('PUT');
  expect(headers.get('access-control-allow-private-network')).toBe('true');
});

it.each([
  ['a stranger', 'POST /editor/worlds', 401],
  ['a stranger', 'PUT /editor/worlds/some-id/background', 401],
  ['a player', 'POST /editor/worlds', 403],
  ['a player', 'PUT /editor/campaigns/some-id', 403],
  ['a player', 'PUT /admin/classic/levels', 403],
  ['the administrator', 'POST /editor/worlds', 413],
  ['the administrator', 'POST /editor/campaigns', 413],
])('turns %s away from %s without waiting for his large body', async (who, route, status) => {
  const [method, path] = route.split(' ');
  const names = new Map([
    ['a player', 'dora'],
    ['the administrator', 'admin'],
  ]);
  // The stranger has no entry, so his request carries no authorization header.
  const name = names.get(who);
  const headers = {
    ...(name && { authorization: await service.authorization(name) }),
    'content-type': 'application/json',
    'content-length': status === 413 ? 5_000_000 : 1_000_000,
    origin: 'quorravel://app',
  };
  // Only one byte of the announced body is ever sent. An answer can therefore come only from a
  // server that decides by the headers, and one that waited for the rest would let the test time
  // out.
  const sending = request(service.origin + path, { method, headers });
  sending.write('{');
  const [answer] = await once(sending, 'response');
  // The request was never finished and would otherwise keep its connection open.
  sending.destroy();
  expect([answer.statusCode, answer.headers['access-control-allow-origin']]).toEqual([
    status,
    'quorravel://app',
  ]);
});
