import type { BrowserContext, Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { QUICK_BUBBLE_CLASS } from '../app/scripts/versus/rival/people/portrait';
import { installFirstContent } from '../server/worlds/first-content';
import { useOnlineGame } from './online.fixture';
import {
  chooseRules,
  type OnlineWindow,
  openLobby,
  press,
  RULES,
  resultOf,
  untilMatchRuns,
} from './online-match.fixture';
import { PATIENCE, SLOW_TEST_MS } from './played-game.fixture';

declare global {
  interface Window {
    /** One for each bot that the page has made. */
    botDocuments: WeakRef<Document>[];
    /** What the rivals have said on screen. */
    spoken: Set<string | null>;
  }
}

const online = useOnlineGame({ prepare: installFirstContent, timings: { launchMs: 1000 } });

const watchBots = (context: BrowserContext) =>
  context.addInitScript((bubbleClass) => {
    window.botDocuments = [];
    const { prototype } = DOMImplementation;
    prototype.createHTMLDocument = new Proxy(prototype.createHTMLDocument, {
      apply(create, implementation, values) {
        const made = Reflect.apply(create, implementation, values);
        window.botDocuments.push(new WeakRef(made));
        return made;
      },
    });
    window.spoken = new Set();
    new MutationObserver(() => {
      for (const bubble of document.getElementsByClassName(bubbleClass))
        window.spoken.add(bubble.textContent);
    }).observe(document, { childList: true, subtree: true });
  }, QUICK_BUBBLE_CLASS);

async function botsInMemory(page: Page): Promise<boolean[]> {
  await page.requestGC();
  return page.evaluate(() => window.botDocuments.map((held) => held.deref() !== undefined));
}

test(
  'a bot greets, plays, feels a blow, loses its deathmatch, and leaves the memory',
  async () => {
    const { page, errors } = await online().open('Ana', { prepare: watchBots });
    await openLobby(page);
    await chooseRules(page, RULES.deathmatch);
    await press(page, '.vs-player[data-uid="bot:expert"] [data-action="match-add"]');
    await press(page, '[data-action="challenge-send"]');
    await press(page, '[data-action="challenge-start"]');
    await untilMatchRuns(page);

    // A piece has landed on its board, and the next one falls.
    await page.waitForFunction(
      () => ((window as unknown as OnlineWindow).QuorravelVersusLobby.stream.state()?.entities.size ?? 0) > 1,
      null,
      PATIENCE,
    );
    await page.waitForFunction(() => window.spoken.size > 0, null, PATIENCE);
    expect(await botsInMemory(page)).toEqual([true]);

    await page.evaluate(() => {
      const { game } = window.QuorravelTest;
      game._sendDeathmatchDamage(game._deathmatchRunState.health * 2);
    });
    expect((await resultOf(page)).outcome).toBe('won');
    await expect.poll(() => botsInMemory(page), PATIENCE).toEqual([false]);
    expect(errors).toEqual([]);
  },
  SLOW_TEST_MS,
);
