/** Polar night: northern lights over snowy peaks and a still lake. */
import { type Backdrop, glow, massif, things, water } from '../painter/scene';
import { path, type Sheet } from '../svg';
import { fir, many, specks } from './plants';
import { box, lamp, shards } from './structures';

/** A curtain of light that hangs along a winding hem. */
function aurora(sheet: Sheet, y: number, phase: number, hem: string, top: string) {
  // Each stop is place, colour and opacity. Both ends fade to nothing and the strongest stop,
  // 0.42, sits at 0.88, close to the hem, so the curtain is bright below and dissolves upwards.
  const ray = sheet.linear(
    [
      [0, top, 0],
      [0.45, top, 0.14],
      [0.88, hem, 0.42],
      [1, hem, 0],
    ],
    { angle: 90 },
  );
  // The height of the curtain is also its seed, so the two curtains get different chance numbers.
  return many(420, y, (next, i) => {
    // The sine changes by at most 3.3 from one ray to the next, so the steps stay between 1.5 and
    // 8.1. That is less than the ray's width of 10: no gaps open, and where steps are short the
    // rays pile up into brighter folds.
    const x = i * 4.8 - 50 + Math.sin(i * 0.06 + phase) * 55;
    // Heights run from 110 to 350. The box starts at the hem minus `h`, so a taller ray grows
    // upwards and the lower edge stays on the wave. The cosine in that wave shares its angle with
    // the sine in `x`, which makes the hem swing in loops.
    const h = 170 + next() * 120 + Math.sin(i * 0.11) * 60;
    return path(
      box(x, y + Math.sin(i * 0.024 + phase) * 100 + Math.cos(i * 0.06 + phase) * 34 - h, 10, h),
      ray,
      { opacity: 0.3 + next() * 0.7 },
    );
  });
}

/**
 * The stars come before the peaks, which can then cover those that fall low. In the row of firs
 * the chance part and the sine keep the size between 6 and 116, so it never turns negative; these
 * pass no snow colour, unlike the three large ones in front. The lamps share x 520 and 1380 with
 * the shards, so that the light seems to come out of them: move both together.
 */
export const iceBackdrop: Backdrop = (sheet) => ({
  sky: ['#050c2c', '#0e2a60', '#2a68a0', '#78bcdc', '#2a5a94'],
  light: { x: 335, y: 420, colour: '#b8e4ff', reach: 230, disc: 34 },
  dusk: '#030a22',
  layers: [
    glow(specks(260, '#dcecff', 3, 0, 560), 0),
    glow(
      [aurora(sheet, 300, 2.4, '#38ffa8', '#7a4cff'), aurora(sheet, 190, 5.2, '#30d8e0', '#d04cff')],
      0.45,
    ),
    massif('peaks', {
      foot: 720,
      summits: [
        [100, 260, 360],
        [820, 330, 400],
        [1150, 280, 340],
        [1750, 340, 400],
      ],
      lit: '#7aa4d0',
      shade: '#1c3468',
      cover: '#e8f6ff',
      depth: 0.5,
      mist: [600, 760],
    }),
    massif('peaks', {
      foot: 790,
      summits: [
        [500, 450, 380],
        [1410, 500, 420],
      ],
      lit: '#9cc4ec',
      shade: '#16285c',
      cover: '#f4fcff',
      depth: 0.12,
      mist: [640, 860],
      seed: 3,
    }),
    things(
      { depth: 0.36, mist: [760, 900], rim: 0.25, grain: 0.1 },
      many(110, 4, (next, i) => fir(i * 18, 828, 36 + next() * 50 + 30 * Math.sin(i * 0.2), '#0c2850')),
    ),
    water(824, '#0e3468'),
    massif('hills', {
      foot: 1110,
      summits: [
        [260, 160, 460],
        [1540, 170, 480],
      ],
      lit: '#d8f0ff',
      shade: '#3458a0',
      depth: 0,
    }),
    things(
      { depth: 0.03, rough: 4, rim: 0.4, grain: 0.3 },
      fir(262, 1020, 500, '#0a2238', '#a8ccf0'),
      fir(1510, 1020, 520, '#0a2238', '#a8ccf0'),
      fir(340, 1030, 230, '#0a2238', '#a8ccf0'),
    ),
    things(
      { depth: 0, grain: 0.2, bevel: 4, rim: 0.6 },
      shards(sheet, 520, 1090, 210, '#6ad4ff'),
      shards(sheet, 1380, 1090, 250, '#6ad4ff'),
    ),
    glow(
      [
        specks(150, '#c8e0f4', 4.5),
        lamp(sheet, 520, 1000, 170, 130, '#40c8ff', 0.3),
        lamp(sheet, 1380, 990, 170, 150, '#40c8ff', 0.3),
      ],
      0.3,
    ),
  ],
});
