import type { BotLevel } from '../engine/types';

/** How well and how fast a level plays. All of them play by the same rules. */
export interface BotSkill {
  /** Chance to land a piece in a place that is nearly as good as the best. */
  alternativeChance: number;
  /** How far below the best score such a place may lie, as a fraction of it. */
  alternativeGap: number;
  /** How many of the visible pieces to come it reads. With 1 it plans no further than the present piece. */
  lookaheadDepth: number;
  moveIntervalScale: number;
  decisionDelayScale: number;
  fastDropChance: number;
  /** How much of the board's height a piece falls at its own speed first. */
  fastDropStartFraction: number;
  /** Chance to take a card or an item that is nearly as good as the best. */
  upgradeAlternativeChance: number;
  /** Cards are drawn anew when the best of them is worth less. */
  rerollThreshold: number;
  jackpotMissChance: number;
  /** Plays to last: keeps its board low and open, takes no gamble, and thinks again when a plan fails. */
  wary: boolean;
}

export const BOT_SKILLS: Readonly<Record<BotLevel, Readonly<BotSkill>>> = Object.freeze({
  beginner: Object.freeze({
    alternativeChance: 0.38,
    alternativeGap: 0.16,
    lookaheadDepth: 1,
    moveIntervalScale: 1.8,
    decisionDelayScale: 1.7,
    fastDropChance: 0.22,
    fastDropStartFraction: 0.65,
    upgradeAlternativeChance: 0.28,
    rerollThreshold: 38,
    jackpotMissChance: 0.27,
    wary: false,
  }),
  intermediate: Object.freeze({
    alternativeChance: 0.14,
    alternativeGap: 0.065,
    lookaheadDepth: 3,
    moveIntervalScale: 1.15,
    decisionDelayScale: 1.12,
    fastDropChance: 0.82,
    fastDropStartFraction: 0.3,
    upgradeAlternativeChance: 0.1,
    rerollThreshold: 49,
    jackpotMissChance: 0.12,
    wary: false,
  }),
  expert: Object.freeze({
    alternativeChance: 0,
    alternativeGap: 0,
    lookaheadDepth: 4,
    moveIntervalScale: 1,
    decisionDelayScale: 0.85,
    fastDropChance: 1,
    fastDropStartFraction: 0.3,
    upgradeAlternativeChance: 0,
    rerollThreshold: 53,
    jackpotMissChance: 0,
    wary: true,
  }),
});

/** From the weakest to the strongest. */
export const BOT_LEVELS = Object.freeze(Object.keys(BOT_SKILLS) as BotLevel[]);

/** Levels also come from saved games and from the console. */
export const isBotLevel = (level: string): level is BotLevel => Object.hasOwn(BOT_SKILLS, level);

export const botSkill = (level: string): Readonly<BotSkill> =>
  BOT_SKILLS[isBotLevel(level) ? level : 'expert'];

const SMALLEST_GAP = 120;

/** One of the choices, which come best first. The weaker levels now and then take one that is nearly as good. */
export function selectBotChoice<Choice extends { score: number }>(
  choices: readonly Choice[],
  level: string,
  random: () => number = Math.random,
): Choice | undefined {
  const [best, ...others] = choices;
  const { alternativeChance, alternativeGap } = botSkill(level);
  if (!best || alternativeChance === 0 || random() >= alternativeChance) return best;
  const lowest = best.score - Math.max(SMALLEST_GAP, Math.abs(best.score) * alternativeGap);
  const alternatives = others.filter(({ score }) => score >= lowest);
  return alternatives[Math.floor(random() * alternatives.length)] ?? best;
}
