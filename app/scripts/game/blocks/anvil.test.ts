/*
 * Plays small drawn boards through a bench and checks how anvils break, strike and land, both as
 * the falling piece and as cells of the board. A drawing fills the grid from the bottom, so its
 * last line is row 13. In the expected boards An' is the anvil that was dropped and An one that
 * already lay there. Dropped anvils run through `landAnvil`, board anvils through `settle` or
 * single frames, which collect `events`. The last groups drive the impact view and the resistance
 * rule directly, then check the cascade after a bomb.
 */
import { describe, expect, it } from 'vitest';
import { slotY } from '../../rules/slot-center';
import { drawnCell, expectBoard } from '../board/board-drawing.fixture';
import { applyHorizontalPieceMove } from '../piece/steering/horizontal-piece-move';
import type { HorizontalInputState } from '../piece/types';
import { blockLook } from '../render/block-look';
import { anvilCellResistance } from './anvil/cell';
import { IMPACT_DROP, IMPACT_DURATION_SECONDS, impactOffset } from './anvil/impact-view';
import { type ImpactBenchOptions, impactBench } from './impact.fixture';

describe('an anvil that the player drops', () => {
  // Block a lies in row 6 and h in row 13. Six blocks, a to f, must go: five for the rows fallen
  // and one for the unit an anvil starts with. It then rests in row 11 on g.
  const COLUMN = 'a . .\nb . .\nc . .\nd . .\ne . .\nf . .\ng . .\nh . .';
  it.each<[string, string, string, ImpactBenchOptions]>([
    ['breaks a block for each row it fell, and one more', COLUMN, "An' . .\ng . .\nh . .", {}],
    ['breaks a block right below it', 'a . .\nb . .\nc . .', "An' . .\nb . .\nc . .", { row: 10 }],
    ['bounces off a block when it has no strength', 'a . .', "An' . .\na . .", { row: 12, strength: 0 }],
    ['cracks a brick and then stays on it', '# . .', "An' . .\n% . .", { row: 12 }],
    ['breaks a cracked brick', '% . .\na . .', "An' . .\na . .", { row: 11 }],
    ['stays on steel', 'a . .\n= . .', "An' . .\n= . .", {}],
    ['takes what a crate hid on its way', 'W(Gb) . .\n= . .', "An' . .\n= . .", {}],
    ['sets a bomb off, which clears its way', 'B a .\nb c .', "An' c .", { row: 11 }],
  ])('%s', (_, before, after, options) => {
    const game = impactBench(before, { piece: 'An', ...options });
    game.landAnvil();
    expectBoard(game.grid(), after);
    expect(game.bench.turnEnds).toEqual(['next piece']);
  });

  it('gains nothing from the row of a block that it broke', () => {
    const game = impactBench('. . .', { piece: 'An', row: 3 });
    const anvil = game.bench.gameBoard.current!;
    anvil._anvilSkipFallStrengthRow = 4;
    game.currentImpact.addFallStrength(3, 6);
    game.currentImpact.addFallStrength(6, 7);
    // One unit to start with, then rows 5 and 6 because row 4 is skipped, then row 7: four in all.
    expect(anvil.anvilStrength).toBe(1 + 2 + 1);
  });

  it('keeps its strength when it moves on before the blow', () => {
    const game = impactBench('a b .\n= = .', { piece: 'An', row: 11 });
    const piece = game.bench.gameBoard.current!;
    // Stops between the decision to break a and the blow itself. The single unit must still be
    // unspent after the sidestep, or b would survive.
    while (!piece._anvilPendingSoftBreak) game.frame();
    const nothing = () => {};
    applyHorizontalPieceMove(
      { piece, state: { clearBuffer: nothing } as HorizontalInputState, dir: 1, y: piece.vy },
      {
        cols: () => 3,
        wallRising: () => true,
        collectPotion: nothing,
        checkPortal: nothing,
        syncFastDrop: nothing,
        broadcastPiece: nothing,
      },
    );
    game.landAnvil();
    expectBoard(game.grid(), "a An' .\n= = .");
  });

  it('leaves its luck behind when it lands', () => {
    const game = impactBench('= . .', { piece: 'An' });
    const look = blockLook(game.bench.gameBoard.current!.obj);
    // The landed cell keeps the piece's scene object, so a glow left on would go on showing on the
    // board.
    look.luckyGlow = true;
    game.landAnvil();
    expect(look.luckyGlow).toBe(false);
  });

  it('does not take the slot of a block that a turn of the board is bringing down', () => {
    const game = impactBench('a . .', { piece: 'An', row: 13 });
    const turning = game.grid()[13][0]!;
    // The grid already holds the block in row 13 while it is still drawn at row 9. Both must
    // survive the landing, with the block ending one row above the anvil.
    turning.obj.position.y = slotY(9);
    turning._boardFlipFall = { startedAt: game.bench.timeMs, fromY: slotY(9), durationMs: 300 };
    game.landAnvil();
    expectBoard(game.grid(), "a . .\nAn' . .");
  });

  it("lands on what has come into its slot during the blow, as a co-op partner's anvil", () => {
    const game = impactBench('An . .\n= . .', { piece: 'An', row: 12 });
    const partners = game.grid()[12][0];
    // With the slot empty the blow falls on the steel. Filling it again before the landing forces
    // the anvil up to row 11 instead of overwriting its partner's.
    game.grid()[12][0] = null;
    while (!game.bench.gameBoard.current?._anvilResistanceImpactFx) game.frame();
    game.grid()[12][0] = partners;
    game.landAnvil();
    expectBoard(game.grid(), "An' . .\nAn . .\n= . .");
  });

  // The first blow cracks the brick, taking its resistance from 2 to 1. It then counts as soft, so
  // a unit of the lower anvil's strength breaks it and both anvils sink one row.
  it('strikes the anvil below it, which then breaks what carries it', () => {
    const game = impactBench('An . .\n# . .', { piece: 'An' });
    game.landAnvil();
    expectBoard(game.grid(), "An' . .\nAn . .");
  });

  it.each([
    [0, ['game over']],
    [1, ['next piece']],
  ])('ends the game on a skull, but not under %i skull shields', (shields, ends) => {
    const game = impactBench('S . .', { piece: 'An' });
    game.bench.cardState.skullShieldCount = shields;
    game.landAnvil();
    expect(game.bench.turnEnds).toEqual(ends);
    expectBoard(game.grid(), "An' . .\nS . .");
  });

  it('tells the co-op partner what it broke before it tells where it landed', () => {
    const game = impactBench('b . .\nB c .\n= . .', { piece: 'An', row: 10, coop: true });
    // One unit pays for b and one for the bomb. The bomb's packet also lists c, which its blast
    // destroys, but not the steel below.
    game.bench.gameBoard.current!.anvilStrength = 2;
    game.landAnvil();
    expect(game.packets).toMatchObject([
      { removing: [[11, 0]] },
      {
        removing: [
          [12, 0],
          [12, 1],
        ],
      },
      { kind: 'coop_land', eventId: 'coop-land:me:1', row: 12, col: 0 },
    ]);
  });
});

describe('an anvil on the board', () => {
  // A broken block costs one unit, but falling into the emptied cell earns one back, so a single
  // unit carries the anvil through the whole column. A brick needs a blow to crack it before that
  // unit can break it.
  it.each([
    [
      'breaks a column of soft blocks down to the ground',
      'An . .\na . .\nb . .\nc . .',
      'An . .',
      'break break break',
    ],
    [
      'breaks soft blocks down to the steel, which it strikes',
      'An . .\na . .\n= . .',
      'An . .\n= . .',
      'break blow',
    ],
    ['breaks a brick in two blows', 'An . .\n# . .\n= . .', 'An . .\n= . .', 'blow break blow'],
    ['takes what lies on it along', 'd . .\nAn . .\na . .\n= . .', 'd . .\nAn . .\n= . .', 'break blow'],
    ['comes down from where it hangs', 'An- . .\n. . .\n. . .\n= . .', 'An- . .\n= . .', 'blow'],
  ])('%s', (_, before, after, blows) => {
    const game = impactBench(before);
    game.settle();
    expectBoard(game.grid(), after);
    expect(game.events.join(' ')).toBe(blows);
  });

  it('without strength leaves a soft block alone', () => {
    const game = impactBench('An . .\na . .');
    // With nothing to spend on a soft support, the anvil is only marked as settled; no sequence
    // starts, so there is no blow either.
    game.grid()[12][0]!.anvilStrength = 0;
    game.settle();
    expectBoard(game.grid(), 'An . .\na . .');
    expect(game.events).toEqual([]);
  });

  it('gains a unit for each cell that it falls into', () => {
    const game = impactBench('An- . .\n. . .\n. . .\n. . .');
    game.settle();
    // It starts with 1 and falls from row 10 to row 13, which adds 3.
    expect(game.grid()[13][0]).toMatchObject({ kind: 'anvil', anvilStrength: 4 });
  });

  // The lower anvil strikes once for itself, then once for the weight on it. That second sequence
  // is marked as coming from the stack and passes no weight on, which ends the bouncing.
  it('bounces twice on steel under the weight of another, and then never again', () => {
    const game = impactBench('An . .\nAn . .\n= . .');
    game.settle();
    for (let frame = 0; frame < 200; frame++) game.frame();
    expect(game.events).toEqual(['blow', 'blow']);
  });

  it('waits for the falling piece to pass', () => {
    const game = impactBench('An- . .\n. . .\n. . .', { piece: 'a', row: 12 });
    game.settle();
    expectBoard(game.grid(), 'An- . .\n. . .\n. . .');
    game.bench.gameBoard.current = null;
    game.settle();
    expectBoard(game.grid(), 'An- . .');
  });

  it('keeps the list of an interrupted game whole through a reset', () => {
    const game = impactBench('An . .\na . .');
    game.frame();
    const saved = game.chains.sequences;
    // `saved` is the session's own array, so a reset must swap in a new list; emptying the old one
    // would lose the sequence to restore.
    game.chains.reset();
    expect([saved.length, game.chains.activeCount]).toEqual([1, 0]);
    game.chains.restore(saved);
    game.settle();
    expectBoard(game.grid(), 'An . .');
  });
});

describe('a blow', () => {
  it('presses the support down, takes effect once on the way, and lets it rise again', () => {
    const { impactView, grid } = impactBench('# . .');
    const brick = grid()[13][0]!;
    const impact = impactView.create(brick, 13, 0, { applyDamage: true })!;
    // The damage has to fall between 0.16 and 0.17 seconds, near the lowest point. Running out the
    // rest of the blow must not take a second hit.
    expect(impactView.update(impact, 0.16)).toBe(false);
    expect(brick.resistance).toBe(2);
    expect(brick.obj.position.y).toBeLessThan(-6.5 - 0.9 * IMPACT_DROP);
    expect(impactView.update(impact, 0.01)).toBe(false);
    expect(brick.resistance).toBe(1);
    expect(impactView.update(impact, IMPACT_DURATION_SECONDS)).toBe(true);
    expect(brick).toMatchObject({ resistance: 1, _anvilImpactFxActive: undefined });
    expect(brick.obj.position.y).toBe(-6.5);
    expect([impactOffset(0), impactOffset(0.32), impactOffset(1)]).toEqual([0, 1, 0]);
  });

  it('spares a cell that took the place of its support', () => {
    const { impactView, grid } = impactBench('a . .');
    const impact = impactView.create(grid()[13][0]!, 13, 0, { breakSupport: true })!;
    // The impact remembers the cell it struck, not the slot. A replacement is left alone, and
    // `continueFalling` stays false so that a sequence does not fall on as if its support had
    // broken.
    grid()[13][0] = drawnCell('b');
    expect(impactView.update(impact, 1)).toBe(true);
    expect(impact.continueFalling).toBe(false);
    expectBoard(grid(), 'b . .');
  });
});

it.each([
  ['a', 1],
  ['S', 1],
  ['~', 1],
  ['W', 1],
  ['&', 1],
  ['#', 2],
  ['%', 1],
  ['=', Infinity],
  ['@', Infinity],
  ['An', Infinity],
])('the cell %s takes %d blows', (drawing, blows) => {
  expect(anvilCellResistance(drawnCell(drawing))).toBe(blows);
  // A freshly revealed reward is checked before the kind of cell, so even a block that one blow
  // would break resists.
  expect(anvilCellResistance({ ...drawnCell(drawing), _freshHiddenReward: true })).toBe(Infinity);
});

describe('what the blast of an anvil leaves', () => {
  it('falls and links after a dropped anvil', () => {
    // The blast removes d, the upper a drops into its place beside the other a, and the pair
    // links.
    const game = impactBench('. a .\nB d a', { piece: 'An' });
    game.landAnvil();
    expectBoard(game.grid(), "An' . .");
    expect(game.bench.score).toBeGreaterThan(0);
    expect(game.bench.turnEnds).toEqual(['next piece']);
  });

  it('falls and links after an anvil of the board, and ends no turn', () => {
    // Here the sequence itself starts gravity and the cascade when it finishes, so the same links
    // score without ending the player's turn.
    const game = impactBench('An a .\nB d a');
    game.settle();
    expectBoard(game.grid(), 'An . .');
    expect(game.bench.score).toBeGreaterThan(0);
    expect(game.bench.turnEnds).toEqual([]);
  });
});
