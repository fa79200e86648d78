/*
 * Runs cursed statues through simulated seconds on small drawn boards and checks when they wake,
 * whom they turn and what interrupts them. A statue is woken by a covering cell, either at the
 * start or when a piece lands; its interval then runs, a curse is cast on a neighbour, and a
 * moment later the victim becomes a statue. The last line of a drawing is row 13 of the grid,
 * which is why the tests look there.
 */
import { describe, expect, it, vi } from 'vitest';
import { drawnCell, expectBoard } from '../board/board-drawing.fixture';
import { clockBlocksBench } from './clock-blocks.fixture';

/**
 * Lists the slots of active statues as "row,col", row by row from the top.
 */
const awake = (game: ReturnType<typeof clockBlocksBench>) =>
  game
    .grid()
    .flatMap((cells, row) => cells.flatMap((cell, col) => (cell?._curseActive ? [`${row},${col}`] : [])));

describe('a cursed statue', () => {
  // The last number is how many statues wake. A plain block above is enough by itself, but steel
  // needs a victim beside the statue as well.
  it.each([
    ['a block', '. b . .\n. & . .', 1],
    ['steel with a block beside the statue', '. = . .\n. & b .', 1],
    ['steel without anyone to curse', '. = . .\n. & = .', 0],
    ['a portal', '. P . .\n. & b .', 0],
    ['an item', '. Gb . .\n. & b .', 0],
    ['nothing', '. . . .\nb & b .', 0],
  ])('under %s', (_, drawing, woken) => {
    expect(clockBlocksBench(drawing).spread.wakeCoveredAtStart()).toBe(woken);
    // A fresh bench is needed because the first one may already hold an awake statue.
    expect(clockBlocksBench(drawing, { seals: 1 }).spread.wakeCoveredAtStart()).toBe(0);
  });

  it.each([
    [0, 30],
    [2, 40],
  ])('with %i Contained Curse cards turns a neighbour after %i s', (contained, seconds) => {
    const game = clockBlocksBench('. = . .\n. & b .', { contained });
    game.spread.wakeCoveredAtStart();
    // Stops 0.1 s short of the interval and then steps 0.1 s past it, so the curse must fall
    // between the two. The next 0.7 s cover the casting, during which the victim is pending and
    // fixed.
    game.play(seconds - 0.1);
    expect(game.events).toEqual([]);
    game.play(0.2);
    expect(game.events).toEqual(['curse']);
    expect(game.grid()[13][2]).toMatchObject({ _cursePending: true, fixed: true });
    game.play(0.7);
    expectBoard(game.grid(), '. = . .\n. & &() .');
    // The caster has nobody left, and nothing weighs on the new one.
    expect(awake(game)).toEqual([]);
  });

  it('wakes when a piece lands on it, and the curse goes on from statue to statue', () => {
    const game = clockBlocksBench('. . . .\n. & . .', { piece: 'b', col: 1 });
    game.bench.dropPiece();
    expect(awake(game)).toEqual(['13,1']);
    // Nobody stands beside the statue, so the block that weighs on it becomes the victim.
    game.play(31);
    expectBoard(game.grid(), '. &() . .\n. & . .');
  });

  it('prefers the victim from which the curse can spread', () => {
    // `b` is a dead end, whereas `c` has `d` behind it for the next curse. The steel floor offers
    // no victim.
    const game = clockBlocksBench('. = . . .\nb & c d .\n= = = = =');
    game.spread.wakeCoveredAtStart();
    game.play(31);
    expectBoard(game.grid(), '. = . . .\nb & &() d .\n= = = = =');
  });

  it('shares out the victims: who finds none waits for another interval', () => {
    const game = clockBlocksBench('. = . = .\n. & b & .\n= = = = =');
    game.spread.wakeCoveredAtStart();
    // Both statues reach their interval together with only `b` between them. The left one casts,
    // and the right one starts counting again from zero.
    game.play(30.1);
    const [, left, , right] = game.grid()[12];
    expect(game.events).toEqual(['curse']);
    expect([left?._curseCasting, right?._curseCasting]).toEqual([true, undefined]);
    expect(right?._curseElapsedMs).toBeLessThan(200);
  });

  it('passes a hidden reward on, and earns no time for it', () => {
    const game = clockBlocksBench('. = . .\n. & I(Gb) .');
    game.spread.wakeCoveredAtStart();
    game.play(31);
    expectBoard(game.grid(), '. = . .\n. & &(Gb) .');
    expect(game.grid()[13][2]?._survivalNoSkillReward).toBe(true);
  });

  it('tries again when its victim has been destroyed', () => {
    const game = clockBlocksBench('. = . .\n. & b .');
    game.spread.wakeCoveredAtStart();
    // At 30.1 s the cast has begun but the victim has not turned yet, so emptying its slot here
    // interrupts the curse midway.
    game.play(30.1);
    game.grid()[13][2] = null;
    game.play(0.7);
    const statue = game.grid()[13][1];
    expect(game.grid()[13][2]).toBeNull();
    expect([statue?._curseCasting, statue?._curseElapsedMs]).toEqual([false, 0]);
  });

  it('sleeps as soon as its weight is gone', () => {
    const game = clockBlocksBench('. b . .\n. & c .');
    game.spread.wakeCoveredAtStart();
    game.play(10);
    game.grid()[12][1] = null;
    game.play(0.1);
    expect(game.grid()[13][1]).toMatchObject({ _curseActive: false, _curseElapsedMs: 0 });
  });

  it('awake statues go on under a Calm Seal; what they make sleeps', () => {
    const game = clockBlocksBench('. . b .\n. & c .\n. = = .');
    game.grid()[11][1] = drawnCell('d');
    game.grid()[11][1]!.gravity = false;
    // Pins `Math.random`, so that a random pick during play gives the same result on each run.
    const choice = vi.spyOn(Math, 'random').mockReturnValue(0.99);
    game.spread.wakeCoveredAtStart();
    // The seal comes only after the waking, since it would otherwise keep the statue asleep from
    // the start.
    game.cards.seals = 1;
    game.play(31);
    choice.mockRestore();
    // The new statue sleeps although `b` was drawn right above it.
    expect(game.grid()[12][2]).toMatchObject({ kind: 'cursed_statue', _curseActive: false });
  });

  it('gives the victim back when everything is called off', () => {
    const game = clockBlocksBench('. = . .\n. & b .');
    const victim = game.grid()[13][2];
    game.spread.wakeCoveredAtStart();
    game.play(30.1);
    game.spread.clear();
    // Compares identity: the very same cell object has to be in the slot again, not a copy.
    expect(game.grid()[13][2]).toBe(victim);
    game.play(1);
    expectBoard(game.grid(), '. = . .\n. & b .');
  });
});
