/** What happens between the eye and the land: vapour, rays, bloom and dusk. */
import { rgb } from '../colour';
import { blurred, type Canvas, clamp, fractal, H, lay, length, noise, pixelAt, ramp, W } from './canvas';
import type { Rays, Vapour } from './scene';

/**
 * Gives each pixel a thickness, 0 where there is no vapour. Banks are first laid out as smooth
 * ellipses, then torn by noise.
 */
function densityOf({ banks, size = 130, stretch = 1, seed = 1 }: Vapour) {
  const density = new Float32Array(W * H);
  for (const [cx, cy, rx, ry] of banks) {
    for (let y = Math.max(0, Math.ceil(cy - ry * 1.5)); y < Math.min(H, cy + ry * 1.5); y++) {
      for (let x = Math.max(0, Math.ceil(cx - rx * 1.5)); x < Math.min(W, cx + rx * 1.5); x++) {
        // Falls from 1 in the middle to 0 at one and a half radii. Taking the larger value keeps
        // overlapping banks from piling up, and the corners of the box from going below 0.
        density[y * W + x] = Math.max(density[y * W + x], 1 - length((x - cx) / rx, (y - cy) / ry) / 1.5);
      }
    }
  }
  for (let at = 0; at < W * H; at++) {
    if (density[at] === 0) continue;
    // The noise counts less where the bank is thin, so its rim shows no cut. In a full core a
    // billow of 0.5 leaves 0.4, and one of 0.7 leaves 0.7.
    const billow = fractal((at % W) / size / stretch + seed * 31, Math.floor(at / W) / size, 5);
    density[at] = Math.max(
      0,
      Math.min(density[at], 0.7) - 0.3 + (billow - 0.5) * 1.5 * ramp(0, 0.3, density[at]),
    );
  }
  return density;
}

/**
 * Without a shade the vapour only adds light and leaves `open` alone. With one it is laid on as a
 * body, which also closes `open` to any rays painted later.
 */
export function paintVapour(canvas: Canvas, layer: Vapour) {
  const { colour, light } = canvas;
  const { opacity = 1, size = 130 } = layer;
  const lit = rgb(layer.lit);
  const shade = layer.shade && rgb(layer.shade);
  const density = densityOf(layer);
  const step = size / 7;
  const tone = [0, 0, 0];
  for (let y = 0, at = 0; y < H; y++) {
    for (let x = 0; x < W; x++, at++) {
      const here = density[at];
      if (here === 0) continue;
      if (!shade) {
        for (let c = 0; c < 3; c++) colour[at * 3 + c] += lit[c] * here * (0.6 + here * 1.4) * opacity;
        continue;
      }
      // It is bright where it thins out towards the light.
      const away = length(light.x - x, light.y - y) + 1;
      const dx = ((light.x - x) / away) * step;
      const dy = ((light.y - y) / away) * step;
      const ahead = (density[pixelAt(x + dx, y + dy)] + density[pixelAt(x + dx * 2.4, y + dy * 2.4)]) / 2;
      // Compares the thickness here with that nearer the light. At 0.5 with 0.2 ahead the first
      // factor is 0.985; with 0.5 ahead it is only 0.145.
      const sun =
        clamp(0.42 + (here - ahead) * 2.8 - here * 0.55) * (0.55 + 0.75 * Math.exp(-away / light.reach));
      for (let c = 0; c < 3; c++) tone[c] = shade[c] + (lit[c] - shade[c]) * sun;
      lay(canvas, at, tone, ramp(0, 0.22, here) * opacity, 0);
    }
  }
}

/** Follows each ray outwards from the light: it gathers where the way is open and fades behind what stands in it. */
export function paintRays({ colour, open, light }: Canvas, { strength }: Rays) {
  const count = 1440;
  const reach = 1100;
  /** They are soft: a look at every other pixel is enough. */
  const stride = 2;
  // A table of brightness by angle and distance, filled once and then read by every pixel.
  const beams = new Float32Array(count * reach);
  for (let ray = 0; ray < count; ray++) {
    const dx = Math.cos((ray / count) * 2 * Math.PI);
    const dy = Math.sin((ray / count) * 2 * Math.PI);
    // Noise is taken on a circle, so the streaks meet without a seam where the last ray joins the
    // first.
    const streak = 0.15 + 1.2 * ramp(0.35, 0.75, fractal(dx * 7 + 20, dy * 7 + 20, 2));
    let carried = 1;
    for (let r = 0; r < reach; r++) {
      // Follows the openness slowly: behind something solid about half the light is left after 99
      // steps, or 198 pixels.
      carried += (open[pixelAt(light.x + dx * r * stride, light.y + dy * r * stride)] - carried) * 0.007;
      beams[ray * reach + r] =
        carried * streak * ramp(0, 110, r) * Math.exp((-r * stride) / light.reach / 1.25);
    }
  }
  for (let y = 0, at = 0; y < H; y++) {
    for (let x = 0; x < W; x++, at++) {
      // The added turn keeps the number positive, since atan2 also gives negative angles. The
      // remainders below then wrap the last ray round to the first.
      const turn = (Math.atan2(y - light.y, x - light.x) / (2 * Math.PI) + 1) * count;
      const out = Math.min(reach - 1, (length(x - light.x, y - light.y) / stride) | 0);
      const ray = beams[(Math.floor(turn) % count) * reach + out];
      const next = beams[(Math.floor(turn + 1) % count) * reach + out];
      const beam = (ray + (next - ray) * (turn % 1)) * strength;
      // The brighter a pixel already is, the less it gains; at 1 or more it gains nothing.
      for (let c = 0, i = at * 3; c < 3; c++, i++)
        colour[i] += beam * light.colour[c] * (1 - clamp(colour[i]));
    }
  }
}

/** The finished bytes: bright places bloom; the corners and the middle, where the board stands, sink into dusk. */
export function develop({ colour }: Canvas, duskColour: string) {
  const dusk = rgb(duskColour);
  const bytes = new Uint8ClampedArray(W * H * 3);
  const bloom = [0, 1, 2].map((c) => {
    const bright = new Float32Array(W * H);
    // Only what exceeds 0.8 blooms, channel by channel, and values beyond 1 bloom more strongly.
    for (let at = 0; at < W * H; at++) bright[at] = Math.max(0, colour[at * 3 + c] - 0.8);
    return blurred(bright, 36);
  });
  for (let y = 0, at = 0; y < H; y++) {
    for (let x = 0; x < W; x++, at++) {
      // Starts 0.34 from the middle. Even the very corner, at about 0.71, gets 0.51 and not the
      // full 0.55.
      const corner = 0.55 * ramp(0.34, 0.78, length(x / W - 0.5, y / H - 0.5));
      const dark = Math.max(corner, 0.32 * ramp(0.3, 0, Math.abs(x / W - 0.5)));
      // A trace of grain keeps slow gradients from banding.
      const dither = noise(x, y) * 2 - 1;
      for (let c = 0, i = at * 3; c < 3; c++, i++) {
        const value = colour[i] + bloom[c][at] * 0.45;
        // The clamped array rounds and limits each value, so overbright pixels end at 255 instead
        // of wrapping.
        bytes[i] = (value + (dusk[c] - value) * dark) * 255 + dither;
      }
    }
  }
  return bytes;
}
