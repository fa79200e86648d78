/** What the legendary creatures have in common: two sides, and eyes that burn. */
import { mix } from '../colour.mjs';
import { glow } from '../light.mjs';
import { flip } from '../place.mjs';
import { smooth } from '../shapes.mjs';
import { path } from '../svg.mjs';
/** @typedef {import('../place.mjs').Point[]} Points */

/** Both halves of a pair: an outline and its mirror image. @param {Points} points @param {(d: Points) => string} draw */
export const both = (points, draw) => draw(points) + draw(flip(points));

/** The same for lines, which keep their direction. @param {Points} line */
export const pair = (line, draw) =>
  draw(line, 1) + draw(/** @type {Points} */ (line.map(([x, y]) => [256 - x, y])), -1);

/** A slanted eye that burns; the point is its middle on the right side. */
export const glare = (sheet, x, y, w, h, colour, slant = 0.5) =>
  both(
    [
      [x - w, y + h * 0.5],
      [x - w * 0.1, y - h * 0.7],
      [x + w, y - h * slant * 2],
      [x + w * 0.5, y + h * 0.7],
      [x - w * 0.4, y + h],
    ],
    (p) =>
      path(smooth(p, 0.6), sheet.radial(['#ffffff', mix(colour, '#ffffff', 0.45), colour], { r: 0.6 }), {
        filter: glow(sheet, colour, 6),
      }),
  );
