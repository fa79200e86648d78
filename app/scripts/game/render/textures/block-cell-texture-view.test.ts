/*
 * Runs the cell texture view on blocks from the shared scene bench and compares pictures by name.
 * `bench` fills the texture slots with named, empty textures; `cell` wraps a newly made block
 * group, `view.set` changes its look, and `faces` reads back the name of the map on each material.
 * Each test builds a bench of its own, so no picture remembered on a cell carries over to another
 * test.
 */
import { type Mesh, type MeshBasicMaterial, Texture } from 'three';
import { describe, expect, it } from 'vitest';
import {
  BRICK_BLOCK_TYPE,
  ICE_TYPE,
  LAVA_BLOCK_TYPE,
  MISTERY_TYPE,
  STEAMPUNK_GEAR_BLOCK_TYPE,
} from '../../../rules/block-table';
import { blockLook } from '../block-look';
import { createBlockSceneBench } from '../block-scene.fixture';
import { createBlockCellTextureView, type FacedCell } from './block-cell-texture-view';

function bench() {
  const base = createBlockSceneBench();
  const picture = (name: string) => {
    const texture = new Texture();
    texture.name = name;
    return texture;
  };
  // The slots go by position: the names follow the order of `FIXED_OBSTACLE_ASSETS`, with the
  // awakened statue seventh and the lit gear ninth.
  base.pictures.setFixed(
    ['brick', 'brickDamaged', 'steel', 'lava', 'crate', 'statue', 'awake', 'gear', 'litGear'].map(picture),
  );
  base.caches.blockTextures[MISTERY_TYPE] = picture('mystery');
  base.caches.blockTextures[ICE_TYPE] = picture('ice');
  base.caches.hiddenRewardGearObjectTextures[25] = picture('potion');
  const view = createBlockCellTextureView({
    planeGeometry: base.geometries.plane,
    mysteryType: MISTERY_TYPE,
    iceType: ICE_TYPE,
    blockTextures: base.caches.blockTextures,
    hiddenRewardGearObjectTextures: base.caches.hiddenRewardGearObjectTextures,
    steampunkGearTexture: base.pictures.steampunkGear,
    steampunkGearActiveTexture: base.pictures.steampunkGearActive,
    lavaTexture: base.pictures.lava,
    woodenCrateTexture: base.pictures.woodenCrate,
    cursedStatueTexture: base.pictures.cursedStatue,
    cursedStatueAwakenedTexture: base.pictures.cursedStatueAwakened,
    // Gives a new texture at each call, so two brick pictures of the same colour are equal by name
    // but never the same object.
    brickTextureForColor: (color, damaged) => picture(`${color} ${damaged ? 'damaged' : 'whole'}`),
  });
  const cell = (type: number, fields: Partial<FacedCell> = {}): FacedCell => ({
    obj: base.visuals.createBlockGroup(type),
    ...fields,
  });
  const faces = ({ obj }: FacedCell) => {
    // A box has six materials and so yields six names; a block with a single material yields one.
    const mesh = (blockLook(obj).brickMesh ?? blockLook(obj).blockFrontMesh) as Mesh;
    const materials = Array.isArray(mesh.material) ? mesh.material : [mesh.material];
    return materials.map((material) => (material as MeshBasicMaterial).map?.name);
  };
  return { ...base, view, cell, faces, picture };
}

describe('the picture on a cell', () => {
  it('shows a brick by its colour and the hits it can take', () => {
    const { view, cell, faces } = bench();
    // A brick without a resistance counts as having two hits left, hence whole.
    for (const [resistance, look] of [
      [1, 'navy damaged'],
      [2, 'navy whole'],
      [undefined, 'navy whole'],
    ] as const) {
      // Index 4 is the front: three.js orders a box's materials right, left, top, bottom, front,
      // back.
      const brick = cell(BRICK_BLOCK_TYPE, { kind: 'brick', brickColor: 'navy', resistance });
      view.set(brick);
      expect(faces(brick)[4]).toBe(look);
    }
  });

  it('leaves the top of a box as it was made', () => {
    const { view, cell, faces, picture } = bench();
    const lava = cell(LAVA_BLOCK_TYPE, { kind: 'lava' });
    view.set(lava, picture('hole'));
    // Only index 2, the top, still has the lava that the block was made with.
    expect(faces(lava)).toEqual(['hole', 'hole', 'lava', 'hole', 'hole', 'hole']);
    view.set(lava);
    expect(faces(lava)[4]).toBe('lava');
  });

  it('skips a picture that is already there, but not on a new object', () => {
    const { view, cell, faces, picture, visuals } = bench();
    const hole = picture('hole');
    const brick = cell(BRICK_BLOCK_TYPE, { kind: 'brick' });
    const front = () => (blockLook(brick.obj).brickMesh!.material as MeshBasicMaterial[])[4]!;
    view.set(brick, hole);
    // Setting `needsUpdate` raises a material's version, so an unchanged version proves that the
    // second call wrote nothing.
    const { version } = front();
    view.set(brick, hole);
    expect(front().version).toBe(version);
    // The cell still remembers the same picture, but its new object has another mesh, so the
    // picture must be set again.
    brick.obj = visuals.createBlockGroup(BRICK_BLOCK_TYPE);
    view.set(brick, hole);
    expect(faces(brick)[4]).toBe('hole');
  });

  it('restores mystery blocks and ice', () => {
    const { view, cell, faces, picture } = bench();
    for (const [type, own] of [
      [MISTERY_TYPE, 'mystery'],
      [ICE_TYPE, 'ice'],
    ] as const) {
      // The type goes on the cell as well, because `set` chooses by `cell.type` and not by the
      // group.
      const block = cell(type, { type });
      view.set(block, picture('hole'));
      expect(faces(block)).toEqual(['hole']);
      view.set(block);
      expect(faces(block)).toEqual([own]);
    }
  });

  it('shows a gear’s reward behind the gear as long as it is revealed', () => {
    const { view, cell, faces, picture, countDisposals } = bench();
    const gear = cell(STEAMPUNK_GEAR_BLOCK_TYPE, {
      kind: 'steampunk_gear',
      hiddenRewardType: 25,
      _gearActive: true,
    });
    // A given picture is what reveals the reward; type 25 finds the potion that the bench put in
    // that slot.
    view.set(gear, picture('shell'));
    const reward = blockLook(gear.obj).hiddenRewardObjectMesh!;
    expect(faces(gear)).toEqual(['shell']);
    expect((reward.material as MeshBasicMaterial).map?.name).toBe('potion');

    // Counting must start before the next call, which drops the plane and disposes of its
    // material.
    const gone = countDisposals(reward.material as MeshBasicMaterial);
    view.set(gear);
    expect(faces(gear)).toEqual(['litGear']);
    expect([gone.disposed, reward.parent]).toEqual([1, null]);
  });
});
