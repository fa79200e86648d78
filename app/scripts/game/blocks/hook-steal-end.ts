import type { Grid, SceneObject } from '../board/types';

/** What a hook shows while it steals. */
export interface HookStealViews {
  shield: {
    stageSteal(kind: 'cancel', owner: SceneObject, target: null, total: number, now: number): void;
  };
  awards: { stageHookSteal(kind: 'cancel', owner: SceneObject, total: number): void };
}

/** Breaks off every steal, one that is just landing too, and starts the hooks' cooldowns again. */
export function cancelHookSteals(grid: Grid, views: HookStealViews, now: number): void {
  for (const row of grid) {
    for (const cell of row) {
      if (!cell) continue;
      const { _hookStealCycle: cycle, _hookStealWaiting: waiting } = cell;
      if (!cycle && !waiting && cell._hookStealCooldownMs === undefined) continue;
      const total = cycle?.total ?? 0;
      views.shield.stageSteal('cancel', cell.obj, null, total, now);
      views.awards.stageHookSteal('cancel', cell.obj, total);
      delete cell._hookStealCycle;
      delete cell._hookStealWaiting;
      cell._hookStealCooldownMs = 0;
      cell._hookStealEpoch = (cell._hookStealEpoch ?? 0) + 1;
    }
  }
}
