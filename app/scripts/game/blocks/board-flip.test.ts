/*
 * Checks the half turn of the board on small drawn games, comparing the grid afterwards with a
 * second drawing. The board has 14 rows with row 0 on top, and a drawing fills it from the bottom,
 * so the turn alone takes row r to 13 - r and mirrors the columns; design may then hang up to four
 * rows lower. `turnBoard` serves where the result counts, while `requestFlip` with single frames
 * lets a test look into the middle of a turn. The last test plays seeded random boards and checks
 * that no cell is lost or doubled.
 */
import { Object3D } from 'three';
import { describe, expect, it, vi } from 'vitest';
import { seededRandom } from '../../rules/seeded-random';
import { slotX, slotY } from '../../rules/slot-center';
import { drawBoard, drawnBoard, expectBoard } from '../board/board-drawing.fixture';
import { BOARD_FLIP_INTERVALS, chooseBoardFlipInterval, restoreBoardFlipTiming } from './board-flip/timing';
import { type TurnsBenchOptions, turnsBench } from './turns.fixture';

/**
 * Each row brings its own leading line break, so the result can be appended to a drawing. Rows
 * added below lift the design: two drawn rows plus 8 empty ones put its top at row 4 of 14.
 */
const emptyRows = (count: number) => '\n. . .'.repeat(count);

/** A game whose flip block's clock is set; it waits at the board's upper left. */
function gameWithClock(remainingMs: number, options: TurnsBenchOptions = {}) {
  const shown: number[] = [];
  const game = turnsBench("Fl' . .", options);
  const tile = game.tile() as Object3D;
  tile.userData.updateBoardFlipClock = (ms: number) => void shown.push(ms);
  restoreBoardFlipTiming(tile, { boardFlipIntervalMs: 30000, boardFlipRemainingMs: remainingMs });
  // `clock` is the tile's live `userData`, not a copy, so tests read the current remaining time
  // from it.
  return { ...game, clock: tile.userData, tile, shown };
}

describe('a turned board', () => {
  it.each<[string, string, string, TurnsBenchOptions]>([
    ['lets loose blocks fall', "a' b' .\nc' d' e'\nf' g' h'", ". g' f'\nh' d' c'\ne' b' a'", {}],
    [
      'carries its design down by four rows, in which it hangs',
      'a . b\n# c =',
      `= c- #\nb- . a-${emptyRows(8)}`,
      { authored: true },
    ],
    [
      'keeps loose blocks on their side of the design',
      `a' . .\n= . .\nb' . .${emptyRows(2)}`,
      `. . b'\n. . =${emptyRows(5)}\n. . a'`,
      { authored: true },
    ],
  ])('%s', (_, drawing, turned, options) => {
    const game = turnsBench(drawing, options);
    game.turnBoard();
    // The grid has the loose blocks in their final slots as soon as the turn is done; the second
    // of play that follows is for gravity to settle.
    expectBoard(game.grid(), turned);
    game.play(1);
    expect(game.bench.gravitySession.piecesSettled()).toBe(true);
  });

  it('takes along what sits on a block', () => {
    const rider = new Object3D();
    const game = turnsBench("a' . .", { flip: { riders: () => [rider] } });
    const host = game.grid().flat().find(Boolean)!.obj;
    rider.position.copy(host.position);
    const { x } = rider.position;
    game.flip.requestFlip();
    // Stops at the first frame that moves the rider, so the positions are compared in the middle
    // of the turn and not just at its end.
    while (rider.position.x === x) game.frame();
    expect(game.flip.active).toBe(true);
    expect(rider.position).toEqual(host.position);
  });

  // Row 4 turns to 13 - 4 = 9. A piece 0.4 below its slot is seen 0.4 above slot 9 after the turn,
  // so it counts as being in row 8 and still has the rest of the way to go.
  it.each([
    ['on a slot', 4, 0, 9],
    ['between two slots', 4, -0.4, 8],
  ])('keeps a piece %s where it is seen', (_, row, below, turnedRow) => {
    const game = turnsBench("a' . .", { piece: 'b', col: 2, row });
    const piece = game.bench.gameBoard.current!;
    piece.vy += below;
    piece.obj.position.y += below;
    const { y } = piece.obj.position;
    game.flip.requestFlip();
    game.frame();
    // Set once the turn is under way, so the zero and false values expected below must come from
    // the turn itself.
    Object.assign(piece, { lockTimer: 0.2, fastDrop: true, forceDrop: true });
    while (game.flip.active) game.frame();
    expect(piece).toMatchObject({ row: turnedRow, col: 0, lockTimer: 0, fastDrop: false, forceDrop: false });
    expect([piece.vy, piece.obj.position.x]).toEqual([-y, slotX(0, 3)]);
  });

  it.each([
    [1, 0],
    [2, 1],
    [4, 3],
    [5, 4],
    [8, 4],
  ])('goes down only so far that its design stays above a piece that was in row %i', (row, descent) => {
    // Design stands in the top slot and right below the piece. For row 2 the turn takes these from
    // rows 0 and 3 to 13 and 10, and the piece to 11. Lowered by one, the wall is in row 11 and
    // leaves slot 12 to the piece; lowered by two, it would take that slot, so the descent is 1.
    // From row 5 on, the full four rows fit.
    const column = Array.from({ length: 14 }, (_, at) => (at === 0 || at === row + 1 ? '=' : '.'));
    const game = turnsBench(column.join('\n'), { authored: true, piece: 'b', row });
    game.turnBoard();
    const wallRow = 13 - (row + 1);
    expect(game.grid().findIndex(([cell]) => cell)).toBe(wallRow + descent);
    game.play(2);
    expect(game.grid()[12][0]?.type).toBe(1);
  });

  it('lets nothing fall past the piece, and what follows it lands on it', () => {
    // The turn puts the blocks in rows 0 to 2 and the piece in row 9 of the same column. The
    // blocks come from above, so the piece has to reach row 13 first and they pile up on it in
    // turned order.
    const game = turnsBench("a' . .\nb' . .\nc' . .", { piece: 'm', row: 4 });
    game.turnBoard();
    game.play(1);
    expectBoard(game.grid(), ". . c'\n. . b'\n. . a'\n. . m'");
  });

  it.each([
    ['while it comes down', 0],
    ['once it lies on the piece', 0.6],
  ])('comes down all the way when the piece goes aside %s', (_, seconds) => {
    const game = turnsBench("a' . .\nb' . .", { piece: 'm', row: 4 });
    game.turnBoard();
    game.play(seconds);
    const piece = game.bench.gameBoard.current!;
    // Takes the piece out of the column in which a slot was held free for it. The blocks must then
    // use that slot too, so a' ends in row 13 and not above a gap.
    piece.col = 0;
    piece.obj.position.x = slotX(0, 3);
    game.play(1);
    expectBoard(game.grid(), ". . b'\nm' . a'");
  });

  it('finds a slot of its own for each of two pieces that have met', () => {
    const peer = { obj: new Object3D(), row: 4, col: 1, type: 2, vy: slotY(4) };
    peer.obj.position.set(slotX(1, 3), slotY(4), 0);
    const game = turnsBench('. . .', { piece: 'b', col: 1, row: 4, flip: { peer: () => peer } });
    game.turnBoard();
    const { row, col } = game.bench.gameBoard.current!;
    // Both pieces turn to row 9, column 1. The first keeps that slot, and the peer gets the next
    // free one below, row 10.
    expect([row, col, peer.row, peer.col]).toEqual([9, 1, 10, 1]);
  });

  it('kills nobody, but its skulls are deadly again once they were uncovered', () => {
    const game = turnsBench("S' . .\na' . b'", { nextPiece: () => ({ type: 2, col: 2 }) });
    game.turnBoard();
    game.play(1);
    expectBoard(game.grid(), ". . a'\nb' . S'");
    expect(game.bench.runMode.running).toBe(true);
    // After the turn the skull lies in row 13 under a'. Emptying row 12 uncovers it, and the next
    // piece comes down in column 2, right onto it.
    game.grid()[12][2] = null;
    game.bench.spawnBlock();
    game.play(2);
    expect(game.bench.turnEnds).toEqual(['next piece', 'game over']);
  });

  it('is matched as a whole once it has come to rest', () => {
    // The two a' touch only at a corner here. Turned and fallen, they lie side by side in row 13
    // and vanish, and b' drops into the freed slot.
    const game = turnsBench("a' . .\nb' a' .");
    game.turnBoard();
    game.play(2);
    expectBoard(game.grid(), ". . b'");
    expect(game.bench.score).toBeGreaterThan(0);
  });
});

describe('the clock of a flip block', () => {
  it('runs down, waits at 0 for the board, and starts anew after the turn', () => {
    let busy = true;
    const game = gameWithClock(100, { flip: { canFlip: () => !busy } });
    game.play(0.2);
    expect([game.clock.boardFlipRemainingMs, game.shown.at(-1), game.flip.active]).toEqual([0, 0, false]);
    busy = false;
    game.frame();
    expect([game.clock.boardFlipRemainingMs, game.flip.active]).toEqual([30000, true]);
    // The clock stands still during the turn: 0.3 s later the turn is over and the full 30000 ms
    // are left. The next turn therefore has to start between 29.9 and 30.1 s after this point.
    game.play(0.3);
    expect([game.clock.boardFlipRemainingMs, game.flip.active]).toEqual([30000, false]);
    game.play(29.9);
    expect(game.flip.active).toBe(false);
    game.play(0.2);
    expect(game.flip.active).toBe(true);
  });

  it('also runs on the piece that falls', () => {
    const game = turnsBench('. . .', { piece: 'Fl' });
    game.frame();
    // One frame lasts a sixtieth of a second, so about 29983.3 ms remain.
    expect(game.bench.gameBoard.current!.obj.userData.boardFlipRemainingMs).toBeCloseTo(30000 - 1000 / 60);
  });

  // `Math.random` stays below 1, but another source might return 1 itself, which must still give a
  // listed interval.
  it.each([
    [0, 30000],
    [0.5, 60000],
    [0.99, 90000],
    [1, 90000],
  ])('gets its interval by chance: %d gives %d ms', (random, interval) => {
    expect(chooseBoardFlipInterval(() => random)).toBe(interval);
    expect(BOARD_FLIP_INTERVALS).toContain(interval);
  });
});

describe('a requested turn', () => {
  // Counts the frames in which a turn begins. A turn already under way at the start doesn't count,
  // and two turns with no idle frame between them would count as one.
  const countTurns = (game: ReturnType<typeof turnsBench>, seconds: number) => {
    let turns = 0;
    for (let frame = 0; frame < seconds * 60; frame++) {
      const was = game.flip.active;
      game.frame();
      if (game.flip.active && !was) turns++;
    }
    return turns;
  };

  it('needs no flip block, and follows the turn under way only when it may wait', () => {
    const game = turnsBench("a' . .");
    expect([game.flip.requestFlip(), game.flip.requestFlip()]).toEqual([true, false]);
    expect(countTurns(game, 2)).toBe(1);
    game.flip.requestFlip();
    game.frame();
    expect(game.flip.requestFlip()).toBe(false);
    // Two requests are queued behind the running turn, so the count that follows is two and leaves
    // the running one out.
    expect([1, 2].map(() => game.flip.requestFlip({ queue: true }))).toEqual([true, true]);
    expect(countTurns(game, 5)).toBe(2);
  });

  it('waits until the piece has left a portal', () => {
    // The drawing fills rows 11 to 13, which puts the portal in row 12, where the piece is. Moving
    // the piece to column 1 is enough to let the waiting turn begin.
    const game = turnsBench('a- .\nP- .\nb- .', { authored: true, piece: 'c', row: 12 });
    game.flip.requestFlip();
    game.frame();
    expect(game.flip.active).toBe(false);
    game.bench.gameBoard.current!.col = 1;
    game.frame();
    expect(game.flip.active).toBe(true);
  });

  it('stops the clock while it waits', () => {
    // `canFlip` refuses throughout, so the request waits for the whole second and the clock must
    // not lose any of it.
    const game = gameWithClock(5000, { flip: { canFlip: () => false } });
    game.flip.requestFlip();
    game.play(1);
    expect(game.clock.boardFlipRemainingMs).toBe(5000);
  });
});

describe('a turn that is broken off', () => {
  it.each(['abort', 'reset'] as const)('(%s) puts all back, and forgets the turns that wait', (end) => {
    const boardVisual = new Object3D();
    const game = turnsBench("a' b' .", { piece: 'c', row: 3, flip: { boardVisual: () => boardVisual } });
    // Empty slots yield an empty array, which `flatMap` drops, so only real objects are tracked.
    const objects = [...game.grid().flat(), game.bench.gameBoard.current].flatMap((at) => at?.obj ?? []);
    const places = () =>
      [...objects, boardVisual].map(({ position: { x, y }, rotation: { z } }) => [x, y, z]);
    game.frame();
    const before = places();
    game.flip.requestFlip();
    game.frame();
    game.flip.requestFlip({ queue: true });
    game.play(0.1);
    // Makes sure that the turn has visibly moved something; otherwise the comparison after the
    // break would prove nothing.
    expect(places()).not.toEqual(before);
    game.flip[end]();
    expect(places()).toEqual(before);
    expectBoard(game.grid(), "a' b' .");
    game.play(0.1);
    // The queued turn would have started by now if breaking off had left it waiting.
    expect(game.flip.active).toBe(false);
  });

  it.each([
    ['cellPos', 'Board flip requires cellPos()'],
    ['pendingBoardMatch', 'Board flip requires pendingBoardMatch()'],
  ])('for want of %s leaves the old board', (name, message) => {
    const game = turnsBench("a' b' .", { flip: { [name]: undefined } });
    expect(game.turnBoard).toThrow(message);
    expectBoard(game.grid(), "a' b' .");
    // The grid alone wouldn't reveal objects that had already been moved, so the first block's
    // place in the scene is checked too.
    expect(game.grid()[13][0]?.obj.position.x).toBe(slotX(0, 3));
  });

  it('once the turned board stands still lets it fall and match', () => {
    let failures = 1;
    const game = turnsBench("a' . .\nb' a' .", {
      flip: {
        markMotion() {
          // Throws on the first call only, since `failures` is 0 or less from then on. The board
          // is the one from the matching test above, so ending with b' alone shows that falling
          // and matching went on after the error.
          if (failures-- > 0) throw new Error('no motion');
        },
      },
    });
    const error = vi.spyOn(console, 'error').mockImplementation(() => {});
    expect(game.turnBoard).toThrow('no motion');
    expect(error).not.toHaveBeenCalled();
    error.mockRestore();
    game.play(2);
    expectBoard(game.grid(), ". . b'");
  });
});

it('the board stands as its flip block tells, and a new level stands upright', () => {
  const boardVisual = new Object3D();
  const game = gameWithClock(30000, { flip: { boardVisual: () => boardVisual } });
  game.turnBoard();
  expect([game.tile.rotation.z, boardVisual.rotation.z]).toEqual([2 * Math.PI, Math.PI]);
  // Sets the visual upright by hand, so that `reset` has to take the half turn from the flip block
  // still in the grid. A newly drawn board has an unturned block, and there one frame brings the
  // visual back to 0.
  boardVisual.rotation.z = 0;
  game.flip.reset();
  expect(boardVisual.rotation.z).toBe(Math.PI);
  game.bench.gameBoard.grid = drawnBoard('Fl . .');
  game.frame();
  expect(boardVisual.rotation.z).toBe(0);
});

it('random boards turn with a piece in the air, and lose nothing', () => {
  const tokens = [
    'a',
    'b',
    'c',
    'd',
    'e',
    'f',
    "a'",
    "b'",
    "c'",
    "d'",
    '=',
    '#',
    "W'",
    'S',
    "S'",
    'I',
    'Gb',
    '*',
    'g-',
  ];
  for (let seed = 1; seed <= 200; seed++) {
    // Board, pieces and game all draw from this one source, so a seed repeats its whole game.
    // Adding or reordering a draw changes what every seed stands for.
    const random = seededRandom(seed);
    const cols = 3 + Math.floor(random() * 6);
    // Gives 1 to 13 rows, which leaves row 0 of the drawn board empty.
    const height = 1 + Math.floor(random() * 13);
    const density = 0.2 + random() * 0.8;
    const slot = () => (random() < density ? tokens[Math.floor(random() * tokens.length)] : '.');
    const drawing = Array.from({ length: height }, () => Array.from({ length: cols }, slot).join(' ')).join(
      '\n',
    );
    const pieceCol = Math.floor(random() * cols);
    const game = turnsBench(drawing, {
      random,
      authored: true,
      nextPiece: () => ({ type: Math.floor(random() * 6), col: Math.floor(random() * cols) }),
    });
    const { bench } = game;
    const check = (what: string, holds: boolean) => {
      if (!holds) throw new Error(`seed ${seed}: ${what}\n${drawBoard(game.grid())}\nfrom\n${drawing}`);
    };
    if (!game.grid()[0][pieceCol]) {
      bench.spawnBlock();
      game.play(random() * 0.8);
    }
    if (!bench.runMode.running) continue;
    const before = new Set(game.grid().flat());
    game.flip.requestFlip();
    // Waiting can take a while, and cells may land or vanish meanwhile. The set is therefore
    // rebuilt after each frame and ends up holding the board with which the turn began; 600 frames
    // are ten seconds.
    for (let frame = 0; frame < 600 && !game.flip.active && bench.runMode.running; frame++) {
      game.frame();
      before.clear();
      for (const cell of game.grid().flat()) before.add(cell);
    }
    if (!bench.runMode.running) continue;
    check('never turns', game.flip.active);
    const piece = bench.gameBoard.current;
    // Cloned because the position object changes in place during the turn.
    const seenAt = piece?.obj.position.clone();
    while (game.flip.active) game.frame();
    const after = game.grid().flat();
    check(
      'a cell is lost',
      [...before].every((cell) => after.includes(cell)),
    );
    // Empty slots are filtered out first, since they would all collapse into one entry of the set.
    check('a cell is there twice', after.filter(Boolean).length === new Set(after.filter(Boolean)).size);
    if (piece && seenAt) {
      // A half turn about the origin takes (x, y) to (-x, -y), so old and new coordinates must add
      // up to nearly 0: a piece seen at x = 1 belongs at x = -1.
      check('the piece jumped', Math.hypot(piece.obj.position.x + seenAt.x, piece.vy + seenAt.y) < 0.01);
    }
    const ends = bench.turnEnds.length;
    game.play(5);
    // With a piece in the air, at least one more turn end has to be recorded within the five
    // seconds.
    check('the turn never ends', !piece || bench.turnEnds.length > ends);
  }
});
