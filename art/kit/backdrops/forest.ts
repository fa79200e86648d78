/** Morning in the old forest: the sun breaks through the trunks, and a stag stands at the pond. */
import { type Backdrop, glow, rays, things, water } from '../painter/scene';
import { group, path } from '../svg';
import { branches, cap, fern, foliage, giant, grass, many, specks, strand } from './plants';
import { boulder, box, ground } from './structures';

/**
 * Each entry is x, y and size, and the list is read twice: the last `things` layer draws stalk and
 * cap, then `glow` lays a gradient on the same cap outline. Both must keep the same numbers or the
 * shine slips off the caps. The first, 96 in size, has a cap from x 297.2 to 402.8 with its rim at
 * y 923.2.
 */
const TOADSTOOLS = [
  [350, 1000, 96],
  [428, 1024, 58],
  [300, 1040, 48],
  [1420, 1010, 84],
  [1356, 1030, 50],
];

/**
 * The hooves are at y 0 and the head is at the upper right, near x 24 to 70 and y -142 to -119, so
 * placing and scaling keep the feet on the given point.
 */
const STAG =
  'M-52 0l2-34l-8-26q-4-22 8-30l-8-6q12-2 18 2q34 4 58-4q12-10 14-32l-8-12l12 4l10-2l24 14l-2 7l-18 1q2 34-14 56l-2 28l2 34h-7l-6-34l-3-20l-7 24l-2 30h-7l1-32l3-24q-22 2-40-6l-4 26l8 36h-7l-13-36l-3 4l-2 32Z';

/**
 * The antlers start at 40 and 45, -134, which lies on the head of `STAG`; a change to that outline
 * must move them too. `branches` takes its seed from the start point, so the five units between
 * them also give each antler its own forks.
 */
const stag = (x: number, y: number, colour: string) =>
  group(
    [
      path(STAG, colour),
      ...[-2.2, -1.3].map((turn, i) =>
        branches(40 + i * 5, -134, 78, 5, colour, { turn, forks: 2, thinning: 0.85 }),
      ),
    ],
    { x, y, scale: 1.15 },
  );

/**
 * Twelve clumps 175 apart reach x 1925 and so span the full width. Adding 99 keeps the seed above
 * zero for the highest row, where y is -40 and the seed 59. Smaller leaves come in greater number:
 * 140 a clump at size 26, but 65 at size 38.
 */
const crowns = (y: number, colour: string, leaf: number) =>
  many(12, y + 99, (next, i) => foliage(i * 175, y + next() * 130, 150, 70, colour, leaf));

/**
 * The layers run from the distant trunks to the ferns at the lower edge. The creepers pass a
 * negative size to `strand`, so the one of 260 hangs from y 60 down to 320.
 */
export const forestBackdrop: Backdrop = (sheet) => ({
  sky: ['#083c40', '#1c7c68', '#64bc78', '#3c9c7c', '#123f3c'],
  light: { x: 470, y: 350, colour: '#ffec98', reach: 400 },
  dusk: '#03161a',
  layers: [
    things(
      { depth: 0.72, mist: [560, 800], rough: 3, rim: 0.2 },
      many(24, 3, (next, i) =>
        giant(i * 84 + next() * 50, 790, 14 + next() * 14, '#17584e', next() * 90 - 45),
      ),
      crowns(130, '#17584e', 26),
    ),
    things(
      { depth: 0.36, mist: [640, 900], rough: 4, fibre: 6, rim: 0.5 },
      [90, 345, 600, 800, 1080, 1345, 1475, 1750].map((x, i) =>
        giant(x, 815, 34 + (i % 3) * 9, '#143e38', i % 2 ? -40 : 30),
      ),
      crowns(30, '#1c6a44', 28),
      many(16, 5, (next, i) => foliage(i * 128, 800 + next() * 14, 90, 34, '#1f7044', 20)),
    ),
    rays(0.6),
    things(
      { depth: 0.08, bevel: 5, grain: 0.3, rim: 0.3 },
      stag(455, 812, '#1c2014'),
      [395, 450, 510].map((x) => boulder(x, 838, 48, '#143420')),
    ),
    water(836, '#0a4a4c'),
    things(
      { depth: 0.05, rough: 5, bevel: 22, grain: 0.9, fibre: 7 },
      giant(262, 950, 124, '#3a3222', 20),
      giant(1530, 940, 136, '#3a3222', -70),
      giant(690, 900, 80, '#2a3024', 30),
    ),
    things(
      { depth: 0.08, grain: 0.2, rim: 1 },
      crowns(-40, '#14502c', 38),
      foliage(300, 170, 130, 60, '#2c7a30', 32),
      foliage(1390, 200, 130, 60, '#2c7a30', 32),
      [
        [345, 260],
        [545, 330],
        [580, 200],
        [1345, 440],
        [1385, 330],
      ].map(([x, size]) => strand(x, 60, -size, '#1f5c2a', 24)),
    ),
    rays(0.2),
    things(
      { depth: 0.03, rough: 5, grain: 0.6, rim: 0.5 },
      ground(1000, 22, '#0f3a1e'),
      boulder(560, 990, 70, '#2a4a30'),
      grass(1010, 70, '#17502a'),
    ),
    things(
      { depth: 0, grain: 0.1, rim: 0.45 },
      [120, 540, 760, 1290, 1520, 1800].map((x) => fern(x, 1090, 230, '#124424')),
      TOADSTOOLS.map(
        ([x, y, size]) =>
          path(box(x - size * 0.08, y - size * 0.85, size * 0.16, size), '#8ab8a0') +
          path(cap(x, y, size), '#0a4a58'),
      ),
    ),
    glow([
      ...TOADSTOOLS.map(([x, y, size]) =>
        path(cap(x, y, size), sheet.linear(['#08406c', '#189888'], { angle: 90 })),
      ),
      specks(130, '#e8ff7a', 5, 420, 1040),
    ]),
  ],
});
