/** Evening over the dunes: pyramids in the haze, a caravan on its way to the palms. */
import { type Backdrop, massif, rays, things, vapour } from '../painter/scene';
import { group, path } from '../svg';
import { fern, many, palm } from './plants';
import { birds, pyramid } from './structures';

/**
 * The feet are at y = 0, so the y of the group is the ground under the animal. It faces right,
 * with its head at x = 40. The second outline, from -48 up to -66, is the rider or load on the
 * hump.
 */
const CAMEL =
  'M-26 0l2-26q-4-14 8-18q8-16 18-2q10 2 14 8q8-2 8-18l14 2l2 6l-9 1q-1 20-15 24l2 23h-5l-5-21h-22l-7 21ZM-12-48l2-18h8l3 18Z';

/**
 * The caravan comes between two layers of dunes: after the one with its foot at 740, before the
 * one at 960, which may rise in front of it. Its four camels are 62 apart and each stands 4 lower
 * than the last, so the line slopes gently down to the right, towards the two palms at 1330 and
 * 1500. The rays follow the pyramids and precede the dunes, so they fall across the first and not
 * the second.
 */
export const desertBackdrop: Backdrop = () => ({
  sky: ['#1c3a78', '#7a6aa4', '#f09a70', '#f8b060', '#b05a34'],
  light: { x: 390, y: 400, colour: '#ffe6a0', reach: 400, disc: 62 },
  dusk: '#24102a',
  layers: [
    vapour(
      { lit: '#ffd8a0', shade: '#8a5488', stretch: 4, size: 70, opacity: 0.9 },
      [560, 190, 520, 90],
      [1450, 270, 520, 110],
      [200, 320, 300, 40],
      [1000, 60, 700, 60],
    ),
    massif('mesas', {
      foot: 620,
      summits: [
        [130, 210, 300],
        [800, 160, 340],
        [1180, 130, 260],
        [1760, 240, 340],
      ],
      lit: '#ffb070',
      shade: '#6a3c70',
      depth: 0.55,
      mist: [540, 660],
    }),
    things(
      { depth: 0.22, mist: [540, 760], rough: 2, fibre: 0.25, grain: 0.5, bevel: 4, rim: 0.6 },
      pyramid(545, 670, 400, 250, '#f8b464', '#6a3a54'),
      pyramid(350, 670, 210, 120, '#f8b464', '#6a3a54'),
      pyramid(1420, 690, 560, 350, '#f8ac5c', '#5a3050'),
    ),
    rays(0.3),
    massif('dunes', {
      foot: 740,
      summits: [
        [200, 40, 500],
        [1100, 50, 600],
      ],
      lit: '#ffcc7a',
      shade: '#94485a',
      depth: 0.28,
      seed: 2,
    }),
    things(
      { depth: 0.12, grain: 0, rim: 0.2 },
      many(4, 1, (_, i) => group(path(CAMEL, '#3a1a28'), { x: 350 + i * 62, y: 765 + i * 4, scale: 0.85 })),
    ),
    massif('dunes', {
      foot: 960,
      summits: [
        [520, 110, 460],
        [1500, 150, 520],
      ],
      lit: '#ffb85a',
      shade: '#70324a',
      depth: 0.06,
      seed: 5,
    }),
    massif('dunes', {
      foot: 1130,
      summits: [
        [200, 130, 520],
        [1300, 100, 500],
      ],
      lit: '#e08a3c',
      shade: '#46203a',
      depth: 0,
      seed: 9,
    }),
    things(
      { depth: 0.02, grain: 0.4, fibre: 0.4, rim: 0.6, bevel: 6 },
      palm(1500, 1090, 360, -60, '#3a2024', '#1c3028'),
      palm(1330, 1090, 200, 30, '#3a2024', '#1c3028'),
      palm(250, 1100, 290, 60, '#3a2024', '#1c3028'),
      fern(580, 1100, 150, '#24281f'),
      birds(400, 230, 4, '#4a2a44'),
    ),
  ],
});
