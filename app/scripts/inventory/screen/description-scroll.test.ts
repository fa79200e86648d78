/*
 * Runs the automatic scrolling against a fake clock and a plain object in place of an element.
 * Frames are timers of 10 ms, so advancing the clock drives frames, pauses and `performance.now`
 * together and positions can be worked out exactly.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createDescriptionAutoScroll } from './description-scroll';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/**
 * The box is 100 high, so a `scrollHeight` of 200 leaves 100 pixels to travel. `scrollTop` begins
 * at 40 to show that a start goes back to 0.
 */
function viewportOf(scrollHeight: number) {
  const classes = new Set<string>();
  const classList = {
    toggle: (name: string, on: boolean) => (on ? classes.add(name) : classes.delete(name)),
  };
  const viewport = { scrollHeight, clientHeight: 100, scrollTop: 40, isConnected: true, classList };
  return { viewport: viewport as unknown as HTMLElement, classes };
}

const scroll = () =>
  createDescriptionAutoScroll({
    performance: { now: () => Date.now() },
    requestFrame: (callback) => setTimeout(callback, 10) as unknown as number,
    cancelFrame: (frame) => clearTimeout(frame),
    startTimeout: (callback, delay) => setTimeout(callback, delay) as unknown as number,
    cancelTimeout: (timer) => clearTimeout(timer ?? undefined),
  });

test('a long text goes down and comes back, with a pause at each end', () => {
  const { viewport, classes } = viewportOf(200);
  scroll().start(viewport);
  vi.advanceTimersByTime(1000);
  expect([viewport.scrollTop, ...classes]).toEqual([0, 'has-overflow', 'at-top']);
  // 100 pixels take 2.8 seconds.
  vi.advanceTimersByTime(20 + 1400);
  expect(viewport.scrollTop).toBeCloseTo(50, 0);
  // Two frames and the pause end at 1020 ms and the glide at 3820; the clock now stands at 3840,
  // inside the pause at the bottom.
  vi.advanceTimersByTime(1420);
  expect([viewport.scrollTop, ...classes]).toEqual([100, 'has-overflow', 'at-bottom']);
  vi.advanceTimersByTime(1000 + 2840);
  expect(viewport.scrollTop).toBe(0);
});

test('a text that fits by a pixel stays', () => {
  const { viewport, classes } = viewportOf(101);
  scroll().start(viewport);
  // This returns because nothing is scheduled after the measuring; an overflowing text would keep
  // going back and forth.
  vi.runAllTimers();
  expect([viewport.scrollTop, classes.size]).toEqual([0, 0]);
});

test('the next text stops the one before, and nothing runs after the stop', () => {
  const first = viewportOf(200).viewport;
  const second = viewportOf(200).viewport;
  const descriptions = scroll();
  descriptions.start(first);
  vi.advanceTimersByTime(2000);
  const left = first.scrollTop;
  expect(left).toBeGreaterThan(0);
  descriptions.start(second);
  vi.advanceTimersByTime(2000);
  expect(first.scrollTop).toBe(left);
  descriptions.stop();
  expect(vi.getTimerCount()).toBe(0);
});
