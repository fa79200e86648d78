import {
  BOMB_POWER_ASSET,
  CURSED_STATUE_ASSET,
  CURSED_STATUE_AWAKENED_ASSET,
  LAVA_ASSET,
  SKULL_FORCEFIELD_ASSET,
  STEAMPUNK_GEAR_ACTIVE_ASSET,
  STEAMPUNK_GEAR_ASSET,
  STEEL_ASSET,
  WOODEN_CRATE_ASSET,
} from '../../../rules/block-assets';
import {
  type BlockDef,
  BRICK_BLOCK_TYPE,
  BRICK_DAMAGED_BLOCK_TYPE,
  CURSED_STATUE_BLOCK_TYPE,
  LAVA_BLOCK_TYPE,
  STEAMPUNK_GEAR_BLOCK_TYPE,
  STEEL_BLOCK_TYPE,
  WOODEN_CRATE_BLOCK_TYPE,
} from '../../../rules/block-table';
import { BRICK_ASSET, BRICK_DAMAGED_ASSET } from '../../../rules/brick-colors';
import type { BlockType } from '../../board/types';

/** The obstacles' artwork, in the order of the texture references. */
export const FIXED_OBSTACLE_ASSETS = [
  BRICK_ASSET,
  BRICK_DAMAGED_ASSET,
  STEEL_ASSET,
  LAVA_ASSET,
  WOODEN_CRATE_ASSET,
  CURSED_STATUE_ASSET,
  CURSED_STATUE_AWAKENED_ASSET,
  STEAMPUNK_GEAR_ASSET,
  STEAMPUNK_GEAR_ACTIVE_ASSET,
] as const;

const FIXED_ASSET_BY_TYPE: ReadonlyMap<BlockType, string> = new Map([
  [BRICK_BLOCK_TYPE, BRICK_ASSET],
  [BRICK_DAMAGED_BLOCK_TYPE, BRICK_DAMAGED_ASSET],
  [STEEL_BLOCK_TYPE, STEEL_ASSET],
  [LAVA_BLOCK_TYPE, LAVA_ASSET],
  [WOODEN_CRATE_BLOCK_TYPE, WOODEN_CRATE_ASSET],
  [CURSED_STATUE_BLOCK_TYPE, CURSED_STATUE_ASSET],
  [STEAMPUNK_GEAR_BLOCK_TYPE, STEAMPUNK_GEAR_ASSET],
]);

/** An obstacle's artwork, empty for anything else. A black hole has none: it is drawn by the game itself. */
export const fixedAssetForType = (type: BlockType): string => FIXED_ASSET_BY_TYPE.get(type) ?? '';

/** The artwork of a block: the symbol alone for a standard one, the whole picture for all others. */
export const blockAssetUrl = (def: Pick<BlockDef, 'asset'> | null | undefined): string => def?.asset ?? '';

/** Cards that change how a bomb or skull looks. */
export interface ActiveBlockLooks {
  skullShieldCount: number;
  bombRadiusBonus: number;
}

/** The artwork of a block as it looks while cards are active. */
export function activeBlockAsset(def: BlockDef | null | undefined, active: ActiveBlockLooks): string {
  if (def?.hazard === 'skull' && active.skullShieldCount > 0) return SKULL_FORCEFIELD_ASSET;
  if (def?.special === 'bomb' && active.bombRadiusBonus > 0) return BOMB_POWER_ASSET;
  return blockAssetUrl(def);
}

/** Names the picture of a container in whose hole a reward shows. */
export const hiddenRewardHoleKey = (containerId: string, rewardType: BlockType): string =>
  `${containerId}:${rewardType}`;
