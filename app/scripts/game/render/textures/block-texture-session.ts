/*
 * Fills the shared texture caches and references before play, and exchanges the faces of bombs and
 * skulls later on. Both preloads start their loads together, store what arrives in `caches` or
 * `textureRefs`, and report progress as loads finish; for a bot runner they hand out one headless
 * texture instead. An exchange changes the caches first and then walks the grid and the falling
 * piece, so that old and new pieces match. A skull in a container that hides a reward is left to
 * the overlay callback on that walk.
 */
import type { BufferGeometry, Mesh, MeshBasicMaterial, Texture } from 'three';
import {
  BOMB_POWER_ASSET,
  CARD_UPGRADE_BACK_ASSET,
  SKULL_AWAKENED_ASSET,
  SKULL_FORCEFIELD_ASSET,
} from '../../../rules/block-assets';
import { BLOCK_DEFS, type BlockDef, BOMB_TYPE, SKULL_TYPE } from '../../../rules/block-table';
import { BOARD_ROWS } from '../../../rules/board-tuning';
import { BRICK_COLOR_DEFS, BRICK_COLOR_IDS } from '../../../rules/brick-colors';
import type { BlockType, BoardCell, GameBoard, SceneObject } from '../../board/types';
import { blockLook } from '../block-look';
import { FIXED_OBSTACLE_ASSETS } from './block-artwork';
import type { BlockTextureCaches, TextureSlot } from './block-texture-caches';
import type { BlockTextureCompositor } from './block-texture-compositor';
import type {
  BrickColorTextures,
  GameplayTextureReferences,
  HiddenRewardImages,
  SpecialStateTextures,
} from './gameplay-texture-references';
import type { TextureProgress } from './hidden-reward-texture-loader';

export interface BlockTextureSessionDeps extends BlockTextureCompositor {
  isBotRunner(): boolean;
  caches: BlockTextureCaches;
  textureRefs: GameplayTextureReferences;
  preloadHoles(): Promise<HiddenRewardImages>;
  /**
   * Asked anew at each exchange, as is `columns`, so a board replaced in the meantime is the one
   * that gets walked.
   */
  board(): GameBoard;
  columns(): number;
  isHiddenRewardContainerCell(cell: BoardCell): boolean;
  syncBrickRewardOverlay(cell: BoardCell): void;
  refreshNextDisplay(): void;
}

/**
 * Loads the block pictures before the first game and changes the look of bombs and skulls during play. A picture
 * that fails to load leaves its place empty and never holds up the rest.
 */
export interface BlockTextureSession {
  preloadBlocks(onProgress?: TextureProgress): Promise<void>;
  /** Obstacles, brick colours, and the containers with their rewards. */
  preloadFixed(onProgress?: TextureProgress): Promise<void>;
  /** For every bomb that there is and will be. Nothing happens without a texture. */
  applyBomb(texture: TextureSlot): void;
  /** The same for skulls, but those on the board that `preserveCell` names. */
  applySkull(texture: TextureSlot, preserveCell?: (cell: BoardCell) => boolean): void;
  setSkullCellTexture(cell: BoardCell, texture: TextureSlot): void;
}

const SPECIAL_STATE_ASSETS: readonly (readonly [keyof SpecialStateTextures, string])[] = [
  ['bombPower', BOMB_POWER_ASSET],
  ['skullShield', SKULL_FORCEFIELD_ASSET],
  ['skullAwakened', SKULL_AWAKENED_ASSET],
  ['cardUpgradeBack', CARD_UPGRADE_BACK_ASSET],
];

/**
 * Outside bot runs the default colour is neither loaded with the others nor counted in the
 * progress total.
 */
const COLORED_BRICKS = BRICK_COLOR_DEFS.filter(({ id }) => id !== 'default');

/** Calls back with (done, total) at each step. */
function countSteps(total: number, onProgress: TextureProgress): () => void {
  let done = 0;
  return () => {
    done += 1;
    onProgress(done, total);
  };
}

/**
 * Relies on the front face being the object's first child. A missing object, or one whose first
 * child is absent or has no material, is passed over silently.
 */
function setFace(object: SceneObject | null | undefined, texture: Texture): void {
  const face = object?.children[0] as Mesh<BufferGeometry, MeshBasicMaterial> | undefined;
  if (!object || !face?.material) return;
  face.material.map = texture;
  face.material.needsUpdate = true;
  // A lucky piece gets its plain face back when it lands; by then this is its plain face.
  const look = blockLook(object);
  // Compared by identity, since a piece that isn't lucky must not gain a map to go back to.
  // Without this line, a lucky bomb that was powered up in the air would land with its earlier
  // face.
  if (look.luckyFrontMesh === face) look.luckyOriginalMap = texture;
}

export function createBlockTextureSession(deps: BlockTextureSessionDeps): BlockTextureSession {
  const { caches, textureRefs } = deps;

  // Tests for an integer and not for truth, because block type 0 is a real entry of `BLOCK_DEFS`.
  const hidesReward = (cell: BoardCell): boolean =>
    deps.isHiddenRewardContainerCell(cell) && Number.isInteger(cell.hiddenRewardType);

  /** What each face of a bomb or a skull looks like on a lucky piece. */
  const luckyFaces = new Map<Texture, TextureSlot>();

  // Keeps the plain and lucky caches in step. The lucky texture of the outgoing face has to be
  // stored before its slot is overwritten: going from normal to powered and back to normal then
  // finds the first lucky texture in the map, the one composed from the artwork, instead of
  // painting another from the finished face.
  function changeFace(type: BlockType, face: Texture): void {
    const { blockTextures, blockLuckyTextures } = caches;
    const shown = blockTextures[type];
    if (shown) luckyFaces.set(shown, blockLuckyTextures[type]);
    // Asks `has` and not `get`, so a face whose lucky texture came out null is remembered too and
    // isn't tried again.
    if (!luckyFaces.has(face)) luckyFaces.set(face, deps.luckyTexture(face));
    blockTextures[type] = face;
    blockLuckyTextures[type] = luckyFaces.get(face) ?? null;
  }

  function swapTexture(
    type: BlockType,
    texture: TextureSlot,
    preserveCell: (cell: BoardCell) => boolean = () => false,
  ): void {
    // Returns before anything changes, so a picture that failed to load leaves caches, pieces and
    // the next display as they were.
    if (!BLOCK_DEFS[type] || !texture) return;
    changeFace(type, texture);

    /** A skull may look out of a container, whose face is then the overlay's business. */
    function retexture(object: SceneObject | null | undefined, container?: BoardCell | null): void {
      // Bombs skip the first branch whatever their cell hides. The second checks the type on the
      // object itself, which guards against painting an object that shows something else than its
      // cell says.
      if (type === SKULL_TYPE && container && hidesReward(container)) deps.syncBrickRewardOverlay(container);
      else if (object && blockLook(object).typeIdx === type) setFace(object, texture!);
    }

    const { grid, current } = deps.board();
    const columns = deps.columns();
    for (let row = 0; row < BOARD_ROWS; row++) {
      for (let col = 0; col < columns; col++) {
        const cell = grid[row]?.[col];
        if (cell?.type === type && !preserveCell(cell)) retexture(cell.obj, cell);
      }
    }
    // The falling piece isn't in the grid, so it needs its own turn. Its source cell takes the
    // part of the container here, and `preserveCell` isn't asked.
    if (current?.type === type) retexture(current.obj, current.portalSourceCell);
    deps.refreshNextDisplay();
  }

  function fillWithHeadless(): void {
    const texture = textureRefs.headless();
    caches.blockTextures.fill(texture);
    caches.blockSymbolTextures.fill(texture);
    caches.blockGlowTextures.fill(texture);
    caches.blockLuckyTextures.fill(texture);
    caches.blockOrientationTextures.fill(texture);
    caches.blockOrientationLuckyTextures.fill(texture);
    textureRefs.setSpecial({
      bombNormal: texture,
      bombPower: texture,
      skullNormal: texture,
      skullShield: texture,
      skullAwakened: texture,
      cardUpgradeBack: texture,
    });
  }

  // A failed load is stored as null and still resolves, so the step behind it is counted.
  async function preloadBlock(def: BlockDef, type: BlockType): Promise<void> {
    // The title has composed those that fall behind it.
    const face = caches.blockTextures[type] ?? (await deps.blockTextureFromAsset(def));
    caches.blockTextures[type] = face;
    if (type === BOMB_TYPE) textureRefs.setSpecial({ bombNormal: face });
    if (type === SKULL_TYPE) textureRefs.setSpecial({ skullNormal: face });
  }

  async function preloadBrickColors(load: (asset: string) => Promise<TextureSlot>): Promise<void> {
    const regular: BrickColorTextures = {};
    const damaged: BrickColorTextures = {};
    await Promise.all(
      COLORED_BRICKS.map(async ({ id, asset, damagedAsset }) => {
        // The pair is assigned when both pictures have settled; one that failed leaves null under
        // its colour without costing the other.
        [regular[id], damaged[id]] = await Promise.all([load(asset), load(damagedAsset)]);
      }),
    );
    // Handed over in one go after the last colour, so the references don't pass through a
    // half-filled set.
    textureRefs.setBrickColors({ regular, damaged });
  }

  return {
    async preloadBlocks(onProgress = () => {}) {
      if (deps.isBotRunner()) {
        fillWithHeadless();
        onProgress(1, 1);
        return;
      }
      const step = countSteps(BLOCK_DEFS.length + SPECIAL_STATE_ASSETS.length, onProgress);
      await Promise.all([
        ...BLOCK_DEFS.map((def, type) => preloadBlock(def, type).then(step)),
        ...SPECIAL_STATE_ASSETS.map(async ([key, asset]) => {
          textureRefs.setSpecial({ [key]: await deps.textureFromAsset(asset) });
          step();
        }),
      ]);
    },

    async preloadFixed(onProgress = () => {}) {
      if (deps.isBotRunner()) {
        const texture = textureRefs.headless();
        const colors = Object.fromEntries(BRICK_COLOR_IDS.map((id) => [id, texture]));
        textureRefs.setFixed(FIXED_OBSTACLE_ASSETS.map(() => texture));
        textureRefs.setBrickColors({ regular: colors, damaged: colors });
        onProgress(1, 1);
        return;
      }
      // One step per obstacle, two per coloured brick (whole and damaged), and one for all the
      // holes together: 3 obstacles and 2 colours would make 3 + 4 + 1 = 8.
      const step = countSteps(FIXED_OBSTACLE_ASSETS.length + 2 * COLORED_BRICKS.length + 1, onProgress);
      // `finally` counts a load however it ends, which keeps the total reachable.
      const load = (asset: string) => deps.textureFromAsset(asset).finally(step);
      // Side by side: a browser hands out decoded pictures only from frame to frame.
      const [obstacles, hiddenRewards] = await Promise.all([
        Promise.all(FIXED_OBSTACLE_ASSETS.map(load)),
        deps.preloadHoles().finally(step),
        preloadBrickColors(load),
      ]);
      textureRefs.setFixed(obstacles);
      textureRefs.setHiddenRewards(hiddenRewards);
    },

    applyBomb: (texture) => swapTexture(BOMB_TYPE, texture),
    applySkull: (texture, preserveCell) => swapTexture(SKULL_TYPE, texture, preserveCell),

    // Changes a single cell and leaves the caches alone. Null keeps the present face, but the
    // overlay of a container is synced either way.
    setSkullCellTexture(cell, texture) {
      if (texture) setFace(cell.obj, texture);
      if (hidesReward(cell)) deps.syncBrickRewardOverlay(cell);
    },
  };
}
