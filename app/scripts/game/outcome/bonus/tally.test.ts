/*
 * Runs the bonus tally on fake timers against a bench that records what the view is told and keeps
 * time, score and finishes in a plain object. The cases cover the count step by step, skipping it
 * at various moments, cancelling it, finding the free rows at the top, and settling it for a
 * partner who goes on. Since the bench doubles each gain, expected scores are twice the points
 * that the banner shows.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createLevelBonusSettlement } from './settlement';
import { bonusSeconds, createLevelCompleteBonusSession, emptyTopRows } from './tally';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

function bench(timeLeftMs: number, emptyRows: number) {
  const shown = { time: -1, rows: -1, bars: [] as number[] };
  const game = { timeLeftMs, score: 0, done: 0 };
  const tally = createLevelCompleteBonusSession({
    startTimeout: (run, ms) => setTimeout(run, ms) as unknown as number,
    cancelTimeout: (timer) => clearTimeout(timer ?? undefined),
    startInterval: (run, ms) => setInterval(run, ms) as unknown as number,
    cancelInterval: (timer) => clearInterval(timer ?? undefined),
    view: {
      startTime() {
        shown.time = 0;
      },
      setTimeCount(points) {
        shown.time = points;
      },
      startRows() {
        shown.rows = 0;
      },
      setRowsCount(points) {
        shown.rows = points;
      },
      appendRowBar: (row) => void shown.bars.push(row),
      drawAllRowBars(rows) {
        shown.bars = [...rows];
      },
    },
    getTimeLeft: () => game.timeLeftMs,
    setTimeLeft(ms) {
      game.timeLeftMs = ms;
    },
    updateTimerUI() {},
    // A card doubles every gain, and the banner still counts what it was before.
    applyScoreGain(points) {
      game.score += 2 * points;
    },
    playTimeTick() {},
    playRowTick() {},
    isVersus: () => false,
    onDone() {
      game.done++;
      // The session stays in 'rows' after its last step, so its caller has to mark it done.
      tally.markDone();
    },
  });
  tally.reset([...Array(emptyRows).keys()]);
  tally.scheduleStart(bonusSeconds(timeLeftMs));
  return { tally, game, shown };
}

/**
 * What 2200 ms and four free rows come to: three begun seconds at 50 points and four rows at 25.
 */
const FULL = { time: 150, rows: 100, bars: [0, 1, 2, 3] };

test('seconds and then free rows become points, one by one', () => {
  const { tally, game, shown } = bench(2200, 4);
  vi.advanceTimersByTime(700 + 35);
  expect([shown.time, game.timeLeftMs, tally.phase]).toEqual([50, 1200, 'time']);
  // Seconds two and three fall at 770 and 805 ms, the latter taking the last 200 ms to 0 and not
  // below. The first row follows 180 ms later.
  vi.advanceTimersByTime(70 + 180);
  expect([shown.rows, game.timeLeftMs, tally.phase]).toEqual([25, 0, 'rows']);
  vi.advanceTimersByTime(5000);
  expect(shown).toEqual(FULL);
  expect([game.score, game.done, tally.phase, vi.getTimerCount()]).toEqual([500, 1, 'done', 0]);
});

// The moments lie before the start (0, 699), between seconds (740, 800), on the change to rows
// (805) and among the rows (1000, 1400). No finish is counted, since skip leaves that to its
// caller.
test.each([0, 699, 740, 800, 805, 1000, 1400])('skipped after %i ms it comes to the same', (ms) => {
  const { tally, game, shown } = bench(2200, 4);
  vi.advanceTimersByTime(ms);
  tally.skip();
  vi.advanceTimersByTime(5000);
  expect(shown).toEqual(FULL);
  expect([game.score, game.timeLeftMs, game.done, tally.phase]).toEqual([500, 0, 0, 'done']);
});

test('nothing to count ends at once, and a hidden banner counts no further', () => {
  const nothing = bench(0, 0);
  vi.advanceTimersByTime(700);
  expect([nothing.game.done, nothing.tally.phase]).toEqual([1, 'done']);
  const { tally, game } = bench(9000, 4);
  vi.advanceTimersByTime(700 + 35);
  tally.cancel();
  vi.advanceTimersByTime(5000);
  // One second was counted before the cancel: 50 points, doubled.
  expect([game.score, tally.phase, vi.getTimerCount()]).toEqual([100, null, 0]);
});

test('only the rows above everything on the board count', () => {
  const [free, taken] = [
    [null, null],
    [null, {}],
  ];
  expect(emptyTopRows([free, free, taken, free])).toEqual([0, 1]);
  expect(emptyTopRows([taken, free])).toEqual([]);
  expect(emptyTopRows([free, free])).toEqual([0, 1]);
});

test('a partner who goes on ends the tally, even one that never began', () => {
  const { tally, game } = bench(2200, 4);
  let visible = true;
  const settlement = createLevelBonusSettlement({
    phase: () => tally.phase,
    bannerVisible: () => visible,
    cancelStart: tally.cancelStart,
    startTimeBonus: tally.startTime,
    timeLeftMs: () => game.timeLeftMs,
    skipAll: tally.skip,
    allDone: () => void game.done++,
  });
  expect([settlement.settleForContinue(), settlement.settleForContinue()]).toEqual([true, false]);
  expect([game.score, game.done]).toEqual([500, 1]);
  tally.reset([0]);
  game.timeLeftMs = 1000;
  expect(settlement.settleForContinue()).toBe(true);
  // One second and one row make 75, doubled to 150 on top of the 500. The reset left no phase, so
  // settling had to start the count itself before ending it.
  expect([game.score, game.done]).toEqual([650, 2]);
  tally.cancel();
  visible = false;
  expect(settlement.settleForContinue()).toBe(false);
});
