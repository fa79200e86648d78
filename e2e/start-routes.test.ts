import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { useBrowser } from './browser';
import { chooseMode, enterMenu, SMALL_WINDOW, startFromMap, untilPieceFalls } from './played-game';

const openGame = useBrowser();

async function playCampaign(page: Page): Promise<void> {
  await chooseMode(page, '2');
  await startFromMap(page);
}

async function playPractice(page: Page): Promise<void> {
  await chooseMode(page, '4');
  await startFromMap(page);
}

const playSurvival = (page: Page) => chooseMode(page, '3');

/** It stands at the end of the campaign. */
const playBoss = (page: Page) => page.evaluate(() => void window.QuorravelTest.game._startInferno());

test.each([
  ['the campaign', playCampaign, 'campaign'],
  ['a practice', playPractice, 'practice_campaign'],
  ['survival', playSurvival, 'survival'],
  ['the boss', playBoss, 'campaign'],
])('%s starts, and a piece falls', async (_, play, mode) => {
  const { page } = await openGame(SMALL_WINDOW);
  await enterMenu(page);
  await play(page);
  await untilPieceFalls(page);
  expect(await page.evaluate(() => window.QuorravelTest.game._gameplayModeSession.mode())).toBe(mode);
});
