/*
 * Joins the pure rules in ./rules with the database, the relay and the timers to run rooms and
 * matches. Changes to a stored challenge are made through ledger.change, which locks the row,
 * applies a step and then tells the members; create inserts its record instead and so publishes it
 * itself. Signs of life from inbox and act only go into the lease book, and sweep writes them down
 * and settles what has run out of time. Whoever enters a room is moved out of co-op matches and
 * other rooms by further changes, each in its own transaction.
 */
import { setImmediate } from 'node:timers/promises';
import type { Challenge, ChallengeInbox } from '../../app/scripts/rules/wire/challenge';
import type { Db } from '../database/database';
import { forbidden, notFound, tryAgain } from '../http/refusal';
import type { Relay } from '../realtime/relay';
import type { Services } from '../services';
import { createAbsenceWatch } from './absence';
import { contentChanged, isContentUnchanged } from './content';
import { noteDeserter } from './grace';
import { allowedPiece, type CreateAction, prepareInvitation } from './invitation';
import { createLeaseBook, readLeases } from './leases';
import { createLedger } from './ledger';
import { withCurrentRatings } from './ratings';
import {
  type ChallengeRecord,
  conflict,
  isEngaged,
  isOpen,
  listedSnapshotFor,
  type Moment,
  snapshotFor,
} from './rules/record';
import { openRoom } from './rules/room';
import type { MatchTimings } from './rules/timings';
import {
  applyAction,
  applyMovingOn,
  applyReset,
  applyTime,
  isMatchAction,
  type Step,
} from './rules/transition';
import {
  clearChallenges,
  countHosted,
  insertChallenge,
  readChallenge,
  readListed,
  readOpen,
  relayedMatchOf,
} from './store';

const HOUR_MS = 60 * 60 * 1000;
const KEPT_MS = 30 * 24 * HOUR_MS;
/** That one host opens before the first leaves the inboxes: whoever was invited fetches all of them each time. */
const MAX_ROOMS = 50;

export interface Challenges {
  inbox(sub: string): Promise<Omit<ChallengeInbox, 'serverTimeMs'>>;
  /** Hides all but the player's waiting rooms, and answers the ids. */
  reset(sub: string): Promise<string[]>;
  /** A repeat answers the same challenge. */
  create(sub: string, id: string, action: CreateAction): Promise<Challenge>;
  act(sub: string, id: string, step: Step): Promise<Challenge>;
  /** Stores the ranks that came through this process. */
  saveRanks(id: string): Promise<unknown>;
}

export const busy = () => conflict('CHALLENGE_ACTIVE', 'You already have a challenge.');

/**
 * Steps that commit a player to a room; while it waits, act lets them through only if
 * refuseWhilePlaying finds no versus match.
 */
const isEntry = ({ action }: Step): boolean => action === 'accept' || action === 'ready';

const isRunningCoop = ({ challenge }: ChallengeRecord): boolean =>
  challenge.state === 'started' && challenge.gameMode === 'coop';

/**
 * In a waiting room only the host counts as occupied: a guest may still open a room of their own,
 * and leaveOtherRooms then takes them out of the first. Past waiting, isEngaged decides for host
 * and guests alike.
 */
const isOccupiedBy = (record: ChallengeRecord, sub: string): boolean =>
  record.challenge.state === 'waiting' ? record.challenge.host.id === sub : isEngaged(record, sub);

/**
 * A pending invitation is no seat, so it survives when the player enters another room. The host
 * isn't among the participants and counts as seated for as long as the room waits.
 */
const isSeatedIn = ({ challenge: { state, participants } }: ChallengeRecord, sub: string): boolean =>
  state === 'waiting' && !participants.some(({ id, status }) => id === sub && status === 'pending');

export async function createChallenges(
  services: Services,
  timings: MatchTimings,
  relay: Relay,
): Promise<Challenges> {
  const { database, db, clock, log, every } = services;
  const ledger = createLedger(services, timings, relay);
  const leases = createLeaseBook(db, timings);
  const absence = createAbsenceWatch(services, timings, leases, relay);
  const readInbox = (sub: string) => readListed(db, sub, clock() - timings.inboxMs);

  // Flush has to come before findDue, or players whose signs of life are still in memory would
  // look silent. The time is read once, before the flush, and replaces the ledger's own in each
  // change: with a later clock, a lease could seem to have run out although its renewal was noted
  // after the flush.
  async function sweep(): Promise<void> {
    await absence.end();
    const now = clock();
    await leases.flush();
    const due = await leases.findDue(now);
    absence.noteSweep(now);
    // Each challenge settles in a transaction of its own and a failure is only logged, so one that
    // can't be settled doesn't hold up the rest.
    for (const id of due) {
      await ledger
        .change(id, async (record, moment, tx) =>
          applyTime(record, await readLeases(tx, id), { ...moment, now }),
        )
        .catch((error) => log.error(error, `The challenge ${id} was not settled`));
      // SQLite answers without ever letting the sockets have their turn.
      await setImmediate();
    }
  }

  async function leaveCoopBehind(sub: string): Promise<void> {
    for (const { challenge } of (await readOpen(db, sub, clock())).filter(isRunningCoop)) {
      await ledger.change(challenge.id, (record, { now }) => applyMovingOn(record, sub, now));
    }
  }

  /** Nobody plays two matches: one of them would be lost by silence. */
  async function refuseWhilePlaying(tx: Db, sub: string): Promise<void> {
    // Only versus matches count. A co-op match doesn't stand in the way, because act calls
    // leaveCoopBehind after an accept.
    const open = await readOpen(tx, sub, clock());
    if (open.some((record) => record.challenge.gameMode === 'versus' && isEngaged(record, sub))) throw busy();
  }

  /** Nobody sits in two rooms: the match of one would start without a player of the other. */
  async function leaveOtherRooms(sub: string, enteredId: string): Promise<void> {
    // The list is read without a lock, so isSeatedIn is asked again on the locked record: the room
    // may have started by then, and returning the record as it is leaves the match alone. A host
    // cancels the whole room, a guest merely leaves it.
    for (const { challenge } of await readListed(db, sub, clock())) {
      if (challenge.id === enteredId) continue;
      const action = challenge.host.id === sub ? 'cancel' : 'leave';
      await ledger.change(challenge.id, (record, moment) =>
        isSeatedIn(record, sub) ? applyAction(record, sub, { action }, moment) : record,
      );
    }
  }

  function track(record: ChallengeRecord): void {
    const match = relayedMatchOf(record);
    if (match) relay.track(match);
  }

  // The timers are registered only once this has finished, so no sweep of this process runs before
  // it.
  await absence.end();
  every(timings.sweepMs, sweep);
  every(HOUR_MS, () =>
    database.transaction((tx) => clearChallenges(tx, clock() - KEPT_MS, clock() - HOUR_MS)),
  );

  return {
    async inbox(sub) {
      const records = await readInbox(sub);
      for (const record of records) {
        const { id: challengeId, state } = record.challenge;
        // An inbox request counts as a sign of life in waiting rooms and co-op matches. In versus
        // only heartbeats do, so an open inbox can't keep a silent player in the match.
        if (state === 'waiting' || isRunningCoop(record)) leases.notePoll({ challengeId, sub }, clock());
        track(record);
      }
      const snapshots = records.map((record) => listedSnapshotFor(record, sub, clock()));
      const own = snapshots.filter(({ host }) => host.id === sub);
      // An open room of the player's own goes first, then the first of their others. With a closed
      // A and an open B, B is hosted and A ends up among the incoming, since only the one chosen
      // object is filtered out.
      const hosted = own.find(isOpen) ?? own[0] ?? null;
      return { hosted, incoming: snapshots.filter((snapshot) => snapshot !== hosted) };
    },

    async reset(sub) {
      const past = (await readInbox(sub)).filter(({ challenge }) => challenge.state !== 'waiting');
      for (const { challenge } of past)
        await ledger.change(challenge.id, (record) => applyReset(record, sub));
      return past.map(({ challenge }) => challenge.id);
    },

    async create(sub, id, action) {
      // Only for an id that isn't stored yet: a repeated request must not pull the player out of a
      // co-op match begun since. It has to precede the transaction, where a match the player is
      // still engaged in leads to busy.
      if (!(await readChallenge(db, id))) await leaveCoopBehind(sub);
      const { record, isNew } = await database.transaction(async (tx) => {
        // The first lock makes one player's creations wait for each other, so two at once can't
        // both pass the checks below. The second guards an id for which there may be no row to
        // lock yet.
        await database.lock(tx, `rooms:${sub}`);
        await database.lock(tx, `challenge:${id}`);
        const known = await readChallenge(tx, id);
        if (known && known.challenge.host.id !== sub) throw forbidden();
        if (known) return { record: known, isNew: false };
        const now = clock();
        if ((await readOpen(tx, sub, now)).some((other) => isOccupiedBy(other, sub))) throw busy();
        if ((await countHosted(tx, sub, now - timings.inboxMs)) >= MAX_ROOMS) throw tryAgain();
        const opened = openRoom(await prepareInvitation(tx, id, sub, action, now), now);
        await insertChallenge(tx, opened, timings);
        return { record: opened, isNew: true };
      });
      if (isNew) {
        // Published only after the commit, or members would be told of a room they can't read yet.
        ledger.publish(record);
        await leaveOtherRooms(sub, id);
      }
      return record.challenge;
    },

    async act(sub, id, wished) {
      await absence.end();
      const record = await readChallenge(db, id);
      if (!record) throw notFound('CHALLENGE_NOT_FOUND');
      const hasPiece = 'piece' in wished && wished.piece !== undefined;
      const step = hasPiece ? { ...wished, piece: await allowedPiece(db, sub, wished.piece) } : wished;
      const take = (held: ChallengeRecord, moment: Moment): ChallengeRecord => {
        const next = applyAction(held, sub, step, moment);
        // Whoever lost the line says so with every heartbeat, and waits for the result.
        return step.action === 'forfeit' && step.cause === 'abandon' ? noteDeserter(next, sub) : next;
      };
      // Most requests are heartbeats and repeats, which need neither the row's lock nor a commit.
      const changes = take(record, ledger.moment()) !== record;
      // Noted even when the step changes nothing, since a plain heartbeat matters only for its
      // lease.
      if (isMatchAction(step)) leases.noteBeat({ challengeId: id, sub }, clock());
      if (!changes) return snapshotFor(record, sub);
      const changed = await ledger.change(id, async (held, moment, tx) => {
        if (isEntry(step) && held.challenge.state === 'waiting') await refuseWhilePlaying(tx, sub);
        if (step.action !== 'start') return take(held, moment);
        const started = take(await withCurrentRatings(tx, held), moment);
        // The content is compared only while the room still waits; a match that began in the
        // meantime goes on whatever became of its worlds.
        if (held.challenge.state !== 'waiting' || (await isContentUnchanged(tx, held.challenge)))
          return started;
        // It could never be started again, and would keep its host from opening another.
        return applyAction(held, sub, { action: 'cancel' }, moment);
      });
      // Thrown only after the commit: from inside the step it would roll back the cancellation as
      // well.
      if (step.action === 'start' && changed.challenge.state === 'cancelled') throw contentChanged();
      if (step.action === 'accept') {
        await leaveCoopBehind(sub);
        await leaveOtherRooms(sub, id);
      }
      return snapshotFor(changed, sub);
    },

    // The step does nothing, for ledger.change itself merges the relay's ranks into the record
    // before calling it, and stores the record if that gave a new one.
    saveRanks: (id) => ledger.change(id, (record) => record),
  };
}
