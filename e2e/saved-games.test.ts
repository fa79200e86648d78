import type { BrowserContext, Page } from 'playwright-core';
import { beforeAll, describe, expect, test } from 'vitest';
import { bundleBench } from './bench-script';
import { useBrowser } from './browser';
import { chooseMode, enterMenu, PATIENCE, SMALL_WINDOW } from './played-game';

/** What a player sees of a game. */
export interface SeenMoment {
  /** For how long the game has been played on this page. */
  playedMs: number;
  level: number;
  score: number;
  clockMs: number;
  board: string[];
  piece: { type: number; col: number; height: number } | null;
  queue: unknown[];
  missions: object[];
  cards: string[];
}

const openGame = useBrowser();
let script = '';
const since: SeenMoment[] = [];

beforeAll(async () => {
  script = await bundleBench('saved-game-watch.ts');
});

/** A player's browser, whose pages can die. */
async function openPlayer(saved: Record<string, string> = {}) {
  let context!: BrowserContext;
  let lastSave: SeenMoment | null = null;
  let lastMoment: SeenMoment | null = null;

  const { page } = await openGame(SMALL_WINDOW, '', async (opened) => {
    context = opened;
    await opened.exposeFunction('keepMoment', (moment: SeenMoment & { isSaved: boolean }) => {
      const { isSaved, ...seen } = moment;
      if (isSaved) lastSave = seen;
      lastMoment = seen;
      if (isSaved) since.length = 0;
      else since.push(seen);
    });
    const store = { qv_tips_enabled: '0', ...saved };
    await opened.addInitScript((texts) => {
      if (localStorage.length > 0) return;
      for (const [key, text] of Object.entries(texts)) localStorage.setItem(key, text);
    }, store);
    await opened.addInitScript({ content: script });
  });

  const player = {
    page,
    /** Ends the page as a power cut would: nothing in it hears of that. */
    async kill() {
      const session = await context.newCDPSession(player.page);
      const crashed = player.page.waitForEvent('crash');
      session.send('Page.crash').catch(() => {});
      await crashed;
      const address = player.page.url();
      await player.page.close();
      player.page = await context.newPage();
      await player.page.goto(address);
      await enterMenu(player.page);
    },
    lastSave: () => lastSave,
    lastMoment: () => lastMoment,
  };
  await enterMenu(page);
  return player;
}

const see = (page: Page) => page.evaluate(() => window.seeGame());
const isAsked = (page: Page) => page.locator('#solo-resume-dialog').isVisible();

const MODES = [
  {
    mode: 'campaign',
    key: '2',
    kills: 4,
    start: (page: Page) =>
      page.evaluate(() => {
        const { game } = window.QuorravelTest;
        void game._launchPreparedGameplay({ startLevel: 5, options: { skipIntro: true } });
      }),
  },
  {
    mode: 'survival',
    key: '3',
    kills: 2,
    start: (page: Page) => chooseMode(page, '3'),
  },
];

describe.each(MODES)('a $mode game', ({ key, kills, start }) => {
  test('goes on where it was, whenever its page dies, until it is lost', async () => {
    const player = await openPlayer();
    await start(player.page);
    await expect.poll(() => player.lastSave()?.score ?? 0, PATIENCE).toBeGreaterThan(0);

    for (let kill = 1; kill <= kills; kill++) {
      const playedMs = (player.lastMoment()?.playedMs ?? 0) + Math.random() * 2500;
      await expect.poll(() => player.lastMoment()?.playedMs, PATIENCE).toBeGreaterThan(playedMs);
      await player.kill();
      const save = player.lastSave()!;
      const lostMs = player.lastMoment()!.playedMs - save.playedMs;
      console.log('lost', lostMs, save.score, JSON.stringify(save.missions), [...new Set(since.map((m: any) => m.why))].join('\n'));

      await chooseMode(player.page, key);
      await player.page.waitForSelector('#solo-resume-dialog', PATIENCE);
      await player.page.keyboard.press('Enter');
      await player.page.waitForFunction(
        () => window.QuorravelTest.game._gameBoard.current && !window.QuorravelTest.game._runMode.running,
        null,
        PATIENCE,
      );
      expect(await see(player.page)).toMatchObject({ board: save.board });
      await expect.poll(() => player.lastMoment()?.clockMs, PATIENCE).not.toBe(save.clockMs);
    }

    await player.page.evaluate(() => window.QuorravelTest.game.triggerGameOver());
    await player.kill();
    await chooseMode(player.page, key);
    await player.page.waitForFunction(
      () =>
        document.querySelector('#start-screen.campaign-worlds-open') ||
        window.QuorravelTest.game._runMode.survival,
      null,
      PATIENCE,
    );
    expect(await isAsked(player.page)).toBe(false);
  });
});

test('a saved game that cannot be read is set aside with a word', async () => {
  const broken = '{"version":1,"mode":"campaign","board":';
  const { page } = await openPlayer({ qv_solo_save_v1_campaign: broken });
  await chooseMode(page, '2');
  await page.waitForSelector('#solo-resume-dialog .is-notice', PATIENCE);
  await page.keyboard.press('Enter');
  await page.waitForSelector('#start-screen.campaign-worlds-open', PATIENCE);
  const kept = await page.evaluate(() =>
    Object.fromEntries(Object.entries(localStorage).filter(([name]) => name.includes('solo_save'))),
  );
  expect(kept).toEqual({ qv_solo_save_v1_campaign_unreadable: broken });
});
