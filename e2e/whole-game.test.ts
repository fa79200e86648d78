/*
 * Loads the page once with a bench script injected, then checks three things about the runtime:
 * that no port of the player's game is undefined, that a second game for a bot can run next to it,
 * and that disposal leaves nothing registered. The tests share one `page`, opened in `beforeAll`,
 * so state carries over from one to the next. The last test disposes of the player's runtime, so a
 * test that needs that runtime has to come before it.
 */
import type { Page } from 'playwright-core';
import { beforeAll, expect, test } from 'vitest';
import type { RuntimeHandle } from '../app/scripts/app/page-runtime';
import { PORT_NAMES } from '../app/scripts/app/ports/port-names.fixture';
import { useBrowser } from './browser.fixture';
import { bundleFixture } from './bundle.fixture';
import { enterMenu, PATIENCE, SLOW_TEST_MS, SMALL_WINDOW, untilPieceFalls } from './played-game.fixture';
import type { RuntimeBench } from './runtime.fixture';

declare global {
  interface Window {
    runtimeBench: RuntimeBench;
    bot: Awaited<ReturnType<RuntimeBench['createBotEnvironment']>> & {
      handle: RuntimeHandle;
      pieces: Set<unknown>;
    };
  }
}

const openGame = useBrowser();
let page: Page;
let errors: string[];

beforeAll(async () => {
  const content = await bundleFixture('runtime.fixture.ts');
  ({ page, errors } = await openGame(SMALL_WINDOW, '', (context) => context.addInitScript({ content })));
  await enterMenu(page);
}, SLOW_TEST_MS);

/** The ports that nothing stands behind. */
const missingPorts = (of: 'player' | 'bot') =>
  page.evaluate(
    ([names, owner]) => {
      // The bot's environment brings a window object of its own, and its game hangs there instead
      // of on the real window.
      const { game } = (owner === 'bot' ? window.bot.window : window).QuorravelTest;
      return names.filter((name) => {
        try {
          return game[name as keyof typeof game] === undefined;
        } catch {
          // A port may throw when it is read. That counts as missing too, so one bad port is
          // listed by name and doesn't end the whole check.
          return true;
        }
      });
    },
    [PORT_NAMES, of] as const,
  );

test('every port of the whole game stands', async () => {
  // With an empty or shortened name list the next check would pass without having looked at much.
  expect(PORT_NAMES.length).toBeGreaterThan(1200);
  expect(await missingPorts('player')).toEqual([]);
});

test('a bot plays a game of its own beside it, and leaves nothing behind', {
  timeout: SLOW_TEST_MS,
}, async () => {
  await page.evaluate(async () => {
    const buttons = Array.from({ length: 17 }, () => ({ pressed: false }));
    const pad = { id: 'Pad', index: 0, connected: true, mapping: 'standard', buttons, axes: [0, 0, 0, 0] };
    // The fake pad is in place before the bot's runtime is created, so both games could find it.
    // The check on controllers below relies on that.
    navigator.getGamepads = () => [pad as unknown as Gamepad];
    const environment = await window.runtimeBench.createBotEnvironment();
    const handle = await window.QuorravelTest.createRuntime(environment.overrides);
    // Kept on the window because each `evaluate` is a separate call, and a live handle can't be
    // passed back to the test.
    window.bot = { ...environment, handle, pieces: new Set() };
  });
  expect(await page.evaluate(() => window.bot.handle.botRunner)).toBe(true);
  expect(await missingPorts('bot')).toEqual([]);

  const playedPieces = () =>
    page.evaluate(() => {
      const { game } = window.bot.window.QuorravelTest;
      const { current } = game._gameBoard;
      // There may be no current piece at the moment of a poll. The set counts distinct objects, so
      // a piece that two polls meet counts once.
      if (current) {
        window.bot.pieces.add(current);
        game.startFastDrop();
      }
      return window.bot.pieces.size;
    });
  await page.evaluate(() => {
    const { game } = window.bot.window.QuorravelTest;
    game._languagePreferences.tipsEnabled = false;
    // `void` lets the call return at once instead of waiting for the launch to finish.
    void game._launchPreparedGameplay({ startLevel: 1, options: { skipIntro: true } });
  });
  await expect.poll(playedPieces, PATIENCE).toBeGreaterThan(3);
  const hasController = (of: 'player' | 'bot') =>
    page.evaluate((owner) => {
      const { game } = (owner === 'bot' ? window.bot.window : window).QuorravelTest;
      return game._controllerInputState.connected;
    }, of);
  expect([await hasController('player'), await hasController('bot')]).toEqual([true, false]);

  // The order matters: what is left can only be judged once the runtime has been disposed of.
  await page.evaluate(() => window.bot.handle.dispose());
  expect(await page.evaluate(() => window.bot.leftAtEnd())).toEqual([]);
});

test('the player can leave at any time without a timer, a frame or a listener left', {
  timeout: SLOW_TEST_MS,
}, async () => {
  const launch = (skipIntro: boolean) =>
    page.evaluate((skip) => {
      const { game } = window.QuorravelTest;
      // Tips are on just for the launch that keeps its intro. That is the one expected to stop at
      // the controls overlay.
      game._languagePreferences.tipsEnabled = !skip;
      void game._launchPreparedGameplay({ startLevel: 1, options: { skipIntro: skip } });
    }, skipIntro);
  await launch(true);
  await untilPieceFalls(page);
  await page.evaluate(() => window.QuorravelTest.game.showStartScreen());
  await launch(false);
  await page.waitForSelector('#controls-intro-overlay.active', PATIENCE);

  // Disposal hits the game while its intro is still open, after an earlier game was left for the
  // menu.
  await page.evaluate(() => window.QuorravelTest.dispose());
  // Polled, so that something which ends shortly after the disposal isn't counted as left.
  await expect.poll(() => page.evaluate(() => window.runtimeBench.ledger.left())).toEqual([]);
  expect(errors).toEqual([]);
});
