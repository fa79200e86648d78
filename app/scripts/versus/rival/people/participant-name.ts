import type { Challenge, PlayerCard } from '../../../rules/wire/challenge';

/** The card of the host or of one whom the host invited. */
export function participantCard(challenge: Challenge | null | undefined, id: string): PlayerCard | undefined {
  if (!challenge || !id) return undefined;
  return challenge.host?.id === id ? challenge.host : challenge.participants?.find((card) => card.id === id);
}

/** Reads a player's name from the live match; empty for a stranger. */
export function createVersusParticipantDisplayName(getChallenge: () => Challenge | null | undefined) {
  return function participantDisplayName(uid: string | null | undefined): string {
    return participantCard(getChallenge(), uid ?? '')?.name?.trim() ?? '';
  };
}
