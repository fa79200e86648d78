import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type BootSequenceDeps, createBootSequence, type LoadProgress } from './boot-sequence';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

function setup(changes: Partial<BootSequenceDeps> = {}) {
  const calls: string[] = [];
  const percents: number[] = [];
  // Serves as the page: removing the loading screen deletes its id, so a size of 0 means that it
  // has gone.
  const elements = new Set(['loading-screen']);
  const say = (name: string) => () => void calls.push(name);
  // Reports 2 of 4 and then 1 of 4. The step back is deliberate, as it would lower the bar if
  // progress weren't kept at its highest value.
  const load = async (onProgress: LoadProgress) => {
    onProgress(2, 4);
    onProgress(1, 4);
  };
  const window = new EventTarget();
  const deps: BootSequenceDeps = {
    window: window as BootSequenceDeps['window'],
    document: {
      getElementById: (id: string) => (elements.has(id) ? { remove: () => elements.delete(id) } : null),
      querySelector: () => null,
      documentElement: { classList: { remove: say('show page') } },
    } as unknown as Document,
    startTimeout: (run, delay) => setTimeout(run, delay) as unknown as number,
    cancelTimeout: (timer) => clearTimeout(timer ?? undefined),
    startInterval: (run, period) => setInterval(run, period) as unknown as number,
    cancelInterval: (timer) => clearInterval(timer ?? undefined),
    // Never runs its callback, so work put off to the next frame doesn't happen in these tests.
    requestFrame: () => 0,
    console: { error: say('log failure') },
    title: null,
    leaveTitle: say('leave title'),
    isMobile: () => false,
    isDesktop: () => false,
    isInRoom: () => false,
    isBotRunner: () => false,
    isRunning: () => false,
    isDesktopSignInPageRequest: () => false,
    openAuthModal: say('sign in'),
    initGoogle: say('google'),
    googleInitialized: () => false,
    applyI18n: say('translate'),
    translate: (key) => key,
    setProgress: (percent) => void percents.push(percent),
    runDesktopUpdate: async () => {},
    loadCampaignData: async () => {},
    preloadBlockTextures: load,
    preloadFixedTextures: load,
    preloadMysteryTextures: load,
    resolveTexturesReady: say('textures ready'),
    initStartCubes: say('cubes'),
    applyLevelConfig: say('level'),
    resetGrid: say('grid'),
    alignBackHeader: () => {},
    applySettings: say('settings'),
    restoreWebSplash: say('splash'),
    preloadMenuAssets: load,
    updateUI: say('hud'),
    releaseGameplayStage: say('release stage'),
    startLoop: say('loop'),
    ...changes,
  };
  return { boot: createBootSequence(deps), calls, percents, elements };
}

test('the bar only rises, and the clock starts when the loading screen has gone', async () => {
  const { boot, calls, percents, elements } = setup();
  const start = boot.start();
  // The loads finish in microtasks without moving the clock, so the wait for the full bar starts
  // at 0 and ends at exactly 300 ms.
  await vi.advanceTimersByTimeAsync(299);
  expect([boot.isPreloadActive(), calls.includes('loop')]).toEqual([true, false]);
  await vi.advanceTimersByTimeAsync(1);
  await start;
  // Comparing with a sorted copy allows repeats, which do occur: the first report sends 4 a second
  // time because its label is new.
  expect(percents).toEqual([...percents].sort((a, b) => a - b));
  expect([percents[0], percents.at(-2), percents.at(-1)]).toEqual([4, 99, 100]);
  expect([elements.size, boot.preloadComplete, boot.isPreloadActive()]).toEqual([0, true, false]);
  expect(calls.slice(-2)).toEqual(['release stage', 'loop']);
});

test.each([
  { departure: null, last: ['release title', 'loop'] },
  { departure: Promise.resolve(), last: ['release title', 'loop', 'leave title'] },
])('behind a title nobody waits for the bar, and the start ends with $last', async ({ departure, last }) => {
  // No timer is advanced here. If the start still waited for the full bar behind a title, the
  // await below would hang.
  const { boot, calls } = setup({ title: { departure, release: () => void calls.push('release title') } });
  await boot.start();
  expect([boot.isPreloadActive(), calls.slice(-last.length)]).toEqual([false, last]);
});

test('one texture that fails keeps neither the levels nor the menu from starting', async () => {
  const { boot, calls } = setup({ preloadBlockTextures: () => Promise.reject(new Error('missing')) });
  boot.start();
  // `start` isn't awaited above, because its wait for the full bar needs the fake clock to move.
  await vi.runAllTimersAsync();
  expect(calls).toEqual(expect.arrayContaining(['textures ready', 'cubes', 'log failure', 'loop']));
});

test('a bot starts without menu work, a phone without anything else', async () => {
  // `expect.unreachable` throws when called, so the start would fail if a bot loaded menu assets.
  const bot = setup({ isBotRunner: () => true, preloadMenuAssets: () => expect.unreachable() });
  bot.boot.start();
  await vi.runAllTimersAsync();
  expect(bot.calls).not.toContain('cubes');
  expect(bot.calls.at(-1)).toBe('loop');

  const phone = setup({ isMobile: () => true });
  await phone.boot.start();
  // The empty list shows that a phone returns before the first percent is sent.
  expect([phone.calls, phone.percents]).toEqual([['translate', 'show page'], []]);
});

test('a disposed start goes no further and leaves no timer', async () => {
  const { boot, calls, elements } = setup({ isDesktopSignInPageRequest: () => true });
  const start = boot.start();
  // At 200 ms the sign-in dialog has opened (120 ms) and its poll is running, but the poll's first
  // tick (370 ms) and the end of the bar's wait (300 ms) are still to come. Disposal thus has an
  // interval and a timeout to cancel.
  await vi.advanceTimersByTimeAsync(200);
  boot.dispose();
  await start;
  expect(vi.getTimerCount()).toBe(0);
  // The loading screen stays on the page, because a disposed start returns before removing it.
  expect([elements.size, calls.includes('loop'), calls.at(-1)]).toEqual([1, false, 'sign in']);
});
