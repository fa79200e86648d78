import { once } from 'node:events';
import { createServer, request } from 'node:http';
import type { AddressInfo } from 'node:net';
import { afterAll, beforeAll, expect, it, onTestFinished } from 'vitest';
import { createTestClient, startTestService, type TestService } from '../service.fixture';
import { readWayBack } from './sign-in/way-back';

const CALLBACK = `/auth/${'a'.repeat(48)}`;

let service: TestService;
let origin: string;
const web = createServer(async (incoming, response) => {
  if (!(await service.answerWeb(incoming, response))) response.writeHead(404).end();
});

beforeAll(async () => {
  service = await startTestService();
  await once(web.listen(0, '127.0.0.1'), 'listening');
  origin = `http://127.0.0.1:${(web.address() as AddressInfo).port}`;
});
afterAll(async () => {
  web.close().closeAllConnections();
  await service.close();
});

it.each([
  [`desktopReturn=http://127.0.0.1:5000${CALLBACK}`, 'loopback'],
  [`desktopReturn=http://127.0.0.1:5000@example.org${CALLBACK}`, undefined],
  ['desktopReturn=http://127.0.0.1:5000/other', undefined],
  ['returnOrigin=http://[::1]:5000', 'popup'],
  ['returnOrigin=https://example.org', undefined],
  ['returnOrigin=*', undefined],
  ['desktopSignIn=1', 'app-link'],
])('carries a credential to %s by way of %s', (query, kind) => {
  expect(readWayBack(new URLSearchParams(`state=s&${query}`), origin)?.kind).toBe(kind);
});

it('signs in by name, the administrator too, and lists names as text', async () => {
  const signIn = async (name: string) => {
    const { body } = await createTestClient(origin).send('POST', '/auth/local', { name }, { origin });
    return (await createTestClient(service.origin, `Bearer ${body.credential}`).get('/admin/client-errors'))
      .status;
  };
  expect([await signIn('<img src=x>'), await signIn('Admin')]).toEqual([403, 200]);
  const page = await (await fetch(`${origin}/auth.html?desktopSignIn=1&lang=es`)).text();
  expect(page).toContain('&#60;img src=x&#62;');
  expect(page).toContain('Nuevo jugador');
});

it.each([
  [{ origin: 'https://example.org' }, 0],
  [{ origin: 'http://rebound.example.org', host: 'rebound.example.org' }, 0],
  [{ 'x-forwarded-for': '203.0.113.5' }, 0],
  [{ via: '1.1 proxy' }, 0],
  [{}, 1],
])('gives no token to a foreign page, or by way of a proxy: %o, %i hops', async (foreign, proxyHops) => {
  const { settings } = service.services;
  onTestFinished(() => void Object.assign(settings, { proxyHops: 0 }));
  Object.assign(settings, { proxyHops });
  const headers = { origin, 'content-length': 16, ...foreign };
  const asking = request(`${origin}/auth/local`, { method: 'POST', headers }).end('{"name":"admin"}');
  const [response] = await once(asking, 'response');
  expect(response.resume().statusCode).toBe(403);
});

it('serves an upload by its key, as a picture that can do nothing', async () => {
  const key = 'assets/levels/community/maps/w-1.png';
  const bytes = Uint8Array.of(137, 0, 255);
  await service.services.db
    .insertInto('image')
    .values({ key, bytes, type: 'image/png', sha256: '', owner: 'a', createdAt: 0 })
    .execute();
  const response = await fetch(`${origin}/${key}?t=1`);
  expect(new Uint8Array(await response.arrayBuffer())).toEqual(bytes);
  expect(response.headers.get('content-security-policy')).toContain('sandbox');
  expect((await fetch(`${origin}/${key.replace('w-1', 'w-2')}`)).status).toBe(404);
});
