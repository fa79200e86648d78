/** The last camp: a watch fire behind the palisade while the storm comes over the mountains. */
import { shade } from '../colour';
import { type Backdrop, glow, massif, things, vapour } from '../painter/scene';
import { circle, crack, polygon } from '../shapes';
import { group, path } from '../svg';
import { fir, grass, many } from './plants';
import { boulder, fire, ground, lamp, pyramid } from './structures';

/**
 * Shared by the palisade and the watchtower, so that they look built of one timber.
 */
const WOOD = '#38281f';

/**
 * 74 stakes at 27 apart run from -20 to 1951 and so cover the stage with a little over at both
 * ends. Each is 24 wide at the foot, which leaves chinks of 3.
 */
const stakes = (y: number, h: number) =>
  many(74, 3, (next, i) => {
    // With `h` at 160 the tips stand 120 to 176 high. The lean moves the top by up to 8 and leaves
    // the foot in place, so the spacing on the ground stays even.
    const [x, top, lean] = [i * 27 - 20, y - h * (0.75 + next() * 0.35), next() * 16 - 8];
    return path(
      polygon([
        [x, y],
        [x + lean, top + 30],
        [x + lean + 11, top],
        [x + lean + 23, top + 30],
        [x + 24, y],
      ]),
      shade(WOOD, next() * 0.08 - 0.05),
    );
  });

/**
 * Drawn around its foot at the origin. Between the parapet at -375 and the eaves at -432 is the
 * opening for the fire: with the foot at 950, the flame at 574 starts just at the parapet. The
 * platform and roof come after the struts and cover them.
 */
const watchtower = (x: number, y: number) =>
  group(
    [
      path('M-62 0L-42-440M62 0L42-440M-58-60L52-200L-46-330M58-60L-52-200L46-330', 'none', {
        stroke: WOOD,
        width: 12,
      }),
      path('M-68-375h136v52h-136ZM-88-432L0-510L88-432Z', WOOD),
    ],
    { x, y },
  );

/**
 * The height follows from the width at 0.66. The bright flap is laid over the pyramid and must
 * stay inside it, so it scales with the same width.
 */
const tent = (x: number, y: number, w: number) =>
  pyramid(x, y, w, w * 0.66, '#6a5438', '#3c3028') +
  path(
    polygon([
      [x - w * 0.14, y],
      [x - w * 0.02, y - w * 0.42],
      [x + w * 0.1, y],
    ]),
    '#e89438',
  );

/**
 * A trunk falls 370 with two thinner branches. They start 110 and 170 down, close to the straight
 * line of the trunk, so that they seem to split off from it. Three seeds in a row keep the cracks
 * from having the same shape.
 */
const lightning = (x: number, y: number, seed: number) =>
  path(crack(x, y, x + 40, y + 370, seed, { steps: 16, rough: 0.06 }), 'none', {
    stroke: '#d8e8ff',
    width: 4,
  }) +
  path(
    crack(x + 10, y + 110, x - 100, y + 270, seed + 1, { steps: 9, rough: 0.09 }) +
      crack(x + 20, y + 170, x + 130, y + 290, seed + 2, { steps: 8, rough: 0.09 }),
    'none',
    { stroke: '#88a8e8', width: 2.5 },
  );

/**
 * The bolt is listed between two banks of cloud, so the nearer bank can hide its upper end. The
 * watch fire is made of parts that have to move together: the seven stones from x 450 to 564, the
 * lamp and flame at 505, and the sparks from 470 to 560. The rain starts as far right as 2000
 * because its strokes slant to the left.
 */
export const survivalBackdrop: Backdrop = (sheet) => ({
  sky: ['#0a1020', '#1c2c48', '#44607c', '#4a6078', '#141c28'],
  light: { x: 440, y: 290, colour: '#84a4dc', reach: 400 },
  dusk: '#04060e',
  layers: [
    vapour(
      { lit: '#90a8d0', shade: '#18223a', stretch: 2.6, size: 100, seed: 8 },
      [1400, 360, 620, 120],
      [200, 400, 420, 70],
    ),
    glow(lightning(430, 200, 5), 0.9),
    vapour(
      { lit: '#b0c8f0', shade: '#0c1224', stretch: 1.7, size: 140 },
      [420, 90, 620, 190],
      [1400, 90, 720, 220],
    ),
    massif('peaks', {
      foot: 760,
      summits: [
        [130, 300, 340],
        [520, 280, 360],
        [980, 300, 380],
        [1380, 370, 380],
        [1800, 300, 340],
      ],
      lit: '#9cb4d8',
      shade: '#141e38',
      depth: 0.34,
      mist: [620, 790],
      seed: 6,
    }),
    things(
      { depth: 0.42, mist: [720, 880], rim: 0.3, grain: 0.1 },
      many(64, 2, (next, i) => fir(i * 31, 840, 110 + next() * 110, '#0a1820')),
    ),
    things(
      { depth: 0.14, rough: 3, rim: 0.4, grain: 0.2 },
      fir(280, 940, 520, '#08141a'),
      fir(630, 930, 380, '#08141a'),
      fir(1290, 930, 360, '#08141a'),
      fir(1560, 930, 520, '#08141a'),
    ),
    things(
      { depth: 0.05, rough: 3, bevel: 6, grain: 0.7, fibre: 6, rim: 0.6 },
      watchtower(1410, 950),
      stakes(970, 160),
    ),
    things(
      { depth: 0, rough: 3, rim: 0.3, grain: 0.5 },
      ground(966, 6, '#201c16'),
      tent(340, 1020, 240),
      tent(1400, 1040, 220),
      many(7, 2, (next, i) => boulder(450 + i * 19, 1030 + next() * 8, 14, '#3c3028')),
      grass(1080, 60, '#0c140e'),
    ),
    glow(
      [
        lamp(sheet, 505, 970, 300, 220, '#ff7a20', 0.6),
        lamp(sheet, 1410, 550, 110, 100, '#ff8a28', 0.6),
        lamp(sheet, 1400, 1010, 170, 110, '#ff7a20', 0.3),
        fire(sheet, 505, 1024, 130),
        fire(sheet, 1410, 574, 46),
        many(22, 4, (next) => path(circle(470 + next() * 90, 740 + next() * 190, 3), '#ff9838')),
      ],
      0.6,
      4,
    ),
    glow(
      many(260, 7, (next) =>
        path(`M${Math.round(next() * 2000)} ${Math.round(next() * 1040)}l-18 56`, 'none', {
          stroke: '#a8c0e8',
          opacity: next() * 0.2,
        }),
      ),
      0,
    ),
  ],
});
