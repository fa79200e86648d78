/*
 * Runs the three timed parts of a match on fake timers: the countdown to the next level, the
 * experience earned by waiting, and the card choice that skips itself. Each group has a helper
 * that builds a session with stubbed dependencies and hands back what the stubs recorded. The
 * tests then move the clock to just before and just after a deadline.
 */
import { afterEach, beforeEach, describe, expect, it, test, vi } from 'vitest';
import type { AdvancePlan } from '../../outcome/types';
import { createVersusLevelCountdownSession } from './versus-waiting-countdown';
import { createVersusXPSkipCountdown } from './versus-waiting-skip';
import { createVersusWaitXPSession } from './versus-waiting-xp';

// The clock mustn't begin at 0, because the waiting session takes a start time of 0 to mean that
// nothing is counted.
beforeEach(() => {
  vi.useFakeTimers({ now: 1000 });
});
afterEach(() => {
  vi.useRealTimers();
});

/**
 * The globals are looked up at each call, so these wrappers reach the fake timers installed before
 * each test.
 */
const timers = {
  startTimeout: (callback: () => void, delay?: number) => Number(setTimeout(callback, delay)),
  cancelTimeout: (handle?: number | null) => clearTimeout(handle ?? undefined),
  startInterval: (callback: () => void, period?: number) => Number(setInterval(callback, period)),
  cancelInterval: (handle?: number | null) => clearInterval(handle ?? undefined),
};
const now = () => Date.now();

describe('the countdown to the next level', () => {
  function countdown(startInMs: number) {
    const plan: AdvancePlan = { versusLevel: 2 };
    // Kept in an object so that a test can change the pending plan while the countdown runs.
    const game = { pending: plan as AdvancePlan | null };
    const complete = vi.fn();
    const shown: number[] = [];
    const session = createVersusLevelCountdownSession({
      ...timers,
      currentPending: () => game.pending,
      serverNow: now,
      complete,
      render: (seconds) => shown.push(seconds),
    });
    return { game, plan, complete, shown, session, started: session.start(plan, now() + startInMs) };
  }

  it('counts to 1 and begins the level on time, once', () => {
    const { complete, shown, session } = countdown(2500);
    vi.advanceTimersByTime(2499);
    expect(complete).not.toHaveBeenCalled();
    // The level is due 1 ms into this stretch; the rest would reveal a second call.
    vi.advanceTimersByTime(1000);
    expect(complete).toHaveBeenCalledOnce();
    // 3 shows at the start, 2 once 2000 ms are left and 1 once 1000 ms are left.
    expect(shown).toEqual([3, 2, 1]);
    expect(session.active).toBe(false);
  });

  it('begins at once when the moment has passed', () => {
    // The first tick runs inside `start`, so the plan completes before any second is rendered or
    // any interval begins.
    const { complete, shown, session } = countdown(-1);
    expect(complete).toHaveBeenCalledOnce();
    expect(shown).toEqual([]);
    expect(session.active).toBe(false);
  });

  it('ends when something else comes next', () => {
    const { game, complete, session } = countdown(2500);
    // Plans are compared by identity, so another object is enough to end the countdown.
    game.pending = { versusLevel: 3 };
    vi.advanceTimersByTime(5000);
    expect(complete).not.toHaveBeenCalled();
    expect(session.pendingLevel).toBeNull();
  });

  it('needs a moment', () => expect(countdown(Number.NaN).started).toBe(false));
});

describe('waiting for the others', () => {
  function wait({ opponentsFinished = false } = {}) {
    // The stubbed bar holds 500, which leaves it 50 short of beginning anew.
    const bar = { value: 450, choices: 0 };
    const steps: number[] = [];
    const wraps: [number, number][] = [];
    const session = createVersusWaitXPSession({
      ...timers,
      now,
      isPending: () => true,
      opponentsFinished: () => opponentsFinished,
      render() {},
      clearPulses() {},
      pulseHUD() {},
      playTick() {},
      animateWrap: (from, to) => wraps.push([from, to]),
      stageXP(points) {
        steps.push(points);
        const previousXP = bar.value;
        const wrapped = previousXP + points >= 500;
        bar.value = (previousXP + points) % 500;
        return { previousXP, currentXP: bar.value, wrapped };
      },
    });
    return { session, steps, wraps };
  }

  it('earns 10 for every whole second', () => {
    const { session } = wait();
    expect(session.start()).toBe(true);
    // 12 whole seconds and 900 ms, which earn nothing.
    vi.advanceTimersByTime(12900);
    expect(session.settle()).toBe(120);
    // Once settled, the amount no longer grows, however late it is asked for again.
    vi.advanceTimersByTime(5000);
    expect(session.settle()).toBe(120);
    expect(vi.getTimerCount()).toBe(0);
  });

  it('earns the last player nothing', () => {
    const { session } = wait({ opponentsFinished: true });
    expect(session.start()).toBe(false);
    expect(session.settle()).toBe(0);
  });

  test.each([
    [130, [30, 30, 30, 30, 10]],
    [40, [10, 10, 10, 10]],
    [610, [110, 110, 110, 110, 110, 60]],
  ])('%i points pour in few steps', (total, expected) => {
    const { session, steps } = wait();
    const done = vi.fn();
    session.startTransfer(total, done);
    // The first step comes after 60 ms, the others 100 ms apart, and `done` 180 ms after the last.
    // For 130 points that is 640 ms, and this stops at 639.
    vi.advanceTimersByTime(60 + (expected.length - 1) * 100 + 179);
    expect(steps).toEqual(expected);
    expect(done).not.toHaveBeenCalled();
    vi.advanceTimersByTime(1);
    expect(done).toHaveBeenCalledOnce();
    expect(session.active).toBe(false);
  });

  it('shows once how the bar begins anew', () => {
    const { session, wraps } = wait();
    session.startTransfer(130, () => {});
    vi.advanceTimersByTime(1000);
    // The steps of 30 lead from 450 to 480 and then to 510, which is 10 in a new bar. The
    // remaining 70 points don't fill it again.
    expect(wraps).toEqual([[480, 10]]);
  });

  it('moves nothing more once it is called off', () => {
    const { session, steps } = wait();
    const done = vi.fn();
    session.startTransfer(130, done);
    // Just long enough for the first step; the second is already scheduled when `cancel` comes.
    vi.advanceTimersByTime(60);
    session.cancel();
    vi.advanceTimersByTime(1000);
    expect(steps).toEqual([30]);
    expect(done).not.toHaveBeenCalled();
  });
});

describe('a choice of cards in a match', () => {
  function choice(game: { versus?: boolean; rerolling?: boolean; timeLeftMs?: number } = {}) {
    const closeDialog = vi.fn();
    const countdown = createVersusXPSkipCountdown({
      ...timers,
      document: { getElementById: () => null } as unknown as Document,
      now,
      getCycle: () => 1,
      isVersus: () => game.versus !== false,
      timeLeftMs: () => game.timeLeftMs ?? Infinity,
      // The dialog counts as open until it has been closed once, which lets the next tick stop the
      // timer.
      isOpen: () => closeDialog.mock.calls.length === 0,
      isClosing: () => false,
      isRerolling: () => Boolean(game.rerolling),
      closeDialog,
      translate: (key) => key,
      pulse() {},
    });
    return { closeDialog, started: countdown.start(), game };
  }

  it('skips itself after half a minute', () => {
    const { closeDialog } = choice();
    // 30 seconds plus 600 ms for the entrance, less 1 ms.
    vi.advanceTimersByTime(30599);
    expect(closeDialog).not.toHaveBeenCalled();
    // The tick at 30600 closes the dialog, and the one at 30700 finds it closed and clears the
    // interval.
    vi.advanceTimersByTime(101);
    expect(closeDialog).toHaveBeenCalledOnce();
    expect(vi.getTimerCount()).toBe(0);
  });

  it('ends with the match', () => {
    // The time left in the match is shorter than the usual half minute, so it sets the deadline.
    const { closeDialog } = choice({ timeLeftMs: 4000 });
    vi.advanceTimersByTime(4000);
    expect(closeDialog).toHaveBeenCalledOnce();
  });

  it('lets a new hand arrive first', () => {
    const { closeDialog, game } = choice({ rerolling: true });
    // The deadline has long passed, but the countdown stays at 0 and keeps ticking while the cards
    // are exchanged.
    vi.advanceTimersByTime(32000);
    expect(closeDialog).not.toHaveBeenCalled();
    game.rerolling = false;
    // One tick is enough, since each one at 0 tries again to close.
    vi.advanceTimersByTime(100);
    expect(closeDialog).toHaveBeenCalledOnce();
  });

  it('has all the time in any other game', () => expect(choice({ versus: false }).started).toBe(false));
});
