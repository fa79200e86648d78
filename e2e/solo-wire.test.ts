/*
 * Plays game after game in one browser page and checks what each start, end or change of game
 * leaves behind. The bundled fixture enters the page as an init script; the tests call
 * window.soloBench there and compare the plain data it answers. Page, error list, seated game and
 * saves are shared, so the order of the tests counts.
 */
import type { Page } from 'playwright-core';
import { beforeAll, expect, test } from 'vitest';
import { useBrowser } from './browser.fixture';
import { bundleFixture } from './bundle.fixture';
import type { GameFacts } from './game-facts.fixture';
import { PATIENCE, SLOW_TEST_MS, SMALL_WINDOW } from './played-game.fixture';
import type { Mode, SoloBench, Way } from './solo-wire.fixture';

declare global {
  interface Window {
    soloBench: SoloBench;
  }
}

const openGame = useBrowser();
let page: Page;
let errors: string[];

beforeAll(async () => {
  const content = await bundleFixture('solo-wire.fixture.ts');
  ({ page, errors } = await openGame(SMALL_WINDOW, '', (context) => context.addInitScript({ content })));
  await page.waitForFunction(() => window.QuorravelTest, null, PATIENCE);
  await page.evaluate(() => window.soloBench.open());
}, SLOW_TEST_MS);

/** By mode: what a player meets in the first game after sitting down. */
const fresh: Partial<Record<Mode, GameFacts>> = {};
/**
 * Keeps the facts by mode: the campaign's first row plays it afresh, and its second row and the
 * next-level test get the same answer. The fresh game has a seat of its own.
 */
const meetAfresh = async (mode: Mode): Promise<GameFacts> =>
  (fresh[mode] ??= await page.evaluate((name) => window.soloBench.startAfresh(name), mode));

const MAP = 'campaign-worlds-open';
const RANKINGS = 'rankings-open';

// One after the other, so that each game follows another kind of game and another end.
test.each<[Mode, Way, screen: string, saved: string[]]>([
  ['the campaign', 'quits', '', ['campaign']],
  ['a practice', 'loses', MAP, ['campaign']],
  ['the boss', 'wins', '', []],
  ["a player's world", 'quits', '', []],
  ['survival', 'quits', '', ['survival']],
  ['the campaign', 'loses', RANKINGS, ['survival']],
  ['a practice', 'wins', MAP, ['survival']],
  ['survival', 'loses', RANKINGS, []],
  ["a player's world", 'loses', RANKINGS, []],
  ['the boss', 'loses', '', []],
  ['a practice', 'quits', MAP, []],
])(
  '%s starts afresh, and who %s finds what belongs there',
  async (mode, way, screen, saved) => {
    // Both starts seed chance with 7, so the shared seat, with its earlier games behind it, must
    // match a new one exactly.
    expect(await page.evaluate((name) => window.soloBench.start(name), mode)).toEqual(await meetAfresh(mode));
    const hasOvertime = await page.evaluate(() => window.soloBench.play());
    expect(hasOvertime).toBe(['the campaign', 'a practice', 'the boss'].includes(mode));
    const found = await page.evaluate((name) => window.soloBench.leave(name), way);
    // Saves go on from row to row: survival, left in the fifth, outlasts a campaign and a practice
    // and is gone once survival itself is lost. savedLater is read after the menu and 3000 ms
    // more, so a late write shows too.
    expect(found).toEqual({ screen, music: 'main', saved, savedLater: saved, remains: [] });
  },
  SLOW_TEST_MS,
);

test('the next level starts as on a fresh page, but for what a player carries on', async () => {
  const { run, speeds, board, missions, suffers } = await meetAfresh('the campaign');
  const { levelOvertime, timeLeftMs, dropMs } = run;
  // Level 4 is played into overtime and won, then level 5 is held against a campaign begun there.
  // Facts not named here may differ.
  expect(await page.evaluate(() => window.soloBench.reachNextLevel())).toMatchObject({
    run: { levelOvertime, timeLeftMs, dropMs },
    speeds,
    board,
    missions,
    suffers,
  });
});

test('a hook lets go of the score when the level is won', async () => {
  // The bench waits for the theft, so a hook that takes nothing ends in an error there; the second
  // value is the one that tells.
  expect(await page.evaluate(() => window.soloBench.winUnderHook())).toEqual([true, false]);
});

test('a campaign game that is left during a jackpot goes on before it, with its items, but not as a practice', async () => {
  const { before, after, practice, campaign, items } = await page.evaluate(() =>
    window.soloBench.leaveJackpotAndReturn(),
  );
  expect(after).toBe(before);
  expect([practice, campaign]).toEqual(['map', 'saved game']);
  expect(items[0]).toBeGreaterThan(0);
  expect(items[1]).toBe(items[0]);
});

test.each([500, 0])('a forgotten game with %i points leaves that of another window alone', async (points) => {
  expect(await page.evaluate((points) => window.soloBench.keepsNewerGame(points), points)).toBe(true);
});

test("a record's place that comes late asks for no name over the next game", async () => {
  expect(await page.evaluate(() => window.soloBench.startBeforePlace())).toBe(false);
});

test('a won playtest does not end in the menu', async () => {
  expect(await page.evaluate(() => window.soloBench.winPlaytest())).toBe('no menu');
});

// The bench stops counting at 12, so 10 means that the queue did come back.
test('every hazard of a survival run strikes, and a hidden queue shows again after ten turns', async () => {
  expect(await page.evaluate(() => window.soloBench.sufferEachHazard())).toBe(10);
});

test('the boss speaks to his own music, also while nobody listens', async () => {
  expect(await page.evaluate(() => window.soloBench.meetBoss())).toBe('inferno');
});

test('the boss has no word for who loses right after the blow that would make him speak', async () => {
  expect(await page.evaluate(() => window.soloBench.loseAfterBlow(4000))).toBe(false);
});

test('at the boss, pieces fall faster with every minute', async () => {
  const [atFirst, later] = await page.evaluate(() => window.soloBench.fightForAMinute());
  expect(later).toBeGreaterThan(atFirst);
  // Standing in the last test, this also covers what the page reported during the earlier ones.
  expect(errors.filter((error) => !error.includes('ERR_CONNECTION_REFUSED'))).toEqual([]);
});
