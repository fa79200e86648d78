import type { Page } from 'playwright-core';
import type { ShownGame } from '../app/scripts/app/page-runtime';
import { PATIENCE, type WindowOptions } from './page.fixture';

declare global {
  interface Window {
    QuorravelTest: ShownGame;
  }
}

/** A small, calm picture is drawn fast, and the game's surface is the same at every size. */
export const SMALL_WINDOW: WindowOptions = {
  viewport: { width: 480, height: 270 },
  deviceScaleFactor: 0.25,
  reducedMotion: 'reduce',
  isUnseen: true,
};

export { PATIENCE };
/** For a test that waits for many states. */
export const SLOW_TEST_MS = 400_000;

/** An init script: the page's chance starts from a seed. */
export function seedChance(seed: number): void {
  let state = seed;
  Math.random = () => {
    state = (state * 16807) % 2147483647;
    return (state - 1) / 2147483646;
  };
}

/** Waits for the title and passes it. */
export async function enterMenu(page: Page): Promise<void> {
  await page.waitForFunction(
    () => window.QuorravelTest && !window.QuorravelTest.game._bootPreloadIsActive(),
    null,
    PATIENCE,
  );
  // A menu that is left alone for five seconds moves on to its show, and a test may be that slow.
  await page.evaluate(() => void setInterval(() => window.QuorravelTest?.game._menuAttractor.stop(), 1000));
  await page.keyboard.press('a');
  await page.waitForSelector('#start-screen:not(.splash)', PATIENCE);
}

/** Opens the layer behind PLAY, then the mode of that number. */
export async function chooseMode(page: Page, key: string): Promise<void> {
  // The menu comes back from a game as it was left.
  if (!(await page.locator('.play-modes-open').count())) await page.keyboard.press('1');
  await page.waitForFunction(
    () =>
      document.querySelector('#start-menu .selected[data-menu-layer]') &&
      !document.querySelector('.sim-item[style*="transition-delay"]'),
    null,
    PATIENCE,
  );
  await page.keyboard.press(key);
}

/** Starts the chosen level of the campaign map. In practice, its world first shows its levels. */
export async function startFromMap(page: Page): Promise<void> {
  await page.waitForSelector('#start-screen.campaign-worlds-open', PATIENCE);
  // Until its pictures are there, the map only takes back keys.
  await page.waitForFunction(() => !document.querySelector('.is-loading-art'), null, PATIENCE);
  await page.keyboard.press('Enter');
  const shown = await page.waitForFunction(
    () => {
      if (document.querySelector('.practice-world-popover:popover-open')) return 'levels';
      return document.querySelector('#start-screen.campaign-worlds-open') ? null : 'game';
    },
    null,
    PATIENCE,
  );
  if ((await shown.jsonValue()) === 'levels') await page.keyboard.press('Enter');
}

/** What waits for a key before the first piece. */
const HINTS = [
  '#creator-level-hint-overlay.active',
  '#controls-intro-overlay.active',
  '#special-intro-overlay.active',
  '.inferno-intro-overlay',
];

/** Passes the hints that ask for a key, until a piece falls. */
export async function untilPieceFalls(page: Page): Promise<void> {
  for (;;) {
    const shown = await page.waitForFunction(
      (hints) => {
        const { _runMode: mode, _gameBoard: board } = window.QuorravelTest.game;
        if (document.querySelector(hints)) return 'hint';
        // A game may already run behind the loading cover, which keeps every key from it.
        if (document.querySelector('#gameplay-transition-loader.active')) return null;
        return mode.running && !mode.paused && board.current ? 'piece' : null;
      },
      HINTS.join(),
      PATIENCE,
    );
    if ((await shown.jsonValue()) === 'piece') break;
    await page.keyboard.press('Enter');
  }
  const height = await page.evaluate(() => window.QuorravelTest.game._gameBoard.current?.vy ?? 0);
  await page.waitForFunction(
    (from) => (window.QuorravelTest.game._gameBoard.current?.vy ?? from) < from,
    height,
    PATIENCE,
  );
}
