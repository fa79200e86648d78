import type { Page } from 'playwright-core';
import { afterEach, beforeAll, expect, test } from 'vitest';
import { useBrowser } from './browser';
import {
  chooseMode,
  enterMenu,
  SLOW_TEST_MS,
  SMALL_WINDOW,
  startFromMap,
  untilPieceFalls,
} from './played-game';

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

test.each([
  ['the campaign', () => playFromMap('2'), 'campaign'],
  ['a practice', () => playFromMap('4'), 'practice_campaign'],
  ['survival', () => chooseMode(page, '3'), 'survival'],
  ['the boss', playBoss, 'campaign'],
])('%s starts, and a piece falls', { timeout: SLOW_TEST_MS }, async (_, play, mode) => {
  await play();
  await untilPieceFalls(page);
  expect(await page.evaluate(() => window.QuorravelTest.game._gameplayModeSession.mode())).toBe(mode);
  expect(errors).toEqual([]);
});
