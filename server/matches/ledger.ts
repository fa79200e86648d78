/*
 * Changes stored challenges under a row lock and tells the members afterwards. Within one
 * transaction, change merges in the ranks that the relay holds, runs the caller's step, credits
 * the ratings if a rated match has just ended, and writes the record. publish follows once that is
 * committed, so a change that fails is not announced.
 */
import type { Db } from '../database/database';
import { notFound } from '../http/refusal';
import type { Relay } from '../realtime/relay';
import type { Services } from '../services';
import { creditRatings } from './ratings';
import type { ChallengeRecord, Moment } from './rules/record';
import type { MatchTimings } from './rules/timings';
import { applyRanks } from './rules/transition';
import { memberIds, recordOf, relayedMatchOf, selectChallenge, updateChallenge } from './store';

/**
 * A changed record has to be a new object: change compares by identity, and one that was altered
 * in place would not be stored.
 */
type Change = (record: ChallengeRecord, moment: Moment, tx: Db) => ChallengeRecord | Promise<ChallengeRecord>;

/** Where the pure steps meet the database and the sockets. */
export interface Ledger {
  moment(): Moment;
  /** One change at a time for each challenge: holds its row, commits, and then tells the members. */
  change(id: string, step: Change): Promise<ChallengeRecord>;
  publish(after: ChallengeRecord, before?: ChallengeRecord): void;
}

const countTimeouts = (record?: ChallengeRecord): number =>
  record?.seats.filter(({ timedOutAt }) => timedOutAt !== undefined).length ?? 0;

export function createLedger(
  { database, clock, random }: Services,
  timings: MatchTimings,
  relay: Relay,
): Ledger {
  const moment = (): Moment => ({ now: clock(), timings, random });

  function publish(after: ChallengeRecord, before?: ChallengeRecord): void {
    const isVisible = after.challenge.revision !== before?.challenge.revision;
    const match = relayedMatchOf(after);
    if (match && isVisible) relay.announce(match);
    // The members from before the change are told, so that somebody who has just left hears of it
    // too.
    if (isVisible) relay.notify(memberIds(before ?? after), { type: 'challenge.changed' });
    // While the timeouts are held, every process has time to hand in the health that will decide.
    if (countTimeouts(after) > countTimeouts(before)) relay.gatherRanks(after.challenge.id);
  }

  async function change(id: string, step: Change): Promise<ChallengeRecord> {
    const [before, after] = await database.transaction(async (tx) => {
      const row = await database.forUpdate(selectChallenge(tx, id)).executeTakeFirst();
      if (!row) throw notFound('CHALLENGE_NOT_FOUND');
      const stored = recordOf(row);
      const now = moment();
      const next = await step(applyRanks(stored, relay.ranksOf(id)), now, tx);
      const result = next.challenge.match?.result;
      // Credited only while the stored record has no result, so later changes don't add the points
      // again. It must precede updateChallenge, because creditRatings writes the new ratings into
      // the standings that are stored there.
      if (result?.rated && !stored.challenge.match?.result) await creditRatings(database, tx, result);
      if (next !== stored) await updateChallenge(tx, stored, next, now);
      return [stored, next];
    });
    publish(after, before);
    return after;
  }

  return { moment, change, publish };
}
