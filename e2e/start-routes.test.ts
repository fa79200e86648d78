/*
 * Starts the game by each of its routes on one shared page, through keys and the map or by a
 * direct call, and waits until a piece falls. The session must then name the expected mode. After
 * each test the start screen returns, because the next route sets out from there.
 */
import type { Page } from 'playwright-core';
import { afterEach, beforeAll, expect, test } from 'vitest';
import { INFERNO_WORLD } from '../app/scripts/inferno/inferno-world';
import { useBrowser } from './browser.fixture';
import {
  chooseMode,
  enterMenu,
  PATIENCE,
  SLOW_TEST_MS,
  SMALL_WINDOW,
  startFromMap,
  untilPieceFalls,
} from './played-game.fixture';

const openGame = useBrowser();
let page: Page;
let errors: string[];

beforeAll(async () => {
  ({ page, errors } = await openGame(SMALL_WINDOW));
  await enterMenu(page);
}, SLOW_TEST_MS);

afterEach(() => page.evaluate(() => window.QuorravelTest.game.showStartScreen()));

async function playFromMap(key: string): Promise<void> {
  await chooseMode(page, key);
  await startFromMap(page);
}

/** It stands at the end of the campaign. */
const playBoss = () => page.evaluate(() => void window.QuorravelTest.game._startInferno());

/** On the practice map he stands behind the last world. */
const practiseBoss = () =>
  page.evaluate((worldRef) => {
    // This function runs in the page, where the imports of the test do not exist, so the world
    // comes in as an argument. The boss's level is one past the campaign's total.
    const { game } = window.QuorravelTest;
    const options = { practice: true, inferno: true };
    void game._launchPreparedGameplay({ worldRef, startLevel: game.campaignTotalLevels() + 1, options });
  }, INFERNO_WORLD);

/** The menu starts it when nobody touches it for a while, but not while the layer behind PLAY is open. */
async function waitForDemo(): Promise<void> {
  if (await page.locator('.play-modes-open').count()) await page.keyboard.press('Escape');
  await page.waitForFunction(() => window.QuorravelTest.game._isAttractorMainMenuEligible(), null, PATIENCE);
  // With void the call hands back no promise, so evaluate does not wait for the demo; the tests
  // wait for its piece instead.
  await page.evaluate(() => void window.QuorravelTest.game._startGameplayDemo());
}

test.each([
  ['the campaign', () => playFromMap('2'), 'campaign'],
  ['a practice', () => playFromMap('4'), 'practice_campaign'],
  ['survival', () => chooseMode(page, '3'), 'survival'],
  ['the boss', playBoss, 'campaign'],
  ['the boss in practice', practiseBoss, 'practice_campaign'],
  ['the demo', waitForDemo, null],
])('%s starts, and a piece falls', { timeout: SLOW_TEST_MS }, async (_, play, mode) => {
  await play();
  await untilPieceFalls(page);
  expect(await page.evaluate(() => window.QuorravelTest.game._gameplayModeSession.mode())).toBe(mode);
  expect(errors).toEqual([]);
});

test("the demo's prompt makes way for the cause of a death", { timeout: SLOW_TEST_MS }, async () => {
  await waitForDemo();
  // The prompt must have been there first: isVisible below is also false for an element that never
  // came.
  await page.waitForSelector('#demo-play-prompt', PATIENCE);
  await untilPieceFalls(page);
  await page.evaluate(() => window.QuorravelTest.game.triggerGameOver());
  await page.waitForSelector('.death-announcement', PATIENCE);
  expect(await page.isVisible('#demo-play-prompt')).toBe(false);
});
