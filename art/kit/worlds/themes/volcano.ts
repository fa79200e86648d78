/** The volcano: basalt with fire in its joints. */
import { many } from '../../backdrops/plants';
import { volcanoBackdrop } from '../../backdrops/volcano';
import { mix } from '../../colour';
import { crystals, flame } from '../../motifs';
import { circle, polygon, smooth } from '../../shapes';
import { group, path, type Sheet } from '../../svg';
import { drop, fringe } from '../dressing';
import { flat, island } from '../islands';
import { aura } from '../props';
import type { Theme } from '../set';

/**
 * Runs from light to dark. The cone's stream cuts off the last, darkest colour with slice, and the
 * pool on the map keeps it, so reordering the list changes both.
 */
const HOT = ['#fff3a6', '#ffb02e', '#ff6414', '#c8260c'];

/** Billows that widen as they rise and lean with the wind, red from below. */
const plume = (sheet: Sheet, w: number, h: number) =>
  many(46, 5, (next, i) => {
    // Falls from 1 for the first billow to 1/46 for the last, so the highest are painted first and
    // the lower ones overlap them. The 46 must match the count given to many, or the plume no
    // longer ends near the mouth.
    const up = 1 - i / 46;
    // The lean grows with the square of the height, the spread in a straight line. At the top the
    // middle is 0.14w to the right with 0.27w of play on either side; near the mouth the lean is
    // almost nothing and the play about 0.05w.
    const x = w * (up * up * 0.14 + (next() - 0.5) * (0.1 + up * 0.44));
    const y = -h * (0.95 + up * 0.46 + next() * 0.06);
    // Rounding limits the plume to five shades in place of 46 slightly different ones. A height of
    // 0.5 gives round(2.5) / 4 = 0.75, and the top would give 5 / 4, which min holds at 1.
    const lit = mix('#ff8a3c', '#8a6470', Math.min(1, Math.round(up * 5) / 4));
    return path(
      circle(x, y, w * (0.04 + up * 0.045 + next() * 0.025)),
      sheet.radial([lit, mix(lit, '#4a2c3c', 0.6), '#3c2432'], { cx: 0.42, cy: 0.8, r: 0.85 }),
    );
  });

/** A cone with fire in its mouth; its foot's middle is the origin. */
const cone = (sheet: Sheet, w: number, h: number, smoke = true) => {
  // All corners scale with w and h, which lets the emblem and the map share this outline. The
  // mouth spans -0.13w to 0.13w, and the ellipse and the stream drawn later are sized to fit it.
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
  // Follows the body's right flank corner for corner up to the mouth and returns through the
  // inside, so a change to that flank has to be made in both lists.
  const shade = polygon([
    [w * 0.5, 0],
    [w * 0.33, -h * 0.4],
    [w * 0.24, -h * 0.5],
    [w * 0.13, -h * 0.88],
    [w * 0.02, -h * 0.8],
    [w * 0.1, -h * 0.3],
    [0, h * 0.09],
  ]);
  // A closed ribbon, listed down the right side and up the left. Its foot reaches at most 0.08h
  // below the origin and the body 0.09h at its middle, so the lava stays on the slope.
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
  // The plume has to come first, so that its lowest billows vanish behind the rim. The body then
  // covers the lower half of the round glow, and the ellipse at 0.895 of the height closes the
  // mouth over the top of the stream.
  return (
    (smoke ? plume(sheet, w, h) : '') +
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
 * The cone is lowered by 78 to centre the picture about the origin, since its own origin is at the
 * foot. The flame sits at the mouth, near -37, where the plume would otherwise be.
 */
const emblem = (sheet: Sheet) =>
  group(cone(sheet, 190, 128, false), { y: 78 }) + flame(sheet, -4, -32, 46, { halo: false });

/**
 * Read by the island on the map and by the theme's land entry. The lip and the veins use the hot
 * colours, so the island's edge matches the lava.
 */
const LAND = { rock: '#4a2f34', ground: '#6a4446', lip: '#ff7a1e', veins: '#ffb02e', air: '#b8401e' };

const map = (sheet: Sheet) =>
  island(
    sheet,
    LAND,
    (at) => {
      const put = (u: number, v: number, thing: string) => group(thing, at(u, v));
      // Only the lava pool goes through flat: it lies on the ground, while the cone, crystals and
      // flames stand on it. The wrapper takes the piece already put in its place.
      return [
        put(0, -0.1, cone(sheet, 400, 214)),
        flat(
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
        ),
        put(-0.72, 0.14, crystals(sheet, 0, 0, 96, '#5a3a5c', 3)),
        put(-0.5, 0.5, flame(sheet, 0, 0, 40)),
        put(0.84, 0.06, crystals(sheet, 0, 0, 84, '#4a3050', 6)),
        put(0.72, 0.5, flame(sheet, 0, 0, 30)),
      ];
    },
    { seed: 15 },
  );

export const volcano: Theme = {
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
  // An odd seed gives purple crystals and an even one reddish; the same seed moved on by 2 shapes
  // them. The flame has no halo because the aura behind the crystals already lights the corner.
  corner: (sheet, seed) =>
    group(aura(sheet, 46, '#ff7a1e', 0.8), { x: 36, y: 38 }) +
    group(crystals(sheet, 0, 0, 74, seed % 2 ? '#5c3a62' : '#73404e', seed + 2), { x: 38, y: 84 }) +
    group(flame(sheet, 0, 0, 26, { halo: false }), { x: 40, y: 92 }),
  // The two lines are painted after the drops to hide their upper ends: the orange one covers 4 on
  // either side of the edge, and the drops begin 2 above it. In a box 300 wide the drops get 260,
  // an inset of 20 at each end.
  ledge: (sheet, box, seed) =>
    fringe(sheet, { x: box.x + 20, y: box.y - 2, w: box.w - 40 }, drop('#ff8a1e'), {
      step: 58,
      length: box.h * 0.92,
      seed,
    }) +
    path(`M${box.x} ${box.y}H${box.x + box.w}`, 'none', { stroke: '#ff8a1e', width: 8 }) +
    path(`M${box.x} ${box.y - 1}H${box.x + box.w}`, 'none', { stroke: '#ffe27a', width: 3 }),
  // Heights are fixed and the upper pieces are centred on x = 48. Each aura is joined before its
  // crystals to glow from behind, and different offsets on the seed stop the groups from looking
  // alike.
  pillar: (sheet, seed) =>
    fringe(sheet, { x: 10, y: -4, w: 76 }, drop('#ff7a1a'), { step: 26, length: 260, seed: seed + 2 }) +
    group(aura(sheet, 70, '#ff7a1e', 0.55), { x: 48, y: 640 }) +
    group(crystals(sheet, 0, 0, 90, '#6a3f5c', seed + 3), { x: 48, y: 690 }) +
    group(aura(sheet, 100, '#ff7a1e', 0.6), { x: 48, y: 1370 }) +
    crystals(sheet, 66, 1476, 134, '#543458', seed + 5) +
    flame(sheet, 28, 1484, 56) +
    flame(sheet, 84, 1486, 46) +
    flame(sheet, 140, 1486, 36),
  // Four crystal groups laid almost flat by the turn of -84. Colour alternates by index and not by
  // seed, so two neighbours never match.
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
  backdrop: volcanoBackdrop,
};
