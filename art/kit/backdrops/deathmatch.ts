/** The arena at sundown: light falls through the arches on the crowd, the banners and the sand. */
import { shade } from '../colour';
import { type Backdrop, glow, rays, things, vapour } from '../painter/scene';
import { circle } from '../shapes';
import { group, path, type Sheet } from '../svg';
import { many, ribbon, specks } from './plants';
import { arcade, box, fire, lamp, pillar } from './structures';

const STONE = '#4c3030';
/**
 * Shared by the layer with the pillars and bowls and by the glow with the flames, so that each
 * fire stays over its bowl.
 */
const BRAZIERS = [
  [440, 930],
  [1405, 930],
];

/** How far a tier has risen at this place: the ring bends towards us at both ends. */
const bend = (x: number) => ((x - 960) / 960) ** 2;

/**
 * One ring of arches, built bay by bay: each is straight, but moved and skewed to follow the
 * curve.
 */
const tier = (y: number, h: number, bays: number, rise: number, colour: string) =>
  many(bays, 1, (_, i) => {
    const bay = 1920 / bays;
    const x = (i + 0.5) * bay;
    // The derivative of y - rise * bend(x). In the front tier, with 12 bays and a rise of 44, the
    // first bay has its middle at 80, stands 37 higher than the centre and slopes by 0.084, down
    // towards the centre.
    const slope = (-2 * rise * (x - 960)) / 960 ** 2;
    // Each bay is a unit wider on both sides than its share, which covers the seams between
    // neighbours.
    return `<g transform="matrix(1 ${slope} 0 1 ${x} ${y - rise * bend(x)})">${arcade(-bay / 2 - 1, 0, 1, bay + 2, h, colour)}</g>`;
  });

const crowd = (y: number, r: number, rise: number) =>
  path(
    ribbon(
      (t) => [t * 1920, y + r * 7 - rise * bend(t * 1920)],
      () => r * 10,
    ),
    '#20101a',
  ) +
  many(Math.round(900 / r), y, (next, i) => {
    // The count, 900 / r, times this step of 2.14 r comes to about 1926, so a row fills the width
    // at any r. At r = 12 that is 75 figures, 25.68 apart.
    const x = (i + next() * 0.6) * r * 2.14;
    const top = y - rise * bend(x) + next() * r * 1.4;
    // The 5 is the number of coats and must change with the list. The calls of next() come in a
    // fixed order; one more among them changes every figure after it.
    const coat = ['#7a2028', '#2c3c6c', '#6a4a30', '#3c2028', '#2c1820'][Math.floor(next() * 5)];
    const arm = next() < 0.2 ? box(x + r, top - r * 2, r * 0.5, r * 4) : '';
    return (
      path(circle(x, top + r * 2.4, r * 1.3, r * 1.8), coat) + path(circle(x, top, r * 0.75) + arm, '#6a4034')
    );
  });

/**
 * The origin is the middle of the rod. Hung at y = -20, the rod is above the picture's edge and
 * only the cloth shows, down to 380 with its notch at 326.
 */
const banner = (sheet: Sheet, x: number, y: number, colour: string) =>
  group(
    [
      path(
        'M-46 0h92q10 190-2 400l-44-54l-44 54q-12-210-2-400Z',
        sheet.linear([colour, shade(colour, -0.14), shade(colour, 0.05), shade(colour, -0.16)], { angle: 0 }),
        { stroke: '#b88434', width: 5 },
      ),
      path('M-26 210l52 76M26 210l-52 76M-26 264l18 14M26 264l-18 14M-60 0h120', 'none', {
        stroke: '#e8b858',
        width: 8,
      }),
    ],
    { x, y },
  );

/**
 * The rise shrinks from 150 at the back through the rows of the crowd to 44 at the front tier, so
 * the ring flattens towards the sand. A new row needs a rise between those of its neighbours.
 */
export const deathmatchBackdrop: Backdrop = (sheet) => ({
  sky: ['#1c1038', '#8a2c44', '#f08040', '#a04430', '#40181c'],
  light: { x: 480, y: 330, colour: '#ffd088', reach: 380, disc: 46 },
  dusk: '#10060e',
  layers: [
    vapour(
      { lit: '#ffa060', shade: '#3c1838', stretch: 3, size: 90 },
      [500, 90, 560, 110],
      [1400, 120, 600, 140],
    ),
    things(
      { depth: 0.16, rough: 3, bevel: 6, grain: 0.7 },
      tier(440, 130, 22, 150, STONE),
      tier(590, 152, 14, 130, shade(STONE, -0.05)),
    ),
    things(
      { depth: 0.15, bevel: 4, grain: 0.1, rim: 0.4 },
      many(4, 1, (_, i) => crowd(580 + i * 26, 7 + i * 0.5, 126 - i * 10)),
    ),
    things(
      { depth: 0.04, bevel: 4, grain: 0.1, rim: 0.4 },
      many(3, 1, (_, i) => crowd(690 + i * 32, 10 + i, 84 - i * 10)),
    ),
    things({ depth: 0.08, rough: 3, bevel: 5, grain: 0.8 }, tier(900, 120, 12, 44, STONE)),
    things(
      { depth: 0.1, rough: 3, grain: 0.45, fibre: 0.2, rim: 0 },
      path('M0 852Q960 940 1920 852V1080H0Z', sheet.linear(['#b87c48', '#5a3024'], { angle: 90 })),
    ),
    rays(0.55),
    things(
      { depth: 0, rough: 2, bevel: 7, grain: 0.35, fibre: 5, rim: 0.6 },
      banner(sheet, 335, -20, '#a81828'),
      banner(sheet, 1405, -20, '#2040a0'),
      BRAZIERS.map(
        ([x, y]) =>
          pillar(sheet, x, 1090, 1070 - y, 52, '#34222a') +
          path(`M${x - 66} ${y - 30}h132q-10 46-66 46t-66-46Z`, '#2a1a1c'),
      ),
    ),
    glow(
      [
        ...BRAZIERS.map(
          ([x, y]) => lamp(sheet, x, y - 60, 220, 200, '#ff7a20', 0.4) + fire(sheet, x, y - 28, 160),
        ),
        specks(110, '#ffa040', 4),
      ],
      0.7,
      5,
    ),
  ],
});
