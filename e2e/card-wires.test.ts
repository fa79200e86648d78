/*
 * Checks that each listed card really changes the rule it is meant for, by playing a scene of the
 * fixture without and with the card in one real game. The page is opened once, with seeded chance
 * and the bundled scenes injected, and is shared by all tests. They rely on the card table
 * clearing the board before each play. A separate test follows a black hole through a turn of the
 * board.
 */
import type { Page } from 'playwright-core';
import { beforeAll, expect, test } from 'vitest';
import { useBrowser } from './browser.fixture';
import { bundleFixture } from './bundle.fixture';
import type { Scene } from './card-wires.fixture';
import { enterMenu, SLOW_TEST_MS, SMALL_WINDOW, seedChance, untilPieceFalls } from './played-game.fixture';

const openGame = useBrowser();
let page: Page;

beforeAll(async () => {
  const content = await bundleFixture('card-wires.fixture.ts');
  ({ page } = await openGame(SMALL_WINDOW, '', async (context) => {
    // Init scripts run before the page's own, so chance is already seeded when the game starts.
    await context.addInitScript(seedChance, 5);
    await context.addInitScript({ content });
  }));
  await enterMenu(page);
  await page.evaluate(() => {
    const { game } = window.QuorravelTest;
    game._languagePreferences.tipsEnabled = false;
    // Not awaited: the call returns at once, and `untilPieceFalls` does the waiting.
    void game._launchPreparedGameplay({ startLevel: 5, options: { skipIntro: true } });
  });
  await untilPieceFalls(page);
}, SLOW_TEST_MS);

test('a black hole turns with the board', async () => {
  const { before, after, cols } = await page.evaluate(() => window.cardTable.turnWithBlackHole());
  expect(before).toMatchObject({ top: 12, bottom: 13, left: 0, right: 1 });
  // The turn mirrors both axes. On 14 rows, 12 and 13 become 1 and 0, and columns 0 and 1 become
  // the last two.
  expect(after).toMatchObject({ top: 0, bottom: 1, left: cols - 2, right: cols - 1 });
});

test.each<[card: string, effect: 'raises' | 'lowers', Scene]>([
  ['speed_reduce_1', 'lowers', 'fallSpeed'],
  ['lava_resist_1', 'raises', 'pulsesToBurn'],
  ['woodencrate_resist_1', 'raises', 'blocksToBreakACrate'],
  ['hook_1', 'lowers', 'pointsHooked'],
  ['hook_vs_permanent', 'lowers', 'pointsHooked'],
  ['steampunk_gear_block_1', 'lowers', 'gearTurns'],
  ['cursed_statue_shield_1', 'lowers', 'statuesWoken'],
  ['cursed_statue_delay_1', 'raises', 'curseInterval'],
  ['bomb_power_1', 'lowers', 'bricksAfterBlast'],
  ['bomb_expand_1', 'raises', 'blastReach'],
  ['bull_1', 'raises', 'columnsPushed'],
  ['score_x2_1', 'raises', 'points'],
  ['xp_plus_1', 'raises', 'experience'],
  ['oracle_peek_3', 'raises', 'piecesForetold'],
  ['extra_choice_3', 'raises', 'cardsOffered'],
  ['jackpot_brake_1', 'lowers', 'reelSpeed'],
  ['jackpot_time_1', 'raises', 'reelTime'],
  ['luck_1', 'raises', 'luckyPieces'],
  ['skull_shield_1', 'lowers', 'deathsOnASkull'],
])('%s %s %s', async (card, effect, scene) => {
  // The plain play comes first and is finished before the card is applied, since both use the same
  // board.
  const [without, withCard] = await page.evaluate(
    async ([name, id]) => [await window.cardTable.play(name), await window.cardTable.play(name, id)],
    [scene, card] as const,
  );
  // Both comparisons are strict, so a card without effect fails either way.
  if (effect === 'raises') expect(withCard).toBeGreaterThan(without);
  else expect(withCard).toBeLessThan(without);
});
