/**
 * Courses: strips of a world's own masonry, of which its frames and panels are built.
 *
 *   course(sheet, { material: 'stone', colour: '#8d7b68', joint: 'blocks' }, { x: 20, y: 8, w: 110, h: 1500 })
 *
 * A strip lies or stands by its longer side. All pieces of a strip are lit by one filter, since lighting costs by the
 * pixel: gaps between the pieces make the edges. Tubes and facets need no filter at all.
 */
import { mix, shade, tones } from '../colour';
import { type SurfaceOptions, surface } from '../light';
import { RECIPES } from '../materials';
import { rivet } from '../motifs';
import type { Point } from '../place';
import { polygon, roundRect, smooth, softPolygon } from '../shapes';
import { group, path, type Sheet, scatter } from '../svg';

export type Box = { x: number; y: number; w: number; h: number };

/** What a world is built of. */
export interface Look {
  material?: keyof typeof RECIPES | 'metal';
  colour: string;
  /** The pieces' other colour. */
  second?: string;
  /**
   * JOINTS is keyed by string, so the compiler accepts any name here. A name must be an entry of
   * that table or one of those course branches on before the lookup: tubes, bamboo, facets and
   * trunk.
   */
  joint?: keyof typeof JOINTS;
  /** Of a piece, in widths of the strip. */
  length?: number;
  /** The colour between the pieces. */
  gap?: string;
  /**
   * Spread over the recipe in course and trunk, so it can change any value there except seed and
   * margin, which are set after it. Tubes and facets ignore it.
   */
  surface?: SurfaceOptions;
  /** Drawn on top of every strip. */
  over?: (sheet: Sheet, box: Box, next: () => number) => string;
}

const SHINY = { bevel: 6, height: 1.1, shine: 0.5, gloss: 20 };

/** The same recipe for a strip that stands: its fibres turn with it. */
function turned(options: SurfaceOptions) {
  const { frequency, mottleFrequency } = options;
  // Swaps the two axes, so [0.012, 0.075] becomes [0.075, 0.012]. A single number is left alone,
  // as it is the same both ways; the false from a failed test spreads to nothing.
  return {
    ...options,
    ...(Array.isArray(frequency) && { frequency: [frequency[1], frequency[0]] }),
    ...(typeof mottleFrequency === 'string' && {
      mottleFrequency: mottleFrequency.split(' ').reverse().join(' '),
    }),
  };
}

/** The colours across a piece: light falls on its upper or left side. */
function fill(sheet: Sheet, look: Look, colour: string, standing: boolean) {
  const t = tones(colour);
  const stops =
    look.material === 'metal'
      ? [
          [0, t.light],
          [0.18, t.glow],
          [0.4, colour],
          [0.6, t.dark],
          [0.85, colour],
          [1, t.deep],
        ]
      : [
          [0, shade(colour, 0.05)],
          [0.35, colour],
          [1, shade(colour, -0.13)],
        ];
  return sheet.linear(stops as [number, string][], { angle: standing ? 0 : 90 });
}

/**
 * How the pieces of a strip lie: u runs along it, v across; each gives [outline, choice of colour 0 to 1].
 */
const JOINTS: Record<
  string,
  (strip: {
    length: number;
    thick: number;
    next: () => number;
    /**
     * The base length of a piece, which each pattern multiplies by its own factor. It follows the
     * strip's thickness unless the caller sets it: frame passes 96 for the beam ends, so that
     * their pieces match the pillars and not the thinner beam.
     */
    unit: number;
    rect: (u: number, v: number, du: number, dv: number, r?: number) => string;
    shape: (points: Point[], r?: number) => string;
  }) => [string, number][]
> = {
  solid: ({ length, thick, rect }) => [[rect(0, 0, length, thick, 6), 0]],
  planks: ({ length, thick, next, unit, rect }) => {
    const cut = spans(length, unit * 3.4, next);
    return cut.map(([u, du]) => [rect(u + 1.5, 0, du - 3, thick, 7), next()]);
  },
  boards: ({ length, thick, next, unit, rect }) =>
    [0, 1].flatMap((row) =>
      spans(length, unit * 3, next).map(
        ([u, du]) =>
          [rect(u + 1.5, (row * thick) / 2 + 1, du - 3, thick / 2 - 2, 5), next()] as [string, number],
      ),
    ),
  blocks: ({ length, thick, next, unit, shape }) =>
    spans(length, unit * 1.25, next).map(([u, du]) => {
      // Each corner moves inward by 2 pixels plus up to 5% of the thickness, so a block looks hewn
      // yet stays inside its own span and cannot overlap its neighbour.
      const j = () => 2 + next() * thick * 0.05;
      return [
        shape(
          [
            [u + j(), j()],
            [u + du - j(), j()],
            [u + du - j(), thick - j()],
            [u + j(), thick - j()],
          ],
          thick * 0.13,
        ),
        next(),
      ];
    }),
  bricks: ({ length, thick, next, unit, rect }) => {
    const rows = thick > 80 ? 3 : 2;
    // The constant 0.5 gives a whole brick the weight 0.72 + 0.28 = 1, against 0.5 for the halves
    // at the ends of a shifted row. Four bricks become 0.5, 1, 1, 1, 0.5, which also sum to 4, so
    // the joints fall in the middle of the bricks in the next row.
    return Array.from({ length: rows }, (_, row) =>
      spans(length, (unit * 1.7) / rows, () => 0.5, row % 2).map(
        ([u, du]) =>
          [rect(u + 2, (row * thick) / rows + 2, du - 4, thick / rows - 4, 5), next()] as [string, number],
      ),
    ).flat();
  },
  rubble: ({ length, thick, next, unit, shape }) =>
    spans(length, unit * 0.95, next).flatMap(([u, du]) => {
      const cut = thick * (0.35 + next() * 0.3);
      // The joint between the two stones slants by this much, up at one end and down at the other.
      // Both stones use the same cut and lean, which keeps the joint 4 pixels high. At thickness
      // 100 it stays between 22.5 and 77.5.
      const lean = (next() - 0.5) * thick * 0.25;
      return [
        [
          shape(
            [
              [u + 2, 2],
              [u + du - 2, 2],
              [u + du - 2, cut - 2 + lean],
              [u + 2, cut - 2 - lean],
            ],
            12,
          ),
          next(),
        ],
        [
          shape(
            [
              [u + 2, cut + 2 - lean],
              [u + du - 2, cut + 2 + lean],
              [u + du - 2, thick - 2],
              [u + 2, thick - 2],
            ],
            12,
          ),
          next(),
        ],
      ] as [string, number][];
    }),
  plates: ({ length, thick, next, unit, rect }) =>
    spans(length, unit * 2.4, () => 0.5).map(([u, du]) => [rect(u + 1.5, 0, du - 3, thick, 9), next()]),
  checks: ({ length, thick, unit, rect }) => {
    const count = Math.max(2, Math.round(length / (unit / 2)));
    const du = length / count;
    // i >> 1 is the column and i & 1 the row; the choice is the parity of their sum. For i = 2
    // (column 1, row 0) it is 1 and for i = 3 it is 0, the reverse of column 0.
    return Array.from({ length: count * 2 }, (_, i) => [
      rect((i >> 1) * du + 1, ((i & 1) * thick) / 2 + 1, du - 2, thick / 2 - 2, 4),
      ((i >> 1) + i) & 1,
    ]);
  },
  stripes: ({ length, thick, unit, shape }) => {
    const count = Math.max(2, Math.round(length / (unit * 0.55)));
    const du = length / count;
    return Array.from({ length: count }, (_, i) => [
      shape(
        [
          [i * du, 0],
          [(i + 1) * du, 0],
          [(i + 1) * du, thick],
          [i * du, thick],
        ],
        1,
      ),
      i & 1,
    ]);
  },
  scales: ({ length, thick, next, unit, shape }) => {
    const step = unit * 0.42;
    const list = [];
    // Starts one step early so that the strip's beginning is covered too. With unit 100 the step
    // is 42: the middle row's first scale would begin at -21, is cut to 0 and has its tip at 31.5.
    // A scale is 1.25 steps long, so the next one in its row, drawn later, lies over its end.
    for (let u = -step; u < length; u += step) {
      for (const row of [0, 1, 2]) {
        const at = u + (row % 2) * step * 0.5;
        const v = (row * thick) / 3;
        const end = Math.min(length, at + step * 1.25);
        if (end > 4)
          list.push([
            shape(
              [
                [Math.max(0, at), v + 1],
                [end - step * 0.35, v + 1],
                [end, v + thick / 6],
                [end - step * 0.35, v + thick / 3 - 1],
                [Math.max(0, at), v + thick / 3 - 1],
              ],
              9,
            ),
            next(),
          ] as [string, number]);
      }
    }
    return list;
  },
};

/** Cuts a length into uneven pieces. */
function spans(length: number, size: number, next: () => number, shift = 0): Point[] {
  // A shifted row gets one piece more, since its two half pieces at the ends make up one whole.
  // Short lengths still give at least one piece.
  const count = Math.max(1, Math.round(length / size)) + (shift ? 1 : 0);
  const widths = Array.from({ length: count }, (_, i) =>
    shift && (i === 0 || i === count - 1) ? 0.5 : 0.72 + next() * 0.56,
  );
  // The weights are scaled to fill the length exactly, and each result is a pair of start and
  // length, not a place. Weights 0.5, 1, 1, 0.5 over 300 give pieces of 50, 100, 100 and 50.
  const total = widths.reduce((sum, width) => sum + width, 0);
  let at = 0;
  return widths.map((width) => {
    const span = [at, (width / total) * length];
    at += span[1];
    return span;
  });
}

/**
 * Picks a pattern, lets it lay out pieces in strip coordinates (u, v), and paints them over a base
 * in the gap colour. One source, next, feeds every random choice, so an extra draw anywhere
 * changes what the later pieces get.
 */
export function course(
  sheet: Sheet,
  look: Look,
  box: Box,
  { seed = 1, standing = box.h > box.w, unit }: { seed?: number; standing?: boolean; unit?: number } = {},
) {
  const next = scatter(seed * 7 + 3);
  const { x, y, w, h } = box;
  const [length, thick] = standing ? [h, w] : [w, h];
  // Called first though it is painted last, so its draws from next come before those of the
  // pieces.
  const over = look.over?.(sheet, box, next) ?? '';
  // These patterns bring their own base or need none, so they leave before the shared base and
  // filter below.
  if (look.joint === 'tubes' || look.joint === 'bamboo')
    return tubes(sheet, look, box, standing, next) + over;
  if (look.joint === 'facets') return facetStrip(sheet, look, box, next) + over;
  if (look.joint === 'trunk') return trunk(sheet, look, box, standing, next) + over;

  const place = standing
    ? (u: number, v: number) => [x + v, y + u]
    : (u: number, v: number) => [x + u, y + v];
  const strip = {
    length,
    thick,
    next,
    unit: (unit ?? thick) * (look.length ?? 1),
    rect: (u: number, v: number, du: number, dv: number, r = 4) =>
      standing ? roundRect(x + v, y + u, dv, du, r) : roundRect(x + u, y + v, du, dv, r),
    shape: (points: Point[], r = 6) =>
      softPolygon(
        points.map(([u, v]) => place(u, v)),
        r,
      ),
  };
  // With a second colour the choice mixes between the two. Without one it only shades the colour,
  // from -0.035 at choice 0 to 0.035 at 1.
  const pieces = JOINTS[look.joint ?? 'solid'](strip).map(([d, choice]) =>
    path(
      d,
      fill(
        sheet,
        look,
        look.second ? mix(look.colour, look.second, choice) : shade(look.colour, (choice - 0.5) * 0.07),
        standing,
      ),
    ),
  );
  const options = {
    ...(look.material === 'metal' ? SHINY : RECIPES[look.material ?? 'stone']),
    octaves: 3,
    ...look.surface,
    seed,
    margin: 0.012,
  };
  // Rivets sit near the four corners of the whole strip, not of each plate: at thickness 100, 16
  // pixels from the ends and at 16 and 84 across. They are added after the filtered group, so its
  // filter does not touch them.
  const studs =
    look.joint === 'plates'
      ? [0, 1]
          .flatMap((end) =>
            [0.16, 0.84].map((v) => place(end ? length - thick * 0.16 : thick * 0.16, thick * v)),
          )
          .map(([px, py]) => rivet(sheet, px, py, Math.max(3, thick * 0.055), look.colour))
      : [];
  return (
    path(roundRect(x, y, w, h, 6), look.gap ?? shade(look.colour, -0.34)) +
    group(pieces, { filter: surface(sheet, standing ? turned(options) : options) }) +
    studs.join('') +
    over
  );
}

/** Round bars side by side, with knots (bamboo) or flanges (pipes). */
function tubes(sheet: Sheet, look: Look, { x, y, w, h }: Box, standing: boolean, next: () => number) {
  const [length, thick] = standing ? [h, w] : [w, h];
  // Shares of the thickness, which must sum to 1 for the bars to fill the strip.
  const rows = thick > 70 ? [0.26, 0.48, 0.26] : [0.5, 0.5];
  const rect = (u: number, v: number, du: number, dv: number, r: number) =>
    standing ? roundRect(x + v, y + u, dv, du, r) : roundRect(x + u, y + v, du, dv, r);
  const across = (colour: string) => {
    const t = tones(colour);
    const metal = look.joint === 'tubes';
    return sheet.linear(
      [
        [0, t.dark],
        [0.2, metal ? t.glow : t.light],
        [0.34, metal ? t.pale : t.light],
        [0.5, colour],
        [0.82, t.dark],
        [1, t.deep],
      ],
      { angle: standing ? 0 : 90 },
    );
  };
  let v = 0;
  const parts = rows.map((share, row) => {
    const dv = thick * share;
    // Of three bars the outer two take the second colour, of two bars the first.
    const colour = look.second && row % 2 === 0 ? look.second : look.colour;
    const at = v;
    v += dv;
    // Joints are spaced by the bar's own width: a bar 48 wide has a bamboo knot about every 211
    // pixels and a flange about every 288. A flange is slightly wider than its bar, a knot
    // slightly narrower.
    const joints = spans(length, dv * (look.joint === 'bamboo' ? 4.4 : 6), next).map(([u]) =>
      look.joint === 'bamboo'
        ? path(rect(u - 3, at + dv * 0.01, 8, dv * 0.98, 4), across(shade(colour, 0.05))) +
          path(rect(u + 5, at + dv * 0.04, 2.5, dv * 0.92, 1), shade(colour, -0.3), { opacity: 0.7 })
        : path(
            rect(u - dv * 0.16, at - dv * 0.02, dv * 0.32, dv * 1.04, 4),
            across(look.gap ?? shade(colour, -0.06)),
            { stroke: shade(colour, -0.42), width: 1.6 },
          ),
    );
    // The first span starts at 0, so its joint would sit on the strip's end and is dropped. A bar
    // with a single span has no joints.
    return (
      path(rect(0, at + 1, length, dv - 2, dv * 0.2), across(colour), {
        stroke: shade(colour, -0.4),
        width: 1.5,
      }) + joints.slice(1).join('')
    );
  });
  return path(roundRect(x, y, w, h, 6), shade(look.colour, -0.4)) + parts.join('');
}

/** Cut crystal or folded paper: triangles that face this way and that. */
function facetStrip(sheet: Sheet, look: Look, { x, y, w, h }: Box, next: () => number) {
  const standing = h > w;
  const [length, thick] = standing ? [h, w] : [w, h];
  const count = Math.max(2, Math.round(length / (thick * (look.length ?? 1) * 0.8)));
  const rows = thick > 60 ? 2 : 1;
  const t = tones(look.colour);
  const u = tones(look.second ?? look.colour);
  const ramp = [t.deep, t.dark, look.colour, u.base, u.light, u.glow, u.pale];
  // The two ends keep their u and the outer edges their v, so the strip's outline stays straight.
  // Inner points move at most 0.35 of a cell along it, too little for neighbours to cross.
  const point = (i: number, j: number) => {
    const inner = j > 0 && j < rows;
    const pu = ((i + (i > 0 && i < count ? (next() - 0.5) * 0.7 : 0)) / count) * length;
    const pv = (j / rows + (inner ? (next() - 0.5) * 0.34 : 0)) * thick;
    return standing ? [x + pv, y + pu] : [x + pu, y + pv];
  };
  // The points are worked out once and shared. Calling point again for the same corner would draw
  // new random numbers and tear gaps between the triangles.
  const grid = Array.from({ length: count + 1 }, (_, i) =>
    Array.from({ length: rows + 1 }, (_, j) => point(i, j)),
  );
  const faces: string[] = [];
  for (let i = 0; i < count; i++) {
    for (let j = 0; j < rows; j++) {
      const [a, b, c, d] = [grid[i][j], grid[i + 1][j], grid[i + 1][j + 1], grid[i][j + 1]];
      const halves =
        next() < 0.5
          ? [
              [a, b, c],
              [a, c, d],
            ]
          : [
              [a, b, d],
              [b, c, d],
            ];
      halves.forEach((points, k) => {
        // Faces in the first row and the first half of a cell are lighter, as if lit from there. A
        // level of 0.5 runs from 0.6, rounded to tone 4 of the ramp, to 0.42, tone 3. The highest
        // levels pass 1, hence the clamp in tone.
        const level = 0.18 + next() * 0.5 + (j === 0 ? 0.16 : -0.06) + (k === 0 ? 0.1 : -0.04);
        const tone = (l: number) =>
          ramp[Math.max(0, Math.min(ramp.length - 1, Math.round(l * (ramp.length - 1))))];
        faces.push(
          path(polygon(points), sheet.linear([tone(level + 0.1), tone(level - 0.08)], { angle: 60 }), {
            stroke: u.glow,
            width: 0.9,
          }),
        );
      });
    }
  }
  return faces.join('');
}

/** Living wood: a body that swells and bends, with strands twisted around it. */
function trunk(sheet: Sheet, look: Look, { x, y, w, h }: Box, standing: boolean, next: () => number) {
  const [length, thick] = standing ? [h, w] : [w, h];
  const place = standing
    ? (u: number, v: number) => [x + v, y + u]
    : (u: number, v: number) => [x + u, y + v];
  const steps = Math.max(4, Math.round(length / (thick * 1.3)));
  /** A strand between two lines across the strip. */
  const strand = (from: number, to: number, sway: number, phase: number) => {
    // Follows one edge of the strand along the trunk as a sine wave. The sign makes the random
    // roughness pull both edges inward, and the clamp keeps a swaying strand within the strip's
    // thickness.
    const side = (edge: number, sign: number) =>
      Array.from({ length: steps + 1 }, (_, i) =>
        place(
          (i / steps) * length,
          Math.min(
            thick,
            Math.max(0, (edge + sway * Math.sin(i * 0.9 + phase) + sign * next() * 0.035) * thick),
          ),
        ),
      );
    // The second edge is reversed so that the outline runs up one side and back down the other;
    // otherwise it would cross itself.
    return smooth([...side(from, 1), ...side(to, -1).reverse()], 0.8);
  };
  const options = {
    ...RECIPES.wood,
    bevel: 11,
    height: 1.2,
    octaves: 3,
    grain: 0.55,
    frequency: [0.012, 0.075],
    mottle: 0.24,
    ...look.surface,
    seed: Math.round(next() * 90),
    margin: 0.015,
  };
  // Each row is from, to, sway, phase and change of shade. The first is the full-width body and
  // must stay first, since the others are painted over it in this order.
  const strands = [
    [0.0, 1.0, 0, 0, -0.05],
    [0.02, 0.46, 0.05, 0.4, 0.03],
    [0.5, 0.97, 0.04, 2.4, -0.02],
    [0.24, 0.7, 0.16, 1.2, 0.06],
  ];
  // Each strand is lit by itself, else they would melt into one.
  return strands
    .map(([from, to, sway, phase, light]) =>
      path(strand(from, to, sway, phase), fill(sheet, look, shade(look.colour, light), standing), {
        filter: surface(sheet, standing ? turned(options) : options),
      }),
    )
    .join('');
}
