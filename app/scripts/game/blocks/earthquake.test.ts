/*
 * Triggers earthquakes on drawn boards and checks the shake, the fall that follows and the matches
 * or deaths that come of it. The second half looks at the falling piece, which a quake sets into
 * the grid before anything shakes. Some tests let the game settle completely, while others step
 * the quake by seconds or call the settling alone to see a state in between.
 */
import { describe, expect, it } from 'vitest';
import { drawnCell, expectBoard } from '../board/board-drawing.fixture';
import { impactBench } from './impact.fixture';

describe('an earthquake', () => {
  // In the brick case a whole brick is left cracked, while the two cracked ones break and one of
  // them gives up its content. In the last case two `a` come to lie side by side and vanish; the
  // third touches them only diagonally and stays.
  it.each([
    ['lets obstacles fall', '= . ~\n. . .\n& . *', '=! . ~!\n&! . *!'],
    ['lets nothing fall through a black hole', 'b . a-\n@ . .\n. . .', 'b . .\n@ . .\n. . a'],
    ['takes a hit off every brick', '# % %(Gb)\na b c', '%! . Gb\na b c'],
    ['matches what comes together', 'a . .\n= . .\n. a .\n. = a', '=! =! a'],
  ])('%s', (_, before, after) => {
    const game = impactBench(before);
    game.earthquake.trigger();
    game.settle();
    expectBoard(game.grid(), after);
    expect(game.bench.turnEnds).toEqual(['next piece']);
  });

  it('shakes once, however many start it, and speeds the fall up once', () => {
    const game = impactBench('a b c');
    game.earthquake.trigger();
    // The second call finds a shake running and returns at once; otherwise the interval would
    // shrink again, from 800 to 640.
    game.earthquake.trigger();
    expect(game.events).toEqual(['earthquake', 'resonance 1']);
    expect(game.timing.dropMs).toBe(800);
    game.timing.dropMs = 70;
    game.earthquake.reset();
    game.earthquake.trigger();
    // 80% of 70 would be 56, but the fastest fall allowed on this bench is 63.
    expect(game.timing.dropMs).toBe(63);
  });

  it('swings every cell about its slot for half a second and puts it back', () => {
    const game = impactBench('a b c');
    const { obj } = game.grid()[13][0]!;
    game.earthquake.trigger();
    // After 0.1 s of 0.5 the shake is still at full strength, so the limits checked are the full
    // amplitudes.
    game.earthquake.update(0.1);
    expect(obj.position.x).not.toBe(-1);
    expect(Math.abs(obj.position.x + 1)).toBeLessThanOrEqual(0.22);
    expect(Math.abs(obj.rotation.z)).toBeLessThanOrEqual(0.14);
    game.earthquake.update(0.4);
    expect([obj.position.x, obj.position.y, obj.rotation.z, game.earthquake.state]).toEqual([
      -1,
      -6.5,
      0,
      null,
    ]);
  });

  it('strengthens the anvils that it lets fall', () => {
    const game = impactBench('An- . .\n. . .\n. . .\n. . .\n= . .');
    game.earthquake.trigger();
    game.earthquake.update(0.5);
    // The anvil was drawn in row 9 and now lies on the steel in row 12. The grid is read right
    // after the shake, without settling.
    expect(game.grid()[12][0]).toMatchObject({ kind: 'anvil', anvilStrength: 4 });
  });

  it('ends the game when it drops a block on a skull, before anything is matched', () => {
    const game = impactBench('a- b- .\n. . .\nS b .');
    game.earthquake.trigger();
    game.settle();
    expect(game.bench.turnEnds).toEqual(['game over']);
    // Both `b` are still there, although two equal neighbours would have matched: deaths are
    // resolved before the first wave.
    expectBoard(game.grid(), 'a b .\nS b .');
  });
});

describe('the falling piece in an earthquake', () => {
  it.each([
    ['is set into the slot where it is seen', 'a', 9, '. . .', 9],
    ['goes above what it overlaps', 'a', 12, 'b . .\nc . .', 11],
    ['keeps the kind, colour and content of a container', '#(Gb)', 9, '. . .', 9],
  ])('%s', (_, piece, row, board, settledRow) => {
    const game = impactBench(board, { piece, row });
    const falling = game.bench.gameBoard.current!;
    const isBrick = piece.startsWith('#');
    // Makes the piece a container in flight. Once settled it has to be a brick with full
    // resistance and without a block type.
    if (isBrick) Object.assign(falling, { type: -1, brickColor: 'red', hiddenRewardType: 28 });
    const settled = game.earthquake.settleCurrentIntoGrid();
    expect(settled).toMatchObject({ row: settledRow, col: 0, cell: { _dropped: true, obj: falling.obj } });
    if (isBrick) {
      const brick = { kind: 'brick', brickColor: 'red', hiddenRewardType: 28, resistance: 2, fixed: false };
      expect(settled?.cell).toMatchObject(brick);
      expect(settled?.cell.type).toBeUndefined();
    }
    expect(game.bench.gameBoard.current).toBeNull();
  });

  it('comes out of a portal as what went in', () => {
    const game = impactBench('. . .', { piece: 'a', row: 9 });
    const falling = game.bench.gameBoard.current!;
    // The cell is rebuilt from `portalSourceCell` and keeps its co-op owner, but it takes over the
    // scene object of the falling piece.
    Object.assign(falling, { type: -2, portalSourceCell: { ...drawnCell('='), _coopOwnerIndex: 1 } });
    const { cell } = game.earthquake.settleCurrentIntoGrid()!;
    expect(cell).toMatchObject({ kind: 'steel', fixed: false, gravity: true, _coopOwnerIndex: 1 });
    expect(cell.obj).toBe(falling.obj);
  });

  it('is lost in a full column', () => {
    const game = impactBench(new Array(14).fill('a . .').join('\n'), { piece: 'b', row: 0 });
    expect(game.earthquake.settleCurrentIntoGrid()).toBeNull();
    expect(game.bench.gameBoard.current).toBeNull();
    // The top block is untouched: the lost piece must not overwrite it.
    expect(game.grid()[0][0]?.type).toBe(0);
  });

  it('frees the support of an anvil that was about to strike', () => {
    const game = impactBench('= . .\n. . .', { piece: 'An', row: 11 });
    // Runs frames until the anvil carries its impact effect, so that the quake begins in the
    // middle of the blow. The steel has an empty slot below and can fall only once that blow is
    // released.
    while (!game.bench.gameBoard.current!._anvilResistanceImpactFx) game.frame();
    game.earthquake.trigger();
    game.settle();
    expectBoard(game.grid(), "An' . .\n=! . .");
  });
});
