/*
 * Checks the page server with real requests, and the settings that a local start derives from
 * environment variables. The request tests share one server on a free port, which serves the dist
 * folder and is closed at the end. Paths are relative, so the tests must run from the project's
 * root.
 */
import { readFileSync } from 'node:fs';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { onPort, pageSettingsFor, readLocalSettings } from './local-service.ts';
import { type PageServer, servePage } from './serve.ts';

let server: PageServer;
beforeAll(async () => {
  server = await servePage('dist');
});
afterAll(() => server.close());

test('a recording is made when the game first asks for it', async () => {
  const answer = await fetch(`${server.address}assets/levels/campaign/hurry_up.mp3?v=1`);
  expect(answer.status).toBe(200);
  // A RIFF container is expected although the name ends in mp3. The query plays no part in finding
  // the file.
  expect(Buffer.from(await answer.arrayBuffer()).toString('latin1', 0, 4)).toBe('RIFF');
});

// The second path has encoded slashes because fetch would resolve a plain ../ before sending it.
// The server decodes it to assets/../../package.json and refuses it.
test.each(['assets/levels/campaign/none.mp3', 'assets/..%2f..%2fpackage.json'])(
  '%s is not there',
  async (path) => {
    expect((await fetch(server.address + path)).status).toBe(404);
  },
);

test.each([
  ['gzip, br', 'br'],
  ['gzip, br;q=0', 'gzip'],
  ['identity', null],
])('text goes to a browser that takes "%s" as %s', async (accepted, encoding) => {
  const answer = await fetch(`${server.address}data/campaign.json`, {
    headers: { 'accept-encoding': accepted },
  });
  expect(answer.headers.get('content-encoding')).toBe(encoding);
  // Since fetch undoes the compression, the text must equal the file in all three cases.
  expect(await answer.text()).toBe(readFileSync('app/data/campaign.json', 'utf8'));
});

test('a port that is taken is named, and no other is used', async () => {
  const port = Number(new URL(server.address).port);
  await expect(onPort(port, 'PORT', servePage('dist', { port }))).rejects.toThrow(`Port ${port} is taken`);
});

test.each([
  [{}, 'http://localhost:8767', 'admin@quorravel.local'],
  [{ QUORRAVEL_GOOGLE_CLIENT_ID: 'id' }, 'http://localhost:8765', ''],
  [{ QUORRAVEL_STUN_URL: 'stun:a.example:3478' }, 'http://localhost:8767', 'admin@quorravel.local'],
])('with %o the page is built for %s', (environment, web, administrator) => {
  expect(pageSettingsFor(readLocalSettings(environment))).toMatchObject({
    QUORRAVEL_API_ORIGIN: 'http://localhost:8766',
    QUORRAVEL_WEB_ORIGIN: web,
    QUORRAVEL_CAMPAIGN_EDITOR_EMAIL: administrator,
    QUORRAVEL_STUN_URL: (environment as Record<string, string>).QUORRAVEL_STUN_URL ?? '',
  });
});

// A web origin of its own keeps the port at 8767, where the client id alone would move it to 8765.
test('behind a proxy the game listens at its usual port, with Google too', () => {
  const hosted = {
    QUORRAVEL_GOOGLE_CLIENT_ID: 'id',
    QUORRAVEL_API_ORIGIN: 'https://api.example',
    QUORRAVEL_WEB_ORIGIN: 'https://example',
  };
  expect(readLocalSettings(hosted)).toMatchObject({ webPort: 8767, webOrigin: 'https://example' });
});
