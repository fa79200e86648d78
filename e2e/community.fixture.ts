/*
 * Shared steps for the community tests: short content for the server, and helpers that wait, press
 * keys and get through levels. The content is cut to one level a world, so a whole campaign can be
 * won in a test.
 */
import type { Page } from 'playwright-core';
import type { Services } from '../server/services';
import { writeCampaign } from '../server/worlds/campaign-rows';
import { SAMPLE_CAMPAIGN, SAMPLE_WORLDS } from '../server/worlds/samples/samples';
import { insertWorld } from '../server/worlds/world-rows';
import { winLevel } from './online-match.fixture';
import { chooseMode, PATIENCE, untilPieceFalls } from './played-game.fixture';

/**
 * Read as markup, this would become an image whose failed loading throws an error. Shown as text,
 * it appears letter for letter.
 */
export const MARKUP_NAME = '<img src=x onerror=throw(1)>';

/** Two worlds of one level each, the second named by a prankster, and a campaign of both. */
export async function installShortContent({ database, clock }: Services): Promise<void> {
  const now = clock();
  const worlds = SAMPLE_WORLDS.slice(0, 2).map((world, index) => ({
    ...world,
    name: index ? { en: MARKUP_NAME } : world.name,
    levels: world.levels?.slice(0, 1),
    approvedAt: now - index,
  }));
  // The worlds go in first, as the campaign names their ids. If one insert fails, nothing is kept.
  await database.transaction(async (tx) => {
    for (const world of worlds) await insertWorld(tx, { ...world, isPublic: 1, approved: 1, createdAt: now });
    await writeCampaign(tx, { ...SAMPLE_CAMPAIGN, worldIds: worlds.map(({ worldId }) => worldId) }, now);
  });
}

export const sees = (page: Page, selector: string) => page.waitForSelector(selector, PATIENCE);

export const openCommunity = (page: Page): Promise<void> => chooseMode(page, '7');

export async function pressKeys(page: Page, ...keys: string[]): Promise<void> {
  for (const key of keys) await page.keyboard.press(key);
}

/** Presses Enter through banners, maps and pages. Looking and pressing are one step, so no key lands on the goal. */
export async function confirmUntil(page: Page, selector: string): Promise<void> {
  // Runs in the page every 200 ms and stops at the first look that finds the goal, before another
  // Enter is sent.
  await page.waitForFunction(
    (goal) => {
      if (document.querySelector(goal)) return true;
      for (const type of ['keydown', 'keyup'])
        (document.activeElement ?? document.body).dispatchEvent(
          new KeyboardEvent(type, { key: 'Enter', code: 'Enter', bubbles: true, cancelable: true }),
        );
      return false;
    },
    selector,
    { ...PATIENCE, polling: 200 },
  );
}

export async function completeLevel(page: Page): Promise<void> {
  await untilPieceFalls(page);
  await winLevel(page);
}
