import type { Page } from 'playwright-core';
import { beforeAll, expect, test } from 'vitest';
import { useBrowser } from './browser.fixture';
import { bundleFixture } from './bundle.fixture';
import type { PlayOnWire } from './coop-wire.fixture';
import { enterMenu, SLOW_TEST_MS, SMALL_WINDOW } from './played-game.fixture';

declare global {
  interface Window {
    playOnWire: PlayOnWire;
  }
}

const openGame = useBrowser();
let page: Page;
let errors: string[];

beforeAll(async () => {
  const content = await bundleFixture('coop-wire.fixture.ts');
  ({ page, errors } = await openGame(SMALL_WINDOW, '', (context) => context.addInitScript({ content })));
  await enterMenu(page);
}, SLOW_TEST_MS);

test.each([
  ['missions for two', 4],
  ['crates and items', 5],
  ['bombs and bricks', 7],
  ['sand', 12],
  ['anvils', 14],
  ['ice', 20],
  ['portals', 29],
  ['hooks', 30],
  ['lava', 41],
  ['metal', 42],
  ['mysteries and jokers', 52],
  ['cursed statues', 55],
  ['gears', 58],
  ['a black hole', 69],
  ['a board that turns', 71],
])('with %s the two boards are alike at each rest, and both reach the next level', async (_, level) => {
  const { end, rests, story } = await page.evaluate((game) => window.playOnWire(game), {
    level,
    seed: 1,
    pieces: 32,
  });
  expect(end, story).toBe('advanced');
  expect(rests).toBeGreaterThan(3);
  expect(errors).toEqual([]);
});

test('a skull ends the game for both', async () => {
  const { end, story } = await page.evaluate((game) => window.playOnWire(game), {
    level: 46,
    seed: 1,
    pieces: 200,
  });
  expect(end, story).toBe('lost');
});
