/*
 * Checks the guide on a simulated board: the predicted route, the column under a pointer, when the
 * guide shows, and the path data. The central test compares a prediction with what the game then
 * does with the same piece. Drawings describe the lowest rows of a board 14 rows high.
 */
import { expect, test } from 'vitest';
import { roundedMouseAimPath } from './mouse-aim-path';
import { pointerPlayBench } from './pointer-play.fixture';

const EMPTY = '. . . . . . . .';

test('the way leads from the piece to the slot where it lands', () => {
  const { aim } = pointerPlayBench('. . . .\na . . .', { col: 0 });
  expect(aim.predictRoute(0)).toMatchObject({ finalCol: 0, finalRow: 12 });
  expect(aim.predictRoute(0)?.points).toHaveLength(2);
  expect(aim.predictRoute(2)).toMatchObject({ finalCol: 2, finalRow: 13 });
  // Column 2 appears twice: once for the step into it and once for the landing.
  expect(aim.predictRoute(2)?.points.map(({ col }) => col)).toEqual([0, 1, 2, 2]);
  expect(aim.predictRoute(4)).toBeNull();
});

// The gap lies in row 12 only, so the piece has to catch it while falling. In the last case it
// rests on row 12 and keeps stepping until it drops off the edge into row 13.
test.each([
  { board: 'a gap in a wall', drawing: `${'. . # . .\n'.repeat(12)}. . . . .\n. . # . .`, col: 4 },
  { board: 'a wall without a gap', drawing: '. . # . .\n'.repeat(14), col: 1 },
  { board: 'a step that the piece leaves while it rests', drawing: '. . . . .\na a a a .', col: 4 },
])('past $board the piece gets where the guide says', ({ drawing, col }) => {
  const { aim, bench, point, run } = pointerPlayBench(drawing, { col: 0, dropMs: 100 });
  // Predicted before the press, so the route can't profit from what the piece does afterwards.
  const route = aim.predictRoute(4);
  expect(route?.finalCol).toBe(col);
  const { piece } = bench;
  point('down', 4);
  point('up', 4);
  while (bench.rules.gameBoard.current === piece) run(20);
  expect(piece).toMatchObject({ col, row: route?.finalRow });
});

test('nobody can tell the way through a portal, or of a piece that pushes', () => {
  const portal = pointerPlayBench('. . . . .\n. P . . .', { col: 0 });
  expect(portal.aim.predictRoute(1)).toBeNull();
  expect(portal.aim.predictRoute(3)).not.toBeNull();
  const push = pointerPlayBench(EMPTY, { aim: { isPushEffectEnabled: () => true } });
  expect(push.aim.predictRoute(3)).toBeNull();
});

test('a pointer beside the board aims at its last column', () => {
  const { aim } = pointerPlayBench(EMPTY);
  expect([-90, 26, 74, 3000].map(aim.colFromClientX)).toEqual([0, 0, 1, 7]);
});

test('the guide shows while the pointer aims, and hides while the game is paused', () => {
  const { aim, modes, point, isGuideShown, shownPath } = pointerPlayBench(EMPTY, { col: 2 });
  aim.update(0);
  expect(isGuideShown()).toBe(false);
  point('move', 2);
  aim.update(16);
  expect(isGuideShown()).toBe(true);
  // Cells are 50 px: column 2 has its centre at 125 and row 13 at 675. The start is row 0's
  // centre, 25, moved down by 0.22 × 50 = 11.
  expect(shownPath()).toBe('M 125.00 36.00 L 125.00 675.00');
  modes.paused = true;
  aim.update(32);
  expect(isGuideShown()).toBe(false);
  modes.paused = false;
  aim.update(48);
  expect(isGuideShown()).toBe(true);
  point('leave', 2);
  expect(isGuideShown()).toBe(false);
});

test("a way into a rival's board is drawn on both boards", () => {
  const points = [
    { x: 0, y: 0 },
    { x: 10, y: 0 },
  ];
  const { aim, isGuideShown, shownPath } = pointerPlayBench(EMPTY, {
    aim: {
      predictOpponentRoute: () => ({
        player: { points, colWidth: 50 },
        opponent: { points, colWidth: 25 },
      }),
    },
  });
  aim.update(0);
  expect(isGuideShown()).toBe(true);
  // This is the player's path. The rival's layer would hold doubled distances, since it is drawn
  // large and scaled by 25 / 50.
  expect(shownPath()).toBe('M 0.00 0.00 L 10.00 0.00');
});

test('a path bends no more than its shorter side allows', () => {
  const at = (x: number, y: number) => ({ x, y });
  expect(roundedMouseAimPath([at(0, 0)], 30)).toBe('');
  // The bend is the smallest of 30, 0.42 × 100 = 42 and 0.42 × 50 = 21, so the curve runs from 100
  // − 21 = 79 to 21 below the corner.
  expect(roundedMouseAimPath([at(0, 0), at(100, 0), at(100, 50)], 30)).toBe(
    'M 0.00 0.00 L 79.00 0.00 Q 100.00 0.00 100.00 21.00 L 100.00 50.00',
  );
  // The first side, 0.4, is under the limit of 0.5, so the corner is left out.
  expect(roundedMouseAimPath([at(0, 0), at(0, 0.4), at(9, 0.4)], 30)).toBe('M 0.00 0.00 L 9.00 0.40');
});
