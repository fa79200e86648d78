import type { CardDefinition } from './types';

export type CardOrId = string | Pick<CardDefinition, 'id'> | null | undefined;

/** Families whose variants are told apart by more than a plain number. The first that fits holds. */
const NAMED_FAMILIES = [
  'extra_choice',
  'board_clear',
  'black_hole_reduce',
  'card_dm_spiked_flail',
  'card_dm_health',
  'vs_parasite_guard',
  'speed_reduce',
  'jackpot_brake',
  'jackpot_time',
  'reroll',
  'score_x2',
  'xp_plus',
  'skull_shield',
  'oracle_peek',
  'bomb_power',
  'bomb_expand',
  'potion_grant',
  'earthquake_grant',
  'chest_bronze',
  'chest_silver',
  'chest_gold',
  'chest_jewels',
  'time',
  'auto_potion',
  'centinel',
  'luck',
  'bull',
  'hook',
  'ice',
];

const NAMED_FAMILY = new RegExp(`^(?:${NAMED_FAMILIES.join('|')})(?=$|_|perm)`);
const VARIANT_SUFFIX = /_(?:1|2|3|5|perm)$/;

/** The family shared by the variants of one effect; the empty text without an id. */
export function cardFamilyId(card: CardOrId): string {
  const id = (typeof card === 'string' ? card : card?.id) ?? '';
  return NAMED_FAMILY.exec(id)?.[0] ?? id.replace(VARIANT_SUFFIX, '');
}

/** The block or obstacle without which the cards of a family are of no use. */
const REQUIRED_SPECIALS: Readonly<Record<string, string>> = {
  ice: 'ice',
  skull_shield: 'skull',
  bomb_power: 'bomb',
  bomb_expand: 'bomb',
  hook: 'hook',
  lava_resist: 'lava',
  woodencrate_resist: 'woodencrate',
  cursed_statue_shield: 'cursed_statue',
  cursed_statue_delay: 'cursed_statue',
  steampunk_gear_block: 'steampunk_gear',
  black_hole_reduce: 'black_hole',
};

export function cardRequiredSpecial(card: CardOrId): string | null {
  const family = cardFamilyId(card);
  return Object.hasOwn(REQUIRED_SPECIALS, family) ? REQUIRED_SPECIALS[family]! : null;
}

/** How many cards of a family may be active at once. Families that aren't listed have no limit. */
export type CardStackLimits = Readonly<Record<string, number | undefined>> & {
  readonly score_x2: number;
  readonly oracle_peek: number;
  readonly luck: number;
  readonly jackpot_brake: number;
  readonly jackpot_time: number;
  readonly bomb_expand: number;
};

export const cardStackLimits = (luckMaxStacks: number): CardStackLimits => ({
  extra_choice: 1,
  vs_parasite_boost: 1,
  vs_parasite_guard: 1,
  xp_plus: 1,
  score_x2: 3,
  oracle_peek: 3,
  luck: luckMaxStacks,
  jackpot_brake: 2,
  jackpot_time: 2,
  bomb_expand: 2,
});

/** Families whose copies add up, so that a permanent one never makes another useless. */
export const CARD_ADDITIVE_STACK_FAMILIES: ReadonlySet<string> = new Set([
  'chest_bronze',
  'chest_silver',
  'chest_gold',
  'chest_jewels',
  'time',
  'reroll',
  'speed_reduce',
  'bomb_power',
  'lava_resist',
  'cursed_statue_delay',
  'woodencrate_resist',
]);

/** Families that uncover what a rival holds; the items panel shows it. */
const REVEAL_FAMILIES: ReadonlySet<string> = new Set(['vs_reveal_cards', 'vs_reveal_items']);

export const isRevealCard = (card: CardOrId): boolean => REVEAL_FAMILIES.has(cardFamilyId(card));

/** Families that tame what lies on the board. */
const BOARD_FAMILIES: ReadonlySet<string> = new Set([
  'skull_shield',
  'lava_resist',
  'cursed_statue_delay',
  'cursed_statue_shield',
  'woodencrate_resist',
  'steampunk_gear_block',
]);

export const isBoardCard = (card: CardOrId): boolean => BOARD_FAMILIES.has(cardFamilyId(card));
