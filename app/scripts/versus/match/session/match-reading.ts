/** What a snapshot says about its match. */
import type { DeathAnnouncementNames } from '../../../game/outcome/game-over/death-announcement-copy';
import { multiplayerDeathCause } from '../../../game/outcome/game-over/death-causes';
import type {
  Challenge,
  MatchPlayer,
  MatchResult,
  MatchStanding,
  PlayerCard,
} from '../../../rules/wire/challenge';

/**
 * Either sign is enough: the mode of the challenge, or a result that says the match was
 * cooperative. Without a match only the mode counts.
 */
export const isCoopMatch = ({ gameMode, match }: Challenge): boolean =>
  gameMode === 'coop' || Boolean(match?.result?.cooperative);

export const playerOf = (challenge: Challenge, playerId: string | undefined): MatchPlayer | undefined =>
  challenge.match?.players.find(({ id }) => id === playerId);

/**
 * The host is not among the participants here, so both are searched, the host first.
 */
export const cardOf = (challenge: Challenge, playerId: string | undefined): PlayerCard | undefined =>
  [challenge.host, ...challenge.participants].find(({ id }) => id === playerId);

/**
 * The id is checked first because a missing id would otherwise equal the missing winner of an
 * absent result.
 */
export const isWinner = (result: MatchResult | undefined, playerId: string | undefined): boolean =>
  Boolean(playerId) && result?.winnerId === playerId;

/** The player is out before the first world began: the others didn't wait any longer. */
export function hasMissedStart(before: Challenge, now: Challenge, playerId: string): boolean {
  if (now.state !== 'started' || playerOf(now, playerId)?.status !== 'eliminated') return false;
  // Without a world the phase stays undefined and both tests below fail. A missing round counts as
  // 0.
  const { phase, round = 0 } = before.match?.world ?? {};
  // Preparing counts in rounds 0 and 1, selecting only in round 0. A player who drops out while
  // round 2 is preparing has not missed the start.
  return phase === 'preparing' ? round <= 1 : phase === 'selecting' && round === 0;
}

export type RatingEntry = Partial<MatchStanding>;

export function ratingEntry(
  result: (MatchResult & RatingEntry) | undefined,
  playerId: string | undefined,
): RatingEntry | undefined {
  // Once standings exist they alone decide: a player who isn't listed gets undefined, even as the
  // winner.
  if (result?.standings) return result.standings.find(({ id }) => id === playerId);
  // An older result has no standings, and carries its winner's rating itself.
  return isWinner(result, playerId) ? result : undefined;
}

export interface Death extends DeathAnnouncementNames {
  cause: string;
  celebrate: boolean;
}

/** The one death to announce between two snapshots: the player's own, else the latest of the others. */
export function newestDeath(before: Challenge, now: Challenge, ownId: string): Death | undefined {
  // Only a change from alive to eliminated counts, so a death that the earlier snapshot already
  // had is not found again. The highest eliminationOrder comes first: of orders 1 and 2, the
  // player with 2. A missing order counts as 0.
  const fallen = (now.match?.players ?? [])
    .filter(({ id, status }) => status === 'eliminated' && playerOf(before, id)?.status === 'alive')
    .sort((a, b) => (b.eliminationOrder ?? 0) - (a.eliminationOrder ?? 0));
  const player = fallen.find(({ id }) => id === ownId) ?? fallen[0];
  if (!player) return undefined;

  const cause = multiplayerDeathCause(player.reason);
  // An empty name falls through as well. The last resort is the id, but for the player's own death
  // it is an empty text.
  const name = cardOf(now, player.id)?.name || player.name || (player.id === ownId ? '' : player.id);
  if (isCoopMatch(now)) return { cause, coopName: name, celebrate: false };
  if (player.id === ownId) return { cause, celebrate: false };
  // Celebrates only when the same snapshot already names this player as the winner.
  return { cause, opponentName: name, celebrate: isWinner(now.match?.result, ownId) };
}
