/*
 * Supplies a jackpot round with its numbers: reel speed, time limit, stop window, luck, link score
 * and symbol strip. The ports tell which cards, level and round are current, and the constants
 * here are fed with them into the pure formulas of the rules and the symbol pool. Cards and modes
 * are asked for at each call, so an answer can change during a round; callers that need a steady
 * value must keep it.
 */
import type { BlockDef } from '../../../rules/block-data';
import type { RandomSource } from '../../../rules/seeded-random';
import type { BlockType } from '../../board/types';
import {
  jackpotAssistWindow,
  jackpotCardStacks,
  jackpotLuckAssistPercent,
  jackpotReelSpeed,
  jackpotReelTimeLimitMs,
  jackpotReelTimeSegmentCount,
  jackpotTripleLinkScore,
} from './jackpot-rules';
import { type JackpotSpecialTypes, jackpotSymbolPool } from './jackpot-symbol-pool';
import type { JackpotRound, JackpotSymbol } from './jackpot-types';

/** A perfect jackpot pays the link this many times over. */
export const REWARD_MULTIPLIER = 10;
/** How much travel of the reel the stop forgives. */
export const ASSIST_WINDOW_MS = 200;
/** Symbols per second, without a brake. */
export const BASE_REEL_SPEED = 7.4;
/**
 * The time of one reel without cards; each time stack adds another segment, so two stacks give
 * 15,000 ms.
 */
export const REEL_TIME_SEGMENT_MS = 5000;
/**
 * Includes the target, which leaves room for nine others.
 */
export const STANDARD_SYMBOL_COUNT = 10;
const SCORE_DELTA_ROUNDING = 100;
const EXIT_ANIMATION_MS = 360;
const INTRO_PREVIEW_MS = 1300;

/**
 * The third luck card reaches the maximum: 3 × 0.1 = 0.3.
 */
const LUCK_ASSIST_PER_CARD = 0.1;
const LUCK_ASSIST_MAX = 0.3;
/**
 * Grows by the same formula as the stop assist, so three cards give 0.75 and a fourth adds
 * nothing.
 */
const SKULL_SAVE_PER_CARD = 0.25;
const SKULL_SAVE_MAX = 0.75;
/**
 * Keeps the stop window above zero when brakes bring the computed speed to zero or below, as ten
 * stacks would.
 */
const SLOWEST_REEL = 0.001;

export interface JackpotRuntimePolicyPorts {
  /** Cards of the family that are in effect. */
  appliedCardStacks(family: string): number;
  /**
   * A family without an entry has no limit.
   */
  stackLimits: Readonly<Record<string, number | undefined>>;
  luckStacks(): number;
  /**
   * Null when no round is held; the stop window then uses the speed the cards give.
   */
  round(): Pick<JackpotRound, 'reels'> | null;
  standardTypes(): readonly BlockType[];
  blockDefs: readonly BlockDef[];
  assetUrl(def: BlockDef): string;
  chestTypes: Readonly<Record<'bronze' | 'silver' | 'gold' | 'jewels', BlockType>>;
  hourglassTypes: Readonly<Record<'bronze' | 'silver' | 'gold', BlockType>>;
  /**
   * When true, the strip gets no hourglass and takes one random draw fewer, so players of one
   * match must agree on it.
   */
  unlimitedTime(): boolean;
  survivalMode(): boolean;
  potionAvailable(): boolean;
  specialTypes: JackpotSpecialTypes;
  linkSize: number;
  groupScore(size: number, points: number): number;
  linkMultiplier(size: number): number;
}

/** The rules of a round with the cards and the level as they are at the moment of the question. */
export interface JackpotRuntimePolicy {
  rewardMultiplier: number;
  /** What a skull takes or gives is a multiple of it. */
  scoreDeltaRounding: number;
  reelTimeSegmentMs: number;
  exitAnimationMs: number;
  /** How long the target is shown before the reels start. */
  introPreviewMs: number;
  brakeStacks(): number;
  timeStacks(): number;
  reelTimeSegmentCount(): number;
  reelTimeLimitMs(): number;
  /** Symbols per second. */
  reelSpeed(): number;
  /** How much the window of the stop assist grows, as a fraction. */
  luckAssistPercent(): number;
  /**
   * From 0 to 0.75, as a fraction.
   */
  skullLuckSaveChance(): number;
  /** In symbols. */
  assistWindow(reelIndex: number): number;
  /**
   * Without a source it draws from Math.random; a shared match has to pass its own, or the strips
   * differ.
   */
  symbolPool(targetType: BlockType, random?: RandomSource): JackpotSymbol[];
  tripleLinkScore(symbol: Pick<JackpotSymbol, 'points'> | null | undefined): number;
}

export function createJackpotRuntimePolicy(ports: JackpotRuntimePolicyPorts): JackpotRuntimePolicy {
  // The variant types are read once, here, unlike the cards and modes, which are asked for later.
  const { chestTypes: chests, hourglassTypes: hourglasses } = ports;
  // The weights add up to 100 and read as percentages while all four types exist. A negative type
  // drops out and the others share its part: without jewels, bronze has 50 of 95.
  const chestWeights = [
    [chests.bronze, 50],
    [chests.silver, 30],
    [chests.gold, 15],
    [chests.jewels, 5],
  ] as const;
  const hourglassWeights = [
    [hourglasses.bronze, 50],
    [hourglasses.silver, 40],
    [hourglasses.gold, 10],
  ] as const;

  // Bounds the count between zero and the family's limit; a count that is not a number becomes
  // zero.
  const stacks = (family: string) =>
    jackpotCardStacks(ports.appliedCardStacks(family), ports.stackLimits[family] ?? Number.POSITIVE_INFINITY);
  const brakeStacks = () => stacks('jackpot_brake');
  const timeStacks = () => stacks('jackpot_time');
  const reelSpeed = () => jackpotReelSpeed(brakeStacks(), BASE_REEL_SPEED);
  const luckAssistPercent = () =>
    jackpotLuckAssistPercent(ports.luckStacks(), LUCK_ASSIST_PER_CARD, LUCK_ASSIST_MAX);

  return {
    rewardMultiplier: REWARD_MULTIPLIER,
    scoreDeltaRounding: SCORE_DELTA_ROUNDING,
    reelTimeSegmentMs: REEL_TIME_SEGMENT_MS,
    exitAnimationMs: EXIT_ANIMATION_MS,
    introPreviewMs: INTRO_PREVIEW_MS,
    brakeStacks,
    timeStacks,
    reelTimeSegmentCount: () => jackpotReelTimeSegmentCount(timeStacks()),
    reelTimeLimitMs: () => jackpotReelTimeLimitMs(timeStacks(), REEL_TIME_SEGMENT_MS),
    reelSpeed,
    luckAssistPercent,
    skullLuckSaveChance: () =>
      jackpotLuckAssistPercent(ports.luckStacks(), SKULL_SAVE_PER_CARD, SKULL_SAVE_MAX),
    assistWindow(reelIndex) {
      const own = ports.round()?.reels[reelIndex]?.speed ?? 0;
      // A reel's own speed comes first, so the window fits what the player sees even if the cards
      // have changed since. Example: 7.4 × 0.2 s = 1.48 symbols, and with three luck cards 1.48 ×
      // 1.3 = 1.924.
      const speed = Math.max(SLOWEST_REEL, own > 0 ? own : reelSpeed());
      return jackpotAssistWindow(speed, ASSIST_WINDOW_MS, luckAssistPercent());
    },
    // The modes are read at the moment of drawing; a later change does not alter a strip already
    // returned.
    symbolPool: (targetType, random) =>
      jackpotSymbolPool({
        targetType,
        random,
        standardTypes: ports.standardTypes(),
        blockDefs: ports.blockDefs,
        assetUrl: ports.assetUrl,
        standardSymbolCount: STANDARD_SYMBOL_COUNT,
        chestWeights,
        hourglassWeights,
        unlimitedTime: ports.unlimitedTime(),
        survivalMode: ports.survivalMode(),
        potionAvailable: ports.potionAvailable(),
        specialTypes: ports.specialTypes,
      }),
    // The scoring ports are handed over as bare functions, so they must not depend on this. A
    // missing symbol counts as zero points.
    tripleLinkScore: (symbol) =>
      jackpotTripleLinkScore(symbol, ports.linkSize, ports.groupScore, ports.linkMultiplier),
  };
}
