/*
 * Drives the built game in a real browser through its start: download budgets, the loading screen,
 * the title and the handover to the menu. Tests open their page through openGame, which closes the
 * context afterwards, and steer timing by holding back or aborting script requests. What depends
 * on the order of arrival has to be set up before the page loads or reloads. Once the game runs,
 * some tests reach into it through window.QuorravelTest.
 */
import type { BrowserContextOptions, Page } from 'playwright-core';
import { describe, expect, onTestFinished, test } from 'vitest';
import { splash } from '../app/scripts/i18n/es/splash';
import { useBrowser } from './browser.fixture';
import { holdBack } from './page.fixture';
import { PATIENCE, SMALL_WINDOW } from './played-game.fixture';
import { followStart, watchStart } from './start-costs';

const openPage = useBrowser();

/** A title that is left open goes on drawing. */
const openGame: typeof openPage = async (...settings) => {
  const opened = await openPage(...settings);
  // Registered only once the page is open, and run whether the test passes or fails.
  onTestFinished(() => opened.page.context().close());
  return opened;
};

const TITLE_TEXTS = '**/build/es-*.js';
const GAME_SCRIPT = '**/build/composition-root-*.js';

test('the title needs less than 1.5 MB of script and 3 MB of pictures', async () => {
  // The watcher goes in as an init script, so it runs before the page's own scripts and can see
  // the first downloads.
  const { page, errors } = await openGame({ ...SMALL_WINDOW, locale: 'zh-CN' }, '', (context) =>
    context.addInitScript(watchStart),
  );
  const { title, menu } = await followStart(page);
  expect(title.scriptBytes).toBeLessThan(1_500_000);
  expect(title.pictureBytes).toBeLessThan(3_000_000);
  // Files that the count overlooks would pass any budget.
  expect(Math.min(title.scriptBytes, title.pictureBytes)).toBeGreaterThan(300_000);
  expect(menu.scriptBytes).toBeLessThan(3_000_000);
  expect(errors).toEqual([]);
});

test('the page opens on its loading screen, in the language of the browser, without an error', async () => {
  // Without its Spanish texts the page stays on the loading screen long enough to be looked at.
  // The region is dropped: es-MX gives lang "es".
  const { page, errors } = await openGame({ locale: 'es-MX' }, '', (context) =>
    holdBack(context, TITLE_TEXTS),
  );
  expect(await page.locator('#loading-screen').isVisible()).toBe(true);
  expect(await page.locator('html').getAttribute('lang')).toBe('es');
  // decode() resolves with undefined and rejects for a broken picture, so this proves that the
  // logo really loaded.
  expect(
    await page.locator('#loading-logo').evaluate((logo: HTMLImageElement) => logo.decode()),
  ).toBeUndefined();
  expect(errors).toEqual([]);
});

// The numbers fit a surface of 1920 × 1080, scaled to fit and centred. At 2560 wide the scale is 1
// and (2560 - 1920) / 2 = 320 is left on each side; at 960 × 600 the scale is 0.5, the height 540,
// and 30 is left above and below.
test.each([
  { width: 2560, height: 1080, transform: 'translate(320px, 0px) scale(1)' },
  { width: 960, height: 600, transform: 'translate(0px, 30px) scale(0.5)' },
])('a window of $width × $height holds the whole surface', async ({ transform, ...viewport }) => {
  const { page } = await openGame({ viewport });
  expect(await page.evaluate(() => document.body.style.transform)).toBe(transform);
});

test('a game that does not arrive says so, and can be tried again', async () => {
  const { page } = await openGame({ locale: 'es-ES' });
  // Set after the first opening, so it is the reload that fails. It must be lifted before the
  // retry is clicked, or that would fail too.
  await page.route('**/build/*.js', (route) => route.abort());
  await page.reload();
  expect(await page.getByRole('alert').textContent()).toBe('No se ha podido iniciar Quorravel.');
  expect(await page.locator('#loading-spinner').isVisible()).toBe(false);
  await page.unroute('**/build/*.js');
  await page.getByRole('button', { name: 'Reintentar' }).click();
  await page.getByRole('alert').waitFor({ state: 'detached' });
});

describe('the title, before the game has come', () => {
  async function openTitle(options: BrowserContextOptions = {}) {
    // Does nothing until the setup callback replaces it; the return below reads it after that.
    let letGameCome = () => {};
    const opened = await openGame({ ...SMALL_WINDOW, ...options }, '', async (context) => {
      letGameCome = await holdBack(context, GAME_SCRIPT);
    });
    await opened.page.waitForSelector('#loading-screen', { state: 'detached', ...PATIENCE });
    return { ...opened, letGameCome };
  }

  const prompt = (page: Page) => page.locator('.splash-prompt:visible').textContent();

  const pushButton = (page: Page) =>
    page.evaluate(async () => {
      for (const pressed of [true, false]) {
        // An own property hides the navigator's built-in method. The empty first slot makes the
        // reader skip null entries, and each state lasts one animation frame, so polling can see
        // press and release.
        Object.assign(navigator, { getGamepads: () => [null, { buttons: [{ pressed }] }] });
        await new Promise(requestAnimationFrame);
      }
      Object.assign(navigator, { getGamepads: () => [] });
    });

  test.each<[string, (page: Page) => Promise<void>]>([
    ['key', (page) => page.keyboard.press('Enter')],
    ['click', (page) => page.mouse.click(240, 135)],
    ["controller's button", pushButton],
  ])('keeps a %s, which then opens the menu and nothing in it', async (_, answer) => {
    const { page, errors, letGameCome } = await openTitle({ locale: 'es-ES' });
    // Escape is no answer: the prompt must still be asking afterwards.
    await page.keyboard.press('Escape');
    expect(await prompt(page)).toBe(splash['splash.press']);
    await answer(page);
    expect(await prompt(page)).toBe('Cargando');
    letGameCome();
    await page.waitForSelector('#start-screen:not(.splash)', PATIENCE);
    const track = await page.evaluate(() => {
      const { game } = window.QuorravelTest;
      // A slow test would find the show of a menu that is left alone.
      game._menuAttractor.stop();
      return game.ZUZeziz.getCurrentTrack();
    });
    expect(track).toBe('main');
    // The kept answer may be spent only once, on leaving the title. The next Enter is a fresh one
    // and does open the play modes.
    expect(await page.locator('.splash-prompt, .play-modes-open').count()).toBe(0);
    await page.keyboard.press('Enter');
    await page.waitForSelector('.play-modes-open', { state: 'attached', ...PATIENCE });
    expect(errors).toEqual([]);
  });

  test('stays as it is when the game comes, until it is answered', async () => {
    const { page, letGameCome } = await openTitle();
    // A handle stays with this very canvas, where a locator would look again and accept a
    // replacement.
    const cubes = await page.locator('#start-cubes-canvas').elementHandle();
    letGameCome();
    // Undefined while there is no game yet, so the strict comparison waits for the game and for
    // the end of its preload.
    await page.waitForFunction(
      () => window.QuorravelTest?.game._bootPreloadIsActive() === false,
      null,
      PATIENCE,
    );
    expect(await cubes?.evaluate((canvas) => canvas.isConnected)).toBe(true);
    expect(await prompt(page)).toBe('Press any key to continue');
  });

  test('gives way to the news that the game has not arrived, which is reported', async () => {
    const { page } = await openTitle();
    // A page's route goes before those of its context, so the abort wins although openTitle held
    // back the same script there.
    await page.route(GAME_SCRIPT, (route) => route.abort());
    // Listening starts before the reload, since a request already sent would be missed.
    const report = page.waitForRequest((request) => /\/errors$/.test(request.url()), PATIENCE);
    await page.reload();
    expect(await page.getByRole('alert').textContent(PATIENCE)).toBe('Quorravel could not start.');
    expect((await report).postData()).toContain('composition-root');
    // The wait for the load event is set up before the key is pressed, so a quick reload cannot
    // slip past it.
    await Promise.all([page.waitForEvent('load', PATIENCE), page.keyboard.press('Enter')]);
  });
});

test.each([
  { width: 390, height: 844 },
  { width: 844, height: 340 },
])('a phone of $width × $height is asked to come back with a larger screen', async (viewport) => {
  const { page } = await openGame({
    viewport,
    userAgent: 'Mozilla/5.0 (Linux; Android 15; Pixel 9) Chrome/140 Mobile Safari/537.36',
  });
  const message = page.locator('#mobile-loading-message');
  expect(await message.isVisible()).toBe(true);
  // The logo has to be there before the message is measured, as its size may move the text.
  await page.locator('#loading-logo').evaluate((logo: HTMLImageElement) => logo.decode());
  const { y, height } = (await message.boundingBox())!;
  // The message must end more than 20 pixels above the lower edge: before 320 in the window that
  // is 340 high.
  expect(y + height).toBeLessThan(viewport.height - 20);
  expect(await page.locator('#loading-spinner').isVisible()).toBe(false);
  expect(await page.locator('#start-screen').isVisible()).toBe(false);
});
