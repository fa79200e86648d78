/** Flat SVG shapes become bodies here: frayed, rounded off, grained and lit from behind. */
import { blurred, type Canvas, clamp, fractal, H, hazeAt, lay, length, pixelAt, W } from './canvas';
import type { Glow, Things } from './scene';

/** Markup as pixels: red, green, blue and alpha, premultiplied. */
export type Rasterize = (markup: string) => Uint8Array;

/**
 * Looks at the alpha byte alone and stops at the first pixel of the row that is not fully
 * transparent.
 */
const hasPaint = (pixels: Uint8Array, y: number) => {
  for (let at = y * W; at < (y + 1) * W; at++) if (pixels[at * 4 + 3] > 0) return true;
  return false;
};

/** Red, green, blue and alpha, a plane each, with every pixel pushed about by noise. */
function frayed(pixels: Uint8Array, rough: number) {
  const planes = [0, 1, 2, 3].map(() => new Float32Array(W * H));
  const push = rough * 2.4;
  const size = 10 + rough * 1.4;
  const painted = Array.from({ length: H }, (_, y) => hasPaint(pixels, y));
  // A pixel is fetched from at most half of `push` away, as the noise is centred on 0.5. With
  // `rough` 10, `push` is 24 and `reach` 12 rows.
  const reach = Math.ceil(push / 2);
  for (let y = 0; y < H; y++) {
    // A row with no paint within reach stays zero in all planes, which spares the noise for it.
    if (!painted.slice(Math.max(0, y - reach), y + reach + 1).includes(true)) continue;
    for (let x = 0, at = y * W; x < W; x++, at++) {
      if (!rough) {
        if (pixels[at * 4 + 3] > 0) for (let c = 0; c < 4; c++) planes[c][at] = pixels[at * 4 + c] / 255;
        continue;
      }
      const fromX = x + (fractal(x / size, y / size, 2) - 0.5) * push;
      const fromY = y + (fractal(x / size + 70, y / size, 2) - 0.5) * push;
      // Between four pixels, so that the outline stays smooth.
      const left = pixelAt(fromX, fromY) * 4;
      const right = pixelAt(fromX + 1, fromY) * 4;
      const leftBelow = pixelAt(fromX, fromY + 1) * 4;
      const rightBelow = pixelAt(fromX + 1, fromY + 1) * 4;
      // Bitwise or gives zero only if all four alphas are zero.
      if (!(pixels[left + 3] | pixels[right + 3] | pixels[leftBelow + 3] | pixels[rightBelow + 3])) continue;
      const u = fromX - Math.floor(fromX);
      const v = fromY - Math.floor(fromY);
      // The colours are still premultiplied while they are mixed, so a transparent neighbour lends
      // no colour of its own to the outline.
      for (let c = 0; c < 4; c++) {
        const above = pixels[left + c] + (pixels[right + c] - pixels[left + c]) * u;
        const below = pixels[leftBelow + c] + (pixels[rightBelow + c] - pixels[leftBelow + c]) * u;
        planes[c][at] = (above + (below - above) * v) / 255;
      }
    }
  }
  return planes;
}

/**
 * Treats the blurred alpha as a height: the shape falls off towards its outline over about `bevel`
 * pixels, and the slope towards the light decides how bright a pixel gets.
 */
export function paintThings(canvas: Canvas, layer: Things, rasterize: Rasterize) {
  const { rough = 0, bevel = 10, grain = 0.4, fibre = 1, rim = 0.8 } = layer;
  const { light } = canvas;
  const planes = frayed(rasterize(layer.markup), rough);
  const alpha = planes[3];
  const body = blurred(alpha, bevel);
  const edge = blurred(alpha, 3);
  const bump = (x: number, y: number) => fractal(x / 26, y / 26 / fibre, 4);
  const tone = [0, 0, 0];
  for (let y = 0, at = 0; y < H; y++) {
    const haze = hazeAt(layer, y);
    for (let x = 0; x < W; x++, at++) {
      if (alpha[at] === 0) continue;
      // The added 1 keeps the divisions below from failing at the light's own place.
      const away = length(light.x - x, light.y - y) + 1;
      const dx = (light.x - x) / away;
      const dy = (light.y - y) / away;
      const strength = 0.4 + 0.8 * Math.exp(-away / light.reach / 1.6);
      // Positive on the side that faces the light, where the step away from it lands deeper in the
      // body, and negative on the far side. Well inside a wide shape both samples are alike and
      // cancel out.
      const facing =
        body[pixelAt(x - dx * bevel, y - dy * bevel)] - body[pixelAt(x + dx * bevel, y + dy * bevel)];
      const here = bump(x, y);
      const relief = facing + grain * (2.4 * (here - bump(x + dx * 6, y + dy * 6)) + 0.6 * (here - 0.5));
      const sun = Math.max(0, relief) * strength;
      // A rim appears only where the shape ends within a few pixels towards the light; elsewhere
      // the difference is near zero or clamped.
      const shine = clamp(edge[at] - edge[pixelAt(x + dx * 8, y + dy * 8)]) * rim * strength;
      for (let c = 0; c < 3; c++) {
        // Takes the premultiplication back, as `lay` is given the alpha separately. The skip of
        // zero alpha above keeps this from dividing by zero.
        const own = planes[c][at] / alpha[at];
        tone[c] =
          own * (0.9 + 0.55 * Math.min(0, relief)) + light.colour[c] * (sun * (own + 0.12) + shine * 0.8);
      }
      lay(canvas, at, tone, alpha[at], haze);
    }
  }
}

/**
 * Adds to the canvas instead of covering it, so what lies beneath stays visible. The planes stay
 * premultiplied, which makes soft edges add less. With `halo` 0 the blur is spared, and the second
 * term is zero anyway.
 */
export function paintGlow({ colour }: Canvas, { markup, halo = 1, rough = 0 }: Glow, rasterize: Rasterize) {
  const planes = frayed(rasterize(markup), rough);
  for (let c = 0; c < 3; c++) {
    const own = planes[c];
    const soft = halo ? blurred(own, 22) : own;
    for (let at = 0; at < W * H; at++) colour[at * 3 + c] += own[at] + soft[at] * halo * 1.3;
  }
}
