/*
 * Turns the rival's board, intel and stored rank into a list of stats, each with a text and a bar
 * percentage. `opponentStatValues` first settles whether the match is timed, lets
 * `opponentStatKinds` choose the rows and their order from the rules, then looks up one reading
 * per kind in `READINGS`. The readings take the fresher source first and fall back to the rank
 * when that source says nothing. Nothing is stored between calls.
 */
import type { DuelObjective } from '../../../game/deathmatch/duel-missions';
import { pointsText } from '../../../game/effects/points-text';
import { isUnlimitedTimeMs } from '../../../game/launch/unlimited-time';
import { formatTime } from '../../../game/outcome/clock/level-clock-time';
import type { VersusMissionsMode } from '../../../rules/versus/versus-rules';
import { type BoardMeta, META } from '../../stream/board-frame';
import type { NormalizedIntel, RankValues } from '../../stream/intel-types';
import { isFiniteNumber, wholeOf } from '../../stream/wire-values';
import {
  NO_VALUE,
  progressOf,
  type StatProgress,
  versusProgressFromLiveRank,
  versusStatsMissionProgress,
  versusStatsPercentText,
  xpProgressOf,
} from './progress';

export type StatKind = 'score' | 'xp' | 'points-progress' | 'combo-progress' | 'missions' | 'health' | 'time';

export interface StatRules {
  deathmatch: boolean;
  missionsMode: VersusMissionsMode;
  duelObjective: DuelObjective;
}

/** What the board and the intel say holds over the rank, which comes more seldom. */
export interface StatSources extends StatRules {
  meta: BoardMeta | undefined;
  intel: NormalizedIntel | null;
  rank: Partial<RankValues> | undefined;
  /**
   * Used when the board's meta holds no limit.
   */
  configuredTimeMs: number | null | undefined;
  /** For the numbers. */
  locale: string;
}

export interface StatValue {
  kind: StatKind;
  text: string;
  /** How full its bar is. */
  percent: number;
}

const DUEL_STATS: Readonly<Record<DuelObjective, readonly StatKind[]>> = {
  points: ['points-progress'],
  combos: ['combo-progress'],
  mixed: ['points-progress', 'combo-progress'],
};

/** The stats of a match, from the top. */
export function opponentStatKinds(match: StatRules & { timed: boolean }): StatKind[] {
  const last: StatKind[] = match.timed ? ['time', 'score'] : ['score'];
  // Deathmatch is tested first, so there the missions mode has no say. A timed one gives health,
  // xp, time, score.
  if (match.deathmatch) return ['health', 'xp', ...last];
  if (match.missionsMode !== 'duel') return ['xp', 'missions', ...last];
  // For example, a timed duel with the mixed objective gives points, combo, xp, time, score.
  return [...DUEL_STATS[match.duelObjective], 'xp', ...last];
}

type Reading = Omit<StatValue, 'kind'>;

const percentReading = (progress: StatProgress): Reading => ({
  text: versusStatsPercentText(progress),
  percent: progress.percent,
});

function missionReading(intel: NormalizedIntel | null, ranked: unknown, kind?: string): Reading {
  // Without a `kind` all missions count together. A total of 0 means that the intel holds no such
  // mission, and then the rank's figure stands in.
  const told = versusStatsMissionProgress(intel?.missions, kind ? [kind] : null);
  return percentReading(told.total ? told : versusProgressFromLiveRank(ranked));
}

/**
 * `??` and not `||`, so a limit of 0 told by the board still wins over the configured one.
 */
const timeLimitOf = ({ meta, configuredTimeMs }: StatSources) => meta?.[META.timeLimitMs] ?? configuredTimeMs;

const READINGS: Readonly<Record<StatKind, (sources: StatSources) => Reading>> = {
  score({ meta, rank, locale }) {
    const score = meta?.[META.score] ?? rank?.score;
    // The score has no bar, hence the fixed 0. A score that is missing or not finite shows the
    // placeholder.
    return { text: isFiniteNumber(score) ? pointsText(wholeOf(score), locale) : NO_VALUE, percent: 0 };
  },
  xp: ({ meta, rank }) => percentReading(xpProgressOf(meta) ?? versusProgressFromLiveRank(rank?.xpProgress)),
  'points-progress': ({ intel, rank }) => missionReading(intel, rank?.pointsProgress, 'score'),
  'combo-progress': ({ intel, rank }) => missionReading(intel, rank?.comboProgress, 'duel_combo'),
  missions: ({ intel, rank }) => missionReading(intel, rank?.missionProgress),
  health({ intel }) {
    const total = wholeOf(intel?.health?.max);
    // Health above the maximum is capped: 120 of 100 reads as 100 of 100.
    return percentReading(progressOf(Math.min(total, wholeOf(intel?.health?.current)), total));
  },
  time(sources) {
    const left = sources.meta?.[META.timeLeftMs];
    // Tests for `undefined` alone, so 0 ms left is still shown as a time.
    if (left === undefined) return { text: NO_VALUE, percent: 0 };
    // `|| 0` turns a limit that is null, undefined or NaN into a number for `progressOf`.
    return { text: formatTime(left), percent: progressOf(left, timeLimitOf(sources) || 0).percent };
  },
};

export function opponentStatValues(sources: StatSources): StatValue[] {
  const limit = timeLimitOf(sources);
  // While nothing is known of a limit, its row keeps its place.
  const timed = limit === undefined || Number.isNaN(limit) || !isUnlimitedTimeMs(limit);
  return opponentStatKinds({ ...sources, timed }).map((kind) => ({ kind, ...READINGS[kind](sources) }));
}
