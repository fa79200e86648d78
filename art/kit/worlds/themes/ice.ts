/** The frozen world: blocks of clear ice under snow, northern lights. */
import { iceBackdrop } from '../../backdrops/ice';
import { crystals, pine } from '../../motifs';
import { circle, smooth } from '../../shapes';
import { group, path, type Sheet } from '../../svg';
import type { Box } from '../course';
import { cap, fringe, icicle, lantern } from '../dressing';
import { flat, island } from '../islands';
import { snowflake, tower } from '../props';
import type { Theme } from '../set';

const emblem = (sheet: Sheet) => snowflake(sheet, 92);

/**
 * The origin is the middle of the base, and w and h scale the whole outline. The peak sits left of
 * centre and the last point dips below the base line: a heap of 96 by 30 peaks at (-9.6, -30) and
 * sags to y 4.2.
 */
const heap = (sheet: Sheet, w: number, h: number) =>
  path(
    smooth([
      [-w / 2, 0],
      [-w * 0.36, -h * 0.6],
      [-w * 0.1, -h],
      [w * 0.18, -h * 0.74],
      [w * 0.38, -h * 0.5],
      [w / 2, 0],
      [0, h * 0.14],
    ]),
    sheet.linear(['#ffffff', '#e2f2ff', '#9cc8ea'], { angle: 80 }),
    { stroke: '#7fb2dc', width: 2.5 },
  );

/** Snow on the ledge, ice beneath it. */
const ledge = (sheet: Sheet, box: Box, seed: number) =>
  fringe(sheet, { ...box, y: box.y + 6 }, icicle, { step: 30, length: Math.min(40, box.h * 0.9), seed }) +
  cap(sheet, box, { colour: '#f4faff', thick: 18, drip: 0.7, seed });

/** Reflections inside blocks of ice. */
const gleams = (_sheet: Sheet, { x, y, w, h }: Box, next: () => number) =>
  Array.from({ length: Math.round((w * h) / 9000) + 2 }, () => {
    // Each gleam takes five numbers from next, in the order x, y, size, width, opacity. Adding,
    // dropping or swapping a draw changes the gleams that follow for the same sequence. The number
    // of gleams grows with the area: a box of 300 by 90 gives 27000 / 9000 + 2 = 5, and a tiny one
    // still gets 2.
    const px = x + next() * w * 0.8;
    const py = y + next() * h * 0.94;
    const s = 10 + next() * 18;
    // The stroke runs at 45 degrees from lower left to upper right: with s at 20 it goes from (px,
    // py + 20) to (px + 20, py).
    return path(`M${px} ${py + s}L${px + s} ${py}`, 'none', {
      stroke: '#ffffff',
      width: 3 + next() * 4,
      opacity: 0.5 + next() * 0.3,
    });
  }).join('');

/**
 * The as const marks keep material and joint as literal types; in a separate object they would
 * widen to string. The gleams function is handed over uncalled, to be given a box and a number
 * source later, and it must be defined above this line because the object is built as the module
 * loads.
 */
const WALL = {
  material: 'plastic' as const,
  colour: '#6fc4ee',
  second: '#a9e4fb',
  joint: 'blocks' as const,
  gap: '#1c5c9c',
  surface: { bevel: 9, grain: 0.2, frequency: 0.022, shine: 0.6, gloss: 26 },
  over: gleams,
};

/**
 * Serves both the map and the theme's land field, and sets neither the veins of the inferno nor
 * the shore of the ocean.
 */
const LAND = { rock: '#5f9fd0', ground: '#eaf6ff', lip: '#f6fbff', air: '#6fb0dc' };

const map = (sheet: Sheet) =>
  island(
    sheet,
    LAND,
    (at) => {
      const put = (u: number, v: number, thing: string) => group(thing, at(u, v));
      // The options are spread last but admit only a width and a flag, so the three towers keep
      // the same wall, roof and window colours. Only the tallest passes a flag.
      const castle = (size: number, options: { width: number; flag?: string }) =>
        tower(sheet, size, { wall: '#8fd4f6', roof: '#3a7be0', window: '#fff3b0', ...options });
      // The battlements are relative steps that must add up: four of 26, one of 32 and four more
      // of 26 make 240, taking the wall from x -120 to 120, while the rises and drops of 16 cancel
      // out. Change one step and its mirror twin has to follow, or the wall ends off centre. The
      // frozen pool is drawn at the origin and placed by put inside flat.
      return [
        put(-0.84, -0.25, pine(sheet, 0, 0, 150, { colour: '#3f8ea8', snow: 0.8 })),
        put(-0.3, -0.45, castle(220, { width: 0.24 })),
        put(0.36, -0.45, castle(236, { width: 0.24 })),
        put(0.03, -0.3, castle(318, { width: 0.26, flag: '#ff5f8e' })),
        put(
          0.03,
          -0.08,
          path(
            'M-120 0V-96h26v16h26v-16h26v16h26v-16h32v16h26v-16h26v16h26v-16h26V0Z',
            sheet.linear(['#d8f4ff', '#8fd0f2', '#5aa6dc'], { angle: 60 }),
            { stroke: '#2f6aa8', width: 4 },
          ) + path('M-26 4V-44a26 26 0 0 1 52 0V4Z', '#173f78', { stroke: '#e4f7ff', width: 6 }),
        ),
        put(0.84, -0.2, pine(sheet, 0, 0, 170, { colour: '#3f8ea8', snow: 0.8 })),
        put(-0.62, 0.26, crystals(sheet, 0, 0, 92, '#6fd6ff', 3)),
        put(0.66, 0.34, crystals(sheet, 0, 0, 74, '#a29bfe', 5)),
        flat(
          put(
            -0.18,
            0.52,
            path(circle(0, 0, 92, 20), sheet.linear(['#e8fdff', '#8fdcf8', '#4fa8e0'], { angle: 60 }), {
              stroke: '#ffffff',
              width: 5,
            }),
          ),
        ),
        put(0.9, 0.14, pine(sheet, 0, 0, 90, { colour: '#4a9ab4', snow: 0.85 })),
      ];
    },
    { seed: 9 },
  );

/**
 * The beams copy the wall's settings, gleams included, and add only a length. On the ledge the
 * icicles come before the snow, so the cap hides their roots, and their length is nine tenths of
 * the box height up to 40: a box 30 high gets 27.
 */
export const ice: Theme = {
  walls: WALL,
  beams: { ...WALL, length: 1.6 },
  trim: '#dff6ff',
  field: '#0c2547',
  edge: '#0b2a54',
  accent: '#74dfff',
  emblem,
  // The crystals start at (38, 72), inside the heap that is painted after them, so the snow buries
  // their foot. Odd seeds give blue crystals and even ones violet.
  corner: (sheet, seed) =>
    group(crystals(sheet, 0, 0, 70, seed % 2 ? '#5fd0ff' : '#a29bfe', seed + 1), { x: 38, y: 72 }) +
    group(heap(sheet, 96, 30), { x: 40, y: 84 }),
  ledge,
  // Snow and icicles are layered down the strip, with different amounts added to the seed so that
  // the bands of one pillar do not repeat each other. The caps are 104 wide from x -8, overhanging
  // the icicles on both sides. The two lower fringes follow their caps, so here the ice paints
  // over the snow. The heap comes last to cover the foot of the big crystals.
  pillar: (sheet, seed) =>
    fringe(sheet, { x: 4, y: 8, w: 88 }, icicle, { step: 20, length: 130, seed }) +
    cap(sheet, { x: -8, y: 420, w: 104 }, { colour: '#f4faff', thick: 18, seed }) +
    fringe(sheet, { x: 2, y: 430, w: 88 }, icicle, { step: 18, length: 84, seed: seed + 3 }) +
    lantern(sheet, 48, 720, 50, { colour: '#7fe9ff', iron: '#24508a', cord: 70 }) +
    cap(sheet, { x: -8, y: 980, w: 104 }, { colour: '#f4faff', thick: 16, seed: seed + 5 }) +
    fringe(sheet, { x: 2, y: 990, w: 88 }, icicle, { step: 20, length: 60, seed: seed + 7 }) +
    crystals(sheet, 68, 1470, 140, '#5fd0ff', seed + 2) +
    group(heap(sheet, 210, 50), { x: 84, y: 1490 }),
  // The clusters are turned by -90 so that they stick out sideways rather than up. Colours
  // alternate from blue by position, not by seed, while the seed plus the index sets the shape.
  behind: (sheet, seed) =>
    [330, 640, 900, 1180]
      .map((y, i) =>
        group(crystals(sheet, 0, 0, 56, i % 2 ? '#a29bfe' : '#5fd0ff', seed + i), { x: 34, y, turn: -90 }),
      )
      .join(''),
  land: LAND,
  map,
  // The seeds 2 and 4 are constants, so every stone has the same two clusters.
  stone: (sheet) => crystals(sheet, 34, 66, 34, '#6fd6ff', 2) + crystals(sheet, 216, 68, 26, '#a29bfe', 4),
  logo: {
    material: 'plastic',
    colour: '#7fd6f8',
    side: '#1d5d9c',
    gem: '#2686ff',
    surface: { grain: 0.16, frequency: 0.03, shine: 0.6 },
    // Each row is x, y and width of one patch of snow, placed by hand along the logo: the first
    // covers x 70 to 190 and the last 1130 to 1230, with bare gaps between them. The row index is
    // the seed, so patches differ from each other but not from one drawing to the next.
    front: (sheet) =>
      [
        [70, 24, 120],
        [300, 44, 84],
        [528, 42, 90],
        [690, 42, 84],
        [976, 42, 110],
        [1130, 40, 100],
      ]
        .map(([x, y, w], i) => cap(sheet, { x, y, w }, { colour: '#ffffff', thick: 9, seed: i, plain: true }))
        .join(''),
  },
  backdrop: iceBackdrop,
};
