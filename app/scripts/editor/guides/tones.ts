/*
 * Converts a slider's reading into a direction, a severity from 0 to 1 and a colour. Each tone
 * function has a comfortable band that gives the normal tone; outside it the distance is scaled to
 * a severity and passed to the low or the high colour ramp.
 */
import type { LevelTimeEstimate } from './estimate/time-estimator';
import { clamp } from './numbers';

export type Rgb = readonly [number, number, number];

/** How far a slider lies from the comfortable range, and the colour that says so. */
export interface SliderTone {
  direction: 'normal' | 'low' | 'high';
  /** From 0 to 1. */
  severity: number;
  rgb: Rgb;
}

const COLORS = {
  normal: [160, 80, 255],
  orange: [255, 159, 47],
  low: [255, 56, 82],
  high: [55, 151, 255],
  shade: [24, 12, 38],
} as const;

const ORANGE_AT = 0.55;
/** The severity of a limit that just allows the fastest play. */
const FAST_PLAY_SEVERITY = 0.58;

/**
 * Shared by all callers that get a normal tone, hence frozen.
 */
export const NORMAL_TONE: SliderTone = Object.freeze({
  direction: 'normal',
  severity: 0,
  rgb: COLORS.normal,
});

function mix(from: Rgb, to: Rgb, amount: number): Rgb {
  const channel = (i: number): number => Math.round(from[i] + (to[i] - from[i]) * clamp(amount, 0, 1));
  return [channel(0), channel(1), channel(2)];
}

/**
 * Darkens by 28 percent: the normal 160, 80, 255 becomes 122, 61, 194.
 */
export const thumbColor = ({ rgb }: SliderTone): Rgb => mix(rgb, COLORS.shade, 0.28);

function tooHigh(deviation: number): SliderTone {
  const severity = clamp(deviation, 0, 1);
  return { direction: 'high', severity, rgb: mix(COLORS.normal, COLORS.high, severity) };
}

/** Turns orange early, and red only at the very end. */
function tooLow(deviation: number): SliderTone {
  const severity = clamp(deviation, 0, 1);
  // The exponent lifts small severities: 0.1 shows as about 0.28, already halfway to orange, and
  // full orange comes near severity 0.34.
  const visual = severity ** 0.55;
  const rgb =
    visual <= ORANGE_AT
      ? mix(COLORS.normal, COLORS.orange, visual / ORANGE_AT)
      : mix(COLORS.orange, COLORS.low, (visual - ORANGE_AT) / (1 - ORANGE_AT));
  return { direction: 'low', severity, rgb };
}

/**
 * Comfortable from 34 to 67; severity reaches 1 at speeds 1 and 100.
 */
export function speedTone(perceivedSpeed: number): SliderTone {
  if (perceivedSpeed < 34) return tooLow((34 - perceivedSpeed) / 33);
  return perceivedSpeed > 67 ? tooHigh((perceivedSpeed - 67) / 33) : NORMAL_TONE;
}

/**
 * Severity reaches 1 at 0.6 and at 3.25 types per column.
 */
export function varietyTone(typesPerColumn: number): SliderTone {
  if (typesPerColumn < 1.25) return tooLow((1.25 - typesPerColumn) / 0.65);
  return typesPerColumn > 2 ? tooHigh((typesPerColumn - 2) / 1.25) : NORMAL_TONE;
}

/** A limit of 0 is no limit. */
export function timeTone(seconds: number, estimate: LevelTimeEstimate | null | undefined): SliderTone {
  if (!estimate) return NORMAL_TONE;
  // Tested before the limit of 0, so an infeasible level stays at full severity even without a
  // limit.
  if (!estimate.feasible) return tooLow(1);
  if (seconds === 0) return tooHigh(1);
  const { fastSeconds: fast, targetSeconds: target, comfortableSeconds: comfortable } = estimate;
  // With fast 60 and target 100, 30 seconds give 0.58 + 0.42 × 0.5 = 0.79 and 80 seconds give 0.58
  // × 20 / 40 = 0.29. Both formulas meet at 0.58 where the limit equals fast.
  if (seconds < fast) return tooLow(FAST_PLAY_SEVERITY + (1 - FAST_PLAY_SEVERITY) * (1 - seconds / fast));
  if (seconds < target) return tooLow((FAST_PLAY_SEVERITY * (target - seconds)) / Math.max(1, target - fast));
  if (seconds <= comfortable) return NORMAL_TONE;
  // The divisor is held at 1 or more, so equal bounds cannot divide by zero.
  return tooHigh((seconds - comfortable) / Math.max(1, estimate.abundantSeconds - comfortable));
}
