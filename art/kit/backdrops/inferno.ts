/** Ziraroz's citadel in its cavern. Black smoke fills the middle, so that he stands out against it. */
import { type Backdrop, glow, lava, rays, things, vapour } from '../painter/scene';
import { path } from '../svg';
import { many, ribbon, specks } from './plants';
import { arcade, archway, boulder, chain, crag, fire, spire } from './structures';

/**
 * Each entry is x, height and width, on a common foot at y 800. The spires and their lit windows
 * both read it, so the windows follow a tower that is moved or resized. For the first, 600 high,
 * they sit at 800 - 312 = 488 and 800 - 204 = 596. No tower stands between x 580 and 1345.
 */
const TOWERS = [
  [445, 600, 70],
  [375, 420, 52],
  [520, 460, 54],
  [318, 290, 44],
  [580, 310, 46],
  [1410, 520, 62],
  [1345, 340, 46],
  [1475, 380, 50],
];

/**
 * Every crag gets a slot of 1920 / `count` and a chance place within it, so the row is uneven but
 * has no long bare stretch. A negative size makes the row hang, hence `Math.abs` for the width:
 * -380 gives lengths from 114 to 380 and a width of 136.8. The count is also the seed, so a change
 * to it rearranges the whole row.
 */
const teeth = (y: number, size: number, count: number, colour: string) =>
  many(count, count, (next, i) =>
    crag(((i + next()) * 1920) / count, y, size * (0.3 + next() * 0.7), Math.abs(size) * 0.36, colour),
  );

/**
 * The four glowing ribbons start unseen at y 240 and widen from 8 to 38 on their way to y 840,
 * just above the lava at 860. They come before the citadel, so its towers can stand in front of
 * them. The dark vapour follows the towers and the rays, and thus dims what lies behind it in the
 * middle. The front crags have their feet at 1110, below the picture's edge at 1080, so no base
 * shows.
 */
export const infernoBackdrop: Backdrop = (sheet) => ({
  sky: ['#14040c', '#480a16', '#a01c14', '#e85418', '#5a100c'],
  light: { x: 450, y: 440, colour: '#ffa040', reach: 400 },
  dusk: '#0e0208',
  layers: [
    vapour(
      { lit: '#ff6a24', shade: '#380818', stretch: 1.8, opacity: 0.85 },
      [400, 170, 520, 170],
      [1400, 260, 620, 240],
    ),
    things(
      { depth: 0.62, mist: [560, 820], rough: 12, grain: 0.8, fibre: 4, rim: 0.4 },
      teeth(820, 520, 17, '#300a14'),
      teeth(-20, -380, 19, '#300a14'),
    ),
    glow(
      [690, 1290, 1530, 200].map((x) =>
        path(
          ribbon(
            (t) => [x + Math.sin(t * 3) * 8, 240 + t * 600],
            (t) => 8 + t * 30,
          ),
          sheet.linear(
            [
              [0, '#ff4a10', 0],
              [0.4, '#ff7a1a', 0.7],
              [1, '#ffc040'],
            ],
            { angle: 90 },
          ),
        ),
      ),
      0.8,
      5,
    ),
    things(
      { depth: 0.12, mist: [660, 980], rough: 3, bevel: 6, grain: 0.6, rim: 0.9 },
      TOWERS.map(([x, h, w]) => spire(sheet, x, 800, h, w, '#24101c')),
      arcade(560, 860, 8, 104, 170, '#24101c'),
      boulder(445, 830, 190, '#24101c'),
      boulder(1420, 840, 140, '#24101c'),
    ),
    glow(
      [
        ...TOWERS.map(([x, h, w]) =>
          path(
            archway(x, 800 - h * 0.52, w * 0.22, w * 0.66) + archway(x, 800 - h * 0.34, w * 0.18, w * 0.5),
            '#ffa028',
          ),
        ),
        path(archway(445, 790, 46, 96), '#ff9020'),
      ],
      1.2,
    ),
    rays(0.35),
    vapour({ lit: '#300810', shade: '#10030a', opacity: 0.85, seed: 3 }, [960, 480, 330, 480]),
    lava(860, '#28080c'),
    things(
      { depth: 0.03, rough: 10, bevel: 14, grain: 0.9, fibre: 3 },
      teeth(-30, -250, 22, '#1a060e'),
      [
        [240, 480, 190],
        [330, 190, 130],
        [620, 220, 150],
        [1290, 240, 150],
        [1530, 520, 190],
        [1760, 360, 260],
        [60, 380, 240],
      ].map(([x, size, width]) => crag(x, 1110, size, width, '#16060c')),
    ),
    things(
      { depth: 0.04, bevel: 4 },
      chain([180, 60], [720, -10], 130, 17, '#1c0c10'),
      chain([1220, -10], [1660, 120], 130, 17, '#1c0c10'),
    ),
    glow([fire(sheet, 480, 1080, 130), fire(sheet, 1400, 1090, 160), specks(190, '#ff8428', 4.5)], 0.9, 5),
  ],
});
