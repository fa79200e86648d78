// @vitest-environment happy-dom
import { describe, expect, it, vi } from 'vitest';
import { createVersusWorldShiftSession, teleportTarget } from './world-shift-session';

/**
 * A game reduced to a few fields, with frames queued by hand instead of drawn. Since random gives
 * 0, a teleport from level 10 goes to level 1.
 */
function bench(level = 10) {
  const game = { level, running: true, mayPlay: true, broken: false, spawned: 0 };
  const stage = document.createElement('div');
  const frames: ((timestamp: number) => void)[] = [];
  const reportError = vi.fn();
  let now = 0;
  const shift = createVersusWorldShiftSession({
    level: () => game.level,
    levelCount: () => 80,
    random: () => 0,
    canStart: () => game.running,
    mayPlay: () => game.mayPlay,
    canvas: () => stage,
    stage: () => stage,
    requestFrame: (step) => frames.push(step),
    setRunning: (running) => Object.assign(game, { running }),
    installLevel(next) {
      if (game.broken) throw new Error('no such level');
      game.level = next;
    },
    resumeLevel: () => Object.assign(game, { running: true, spawned: game.spawned + 1 }),
    reportError,
  });
  function settle(): number {
    // Each frame may queue the next, so this runs until none is left, moving the clock on by 20 ms
    // per frame.
    for (; frames.length > 0; now += 20) frames.shift()?.(now);
    return game.level;
  }
  return { game, stage, shift, settle, reportError };
}

describe('world shift', () => {
  // With 79 possible targets, 8.5 / 79 picks index 8, level 9. 9.5 / 79 picks index 9, which skips
  // level 10 and gives 11.
  it.each([
    [0, 1],
    [8.5 / 79, 9],
    [9.5 / 79, 11],
    [1, 80],
  ])('teleports from level 10 with %f to %i', (random, level) => {
    expect(teleportTarget(10, 80, random)).toBe(level);
  });

  it('chains levels back, and returns through each of them', () => {
    const { shift, settle, stage, game } = bench();
    const route = [shift.back, shift.back, shift.replayBackLevel, shift.replayBackLevel].map((move) => {
      // The second call comes while the first move is still in transition and must be refused,
      // with level 10 still the canonical one.
      expect([move(), shift.back(), shift.canonicalLevel()]).toEqual([true, false, 10]);
      return settle();
    });
    expect(route).toEqual([9, 8, 9, 10]);
    expect([shift.state(), stage.className, stage.style.length, game.spawned]).toEqual([null, '', 0, 4]);
  });

  it('goes back neither from the first level nor from a teleport', () => {
    expect(bench(1).shift.back()).toBe(false);
    const { shift, settle, game } = bench();
    shift.teleport();
    settle();
    // The teleport ended on level 1, where going back fails anyway. From level 5 the refusal can
    // only come from the active teleport.
    game.level = 5;
    expect([shift.back(), shift.replayBackLevel(), shift.canonicalLevel()]).toEqual([false, false, 10]);
  });

  it.each(['cleared', 'out of the match'])('installs nothing for a player who is %s', (fate) => {
    const { shift, settle, game } = bench();
    shift.back();
    if (fate === 'cleared') shift.clear();
    else game.mayPlay = false;
    expect([settle(), game.running, shift.state()]).toEqual([10, false, null]);
  });

  // The install throws after the way out, so the session must report once, drop the shift and
  // resume on the old level.
  it('plays on after a failure', () => {
    const { shift, settle, game, stage, reportError } = bench();
    game.broken = true;
    shift.teleport();
    settle();
    expect([game.running, shift.state(), stage.className]).toEqual([true, null, '']);
    expect(reportError).toHaveBeenCalledOnce();
  });
});
