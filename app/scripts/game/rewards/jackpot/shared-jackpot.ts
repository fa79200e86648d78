/*
 * Turns untyped data from the other player into typed jackpot rounds and stops, and draws the
 * config that both screens share. The readers build new objects field by field, so unknown fields
 * are not carried along. Fields a round can't do without make the reader answer null, while lesser
 * ones fall back to zero, empty text or nothing. When a config is drawn, the strip takes from the
 * random source first and the phases after it, so the same seed repeats only in that order.
 */
import type { BlockDef } from '../../../rules/block-data';
import type { RandomSource } from '../../../rules/seeded-random';
import type { BlockType, JackpotTarget } from '../../board/types';
import type { ActiveCard } from '../../cards/types';
import { recordField, textField } from '../../coop/wire/packets';
import type { JackpotRuntimePolicy } from './jackpot-runtime-policy';
import {
  JACKPOT_REEL_COUNT,
  JACKPOT_RESULT_STATES,
  JACKPOT_RESULT_VARIANTS,
  JACKPOT_TIERS,
  type JackpotEffects,
  type JackpotResult,
  type JackpotSharedConfig,
  type JackpotStopAction,
  type SharedJackpotOutcome,
} from './jackpot-types';

/** What the player who has won a shared jackpot sends to the other one. */
export interface SharedJackpotPayload {
  queue: JackpotTarget[];
  /** One for each round. */
  configs: JackpotSharedConfig[];
  effects: JackpotEffects;
}

/**
 * Upper bounds for received data. A list that exceeds its limit counts as empty and a number as
 * invalid; neither is cut down to fit.
 */
const MAX_ROUNDS = 64;
const MAX_STRIP = 64;
const MAX_TEXT = 80;
const MAX_HOLD_MS = 5000;
const MAX_SPEED = 50;
const MAX_LIMIT_MS = 60_000;
const MAX_SEGMENTS = 4;
const MAX_STACKS = 9;

/**
 * A list that is too long is dropped whole: 65 rounds give an empty list, and the payload is then
 * refused.
 */
const listOf = (value: unknown, limit: number): readonly unknown[] =>
  Array.isArray(value) && value.length <= limit ? value : [];
/**
 * NaN fails both comparisons, and infinities fail because the bounds passed in are finite.
 */
const isWithin = (value: unknown, least: number, most: number): value is number =>
  typeof value === 'number' && value >= least && value <= most;
const isWhole = (value: unknown, least: number, most: number): value is number =>
  isWithin(value, least, most) && Number.isInteger(value);
/**
 * Falls back to 0 instead of clamping: with a limit of 9, a value of 12 becomes 0, not 9.
 */
const numberOf = (value: unknown, most: number): number => (isWithin(value, 0, most) ? value : 0);
const textOf = (value: unknown): string => textField(value).slice(0, MAX_TEXT);
/**
 * Answers with the entry from our own list, which gives the result its narrow type without a cast.
 */
const oneOf = <Name extends string>(names: readonly Name[], value: unknown): Name | undefined =>
  names.find((name) => name === value);

/**
 * Only the state decides whether there is a result. Bad texts become empty, and a bad variant
 * becomes undefined.
 */
function readResult(value: unknown): JackpotResult | null {
  const { label, value: amount, state, variant } = recordField(value);
  const known = oneOf(JACKPOT_RESULT_STATES, state);
  if (!known) return null;
  return {
    label: textOf(label),
    value: textOf(amount),
    state: known,
    variant: oneOf(JACKPOT_RESULT_VARIANTS, variant),
  };
}

/**
 * The tier and a hold time of 0 to 5000 ms are required. An unreadable result is kept as null
 * within a valid outcome.
 */
function readOutcome(value: unknown): SharedJackpotOutcome | null {
  const { tier, holdMs, result } = recordField(value);
  const known = oneOf(JACKPOT_TIERS, tier);
  if (!known || !isWithin(holdMs, 0, MAX_HOLD_MS)) return null;
  return { tier: known, holdMs, result: readResult(result) };
}

/** Checks a stop that came over the network. Null when it isn't one. */
export function readJackpotStop(action: unknown): JackpotStopAction | null {
  const { op, round, index, phase, stopAt, key, outcome } = recordField(action);
  // Rounds count from 1 but reels from 0, so the last valid index is one less than the number of
  // reels.
  if (op !== 'stop' || !isWhole(round, 1, MAX_ROUNDS) || !isWhole(index, 0, JACKPOT_REEL_COUNT - 1)) {
    return null;
  }
  const limit = Number.MAX_SAFE_INTEGER;
  // Fractions pass here, as in a phase of 2.2. Whether the stop fits the strip of the current
  // round is not decided in this function.
  if (!isWithin(phase, -limit, limit) || !isWithin(stopAt, -limit, limit) || typeof key !== 'string') {
    return null;
  }
  // An outcome that can't be read becomes null and does not refuse the stop.
  return { op, round, index, phase, stopAt, key, outcome: readOutcome(outcome) };
}

export interface SharedJackpotChecks {
  blockDefs: readonly BlockDef[];
  isKnownCard(id: string): boolean;
}

/** Checks a shared jackpot that came over the network. Null when it can't be played. */
export function readSharedJackpot(
  payload: unknown,
  checks: SharedJackpotChecks,
): SharedJackpotPayload | null {
  const sent = recordField(payload);
  // A block type is an index into blockDefs, so the last valid one is the length less one.
  const isBlock = (type: unknown): type is BlockType => isWhole(type, 0, checks.blockDefs.length - 1);

  const queue = listOf(sent.queue, MAX_ROUNDS).flatMap((entry): JackpotTarget[] => {
    const { targetType, heldLinkScore } = recordField(entry);
    const isRound = isBlock(targetType);
    return isRound ? [{ targetType, heldLinkScore: numberOf(heldLinkScore, Number.MAX_SAFE_INTEGER) }] : [];
  });
  const configs = listOf(sent.configs, MAX_ROUNDS).flatMap((entry): JackpotSharedConfig[] => {
    const { symbolTypes, phases, speed, timeLimit, segments } = recordField(entry);
    const strip = listOf(symbolTypes, MAX_STRIP);
    // Phases out of range are filtered out, and the count is checked afterwards: 0.2, 1.5, 0.4
    // leaves two, too few for three reels, so the config is dropped.
    const starts = listOf(phases, JACKPOT_REEL_COUNT).filter((phase) => isWithin(phase, 0, 1));
    if (strip.length === 0 || !strip.every(isBlock) || starts.length < JACKPOT_REEL_COUNT) return [];
    if (!isWithin(speed, 0.1, MAX_SPEED) || !isWithin(timeLimit, 1, MAX_LIMIT_MS)) return [];
    if (!isWhole(segments, 1, MAX_SEGMENTS)) return [];
    return [{ symbolTypes: [...strip] as BlockType[], phases: starts, speed, timeLimit, segments }];
  });
  // Each round needs its config. With two queue entries and one refused config the lengths are 2
  // and 1, and the whole payload is refused.
  if (queue.length === 0 || queue.length !== configs.length) return null;

  const effects = recordField(sent.effects);
  // Unknown cards are left out one by one, without refusing the payload. More than 99 entries
  // leave no cards at all.
  const activeCards = listOf(effects.activeCards, 99).flatMap((entry): ActiveCard[] => {
    const { id, levelsRemaining, pendingActivation } = recordField(entry);
    if (typeof id !== 'string' || !checks.isKnownCard(id)) return [];
    return [
      {
        id,
        levelsRemaining: numberOf(levelsRemaining, 999),
        ...(pendingActivation ? { pendingActivation: true } : {}),
      },
    ];
  });
  // Missing effects are no reason to refuse: the stacks become 0 and the cards an empty list.
  // luckAssistPercent is a share from 0 to 1, so 50 would become 0.
  return {
    queue,
    configs,
    effects: {
      brakeStacks: numberOf(effects.brakeStacks, MAX_STACKS),
      timeStacks: numberOf(effects.timeStacks, MAX_STACKS),
      luckAssistPercent: numberOf(effects.luckAssistPercent, 1),
      luckCount: numberOf(effects.luckCount, MAX_STACKS),
      activeCards,
    },
  };
}

/** Draws what both screens have to show alike in one round. */
export const createJackpotSharedConfig = (
  policy: Pick<JackpotRuntimePolicy, 'symbolPool' | 'reelSpeed' | 'reelTimeLimitMs' | 'reelTimeSegmentCount'>,
  targetType: BlockType,
  random: RandomSource,
): JackpotSharedConfig => ({
  symbolTypes: policy.symbolPool(targetType, random).map(({ type }) => type),
  phases: Array.from({ length: JACKPOT_REEL_COUNT }, () => random()),
  speed: policy.reelSpeed(),
  timeLimit: policy.reelTimeLimitMs(),
  segments: policy.reelTimeSegmentCount(),
});
