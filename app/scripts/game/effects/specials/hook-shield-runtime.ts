import type {
  HookShieldRuntime,
  HookShieldRuntimeDeps,
} from '../../../app/assemblies/engine/gameplay-action-assembly-parts';
import { createHookShieldView } from './hook-shield-view';

export function createHookShieldRuntime(deps: HookShieldRuntimeDeps): HookShieldRuntime {
  const view = createHookShieldView({ document: deps.document, getScene: deps.getScene });

  return {
    view,
    pulse(hook) {
      if (hook) view.pulse(hook, deps.now());
    },
    stageSteal(kind, hook, target, points) {
      if (hook) view.stageSteal(kind, hook, target, points, deps.now());
    },
    sync(now) {
      const { current, grid } = deps.getGameBoard();
      const active = deps.getBoardLevelState().hookShieldActive || deps.getCardState().hookShieldCount > 0;
      view.sync({ active, current, grid, now });
    },
  };
}
