import type { FastifyInstance } from 'fastify';
import { z } from 'zod';
import { parse, unauthorized } from '../http/refusal';
import type { Services } from '../services';
import { readAccount } from './accounts';
import { openSession, refreshSession, revokeSession, type TokenPair } from './sessions';

const tokenSchema = z.object({ refreshToken: z.string() });

/** The direct distribution trades an ID token for tokens of our own, which last. */
export function registerSessionRoutes(
  api: FastifyInstance,
  { database, db, callers, clock }: Services,
): void {
  async function sessionAnswer(sub: string, pair: TokenPair) {
    const { name, email, picture, countryCode } = await readAccount(db, sub);
    return { ok: true, ...pair, user: { sub, name, email, picture, countryCode } };
  }

  api.post('/auth/session', async (request) => {
    // An access token must not buy a new session, or revoking the old one would end nothing.
    if (!/^bearer /i.test(request.headers.authorization ?? '')) throw unauthorized();
    const { sub } = await callers.player(request);
    return sessionAnswer(sub, await openSession(db, sub, clock()));
  });

  api.post('/auth/refresh', async (request) => {
    const session = await refreshSession(database, parse(tokenSchema, request.body).refreshToken, clock());
    if (!session) throw unauthorized();
    return sessionAnswer(session.sub, session.pair);
  });

  api.post('/auth/revoke', async (request) => {
    await revokeSession(database, parse(tokenSchema, request.body).refreshToken);
    return { ok: true };
  });
}
