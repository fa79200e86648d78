/** The city of works: wheels as tall as towers turn in the smoke of a low sun. */
import { type Backdrop, glow, rays, things, vapour } from '../painter/scene';
import { circle } from '../shapes';
import { group, path } from '../svg';
import { many, specks } from './plants';
import { arcade, box, chain, chimney, gear, works } from './structures';

/**
 * Chance picks a cell of a grid, not a free point, so the lights line up like storeys. With size 9
 * the columns are 21.6 apart and three rows from y 810 lie at 810, 837 and 864. Two draws may hit
 * the same cell; the light there is then just stronger.
 */
const windows = (y: number, rows: number, size: number) =>
  many(150, y, (next) =>
    path(
      box(
        Math.floor((next() * 1920) / size / 2.4) * size * 2.4,
        y + Math.floor(next() * rows) * size * 3,
        size,
        size * 1.6,
      ),
      '#ffa838',
      { opacity: 0.3 + next() * 0.6 },
    ),
  );

/**
 * The second stroke is 1.35 times as wide and dashed, which leaves collars 16 long with 130
 * between them. Butt ends matter, since round ones would lengthen every dash by the stroke's
 * width. The dashes are put in by text, so `path` must return a tag that closes with `/>`;
 * otherwise the wide stroke would cover the whole pipe.
 */
const pipe = (d: string, width: number) =>
  path(d, 'none', { stroke: '#5a2c1c', width }) +
  path(d, 'none', { stroke: '#7a5428', width: width * 1.35, cap: 'butt' }).replace(
    '/>',
    ' stroke-dasharray="16 130"/>',
  );

/**
 * The struts run from y 30, inside the hull, to 48, inside the gondola that begins at 46, so the
 * parts hold together at any scale.
 */
const airship = (x: number, y: number, scale: number) =>
  group(
    path(
      `${circle(0, 0, 100, 36)}M70 0l52-36v72ZM-40 46h70l-8 18h-54ZM-34 30h4v18h-4ZM20 30h4v18h-4Z`,
      '#4a3028',
    ),
    { x, y, scale },
  );

/**
 * Several layers share places. The puffs above x 345 and 1362 belong to the chimneys there, whose
 * tops are at y 470 and 460, and the cyan circles at the end are the hubs of two front gears. The
 * pipes begin and end outside the picture so that no cut end shows.
 */
export const machineBackdrop: Backdrop = (sheet) => ({
  sky: ['#0e2434', '#2c5460', '#b88450', '#c07838', '#3c2018'],
  light: { x: 450, y: 440, colour: '#ffd488', reach: 400, disc: 56 },
  dusk: '#0c0a10',
  layers: [
    vapour({ lit: '#f0b070', shade: '#24343f', stretch: 2.4 }, [500, 110, 560, 120], [1450, 160, 560, 170]),
    things({ depth: 0.66, mist: [540, 760], rim: 0.3, grain: 0.1 }, works(sheet, 740, 320, 24, '#2c3038')),
    things(
      { depth: 0.28, mist: [600, 860], bevel: 8, rim: 0.6 },
      gear(1440, 520, 230, '#5a3c24'),
      gear(610, 620, 130, '#5a3c24'),
      airship(490, 250, 0.85),
      airship(1380, 170, 0.45),
    ),
    vapour(
      { lit: '#ffdca8', shade: '#54463f', size: 60, opacity: 0.85, seed: 6 },
      [350, 430, 30, 50],
      [385, 360, 60, 50],
      [1370, 410, 34, 60],
      [1410, 320, 70, 60],
    ),
    things(
      { depth: 0.12, mist: [760, 1160], bevel: 5, rim: 0.6 },
      works(sheet, 900, 330, 13, '#2c2020'),
      chimney(sheet, 345, 900, 430, 40, '#382420'),
      chimney(sheet, 1362, 900, 440, 44, '#382420'),
    ),
    glow(windows(810, 3, 9), 0.8),
    rays(0.45),
    things({ depth: 0.12, bevel: 5 }, arcade(-40, 1090, 12, 170, 170, '#241816')),
    vapour(
      { lit: '#f0b878', shade: '#4a3028', stretch: 2, size: 80, opacity: 0.6, seed: 3 },
      [480, 1040, 300, 70],
      [1380, 1030, 260, 80],
    ),
    things(
      { depth: 0, bevel: 9, grain: 0.35, rim: 1 },
      gear(250, 70, 200, '#4a3018'),
      gear(300, 1010, 190, '#6a4618'),
      gear(545, 1075, 100, '#6a341c'),
      gear(1420, 1050, 140, '#6a4618'),
      pipe('M1500 1100V760q0-50 50-50H1940', 44),
      pipe('M1270 -20V30q0 50 50 50H1940', 36),
      chain([560, -20], [562, 150], 0, 13, '#2c2018'),
    ),
    glow(
      [specks(70, '#ffa040', 4, 500), path(circle(1420, 1050, 16) + circle(300, 1010, 20), '#19e6e6')],
      1.4,
    ),
  ],
});
