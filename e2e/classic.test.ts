/*
 * Plays the classic mode in a browser against a real server. The first test publishes a campaign
 * that ends by itself, then follows the score from the server to the browser's storage and the
 * rankings screen. The second leaves the running cabinet and its level editor for the friend's
 * lobby and checks that focus and unsaved edits survive. Both open the page with the mode already
 * unlocked and its intro seen, so that the menu leads straight to it.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { emptyClassicBoard, smallClassicCampaign } from '../app/scripts/rules/classic/campaign.fixture';
import { installFirstContent } from '../server/worlds/first-content';
import { accountOf, useOnlineGame } from './online.fixture';
import { followFriend } from './online-match.fixture';
import { chooseMode, PATIENCE, SLOW_TEST_MS } from './played-game.fixture';

const online = useOnlineGame({ prepare: installFirstContent });

/** It plays itself: the first block links a board full of its twins, and then the clock takes each life. */
function selfPlayingCampaign() {
  // `fill` changes each row and returns it: the two top rows become empty, all others are filled
  // with block 1.
  const board = emptyClassicBoard().map((row, index) => row.fill(index < 2 ? 0 : 1));
  return smallClassicCampaign({ pool: 1, speed: 100, timer: 2, target: 99, boards: [board, board] });
}

const hasKeptScores = (page: Page) => page.evaluate(() => 'qv_classic_hiscores_v1' in localStorage);

test(
  'the DOS game plays the published levels, and its record reaches the hall of fame',
  async () => {
    await online().as('Admin').put('/admin/classic/levels', { data: selfPlayingCampaign(), revision: 0 });
    const { page, errors } = await online().open('Ana', {
      stored: {
        [`qv_classic_unlock:${accountOf('Ana').sub}`]: '{"earned":true,"notified":true}',
        qv_classic_intro_seen_v1: '1',
      },
    });
    // The listener has to be there before the mode is chosen, or the message could be missed. The
    // handle keeps the object in the page, so that the later wait reads the same `menu` that the
    // listener changes. Once true, it stays true whatever messages follow.
    const menuShown = await page.evaluateHandle(() => {
      const menu = { isShown: false };
      addEventListener('message', ({ data }) => {
        menu.isShown ||= data?.type === 'quorravel-classic-menu-ready';
      });
      return menu;
    });
    await chooseMode(page, '8');
    await page.waitForFunction((menu) => menu.isShown, menuShown, PATIENCE);
    // The key stays down for 120 ms instead of being released at once.
    await page.keyboard.press('Enter', { delay: 120 });

    const scores = async () => (await online().as('Ana').get('/highscores/top?worldId=classic')).body.scores;
    await expect.poll(scores, PATIENCE).toHaveLength(1);
    const [{ score }] = await scores();
    expect(score).toBeGreaterThan(500);
    // The browser's own copy may be written later than the server's, so it is polled too.
    await expect.poll(() => hasKeptScores(page), PATIENCE).toBe(true);

    await page.keyboard.press('Escape');
    // The next Escape is meant for the menu, so the cabinet must be gone first.
    await page.waitForSelector('#classic-screen', { state: 'detached', ...PATIENCE });
    await page.keyboard.press('Escape');
    // A menu whose layers are still changing places takes no click.
    await page.waitForSelector('.play-modes-open, .sim-item[style*="transition-delay"]', {
      state: 'detached',
      ...PATIENCE,
    });
    await page.click('[data-action="clasificaciones"]');
    await page.click('.rankings-mode-option[data-mode="classic"]');
    // The commas go because the page may group digits: "1,234" has to match 1234. The `s` flag
    // lets the name and the score stand on different lines.
    await expect
      .poll(async () => (await page.textContent('#rankings-body'))?.replaceAll(',', ''), PATIENCE)
      .toMatch(new RegExp(`Ana.*${score}`, 's'));
    expect(errors).toEqual([]);
  },
  SLOW_TEST_MS,
);

test('a friend takes the player out of the cabinet, and everything is there afterwards', {
  timeout: SLOW_TEST_MS,
}, async () => {
  const { page, errors } = await online().open('Admin', {
    stored: {
      [`qv_classic_unlock:${accountOf('Admin').sub}`]: '{"earned":true,"notified":true}',
      qv_classic_intro_seen_v1: '1',
    },
  });
  page.setDefaultTimeout(PATIENCE.timeout);
  await page.evaluate(() => void window.QuorravelTest.game._toggleAdminAccessMode());
  await page.click('#admin-shortcuts-ok');
  await chooseMode(page, '8');
  await page.waitForSelector('#classic-screen[data-emulator-state="running"]');
  // Gives 1 while the canvas inside the frame has the focus, and 0 otherwise.
  const dosHasKeys = () => page.frameLocator('.classic-emulator-frame').locator('#dos-canvas:focus').count();
  await expect.poll(dosHasKeys, PATIENCE).toBe(1);

  /** By keys alone, from the first on. */
  async function lookIntoLobby(): Promise<void> {
    await followFriend(page);
    for (const key of ['ArrowDown', 'Escape']) await page.keyboard.press(key);
    await page.waitForSelector('.versus-lobby-open', { state: 'detached' });
  }
  await lookIntoLobby();
  // The menu tries for a while to get the focus.
  await page.waitForTimeout(1500);
  // Both sides are asked: the canvas must be focused within its frame, and the frame must be the
  // active element of the page around it.
  expect([await dosHasKeys(), await page.evaluate(() => document.activeElement?.tagName)]).toEqual([
    1,
    'IFRAME',
  ]);

  await page.click('.classic-editor');
  const levels = page.locator('.ce-levels button');
  await levels.first().waitFor();
  // Taken before the level is added, so that the last check doesn't depend on how many levels
  // there are.
  const count = await levels.count();
  await page.click('[data-ce="add"]');
  await lookIntoLobby();
  // An enabled undo shows that the editor has kept its history, not only its list of levels.
  await page.waitForSelector('#classic-editor-overlay [data-ce="undo"]:enabled');
  expect(await levels.count()).toBe(count + 1);
  expect(errors).toEqual([]);
});
