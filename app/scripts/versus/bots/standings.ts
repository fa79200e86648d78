/** Who is ahead in a match, as bots see it. */
import { clamp } from '../../rules/numbers';
import type { Challenge, MatchPlayer } from '../../rules/wire/challenge';
import type { ToldRank } from '../stream/live-rank-session';
import { numberOf } from '../stream/wire-values';

export const BOT_LEADER_ATTACK_WEIGHT = 2;
/** From these differences on, a bot thinks itself ahead or behind. */
const CLEAR_LEAD = { health: 500, missionProgress: 250, score: 1000 } as const;

export const livingPlayers = (challenge: Challenge | null): MatchPlayer[] =>
  challenge?.match?.players.filter(({ status }) => status === 'alive') ?? [];

export const isLiving = (challenge: Challenge | null, id: string): boolean =>
  challenge?.match?.players.some((player) => player.id === id && player.status === 'alive') ?? false;

/** Stands for a player's rank until the first report. */
export const seedRank = ({ score }: MatchPlayer): ToldRank => ({ score: Math.max(0, score) });

const amount = (value: unknown): number => Math.max(0, numberOf(value) || 0);

/** What counts before the score. */
function chiefMeasure({ match }: Challenge): 'health' | 'missionProgress' {
  return match?.world.mode === 'deathmatch' || match?.world.id === 'deathmatch'
    ? 'health'
    : 'missionProgress';
}

function leaderOf(challenge: Challenge, ranks: ReadonlyMap<string, ToldRank>): MatchPlayer | undefined {
  const measure = chiefMeasure(challenge);
  const chief = ({ id }: MatchPlayer) => amount(ranks.get(id)?.[measure]);
  const score = (player: MatchPlayer) => amount(ranks.get(player.id)?.score ?? player.score);
  return livingPlayers(challenge).sort((a, b) => chief(b) - chief(a) || score(b) - score(a))[0];
}

/** Any living rival, the leader twice as often as another. Empty when there is none. */
export function selectBotAttackTarget(
  challenge: Challenge | null,
  botId: string,
  rankByPlayer: ReadonlyMap<string, ToldRank>,
  random: () => number = Math.random,
  eligibleIds?: readonly string[],
): string {
  const candidates = livingPlayers(challenge).filter(
    ({ id }) => id !== botId && (eligibleIds?.includes(id) ?? true),
  );
  if (!challenge || candidates.length === 0) return '';
  const leader = leaderOf(challenge, rankByPlayer);
  const lots = candidates.flatMap((player) =>
    Array<string>(player === leader ? BOT_LEADER_ATTACK_WEIGHT : 1).fill(player.id),
  );
  return lots[Math.floor(clamp(random() || 0, 0, 0.999999999) * lots.length)];
}

/** Seen from the bot; null while the two are close. */
export function botRankRelation(
  challenge: Challenge,
  bot: ToldRank,
  human: ToldRank,
): 'leading' | 'trailing' | null {
  for (const measure of [chiefMeasure(challenge), 'score'] as const) {
    const lead = amount(bot[measure]) - amount(human[measure]);
    if (Math.abs(lead) >= CLEAR_LEAD[measure]) return lead > 0 ? 'leading' : 'trailing';
  }
  return null;
}
