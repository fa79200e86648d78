/*
 * Joins the two halves of a statue effect: markup laid over the stage and a pose played on the
 * board's objects. Cells are turned into world positions and then stage points, from which the
 * markup is built. Each element shown is held with its removal timer until that timer fires or
 * `clear` ends both. The poses keep their own state and are cleared along with the markup.
 */
import type { Camera } from 'three';
import type { RuntimeEnvironment, TimerHandle } from '../../../runtime/runtime-environment-types';
import type { SceneObject, ScenePoint } from '../../board/types';
import type { StagePoint } from '../../render/stage-projection';
import { createDustMarkup, createInfectionMarkup } from './statue-curse-markup';
import { createStatuePoseAnimation, type StatuePoseDeps } from './statue-pose-animation';

export interface CursedStatueEffectsDeps
  extends StatuePoseDeps,
    Pick<RuntimeEnvironment, 'document' | 'startTimeout' | 'cancelTimeout'> {
  getCamera(): Camera | null;
  cellPos(row: number, col: number): ScenePoint;
  stagePointFromWorld(x: number, y: number): StagePoint;
}

/** How a cursed statue turns a neighbour into another one. The board changes without it. */
export interface CursedStatueEffectsView {
  /** The curse travels from the statue to its victim. */
  infection(
    fromRow: number,
    fromCol: number,
    toRow: number,
    toCol: number,
    sourceObj: SceneObject | null | undefined,
    targetObj: SceneObject | null | undefined,
  ): void;
  /** The new statue rises. */
  emergence(obj: SceneObject | null | undefined, row: number, col: number): void;
  /** Ends everything at once. */
  clear(): void;
}

/**
 * Has to outlast the curse's last animation, which ends at 1020 ms.
 */
const INFECTION_MS = 1050;
/**
 * The dust itself runs for 520 ms.
 */
const DUST_MS = 560;

export function createCursedStatueEffectsView(deps: CursedStatueEffectsDeps): CursedStatueEffectsView {
  const shown = new Map<HTMLElement, TimerHandle>();
  const poses = createStatuePoseAnimation(deps);

  // Without a camera there is no stage, so nothing gets projected or shown.
  const stage = (): HTMLElement | null => (deps.getCamera() ? deps.document.getElementById('stage') : null);

  function stagePoint(row: number, col: number): StagePoint {
    const { x, y } = deps.cellPos(row, col);
    return deps.stagePointFromWorld(x, y);
  }

  function show(parent: HTMLElement, element: HTMLElement, durationMs: number): void {
    parent.append(element);
    const remove = () => {
      shown.delete(element);
      element.remove();
    };
    shown.set(element, deps.startTimeout(remove, durationMs));
  }

  return {
    infection(fromRow, fromCol, toRow, toCol, sourceObj, targetObj) {
      const parent = stage();
      // Leaves before the poses too, so without a stage neither object moves.
      if (!parent) return;
      const source = stagePoint(fromRow, fromCol);
      const target = stagePoint(toRow, toCol);
      show(parent, createInfectionMarkup(deps.document, source, target), INFECTION_MS);
      poses.play(sourceObj, 'charge', 720);
      poses.play(targetObj, 'corrupt', 650);
    },
    emergence(obj, row, col) {
      // Played before the stage is looked up, so the statue rises even when no dust can be shown.
      poses.play(obj, 'emerge', 520);
      const parent = stage();
      if (parent) show(parent, createDustMarkup(deps.document, stagePoint(row, col)), DUST_MS);
    },
    clear() {
      for (const [element, timer] of shown) {
        // Otherwise the timeout would still fire for an element that is already gone.
        deps.cancelTimeout(timer);
        // The subtree is needed because the curse animates the layer's descendants, not the layer
        // itself.
        for (const animation of element.getAnimations?.({ subtree: true }) ?? []) animation.cancel();
        element.remove();
      }
      shown.clear();
      poses.clear();
    },
  };
}
