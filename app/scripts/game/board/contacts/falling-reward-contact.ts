import { BLOCK_COLLISION_HALF } from '../piece-collision';
import type { ScenePoint } from '../types';

const EXTENT = 2 * BLOCK_COLLISION_HALF;

/**
 * Whether two block squares, each moving along a straight line during the same step, touch at some moment
 * of it. Both are fast enough to pass through each other between two frames.
 */
export function sweptContact(
  rewardFrom: ScenePoint,
  rewardTo: ScenePoint,
  playerFrom: ScenePoint,
  playerTo: ScenePoint,
): boolean {
  let entry = 0;
  let exit = 1;
  for (const axis of ['x', 'y'] as const) {
    const start = rewardFrom[axis] - playerFrom[axis];
    const change = rewardTo[axis] - playerTo[axis] - start;
    if (Math.abs(change) < 1e-8) {
      if (Math.abs(start) > EXTENT) return false;
      continue;
    }
    const a = (-EXTENT - start) / change;
    const b = (EXTENT - start) / change;
    entry = Math.max(entry, Math.min(a, b));
    exit = Math.min(exit, Math.max(a, b));
    if (entry > exit) return false;
  }
  return true;
}
