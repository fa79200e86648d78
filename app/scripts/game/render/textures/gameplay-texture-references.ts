import { Texture } from 'three';
import type { TextureSlot } from './block-texture-caches';
import type { TileImage } from './tile-canvas';

/** The obstacle pictures in the order in which `setFixed` takes them. */
const FIXED_FIELDS = [
  'brick',
  'brickDamaged',
  'steel',
  'lava',
  'woodenCrate',
  'cursedStatue',
  'cursedStatueAwakened',
  'steampunkGear',
  'steampunkGearActive',
] as const;

export type FixedTextureField = (typeof FIXED_FIELDS)[number];

/** Looks that a bomb, a skull or an upgrade card takes on during play. */
export interface SpecialStateTextures {
  bombNormal: TextureSlot;
  /** While bomb radius cards are active. */
  bombPower: TextureSlot;
  skullNormal: TextureSlot;
  /** While skull shield cards are active. */
  skullShield: TextureSlot;
  /** When something deadly is about to land on it. */
  skullAwakened: TextureSlot;
  cardUpgradeBack: TextureSlot;
}

/** By brick colour id. */
export type BrickColorTextures = Record<string, TextureSlot | undefined>;

/** What the hole preload leaves for the animations of hidden rewards. */
export interface HiddenRewardImages {
  cardUpgradeFrontImage: TileImage | null;
  cardUpgradeBackImage: TileImage | null;
  portalRewardImage: TileImage | null;
  gearShellTexture: TextureSlot;
}

/** The pictures that aren't kept by block type. Everything is null or empty until it has loaded. */
export interface GameplayTextureReferences
  extends Record<FixedTextureField, TextureSlot>,
    Omit<SpecialStateTextures, 'cardUpgradeBack'>,
    Omit<HiddenRewardImages, 'gearShellTexture'> {
  readonly brickColors: BrickColorTextures;
  readonly brickDamagedColors: BrickColorTextures;
  cardUpgradeBackTexture: TextureSlot;
  /** A steampunk gear's face with its opening cut out. */
  hiddenRewardGearShell: TextureSlot;
  /** Completes when every picture has been tried; what failed is null then. Never fails. */
  readonly ready: Promise<void>;
  resolveReady(): void;
  /** The one empty texture that stands for every picture where nothing is drawn. */
  headless(): Texture;
  setFixed(textures: readonly (TextureSlot | undefined)[]): void;
  setBrickColors(colors: { regular: BrickColorTextures; damaged: BrickColorTextures }): void;
  /** Sets what the object names, nulls included, and leaves the rest. */
  setSpecial(textures: Partial<SpecialStateTextures>): void;
  setHiddenRewards(images: HiddenRewardImages): void;
}

export function createGameplayTextureReferences(): GameplayTextureReferences {
  let resolveReady = () => {};
  const ready = new Promise<void>((resolve) => {
    resolveReady = resolve;
  });
  let headless: Texture | null = null;

  const references: GameplayTextureReferences = {
    brick: null,
    brickDamaged: null,
    steel: null,
    lava: null,
    woodenCrate: null,
    cursedStatue: null,
    cursedStatueAwakened: null,
    steampunkGear: null,
    steampunkGearActive: null,
    brickColors: {},
    brickDamagedColors: {},
    bombNormal: null,
    bombPower: null,
    skullNormal: null,
    skullShield: null,
    skullAwakened: null,
    cardUpgradeBackTexture: null,
    cardUpgradeFrontImage: null,
    cardUpgradeBackImage: null,
    portalRewardImage: null,
    hiddenRewardGearShell: null,
    ready,
    resolveReady: () => resolveReady(),
    headless() {
      if (!headless) {
        headless = new Texture();
        headless.name = 'headless-simulation-texture';
      }
      return headless;
    },
    setFixed(textures) {
      FIXED_FIELDS.forEach((field, index) => {
        references[field] = textures[index] ?? null;
      });
      references.brickColors.default = references.brick;
      references.brickDamagedColors.default = references.brickDamaged;
    },
    setBrickColors({ regular, damaged }) {
      Object.assign(references.brickColors, regular);
      Object.assign(references.brickDamagedColors, damaged);
    },
    setSpecial({ cardUpgradeBack, ...looks }) {
      Object.assign(references, looks);
      if (cardUpgradeBack !== undefined) references.cardUpgradeBackTexture = cardUpgradeBack;
    },
    setHiddenRewards({ gearShellTexture, ...images }) {
      Object.assign(references, images);
      references.hiddenRewardGearShell = gearShellTexture;
    },
  };
  return references;
}
