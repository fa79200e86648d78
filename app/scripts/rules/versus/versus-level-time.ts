import type { DuelTargets, VersusTimeRules } from '../../game/launch/level-configuration';
import { clamp } from '../numbers';
import { normalizeVersusRules, VERSUS_TIME } from './versus-rules';

const MINUTE_MS = 60000;
/** A match never runs without a clock. */
const UNLIMITED_CAMPAIGN_MS = 3 * MINUTE_MS;

const POINTS_PER_MINUTE = 4000;
const COMBOS_PER_MINUTE = 7;
const MAX_DUEL_MINUTES = 10;

const target = (value: number | undefined): number => Math.max(0, Number(value) || 0);

/** Time to fill the board, and a quarter more than the hardest objective needs. */
function duelMinutes(objective: string, targets: DuelTargets | null | undefined): number {
  const points = objective === 'combos' ? 0 : target(targets?.points) / POINTS_PER_MINUTE;
  const combos = objective === 'points' ? 0 : target(targets?.combos) / COMBOS_PER_MINUTE;
  const minutes = Math.ceil(0.75 + Math.max(0.25, points, combos) * 1.25);
  return Math.min(MAX_DUEL_MINUTES, minutes);
}

/** How long a level of a match may take. */
export function resolveVersusTimeMs(
  rules: VersusTimeRules,
  targets: DuelTargets | null | undefined,
  campaignTimeMs: number | null,
): number {
  const { deathmatchTimeMinutes, timeMinutes } = normalizeVersusRules(rules);
  if (rules.missionsMode === 'deathmatch') return deathmatchTimeMinutes * MINUTE_MS;
  if (timeMinutes > 0) return timeMinutes * MINUTE_MS;
  if (rules.missionsMode === 'campaign') {
    return campaignTimeMs !== null && campaignTimeMs > 0 ? campaignTimeMs : UNLIMITED_CAMPAIGN_MS;
  }
  return duelMinutes(rules.duelObjective, targets) * MINUTE_MS;
}

/** Minutes that the slider skips after its automatic position. */
const SKIPPED_MINUTES = VERSUS_TIME.manualMin - 1;

export const versusTimeToSlider = (minutes: number): number => (minutes > 0 ? minutes - SKIPPED_MINUTES : 0);

/** Position 0 is the automatic time, and position 1 the shortest one. */
export const VERSUS_TIME_POSITIONS = {
  min: 0,
  max: versusTimeToSlider(VERSUS_TIME.max),
  step: VERSUS_TIME.step,
} as const;

export function versusTimeFromSlider(position: unknown): number {
  const { min, max } = VERSUS_TIME_POSITIONS;
  const whole = clamp(Math.round(Number(position)) || 0, min, max);
  return whole > 0 ? whole + SKIPPED_MINUTES : 0;
}
