/*
 * Holds the rules of cards in place, from reading an id to spending an active card. Families,
 * modes, rarities and charges are plain functions and are called directly. The rules that need a
 * running game come from `createCardsBench`; the tests put entries straight into its
 * `state.activeCards`, without applying the cards first. Where order matters, cards and bench
 * write to one shared log, and the test compares the whole sequence.
 */
import { expect, test } from 'vitest';
import { isConsumableActiveCard } from './card-catalog';
import { cardFamilyId, cardRequiredSpecial } from './card-families';
import { normalizeCardDefinition } from './card-modes';
import { cardRarity } from './card-rarities';
import { createCardsBench, loggingCard } from './cards.fixture';
import type { CardDefinition, CardMode } from './types';

// Endings for strength, length or permanence are cut off, but not by one uniform pattern:
// `vs_stealguard_2` loses its number while `vs_fallspeed_60` keeps it. A word like "legendary"
// counts as an ending, not as a beginning, so `legendary_yeti` stays whole.
test.each([
  ['time_30_1', 'time'],
  ['hook_vs_60', 'hook'],
  ['hook_legendary', 'hook'],
  ['chest_silver_legendary', 'chest_silver'],
  ['extra_choice_10', 'extra_choice'],
  ['board_clear_versus', 'board_clear'],
  ['card_dm_health_very_rare_plus', 'card_dm_health'],
  ['bomb_expand_perm', 'bomb_expand'],
  ['vs_stealguard_2', 'vs_stealguard'],
  ['vs_parasite_boost_perm', 'vs_parasite_boost'],
  ['vs_steal_combo_5', 'vs_steal_combo'],
  ['vs_fallspeed_60', 'vs_fallspeed_60'],
  ['vs_steal_score_5000', 'vs_steal_score_5000'],
  ['legendary_yeti', 'legendary_yeti'],
  ['icebox', 'icebox'],
  ['', ''],
])('%s belongs to the family "%s"', (id, family) => {
  expect(cardFamilyId(id)).toBe(family);
  expect(cardFamilyId({ id })).toBe(family);
});

test('a family names the special that it needs', () => {
  expect(cardRequiredSpecial('hook_vs_30')).toBe('hook');
  expect(cardRequiredSpecial('cursed_statue_delay_perm')).toBe('cursed_statue');
  expect(cardRequiredSpecial('vs_stealguard_1')).toBeNull();
  // Plain objects inherit a property of this name, so a careless lookup would return a function
  // instead of null.
  expect(cardRequiredSpecial('constructor')).toBeNull();
});

// A missing list and an empty one differ: the first stands for the three modes, the second throws.
// Duplicates are dropped and the order of first appearance stays.
test('modes are checked, and a card without any has all', () => {
  const card = (modes?: string[]) => ({ id: 'x', label: '', desc: '', modes }) as CardDefinition;
  expect(normalizeCardDefinition(card()).modes).toEqual(['campaign', 'duel', 'deathmatch']);
  expect(normalizeCardDefinition(card(['duel', 'duel', 'campaign'])).modes).toEqual(['duel', 'campaign']);
  expect(() => normalizeCardDefinition(card([]))).toThrow('Invalid card modes for x');
  expect(() => normalizeCardDefinition(card(['coop']))).toThrow('Invalid card modes for x');
  // Without an id the error still needs something to name, hence "unknown card".
  expect(() => normalizeCardDefinition({ modes: [] as CardMode[] } as unknown as CardDefinition)).toThrow(
    'Invalid card modes for unknown card',
  );
});

test('unknown rarities look common, and only a true flag makes charges', () => {
  expect(cardRarity({ rarity: 'mythic' as never }).rank).toBe(1);
  expect(cardRarity(null).rank).toBe(1);
  // The flag is 1, which is truthy but not `true`, and must not turn the card into one with
  // charges.
  const truthy = { id: 'x', label: '', desc: '', consumableActive: 1 as unknown as boolean };
  expect(isConsumableActiveCard(truthy)).toBe(false);
  expect(isConsumableActiveCard('missing', [truthy])).toBe(false);
});

const PERMANENT = { duration: 0 };

// The columns are the rule, the ids already held, the id to be added and whether that is allowed.
// In the third row two different variants of `bomb_expand` use up the family's limit together, so
// a further one is refused although its own id is held once.
test.each([
  ['a permanent card is held once', ['oracle_peek_perm'], 'oracle_peek_perm', false],
  ['a permanent card of a family that stacks leaves room', ['oracle_peek_perm'], 'oracle_peek_3', true],
  ['the limit counts every variant', ['bomb_expand_1', 'bomb_expand_5'], 'bomb_expand_1', false],
  ['a permanent card blocks the others of its family', ['centinel_perm'], 'centinel_1', false],
  ['unless their effects add up', ['chest_bronze_perm'], 'chest_bronze_1', true],
  ['charges are independent', ['auto_potion'], 'auto_potion', true],
])('%s', (_, active, id, allowed) => {
  const cards = ['oracle_peek_perm', 'centinel_perm', 'chest_bronze_perm'].map((id) =>
    loggingCard([], id, PERMANENT),
  );
  for (const id of ['oracle_peek_3', 'bomb_expand_1', 'bomb_expand_5', 'centinel_1', 'chest_bronze_1']) {
    cards.push(loggingCard([], id, { duration: 1 }));
  }
  // It has a duration of 0 like the permanent cards, yet a second one is allowed because it holds
  // charges.
  cards.push(loggingCard([], 'auto_potion', { ...PERMANENT, consumableActive: true }));
  const { state, rules } = createCardsBench({ cards });
  // The entries are still waiting to take effect, which shows that waiting cards count towards the
  // limits too.
  for (const id of active) state.activeCards.push({ id, levelsRemaining: 0, pendingActivation: true });
  expect(rules.canApply(cards.find((card) => card.id === id))).toBe(allowed);
});

test('a spent card is gone before anything else happens', () => {
  const log: string[] = [];
  const { rules, state, takeLog, ids } = createCardsBench({
    log,
    cards: [loggingCard(log, 'vs_reveal_cards_1', { duration: 1 })],
  });
  // The card isn't held, so the call reports false and the callback must not run; its word would
  // otherwise head the log compared below.
  expect(rules.consume('vs_reveal_cards_1', () => log.push('never'))).toBe(false);
  state.activeCards.push({ id: 'vs_reveal_cards_1', levelsRemaining: 1 });
  expect(rules.consume('vs_reveal_cards_1', () => log.push(`spent, ${ids().length} left`))).toBe(true);
  // The callback already sees the card gone, and the effect is removed after it. Code run from the
  // callback can therefore rely on the list being up to date.
  expect(takeLog()).toEqual(['spent, 0 left', 'off vs_reveal_cards_1', 'items']);

  // A waiting card has no effect to take off, so spending it just updates the items.
  state.activeCards.push({ id: 'vs_reveal_cards_1', levelsRemaining: 1, pendingActivation: true });
  rules.consume('vs_reveal_cards_1');
  expect(takeLog()).toEqual(['items']);
});

test('the guard that would run out first is spent first', () => {
  const { rules, state, ids } = createCardsBench({ cards: [] });
  // The permanent guard stands first in the list but is spent last, so position doesn't decide.
  // The order is 25 seconds, 40 seconds, then the one without a clock. The waiting guard has the
  // least time, 5 seconds, and is still passed over.
  state.activeCards.push(
    { id: 'vs_stealguard_perm', levelsRemaining: 0 },
    { id: 'vs_stealguard_1', levelsRemaining: 1, secondsRemaining: 5, pendingActivation: true },
    { id: 'vs_stealguard_2', levelsRemaining: 2, secondsRemaining: 40 },
    { id: 'vs_stealguard_3', levelsRemaining: 3, secondsRemaining: 25 },
  );
  const spend = () => rules.consumeSoonestActiveFamily('vs_stealguard');
  expect([spend(), spend(), spend(), spend()]).toEqual([
    'vs_stealguard_3',
    'vs_stealguard_2',
    'vs_stealguard_perm',
    null,
  ]);
  // With just the waiting guard left, the fourth attempt gave null and left it in place.
  expect(ids()).toEqual(['vs_stealguard_1']);
});

test('durations count levels, seconds or turns, as the run does', () => {
  const twoLevels = loggingCard([], 'luck_1', { duration: 2 });
  const chest = loggingCard([], 'chest_gold_3', { duration: 3 });
  const campaign = createCardsBench({ cards: [] }).durations;
  const duel = createCardsBench({ cards: [], run: { versus: true } }).durations;
  const deathmatch = createCardsBench({ cards: [], run: { versus: true, deathmatch: true } }).durations;
  const inferno = createCardsBench({ cards: [], run: { inferno: true } }).durations;
  const survival = createCardsBench({ cards: [], run: { survival: true } }).durations;

  // Null tells that the run doesn't measure this card in seconds; campaign and survival count
  // levels.
  expect(campaign.runtimeSeconds(twoLevels)).toBeNull();
  expect(survival.runtimeSeconds(twoLevels)).toBeNull();
  expect(duel.runtimeSeconds(twoLevels)).toBe(60);
  // The card's own versus length replaces the conversion from levels, which would give 60.
  expect(inferno.runtimeSeconds({ ...twoLevels, versusDurationSeconds: 180 })).toBe(180);
  expect(duel.runtimeSeconds({ ...twoLevels, duration: 0 })).toBeNull();
  // The same two levels give 30 in deathmatch and inferno, and 0 in the runs that don't count
  // turns.
  expect([duel, deathmatch, inferno, survival].map((rules) => rules.turnDuration(twoLevels))).toEqual([
    0, 30, 30, 0,
  ]);

  expect(campaign.isTurnModeInstant(loggingCard([], 'time_30_1'))).toBe(true);
  // Without a mode the run decides, so the chest is instant in a duel run. The next two lines name
  // a mode, and that overrides the run in both directions.
  expect([campaign, duel].map((rules) => rules.isTurnModeInstant(chest))).toEqual([false, true]);
  expect(duel.isTurnModeInstant(chest, 'duel')).toBe(false);
  expect(campaign.isTurnModeInstant(chest, 'survival')).toBe(true);
  // Being instant here, the chest lasts 0 despite its duration of 3.
  expect(duel.runtimeDuration(chest)).toBe(0);
  for (const [duration, levels] of [
    [2.7, 2],
    [-1, 0],
    ['soon', 0],
    [undefined, 0],
  ] as const) {
    // Fractions are cut off, so 2.7 gives 2; negative, non-numeric and missing durations give 0.
    expect(campaign.runtimeDuration({ ...twoLevels, duration: duration as number })).toBe(levels);
  }
});
