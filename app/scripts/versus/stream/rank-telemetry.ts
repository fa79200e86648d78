/*
 * Decides on each tick whether the local rank goes to the rivals through the match. A tick
 * captures the rank, reduces it to two signatures, one for the effects and one for the bounded
 * values, and compares them with those of the last successful send. That memory lasts until
 * `clear`, after which the next rank counts as new.
 */
import { isBotId } from '../../rules/versus/versus-bots';
import {
  MAX_INTEL_ENTRIES,
  RANK_PROGRESS_FIELDS,
  type RankRecord,
  type RankValues,
  VERSUS_RANK_PROGRESS_MAX,
} from './intel-types';
import type { StreamMatch } from './stream-match';
import type { StreamCaptures } from './stream-types';
import { roundedOf, wholeOf } from './wire-values';

export const RANK_UPDATE_INTERVAL_MS = 1000;
export const RANK_HEARTBEAT_MS = 10_000;
const LARGEST_AMOUNT = 1_000_000_000;

export interface RankTelemetryDeps {
  match: StreamMatch;
  captures: StreamCaptures;
  connected(): boolean;
}

/** Tells the human rivals a changed rank once a second, changed effects at once, and the same rank every 10 s. */
export interface RankTelemetry {
  tick(now: number): void;
  clear(): void;
}

function boundedValues(rank: RankRecord): RankValues {
  // Caps only the top: a score of 2,000,000,000 goes out as 1,000,000,000. The signature is made
  // from capped values, so growth beyond the cap doesn't count as a change.
  const bounded = (value: number, most: number) => Math.min(most, roundedOf(value));
  const values: RankValues = { level: wholeOf(rank.level, 1), score: bounded(rank.score, LARGEST_AMOUNT) };
  if (rank.health !== undefined) values.health = bounded(rank.health, LARGEST_AMOUNT);
  for (const field of RANK_PROGRESS_FIELDS) {
    const progress = rank[field];
    if (progress !== undefined) values[field] = bounded(progress, VERSUS_RANK_PROGRESS_MAX);
  }
  return values;
}

export function createRankTelemetry({ match, captures, connected }: RankTelemetryDeps): RankTelemetry {
  let sent: { rankSignature: string; effectSignature: string; at: number } | null = null;
  // Minus infinity makes the first interval check pass at whatever time the clock starts.
  let attemptedAt = Number.NEGATIVE_INFINITY;

  return {
    tick(now) {
      if (!connected() || match.livingRivals().every(isBotId)) return;
      const rank = captures.rank?.();
      if (!rank) return;

      const { iceBootActive, hookShieldActive } = rank;
      const effects = rank.effects.slice(0, MAX_INTEL_ENTRIES);
      // Without the seconds: the rivals count those down themselves.
      const effectSignature = JSON.stringify([
        effects.map(({ id, remaining, status }) => [id, remaining, status === true]),
        iceBootActive,
        hookShieldActive,
      ]);
      // False as long as nothing has been sent, and after changed effects failed to go out. The
      // next tick then tries again without waiting for the interval.
      const sameEffects = effectSignature === sent?.effectSignature;
      if (sameEffects && now - attemptedAt < RANK_UPDATE_INTERVAL_MS) return;
      // Set even if nothing is sent below, so unchanged effects lead to one comparison of values a
      // second, not one on every tick.
      attemptedAt = now;

      const values = boundedValues(rank);
      const rankSignature = JSON.stringify(values);
      if (sameEffects && rankSignature === sent?.rankSignature && now - sent.at < RANK_HEARTBEAT_MS) return;
      if (match.send({ action: 'rank.update', ...values, effects, iceBootActive, hookShieldActive })) {
        // Only a successful send is remembered. A changed rank that failed still differs from
        // `sent`, and is tried again after the interval.
        sent = { rankSignature, effectSignature, at: now };
      }
    },
    clear() {
      sent = null;
      attemptedAt = Number.NEGATIVE_INFINITY;
    },
  };
}
