/*
 * Plays the assembled reward system on a bench, from links on the board to the chosen card taking
 * effect. Time is faked, so each test steps through the delays between queueing, dialog and
 * resumed game by waiting for the exact sums. One test instead compares the built object with the
 * text of its contract.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createRewardSystemBench } from '../../app/assemblies/rewards/reward-system.fixture';
import type { RewardSystemAssembly } from '../../app/ports/reward-system';
import contract from '../../app/ports/reward-system.ts?raw';

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

test('the assembly has every member of its contract', () => {
  // Interfaces do not exist at run time, so the member names are read from the source text of the
  // contract.
  const [, body = ''] = contract.split('export interface RewardSystemAssembly {');
  // Takes lines indented by exactly two spaces that have a name directly followed by a colon, up
  // to the first closing brace at the start of a line. A member written in method form or as
  // optional would not be found and would make the comparison fail.
  const names = [...body.slice(0, body.indexOf('\n}')).matchAll(/^ {2}(\w+):/gm)].map(([, name]) => name!);
  const { rewards } = createRewardSystemBench();
  expect(Object.keys(rewards).sort()).toEqual(names.sort());
  // A key may be present and still hold undefined, which the comparison of keys alone would let
  // through.
  expect(names.filter((name) => rewards[name as keyof RewardSystemAssembly] === undefined)).toEqual([]);
});

test('links fill the bar, a full bar offers cards, and the chosen one goes to work', async () => {
  const bench = createRewardSystemBench();
  const { rewards, runMode, find } = bench;
  const { _xpState: xp, _cardState: cards } = rewards;
  // Two links of 120 points fill this bar exactly.
  xp.threshold = 240;

  bench.link();
  expect([xp.value, find('#xp-value').textContent]).toEqual([120, '120 / 240']);
  bench.link();
  expect(xp).toMatchObject({ value: 240, rewardQueued: true });

  // The full bar only queues the reward. The choice is open after 1040 ms, and the game stands
  // still meanwhile.
  await bench.wait(420 + 620);
  expect(xp.dialogOpen).toBe(true);
  expect(runMode.running).toBe(false);
  expect(cards.pendingCardRoll).toHaveLength(3);

  const doubling = bench.card('xp_plus');
  rewards._selectXPCard(0, doubling);
  await bench.wait(780 + 460 + 500);
  expect(cards.activeCards.map(({ id }) => id)).toEqual([doubling.id]);
  expect(xp).toMatchObject({ value: 0, dialogOpen: false });
  expect(runMode.running).toBe(true);

  // The same link that gave 120 before now gives 240, which shows that the chosen card is at work.
  bench.link();
  expect(xp.value).toBe(240);
});

test('a card item comes back when its card can not be had', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const awardUpgradeCard = vi.fn();
  const bench = createRewardSystemBench({ _awardUpgradeCard: awardUpgradeCard });
  const { rewards, runMode } = bench;
  const doubling = bench.card('xp_plus');
  rewards._xpState.value = 100;
  // The card is already active before any item is used, so choosing it again below is the case
  // that cannot be granted.
  expect(rewards._applyCard(doubling)).toBe(true);

  // The order of the rows counts, because the calls add up over the loop: luck is granted and
  // returns nothing, then the doubling fails and returns one item.
  for (const [card, returned] of [
    [bench.card('luck'), 0],
    [doubling, 1],
  ] as const) {
    expect(rewards._useUpgradeCardItem()).toBe(true);
    await bench.wait(620);
    rewards._selectXPCard(0, card);
    await bench.wait(780 + 460 + 500);
    expect(awardUpgradeCard).toHaveBeenCalledTimes(returned);
    expect(runMode.running).toBe(true);
  }
  // A choice opened by an item leaves the collected experience alone, whether or not the card was
  // granted.
  expect(rewards._xpState.value).toBe(100);
});

test('an administrator gives cards to the running game, and it goes on', async () => {
  const bench = createRewardSystemBench({ _isAdminModeActive: () => true });
  const { rewards, runMode } = bench;
  const luck = bench.card('luck');
  bench.link();

  // The card is picked in both rounds, so Escape has to discard a choice already made. It goes
  // first because the round expects no active cards at all.
  for (const [key, granted] of [
    ['Escape', []],
    ['Enter', [{ id: luck.id, adminGranted: true }]],
  ] as const) {
    const given = rewards._openAdminUpgradeSelector();
    // The promise settles only after the key press, so it is kept here and awaited further down.
    // Awaiting it at once would block the test.
    await bench.wait(0);
    expect(runMode.running).toBe(false);
    bench.pick(luck);
    bench.press(key);
    await given;
    expect(rewards._cardState.activeCards).toMatchObject(granted);
    expect(runMode.running).toBe(true);
  }
});
