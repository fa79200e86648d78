/*
 * Tests the awards session as a whole on a page double and a clock moved by hand. `run` holds the
 * real score and the time, and the session reads both through its ports. `wait` moves the clock
 * and runs the one pending frame, while `countDown` moves it in ticks for the theft countdown.
 * Landings of hook thefts collect in `losses`, so a test decides when, and how often, each one
 * happens.
 */
import { expect, it, test, vi } from 'vitest';
import { createPageDouble } from '../../stage/hud/hud-page.fixture';
import { createHudAwardsSession } from './hud-awards';

/** Awards of a game without a window, where every flight lands at once unless the test holds it back. */
function awards({ score = 0 } = {}) {
  const page = createPageDouble(['score-display', 'time-display', 'xp-label', 'xp-fill'], { headless: true });
  const run = { score, now: 0 };
  // Holds a single callback, which is enough because the session runs one count at a time.
  let frame: ((time: number) => void) | null = null;
  const losses: (() => void)[] = [];
  const spies = {
    addXP: vi.fn(),
    continueAfterXP: vi.fn(),
    playHookStealSound: vi.fn(),
    updateRankDisplay: vi.fn(),
    playCountUpTick: vi.fn(),
  };
  const session = createHudAwardsSession({
    document: page.document,
    getCamera: () => null,
    clientToRenderedBodyPoint: (x, y) => ({ x, y }),
    requestFrame(callback) {
      frame = callback;
      return 1;
    },
    cancelFrame: () => {
      frame = null;
    },
    now: () => run.now,
    score: () => run.score,
    setScore: (value) => {
      run.score = value;
    },
    locale: () => 'en-US',
    playCountDownTick: () => {},
    // Keeps the landing for the test to call.
    showScoreLoss: (_points, _x, _y, onArrive) => losses.push(onArrive),
    boostXP: (points) => points * 2,
    restartPulse: () => {},
    ...spies,
  });
  /** Lets the digits count for a while. */
  const wait = (ms: number) => {
    run.now += ms;
    const step = frame;
    // Cleared before the step runs, because the step may ask for the next frame, which must not be
    // lost.
    frame = null;
    step?.(run.now);
  };
  const countDown = (ms: number) => {
    // The ticks are as long as a countdown step, so `countDown(100)` lowers the digits by 10.
    for (let passed = 0; passed < ms; passed += 50) {
      run.now += 50;
      session.tickHookScoreAnim(run.now);
    }
  };
  const shown = () => page.element('score-display').textContent;
  return { session, run, page, losses, wait, countDown, shown, ...spies };
}

// Ten milliseconds a point: 40 points take 400, 100 just reach the limit of 1000, and 25,000 are
// held to it.
test.each([
  [40, 400],
  [100, 1000],
  [25_000, 1000],
])('%i points count up in %i ms', (points, duration) => {
  const { session, run, wait, shown } = awards();
  run.score = points;
  session.triggerScoreCounter();
  // Progress is linear, so half the time shows half the points, such as 12,500 of 25,000.
  wait(duration / 2);
  expect([shown(), session.counterActive]).toEqual([(points / 2).toLocaleString('en-US'), true]);
  wait(duration / 2);
  expect([shown(), session.counterActive]).toEqual([points.toLocaleString('en-US'), false]);
});

it('holds landed points until the real score covers them', () => {
  const { session, run, wait, shown } = awards();
  run.score = 50;
  // Only 50 of the 80 points are covered, so 30 wait. The NaN after it adds nothing.
  session.revealScoreAtFlightArrival(80);
  session.revealScoreAtFlightArrival(Number.NaN);
  wait(1000);
  expect(shown()).toBe('50');
  // The digits stop at 80 and not at 200, as the other 120 points have not landed.
  run.score = 200;
  session.flushScoreArrivalPoints();
  wait(1000);
  expect(shown()).toBe('80');
});

it('lets hooks and parasites take from one balance', () => {
  const { session, run, losses, updateRankDisplay } = awards({ score: 600 });
  const onComplete = vi.fn();
  expect(session.showHookSteal(300, 0, 0, null, onComplete).amount).toBe(300);
  expect(session.pendingHookStealPoints).toBe(300);
  // Lands at once.
  expect(session.showParasiteSteal(500, 0, 0)).toBe(300);
  losses[0]!();
  // The same landing again must change nothing: the rank is updated twice in all, once for the
  // hook and once for the parasite.
  losses[0]!();
  expect([run.score, session.pendingHookStealPoints]).toEqual([0, 0]);
  expect([onComplete.mock.calls.length, updateRankDisplay.mock.calls.length]).toEqual([1, 2]);
  expect(session.showHookSteal(300, 0, 0)).toEqual({ amount: 0, flight: null });
});

it('takes nothing from the next run', () => {
  const { session, run, losses } = awards({ score: 600 });
  const onComplete = vi.fn();
  session.showHookSteal(300, 0, 0, null, onComplete);
  // Raises the generation, so the landing below belongs to an earlier run and is ignored.
  session.reset();
  losses[0]!();
  expect([run.score, onComplete.mock.calls.length]).toEqual([600, 0]);
});

it('counts a theft down in steps and shows gains only after it', () => {
  const { session, run, losses, page, wait, countDown, shown } = awards({ score: 500 });
  // Puts 500 on show first; the digits would otherwise start at 0 with nothing to count down.
  session.syncScore(500);
  session.showHookSteal(20, 0, 0);
  losses[0]!();
  expect(page.element('score-display').classes).toEqual(new Set(['score-lost']));
  // A gain lands during the countdown: the real score is now 580, while the digits still head for
  // 480.
  run.score += 100;
  session.revealScoreAtFlightArrival(100);
  countDown(100);
  // Two steps of 5 lead from 500 to 490, and no upward count has started.
  expect([shown(), session.counterActive]).toEqual(['490', false]);
  expect(page.element('score-display').classes.has('score-arrived')).toBe(false);
  countDown(100);
  expect([shown(), session.hookScoreAnim]).toEqual(['480', null]);
  expect(page.element('score-display').classes.has('score-arrived')).toBe(true);
  // The 100 points held back take the full second to count up.
  wait(1000);
  expect(shown()).toBe('580');
});

it('credits what flew, and goes on when the last experience has landed', () => {
  const { session, addXP, continueAfterXP } = awards();
  const order: number[] = [];
  addXP.mockImplementation(() => {
    order.push(session.pendingXPFlightAwards);
    // Two more take off before this one is done.
    if (order.length === 1) session.showXPGain(7, 0, 0);
  });
  session.showXPGain(30, 0, 0);
  // Both amounts come doubled by `boostXP`: 30 as 60, and 7 as 14.
  expect(addXP.mock.calls).toEqual([
    [60, { alreadyBoosted: true }],
    [14, { alreadyBoosted: true }],
  ]);
  expect(continueAfterXP).toHaveBeenCalled();
  expect(session.pendingXPFlightAwards).toBe(0);
});
