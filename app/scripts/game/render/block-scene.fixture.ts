/*
 * Puts the real material, obstacle and block makers on top of a made-up document, so that tests
 * can look at three.js objects without a browser. The objects handed back are the very ones that
 * the makers read: filling a cache, setting `piece.current` or changing `fonts.ready` steers what
 * they do next. What is written on any of the fake canvases lands in one shared list. The portal
 * glow is reduced to a plain mesh and the black hole to an empty group.
 */
import { Group, Mesh, MeshBasicMaterial, PlaneGeometry, Scene, Texture } from 'three';
import {
  BLACK_HOLE_BLOCK_TYPE,
  BLOCK_DEFS,
  BRICK_DAMAGED_BLOCK_TYPE,
  CURSED_STATUE_BLOCK_TYPE,
  isFixedEditorBlockType,
  LAVA_BLOCK_TYPE,
  STEAMPUNK_GEAR_BLOCK_TYPE,
  STEEL_BLOCK_TYPE,
  WOODEN_CRATE_BLOCK_TYPE,
} from '../../rules/block-table';
import { brickDepthColorFor } from '../../rules/brick-colors';
import type { SceneObject } from '../board/types';
import { createBlockMaterials } from './block-materials';
import { createBlockVisuals } from './block-visuals';
import { createFixedBlockVisuals } from './fixed-block-visuals';
import { enableObjectFade } from './scene-materials';
import { createBlockGeometries } from './scene-primitives';
import { createBlockTextureCaches } from './textures/block-texture-caches';
import { createGameplayTextureReferences } from './textures/gameplay-texture-references';

/** A 2D context that draws nothing and remembers the texts, with the colour in which they were drawn. */
function fakeContext(texts: string[]) {
  // The proxy has no setter of its own, so an assignment such as `fillStyle` lands here, where
  // `fillText` finds it again.
  const state: Record<string, unknown> = {};
  return new Proxy(state, {
    get(_, key: string) {
      // Takes the colour at the moment of drawing: a 2 painted in `#c778ff` is kept as `2
      // #c778ff`.
      if (key === 'fillText') return (text: string) => texts.push(`${text} ${state.fillStyle}`);
      // Clearing a canvas empties the list in place, so it holds one painting at a time and the
      // reference given to the test stays good.
      if (key === 'clearRect') return () => texts.splice(0);
      if (key === 'measureText') return () => ({ width: 35, actualBoundingBoxRight: 30 });
      if (key === 'createRadialGradient') return () => ({ addColorStop() {} });
      if (key === 'getImageData') return () => ({ data: [] });
      // Properties that were set come back as they are. Any other name gives a function that does
      // nothing, so further drawing calls need no entry here.
      return state[key] ?? (() => {});
    },
  });
}

/** For tests: the block visuals of a game without a page. */
export function createBlockSceneBench() {
  // Shared by all canvases of a bench: clearing one clock also wipes the texts of another.
  const texts: string[] = [];
  // To test a font that arrives late, set `ready` to false before the block is made and call
  // `loaded` afterwards.
  const fonts = { ready: true, loaded: () => {} };
  const document = {
    createElement: () => ({ width: 0, height: 0, getContext: () => fakeContext(texts) }),
    fonts: {
      check: () => fonts.ready,
      load: () =>
        new Promise<void>((resolve) => {
          // Replaces the empty function above, so calling `fonts.loaded()` settles the newest
          // request. Until then the promise stays open.
          fonts.loaded = resolve;
        }),
    },
  } as unknown as Document;
  const textureFromCanvas = () => new Texture();
  const scene = new Scene();
  const geometries = createBlockGeometries();
  const caches = createBlockTextureCaches(BLOCK_DEFS.length);
  const pictures = createGameplayTextureReferences();
  const materials = createBlockMaterials({ document, textureFromCanvas, brickDepthColorFor });
  const fixed = createFixedBlockVisuals({
    boxGeometry: geometries.box,
    planeGeometry: geometries.plane,
    materials,
    types: {
      brickDamaged: BRICK_DAMAGED_BLOCK_TYPE,
      steel: STEEL_BLOCK_TYPE,
      lava: LAVA_BLOCK_TYPE,
      woodenCrate: WOODEN_CRATE_BLOCK_TYPE,
      cursedStatue: CURSED_STATUE_BLOCK_TYPE,
      steampunkGear: STEAMPUNK_GEAR_BLOCK_TYPE,
      blackHole: BLACK_HOLE_BLOCK_TYPE,
    },
    createBlackHoleGroup: () => new Group(),
    pictures,
  });
  // A holder instead of a plain value, so that a test can put a falling piece in after the visuals
  // are built.
  const piece: { current: { obj: SceneObject } | null } = { current: null };
  const visuals = createBlockVisuals({
    document,
    planeGeometry: geometries.plane,
    textureFromCanvas,
    blockTextures: caches.blockTextures,
    blockLuckyTextures: caches.blockLuckyTextures,
    blockOrientationLuckyTextures: caches.blockOrientationLuckyTextures,
    blockGlowTextures: caches.blockGlowTextures,
    current: () => piece.current,
    depthCardMaterial: materials.depthCardMaterial,
    BLOCK_DEFS,
    isFixedEditorBlockType,
    createFixedObstacleGroup: fixed.createFixedObstacleGroup,
    attachPortalGlow(group) {
      // Adds exactly one child, which a test can count on when it checks the size of a portal's
      // group.
      group.add(new Mesh(new PlaneGeometry(), new MeshBasicMaterial()));
    },
    enableFade: enableObjectFade,
  });

  return {
    document,
    scene,
    geometries,
    caches,
    pictures,
    materials,
    fixed,
    visuals,
    piece,
    /** What the last clock shows, and the state of its font. */
    texts,
    fonts,
    /** How often the thing is disposed from now on. */
    countDisposals(thing: { addEventListener(type: 'dispose', listener: () => void): void }) {
      // The listener keeps changing this object, so hold on to it and read `disposed` after the
      // removal; a number copied earlier would stay 0.
      const count = { disposed: 0 };
      thing.addEventListener('dispose', () => {
        count.disposed += 1;
      });
      return count;
    },
  };
}
