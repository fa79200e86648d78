import {
  type BufferGeometry,
  type Material,
  Mesh,
  MeshBasicMaterial,
  OrthographicCamera,
  PlaneGeometry,
  Scene,
  type Texture,
  WebGLRenderTarget,
} from 'three';
import type { GameplayRenderer } from './gameplay-renderer';

type Listed<Thing> = Iterable<Thing | null | undefined>;

/** Everything that a finished board keeps on the GPU. Repeated and empty entries do no harm. */
export interface GameplayGpuInventory {
  gridVisuals?: { releaseGpuResources(): void } | null;
  textures?: Listed<Texture>;
  materials?: Listed<Material>;
  geometries?: Listed<BufferGeometry>;
}

const present = <Thing>(things: Listed<Thing>): Set<Thing> => {
  const set = new Set<Thing>();
  for (const thing of things) if (thing) set.add(thing);
  return set;
};

/**
 * Frees the GPU's copies and gives the context back. Pictures, materials and geometries stay usable: the next
 * renderer uploads them again when it first draws them.
 */
export function releaseGameplayGpuResources({
  renderer,
  gridVisuals,
  textures = [],
  materials = [],
  geometries = [],
}: GameplayGpuInventory & { renderer: GameplayRenderer | null | undefined }): void {
  if (!renderer) return;
  gridVisuals?.releaseGpuResources();
  const listedMaterials = present(materials);
  const maps = [...listedMaterials].map((material) => (material as MeshBasicMaterial).map);
  for (const texture of present([...textures, ...maps])) texture.dispose?.();
  for (const material of listedMaterials) material.dispose?.();
  for (const geometry of present(geometries)) geometry.dispose?.();
  renderer.dispose?.();
  renderer.forceContextLoss?.();
  const canvas = renderer.domElement;
  if (!canvas) return;
  canvas.width = 0;
  canvas.height = 0;
}

export interface TextureWarmUp {
  renderer: GameplayRenderer;
  textures: Listed<Texture>;
  console?: Pick<Console, 'warn'>;
}

const WARM_UP_COLUMNS = 12;
const WARM_UP_TARGET_SIZE = 32;

/** Uploads the pictures in one small draw that nobody sees, so that the first frames don't wait for them. */
export function warmGameplayTextures({
  renderer,
  textures,
  console = globalThis.console,
}: TextureWarmUp): void {
  const distinct = present(textures);
  if (distinct.size === 0) return;
  const rows = Math.ceil(distinct.size / WARM_UP_COLUMNS);
  const scene = new Scene();
  const camera = new OrthographicCamera(0, WARM_UP_COLUMNS, 0, -rows, 0.1, 10);
  camera.position.z = 2;
  const plane = new PlaneGeometry(0.9, 0.9);
  const materials: Material[] = [];
  const target = new WebGLRenderTarget(WARM_UP_TARGET_SIZE, WARM_UP_TARGET_SIZE, { depthBuffer: false });
  const previousTarget = renderer.getRenderTarget();
  try {
    let index = 0;
    for (const map of distinct) {
      const material = new MeshBasicMaterial({ map });
      materials.push(material);
      const mesh = new Mesh(plane, material);
      mesh.position.set((index % WARM_UP_COLUMNS) + 0.5, -Math.floor(index / WARM_UP_COLUMNS) - 0.5, 0);
      scene.add(mesh);
      index += 1;
    }
    renderer.setRenderTarget(target);
    renderer.render(scene, camera);
  } catch (error) {
    console.warn('Versus GPU texture warm-up continued with a fallback', error);
  } finally {
    renderer.setRenderTarget(previousTarget);
    plane.dispose();
    for (const material of materials) material.dispose();
    target.dispose();
  }
}
