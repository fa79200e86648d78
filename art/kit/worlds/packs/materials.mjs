/** Packs named for what they are made of. */
import { METALS, metal } from '../../materials.mjs';
import { crystals, leaf, pine, rivet, sparkle, tree, treasure } from '../../motifs.mjs';
import { circle, heart, polygon, ring, roundRect, smooth, star } from '../../shapes.mjs';
import { group, path } from '../../svg.mjs';
import { cap, drop, flower, fringe } from '../dressing.mjs';
import { ball, lit, part, wire } from '../pack.mjs';
import { column, tower } from '../props.mjs';
import { bubble } from '../themes/ocean.mjs';

/** @typedef {import('../pack.mjs').Pack} Pack */

/** Dashes along both edges of a strip. */
export const stitches = (colour, inset = 0.14) => (_, { x, y, w, h }) => {
  // The inset is a share of the thin side plus 3, so the seams keep their proportion on any strip.
  // With the default 0.14, a 200 by 50 strip gives 50 × 0.14 + 3 = 10, which puts the seams at y +
  // 10 and y + 40.
  const m = Math.min(w, h) * inset + 3;
  // Both seams go into one path string, running along the longer side and stopping 6 short of each
  // end. A square box counts as wide, since the test is strictly h > w.
  const d = h > w ? `M${x + m} ${y + 6}V${y + h - 6}M${x + w - m} ${y + 6}V${y + h - 6}` : `M${x + 6} ${y + m}H${x + w - 6}M${x + 6} ${y + h - m}H${x + w - 6}`;
  // The same path is drawn twice: first a wider translucent dark copy shifted by 1 and 2 as a
  // shadow, then the coloured thread over it. Keep the two dash patterns equal, or the shadows
  // slide away from their stitches. Round caps add half the stroke width to each end of a dash, so
  // a 13 dash shows as 16.5 with a gap of 5.5.
  return `<path d="${d}" fill="none" stroke="#00000066" stroke-width="4.5" stroke-dasharray="13 9" transform="translate(1 2)"/><path d="${d}" fill="none" stroke="${colour}" stroke-width="3.5" stroke-dasharray="13 9" stroke-linecap="round"/>`;
};

/** A line of ornament inlaid along the middle of a strip. */
export const inlay = (draw, step) => (sheet, { x, y, w, h }) => {
  // Naming the sides by length and thickness lets one sum serve both upright and flat strips; only
  // the placing below has to ask again which way the strip runs.
  const [length, thick] = h > w ? [h, w] : [w, h];
  // Strips thinner than 30 stay plain, as the ornament would shrink below 0.3 of its drawn size.
  // This return also keeps a zero thickness out of the division on the next line.
  if (thick < 30) return '';
  // The step is measured in thicknesses, not in units. A strip 300 long and 40 thick with step 1.6
  // gives 300 / 64 = 4.69, so 4 ornaments. The floor of 1 matters for short strips: a square one
  // would otherwise get none at that step.
  const count = Math.max(1, Math.floor(length / (thick * step)));
  // The index is handed to draw with the sheet, so an ornament may vary along the strip.
  return Array.from({ length: count }, (_, i) => {
    // Each ornament sits in the middle of an equal share of the length, so rounding down leaves no
    // bare end. Four along 300 land at 37.5, 112.5, 187.5 and 262.5, a pitch of 75 where the step
    // alone asked for 64.
    const u = ((i + 0.5) / count) * length;
    // Ornaments are drawn about 0,0 as if the strip were 100 thick, then scaled: a diamond 68 tall
    // becomes 27.2 on a strip 40 thick. Nothing is turned for an upright strip, so a motif keeps
    // its own upright there as well.
    return group(draw(sheet, i), { x: h > w ? x + w / 2 : x + u, y: h > w ? y + u : y + h / 2, scale: thick / 100 });
  }).join('');
};

/**
 * One horn is drawn on the right, and scale [-1, 1] mirrors it for the left, so a change to the
 * horn path alters both. The horns come before the skull because they start at x 20, inside the
 * skull's half width of about 42, and the skull has to cover those roots. Sockets and teeth are
 * painted last.
 */
const ram = (s) =>
  [-1, 1].map((k) => group(part(s, 'M20 -50C60 -84 102 -56 94 -8C90 26 52 34 44 8C40 -6 54 -16 62 -6C66 4 76 0 74 -16C72 -40 40 -36 26 -16Z', '#c8a878') + path('M44 -62L46 -38M70 -58L64 -36M90 -32L74 -24M92 -4L74 -8', 'none', { stroke: '#6a4c2c', width: 4, opacity: 0.7 }), { scale: [k, 1] })).join('') +
  part(s, 'M-36 -54Q0 -72 36 -54L42 -8L26 36L16 86Q0 98 -16 86L-26 36L-42 -8Z', '#f0e6cc') + path('M-30 -14L-10 -4L-14 14Q-32 12 -30 -14ZM30 -14L10 -4L14 14Q32 12 30 -14Z', '#2c1f18') + path('M-8 66L-3 84M8 66L3 84', 'none', { stroke: '#5a4630', width: 5 });

/**
 * The same bone is drawn at 32 and then -32 degrees, so the second lies on top of the cross. Each
 * is a 72 long shaft centred on 0,0 with a pair of knobs at y -38 and 38; the knobs overlap the
 * shaft ends and hide its corners.
 */
const bones = (s) => [32, -32].map((turn) => group(part(s, roundRect(-8, -36, 16, 72, 5), '#f0e6cc') + [-1, 1].map((k) => path(circle(-9, k * 38, 11) + circle(9, k * 38, 11), lit(s, '#f0e6cc'), { stroke: '#8a7850', width: 3 })).join(''), { turn })).join('');

/**
 * Bricks are x, y and width, all 28 high, in courses at y 6, 40 and 74, which leaves 6 of mortar:
 * 6 + 28 + 6 = 40. The side gaps are 6 as well, for example -90 + 84 = -6, then 0. Colour follows
 * the place in the list, odd or even, so reordering the entries repaints the wall. The trowel
 * comes last and lies tilted over the bricks.
 */
const trowel = (s) =>
  [[-90, 40, 84], [0, 40, 90], [-48, 6, 90], [48, 6, 42], [-90, 6, 36], [-90, 74, 40], [-44, 74, 88], [50, 74, 40]].map(([x, y, w], i) => part(s, roundRect(x, y, w, 28, 4), i % 2 ? '#c8553a' : '#b4432c')).join('') +
  group(part(s, 'M0 58L-36 0Q0 -14 36 0Z', '#c3cedc') + wire('M0 -4V-26Q0 -34 12 -36V-50', METALS.steel, 8) + part(s, roundRect(2, -94, 20, 46, 9), '#e8a23c'), { x: 8, y: -14, turn: 22 });

/**
 * The bands, flower and leaves follow the body, so they read as painted on it. The foot is at y
 * 92, and the ceramic pack relies on that when it stands the vase on the ground: 92 × 0.62 - 60 is
 * about -3, just at the y 0 line.
 */
const vase = (s) =>
  part(s, 'M-28 -90H28Q30 -76 22 -66Q18 -50 34 -34Q72 -8 62 34Q52 74 28 92H-28Q-52 74 -62 34Q-72 -8 -34 -34Q-18 -50 -22 -66Q-30 -76 -28 -90Z', '#f4f7fc') +
  path('M-27 -82H27M-50 -20Q0 0 50 -20M-56 56Q0 74 56 56', 'none', { stroke: '#2a5ad0', width: 7 }) + flower(s, 0, 20, 30, '#3a6ae0', { heart: '#ffd25a' }) + leaf(s, -24, 34, 32, -70, '#2a5ad0') + leaf(s, 24, 34, 32, 70, '#2a5ad0');

/**
 * The shell is painted after the body and eyes, so it sits on the back and hides the body line
 * behind it. The pupils are centred 2 to the left of the whites, which makes the snail look the
 * way it crawls. The spiral starts at 26,12, the centre of the shell circle, so move the two
 * together.
 */
const snail = (s) =>
  part(s, 'M-96 84Q-100 58 -72 56Q-60 30 -66 -14Q-84 -22 -78 -38Q-56 -46 -44 -20Q-34 30 -14 56H80Q104 66 92 84Z', '#ffc07a') + path(circle(-74, -42, 9) + circle(-50, -46, 9), '#ffffff', { stroke: '#5a3418', width: 4 }) + path(circle(-76, -42, 4) + circle(-52, -46, 4), '#2a1608') +
  path(circle(26, 12, 58), ball(s, '#e8603c'), { stroke: '#7a2410', width: 4 }) + path('M26 12C34 4 44 14 36 24C22 38 2 22 6 2C12 -24 50 -24 62 2C72 34 44 58 14 52', 'none', { stroke: '#ffd8a0', width: 9 }) + path('M-70 4Q-62 12 -54 6', 'none', { stroke: '#5a3418', width: 4 });

/**
 * Order does the work here: the clapper, a circle from y 59 to 93, is painted before the bell and
 * its lip. The lip covers y 56 to 74, so just the lower 19 units of the clapper show beneath it.
 * The loop also goes first, with its ends at the crown.
 */
const bell = (s) =>
  wire('M-16 -78A16 16 0 0 1 16 -78', '#e8a068', 9) + path(circle(0, 76, 17), ball(s, '#8a4a24'), { stroke: '#3a1a0a', width: 4 }) + part(s, 'M-14 -78H14Q48 -66 50 -10Q52 40 84 62H-84Q-52 40 -50 -10Q-48 -66 -14 -78Z', '#d0784a') + part(s, roundRect(-90, 56, 180, 18, 8), '#e8945c') +
  path('M-46 -14Q0 0 46 -14', 'none', { stroke: '#4ab8a0', width: 8 }) + path(star(0, 26, 5, 20, 9), '#5ad0b4');

/**
 * Each bar is a front, a top and a right side that share corners, so a corner moved in one face
 * must move in its neighbours. The two lower bars meet at x 6, since -52 + 58 and 52 - 46 are
 * equal. The upper bar is last in the list so that it is painted over them.
 */
const bars = (s) => [[-52, 78], [52, 78], [0, 22]].map(([x, y]) => group(part(s, polygon([[-46, 0], [-34, -40], [34, -40], [46, 0]]), '#ffc41f') + part(s, polygon([[-34, -40], [-22, -54], [46, -54], [34, -40]]), '#ffe27a') + part(s, polygon([[34, -40], [46, -54], [58, -14], [46, 0]]), '#d8921a'), { x, y })).join('') + sparkle(-34, -52, 26) + sparkle(56, -40, 18);

/**
 * The dark ellipse is the mouth of the cup; its centre at y -88 and half width of 56 match the top
 * edge of the metal outline and must follow it. The three gems are diamonds at (i - 1) × 30, so
 * -30, 0 and 30, each reaching 11 to the sides and 16 up and down.
 */
const chalice = (s) =>
  metal(s, 'M-56 -88H56Q56 -10 12 2L14 52Q50 60 52 84H-52Q-50 60 -14 52L-12 2Q-56 -10 -56 -88Z', { colour: '#c8d2e0', bevel: 10 }) + path(circle(0, -88, 56, 11), '#56607a', { stroke: '#e8eef8', width: 5 }) + ['#5a8cff', '#e8384c', '#5a8cff'].map((colour, i) => path(polygon([[(i - 1) * 30, -62], [(i - 1) * 30 + 11, -46], [(i - 1) * 30, -30], [(i - 1) * 30 - 11, -46]]), ball(s, colour), { stroke: '#3a4460', width: 3 })).join('');

/**
 * The strap goes first so that the bag and its flap cover the strap's ends. The buckle is two
 * rectangles in one path, and the evenodd rule turns the inner one into a hole; under the default
 * rule both would fill, as they run the same way round. The frame is 11 wide on all sides: -21 to
 * -10 across, 16 to 27 down.
 */
const satchel = (s) =>
  wire('M-50 -34Q0 -124 50 -34', '#a8643a', 13) + part(s, roundRect(-84, -34, 168, 118, 22), '#9a5a30') + part(s, 'M-88 -40H88V0Q80 40 0 46Q-80 40 -88 0Z', '#b87442') +
  '<path d="M-78 -30V-2Q-70 30 0 36Q70 30 78 -2V-30" fill="none" stroke="#f4d8a8" stroke-width="4" stroke-dasharray="12 8"/>' + metal(s, `${roundRect(-21, 16, 42, 46, 8)}${roundRect(-10, 27, 20, 24, 3)}`, { colour: METALS.brass, bevel: 6, rule: 'evenodd' });

/**
 * The blade is five flat facets that all meet at -6,20, with light and dark fills giving the edge.
 * Move that point in all five or gaps open between them. Each entry mixes points with a colour,
 * hence the cast and the String call. The grip starts at y 40 and covers the blade's lowest point
 * at y 50.
 */
const dagger = (s) =>
  [[[[0, -96], [-34, -30], [-6, 20]], '#8a7ab4'], [[[0, -96], [-6, 20], [34, -30]], '#3c3058'], [[[-34, -30], [-26, 34], [-6, 20]], '#5a4c84'], [[[34, -30], [26, 34], [-6, 20]], '#241a3c'], [[[-26, 34], [0, 50], [26, 34], [-6, 20]], '#463a6c']].map(([points, colour]) => part(s, polygon(/** @type {any} */ (points)), String(colour))).join('') +
  part(s, roundRect(-14, 40, 28, 54, 8), '#c8603c') + path('M-14 54H14M-14 68H14M-14 82H14', 'none', { stroke: '#ffc07a', width: 6 });

/**
 * The two large faces share the edge from 96,-76 to -14,40, which makes the fold; change either
 * end in both polygons. The small darker triangle hangs from the same inner corner, and the faint
 * curve is the trail.
 */
const plane = (s) => part(s, polygon([[-96, 6], [96, -76], [-14, 40]]), '#ffffff') + part(s, polygon([[96, -76], [-14, 40], [22, 74]]), '#d4e0f4') + part(s, polygon([[-14, 40], [-6, 90], [12, 64]]), '#a8b8d8') + path('M-96 70Q-60 50 -50 72T-30 94', 'none', { stroke: '#8aa0c8', width: 5, opacity: 0.8 });

/**
 * Body, wing, beak and eye are painted in that order, and the eye is itself three circles, from
 * white to pupil to glint. The body ends at y 86, which the rubber pack's scale of 0.56 and shift
 * of -50 bring to about y -2, so the duck rests on the ground there.
 */
const duck = (s) =>
  part(s, 'M-40 20Q-80 20 -96 -10Q-100 76 -30 86H30Q92 80 82 24Q76 2 50 4Q70 -14 66 -46Q56 -92 10 -90Q-38 -84 -36 -34Q-34 -8 -16 6Q-26 20 -40 20Z', '#ffd21f') + part(s, 'M-30 40Q0 14 34 36Q24 70 -10 66Q-30 58 -30 40Z', '#ffb814') + part(s, 'M56 -48Q92 -54 98 -34Q86 -16 58 -24Z', '#ff7a1f') + path(circle(28, -52, 12), '#ffffff', { stroke: '#6a4204', width: 3 }) + path(circle(31, -51, 7), '#1c1408') + path(circle(29, -54, 2.5), '#ffffff');

/**
 * Both eyes come from one list of x positions, -22 and 30, so pupil and glint keep the same
 * offsets in each and the blob looks one way. Its lowest point is y 94. The slime pack's pairs of
 * scale and shift depend on that: 94 × 0.6 - 56 = 0.4 and 94 × 0.42 - 40 = -0.5, both at ground
 * level.
 */
const blob = (s) =>
  path(smooth([[-92, 84], [-74, 30], [-52, -30], [-14, -78], [32, -72], [58, -20], [76, 34], [94, 84], [0, 94]]), ball(s, '#6fd62c'), { stroke: '#1f5a0a', width: 4 }) + path(circle(-34, -40, 12, 18), '#ffffff', { opacity: 0.7 }) +
  [-22, 30].map((x) => path(circle(x, 4, 19), '#ffffff', { stroke: '#1f5a0a', width: 3 }) + path(circle(x + 4, 7, 10), '#14240a') + path(circle(x + 1, 3, 3.5), '#ffffff')).join('') + path('M-14 44Q6 66 28 42Q8 50 -14 44Z', '#1f5a0a');

/**
 * The highlight and the lower arc are fractions of r, so they keep their place at any size: for r
 * 62 the arc is about 5 wide, for r 15 it is 1.2. The outline stays 5 throughout. Stops are
 * offset, colour and opacity; the Number and String calls give each a definite type, since the
 * rows mix text with numbers and one offset is written as text. Later entries overlap earlier
 * ones.
 */
const bubbles = (s) => [[-28, 18, 62], [50, -34, 44], [46, 56, 28], [-52, -62, 26], [8, -78, 15]].map(([x, y, r]) => path(circle(x, y, r), s.linear([['0', '#ffc4f0', 0.75], [0.4, '#b8e8ff', 0.45], [0.7, '#d8c8ff', 0.5], [1, '#a8fff0', 0.75]].map(([a, b, c]) => [Number(a), String(b), Number(c)])), { stroke: '#ffffff', width: 5 }) + path(circle(x - r * 0.38, y - r * 0.4, r * 0.24, r * 0.15), '#ffffff') + path(`M${x + r * 0.2} ${y + r * 0.72}A${r * 0.75} ${r * 0.75} 0 0 0 ${x + r * 0.72} ${y + r * 0.2}`, 'none', { stroke: '#ffffff', width: r * 0.08, opacity: 0.8 })).join('');

/**
 * Users of this list count on six entries: the rose window takes indexes modulo 6 and the glass
 * walls multiply a random number by 6. An added colour would not be picked by either until those
 * numbers change, and a shorter list would yield undefined fills.
 */
const GLASS = ['#e8384c', '#ffc41f', '#2a8cf0', '#3ab85a', '#a84af0', '#ff8a2a'];
/**
 * The dark disc goes first and shows between the panes as leading. Twelve outer panes at 30
 * degrees run through the six colours twice, so opposite panes match. The six inner ones at 60
 * degrees start two colours later: the first is GLASS[2] beneath an outer GLASS[0]. The centre
 * disc of radius 15 hides the inner tips, which stop at 14.
 */
const roseWindow = (s) =>
  path(circle(0, 0, 96), '#2a2438') +
  Array.from({ length: 12 }, (_, i) => group(path('M0 -52L-16 -86Q0 -96 16 -86Z', lit(s, GLASS[i % 6]), { stroke: '#1a1626', width: 5 }), { turn: i * 30 })).join('') +
  Array.from({ length: 6 }, (_, i) => group(path('M0 -14Q-24 -34 0 -54Q24 -34 0 -14Z', lit(s, GLASS[(i + 2) % 6]), { stroke: '#1a1626', width: 5 }), { turn: i * 60 })).join('') + path(circle(0, 0, 15), ball(s, '#ffe27a'), { stroke: '#1a1626', width: 5 });

/**
 * The seam is the same heart at size 74 inside 92, on the same centre, so move both together. The
 * button const is declared further down, which works because it is read when the cushion is drawn;
 * calling this while the module is still loading, above that line, would throw.
 */
const cushion = (s) => part(s, heart(0, 2, 92), '#f0547a') + `<path d="${heart(0, 2, 74)}" fill="none" stroke="#ffe4c0" stroke-width="5" stroke-dasharray="13 9" stroke-linecap="round"/>` + group(button(s, '#5ac8e0'), { scale: 0.62, y: -4 }) + part(s, polygon([[34, -62], [66, -48], [52, -16], [20, -30]]), '#ffd25a');

/**
 * The thread cross runs between the centres of the four holes at 10 either way and is painted over
 * them. Colour is a second argument here, so a pack that wants a button as its charm has to wrap
 * the call.
 */
const button = (s, colour) => path(circle(0, 0, 46), lit(s, colour), { stroke: '#3a2438', width: 4 }) + path(circle(0, 0, 32), 'none', { stroke: '#00000044', width: 5 }) + path(circle(-10, -10, 6) + circle(10, -10, 6) + circle(-10, 10, 6) + circle(10, 10, 6), '#3a2438') + path('M-10 -10L10 10M10 -10L-10 10', 'none', { stroke: '#fff4d8', width: 4 });

/**
 * The dark disc has radius 60 and the hole in the band 58, so it overlaps the metal by 2 and no
 * gap can show. The gem stops at 56, which leaves a dark rim of 4 around it.
 */
const gemRing = (s) => metal(s, ring(0, 0, 94, 58), { colour: '#f2b21c', bevel: 14 }) + path(circle(0, 0, 60), '#1c1238') + path(circle(0, 0, 56), ball(s, '#e31b3d')) + path('M-34 -20Q-24 -42 2 -44', 'none', { stroke: '#ffffff', width: 9, opacity: 0.9 });

/**
 * Takes the colour first and returns the drawing function, so a pack can set the result as its
 * charm directly. The white facet lines reuse the corners of the outline and need to move with
 * them.
 */
const smallGem = (colour) => (s) => part(s, polygon([[-26, -38], [26, -38], [46, -10], [0, 44], [-46, -10]]), colour) + path('M-46 -10H46M-26 -38L-14 -10L0 44L14 -10L26 -38', 'none', { stroke: '#ffffff', width: 3, opacity: 0.7 });

/**
 * Built in two steps like the small gem, but it stands on y 0 and rises to -146, as a grow piece
 * should. The roof reaches 14 past each wall and dips 4 below the wall top to cover the joint; the
 * chimney is painted last, in front of the roof.
 */
const house = (colour, roof) => (s) => part(s, roundRect(-46, -86, 92, 86, 3), colour) + part(s, polygon([[-60, -82], [0, -146], [60, -82]]), roof) + part(s, roundRect(-14, -44, 28, 44, 3), '#5a3420') + part(s, roundRect(24, -140, 16, 34, 2), colour);

/** @type {Record<string, Pack>} */
export const materialPacks = {
  base: {
    walls: { material: 'stone', colour: '#7a6f9c', second: '#665c8a', joint: 'blocks', gap: '#1c1630' }, beams: { material: 'stone', colour: '#8a7eac', joint: 'blocks', length: 1.5, gap: '#1c1630' },
    trim: '#f2b84a', field: '#17112c', accent: '#a050ff', rim: 'steps', medals: true, sign: gemRing, charm: smallGem('#22cfe1'),
    sky: ['#1c1444', '#5a3f94', '#e0a0b4'], light: '#ffd0b0', land: [['columns', '#7a5ca0'], ['columns', '#523c80'], ['hills', '#3c2c60']], ground: '#8a80b8', rock: '#5c5280',
    grow: [(s) => column(s, 190, { colour: '#a89cc8' }), (s) => column(s, 170, { colour: '#9a8ebc', broken: true })], dust: '#f0d8ff', logo: { material: 'metal', colour: '#f2b21c', gem: '#e31b3d', side: '#8a4414' },
  },
  bone: {
    walls: { material: 'bone', colour: '#e4d8b8', second: '#d0c09a', joint: 'planks', length: 0.8, gap: '#2c1f18', surface: { bevel: 16 } },
    trim: '#c86a3c', field: '#241712', accent: '#ff9a4a', rim: 'scallops', sign: ram, charm: bones,
    sky: ['#3c2c3c', '#a8604a', '#f0c088'], land: [['mesas', '#8a5848'], ['spikes', '#d8c49c'], ['dunes', '#9a6a48']], ground: '#d8b88a', rock: '#8a6a50',
    grow: [(s) => [0, 1, 2].map((i) => wire(`M${-40 + i * 34} 0Q${-90 + i * 34} ${-90} ${-10 + i * 34} ${-150 + i * 20}`, '#efe4c6', 14)).join(''), (s) => group(ram(s), { y: -60, scale: 0.7 })], logo: { material: 'bone', colour: '#f4e8c8', gem: '#ff7a3c', side: '#6a4a34' },
  },
  brick: {
    walls: { material: 'clay', colour: '#b8482e', second: '#d0653f', joint: 'bricks', gap: '#e0d0bc', surface: { bevel: 5, grain: 0.4, frequency: 0.08 } },
    trim: '#f4e4c8', field: '#28130f', accent: '#ff9a5a', rim: 'steps', sign: trowel, charm: (s) => part(s, polygon([[-44, -8], [-20, -28], [44, -28], [20, -8]]), '#e88a64') + part(s, roundRect(-44, -8, 64, 36, 3), '#c8523a') + part(s, polygon([[20, -8], [44, -28], [44, 8], [20, 28]]), '#8a3020'),
    sky: ['#5a94c8', '#a8d0e4', '#ffe8c4'], land: [['towers', '#c08870'], ['towers', '#a8624a'], ['towers', '#7a3c2c']], ground: '#c8a888', rock: '#8a5a48',
    grow: [house('#c8553a', '#5a6a84'), house('#d8785a', '#7a3c2c')], logo: { material: 'clay', colour: '#e0683f', gem: '#5ab0f0', side: '#6a2014' },
  },
  ceramic: {
    walls: { material: 'plastic', colour: '#f4f7fc', second: '#3a6ae0', joint: 'checks', gap: '#c8b890', surface: { bevel: 5 } },
    trim: '#e0b04a', field: '#12234c', accent: '#6a9cff', edge: '#1c2c5c', sign: vase, charm: (s) => part(s, roundRect(-42, -42, 84, 84, 10), '#f4f7fc') + flower(s, 0, 0, 34, '#3a6ae0', { petals: 8, heart: '#ffc84a' }),
    sky: ['#4a8ce0', '#b0d8f8', '#ffffff'], land: [['hills', '#a8c8f0'], ['hills', '#7aa4e4'], ['arches', '#f4f7fc']].slice(0, 2), ground: '#e8eefa', rock: '#b07050',
    grow: [(s) => tree(s, 0, 0, 170, { colour: '#4a80e0', bark: '#e8eefa' }), (s) => group(vase(s), { y: -60, scale: 0.62 })], logo: { colour: '#4a80f0', gem: '#ffc84a', side: '#1c2c6c' },
  },
  clay: {
    walls: { material: 'clay', colour: '#e8845a', second: '#f0a070', joint: 'rubble', gap: '#8a3c24', surface: { bevel: 14, grain: 0.22 } },
    trim: '#5ac8b4', field: '#34160f', accent: '#ffc05a', rim: 'scallops', sign: snail, charm: (s) => flower(s, 0, 0, 46, '#5ac8e0', { heart: '#ffd25a' }),
    sky: ['#6ac4e0', '#b8e8e4', '#ffe8c8'], land: [['hills', '#a8d890'], ['hills', '#f0b46a'], ['hills', '#e8845a']], ground: '#a8d060', rock: '#c0684a',
    grow: [(s) => tree(s, 0, 0, 180, { colour: '#5ac07a', bark: '#c8784a' }), (s) => flower(s, 0, -70, 44, '#ff7aa8').replace(/^/, wire('M0 0V-60', '#5aa84a', 12))], logo: { material: 'clay', colour: '#ff9a5a', gem: '#5ac8e0', side: '#8a3418' },
  },
  copper: {
    walls: { material: 'metal', colour: '#b8623a', second: '#a85834', joint: 'plates', gap: '#2a120a', surface: { mottle: 0.2, mottleFrequency: 0.02 }, over: (_, { x, y, w, h }, next) => Array.from({ length: Math.round((w * h) / 14000) + 1 }, () => path(circle(x + next() * w, y + next() * h, 10 + next() * 22, 6 + next() * 12), '#4ab8a0', { opacity: 0.35 })).join('') },
    trim: '#5ad0b4', field: '#0f2824', accent: '#5ad0b4', rim: 'knobs', sign: bell, charm: (s) => metal(s, ring(0, 0, 46, 22), { colour: '#d0784a', bevel: 9 }) + [0, 72, 144, 216, 288].map((a) => rivet(s, Math.cos(a / 57.3) * 34, Math.sin(a / 57.3) * 34, 5, '#e8a068')).join(''),
    sky: ['#2c5a5c', '#6aa894', '#f4d0a0'], land: [['towers', '#5a9a8a'], ['towers', '#8a5a44'], ['hills', '#4a7a6c']], ground: '#78b8a0', rock: '#8a5238',
    grow: [(s) => tower(s, 190, { wall: '#d0825a', roof: '#4ab8a0' }), (s) => tower(s, 160, { wall: '#c0724a', roof: '#4ab8a0' })], logo: { material: 'metal', colour: '#d8784a', gem: '#4ad0b0' },
  },
  gold: {
    walls: { material: 'metal', colour: '#c8901c', joint: 'solid', gap: '#4a2a04', surface: { mottle: 0.1 }, over: inlay((s) => part(s, polygon([[0, -34], [26, 0], [0, 34], [-26, 0]]), '#ffe07a') + path(circle(0, 0, 9), '#e31b3d'), 1.6) },
    trim: '#fff0b0', field: '#2c1604', accent: '#ffd23c', edge: '#3c2004', medals: true, sign: bars, charm: (s) => path(circle(0, 0, 44), ball(s, '#ffc41f'), { stroke: '#7a4a04', width: 4 }) + path(circle(0, 0, 31), 'none', { stroke: '#a8700c', width: 4 }) + path(star(0, 0, 5, 20, 9), '#fff4c0', { stroke: '#a8700c', width: 3 }),
    sky: ['#3c1c08', '#a8641c', '#ffe08a'], light: '#fff0a0', land: [['arches', '#5a300c'], ['columns', '#b87a1c'], ['hills', '#d89a24']], ground: '#f0c03c', rock: '#9a6a1c',
    grow: [(s) => column(s, 190, { colour: '#f0c040' }), (s) => treasure(s, 0, 0, 150)], dust: '#ffe88a', logo: { material: 'metal', colour: '#ffc41f', gem: '#e31b3d' },
  },
  silver: {
    walls: { material: 'metal', colour: '#98a4b8', joint: 'solid', gap: '#2a3040', surface: { mottle: 0.08 }, over: inlay((s) => path('M0 -30C26 -30 26 0 0 0C-26 0 -26 30 0 30', 'none', { stroke: '#3c4660', width: 9 }) + path('M0 -30C26 -30 26 0 0 0C-26 0 -26 30 0 30', 'none', { stroke: '#f4f8ff', width: 4.5 }), 1.1) },
    trim: '#f0f6ff', field: '#141c30', accent: '#a8c4ff', medals: true, rim: 'knobs', sign: chalice, charm: smallGem('#6a94ff'),
    sky: ['#141c3c', '#4a5c8a', '#c0d0e8'], light: '#e8f0ff', land: [['peaks', '#5a6c98'], ['columns', '#7a8ab0'], ['hills', '#8a9abc']], ground: '#b8c8e0', rock: '#6a7690',
    grow: [(s) => column(s, 190, { colour: '#c8d4e8' }), (s) => pine(s, 0, 0, 170, { colour: '#6a84a8', snow: 0.6 })], dust: '#ffffff', logo: { material: 'metal', colour: '#d0dae8', gem: '#4a7af0', side: '#3c4868' },
  },
  leather: {
    walls: { material: 'leather', colour: '#8a5230', joint: 'solid', over: stitches('#f0d0a0') }, beams: { material: 'leather', colour: '#9a5e38', joint: 'solid', over: stitches('#f0d0a0') },
    trim: '#d8a44a', field: '#21120b', accent: '#e8a45a', sign: satchel, charm: (s) => metal(s, `${roundRect(-42, -34, 84, 68, 14)}${roundRect(-24, -17, 48, 34, 5)}`, { colour: METALS.brass, bevel: 9, rule: 'evenodd' }) + part(s, roundRect(-34, -5, 52, 10, 4), '#e8c060'),
    sky: ['#4a2c20', '#a8683c', '#f0c888'], land: [['shelves', '#7a4a30'], ['mesas', '#8a5634'], ['hills', '#6a4028']], ground: '#c08a54', rock: '#7a5238',
    grow: [(s) => part(s, polygon([[-60, 0], [0, -140], [60, 0]]), '#d8a870') + part(s, polygon([[-18, 0], [0, -80], [18, 0]]), '#4a2c1c'), (s) => group(satchel(s), { y: -60, scale: 0.6 })], logo: { material: 'leather', colour: '#d08a4c', gem: '#3ab0a0', surface: { grain: 0.3, frequency: 0.2 } },
  },
  obsidian: {
    walls: { colour: '#1a1428', second: '#54467c', joint: 'facets' },
    trim: '#c86aff', field: '#0d0816', accent: '#c05aff', edge: '#07040e', rim: 'crystals', sign: dagger, charm: (s) => crystals(s, 0, 42, 92, '#5a3c94', 4, 4),
    sky: ['#0a0614', '#2c1a4c', '#8a3c9c'], light: '#c86aff', land: [['peaks', '#2c1c48'], ['spikes', '#1f1434'], ['spikes', '#140c24']], ground: '#4a3a70', rock: '#2a1f40',
    grow: [(s) => crystals(s, 0, 0, 190, '#3c2c64', 4), (s) => crystals(s, 0, 0, 150, '#6a3cb0', 7)], dust: '#e0a0ff', logo: { material: 'jewel', colour: '#7a5cb8', gem: '#e04aff', side: '#1a1030' },
  },
  paper: {
    walls: { material: 'paper', colour: '#f4ecd8', joint: 'solid', gap: '#8a9cc0', over: (_, { x, y, w, h }) => path(h > w ? Array.from({ length: Math.floor(h / 26) }, (__, i) => `M${x} ${y + 20 + i * 26}h${w}`).join('') : Array.from({ length: Math.floor(h / 18) }, (__, i) => `M${x} ${y + 12 + i * 18}h${w}`).join(''), 'none', { stroke: '#6a9ae0', width: 2.5, opacity: 0.5 }) },
    trim: '#e8505c', field: '#1f2c4c', accent: '#ff7a6a', edge: '#3c4868', sign: plane, charm: (s) => wire('M-14 30V-22A14 14 0 0 1 14 -22V30A22 22 0 0 1 -30 30V-14', '#8aa4c8', 7),
    sky: ['#a8d0f0', '#d8ecf8', '#fff8e8'], land: [['hills', '#c8dcec'], ['hills', '#a8c8b4'], ['hills', '#f0d8a0']], ground: '#fdf6e4', rock: '#c8b898',
    grow: [(s) => part(s, polygon([[-44, -20], [0, -160], [44, -20]]), '#8ac49a') + part(s, roundRect(-8, -22, 16, 22, 1), '#c8a078'), (s) => part(s, polygon([[-36, -16], [0, -130], [36, -16]]), '#f0b45a') + part(s, roundRect(-7, -18, 14, 18, 1), '#c8a078')], logo: { material: 'paper', colour: '#f8b84a', gem: '#e8505c', side: '#3c5c94' },
  },
  rubber: {
    walls: { material: 'plastic', colour: '#3ac0d8', second: '#ff6aa0', joint: 'planks', length: 0.62, gap: '#14506a', surface: { bevel: 18, height: 1.2 } },
    trim: '#ffe14a', field: '#0c3650', accent: '#ffd21f', rim: 'scallops', sign: duck, charm: (s) => path(circle(0, 0, 44), ball(s, '#ff6aa0'), { stroke: '#7a1c44', width: 4 }) + path(star(0, 0, 5, 22, 11), '#ffffff', { opacity: 0.9 }),
    sky: ['#8ae0f4', '#c8f4f8', '#fff4fa'], land: [['clouds', '#d8f4fc'], ['waves', '#6ad4ec'], ['waves', '#3ab8e0']], ground: '#7ae0f0', rock: '#3a9ac0',
    grow: [(s) => group(duck(s), { y: -50, scale: 0.56 }), (s) => [[0, -40, 40], [36, -90, 24], [-30, -100, 18]].map(([x, y, r]) => bubble(s, x, y, r)).join('')], logo: { colour: '#ffd21f', gem: '#ff5a94', side: '#c0701c' },
  },
  slime: {
    walls: { material: 'slime', colour: '#4f9c24', second: '#6ab82c', joint: 'rubble', gap: '#143808', surface: { bevel: 13 } },
    trim: '#c8ff4a', field: '#0f2410', accent: '#a0ff3c', rim: 'scallops', ledge: (s, box, seed) => fringe(s, { ...box, y: box.y + 2 }, drop('#7ae02c'), { step: 34, length: box.h * 1.05, seed }) + cap(s, box, { colour: '#8af03c', thick: 12, drip: 0.4, seed, surface: { shine: 0.7, gloss: 30, grain: 0 } }),
    sign: blob, charm: (s) => path('M0 -46Q38 0 34 18A34 34 0 0 1 -34 18Q-38 0 0 -46Z', ball(s, '#8af03c'), { stroke: '#1f5a0a', width: 4 }) + path(circle(-10, 8, 6, 10), '#ffffff', { opacity: 0.8 }), hang: (s, seed) => fringe(s, { x: 10, y: -4, w: 76 }, drop('#7ae02c'), { step: 24, length: 420, seed }),
    sky: ['#102c14', '#2c6a24', '#b0e85a'], light: '#d0ff7a', land: [['arches', '#1c4a1c'], ['spikes', '#2f6a24'], ['hills', '#3c8a24']], ground: '#7ad02c', rock: '#3f5a34',
    grow: [(s) => group(blob(s), { y: -56, scale: 0.6 }), (s) => group(blob(s), { y: -40, scale: 0.42 })], dust: '#c8ff6a', logo: { material: 'slime', colour: '#8ae82c', gem: '#e04aff', side: '#1f5a0c' },
  },
  soap_bubbles: {
    walls: { material: 'plastic', colour: '#c8b4f4', second: '#a8e4f4', joint: 'planks', length: 0.6, gap: '#8a80d0', surface: { bevel: 18 } },
    trim: '#ffffff', field: '#2c2a60', accent: '#ff9ae0', edge: '#4a4490', rim: 'scallops', sign: bubbles, charm: (s) => bubble(s, 0, 0, 42),
    sky: ['#a8b4f8', '#f0c8f4', '#fff4fc'], land: [['clouds', '#e0d4fc'], ['clouds', '#f4e4fc'], ['hills', '#b4e4f4']], ground: '#d4f4f8', rock: '#a8a0e0',
    grow: [(s) => [[0, -60, 56], [46, -130, 30]].map(([x, y, r]) => bubble(s, x, y, r)).join(''), (s) => [[0, -50, 46], [-40, -110, 26], [24, -130, 18]].map(([x, y, r]) => bubble(s, x, y, r)).join('')],
    // These bubbles are placed in scene coordinates, not around 0,0 like a charm. They keep to two
    // groups at the sides: the left one ends at 520 + 60 = 580 and the right one begins at 1390 -
    // 100 = 1290, leaving the middle clear.
    scenery: (s) => [[330, 260, 90], [520, 420, 60], [300, 520, 44], [1390, 240, 100], [1500, 470, 56]].map(([x, y, r]) => bubble(s, x, y, r)).join(''), logo: { colour: '#ff9ad8', gem: '#6ad8f4', side: '#6a5cc0' },
  },
  stained_glass: {
    walls: { material: 'plastic', colour: '#2a8cf0', joint: 'solid', over: (s, { x, y, w, h }, next) => { const [l, t] = h > w ? [h, w] : [w, h]; const n = Math.max(2, Math.round(l / (t * 0.75))); return Array.from({ length: n }, (_, i) => { const [a, b] = [(i / n) * l, ((i + 1) / n) * l]; const lean = (i % 2 ? 0.25 : -0.25) * t; const quad = [[a + (i ? lean : 0), 0], [b - (i < n - 1 ? lean : 0), 0], [b + (i < n - 1 ? lean : 0), t], [a - (i ? lean : 0), t]].map(([u, v]) => (h > w ? [x + v, y + u] : [x + u, y + v])); return path(polygon(/** @type {any} */ (quad)), lit(s, GLASS[Math.floor(next() * 6)]), { stroke: '#1a1626', width: 6 }); }).join(''); } },
    trim: '#c8b060', field: '#1a1230', accent: '#ffc84a', edge: '#120e1e', sign: roseWindow, charm: (s) => Array.from({ length: 4 }, (_, i) => group(path('M0 0Q-24 -20 0 -46Q24 -20 0 0Z', lit(s, GLASS[i]), { stroke: '#1a1626', width: 4 }), { turn: i * 90 })).join('') + path(circle(0, 0, 9), '#ffe27a'),
    sky: ['#2c1a5c', '#8a4aa8', '#ffcf8a'], light: '#ffe0a0', land: [['arches', '#2a2040'], ['columns', '#3c3058'], ['hills', '#2f264a']], ground: '#7a6aa8', rock: '#5a5070',
    grow: [(s) => column(s, 190, { colour: '#b8acd0' }), (s) => crystals(s, 0, 0, 110, '#ff8a4a', 5)], logo: { material: 'jewel', colour: '#ffb02e', gem: '#2a8cf0', side: '#5a1c6a' },
  },
  patchwork: {
    walls: { material: 'cloth', colour: '#e8647c', second: '#5ab4c8', joint: 'planks', length: 0.6, gap: '#4a2438', over: stitches('#fff0d0', 0.1), surface: { bevel: 10, grain: 0.35 } },
    trim: '#ffd27a', field: '#34182c', accent: '#ff8aa4', rim: 'scallops', sign: cushion, charm: (s) => button(s, '#ffb84a'),
    sky: ['#7ac0d8', '#c8e4d8', '#ffeccc'], land: [['hills', '#a8c890'], ['hills', '#f0a878'], ['hills', '#c87a94']], ground: '#b8d07a', rock: '#a8607a',
    grow: [(s) => tree(s, 0, 0, 180, { colour: '#f08a9c', bark: '#a8744c' }), (s) => tree(s, 0, 0, 150, { colour: '#5ab4c8', bark: '#a8744c', seed: 3 })], logo: { material: 'cloth', colour: '#ff7a94', gem: '#5ab4c8', side: '#7a2444' },
  },
};

