/*
 * Walks one player through a community world's details, the editor's world screens and a versus
 * invitation, and saves screenshots on the way. It asserts nothing: the results are the pictures
 * and the logged lines. Each step catches its own error, so the test itself fails just on the
 * setup, on the code between the steps or on its time limit. The steps share one page and run in
 * order, and each of the first two closes its screens for the next.
 */
import { randomUUID } from 'node:crypto';
import { test } from 'vitest';
import { EDITOR_TERMS_EDITION } from '../app/scripts/rules/worlds/editor-terms-edition';
import { act, comeOnline } from '../server/online-play.fixture';
import { SAMPLE_WORLDS } from '../server/worlds/samples/samples';
import { insertWorld } from '../server/worlds/world-rows';
import { openCommunity } from './community.fixture';
import { useOnlineGame } from './online.fixture';
import { chooseMode, untilPieceFalls } from './played-game.fixture';

const online = useOnlineGame({
  async prepare({ database, clock }: any) {
    // Each level title becomes a long run of wide letters without a space, which shows how the
    // layout copes with a title that can't wrap between words.
    const world = SAMPLE_WORLDS[0] as any;
    await database.transaction(async (tx: any) =>
      insertWorld(tx, { ...world, levels: world.levels.map((level: any) => ({ ...level, title: { en: 'WWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWW' } })), approvedAt: clock(), isPublic: 1, approved: 1, createdAt: clock() } as any));
  },
});
const shot = (page: any, name: string) => page.screenshot({ path: `/tmp/edb/${name}.png` });
/**
 * A failed step is logged, with its error cut to 400 characters, and the next one still runs, from
 * whatever screen the failure left open.
 */
const step = async (name: string, run: () => Promise<unknown>) => {
  try { await run(); console.log(name, 'ok'); } catch (e) { console.log(name, String(e).slice(0, 400)); }
};

test('looks', { timeout: 400_000 }, async () => {
  const ana = online().as('Ana');
  // The server refuses an acceptance of any version but the present one with 409, so the version
  // comes from the shared edition.
  await ana.post('/user/editor-terms/accept', { version: EDITOR_TERMS_EDITION.version });
  // Gives Ana a world of her own, so the editor's list has a card to wait for.
  await ana.post('/editor/worlds', { name: 'Garden', levels: ['a', 'b', 'c'].map((id) => ({ id, missions: [] })) });
  const player = await online().open('Ana', { window: { viewport: { width: 1280, height: 720 }, reducedMotion: 'reduce' } });
  const { page } = player;
  // A missing element costs its step 40 seconds, out of the 400 that the whole test has.
  page.setDefaultTimeout(40_000);
  await step('detail', async () => {
    await openCommunity(page);
    await page.locator('.online-world-card.assets-ready:visible').first().press('Enter');
    await page.waitForSelector('.online-level-row');
    // The fixed pauses before the pictures give the screen time to settle.
    await page.waitForTimeout(600);
    await shot(page, 'detail');
    await page.evaluate(() => window.QuorravelTest.game.closeOnlineScreen());
  });
  await step('editor', async () => {
    await page.evaluate(() => void window.QuorravelTest.game.openWorldsScreen(false));
    await page.waitForSelector('.world-card[data-world-id]');
    // `void` keeps `evaluate` from waiting for an answer to the dialog, which the mouse gives
    // further down.
    await page.evaluate(() => void (window.QuorravelTest.game as any)._editorWorldsControllers.publishDialog.confirmOverwrite());
    await page.waitForTimeout(500);
    await shot(page, 'overwrite');
    const box = (await page.locator('#btn-publish-world-cancel').boundingBox())!;
    // Aims just inside the upper edge of the cancel button: for a box at x 100 and y 200, the
    // pointer goes to 130 and 201.5.
    await page.mouse.move(box.x + 30, box.y + 1.5);
    await page.mouse.down();
    // Holds the button for a moment, so that press and release don't fall together.
    await page.waitForTimeout(50);
    await page.mouse.up();
    await page.waitForTimeout(200);
    // Logs true when no open dialog is visible any more.
    console.log('top pixels close the dialog:', !(await page.isVisible('#editor-publish-world-dialog.open')));
    await page.click('#btn-create-campaign');
    await page.waitForTimeout(500);
    await page.evaluate(() => {
      // The input mode is switched before the click, so the cover is opened in gamepad mode.
      window.QuorravelTest.game._setControlInputMode('gamepad' as never);
      const cover = document.querySelector<HTMLElement>('.campaign-cover');
      cover?.click();
    });
    await page.waitForTimeout(400);
    await shot(page, 'cover');
    await page.keyboard.press('Escape');
    await page.evaluate(() => void (window.QuorravelTest.game as any).closeWorldsScreen?.());
    await page.keyboard.press('Escape');
    await page.waitForTimeout(400);
  });
  await step('notice', async () => {
    await page.evaluate(() => window.QuorravelTest.game.showStartScreen());
    await page.evaluate(() => void window.QuorravelTest.game.startSurvivalMode());
    // Ben's invitation is meant to arrive in the middle of a running game, so a piece has to be
    // falling first.
    await untilPieceFalls(page);
    await comeOnline(ana);
    await comeOnline(online().as('Ben'));
    const answer = await act(online().as('Ben'), randomUUID(), 'create', { participants: [player.sub], gameMode: 'versus', rules: { missionsMode: 'deathmatch' } });
    console.log(answer.status, JSON.stringify(answer.body).slice(0, 200));
    await page.evaluate(() => { document.body.classList.add('gamepad-active'); });
    await page.waitForSelector('#versus-challenge-notice:not([hidden])');
    await page.waitForTimeout(300);
    await shot(page, 'invitation');
    // Calls the lobby's gamepad handler directly. Its last argument answers whether a button is
    // pressed: with `press(3)` that is true for 3 and false for every other number.
    const press = (button: number) => page.evaluate((pressed) => (window as any).QuorravelVersusLobby.challenges.handleGamepad({ buttons: [], axes: [0, 0] }, performance.now(), (b: number) => b === pressed), button);
    const state = () => page.evaluate(() => { const { running, paused, versus } = window.QuorravelTest.game._runMode; return { running, paused, versus }; });
    // The arguments are evaluated from left to right, so each state is the one right after the
    // press before it.
    console.log(await press(0), await state(), await press(3), await state());
    await page.waitForTimeout(300);
    await shot(page, 'invitation-focus');
    console.log(await press(1), await state());
  });
  // Page errors are printed here, not checked.
  console.log(player.errors);
});
