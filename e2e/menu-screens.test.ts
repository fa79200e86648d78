/*
 * Drives the real game in one browser page and checks its menu screens, from the idle high-score
 * board to disposal of the whole page. Before the game loads, beforeAll plants a kept score board
 * and a quicker idle timer. The tests share that page and build on one another: the first one
 * enters the menu, and those after it close what they opened so that the next starts from there.
 * The last test disposes of the game, so nothing can follow it.
 */
import type { Page } from 'playwright-core';
import { beforeAll, expect, test } from 'vitest';
import { blockIdToIndex } from '../app/scripts/rules/block-table';
import { useBrowser } from './browser.fixture';
import { bundleFixture } from './bundle.fixture';
import { enterMenu, PATIENCE, SLOW_TEST_MS, SMALL_WINDOW } from './played-game.fixture';

const openGame = useBrowser();
let page: Page;

/** Runs in the page before its own scripts: the player was here before, and the idle menu soon begins its show. */
function comeBack(idleMs: number): void {
  // The first test looks for this name on the board, so the two must change together.
  const board = { cachedAt: 1, scores: [{ scoreId: 'a', name: 'Ann', score: 900, world: 1, level: 2 }] };
  localStorage.setItem('qv_highscores_cache_v2_campaign', JSON.stringify(board));
  // Kept before the replacement below; otherwise start would call itself without end.
  const { setTimeout } = window;
  let isImpatient = true;
  const start = (run: () => void, ms?: number) => {
    // A latch: once a timer is started while the rankings are open, it stays false. Until then a
    // wait of exactly idleMs, here 5000, becomes 50 ms; a wait of 300 stays 300. Afterwards 5000
    // means 5000 again, so the show does not keep breaking into later tests.
    isImpatient &&= !document.querySelector('.rankings-open');
    return setTimeout(run, isImpatient && ms === idleMs ? 50 : ms);
  };
  Object.assign(window, { setTimeout: start });
}

beforeAll(async () => {
  const content = await bundleFixture('runtime.fixture.ts');
  ({ page } = await openGame(SMALL_WINDOW, '', async (context) => {
    // The function is sent to the page as text and cannot see variables of this module, so the
    // idle time travels as its argument.
    await context.addInitScript(comeBack, 5000);
    await context.addInitScript({ content });
  }));
}, SLOW_TEST_MS);

test('left alone without a network, the menu shows the board that it has kept', {
  timeout: SLOW_TEST_MS,
}, async () => {
  // QuorravelTest may not exist yet, hence the first check. The null fills the argument's place,
  // so that PATIENCE is taken as the options.
  await page.waitForFunction(
    () => window.QuorravelTest && !window.QuorravelTest.game._bootPreloadIsActive(),
    null,
    PATIENCE,
  );
  await page.keyboard.press('a');
  await page.waitForSelector('#start-screen.rankings-open .rankings-body :text("Ann")', PATIENCE);
  await enterMenu(page);
  // The following tests press menu keys, so the board has to be gone first.
  await page.waitForSelector('#start-screen:not(.rankings-open)', PATIENCE);
});

test.each([
  ['settings-open', '5'],
  ['inventory-open', '2'],
])('the first key after %s belongs to the menu again', async (mark, digit) => {
  // A locator searches anew on each use, so the same one can count 0 after Escape and 1 after
  // Enter.
  const isOpen = page.locator(`#start-screen.${mark}`);
  await page.keyboard.press(digit);
  await isOpen.waitFor(PATIENCE);
  // The focus goes to a control of the screen.
  for (const key of ['ArrowDown', 'ArrowUp', 'Escape']) await page.keyboard.press(key);
  expect(await isOpen.count()).toBe(0);
  await page.keyboard.press('Enter');
  // Enter must reopen the same screen, which shows that the menu has its keys and its selection
  // back. count() does not wait, so the change has to be there once the press returns.
  expect(await isOpen.count()).toBe(1);
  await page.keyboard.press('Escape');
});

test('a backdrop that could not be had comes when the connection is back', async () => {
  const address = '**/desert/background.jpg?late';
  await page.route(address, (route) => route.abort());
  // Listening starts before the backdrop is added, or the failure could pass unheard.
  const failure = page.waitForEvent('requestfailed', (request) => request.url().endsWith('?late'));
  await page.evaluate(() => {
    const backdrop = document.body.appendChild(document.createElement('div'));
    backdrop.id = 'late-backdrop';
    backdrop.style.cssText =
      'height: 9px; background-image: url("assets/levels/campaign/desert/background.jpg?late")';
  });
  await failure;
  // The block has to go before the connection returns, or the second request would be aborted as
  // well.
  await page.unroute(address);
  const arrival = page.waitForResponse((response) => response.url().endsWith('?late'), PATIENCE);
  await page.evaluate(() => {
    const { game } = window.QuorravelTest;
    // The loss is reported first and the return second, so the game goes through both states.
    for (const isBack of [false, true]) game._setNetworkAvailable(isBack);
  });
  expect((await arrival).status()).toBe(200);
  await page.evaluate(() => document.getElementById('late-backdrop')?.remove());
});

test("the title of the inventory has room for the V's flourish", async () => {
  await page.keyboard.press('2');
  await page.waitForSelector('#start-screen.inventory-open', PATIENCE);
  const room = await page.locator('.inventory-title').evaluate((title) => {
    const { font } = getComputedStyle(title);
    const pen = Object.assign(document.createElement('canvas').getContext('2d')!, { font });
    const ink = pen.measureText(title.textContent);
    const letters = document.createRange();
    letters.selectNodeContents(title);
    const line = letters.getBoundingClientRect();
    const scale = line.height / (ink.fontBoundingBoxAscent + ink.fontBoundingBoxDescent);
    // The canvas gives the height of the ink in its own pixels, and scale turns that into pixels
    // on the screen. With line.top 100, a line height of 60, ascent 40 and descent 10, scale is
    // 1.2; ink rising 45 gives 100 + (40 - 45) * 1.2 = 94. A title box that starts at 90 leaves
    // room 4, one that starts at 96 gives -2 and fails.
    const inkTop = line.top + (ink.fontBoundingBoxAscent - ink.actualBoundingBoxAscent) * scale;
    return inkTop - title.getBoundingClientRect().top;
  });
  expect(room).toBeGreaterThanOrEqual(0);
  await page.keyboard.press('Escape');
});

test('the kind of each special block stands on a plate of its own in the help about it', async () => {
  const types = [blockIdToIndex('skull'), blockIdToIndex('bomb')];
  const plates = await page.evaluate((shown) => {
    const { game } = window.QuorravelTest;
    return shown.flatMap((type) => {
      game._gameplayIntroController().showSpecial(type, { force: true });
      const { backgroundColor, color } = getComputedStyle(document.querySelector('.special-intro-type')!);
      game._specialIntroSession.abort();
      return [backgroundColor, color];
    });
  }, types);
  expect(plates).not.toContain('rgba(0, 0, 0, 0)');
  // Two blocks give a plate and a text colour each, and the four must differ. If both texts were
  // white, the set would hold 3.
  expect(new Set(plates).size).toBe(4);
});

test("no key cap is drawn around a controller's button", async () => {
  // With void the page hands back nothing, so evaluate does not wait on whatever the dialog call
  // returns.
  await page.evaluate(() => void window.QuorravelTest.game.showPracticeUpgradesDialog(1));
  const button = page.locator('#practice-upgrades-help [data-gamepad-keycap]').first();
  // Being in the document is enough here; the button need not be visible for its style to be read.
  await button.waitFor({ ...PATIENCE, state: 'attached' });
  const cap = await button.evaluate((element) => {
    const { borderTopWidth, paddingLeft, backgroundImage } = getComputedStyle(element);
    return [borderTopWidth, paddingLeft, backgroundImage];
  });
  expect(cap).toEqual(['0px', '0px', 'none']);
  await page.keyboard.press('Escape');
  await page.waitForSelector('#practice-upgrades-modal', { ...PATIENCE, state: 'detached' });
});

test('the choice of upgrades can be closed by mouse, too', async () => {
  await page.evaluate(() => void window.QuorravelTest.game.showPracticeUpgradesDialog(1));
  // It waits until the button is what a click there meets.
  await page.click('#practice-upgrades-close', PATIENCE);
  await page.waitForSelector('#practice-upgrades-modal', { ...PATIENCE, state: 'detached' });
});

test('open achievements take up the language that comes with the settings of the player', async () => {
  await page.keyboard.press('3');
  await page.waitForSelector('.achievement-card', PATIENCE);
  const speak = (language: string) =>
    page.evaluate((code) => window.QuorravelTest.game.setLang(code), language);
  // The texts of a language are fetched when it is first asked for.
  await speak('es');
  await page.waitForSelector('.achievement-name:text-is("Trío perfecto")', PATIENCE);
  await speak('en');
  await page.waitForSelector('.achievement-name:text-is("Trío perfecto")', {
    ...PATIENCE,
    state: 'detached',
  });
  await page.keyboard.press('Escape');
  await page.waitForSelector('#achievements-screen', { ...PATIENCE, state: 'detached' });
});

test('a page that ends with its screens open gives everything back', {
  timeout: SLOW_TEST_MS,
}, async () => {
  await page.keyboard.press('3');
  await page.waitForSelector('#achievements-screen', PATIENCE);
  await page.evaluate(() => void window.QuorravelTest.game.showPracticeUpgradesDialog(1));
  await page.waitForSelector('#practice-upgrades-modal.active', PATIENCE);
  const cubes = await page.evaluateHandle(() =>
    document.querySelector<HTMLCanvasElement>('#start-cubes-canvas')!.getContext('webgl2'),
  );
  // Checked beforehand, since a context lost earlier would let the last expectation pass for the
  // wrong reason.
  expect(await cubes.evaluate((context) => context!.isContextLost())).toBe(false);

  await page.evaluate(() => window.QuorravelTest.dispose());
  await expect.poll(() => page.evaluate(() => window.runtimeBench.ledger.left())).toEqual([]);
  expect(await cubes.evaluate((context) => context!.isContextLost())).toBe(true);
});
