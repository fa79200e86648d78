/** The pixels of a backdrop in the making, and the little arithmetic that every layer needs. */
import { rgb } from '../colour';
import { scatter } from '../svg';
import { type Distance, type Scene, STAGE } from './scene';

/** A pixel for each stage unit: the maps and the ending show a backdrop as it is. */
export const { width: W, height: H } = STAGE;

export interface Canvas {
  /** Red, green and blue of each pixel, from 0 to 1 and beyond. */
  colour: Float32Array;
  /** The same of the empty sky. */
  air: Float32Array;
  /** How much of the light gets through each pixel. */
  open: Float32Array;
  light: { x: number; y: number; reach: number; colour: number[] };
}

export const clamp = (n: number) => (n < 0 ? 0 : Math.min(n, 1));

export const length = (x: number, y: number) => Math.sqrt(x * x + y * y);

const eased = (t: number) => t * t * (3 - 2 * t);

/** Rises softly from 0 at `from` to 1 at `to`. */
export const ramp = (from: number, to: number, n: number) => eased(clamp((n - from) / (to - from)));

/** The nearest pixel that is on the canvas. */
export const pixelAt = (x: number, y: number) =>
  (y < 0 ? 0 : y >= H ? H - 1 : y | 0) * W + (x < 0 ? 0 : x >= W ? W - 1 : x | 0);

const LATTICE = Float32Array.from({ length: 256 * 256 }, scatter(41));

/** Smooth noise from 0 to 1, with about one bump to the unit. */
export function noise(x: number, y: number) {
  const left = Math.floor(x);
  const top = Math.floor(y);
  const u = eased(x - left);
  const v = eased(y - top);
  const x0 = left & 255;
  const x1 = (left + 1) & 255;
  const y0 = (top & 255) << 8;
  const y1 = ((top + 1) & 255) << 8;
  const above = LATTICE[y0 + x0] + (LATTICE[y0 + x1] - LATTICE[y0 + x0]) * u;
  const below = LATTICE[y1 + x0] + (LATTICE[y1 + x1] - LATTICE[y1 + x0]) * u;
  return above + (below - above) * v;
}

/** Noise upon finer noise, 0 to 1. Creased, it has the sharp crests of mountains. */
export function fractal(x: number, y: number, octaves: number, creased = false) {
  let sum = 0;
  let total = 0;
  for (let weight = 1, i = 0; i < octaves; i++, weight *= 0.5) {
    const n = noise(x, y);
    sum += weight * (creased ? 1 - Math.abs(2 * n - 1) : n);
    total += weight;
    // Each octave is turned against the last, which hides the lattice.
    const turned = 1.6 * x - 1.2 * y + 17;
    y = 1.2 * x + 1.6 * y + 5;
    x = turned;
  }
  return sum / total;
}

function blurAcross(from: Float32Array, to: Float32Array, r: number) {
  const share = 1 / (2 * r + 1);
  for (let start = 0; start < W * H; start += W) {
    const last = start + W - 1;
    let sum = from[start] * r;
    for (let i = 0; i <= r; i++) sum += from[start + i];
    for (let at = start; at <= last; at++) {
      to[at] = sum * share;
      sum += from[Math.min(last, at + r + 1)] - from[Math.max(start, at - r)];
    }
  }
}

/** All columns go down together, row by row, as they lie in memory. */
function blurDown(from: Float32Array, to: Float32Array, r: number) {
  const share = 1 / (2 * r + 1);
  const sums = new Float64Array(W);
  for (let y = -r; y <= r; y++) for (let x = 0; x < W; x++) sums[x] += from[Math.max(0, y) * W + x];
  for (let y = 0; y < H; y++) {
    const entering = Math.min(H - 1, y + r + 1) * W;
    const leaving = Math.max(0, y - r) * W;
    for (let x = 0; x < W; x++) {
      to[y * W + x] = sums[x] * share;
      sums[x] += from[entering + x] - from[leaving + x];
    }
  }
}

const halfBlurred = new Float32Array(W * H);

/** A soft copy of one value per pixel, each mixed with those that far around it. */
export function blurred(plane: Float32Array, radius: number) {
  const r = Math.max(1, Math.round(radius));
  const result = new Float32Array(W * H);
  for (const source of [plane, result]) {
    blurAcross(source, halfBlurred, r);
    blurDown(halfBlurred, result, r);
  }
  return result;
}

/** How much of the air's colour a layer has in a row of pixels. */
export const hazeAt = ({ depth, mist }: Distance, y: number) =>
  mist ? depth + (1 - depth) * 0.85 * ramp(mist[0], mist[1], y) : depth;

/** Lays a colour over a pixel, paled by the air before it. */
export function lay(canvas: Canvas, at: number, tone: ArrayLike<number>, opacity: number, haze: number) {
  const { colour, air, open } = canvas;
  for (let c = 0, i = at * 3; c < 3; c++, i++) {
    colour[i] += (tone[c] + (air[i] - tone[c]) * haze - colour[i]) * opacity;
  }
  open[at] *= 1 - opacity * (1 - haze * haze);
}

/** A canvas with nothing on it but the sky and its light. */
export function createCanvas({ sky, light }: Scene): Canvas {
  const stops = sky.map(rgb);
  const tint = rgb(light.colour);
  const air = new Float32Array(W * H * 3);
  const colour = new Float32Array(W * H * 3);
  const halos = Float32Array.from({ length: 2400 }, (_, away) =>
    Math.exp(-((away / light.reach) ** 1.3) * 1.6),
  );
  for (let y = 0; y < H; y++) {
    const along = (y / H) * (stops.length - 1);
    const above = stops[Math.floor(along)];
    const below = stops[Math.floor(along) + 1];
    for (let x = 0; x < W; x++) {
      const away = length(x - light.x, y - light.y);
      const halo = halos[Math.min(halos.length - 1, Math.round(away))];
      const disc = light.disc ? ramp(light.disc + 3, light.disc - 3, away) : 0;
      for (let c = 0, i = (y * W + x) * 3; c < 3; c++, i++) {
        const plain = above[c] + (below[c] - above[c]) * (along % 1);
        air[i] = plain + (tint[c] * 1.05 - plain) * halo;
        colour[i] = air[i] + disc * 0.5;
      }
    }
  }
  return {
    colour,
    air,
    open: new Float32Array(W * H).fill(1),
    light: { x: light.x, y: light.y, reach: light.reach, colour: tint },
  };
}
