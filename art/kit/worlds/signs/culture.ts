/** What the packs of stages, feasts and old stories show. Each is drawn around the origin, a sign 200 and a charm 100 wide and high. */
import { skullHead } from '../../items';
import { metal } from '../../materials';
import { circle, polygon, roundRect, smooth, star } from '../../shapes';
import { group, path, type Sheet } from '../../svg';
import type { Box } from '../course';
import { flower } from '../dressing';
import { ball, lit, part, wire } from '../pack';

/**
 * The slate comes first, then two striped bars: row 0 lies flat along its upper edge, row 1 above
 * it is turned by -14 to stand open. Both share one set of stripes, 46 apart, and the row decides
 * their heights and slant. The hinge is last so that it covers both bars.
 */
export const clapper = (s: Sheet) =>
  part(s, roundRect(-90, -18, 180, 106, 8), '#2a2e3c') +
  path('M-74 12H74M-74 42H74M-20 12V76M30 12V76', 'none', { stroke: '#e8ecf4', width: 5 }) +
  [0, -14]
    .map((turn, row) =>
      group(
        part(s, roundRect(-90, row ? -76 : -46, 182, 28, 5), '#f4f4f8') +
          [0, 1, 2, 3]
            .map((i) =>
              path(
                polygon([
                  [-78 + i * 46, row ? -76 : -18],
                  [-56 + i * 46, row ? -76 : -18],
                  [-70 + i * 46 + (row ? 30 : -8), row ? -48 : -46],
                  [-92 + i * 46 + (row ? 30 : -8), row ? -48 : -46],
                ]),
                '#1c202c',
              ),
            )
            .join(''),
        { turn },
      ),
    )
    .join('') +
  path(circle(-80, -32, 8), '#e8b84a', { stroke: '#1c202c', width: 3 });

/**
 * The kernels are drawn before the tub, whose front hides their lower edges. The stripes narrow by
 * 0.72 towards the bottom because the tub does too, from 36 to 26 on each side; change its shape
 * and that factor has to follow.
 */
export const popcorn = (s: Sheet) =>
  [
    [-20, -22, 15],
    [4, -32, 17],
    [24, -20, 14],
    [-4, -14, 15],
  ]
    .map(([x, y, r]) => path(circle(x, y, r), ball(s, '#fff0b8'), { stroke: '#a87a2c', width: 2.5 }))
    .join('') +
  part(
    s,
    polygon([
      [-36, -12],
      [36, -12],
      [26, 46],
      [-26, 46],
    ]),
    '#f4f0e8',
  ) +
  [-24, 0, 24]
    .map((x) =>
      path(
        polygon([
          [x - 7, -11],
          [x + 7, -11],
          [x * 0.72 + 5, 45],
          [x * 0.72 - 5, 45],
        ]),
        '#e8303c',
      ),
    )
    .join('');

/**
 * Roof and wall are each cut into five strips: 5 × 37.6 spans -94 to 94, 5 × 32.8 spans -82 to 82.
 * Their colours alternate in opposite order, so a red roof strip stands over a cream wall. The
 * eight scallops, 8 × 23.5 = 188, span the roof exactly and hide the gap between roof and wall, so
 * they must come after both.
 */
export const bigTop = (s: Sheet) =>
  wire('M0 -70V-96', '#c8a04c', 5) +
  part(s, 'M0 -96L32 -88L0 -78Z', '#ffd23c') +
  ['#e8303c', '#fff4e0', '#e8303c', '#fff4e0', '#e8303c']
    .map(
      (colour, i) =>
        part(
          s,
          polygon([
            [0, -74],
            [-94 + i * 37.6, 4],
            [-94 + (i + 1) * 37.6, 4],
          ]),
          colour,
        ) +
        part(
          s,
          polygon([
            [-82 + i * 32.8, 6],
            [-82 + (i + 1) * 32.8, 6],
            [-82 + (i + 1) * 32.8, 88],
            [-82 + i * 32.8, 88],
          ]),
          i % 2 ? '#e8303c' : '#fff4e0',
        ),
    )
    .join('') +
  Array.from({ length: 8 }, (_, i) =>
    path(`M${-94 + i * 23.5} 2a11.75 12 0 0 0 23.5 0Z`, '#ffd23c', { stroke: '#7a3a08', width: 3 }),
  ).join('') +
  part(s, 'M0 20L26 88H-26Z', '#5a1c2c');

/**
 * skullHead() does not draw around the origin, so the group moves it there. The shift belongs to
 * the scale: -100 at 0.78 here and -25 at 0.2 in helm both bring a point near 125 to 128 to the
 * middle. The flowers are laid over it as eyes.
 */
export const sugarSkull = (s: Sheet) =>
  group(skullHead(s, { colour: '#fff4ec' }), { x: -100, y: -92, scale: 0.78 }) +
  [-31, 31]
    .map((x) => flower(s, x, 0, 33, x < 0 ? '#ff4a94' : '#ff8a1e', { petals: 8, heart: '#3ad0c8' }))
    .join('') +
  group(path('M0 12Q-15 -2 0 -16Q15 -2 0 12Z', '#e8384c'), { y: -54, scale: 1.3 }) +
  path('M-40 -50Q-24 -70 -14 -58M40 -50Q24 -70 14 -58', 'none', { stroke: '#3ad0c8', width: 5 }) +
  path(circle(-50, 44, 5) + circle(50, 44, 5) + circle(-58, 30, 4) + circle(58, 30, 4), '#8a4af0');

/**
 * Three flowers from large to small, each covering the middle of the one before. They have 9, 10
 * and 11 petals and are turned by 0, 14 and 28, so the petals don't line up.
 */
export const marigold = (s: Sheet) =>
  [46, 34, 21]
    .map((r, i) =>
      flower(s, 0, 0, r, ['#ff7a14', '#ff9a1e', '#ffc03c'][i], {
        petals: 9 + i,
        heart: '#ffd86a',
        turn: i * 14,
      }),
    )
    .join('');

/**
 * It hangs from its upper edge, so y 0 is the string and not the middle. Eight steps of w / 8 lead
 * back to the left edge, alternately down and up by 0.12 w; an even number is needed to end at the
 * starting height. At w 100 the sides end at 80 and the teeth at 92. The cut-outs are pale shapes
 * on top, not real holes.
 */
export const paperCut = (s: Sheet, w: number, colour: string) =>
  part(
    s,
    `M${-w / 2} 0H${w / 2}V${w * 0.8}l${-w / 8} ${w * 0.12}l${-w / 8} ${-w * 0.12}l${-w / 8} ${w * 0.12}l${-w / 8} ${-w * 0.12}l${-w / 8} ${w * 0.12}l${-w / 8} ${-w * 0.12}l${-w / 8} ${w * 0.12}l${-w / 8} ${-w * 0.12}Z`,
    colour,
  ) +
  path(
    star(0, w * 0.4, 8, w * 0.24, w * 0.12) +
      circle(-w * 0.32, w * 0.2, w * 0.06) +
      circle(w * 0.32, w * 0.2, w * 0.06) +
      circle(-w * 0.32, w * 0.62, w * 0.06) +
      circle(w * 0.32, w * 0.62, w * 0.06),
    '#fff4e0',
    { opacity: 0.8 },
  );

/**
 * One wing is drawn on the right and mirrored by the scale of -1. The feathers start at x 14, well
 * inside the body, which is drawn afterwards and hides their roots.
 */
export const scarab = (s: Sheet) =>
  [-1, 1]
    .map((k) =>
      group(
        [0, 1, 2]
          .map((i) =>
            part(
              s,
              `M14 ${-16 + i * 15}Q60 ${-60 + i * 24} 98 ${-44 + i * 24}Q88 ${-14 + i * 20} 14 ${6 + i * 14}Z`,
              ['#2a6ae0', '#14b8b4', '#e8b43c'][i],
            ),
          )
          .join(''),
        { scale: [k, 1] },
      ),
    )
    .join('') +
  part(s, 'M-34 10Q-38 -30 0 -34Q38 -30 34 10Q32 66 0 76Q-32 66 -34 10Z', '#1c8ad0') +
  path('M0 -10V74M-33 0Q0 -18 33 0', 'none', { stroke: '#0c2a6a', width: 5 }) +
  part(s, 'M-20 -30Q0 -52 20 -30Q0 -22 -20 -30Z', '#e8b43c') +
  path(circle(0, -72, 20), ball(s, '#ff6a2c'), { stroke: '#6a1c08', width: 4 });

/**
 * The second outline is the eye of the loop; evenodd keeps it open.
 */
export const ankh = (s: Sheet) =>
  metal(
    s,
    `M-8 -4Q-34 -26 -20 -42Q0 -56 20 -42Q34 -26 8 -4L38 -8V12L8 8L14 48H-14L-8 8L-38 12V-8ZM0 -12Q18 -26 10 -34Q0 -42 -10 -34Q-18 -26 0 -12Z`,
    { colour: '#f0b83c', bevel: 6, rule: 'evenodd' },
  );

/**
 * The sun goes first, then the posts, then the beams across them. The posts lean inwards, from 62
 * at the foot to 54 at the top, and are written out twice as mirror images, so a change to one
 * must be made to both.
 */
export const torii = (s: Sheet) =>
  path(circle(0, -10, 70), ball(s, '#fff0dc')) +
  part(
    s,
    polygon([
      [-62, 92],
      [-54, -50],
      [-36, -50],
      [-40, 92],
    ]),
    '#e0342c',
  ) +
  part(
    s,
    polygon([
      [62, 92],
      [54, -50],
      [36, -50],
      [40, 92],
    ]),
    '#e0342c',
  ) +
  part(s, roundRect(-76, -30, 152, 17, 3), '#e0342c') +
  part(s, 'M-98 -84Q0 -62 98 -84L90 -52Q0 -40 -90 -52Z', '#e0342c') +
  part(s, 'M-100 -92Q0 -70 100 -92L98 -80Q0 -58 -98 -80Z', '#2c2a34') +
  part(s, roundRect(-11, -54, 22, 30, 2), '#f0c04a') +
  part(s, roundRect(-70, 80, 36, 14, 3) + roundRect(34, 80, 36, 14, 3), '#2c2a34');

export const blossom = (s: Sheet) => flower(s, 0, 0, 47, '#ffa8c8', { heart: '#e8407a' });

/**
 * Each bar is 196 long and runs through the centre, so four turns up to 135 give eight handles;
 * going on to 315 would draw them all twice. The gold line at 58 runs along the middle of the ring
 * between 48 and 68. The skull's shift must change with its scale.
 */
export const helm = (s: Sheet) =>
  [0, 45, 90, 135]
    .map((turn) => group(part(s, roundRect(-8, -98, 16, 196, 8), '#b87438'), { turn }))
    .join('') +
  metal(s, `${circle(0, 0, 68)}${circle(0, 0, 48)}`, { colour: '#9a5c2c', bevel: 8, rule: 'evenodd' }) +
  path(circle(0, 0, 58), 'none', { stroke: '#f0c04a', width: 4 }) +
  path(circle(0, 0, 32), lit(s, '#f0c04a'), { stroke: '#4a2408', width: 4 }) +
  group(skullHead(s, { colour: '#fff4e4' }), { x: -25, y: -24, scale: 0.2 });

export const anchor = (s: Sheet) =>
  metal(
    s,
    'M-7 -22H-20V-32H-7Q-16 -38 -12 -46Q0 -54 12 -46Q16 -38 7 -32H20V-22H7V26Q24 24 30 8L20 10L36 -8L46 14L38 12Q30 44 0 48Q-30 44 -38 12L-46 14L-36 -8L-20 10L-30 8Q-24 24 -7 26Z',
    { colour: '#8a9ab0', bevel: 5 },
  );

/**
 * Balls sit on the tips of the star, one every 72 degrees from straight up; 57.3 turns degrees
 * into radians. They share the star's centre at y 22, so the first lies at (0, -54). The hat is
 * drawn afterwards and covers that one.
 */
export const sheriff = (s: Sheet) =>
  metal(s, star(0, 22, 5, 78, 36), { colour: '#f0b83c', bevel: 9 }) +
  Array.from({ length: 5 }, (_, i) =>
    path(
      circle(Math.cos((i * 72 - 90) / 57.3) * 76, 22 + Math.sin((i * 72 - 90) / 57.3) * 76, 9),
      ball(s, '#ffd86a'),
      { stroke: '#7a4a08', width: 3 },
    ),
  ).join('') +
  part(s, 'M-94 -34Q-60 -12 0 -14Q60 -12 94 -34Q88 6 0 8Q-88 6 -94 -34Z', '#a8683c') +
  part(s, 'M-50 -18Q-54 -92 -22 -88Q0 -76 22 -88Q54 -92 50 -18Q0 -6 -50 -18Z', '#b87844') +
  path('M-50 -26Q0 -12 50 -26L50 -16Q0 -2 -50 -16Z', '#5a2c18');

/**
 * The nail holes are joined into one path, so a single dark fill covers all six.
 */
export const horseshoe = (s: Sheet) =>
  metal(
    s,
    'M-24 46L-12 40Q-22 8 -18 -8Q-12 -26 0 -26Q12 -26 18 -8Q22 8 12 40L24 46L40 38Q50 0 38 -26Q24 -48 0 -48Q-24 -48 -38 -26Q-50 0 -40 38Z',
    { colour: '#a8b0bc', bevel: 7 },
  ) +
  path(
    [
      [-28, 24],
      [-32, 0],
      [-22, -24],
      [22, -24],
      [32, 0],
      [28, 24],
    ]
      .map(([x, y]) => circle(x, y, 3.5))
      .join(''),
    '#2c3038',
  );

/**
 * Each arm is drawn for the right side and mirrored, with its ball covering the open end. The
 * strings run down to 62 while the foot starts at 56, so the foot has to come after them to hide
 * their ends.
 */
export const lyre = (s: Sheet) =>
  [-1, 1]
    .map((k) =>
      group(
        wire('M10 66C60 66 84 30 62 -20C52 -46 58 -72 82 -82', '#e8ac3c', 17) +
          path(circle(82, -80, 13), ball(s, '#ffd25a'), { stroke: '#6a3a08', width: 4 }),
        { scale: [k, 1] },
      ),
    )
    .join('') +
  wire('M-62 -34H62', '#e8ac3c', 13) +
  [-30, -15, 0, 15, 30].map((x) => path(`M${x} -32V62`, 'none', { stroke: '#fff4d8', width: 4 })).join('') +
  part(s, 'M-34 56H34L46 92H-46Z', '#e8ac3c') +
  path(circle(0, 74, 10), ball(s, '#e8384c'), { stroke: '#6a3a08', width: 3 });

/**
 * The stem and beam are drawn twice, dark at width 12 and then coloured at 7, which leaves an
 * outline of 2.5 on either side. The heads come last and cover the ends of the stems.
 */
export const note = (colour: string) => (s: Sheet) =>
  path('M-18 26V-40L34 -46V18', 'none', { stroke: '#1a1426', width: 12 }) +
  path('M-18 26V-40L34 -46V18M-18 -26L34 -32', 'none', { stroke: colour, width: 7 }) +
  path(circle(-28, 28, 16, 12) + circle(24, 20, 16, 12), lit(s, colour), { stroke: '#1a1426', width: 4 });

/** Ebony and ivory along a strip. */
export const keys = (_: Sheet, { x, y, w, h }: Box) => {
  // The longer side decides which way the keys run; a square counts as lying.
  const v = h > w;
  const [length, thick] = v ? [h, w] : [w, h];
  // A key is about 0.42 of the thickness wide, rounded so that whole keys fill the strip, with at
  // least 5. A strip of 420 by 40 gets 25 keys, each 16.8 wide.
  const n = Math.max(5, Math.round(length / (thick * 0.42)));
  // Places a key by its position along and across the strip, so the drawing below need not know
  // whether the strip stands or lies.
  const at = (u: number, from: number, du: number, dv: number) =>
    v ? roundRect(x + from, y + u, dv, du, 3) : roundRect(x + u, y + from, du, dv, 3);
  const step = length / n;
  // White keys leave 1.5 free at each end, a gap of 3 between neighbours. A black key covers 0.7
  // to 1.3 of a step and so sits centred on the gap to the next white one. Places 2 and 6 of every
  // seven stay empty, as after E and B when counted from C.
  return (
    path(Array.from({ length: n }, (__, i) => at(i * step + 1.5, 0, step - 3, thick)).join(''), '#fbf8f0') +
    path(
      Array.from({ length: n }, (__, i) =>
        i % 7 === 2 || i % 7 === 6 ? '' : at((i + 0.7) * step, 0, step * 0.6, thick * 0.6),
      ).join(''),
      '#1c1a24',
    )
  );
};

/**
 * The thumb hole is a dark oval painted on the wood. The satisfies clause keeps each dab a triple
 * of two numbers and a string; without it x, y and colour would all be typed as either. The brush
 * comes last, drawn upright and then turned by 38, so it lies over the dabs.
 */
export const palette = (s: Sheet) =>
  part(
    s,
    'M-10 -70C52 -78 98 -40 92 8C88 46 56 36 40 46C22 58 44 84 8 86C-50 88 -94 46 -92 0C-90 -42 -54 -66 -10 -70Z',
    '#d8a468',
  ) +
  path(circle(8, 62, 12, 10), '#2c1a10') +
  (
    [
      [-58, -10, '#e8303c'],
      [-36, -42, '#ffc41f'],
      [4, -48, '#3ab85a'],
      [44, -32, '#2a8cf0'],
      [64, 4, '#a84af0'],
      [-54, 30, '#ff8a2a'],
    ] satisfies [number, number, string][]
  )
    .map(([x, y, colour]) => path(circle(x, y, 16, 13), ball(s, colour), { stroke: '#4a2c14', width: 2.5 }))
    .join('') +
  group(
    part(s, roundRect(-6, -28, 12, 124, 5), '#c8402c') +
      part(s, roundRect(-8, -52, 16, 26, 3), '#c8d0dc') +
      part(s, 'M-8 -52Q-12 -78 0 -98Q12 -78 8 -52Z', '#2a8cf0'),
    { x: 22, y: -2, turn: 38 },
  );

/**
 * Called with a colour first, it returns the drawing function that takes the sheet, as note does.
 */
export const splash = (colour: string) => (s: Sheet) =>
  path(
    smooth([
      [-40, 4],
      [-26, -18],
      [-30, -42],
      [-4, -28],
      [16, -46],
      [22, -20],
      [46, -12],
      [28, 8],
      [36, 34],
      [10, 26],
      [-8, 46],
      [-16, 22],
    ]),
    ball(s, colour),
    { stroke: '#2a1c3c', width: 3 },
  );

/**
 * 110 strokes that look scattered but come out the same each time: the products wrap around at
 * 1900 across and 520 down, which keeps starts within x -20 to 1879 and y 60 to 579. For k 1 and i
 * 2 that is x 393 and y 385. Later colours bend less upwards and finally downwards, from -26 to
 * 14. No gradients are used, so it needs no sheet.
 */
export const strokes = () =>
  ['#5a8ce0', '#8ac4f0', '#ffe08a', '#3a6ac8', '#f4b45a']
    .flatMap((colour, k) =>
      Array.from({ length: 22 }, (_, i) =>
        path(
          `M${((i * 173 + k * 67) % 1900) - 20} ${60 + ((i * 97 + k * 131) % 520)}q60 ${-26 + k * 10} 130 6`,
          'none',
          { stroke: colour, width: 20, opacity: 0.55 },
        ),
      ),
    )
    .join('');

/**
 * The right half is the left one mirrored, set at 1960 instead of -40. Nine folds are 66 apart at
 * the top but gathered at the bottom, so a half is 602 wide above and 270 below: the left one ends
 * at x 562 and 230, the right one starts at 1358 and 1690. Folds overlap by 8 at the top so that
 * no gap opens between them.
 */
export const curtain = (s: Sheet, colour: string) =>
  [
    [-40, 1],
    [1960, -1],
  ]
    .map(([x, k]) =>
      group(
        Array.from({ length: 9 }, (_, i) =>
          path(
            `M${i * 66} -20H${(i + 1) * 66 + 8}Q${(i + 1) * 50} 520 ${(i + 1) * 30} 980H${i * 26}Q${i * 50} 520 ${i * 66} -20Z`,
            s.linear(
              [
                [0, '#2c0410'],
                [0.4, colour],
                [1, '#4a0818'],
              ],
              { angle: 0 },
            ),
          ),
        ).join(''),
        { x, scale: [k, 1] },
      ),
    )
    .join('');
