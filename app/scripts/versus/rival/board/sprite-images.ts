/*
 * Finds the picture for each sprite id and keeps the image element under that id. A miss goes from
 * the id to an address and from there to an image, either a decoded one or a new one that reports
 * through onLoad. Reward sprites take the address of a prepared preview, with the container's own
 * picture as the fallback.
 */
import type { BlockType } from '../../../game/board/types';
import { hiddenRewardHoleKey } from '../../../game/render/textures/block-artwork';
import { HIDDEN_REWARD_CONTAINER_ASSETS } from '../../../rules/block-assets';
import { blockSpriteUrl } from '../../../rules/block-sprite-url';
import { blockIdToIndex } from '../../../rules/block-table';
import type { DecodedImageCache } from '../../../runtime/decoded-image-cache';
import { readSpriteName } from './sprite-name';

/**
 * reward:a:b yields container a and reward b; another form yields neither and is looked up as a
 * plain block.
 */
const REWARD = /^reward:([\w.-]+):([\w.-]+)$/;
/** A map, since a rival chooses the keys. */
const CONTAINER_ASSETS = new Map(Object.entries(HIDDEN_REWARD_CONTAINER_ASSETS));

export interface SpriteImagesDeps {
  createImage(): HTMLImageElement;
  decodedImages: Pick<DecodedImageCache, 'get'>;
  ensureHiddenRewardHole(containerId: string, rewardType: BlockType): unknown;
  hiddenRewardHolePreviewURLs: Readonly<Record<string, string | undefined>>;
}

/** The pictures of a rival's board: one for each sprite, however many entities show it. */
export interface SpriteImages {
  readonly images: ReadonlyMap<string, HTMLImageElement>;
  /** Empty for a sprite without a picture. */
  spriteUrl(spriteId: string): string;
  /** At once: it may still be loading, or never load. */
  imageFor(spriteId: string): HTMLImageElement;
  /** Drops them all. One that loads afterwards tells nobody. */
  clear(): void;
}

/**
 * A browser also calls a failed image complete, so the width has to show that there are pixels.
 */
export const isLoaded = (image: HTMLImageElement): boolean => image.complete && image.naturalWidth > 0;

export function createSpriteImages(deps: SpriteImagesDeps, onLoad: () => void): SpriteImages {
  const images = new Map<string, HTMLImageElement>();

  function spriteUrl(spriteId: string): string {
    const [, container, reward] = REWARD.exec(readSpriteName(spriteId).plain) ?? [];
    if (!container) return blockSpriteUrl(spriteId);
    const containerAsset = CONTAINER_ASSETS.get(container);
    if (!containerAsset) return blockSpriteUrl(container);
    const type = blockIdToIndex(reward);
    // Asked for before the table is read, so that a preview made at once is already found there.
    deps.ensureHiddenRewardHole(container, type);
    return deps.hiddenRewardHolePreviewURLs[hiddenRewardHoleKey(container, type)] || containerAsset;
  }

  function load(address: string): HTMLImageElement {
    const decoded = deps.decodedImages.get(address);
    if (decoded && isLoaded(decoded)) return decoded;
    const image = deps.createImage();
    image.decoding = 'async';
    image.onload = onLoad;
    // Without an address the image gets no source, so onLoad does not fire and isLoaded stays
    // false.
    if (address) image.src = address;
    return image;
  }

  function imageFor(spriteId: string): HTMLImageElement {
    // invader:oriented:lucky:x and lucky:x share one picture, whereas x has its own.
    const id = spriteId.replace(/^(invader:)?(oriented:)?/, '');
    let image = images.get(id);
    if (!image) {
      image = load(spriteUrl(id));
      images.set(id, image);
    }
    return image;
  }

  function clear(): void {
    // An image from the decoded cache may carry another handler, which has to stay.
    for (const image of images.values()) if (image.onload === onLoad) image.onload = null;
    images.clear();
  }

  return { images, spriteUrl, imageFor, clear };
}
