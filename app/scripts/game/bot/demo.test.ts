/*
 * Checks the choice of a level, the lifecycle of the demo and the input that ends it, without a
 * real page, renderer or clock. For the lifecycle, createMenu writes the visible steps to a log
 * and lets a test decide when loading ends. For the input, createExit sends made-up events and
 * reports whether they got through. Many tests act between the start and the end of loading,
 * because that is where a run can be overtaken.
 */
import { expect, test, vi } from 'vitest';
import { createDemoExitInputSession } from './demo-exit-input';
import { randomDemoCampaignLevel } from './demo-level';
import { createGameplayDemoLifecycle, type GameplayDemoDeps } from './demo-lifecycle';

/**
 * Counted through, stone has levels 1 to 8, inferno 9 and 10, wood 11 to 20 and end 21. The demo
 * may show the 18 of stone and wood.
 */
const WORLDS = [
  { key: 'stone', levelCount: 8 },
  { key: 'inferno', levelCount: 2 },
  { key: 'wood', levelCount: 10 },
  { key: 'end', levelCount: 1, finalEncounter: true },
];

// A draw of 0.5 gives index 9 of 18. The first eight entries are 1 to 8 and the ninth is 11, so
// this one is 12. A draw of 1 would give index 18 and is held at 17, which is level 20. NaN counts
// as 0.
test.each([
  [0, 1],
  [0.5, 12],
  [1, 20],
  [Number.NaN, 1],
])('a draw of %s shows level %s', (draw, level) => {
  expect(randomDemoCampaignLevel(WORLDS, () => draw)).toBe(level);
});

test('a campaign without levels shows none', () => {
  // Inferno is skipped and a missing levelCount counts as 0, so the list stays empty.
  expect(randomDemoCampaignLevel([{ key: 'inferno', levelCount: 3 }, { key: 'empty' }])).toBeNull();
});

/** A menu that has been left alone, and every step that the demo takes. */
function createMenu(own: Partial<GameplayDemoDeps> = {}) {
  const log: string[] = [];
  const runMode = {
    demo: false,
    demoStartToken: 0,
    demoAudioPendingOnFocus: false,
    running: false,
    paused: false,
  };
  const menu = { isIdle: true, loaded: () => {} };
  const named: Partial<GameplayDemoDeps> = {
    runMode,
    campaignWorlds: () => [{ key: 'stone', levelCount: 1 }],
    campaignWorldForGlobalLevel: () => 1,
    preloadWorldUiAssets: () =>
      new Promise<void>((resolve) => {
        // The demo calls this before its first await, so menu.loaded is the real resolver as soon
        // as start() or restartLevel() has returned its promise.
        menu.loaded = resolve;
      }),
    prepareWorldUiForDisplay: async () => void log.push('art'),
    audioActive: () => true,
    playLevelMusic: () => log.push('music'),
    mainMenuEligible: () => menu.isIdle,
    // Has to reach runMode.demo, because restartLevel reads it to see whether the demo still runs.
    setDemoMode: (active) => {
      runMode.demo = active;
    },
    startGame: (level, options) => log.push(`game ${level} ${JSON.stringify(options)}`),
    showStartScreen: ({ playMusic }) => log.push(`menu ${playMusic}`),
    showLevelIntro: (goOn) => goOn(),
    startAfterLevelIntro: (goOn) => goOn(),
    spawnBlock: () => log.push(`piece ${runMode.running}`),
    rescheduleAttractor: () => log.push('wait'),
    ...own,
  };
  // Whatever a test doesn't name only has to be there.
  const deps = new Proxy(named, {
    // Any dependency not named becomes a function that does nothing, and so leaves no entry in the
    // log.
    get: (target, name) => target[name as keyof GameplayDemoDeps] ?? (() => {}),
  }) as GameplayDemoDeps;
  return { demo: createGameplayDemoLifecycle(deps), runMode, menu, log };
}

test('the demo starts once its world is there', async () => {
  const { demo, menu, log } = createMenu();
  const started = demo.start();
  expect(log).toEqual([]);
  menu.loaded();
  await started;
  // The only world has one level, so the result doesn't hang on Math.random.
  expect(log).toEqual(['art', 'game 1 {"demo":true,"silentAudio":false}']);
});

test.each([
  ['turns away', false],
  ['comes back', true],
])('a player who %s while its world loads hears it when they are there', async (_, isThere) => {
  // Starts as the opposite of what follows, so the test fails if only the reading before loading
  // counts.
  let isActive = !isThere;
  const { demo, runMode, menu, log } = createMenu({ audioActive: () => isActive });
  const started = demo.start();
  isActive = isThere;
  menu.loaded();
  await started;
  expect(log.at(-1)).toBe(`game 1 {"demo":true,"silentAudio":${!isThere}}`);
  expect(runMode.demoAudioPendingOnFocus).toBe(!isThere);
});

test.each([
  ['moves on in the menu', 1, true],
  ['opens another screen', 0, false],
])('it gives up without a trace when the player %s meanwhile', async (_, resets, isIdle) => {
  // The first case breaks the token, the second the idle menu. Either is enough, and the missing
  // 'art' shows that the check between the two loading steps works.
  const { demo, runMode, menu, log } = createMenu();
  const started = demo.start();
  runMode.demoStartToken += resets;
  menu.isIdle = isIdle;
  menu.loaded();
  await started;
  expect(log).toEqual([]);
});

test('it starts without the art, and waits on without a level', async () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  const preloadWorldUiAssets = () => Promise.reject(new Error('offline'));
  const { demo, log } = createMenu({ preloadWorldUiAssets });
  await demo.start();
  // The one entry is the game: the failed preload skips the art.
  expect(log).toHaveLength(1);
  expect(warn).toHaveBeenCalledOnce();
  warn.mockRestore();

  const empty = createMenu({ campaignWorlds: () => [] });
  await empty.demo.start();
  expect(empty.log).toEqual(['wait']);
});

test('the menu stays when the demo could not start', async () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  const { demo, menu, log } = createMenu({
    startGame() {
      throw new Error('no WebGL');
    },
    // Would show up in the log if the menu were hidden in spite of the error.
    hideStartScreen: () => log.push('hidden'),
  });
  const started = demo.start();
  menu.loaded();
  await started;
  expect(log).toEqual(['art']);
  expect(warn).toHaveBeenCalledOnce();
  warn.mockRestore();
});

test('a lost game goes on with another level, unless the player has ended the demo', async () => {
  const { demo, runMode, menu, log } = createMenu();
  // Set by hand, since the startGame of this menu only writes to the log.
  runMode.demo = true;
  let restarted = demo.restartLevel(3);
  menu.loaded();
  await restarted;
  // Taking the entries out empties the log for the next part. 'piece true' shows that the game was
  // running before the piece came.
  expect(log.splice(0)).toEqual(['art', 'music', 'piece true']);

  restarted = demo.restartLevel(3);
  // Raises the token and ends demo mode while the world still loads. Without showMenu it logs
  // nothing itself.
  demo.stop({ showMenu: false });
  menu.loaded();
  await restarted;
  expect(log).toEqual([]);
  expect(runMode).toMatchObject({ demo: false, running: false });

  // No level means a plain stop, which opens the menu with its music.
  await demo.restartLevel(null);
  expect(log).toEqual(['menu true']);
});

/** A page that sends presses; each answers whether it got through to the page. */
function createExit() {
  // Has to come before setTimeout is passed on below, so that the session gets the fake one.
  vi.useFakeTimers();
  const document = new EventTarget() as Document;
  // Switches the listening off, as the session expects of its owner. It may name exit before it
  // exists, because it runs only later.
  const stopDemo = vi.fn(() => exit.setActive(false));
  const exit = createDemoExitInputSession({
    document,
    startTimeout: setTimeout as never,
    cancelTimeout: (timer) => clearTimeout(timer ?? undefined),
    unlockAudio() {},
    stopDemo,
  });
  function press(type: string, { onNotice = false, detail = 1 } = {}): boolean {
    const event = new Event(type, { cancelable: true });
    // Own properties hide the built-in target, which would be the document itself. A detail of 1
    // marks a click made by a pointer.
    Object.defineProperties(event, {
      target: { value: { closest: () => (onNotice ? {} : null) } },
      detail: { value: detail },
    });
    return document.dispatchEvent(event);
  }
  return { exit, press, stopDemo };
}

test('any press ends the demo and does nothing else', () => {
  const { exit, press, stopDemo } = createExit();
  expect(press('keydown')).toBe(true);
  exit.setActive(true);
  expect(press('click', { onNotice: true })).toBe(true);
  expect(stopDemo).not.toHaveBeenCalled();
  expect(press('keydown')).toBe(false);
  expect(stopDemo).toHaveBeenCalledOnce();
  // A key spends no press, so nothing is held back after it.
  expect(press('keydown')).toBe(true);
});

test('the click of that press is not for the menu, the next one is', () => {
  const { exit, press, stopDemo } = createExit();
  exit.setActive(true);
  const tap = () => ['pointerdown', 'touchstart', 'click'].map((type) => press(type));
  // The pointerdown ends the demo; the touch and the click are swallowed by what it left behind.
  // That click also lifts the block, so the second tap gets through whole.
  expect(tap()).toEqual([false, false, false]);
  expect(tap()).toEqual([true, true, true]);
  expect(stopDemo).toHaveBeenCalledOnce();
});

test('it ends by itself, but only once', () => {
  const { exit, stopDemo } = createExit();
  expect(exit.armAutoExit(30_000)).toBe(false);
  exit.setActive(true);
  expect(exit.armAutoExit(30_000)).toBe(true);
  vi.advanceTimersByTime(30_000);
  expect(stopDemo).toHaveBeenCalledOnce();
  expect(exit.autoExitArmed).toBe(false);

  // The exit has switched the listening off, and arming would be refused without this.
  exit.setActive(true);
  exit.armAutoExit(30_000);
  exit.release();
  vi.advanceTimersByTime(30_000);
  // Still the one call from before: release has cancelled the second timer.
  expect(stopDemo).toHaveBeenCalledOnce();
  vi.useRealTimers();
});
