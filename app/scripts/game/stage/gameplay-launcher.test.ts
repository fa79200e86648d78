/*
 * Runs the real launcher together with the real transition controller on fake timers, with the
 * world's art and the game's start replaced by short waits and a log. The first group checks when
 * the loading cover shows, whom it obeys and how long it stays. The second checks how a launch
 * ends: in a game, in nothing, or in an error. The exact times add up from the waits set in the
 * bench, so a change to one of those shifts the expected steps.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { createGameplayLauncher, type GameplayLaunchRequest } from './gameplay-launcher';
import { createGameplayTransitionController } from './gameplay-transition';
import { createStagePage } from './stage-page.fixture';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const wait = (ms: number) => new Promise<void>((done) => setTimeout(done, ms));

function bench() {
  const page = createStagePage();
  const window = Object.assign(new EventTarget(), { performance });
  const transition = createGameplayTransitionController({
    document: page.document,
    window: window as never,
    startTimeout: (run, delay) => Number(setTimeout(run, delay)),
    cancelTimeout: (timer) => clearTimeout(timer ?? undefined),
    translate: (key) => key,
  });
  const log: string[] = [];
  /** What the test may change. */
  const game = {
    artMs: 100,
    playable: true,
    // Tests replace these members after the launcher is built, which works because the launcher's
    // deps below call them through this object.
    prepare: () => wait(0),
    resize() {},
    gate: null as PromiseLike<unknown> | null | undefined,
  };
  const launcher = createGameplayLauncher({
    transition,
    worldUi: {
      beginLevel: (world) => world,
      preloadAssets: () => wait(game.artMs),
      prepareForDisplay: () => game.prepare(),
      nextPaint: () => wait(16),
    },
    translate: (key) => key,
    canPlayVersus: () => game.playable,
    isMatchPlayed: () => false,
    startGame(_world, level, { versusStartGate }) {
      log.push(`start ${level}`);
      // Keeps the promise that holds back the first piece. It stays undefined in a game that is no
      // match.
      game.gate = versusStartGate;
      return `game ${level}`;
    },
    hideStartScreen: () => void log.push('hide menu'),
    onResize: () => game.resize(),
    isBotRunner: () => false,
    // With no renderer the first frame is skipped, so no test needs 3D.
    getRenderer: () => null,
    tellNoGraphics() {},
    scene: {} as never,
    camera: {} as never,
    console: { warn: (message: string) => void log.push(message) },
  });
  const cover = () => page.find('#gameplay-transition-loader');
  // False means that a listener called preventDefault, so the cover has swallowed the key.
  const press = () => window.dispatchEvent(new Event('keydown', { cancelable: true }));
  const launch = async (request: GameplayLaunchRequest) => {
    const result = await launcher.launch(request);
    // A launch that rejects writes no "done" line.
    log.push(`done ${result}`);
  };
  return { page, transition, game, log, cover, press, launch, stageLine: () => cover()?.textContent };
}

describe('the loading cover', () => {
  it('never shows for a quick start', async () => {
    const { launch, cover, log, press } = bench();
    void launch({ startLevel: 3 });
    expect(cover().className).toBe('');
    // About 100 ms of art and two paints of 16 ms make roughly 133 ms, well under the 500 ms after
    // which the cover would show.
    await vi.advanceTimersByTimeAsync(140);
    expect(press()).toBe(true);
    expect(cover()).toBeNull();
    expect(log).toEqual(['start 3', 'hide menu', 'done game 3']);
  });

  it('hides a slow one, keeps the keys from everybody, and says when it is ready', async () => {
    const { launch, cover, press, game, stageLine, log } = bench();
    game.artMs = 900;
    void launch({});
    // One millisecond before the default delay the cover is mounted but not active, and keys still
    // pass.
    await vi.advanceTimersByTimeAsync(499);
    expect([cover().className, press()]).toEqual(['', true]);
    await vi.advanceTimersByTimeAsync(1);
    expect([cover().className, press()]).toEqual(['active', false]);
    expect(stageLine()).toContain('loading.assets');
    // The art ends at about 901 ms, and two paints later, near 933 ms, the board is ready.
    await vi.advanceTimersByTimeAsync(402);
    expect(stageLine()).toContain('loading.board');
    await vi.advanceTimersByTimeAsync(32);
    expect(stageLine()).toContain('loading.ready');
    // The ready stage stays for about 110 ms more. The minimum time on screen plays no part here,
    // as the cover has been up since 500 ms.
    await vi.advanceTimersByTimeAsync(107);
    expect(cover()).not.toBeNull();
    await vi.advanceTimersByTimeAsync(5);
    expect([cover(), press()]).toEqual([null, true]);
    expect(log.at(-1)).toBe('done game 1');
  });

  it('leaves the keys to a sign-in that stands before it', () => {
    const { page, transition, press } = bench();
    transition.begin('', { delayMs: 0 });
    expect(press()).toBe(false);
    // Typing must reach the sign-in form, though the cover is still active.
    page.document.body.insertAdjacentHTML('beforeend', '<div id="auth-modal" class="active"></div>');
    expect(press()).toBe(true);
  });

  it('stays long enough to be read', async () => {
    const { transition, cover } = bench();
    const token = transition.begin('', { delayMs: 0 });
    void transition.finish(token);
    // A cover that has shown stays for 360 ms, even when it is finished at once.
    await vi.advanceTimersByTimeAsync(359);
    expect(cover().className).toBe('active');
    await vi.advanceTimersByTimeAsync(1);
    expect(cover()).toBeNull();
  });

  it('obeys only its latest owner', async () => {
    const { transition, cover } = bench();
    const old = transition.begin('old', { delayMs: 0 });
    // This end is still pending when the new owner takes over. It must settle all the same, or the
    // await below would hang.
    const oldEnd = transition.finish(old);
    transition.begin('new', { delayMs: 0 });
    transition.cancel(old);
    transition.setStage(old, 'old stage');
    await vi.advanceTimersByTimeAsync(1000);
    await oldEnd;
    expect(cover().textContent).toContain('new');
    expect(cover().textContent).not.toContain('old');
    // Without a token, cancel removes the cover whoever owns it.
    transition.cancel();
    expect(cover()).toBeNull();
  });
});

describe('a launch', () => {
  it('gives way to a later one and to a cancel', async () => {
    const { launch, log, transition } = bench();
    void launch({ startLevel: 1 });
    await vi.advanceTimersByTimeAsync(50);
    void launch({ startLevel: 2 });
    await vi.advanceTimersByTimeAsync(1000);
    // The first launch notices that it is outdated when its art arrives at 100 ms, so it ends
    // before the second, begun at 50 ms, starts its game. It never reaches startGame.
    expect(log).toEqual(['done undefined', 'start 2', 'hide menu', 'done game 2']);
    log.length = 0;
    void launch({});
    transition.cancel();
    await vi.advanceTimersByTimeAsync(1000);
    expect(log).toEqual(['done undefined']);
  });

  it('goes on without art that fails', async () => {
    const { launch, log, game } = bench();
    game.prepare = () => Promise.reject(new Error('no art'));
    void launch({});
    await vi.advanceTimersByTimeAsync(1000);
    expect(log[0]).toBe('Level preparation continued with an asset fallback');
    expect(log.at(-1)).toBe('done game 1');
  });

  it('ends quietly when the match was withdrawn meanwhile', async () => {
    const { launch, log, game, cover } = bench();
    game.playable = false;
    // The challenge id is what makes the launcher ask whether the match can still be played. It
    // asks after the art and one paint, just before the start.
    void launch({ options: { versus: true, versusChallengeId: 'c1' }, preparedUi: wait(10) });
    await vi.advanceTimersByTimeAsync(100);
    expect(log).toEqual(['done undefined']);
    expect(cover()).toBeNull();
  });

  it('holds back the first piece of a match until the cover has gone', async () => {
    const { launch, game, cover } = bench();
    // A marker that differs from null, because null is the result hoped for: no cover left when
    // the gate opens.
    let coverAtOpening: unknown = 'closed';
    void launch({ options: { coop: true }, loaderDelayMs: 0 });
    await vi.advanceTimersByTimeAsync(120);
    void game.gate?.then(() => (coverAtOpening = cover()));
    // The game started at about 117 ms, but the cover has shown since 0 and stays until at least
    // 360 ms. At 320 ms the gate is therefore still closed.
    await vi.advanceTimersByTimeAsync(200);
    expect(coverAtOpening).toBe('closed');
    await vi.advanceTimersByTimeAsync(200);
    expect(coverAtOpening).toBeNull();
  });

  it('lets the match begin and the cover go when a step after the start fails', async () => {
    const { launch, game, cover } = bench();
    game.resize = () => {
      throw new Error('no layout');
    };
    // The expectation is attached before the timers move, so the rejection is never unhandled.
    const launched = expect(launch({ options: { versus: true }, loaderDelayMs: 0 })).rejects.toThrow(
      'no layout',
    );
    await vi.advanceTimersByTimeAsync(500);
    await launched;
    // Would hang if the failing step had kept the gate shut.
    await game.gate;
    expect(cover()).toBeNull();
  });
});
