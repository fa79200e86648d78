import type { Mission } from '../outcome/types';

const SMALLEST_COMBO = 2;

/** Moves every open mission of that kind on. True when one of them did. */
function advance(
  missions: readonly Mission[],
  kind: Mission['kind'],
  progress: (mission: Mission) => number,
): boolean {
  let changed = false;
  for (const mission of missions) {
    if (mission.kind !== kind || mission.completed >= mission.count) continue;
    const completed = Math.min(mission.count, progress(mission));
    if (completed === mission.completed) continue;
    mission.completed = completed;
    changed = true;
  }
  return changed;
}

/** Credits the points gained on this level. A lower score takes nothing back. */
export const syncDuelScoreMission = (missions: readonly Mission[], gained: number): boolean =>
  advance(missions, 'score', ({ completed }) => Math.max(completed, Math.round(gained) || 0));

/** Credits the second link of a cascade with 2, the third with 3, and so on. */
export function registerDuelCombo(missions: readonly Mission[], comboCount: number): boolean {
  const links = Math.floor(comboCount);
  return links >= SMALLEST_COMBO && advance(missions, 'duel_combo', ({ completed }) => completed + links);
}
