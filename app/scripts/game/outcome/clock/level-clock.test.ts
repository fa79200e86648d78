/*
 * Tests the clock's text and the editor's time setting as plain functions, then the running clock
 * with its view, overtime and match time put together. One bench builds the level clock on a page
 * double and drives it with frames of a sixtieth of a second. A second bench adds a match clock on
 * fake timers, so that time can also pass without frames. Both hand out the live timing object,
 * which the tests read and change directly to win or lose time.
 */
import { describe, expect, it, onTestFinished, test, vi } from 'vitest';
import { createRunModeState } from '../../engine/run-mode-state';
import { createPageDouble } from '../../stage/hud/hud-page.fixture';
import { createLevelCompletionRuntimeState } from '../level-completion-state';
import { createGameplayTimerRuntimeDomain } from './level-clock';
import { formatTime, normalizeConfigTimeSeconds } from './level-clock-time';
import { createMatchClock } from './match-clock';
import { createLevelOvertimeSession } from './overtime';

// A begun second counts whole, so 59,001 ms read as a full minute. Negative time shows as zero,
// and minutes may grow to three digits.
test.each([
  [180_000, '03:00'],
  [59_001, '01:00'],
  [-1, '00:00'],
  [6_000_000, '100:00'],
])('%i ms read %s', (ms, text) => expect(formatTime(ms)).toBe(text));

// Steps are rounded to the nearest: 22.4 / 15 is 1.49 and gives one step, 22.5 / 15 is 1.5 and
// gives two. Anything above 0 gets at least one step, as 0 would mean no clock, and 601 is cut to
// 600.
test.each([
  [-5, 0],
  ['', 0],
  [1, 15],
  [22.4, 15],
  [22.5, 30],
  [601, 600],
])('the editor makes %s seconds %i', (typed, seconds) => {
  expect(normalizeConfigTimeSeconds(typed)).toBe(seconds);
});

function clock({
  timeMs = 60_000,
  timeLeftMs = 60_000,
  bonus = 0,
  missionsDone = false,
  takeMatchMs = (): number | null => null,
} = {}) {
  const { document, element } = createPageDouble(['timer-panel', 'time-display', 'top-sand', 'bottom-sand']);
  Object.assign(document, { getElementsByClassName: () => [] });
  const runMode = createRunModeState();
  runMode.running = true;
  // The clock works on this very object, so a test that sets timeLeftMs changes the time of the
  // running level.
  const gameplayTiming = { dropMs: 500, timeLeftMs };
  const beeps: number[] = [];
  const setHurry = vi.fn();
  const completeFinishedMissions = vi.fn();
  const onOvertime = vi.fn();
  const overtime = createLevelOvertimeSession({ onStart: onOvertime });
  overtime.reset({ timeMs, enabled: true });
  // Ends the run as the end of a game would, which the frames that follow then meet.
  const triggerTimeOver = vi.fn(() => {
    runMode.running = false;
  });
  const domain = createGameplayTimerRuntimeDomain({
    document,
    runMode,
    levelCompletionState: createLevelCompletionRuntimeState(),
    runProgress: { activeLevelConfig: { timeMs } } as never,
    gameplayTiming,
    versusAttackState: { timeSpeedAttackBonus: bonus },
    setHurry,
    setOvertimeMusic: vi.fn(),
    playWarningSound: (second) => beeps.push(second),
    missionsComplete: () => missionsDone,
    completeFinishedMissions,
    triggerTimeOver,
    overtime,
    dropSpeed: () => 35,
    takeMatchMs,
  });
  return {
    ...domain,
    run(seconds: number) {
      // Rounded, because a product such as 39.6 * 60 need not be a whole number of frames.
      for (let frame = 0; frame < Math.round(seconds * 60); frame++) domain.update(1 / 60);
    },
    text: () => element('time-display').textContent,
    panel: element('timer-panel').classes,
    sand: () => Number(element('top-sand').attributes.height),
    runMode,
    gameplayTiming,
    beeps,
    setHurry,
    completeFinishedMissions,
    triggerTimeOver,
    onOvertime,
    overtime,
  };
}

describe('the level clock', () => {
  it('beeps once for each of the last seconds, and ends the game before overtime begins', () => {
    const { run, text, panel, beeps, setHurry, triggerTimeOver, onOvertime } = clock();
    run(39.6);
    // After 39.6 s there are 20.4 s left: shown as 21, and not yet low. One more second leaves
    // 19.4, shown as 20, which gives the first beep.
    expect([text(), panel.has('time-low'), beeps]).toEqual(['00:21', false, []]);
    run(1);
    expect([text(), panel.has('time-low'), beeps]).toEqual(['00:20', true, [20]]);
    expect(setHurry).toHaveBeenLastCalledWith(true);
    run(25);
    expect(beeps).toEqual(Array.from({ length: 20 }, (_, index) => 20 - index));
    expect(triggerTimeOver).toHaveBeenCalledTimes(1);
    expect(onOvertime).not.toHaveBeenCalled();
  });

  it('calms down when time is won, and warns anew', () => {
    // Starts inside the alarm: after 0.1 s, 19.4 s are left and second 20 has beeped.
    const { run, session, gameplayTiming, beeps, setHurry, panel, sand } = clock({ timeLeftMs: 19_500 });
    run(0.1);
    gameplayTiming.timeLeftMs += 60_000;
    session.updateWarning();
    session.render();
    // 79.4 s are left of a level of 60, yet the upper bulb is no more than full at 50.
    expect([panel.has('time-low'), sand()]).toEqual([false, 50]);
    expect(setHurry.mock.calls).toEqual([[true], [false]]);
    gameplayTiming.timeLeftMs = 20_000;
    session.updateWarning();
    // The gain made the alarm forget its last second, so 20 beeps a second time.
    expect(beeps).toEqual([20, 20]);
  });

  it('stands still once the missions are done', () => {
    const { run, gameplayTiming, completeFinishedMissions, overtime } = clock({ missionsDone: true });
    run(1);
    expect(completeFinishedMissions).toHaveBeenCalledWith('timer');
    // Neither clock moves: the level keeps its 60 s, and overtime has counted nothing.
    expect([gameplayTiming.timeLeftMs, overtime.snapshot().elapsedMs]).toEqual([60_000, 0]);
  });

  it('runs faster under a rival’s attack, and overtime doesn’t', () => {
    const { run, runMode, gameplayTiming, overtime } = clock({ bonus: 0.5 });
    runMode.versus = true;
    run(10);
    // A bonus of 0.5 makes ten seconds cost fifteen, while overtime counts the plain ten.
    expect(gameplayTiming.timeLeftMs).toBeCloseTo(45_000);
    expect(overtime.snapshot().elapsedMs).toBeCloseTo(10_000);
  });

  function matchBench({ shared = true } = {}) {
    vi.useFakeTimers();
    onTestFinished(() => void vi.useRealTimers());
    const page = { hidden: false, jackpot: false, frozen: false, lateMs: 0 };
    const match = createMatchClock({
      startInterval: (run, ms) => Number(setInterval(run, ms)),
      cancelInterval: (timer) => clearInterval(Number(timer)),
      now: () => Date.now(),
      lateMs: () => page.lateMs,
      isVersus: () => true,
      isShared: () => shared,
      isHidden: () => page.hidden,
      isJackpotSeen: () => page.jackpot,
      isFrozen: () => page.frozen,
      // These callbacks name the level before it is built below. That works as they are called
      // only once the match runs, and it lets the two clocks refer to each other.
      timeLeftMs: () => level.gameplayTiming.timeLeftMs,
      updateTimer: (seconds) => level.update(seconds),
      triggerTimeOver: () => level.triggerTimeOver(),
    });
    // The match supplies the time passed, and the bonus of 0.2 comes on top: a frame of 0.1 s
    // costs 20 ms more.
    const level = clock({ bonus: 0.2, takeMatchMs: match.takePassedMs });
    level.runMode.versus = true;
    return { ...level, page, match };
  }

  it('follows the time of the match, on which an attack and a won minute still tell', () => {
    const { update, gameplayTiming, page, match } = matchBench();
    // The page launched six seconds after the others, and draws four frames a second.
    page.lateMs = 6000;
    match.start();
    const frames = (count: number) => {
      for (; count > 0; count--) {
        update(0.1);
        vi.advanceTimersByTime(250);
      }
    };
    frames(1);
    // The first frame takes the six seconds of the late start at once, plus its own 20 ms of
    // attack.
    expect(gameplayTiming.timeLeftMs).toBeCloseTo(54_000 - 20);
    frames(40);
    // Forty pauses of 250 ms make ten seconds of match time, although the frames themselves claim
    // only 0.1 s each. The attack follows the frames, 41 by now.
    expect(gameplayTiming.timeLeftMs).toBeCloseTo(44_000 - 41 * 20);
    gameplayTiming.timeLeftMs += 60_000;
    vi.advanceTimersByTime(30_000);
    // 44,000 plus the won 60,000, less 30,000 and the 250 ms since the last frame, is 73,750. The
    // match knows this before any frame has drawn it; the next frame adds only its 20 ms of
    // attack.
    expect(match.leftMs()).toBeCloseTo(73_750 - 41 * 20);
    frames(1);
    expect(gameplayTiming.timeLeftMs).toBeCloseTo(73_750 - 42 * 20);
  });

  // Behind a hidden page ten seconds cost twelve, as the attack's fifth is added, which leaves
  // 48,000. A visible race without shared time and a jackpot lose nothing while no frame is drawn.
  it.each([
    ['runs on behind a hidden page', { hidden: true }, {}, 48_000],
    ['in a race too', { hidden: true }, { shared: false }, 48_000],
    [
      'where a dialog or a late start costs nobody else anything',
      { lateMs: 6000 },
      { shared: false },
      60_000,
    ],
    ['takes nothing for a jackpot', { jackpot: true }, {}, 60_000],
  ])('%s', (_, state, rules, expected) => {
    const { update, gameplayTiming, page, match } = matchBench(rules);
    Object.assign(page, state);
    match.start();
    vi.advanceTimersByTime(10_000);
    // A frame of no length: it adds no time of its own, so a loss can only come from the match
    // clock.
    update(0);
    expect(gameplayTiming.timeLeftMs).toBeCloseTo(expected);
  });

  it('runs out for a player whose picture is lost, too', () => {
    const { page, match, triggerTimeOver } = matchBench();
    // Replaces the bench's ending, so the run is not stopped here; the page merely stops being
    // frozen.
    triggerTimeOver.mockImplementation(() => {
      page.frozen = false;
    });
    match.start();
    page.frozen = true;
    vi.advanceTimersByTime(59_000);
    // With the attack's fifth added, 60 s would be gone after 50, so a frozen page is measured by
    // the plain time of the match.
    expect(triggerTimeOver).not.toHaveBeenCalled();
    vi.advanceTimersByTime(5000);
    expect(triggerTimeOver).toHaveBeenCalledOnce();
  });

  it('never ends without a limit', () => {
    // The 60 s left by default do not matter: a limit of 0 alone makes the level unlimited.
    const { run, text, panel, triggerTimeOver, beeps } = clock({ timeMs: 0 });
    run(5);
    expect([text(), panel.has('time-unlimited'), beeps]).toEqual(['∞', true, []]);
    expect(triggerTimeOver).not.toHaveBeenCalled();
  });

  it('hurries the music again where a saved game left off', () => {
    const { session, setHurry, run, beeps } = clock({ timeLeftMs: 12_900 });
    session.reset();
    session.restore({ lastWarningSecond: 13, hurryActive: true });
    run(0.1);
    // The reset sends false even though nothing hurried, and the restore then sends true. The
    // frames add no call, since the flag is already set.
    expect(setHurry.mock.calls).toEqual([[false], [true]]);
    // 12.8 s left still belong to second 13, which was beeped before the game was saved.
    expect(beeps).toEqual([]);
  });
});
