/*
 * Runs the falling piece on a bench with a drawn board and checks its height, row, timers and
 * landing. The last line of a drawing is row 13, the floor, and the lines above it count upwards
 * from there. Most cases let a fixed time pass and compare it with a fall of 4 rows per second and
 * a landing grace of 0.3 seconds. The later groups cover remembered moves, pushing with the bull
 * and random play, where one rule is checked after each step.
 */
import { Object3D } from 'three';
import { describe, expect, it } from 'vitest';
import { ICE_TYPE } from '../../../rules/block-table';
import { seededRandom } from '../../../rules/seeded-random';
import { slotX, slotY } from '../../../rules/slot-center';
import { drawnCell } from '../../board/board-drawing.fixture';
import { pieceBench } from '../piece.fixture';

const EMPTY = '. . . .';
/** As much as a frame and the rounding of a sum can add. */
const FRAME = 1 / 60 + 1e-6;

describe('a falling piece', () => {
  // 1.1 seconds at 4 rows per second make 4.4 rows, so the piece is still counted in row 4.
  it('falls to the floor at the speed of the level', () => {
    const bench = pieceBench(EMPTY, { piece: 'a', col: 1 });
    bench.fallFor(1.1);
    expect(bench.piece.vy).toBeCloseTo(slotY(0) - 4.4);
    expect(bench.piece.row).toBe(4);
    expect(bench.fallToRest()).toBe(13);
    expect(bench.piece.obj.position.toArray()).toEqual([slotX(1, 4), slotY(13), 0]);
  });

  // The checks stand on both sides of the limit: 0.29 seconds is too short, 0.31 is enough. After
  // that the board holds the same object and another piece is current.
  it('lands once it has rested for 0.3 seconds', () => {
    const bench = pieceBench(EMPTY, { piece: 'a', col: 1, row: 13 });
    const { piece } = bench;
    bench.fallFor(0.29);
    expect(bench.piece).toBe(piece);
    bench.fallFor(0.02);
    expect(bench.rules.gameBoard.grid[13][1]?.obj).toBe(piece.obj);
    expect(bench.piece).not.toBe(piece);
  });

  // The support is taken away 0.05 seconds before the piece would land. The top block sinks from
  // row 11 to 13, so the piece has to end in row 12 and not stay in row 10.
  it('follows what it rests on when that sinks', () => {
    const bench = pieceBench("a' .\nb' .\nb' .", { piece: 'c', row: 10 });
    const { piece, rules } = bench;
    const { grid } = rules.gameBoard;
    bench.fallFor(0.25);
    grid[12][0] = null;
    grid[13][0] = null;
    rules.gravity.apply({});
    // Board and piece advance in turn, one in milliseconds and the other in seconds. The count
    // ends the loop after one second if the piece never lands.
    for (let left = 60; left > 0 && bench.piece === piece; left--) {
      rules.frame(1000 / 60);
      bench.fallFor(1 / 60);
    }
    expect(grid.findIndex(([cell]) => cell?.obj === piece.obj)).toBe(12);
  });

  // Moving sideways keeps the 0.2 seconds already rested, while falling from the step clears them.
  // Had they been kept, the last 0.2 would make 0.4 and the piece would have landed.
  it('wins no time by moving, but starts anew when it falls again', () => {
    const bench = pieceBench(
      `
      . . a .
      . a a .
      a a a .`,
      { piece: 'h', col: 2, row: 10 },
    );
    const { piece } = bench;
    bench.fallFor(0.2);
    bench.moveRight();
    expect([piece.col, piece.lockTimer]).toEqual([3, expect.closeTo(0.2)]);
    bench.fallFor(FRAME);
    expect(bench.fallToRest()).toBe(13);
    expect(piece.lockTimer).toBeLessThanOrEqual(FRAME);
    bench.fallFor(0.2);
    expect(bench.piece).toBe(piece);
  });

  // The few frames after the drop and the last 0.2 seconds stay below 0.3 together, so the piece
  // must still be current.
  it('drops hard to the ground and can still be moved there', () => {
    const bench = pieceBench(EMPTY, { piece: 'a', col: 1 });
    const { piece } = bench;
    bench.hardDrop();
    bench.fallFor(0.1 + 2 * FRAME);
    expect([piece.row, piece.vy]).toEqual([13, slotY(13)]);
    expect([piece.fastDrop, piece.forceDrop]).toEqual([false, false]);
    bench.moveLeft();
    expect(piece.col).toBe(0);
    bench.fallFor(0.2);
    expect(bench.piece).toBe(piece);
  });

  // In a long frame the piece passes several rows at once, and the rows in between must be
  // collected too. The gold is in row 9 and the potion in row 11.
  it.each([1 / 60, 1 / 10])('takes every item that it drops through, at frames of %d s', (frame) => {
    const bench = pieceBench(
      `
      . .
      . Gb
      . .
      . Po-
      . .
      . .`,
      { piece: 'a', col: 1 },
    );
    // Keeps the gold in row 9 although nothing is below it.
    bench.rules.gameBoard.grid[9][1]!.gravity = false;
    bench.hardDrop();
    bench.fallFor(0.2, frame);
    expect(bench.calls.filter((call) => /gold|potion/.test(call))).toHaveLength(2);
    expect(bench.piece.row).toBe(13);
  });

  // Going right and back leaves the piece over the ice with left as its last direction, which the
  // slide then takes. A hard drop is ignored during the slide.
  it('slides over ice and lands behind it without a pause', () => {
    const bench = pieceBench('. I a .', { piece: 'h', col: 1, row: 12 });
    const { piece } = bench;
    bench.moveRight();
    bench.moveLeft();
    expect(bench._horizontalMotionState.currentLastDir).toBe(-1);
    bench.fallFor(0.05);
    expect(piece.iceSlide).toBeTruthy();
    bench.hardDrop();
    expect(piece.forceDrop).toBe(false);
    bench.fallFor(0.14);
    // The slot below column 0 is empty, so the piece hasn't landed yet. The flag is still set
    // because entering a new row is what clears it.
    expect([piece.col, piece.iceSlide, piece.landImmediatelyOnBlock]).toEqual([0, null, true]);
  });

  // Any object as state counts as a shake and null ends it. Moves and drops made meanwhile are
  // ignored, and the 0.5 seconds afterwards give the usual 2 rows.
  it('stands still and does not age while the earth shakes', () => {
    const shake = { state: {} as object | null };
    const bench = pieceBench(EMPTY, { piece: 'a', ports: { _earthquakeSession: shake } });
    bench.fallFor(0.5);
    expect([bench.piece.spawnAge, bench.piece.vy]).toEqual([0, slotY(0)]);
    bench.moveRight();
    bench.hardDrop();
    expect([bench.piece.col, bench.piece.forceDrop]).toEqual([0, false]);
    shake.state = null;
    bench.fallFor(0.5);
    expect(bench.piece.vy).toBeCloseTo(slotY(0) - 2);
  });

  // 0.09 seconds is half of the growing time, where the eased share is 1 - 0.5 ** 3 = 0.875. The
  // ghost stands in row 12, on the block in row 13.
  it('grows to its full size, and shows where it will land', () => {
    const bench = pieceBench('. a .', { piece: 'h', col: 1 });
    const ghost = new Object3D();
    bench.rules.gameBoard.ghostObj = ghost;
    bench.fallFor(0.09);
    expect(bench.piece.obj.scale.x).toBeCloseTo(0.18 + 0.875 * 0.82);
    expect([ghost.visible, ghost.position.y]).toEqual([true, slotY(12)]);
    bench.fallToRest();
    expect([bench.piece.obj.scale.x, ghost.visible]).toEqual([1, false]);
  });

  // One second is far more than the grace period, yet the timer stays at zero because nothing
  // carries the piece.
  it('hangs over what stops it without carrying it', () => {
    const bench = pieceBench(EMPTY, {
      piece: 'a',
      row: 5,
      fall: { cellBlocksCurrentAt: () => true, cellSupportsCurrentAt: () => false },
    });
    bench.fallFor(1);
    expect([bench.piece.row, bench.piece.lockTimer]).toEqual([5, 0]);
  });

  it.each([
    ['hangs over a rival’s piece that may still move on', { lockTimer: 0.2 }, false],
    ['lands on one that is due itself, but waits for the board', { lockTimer: 0.3 }, true],
    ['never on one in a portal', { lockTimer: 0.3, portalAnim: {} }, false],
  ])('%s', (_, rest, lands) => {
    // The rival's piece stands in row 13 of the same column. In all three cases ours stops in row
    // 12, and only the rest of the rival's state decides whether it lands there.
    const activePiece = { phase: 'falling', col: 1, vy: slotY(13), ...rest };
    const bench = pieceBench(EMPTY, {
      piece: 'a',
      col: 1,
      row: 10,
      ports: { _versusInvasionState: { outbound: null, inbound: { activePiece } } },
    });
    const { obj } = bench.piece;
    bench.fallFor(2);
    expect(obj.position.y).toBe(slotY(12));
    expect(bench.rules.gameBoard.current?.obj !== obj).toBe(lands);
  });

  // All 14 rows are full, so the piece rests in row -1. An anvil there skips its usual contact and
  // lands like any other piece.
  it.each(['a', 'An'])('ends the game when it has to land above the board: %s', (piece) => {
    const column = Array(14).fill('b').join('\n');
    const bench = pieceBench(column, { piece, row: -1 });
    bench.fallFor(0.4);
    expect(bench.rules.turnEnds).toContain('game over');
  });
});

describe('a blocked move', () => {
  // Fills rows 9 to 12 of the right column and leaves row 13 as the only way in.
  const WALL = `
    . b
    . b
    . b
    . b
    . .`;

  // The column opens after 0.1 seconds and the result is checked after 0.2, both within the 0.3
  // for which a move is remembered.
  it('is made on the next row if its column opens in time', () => {
    const bench = pieceBench(WALL, { piece: 'a', row: 9 });
    bench.moveRight();
    expect(bench.piece.col).toBe(0);
    bench.fallFor(0.1);
    for (const cells of bench.rules.gameBoard.grid) cells[1] = null;
    bench.fallFor(0.1);
    expect(bench.piece.col).toBe(1);
  });

  // Row 13 is four rows down, about one second away, so a single press has expired by then. A held
  // key still brings the piece into the gap.
  it('is forgotten after 0.3 seconds, unless the key is held', () => {
    const pressed = pieceBench(WALL, { piece: 'a', row: 9 });
    pressed.moveRight();
    expect(pressed.fallToRest()).toBe(13);
    expect(pressed.piece.col).toBe(0);

    const held = pieceBench(WALL, { piece: 'a', row: 9 });
    held.held.direction = 1;
    held.moveRight();
    expect(held.fallToRest()).toBe(13);
    expect(held.piece.col).toBe(1);
  });

  // Row 9 is the only opening, and the hard drop passes it within a frame or so. The move has to
  // be tried along the way, not just at the height where the frame ends.
  it('slips into a gap of one row even in a hard drop', () => {
    const bench = pieceBench(
      `
      . b
      . .
      . b
      . b
      . b
      . b`,
      { piece: 'a' },
    );
    // The cells above the gap hang in place.
    for (let row = 0; row < 9; row++) bench.rules.gameBoard.grid[row][1] = drawnCell('b-');
    bench.held.direction = 1;
    bench.moveRight();
    bench.hardDrop();
    bench.fallFor(0.2);
    expect([bench.piece.col, bench.piece.row]).toEqual([1, 9]);
  });

  it('is not remembered from a repeated key', () => {
    const bench = pieceBench(WALL, { piece: 'a', row: 9 });
    bench.moveRight(true);
    expect(bench._horizontalMotionState.bufferedDir).toBe(0);
  });
});

describe('a piece with the bull', () => {
  // The block changes its slot at once, but the piece is drawn in its old column at first and then
  // slides over. With two blocks in a row nothing moves and the piece only tilts.
  it('pushes one block aside, never two', () => {
    const one = pieceBench('. a . .', { piece: 'h', row: 13 });
    one.cards.bullPushCount = 1;
    one.moveRight();
    expect([one.piece.col, one.rules.gameBoard.grid[13][2]?.type]).toEqual([1, 0]);
    expect(one.piece.obj.position.x).toBe(slotX(0, 4));
    one.fallFor(0.2);
    expect(one.piece.obj.position.x).toBeGreaterThan(slotX(0, 4) + 0.5);

    const two = pieceBench('. a a .', { piece: 'h', row: 13 });
    two.cards.bullPushCount = 1;
    two.moveRight();
    expect(two.piece.col).toBe(0);
    expect(two.piece.pushBlockedTilt).toBeTruthy();
  });

  it.each([
    ['climbs back onto it', '. . .\n. a .'],
    ['climbs into the one above it', '. #! .\n. a .'],
  ])('waits for a lower block to slide away, and never %s', (_, drawing) => {
    const bench = pieceBench(drawing, { piece: 'h', row: 12 });
    const { piece } = bench;
    bench.cards.bullPushCount = 1;
    // At 0.6 below row 12 the piece is nearer to row 13, so the push moves the lower block.
    piece.vy = slotY(12) - 0.6;
    bench.moveRight();
    expect([piece.col, bench.rules.gameBoard.grid[13][2]?.type]).toEqual([1, 0]);
    bench.fallFor(FRAME);
    expect(piece.vy).toBeCloseTo(slotY(12) - 0.6);
    // Puts the pushed block where its slide would end. With the way free, 0.2 seconds are enough
    // for the remaining 0.4 rows.
    bench.rules.gameBoard.grid[13][2]?.obj.position.setX(slotX(2, 3));
    bench.fallFor(0.2);
    expect([piece.row, piece.vy]).toEqual([13, slotY(13)]);
  });

  // At 0.3 below row 12 the upper block is the nearer one and gets pushed. The lower one stays, so
  // the piece is lifted to the centre of row 12 in the next frame.
  it('stands on a lower block that stays when it pushes the upper one, and never in it', () => {
    const bench = pieceBench('. a .\n. = .', { piece: 'h', row: 12 });
    const { piece } = bench;
    bench.cards.bullPushCount = 1;
    piece.vy = slotY(12) - 0.3;
    bench.moveRight();
    expect([piece.col, bench.rules.gameBoard.grid[12][2]?.type]).toEqual([1, 0]);
    bench.fallFor(FRAME);
    expect(piece.vy).toBe(slotY(12));
  });
});

describe('a player who presses anything', () => {
  // The seed fixes the board, the speed, the frame length and the key presses, so a failing game
  // can be played again exactly.
  it.each([1, 2, 3, 4, 5, 6])('never gets a piece into a block: game %d', (seed) => {
    const random = seededRandom(seed);
    const pick = <T>(list: readonly T[]): T => list[Math.floor(random() * list.length)];
    const symbols = [...'abcdef', 'I', 'Gb', '#', '=', '.', '.', '.', '.', '.', '.'];
    const row = () => Array.from({ length: 7 }, () => pick(symbols)).join(' ');
    const bench = pieceBench([row(), row(), row(), row(), row()].join('\n'), {
      dropMs: 100 + 300 * random(),
      generated: Array.from({ length: 100 }, () => ({ type: pick([0, 1, 2, 3, ICE_TYPE]), lucky: false })),
    });
    const frame = pick([1 / 144, 1 / 60, 1 / 30, 0.1]);
    const { gameBoard, gravity } = bench.rules;
    // The random drawing may leave cells without support, so they settle before the first piece
    // appears.
    gravity.apply();
    bench.spawnBlock();
    for (let count = 0; count < 1500 && bench.modes.running; count++) {
      if (random() < 0.2) pick([bench.moveLeft, bench.moveRight, bench.hardDrop, bench.startFastDrop])();
      if (random() < 0.05) bench.held.direction = pick([-1, 0, 1]);
      bench.updateFall(frame);
      const piece = gameBoard.current;
      // During an ice slide the column is still that of the start while the piece is drawn further
      // on, so the check would not fit.
      if (piece && !piece.iceSlide) {
        expect(bench.canMoveCurrentToAtY(piece.col, piece.vy), `frame ${count}`).toBe(true);
      }
      bench.rules.frame(frame * 1000);
    }
    // Makes sure that the game really went on for several turns, since a game that stopped at once
    // would pass the check above without testing much.
    expect(bench.calls.filter((call) => call === 'turn').length).toBeGreaterThan(3);
  });
});
