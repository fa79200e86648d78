/*
 * Opens a waiting room from an invitation and applies what host and guests decide until the match
 * starts or the room closes. `decideInRoom` passes a decision to the guest's or the host's rules,
 * and the host's 'start' hands the record over to `startMatch`. The roster holds those who still
 * take part, and `tidyRoom` has to run after guests go to keep it right. Decisions that come after
 * the waiting are accepted silently if their aim has been reached, and otherwise refused, except
 * for the host's late cancel.
 */
import { normalizePlayerPiece } from '../../../app/scripts/rules/versus/player-pieces';
import { isBotId } from '../../../app/scripts/rules/versus/versus-bots';
import { normalizeVersusRules } from '../../../app/scripts/rules/versus/versus-rules';
import type {
  Challenge,
  ControlsGuideFields,
  Participant,
  PlayerCard,
  RoomAction,
} from '../../../app/scripts/rules/wire/challenge';
import { forbidden } from '../../http/refusal';
import { type ChallengeRecord, closeChallenge, conflict, hasDeparted, type Moment, seatOf } from './record';
import { startMatch } from './rounds';

/**
 * There is no room to decide in before 'create', so that action is left out.
 */
export type RoomDecision = Exclude<RoomAction, { action: 'create' }>;

/**
 * The rules come in as they were sent and are normalized when the room opens. The campaign is the
 * course for rooms without content of their own.
 */
export interface Invitation extends Pick<Challenge, 'id' | 'gameMode' | 'host' | 'content'> {
  guests: PlayerCard[];
  rules?: unknown;
  campaign: ChallengeRecord['course'];
}

export function openRoom(invitation: Invitation, now: number): ChallengeRecord {
  const { id, gameMode, host, guests, content } = invitation;
  // The host comes first. The seats are made from this same list, since `seatOf` throws for a
  // player without one.
  const roster = [host, ...guests].map((card) => card.id);
  const participants = guests.map((card): Participant => {
    // Bots cannot answer, so they begin as ready. As 'pending' they would block the start for
    // good.
    const bot = isBotId(card.id);
    return { ...card, bot, status: bot ? 'ready' : 'pending' };
  });
  // Content worlds are numbered by position, the first being 1. Only a versus room gets rules, and
  // their absence marks a co-op game further on.
  return {
    challenge: {
      id,
      revision: 1,
      state: 'waiting',
      gameMode,
      createdAt: now,
      host,
      participants,
      roster,
      ...(gameMode === 'versus' && { rules: normalizeVersusRules(invitation.rules) }),
      content,
      preflight: true,
    },
    seats: roster.map((playerId) => ({ id: playerId })),
    course:
      content?.worlds.map(({ levelCount }, index) => ({ id: index + 1, levelCount })) ?? invitation.campaign,
  };
}

/** Brings the roster up to date, and closes a room in which the host is alone. */
export function tidyRoom(record: ChallengeRecord, now: number): void {
  const { challenge } = record;
  // Guests who declined or left stay among the participants with their status and only drop out of
  // the roster.
  const guests = challenge.participants.filter((guest) => !hasDeparted(guest));
  challenge.roster = [challenge.host, ...guests].map(({ id }) => id);
  if (guests.length > 0) return;
  // Set when the guests went by themselves and are still listed. If the host removed the last one,
  // the list is empty and the flag stays as it was.
  if (challenge.participants.length > 0) challenge.clearSelection = true;
  closeChallenge(record, 'cancelled', now);
}

function noteGuide(record: ChallengeRecord, id: string, fields: ControlsGuideFields): void {
  // A decision that says nothing about the guide leaves the earlier answer in place.
  if (fields.controlsGuideSupported === undefined) return;
  const seat = seatOf(record, id);
  seat.guideSupported = fields.controlsGuideSupported;
  seat.guideSeen = fields.controlsGuideSeen ?? 0;
}

const closed = () => conflict('CHALLENGE_CLOSED', 'This invitation is no longer available.');

function decideAsHost(record: ChallengeRecord, decision: RoomDecision, moment: Moment): void {
  const { challenge } = record;
  switch (decision.action) {
    case 'select_piece':
      challenge.host.piece = normalizePlayerPiece(decision.piece);
      return;
    case 'configure':
      if (!challenge.rules) throw conflict('CHALLENGE_CHANGED', 'A co-op game has no rules to set.');
      challenge.rules = normalizeVersusRules(decision.rules);
      return;
    case 'remove':
      if (decision.targetId === challenge.host.id) throw forbidden();
      // Removal deletes the guest and the seat, unlike leaving, which keeps both. `tidyRoom` then
      // corrects the roster and closes the room if nobody else remains.
      challenge.participants = challenge.participants.filter(({ id }) => id !== decision.targetId);
      record.seats = record.seats.filter(({ id }) => id !== decision.targetId);
      tidyRoom(record, moment.now);
      return;
    case 'cancel':
      closeChallenge(record, 'cancelled', moment.now);
      return;
    case 'start':
      // Only a guest who has yet to answer holds up the start. Those who declined or left do not.
      if (challenge.participants.some(({ status }) => status === 'pending')) {
        throw conflict('NO_ACCEPTED_PLAYERS', 'All opponents must be ready.');
      }
      // Rules and guide answers must be stored before `startMatch`, which picks the first round by
      // the rules and reads the seats to see whether the guide is needed.
      if (challenge.rules && decision.rules) challenge.rules = normalizeVersusRules(decision.rules);
      noteGuide(record, challenge.host.id, decision);
      startMatch(record, decision.chooserId, moment);
      return;
    default:
      throw forbidden();
  }
}

function decideAsGuest(
  record: ChallengeRecord,
  guest: Participant,
  decision: RoomDecision,
  now: number,
): void {
  // Going twice is harmless, but a guest who has gone cannot come back by another decision.
  if (hasDeparted(guest)) {
    if (decision.action === 'decline' || decision.action === 'leave') return;
    throw closed();
  }
  switch (decision.action) {
    case 'select_piece':
      guest.piece = normalizePlayerPiece(decision.piece);
      return;
    case 'accept':
      // Accepting again does not take back a 'ready'. Without a new piece the guest keeps the
      // present one.
      if (guest.status === 'pending') guest.status = 'accepted';
      guest.piece = normalizePlayerPiece(decision.piece ?? guest.piece);
      noteGuide(record, guest.id, decision);
      return;
    case 'ready':
      // Also possible straight from 'pending', without accepting first.
      guest.status = 'ready';
      noteGuide(record, guest.id, decision);
      return;
    case 'unready':
      if (guest.status === 'ready') guest.status = 'accepted';
      return;
    case 'decline':
    case 'leave':
      // The status has to change first, because `tidyRoom` goes by it.
      guest.status = decision.action === 'decline' ? 'declined' : 'left';
      tidyRoom(record, now);
      return;
    default:
      throw forbidden();
  }
}

/** The decision crossed the room's end on its way, and what the player wanted has come about. */
function isFulfilled(
  { state, host, roster }: Challenge,
  playerId: string,
  { action }: RoomDecision,
): boolean {
  // A guest's 'ready' that arrives just after the start counts as fulfilled. A 'leave' at that
  // moment does not, nor does a 'ready' from somebody outside the roster.
  const isHost = playerId === host.id;
  if (state === 'cancelled') return isHost ? action === 'cancel' : action === 'decline' || action === 'leave';
  if (state !== 'started' || !roster.includes(playerId)) return false;
  return isHost ? action === 'start' : action === 'accept' || action === 'ready';
}

export function decideInRoom(
  record: ChallengeRecord,
  playerId: string,
  decision: RoomDecision,
  moment: Moment,
): void {
  const { challenge } = record;
  // Whoever is not among the participants is handled as the host, so this relies on being called
  // for members of the room.
  const guest = challenge.participants.find(({ id }) => id === playerId);
  if (challenge.state === 'waiting') {
    if (guest) decideAsGuest(record, guest, decision, moment.now);
    else decideAsHost(record, decision, moment);
    return;
  }
  if (isFulfilled(challenge, playerId, decision)) return;
  // The lobby still counts the first choice of a world as the host's room.
  const choosingFirstWorld = challenge.state === 'started' && challenge.match?.world.round === 0;
  // The round is 0 until the first world is chosen. Up to then the host may still cancel, and from
  // round 1 on this is refused.
  if (guest || decision.action !== 'cancel' || !choosingFirstWorld) throw closed();
  closeChallenge(record, 'cancelled', moment.now);
}
