/** Legendary beasts. */
import { shade, tones } from '../colour';
import { emblems } from '../emblems';
import { C, EDGE, rimmed } from '../emblems/rim';
import { glow } from '../light';
import { bone, jewel, METALS, metal } from '../materials';
import { sparkle } from '../motifs';
import { along, type Point, points, put, sym, tube, turned } from '../place';
import { circle, polygon, roundRect, smooth, softPolygon } from '../shapes';
import { path, type Sheet } from '../svg';
import type { Points } from '../symbols';
import { both, glare, pair } from './parts';

/**
 * The shoulders are one string in paint order, later parts over earlier ones: hide, spikes, bronze
 * plates, dark strokes. The plates come after the spikes so that they cover the spike bases and
 * leave the tips standing out. The bull's head is added outside rimmed, so it is painted over the
 * finished, rimmed shoulders.
 */
export function minotaur(sheet: Sheet) {
  const hide = '#7c2f2c';
  // x is the middle of the spike; the base lies 8 below y and the tip 26 above it. spike(34, 178)
  // spans x 23 to 45 and rises from 186 to 152. The calls mirror the spikes by hand, so the x
  // values of two partners must add up to 256: 34 and 222, 62 and 194.
  const spike = (x: number, y: number) =>
    bone(
      sheet,
      polygon([
        [x - 11, y + 8],
        [x + 11, y + 8],
        [x, y - 26],
      ]),
      { colour: '#fff0cf', bevel: 5, grain: 0 },
    );
  // Joining the points with L works because JavaScript writes an inner array with a comma, which
  // gives M182,196L216,188L246,214 for the stroke on the plates.
  return (
    rimmed(
      sheet,
      jewel(sheet, smooth(sym(points('128 156, 186 158, 236 184, 256 256, 200 262, 128 262')), 0.8), {
        colour: hide,
        bevel: 26,
        shine: 0.2,
      }) +
        spike(34, 178) +
        spike(222, 178) +
        spike(62, 168) +
        spike(194, 168) +
        both(points('178 178, 214 166, 250 190, 256 240, 222 236, 188 214'), (p) =>
          metal(sheet, smooth(p), { colour: METALS.bronze, bevel: 12 }),
        ) +
        both(points('182 196, 216 188, 246 214'), (p) =>
          path(`M${p.join('L')}`, 'none', { stroke: '#6b3414', width: 6 }),
        ),
      5,
    ) +
    put(sheet, (s) => emblems.bull(s, { colour: '#a5432f', eyes: '#ffe14a' }), { x: C, y: 116, size: 236 })
  );
}

/** A round of fur. */
function fur(cx: number, cy: number, rx: number, ry: number, tips: number, depth: number, turn = 0) {
  // Two points are made per tuft, 180 / tips degrees apart: even ones are tips on the full
  // ellipse, odd ones are hollows pulled in by depth. With 30 tips, depth 0.13 and rx 104 that is
  // 60 points, 6 degrees apart, with the hollows at a radius of about 90.5.
  const points = Array.from({ length: tips * 2 }, (_, i) => {
    const a = ((i * 180) / tips + turn) * (Math.PI / 180);
    const k = i % 2 ? 1 - depth : 1;
    // The extra 0.07 radians, about 4 degrees, moves the tips but not the hollows, so the tufts
    // lean the same way round instead of looking like a star. With 30 tips a tip sits 10 degrees
    // after one hollow and 2 before the next. From 45 tips up the spacing is no wider than the
    // shift, and tips would pass the following hollow.
    return [cx + rx * k * Math.cos(a + (i % 2 ? 0 : 0.07)), cy + ry * k * Math.sin(a + (i % 2 ? 0 : 0.07))];
  });
  return softPolygon(points, 4);
}

export function yeti(sheet: Sheet) {
  const snow = '#eaf4ff';
  const horn = (l: Point[]) => jewel(sheet, tube(l, [17, 15, 10, 2]), { colour: '#5fd0f5', bevel: 10 });
  // Body fur goes down first, then the horns, then the head fur, which hides the horn roots. In
  // the list of fangs the third number is the direction: 92 152 1 has its base at y 149 and its
  // tip at 175, while 112 187 -1 has its base at 190 and points up to 164. The beard is painted
  // last, over the mouth.
  return rimmed(
    sheet,
    bone(sheet, fur(C, 206, 128, 84, 26, 0.12, 4), { colour: '#bcd4f0', bevel: 14, grain: 0 }) +
      pair(points('188 70, 220 66, 238 42, 236 12'), horn) +
      bone(sheet, fur(C, 128, 104, 118, 30, 0.13), { colour: snow, bevel: 18, grain: 0 }) +
      jewel(sheet, smooth(sym(points('128 82, 154 68, 186 82, 194 122, 174 172, 128 190')), 0.9), {
        colour: '#3f86e0',
        bevel: 18,
        shine: 0.4,
      }) +
      both(points('136 86, 168 62, 204 78, 196 92, 166 90, 142 104'), (p) =>
        bone(sheet, smooth(p), { colour: snow, bevel: 7, grain: 0 }),
      ) +
      glare(sheet, 160, 106, 17, 11, '#7df3ff') +
      path(smooth(sym(points('128 118, 142 124, 142 136, 128 140'))), '#123a78') +
      path('M80 152C104 144 152 144 176 152C172 178 152 190 128 190S84 178 80 152Z', '#0e1f4a') +
      points('92 152 1, 164 152 1, 112 187 -1, 144 187 -1')
        .map(([x, y, way]) => path(`M${x - 8} ${y - 3 * way}H${x + 8}L${x} ${y + 23 * way}Z`, '#ffffff'))
        .join('') +
      bone(
        sheet,
        softPolygon(
          points(
            '84 184, 96 196, 104 190, 114 204, 128 194, 142 204, 152 190, 160 196, 172 184, 166 216, 146 232, 128 246, 110 232, 90 216',
          ),
          3,
        ),
        { colour: snow, bevel: 9, grain: 0 },
      ),
    5,
  );
}

export function kraken(sheet: Sheet) {
  const red = '#e33a4e';
  // An arm is its centre line from the root outwards and its radius there. Later arms are painted
  // over earlier ones. The cast is needed because TypeScript would otherwise infer a mixed array,
  // and the line and the radius could not be told apart when they are taken out of it.
  const arms = [
    [points('150 130, 204 148, 240 118, 238 70, 212 62, 206 84'), 17],
    [points('144 150, 200 184, 240 190, 250 156, 228 148'), 17],
    [points('138 158, 178 206, 222 236, 246 222, 234 204'), 17],
    [points('132 160, 144 214, 178 246, 200 236, 190 220'), 17],
  ] as [Points, number][];
  // The radius is bound first, which leaves a function of line and side to hand to pair. Suckers
  // sit on samples 3, 5, 7 and so on, which keeps the root bare, and they shrink and move inwards
  // as t grows: with r 17 and t 0.5 the offset factor is about 3.5 and the radius 4.2. Mirroring a
  // line swaps the edge that its left points to; the factor side makes up for that, so that
  // suckers stay on matching edges.
  const arm = (r: number) => (l: Point[], side: number) =>
    jewel(sheet, tube(l, [r, r * 0.95, r * 0.75, r * 0.5, r * 0.3]), { colour: red, bevel: 14, shine: 0.6 }) +
    along(l, 4)
      .filter((_, i) => i > 2 && i % 2)
      .map(({ x, y, t, left }) =>
        path(
          circle(
            x - left[0] * side * r * 0.34 * (1.1 - t),
            y - left[1] * side * r * 0.34 * (1.1 - t),
            5.6 * (1.15 - t * 0.8),
          ),
          '#ffd0b8',
        ),
      )
      .join('');
  // The dark ellipse is 4 larger all round than the glowing one, and this border is the outline of
  // the eye. Both eyes are drawn by moving x, not by mirroring, so the white highlight lies 8 to
  // the left in both, as if from one lamp.
  const eye = (x: number) =>
    path(circle(x, 112, 28, 26), EDGE) +
    path(circle(x, 112, 24, 22), sheet.radial(['#fffbd0', '#ffe02e', '#ff9a12'], { r: 0.6 })) +
    path(roundRect(x - 17, 107, 34, 11, 5.5), '#12061c') +
    path(circle(x - 8, 101, 5), '#ffffff');
  // The arms come first so that the head covers their roots. The triples after it are x, y and
  // radius of darker spots. The lids follow the eyes because they must cut off the tops of them,
  // and they are slightly darker than the head to stand out from it.
  return rimmed(
    sheet,
    arms.map(([l, r]) => pair(l, arm(r))).join('') +
      jewel(sheet, smooth(sym(points('128 2, 176 14, 206 60, 192 112, 168 150, 128 170')), 0.95), {
        colour: red,
        bevel: 30,
      }) +
      points('98 40 10, 156 34 13, 128 60 8, 176 64 7, 80 66 7')
        .map(([x, y, r]) => path(circle(x, y, r), tones(red).dark, { opacity: 0.55 }))
        .join('') +
      eye(92) +
      eye(164) +
      both(points('132 92, 160 76, 198 88, 192 96, 162 94, 138 106'), (p) =>
        jewel(sheet, smooth(p), { colour: shade(red, -0.07), bevel: 7, shine: 0.3 }),
      ),
    5,
  );
}

/** One feather of fire, from its root. */
function flameFeather(
  sheet: Sheet,
  x: number,
  y: number,
  turn: number,
  length: number,
  width: number,
  colour: string,
) {
  // The outline is relative to the root and points straight up, as y grows downwards. It is
  // lopsided on purpose of shape: with length 100 and width 25 the tip is at 3, -100, the right
  // edge reaches 15 and the left one -12.5.
  const points = [
    [0, 0],
    [width * 0.55, -length * 0.3],
    [width * 0.6, -length * 0.66],
    [width * 0.12, -length],
    [-width * 0.42, -length * 0.72],
    [-width * 0.5, -length * 0.3],
  ];
  // The points are moved to the root before turning, and the turn is about that same root, so a
  // feather stays attached at x, y whatever its angle. The bevel follows the width, which keeps
  // narrow feathers from being swallowed by their own edge.
  return jewel(
    sheet,
    smooth(
      turned(
        points.map(([px, py]) => [x + px, y + py]),
        turn,
        x,
        y,
      ),
      0.85,
    ),
    { colour, bevel: width * 0.6, shine: 0.35 },
  );
}

export function phoenix(sheet: Sheet) {
  // Entries are turn, length and width. Both feathers of an entry share the index and so the
  // colour, and colours repeat when the list is shorter; it must not be empty. The second feather
  // gets the opposite turn and is not a mirror image, so its lopsided outline keeps its
  // handedness.
  const fan = (list: number[][], colours: string[]) =>
    list
      .map(([turn, length, width], i) =>
        [1, -1]
          .map((side) =>
            flameFeather(sheet, C + side * 20, 132, side * turn, length, width, colours[i % colours.length]),
          )
          .join(''),
      )
      .join('');
  // The list is written from the middle outwards, 180 and then 22 and 42 degrees to either side,
  // and reversed so that the long middle feather is painted last, on top.
  const tail = [
    [180, 118, 30, '#ffb81c'],
    [158, 116, 27, '#ff7a1a'],
    [202, 116, 27, '#ff7a1a'],
    [138, 96, 24, '#f0261f'],
    [222, 96, 24, '#f0261f'],
  ].reverse();
  // The fans go from long to short, red to gold, so the outer feathers show beyond the shorter
  // ones, and the body then covers the roots. The crest likewise comes before the head. Number and
  // String only settle the types of the mixed arrays; the values stay the same.
  return rimmed(
    sheet,
    tail
      .map(([turn, length, width, colour]) =>
        flameFeather(sheet, C, 146, Number(turn), Number(length), Number(width), String(colour)),
      )
      .join('') +
      fan(points('112 92 25, 96 108 28, 80 122 31, 64 132 33, 48 136 34, 33 130 32'), [
        '#d9152a',
        '#ee2f1c',
      ]) +
      fan(points('104 66 23, 84 78 26, 64 86 28, 44 88 28'), ['#ff7a1a', '#ff8f1f']) +
      fan(points('92 42 21, 68 50 24, 44 52 24'), ['#ffc21f']) +
      jewel(sheet, smooth(sym(points('128 78, 150 98, 162 138, 148 176, 128 198'))), {
        colour: '#ff5a1f',
        bevel: 20,
        shine: 0.4,
      }) +
      points('128 126, 112 130, 144 130, 120 149, 136 149, 128 168')
        .map(([x, y]) =>
          path(`M${x - 9} ${y - 6}Q${x} ${y + 13} ${x + 9} ${y - 6}`, 'none', {
            stroke: '#ffe06a',
            width: 5,
          }),
        )
        .join('') +
      (
        [
          [52, 50, 18, '#f0261f'],
          [30, 58, 20, '#ff8f1f'],
          [8, 54, 19, '#ffc21f'],
        ] satisfies [number, number, number, string][]
      )
        .map(([turn, length, width, colour]) =>
          flameFeather(sheet, 132, 50, Number(turn), Number(length), Number(width), String(colour)),
        )
        .join('') +
      jewel(sheet, smooth(points('98 62, 104 38, 128 28, 154 42, 158 72, 150 104, 108 104')), {
        colour: '#ff6a1f',
        bevel: 17,
        shine: 0.4,
      }) +
      metal(sheet, 'M108 50C86 46 70 60 68 86C80 76 96 78 112 76Z', { colour: '#ffd24a', bevel: 6 }) +
      path(
        smooth(points('112 62, 126 48, 140 56, 130 68'), 0.7),
        sheet.radial(['#ffffff', '#fff27a', '#ffd23a']),
        { filter: glow(sheet, '#fff07a', 4) },
      ) +
      path(circle(125, 59, 4.5, 6), EDGE) +
      path('M110 54L140 46', 'none', { stroke: '#9b1b12', width: 6 }),
    5,
  );
}

export function leviathan(sheet: Sheet) {
  const blue = '#2b62ea';
  // The line runs from the tail to the head, so t grows towards the head, and the radii, fins and
  // belly marks grow with it. There is one radius per point, which makes it easy to see which bend
  // a change of thickness belongs to.
  const line = points(
    '246 246, 180 246, 92 236, 40 196, 62 150, 130 148, 196 146, 232 108, 212 56, 158 44, 110 62',
  );
  const spine = along(line, 5);
  const radii = [3, 11, 19, 24, 26, 27, 28, 28, 28, 30, 30];
  // Samples 8, 12, 16 and so on up to 44 carry a fin, which leaves the thin end of the tail and
  // the part behind the head bare.
  const fins = spine
    .filter((_, i) => i > 6 && i % 4 === 0 && i < 46)
    .map(({ x, y, t, left }) => {
      const r = 16 + t * 13;
      const [lx, ly] = left;
      // With t 0.5, r is 22.5 and tip is 42.5, while the base lies at 18, measured against left.
      // The base is sunk that far because the body is painted over it and must leave no gap. The
      // other two offsets use left turned by a right angle, so the base runs along the body.
      const tip = r + 17 + t * 6;
      return path(
        polygon([
          [x - lx * tip, y - ly * tip],
          [x - lx * r * 0.8 - ly * 11, y - ly * r * 0.8 + lx * 11],
          [x - lx * r * 0.8 + ly * 11, y - ly * r * 0.8 - lx * 11],
        ]),
        sheet.linear(['#ff8df0', '#a12bd4']),
      );
    });
  // The marks lie on the side that left points to, opposite the fins. With t 0.5 a mark runs from
  // about 6.5 to 19.8 off the centre line. They are joined into one path, so that overlapping
  // strokes don't add up their opacity.
  const belly = spine
    .filter((_, i) => i > 8 && i % 2 === 0 && i < 48)
    .map(({ x, y, t, left }) => {
      const r = 16 + t * 11;
      return `M${x + left[0] * r * 0.3} ${y + left[1] * r * 0.3}L${x + left[0] * r * 0.92} ${y + left[1] * r * 0.92}`;
    });
  // Fins go under the body and belly marks over it; the lower jaw and the mouth come before the
  // upper head, which closes over them. Teeth are placed from x 24 to 84 and sink from y 88 to
  // 92.8 to follow the slope of the jaw. The sparkles are added outside rimmed.
  return (
    rimmed(
      sheet,
      jewel(sheet, softPolygon(points('236 250, 226 214, 252 222, 256 256, 222 254'), 5), {
        colour: '#a12bd4',
        bevel: 8,
      }) +
        fins.join('') +
        jewel(sheet, tube(line, radii), { colour: blue, bevel: 22, shine: 0.7 }) +
        path(belly.join(''), 'none', { stroke: '#9fe8ff', width: 6, opacity: 0.8 }) +
        [points('140 40, 176 2, 196 10, 180 40'), points('146 78, 188 84, 196 106, 156 102')]
          .map((p) => jewel(sheet, softPolygon(p, 5), { colour: '#c24df5', bevel: 9 }))
          .join('') +
        jewel(sheet, 'M64 92C88 100 112 104 138 98L128 122C96 130 62 122 44 104Z', {
          colour: shade(blue, -0.04),
          bevel: 10,
          shine: 0.4,
        }) +
        path('M40 84C70 96 104 100 132 94L128 108C96 112 60 108 44 102Z', '#8a0f3c') +
        jewel(
          sheet,
          smooth(points('12 82, 14 60, 46 52, 78 28, 126 20, 160 46, 154 84, 120 98, 72 92, 36 92'), 0.9),
          { colour: blue, bevel: 18 },
        ) +
        [24, 44, 64, 84].map((x) => path(`M${x} ${88 + (x - 24) * 0.08}h13l-6 17Z`, '#ffffff')).join('') +
        path(
          smooth(points('84 58, 104 42, 128 46, 118 62, 98 66'), 0.8),
          sheet.radial(['#ffffff', '#fff27a', '#ffb81c']),
          { filter: glow(sheet, '#ffd23a', 5) },
        ) +
        path(circle(107, 54, 4, 8), EDGE) +
        path(circle(28, 66, 5, 4), '#0d1c5a'),
      5,
    ) +
    sparkle(44, 26, 14) +
    sparkle(150, 196, 12) +
    sparkle(230, 190, 16)
  );
}
