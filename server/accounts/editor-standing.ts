/*
 * Works out whether a player may use the editor, from two sources: the accepted terms, kept as
 * JSON with the account, and the strikes, kept as rows that expire. The two are reported
 * separately, and neither function looks at the other's result. Times come in as milliseconds and
 * are stored so for strikes, while the answers give epoch seconds.
 */
import { randomUUID } from 'node:crypto';
import { EDITOR_TERMS_EDITION } from '../../app/scripts/rules/worlds/editor-terms-edition';
import type { Db } from '../database/database';
import type { Account } from './accounts';

export const EDITOR_TERMS = EDITOR_TERMS_EDITION;
const MAX_STRIKES = 3;
const STRIKE_MONTHS = 3;

export interface TermsAcceptance {
  version: string;
  termsUpdatedAt: string;
  acceptedAt: string;
  acceptedAtEpoch: number;
}

const toSeconds = (ms: number) => Math.floor(ms / 1000);

export const termsAcceptedAt = (now: number): TermsAcceptance => ({
  version: EDITOR_TERMS.version,
  termsUpdatedAt: EDITOR_TERMS.updatedAt,
  acceptedAt: new Date(now).toISOString(),
  acceptedAtEpoch: toSeconds(now),
});

/**
 * An acceptance counts only if both the version and the update date match the present terms. Null
 * reads as an empty object, which gives `accepted: false` and blank fields.
 */
export function editorTermsStatus({ editorTerms }: Pick<Account, 'editorTerms'>) {
  const acceptance: Partial<TermsAcceptance> = JSON.parse(editorTerms ?? '{}');
  return {
    requiredVersion: EDITOR_TERMS.version,
    updatedAt: EDITOR_TERMS.updatedAt,
    accepted:
      acceptance.version === EDITOR_TERMS.version && acceptance.termsUpdatedAt === EDITOR_TERMS.updatedAt,
    acceptedVersion: acceptance.version ?? '',
    acceptedTermsUpdatedAt: acceptance.termsUpdatedAt ?? '',
    acceptedAt: acceptance.acceptedAt ?? '',
    acceptedAtEpoch: acceptance.acceptedAtEpoch ?? 0,
  };
}

/** The player's strikes and what follows from them. Its times are epoch seconds. */
export async function readEditorAccess(
  db: Db,
  { sub, isAdmin }: { sub: string; isAdmin: boolean },
  now: number,
) {
  // A strike that expires exactly at `now` no longer counts. The ascending order is what the
  // choice of the blocking strike below rests on.
  const strikes = await db
    .selectFrom('strike')
    .select(['reasonCode', 'at', 'expiresAt'])
    .where('sub', '=', sub)
    .where('expiresAt', '>', now)
    .orderBy('expiresAt')
    .execute();
  // The third strike from the end decides. Of five that expire on days 1 to 5 it is the one of day
  // 3: after it two are left, and access returns. With fewer than three, `at` gives undefined and
  // nothing blocks. An administrator is never blocked, but the strikes are still listed.
  const blocking = isAdmin ? undefined : strikes.at(-MAX_STRIKES);
  return {
    canAccessEditor: !blocking,
    activeStrikes: strikes.length,
    maxStrikes: MAX_STRIKES,
    blockedUntil: toSeconds(blocking?.expiresAt ?? 0),
    strikes: strikes.map(({ reasonCode, at, expiresAt }) => ({
      reasonCode,
      at: toSeconds(at),
      expiresAt: toSeconds(expiresAt),
    })),
  };
}

export async function addStrike(db: Db, sub: string, reasonCode: string, now: number): Promise<void> {
  const end = new Date(now);
  // Calendar months in UTC, so the server's time zone has no influence. A day that the target
  // month lacks runs over: 30 November leads to 1 or 2 March.
  end.setUTCMonth(end.getUTCMonth() + STRIKE_MONTHS);
  await db
    .insertInto('strike')
    .values({ id: randomUUID(), sub, reasonCode, at: now, expiresAt: end.getTime() })
    .execute();
}
