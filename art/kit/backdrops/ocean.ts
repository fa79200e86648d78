/** On the reef: sunlight falls from the surface past a whale and a wreck. */
import { shade } from '../colour';
import { type Backdrop, glow, massif, rays, things, vapour } from '../painter/scene';
import { group, path } from '../svg';
import { branches, many, specks, strand } from './plants';
import { boulder, ground, lamp } from './structures';

/**
 * The origin lies inside the body, with the head at x -170 and the fluke out to 196, so `turn`
 * tilts the whale about its own middle.
 */
const WHALE =
  'M-170 0q6-40 90-42q110 0 190 34q26 4 40-12q14-22 40-22q-8 26-24 38q22 8 30 30q-34-2-52-18q-30 6-70 18q-50 18-104 18q14 34 44 54q-58-10-84-56q-90-6-100-42Z';
/**
 * Hull, masts, yards, bowsprit and sail are closed pieces of a single path and take one colour.
 * Each starts with an absolute `M`, so one can be changed without shifting the rest. The keel is
 * at y 26.
 */
const WRECK =
  'M-190-90l60 10q110 24 230 0v-44h80l-24 150h-280ZM-40-70v-300h11v300ZM70-70v-210h9v210ZM-120-290h170v8h-170ZM-105-200h140v8h-140ZM20-230h110v7h-110ZM-190-90l-70-44l4-6l84 46ZM-112-284h154l-14 62l-26-26l-22 44l-30-36l-44 22Z';
/**
 * The nose is at x -16 and the tail at 21, 37 units in all; at a shoal scale of 0.6 that makes
 * fish of about 16 to 27.
 */
const FISH = 'M-16 0q14-14 28-2l9-7v18l-9-7q-14 12-28-2Z';
/**
 * x and y give the foot. The boughs and the lamps both read this list, so each coral is lit in its
 * own colour: the first, 270 high, has its lamp half way up, at y 825.
 */
const CORALS: [x: number, y: number, size: number, colour: string][] = [
  [320, 960, 270, '#f0547c'],
  [430, 1030, 200, '#ff9440'],
  [560, 1050, 230, '#a85ce8'],
  [1350, 1040, 220, '#ff8a4c'],
  [1460, 980, 280, '#e84c9c'],
  [140, 940, 220, '#a85ce8'],
  [1720, 960, 240, '#ff9440'],
];

/**
 * The x of a shoal is also its seed, so moving it sideways reshuffles the fish as well.
 */
const shoal = (x: number, y: number, count: number, scale: number, colour: string) =>
  many(count, x, (next, i) => {
    // `t` runs along the shoal and stays below 1. The fish follow a sine wave, and their turn uses
    // the cosine of the same angle, which is that wave's slope: 36 at the start, 0 at the crest
    // near t 0.39. Change both together, or the fish no longer lie along their path.
    const t = i / count;
    return group(path(FISH, colour), {
      x: x + t * 300 + next() * 40,
      y: y + Math.sin(t * 4) * 70 + next() * 80,
      turn: Math.cos(t * 4) * 36,
      scale: scale * (0.7 + next() * 0.5),
    });
  });

/**
 * The light is at y -50, above the picture, so the rays come from beyond the surface. A coral is
 * three boughs whose feet differ by one unit in x. That shift is not for looks: `branches` takes
 * its seed from the foot, and with equal feet all three would use the same chance numbers. Their
 * tones go from -0.18 to -0.04, so the later boughs are lighter. The 20 added to y sinks the feet.
 */
export const oceanBackdrop: Backdrop = (sheet) => ({
  sky: ['#28b8cc', '#0e86b4', '#0a5c98', '#0a4480', '#06285a'],
  light: { x: 440, y: -50, colour: '#d8fff0', reach: 560 },
  dusk: '#02102c',
  layers: [
    vapour({ lit: '#a0f0e8', size: 26, stretch: 4, opacity: 0.8 }, [700, 0, 1400, 130]),
    massif('mesas', {
      foot: 820,
      summits: [
        [120, 460, 420],
        [760, 300, 380],
        [1200, 360, 340],
        [1750, 520, 460],
      ],
      lit: '#58d0d0',
      shade: '#062c5c',
      depth: 0.66,
      mist: [600, 860],
    }),
    things(
      { depth: 0.22, grain: 0.15, bevel: 16, rim: 0.6 },
      group(path(WHALE, '#06305c'), { x: 450, y: 340, turn: 14, scale: 0.85 }),
      group(path(WRECK, '#082440'), { x: 1430, y: 720, turn: -13, scale: 1.05 }),
      shoal(1230, 200, 60, 0.6, '#06305c'),
    ),
    massif('hills', {
      foot: 920,
      summits: [
        [260, 190, 360],
        [1480, 150, 420],
      ],
      lit: '#58c8bc',
      shade: '#08305c',
      depth: 0.34,
      seed: 4,
    }),
    things(
      { depth: 0.3, rim: 0.5, grain: 0.1 },
      [
        [250, 640],
        [300, 470],
        [590, 420],
        [640, 600],
        [1240, 520],
        [1580, 700],
        [60, 700],
        [1850, 640],
      ].map(([x, size]) => strand(x, 980, size, '#0a5a48', 52)),
    ),
    rays(0.8),
    things(
      { depth: 0.08, rough: 10, bevel: 20, grain: 1 },
      ground(1050, 20, '#14305a'),
      [
        [150, 1000, 190],
        [330, 1040, 130],
        [1480, 1060, 150],
        [1720, 1010, 200],
      ].map(([x, y, r]) => boulder(x, y, r, '#1c3460')),
    ),
    things(
      { depth: 0.1, rough: 2, bevel: 6, rim: 0.5 },
      CORALS.map(([x, y, size, colour]) =>
        [-2.1, -1.1, -1.6]
          .map((turn, i) =>
            branches(x + i, y + 20, size, size * 0.06, shade(colour, i * 0.07 - 0.18), {
              turn,
              thinning: 0.8,
              forks: 4,
            }),
          )
          .join(''),
      ),
      shoal(290, 540, 24, 1.1, '#ffc040'),
    ),
    glow(
      [
        specks(150, '#70c8d0', 4),
        ...CORALS.map(([x, y, size, colour]) =>
          lamp(sheet, x, y - size / 2, size * 0.7, size * 0.6, colour, 0.16),
        ),
      ],
      0.3,
    ),
  ],
});
