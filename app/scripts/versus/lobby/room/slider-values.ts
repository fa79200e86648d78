/*
 * Turns raw slider values into partial rule changes that a caller can merge into the draft. A key
 * belongs either to a pair of thumbs or to a single setting, and the lookup for the other kind
 * answers null, so callers can try one after the other. Values are first snapped to the step and
 * then clamped; time takes its own route, because its slider counts positions rather than minutes.
 */
import { clamp } from '../../../rules/numbers';
import { versusTimeFromSlider } from '../../../rules/versus/versus-level-time';
import { DEATHMATCH_SETTINGS, DUEL_RANGES, type VersusRules } from '../../../rules/versus/versus-rules';

interface Scale {
  readonly min: number;
  readonly max: number;
  readonly step: number;
}

type BoundKey = (typeof DUEL_RANGES)['points']['minKey'] | 'deathmatchInitialSpeed' | 'deathmatchMaxSpeed';

/** Two thumbs on one track. */
export interface PairedRange extends Scale {
  readonly minKey: BoundKey;
  readonly maxKey: BoundKey;
}

const PAIRED_RANGES: readonly PairedRange[] = [
  DUEL_RANGES.points,
  DUEL_RANGES.combos,
  {
    ...DEATHMATCH_SETTINGS.deathmatchInitialSpeed,
    minKey: 'deathmatchInitialSpeed',
    maxKey: 'deathmatchMaxSpeed',
  },
];
const SINGLE_SETTINGS = [
  'deathmatchTimeMinutes',
  'deathmatchHealth',
  'deathmatchBlockTypes',
  'deathmatchSpecialChance',
] as const;

/**
 * Steps count from min, not from zero. The `|| 0` turns NaN into no steps, so an unreadable value
 * lands on min; the result can still lie outside the range until it is clamped.
 */
const snap = (value: number, { min, step }: Scale) => min + (Math.round((value - min) / step) || 0) * step;

export const pairedRangeOf = (key: string | undefined): PairedRange | undefined =>
  PAIRED_RANGES.find(({ minKey, maxKey }) => key === minKey || key === maxKey);

/** The thumbs can meet, but never cross. */
export function boundChange(
  rules: VersusRules,
  key: string | undefined,
  value: number,
): Partial<VersusRules> | null {
  const range = pairedRangeOf(key);
  if (!range) return null;
  const snapped = snap(value, range);
  // The partner's present value replaces one end of the range: with speeds at 30 and 90, a maximum
  // dragged to 0 becomes 30.
  return key === range.minKey
    ? { [range.minKey]: clamp(snapped, range.min, rules[range.maxKey]) }
    : { [range.maxKey]: clamp(snapped, rules[range.minKey], range.max) };
}

export function settingChange(key: string | undefined, value: number): Partial<VersusRules> | null {
  const setting = SINGLE_SETTINGS.find((name) => name === key);
  if (!setting) return null;
  const scale = DEATHMATCH_SETTINGS[setting];
  return { [setting]: clamp(snap(value, scale), scale.min, scale.max) };
}

export const timeChange = (position: number): Partial<VersusRules> => ({
  timeMinutes: versusTimeFromSlider(position),
});

/** The thumb that a press at this value takes. */
export function nearerBound(rules: VersusRules, { minKey, maxKey }: PairedRange, value: number): BoundKey {
  // Thumbs that sit together can only move apart, so the side of the press decides. Otherwise the
  // nearer one wins, and an exact tie goes to the upper: with 1000 and 2000, a press at 1500 takes
  // maxKey.
  const [low, high] = [rules[minKey], rules[maxKey]];
  const takesLow = low === high ? value <= low : Math.abs(value - low) < Math.abs(value - high);
  return takesLow ? minKey : maxKey;
}
