/*
 * Plays out what happens when falling cells and the falling piece meet skulls and ice, then checks
 * the board queries for identity, rotation and collecting. Boards are drawn as text whose last
 * line is row 13, so the top line of a drawing with three lines is row 11. Falling cells are
 * stepped through a bench frame by frame, while the piece on ice is tested through its own session
 * with fixed answers for direction and chance.
 */
import { describe, expect, it, vi } from 'vitest';
import { slotX, slotY } from '../../../rules/slot-center';
import type { FallingPiece } from '../../piece/types';
import { drawnBoard, drawnCell, expectBoard } from '../board-drawing.fixture';
import { createBoardInteractionRuntime, findCellRef, normalizedRotation } from '../board-interaction';
import { drawnBench } from '../drawn.fixture';
import { createFallingIceContactSession, type FallingIceContactDeps } from './ice';

/** Lets the top cell of the drawing fall and plays until it has arrived. */
function letFall(drawing: string, prepare: (bench: ReturnType<typeof drawnBench>) => void = () => {}) {
  const bench = drawnBench(drawing, { piece: 'c', col: 1 });
  // Runs before gravity, so a test can still find and change the cells where they were drawn.
  prepare(bench);
  bench.gravity.apply();
  for (let frame = 0; frame < 90; frame++) bench.frame();
  return bench;
}

describe('a cell that falls onto a skull', () => {
  // The cell has two empty rows to cross. After 9 frames it is still on its way and the game goes
  // on; 2 frames later it has arrived. Ending the game when the grid changes would be too early.
  it('dies when it is seen there, not before', () => {
    const bench = drawnBench('a .\n. .\n. .\nS .', { piece: 'c', col: 1 });
    bench.gravity.apply();
    for (let frame = 0; frame < 9; frame++) bench.frame();
    expect(bench.turnEnds).toEqual([]);
    for (let frame = 0; frame < 2; frame++) bench.frame();
    expect(bench.turnEnds).toEqual(['game over']);
  });

  it.each(['S', 'Po', 'P', 'J'])('lives when it is %s', (cell) => {
    expect(letFall(`${cell} .\n. .\nS .`).turnEnds).toEqual([]);
  });

  // The shield is taken away after the landing. The contact was settled on arrival, so 30 more
  // frames beside the same skull must not bring it up again.
  it('lives for good under a shield', () => {
    const bench = letFall('a .\n. .\nS .', ({ cardState }) => {
      cardState.skullShieldCount = 1;
    });
    bench.cardState.skullShieldCount = 0;
    for (let frame = 0; frame < 30; frame++) bench.frame();
    expect(bench.turnEnds).toEqual([]);
  });

  // Collecting the item at row 12 removes the support of the cell above, which then falls towards
  // the piece. While the piece is drawn off to the side nothing happens; once its x is that of
  // column 0, the contact counts. What decides is where the piece is seen, not its column in the
  // grid.
  it('dies on a skull that is the falling piece, once the piece is below it', () => {
    const bench = drawnBench('a .\nPo .\n. .', { piece: 'S', row: 12 });
    const piece = bench.gameBoard.current!;
    piece.obj.position.x = 1;
    bench.services._collectBoardItemAt(12, 0);
    bench.frame();
    expect(bench.turnEnds).toEqual([]);
    piece.obj.position.x = slotX(0, 2);
    bench.frame();
    expect(bench.turnEnds).toEqual(['game over']);
  });
});

describe('a cell that falls onto ice', () => {
  // Direction 1 sends the cell to the right from column 1. It crosses the ice up to column 3 and
  // stops in column 4, where a block carries it. The 90 extra frames give the slide time to
  // finish.
  it('slides on until something other than ice carries it', () => {
    const bench = letFall('. a . . .\n. . . . .\nI I I I b', ({ gameBoard }) => {
      gameBoard.grid[11][1]!._boardIceDir = 1;
      gameBoard.current!.col = 4;
    });
    for (let frame = 0; frame < 90; frame++) bench.frame();
    expectBoard(bench.gameBoard.grid, '. . . . a\nI I I I b');
  });

  // In both halves the cell falls straight down and keeps its column, although it lands on ice.
  it('stays put under an ice boot, and so does authored ice', () => {
    const boot = letFall('. . a . .\n. . . . .\nI I I I b', ({ boardLevelState }) => {
      boardLevelState.iceBootActive = true;
    });
    expectBoard(boot.gameBoard.grid, '. . a . .\nI I I I b');
    const ice = letFall('. . I . .\n. . . . .\nI I I I b', ({ gameBoard }) => {
      gameBoard.grid[11][2]!._authoredLevelCell = true;
    });
    expectBoard(ice.gameBoard.grid, '. . I . .\nI I I I b');
  });

  // The bench has no piece here, so the end of the slide has to ask for one, and exactly once.
  it('brings the next piece when none is in play', () => {
    const bench = drawnBench('. a .\n. . .\nI I I');
    bench.gravity.apply();
    for (let frame = 0; frame < 30; frame++) bench.frame();
    expect(bench.turnEnds).toEqual(['next piece']);
  });
});

describe('the falling piece on ice', () => {
  // The piece stands in the middle of three columns in row 12, directly above the ice, so both
  // sides are open unless the drawing blocks one.
  function slide(drawing: string, deps: Partial<FallingIceContactDeps> = {}) {
    const bench = drawnBench(drawing, { piece: 'a', col: 1, row: 12 });
    const piece = bench.gameBoard.current as FallingPiece;
    const nothing = () => {};
    const session = createFallingIceContactSession({
      current: () => piece,
      grid: () => bench.gameBoard.grid,
      cols: () => 3,
      cellPos: (row, col) => ({ x: slotX(col, 3), y: slotY(row) }),
      iceBootActive: () => false,
      lastDirection: () => 0,
      setLastDirection: nothing,
      // With both sides free, 0.7 picks the right one.
      random: () => 0.7,
      clearBufferedMove: nothing,
      spawnIceFrostContact: nothing,
      beginIceFrostTrail: nothing,
      playIceSlideSound: nothing,
      ...deps,
    });
    return { slid: session.trySlide(), piece, session };
  }

  // A last direction of -1 overrules that random number. The slide then leads to column 0, which
  // lies at x = -1 because the three columns are centred on 0.
  it('slides to a random side, or where it was going', () => {
    expect(slide('. . .\nI I I').piece).toMatchObject({ iceDir: 1, iceControlLocked: true });
    const { piece } = slide('. . .\nI I I', { lastDirection: () => -1 });
    expect(piece.iceSlide).toMatchObject({ toCol: 0, elapsed: 0, duration: 0.14, to: { x: -1 } });
  });

  // Blocked on the right, a piece without a direction turns left. One that was already moving
  // right does not turn back: it stays and lands at once.
  it('takes the other side at random only when it was going nowhere', () => {
    expect(slide('. . b\nI I I').piece.iceDir).toBe(-1);
    const { slid, piece } = slide('. . b\nI I I', { lastDirection: () => 1 });
    expect([slid, piece.landImmediatelyOnBlock]).toEqual([false, true]);
  });

  // The helper has already tried once, so the call below is the second try on the same ice. The
  // flag stays undefined because the boot leaves the normal landing time in place.
  it('lands as usual with an ice boot, showing its frost once', () => {
    const spawnIceFrostContact = vi.fn();
    const { slid, piece, session } = slide('. . .\nI I I', {
      iceBootActive: () => true,
      spawnIceFrostContact,
    });
    session.trySlide();
    expect([slid, piece.landImmediatelyOnBlock]).toEqual([false, undefined]);
    expect(spawnIceFrostContact).toHaveBeenCalledOnce();
  });
});

describe('questions about the board', () => {
  // A cell that merely looks the same is not found, so a reference cannot end up pointing at a
  // twin.
  it('find a cell by identity', () => {
    const grid = drawnBoard('a a');
    expect(findCellRef(grid, grid[13][1])).toEqual({ row: 13, col: 1 });
    expect(findCellRef(grid, drawnCell('a'))).toBeNull();
  });

  // A full turn is added or removed: -90 reads as 270 and 450 as 90. A missing rotation counts as
  // 0.
  it('read rotations as 0 to 359 degrees', () => {
    expect([{ _rotation: -90 }, {}, { _rotation: 450 }].map(normalizedRotation)).toEqual([270, 0, 90]);
  });

  // Between two rows the piece touches both, so the column is checked in row 4 and in row 5, in
  // that order.
  it('collect at every height that the piece covers', () => {
    const collectBoardItemAt = vi.fn(() => true);
    const { gameBoard } = drawnBench('. .', { piece: 'a', row: 4 });
    createBoardInteractionRuntime({
      grid: () => gameBoard.grid,
      current: () => gameBoard.current,
      visualCurrentRow: () => 5,
      currentTouchedRows: () => [4, 5],
      collectBoardItemAt,
      bullPushCount: () => 0,
    }).collectPotionAtCol(1);
    expect(collectBoardItemAt.mock.calls).toEqual([
      [4, 1],
      [5, 1],
    ]);
  });
});
