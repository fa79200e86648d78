/*
 * Drives the transition with fake timers, from its start through the prompt's fading to the step
 * stored for afterwards, and checks that cancelling stops that step even while the fade is
 * running.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createPostGameRankingTransition } from './post-game-transition';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const createTransition = () =>
  createPostGameRankingTransition({
    AbortSource: AbortController,
    startTimeout: ((run: () => void, ms: number) => setTimeout(run, ms)) as never,
    cancelTimeout: clearTimeout as never,
  });

test('what follows the prompt comes once it has faded', () => {
  const transition = createTransition();
  const next = vi.fn();
  transition.begin();
  transition.setAfterClose(next);
  // The second call returns false and doesn't put the step off: it still runs 260 ms after the
  // first, and once.
  expect([transition.closePrompt(), transition.closePrompt()]).toEqual([true, false]);
  vi.advanceTimersByTime(259);
  expect(next).not.toHaveBeenCalled();
  vi.advanceTimersByTime(1);
  expect(next).toHaveBeenCalledOnce();
});

test('a new game ends it wherever it is', () => {
  const transition = createTransition();
  const next = vi.fn();
  const token = transition.begin();
  // Kept from before the cancelling, because afterwards the transition's own signal is null.
  const { signal } = transition;
  expect(transition.isCurrent(token)).toBe(true);
  transition.setAfterClose(next);
  transition.closePrompt();
  transition.cancel();
  vi.runAllTimers();
  expect(next).not.toHaveBeenCalled();
  expect([signal?.aborted, transition.isCurrent(token), transition.signal]).toEqual([true, false, null]);
});
