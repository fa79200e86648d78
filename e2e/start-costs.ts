import type { BrowserContext } from 'playwright-core';
import { FULL_WINDOW, launchBrowser } from './page.fixture';
import { PATIENCE } from './played-game.fixture';

export interface StartCost {
  /** From the request for the page until the loading screen has gone. */
  milliseconds: number;
  /** Of the script files that had been asked for by then. */
  scriptBytes: number;
  compressedScriptBytes: number;
}

declare global {
  interface Window {
    startCost?: StartCost;
  }
}

const WARM_STARTS = 3;

/** An init script: takes the figures at the moment at which the title shows. */
function watchStart(): void {
  let loading = false;
  const observer = new MutationObserver(() => {
    if (document.getElementById('loading-screen')) loading = true;
    else if (loading) {
      observer.disconnect();
      const files = performance.getEntriesByType('resource') as PerformanceResourceTiming[];
      const scripts = files.filter(({ name }) => name.endsWith('.js'));
      window.startCost = {
        milliseconds: performance.now(),
        scriptBytes: scripts.reduce((sum, file) => sum + file.decodedBodySize, 0),
        compressedScriptBytes: scripts.reduce((sum, file) => sum + file.encodedBodySize, 0),
      };
    }
  });
  observer.observe(document, { subtree: true, childList: true });
}

async function start(context: BrowserContext, address: string): Promise<StartCost> {
  const page = await context.newPage();
  await page.goto(address);
  const shown = await page.waitForFunction(() => window.startCost, null, { ...PATIENCE, polling: 250 });
  const cost = (await shown.jsonValue())!;
  await page.close();
  return cost;
}

/** The bytes are those of the first visit; the time is that of the fastest of the visits after it. */
export async function measureStart(address: string): Promise<StartCost> {
  const browser = await launchBrowser();
  try {
    const context = await browser.newContext(FULL_WINDOW);
    await context.addInitScript(watchStart);
    const cold = await start(context, address);
    const times: number[] = [];
    while (times.length < WARM_STARTS) times.push((await start(context, address)).milliseconds);
    return { ...cold, milliseconds: Math.min(...times) };
  } finally {
    await browser.close();
  }
}
