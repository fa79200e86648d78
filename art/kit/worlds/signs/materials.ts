/** What the packs named for their materials show. Each is drawn around the origin, a sign 200 and a charm 100 wide and high. */
import { METALS, metal } from '../../materials';
import { leaf, sparkle } from '../../motifs';
import type { Point } from '../../place';
import { circle, heart, polygon, ring, roundRect, smooth, star } from '../../shapes';
import { group, path, type Sheet } from '../../svg';
import type { Box } from '../course';
import { flower } from '../dressing';
import { ball, lit, part, wire } from '../pack';

/** Dashes along both edges of a strip. */
export const stitches =
  (colour: string, inset = 0.14) =>
  (_: Sheet, { x, y, w, h }: Box) => {
    // The margin grows with the strip's shorter side and keeps at least 3 units for any inset from
    // zero up. A strip 50 thick at the default inset gets 50 * 0.14 + 3 = 10, so the seams run 10
    // in from either long edge.
    const m = Math.min(w, h) * inset + 3;
    // The seams follow the longer side and stop 6 short of both ends. A square counts as lying,
    // because only h > w picks the upright form.
    const d =
      h > w
        ? `M${x + m} ${y + 6}V${y + h - 6}M${x + w - m} ${y + 6}V${y + h - 6}`
        : `M${x + 6} ${y + m}H${x + w - 6}M${x + 6} ${y + h - m}H${x + w - 6}`;
    // One path is stroked twice: first as a dark shadow shifted by (1, 2), then in colour on top.
    // Both need the same dash pattern, or the shadows would drift away from their stitches. The
    // round caps add half the stroke width to each end of a coloured dash, so the visible gap is
    // about 5.5 rather than 9.
    return `<path d="${d}" fill="none" stroke="#00000066" stroke-width="4.5" stroke-dasharray="13 9" transform="translate(1 2)"/><path d="${d}" fill="none" stroke="${colour}" stroke-width="3.5" stroke-dasharray="13 9" stroke-linecap="round"/>`;
  };

/** A line of ornament inlaid along the middle of a strip. */
export const inlay =
  (draw: (sheet: Sheet, y: number) => string, step: number) =>
  (sheet: Sheet, { x, y, w, h }: Box) => {
    // From here on, length is the long side and thick the short one, whichever way the strip runs.
    // Squares are laid out as lying strips.
    const [length, thick] = h > w ? [h, w] : [w, h];
    // Strips thinner than 30 get no ornament at all; one of exactly 30 still does.
    if (thick < 30) return '';
    // The step is measured in strip thicknesses, not units. A strip of 600 by 60 with step 1.5
    // gives 600 / 90 = 6.67, so 6 motifs. The lower bound of 1 keeps a motif on strips shorter
    // than one step and keeps the division below away from zero.
    const count = Math.max(1, Math.floor(length / (thick * step)));
    return Array.from({ length: count }, (_, i) => {
      // The length is cut into equal cells with a motif at each cell's centre, so whatever
      // flooring left over is spread evenly. With 6 motifs on 600 the centres are 50, 150 and so
      // on up to 550.
      const u = ((i + 0.5) / count) * length;
      // Motifs are drawn on a field 100 high, so thick / 100 fits them to the strip: 0.6 for a
      // thickness of 60. What draw receives as its second argument is the index i, not a
      // coordinate, which lets a motif alternate along the row.
      return group(draw(sheet, i), {
        x: h > w ? x + w / 2 : x + u,
        y: h > w ? y + u : y + h / 2,
        scale: thick / 100,
      });
    }).join('');
  };

/**
 * One horn is drawn on the right and mirrored by the scale of -1. The head is painted after both
 * horns and hides their roots, so it has to stay later in the string.
 */
export const ram = (s: Sheet) =>
  [-1, 1]
    .map((k) =>
      group(
        part(
          s,
          'M20 -50C60 -84 102 -56 94 -8C90 26 52 34 44 8C40 -6 54 -16 62 -6C66 4 76 0 74 -16C72 -40 40 -36 26 -16Z',
          '#c8a878',
        ) +
          path('M44 -62L46 -38M70 -58L64 -36M90 -32L74 -24M92 -4L74 -8', 'none', {
            stroke: '#6a4c2c',
            width: 4,
            opacity: 0.7,
          }),
        { scale: [k, 1] },
      ),
    )
    .join('') +
  part(s, 'M-36 -54Q0 -72 36 -54L42 -8L26 36L16 86Q0 98 -16 86L-26 36L-42 -8Z', '#f0e6cc') +
  path('M-30 -14L-10 -4L-14 14Q-32 12 -30 -14ZM30 -14L10 -4L14 14Q32 12 30 -14Z', '#2c1f18') +
  path('M-8 66L-3 84M8 66L3 84', 'none', { stroke: '#5a4630', width: 5 });

/**
 * The same bone is drawn twice, turned 32 degrees either way, and the second lies on top at the
 * crossing. The knobs come after the shaft to cover its square ends.
 */
export const bones = (s: Sheet) =>
  [32, -32]
    .map((turn) =>
      group(
        part(s, roundRect(-8, -36, 16, 72, 5), '#f0e6cc') +
          [-1, 1]
            .map((k) =>
              path(circle(-9, k * 38, 11) + circle(9, k * 38, 11), lit(s, '#f0e6cc'), {
                stroke: '#8a7850',
                width: 3,
              }),
            )
            .join(''),
        { turn },
      ),
    )
    .join('');

/**
 * Each entry is the left edge, top and width of a brick 28 high. Rows start 34 apart, and the
 * widths leave the same 6 unit joint sideways: -90 + 84 ends at -6 and the next brick starts at 0.
 * Colours alternate by position in the list, so reordering entries recolours the wall. The tool
 * comes last and lies over the bricks.
 */
export const trowel = (s: Sheet) =>
  [
    [-90, 40, 84],
    [0, 40, 90],
    [-48, 6, 90],
    [48, 6, 42],
    [-90, 6, 36],
    [-90, 74, 40],
    [-44, 74, 88],
    [50, 74, 40],
  ]
    .map(([x, y, w], i) => part(s, roundRect(x, y, w, 28, 4), i % 2 ? '#c8553a' : '#b4432c'))
    .join('') +
  group(
    part(s, 'M0 58L-36 0Q0 -14 36 0Z', '#c3cedc') +
      wire('M0 -4V-26Q0 -34 12 -36V-50', METALS.steel, 8) +
      part(s, roundRect(2, -94, 20, 46, 9), '#e8a23c'),
    { x: 8, y: -14, turn: 22 },
  );

/**
 * The painted bands are not clipped to the body. Their ends are placed by hand near its outline,
 * so a change to the silhouette means moving them too.
 */
export const vase = (s: Sheet) =>
  part(
    s,
    'M-28 -90H28Q30 -76 22 -66Q18 -50 34 -34Q72 -8 62 34Q52 74 28 92H-28Q-52 74 -62 34Q-72 -8 -34 -34Q-18 -50 -22 -66Q-30 -76 -28 -90Z',
    '#f4f7fc',
  ) +
  path('M-27 -82H27M-50 -20Q0 0 50 -20M-56 56Q0 74 56 56', 'none', { stroke: '#2a5ad0', width: 7 }) +
  flower(s, 0, 20, 30, '#3a6ae0', { heart: '#ffd25a' }) +
  leaf(s, -24, 34, 32, -70, '#2a5ad0') +
  leaf(s, 24, 34, 32, 70, '#2a5ad0');

/**
 * The shell is painted over the body, and its spiral starts at (26, 12), the centre of the shell's
 * circle, so the two must move together. The pupils sit 2 units left of the eyes' centres, which
 * turns the gaze the way the body faces.
 */
export const snail = (s: Sheet) =>
  part(
    s,
    'M-96 84Q-100 58 -72 56Q-60 30 -66 -14Q-84 -22 -78 -38Q-56 -46 -44 -20Q-34 30 -14 56H80Q104 66 92 84Z',
    '#ffc07a',
  ) +
  path(circle(-74, -42, 9) + circle(-50, -46, 9), '#ffffff', { stroke: '#5a3418', width: 4 }) +
  path(circle(-76, -42, 4) + circle(-52, -46, 4), '#2a1608') +
  path(circle(26, 12, 58), ball(s, '#e8603c'), { stroke: '#7a2410', width: 4 }) +
  path('M26 12C34 4 44 14 36 24C22 38 2 22 6 2C12 -24 50 -24 62 2C72 34 44 58 14 52', 'none', {
    stroke: '#ffd8a0',
    width: 9,
  }) +
  path('M-70 4Q-62 12 -54 6', 'none', { stroke: '#5a3418', width: 4 });

/**
 * The clapper is painted before the body and rim. Its circle spans y 59 to 93 and the rim reaches
 * down to 74, so only the lower part hangs out.
 */
export const bell = (s: Sheet) =>
  wire('M-16 -78A16 16 0 0 1 16 -78', '#e8a068', 9) +
  path(circle(0, 76, 17), ball(s, '#8a4a24'), { stroke: '#3a1a0a', width: 4 }) +
  part(s, 'M-14 -78H14Q48 -66 50 -10Q52 40 84 62H-84Q-52 40 -50 -10Q-48 -66 -14 -78Z', '#d0784a') +
  part(s, roundRect(-90, 56, 180, 18, 8), '#e8945c') +
  path('M-46 -14Q0 0 46 -14', 'none', { stroke: '#4ab8a0', width: 8 }) +
  path(star(0, 26, 5, 20, 9), '#5ad0b4');

/**
 * Every bar is three faces that share corners: front, top and right side, with its base at y 0
 * before it is placed. A corner such as (34, -40) occurs in all three, so moving it in one opens a
 * gap. The upper bar comes last in the list, so it is painted over the pair it rests on: its base
 * is at 22, just above their tops at 78 - 54 = 24.
 */
export const bars = (s: Sheet) =>
  [
    [-52, 78],
    [52, 78],
    [0, 22],
  ]
    .map(([x, y]) =>
      group(
        part(
          s,
          polygon([
            [-46, 0],
            [-34, -40],
            [34, -40],
            [46, 0],
          ]),
          '#ffc41f',
        ) +
          part(
            s,
            polygon([
              [-34, -40],
              [-22, -54],
              [46, -54],
              [34, -40],
            ]),
            '#ffe27a',
          ) +
          part(
            s,
            polygon([
              [34, -40],
              [46, -54],
              [58, -14],
              [46, 0],
            ]),
            '#d8921a',
          ),
        { x, y },
      ),
    )
    .join('') +
  sparkle(-34, -52, 26) +
  sparkle(56, -40, 18);

/**
 * The dark ellipse is as wide as the cup's top edge, 56 either side, and reads as the opening. The
 * index places the stones at x -30, 0 and 30 through (i - 1) * 30, which centres the row only
 * while there are three colours.
 */
export const chalice = (s: Sheet) =>
  metal(s, 'M-56 -88H56Q56 -10 12 2L14 52Q50 60 52 84H-52Q-50 60 -14 52L-12 2Q-56 -10 -56 -88Z', {
    colour: '#c8d2e0',
    bevel: 10,
  }) +
  path(circle(0, -88, 56, 11), '#56607a', { stroke: '#e8eef8', width: 5 }) +
  ['#5a8cff', '#e8384c', '#5a8cff']
    .map((colour, i) =>
      path(
        polygon([
          [(i - 1) * 30, -62],
          [(i - 1) * 30 + 11, -46],
          [(i - 1) * 30, -30],
          [(i - 1) * 30 - 11, -46],
        ]),
        ball(s, colour),
        { stroke: '#3a4460', width: 3 },
      ),
    )
    .join('');

/**
 * Painting runs from back to front: strap, bag, flap, seam, clasp. The clasp is two outlines in
 * one path, and the evenodd rule turns the inner one into a hole through which the leather shows.
 */
export const satchel = (s: Sheet) =>
  wire('M-50 -34Q0 -124 50 -34', '#a8643a', 13) +
  part(s, roundRect(-84, -34, 168, 118, 22), '#9a5a30') +
  part(s, 'M-88 -40H88V0Q80 40 0 46Q-80 40 -88 0Z', '#b87442') +
  '<path d="M-78 -30V-2Q-70 30 0 36Q70 30 78 -2V-30" fill="none" stroke="#f4d8a8" stroke-width="4" stroke-dasharray="12 8"/>' +
  metal(s, `${roundRect(-21, 16, 42, 46, 8)}${roundRect(-10, 27, 20, 24, 3)}`, {
    colour: METALS.brass,
    bevel: 6,
    rule: 'evenodd',
  });

/**
 * All five facets meet at (-6, 20), left of the middle, and neighbours share whole edges, so a
 * moved corner must be changed in each facet that uses it. The satisfies clause keeps every entry
 * typed as a pair of points and colour; without it the destructuring below would see a union of
 * both. The grip follows and covers the blade's lower tip.
 */
export const dagger = (s: Sheet) =>
  (
    [
      [
        [
          [0, -96],
          [-34, -30],
          [-6, 20],
        ],
        '#8a7ab4',
      ],
      [
        [
          [0, -96],
          [-6, 20],
          [34, -30],
        ],
        '#3c3058',
      ],
      [
        [
          [-34, -30],
          [-26, 34],
          [-6, 20],
        ],
        '#5a4c84',
      ],
      [
        [
          [34, -30],
          [26, 34],
          [-6, 20],
        ],
        '#241a3c',
      ],
      [
        [
          [-26, 34],
          [0, 50],
          [26, 34],
          [-6, 20],
        ],
        '#463a6c',
      ],
    ] satisfies [Point[], string][]
  )
    .map(([points, colour]) => part(s, polygon(points), colour))
    .join('') +
  part(s, roundRect(-14, 40, 28, 54, 8), '#c8603c') +
  path('M-14 54H14M-14 68H14M-14 82H14', 'none', { stroke: '#ffc07a', width: 6 });

/**
 * The folds share the edge from (96, -76) to (-14, 40) and darken from the near wing to the keel,
 * which is what makes flat polygons look folded.
 */
export const plane = (s: Sheet) =>
  part(
    s,
    polygon([
      [-96, 6],
      [96, -76],
      [-14, 40],
    ]),
    '#ffffff',
  ) +
  part(
    s,
    polygon([
      [96, -76],
      [-14, 40],
      [22, 74],
    ]),
    '#d4e0f4',
  ) +
  part(
    s,
    polygon([
      [-14, 40],
      [-6, 90],
      [12, 64],
    ]),
    '#a8b8d8',
  ) +
  path('M-96 70Q-60 50 -50 72T-30 94', 'none', { stroke: '#8aa0c8', width: 5, opacity: 0.8 });

/**
 * Beak and wing go over the body. In the eye, the pupil lies about 3 units off the centre, and 3 +
 * 7 still stays inside the white's radius of 12.
 */
export const duck = (s: Sheet) =>
  part(
    s,
    'M-40 20Q-80 20 -96 -10Q-100 76 -30 86H30Q92 80 82 24Q76 2 50 4Q70 -14 66 -46Q56 -92 10 -90Q-38 -84 -36 -34Q-34 -8 -16 6Q-26 20 -40 20Z',
    '#ffd21f',
  ) +
  part(s, 'M-30 40Q0 14 34 36Q24 70 -10 66Q-30 58 -30 40Z', '#ffb814') +
  part(s, 'M56 -48Q92 -54 98 -34Q86 -16 58 -24Z', '#ff7a1f') +
  path(circle(28, -52, 12), '#ffffff', { stroke: '#6a4204', width: 3 }) +
  path(circle(31, -51, 7), '#1c1408') +
  path(circle(29, -54, 2.5), '#ffffff');

/**
 * Both eyes come from one function of x, so they look the same way. The pupil's centre is 5 units
 * from the eye's, at (4, 3), and 5 + 10 stays within the radius of 19.
 */
export const blob = (s: Sheet) =>
  path(
    smooth([
      [-92, 84],
      [-74, 30],
      [-52, -30],
      [-14, -78],
      [32, -72],
      [58, -20],
      [76, 34],
      [94, 84],
      [0, 94],
    ]),
    ball(s, '#6fd62c'),
    { stroke: '#1f5a0a', width: 4 },
  ) +
  path(circle(-34, -40, 12, 18), '#ffffff', { opacity: 0.7 }) +
  [-22, 30]
    .map(
      (x) =>
        path(circle(x, 4, 19), '#ffffff', { stroke: '#1f5a0a', width: 3 }) +
        path(circle(x + 4, 7, 10), '#14240a') +
        path(circle(x + 1, 3, 3.5), '#ffffff'),
    )
    .join('') +
  path('M-14 44Q6 66 28 42Q8 50 -14 44Z', '#1f5a0a');

/**
 * Each entry is centre and radius, with the big ones first so that smaller ones lie in front.
 * Highlights scale with r: for r 62 the inner arc has radius 46.5 and starts and ends about that
 * far from the centre, so it runs parallel to the rim. The stops are partly transparent, and the
 * map turns the mixed first column, such as '0', into plain numbers.
 */
export const bubbles = (s: Sheet) =>
  [
    [-28, 18, 62],
    [50, -34, 44],
    [46, 56, 28],
    [-52, -62, 26],
    [8, -78, 15],
  ]
    .map(
      ([x, y, r]) =>
        path(
          circle(x, y, r),
          s.linear(
            (
              [
                ['0', '#ffc4f0', 0.75],
                [0.4, '#b8e8ff', 0.45],
                [0.7, '#d8c8ff', 0.5],
                [1, '#a8fff0', 0.75],
              ] satisfies [number | string, string, number][]
            ).map(([a, b, c]) => [Number(a), String(b), Number(c)]),
          ),
          { stroke: '#ffffff', width: 5 },
        ) +
        path(circle(x - r * 0.38, y - r * 0.4, r * 0.24, r * 0.15), '#ffffff') +
        path(
          `M${x + r * 0.2} ${y + r * 0.72}A${r * 0.75} ${r * 0.75} 0 0 0 ${x + r * 0.72} ${y + r * 0.2}`,
          'none',
          { stroke: '#ffffff', width: r * 0.08, opacity: 0.8 },
        ),
    )
    .join('');

/**
 * The window below indexes this list modulo a fixed 6. A shorter list would hand it undefined
 * colours, and entries after the sixth would go unused there.
 */
export const GLASS = ['#e8384c', '#ffc41f', '#2a8cf0', '#3ab85a', '#a84af0', '#ff8a2a'];
/**
 * Twelve outer panes stand 30 degrees apart and run through the six colours twice, so opposite
 * panes match. The six inner ones stand 60 apart and start two colours further on. The centre disc
 * is painted last, over their points.
 */
export const roseWindow = (s: Sheet) =>
  path(circle(0, 0, 96), '#2a2438') +
  Array.from({ length: 12 }, (_, i) =>
    group(path('M0 -52L-16 -86Q0 -96 16 -86Z', lit(s, GLASS[i % 6]), { stroke: '#1a1626', width: 5 }), {
      turn: i * 30,
    }),
  ).join('') +
  Array.from({ length: 6 }, (_, i) =>
    group(
      path('M0 -14Q-24 -34 0 -54Q24 -34 0 -14Z', lit(s, GLASS[(i + 2) % 6]), { stroke: '#1a1626', width: 5 }),
      { turn: i * 60 },
    ),
  ).join('') +
  path(circle(0, 0, 15), ball(s, '#ffe27a'), { stroke: '#1a1626', width: 5 });

/**
 * This calls button, a const declared further down. That works because the name is looked up when
 * the cushion is drawn, so it must not be drawn while the module is still loading. The seam is the
 * same heart at size 74 instead of 92, about the same centre.
 */
export const cushion = (s: Sheet) =>
  part(s, heart(0, 2, 92), '#f0547a') +
  `<path d="${heart(0, 2, 74)}" fill="none" stroke="#ffe4c0" stroke-width="5" stroke-dasharray="13 9" stroke-linecap="round"/>` +
  group(button(s, '#5ac8e0'), { scale: 0.62, y: -4 }) +
  part(
    s,
    polygon([
      [34, -62],
      [66, -48],
      [52, -16],
      [20, -30],
    ]),
    '#ffd25a',
  );

/**
 * The thread crosses from hole centre to hole centre and must be painted after the holes. The
 * colour is a second argument, so a caller that passes only a sheet needs a wrapper.
 */
export const button = (s: Sheet, colour: string) =>
  path(circle(0, 0, 46), lit(s, colour), { stroke: '#3a2438', width: 4 }) +
  path(circle(0, 0, 32), 'none', { stroke: '#00000044', width: 5 }) +
  path(circle(-10, -10, 6) + circle(10, -10, 6) + circle(-10, 10, 6) + circle(10, 10, 6), '#3a2438') +
  path('M-10 -10L10 10M10 -10L-10 10', 'none', { stroke: '#fff4d8', width: 4 });

/**
 * The dark disc of radius 60 overlaps the band's inner edge at 58, so no gap shows between them.
 * The stone of 56 then leaves a dark border 4 wide.
 */
export const gemRing = (s: Sheet) =>
  metal(s, ring(0, 0, 94, 58), { colour: '#f2b21c', bevel: 14 }) +
  path(circle(0, 0, 60), '#1c1238') +
  path(circle(0, 0, 56), ball(s, '#e31b3d')) +
  path('M-34 -20Q-24 -42 2 -44', 'none', { stroke: '#ffffff', width: 9, opacity: 0.9 });

/**
 * The colour is fixed first and the sheet comes with each drawing. The white facet lines run
 * through the outline's own corners, so both must be edited together.
 */
export const smallGem = (colour: string) => (s: Sheet) =>
  part(
    s,
    polygon([
      [-26, -38],
      [26, -38],
      [46, -10],
      [0, 44],
      [-46, -10],
    ]),
    colour,
  ) +
  path('M-46 -10H46M-26 -38L-14 -10L0 44L14 -10L26 -38', 'none', {
    stroke: '#ffffff',
    width: 3,
    opacity: 0.7,
  });

/**
 * Unlike most motifs here it stands on y 0 and rises to -146, so it is placed by its foot. The
 * roof starts at -82, overlapping the walls' top at -86 to leave no seam, and overhangs them by 14
 * on either side.
 */
export const house = (colour: string, roof: string) => (s: Sheet) =>
  part(s, roundRect(-46, -86, 92, 86, 3), colour) +
  part(
    s,
    polygon([
      [-60, -82],
      [0, -146],
      [60, -82],
    ]),
    roof,
  ) +
  part(s, roundRect(-14, -44, 28, 44, 3), '#5a3420') +
  part(s, roundRect(24, -140, 16, 34, 2), colour);
