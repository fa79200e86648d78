/*
 * Checks the direct account's tokens, its stored file and its sign-out against a faked `fetch`.
 * `signedIn` makes an account that has already exchanged a credential and holds `access-1` and
 * `refresh-1`. Each test then queues the backend's next answers; calls beyond those get a 500.
 */
import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterEach, expect, it, vi } from 'vitest';
import { folderWith } from '../desktop.fixture';
import { createStringEncryption } from '../shell/string-encryption';
import { createDirectAccount, type DirectAccount } from './direct-account';

const user = { sub: 'ana' };
const tokens = (n: number, expiresIn = 900) =>
  Response.json({ accessToken: `access-${n}`, refreshToken: `refresh-${n}`, expiresIn, user });
const failure = (status: number) => new Response('', { status });
/**
 * AES-256 needs 32 bytes of key. Two different fill bytes give two ciphers that can't read each
 * other's text.
 */
const keyOf = (byte: number) => createStringEncryption(Buffer.alloc(32, byte));

afterEach(() => vi.unstubAllGlobals());

async function signedIn(expiresIn = 900, encryption: ReturnType<typeof keyOf> | null = keyOf(1)) {
  const backend = vi.fn(async (_address: string, _request: RequestInit) => failure(500));
  vi.stubGlobal('fetch', backend);
  // `start` can be called again on this folder, which stands for a restart: the new account has
  // nothing but the file.
  const profileFolder = folderWith();
  const start = (cipher = encryption) =>
    createDirectAccount({ enabled: true, apiOrigin: '', profileFolder, loadEncryption: async () => cipher });
  const account = start();
  backend.mockResolvedValueOnce(tokens(1, expiresIn));
  await account.exchangeDirectGoogleCredential('google');
  // Forgets the call of the sign-in but keeps the default 500, so tests count their own calls
  // alone.
  backend.mockClear();
  return { account, backend, start, file: join(profileFolder, 'direct-session.json') };
}

it('outlives a restart, encrypted, also while the backend fails', async () => {
  const { start, backend, file } = await signedIn();
  const stored = JSON.parse(readFileSync(file, 'utf8'));
  // Looks at the stored text both as it is and decoded from base64, since encoding alone would
  // hide the token from the first look.
  expect(stored.refreshToken + atob(stored.refreshToken)).not.toContain('refresh-1');
  expect(await start().restore()).toEqual({ authenticated: true, user });
  expect(backend.mock.lastCall?.[1].body).toBe('{"refreshToken":"refresh-1"}');
  // With another key the decryption throws, which counts as having no account.
  expect(await start(keyOf(2)).restore()).toEqual({ authenticated: false, user: null });
});

it('writes nothing without encryption', async () => {
  expect(existsSync((await signedIn(900, null)).file)).toBe(false);
});

// Tokens are renewed from 60 s before they expire. At 59 s both callers share one refresh, and at
// 90 s the token in hand is returned without a call.
it.each([
  [59, 'access-2', 1],
  [90, 'access-1', 0],
])('with %i s left, two callers get %s', async (expiresIn, token, calls) => {
  const { account, backend } = await signedIn(expiresIn);
  backend.mockResolvedValueOnce(tokens(2));
  expect(await Promise.all([account.getDirectAccessToken(), account.getDirectAccessToken()])).toEqual([
    token,
    token,
  ]);
  expect(backend).toHaveBeenCalledTimes(calls);
});

// After a 500 the old token serves while it lasts: 59 s left still gives `access-1`, 0 s gives an
// empty text, and the file stays. A 401 ends the session and removes the file, whatever time was
// left.
it.each([
  [59, 500, 'access-1', true],
  [0, 500, '', true],
  [59, 401, '', false],
])('with %i s left and a refresh answered %i, the token is "%s"', async (expiresIn, status, token, kept) => {
  const { account, backend, file } = await signedIn(expiresIn);
  backend.mockResolvedValueOnce(failure(status));
  expect([await account.getDirectAccessToken(), existsSync(file)]).toEqual([token, kept]);
});

it('keeps the account through an exchange that fails', async () => {
  const { account, backend } = await signedIn();
  // The user has no `sub`, so the answer is rejected before it replaces the session. The next
  // exchange gets the default 500.
  backend.mockResolvedValueOnce(Response.json({ accessToken: 'a', refreshToken: 'r', user: {} }));
  await expect(account.exchangeDirectGoogleCredential('x')).rejects.toThrow('INVALID_DIRECT_SESSION');
  await expect(account.exchangeDirectGoogleCredential('x')).rejects.toThrow('HTTP_500');
  expect(await account.getDirectAccessToken()).toBe('access-1');
});

it.each<[string, (account: DirectAccount) => Promise<unknown>, path: string]>([
  ['a refresh', (account) => account.refreshAccessToken(), '/auth/refresh'],
  ['another sign-in', (account) => account.exchangeDirectGoogleCredential('google'), '/auth/session'],
])('stays signed out when %s ends after the sign-out', async (_, begin, begun) => {
  const { account, backend, file } = await signedIn();
  // Signing out inside the backend's answer places it in the middle of the call, before the new
  // tokens arrive.
  backend.mockImplementationOnce(async () => {
    await account.signOutDirectSession();
    return tokens(2);
  });
  await begin(account);
  expect([await account.getDirectAccessToken(), existsSync(file)]).toEqual(['', false]);
  // The first revoke is the sign-out's, for `refresh-1`. The second gives back `refresh-2`, which
  // came too late to be used.
  expect(backend.mock.calls.map(([path]) => path)).toEqual([begun, '/auth/revoke', '/auth/revoke']);
});
