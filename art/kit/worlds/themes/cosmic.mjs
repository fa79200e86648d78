/** Crystal space: cut amethyst between stars. */
import { crystals, sparkle } from '../../motifs.mjs';
import { circle, polygon, star } from '../../shapes.mjs';
import { group, path, scatter } from '../../svg.mjs';
import { island } from '../islands.mjs';
import { aura, planet } from '../props.mjs';
import { haze, motes, orb, range, sky, stand, stars, vignette } from '../scenery.mjs';

/**
 * Describes a space world as one theme object: colours, wall settings and functions that draw its
 * ornaments. Those functions return SVG markup as strings, with later pieces on top, while the
 * background adds its layers to the sheet itself. Where a seed comes in, it picks colours and is
 * passed on with different offsets, so pieces in one drawing vary yet can be repeated. The map and
 * the theme share the same land colours.
 */
const emblem = (sheet) =>
  planet(sheet, 56, { colour: '#6a8cff', ringColour: '#ffd27a' }) +
  path(star(62, -60, 4, 30, 8), '#ffffff') +
  path(star(-66, 52, 4, 20, 5), '#ffffff');

/** Lines between stars. */
const constellation = (x, y, seed, scale = 1) => {
  // The points draw from this one sequence in turn, first for x and then for y. An extra call in
  // between would shift the points after it.
  const next = scatter(seed);
  // Six points zigzag downwards: odd ones stand 34 further right and each is 46 below the last,
  // before the scatter is added. With scale 1, point 3 starts from x + 34, y + 138. The scatter in
  // y is left out of the scaling.
  const points = Array.from({ length: 6 }, (_, i) => [
    x + (i % 2 ? 34 : 0) * scale + next() * 26 * scale,
    y + i * 46 * scale + next() * 14,
  ]);
  // The line goes under the sparkles, which cover its corners. Their sizes run 10, 15, 20 and
  // start again.
  return (
    path(`M${points.map((p) => p.map(Math.round).join(' ')).join('L')}`, 'none', {
      stroke: '#bfe0ff',
      width: 2.5,
      opacity: 0.7,
    }) + points.map(([px, py], i) => sparkle(px, py, 10 + (i % 3) * 5)).join('')
  );
};

/**
 * Serves walls and beams alike, so a change here shows in both. The cast keeps 'facets' a literal
 * type rather than a plain string.
 */
const WALL = { colour: '#3c2a9c', second: '#7a5ce8', joint: /** @type {const} */ ('facets') };
const LAND = { rock: '#4a3a9c', ground: '#8a74f0', lip: '#6a54d8', veins: '#7fe0ff' };

/**
 * The list is in paint order, roughly from the back of the island (v -0.3) to the front (0.68), so
 * nearer crystals cover farther ones. The glow, the planet and the sparkles skip put and stand at
 * fixed picture coordinates.
 */
const map = (sheet) =>
  island(
    sheet,
    LAND,
    (at) => {
      // Things are drawn around their own origin and moved to a spot on the island by what at
      // returns for u and v.
      const put = (u, v, thing) => group(thing, at(u, v));
      return [
        path(
          circle(300, 220, 230),
          sheet.radial([
            [0, '#8ac8ff', 0.5],
            [1, '#8a5cff', 0],
          ]),
        ),
        put(-0.56, -0.3, crystals(sheet, 0, 0, 200, '#9a6cff', 4)),
        put(0.58, -0.3, crystals(sheet, 0, 0, 220, '#5c8cff', 6)),
        put(0.02, -0.12, crystals(sheet, 0, 0, 320, '#a878ff', 2, 7)),
        group(planet(sheet, 44, { colour: '#54a0ff', ringColour: '#ffd27a' }), { x: 452, y: 112 }),
        put(-0.74, 0.24, crystals(sheet, 0, 0, 92, '#ff7ad8', 5)),
        put(0.74, 0.28, crystals(sheet, 0, 0, 84, '#5ce0ff', 8)),
        put(
          0.1,
          0.5,
          path(circle(0, 0, 92, 20), sheet.radial(['#ffffff', '#8ff0ff', '#4a6cff']), {
            stroke: '#d8ccff',
            width: 4,
          }),
        ),
        put(-0.36, 0.68, crystals(sheet, 0, 0, 46, '#5ce0ff', 3, 3)),
        sparkle(96, 150, 26),
        sparkle(196, 60, 18),
        sparkle(520, 250, 18),
      ];
    },
    { seed: 31 },
  );

/**
 * Layers are added from far to near: sky, haze and stars, then planets, the range at 840 before
 * the one at 960, crystals, and the vignette over everything. Number and String are there for the
 * type checker, since the rows mix both kinds.
 */
function background(sheet) {
  sheet.add(
    sky(sheet, ['#050716', '#180f45', '#3a1f7a', '#1a1450']),
    haze(sheet, 420, 330, 640, 300, '#c45cff', 0.7),
    haze(sheet, 1420, 260, 560, 340, '#3f7cff', 0.7),
    haze(sheet, 960, 620, 900, 260, '#ff6ad0', 0.4),
    stars(260, { y: 1000, seed: 4 }),
    orb(sheet, 1410, 330, 26, '#ffe9b0', { halo: 6 }),
    stand(planet(sheet, 130, { colour: '#4f8cff', ringColour: '#ffcf8a' }), 430, 330),
    stand(planet(sheet, 56, { colour: '#ff8ac0', ringColour: '#c9e4ff', turn: 24 }), 1460, 560),
    range(sheet, 'spikes', { y: 840, height: 360, colour: '#5a3fc0', fog: '#a66cff', count: 14, seed: 5 }),
    range(sheet, 'spikes', { y: 960, height: 300, colour: '#2f2080', fog: '#6a44d0', count: 11, seed: 9 }),
    ...[
      [290, 1010, 330, '#9a6cff'],
      [470, 1040, 240, '#5ce0ff'],
      [600, 1050, 190, '#ff7ad8'],
      [1330, 1040, 250, '#5c8cff'],
      [1480, 1020, 340, '#a878ff'],
    ].map(([x, y, s, colour], i) =>
      crystals(sheet, Number(x), Number(y), Number(s), String(colour), i + 2, 6),
    ),
    path(
      polygon([
        [0, 1030],
        [1920, 1030],
        [1920, 1080],
        [0, 1080],
      ]),
      '#150d40',
      { opacity: 0.8 },
    ),
    motes(sheet, '#bfd8ff', { count: 70, size: 6 }),
    vignette(sheet, '#02020c', 0.6),
  );
}

/** @type {import('../set.mjs').Theme} */
export const cosmic = {
  walls: WALL,
  beams: WALL,
  trim: '#8fd8ff',
  field: '#120b38',
  edge: '#0d0730',
  accent: '#54a0ff',
  emblem,
  // An even seed takes the first colour and an odd one the second: seed 4 gives '#5ce0ff' and
  // crystals seeded with 7.
  corner: (sheet, seed) =>
    group(aura(sheet, 52, '#9a7cff', 0.7), { x: 38, y: 46 }) +
    crystals(sheet, 38, 84, 84, ['#5ce0ff', '#ff7ad8'][seed % 2], seed + 3) +
    sparkle(74, 22, 15),
  // Reads from top to bottom. A constellation spans 230 plus scatter, so the first, from 130, ends
  // well above the planet at 560. The offsets 1 and 5 keep the two from being alike.
  pillar: (sheet, seed) =>
    constellation(24, 130, seed + 1) +
    group(planet(sheet, 26, { colour: seed % 2 ? '#54a0ff' : '#ff8ac0' }), { x: 48, y: 560 }) +
    constellation(26, 680, seed + 5) +
    group(aura(sheet, 90, '#8a6cff', 0.6), { x: 48, y: 1390 }) +
    crystals(sheet, 66, 1482, 150, '#5ce0ff', seed + 3) +
    crystals(sheet, 138, 1486, 92, '#ff7ad8', seed + 5),
  // Turning by -86 lays the crystals almost on their side. Six places and three colours mean that
  // a colour returns after three places.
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
  stone: (sheet) => crystals(sheet, 34, 68, 38, '#5ce0ff', 2) + crystals(sheet, 216, 70, 28, '#ff7ad8', 4),
  logo: {
    material: 'jewel',
    colour: '#a98cff',
    side: '#3a2a9c',
    gem: '#54a0ff',
    surface: { bevel: 9, shine: 0.9, gloss: 40 },
    // Sparkles need no fills from the sheet, so the parameter is left out.
    front: () => sparkle(96, 40, 32) + sparkle(1308, 40, 28) + sparkle(700, 22, 18),
  },
  background,
};
