import { OrthographicCamera } from 'three';

export interface CanvasSize {
  w: number;
  h: number;
}

export interface GameplayCameraSession {
  /** Fits the camera to the canvas: always the same height, as much width as the aspect gives. */
  build(size: CanvasSize): OrthographicCamera;
  /** Null before the first build; afterwards always the same camera. */
  readonly camera: OrthographicCamera | null;
}

export function createGameplayCameraSession({ height }: { height: number }): GameplayCameraSession {
  let camera: OrthographicCamera | null = null;

  return {
    build({ w, h }) {
      const halfWidth = (height * (w / h)) / 2;
      const halfHeight = height / 2;
      if (!camera) {
        camera = new OrthographicCamera(-halfWidth, halfWidth, halfHeight, -halfHeight, 0.1, 100);
        camera.position.set(0, 0, 12);
        // Points are projected before the first frame is drawn.
        camera.updateMatrixWorld();
        return camera;
      }
      camera.left = -halfWidth;
      camera.right = halfWidth;
      camera.top = halfHeight;
      camera.bottom = -halfHeight;
      camera.updateProjectionMatrix();
      return camera;
    },
    get camera() {
      return camera;
    },
  };
}
