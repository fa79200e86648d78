import { Scene } from 'three';
import { createGameplayCameraSession } from '../../game/render/gameplay-camera';

/**
 * Stands in for the gameplay stage until it is built: there is a scene and a camera, but neither a canvas nor a
 * renderer. Only the render runtime composition imports this.
 */
export const FRAME_SLICE_SRC = { w: 958, h: 1576, innerX: 145, outerW: 230, topH: 230, bottomH: 205 };

export function createGameplayRenderRuntime(deps: {
  cameraHeight: number;
  gameWidth: number;
  gameHeight: number;
  [name: string]: unknown;
}) {
  const camera = createGameplayCameraSession({ height: deps.cameraHeight });
  const canvasSize = () => ({ w: deps.gameWidth, h: deps.gameHeight });
  const onResize = () => {
    camera.build(canvasSize());
  };
  onResize();
  return {
    scene: new Scene(),
    camera,
    viewLifecycle: {
      stage: null,
      canvas: null,
      renderer: null,
      ensureStage: () => null,
      ensureRenderer: () => null,
      releaseRenderer() {},
      releaseStage() {},
      warmVersusTextures() {},
    },
    webglRecovery: { lost: false, bind() {}, release() {} },
    layout: { canvasSize, resizeGameFrame() {}, versusMetrics: () => null, layoutVersusBoards() {} },
    onResize,
  };
}
