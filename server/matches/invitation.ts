/*
 * Gathers what a new room is opened with, and refuses before the room is stored if a guest can't
 * come. prepareInvitation checks the list of names, has inviteGuest look at one guest after the
 * other, and adds the host's card, the chosen content and the campaign course. allowedPiece also
 * serves players who change their piece in an existing challenge.
 */
import { normalizePlayerPiece, type PlayerPiece } from '../../app/scripts/rules/versus/player-pieces';
import { versusBot } from '../../app/scripts/rules/versus/versus-bots';
import type { PlayerCard, RoomAction } from '../../app/scripts/rules/wire/challenge';
import type { Db } from '../database/database';
import { badRequest } from '../http/refusal';
import { holdsFirstPlace } from '../scores/boards';
import { readLeaderboard, readPlayers } from '../social/players';
import { readRelationships } from '../social/relationships';
import { isOnline, showPlayer } from '../social/visibility';
import { describeContent, readCampaignCourse } from './content';
import { conflict, isEngaged } from './rules/record';
import type { Invitation } from './rules/room';
import { readOpen } from './store';

export interface CreateAction extends Omit<Extract<RoomAction, { action: 'create' }>, 'participantEmails'> {
  /** The guests whose e-mail address the host has proved to know. */
  knownByEmail: string[];
}

const unavailable = () => conflict('PLAYER_UNAVAILABLE', 'A selected player is no longer available.');

/**
 * Copies just these fields, so whatever else a looked-up player carries stays out of the card.
 */
const cardOf = (
  { id, name, avatar, elo }: Omit<PlayerCard, 'piece'>,
  piece: PlayerPiece = 'pawn',
): PlayerCard => ({
  id,
  name,
  avatar,
  elo,
  piece,
});

/** The queen and the king are for those who are first on one of the boards. */
export async function allowedPiece(db: Db, sub: string, wished: unknown): Promise<PlayerPiece> {
  const piece = normalizePlayerPiece(wished);
  if (piece !== 'queen' && piece !== 'king') return piece;
  // The boards are read only for these two pieces, and holdsFirstPlace only if the rating doesn't
  // settle it already. Without a first place the wish becomes a pawn, not an error.
  const [bestRated] = await readLeaderboard(db, 1);
  return bestRated?.id === sub || (await holdsFirstPlace(db, sub)) ? piece : 'pawn';
}

async function inviteGuest(db: Db, hostId: string, id: string, action: CreateAction, now: number) {
  // A bot is taken without a look-up in versus only; in co-op its id is treated like a player's.
  // Unknown, offline and engaged guests are refused with one message, so the host doesn't learn
  // which it was.
  const bot = versusBot(id);
  if (bot && action.gameMode === 'versus') return cardOf(bot);
  const [known] = await readPlayers(db, [id], now);
  if (!known) throw unavailable();
  const relationship = (await readRelationships(db, hostId)).get(id);
  const guest = showPlayer(known, relationship, action.knownByEmail.includes(id));
  if (!isOnline(guest)) throw unavailable();
  if (!guest.canInvite)
    throw conflict('PLAYER_INVITATIONS_BLOCKED', 'This player does not accept invitations.');
  if ((await readOpen(db, id, now)).some((record) => isEngaged(record, id))) throw unavailable();
  return cardOf(guest);
}

/** Looks up all that a new room is made of, and refuses guests who cannot come. */
export async function prepareInvitation(
  db: Db,
  id: string,
  hostId: string,
  action: CreateAction,
  now: number,
): Promise<Invitation> {
  const { participants, gameMode, rules } = action;
  // The host counts too: h with guests a and b makes 3 names against 2 guests and passes, while a
  // named twice, or h among the guests, makes only 2 and is refused.
  if (new Set([hostId, ...participants]).size <= participants.length)
    throw badRequest('A player is named twice.');
  if (gameMode === 'coop' && participants.length > 1) throw badRequest('Co-op is for two.');
  const [host] = await readPlayers(db, [hostId], now);
  const guests: PlayerCard[] = [];
  for (const guestId of participants) guests.push(await inviteGuest(db, hostId, guestId, action, now));
  return {
    id,
    gameMode,
    rules,
    host: cardOf(host, await allowedPiece(db, hostId, action.piece)),
    guests,
    content: action.content ? await describeContent(db, action.content) : null,
    campaign: await readCampaignCourse(db),
  };
}
