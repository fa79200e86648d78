import type { GameplayEngineAssembly, GameplayEngineAssemblyPorts } from '../../../app/ports/gameplay-engine';
import type { RuntimeEnvironment } from '../../../runtime/runtime-environment-types';
import type { BoardLevelState, GameBoard, SceneObject } from '../../board/types';
import type { CardStateFields } from '../../cards/types';
import type { HookStealStep } from '../../piece/fall/piece-interaction-types';
import { createHookShieldView } from './hook-shield-view';

export interface HookShieldRuntimeDeps extends Pick<RuntimeEnvironment, 'document'> {
  getScene(): GameplayEngineAssemblyPorts['scene'];
  getBoardLevelState(): Pick<BoardLevelState, 'hookShieldActive'>;
  getCardState(): Pick<CardStateFields, 'hookShieldCount'>;
  getGameBoard(): GameBoard;
  now(): number;
}

/** The bubbles over protected hooks, and the contours of what a hook steals. */
export interface HookShieldRuntime {
  view: GameplayEngineAssembly['_hookShieldView'];
  /** Lets the bubble over this hook swell for a moment. */
  pulse(hook: SceneObject | null | undefined): void;
  stageSteal: HookStealStep['stage'];
  /** Brings every bubble and contour up to date for this time in ms. */
  sync(now: number): void;
}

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
