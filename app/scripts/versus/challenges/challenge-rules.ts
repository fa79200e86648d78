/** What a snapshot means for one player. */
import { isRecord } from '../../rules/is-record';
import type {
  Challenge,
  ChallengeContent,
  ChallengeContentWorld,
  Participant,
  ParticipantStatus,
  PlayerCard,
} from '../../rules/wire/challenge';
import type { ChallengeTextKey } from './challenge-text';

type Held = Challenge | null | undefined;

/**
 * Checks the outer shape alone: a truthy id, a whole-number revision, a host that is a record and
 * a list of participants. What stands inside the host, the list or the match is not looked at.
 */
export const isSnapshot = (value: unknown): value is Challenge =>
  isRecord(value) &&
  Boolean(value.id) &&
  Number.isSafeInteger(value.revision) &&
  isRecord(value.host) &&
  Array.isArray(value.participants);

export const membersOf = (challenge: Challenge): PlayerCard[] => [challenge.host, ...challenge.participants];

/**
 * Searches the participants and not the host, so a host who is not listed there has no status, and
 * nobody has one when the challenge is missing.
 */
export const statusOf = (challenge: Held, playerId: string | null): ParticipantStatus | undefined =>
  challenge?.participants.find(({ id }) => id === playerId)?.status;

export const hasJoined = (status?: ParticipantStatus): boolean => status === 'accepted' || status === 'ready';

export const hasDeparted = (status?: ParticipantStatus): boolean =>
  status === 'declined' || status === 'left';

/** While the host still sets the rules, a guest who has accepted counts as ready. */
export const isEligible = ({ preflight }: Challenge, { status }: Participant): boolean =>
  status === 'ready' || (preflight && status === 'accepted');

export function canStart(room: Challenge): boolean {
  const guests = room.participants.filter(({ status }) => !hasDeparted(status));
  // The length is asked for because every() holds for an empty list: a room whose guests have all
  // declined or left would otherwise be allowed to start.
  return guests.length > 0 && guests.every((guest) => isEligible(room, guest));
}

export const awaitsReply = (challenge: Held, playerId: string | null): boolean =>
  challenge?.state === 'waiting' && statusOf(challenge, playerId) === 'pending';

export const waitsInRoom = (challenge: Held, playerId: string | null): boolean =>
  challenge?.state === 'waiting' && hasJoined(statusOf(challenge, playerId));

export const isPreaccepted = (challenge: Held): boolean =>
  Boolean(challenge?.preflight && challenge.participants.some(({ status }) => status === 'accepted'));

export const holdsGoldPiece = (challenge: Held, playerId: string | null): boolean =>
  Boolean(
    challenge &&
      membersOf(challenge).some(
        ({ id, piece }) => id === playerId && (piece === 'king' || piece === 'queen'),
      ),
  );

/** One world of a community campaign, to be named and pictured by itself. */
export const contentOfWorld = (world: ChallengeContentWorld): ChallengeContent => ({
  type: 'world',
  id: world.worldId,
  name: world.name,
  imageKey: world.mapKey ?? '',
  worldCount: 1,
  levelCount: world.levelCount,
  worlds: [world],
});

/**
 * Equal times fall back to ascending ids, so the order does not depend on how the list arrived: c2
 * and c1 made at the same moment sort as c1, c2.
 */
export const newestFirst = (a: Challenge, b: Challenge): number =>
  b.createdAt - a.createdAt || (a.id < b.id ? -1 : Number(a.id > b.id));

/** The stations between the host's start and the first world, the most urgent first. */
export const START_STAGES = ['launching', 'preparing', 'selecting'] as const;
export type StartStage = (typeof START_STAGES)[number];

/**
 * Null means that no stage of the start applies. That includes a playing world without a finite
 * launchAt, a choice of world after round 0, and the first choice in coop.
 */
export function startStageOf({ state, gameMode, launchAt, match }: Challenge): StartStage | null {
  if (state !== 'started') return null;
  const world = match?.world;
  if (world?.phase === 'playing' && Number.isFinite(launchAt)) return 'launching';
  if (world?.phase === 'preparing') return 'preparing';
  return world?.phase === 'selecting' && world.round === 0 && gameMode !== 'coop' ? 'selecting' : null;
}

const FAILURE_TEXTS = new Map<unknown, ChallengeTextKey>([
  ['PLAYER_INVITATIONS_BLOCKED', 'invitesBlocked'],
  ['CHALLENGE_ACTIVE', 'busy'],
  ['PLAYER_UNAVAILABLE', 'unavailable'],
  ['NO_ACCEPTED_PLAYERS', 'noneAccepted'],
  ['CHALLENGE_CLOSED', 'closed'],
  ['CHALLENGE_CHANGED', 'closed'],
  ['CHALLENGE_NOT_FOUND', 'closed'],
]);

/**
 * Lets callers read the three fields from whatever was thrown. A value that isRecord turns down
 * gives an empty object, so reading from it yields undefined and does not throw.
 */
export const failureOf = (error: unknown): { name?: unknown; code?: unknown; status?: unknown } =>
  isRecord(error) ? error : {};

/**
 * A code that is not in the map, or no code at all, falls back to the general text.
 */
export const failureTextKey = (error: unknown): ChallengeTextKey =>
  FAILURE_TEXTS.get(failureOf(error).code) ?? 'error';

/** The server, or the way to it, was not up to the request just now. */
export function isPassingTrouble(error: unknown): boolean {
  // Status 500 is not among these, so a plain 500 counts as a real failure while a 503 counts as
  // passing.
  const { name, code, status } = failureOf(error);
  if (code === 'TRY_AGAIN' || status === 502 || status === 503 || status === 504) return true;
  // A request that never reaches the server fails with a TypeError.
  return name === 'TimeoutError' || name === 'TypeError';
}
