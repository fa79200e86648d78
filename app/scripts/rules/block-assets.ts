/*
 * Gathers the artwork paths of blocks and maps each container that can hide a reward to its
 * picture. Paths come from three places: constants here, the rows of the block table, and the
 * brick colours, which add an intact and a damaged entry each.
 */
import type { BlockType } from '../game/board/types';
import { BLOCK_DEFS, ICE_TYPE, MISTERY_TYPE } from './block-table';
import { BRICK_COLOR_DEFS, brickRewardContainerId } from './brick-colors';

/** The tile under every standard symbol. */
export const BLOCK_BASE_ASSET = 'assets/blocks/block-base.png';
/**
 * Steel, lava, crate, statue and gear have no row in the block table, so their paths are written
 * out here.
 */
export const STEEL_ASSET = 'assets/blocks/special/steel.png';
export const LAVA_ASSET = 'assets/blocks/special/lava.png';
export const WOODEN_CRATE_ASSET = 'assets/blocks/special/woodencrate.png';
export const CURSED_STATUE_ASSET = 'assets/blocks/special/cursed_statue.png';
export const CURSED_STATUE_AWAKENED_ASSET = 'assets/blocks/special/cursed_statue_awakened.png';
export const STEAMPUNK_GEAR_ASSET = 'assets/blocks/special/steampunk_gear.png';
export const STEAMPUNK_GEAR_ACTIVE_ASSET = 'assets/blocks/special/steampunk_gear_active.png';
/**
 * A second look for the skull, whose table row names only skull.png.
 */
export const SKULL_AWAKENED_ASSET = 'assets/blocks/special/skull_awakened.png';
/** The skull while skull shield cards are active. */
export const SKULL_FORCEFIELD_ASSET = 'assets/blocks/special/skull_forcefield.png';
/** The bomb while bomb radius cards are active. */
export const BOMB_POWER_ASSET = 'assets/blocks/special/bomb_power2.png';
/**
 * The card_upgrade row in block-data.ts spells out the same two paths; change them together.
 */
export const CARD_UPGRADE_FRONT_ASSET = 'assets/blocks/special/card_upgrade_front.png';
export const CARD_UPGRADE_BACK_ASSET = 'assets/blocks/special/card_upgrade_back.png';

/**
 * A type without a row, such as a negative one, gives an empty path.
 */
const assetOf = (type: BlockType): string => BLOCK_DEFS[type]?.asset ?? '';

/** Container id to the artwork on which its hidden reward is drawn. */
export const HIDDEN_REWARD_CONTAINER_ASSETS: Readonly<Record<string, string>> = {
  ...Object.fromEntries(
    BRICK_COLOR_DEFS.flatMap(({ id, asset, damagedAsset }) => [
      [brickRewardContainerId(id), asset],
      [brickRewardContainerId(id, true), damagedAsset],
    ]),
  ),
  ice: assetOf(ICE_TYPE),
  lava: LAVA_ASSET,
  woodencrate: WOODEN_CRATE_ASSET,
  cursed_statue: CURSED_STATUE_ASSET,
  cursed_statue_awakened: CURSED_STATUE_AWAKENED_ASSET,
  steampunk_gear: STEAMPUNK_GEAR_ASSET,
  mistery: assetOf(MISTERY_TYPE),
};
