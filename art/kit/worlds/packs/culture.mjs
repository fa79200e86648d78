/** Packs of stages, feasts and old stories. */
import { skullHead } from '../../items.mjs';
import { metal } from '../../materials.mjs';
import { flame, pine, treasure } from '../../motifs.mjs';
import { circle, polygon, roundRect, smooth, star } from '../../shapes.mjs';
import { group, path } from '../../svg.mjs';
import { flower, lantern } from '../dressing.mjs';
import { ball, lit, part, wire } from '../pack.mjs';
import { banner, beads, cactus, column, palm } from '../props.mjs';
import { inlay } from './materials.mjs';
import { wedges } from './nature.mjs';

/** @typedef {import('../pack.mjs').Pack} Pack */

const clapper = (s) =>
  part(s, roundRect(-90, -18, 180, 106, 8), '#2a2e3c') + path('M-74 12H74M-74 42H74M-20 12V76M30 12V76', 'none', { stroke: '#e8ecf4', width: 5 }) +
  [0, -14].map((turn, row) => group(part(s, roundRect(-90, row ? -76 : -46, 182, 28, 5), '#f4f4f8') + [0, 1, 2, 3].map((i) => path(polygon([[-78 + i * 46, row ? -76 : -18], [-56 + i * 46, row ? -76 : -18], [-70 + i * 46 + (row ? 30 : -8), row ? -48 : -46], [-92 + i * 46 + (row ? 30 : -8), row ? -48 : -46]]), '#1c202c')).join(''), { turn })).join('') + path(circle(-80, -32, 8), '#e8b84a', { stroke: '#1c202c', width: 3 });

/**
 * The corn is drawn first so that the box covers the lower halves of the balls. The box tapers
 * from 36 to 26 on either side, a ratio of about 0.72, and the stripes follow it through x * 0.72:
 * the one at 24 is centred on 17.28 at the bottom. They stop one unit short of the box above and
 * below. The whole stays within the 100 by 100 of a charm.
 */
const popcorn = (s) => [[-20, -22, 15], [4, -32, 17], [24, -20, 14], [-4, -14, 15]].map(([x, y, r]) => path(circle(x, y, r), ball(s, '#fff0b8'), { stroke: '#a87a2c', width: 2.5 })).join('') + part(s, polygon([[-36, -12], [36, -12], [26, 46], [-26, 46]]), '#f4f0e8') + [-24, 0, 24].map((x) => path(polygon([[x - 7, -11], [x + 7, -11], [x * 0.72 + 5, 45], [x * 0.72 - 5, 45]]), '#e8303c')).join('');

/**
 * Roof and wall have five strips each: the roof's are 37.6 wide and reach from -94 to 94, the
 * wall's are 32.8 wide and reach from -82 to 82. The colours swap between them, so a red roof
 * strip stands over a cream wall strip. The eight scallops, 23.5 wide, fill the same 188 as the
 * roof and hide the seam at y 4 to 6, so they must come after both. A change to the roof's width
 * has to be carried into the strips and the scallops alike.
 */
const bigTop = (s) =>
  wire('M0 -70V-96', '#c8a04c', 5) + part(s, 'M0 -96L32 -88L0 -78Z', '#ffd23c') +
  ['#e8303c', '#fff4e0', '#e8303c', '#fff4e0', '#e8303c'].map((colour, i) => part(s, polygon([[0, -74], [-94 + i * 37.6, 4], [-94 + (i + 1) * 37.6, 4]]), colour) + part(s, polygon([[-82 + i * 32.8, 6], [-82 + (i + 1) * 32.8, 6], [-82 + (i + 1) * 32.8, 88], [-82 + i * 32.8, 88]]), i % 2 ? '#e8303c' : '#fff4e0')).join('') +
  Array.from({ length: 8 }, (_, i) => path(`M${-94 + i * 23.5} 2a11.75 12 0 0 0 23.5 0Z`, '#ffd23c', { stroke: '#7a3a08', width: 3 })).join('') + part(s, 'M0 20L26 88H-26Z', '#5a1c2c');

/**
 * The negative place centres the skull: at scale 0.78, its point (128, 118) lands almost exactly
 * on the origin, so scale and offset must change together. Flowers, heart and lines follow the
 * skull because they lie on its face.
 */
const sugarSkull = (s) =>
  group(skullHead(s, { colour: '#fff4ec' }), { x: -100, y: -92, scale: 0.78 }) + [-31, 31].map((x) => flower(s, x, 0, 33, x < 0 ? '#ff4a94' : '#ff8a1e', { petals: 8, heart: '#3ad0c8' })).join('') +
  group(path('M0 12Q-15 -2 0 -16Q15 -2 0 12Z', '#e8384c'), { y: -54, scale: 1.3 }) + path('M-40 -50Q-24 -70 -14 -58M40 -50Q24 -70 14 -58', 'none', { stroke: '#3ad0c8', width: 5 }) + path(circle(-50, 44, 5) + circle(50, 44, 5) + circle(-58, 30, 4) + circle(58, 30, 4), '#8a4af0');

/**
 * Three flowers lie on one another, the largest first, or it would cover the others. Petals go
 * from 9 to 11 and the turn from 0 to 28, so that the rings do not line up.
 */
const marigold = (s) => [46, 34, 21].map((r, i) => flower(s, 0, 0, r, ['#ff7a14', '#ff9a1e', '#ffc03c'][i], { petals: 9 + i, heart: '#ffd86a', turn: i * 14 })).join('');

/**
 * The paper hangs from y 0, centred on x 0, and all its measures are shares of w. Eight steps of w
 * / 8 bring the lower edge back from right to left in four points, the lowest at 0.92 w: about 77
 * for a width of 84, and 138 for 150. The pattern is painted on in a pale colour, not cut out, so
 * what lies behind does not show through it.
 */
const paperCut = (s, w, colour) => part(s, `M${-w / 2} 0H${w / 2}V${w * 0.8}l${-w / 8} ${w * 0.12}l${-w / 8} ${-w * 0.12}l${-w / 8} ${w * 0.12}l${-w / 8} ${-w * 0.12}l${-w / 8} ${w * 0.12}l${-w / 8} ${-w * 0.12}l${-w / 8} ${w * 0.12}l${-w / 8} ${-w * 0.12}Z`, colour) + path(star(0, w * 0.4, 8, w * 0.24, w * 0.12) + circle(-w * 0.32, w * 0.2, w * 0.06) + circle(w * 0.32, w * 0.2, w * 0.06) + circle(-w * 0.32, w * 0.62, w * 0.06) + circle(w * 0.32, w * 0.62, w * 0.06), '#fff4e0', { opacity: 0.8 });

/**
 * The wing is written once, for the right, and mirrored by k = -1 for the left. Its feathers start
 * at x 14, and the body, which is 34 wide on either side, is drawn later to hide their roots.
 */
const scarab = (s) =>
  [-1, 1].map((k) => group([0, 1, 2].map((i) => part(s, `M14 ${-16 + i * 15}Q60 ${-60 + i * 24} 98 ${-44 + i * 24}Q88 ${-14 + i * 20} 14 ${6 + i * 14}Z`, ['#2a6ae0', '#14b8b4', '#e8b43c'][i])).join(''), { scale: [k, 1] })).join('') +
  part(s, 'M-34 10Q-38 -30 0 -34Q38 -30 34 10Q32 66 0 76Q-32 66 -34 10Z', '#1c8ad0') + path('M0 -10V74M-33 0Q0 -18 33 0', 'none', { stroke: '#0c2a6a', width: 5 }) + part(s, 'M-20 -30Q0 -52 20 -30Q0 -22 -20 -30Z', '#e8b43c') + path(circle(0, -72, 20), ball(s, '#ff6a2c'), { stroke: '#6a1c08', width: 4 });

/**
 * The second subpath is the opening of the loop. With evenodd it stays open whichever way round
 * its points run.
 */
const ankh = (s) => metal(s, `M-8 -4Q-34 -26 -20 -42Q0 -56 20 -42Q34 -26 8 -4L38 -8V12L8 8L14 48H-14L-8 8L-38 12V-8ZM0 -12Q18 -26 10 -34Q0 -42 -10 -34Q-18 -26 0 -12Z`, { colour: '#f0b83c', bevel: 6, rule: 'evenodd' });

/**
 * The order carries the joints. The posts end at y -50, and the beam drawn over them reaches down
 * to about -48 there, so their tops vanish under it; the dark feet cover their lower ends in the
 * same way. The right post is the left one with its x values negated, so both need the same
 * change.
 */
const torii = (s) =>
  path(circle(0, -10, 70), ball(s, '#fff0dc')) + part(s, polygon([[-62, 92], [-54, -50], [-36, -50], [-40, 92]]), '#e0342c') + part(s, polygon([[62, 92], [54, -50], [36, -50], [40, 92]]), '#e0342c') +
  part(s, roundRect(-76, -30, 152, 17, 3), '#e0342c') + part(s, 'M-98 -84Q0 -62 98 -84L90 -52Q0 -40 -90 -52Z', '#e0342c') + part(s, 'M-100 -92Q0 -70 100 -92L98 -80Q0 -58 -98 -80Z', '#2c2a34') + part(s, roundRect(-11, -54, 22, 30, 2), '#f0c04a') + part(s, roundRect(-70, 80, 36, 14, 3) + roundRect(34, 80, 36, 14, 3), '#2c2a34');

/**
 * No petal count is given, so flower's own default applies, unlike the marigold, which sets one
 * for each ring.
 */
const blossom = (s) => flower(s, 0, 0, 47, '#ffa8c8', { heart: '#e8407a' });

/**
 * Four bars make eight handles, since each runs through the centre from -98 to 98; turns beyond
 * 135 would only repeat them. The rim is two circles in one path, and evenodd keeps the inner one
 * open so that the spokes show. The gold line at 58 runs midway between 48 and 68. The skull's
 * offset fits its scale of 0.2: 128 * 0.2 - 25 is 0.6, close to the middle.
 */
const helm = (s) =>
  [0, 45, 90, 135].map((turn) => group(part(s, roundRect(-8, -98, 16, 196, 8), '#b87438'), { turn })).join('') + metal(s, `${circle(0, 0, 68)}${circle(0, 0, 48)}`, { colour: '#9a5c2c', bevel: 8, rule: 'evenodd' }) + path(circle(0, 0, 58), 'none', { stroke: '#f0c04a', width: 4 }) +
  path(circle(0, 0, 32), lit(s, '#f0c04a'), { stroke: '#4a2408', width: 4 }) + group(skullHead(s, { colour: '#fff4e4' }), { x: -25, y: -24, scale: 0.2 });

/**
 * One closed outline, so that the bevel runs round the whole anchor without seams; the top is a
 * solid knob, not a ring. The right half mirrors the left point by point, so a change on one side
 * needs its twin.
 */
const anchor = (s) => metal(s, 'M-7 -22H-20V-32H-7Q-16 -38 -12 -46Q0 -54 12 -46Q16 -38 7 -32H20V-22H7V26Q24 24 30 8L20 10L36 -8L46 14L38 12Q30 44 0 48Q-30 44 -38 12L-46 14L-36 -8L-20 10L-30 8Q-24 24 -7 26Z', { colour: '#8a9ab0', bevel: 5 });

/**
 * The balls sit on the star's tips: 72 degrees apart, starting at -90 for the top, with 57.3
 * turning degrees into radians. They lie at 76, just inside the star's radius of 78, around the
 * same centre at y 22. The first lands at (0, -54), where the crown of the hat covers it together
 * with the upper tip, so the hat has to come last.
 */
const sheriff = (s) =>
  metal(s, star(0, 22, 5, 78, 36), { colour: '#f0b83c', bevel: 9 }) + Array.from({ length: 5 }, (_, i) => path(circle(Math.cos((i * 72 - 90) / 57.3) * 76, 22 + Math.sin((i * 72 - 90) / 57.3) * 76, 9), ball(s, '#ffd86a'), { stroke: '#7a4a08', width: 3 })).join('') +
  part(s, 'M-94 -34Q-60 -12 0 -14Q60 -12 94 -34Q88 6 0 8Q-88 6 -94 -34Z', '#a8683c') + part(s, 'M-50 -18Q-54 -92 -22 -88Q0 -76 22 -88Q54 -92 50 -18Q0 -6 -50 -18Z', '#b87844') + path('M-50 -26Q0 -12 50 -26L50 -16Q0 -2 -50 -16Z', '#5a2c18');

/**
 * The outline goes up the inside and back along the outside, which leaves the shoe open below
 * without a fill rule. The six nail holes are dark dots painted on the metal, joined into one
 * path.
 */
const horseshoe = (s) => metal(s, 'M-24 46L-12 40Q-22 8 -18 -8Q-12 -26 0 -26Q12 -26 18 -8Q22 8 12 40L24 46L40 38Q50 0 38 -26Q24 -48 0 -48Q-24 -48 -38 -26Q-50 0 -40 38Z', { colour: '#a8b0bc', bevel: 7 }) + path([[-28, 24], [-32, 0], [-22, -24], [22, -24], [32, 0], [28, 24]].map(([x, y]) => circle(x, y, 3.5)).join(''), '#2c3038');

/**
 * The strings run from y -32 to 62. They are drawn after the crossbar at -34, so they seem tied to
 * it, and before the base, which starts at 56 and hides their lower ends and the feet of the arms.
 */
const lyre = (s) =>
  [-1, 1].map((k) => group(wire('M10 66C60 66 84 30 62 -20C52 -46 58 -72 82 -82', '#e8ac3c', 17) + path(circle(82, -80, 13), ball(s, '#ffd25a'), { stroke: '#6a3a08', width: 4 }), { scale: [k, 1] })).join('') + wire('M-62 -34H62', '#e8ac3c', 13) + [-30, -15, 0, 15, 30].map((x) => path(`M${x} -32V62`, 'none', { stroke: '#fff4d8', width: 4 })).join('') + part(s, 'M-34 56H34L46 92H-46Z', '#e8ac3c') + path(circle(0, 74, 10), ball(s, '#e8384c'), { stroke: '#6a3a08', width: 3 });

/**
 * Takes the colour first and returns the drawing, so that note(colour) can serve as a charm, while
 * other places call it at once as note(colour)(s). The stems are stroked 12 wide in dark and then
 * 7 wide in colour, which leaves an edge of 2.5 on either side. The heads come last and cover the
 * ends of the stems.
 */
const note = (colour) => (s) => path('M-18 26V-40L34 -46V18', 'none', { stroke: '#1a1426', width: 12 }) + path('M-18 26V-40L34 -46V18M-18 -26L34 -32', 'none', { stroke: colour, width: 7 }) + path(circle(-28, 28, 16, 12) + circle(24, 20, 16, 12), lit(s, colour), { stroke: '#1a1426', width: 4 });

/** Ebony and ivory along a strip. */
const keys = (_, { x, y, w, h }) => {
  // The same strip function serves upright and lying pieces; a square counts as lying.
  const v = h > w;
  // From here on, length runs along the strip and thick across it: a strip 96 wide and 960 high
  // gives 960 and 96.
  const [length, thick] = v ? [h, w] : [w, h];
  // A white key is about 0.42 of the strip's thickness wide. For 960 by 96 that is 960 / 40.32 =
  // 23.8, so 24 keys. The minimum of 5 keeps short pieces recognisable as a keyboard, with
  // narrower keys.
  const n = Math.max(5, Math.round(length / (thick * 0.42)));
  // Takes a place and size along the strip (u, du) and across it (from, dv), and swaps them for
  // upright strips, so that the key layout below is written once.
  const at = (u, from, du, dv) => (v ? roundRect(x + from, y + u, dv, du, 3) : roundRect(x + u, y + from, du, dv, 3));
  // Dividing by the rounded count makes the white keys fill the strip exactly: 960 / 24 gives 40.
  const step = length / n;
  // White keys leave 1.5 free at both ends, so gaps of 3 show the wall's colour between them. A
  // black key starts at 0.7 of a step and is 0.6 wide, which centres it on the joint with the next
  // white key: with a step of 40, the first lies from 28 to 52. Keys 2 and 6 of each seven have
  // none after them, which gives the piano's groups of two and three. Black must be drawn after
  // white.
  return path(Array.from({ length: n }, (__, i) => at(i * step + 1.5, 0, step - 3, thick)).join(''), '#fbf8f0') + path(Array.from({ length: n }, (__, i) => (i % 7 === 2 || i % 7 === 6 ? '' : at((i + 0.7) * step, 0, step * 0.6, thick * 0.6))).join(''), '#1c1a24');
};

/**
 * The thumb hole is a dark spot, not an opening. Number() and String() change no values; they
 * settle the types of rows that mix numbers with a colour. The brush is built upright around its
 * own origin and then turned by 38 as a group, so its three parts stay together.
 */
const palette = (s) =>
  part(s, 'M-10 -70C52 -78 98 -40 92 8C88 46 56 36 40 46C22 58 44 84 8 86C-50 88 -94 46 -92 0C-90 -42 -54 -66 -10 -70Z', '#d8a468') + path(circle(8, 62, 12, 10), '#2c1a10') +
  [[-58, -10, '#e8303c'], [-36, -42, '#ffc41f'], [4, -48, '#3ab85a'], [44, -32, '#2a8cf0'], [64, 4, '#a84af0'], [-54, 30, '#ff8a2a']].map(([x, y, colour]) => path(circle(Number(x), Number(y), 16, 13), ball(s, String(colour)), { stroke: '#4a2c14', width: 2.5 })).join('') +
  group(part(s, roundRect(-6, -28, 12, 124, 5), '#c8402c') + part(s, roundRect(-8, -52, 16, 26, 3), '#c8d0dc') + part(s, 'M-8 -52Q-12 -78 0 -98Q12 -78 8 -52Z', '#2a8cf0'), { x: 22, y: -2, turn: 38 });

/**
 * Takes the colour first, as note does. The twelve points alternate between far (40 to 52 from the
 * middle) and near (27 to 32), and that alternation makes the splashes; an added point should keep
 * it.
 */
const splash = (colour) => (s) => path(smooth([[-40, 4], [-26, -18], [-30, -42], [-4, -28], [16, -46], [22, -20], [46, -12], [28, 8], [36, 34], [10, 26], [-8, 46], [-16, 22]]), ball(s, colour), { stroke: '#2a1c3c', width: 3 });

/**
 * Gives 110 brush strokes, 22 in each of five colours, and needs nothing from the sheet. The
 * remainders scatter them without chance, so the picture is the same each time: x stays from -20
 * to 1879 and y from 60 to 579. The bend goes from -26 for the first colour, which arches up, to
 * 14 for the last, which sags. Later colours lie over earlier ones.
 */
const strokes = () => ['#5a8ce0', '#8ac4f0', '#ffe08a', '#3a6ac8', '#f4b45a'].flatMap((colour, k) => Array.from({ length: 22 }, (_, i) => path(`M${((i * 173 + k * 67) % 1900) - 20} ${60 + ((i * 97 + k * 131) % 520)}q60 ${-26 + k * 10} 130 6`, 'none', { stroke: colour, width: 20, opacity: 0.55 }))).join('');

/**
 * One half is drawn from x -40 and the other is its mirror image from 1960. Neighbouring folds
 * overlap by 8 at the top and by 4 or more at the foot, so no gaps open between them. The folds
 * are 66 apart above but only 26 to 30 below, which gathers the cloth towards the side: the left
 * half reaches x 562 at the top and 230 at the foot. Each fold has its own gradient, dark at both
 * edges, and that is what makes it look round.
 */
const curtain = (s, colour) => [[-40, 1], [1960, -1]].map(([x, k]) => group(Array.from({ length: 9 }, (_, i) => path(`M${i * 66} -20H${(i + 1) * 66 + 8}Q${(i + 1) * 50} 520 ${(i + 1) * 30} 980H${i * 26}Q${i * 50} 520 ${i * 66} -20Z`, s.linear([[0, '#2c0410'], [0.4, colour], [1, '#4a0818']], { angle: 0 }))).join(''), { x, scale: [k, 1] })).join('');

/** @type {Record<string, Pack>} */
export const culture = {
  cinema: {
    walls: { material: 'plastic', colour: '#22242e', joint: 'solid', surface: { shine: 0.2 }, over: (_, { x, y, w, h }) => { const v = h > w; const [l, t] = v ? [h, w] : [w, h]; const n = Math.floor(l / (t * 0.34)); return path(Array.from({ length: n }, (__, i) => [0.09, 0.75].map((k) => (v ? roundRect(x + t * k, y + ((i + 0.25) * l) / n, t * 0.16, (l / n) * 0.5, 3) : roundRect(x + ((i + 0.25) * l) / n, y + t * k, (l / n) * 0.5, t * 0.16, 3))).join('')).join(''), '#f0e8d8'); } },
    trim: '#e8b84a', field: '#1c0c14', accent: '#ff4a5a', medals: true, sign: clapper, charm: popcorn, hang: (s) => group(banner(s, 80, 430, '#b81c34', path(star(0, 0, 5, 70, 30), '#ffd25a')), { x: 48, y: 40 }),
    sky: ['#1c0814', '#5a1428', '#c83c3c'], light: '#ffe8b0', land: [['shelves', '#5c1828'], ['hills', '#3c0f1c']], ground: '#8a2c3c', rock: '#4a2c38', scenery: (s) => curtain(s, '#c8203c'),
    grow: [(s) => wire('M0 -60L-30 0M0 -60L30 0M0 -60V0', '#5a6070', 8) + part(s, roundRect(-44, -118, 76, 58, 8), '#3c4454') + part(s, circle(-24, -132, 24) + circle(18, -132, 20), '#5a6478') + part(s, polygon([[32, -100], [58, -112], [58, -66], [32, -78]]), '#8a94a8'), (s) => group(popcorn(s), { y: -66, scale: 1.4 })], dust: '#ffe0a0', logo: { material: 'metal', colour: '#f0b83c', gem: '#e8303c', side: '#6a1424' },
  },
  circus: {
    walls: { material: 'wood', colour: '#e8303c', second: '#fff0d8', joint: 'stripes', gap: '#5a0c18' }, trim: '#ffc83c', field: '#2c0c1c', accent: '#ffc83c', rim: 'scallops', sign: bigTop, charm: (s) => wedges(s, 44, ['#2a8cf0', '#ffd23c', '#e8303c', '#ffffff', '#3ab85a', '#ffd23c']),
    // The second string gets a shorter measure, another order of colours and another seed, so that
    // the two do not hang as twins.
    hang: (s, seed) => beads(20, 20, 420, ['#ffd23c', '#ff5a6a', '#3ac8f0', '#7ae05a'], 9, seed) + beads(76, 20, 320, ['#3ac8f0', '#ffd23c', '#ff5a6a'], 9, seed + 2),
    sky: ['#2c1c5c', '#8a3c84', '#ffb07a'], land: [['peaks', '#b8406a'], ['hills', '#7a2c5c'], ['hills', '#5a2048']], ground: '#f0c070', rock: '#9a4a50',
    grow: [(s) => group(bigTop(s), { y: -76, scale: 0.84 }), (s) => [[-20, '#ff5a6a'], [14, '#ffd23c'], [40, '#3ac8f0']].map(([x, colour], i) => path(`M${x} ${-120 - i * 14}Q0 -60 4 0`, 'none', { stroke: '#f4e8d0', width: 3 }) + path(circle(Number(x), -130 - i * 14, 24, 29), ball(s, String(colour)))).join('')], logo: { material: 'plastic', colour: '#ff4a54', gem: '#ffc83c', side: '#7a0c2c' },
  },
  day_of_the_dead: {
    walls: { material: 'clay', colour: '#8a2c84', second: '#1c7a94', joint: 'planks', length: 0.8, gap: '#2a0c30', over: inlay((s, i) => flower(s, 0, 0, 34, ['#ffb41f', '#ff4a94', '#3ad0c8'][i % 3], { petals: 7 }), 1.3) },
    trim: '#ffb41f', field: '#200c30', accent: '#ff7a1e', rim: 'scallops', sign: sugarSkull, charm: marigold, hang: (s) => ['#ff4a94', '#ffb41f', '#3ad0c8', '#8a4af0'].map((colour, i) => group(paperCut(s, 84, colour), { x: 48, y: 40 + i * 122 })).join(''),
    sky: ['#1c0a3c', '#6a1f6a', '#ff8a4a'], light: '#ffc86a', land: [['arches', '#3c1454'], ['towers', '#4c1c5c'], ['hills', '#6a2c5c']].slice(1), ground: '#ff9a3c', rock: '#7a3c6a',
    // Eleven papers of 150 at steps of 174 leave gaps of 24 and reach from x 15 to 1905. The sine
    // lets them hang at heights between 70 and 150, as on a slack line: the first at 110, the
    // second at about 146. No two neighbours share a colour.
    scenery: (s) => ['#ff4a94', '#ffb41f', '#3ad0c8', '#8a4af0', '#7ad83c', '#ff7a1e', '#ff4a94', '#3ad0c8', '#ffb41f', '#8a4af0', '#7ad83c'].map((colour, i) => group(paperCut(s, 150, colour), { x: 90 + i * 174, y: 110 + Math.sin(i * 1.1) * 40 })).join(''),
    grow: [(s) => cactus(s, 180, { flower: '#ff4a94' }), (s) => [[-26, 70], [0, 100], [26, 60]].map(([x, h]) => part(s, roundRect(x - 11, -h, 22, h, 4), '#fff0d8') + flame(s, x, -h, 22)).join('')], dust: '#ffb84a', logo: { colour: '#ff5a9c', gem: '#ffb41f', side: '#4a1470' },
  },
  egyptian: {
    walls: { material: 'sandstone', colour: '#e0b870', joint: 'blocks', length: 1.4, gap: '#6a4014', over: inlay((s, i) => (i % 2 ? path('M-30 0Q0 -26 30 0Q0 22 -30 0ZM-6 12L-14 34M10 10Q16 30 34 26', 'none', { stroke: '#1c4a9c', width: 7 }) + path(circle(0, -1, 8), '#1c4a9c') : path('M-24 -26H24M-24 -8H24M-24 10H24M-24 28H24', 'none', { stroke: '#a8441c', width: 8 })), 1.5) },
    beams: { material: 'sandstone', colour: '#2a5ac0', second: '#e8b43c', joint: 'stripes', gap: '#1c2c5c' }, trim: '#f0b83c', field: '#1c1a34', accent: '#f0b83c', rim: 'steps', medals: true, sign: scarab, charm: ankh,
    sky: ['#1c4a8a', '#8ac0d0', '#ffd890'], land: [['peaks', '#e8b070'], ['columns', '#c88a4c'], ['dunes', '#e0a858']], ground: '#f4d08a', rock: '#b8834c',
    grow: [(s) => column(s, 190, { colour: '#e8c484' }), (s) => palm(s, 180, { lean: 0.12 })], logo: { material: 'metal', colour: '#f4b83c', gem: '#2a6ae0', side: '#1c3a8a' },
  },
  japanese: {
    walls: { material: 'wood', colour: '#c02c28', joint: 'planks', length: 2.4, gap: '#240808', surface: { grain: 0.25, shine: 0.25 } }, beams: { material: 'wood', colour: '#34303c', joint: 'planks', length: 2, gap: '#0c0a10' }, trim: '#f0c04a', field: '#1c1018', accent: '#ff8ab0', rim: 'steps',
    sign: torii, charm: blossom, hang: (s) => [80, 300].map((y) => wire(`M48 ${y - 60}V${y}`, '#2c2a34', 4) + path(circle(48, y + 66, 40, 58), ball(s, '#ff5a3c'), { stroke: '#5a0c08', width: 4 }) + [30, 54, 78, 100].map((dy) => path(`M${12 + Math.abs(66 - dy) * 0.16} ${y + dy}Q48 ${y + dy + 7} ${84 - Math.abs(66 - dy) * 0.16} ${y + dy}`, 'none', { stroke: '#a8200c', width: 3 })).join('') + part(s, roundRect(28, y, 40, 12, 3) + roundRect(28, y + 120, 40, 12, 3), '#2c2a34')).join(''),
    sky: ['#f08a9c', '#ffc4b0', '#fff0dc'], light: '#ffe0d0', land: [['peaks', '#a8a4cc'], ['pines', '#8a6a8c'], ['hills', '#7a4a6a']], ground: '#a8c07a', rock: '#7a7080', scenery: (s) => path(circle(470, 330, 130), ball(s, '#f0443c')),
    grow: [(s) => wire('M0 0Q-10 -60 10 -100M4 -70Q30 -90 46 -110M4 -80Q-30 -96 -46 -118', '#5a3c34', 11) + [[10, -126, 38], [50, -118, 30], [-46, -124, 32], [-16, -148, 30], [30, -154, 28]].map(([x, y, r]) => path(circle(x, y, r), ball(s, '#ffa8c4'))).join(''), (s) => part(s, polygon([[-26, 0], [-20, -56], [20, -56], [26, 0]]), '#a8a4b0') + part(s, polygon([[-44, -56], [0, -92], [44, -56]]), '#8a8694') + path(roundRect(-11, -44, 22, 26, 3), '#ffd86a')], dust: '#ffb8d0', logo: { colour: '#f03c34', gem: '#ffa8c8', side: '#3c1420' },
  },
  pirate: {
    walls: { material: 'wood', colour: '#8a5a34', second: '#74482a', joint: 'boards', gap: '#1c0f08' }, trim: '#e0ac4a', field: '#14202c', accent: '#f0c04a', rim: 'knobs', sign: helm, charm: anchor,
    // Two ropes with nine rungs, 54 apart from y 40 to 472. The rungs come after the ropes and so
    // lie over them, and the lantern comes last to hang in front of the ladder.
    hang: (s) => wire('M20 0V520M76 0V520', '#c8a068', 7) + Array.from({ length: 9 }, (_, i) => wire(`M20 ${40 + i * 54}H76`, '#c8a068', 5)).join('') + lantern(s, 48, 420, 54, { cord: 40 }),
    sky: ['#1c5a8a', '#6ac0d0', '#ffe0a0'], land: [['waves', '#3a9ab8'], ['waves', '#1c7a9c'], ['dunes', '#e8c480']], ground: '#f4dc9c', rock: '#8a7058',
    // The second ship is smaller and a little higher, so it seems farther away. In each, the hull
    // is drawn last: the masts end at y 0, while the deck lies at -20, so their feet disappear
    // inside it.
    scenery: (s) => [[420, 660, 1.2], [1440, 640, 0.9]].map(([x, y, scale]) => group(wire('M0 0V-330M-110 0V-250M104 0V-230', '#5a3820', 9) + part(s, 'M-70 -300Q0 -250 70 -300V-190Q0 -150 -70 -190ZM-160 -230Q-110 -190 -60 -230V-130Q-110 -100 -160 -130Z', '#f0e4c8') + part(s, 'M60 -210Q104 -180 150 -210V-110Q104 -90 60 -110Z', '#f0e4c8') + part(s, 'M0 -330L60 -346V-310L0 -304Z', '#2c2a34') + part(s, 'M-200 -40L-170 60H140L210 -60L150 -20H-160Z', '#8a5430'), { x, y, scale })).join(''),
    grow: [(s) => palm(s, 200, { lean: 0.18 }), (s) => treasure(s, 0, 0, 130)], logo: { material: 'wood', colour: '#d89a4c', gem: '#2ab8c8', side: '#3c2010' },
  },
  western: {
    walls: { material: 'wood', colour: '#b8845a', second: '#a07048', joint: 'boards', gap: '#2c180c', surface: { grain: 0.65 } }, trim: '#f0b83c', field: '#2a160c', accent: '#ffa53c', rim: 'spikes', sign: sheriff, charm: horseshoe,
    // The same rope is stroked 15 wide in dark and 9 wide in light, which leaves an edge of 3;
    // both paths must stay equal. The noose ends at x 47, not 48, because SVG leaves out an arc
    // whose start and end are the same point. With that one unit between them, the arc runs almost
    // the whole way round, from y 330 down to 430.
    hang: () => path('M48 20Q96 60 48 110Q0 160 48 210Q96 260 48 310M48 330A34 50 0 1 1 47 330', 'none', { stroke: '#4a2c14', width: 15 }) + path('M48 20Q96 60 48 110Q0 160 48 210Q96 260 48 310M48 330A34 50 0 1 1 47 330', 'none', { stroke: '#d8ac70', width: 9 }),
    sky: ['#c8542c', '#f09a4a', '#ffe09c'], light: '#fff0b0', land: [['mesas', '#c8683c'], ['mesas', '#a84c2c'], ['dunes', '#c87a44']], ground: '#e8b070', rock: '#a8643c',
    grow: [(s) => cactus(s, 180), (s) => part(s, roundRect(-60, -110, 120, 110, 2), '#c88a54') + part(s, roundRect(-68, -140, 136, 42, 3), '#a86a3c') + part(s, roundRect(-16, -54, 32, 54, 2), '#5a3018') + path(roundRect(-48, -80, 22, 26, 2) + roundRect(26, -80, 22, 26, 2), '#ffe08a')], dust: '#ffe0b0', logo: { material: 'wood', colour: '#e0a05a', gem: '#e8502c', side: '#4a2410' },
  },
  musical: {
    walls: { material: 'plastic', colour: '#1c1a24', joint: 'solid', over: keys }, trim: '#e8ac3c', field: '#170f28', accent: '#ff6ad0', rim: 'plain', medals: true, sign: lyre, charm: note('#ffb84a'),
    // The five lines of a stave hang upright, 14 apart. T mirrors the control point, so a line
    // that bends right down to y 300 bends left from there to 560; as all bend alike, they stay
    // parallel. The notes come after them and take their colours by index, so the list of colours
    // must be as long as the list of places.
    hang: (s) => path([20, 34, 48, 62, 76].map((x) => `M${x} 20Q${x + 14} 160 ${x} 300T${x} 560`).join(''), 'none', { stroke: '#e8ac3c', width: 4 }) + [[30, 100], [66, 220], [34, 350], [64, 470]].map(([x, y], i) => group(note(['#ff6ad0', '#5ad8f0', '#ffd23c', '#8af05a'][i])(s), { x, y, scale: 0.7 })).join(''),
    sky: ['#1c0f3c', '#5a2c84', '#ff8ac0'], light: '#ffc8f0', land: [['arches', '#2c1850'], ['waves', '#5a3090'], ['hills', '#3c1f6a']].slice(1), ground: '#a06ad8', rock: '#4c3470',
    grow: [(s) => part(s, roundRect(-40, -150, 80, 150, 8), '#3c3450') + path(circle(0, -104, 26) + circle(0, -40, 32), ball(s, '#7a6a9c'), { stroke: '#14101f', width: 4 }), (s) => group(note('#5ad8f0')(s), { y: -80, scale: 1.9 })], dust: '#ffc0f0', logo: { material: 'metal', colour: '#f0b84a', gem: '#e84ac0', side: '#3c1c5c' },
  },
  painting: {
    walls: { material: 'metal', colour: '#b8863c', joint: 'solid', surface: { mottle: 0.14 }, over: inlay((s) => part(s, 'M-38 0C-38 -26 -8 -30 0 -8C8 -30 38 -26 38 0C38 26 8 30 0 8C-8 30 -38 26 -38 0Z', '#e8c06a'), 1.15) }, trim: '#fff0c8', field: '#1c2038', accent: '#ff8a4a', rim: 'scallops',
    sign: palette, charm: splash('#2a8cf0'), hang: (s) => [['#e8303c', 40, 120], ['#ffc41f', 60, 250], ['#3ab85a', 34, 380], ['#a84af0', 62, 500]].map(([colour, x, y]) => group(splash(String(colour))(s), { x: Number(x), y: Number(y), scale: 0.8 })).join(''),
    sky: ['#2c5ab0', '#7ab4e8', '#ffe4a0'], land: [['hills', '#7a9ac8'], ['hills', '#5aa878'], ['hills', '#e0a84a']], ground: '#8ac45a', rock: '#9a7a5c', scenery: strokes,
    grow: [(s) => wire('M0 -150L-40 0M0 -150L40 0M0 -150L6 0', '#9a6434', 9) + part(s, roundRect(-50, -140, 100, 84, 3), '#fff8e8') + path(circle(18, -112, 13), '#ffc41f') + path(smooth([[-46, -62], [-24, -92], [0, -78], [24, -96], [46, -62]]), '#3ab85a'), (s) => pine(s, 0, 0, 180, { colour: '#2c6a5a' })], logo: { colour: '#ff7a3c', gem: '#2a8cf0', side: '#7a2c5c' },
  },
};
