/*
 * Plays short scenes on drawn boards and compares what is left, for blocks that turn into others
 * or carry them elsewhere. Most tests build a bench from a drawing, drop or play one piece and
 * draw the grid again; others set cells or start a step by hand to catch a state in the middle of
 * a change. A drawing is aligned to the bottom of the board, so its last line is row 13 and the
 * line above it row 12. `turnEnds` shows whether a turn was finished once, twice or not at all.
 */
import { describe, expect, it } from 'vitest';
import { blockIdToIndex } from '../../rules/block-table';
import { drawBoard, expectBoard } from '../board/board-drawing.fixture';
import { type ConversionBenchOptions, conversionBench } from './conversion.fixture';
import { findPortalExit } from './portal/travel';

type ConversionBench = ReturnType<typeof conversionBench>;

/** Plays one piece from the top and draws what it leaves, without the marks of the player's cells. */
function played(drawing: string, piece: string, options: ConversionBenchOptions = {}): string {
  const bench = conversionBench(drawing, { piece, ...options });
  bench.play();
  // Taking the marks out leaves uneven gaps, so runs of spaces shrink to one and those at the end
  // of a line go.
  return drawBoard(bench.gameBoard.grid).replaceAll("'", '').replace(/ +/g, ' ').replace(/ +$/gm, '');
}

describe('sand and metal', () => {
  // Sand leaves a whole brick `#` or a cracked one `%`, metal leaves steel `=`. The symbols `a`,
  // `b` and `c` are used up, so one line remains; the other blocks stay, and the new obstacle
  // stands on top of them.
  it.each([
    ['Sa', 'b', '#!'],
    ['Sa', 'c', '#!'],
    ['Sa', 'a', '%!'],
    ['Sa', 'a-', '%'],
    ['Me', 'a', '=!'],
    ['Me', 'b-', '='],
    ['Sa', '.', '%!'],
    ['Me', '.', '=!'],
    ['Sa', '#', '%!\n#'],
    ['Sa', 'B', '%!\nB'],
    ['Me', '@', '=!\n@'],
    ['Me', 'I', '=!\nI'],
  ])('%s on %s makes %s', (piece, below, left) => {
    expect(played(below, piece)).toBe(left);
  });

  it('keeps the board from settling while it pours, and the turn ends at once', () => {
    const bench = conversionBench('a', { piece: 'Sa' });
    bench.dropPiece();
    // The turn is over in the same call that starts the pour, before any frame has run.
    expect(bench.turnEnds).toEqual(['next piece']);
    expect([bench.pours.hasPour(), bench.gravitySession.settledReady()]).toEqual([true, false]);
    bench.settle(200);
    expect([bench.pours.hasPour(), bench.gravitySession.settledReady()]).toEqual([false, true]);
  });

  it('leaves the turn to the pushed board after a push', () => {
    const bench = conversionBench('a', { piece: 'Me' });
    // The flag tells the landing that the pushed board will finish the turn. That takes frames, so
    // right after the drop no turn has ended yet.
    bench.gameBoard.current!.pushDirty = true;
    bench.dropPiece();
    expect(bench.turnEnds).toEqual([]);
    bench.play();
    expect(bench.turnEnds).toEqual(['next piece']);
  });

  it('shows the obstacle at once where nothing can pour', () => {
    const bench = conversionBench('a', { piece: 'Sa', headless: true });
    // Both the falling piece and the symbol below are taken before the drop, as one new object
    // replaces the two.
    const sources = [bench.gameBoard.current!.obj, bench.gameBoard.grid[13][0]!.obj];
    bench.dropPiece();
    expectBoard(bench.gameBoard.grid, '%!');
    expect(sources.every((obj) => bench.removed.has(obj))).toBe(true);
    expect(bench.gameBoard.grid[13][0]?.obj.scale.y).toBe(1);
  });
});

describe('a joker', () => {
  const targetOf = (drawing: string, row: number, col: number) => {
    // The random choice is fixed at 20, so the case that expects `pacman` proves that nothing was
    // copied.
    const bench = conversionBench(drawing, { randomType: 20 });
    return bench.targeting.chooseTargetType(row, col);
  };
  const type = blockIdToIndex;

  it.each([
    ['a bomb below, whatever else there is', 'a a . a a\n. . B . .', 'bomb'],
    ['the longer link', 'a a . . .\nh h m h h', 'circle'],
    ['a hook before a symbol', 'K . .\nh m h', 'hook'],
    ['a bomb before a skull', 'B . S\nh = h', 'bomb'],
    ['the left one of two equals', 'a . b\nh = h', 'circle'],
    ['the lower one of equals', 'a . b\nh c h', 'emerald'],
    ['a random symbol without neighbours', '. . .\nh = h', 'pacman'],
  ])('copies %s', (_, drawing, id) => {
    // The joker is asked about an empty slot in row 12: column 2 in drawings that begin with `a
    // a`, otherwise column 1. For the longer link this puts two `a` on its left against a single
    // `m` below, so `a` wins.
    const col = drawing.startsWith('a a') ? 2 : 1;
    expect(targetOf(drawing, 12, col)).toBe(type(id));
  });

  it('sees an opening mystery block as what it hides', () => {
    const bench = conversionBench('. . .\n= ? =');
    // Puts the cell by hand into the state of a reveal under way; the joker has to see type 3 and
    // not a mystery block.
    Object.assign(bench.gameBoard.grid[13][1]!, { revealing: true, _mysteryRevealInteractionType: 3 });
    expect(bench.targeting.chooseTargetType(12, 1)).toBe(3);
  });

  it('becomes what it copies and links with it', () => {
    // The joker lands on `a`, becomes one too, and the pair vanishes, which leaves `b` alone.
    expect(played('a b', 'J')).toBe('. b');
  });

  it('becomes a random symbol and ends the turn when nothing links', () => {
    expect(played('=', 'J', { randomType: 3 })).toBe('d\n=');
  });

  it('takes over the turn of the block that it copies', () => {
    const bench = conversionBench('= . .\n= h> =', { piece: 'J', col: 1 });
    bench.dropPiece();
    bench.settle(60);
    expect(bench.gameBoard.grid[12][1]).toBeNull();
    expect(bench.gameBoard.grid[13][1]).toBeNull();
  });

  it('matches the whole board when its cell is blown away', () => {
    const bench = conversionBench('. . .\na h h', { piece: 'J', col: 0 });
    bench.dropPiece();
    expect(bench.jokers.transforms).toHaveLength(1);
    // Takes the cell away while the joker is changing. The next frame drops the transform and
    // matches the board instead, so the waiting pair of `h` goes and `a` stays.
    bench.gameBoard.grid[12][0] = null;
    bench.frame();
    expect(bench.jokers.transforms).toHaveLength(0);
    expectBoard(bench.gameBoard.grid, 'a . .');
  });

  it('waits on the board for its turn, the lowest first', () => {
    const bench = conversionBench('J = .\n= J =', { randomType: 3 });
    bench.settle(1);
    // After one frame only the joker in row 13 has begun, though the one in row 12 is on the board
    // as well.
    expect(bench.jokers.transforms.map(({ row }) => row)).toEqual([13]);
    bench.settle(31);
    expect(bench.turnEnds).toEqual(['next piece']);
  });

  it('keeps hanging where a designer hung it', () => {
    const bench = conversionBench('J- .\n. .', { randomType: 3 });
    bench.settle(10);
    // Gravity is applied before the test is over, and still neither the joker nor the symbol that
    // it becomes may fall into the empty slot below.
    bench.gravity.apply();
    bench.settle(40);
    expectBoard(bench.gameBoard.grid, 'd- .\n. .');
  });

  it('leaves nothing behind on release', () => {
    const bench = conversionBench('a', { piece: 'J' });
    bench.dropPiece();
    // Read before the release: the joker and its suction object are two things to clear away.
    const { obj, suctionObj } = bench.jokers.transforms[0];
    bench.jokers.release();
    expect([obj, suctionObj].every((left) => left && bench.removed.has(left))).toBe(true);
  });
});

describe('a mystery block', () => {
  it('opens within two cells of the falling piece', () => {
    // The piece is in column 2, so column 0 is two cells away and opens, while column 5 is three
    // away and stays shut. The second call finds nothing new to open.
    const bench = conversionBench('?(d) . . . . ?(d) . .\n. . . . . . . .\n. . . . . . . .', {
      piece: 'h',
      col: 2,
      row: 11,
    });
    expect(bench.mysteries.start()).toBe(true);
    expect(bench.mysteries.reveals.map(({ col }) => col)).toEqual([0]);
    expect(bench.mysteries.start()).toBe(false);
  });

  // Type 1 is `b`, so `H1` and `Gg` give way to the random choice, while the others come out as
  // what was inside.
  it.each([
    ['?(d)', 'd'],
    ['?(=)', '='],
    ['?(H1)', 'b'],
    ['?(Gg)', 'b'],
    ['?(An)', 'An'],
  ])('%s turns into %s', (mystery, becomes) => {
    expect(played(`. ${mystery}`, 'h', { randomType: 1 })).toBe(`h ${becomes}`);
  });

  it('lets an authored item fall and a symbol hang', () => {
    for (const [inside, left] of [
      ['Gb', '. .\n. .\nh Gb'],
      ['d', '. d-\n. .\nh .'],
    ]) {
      const bench = conversionBench('. .\n. .\n. .', { piece: 'h', row: 9 });
      // Both cells hang in row 11 with two empty slots below. `Gb` must reach the bottom; `d` must
      // keep its place and its hanging mark.
      bench.put(11, 1, `?(${inside})-`, { _authoredLevelCell: true });
      bench.play();
      // Whether a cell has dropped does not matter here, so the flag is cleared before the boards
      // are compared.
      for (const cell of bench.gameBoard.grid.flat()) if (cell) delete cell._dropped;
      expectBoard(bench.gameBoard.grid, left);
    }
  });

  it('matches all that opened together in one wave', () => {
    // The two `d` open side by side and vanish as a pair, while `a` lands on `h` and links with
    // nothing.
    expect(played('h ?(d) ?(d)', 'a')).toBe('a . .\nh . .');
  });

  it('works as the sand that it hid, without ending the turn', () => {
    const bench = conversionBench('. ?(Sa)\n. b\n. =', { piece: 'h', row: 8 });
    bench.play();
    // The falling `h` ends the turn, once; the sand inside the block uses up `b` in row 12 without
    // adding a turn of its own.
    expect(bench.turnEnds).toEqual(['next piece']);
    expect(bench.gameBoard.grid[12][1]).toMatchObject({ kind: 'brick', resistance: 2 });
  });

  it('changes twice when it hid a joker', () => {
    // The block opens as a joker, the joker copies the `d` below it, and the two vanish, so the
    // middle column ends up empty.
    expect(played('= ?(J) =\n= d =', 'h', { randomType: 3 })).toBe('h . .\n= . =\n= . =');
  });

  it('is not made anew once something has taken it', () => {
    const bench = conversionBench('. ?(d)', { piece: 'h', row: 12 });
    bench.mysteries.start();
    // The slot is emptied while the block is opening. The reveal must then end without putting a
    // new cell there.
    bench.gameBoard.grid[13][1] = null;
    bench.settle(40);
    expect(bench.mysteries.reveals).toHaveLength(0);
    expectBoard(bench.gameBoard.grid, '. .');
  });
});

describe('a portal', () => {
  const portalsOf = (...seqs: (number | undefined)[]) => seqs;

  // The entry is at row 6, column 3. In the first case row 10 wins though row 2 is farther away,
  // because a portal below goes first. In the last two both exits are two rows down and two
  // columns aside, so the number decides: 2 is older than 5, and no number comes even before 0.
  it.each([
    [
      'the farthest below',
      [
        [10, 0],
        [2, 7],
      ],
      portalsOf(1, 2),
      [10, 0],
    ],
    [
      'the farthest at all when none is below',
      [
        [5, 3],
        [2, 7],
      ],
      portalsOf(1, 2),
      [2, 7],
    ],
    [
      'the older of two equals',
      [
        [8, 1],
        [8, 5],
      ],
      portalsOf(5, 2),
      [8, 5],
    ],
    [
      'one that was never placed before the others',
      [
        [8, 1],
        [8, 5],
      ],
      portalsOf(0, undefined),
      [8, 5],
    ],
  ])('leads to %s', (_, places, seqs, exit) => {
    const bench = conversionBench('. . . . . . . .');
    bench.put(6, 3, 'P');
    places.forEach(([row, col], index) => void bench.put(row, col, 'P', { portalSeq: seqs[index] }));
    const [row, col] = exit;
    expect(findPortalExit(bench.gameBoard.grid, 6, 3)).toEqual({ row, col });
  });

  it('carries a piece, and both ends close', () => {
    const bench = conversionBench('P = . .\n= = . P\n= = . .\n= = . .', { piece: 'a' });
    bench.play();
    // The piece enters at the top left, leaves at the right and falls two rows to the floor.
    // Neither portal is left.
    expectBoard(bench.gameBoard.grid, ". = . .\n= = . .\n= = . .\n= = . a'");
    expect(bench.closings.active()).toBe(false);
    expect(bench.gameBoard.grid[13][3]?.obj.position.z).toBe(0);
  });

  it('swallows a piece for good when it is the only one; the next one follows', () => {
    const bench = conversionBench('P\n=', { piece: 'a' });
    bench.play();
    // The lone portal is used up together with the piece.
    expectBoard(bench.gameBoard.grid, '=');
    expect(bench.turnEnds).toEqual(['next piece']);
  });

  it('lets another portal stand on it', () => {
    const bench = conversionBench('P>\n=', { piece: 'P' });
    bench.play();
    expectBoard(bench.gameBoard.grid, "P'\nP>\n=");
  });

  it('draws in a piece that has crossed it within one frame, or moves beside it', () => {
    for (const enter of [
      (bench: ConversionBench) => bench.portals.tryStartCurrentApproach(2),
      (bench: ConversionBench) => bench.portals.checkAtColumn(0),
    ]) {
      const bench = conversionBench('P\n.\n=', { piece: 'a', row: 11 });
      // The piece starts in the portal's own row and is moved 0.3 past it, as after a long frame.
      // Either check must still catch it.
      bench.gameBoard.current!.vy -= 0.3;
      expect(enter(bench)).toBe(true);
      expect(bench.gameBoard.current?.portalAnim).toMatchObject({ phase: 'approach', entryRow: 11 });
    }
  });

  it('leaves the turn to the cascade that dropped a cell through it', () => {
    // The piece links with the `b` on its left. The `a` above then falls into the left portal,
    // comes out of the right one and drops beside the `a` in the corner, which makes the second
    // link.
    const bench = conversionBench('a . . .\nb . . .\nP = P .\n= = . a', { piece: 'b', col: 1 });
    bench.play();
    expectBoard(bench.gameBoard.grid, '. = . .\n= = . .');
    // Both links count as one combo of two.
    expect([bench.turnEnds, bench.score]).toEqual([['next piece'], (50 + 30) * 2 * 2]);
  });

  it('draws in nothing that always stood on it', () => {
    // The three `b` in the middle vanish and set off a cascade. The left column does not move in
    // it, so `a` must stay on its portal.
    const bench = conversionBench('h . .\na . .\nP . P\n= b =\n= b =', { piece: 'b', col: 1 });
    bench.play();
    expectBoard(bench.gameBoard.grid, 'h . .\na . .\nP . P\n= . =\n= . =');
  });
});

describe('the co-op partner', () => {
  it('hears of every cell that a special block replaced', () => {
    const sent: [string, unknown][] = [];
    const coop = {
      coopMode: () => true,
      // A message with cells is noted by its cells, one without by its type.
      coopSend: (kind: string, { cells, type }: Record<string, unknown>) =>
        void sent.push([kind, cells ?? type]),
    };
    const bench = conversionBench('a', { piece: 'Sa', coop });
    bench.gameBoard.grid[13][0]!._coopCellId = 'below';
    bench.dropPiece();
    const sand = blockIdToIndex('sand');
    // The first message names both cells that went, the symbol by its id and the sand without one;
    // the second says that a cracked brick, type -3, has landed in their place.
    expect(sent).toEqual([
      [
        'coop_match_wave',
        [
          ['below', 13, 0, 0],
          [undefined, 12, 0, sand],
        ],
      ],
      ['coop_land', -3],
    ]);
    expect(bench.gameBoard.grid[13][0]?._coopCellId).toBe('piece:new:2');
  });

  it('changes its own jokers itself', () => {
    const bench = conversionBench('J', { coop: { coopMode: () => true } });
    // The bench plays as player 0, so this joker is the partner's and must not start here, even
    // after 20 frames of rest.
    bench.gameBoard.grid[13][0]!._coopOwnerIndex = 1;
    bench.settle(20);
    expect(bench.jokers.transforms).toHaveLength(0);
  });
});
