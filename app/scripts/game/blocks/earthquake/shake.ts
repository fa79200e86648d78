/*
 * Computes the motion of an earthquake: random phases and speeds are drawn once at the start, and
 * each frame's offsets are sine waves of the elapsed time. The cells are placed from their slots
 * every time, so the swings never add up. The caller advances `elapsed` and passes the envelope
 * in.
 */
import type { RandomSource } from '../../../rules/seeded-random';
import { slotX, slotY } from '../../../rules/slot-center';
import type { Grid, SceneObject } from '../../board/types';

const EARTHQUAKE_SECONDS = 0.5;
const FADE_START = 0.75;
const SWING_X = 0.22;
/**
 * About 0.077, roughly a third of the sideways swing.
 */
const SWING_Y = SWING_X * 0.35;
const SWING_TILT = 0.14;
const BOARD_SPEEDS = { fx: 31, fy: 27, fr: 23 };

/** Phases in radians and speeds in radians per second: sideways, up and down, tilt. */
export interface Wobble {
  px: number;
  py: number;
  pr: number;
  fx: number;
  fy: number;
  fr: number;
}

export interface EarthquakeState {
  /** Seconds. */
  elapsed: number;
  readonly duration: number;
  /** One for each slot of the board as it was at the start. */
  readonly offsets: readonly (readonly Wobble[])[];
  readonly boardShake: Wobble;
}

export function startShake(rows: number, cols: number, random: RandomSource): EarthquakeState {
  const phase = () => random() * 2 * Math.PI;
  const phases = () => ({ px: phase(), py: phase(), pr: phase() });
  // Each slot gets its own phases and speeds, so neighbours do not swing in step. The board as a
  // whole has fixed speeds and random phases only.
  const wobble = (): Wobble => ({
    ...phases(),
    fx: 22 + 14 * random(),
    fy: 18 + 10 * random(),
    fr: 16 + 10 * random(),
  });
  return {
    elapsed: 0,
    duration: EARTHQUAKE_SECONDS,
    offsets: Array.from({ length: rows }, () => Array.from({ length: cols }, wobble)),
    boardShake: { ...phases(), ...BOARD_SPEEDS },
  };
}

/** The strength of the shake, from 1 down to 0. */
export function shakeEnvelope({ elapsed, duration }: EarthquakeState): number {
  const progress = elapsed / duration;
  // Full strength for the first three quarters, then a straight fade: at 0.4375 s of 0.5 the
  // progress is 0.875 and the strength 0.5.
  return progress < FADE_START ? 1 : Math.max(0, 1 - (progress - FADE_START) / (1 - FADE_START));
}

function place(obj: SceneObject, row: number, col: number, cols: number): void {
  obj.position.x = slotX(col, cols);
  obj.position.y = slotY(row);
  obj.rotation.z = 0;
}

export function shakeCells(grid: Grid, cols: number, shake: EarthquakeState, envelope: number): void {
  const { elapsed, offsets } = shake;
  for (let row = 0; row < grid.length; row++) {
    for (let col = 0; col < cols; col++) {
      const obj = grid[row][col]?.obj;
      // Wobbles belong to slots, not to cells. A slot without one is skipped and its object stays
      // where it is.
      const wobble = offsets[row]?.[col];
      if (!obj || !wobble) continue;
      place(obj, row, col, cols);
      obj.position.x += Math.sin(elapsed * wobble.fx + wobble.px) * SWING_X * envelope;
      obj.position.y += Math.sin(elapsed * wobble.fy + wobble.py) * SWING_Y * envelope;
      obj.rotation.z = Math.sin(elapsed * wobble.fr + wobble.pr) * SWING_TILT * envelope;
    }
  }
}

/**
 * Takes position and tilt back to the slot, for objects in the grid only.
 */
export function restCells(grid: Grid, cols: number): void {
  for (let row = 0; row < grid.length; row++) {
    for (let col = 0; col < cols; col++) {
      const obj = grid[row][col]?.obj;
      if (obj) place(obj, row, col, cols);
    }
  }
}
