/*
 * Stores a challenge as one JSON document, beside columns derived from it for queries to filter
 * on, and a member row for each human seat. The player's lists start from the member rows, join
 * the challenge and parse its document. Inserting and updating derive the columns anew and then
 * bring the member rows into line. Neither opens a transaction, so the caller has to pass one, or
 * a failure between two statements leaves the tables apart.
 */
import type { Db } from '../database/database';
import type { RelayedMatch } from '../realtime/routing';
import { awaitedSign, nextDeadline } from './rules/deadlines';
import { type ChallengeRecord, isHuman, isListedFor } from './rules/record';
import type { MatchTimings } from './rules/timings';

/** A page sends a heartbeat every ten seconds. */
const STILL_THERE_MS = 15_000;

/**
 * The parsed text is taken for a record without a check, so new code has to cope with documents
 * that were stored in an older shape.
 */
export const recordOf = ({ document }: { document: string }): ChallengeRecord => JSON.parse(document);

export const selectChallenge = (db: Db, id: string) =>
  db.selectFrom('challenge').select('document').where('id', '=', id);

export async function readChallenge(db: Db, id: string): Promise<ChallengeRecord | undefined> {
  const row = await selectChallenge(db, id).executeTakeFirst();
  return row && recordOf(row);
}

const selectOwn = (db: Db, sub: string) =>
  db
    .selectFrom('challenge_member')
    .innerJoin('challenge', 'challenge.id', 'challenge_member.challengeId')
    .select('document')
    .where('sub', '=', sub);

/** The player's challenges that are open or were closed after that time, newest first. */
export async function readListed(db: Db, sub: string, closedAfter: number): Promise<ChallengeRecord[]> {
  // A null finishedAt marks an open challenge. It needs its own condition because in SQL a
  // comparison with null doesn't hold.
  const rows = await selectOwn(db, sub)
    .where('hidden', '=', 0)
    .where((row) => row.or([row('finishedAt', 'is', null), row('finishedAt', '>', closedAfter)]))
    .orderBy('createdAt', 'desc')
    .execute();
  return rows.map(recordOf);
}

/**
 * The player's challenges that are open, with those that were closed after that time if one is given. A second window
 * hides a match that the first one still plays.
 */
export async function readOpen(
  db: Db,
  sub: string,
  now: number,
  closedAfter = Number.MAX_SAFE_INTEGER,
): Promise<ChallengeRecord[]> {
  // With the default closedAfter no real time is greater, so closed challenges drop out. A hidden
  // row still counts while its last beat is under 15 seconds old: at now = 100000, a beat at 85001
  // counts and one at 85000 doesn't.
  const rows = await selectOwn(db, sub)
    .where((row) => row.or([row('finishedAt', 'is', null), row('finishedAt', '>', closedAfter)]))
    .where((row) => row.or([row('hidden', '=', 0), row('lastBeat', '>', now - STILL_THERE_MS)]))
    .execute();
  return rows.map(recordOf);
}

/**
 * Closed and hidden rooms count too, so calling a room off doesn't lower the number while its rows
 * exist.
 */
export async function countHosted(db: Db, sub: string, openedAfter: number): Promise<number> {
  const { rooms } = await db
    .selectFrom('challenge_member')
    .innerJoin('challenge', 'challenge.id', 'challenge_member.challengeId')
    .select(({ fn }) => fn.countAll<number>().as('rooms'))
    .where('sub', '=', sub)
    .where('role', '=', 'host')
    .where('createdAt', '>', openedAfter)
    .executeTakeFirstOrThrow();
  // The type argument of countAll converts nothing, and the PostgreSQL driver returns a bigint
  // count as a string.
  return Number(rooms);
}

/**
 * Gives undefined as long as the challenge has no match; any state other than started counts as
 * over.
 */
export function relayedMatchOf({ challenge }: ChallengeRecord): RelayedMatch | undefined {
  const { id, revision, host, roster, state, match } = challenge;
  return (
    match && { id, revision, round: match.world.round, hostId: host.id, roster, over: state !== 'started' }
  );
}

export async function readRunningMatches(db: Db): Promise<RelayedMatch[]> {
  const rows = await db.selectFrom('challenge').select('document').where('finishedAt', 'is', null).execute();
  // An undefined result becomes an empty array, which flatMap drops, so rooms without a match are
  // left out.
  return rows.flatMap((row) => relayedMatchOf(recordOf(row)) ?? []);
}

/**
 * Bots are left out and therefore get no member row; without a record the list is empty.
 */
export const memberIds = (record?: ChallengeRecord): string[] =>
  record?.seats.filter(isHuman).map(({ id }) => id) ?? [];

const standingOf = (record: ChallengeRecord, sub: string) => ({
  hidden: Number(!isListedFor(record, sub)),
  awaited: awaitedSign(record, sub),
});

/**
 * Goes through the members of the earlier record, so it deletes or updates rows but adds none;
 * those are made in insertChallenge.
 */
async function writeMembers(
  tx: Db,
  before: ChallengeRecord,
  after: ChallengeRecord,
  now: number,
): Promise<void> {
  const challengeId = after.challenge.id;
  for (const sub of memberIds(before)) {
    if (!memberIds(after).includes(sub)) {
      await tx
        .deleteFrom('challenge_member')
        .where('challengeId', '=', challengeId)
        .where('sub', '=', sub)
        .execute();
      continue;
    }
    const [was, is] = [standingOf(before, sub), standingOf(after, sub)];
    if (was.hidden === is.hidden && was.awaited === is.awaited) continue;
    // A change of the awaited sign starts both times again at now, so that the player isn't
    // measured by a time from before it. A change of hidden alone leaves them as they are.
    await tx
      .updateTable('challenge_member')
      .set(was.awaited === is.awaited ? is : { ...is, lastPoll: now, lastBeat: now })
      .where('challengeId', '=', challengeId)
      .where('sub', '=', sub)
      .execute();
  }
}

const columnsOf = (record: ChallengeRecord, timings: MatchTimings) => ({
  state: record.challenge.state,
  revision: record.challenge.revision,
  document: JSON.stringify(record),
  dueAt: nextDeadline(record, timings),
  finishedAt: record.closedAt ?? null,
});

export async function insertChallenge(tx: Db, record: ChallengeRecord, timings: MatchTimings): Promise<void> {
  const { id, createdAt, host } = record.challenge;
  await tx
    .insertInto('challenge')
    .values({ id, createdAt, ...columnsOf(record, timings) })
    .execute();
  const members = memberIds(record).map((sub) => ({
    challengeId: id,
    sub,
    role: sub === host.id ? 'host' : 'guest',
    lastPoll: createdAt,
    lastBeat: createdAt,
    ...standingOf(record, sub),
  }));
  await tx.insertInto('challenge_member').values(members).execute();
}

/**
 * The earlier record must be what the tables still hold, since a member row is written only where
 * the two records differ.
 */
export async function updateChallenge(
  tx: Db,
  before: ChallengeRecord,
  after: ChallengeRecord,
  { now, timings }: { now: number; timings: MatchTimings },
): Promise<void> {
  await tx
    .updateTable('challenge')
    .set(columnsOf(after, timings))
    .where('id', '=', after.challenge.id)
    .execute();
  await writeMembers(tx, before, after, now);
}

/** Who is who in a match may be asked later; what was called off is only in the way. */
export async function clearChallenges(
  tx: Db,
  finishedBefore: number,
  cancelledBefore: number,
): Promise<void> {
  // Open challenges have a null finishedAt and don't match. With finishedBefore 100 and
  // cancelledBefore 500, one closed at 300 goes if it was cancelled and stays if it was played; at
  // 50 both go.
  const old = tx
    .selectFrom('challenge')
    .select('id')
    .where('finishedAt', '<', cancelledBefore)
    .where((row) => row.or([row('state', '=', 'cancelled'), row('finishedAt', '<', finishedBefore)]));
  // The members go first: both statements run the subquery on the challenge table, which would
  // find nothing once the challenges are deleted.
  await tx.deleteFrom('challenge_member').where('challengeId', 'in', old).execute();
  await tx.deleteFrom('challenge').where('id', 'in', old).execute();
}
