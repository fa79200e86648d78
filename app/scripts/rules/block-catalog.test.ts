/*
 * Pins the totals of the block catalogue and the way brick colours are resolved. The counts change
 * as soon as a type is added or filtered out, so a changed table shows up here first.
 */
import { describe, expect, it } from 'vitest';
import { HIDDEN_REWARD_CONTAINER_ASSETS } from './block-assets';
import {
  EDITOR_RANDOM_ITEM_WEIGHTS,
  HIDEABLE_REWARD_TYPES,
  hourglassTimeRewardSeconds,
  portalPulseScale,
} from './block-catalog';
import {
  brickAssetForColor,
  brickRewardContainerId,
  normalizeBrickColor,
  randomBrickColor,
  resolveBrickColor,
} from './brick-colors';

describe('block catalogue', () => {
  it('holds the shared tables', () => {
    // A type below zero is filtered out with its weight, which would lower this sum.
    expect(EDITOR_RANDOM_ITEM_WEIGHTS.reduce((total, [, weight]) => total + weight, 0)).toBe(110);
    // Fourteen inventory items plus hook, skull and portal.
    expect(HIDEABLE_REWARD_TYPES).toHaveLength(17);
    // Type 42 is the silver hourglass; 28 is a bronze chest and earns no time.
    expect([42, 28].map(hourglassTimeRewardSeconds)).toEqual([90, 0]);
    // The sine is 1 here, so 2 × 1.035 = 2.07.
    expect(portalPulseScale(Math.PI / 2, 2)).toBeCloseTo(2.07);
  });

  it('has artwork for every container that hides something', () => {
    // Seven fixed containers and 32 brick entries, two for each of 16 colours.
    expect(Object.keys(HIDDEN_REWARD_CONTAINER_ASSETS)).toHaveLength(39);
    expect(HIDDEN_REWARD_CONTAINER_ASSETS.brick_damaged_color_navy).toBe(
      'assets/blocks/special/brick_navy_damaged.png',
    );
  });

  it('falls back to the default brick', () => {
    expect(['navy', 'Navy', 3, undefined].map(normalizeBrickColor)).toEqual([
      'navy',
      'default',
      'default',
      'default',
    ]);
    expect(brickAssetForColor('nope', true)).toBe('assets/blocks/special/brick_damaged.png');
    expect([brickRewardContainerId('navy', true), brickRewardContainerId('nope')]).toEqual([
      'brick_damaged_color_navy',
      'brick',
    ]);
  });

  it('paints random bricks in a concrete colour, and draws only for them', () => {
    // Draws outside 0 to 1 are held to the first or last colour, and NaN gives the first.
    expect([0, 0.999, 1, 7, -1, Number.NaN].map((draw) => randomBrickColor(() => draw))).toEqual([
      'default',
      'purple',
      'purple',
      'purple',
      'default',
      'default',
    ]);
    // Throws when called, which proves that a fixed colour uses up no random draw.
    const noDraw = () => {
      throw new Error('drawn');
    };
    expect(resolveBrickColor('red', noDraw)).toBe('red');
    expect(resolveBrickColor('random', () => 0.5)).not.toBe('random');
  });
});
