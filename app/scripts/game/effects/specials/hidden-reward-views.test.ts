import { Mesh, MeshBasicMaterial, Object3D, PlaneGeometry, Texture } from 'three';
import { describe, expect, it, vi } from 'vitest';
import {
  BLOCK_DEFS,
  CARD_UPGRADE_TYPE,
  GOLDBAG_TYPE,
  PORTAL_TYPE,
  STEEL_BLOCK_TYPE,
} from '../../../rules/block-table';
import { drawnBoard } from '../../board/board-drawing.fixture';
import type { SceneObject } from '../../board/types';
import { createBlockTextureCaches } from '../../render/textures/block-texture-caches';
import type { TileImage } from '../../render/textures/tile-canvas';
import { cardUpgradeFlipState, createHiddenRewardAnimationsView } from './hidden-reward-animations-view';
import { createHiddenRewardOverlayView } from './hidden-reward-overlay-view';

const image = (name: string) => ({ name }) as unknown as TileImage;

describe('the face of a container', () => {
  function view(drawing: string, cards = 1) {
    const grid = drawnBoard(drawing);
    const hole = new Texture();
    const shell = new Texture();
    const setCellTexture = vi.fn();
    const overlay = createHiddenRewardOverlayView({
      centinelCount: () => cards,
      // Gears know a picture for one reward only, which lets a gear with another reward be the
      // failing case.
      gearObjectTextures: () => ({ [GOLDBAG_TYPE]: new Texture() }),
      gearShellTexture: () => shell,
      holeTextures: () => ({
        [`brick:${GOLDBAG_TYPE}`]: hole,
        [`mistery:${GOLDBAG_TYPE}`]: hole,
        [`mistery:${STEEL_BLOCK_TYPE}`]: hole,
      }),
      ensureHole: () => null,
      setCellTexture,
      grid: () => grid,
      current: () => null,
    });
    // The drawing must fill the lowest row without gaps, as the cells are taken to be there.
    return { overlay, setCellTexture, hole, shell, cells: grid[13].map((cell) => cell!) };
  }

  it('shows what is inside while a card sees through it', () => {
    // The first three cells find a hole picture and the gear gets its shell. The gear with `Po`
    // has no object texture, `#()` holds nothing, no face is found for `?(Fl)`, and `a` is no
    // container, so these four give null.
    const { overlay, hole, shell, cells } = view('#(Gb) ?(Gb) ?(=) *(Gb) *(Po) #() ?(Fl) a');
    expect(cells.map(overlay.textureForCell)).toEqual([hole, hole, hole, shell, null, null, null, null]);
  });

  it('is the own one again without a card; other cells are left alone', () => {
    const { overlay, setCellTexture, cells } = view('#(Gb) a =', 0);
    overlay.refresh();
    // A sync first takes the old face off and then sets the one worked out, which is null without
    // a card. That makes two equal calls for the container and none for the other two cells.
    expect(setCellTexture.mock.calls).toEqual([
      [cells[0], null],
      [cells[0], null],
    ]);
  });
});

describe('an upgrade card', () => {
  it.each([
    [0, false, 1],
    [0.25, true, 0.004],
    [0.3, true, 1],
    [0.5, true, 1],
    [0.75, false, 0.004],
    [0.9, false, 1],
  ])('at phase %d of its turn', (phase, back, scaleX) => {
    // Five whole turns are added to show that only the remainder counts: phase 0.25 gives 14700
    // ms, which leaves 700 of 2800.
    const state = cardUpgradeFlipState(2800 * (5 + phase));
    expect(state.back).toBe(back);
    expect(state.scaleX).toBeCloseTo(scaleX, 5);
  });
});

describe('the animations of rewards', () => {
  function view(drawing: string, { cards = 1, isBot = false } = {}) {
    const grid = drawnBoard(drawing);
    const caches = createBlockTextureCaches(BLOCK_DEFS.length);
    const front = new Texture();
    const back = new Texture();
    caches.blockTextures[CARD_UPGRADE_TYPE] = front;
    const texture = new Texture();
    const canvas = (name: string) => ({ name, dataset: {} }) as unknown as HTMLCanvasElement;
    caches.hiddenRewardContainerImages.brick = image('brick');
    caches.portalHiddenCanvases.brick = canvas('hole');
    // The same texture serves the brick and the gear, so its version counts the redraws of both.
    caches.hiddenRewardHoleTextures[`brick:${PORTAL_TYPE}`] = texture;
    caches.portalGearObjectCanvases.steampunk_gear = canvas('window');
    caches.hiddenRewardGearObjectTextures[PORTAL_TYPE] = texture;
    const preview = { dataset: { hiddenRewardContainer: 'brick' } } as unknown as HTMLCanvasElement;
    const drawn: string[] = [];
    const animations = createHiddenRewardAnimationsView({
      document: { getElementsByClassName: () => [preview] as unknown as HTMLCollectionOf<Element> },
      isBotRunner: () => isBot,
      grid: () => grid,
      current: () => null,
      centinelCount: () => cards,
      caches: () => caches,
      textures: () => ({
        cardUpgradeBackTexture: back,
        cardUpgradeFrontImage: image('front'),
        cardUpgradeBackImage: image('back'),
        portalRewardImage: image('portal'),
      }),
      ensureHiddenRewardHole: () => null,
      makeHiddenRewardHoleCanvas(_container, _reward, _size, pose) {
        // The canvas in the pose is what tells a preview from a face on the board, as both are
        // drawn by this function.
        drawn.push(pose?.canvas === preview ? 'preview' : 'hole');
        return preview;
      },
      makeHiddenRewardGearObjectCanvas() {
        drawn.push('window');
        return preview;
      },
    });
    return { animations, drawn, texture, grid, back };
  }

  it('turn every card on the board from one side to the other', () => {
    const { animations, grid, back } = view('Cu');
    const obj = grid[13][0]?.obj as SceneObject;
    const face = new Mesh(new PlaneGeometry(), new MeshBasicMaterial());
    // The plain object comes first to make sure that the search passes over children that are not
    // meshes.
    obj.add(new Object3D(), face);
    // Still swollen, as it comes out of a mystery block.
    obj.scale.setScalar(2);
    animations.updateCardUpgradeFlips(0.25 * 2800);
    // The width follows the height: 2 * 0.004 = 0.008. Had the scale been set outright, the card
    // would lose its swollen size.
    expect(obj.scale.x).toBeCloseTo(0.008);
    obj.scale.setScalar(1);
    animations.updateCardUpgradeFlips(0.5 * 2800);
    expect([obj.scale.x, face.material.map]).toEqual([1, back]);
  });

  it('redraw what a card sees, in every preview, at most once per 32 ms', () => {
    const { animations, drawn, texture } = view('#(P) #(P) *(P) #(Gb)');
    animations.updateHiddenPortalRewards(1000);
    // Only 31 ms after the first call, so it draws nothing.
    animations.updateHiddenPortalRewards(1031);
    // Two bricks with a portal share one canvas and give one `hole`. The brick with another reward
    // adds nothing.
    expect(drawn).toEqual(['hole', 'window', 'preview']);
    // Setting `needsUpdate` raises the version by one, once for the brick and once for the gear.
    expect(texture.version).toBe(2);
    animations.reset();
    // The same time as the call that was held back; after the reset it draws all three again.
    animations.updateHiddenPortalRewards(1031);
    expect(drawn).toHaveLength(6);
  });

  it('leave the board alone without a card, and rest for bots', () => {
    const plain = view('#(P)', { cards: 0 });
    plain.animations.updateHiddenPortalRewards(0);
    // Previews do not depend on the card, so theirs is the one drawing left. For a bot even that
    // one is skipped.
    expect(plain.drawn).toEqual(['preview']);
    const bot = view('#(P)', { isBot: true });
    bot.animations.updateHiddenPortalRewards(0);
    bot.animations.updateCardUpgradeFlips(0);
    expect(bot.drawn).toEqual([]);
  });
});
