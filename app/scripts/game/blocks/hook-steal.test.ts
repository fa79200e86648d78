/*
 * Small drawn boards take a hook through its whole cycle: pause, lighting, draining, handing over
 * the loss, and pausing again. Each entry of `stages` pairs a step with the points the player then
 * stands to lose. Time passes only through `play` and `frame`, so the expected lists fix the order
 * of the steps and roughly when they come.
 */
import { describe, expect, it } from 'vitest';
import { HOOK_TYPE } from '../../rules/block-table';
import type { BoardCell } from '../board/types';
import { type TurnsBenchOptions, turnsBench } from './turns.fixture';

/** Three blocks below a hook, and a score to steal from. Its first pause lasts 10 s. */
function hookGame(drawing: string, options: TurnsBenchOptions = {}) {
  const game = turnsBench(drawing, options);
  game.bench.score = 1000;
  const hook = game
    .grid()
    .flat()
    .find((cell) => cell?.type === HOOK_TYPE) as BoardCell;
  return { ...game, hook };
}

const PAUSE = 10.01;

describe('a hook', () => {
  it('lights the run below it, drains it from the bottom up, and pauses', () => {
    const game = hookGame('K .\na .\nb .\nc .');
    game.play(PAUSE + 1.9);
    expect(game.stages).toEqual(['begin 0']);
    game.play(4.15);
    expect(game.stages).toEqual(['begin 0', 'light 5', 'light 10', 'light 15']);
    game.play(0.3);
    // Each drain moves 5 points from threatened to taken, so the sum stays at 15.
    expect(game.stages.slice(4)).toEqual(['drain 15', 'drain 15', 'drain 15', 'finish 15']);
    expect([game.stolen, game.bench.score]).toEqual([[15], 985]);
    game.play(9.5);
    expect(game.stages).toHaveLength(8);
    game.play(1);
    expect(game.stages.at(-1)).toBe('begin 0');
  });

  // With 7 points for two hooks, the left one drains 5 and leaves 2 in the shared pool.
  it.each<[string, string, number, number[]]>([
    ['reaches nothing over a gap', 'K- .\n. .\na .', 1000, []],
    ['waits for points', 'K .\na .', 0, []],
    ['takes no more than there is, the first hook first', 'K K\na b', 7, [5, 2]],
  ])('%s', (_, drawing, score, stolen) => {
    const game = hookGame(drawing);
    game.bench.score = score;
    game.play(PAUSE + 8);
    expect(game.stolen).toEqual(stolen);
  });

  it('lets go of what a gap cuts off, and of everything when the gap is right below', () => {
    const game = hookGame('K- .\na- .\nb- .\nc- .');
    game.play(PAUSE + 6.05);
    // Emptying the slot of `b` cuts off `c` as well, so the sum falls from 15 to 10 and then to 5.
    game.grid()[12][0] = null;
    game.frame();
    expect(game.stages.slice(4)).toEqual(['unlight 10', 'unlight 5']);
    game.grid()[11][0] = null;
    game.frame();
    expect(game.stages.at(-1)).toBe('cancel 0');
    expect(game.hook._hookStealCooldownMs).toBe(0);
  });

  it('is held back by a shield, which flashes every 5 s', () => {
    let pulses = 0;
    const hooks = { protectedFromHooks: false, pulseShield: () => void pulses++ };
    const game = hookGame('K .\na .', { hooks });
    game.play(PAUSE + 1);
    // Cancelling for a shield does not restart the pause, so flashes come 5 s and 10 s from here.
    hooks.protectedFromHooks = true;
    game.play(10.1);
    expect([game.stages, pulses]).toEqual([['begin 0', 'cancel 0'], 2]);
  });

  it('pauses from the arrival of its loss, unless the board has turned meanwhile', () => {
    const arrivals: (() => void)[] = [];
    const steal = (_points: number, _x: number, _y: number, _hook: unknown, done: () => void) =>
      arrivals.push(done);
    const game = hookGame('K .\na .', { hooks: { steal } });
    game.play(PAUSE + 30);
    expect([arrivals.length, game.hook._hookStealWaiting]).toEqual([1, true]);
    // Imitates a board turn during the flight. The changed epoch makes the late arrival stale;
    // otherwise it would set the 4000 back to 0.
    Object.assign(game.hook, {
      _hookStealWaiting: undefined,
      _hookStealCooldownMs: 4000,
      _hookStealEpoch: 1,
    });
    arrivals[0]();
    expect(game.hook._hookStealCooldownMs).toBe(4000);
  });

  it('plays the steps of a long frame in order', () => {
    // A single 15 s frame spends 10 s on the pause; the rest covers two lights and two drains.
    const game = hookGame('K .\na .\nb .', { hooks: { delta: 15 } });
    game.frame();
    expect(game.stages).toEqual(['begin 0', 'light 5', 'light 10', 'drain 10', 'drain 10', 'finish 10']);
  });
});
