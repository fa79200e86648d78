/** The enchanted forest: living wood, moss, toadstools and fireflies. */
import { forestBackdrop } from '../../backdrops/forest';
import { leaf, tree } from '../../motifs';
import { circle } from '../../shapes';
import { group, path, type Sheet } from '../../svg';
import { cap, flower, lantern, mushroom, spray, vine } from '../dressing';
import { flat, island } from '../islands';
import type { Theme } from '../set';

/**
 * Shared by the corner, the sprays behind the wall and the logo, so a change here recolours all
 * three. The big tree on the map passes its own greens instead.
 */
const LEAVES = ['#1d5a34', '#2f8a3f', '#5cbf4a'];

/**
 * One leaf is drawn four times from the origin and fanned out by its turn. The two outer leaves,
 * at 78 either side, pass the test against 60 and take the darker green; those at 48 get the
 * lighter one. The mushroom is appended last because SVG paints in document order, so it covers
 * the point where the leaves meet.
 */
const emblem = (sheet: Sheet) =>
  [-78, -48, 48, 78]
    .map((turn) =>
      group(leaf(sheet, 0, 0, 104, 0, Math.abs(turn) > 60 ? '#2f8a3f' : '#5cbf4a'), { y: 52, turn }),
    )
    .join('') + mushroom(sheet, 0, 84, 150, { colour: '#ef4a34' });

/**
 * Used twice: the map hands it to island, and the theme exposes it as its land, so the two stay in
 * step.
 */
const LAND = { rock: '#7a6048', ground: '#5db045', lip: '#4f9c3c', air: '#3f9c7c' };

/** An old tree with a lit door, above a pond. */
const map = (sheet: Sheet) =>
  island(
    sheet,
    LAND,
    (at) => {
      // Things are drawn around their own origin and then moved to the spot that at gives for u
      // and v. Moving an item therefore means changing u and v, not its path data.
      const put = (u: number, v: number, thing: string) => group(thing, at(u, v));
      // The foot lies near y 0 and the branches reach up to about y -210, since up is negative in
      // SVG. The door, the round window and the crown centres below are placed by hand against
      // this outline, so reshaping the trunk means shifting them too.
      const trunk =
        'M-52 6C-36 -30 -34 -70 -38 -120C-40 -150 -60 -170 -80 -186L-70 -196C-46 -186 -26 -170 -18 -156L-6 -210H10L16 -160C30 -178 52 -190 76 -200L84 -188C58 -168 40 -146 38 -116C34 -70 40 -30 58 8Q0 26 -52 6Z';
      // Five overlapping sprays make the crown, each seeded with seed plus its index. The two
      // calls use 1 and 7, giving seeds 1 to 5 and 7 to 11, so the dark and the light leaves share
      // their centres without sharing a seed.
      const crown = (colours: string[], seed: number) =>
        [
          [-92, -206, 74],
          [96, -212, 72],
          [0, -262, 92],
          [-46, -236, 70],
          [54, -246, 70],
        ]
          .map(([x, y, r], i) => spray(sheet, x, y, r, colours, { count: 24, seed: seed + i, width: 1.25 }))
          .join('');
      // The old tree is one string whose order matters: dark leaves, trunk, door, window, then
      // light leaves, so that the trunk stands inside its crown. The pond differs from its
      // neighbours in taking its centre straight from at rather than through put.
      return [
        put(-0.78, -0.3, tree(sheet, 0, 0, 150, { colour: '#2f8a4a', seed: 3 })),
        put(0.8, -0.35, tree(sheet, 0, 0, 170, { colour: '#2a7d52', seed: 5 })),
        put(
          0.02,
          -0.1,
          crown(['#14503a', '#1d6a3c'], 1) +
            path(trunk, sheet.linear(['#a8703f', '#7a4a28', '#4a2a18'], { angle: 0 }), {
              stroke: '#2a170c',
              width: 4,
            }) +
            path('M-20 2V-36a20 22 0 0 1 40 0V4Z', sheet.radial(['#fff6c0', '#ffc84a', '#d07a1c']), {
              stroke: '#3a1f0e',
              width: 5,
            }) +
            path(circle(0, -86, 10), '#ffe27a', { stroke: '#3a1f0e', width: 4 }) +
            crown(['#2f8a3f', '#4fb045', '#8ad65a'], 7),
        ),
        flat(
          path(
            circle(at(0.42, 0.5).x, at(0.42, 0.5).y, 76, 20),
            sheet.linear(['#c8fff0', '#4ac8d0', '#1a8aa8'], { angle: 90 }),
            { stroke: '#3c8034', width: 5 },
          ),
        ),
        put(-0.55, 0.36, mushroom(sheet, 0, 0, 84, { colour: '#ef4a34', turn: -6 })),
        put(-0.36, 0.58, mushroom(sheet, 0, 0, 54, { colour: '#23c4c0', glow: '#5cfff0' })),
        put(0.82, 0.2, mushroom(sheet, 0, 0, 58, { colour: '#ef4a34', turn: 8 })),
        put(-0.1, 0.8, flower(sheet, 0, 0, 11, '#ff8fc0') + flower(sheet, 22, -6, 8, '#fff1c9')),
        put(-0.75, 0.1, flower(sheet, 0, 0, 10, '#8fd0ff')),
      ];
    },
    { seed: 1 },
  );

/**
 * The parts return SVG markup as strings, and pieces joined with + paint over those before them.
 * Where a part takes a seed it passes it on or derives colours and turns from it, so variation
 * between copies comes from the caller's number.
 */
export const forest: Theme = {
  walls: { colour: '#8a5a34', joint: 'trunk', gap: '#2a1a10' },
  beams: { material: 'wood', colour: '#9a6a3c', joint: 'planks', surface: { bevel: 7 } },
  trim: '#e8b040',
  field: '#10261f',
  edge: '#1b120c',
  accent: '#ffd166',
  emblem,
  // An odd seed gives the pink flower and an even one the blue, turned by 20 for each step: seed 3
  // gives pink at 60. The small cream flower is the same for every seed.
  corner: (sheet, seed) =>
    spray(sheet, 36, 36, 50, LEAVES, { count: 18, seed }) +
    flower(sheet, 38, 34, 15, seed % 2 ? '#ff8fc0' : '#8fd0ff', { turn: seed * 20 }) +
    flower(sheet, 62, 24, 10, '#fff1c9', { heart: '#ffb02e', turn: 10 }),
  // The box goes to cap unchanged, so place and width are the caller's choice, while colour,
  // thickness and grain are fixed here.
  ledge: (sheet, box, seed) =>
    cap(sheet, box, {
      colour: '#5fae3e',
      thick: 15,
      seed,
      surface: { grain: 0.5, frequency: 0.14, octaves: 2 },
    }),
  // Positions are fixed numbers down a tall strip: the vine swings between about x 16 and 72 from
  // y 130 to 790, the lantern hangs at 880 and the mushrooms follow from 1110. Only the vine gets
  // the seed, so the lower half is the same on every pillar. The foot mushrooms go from large to
  // small, which keeps the little ones in front.
  pillar: (sheet, seed) =>
    vine(
      sheet,
      [
        [18, 130],
        [70, 250],
        [16, 390],
        [72, 530],
        [18, 660],
        [62, 790],
      ],
      { size: 36, width: 8, seed },
    ) +
    lantern(sheet, 40, 880, 40, { cord: 84 }) +
    mushroom(sheet, 30, 1110, 66, { colour: '#23c4c0', turn: -10, glow: '#5cfff0' }) +
    mushroom(sheet, 68, 1140, 42, { colour: '#23c4c0', turn: 8 }) +
    mushroom(sheet, 44, 1430, 96, { turn: -4 }) +
    mushroom(sheet, 110, 1470, 64, { turn: 10 }) +
    mushroom(sheet, 152, 1480, 42, { turn: 14 }),
  // The range from 120 to 240 is centred on 180, so the leaves fan out to one side. Adding the
  // index to the seed keeps the five tufts of one call from being copies of each other.
  behind: (sheet, seed) =>
    [180, 470, 700, 930, 1250]
      .map((y, i) => spray(sheet, 10, y, 40, LEAVES, { count: 9, from: 120, to: 240, seed: seed + i }))
      .join(''),
  land: LAND,
  map,
  // No seed is taken, so every stone carries the same mushroom and flowers, kept near its two
  // ends.
  stone: (sheet) =>
    mushroom(sheet, 36, 66, 26, { colour: '#ef4a34', turn: -10 }) +
    flower(sheet, 216, 66, 8, '#ff8fc0') +
    flower(sheet, 200, 76, 6, '#fff1c9', { heart: '#ffb02e' }),
  logo: {
    material: 'wood',
    colour: '#e39a48',
    side: '#5d3214',
    gem: '#00a85a',
    surface: { grain: 0.22 },
    // The two sprays mirror each other: 150 to 330 on the left becomes 210 to 390 on the right.
    // The right one runs past 360 so that from stays below to.
    front: (sheet) =>
      spray(sheet, 92, 52, 42, LEAVES, { count: 10, from: 150, to: 330 }) +
      spray(sheet, 1310, 54, 42, LEAVES, { count: 10, from: 210, to: 390, seed: 4 }) +
      flower(sheet, 96, 54, 17, '#ff8fc0') +
      flower(sheet, 1306, 56, 15, '#fff1c9', { heart: '#ffb02e' }),
  },
  backdrop: forestBackdrop,
};
