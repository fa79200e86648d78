/*
 * Follows one world through three people: Ana designs and publishes it, the administrator approves
 * it, and Ben plays it. The parts hand over nothing but what the server has stored, so their order
 * matters, and the pages are closed between them. Ana's part puts one block after another into the
 * same level and breaks or delays a save on the way, comparing the stored symbols with those she
 * has placed so far. Each part ends by checking that its page reported no errors beyond those it
 * expected.
 */
import type { Page, Route } from 'playwright-core';
import { expect, test } from 'vitest';
import { EDITOR_TERMS_EDITION } from '../app/scripts/rules/worlds/editor-terms-edition';
import { openCommunity } from './community.fixture';
import { type PlayerPage, useOnlineGame } from './online.fixture';
import { doubleClick } from './page.fixture';
import { PATIENCE, SLOW_TEST_MS, untilPieceFalls } from './played-game.fixture';

const online = useOnlineGame();

/**
 * Would turn into an image element if a screen inserted it as HTML. The cards are found by this
 * text, so they must show it literally.
 */
const MARKUP_NAME = '<img src=x>Garden';
const A_WORLD = '**/editor/worlds/*';
/**
 * Cells are counted row by row, eight to a row, so the floor, row 13, starts at index 104. Symbol
 * 2 then goes into cell 106, the third column.
 */
const BOTTOM_LEFT_CELL = 13 * 8;
/**
 * The position of a name is the number of its palette tile. The blocks are placed in this order
 * too, so the stored world can be compared with a slice of this list.
 */
const SYMBOLS = ['circle', 'diamond', 'emerald'];

async function arrive(name: string): Promise<PlayerPage> {
  const player = await online().open(name, {
    window: {
      viewport: { width: 960, height: 540 },
      deviceScaleFactor: 0.25,
      reducedMotion: 'reduce',
      isUnseen: true,
    },
  });
  player.page.setDefaultTimeout(PATIENCE.timeout);
  return player;
}

async function openWorld(page: Page): Promise<void> {
  await page.locator('.world-card', { hasText: MARKUP_NAME }).click();
  await page.waitForSelector('#start-screen.level-open:not(.editor-loading)');
}

/** The first symbol goes into the first column of the floor, and so on. */
async function place(page: Page, symbol: number): Promise<void> {
  await page.click(`.palette-tile[data-type="${symbol}"]`);
  await page
    .locator('#editor-grid .editor-cell')
    .nth(BOTTOM_LEFT_CELL + symbol)
    .click();
}

async function storedWorld() {
  const [{ worldId }] = (await online().as('Ana').get('/editor/worlds')).body.worlds;
  return (await online().as('Ana').get(`/editor/worlds/${worldId}`)).body;
}

const storedSymbols = async () => Object.values<object>((await storedWorld()).cells).flatMap(Object.values);

/**
 * Counts the filled cells of the whole board in play. It equals the number of designed blocks as
 * long as no piece has landed yet.
 */
const playedFloor = (page: Page) =>
  page.evaluate(() => window.QuorravelTest.game._gameBoard.grid.flat().filter(Boolean).length);

async function createWorld(page: Page): Promise<void> {
  await page.click('#btn-level-editor');
  await page
    .locator('#editor-terms-dialog.open #editor-terms-scroll')
    .evaluate((terms) => terms.scrollTo(0, terms.scrollHeight));
  await page.click('#btn-editor-terms-accept');
  await page.click('#btn-create-world');
  await page.click('#cw-asset-packs [data-asset-pack="bamboo"]');
  await page.fill('#cw-name', MARKUP_NAME);
  // The first attempt to create the world fails for want of a connection. The route then steps
  // aside, so the second Enter reaches the server with the name and asset pack still filled in.
  await page.route('**/editor/worlds', (route) => route.abort('connectionrefused'), { times: 1 });
  await page.keyboard.press('Enter');
  // Back in the name's field.
  await page.click('#btn-editor-notice-ok');
  await page.keyboard.press('Enter');
  await openWorld(page);
  expect(await page.locator('.editor-level-item').count()).toBe(5);

  await page.waitForFunction(() => window.QuorravelTest.game._editorTutorialIsOpen());
  expect((await page.locator('#editor-board-toolbar').boundingBox())?.x).toBeGreaterThan(100);
  await page.keyboard.press('Escape');
  await page.waitForFunction(() => !window.QuorravelTest.game._editorTutorialIsOpen());
}

async function tryUnsavedLevel(page: Page): Promise<void> {
  await place(page, 0);
  await page.click('#btn-editor-play-world');
  await page.click('#practice-upgrades-confirm');
  await untilPieceFalls(page);
  expect(await playedFloor(page)).toBe(1);
  await page.keyboard.press('Escape');
  const pauseMenu = page.locator('#pause-overlay.active #pause-menu');
  await pauseMenu.getByText('SETTINGS').click();
  // The level screen waits behind them, and neither covers them nor hears their keys.
  await page.click('#lang-btn-en');
  // Undo is pressed while the settings are open. If the level screen heard it, the one block
  // placed would be gone, and the count after the failed save would no longer be 1.
  await page.keyboard.press('Control+z');
  await page.click('.settings-back-hint');
  await pauseMenu.getByText('QUIT').click();
  await page.waitForFunction(() => !window.QuorravelTest.game._editorMode.playtest);
  // What the menu offers, as the dialog of a practice, is the campaign again.
  const offered = () => window.QuorravelTest.game._activeWorldLevelInfo(1)?.world.key;
  expect(await page.evaluate(offered)).toBe('forest');
}

async function failToSaveAndExit({ page, errors }: PlayerPage): Promise<void> {
  // Only one request is aborted, so a second save sent by the double click would get through to
  // the server.
  await page.route(A_WORLD, (route) => route.abort('connectionrefused'), { times: 1 });
  await page.click('#btn-editor-volver');
  await doubleClick(page.locator('#btn-exit-save'));
  await page.click('#btn-editor-notice-ok');
  // Taking the expected error out of the list empties it, so that the check at the end of the
  // design still finds no others.
  expect(errors.splice(0)).toEqual([expect.stringContaining('Editor save failed')]);
  expect(await page.locator('.level-open .editor-cell.filled').count()).toBe(1);
}

async function editDuringSlowSave(page: Page): Promise<void> {
  // The promise yields the route itself, and the request stays open until continue is called on
  // it. That gives time to place a block while the save is under way.
  const held = new Promise<Route>((hold) => void page.route(A_WORLD, hold, { times: 1 }));
  await page.click('#btn-editor-save');
  const save = await held;
  await place(page, 1);
  await save.continue();
  // The button must come back enabled, since the block placed meanwhile is not part of the save.
  // The server has just the first symbol, 'circle'.
  await page.waitForSelector('#btn-editor-save:enabled');
  expect(await storedSymbols()).toEqual(SYMBOLS.slice(0, 1));
}

async function publishUnsavedWorld(page: Page): Promise<void> {
  await place(page, 2);
  await page.click('#btn-world-settings');
  await doubleClick(page.locator('#btn-cw-publish'));
  await page.click('#btn-publish-world-confirm');
  await page.waitForSelector('#editor-screen.is-readonly');
  expect(await page.getAttribute('#editor-asset-picker > summary', 'aria-disabled')).toBe('true');
  // The third block was never saved on its own, nor was the second, so publishing must have stored
  // them as well.
  expect(await storedSymbols()).toEqual(SYMBOLS);
  expect(await storedWorld()).toMatchObject({ assetPack: 'bamboo', isPublic: true, approved: false });
  await page.click('#btn-editor-volver');
  await page.waitForSelector('#worlds-pending-grid .world-card');
}

async function design(): Promise<void> {
  const ana = await arrive('Ana');
  const { page } = ana;
  const loaded = await page.evaluate(() => performance.getEntriesByType('resource').map(({ name }) => name));
  expect(loaded.filter((name) => name.includes('runtime-shell'))).toEqual([]);

  await createWorld(page);
  await tryUnsavedLevel(page);
  await failToSaveAndExit(ana);
  await editDuringSlowSave(page);
  await publishUnsavedWorld(page);

  // Taking the game down must also remove the editor's style sheets from the page.
  await page.evaluate(() => window.QuorravelTest.dispose());
  expect(await page.locator('link[data-editor-style]').count()).toBe(0);
  expect(ana.errors).toEqual([]);
}

async function approve(): Promise<void> {
  // Accepted by request before the window opens, so the administrator's way to the world has no
  // dialog in it.
  await online().as('Admin').post('/user/editor-terms/accept', { version: EDITOR_TERMS_EDITION.version });
  const { page, errors } = await arrive('Admin');
  await page.keyboard.press('Control+m');
  await page.click('#admin-shortcuts-ok');
  await page.click('#btn-level-editor');
  await openWorld(page);
  await page.click('#btn-world-settings');
  await page.click('#btn-cw-approve');
  await page.waitForSelector('#start-screen.worlds-open');
  expect(errors).toEqual([]);
}

async function playAsAnother(): Promise<void> {
  const { page, errors } = await online().open('Ben');
  page.setDefaultTimeout(PATIENCE.timeout);
  await openCommunity(page);
  await page.locator('.online-world-card.assets-ready:visible', { hasText: MARKUP_NAME }).press('Enter');
  await page.click('.online-detail-play');
  await untilPieceFalls(page);
  // The three designed blocks must lie on Ben's board while his first piece is still falling.
  expect(await playedFloor(page)).toBe(SYMBOLS.length);
  expect(errors).toEqual([]);
}

test(
  'a world comes from its designer, who loses nothing on the way, past the administrator to another player',
  async () => {
    // Runs the parts strictly one after the other: the administrator needs the published world,
    // and Ben needs the approved one.
    for (const part of [design, approve, playAsAnother]) {
      await part();
      await online().closePages();
    }
  },
  SLOW_TEST_MS,
);
