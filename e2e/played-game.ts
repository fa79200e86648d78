import type { Page } from 'playwright-core';
import type { CreateQuorravelRuntime } from '../app/scripts/app/page-runtime';
import type { GamePorts } from '../app/scripts/app/ports/game-ports';

/** What a test build shows of its running game. */
export interface ShownGame {
  game: GamePorts;
  createRuntime: CreateQuorravelRuntime;
  dispose(): void;
}

declare global {
  interface Window {
    QuorravelTest: ShownGame;
  }
}

/** A small picture is drawn faster, and the game's surface is the same at every size. */
export const SMALL_WINDOW = { viewport: { width: 480, height: 270 } };

/** Every wait ends with the state that it is for. Only a broken game lets it run out. */
const PATIENCE = { timeout: 120_000 };

/** Waits for the title and passes it. */
export async function enterMenu(page: Page): Promise<void> {
  await page.waitForFunction(
    () => window.QuorravelTest && !window.QuorravelTest.game._bootPreloadIsActive(),
    null,
    PATIENCE,
  );
  await page.keyboard.press('a');
  await page.waitForSelector('#start-screen:not(.splash)', PATIENCE);
}

/** Opens the layer behind PLAY, then the mode of that number. */
export async function chooseMode(page: Page, key: string): Promise<void> {
  await page.keyboard.press('1');
  await page.waitForFunction(
    () =>
      document.querySelector('.selected')?.getAttribute('data-menu-layer') &&
      !document.querySelector('.sim-item[style*="transition-delay"]'),
    null,
    PATIENCE,
  );
  await page.keyboard.press(key);
}

/** Starts the chosen level of the campaign map. */
export async function startFromMap(page: Page): Promise<void> {
  await page.waitForSelector('#start-screen.campaign-worlds-open', PATIENCE);
  await page.keyboard.press('Enter');
}

const HINTS =
  '#creator-level-hint-overlay.active, #controls-intro-overlay.active, #special-intro-overlay.active';

/** Passes the hints that ask for a key until a piece falls, and answers how far it fell meanwhile. */
export async function untilPieceFalls(page: Page): Promise<number> {
  const height = () =>
    page.evaluate(() => {
      const { _runMode: mode, _gameBoard: board } = window.QuorravelTest.game;
      return mode.running && !mode.paused ? (board.current?.vy ?? null) : null;
    });
  for (;;) {
    const next = await page.waitForFunction(
      (hints) => {
        const { _runMode: mode, _gameBoard: board } = window.QuorravelTest.game;
        if (mode.running && !mode.paused && board.current) return 'piece';
        return document.querySelector(hints) ? 'hint' : null;
      },
      HINTS,
      PATIENCE,
    );
    if ((await next.jsonValue()) === 'piece') break;
    await page.keyboard.press('Enter');
  }
  return (await height()) ?? 0;
}
