/*
 * Checks what becomes of the level editor when the designer does something else while code, style
 * sheets, a level or an answer from the server is still on its way. Requests are held back to make
 * such moments last: a test holds one, acts, releases it, and then looks at the start screen's
 * classes, the editor's sheets or the stored cells. The tests share one online game, so Ana's
 * terms and world are made before them, while Ben still meets the terms in his own test.
 */
import type { Page, Request } from 'playwright-core';
import { beforeAll, expect, test } from 'vitest';
import { createDefaultEditorWorldLevels } from '../app/scripts/editor/persistence/world-create';
import { EDITOR_TERMS_EDITION } from '../app/scripts/rules/worlds/editor-terms-edition';
import { useOnlineGame } from './online.fixture';
import { followFriend } from './online-match.fixture';
import { holdBack } from './page.fixture';
import { PATIENCE, SLOW_TEST_MS, untilPieceFalls } from './played-game.fixture';

const online = useOnlineGame();

// Ana's terms are accepted and her world is made by request, so that her pages go straight from
// the menu to a world card.
beforeAll(async () => {
  const ana = online().as('Ana');
  await ana.post('/user/editor-terms/accept', { version: EDITOR_TERMS_EDITION.version });
  await ana.post('/editor/worlds', { name: 'Garden', levels: createDefaultEditorWorldLevels() });
});

async function arrive(name = 'Ana'): Promise<Page> {
  const { page } = await online().open(name, {
    window: { viewport: { width: 960, height: 540 }, reducedMotion: 'reduce', isUnseen: true },
  });
  page.setDefaultTimeout(PATIENCE.timeout);
  // The tutorial would come over the level.
  await page.evaluate(() => window.QuorravelTest.game.setTipsEnabled(false));
  return page;
}

const marks = (page: Page) => page.locator('#start-screen').getAttribute('class');
const editorSheets = (page: Page) => page.locator('link[data-editor-style]').count();

async function openWorld(page: Page): Promise<void> {
  await page.click('.world-card[data-world-id]');
  await page.waitForSelector('#start-screen.level-open:not(.editor-loading)');
}

/**
 * Returns once the save is clicked, not once it is answered; callers wait for the outcome
 * themselves. The cell is the same each time, so a later symbol replaces an earlier one.
 */
async function editAndSave(page: Page, symbol: number): Promise<void> {
  await page.click(`.palette-tile[data-type="${symbol}"]`);
  await page.locator('#editor-grid .editor-cell').last().click();
  await page.click('#btn-editor-save:enabled');
}

const letThreeFramesPass = (page: Page) =>
  page.evaluate(async () => {
    for (let frame = 0; frame < 3; frame++) await new Promise(requestAnimationFrame);
  });

/** Waits until the page has everything it asked for, and asks for nothing more once it has seen it. */
async function untilQuiet(page: Page, requests: readonly Request[]): Promise<void> {
  // Starting at -1 gives at least one pass, even with no requests. With two requests, seen becomes
  // 2, and if a third arrives during the pass or its three frames, 2 < 3 starts another one. The
  // caller's listener must go on filling the same array, or new requests stay unnoticed.
  for (let seen = -1; seen < requests.length; ) {
    seen = requests.length;
    for (const request of requests) await (await request.response())?.finished();
    await letThreeFramesPass(page);
  }
}

/**
 * The callback runs while the lobby covers the page, so whatever it releases arrives behind the
 * lobby. Afterwards Escape closes the lobby, and the page is back when this returns.
 */
async function lookIntoLobby(page: Page, meanwhile: () => Promise<void>): Promise<void> {
  await followFriend(page);
  await meanwhile();
  await page.keyboard.press('Escape');
  await page.waitForSelector('.versus-lobby-open', { state: 'detached' });
}

/**
 * Reads the first world in Ana's list and flattens the cells of its levels into one list, so a
 * single block in the whole world gives one entry such as 'circle'.
 */
async function storedSymbols(): Promise<unknown[]> {
  const [{ worldId }] = (await online().as('Ana').get('/editor/worlds')).body.worlds;
  const { cells } = (await online().as('Ana').get(`/editor/worlds/${worldId}`)).body;
  return Object.values<object>(cells).flatMap(Object.values);
}

test('one thing opens at a time, whatever the designer chooses meanwhile', {
  timeout: SLOW_TEST_MS,
}, async () => {
  const page = await arrive();
  const requests: Request[] = [];
  // Listens from before the first click, so that untilQuiet knows about what the later steps ask
  // for.
  page.on('request', (request) => {
    // Music may be held back for as long as it isn't heard.
    if (/^(script|stylesheet|fetch)$/.test(request.resourceType())) requests.push(request);
  });

  // The editor's code is on its way.
  const shell = await holdBack(page.context(), '**/*runtime-shell*');
  await page.click('#btn-level-editor');
  await page.waitForSelector('#gameplay-transition-loader.active');
  expect(await page.evaluate(() => window.QuorravelTest.game._isAttractorMainMenuEligible())).toBe(false);
  shell();
  await page.waitForSelector('.world-card[data-world-id]');
  await page.waitForSelector('#gameplay-transition-loader.active', { state: 'detached' });

  // The level screen's code is on its way.
  const code = await holdBack(page.context(), '**/*.js');
  await page.click('.world-card[data-world-id]');
  // Escape comes while the level screen's scripts are still held. Once they arrive, they must
  // neither open a screen nor leave the editor's sheets behind.
  await page.keyboard.press('Escape');
  code();
  await untilQuiet(page, requests);
  expect([await marks(page), await editorSheets(page)]).toEqual([expect.not.stringMatching(/open/), 0]);

  // The editor's sheets are on their way.
  await page.locator('#btn-level-editor').evaluate(async (choice: HTMLElement) => {
    choice.click();
    // Awaiting null gives way to microtasks alone, so the settings open right after the link
    // appears, before the browser can report its sheet as loaded. The link must therefore come
    // from microtasks too: a timer or a network answer would never get its turn during this loop.
    while (!document.querySelector('link[data-editor-style]')) await null;
    window.QuorravelTest.game.openSettings('menu');
  });
  await untilQuiet(page, requests);
  expect([await marks(page), await editorSheets(page)]).toEqual([
    expect.not.stringContaining('editor-open'),
    0,
  ]);
  await page.keyboard.press('Escape');

  // The level screen's view is on its way.
  await page.click('#btn-level-editor');
  const VIEW = '**/*panel-screen-controller*';
  const view = await holdBack(page.context(), VIEW);
  const isAsked = page.waitForRequest(VIEW);
  await page.click('.world-card[data-world-id]');
  // The lobby may come only after the view has been asked for, or there would be nothing on its
  // way behind it.
  await isAsked;
  await lookIntoLobby(page, async () => {
    view();
    await untilQuiet(page, requests);
    expect(await marks(page)).toMatch(/worlds-open.*lobby-open/);
  });

  // A level is on its way.
  await page.evaluate(() => {
    for (const choice of ['.world-card[data-world-id]', '#btn-create-world'])
      document.querySelector<HTMLElement>(choice)?.click();
  });
  await untilQuiet(page, requests);
  expect(await marks(page)).not.toContain('level-open');
  await page.keyboard.press('Escape');

  // A game is on its way.
  await openWorld(page);
  await page.click('#btn-editor-play-world');
  await page.evaluate(() => {
    // Checks again and again from inside the page, and presses the button as soon as the playtest
    // is set. The steps that follow still expect a piece to fall and the level screen to come back
    // on request.
    const timer = setInterval(() => {
      if (!window.QuorravelTest.game._editorMode.playtest) return;
      clearInterval(timer);
      document.getElementById('btn-editor-volver')?.click();
    });
  });
  await page.click('#practice-upgrades-confirm');
  await untilPieceFalls(page);
  await page.evaluate(() => window.QuorravelTest.game._returnToEditor());
  await page.waitForSelector('#start-screen.level-open');
});

test('terms that a designer accepts right before the lobby takes the screen are accepted', {
  timeout: SLOW_TEST_MS,
}, async () => {
  const page = await arrive('Ben');
  const ACCEPT = '**/editor-terms/accept';
  const accept = await holdBack(page.context(), ACCEPT);
  // Made before the terms are accepted, so that the answer released inside the lobby is not
  // missed.
  const accepted = page.waitForResponse(ACCEPT);
  await page.click('#btn-level-editor');
  await page
    .locator('#editor-terms-dialog.open #editor-terms-scroll')
    .evaluate((terms) => terms.scrollTo(0, terms.scrollHeight));
  await page.click('#btn-editor-terms-accept');
  await lookIntoLobby(page, async () => {
    accept();
    await (await accepted).finished();
  });
  // There is no step for the terms this time: if they came up again, the button for a new world
  // would not show and the wait would run out.
  await page.click('#btn-level-editor');
  await page.waitForSelector('#btn-create-world');
});

test("of two windows on one world, the second asks before it overwrites the first's work", {
  timeout: SLOW_TEST_MS,
}, async () => {
  // Both windows open the world before either saves, so the second one works on a state that the
  // first one's save makes outdated.
  const pages = [await arrive(), await arrive()];
  for (const page of pages) {
    await page.click('#btn-level-editor');
    await openWorld(page);
  }
  const [first, second] = pages as [Page, Page];
  await editAndSave(first, 0);
  // A button that is disabled but still busy doesn't count, so the first save is through before
  // the second window tries its own.
  await first.waitForSelector('#btn-editor-save:disabled:not([aria-busy="true"])');

  // The answer comes while the second looks into the lobby, and the question waits until it is back.
  const refusal = second.waitForResponse((response) => response.status() === 409);
  const answer = await holdBack(second.context(), '**/editor/worlds/*');
  await editAndSave(second, 1);
  await lookIntoLobby(second, async () => {
    answer();
    await (await refusal).finished();
    await letThreeFramesPass(second);
    expect(await second.evaluate(() => window.QuorravelTest.game._hasBlockingOverlayOpen())).toBe(false);
  });
  await second.click('#btn-publish-world-cancel');
  // Cancelling leaves the first window's block in place: tile 0 is stored as 'circle'. The second
  // window still holds its own edit, which is why leaving it raises a question next.
  expect(await storedSymbols()).toEqual(['circle']);

  // Closing this way runs the page's beforeunload handlers, and dismissing the dialog keeps the
  // page open for the steps below.
  const question = second.waitForEvent('dialog');
  await second.close({ runBeforeUnload: true });
  const leaving = await question;
  expect(leaving.type()).toBe('beforeunload');
  await leaving.dismiss();

  await second.click('#btn-editor-save:enabled');
  await second.click('#btn-publish-world-confirm');
  await second.waitForSelector('#btn-editor-save:disabled:not([aria-busy="true"])');
  // Tile 1 went into the same cell, so after the confirmation 'diamond' stands in place of
  // 'circle', not beside it.
  expect(await storedSymbols()).toEqual(['diamond']);
});
