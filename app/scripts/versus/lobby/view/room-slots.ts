/** The places of the room: the host's, then one for each opponent. */
import { rememberedPlayerPiece } from '../../../rules/versus/piece-choice';
import type { Challenge, Participant } from '../../../rules/wire/challenge';
import { hasDeparted, hasJoined } from '../../challenges/challenge-rules';
import type { ChallengeEnvironment, VersusChallenges } from '../../challenges/challenge-types';
import type { LobbyPlayer, LobbyUser } from '../lobby-types';
import { createPlayerPieceSelector } from '../rules/piece-selector';
import { setLabel } from '../screen/screen-parts';
import { icon } from './lobby-icons';
import { describeControl, eloBadge, identity, type PlayerDrawing } from './player-parts';

export interface RoomSlotInputs extends PlayerDrawing {
  self: Pick<LobbyUser, 'sub' | 'picture'> | null;
  selfName: string;
  profileElo: number | undefined;
  /** The hosted challenge. */
  challenge: Challenge | null;
  /**
   * Players known to the lobby, by id. A slot falls back on it when the opponent has no reply.
   */
  cache: ReadonlyMap<string, LobbyPlayer>;
  /**
   * Replies to be shown while no challenge is hosted; replyOf ignores them as soon as there is
   * one.
   */
  departedReplies: ReadonlyMap<string, Participant>;
  challenges: Pick<VersusChallenges, 't' | 'busy'>;
  environment: Pick<ChallengeEnvironment, 'document' | 'persistentStore'>;
}

/**
 * A hosted challenge is the sole source while it exists: an id missing from its participants gives
 * undefined, even if a departed reply is kept under that id.
 */
export const replyOf = (
  id: string,
  { challenge, departedReplies }: Pick<RoomSlotInputs, 'challenge' | 'departedReplies'>,
): Participant | undefined =>
  challenge ? challenge.participants.find((player) => player.id === id) : departedReplies.get(id);

/**
 * An accepted player is described as waiting for the others. Any other status serves as its own
 * text key, looked up in the challenges' words and not in the lobby's.
 */
const replyText = ({ status }: Participant, { challenges }: RoomSlotInputs) =>
  challenges.t(status === 'accepted' ? 'preparingOthers' : status);

const detailOf = ({ createElement, t }: RoomSlotInputs, number: number, state: string) =>
  createElement('span', 'vs-slot-detail', `${t('playerSlot')} ${number} · ${state}`);

function rating(inputs: RoomSlotInputs, elo: number | undefined): HTMLElement {
  const badge = eloBadge(inputs, elo);
  badge.classList.add('vs-room-elo');
  return badge;
}

/**
 * Draws the host's place as player 1. Signed out, it is just the avatar and a name, or the word
 * for connecting when there is no name; the piece, rating and crown need an account id.
 */
function hostSlot(inputs: RoomSlotInputs): HTMLElement {
  const { self, challenge, environment, t, createElement } = inputs;
  const name = inputs.selfName || t('connect');
  const slot = createElement('li', 'vs-room-slot vs-host');
  slot.append(
    inputs.avatarFor({ name, avatar: self?.picture }),
    identity(inputs, name, detailOf(inputs, 1, t('host'))),
  );
  if (!self?.sub) return slot;

  // The selector wants a challenge even before one exists, so the host's id and the selected ids
  // are put in the same shape. The piece comes from the hosted challenge if it has one, otherwise
  // from the remembered choice. It can be changed until the challenge leaves the 'waiting' state,
  // and not during a busy moment.
  const piece = createPlayerPieceSelector(environment.document, {
    challenge: challenge ?? {
      host: { id: self.sub },
      participants: [...inputs.opponents].map((id) => ({ id })),
    },
    playerId: self.sub,
    piece: challenge?.host.piece ?? rememberedPlayerPiece(environment.persistentStore, self.sub),
    language: inputs.language(),
    editable: true,
    disabled: inputs.challenges.busy() || (challenge !== null && challenge.state !== 'waiting'),
  });
  const crown = createElement('span', 'vs-host-crown');
  crown.innerHTML = icon('crown');
  crown.setAttribute('aria-hidden', 'true');
  slot.append(piece, rating(inputs, challenge?.host.elo ?? inputs.profileElo), crown);
  return slot;
}

/**
 * An opponent's piece is shown without the editable option the host gets. Until the player has
 * joined a hosted challenge, an empty span with the same class takes its position in the slot.
 */
function pieceOf(reply: Participant | undefined, inputs: RoomSlotInputs): HTMLElement {
  const { challenge } = inputs;
  if (!challenge || !reply || !hasJoined(reply.status))
    return inputs.createElement('span', 'vs-piece-selector');
  return createPlayerPieceSelector(inputs.environment.document, {
    challenge,
    playerId: reply.id,
    piece: reply.piece,
    language: inputs.language(),
  });
}

/**
 * The preface goes into the label but not into the tooltip: with 'Left. ' before it, the label
 * reads 'Left. Remove from match: name', while the tooltip stays 'Remove from match'.
 */
function removeButton(action: string, { id, name }: LobbyPlayer, inputs: RoomSlotInputs, preface = '') {
  const button = inputs.iconButton(action, 'close', 'matchRemove', id);
  const text = inputs.t('matchRemove');
  describeControl(button, `${preface}${text}: ${name}`, text);
  return button;
}

/**
 * A player who has departed gets a button that clears the place; any other reply gets a sign that
 * can't be pressed. The action depends on where the reply lives: in the hosted challenge it is
 * challenge-remove, and among the kept replies it is match-remove.
 */
function replyMark(reply: Participant, inputs: RoomSlotInputs): HTMLElement {
  const text = replyText(reply, inputs);
  if (hasDeparted(reply.status)) {
    const button = removeButton(
      inputs.challenge ? 'challenge-remove' : 'match-remove',
      reply,
      inputs,
      `${text}. `,
    );
    button.classList.add('vs-response', 'vs-response-remove');
    button.dataset.response = reply.status;
    button.disabled = inputs.challenges.busy();
    return button;
  }
  const mark = inputs.createElement('span', 'vs-response');
  mark.dataset.response = reply.status;
  mark.setAttribute('role', 'status');
  setLabel(mark, text);
  // Pending shows a spinner. A status that counts as joined is itself the name of its icon, so a
  // new one of that sort needs an icon of the same name; the rest get the cross.
  if (reply.status === 'pending') mark.append(inputs.createElement('span', 'vs-response-spinner'));
  else mark.innerHTML = icon(hasJoined(reply.status) ? reply.status : 'close');
  return mark;
}

/**
 * Draws one opponent's place, filled or empty. A reply is preferred to the cached player, as it
 * carries the answer and the piece. An id with neither is drawn like an empty place.
 */
function opponentSlot(place: number, id: string | undefined, inputs: RoomSlotInputs): HTMLElement {
  const { t, createElement } = inputs;
  // Places count opponents from 0, and the host is player 1, so place 0 is player 2.
  const number = place + 2;
  const slot = createElement('li', 'vs-room-slot');
  slot.dataset.slot = String(place);
  const reply = id === undefined ? undefined : replyOf(id, inputs);
  const player = id === undefined ? undefined : (reply ?? inputs.cache.get(id));
  if (!player) {
    const text = `${t('playerSlot')} ${number}`;
    slot.classList.add('vs-slot-empty');
    setLabel(slot, text);
    slot.append(createElement('span', 'vs-slot-placeholder', text));
    return slot;
  }

  // Replies and cached players both have a status, but of different kinds. One of 'pending' or
  // 'accepted' is no presence, so such a slot gets no presence marks.
  const online = player.status === 'available' || player.status === 'playing';
  const avatar = inputs.avatarFor(player);
  const detail = detailOf(
    inputs,
    number,
    reply ? replyText(reply, inputs) : t(online ? 'matchOnline' : 'matchSelected'),
  );
  if (reply) detail.dataset.response = reply.status;
  if (online) {
    avatar.dataset.presence = player.status;
    detail.dataset.status = player.status;
  }
  slot.dataset.uid = player.id;
  slot.append(
    avatar,
    identity(inputs, player.name, detail),
    pieceOf(reply, inputs),
    rating(inputs, player.elo),
  );
  if (reply) slot.append(replyMark(reply, inputs));
  else slot.appendChild(removeButton('match-remove', player, inputs)).disabled ||= inputs.roomLocked();
  return slot;
}

/**
 * Gives the host's slot and then one for each permitted opponent, matched by position to the
 * selected ids. With three permitted and two selected, that is four items, the last of them empty.
 * Ids beyond the permitted number get no slot.
 */
export function renderLobbyRoomSlots(inputs: RoomSlotInputs): HTMLElement[] {
  const ids = [...inputs.opponents];
  const guests = Array.from({ length: inputs.maxOpponents() }, (_, place) =>
    opponentSlot(place, ids[place], inputs),
  );
  return [hostSlot(inputs), ...guests];
}
