/*
 * Plays a survival run on the real page with seeded chance, raises it to level 60 and lets the
 * unlocked hazards come one per turn. Each turn sets a hazard as pending, drops the piece and
 * waits for a piece with another id, which shows that the run goes on.
 */
import { expect, test } from 'vitest';
import { useBrowser } from './browser.fixture';
import { PATIENCE, SLOW_TEST_MS, SMALL_WINDOW, seedChance } from './played-game.fixture';

const openGame = useBrowser();

test(
  'after each hazard of a survival run the next piece comes, and nothing fails on the page',
  async () => {
    const { page, errors } = await openGame(SMALL_WINDOW, '', (context) =>
      context.addInitScript(seedChance, 11),
    );
    await page.waitForFunction(
      () => window.QuorravelTest && !window.QuorravelTest.game._bootPreloadIsActive(),
      null,
      PATIENCE,
    );
    await page.evaluate(() => {
      const { game } = window.QuorravelTest;
      game._languagePreferences.tipsEnabled = false;
      void game.startSurvivalMode();
    });
    // Waits for a falling piece whose id is not the last one and answers that id; 0 stands for no
    // piece yet. An open controls hint answers 'hint' instead, and the caller closes it and asks
    // again.
    const pieceFalls = (last: number) =>
      page.waitForFunction(
        (before) => {
          const { _runMode: run, _gameBoard: board } = window.QuorravelTest.game;
          if (document.querySelector('#controls-intro-overlay.active')) return 'hint';
          return run.running && board.current && board.current.obj.id !== before && board.current.obj.id;
        },
        last,
        PATIENCE,
      );
    let piece = await (await pieceFalls(0)).jsonValue();
    if (piece === 'hint') {
      await page.keyboard.press('Enter');
      await page.waitForSelector('#controls-intro-overlay.active', { state: 'detached' });
      piece = await (await pieceFalls(0)).jsonValue();
    }

    const hazards = await page.evaluate(() => {
      const { game } = window.QuorravelTest;
      while (game._survivalProgress.level < 60) game._survivalRun.advanceLevel();
      game._xpState.value = 400;
      // Full experience would ask for a card.
      game._xpState.threshold = Number.POSITIVE_INFINITY;
      // No special piece comes any more. A hazard or the waiting piece may still bring a skull: it must not end the run.
      game._cardState.skullShieldCount = 1;
      Object.assign(game._runProgress.activeLevelConfig, { specialSpawnChance: 0, specialSpawnPercents: {} });
      return game._survivalHazards.unlocked().map(({ cardId }) => cardId);
    });
    // Guards the loop below, which would pass with fewer turns if some hazards were still locked.
    expect(hazards).toHaveLength(11);
    for (const [turn, pendingId] of hazards.entries()) {
      // Where each piece finds room of its own.
      await page.evaluate(
        ([hazard, column]) => {
          const { game } = window.QuorravelTest;
          const { _gameBoard: board, _versusAttackState: attacks } = game;
          // Effects of earlier turns go first: with reversed controls the steps below would lead
          // away from the column.
          attacks.resetFallSpeed();
          attacks.resetReverse();
          game._survivalHazards.restore({ pendingId: hazard });
          // Columns run 0, 3, 6, 2, 5, 1, 4 and then begin again. The limit of 12 steps ends the
          // loop when something blocks the way, and the piece drops where it stands.
          for (let step = 0; step < 12 && board.current && board.current.col !== column; step += 1) {
            if (board.current.col < column) game.moveRight();
            else game.moveLeft();
          }
          game.hardDrop();
        },
        [pendingId, (turn * 3) % 7] as const,
      );
      piece = await (await pieceFalls(Number(piece))).jsonValue();
    }
    expect(errors.filter((error) => !error.includes('ERR_CONNECTION_REFUSED'))).toEqual([]);
  },
  SLOW_TEST_MS,
);
