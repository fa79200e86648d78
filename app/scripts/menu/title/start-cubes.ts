import type * as Three from 'three';
import type { BlockType } from '../../game/board/types';
import type { TextureSlot } from '../../game/render/textures/block-texture-caches';
import type { RandomSource } from '../../rules/seeded-random';
import { CHILD_SCREENS, findStartScreen, isStartScreenShown } from '../child-screens';

export interface StartCubesDeps {
  THREE: Pick<
    typeof Three,
    | 'AmbientLight'
    | 'BoxGeometry'
    | 'DirectionalLight'
    | 'LinearToneMapping'
    | 'Mesh'
    | 'MeshStandardMaterial'
    | 'OrthographicCamera'
    | 'Scene'
    | 'WebGLRenderer'
  >;
  /** The menu's canvas. Its document is the one that the cubes follow. */
  canvas: HTMLCanvasElement | null;
  /** By block type. They stay the caller's. */
  blockTextures: readonly TextureSlot[];
  seededRandom(seed: number): RandomSource;
  configuredStandardTypes(count: number): readonly BlockType[];
  normalBlockCount: number;
  gameWidth: number;
  gameHeight: number;
}

/** Blocks that fall behind the title and the main menu. */
export interface StartCubes {
  /** Needs the block textures. */
  init(): void;
  resize(): void;
  /** Gives back the renderer and all that it holds on the GPU. */
  release(): void;
  /** Finds the canvas of a menu that has been mounted anew. */
  resume(): void;
  update(now: number): void;
}

interface FallingCube {
  mesh: Three.Mesh<Three.BoxGeometry, Three.MeshStandardMaterial[]>;
  /** Scene units per second. */
  fallSpeed: number;
  drift: number;
  /** Radians per second. */
  spinX: number;
  spinY: number;
  spinZ: number;
}

const CUBE_COUNT = 24;
const FIRST_LAYOUT_SEED = 51721;
const MAX_MENU_PIXEL_RATIO = 1.25;
const VIEW_HEIGHT = 10;
const RESPAWN_BELOW = -6.4;
const MAX_STEP_S = 0.1;
/** Brings the blocks to the brightness that they have on the board. */
const EXPOSURE = 2;

/** Right, left, top, bottom, front, back: light comes from the upper right. */
const FACES = [
  { color: 0xb8c0c9, roughness: 0.55, metalness: 0.1 },
  { color: 0xd7dce2, roughness: 0.52, metalness: 0.08 },
  { color: 0xffffff, roughness: 0.45, metalness: 0.08 },
  { color: 0x9ba4ae, roughness: 0.62, metalness: 0.1 },
  { color: 0xffffff, roughness: 0.42, metalness: 0.08 },
  { color: 0xc4cbd3, roughness: 0.58, metalness: 0.08 },
];

/** They lie over the cubes. While the editor loads, the menu can still be seen. */
const STILL_SCREENS = CHILD_SCREENS.filter((name) => name !== 'editor-loading');

interface CubeScene {
  renderer: Three.WebGLRenderer;
  scene: Three.Scene;
  camera: Three.OrthographicCamera;
  geometry: Three.BoxGeometry;
}

export function createStartCubes(deps: StartCubesDeps): StartCubes {
  const { THREE } = deps;
  let { canvas } = deps;
  const document = canvas?.ownerDocument;
  const window = document?.defaultView;

  let drawing: CubeScene | null = null;
  const cubes: FallingCube[] = [];
  let viewWidth = VIEW_HEIGHT;
  let previousTime = 0;
  let isAnimating = false;

  /** The order of the draws decides the first picture, which is the same every time. */
  function place(cube: FallingCube, random: RandomSource, isFirst: boolean): void {
    const { mesh } = cube;
    mesh.scale.setScalar(0.72 + 0.78 * random());
    const z = -3.8 + 5.2 * random();
    const x = -viewWidth / 2 - 1.2 + (viewWidth + 2.4) * random();
    const y = isFirst ? -6 + 14 * random() : 6.2 + 4.8 * random();
    mesh.position.set(x, y, z);
    mesh.rotation.x = 2 * Math.PI * random();
    mesh.rotation.y = 2 * Math.PI * random();
    mesh.rotation.z = 2 * Math.PI * random();
    cube.fallSpeed = 1 + 1.1 * random() + 0.05 * Math.max(0, z + 2);
    cube.drift = -0.18 + 0.36 * random();
    cube.spinX = -0.8 + 1.6 * random();
    cube.spinY = 0.9 + 2.2 * random();
    cube.spinZ = -0.7 + 1.4 * random();
  }

  function createCube(geometry: Three.BoxGeometry, map: TextureSlot): FallingCube {
    const materials = FACES.map((face) => new THREE.MeshStandardMaterial({ ...face, map }));
    const mesh = new THREE.Mesh(geometry, materials);
    return { mesh, fallSpeed: 0, drift: 0, spinX: 0, spinY: 0, spinZ: 0 };
  }

  function createScene(target: HTMLCanvasElement): CubeScene {
    const renderer = new THREE.WebGLRenderer({ canvas: target, antialias: true, alpha: true });
    renderer.setClearColor(0x000000, 0);
    renderer.toneMapping = THREE.LinearToneMapping;
    renderer.toneMappingExposure = EXPOSURE;
    const half = VIEW_HEIGHT / 2;
    const camera = new THREE.OrthographicCamera(-half, half, half, -half, 0.1, 100);
    camera.position.set(0, 0, 12);
    const scene = new THREE.Scene();
    const key = new THREE.DirectionalLight(0xffffff, 1.8);
    key.position.set(4, 5, 8);
    const rim = new THREE.DirectionalLight(0xa050ff, 0.7);
    rim.position.set(-6, -3, 6);
    scene.add(new THREE.AmbientLight(0xffffff, 0.72), key, rim);
    return { renderer, scene, camera, geometry: new THREE.BoxGeometry(1, 1, 1) };
  }

  function init(): void {
    if (!canvas || drawing) return;
    drawing = createScene(canvas);
    resize();
    const random = deps.seededRandom(FIRST_LAYOUT_SEED);
    const types = deps.configuredStandardTypes(deps.normalBlockCount);
    for (let count = 0; count < CUBE_COUNT; count += 1) {
      const type = types[Math.floor(random() * types.length)]!;
      const cube = createCube(drawing.geometry, deps.blockTextures[type] ?? null);
      place(cube, random, true);
      cubes.push(cube);
      drawing.scene.add(cube.mesh);
    }
  }

  function resize(): void {
    if (!drawing || !document) return;
    const { renderer, camera } = drawing;
    if (!isStartScreenShown(findStartScreen(document))) {
      renderer.setSize(1, 1, false);
      return;
    }
    // The window may have moved to another screen.
    renderer.setPixelRatio(Math.min(window?.devicePixelRatio || 1, MAX_MENU_PIXEL_RATIO));
    renderer.setSize(deps.gameWidth, deps.gameHeight, false);
    viewWidth = (VIEW_HEIGHT * deps.gameWidth) / deps.gameHeight;
    camera.left = -viewWidth / 2;
    camera.right = viewWidth / 2;
    camera.updateProjectionMatrix();
  }

  function mayAnimate(): boolean {
    if (!document || document.hidden) return false;
    const startScreen = findStartScreen(document);
    if (!isStartScreenShown(startScreen)) return false;
    return !STILL_SCREENS.some((name) => startScreen.classList.contains(name));
  }

  function move(cube: FallingCube, step: number): void {
    const { position, rotation } = cube.mesh;
    position.y -= cube.fallSpeed * step;
    position.x += cube.drift * step;
    rotation.x += cube.spinX * step;
    rotation.y += cube.spinY * step;
    rotation.z += cube.spinZ * step;
    if (position.y < RESPAWN_BELOW) place(cube, Math.random, false);
  }

  return {
    init,
    resize,

    update(now) {
      if (!drawing) return;
      if (!mayAnimate()) {
        isAnimating = false;
        return;
      }
      if (!isAnimating) {
        isAnimating = true;
        previousTime = now;
      }
      const step = Math.min((now - previousTime) / 1000, MAX_STEP_S);
      previousTime = now;
      for (const cube of cubes) move(cube, step);
      drawing.renderer.render(drawing.scene, drawing.camera);
    },

    release() {
      canvas = null;
      if (!drawing) return;
      isAnimating = false;
      for (const { mesh } of cubes) {
        for (const material of mesh.material) material.dispose();
        mesh.removeFromParent();
      }
      cubes.length = 0;
      drawing.geometry.dispose();
      drawing.scene.clear();
      drawing.renderer.forceContextLoss();
      drawing.renderer.dispose();
      drawing = null;
    },

    resume() {
      canvas ??= (document?.getElementById('start-cubes-canvas') as HTMLCanvasElement | null) ?? null;
      try {
        init();
      } catch {} // Without 3D, which the start has told, the menu comes back without cubes.
      if (!drawing) return;
      // The first frame takes its own time as the one before it.
      isAnimating = false;
      resize();
    },
  };
}
