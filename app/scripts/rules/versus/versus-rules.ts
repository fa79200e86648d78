/*
 * Turns match rules of unknown shape into a complete, valid set, field by field, without ever
 * rejecting the whole. The tables of limits and defaults drive the checks: choices go through
 * oneOf and scaled numbers through onScale, while speeds and duel ranges are then ordered as
 * pairs. Running the result through normalizeVersusRules again changes nothing, so callers may
 * normalize freely. The default rules are what the same path makes of no input.
 */
import type { DuelObjective, DuelRanges } from '../../game/deathmatch/duel-missions';

export type VersusMissionsMode = 'campaign' | 'duel' | 'deathmatch';

/** How a match is played. Every number is a whole one. */
export interface VersusRules extends DuelRanges {
  /** What a choice of cards costs. */
  xpPerUpgrade: 500 | 1000 | 1500;
  cardsMode: 'versus' | 'mixed';
  /** Whether everybody draws the same blocks, cards and rewards. */
  sequenceMode: 'synchronized' | 'independent';
  /**
   * Also picks the clock: a deathmatch runs on deathmatchTimeMinutes, the other modes on
   * timeMinutes.
   */
  missionsMode: VersusMissionsMode;
  campaignRaceMode: 'full' | 'world';
  duelObjective: DuelObjective;
  /** 0 finds a fitting time. */
  timeMinutes: number;
  deathmatchTimeMinutes: number;
  deathmatchHealth: number;
  /** Percent of the speed scale. */
  deathmatchInitialSpeed: number;
  deathmatchMaxSpeed: number;
  /** The most standard symbols that a match reaches. */
  deathmatchBlockTypes: number;
  /** Percent. */
  deathmatchSpecialChance: number;
}

/**
 * Valid values are counted in steps from min, not from 0. The default is handed out unchecked, so
 * it must itself lie on the scale.
 */
interface Setting {
  readonly min: number;
  readonly max: number;
  readonly step: number;
  readonly defaultValue: number;
}

interface DuelRange {
  readonly min: number;
  readonly max: number;
  readonly step: number;
  readonly defaultMin: number;
  readonly defaultMax: number;
  readonly minKey: keyof DuelRanges;
  readonly maxKey: keyof DuelRanges;
}

/**
 * Equal defaults make the standard range a single value, 1500 points or 2 combos. The two keys
 * tell normalizeDuelRanges which fields to read.
 */
export const DUEL_RANGES: Readonly<Record<'points' | 'combos', DuelRange>> = {
  points: {
    min: 500,
    max: 4000,
    step: 500,
    defaultMin: 1500,
    defaultMax: 1500,
    minKey: 'duelPointsMin',
    maxKey: 'duelPointsMax',
  },
  combos: {
    min: 1,
    max: 25,
    step: 1,
    defaultMin: 2,
    defaultMax: 2,
    minKey: 'duelCombosMin',
    maxKey: 'duelCombosMax',
  },
};

/** Between 0, which is automatic, and the shortest time lies nothing. */
export const VERSUS_TIME = { min: 0, manualMin: 5, max: 20, step: 1, defaultValue: 0 } as const;

/**
 * The keys must match fields of VersusRules, since normalizeVersusRules reads the raw value and
 * its limits by the same key.
 */
export const DEATHMATCH_SETTINGS = {
  deathmatchTimeMinutes: { min: 5, max: 20, step: 1, defaultValue: 10 },
  deathmatchHealth: { min: 5000, max: 25000, step: 500, defaultValue: 20000 },
  deathmatchInitialSpeed: { min: 0, max: 100, step: 5, defaultValue: 30 },
  deathmatchMaxSpeed: { min: 0, max: 100, step: 5, defaultValue: 90 },
  deathmatchBlockTypes: { min: 8, max: 21, step: 1, defaultValue: 16 },
  deathmatchSpecialChance: { min: 20, max: 30, step: 5, defaultValue: 20 },
} as const satisfies Partial<Record<keyof VersusRules, Setting>>;

const XP_PER_UPGRADE = [500, 1000, 1500] as const;
const CARDS_MODES = ['versus', 'mixed'] as const;
const MISSIONS_MODES = ['campaign', 'duel', 'deathmatch'] as const;
const DUEL_OBJECTIVES = ['points', 'combos', 'mixed'] as const;

type RawRules = Partial<Record<keyof VersusRules, unknown>>;

/**
 * The truth check keeps out null, whose typeof is 'object' too. An array passes, but has none of
 * the fields and so ends in defaults.
 */
const rawRules = (rules: unknown): RawRules => (typeof rules === 'object' && rules ? rules : {});

/**
 * Compares without conversion, so a caller that accepts numeric strings has to convert first, as
 * is done for xpPerUpgrade.
 */
const oneOf = <Value>(values: readonly Value[], value: unknown, fallback: Value): Value =>
  values.includes(value as Value) ? (value as Value) : fallback;

/** A value off the scale of its setting isn't moved onto it: it takes the default. */
function onScale(value: unknown, { min, max, step }: Omit<Setting, 'defaultValue'>, fallback: number) {
  // Number.isInteger is false for strings, NaN and fractions, so none of them reaches the step
  // test.
  const fits = Number.isInteger(value) && Number(value) >= min && Number(value) <= max;
  // With min 5000 and step 500, 15500 is 21 whole steps and stays, while 15250 leaves 250 and
  // gives the fallback.
  return fits && (Number(value) - min) % step === 0 ? Number(value) : fallback;
}

export function normalizeDuelRanges(rules?: unknown): DuelRanges {
  const raw = rawRules(rules);
  const bounds = (range: DuelRange): [number, number] => {
    // Each end falls back on its own before they are ordered. A points minimum of 3000 without a
    // maximum meets the default 1500 and becomes the range 1500 to 3000.
    const first = onScale(raw[range.minKey], range, range.defaultMin);
    const second = onScale(raw[range.maxKey], range, range.defaultMax);
    return [Math.min(first, second), Math.max(first, second)];
  };
  const [duelPointsMin, duelPointsMax] = bounds(DUEL_RANGES.points);
  const [duelCombosMin, duelCombosMax] = bounds(DUEL_RANGES.combos);
  return { duelPointsMin, duelPointsMax, duelCombosMin, duelCombosMax };
}

export function normalizeVersusTimeMinutes(rules?: unknown): number {
  // The scale starts at manualMin, so 3 is refused. The automatic 0 is off this scale as well and
  // survives only because the default is 0; another default would replace it.
  const { manualMin: min, max, step, defaultValue } = VERSUS_TIME;
  return onScale(rawRules(rules).timeMinutes, { min, max, step }, defaultValue);
}

/** The initial speed is never above the maximum. */
function normalizeSpeeds(raw: RawRules): Pick<VersusRules, 'deathmatchInitialSpeed' | 'deathmatchMaxSpeed'> {
  const { deathmatchInitialSpeed: initial, deathmatchMaxSpeed: maximum } = DEATHMATCH_SETTINGS;
  const first = onScale(raw.deathmatchInitialSpeed, initial, initial.defaultValue);
  const second = onScale(raw.deathmatchMaxSpeed, maximum, maximum.defaultValue);
  // Without a maximum the default must not slow the match down.
  if (raw.deathmatchMaxSpeed == null) {
    // An initial speed of 95 lifts the default maximum of 90 to 95. Ordering the pair as below
    // would start the match at 90 instead.
    return { deathmatchInitialSpeed: first, deathmatchMaxSpeed: Math.max(first, second) };
  }
  // Swapped speeds are exchanged rather than dropped: 80 and 40 become 40 and 80.
  return { deathmatchInitialSpeed: Math.min(first, second), deathmatchMaxSpeed: Math.max(first, second) };
}

/** Makes complete, valid rules of whatever was stored or sent. What is damaged takes its default. */
export function normalizeVersusRules(rules?: unknown): VersusRules {
  const raw = rawRules(rules);
  // Serves the settings that stand alone; the two speeds depend on each other and go through
  // normalizeSpeeds.
  const deathmatch = (key: keyof typeof DEATHMATCH_SETTINGS): number =>
    onScale(raw[key], DEATHMATCH_SETTINGS[key], DEATHMATCH_SETTINGS[key].defaultValue);
  return {
    xpPerUpgrade: oneOf(XP_PER_UPGRADE, Number(raw.xpPerUpgrade), 1000),
    cardsMode: oneOf(CARDS_MODES, raw.cardsMode, 'versus'),
    sequenceMode: raw.sequenceMode === 'independent' ? 'independent' : 'synchronized',
    missionsMode: oneOf(MISSIONS_MODES, raw.missionsMode, 'deathmatch'),
    campaignRaceMode: raw.campaignRaceMode === 'world' ? 'world' : 'full',
    duelObjective: oneOf(DUEL_OBJECTIVES, raw.duelObjective, 'mixed'),
    timeMinutes: normalizeVersusTimeMinutes(raw),
    deathmatchTimeMinutes: deathmatch('deathmatchTimeMinutes'),
    deathmatchHealth: deathmatch('deathmatchHealth'),
    ...normalizeSpeeds(raw),
    deathmatchBlockTypes: deathmatch('deathmatchBlockTypes'),
    deathmatchSpecialChance: deathmatch('deathmatchSpecialChance'),
    ...normalizeDuelRanges(raw),
  };
}

/**
 * Runs while the module loads, so it has to stay below the constants that it reads. All values are
 * primitives, so the shallow freeze covers everything.
 */
export const DEFAULT_VERSUS_RULES: Readonly<VersusRules> = Object.freeze(normalizeVersusRules());
