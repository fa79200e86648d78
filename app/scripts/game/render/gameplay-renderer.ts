import type * as Three from 'three';
import {
  type Camera,
  Group,
  Mesh,
  MeshStandardMaterial,
  type Object3D,
  PlaneGeometry,
  type Scene,
  Sprite,
  SpriteMaterial,
  SRGBColorSpace,
  Texture,
  type WebGLRenderTarget,
} from 'three';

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
  /** Readies the GPU for the shards and flashes of the first match, in the light of `scene`. */
  prepareBursts?(scene: Scene, camera: Camera): void;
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

/**
 * three.js throws a shader away with the last material that uses it, so that every match would compile that of
 * its shards anew, in the middle of play. Each is held from its first use until the GPU's context goes.
 */
function holdShaders(drawing: Three.WebGLRenderer): () => void {
  let shaders: readonly unknown[] | null = null;
  let held = 0;
  return () => {
    const present = drawing.info.programs;
    if (present !== shaders) {
      // A new context begins with none.
      shaders = present;
      held = 0;
    }
    if (!present) return;
    for (; held < present.length; held++) present[held].usedTimes++;
  };
}

function createDrawingRenderer(
  THREE: GameplayRendererOptions['THREE'],
  canvas: HTMLCanvasElement,
): GameplayRenderer {
  const drawing = new THREE.WebGLRenderer({ canvas, antialias: true, alpha: true });
  drawing.outputColorSpace = SRGBColorSpace;
  const hold = holdShaders(drawing);
  const draw = drawing.render.bind(drawing);
  return Object.assign(drawing, {
    render(scene: Object3D, camera: Camera) {
      draw(scene, camera);
      hold();
    },
    prepareBursts(scene: Scene, camera: Camera) {
      const shard = new MeshStandardMaterial({ transparent: true });
      const flash = new SpriteMaterial({ map: new Texture(), transparent: true });
      drawing.compile(
        new Group().add(new Mesh(new PlaneGeometry(), shard), new Sprite(flash)),
        camera,
        scene,
      );
      hold();
      shard.dispose();
      flash.dispose();
    },
  });
}

export function createGameplayRenderer({
  THREE,
  canvas,
  headless = false,
  pixelRatio = 1,
}: GameplayRendererOptions): GameplayRenderer {
  const renderer = headless ? createHeadlessRenderer(canvas) : createDrawingRenderer(THREE, canvas);
  renderer.setPixelRatio(pixelRatio);
  // Black holes are cut off at the edge of the board.
  renderer.localClippingEnabled = true;
  // Where nothing is drawn, the world behind the board shows.
  renderer.setClearColor(0x000000, 0);
  return renderer;
}
