/*
 * Plays two-player games through one browser page and checks that both players end up with the
 * same boards, points, dialogs and outcome. The bundled fixture puts its functions on window; a
 * test calls one with page.evaluate, the whole scenario runs in the browser, and a plain summary
 * comes back to be asserted here. The page and its error list are opened once and shared, so an
 * error recorded in one test also fails the later tests that expect an empty list. The tests run
 * in the order they stand, and the last one relies on that.
 */
import type { Page } from 'playwright-core';
import { beforeAll, expect, test } from 'vitest';
import type { PlainItemKind } from '../app/scripts/inventory/types';
import { useBrowser } from './browser.fixture';
import { bundleFixture } from './bundle.fixture';
import type {
  ChooseBesideMenu,
  Crossing,
  DieOnWire,
  EndBesideMenu,
  LandBesideLoad,
  LinkOnWire,
  MatchPastMystery,
  OpenUnderOthers,
  PlayOnWire,
  Release,
  ReleaseAbovePiece,
  WaitForLanding,
} from './coop-wire.fixture';
import { enterMenu, SLOW_TEST_MS, SMALL_WINDOW } from './played-game.fixture';

/**
 * The callbacks given to page.evaluate are type-checked here but run in the browser, so they find
 * these functions on window. Taking the types from the fixture makes a changed signature fail to
 * compile in the tests that call it.
 */
declare global {
  interface Window {
    playOnWire: PlayOnWire;
    dieOnWire: DieOnWire;
    endBesideMenu: EndBesideMenu;
    chooseBesideMenu: ChooseBesideMenu;
    linkOnWire: LinkOnWire;
    matchPastMystery: MatchPastMystery;
    openUnderOthers: OpenUnderOthers;
    waitForLanding: WaitForLanding;
    landBesideLoad: LandBesideLoad;
    releaseAbovePiece: ReleaseAbovePiece;
  }
}

const openGame = useBrowser();
let page: Page;
let errors: string[];
/**
 * Set in beforeAll, so it is still undefined while the test.each tables are built. Read it only
 * inside test bodies.
 */
let lastLevel: number;

beforeAll(async () => {
  const content = await bundleFixture('coop-wire.fixture.ts');
  // The bundle goes in as an init script, which the browser runs before the page's own scripts, so
  // the functions are on window by the time a test calls them. The parentheses make this an
  // assignment to the variables above instead of a block.
  ({ page, errors } = await openGame(SMALL_WINDOW, '', (context) => context.addInitScript({ content })));
  await enterMenu(page);
  lastLevel = await page.evaluate(() => window.QuorravelTest.game.campaignTotalLevels());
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
  // The level comes in as an argument because the callback is serialised and cannot reach
  // variables of the test. Odd levels such as 5, 7 and 29 set at60Frames and even ones such as 4
  // and 12 do not, so the table covers both settings without running each level twice.
  const { end, rests, story } = await page.evaluate((game) => window.playOnWire(game), {
    level,
    seed: 1,
    pieces: 32,
    at60Frames: level % 2 === 1,
  });
  // The story is the message printed on failure, so a wrong ending comes with its account.
  expect(end, story).toBe('advanced');
  // At least four rests are required, so a game that hardly got going cannot pass as one whose
  // boards agreed.
  expect(rests).toBeGreaterThan(3);
  expect(errors).toEqual([]);
});

test.each<[PlainItemKind, number]>([
  ['earthquake', 7],
  ['board_clear', 7],
  ['ice_boot', 20],
  ['hook_shield', 30],
])('an item (%s) that the players use leaves the two boards alike', async (item, level) => {
  const { end, rests, itemsUsed, story } = await page.evaluate((game) => window.playOnWire(game), {
    level,
    seed: 1,
    pieces: 32,
    item,
  });
  expect(end, story).toBe('advanced');
  expect(rests).toBeGreaterThan(3);
  // The smallest count must be above zero, so each player has to have used the item; [3, 0] would
  // fail.
  expect(Math.min(...itemsUsed)).toBeGreaterThan(0);
  expect(errors).toEqual([]);
});

test('a link that joins the cascade of the other player counts alone, and alike on both pages', async () => {
  // Six games: either player links first, and the second link follows with a delay of 0, 60 or
  // 300.
  const games = [0, 1].flatMap((first) => [0, 60, 300].map((delayMs) => ({ first, delayMs, size: 2 })));
  for (const game of games) {
    // Each of the two entries must be 4 * (30 + 40) + 50 = 330. The game is spread into both sides
    // of the comparison so that a failure also shows which order and delay it was.
    const { points } = await page.evaluate((links) => window.linkOnWire(links), game);
    // Two links of the first player's, four times their worth, and one of the second's.
    expect({ ...game, points }).toEqual({ ...game, points: Array(2).fill(4 * (30 + 40) + 50) });
  }
  expect(errors).toEqual([]);
});

test.each([
  [7, 1],
  [16, 3],
  [25, 1],
])(
  'at level %i (%i) both have gained the same at each rest, however their links crossed',
  async (level, seed) => {
    const { end, story } = await page.evaluate((game) => window.playOnWire(game), {
      ...{ level, seed, pieces: 60 },
      withoutCards: true,
    });
    expect(end, story).toBe('advanced');
    expect(errors).toEqual([]);
  },
);

test('pieces that match in the air are replaced, though a mystery has opened beside them', async () => {
  expect(await page.evaluate(() => window.matchPastMystery())).toEqual([true, true]);
  expect(errors).toEqual([]);
});

test("what a mystery was hiding takes its place on the partner's board, and nothing falls into it", async () => {
  const looks = await page.evaluate(() => window.openUnderOthers());
  // Filtering and comparing with an empty list makes a failure print the looks that were wrong. An
  // empty list of looks would pass here, but not the next line, where the last look must exist and
  // match in full.
  expect(looks.filter((look) => !look.startsWith('. 1 8 '))).toEqual([]);
  expect(looks.at(-1)).toBe('. 1 8 0');
  expect(errors).toEqual([]);
});

test('while a link waits for the falling piece of one player, the boards stay alike', async () => {
  expect(await page.evaluate(() => window.waitForLanding())).toBeLessThan(1000);
  expect(errors).toEqual([]);
});

test.each([
  ['the piece of the other lands', 'square'],
  ['the piece of the other links', 'circle'],
  ['a black hole eats', null],
])('what lies on the piece of one player stays there while %s', async (_, block) => {
  // A null block stands for the black hole case, in which no piece of the other player is named.
  expect(await page.evaluate((landing) => window.landBesideLoad(landing), block)).toBe(false);
  expect(errors).toEqual([]);
});

test.each<Release>(['a link of the partner', 'a black hole'])(
  'what %s lets fall onto the piece of one player hangs nowhere, and comes down on both boards alike',
  async (release) => {
    expect(await page.evaluate((by) => window.releaseAbovePiece(by), release)).toEqual([4, 13]);
    expect(errors).toEqual([]);
  },
);

test.each([0, 1])('a link of four wins its jackpot in the cascade of player %i, too', async (first) => {
  const { jackpotsOf } = await page.evaluate((links) => window.linkOnWire(links), {
    ...{ first, delayMs: 300, size: 4 },
  });
  // Exactly one jackpot is expected, and it belongs to the player who did not link first: with
  // first 0 the list is [1], with first 1 it is [0].
  expect(jackpotsOf).toEqual([1 - first]);
  expect(errors).toEqual([]);
});

test('a potion of one player wins the level for both', async () => {
  const { end, itemsUsed, story } = await page.evaluate((game) => window.playOnWire(game), {
    level: 7,
    seed: 1,
    item: 'potion' as const,
  });
  expect(end, story).toBe('advanced');
  // The first player used one potion and the second none, so the second advanced without any
  // potion of their own.
  expect(itemsUsed).toEqual([1, 0]);
});

test('the last level that one player wins completes the campaign for both', async () => {
  // After the last level the expected end is 'completed', where the other won games report
  // 'advanced'.
  const { end, story } = await page.evaluate(
    (level) => window.playOnWire({ level, seed: 1, item: 'potion' }),
    lastLevel,
  );
  expect(end, story).toBe('completed');
  expect(errors).toEqual([]);
});

test('an upgrade card opens the choice for both, and after a reroll they see the same new hand', async () => {
  const { end, itemsUsed, hands, story } = await page.evaluate((game) => window.playOnWire(game), {
    level: 7,
    seed: 1,
    pieces: 32,
    item: 'card_upgrade' as const,
  });
  expect(end, story).toBe('advanced');
  expect(Math.min(...itemsUsed)).toBeGreaterThan(0);
  // At least three hands must have been seen, each ending in '*'. The second player's list is then
  // compared whole, so the same hands must also come in the same order.
  expect(hands[0].length).toBeGreaterThan(2);
  expect(hands[0].filter((hand) => !hand.endsWith('*'))).toEqual([]);
  expect(hands[1]).toEqual(hands[0]);
  expect(errors).toEqual([]);
});

test('a skull ends the game for both', async () => {
  const { end, story } = await page.evaluate((game) => window.playOnWire(game), {
    level: 46,
    seed: 1,
  });
  expect(end, story).toBe('lost');
});

test.each<[Crossing, number]>([
  ['a choice of cards', 0],
  ['a choice of cards', 1],
  ['a jackpot', 0],
  ['a jackpot', 1],
  ['the won level', 0],
])('the game is over for both when %s crosses the death of player %i', async (crossing, dying) => {
  const seen = await page.evaluate((death) => window.dieOnWire(death), { crossing, dying });
  // Both players must show this same state, whichever of them died: nothing running, no dialog or
  // banner left over from the crossing event, and the game-over state reached.
  const over = { running: false, dialog: null, banner: false, gameOver: true };
  expect(seen).toEqual([over, over]);
  expect(errors).toEqual([]);
});

test('the menu beside the board goes when the game is lost, and when it is won', async () => {
  // Undefined asks for the lost game and the last level for the won one. The list is built in the
  // body because lastLevel is not known earlier.
  for (const level of [undefined, lastLevel]) {
    expect(await page.evaluate((last) => window.endBesideMenu(last), level)).toEqual([false, false]);
  }
  expect(errors).toEqual([]);
});

test("the menu beside the board makes way for the partner's cards", async () => {
  expect(await page.evaluate(() => window.chooseBesideMenu())).toBe(false);
  expect(errors).toEqual([]);
});

// Last: Ana has played all those games, and that of the one who has left still takes its time in every frame.
test('a new partner, whose first game it is, meets the same game and the same board', async () => {
  const { end, rests, starts, story } = await page.evaluate(() =>
    window.playOnWire({ level: 7, seed: 1, pieces: 32, item: 'earthquake', withNewcomer: true }),
  );
  // The starting boards are compared first, so a newcomer who begins differently is reported as
  // such and not as a later divergence.
  expect(starts[0]).toEqual(starts[1]);
  expect(end, story).toBe('advanced');
  expect(rests).toBeGreaterThan(3);
  expect(errors).toEqual([]);
});
