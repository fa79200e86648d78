/** The desert: carved sandstone, turquoise tiles, an oasis under a low sun. */
import { desertBackdrop } from '../../backdrops/desert';
import { METALS, metal } from '../../materials';
import { circle, polygon, roundRect, star } from '../../shapes';
import { group, path, type Sheet } from '../../svg';
import type { Box } from '../course';
import { cap, lantern } from '../dressing';
import { flat, island } from '../islands';
import { beads, cactus, clasp, palm } from '../props';
import type { Theme } from '../set';

/**
 * Gives a desert world its look: sandstone, turquoise tiles, cacti, pyramids and an oasis, held
 * together by one theme object. Local helpers draw motifs as strings of SVG markup around their
 * own origin, and the map, corner and pillar move them into place with group. The carving is
 * handed to the walls as a function that is given a box to decorate. Later strings paint over
 * earlier ones, which is how sand comes to cover the feet of the cacti.
 */
const TURQUOISE = '#10b8b4';

/** An eight-pointed tile in brass. */
const tile = (sheet: Sheet, s: number) =>
  metal(sheet, roundRect(-s, -s, 2 * s, 2 * s, s * 0.24), { colour: METALS.brass, bevel: s * 0.16 }) +
  path(roundRect(-s * 0.76, -s * 0.76, s * 1.52, s * 1.52, 3), '#0b4a5a') +
  path(star(0, 0, 8, s * 0.74, s * 0.5), sheet.linear(['#8ff4ea', TURQUOISE, '#0a7f8c']), {
    stroke: '#f6dfa0',
    width: s * 0.06,
  }) +
  path(star(0, 0, 8, s * 0.36, s * 0.22, 0), '#ff9a3c', { stroke: '#f6dfa0', width: s * 0.05 });

/** A zigzag cut into the stone. */
const carving = (_sheet: Sheet, { x, y, w, h }: Box) => {
  // The zigzag runs along the longer side; a square box counts as lying.
  const standing = h > w;
  // The line swings 13 to either side of the middle, so a box less than 60 across is left plain.
  if ((standing ? w : h) < 60) return '';
  const length = standing ? h : w;
  const middle = standing ? x + w / 2 : y + h / 2;
  // One point for each 26 along the box, plus the first: a length of 200 gives 8 points, from 0 to
  // 182. The rest of 18 stays empty at the end.
  const points = Array.from({ length: Math.floor(length / 26) + 1 }, (_, i) => {
    const across = middle + (i % 2 ? 13 : -13);
    return standing ? `${across} ${y + i * 26}` : `${x + i * 26} ${across}`;
  });
  const d = `M${points.join('L')}`;
  // A pale copy, moved slightly right and down, lies under the dark line. Its edge looks like
  // light caught by a groove; with the order turned round the effect is lost.
  return (
    path(d, 'none', { stroke: '#fff0c4', width: 4, opacity: 0.5 }).replace(
      '<path',
      '<path transform="translate(1.6 1.8)"',
    ) + path(d, 'none', { stroke: '#7d4a1c', width: 4.5, opacity: 0.75 })
  );
};

/**
 * The sand is painted after the cactus to bury its foot at y 78, and the wide star goes under the
 * disc so that just its points show.
 */
const emblem = (sheet: Sheet) =>
  path(star(0, 0, 16, 98, 76), '#b45a14') +
  path(circle(0, 0, 74), sheet.radial(['#fff3b8', '#ffc93f', '#f08a1c'], { fx: 0.36, fy: 0.32 }), {
    stroke: '#7a3a0c',
    width: 6,
  }) +
  group(cactus(sheet, 150), { y: 78 }) +
  path('M-66 80Q-30 54 6 66Q44 50 70 80Q0 100 -66 80Z', sheet.linear(['#ffe6ae', '#e0a552'], { angle: 90 }), {
    stroke: '#7a3a0c',
    width: 5,
  });

/** A pyramid of two faces, its tip of gold; its foot's middle is the origin. */
const pyramid = (sheet: Sheet, w: number, h: number) => {
  // Both faces share the edge from the tip to the front corner at 0.16 w, 0.12 h. That corner lies
  // below the origin's level, which turns the pyramid towards the viewer.
  const lit = polygon([
    [-w * 0.5, 0],
    [0, -h],
    [w * 0.16, h * 0.12],
  ]);
  const dark = polygon([
    [w * 0.16, h * 0.12],
    [0, -h],
    [w * 0.52, -h * 0.02],
  ]);
  // Courses of stone: k is the share of the way from the tip to the foot, and the three corners of
  // the foot are drawn towards the tip by it. For i 2, k is 1/3, so the line starts at -w/6,
  // -2h/3. The shares 1/9 to 8/9 leave out the tip and the foot.
  const rows = Array.from({ length: 8 }, (_, i) => {
    const k = (i + 1) / 9;
    return `M${-w * 0.5 * k} ${-h * (1 - k)}L${w * 0.16 * k} ${-h * (1 - k) + h * 0.12 * k}L${w * 0.52 * k} ${-h * (1 - k) - h * 0.02 * k}`;
  });
  // The golden tip is the same construction with k 0.19: 0.5 times 0.19 is 0.095 and 0.16 times
  // 0.19 about 0.03. If the corners of the foot change, these numbers must be worked out again.
  return (
    path(lit, sheet.linear(['#fff0bd', '#f0bf6a', '#dba04c'], { angle: 90 }), {
      stroke: '#8a5420',
      width: 4,
    }) +
    path(dark, sheet.linear(['#c98a42', '#a8662c'], { angle: 90 }), { stroke: '#8a5420', width: 4 }) +
    path(rows.join(''), 'none', { stroke: '#8a5420', width: 2.4, opacity: 0.5 }) +
    path(
      polygon([
        [-w * 0.095, -h * 0.81],
        [0, -h],
        [w * 0.03, -h * 0.787],
      ]),
      '#fff6b0',
      { stroke: '#b4700c', width: 3 },
    ) +
    path(
      polygon([
        [w * 0.03, -h * 0.787],
        [0, -h],
        [w * 0.099, -h * 0.814],
      ]),
      '#f0b01c',
      { stroke: '#b4700c', width: 3 },
    )
  );
};

const LAND = { rock: '#b67a44', ground: '#f2cf86', lip: '#e3b062', air: '#e0946c' };

/**
 * The pyramids stand behind and the plants in front, so the list follows v for the main part. The
 * pool takes just x and y from at and keeps its size of 88 by 22, whereas the things in put
 * receive the whole placement.
 */
const map = (sheet: Sheet) =>
  island(
    sheet,
    LAND,
    (at) => {
      const put = (u: number, v: number, thing: string) => group(thing, at(u, v));
      return [
        put(-0.52, -0.35, pyramid(sheet, 190, 140)),
        put(0.1, -0.12, pyramid(sheet, 360, 286)),
        put(0.6, -0.1, palm(sheet, 190, { lean: 0.2 })),
        flat(
          path(
            circle(at(0.5, 0.46).x, at(0.5, 0.46).y, 88, 22),
            sheet.linear(['#b8fff4', '#2ccfd0', '#0b8aa4'], { angle: 90 }),
            { stroke: '#8fbf4a', width: 8 },
          ),
        ),
        put(0.62, 0.34, palm(sheet, 150, { lean: 0.14, seed: 4 })),
        put(-0.62, 0.34, cactus(sheet, 104)),
        put(-0.36, 0.66, cactus(sheet, 58)),
        put(0.1, 0.72, path(circle(0, 0, 16, 8), '#c98f4e', { stroke: '#8a5420', width: 2 })),
      ];
    },
    { seed: 5 },
  );

/**
 * The carving is set on the walls alone; beams have a lighter stone and their own block length.
 */
export const desert: Theme = {
  walls: { material: 'sandstone', colour: '#dca75e', joint: 'blocks', gap: '#7a4518', over: carving },
  beams: { material: 'sandstone', colour: '#e6b56c', joint: 'blocks', gap: '#7a4518', length: 1.7 },
  trim: '#14c2bc',
  field: '#33180f',
  edge: '#3a1a08',
  accent: '#ffc84a',
  emblem,
  // The tile reaches 34 from its centre at 28, so it sticks out 6 beyond the corner on two sides.
  corner: (sheet) => group(tile(sheet, 34), { x: 28, y: 28 }),
  ledge: (sheet, box, seed) =>
    cap(sheet, box, {
      colour: '#f6d690',
      thick: 11,
      drip: 0.5,
      seed,
      surface: { grain: 0.4, frequency: 0.3, octaves: 1 },
    }),
  // The strings of beads start at 208, where the clasp at 170 with its height of 38 ends. Their
  // lengths and seeds differ so that they do not hang alike. The heap of sand must stay last, as
  // it covers the feet of both cacti.
  pillar: (sheet, seed) =>
    clasp(sheet, -5, 170, 106, 38) +
    beads(26, 208, 260, ['#10b8b4', '#ff7a4a', '#fff0c4'], 8, seed) +
    beads(50, 208, 340, ['#ffb52e', '#10b8b4', '#c8382c'], 8, seed + 1) +
    beads(74, 208, 220, ['#10b8b4', '#fff0c4', '#ff7a4a'], 8, seed + 2) +
    lantern(sheet, 50, 720, 52, { colour: '#ffd166', iron: '#8a5a1c', cord: 60 }) +
    clasp(sheet, -5, 640, 106, 30) +
    group(tile(sheet, 40), { x: 48, y: 990 }) +
    group(cactus(sheet, 150), { x: 48, y: 1464 }) +
    group(cactus(sheet, 84), { x: 138, y: 1478 }) +
    path(
      'M-24 1494Q10 1446 60 1460Q110 1446 146 1470Q180 1474 196 1494Z',
      sheet.linear(['#f9dd9c', '#d9a050'], { angle: 90 }),
    ),
  // Beam ends at uneven distances, reaching 20 to either side of x 0.
  behind: (sheet) =>
    [90, 560, 830, 1090, 1290]
      .map((y) =>
        path(roundRect(-20, y, 40, 30, 7), sheet.linear(['#b87a40', '#8a5226', '#54300f'], { angle: 90 }), {
          stroke: '#3a1a08',
          width: 5,
        }),
      )
      .join(''),
  land: LAND,
  map,
  stone: (sheet) =>
    group(cactus(sheet, 40), { x: 36, y: 62 }) +
    path(circle(214, 66, 7, 4), '#c98f4e', { stroke: '#8a5420', width: 1.5 }),
  logo: {
    material: 'sandstone',
    colour: '#f0a63c',
    side: '#8a4312',
    gem: TURQUOISE,
    surface: { grain: 0.2 },
    // A patch of sand on the logo, from x 1130 to 1230.
    front: (sheet) => cap(sheet, { x: 1130, y: 30, w: 100 }, { colour: '#fbe3ac', thick: 9, plain: true }),
  },
  backdrop: desertBackdrop,
};
