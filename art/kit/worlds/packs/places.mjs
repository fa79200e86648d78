/** Packs of buildings, machines and lights. */
import { METALS, metal } from '../../materials.mjs';
import { chain } from '../../motifs.mjs';
import { circle, cog, polygon, ring, roundRect, smooth, softPolygon, star } from '../../shapes.mjs';
import { group, path } from '../../svg.mjs';
import { drop, fringe, lantern } from '../dressing.mjs';
import { ball, lit, part, wire } from '../pack.mjs';
import { gauge, planet, tower, wheel } from '../props.mjs';
import { bubble } from '../themes/ocean.mjs';
import { inlay } from './materials.mjs';

/** @typedef {import('../pack.mjs').Pack} Pack */

const eye = (s) =>
  Array.from({ length: 10 }, (_, i) => group(part(s, 'M-14 -58L0 -98L14 -58Z', i % 2 ? '#6a4a84' : '#84609c'), { turn: i * 36 + 18 })).join('') +
  path(circle(0, 0, 70), ball(s, '#7a5494'), { stroke: '#24102c', width: 4 }) + path('M-62 0Q0 -62 62 0Q0 62 -62 0Z', ball(s, '#d0ff5a'), { stroke: '#24102c', width: 5 }) + path('M0 -38Q17 0 0 38Q-17 0 0 -38Z', '#14240a') + path(circle(-18, -14, 8, 6), '#ffffff');

/**
 * The arc's chord of 60 is twice its radius of 30, so the base is half an oval ending at y = 44.
 * The alien pack also uses this shape as ground growth, at scale 1.4 and raised by 60, which puts
 * the base at 44 × 1.4 - 60 = 1.6, about ground level. Moving the base here would sink or float
 * that copy.
 */
const egg = (s) => path('M0 -46Q32 -12 30 12A30 32 0 0 1 -30 12Q-32 -12 0 -46Z', ball(s, '#8ad84a'), { stroke: '#24400c', width: 4 }) + path('M-18 -6Q0 10 18 -6M-26 16Q0 32 26 16', 'none', { stroke: '#4a8a1c', width: 5 });

/**
 * Nine blades of 20 degrees fill the half turn from -180 to 0; 57.2958 converts degrees to
 * radians, and negative angles point up because y runs downwards. Each blade starts at 0 74 and
 * has its tip at the middle angle on a slightly larger oval, so blade 4 peaks at y = 74 - 160 =
 * -86. Even blades are gold, which makes both ends match. The half discs and the bar come later to
 * cover the hub and the lower edge. A new blade count needs a new step.
 */
const fan = (s) =>
  Array.from({ length: 9 }, (_, i) => { const a = (-180 + i * 20) / 57.2958; const b = (-160 + i * 20) / 57.2958; return part(s, polygon([[0, 74], [Math.cos(a) * 96, 74 + Math.sin(a) * 150], [Math.cos((a + b) / 2) * 100, 74 + Math.sin((a + b) / 2) * 160], [Math.cos(b) * 96, 74 + Math.sin(b) * 150]]), i % 2 ? '#0f6a6c' : '#e8bc5a'); }).join('') +
  [56, 36].map((r, i) => path(`M${-r} 74A${r} ${r} 0 0 1 ${r} 74Z`, lit(s, i ? '#f4e0a8' : '#16303a'), { stroke: '#e8bc5a', width: 5 })).join('') + part(s, roundRect(-98, 72, 196, 18, 3), '#e8bc5a');

/**
 * Layers run from back to front: frame, glass, bars, then the red rose on a larger disc that
 * leaves a rim 6 wide. Bars and disc repeat the frame's colour so they read as one piece of stone,
 * and should change with it. The half-clear yellow pane is painted last, so it has to keep off the
 * bars: the cross bar ends at y = 38 and the pane starts at 40.
 */
const gothicWindow = (s) =>
  part(s, 'M-64 94V-10Q-60 -70 0 -98Q60 -70 64 -10V94Z', '#8a84a0') +
  path('M-46 84V-4Q-42 -48 0 -72Q42 -48 46 -4V84Z', lit(s, '#4a5cd8'), { stroke: '#1c1830', width: 5 }) +
  path('M0 84V-8M-46 34H46M-46 -4Q-22 -24 0 -4Q22 -24 46 -4', 'none', { stroke: '#8a84a0', width: 8 }) + path(circle(0, -36, 19), '#8a84a0') + path(circle(0, -36, 13), ball(s, '#e8384c')) + path('M-34 84V40H-8V84Z', '#e8b84a', { opacity: 0.45 });

/**
 * One circle is turned in quarter steps to make four lobes, each reaching 41 from the centre, or
 * 43 with its stroke. The red disc goes on last to hide the point where they all meet.
 */
const quatrefoil = (s) => [0, 90, 180, 270].map((turn) => group(path(circle(0, -21, 20), lit(s, '#a49ebc'), { stroke: '#2a2440', width: 4 }), { turn })).join('') + path(circle(0, 0, 17), ball(s, '#e8384c'), { stroke: '#2a2440', width: 4 });

/**
 * Ribs are listed from the outside in, so the middle one is painted last and lies in front. They
 * shrink with distance from the centre, equally on both sides through Math.abs: the middle rib is
 * 44 by 66 and the outer ones about 35 by 55. The stem goes first so the ribs cover its foot. Eyes
 * and mouth form one path and so share a single glow.
 */
const pumpkin = (s) =>
  wire('M0 -52Q-4 -80 18 -90', '#5a7a2c', 14) + [-56, 56, -30, 30, 0].map((x) => path(circle(x, 16, 44 - Math.abs(x) * 0.16, 66 - Math.abs(x) * 0.2), ball(s, '#ff8a1e'), { stroke: '#6a2804', width: 4 })).join('') +
  path('M-54 -2L-16 -2L-34 -32ZM54 -2L16 -2L34 -32ZM-58 26Q0 50 58 26Q44 66 20 58L14 46L4 62L-10 60L-16 46L-26 56Q-48 50 -58 26Z', s.radial(['#fffbd0', '#ffd84a', '#ffa51e']), { stroke: '#5a2004', width: 4 });

/**
 * The outline runs down the right side and back up the left with the same numbers and x negated,
 * so an edit to one wing needs its twin on the other. The haunted scenery reuses this art
 * enlarged, so a change here shows there too.
 */
const bat = (s) => part(s, 'M0 -14Q8 -22 14 -20L12 -8Q30 -34 48 -24Q40 -8 44 10Q32 2 26 12Q14 6 0 26Q-14 6 -26 12Q-32 2 -44 10Q-40 -8 -48 -24Q-30 -34 -12 -8L-14 -20Q-8 -22 0 -14Z', '#6a4a94') + path(circle(-6, -4, 3.5) + circle(6, -4, 3.5), '#ffe14a');

/**
 * The border is not a stroke but a smaller yellow triangle laid over a dark one, which leaves 14
 * of dark along the bottom. The bolt repeats the dark colour so that it looks cut through the
 * yellow.
 */
const hazard = (s) => part(s, softPolygon([[0, -98], [98, 78], [-98, 78]], 16), '#2a2c34') + part(s, softPolygon([[0, -74], [76, 64], [-76, 64]], 10), '#ffc41f') + part(s, polygon([[14, -44], [-28, 22], [-2, 22], [-16, 58], [34, 0], [6, 0], [24, -44]]), '#2a2c34');

/**
 * Cog and circle are joined into one path, and the evenodd rule turns the inner circle into a
 * hole. As two separate shapes, or without that rule, the hole could be filled with metal.
 */
const nut = (s) => metal(s, `${cog(0, 0, 6, 34, 11)}${circle(0, 0, 17)}`, { colour: '#a8b4c4', bevel: 8, rule: 'evenodd' });

/**
 * The handle is painted first so that the pan hides its inner end. Turned by -38 degrees, that end
 * lies about 69 from the pan's centre, inside its radius of 78, while the outer end sticks out at
 * the upper right. Discs of 78 and 62 leave a wall 16 wide, and the yolk goes on after the white.
 */
const pan = (s) =>
  group(part(s, roundRect(54, -12, 60, 24, 11), '#8a4a2c'), { turn: -38 }) + path(circle(-10, 12, 78), lit(s, '#4a5060'), { stroke: '#14161c', width: 4 }) + path(circle(-10, 12, 62), s.radial(['#5a6070', '#2a2e3a'])) +
  path(smooth([[-58, 12], [-44, -24], [-10, -36], [24, -28], [40, 2], [26, 38], [-8, 52], [-40, 42]]), ball(s, '#f8f8f0'), { stroke: '#c8c4b0', width: 3 }) + path(circle(-8, 6, 22), ball(s, '#ffb41f'), { stroke: '#c87a0c', width: 3 });

const tomato = (s) => path(circle(0, 6, 42, 38), ball(s, '#f0442c'), { stroke: '#6a1208', width: 4 }) + path(star(0, -26, 5, 26, 9), lit(s, '#5ab83c'), { stroke: '#1f4a10', width: 3 });

/**
 * Painted as glass, liquid, bubbles, stopper and last the highlight, which must lie over the
 * liquid to look like a shine on the glass. The liquid follows the flask's slope slightly inset,
 * so reshaping one means reshaping the other. The laboratory pack also stands this on the ground
 * at scale 0.62 and raised by 60: the base at 94 lands near -1.7.
 */
const flask = (s) =>
  path('M-20 -92H20V-36L76 62Q88 92 58 94H-58Q-88 92 -76 62L-20 -36Z', lit(s, '#d8f4fa'), { stroke: '#2a4a5c', width: 5 }) + path('M-44 16Q0 4 44 16L68 64Q76 84 54 86H-54Q-76 84 -68 64Z', lit(s, '#3ad87a'), { stroke: '#0f6a34', width: 3 }) +
  [[-20, 44, 12], [16, 60, 9], [26, 30, 8], [-2, 22, 6]].map(([x, y, r]) => path(circle(x, y, r), '#d0ffe0', { opacity: 0.85 })).join('') + part(s, roundRect(-28, -98, 56, 16, 7), '#a8c8d8') + path('M-10 -78V-34L-52 40', 'none', { stroke: '#ffffff', width: 7, opacity: 0.75 });

/**
 * Three turns of 60 degrees are enough, since a further one at 180 would repeat the first oval.
 * Each orbit is stroked twice, dark at 10 and then bright at 5, leaving a dark edge of 2.5 on both
 * sides. The pair shares one group, so a later orbit crosses over an earlier one with its edge
 * intact.
 */
const atom = (s) => [0, 60, 120].map((turn) => group(path(circle(0, 0, 46, 17), 'none', { stroke: '#1c5a7a', width: 10 }) + path(circle(0, 0, 46, 17), 'none', { stroke: '#5ad8f0', width: 5 }), { turn })).join('') + path(circle(0, 0, 12), ball(s, '#ff5a6a'), { stroke: '#5a1020', width: 3 });

/**
 * The collar comes first so the round shell covers its top. The dark glass is inset by 10 on every
 * side of the gold visor, which leaves the frame showing. Glare and stars follow the glass, and
 * the ear pieces come from one formula with k as -1 and 1, spanning 76 to 100 on each side.
 */
const helmet = (s) =>
  part(s, 'M-66 60H66V92H-66Z', '#c8d4e4') + path(circle(0, -4, 88), ball(s, '#e8eef8'), { stroke: '#4a5a7a', width: 4 }) + path(roundRect(-62, -48, 124, 88, 42), lit(s, '#ffb43c'), { stroke: '#4a5a7a', width: 7 }) + path(roundRect(-52, -38, 104, 68, 34), s.linear(['#2a3c8a', '#14204a', '#5a3c9c']), {}) + path('M-38 -16Q-30 -30 -8 -30', 'none', { stroke: '#ffffff', width: 9, opacity: 0.85 }) + path(star(22, 6, 4, 12, 3) + star(0, -10, 4, 7, 2), '#ffffff') + [-1, 1].map((k) => part(s, roundRect(k * 88 - 12, -24, 24, 40, 8), '#e8505c')).join('');

/**
 * Four pins turned to four sides make 16. They run from 96 to 60 out from the centre, and the
 * body, painted afterwards with its edge at 70, hides their inner 10. Pin positions mirror about
 * zero, so the turned rows line up on all sides. The light dots must stay on two corners of the
 * green line, at -22 -22 and 22 22.
 */
const chip = (s) =>
  [-54, -18, 18, 54].map((x) => [0, 90, 180, 270].map((turn) => group(part(s, roundRect(x - 7, -96, 14, 36, 3), '#e8d08a'), { turn })).join('')).join('') + part(s, roundRect(-70, -70, 140, 140, 12), '#2a3440') + part(s, roundRect(-42, -42, 84, 84, 8), '#14202a') + path('M-22 -22H8V-4H22V22H-22Z', 'none', { stroke: '#3af0a0', width: 6 }) + path(circle(-22, -22, 7) + circle(22, 22, 7), '#b0ffd8') + path(circle(-54, -54, 6), '#e8d08a');

/**
 * The base strip spans y 14 to 26, covering both the flat edge of the bulb at 20 and the tops of
 * the legs, so it has to come last. The legs differ in length, 26 and 20. The circuit pack also
 * uses this as growth at scale 1.5 and raised by 70, where the longer leg ends at 46 × 1.5 - 70 =
 * -1, just about on the ground.
 */
const diode = (s) => wire('M-12 20V46M12 20V40', '#c8d0d8', 5) + path('M-26 20V-14A26 26 0 0 1 26 -14V20Z', ball(s, '#ff4a5a'), { stroke: '#5a0c1c', width: 4 }) + part(s, roundRect(-32, 14, 64, 12, 5), '#c82c40');

/**
 * Brim, crown, band and strap are layered before the goggles so that the goggles sit in front.
 * Each lens has a radius of 18 against the ring's inner 17, and that overlap of 1 stops the band
 * showing between them. Both highlights are shifted left by 6 and not mirrored, so the light seems
 * to come from one side.
 */
const hat = (s) =>
  part(s, 'M-96 66Q0 102 96 66Q92 46 60 48H-60Q-92 46 -96 66Z', '#4a3028') + part(s, 'M-56 56L-64 -78Q0 -98 64 -78L56 56Q0 74 -56 56Z', '#5c3c30') + path('M-60 10Q0 28 60 10L58 44Q0 62 -58 44Z', lit(s, '#c8783c'), { stroke: '#2c160c', width: 4 }) +
  wire('M-60 26Q0 44 60 26', '#7a4a2c', 9) + [-28, 28].map((x) => metal(s, ring(x, 26, 27, 17), { colour: METALS.brass, bevel: 7 }) + path(circle(x, 26, 18), lit(s, '#3ad0c0'), { stroke: '#2c160c', width: 3 }) + path(circle(x - 6, 20, 5, 4), '#ffffff')).join('');

/**
 * The bow is two circles in one path, with evenodd opening the inner one. The shaft is a separate
 * shape that starts at y = -4, while the bow ends at -2, so they overlap by 2 and look joined.
 */
const key = (s) => metal(s, `${circle(0, -24, 22)}${circle(0, -24, 11)}`, { colour: METALS.brass, bevel: 6, rule: 'evenodd' }) + part(s, 'M-5 -4H5V24H20V32H5V38H16V46H-5Z', METALS.brass);

/** A tube of light. */
const tube = (d, colour, width = 6) => path(d, 'none', { stroke: colour, width: width * 3.4, opacity: 0.3 }) + path(d, 'none', { stroke: colour, width: width * 1.5 }) + path(d, 'none', { stroke: '#ffffff', width: width * 0.55 });

/**
 * The three bars are thin slabs of dark colour over the sun, growing downwards from 4 to 8 high,
 * so they read as slits that widen towards the bottom. The palm is one path with many moves: its
 * trunk and fronds meet at 14 -14, and the faint outer glow does not grow denser where they cross.
 * At width 5 the tube's strokes are 17, 7.5 and 2.75 wide, from glow to white core.
 */
const neonSign = (s) =>
  path(circle(0, 0, 92), s.linear(['#2a0f4c', '#12062c'], { angle: 90 })) + path(circle(0, 4, 52), s.linear(['#ffe14a', '#ff5a9a', '#c82ce0'], { angle: 90 })) + [18, 31, 43].map((y, i) => path(roundRect(-56, y, 112, 4 + i * 2, 0), '#1c0a38')).join('') + tube(circle(0, 0, 90), '#ff3ca8', 5) +
  tube('M34 62Q30 10 14 -14M14 -14Q-10 -26 -26 -8M14 -14Q-4 -44 -26 -38M14 -14Q20 -48 44 -46M14 -14Q44 -26 58 -4', '#3af0ff', 5);

/**
 * The inner triangle is 0.4 times the outer and sits a little low to look centred. Plain strokes
 * are all it needs, so it takes no s, unlike the filled charms.
 */
const neonTriangle = () => tube(polygon([[0, -40], [40, 32], [-40, 32]]), '#3af0ff', 5) + tube(polygon([[0, -10], [16, 19], [-16, 19]]), '#ff3ca8', 4);

/** Copper lines that turn by 45 degrees, with their eyes. */
const traces = (_, { x, y, w, h }, next) => {
  // Only a piece taller than it is wide counts as standing; a square is treated as lying.
  const standing = h > w;
  const [length, thick] = standing ? [h, w] : [w, h];
  // Lets the rest of the function work in u along the piece and v across it, with the swap of axes
  // kept here alone. In a standing box at 10 20, put(50, 8) gives "18 70"; in a lying one it gives
  // "60 28". The result is a string with a single space, which goes into the path and is split
  // again for the eyes.
  const put = (u, v) => (standing ? `${Math.round(x + v)} ${Math.round(y + u)}` : `${Math.round(x + u)} ${Math.round(y + v)}`);
  // One run for about every 60 units of length: 240 gives 4, and less than 30 gives none.
  const runs = Array.from({ length: Math.round(length / 60) }, () => {
    const u = next() * length * 0.9;
    // Starts between 0.15 and 0.65 of the thickness, if next runs from 0 to 1. The later step adds
    // another 0.2, so the line ends at 0.85 at the furthest and stays off both long edges.
    const v = thick * (0.15 + next() * 0.5);
    const du = 40 + next() * 80;
    // The middle stretch moves by the same amount along and across, which is what makes it 45
    // degrees. With u 0, v 10, du 100 and thick 50 in a lying box at 0 0, the line goes 0 10, 40
    // 10, 50 20, 110 20. The two ends are kept apart for the eyes and must repeat the first and
    // last points exactly.
    return { d: `M${put(u, v)}L${put(u + du * 0.4, v)}L${put(u + du * 0.4 + thick * 0.2, v + thick * 0.2)}L${put(u + du + thick * 0.2, v + thick * 0.2)}`, ends: [put(u, v), put(u + du + thick * 0.2, v + thick * 0.2)] };
  });
  // All runs go into one path, so the 0.85 opacity does not build up where lines cross. The eyes
  // follow so they cover the line ends, and each reads its centre back from put's string, which
  // keeps it on the same rounded point.
  return path(runs.map((run) => run.d).join(''), 'none', { stroke: '#5af0a8', width: 3.5, opacity: 0.85 }) + runs.flatMap((run) => run.ends).map((p) => { const [px, py] = p.split(' ').map(Number); return path(circle(px, py, 5.5), '#e8d08a', { stroke: '#0c3a28', width: 2.5 }); }).join('');
};

/**
 * The const casts keep material and joint as exact literals. In an object declared away from the
 * typed table they would widen to string and no longer fit a union of allowed names.
 */
const hazardStripes = { material: /** @type {const} */ ('metal'), colour: '#f0b41c', second: '#2a2c34', joint: /** @type {const} */ ('stripes'), surface: { mottle: 0.14, shine: 0.2 } };

/**
 * The 70 windows are scattered by remainders, not chance, so each call gives the same layout. Even
 * ones fall in x 250 to 629 and odd ones are moved right by 1060, leaving the middle dark. For i =
 * 5, 485 % 380 is 105, so x is 250 + 105 + 1060 = 1415, and 305 gives y = 725. Three packs share
 * this, each with its own colour.
 */
const cityLights = (colour) => path(Array.from({ length: 70 }, (_, i) => roundRect(250 + ((i * 97) % 380) + (i % 2 ? 1060 : 0), 420 + ((i * 61) % 360), 9, 15, 2)).join(''), colour, { opacity: 0.75 });

/** @type {Record<string, Pack>} */
export const places = {
  alien_biomech: {
    walls: { colour: '#5c4470', joint: 'trunk', surface: { shine: 0.5, gloss: 20, bevel: 13 } }, beams: { material: 'slime', colour: '#6a4e80', joint: 'scales', gap: '#1c0c24' },
    trim: '#a8f04a', field: '#150c1e', accent: '#a8ff4a', rim: 'spikes', sign: eye, charm: egg, hang: (s, seed) => fringe(s, { x: 8, y: 0, w: 80 }, drop('#9af03c'), { step: 26, length: 360, seed }),
    sky: ['#10081c', '#2c3a34', '#8ac84a'], light: '#c0ff5a', land: [['arches', '#2c1c3c'], ['spikes', '#3f2c54'], ['spikes', '#24142f']], ground: '#5a7a34', rock: '#4a3858',
    grow: [(s) => group(part(s, 'M-30 0Q-20 -70 -40 -130Q0 -180 50 -150Q20 -130 24 -80Q28 -30 34 0Z', '#6a4a84') + path(circle(4, -120, 18), ball(s, '#b8ff4a'))), (s) => group(egg(s), { y: -60, scale: 1.4 })], dust: '#c0ff6a', logo: { material: 'slime', colour: '#a888d0', gem: '#a8f03c', side: '#2c1440' },
  },
  art_deco: {
    walls: { material: 'stone', colour: '#1f3a42', joint: 'solid', surface: { grain: 0.08, shine: 0.4, gloss: 18, mottle: 0.18 }, over: inlay((s) => path('M-36 34L0 -2L36 34M-36 14L0 -22L36 14M-36 -6L0 -42L36 -6', 'none', { stroke: '#e8bc5a', width: 6 }), 0.95) },
    trim: '#f0c864', field: '#0c1a20', accent: '#f0c864', edge: '#080f14', rim: 'steps', sign: fan, charm: (s) => part(s, polygon([[0, -46], [30, 0], [0, 46], [-30, 0]]), '#e8bc5a') + part(s, polygon([[0, -26], [16, 0], [0, 26], [-16, 0]]), '#0f6a6c'),
    sky: ['#0a1a28', '#1c4a54', '#e0b46a'], land: [['towers', '#3a6468'], ['towers', '#1f444c'], ['towers', '#10282f']], ground: '#c8a04c', rock: '#2c4c54', scenery: (s) => cityLights('#ffd88a') + [[300, 18], [620, -14], [1360, 12], [1560, -16]].map(([x, turn]) => group(path(polygon([[-12, 0], [12, 0], [90, -900], [-90, -900]]), s.linear([[0, '#fff0c0', 0], [1, '#fff0c0', 0.5]], { angle: 90 })), { x, y: 900, turn })).join(''),
    grow: [(s) => [[60, 0, 90], [44, -90, 50], [28, -140, 34]].map(([w, y, h]) => part(s, roundRect(-w / 2, y - h, w, h, 2), '#2c5a62')).join('') + part(s, polygon([[-8, -174], [0, -200], [8, -174]]), '#e8bc5a')], logo: { material: 'metal', colour: '#e8bc5a', gem: '#12a09c', side: '#10303a' },
  },
  gothic: {
    walls: { material: 'stone', colour: '#6a6480', second: '#585270', joint: 'blocks', gap: '#14101f', surface: { bevel: 9 } }, trim: '#a83a4c', field: '#150f20', accent: '#e04a64', rim: 'spikes',
    sign: gothicWindow, charm: quatrefoil, sky: ['#0f0c20', '#3c2a54', '#a86a7c'], light: '#e8c8ff', land: [['arches', '#2c2440'], ['towers', '#3a3050'], ['spikes', '#1f1830']], ground: '#5c5670', rock: '#4a4458',
    grow: [(s) => tower(s, 200, { wall: '#7a7490', roof: '#3a2c54', window: '#ffce6a', width: 0.22 }), (s) => lantern(s, 0, -150, 50, { iron: '#1c1828', cord: 0 }) + wire('M0 0V-100', '#3a3448', 8)], logo: { material: 'stone', colour: '#b0a8c8', gem: '#e8384c', side: '#2c2440' },
  },
  haunted: {
    walls: { material: 'wood', colour: '#5a4a6c', second: '#48405c', joint: 'boards', gap: '#120c1c' }, trim: '#ff9a2e', field: '#160e24', accent: '#ff8a1e', rim: 'spikes',
    sign: pumpkin, charm: bat, hang: () => [[8, 10, 88, 10, 8, 100], [88, 10, 8, 10, 88, 70]].map(([a, b, c, d, e, f]) => path(`M${a} ${b}Q${(a + c) / 2} ${b + 34} ${c} ${d}M${a} ${b}L${e} ${f}M${a} ${b}L${(c + e) / 2} ${f * 0.8}M${a} ${b + 34}Q${(a + c) / 2 - 12} ${b + 50} ${(a + c) / 2} ${d + 20}`, 'none', { stroke: '#d8d0e8', width: 2.5, opacity: 0.7 })).join(''),
    sky: ['#120a2c', '#3c1f5c', '#e0703c'], light: '#ffc87a', land: [['trunks', '#3c2454'], ['towers', '#281a3c'], ['trunks', '#1a102a']], ground: '#5a4a6a', rock: '#403450',
    // The moon is painted first so the bats can cross it: the one at 420 240 lies on its face, the
    // one at 560 340 on its rim, and the third flies alone on the far side. Scale works from the
    // bat's own centre, so x and y say where its body is.
    scenery: (s) => path(circle(470, 260, 120), ball(s, '#ffe9b0')) + [[420, 240, 1.6], [560, 340, 1.2], [1400, 240, 1.8]].map(([x, y, scale]) => group(bat(s), { x, y, scale })).join(''),
    grow: [(s) => part(s, 'M-50 0V-90L-60 -94L-8 -150L-4 -176L10 -150L60 -90L50 -88V0Z', '#4a3c64') + part(s, roundRect(-12, -42, 24, 42, 10), '#1c1028') + path(roundRect(-36, -78, 18, 22, 2) + roundRect(18, -78, 18, 22, 2), '#ffc84a'), (s) => part(s, 'M-34 0V-60Q-34 -96 0 -96Q34 -96 34 -60V0Z', '#8a84a0') + wire('M0 -74V-34M-14 -58H14', '#4a4460', 5)], dust: '#ffb45a', logo: { material: 'wood', colour: '#ff9a3c', gem: '#8a4af0', side: '#3c1c54' },
  },
  industrial: {
    walls: { material: 'metal', colour: '#6a7484', joint: 'plates', gap: '#14161c', surface: { mottle: 0.2 } }, beams: hazardStripes, trim: '#ffc41f', field: '#171a20', accent: '#ffc41f', rim: 'steps',
    sign: hazard, charm: nut, hang: (s) => chain(s, 30, 20, 30, 500, 22, METALS.iron) + chain(s, 66, 20, 66, 380, 22, METALS.iron), sky: ['#3a4a5c', '#8a94a0', '#f4c88a'], land: [['towers', '#8a8c94'], ['towers', '#5a6070'], ['towers', '#343a48']], ground: '#8a8478', rock: '#5a5c68',
    grow: [(s) => wire('M0 0V-170H-90M0 -170L40 -130H0M-76 -170V-110', '#f0a81c', 11) + part(s, roundRect(-92, -110, 32, 28, 4), '#5a6474'), (s) => [0, 36].map((x) => part(s, polygon([[x - 14, 0], [x - 10, -140 + x], [x + 10, -140 + x], [x + 14, 0]]), '#a85a44')).join('')], logo: { material: 'metal', colour: '#ffc02c', gem: '#3aa8f0', side: '#2c2e38' },
  },
  kitchen: {
    walls: { material: 'wood', colour: '#d8a468', joint: 'planks', gap: '#5a3418' }, beams: { material: 'plastic', colour: '#f8f4ec', second: '#e8564a', joint: 'checks', gap: '#c8b8a0', surface: { bevel: 4 } },
    trim: '#f4f4ec', field: '#2c1a14', accent: '#ff7a4a', rim: 'knobs', sign: pan, charm: tomato, hang: (s) => [[24, 120, '#c8d0dc'], [70, 60, '#c8d0dc']].map(([x, y, colour]) => wire(`M${x} 20V${Number(y) + 110}`, String(colour), 7) + path(circle(Number(x), Number(y) + 130, 20, 28), lit(s, String(colour)), { stroke: '#3c4454', width: 4 })).join(''),
    sky: ['#f0d8a8', '#f8e8cc', '#fff8e8'], land: [['shelves', '#e0b888'], ['shelves', '#c89060'], ['hills', '#a8703c']].slice(0, 2), ground: '#f0c890', rock: '#b07a4c',
    grow: [(s) => part(s, roundRect(-48, -80, 96, 80, 10), '#e85a4a') + part(s, roundRect(-56, -92, 112, 16, 7), '#f4f0e8') + part(s, circle(0, -100, 10), '#3a3c44'), (s) => part(s, 'M-30 0V-90Q-30 -104 -16 -108V-136H16V-108Q30 -104 30 -90V0Z', '#5aa84a')], dust: '#fff0d0', logo: { colour: '#ff6a4a', gem: '#ffc41f', side: '#8a2418' },
  },
  laboratory: {
    walls: { colour: '#9cc8d8', second: '#d8eef4', joint: 'tubes', gap: '#e8f4f8' }, trim: '#3ad87a', field: '#0c2630', accent: '#3af08a', edge: '#173a48', sign: flask, charm: atom,
    // The liquid is inset by 6 from the sides and foot of the glass, x 32 to 64 within 26 to 70,
    // and starts at y = 200 to leave the top empty. Bubbles come last and have to stay within
    // those limits, as nothing clips them.
    hang: (s) => path(roundRect(26, 40, 44, 420, 22), s.linear([[0, '#ffffff', 0.8], [0.3, '#c8f4ff', 0.35], [1, '#8ad0e8', 0.6]], { angle: 0 }), { stroke: '#3c6a7c', width: 4 }) + path(roundRect(32, 200, 32, 254, 16), lit(s, '#3ad87a', 0)) + [[44, 240, 7], [52, 300, 5], [42, 360, 8], [54, 410, 5]].map(([x, y, r]) => bubble(s, x, y, r)).join(''),
    sky: ['#b8e0ec', '#e0f4f8', '#ffffff'], land: [['shelves', '#a8ccd8'], ['shelves', '#7ab0c0'], ['towers', '#5a98ac']], ground: '#c8e8f0', rock: '#7a98a8',
    grow: [(s) => group(flask(s), { y: -60, scale: 0.62 }), (s) => part(s, 'M-18 0Q-24 -4 -22 -20V-140H22V-20Q24 -4 18 0Z', '#d8f0f8') + part(s, 'M-18 0Q-24 -4 -22 -20V-80H22V-20Q24 -4 18 0Z', '#ff6a9a')], logo: { colour: '#5ad8e8', gem: '#3ad87a', side: '#1c5a74' },
  },
  space_station: {
    walls: { material: 'metal', colour: '#a8b4c8', second: '#8c9ab0', joint: 'plates', gap: '#1c2438', surface: { shine: 0.3 }, over: inlay((s, i) => (i % 2 ? path(roundRect(-8, -30, 16, 60, 8), '#5ad8ff', { stroke: '#1c3a5c', width: 5 }) : ''), 1.2) },
    trim: '#5ad8ff', field: '#0b1428', accent: '#5ad8ff', rim: 'steps', sign: helmet, charm: (s) => part(s, roundRect(-46, -13, 92, 26, 3), '#3a6ae0') + path('M-30 -13V13M-15 -13V13M15 -13V13M30 -13V13M-46 0H46', 'none', { stroke: '#c8dcff', width: 2.5 }) + path(circle(0, 0, 17), ball(s, '#e8eef8'), { stroke: '#4a5a7a', width: 4 }),
    sky: ['#03060f', '#0c1c3c', '#2c5a94'], light: '#9cd0ff', land: [['towers', '#3c4c6c'], ['arches', '#2a3854'], ['towers', '#1c2840']].filter((_, i) => i !== 1), ground: '#8a98b0', rock: '#5a6880', scenery: (s) => group(planet(s, 150, { colour: '#3a8ce0', ringColour: '#d8e8ff' }), { x: 440, y: 300 }),
    grow: [(s) => wire('M0 0V-100', '#a8b4c8', 10) + group(part(s, 'M-60 0A60 60 0 0 0 60 0Q0 20 -60 0Z', '#e8eef8') + wire('M0 6V-34', '#a8b4c8', 5) + path(circle(0, -38, 8), '#ff5a5a'), { y: -124, turn: 24 }), (s) => part(s, 'M-56 0A56 56 0 0 1 56 0Z', '#d8e2f0') + path(roundRect(-12, -34, 24, 34, 10), '#5ad8ff', { stroke: '#3c4c6c', width: 4 })], logo: { material: 'metal', colour: '#d8e4f4', gem: '#3ac8ff', side: '#2a4474' },
  },
  electronic_circuit: {
    walls: { material: 'plastic', colour: '#0f7a50', joint: 'solid', gap: '#04281a', surface: { bevel: 4, shine: 0.2 }, over: traces }, trim: '#e8d08a', field: '#061f18', accent: '#3af0a0', rim: 'pixels', sign: chip, charm: diode,
    sky: ['#02140e', '#0a4a34', '#2ac884'], light: '#9affd0', land: [['towers', '#0c5a40'], ['towers', '#084030'], ['towers', '#052a20']], ground: '#1c9a68', rock: '#0c5a44', scenery: () => cityLights('#7affc0'),
    grow: [(s) => part(s, roundRect(-30, -120, 60, 110, 10), '#3a5ac8') + path('M12 -118V-14', 'none', { stroke: '#e8eef8', width: 12 }) + part(s, circle(0, -118, 30, 10), '#c8d4e4'), (s) => group(diode(s), { y: -70, scale: 1.5 })], dust: '#7affc0', logo: { colour: '#2ad890', gem: '#ff4a5a', side: '#06402c' },
  },
  steampunk: {
    walls: { material: 'wood', colour: '#6a4230', second: '#5a3626', joint: 'planks', gap: '#1c0e08' }, beams: { colour: '#c8943c', second: '#b8643a', joint: 'tubes', gap: '#e0b45a' }, trim: '#e0ac4a', field: '#1f1512', accent: '#3ad0c0', rim: 'knobs', medals: true,
    sign: hat, charm: key, hang: (s) => group(gauge(s, 40, { needle: -40 }), { x: 48, y: 130 }) + wire('M48 176V290M48 290H20V430', '#c8783c', 14) + group(wheel(s, 44, { teeth: 10 }), { x: 50, y: 490 }),
    sky: ['#5a7a84', '#c0a888', '#ffdca0'], land: [['clouds', '#d8bc98'], ['towers', '#9a7458'], ['towers', '#6a4a3a']], ground: '#b8885a', rock: '#7a5844',
    // Ropes and basket come before the balloon, which hides the rope tops at y = 60 because its
    // lower edge there is at about 69. The basket in turn covers their feet. The outer bands end
    // at 120 52, on the rim of the 170 by 74 oval, so resizing the balloon means recomputing them.
    // The second ship is the same drawing at 0.8.
    scenery: (s) => [[420, 260, 1], [1440, 330, 0.8]].map(([x, y, scale]) => group(wire('M-60 60L-34 100M60 60L34 100', '#5a3a24', 4) + part(s, roundRect(-50, 96, 100, 30, 12), '#8a5a34') + path(circle(0, 0, 170, 74), ball(s, '#c8643c'), { stroke: '#3a1a0c', width: 5 }) + path('M-168 -10Q0 30 168 -10M-120 -52Q0 -20 120 -52M-120 52Q0 76 120 52', 'none', { stroke: '#ffd88a', width: 6 }), { x, y, scale })).join(''),
    grow: [(s) => group(wheel(s, 66, { teeth: 12 }), { y: -56 }), (s) => part(s, polygon([[-20, 0], [-14, -150], [14, -150], [20, 0]]), '#a8643c') + part(s, roundRect(-22, -160, 44, 16, 4), '#e0ac4a')], logo: { material: 'metal', colour: '#d8a03c', gem: '#2ac0b0', side: '#4a2a1c' },
  },
  neon: {
    walls: { material: 'plastic', colour: '#2a1450', joint: 'solid', surface: { shine: 0.2 }, over: (_, { x, y, w, h }) => { const v = h > w; const m = Math.min(w, h); return tube(v ? `M${x + m * 0.3} ${y}V${y + h}` : `M${x} ${y + m * 0.3}H${x + w}`, '#ff3ca8', Math.max(3, m * 0.07)) + tube(v ? `M${x + m * 0.68} ${y}V${y + h}` : `M${x} ${y + m * 0.68}H${x + w}`, '#3af0ff', Math.max(3, m * 0.07)); } },
    trim: '#ff5ac0', field: '#10062a', accent: '#ff3ca8', edge: '#08031a', sign: neonSign, charm: neonTriangle,
    sky: ['#0c0428', '#4a0f6a', '#ff4a9a'], light: '#ffb04a', land: [['towers', '#3a0f60'], ['towers', '#24084a'], ['towers', '#150530']], ground: '#5a1f94', rock: '#301060',
    // The bars repeat the sky's middle colour so they look like gaps in the sun; change both
    // together. They run from x 240 to 640, just past the sun's 250 to 630, and thicken downwards
    // from 8 to 17. The city lights come last, so the left group shines over the lower sun.
    scenery: (s) => path(circle(440, 470, 190), s.linear(['#ffe14a', '#ff4a9a', '#a82ce0'], { angle: 90 })) + [520, 556, 590, 622].map((y, i) => path(roundRect(240, y, 400, 8 + i * 3, 0), '#4a0f6a')).join('') + cityLights('#3af0ff'),
    grow: [() => tube('M0 0Q4 -80 -14 -130M-14 -130Q-50 -150 -70 -120M-14 -130Q-40 -180 -72 -164M-14 -130Q0 -182 36 -176M-14 -130Q30 -150 52 -112', '#3af0ff', 6), () => tube('M-34 0V-90H34V0M-34 -46H34', '#ffe14a', 5)], dust: '#ff9ae0', logo: { colour: '#ff4ab4', gem: '#3af0ff', side: '#3a0f7a' },
  },
};

