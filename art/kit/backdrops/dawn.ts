/** The morning after the last battle, seen from above the clouds. The ending's first page stands before it. */
import { type Backdrop, glow, massif, rays, things, vapour } from '../painter/scene';
import { fir, many, specks } from './plants';
import { birds } from './structures';

/**
 * The middle is kept open for the light at 960, 400. The near peaks stand at 90 and 1850, and the
 * firs step inwards by 52 from both edges, to 312 and 1608, getting lower on the way: on the left
 * from 360 to 108, plus up to 50 at random. The rays come after the far peaks but before the lower
 * clouds and near peaks, so those stand in front of them. Keep that order when adding a layer.
 */
export const dawnBackdrop: Backdrop = () => ({
  sky: ['#1c2c7c', '#6a58b8', '#f890a0', '#ffc878', '#a85c8c'],
  light: { x: 960, y: 400, colour: '#fff0b0', reach: 520, disc: 70 },
  dusk: '#2a1444',
  layers: [
    vapour(
      { lit: '#ffe0b8', shade: '#8a5ca8', stretch: 4, size: 70, opacity: 0.9 },
      [330, 190, 520, 110],
      [1600, 240, 520, 120],
      [960, 40, 700, 60],
    ),
    massif('peaks', {
      foot: 720,
      summits: [
        [480, 270, 380],
        [900, 170, 340],
        [1420, 290, 400],
      ],
      lit: '#ffb898',
      shade: '#5a3c90',
      cover: '#fff0e0',
      depth: 0.45,
      mist: [560, 740],
    }),
    rays(0.55),
    vapour({ lit: '#fff0d0', shade: '#b070b0', stretch: 2.5, size: 80, seed: 3 }, [960, 780, 1300, 130]),
    massif('peaks', {
      foot: 1000,
      summits: [
        [90, 660, 440],
        [1850, 700, 460],
      ],
      lit: '#f8a888',
      shade: '#38286c',
      cover: '#fff0e8',
      depth: 0.1,
      mist: [780, 1040],
      seed: 3,
    }),
    vapour({ lit: '#ffd8c0', shade: '#7a4c9c', stretch: 2, size: 100, seed: 7 }, [960, 1030, 1300, 130]),
    things(
      { depth: 0.04, rough: 3, grain: 0.2, rim: 0.7 },
      many(7, 4, (next, i) => fir(i * 52, 1110, 360 - i * 42 + next() * 50, '#1c1838')),
      many(7, 9, (next, i) => fir(1920 - i * 52, 1110, 380 - i * 44 + next() * 50, '#1c1838')),
      birds(90, 190, 5, '#3a2454'),
    ),
    glow(specks(120, '#ffe8a0', 4.5)),
  ],
});
