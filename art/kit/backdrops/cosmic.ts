/** A crystal moon under a nebula, with a ringed planet rising. */
import { type Backdrop, glow, massif, things, vapour, water } from '../painter/scene';
import { circle } from '../shapes';
import { group, path, type Sheet } from '../svg';
import { many, specks } from './plants';
import { boulder, ground, lamp, shards } from './structures';

/**
 * Draws around the origin and then moves and tilts the whole, so bands, night side and rings share
 * one tilt.
 */
function planet(sheet: Sheet, x: number, y: number, r: number, colours: string[], ringed = false) {
  const ball = circle(0, 0, r);
  // Half of the rings. An arc from left to right with sweep 1 passes over the top, the far half;
  // with sweep 0 it passes below, the near half. Without rings it is an empty string.
  const ring = (sweep: number) =>
    ringed
      ? many(6, 2, (next, i) => {
          // Six radii from 1.35 to 1.8 times that of the ball. They lie 0.09 r apart with strokes
          // of 0.045 r, so at the two ends the gaps are as wide as the lines.
          const rx = r * (1.35 + i * 0.09);
          return path(`M${-rx} 0A${rx} ${rx * 0.24} 0 0 ${sweep} ${rx} 0`, 'none', {
            stroke: '#f0d0c0',
            width: r * 0.045,
            opacity: 0.3 + next() * 0.6,
          });
        })
      : '';
  // A faint highlight up on the left, clear at 0.4 and nearly black from 0.85 on. It suits the
  // backdrop's light at 330, 130, which is to the upper left of both planets.
  const night = sheet.radial(
    [
      [0, '#ffffff', 0.3],
      [0.4, '#0a0628', 0],
      [0.85, '#0a0628', 0.92],
    ],
    { cx: 0.3, cy: 0.2, r: 0.85 },
  );
  // The order makes the rings go round the ball: far half, bands, night, near half. The shadow
  // thus darkens the ball but not the rings before it.
  return group(
    [
      ring(1),
      path(ball, sheet.linear([...colours, ...colours, ...colours], { angle: 90 })),
      path(ball, night),
      ring(0),
    ],
    { x, y, turn: -22 },
  );
}

/**
 * The list runs from the sky to the foreground; depth does not give the order, as the planets have
 * 0.04 and the peaks behind which they rise 0.36. The two lamps at the end repeat the colours and
 * places of the small shards at 560 and 1340, so move or recolour them together.
 */
export const cosmicBackdrop: Backdrop = (sheet) => ({
  sky: ['#04041a', '#0e0a38', '#24125a', '#7a3ca8', '#1c1048'],
  light: { x: 330, y: 130, colour: '#b8c8ff', reach: 170, disc: 13 },
  dusk: '#03020f',
  layers: [
    vapour(
      { lit: '#d038b0', size: 190, seed: 2 },
      [380, 540, 480, 240],
      [950, 360, 520, 220],
      [1500, 170, 460, 220],
    ),
    vapour({ lit: '#2888f0', size: 130, seed: 7 }, [520, 220, 380, 220], [1400, 430, 380, 260]),
    glow([specks(700, '#d8dcff', 2.6, 0, 800), specks(50, '#ffffff', 6, 0, 700)], 0.6),
    things(
      { depth: 0.04, grain: 0.12, fibre: 0.2, bevel: 5, rim: 0.5 },
      planet(sheet, 455, 380, 118, ['#58a8f0', '#a8d8f8', '#4868d8', '#78b8f0'], true),
      planet(sheet, 1400, 250, 48, ['#f890b8', '#d86898']),
    ),
    massif('peaks', {
      foot: 830,
      summits: [
        [150, 260, 300],
        [600, 210, 280],
        [1000, 190, 340],
        [1430, 300, 300],
        [1800, 240, 300],
      ],
      lit: '#d8a8ff',
      shade: '#20145c',
      depth: 0.36,
      mist: [720, 880],
      seed: 4,
    }),
    things(
      { depth: 0.36, mist: [780, 940], bevel: 4, grain: 0.1, rim: 0.5 },
      [
        [380, 200],
        [530, 130],
        [1350, 170],
        [900, 160],
      ].map(([x, size]) => shards(sheet, x, 872, size, '#9a74f8')),
    ),
    water(866, '#160c48'),
    things(
      { depth: 0, bevel: 4, grain: 0.15, rim: 0.7 },
      shards(sheet, 290, 1080, 420, '#9458f8'),
      shards(sheet, 560, 1090, 210, '#38c8f8'),
      shards(sheet, 1480, 1080, 500, '#8a60ff'),
      shards(sheet, 1340, 1090, 200, '#f860c8'),
    ),
    things(
      { depth: 0, rough: 10, grain: 0.8 },
      ground(1064, 16, '#140c34'),
      boulder(1390, 500, 26, '#34246c'),
      boulder(1450, 430, 13, '#34246c'),
      boulder(560, 620, 20, '#34246c'),
    ),
    glow([
      lamp(sheet, 560, 1000, 170, 150, '#38c8f8', 0.35),
      lamp(sheet, 1350, 1000, 170, 150, '#f860c8', 0.35),
      specks(50, '#b0a0ff', 5, 640),
    ]),
  ],
});
