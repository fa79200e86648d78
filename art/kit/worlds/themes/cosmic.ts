/** Crystal space: cut amethyst between stars. */
import { cosmicBackdrop } from '../../backdrops/cosmic';
import { crystals, sparkle } from '../../motifs';
import { circle, star } from '../../shapes';
import { group, path, type Sheet, scatter } from '../../svg';
import { flat, island } from '../islands';
import { aura, planet } from '../props';
import type { Theme } from '../set';

/**
 * Assembles the look of a space world: one theme object with colours, wall settings and the
 * functions that draw its ornaments. They return SVG markup as strings in which later pieces cover
 * earlier ones. A seed passed to corner, pillar and behind varies colours and crystals in a
 * repeatable way. The scene behind the game comes from an imported backdrop, while the island is
 * drawn here.
 */
const emblem = (sheet: Sheet) =>
  planet(sheet, 56, { colour: '#6a8cff', ringColour: '#ffd27a' }) +
  path(star(62, -60, 4, 30, 8), '#ffffff') +
  path(star(-66, 52, 4, 20, 5), '#ffffff');

/** Lines between stars. */
const constellation = (x: number, y: number, seed: number, scale = 1) => {
  // One sequence feeds all six points, x before y, so the order of the calls decides the shape.
  const next = scatter(seed);
  // Even points keep to the left and odd ones stand 34 to the right, 46 apart in height. Scale 2
  // doubles these and the scatter in x, but not the 14 in y.
  const points = Array.from({ length: 6 }, (_, i) => [
    x + (i % 2 ? 34 : 0) * scale + next() * 26 * scale,
    y + i * 46 * scale + next() * 14,
  ]);
  // Coordinates are rounded for the line alone; the sparkles, painted over it, use the exact ones.
  return (
    path(`M${points.map((p) => p.map(Math.round).join(' ')).join('L')}`, 'none', {
      stroke: '#bfe0ff',
      width: 2.5,
      opacity: 0.7,
    }) + points.map(([px, py], i) => sparkle(px, py, 10 + (i % 3) * 5)).join('')
  );
};

const WALL = { colour: '#3c2a9c', second: '#7a5ce8', joint: 'facets' as const };
/**
 * Used twice, for drawing the island and as the theme's land, so both stay in the same colours.
 */
const LAND = { rock: '#4a3a9c', ground: '#8a74f0', lip: '#6a54d8', veins: '#7fe0ff', air: '#7a4cc0' };

/**
 * Back to front: the tall crystals come before the pool and the small cluster at v 0.68. The glow,
 * the pool and the sparkles go through flat, while the crystals and the planet do not; a new thing
 * needs the same choice.
 */
const map = (sheet: Sheet) =>
  island(
    sheet,
    LAND,
    (at) => {
      // Takes markup drawn around the origin and sets it at the island's place u, v.
      const put = (u: number, v: number, thing: string) => group(thing, at(u, v));
      return [
        flat(
          path(
            circle(300, 220, 230),
            sheet.radial([
              [0, '#8ac8ff', 0.5],
              [1, '#8a5cff', 0],
            ]),
          ),
        ),
        put(-0.56, -0.3, crystals(sheet, 0, 0, 200, '#9a6cff', 4)),
        put(0.58, -0.3, crystals(sheet, 0, 0, 220, '#5c8cff', 6)),
        put(0.02, -0.12, crystals(sheet, 0, 0, 320, '#a878ff', 2, 7)),
        group(planet(sheet, 44, { colour: '#54a0ff', ringColour: '#ffd27a' }), { x: 452, y: 112 }),
        put(-0.74, 0.24, crystals(sheet, 0, 0, 92, '#ff7ad8', 5)),
        put(0.74, 0.28, crystals(sheet, 0, 0, 84, '#5ce0ff', 8)),
        flat(
          put(
            0.1,
            0.5,
            path(circle(0, 0, 92, 20), sheet.radial(['#ffffff', '#8ff0ff', '#4a6cff']), {
              stroke: '#d8ccff',
              width: 4,
            }),
          ),
        ),
        put(-0.36, 0.68, crystals(sheet, 0, 0, 46, '#5ce0ff', 3, 3)),
        flat(sparkle(96, 150, 26)),
        flat(sparkle(196, 60, 18)),
        flat(sparkle(520, 250, 18)),
      ];
    },
    { seed: 31 },
  );

export const cosmic: Theme = {
  walls: WALL,
  beams: WALL,
  trim: '#8fd8ff',
  field: '#120b38',
  edge: '#0d0730',
  accent: '#54a0ff',
  emblem,
  // The aura must come first to glow behind the crystals. Seed 1 gives '#ff7ad8' and crystals
  // seeded with 4.
  corner: (sheet, seed) =>
    group(aura(sheet, 52, '#9a7cff', 0.7), { x: 38, y: 46 }) +
    crystals(sheet, 38, 84, 84, ['#5ce0ff', '#ff7ad8'][seed % 2], seed + 3) +
    sparkle(74, 22, 15),
  // The planet's colour follows whether the seed is odd, and the added numbers give the two
  // constellations and the two crystal groups different seeds.
  pillar: (sheet, seed) =>
    constellation(24, 130, seed + 1) +
    group(planet(sheet, 26, { colour: seed % 2 ? '#54a0ff' : '#ff8ac0' }), { x: 48, y: 560 }) +
    constellation(26, 680, seed + 5) +
    group(aura(sheet, 90, '#8a6cff', 0.6), { x: 48, y: 1390 }) +
    crystals(sheet, 66, 1482, 150, '#5ce0ff', seed + 3) +
    crystals(sheet, 138, 1486, 92, '#ff7ad8', seed + 5),
  // The index is added to the seed, so the six clusters differ in shape as well as in colour,
  // which repeats after three.
  behind: (sheet, seed) =>
    [150, 360, 600, 830, 1060, 1270]
      .map((y, i) =>
        group(crystals(sheet, 0, 0, 60, ['#5ce0ff', '#a878ff', '#ff7ad8'][i % 3], seed + i, 4), {
          x: 40,
          y,
          turn: -86,
        }),
      )
      .join(''),
  land: LAND,
  map,
  // Takes no seed: both clusters have fixed ones, so the stone looks the same each time.
  stone: (sheet) => crystals(sheet, 34, 68, 38, '#5ce0ff', 2) + crystals(sheet, 216, 70, 28, '#ff7ad8', 4),
  logo: {
    material: 'jewel',
    colour: '#a98cff',
    side: '#3a2a9c',
    gem: '#54a0ff',
    surface: { bevel: 9, shine: 0.9, gloss: 40 },
    front: () => sparkle(96, 40, 32) + sparkle(1308, 40, 28) + sparkle(700, 22, 18),
  },
  backdrop: cosmicBackdrop,
};
