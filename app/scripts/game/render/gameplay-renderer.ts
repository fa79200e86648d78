import type * as Three from 'three';
import { type Camera, type Object3D, SRGBColorSpace, type WebGLRenderTarget } from 'three';

/** What the game asks of a renderer, whether it draws or stands in for one that never does. */
export interface GameplayRenderer {
  readonly isHeadlessRenderer?: true;
  readonly domElement: HTMLCanvasElement;
  readonly info: { readonly render: { readonly calls: number } };
  localClippingEnabled: boolean;
  setPixelRatio(ratio: number): void;
  /** In logical pixels. */
  setSize(width: number, height: number, updateStyle?: boolean): void;
  setClearColor(color: number, alpha?: number): void;
  setRenderTarget(target: WebGLRenderTarget | null): void;
  getRenderTarget(): WebGLRenderTarget | null;
  /** Forgets what the GPU was last told, so that the next frame tells it everything anew. */
  resetState(): void;
  render(scene: Object3D, camera: Camera): void;
  dispose?(): void;
  forceContextLoss?(): void;
}

export interface GameplayRendererOptions {
  /** The renderer library: headless games never load the GPU part of it. */
  THREE: Pick<typeof Three, 'WebGLRenderer'>;
  canvas: HTMLCanvasElement;
  headless?: boolean;
  pixelRatio?: number;
}

function createHeadlessRenderer(canvas: HTMLCanvasElement): GameplayRenderer {
  const shrink = () => {
    canvas.width = 1;
    canvas.height = 1;
  };
  shrink();
  return {
    isHeadlessRenderer: true,
    domElement: canvas,
    info: { render: { calls: 0 } },
    localClippingEnabled: false,
    setPixelRatio() {},
    setSize: shrink,
    setClearColor() {},
    setRenderTarget() {},
    getRenderTarget: () => null,
    resetState() {},
    render() {
      throw new Error('Headless bot attempted to render');
    },
  };
}

export function createGameplayRenderer({
  THREE,
  canvas,
  headless = false,
  pixelRatio = 1,
}: GameplayRendererOptions): GameplayRenderer {
  let renderer: GameplayRenderer;
  if (headless) {
    renderer = createHeadlessRenderer(canvas);
  } else {
    const drawing = new THREE.WebGLRenderer({ canvas, antialias: true, alpha: true });
    drawing.outputColorSpace = SRGBColorSpace;
    renderer = drawing;
  }
  renderer.setPixelRatio(pixelRatio);
  // Black holes are cut off at the edge of the board.
  renderer.localClippingEnabled = true;
  // Where nothing is drawn, the world behind the board shows.
  renderer.setClearColor(0x000000, 0);
  return renderer;
}
