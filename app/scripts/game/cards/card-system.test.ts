/*
 * Runs the assembled card system on a bench, with small tables in place of the real ones and ports
 * replaced where a test needs to watch or steer them. The tests follow cards from the catalogue
 * through offer, use, transfer between players and expiry. Several change the bench after it was
 * built, which works only because the system reads its ports when a card acts.
 */
import { expect, test, vi } from 'vitest';
import { createCardSystemBench, tracesOfEndedCards } from '../../app/assemblies/rewards/card-system.fixture';
import { normalizeCardDefinition } from './card-modes';
import { CARD_COUNTERS } from './card-runtime-state';
import type { CardTable } from './card-table-ports';

/**
 * Three cards for three paths: an effect with its exact reversal, a payment at the start of a
 * level, and an inventory card whose effect reports whether the attack left.
 */
const gameplayCards: CardTable = (ports) => [
  {
    id: 'luck_1',
    label: '',
    desc: '',
    duration: 2,
    effect() {
      ports._cardLuckCount++;
    },
    removeEffect() {
      ports._cardLuckCount--;
    },
  },
  {
    id: 'chest_gold_1',
    label: '',
    desc: '',
    duration: 1,
    levelStartEffect: () => ports._applyTreasureChestScore(9),
  },
  { id: 'vs_mess', label: '', desc: '', inventory: true, effect: () => ports._sendVersusMessCard() },
];

const PARTS = { createGameplayCardDefs: gameplayCards };

test('the catalogue begins with the classic mode and joins the tables in order', () => {
  const one = (id: string) => () => [{ id, label: '', desc: '' }];
  const { CARD_DEFS } = createCardSystemBench({
    parts: {
      createGameplayCardDefs: one('gameplay'),
      createUtilityCardDefs: one('utility'),
      createSpecialCardDefs: one('special'),
      createVersusCardDefs: one('versus'),
      createRuntimeDeathmatchCardDefs: one('deathmatch'),
    },
  });
  // The parts above are listed in the reverse of this order, so the result cannot stem from the
  // order of their keys.
  expect(CARD_DEFS.map(({ id }) => id)).toEqual([
    'card_unlock_classic',
    'deathmatch',
    'versus',
    'special',
    'utility',
    'gameplay',
  ]);
});

test('effects change the running game, also after it was swapped for another', () => {
  const { _applyCard, _cardState, _resetCards } = createCardSystemBench({ parts: PARTS });
  // Taken while every counter is 0, so the luck gained after the detach must be gone once this is
  // restored.
  const suspended = _cardState.snapshot();
  _cardState.detach();
  expect(_applyCard('luck_1')).toBe(true);
  expect(_cardState.luckCount).toBe(1);
  _resetCards();
  _cardState.restore(suspended);
  expect(CARD_COUNTERS.every((counter) => _cardState[counter] === 0)).toBe(true);
});

test('the menu beside a match no longer shows a card that has been spent', () => {
  const shown: number[] = [];
  // The callback refers to `bench` itself, which is possible because it runs only when a card is
  // spent, after the assignment.
  const bench = createCardSystemBench({
    parts: PARTS,
    ports: {
      _pauseUpgradesView: { renderIfOpen: () => void shown.push(bench._cardState.activeCards.length) },
    },
  });
  bench._applyCard('luck_1');
  expect([bench._consumeActiveCard('luck_1'), bench._consumeActiveCard('luck_1')]).toEqual([true, false]);
  // One entry shows that the failed second attempt drew nothing; its value 0 shows that the card
  // had left the list before the menu was drawn.
  expect(shown).toEqual([0]);
});

test('a card is judged by the board, the world or the level that it is for', () => {
  // The first world has neither lava nor a time limit, the second has both.
  const worlds = [
    { id: 1, levels: [{ id: 'a', timeMs: null }] },
    { id: 2, levels: [{ id: 'b', timeMs: 60000, allowedSpecials: { lava: true } }] },
  ];
  const bench = createCardSystemBench({
    ports: {
      _runProgress: { activeLevelConfig: { globalLevel: 1, timeMs: null }, level: 1 },
      _gameBoard: { grid: [[null]] },
      getActiveWorldData: () => ({ worlds }),
      _activeWorldLevelInfo: () => ({ wi: 0, world: worlds[0] }),
      _campaignLevelVariant: (level: unknown) => level,
    },
  });
  const [insulator, time] = [
    { id: 'lava_resist_1', duration: 1 },
    { id: 'time_30_1', duration: 1, requiresFiniteTime: true },
  ].map((card) => normalizeCardDefinition({ ...card, label: '', desc: '' }));
  const areUseful = (options?: Parameters<typeof bench._isCardUsefulForActiveWorld>[1]) =>
    [insulator, time].map((card) => bench._isCardUsefulForActiveWorld(card, options));
  // The level has no time limit and neither board nor world has lava, so neither card would do
  // anything.
  expect(areUseful()).toEqual([false, false]);

  // A rival's wall of lava came up.
  Object.assign(bench.api._gameBoard as object, { grid: [[{ kind: 'lava' }]] });
  expect(areUseful()).toEqual([true, false]);
  // The lava is still in the grid, yet an offer shared between players does not count what lies on
  // one player's board.
  expect(areUseful({ sharedVersusOffer: true })).toEqual([false, false]);

  // Level 2 is the second world's only level: it allows lava and has 60000 ms, so both cards fit.
  // Level 1 has neither, and the lava on the present board does not count when looking ahead.
  expect(areUseful({ ahead: { globalLevel: 2, data: { worlds } } })).toEqual([true, true]);
  expect(areUseful({ ahead: { globalLevel: 1, data: { worlds } } })).toEqual([false, false]);
});

test('an attack that does not leave keeps its card', () => {
  const mess = vi.fn(() => true);
  const bench = createCardSystemBench({ parts: PARTS });
  expect(bench._applyCard('vs_mess')).toBe(false);
  // Put in place after the table was built; the card finds it because the attack is looked up at
  // the moment of use.
  bench.api._simpleVersusCardAttacks = { mess };
  expect(bench._applyCard('vs_mess')).toBe(true);
});

test('the statistics of a whole run count what was applied', () => {
  const counted: string[] = [];
  // An object, so that the port sees the change made halfway through the test.
  const tracked = { run: true };
  const { _applyCard } = createCardSystemBench({
    parts: PARTS,
    ports: {
      _trackCampaignEndgameStats: () => tracked.run,
      _campaignEndgameStats: { addCard: (id: string) => counted.push(id) },
    },
  });
  _applyCard('luck_1');
  // An unknown id applies no card and so must not be counted.
  _applyCard('nothing');
  tracked.run = false;
  _applyCard('luck_1');
  expect(counted).toEqual(['luck_1']);
});

test('cards that change their owner take their effects along, but are not paid twice', () => {
  const payOut = vi.fn();
  const bench = createCardSystemBench({ parts: PARTS, ports: { _applyTreasureChestScore: payOut } });
  const { _cardState: state, _replaceVersusActiveCards: replace, _appendVersusActiveCards: append } = bench;
  bench._applyCard('luck_1');
  const list = state.activeCards;

  // The held card gives its luck back, 1 to 0. The first entry then adds 1, while the second still
  // awaits activation and adds nothing. The chest would pay at the start of a level, and a change
  // of owner is no such start.
  const incoming = [
    { id: 'luck_1', levelsRemaining: 1, adminGranted: true },
    { id: 'luck_1', levelsRemaining: 2, pendingActivation: true },
    { id: 'chest_gold_1', levelsRemaining: 1 },
  ];
  expect(replace(incoming)).toBe(true);
  expect(state.activeCards).toBe(list);
  // The `adminGranted` mark does not travel with the card.
  expect(list[0]).toEqual({ id: 'luck_1', levelsRemaining: 1 });
  expect([state.luckCount, payOut.mock.calls.length]).toEqual([1, 0]);
  expect(append([{ id: 'luck_1', levelsRemaining: 2, secondsRemaining: 60 }])).toBe(true);
  expect(state.luckCount).toBe(2);

  const luck = { id: 'luck_1', levelsRemaining: 1 };
  // Each list breaks one rule: no list at all, too many cards, cards that cannot be held as
  // active, an unknown id, or a remainder out of range. `luck_1` has a duration of 2, so 3 is too
  // many and 0 too few, and 61 seconds exceed its 60.
  const refused: unknown[] = [
    null,
    Array(65).fill(luck),
    [{ id: 'vs_mess', levelsRemaining: 0 }],
    [{ id: 'card_unlock_classic', levelsRemaining: 0 }],
    [{ id: 'unknown', levelsRemaining: 1 }],
    [{ id: 'luck_1', levelsRemaining: 3 }],
    [{ id: 'luck_1', levelsRemaining: 0 }],
    [{ ...luck, secondsRemaining: 61 }],
  ];
  for (const cards of refused) expect(replace(cards)).toBe(false);
  // With 4 cards held, 61 more would make 65, the number already refused above.
  expect(append(Array(61).fill(luck))).toBe(false);
  expect(list).toHaveLength(4);

  expect(replace([])).toBe(true);
  // Two of the three luck cards had raised the counter. Taking back the pending one as well would
  // leave -1.
  expect(state.luckCount).toBe(0);
});

test('seconds of a match pass only while it is played', () => {
  const bench = createCardSystemBench({
    parts: PARTS,
    ports: { _versusAttackState: { tickSeconds: () => ({}) } },
  });
  const run = bench.api._runMode as { versus: boolean; running: boolean; paused: boolean };
  Object.assign(run, { versus: true, running: true });
  bench._applyCard('luck_1');
  const [entry] = bench._cardState.activeCards;

  const xp = bench.api._xpState as { dialogOpen: boolean };
  // The open dialog alone holds the clock, although the run is neither stopped nor paused: 60
  // stays 60, and after closing 5 seconds leave 55.
  xp.dialogOpen = true;
  bench._tickTimedVersusAttacks(5);
  expect(entry!.secondsRemaining).toBe(60);
  xp.dialogOpen = false;
  bench._tickTimedVersusAttacks(5);
  expect(entry!.secondsRemaining).toBe(55);
});

test('hallucinations last as long as the run allows', () => {
  // Stands in for the session factory only to capture the dependencies that it is given.
  const deps = vi.fn((_: { allowedDurations(): readonly number[]; allowed(): boolean }) => ({}) as never);
  const bench = createCardSystemBench({ attacks: { createVersusHallucinationSession: deps } });
  const { allowed, allowedDurations } = deps.mock.calls[0]![0];
  const run = bench.api._runMode as { survival: boolean; running: boolean };
  expect(allowedDurations()).toEqual([15, 30, 45]);
  expect(allowed()).toBe(false);
  Object.assign(run, { survival: true, running: true });
  // The same function answers differently now, since it reads the run's flags at each call.
  expect(allowedDurations()).toEqual([8]);
  expect(allowed()).toBe(true);
});

test('cards leave nothing behind, and one that does is found', () => {
  const lopsided: CardTable = (ports) => [
    ...gameplayCards(ports),
    {
      id: 'bull_1',
      label: '',
      desc: '',
      duration: 1,
      // Setting 1 instead of adding 1 is the deliberate flaw. Five copies held together still
      // count as 1, but each removal subtracts, so 1 - 5 gives the -4 expected below.
      effect() {
        ports._cardBullPushCount = 1;
      },
      removeEffect() {
        ports._cardBullPushCount--;
      },
    },
  ];
  // The balanced table has to come out empty, or the trace found in the second check would prove
  // nothing.
  expect(tracesOfEndedCards({ parts: PARTS })).toEqual([]);
  expect(tracesOfEndedCards({ parts: { createGameplayCardDefs: lopsided } })).toContain(
    'bull_1 after expiry: bullPushCount -4',
  );
});
