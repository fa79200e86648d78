/*
 * Decides how players drop out of a match, when it is over and how its players are placed. `judge`
 * asks whether a started match is decided, and `finishMatch` then turns each player's merit into a
 * placement, has the field rated and closes the challenge. `forfeit` takes players out and judges
 * at once. The players and the seats of the record are changed in place, so merits have to be
 * taken before an elimination alters what they are built from.
 */
import type { EliminationReason, Match, MatchPlayer } from '../../../app/scripts/rules/wire/challenge';
import { rateField } from './rating';
import {
  type ChallengeRecord,
  closeChallenge,
  isAlive,
  isForgiven,
  isHuman,
  isRace,
  type LiveRank,
  livingPlayers,
  type Moment,
  seatOf,
} from './record';
import { commonLevel } from './rounds';

/** Compared entry by entry; higher is better. */
type Merit = readonly number[];

/**
 * The first entry that differs decides: [1, 0, 500] against [1, 0, 300] gives 200, and [0, 2]
 * loses to any merit that starts with 1, however long. Two empty merits are equal.
 */
function compareMerits(first: Merit, second: Merit): number {
  const index = first.findIndex((value, at) => value !== second[at]);
  return index < 0 ? 0 : (first[index] ?? 0) - (second[index] ?? 0);
}

/**
 * A player who is already out keeps the first order and reason, so calling this twice does no
 * harm.
 */
export function eliminate(match: Match, player: MatchPlayer, reason: EliminationReason): void {
  if (!isAlive(player)) return;
  // Counted while the player still lives: of three living players the first to go gets 3 - 3 + 1 =
  // 1, the next 2. A higher order is a better one.
  player.eliminationOrder = match.players.length - livingPlayers(match).length + 1;
  player.status = 'eliminated';
  player.reason = reason;
}

export const hasForfeited = ({ reason }: MatchPlayer): boolean =>
  reason === 'abandon' || reason === 'disconnect';

/**
 * The report of the loss outranks the host's word on a bot, which outranks the socket's rank. The
 * score in the match is the last resort.
 */
function liveScore(record: ChallengeRecord, player: MatchPlayer): number {
  const { lastRank, hostScore, rank } = seatOf(record, player.id);
  return lastRank?.score ?? hostScore ?? rank?.score ?? player.score;
}

/** When their time was up. */
function rankAtBell(record: ChallengeRecord, player: MatchPlayer): Omit<LiveRank, 'at'> {
  const { lastRank, rank } = seatOf(record, player.id);
  return lastRank ?? rank ?? { score: player.score, health: 0 };
}

/**
 * The time is negated because higher is better: of two equal marks, the one set at 1000 beats the
 * one set at 2000.
 */
const raceMark = (record: ChallengeRecord, player: MatchPlayer): Merit => [
  player.completedLevels,
  player.score,
  -(seatOf(record, player.id).markAt ?? 0),
];

/**
 * In a race the dead keep their mark and only a forfeit puts a player behind the others. Elsewhere
 * whoever is out ranks below the living, and a later exit ranks above an earlier one.
 */
function meritOf(record: ChallengeRecord, match: Match, player: MatchPlayer): Merit {
  const order = player.eliminationOrder ?? 0;
  if (isRace(match)) {
    // Marks are only equal before the first level is completed.
    return hasForfeited(player) ? [0, order] : [1, ...raceMark(record, player), liveScore(record, player)];
  }
  if (!isAlive(player)) return [0, order];
  // A held loss leaves the player alive, so health and then score speak for them.
  if (seatOf(record, player.id).timedOutAt !== undefined) {
    const { health, score } = rankAtBell(record, player);
    return [1, health, score];
  }
  return [1, 0, isHuman(player) ? player.score : liveScore(record, player)];
}

/** The worst first. */
export const byMerit = (record: ChallengeRecord, match: Match) => (first: MatchPlayer, second: MatchPlayer) =>
  compareMerits(meritOf(record, match, first), meritOf(record, match, second));

/**
 * Without a winner to compare with, a player whose time was up has lost by 'timeout'. Equal health
 * means that the score made the difference.
 */
function lossReason(record: ChallengeRecord, loser: MatchPlayer, winner?: MatchPlayer): EliminationReason {
  if (seatOf(record, loser.id).timedOutAt === undefined) return 'score';
  const sameHealth = winner && rankAtBell(record, winner).health === rankAtBell(record, loser).health;
  return sameHealth ? 'score' : 'timeout';
}

export function finishMatch(record: ChallengeRecord, match: Match, now: number): void {
  const cooperative = record.challenge.gameMode === 'coop';
  // Taken for all players before the eliminations below, which would change the merits. Co-op
  // merits stay empty, so partners share first place.
  const merits = match.players.map((player) => ({
    player,
    merit: cooperative ? [] : meritOf(record, match, player),
  }));
  // The placement is one more than the number of better players, so ties share it: two equal
  // leaders and a third player get 1, 1 and 3.
  const field = merits
    .map(({ player, merit }) => ({
      player,
      id: player.id,
      elo: player.eloAtStart,
      placement: 1 + merits.filter((other) => compareMerits(other.merit, merit) > 0).length,
    }))
    .sort((first, second) => first.placement - second.placement);
  // A second player in first place means a draw, and then nobody is the winner.
  const winner = field[1]?.placement === 1 ? undefined : field[0]?.player;
  if (!cooperative) {
    // Clients read a loser who is still alive as one who lost the connection.
    for (const { player } of field.toReversed()) {
      // Going from the worst up gives the better ones the later elimination order. In a draw even
      // the leaders are eliminated.
      if (player !== winner) eliminate(match, player, lossReason(record, player, winner));
    }
  }
  const rated = !cooperative && match.players.filter(isHuman).length >= 2;
  const standings = rateField(field, rated, now);
  match.result = { ...(winner && { winnerId: winner.id }), cooperative, rated, finishedAt: now, standings };
  closeChallenge(record, 'finished', now);
}

function isRaceDecided(record: ChallengeRecord, match: Match): boolean {
  // The dead still contend with the mark that they reached.
  const contenders = match.players.filter((player) => !hasForfeited(player));
  if (!contenders.some(isHuman)) return true;
  if (contenders.some(({ completedLevels }) => completedLevels >= (match.world.levelCount ?? 1))) return true;
  const [last, another] = livingPlayers(match);
  if (!last || another) return !last;
  // The last one alive wins early only when strictly ahead of every other mark. With a lower or an
  // equal mark they have to play on.
  const mark = raceMark(record, last);
  return contenders.every((other) => other === last || compareMerits(mark, raceMark(record, other)) > 0);
}

function isDecided(record: ChallengeRecord, match: Match): boolean {
  if (isRace(match)) return isRaceDecided(record, match);
  const living = livingPlayers(match);
  // This check comes before `commonLevel`, which has no meaningful result when nobody is alive.
  if (living.length < 2 || !living.some(isHuman)) return true;
  // Community content has a single round, so a duel on it ends with its last level.
  const { content, rules } = record.challenge;
  return (
    Boolean(content) && rules?.missionsMode === 'duel' && commonLevel(match) >= (match.world.levelCount ?? 1)
  );
}

/** Ends the match if it is over. One that nobody has played yet is merely cancelled. */
export function judge(record: ChallengeRecord, match: Match, now: number): void {
  if (record.challenge.state !== 'started') return;
  if (record.played) {
    if (isDecided(record, match)) finishMatch(record, match, now);
    return;
  }
  const living = livingPlayers(match);
  if (living.length < 2 || !living.some(isHuman)) closeChallenge(record, 'cancelled', now);
}

/**
 * The players go, and with the host go the bots, which run in the host's page. A connection that may have broken
 * because the service was away calls off the match instead.
 */
export function forfeit(
  record: ChallengeRecord,
  match: Match,
  players: readonly MatchPlayer[],
  reason: 'abandon' | 'disconnect',
  moment: Moment,
): void {
  const { now } = moment;
  // Taken before the eliminations below. The loss of a bot or of somebody already out does not
  // call off the match.
  const isLoss = players.some((player) => isAlive(player) && isHuman(player));
  if (reason === 'disconnect' && isLoss && isForgiven(record, moment)) {
    closeChallenge(record, 'cancelled', now);
    return;
  }
  for (const player of players) eliminate(match, player, reason);
  judge(record, match, now);
  // The state is read after the judgement, which may have closed the challenge. If the match goes
  // on without its host, the bots leave too, and the caller has to judge once more, as `advance`
  // does.
  const { state, host } = record.challenge;
  if (state !== 'started' || !players.some(({ id }) => id === host.id)) return;
  for (const player of match.players) if (!isHuman(player)) eliminate(match, player, 'disconnect');
}
