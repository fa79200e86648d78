import {
  type Browser,
  type BrowserContext,
  type BrowserContextOptions,
  chromium,
  type Page,
} from 'playwright-core';
import { afterAll, beforeAll, inject } from 'vitest';
import { findChromium } from '../tools/chromium.mjs';

/** A page of the game with everything that went wrong in it. */
export interface GamePage {
  page: Page;
  /** Errors that the page threw or wrote to the console. */
  errors: string[];
}

/** Starts a browser for the tests of a file and gives back the way to open the game in it. */
export function useBrowser() {
  let browser: Browser;

  beforeAll(async () => {
    browser = await chromium.launch({
      executablePath: findChromium(),
      args: [
        '--no-sandbox',
        '--use-angle=swiftshader',
        '--enable-unsafe-swiftshader',
        // A page that is put together by an emulated graphics card is many times slower.
        '--disable-gpu-compositing',
        '--mute-audio',
      ],
    });
  });
  afterAll(() => browser?.close());

  return async function openGame(
    options: BrowserContextOptions = {},
    path = '',
    prepare?: (context: BrowserContext) => Promise<unknown>,
  ): Promise<GamePage> {
    const context = await browser.newContext({ viewport: { width: 1920, height: 1080 }, ...options });
    await prepare?.(context);
    const page = await context.newPage();
    const errors: string[] = [];
    page.on('pageerror', (error) => errors.push(String(error.stack ?? error)));
    page.on('console', (message) => {
      // The game is tested without its backend.
      if (message.type() !== 'error' || message.text().includes('ERR_CONNECTION_REFUSED')) return;
      errors.push(`${message.text()} (${message.location().url})`);
    });
    await page.goto(inject('address') + path);
    return { page, errors };
  };
}
