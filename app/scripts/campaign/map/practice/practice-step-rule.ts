import type { CampaignMapWorld } from '../../campaign-map-worlds';
import type { CampaignWorldSpan } from '../../campaign-progress';
import type { PracticeSelectionKind } from '../../campaign-session-state';

export interface PracticeSelection {
  kind: PracticeSelectionKind;
  /** A world's first level stands for the world. */
  globalLevel: number;
  world: CampaignMapWorld;
}

export interface PracticeReach {
  /** The highest level that may be selected. */
  limit: number;
  startOf(world: CampaignMapWorld): number;
}

/**
 * One step along the route as it is seen: a world, its levels one by one, the next world.
 * Nothing when the way ends there or isn't open yet.
 */
export function stepAlongRoute(
  kind: PracticeSelectionKind,
  globalLevel: number,
  direction: 1 | -1,
  { world, start, end, worlds }: CampaignWorldSpan,
  { limit, startOf }: PracticeReach,
): PracticeSelection | null {
  if (!world) return null;
  const index = worlds.findIndex(({ id }) => id === world.id);
  const select = (kind: PracticeSelectionKind, world: CampaignMapWorld | undefined, globalLevel: number) =>
    world && globalLevel >= 1 && globalLevel <= limit ? { kind, globalLevel, world } : null;

  if (kind === 'world') {
    if (direction > 0) return world.finalEncounter ? null : select('level', world, start);
    return select('level', worlds[index - 1], start - 1);
  }
  if (direction < 0 && globalLevel === start) return select('world', world, start);
  if (direction > 0 && globalLevel === end) {
    const next = worlds[index + 1];
    return next ? select('world', next, startOf(next)) : null;
  }
  return select('level', world, globalLevel + direction);
}
