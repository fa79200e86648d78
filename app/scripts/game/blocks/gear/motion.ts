import { MathUtils } from 'three';

/** How a gear and what rests on it move. Angles in radians, `t` is the animation's progress from 0 to 1. */

export const QUARTER_TURN = Math.PI / 2;
/** Seconds. */
export const GEAR_TURN_DURATION = 0.62;
export const PIECE_TURN_DURATION = 0.34;
export const TWITCH_NUDGE = 0.012;
export const TWITCH_LIFT = 0.022;

const rad = MathUtils.degToRad;

const WIND_UP = rad(-8);
const GEAR_OVERSHOOT = rad(5);
const BLOCK_OVERSHOOT = rad(3);
const WIND_UP_END = 0.18;
const GEAR_DRIVE_END = 0.8;
const BLOCK_DRIVE_START = 0.16;
const BLOCK_DRIVE_END = 0.84;
const TURN_LIFT = 0.14;
const TWITCH_AMPLITUDES = [4, 6.5, 9, 13].map(rad);

const easeInOut = (p: number) => (p < 0.5 ? 4 * p ** 3 : 1 - (2 - 2 * p) ** 3 / 2);

/** The gear winds up backwards, drives past the quarter and settles back. */
export function gearTurnOffset(t: number): number {
  if (t < WIND_UP_END) return WIND_UP * MathUtils.smoothstep(t, 0, WIND_UP_END);
  const farthest = QUARTER_TURN + GEAR_OVERSHOOT;
  if (t < GEAR_DRIVE_END) {
    const drive = (t - WIND_UP_END) / (GEAR_DRIVE_END - WIND_UP_END);
    return WIND_UP + (farthest - WIND_UP) * easeInOut(drive);
  }
  return QUARTER_TURN + GEAR_OVERSHOOT * ((1 - t) / (1 - GEAR_DRIVE_END)) ** 3;
}

export function blockTurnOffset(t: number): number {
  if (t > BLOCK_DRIVE_END) {
    return QUARTER_TURN + BLOCK_OVERSHOOT * ((1 - t) / (1 - BLOCK_DRIVE_END)) ** 2;
  }
  const drive = (t - BLOCK_DRIVE_START) / (BLOCK_DRIVE_END - BLOCK_DRIVE_START);
  return (QUARTER_TURN + BLOCK_OVERSHOOT) * easeInOut(Math.max(0, drive));
}

/** A turning square stands on its corners: it lifts what lies on it most at 45 degrees. */
export const turnLift = (blockOffset: number): number => TURN_LIFT * Math.abs(Math.sin(2 * blockOffset));

export interface GearTwitch {
  amplitude: number;
  blockAmplitude: number;
  duration: number;
}

/** The warning after a landing, stronger each time; `landing` counts from 1. */
export function gearTwitch(landing: number): GearTwitch {
  const count = MathUtils.clamp(landing, 1, TWITCH_AMPLITUDES.length);
  return {
    amplitude: TWITCH_AMPLITUDES[count - 1],
    blockAmplitude: rad(0.7 + 0.38 * count),
    duration: count === TWITCH_AMPLITUDES.length ? 0.34 : 0.26,
  };
}
