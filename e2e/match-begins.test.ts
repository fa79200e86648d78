import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { launchMatch } from '../server/online-play.fixture';
import { installFirstContent } from '../server/worlds/first-content';
import { useOnlineGame } from './online.fixture';
import type { PlayerPage } from './online-game.fixture';
import { PATIENCE, SLOW_TEST_MS } from './played-game.fixture';

const online = useOnlineGame({ prepare: installFirstContent, timings: { launchMs: 300, beatLeaseMs: 600_000 } });

async function beginMatch(player: PlayerPage): Promise<void> {
  await launchMatch(online().as('Ben'), online().as('Ana'), player.sub);
}

const steered = async (page: Page) => {
  await page.waitForFunction(() => {
    const { _runMode: mode, _gameBoard: board } = window.QuorravelTest.game;
    return mode.versus && mode.running && board.current;
  }, null, { timeout: 30_000 });
  const col = await page.evaluate(() => window.QuorravelTest.game._gameBoard.current!.col);
  await page.keyboard.press('ArrowLeft');
  await page.waitForTimeout(300);
  const now = await page.evaluate(() => ({ col: window.QuorravelTest.game._gameBoard.current?.col, over: window.QuorravelTest.game._hasBlockingOverlayOpen(), ids: [...document.querySelectorAll('.active,.open')].map((e) => e.id).filter(Boolean) }));
  return { from: col, ...now };
};

test('probe', async () => {
  const openers: Record<string, () => unknown> = {
    nothing() {},
    settings() { window.QuorravelTest.game.openSettings('menu'); },
    quit() { (window.QuorravelTest.game as any).openAuthModal(); },
    inventory() { (document.querySelector('#btn-inventory') as any)?.click(); },
    rankings() { window.QuorravelTest.game.openRankings(); },
    map() { window.QuorravelTest.game.openCampaignWorldsScreen({ allowBackToMain: true }); },
    credits() { window.QuorravelTest.game.openCredits(); },
    community() { window.QuorravelTest.game.openOnlineScreen(); },
    upgrades() { void window.QuorravelTest.game.showPracticeUpgradesDialog(1); },
  };
  const player = await online().open('Ana');
  const { page } = player;
  for (const [name, open] of Object.entries(openers)) {
    const t = Date.now();
    await page.evaluate(open);
    await page.waitForTimeout(600);
    await beginMatch(player);
    const seen = await steered(page).catch((error) => String(error).slice(0, 200));
    console.log(name, Date.now() - t, JSON.stringify(seen), JSON.stringify(player.errors.splice(0)));
    if (typeof seen === 'string') await page.screenshot({ path: `/tmp/h43/${name}.png` });
    await page.evaluate(() => window.QuorravelTest.game.showStartScreen());
    await page.waitForTimeout(500);
  }
}, SLOW_TEST_MS);
