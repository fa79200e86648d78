import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { exportJWK, generateKeyPair, type JWTPayload, SignJWT } from 'jose';
import { afterEach, beforeEach, expect, it, onTestFinished } from 'vitest';
import { createTestClient, startTestService, TEST_EPOCH, type TestService } from '../service.fixture';
import { setSwitch } from './switches';

const STEAM_ID = '76561190000000001';
/**
 * Claims count in seconds, the test clock in milliseconds.
 */
const NOW = TEST_EPOCH / 1000;
const CLAIMS = {
  iss: 'https://accounts.google.com',
  aud: 'our-client',
  sub: '1001',
  exp: NOW + 60,
  email: 'Boss@Example.org',
  email_verified: true,
};
const keys = await generateKeyPair('RS256');
/**
 * Never published, so its signatures must fail.
 */
const otherKeys = await generateKeyPair('RS256');
const keySet = { keys: [{ ...(await exportJWK(keys.publicKey)), kid: 'one' }] };

let service: TestService;
let isDown: boolean;
let ticketQuestions: Record<string, string>[];

const providers = createServer((request, response) => {
  const { pathname, searchParams } = new URL(request.url ?? '', 'http://localhost');
  if (isDown) return void response.writeHead(502).end('Bad gateway');
  if (pathname === '/keys') return void response.end(JSON.stringify(keySet));
  // Questions asked during an outage aren't recorded, because the 502 is sent before this line.
  ticketQuestions.push(Object.fromEntries(searchParams));
  const isGood = searchParams.get('ticket') === 'c0ffee';
  const verdict = isGood ? { params: { result: 'OK', steamid: STEAM_ID } } : { error: { errorcode: 101 } };
  response.end(JSON.stringify({ response: verdict }));
});

beforeEach(async () => {
  isDown = false;
  ticketQuestions = [];
  // Port 0 lets the system pick a free one, so the settings can be made only after listening has
  // begun.
  await once(providers.listen(0, '127.0.0.1'), 'listening');
  const origin = `http://127.0.0.1:${(providers.address() as AddressInfo).port}`;
  service = await startTestService({
    settings: {
      googleClientId: 'our-client',
      googleKeysUrl: `${origin}/keys`,
      steamApiKey: 'key',
      steamAppId: '7',
      steamApiOrigin: origin,
      administratorEmail: 'boss@example.org',
      administratorSteamId: STEAM_ID,
    },
  });
});
afterEach(async () => {
  await service.close();
  // Connections that clients keep alive would otherwise hold the closed server open.
  providers.close().closeAllConnections();
});

/**
 * The header names key `one` whichever key signs. A token from the other pair therefore finds a
 * published key and fails on its signature, not on a missing key.
 */
const bearer = async (claims: JWTPayload, key = keys.privateKey) =>
  `Bearer ${await new SignJWT({ ...CLAIMS, ...claims }).setProtectedHeader({ alg: 'RS256', kid: 'one' }).sign(key)}`;
/**
 * 200 means the administrator, 403 a player who isn't one, 401 a refused credential, and 503 that
 * the provider couldn't be asked.
 */
const statusWith = async (authorization: string, { origin } = service) =>
  (await createTestClient(origin, authorization).get('/admin/client-errors')).status;

it("verifies Google's tokens against its published keys", async () => {
  // The outage has to come first: once fetched, the keys are cached, and a later outage wouldn't
  // show.
  isDown = true;
  expect(await statusWith(await bearer({}))).toBe(503);
  isDown = false;
  expect(await statusWith(await bearer({}))).toBe(200);
  // An unverified address becomes empty, so the player is known but doesn't match the
  // administrator's.
  expect(await statusWith(await bearer({ email_verified: false }))).toBe(403);
  // `exp: undefined` drops the claim, since JSON leaves it out. With `exp: NOW` the token is
  // within its grace, but this route grants none.
  for (const claims of [
    { aud: 'theirs' },
    { iss: 'https://example.org' },
    { exp: NOW },
    { exp: undefined },
    { sub: `steam:${STEAM_ID}` },
  ]) {
    expect(await statusWith(await bearer(claims)), JSON.stringify(claims)).toBe(401);
  }
  expect(await statusWith(await bearer({}, otherKeys.privateKey))).toBe(401);
  expect(await statusWith(await service.authorization('admin'))).toBe(401);
});

it('grants an expired token at most two hours of grace', async () => {
  const ask = async (exp: number) =>
    service.services.callers.player({ headers: { authorization: await bearer({ exp }) } }, async () => true);
  // The limit is 7200 seconds, so these two ages lie 100 seconds on either side of it.
  await expect(ask(NOW - 7100)).resolves.toMatchObject({ sub: '1001' });
  await expect(ask(NOW - 7300)).rejects.toMatchObject({ status: 401 });
});

it('asks Steam once about a ticket, and takes silence for no refusal', async () => {
  isDown = true;
  expect(await statusWith('SteamTicket c0ffee')).toBe(503);
  isDown = false;
  // The outage left no verdict behind, so this asks anew, and the three parallel requests share
  // one question.
  expect(await Promise.all([1, 2, 3].map(() => statusWith('SteamTicket c0ffee')))).toEqual([200, 200, 200]);
  // 50 of the 120 seconds for which a verdict is kept.
  service.advance(50_000);
  expect(await statusWith('SteamTicket c0ffee')).toBe(200);
  expect(ticketQuestions).toEqual([{ key: 'key', appid: '7', ticket: 'c0ffee', identity: 'Quorravel' }]);
  expect(await statusWith('SteamTicket 0bad')).toBe(401);
});

it("takes the stand-ins' credentials on loopback only", async () => {
  const local = await startTestService({ settings: { administratorSteamId: STEAM_ID } });
  const hosted = await startTestService({ settings: { isLocal: false } });
  onTestFinished(local.close);
  onTestFinished(hosted.close);
  const ticket = `SteamTicket ${local.services.outside.localIdentity?.issueTicket(STEAM_ID)}`;
  expect(hosted.services.outside.localIdentity).toBeUndefined();
  for (const credential of [ticket, await local.authorization('admin')]) {
    expect([await statusWith(credential, local), await statusWith(credential, hosted)]).toEqual([200, 401]);
  }
});

it('knows no country until it is told one, and fails only when told to', async () => {
  const local = await startTestService();
  onTestFinished(local.close);
  const ask = async (answer?: string) => {
    if (answer) await setSwitch(local.services.db, local.services.settings, 'country', answer);
    const { status, body } = await local.guest.get('/country');
    // `??` lets the empty country through; a refusal has no country and shows its status instead.
    return body.country ?? status;
  };
  expect([await ask(), await ask('ES'), await ask('unavailable')]).toEqual(['', 'ES', 503]);
});
