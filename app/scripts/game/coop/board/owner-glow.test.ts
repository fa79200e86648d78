import { Texture } from 'three';
import { expect, it } from 'vitest';
import { blockIdToIndex, NORMAL_BLOCK_COUNT } from '../../../rules/block-table';
import { createBlockSceneBench } from '../../render/block-scene.fixture';
import { createCoopOwnerGlow } from './owner-glow';

it.each(['ice', 'brick', 'steel', 'woodencrate', 'steampunk_gear'])(
  'tells whose piece a falling %s is, by a light that turns with its face',
  (id) => {
    const { document, geometries, caches, pictures, visuals } = createBlockSceneBench();
    const picture = new Texture({ width: 256, height: 256 } as HTMLCanvasElement);
    const type = blockIdToIndex(id);
    // An id with a negative index has no place in this list; its picture has to come from the
    // block's front.
    if (type >= 0) caches.blockTextures[type] = picture;
    Object.assign(pictures, { brick: picture, steel: picture, woodenCrate: picture, steampunkGear: picture });
    const glow = createCoopOwnerGlow({
      ...caches,
      document,
      planeGeometry: geometries.plane,
      normalBlockCount: NORMAL_BLOCK_COUNT,
      textureFromCanvas: () => new Texture(),
      isActive: () => true,
    });
    const piece = visuals.createBlockGroup(type);
    const halo = glow.attach(piece, 1, { falling: true });
    // Hanging on the piece itself would leave the light behind when the face turns.
    expect(halo?.parent).toBe(piece.children[0]);
  },
);
