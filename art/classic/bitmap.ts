/** A picture of the DOS game: one byte a pixel, a ramp of the palette plus a shade. 0 is clear. */
import { FIRE } from '../../dos/game/art-layout';
import { COLOURS } from './palette';

export type Box = readonly [x: number, y: number, width: number, height: number];

export interface Bitmap {
  width: number;
  height: number;
  pixels: Uint8Array;
  /** A shade between two whole ones is dithered. */
  plot(x: number, y: number, ramp: number, shade: number): void;
  /** A shade that is a function gets the position within the box. */
  fill(box: Box, ramp: number, shade: number | ((x: number, y: number) => number)): void;
  /** Multiplies the shades that are there. */
  relight(box: Box, factor: (x: number, y: number) => number): void;
  stamp(other: Bitmap, x: number, y: number): void;
}

const BAYER = [0, 8, 2, 10, 12, 4, 14, 6, 3, 11, 1, 9, 15, 7, 13, 5];

/** Repeatable, from -1 to 1. */
export function noise(x: number, y: number): number {
  const mixed = Math.imul(x, 374761393) + Math.imul(y, 668265263);
  return Math.imul(mixed ^ (mixed >>> 13), 1274126177) / 2 ** 31;
}

export function createBitmap(width: number, height: number): Bitmap {
  const pixels = new Uint8Array(width * height);

  function each([left, top, across, down]: Box, visit: (x: number, y: number) => void): void {
    for (let y = Math.max(0, top); y < Math.min(height, top + down); y++)
      for (let x = Math.max(0, left); x < Math.min(width, left + across); x++) visit(x, y);
  }

  const plot: Bitmap['plot'] = (x, y, ramp, shade) => {
    if (x < 0 || y < 0 || x >= width || y >= height) return;
    const whole = Math.floor(shade + BAYER[(y & 3) * 4 + (x & 3)] / 16);
    pixels[y * width + x] = ramp + (ramp >= FIRE ? whole & 15 : Math.min(15, Math.max(ramp ? 0 : 1, whole)));
  };

  return {
    width,
    height,
    pixels,
    plot,
    fill: (box, ramp, shade) =>
      each(box, (x, y) =>
        plot(x, y, ramp, typeof shade === 'number' ? shade : shade(x - box[0], y - box[1])),
      ),
    relight: (box, factor) =>
      each(box, (x, y) => {
        const pixel = pixels[y * width + x];
        if (pixel && pixel < FIRE) plot(x, y, pixel & 0xf0, (pixel & 15) * factor(x - box[0], y - box[1]));
      }),
    stamp: (other, left, top) =>
      each([left, top, other.width, other.height], (x, y) => {
        const pixel = other.pixels[(y - top) * other.width + x - left];
        if (pixel) pixels[y * width + x] = pixel;
      }),
  };
}

/** As SVG markup, a unit for each pixel. */
export function bitmapMarkup({ width, pixels }: Bitmap): string {
  const paths = new Map<number, string>();
  for (const [at, colour] of pixels.entries())
    if (colour)
      paths.set(colour, `${paths.get(colour) ?? ''}M${at % width} ${Math.floor(at / width)}h1v1h-1z`);
  const markup = [...paths].map(([colour, d]) => `<path d="${d}" fill="${COLOURS[colour]}"/>`);
  return `<g shape-rendering="crispEdges">${markup.join('')}</g>`;
}
