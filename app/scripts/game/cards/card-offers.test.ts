/*
 * Checks which cards may be offered, how cards are told apart and sorted by mode, and where a
 * special block can come from. An offer case is a table row: its run decides the modes, its facts
 * replace single default ports, and a fresh eligibility object gives the answer. The defaults let
 * a plain card through, so a refusal comes from what the row changes or from the card itself. The
 * world cases follow the same pattern, with an empty board and no editor or world data until a
 * case supplies them.
 */
import { expect, test } from 'vitest';
import type { Grid } from '../board/types';
import { isNativeVersusCard, sortDeathmatchExclusiveCardsLast } from './card-mode-policy';
import { normalizeCardDefinition } from './card-modes';
import { type CardOfferEligibilityPorts, createCardOfferEligibility } from './card-offer-eligibility';
import { createCardWorldSpecialResolver, type WorldSpecialContext } from './card-world-specials';
import { type BenchRun, createCardsBench } from './cards.fixture';
import type { CardDefinition } from './types';

/**
 * Normalizing gives a card without named modes all three, so `card('luck_1')` fits the campaign,
 * duels and deathmatch alike. A misspelled mode throws while the table is being built.
 */
const card = (id: string, details: Partial<CardDefinition> = {}): CardDefinition =>
  normalizeCardDefinition({ id, label: id, desc: id, duration: 1, ...details });

const DUEL: BenchRun = { versus: true };
const DEATHMATCH: BenchRun = { versus: true, deathmatch: true };
/**
 * A race is a match with campaign missions. It is expressed as a fact and not as a run, so rows
 * combine it with DUEL.
 */
const RACE: Partial<CardOfferEligibilityPorts> = { versusMissionsMode: () => 'campaign' };
const VERSUS_ONLY = { modes: ['duel', 'deathmatch'] } as const;

function isUseful(
  offered: CardDefinition,
  run: BenchRun = {},
  facts: Partial<CardOfferEligibilityPorts> = {},
  sharedVersusOffer = false,
): boolean {
  // The bench is here for its run modes alone, so it needs no cards.
  const { modes } = createCardsBench({ cards: [], run });
  // The row's facts are spread last, so they win over the defaults.
  return createCardOfferEligibility({
    modes: modes.offers,
    // With 'versus' here, each match would refuse cards that aren't native to it.
    versusCardsMode: () => 'mixed',
    versusMissionsMode: () => (run.deathmatch ? 'deathmatch' : 'duel'),
    // A mixed objective suits score and combo cards alike; a refusal needs the opposite objective.
    versusDuelObjective: () => 'mixed',
    boardHasSpecial: () => true,
    // Eight columns of at most twelve leave `vs_expandzone` something to do. A row with 12 reaches
    // the limit, where 12 >= 12 refuses it.
    boardCols: () => 8,
    expandZoneMaxCols: () => 12,
    isPotionAvailable: () => true,
    ownsSecretGuide: () => true,
    timeCardsBlocked: () => false,
    levelTimeMs: () => 60000,
    // Any level above 1 satisfies cards that need a previous level.
    level: () => 5,
    hasCard: () => false,
    permanentFamilyBlocksCard: () => false,
    hasLastingInventoryProtection: () => false,
    specialAllowed: () => true,
    activeWorldHasSpecial: () => true,
    ...facts,
  }).useful(offered, { sharedVersusOffer });
}

const no = () => false;
const yes = () => true;

type Offer = [what: string, useful: boolean, ...request: Parameters<typeof isUseful>];
/**
 * Some rows come in pairs that differ in one fact, which pins down the rule. A permanent card
 * already held is refused, yet passes in a shared hand, where a single player's cards don't count,
 * and passes as a consumable charge. In deathmatch with `specialAllowed` false, the skull shield
 * is refused at once, while `black_hole_reduce` goes on to ask `activeWorldHasSpecial`, which says
 * yes.
 */
const OFFERS: Offer[] = [
  ['a plain card', true, card('luck_1')],
  ['a card for rivals, alone', false, card('vs_mess', VERSUS_ONLY)],
  ['a card for rivals, in a duel', true, card('vs_mess', VERSUS_ONLY), DUEL],
  ['a defence against the boss', true, card('vs_magic_mirror', VERSUS_ONLY), { inferno: true }],
  ['another card for rivals, against the boss', false, card('vs_mess', VERSUS_ONLY), { inferno: true }],
  ['a jackpot card against the boss', false, card('jackpot_brake_1'), { inferno: true }],
  ['a chest in a match', false, card('chest_gold_1'), DUEL],
  ['a long chest in survival', false, card('chest_gold_3', { duration: 3 }), { survival: true }],
  ['time in survival', true, card('time_30_1'), { survival: true }],
  ['time near overtime', false, card('time_30_1'), {}, { timeCardsBlocked: yes }],
  [
    'time without a clock',
    false,
    card('time_30_1', { requiresFiniteTime: true }),
    {},
    { levelTimeMs: () => null },
  ],
  ['a potion where there are none', false, card('potion_grant'), {}, { isPotionAvailable: no }],
  ['a wider board at its widest', false, card('vs_expandzone'), DUEL, { boardCols: () => 12 }],
  ['campaign rules in a duel', false, card('x', { requiresCampaignRulesInVersus: true }), DUEL],
  ['campaign rules in a race', true, card('x', { requiresCampaignRulesInVersus: true }), DUEL, RACE],
  ['no race, in a race', false, card('x', { excludesVersusCampaign: true }), DUEL, RACE],
  ['a race, alone', false, card('x', { requiresVersusCampaign: true })],
  ['a standard card among versus cards', false, card('luck_1'), DUEL, { versusCardsMode: () => 'versus' }],
  ['one level back at the first', false, card('x', { requiresPreviousLevel: true }), {}, { level: () => 1 }],
  ['a secret for a shared hand', false, card('x', { requiresSecretGuide: true }), DUEL, {}, true],
  [
    'score of a duel about combos',
    false,
    card('x', { requiresDuelMission: 'score' }),
    DUEL,
    { versusDuelObjective: () => 'combos' },
  ],
  ['combos of a mixed duel', true, card('x', { requiresDuelMission: 'combo' }), DUEL],
  ['a permanent card already held', false, card('x', { duration: 0 }), {}, { hasCard: yes }],
  ['the same for everyone', true, card('x', { duration: 0 }), DUEL, { hasCard: yes }, true],
  ['a charge already held', true, card('x', { duration: 0, consumableActive: true }), {}, { hasCard: yes }],
  ['what the inventory does already', false, card('ice_1'), DUEL, { hasLastingInventoryProtection: yes }],
  ['a shield where no skull can come', false, card('skull_shield_1'), {}, { activeWorldHasSpecial: no }],
  [
    'a shield where the arena has no skulls',
    false,
    card('skull_shield_1'),
    DEATHMATCH,
    { specialAllowed: no },
  ],
  [
    'black holes that lie there all the same',
    true,
    card('black_hole_reduce'),
    DEATHMATCH,
    { specialAllowed: no },
  ],
];

// The first two entries of a row fill the title and the rest become the parameters of `isUseful`
// in order. A row with facts must therefore name a run too, even an empty one.
test.each(OFFERS)('%s: %s', (_, useful, ...request) => {
  expect(isUseful(...request)).toBe(useful);
});

test('cards know their modes', () => {
  expect(isNativeVersusCard(card('x', VERSUS_ONLY))).toBe(true);
  // Fitting duels isn't enough: a card that also fits the campaign is not native to matches.
  expect(isNativeVersusCard(card('x', { modes: ['campaign', 'duel'] }))).toBe(false);
  const [a, b, c, d] = [
    card('a', { modes: ['deathmatch'] }),
    card('b'),
    card('c', { modes: ['deathmatch'] }),
    card('d'),
  ] as const;
  // Both groups keep their order from the input, so `b` stays before `d` and `a` before `c`.
  expect(sortDeathmatchExclusiveCardsLast([a, b, c, d])).toEqual([b, d, a, c]);
  expect(sortDeathmatchExclusiveCardsLast(null)).toEqual([]);
});

const RANDOM_BLOCK = 'random_block';
/**
 * Builds separate row arrays at each call, so a block placed by one case can't show up in another
 * row or grid.
 */
const emptyGrid = (): Grid => Array.from({ length: 14 }, () => Array(8).fill(null));

function worldHas(special: string, context: Partial<WorldSpecialContext>): boolean {
  const resolver = createCardWorldSpecialResolver({
    randomTypePool: () => [-4],
    levelsPerWorld: 8,
    levelConfigs: [
      { world: 1, globalLevel: 1 },
      { world: 2, globalLevel: 9 },
    ],
    campaignLevelVariant: (level) => level,
  });
  return resolver.hasSpecial(special, {
    grid: emptyGrid(),
    rows: 14,
    cols: 8,
    // The readers answer null by default, which leaves the board and the standard levels as
    // sources.
    readEditorCells: () => null,
    readActiveWorldData: () => null,
    readActiveWorldInfo: () => null,
    worldNum: 1,
    ...context,
  });
}

test('a special can come from the board, the editor, the world or the standard levels', () => {
  const grid = emptyGrid();
  // The last of the 14 rows. The block's object is an empty stub, as the kind is what this case is
  // about.
  grid[13]![0] = { kind: 'lava', obj: {} as never };
  expect(worldHas('lava', { grid })).toBe(true);
  // The cell doesn't name lava; a random block must count for what it may turn into.
  expect(worldHas('lava', { readEditorCells: () => ({ '3,3': RANDOM_BLOCK }) })).toBe(true);
  expect(worldHas('hook', { readEditorCells: () => ({ '3,3': { type: 'hook' } }) })).toBe(true);
  // Same empty board as in the next line; the world number alone turns the answer from false to
  // true.
  expect(worldHas('skull', {})).toBe(false);
  expect(worldHas('skull', { worldNum: 2 })).toBe(true);

  // Level `a` forbids skulls outright, so a skull found in this world must come through `b`, which
  // has no rule of its own.
  const worlds = [
    { id: 1 },
    { id: 2, levels: [{ id: 'a', allowedSpecials: { skull: false } }, { id: 'b' }] },
  ];
  const context = {
    // The key joins the ids of world and level, here world 2 and level `b`.
    readActiveWorldData: () => ({ worlds, cells: { '2:b': { '0,0': 'woodencrate' } } }),
    // `wi` counts from zero, so 1 is the second world, the one with id 2.
    readActiveWorldInfo: () => ({ wi: 1, world: worlds[1]! }),
  };
  expect(worldHas('woodencrate', context)).toBe(true);
  // With world data present, lava is in neither the stored cells nor the levels' settings, so the
  // answer stays false.
  expect(worldHas('lava', context)).toBe(false);
  // The second level says nothing, and it is the tenth of the game.
  expect(worldHas('skull', context)).toBe(true);
});
