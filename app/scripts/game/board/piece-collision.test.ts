/*
 * Pins down which slots a falling piece covers, what stops it and what carries it. Questions of
 * pure geometry use a collision object over a drawn grid with stubbed deps; those that need a
 * falling piece use a bench that supplies one. Several tests move a scene object away from its
 * grid slot, because the collision code consults both places. Answers are computed from live
 * state, so a test can change a cell or piece and simply ask again.
 */
import { Object3D } from 'three';
import { describe, expect, it } from 'vitest';
import { slotX, slotY } from '../../rules/slot-center';
import type { FallingPiece } from '../piece/types';
import { drawnBoard, drawnCell } from './board-drawing.fixture';
import { drawnBench } from './drawn.fixture';
import { type BoardCollisionDeps, createBoardCollision } from './piece-collision';

const EIGHT_WIDE = '. . . . . . . .';

/**
 * The overrides are spread last and so replace the stubs. Without them there is no falling piece,
 * partner, invader or rising wall, which leaves the grid and the board's edges to decide.
 */
function collisionOn(drawing: string, deps: Partial<BoardCollisionDeps> = {}) {
  const grid = drawnBoard(drawing);
  return createBoardCollision({
    grid: () => grid,
    cols: () => grid[0].length,
    current: () => null,
    coopPeerOverlaps: () => false,
    invasionPiece: () => null,
    wallRise: () => null,
    ...deps,
  });
}

describe('the square of a falling piece', () => {
  const { blockRowsAtY, blockColsAtX } = collisionOn(EIGHT_WIDE);

  // The block reaches 0.489 from its centre: 0.49 less the epsilon. Lowered by 0.01 it ends 0.499
  // below the slot's centre, still inside row 5; lowered by 0.02 it ends at 0.509 and touches row
  // 6. At 7.6 it is wholly above the board.
  it.each([
    [slotY(5), [5]],
    [slotY(5) - 0.01, [5]],
    [slotY(5) - 0.02, [5, 6]],
    [7.6, []],
    [6.5, [0]],
  ])('covers at height %d the rows %j', (y, rows) => expect(blockRowsAtY(y)).toEqual(rows));

  it.each([
    [-3.5, [0]],
    [-3, [0, 1]],
  ])('covers at x %d the columns %j', (x, cols) => expect(blockColsAtX(x)).toEqual(cols));
});

describe('what the piece passes', () => {
  it.each([
    ['Po', 'a', true],
    ['H2', 'a', true],
    ['a', 'a', false],
    ['#!', 'a', false],
    ['&!', 'a', false],
    ['An', 'a', false],
    ['P', 'a', true],
    ['P', 'P', false],
  ])('%s lets a falling %s through: %s', (cell, piece, passes) => {
    const bench = drawnBench(EIGHT_WIDE, { piece });
    expect(bench.collision.cellPassesCurrent(drawnCell(cell))).toBe(passes);
  });

  it('is a closing portal only for the piece that is leaving it', () => {
    const bench = drawnBench(EIGHT_WIDE, { piece: 'a' });
    // The copy keeps the same scene object, and that identity is what the exit check compares.
    const portal = { ...drawnCell('P'), portalClosing: true };
    expect(bench.collision.cellPassesCurrent(portal)).toBe(false);
    (bench.gameBoard.current as FallingPiece).portalExitObj = portal.obj;
    expect(bench.collision.cellPassesCurrent(portal)).toBe(true);
  });
});

describe('the slots around the piece', () => {
  it('end at the walls, and the floor carries', () => {
    const collision = collisionOn(EIGHT_WIDE);
    expect(collision.cellBlocksCurrentAt(-1, 3)).toBe(true);
    // A wall blocks but never carries, or a piece could come to rest against the side.
    expect(collision.cellSupportsCurrentAt(-1, 3)).toBe(false);
    expect(collision.cellSupportsCurrentAt(14, 3)).toBe(true);
    expect(collision.cellSupportsCurrentAt(5, 8)).toBe(false);
  });

  it('are blocked where a moving cell is seen as well as where it belongs', () => {
    const bench = drawnBench('. . . . . a . .', { piece: 'b' });
    const { grid } = bench.gameBoard;
    // Only the scene object moves; the grid still has the cell in column 5. Column 4 is therefore
    // blocked by sight and column 5 by the slot.
    grid[13][5]?.obj.position.setX(slotX(4, 8));
    expect([3, 4, 5, 6].filter((col) => bench.collision.cellBlocksCurrentAt(13, col))).toEqual([4, 5]);
  });

  it('are judged only by sight while the board turns', () => {
    const bench = drawnBench('a . .', { piece: 'b' });
    const cell = bench.gameBoard.grid[13][0]!;
    // The mark's presence is enough: slot 13 stops counting, and the cell blocks row 6, where its
    // object is.
    cell._boardFlipFall = {};
    cell.obj.position.y = slotY(6);
    expect([6, 13].filter((row) => bench.collision.cellBlocksCurrentAt(row, 0))).toEqual([6]);
  });

  it('are blocked by a piece from a rival until it settles', () => {
    // Centred on the border between rows 4 and 5, the invader covers both.
    const invader = { phase: 'falling', col: 2, vy: slotY(4) - 0.5, lockTimer: 0 };
    const collision = collisionOn(EIGHT_WIDE, { invasionPiece: () => invader });
    expect([3, 4, 5, 6].filter((row) => collision.cellBlocksCurrentAt(row, 2))).toEqual([4, 5]);
    invader.phase = 'settling';
    expect(collision.cellBlocksCurrentAt(4, 2)).toBe(false);
  });

  it('are open or closed by the rising wall alone while it rises', () => {
    const bench = drawnBench(EIGHT_WIDE, { piece: 'b', row: 12 });
    const obj = new Object3D();
    obj.position.set(slotX(1, 8), slotY(12) - 0.5, 0);
    // The grid is full in the bottom two rows, so column 2 can be free only if the grid is not
    // consulted. The moving object is 0.5 below the piece's row: column 1 overlaps it, while
    // column 2 is a full 1 away, beyond the touch distance of 0.999.
    const collision = collisionOn('a a a a a a a a\na a a a a a a a', {
      current: () => bench.gameBoard.current,
      wallRise: () => ({ moving: [{ cell: drawnCell('#'), obj }] }),
    });
    expect(collision.canMoveCurrentTo(1)).toBe(false);
    expect(collision.canMoveCurrentTo(2)).toBe(true);
  });
});

describe('the landing preview', () => {
  it('rests on the first thing that stops the piece', () => {
    const drawing = `
      .  .  a
      Po .  a
      a  .  a`;
    // The drawing fills rows 11 to 13. In column 0 the piece passes the item in row 12 and stops
    // above the cell in row 13.
    expect(drawnBench(drawing, { piece: 'b', col: 0 }).collision.ghostRow()).toBe(12);
    expect(drawnBench(drawing, { piece: 'b', col: 1 }).collision.ghostRow()).toBe(13);
    expect(drawnBench(drawing, { piece: 'b', col: 2 }).collision.ghostRow()).toBe(10);
  });

  it('has an answer without a piece', () => {
    const collision = collisionOn(EIGHT_WIDE);
    expect(collision.ghostRow()).toBe(0);
    expect(collision.visualCurrentRow()).toBe(0);
    expect(collision.currentTouchedRows()).toEqual([]);
    expect(collision.currentTouchedCols()).toEqual([]);
    expect(collision.canMoveCurrentTo(3)).toBe(false);
  });
});
