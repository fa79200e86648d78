/** An eruption by night: the mountain lights its own smoke, and its rivers reach the plain. */
import { type Backdrop, glow, lava, massif, things, vapour } from '../painter/scene';
import { path } from '../svg';
import { many, ribbon, specks } from './plants';
import { crag, lamp } from './structures';

/** Glowing stones on their way out of the crater. */
const fountain = (x: number, y: number, size: number) =>
  many(46, x, (next) => {
    // Each stone shows one piece of its flight. It starts at 0.6 at the latest and lasts 0.26, so
    // it ends by 0.86 of the way. The draws for drift, rise and start come before the one for the
    // colour.
    const [drift, rise, from] = [(next() - 0.5) * size * 1.3, size * (0.6 + next() * 2), next() * 0.6];
    // The height is rise * 1.6 * t(1 - 0.85t), which is greatest near t = 0.59 at about 0.47 of
    // the rise and then falls. With a size of 210 the highest stones reach about 257 above the
    // crater. The ribbon widens along the path, which gives a thin tail and a thick head.
    const at = (t: number) => [x + drift * t, y - rise * t * (1 - t * 0.85) * 1.6];
    return path(
      ribbon(
        (t) => at(from + t * 0.26),
        (t) => 1 + t * size * 0.026,
        6,
      ),
      next() < 0.4 ? '#ffc850' : '#f06414',
    );
  });

/**
 * The far cone comes before the glow and the near cone after it, so the near crater's rim covers
 * the foot of its own fountain. Craters follow from foot minus height: 800 - 410 = 390 and 780 -
 * 270 = 510. The light, lamp, fountains and first smoke are set around these and have to move with
 * them.
 */
export const volcanoBackdrop: Backdrop = (sheet) => ({
  sky: ['#120818', '#3a1226', '#8a2820', '#c8501e', '#4a1414'],
  light: { x: 445, y: 370, colour: '#ff9a3c', reach: 330 },
  dusk: '#0c0308',
  layers: [
    vapour(
      { lit: '#c04a28', shade: '#200c1c', stretch: 2.4, seed: 4 },
      [1400, 130, 700, 190],
      [100, 120, 400, 160],
      [1300, 400, 500, 50],
    ),
    massif('peaks', {
      foot: 740,
      summits: [
        [60, 260, 340],
        [900, 280, 380],
        [1200, 230, 300],
        [1750, 330, 380],
      ],
      lit: '#c8502c',
      shade: '#2a1024',
      depth: 0.5,
      mist: [620, 780],
    }),
    vapour(
      { lit: '#ff8a3c', shade: '#24101c', size: 80 },
      [445, 350, 66, 90],
      [470, 240, 130, 110],
      [530, 110, 240, 130],
      [760, 30, 380, 120],
      [1405, 470, 36, 70],
      [1450, 370, 80, 80],
    ),
    massif('volcano', {
      foot: 780,
      summits: [[1400, 270, 400]],
      lit: '#a04430',
      shade: '#240e1e',
      depth: 0.28,
      mist: [700, 880],
      seed: 5,
    }),
    glow(
      [lamp(sheet, 445, 370, 130, 190, '#ff8a20', 0.9), fountain(445, 400, 210), fountain(1400, 520, 80)],
      0.8,
    ),
    massif('volcano', {
      foot: 800,
      summits: [[445, 410, 560]],
      lit: '#8a4038',
      shade: '#1c0c1a',
      depth: 0.05,
      mist: [760, 1000],
    }),
    lava(850, '#2a0e12'),
    vapour({ lit: '#ff7a2a', stretch: 4, size: 60, opacity: 0.6 }, [960, 850, 1300, 50]),
    things(
      { depth: 0, rough: 12, bevel: 16, grain: 0.9, fibre: 2 },
      [
        [230, 440, 220],
        [320, 220, 150],
        [610, 170, 190],
        [1300, 190, 170],
        [1510, 480, 200],
        [1440, 200, 130],
        [1740, 340, 300],
        [40, 340, 260],
      ].map(([x, size, width]) => crag(x, 1110, size, width, '#1c0c14')),
    ),
    glow(specks(170, '#ff9430', 4.5)),
  ],
});
