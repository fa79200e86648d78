/*
 * Checks the rules behind the practice upgrade picker as plain functions: which ids form one
 * family, how many copies a card allows, which variants are offered, what is remembered for a
 * level and how a level is named. Each group hands its function small stubs, and a case replaces
 * just the stub that it is about. Expected lists are compared with their order, because the order
 * of the offer is a rule too.
 */
import { describe, expect, it, test } from 'vitest';
import type { CampaignLevelInfo } from '../../../campaign/level-resolver';
import type { FallbackLevelConfig } from '../../../rules/worlds/level-configs';
import { LUCK_MAX_STACKS } from '../../board/spawn/luck-spawn-rules';
import { cardStackLimits } from '../../cards/card-families';
import type { CardDefinition } from '../../cards/types';
import { createPracticeUpgradeMemory } from './upgrade-memory';
import {
  practiceUpgradeCardPool,
  practiceUpgradeFamilyKey,
  practiceUpgradeStackLimit,
  type UpgradePoolDeps,
} from './upgrade-pool';
import { createPracticeUpgradeTargetResolver, type UpgradeTargetDeps } from './upgrade-target';

/**
 * The smallest valid campaign card. The own fields are spread last, so a case can also replace the
 * modes, as the wall card below does.
 */
const card = (id: string, own: Partial<CardDefinition> = {}): CardDefinition => ({
  id,
  label: id,
  desc: id,
  modes: ['campaign'],
  ...own,
});

// A single trailing part is dropped at most: time_30_1 loses its 1 and keeps the 30, so the two
// hourglasses remain separate families. Not every number is a variant either: vs_steal_combo_5
// loses its 5, while vs_steal_score_5000 stays whole.
test.each([
  ['xp_plus_3', 'xp_plus'],
  ['reroll_15', 'reroll'],
  ['extra_choice_10', 'extra_choice'],
  ['oracle_peek_perm', 'oracle_peek'],
  ['hook_legendary', 'hook'],
  ['chest_silver_legendary', 'chest_silver'],
  ['vs_stealguard_2', 'vs_stealguard'],
  ['time_30_1', 'time_30'],
  ['vs_steal_combo_5', 'vs_steal_combo'],
  ['vs_steal_score_5000', 'vs_steal_score_5000'],
  ['hook_vs_permanent', 'hook_vs_permanent'],
  ['', ''],
])('variants of %s share the key %s', (id, key) => {
  expect(practiceUpgradeFamilyKey({ id })).toBe(key);
});

// The flags of a card outrank its family: luck_1 may be taken 3 times, but without limit once it
// is consumableActive. A missing card counts as 1. The pair jackpot_time_1 and time_60_1 shows
// that the word time in an id is not enough to lift the limit.
test.each<[CardDefinition | null, number]>([
  [null, 1],
  [card('luck_item', { inventory: true }), 9],
  [card('luck_1', { consumableActive: true }), Number.POSITIVE_INFINITY],
  [card('luck_1'), 3],
  [card('jackpot_time_1'), 2],
  [card('xp_plus_1'), 1],
  [card('time_60_1'), Number.POSITIVE_INFINITY],
  [card('hook_1'), 1],
])('%o may be chosen %d times', (chosen, limit) => {
  expect(practiceUpgradeStackLimit(chosen, cardStackLimits(LUCK_MAX_STACKS))).toBe(limit);
});

describe('the cards on offer', () => {
  // Runs the pool with every gate open and no match going on, so a card missing from the result
  // was dropped by the rule under test or by the stub in own.
  const offer = (
    cards: CardDefinition[],
    options: Parameters<typeof practiceUpgradeCardPool>[0] = {},
    own: Partial<UpgradePoolDeps> = {},
  ) =>
    practiceUpgradeCardPool(options, {
      cardDefs: () => cards,
      isCardUseful: () => true,
      canApply: () => true,
      isAdminMode: () => true,
      isVersusMode: () => false,
      legendaryCollectibleDefs: () => cards.filter(({ collectible }) => collectible),
      random: () => 0,
      ...own,
    });
  const ids = (cards: readonly CardDefinition[]) => cards.map(({ id }) => id);
  // One family arranged to expose shortcuts: the permanent variant comes first and has the lowest
  // number, 0, yet must not win as the shortest, and two variants tie at 1.
  const doublings = [
    card('score_x2_perm', { duration: 0 }),
    card('score_x2_5', { duration: 5 }),
    card('score_x2_1', { duration: 1 }),
    card('score_x2_2', { duration: 1 }),
  ];
  const creature = card('legendary_ent', { collectible: true });
  const hint = card('secret_hint', { instant: true });

  // In the row about the catalogue, the family stands where its chosen variant stands, not where
  // its first one does: score_x2_perm precedes luck_1, but score_x2_1 is picked and follows it.
  // The ice row shows that items skip both the length comparison and canApply.
  it.each<[string, CardDefinition[], string[], Partial<UpgradePoolDeps>?]>([
    ['the shortest variant, the first of equals', doublings, ['score_x2_1']],
    [
      'the variant that can be had',
      doublings,
      ['score_x2_perm'],
      { canApply: ({ id }) => id === 'score_x2_perm' },
    ],
    [
      'the first variant of an item, even one that could not be an active card',
      [card('ice_5', { inventory: true, duration: 5 }), card('ice_1', { inventory: true, duration: 1 })],
      ['ice_5'],
      { canApply: () => false },
    ],
    [
      'both hourglasses',
      [card('time_30_1', { instant: true, duration: 1 }), card('time_60_1', { instant: true, duration: 1 })],
      ['time_30_1', 'time_60_1'],
    ],
    ['no creatures, and nothing without a length', [creature, hint], []],
    [
      'the order of the catalogue',
      [doublings[0]!, card('luck_1', { duration: 1 }), doublings[2]!],
      ['luck_1', 'score_x2_1'],
    ],
    ['only what is of use', doublings, [], { isCardUseful: () => false }],
  ])('are %s', (_, cards, expected, own) => {
    expect(ids(offer(cards, {}, own))).toEqual(expected);
  });

  it('begin with the creatures of an edited world', () => {
    const cards = [card('luck_1', { duration: 1 }), creature];
    // The empty id is dropped, and the creature gets in although the general offer leaves
    // creatures out.
    expect(ids(offer(cards, { mode: 'editor', prependCardIds: ['', creature.id] }))).toEqual([
      creature.id,
      'luck_1',
    ]);
    // Without the editor mode the same request is ignored.
    expect(ids(offer(cards, { prependCardIds: [creature.id] }))).toEqual(['luck_1']);
  });

  it('are more for administrators, and in a match those against rivals come first', () => {
    const wall = card('vs_wallup', {
      modes: ['duel'],
      inventory: true,
      // The height is absent from the definition, so finding it on the offered card proves that
      // prepareOffer was run and its result merged in.
      prepareOffer: () => ({ versusWallHeight: 2 }),
    });
    const cards = [hint, wall];
    const inMatch = { isVersusMode: () => true };
    expect(ids(offer(cards, { mode: 'admin' }))).toEqual(['secret_hint', 'vs_wallup']);
    expect(offer(cards, { mode: 'admin' }, inMatch)[0]).toMatchObject({
      id: 'vs_wallup',
      versusWallHeight: 2,
    });
    // Asking for the admin mode is not enough: when isAdminMode denies it, the hint without a
    // length disappears again, and the wall stays because it is an item.
    expect(ids(offer(cards, { mode: 'admin' }, { isAdminMode: () => false }))).toEqual(['vs_wallup']);
  });
});

test('remembers the last choice of every level that exists', () => {
  const memory = createPracticeUpgradeMemory({ totalLevels: () => 64 });
  // Level 0 is stored as level 1 and, below, 99 as 64, the last level. Empty ids are dropped, but
  // duplicates stay, since each entry stands for one copy.
  memory.rememberPractice(0, ['bull_1', '', 'bull_1']);
  // The returned array belongs to the caller, so changing it must leave the memory as it was.
  memory.getPractice(1).push('not kept');
  expect(memory.getPractice(1)).toEqual(['bull_1', 'bull_1']);
  memory.rememberPractice(99, ['luck_1']);
  expect(memory.getPractice(64)).toEqual(['luck_1']);
  expect(memory.getPractice(2)).toEqual([]);

  // A null second key and an empty one lead to the same entry.
  memory.rememberEditor('world', null, ['luck_1']);
  expect(memory.getEditor('world', '')).toEqual(['luck_1']);
  memory.clearEditor();
  expect(memory.getEditor('world', '')).toEqual([]);
  // Clearing the editor's choices leaves those of practice alone.
  expect(memory.getPractice(1)).toHaveLength(2);
});

// The rows go from the most to the least that is known: official texts, a player's own world, a
// world whose name has no text, and no level at all.
test.each<[Partial<UpgradeTargetDeps>, object]>([
  [{}, { levelName: 'official 3', worldName: 'Frost' }],
  [{ isOnlineWorld: () => true }, { levelName: 'own 3', worldName: 'Frost' }],
  [{ localizedContentText: () => '' }, { levelName: 'official 3', worldName: 'def of ice' }],
  [{ levelInfo: () => null }, { levelName: 'Level 12', worldName: 'table 12' }],
])('a level is named by what is known of it: %#', (own, names) => {
  const world = { key: 'ice', name: ' Frost ' };
  const deps: UpgradeTargetDeps = {
    // The index 3 differs from the global level 12 on purpose, so the expected names show which of
    // the two numbers was used.
    levelInfo: () => ({ world, levelData: {}, li: 3 }) as CampaignLevelInfo,
    isOnlineWorld: () => false,
    levelDisplayName: (_, index) => `own ${index}`,
    officialLevelDisplayName: (_world, _level, index) => `official ${index}`,
    levelFallbackName: (level) => `Level ${level}`,
    localizedContentText: String,
    localizedWorldText: (def: { key?: string } | null | undefined) => `def of ${def?.key}`,
    // With no campaign definition the world itself is passed on for its text, hence "def of ice".
    campaignWorldDef: () => null,
    levelConfig: (level) => ({ worldName: `table ${level}` }) as FallbackLevelConfig,
  };
  expect(createPracticeUpgradeTargetResolver({ ...deps, ...own })(12)).toEqual(names);
});
