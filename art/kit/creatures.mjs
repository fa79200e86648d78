/**
 * The ten legendary creatures as busts of 256 × 256 that look out of the picture, each with a firm dark line:
 *
 *   put(sheet, creatures.kraken, { x: 256, y: 250, size: 380 })
 */
import { mix, shade, tones } from './colour.mjs';
import { EDGE, emblems, rimmed } from './emblems.mjs';
import { glow, innerShadow } from './light.mjs';
import { bone, jewel, METALS, metal, stone, wood } from './materials.mjs';
import { gemstone, leaf, rivet, sparkle } from './motifs.mjs';
import { along, flip, put, sym, tube, turned } from './place.mjs';
import { circle, cog, crack, polygon, roundRect, smooth, softPolygon } from './shapes.mjs';
import { group, path } from './svg.mjs';

/** @typedef {import('./svg.mjs').Sheet} Sheet */
/** @typedef {[number, number][]} Points */

const C = 128;
const GOLD = '#f2b21c';

/** Both halves of a pair: an outline and its mirror image. @param {Points} points @param {(d: Points) => string} draw */
const both = (points, draw) => draw(points) + draw(flip(points));
/** The same for lines, which keep their direction. @param {Points} line */
const pair = (line, draw) => draw(line, 1) + draw(/** @type {Points} */ (line.map(([x, y]) => [256 - x, y])), -1);

/** A slanted eye that burns; the point is its middle on the right side. */
const glare = (sheet, x, y, w, h, colour, slant = 0.5) =>
  both([[x - w, y + h * 0.5], [x - w * 0.1, y - h * 0.7], [x + w, y - h * slant * 2], [x + w * 0.5, y + h * 0.7], [x - w * 0.4, y + h]], (p) =>
    path(smooth(p, 0.6), sheet.radial(['#ffffff', mix(colour, '#ffffff', 0.45), colour], { r: 0.6 }), { filter: glow(sheet, colour, 6) }),
  );

function minotaur(sheet) {
  const hide = '#7c2f2c';
  const spike = (x, y) => bone(sheet, polygon([[x - 11, y + 8], [x + 11, y + 8], [x, y - 26]]), { colour: '#fff0cf', bevel: 5, grain: 0 });
  return (
    rimmed(
      sheet,
      jewel(sheet, smooth(sym([[C, 156], [186, 158], [236, 184], [256, 256], [200, 262], [C, 262]]), 0.8), { colour: hide, bevel: 26, shine: 0.2 }) +
        spike(34, 178) + spike(222, 178) + spike(62, 168) + spike(194, 168) +
        both([[178, 178], [214, 166], [250, 190], [256, 240], [222, 236], [188, 214]], (p) => metal(sheet, smooth(p), { colour: METALS.bronze, bevel: 12 })) +
        both([[182, 196], [216, 188], [246, 214]], (p) => path(`M${p.join('L')}`, 'none', { stroke: '#6b3414', width: 6 })),
      5,
    ) + put(sheet, (s) => emblems.bull(s, { colour: '#a5432f', eyes: '#ffe14a' }), { x: C, y: 116, size: 236 })
  );
}

function ent(sheet) {
  const bark = '#9b6535';
  const trunk = smooth(sym([[C, 48], [172, 54], [198, 96], [196, 160], [180, 222], [164, 262], [C, 262]]), 0.85);
  const grain = { grain: 0.4, frequency: /** @type {[number, number]} */ ([0.09, 0.012]), mottleFrequency: '0.05 0.008' };
  const leaves = (list, colour) => list.map(([x, y, l, turn], i) => leaf(sheet, x, y, l, turn, shade(colour, (i % 3) * 0.035 - 0.03))).join('');
  const crown = [];
  for (let a = -104; a <= 104; a += 13) crown.push([C + Math.sin((a * Math.PI) / 180) * 60, 92 - Math.cos((a * Math.PI) / 180) * 44, 74, a]);
  const beard = [[74, 190, 58, 200], [90, 202, 62, 190], [108, 208, 60, 184], [128, 210, 62, 180], [148, 208, 60, 176], [166, 202, 62, 170], [182, 190, 58, 160], [100, 190, 54, 190], [156, 190, 54, 170], [128, 192, 56, 180]];
  return rimmed(
    sheet,
    pair([[168, 78], [196, 46], [214, 40], [226, 8]], (l) => wood(sheet, tube(l, [15, 11, 8, 3]), { colour: bark, bevel: 7, grain: 0.2 })) + pair([[206, 42], [232, 48], [250, 30]], (l) => wood(sheet, tube(l, [8, 7, 2]), { colour: bark, bevel: 6, grain: 0.2 })) +
      leaves(crown, '#3f9c34') +
      wood(sheet, trunk, { colour: bark, bevel: 20, ...grain }) +
      leaves(crown.map(([x, y, , a]) => [C + (x - C) * 0.8, y + 16, 38, a]), '#6cc23c') +
      both([[140, 132], [158, 112], [190, 116], [184, 142], [160, 150]], (p) => path(smooth(p), '#2a1408')) + glare(sheet, 164, 132, 17, 11, '#8dff4a') +
      both([[134, 116], [164, 94], [204, 100], [198, 116], [166, 116], [142, 132]], (p) => wood(sheet, smooth(p), { colour: shade(bark, 0.05), bevel: 8, grain: 0.2 })) +
      wood(sheet, smooth(sym([[C, 118], [142, 140], [152, 170], [C, 180]])), { colour: shade(bark, 0.05), bevel: 11, grain: 0.2 }) +
      path('M92 188C108 202 148 202 164 188L156 206H100Z', '#2a1408') + leaves(beard, '#57ad38'),
    5,
  );
}

function anubis(sheet) {
  const night = '#30386b';
  const cloth = smooth(sym([[C, 48], [184, 62], [216, 128], [234, 204], [240, 262], [C, 262]]), 0.75);
  const stripes = Array.from({ length: 9 }, (_, i) => `M0 ${84 + i * 23}Q128 ${44 + i * 23} 256 ${84 + i * 23}`).join('');
  return rimmed(
    sheet,
    jewel(sheet, cloth, { colour: '#1b62e0', bevel: 20, shine: 0.3 }) + group(path(stripes, 'none', { stroke: '#ffc933', width: 10 }), { clip: sheet.clip(cloth) }) +
      both([[138, 92], [146, 40], [176, 0], [200, 46], [192, 110]], (p) => jewel(sheet, smooth(p, 0.7), { colour: night, bevel: 15, shine: 0.5 })) + both([[158, 78], [162, 48], [176, 22], [186, 56], [180, 88]], (p) => path(smooth(p, 0.7), sheet.linear(['#ffcf4a', '#d9761a'], { angle: 90 }))) +
      jewel(sheet, smooth(sym([[C, 66], [172, 78], [190, 116], [164, 152], [156, 198], [C, 222]]), 0.8), { colour: night, bevel: 24, shine: 0.5 }) +
      both([[134, 122], [158, 104], [196, 104], [176, 130], [152, 136]], (p) => path(smooth(p, 0.7), '#0a0a22') + path(smooth(p, 0.7), 'none', { stroke: GOLD, width: 5 })) + glare(sheet, 162, 119, 15, 8, '#ffb82e') +
      path(smooth(sym([[C, 186], [148, 188], [146, 204], [C, 216]])), '#0a0a22') + path('M128 214V226M104 230C116 240 140 240 152 230', 'none', { stroke: '#0a0a22', width: 6 }) +
      metal(sheet, 'M80 90C104 66 152 66 176 90L170 104C148 84 108 84 86 104Z', { colour: GOLD, bevel: 6 }) + gemstone(sheet, C, 76, 14, '#e31b3d') +
      metal(sheet, 'M34 230C80 262 176 262 222 230L236 262H20Z', { colour: GOLD, bevel: 8 }) + [70, 99, 128, 157, 186].map((x, i) => gemstone(sheet, x, 252 - Math.abs(i - 2) * 2, 6, i % 2 ? '#e31b3d' : '#12c7c0')).join(''),
    5,
  );
}

/** A round of fur. */
function fur(cx, cy, rx, ry, tips, depth, turn = 0) {
  const points = Array.from({ length: tips * 2 }, (_, i) => {
    const a = ((i * 180) / tips + turn) * (Math.PI / 180);
    const k = i % 2 ? 1 - depth : 1;
    return /** @type {[number, number]} */ ([cx + rx * k * Math.cos(a + (i % 2 ? 0 : 0.07)), cy + ry * k * Math.sin(a + (i % 2 ? 0 : 0.07))]);
  });
  return softPolygon(points, 4);
}

function yeti(sheet) {
  const snow = '#eaf4ff';
  const horn = (l) => jewel(sheet, tube(l, [17, 15, 10, 2]), { colour: '#5fd0f5', bevel: 10 });
  return rimmed(
    sheet,
    bone(sheet, fur(C, 206, 128, 84, 26, 0.12, 4), { colour: '#bcd4f0', bevel: 14, grain: 0 }) + pair([[188, 70], [220, 66], [238, 42], [236, 12]], horn) +
      bone(sheet, fur(C, 128, 104, 118, 30, 0.13), { colour: snow, bevel: 18, grain: 0 }) +
      jewel(sheet, smooth(sym([[C, 82], [154, 68], [186, 82], [194, 122], [174, 172], [C, 190]]), 0.9), { colour: '#3f86e0', bevel: 18, shine: 0.4 }) +
      both([[136, 86], [168, 62], [204, 78], [196, 92], [166, 90], [142, 104]], (p) => bone(sheet, smooth(p), { colour: snow, bevel: 7, grain: 0 })) +
      glare(sheet, 160, 106, 17, 11, '#7df3ff') + path(smooth(sym([[C, 118], [142, 124], [142, 136], [C, 140]])), '#123a78') +
      path('M80 152C104 144 152 144 176 152C172 178 152 190 128 190S84 178 80 152Z', '#0e1f4a') + [[92, 152, 1], [164, 152, 1], [112, 187, -1], [144, 187, -1]].map(([x, y, way]) => path(`M${x - 8} ${y - 3 * way}H${x + 8}L${x} ${y + 23 * way}Z`, '#ffffff')).join('') +
      bone(sheet, softPolygon([[84, 184], [96, 196], [104, 190], [114, 204], [128, 194], [142, 204], [152, 190], [160, 196], [172, 184], [166, 216], [146, 232], [128, 246], [110, 232], [90, 216]], 3), { colour: snow, bevel: 9, grain: 0 }),
    5,
  );
}

function kraken(sheet) {
  const red = '#e33a4e';
  const arms = /** @type {[Points, number][]} */ ([
    [[[150, 130], [204, 148], [240, 118], [238, 70], [212, 62], [206, 84]], 17],
    [[[144, 150], [200, 184], [240, 190], [250, 156], [228, 148]], 17],
    [[[138, 158], [178, 206], [222, 236], [246, 222], [234, 204]], 17],
    [[[132, 160], [144, 214], [178, 246], [200, 236], [190, 220]], 17],
  ]);
  const arm = (r) => (l, side) =>
    jewel(sheet, tube(l, [r, r * 0.95, r * 0.75, r * 0.5, r * 0.3]), { colour: red, bevel: 14, shine: 0.6 }) +
    along(l, 4).filter((_, i) => i > 2 && i % 2).map(({ x, y, t, left }) => path(circle(x - left[0] * side * r * 0.34 * (1.1 - t), y - left[1] * side * r * 0.34 * (1.1 - t), 5.6 * (1.15 - t * 0.8)), '#ffd0b8')).join('');
  const eye = (x) => path(circle(x, 112, 28, 26), EDGE) + path(circle(x, 112, 24, 22), sheet.radial(['#fffbd0', '#ffe02e', '#ff9a12'], { r: 0.6 })) + path(roundRect(x - 17, 107, 34, 11, 5.5), '#12061c') + path(circle(x - 8, 101, 5), '#ffffff');
  return rimmed(
    sheet,
    arms.map(([l, r]) => pair(l, arm(r))).join('') +
      jewel(sheet, smooth(sym([[C, 2], [176, 14], [206, 60], [192, 112], [168, 150], [C, 170]]), 0.95), { colour: red, bevel: 30 }) +
      [[98, 40, 10], [156, 34, 13], [128, 60, 8], [176, 64, 7], [80, 66, 7]].map(([x, y, r]) => path(circle(x, y, r), tones(red).dark, { opacity: 0.55 })).join('') +
      eye(92) + eye(164) + both([[132, 92], [160, 76], [198, 88], [192, 96], [162, 94], [138, 106]], (p) => jewel(sheet, smooth(p), { colour: shade(red, -0.07), bevel: 7, shine: 0.3 })),
    5,
  );
}

/** One feather of fire, from its root. */
function flameFeather(sheet, x, y, turn, length, width, colour) {
  const points = /** @type {Points} */ ([[0, 0], [width * 0.55, -length * 0.3], [width * 0.6, -length * 0.66], [width * 0.12, -length], [-width * 0.42, -length * 0.72], [-width * 0.5, -length * 0.3]]);
  return jewel(sheet, smooth(turned(points.map(([px, py]) => [x + px, y + py]), turn, x, y), 0.85), { colour, bevel: width * 0.6, shine: 0.35 });
}

function phoenix(sheet) {
  const fan = (list, colours) => list.map(([turn, length, width], i) => [1, -1].map((side) => flameFeather(sheet, C + side * 20, 132, side * turn, length, width, colours[i % colours.length])).join('')).join('');
  const tail = [[180, 118, 30, '#ffb81c'], [158, 116, 27, '#ff7a1a'], [202, 116, 27, '#ff7a1a'], [138, 96, 24, '#f0261f'], [222, 96, 24, '#f0261f']].reverse();
  return rimmed(
    sheet,
    tail.map(([turn, length, width, colour]) => flameFeather(sheet, C, 146, Number(turn), Number(length), Number(width), String(colour))).join('') +
      fan([[112, 92, 25], [96, 108, 28], [80, 122, 31], [64, 132, 33], [48, 136, 34], [33, 130, 32]], ['#d9152a', '#ee2f1c']) +
      fan([[104, 66, 23], [84, 78, 26], [64, 86, 28], [44, 88, 28]], ['#ff7a1a', '#ff8f1f']) + fan([[92, 42, 21], [68, 50, 24], [44, 52, 24]], ['#ffc21f']) +
      jewel(sheet, smooth(sym([[C, 78], [150, 98], [162, 138], [148, 176], [C, 198]])), { colour: '#ff5a1f', bevel: 20, shine: 0.4 }) +
      [[128, 126], [112, 130], [144, 130], [120, 149], [136, 149], [128, 168]].map(([x, y]) => path(`M${x - 9} ${y - 6}Q${x} ${y + 13} ${x + 9} ${y - 6}`, 'none', { stroke: '#ffe06a', width: 5 })).join('') +
      [[52, 50, 18, '#f0261f'], [30, 58, 20, '#ff8f1f'], [8, 54, 19, '#ffc21f']].map(([turn, length, width, colour]) => flameFeather(sheet, 132, 50, Number(turn), Number(length), Number(width), String(colour))).join('') +
      jewel(sheet, smooth([[98, 62], [104, 38], [128, 28], [154, 42], [158, 72], [150, 104], [108, 104]]), { colour: '#ff6a1f', bevel: 17, shine: 0.4 }) +
      metal(sheet, 'M108 50C86 46 70 60 68 86C80 76 96 78 112 76Z', { colour: '#ffd24a', bevel: 6 }) + path(smooth([[112, 62], [126, 48], [140, 56], [130, 68]], 0.7), sheet.radial(['#ffffff', '#fff27a', '#ffd23a']), { filter: glow(sheet, '#fff07a', 4) }) + path(circle(125, 59, 4.5, 6), EDGE) + path('M110 54L140 46', 'none', { stroke: '#9b1b12', width: 6 }),
    5,
  );
}

function medusa(sheet) {
  const skin = '#8fd6a2';
  const scale = '#2fa04a';
  const snakes = /** @type {Points[]} */ ([
    [[150, 66], [176, 50], [170, 22], [196, 12]],
    [[164, 78], [204, 68], [212, 42], [238, 44]],
    [[172, 100], [214, 106], [226, 84], [246, 92]],
    [[172, 126], [204, 146], [232, 128], [246, 146]],
    [[166, 150], [190, 184], [224, 176], [236, 198]],
  ]);
  const snake = (l, side) => {
    const [x, y] = l[l.length - 1];
    return jewel(sheet, tube(l, [14, 12, 10, 8]), { colour: scale, bevel: 9, shine: 0.6 }) + jewel(sheet, circle(x, y, 15, 12), { colour: shade(scale, 0.06), bevel: 9, shine: 0.6 }) + path(circle(x - 3 * side, y - 5, 3.6) + circle(x + 6 * side, y - 3, 3.6), '#ffe84a') + path(`M${x + 14 * side} ${y + 3}l${9 * side} 3`, 'none', { stroke: '#ff2d4e', width: 3.5 });
  };
  const top = snake([[128, 60], [112, 38], [138, 26], [124, 10]], 1);
  return rimmed(
    sheet,
    jewel(sheet, smooth(sym([[C, 180], [152, 190], [158, 216], [214, 232], [228, 264], [C, 264]]), 0.8), { colour: skin, bevel: 18, shine: 0.3 }) + metal(sheet, 'M84 220C104 240 152 240 172 220L188 236C164 262 92 262 68 236Z', { colour: GOLD, bevel: 7 }) + gemstone(sheet, C, 243, 10, '#00a85a') +
      snakes.map((l) => pair(l, snake)).join('') + top +
      jewel(sheet, smooth(sym([[C, 58], [164, 66], [182, 104], [174, 146], [152, 184], [C, 204]]), 0.9), { colour: skin, bevel: 20, shine: 0.3 }) +
      both([[138, 122], [158, 108], [184, 108], [176, 126], [156, 132]], (p) => path(smooth(p, 0.8), '#0e2c22')) + glare(sheet, 161, 119, 14, 9, '#2dff8a', 0.3) +
      both([[136, 106], [160, 90], [186, 96]], (p) => path(`M${p[0]}Q${p[1]} ${p[2]}`, 'none', { stroke: '#124a30', width: 7 })) + path('M120 150C124 156 132 156 136 150', 'none', { stroke: '#3f8a62', width: 5 }) +
      path('M104 172C116 164 122 168 128 170C134 168 140 164 152 172C144 188 112 188 104 172Z', sheet.linear(['#ff4d6a', '#b3123f'], { angle: 90 })) + path('M106 173Q128 178 150 173', 'none', { stroke: '#5e0a24', width: 3 }) +
      metal(sheet, 'M76 88C96 60 160 60 180 88L174 98C150 78 106 78 82 98Z', { colour: GOLD, bevel: 6 }) + gemstone(sheet, C, 74, 14, '#00a85a'),
    5,
  );
}

function golem(sheet) {
  const grey = '#8d96a8';
  const boulder = (points, r = 14, tint = 0) => stone(sheet, softPolygon(points, r), { colour: shade(grey, tint), bevel: 14, grain: 0.34, height: 1.1 });
  const veins = crack(60, 200, 30, 244, 3) + crack(196, 200, 232, 240, 5) + crack(106, 62, 94, 96, 7, { steps: 4 });
  const rune = (d) => path(d, '#d8ffff', { filter: glow(sheet, '#25e0ff', 7) });
  return rimmed(
    sheet,
    both([[176, 136], [234, 130], [256, 176], [256, 256], [186, 256], [168, 196]], (p) => boulder(p, 18, -0.03)) + boulder(sym([[C, 150], [180, 156], [188, 262], [C, 262]]), 12, -0.07) +
      metal(sheet, cog(C, 218, 9, 32, 9), { colour: METALS.brass, bevel: 6 }) + path(circle(C, 218, 22), '#0b2a3c') + rune(softPolygon([[C, 200], [146, 218], [C, 236], [110, 218]], 3)) +
      boulder(sym([[C, 22], [176, 26], [200, 64], [196, 136], [172, 172], [C, 176]]), 16) + boulder(sym([[C, 74], [196, 62], [208, 88], [190, 104], [C, 102]]), 9, 0.05) +
      both([[144, 104], [186, 102], [182, 128], [150, 126]], (p) => path(softPolygon(p, 6), '#10222e')) + both([[152, 108], [180, 107], [177, 122], [155, 121]], (p) => rune(softPolygon(p, 4))) +
      path(softPolygon([[94, 142], [162, 142], [156, 160], [100, 160]], 5), '#10222e') + [104, 119, 134, 149].map((x) => rune(roundRect(x - 3, 146, 9, 9, 2))).join('') +
      path(veins, 'none', { stroke: '#2ddcff', width: 5, opacity: 0.9, filter: glow(sheet, '#25e0ff', 5) }) + [[64, 54], [192, 54]].map(([x]) => rivet(sheet, x < C ? 74 : 182, 46, 7, METALS.brass)).join('') +
      both([[176, 136], [206, 126], [240, 132], [250, 150], [224, 144], [206, 156], [188, 146]], (p) => path(smooth(p), sheet.linear(['#9fdc4a', '#4b9a2c'], { angle: 80 }))),
    5,
  );
}

function leviathan(sheet) {
  const blue = '#2b62ea';
  const line = /** @type {Points} */ ([[246, 246], [180, 246], [92, 236], [40, 196], [62, 150], [130, 148], [196, 146], [232, 108], [212, 56], [158, 44], [110, 62]]);
  const spine = along(line, 5);
  const radii = [3, 11, 19, 24, 26, 27, 28, 28, 28, 30, 30];
  const fins = spine.filter((_, i) => i > 6 && i % 4 === 0 && i < 46).map(({ x, y, t, left }) => {
    const r = 16 + t * 13;
    const [lx, ly] = left;
    const tip = r + 17 + t * 6;
    return path(polygon([[x - lx * tip, y - ly * tip], [x - lx * r * 0.8 - ly * 11, y - ly * r * 0.8 + lx * 11], [x - lx * r * 0.8 + ly * 11, y - ly * r * 0.8 - lx * 11]]), sheet.linear(['#ff8df0', '#a12bd4']));
  });
  const belly = spine.filter((_, i) => i > 8 && i % 2 === 0 && i < 48).map(({ x, y, t, left }) => { const r = 16 + t * 11; return `M${x + left[0] * r * 0.3} ${y + left[1] * r * 0.3}L${x + left[0] * r * 0.92} ${y + left[1] * r * 0.92}`; });
  return rimmed(
    sheet,
    jewel(sheet, softPolygon([[236, 250], [226, 214], [252, 222], [256, 256], [222, 254]], 5), { colour: '#a12bd4', bevel: 8 }) + fins.join('') + jewel(sheet, tube(line, radii), { colour: blue, bevel: 22, shine: 0.7 }) + path(belly.join(''), 'none', { stroke: '#9fe8ff', width: 6, opacity: 0.8 }) +
      [[[140, 40], [176, 2], [196, 10], [180, 40]], [[146, 78], [188, 84], [196, 106], [156, 102]]].map((p) => jewel(sheet, softPolygon(/** @type {Points} */ (p), 5), { colour: '#c24df5', bevel: 9 })).join('') +
      jewel(sheet, 'M64 92C88 100 112 104 138 98L128 122C96 130 62 122 44 104Z', { colour: shade(blue, -0.04), bevel: 10, shine: 0.4 }) + path('M40 84C70 96 104 100 132 94L128 108C96 112 60 108 44 102Z', '#8a0f3c') +
      jewel(sheet, smooth([[12, 82], [14, 60], [46, 52], [78, 28], [126, 20], [160, 46], [154, 84], [120, 98], [72, 92], [36, 92]], 0.9), { colour: blue, bevel: 18 }) +
      [24, 44, 64, 84].map((x) => path(`M${x} ${88 + (x - 24) * 0.08}h13l-6 17Z`, '#ffffff')).join('') + path(smooth([[84, 58], [104, 42], [128, 46], [118, 62], [98, 66]], 0.8), sheet.radial(['#ffffff', '#fff27a', '#ffb81c']), { filter: glow(sheet, '#ffd23a', 5) }) + path(circle(107, 54, 4, 8), EDGE) + path(circle(28, 66, 5, 4), '#0d1c5a'),
    5,
  ) + sparkle(44, 26, 14) + sparkle(150, 196, 12) + sparkle(230, 190, 16);
}

function ziraroz(sheet) {
  const hide = '#6a2fb8';
  const horn = (l) => bone(sheet, tube(l, [27, 25, 19, 13, 2]), { colour: '#f0dfb8', bevel: 13, grain: 0.1 }) + along(l, 3).slice(2, 10).map(({ x, y, t, left }) => path(`M${x + left[0] * 22 * (1 - t)} ${y + left[1] * 22 * (1 - t)}L${x - left[0] * 22 * (1 - t)} ${y - left[1] * 22 * (1 - t)}`, 'none', { stroke: '#7d5f38', width: 3.5, opacity: 0.6 })).join('');
  const fang = (x, y, w, h) => path(`M${x - w} ${y}H${x + w}L${x} ${y + h}Z`, '#fff4d6');
  return rimmed(
    sheet,
    both([[150, 214], [204, 188], [256, 214], [256, 262], [150, 262]], (p) => jewel(sheet, smooth(p, 0.7), { colour: shade(hide, -0.08), bevel: 20, shine: 0.3 })) + [204, 232].map((x) => both([[x - 10, 204], [x + 8, 164], [x + 14, 208]], (p) => bone(sheet, polygon(p), { colour: '#f0dfb8', bevel: 6, grain: 0 }))).join('') +
      pair([[172, 92], [216, 100], [244, 70], [236, 28], [206, 4]], horn) + both([[180, 120], [214, 110], [240, 120], [206, 150]], (p) => jewel(sheet, softPolygon(p, 6), { colour: hide, bevel: 9, shine: 0.3 })) +
      jewel(sheet, smooth(sym([[C, 52], [168, 62], [192, 104], [186, 158], [166, 206], [C, 236]]), 0.9), { colour: hide, bevel: 26, shine: 0.4 }) +
      path('M74 162C100 150 156 150 182 162C182 196 160 220 128 222S74 196 74 162Z', sheet.radial(['#ff7a2a', '#c2162a', '#3a0414'], { cy: 0.7, r: 0.7 }), { filter: innerShadow(sheet, { distance: 4, soft: 4 }) }) +
      [[84, 160, 8, 30], [104, 155, 7, 20], [120, 154, 6, 17], [136, 154, 6, 17], [152, 155, 7, 20], [172, 160, 8, 30]].map(([x, y, w, h]) => fang(x, y, w, h)).join('') + [[96, 212, 7, -24], [116, 221, 6, -18], [140, 221, 6, -18], [160, 212, 7, -24]].map(([x, y, w, h]) => fang(x, y, w, h)).join('') +
      path(smooth(sym([[C, 126], [140, 134], [144, 146], [C, 144]])), '#22093f') + glare(sheet, 161, 116, 23, 12, '#ff9a1f', 0.9) +
      both([[130, 108], [160, 92], [202, 74], [200, 92], [166, 110], [138, 124]], (p) => jewel(sheet, smooth(p, 0.8), { colour: shade(hide, -0.1), bevel: 8, shine: 0.3 })) + gemstone(sheet, C, 76, 18, '#e31b3d', '#4a2a7a'),
    5,
  );
}

/** @type {Record<string, (sheet: Sheet) => string>} */
export const creatures = { minotaur, ent, anubis, yeti, kraken, phoenix, medusa, golem, leviathan, ziraroz };
