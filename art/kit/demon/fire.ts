/** All that burns around him. */
import { blur, glow } from '../light';
import type { Point } from '../place';
import { circle, corners, polygon, star } from '../shapes';
import { group, path, round, type Sheet, scatter } from '../svg';
import { DEMON_SIZE, EMBER, HOT, WHITE_HOT } from './colours';
import { mid, tube } from './lines';

/** He never leaves the fire: it hides where he ends. */
export function pyre(sheet: Sheet, { phase }: { phase: number }, x: number, isFront: boolean) {
  // One whole turn per breath: each sine below adds a fixed offset to t, so the flames at phase 1
  // stand just as at phase 0 and the loop has no jump.
  const t = phase * Math.PI * 2;
  const count = isFront ? 9 : 12;
  const tongue = (i: number) => {
    // Middles of equal slots between -1 and 1: nine tongues run from -0.89 to 0.89, with the fifth
    // at 0.
    const side = ((i + 0.5) / count) * 2 - 1;
    const foot = x + side * (isFront ? 250 : 330);
    // Tallest in the middle, flickering between 0.56 and 1.08 of its size. In front, side 0 gives
    // 165, so 92 to 178; side 0.89 gives about 76 before the flicker.
    const height = (isFront ? 150 : 250) * (1.1 - side * side * 0.75) * (0.82 + 0.26 * Math.sin(t + i * 2.1));
    const sway = 26 * Math.sin(t + i * 1.3);
    // The foot stays put while sway moves the upper points, the tip twice as far as the one below
    // it. The side terms lean the outer tongues inwards.
    const line = [
      [foot, 1010],
      [foot - side * 14, 1000 - height * 0.34],
      [foot + sway * 0.5 - side * 34, 1000 - height * 0.7],
      [foot + sway - side * 30, 1000 - height],
    ];
    // Width shrinks with k, height less: k 0.46 keeps about 0.68 of the height. Heights are
    // measured from 1010, so the feet of all three layers stay on one line.
    const shape = (k: number) =>
      tube(
        line.map(([px, py]) => [px, 1010 - (1010 - py) * (0.4 + 0.6 * k)]),
        [54 * k, 46 * k, 20 * k, 1],
      );
    return shape;
  };
  const shapes = Array.from({ length: count }, (_, i) => tongue(i));
  // Layer over layer, so that no tongue's dark rim cuts through its neighbour's heat.
  const layer = (size: number, colours: string[]) =>
    path(shapes.map((shape) => shape(size)).join(''), sheet.linear(colours, { angle: 90 }));
  const fire = [
    layer(1, ['#c81e3a', '#e8401f', '#ff6a1f']),
    layer(0.74, ['#f2541c', '#ff8a26', '#ffa63a']),
    layer(0.46, ['#ffab33', HOT, '#fff0ae']),
  ];
  // Noise pushes the edges by up to 17 units either way. The seed is fixed, so the pattern stands
  // still and the tongues move through it.
  const ragged = sheet.filter(
    '<feTurbulence type="fractalNoise" baseFrequency="0.018 0.01" numOctaves="2" seed="4"/><feDisplacementMap in="SourceGraphic" scale="34" xChannelSelector="R" yChannelSelector="G" result="d"/><feGaussianBlur in="d" stdDeviation="1.6"/>',
  );
  const heat = path(
    circle(x, 985, 400, 150),
    sheet.radial([
      [0, '#ff5a1f', 0.55],
      [0.5, '#c81e3a', 0.3],
      [1, '#c81e3a', 0],
    ]),
  );
  // White shows and black hides in the mask: full strength to 0.62 of the radius, then a fade to
  // nothing. The centre is a share of the canvas, hence x / DEMON_SIZE.
  const room = sheet.radial(
    [
      [0, '#ffffff'],
      [0.62, '#ffffff'],
      [1, '#000000'],
    ],
    { cx: x / DEMON_SIZE, cy: 0.8, r: 0.4 },
  );
  const mask = sheet.mask(path(`M0 0H${DEMON_SIZE}V${DEMON_SIZE}H0Z`, room));
  const flames = group(fire, { filter: ragged });
  // The mask sits outside the ragged filter, so the noise can't tear its soft edge.
  return group((isFront ? '' : heat) + flames, { mask });
}

/** A ball of fire, with the streak that it leaves. */
export function fireball(
  sheet: Sheet,
  { at: [x, y], size, trail, fading = 0 }: { at: Point; size: number; trail?: Point; fading?: number },
) {
  // Widens from 2 at the trail's end to 0.86 of the ball's size; it goes in first, so that the
  // ball covers its blunt end.
  const streak = trail
    ? path(
        tube([trail, mid(trail, [x, y]), [x, y]], [2, size * 0.5, size * 0.86]),
        sheet.linear(
          [
            [0, EMBER, 0.5],
            [1, HOT, 0.8],
          ],
          { angle: 90 },
        ),
        { filter: blur(sheet, size * 0.1), opacity: 0.8 },
      )
    : '';
  // Fading works on the whole group, so the overlapping layers dim as one picture: 0 leaves it
  // full, 1 makes it vanish.
  return group(
    streak +
      path(
        circle(x, y, size * 2),
        sheet.radial([
          [0, EMBER, 0.75],
          [0.5, EMBER, 0.28],
          [1, EMBER, 0],
        ]),
      ) +
      path(star(x, y, 9, size * 1.28, size * 0.86, x + y), EMBER, { filter: blur(sheet, size * 0.07) }) +
      path(
        circle(x, y, size * 0.9),
        sheet.radial([
          [0, '#ffffff'],
          [0.4, WHITE_HOT],
          [0.72, HOT],
          [1, EMBER],
        ]),
      ),
    { opacity: 1 - fading },
  );
}

/** The sign in the air under which he calls something up. */
export function castingCircle(sheet: Sheet, [x, y]: Point, power: number, phase: number) {
  // Grows from 60 to 130 as power goes from 0 to 1.
  const r = 60 + 70 * power;
  const ticks = Array.from({ length: 12 }, (_, i) => {
    const a = (i / 12 + phase / 12) * Math.PI * 2;
    const [c, s] = [Math.cos(a), Math.sin(a)];
    // Each third tick is long and crosses the rim to 1.22 r, the others stop at 0.9 r. With r at
    // 130 they start at 104 and end near 159 or at 117.
    return `M${round(x + c * r * 0.8)} ${round(y + s * r * 0.8)}L${round(x + c * r * (i % 3 ? 0.9 : 1.22))} ${round(y + s * r * (i % 3 ? 0.9 : 1.22))}`;
  }).join('');
  // Two squares an eighth of a turn apart. In one breath they turn by 45 degrees, each into the
  // other's place, so their loop closes.
  const inner = [0, 45].map((turn) => polygon(corners(x, y, 4, r * 0.76, turn + phase * 45))).join('');
  const d = circle(x, y, r) + circle(x, y, r * 0.8) + inner + ticks;
  // Fully opaque from a power of about 0.71; after that the sign just grows.
  return group(
    path(d, 'none', { stroke: '#ffe9b0', width: 6 }) + path(circle(x, y, r), '#ff3d6e', { opacity: 0.2 }),
    { opacity: Math.min(1, power * 1.4), filter: glow(sheet, '#ff3d5e', 12, { strength: 1 }) },
  );
}

/**
 * Sparks that rise and die. Nothing is kept between frames: each place follows from the phase and
 * the numbers that the seed yields.
 */
export const sparks = (phase: number, count: number, seed: number, [x, y]: Point, reach: number) => {
  const next = scatter(seed);
  return Array.from({ length: count }, () => {
    // Every spark draws three numbers in this order: start, sideways place, colour. One more or
    // one less would shift all the sparks after it.
    const from = next();
    // Wraps round, so a start of 0.7 at phase 0.5 gives 0.2. The opacity below is 0 at both ends
    // of a life, which hides the leap from the top back to the foot.
    const life = (from + phase) % 1;
    const px = x + (next() - 0.5) * reach + Math.sin((life + from) * 7) * 14;
    return path(circle(px, y - life * 420, 5.5 * (1 - life) + 1), next() > 0.5 ? HOT : EMBER, {
      opacity: Math.sin(life * Math.PI),
    });
  }).join('');
};
