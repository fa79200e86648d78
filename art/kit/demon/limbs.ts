/** His hide, bones, arms and hands. */
import { mix, shade } from '../colour';
import { blur, surface } from '../light';
import type { MaterialOptions } from '../materials';
import type { Point } from '../place';
import { polygon, smooth } from '../shapes';
import { path, type Sheet } from '../svg';
import { EMBER, HIDE, HORN, HOT, PLATE } from './colours';
import { bow, mid, tube } from './lines';

/**
 * Makes the drawing tools for one sheet, since fills and filters are registered there. Plates and
 * bones are hide with other defaults, so a change to `flesh` reaches them all.
 */
export function parts(sheet: Sheet) {
  /** Lit hide; `deep` is how far it sinks into the dark on the far side. */
  const flesh = (
    d: string,
    { colour = HIDE, deep = 0.15, ...options }: MaterialOptions & { deep?: number } = {},
  ) => {
    const fill = sheet.linear([shade(colour, 0.08, 1.1), colour, mix(shade(colour, -deep), '#2a0f3a', 0.3)]);
    // Defaults for the surface; the caller's options are spread after them and win. `colour` and
    // `deep` are taken out beforehand, as they shape the fill.
    const relief = {
      bevel: 22,
      height: 1.1,
      grain: 0.17,
      frequency: 0.05,
      mottle: 0.16,
      shine: 0.16,
      gloss: 14,
      sheen: '#cdb2ff',
    };
    return path(d, fill, { filter: surface(sheet, { ...relief, ...options }) });
  };
  const plate = (d: string, options: MaterialOptions = {}) =>
    flesh(d, { colour: PLATE, bevel: 13, grain: 0.3, shine: 0.4, gloss: 16, ...options });
  const bone = (d: string, options: MaterialOptions = {}) =>
    flesh(d, {
      colour: HORN,
      bevel: 12,
      grain: 0.34,
      frequency: 0.09,
      sheen: '#fff4d8',
      shine: 0.3,
      ...options,
    });
  /** Cracks in the hide, with the fire behind them. */
  const ember = (lines: Point[][], width: number, heat = 1) => {
    // Makes a closed sliver round the line. The sideways offset is 0 at both ends and full in the
    // middle: three points at width 5 give 0, 5 and 0. A line needs at least two points, or the
    // division gives no number.
    const sharp = (line: Point[]) => {
      const edge = (side: number) =>
        line.map(([x, y], i) => [
          x + side * width * Math.sin((i / (line.length - 1)) * Math.PI),
          y + (side * width) / 2,
        ]);
      // One edge forwards, the other backwards, so that the outline doesn't cross itself.
      return polygon([...edge(1), ...edge(-1).reverse()]);
    };
    const d = lines.map(sharp).join('');
    // Heat above 1 changes nothing here. At 0 the blurred glow is gone, but the crack itself is
    // still drawn.
    const warmth = Math.min(1, heat);
    return (
      path(d, EMBER, {
        stroke: EMBER,
        width: width * 2,
        opacity: 0.7 * warmth,
        filter: blur(sheet, width * 1.5),
      }) + path(d, mix(HOT, '#2a0a1c', 1 - warmth), { stroke: '#7c1220', width: 1.6 })
    );
  };

  /** A limb's muscle between two joints, with its own light whatever its turn. */
  function limb(from: Point, to: Point, radii: number[], options: { bevel: number; colour?: string }) {
    // The radii set the number of points, evenly spread: six stand at 0, 0.2, 0.4 and so on to 1.
    // At least two are needed.
    const n = radii.length;
    const line = Array.from({ length: n }, (_, i) => mid(from, to, i / (n - 1)));
    return flesh(tube(line, radii), options);
  }

  // Carries on in the finger's direction, taken from the third point from the end, so the line
  // needs three or more. With size 20 it starts 10 inside the fingertip and ends 46 beyond it.
  function claw(line: Point[], size: number) {
    const tip = line.at(-1)!;
    const [bx, by] = line.at(-3)!;
    const a = Math.atan2(tip[1] - by, tip[0] - bx);
    const end = [tip[0] + Math.cos(a) * size * 2.3, tip[1] + Math.sin(a) * size * 2.3];
    const side = [tip[0] + Math.cos(a) * size, tip[1] + Math.sin(a) * size];
    return bone(tube([mid(tip, side, -0.5), side, end], [size * 0.72, size * 0.62, 1]), {
      bevel: size * 0.7,
      colour: '#2a2233',
      shine: 0.9,
      gloss: 24,
    });
  }

  // b pulls the curve but isn't on it: the gem hand's first finger, from (-34, 108) by (-128, 74)
  // to (-112, -38), passes (-100.5, 54.5) halfway.
  function finger(a: Point, b: Point, c: Point, size: number) {
    const line = bow(a, b, c);
    // Seven factors for the seven points that `bow` gives by default; change one and the other has
    // to follow. The bulges at the third and sixth are the joints.
    const knuckles = [1, 1.02, 1.2, 0.94, 0.88, 1.06, 0.72].map((k, i) => size * k * (1 - i * 0.035));
    // The claw goes first, so that the flesh covers its root.
    return claw(line, size * 0.95) + flesh(tube(line, knuckles), { bevel: size * 0.85 });
  }

  return { flesh, plate, bone, ember, limb, finger };
}

/**
 * Taken from what `parts` returns, so a new tool there is known to the head and the hands at once.
 */
export type Anatomy = ReturnType<typeof parts>;

/** A hand that carries the gem over its palm. Its origin is the gem's middle. */
export function gemHand({ flesh, plate, finger }: Anatomy) {
  // Fingers first, then the palm over their roots. The palm reaches down to 184, just past the
  // wrist that drawDemon sets 178 below the gem, so hand and arm overlap.
  return [
    finger([-34, 108], [-128, 74], [-112, -38], 21),
    finger([34, 108], [128, 74], [114, -34], 21),
    finger([-14, 96], [-84, 20], [-62, -112], 19),
    finger([16, 96], [88, 18], [64, -110], 19),
    flesh(
      smooth([
        [-70, 92],
        [-30, 112],
        [0, 116],
        [30, 112],
        [70, 92],
        [66, 134],
        [34, 184],
        [-34, 184],
        [-66, 134],
      ]),
      { bevel: 22 },
    ),
    plate(
      smooth([
        [-40, 160],
        [0, 150],
        [40, 160],
        [46, 196],
        [0, 206],
        [-46, 196],
      ]),
      {},
    ),
  ].join('');
}

/** The free hand, pointing up from its wrist. */
export function freeHand({ flesh, finger }: Anatomy, grip: number) {
  // Grip pulls the tip in faster than the bend. For x 14, spread 14 and length 108 the tip goes
  // from (28, -200) when open to about (15, -108) in a fist, while the bend stays up near -141:
  // the finger folds over.
  const curl = (x: number, spread: number, length: number, size: number) => {
    const tip = [x + spread * (1 - grip * 0.9), -92 - length * (1 - grip * 0.85)];
    return finger([x, -74], [x + spread * (0.7 + grip * 0.5), -96 - length * (0.62 - grip * 0.2)], tip, size);
  };
  // The thumb closes across the palm by its own numbers. Outer fingers come before the middle
  // ones, then the palm hides the roots and the three tendons lie on top.
  return [
    finger([-38, -36], [-92, -52], [-88 + 46 * grip, -112 + 22 * grip], 18),
    curl(-34, -34, 92, 16),
    curl(38, 40, 88, 16),
    curl(14, 14, 108, 17),
    curl(-10, -8, 108, 17),
    flesh(
      smooth([
        [-28, 12],
        [-46, -34],
        [-46, -78],
        [-24, -94],
        [-10, -86],
        [6, -98],
        [20, -88],
        [40, -88],
        [52, -66],
        [44, -30],
        [28, 12],
      ]),
      { bevel: 20 },
    ),
    [-26, 2, 28]
      .map((x) =>
        flesh(
          tube(
            [
              [x * 0.5, -22],
              [x * 0.8, -52],
              [x, -82],
            ],
            [5, 10, 13],
          ),
          { bevel: 10, colour: shade(HIDE, 0.03) },
        ),
      )
      .join(''),
  ].join('');
}
