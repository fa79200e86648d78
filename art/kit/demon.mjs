/**
 * The boss of the Inferno, built from parts that move: a pose goes in, a lit picture comes out.
 *
 *   drawDemon({ ...STANDING, jaw: 0.6 })     the whole SVG, 1024 × 1024
 *
 * A pose says where the hands, the head and the chest are; elbows, fingers and wings follow. Eight stolen lights
 * burn behind his ribs. The Gem of Power isn't drawn: the game spins it over his raised hand.
 */
import { mix, shade } from './colour.mjs';
import { blur, glow, innerShadow, outline, surface } from './light.mjs';
import { circle, corners, polygon, smooth, star, wobble } from './shapes.mjs';
import { createSheet, group, path, round, scatter } from './svg.mjs';

export const DEMON_SIZE = 1024;

/** @typedef {[number, number]} Point */
/**
 * @typedef {object} DemonPose
 * @property {number} phase     where he is in a breath, 0 to 1; flames and smoke run with it
 * @property {Point} chest      how far the body has moved
 * @property {number} lean      degrees; + falls towards the right
 * @property {number} breath    how full the chest is, -1 to 1
 * @property {Point} head       how far the head has moved on the neck
 * @property {number} nod       degrees
 * @property {number} jaw       0 shut, 1 roaring
 * @property {number} eyes      0 out, 1 burning, 1.5 blazing
 * @property {number} furnace   how bright the lights behind the ribs burn
 * @property {Point} gem        the middle of the gem that he holds
 * @property {Point} hand       the free hand's wrist
 * @property {number} palm      how the free hand is turned; 180 points down, 270 across the body, 360 up
 * @property {number} bend      how his free elbow stands: -1 outwards over a low hand, 1 under a raised one
 * @property {number} reach     size of the free hand: it comes closer
 * @property {number} grip      0 open, 1 a fist
 * @property {number} wings     0 folded, 1 wide
 * @property {{ at: Point, size: number, trail?: Point, fading?: number }} [fire]  what he hurls
 * @property {number} [circle]  the sign that he casts, 0 to 1
 * @property {number} [hit]     the flash of a blow, 0 to 1
 */

/** @type {DemonPose} */
export const STANDING = {
  phase: 0,
  chest: [0, 0],
  lean: 0,
  breath: 0,
  head: [0, 0],
  nod: 0,
  jaw: 0.12,
  eyes: 1,
  furnace: 1,
  gem: [225, 236],
  hand: [896, 776],
  palm: 170,
  bend: -1,
  reach: 1,
  grip: 0.22,
  wings: 0.75,
};

const HIDE = '#573a86';
const PLATE = '#2f2348';
const HORN = '#cdb894';
const EMBER = '#ff7a22';
const HOT = '#ffd76a';
const WHITE_HOT = '#fff8dc';
const LINE = '#130a22';

/** One light of every world that he has devoured. */
const STOLEN = ['#7dff6a', '#ffc83d', '#6fe3ff', '#ff6fb1', '#b48bff', '#ffffff', '#4fa8ff', '#ff9440'];

const mid = ([ax, ay], [bx, by], t = 0.5) => [ax + (bx - ax) * t, ay + (by - ay) * t];

/** A tapering body along a line: horns, fingers, bones. @param {Point[]} line @param {number[]} radii */
function tube(line, radii) {
  /** @type {Point[]} */
  const left = [];
  /** @type {Point[]} */
  const right = [];
  line.forEach(([x, y], i) => {
    const [ax, ay] = line[Math.max(0, i - 1)];
    const [bx, by] = line[Math.min(line.length - 1, i + 1)];
    const l = Math.hypot(bx - ax, by - ay) || 1;
    const [nx, ny] = [(-(by - ay) / l) * radii[i], ((bx - ax) / l) * radii[i]];
    left.push([x + nx, y + ny]);
    right.unshift([x - nx, y - ny]);
  });
  return smooth([...left, ...right]);
}

/** Points on a quadratic curve. @returns {Point[]} */
const bow = (a, b, c, n = 7) =>
  Array.from({ length: n }, (_, i) => {
    const t = i / (n - 1);
    return mid(mid(a, b, t), mid(b, c, t), t);
  });

const taper = (from, to, n = 7, power = 1) =>
  Array.from({ length: n }, (_, i) => from + (to - from) * (i / (n - 1)) ** power);

/** Where the elbow of an arm is whose bones are a and b long. `bend` is 1 to the left of the way to the hand, -1 to its right, 0 straight. */
function elbow([sx, sy], [hx, hy], a, b, bend) {
  const d = Math.min(Math.hypot(hx - sx, hy - sy), a + b - 1);
  const along = (a * a - b * b + d * d) / (2 * d);
  const off = Math.sqrt(Math.max(0, a * a - along * along)) * bend;
  const l = Math.hypot(hx - sx, hy - sy) || 1;
  const [ux, uy] = [(hx - sx) / l, (hy - sy) / l];
  return [sx + ux * along - uy * off, sy + uy * along + ux * off];
}

/** @param {import('./svg.mjs').Sheet} sheet */
function parts(sheet) {
  /** Lit hide; `deep` is how far it sinks into the dark on the far side. */
  const flesh = (d, { colour = HIDE, deep = 0.15, ...options } = {}) => {
    const fill = sheet.linear([shade(colour, 0.08, 1.1), colour, mix(shade(colour, -deep), '#2a0f3a', 0.3)]);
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
  const plate = (d, options = {}) =>
    flesh(d, { colour: PLATE, bevel: 13, grain: 0.3, shine: 0.4, gloss: 16, ...options });
  const bone = (d, options = {}) =>
    flesh(d, {
      colour: HORN,
      bevel: 12,
      grain: 0.34,
      frequency: 0.09,
      sheen: '#fff4d8',
      shine: 0.3,
      ...options,
    });
  /** Cracks in the hide, with the fire behind them. @param {Point[][]} lines */
  const ember = (lines, width, heat = 1) => {
    const sharp = (line) => {
      const edge = (side) =>
        line.map(([x, y], i) => [
          x + side * width * Math.sin((i / (line.length - 1)) * Math.PI),
          y + (side * width) / 2,
        ]);
      return polygon(/** @type {Point[]} */ ([...edge(1), ...edge(-1).reverse()]));
    };
    const d = lines.map(sharp).join('');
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
  function limb(from, to, radii, options) {
    const n = radii.length;
    const line = Array.from({ length: n }, (_, i) => mid(from, to, i / (n - 1)));
    return flesh(tube(/** @type {Point[]} */ (line), radii), options);
  }

  function claw(line, size) {
    const tip = line.at(-1);
    const [bx, by] = line.at(-3);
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

  function finger(a, b, c, size) {
    const line = bow(a, b, c);
    const knuckles = [1, 1.02, 1.2, 0.94, 0.88, 1.06, 0.72].map((k, i) => size * k * (1 - i * 0.035));
    return claw(line, size * 0.95) + flesh(tube(line, knuckles), { bevel: size * 0.85 });
  }

  return { flesh, plate, bone, ember, limb, finger };
}

/** A hand that carries the gem over its palm. Its origin is the gem's middle. */
function gemHand({ flesh, plate, finger }) {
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

/** The free hand, pointing up from its wrist. @param {number} grip */
function freeHand({ flesh, finger }, grip) {
  const curl = (x, spread, length, size) => {
    const tip = [x + spread * (1 - grip * 0.9), -92 - length * (1 - grip * 0.85)];
    return finger([x, -74], [x + spread * (0.7 + grip * 0.5), -96 - length * (0.62 - grip * 0.2)], tip, size);
  };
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

function head(sheet, kit, { jaw, eyes, phase }) {
  const { flesh, plate, bone, ember } = kit;
  const drop = jaw * 84 - 24;
  const both = (draw) => draw(-1) + draw(1);

  const horn = (side) => {
    const low = bow([side * 66, -190], [side * 196, -196], [side * 206, -282], 6);
    const line = [...low, ...bow([side * 206, -282], [side * 206, -344], [side * 140, -372], 5).slice(1)];
    const radii = taper(46, 2, line.length, 0.95);
    const rings = [1, 2, 3, 4, 5, 6].map((i) => {
      const [x, y] = line[i];
      const [px, py] = line[i - 1];
      const l = Math.hypot(x - px, y - py);
      const [ux, uy] = [(x - px) / l, (y - py) / l];
      const r = radii[i] * 0.96;
      const d = `M${[x - uy * r, y + ux * r].map(round).join(' ')}Q${[x - ux * 14, y - uy * 14, x + uy * r, y - ux * r].map(round).join(' ')}`;
      return path(d, 'none', { stroke: '#3a2a2c', width: 5, opacity: 0.6 });
    });
    const shadow = path(
      tube(line, radii),
      sheet.linear(
        [
          [0, '#3a1a2c', 0],
          [0.55, '#3a1a2c', 0.1],
          [1, '#2a1024', 0.85],
        ],
        { angle: side > 0 ? 120 : 60 },
      ),
    );
    const small = (x, y, size) =>
      bone(
        tube(
          bow([side * x, y], [side * (x + size), y + 6], [side * (x + size * 1.1), y - size * 0.9], 6),
          taper(size * 0.3, 1, 6),
        ),
        { colour: '#85705f', bevel: 8 },
      );
    return (
      small(98, -118, 46) +
      small(96, -158, 62) +
      bone(tube(line, radii), { bevel: 26 }) +
      shadow +
      rings.join('')
    );
  };

  const throat = smooth([
    [-70, -78],
    [0, -86],
    [70, -78],
    [60, -24 + drop],
    [0, 2 + drop],
    [-60, -24 + drop],
  ]);
  const mouth =
    path(throat, '#1c0610') +
    path(
      throat,
      sheet.radial(
        [
          [0, mix('#a32418', HOT, Math.min(1, jaw))],
          [0.45, mix('#6a1218', EMBER, Math.min(1, jaw))],
          [1, '#2a0812'],
        ],
        { cx: 0.5, cy: 0.6, r: 0.6 },
      ),
    );
  const chin = [
    [-100, -106],
    [-94, -46 + drop * 0.55],
    [-58, 12 + drop],
    [-22, 34 + drop],
    [0, 40 + drop],
    [22, 34 + drop],
    [58, 12 + drop],
    [94, -46 + drop * 0.55],
    [100, -106],
    [70, -50 + drop * 0.72],
    [34, -8 + drop],
    [0, -2 + drop],
    [-34, -8 + drop],
    [-70, -50 + drop * 0.72],
  ];
  const tusk = (side) =>
    bone(
      tube(
        bow([side * 52, 2 + drop], [side * 84, -30 + drop], [side * 74, -92 + drop * 0.86], 6),
        taper(15, 1, 6),
      ),
      { bevel: 8 },
    );
  const beard = [-40, -14, 14, 40]
    .map((x) =>
      bone(
        tube(
          [
            [x, 14 + drop],
            [x * 1.06, 44 + drop],
            [x * 1.02, (Math.abs(x) > 20 ? 66 : 84) + drop],
          ],
          [12, 9, 1],
        ),
        { colour: '#85705f', bevel: 7 },
      ),
    )
    .join('');
  const lowTeeth = [-24, -8, 8, 24]
    .map((x) =>
      bone(
        polygon([
          [x - 7, 0 + drop],
          [x + 7, 0 + drop],
          [x, -28 + drop],
        ]),
        { bevel: 4 },
      ),
    )
    .join('');
  const lowerJaw =
    beard +
    lowTeeth +
    flesh(smooth(/** @type {Point[]} */ (chin)), { bevel: 15, colour: shade(HIDE, -0.03) }) +
    both(tusk);
  const fangs = [-56, -38, -19, 0, 19, 38, 56]
    .map((x) =>
      bone(
        polygon([
          [x - 9, -84],
          [x + 9, -84],
          [x, Math.abs(x) === 38 ? -24 : -50],
        ]),
        { bevel: 5 },
      ),
    )
    .join('');

  const skull = flesh(
    smooth([
      [0, -246],
      [62, -236],
      [104, -196],
      [116, -142],
      [110, -100],
      [76, -78],
      [34, -84],
      [0, -80],
      [-34, -84],
      [-76, -78],
      [-110, -100],
      [-116, -142],
      [-104, -196],
      [-62, -236],
    ]),
    { bevel: 30 },
  );
  const cheek = (side) =>
    flesh(
      smooth([
        [side * 40, -112],
        [side * 84, -118],
        [side * 122, -146],
        [side * 124, -112],
        [side * 98, -82],
        [side * 62, -74],
        [side * 40, -84],
      ]),
      { bevel: 13, colour: shade(HIDE, 0.03) },
    );
  const socket = (side) =>
    path(
      smooth([
        [side * 18, -128],
        [side * 54, -166],
        [side * 112, -176],
        [side * 110, -128],
        [side * 62, -106],
      ]),
      '#12061c',
      { filter: blur(sheet, 5), opacity: 0.85 },
    );
  const brow = (side) =>
    plate(
      smooth(
        [
          [side * 2, -126],
          [side * 34, -146],
          [side * 78, -168],
          [side * 136, -196],
          [side * 112, -218],
          [side * 60, -212],
          [side * 22, -192],
          [side * 2, -176],
        ],
        0.8,
      ),
      { bevel: 15 },
    );
  const crest = plate(
    smooth(
      [
        [0, -122],
        [20, -160],
        [26, -214],
        [0, -268],
        [-26, -214],
        [-20, -160],
      ],
      0.8,
    ),
    { bevel: 13, colour: shade(PLATE, 0.05) },
  );
  const snout =
    flesh(
      smooth([
        [-17, -134],
        [17, -134],
        [26, -106],
        [40, -88],
        [26, -76],
        [-26, -76],
        [-40, -88],
        [-26, -106],
      ]),
      { bevel: 13 },
    ) +
    both((side) =>
      path(
        polygon([
          [side * 8, -86],
          [side * 25, -92],
          [side * 19, -80],
        ]),
        '#160818',
        { stroke: '#160818', width: 4 },
      ),
    );
  const heat = Math.min(1, eyes);
  const eye = (side) => {
    const big = polygon([
      [side * 24, -124],
      [side * 58, -145],
      [side * 98, -158],
      [side * 84, -134],
      [side * 50, -119],
    ]);
    const small = polygon([
      [side * 74, -110],
      [side * 102, -124],
      [side * 96, -108],
    ]);
    const light = path(big + small, sheet.linear([WHITE_HOT, HOT, EMBER], { angle: 90 }), { opacity: heat });
    const lit =
      heat > 0.04
        ? group(light, { filter: glow(sheet, EMBER, 6 + 7 * eyes, { strength: 0.9 * heat, margin: 1.2 }) })
        : '';
    return path(big + small, '#15060f', { stroke: '#15060f', width: 7 }) + lit;
  };
  const sign = ember(
    [
      [
        [0, -244],
        [1, -214],
        [0, -178],
      ],
      [
        [-15, -220],
        [-6, -206],
        [0, -198],
      ],
      [
        [15, -220],
        [6, -206],
        [0, -198],
      ],
    ],
    4,
    heat * (0.8 + 0.2 * Math.sin(phase * 2 * Math.PI)),
  );
  return [
    both(horn),
    mouth,
    fangs,
    lowerJaw,
    skull,
    both(socket),
    both(cheek),
    snout,
    both(eye),
    both(brow),
    crest,
    sign,
  ].join('');
}

/** The open ribs, and what burns behind them. */
function chest(sheet, { flesh, plate, bone, ember }, { breath, furnace, phase }) {
  const wide = 1 + breath * 0.028;
  const w = (x) => x * wide;
  const both = (draw) => draw(-1) + draw(1);
  const outlineOfTrunk = smooth([
    [0, -160],
    [w(110), -150],
    [w(206), -90],
    [w(212), 0],
    [w(168), 96],
    [122, 190],
    [104, 290],
    [70, 400],
    [-70, 400],
    [-104, 290],
    [-122, 190],
    [w(-168), 96],
    [w(-212), 0],
    [w(-206), -90],
    [w(-110), -150],
  ]);
  const neck = flesh(
    smooth([
      [-78, -190],
      [78, -190],
      [96, -110],
      [60, -60],
      [-60, -60],
      [-96, -110],
    ]),
    { bevel: 26, colour: shade(HIDE, -0.06) },
  );
  const trunk = flesh(outlineOfTrunk, { bevel: 44, deep: 0.2 });
  const hollow = smooth([
    [0, -44],
    [w(58), -24],
    [w(104), 40],
    [w(98), 118],
    [62, 196],
    [0, 262],
    [-62, 196],
    [w(-98), 118],
    [w(-104), 40],
    [w(-58), -24],
  ]);
  const lights = STOLEN.map((colour, i) => {
    const a = (i / 8) * Math.PI * 2 + 0.3;
    const drift = phase * Math.PI * 2 + i * 2.4;
    const x = Math.cos(a) * (i % 2 ? 34 : 62) + 7 * Math.sin(drift);
    const y = 96 + Math.sin(a) * 88 + 9 * Math.cos(drift);
    const r = 15 + 2 * Math.sin(drift + i);
    return (
      path(
        circle(x, y, r * 2.4),
        sheet.radial([
          [0, colour, 0.95],
          [0.4, colour, 0.5],
          [1, colour, 0],
        ]),
      ) +
      path(
        circle(x, y, r),
        sheet.radial(['#ffffff', mix(colour, '#ffffff', 0.5), colour], { cx: 0.42, cy: 0.4 }),
      )
    );
  }).join('');
  const burning = Math.min(1, furnace);
  const fire =
    path(hollow, '#1a0510', { stroke: LINE, width: 12 }) +
    group(
      path(
        hollow,
        sheet.radial(
          [
            [0, HOT],
            [0.3, EMBER],
            [0.62, '#b32a1c'],
            [1, '#3a0a1c'],
          ],
          { cx: 0.5, cy: 0.86, r: 0.8 },
        ),
        { opacity: 0.2 + 0.8 * burning },
      ) + group(lights, { opacity: 0.4 + 0.6 * burning }),
      { clip: sheet.clip(hollow) },
    );
  const ribs = [0, 1, 2, 3, 4]
    .map((i) =>
      both((side) => {
        const y = -4 + i * 47;
        const reach = [w(112), w(124), w(118), 98, 74][i];
        return bone(
          tube(
            bow([side * reach, y - 30], [side * reach * 0.74, y + 28], [side * (16 + i), y + 30], 6),
            taper(18 - i * 1.5, 3, 6),
          ),
          { bevel: 9, colour: mix(HORN, '#8a5a50', 0.25) },
        );
      }),
    )
    .join('');
  const pecs = both((side) =>
    flesh(
      smooth([
        [side * 14, -106],
        [side * w(100), -134],
        [side * w(196), -88],
        [side * w(190), -14],
        [side * w(124), 8],
        [side * 52, -34],
      ]),
      { bevel: 34, colour: shade(HIDE, 0.02) },
    ),
  );
  const flank = both((side) =>
    [0, 1, 2]
      .map((i) =>
        flesh(
          smooth([
            [side * (172 - i * 22), 26 + i * 56],
            [side * (126 - i * 16), 34 + i * 56],
            [side * (116 - i * 14), 74 + i * 54],
            [side * (150 - i * 22), 84 + i * 54],
          ]),
          { bevel: 15, colour: shade(HIDE, -0.03) },
        ),
      )
      .join(''),
  );
  const collar = both((side) =>
    plate(
      smooth([
        [side * 6, -92],
        [side * 60, -132],
        [side * 140, -158],
        [side * 206, -128],
        [side * 140, -118],
        [side * 70, -90],
        [side * 16, -50],
      ]),
      { bevel: 12 },
    ),
  );
  const cracks = both((side) =>
    ember(
      [
        [
          [side * 40, -52],
          [side * 66, -74],
          [side * 88, -68],
          [side * 124, -90],
          [side * 150, -84],
        ],
        [
          [side * 66, -74],
          [side * 70, -92],
          [side * 86, -108],
        ],
        [
          [side * 104, 148],
          [side * 124, 166],
          [side * 112, 190],
          [side * 122, 214],
        ],
        [
          [side * 22, 262],
          [side * 42, 284],
          [side * 34, 310],
          [side * 50, 340],
        ],
      ],
      4.5,
      furnace,
    ),
  );
  const clip = sheet.clip(outlineOfTrunk);
  const halo = path(
    circle(0, 108, 230),
    sheet.radial([
      [0, EMBER, 0.6],
      [0.5, EMBER, 0.24],
      [1, EMBER, 0],
    ]),
    { opacity: Math.min(1, furnace * 0.8) },
  );
  // The head stands between the light and the chest.
  const shadow = path(
    circle(26, -92, 150, 74),
    sheet.radial([
      [0, '#0d0418', 0.85],
      [0.6, '#0d0418', 0.5],
      [1, '#0d0418', 0],
    ]),
  );
  return (
    trunk +
    flank +
    group(halo, { clip }) +
    fire +
    ribs +
    pecs +
    cracks +
    neck +
    collar +
    group(shadow, { clip })
  );
}

/** He never leaves the fire: it hides where he ends. */
function pyre(sheet, { phase }, x, isFront) {
  const t = phase * Math.PI * 2;
  const count = isFront ? 9 : 12;
  const tongue = (i) => {
    const side = ((i + 0.5) / count) * 2 - 1;
    const foot = x + side * (isFront ? 250 : 330);
    const height = (isFront ? 150 : 250) * (1.1 - side * side * 0.75) * (0.82 + 0.26 * Math.sin(t + i * 2.1));
    const sway = 26 * Math.sin(t + i * 1.3);
    const line = [
      [foot, 1010],
      [foot - side * 14, 1000 - height * 0.34],
      [foot + sway * 0.5 - side * 34, 1000 - height * 0.7],
      [foot + sway - side * 30, 1000 - height],
    ];
    const shape = (k) =>
      tube(
        line.map(([px, py]) => [px, 1010 - (1010 - py) * (0.4 + 0.6 * k)]),
        [54 * k, 46 * k, 20 * k, 1],
      );
    return shape;
  };
  const shapes = Array.from({ length: count }, (_, i) => tongue(i));
  // Layer over layer, so that no tongue's dark rim cuts through its neighbour's heat.
  const layer = (size, colours) =>
    path(shapes.map((shape) => shape(size)).join(''), sheet.linear(colours, { angle: 90 }));
  const fire = [
    layer(1, ['#c81e3a', '#e8401f', '#ff6a1f']),
    layer(0.74, ['#f2541c', '#ff8a26', '#ffa63a']),
    layer(0.46, ['#ffab33', HOT, '#fff0ae']),
  ];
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
  return group((isFront ? '' : heat) + flames, { mask });
}

function wing(sheet, { flesh, bone }, side, root, spread, beat) {
  const open = spread + beat * 0.05;
  const width = side > 0 ? 0.78 : 1;
  const at = (x, y) => [
    root[0] + side * x * width * (0.42 + 0.58 * open),
    root[1] + y + (1 - open) * 130 - beat * 12,
  ];
  const wrist = at(238, -330);
  const tips = [at(392, -250), at(404, 20), at(330, 210), at(206, 330)];
  const dip = (a, b, k) => {
    const m = mid(a, b);
    return [m[0] + (wrist[0] - m[0]) * k, m[1] + (wrist[1] - m[1]) * k];
  };
  const p = (point) => point.map(round).join(' ');
  const skin = `M${p(root)}Q${p(at(90, -220))} ${p(wrist)}Q${p(mid(wrist, tips[0], 0.6))} ${p(tips[0])}Q${p(dip(tips[0], tips[1], 0.34))} ${p(tips[1])}Q${p(dip(tips[1], tips[2], 0.36))} ${p(tips[2])}Q${p(dip(tips[2], tips[3], 0.3))} ${p(tips[3])}Q${p(at(120, 170))} ${p(at(20, 190))}Z`;
  const membrane = path(
    skin,
    sheet.linear(['#4b2350', '#2a1238', '#6a1c2c'], { angle: side > 0 ? 60 : 110 }),
    { filter: surface(sheet, { bevel: 10, grain: 0.3, frequency: 0.02, mottle: 0.3, height: 0.8 }) },
  );
  const fingers = tips.map((tip, i) =>
    flesh(
      tube(
        bow(
          wrist,
          mid(wrist, tip, 0.5).map((v, k) => v + (k === 0 ? side * 26 : -12)),
          tip,
        ),
        taper(12 - i, 3),
      ),
      { bevel: 8, colour: PLATE },
    ),
  );
  const arm = flesh(tube(bow(root, at(96, -210), wrist), taper(28, 16)), {
    bevel: 16,
    colour: shade(PLATE, 0.05),
  });
  const spur = bone(tube(bow(wrist, at(252, -372), at(226, -408), 5), taper(13, 1, 5)), { bevel: 7 });
  return membrane + fingers.join('') + arm + spur;
}

/** A ball of fire, with the streak that it leaves. */
function fireball(sheet, { at: [x, y], size, trail, fading = 0 }) {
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
function castingCircle(sheet, [x, y], power, phase) {
  const r = 60 + 70 * power;
  const ticks = Array.from({ length: 12 }, (_, i) => {
    const a = (i / 12 + phase / 12) * Math.PI * 2;
    const [c, s] = [Math.cos(a), Math.sin(a)];
    return `M${round(x + c * r * 0.8)} ${round(y + s * r * 0.8)}L${round(x + c * r * (i % 3 ? 0.9 : 1.22))} ${round(y + s * r * (i % 3 ? 0.9 : 1.22))}`;
  }).join('');
  const inner = [0, 45].map((turn) => polygon(corners(x, y, 4, r * 0.76, turn + phase * 45))).join('');
  const d = circle(x, y, r) + circle(x, y, r * 0.8) + inner + ticks;
  return group(
    path(d, 'none', { stroke: '#ffe9b0', width: 6 }) + path(circle(x, y, r), '#ff3d6e', { opacity: 0.2 }),
    { opacity: Math.min(1, power * 1.4), filter: glow(sheet, '#ff3d5e', 12, { strength: 1 }) },
  );
}

const sparks = (phase, count, seed, [x, y], reach) => {
  const next = scatter(seed);
  return Array.from({ length: count }, () => {
    const from = next();
    const life = (from + phase) % 1;
    const px = x + (next() - 0.5) * reach + Math.sin((life + from) * 7) * 14;
    return path(circle(px, y - life * 420, 5.5 * (1 - life) + 1), next() > 0.5 ? HOT : EMBER, {
      opacity: Math.sin(life * Math.PI),
    });
  }).join('');
};

/** @param {DemonPose} pose */
export function drawDemon(pose) {
  const sheet = createSheet(DEMON_SIZE, DEMON_SIZE);
  const kit = parts(sheet);
  const { limb, plate } = kit;
  const {
    gem,
    hand,
    chest: [dx, dy],
    lean,
    breath,
    phase,
  } = pose;
  const middle = [586 + dx, 548 + dy - breath * 5];
  const turn = (lean * Math.PI) / 180;
  /** A point of the body, given as it is on an upright one. */
  const on = (x, y) => [
    middle[0] + x * Math.cos(turn) - y * Math.sin(turn),
    middle[1] + x * Math.sin(turn) + y * Math.cos(turn),
  ];

  const near = on(-188 - breath * 4, -86 - breath * 6);
  const far = on(188 + breath * 4, -86 - breath * 6);
  const neck = on(pose.head[0], -122 + pose.head[1] - breath * 4);
  const wrist = [gem[0] + 4, gem[1] + 178];
  const nearElbow = elbow(near, wrist, 190, 214, -1);
  const farElbow = elbow(far, hand, 186, 190, pose.bend);
  const beat = Math.sin(phase * Math.PI * 2);
  const line = outline(sheet, 4.5, LINE);
  const warm = innerShadow(sheet, { distance: 9, soft: 5, colour: '#ff7a3a', opacity: 0.55 });

  const arm = (shoulder, joint, end) => {
    const [ux, uy] = [joint[0] - shoulder[0], joint[1] - shoulder[1]].map(
      (v) => v / Math.hypot(joint[0] - shoulder[0], joint[1] - shoulder[1]),
    );
    const biceps = [-1, 1].map((side) => {
      const off = ([x, y]) => [x - uy * side * 24, y + ux * side * 24];
      return limb(off(mid(shoulder, joint, 0.24)), off(mid(shoulder, joint, 0.9)), [12, 32, 38, 30, 12], {
        bevel: 20,
        colour: shade(HIDE, side * uy > 0 ? 0.03 : -0.03),
      });
    });
    return (
      limb(mid(joint, end, -0.06), end, [34, 54, 56, 46, 35, 28], { bevel: 26 }) +
      kit.ember(
        [
          [0.12, 0.22, 0.3, 0.4, 0.5].map((t, i) => {
            const [x, y] = mid(joint, end, t);
            return [x + [-8, 7, -6, 9, -2][i], y];
          }),
        ],
        5,
        pose.furnace,
      ) +
      limb(shoulder, joint, [52, 60, 56, 48, 40, 34], { bevel: 30 }) +
      biceps.join('') +
      plate(wobble(joint[0], joint[1], 35, 4, { points: 7 }), { bevel: 16 }) +
      plate(tube([mid(joint, end, 0.56), mid(joint, end, 0.74), mid(joint, end, 0.95)], [45, 43, 35]), {
        bevel: 10,
      })
    );
  };
  const pauldron = ([x, y], side) => {
    const spike = (a, l) => {
      const r = (a * Math.PI) / 180;
      const [c, s] = [Math.cos(r) * side, Math.sin(r)];
      return kit.bone(
        tube(
          [
            [x + c * 42, y + s * 42],
            [x + c * (42 + l * 0.5), y + s * (42 + l * 0.5)],
            [x + c * (42 + l), y + s * (42 + l) - 12],
          ],
          [17, 11, 1],
        ),
        { bevel: 8 },
      );
    };
    return (
      spike(-100, 66) +
      spike(-62, 78) +
      spike(-24, 60) +
      plate(
        smooth([
          [x - side * 62, y - 34],
          [x, y - 76],
          [x + side * 66, y - 40],
          [x + side * 78, y + 24],
          [x + side * 34, y + 34],
          [x - side * 30, y + 8],
        ]),
        { bevel: 20 },
      )
    );
  };

  const back = group(
    [
      wing(sheet, kit, -1, on(-110, -70), pose.wings, beat),
      wing(sheet, kit, 1, on(110, -70), pose.wings, beat),
    ],
    { filter: line },
  );
  const veil = sheet.linear(
    [
      [0, '#ffffff'],
      [0.87, '#ffffff'],
      [0.985, '#000000'],
      [1, '#000000'],
    ],
    { angle: 90 },
  );
  const fadeOut = sheet.mask(path(`M0 0H${DEMON_SIZE}V${DEMON_SIZE}H0Z`, veil));
  const torso = group(chest(sheet, kit, pose), { x: middle[0], y: middle[1], turn: lean });
  const face = group(head(sheet, kit, pose), { x: neck[0], y: neck[1], turn: pose.nod + lean * 0.6 });
  const holding =
    arm(near, nearElbow, wrist) + pauldron(near, -1) + group(gemHand(kit), { x: gem[0], y: gem[1] });
  const free =
    arm(far, farElbow, hand) +
    pauldron(far, 1) +
    group(freeHand(kit, pose.grip), { x: hand[0], y: hand[1], turn: pose.palm, scale: pose.reach });

  const lit = (markup) => group(group(markup, { filter: warm }), { filter: line });
  const { fire, hit } = pose;
  sheet.add(
    group(
      [
        back,
        pyre(sheet, pose, middle[0], false),
        pose.circle ? castingCircle(sheet, [hand[0], hand[1] - 210], pose.circle, phase) : '',
        lit(torso),
        lit(face),
        lit(holding),
        pyre(sheet, pose, middle[0] - 10, true),
        lit(free),
        sparks(phase, 18, 5, [middle[0], 960], 560),
      ],
      { mask: fadeOut },
    ),
    // The gem shines on the hand that holds it.
    path(
      circle(gem[0], gem[1], 170),
      sheet.radial([
        [0, '#ff2d55', 0.6],
        [0.5, '#ff2d55', 0.26],
        [1, '#ff2d55', 0],
      ]),
    ),
    fire ? fireball(sheet, fire) : '',
    hit
      ? path(
          star(middle[0] - 20, middle[1] - 10, 11, 330 * hit, 90 * hit, 14),
          sheet.radial([
            [0, '#ffffff'],
            [0.4, '#fff3c0', 0.9],
            [1, '#ff9a3a', 0],
          ]),
          { filter: blur(sheet, 5) },
        ) +
          path(
            circle(middle[0] - 20, middle[1] - 10, 190 * hit),
            sheet.radial([
              [0, '#ffffff'],
              [0.45, '#ffffff'],
              [1, '#ffe9b0', 0],
            ]),
          )
      : '',
  );
  return sheet.toString();
}
