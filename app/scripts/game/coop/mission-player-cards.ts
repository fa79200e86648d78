/*
 * Remembers a card for each player that a coop challenge mentions, and works out who is host and
 * who is guest. cache() takes in one state of the challenge at a time, and roleCard() reads the
 * result. What a later state omits is kept from earlier ones until a challenge with another id
 * clears it.
 */
import type { MissionPlayerCards } from '../stage/mission-panel/mission-panel-domain';
import type { MissionPlayerCard } from '../stage/mission-panel/mission-panel-types';

/** A player as a challenge lists them. */
interface ChallengePlayer {
  id?: unknown;
  name?: unknown;
  publicName?: unknown;
  avatar?: unknown;
  picture?: unknown;
}

interface CoopChallenge {
  id?: unknown;
  gameMode?: unknown;
  roster?: unknown;
  host?: ChallengePlayer | null;
  participants?: readonly (ChallengePlayer | null)[] | null;
  match?: { players?: readonly (ChallengePlayer | null)[] | null } | null;
}

/** Keeps name and picture of the host and the guest, whatever the challenge still says of them. */
export interface CoopMissionPlayerCards extends MissionPlayerCards {
  reset(): void;
}

/**
 * Makes 7 and ' 7 ' the same id; null and undefined become ''.
 */
const text = (value: unknown): string => String(value ?? '').trim();
const list = <Item>(value: readonly Item[] | null | undefined): readonly Item[] =>
  Array.isArray(value) ? value : [];

export function createCoopMissionPlayerCards(): CoopMissionPlayerCards {
  const cards = new Map<string, MissionPlayerCard>();
  let challengeId = '';
  let hostId = '';
  let guestId = '';

  function reset(): void {
    cards.clear();
    challengeId = '';
    hostId = '';
    guestId = '';
  }

  // A filled name or picture replaces the earlier one, a blank one leaves it. A player without an
  // id gets no card.
  function merge(player: ChallengePlayer | null | undefined): void {
    const id = text(player?.id);
    if (!player || !id) return;
    const earlier = cards.get(id);
    cards.set(id, {
      id,
      name: text(player.name) || text(player.publicName) || earlier?.name || '',
      avatar: text(player.avatar) || text(player.picture) || earlier?.avatar || '',
    });
  }

  return {
    reset,
    cache(challenge, { hostPlayerIndex = 0, localId = '', localName = '', localAvatar = '' }) {
      const { id, gameMode, host, match, ...rest } = (challenge ?? {}) as CoopChallenge;
      if (gameMode !== 'coop') return false;
      // A state without an id counts as the same challenge.
      if (text(id) && text(id) !== challengeId) {
        reset();
        challengeId = text(id);
      }
      const roster = Array.isArray(rest.roster) ? rest.roster.map(text) : [];
      const participants = list(rest.participants);
      // Settled before isGuest is used, which compares with it. Without host and participants,
      // roster ['a', 'b'] and hostPlayerIndex 1 give host 'b' and guest 'a'.
      hostId = text(host?.id) || roster[hostPlayerIndex] || roster[0] || hostId;
      const isGuest = (playerId: string) => playerId !== '' && playerId !== hostId;
      guestId =
        participants.map((player) => text(player?.id)).find(isGuest) || roster.find(isGuest) || guestId;

      for (const player of [host, ...participants, ...list(match?.players)]) merge(player);
      // Merged last, so that the player's own name and picture win over the challenge's.
      if (localId) merge({ id: localId, name: localName, avatar: localAvatar });
      return true;
    },
    roleCard(role) {
      if (role !== 'host' && role !== 'guest') return null;
      // A role not yet known has the id '', for which merge() stores nothing.
      return cards.get(role === 'host' ? hostId : guestId) ?? null;
    },
  };
}
