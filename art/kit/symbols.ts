/**
 * The 21 symbols, each drawn into a box of 256 × 256:
 *
 *   sheet.add(group(symbol(sheet, 'heart'), { x: 40, y: 40, scale: 0.5 }));
 *
 * Round ones are polished stones, straight ones are cut. The top centre stays calm: the game cuts a notch there.
 */
import { mix, shade, tones } from './colour';
import { facets, jewel, reflect } from './materials';
import type { Point } from './place';
import { circle, corners, heart, polygon, ring, softPolygon, starCorners } from './shapes';
import { group, path, type Sheet } from './svg';

export type Points = Point[];

/**
 * Middle of the 256 box on both axes. The hand-written outlines below carry plain numbers instead,
 * so a change here moves only part of the set.
 */
const C = 128;

/** A cut stone with softly broken corners. */
const cut = (
  sheet: Sheet,
  outline: Point[],
  colour: string,
  {
    soft = 10,
    gleaming = 0.42,
    ...options
  }: { soft?: number; gleaming?: number; width?: number; contrast?: number } = {},
) => {
  // The facets are laid out on the sharp outline and then clipped to the softened one, so their
  // edges stay straight while the corners lose their points. The reflection follows the softened
  // outline too but sits outside the clipped group. `soft` and `gleaming` are used up here; only
  // width and contrast travel on to facets.
  const d = softPolygon(outline, soft);
  return (
    group(facets(sheet, outline, { colour, ...options }), { clip: sheet.clip(d) }) +
    reflect(sheet, d, { inset: 7, strength: gleaming, reach: 0.42 })
  );
};

/**
 * Mirrored about x = 128: 114 pairs with 142, 42 with 214. Move a point on one side and its
 * partner has to move as well.
 */
const DROP = 'M128 10C142 54 214 106 214 164A86 84 0 0 1 42 164C42 106 114 54 128 10Z';
/**
 * The long outer arc (radius 117) and the shorter inner one (radius 97) join the same two points
 * with opposite sweep flags. With equal flags the second arc would no longer bite into the round.
 */
const MOON = 'M158 12A117 117 0 1 0 243 172A97 97 0 0 1 158 12Z';
const GHOST =
  'M132 10C92 10 66 40 62 86C60 104 50 106 40 96C28 84 10 92 12 110C14 132 38 146 58 144C56 178 46 206 26 224C16 234 24 246 38 245C56 244 70 238 82 228C90 242 108 250 124 240C132 235 138 232 146 238C164 250 184 246 192 230C206 238 220 240 232 232C242 224 238 214 230 208C212 194 206 170 206 144C226 142 244 126 244 106C244 90 226 84 216 96C208 106 202 102 201 86C198 40 172 10 132 10Z';
/** Like a pie without the slice at its upper right. */
const PACMAN = 'M118 138L156 23A118 118 0 1 0 233 100Z';
/**
 * The left and right halves add up to 256 in x. The three peaks lie under the balls that crown()
 * sets at x 32, 128 and 224, so the two have to move together.
 */
const CROWN =
  'M26 82C20 70 30 60 42 66L84 108L116 36C120 24 136 24 140 36L172 108L214 66C226 60 236 70 230 82L210 196C208 206 202 210 192 210H64C54 210 48 206 46 196Z';

/**
 * Keyed by the id that symbol() takes. The functions named here are declared further down, which
 * works because function declarations are hoisted; a const arrow in their place would fail while
 * this table is being built.
 */
export const SYMBOLS: Record<string, { colour: string; draw: (sheet: Sheet, colour: string) => string }> = {
  circle: { colour: '#D60F35', draw: (s, colour) => jewel(s, circle(C, C, 118), { colour }) },
  diamond: { colour: '#DDEEFF', draw: diamond },
  emerald: { colour: '#00A85A', draw: emerald },
  oval_v: { colour: '#EE4FAF', draw: (s, colour) => jewel(s, circle(C, C, 82, 120), { colour }) },
  oval_h: { colour: '#008E7E', draw: ringed },
  rhombus: {
    colour: '#2E55D4',
    draw: (s, colour) =>
      cut(
        s,
        [
          [128, 6],
          [228, 128],
          [128, 250],
          [28, 128],
        ],
        colour,
        { width: 30 },
      ),
  },
  square: {
    colour: '#C96824',
    draw: (s, colour) =>
      cut(
        s,
        [
          [36, 36],
          [220, 36],
          [220, 220],
          [36, 220],
        ],
        colour,
        { soft: 16 },
      ),
  },
  star5: {
    colour: '#9FE3B7',
    // The centre sits 10 low because a five-pointed star reaches further up than down. With radius
    // 130 the top tip lands at y = 8 and the lower tips near 243; centred on 128, the top would be
    // at -2, outside the box.
    draw: (s, colour) => ridged(s, starCorners(C, C + 10, 5, 130, 64), [C, C + 10], colour),
  },
  star8: { colour: '#2686FF', draw: (s, colour) => ridged(s, starCorners(C, C, 8, 125, 84), [C, C], colour) },
  triangle: {
    colour: '#B71942',
    draw: (s, colour) =>
      cut(
        s,
        [
          [128, 12],
          [248, 228],
          [8, 228],
        ],
        colour,
        { soft: 16 },
      ),
  },
  triangle_invert: {
    colour: '#E5F021',
    // The triangle above mirrored top to bottom: 12 becomes 256 - 12 = 244, and 228 becomes 28.
    draw: (s, colour) =>
      cut(
        s,
        [
          [8, 28],
          [248, 28],
          [128, 244],
        ],
        colour,
        { soft: 16 },
      ),
  },
  // Paler than its sparks, so that no glance takes it for the circle.
  heart: { colour: '#FF8C92', draw: (s, colour) => jewel(s, heart(C, C + 3, 114), { colour }) },
  cross: {
    // Ivory: a grey one sinks into the plate, the more so as a landing ghost, and a cold white is the diamond's.
    colour: '#F2E6C8',
    // Twelve corners, arms 80 wide. softPolygon rounds the four inward corners as well as the
    // outer ones.
    draw: (s, colour) =>
      cut(
        s,
        [
          [88, 14],
          [168, 14],
          [168, 88],
          [242, 88],
          [242, 168],
          [168, 168],
          [168, 242],
          [88, 242],
          [88, 168],
          [14, 168],
          [14, 88],
          [88, 88],
        ],
        colour,
        { width: 20, soft: 8, contrast: 1.1, gleaming: 0.6 },
      ),
  },
  doughnut: { colour: '#A9D61D', draw: (s, colour) => jewel(s, ring(C, C, 118, 42), { colour }) },
  clover: { colour: '#72D12A', draw: clover },
  drop: { colour: '#22CFE1', draw: (s, colour) => jewel(s, DROP, { colour }) },
  moon: { colour: '#C4D2EA', draw: (s, colour) => jewel(s, MOON, { colour, bevel: 20 }) },
  octagon: {
    colour: '#A12BD4',
    // Half a step of 22.5 degrees off the default turn of -90 puts a flat side on top, at about y
    // = 15, instead of a corner.
    draw: (s, colour) => cut(s, corners(C, C, 8, 122, -112.5), colour, { width: 28 }),
  },
  crown: { colour: '#F4BD17', draw: crown },
  ghost: { colour: '#1859E8', draw: ghost },
  pacman: { colour: '#F5A623', draw: (s, colour) => jewel(s, PACMAN, { colour }) },
};

/**
 * An id that is not in SYMBOLS throws, whether or not a colour is given.
 */
export const symbol = (sheet: Sheet, id: string, colour: string = SYMBOLS[id].colour) =>
  SYMBOLS[id].draw(sheet, colour);

/** A star whose arms rise to a ridge. */
function ridged(sheet: Sheet, outline: Point[], centre: Point, colour: string) {
  // One inner point for each outline corner, all of them the centre, so the two lists keep the
  // same length and every arm's facets run in to one spot.
  const inner = outline.map(() => centre);
  const d = softPolygon(outline, 9);
  return (
    group(facets(sheet, outline, { colour, inner, table: false, contrast: 1.15 }), { clip: sheet.clip(d) }) +
    reflect(sheet, d, { inset: 8, strength: 0.3, reach: 0.4 })
  );
}

/** Triangles of a cut stone, each with its own brightness, 0 (deep) to 1 (white). */
function cuts(sheet: Sheet, colour: string, list: [number, Point, Point, Point][]) {
  // The six ramp colours make five spans. Level 0.5 gives 2.5: the plain colour, mixed by 0.5 with
  // the light one. The cap of 0.999 keeps the upper index at 5 or less; a level of 1 would
  // otherwise look up a seventh colour. It also catches levels pushed outside 0 to 1 by the 0.07
  // added or taken away for the gradient.
  const t = tones(colour);
  const ramp = [t.deep, t.dark, colour, t.light, t.glow, '#ffffff'];
  const tone = (level: number) => {
    const at = Math.min(0.999, Math.max(0, level)) * 5;
    return mix(ramp[Math.floor(at)], ramp[Math.floor(at) + 1], at % 1);
  };
  // The thin stroke in the triangle's middle tone reaches 0.4 past its edges and covers the seams
  // between neighbours.
  return list
    .map(([level, ...points]) =>
      path(polygon(points), sheet.linear([tone(level + 0.07), tone(level - 0.07)], { angle: 60 }), {
        stroke: tone(level),
        width: 0.8,
      }),
    )
    .join('');
}

function diamond(sheet: Sheet, _colour: string) {
  // Seen from the side: table, crown, girdle, pavilion.
  const deep = '#8fb9ea';
  const [a, b, c, d] = [
    [66, 36],
    [108, 36],
    [148, 36],
    [190, 36],
  ];
  const [g0, g1, g2, g3, g4] = [
    [8, 104],
    [70, 104],
    [128, 104],
    [186, 104],
    [248, 104],
  ];
  const tip = [128, 238];
  // Seven triangles fill the band between y = 36 and 104 and four run down to the tip. They share
  // their corners and leave no gap, so move a named point rather than a single triangle.
  const body = cuts(sheet, deep, [
    [0.95, a, g0, g1],
    [0.8, a, g1, b],
    [1, b, g1, g2],
    [0.72, b, c, g2],
    [0.9, c, g2, g3],
    [0.6, c, g3, d],
    [0.5, d, g3, g4],
    [0.78, g0, g1, tip],
    [0.98, g1, g2, tip],
    [0.56, g2, g3, tip],
    [0.3, g3, g4, tip],
  ]);
  // Only the outer corners, in order around the stone. b and c lie on the straight top edge and g1
  // to g3 inside, so none of them belongs here.
  const edge = softPolygon([a, d, g4, tip, g0], 8);
  return (
    group(body, { clip: sheet.clip(edge) }) +
    path('M8 104H248', 'none', { stroke: '#ffffff', width: 2.5, opacity: 0.8 }) +
    reflect(sheet, edge, { inset: 7, strength: 0.35 })
  );
}

/** A stone with a ring in it, which tells it from the upright oval where colours don't. */
function ringed(sheet: Sheet, colour: string) {
  const t = tones(colour);
  const stone = circle(C, C, 120, 82);
  // Hides the imported ring() inside this function: this one is a plain oval, slightly right of
  // and below the stone's middle.
  const ring = circle(C + 3, C + 2, 82, 48);
  return (
    jewel(sheet, stone, { colour }) +
    path(ring, t.dark, { opacity: 0.35 }) +
    path(ring, 'none', { stroke: t.glow, width: 6, opacity: 0.7 })
  );
}

function emerald(sheet: Sheet, colour: string) {
  // A rectangle with its corners cut off by k, centred in the box, x and y being its margins.
  // step(36, 12, 46) starts at 82 12 and goes on to 174 12 and 220 58. Each call lists its corners
  // in the same order, so corner i of one step faces corner i of the next.
  const step: (x: number, y: number, cut: number) => Points = (x, y, k) => [
    [x + k, y],
    [256 - x - k, y],
    [256 - x, y + k],
    [256 - x, 256 - y - k],
    [256 - x - k, 256 - y],
    [x + k, 256 - y],
    [x, 256 - y - k],
    [x, y + k],
  ];
  const [outer, middle, table] = [step(36, 12, 46), step(58, 34, 37), step(82, 58, 27)];
  const d = softPolygon(outer, 6);
  // Two bands of facets, one inside the other: the outer one leaves its middle open with table:
  // false, and the second, slightly shifted in colour, is drawn into that opening.
  return (
    group(
      facets(sheet, outer, { colour, inner: middle, table: false, contrast: 1.1 }) +
        facets(sheet, middle, { colour: shade(colour, 0.04), inner: table, contrast: 0.85 }),
      { clip: sheet.clip(d) },
    ) + reflect(sheet, d, { inset: 7, strength: 0.3, reach: 0.4 })
  );
}

function clover(sheet: Sheet, colour: string) {
  const t = tones(colour);
  const middle = [128, 122];
  // Goes first in the markup, so the leaves cover its upper end.
  const stem = path('M128 128C130 170 140 206 166 240', 'none', { stroke: t.dark, width: 20 });
  const leaves = [0, 120, 240].map((turn) => {
    // Each leaf is a stone of its own, upright to the light: its outline is turned, not its shading.
    const a = (turn * Math.PI) / 180;
    // Turns a point of the upright leaf, whose tip has negative y, about the middle and moves it
    // there. For the leaf at 120 degrees, put(0, -92) gives 207.7 168.0; at 0 it gives 128.0 30.0.
    const put = (x: number, y: number) =>
      `${(middle[0] + x * Math.cos(a) - y * Math.sin(a)).toFixed(1)} ${(middle[1] + x * Math.sin(a) + y * Math.cos(a)).toFixed(1)}`;
    // Starts and ends 4 beyond the middle, on the side away from the leaf, so the three leaves
    // overlap there and leave no hole.
    const d = `M${put(0, 4)}C${put(-14, -16)} ${put(-62, -34)} ${put(-60, -76)}C${put(-58, -108)} ${put(-20, -118)} ${put(0, -92)}C${put(20, -118)} ${put(58, -108)} ${put(60, -76)}C${put(62, -34)} ${put(14, -16)} ${put(0, 4)}Z`;
    return (
      jewel(sheet, d, { colour, bevel: 16 }) +
      path(`M${put(0, -8)}L${put(0, -62)}`, 'none', { stroke: t.dark, width: 4, opacity: 0.5 })
    );
  });
  return stem + leaves.join('');
}

function crown(sheet: Sheet, colour: string) {
  const t = tones(colour);
  const gems = (
    [
      [78, '#2bb5ff'],
      [128, '#ff3b5c'],
      [178, '#2bb5ff'],
    ] satisfies [number, string][]
  ).map(([x, gem]) => jewel(sheet, circle(x, 184, 12), { colour: String(gem), bevel: 8 }));
  const balls = [
    [32, 70],
    [128, 32],
    [224, 70],
  ].map(([x, y]) => jewel(sheet, circle(x, y, 17), { colour: t.light, bevel: 12 }));
  // Later markup paints over earlier, so the body comes first, then the engraved line, then the
  // gems and balls.
  return (
    jewel(sheet, CROWN, { colour, bevel: 18 }) +
    path('M50 160C100 168 156 168 206 160', 'none', { stroke: t.dark, width: 5, opacity: 0.7 }) +
    gems.join('') +
    balls.join('')
  );
}

function ghost(sheet: Sheet, colour: string) {
  const t = tones(colour);
  // The height y comes last, after the two radii. The glint is placed and sized by those radii, so
  // it stays at the upper left of a hole of any size: for hole(106, 17, 25, 92) its centre is
  // 101.75 83.25.
  const hole = (x: number, rx: number, ry: number, y: number) =>
    path(circle(x, y, rx, ry), '#070f33') +
    path(circle(x - rx * 0.25, y - ry * 0.35, rx * 0.34, ry * 0.26), t.pale);
  return (
    jewel(sheet, GHOST, { colour, bevel: 18 }) +
    hole(106, 17, 25, 92) +
    hole(158, 17, 25, 92) +
    hole(132, 15, 19, 148)
  );
}
