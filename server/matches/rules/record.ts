import { isBotId } from '../../../app/scripts/rules/versus/versus-bots';
import type {
  Challenge,
  ChallengeErrorCode,
  Match,
  MatchPlayer,
  Participant,
} from '../../../app/scripts/rules/wire/challenge';
import { forbidden, Refusal } from '../../http/refusal';
import type { MatchTimings } from './timings';

/** The last that a player's socket told of their game. It only ever breaks ties. */
export interface LiveRank {
  score: number;
  health: number;
  at: number;
}

/** What the service knows of a player and shows to nobody. */
export interface Seat {
  id: string;
  guideSupported?: number;
  guideSeen?: number;
  /** When the last level was completed: between equal marks the earlier one wins. */
  markAt?: number;
  /** Of a loss that is being held, since the others' time may be up as well. */
  timedOutAt?: number;
  rank?: LiveRank;
  /** What the report of the loss told of the game: the last word, also where no ranks come through the socket. */
  lastRank?: Omit<LiveRank, 'at'>;
  /** A bot's score as its host reported it. */
  hostScore?: number;
  /** The player's page was loaded anew and knows this challenge no more. */
  hidden?: boolean;
  /** The co-op game is over for this player, which clients never report. */
  endedQuietly?: boolean;
}

export interface CourseWorld {
  id: number;
  levelCount: number;
}

/** A challenge as it is stored. */
export interface ChallengeRecord {
  challenge: Challenge;
  seats: Seat[];
  /** The worlds that can be played: the campaign's, or the community content's by their position. */
  course: CourseWorld[];
  /** When the preparation began, or the controls guide closed. */
  preparingSince?: number;
  /** A world has been launched: from here on, who goes loses. */
  played?: boolean;
  /** When the service came back from an absence during the match. */
  interruptedAt?: number;
  /** Until then, nobody loses for a broken connection. */
  forgivenUntil?: number;
  closedAt?: number;
}

export interface Lease {
  polledAt: number;
  beatAt: number;
}

/** All that a step takes from outside. */
export interface Moment {
  now: number;
  timings: MatchTimings;
  /** Uniform in [0, 1). */
  random(): number;
}

export const conflict = (code: ChallengeErrorCode, message: string) => new Refusal(409, code, message);

export const isOpen = ({ state }: Challenge): boolean => state === 'waiting' || state === 'started';
export const hasDeparted = ({ status }: Participant): boolean => status === 'declined' || status === 'left';
export const isAlive = ({ status }: MatchPlayer): boolean => status === 'alive';
export const isHuman = ({ id }: { id: string }): boolean => !isBotId(id);
export const isRace = ({ world }: Match): boolean => world.mode === 'campaign_race';
export const livingPlayers = (match: Match): MatchPlayer[] => match.players.filter(isAlive);

export const findPlayer = ({ match }: Challenge, id: string): MatchPlayer | undefined =>
  match?.players.find((player) => player.id === id);

export function seatOf({ seats }: ChallengeRecord, id: string): Seat {
  const seat = seats.find((candidate) => candidate.id === id);
  if (!seat) throw forbidden();
  return seat;
}

export const drawFrom = <T>(options: readonly T[], { random }: Moment): T | undefined =>
  options[Math.floor(random() * options.length)];

export function closeChallenge(record: ChallengeRecord, state: 'finished' | 'cancelled', now: number): void {
  record.challenge.state = state;
  record.closedAt = now;
}

/** Whether the challenge belongs into the player's inbox. */
export function isListedFor(record: ChallengeRecord, id: string): boolean {
  const { hidden, endedQuietly } = seatOf(record, id);
  return !hidden && !endedQuietly && record.challenge.roster.includes(id);
}

/** Whether the match keeps the player from another one. A co-op game is over as soon as it is for either. */
export function isEngaged(record: ChallengeRecord, id: string): boolean {
  const player = findPlayer(record.challenge, id);
  if (record.challenge.state !== 'started' || !player || !isAlive(player)) return false;
  return !record.seats.some((seat) => seat.endedQuietly);
}

/** A connection may have broken because the service was away. */
export const isForgiven = (
  { forgivenUntil = -Infinity, challenge }: ChallengeRecord,
  { now }: Moment,
): boolean => challenge.gameMode === 'versus' && now < forgivenUntil;

export function snapshotFor({ challenge }: ChallengeRecord, id: string): Challenge {
  if (!challenge.clearSelection || challenge.host.id === id) return challenge;
  return { ...challenge, clearSelection: false };
}

const PICTURES_MS = 30_000;

/** For the inbox, where a closed one stays for minutes. By then every page has its pictures, which may be large. */
export function listedSnapshotFor(record: ChallengeRecord, id: string, now: number): Challenge {
  const snapshot = snapshotFor(record, id);
  if (now < (record.closedAt ?? now) + PICTURES_MS) return snapshot;
  const { host, participants } = snapshot;
  return {
    ...snapshot,
    host: { ...host, avatar: '' },
    participants: participants.map((guest) => ({ ...guest, avatar: '' })),
  };
}
