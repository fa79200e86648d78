/*
 * Turns a signed ID token into an identity, or into nothing when the token is bad. The general
 * verifier checks signature, claims and age with the key and rules it is given; the Google one
 * supplies published keys and fixed rules to it. Failures to fetch the keys pass through as
 * errors, apart from a verdict on the token.
 */
import { createRemoteJWKSet, errors, type JWTPayload, type JWTVerifyGetKey, jwtVerify } from 'jose';
import { cleanText } from '../database/text';
import { tryAgain } from '../http/refusal';
import type { Clock } from '../services';
import type { Identity, Verifier } from './identity';

const GOOGLE_ISSUERS = ['https://accounts.google.com', 'accounts.google.com'];
/** No token is of any use for longer than this after its end. */
const LONGEST_GRACE_SECONDS = 2 * 60 * 60;

export interface IdTokenRules {
  key: JWTVerifyGetKey;
  algorithm: string;
  /**
   * Without an audience or issuer here, jose skips the check of that claim.
   */
  audience?: string;
  issuer?: string[];
}

function identityOf(claims: JWTPayload, now: number): Identity | undefined {
  const { sub, exp = 0 } = claims;
  // Without a colon it can't pose as a Steam player or a bot.
  if (typeof sub !== 'string' || !/^[\w.-]{1,128}$/.test(sub)) return undefined;
  // `exp` counts seconds and `now` milliseconds. With `exp` 1000 and `now` 1,000,000 the token has
  // just run out, and `expiredAt` is 1,000,000.
  return {
    sub,
    provider: 'google',
    email: claims.email_verified === true ? cleanText(claims.email, 160).toLowerCase() : '',
    name: cleanText(claims.name, 100),
    picture: cleanText(claims.picture, 2048),
    expiredAt: exp * 1000 <= now ? exp * 1000 : undefined,
  };
}

export function createIdTokenVerifier(
  { key, algorithm, audience, issuer }: IdTokenRules,
  clock: Clock,
): Verifier {
  return async (token) => {
    const now = clock();
    try {
      // The tolerance lets a token pass for up to two hours after its end. It then carries
      // `expiredAt`, and the caller decides whether that will do.
      const { payload } = await jwtVerify(token, key, {
        algorithms: [algorithm],
        audience,
        issuer,
        requiredClaims: ['exp'],
        currentDate: new Date(now),
        clockTolerance: LONGEST_GRACE_SECONDS,
      });
      return identityOf(payload, now);
    } catch (error) {
      // What jose finds wrong with the token is a refusal. Anything else, such as the error for
      // keys that couldn't be fetched, goes on to the caller.
      if (error instanceof errors.JOSEError) return undefined;
      throw error;
    }
  };
}

export function createGoogleVerifier(clientId: string, keysUrl: string, clock: Clock): Verifier {
  const publishedKeys = createRemoteJWKSet(new URL(keysUrl));
  const key: JWTVerifyGetKey = (header, token) =>
    publishedKeys(header, token).catch((error) => {
      const namesNoKey =
        error instanceof errors.JWKSNoMatchingKey || error instanceof errors.JWKSMultipleMatchingKeys;
      // Keys that can't be fetched say nothing about the token, and a 401 would sign the player out.
      throw namesNoKey ? error : tryAgain();
    });
  return createIdTokenVerifier(
    { key, algorithm: 'RS256', audience: clientId, issuer: GOOGLE_ISSUERS },
    clock,
  );
}
