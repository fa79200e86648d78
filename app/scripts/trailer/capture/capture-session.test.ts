/*
 * Drives the capture session on a fake clock and compares a log of what it did. In the log,
 * numbers are the global levels of scenes set up, and words are the tour, the stop and the cancel.
 * Each test builds its own session through bench() and overrides just the dependencies it is
 * about, so times can be reckoned to the millisecond.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createTrailerCaptureSession, type TrailerCaptureSessionDeps } from './capture-session';
import { planScenes } from './scene-plan';

/**
 * One world per argument, with ids counted from 1.
 */
const worlds = (...levelCounts: number[]) =>
  levelCounts.map((levelCount, index) => ({ id: index + 1, name: '', levelCount }));
/**
 * Doesn't settle, so only a time limit gets the session past it.
 */
const never = () => new Promise<never>(() => {});

function bench(changes: Partial<TrailerCaptureSessionDeps> = {}) {
  const log: (string | number)[] = [];
  const deps: TrailerCaptureSessionDeps = {
    startTimeout: (callback, ms) => Number(setTimeout(callback, ms)),
    cancelTimeout: (timer) => clearTimeout(Number(timer)),
    sceneDurationMs: 5000,
    levelsPerWorld: 8,
    worldDefinitions: [{ key: 'forest' }, { key: 'desert' }],
    campaignMapWorlds: () => worlds(8, 8),
    preferredLevelOffset: () => 0,
    canStart: () => true,
    loadBoardSetup: async () => {},
    preloadWorldUiAssets: async () => {},
    prepareWorldUiForDisplay: async () => {},
    loopScenes: () => false,
    assetTimeouts: () => null,
    onStage() {},
    sceneTransitionBusy: () => false,
    playMenuTour: async () => true,
    finishTour: async () => void log.push('tour'),
    beforeScene() {},
    setupScene: ({ globalLevel }) => void log.push(globalLevel),
    onStart: () => false,
    onCancel: () => void log.push('cancel'),
    // Cancels the session as the interface demands, so a stop logs 'stop' and then 'cancel', while
    // a plain cancel logs 'cancel' alone.
    stopGameplayDemo() {
      log.push('stop');
      session.cancel();
    },
    // Reports the start at once, so the first scene follows without a game.
    launchFirstScene: (_, { onStarted }) => onStarted(),
    ...changes,
  };
  const session = createTrailerCaptureSession(deps);
  return { session, deps, log };
}

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

test('plans a level in each defined world, and never one of the next world', () => {
  // The desert has three levels, so offset 6 is held to its last one: 8 + 3 = 11, not 15. The
  // forest reports none and still gets 1 + 6 = 7. The third world has no definition and gets no
  // scene.
  const { deps } = bench({ campaignMapWorlds: () => worlds(0, 3, 1), preferredLevelOffset: () => 6 });
  expect(planScenes(deps)).toMatchObject([
    { worldKey: 'forest', globalLevel: 7 },
    { worldKey: 'desert', globalLevel: 11 },
  ]);
});

test('cuts after five seconds but not into a busy scene, and ends with the tour', async () => {
  let isBusy = true;
  const { session, log } = bench({ sceneTransitionBusy: () => isBusy });
  // Two starts at the same moment make one capture; a second would log its scenes too.
  await Promise.all([session.start(), session.start()]);
  // The cut is due at 5000, finds the scene busy, and is tried again at 5180 and 5360. At 5200 the
  // first scene still stands; 160 later the second begins, and it lasts its full 5000.
  await vi.advanceTimersByTimeAsync(5200);
  expect(log).toEqual([1]);
  isBusy = false;
  await vi.advanceTimersByTimeAsync(160 + 4999);
  expect(log).toEqual([1, 9]);
  await vi.advanceTimersByTimeAsync(1);
  expect(log).toEqual([1, 9, 'tour', 'cancel']);
  expect(session.active).toBe(false);
});

test('a presentation loops, even when no picture ever arrives', async () => {
  const { session, log } = bench({
    loopScenes: () => true,
    assetTimeouts: () => ({ initialPreloadMs: 4500, scenePreloadMs: 3000, scenePrepareMs: 3000 }),
    preloadWorldUiAssets: never,
  });
  void session.start();
  // 4500 for the first load of all worlds, 3000 for the first scene's preload, then 3000 before
  // each of three scenes and 5000 for each of the two that play out.
  await vi.advanceTimersByTimeAsync(4500 + 3000 + 3 * 3000 + 2 * 5000);
  expect(log).toEqual([1, 9, 1]);
  session.cancel();
  expect(vi.getTimerCount()).toBe(0);
});

// In the second case the cancel releases the wait, so the walk still answers `true`; the launch
// must not follow even then.
test.each<[string, Partial<TrailerCaptureSessionDeps>]>([
  ['the board setup loads', { loadBoardSetup: () => new Promise((loaded) => setTimeout(loaded, 200)) }],
  ['it walks the menu', { playMenuTour: ({ wait }) => wait(60_000).then(() => true) }],
])('launches nothing when it is cancelled while %s', async (_, changes) => {
  const launchFirstScene = vi.fn();
  const { session } = bench({ ...changes, launchFirstScene });
  const started = session.start();
  await vi.advanceTimersByTimeAsync(100);
  session.cancel();
  await vi.advanceTimersByTimeAsync(100);
  await started;
  expect(launchFirstScene).not.toHaveBeenCalled();
  expect(vi.getTimerCount()).toBe(0);
});

// The last column lists the scenes logged before the failure: none when the walk fails, both when
// the tour does.
test.each<[string, Partial<TrailerCaptureSessionDeps>, unknown[]]>([
  ['the walk through the menu', { playMenuTour: async () => false }, []],
  ['the tour', { finishTour: () => Promise.reject(new Error('No lobby')) }, [1, 9]],
])('goes back to the menu when %s fails', async (_, changes, scenes) => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const { session, log } = bench(changes);
  await session.start();
  await vi.runAllTimersAsync();
  expect(log).toEqual([...scenes, 'stop', 'cancel']);
});
