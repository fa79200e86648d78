/** What the packs of games, sweets and toys show. Each is drawn around the origin, a sign 200 and a charm 100 wide and high. */
import { lettering } from '../../lettering';
import { metal } from '../../materials';
import type { Point } from '../../place';
import { circle, polygon, roundRect, softPolygon, star, starCorners } from '../../shapes';
import { group, path, type Sheet } from '../../svg';
import type { Box } from '../course';
import { ball, lit, part, wire } from '../pack';
import { wheel } from '../props';

/**
 * Draws small toys, sweets and game pieces as strings of SVG markup, joined with + so that a later
 * piece paints over an earlier one. A drawing that takes a colour or a letter is called twice: the
 * first call fixes the choice and returns the function that draws. The sheet is handed on to
 * helpers such as part and ball, which fill the shapes. Two differ from the rest: dots fills the
 * box it is given, and grid returns its markup at once, in the coordinates of a scene 1920 wide
 * and 1080 high.
 */
export const lollipop = (s: Sheet) =>
  wire('M0 40V96', '#fff4ec', 11) +
  path(circle(0, -20, 74), ball(s, '#ff5aa0'), { stroke: '#7a1448', width: 4 }) +
  Array.from({ length: 7 }, (_, i) =>
    group(path('M0 0C22 -10 40 -34 34 -66A74 74 0 0 1 58 -46C56 -18 30 4 0 0Z', '#fff4f8'), {
      y: -20,
      turn: i * 51.4,
    }),
  ).join('') +
  path('M-50 -42Q-36 -74 -6 -80', 'none', { stroke: '#ffffff', width: 9, opacity: 0.85 });

/**
 * The wrapper's ends come first, as their tips at x -20 and 20 must vanish under the ball of
 * radius 27. The stripes start at (-10, -25), about 26.9 from the middle, so they stop just at the
 * rim.
 */
export const sweet = (s: Sheet) =>
  part(
    s,
    polygon([
      [-20, 0],
      [-48, -24],
      [-48, 24],
    ]),
    '#5ad8c8',
  ) +
  part(
    s,
    polygon([
      [20, 0],
      [48, -24],
      [48, 24],
    ]),
    '#5ad8c8',
  ) +
  path(circle(0, 0, 27), ball(s, '#5ad8c8'), { stroke: '#145a54', width: 4 }) +
  path('M-10 -25Q6 0 -10 25M10 -25Q24 0 10 25', 'none', { stroke: '#ffffff', width: 6 });

/**
 * The fins are painted before the body, which hides their inner edges. The nozzle's lower edge and
 * the flame's upper one share y 78, so move them together. From -98 to 98 the rocket nearly fills
 * a sign's height.
 */
export const rocket = (s: Sheet) =>
  part(s, 'M-34 40L-74 88L-22 74ZM34 40L74 88L22 74Z', '#c8503c') +
  part(s, 'M-38 66C-54 0 -40 -62 0 -98C40 -62 54 0 38 66Z', '#d8ac74') +
  path('M-30 -56Q0 -42 30 -56M-44 30Q0 44 44 30', 'none', { stroke: '#8a6434', width: 5 }) +
  part(s, circle(0, -14, 21), '#8ad0e8') +
  part(s, 'M-18 66H18L10 78H-10Z', '#8a6434') +
  part(s, 'M-14 78L0 98L14 78Z', '#ff9a2e') +
  part(
    s,
    polygon([
      [-52, 6],
      [-16, 14],
      [-18, 28],
      [-54, 20],
    ]),
    '#f0e4c0',
  );

/**
 * The creases are black with low opacity, so they darken whatever colour the star is given.
 */
export const paperStar = (colour: string) => (s: Sheet) =>
  part(s, star(0, 0, 5, 47, 22), colour) +
  path('M-24 6L-6 14M4 -14L16 -10', 'none', { stroke: '#00000033', width: 4 });

/**
 * The head ends flat at y 62 and the first slab begins at 58, the second at 74 where the first
 * reaches 76. These overlaps keep gaps out of the figure when a part is moved slightly. The mane
 * is half transparent and so follows the colour; the eye and mouth stay dark.
 */
export const knight = (colour: string) => (s: Sheet) =>
  part(
    s,
    'M-40 62Q-46 20 -14 -4Q-24 4 -44 8Q-66 4 -62 -14L-26 -58Q-22 -84 -10 -98L4 -78Q66 -64 58 10Q52 40 46 62Z',
    colour,
  ) +
  part(s, roundRect(-58, 58, 116, 18, 6), colour) +
  part(s, roundRect(-70, 74, 140, 22, 7), colour) +
  path(circle(-18, -48, 6), '#1c1820') +
  path('M24 -66Q50 -30 42 20M6 -70Q34 -36 28 10', 'none', { stroke: '#1c182066', width: 6 }) +
  path('M-54 -10L-44 -12', 'none', { stroke: '#1c1820', width: 4 });

/**
 * Built from the bottom up with overlaps: the foot starts at 30 over a body ending at 32, the
 * collar covers the body's top, and the head, reaching down to -9, sits over the collar.
 */
export const pawn = (colour: string) => (s: Sheet) =>
  part(s, 'M-12 -10L-24 32H24L12 -10Z', colour) +
  part(s, roundRect(-34, 30, 68, 16, 6), colour) +
  part(s, roundRect(-19, -16, 38, 9, 4), colour) +
  path(circle(0, -28, 19), ball(s, colour), { stroke: '#2c2438', width: 4 });

export const zap = (s: Sheet) => {
  // The word is turned into path data once, because the same outline is painted twice: first with
  // a dark stroke of 16, then in white on top, which leaves a dark rim of 8 outside the letters.
  const word = lettering('POP!', { font: 'nunito-900', size: 78, x: 0, y: 28, align: 'middle' });
  return (
    part(s, softPolygon(starCorners(0, 0, 12, 98, 70), 3), '#ff3c4c') +
    part(s, softPolygon(starCorners(0, 0, 12, 82, 58, -75), 3), '#ffe11f') +
    group(path(word.d, '#1a1a2c', { stroke: '#1a1a2c', width: 16 }) + path(word.d, '#ffffff'), { turn: -8 })
  );
};

export const boltSign = (s: Sheet) =>
  part(
    s,
    polygon([
      [14, -47],
      [-30, 6],
      [-4, 6],
      [-16, 47],
      [32, -12],
      [6, -12],
      [22, -47],
    ]),
    '#ffe11f',
  );

/** Dots of a cheap print. */
export const dots =
  (colour: string) =>
  (_: Sheet, { x, y, w, h }: Box) => {
    // The distance between dots both ways. Columns and rows start at the box's left and upper edge
    // and go on while their start is inside, so a width of 100 gives 7 columns, at 0 to 90.
    const step = 15;
    let d = '';
    // Odd rows move half a step, 7.5, to the right. In a box taller than wide the dots shrink by
    // 11% of 4.2 per column: 4.2 in column 0, 1.89 in column 5. The factor stays above zero
    // through column 9, which covers tall boxes up to 150 wide.
    for (let i = 0; i * step < w; i++)
      for (let j = 0; j * step < h; j++)
        d += circle(x + (i + (j % 2) * 0.5) * step, y + j * step, 4.2 * (h > w ? 1 - i * 0.11 : 1));
    // The circles are gathered in one path, so a whole field of dots costs a single element.
    return path(d, colour);
  };

/**
 * The folded paper is a list of triangles with their own shades, painted in the order listed.
 * Neighbours repeat the same corners: [20, 14] occurs in five of them, so a corner must be moved
 * in all its triangles or the paper tears open.
 */
export const crane = (s: Sheet) =>
  (
    [
      [
        [
          [-98, -10],
          [-30, 20],
          [0, 84],
        ],
        '#f4a8b8',
      ],
      [
        [
          [-30, 20],
          [-14, -88],
          [20, 14],
        ],
        '#ff7a94',
      ],
      [
        [
          [-14, -88],
          [20, 14],
          [44, 2],
        ],
        '#e0486a',
      ],
      [
        [
          [-30, 20],
          [20, 14],
          [0, 84],
        ],
        '#ffc4d0',
      ],
      [
        [
          [20, 14],
          [44, 2],
          [0, 84],
        ],
        '#f08aa0',
      ],
      [
        [
          [44, 2],
          [78, -54],
          [20, 14],
        ],
        '#ffb0c0',
      ],
      [
        [
          [78, -54],
          [98, -34],
          [70, -40],
        ],
        '#e0486a',
      ],
      [
        [
          [-98, -10],
          [-30, 20],
          [-50, -6],
        ],
        '#e0708a',
      ],
    ] satisfies [Point[], string][]
  )
    .map(([points, colour]) => part(s, polygon(points), colour))
    .join('');

/**
 * The grey triangle reuses the sail's right edge, from [0, -40] to [20, 2], and so shades one side
 * of it as a fold. Sail and hull meet at y 2.
 */
export const paperBoat = (colour: string) => (s: Sheet) =>
  part(
    s,
    polygon([
      [-47, 2],
      [47, 2],
      [28, 34],
      [-28, 34],
    ]),
    colour,
  ) +
  part(
    s,
    polygon([
      [-20, 2],
      [0, -40],
      [20, 2],
    ]),
    '#fff8f0',
  ) +
  part(
    s,
    polygon([
      [0, -40],
      [20, 2],
      [4, 2],
    ]),
    '#d8dcec',
  );

/**
 * One flag is drawn for k -1 and 1; the scale mirrors it and the turn leans it the other way, so
 * the poles cross. Its 20 cells stand in 5 columns and 4 rows of 17, which gives the 85 by 68 of
 * the frame around them. The disc comes last, over both poles.
 */
export const flags = (s: Sheet) =>
  [-1, 1]
    .map((k) =>
      group(
        wire('M0 96L0 -92', '#c8d0dc', 7) +
          Array.from({ length: 20 }, (_, i) =>
            path(
              roundRect(2 + (i % 5) * 17, -92 + Math.floor(i / 5) * 17, 17, 17, 0),
              (i + Math.floor(i / 5)) % 2 ? '#f8f8fc' : '#1c1e28',
            ),
          ).join('') +
          path(roundRect(2, -92, 85, 68, 0), 'none', { stroke: '#1c1e28', width: 3.5 }),
        { x: k * -8, y: 4, turn: k * 24, scale: [k, 1] },
      ),
    )
    .join('') +
  path(circle(0, 44, 28), ball(s, '#ffc41f'), { stroke: '#6a4204', width: 4 }) +
  path('M-6 34L4 28V60', 'none', { stroke: '#6a4204', width: 8 });

export const tire = (s: Sheet) =>
  path(circle(0, 0, 46), ball(s, '#34363f'), { stroke: '#0c0d12', width: 3 }) +
  group(wheel(s, 28, { teeth: 5, colour: '#c8d2e0', hub: '#e8303c' }));

/**
 * The figure on the screen is a list of upper left corners on a raster of 8, merged into one path.
 * Its lowest row ends at y 4, as does the screen. The stick is drawn before its knob, which covers
 * the upper end.
 */
export const cabinet = (s: Sheet) =>
  part(s, 'M-56 94V-66L-44 -96H44L56 -66V94Z', '#5a2cd0') +
  part(s, roundRect(-46, -90, 92, 22, 5), '#ffd23c') +
  path(roundRect(-40, -58, 80, 62, 6), lit(s, '#14203c'), { stroke: '#1c0f4a', width: 5 }) +
  part(s, 'M-58 14H58L64 40H-64Z', '#ff4a94') +
  path(
    [
      [-24, -44],
      [-16, -44],
      [8, -44],
      [16, -44],
      [-32, -36],
      [0, -36],
      [24, -36],
      [-32, -28],
      [24, -28],
      [-24, -20],
      [16, -20],
      [-16, -12],
      [8, -12],
      [-8, -4],
      [0, -4],
    ]
      .map(([x, y]) => roundRect(x, y, 8, 8, 0))
      .join(''),
    '#3af0a0',
  ) +
  wire('M-28 30V16', '#c8d2e0', 6) +
  path(circle(-28, 14, 9), ball(s, '#e8303c')) +
  path(circle(14, 27, 7) + circle(36, 27, 7), '#ffe11f') +
  part(s, roundRect(-20, 54, 40, 26, 4), '#3c1c94');

export const pixelHeart = (colour: string) => () => {
  const rows = ['.##.##.', '#######', '#######', '.#####.', '..###..', '...#...'];
  // Seven columns of 13 are 91 wide and six rows 78 high, hence the shifts of 45.5 and 39 that
  // centre the heart. Cells are 13.4 wide, so neighbours overlap by 0.4 and no hairlines show
  // between them. A dot in a row yields an empty list and drops out.
  const cells = rows.flatMap((row, y) =>
    [...row].flatMap((c, x) => (c === '#' ? [roundRect(x * 13 - 45.5, y * 13 - 39, 13.4, 13.4, 0)] : [])),
  );
  return path(cells.join(''), colour) + path(roundRect(-32, -26, 13, 13, 0), '#ffffff');
};

/**
 * The handles go first so that the cup covers their inner ends; scale [k, 1] mirrors the one
 * curve. The base starts at y 60, over the foot that ends at 62.
 */
export const trophy = (s: Sheet) =>
  [-1, 1]
    .map((k) => group(wire('M44 -74Q92 -78 82 -38Q72 -8 36 -4', '#f0b42c', 11), { scale: [k, 1] }))
    .join('') +
  metal(s, 'M-54 -92H54Q56 -8 14 14V46H36V62H-36V46H-14V14Q-56 -8 -54 -92Z', {
    colour: '#ffc41f',
    bevel: 11,
  }) +
  part(s, roundRect(-50, 60, 100, 34, 5), '#5a3420') +
  path(star(0, -48, 5, 27, 12), '#fff8d8', { stroke: '#a8700c', width: 4 });

export const basketball = (s: Sheet) =>
  path(circle(0, 0, 46), ball(s, '#ff8a2c'), { stroke: '#4a1c04', width: 4 }) +
  path('M-46 0H46M0 -46V46M-34 -32Q-8 0 -34 32M34 -32Q8 0 34 32', 'none', { stroke: '#4a1c04', width: 4 });

/**
 * Ears lie under the head, and the knot is last because it hides the point where both halves of
 * the bow meet. Both glints are shifted by -3, -3 from their eyes, so the light seems to come from
 * one side.
 */
export const teddy = (s: Sheet) =>
  [-1, 1]
    .map(
      (k) =>
        path(circle(k * 56, -56, 27), ball(s, '#c88a4c'), { stroke: '#4a2810', width: 4 }) +
        path(circle(k * 56, -56, 14), '#f0c89a'),
    )
    .join('') +
  path(circle(0, -4, 78, 72), ball(s, '#c88a4c'), { stroke: '#4a2810', width: 4 }) +
  path(circle(0, 20, 34, 28), ball(s, '#f4dcb8')) +
  path(circle(-28, -14, 9) + circle(28, -14, 9), '#1c100a') +
  path(circle(-31, -17, 3) + circle(25, -17, 3), '#ffffff') +
  part(
    s,
    softPolygon(
      [
        [-12, 4],
        [12, 4],
        [0, 18],
      ],
      5,
    ),
    '#3c1f10',
  ) +
  path('M0 18V26M-14 28Q-6 38 0 28Q6 38 14 28', 'none', { stroke: '#3c1f10', width: 4 }) +
  part(s, 'M0 76L-40 58V96ZM0 76L40 58V96Z', '#e8384c') +
  path(circle(0, 77, 10), ball(s, '#ff6a7a'), { stroke: '#5a0c18', width: 3 });

export const block = (letter: string, colour: string) => (s: Sheet) => {
  // Aligning by the middle at x 0 keeps a narrow letter as well centred as a wide one.
  const word = lettering(letter, { font: 'nunito-900', size: 62, x: 0, y: 23, align: 'middle' });
  return (
    part(s, roundRect(-42, -42, 84, 84, 10), '#f4dcb0') +
    part(s, roundRect(-32, -32, 64, 64, 5), colour) +
    path(word.d, '#ffffff', { stroke: '#00000044', width: 2 })
  );
};

/**
 * The origin is the foot of the stick, not the middle of the picture. At size 170 the stick ends
 * at -102, and the ball, centred at -129.2 with radius 44.2, reaches down to -85 and covers its
 * tip.
 */
export const lolly =
  (colour: string, size = 170) =>
  (s: Sheet) =>
    wire(`M0 0V${-size * 0.6}`, '#fff4ec', 10) +
    path(circle(0, -size * 0.76, size * 0.26), ball(s, colour), { stroke: '#ffffff', width: 7 });

/**
 * A floor in perspective. The 25 lines are 60 apart at y 760 and 260 apart at 1080, fanning out
 * from the upright one at x 960, where i is 12. The gaps between the level lines grow from 20 to
 * 80 towards the viewer for the same reason.
 */
export const grid = (colour: string) =>
  path(
    `${Array.from({ length: 25 }, (_, i) => `M${960 + (i - 12) * 60} 760L${960 + (i - 12) * 260} 1080`).join('')}${[770, 790, 820, 862, 920, 1000].map((y) => `M0 ${y}H1920`).join('')}`,
    'none',
    { stroke: colour, width: 4 },
  );
