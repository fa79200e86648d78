/** Coloured drawings become figures in the round: each part swells between its creases, under the scene's own light. */
import { blurred, type Canvas, clamp, fractal, H, hazeAt, lay, length, pixelAt, ramp, W } from './canvas';
import { creasesOf, withoutInk } from './ink';
import type { Figures } from './scene';
import type { Rasterize } from './things';

function planeOf(pixels: Uint8Array, channel: number) {
  const plane = new Float32Array(W * H);
  for (let at = 0; at < W * H; at++) plane[at] = pixels[at * 4 + channel] / 255;
  return plane;
}

/** The light stands behind the figures: their shadows come towards the eye, and fade on the way. */
function castShadows({ colour, light }: Canvas, body: Float32Array, foot: number) {
  // Each row below the foot looks up a place 2.6 times as far above it: 50 below reads 136 above,
  // with the 6 included. Shadows are thus shorter than their figures.
  for (let y = Math.ceil(foot); y < H; y++) {
    const reach = y - foot;
    const strength = 0.6 * ramp(190, 20, reach);
    for (let x = 0; x < W; x++) {
      const slant = 0.9 + (x - light.x) / W;
      const dark = strength * body[pixelAt(x - reach * slant, foot - 6 - reach * 2.6)];
      for (let c = 0, i = (y * W + x) * 3; c < 3; c++, i++) colour[i] *= 1 - dark;
    }
  }
}

/**
 * Builds a relief from blurred silhouettes, shades it by its slopes and lays it on the canvas.
 */
export function paintFigures(canvas: Canvas, layer: Figures, rasterize: Rasterize) {
  const { size = 1, gloom = 0, embers = 0, foot } = layer;
  const { light, air } = canvas;
  const pixels = rasterize(withoutInk(layer.markup));
  const alpha = planeOf(pixels, 3);
  // White parts with black ink: once blurred, the ink becomes a dip between two swellings.
  const parts = planeOf(rasterize(creasesOf(layer.markup)), 0);
  const edge = blurred(alpha, 3);
  const crease = blurred(parts, 4 * size);
  const swell = blurred(parts, 11 * size);
  const body = blurred(alpha, 30 * size);
  // Has to come before the figures are laid, as it darkens whatever is already in the colours.
  if (foot) castShadows(canvas, crease, foot);

  // Fine creases, rounded parts and the bulk of the body add up. Height and blur radii both grow
  // with the size, so slopes stay about as steep.
  const heightAt = (at: number) => size * (4.8 * crease[at] + 26 * swell[at] + 92 * body[at]);
  const tone = [0, 0, 0];
  for (let y = 0, at = 0; y < H; y++) {
    const haze = hazeAt(layer, y);
    const grounded = foot ? 1 - 0.4 * ramp(foot - 170 * size, foot, y) : 1;
    for (let x = 0; x < W; x++, at++) {
      if (alpha[at] === 0) continue;
      const wear = fractal(x / 18, y / 18, 4);
      const east = (heightAt(pixelAt(x + 1, y)) - heightAt(pixelAt(x - 1, y))) / 2;
      const south = (heightAt(pixelAt(x, y + 1)) - heightAt(pixelAt(x, y - 1))) / 2;
      // Ground that climbs to the east or south faces the upper left and is lit. Flat ground with
      // even wear gets 0.42 before grounding.
      const slope = 0.62 * east + 0.66 * south + 0.5 * (wear - fractal((x - 3) / 18, (y - 3) / 18, 4));
      const sun = clamp((slope + 0.42) / Math.sqrt(1 + east * east + south * south)) * grounded;
      // Little of the sky reaches into a crease.
      const open = grounded * (1 - 0.9 * Math.max(0, edge[at] - crease[at])) * (0.86 + 0.28 * wear);

      const away = length(light.x - x, light.y - y) + 1;
      // Looks 7 pixels towards the light. Where the figure ends there, the difference becomes a
      // bright rim.
      const beyond = edge[pixelAt(x + ((light.x - x) / away) * 7, y + ((light.y - y) / away) * 7)];
      const shine = 0.5 * clamp(edge[at] - beyond) * grounded + 0.2 * sun ** 6;
      // Dividing by alpha brings back the full colour at soft edges; pixels with an alpha of 0
      // were skipped above.
      const brightest = Math.max(pixels[at * 4], pixels[at * 4 + 1], pixels[at * 4 + 2]) / 255 / alpha[at];
      const burning = embers * ramp(0.8, 1, brightest);
      for (let c = 0; c < 3; c++) {
        const own = pixels[at * 4 + c] / 255 / alpha[at];
        const sky = air[at * 3 + c];
        const sunlight = 0.6 + 0.4 * light.colour[c];
        const lit = (own * 0.92 + 0.03) * (0.29 + 0.36 * sky + 0.78 * sun * sunlight) * open;
        // Gloom draws the figure towards a dim tint of the sky, while burning colours return to
        // their own brightness afterwards.
        const shaded = lit + (sky * (0.1 + 0.3 * lit) - lit) * gloom;
        tone[c] = shaded + (own - shaded) * burning + shine * light.colour[c] * (1 - gloom * 0.6);
      }
      lay(canvas, at, tone, alpha[at], haze);
    }
  }
}
