/*
 * Turns a level number that runs on through a whole campaign into one that starts at 1 in its
 * world, or null when the numbers don't fit.
 */
import type { ScoreRow } from './record-types';

export interface CampaignRouteWorld {
  levels?: readonly unknown[];
  levelCount?: number;
}

const isCount = (value: unknown): value is number => Number.isInteger(value) && Number(value) >= 1;

/** A community campaign's records count its levels through. This is the place within their world. */
export function communityCampaignLevel(
  { world, level }: Pick<ScoreRow, 'world' | 'level'>,
  worlds: readonly CampaignRouteWorld[] | null | undefined,
): { world: number; level: number } | null {
  if (!Array.isArray(worlds) || !isCount(world) || world > worlds.length || !isCount(level)) return null;
  const counts = (worlds as readonly CampaignRouteWorld[]).map(
    ({ levels, levelCount }) => levels?.length ?? levelCount,
  );
  // One bad count spoils the whole campaign, even that of a later world. An empty levels array
  // counts as 0; levelCount doesn't replace it.
  if (!counts.every(isCount)) return null;
  const before = counts.slice(0, world - 1).reduce((sum, count) => sum + count, 0);
  // With worlds of 8 and 10 levels, level 12 of world 2 gives 12 - 8 = 4.
  const within = level - before;
  return within >= 1 && within <= counts[world - 1]! ? { world, level: within } : null;
}
