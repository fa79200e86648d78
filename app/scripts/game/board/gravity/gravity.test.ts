/*
 * Tests gravity from the bare grid function up to a wired bench. Drawings fill the lowest rows of
 * a board of 14, so the last line drawn is row 13. The first groups compact a grid or resolve a
 * designed layout and compare it with a second drawing. The settle gate runs on a clock moved by
 * hand, and the last group collects an item with and without a falling piece beneath the column.
 */
import { describe, expect, it } from 'vitest';
import { drawnBoard, expectBoard } from '../board-drawing.fixture';
import { drawnBench } from '../drawn.fixture';
import type { GravityBlocker } from '../types';
import { compactBoardGravity, resolveAuthoredLevelGravity } from './gravity';
import { createBoardGravitySession } from './session';

const fall = (drawing: string, options: { blockers?: GravityBlocker[]; earthquake?: boolean } = {}) => {
  const grid = drawnBoard(drawing);
  const moved = compactBoardGravity({ grid, rows: 14, cols: grid[0].length, ...options });
  return { grid, moved };
};

describe('gravity', () => {
  // In the first column e- is held in row 12, so b stays on it in row 11 and a drops from row 9 to
  // 10. The # is held in the top line, while d below it falls to the floor.
  it('drops loose cells onto anchors and keeps their order', () => {
    const { grid, moved } = fall(`
      a  .  #
      .  .  .
      b  c  d
      e- .  .
      .  f  .`);
    expect(moved).toBe(true);
    expectBoard(
      grid,
      `
      .  .  #
      a  .  .
      b  .  .
      e- c  .
      .  f  d`,
    );
  });

  it('treats the slots of the falling piece as ground', () => {
    const drawing = `
      a .
      . .
      . .
      b .`;
    // Only the first blocker matters: b stays below it in row 13 and a lands on it in row 11. The
    // other two name slots outside this board of two columns and must do no harm.
    const { grid } = fall(drawing, {
      blockers: [
        { row: 12, col: 0 },
        { row: -1, col: 1 },
        { row: 5, col: 2 },
      ],
    });
    expectBoard(grid, 'a .\n. .\nb .');
    expect(fall('a .', { blockers: [{ row: 12, col: 0 }] }).moved).toBe(false);
  });

  it('shakes everything loose but black holes in an earthquake', () => {
    // The blocker in row 13 is ignored in an earthquake, so # reaches the floor through it. The
    // black hole @ keeps its place, and the held a- comes loose.
    const { grid } = fall('# @ a-\n. . .\n. . .', { earthquake: true, blockers: [{ row: 13, col: 0 }] });
    expectBoard(grid, '.  @  .\n.  .  .\n#! .  a');
  });

  it('always lets a board flip clock fall', () => {
    const grid = drawnBoard('Fl\n.');
    // Both flags would hold any other cell. The clock has them overwritten before the check, so it
    // still falls from row 12 to 13.
    Object.assign(grid[12][0]!, { fixed: true, gravity: false });
    compactBoardGravity({ grid, rows: 14, cols: 1 });
    expect(grid[13][0]).toMatchObject({ fixed: false, gravity: true });
  });

  it('strengthens an anvil by the rows it falls', () => {
    const bench = drawnBench('An\n.\n.\n.\n.');
    bench.gravity.apply();
    // The anvil falls four rows, from 9 to 13, and ends at 5.
    expect(bench.gameBoard.grid[13][0]?.anvilStrength).toBe(5);
  });
});

describe('a designed layout', () => {
  it('hangs where its author hung it, but items fall', () => {
    const grid = drawnBoard(`
      a  Po b
      a  .  Po
      .  .  #`);
    // Cells without this mark are skipped when the layout is resolved.
    for (const cell of grid.flat()) if (cell) cell._authoredLevelCell = true;
    // True because the Po in the middle column has an empty slot below it. The other Po stands on
    // #.
    expect(resolveAuthoredLevelGravity({ grid, rows: 14, cols: 3 })).toBe(true);
    compactBoardGravity({ grid, rows: 14, cols: 3 });
    // The upper a stands on the lower one, which hangs; nothing stands on an item.
    expectBoard(grid, 'a  . b-\na- . Po\n.  Po #');
  });
});

describe('the settle gate', () => {
  const gate = (options: { wall?: boolean } = {}) => {
    const clock = { now: 1000 };
    const grid = drawnBoard('a b');
    const session = createBoardGravitySession({
      getGrid: () => grid,
      getRows: () => 14,
      getCols: () => 2,
      now: () => clock.now,
      hasWallRise: () => options.wall ?? false,
      hasConversionEffect: () => false,
      settleDelayMs: () => 110,
    });
    return { clock, grid, session };
  };

  it('opens once the board has rested', () => {
    const { clock, grid, session } = gate();
    expect(session.settledReady()).toBe(true);
    session.markMotion();
    // Motion is marked but no delay runs yet; the delay starts when the gate is first asked with
    // the board at rest.
    expect(session.remaining()).toBe(0);
    // Just over the arrival tolerance of 0.018, so the cell counts as still moving.
    grid[13][0]!.obj.position.y += 0.02;
    expect(session.settledReady()).toBe(false);
    clock.now += 500;
    grid[13][0]!.obj.position.y -= 0.02;
    // This question starts the delay at 1500, so the gate opens at 1500 + 110 = 1610. The 500 ms
    // spent out of place don't count.
    expect(session.settledReady()).toBe(false);
    clock.now += 109;
    expect([session.settledReady(), session.remaining()]).toEqual([false, 1]);
    clock.now += 1;
    expect(session.settledReady()).toBe(true);
    // Opening sets the gate back to idle, so asking again starts no new delay.
    expect(session.settledReady()).toBe(true);
  });

  it('carries what is left of its delay over an interruption', () => {
    const { clock, session } = gate();
    // The restored delay ends at 1000 + 40 = 1040, and that moment itself already counts as ready.
    session.restoreRemaining(40);
    expect(session.settledReady()).toBe(false);
    clock.now += 40;
    expect(session.settledReady()).toBe(true);
    expect(gate({ wall: true }).session.settledReady()).toBe(false);
  });
});

describe('a column that loses the item under it', () => {
  it('rests on the piece that took the item, and follows it down', () => {
    const bench = drawnBench('a .\nb .\nPo .\n. .\n. .', { piece: 'c', col: 0, row: 11 });
    const lowest = bench.gameBoard.grid[10][0];
    // The piece covers row 11, the slot the item leaves, so b stays in row 10 and is marked as
    // landed on the piece.
    bench.services._collectBoardItemAt(11, 0);
    expectBoard(bench.gameBoard.grid, 'a .\nb .\n. .\n. .\n. .');
    expect(bench.gameBoard.current?.pickupGravityActive).toBe(true);
    expect(lowest).toMatchObject({ _pickupSupportLost: true, _landedByBoardGravity: true });

    const piece = bench.gameBoard.current!;
    // One row down for the piece frees one row for the column: b goes from row 10 to 11 and a from
    // 9 to 10.
    piece.vy -= 1;
    bench.pushedBoard.refreshGravity();
    expectBoard(bench.gameBoard.grid, 'a .\nb .\n. .\n. .');
  });

  it('just falls without a piece', () => {
    const bench = drawnBench('a\nPo\n.');
    bench.services._collectBoardItemAt(12, 0);
    expectBoard(bench.gameBoard.grid, 'a');
  });
});
