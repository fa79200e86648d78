// @vitest-environment happy-dom
import { describe, expect, it, vi } from 'vitest';
import type { FallingPiece } from '../../../game/piece/types';
import type { OutboundInvasion } from '../../opponent-input-types';
import type { BoardEntity } from '../../stream/board-frame';
import { latestLiveOpponentInvader, opponentAimCellBlocked, opponentAimLandingRow } from './aim-geometry';
import { createVersusOpponentAimRoute } from './aim-route';
import { entityAt, mountMiniature, stateOf } from './miniature.fixture';
import { createVersusOpponentPointerController } from './pointer-controller';
import { moveIntoVersusOpponentFromPointer, planVersusOpponentPointerTransfer } from './pointer-transfer';

// The board has 14 rows, so 8 means resting on the block in row 9 and 13 means falling past it to
// the floor. A block that is itself moving doesn't hold the piece, and neither do the last two
// sprites.
it.each([
  ['diamond', 0, 8],
  ['invader:oriented:lucky:diamond', 0, 8],
  ['reward:ice:portal', 0, 8],
  ['diamond', -64, 13],
  ['match:ff0000', 0, 13],
  ['oriented:portal', 0, 13],
])('over %s in row 9 at speed %i a piece lands in row %i', (sprite, speed, row) => {
  expect(opponentAimLandingRow(2, stateOf([entityAt(1, sprite, 2, 9, speed)]), 8, 14)).toBe(row);
});

// The expected side is the shorter way around. From column 5 to 2 it takes three steps to leave on
// the right and two more from column 0, five against eleven by the left. From 3 to 3 both ways
// take eight, and right wins. Column 20 is brought back to 7.
it.each([
  [5, 2, { side: 'right', targetCol: 2, entryCol: 0 }],
  [1, 6, { side: 'left', targetCol: 6, entryCol: 7 }],
  [3, 3, { side: 'right', targetCol: 3, entryCol: 0 }],
  [0, 20, { side: 'left', targetCol: 7, entryCol: 7 }],
])('plans the way from column %i to %i', (from, to, plan) => {
  expect(planVersusOpponentPointerTransfer(to, 8, undefined, from)).toEqual(plan);
});

// Column 99 is out of reach, so the piece walks 5, 6, 7 and then crosses. A wall in column 6 stops
// it at 5 with the portal still open, and the walk has to give up instead of repeating the same
// move.
it.each([
  [99, true],
  [6, false],
])('walks the piece over the edge, with a wall in column %i: %s', (wall, crossed) => {
  const state = { phase: 'open' };
  const piece = { col: 4 } as FallingPiece;
  const moveRight = () => {
    // In the last column a further move changes the phase and not the column, which is how the
    // walk learns that it is over.
    if (piece.col === 7) state.phase = 'crossing';
    else if (piece.col + 1 !== wall) piece.col++;
  };
  const transfer = { state, running: true, current: () => piece, cols: 8, moveRight, moveLeft() {} };
  expect(moveIntoVersusOpponentFromPointer('right', transfer)).toBe(crossed);
});

describe('the route', () => {
  // Gives the rival's half of the route, or undefined when there is no route. Neither a current
  // piece nor a crossing visual is supplied, so the player's half stays null.
  function routeTo(col: number, entities: BoardEntity[]) {
    mountMiniature();
    // The side is already taken here, so the route doesn't consult transferPlan.
    const outbound = { phase: 'controlling', activePieceId: 'p', activePieceSide: 'right' };
    return createVersusOpponentAimRoute({
      document,
      getOutbound: () => outbound,
      getOpponentSample: () => ({ previous: null, current: stateOf(entities), receivedAt: 0 }),
      getPointerCol: () => col,
      isRunning: () => true,
      getCurrent: () => null,
      currentY: () => 0,
      // Counts only for routes without an invader among the entities.
      normalFallCellsPerSecond: () => 2,
      latestInvader: (state) => latestLiveOpponentInvader(state, 'p'),
      transferPlan: (target) => planVersusOpponentPointerTransfer(target, 8, 8, 0),
      displayedCols: (_, cols) => cols,
      landingRow: opponentAimLandingRow,
      cellBlocked: opponentAimCellBlocked,
      // Passes canvas points through unchanged, so the expected numbers are canvas pixels.
      canvasPointToStage: (_, x, y) => ({ x, y }),
      stagePointFromWorld: (x, y) => ({ x, y }),
      rowsFallback: 14,
      camHeight: 14.5,
      colsFallback: () => 8,
      halfWidth: () => 4,
    }).predict(0)?.opponent;
  }

  it('steps from the edge to the pointer and falls onto the stack', () => {
    const route = routeTo(2, [entityAt(1, 'diamond', 2, 9)]);
    // The edge of the board is at 20, then come the centres of columns 1 and 2. The second 70 is
    // the landing, straight below the last side step.
    expect(route?.points.map(({ x }) => x)).toEqual([20, 50, 70, 70]);
    // The block in row 9 leaves row 8 to land in. Cells are 20 high and the board starts at 5, so
    // 5 + 8.5 * 20 = 175.
    expect(route?.points.at(-1)?.y).toBe(175);
    expect(route?.colWidth).toBe(20);
  });

  it('starts at the invader and ends short of a wall', () => {
    // The row doubles as the id, which keeps the wall's ids apart from the invader's 1.
    const wall = [10, 11, 12, 13].map((row) => entityAt(row, 'steel', 4, row));
    const route = routeTo(6, [...wall, entityAt(1, 'invader:diamond', 3, 10, -128)]);
    // The point on the board's edge is left out. The wall fills column 4 from row 10 to the floor,
    // so each side step fails and the invader drops in column 3 from row 10 to row 13.
    expect(route?.points.slice(1)).toEqual([
      { x: 90, y: 215 },
      { x: 90, y: 275 },
    ]);
  });

  // The last of eight columns is 7.
  it('does not lead beyond the board', () => expect(routeTo(8, [])).toBeUndefined());
});

describe('the pointer', () => {
  // The default pointer position of 150, 50 lies in column 6. The clock moves only when a test
  // sets it, so the length of a swipe is exact.
  function bound(phase: string, shownCols = 8) {
    const canvas = mountMiniature();
    const outbound: OutboundInvasion = { phase };
    const clock = { now: 0 };
    const sendControl = vi.fn();
    const moveIntoOpponent = vi.fn();
    const pointer = createVersusOpponentPointerController({
      cols: () => 8,
      rows: 14,
      camHeight: 14.5,
      hardDropMinDistancePx: 64,
      hardDropMaxDurationMs: 560,
      now: () => clock.now,
      remoteMeta: () => undefined,
      displayedCols: () => shownCols,
      outbound: () => outbound,
      isRunning: () => true,
      isTouchPointer: (event) => event.pointerType === 'touch',
      setPointerInputActive() {},
      transferPlan: (col) => planVersusOpponentPointerTransfer(col, 8, 8, 0),
      sendControl,
      moveIntoOpponent,
    });
    pointer.bind(canvas);
    // Returns what dispatchEvent returns: false if a listener prevented the default action, true
    // if it was left alone.
    const fire = (type: string, init: PointerEventInit = {}) =>
      canvas.dispatchEvent(new PointerEvent(type, { clientX: 150, clientY: 50, cancelable: true, ...init }));
    return { canvas, outbound, clock, sendControl, moveIntoOpponent, pointer, fire };
  }

  // Eight columns span x from 20 up to but not including 180, and the board's top is below y 4.
  // With 7.5 columns shown the board is narrower: its middle still gives column 4, but x 24,
  // inside column 0 at full width, is now outside.
  it.each([
    [8, 19, 50, -1],
    [8, 20, 50, 0],
    [8, 179.9, 50, 7],
    [8, 180, 50, -1],
    [8, 100, 4, -1],
    [7.5, 100, 50, 4],
    [7.5, 24, 50, -1],
  ])('with %d columns shown, (%d, %d) is column %i', (shown, x, y, col) => {
    const { pointer, canvas } = bound('open', shown);
    expect(pointer.columnAtClientPoint(canvas, x, y)).toBe(col);
  });

  // The secondary button leaves the event alone. The primary one is consumed, stores column 6 as
  // the target and goes left, the shorter way from column 0.
  it('sends the piece through an open portal, by the primary button only', () => {
    const { fire, outbound, moveIntoOpponent } = bound('open');
    expect(fire('pointerdown', { button: 2 })).toBe(true);
    expect(fire('pointerdown')).toBe(false);
    expect(outbound.pointerTargetCol).toBe(6);
    expect(moveIntoOpponent.mock.calls).toEqual([['left']]);
  });

  // The first move is already 70 px down, past the minimum of 64, so time decides: 500 ms is
  // within the limit of 560 and 600 is not. The second move repeats neither control.
  it.each([
    [500, ['target_col', 'hard_drop']],
    [600, ['target_col']],
  ])('a swipe of %i ms sends %j', (time, controls) => {
    const { fire, clock, sendControl } = bound('controlling');
    fire('pointerdown', { pointerType: 'touch' });
    clock.now = time;
    fire('pointermove', { pointerType: 'touch', clientY: 120 });
    fire('pointermove', { pointerType: 'touch', clientY: 140 });
    expect(sendControl.mock.calls.map(([control]) => control)).toEqual(controls);
  });

  it('follows the mouse until it is released', () => {
    const { fire, pointer } = bound('crossing');
    fire('pointermove');
    expect(pointer.pointerCol).toBe(6);
    pointer.release();
    // The same move that gave column 6 before must now leave the column at -1.
    fire('pointermove');
    expect(pointer.pointerCol).toBe(-1);
  });
});
