/** The pure steps of a challenge: each takes a record and gives the next one, and leaves the first as it was. */
import { isDeepStrictEqual } from 'node:util';
import type { ChallengeAction, MatchAction } from '../../../app/scripts/rules/wire/challenge';
import { forbidden } from '../../http/refusal';
import { endQuietly, type Leases, settleDeadlines } from './deadlines';
import { actInMatch } from './play';
import { type ChallengeRecord, isOpen, type LiveRank, type Moment, seatOf } from './record';
import { decideInRoom, type RoomDecision } from './room';

export type Step = Exclude<ChallengeAction, { action: 'create' }>;

const ROOM_DECISIONS: Readonly<Record<RoomDecision['action'], true>> = {
  accept: true,
  ready: true,
  unready: true,
  decline: true,
  leave: true,
  cancel: true,
  remove: true,
  configure: true,
  start: true,
  select_piece: true,
};

export const isMatchAction = (step: Step): step is MatchAction => !Object.hasOwn(ROOM_DECISIONS, step.action);

/** Gives the very same record when nothing changed, and raises the revision when clients can see the change. */
function revise(record: ChallengeRecord, change: (draft: ChallengeRecord) => void): ChallengeRecord {
  const draft = structuredClone(record);
  change(draft);
  if (!isDeepStrictEqual(draft.challenge, record.challenge)) draft.challenge.revision += 1;
  return isDeepStrictEqual(draft, record) ? record : draft;
}

/** Throws a `Refusal` when the player may not do that. */
export function applyAction(
  record: ChallengeRecord,
  playerId: string,
  step: Step,
  moment: Moment,
): ChallengeRecord {
  if (!record.seats.some(({ id }) => id === playerId)) throw forbidden();
  if (step.action === 'heartbeat') return record;
  return revise(record, (draft) => {
    if (isMatchAction(step)) actInMatch(draft, playerId, step, moment);
    else decideInRoom(draft, playerId, step, moment);
  });
}

export const applyTime = (record: ChallengeRecord, leases: Leases, moment: Moment): ChallengeRecord =>
  revise(record, (draft) => settleDeadlines(draft, leases, moment));

/** A page that was loaded anew cannot take up a match again. A room waits for it. */
export const applyReset = (record: ChallengeRecord, playerId: string): ChallengeRecord =>
  revise(record, (draft) => {
    if (draft.challenge.state !== 'waiting') seatOf(draft, playerId).hidden = true;
  });

/** The service was away until now, and may have missed what the players sent. */
export const applyReturn = (record: ChallengeRecord, now: number, forgivenUntil: number): ChallengeRecord =>
  revise(record, (draft) => {
    draft.interruptedAt = now;
    draft.forgivenUntil = Math.max(draft.forgivenUntil ?? 0, forgivenUntil);
  });

/** Who enters another room has left their co-op game behind. */
export const applyMovingOn = (record: ChallengeRecord, playerId: string, now: number): ChallengeRecord =>
  revise(record, (draft) => endQuietly(draft, playerId, now));

export const applyRanks = (record: ChallengeRecord, ranks: ReadonlyMap<string, LiveRank>): ChallengeRecord =>
  revise(record, (draft) => {
    if (!isOpen(draft.challenge)) return;
    for (const seat of draft.seats) {
      const rank = ranks.get(seat.id);
      if (rank && rank.at >= (seat.rank?.at ?? 0)) seat.rank = rank;
    }
  });
