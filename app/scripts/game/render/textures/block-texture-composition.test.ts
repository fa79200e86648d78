import { Group, Mesh, MeshBasicMaterial, PlaneGeometry, Texture } from 'three';
import { expect, it } from 'vitest';
import { BLOCK_DEFS, SKULL_TYPE } from '../../../rules/block-table';
import type { RuntimeWindow } from '../../../runtime/runtime-environment-types';
import type { BoardCell, GameBoard } from '../../board/types';
import { blockLook } from '../block-look';
import { createBlockTextureCaches } from './block-texture-caches';
import { createBlockTextureComposition } from './block-texture-composition';
import { createCanvasMakerDouble } from './canvas.fixture';
import { createGameplayTextureReferences } from './gameplay-texture-references';

/**
 * Each skull gets a material of its own; with a shared one, the two could never show different
 * pictures.
 */
function skull(): BoardCell {
  const obj = new Group();
  obj.add(new Mesh(new PlaneGeometry(), new MeshBasicMaterial()));
  blockLook(obj).typeIdx = SKULL_TYPE;
  return { type: SKULL_TYPE, obj };
}

it('covered skulls keep their shield when the last card ends, until their cover goes', () => {
  const covered = skull();
  const open = skull();
  const cover: BoardCell = { type: 0, obj: new Group() };
  const board: GameBoard = {
    grid: [
      [cover, null],
      [covered, open],
    ],
    current: null,
    ghostObj: null,
  };
  // Stays changeable on purpose of the test: the composition reads the count anew through this
  // object.
  const cards = { centinelCount: 0, skullShieldCount: 1 };
  const textures = createGameplayTextureReferences();
  const [normal, shield] = [new Texture(), new Texture()];
  textures.setSpecial({ skullNormal: normal, skullShield: shield });
  const composition = createBlockTextureComposition({
    document: createCanvasMakerDouble() as unknown as Document,
    window: {} as RuntimeWindow,
    performance: { now: () => 0 },
    PLANE_GEO: new PlaneGeometry(),
    _botRunnerMode: false,
    _boardDimensions: { cols: 2, halfWidth: 1 },
    _gameBoard: board,
    _cardState: cards,
    _textureRefs: textures,
    _blockTextureCaches: createBlockTextureCaches(BLOCK_DEFS.length),
    _awakeningWarningsView: { updateSkull() {}, updateCursedStatue() {} },
    isHiddenRewardContainerCell: () => false,
    syncBrickRewardOverlay() {},
    refreshNextDisplay() {},
  });
  // Gives the covered skull first, then the open one.
  const faces = () =>
    [covered, open].map(({ obj }) => ((obj.children[0] as Mesh).material as MeshBasicMaterial).map);

  composition._activateSkullShield();
  expect(faces()).toEqual([shield, shield]);
  // The count drops before the expiry, because the retention asks whether a shield is still
  // active.
  cards.skullShieldCount = 0;
  composition._expireSkullShield();
  expect(faces()).toEqual([shield, normal]);
  // With the cover gone, `refresh` is what gives the skull its normal face back; clearing the grid
  // alone repaints nothing.
  board.grid[0]![0] = null;
  composition._skullShieldRetention.refresh();
  expect(faces()).toEqual([normal, normal]);
});
