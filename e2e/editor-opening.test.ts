/*
 * Walks a new designer through one browser session, from the main menu over the terms and a new
 * world to a saved block. The steps build on each other in one page, and the errors gathered since
 * it opened must still be none at the end.
 */
import { expect, test } from 'vitest';
import { useOnlineGame } from './online.fixture';
import { PATIENCE, SLOW_TEST_MS } from './played-game.fixture';

const online = useOnlineGame();

test(
  'a designer comes from the menu, past the terms, to a world of his own, and saves a block in it',
  async () => {
    const { page, errors } = await online().open('Ana', {
      window: { viewport: { width: 960, height: 540 } },
    });
    page.setDefaultTimeout(PATIENCE.timeout);
    // Looks for the editor's code among the resources the page has fetched, so the first check
    // proves that the menu alone doesn't load it.
    const hasLoadedEditor = () =>
      page.evaluate(() =>
        performance.getEntriesByType('resource').some(({ name }) => name.includes('runtime-shell')),
      );
    expect(await hasLoadedEditor()).toBe(false);

    await page.click('#btn-level-editor');
    await page
      .locator('#editor-terms-dialog.open #editor-terms-scroll')
      .evaluate((terms) => terms.scrollTo(0, terms.scrollHeight));
    await page.click('#btn-editor-terms-accept');
    await page.click('#btn-create-world');
    await page.fill('#cw-name', 'First');
    await page.keyboard.press('Enter');
    await page.locator('.world-card', { hasText: 'First' }).click();
    await page.waitForSelector('#start-screen.level-open');
    expect(await page.locator('.editor-level-item').count()).toBe(5);

    await page.waitForFunction(() => window.QuorravelTest.game._editorTutorialIsOpen());
    expect((await page.locator('#editor-board-toolbar').boundingBox())?.x).toBeGreaterThan(100);
    await page.keyboard.press('Escape');
    await page.waitForFunction(() => !window.QuorravelTest.game._editorTutorialIsOpen());
    await page.click('.palette-tile[data-type="0"]');
    await page.locator('.editor-cell').last().click();
    // The wait starts before the click, so that even a fast answer can't slip by unseen.
    const [saved] = await Promise.all([
      page.waitForResponse(
        (response) => response.request().method() === 'PUT' && response.url().includes('/editor/worlds/'),
      ),
      page.click('#btn-editor-save'),
    ]);
    expect(saved.status()).toBe(200);
    // The last cell is row 13, column 7, counted from zero, and palette tile 0 is stored there as
    // 0. One of the levels must hold exactly this cell and no other.
    expect(Object.values(saved.request().postDataJSON().cells)).toContainEqual({ '13,7': 0 });
    expect(errors).toEqual([]);
  },
  SLOW_TEST_MS,
);
