/*
 * Checks what a theft does to both sides: the player's bar and its waiting experience, the bar
 * shown for the rival, and the order of animation and sound. The helper builds a run with a filled
 * bar and logs the effects in one list.
 */
import { expect, it } from 'vitest';
import { createVersusXpTheftRuntime } from './xp-theft';

function bar(over: object = {}, mode: object = {}) {
  const log: unknown[] = [];
  const xpState = {
    value: 640,
    pendingValue: 90,
    dialogOpen: false,
    dialogClosing: false,
    rewardQueued: false,
    ...over,
  };
  // Index 5 is the rival's bar, the entry that a credit sets to 0.
  const rival = { meta: [0, 0, 0, 0, 0, 700] as const };
  const theft = createVersusXpTheftRuntime({
    runMode: { versus: false, inferno: true, ...mode },
    xpState,
    maxXp: 10000,
    updateXpUi() {},
    drainXpQueue() {},
    opponentUiSession: { sample: () => ({ current: rival, previous: null }) },
    transferView: {
      animateStolen: (...details) => log.push(details),
      animateGained: (amount) => log.push(amount),
    },
    playSound: (direction) => log.push(direction),
  });
  return { theft, xpState, rival, log };
}

it('takes the whole bar and what waited to fill it', () => {
  const { theft, xpState, log } = bar();
  // The 90 that waited are lost as well, but the answer and the animation count only the 640.
  expect([theft.steal(), xpState.value, xpState.pendingValue]).toEqual([640, 0, 0]);
  expect(log).toEqual([[640, 640], 'lost']);
});

it.each([
  ['an empty bar', { value: 0 }, {}],
  ['a bar with a card choice open', { dialogOpen: true }, {}],
  ['a bar with a card choice due', { rewardQueued: true }, {}],
  ['a run without thieves', {}, { inferno: false }],
])('takes nothing from %s', (_, over, mode) => {
  const { theft, xpState, log } = bar(over, mode);
  // A copy, since comparing the state with itself would hide a change.
  const before = { ...xpState };
  expect([theft.steal(), xpState, log]).toEqual([0, before, []]);
});

// Fractions are cut off, the maximum caps the amount, and negative or unreadable input counts as
// 0.
it.each([
  [250.9, 250],
  [20000, 10000],
  [-5, 0],
  ['much', 0],
])('credits %s as %s', (sent, accepted) => {
  const { theft, xpState, rival } = bar();
  // The stubbed drain moves nothing, so the credit can still be read on top of the initial 90.
  expect([theft.credit(sent), xpState.pendingValue - 90]).toEqual([accepted, accepted]);
  expect(rival.meta[5]).toBe(accepted > 0 ? 0 : 700);
});
