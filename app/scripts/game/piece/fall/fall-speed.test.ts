/*
 * Pins the speed scale from 1 to 100 in both directions, then the speed of the piece under cards,
 * overtime, attacks, co-op and drops. The controller gets plain functions for its surroundings,
 * and each case replaces just the ones it is about.
 */
import { describe, expect, it } from 'vitest';
import type { FallingPiece } from '../types';
import {
  clampFallSpeedValue,
  createFallSpeedController,
  type FallSpeedDeps,
  fallMsToSpeedValue,
  fallSpeedValueToFallMs,
  formatFallSpeedValue,
} from './fall-speed';

describe('the speed scale', () => {
  // The scale runs from 2 to 16 cells per second, a ratio of 8. Value 34 is a third of the way: 2
  // × 8^(1/3) = 4 cells, or 250 ms.
  it.each([
    [1, 500],
    [25, 302],
    [34, 250],
    [50, 179],
    [67, 125],
    [90, 77],
    [100, 63],
  ])('plays value %d at %d ms a cell', (value, ms) => {
    expect(fallSpeedValueToFallMs(value)).toBe(ms);
    expect(fallMsToSpeedValue(ms)).toBe(value);
  });

  // Times outside 63 to 500 ms are pulled to the nearer end, and text that is no number counts as
  // the slowest.
  it.each([
    [900, 1],
    [400, 12],
    [300, 25],
    [200, 45],
    [100, 78],
    [10, 100],
    ['abc', 1],
  ])('reads %s ms as value %d', (ms, value) => expect(fallMsToSpeedValue(ms)).toBe(value));

  it('takes anything for a value', () => {
    expect([250, -3, 0, 'abc', 33.5].map(clampFallSpeedValue)).toEqual([100, 1, 1, 1, 34]);
    expect(formatFallSpeedValue('abc')).toBe('1%');
  });
});

describe('how fast the piece falls', () => {
  const speeds = (deps: Partial<FallSpeedDeps> = {}, piece: Partial<FallingPiece> = {}) =>
    createFallSpeedController({
      // 125 ms a cell are 8 cells per second, value 67 on the scale. The expected numbers below
      // start from there.
      dropMs: () => 125,
      speedReduction: () => 0,
      overtimeSpeedFloor: () => 0,
      current: () => piece as FallingPiece,
      trailerCapture: () => false,
      versusMode: () => false,
      fallSpeedAttackBonus: () => 1.5,
      attackSpeedLimit: () => Infinity,
      coopFallMultiplier: () => 1,
      ...deps,
    });

  it('follows the level, the cards and the overtime', () => {
    expect(speeds().normal()).toBe(8);
    // Ten steps off 67 leave 57.
    expect(speeds({ speedReduction: () => 10 }).normal()).toBe(1000 / fallSpeedValueToFallMs(57));
    expect(speeds({ overtimeSpeedFloor: () => 80 }).normal()).toBe(1000 / fallSpeedValueToFallMs(80));
    // The floor only speeds up: 50 is slower than the level's 67, so the 8 cells stay.
    expect(speeds({ overtimeSpeedFloor: () => 50 }).normal()).toBe(8);
    expect(speeds().gravity()).toBeCloseTo(19.2);
  });

  it('counts attacks only against rivals, up to the limit of the mode', () => {
    expect(speeds().current()).toBe(8);
    // 8 × (1 + 1.5) = 20 without a limit. The same bonus changed nothing in the line before, where
    // the mode has no attacks.
    expect(speeds({ versusMode: () => true }).current()).toBe(20);
    expect(speeds({ versusMode: () => true, attackSpeedLimit: () => 16 }).current()).toBe(16);
    expect(speeds({ coopFallMultiplier: () => 0.5 }).current()).toBe(4);
  });

  it('leaves drops alone', () => {
    const attacked = { versusMode: () => true, attackSpeedLimit: () => 16, coopFallMultiplier: () => 0.5 };
    // With both flags set the forced drop wins, and neither the limit of 16 nor the co-op factor
    // touches it.
    expect(speeds(attacked, { fastDrop: true, forceDrop: true }).current()).toBe(140);
    expect(speeds(attacked, { fastDrop: true }).current()).toBe(28);
    expect(speeds({ trailerCapture: () => true }, { fastDrop: true }).current()).toBe(12);
  });
});
