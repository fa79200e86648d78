import type { BlockType } from '../game/board/types';
import { BLOCK_DEFS } from './block-data';

export { BLOCK_DEFS, type BlockDef } from './block-data';

const typeOfMechanic = (mechanic: string): BlockType =>
  BLOCK_DEFS.findIndex((def) => def.special === mechanic || def.hazard === mechanic);

export const SKULL_TYPE = typeOfMechanic('skull');
export const BOMB_TYPE = typeOfMechanic('bomb');
export const ICE_TYPE = typeOfMechanic('ice');
export const ICE_BOOT_TYPE = typeOfMechanic('ice_boot');
export const POTION_TYPE = typeOfMechanic('potion');
export const EARTHQUAKE_TYPE = typeOfMechanic('earthquake');
export const GOLDBAG_TYPE = typeOfMechanic('goldbag');
export const CHEST_BRONZE_TYPE = typeOfMechanic('chest_bronze');
export const CHEST_SILVER_TYPE = typeOfMechanic('chest_silver');
export const CHEST_GOLD_TYPE = typeOfMechanic('chest_gold');
export const CHEST_JEWELS_TYPE = typeOfMechanic('chest_jewels');
export const HOURGLASS_BRONZE_TYPE = typeOfMechanic('hourglass_bronze');
export const HOURGLASS_SILVER_TYPE = typeOfMechanic('hourglass_silver');
export const HOURGLASS_GOLD_TYPE = typeOfMechanic('hourglass_gold');
export const HOURGLASS_TYPE = HOURGLASS_BRONZE_TYPE;
export const SAND_TYPE = typeOfMechanic('sand');
export const METAL_TYPE = typeOfMechanic('metal');
export const ANVIL_TYPE = typeOfMechanic('anvil');
export const MISTERY_TYPE = typeOfMechanic('mistery');
export const PORTAL_TYPE = typeOfMechanic('portal');
export const JOKER_TYPE = typeOfMechanic('joker');
export const HOOK_TYPE = typeOfMechanic('hook');
export const BOARD_CLEAR_TYPE = typeOfMechanic('board_clear');
export const CARD_UPGRADE_TYPE = typeOfMechanic('card_upgrade');
export const SECRET_GOGGLES_TYPE = typeOfMechanic('secret_goggles');
export const BOARD_FLIP_TYPE = typeOfMechanic('board_flip');

/** Types 0 up to this, exclusive, are the standard symbols. */
export const NORMAL_BLOCK_COUNT = SKULL_TYPE >= 0 ? SKULL_TYPE : BLOCK_DEFS.length;

// Fixed obstacles.
export const BRICK_BLOCK_TYPE = -1;
export const STEEL_BLOCK_TYPE = -2;
export const BRICK_DAMAGED_BLOCK_TYPE = -3;
export const LAVA_BLOCK_TYPE = -4;
export const WOODEN_CRATE_BLOCK_TYPE = -5;
export const CURSED_STATUE_BLOCK_TYPE = -6;
export const STEAMPUNK_GEAR_BLOCK_TYPE = -7;
export const BLACK_HOLE_BLOCK_TYPE = -12;

// Placeholders of authored levels; the initial board turns them into real blocks.
export const RANDOM_STANDARD_BLOCK_TYPE = -8;
export const RANDOM_ITEM_BLOCK_TYPE = -9;
export const RANDOM_BLOCK_BLOCK_TYPE = -10;
export const RANDOM_SPECIAL_BLOCK_TYPE = -11;

/** What a text id that nobody knows converts to. */
export const UNKNOWN_BLOCK_TYPE = -999;

const FIXED_OBSTACLE_IDS: readonly (readonly [string, BlockType])[] = [
  ['brick', BRICK_BLOCK_TYPE],
  ['brick_damaged', BRICK_DAMAGED_BLOCK_TYPE],
  ['steel', STEEL_BLOCK_TYPE],
  ['lava', LAVA_BLOCK_TYPE],
  ['woodencrate', WOODEN_CRATE_BLOCK_TYPE],
  ['cursed_statue', CURSED_STATUE_BLOCK_TYPE],
  ['steampunk_gear', STEAMPUNK_GEAR_BLOCK_TYPE],
  ['black_hole', BLACK_HOLE_BLOCK_TYPE],
];

const PLACEHOLDER_IDS: readonly (readonly [string, BlockType])[] = [
  ['random_standard', RANDOM_STANDARD_BLOCK_TYPE],
  ['random_item', RANDOM_ITEM_BLOCK_TYPE],
  ['random_block', RANDOM_BLOCK_BLOCK_TYPE],
  ['random_special', RANDOM_SPECIAL_BLOCK_TYPE],
];

/** What the bronze hourglass was called before there were others. */
const OLD_HOURGLASS = ['hourglass', HOURGLASS_TYPE] as const;

const BLOCK_IDS = BLOCK_DEFS.map(({ id }, type) => [id, type] as const);

const idTable = (entries: Iterable<readonly [string, BlockType]>): Readonly<Record<string, BlockType>> =>
  // Without a prototype: ids come from other people's levels, and "constructor" is no block.
  Object.freeze(Object.assign(Object.create(null), Object.fromEntries(entries)));

/** The special pieces and obstacles that levels, spawn tables and previews name by text id. */
export const SPECIAL_TYPE_BY_ID: Readonly<Record<string, BlockType | undefined>> = idTable([
  // The goggles are an item and no special piece.
  ...BLOCK_IDS.slice(NORMAL_BLOCK_COUNT).filter(([id]) => id !== 'secret_goggles'),
  OLD_HOURGLASS,
  ...FIXED_OBSTACLE_IDS,
]);

export const _BLOCK_ID_TO_IDX: Readonly<Record<string, BlockType | undefined>> = idTable([
  ...BLOCK_IDS,
  OLD_HOURGLASS,
  ...FIXED_OBSTACLE_IDS,
  ...PLACEHOLDER_IDS,
]);

const NEGATIVE_TYPE_IDS = new Map<unknown, string>(
  [...FIXED_OBSTACLE_IDS, ...PLACEHOLDER_IDS].map(([id, type]) => [type, id]),
);

/** A number passes through unchanged, whatever it is; an unknown id gives `UNKNOWN_BLOCK_TYPE`. */
export function blockIdToIndex(id: unknown): BlockType {
  if (typeof id === 'number') return id;
  return (typeof id === 'string' ? _BLOCK_ID_TO_IDX[id] : undefined) ?? UNKNOWN_BLOCK_TYPE;
}

export function blockIndexToId(type: unknown): string {
  return NEGATIVE_TYPE_IDS.get(type) ?? BLOCK_DEFS[type as number]?.id ?? String(type);
}

/** Standard symbols in the order in which a growing type count brings them into play. */
export const STANDARD_APPEARANCE_ORDER_IDS: readonly string[] = [
  'diamond',
  'cross',
  'circle',
  'emerald',
  'drop',
  'oval_v',
  'heart',
  'doughnut',
  'oval_h',
  'star5',
  'octagon',
  'rhombus',
  'clover',
  'ghost',
  'square',
  'star8',
  'moon',
  'triangle',
  'crown',
  'pacman',
  'triangle_invert',
];

export const STANDARD_APPEARANCE_TYPES: readonly BlockType[] =
  STANDARD_APPEARANCE_ORDER_IDS.map(blockIdToIndex);

export const STANDARD_APPEARANCE_RANK_BY_TYPE: ReadonlyMap<BlockType, number> = new Map(
  STANDARD_APPEARANCE_TYPES.map((type, rank) => [type, rank]),
);

if (
  STANDARD_APPEARANCE_TYPES.length !== NORMAL_BLOCK_COUNT ||
  STANDARD_APPEARANCE_RANK_BY_TYPE.size !== NORMAL_BLOCK_COUNT ||
  !STANDARD_APPEARANCE_TYPES.every(isStandardType)
) {
  throw new Error('Invalid standard block appearance order');
}

function readTypeCount(count: unknown): number {
  const read = Number.parseInt(String(count), 10) || 1;
  return Math.min(NORMAL_BLOCK_COUNT, Math.max(1, read));
}

/** The standard symbols of a level with this type count: the first of the appearance order. */
export function configuredStandardTypes(count: unknown = NORMAL_BLOCK_COUNT): BlockType[] {
  return STANDARD_APPEARANCE_TYPES.slice(0, readTypeCount(count));
}

/** The smallest type count that brings a standard symbol into play, 0 for anything else. */
export function standardAppearanceRequiredCount(type: BlockType): number {
  const rank = STANDARD_APPEARANCE_RANK_BY_TYPE.get(type);
  return rank === undefined ? 0 : rank + 1;
}

export function isConfiguredStandardType(type: BlockType, count: unknown = NORMAL_BLOCK_COUNT): boolean {
  const required = standardAppearanceRequiredCount(type);
  return required > 0 && required <= readTypeCount(count);
}

export function isStandardType(type: unknown): type is BlockType {
  return Number.isInteger(type) && (type as number) >= 0 && (type as number) < NORMAL_BLOCK_COUNT;
}

const typeSet = (...types: BlockType[]): ReadonlySet<unknown> => new Set(types.filter((type) => type !== -1));

const HOURGLASSES = typeSet(HOURGLASS_BRONZE_TYPE, HOURGLASS_SILVER_TYPE, HOURGLASS_GOLD_TYPE);
const CHESTS = typeSet(CHEST_BRONZE_TYPE, CHEST_SILVER_TYPE, CHEST_GOLD_TYPE, CHEST_JEWELS_TYPE);
const OTHER_COLLECTIBLES = typeSet(
  ICE_BOOT_TYPE,
  POTION_TYPE,
  EARTHQUAKE_TYPE,
  GOLDBAG_TYPE,
  BOARD_CLEAR_TYPE,
  CARD_UPGRADE_TYPE,
  SECRET_GOGGLES_TYPE,
);
const OTHER_HIDDEN_REWARDS = typeSet(HOOK_TYPE, SKULL_TYPE, PORTAL_TYPE, RANDOM_ITEM_BLOCK_TYPE);
const FIXED_OBSTACLES: ReadonlySet<unknown> = new Set(FIXED_OBSTACLE_IDS.map(([, type]) => type));
const PLACEHOLDERS: ReadonlySet<unknown> = new Set(PLACEHOLDER_IDS.map(([, type]) => type));

export const isHourglassType = (type: unknown): boolean => HOURGLASSES.has(type);

export const isTreasureChestType = (type: unknown): boolean => CHESTS.has(type);

/** The items that the player collects from the board. */
export const isBoardCollectibleType = (type: unknown): boolean =>
  OTHER_COLLECTIBLES.has(type) || HOURGLASSES.has(type) || CHESTS.has(type);

/** What a container may hide. */
export const isBrickHiddenRewardType = (type: unknown): boolean =>
  isBoardCollectibleType(type) || OTHER_HIDDEN_REWARDS.has(type);

export const isBrickBlockType = (type: unknown): boolean =>
  type === BRICK_BLOCK_TYPE || type === BRICK_DAMAGED_BLOCK_TYPE;

export const isFixedEditorBlockType = (type: unknown): boolean => FIXED_OBSTACLES.has(type);

export const isRandomEditorBlockType = (type: unknown): boolean => PLACEHOLDERS.has(type);

/** Whether a mystery block may turn into this type. */
export function isValidMysteryTarget(type: unknown): boolean {
  if (!Number.isInteger(type) || type === MISTERY_TYPE || type === BOARD_FLIP_TYPE) return false;
  return isFixedEditorBlockType(type) || BLOCK_DEFS[type as number] !== undefined;
}
