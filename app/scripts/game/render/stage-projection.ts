import { type Camera, Vector3 } from 'three';
import type { EdgeRect } from '../../runtime/logical-viewport';

export interface StagePoint {
  x: number;
  y: number;
}

export interface StageProjectionDeps {
  document: Pick<Document, 'getElementById'>;
  stage(): Element | null | undefined;
  camera(): Camera | null | undefined;
  rectToBodyRect(rect: EdgeRect): EdgeRect;
}

/** Finds the place on the stage, in logical pixels, at which markup covers a point of the board. */
export interface StageProjection {
  pointFromWorld(x: number, y: number): StagePoint;
}

export function createStageProjection(deps: StageProjectionDeps): StageProjection {
  const point = new Vector3();

  return {
    pointFromWorld(x, y) {
      const stage = deps.stage();
      if (!stage) return { x: 0, y: 0 };
      const shown = deps.document.getElementById('game-canvas') ?? stage;
      const canvasRect = deps.rectToBodyRect(shown.getBoundingClientRect());
      const stageRect = deps.rectToBodyRect(stage.getBoundingClientRect());
      const left = canvasRect.left - stageRect.left;
      const top = canvasRect.top - stageRect.top;
      const camera = deps.camera();
      // Without a camera the origin of the projected space, which is the canvas's middle.
      if (camera) point.set(x, y, 0).project(camera);
      else point.set(0, 0, 0);
      return {
        x: left + ((point.x + 1) / 2) * canvasRect.width,
        y: top + ((1 - point.y) / 2) * canvasRect.height,
      };
    },
  };
}
