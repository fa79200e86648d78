import type { SceneObject } from '../../board/types';

/** The half revolution of everything on the board about its middle, as it is seen. */
export interface BoardFlipMotion {
  /** `angle` in radians, from where the turn began. */
  turnTo(angle: number): void;
  undo(): void;
}

export function startBoardFlipMotion(
  objects: readonly SceneObject[],
  boardVisual: SceneObject | null | undefined,
): BoardFlipMotion {
  const boardAngle = boardVisual?.rotation.z ?? 0;
  const entries = objects.map((obj) => ({
    obj,
    x: obj.position.x,
    y: obj.position.y,
    angle: obj.rotation.z,
  }));

  function turnTo(angle: number): void {
    const cos = Math.cos(angle);
    const sin = Math.sin(angle);
    for (const { obj, x, y, angle: from } of entries) {
      obj.position.x = x * cos - y * sin;
      obj.position.y = x * sin + y * cos;
      // Twice as fast as the board, so that every block stands upright again at the end.
      obj.rotation.z = from + 2 * angle;
    }
    if (boardVisual) boardVisual.rotation.z = boardAngle + angle;
  }

  return { turnTo, undo: () => turnTo(0) };
}
