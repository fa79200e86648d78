/*
 * Checks how blocks and cards are sorted into sections, first on the block table and on small
 * hand-made cards, then on the game's real card tables. The hand-made cards pin down single rules:
 * order, exclusion, grouping and wording. The last test pins ids and counts of the real shelves,
 * so it has to be adjusted when cards are added to them or removed.
 */
import { describe, expect, test } from 'vitest';
import { createCardSystemBench } from '../../app/assemblies/rewards/card-system.fixture';
import { createOracleLookaheadSession } from '../../game/cards/oracle-lookahead';
import { createRuntimeDeathmatchCardDefs } from '../../game/cards/tables/deathmatch-cards';
import { createGameplayCardDefs } from '../../game/cards/tables/gameplay-cards';
import { createSpecialCardDefs } from '../../game/cards/tables/special-cards';
import { createUtilityCardDefs } from '../../game/cards/tables/utility-cards';
import { createVersusCardDefs } from '../../game/cards/tables/versus-cards';
import type { CardDefinition } from '../../game/cards/types';
import type { BlockDef } from '../../rules/block-table';
import { LEGENDARY_COLLECTION_CARD_IDS } from '../../rules/legendary-collection-ids';
import { VERSUS_INVASION_VARIANTS } from '../../rules/versus/invasion-card-variants';
import { BLOCK_SECTIONS, specialBlocks } from './block-sections';
import { cardSections, defaultVariantOf, faceModeOf, groupCards } from './card-sections';

describe('blocks', () => {
  // One list of ids for each section: 0 standard, 1 specials, 2 obstacles. This holds only while
  // no section is empty, since empty ones are dropped.
  const ids = BLOCK_SECTIONS.map(({ blocks }) => blocks.map(({ id }) => id));

  test('symbols, specials and obstacles stand where they belong', () => {
    expect(ids[0]?.slice(0, 3)).toEqual(['diamond', 'cross', 'circle']);
    // Joined into one string, so the run of neighbours is checked wherever it stands in the
    // section.
    expect(ids[1]?.join()).toContain('chest_jewels,hourglass_bronze,hourglass_silver,hourglass_gold,sand');
    expect(ids[1]).not.toContain('ice');
    expect(ids[2]?.slice(0, 3)).toEqual(['ice', 'anvil', 'brick']);
  });

  test('without a bronze hourglass there is none', () => {
    const defs = ['bomb', 'hourglass_gold'].map((id) => ({ id, special: id })) as BlockDef[];
    // The gold hourglass is offered in the second list too, yet it stays out: only a bronze one in
    // the table opens the place for them.
    expect(specialBlocks(defs, [defs[1]!])).toEqual([defs[0]]);
  });
});

describe('cards', () => {
  // By default a card fits all three modes and has a picture of its own, so it makes a tile by
  // itself. A test names only the fields that matter to it.
  const card = (id: string, fields: Partial<CardDefinition> = {}): CardDefinition =>
    ({
      id,
      label: id,
      desc: '',
      asset: id,
      modes: ['campaign', 'duel', 'deathmatch'],
      ...fields,
    }) as CardDefinition;

  // The order is part of the test: the hint stands before the chest, and flail before vs_wallup,
  // so the expected lists show that both were moved.
  const CARDS = [
    card('card_unlock_classic', { collectible: true, modes: ['campaign'] }),
    card('flail', { inventory: true, modes: ['deathmatch'] }),
    card('vs_wallup', { inventory: true, modes: ['duel', 'deathmatch'] }),
    card('vs_mirror', { modes: ['duel'] }),
    card('level_back', { modes: ['campaign'], requiresPreviousLevel: true, inventory: true }),
    card('secret_hint'),
    card('chest_gold_1'),
    card('luck_1'),
    card('potion_grant', { inventory: true, modes: ['campaign'] }),
  ];
  const LEGENDARIES = [card('legendary_ent'), card('legendary_ziraroz')];
  // The boss is hidden unless a test switches one of the flags on.
  const shelves = (bossCard = {}) => ({
    cards: CARDS,
    legendaries: LEGENDARIES,
    bossCard: { reachedInferno: false, ownedZiraroz: false, adminUnlockPreview: false, ...bossCard },
  });
  // One string of group ids for each section that is left.
  const list = (...of: Parameters<typeof cardSections>) =>
    cardSections(...of).map(({ groups }) => groups.map(({ id }) => id).join(' '));

  test('the campaign has its own, the hint last; the boss stays a secret', () => {
    // The collectible card and those without campaign mode are gone. level_back and potion_grant
    // carry `inventory` and so form the second shelf.
    expect(list('cards', shelves())).toEqual([
      'chest_gold_1 luck_1 secret_hint',
      'level_back potion_grant',
      'legendary_ent',
    ]);
    expect(list('cards', shelves({ reachedInferno: true })).at(-1)).toBe('legendary_ent legendary_ziraroz');
  });

  test('versus has neither chests nor hints, and cards for deathmatch alone stand last', () => {
    // level_back supports only the campaign but needs a previous level, which lets it in;
    // potion_grant has no such mark and stays out. luck_1 fits the campaign too and lands among
    // the standard upgrades.
    expect(list('versus-cards', shelves())).toEqual(['vs_wallup level_back flail', 'vs_mirror', 'luck_1']);
  });

  test('cards with one picture are one tile, from common to legendary', () => {
    // The legendary card comes first on purpose: it has to give the group its id and still stand
    // last among the variants.
    const cards = [
      card('gold_2', { asset: 'gold', rarity: 'legendaria' }),
      card('luck', { rarity: 'comun' }),
      card('gold_1', { asset: 'gold', rarity: 'rara' }),
    ];
    const [gold, luck] = groupCards(cards);
    expect(gold).toMatchObject({ id: 'gold_2', variants: [{ id: 'gold_1' }, { id: 'gold_2' }] });
    expect(luck?.variants).toHaveLength(1);
    // gold_1 is the lower of the two and stands first, so the answer is 0 whether it is found as
    // common or taken as the fallback.
    expect(defaultVariantOf(gold!)).toBe(0);
  });

  // luck_1 supports all modes, so the tab alone decides: campaign in one, duel in the other.
  // level_back reads as in the campaign even in the versus tab, because it supports neither duel
  // nor deathmatch.
  test.each([
    ['luck_1', 'cards', 'campaign'],
    ['luck_1', 'versus-cards', 'duel'],
    ['flail', 'versus-cards', 'deathmatch'],
    ['level_back', 'versus-cards', 'campaign'],
  ] as const)('%s among %s reads as in %s', (id, mode, face) => {
    expect(faceModeOf(CARDS.find((found) => found.id === id)!, mode)).toBe(face);
  });
});

test("the game's own cards fill their shelves", () => {
  const parts = {
    createVersusCardDefs,
    createSpecialCardDefs,
    createUtilityCardDefs,
    createGameplayCardDefs,
    createRuntimeDeathmatchCardDefs,
    createOracleLookaheadSession,
    VERSUS_INVASION_VARIANTS,
  };
  const { CARD_DEFS: cards } = createCardSystemBench({ parts });
  // Follows the order of the id list and skips ids without a card.
  const legendaries = LEGENDARY_COLLECTION_CARD_IDS.flatMap(
    (id) => cards.find((card) => card.id === id) ?? [],
  );
  const bossCard = { reachedInferno: true, ownedZiraroz: false, adminUnlockPreview: false };
  // Writes the number of variants behind the id only where there are several: "ice_1 4" is one
  // tile with four cards.
  const shelf = (mode: 'cards' | 'versus-cards') =>
    cardSections(mode, { cards, legendaries, bossCard }).map(({ groups }) =>
      groups.map(({ id, variants }) => (variants.length > 1 ? `${id} ${variants.length}` : id)),
    );

  expect(shelf('cards')[0]?.slice(0, 3)).toEqual(['chest_bronze_1 4', 'chest_silver_1 4', 'chest_gold_1 3']);
  expect(shelf('cards')[1]).toEqual([
    'potion_grant',
    'earthquake_grant',
    'board_clear',
    'black_hole_reduce',
    'secret_goggles',
    'ice_1 4',
    'hook_1 4',
  ]);
  // These count tiles, not cards. A further variant with a known picture leaves them as they are,
  // a new picture raises one of them.
  expect(shelf('versus-cards').map(({ length }) => length)).toEqual([31, 7, 22]);
  // Cards for deathmatch alone are sorted to the end of the shelf, so they show in its last two
  // places.
  expect(shelf('versus-cards')[0]?.slice(-2)).toEqual([
    'card_dm_health_common 4',
    'card_dm_spiked_flail_common 4',
  ]);
  expect(shelf('versus-cards')[1]?.at(-1)).toBe('hook_vs_30 4');
});
