/*
 * Drives the scheduler by hand, with one queue standing in for both display frames and timers.
 * `setup` builds the clock over that queue, and `next` fires the oldest entry and answers the
 * delay it was asked with. What is left in `pending` shows whether the clock still runs.
 */
import { expect, test, vi } from 'vitest';
import { createAppFrameScheduler } from './frame-clock';

function setup(isBot: boolean) {
  const pending = new Map<number, { run: (time: number) => void; delay?: number }>();
  let handle = 0;
  const add = (run: (time: number) => void, delay?: number) => {
    pending.set(++handle, { run, delay });
    return handle;
  };
  // Handles start at 1, so a missing key becomes 0 and deletes nothing.
  const cancel = (key: number | null | undefined) => void pending.delete(key ?? 0);
  const clock = createAppFrameScheduler({
    requestFrame: add,
    cancelFrame: cancel,
    startTimeout: (run, delay) => add(run, delay),
    cancelTimeout: cancel,
    now: () => 500,
    isBot: () => isBot,
  });
  const next = (time = 0) => {
    const [key, { run, delay }] = [...pending][0]!;
    // The entry leaves before it runs, as a one-shot timer does; what remains afterwards was asked
    // for during the run.
    pending.delete(key);
    run(time);
    return delay;
  };
  return { clock, pending, next };
}

test('frames follow the display, survive a failing callback and end with stop', () => {
  const { clock, pending, next } = setup(false);
  const callback = vi.fn().mockImplementationOnce(() => {
    throw new Error('frame');
  });
  clock.start(callback);
  clock.start(() => expect.unreachable('the first callback stays'));
  expect(() => next(16)).toThrow('frame');
  next(33);
  expect(callback.mock.calls).toEqual([[16], [33]]);
  // Stopping from within a frame is the hard case: the following frame has already been asked for
  // and must be cancelled.
  callback.mockImplementation(clock.stop);
  next(50);
  expect([clock.active, pending.size]).toEqual([false, 0]);
});

test('a bot ticks at once and then thirty times a second', () => {
  const { clock, next, pending } = setup(true);
  const callback = vi.fn();
  clock.start(callback);
  expect([next(), next(), next()]).toEqual([0, 1000 / 30, 1000 / 30]);
  // `next` passes 0, so 500 proves that a bot's time comes from `now`.
  expect(callback).toHaveBeenCalledWith(500);
  clock.stop();
  expect(pending.size).toBe(0);
});
