/*
 * Runs the level-start recovery on fake time. The stub level is a plain object that the callbacks
 * read live, so a test can open or close the hint between two steps of the clock. `recover` only
 * counts, and that count also ends the waiting.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createLevelStartRecovery } from './level-start-recovery';

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

function startLevel() {
  const level = { isHintOpen: false, hasPiece: false, recovered: 0 };
  const recovery = createLevelStartRecovery({
    startTimeout: (callback, delayMs) => Number(setTimeout(callback, delayMs)),
    cancelTimeout: (timer) => clearTimeout(timer ?? undefined),
    isWaiting: () => !level.hasPiece && level.recovered === 0,
    isObsolete: () => level.hasPiece,
    drop() {},
    canRecover: () => !level.isHintOpen,
    recover() {
      level.recovered++;
    },
    logger: console,
  });
  recovery.schedule();
  return level;
}

test('a level whose intro never ends begins by itself', () => {
  const level = startLevel();
  vi.advanceTimersByTime(5900);
  expect(level.recovered).toBe(0);
  vi.advanceTimersByTime(200);
  expect(level.recovered).toBe(1);
});

test('whoever reads the hint for long still gets the whole intro, and the level begins if that fails', () => {
  const level = startLevel();
  // While the hint is open the looks repeat each second. The one at 31,000 ms finds it closed and
  // starts the full 6000 ms anew, so recovery is due at 37,000: not yet at 35,500, but before
  // 38,500.
  level.isHintOpen = true;
  vi.advanceTimersByTime(30_500);
  level.isHintOpen = false;
  vi.advanceTimersByTime(5000);
  expect(level.recovered).toBe(0);
  vi.advanceTimersByTime(3000);
  expect(level.recovered).toBe(1);
});
