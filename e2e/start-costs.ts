import type { BrowserContext, Page } from 'playwright-core';
import { FULL_WINDOW, launchBrowser } from './page.fixture';
import { PATIENCE } from './played-game.fixture';

/** What a start has cost up to some moment. */
export interface StartCost {
  /** From the request for the page. */
  milliseconds: number;
  /** With the scripts that stand in the page itself. */
  scriptBytes: number;
  /** The script files and the page, as they came over the wire. */
  servedBytes: number;
  pictureBytes: number;
}

export interface StartCosts {
  /** Until the loading screen has gone. */
  title: StartCost;
  /** Until the menu stands, for a player who presses a key as soon as he sees the title. */
  menu: StartCost;
}

declare global {
  interface Window {
    startCosts: Partial<StartCosts>;
  }
}

const WARM_STARTS = 3;

/** An init script: takes the figures at the moments at which the title and the menu show. */
export function watchStart(): void {
  function costSoFar(): StartCost {
    const entries = performance.getEntries() as PerformanceResourceTiming[];
    // A file that is used twice has come once.
    const files = [...new Map(entries.map((entry) => [entry.name, entry])).values()];
    const scripts = files.filter(({ name }) => name.endsWith('.js'));
    const pages = files.filter(({ entryType }) => entryType === 'navigation');
    const pictures = files.filter(({ name }) => /\.(png|jpg|webp|svg)$/.test(name));
    const sum = (sizes: number[]) => sizes.reduce((total, size) => total + size, 0);
    return {
      milliseconds: performance.now(),
      scriptBytes: sum([
        ...scripts.map((file) => file.decodedBodySize),
        ...[...document.scripts].map(({ text }) => new Blob([text]).size),
      ]),
      servedBytes: sum([...scripts, ...pages].map((file) => file.encodedBodySize)),
      pictureBytes: sum(pictures.map((file) => file.decodedBodySize)),
    };
  }

  const costs: Partial<StartCosts> = {};
  window.startCosts = costs;
  const observer = new MutationObserver(() => {
    if (!document.getElementById('start-screen') || document.getElementById('loading-screen')) return;
    costs.title ??= costSoFar();
    if (document.querySelector('#start-screen.splash')) return;
    costs.menu = costSoFar();
    observer.disconnect();
  });
  observer.observe(document, { subtree: true, childList: true });
}

/** Takes a page that runs `watchStart` to its menu. */
export async function followStart(page: Page): Promise<StartCosts> {
  const often = { ...PATIENCE, polling: 50 };
  await page.waitForFunction(() => window.startCosts.title, null, often);
  await page.keyboard.press('a');
  await page.waitForFunction(() => window.startCosts.menu, null, often);
  return page.evaluate(() => window.startCosts as StartCosts);
}

async function start(context: BrowserContext, address: string): Promise<StartCosts> {
  const page = await context.newPage();
  await page.goto(address, { waitUntil: 'domcontentloaded' });
  const costs = await followStart(page);
  await page.close();
  return costs;
}

/** The bytes are those of the first visit; the times are the best of the visits after it. */
export async function measureStart(address: string): Promise<StartCosts> {
  const browser = await launchBrowser();
  try {
    const context = await browser.newContext(FULL_WINDOW);
    await context.addInitScript(watchStart);
    const cold = await start(context, address);
    const warm: StartCosts[] = [];
    while (warm.length < WARM_STARTS) warm.push(await start(context, address));
    const until = (moment: keyof StartCosts): StartCost => ({
      ...cold[moment],
      milliseconds: Math.min(...warm.map((costs) => costs[moment].milliseconds)),
    });
    return { title: until('title'), menu: until('menu') };
  } finally {
    await browser.close();
  }
}
