import type { BlockType } from '../game/board/types';
import {
  ANVIL_TYPE,
  BLACK_HOLE_BLOCK_TYPE,
  BOARD_CLEAR_TYPE,
  BOARD_FLIP_TYPE,
  BOMB_TYPE,
  BRICK_BLOCK_TYPE,
  BRICK_DAMAGED_BLOCK_TYPE,
  CARD_UPGRADE_TYPE,
  CHEST_BRONZE_TYPE,
  CHEST_GOLD_TYPE,
  CHEST_JEWELS_TYPE,
  CHEST_SILVER_TYPE,
  CURSED_STATUE_BLOCK_TYPE,
  EARTHQUAKE_TYPE,
  GOLDBAG_TYPE,
  HOOK_TYPE,
  HOURGLASS_BRONZE_TYPE,
  HOURGLASS_GOLD_TYPE,
  HOURGLASS_SILVER_TYPE,
  ICE_BOOT_TYPE,
  ICE_TYPE,
  LAVA_BLOCK_TYPE,
  MISTERY_TYPE,
  PORTAL_TYPE,
  POTION_TYPE,
  SECRET_GOGGLES_TYPE,
  SKULL_TYPE,
  STEAMPUNK_GEAR_BLOCK_TYPE,
  STEEL_BLOCK_TYPE,
  WOODEN_CRATE_BLOCK_TYPE,
} from './block-table';

/** A mechanic that the block table lacks has type −1, which among special pieces names nothing. */
const known = (types: readonly BlockType[]): readonly BlockType[] => types.filter((type) => type >= 0);

const valuesByType = (entries: readonly (readonly [BlockType, number])[]): ReadonlyMap<unknown, number> =>
  new Map(entries.filter(([type]) => type >= 0));

/** Points for collecting a chest. */
export const TREASURE_CHEST_SCORE_REWARDS = valuesByType([
  [CHEST_BRONZE_TYPE, 2500],
  [CHEST_SILVER_TYPE, 5000],
  [CHEST_GOLD_TYPE, 10000],
  [CHEST_JEWELS_TYPE, 25000],
]);
export const TREASURE_CHEST_TYPES = known([
  CHEST_BRONZE_TYPE,
  CHEST_SILVER_TYPE,
  CHEST_GOLD_TYPE,
  CHEST_JEWELS_TYPE,
]);

/** Seconds for collecting an hourglass. */
export const HOURGLASS_TIME_REWARDS = valuesByType([
  [HOURGLASS_BRONZE_TYPE, 60],
  [HOURGLASS_SILVER_TYPE, 90],
  [HOURGLASS_GOLD_TYPE, 120],
]);
export const HOURGLASS_TYPES = known([HOURGLASS_BRONZE_TYPE, HOURGLASS_SILVER_TYPE, HOURGLASS_GOLD_TYPE]);

export const hourglassTimeRewardSeconds = (type: unknown): number => HOURGLASS_TIME_REWARDS.get(type) ?? 0;

/** How likely a random item is each of these; the pick walks them in this order. */
export const EDITOR_RANDOM_ITEM_WEIGHTS: readonly (readonly [BlockType, number])[] = (
  [
    [ICE_BOOT_TYPE, 10],
    [POTION_TYPE, 10],
    [EARTHQUAKE_TYPE, 15],
    [GOLDBAG_TYPE, 15],
    [CHEST_BRONZE_TYPE, 10],
    [CHEST_SILVER_TYPE, 5],
    [CHEST_GOLD_TYPE, 4],
    [CHEST_JEWELS_TYPE, 1],
    [HOURGLASS_BRONZE_TYPE, 10],
    [HOURGLASS_SILVER_TYPE, 7],
    [HOURGLASS_GOLD_TYPE, 3],
    [BOARD_CLEAR_TYPE, 5],
    [CARD_UPGRADE_TYPE, 15],
  ] as const
).filter(([type]) => type >= 0);

export const EDITOR_RANDOM_ITEM_TYPES = EDITOR_RANDOM_ITEM_WEIGHTS.map(([type]) => type);

export const EDITOR_RANDOM_BLOCK_TYPES: readonly BlockType[] = [
  ...known([ICE_TYPE]),
  BRICK_BLOCK_TYPE,
  BRICK_DAMAGED_BLOCK_TYPE,
  STEEL_BLOCK_TYPE,
  LAVA_BLOCK_TYPE,
  WOODEN_CRATE_BLOCK_TYPE,
  CURSED_STATUE_BLOCK_TYPE,
  STEAMPUNK_GEAR_BLOCK_TYPE,
  BLACK_HOLE_BLOCK_TYPE,
];

export const EDITOR_RANDOM_SPECIAL_TYPES = known([
  SKULL_TYPE,
  BOMB_TYPE,
  ANVIL_TYPE,
  MISTERY_TYPE,
  PORTAL_TYPE,
  HOOK_TYPE,
  BOARD_FLIP_TYPE,
]);

/** The items that the editor offers, and that count as authored objects of a level. */
export const EDITOR_INVENTORY_ITEM_TYPES = known([
  ...TREASURE_CHEST_TYPES,
  ...HOURGLASS_TYPES,
  GOLDBAG_TYPE,
  ICE_BOOT_TYPE,
  POTION_TYPE,
  EARTHQUAKE_TYPE,
  BOARD_CLEAR_TYPE,
  CARD_UPGRADE_TYPE,
  SECRET_GOGGLES_TYPE,
]);

/** What a container can be shown hiding. */
export const HIDEABLE_REWARD_TYPES = known([
  ...EDITOR_INVENTORY_ITEM_TYPES,
  HOOK_TYPE,
  SKULL_TYPE,
  PORTAL_TYPE,
]);

/** Radians per second. */
export const PORTAL_ROT_SPEED = 1.4 * Math.PI;
export const PORTAL_SCALE_PULSE = 0.035;
/** How small a piece gets while it enters a portal. */
export const PORTAL_APPROACH_END_SCALE = 0.68;

export const portalPulseScale = (angle: number, base = 1): number =>
  base * (1 + Math.sin(angle) * PORTAL_SCALE_PULSE);

/** Landings until a gear turns what rests on it. */
export const STEAMPUNK_GEAR_TURNS = 5;
