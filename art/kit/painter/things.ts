/** Flat SVG shapes become bodies here: frayed, rounded off, grained and lit from behind. */
import { blurred, type Canvas, clamp, fractal, H, hazeAt, lay, length, pixelAt, UNIT, W } from './canvas';
import type { Glow, Things } from './scene';

/** Markup as pixels: red, green, blue and alpha, premultiplied. */
export type Rasterize = (markup: string) => Uint8Array;

const hasPaint = (pixels: Uint8Array, y: number) => {
  for (let at = y * W; at < (y + 1) * W; at++) if (pixels[at * 4 + 3] > 0) return true;
  return false;
};

/** Red, green, blue and alpha, a plane each, with every pixel pushed about by noise. */
function frayed(pixels: Uint8Array, rough: number) {
  const planes = [0, 1, 2, 3].map(() => new Float32Array(W * H));
  const push = (rough * 2.4) / UNIT;
  const size = 5 + rough * 0.7;
  const painted = Array.from({ length: H }, (_, y) => hasPaint(pixels, y));
  const reach = Math.ceil(push / 2);
  for (let y = 0; y < H; y++) {
    if (!painted.slice(Math.max(0, y - reach), y + reach + 1).includes(true)) continue;
    for (let x = 0, at = y * W; x < W; x++, at++) {
      const from = rough
        ? pixelAt(
            x + (fractal(x / size, y / size, 2) - 0.5) * push,
            y + (fractal(x / size + 70, y / size, 2) - 0.5) * push,
          )
        : at;
      if (pixels[from * 4 + 3] > 0) for (let c = 0; c < 4; c++) planes[c][at] = pixels[from * 4 + c] / 255;
    }
  }
  return planes;
}

export function paintThings(canvas: Canvas, layer: Things, rasterize: Rasterize) {
  const { rough = 0, bevel = 10, grain = 0.4, fibre = 1, rim = 0.8 } = layer;
  const { light } = canvas;
  const planes = frayed(rasterize(layer.markup), rough);
  const alpha = planes[3];
  const body = blurred(alpha, bevel);
  const edge = blurred(alpha, 3);
  const bump = (x: number, y: number) => fractal(x / 13, y / 13 / fibre, 3);
  const tone = [0, 0, 0];
  for (let y = 0, at = 0; y < H; y++) {
    const haze = hazeAt(layer, y);
    for (let x = 0; x < W; x++, at++) {
      if (alpha[at] === 0) continue;
      const away = length(light.x - x, light.y - y) + 1;
      const dx = (light.x - x) / away;
      const dy = (light.y - y) / away;
      const strength = 0.4 + 0.8 * Math.exp(-away / light.reach / 1.6);
      const step = bevel / UNIT;
      const facing =
        body[pixelAt(x - dx * step, y - dy * step)] - body[pixelAt(x + dx * step, y + dy * step)];
      const here = bump(x, y);
      const relief = facing + grain * (2.4 * (here - bump(x + dx * 3, y + dy * 3)) + 0.6 * (here - 0.5));
      const sun = Math.max(0, relief) * strength;
      const shine = clamp(edge[at] - edge[pixelAt(x + dx * 4, y + dy * 4)]) * rim * strength;
      for (let c = 0; c < 3; c++) {
        const own = planes[c][at] / alpha[at];
        tone[c] =
          own * (0.9 + 0.55 * Math.min(0, relief)) + light.colour[c] * (sun * (own + 0.12) + shine * 0.8);
      }
      lay(canvas, at, tone, alpha[at], haze);
    }
  }
}

export function paintGlow({ colour }: Canvas, { markup, halo = 1, rough = 0 }: Glow, rasterize: Rasterize) {
  const planes = frayed(rasterize(markup), rough);
  for (let c = 0; c < 3; c++) {
    const own = planes[c];
    const soft = halo ? blurred(own, 22) : own;
    for (let at = 0; at < W * H; at++) colour[at * 3 + c] += own[at] + soft[at] * halo * 1.3;
  }
}
