/*
 * Answers who is still in a match: a missing challenge, match or player list means nobody is
 * alive, and a `bot:` id is never human.
 */
import type { MatchChallenge, MatchPlayer } from '../level-advance-types';

type KnownChallenge = MatchChallenge | null | undefined;

export const alivePlayers = (challenge: KnownChallenge): MatchPlayer[] =>
  challenge?.match?.players?.filter(({ status }) => status === 'alive') ?? [];

export const isAlive = (challenge: KnownChallenge, playerId: string | undefined): boolean =>
  alivePlayers(challenge).some(({ id }) => id === playerId);

export const isLivingHuman = ({ id, status }: MatchPlayer): boolean =>
  status === 'alive' && !id.startsWith('bot:');
