/*
 * Keeps the times at which each member of a challenge last asked for the inbox and last sent a
 * heartbeat. Signs are noted through createRenewals and written by flush, while findDue and
 * readLeases look at the table alone and may miss what hasn't been written yet.
 */
import { sql } from 'kysely';
import type { Db } from '../database/database';
import { createRenewals } from '../database/renewals';
import type { Leases } from './rules/deadlines';
import type { MatchTimings } from './rules/timings';

interface Member {
  challengeId: string;
  sub: string;
}

export interface LeaseBook {
  notePoll(member: Member, now: number): void;
  noteBeat(member: Member, now: number): void;
  flush(): Promise<void>;
  /** Nobody could renew while the service was away. */
  renewAll(now: number): Promise<unknown>;
  /** The challenges with a deadline or a lease that has run out. */
  findDue(now: number): Promise<string[]>;
}

export async function readLeases(db: Db, challengeId: string): Promise<Leases> {
  const rows = await db
    .selectFrom('challenge_member')
    .selectAll()
    .where('challengeId', '=', challengeId)
    .execute();
  return new Map(rows.map(({ sub, lastPoll, lastBeat }) => [sub, { polledAt: lastPoll, beatAt: lastBeat }]));
}

export function createLeaseBook(db: Db, timings: MatchTimings): LeaseBook {
  // The last condition keeps a time from moving backwards. The challenge ids alone would match too
  // much: for a in c1 and b in c2 they also admit b in c1, which the joined keys c1a and c2b rule
  // out.
  const renewalsOf = (column: 'lastPoll' | 'lastBeat') =>
    createRenewals<Member>(timings.sweepMs, (members, time) =>
      db
        .updateTable('challenge_member')
        .set(column, time)
        .where(
          'challengeId',
          'in',
          members.map(({ challengeId }) => challengeId),
        )
        .where(
          sql`"challengeId" || "sub"`,
          'in',
          members.map(({ challengeId, sub }) => challengeId + sub),
        )
        .where(column, '<', time)
        .execute(),
    );
  const polls = renewalsOf('lastPoll');
  const beats = renewalsOf('lastBeat');
  const members = db.selectFrom('challenge_member').select('challengeId as id');

  return {
    notePoll: polls.note,
    noteBeat: beats.note,
    async flush() {
      await beats.flush();
      await polls.flush();
    },
    // Sets both times, since silence in co-op is judged by the two together.
    renewAll: (now) =>
      db
        .updateTable('challenge_member')
        .set({ lastPoll: now, lastBeat: now })
        .where('awaited', 'in', ['poll', 'beat'])
        .execute(),
    async findDue(now) {
      // The union yields an id once even if several reasons apply. With a beatLeaseMs of 10,000, a
      // lastBeat of 5,000 is due from 15,000 on.
      const due = await db
        .selectFrom('challenge')
        .select('id')
        .where('dueAt', '<=', now)
        .union(members.where('awaited', '=', 'poll').where('lastPoll', '<=', now - timings.roomLeaseMs))
        .union(members.where('awaited', '=', 'beat').where('lastBeat', '<=', now - timings.beatLeaseMs))
        .execute();
      return due.map(({ id }) => id);
    },
  };
}
