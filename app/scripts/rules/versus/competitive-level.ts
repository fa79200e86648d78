/*
 * Rates a set of match rules by adding points for the pace of upgrades, the cards, the sequence
 * and the missions. The input is normalized first, and the score tables and ranges rely on that.
 * The sum is rounded and held between 0 and 100.
 */
import { DUEL_RANGES, normalizeVersusRules, type VersusRules } from './versus-rules';

const XP_SCORES: Readonly<Record<VersusRules['xpPerUpgrade'], number>> = { 1500: 0, 1000: 21, 500: 35 };
const OBJECTIVE_SCORES: Readonly<Record<VersusRules['duelObjective'], number>> = {
  mixed: 12,
  points: 8,
  combos: 0,
};

/**
 * Capped at the top only: a negative value gives a negative share.
 */
const share = (value: number, full: number): number => Math.min(1, value / full);

/** How much a duel leaves for the players to take from each other, 0 to 1. */
function duelOpportunity(rules: VersusRules): number {
  // Where the middle of the chosen range lies between the limits: 20 to 40 within 0 to 100 gives
  // 0.3.
  const of = ({ min, max, minKey, maxKey }: (typeof DUEL_RANGES)['points']): number =>
    ((rules[minKey] + rules[maxKey]) / 2 - min) / (max - min);
  const points = of(DUEL_RANGES.points);
  const combos = of(DUEL_RANGES.combos);
  if (rules.duelObjective === 'mixed') return (points + combos) / 2;
  return rules.duelObjective === 'points' ? points : combos;
}

function missionScore(rules: VersusRules): number {
  if (rules.missionsMode === 'duel') {
    return (
      9 +
      OBJECTIVE_SCORES[rules.duelObjective] +
      Math.round(duelOpportunity(rules) * 7) +
      Math.round(share(rules.timeMinutes, 10) * 3)
    );
  }
  if (rules.missionsMode === 'campaign') return 0;
  // Any other mode starts at 39. Health of 12500 is half of the span above 5000 and adds 2 of its
  // 4 points.
  return (
    39 +
    Math.round(share(rules.deathmatchHealth - 5000, 15000) * 4) +
    Math.round(share(rules.deathmatchTimeMinutes, 10) * 3)
  );
}

/** How fierce a match by these rules is, 0 to 100. */
export function competitiveLevelForRules(input: unknown): number {
  const rules = normalizeVersusRules(input);
  const level =
    XP_SCORES[rules.xpPerUpgrade] +
    (rules.cardsMode === 'versus' ? 14 : 0) +
    (rules.sequenceMode === 'synchronized' ? 5 : 0) +
    missionScore(rules);
  return Math.min(100, Math.max(0, Math.round(level)));
}
