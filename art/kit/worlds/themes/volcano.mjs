/** The volcano: basalt with fire in its joints. */
import { crystals, flame } from '../../motifs.mjs';
import { circle, polygon, smooth } from '../../shapes.mjs';
import { group, path, scatter } from '../../svg.mjs';
import { drop, fringe } from '../dressing.mjs';
import { island } from '../islands.mjs';
import { aura } from '../props.mjs';
import { haze, motes, range, sky, stand, vignette } from '../scenery.mjs';

/**
 * Ordered from the palest to the darkest, and the order matters: the stream on the cone takes the
 * first three to stay bright, while the pool on the map uses all four.
 */
const HOT = ['#fff3a6', '#ffb02e', '#ff6414', '#c8260c'];

/** A cone with fire in its mouth; its foot's middle is the origin. */
const cone = (sheet, w, h, smoke = true) => {
  // Corners are shares of w and h, so one outline serves the small emblem and the large backdrop
  // alike. The last corner lies 0.09 of the height below the origin and rounds the foot forward;
  // with h = 214 that is about 19.
  const body = polygon([
    [-w * 0.5, 0],
    [-w * 0.34, -h * 0.34],
    [-w * 0.26, -h * 0.42],
    [-w * 0.13, -h * 0.92],
    [-w * 0.04, -h * 0.86],
    [w * 0.05, -h * 0.93],
    [w * 0.13, -h * 0.88],
    [w * 0.24, -h * 0.5],
    [w * 0.33, -h * 0.4],
    [w * 0.5, 0],
    [0, h * 0.09],
  ]);
  // Its first four corners repeat the right flank of the body exactly, then the line turns back
  // inside. If that flank changes, these have to follow, or the shadow leaves the outline.
  const shade = polygon([
    [w * 0.5, 0],
    [w * 0.33, -h * 0.4],
    [w * 0.24, -h * 0.5],
    [w * 0.13, -h * 0.88],
    [w * 0.02, -h * 0.8],
    [w * 0.1, -h * 0.3],
    [0, h * 0.09],
  ]);
  // The points go down the right bank and back up the left one, so they close into a ribbon. It
  // begins between -0.08w and 0.08w, inside the mouth, and ends at 0.06 to 0.08 of the height
  // below the origin, just short of the body's foot at 0.09.
  const stream = smooth(
    [
      [-w * 0.08, -h * 0.9],
      [w * 0.08, -h * 0.9],
      [w * 0.06, -h * 0.6],
      [w * 0.14, -h * 0.34],
      [w * 0.07, -h * 0.16],
      [w * 0.15, h * 0.06],
      [-w * 0.06, h * 0.08],
      [-w * 0.03, -h * 0.14],
      [w * 0.01, -h * 0.32],
      [-w * 0.07, -h * 0.56],
    ],
    0.8,
  );
  // Smoke and glow are painted before the body, which therefore hides their lower parts; the
  // bright ellipse comes last and covers the straight top of the stream. The puffs take their
  // height from h but their radius from w, so they remain round in any proportion: at 400 by 214
  // the first sits at -40, -265 with a radius of 80.
  return (
    (smoke
      ? [
          [-0.1, -1.24, 0.2],
          [0.12, -1.3, 0.22],
          [-0.02, -1.12, 0.18],
          [0.26, -1.2, 0.13],
          [-0.26, -1.16, 0.12],
        ]
          .map(([x, y, r], i) =>
            path(
              circle(x * w, y * h, r * w),
              sheet.radial(['#a0707a', '#5d3a48', '#34202e'], { cx: 0.4, cy: 0.75, r: 0.8 }),
              { opacity: 0.95 - i * 0.05 },
            ),
          )
          .join('')
      : '') +
    path(
      circle(0, -h * 0.92, w * 0.36),
      sheet.radial([
        [0, '#ffb02e', 0.85],
        [1, '#ff5a14', 0],
      ]),
    ) +
    path(body, sheet.linear(['#8a5550', '#5d3438', '#3a1f28'], { angle: 70 }), {
      stroke: '#1f0d12',
      width: w * 0.014,
    }) +
    path(shade, '#2a121c', { opacity: 0.55 }) +
    path(stream, sheet.linear(HOT.slice(0, 3), { angle: 90 }), { stroke: '#8a1c0a', width: w * 0.014 }) +
    path(circle(0, -h * 0.895, w * 0.125, h * 0.035), '#fff3a6', { stroke: '#8a1c0a', width: w * 0.012 })
  );
};

/**
 * With the foot at 78 the mouth lies at 78 - 0.895 * 128, about -37, and the flame at -32 stands
 * in it. Smoke is turned off to leave room for that flame, and its halo too, as the cone brings
 * its own glow.
 */
const emblem = (sheet) =>
  group(cone(sheet, 190, 128, false), { y: 78 }) + flame(sheet, -4, -32, 46, { halo: false });

const LAND = { rock: '#4a2f34', ground: '#6a4446', lip: '#ff7a1e', veins: '#ffb02e' };

const map = (sheet) =>
  island(
    sheet,
    LAND,
    (at) => {
      // Sets a piece's own origin on the spot found for u and v; the pool below is therefore drawn
      // around 0, 0 although it has no foot.
      const put = (u, v, thing) => group(thing, at(u, v));
      return [
        put(0, -0.1, cone(sheet, 400, 214)),
        put(
          0.3,
          0.44,
          path(
            smooth([
              [-120, 0],
              [-40, -16],
              [60, -12],
              [96, 6],
              [30, 22],
              [-70, 18],
            ]),
            sheet.linear(HOT, { angle: 90 }),
            { stroke: '#2a1014', width: 5 },
          ),
        ),
        put(-0.72, 0.14, crystals(sheet, 0, 0, 96, '#5a3a5c', 3)),
        put(-0.5, 0.5, flame(sheet, 0, 0, 40)),
        put(0.84, 0.06, crystals(sheet, 0, 0, 84, '#4a3050', 6)),
        put(0.72, 0.5, flame(sheet, 0, 0, 30)),
      ];
    },
    { seed: 15 },
  );

/**
 * Paints straight into the sheet and returns nothing, unlike the other drawing functions of this
 * theme, whose markup the caller has to place.
 */
function background(sheet) {
  // One sequence feeds the smoke first, with one number per puff, and then the crust on the lava
  // with four per plate. More puffs would therefore shift the plates as well.
  const next = scatter(4);
  // The column climbs from y = 330 to 330 - 39 * 11 = -99, beyond the top of the picture, while
  // the radius grows from 70 to 226 and the sideways swing widens with i. Later puffs are painted
  // over the lower ones.
  const smoke = Array.from({ length: 40 }, (_, i) =>
    path(
      circle(380 + Math.sin(i * 1.7) * (60 + i * 8) + next() * 60, 330 - i * 11, 70 + i * 4),
      sheet.radial(
        [
          [0, '#7a3a3c', 0.9],
          [1, '#2a121c', 0.85],
        ],
        { cx: 0.5, cy: 0.8, r: 0.75 },
      ),
      { opacity: 0.75 },
    ),
  );
  // Layers run from back to front. The big cone is drawn without smoke because the column behind
  // it supplies that. It stands at 850 and the lava, painted after it from 830, covers its foot,
  // so it seems to rise out of the lake. The dark plates and the nearest peaks follow, and the
  // vignette is last so that it darkens everything.
  sheet.add(
    sky(sheet, ['#1c0a18', '#54161c', '#c2401c', '#ffb04a']),
    ...smoke,
    haze(sheet, 400, 420, 620, 380, '#ff8a2a', 0.8),
    range(sheet, 'peaks', { y: 720, height: 240, colour: '#6a2a2c', fog: '#e0662c', count: 7, seed: 3 }),
    haze(sheet, 1420, 760, 500, 200, '#ff7a1e', 0.6),
    range(sheet, 'peaks', { y: 810, height: 200, colour: '#4a1c22', fog: '#c24a1c', count: 9, seed: 6 }),
    stand(cone(sheet, 900, 470, false), 410, 850),
    path('M0 830H1920V1080H0Z', sheet.linear(['#ffcf4a', '#ff7a1a', '#b8260c'], { angle: 90 })),
    ...Array.from({ length: 30 }, () =>
      path(circle(next() * 1920, 860 + next() * 220, 60 + next() * 110, 10 + next() * 20), '#4a1812', {
        opacity: 0.85,
      }),
    ),
    range(sheet, 'peaks', { y: 1040, height: 130, colour: '#1f0c14', fog: '#4a1614', count: 8, seed: 11 }),
    ...[
      [330, 1010, 80],
      [560, 1030, 60],
      [1380, 1020, 90],
      [1480, 1040, 60],
    ].map(([x, y, s]) => flame(sheet, x, y, s)),
    motes(sheet, '#ffb02e', { count: 120, size: 7 }),
    vignette(sheet, '#0c0206', 0.66),
  );
}

/** @type {import('../set.mjs').Theme} */
export const volcano = {
  walls: {
    material: 'rock',
    colour: '#5a4048',
    second: '#6e4a48',
    joint: 'rubble',
    gap: '#ff7a1a',
    surface: { bevel: 10 },
  },
  beams: {
    material: 'rock',
    colour: '#634850',
    second: '#74504c',
    joint: 'blocks',
    gap: '#ff7a1a',
    length: 1.3,
    surface: { bevel: 8 },
  },
  trim: '#ff9a2e',
  field: '#240a10',
  edge: '#17070b',
  accent: '#ff6a1e',
  emblem,
  // The seed picks the crystal colour, purple for odd and reddish for even, and also their shape.
  // The glow is joined first and the flame last, so the crystals stand between them.
  corner: (sheet, seed) =>
    group(aura(sheet, 46, '#ff7a1e', 0.8), { x: 36, y: 38 }) +
    group(crystals(sheet, 0, 0, 74, seed % 2 ? '#5c3a62' : '#73404e', seed + 2), { x: 38, y: 84 }) +
    group(flame(sheet, 0, 0, 26, { halo: false }), { x: 40, y: 92 }),
  // The drops start 2 above the edge, and the orange line, 8 thick and painted later, hides where
  // they begin. The thin pale line on top, 1 higher, makes that line look hot at its core. Drops
  // are inset by 20 at both ends, and their length follows the box: a height of 50 gives 46.
  ledge: (sheet, box, seed) =>
    fringe(sheet, { x: box.x + 20, y: box.y - 2, w: box.w - 40 }, drop('#ff8a1e'), {
      step: 58,
      length: box.h * 0.92,
      seed,
    }) +
    path(`M${box.x} ${box.y}H${box.x + box.w}`, 'none', { stroke: '#ff8a1e', width: 8 }) +
    path(`M${box.x} ${box.y - 1}H${box.x + box.w}`, 'none', { stroke: '#ffe27a', width: 3 }),
  // Adding 2, 3 and 5 to the seed keeps the drops and the two crystal groups from sharing one
  // pattern. The foot is built from the back: glow, crystals, then three flames that shrink from
  // 56 to 36 towards the right.
  pillar: (sheet, seed) =>
    fringe(sheet, { x: 10, y: -4, w: 76 }, drop('#ff7a1a'), { step: 26, length: 260, seed: seed + 2 }) +
    group(aura(sheet, 70, '#ff7a1e', 0.55), { x: 48, y: 640 }) +
    group(crystals(sheet, 0, 0, 90, '#6a3f5c', seed + 3), { x: 48, y: 690 }) +
    group(aura(sheet, 100, '#ff7a1e', 0.6), { x: 48, y: 1370 }) +
    crystals(sheet, 66, 1476, 134, '#543458', seed + 5) +
    flame(sheet, 28, 1484, 56) +
    flame(sheet, 84, 1486, 46) +
    flame(sheet, 140, 1486, 36),
  // The index alternates the two crystal colours and shifts the seed, so neighbours differ. A turn
  // of -84 lays the crystals almost flat, pointing out sideways.
  behind: (sheet, seed) =>
    [250, 520, 860, 1130]
      .map((y, i) =>
        group(crystals(sheet, 0, 0, 58, i % 2 ? '#5c3a62' : '#73404e', seed + i), { x: 38, y, turn: -84 }),
      )
      .join(''),
  land: LAND,
  map,
  stone: (sheet) => crystals(sheet, 34, 68, 34, '#5a3a5c', 2) + flame(sheet, 214, 70, 14),
  logo: {
    material: 'rock',
    colour: '#ff8a24',
    side: '#5a1410',
    gem: '#ff4757',
    surface: { grain: 0.45, frequency: 0.05, shine: 0.25 },
    front: (sheet) => flame(sheet, 84, 44, 24, { halo: false }) + flame(sheet, 1312, 44, 24, { halo: false }),
  },
  background,
};
