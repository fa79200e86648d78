/** Packs of games, sweets and toys. */
import { lettering } from '../../lettering.mjs';
import { metal } from '../../materials.mjs';
import { rays } from '../../motifs.mjs';
import { circle, polygon, roundRect, softPolygon, star, starCorners } from '../../shapes.mjs';
import { group, path } from '../../svg.mjs';
import { cap, drop, fringe } from '../dressing.mjs';
import { ball, lit, part, readable, wire } from '../pack.mjs';
import { planet, wheel } from '../props.mjs';

/** @typedef {import('../pack.mjs').Pack} Pack */

const lollipop = (s) =>
  wire('M0 40V96', '#fff4ec', 11) + path(circle(0, -20, 74), ball(s, '#ff5aa0'), { stroke: '#7a1448', width: 4 }) +
  Array.from({ length: 7 }, (_, i) => group(path('M0 0C22 -10 40 -34 34 -66A74 74 0 0 1 58 -46C56 -18 30 4 0 0Z', '#fff4f8'), { y: -20, turn: i * 51.4 })).join('') + path('M-50 -42Q-36 -74 -6 -80', 'none', { stroke: '#ffffff', width: 9, opacity: 0.85 });

/**
 * The wrapper ends are triangles whose inner tips lie at x = -20 and 20, inside the ball's radius
 * of 27. Since the ball is painted after them, it hides the tips and the ends seem to come out
 * from behind it. The white stripes start and stop about 27 from the centre, so they reach the
 * edge without crossing it.
 */
const sweet = (s) => part(s, polygon([[-20, 0], [-48, -24], [-48, 24]]), '#5ad8c8') + part(s, polygon([[20, 0], [48, -24], [48, 24]]), '#5ad8c8') + path(circle(0, 0, 27), ball(s, '#5ad8c8'), { stroke: '#145a54', width: 4 }) + path('M-10 -25Q6 0 -10 25M10 -25Q24 0 10 25', 'none', { stroke: '#ffffff', width: 6 });

/**
 * Fins go down before the hull so that their inner edges vanish under it. The tail is stacked by
 * shared heights: hull to y = 66, nozzle from 66 to 78, flame from 78 to 98, so a longer hull
 * means shifting both parts below it. The last polygon is a slanted pale strip laid across the
 * left side like tape, and it must stay last to lie on top.
 */
const rocket = (s) =>
  part(s, 'M-34 40L-74 88L-22 74ZM34 40L74 88L22 74Z', '#c8503c') + part(s, 'M-38 66C-54 0 -40 -62 0 -98C40 -62 54 0 38 66Z', '#d8ac74') + path('M-30 -56Q0 -42 30 -56M-44 30Q0 44 44 30', 'none', { stroke: '#8a6434', width: 5 }) + part(s, circle(0, -14, 21), '#8ad0e8') +
  part(s, 'M-18 66H18L10 78H-10Z', '#8a6434') + part(s, 'M-14 78L0 98L14 78Z', '#ff9a2e') + part(s, polygon([[-52, 6], [-16, 14], [-18, 28], [-54, 20]]), '#f0e4c0');

/**
 * Takes the colour first and returns the drawing function, so a pack can store the result as its
 * charm or call it at once, as the cardboard hanging does. The crease lines are black at alpha
 * 0x33, which is 20 percent, so they darken whatever paper colour is chosen.
 */
const paperStar = (colour) => (s) => part(s, star(0, 0, 5, 47, 22), colour) + path('M-24 6L-6 14M4 -14L16 -10', 'none', { stroke: '#00000033', width: 4 });

/**
 * The piece colour is fixed first, and the returned function draws with it. The parts overlap so
 * no gap shows: the horse's head runs to y = 62 over a slab that starts at 58, and that slab runs
 * to 76 over a foot that starts at 74. The mane lines carry alpha 0x66, 40 percent, so they act as
 * shading on a light or a dark piece, while the eye and mouth are solid.
 */
const knight = (colour) => (s) =>
  part(s, 'M-40 62Q-46 20 -14 -4Q-24 4 -44 8Q-66 4 -62 -14L-26 -58Q-22 -84 -10 -98L4 -78Q66 -64 58 10Q52 40 46 62Z', colour) + part(s, roundRect(-58, 58, 116, 18, 6), colour) + part(s, roundRect(-70, 74, 140, 22, 7), colour) + path(circle(-18, -48, 6), '#1c1820') + path('M24 -66Q50 -30 42 20M6 -70Q34 -36 28 10', 'none', { stroke: '#1c182066', width: 6 }) + path('M-54 -10L-44 -12', 'none', { stroke: '#1c1820', width: 4 });

/**
 * The head is painted last because it spans y -47 to -9 and has to cover the upper part of the
 * collar, which starts at -16. The foot ends at y = 46, and the chess growth depends on that: at
 * scale 1.7 it becomes about 78, so lifting the pawn by 80 stands it on the ground.
 */
const pawn = (colour) => (s) => part(s, 'M-12 -10L-24 32H24L12 -10Z', colour) + part(s, roundRect(-34, 30, 68, 16, 6), colour) + part(s, roundRect(-19, -16, 38, 9, 4), colour) + path(circle(0, -28, 19), ball(s, colour), { stroke: '#2c2438', width: 4 });

/**
 * The word is fetched as outline data and painted twice. The first pass has a dark stroke 16 wide,
 * which reaches 8 units beyond the letters, and the white pass on top restores their full shape;
 * in the other order the stroke would eat into them. The y of 28 goes with the size of 78, much as
 * block pairs 23 with 62, so scale both together to keep the word centred. Only the word is
 * tilted, not the two bursts.
 */
const zap = (s) => {
  const word = lettering('POP!', { font: 'nunito-900', size: 78, x: 0, y: 28, align: 'middle' });
  return part(s, softPolygon(starCorners(0, 0, 12, 98, 70), 3), '#ff3c4c') + part(s, softPolygon(starCorners(0, 0, 12, 82, 58, -75), 3), '#ffe11f') + group(path(word.d, '#1a1a2c', { stroke: '#1a1a2c', width: 16 }) + path(word.d, '#ffffff'), { turn: -8 });
};

/**
 * The corners are listed in order round the outline, and the polygon joins them as given, so
 * reordering them would make it cross itself. The two level edges, at y = 6 on the left and y =
 * -12 on the right, form the kink of the bolt. It fills y -47 to 47, about the same height as the
 * pawn.
 */
const boltSign = (s) => part(s, polygon([[14, -47], [-30, 6], [-4, 6], [-16, 47], [32, -12], [6, -12], [22, -47]]), '#ffe11f');

/** Dots of a cheap print. */
const dots = (colour) => (_, { x, y, w, h }) => {
  // Spacing of the dot grid. Odd rows shift by half a step, 7.5, which gives the staggered print
  // pattern: a box 60 by 30 gets two rows of four. In boxes taller than wide, the radius drops 11
  // percent of 4.2 per column, from 4.2 at the left to about 2.8 in the fourth column. That factor
  // stays above zero up to the tenth column, which covers tall boxes up to 150 wide. The circles
  // gather in one string, so the pattern is a single path element.
  const step = 15;
  let d = '';
  for (let i = 0; i * step < w; i++) for (let j = 0; j * step < h; j++) d += circle(x + (i + (j % 2) * 0.5) * step, y + j * step, 4.2 * (h > w ? 1 - i * 0.11 : 1));
  return path(d, colour);
};

/**
 * Each entry is one paper facet with its own shade, and neighbouring facets repeat the same corner
 * points. The point (20, 14), for instance, occurs in five of them, so moving a fold means editing
 * each copy or a gap opens. The cast and the String call only satisfy the type checker, because
 * the rows mix point lists with colour names; the values themselves do not change.
 */
const crane = (s) =>
  [[[[-98, -10], [-30, 20], [0, 84]], '#f4a8b8'], [[[-30, 20], [-14, -88], [20, 14]], '#ff7a94'], [[[-14, -88], [20, 14], [44, 2]], '#e0486a'], [[[-30, 20], [20, 14], [0, 84]], '#ffc4d0'], [[[20, 14], [44, 2], [0, 84]], '#f08aa0'], [[[44, 2], [78, -54], [20, 14]], '#ffb0c0'], [[[78, -54], [98, -34], [70, -40]], '#e0486a'], [[[-98, -10], [-30, 20], [-50, -6]], '#e0708a']].map(([points, colour]) => part(s, polygon(/** @type {any} */ (points)), String(colour))).join('');

/**
 * Only the hull takes the chosen colour. The grey triangle shares the sail's top and right corners
 * and is painted over it, so it reads as the shaded side of the fold. Move those two corners in
 * both shapes together.
 */
const paperBoat = (colour) => (s) => part(s, polygon([[-47, 2], [47, 2], [28, 34], [-28, 34]]), colour) + part(s, polygon([[-20, 2], [0, -40], [20, 2]]), '#fff8f0') + part(s, polygon([[0, -40], [20, 2], [4, 2]]), '#d8dcec');

/**
 * One flag is drawn and then mirrored: k = -1 flips it through the scale and reverses its offset
 * and tilt, so the poles cross. The 20 cells fill five columns and four rows, and a cell's shade
 * comes from column plus row, so cell 5, first in the second row, is light beneath the dark cell
 * 0. The frame's 85 by 68 equals 5 and 4 cells of 17, so it must change with the cell size. The
 * badge with its 1 goes on last.
 */
const flags = (s) =>
  [-1, 1].map((k) => group(wire('M0 96L0 -92', '#c8d0dc', 7) + Array.from({ length: 20 }, (_, i) => path(roundRect(2 + (i % 5) * 17, -92 + Math.floor(i / 5) * 17, 17, 17, 0), (i + Math.floor(i / 5)) % 2 ? '#f8f8fc' : '#1c1e28')).join('') + path(roundRect(2, -92, 85, 68, 0), 'none', { stroke: '#1c1e28', width: 3.5 }), { x: k * -8, y: 4, turn: k * 24, scale: [k, 1] })).join('') + path(circle(0, 44, 28), ball(s, '#ffc41f'), { stroke: '#6a4204', width: 4 }) + path('M-6 34L4 28V60', 'none', { stroke: '#6a4204', width: 8 });

/**
 * The hub wheel of size 28 is painted over a dark ball of radius 46, leaving a band of rubber
 * about 18 wide. The racing growth stacks this drawing squashed to 0.56, where its half height is
 * about 26; that is why the lowest tyre sits at y = -26, and why steps of 44 make the tyres
 * overlap.
 */
const tire = (s) => path(circle(0, 0, 46), ball(s, '#34363f'), { stroke: '#0c0d12', width: 3 }) + group(wheel(s, 28, { teeth: 5, colour: '#c8d2e0', hub: '#e8303c' }));

/**
 * The heart outline on the screen is made of 8-unit cells whose corners lie on multiples of 8,
 * joined into one path. They must stay within the screen, x -40 to 40 and y -58 to 4; the lowest
 * row already ends at 4. The control panel is painted after the body and juts out past its sides,
 * from 2 units at the top to 8 at the bottom. The joystick's ball follows its rod in order to cap
 * the upper end.
 */
const cabinet = (s) =>
  part(s, 'M-56 94V-66L-44 -96H44L56 -66V94Z', '#5a2cd0') + part(s, roundRect(-46, -90, 92, 22, 5), '#ffd23c') + path(roundRect(-40, -58, 80, 62, 6), lit(s, '#14203c'), { stroke: '#1c0f4a', width: 5 }) + part(s, 'M-58 14H58L64 40H-64Z', '#ff4a94') +
  path([[-24, -44], [-16, -44], [8, -44], [16, -44], [-32, -36], [0, -36], [24, -36], [-32, -28], [24, -28], [-24, -20], [16, -20], [-16, -12], [8, -12], [-8, -4], [0, -4]].map(([x, y]) => roundRect(x, y, 8, 8, 0)).join(''), '#3af0a0') + wire('M-28 30V16', '#c8d2e0', 6) + path(circle(-28, 14, 9), ball(s, '#e8303c')) + path(circle(14, 27, 7) + circle(36, 27, 7), '#ffe11f') + part(s, roundRect(-20, 54, 40, 26, 4), '#3c1c94');

/**
 * The strings are a bitmap in which each # becomes a square and other characters add nothing.
 * Cells sit 13 apart, and the offsets 45.5 and 39 are half of 7 columns and half of 6 rows, which
 * centres the heart; a different bitmap size needs new offsets. Squares are drawn 13.4 wide so
 * that neighbours overlap slightly and no hairline shows between them. The second cell of the top
 * row, for example, lands at (-32.5, -39). The white glint covers the cell beneath that one.
 */
const pixelHeart = (colour) => () => {
  const rows = ['.##.##.', '#######', '#######', '.#####.', '..###..', '...#...'];
  const cells = rows.flatMap((row, y) => [...row].flatMap((c, x) => (c === '#' ? [roundRect(x * 13 - 45.5, y * 13 - 39, 13.4, 13.4, 0)] : [])));
  return path(cells.join(''), colour) + path(roundRect(-32, -26, 13, 13, 0), '#ffffff');
};

/**
 * One handle is drawn and mirrored by a scale of -1. The handles come before the cup so that its
 * metal covers their upper ends, which start at x = 44, inside a rim that is 54 wide on each side.
 * The plinth begins at y = 60, 2 above the bottom of the stem's foot, which closes the seam.
 */
const trophy = (s) =>
  [-1, 1].map((k) => group(wire('M44 -74Q92 -78 82 -38Q72 -8 36 -4', '#f0b42c', 11), { scale: [k, 1] })).join('') + metal(s, 'M-54 -92H54Q56 -8 14 14V46H36V62H-36V46H-14V14Q-56 -8 -54 -92Z', { colour: '#ffc41f', bevel: 11 }) + part(s, roundRect(-50, 60, 100, 34, 5), '#5a3420') + path(star(0, -48, 5, 27, 12), '#fff8d8', { stroke: '#a8700c', width: 4 });

/**
 * The straight seams run from -46 to 46, exactly the ball's radius, and the curved ones end about
 * 47 from the centre, under the rim's own stroke. Both curves bend inwards and come within 21
 * units of the middle. A new radius would need all of these end points changed, so resize the ball
 * with a group scale instead, as the sports hanging does.
 */
const basketball = (s) => path(circle(0, 0, 46), ball(s, '#ff8a2c'), { stroke: '#4a1c04', width: 4 }) + path('M-46 0H46M0 -46V46M-34 -32Q-8 0 -34 32M34 -32Q8 0 34 32', 'none', { stroke: '#4a1c04', width: 4 });

/**
 * Ears, with their pale insides, are painted before the head, because the head's ellipse has to
 * cover their lower parts; at x = 56 its top edge is near y = -54, almost level with the ear
 * centres at -56. The eye glints both shift 3 left and 3 up instead of mirroring, so the light
 * seems to come from one side. The two halves of the bow meet at (0, 76), where the knot is
 * painted over the join.
 */
const teddy = (s) =>
  [-1, 1].map((k) => path(circle(k * 56, -56, 27), ball(s, '#c88a4c'), { stroke: '#4a2810', width: 4 }) + path(circle(k * 56, -56, 14), '#f0c89a')).join('') + path(circle(0, -4, 78, 72), ball(s, '#c88a4c'), { stroke: '#4a2810', width: 4 }) + path(circle(0, 20, 34, 28), ball(s, '#f4dcb8')) +
  path(circle(-28, -14, 9) + circle(28, -14, 9), '#1c100a') + path(circle(-31, -17, 3) + circle(25, -17, 3), '#ffffff') + part(s, softPolygon([[-12, 4], [12, 4], [0, 18]], 5), '#3c1f10') + path('M0 18V26M-14 28Q-6 38 0 28Q6 38 14 28', 'none', { stroke: '#3c1f10', width: 4 }) + part(s, 'M0 76L-40 58V96ZM0 76L40 58V96Z', '#e8384c') + path(circle(0, 77, 10), ball(s, '#ff6a7a'), { stroke: '#5a0c18', width: 3 });

/**
 * Letter and colour are fixed first, and the returned function draws the block, looking up the
 * letter's outline on each call. The coloured face is 64 wide inside a frame of 84, which leaves
 * 10 of bare wood all round. The letter's thin edge is black at alpha 0x44, about 27 percent, so
 * it works on any face colour.
 */
const block = (letter, colour) => (s) => {
  const word = lettering(letter, { font: 'nunito-900', size: 62, x: 0, y: 23, align: 'middle' });
  return part(s, roundRect(-42, -42, 84, 84, 10), '#f4dcb0') + part(s, roundRect(-32, -32, 64, 64, 5), colour) + path(word.d, '#ffffff', { stroke: '#00000044', width: 2 });
};

/**
 * Everything but the line widths follows from size. At the default 170 the stick rises to y =
 * -102, while the ball, centred at about -129 with radius 44, reaches down to -85 and hides the
 * stick's end. The top comes to 1.02 times the size, so size is close to the full height above the
 * ground.
 */
const lolly = (colour, size = 170) => (s) => wire(`M0 0V${-size * 0.6}`, '#fff4ec', 10) + path(circle(0, -size * 0.76, size * 0.26), ball(s, colour), { stroke: '#ffffff', width: 7 });

/**
 * Draws a floor in perspective. The 25 long lines are 60 apart at y = 760 and 260 apart at y =
 * 1080, fanning out from the centre line at x = 960, where i = 12 runs straight down. Extended
 * upwards they would meet near y = 664. The cross lines widen their gaps from 20 to 80 towards the
 * viewer, so the two sets have to be adjusted together to keep the depth believable.
 */
const grid = (colour) => path(`${Array.from({ length: 25 }, (_, i) => `M${960 + (i - 12) * 60} 760L${960 + (i - 12) * 260} 1080`).join('')}${[770, 790, 820, 862, 920, 1000].map((y) => `M0 ${y}H1920`).join('')}`, 'none', { stroke: colour, width: 4 });

/** @type {Record<string, Pack>} */
export const play = {
  candy: {
    walls: { material: 'plastic', colour: '#ff6aa8', second: '#fff4f8', joint: 'stripes', gap: '#a82c64', surface: { bevel: 5 } }, trim: '#8af0e0', field: '#4a1438', accent: '#ff8ac4', edge: '#5c1440', rim: 'scallops',
    // The fringe is drawn first and the icing cap second, so the cap hides where the drips begin.
    // Spreading the box into a new object lowers the fringe by 4 without touching the caller's
    // box, which the cap still needs unshifted. Drip length follows the ledge: 0.8 of its height,
    // so 40 for a height of 50.
    ledge: (s, box, seed) => fringe(s, { ...box, y: box.y + 4 }, drop('#fff0f6'), { step: 40, length: box.h * 0.8, seed }) + cap(s, box, { colour: '#fff4f8', thick: 15, drip: 0.6, seed, surface: { shine: 0.5, gloss: 26 } }), sign: lollipop, charm: sweet,
    // The index picks a colour for each position, so a fourth sweet needs a fourth colour. With
    // centres 140 apart and a radius of 36, a gap of 68 stays between them.
    hang: (s) => [110, 250, 390].map((y, i) => path(circle(48, y, 36), ball(s, ['#5ad8c8', '#ffd23c', '#a86af0'][i]), { stroke: '#5c1440', width: 4 }) + path(circle(36, y - 12, 8, 5), '#ffffff')).join(''),
    sky: ['#ff9ac8', '#ffcce0', '#fff4e4'], land: [['clouds', '#ffd8ec'], ['hills', '#ffaad0'], ['hills', '#b8f0dc']], ground: '#fff0f6', rock: '#a86444', grow: [lolly('#ff5a94'), lolly('#ffc83c', 140)], logo: { colour: '#ff6ab0', gem: '#5ad8c8', side: '#9c2464' },
  },
  cardboard_space: {
    walls: { material: 'paper', colour: '#c89a64', joint: 'plates', length: 1.2, gap: '#5a3c1c', surface: { mottle: 0.16 }, over: (_, { x, y, w, h }, next) => Array.from({ length: Math.round(Math.max(w, h) / 260) }, () => { const v = h > w; const u = next() * 0.85; return path(v ? roundRect(x, y + u * h, w, 34, 1) : roundRect(x + u * w, y, 34, h, 1), '#f0e4b8', { opacity: 0.75 }); }).join('') },
    trim: '#f4e8c8', field: '#141f44', accent: '#ffb84a', rim: 'steps', sign: rocket, charm: paperStar('#ffd23c'), hang: (s) => [[30, 180, '#ffd23c'], [66, 280, '#ff8a5a'], [34, 380, '#8ad0e8']].map(([x, y, colour]) => path(`M${x} 0V${y}`, 'none', { stroke: '#f4f0e0', width: 3 }) + group(paperStar(String(colour))(s), { x: Number(x), y: Number(y) + 30, scale: 0.7 })).join(''),
    sky: ['#0f1a44', '#24387c', '#4a6ab8'], light: '#a8c4ff', land: [['hills', '#34509c'], ['peaks', '#a87c4c'], ['hills', '#8a643c']], ground: '#d8ac74', rock: '#a07848',
    // Each thread starts at y = -10, above the top of the scene, and stops at the planet's upper
    // edge: 250 less 90 gives 160 for the first, 300 less 70 gives 230 for the second. A change of
    // radius is therefore followed by the thread. Number and String only narrow the mixed rows for
    // the type checker. In the open box of the growth, the flaps reuse the box's top corners at y
    // = -90, so they stay hinged if both are moved together.
    scenery: (s) => [[420, 250, '#ff9a5a', 90], [1430, 300, '#8ad0e8', 70]].map(([x, y, colour, r]) => path(`M${x} -10V${Number(y) - Number(r)}`, 'none', { stroke: '#f4f0e0', width: 4 }) + group(planet(s, Number(r), { colour: String(colour), ringColour: '#e0b47c' }), { x: Number(x), y: Number(y) })).join(''), grow: [(s) => part(s, roundRect(-50, -90, 100, 90, 3), '#c89a64') + part(s, polygon([[-50, -90], [-80, -116], [-10, -110], [0, -90]]), '#e0b47c') + part(s, polygon([[50, -90], [80, -116], [10, -110], [0, -90]]), '#e0b47c')], logo: { material: 'paper', colour: '#e0a860', gem: '#ff6a4a', side: '#5c3c1c' },
  },
  chess: {
    walls: { material: 'stone', colour: '#f4e8d0', second: '#3c2c30', joint: 'checks', gap: '#1c1418', surface: { bevel: 5, grain: 0.2, shine: 0.3 } }, trim: '#d8a44a', field: '#1c1418', accent: '#e8b84a', rim: 'steps', sign: knight('#f0e0c0'), charm: pawn('#5a4450'),
    sky: ['#2c2430', '#7a6470', '#e8d0a8'], land: [['towers', '#6a5560'], ['columns', '#4c3c46'], ['hills', '#34282f']], ground: '#d8c4a0', rock: '#6a5058',
    grow: [(s) => part(s, 'M-26 0L-20 -96H20L26 0Z', '#f0e0c0') + part(s, 'M-34 -96V-134H-18V-120H-8V-134H8V-120H18V-134H34V-96Z', '#f0e0c0') + part(s, roundRect(-40, -14, 80, 16, 5), '#f0e0c0'), (s) => group(pawn('#5a4450')(s), { y: -80, scale: 1.7 })], logo: { material: 'stone', colour: '#f0dcb4', gem: '#c83c3c', side: '#3c2a30', surface: { grain: 0.15 } },
  },
  comic_pop: {
    walls: { material: 'plastic', colour: '#ffe11f', joint: 'solid', gap: '#1a1a2c', surface: { bevel: 3, height: 0.5 }, over: dots('#ff8a1e') }, beams: { material: 'plastic', colour: '#2ab8f0', joint: 'solid', surface: { bevel: 3, height: 0.5 }, over: dots('#1c6ad8') },
    trim: '#ff3c4c', field: '#1a1a3c', accent: '#ffe11f', edge: '#14142a', rim: 'spikes', sign: zap, charm: boltSign, sky: ['#2ab8f0', '#7ae0ff', '#ffffff'], light: '#ffffff', land: [['towers', '#2a6ae0'], ['towers', '#1c3ca8'], ['clouds', '#ffffff']], ground: '#ffe11f', rock: '#ff5a4c',
    // A reach of 1300 from (960, 620) is enough to pass the farthest corner of a 1920 by 1080
    // scene, about 1143 away. In the growth, the tall middle building is painted first and the
    // side ones overlap it by 4 and 6 units. Windows hang from each roof in three rows and end 73
    // below it, so a building must be taller than 73 to keep them above ground; the shortest here
    // is 90.
    scenery: (s) => rays(s, 960, 620, 1300, '#ffe11f', { count: 18, opacity: 0.6 }), grow: [(s) => [[0, 60, 130], [-46, 40, 90], [44, 40, 104]].map(([x, w, h], i) => part(s, roundRect(x - w / 2, -h, w, h, 2), ['#ff5a6a', '#2ab8f0', '#a86af0'][i]) + path([0, 1, 2].map((k) => roundRect(x - 12, -h + 12 + k * 24, 9, 13, 0) + roundRect(x + 4, -h + 12 + k * 24, 9, 13, 0)).join(''), '#fff4a0')).join('')], logo: { colour: '#ff3c4c', gem: '#ffe11f', side: '#14142a' },
  },
  origami: {
    walls: { colour: '#e88a9c', second: '#fff0f0', joint: 'facets' }, trim: '#ffffff', field: '#3c1c38', accent: '#ff9ab0', edge: '#5c2c48', rim: 'spikes', sign: crane, charm: paperBoat('#5ab4e8'),
    // Each crane is centred 16 below the end of its thread. At scale 0.3 its outline above the
    // centre rises about 20, so it covers the thread's end as long as the thread is painted first.
    // The turn grows by 6 per crane, from 0 to 18, so the four copies do not look identical.
    hang: (s) => [[28, 140], [68, 250], [30, 360], [66, 460]].map(([x, y], i) => path(`M${x} 0V${y}`, 'none', { stroke: '#ffffff', width: 2.5 }) + group(crane(s), { x, y: y + 16, scale: 0.3, turn: i * 6 })).join(''),
    sky: ['#8ac4e8', '#d0e8f4', '#fff0e8'], land: [['peaks', '#b4c8e8'], ['peaks', '#f0b8c0'], ['peaks', '#8ac4b0']], ground: '#f4e4d8', rock: '#c88a9c',
    grow: [(s) => [0, 1, 2].map((i) => part(s, polygon([[-60 + i * 12, -i * 44], [0, -70 - i * 46], [0, -i * 44]]), '#7ad0a8') + part(s, polygon([[60 - i * 12, -i * 44], [0, -70 - i * 46], [0, -i * 44]]), '#3c9a78')).join(''), (s) => part(s, polygon([[0, 0], [-40, -50], [0, -110]]), '#ffc86a') + part(s, polygon([[0, 0], [40, -50], [0, -110]]), '#f0943c')], logo: { material: 'paper', colour: '#ff8aa4', gem: '#5ab4e8', side: '#8a3c5c' },
  },
  racing_circuit: {
    walls: { material: 'plastic', colour: '#e8303c', second: '#f8f8fc', joint: 'planks', length: 0.8, gap: '#1c1e28', surface: { bevel: 7 } }, beams: { material: 'plastic', colour: '#f8f8fc', second: '#1c1e28', joint: 'checks', surface: { bevel: 3 } }, trim: '#ffc41f', field: '#14161f', accent: '#ff4a3c', rim: 'steps', sign: flags, charm: tire,
    // The housing runs from y 60 to 430, and the five lamps step by 72 from y = 100 to 388. With a
    // radius of 23 they leave about 17 to 19 free at either end. A sixth lamp would land at 460,
    // outside the housing, so its height must grow with the list.
    hang: (s) => part(s, roundRect(18, 60, 60, 370, 16), '#24262f') + ['#e8303c', '#e8303c', '#e8303c', '#ffc41f', '#3ad85a'].map((colour, i) => path(circle(48, 100 + i * 72, 23), ball(s, colour), { stroke: '#0c0d12', width: 4 })).join(''),
    sky: ['#2a7ad0', '#8ac8f0', '#ffe8c8'], land: [['hills', '#7ab07a'], ['shelves', '#8a94a8'], ['hills', '#4a9a4c']], ground: '#5ab04c', rock: '#6a6c78',
    // The dashes are added by editing the finished markup: the replace swaps the element's closing
    // /> for a dash attribute plus that same ending. It acts on the second path alone, because the
    // method call binds before the +. This relies on path returning a self-closing tag; with any
    // other ending nothing would be replaced and the line would come out solid. Both shapes run 20
    // units past either side of the scene, which keeps their ends out of sight.
    scenery: () => path('M-20 900Q500 700 960 830T1940 760V900Q1400 960 960 940T-20 1060Z', '#4a4c58') + path('M-20 980Q500 790 960 885T1940 830', 'none', { stroke: '#ffffff', width: 9, opacity: 0.8 }).replace('/>', ' stroke-dasharray="60 44"/>'),
    grow: [(s) => wire('M0 0V-140', '#c8d0dc', 8) + Array.from({ length: 12 }, (_, i) => path(roundRect(2 + (i % 4) * 20, -140 + Math.floor(i / 4) * 20, 20, 20, 0), (i + Math.floor(i / 4)) % 2 ? '#f8f8fc' : '#1c1e28')).join(''), (s) => [0, 1, 2].map((i) => group(tire(s), { y: -26 - i * 44, scale: [1, 0.56] })).join('')], logo: { colour: '#ff3c34', gem: '#ffc41f', side: '#1c1e28' },
  },
  retro_arcade: {
    walls: { material: 'plastic', colour: '#5a2cd0', second: '#2c8af0', joint: 'checks', gap: '#14082c', surface: { bevel: 4 } }, trim: '#ffe11f', field: '#0c0a24', accent: '#ff4a94', edge: '#0a061c', rim: 'pixels', sign: cabinet, charm: pixelHeart('#ff3c5a'),
    // The pairs are column and row on a 6 by 6 grid, and the two columns missing from the third
    // row are the eyes. Cells are 11 apart but 11.4 wide, so they overlap instead of showing
    // seams. Starting at x = 15 centres the sprite near x = 48. Each is about 66 high and they are
    // placed 120 apart, leaving about 54 between them.
    hang: () => [['#3af0a0', 60], ['#ffe11f', 180], ['#ff4a94', 300], ['#3ac8ff', 420]].map(([colour, y]) => path([[1, 0], [4, 0], [0, 1], [1, 1], [2, 1], [3, 1], [4, 1], [5, 1], [0, 2], [2, 2], [3, 2], [5, 2], [0, 3], [1, 3], [2, 3], [3, 3], [4, 3], [5, 3], [1, 4], [4, 4], [0, 5], [5, 5]].map(([x, dy]) => roundRect(15 + x * 11, Number(y) + dy * 11, 11.4, 11.4, 0)).join(''), String(colour), { stroke: '#0a061c', width: 1 })).join(''),
    sky: ['#0a0624', '#2c1470', '#a82c9c'], light: '#ff8ad0', land: [['towers', '#3a1c84'], ['towers', '#24105c']], ground: '#3ac8a0', rock: '#4a2c94', scenery: () => grid('#ff4ac8'),
    grow: [(s) => path([[2, 0], [1, 1], [2, 1], [3, 1], [0, 2], [1, 2], [2, 2], [3, 2], [4, 2], [1, 3], [2, 3], [3, 3], [0, 4], [1, 4], [2, 4], [3, 4], [4, 4], [2, 5]].map(([x, y]) => roundRect(-50 + x * 20, -126 + y * 21, 20.5, 21.5, 0)).join(''), lit(s, '#3ad86a'), { stroke: '#0c4a24', width: 2 })], dust: '#ffa8f0', logo: { colour: '#ff4ab0', gem: '#3af0a0', side: '#2c1080' },
  },
  sports: {
    walls: { material: 'wood', colour: '#e0a860', joint: 'boards', gap: '#6a4018', surface: { grain: 0.3, shine: 0.25 } }, beams: { material: 'plastic', colour: '#2a7a3c', joint: 'solid', over: (_, { x, y, w, h }) => path(`M${x} ${y + h * 0.5}H${x + w}`, 'none', { stroke: '#ffffff', width: Math.max(4, h * 0.1), opacity: 0.9 }) }, trim: '#ffffff', field: '#0f2a1c', accent: '#ffb42c', rim: 'steps', sign: trophy, charm: basketball,
    // The net begins at y = 60 and the metal rim, painted after it, reaches down to 62, so the
    // tops of the cords are hidden. The ball at scale 0.8 has a radius of about 37 and its top is
    // near y = 263, clear of the net's end at 220, as if it had just dropped through.
    hang: (s) => path('M14 60H82L66 220H30ZM22 60L44 220M40 60L58 220M58 60L34 220M74 60L50 220M16 100H80M20 140H76M24 180H72', 'none', { stroke: '#ffffff', width: 4 }) + metal(s, roundRect(4, 44, 88, 18, 8), { colour: '#f0602c', bevel: 6 }) + group(basketball(s), { x: 48, y: 300, scale: 0.8 }),
    sky: ['#2a8ad8', '#8ad0f0', '#f4f8ff'], land: [['shelves', '#8aa4c0'], ['arches', '#7a94b4'], ['hills', '#4aa84c']].filter((_, i) => i !== 1), ground: '#5ac04c', rock: '#a87a4c',
    grow: [(s) => wire('M0 0V-130', '#a8b4c4', 9) + part(s, roundRect(-46, -170, 92, 56, 6), '#e8eef8') + path([0, 1, 2, 3, 4, 5, 6, 7].map((i) => circle(-34 + (i % 4) * 23, -156 + Math.floor(i / 4) * 26, 8)).join(''), '#fff4b0', { stroke: '#8a94a4', width: 3 }), (s) => group(basketball(s), { y: -44 })], logo: { material: 'metal', colour: '#ffc42c', gem: '#ff7a2c', side: '#1c5a34' },
  },
  toybox: {
    walls: { material: 'wood', colour: '#f0645a', second: '#4ab0e0', joint: 'planks', length: 0.75, gap: '#5a3a24', surface: { grain: 0.2, bevel: 9, shine: 0.25 } }, trim: '#ffd23c', field: '#2c1f4c', accent: '#ffc83c', rim: 'knobs', sign: teddy, charm: block('Q', '#4ab0e0'),
    // Even and odd blocks lean opposite ways: the first sits at x = 44 turned by -5, the second at
    // 52 turned by 5, so the column wobbles about x = 48. At scale 0.92 a block is about 77 high,
    // which leaves some 23 between centres 100 apart. Placement goes through readable, which also
    // receives the seed, instead of through a plain group, so keep that call when adding letters.
    hang: (s, seed) => [['A', '#e8505c', 90], ['B', '#3ab86a', 190], ['C', '#f0a02c', 290], ['D', '#8a5ae0', 390]].map(([letter, colour, y], i) => readable(block(String(letter), String(colour))(s), seed, { x: 48 + (i % 2 ? 4 : -4), y: Number(y), scale: 0.92, turn: i % 2 ? 5 : -5 })).join(''),
    sky: ['#8ac8f0', '#d0e8f4', '#fff0d8'], land: [['shelves', '#b8d0e4'], ['shelves', '#f0b8a0'], ['hills', '#f4d890']], ground: '#f0c890', rock: '#b07a54',
    grow: [(s) => [['#e8505c', 60], ['#ffd23c', 50], ['#3ab86a', 40], ['#4ab0e0', 30]].map(([colour, w], i) => part(s, roundRect(-Number(w), -30 - i * 30, Number(w) * 2, 28, 13), String(colour))).join('') + path(circle(0, -132, 15), ball(s, '#e8505c')), (s) => part(s, roundRect(-56, -70, 70, 52, 8), '#4ab0e0') + part(s, roundRect(10, -104, 46, 86, 6), '#e8505c') + part(s, roundRect(-46, -100, 20, 34, 4), '#ffd23c') + [-34, 4, 40].map((x) => path(circle(x, -14, 16), ball(s, '#3c3c4c'))).join('')], logo: { material: 'wood', colour: '#ffb43c', gem: '#e8505c', side: '#3a5aa8', surface: { grain: 0.15 } },
  },
};
