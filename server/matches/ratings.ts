import type { MatchResult } from '../../app/scripts/rules/wire/challenge';
import type { Database, Db } from '../database/database';
import { changeRating } from './rules/rating';
import { type ChallengeRecord, isHuman } from './rules/record';
import { memberIds } from './store';

/** A player may have finished another match while the room was waiting. */
export async function withCurrentRatings(tx: Db, record: ChallengeRecord): Promise<ChallengeRecord> {
  const accounts = await tx
    .selectFrom('account')
    .select(['sub', 'elo'])
    .where('sub', 'in', memberIds(record))
    .execute();
  const current = structuredClone(record);
  for (const card of [current.challenge.host, ...current.challenge.participants]) {
    card.elo = accounts.find(({ sub }) => sub === card.id)?.elo ?? card.elo;
  }
  return current;
}

/** Adds each change to the rating that the account has now, and notes in the standings what became of it. */
export async function creditRatings(database: Database, tx: Db, result: MatchResult): Promise<void> {
  // Always in one order, so that two results can't wait for each other.
  const standings = result.standings.filter(isHuman).sort((first, second) => (first.id < second.id ? -1 : 1));
  for (const standing of standings) {
    const query = tx
      .selectFrom('account')
      .select(['elo', 'eloUpdatedAt', 'ratedMatches'])
      .where('sub', '=', standing.id);
    const account = await database.forUpdate(query).executeTakeFirstOrThrow();
    Object.assign(standing, changeRating(account, standing.eloDelta, result.finishedAt));
    await tx
      .updateTable('account')
      .set({
        elo: standing.eloAfter,
        eloUpdatedAt: standing.eloUpdatedAt,
        ratedMatches: account.ratedMatches + 1,
      })
      .where('sub', '=', standing.id)
      .execute();
  }
}
