/*
 * Builds a fresh board and mocked dependencies for each case, then checks when hazards may strike
 * and how strongly they do. Cases steer the effects by changing the returned state, which the
 * effects read at call time.
 */
import { describe, expect, it, vi } from 'vitest';
import type { BoardCell, Grid } from '../board/types';
import { createSurvivalEffects } from './survival-effects';

function bench(free: number, cols = 10) {
  const filled = {} as BoardCell;
  // Counts down across rows from the first one, so exactly that many cells are null, up to the
  // board's 140 by default.
  let left = free;
  const grid: Grid = Array.from({ length: 14 }, () =>
    Array.from({ length: cols }, () => (left-- > 0 ? null : filled)),
  );
  const state = {
    attackState: { fallSpeedAttackBonus: 0, reverseControlsActive: false, applySurvivalTimed: vi.fn() },
    hallucinations: { active: false, start: vi.fn() },
    pieceRain: { pending: 0, falling: 0, start: vi.fn(() => true) },
    xpState: { value: 0, rewardQueued: false, dialogOpen: false },
    flip: false,
  };
  // The spread copies references, so later changes to nested objects reach the effects; the flip
  // flag is a plain value and needs the getter.
  const effects = createSurvivalEffects({
    ...state,
    grid: () => grid,
    boardFlipActive: () => state.flip,
    requestBoardFlip: vi.fn(),
    resetHorizontalControlInput: vi.fn(),
    updateXPUI: vi.fn(),
    playFallSpeedSound: vi.fn(),
    playReverseSound: vi.fn(),
  });
  return { state, effects };
}

describe('survival hazards on the player’s own board', () => {
  // Rain strength is free cells divided by 25, rounded down and held between 2 and 4: 99 gives 3,
  // 100 gives 4. With 11, canUse refuses, yet a direct call still sends 2.
  it.each([
    [11, false, 2],
    [12, true, 2],
    [75, true, 3],
    [99, true, 3],
    [100, true, 4],
  ])('with %i free cells rain is allowed: %s, with %i blocks', (free, allowed, count) => {
    const { state, effects } = bench(free);
    expect(effects.canUse('vs_piece_rain')).toBe(allowed);
    effects.pieceRain();
    expect(state.pieceRain.start).toHaveBeenCalledWith({ count });
  });

  it('never starts a second timed effect while one is in force', () => {
    const { state, effects } = bench(50);
    const timed = ['vs_fallspeed', 'vs_reverse', 'vs_hallucinations', 'vs_board_flip'];
    expect(timed.every(effects.canUse)).toBe(true);
    state.attackState.reverseControlsActive = true;
    expect(timed.some(effects.canUse)).toBe(false);
    expect(effects.canUse('vs_piece_rain')).toBe(true);
  });

  it.each([
    [10, 3, 7],
    [1, 1, 0],
    [0, 0, 0],
  ])('takes a quarter of %i experience, rounded up', (value, taken, left) => {
    const { state, effects } = bench(50);
    state.xpState.value = value;
    expect(effects.canUse('vs_steal_xp')).toBe(value > 0);
    expect(effects.stealXP()).toBe(taken);
    expect(state.xpState.value).toBe(left);
  });
});
