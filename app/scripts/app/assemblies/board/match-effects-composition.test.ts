/*
 * Checks the match effects on small boards drawn as text, through a bench that runs the composed
 * engine. The tests cover an anvil resting on a skull, what destroyed blocks and bombs give, and
 * the queue of notices. Several of them change cards, run mode or grid after the bench is built,
 * which works only because the engine reads that state at each use.
 */
import { describe, expect, it, vi } from 'vitest';
import { drawnBoard, expectBoard } from '../../../game/board/board-drawing.fixture';
import { createMatchBench } from './match.fixture';

describe('an anvil that comes to rest on a skull', () => {
  // The bare skull is the control: it shows that half a second is enough for the contact. Without
  // it, the rows with 0 deaths would also pass if the anvil never arrived.
  it.each([
    { skull: 'bare', deaths: 1 },
    { skull: 'shielded by a card', cards: { skullShieldCount: 1 }, deaths: 0 },
    {
      skull: 'still covered by an ended card',
      own: {
        _skullShieldRetention: { isProtected: () => true, isProtectedObject: () => true, refresh() {} },
      },
      deaths: 0,
    },
    {
      skull: 'hit by a rival’s anvil',
      own: { _resolveSettledVersusInvaderSkullDeath: () => true },
      deaths: 0,
    },
  ])('ends the game $deaths time(s): $skull', ({ cards, own, deaths }) => {
    const bench = createMatchBench('An\nS', own);
    // Rows without `cards` pass undefined, which `Object.assign` ignores, so their cards stay as
    // the bench made them.
    Object.assign(bench.cards, cards);
    bench.play(0.5);
    expect(bench.events.filter((event) => event === 'defeat')).toHaveLength(deaths);
  });
});

describe('what a destroyed block gives', () => {
  it('is time in a running survival game, for obstacles alone', () => {
    const awardObstacle = vi.fn();
    const { board, engine, runMode } = createMatchBench('#(Gb) Sa a', {
      _survivalProgress: { economy: { awardObstacle } },
    });
    const destroyAll = (options?: { passive: boolean }) => {
      // Row 13 is the bottom row, where a drawing of a single line ends up.
      board.grid[13].forEach((cell, col) => {
        if (cell) engine.revealBrickHiddenReward(13, col, cell, undefined, options);
      });
    };
    // Two passes that must give nothing: the first runs outside survival, the second in survival
    // but as passive destruction.
    destroyAll();
    runMode.survival = true;
    destroyAll({ passive: true });
    expect(awardObstacle).not.toHaveBeenCalled();

    // The board is drawn again because the earlier passes have already revealed the brick's
    // reward.
    board.grid = drawnBoard('#(Gb) Sa a');
    // The cells are kept before the pass, as the brick's place is taken by its gear afterwards.
    const [brick, sand] = board.grid[13];
    destroyAll();
    // Brick and sand count as obstacles, in column order; the plain block `a` earns no time.
    expect(awardObstacle.mock.calls).toEqual([[brick], [sand]]);
    expectBoard(board.grid, 'Gb Sa a');
  });

  // The bomb sits at 12:2. Without a bonus, it reaches the four cells next to it; with a bonus of
  // 1, it reaches cells up to two steps away, counted along rows and columns. 14:2 would be two
  // steps away too, but lies below the board, and the bomb's own cell is not listed.
  it.each([
    { bonus: 0, reached: ['11:2', '12:1', '12:3', '13:2'] },
    {
      bonus: 1,
      reached: ['10:2', '11:1', '11:2', '11:3', '12:0', '12:1', '12:3', '12:4', '13:1', '13:2', '13:3'],
    },
  ])('comes from as far as the bomb’s reach: $bonus', ({ bonus, reached }) => {
    const { cards, engine } = createMatchBench(`
      a b c d e
      a b c d e
      a b B d e
      a b c d e
    `);
    cards.bombExpandBonus = bonus;
    const cells = engine.bombBlastCellsForGroup([{ row: 12, col: 2 }]);
    expect(cells.map(([row, col]) => engine.cellKey(row, col)).sort()).toEqual(reached);
    // The cell at 12:1 holds a plain block, and a group without a bomb reaches nothing.
    expect(engine.bombBlastCellsForGroup([{ row: 12, col: 1 }])).toEqual([]);
  });
});

describe('notices', () => {
  it('wait for a stage, the urgent ones first, and a detail goes before its argument', () => {
    const { engine } = createMatchBench('.');
    engine.showFloatingText('first', 0, 0);
    // The argument says `link` but the details say `combo`, and the details win. The priority puts
    // this notice ahead of the one that came first.
    engine.showFloatingText('second', 0, 0, 'link', 0, 900, { kind: 'combo', priority: true });
    expect(engine._floatingTextQueue).toMatchObject([
      { text: 'second', kind: 'combo', lifetimeMs: 900 },
      { text: 'first', kind: 'link', lifetimeMs: 1200 },
    ]);
  });

  it('tell their owners that they were cleared, once nothing is left of them', () => {
    const { engine } = createMatchBench('.');
    // The check runs inside the callback, so it proves that the queue is already empty when the
    // owner is told.
    const onDone = vi.fn(() => expect(engine._floatingTextQueue).toEqual([]));
    const onDelayed = vi.fn();
    engine.showFloatingText('a', 0, 0, 'link', 0, 900, { onDone });
    engine.showFloatingText('b', 0, 0, 'link', 50, 900, { onDone: onDelayed });
    engine._clearFloatingTexts();
    // The second call shows that an owner is told once, not at every clearing.
    engine._clearFloatingTexts();
    expect(onDone.mock.calls).toEqual([[{ cancelled: true }]]);
    expect(onDelayed).not.toHaveBeenCalled();
  });
});
