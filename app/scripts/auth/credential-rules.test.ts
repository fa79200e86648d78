/*
 * Checks the credential rules as two tables: whether a Google token fits the remembered player,
 * and whether what is held counts as a session and as an administrator's credential. Each row
 * builds fresh rules from a few held values, and what a row leaves out counts as absent. The
 * second table reads both answers from the same rules, which shows where they part: on the web a
 * remembered player has a session but needs a matching token to administrate.
 */
import { expect, test } from 'vitest';
import { createCredentialRules } from './credential-rules';
import { googleToken } from './google-token.fixture';
import type { PlayerRecord } from './identity-types';

/**
 * The leading space and the capitals are deliberate: both addresses are trimmed and lowercased
 * before they are compared.
 */
const ada: PlayerRecord = { sub: 'g1', email: ' Ada@Example.com' };

function rules(held: {
  user?: PlayerRecord;
  token?: string;
  steam?: boolean;
  road?: 'web' | 'desktop' | 'direct';
  isDirectAuthenticated?: boolean;
}) {
  // The direct road also reports a desktop app, so its rows pass only while the rules ask about
  // direct distribution first.
  const road = held.road ?? 'web';
  return createCredentialRules({
    googleUser: () => held.user ?? null,
    googleToken: () => held.token ?? null,
    steamUser: () => (held.steam ? { name: 'Ada', steamId: '7' } : null),
    isDirectDistribution: () => road === 'direct',
    isDirectAuthenticated: () => held.isDirectAuthenticated ?? false,
    isDesktopApp: () => road !== 'web',
    googleClientId: 'client',
  });
}

// Audience, issuer and subject are compared only when the token carries them, so an empty subject
// passes. An empty address fails, since the address must always match.
test.each([
  ['the same address, whatever its case', {}, true],
  ['the right audience and issuer', { aud: 'client', iss: 'https://accounts.google.com' }, true],
  ['a token for another app', { aud: 'other' }, false],
  ['a token from somebody else', { iss: 'https://accounts.example' }, false],
  ['another address', { email: 'bob@example.com' }, false],
  ['no address', { email: '' }, false],
  ['another subject', { sub: 'g2' }, false],
  ['no subject', { sub: '' }, true],
])('a Google token belongs to the player: %s', (_, claims, expected) => {
  // The row's claims are spread last, so they override the matching defaults.
  const token = googleToken({ email: 'ada@example.com', sub: 'g1', name: 'Ada Ñandú', ...claims });
  const { googleCredentialMatchesRememberedIdentity, googleTokenPayload } = rules({ user: ada, token });
  expect(googleCredentialMatchesRememberedIdentity()).toBe(expected);
  // The payload is readable even in rows where the token is refused, and the name's ñ must survive
  // the decoding.
  expect(googleTokenPayload()?.name).toBe('Ada Ñandú');
});

test.each([
  ['the web remembers without a token', { user: ada }, true, false],
  ['the web with a token', { user: ada, token: googleToken({ email: 'ada@example.com' }) }, true, true],
  ['a guest', {}, false, false],
  ['a token that is none', { user: ada, token: 'x.y', road: 'desktop' }, false, false],
  ['the desktop needs the token', { user: ada, road: 'desktop' }, false, false],
  ['Steam is enough', { steam: true, road: 'desktop' }, true, true],
  ['a direct account', { user: ada, road: 'direct', isDirectAuthenticated: true }, true, true],
  ['a direct account that was refused', { user: ada, road: 'direct' }, false, false],
] as const)('signed in, and fit to administrate: %s', (_, held, isValid, isAdminValid) => {
  const credentials = rules(held);
  expect([credentials.isGoogleSessionValid(), credentials.isAdminCredentialValid()]).toEqual([
    isValid,
    isAdminValid,
  ]);
});
