/*
 * Plays one whole cooperative match between two browser players on a running server, from
 * invitation to high-score table. The steps build on each other: level 2 must be reached before
 * the jackpot, and the final rows expect that level. What happens on one page is checked on the
 * other by polling, since news takes time to cross. State is read from the game object in the
 * page, while input goes mostly through real keys.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { JACKPOT_TRIGGER_LINK_SIZE } from '../app/scripts/rules/board-tuning';
import { installFirstContent } from '../server/worlds/first-content';
import { useOnlineGame } from './online.fixture';
import { challengeOf, invite, startMatch, untilMatchRuns, winLevel } from './online-match.fixture';
import { chooseMode, PATIENCE, SLOW_TEST_MS, SMALL_WINDOW } from './played-game.fixture';

const online = useOnlineGame({ prepare: installFirstContent, timings: { launchMs: 500 } });

/**
 * Runs in the page and returns plain data only. The board becomes one string of cell types with
 * '.' for an empty cell, so two boards can be compared with ===. The dialog is undefined unless
 * the modal has started.
 */
const gameOf = (page: Page) =>
  page.evaluate(() => {
    const { game } = window.QuorravelTest;
    const cells = game._gameBoard.grid.flat();
    return {
      level: game._runProgress.level,
      coop: game._runMode.coop,
      board: cells.map((cell) => cell?.type ?? '.').join(),
      missions: game._coopMissionProgressSnapshot(),
      partnerBrakes: game._coopPeerPieceSession.piece?.coopBraking,
      dialog: game._coopModal.started ? game._coopModal.active?.type : undefined,
    };
  });

/**
 * Only the fields named in wanted are compared, and the state is read again until they match or
 * the patience runs out.
 */
const sees = (page: Page, wanted: Partial<Awaited<ReturnType<typeof gameOf>>>) =>
  expect.poll(() => gameOf(page), PATIENCE).toMatchObject(wanted);

/** Presses Enter until the page shows what is wanted. */
const pressOnUntil = (page: Page, holds: () => Promise<boolean>) =>
  expect
    .poll(async () => (await holds()) || page.keyboard.press('Enter'), { ...PATIENCE, interval: 250 })
    .toBe(true);

/** Sends a falling piece onto a stack of its like, high enough for the jackpot. */
async function linkForJackpot(page: Page): Promise<void> {
  // The check and the building of the stack share one synchronous call, so the piece cannot move
  // on in between. Each early return comes before any change, so the stack is built just once.
  await page.waitForFunction(
    (size) => {
      const { game } = window.QuorravelTest;
      const { grid, current } = game._gameBoard;
      // One in the lower half may be where the stack is to stand.
      if (!current || current.vy < 0) return false;
      // Fills size - 1 cells from the bottom up, leaving the last place in the link to the falling
      // piece. With a size of 4 and 10 rows, these are rows 9, 8 and 7.
      for (let row = grid.length - 1; row > grid.length - size; row--) {
        grid[row][current.col] = { type: current.type, obj: game.createBlockGroup(current.type) };
      }
      return true;
    },
    JACKPOT_TRIGGER_LINK_SIZE,
    PATIENCE,
  );
  await page.keyboard.press('Space');
}

test(
  'two players play a level on one board, advance and lose together, and stand in the hall of fame',
  async () => {
    const spanish = { window: { ...SMALL_WINDOW, locale: 'es' } };
    const players = await Promise.all([online().open('Ana', spanish), online().open('Ben')]);
    const [ana, ben] = players;
    // Acts on both pages at once and returns the results in the order Ana, Ben.
    const both = (act: (page: Page) => Promise<unknown>) => Promise.all(players.map(({ page }) => act(page)));
    await chooseMode(ana.page, '5');
    await invite(ana, ben);
    await startMatch(ana, ben);

    // The key stays down until Ana's page has shown the braking; a short press could be over
    // before a poll saw it.
    await ben.page.keyboard.down('Shift');
    await sees(ana.page, { partnerBrakes: true });
    await ben.page.keyboard.up('Shift');

    // Beside the shared board there is little room for long words.
    await ana.page.keyboard.press('Escape');
    const leave = ana.page.locator('#pause-overlay.active [data-pause-action="menu-principal"]');
    const textAndOverhang = await leave.evaluate(async (item) => {
      // Its letters draw together while the menu opens.
      await Promise.allSettled(item.getAnimations().map(({ finished }) => finished));
      // The content's width beyond the visible box; 0 means that the label fits.
      return [item.textContent, item.scrollWidth - item.clientWidth];
    });
    expect(textAndOverhang).toEqual(['SALIR DEL COOPERATIVO', 0]);
    await ana.page.keyboard.press('Escape');

    // Taken before Ana drops her piece. Without it, the poll below could pass at once on two equal
    // boards that nothing had happened to.
    const { board: atStart } = await gameOf(ben.page);
    await ana.page.keyboard.press('Space');
    await expect
      .poll(async () => {
        const [anas, bens] = await Promise.all([gameOf(ana.page), gameOf(ben.page)]);
        return bens.board !== atStart && bens.board === anas.board;
      }, PATIENCE)
      .toBe(true);

    // Won on one side alone, as by a potion; and only the other side asks to go on.
    await winLevel(ben.page);
    await ana.page.waitForSelector('#level-complete-banner.show', { ...PATIENCE, state: 'attached' });
    // The level is checked before each press, so Enter is no longer sent once Ana has reached
    // level 2.
    await pressOnUntil(ana.page, async () => (await gameOf(ana.page)).level === 2);
    await sees(ben.page, { level: 2 });
    // The next step needs a falling piece, so both games must be running again.
    await both(untilMatchRuns);

    // The guest's jackpot stops both games, and the guest plays it.
    await linkForJackpot(ben.page);
    await both((page) => sees(page, { dialog: 'jackpot' }));
    await expect
      .poll(
        async () => {
          await ben.page.keyboard.press('Space');
          return (await gameOf(ana.page)).dialog;
        },
        { ...PATIENCE, interval: 300 },
      )
      .not.toBe('jackpot');

    // Ended on Ben's page alone; Ana's has to learn of it from the match.
    await ben.page.evaluate(() => window.QuorravelTest.game.triggerGameOver());
    await both((page) => pressOnUntil(page, async () => !(await gameOf(page)).coop));
    expect(await both(challengeOf)).toEqual([null, null]);
    // The table is polled because the scores may arrive after the game has closed. Exactly two
    // rows must come back, both naming Ana first and Ben second.
    const rows = async () => (await online().as('Ana').get('/highscores/top?worldId=coop')).body.scores;
    const row = { level: 2, coopPlayers: [{ userSub: ana.sub }, { userSub: ben.sub }] };
    await expect.poll(rows, PATIENCE).toMatchObject([row, row]);
    expect([...ana.errors, ...ben.errors]).toEqual([]);
  },
  SLOW_TEST_MS,
);
