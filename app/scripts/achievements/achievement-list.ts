import type { AchievementEntry } from './achievement-catalogue';
import type { AchievementSnapshot } from './achievement-service';

/** In the order in which they are shown. */
export const GROUPS = ['base', 'campaign', 'versus', 'coop', 'survival', 'community', 'classic'] as const;
export type AchievementGroup = (typeof GROUPS)[number];

export const FILTERS = ['all', 'unlocked', 'locked'] as const;
export type AchievementFilter = (typeof FILTERS)[number];

export interface AchievementSection {
  group: AchievementGroup;
  /** Both count the whole group, whatever the filter. */
  unlocked: number;
  total: number;
  /** Never empty. */
  shown: readonly AchievementEntry[];
}

export const groupOf = ({ group }: AchievementEntry): AchievementGroup =>
  GROUPS.find((known) => known === group) ?? 'base';

export function achievementSections(
  catalogue: readonly AchievementEntry[],
  { unlocked }: Pick<AchievementSnapshot, 'unlocked'>,
  filter: AchievementFilter,
): AchievementSection[] {
  const isUnlocked = ({ id }: AchievementEntry) => Object.hasOwn(unlocked, id);
  return GROUPS.map((group) => {
    const entries = catalogue.filter((entry) => groupOf(entry) === group);
    return {
      group,
      unlocked: entries.filter(isUnlocked).length,
      total: entries.length,
      shown: entries.filter((entry) => filter === 'all' || isUnlocked(entry) === (filter === 'unlocked')),
    };
  }).filter(({ shown }) => shown.length > 0);
}

/** How far the player is on the way to the target. */
export function achievementProgress(
  { id, target = 0, counter }: AchievementEntry,
  snapshot: AchievementSnapshot,
): number {
  if (Object.hasOwn(snapshot.unlocked, id)) return target;
  const counted = counter === 'classicGamesFinished' ? snapshot.classicGamesFinished : snapshot.gamesPlayed;
  return Math.min(target, counted || 0);
}

/** The cards stand in rows of two; each group begins a new row. Keeps the column where the row has one. */
export function cardInNextRow(groupSizes: readonly number[], index: number, step: -1 | 1): number {
  const rows: number[][] = [];
  let first = 0;
  for (const size of groupSizes) {
    for (let at = 0; at < size; at += 2)
      rows.push(at + 1 < size ? [first + at, first + at + 1] : [first + at]);
    first += size;
  }
  const current = rows.findIndex((row) => row.includes(index));
  if (current < 0) return index;
  const next = rows[Math.max(0, Math.min(rows.length - 1, current + step))]!;
  return next[rows[current]!.indexOf(index)] ?? next.at(-1)!;
}
