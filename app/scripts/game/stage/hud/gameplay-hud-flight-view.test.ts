/*
 * Follows flying and held numbers through their stages on a page double, with fake timers and
 * animations that a test ends or cancels by hand. sky() wires a view to a run counter and an
 * arrival spy, and its step() carries a number from one stage to the next. The tests then compare
 * how often the award arrived, whether the element is still on the page and how many numbers are
 * in flight.
 */
import { afterEach, beforeEach, expect, it, test, vi } from 'vitest';
import { createHudFlightView, scoreEventFontSize, timeEventFontSize } from './gameplay-hud-flight-view';
import { createPageDouble } from './hud-page.fixture';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/**
 * Without a stage among the ids, a held number is put straight into the body, where page.added
 * finds it.
 */
function sky({ ids = ['score-display'], headless = false } = {}) {
  const page = createPageDouble(ids, { headless });
  const run = { generation: 0 };
  const view = createHudFlightView({
    document: page.document,
    // With no camera, positions fall back to the middle of the stage, or to 0, 0 without one.
    getCamera: () => null,
    clientToRenderedBodyPoint: (x, y) => ({ x, y }),
    getGeneration: () => run.generation,
  });
  const onArrive = vi.fn();
  const show = () => view.show(100, 0, 0, { targetId: 'score-display', text: '+100', onArrive });
  /** Ends the animation that runs and lets what follows begin. */
  const step = async () => {
    // Lets pending promises run first, since show starts its animation only after an await. The
    // 100 ms afterwards cover the pause between rise and travel.
    await vi.advanceTimersByTimeAsync(0);
    page.added[0]!.animations.at(-1)!.end();
    await vi.advanceTimersByTimeAsync(100);
  };
  return { page, run, view, onArrive, show, step };
}

// The three steps end the rise, the travel and the fade. The award is due after the second, while
// the element is still there to fade.
it('credits a number when it reaches the HUD, and removes it when it has faded', async () => {
  const { page, view, onArrive, show, step } = sky();
  show();
  await step();
  expect(onArrive).not.toHaveBeenCalled();
  await step();
  expect([onArrive.mock.calls.length, page.added[0]!.isConnected, view.activeCount()]).toEqual([1, true, 1]);
  await step();
  expect([onArrive.mock.calls.length, page.added[0]!.isConnected, view.activeCount()]).toEqual([1, false, 0]);
});

it('credits nothing to the run after', async () => {
  const { page, run, view, onArrive, show, step } = sky();
  show();
  await step();
  // A cancelled travel still tries to deliver its award; the changed generation is what stops it.
  run.generation++;
  view.release();
  await step();
  expect([onArrive.mock.calls.length, page.added[0]!.isConnected, view.activeCount()]).toEqual([0, false, 0]);
});

it('loses no award to a missing HUD or a cancelled animation', async () => {
  const missing = sky();
  missing.show();
  // The target must vanish after show, so that travel is the one to miss it.
  missing.page.elements.clear();
  await missing.step();
  const cancelled = sky();
  cancelled.show();
  await vi.advanceTimersByTimeAsync(0);
  cancelled.page.added[0]!.animations[0]!.cancel();
  await vi.advanceTimersByTimeAsync(0);
  for (const { page, onArrive } of [missing, cancelled]) {
    expect([onArrive.mock.calls.length, page.added[0]!.isConnected]).toEqual([1, false]);
  }
});

it('arrives at once in a game without a window', () => {
  const { view, onArrive, show } = sky({ headless: true });
  expect([show(), view.hold(0, 0, { targetId: 'score-display' })]).toEqual([null, null]);
  expect(onArrive).toHaveBeenCalledTimes(1);
});

it('counts a held number and flies it off once', async () => {
  const { page, view, onArrive, step } = sky();
  const held = view.hold(0, 0, { targetId: 'score-display' })!;
  expect(view.activeCount()).toBe(0);
  const count = held.updateAmount(1250, 'en-US');
  expect(held.updateAmount(1250, 'en-US')).toBe(count);
  expect(held.fly(onArrive)).toBe(page.added[0]);
  expect(held.fly(onArrive)).toBeNull();
  // A count takes 300 ms, and the flight waits for it to finish.
  await vi.advanceTimersByTimeAsync(320);
  expect(page.added[0]!.textContent).toBe('−1,250');
  await step();
  expect([onArrive.mock.calls.length, view.activeCount()]).toEqual([1, 1]);
});

it('keeps a held number on the stage, below what opens over it, until it flies', async () => {
  const { page, view, onArrive } = sky({ ids: ['score-display', 'stage'] });
  const held = view.hold(0, 0, { targetId: 'score-display' })!;
  const stage = page.element('stage');
  expect([stage.appended, page.added]).toEqual([[held.element], []]);
  held.fly(onArrive);
  await vi.advanceTimersByTimeAsync(0);
  expect(page.added).toEqual([held.element]);
});

it('shows nothing above a tile that has lost nothing, and forgets a cancelled number', async () => {
  const { page, view } = sky();
  const held = view.hold(0, 0, { targetId: 'score-display' })!;
  // Awaiting this would hang, as the fake clock moves only when the test advances it.
  void held.updateAmount(20, 'en-US');
  await vi.advanceTimersByTimeAsync(320);
  void held.updateAmount(0, 'en-US');
  await vi.advanceTimersByTimeAsync(320);
  expect(page.added[0]!.textContent).toBe('');
  held.cancel();
  expect([held.fly(), page.added[0]!.isConnected]).toEqual([null, false]);
});

// The scale is logarithmic between 40 and 25,000 points: 1000 / 40 is 25, the square root of 625,
// so it lands halfway, at 28 + 17 = 45. The sign is dropped and NaN counts as the minimum.
test.each([
  [0, 28],
  [40, 28],
  [1000, 45],
  [-25_000, 62],
  [Number.NaN, 28],
])('%f points start at %i px', (points, size) => {
  expect(Math.round(scoreEventFontSize(points))).toBe(size);
});

// Seconds are held between 60 and 120, then each 6 add a pixel: 90 gives 28 + 30 / 6 = 33.
test.each([
  [30, 28],
  [90, 33],
  [500, 38],
])('%i seconds start at %i px', (seconds, size) => {
  expect(timeEventFontSize(seconds)).toBe(size);
});
