/*
 * Runs a solo game in a real browser page, lets a match or a co-op game cut into it, and checks
 * what the solo game has kept or lost afterwards. One page is opened for all tests, with the
 * bundled bench injected as an init script, and each check calls a method of
 * window.afterMatchBench through page.evaluate and compares the plain value it returns. The page
 * and its error list are shared, so a test starts from whatever the ones before it left behind.
 * The last test looks at the errors gathered since the page opened.
 */
import type { Page } from 'playwright-core';
import { beforeAll, expect, test } from 'vitest';
import type {
  AfterMatchBench,
  Errand,
  GameEnd,
  MatchEnd,
  Moment,
  Takeover,
  UnderRoom,
} from './after-match.fixture';
import { useBrowser } from './browser.fixture';
import { bundleFixture } from './bundle.fixture';
import { PATIENCE, SLOW_TEST_MS, SMALL_WINDOW } from './played-game.fixture';
import type { Mode } from './solo-wire.fixture';

declare global {
  interface Window {
    afterMatchBench: AfterMatchBench;
  }
}

const openGame = useBrowser();
let page: Page;
let errors: string[];

beforeAll(async () => {
  const content = await bundleFixture('after-match.fixture.ts');
  // An init script runs before the page's own scripts, so the bench is in place by the time the
  // game loads.
  ({ page, errors } = await openGame(SMALL_WINDOW, '', (context) => context.addInitScript({ content })));
  // The bench goes online only after the game has put its handle on window.
  await page.waitForFunction(() => window.QuorravelTest, null, PATIENCE);
  await page.evaluate(() => window.afterMatchBench.goOnline());
}, SLOW_TEST_MS);

test('the first co-op game counts as soon as it is lost, whatever comes over its picture', async () => {
  expect(await page.evaluate(() => window.afterMatchBench.loseCoopGame())).toEqual([false, true]);
});

const GAMES: Mode[] = [
  'the campaign',
  'a practice',
  'survival',
  'the boss',
  "a player's world",
  'a playtest',
];
const ENDS: MatchEnd[] = [
  'a result',
  'giving up',
  'a start that is called off',
  'a rematch that is called off',
  'a lost co-op game',
  "the partner's leaving",
];

// Six games times six ends make 36 rows; the last four are ends that are tried from a practice
// only.
test.each<[Mode, MatchEnd]>([
  ...GAMES.flatMap((game) => ENDS.map((end): [Mode, MatchEnd] => [game, end])),
  ['a practice', 'giving up a co-op game'],
  ['a practice', 'signing out before the first world'],
  ['a practice', 'signing out before the result'],
  ['a practice', 'signing out in the middle'],
])(
  '%s comes back after %s',
  async (...row) => {
    // The callback is serialised and runs in the page, where it can't see the test's variables, so
    // the row travels as an argument.
    const { before, after } = await page.evaluate((row) => window.afterMatchBench.interrupt(...row), row);
    expect(after).toEqual(before);
  },
  SLOW_TEST_MS,
);

test.each<[Moment, leadsTo: string]>([
  ['the banner of a won level', 'next level'],
  ['the map behind it', 'next level'],
  ['the settings over a paused game', 'pause menu'],
  ['the credits over those', 'pause menu'],
  ['the last moment of a game', 'record'],
  ['its picture', 'record'],
])('%s still leads to the %s after a match', async (moment, leadsTo) => {
  expect(await page.evaluate((name) => window.afterMatchBench.outliveMatch(name), moment)).toBe(leadsTo);
});

test.each([
  'vs_hidenext',
  'vs_fallspeed',
  'vs_reverse',
  'vs_hallucinations',
  'vs_piece_rain',
  'vs_parasite_swarm',
])('%s waits with its survival run for the end of a match', async (hazard) => {
  const isAtWork = await page.evaluate((card) => window.afterMatchBench.leaveHazard(card), hazard);
  // At work before the match, still during it, and at work again once it is over.
  expect(isAtWork).toEqual([true, false, true]);
});

test('the question for a co-op record waits with the solo game, and comes after it', async () => {
  expect(await page.evaluate(() => window.afterMatchBench.keepQuestion())).toEqual({
    meanwhile: null,
    worldId: 'coop',
    score: 5000,
  });
});

test('a match that ends on its map begins no further level', async () => {
  const seen = await page.evaluate(() => window.afterMatchBench.winOnMap());
  expect(seen).toEqual({ begun: false, map: false });
});

// The board is null where the game that was left owes no record, as with a practice or a playtest.
test.each<[Mode, GameEnd, board: string | null]>([
  ['the campaign', 'the skull pulses', 'campaign'],
  ['the campaign', 'the death is announced', 'campaign'],
  ['the campaign', 'the picture shows', 'campaign'],
  ['survival', 'the picture shows', 'survival'],
  ["a player's world", 'the picture shows', 'garden'],
  ["a player's world", 'a campaign is won', 'garden'],
  ['the boss', 'the boss is beaten', 'campaign'],
  ['the boss', 'a won campaign is lost to him', 'campaign'],
  ['the boss', 'the picture shows', null],
  ['a practice', 'the picture shows', null],
  ['a playtest', 'the picture shows', null],
])(
  '%s: a friend is followed to the lobby when %s, and then a record is due for %s',
  async (mode, end, board) => {
    const seen = await page.evaluate((row) => window.afterMatchBench.followFriend(...row), [
      mode,
      end,
    ] as const);
    // The record is due but must not have been saved yet.
    expect(seen).toEqual({ board, isSaved: false });
  },
);

// The picture's dialog has to turn up after either takeover, so an answer that comes late is kept
// for it, not dropped.
test.each<[Errand, Takeover, afterwards: string]>([
  ['whether to ask for a rating', 'the lobby', ''],
  ['whether to ask for a rating', 'a match', ''],
  ['whether a picture is accepted', 'a match', 'image-moderation-dialog'],
  ['whether a picture is accepted', 'the lobby', 'image-moderation-dialog'],
])('the service tells late %s, and nothing opens over %s', async (errand, takeover, afterwards) => {
  const seen = await page.evaluate((row) => window.afterMatchBench.answerLate(...row), [
    errand,
    takeover,
  ] as const);
  expect(seen).toEqual({ meanwhile: '', afterwards });
});

test.each<UnderRoom>(["a level's guide", "the boss's words"])(
  "in a match's room, a controller leaves %s alone",
  async (what) => {
    expect(await page.evaluate((name) => window.afterMatchBench.pressOverRoom(name), what)).toBe(true);
  },
);

test("the menu beside a match closes a controller's quick messages", async () => {
  expect(await page.evaluate(() => window.afterMatchBench.openMenuOverWheel())).toEqual([true, false]);
});

test('nothing has failed unseen', () => {
  // Refused connections are tolerated, while every other error fails. This must stay the last
  // test, because the list fills up over all the others.
  expect(errors.filter((error) => !error.includes('ERR_CONNECTION_REFUSED'))).toEqual([]);
});
