import {
  AmbientLight,
  BoxGeometry,
  DirectionalLight,
  LinearToneMapping,
  Mesh,
  MeshStandardMaterial,
  OrthographicCamera,
  Scene,
  WebGLRenderer,
} from 'three';
import type { TextureSlot } from '../../game/render/textures/block-texture-caches';
import { configuredStandardTypes, NORMAL_BLOCK_COUNT } from '../../rules/block-table';
import { seededRandom } from '../../rules/seeded-random';
import { createStartCubes, type StartCubes } from './start-cubes';

/** The cubes on the canvas of a main menu that is mounted. */
export const createPageCubes = (
  document: Document,
  blockTextures: readonly TextureSlot[],
  { GAME_W, GAME_H }: { GAME_W: number; GAME_H: number },
): StartCubes =>
  createStartCubes({
    // By name, so that the bundle leaves out what the game doesn't use of the library.
    THREE: {
      AmbientLight,
      BoxGeometry,
      DirectionalLight,
      LinearToneMapping,
      Mesh,
      MeshStandardMaterial,
      OrthographicCamera,
      Scene,
      WebGLRenderer,
    },
    canvas: document.getElementById('start-cubes-canvas') as HTMLCanvasElement | null,
    blockTextures,
    seededRandom,
    configuredStandardTypes,
    normalBlockCount: NORMAL_BLOCK_COUNT,
    gameWidth: GAME_W,
    gameHeight: GAME_H,
  });
