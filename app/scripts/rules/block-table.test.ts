/*
 * Pins the block table: the order of its rows, the conversion between ids and types, and the rules
 * for special, standard and hidden pieces. Many expected numbers are row indexes, so they hold
 * only while rows are appended at the end. Negative types stand for pieces and placeholders
 * outside the table.
 */
import { describe, expect, it } from 'vitest';
import {
  BLOCK_DEFS,
  blockIdToIndex,
  blockIndexToId,
  configuredStandardTypes,
  isBoardCollectibleType,
  isBrickHiddenRewardType,
  isConfiguredStandardType,
  isValidMysteryTarget,
  NORMAL_BLOCK_COUNT,
  SKULL_TYPE,
  SPECIAL_TYPE_BY_ID,
  standardAppearanceRequiredCount,
} from './block-table';
import { NON_DROPPABLE_SPECIAL_IDS, SPECIAL_SPAWN_WEIGHTS } from './special-spawn-odds';

describe('block table', () => {
  it('keeps the order that stored games rely on', () => {
    // A row inserted before ice, for example, would turn its type from 23 to 24, which is
    // ice_boot.
    expect(BLOCK_DEFS.map((def) => def.id).join(' ')).toBe(
      'circle diamond emerald oval_v oval_h rhombus square cross drop triangle triangle_invert heart star5 ' +
        'doughnut clover star8 moon octagon crown ghost pacman skull bomb ice ice_boot potion earthquake ' +
        'goldbag chest_bronze chest_silver chest_gold chest_jewels hourglass_bronze sand metal anvil mistery ' +
        'portal joker hook board_clear card_upgrade hourglass_silver hourglass_gold secret_goggles board_flip',
    );
    // The standard symbols fill types 0 to 20, so the skull at 21 is the first other piece.
    expect(NORMAL_BLOCK_COUNT).toBe(21);
  });

  it.each([
    ['hourglass', 32],
    ['hourglass_bronze', 32],
    ['hourglass_silver', 42],
    ['black_hole', -12],
    ['random_special', -11],
    ['nope', -999],
    ['constructor', -999],
    [undefined, -999],
    [{}, -999],
    [7, 7],
    [99, 99],
  ])('converts the id %s to %i', (id, type) => {
    // Numbers pass through without a range check, as 99 shows, while unknown texts and objects
    // become −999. The id constructor guards against finding a property that plain objects
    // inherit.
    expect(blockIdToIndex(id)).toBe(type);
  });

  it('names types, unknown ones by their number', () => {
    expect([-12, -8, 36, BLOCK_DEFS.length, -999].map(blockIndexToId)).toEqual([
      'black_hole',
      'random_standard',
      'mistery',
      String(BLOCK_DEFS.length),
      '-999',
    ]);
  });

  it('names no standard symbol, goggles or placeholder among the special pieces', () => {
    expect(SPECIAL_TYPE_BY_ID.hourglass).toBe(32);
    expect(SPECIAL_TYPE_BY_ID.brick_damaged).toBe(-3);
    // The id toString must not find the inherited method either.
    for (const id of ['circle', 'secret_goggles', 'random_item', 'toString']) {
      expect(SPECIAL_TYPE_BY_ID[id]).toBeUndefined();
    }
  });

  it('says of every special piece whether it falls', () => {
    const falls = new Set(SPECIAL_SPAWN_WEIGHTS.map(({ id }) => id));
    const unclear = Object.keys(SPECIAL_TYPE_BY_ID).filter(
      (id) => falls.has(id) === NON_DROPPABLE_SPECIAL_IDS.has(id),
    );
    expect(unclear).toEqual([]);
  });

  it('brings standard symbols into play in their order of appearance', () => {
    // Zero, negative and unreadable counts still leave one symbol in play.
    for (const one of [0, 'abc', 1, -4]) expect(configuredStandardTypes(one)).toEqual([1]);
    expect(configuredStandardTypes(3)).toEqual([1, 7, 0]);
    expect(configuredStandardTypes('5')).toEqual([1, 7, 0, 2, 8]);
    // Fractions are cut off, so 8.9 gives eight symbols.
    expect(configuredStandardTypes(8.9)).toHaveLength(8);
    expect(configuredStandardTypes(50)).toEqual(configuredStandardTypes());
    expect(new Set(configuredStandardTypes()).size).toBe(21);
    // Gives the smallest count that brings a type into play: 10 comes last, 1 first, and the skull
    // gets 0 because it is no standard symbol.
    expect([10, 1, SKULL_TYPE].map(standardAppearanceRequiredCount)).toEqual([21, 1, 0]);
    // Type 0 is third in the order 1, 7, 0, so two symbols leave it out and three include it.
    expect([isConfiguredStandardType(0, 2), isConfiguredStandardType(0, 3)]).toEqual([false, true]);
  });

  it('knows what may be hidden and what a mystery may become', () => {
    // Refused are the mystery block itself, the board flip, a random placeholder, a fraction and
    // the first index past the table.
    expect([36, 45, -8, 2.5, BLOCK_DEFS.length].some(isValidMysteryTarget)).toBe(false);
    expect([-12, 0, 44].every(isValidMysteryTarget)).toBe(true);
    // Type −9 can be hidden in a brick although it is not collectible on the board.
    expect([isBrickHiddenRewardType(-9), isBoardCollectibleType(-9)]).toEqual([true, false]);
    expect(BLOCK_DEFS.filter((_, type) => isBoardCollectibleType(type))).toHaveLength(14);
  });
});
