import type { Page } from 'playwright-core';
import { seededRandom } from '../app/scripts/rules/seeded-random';
import { type Situation, TRIAL_PLAYERS } from '../tools/level-trial/trial-player';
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

/** Turns the piece, moves it over its column and sends it down. */
export async function send(
  page: Page,
  choose: (seen: Situation) => { col: number; turns: number },
): Promise<void> {
  const seen = await look(page);
  if (!seen) return;
  const { col, turns } = choose(seen);
  for (let turn = 0; turn < turns; turn++) await page.keyboard.press('ArrowUp');
  const key = col < seen.piece.col ? 'ArrowLeft' : 'ArrowRight';
  for (let step = Math.abs(col - seen.piece.col); step > 0; step--) await page.keyboard.press(key);
  await page.evaluate(() => {
    window.sentPiece = window.QuorravelTest.game._gameBoard.current;
  });
  await page.keyboard.press('Space');
}

const random = seededRandom(1);

export const playWell = (seen: Situation) => TRIAL_PLAYERS.seasoned.choose(seen, random);

/** Builds a tower in the middle; what would link with its top goes aside. */
export function playBadly({ grid, piece }: Situation) {
  const top = (col: number) => grid.find((row) => row[col])?.[col]?.type;
  const middle = Math.floor(grid[0]!.length / 2);
  return { col: top(middle) === piece.type ? 0 : middle, turns: 0 };
}

/** Plays, and passes every hint, until this moment has come. */
export async function playUntil(page: Page, wanted: Moment, choose = playWell): Promise<void> {
  for (;;) {
    const moment = await nextMoment(page);
    if (moment === wanted) return;
    if (moment === 'piece') await send(page, choose);
    else await page.keyboard.press('Enter');
  }
}
