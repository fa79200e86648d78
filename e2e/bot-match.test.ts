/*
 * Plays an online deathmatch between one person and two bots through the real lobby, from the
 * invitation to the result. An init script records each document made for a bot and each text in a
 * speech bubble, and the test reads both records back. One bot is struck down, the other is
 * weakened and then outlasted by moving the page's clock. At the end both documents must have been
 * collected as garbage, which shows that nothing still holds on to the bots.
 */
import type { BrowserContext, Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { QUICK_BUBBLE_CLASS } from '../app/scripts/versus/rival/people/portrait';
import { installFirstContent } from '../server/worlds/first-content';
import { useOnlineGame } from './online.fixture';
import {
  challengeOf,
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

/**
 * The class name goes in as an argument, because an init script runs in the page and can't see the
 * imports of this module.
 */
const watchBots = (context: BrowserContext) =>
  context.addInitScript((bubbleClass) => {
    window.botDocuments = [];
    const { prototype } = DOMImplementation;
    // Wraps the method on the prototype, so calls through any document's implementation in this
    // window are caught. Reflect.apply passes on the original receiver, without which the native
    // method throws.
    prototype.createHTMLDocument = new Proxy(prototype.createHTMLDocument, {
      apply(create, implementation, values) {
        const made = Reflect.apply(create, implementation, values);
        // A WeakRef doesn't keep its target alive. A plain reference here would itself hold the
        // bots in memory and spoil the last check.
        window.botDocuments.push(new WeakRef(made));
        return made;
      },
    });
    window.spoken = new Set();
    // A bubble may be gone again before the test looks. The observer collects its text at each
    // change of the tree, and the Set folds repeats into one.
    new MutationObserver(() => {
      for (const bubble of document.getElementsByClassName(bubbleClass))
        window.spoken.add(bubble.textContent);
    }).observe(document, { childList: true, subtree: true });
  }, QUICK_BUBBLE_CLASS);

async function botsInMemory(page: Page): Promise<boolean[]> {
  // Without a requested collection, a document that nothing uses could stay in memory for an
  // unknown time.
  await page.requestGC();
  return page.evaluate(() => window.botDocuments.map((held) => held.deref() !== undefined));
}

test(
  'bots greet, play, feel a blow, lose their deathmatch, one of them at the bell, and leave the memory',
  async () => {
    const { page, errors } = await online().open('Ana', { prepare: watchBots });
    await openLobby(page);
    await chooseRules(page, RULES.deathmatch);
    const bots = ['bot:expert', 'bot:beginner'];
    // The order of adding matters: the match lists the host first and then the bots in this order,
    // as the reasons at the end expect.
    for (const id of bots) await press(page, `.vs-player[data-uid="${id}"] [data-action="match-add"]`);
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
    // Two live documents prove that the watch works. Otherwise an empty list or a lost reference
    // could pass for a clean memory later.
    expect(await botsInMemory(page)).toEqual([true, true]);

    const [fallen, weak] = bots;
    await page.evaluate(
      ([fallen, weak]) => {
        const { game } = window.QuorravelTest;
        // The player's own health is the measure for both blows. With 100 of it, the first bot
        // takes 200 and falls, while the second takes 90 and lives on with little.
        const { health } = game._deathmatchRunState;
        game._sendDeathmatchDamage(health * 2, fallen);
        game._sendDeathmatchDamage(health * 0.9, weak);
      },
      [fallen, weak],
    );
    // Both effects must have come back to this page before time is moved. While a rank has no
    // health yet, Number gives NaN, the comparison is false and the wait goes on.
    await page.waitForFunction(
      ([fallen, weak]) => {
        const { _versusLiveRankByPlayer: ranks, _deathmatchRunState: own } = window.QuorravelTest.game;
        const { match } = (window as unknown as OnlineWindow).QuorravelActiveChallenge!;
        const isOut = match?.players.some(({ id, status }) => id === fallen && status === 'eliminated');
        return isOut && Number(ranks.get(weak)?.health) < own.health;
      },
      [fallen, weak],
      PATIENCE,
    );

    // The minutes that are left pass at once, for the bot's game too.
    await page.evaluate(() => {
      // Bound to its object, since the native method needs its receiver, and kept aside so that
      // the replacement doesn't call itself.
      const now = performance.now.bind(performance);
      // Leaves 2 seconds on the clock: with 170000 ms left, 168000 are added to every later
      // reading.
      const passedMs = window.QuorravelTest.game._gameplayTiming.timeLeftMs - 2000;
      performance.now = () => now() + passedMs;
    });
    const { outcome } = await resultOf(page);
    const reasons = (await challengeOf(page))?.match?.players.map(({ reason }) => reason);
    expect([outcome, reasons]).toEqual(['won', [undefined, 'deathmatch', 'timeout']]);
    // Polled, because the bots may be let go only some time after the result shows. Each try asks
    // for a new collection.
    await expect.poll(() => botsInMemory(page), PATIENCE).toEqual([false, false]);
    expect(errors).toEqual([]);
  },
  SLOW_TEST_MS,
);
