/*
 * Checks that a solo game survives the sudden death of its page, and that a save which can't be
 * parsed is put aside instead of blocking the menu. A bundled script runs in each page before the
 * game; it plays, and leaves its record in localStorage. `openPlayer` can crash the page and open
 * another in the same browser context, whose storage lives on. The tests then compare what was
 * seen at the last save with what the resumed game shows.
 */
import type { BrowserContext, Page } from 'playwright-core';
import { beforeAll, describe, expect, test } from 'vitest';
import { useBrowser } from './browser.fixture';
import { bundleFixture } from './bundle.fixture';
import {
  chooseMode,
  enterMenu,
  PATIENCE,
  SLOW_TEST_MS,
  SMALL_WINDOW,
  seedChance,
} from './played-game.fixture';
import type { KeptMoments } from './saved-game-watch.fixture';

const openGame = useBrowser();
let script = '';

beforeAll(async () => {
  script = await bundleFixture('saved-game-watch.fixture.ts');
});

/** A player's browser, whose pages can die. */
async function openPlayer(saved: Record<string, string> = {}) {
  // Kept for `kill`, because only a new page of this same context finds the same localStorage.
  let context!: BrowserContext;

  const { page } = await openGame(SMALL_WINDOW, '', async (opened) => {
    context = opened;
    await opened.addInitScript(
      (texts) => {
        // Init scripts run again in the page opened after a crash. By then the store holds the
        // game's own data, and seeding it again would bring back old values.
        if (localStorage.length > 0) return;
        for (const [key, text] of Object.entries(texts)) localStorage.setItem(key, text);
      },
      { qv_tips_enabled: '0', ...saved },
    );
    await opened.addInitScript(seedChance, 7);
    await opened.addInitScript({ content: script });
  });
  await enterMenu(page);

  const player = {
    page,
    // Looks up `player.page` at each call, as `kill` replaces it. So the test can take `seen` out
    // of the object once and keep using it after a crash.
    seen: (): Promise<KeptMoments> => player.page.evaluate(() => window.keptMoments()),
    /** Ends the page as a power cut would: nothing in it hears of that. Then comes back to the menu. */
    async kill() {
      const session = await context.newCDPSession(player.page);
      // Listening starts before the crash is sent, so the event can't be missed.
      const dead = player.page.waitForEvent('crash');
      // Not awaited: the page that should reply is the one that dies, and a rejection from that is
      // expected.
      session.send('Page.crash').catch(() => {});
      await dead;
      const address = player.page.url();
      await player.page.close();
      player.page = await context.newPage();
      await player.page.goto(address);
      await enterMenu(player.page);
    },
  };
  return player;
}

/** Opens a mode from the menu, and answers whether a saved game is offered. */
async function isOffered(page: Page, key: string): Promise<boolean> {
  await chooseMode(page, key);
  const answer = await page.waitForFunction(
    () => {
      // Null keeps the wait going until one outcome shows. Without a save, the campaign opens its
      // map while survival starts at once, so either sign means a new game.
      if (document.querySelector('#solo-resume-dialog')) return 'offered';
      const isMapOpen = document.querySelector('#start-screen.campaign-worlds-open');
      return isMapOpen || window.QuorravelTest.game._runMode.survival ? 'new' : null;
    },
    null,
    PATIENCE,
  );
  return (await answer.jsonValue()) === 'offered';
}

/** A level with a clock and missions that last. */
const startCampaign = (page: Page) =>
  page.evaluate(() => {
    const { game } = window.QuorravelTest;
    // Not awaited, so `evaluate` returns without waiting for the launch to finish.
    void game._launchPreparedGameplay({ startLevel: 5, options: { skipIntro: true } });
  });

describe.concurrent.each([
  { mode: 'campaign', key: '2', kills: 3, start: startCampaign, world: 'Bosque encantado' },
  {
    mode: 'survival',
    key: '3',
    kills: 2,
    start: (page: Page) => chooseMode(page, '3'),
    world: 'Supervivencia',
  },
])('a $mode game', ({ key, kills, start, world }) => {
  test('goes on where it was whenever its page dies, until it is lost', { timeout: SLOW_TEST_MS }, async ({
    expect,
  }) => {
    const player = await openPlayer();
    const { seen } = player;
    const playedMs = () => player.page.evaluate(() => window.seeGame().playedMs);
    await start(player.page);
    // Before the first save `save` is null and counts as 0 points. Waiting for a score above 0
    // makes sure that there is progress to lose.
    await expect.poll(async () => (await seen()).save?.score ?? 0, PATIENCE).toBeGreaterThan(0);

    for (let kill = 1; kill <= kills; kill++) {
      // Each time at another point between two saves, and after one of this page's own.
      const killAtMs = (await playedMs()) + 1000 + kill * 370;
      // The wait beyond the current time grows with each round: 1370 ms, then 1740, then 2110.
      await expect.poll(playedMs, PATIENCE).toBeGreaterThan(killAtMs);
      await player.kill();
      // Read while the new page is still in the menu. Once a piece falls there, its frames
      // overwrite the last moment.
      const { save, last } = await seen();
      // The gap between the last save and the last frame is what the crash cost the player: it
      // must stay under a second.
      expect(last!.playedMs - save!.playedMs).toBeLessThan(1000);

      // The game was saved in English.
      await player.page.evaluate(() => window.QuorravelTest.game.setLang('es'));
      expect(await isOffered(player.page, key)).toBe(true);
      const named = player.page.locator('.solo-resume-world');
      // Only the campaign's dialog names a world, in the language just chosen. For survival the
      // list must be empty.
      expect(await named.allTextContents()).toEqual(key === '2' ? [world] : []);
      await player.page.keyboard.press('Enter');
      // The game stands still until GO, which doesn't wait for a slow look.
      const resumed = await player.page.waitForFunction(
        () => window.QuorravelTest.game._gameBoard.current && JSON.parse(JSON.stringify(window.seeGame())),
        null,
        PATIENCE,
      );
      // Everything must match the save except the played time, which counts from zero on each
      // page.
      expect(await resumed.jsonValue()).toEqual({ ...save, playedMs: 0 });
      // Play must be moving again before the next round measures from this page's clock.
      await player.page.waitForFunction(() => window.seeGame().playedMs > 0, null, PATIENCE);
      const title = await player.page.evaluate(() => window.QuorravelTest.game._pauseLevelTitleParts());
      expect(title.world).toBe(world);
    }

    // A lost game may not be offered again, even if the page dies right afterwards.
    await player.page.evaluate(() => window.QuorravelTest.game.triggerGameOver());
    await player.kill();
    expect(await isOffered(player.page, key)).toBe(false);
  });
});

test('a saved game that cannot be read is set aside with a word', { timeout: SLOW_TEST_MS }, async () => {
  // JSON that breaks off in the middle, as a cut-off write would leave it.
  const broken = '{"version":1,"mode":"campaign","board":';
  const { page } = await openPlayer({ qv_solo_save_v1_campaign: broken });
  expect(await isOffered(page, '2')).toBe(true);
  expect(await page.locator('#solo-resume-dialog .is-notice').count()).toBe(1);
  await page.keyboard.press('Enter');
  await page.waitForSelector('#start-screen.campaign-worlds-open', PATIENCE);
  const kept = await page.evaluate(() =>
    Object.fromEntries(Object.entries(localStorage).filter(([name]) => name.includes('solo_save'))),
  );
  // Exact equality shows both halves: the text is kept unchanged under the new name, and the old
  // key is gone.
  expect(kept).toEqual({ qv_solo_save_v1_campaign_unreadable: broken });
});
