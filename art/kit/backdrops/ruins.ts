/** A lost city at sunrise: a stepped temple in the mist, seen between overgrown columns. */
import { shade } from '../colour';
import { type Backdrop, glow, massif, rays, things, vapour, water } from '../painter/scene';
import { polygon } from '../shapes';
import { group, path } from '../svg';
import { fern, foliage, grass, many, palm, specks, strand } from './plants';
import { arcade, archway, birds, box, ground, pillar, ziggurat } from './structures';

/**
 * The near stonework shares this tone: the columns at 280 and 1800 and the two fallen lintels take
 * it at -0.1, the column at 100 at -0.14, and the others as it stands. Change it here and the
 * foreground shifts together, while the temple and the far arcades keep their own colours.
 */
const STONE = '#665c44';

/**
 * Layers are listed from the sky to the foreground, and many numbers depend on each other. The
 * lintels end at y 158 because a column of foot 1010, height 830 and width 92 has its capital top
 * at 1010 - 830 - 23 = 157. The green doorway with its sill at 486 fits the shrine, which for a
 * temple of foot 750 and height 350 spans about 422 to 487. The upper arcade stands at 570, the
 * top of the lower one (830 - 260), and starts one bay of 104 further in. Move one of a pair and
 * the other has to follow.
 */
export const ruinsBackdrop: Backdrop = (sheet) => ({
  sky: ['#143c68', '#3c8ca8', '#f0c880', '#68a478', '#1c4434'],
  light: { x: 400, y: 300, colour: '#ffe8a8', reach: 330, disc: 44 },
  dusk: '#08161a',
  layers: [
    vapour(
      { lit: '#fff0c0', shade: '#56788c', stretch: 2.6, size: 90, opacity: 0.9 },
      [700, 150, 420, 90],
      [1450, 230, 420, 130],
      [100, 200, 260, 70],
    ),
    massif('peaks', {
      foot: 690,
      summits: [
        [140, 330, 340],
        [700, 330, 340],
        [1100, 280, 340],
        [1420, 400, 320],
        [1800, 330, 340],
      ],
      lit: '#c8c490',
      shade: '#28505c',
      depth: 0.5,
      mist: [520, 700],
      seed: 7,
    }),
    things(
      { depth: 0.06, mist: [680, 1040], rough: 3, bevel: 4, grain: 0.6 },
      ziggurat(470, 750, 460, 350, '#44402e'),
      foliage(470, 772, 270, 42, '#28502f', 22),
      arcade(1150, 830, 6, 104, 260, '#4c4834'),
      arcade(1254, 570, 3, 69, 110, '#4c4834'),
      foliage(1400, 456, 60, 16, '#3a6438', 18),
    ),
    glow(path(archway(468, 486, 24, 44), '#10b888'), 0.7),
    things(
      { depth: 0.14, mist: [780, 1040], grain: 0.2, rim: 0.6 },
      many(22, 8, (next, i) => foliage(i * 92, 790 + next() * 30, 80, 44, '#28583a', 20)),
      palm(610, 800, 190, -20, '#30402c', '#28583a'),
    ),
    water(850, '#14443c'),
    things(
      { depth: 0.06, rough: 5, bevel: 12, grain: 0.8 },
      pillar(sheet, 280, 1010, 830, 92, shade(STONE, -0.1)),
      pillar(sheet, 100, 1010, 830, 92, shade(STONE, -0.14)),
      pillar(sheet, 1800, 1010, 830, 96, shade(STONE, -0.1)),
      pillar(sheet, 575, 1000, 270, 70, STONE, true),
      pillar(sheet, 1520, 1010, 830, 96, STONE),
      pillar(sheet, 1345, 990, 230, 64, STONE, true),
      path(
        polygon([
          [60, 70],
          [430, 74],
          [470, 110],
          [420, 158],
          [60, 158],
        ]) +
          polygon([
            [1340, 158],
            [1370, 100],
            [1350, 72],
            [1860, 66],
            [1860, 158],
          ]),
        shade(STONE, -0.1),
      ),
    ),
    things(
      { depth: 0.04, grain: 0.1, rim: 0.7 },
      foliage(300, 76, 170, 36, '#2c6030'),
      foliage(1480, 70, 170, 40, '#2c6030'),
      [
        [300, 520],
        [360, 220],
        [415, 110],
        [1375, 130],
        [1420, 150],
        [1490, 560],
      ].map(([x, size]) => strand(x, 110, -size, '#2c6030', 26)),
    ),
    rays(0.25),
    things(
      { depth: 0, rough: 4, grain: 0.6, rim: 0.5 },
      ground(1020, 14, '#16301e'),
      group(path(box(-70, -40, 140, 80), '#54543e'), { x: 440, y: 1010, turn: -12 }),
      grass(1040, 70, '#1c4222'),
      [280, 620, 1310, 1500].map((x) => fern(x, 1090, 190, '#1a4424')),
    ),
    things({ depth: 0.3, grain: 0, rim: 0 }, birds(420, 210, 5, '#28403c')),
    glow(specks(70, '#b0f0a0', 4, 500)),
  ],
});
