/**
 * The worlds that players build with: each is described by what it is made of, a sign and a charm, and everything else
 * follows. A pack can also bring any part of a theme itself.
 */
import { packBackdrop } from '../backdrops/pack';
import type { Terrain } from '../backdrops/skylines';
import { mix, shade, tones } from '../colour';
import { metal } from '../materials';
import { crystals, leaf } from '../motifs';
import { circle, polygon, roundRect } from '../shapes';
import { type Draw, group, path, type Sheet } from '../svg';
import type { Look } from './course';
import { island } from './islands';
import type { Lettering } from './logo';
import type { World } from './panels';
import { aura, clasp, inked } from './props';
import type { Theme } from './set';

export interface Pack {
  walls: Look;
  beams?: Look;
  trim: string;
  field: string;
  accent: string;
  edge?: string;
  /** 200 wide and high around the origin. */
  sign: Draw;
  /** 100 wide and high around the origin. */
  charm: Draw;
  /** Charms lie on discs in the corners. */
  medals?: boolean;
  /** The outline of the frame's sides. */
  rim?: keyof typeof RIMS;
  ledge?: World['ledge'];
  /** What hangs on the upper pillar, x 0 to 96, y 150 to 560. */
  hang?: (sheet: Sheet, seed: number) => string;
  /** From above. */
  sky: string[];
  /** The colour of its light. */
  light?: string;
  /** Two or three lines of land: kind and colour. */
  land: [Terrain, string][];
  /** The island's top, and the land before everything. */
  ground: string;
  rock?: string;
  /** One or two things that stand about, around 170 high, from their foot. */
  grow?: Draw[];
  /** What stands for them in the backdrop, where the painter has finer plants. */
  wild?: Draw[];
  /** The colour of what floats in the air. */
  dust?: string;
  logo: Partial<Lettering> & { colour: string; gem: string };
  /** More of the landscape, behind the giant signs. */
  scenery?: Draw;
}

/** A colour as a lit surface. */
export const lit = (sheet: Sheet, colour: string, angle = 55) => {
  const t = tones(colour);
  return sheet.linear([t.glow, colour, t.dark], { angle });
};

/** A colour as a ball. */
export const ball = (sheet: Sheet, colour: string) => {
  const t = tones(colour);
  return sheet.radial(
    [
      [0, t.pale],
      [0.2, t.glow],
      [0.6, colour],
      [1, t.dark],
    ],
    { cx: 0.4, cy: 0.36, r: 0.7, fx: 0.33, fy: 0.28 },
  );
};

/** A part of a sign. */
export const part = (sheet: Sheet, d: string, colour: string, angle = 55) =>
  path(d, lit(sheet, colour, angle), { stroke: shade(colour, -0.36), width: 3.5 });

/** A line with a dark edge. */
export const wire = (d: string, colour: string, width: number) =>
  path(d, 'none', { stroke: shade(colour, -0.4), width: width + 5 }) +
  path(d, 'none', { stroke: colour, width }) +
  path(d, 'none', { stroke: tones(colour).pale, width: width * 0.25, opacity: 0.6 });

/**
 * Frames and panels mirror what stands on their right, which has the even seeds: signs are turned back, since some
 * carry letters.
 */
export const readable = (
  markup: string,
  seed: number,
  { scale, ...place }: { scale: number; x?: number; y?: number; turn?: number },
) => group(markup, { ...place, scale: seed % 2 === 0 ? [-scale, scale] : scale });

const along = (step: number, draw: (x: number, y: number) => string) =>
  Array.from({ length: Math.floor(1330 / step) }, (_, i) => draw(60 + i * step, i)).join('');

/** What looks out from behind a frame's side: outlines that name a world before its colours do. */
const RIMS = {
  plain: () => '',
  scallops: (sheet: Sheet, colour: string, edge: string) =>
    along(74, (y) => path(circle(16, y, 38), lit(sheet, colour), { stroke: edge, width: 6 })),
  spikes: (sheet: Sheet, colour: string, edge: string) =>
    along(112, (y) =>
      path(
        polygon([
          [20, y - 26],
          [-24, y],
          [20, y + 26],
        ]),
        lit(sheet, colour),
        { stroke: edge, width: 5 },
      ),
    ),
  steps: (sheet: Sheet, colour: string, edge: string) =>
    along(
      190,
      (y) =>
        path(roundRect(-12, y, 40, 110, 6), lit(sheet, colour), { stroke: edge, width: 6 }) +
        path(roundRect(-24, y + 30, 40, 50, 5), lit(sheet, colour), { stroke: edge, width: 6 }),
    ),
  knobs: (sheet: Sheet, colour: string, edge: string) =>
    along(
      220,
      (y) =>
        path(roundRect(-10, y - 12, 40, 24, 4), lit(sheet, shade(colour, -0.1)), { stroke: edge, width: 5 }) +
        path(circle(-12, y, 14), ball(sheet, colour), { stroke: edge, width: 5 }),
    ),
  leaves: (sheet: Sheet, colour: string) =>
    along(120, (y, i) =>
      [-130, -90, -50]
        .map((turn, k) => leaf(sheet, 14, y, 40, turn, shade(colour, (k - 1) * 0.05 + (i % 2) * 0.04)))
        .join(''),
    ),
  crystals: (sheet: Sheet, colour: string) =>
    along(230, (y, i) =>
      group(crystals(sheet, 0, 0, 58, i % 2 ? colour : mix(colour, '#ffffff', 0.35), i + 2, 4), {
        x: 38,
        y: y + 40,
        turn: -86,
      }),
    ),
  pixels: (sheet: Sheet, colour: string, edge: string) =>
    along(140, (y, i) =>
      path(`M24 ${y}H0v20H-18v26H0v20H24Z`, lit(sheet, i % 2 ? colour : shade(colour, 0.12)), {
        stroke: edge,
        width: 5,
      }),
    ),
};

export function packTheme(pack: Pack): Theme {
  const { walls, accent, trim, sign, charm, ground, medals = false, grow = [], rim = 'plain' } = pack;
  const edge = pack.edge ?? mix(shade(walls.colour, -0.5), '#120a18', 0.45);
  const emblem = (sheet: Sheet) => group(inked(sheet, sign(sheet), 6, edge), { scale: 0.94 });
  const small = (sheet: Sheet) => inked(sheet, charm(sheet), 5, edge);
  const rock = pack.rock ?? mix(walls.colour, '#4a4254', 0.4);
  // The map shows these worlds before the stars.
  const land = { rock, ground, air: mix(pack.sky[pack.sky.length - 1], '#5c3cb0', 0.66) };

  const map = (sheet: Sheet) =>
    island(
      sheet,
      land,
      (at) => {
        const put = (u: number, v: number, thing: string) => group(thing, at(u, v));
        const [left, right = left] = grow;
        return [
          left ? put(-0.74, -0.3, left(sheet)) : '',
          right ? put(0.74, -0.3, right(sheet)) : '',
          put(
            0,
            0.12,
            path(circle(0, 0, 122, 30), '#000000', { opacity: 0.2 }) +
              group(emblem(sheet), { y: -132, scale: 1.46 }),
          ),
          ...[
            [-0.72, 0.3, 0.86],
            [0.72, 0.32, 0.86],
            [-0.34, 0.72, 0.6],
            [0.38, 0.74, 0.6],
          ].map(([u, v, scale]) => put(u, v, group(small(sheet), { y: -44 * scale, scale }))),
        ];
      },
      { seed: ground.length + (Number.parseInt(ground.slice(1, 5), 16) % 40) },
    );

  return {
    walls,
    beams: pack.beams,
    trim,
    field: pack.field,
    edge,
    accent,
    emblem,
    corner: (sheet, seed) =>
      medals
        ? metal(sheet, circle(36, 36, 46), { colour: trim, bevel: 8 }) +
          path(circle(36, 36, 34), pack.field, { stroke: edge, width: 3 }) +
          readable(small(sheet), seed, { x: 36, y: 36, scale: 0.58 })
        : readable(small(sheet), seed, { x: 37, y: 37, scale: 0.92 }),
    ledge: pack.ledge,
    pillar: (sheet, seed) =>
      (pack.hang?.(sheet, seed) ?? readable(small(sheet), seed, { x: 48, y: 330, scale: 0.86 })) +
      clasp(sheet, -5, 610, 106, 24, trim) +
      group(aura(sheet, 84, accent, 0.5) + readable(emblem(sheet), seed, { scale: 0.5 }), { x: 48, y: 720 }) +
      clasp(sheet, -5, 806, 106, 24, trim) +
      readable(small(sheet), seed, { x: 48, y: 1060, scale: 0.86 }) +
      readable(small(sheet), seed, { x: 150, y: 1446, scale: 0.7 }),
    behind: (sheet) => RIMS[rim](sheet, rim === 'leaves' || rim === 'crystals' ? accent : walls.colour, edge),
    land,
    map,
    logo: {
      material: 'plastic',
      side: shade(pack.logo.colour, -0.36),
      front: (sheet) =>
        group(small(sheet), { x: 72, y: 46, scale: 0.66 }) +
        group(small(sheet), { x: 1328, y: 46, scale: 0.66 }),
      ...pack.logo,
    },
    backdrop: packBackdrop(pack, rock),
  };
}
