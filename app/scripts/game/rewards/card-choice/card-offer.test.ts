/*
 * Checks the hand roller, the split into card kinds and the shield rule against a small fixed list
 * of cards. A helper builds the roller from neutral dependencies, and a test overrides those that
 * its case needs. Seeded sources pin exact hands, loops over many hands check rules that must hold
 * whatever is drawn, and mocks watch what is drawn or recorded. The shield rule is called directly
 * with ready-made hands, since it needs no roller.
 */
import { describe, expect, it, test, vi } from 'vitest';
import { BOARD_FLIP_TYPE } from '../../../rules/block-table';
import { seededRandom } from '../../../rules/seeded-random';
import type { BoardCell, GameBoard } from '../../board/types';
import type { ExperienceCardOfferDeps } from '../../cards/card-effects-types';
import { cardFamilyId } from '../../cards/card-families';
import type { CardDefinition } from '../../cards/types';
import { createExperienceCardOffer } from './card-offer';
import { ensureCataclysmShieldOffer } from './card-offer-shield';

const card = (id: string, details: Partial<CardDefinition> = {}): CardDefinition => ({
  id,
  label: id,
  desc: id,
  ...details,
});
const rival = { nativeVersus: true };
/**
 * Positions count here: tests below take the first three cards, use the sixth as the shield and
 * name the first four by index. The weighted pick also walks the list in this order, so moving a
 * card or changing a weight can change the seeded hands. The two luck cards share a family, which
 * lets a test run out of families.
 */
const CARDS = [
  card('luck_1', { probability: 3 }),
  card('luck_3'),
  card('time_1', { probability: 2 }),
  card('bull_1'),
  card('reroll_1', { probability: 0.5 }),
  card('skull_shield_1', { probability: 0.2 }),
  card('vs_mess', rival),
  card('vs_rain', rival),
  card('vs_wallup', {
    ...rival,
    // Takes one more number from the hand's source when the card is offered: 0.5 gives 1 +
    // floor(1.5) = 2. Whatever is drawn afterwards shifts by one.
    prepareOffer: (random) => ({ versusWallHeight: 1 + Math.floor(random() * 3) }),
  }),
  card('vs_speed', { ...rival, probability: 2 }),
];

/**
 * The defaults describe a plain game without survival, boss mode, match or creatures. Overrides
 * are spread last, so they win.
 */
function offers(overrides: Partial<ExperienceCardOfferDeps> = {}) {
  const board: GameBoard = { grid: [[null]], current: null, ghostObj: null };
  const offer = createExperienceCardOffer({
    economy: () => null,
    timeLeftMs: () => 300000,
    board: () => board,
    random: () => 0.5,
    cardDefinitions: () => CARDS,
    isSurvival: () => false,
    isInferno: () => false,
    isVersus: () => false,
    versusCardsMode: () => 'mixed',
    piecesSynchronized: () => true,
    cardFamilyId,
    cardUseful: () => true,
    canApplyCard: () => true,
    collectionAvailable: () => false,
    canOfferCollectible: () => true,
    resonanceLevelKey: () => 'forest 1',
    resonanceWorldKey: () => '',
    activeLegendaryWorldKey: () => '',
    resonanceEarthquakes: () => 0,
    resonanceRolledLevelKey: () => '',
    setResonanceRolledLevelKey: () => {},
    legendaryOfferChance: () => 0,
    legendaryConditionalChance: (target, prior = 0) => target / (1 - prior),
    // Leads back to the roller under construction. That works because the call comes only when a
    // hand is rolled, after offer has been assigned.
    mixedKinds: (...request) => offer.mixedKinds(...request),
    isDeathmatchExclusive: () => false,
    isNativeVersus: (card) => Boolean(card.nativeVersus),
    offerWeight: (card) => offer.weight(card),
    ...overrides,
  });
  return { ...offer, board };
}

const ids = (hand: readonly CardDefinition[]) => hand.map(({ id }) => id);
const MATCH = { isVersus: () => true };
const SHARED = { sharedVersusOffer: true, includeCollectibles: false };

test.each([
  [1, ['vs_wallup luck_1 vs_speed vs_rain', 'vs_mess luck_1 time_1 vs_speed']],
  [77, ['vs_mess vs_speed time_1 vs_rain', 'vs_speed vs_rain luck_1 vs_wallup']],
  [2024, ['vs_rain luck_1 vs_mess vs_wallup', 'reroll_1 vs_rain luck_1 vs_wallup']],
])('players of a match draw these hands from seed %i', (seed, hands) => {
  const { roll } = offers(MATCH);
  // One source feeds both hands, so the second matches only if the first used the expected number
  // of draws. An added, dropped or reordered draw shows up here.
  const random = seededRandom(seed);
  expect([0, 1].map(() => ids(roll(4, { ...SHARED, random })).join(' '))).toEqual(hands);
});

it('replaces for one player what does nothing for him, and leaves the rest as everybody sees it', () => {
  const common = ids(offers(MATCH).roll(4, { ...SHARED, random: seededRandom(9) }));
  // The shared pool ignores canApplyCard, so the same seed first yields the same common hand. Only
  // then is the card that this player can't apply swapped out.
  const own = ids(
    offers({ ...MATCH, canApplyCard: (card) => (card as CardDefinition).id !== common[1] }).roll(4, {
      ...SHARED,
      random: seededRandom(9),
    }),
  );
  expect(own).toHaveLength(4);
  expect(own[1]).not.toBe(common[1]);
  expect(own.with(1, common[1]!)).toEqual(common);
});

describe('the kinds of a mixed hand', () => {
  const { mixedKinds } = offers(MATCH);

  it('are both there, in the slots that everybody sees as well', () => {
    const random = seededRandom(5);
    const counts = new Set<number>();
    for (let hand = 0; hand < 200; hand++) {
      // Three slots at a ratio of 0.6 make 1.8: two versus cards when the draw is below 0.8,
      // otherwise one.
      const kinds = mixedKinds(3, 0, random)!;
      counts.add(kinds.filter((kind) => kind === 'versus').length);
      // Four slots make 2.4, so two or three versus cards. With three, the shuffle can leave the
      // single standard card in the fourth slot, and it then has to move into the first three.
      expect(new Set(mixedKinds(4, 0, random, 3)!.slice(0, 3)).size).toBe(2);
    }
    expect([...counts].sort()).toEqual([1, 2]);
  });

  it('are free outside such a match', () => {
    expect(offers().mixedKinds(3)).toBeNull();
    expect(offers({ ...MATCH, versusCardsMode: () => 'versus' }).mixedKinds(3)).toBeNull();
    // A single slot can't hold both kinds, so nothing is asked of it.
    expect(mixedKinds(1)).toBeNull();
  });
});

it('never offers a family twice, and ends early when there is no other', () => {
  // Two luck cards and a time card are only two families, so the third slot finds nothing and the
  // hand stays at two cards.
  const hand = offers({ cardDefinitions: () => CARDS.slice(0, 3) }).roll(4);
  expect(hand.map(cardFamilyId).sort()).toEqual(['luck', 'time']);
});

it('draws nothing for an empty hand', () => {
  const random = vi.fn(() => 0);
  expect(offers().roll(0, { random })).toEqual([]);
  expect(offers({ cardDefinitions: () => [] }).roll(3, { random })).toEqual([]);
  expect(random).not.toHaveBeenCalled();
});

it('picks a card that weighs nothing only when no other does', () => {
  // A probability that is no number counts as a weight of 0.
  const broken = card('broken', { probability: 'often' as unknown as number });
  const random = seededRandom(3);
  const { roll } = offers({ cardDefinitions: () => [broken, card('plain')] });
  for (let hand = 0; hand < 50; hand++) expect(ids(roll(1, { random }))).toEqual(['plain']);
  expect(ids(offers({ cardDefinitions: () => [broken] }).roll(1))).toEqual(['broken']);
});

it('begins with a time card when a survivor runs out of time', () => {
  const recordOffer = vi.fn();
  const { roll } = offers({
    isSurvival: () => true,
    timeLeftMs: () => 90000,
    economy: () => ({ reserveTimeOffer: () => true, recordOffer }),
  });
  // The list has a single time card, so the reserved first slot takes it whatever the seed.
  expect(roll(3, { random: seededRandom(8) })[0]!.id).toBe('time_1');
  expect(recordOffer).toHaveBeenCalledWith(true);
});

it('begins with a card against the rival in the boss mode', () => {
  const { roll } = offers({ isInferno: () => true });
  const random = seededRandom(4);
  for (let hand = 0; hand < 30; hand++) expect(roll(3, { random })[0]!.nativeVersus).toBe(true);
});

describe('creatures', () => {
  const creature = (id: string) => card(id, { collectible: true });
  const WORLD = {
    collectionAvailable: () => true,
    cardDefinitions: () => [...CARDS, creature('legendary_minotaur'), creature('legendary_ent')],
    canOfferCollectible: (card: CardDefinition) => Boolean(card.collectible),
  };

  it('come one at a time, the second no rarer than alone', () => {
    // The minotaur comes first at 0.25. The ent gets its turn in the remaining 0.75 with a chance
    // of 0.25 / 0.75 = 1/3, which makes 0.25 again.
    const { roll } = offers({ ...WORLD, legendaryOfferChance: () => 0.25 });
    const random = seededRandom(12);
    const seen: Record<string, number> = {};
    for (let hand = 0; hand < 4000; hand++) {
      const found = roll(3, { random }).filter(({ collectible }) => collectible);
      expect(found.length).toBeLessThan(2);
      for (const { id } of found) seen[id] = (seen[id] ?? 0) + 1;
    }
    // One digit of precision accepts a difference below 0.05.
    expect(seen.legendary_minotaur! / 4000).toBeCloseTo(0.25, 1);
    expect(seen.legendary_ent! / 4000).toBeCloseTo(0.25, 1);
  });

  it('are drawn near by earthquakes for one hand of a level', () => {
    let rolled = '';
    const boosted: boolean[] = [];
    const { roll } = offers({
      ...WORLD,
      resonanceEarthquakes: () => 2,
      resonanceRolledLevelKey: () => rolled,
      setResonanceRolledLevelKey: (key) => {
        rolled = key;
      },
      legendaryOfferChance: (_, useResonance) => {
        boosted.push(Boolean(useResonance));
        // A certain chance lets the minotaur win at once, so the ent's chance is never asked for
        // and each hand adds exactly one entry to boosted.
        return 1;
      },
    });
    roll(3);
    roll(3);
    expect(boosted).toEqual([true, false]);
  });
});

describe('while the board is about to turn', () => {
  const board = { current: null, grid: [[{ type: BOARD_FLIP_TYPE } as BoardCell]] };
  const options = { board, definitions: CARDS, random: () => 0 };
  const [luck, , time, bull] = CARDS as [CardDefinition, CardDefinition, CardDefinition, CardDefinition];
  const creature = card('legendary_ent', { collectible: true });

  // The search runs backwards through the first three slots. In the first hand it stops at the
  // bull card in slot 2 and ignores the fourth; in the second it passes over the creature and the
  // time card and ends at slot 0.
  it.each([
    ['takes the last slot that everybody sees', [luck, time, bull, luck], 2],
    ['spares time cards and creatures', [luck, time, creature], 0],
  ])('a shield %s', (_, hand, slot) => {
    expect(ids(ensureCataclysmShieldOffer(hand, options))).toEqual(ids(hand).with(slot, 'skull_shield_1'));
  });

  it.each([
    ['holds a shield', [CARDS[5]!, luck], options],
    ['has no slot to spare', [time, creature], options],
    ['needs none', [luck, bull], { ...options, board: { current: null, grid: [[null]] } }],
  ])('a hand that %s stays the very same', (_, hand, given) => {
    // Compares identity: an equal copy of the hand would fail.
    expect(ensureCataclysmShieldOffer(hand, given)).toBe(hand);
  });
});
