/** The machine: riveted copper, brass wheels, steam. */
import { machineBackdrop } from '../../backdrops/machine';
import { METALS } from '../../materials';
import { rivet } from '../../motifs';
import { circle, polygon } from '../../shapes';
import { group, path, type Sheet } from '../../svg';
import { island } from '../islands';
import { aura, clasp, gauge, inked, wheel } from '../props';
import type { Theme } from '../set';

/**
 * Lights the lamps, the map's spire ball and window, and the pillar's aura. The accent and the
 * logo's gem are a slightly different cyan and do not follow it.
 */
const CYAN = '#19e6e6';

/**
 * Draws around the origin in three layers: dark rim, glowing face, small highlight. The rim adds
 * 30 percent, so a lamp of 25 takes up a radius of 32.5; leave room for that, not for r.
 */
const lamp = (sheet: Sheet, r: number) =>
  path(circle(0, 0, r * 1.3), '#2a1a10') +
  path(circle(0, 0, r), sheet.radial(['#ffffff', CYAN, '#067a8a'], { fx: 0.36, fy: 0.32 })) +
  path(circle(-r * 0.3, -r * 0.34, r * 0.26, r * 0.18), '#ffffff');

/**
 * Wheel and lamp are joined before the outline is added, so the ink treats them as one shape.
 */
const emblem = (sheet: Sheet) =>
  inked(
    sheet,
    wheel(sheet, 92, { teeth: 10, colour: '#d9a441', hub: '#b8643a' }) + lamp(sheet, 25),
    6,
    '#22140b',
  );

/**
 * The same line is stroked three times: a dark one wider by 6, which shows as an edge of 3 on each
 * side, then the metal, then a thin highlight moved up and to the left. At width 20 the highlight
 * is 4.4 wide and moves by 4 each way, so it stays on the metal. The move is written into the
 * markup by text replacement, which relies on path returning a path tag; without a match the
 * highlight would silently stay centred.
 */
const pipe = (_sheet: Sheet, d: string, width: number, colour = METALS.copper) =>
  path(d, 'none', { stroke: '#2a160c', width: width + 6 }) +
  path(d, 'none', { stroke: colour, width }) +
  path(d, 'none', { stroke: '#ffd9b0', width: width * 0.22, opacity: 0.75 }).replace(
    '<path',
    `<path transform="translate(${-width * 0.2} ${-width * 0.2})"`,
  );

/**
 * A separate object, so the literal types need as const. The beams below copy it and change
 * nothing but the colour.
 */
const WALL = {
  material: 'metal' as const,
  colour: '#8a5230',
  joint: 'plates' as const,
  gap: '#23140c',
  surface: { mottle: 0.16, mottleFrequency: 0.02, shine: 0.4 },
};
const LAND = { rock: '#5a4a44', ground: '#b08250', lip: '#8a5a34', air: '#b07a48' };

const map = (sheet: Sheet) =>
  island(
    sheet,
    LAND,
    (at) => {
      const put = (u: number, v: number, thing: string) => group(thing, at(u, v));
      const edge = { stroke: '#2a180e', width: 4 };
      const brass = (angle = 0) => sheet.linear(['#f6cf7a', '#c98d3c', '#7a4a1e'], { angle });
      // Four puffs drift upwards and shrink: for r 26 the top one is 52 above the first with a
      // radius of 18.2. They are joined into a single path so that the opacity applies once; as
      // separate paths, the overlaps would show as denser patches.
      const steam = (x: number, y: number, r: number) =>
        path(
          [
            [0, 0, 1],
            [r * 0.7, -r * 0.8, 0.8],
            [-r * 0.4, -r * 1.2, 0.9],
            [r * 0.4, -r * 2, 0.7],
          ]
            .map(([dx, dy, k]) => circle(x + dx, y + dy, r * k))
            .join(''),
          '#f4ece0',
          { opacity: 0.8 },
        );
      // The steam uses plain island coordinates while the chimneys go through put, so moving a
      // chimney means moving its steam by hand. The tower narrows from 72 either side at the foot
      // to 58 at y -250, and its bands are cut to fit: at y -120 the wall is about 65 either side
      // and the band reaches 64. The ball at y -364 with radius 9 just touches the roof's point at
      // -356.
      return [
        steam(126, 190, 26),
        steam(476, 214, 22),
        put(
          -0.62,
          -0.2,
          path('M-32 0V-170H32V0Z', brass(), edge) +
            path('M-40 -160H40V-178H-40Z', '#b8643a', edge) +
            path('M-32 -60H32M-32 -110H32', 'none', { stroke: '#5a3216', width: 5 }),
        ),
        put(
          0.66,
          -0.24,
          path('M-28 0V-150H28V0Z', brass(), edge) +
            path('M-35 -140H35V-156H-35Z', '#b8643a', edge) +
            path('M-28 -70H28', 'none', { stroke: '#5a3216', width: 5 }),
        ),
        put(-0.3, 0.02, group(wheel(sheet, 74, { teeth: 12, colour: '#b8733a' }), { y: -52 })),
        put(0.4, 0.02, group(wheel(sheet, 62, { teeth: 11, colour: '#d9a441' }), { y: -42, x: 6 })),
        put(
          0.04,
          0.08,
          path('M-72 0L-58 -250H58L72 0Z', brass(), edge) +
            path('M-64 -120H64M-68 -60H68', 'none', { stroke: '#5a3216', width: 7 }) +
            path('M-74 -244H74L60 -268H-60Z', '#b8643a', edge) +
            path(
              polygon([
                [-58, -268],
                [0, -356],
                [58, -268],
              ]),
              sheet.linear(['#5ae0d8', '#1c8f96', '#0c4a5a'], { angle: 0 }),
              edge,
            ) +
            path(circle(0, -364, 9), CYAN, edge) +
            group(gauge(sheet, 46, { needle: 30 }), { y: -196 }) +
            path('M-22 0V-40a22 22 0 0 1 44 0V0Z', '#22140b', edge) +
            path(circle(0, -84, 13), CYAN, edge),
        ),
        put(-0.74, 0.36, group(wheel(sheet, 34, { teeth: 9 }), { y: -22 })),
        put(0.72, 0.4, pipe(sheet, 'M-60 0V-34H0V0', 16)),
        put(0.1, 0.72, rivet(sheet, 0, 0, 8, METALS.brass) + rivet(sheet, 34, -4, 8, METALS.brass)),
      ];
    },
    { seed: 26 },
  );

/**
 * No ledge is set here, nor in the ocean, so the drawing code has to cope with a theme that leaves
 * it out.
 */
export const machine: Theme = {
  walls: WALL,
  beams: { ...WALL, colour: '#965c36' },
  trim: '#f0c060',
  field: '#1a1c20',
  edge: '#1c1008',
  accent: '#00d2d3',
  emblem,
  // The wheel turns by 13 per seed step and its colour follows odd or even, so neighbouring seeds
  // differ in both.
  corner: (sheet, seed) =>
    group(wheel(sheet, 46, { teeth: 9, turn: seed * 13, colour: seed % 2 ? '#d9a441' : '#c9803f' }), {
      x: 34,
      y: 34,
    }),
  // Clasps and pipes share their centres: x 8 plus half of 32 is 24, and 56 plus 16 is 72. Move a
  // pipe and its clasp must move too. The first pipe stops at y 520 and the second starts at 650,
  // leaving room for the gauge of radius 43 at 590. The needle is the only thing that depends on
  // the seed: 0 gives -70, 1 gives -30 and 2 gives 10, with no limit applied here for larger
  // seeds.
  pillar: (sheet, seed) =>
    pipe(sheet, 'M24 70V330H72V520', 20) +
    clasp(sheet, 8, 150, 32, 16) +
    clasp(sheet, 56, 440, 32, 16) +
    group(gauge(sheet, 43, { needle: seed * 40 - 70 }), { x: 48, y: 590 }) +
    pipe(sheet, 'M72 650V800H24V940', 20) +
    clasp(sheet, 56, 720, 32, 16) +
    group(aura(sheet, 60, CYAN, 0.7) + lamp(sheet, 20), { x: 48, y: 1010 }) +
    group(wheel(sheet, 45, { teeth: 10, turn: 10 }), { x: 48, y: 1150 }) +
    group(wheel(sheet, 58, { teeth: 11 }), { x: 54, y: 1432 }) +
    group(wheel(sheet, 36, { teeth: 9, colour: '#b8643a', turn: 12 }), { x: 134, y: 1450 }),
  // Size and colour alternate, 38 and 47, and each wheel turns 9 further than the one above, so
  // the teeth do not line up.
  behind: (sheet) =>
    [170, 470, 800, 1080, 1290]
      .map((y, i) =>
        group(
          wheel(sheet, 38 + (i % 2) * 9, { teeth: 11, colour: i % 2 ? '#b8733a' : '#d0983f', turn: i * 9 }),
          { x: 18, y },
        ),
      )
      .join(''),
  land: LAND,
  map,
  // Two small wheels near the ends, the same on every stone.
  stone: (sheet) =>
    group(wheel(sheet, 17, { teeth: 8 }), { x: 34, y: 58 }) +
    group(wheel(sheet, 12, { teeth: 8, colour: '#b8643a' }), { x: 216, y: 66 }),
  logo: {
    material: 'metal',
    colour: '#e0a03c',
    side: '#6a3a1c',
    gem: '#00d2d3',
    // Both wheels are whole and lie in front of the letters, near the two ends of the logo.
    front: (sheet) =>
      group(wheel(sheet, 34, { teeth: 9, colour: '#b8643a' }), { x: 78, y: 48 }) +
      group(wheel(sheet, 30, { teeth: 9, colour: '#b8643a' }), { x: 1320, y: 48 }),
  },
  backdrop: machineBackdrop,
};
