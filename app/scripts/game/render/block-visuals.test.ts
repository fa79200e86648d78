/*
 * Checks how blocks look on the board by building them on the scene bench and reading their
 * three.js materials, children and textures. Most tests reach a group's parts through `blockLook`,
 * which hands out the front, the depth card and the halo state kept with the group. Much of it
 * concerns ownership: materials made for one block may be changed and disposed, while the depth
 * card, the plane and the cached pictures belong to all. The clock tests read the digits from the
 * text list that the bench's canvases fill.
 */
import {
  type Mesh,
  type MeshBasicMaterial,
  type Object3D,
  type Sprite,
  type SpriteMaterial,
  Texture,
} from 'three';
import { describe, expect, it } from 'vitest';
import {
  BOARD_FLIP_TYPE,
  BOMB_TYPE,
  BRICK_BLOCK_TYPE,
  BRICK_DAMAGED_BLOCK_TYPE,
  CURSED_STATUE_BLOCK_TYPE,
  LAVA_BLOCK_TYPE,
  PORTAL_TYPE,
  RANDOM_ITEM_BLOCK_TYPE,
  STEAMPUNK_GEAR_BLOCK_TYPE,
  STEEL_BLOCK_TYPE,
  WOODEN_CRATE_BLOCK_TYPE,
} from '../../rules/block-table';
import { blockLook } from './block-look';
import { createBlockSceneBench } from './block-scene.fixture';

/**
 * Treats the material as a single one and gives undefined when there is no mesh. A brick has a
 * list of materials, so its test picks out the face itself.
 */
const flat = (mesh: Object3D | null | undefined) => (mesh as Mesh)?.material as MeshBasicMaterial;

describe('block groups', () => {
  it('gives a standard block its picture, or its colour while that loads', () => {
    const { visuals, caches, materials } = createBlockSceneBench();
    // The cache is still empty here, which is what a block meets while pictures load: the front
    // has to show the colour instead.
    const early = blockLook(visuals.createBlockGroup(0));
    expect(flat(early.blockFrontMesh).color.getHex()).toBe(0xe31b3d);

    caches.blockTextures[0] = new Texture();
    const look = blockLook(visuals.createBlockGroup(0));
    expect(flat(look.blockFrontMesh).map).toBe(caches.blockTextures[0]);
    expect(flat(look.depthCard)).toBe(materials.depthCardMaterial);
    expect(look.typeIdx).toBe(0);
  });

  it('makes special blocks flat and unknown ones grey', () => {
    const { visuals } = createBlockSceneBench();
    expect(blockLook(visuals.createBlockGroup(BOMB_TYPE)).depthCard).toBeUndefined();
    // The front and the one mesh that the bench adds as glow. A depth card would make it three.
    expect(visuals.createBlockGroup(PORTAL_TYPE).children).toHaveLength(2);
    const unknown = blockLook(visuals.createBlockGroup(RANDOM_ITEM_BLOCK_TYPE));
    expect(flat(unknown.blockFrontMesh).color.getHex()).toBe(0x9ea8b4);
    expect(unknown.depthCard).toBeDefined();
  });

  it('hands obstacles to their own maker, with their colour', () => {
    const { visuals, fixed, pictures, materials } = createBlockSceneBench();
    pictures.setBrickColors({ regular: { navy: new Texture() }, damaged: {} });
    const look = blockLook(visuals.createBlockGroup(BRICK_BLOCK_TYPE, { brickColor: 'navy' }));
    // A three.js box lists its materials as right, left, top, bottom, front, back, so index 4 is
    // the face towards positive z.
    const front = (look.brickMesh!.material as MeshBasicMaterial[])[4]!;
    expect(look.typeIdx).toBe(BRICK_BLOCK_TYPE);
    expect(front.map).toBe(pictures.brickColors.navy);
    // The card comes from the colour's own material, and the comparison is by identity: bricks of
    // one colour share it.
    expect(flat(look.depthCard)).toBe(materials.brickDepthCardMaterialFor('navy'));
    // Called directly with a type that is no obstacle, the maker still returns a group, with the
    // uncoloured brick card under it.
    const unknown = blockLook(fixed.createFixedObstacleGroup(RANDOM_ITEM_BLOCK_TYPE));
    expect(flat(unknown.depthCard)).toBe(materials.brickDepthCardMaterial);
  });
});

it('an obstacle carries its type, by which its burst is coloured', () => {
  const { fixed } = createBlockSceneBench();
  const types = [
    BRICK_BLOCK_TYPE,
    BRICK_DAMAGED_BLOCK_TYPE,
    STEEL_BLOCK_TYPE,
    LAVA_BLOCK_TYPE,
    WOODEN_CRATE_BLOCK_TYPE,
    CURSED_STATUE_BLOCK_TYPE,
    STEAMPUNK_GEAR_BLOCK_TYPE,
  ];
  // Compares the whole list, so one type carrying another's number is enough to fail.
  expect(types.map((type) => blockLook(fixed.createFixedObstacleGroup(type)).typeIdx)).toEqual(types);
});

describe('removal', () => {
  it('disposes what was the block’s own, and leaves what blocks share', () => {
    const { visuals, materials, scene, caches, countDisposals } = createBlockSceneBench();
    caches.blockTextures[0] = new Texture();
    const block = visuals.createBlockGroup(0);
    scene.add(block);
    const { blockFrontMesh } = blockLook(block);
    const own = countDisposals(flat(blockFrontMesh));
    const picture = countDisposals(caches.blockTextures[0]);
    const card = countDisposals(materials.depthCardMaterial);
    // The plane is shared by the fronts of other blocks; disposing it with one block would make
    // the renderer upload it again for the rest.
    const plane = countDisposals(blockFrontMesh!.geometry);

    materials.removeSceneObject(block);
    expect(scene.children).toEqual([]);
    // In the order own material, cached picture, shared card, shared plane: only the first may go
    // with the block.
    expect([own, picture, card, plane].map(({ disposed }) => disposed)).toEqual([1, 0, 0, 0]);
    // Callers may pass a piece that doesn't exist without testing for it first.
    expect(() => materials.removeSceneObject(null)).not.toThrow();
  });

  it('disposes the clock’s picture with the clock', () => {
    const { visuals, materials, countDisposals } = createBlockSceneBench();
    const block = visuals.createBlockGroup(BOARD_FLIP_TYPE);
    // The second child is the clock. Its picture is painted for this one block, and three.js
    // doesn't dispose a material's map along with the material, so the removal has to do it.
    const clockFace = countDisposals(flat(block.children[1]).map!);
    materials.removeSceneObject(block);
    expect(clockFace.disposed).toBe(1);
  });
});

describe('the landing preview', () => {
  it('fades without fading the blocks that share its depth card', () => {
    const { visuals, materials, countDisposals } = createBlockSceneBench();
    // Made from the same parts as a real block, then faded. That is why its card has to be a copy:
    // a lower opacity on the shared material would fade every standard block on the board.
    const ghost = visuals.createGhostGroup(3);
    const { blockFrontMesh, depthCard } = blockLook(ghost);
    expect(flat(blockFrontMesh).opacity).toBe(0.28);
    expect(flat(depthCard).opacity).toBe(0.58);
    // Without this a see-through card would still hide what is drawn behind it afterwards.
    expect(flat(depthCard).depthWrite).toBe(false);
    expect(materials.depthCardMaterial.opacity).toBe(1);

    const shared = countDisposals(materials.depthCardMaterial);
    const copy = countDisposals(flat(depthCard));
    materials.removeSceneObject(ghost);
    // The other side of copying: the shared card survives the ghost, but the copy has no other
    // owner and must be disposed with it.
    expect([shared.disposed, copy.disposed]).toEqual([0, 1]);
    // A bomb's ghost is much fainter than the 0.28 of a standard block.
    expect(flat(blockLook(visuals.createGhostGroup(BOMB_TYPE)).blockFrontMesh).opacity).toBe(0.13);
  });
});

describe('the lucky look', () => {
  it('swaps the face and puts it back, whichever face the block shows', () => {
    const { visuals, caches } = createBlockSceneBench();
    const plain = new Texture();
    caches.blockTextures[2] = plain;
    caches.blockLuckyTextures[2] = new Texture();
    caches.blockOrientationLuckyTextures[2] = new Texture();
    // Starts with two children, the front and the depth card, so the halo makes three.
    const block = visuals.createBlockGroup(2);
    const face = flat(blockLook(block).blockFrontMesh);

    visuals.attachLuckyHalo(block);
    expect(face.map).toBe(caches.blockLuckyTextures[2]);
    // Attaching twice must not take the lucky face for the plain one.
    blockLook(block).orientationNotched = true;
    // The second attaching chooses the face anew, now for the notched block, while the plain one
    // remembered from before must be kept.
    visuals.attachLuckyHalo(block);
    expect(face.map).toBe(caches.blockOrientationLuckyTextures[2]);
    // Still three: the second halo takes the place of the first and isn't added to it.
    expect(block.children).toHaveLength(3);

    visuals.detachLuckyHalo(block);
    // The very texture from the start, although two lucky faces have been shown in between.
    expect(face.map).toBe(plain);
    expect(block.children).toHaveLength(2);
    expect(blockLook(block).luckyGlow).toBe(false);
  });

  it('never paints the shared depth card', () => {
    const { visuals, caches, materials } = createBlockSceneBench();
    const block = visuals.createBlockGroup(2);
    caches.blockLuckyTextures[2] = new Texture();
    // Noted before attaching, because a swap that walked through all meshes of the group would
    // also reach the card, and with it the other blocks.
    const card = materials.depthCardMaterial.map;
    visuals.attachLuckyHalo(block);
    expect(materials.depthCardMaterial.map).toBe(card);
  });

  it('lets the falling piece’s halo breathe', () => {
    const { visuals, piece, caches } = createBlockSceneBench();
    const block = visuals.createBlockGroup(2);
    const sprite = visuals.attachLuckyHalo(block) as Sprite;
    // One breath lasts 1550 ms, so a quarter is its peak and three quarters its lowest point.
    const quarter = 1550 / 4;
    visuals.updateLuckyHalo(quarter);
    // The block isn't the falling piece yet, so the update leaves its halo at the size it was
    // given.
    expect(sprite.scale.x).toBe(1.38);

    piece.current = { obj: block };
    visuals.updateLuckyHalo(quarter);
    expect(sprite.scale.x).toBeCloseTo(1.32);
    expect(sprite.material.opacity).toBeCloseTo(0.38);
    // The sprite swings by 0.04 around a scale of 1.28, from 1.32 down to 1.24, and by 0.09 around
    // an opacity of 0.29, from 0.38 down to 0.2.
    visuals.updateLuckyHalo(3 * quarter);
    expect(sprite.scale.x).toBeCloseTo(1.24);
    expect((sprite.material as SpriteMaterial).opacity).toBeCloseTo(0.2);

    // With a glow picture in the cache the halo is a plane instead of a sprite. It keeps its size,
    // and the breathing shows in the opacity alone.
    caches.blockGlowTextures[2] = new Texture();
    const plane = visuals.attachLuckyHalo(block);
    visuals.updateLuckyHalo(quarter);
    expect(plane!.scale.x).toBe(1);
    expect(flat(plane).opacity).toBeCloseTo(0.4);
  });
});

describe('the board flip clock', () => {
  it('shows the seconds left, more and more urgently', () => {
    const { visuals, texts } = createBlockSceneBench();
    const { updateBoardFlipClock } = blockLook(visuals.createBlockGroup(BOARD_FLIP_TYPE));
    // Puts the number together from two entries of the last painting: `3 #c778ff` gives its first
    // character, `0 #c778ff` comes whole, and the result is `30 #c778ff`. The entry between them
    // is passed over.
    const shown = () => `${texts.at(-3)?.[0]}${texts.at(-1)}`;
    expect(shown()).toBe('30 #c778ff');
    // Seconds are rounded up, so 9999 ms reads 10 and 4500 ms reads 05; 00 appears when no time is
    // left. The colour changes along the way, and the 10 already has the second one.
    for (const [remaining, face] of [
      [12000, '12 #c778ff'],
      [9999, '10 #ff9d35'],
      [4500, '05 #ff5268'],
      [0, '00 #ff5268'],
    ] as const) {
      updateBoardFlipClock!(remaining);
      expect(shown()).toBe(face);
    }
  });

  it('paints once for a second and once more when its digits arrive', async () => {
    const { visuals, texts, fonts } = createBlockSceneBench();
    // Has to come before the block is made, since the first painting already asks for the font.
    fonts.ready = false;
    const block = visuals.createBlockGroup(BOARD_FLIP_TYPE);
    const picture = flat(block.children[1]).map!;
    const look = blockLook(block);
    look.boardFlipRemainingMs = 12000;
    look.updateBoardFlipClock!(12000);
    const painted = picture.version;
    // 11500 ms rounds up to 12, as 12000 did, so there is nothing new to paint. The texture's
    // version rises with each request to upload it and would give away a needless painting.
    look.updateBoardFlipClock!(11500);
    expect(picture.version).toBe(painted);
    // While the font is on its way no digits are written, so the clock never shows them in a
    // substitute font.
    expect(texts).toEqual([]);

    fonts.loaded();
    // Waiting promises are worked off before `setImmediate` runs, so the repainting that follows
    // the font is done by then.
    await new Promise((resolve) => setImmediate(resolve));
    // The last digit of 12: the repaint came without another call to the update function.
    expect(texts.at(-1)).toBe('2 #c778ff');
  });
});
