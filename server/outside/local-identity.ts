/*
 * Issues and checks tokens and tickets without asking any outside service. Both kinds are signed
 * with one secret that is kept in the database, so they stay good after a restart. Tokens go
 * through the general ID token verifier, while tickets have a format of their own. The switches
 * are read at each issue of a token and each check of a ticket, and can spoil the result on
 * purpose.
 */
import { createHash, createHmac, randomBytes, subtle, timingSafeEqual } from 'node:crypto';
import { SignJWT } from 'jose';
import type { Db } from '../database/database';
import { readStoredSetting } from '../database/stored-settings';
import { tryAgain } from '../http/refusal';
import type { Clock } from '../services';
import type { Settings } from '../settings';
import { createIdTokenVerifier } from './id-tokens';
import type { Verifier } from './identity';
import { steamIdentity, TICKET_IDENTITY } from './steam';
import { readSwitch } from './switches';

const TOKEN_LIFE_SECONDS = 30 * 24 * 60 * 60;
const SIGNATURE_BYTES = 32;

export interface LocalAccount {
  sub: string;
  email: string;
  name: string;
  picture?: string;
}

/** Stands in for Google and Steam on the player's own machine. */
export interface LocalIdentity {
  issueToken(account: LocalAccount, lifeSeconds?: number): Promise<string>;
  verifyToken: Verifier;
  issueTicket(steamId: string): string;
  verifyTicket: Verifier;
}

/** The same address is the same player, also after the database was made anew. */
export const localSub = (email: string): string =>
  `local-${createHash('sha256').update(email).digest('hex').slice(0, 20)}`;

/**
 * Inserts a new key unless there is one, then reads back what is stored. Two processes that start
 * together thus end up with the same key, whichever insert came first.
 */
async function loadSigningKey(db: Db): Promise<Buffer> {
  await db
    .insertInto('setting')
    .values({ name: 'localSigningKey', value: randomBytes(32).toString('hex') })
    .onConflict((conflict) => conflict.doNothing())
    .execute();
  const stored = await readStoredSetting(db, 'localSigningKey');
  if (!stored) throw new Error('The local signing key was not stored');
  return Buffer.from(stored, 'hex');
}

export async function createLocalIdentity(db: Db, settings: Settings, clock: Clock): Promise<LocalIdentity> {
  const secret = await loadSigningKey(db);
  const key = await subtle.importKey('raw', secret, { name: 'HMAC', hash: 'SHA-256' }, false, [
    'sign',
    'verify',
  ]);
  // The prefix keeps the two uses of the secret apart: a token's signature can't serve as a
  // ticket's, as the signed text of a token never starts with `ticket:`.
  const signTicket = (claims: Buffer) =>
    createHmac('sha256', secret).update('ticket:').update(claims).digest();

  return {
    // No issuer and, with no client id, no audience: the page then skips those checks, and a real verifier refuses the token.
    async issueToken({ sub, email, name, picture = '' }, lifeSeconds = TOKEN_LIFE_SECONDS) {
      const mode = await readSwitch(db, settings, 'identity');
      const now = Math.floor(clock() / 1000);
      // An expired token ends thirty days ago, far beyond the two hours of grace, whatever life
      // was asked for. A wrong signature comes from a random key that is thrown away.
      return new SignJWT({ sub, email, email_verified: true, name, picture })
        .setProtectedHeader({ alg: 'HS256', typ: 'JWT' })
        .setIssuedAt(now)
        .setExpirationTime(now + (mode === 'expired' ? -TOKEN_LIFE_SECONDS : lifeSeconds))
        .sign(mode === 'wrong-signature' ? randomBytes(32) : key);
    },

    verifyToken: createIdTokenVerifier({ key: () => key, algorithm: 'HS256' }, clock),

    issueTicket(steamId) {
      const claims = Buffer.from(JSON.stringify({ steamId, identity: TICKET_IDENTITY }));
      // The 32 bytes of the signature come first, then the claims as JSON, all in hex.
      return Buffer.concat([signTicket(claims), claims]).toString('hex');
    },

    async verifyTicket(ticket) {
      const mode = await readSwitch(db, settings, 'tickets');
      if (mode === 'unreachable') throw tryAgain();
      const bytes = Buffer.from(ticket, 'hex');
      // Decoding stops at the first character that isn't hex, so a malformed ticket comes out
      // short. The length check also guarantees the 32 bytes that `timingSafeEqual` needs, since
      // it throws on unequal lengths.
      if (mode === 'refused' || bytes.length <= SIGNATURE_BYTES) return undefined;
      const claims = bytes.subarray(SIGNATURE_BYTES);
      if (!timingSafeEqual(bytes.subarray(0, SIGNATURE_BYTES), signTicket(claims))) return undefined;
      // The claims are parsed after the signature has matched, so foreign text never reaches
      // `JSON.parse`.
      return steamIdentity(JSON.parse(claims.toString()).steamId);
    },
  };
}
