/*
 * Plays out in one browser page what happens when two things that hold play meet, then whether
 * Left, held through a single one, still moves the piece afterwards. The fixture's bundle is
 * injected into the page and puts its two functions on the window; the tests pass names in through
 * page.evaluate and judge the plain result. Tables of pairs and key presses are unfolded into the
 * cases. The page and its error list are shared, so each case starts from what the last one left.
 */
import type { Page } from 'playwright-core';
import { beforeAll, expect, test } from 'vitest';
import { useBrowser } from './browser.fixture';
import { bundleFixture } from './bundle.fixture';
import type { HoldName, MeetHolds, Meeting, Press, SteerThroughHold } from './play-holds.fixture';
import { enterMenu, SLOW_TEST_MS, SMALL_WINDOW } from './played-game.fixture';

declare global {
  interface Window {
    meetHolds: MeetHolds;
    steerThroughHold: SteerThroughHold;
  }
}

const openGame = useBrowser();
let page: Page;
let errors: string[];

beforeAll(async () => {
  const content = await bundleFixture('play-holds.fixture.ts');
  // An init script runs before the page's own scripts, so both functions exist once the page has
  // loaded.
  ({ page, errors } = await openGame(SMALL_WINDOW, '', (context) => context.addInitScript({ content })));
  await enterMenu(page);
}, SLOW_TEST_MS);

type Pair = [first: HoldName, second: HoldName, closedFirst?: HoldName];

/** What may happen at any moment. */
const UNASKED: HoldName[] = ['a lost picture', "a match's room", 'a player who is away'];
/** What comes of play itself. */
const OF_PLAY: HoldName[] = ['a choice of cards', "the boss's story", 'a jackpot'];
/** Two of those that one cascade can bring. The boss's level has no jackpot. */
const OF_A_CASCADE: [HoldName, HoldName][] = [
  ['a choice of cards', "the boss's story"],
  ['a choice of cards', 'a jackpot'],
];

/**
 * The fixture opens both with no frame between, so the order decides which one finds the other
 * already there.
 */
const inBothOrders = (one: HoldName, other: HoldName): Pair[] => [
  [one, other],
  [other, one],
];

/**
 * The slice pairs each name only with later ones: three names give three couples, six pairs in
 * both orders.
 */
const PAIRS: Pair[] = [
  ...OF_A_CASCADE.flatMap(([one, other]) => inBothOrders(one, other)),
  ...OF_PLAY.flatMap((name) => UNASKED.flatMap((other) => inBothOrders(name, other))),
  ...OF_PLAY.map((name): Pair => [name, 'the pause menu']),
  ...UNASKED.flatMap((name, at) => UNASKED.slice(at + 1).flatMap((other) => inBothOrders(name, other))),
  ...UNASKED.map((name): Pair => ['the countdown', name]),
  ...UNASKED.map((name): Pair => ['a hint', name]),
  ['a choice of cards', 'a hint'],
  ["the boss's story", 'a hint'],
  ['the pause menu', 'a lost picture'],
  ['the pause menu', "a match's room"],
  // Who closes the menu is back.
  ['the pause menu', 'a player who is away', 'a player who is away'],
  ['a choice of cards', 'a board exchange'],
  ['a choice of cards', 'a teleport'],
  ['a choice of cards', 'moving columns'],
];

/**
 * A pair that names no third hold is played twice, once for each order of closing.
 */
const MEETINGS = PAIRS.flatMap(([first, second, only]) =>
  (only ? [only] : [first, second]).map((closedFirst): Meeting => ({ first, second, closedFirst })),
);

test.each(MEETINGS)('$first, then $second; closed first: $closedFirst', async (meeting) => {
  const report = await page.evaluate((meeting) => window.meetHolds(meeting), meeting);
  // Emptying the shared list keeps one meeting's errors from failing the next. The lost context is
  // expected, since some meetings bring it about.
  expect(errors.splice(0).filter((text) => !text.startsWith('The gameplay GPU context was lost'))).toEqual(
    [],
  );
  // Sorted because the fixture sorts its own list.
  const opened = [meeting.first, meeting.second].sort();
  expect(report).toEqual({ opened, fellUnder: [], hidChoice: [], goesOn: true });
});

const EITHER: Press[] = ['before', 'meanwhile'];
/**
 * Presses under steers must bring a fresh piece to column 0; those under rests must not.
 */
const STEERING: [HoldName, steers: Press[], rests?: Press[]][] = [
  ['a choice of cards', EITHER],
  ['the pause menu', EITHER],
  ['a hint', EITHER],
  // Any key ends it.
  ["the boss's story", EITHER, ['as an answer']],
  ['a jackpot', EITHER],
  ['the countdown', EITHER],
  ['a lost picture', EITHER],
  ["a match's room", EITHER],
  // The page may have missed the release.
  ['a player who is away', ['meanwhile'], ['before']],
  ['a turn of the board', EITHER],
  ['a teleport', EITHER],
  ['one level back', EITHER],
  ['moving columns', EITHER],
  // The player gets another piece, on another board.
  ['a board exchange', [], EITHER],
];

// A release during the hold must stop the piece in every row, so it is added here: the boss's
// story gives two cases that move and two that don't.
test.each(
  STEERING.flatMap(([hold, steers, rests = []]) => [
    ...steers.map((press) => ({ hold, press, moves: true })),
    ...[...rests, 'before, and up meanwhile' as const].map((press) => ({ hold, press, moves: false })),
  ]),
)('$hold, with Left down $press: the piece moves on after it: $moves', async ({ hold, press, moves }) => {
  // Playwright runs this in the page, where the test's variables don't exist, so both values
  // travel as one argument.
  const steer = ([hold, press]: [HoldName, Press]) => window.steerThroughHold(hold, press);
  expect(await page.evaluate(steer, [hold, press] as [HoldName, Press])).toBe(moves);
});
