import {
  type Browser,
  type BrowserContext,
  type BrowserContextOptions,
  chromium,
  type Locator,
  type Page,
} from 'playwright-core';
import { findChromium } from '../tools/chromium.ts';

/** A page of the game with everything that went wrong in it. */
export interface GamePage {
  page: Page;
  /** Errors that the page threw or wrote to the console. */
  errors: string[];
}

/** Every wait ends with the state that it is for. Only a broken game lets it run out. */
export const PATIENCE = { timeout: 90_000 };

export const FULL_WINDOW = { viewport: { width: 1920, height: 1080 } };

/** A service that is away or just going, or a machine without a network, is no fault of the page's. */
const NO_CONNECTION =
  /ERR_(CONNECTION_|SOCKET_NOT_CONNECTED|EMPTY_RESPONSE|INTERNET_DISCONNECTED|NETWORK_CHANGED)|closed before receiving a handshake/;

export function launchBrowser(flags: readonly string[] = []): Promise<Browser> {
  return chromium.launch({
    executablePath: findChromium(),
    args: [
      '--no-sandbox',
      '--use-angle=swiftshader',
      '--enable-unsafe-swiftshader',
      // A page that is put together by an emulated graphics card is many times slower.
      '--disable-gpu-compositing',
      '--mute-audio',
      ...flags,
    ],
  });
}

export interface WindowOptions extends BrowserContextOptions {
  /** Nobody looks: scenes, shaders and textures are made as ever, but no triangle is filled. */
  isUnseen?: boolean;
}

/** An init script. Filling triangles in software costs twice as much as all the rest of a page. */
export function fillNothing(): void {
  for (const call of ['clear', 'drawArrays', 'drawElements', 'drawElementsInstanced'] as const) {
    WebGL2RenderingContext.prototype[call] = () => {};
  }
}

/** A browser profile of its own. */
export async function openProfile(
  browser: Browser,
  { isUnseen, ...options }: WindowOptions,
): Promise<BrowserContext> {
  const context = await browser.newContext(options);
  context.setDefaultTimeout(PATIENCE.timeout);
  if (isUnseen) await context.addInitScript(fillNothing);
  return context;
}

/** Keeps the files of that pattern from the context's pages until the function that it answers is called. */
export async function holdBack(context: BrowserContext, files: string): Promise<() => void> {
  let letThrough = () => {};
  const freed = new Promise<void>((resolve) => {
    letThrough = resolve;
  });
  await context.route(files, (route) => freed.then(() => route.continue()));
  return letThrough;
}

interface DoubleClick {
  apartMs?: number;
  /** From the button's left edge; its middle when none is given. */
  x?: number;
  /** How far the second click lies to the right of the first. */
  aside?: number;
}

/** The browser is told when each press happened, so that a busy machine doesn't pull the two apart. */
export async function doubleClick(
  button: Locator,
  { apartMs = 100, x, aside = 0 }: DoubleClick = {},
): Promise<void> {
  await button.click({ trial: true });
  const box = (await button.boundingBox())!;
  const page = button.page();
  const input = await page.context().newCDPSession(page);
  const start = Date.now() / 1000;
  for (const second of [0, 1]) {
    const press = {
      x: box.x + (x ?? box.width / 2) + second * aside,
      y: box.y + box.height / 2,
      button: 'left',
      clickCount: 1 + second,
      timestamp: start + (second * apartMs) / 1000,
    } as const;
    await input.send('Input.dispatchMouseEvent', { type: 'mousePressed', ...press });
    await input.send('Input.dispatchMouseEvent', { type: 'mouseReleased', ...press });
  }
  await input.detach();
}

/** Enter, as quickly as a hand that presses too often. */
export async function pressTwice(page: Page, apartMs = 100): Promise<void> {
  const input = await page.context().newCDPSession(page);
  const enter = { key: 'Enter', code: 'Enter', windowsVirtualKeyCode: 13, text: '\r' };
  const start = Date.now() / 1000;
  for (const after of [0, apartMs / 1000]) {
    await input.send('Input.dispatchKeyEvent', { type: 'keyDown', ...enter, timestamp: start + after });
    await input.send('Input.dispatchKeyEvent', { type: 'keyUp', ...enter, timestamp: start + after });
  }
  await input.detach();
}

export async function openPage(context: BrowserContext, address: string): Promise<GamePage> {
  const page = await context.newPage();
  const errors: string[] = [];
  page.on('pageerror', (error) => errors.push(String(error.stack ?? error)));
  page.on('console', (message) => {
    if (message.type() !== 'error' || NO_CONNECTION.test(message.text())) return;
    errors.push(`${message.text()} (${message.location().url})`);
  });
  await page.goto(address);
  return { page, errors };
}

/** Runs in the page: how far below the top of its box a text begins. Less than 0 cuts the accents on capitals. */
export function roomForAccents(text: Element): number {
  const letters = document.createRange();
  letters.selectNodeContents(text);
  return letters.getBoundingClientRect().top - text.getBoundingClientRect().top;
}
