/** What the legendary creatures have in common: two sides, and eyes that burn. */
import { mix } from '../colour';
import { glow } from '../light';
import { flip, type Point } from '../place';
import { smooth } from '../shapes';
import { path, type Sheet } from '../svg';
import type { Points } from '../symbols';

/** Both halves of a pair: an outline and its mirror image. */
export const both = (points: Points, draw: (d: Points) => string) => draw(points) + draw(flip(points));

/** The same for lines, which keep their direction. */
export const pair = (line: Points, draw: (points: Point[], y: number) => string) =>
  draw(line, 1) +
  draw(
    line.map(([x, y]) => [256 - x, y]),
    -1,
  );

/** A slanted eye that burns; the point is its middle on the right side. */
export const glare = (
  sheet: Sheet,
  x: number,
  y: number,
  w: number,
  h: number,
  colour: string,
  slant = 0.5,
) =>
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
