import type { Page } from 'playwright-core';
import type { Situation } from '../tools/level-trial/trial-player';
import { PATIENCE } from './played-game.fixture';

declare global {
  interface Window {
    /** The last piece that the player has sent down. */
    sentPiece: unknown;
  }
}

/** What a player has to answer next. */
export type Moment = 'hint' | 'card' | 'complete' | 'lost' | 'piece';

/** Waits until the player has something to do, and tells what. */
export async function nextMoment(page: Page): Promise<Moment> {
  const moment = await page.waitForFunction(
    () => {
      const { _runMode: mode, _gameBoard: board, _xpState: experience } = window.QuorravelTest.game;
      const shows = (selector: string) => document.querySelector(selector) !== null;
      if (shows('#gameover-img-overlay.active-overlay')) return 'lost';
      if (shows('#level-complete-banner.show #level-complete-hint:not([hidden])')) return 'complete';
      if (experience.dialogOpen) return 'card';
      if (shows(':is(#creator-level-hint-overlay, #special-intro-overlay).active')) return 'hint';
      const canPlay = mode.running && !mode.paused && board.current;
      return canPlay && board.current !== window.sentPiece ? 'piece' : null;
    },
    null,
    PATIENCE,
  );
  return (await moment.jsonValue()) as Moment;
}

/** What the player sees; null between two pieces. */
export const look = (page: Page): Promise<Situation | null> =>
  page.evaluate(() => {
    const { game } = window.QuorravelTest;
    const { grid, current } = game._gameBoard;
    if (!current) return null;
    return {
      grid: grid.map((row) =>
        row.map(
          (cell) =>
            cell && {
              type: cell.type,
              kind: cell.kind,
              fixed: cell.fixed,
              gravity: cell.gravity,
              _rotation: cell._rotation,
            },
        ),
      ) as Situation['grid'],
      piece: { type: current.type, col: current.col, rotation: current._rotation ?? 0 },
      next: game._nextPieceChoices.type,
      missions: game._missionState.currentMissions,
      typeCount: game._runProgress.activeLevelConfig.maxTypes,
      mayTurn: game._canRotateCurrentBlock(),
    };
  });
