/*
 * Checks who gets a press when a card stands in the corner: the game, its dialogs or the card. One
 * page is opened with the fixture's bundle and serves all tests, so they share its game and its
 * list of errors. Each row of a table is sent into the page and comes back as a plain report,
 * which is compared with a run without a card or with the view the card should have. The last test
 * reads the errors that the others have gathered, so it has to stay at the end.
 */
import type { Page } from 'playwright-core';
import { beforeAll, expect, test } from 'vitest';
import { useBrowser } from './browser.fixture';
import { bundleFixture } from './bundle.fixture';
import type { Card, NoticePressesBench, State } from './notice-presses.fixture';
import { PATIENCE, SLOW_TEST_MS, SMALL_WINDOW } from './played-game.fixture';

/**
 * This declares the type alone; the fixture's bundle puts the object there inside the page.
 */
declare global {
  interface Window {
    noticePressesBench: NoticePressesBench;
  }
}

const openGame = useBrowser();
let page: Page;
let errors: string[];

beforeAll(async () => {
  const content = await bundleFixture('notice-presses.fixture.ts');
  // The bundle is added to the context before the page loads, so it runs ahead of the page's own
  // scripts. The game is there later, which is why sitDown comes after the next wait.
  ({ page, errors } = await openGame(SMALL_WINDOW, '', (context) => context.addInitScript({ content })));
  await page.waitForFunction(() => window.QuorravelTest, null, PATIENCE);
  await page.evaluate(() => window.noticePressesBench.sitDown());
}, SLOW_TEST_MS);

/**
 * The function runs in the page and can't see this file's variables, so the row goes along as an
 * argument.
 */
const answer = (state: State, button: string, card: Card) =>
  page.evaluate((row) => window.noticePressesBench.answer(...row), [state, button, card] as const);

/** By a key and a controller's button. Once a match has begun, nobody hears of friends who come online. */
test.each<[State, key: string, button: string, withoutFriends?: boolean]>([
  ['the banner of a won level', 'Enter', 'A'],
  ['the map to the next level', 'Enter', 'A'],
  ['the map from the menu', 'Enter', 'A'],
  ["a screen of the menu's", 'Escape', 'B'],
  ['the pause menu', 'Enter', 'A'],
  ['the settings over a paused game', 'Escape', 'B'],
  ['the question before signing out', 'Enter', 'A'],
  ['a choice of cards', 'Enter', 'A'],
  ["the practice's cards", 'Enter', 'Escape'],
  ['the guide to the controls', 'Enter', 'A'],
  ['a hint', 'Enter', 'A'],
  ['a jackpot', 'Escape', 'A'],
  ["the boss's words", 'Enter', 'A'],
  ['the picture of a lost game', 'Enter', 'B'],
  ["a record's name", 'Enter', 'B'],
  ['the on-screen keyboard', 'Enter', 'Y'],
  ['a piece that can be turned', 'ArrowUp', 'Y'],
  ['the banner of a co-op level', 'Enter', 'A', true],
  ['a match that others play on', 'Escape', 'B', true],
  ['the result of a match', 'Enter', 'B', true],
])(
  '%s is answered by %s and %s, whatever card has come',
  async (state, key, button, withoutFriends) => {
    // Each row plays six games: for each of two presses one without a card, one with a friend and
    // one with an invitation.
    for (const press of [key, button]) {
      const alone = await answer(state, press, 'none');
      // Without this, a press that does nothing at all would pass the comparison below.
      expect(alone.next).not.toBe(alone.before);
      for (const card of ['friend', 'invitation'] as const) {
        // The card should be as it was and without focus, so its view is just its name. For the
        // co-op banner, "friend" gives null and "invitation" gives "invitation".
        const left = card === 'friend' && withoutFriends ? null : card;
        // The press stands on both sides so that a failure names it.
        expect([press, await answer(state, press, card)]).toMatchObject([
          press,
          { next: alone.next, card: left },
        ]);
      }
    }
  },
  SLOW_TEST_MS,
);

// Four states times four presses give 16 rows, and eight single ones follow. While a piece falls,
// A leaves the invitation as it is and Y moves the focus to it.
test.each<[State, Card, string, becomes: string | null]>([
  ...(
    ['a falling piece', 'the menu', 'the menu after a won level', 'the menu after a lost game'] as const
  ).flatMap((state): [State, Card, string, string | null][] => [
    [state, 'friend', 'Enter', 'friend-mode, in focus'],
    [state, 'friend', 'Escape', null],
    [state, 'invitation', 'Enter', 'room, in focus'],
    [state, 'invitation', 'Escape', null],
  ]),
  ['the menu after a match', 'friend', 'Enter', 'friend-mode, in focus'],
  ['the menu after signing out of a match that begins', 'friend', 'Enter', 'friend-mode, in focus'],
  ['the menu', 'friend', 'A', 'friend-mode, in focus'],
  ['the menu', 'invitation', 'B', null],
  ['a falling piece', 'invitation', 'A', 'invitation'],
  ['a falling piece', 'invitation', 'Y', 'invitation, in focus'],
  ['the pause menu', 'friend', 'Y', 'friend, in focus'],
  ['the result of a match', 'invitation', 'Y', 'invitation, in focus'],
])('%s: the card (%s) hears %s', async (state, card, press, becomes) => {
  expect((await answer(state, press, card)).card).toBe(becomes);
});

// An empty list means that no overlay of the table let Enter through to the invitation.
test('under an open dialog, the card hears nothing', async () => {
  expect(await page.evaluate(() => window.noticePressesBench.findOpenEars())).toEqual([]);
});

test.each<[State, isNamed: boolean]>([
  ['the pause menu', true],
  ["a screen of the menu's", true],
  ["the boss's words", false],
  ["a campaign's last pages", false],
])('%s: an invitation names Y only if that turns to it (%s)', async (state, isNamed) => {
  // Both answers come from one run: whether the hint was visible before the press, and whether Y
  // then brought the focus. Where it isn't named, the card must stay "invitation", without focus.
  const { namesButton, card } = await answer(state, 'Y', 'invitation');
  expect([namesButton, card]).toEqual([isNamed, isNamed ? 'invitation, in focus' : 'invitation']);
});

test('nothing has failed unseen', () => {
  // Refused connections are left out, and any other error of the tests above counts.
  expect(errors.filter((error) => !error.includes('ERR_CONNECTION_REFUSED'))).toEqual([]);
});
