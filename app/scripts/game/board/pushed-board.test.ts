/*
 * Checks pushing a cell sideways with the falling piece: when it is allowed, what it does to the
 * grid, and how gravity, skulls and matches follow later. The helper performs the push at once, so
 * a test starts from the state just after it. From there tests either set object positions and the
 * clock by hand or run frames until the board has settled. The falling piece is not part of the
 * grid, so its slot is drawn as empty.
 */
import { describe, expect, it, vi } from 'vitest';
import { slotX, slotY } from '../../rules/slot-center';
import { expectBoard } from './board-drawing.fixture';
import { type DrawnBenchOptions, drawnBench } from './drawn.fixture';
import { createPushedBoardRuntimeState } from './pushed-board';

function push(drawing: string, options: DrawnBenchOptions & { dir?: 1 | -1; cards?: number } = {}) {
  const { dir = 1, cards = 1, ...rest } = options;
  const bench = drawnBench(drawing, { piece: 'c', row: 13, ...rest });
  bench.cardState.bullPushCount = cards;
  // The grid is changed in place, so this reference also shows what later frames do.
  return { bench, pushed: bench.pushedBoard.tryHorizontalMove(dir), grid: bench.gameBoard.grid };
}

describe('a push', () => {
  it('moves one cell on and takes its place', () => {
    const { bench, pushed, grid } = push('. a . b');
    expect(pushed).toBe(true);
    expectBoard(grid, '. . a b');
    expect(bench.gameBoard.current).toMatchObject({ col: 1, pushDirty: true });
    expect(bench.pushed).toMatchObject({ pendingBoardMatch: true, pendingSkullCells: [grid[13][2]] });
  });

  // The first six differ in where they stop: the card is checked first, two cells exceed the limit
  // of one, and the wall and the unmovable cells make the chain infinite. The item is no contact
  // at all, so the push ends without a tilt.
  it.each([
    ['without a card', '. a . .', { cards: 0 }],
    ['against two cells', '. a b .', {}],
    ['against the wall', '. a', {}],
    ['against an obstacle', '. #! . .', {}],
    ['against an anvil', '. An . .', {}],
    ['against a hanging cell', '. a- . .', {}],
    ['against an item, which lets the piece pass', '. Po . .', {}],
  ])('is refused %s', (_case, drawing, options) => {
    const { pushed, grid } = push(drawing, options);
    expect(pushed).toBe(false);
    expectBoard(grid, drawing);
  });

  it('takes the cell nearest the height of the piece, the upper one of two', () => {
    const between = (y: number) => {
      const bench = drawnBench('. a .\n. b .', { piece: 'c', row: 12 });
      bench.cardState.bullPushCount = 1;
      bench.pushedBoard.tryHorizontalMove(1, y);
      return bench.gameBoard.grid;
    };
    // Halfway between the rows both distances are 0.5, and the strict comparison keeps the row
    // found first, the upper one. At 0.6 the lower row is nearer, 0.4 against 0.6. The upper cell
    // then stays up because the piece has moved in below it and counts as a gravity blocker.
    expectBoard(between(slotY(12) - 0.5), '. . a\n. b .');
    expectBoard(between(slotY(12) - 0.6), '. a .\n. . b');
  });

  it('drives an item out of the slot that the cell enters', () => {
    const { bench, pushed, grid } = push('. a Po .');
    expect(pushed).toBe(true);
    expectBoard(grid, '. . a .');
    expect(bench.removed.size).toBe(1);
  });

  it('holds the cell in its row until most of its slide is done', () => {
    const { bench, grid } = push('. a .\n. b .\n. b .', { row: 11 });
    expectBoard(grid, '. . a\n. b .\n. b .');
    const cell = grid[11][2]!;
    // Travel is measured from where the push began, column 1. At 0.77 the cell still holds its
    // row; at 0.79 it has passed the release distance and drops two rows to the floor.
    cell.obj.position.x = slotX(1, 3) + 0.77;
    bench.pushedBoard.refreshGravity();
    expect(grid[11][2]).toBe(cell);
    cell.obj.position.x = slotX(1, 3) + 0.79;
    bench.pushedBoard.refreshGravity();
    expect(grid[13][2]).toBe(cell);
    expect(cell).toMatchObject({ _pushedFastFall: true, _pushedLandSoundPending: true });
  });

  it('lets the cell fall although a landing has looked at it in between', () => {
    const { bench, grid } = push('. a .\n. b .\n. b .', { row: 11 });
    const cell = grid[11][2]!;
    cell.obj.position.x = slotX(2, 3);
    // Asking for blockers must not take the cell off the hold list. With no current piece, that
    // list is the only reason refreshGravity goes on; emptied early, it would leave the cell
    // hanging in row 11.
    expect(bench.pushedBoard.gravityHoldBlockers()).toEqual([]);
    bench.gameBoard.current = null;
    bench.pushedBoard.refreshGravity();
    expect(grid[13][2]).toBe(cell);
    expect(bench.pushed.gravityHoldCells).toEqual([]);
  });

  it('onto a skull is deadly once the board has rested', () => {
    const { bench } = push('. a .\n. b S', { row: 12 });
    let frames = 0;
    // The frame limit turns a skull that never triggers into a failed test instead of an endless
    // loop.
    while (bench.runMode.running && frames < 100) {
      bench.frame(20);
      frames++;
    }
    expect(bench.turnEnds).toEqual(['game over']);
    expect(bench.timeMs).toBeGreaterThan(300);
  });

  it('makes matches once the board has rested', () => {
    const { bench, grid } = push('. a . a');
    for (let frame = 0; frame < 90; frame++) bench.frame();
    expectBoard(grid, '. . . .');
    // The pushed cell lands beside its like and both vanish, with no turn end recorded.
    expect([bench.score, bench.turnEnds]).toEqual([30, []]);
  });
});

describe('a refused push', () => {
  it('tilts the piece once for each press', () => {
    const { bench } = push('. a b .');
    const piece = bench.gameBoard.current!;
    bench.timeMs = 80;
    bench.pushedBoard.updateBlockedTilt();
    // Half of the 160 ms has passed, so the sine is at its peak and the tilt at its full 10
    // degrees.
    expect(piece.obj.rotation.z).toBeCloseTo(-Math.PI / 18);
    bench.timeMs = 160;
    bench.pushedBoard.updateBlockedTilt();
    expect([piece.obj.rotation.z, piece.pushBlockedTilt]).toEqual([0, null]);
    // The cooldown is over by now; what refuses the tilt is the direction still marked as held.
    bench.pushedBoard.triggerBlockedTilt(1);
    expect(piece.pushBlockedTilt).toBeNull();
  });

  it('does not tilt again at once', () => {
    const { bench } = push('. a b .');
    const piece = bench.gameBoard.current!;
    // Clears the tilt and the held direction but not the time of the last tilt, so the 130 ms
    // cooldown still counts from 0.
    bench.pushedBoard.clearBlockedTilt();
    bench.timeMs = 129;
    bench.pushedBoard.triggerBlockedTilt(1);
    expect(piece.pushBlockedTilt).toBeNull();
    bench.timeMs = 130;
    bench.pushedBoard.triggerBlockedTilt(1);
    expect(piece.pushBlockedTilt).not.toBeNull();
  });
});

it('a pushed board keeps what is left of its delay over an interruption', () => {
  const now = vi.fn(() => 1000);
  const state = createPushedBoardRuntimeState(now);
  state.settleReadyAt = 1300;
  now.mockReturnValue(1120);
  const snapshot = state.snapshot();
  state.reset();
  now.mockReturnValue(9000);
  state.restore(snapshot);
  // The snapshot is taken with 1300 - 1120 = 180 ms left, and restoring adds them to the new
  // clock: 9000 + 180. The old absolute time would already have passed.
  expect(state.settleReadyAt).toBe(9180);
});
