import type { Texture } from 'three';
import {
  CARD_UPGRADE_BACK_ASSET,
  CARD_UPGRADE_FRONT_ASSET,
  HIDDEN_REWARD_CONTAINER_ASSETS,
} from '../../../rules/block-assets';
import { EDITOR_RANDOM_BLOCK_TYPES, HIDEABLE_REWARD_TYPES } from '../../../rules/block-catalog';
import { BLOCK_DEFS, CARD_UPGRADE_TYPE, isValidMysteryTarget, PORTAL_TYPE } from '../../../rules/block-table';
import type { BlockType } from '../../board/types';
import { blockAssetUrl, fixedAssetForType, hiddenRewardHoleKey } from './block-artwork';
import type { BlockTextureCaches } from './block-texture-caches';
import type { HiddenRewardImages } from './gameplay-texture-references';
import type { HiddenRewardArt } from './hidden-reward-art';
import { once, setOnFirstUse, textureOnFirstUse } from './on-first-use';
import { TILE_SIZE, type TileImage } from './tile-canvas';

/** A container with its content showing: for the board and, as a data address, for the page. */
export interface HiddenRewardHole {
  readonly texture: Texture;
  readonly previewUrl: string;
}

export type TextureProgress = (done: number, total: number) => void;

export interface HiddenRewardTextureLoaderDeps {
  art: HiddenRewardArt;
  caches: BlockTextureCaches;
  /** Null when the picture doesn't load. */
  loadAssetImage(address: string, size?: number): Promise<TileImage | null>;
  textureFromCanvas(canvas: HTMLCanvasElement): Texture;
  isBotRunner(): boolean;
}

export interface HiddenRewardTextureLoader {
  /** Loads containers and rewards and lists their pairs, but those of coloured bricks. Each is painted on first use. */
  preloadHoles(): Promise<HiddenRewardImages>;
  /** Lists mystery blocks with what they turn into. Needs the hole preload and the composed block faces. */
  preloadMysteryTargets(onProgress?: TextureProgress): Promise<void>;
  /** The pair, listed now if need be. Null when its pictures aren't there. */
  ensureHole(containerId: string, rewardType: BlockType): HiddenRewardHole | null;
}

const GEAR = 'steampunk_gear';
const MYSTERY = 'mistery';

/** There are hundreds of pairs with coloured bricks, of which a level shows a handful. */
const isDrawnOnDemand = (containerId: string): boolean => containerId.includes('_color_');

const MYSTERY_TARGETS: readonly BlockType[] = [
  ...new Set([...BLOCK_DEFS.keys(), ...EDITOR_RANDOM_BLOCK_TYPES]),
].filter((type) => isValidMysteryTarget(type) && !HIDEABLE_REWARD_TYPES.includes(type));

export function createHiddenRewardTextureLoader(
  deps: HiddenRewardTextureLoaderDeps,
): HiddenRewardTextureLoader {
  const { art, caches, textureFromCanvas } = deps;
  const containerImages = new Map<string, TileImage>();
  const rewardImages = new Map<BlockType, TileImage>();
  const holes = new Map<string, HiddenRewardHole>();
  /** Where the canvases go on which a reward turns over or spins. */
  const movingRewards = new Map([
    [
      CARD_UPGRADE_TYPE,
      { holes: caches.cardUpgradeHiddenCanvases, gearWindows: caches.cardUpgradeGearObjectCanvases },
    ],
    [PORTAL_TYPE, { holes: caches.portalHiddenCanvases, gearWindows: caches.portalGearObjectCanvases }],
  ]);

  const load = async (address: string): Promise<TileImage | null> =>
    address ? deps.loadAssetImage(address, TILE_SIZE) : null;

  /** The preview has a canvas of its own: that of a moving reward is drawn again and again. */
  function keepHole(key: string, paint: () => HTMLCanvasElement, canvas = paint): HiddenRewardHole {
    const previewUrl = once(() => paint().toDataURL('image/png'));
    const hole: HiddenRewardHole = {
      texture: textureOnFirstUse(canvas),
      get previewUrl() {
        return previewUrl();
      },
    };
    holes.set(key, hole);
    caches.hiddenRewardHoleTextures[key] = hole.texture;
    setOnFirstUse(caches.hiddenRewardHolePreviewURLs, key, previewUrl);
    return hole;
  }

  function keepGearWindow(rewardType: BlockType, reward: TileImage): void {
    const canvas = once(() => art.makeHiddenRewardGearObjectCanvas(reward, TILE_SIZE));
    const moving = movingRewards.get(rewardType);
    if (moving) setOnFirstUse(moving.gearWindows, GEAR, canvas);
    caches.hiddenRewardGearObjectTextures[rewardType] = textureOnFirstUse(canvas);
  }

  function ensureHole(containerId: string, rewardType: BlockType): HiddenRewardHole | null {
    const key = hiddenRewardHoleKey(containerId, rewardType);
    const known = holes.get(key);
    if (known) return known;

    const container = containerImages.get(containerId);
    const reward = rewardImages.get(rewardType);
    if (!container || !reward) return null;

    const paint = () => art.makeHiddenRewardHoleCanvas(container, reward, TILE_SIZE);
    const canvas = once(paint);
    const hole = keepHole(key, paint, canvas);
    const moving = movingRewards.get(rewardType);
    if (moving) setOnFirstUse(moving.holes, containerId, canvas);
    if (containerId === GEAR) keepGearWindow(rewardType, reward);
    return hole;
  }

  async function loadContainer(containerId: string, address: string): Promise<void> {
    const image = await load(address);
    if (!image) return;
    containerImages.set(containerId, image);
    caches.hiddenRewardContainerImages[containerId] = image;
  }

  async function loadReward(type: BlockType): Promise<void> {
    const image = await load(blockAssetUrl(BLOCK_DEFS[type]));
    if (image) rewardImages.set(type, image);
  }

  /** The composed face where there is one, so that the hole shows the block as the board does. */
  async function loadTarget(type: BlockType): Promise<TileImage | null> {
    const def = BLOCK_DEFS[type];
    const face = caches.blockTextures[type]?.image as TileImage | undefined;
    return face ?? load(def ? blockAssetUrl(def) : fixedAssetForType(type));
  }

  return {
    ensureHole,

    async preloadHoles() {
      const containers = Object.entries(HIDDEN_REWARD_CONTAINER_ASSETS);
      const [front, back] = await Promise.all([
        load(CARD_UPGRADE_FRONT_ASSET),
        load(CARD_UPGRADE_BACK_ASSET),
        ...containers.map(([id, address]) => loadContainer(id, address)),
        ...HIDEABLE_REWARD_TYPES.map(loadReward),
      ]);

      const gear = containerImages.get(GEAR);
      const gearShellTexture = gear ? textureFromCanvas(art.makeHiddenRewardGearShellCanvas(gear)) : null;
      for (const [id] of containers) {
        if (isDrawnOnDemand(id)) continue;
        for (const type of HIDEABLE_REWARD_TYPES) ensureHole(id, type);
      }
      return {
        cardUpgradeFrontImage: front,
        cardUpgradeBackImage: back,
        portalRewardImage: rewardImages.get(PORTAL_TYPE) ?? null,
        gearShellTexture,
      };
    },

    async preloadMysteryTargets(onProgress = () => {}) {
      const mystery = caches.hiddenRewardContainerImages[MYSTERY];
      if (deps.isBotRunner() || !mystery) {
        onProgress(1, 1);
        return;
      }
      let done = 0;
      const images = await Promise.all(
        MYSTERY_TARGETS.map(async (type) => {
          const image = await loadTarget(type);
          done += 1;
          onProgress(done, MYSTERY_TARGETS.length);
          return image;
        }),
      );
      images.forEach((image, index) => {
        if (!image) return;
        const key = hiddenRewardHoleKey(MYSTERY, MYSTERY_TARGETS[index]!);
        keepHole(key, () => art.makeHiddenRewardHoleCanvas(mystery, image, TILE_SIZE));
      });
    },
  };
}
