/*
 * Plays jackpot rounds on a bench from the fixture: a win opens a sequence, passing milliseconds
 * drives its timers and frames, and stops land the reels. The assertions then read the held round,
 * the cascade's score, the log of effects and the number of pending timers. Order matters
 * throughout, because a stop counts once the preview has passed, so most tests begin with a win
 * and that wait. The later groups cover what can interrupt a round: the pause menu, an online
 * match, the gamepad and an administrator.
 */
import { describe, expect, it } from 'vitest';
import type { CascadeState } from '../../board/types';
import { createJackpotBench, typeOf } from './jackpot.fixture';

/**
 * A copy of the policy's preview length; if that changes, this must follow, or the stops below
 * come before the reels run.
 */
const PREVIEW_MS = 1300;
/**
 * With the default of 360, a perfect jackpot is worth 360 × 10 = 3600 in total.
 */
const link = (id: string, heldLinkScore = 360) => ({ targetType: typeOf(id), heldLinkScore });

/** The reels of a won round spin. */
function spin(options: Parameters<typeof createJackpotBench>[0] = {}) {
  // The returned round is the one held at this moment, while held itself stays live and shows a
  // later replacement or null.
  const bench = createJackpotBench(options);
  const cascade = bench.win(link('diamond'));
  bench.pass(PREVIEW_MS);
  return { ...bench, cascade, round: bench.held.round! };
}

/**
 * The cast is needed because a real Gamepad has more than buttons; 17 is the button count of the
 * standard layout.
 */
const pad = (...pressed: number[]): Gamepad =>
  ({ buttons: Array.from({ length: 17 }, (_, index) => ({ pressed: pressed.includes(index) })) }) as never;

describe('a sequence', () => {
  it('plays a round for each link and hands back once', () => {
    const { win, pass, stopOn, log, held, runMode, pending } = createJackpotBench();
    // The cascade is settled in place as the rounds end, so the same object is checked again
    // further down.
    const cascade = win(link('diamond'), link('heart', 100));
    expect(runMode.running).toBe(false);
    pass(PREVIEW_MS);
    stopOn('diamond', 'diamond', 'diamond');
    // The link's own 360 goes to the score and the remaining 3600 − 360 = 3240 to the bonus.
    expect(cascade).toMatchObject({ score: 360, jackpotBonus: 3240 });
    // Long enough for the first result to end and the second preview to begin; the machine stays
    // open between the two.
    pass(1800);
    expect(held.round?.targetKey).toBe('heart');
    expect(log).not.toContain('close');
    pass(PREVIEW_MS);
    stopOn('potion', 'potion', 'potion');
    pass(2000);
    // A potion pays no multiple, yet the second link still counts: 360 + 100 = 460, with the bonus
    // unchanged.
    expect(cascade).toMatchObject({ score: 460, jackpotBonus: 3240 });
    // Clicks are left out so that the list fixes the order of the other effects: one close for two
    // rounds, and the missions after the board has gone on.
    expect(log.filter((entry) => !entry.startsWith('click'))).toEqual([
      'show',
      'PERFECT JACKPOT | +3,600 | prize',
      'sound exact',
      'show',
      'potion',
      'POTION WON! | prize',
      'sound special',
      'close',
      'release',
      'notice potion',
      'done',
      'missions jackpot',
    ]);
    expect(held).toMatchObject({ round: null, sequence: null, exitTimer: null });
    expect(pending()).toBe(0);
  });

  // The continuation throws on purpose. The error must be reported once and the missions must
  // still be counted.
  it('survives an error of what follows', () => {
    const {
      _jackpotRoundController: rounds,
      pass,
      held,
      log,
    } = createJackpotBench({
      _flushJackpotRewardNotices() {},
    });
    const reported: unknown[] = [];
    const { error } = console;
    // Collects the report instead of printing it; the finally block puts the real function back
    // even when an assertion fails.
    console.error = (...details) => void reported.push(details);
    try {
      const cascade = { jackpotTargets: [link('diamond')], score: 0 } as unknown as CascadeState;
      rounds.maybeStartSequence(cascade, () => {
        // The sequence is already forgotten when the continuation runs.
        expect(held.sequence).toBeNull();
        throw new Error('no board');
      });
      rounds.finishSequence();
      // Exactly the length of the exit animation, after which the continuation is called.
      pass(360);
    } finally {
      console.error = error;
    }
    expect(reported).toHaveLength(1);
    expect(log).toContain('missions jackpot');
  });

  it('waits for the pause menu that has opened over the closing machine', () => {
    const { _jackpotRoundController: rounds, runMode, pass, log } = spin();
    rounds.finishSequence();
    runMode.paused = true;
    pass(2000);
    expect(log).not.toContain('done');
    runMode.paused = false;
    // Shorter than the 360 ms exit animation, so the closing is not played again from its start
    // after the pause.
    pass(200);
    expect(log).toContain('done');
  });

  // Without a sequence the link's 360 points are scored at once and no target is left waiting.
  it.each([
    ['the demo', { demo: true }, false],
    ['a trailer', {}, true],
  ])('does not start in %s, and the link counts as any other', (_, mode, trailer) => {
    const { win, runMode, held } = createJackpotBench({ _trailerCapture: { active: trailer } });
    Object.assign(runMode, mode);
    expect(win(link('diamond'))).toMatchObject({ score: 360, jackpotTargets: [] });
    expect(held.sequence).toBeNull();
  });

  it('plays itself once for an armed trailer', () => {
    const { win, runMode, pass, log } = createJackpotBench({ _trailerCapture: { active: true } });
    Object.assign(runMode, { demo: true, trailerPerfectJackpotArmed: true });
    win(link('diamond'));
    // Comes to 1350 ms. It includes 180 before the first automatic stop and 230 before each of the
    // next two; no test code stops a reel here.
    pass(180 + 180 + 230 * 2 + 330 + 200);
    expect(log).toContain('PERFECT JACKPOT | +3,600 | prize');
    pass(600 + 360);
    expect(log).toContain('done');
    // The arming is used up by one round.
    expect(runMode.trailerPerfectJackpotArmed).toBe(false);
  });

  it('starts its reels only after the help', () => {
    // Replaced by the callback that the help receives, so the test decides when the help closes.
    let closeHelp = () => {};
    const { win, pass, held } = createJackpotBench({
      _gameplayIntroController: () => ({
        showJackpot(done: () => void) {
          closeHelp = done;
          return true;
        },
      }),
    });
    win(link('diamond'));
    // Far beyond the preview, which shows that time alone does not start the reels while the help
    // is open.
    pass(9000);
    expect(held.round?.started).toBe(false);
    closeHelp();
    expect(held.round?.started).toBe(true);
  });
});

describe('a stop', () => {
  // Puts a reel the given number of symbols away from the wanted one and stops it. With a first
  // key, reel 0 is landed on that key and reel 1 is measured against it instead of the diamond.
  const stopAt = (distance: number, first?: string) => {
    const { round, _jackpotStopNextReel: stop, pass } = spin();
    const index = first ? 1 : 0;
    if (first) {
      stop(first);
      pass(10);
    }
    const reel = round.reels[index];
    const wanted = reel.symbols.findIndex(({ key }) => key === (first ?? 'diamond'));
    // One whole turn of the strip is added so that a negative distance cannot take the phase below
    // zero.
    reel.phase = wanted + reel.symbols.length + distance;
    stop();
    return { from: reel.phase, to: reel.stopTo, landed: round.stoppedSymbols[index].key };
  };

  // At 7.4 symbols per second and 200 ms the window is 1.48 symbols: 1.4 is caught on both sides,
  // even by running back, while 1.6 is missed and goes to the nearest symbol.
  it('catches the target from either side, within its window', () => {
    expect(stopAt(-1.4).landed).toBe('diamond');
    const behind = stopAt(1.4);
    expect(behind.landed).toBe('diamond');
    expect(behind.to).toBeLessThan(behind.from);
    const missed = stopAt(-1.6);
    expect(missed.landed).not.toBe('diamond');
    expect(missed.to).toBe(Math.round(missed.from));
  });

  it('follows the first reel, even to a skull', () => {
    expect(stopAt(-1.4, 'skull').landed).toBe('skull');
  });

  // One segment of 5000 ms without time cards. The shield keeps a press meant for the reel that
  // has just stopped from stopping the next one as well.
  it('comes by itself when the time is up, and shields the next reel for a moment', () => {
    const { round, pass, _jackpotStopNextReel: stop, log } = spin();
    pass(4999);
    expect(round.nextReel).toBe(0);
    pass(1);
    expect(round.nextReel).toBe(1);
    expect(log).toContain('segment spent');
    expect(stop()).toBe(false);
    pass(180);
    expect(stop()).toBe(true);
  });

  // A frame counts for at most 50 ms, so a gap of 200 ms moves the reel 0.05 × 7.4 = 0.37 symbols.
  it('of a long frame moves the reel only a little', () => {
    const { round, _jackpotMotion: motion } = spin();
    const { phase } = round.reels[0];
    motion.tick(round.lastFrame + 200);
    expect(round.reels[0].phase - phase).toBeCloseTo(0.05 * 7.4);
  });
});

describe('the pause menu', () => {
  it('holds the round, whose time goes on in silence', () => {
    const bench = spin();
    const { round, pass, log } = bench;
    expect(bench._pauseJackpotForMenu()).toBe(true);
    expect(bench._jackpotStopNextReel()).toBe(false);
    // Longer than three limits of 5000 ms, so all three reels stop behind the menu, but the result
    // waits for the resume.
    pass(16_000);
    expect(round).toMatchObject({ nextReel: 3, resultScheduled: false });
    expect(log.some((entry) => entry.startsWith('click'))).toBe(false);
    expect(bench._resumeJackpotAfterPause()).toBe(true);
    pass(20);
    expect(round.resultScheduled).toBe(true);
    // Once the result is scheduled there is nothing left to hold.
    expect(bench._pauseJackpotForMenu()).toBe(false);
  });

  // Unlike a finished sequence, a cancelled one never calls its continuation, however long one
  // waits.
  it('ends the jackpot for good', () => {
    const { _cancelJackpotSequenceForExit: cancel, held, pass, pending, log } = spin();
    cancel();
    pass(60_000);
    expect(held).toMatchObject({ round: null, sequence: null });
    expect(pending()).toBe(0);
    expect(log).not.toContain('done');
  });
});

it('gives way to an online match and is played anew after it', () => {
  const { held, _jackpotRoundController: rounds, pass, stopOn, pending, cascade, log } = spin();
  rounds.suspend();
  // Suspending leaves both records in place; they are kept aside here while the held state is
  // cleared, then put back.
  const { round, sequence } = held;
  held.clearRound();
  expect(pending()).toBe(0);

  Object.assign(held, { round, sequence });
  expect(rounds.resumeSuspended()).toBe(true);
  // The same target and link score return in a round that has not started, so the preview runs
  // again.
  expect(held.round).toMatchObject({ targetKey: 'diamond', heldLinkScore: 360, started: false });
  pass(PREVIEW_MS);
  stopOn('diamond', 'diamond', 'diamond');
  // This time the result is already settled: resuming only closes the machine, and the score stays
  // 360 instead of being paid twice.
  rounds.suspend();
  expect(rounds.resumeSuspended()).toBe(true);
  pass(360);
  expect(log).toContain('done');
  expect(cascade.score).toBe(360);
});

// Both presses are consumed, but only button 0 stops a reel; button 9 asks for the pause.
describe('the controller', () => {
  it.each([
    ['A', 0, 1, false],
    ['Start', 9, 0, true],
  ])('%s', (_, button, stopped, pauses) => {
    const { _jackpotRoundController: rounds, round, log } = spin();
    expect(rounds.handleGamepad(pad(button))).toBe(true);
    expect(round.nextReel).toBe(stopped);
    expect(log.includes('pause')).toBe(pauses);
  });

  it('belongs to a hint over the machine', () => {
    const { _jackpotRoundController: rounds, round } = spin({
      _specialIntroSession: { active: true, closing: false },
    });
    // False leaves the press to the hint, and the reel keeps running.
    expect(rounds.handleGamepad(pad(0))).toBe(false);
    expect(round.nextReel).toBe(0);
  });
});

describe('an administrator', () => {
  it.each(['preview', 'spin'])('chooses what comes during the %s', (state) => {
    const bench = createJackpotBench();
    bench.win(link('diamond'));
    bench.pass(state === 'preview' ? 100 : PREVIEW_MS + 500);
    expect(bench._adminForceJackpotOutcome(3)).toBe(true);
    // Covers the whole preview in both cases; the forced reels then stop without a press.
    bench.pass(PREVIEW_MS + 80 + 390 * 2 + 330 + 200);
    expect(bench.log).toContain('SKULL JACKPOT | +0 | prize');
  });

  it('can only choose what the strip has', () => {
    const bench = createJackpotBench();
    // Set before the win, so that the round begins in survival mode.
    bench.runMode.survival = true;
    bench.win(link('diamond'));
    expect(bench._adminForceJackpotOutcome(4)).toBe(false);
    expect(bench._adminForceJackpotOutcome(8)).toBe(false);
  });

  it('starts a round on a quiet board only', () => {
    const busy = createJackpotBench({ _pushedBoardState: { cascade: {} } });
    expect(busy._launchAdminJackpotTest()).toBe(false);
    const quiet = createJackpotBench();
    expect(quiet._launchAdminJackpotTest()).toBe(true);
    expect(quiet.held.round?.heldLinkScore).toBeGreaterThan(0);
    // The round launched just before makes the board busy.
    expect(quiet._launchAdminJackpotTest()).toBe(false);
  });
});
