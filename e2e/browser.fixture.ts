import type { Browser, BrowserContext } from 'playwright-core';
import { afterAll, beforeAll, inject } from 'vitest';
import {
  FULL_WINDOW,
  type GamePage,
  launchBrowser,
  openPage,
  openProfile,
  type WindowOptions,
} from './page.fixture';

export type { GamePage };

/** Starts a browser for the tests of a file and gives back the way to open the game in it, without a service. */
export function useBrowser() {
  let browser: Browser;

  beforeAll(async () => {
    browser = await launchBrowser();
  });
  afterAll(() => browser?.close());

  return async function openGame(
    options: WindowOptions = {},
    path = '',
    prepare?: (context: BrowserContext) => Promise<unknown>,
  ): Promise<GamePage> {
    const context = await openProfile(browser, { ...FULL_WINDOW, ...options });
    await prepare?.(context);
    return openPage(context, inject('address') + path);
  };
}
