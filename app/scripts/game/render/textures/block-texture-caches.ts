import type { Texture } from 'three';
import type { TileImage } from './tile-canvas';

/** Null where a picture isn't there yet or failed to load. Check it before use. */
export type TextureSlot = Texture | null;

/** By container id and reward type, as `hiddenRewardHoleKey` joins them, or by container id alone. */
type Keyed<Value> = Record<string, Value | undefined>;

/**
 * The block pictures of one runtime instance. Its arrays and records are filled in place and never replaced,
 * so they can be handed out before anything has loaded.
 */
export interface BlockTextureCaches {
  // By block type:
  /** The face that new blocks get. */
  readonly blockTextures: TextureSlot[];
  /** The symbol without its tile; standard blocks only. */
  readonly blockSymbolTextures: TextureSlot[];
  /** The green ring of light around a lucky piece. */
  readonly blockGlowTextures: TextureSlot[];
  readonly blockLuckyTextures: TextureSlot[];
  /** The faces of a turned block, with a notch at the top; standard blocks only. */
  readonly blockOrientationTextures: TextureSlot[];
  readonly blockOrientationLuckyTextures: TextureSlot[];

  // The same faces for the page, by block id, as data addresses:
  readonly blockPreviewURLs: Keyed<string>;
  readonly blockOrientationPreviewURLs: Keyed<string>;

  // Containers with a hole in which their content shows, by hole key:
  readonly hiddenRewardHoleTextures: Keyed<Texture>;
  readonly hiddenRewardHolePreviewURLs: Keyed<string>;
  /** What shows behind the opening of a steampunk gear, by reward type. */
  readonly hiddenRewardGearObjectTextures: Record<number, Texture | undefined>;

  // What the animations of hidden upgrade cards and portals draw on and from, by container id:
  readonly cardUpgradeHiddenCanvases: Keyed<HTMLCanvasElement>;
  readonly cardUpgradeGearObjectCanvases: Keyed<HTMLCanvasElement>;
  readonly portalHiddenCanvases: Keyed<HTMLCanvasElement>;
  readonly portalGearObjectCanvases: Keyed<HTMLCanvasElement>;
  readonly hiddenRewardContainerImages: Keyed<TileImage>;
}

/** Without a prototype: "constructor" names no block. */
const emptyRecord = () => Object.create(null) as Record<string, never>;

export function createBlockTextureCaches(blockCount: number): BlockTextureCaches {
  const slots = () => new Array<TextureSlot>(blockCount).fill(null);
  return {
    blockTextures: slots(),
    blockSymbolTextures: slots(),
    blockGlowTextures: slots(),
    blockLuckyTextures: slots(),
    blockOrientationTextures: slots(),
    blockOrientationLuckyTextures: slots(),
    blockPreviewURLs: emptyRecord(),
    blockOrientationPreviewURLs: emptyRecord(),
    hiddenRewardHoleTextures: emptyRecord(),
    hiddenRewardHolePreviewURLs: emptyRecord(),
    hiddenRewardGearObjectTextures: emptyRecord(),
    cardUpgradeHiddenCanvases: emptyRecord(),
    cardUpgradeGearObjectCanvases: emptyRecord(),
    portalHiddenCanvases: emptyRecord(),
    portalGearObjectCanvases: emptyRecord(),
    hiddenRewardContainerImages: emptyRecord(),
  };
}
