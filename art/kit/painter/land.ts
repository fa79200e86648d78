/** Land and what lies level on it: heights seen from a little above, water and lava. */
import { rgb } from '../colour';
import { type Canvas, clamp, fractal, H, hazeAt, lay, length, noise, pixelAt, ramp, W } from './canvas';
import type { Massif, Plain } from './scene';

/** A massif is this many rows deep, each of them `ROW` stage units. */
const ROWS = 220;
const ROW = 4;
/** How far the ground climbs on the picture for each unit that it recedes. */
const TILT = 0.26;
/** How fast a shadow sinks behind what casts it. */
const SUN_SLOPE = 0.5;

/** The height of one summit, 0 to 1, at a distance from its middle, 0 to 1. */
const PROFILES: Record<Massif['form'], (away: number) => number> = {
  peaks: (away) => (1 - away) ** 1.25,
  volcano: (away) => (away < 0.08 ? 0.93 + away * 0.87 : ((1 - away) / 0.92) ** 1.9),
  mesas: (away) => 0.3 * ramp(1, 0.42, away) + 0.3 * ramp(0.52, 0.45, away) + 0.4 * ramp(0.38, 0.32, away),
  dunes: (away) => ramp(1, 0, away),
  hills: (away) => ramp(1, 0, away),
};

function heightAt({ form, summits, seed = 1 }: Massif, x: number, z: number) {
  const u = x + seed * 913;
  const warp = form === 'volcano' ? 0.14 : form === 'mesas' ? 0.6 : 0.4;
  const bend = 1 + (fractal(u / 110, z / 110, form === 'dunes' ? 1 : 4) - 0.5) * warp;
  let height = 0;
  for (let i = 0; i < summits.length; i++) {
    const summit = summits[i];
    const across = (x - summit[0]) / summit[2];
    if (across < -1.3 || across > 1.3) continue;
    const away = length(across, z / Math.min(400, summit[2])) * bend;
    if (away < 1) height = Math.max(height, summit[1] * PROFILES[form](away));
  }
  switch (form) {
    case 'peaks':
      return height * 0.8 + (height * 0.42 + 40) * (fractal(u / 170, z / 170, 5, true) - 0.35);
    case 'volcano':
      return height + 46 * (fractal(u / 70, z / 130, 4, true) - 0.6);
    case 'dunes': {
      const wave = u / 520 + z / 420 + 1.1 * noise(u / 420, z / 210);
      return height + 70 * (1 - length(Math.sin(wave * Math.PI), 0.14)) * (0.4 + noise(u / 300, z / 300 + 9));
    }
    default:
      return height + (form === 'hills' ? 44 : 22) * (fractal(u / 170, z / 170, 3) - 0.5);
  }
}

/** How hot a volcano's flank is: its mouth, and the streams that wind down from there. */
function heatAt({ summits: [[middle, , width]] }: Massif, x: number, z: number) {
  const away = length((x - middle) / width, z / 400);
  const course = Math.atan2((x - middle) / width, -z / 400) * 4.2 + 2.2 * fractal(x / 50, z / 44, 3);
  const stream = ramp(0.11 - away * 0.04, 0, Math.abs(noise(course + 40, 3.5) - 0.5));
  return Math.max(ramp(0.13, 0.07, away), stream * ramp(1.1, 0.1, away));
}

/** Adds the colour of something that glows: red, then orange, then nearly white. */
function heatUp(tone: number[], heat: number) {
  tone[0] += 1.25 * ramp(0, 0.55, heat);
  tone[1] += 0.8 * ramp(0.2, 1, heat);
  tone[2] += 0.3 * ramp(0.7, 1.1, heat);
}

export function paintMassif(canvas: Canvas, layer: Massif) {
  const lit = rgb(layer.lit);
  const shade = rgb(layer.shade);
  const cover = rgb(layer.cover ?? layer.lit);
  const heights = new Float32Array(W * ROWS);
  const depthOf = (row: number) => (row - ROWS * 0.7) * ROW;
  for (let row = 0; row < ROWS; row++) {
    for (let x = 0; x < W; x++) heights[row * W + x] = heightAt(layer, x, depthOf(row));
  }

  const tone = [0, 0, 0];
  const between = [0, 0, 0];
  // From the front row back, each column fills only what shows above the rows before.
  const skyline = new Int16Array(W).fill(H);
  /** What each column has shown last: the row, where exactly it begins on the picture, and its colour. */
  const lastRow = new Int16Array(W).fill(-2);
  const crest = new Float32Array(W);
  const crestTone = new Float32Array(W * 3);
  for (let row = 0; row < ROWS - 1; row++) {
    const z = depthOf(row);
    let shadowTop = -1000;
    for (let x = 0; x < W; x++) {
      const at = row * W + x;
      const height = heights[at];
      shadowTop = Math.max(shadowTop - SUN_SLOPE, height);
      const exactTop = layer.foot - z * TILT - height;
      const top = Math.max(0, Math.ceil(exactTop));
      if (top >= skyline[x]) continue;
      const east = x ? height - heights[at - 1] : heights[at + 1] - height;
      const north = (heights[at + W] - height) / ROW;
      const upright = 1 / Math.sqrt(1 + east * east + north * north);
      const sun =
        clamp((0.95 * east + 0.05 * north + 0.42) * upright) * (1 - 0.8 * ramp(0, 26, shadowTop - height));
      const covered = layer.cover ? ramp(0.5, 0.68, upright + height / 4000) : 0;
      const heat = layer.form === 'volcano' ? heatAt(layer, x, z) : 0;
      for (let c = 0; c < 3; c++) {
        const dark = shade[c] * (0.7 + 0.45 * upright) + covered * cover[c] * 0.2;
        tone[c] = dark + (lit[c] + (cover[c] - lit[c]) * covered - dark) * sun;
      }
      heatUp(tone, heat);
      // A slope runs on from the row before; behind a ridge, another begins.
      const runsOn = lastRow[x] === row - 1;
      const span = skyline[x] - top + 1;
      for (let y = top; y < skyline[x] && row > 0; y++) {
        const before = runsOn ? (y - top) / span : 0;
        const strata = layer.form === 'mesas' ? 1 + 0.5 * (1 - upright) * (noise(x / 180, y / 7) - 0.5) : 1;
        for (let c = 0; c < 3; c++)
          between[c] = (tone[c] + (crestTone[x * 3 + c] - tone[c]) * before) * strata;
        lay(canvas, y * W + x, between, ramp(0, 24, row), hazeAt(layer, y) * (1 - heat));
      }
      skyline[x] = top;
      lastRow[x] = row;
      crest[x] = exactTop;
      crestTone.set(tone, x * 3);
    }
  }
  // Where land meets sky, the pixel above has its share of both.
  for (let x = 0; x < W; x++) {
    const y = skyline[x] - 1;
    if (y < 0 || y > H - 2) continue;
    for (let c = 0; c < 3; c++) tone[c] = crestTone[x * 3 + c];
    lay(canvas, y * W + x, tone, clamp(skyline[x] - crest[x]) * ramp(0, 24, lastRow[x]), hazeAt(layer, y));
  }
}

export function paintWater(canvas: Canvas, plain: Plain) {
  const shore = Math.round(plain.y);
  const deep = rgb(plain.colour);
  const { colour, light } = canvas;
  const tone = [0, 0, 0];
  for (let y = shore; y < H; y++) {
    const near = (y - shore) / (H - shore);
    for (let x = 0; x < W; x++) {
      const ripple = fractal((x - W / 2) / (32 + near * 100), 26 / (near + 0.45), 2) - 0.5;
      const mirrored = pixelAt(
        x + ripple * (8 + near * 52),
        Math.min(shore - 1, shore - (y - shore) * 1.7 + ripple * 32),
      );
      const glitter =
        ramp(0.05, 0.35, ripple) * (0.07 + 0.55 * ramp(80 + near * 120, 0, Math.abs(x - light.x)));
      for (let c = 0; c < 3; c++) {
        const seen = colour[mirrored * 3 + c];
        tone[c] = seen + (deep[c] - seen) * (0.15 + near * 0.55) + glitter * light.colour[c];
      }
      lay(canvas, y * W + x, tone, ramp(-2, 10, y - shore), 0);
    }
  }
}

export function paintLava(canvas: Canvas, plain: Plain) {
  const shore = Math.round(plain.y);
  const crust = rgb(plain.colour);
  const tone = [0, 0, 0];
  for (let y = shore; y < H; y++) {
    const near = (y - shore) / (H - shore);
    const far = 1 / (near + 0.3);
    for (let x = 0; x < W; x++) {
      const u = ((x - W / 2) * far) / 190;
      const crack = ramp(0.1, 0, Math.abs(fractal(u, far * 5, 3) - 0.5));
      const heat = crack * (0.55 + 0.55 * noise(u * 0.6 + 30, far * 2)) + 0.4 * (1 - near) ** 4;
      for (let c = 0; c < 3; c++) tone[c] = crust[c] * (0.5 + noise(u * 7, far * 30));
      heatUp(tone, heat);
      lay(canvas, y * W + x, tone, ramp(0, 24, y - shore), 0.5 * (1 - near) ** 5);
    }
  }
}
