// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createIntroPage } from '../../../game/launch/intros/intro-page.fixture';
import { createLevelIntroComposition, type LevelIntroPorts } from './level-intro-composition';

// The intros wait on timers, so the tests move time by hand and can check the exact millisecond of
// a callback.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/**
 * Builds an intro over the few ports that the tests look at. The overtime list keeps the arguments
 * of each call in order, and start is a bare spy that a test has to pass in itself.
 */
function level({ hint = '', page = createIntroPage() } = {}) {
  const timing = { timeLeftMs: 60_000 };
  const overtime: number[][] = [];
  const start = vi.fn();
  const ports = {
    document: page.document,
    window,
    _controllerInputState: { resetRepeat() {} },
    LEVEL_HINT_MAX_LENGTH: 64,
    _runMode: {},
    _trailerCapture: { active: false },
    _runProgress: { level: 1, activeLevelConfig: { hint, timeMs: 60_000 } },
    _gameplayTiming: timing,
    _levelOvertime: { addExtraTime: (...amounts: number[]) => overtime.push(amounts) },
    _boardArrival: { play: vi.fn() },
    _pauseLevelTitleParts: () => ({ level: 'Level 1' }),
    getAudioCtx: () => null,
    t: (key: string) => key,
    // The global timer is looked up at the call, so the fake one is used.
    startTimeout: (run: () => void, delay: number) => setTimeout(run, delay),
    cancelTimeout: (timer: NodeJS.Timeout) => clearTimeout(timer),
    startInterval: (run: () => void, period: number) => setInterval(run, period),
    cancelInterval: (timer: NodeJS.Timeout) => clearInterval(timer),
  };
  // A port that is not listed reads as this function. Flags inside _runMode do not pass through
  // the proxy: they are undefined, so no special mode is on.
  const quiet = () => {};
  // Whatever else the intro calls has nothing to say.
  const api = new Proxy(ports, { get: (own, name) => Reflect.get(own, name) ?? quiet });
  const intro = createLevelIntroComposition(api as unknown as LevelIntroPorts);
  return { page, ports, overtime, start, intro };
}

// Two queued seconds arrive as two steps of 1000 ms, taking the clock from 60000 over 61000 to
// 62000.
it('counts the waiting seconds onto the clock while it counts the level in', () => {
  const { ports, overtime, start, intro } = level();
  intro._queueLevelIntroTimeBonus(2);
  intro.showLevelIntro(start);
  expect(ports._boardArrival.play).toHaveBeenCalledOnce();
  // One millisecond short of the end, so the next step pins the start to exactly 1200 ms.
  vi.advanceTimersByTime(1199);
  expect(start).not.toHaveBeenCalled();
  vi.advanceTimersByTime(1);
  expect(start).toHaveBeenCalledOnce();
  expect([ports._gameplayTiming.timeLeftMs, overtime]).toEqual([
    62_000,
    [
      [1000, 61_000],
      [1000, 62_000],
    ],
  ]);
});

it('begins anew when another level takes over, and ends without a trace', () => {
  const { page, start, intro } = level({ hint: 'Look up' });
  const dropped = vi.fn();
  intro.showLevelIntro(dropped);
  intro._continueCreatorLevelHint();
  vi.advanceTimersByTime(900);
  intro.showLevelIntro(start, '');
  vi.advanceTimersByTime(1200);
  expect([dropped.mock.calls.length, start.mock.calls.length]).toEqual([0, 1]);
  // Running all timers after the cancel would expose one that survived it, through a call to
  // dropped or an element left on the page.
  intro.showLevelIntro(dropped);
  intro._cancelLevelIntro();
  vi.runAllTimers();
  expect([page.present(), dropped.mock.calls]).toEqual([[], []]);
});

it.each([
  ['campaign', false],
  ['versus', true],
  ['coop', true],
] as const)('leaves the controls of a match to its players: %s', (mode, staysOpen) => {
  // Uses the environment's own document instead of the fixture page.
  const { intro } = level({ page: { document, present: () => [] } });
  void intro._showControlsIntro({ force: true, mode });
  intro._cancelLevelIntro();
  expect(intro._controlsIntro.active()).toBe(staysOpen);
  // The cases share one document, so a guide that stayed open must be closed before the next case.
  intro._closeControlsIntro({ synchronized: true });
});
