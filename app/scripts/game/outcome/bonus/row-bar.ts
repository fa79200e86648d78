/*
 * Projects one row of the board through the camera and gives its rectangle as CSS lengths,
 * measured from the canvas's parent element.
 */
import { type Camera, Vector3 } from 'three';
import type { ScenePoint } from '../../board/types';

export interface RowBarPlace {
  document: Document;
  camera: Camera | null | undefined;
  cellPos(row: number, col: number): ScenePoint;
  cols: number;
  row: number;
}

/** In pixels of the stage. */
export type RowBarStyle = Readonly<Record<'top' | 'height' | 'left' | 'width', string>>;

const HALF_CELL = 0.5;
const SCALE = /scale\(\s*([\d.]+)/;

/** Where a row of the board lies on the stage, or null while no board is shown. */
export function levelCompleteRowBarStyle(place: RowBarPlace): RowBarStyle | null {
  const { document, camera, row } = place;
  const canvas = document.getElementById('game-canvas');
  if (!canvas || !camera) return null;
  const shown = canvas.getBoundingClientRect();
  const around = canvas.parentElement?.getBoundingClientRect() ?? shown;
  // Bounding rectangles include the page's transform while style lengths do not, so distances are
  // divided by the scale: at scale(0.5), 100 measured pixels become 200px. A missing or zero scale
  // counts as 1.
  const scale = Number(SCALE.exec(document.body.style.transform)?.[1]) || 1;

  const point = new Vector3();
  const project = ({ x, y }: ScenePoint, dx: number, dy: number) => {
    // Projection gives -1 to 1 with y pointing up, so y is flipped for the page. The one vector is
    // overwritten by each call, which works because only plain numbers are returned.
    point.set(x + dx, y + dy, 0).project(camera);
    return {
      x: (((point.x + 1) / 2) * shown.width + shown.left - around.left) / scale,
      y: (((1 - point.y) / 2) * shown.height + shown.top - around.top) / scale,
    };
  };
  const first = place.cellPos(row, 0);
  const last = place.cellPos(row, place.cols - 1);
  const top = project(first, 0, HALF_CELL).y;
  const bottom = project(first, 0, -HALF_CELL).y;
  const left = project(first, -HALF_CELL, 0).x;
  const right = project(last, HALF_CELL, 0).x;
  return {
    top: `${Math.min(top, bottom)}px`,
    height: `${Math.abs(bottom - top)}px`,
    left: `${left}px`,
    width: `${Math.max(0, right - left)}px`,
  };
}
