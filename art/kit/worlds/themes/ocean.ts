/** The reefs: stones of the sea floor, coral, pearls, light from above. */
import { oceanBackdrop } from '../../backdrops/ocean';
import { circle, ring, smooth } from '../../shapes';
import { group, path, type Sheet } from '../../svg';
import type { Box } from '../course';
import { coral, vine } from '../dressing';
import { island } from '../islands';
import { palm, shell, starfish, tower } from '../props';
import type { Theme } from '../set';

const emblem = (sheet: Sheet) => shell(sheet, 92, '#ff8fae');

/**
 * The opacity climbs from 0.05 in the middle to 0.95 at the edge, so whatever is behind shows
 * through and the rim carries the shape. The highlight scales with r and sits up and to the left.
 */
export const bubble = (sheet: Sheet, x: number, y: number, r: number) =>
  path(
    circle(x, y, r),
    sheet.radial([
      [0, '#dffcff', 0.05],
      [0.7, '#a8f0ff', 0.25],
      [0.92, '#e8ffff', 0.85],
      [1, '#ffffff', 0.95],
    ]),
  ) + path(circle(x - r * 0.35, y - r * 0.38, r * 0.24, r * 0.16), '#ffffff', { opacity: 0.95 });

/** A kelp's wavy blade, from its foot. */
export const kelp = (sheet: Sheet, length: number, { colour = '#2f9a5c', width = 15, phase = 0 } = {}) => {
  // Gives nine points up one edge, from y 0 to -length. Both edges share the sine sway, so the
  // blade bends as a whole; sign only picks the side. The half width tapers with height, and the
  // factors 0.7 and 1.15 alternate to ruffle the edge. At width 15 and phase 0, the points for i 1
  // sway by 14.7 and lie 15.3 either side of that, at about -0.6 and 30.
  const side = (sign: number) =>
    Array.from({ length: 9 }, (_, i) => [
      Math.sin(i * 1.1 + phase) * width * 1.1 + sign * width * (1 - i / 9) * (i % 2 ? 1.15 : 0.7),
      -(i / 8) * length,
    ]);
  // The second edge is reversed so that the outline goes up one side and comes down the other; in
  // its first order it would cross itself.
  return path(
    smooth([...side(-1), ...side(1).reverse()], 0.9),
    sheet.linear(['#8fe08a', colour, '#12554a'], { angle: 70 }),
    { stroke: '#0c3a3a', width: 2.5 },
  );
};

/**
 * The fish faces left: its nose is at -0.6 s and the tail ends at s, so it is 1.6 s long and the
 * origin is not its middle. The tail is painted first so the body hides its root, and stripe and
 * eye go on top. Mirror it to make it swim right.
 */
export const fish = (sheet: Sheet, s: number, colour = '#ffb13c', stripe = '#ffffff') =>
  path(
    `M${s * 0.5} 0Q${s * 0.9} ${-s * 0.34} ${s} ${-s * 0.3}Q${s * 0.9} 0 ${s} ${s * 0.3}Q${s * 0.9} ${s * 0.34} ${s * 0.5} 0Z`,
    colour,
    { stroke: '#27304a', width: s * 0.04 },
  ) +
  path(
    `M${-s * 0.6} 0C${-s * 0.4} ${-s * 0.5} ${s * 0.3} ${-s * 0.5} ${s * 0.62} 0C${s * 0.3} ${s * 0.5} ${-s * 0.4} ${s * 0.5} ${-s * 0.6} 0Z`,
    sheet.linear(['#fff0b0', colour, '#c8501c'], { angle: 90 }),
    { stroke: '#27304a', width: s * 0.04 },
  ) +
  path(
    `M${-s * 0.1} ${-s * 0.35}Q${s * 0.06} 0 ${-s * 0.1} ${s * 0.35}L${s * 0.06} ${s * 0.36}Q${s * 0.22} 0 ${s * 0.06} ${-s * 0.37}Z`,
    stripe,
    { opacity: 0.9 },
  ) +
  path(circle(-s * 0.36, -s * 0.08, s * 0.09), '#ffffff') +
  path(circle(-s * 0.38, -s * 0.08, s * 0.05), '#141a2a');

/** Barnacles and small holes in the stones. */
const barnacles = (_sheet: Sheet, { x, y, w, h }: Box, next: () => number) =>
  Array.from({ length: Math.round((w * h) / 12000) + 1 }, () => {
    // Each barnacle draws size, x and y from next in that order, so a changed order alters the
    // whole pattern. Centres are kept 12 from the edges; in a box less than 24 high the spare
    // height counts as 0 and they all sit at y + 12. The count follows the area: 300 by 80 gives
    // 24000 / 12000 + 1 = 3.
    const r = 5 + next() * 5;
    return path(
      ring(
        Math.round(x + 12 + next() * (w - 24)),
        Math.round(y + 12 + next() * Math.max(0, h - 24)),
        Math.round(r),
        Math.round(r * 0.5),
      ),
      '#d9f2e0',
      { stroke: '#2c5f66', width: 2, opacity: 0.85 },
    );
  }).join('');

/**
 * Adds a shore colour to the usual set, for the map and the theme's land alike.
 */
const LAND = { rock: '#3f8a94', ground: '#ffe3a4', lip: '#34c6c4', shore: '#5fe6dc', air: '#1f84b8' };

const map = (sheet: Sheet) =>
  island(
    sheet,
    LAND,
    (at) => {
      const put = (u: number, v: number, thing: string) => group(thing, at(u, v));
      // Holds the whole tower, not its red bands. It is built beforehand so that it can be slotted
      // between the glow and the bands.
      const stripes = tower(sheet, 320, { wall: '#f4f7fa', roof: '#e8443c', width: 0.26, window: '#ffe27a' });
      // The two bands are cut to the tower by fixed numbers. For k 0.12 the band runs from y -39.6
      // to -82.5 and narrows from about 43 to 40 either side; for k 0.42 it starts higher and
      // narrower. They do not follow the tower's size of 320, so resizing it means adjusting the
      // 330 and 44 as well.
      return [
        put(-0.7, -0.3, coral(sheet, 0, 0, 170, '#ff7a5c', 2)),
        put(0.72, -0.34, palm(sheet, 200, { lean: 0.16 })),
        put(
          0.08,
          -0.2,
          path(
            circle(0, -252, 112),
            sheet.radial([
              [0, '#fff2a0', 0.75],
              [1, '#fff2a0', 0],
            ]),
          ) +
            stripes +
            [0.12, 0.42]
              .map((k) =>
                path(
                  `M${-44 + k * 8} ${-k * 330}L${44 - k * 8} ${-k * 330}L${41 - k * 8} ${-(k + 0.13) * 330}L${-41 + k * 8} ${-(k + 0.13) * 330}Z`,
                  sheet.linear(['#ff6a5a', '#d8322e', '#8f1c26'], { angle: 0 }),
                ),
              )
              .join(''),
        ),
        put(-0.36, 0.12, coral(sheet, 0, 0, 150, '#c45cff', 5)),
        put(0.52, 0.2, group(shell(sheet, 56, '#ff9ab4'), { y: -44 })),
        put(0.8, 0.16, coral(sheet, 0, 0, 96, '#ff5f8e', 7)),
        put(-0.74, 0.3, group(kelp(sheet, 110), { x: -10 }) + kelp(sheet, 84, { phase: 2 })),
        put(-0.1, 0.6, starfish(sheet, 24, '#ff8a3c', 14)),
        put(0.2, 0.74, path(circle(0, 0, 9, 6), '#ffffff', { stroke: '#c0a878', width: 2 })),
      ];
    },
    { seed: 12 },
  );

/**
 * Only the walls get barnacles; the beams have no over function. Written in place, the material
 * and joint names are checked against Theme directly and need no as const.
 */
export const ocean: Theme = {
  walls: {
    material: 'stone',
    colour: '#3a8f9a',
    second: '#6ab8a8',
    joint: 'rubble',
    gap: '#0f3a4a',
    over: barnacles,
  },
  beams: {
    material: 'stone',
    colour: '#4aa0a4',
    second: '#74c0ac',
    joint: 'blocks',
    gap: '#0f3a4a',
    length: 1.3,
  },
  trim: '#ffd9a0',
  field: '#062a3e',
  edge: '#06242f',
  accent: '#00d2d3',
  emblem,
  // The starfish is moved by putting a translate in front of its own transform, so the move
  // applies after its turn and is not rotated with it. This needs the markup to contain exactly
  // that opening text; if it did not, replace would change nothing and the starfish would stay at
  // the origin. Odd seeds give red coral with an orange starfish, even ones violet with pink.
  corner: (sheet, seed) =>
    group(coral(sheet, 0, 0, 92, seed % 2 ? '#ff6a5c' : '#c45cff', seed + 2), { x: 40, y: 84 }) +
    starfish(sheet, 24, seed % 2 ? '#ffb13c' : '#ff8ab0', seed * 17).replace(
      '<g transform="',
      '<g transform="translate(46 66) ',
    ) +
    bubble(sheet, 78, 26, 10) +
    bubble(sheet, 88, 48, 6),
  // Both kelps grow from y 1420, and with lengths of 620 and 470 they reach about y 800 and 950.
  // The seed is their phase, so it changes the sway. The corals come last to hide the kelp's feet,
  // each with its own offset to the seed, and shrink from 140 to 66 as they spread right.
  pillar: (sheet, seed) =>
    group(kelp(sheet, 620, { width: 18, phase: seed }), { x: 30, y: 1420 }) +
    group(kelp(sheet, 470, { width: 16, phase: seed + 2, colour: '#3aa878' }), { x: 66, y: 1420 }) +
    vine(
      sheet,
      [
        [20, 10],
        [74, 120],
        [22, 240],
        [70, 360],
      ],
      { colour: '#3aa878', stem: '#1f6a54', size: 32, seed },
    ) +
    group(starfish(sheet, 36, '#ff8a3c', 12), { x: 52, y: 470 }) +
    group(shell(sheet, 36, '#ffd0a0'), { x: 46, y: 690 }) +
    [
      [20, 600, 12],
      [70, 560, 8],
      [34, 830, 14],
      [78, 780, 9],
      [24, 340, 8],
    ]
      .map(([x, y, r]) => bubble(sheet, x, y, r))
      .join('') +
    group(coral(sheet, 0, 0, 140, '#ff6a5c', seed + 5), { x: 52, y: 1480 }) +
    group(coral(sheet, 0, 0, 100, '#c45cff', seed + 8), { x: 108, y: 1484 }) +
    group(coral(sheet, 0, 0, 66, '#ffb13c', seed + 2), { x: 160, y: 1486 }),
  // Colours repeat after three, so the fourth coral is red like the first, but its seed differs.
  // The turn of -78 lays them on their side, still tilted slightly up.
  behind: (sheet, seed) =>
    [260, 560, 800, 1120]
      .map((y, i) =>
        group(coral(sheet, 0, 0, 56, ['#ff6a5c', '#ffb13c', '#c45cff'][i % 3], seed + i), {
          x: 36,
          y,
          turn: -78,
        }),
      )
      .join(''),
  land: LAND,
  map,
  // Coral and starfish are fixed, so all stones match.
  stone: (sheet) =>
    coral(sheet, 36, 70, 44, '#ff7a5c', 2) + group(starfish(sheet, 11, '#ff8a3c', 14), { x: 212, y: 68 }),
  logo: {
    material: 'plastic',
    colour: '#ff9aa8',
    side: '#0e6a86',
    gem: '#00d2d3',
    surface: { shine: 0.8, gloss: 30 },
    // A starfish and a shell sit near the ends, with a bubble further out beside each.
    front: (sheet) =>
      group(starfish(sheet, 30, '#ffb13c', 12), { x: 84, y: 46 }) +
      group(shell(sheet, 26, '#fff0d0'), { x: 1308, y: 44 }) +
      bubble(sheet, 1350, 24, 11) +
      bubble(sheet, 42, 22, 10),
  },
  backdrop: oceanBackdrop,
};
