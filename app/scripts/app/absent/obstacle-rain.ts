/*
 * Keeps both counts at 0 and refuses each start, so a capture holds no obstacles and restoring
 * does nothing.
 */
import type { ObstacleRain } from '../../game/piece/obstacle-rain-types';

/** It never rains. */
export const createAbsentObstacleRain = (): ObstacleRain => ({
  pending: 0,
  falling: 0,
  canStart: () => false,
  start: () => false,
  tick() {},
  stop() {},
  capture: () => ({ remaining: 0, untilNext: 0, falling: [] }),
  restore() {},
  forEachFallingVisual() {},
});
