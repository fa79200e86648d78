/** Ziraroz's realm: black iron, bones and chains over the fire. */
import { infernoBackdrop } from '../../backdrops/inferno';
import { skullHead } from '../../items';
import { METALS } from '../../materials';
import { chain, flame } from '../../motifs';
import { circle, polygon, smooth } from '../../shapes';
import { group, path, type Sheet } from '../../svg';
import { flat, island } from '../islands';
import { aura, clasp, inked, tower } from '../props';
import type { Theme } from '../set';

/** A horn that bends up from its root at the origin, to the left. */
export const horn = (sheet: Sheet, s: number, colour = '#5a3a38') =>
  path(
    `M${s * 0.12} ${s * 0.16}C${-s * 0.3} ${s * 0.2} ${-s * 0.74} ${-s * 0.1} ${-s * 0.7} ${-s * 0.84}C${-s * 0.5} ${-s * 0.4} ${-s * 0.26} ${-s * 0.24} ${s * 0.1} ${-s * 0.22}Z`,
    sheet.linear(['#d8a890', colour, '#1f1014'], { angle: 60 }),
    { stroke: '#12060a', width: s * 0.05 },
  ) +
  [0.2, 0.36, 0.52]
    .map((k) =>
      path(`M${-s * k} ${s * (0.1 - k * 0.3)}q${s * 0.02} ${-s * 0.14} ${s * 0.1} ${-s * 0.26}`, 'none', {
        stroke: '#1f1014',
        width: s * 0.03,
        opacity: 0.7,
      }),
    )
    .join('');

/**
 * The horn bends to the left, so the right one is the same drawing mirrored by a scale of -1 in x.
 * The skull follows the horns and covers their roots. Its own origin is not its middle, hence the
 * shift: 83 / 0.65 is about 128, the same middle that the corner uses. The outline is put around
 * the three together, not around each piece.
 */
const emblem = (sheet: Sheet) =>
  inked(
    sheet,
    group(horn(sheet, 74), { x: -44, y: -12 }) +
      group(horn(sheet, 74), { x: 44, y: -12, scale: [-1, 1] }) +
      group(skullHead(sheet, { eyes: '#ff4a1a', colour: '#e8d8c4' }), { x: -83, y: -66, scale: 0.65 }),
    6,
    '#14060a',
  );

/**
 * The origin is the middle of the base and the tip is at -h. Two gradient stops almost touch, at
 * 0.48 and 0.5, which gives a hard ridge between a light and a dark face instead of a soft blend.
 */
const spike = (sheet: Sheet, w: number, h: number) =>
  path(
    polygon([
      [-w / 2, 0],
      [0, -h],
      [w / 2, 0],
    ]),
    sheet.linear(
      [
        [0, '#a88a90'],
        [0.48, '#5a4650'],
        [0.5, '#2c1c26'],
        [1, '#3a2630'],
      ],
      { angle: 0 },
    ),
    { stroke: '#0f0509', width: 3.5 },
  );

/**
 * Walls and beams use this very object, not copies, so an edit changes both. The glow between the
 * plates comes from the bright gap colour.
 */
const WALL = {
  material: 'rock' as const,
  colour: '#3c2a34',
  second: '#4c2c32',
  joint: 'plates' as const,
  gap: '#ff3c14',
  surface: { bevel: 9, grain: 0.6, shine: 0.25, gloss: 16 },
};
/**
 * Besides the colours the other lands set, this one has veins.
 */
const LAND = { rock: '#35202a', ground: '#4c2c34', lip: '#c8260c', veins: '#ff6a1e', air: '#c0341a' };

const map = (sheet: Sheet) =>
  island(
    sheet,
    LAND,
    (at) => {
      const put = (u: number, v: number, thing: string) => group(thing, at(u, v));
      // Fixes the colours of the four towers so that calls differ only in size and width. The
      // taller pair is also narrower in proportion, 0.2 against 0.26.
      const keep = (size: number, options: { width: number }) =>
        tower(sheet, size, { wall: '#5a3a48', roof: '#8f1622', window: '#ffb02e', ...options });
      // The glow is set by plain island coordinates, centred on (300, 230), and fades from 0.65 to
      // nothing; it does not follow u and v like the things placed by put. The gate reuses the
      // emblem at 0.92, so a change to the emblem shows here and on the pillar as well. In the
      // spike pairs the smaller one is offset by 24 towards the middle, which is why the sign
      // flips on the right.
      return [
        flat(
          path(
            circle(300, 230, 250),
            sheet.radial([
              [0, '#ff5a1e', 0.65],
              [1, '#c8260c', 0],
            ]),
          ),
        ),
        put(-0.66, -0.3, keep(230, { width: 0.26 })),
        put(0.66, -0.3, keep(230, { width: 0.26 })),
        put(-0.3, -0.34, keep(310, { width: 0.2 })),
        put(0.3, -0.34, keep(310, { width: 0.2 })),
        put(
          0,
          -0.1,
          path(
            'M-128 0V-120L-104 -150L-80 -120L-52 -160L-26 -128L0 -176L26 -128L52 -160L80 -120L104 -150L128 -120V0Z',
            sheet.linear(['#6a4650', '#3f2630'], { angle: 80 }),
            { stroke: '#14060a', width: 5 },
          ) +
            group(emblem(sheet), { y: -76, scale: 0.92 }) +
            path('M-40 4V-6Q0 -30 40 -6V4Z', '#ff7a1e'),
        ),
        flat(
          put(
            0.02,
            0.5,
            path(
              smooth([
                [-140, 0],
                [-60, -18],
                [60, -14],
                [140, 4],
                [50, 20],
                [-80, 20],
              ]),
              sheet.linear(['#fff0a0', '#ff8a1e', '#c8260c'], { angle: 90 }),
              { stroke: '#1a080c', width: 5 },
            ),
          ),
        ),
        put(-0.8, 0.2, spike(sheet, 30, 90) + group(spike(sheet, 24, 62), { x: 24, y: 6 })),
        put(0.8, 0.2, spike(sheet, 30, 84) + group(spike(sheet, 24, 58), { x: -24, y: 6 })),
        put(-0.5, 0.6, flame(sheet, 0, 0, 34)),
        put(0.54, 0.6, flame(sheet, 0, 0, 38)),
      ];
    },
    { seed: 37 },
  );

/**
 * No part of this theme takes a seed, so its corners, pillars and stones look the same wherever
 * they are repeated.
 */
export const inferno: Theme = {
  walls: WALL,
  beams: WALL,
  trim: '#c8202c',
  field: '#1c060c',
  edge: '#0d0407',
  accent: '#ff4a1e',
  emblem,
  // The inner group first moves the skull's middle to the origin, and the outer one then scales
  // and places it. With both in one step, the shift of -128 would have to be worked out again for
  // each scale, as the emblem does.
  corner: (sheet) =>
    group(horn(sheet, 66, '#6a4440'), { x: 46, y: 66, turn: 10 }) +
    group(group(skullHead(sheet, { eyes: '#ff4a1a', colour: '#dccab4' }), { x: -128, y: -120 }), {
      x: 48,
      y: 48,
      scale: 0.29,
    }),
  ledge: (sheet, { x, y, w }) => {
    // One spike for about every 46 units, but at least 4: a width of 300 gives 6, and a width of
    // 100 would give 2 and is raised to 4.
    const count = Math.max(4, Math.floor(w / 46));
    // The width is cut into equal slots with a spike in the middle of each: for 300 and 6 spikes
    // the first stands 25 in and the rest follow 50 apart. Heights alternate between 22 and 30 but
    // stop at y - 3. As the foot is sunk to y + 3, no tip rises above 6: a ledge at y 20 gets
    // spikes of 17 with their tips at 6. The box has to lie below y 3 for the spikes to point up.
    return Array.from({ length: count }, (_, i) =>
      group(spike(sheet, 18, Math.min(22 + (i % 2) * 8, y - 3)), {
        x: x + ((i + 0.5) / count) * w,
        y: y + 3,
      }),
    ).join('');
  },
  // Each aura comes before what it lights, the emblem in the middle and the flames at the foot,
  // because a later piece would be washed over by it. The two chains end at different heights, 560
  // and 440, both above the first clasp.
  pillar: (sheet) =>
    chain(sheet, 30, 60, 30, 560, 22, METALS.dark) +
    chain(sheet, 66, 60, 66, 440, 22, METALS.dark) +
    clasp(sheet, -6, 620, 108, 34, '#6a4a50') +
    group(aura(sheet, 90, '#ff4a1e', 0.6) + group(emblem(sheet), { scale: 0.5 }), { x: 48, y: 760 }) +
    clasp(sheet, -6, 860, 108, 34, '#6a4a50') +
    group(aura(sheet, 90, '#ff4a1e', 0.7), { x: 70, y: 1450 }) +
    flame(sheet, 30, 1486, 70) +
    flame(sheet, 86, 1488, 90) +
    flame(sheet, 146, 1488, 56),
  // Turned by -90, a spike 44 high points left from x 16, so its tip reaches x -28, outside the
  // strip's own left edge.
  behind: (sheet) =>
    [130, 330, 560, 780, 1000, 1220]
      .map((y) => group(spike(sheet, 40, 44), { x: 16, y, turn: -90 }))
      .join(''),
  land: LAND,
  map,
  // Two spikes stand on the left and a small flame on the right, leaving the middle free.
  stone: (sheet) =>
    group(spike(sheet, 14, 34), { x: 30, y: 66 }) +
    group(spike(sheet, 12, 24), { x: 44, y: 72 }) +
    flame(sheet, 214, 72, 15),
  logo: {
    material: 'metal',
    colour: '#d8301c',
    side: '#2c0a10',
    gem: '#ff8a1e',
    // The horns go behind the letters, where the other logos put their ornaments in front. They
    // mirror each other around x 700, the middle of 92 and 1308, with tips near x 40 and 1360 at
    // about y 14.
    behind: (sheet) =>
      group(horn(sheet, 74), { x: 92, y: 76 }) + group(horn(sheet, 74), { x: 1308, y: 76, scale: [-1, 1] }),
  },
  backdrop: infernoBackdrop,
};
