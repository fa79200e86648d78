/*
 * Checks the composed block faces, the preloads, the containers with rewards and the exchange of
 * bomb and skull faces. The canvases are doubles that record each drawing with its source,
 * rectangle, blend mode and shadow, so the tests compare recorded steps and not pixels. Each test
 * builds its own bench and therefore starts with empty caches. Where textures are painted on first
 * use, reading `image` is what sets off the painting, so the order of reads and counts matters.
 */
import { Group, Mesh, MeshBasicMaterial, PlaneGeometry, Texture } from 'three';
import { describe, expect, it } from 'vitest';
import { BLOCK_BASE_ASSET, CARD_UPGRADE_BACK_ASSET, LAVA_ASSET } from '../../../rules/block-assets';
import {
  BLACK_HOLE_BLOCK_TYPE,
  BLOCK_DEFS,
  BOMB_TYPE,
  CARD_UPGRADE_TYPE,
  POTION_TYPE,
  SKULL_TYPE,
} from '../../../rules/block-table';
import type { BlockType, BoardCell } from '../../board/types';
import type { FallingPiece } from '../../piece/types';
import { blockLook } from '../block-look';
import { createBlockTextureBench } from './block-texture.fixture';
import type { TextureSlot } from './block-texture-caches';
import type { CanvasDouble, DrawnImage } from './canvas.fixture';

const CIRCLE = BLOCK_DEFS[0]!;
const BOMB = BLOCK_DEFS[BOMB_TYPE]!;

/**
 * Reading `image` paints a texture that was waiting for its first use.
 */
const canvasOf = (texture: TextureSlot | undefined) => texture?.image as CanvasDouble;
/**
 * Undefined when the source is another canvas and not a loaded picture.
 */
const assetOf = ({ source }: DrawnImage) => (source as { address?: string }).address;
/** The shadows laid under a picture that was drawn from another canvas. */
const shadowsOf = ({ source }: DrawnImage) =>
  (source as CanvasDouble).drawn.slice(1).map(({ shadowColor }) => shadowColor);
/**
 * Tells which looks a block has in the caches. The textures are tested for presence alone, without
 * touching their `image`.
 */
const facesOf = (type: BlockType, bench: ReturnType<typeof createBlockTextureBench>) => {
  const { caches } = bench;
  return {
    symbol: Boolean(caches.blockSymbolTextures[type]),
    glow: Boolean(caches.blockGlowTextures[type]),
    lucky: Boolean(caches.blockLuckyTextures[type]),
    notched: Boolean(caches.blockOrientationTextures[type]),
    luckyNotched: Boolean(caches.blockOrientationLuckyTextures[type]),
    preview: Boolean(caches.blockPreviewURLs[BLOCK_DEFS[type]!.id]),
    notchedPreview: Boolean(caches.blockOrientationPreviewURLs[BLOCK_DEFS[type]!.id]),
  };
};

describe('composed block faces', () => {
  it('show a standard symbol with a dark rim on its tile, and a lucky one with light instead', async () => {
    const bench = createBlockTextureBench();
    // The face is drawn in three layers: the tile, the symbol with its rim, and the plain symbol
    // once more on top.
    const face = canvasOf(await bench.compositor.blockTextureFromAsset(CIRCLE));
    const [tile, outlined, symbol] = face.drawn;
    expect([tile, symbol].map((drawn) => assetOf(drawn!))).toEqual([BLOCK_BASE_ASSET, CIRCLE.asset]);
    // The tile fills all 256 pixels. The symbol is inset by 0.05 × 256 = 12.8 on each side, which
    // leaves 256 − 25.6 = 230.4.
    expect([tile, symbol].map((drawn) => drawn!.rect)).toEqual([
      [0, 0, 256, 256],
      [12.8, 12.8, 230.4, 230.4],
    ]);
    // The first drawing is the symbol itself; the rest are silhouette copies, which have to go
    // underneath or they would cover it.
    const rim = (outlined!.source as CanvasDouble).drawn.slice(1);
    expect(rim.map(({ composite }) => composite)).toEqual(Array(8).fill('destination-over'));
    // At this size the step is max(2, 256 / 128) = 2 pixels, taken once in each of eight
    // directions. A repeated offset would shrink the set and leave a gap in the rim.
    expect(new Set(rim.map(({ rect }) => rect.join())).size).toBe(8);

    const lucky = canvasOf(bench.caches.blockLuckyTextures[0]);
    expect(assetOf(lucky.drawn[0]!)).toBe(BLOCK_BASE_ASSET);
    // The rings are laid from the tightest and strongest to the widest and faintest.
    expect(shadowsOf(lucky.drawn[1]!)).toEqual([
      'rgba(70,255,132,0.54)',
      'rgba(70,255,132,0.34)',
      'rgba(70,255,132,0.2)',
    ]);
    expect(Object.values(facesOf(0, bench))).not.toContain(false);
  });

  it('keep only the light around a symbol for the lucky glow', async () => {
    const bench = createBlockTextureBench();
    await bench.compositor.blockTextureFromAsset(BOMB);
    const glow = canvasOf(bench.caches.blockGlowTextures[BOMB_TYPE]);
    // Three passes add light, and the fourth cuts the symbol's shape out of it. The last blur
    // still reads 18 because the compositor turns off just the shadow's colour.
    expect(glow.drawn.map(({ shadowBlur, composite }) => [shadowBlur, composite])).toEqual([
      [4, 'source-over'],
      [10, 'source-over'],
      [18, 'source-over'],
      [18, 'destination-out'],
    ]);
    // A special block's glow mask is inset by round(0.08 × 256) = 20 pixels, so 256 − 40 = 216
    // remain and the light has room at the edges.
    expect((glow.drawn[0]!.source as CanvasDouble).drawn[0]!.rect).toEqual([20, 20, 216, 216]);
  });

  it('need the tile only where they stand on it', async () => {
    const bench = createBlockTextureBench({ missing: [BLOCK_BASE_ASSET] });
    expect(await bench.compositor.blockTextureFromAsset(CIRCLE)).toBeNull();
    // The compositor gives up before its first write to the caches, so a failed standard block
    // leaves no half-made set of looks.
    expect(Object.values(facesOf(0, bench))).not.toContain(true);

    // The missing tile is no obstacle to a bomb, and without the standard inset its symbol covers
    // the full square.
    expect(canvasOf(await bench.compositor.blockTextureFromAsset(BOMB)).drawn[0]!.rect).toEqual([
      0, 0, 256, 256,
    ]);
    // The false entries are the looks that are made for blocks on a tile alone: the separate
    // symbol and the notched faces.
    expect(facesOf(BOMB_TYPE, bench)).toEqual({
      symbol: false,
      glow: true,
      lucky: true,
      notched: false,
      luckyNotched: false,
      preview: true,
      notchedPreview: false,
    });
  });
});

describe('the preload', () => {
  it('tries every picture, counts those that fail, and ends with the holes', async () => {
    // One failure in each group: a fixed obstacle, a special state and a standard block.
    const bench = createBlockTextureBench({ missing: [LAVA_ASSET, CARD_UPGRADE_BACK_ASSET, CIRCLE.asset] });
    const { caches, textureRefs } = bench;
    const blocks: string[] = [];
    const fixed: string[] = [];
    await Promise.all([
      bench.session.preloadBlocks((done, total) => blocks.push(`${done}/${total}`)),
      bench.session.preloadFixed((done, total) => {
        fixed.push(`${done}/${total}`);
        const holes = Object.keys(caches.hiddenRewardHoleTextures).length;
        // Checked in both directions: no holes at any earlier step, and holes present at the last.
        // A step counted before the holes are in the cache would fail here.
        expect(holes > 0, `holes at ${done}`).toBe(done === total);
      }),
    ]);
    // The last report has to match the number of reports, which catches a load that is skipped as
    // well as one counted twice.
    for (const steps of [blocks, fixed]) expect(steps.at(-1)).toBe(`${steps.length}/${steps.length}`);
    // Collects the indexes of empty slots. Only type 0, the circle, was made to fail.
    expect(caches.blockTextures.flatMap((face, type) => (face ? [] : [type]))).toEqual([0]);
    expect(textureRefs).toMatchObject({
      lava: null,
      cardUpgradeBackTexture: null,
      cardUpgradeBackImage: null,
    });
    // The reference and the cache share one texture object, not two equal ones.
    expect(textureRefs.bombNormal).toBe(caches.blockTextures[BOMB_TYPE]);
    // The session passes no default colour, so the references have to serve the plain brick in its
    // place.
    expect(textureRefs.brickColors.default).toBe(textureRefs.brick);
    expect(Object.keys(textureRefs.brickDamagedColors)).toHaveLength(16);
    expect([
      textureRefs.steel,
      textureRefs.hiddenRewardGearShell,
      textureRefs.portalRewardImage,
    ]).not.toContain(null);
  });

  it('gives a bot one empty picture for everything', async () => {
    const bench = createBlockTextureBench({ bot: true });
    const progress: number[][] = [];
    const report = (done: number, total: number) => progress.push([done, total]);
    await bench.session.preloadBlocks(report);
    await bench.session.preloadFixed(report);
    await bench.loader.preloadMysteryTargets(report);
    expect(progress).toEqual([
      [1, 1],
      [1, 1],
      [1, 1],
    ]);
    const { caches, textureRefs } = bench;
    const pictures = [
      ...caches.blockTextures,
      ...caches.blockOrientationLuckyTextures,
      ...Object.values(textureRefs.brickColors),
      textureRefs.steampunkGearActive,
      textureRefs.skullAwakened,
      textureRefs.cardUpgradeBackTexture,
    ];
    // Comparing sets proves that all these slots hold the very same object.
    expect(new Set(pictures)).toEqual(new Set([textureRefs.headless()]));
    expect(textureRefs.hiddenRewardGearShell).toBeNull();
    // Bots must not cost any canvas work, not even an empty tile.
    expect(bench.document.canvases).toEqual([]);
  });
});

describe('containers with their content', () => {
  it('are known for every reward at the start, and on demand for coloured bricks', async () => {
    const { caches, loader, session } = createBlockTextureBench();
    // Before the preload there is nothing to compose from, and the null must not stick: the same
    // request succeeds further down.
    expect(loader.ensureHole('brick_color_red', POTION_TYPE)).toBeNull();
    await session.preloadBlocks();
    await session.preloadFixed();
    // 153 is 17 × 9, the two counts checked next.
    expect(Object.keys(caches.hiddenRewardHoleTextures)).toHaveLength(153);
    expect(Object.keys(caches.hiddenRewardGearObjectTextures)).toHaveLength(17);
    expect(Object.keys(caches.cardUpgradeHiddenCanvases)).toHaveLength(9);
    expect(Object.keys(caches.portalGearObjectCanvases)).toEqual(['steampunk_gear']);

    const red = loader.ensureHole('brick_color_red', POTION_TYPE);
    expect(red?.previewUrl).toBe(caches.hiddenRewardHolePreviewURLs[`brick_color_red:${POTION_TYPE}`]);
    // The second request returns the same object, so a coloured brick is composed once per reward.
    expect(loader.ensureHole('brick_color_red', POTION_TYPE)).toBe(red);

    // The ordinary preloads don't cover this container; it needs `preloadMysteryTargets` first,
    // and even then has nothing for the black hole.
    expect(loader.ensureHole('mistery', 0)).toBeNull();
    const progress: number[][] = [];
    await loader.preloadMysteryTargets((done, total) => progress.push([done, total]));
    expect(progress.at(-1)).toEqual([progress.length, progress.length]);
    expect(loader.ensureHole('mistery', 0)).not.toBeNull();
    expect(loader.ensureHole('mistery', BLACK_HOLE_BLOCK_TYPE)).toBeNull();
  });

  it('show a moving reward at rest in their preview', async () => {
    const { caches, loader, session } = createBlockTextureBench();
    await session.preloadFixed();
    const canvas = caches.cardUpgradeHiddenCanvases.ice as CanvasDouble;
    // Marks the live canvas, which stands for a reward caught in mid-turn. The preview has to come
    // from some other canvas, or it would carry this mark.
    canvas.toDataURL = () => 'data:turned';
    const hole = loader.ensureHole('ice', CARD_UPGRADE_TYPE);
    expect(hole?.texture.image).toBe(canvas);
    expect(hole?.previewUrl).toMatch(/^data:\d+$/);
  });

  it('are painted when they are first shown, once, and not for being disposed', async () => {
    const { caches, document, loader, session } = createBlockTextureBench();
    await session.preloadBlocks();
    await session.preloadFixed();
    await loader.preloadMysteryTargets();
    // Counted after all three preloads, so whatever is added from here on comes from the disposals
    // or the reads below.
    const atStart = document.canvases.length;
    const holes = Object.values(caches.hiddenRewardHoleTextures);
    // Disposing must not read `image`, or clearing away unused textures would paint every one of
    // them first.
    for (const texture of [...holes, ...caches.blockLuckyTextures]) texture?.dispose();
    expect(document.canvases).toHaveLength(atStart);

    expect(canvasOf(holes[0])).toBe(canvasOf(holes[0]));
    // Two reads added one canvas: the first painted it and the second found it ready.
    expect(document.canvases).toHaveLength(atStart + 1);
  });
});

describe('a new look for bombs and skulls', () => {
  // Names are enough to tell these apart. They carry no image, so their lucky texture comes out
  // null.
  const texture = (name: string) => Object.assign(new Texture(), { name });
  const plain = texture('plain');
  const changed = texture('changed');

  // Builds the least that an exchange looks at: a front mesh as first child, and a look whose
  // `typeIdx` agrees with the cell's type.
  function block(type: BlockType, cell: Partial<BoardCell> = {}): BoardCell {
    const obj = new Group();
    const face = new Mesh(new PlaneGeometry(), new MeshBasicMaterial({ map: plain }));
    obj.add(face);
    Object.assign(blockLook(obj), { typeIdx: type, blockFrontMesh: face });
    return { type, obj, ...cell };
  }
  const faceOf = ({ obj }: Pick<BoardCell, 'obj'>) =>
    ((obj.children[0] as Mesh).material as MeshBasicMaterial).map?.name;

  it('reaches every bomb there is and will be, and leaves all alone without a picture', () => {
    const { board, caches, calls, session } = createBlockTextureBench();
    const cells = [block(BOMB_TYPE), block(0)];
    const current = block(BOMB_TYPE) as FallingPiece & BoardCell;
    board.grid = [cells];
    board.current = current;

    // Without a picture even the next display isn't refreshed, hence the 0.
    session.applyBomb(null);
    expect([faceOf(cells[0]!), caches.blockTextures[BOMB_TYPE], calls.nextDisplays]).toEqual([
      'plain',
      null,
      0,
    ]);
    session.applyBomb(changed);
    // The block of type 0 keeps its face although it lies in the same row.
    expect([...cells, current].map(faceOf)).toEqual(['changed', 'plain', 'changed']);
    expect([caches.blockTextures[BOMB_TYPE], calls.nextDisplays]).toEqual([changed, 1]);
  });

  it('has a lucky picture of its own, and gives the plain one back', async () => {
    const { caches, textureRefs, session } = createBlockTextureBench();
    await session.preloadBlocks();
    const { bombNormal, bombPower } = textureRefs;
    // Goes normal, powered, powered, normal. The first and third steps apply the face already
    // shown, which must not replace its lucky texture.
    const shown = [bombNormal, bombPower, bombPower, bombNormal].map((face) => {
      session.applyBomb(face);
      return caches.blockLuckyTextures[BOMB_TYPE];
    });
    // Four exchanges yield two textures: the repeat reuses the powered one, and the return finds
    // the normal one composed at the preload.
    expect(new Set(shown).size).toBe(2);
    expect([shown[2], shown[3]]).toEqual([shown[1], shown[0]]);
    // The lucky look is painted on a canvas of its own; drawing the light into the face would
    // spoil the plain bomb.
    expect(shown[1]?.image).not.toBe(bombPower?.image);
  });

  it('stays on a lucky skull when its luck ends', () => {
    const { board, session } = createBlockTextureBench();
    const current = block(SKULL_TYPE) as FallingPiece & BoardCell;
    const look = blockLook(current.obj);
    // Makes the front mesh the lucky one too, the state in which an exchange must also renew the
    // map to go back to.
    Object.assign(look, { luckyFrontMesh: look.blockFrontMesh, luckyOriginalMap: plain });
    board.current = current;
    session.applySkull(changed);
    expect(look.luckyOriginalMap).toBe(changed);
  });

  it('passes by protected skulls, and leaves a container to its overlay', () => {
    const { board, calls, session } = createBlockTextureBench();
    const kept = block(SKULL_TYPE);
    const open = block(SKULL_TYPE);
    // Needs both marks to count as a container: the kind, and an integer reward type.
    const container = block(SKULL_TYPE, { kind: 'brick', hiddenRewardType: SKULL_TYPE });
    // The null is an empty cell, which the walk has to step over.
    board.grid = [[kept, open, container, null]];
    session.applySkull(changed, (cell) => cell === kept);
    // The container's mesh stays plain because its skull is drawn by the overlay, which is called
    // for that cell and for neither of the others.
    expect([kept, open, container].map(faceOf)).toEqual(['plain', 'changed', 'plain']);
    expect(calls.overlays).toEqual([container]);
  });
});
