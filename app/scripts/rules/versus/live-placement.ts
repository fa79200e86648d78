/*
 * Works out a player's place in a running match from the server's challenge and from what the
 * rivals have told. Reports of another challenge or round are dropped first, then the function
 * gives up if a living rival remains unknown. Otherwise it ranks all players by survival, health,
 * points and rating, and looks up the one asked for.
 */
import { isRecord } from '../is-record';
import { FIRST_ELO } from './elo-format';

/** What a player of a match has told of the game under way. */
export interface LiveRank {
  challengeId?: string;
  round?: number;
  level?: number;
  score?: number;
  health?: number;
}

interface RankedPlayer {
  id?: unknown;
  status?: unknown;
  eliminationOrder?: unknown;
  eloAtStart?: unknown;
}

interface RankedMember {
  id?: unknown;
  elo?: unknown;
}

interface RankedChallenge {
  id?: unknown;
  host?: RankedMember | null;
  participants?: readonly (RankedMember | null)[];
  match?: { world?: { round?: unknown } | null; players?: readonly RankedPlayer[] } | null;
}

export interface LivePlacementState {
  /** The match, as the server told it last. */
  challenge: unknown;
  /**
   * Whose figures `score` and `health` below are. `playerId` is the one whose place is wanted, and
   * may be a rival.
   */
  ownId: string | undefined;
  playerId: string | undefined;
  liveRanks: ReadonlyMap<string, LiveRank>;
  /** How the own game stands. */
  level: number;
  score: number;
  health: number;
  deathmatchMode?: boolean;
}

/**
 * 12.9 becomes 12; negative values and what is no number become 0, so the sort never meets NaN.
 */
const wholeOf = (value: unknown): number => Math.max(0, Math.floor(Number(value)) || 0);

/**
 * The rating at the start of the match goes before the member's current one; `FIRST_ELO` stands in
 * when neither is a finite number.
 */
function ratingOf({ id, eloAtStart }: RankedPlayer, { host, participants = [] }: RankedChallenge): number {
  const member = [host, ...participants].find((other) => other && String(other.id) === String(id));
  const rating = Number(eloAtStart ?? member?.elo ?? FIRST_ELO);
  return Number.isFinite(rating) ? rating : FIRST_ELO;
}

/** The place of a player among all of the match; nothing until every rival still in it has told enough. */
export function calculateVersusLivePlacement(
  state: LivePlacementState,
): { place: number; count: number } | null {
  const { ownId, playerId, deathmatchMode = false } = state;
  const challenge: RankedChallenge = isRecord(state.challenge) ? state.challenge : {};
  const players = challenge.match?.players;
  const round = challenge.match?.world?.round;
  // Round 0 is valid, so the test is for an integer and not for truth.
  if (!ownId || !playerId || !Number.isInteger(round) || !Array.isArray(players) || players.length < 2) {
    return null;
  }

  const isOwn = (player: RankedPlayer) => String(player.id) === ownId;
  const toldBy = (player: RankedPlayer): LiveRank => {
    const told = state.liveRanks.get(String(player.id));
    // An outdated report counts as silence, so a living rival's old score can't slip into the
    // ranking.
    return told?.challengeId === challenge.id && told?.round === round ? (told ?? {}) : {};
  };
  const isUnknown = (player: RankedPlayer): boolean => {
    if (isOwn(player) || player.status !== 'alive') return false;
    const { score, level, health } = toldBy(player);
    // A rival who names no level is accepted; only a different whole level hides the place. Health
    // is required in deathmatch alone.
    return (
      !Number.isFinite(score) ||
      (Number.isInteger(level) && level !== state.level) ||
      (deathmatchMode && !Number.isFinite(health))
    );
  };
  if (players.some(isUnknown)) return null;

  // Health is 0 for everyone outside deathmatch, which makes that comparison a tie and lets points
  // decide. Among those who are out, the higher elimination order leads.
  const standings = (players as readonly RankedPlayer[]).map((player) => {
    const { score, health } = isOwn(player) ? state : toldBy(player);
    return {
      id: String(player.id),
      isAlive: player.status === 'alive',
      eliminated: wholeOf(player.eliminationOrder),
      health: deathmatchMode ? wholeOf(health) : 0,
      score: wholeOf(score),
      rating: ratingOf(player, challenge),
    };
  });
  // Equal ones keep the order of the match.
  standings.sort(
    (a, b) =>
      Number(b.isAlive) - Number(a.isAlive) ||
      (a.isAlive ? 0 : b.eliminated - a.eliminated) ||
      b.health - a.health ||
      b.score - a.score ||
      b.rating - a.rating,
  );
  // An id that isn't in the match gives -1 + 1 = 0, and so no placement.
  const place = standings.findIndex(({ id }) => id === playerId) + 1;
  return place > 0 ? { place, count: standings.length } : null;
}
