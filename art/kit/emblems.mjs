/**
 * Things beyond the board, for menus, cards and medals; like `items`, each drawn into a box of 256 × 256 with a firm
 * dark line around it:
 *
 *   sheet.add(emblems.trophy(sheet));
 *   put(sheet, (s) => emblems.shield(s, { colour: '#2686ff' }), { x: 256, y: 250, size: 320 });
 */
import { mix, shade, tones } from './colour.mjs';
import { lettering } from './lettering.mjs';
import { glow, innerShadow, outline } from './light.mjs';
import { body, bone, facets, glass, gleam, jewel, leather, METALS, metal, paper, reflect, stone, wood } from './materials.mjs';
import { gemstone, rivet, sparkle } from './motifs.mjs';
import { piece } from './pieces.mjs';
import { arcArrow, arrow, flip, put, sym, tube } from './place.mjs';
import { circle, cog, corners, polygon, ring, roundRect, smooth, softPolygon, star, starCorners } from './shapes.mjs';
import { group, path } from './svg.mjs';
import { symbol } from './symbols.mjs';

/** @typedef {import('./svg.mjs').Sheet} Sheet */

const C = 128;
const GOLD = '#f2b21c';
export const EDGE = '#1c1238';

export const rimmed = (sheet, markup, width = 5) => group(markup, { filter: outline(sheet, width, EDGE) });

/** Markup of a 256 box turned about its middle and scaled. */
const spin = (markup, turn, scale = 1, x = C, y = C) => group(group(markup, { x: -C, y: -C }), { x, y, turn, scale });

// ---------------------------------------------------------------------------------------------- signs

const play = (sheet) => rimmed(sheet, metal(sheet, softPolygon([[52, 14], [232, 128], [52, 242]], 30), { colour: GOLD, bevel: 24, height: 0.8, angle: 80 }), 6);

const back = (sheet) =>
  rimmed(sheet, metal(sheet, softPolygon(arrow(14, 14, 228, { turn: 0, thick: 0.4, wide: 0.96, head: 0.5 }).map(([x, y]) => /** @type {[number, number]} */ ([y, 142 - x])), 14), { colour: GOLD, bevel: 20, height: 0.8, angle: 80 }), 6);

/** A block arrow with its middle in the middle. @param {Sheet} sheet @param {{ colour?: string, turn?: number, length?: number }} [options] turn 0 points up */
const arrowSign = (sheet, { colour = GOLD, turn = 0, length = 220 } = {}) =>
  rimmed(sheet, jewel(sheet, softPolygon(arrow(C, C - length / 2, length, { turn, thick: 0.42, wide: 0.92 }), 10), { colour, bevel: 20 }), 5);

/** Two arrows that chase each other around a round. @param {Sheet} sheet @param {{ colours?: [string, string], r?: number, thick?: number }} [options] */
const swap = (sheet, { colours = ['#ffb81c', '#2f9bff'], r = 98, thick = 26 } = {}) =>
  rimmed(sheet, jewel(sheet, arcArrow(C, C, r, -168, -22, thick, thick * 1.05), { colour: colours[0], bevel: 13 }) + jewel(sheet, arcArrow(C, C, r, 12, 158, thick, thick * 1.05), { colour: colours[1], bevel: 13 }), 5);

/** Golden figures. @param {Sheet} sheet @param {string} text */
export const figures = (sheet, text, { size = 150, colour = GOLD, x = C, y = C + size * 0.36, rim = 8 } = {}) =>
  rimmed(sheet, metal(sheet, lettering(text, { font: 'nunito-900', size, x, y, align: 'middle', tracking: size * 0.01 }).d, { colour, bevel: size * 0.06, height: 0.9, angle: 88 }), rim);

// ---------------------------------------------------------------------------------------------- the menu's things

/** A folded map with a route. */
function map(sheet) {
  const sea = '#3fb3e8';
  const fold = (points, tint) => body(sheet, polygon(points), { colour: tint, bevel: 6, height: 0.6 });
  const land = smooth([[44, 96], [82, 74], [118, 92], [150, 88], [196, 84], [214, 112], [200, 158], [158, 176], [118, 160], [76, 188], [46, 166]]);
  return rimmed(
    sheet,
    fold([[14, 62], [90, 36], [90, 208], [14, 234]], '#efdcae') + fold([[90, 36], [166, 62], [166, 234], [90, 208]], '#d9bd84') + fold([[166, 62], [242, 36], [242, 208], [166, 234]], '#efdcae') +
      path(polygon([[28, 74], [90, 52], [166, 78], [228, 56], [228, 196], [166, 218], [90, 192], [28, 214]]), sea) +
      path(polygon([[90, 52], [166, 78], [166, 218], [90, 192]]), '#1d7fc0', { opacity: 0.55 }) +
      path(land, '#7ac943') + path(polygon([[90, 52], [166, 78], [166, 218], [90, 192]]), '#0c3a5c', { opacity: 0.2 }) +
      path('M58 158C86 128 104 160 128 138S160 106 184 112', 'none', { stroke: '#ffffff', width: 9 }).replace('/>', ' stroke-dasharray="1 18"/>') +
      group(jewel(sheet, 'M186 116C164 84 152 68 152 46A34 34 0 0 1 220 46C220 68 208 84 186 116Z', { colour: '#ff2d4e', bevel: 14 }) + path(circle(186, 46, 12), '#ffffff'), { filter: outline(sheet, 4, EDGE) }),
    6,
  );
}

/** A target with an arrow in it. */
function target(sheet) {
  const rings = [[104, '#f4f1ff'], [82, '#f0263f'], [58, '#f4f1ff'], [34, '#f0263f']].map(([r, colour], i) => (i === 0 ? body(sheet, circle(112, 144, r), { colour, bevel: 12 }) : path(circle(112, 144, r), sheet.linear([shade(colour, 0.03), shade(colour, -0.06)]))));
  return rimmed(
    sheet,
    rings.join('') +
      group(
        path('M112 144L204 52', 'none', { stroke: '#b06a22', width: 15 }) + path('M110 140L200 50', 'none', { stroke: '#f0b060', width: 5 }) +
          jewel(sheet, softPolygon([[186, 70], [184, 34], [214, 6], [220, 36], [250, 42], [222, 72]], 5), { colour: '#2f9bff', bevel: 9 }),
        { filter: outline(sheet, 4, EDGE) },
      ),
    6,
  );
}

/** A sword, its tip upwards. @param {Sheet} sheet @param {{ gem?: string }} [options] */
function sword(sheet, { gem = '#e31b3d' } = {}) {
  return rimmed(
    sheet,
    path('M128 0L154 62V172H128Z', sheet.linear(['#c3d2e6', '#7f93b3'], { angle: 90 })) + path('M128 0L102 62V172H128Z', sheet.linear(['#ffffff', '#cfdcee'], { angle: 90 })) +
      path('M128 40V168', 'none', { stroke: '#6d81a2', width: 5, opacity: 0.7 }) +
      leather(sheet, roundRect(116, 184, 24, 44, 5), { colour: '#7b3f24', bevel: 5, grain: 0.1 }) +
      metal(sheet, 'M70 160C90 172 166 172 186 160C196 168 194 186 182 188C160 192 96 192 74 188C62 186 60 168 70 160Z', { colour: GOLD, bevel: 8 }) +
      gemstone(sheet, C, 234, 13, gem, GOLD),
    5,
  );
}

const swords = (sheet) => spin(sword(sheet, { gem: '#2f9bff' }), -43, 1.02, 128, 130) + spin(sword(sheet), 43, 1.02, 128, 130);

/** Two pawns side by side. */
const together = (sheet) =>
  group(piece(sheet, 'pawn', 'blue', { rim: 9 }), { x: -4, y: -14, scale: 0.64 }) + group(piece(sheet, 'pawn', 'yellow', { rim: 9 }), { x: 96, y: 4, scale: 0.64 });

/** A world with a ring of gold. */
function globe(sheet) {
  const ball = circle(C, C, 92);
  const orbit = (front) => path(front ? 'M18 172C52 196 176 158 236 84' : 'M18 172C4 150 60 110 128 84S226 56 236 84', 'none', { stroke: GOLD, width: 15 }) + path(front ? 'M24 170C60 188 172 152 230 86' : '', 'none', { stroke: '#fff0a8', width: 4 });
  return rimmed(
    sheet,
    orbit(false) +
      jewel(sheet, ball, { colour: '#1f8df2', bevel: 30 }) +
      group(path(smooth([[64, 66], [104, 44], [138, 52], [130, 80], [104, 92], [100, 118], [72, 122], [46, 104]]) + smooth([[146, 96], [186, 84], [214, 108], [206, 146], [180, 178], [154, 160], [158, 130], [140, 118]]) + smooth([[78, 150], [110, 146], [124, 170], [108, 206], [88, 196]]), sheet.linear(['#b2ee4e', '#2fae45'])), { clip: sheet.clip(ball) }) +
      gleam(sheet, ball, { inset: 12, width: 11, strength: 0.8 }) +
      orbit(true) + jewel(sheet, circle(224, 92, 17), { colour: '#ff4d6a', bevel: 10 }),
    6,
  );
}

/** The stick of an old machine. */
const joystick = (sheet) =>
  rimmed(
    sheet,
    metal(sheet, 'M116 92H140L144 186H112Z', { colour: METALS.silver, bevel: 6, angle: 0 }) +
      jewel(sheet, circle(C, 62, 54), { colour: '#f0203f', bevel: 28 }) +
      body(sheet, 'M44 168C44 152 212 152 212 168L238 226C240 240 226 246 212 246H44C30 246 16 240 18 226Z', { colour: '#5b42c8', bevel: 14 }) +
      path(circle(C, 176, 42, 13), '#1b0f45') +
      metal(sheet, 'M116 120H140L142 180C136 186 120 186 114 180Z', { colour: METALS.silver, bevel: 6, angle: 0 }) +
      [[62, 212, '#ffd23a'], [194, 212, '#2fd4e8']].map(([x, y, c]) => jewel(sheet, circle(x, y, 18, 14), { colour: c, bevel: 9 })).join(''),
    6,
  );

/** A traveller's bag. */
function backpack(sheet) {
  const brown = '#c26a2a';
  const strap = (x) => leather(sheet, roundRect(x, 96, 24, 132, 7), { colour: '#7a3a1c', bevel: 5, grain: 0.08 }) + metal(sheet, roundRect(x - 5, 138, 34, 28, 6) + roundRect(x + 5, 146, 14, 12, 2), { colour: GOLD, bevel: 4, rule: 'evenodd' });
  return rimmed(
    sheet,
    path('M94 62C94 10 162 10 162 62', 'none', { stroke: '#7a3a1c', width: 16 }) +
      leather(sheet, roundRect(10, 130, 50, 86, 20) + roundRect(196, 130, 50, 86, 20), { colour: shade(brown, -0.08), bevel: 12, grain: 0.08 }) +
      leather(sheet, 'M40 112C40 62 74 44 128 44S216 62 216 112V216C216 238 204 246 186 246H70C52 246 40 238 40 216Z', { colour: brown, bevel: 18, grain: 0.08 }) +
      leather(sheet, 'M36 118C36 62 74 40 128 40S220 62 220 118C220 142 176 152 128 152S36 142 36 118Z', { colour: shade(brown, 0.07), bevel: 15, grain: 0.06 }) +
      strap(66) + strap(166) +
      leather(sheet, roundRect(96, 172, 64, 56, 14), { colour: shade(brown, 0.05), bevel: 9, grain: 0.06 }) +
      group(symbol(sheet, 'rhombus', '#22cfe1'), { x: 105, y: 80, scale: 0.18 }),
    6,
  );
}

/** A medal with a star, on a ribbon. */
const medal = (sheet) =>
  rimmed(
    sheet,
    path(polygon([[44, 4], [104, 4], [150, 112], [104, 128]]), sheet.linear(['#ff4b5f', '#c3123c'], { angle: 70 })) + path(polygon([[212, 4], [152, 4], [106, 112], [152, 128]]), sheet.linear(['#4f9bff', '#1c4fc4'], { angle: 70 })) +
      metal(sheet, polygon(starCorners(C, 164, 16, 88, 78)), { colour: GOLD, bevel: 9, height: 0.9 }) +
      path(circle(C, 164, 62), '#b0540c', { filter: innerShadow(sheet, { distance: 5, soft: 4, opacity: 0.5 }) }) +
      metal(sheet, softPolygon(starCorners(C, 167, 5, 60, 28), 5), { colour: '#ffe45a', bevel: 10 }),
    6,
  );

/** @param {Sheet} sheet @param {{ colour?: string, gem?: string }} [options] */
const trophy = (sheet, { colour = GOLD, gem = '#e31b3d' } = {}) =>
  rimmed(
    sheet,
    metal(sheet, 'M62 40H30C14 40 10 54 12 68C16 108 46 132 84 136L80 114C54 110 36 92 34 62H62ZM194 40H226C242 40 246 54 244 68C240 108 210 132 172 136L176 114C202 110 220 92 222 62H194Z', { colour: shade(colour, -0.03), bevel: 7 }) +
      metal(sheet, 'M54 14H202C204 88 186 142 146 152V196H110V152C70 142 52 88 54 14Z', { colour, bevel: 14, height: 0.9, angle: 10 }) +
      metal(sheet, roundRect(44, 8, 168, 24, 12), { colour: shade(colour, 0.05), bevel: 7 }) +
      metal(sheet, 'M84 190H172L186 212H70Z', { colour, bevel: 6 }) +
      jewel(sheet, roundRect(54, 206, 148, 42, 10), { colour: '#5b34c9', bevel: 12, shine: 0.5 }) +
      gemstone(sheet, C, 84, 25, gem, shade(colour, 0.05)),
    6,
  );

const settings = (sheet) =>
  rimmed(
    sheet,
    metal(sheet, cog(C, C, 8, 88, 34), { colour: '#b9c8dc', bevel: 13, height: 0.9 }) +
      path(circle(C, C, 58), '#3a4a6b', { filter: innerShadow(sheet, { distance: 5, soft: 4 }) }) +
      metal(sheet, ring(C, C, 60, 44), { colour: GOLD, bevel: 7 }) + jewel(sheet, circle(C, C, 43), { colour: '#2f9bff', bevel: 22 }),
    6,
  );

/** @param {Sheet} sheet @param {number} turn */
const pencil = (sheet, turn = 45) =>
  spin(
    rimmed(
      sheet,
      path('M104 190L128 252L152 190Z', '#f4cf9a') + path('M119 229L128 252L137 229Z', EDGE) +
        path('M104 60H120V196L104 190Z', '#ffe069') + path('M120 60H138V196L128 190L120 196Z', '#ffb81c') + path('M138 60H152V190L138 196Z', '#d97f0e') +
        metal(sheet, roundRect(100, 36, 56, 28, 4), { colour: METALS.silver, bevel: 5, angle: 0 }) + jewel(sheet, 'M104 38V20C104 0 152 0 152 20V38Z', { colour: '#ff6f91', bevel: 11 }),
      5,
    ),
    turn,
  );

/** Four blocks and a pencil. */
const levelEditor = (sheet) => {
  const cell = (x, y, id) => body(sheet, roundRect(x, y, 96, 96, 15), { colour: '#4a5675', bevel: 8 }) + group(symbol(sheet, id), { x: x + 11, y: y + 11, scale: 0.29 });
  return rimmed(sheet, cell(8, 48, 'heart') + cell(108, 48, 'star8') + cell(8, 148, 'clover') + cell(108, 148, 'crown'), 6) + group(pencil(sheet, 40), { x: 92, y: -6, scale: 0.72 });
};

const campaignEditor = (sheet) => group(map(sheet), { x: -6, y: 26, scale: 0.88 }) + group(pencil(sheet, 40), { x: 92, y: -6, scale: 0.72 });

/** A written scroll with a heart. */
const credits = (sheet) =>
  rimmed(
    sheet,
    paper(sheet, 'M52 30H204V214H52Z', { colour: '#f3e2b4', bevel: 5, grain: 0.05 }) + paper(sheet, roundRect(30, 12, 196, 34, 17) + roundRect(30, 210, 196, 34, 17), { colour: '#dcb978', bevel: 10, grain: 0.05 }) +
      jewel(sheet, 'M128 132C96 112 80 94 80 78C80 50 118 48 128 72C138 48 176 50 176 78C176 94 160 112 128 132Z', { colour: '#f0304c', bevel: 13 }) +
      path('M78 158H178M92 184H164', 'none', { stroke: '#8a6234', width: 11 }),
    6,
  );

// ---------------------------------------------------------------------------------------------- tools and charms

const SHIELD = 'M128 8C164 26 200 32 234 32C240 128 212 204 128 250C44 204 16 128 22 32C56 32 92 26 128 8Z';

/** @param {Sheet} sheet @param {{ colour?: string, trim?: string, sign?: (sheet: Sheet) => string, size?: number }} [options] sign: what it shows */
const shield = (sheet, { colour = '#2368e8', trim = METALS.silver, sign, size = 150 } = {}) =>
  rimmed(sheet, metal(sheet, SHIELD, { colour: trim, bevel: 11 }) + spin(jewel(sheet, SHIELD, { colour, bevel: 18, shine: 0.6 }), 0, 0.8, C, 122) + (sign ? put(sheet, sign, { x: C, y: 118, size }) : ''), 5);

/** @param {Sheet} sheet @param {{ colour?: string }} [options] */
function eye(sheet, { colour = '#22b8e8' } = {}) {
  const lid = 'M6 128C44 66 88 44 128 44S212 66 250 128C212 190 168 212 128 212S44 190 6 128Z';
  return rimmed(
    sheet,
    metal(sheet, lid, { colour: GOLD, bevel: 10 }) +
      group(path('M26 128C56 80 94 62 128 62S200 80 230 128C200 176 162 194 128 194S56 176 26 128Z', sheet.radial(['#ffffff', '#f4f0ff', '#a99fd0']), { filter: innerShadow(sheet, { distance: 6, soft: 5, opacity: 0.55 }) })) +
      jewel(sheet, circle(C, C, 58), { colour, bevel: 26, shine: 0 }) + path(circle(C, C, 27), '#0d0722') + path(circle(106, 104, 14), '#ffffff') + path(circle(146, 152, 6), '#ffffff', { opacity: 0.7 }),
    5,
  );
}

/** @param {Sheet} sheet @param {{ colour?: string, text?: string }} [options] text: on its face, instead of hands */
function clock(sheet, { colour = GOLD, text } = {}) {
  const ticks = corners(C, 142, 12, 74).map(([x, y], i) => path(circle(x, y, i % 3 ? 3.5 : 6), '#4a3a78'));
  return rimmed(
    sheet,
    metal(sheet, roundRect(112, 14, 32, 32, 6), { colour: shade(colour, -0.06), bevel: 6 }) + metal(sheet, roundRect(98, 4, 60, 24, 11), { colour, bevel: 7 }) +
      spin(metal(sheet, roundRect(112, 22, 32, 24, 8), { colour, bevel: 6 }), 42, 1, C, 142) +
      metal(sheet, circle(C, 142, 106), { colour, bevel: 13 }) +
      path(circle(C, 142, 86), sheet.radial(['#ffffff', '#f6f0ff', '#c4b6ea'], { cx: 0.42, cy: 0.4, r: 0.7 }), { filter: innerShadow(sheet, { distance: 6, soft: 5, opacity: 0.5 }) }) +
      (text
        ? path(lettering(text, { font: 'nunito-900', size: 84, x: C - 4, y: 171, align: 'middle', tracking: -2 }).d, '#d5162f')
        : ticks.join('') + path('M128 142V84', 'none', { stroke: EDGE, width: 13 }) + path('M128 142L166 164', 'none', { stroke: '#e0163f', width: 11 }) + path(circle(C, 142, 11), EDGE)) +
      reflect(sheet, circle(C, 142, 86), { inset: 6, strength: 0.6, reach: 0.3 }),
    5,
  );
}

/** A seer's ball; what it shows is drawn small into it. @param {Sheet} sheet @param {{ shows?: (sheet: Sheet) => string }} [options] */
function crystalBall(sheet, { shows = (s) => symbol(s, 'diamond') } = {}) {
  const ball = circle(C, 108, 98);
  return rimmed(
    sheet,
    metal(sheet, 'M66 184C92 206 164 206 190 184L214 232C216 246 204 250 190 250H66C52 250 40 246 42 232Z', { colour: GOLD, bevel: 11 }) +
      path(ball, sheet.radial(['#ffc8ff', '#c85cff', '#6420c8', '#2a0b78'], { cx: 0.5, cy: 0.56, r: 0.56 })) +
      path(circle(C, 122, 64, 54), sheet.radial([[0, '#ffffff', 0.9], [1, '#ffffff', 0]])) +
      put(sheet, shows, { x: C, y: 116, size: 104 }) + glass(sheet, ball, { colour: '#f3c8ff', tint: 0.18, rim: 5 }) + gleam(sheet, ball, { inset: 14, width: 14 }),
    5,
  );
}

/** A die from a corner. @param {Sheet} sheet @param {{ colour?: string }} [options] */
function die(sheet, { colour = '#e8243f' } = {}) {
  const t = tones(colour);
  const pip = (x, y, rx, ry, turn) => group(path(circle(0, 0, rx, ry), '#fffdf4'), { x, y, turn });
  const all = softPolygon([[128, 8], [236, 66], [236, 186], [128, 248], [20, 186], [20, 66]], 16);
  return rimmed(
    sheet,
    group(
      path(polygon([[128, 0], [246, 62], [128, 126], [10, 62]]), sheet.linear([t.glow, t.light])) + path(polygon([[10, 62], [128, 126], [128, 256], [10, 192]]), sheet.linear([colour, shade(colour, -0.04)], { angle: 90 })) + path(polygon([[246, 62], [128, 126], [128, 256], [246, 192]]), sheet.linear([t.dark, t.deep], { angle: 90 })) +
        path('M20 66L128 126L236 66M128 126V248', 'none', { stroke: t.glow, width: 6, opacity: 0.8 }),
      { clip: sheet.clip(all) },
    ) +
      pip(128, 66, 20, 12, 0) + pip(54, 112, 11, 15, -16) + pip(96, 196, 11, 15, -16) + pip(75, 154, 11, 15, -16) + pip(162, 202, 11, 15, 16) + pip(204, 116, 11, 15, 16),
    5,
  );
}

/** @param {Sheet} sheet @param {{ colour?: string }} [options] */
const key = (sheet, { colour = GOLD } = {}) =>
  spin(
    rimmed(
      sheet,
      metal(sheet, 'M114 104H142V244H114Z', { colour, bevel: 8, angle: 0 }) + metal(sheet, softPolygon([[140, 176], [186, 176], [186, 198], [166, 198], [166, 212], [186, 212], [186, 238], [140, 238]], 4), { colour, bevel: 7 }) +
        metal(sheet, `${circle(C, 62, 56)}${circle(92, 62, 12)}${circle(164, 62, 12)}`, { colour, bevel: 10, rule: 'evenodd' }) + metal(sheet, roundRect(100, 108, 56, 18, 9), { colour, bevel: 6 }) + gemstone(sheet, C, 62, 21, '#22cfe1', shade(colour, 0.04)),
      5,
    ),
    32,
  );

/** @param {Sheet} sheet @param {{ colour?: string }} [options] */
const padlock = (sheet, { colour = GOLD } = {}) =>
  rimmed(
    sheet,
    metal(sheet, 'M58 126V84C58 -14 198 -14 198 84V126H166V84C166 28 90 28 90 84V126Z', { colour: METALS.silver, bevel: 10, angle: 0 }) +
      metal(sheet, roundRect(28, 110, 200, 138, 26), { colour, bevel: 15, height: 0.9 }) + path(`${circle(C, 166, 21)}M118 176L110 218H146L138 176Z`, EDGE) + rivet(sheet, 52, 134, 7, colour) + rivet(sheet, 204, 134, 7, colour) + rivet(sheet, 52, 224, 7, colour) + rivet(sheet, 204, 224, 7, colour),
    5,
  );

/** @param {Sheet} sheet @param {{ shows?: (sheet: Sheet) => string }} [options] what lies beneath the lens */
function magnifier(sheet, { shows } = {}) {
  const lens = circle(104, 104, 76);
  return rimmed(
    sheet,
    group(wood(sheet, roundRect(-18, 92, 36, 96, 15), { colour: '#b0562a', bevel: 9, grain: 0.15 }) + metal(sheet, roundRect(-15, 80, 30, 26, 5), { colour: GOLD, bevel: 6 }), { x: 104, y: 104, turn: -45 }) +
      path(lens, sheet.radial(['#f2fdff', '#a4e2f7', '#4ba6d8'])) + (shows ? group(put(sheet, shows, { x: 104, y: 104, size: 116 }), { clip: sheet.clip(lens) }) : '') +
      glass(sheet, lens, { tint: 0.1, rim: 3 }) + metal(sheet, ring(104, 104, 96, 76), { colour: GOLD, bevel: 9 }) + gleam(sheet, lens, { inset: 9, width: 10, strength: 0.8 }),
    5,
  );
}

/** A lady's mirror with a light in it. */
function mirror(sheet) {
  const face = circle(C, 100, 66, 70);
  return rimmed(
    sheet,
    metal(sheet, 'M112 166H144L150 226C150 254 106 254 106 226Z', { colour: GOLD, bevel: 9, angle: 0 }) +
      metal(sheet, circle(C, 100, 90, 94), { colour: GOLD, bevel: 12 }) +
      path(face, sheet.linear(['#f4feff', '#8fd8fa', '#3c8de0', '#9fe8ff'])) +
      group(path('M40 120L130 0H160L60 150ZM92 170L200 30H214L110 184Z', '#ffffff', { opacity: 0.7 }), { clip: sheet.clip(face) }) +
      corners(C, 100, 4, 79, 0).map(([x, y], i) => gemstone(sheet, x, y + (i === 1 ? 3 : i === 3 ? -3 : 0), 8, i % 2 ? '#e31b3d' : '#a12bd4', GOLD)).join(''),
    5,
  );
}

/** Lightning. @param {Sheet} sheet @param {{ colour?: string }} [options] */
const bolt = (sheet, { colour = '#ffd21f' } = {}) => rimmed(sheet, jewel(sheet, softPolygon([[150, 4], [46, 146], [116, 146], [84, 252], [214, 98], [142, 98], [186, 4]], 6), { colour, bevel: 14 }), 5);

/** A feathered wing that spreads to the right from x 0. */
export function wing(sheet, { colour = '#f4f6ff', accent = '#a9b8ea', scale = 1 } = {}) {
  const feathers = [[0, 178, 26], [14, 168, 27], [29, 148, 27], [45, 122, 26], [62, 94, 24]].map(([turn, length, w]) =>
    group(body(sheet, `M0 ${-w * 0.5}C${length * 0.4} ${-w} ${length * 0.85} ${-w * 0.9} ${length} 0C${length * 0.8} ${w * 0.9} ${length * 0.4} ${w * 0.8} 0 ${w * 0.5}Z`, { colour: mix(colour, accent, turn / 90), bevel: 8 }), { turn: turn - 34 }));
  return group(feathers.reverse().join('') + jewel(sheet, smooth([[-10, -16], [34, -44], [74, -46], [84, -26], [58, 4], [22, 34], [-8, 26]]), { colour, bevel: 14, shine: 0.4 }), { scale });
}

/** A spread pair of wings behind a thing whose middle is the box's. */
const wings = (sheet, options) => rimmed(sheet, group(wing(sheet, options), { x: 150, y: 128, scale: 0.62 }) + group(wing(sheet, options), { x: 106, y: 128, scale: [-0.62, 0.62] }), 4);

/** A round cap on a stalk, with eyes that turn. */
const mushroom = (sheet) => {
  const cap = 'M14 132C14 60 66 14 128 14S242 60 242 132C242 156 188 164 128 164S14 156 14 132Z';
  const whirl = (x, y, r, way) => {
    const points = Array.from({ length: 40 }, (_, i) => { const a = way * i * 0.42; const k = (r * i) / 40; return `${(x + k * Math.cos(a)).toFixed(1)} ${(y + k * Math.sin(a)).toFixed(1)}`; });
    return path(circle(x, y, r + 7), '#fffdf2') + path(`M${points.join('L')}`, 'none', { stroke: '#5a12b8', width: 6 });
  };
  return rimmed(
    sheet,
    bone(sheet, 'M92 140H164C160 182 172 214 184 238C160 252 96 252 72 238C84 214 96 182 92 140Z', { colour: '#ffedc9', bevel: 13, grain: 0 }) +
      jewel(sheet, cap, { colour: '#e822a4', bevel: 26 }) +
      [[128, 46, 17], [30, 122, 13], [226, 122, 13]].map(([x, y, r]) => path(circle(x, y, r, r * 0.85), '#ffe45a')).join('') + whirl(82, 98, 27, 1) + whirl(174, 98, 27, -1) +
      path('M104 192C116 204 140 204 152 192', 'none', { stroke: '#7a3a1c', width: 8 }),
    5,
  );
};

/** A ball with spikes on a chain. */
function flail(sheet) {
  const [cx, cy, r] = [92, 164, 58];
  const spikes = corners(cx, cy, 10, 1, -80).map(([x, y]) => {
    const [ux, uy] = [x - cx, y - cy];
    return metal(sheet, polygon([[cx + ux * 84, cy + uy * 84], [cx + ux * 48 - uy * 16, cy + uy * 48 + ux * 16], [cx + ux * 48 + uy * 16, cy + uy * 48 - ux * 16]]), { colour: '#dbe6f2', bevel: 5 });
  });
  const links = [[124, 98], [136, 78], [150, 60], [168, 48]].map(([x, y]) => metal(sheet, ring(x, y, 15, 7), { colour: METALS.silver, bevel: 4 }));
  return rimmed(
    sheet,
    group(wood(sheet, roundRect(-13, -14, 26, 176, 10), { colour: '#a3562a', bevel: 7, grain: 0.2 }) + metal(sheet, roundRect(-17, -18, 34, 28, 8) + roundRect(-17, 134, 34, 28, 8), { colour: GOLD, bevel: 6 }), { x: 186, y: 46, turn: -12 }) +
      links.join('') + spikes.join('') + jewel(sheet, circle(cx, cy, r), { colour: '#c3173a', bevel: 26 }) + metal(sheet, spinBand(cx, cy, r), { colour: GOLD, bevel: 5 }),
    5,
  );
}
const spinBand = (x, y, r) => `M${x - r} ${y - 8}Q${x} ${y + 22} ${x + r} ${y - 8}V${y + 10}Q${x} ${y + 40} ${x - r} ${y + 10}Z`;

/** A spanner, its jaw up. */
const wrench = (sheet) =>
  rimmed(
    sheet,
    metal(sheet, 'M92 8L92 62L128 82L164 62V8C204 26 216 78 186 112C176 122 166 128 156 132V206C156 250 100 250 100 206V132C90 128 80 122 70 112C40 78 52 26 92 8Z', { colour: '#c9d6e6', bevel: 12 }) +
      path(roundRect(116, 144, 24, 66, 12), '#7d90ab', { filter: innerShadow(sheet, { distance: 3, soft: 3 }) }),
    5,
  );

/** The claw of a fairground machine. @param {Sheet} sheet @param {{ holds?: (sheet: Sheet) => string }} [options] */
function claw(sheet, { holds } = {}) {
  const prong = /** @type {[number, number][]} */ ([[146, 72], [204, 88], [222, 146], [196, 196], [166, 214]]);
  const left = /** @type {[number, number][]} */ (prong.map(([x, y]) => [256 - x, y]));
  return (
    rimmed(sheet, metal(sheet, roundRect(118, -30, 20, 80, 4), { colour: METALS.silver, bevel: 5, angle: 0 }), 5) +
    (holds ? put(sheet, holds, { x: C, y: 168, size: 142 }) : '') +
    rimmed(
      sheet,
      [prong, left].map((l) => metal(sheet, tube(l, [12, 14, 13, 11, 4]), { colour: '#c9d6e6', bevel: 9 })).join('') +
        metal(sheet, 'M80 76C80 36 104 26 128 26S176 36 176 76C160 92 96 92 80 76Z', { colour: '#e8243f', bevel: 12 }) + metal(sheet, roundRect(76, 66, 104, 22, 11), { colour: GOLD, bevel: 7 }) + [[204, 88], [52, 88]].map(([x, y]) => rivet(sheet, x, y, 9, GOLD)).join(''),
      5,
    )
  );
}

/** An owl that misses nothing. */
function owl(sheet) {
  const brown = '#8a4a2a';
  const eyeOf = (x) => metal(sheet, circle(x, 100, 44), { colour: GOLD, bevel: 8 }) + path(circle(x, 100, 33), sheet.radial(['#fffbd0', '#ffe45a', '#ff9a12'])) + path(circle(x, 100, 19), '#140824') + path(circle(x - 8, 91, 7), '#ffffff');
  const breast = [[128, 176], [100, 176], [156, 176], [114, 200], [142, 200], [128, 222]].map(([x, y]) => path(`M${x - 12} ${y - 8}Q${x} ${y + 16} ${x + 12} ${y - 8}`, 'none', { stroke: '#a8622c', width: 6 }));
  return rimmed(
    sheet,
    jewel(sheet, smooth(sym([[128, 42], [168, 30], [214, 6], [214, 68], [222, 130], [206, 214], [164, 248], [128, 250]]), 0.85), { colour: brown, bevel: 26, shine: 0.4 }) +
      path(smooth(sym([[128, 136], [170, 148], [174, 200], [150, 236], [128, 240]])), sheet.linear(['#ffe9bf', '#e0ab68'], { angle: 80 })) + breast.join('') +
      jewel(sheet, smooth([[216, 112], [238, 156], [218, 218], [188, 232], [192, 170]]) + smooth(flip([[216, 112], [238, 156], [218, 218], [188, 232], [192, 170]])), { colour: shade(brown, -0.06), bevel: 14, shine: 0.4 }) +
      eyeOf(84) + eyeOf(172) + jewel(sheet, 'M110 112H146L128 152Z', { colour: '#ff9a1f', bevel: 9 }),
    5,
  );
}

/** A bull's head from the front. @param {Sheet} sheet @param {{ colour?: string, eyes?: string }} [options] */
function bull(sheet, { colour = '#a3402a', eyes = '#ffd23a' } = {}) {
  const horn = [[164, 74], [206, 70], [222, 34], [214, 6], [248, 34], [250, 82], [220, 112], [176, 112]];
  const ear = [[176, 100], [222, 112], [234, 138], [198, 140], [172, 124]];
  const eyeAt = (side) => path(polygon([[146, 118], [184, 100], [180, 126], [156, 132]].map(([x, y]) => [side > 0 ? x : 256 - x, y])), eyes, { filter: glow(sheet, '#ff6a1f', 4) });
  const dark = tones(colour).deep;
  return rimmed(
    sheet,
    [ear, flip(ear)].map((p) => jewel(sheet, smooth(p), { colour: shade(colour, -0.05), bevel: 10, shine: 0.3 })).join('') +
      [horn, flip(horn)].map((p) => bone(sheet, smooth(p, 0.9), { colour: '#fff0cf', bevel: 12, grain: 0 })).join('') +
      jewel(sheet, smooth(sym([[128, 56], [172, 66], [190, 104], [176, 154], [166, 196], [128, 214]]), 0.9), { colour, bevel: 24, shine: 0.4 }) +
      path(smooth(sym([[128, 48], [150, 54], [152, 84], [128, 108]])), dark) +
      jewel(sheet, smooth(sym([[128, 168], [166, 170], [184, 200], [164, 236], [128, 244]])), { colour: mix(colour, '#ffd9c0', 0.5), bevel: 16, shine: 0.4 }) +
      path(circle(106, 200, 10, 13) + circle(150, 200, 10, 13), dark) + eyeAt(1) + eyeAt(-1) + metal(sheet, ring(C, 226, 25, 16), { colour: GOLD, bevel: 5 }),
    5,
  );
}

/** A thing that sinks slowly under a canopy. @param {Sheet} sheet @param {{ holds?: (sheet: Sheet) => string }} [options] */
function parachute(sheet, { holds = (s) => symbol(s, 'square') } = {}) {
  const dome = 'M10 118C10 50 62 8 128 8S246 50 246 118Q226 96 207 118Q180 94 154 118Q128 94 102 118Q76 94 49 118Q30 96 10 118Z';
  return rimmed(
    sheet,
    path('M12 116L100 196M50 116L112 190M206 116L144 190M244 116L156 196', 'none', { stroke: '#f4e6c8', width: 6 }) +
      jewel(sheet, dome, { colour: '#ff4d5e', bevel: 20, shine: 0.5 }) +
      group(path('M102 118C84 60 104 20 128 8C152 20 172 60 154 118ZM10 118C10 50 62 8 128 8C74 22 44 70 49 118ZM246 118C246 50 194 8 128 8C182 22 212 70 207 118Z', '#fff4dc', { opacity: 0.92 }), { clip: sheet.clip(dome) }) + gleam(sheet, dome, { inset: 10, width: 9, strength: 0.5 }) +
      put(sheet, holds, { x: C, y: 206, size: 92 }),
    5,
  );
}

/** A playing card with a sign. @param {Sheet} sheet @param {{ colour?: string, sign?: (sheet: Sheet) => string }} [options] */
function card(sheet, { colour = '#7a3ff0', sign = (s) => symbol(s, 'star5', '#ffd23a') } = {}) {
  const t = tones(colour);
  return rimmed(
    sheet,
    metal(sheet, roundRect(44, 8, 168, 240, 20), { colour: GOLD, bevel: 8 }) + path(roundRect(58, 22, 140, 212, 11), sheet.radial([t.glow, colour, t.deep], { cy: 0.42, r: 0.75 })) +
      path(roundRect(70, 176, 116, 44, 8), t.deep, { opacity: 0.65 }) + path('M84 190H172M96 206H160', 'none', { stroke: t.pale, width: 7, opacity: 0.75 }) + put(sheet, sign, { x: C, y: 104, size: 112 }),
    5,
  );
}

/** Cards like a hand of them. @param {Sheet} sheet @param {{ colours: string[] }} options */
function hand(sheet, { colours }) {
  const signs = ['heart', 'clover', 'drop', 'crown'];
  const n = colours.length;
  return colours
    .map((colour, i) => {
      const at = i - (n - 1) / 2;
      return spin(card(sheet, { colour, sign: (s) => symbol(s, signs[i % 4]) }), at * 18, 0.62, C + at * 42, 126 + at * at * 12);
    })
    .join('');
}

/** A board with blocks on it. @param {Sheet} sheet @param {{ colour?: string, ids?: string[] }} [options] ids: from the lower left, three a row */
function board(sheet, { colour = '#2f6fe8', ids = ['heart', 'star8', 'clover', 'crown', 'drop', 'octagon'] } = {}) {
  const cells = ids.map((id, i) => group(symbol(sheet, id), { x: 60 + (i % 3) * 48, y: 178 - Math.floor(i / 3) * 48, scale: 0.17 }));
  return rimmed(sheet, metal(sheet, roundRect(38, 6, 180, 244, 18), { colour, bevel: 10 }) + path(roundRect(54, 22, 148, 212, 8), sheet.linear(['#201648', '#0f0a28'], { angle: 90 }), { filter: innerShadow(sheet, { distance: 5, soft: 4 }) }) + cells.join(''), 5);
}

/** A slot machine. */
function machine(sheet) {
  const window = (x, id) => path(roundRect(x, 90, 54, 76, 7), sheet.linear(['#b9a8ec', '#ffffff', '#b9a8ec'], { angle: 90 }), { filter: innerShadow(sheet, { distance: 3, soft: 3 }) }) + group(symbol(sheet, id), { x: x + 5, y: 106, scale: 0.172 });
  return rimmed(
    sheet,
    metal(sheet, 'M218 150H236V70H246V160C246 168 240 172 232 172H218Z', { colour: METALS.silver, bevel: 5 }) + jewel(sheet, circle(240, 56, 16), { colour: '#ff2d4e', bevel: 10 }) +
      metal(sheet, 'M12 100C12 66 40 60 72 56C84 4 148 4 160 56C192 60 222 66 222 100V232C222 244 214 250 202 250H32C20 250 12 244 12 232Z', { colour: GOLD, bevel: 11 }) +
      body(sheet, roundRect(24, 78, 186, 100, 13), { colour: '#6a2bd0', bevel: 6 }) + window(30, 'crown') + window(90, 'crown') + window(150, 'crown') +
      jewel(sheet, star(116, 44, 5, 24, 11), { colour: '#ff2d4e', bevel: 6 }) + path(roundRect(44, 194, 146, 36, 9), '#3a1078', { filter: innerShadow(sheet, { distance: 3, soft: 3 }) }) + [66, 92, 117, 142, 168].map((x) => path(circle(x, 212, 6), '#ffe9a0')).join(''),
    5,
  );
}

/** A snail that carries whatever it is given. @param {Sheet} sheet @param {{ shell: (sheet: Sheet) => string }} options */
const snail = (sheet, { shell }) => {
  const skin = '#7fc93a';
  return rimmed(
    sheet,
    path('M44 150C36 118 24 102 18 90M66 148C68 116 70 104 66 84', 'none', { stroke: skin, width: 13 }) + [[17, 82], [66, 76]].map(([x, y]) => path(circle(x, y, 15), '#ffffff') + path(circle(x - 4, y + 2, 7), EDGE)).join('') +
      jewel(sheet, 'M22 168C22 136 84 128 92 168C96 196 112 206 140 206H216C236 206 250 222 250 240C190 250 100 252 72 246C40 240 22 204 22 168Z', { colour: skin, bevel: 18, shine: 0.6 }) + path('M34 190C44 200 58 200 66 192', 'none', { stroke: '#2c5a12', width: 6 }),
    5,
  ) + put(sheet, shell, { x: 160, y: 116, size: 188 });
};

// ---------------------------------------------------------------------------------------------- worlds

function oak(sheet) {
  const green = '#3fae3a';
  const puff = smooth([[128, 8], [176, 18], [206, 48], [238, 74], [236, 118], [204, 146], [160, 152], [128, 160], [92, 152], [50, 146], [20, 116], [22, 72], [52, 46], [82, 18]]);
  return rimmed(sheet, wood(sheet, 'M104 130H152C150 180 160 214 194 242C166 238 150 244 128 248C106 244 90 238 62 242C96 214 106 180 104 130Z', { colour: '#9a5f2c', bevel: 11, grain: 0.25, frequency: [0.08, 0.01] }) + jewel(sheet, puff, { colour: green, bevel: 34, shine: 0.5 }) + [[74, 74], [150, 54], [196, 102], [112, 116]].map(([x, y], i) => jewel(sheet, circle(x, y, 13), { colour: ['#ff3d55', '#ffd23a', '#ff3d55', '#ffd23a'][i], bevel: 8 })).join(''), 5);
}

const pyramid = (sheet) =>
  rimmed(
    sheet,
    path(circle(186, 70, 50), sheet.radial(['#fffbd0', '#ffd23a', '#ff9a1f'])) +
      path('M108 40L10 232H138Z', sheet.linear(['#ffe3a0', '#e8b258'], { angle: 80 })) + path('M108 40L138 232H246Z', sheet.linear(['#c98a3a', '#8f5420'], { angle: 80 })) +
      path('M84 88L124 90L158 88M60 136L130 140L190 136M36 184L135 190L218 184', 'none', { stroke: '#8f5420', width: 5, opacity: 0.6 }) + path('M108 40L88 80L113 82L132 78Z', '#fff8d0'),
    5,
  );

const snowflake = (sheet, { colour = '#9fe6ff' } = {}) => {
  const arm = [0, 60, 120, 180, 240, 300].map((a) => group('<path d="M0 0V-112M0 -62L-30 -90M0 -62L30 -90M0 -34L-22 -54M0 -34L22 -54"/>', { x: C, y: C, turn: a })).join('');
  return rimmed(sheet, `<g fill="none" stroke="${tones(colour).dark}" stroke-width="24" stroke-linecap="round">${arm}</g><g fill="none" stroke="#f4fdff" stroke-width="13" stroke-linecap="round">${arm}</g>` + facets(sheet, corners(C, C, 6, 30), { colour: '#4fc3ff', width: 10 }), 5);
};

function shell(sheet) {
  const d = smooth([[128, 244], [94, 226], [30, 182], [10, 122], [30, 62], [78, 24], [128, 12], [178, 24], [226, 62], [246, 122], [226, 182], [162, 226]], 0.9);
  return rimmed(
    sheet,
    jewel(sheet, d, { colour: '#ff7a9e', bevel: 24 }) + group(path([24, 62, 106, 150, 194, 232].map((x, i) => `M128 236Q${(x + 128) / 2} 130 ${x} ${[90, 34, 8, 8, 34, 90][i]}`).join(''), 'none', { stroke: '#b8235e', width: 7, opacity: 0.75 }), { clip: sheet.clip(d) }) +
      jewel(sheet, circle(C, 206, 36), { colour: '#e8f4ff', bevel: 20 }),
    5,
  );
}

function volcano(sheet) {
  const hill = 'M90 78H168L246 236C180 250 76 250 10 236Z';
  return rimmed(
    sheet,
    jewel(sheet, 'M84 92C66 70 62 44 44 30C72 30 88 40 98 54C104 34 112 16 132 2C138 20 148 32 156 50C168 34 186 28 208 30C190 46 186 72 172 92Z', { colour: '#ff6a14', bevel: 14, shine: 0.4 }) + path('M100 90C92 72 100 62 110 66C114 50 122 44 130 36C134 50 144 56 146 68C156 62 162 74 156 90Z', '#ffe45a') +
      stone(sheet, hill, { colour: '#6b3b46', bevel: 14, grain: 0.35 }) +
      group(path('M88 76H170C172 104 178 120 196 142C186 150 178 142 168 128C160 160 166 184 176 212C162 222 152 206 146 180C140 150 132 132 122 128C112 146 110 172 96 180C88 174 92 150 96 128C84 140 74 146 66 140C80 120 88 100 88 76Z', sheet.linear(['#fff07a', '#ffab1f', '#f2330f'], { angle: 90 }), { filter: glow(sheet, '#ff5a12', 5) }), { clip: sheet.clip(hill) }),
    5,
  );
}

const temple = (sheet) =>
  rimmed(
    sheet,
    [34, 87, 141, 194].map((x) => stone(sheet, roundRect(x, 92, 28, 116, 5), { colour: '#d8c9a6', bevel: 8, grain: 0.12 })).join('') + path('M62 92H87V208H62ZM115 92H141V208H115ZM169 92H194V208H169Z', '#2b4a3c') +
      stone(sheet, 'M128 14L244 78V98H12V78Z', { colour: '#e6d7b0', bevel: 9, grain: 0.14 }) + gemstone(sheet, C, 66, 14, '#00a85a') + stone(sheet, roundRect(20, 204, 216, 20, 4) + roundRect(8, 224, 240, 22, 5), { colour: '#cbb98f', bevel: 7, grain: 0.14 }) +
      group(path('M20 98C34 120 26 140 40 160M226 98C220 116 232 130 222 146', 'none', { stroke: '#4fb33a', width: 11 })),
    5,
  );

const cogs = (sheet) =>
  rimmed(sheet, metal(sheet, cog(98, 150, 10, 72, 20) + circle(98, 150, 24), { colour: '#d99a2e', bevel: 9, rule: 'evenodd' }) + metal(sheet, cog(188, 68, 8, 44, 16) + circle(188, 68, 14), { colour: '#c8643c', bevel: 7, rule: 'evenodd' }) + path(circle(98, 150, 44), 'none', { stroke: '#7c4a14', width: 6, opacity: 0.6 }) + corners(98, 150, 5, 48).map(([x, y]) => rivet(sheet, x, y, 6, '#ffd98a')).join(''), 5);

/** A planet of crystal with its ring. @param {Sheet} sheet @param {{ colour?: string }} [options] */
const planet = (sheet, { colour = '#8f3df0' } = {}) => {
  const ball = circle(C, C, 78);
  const band = (d) => path(d, 'none', { stroke: '#ffb04a', width: 20, cap: 'butt' }) + path(d, 'none', { stroke: '#ffe9a8', width: 7, cap: 'butt' });
  return rimmed(sheet, group(band('M-122 0A122 34 0 0 1 122 0'), { x: C, y: C, turn: -22 }) + jewel(sheet, ball, { colour, bevel: 30 }) + group(group(path('M-90 -34Q0 -10 90 -34V-18Q0 8 -90 -18ZM-90 30Q0 52 90 30V40Q0 66 -90 40Z', '#ffb0ff', { opacity: 0.5 }), { x: C, y: C, turn: -22 }), { clip: sheet.clip(ball) }) + group(band('M-122 0A122 34 0 0 0 122 0'), { x: C, y: C, turn: -22 }) + sparkle(38, 40, 22) + sparkle(216, 214, 17), 5);
};

/** A flame as a sign. */
const fire = (sheet) => rimmed(sheet, jewel(sheet, 'M128 250C62 250 26 206 34 152C40 116 66 104 70 66C92 80 100 96 102 116C118 88 122 44 104 6C168 30 178 78 176 112C186 104 190 92 188 78C218 104 226 132 224 160C222 212 188 250 128 250Z', { colour: '#ff5a1f', bevel: 22 }) + path('M128 240C92 240 76 210 86 182C94 160 116 152 122 118C148 138 152 158 150 174C158 170 162 162 162 154C182 188 170 240 128 240Z', sheet.linear(['#ffd23a', '#fff6b0'], { angle: 90 })), 5);

/** A flag on its staff. @param {Sheet} sheet @param {{ colour?: string }} [options] */
const flag = (sheet, { colour = '#f0263f' } = {}) => rimmed(sheet, jewel(sheet, 'M70 26C110 6 142 54 234 28C214 60 214 90 234 130C150 154 112 108 70 130Z', { colour, bevel: 16, shine: 0.5 }) + metal(sheet, roundRect(50, 14, 20, 236, 8), { colour: '#c98a4a', bevel: 6, angle: 0 }) + metal(sheet, circle(60, 18, 16), { colour: GOLD, bevel: 8 }), 5);

/** A cracked globe of night that swallows light. */
const hole = (sheet) =>
  rimmed(
    sheet,
    path(circle(C, C, 120), sheet.radial([[0, '#08021a'], [0.42, '#08021a'], [0.5, '#fff3c0'], [0.58, '#ff9a2e'], [0.74, '#c41e8c'], [0.92, '#3b0f8f'], [1, '#1c0850']])) +
      group([0, 72, 144, 216, 288].map((a) => group(path('M60 0C92 6 112 34 110 66C98 38 84 22 58 14Z', '#ffd9ff', { opacity: 0.75 }), { turn: a })), { x: C, y: C }) + path(circle(C, C, 52), '#05010f') + path(circle(C, C, 54), 'none', { stroke: '#fffbe0', width: 5 }),
    4,
  );

/** A blocky heart of old pictures. */
const pixelHeart = (sheet) => {
  const rows = ['.##.##.', '#######', '#######', '.#####.', '..###..', '...#...'];
  const cells = rows.flatMap((row, y) => [...row].flatMap((c, x) => (c === '#' ? [roundRect(9 + x * 34, 24 + y * 34, 34.5, 34.5)] : []))).join('');
  return rimmed(sheet, path(cells, sheet.linear(['#ff6d7d', '#e01240'], { angle: 80 })) + path(roundRect(43, 58, 34, 34), '#ffffff') + path('M179 92h68v34h-34v34h-34v34h-34v-34h34v-34h0Z', '#8f0a34', { opacity: 0.4 }), 5);
};

export const emblems = {
  play, back, arrow: arrowSign, swap, map, target, sword, swords, together, globe, joystick, backpack, medal, trophy, settings, pencil, levelEditor, campaignEditor, credits,
  shield, eye, clock, crystalBall, die, key, padlock, magnifier, mirror, bolt, wings, mushroom, flail, wrench, claw, owl, bull, parachute, card, hand, board, machine, snail,
  oak, pyramid, snowflake, shell, volcano, temple, cogs, planet, fire, flag, hole, pixelHeart,
};
