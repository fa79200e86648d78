/** The arena: dark steel, red banners, torches before the crowd. */
import { deathmatchBackdrop } from '../../backdrops/deathmatch';
import { METALS, metal } from '../../materials';
import { chain, flame } from '../../motifs';
import { circle, polygon, roundRect, softPolygon } from '../../shapes';
import { group, path, type Sheet } from '../../svg';
import { island } from '../islands';
import { aura, banner, clasp, inked, swords } from '../props';
import type { Theme } from '../set';

/**
 * Sets up an arena world: steel walls, red banners, torches and crossed swords, gathered in one
 * theme object. Small drawings such as the emblem and the torch are built around their own origin
 * and then moved and scaled by group into the map and the pillar. Everything is SVG markup in
 * strings, so the order of joining is the order of painting.
 */
const RED = '#d8243c';
/**
 * Outline around the origin, the same on both sides. It is used at two scales, so a change alters
 * rim and face together.
 */
const SHIELD = 'M0 -84Q44 -66 76 -70Q84 16 0 92Q-84 16 -76 -70Q-44 -66 0 -84Z';

/**
 * The shield is laid twice, as steel at 0.6 and in red at 0.46, which leaves a rim of about 10 at
 * the sides (76 times 0.14). Given a plain string, replace changes the first '<path' it finds, so
 * the scaling relies on the shape being that first path. The stroke shrinks along with it: 4
 * becomes 1.84.
 */
const emblem = (sheet: Sheet) =>
  inked(
    sheet,
    swords(sheet, 96) +
      metal(sheet, SHIELD, { colour: '#9aa6b6', bevel: 12 }).replace(
        '<path',
        '<path transform="scale(0.6)"',
      ) +
      path(SHIELD, sheet.linear(['#ff5a6a', RED, '#7a0c22']), { stroke: '#2a0a12', width: 4 }).replace(
        '<path',
        '<path transform="scale(0.46)"',
      ) +
      path(
        polygon([
          [0, -28],
          [8, -9],
          [28, -7],
          [12, 6],
          [17, 26],
          [0, 15],
          [-17, 26],
          [-12, 6],
          [-28, -7],
          [-8, -9],
        ]),
        '#ffd84a',
        { stroke: '#7a3a08', width: 4 },
      ),
    6,
    '#14080c',
  );

/**
 * The origin is the foot, and the sizes follow from s, apart from the bowl's corner radius. With s
 * 96 the bowl spans y -67.2 to about -53.8 and the flame starts at -63.4, inside it. The aura goes
 * first to glow from behind.
 */
const torch = (sheet: Sheet, s: number) =>
  group(aura(sheet, s * 0.95, '#ff8a2a', 0.7), { y: -s * 0.9 }) +
  path(
    polygon([
      [-s * 0.1, 0],
      [s * 0.1, 0],
      [s * 0.2, -s * 0.6],
      [-s * 0.2, -s * 0.6],
    ]),
    sheet.linear(['#6a5a60', '#2a1e26'], { angle: 0 }),
    { stroke: '#120a0e', width: s * 0.04 },
  ) +
  path(roundRect(-s * 0.28, -s * 0.7, s * 0.56, s * 0.14, 3), METALS.iron, {
    stroke: '#120a0e',
    width: s * 0.04,
  }) +
  flame(sheet, 0, -s * 0.66, s * 0.5);

const WALL = {
  material: 'metal' as const,
  colour: '#5d6678',
  joint: 'plates' as const,
  gap: '#0c0a10',
  surface: { mottle: 0.12, mottleFrequency: 0.02, shine: 0.4 },
};
const LAND = { rock: '#564a52', ground: '#d3aa72', lip: '#9a7650' };

/**
 * Placed from back to front: the arcade at v -0.66, the banners, the ring with the emblem, then
 * the torches at 0.24.
 */
const map = (sheet: Sheet) =>
  island(
    sheet,
    LAND,
    (at) => {
      const put = (u: number, v: number, thing: string) => group(thing, at(u, v));
      const edge = { stroke: '#2c1c1a', width: 4 };
      /** Two rows of arches along the back of the ring. */
      const arcade = [-4, -3, -2, -1, 0, 1, 2, 3, 4].map((i) => {
        // Arches stand closer together towards the ends: the first is 48.6 from the middle and the
        // fourth 177.6 instead of 200.
        const x = i * 50 * (1 - Math.abs(i) * 0.028);
        // Squaring i bends the row into a curve that comes down at both ends, by 4.2 for the first
        // arch and 67.2 for the fourth.
        const y = i * i * 4.2;
        // Widths shrink from 52 in the middle to 38.4 at the ends, in step with the closer
        // spacing.
        const w = 52 - Math.abs(i) * 3.4;
        // The two arches at the right end lose 66 of their 190 in height, as if in ruins.
        const broken = i === 3 || i === 4 ? 66 : 0;
        return group(
          path(
            `M${-w / 2} 0V${-190 + broken}H${w / 2}V0Z`,
            sheet.linear(['#ecd3a4', '#bd966a'], { angle: 30 }),
            edge,
          ) +
            path(
              `M${-w * 0.28} 0v-44a${w * 0.28} ${w * 0.28} 0 0 1 ${w * 0.56} 0V0ZM${-w * 0.26} -92v-34a${w * 0.26} ${w * 0.26} 0 0 1 ${w * 0.52} 0v34Z`,
              '#4a2a2c',
            ) +
            path(`M${-w / 2} -84H${w / 2}`, 'none', { stroke: '#8a6444', width: 5 }),
          { x, y },
        );
      });
      // Indices run from 0 to 8 with the middle arch at 4. Painting goes from both ends inwards,
      // so an arch overlaps its outer neighbour and the seams look alike on both sides.
      return [
        put(0, -0.66, [0, 8, 1, 7, 2, 6, 3, 5, 4].map((i) => arcade[i]).join('')),
        put(-0.5, -0.1, group(banner(sheet, 46, 120, RED), { y: -176 })),
        put(0.5, -0.1, group(banner(sheet, 46, 120, '#2a5ad8'), { y: -176 })),
        put(0, 0.1, path(circle(0, 8, 180, 46), '#e8c48a', { stroke: '#a87a4a', width: 6 })),
        put(0, 0.1, group(emblem(sheet), { y: -70, scale: 1.05 })),
        put(-0.84, 0.24, torch(sheet, 56)),
        put(0.84, 0.24, torch(sheet, 56)),
      ];
    },
    { seed: 44 },
  );

/**
 * Starts at -4 on two sides, just past the origin, and slants off towards the other two. The
 * bright diamond, centred on 32, 32, is laid on top.
 */
const stud = (sheet: Sheet) =>
  metal(
    sheet,
    softPolygon(
      [
        [-4, -4],
        [74, -4],
        [92, 30],
        [30, 92],
        [-4, 74],
      ],
      6,
    ),
    { colour: '#8f1c2c', bevel: 7 },
  ) +
  metal(
    sheet,
    polygon([
      [32, 8],
      [56, 32],
      [32, 56],
      [8, 32],
    ]),
    { colour: '#c3cedc', bevel: 11 },
  );

/**
 * Beams copy the wall settings and replace the colour, so a new joint or surface in WALL reaches
 * both.
 */
export const deathmatch: Theme = {
  walls: WALL,
  beams: { ...WALL, colour: '#687286' },
  trim: '#e8b84a',
  field: '#1a0d14',
  edge: '#0e080c',
  accent: '#ff4757',
  emblem,
  // The game shows this frame a little smaller than others, around a board of the same size.
  opening: { x: 126, y: 45, w: 706, h: 1412 },
  corner: stud,
  // From top to bottom with room between: the banner hangs from 132 to about 532, the chain runs
  // from 560 to 860 and ends near the second clasp. The foot of the torch is at 1130. Moving one
  // piece means checking its neighbours.
  pillar: (sheet) =>
    clasp(sheet, -6, 106, 108, 26, '#8f1c2c') +
    group(banner(sheet, 78, 400, RED, emblem(sheet)), { x: 48, y: 132 }) +
    chain(sheet, 48, 560, 48, 860, 26, METALS.iron) +
    clasp(sheet, -6, 876, 108, 26, '#8f1c2c') +
    group(torch(sheet, 96), { x: 48, y: 1130 }) +
    group(emblem(sheet), { x: 150, y: 1462, scale: 0.46 }),
  // Spikes with the tip at x -26, pointing left: for y 90 the base runs from 66 to 114 at x 22.
  behind: (sheet) =>
    [90, 300, 510, 720, 930, 1140, 1300]
      .map((y) =>
        metal(
          sheet,
          polygon([
            [22, y - 24],
            [-26, y],
            [22, y + 24],
          ]),
          { colour: '#aab6c6', bevel: 10 },
        ),
      )
      .join(''),
  land: LAND,
  map,
  logo: {
    material: 'metal',
    colour: '#c8d2e0',
    side: '#7a1024',
    gem: '#ff3048',
    // The two pairs of swords are placed evenly about x 700.
    behind: (sheet) =>
      group(swords(sheet, 78), { x: 60, y: 82 }) + group(swords(sheet, 78), { x: 1340, y: 82 }),
  },
  backdrop: deathmatchBackdrop,
};
