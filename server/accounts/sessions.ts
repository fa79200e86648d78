/*
 * Issues, renews and ends sessions, each row of which stands for one pair of an access and a
 * refresh token. Rows from the same sign-in share a family, and predecessor holds the hash of the
 * refresh token that a row was issued for. Opening starts a family, refreshing adds a row to it,
 * and revoking deletes it whole. The last two first lock the family, so they take turns.
 */
import { createHash, randomBytes, randomUUID } from 'node:crypto';
import type { Database, Db } from '../database/database';
import type { Identity } from '../outside/identity';

const ACCESS_SECONDS = 3600;
const REFRESH_MS = 180 * 24 * 60 * 60 * 1000;

export interface TokenPair {
  accessToken: string;
  refreshToken: string;
  /**
   * In seconds, while the times in the database are in milliseconds.
   */
  expiresIn: number;
}

/**
 * Only hashes are stored, so a token can be looked up by hashing it again but never read back from
 * the table.
 */
const hashOf = (token: string) => createHash('sha256').update(token).digest('hex');
const newToken = () => randomBytes(32).toString('base64url');

async function issuePair(db: Db, sub: string, family: string, predecessor: string | null, now: number) {
  const pair: TokenPair = { accessToken: newToken(), refreshToken: newToken(), expiresIn: ACCESS_SECONDS };
  await db
    .insertInto('session')
    .values({
      tokenHash: hashOf(pair.refreshToken),
      accessHash: hashOf(pair.accessToken),
      sub,
      family,
      predecessor,
      accessExpiresAt: now + ACCESS_SECONDS * 1000,
      expiresAt: now + REFRESH_MS,
    })
    .execute();
  return pair;
}

export const openSession = (db: Db, sub: string, now: number): Promise<TokenPair> =>
  issuePair(db, sub, randomUUID(), null, now);

/** Finds a refresh token's row with its family locked, so that a refresh can't slip past a revocation. */
async function lockSession(database: Database, tx: Db, refreshToken: string) {
  const query = tx.selectFrom('session').selectAll().where('tokenHash', '=', hashOf(refreshToken));
  const found = await query.executeTakeFirst();
  if (!found) return undefined;
  await database.lock(tx, `session:${found.family}`);
  // The family is known only after the first read, and the row may have been deleted while this
  // call waited for the lock. So it is read again.
  return query.executeTakeFirst();
}

/** The token stays valid until one of its successors is used: the answer may get lost on its way. */
export function refreshSession(database: Database, refreshToken: string, now: number) {
  return database.transaction(async (tx) => {
    const session = await lockSession(database, tx, refreshToken);
    if (!session || session.expiresAt <= now) return undefined;
    const { sub, family, tokenHash, predecessor } = session;
    if (predecessor) {
      // Using a token proves that its answer arrived. If A was refreshed twice and gave B and C,
      // using C deletes A and its sibling B, and C stays until its own successor is used. The
      // first token of a family has no predecessor and so nothing to clear.
      await tx
        .deleteFrom('session')
        .where('family', '=', family)
        .where('tokenHash', '!=', tokenHash)
        .where((row) => row.or([row('tokenHash', '=', predecessor), row('predecessor', '=', predecessor)]))
        .execute();
    }
    return { sub, pair: await issuePair(tx, sub, family, tokenHash, now) };
  });
}

/** Ends every token that stems from the same sign-in. */
export function revokeSession(database: Database, refreshToken: string): Promise<void> {
  return database.transaction(async (tx) => {
    const session = await lockSession(database, tx, refreshToken);
    if (session) await tx.deleteFrom('session').where('family', '=', session.family).execute();
  });
}

/**
 * The token is looked up anew on each call, so deleting a row ends its access token at once. A
 * session without an account row yields undefined.
 */
export function verifyAccessToken(db: Db, accessToken: string, now: number): Promise<Identity | undefined> {
  return db
    .selectFrom('session')
    .innerJoin('account', 'account.sub', 'session.sub')
    .select(['account.sub', 'provider', 'email', 'name', 'picture'])
    .where('accessHash', '=', hashOf(accessToken))
    .where('accessExpiresAt', '>', now)
    .executeTakeFirst();
}
