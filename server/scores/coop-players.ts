import type { Db } from '../database/database';
import type { ChallengeRecord } from '../matches/rules/record';

/** A record that was queued offline may come some matches late. */
const MATCHES_SEARCHED = 50;

/** The two who played the player's latest co-op match. */
export async function latestCoopPlayers(db: Db, sub: string) {
  const rows = await db
    .selectFrom('challenge_member')
    .innerJoin('challenge', 'challenge.id', 'challenge_member.challengeId')
    .select('challenge.document')
    .where('challenge_member.sub', '=', sub)
    .orderBy('challenge.createdAt', 'desc')
    .limit(MATCHES_SEARCHED)
    .execute();
  return rows
    .map(({ document }): ChallengeRecord => JSON.parse(document))
    .map(({ challenge }) => challenge)
    .find(({ gameMode, match, roster }) => gameMode === 'coop' && match && roster.includes(sub))
    ?.roster.map((userSub) => ({ userSub }));
}
