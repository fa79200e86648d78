/*
 * Drives cards through a bench and checks three things: the text log that card effects and the
 * bench write, the list of active cards and what the calls return. Where a test hands the same log
 * array to the cards and to the bench, effects and the bench's own calls stand in one order.
 * Reading with takeLog takes out what has gathered, so each expectation covers the steps since the
 * last read. Each test builds its own bench, but the steps inside a test build on each other and
 * can't be reordered.
 */
import { expect, test } from 'vitest';
import { createCardsBench, loggingCard } from './cards.fixture';

/**
 * The order matters to callers: the playtest below picks the creature with `cards.at(-1)` and a
 * card that is none with `cards[0]`. The time card's effect returns false, which makes applying it
 * fail.
 */
function cardsOfEveryKind(log: string[]) {
  return [
    loggingCard(log, 'luck_1', { duration: 1 }),
    loggingCard(log, 'centinel_perm', { duration: 0 }),
    loggingCard(log, 'vs_reveal_cards_1', { duration: 1 }),
    loggingCard(log, 'chest_gold_2', { duration: 2 }, { paysAtLevelStart: true }),
    loggingCard(log, 'hook_3', { inventory: true, inventoryItem: 'hook_shield', inventoryCopies: 3 }),
    loggingCard(log, 'vs_mess', { inventory: true, consumable: true }),
    loggingCard(log, 'time_30_1', { instant: true, effect: () => false }),
    loggingCard(log, 'legendary_yeti', { collectible: true, achievementId: 'LEGENDARY_YETI' }),
  ];
}

test('each kind of card takes its road', async () => {
  const log: string[] = [];
  const { application, takeLog, ids } = createCardsBench({ log, cards: cardsOfEveryKind(log) });
  // Each row holds the id, what `apply` must resolve to and the log lines that must follow. An
  // inventory card with three copies is awarded three times, and the copies after the first are
  // silent.
  const roads: [id: string, result: unknown, done: string[]][] = [
    ['luck_1', true, ['on luck_1']],
    ['vs_reveal_cards_1', true, ['on vs_reveal_cards_1', 'items']],
    ['chest_gold_2', true, ['pay chest_gold_2 immediate']],
    [
      'hook_3',
      true,
      [
        'award hook_shield {"stationaryPickup":true}',
        'award hook_shield {"silent":true}',
        'award hook_shield {"silent":true}',
      ],
    ],
    ['vs_mess', true, ['store vs_mess {"stationaryPickup":true}']],
    ['time_30_1', false, []],
    [
      'legendary_yeti',
      true,
      ['clear forced', 'reset resonance', 'achieve LEGENDARY_YETI', 'save legendary_yeti'],
    ],
    ['nothing', false, []],
  ];
  // All rows share one bench, so active cards pile up from row to row. The await also covers
  // results that come as a promise.
  for (const [id, result, done] of roads) {
    expect(await application.apply(id), id).toBe(result);
    expect(takeLog(), id).toEqual(done);
  }
  // Cards that went to the inventory, failed or were captured leave no active entry; the three
  // with a duration do.
  expect(ids()).toEqual(['luck_1', 'vs_reveal_cards_1', 'chest_gold_2']);
});

test('a card chosen between levels waits, lasts the whole next level and pays at its start', () => {
  const log: string[] = [];
  const { application, lifecycle, between, takeLog, ids } = createCardsBench({
    log,
    cards: cardsOfEveryKind(log),
  });
  between.levels = true;
  application.apply('luck_1');
  application.apply('chest_gold_2');
  expect(takeLog()).toEqual([]);

  // The tick comes before the activation, and waiting cards must not lose a level to it. Otherwise
  // `luck_1`, with a single level, would be gone before it took effect.
  lifecycle.tickLevels();
  lifecycle.activatePending();
  between.levels = false;
  expect(takeLog()).toEqual(['on luck_1']);
  // Activation alone doesn't pay the chest; its payout waits for this call.
  lifecycle.applyLevelStart();
  expect(takeLog()).toEqual(['pay chest_gold_2 intro']);
  expect(ids()).toHaveLength(2);

  // This tick ends the level just played: `luck_1` goes from 1 to 0 and is undone, while the chest
  // still has one of its two levels.
  lifecycle.tickLevels();
  expect(takeLog()).toEqual(['off luck_1']);
  expect(ids()).toEqual(['chest_gold_2']);
});

test('cards that never took effect are never undone', () => {
  const log: string[] = [];
  const { application, lifecycle, between, takeLog, state } = createCardsBench({
    log,
    cards: cardsOfEveryKind(log),
  });
  application.apply('centinel_perm');
  between.levels = true;
  application.apply('luck_1');
  // Set by hand, so that the zero expected below can come from the reset alone.
  state.luckCount = 2;
  // Drops the line from switching on `centinel_perm`, leaving what the reset logs. The pending
  // `luck_1` must add nothing there.
  takeLog();
  lifecycle.resetAll();
  expect(takeLog()).toEqual(['off centinel_perm']);
  expect(state).toMatchObject({ activeCards: [], luckCount: 0 });
});

test('against the clock cards last seconds of play', () => {
  const log: string[] = [];
  const { application, lifecycle, state, takeLog } = createCardsBench({
    log,
    cards: cardsOfEveryKind(log),
    run: { versus: true },
  });
  application.apply('luck_1');
  expect(state.activeCards).toEqual([
    { id: 'luck_1', levelsRemaining: 1, secondsRemaining: 30, pendingActivation: false },
  ]);
  // In a match the chest pays at once and leaves no active entry, as the empty list at the end
  // shows.
  application.apply('chest_gold_2');
  expect(takeLog()).toEqual(['on luck_1', 'pay chest_gold_2 immediate,deathmatchTurn,survivalTurn']);

  // A finished level must not end a card that runs on seconds, though it has just one level
  // remaining.
  lifecycle.tickLevels();
  // Zero, negative and NaN steps must change nothing. The sum proves it: 29.5 and 0.5 make exactly
  // the 30 seconds, so a step of -1 that counted would leave the card active.
  for (const delta of [0, -1, Number.NaN]) expect(lifecycle.tickSeconds(delta)).toBe(false);
  expect(lifecycle.tickSeconds(29.5)).toBe(false);
  expect(lifecycle.tickSeconds(0.5)).toBe(true);
  expect(takeLog()).toEqual(['off luck_1']);
  expect(state.activeCards).toEqual([]);
});

test('in deathmatch a landing is a turn for the cards without seconds', () => {
  const log: string[] = [];
  const { lifecycle, state, takeLog, ids } = createCardsBench({
    log,
    cards: cardsOfEveryKind(log),
    run: { versus: true, deathmatch: true },
  });
  expect(lifecycle.tickTurns()).toBe(false);
  // Pushed straight into the state, so that the entries carry no seconds and count in turns.
  state.activeCards.push(
    { id: 'chest_gold_2', levelsRemaining: 2 },
    { id: 'luck_1', levelsRemaining: 2 },
    { id: 'centinel_perm', levelsRemaining: 0 },
    { id: 'unknown', levelsRemaining: 1 },
  );
  expect(lifecycle.tickTurns()).toBe(true);
  // One turn removes the chest despite its two levels, while `luck_1` drops from 2 to 1. Zero
  // levels mark a permanent card, and an id without a definition is left alone.
  expect(ids()).toEqual(['luck_1', 'centinel_perm', 'unknown']);
  lifecycle.tickTurns();
  expect(ids()).toEqual(['centinel_perm', 'unknown']);
  expect(takeLog()).toEqual(['off luck_1']);
});

test('a card whose undoing fails does not stay behind for ever', () => {
  const broken = loggingCard([], 'luck_1', {
    duration: 1,
    removeEffect() {
      throw new Error('broken');
    },
  });
  const { application, lifecycle, ids } = createCardsBench({ cards: [broken] });
  application.apply('luck_1');
  // The error still reaches the caller, but the entry must be gone by then, or every later tick
  // would throw again.
  expect(() => lifecycle.tickLevels()).toThrow('broken');
  expect(ids()).toEqual([]);
});

test('prepared cards start the game, and administrators can take theirs back', () => {
  const log: string[] = [];
  const { application, lifecycle, state, takeLog } = createCardsBench({ log, cards: cardsOfEveryKind(log) });
  // Practice hands out one silent copy of the hook instead of three, and neither the creature nor
  // the id without a card leaves a trace in the log.
  application.applyPrepared(['hook_3', 'legendary_yeti', '', 'gone', 'chest_gold_2'], { practice: true });
  expect(takeLog()).toEqual([
    'award hook_shield {"silent":true}',
    'pay chest_gold_2 practice,editorPlay,admin,intro',
  ]);
  application.applyPrepared(['luck_1', 'vs_reveal_cards_1'], { admin: true });
  expect(takeLog()).toEqual(['on luck_1', 'on vs_reveal_cards_1', 'items']);
  // Undoing runs in the reverse order of granting, with one refresh of the items at the end. The
  // chest from the practice call wasn't granted by an administrator, so it stays.
  lifecycle.clearAdminGranted();
  expect(takeLog()).toEqual(['off vs_reveal_cards_1', 'off luck_1', 'items']);
  expect(state.activeCards).toEqual([{ id: 'chest_gold_2', levelsRemaining: 2 }]);
});

test('a playtest of the editor captures a creature for itself alone', async () => {
  const log: string[] = [];
  const cards = cardsOfEveryKind(log);
  const { application, state } = createCardsBench({
    log,
    cards,
    ports: { isEditorPreviewSession: () => true },
  });
  application.applyPrepared(['legendary_yeti'], { editorPlay: true });
  expect(await application.captureSelectedCollectible(cards.at(-1))).toBe(true);
  expect(await application.captureSelectedCollectible(cards[0])).toBe(false);
  expect(state.activeCards).toEqual([
    { id: 'legendary_yeti', levelsRemaining: 0, editorPreview: true, editorPreviewCaptured: true },
  ]);
  // Nothing has emptied the log in this test, so this covers every step of it.
  expect(log).not.toContain('save legendary_yeti');
});
