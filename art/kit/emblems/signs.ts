/** Arrows and figures. */
import { lettering } from '../lettering';
import { jewel, metal } from '../materials';
import { arcArrow, arrow, points } from '../place';
import { softPolygon } from '../shapes';
import type { Sheet } from '../svg';
import { C, GOLD, rimmed } from './rim';

/**
 * The corners at y 14 and 242 mirror each other about 128, which keeps the point at mid height.
 * The triangle is metal with softened corners, so the visible shape ends a little inside these
 * points.
 */
export const play = (sheet: Sheet) =>
  rimmed(
    sheet,
    metal(sheet, softPolygon(points('52 14, 232 128, 52 242'), 30), {
      colour: GOLD,
      bevel: 24,
      height: 0.8,
      angle: 80,
    }),
    6,
  );

/**
 * The arrow is made pointing up, with its axis at x 14 and its tip at y 14, and then laid on its
 * side by swapping the axes. The tip 14 14 becomes 14 128 and the middle of the tail 14 242
 * becomes 242 128, so it points left. The 142 is the axis 14 plus the box's middle 128; if the
 * first argument of `arrow` changes, it must change as well.
 */
export const back = (sheet: Sheet) =>
  rimmed(
    sheet,
    metal(
      sheet,
      softPolygon(
        arrow(14, 14, 228, { turn: 0, thick: 0.4, wide: 0.96, head: 0.5 }).map(([x, y]) => [y, 142 - x]),
        14,
      ),
      { colour: GOLD, bevel: 20, height: 0.8, angle: 80 },
    ),
    6,
  );

/**
 * A block arrow with its middle in the middle.
 * @param options turn 0 points up
 */
export const arrowSign = (
  sheet: Sheet,
  { colour = GOLD, turn = 0, length = 220 }: { colour?: string; turn?: number; length?: number } = {},
) =>
  rimmed(
    sheet,
    jewel(sheet, softPolygon(arrow(C, C - length / 2, length, { turn, thick: 0.42, wide: 0.92 }), 10), {
      colour,
      bevel: 20,
    }),
    5,
  );

/** Two arrows that chase each other around a round. */
export const swap = (
  sheet: Sheet,
  {
    colours = ['#ffb81c', '#2f9bff'],
    r = 98,
    thick = 26,
  }: { colours?: [string, string]; r?: number; thick?: number } = {},
) =>
  rimmed(
    sheet,
    jewel(sheet, arcArrow(C, C, r, -168, -22, thick, thick * 1.05), { colour: colours[0], bevel: 13 }) +
      jewel(sheet, arcArrow(C, C, r, 12, 158, thick, thick * 1.05), { colour: colours[1], bevel: 13 }),
    5,
  );

/** Golden figures. */
export const figures = (
  sheet: Sheet,
  text: string,
  {
    size = 150,
    colour = GOLD,
    x = C,
    y = C + size * 0.36,
    rim = 8,
  }: { size?: number; colour?: string; x?: number; y?: number; rim?: number } = {},
) =>
  rimmed(
    sheet,
    metal(
      sheet,
      lettering(text, { font: 'nunito-900', size, x, y, align: 'middle', tracking: size * 0.01 }).d,
      { colour, bevel: size * 0.06, height: 0.9, angle: 88 },
    ),
    rim,
  );
