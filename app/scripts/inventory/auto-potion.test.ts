/*
 * Checks both halves of the Auto Potion: the rescue that spends a potion and a card, and the view
 * that shows the card being used up. The rescue tests run against an inventory bench and compare
 * its call log and stock; the view tests run on fake timers in a stage page.
 */
import { describe, expect, test, vi } from 'vitest';
import { createStagePage } from '../game/stage/stage-page.fixture';
import { createAutoPotionConsumeView } from './auto-potion-card-view';
import type { AutoPotionRescueOptions } from './auto-potion-rescue';
import { inventoryBench } from './inventory.fixture';

/**
 * Stocks the inventory and the cards, then reads the log once, so that the assertions see only
 * what the rescue itself causes. The optional overrides replace parts of the rescue's options.
 */
function rescueBench({ potions = 1, cards = 1 } = {}, rescue?: Partial<AutoPotionRescueOptions>) {
  const bench = inventoryBench({ rescue });
  for (let i = 0; i < potions; i++) bench.runtime.award('potion', { silent: true });
  bench.game.cards = Array(cards).fill('auto_potion');
  bench.calls();
  return { ...bench, rescue: () => bench.runtime.autoPotionRescue.rescue() };
}

describe('a lost game', () => {
  test('is rescued by one potion and one card, and the second death of the frame costs nothing', () => {
    const { rescue, game, runtime, calls } = rescueBench({ potions: 2, cards: 2 });
    expect(rescue()).toBe(true);
    // The first rescue is still pending, so this one is answered before any stock is looked at.
    expect(rescue()).toBe(true);
    expect(calls()).toEqual(['auto potion from 1']);
    expect(runtime.state.visible).toEqual(['potion']);
    expect(game.cards).toHaveLength(1);
  });

  test('takes a potion from the queue, too, which then flies from the panel', () => {
    const { rescue, runtime, calls } = rescueBench({ potions: 0 });
    runtime.state.queued.push('potion');
    expect(rescue()).toBe(true);
    // A queued potion has no slot picture to start from, unlike the visible one above.
    expect(calls()).toEqual(['auto potion from 0']);
    expect(runtime.state.queued).toEqual([]);
  });

  test.each([
    ['without a potion', { potions: 0 }, {}],
    ['without the card', { cards: 0 }, {}],
    ['in a deathmatch', {}, { deathmatch: true }],
    ['where there are no potions', {}, { potions: false }],
    ['while inventories change hands', {}, { exchange: true }],
    ['in a demo', {}, { demo: true }],
  ])('stays lost %s', (_, stock, game) => {
    const bench = rescueBench(stock);
    Object.assign(bench.game, game);
    // Both stocks are compared, as a refused rescue must leave the card as well as the potion.
    const before = [...bench.runtime.state.visible, ...bench.game.cards];
    expect(bench.rescue()).toBe(false);
    expect([...bench.runtime.state.visible, ...bench.game.cards]).toEqual(before);
  });

  test('was won before: the level ends as it should, and nothing is spent', () => {
    // Without a card the rescue could only be refused, so a true answer shows that finished
    // missions are checked first.
    const { rescue, game, runtime, calls } = rescueBench({ cards: 0 });
    game.won = true;
    expect(rescue()).toBe(true);
    expect(calls()).toEqual(['finish auto-potion-rescue']);
    expect(runtime.state.visible).toEqual(['potion']);
  });
});

// The callback marks the moment of spending. An error before it is passed on and the potion goes
// back; an error after it is only reported, and the rescue goes ahead.
test.each([
  ['before it is spent', false, ['potion'], []],
  [
    'after it is spent',
    true,
    [],
    ['error Auto Potion presentation failed; preserving rescue', 'auto potion from 1'],
  ],
])('a card that fails %s', (_, isSpent, left, expected) => {
  const { rescue, runtime, calls } = rescueBench(
    {},
    {
      consumeCard(_, onConsumed) {
        if (isSpent) onConsumed();
        throw new Error('no effect');
      },
    },
  );
  if (isSpent) expect(rescue()).toBe(true);
  else expect(rescue).toThrow('no effect');
  expect(runtime.state.visible).toEqual(left);
  expect(calls()).toEqual(expected);
});

describe('the card that is used up', () => {
  function cardBench() {
    vi.useFakeTimers();
    const { document, find } = createStagePage();
    const ends: string[] = [];
    const view = createAutoPotionConsumeView({
      document,
      startTimeout: (callback, delay) => setTimeout(callback, delay) as unknown as number,
      cancelTimeout: (timer) => clearTimeout(timer ?? undefined),
      getCard: () => ({ id: 'auto_potion' }) as never,
      cardMarkup: () => '<b class="face">Auto Potion</b>',
      // The sound fails in every test of this group, so each also shows that the card runs its
      // course without it.
      playAppearSound() {
        throw new Error('no sound');
      },
    });
    const play = (name: string) =>
      view.play(
        () => ends.push(`${name} done`),
        () => ends.push(`${name} cancelled`),
      );
    return { view, find, ends, play };
  }

  test('shows, falls and makes way', () => {
    const { find, ends, play } = cardBench();
    expect(play('first')).toBe(true);
    expect(find('.auto-potion-consume-card .face')).not.toBeNull();
    vi.advanceTimersByTime(1380);
    expect(find('.spent')).not.toBeNull();
    expect(ends).toEqual([]);
    // 1380 and 640 make 2020, the moment at which the card is removed and its end reported.
    vi.advanceTimersByTime(640);
    expect(find('.auto-potion-consume-card')).toBeNull();
    expect(ends).toEqual(['first done']);
  });

  test('ends once, and only for the one that it was shown for', () => {
    const { view, find, ends, play } = cardBench();
    play('first');
    // Playing again cancels the card still shown. The first release then cancels the second card,
    // the next finds nothing running, and no timer is left to report "done".
    play('second');
    view.release();
    view.release();
    vi.runAllTimers();
    expect(ends).toEqual(['first cancelled', 'second cancelled']);
    expect(find('.auto-potion-consume-card')).toBeNull();
  });
});
