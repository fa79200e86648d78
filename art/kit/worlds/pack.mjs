/**
 * The worlds that players build with: each is described by what it is made of, a sign and a charm, and everything else
 * follows. A pack can also bring any part of a theme itself.
 */
import { mix, shade, tones } from '../colour.mjs';
import { METALS, metal } from '../materials.mjs';
import { crystals, leaf } from '../motifs.mjs';
import { circle, polygon, roundRect } from '../shapes.mjs';
import { group, path } from '../svg.mjs';
import { island } from './islands.mjs';
import { aura, clasp, inked } from './props.mjs';
import { haze, motes, range, sky, stand, vignette } from './scenery.mjs';

/**
 * @typedef {import('../svg.mjs').Sheet} Sheet
 * @typedef {(sheet: Sheet) => string} Draw
 *
 * @typedef {object} Pack
 * @property {import('./course.mjs').Look} walls
 * @property {import('./course.mjs').Look} [beams]
 * @property {string} trim
 * @property {string} field
 * @property {string} accent
 * @property {string} [edge]
 * @property {Draw} sign            200 wide and high around the origin
 * @property {Draw} charm           100 wide and high around the origin
 * @property {boolean} [medals]     charms lie on discs in the corners
 * @property {keyof typeof RIMS} [rim]  the outline of the frame's sides
 * @property {import('./panels.mjs').World['ledge']} [ledge]
 * @property {(sheet: Sheet, seed: number) => string} [hang]  what hangs on the upper pillar, x 0 to 96, y 150 to 560
 * @property {string[]} sky         from above
 * @property {string} [light]       the colour of its light
 * @property {[string, string][]} land  two or three lines of land: kind and colour
 * @property {string} ground        the island's top, and the land before everything
 * @property {string} [rock]
 * @property {Draw[]} [grow]        one or two things that stand about, around 170 high, from their foot
 * @property {string} [dust]        the colour of what floats in the air
 * @property {Partial<import('./logo.mjs').Lettering> & { colour: string, gem: string }} logo
 * @property {Draw} [scenery]       more of the landscape, behind the giant signs
 */

/** A colour as a lit surface. @param {Sheet} sheet @param {string} colour */
export const lit = (sheet, colour, angle = 55) => {
  const t = tones(colour);
  return sheet.linear([t.glow, colour, t.dark], { angle });
};

/** A colour as a ball. @param {Sheet} sheet @param {string} colour */
export const ball = (sheet, colour) => {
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

/** A part of a sign. @param {Sheet} sheet @param {string} d @param {string} colour */
export const part = (sheet, d, colour, angle = 55) =>
  path(d, lit(sheet, colour, angle), { stroke: shade(colour, -0.36), width: 3.5 });

/** A line with a dark edge. @param {string} d */
export const wire = (d, colour, width) =>
  path(d, 'none', { stroke: shade(colour, -0.4), width: width + 5 }) +
  path(d, 'none', { stroke: colour, width }) +
  path(d, 'none', { stroke: tones(colour).pale, width: width * 0.25, opacity: 0.6 });

/**
 * Frames and panels mirror what stands on their right, which has the even seeds: signs are turned back, since some
 * carry letters.
 */
export const readable = (markup, seed, { scale, ...place }) =>
  group(markup, { ...place, scale: seed % 2 === 0 ? [-scale, scale] : scale });

const along = (step, draw) =>
  Array.from({ length: Math.floor(1330 / step) }, (_, i) => draw(60 + i * step, i)).join('');

/** What looks out from behind a frame's side: outlines that name a world before its colours do. */
const RIMS = {
  plain: () => '',
  scallops: (sheet, colour, edge) =>
    along(74, (y) => path(circle(16, y, 38), lit(sheet, colour), { stroke: edge, width: 6 })),
  spikes: (sheet, colour, edge) =>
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
  steps: (sheet, colour, edge) =>
    along(
      190,
      (y) =>
        path(roundRect(-12, y, 40, 110, 6), lit(sheet, colour), { stroke: edge, width: 6 }) +
        path(roundRect(-24, y + 30, 40, 50, 5), lit(sheet, colour), { stroke: edge, width: 6 }),
    ),
  knobs: (sheet, colour, edge) =>
    along(
      220,
      (y) =>
        path(roundRect(-10, y - 12, 40, 24, 4), lit(sheet, shade(colour, -0.1)), { stroke: edge, width: 5 }) +
        path(circle(-12, y, 14), ball(sheet, colour), { stroke: edge, width: 5 }),
    ),
  leaves: (sheet, colour) =>
    along(120, (y, i) =>
      [-130, -90, -50]
        .map((turn, k) => leaf(sheet, 14, y, 40, turn, shade(colour, (k - 1) * 0.05 + (i % 2) * 0.04)))
        .join(''),
    ),
  crystals: (sheet, colour) =>
    along(230, (y, i) =>
      group(crystals(sheet, 0, 0, 58, i % 2 ? colour : mix(colour, '#ffffff', 0.35), i + 2, 4), {
        x: 38,
        y: y + 40,
        turn: -86,
      }),
    ),
  pixels: (sheet, colour, edge) =>
    along(140, (y, i) =>
      path(`M24 ${y}H0v20H-18v26H0v20H24Z`, lit(sheet, i % 2 ? colour : shade(colour, 0.12)), {
        stroke: edge,
        width: 5,
      }),
    ),
};

/** @param {Pack} pack @returns {import('./set.mjs').Theme} */
export function packTheme(pack) {
  const {
    walls,
    accent,
    trim,
    sign,
    charm,
    ground,
    medals = false,
    grow = [],
    light = '#fff0c0',
    dust = '#ffffff',
    rim = 'plain',
  } = pack;
  const edge = pack.edge ?? mix(shade(walls.colour, -0.5), '#120a18', 0.45);
  const emblem = (sheet) => group(inked(sheet, sign(sheet), 6, edge), { scale: 0.94 });
  const small = (sheet) => inked(sheet, charm(sheet), 5, edge);
  const rock = pack.rock ?? mix(walls.colour, '#4a4254', 0.4);
  const land = { rock, ground };

  const map = (sheet) =>
    island(
      sheet,
      land,
      (at) => {
        const put = (u, v, thing) => group(thing, at(u, v));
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

  const background = (sheet) => {
    const fog = pack.sky[pack.sky.length - 1];
    const heights = [
      [720, 330, 9],
      [850, 250, 8],
      [930, 170, 7],
    ];
    sheet.add(
      sky(sheet, pack.sky),
      haze(sheet, 440, 420, 720, 420, light, 0.75),
      haze(sheet, 1440, 560, 520, 340, accent, 0.35),
      ...pack.land.slice(0, -1).map(([kind, colour], i) =>
        range(sheet, kind, {
          y: heights[i][0],
          height: heights[i][1],
          colour,
          fog,
          count: heights[i][2],
          seed: i * 5 + ground.charCodeAt(2),
        }),
      ),
      pack.scenery?.(sheet) ?? '',
      ...(grow[0]
        ? [
            [262, 960, 2.6],
            [1330, 950, 2.2],
          ].map(([x, y, scale]) => stand(grow[0](sheet), x, y, scale))
        : []),
      range(sheet, ...nearest(pack.land)),
      stand(emblem(sheet), 440, 760, 2),
      stand(emblem(sheet), 1420, 770, 1.8),
      ...(grow[1]
        ? [
            [600, 1010, 1.9],
            [1530, 1020, 2.3],
          ].map(([x, y, scale]) => stand(grow[1](sheet), x, y, scale))
        : []),
      range(sheet, 'hills', {
        y: 1030,
        height: 90,
        colour: ground,
        fog: shade(ground, -0.25),
        count: 7,
        seed: 3,
      }),
      ...[
        [286, 990, 1.5],
        [560, 1004, 1.2],
        [1318, 1004, 1.3],
        [1512, 994, 1.5],
      ].map(([x, y, scale]) => stand(small(sheet), x, y, scale)),
      motes(sheet, dust, { count: 60, size: 7 }),
      vignette(sheet, shade(pack.field, -0.06), 0.62),
    );
  };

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
    background,
  };
}

/** The line of land that stands before the giant signs. @returns {[string, { y: number, height: number, colour: string, fog: string, count: number, seed: number }]} */
function nearest(land) {
  const [kind, colour] = land[land.length - 1];
  return [kind, { y: 950, height: 150, colour, fog: mix(colour, METALS.dark, 0.3), count: 9, seed: 12 }];
}
