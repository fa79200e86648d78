import { clamp } from '../../../rules/numbers';
import type { BoardMeta } from '../../stream/board-frame';
import { type NormalizedIntel, type RankValues, VERSUS_RANK_PROGRESS_MAX } from '../../stream/intel-types';
import { MISSION_MEASURES } from '../../stream/live-rank-session';
import { isFiniteNumber, wholeOf } from '../../stream/wire-values';

/** A total of 0 means that nothing is known. */
export interface StatProgress {
  completed: number;
  total: number;
  percent: number;
}

type Missions = readonly { kind?: string; count?: number; completed?: number }[] | null | undefined;
type MissionKinds = readonly string[] | null;

/** In place of a value that isn't known. */
export const NO_VALUE = '—';

export const progressOf = (completed: number, total: number): StatProgress => ({
  completed,
  total,
  percent: total ? (completed / total) * 100 : 0,
});

const inMillionths = (completed: number, total: number): number =>
  total ? Math.round((completed / total) * VERSUS_RANK_PROGRESS_MAX) : 0;

/** Over the missions of these kinds, or over all. What exceeds a mission's count is worth nothing. */
export function versusStatsMissionProgress(missions: Missions, kinds?: MissionKinds): StatProgress {
  let completed = 0;
  let total = 0;
  for (const mission of missions ?? []) {
    if (kinds && !kinds.includes(mission.kind ?? '')) continue;
    const count = wholeOf(mission.count);
    total += count;
    completed += Math.min(count, wholeOf(mission.completed));
  }
  return progressOf(completed, total);
}

export function versusRankMissionProgress(missions: Missions, kinds?: MissionKinds): number {
  const { completed, total } = versusStatsMissionProgress(missions, kinds);
  return inMillionths(completed, total);
}

export const versusProgressFromLiveRank = (value: unknown): StatProgress =>
  isFiniteNumber(value)
    ? progressOf(Math.min(wholeOf(value), VERSUS_RANK_PROGRESS_MAX), VERSUS_RANK_PROGRESS_MAX)
    : progressOf(0, 0);

export const versusStatsPercentText = ({ total, percent }: StatProgress): string =>
  total ? `${Math.round(clamp(percent, 0, 100))}%` : NO_VALUE;

/** Null when the rival's game doesn't tell of experience. */
export function xpProgressOf(meta: BoardMeta | undefined): StatProgress | null {
  const [, , , , , xp, xpMax] = meta ?? [];
  return isFiniteNumber(xp) && isFiniteNumber(xpMax) && xpMax > 0
    ? progressOf(clamp(xp, 0, xpMax), xpMax)
    : null;
}

/** What a watched board says of its player's rank. */
export function rankOfBoard(meta: BoardMeta): Partial<RankValues> {
  const [, , , score] = meta;
  const xp = xpProgressOf(meta);
  return xp ? { score, xpProgress: inMillionths(xp.completed, xp.total) } : { score };
}

/** Only the fields that the intel has something for, so that the others keep what they were told. */
export function rankOfIntel({ health, missions }: NormalizedIntel): Partial<RankValues> {
  const values: Partial<RankValues> = health ? { health: health.current } : {};
  for (const [field, kinds] of MISSION_MEASURES) {
    const { completed, total } = versusStatsMissionProgress(missions, kinds);
    if (total) values[field] = inMillionths(completed, total);
  }
  return values;
}
