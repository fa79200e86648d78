/** Turns an outline into shaded pixels, lit from the upper left. */
import { Resvg } from '@resvg/resvg-js';
import { FIRE } from '../../dos/game/art-layout';
import { type Bitmap, noise } from './bitmap';

export interface Relief {
  d: string;
  ramp: number;
  /** Of a flat part (default 9). */
  shade?: number;
  /** How far the rounded edge reaches in, in the outline's units; 0 is flat. */
  round?: number;
  /** Draws the line, this wide, and not what it encloses. */
  stroke?: number;
  /** Also draws the mirror image about this x. */
  mirror?: number;
  /** A dark line around it (default: where it is rounded). */
  edge?: boolean;
  /** Added to the shade, by the position in the outline's units. */
  texture?: (x: number, y: number) => number;
  grain?: number;
}

export interface Placement {
  x?: number;
  y?: number;
  scale?: number;
}

export const oval = (x: number, y: number, rx: number, ry = rx) =>
  `M${x - rx} ${y}a${rx} ${ry} 0 1 0 ${2 * rx} 0a${rx} ${ry} 0 1 0 ${-2 * rx} 0Z`;

/** How much of each pixel the outline covers, from 0 to 1. */
function cover(
  { width, height }: Bitmap,
  { d, stroke, mirror }: Relief,
  { x = 0, y = 0, scale = 1 }: Placement,
) {
  const paint = stroke
    ? `fill="none" stroke="#000" stroke-width="${stroke}" stroke-linecap="round" stroke-linejoin="round"`
    : 'fill-rule="evenodd"';
  const twin = mirror === undefined ? '' : `<path d="${d}" transform="matrix(-1 0 0 1 ${2 * mirror} 0)"/>`;
  const shapes = `<g ${paint} transform="translate(${x} ${y}) scale(${scale})"><path d="${d}"/>${twin}</g>`;
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}">${shapes}</svg>`;
  const { pixels } = new Resvg(svg, { font: { loadSystemFonts: false } }).render();
  const covered = new Float32Array(width * height);
  for (let at = 0; at < covered.length; at++) covered[at] = pixels[4 * at + 3] / 255;
  return (column: number, row: number) =>
    column < 0 || row < 0 || column >= width || row >= height ? 0 : covered[row * width + column];
}

export function drawRelief(bitmap: Bitmap, relief: Relief, placement: Placement = {}): void {
  const { ramp, shade = 9, round = 0, edge = round > 0, texture, grain = 0 } = relief;
  const { x: left = 0, y: top = 0, scale = 1 } = placement;
  const covered = cover(bitmap, relief, placement);
  const inside = (x: number, y: number) => covered(x, y) >= 0.5;
  const reach = round && Math.max(1, Math.round(round * scale));

  /** Positive where the shape ends towards the light, negative where it ends away from it. */
  function slope(x: number, y: number): number {
    let sum = 0;
    for (let step = 1; step <= reach; step++) {
      const weight = (reach + 1 - step) / ((reach * (reach + 1)) / 2);
      const away = covered(x + step, y) + covered(x, y + step) + covered(x + step, y + step);
      const towards = covered(x - step, y) + covered(x, y - step) + covered(x - step, y - step);
      sum += (weight * (away - towards)) / 3;
    }
    return sum;
  }

  for (let y = 0; y < bitmap.height; y++) {
    for (let x = 0; x < bitmap.width; x++) {
      if (inside(x, y)) {
        const lit =
          shade +
          5.5 * slope(x, y) +
          grain * noise(x, y) +
          (texture?.((x - left) / scale, (y - top) / scale) ?? 0);
        // Dither is for wide surfaces; in small things it reads as dirt.
        bitmap.plot(x, y, ramp, reach > 3 ? lit : Math.round(lit));
      } else if (edge && (inside(x - 1, y) || inside(x + 1, y) || inside(x, y - 1) || inside(x, y + 1))) {
        bitmap.plot(x, y, ramp < FIRE ? ramp : 0, 0);
      }
    }
  }
}

export function drawReliefs(bitmap: Bitmap, reliefs: Relief[], placement?: Placement): Bitmap {
  for (const relief of reliefs) drawRelief(bitmap, relief, placement);
  return bitmap;
}
