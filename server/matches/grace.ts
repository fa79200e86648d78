import { type ChallengeRecord, findPlayer, isAlive, seatOf } from './rules/record';

/** As long as a player may need to read the result. */
export const RESULT_MS = 30_000;

/** The stored form of a match that somebody left for good while others played on. The rules never ask for it. */
interface DesertedRecord extends ChallengeRecord {
  deserters?: string[];
}

/** Who has died and then gives up changes nothing in the match, but has no more business in it. */
export function noteDeserter(record: DesertedRecord, sub: string): DesertedRecord {
  const { deserters = [], challenge } = record;
  if (challenge.state !== 'started' || deserters.includes(sub)) return record;
  return { ...record, deserters: [...deserters, sub] };
}

export const isPlayingIn = ({ challenge }: ChallengeRecord, sub: string): boolean => {
  const player = findPlayer(challenge, sub);
  return challenge.state === 'started' && player !== undefined && isAlive(player);
};

/** Whether the player, who was signed in when the match began, still plays it or waits for its result. */
export function isSeenThrough(record: DesertedRecord, sub: string, signedInUntil: number): boolean {
  const { challenge, deserters } = record;
  const player = findPlayer(challenge, sub);
  if (!player || (challenge.startedAt ?? 0) > signedInUntil) return false;
  return player.reason !== 'abandon' && !seatOf(record, sub).endedQuietly && !deserters?.includes(sub);
}
