/*
 * Runs the bonus count-up on fake timers, with a stub in place of the timer panel and the level's
 * clock. Time added, light and progress ticks all land in one `state` object, so a test moves the
 * timers forward and then reads what the count did to it. The cases cover the pace of a count, a
 * count that overtakes another, cancelling, the queue of waiting seconds, odd input and a level
 * without a time limit.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createLevelIntroTimeBonus } from './level-intro-time-bonus';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

function clock(timeMs: number | null = 180_000) {
  const state = { seconds: 0, lit: false, ticks: [] as number[] };
  // The stub ignores the class name and keeps just the last switch, so `lit` tells whether the
  // panel glows now.
  const panel = { classList: { toggle: (_: string, on: boolean) => (state.lit = on) } };
  const bonus = createLevelIntroTimeBonus({
    document: { getElementById: () => panel } as unknown as Document,
    startInterval: (run, period) => setInterval(run, period) as unknown as number,
    cancelInterval: (timer) => clearInterval(timer ?? undefined),
    startTimeout: (run, delay) => setTimeout(run, delay) as unknown as number,
    cancelTimeout: (timer) => clearTimeout(timer ?? undefined),
    levelTimeMs: () => timeMs,
    addTime: (amountMs) => (state.seconds += amountMs / 1000),
    updateTimerUI() {},
    playCount: (progress) => state.ticks.push(progress),
  });
  return { bonus, state };
}

// The pace is 1080 ms shared among the seconds, held between 16 and 55 ms: 20 seconds give 54,
// while 10 would give 108 and are held at 55, and 100 would give 10 and are raised to 16.
it.each([
  [10, 55],
  [20, 54],
  [30, 36],
  [66, 16],
  [100, 16],
])('counts %i seconds up, one every %i ms', (total, tickMs) => {
  const { bonus, state } = clock();
  bonus.animate(total);
  vi.advanceTimersByTime(total * tickMs - 1);
  expect([state.seconds, bonus.active]).toEqual([total - 1, true]);
  vi.advanceTimersByTime(1);
  expect([state.seconds, state.ticks.length, state.ticks.at(-1), bonus.active]).toEqual([
    total,
    total,
    1,
    false,
  ]);
  // The light goes out 180 ms after the last second, and no timer may remain then.
  vi.advanceTimersByTime(179);
  expect(state.lit).toBe(true);
  vi.advanceTimersByTime(1);
  expect([state.lit, vi.getTimerCount()]).toEqual([false, 0]);
});

it('pays what it owes before it counts anew', () => {
  const { bonus, state } = clock();
  bonus.animate(20);
  // Five of the 20 seconds have been added by now; the second `animate` must add the other 15 at
  // once, before its own first tick.
  vi.advanceTimersByTime(5 * 54);
  bonus.animate(30);
  expect(state.seconds).toBe(20);
  // The clock stays lit through both.
  vi.advanceTimersByTime(200);
  expect(state.lit).toBe(true);
  vi.runAllTimers();
  expect(state).toMatchObject({ seconds: 50, lit: false });
});

it('loses what a cancelled count still had to add, and the queue only on request', () => {
  const { bonus, state } = clock();
  bonus.queue(5);
  bonus.animate(10);
  vi.advanceTimersByTime(4 * 55);
  bonus.cancel();
  vi.runAllTimers();
  expect(state).toMatchObject({ seconds: 4, lit: false });
  expect(bonus.pendingSeconds).toBe(5);
  bonus.cancel({ clearPending: true });
  expect(bonus.pendingSeconds).toBe(0);
});

it('hands the queued seconds out once', () => {
  const { bonus } = clock();
  // Each amount is cut to whole seconds before it is summed, so 5.9 and '5' make 10.
  bonus.queue(5.9);
  bonus.queue('5');
  expect([bonus.consume(), bonus.consume()]).toEqual([10, 0]);
});

it.each([-5, 'x', 0.9, null, Number.POSITIVE_INFINITY])('takes %s for no time', (seconds) => {
  const { bonus } = clock();
  bonus.queue(seconds);
  bonus.animate(seconds);
  expect([bonus.pendingSeconds, bonus.active]).toEqual([0, false]);
});

it('adds nothing to a clock that never ends, but keeps what a saved game had', () => {
  const { bonus } = clock(0);
  bonus.queue(5);
  bonus.animate(5);
  expect([bonus.pendingSeconds, bonus.active]).toEqual([0, false]);
  // Restoring skips the check for unlimited time that `queue` makes.
  bonus.restorePending(12);
  expect(bonus.pendingSeconds).toBe(12);
});
