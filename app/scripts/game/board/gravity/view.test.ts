/*
 * Runs the board view frame by frame and checks where cells appear, which callbacks fire and what
 * happens to the grid. The clock and the frame length are separate: turn falls are measured by the
 * clock, ordinary falls by the seconds given to update. Most tests use a spy for gravity that
 * moves nothing, so they see just the request. The last one puts in the real compaction to follow
 * cells into their final slots.
 */
import { describe, expect, it, vi } from 'vitest';
import { slotX, slotY } from '../../../rules/slot-center';
import { expectBoard } from '../board-drawing.fixture';
import { type DrawnBenchOptions, drawnBench } from '../drawn.fixture';
import { compactBoardGravity } from './gravity';
import { type BoardGravityViewDeps, createBoardGravityView } from './view';

/**
 * Overrides are spread last and win over the defaults. The returned applyGravity is the default
 * spy, so it records nothing when a test passes its own.
 */
function viewOn(drawing: string, deps: Partial<BoardGravityViewDeps> = {}, options: DrawnBenchOptions = {}) {
  const bench = drawnBench(drawing, options);
  const { grid } = bench.gameBoard;
  const clock = { now: 1000 };
  const nothing = () => {};
  const playLandSound = vi.fn();
  const applyGravity = vi.fn(() => false);
  const view = createBoardGravityView({
    getGrid: () => grid,
    cols: () => grid[0].length,
    current: () => bench.gameBoard.current,
    cellPassesCurrent: bench.collision.cellPassesCurrent,
    applyGravity,
    boardGravityCellsPerSecond: () => 6,
    applyPosTilt: nothing,
    emitIceFrostTrail: nothing,
    finishIceFrostTrail: nothing,
    collectFallingSecretReward: () => false,
    resolveLandingContact: () => false,
    playLandSound,
    updatePortalGlow: nothing,
    now: () => clock.now,
    ...deps,
  });
  return { bench, grid, view, clock, playLandSound, applyGravity };
}

describe('cells on their way to their slots', () => {
  it('fall at the speed of the board, pushed ones faster, and ease sideways', () => {
    const { grid, view } = viewOn('a b c');
    const [a, b, c] = grid[13].map((cell) => cell!);
    a.obj.position.set(slotX(0, 3) + 1, slotY(10), 0);
    b.obj.position.y = slotY(10);
    b._pushedFastFall = true;
    c.obj.position.y = slotY(13) - 1;
    // At 6 cells per second one frame covers 6/60 = 0.1 row. The pushed cell covers 8/60 instead,
    // and c, which starts one row too low, rises by 0.1 to -0.9.
    view.update(1 / 60);
    expect(a.obj.position.x - slotX(0, 3)).toBeCloseTo(1 - 0.1248, 3);
    expect(slotY(10) - a.obj.position.y).toBeCloseTo(0.1);
    expect(slotY(10) - b.obj.position.y).toBeCloseTo(8 / 60);
    expect(c.obj.position.y - slotY(13)).toBeCloseTo(-0.9);
    // Starts at 1 because one frame has already run: 30 frames of 0.1 row make up the three rows
    // from 10 to 13.
    for (let frame = 1; frame < 30; frame++) view.update(1 / 60);
    expect(a.obj.position.y).toBeCloseTo(slotY(13));
  });

  it('make one sound when they land together after a push', () => {
    const { grid, view, clock, playLandSound } = viewOn('a b');
    const [a, b] = grid[13].map((cell) => cell!);
    Object.assign(a, { _pushedLandSoundPending: true, _pushDir: 1 });
    view.update(0.01);
    // The second landing comes 30 ms after the first and must not be heard separately, though its
    // push marks are still cleared.
    clock.now += 30;
    Object.assign(b, { _pushedLandSoundPending: true, _pushDir: 1 });
    view.update(0.01);
    expect(playLandSound).toHaveBeenCalledOnce();
    expect([a._pushDir, b._pushDir]).toEqual([undefined, undefined]);
  });

  it('wait for the next frame once a death has taken over', () => {
    const { grid, view } = viewOn('a b', { resolveLandingContact: () => true });
    for (const cell of grid[13]) cell!.obj.position.y += 1;
    view.update(1 / 60);
    // The first cell has moved when its contact reports a death; the second must still be exactly
    // one row up.
    expect(grid[13].map((cell) => cell!.obj.position.y === slotY(13) + 1)).toEqual([false, true]);
  });

  it('can be caught by the piece while they fall as rewards', () => {
    const collectFallingSecretReward = vi.fn(() => true);
    const { grid, view } = viewOn('Po', { collectFallingSecretReward });
    const potion = grid[13][0]!;
    potion._secretRewardFallCellsPerSecond = 6;
    potion.obj.position.y = slotY(12);
    view.update(0.1);
    // The height passed is the one from before this frame's move.
    expect(collectFallingSecretReward).toHaveBeenCalledWith(13, 0, potion, { x: 0, y: slotY(12) });
    collectFallingSecretReward.mockReturnValue(false);
    view.update(0.1);
    // Two frames of 0.1 s at 6 cells per second cover 1.2 rows, more than the single row to fall,
    // so the potion has landed and loses its reward speed.
    expect(potion._secretRewardFallCellsPerSecond).toBeUndefined();
  });
});

describe('a cell that falls after a board turn', () => {
  it('speeds up, and arrives on time', () => {
    const { grid, view, clock } = viewOn('a');
    const cell = grid[13][0]!;
    cell._boardFlipFall = { startedAt: 1000, fromY: slotY(9), durationMs: 400 };
    // Half the time gives a quarter of the way, since progress is squared: one of the four rows
    // from 9 to 13.
    clock.now = 1200;
    view.update(0.01);
    expect(cell.obj.position.y).toBeCloseTo(slotY(10));
    clock.now = 1400;
    view.update(0.01);
    expect([cell.obj.position.y, cell._boardFlipFall]).toEqual([slotY(13), undefined]);
  });

  it('pushes the piece down to what lies below, and rests on it', () => {
    const { bench, grid, view, clock, applyGravity } = viewOn('a\n.\nb', {}, { piece: 'c', row: 11 });
    const piece = bench.gameBoard.current!;
    const turning = grid[11][0]!;
    turning.obj.position.y = slotY(10);
    turning._boardFlipFall = { startedAt: 1000, fromY: slotY(10), durationMs: 400 };
    piece.lockTimer = 0.2;
    // The turn ends now with the cell in row 11, where the piece was. The piece can go down to row
    // 12 and no further, because b lies in row 13.
    clock.now = 1400;
    view.update(0.01);
    expect(piece).toMatchObject({ row: 12, vy: slotY(12), lockTimer: 0 });
    expect(turning.obj.position.y).toBe(slotY(11));
    // Gravity is asked for with the piece's new slot as ground, so that cells settle around it.
    expect(applyGravity).toHaveBeenCalledWith({ blockers: [{ row: 12, col: 0 }] });
  });

  it('gives up the slot in which the piece now is', () => {
    const { bench, grid, view, clock, applyGravity } = viewOn('a', {}, { piece: 'c', row: 13 });
    const turning = grid[13][0]!;
    turning.obj.position.y = slotY(12);
    turning._boardFlipFall = { startedAt: 1000, fromY: slotY(12), durationMs: 400 };
    // A quarter of the way down the cell meets the piece, which is on the floor and can't yield.
    // The cell is put back to the height of row 12.
    clock.now = 1200;
    view.update(0.01);
    // The grid slot follows what is seen: the cell's reservation moves up to row 12, and row 13 is
    // left to the piece.
    expect([grid[12][0], grid[13][0]]).toEqual([turning, null]);
    // The fall restarts from the contact with the 200 ms that were left, so it still ends at 1400.
    expect(turning._boardFlipFall).toEqual({ startedAt: 1200, fromY: slotY(12), durationMs: 200 });
    expect(applyGravity).toHaveBeenCalledWith({ blockers: [{ row: 13, col: 0 }] });
    expect(bench.gameBoard.current?._boardFlipReservedFloorRow).toBe(13);
  });

  it("comes down once the piece that it lies on has gone aside, be it his own or the partner's", () => {
    const peer = { row: 13, col: 2 };
    const { bench, grid, view, clock } = viewOn(
      'a . b\n. . .',
      {
        peer: () => peer,
        // Real compaction is needed here, as the test follows cells through the grid.
        applyGravity: (options) => compactBoardGravity({ grid, rows: 14, cols: 3, ...options }),
      },
      { piece: 'c', row: 13 },
    );
    // Starts and ends in the same slot: it moves nothing, but tells the view that cells fall after
    // a turn.
    grid[12][0]!._boardFlipFall = { startedAt: 1000, fromY: slotY(12), durationMs: 100 };
    clock.now = 1400;
    view.update(0.01);
    // Both cells stay up, since a lies above the player's own piece and b above the partner's.
    expectBoard(grid, 'a . b\n. . .');
    // Only column 0 is freed, so a drops to row 13 while b still waits. The view has to keep
    // watching until the partner's piece has moved as well.
    bench.gameBoard.current!.col = 1;
    view.update(0.01);
    expectBoard(grid, '. . b\na . .');
    peer.col = 1;
    view.update(0.01);
    expectBoard(grid, 'a . b');
  });
});
