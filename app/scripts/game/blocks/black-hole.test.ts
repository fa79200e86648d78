/*
 * Checks black holes on three levels: the pure geometry of their squares, single rules played out
 * on small drawn boards, and invariants on random boards. The bench turns a drawing into a game,
 * `play` lets seconds pass, and `events` collects in order what happened. Drawings fill the board
 * from its lowest row up, so on 14 rows the last line is row 13. Tests that need hole states
 * before any time has passed call `syncCores` themselves, because the field learns of cores only
 * there.
 */
import { describe, expect, it } from 'vitest';
import { BLACK_HOLE_BLOCK_TYPE } from '../../rules/block-table';
import { seededRandom } from '../../rules/seeded-random';
import { drawBoard, drawnCell, expectBoard } from '../board/board-drawing.fixture';
import {
  blackHoleBounds,
  blackHolePerimeter,
  isInBlackHoleBounds,
  resizedBlackHoleBounds,
} from './black-hole/bounds';
import { blackHoleGrowthPreview } from './black-hole/plan';
import { clockBlocksBench } from './clock-blocks.fixture';

/**
 * Must agree with BLACK_HOLE_INTERVAL_MS, which is 30000; the tests play slightly less or more
 * than this to stop on either side of a pulse.
 */
const INTERVAL_SECONDS = 30;

/** Sizes of the holes, the longest known first. */
const sizes = (game: ReturnType<typeof clockBlocksBench>) =>
  game.holes.field.states().map(([, state]) => state.size);

/** A game with holes of these sizes where the drawing has them, row by row. */
function gameWithHoles(drawing: string, authored: readonly number[]) {
  const game = clockBlocksBench(drawing);
  const cores = game.grid().flatMap((cells) => cells.filter((cell) => cell?.kind === 'black_hole'));
  // The size has to be set before `syncCores`, which reads it only when it first meets a core and
  // then deletes it. Cores are numbered row by row, then from left to right.
  for (const [index, core] of cores.entries()) core!._blackHoleInitialSize = authored[index];
  game.holes.field.syncCores();
  return game;
}

it.each([3, 7, 12])('on %i columns, growing claims the square that a level was checked against', (cols) => {
  const rows = 14;
  for (let row = 0; row < rows; row++) {
    for (let col = 0; col < cols; col++) {
      let grown = blackHoleBounds(row, col, 1, rows, cols);
      expect(grown).toEqual({ top: row, left: col, bottom: row, right: col, size: 1 });
      for (let size = 2; size <= cols; size++) {
        // Each size grows out of the previous square, as in a game, instead of being computed
        // afresh from the core.
        grown = resizedBlackHoleBounds({ row, col }, size, grown, rows, cols);
        const { top, left, bottom, right } = grown;
        const isOnBoard = top >= 0 && left >= 0 && bottom < rows && right < cols;
        expect([isOnBoard, isInBlackHoleBounds(grown, row, col)]).toEqual([true, true]);
      }
      // At full width both ways must agree. On 12 columns a core in row 13 would start its square
      // at 13 - 5 = 8, which is moved up to 14 - 12 = 2, so it holds rows 2 to 13.
      expect(grown).toEqual(blackHoleBounds(row, col, cols, rows, cols));
    }
  }
});

it('the ring has its corners and ends at the edge of the board', () => {
  // A square of 2 has a ring of 4 * 4 - 2 * 2 = 12 cells; in the corner of the board only 3 of 8
  // are left.
  expect(blackHolePerimeter(blackHoleBounds(5, 3, 2, 14, 7), 14, 7)).toHaveLength(12);
  expect(blackHolePerimeter(blackHoleBounds(0, 0, 1, 14, 7), 14, 7)).toEqual([
    { row: 0, col: 1 },
    { row: 1, col: 0 },
    { row: 1, col: 1 },
  ]);
});

describe('a black hole', () => {
  it('announces its pulse, swallows its ring and lets the rest fall', () => {
    const game = clockBlocksBench('. d . . .\n. a S b .\n. # @ B .\n. c ~ = e');
    game.play(INTERVAL_SECONDS - 0.1);
    // Warnings come when the clock passes 27, 28 and 29 seconds, so all three are out at 29.9.
    expect(game.events).toEqual(['warning 3', 'warning 2', 'warning 1']);
    game.play(0.2);
    // Eight cells are swallowed, half of the 16 that a hole of size 1 needs, so no growth follows
    // the pulse.
    expect(game.events.slice(3)).toEqual(['pulse']);
    // No explosion, no death: they simply vanish.
    expect(game.bench.runMode.running).toBe(true);
    expectBoard(game.grid(), '. . @ . .\n. d . . e');
  });

  it('grows after two full rings, and claims empty slots too', () => {
    const game = clockBlocksBench('. . . . .\n. a b a .\n. b @ b .\n. a b a .\n= = = = =');
    game.play(INTERVAL_SECONDS + 0.1);
    expect(sizes(game)).toEqual([1]);
    // Refills the ring that the first pulse emptied. The second pulse then brings the count from 8
    // to 16, the target for size 1.
    for (const { row, col } of blackHolePerimeter(blackHoleBounds(11, 2, 1, 14, 5), 14, 5)) {
      game.grid()[row][col] = Object.assign(drawnCell('c'), { fixed: true });
    }
    game.play(INTERVAL_SECONDS);
    expect(sizes(game)).toEqual([2]);
    expectBoard(game.grid(), '. . @ @ .\n. . @ @ .\n= = = = =');
    // The pulse is reported before the growth that it causes.
    expect(game.events.slice(-2)).toEqual(['pulse', 'hole 1 to 2']);
  });

  it('holds blocks up with its whole square', () => {
    const game = gameWithHoles('. . @ . .\n. . . . .', [2]);
    expectBoard(game.grid(), '. . @ @ .\n. . @ @ .');
    // Column 3 holds only claimed cells, not the core, so this shows that those carry a piece as
    // well.
    game.bench.gameBoard.current!.col = 3;
    game.bench.dropPiece();
    expectBoard(game.grid(), ". . . a' .\n. . @ @ .\n. . @ @ .");
  });

  it('carries its type on its whole square, by which its bursts are coloured', () => {
    const game = gameWithHoles('. . @ . .\n. . . . .', [2]);
    const types = game.grid().flatMap((cells) => cells.flatMap((cell) => cell?.obj.userData.typeIdx ?? []));
    expect(types).toEqual(Array(4).fill(BLACK_HOLE_BLOCK_TYPE));
  });

  it('swallows a weaker neighbour whole and grows by it', () => {
    const game = clockBlocksBench('. . . . .\n. @ @ . .\n. . . . .\n. . . . .');
    game.holes.field.syncCores();
    const [[core, state]] = game.holes.field.states();
    const cores = new Map(game.holes.field.states());
    // Taken before the pulse, to be compared with the square that the hole really claims. Both
    // holes are of size 1 and in one row, so the left one is dominant.
    const preview = blackHoleGrowthPreview(core, state, cores, game.grid(), 14, 5);
    game.play(INTERVAL_SECONDS + 0.1);
    expect(game.holes.field.states().map(([cell]) => cell)).toEqual([core]);
    // A swallowed hole gives one size directly and is not added to `absorbed`.
    expect(state).toMatchObject({ size: 2, absorbed: 0, bounds: preview });
    expectBoard(game.grid(), '. @ @ . .\n. @ @ . .\n. . . . .');
  });

  it('does not grow into a stronger hole, and keeps count', () => {
    const game = gameWithHoles('. . . . . .\n. . @ @ . .\n. . . . . .', [1, 2]);
    const [[, state], [, stronger]] = game.holes.field.states();
    // The count already meets the target, so only the neighbour can prevent the growth: the next
    // square would need column 3, where the stronger core is.
    state.absorbed = 16;
    // After 30.1 seconds this clock is still below zero, so the stronger hole does not pulse and
    // swallow the weaker one first.
    stronger.elapsedMs = -60000;
    game.play(INTERVAL_SECONDS + 0.1);
    expect(state).toMatchObject({ size: 1, absorbed: 16 });
    expect(sizes(game)).toEqual([1, 2]);
  });

  it('shrinks by the card; one that can not shrink starts anew', () => {
    const game = gameWithHoles('. . . . . .\n. @ . . . .\n. . . . . @', [3, 1]);
    game.play(20);
    game.events.length = 0;
    expect(game.holes.useCard()).toBe(true);
    // Only the larger hole reports a new size; for the one of size 1 just the counters are reset.
    expect(game.events).toEqual(['hole 3 to 2', 'blackHole.stabilized']);
    expect(sizes(game)).toEqual([2, 1]);
    expect(game.holes.field.states().map(([, { elapsedMs }]) => elapsedMs)).toEqual([0, 0]);
    expect(
      game
        .grid()
        .flat()
        .filter((cell) => cell?.kind === 'black_hole'),
    ).toHaveLength(5);
    expect(clockBlocksBench('. . .').holes.useCard()).toBe(false);
  });

  it('turns with the board', () => {
    const game = gameWithHoles('. . . . .\n@ . . . .\n. . . . .', [2]);
    // This object keeps the old square, since the field replaces `bounds` instead of changing it.
    const { bounds } = game.holes.field.states()[0][1];
    game.bench.gameBoard.grid = game
      .grid()
      .reverse()
      .map((cells) => cells.reverse());
    // Must come before `syncCores`, which would otherwise take the turn for a plain move of the
    // core. From row 12, column 0 to row 1, column 4 the square would be shifted to columns 4 and
    // 5, and be cut to size 1 at the edge.
    game.holes.field.rotate180();
    game.holes.field.syncCores();
    const [[core, state]] = game.holes.field.states();
    expect(game.grid()[state.row][state.col]).toBe(core);
    expect(state.bounds).toEqual({
      top: 13 - bounds.bottom,
      left: 4 - bounds.right,
      bottom: 13 - bounds.top,
      right: 4 - bounds.left,
      size: 2,
    });
    expect(
      game
        .grid()
        .flat()
        .filter((cell) => cell?.kind === 'black_hole'),
    ).toHaveLength(4);
  });

  it('moves with its columns and gives back what a narrower board cuts off', () => {
    const game = gameWithHoles('. . . . .\n. . @ . .\n. . . . .', [3]);
    for (const cells of game.grid()) cells.unshift(null);
    game.holes.field.syncCores();
    expect(game.holes.field.states()[0][1]).toMatchObject({ col: 3, size: 3, bounds: { left: 2, right: 4 } });
    // Column 4 goes, leaving a part 3 high and 2 wide, hence size 2. The square settles on rows 12
    // and 13, and the two claimed cells in row 11 are given back.
    for (const cells of game.grid()) cells.length = 4;
    game.holes.field.syncCores();
    expect(game.holes.field.states()[0][1]).toMatchObject({ size: 2, bounds: { left: 2, right: 3 } });
    expect(
      game
        .grid()
        .flat()
        .filter((cell) => cell?.kind === 'black_hole'),
    ).toHaveLength(4);
  });
});

it('random boards with lava, statues and black holes stay whole', () => {
  const tokens = ['a', 'b', 'c', 'd', '.', '.', '~', '&', '@', 'W', 'I(Gb)', 'B', 'S', '#', 'An'];
  const seen = new Set<string>();
  for (let seed = 1; seed <= 60; seed++) {
    // Drawing, bench and turns draw from this one generator, so a seed from an error message
    // repeats the same game.
    const random = seededRandom(seed);
    const pick = (list: readonly string[]) => list[Math.floor(random() * list.length)];
    const line = () => Array.from({ length: 5 }, () => pick(tokens)).join(' ');
    const drawing = Array.from({ length: 8 }, line).join('\n');
    const game = clockBlocksBench(drawing, {
      random,
      clockSpeed: 10,
      nextPiece: () => ({
        type: drawnCell(pick(['a', 'b', 'c', 'B', 'I'])).type!,
        col: Math.floor(random() * 5),
      }),
    });
    const { bench } = game;
    const check = (what: string, holds: boolean) => {
      if (!holds) throw new Error(`seed ${seed}: ${what}\n${drawBoard(game.grid())}\nfrom\n${drawing}`);
    };
    bench.cardState.skullShieldCount = 1;
    // A random drawing can leave blocks hanging over empty slots; they fall before the first turn.
    bench.gravity.apply();
    game.spread.wakeCoveredAtStart();
    for (let turn = 0; turn < 8 && bench.runMode.running; turn++) {
      game.play(0.4 + 0.8 * random());
      if (game.canDrop()) bench.dropPiece();
      // The drop may have changed the board since the last frame, so the states are brought up to
      // date before they are compared with it.
      game.holes.field.syncCores();
      const cells = game
        .grid()
        .flat()
        .filter((cell) => cell !== null);
      check('a cell is on the board twice', new Set(cells).size === cells.length);
      check('a destroyed cell is on the board', !cells.some(({ obj }) => bench.removed.has(obj)));
      for (const [core, { bounds }] of game.holes.field.states()) {
        // The comparison works both ways: a slot inside the square that the hole does not own
        // fails, and so does an owned cell outside it.
        const holds = game
          .grid()
          .every((slots, row) =>
            slots.every(
              (cell, col) =>
                isInBlackHoleBounds(bounds, row, col) ===
                (cell === core || (cell?._blackHoleOwner === core && cell !== null)),
            ),
          );
        check('a hole does not hold its square', holds);
      }
    }
    for (const event of game.events) seen.add(event);
  }
  // Guards against a run that passes because nothing happened: over all seeds together, each of
  // these events must occur at least once. Changing the tokens or the number of seeds can upset
  // this.
  for (const event of ['burn', 'curse', 'pulse', 'hole 1 to 2', 'explosion']) expect(seen).toContain(event);
});
