/** Legendary beings with a face. */
import { shade } from '../colour';
import { C, GOLD, rimmed } from '../emblems/rim';
import { glow, innerShadow } from '../light';
import { bone, jewel, METALS, metal, stone, wood } from '../materials';
import { gemstone, leaf, rivet } from '../motifs';
import { along, type Point, points, sym, tube } from '../place';
import { circle, cog, crack, polygon, roundRect, smooth, softPolygon } from '../shapes';
import { group, path, type Sheet } from '../svg';
import { both, glare, pair } from './parts';

export function ent(sheet: Sheet) {
  const bark = '#9b6535';
  const trunk = smooth(sym(points('128 48, 172 54, 198 96, 196 160, 180 222, 164 262, 128 262')), 0.85);
  // These settings are spread into the trunk alone; branches, brows and nose take a plain grain of
  // 0.2. Note the two forms: frequency is an array, mottleFrequency a string.
  const grain = {
    grain: 0.4,
    frequency: [0.09, 0.012],
    mottleFrequency: '0.05 0.008',
  };
  // Entries are x, y, length and turn. The shade cycles through -0.03, 0.005 and 0.04 with the
  // index, so neighbours in the list differ and overlapping leaves can be told apart.
  const leaves = (list: number[][], colour: string) =>
    list
      .map(([x, y, l, turn], i) => leaf(sheet, x, y, l, turn, shade(colour, (i % 3) * 0.035 - 0.03)))
      .join('');
  const crown = [];
  // Seventeen leaves, 13 degrees apart, stand on an ellipse of 60 by 44. An angle of 0 is the top,
  // at y 48, and 104 lies a little below the middle, at about y 102.6 and 58 to the right. The
  // same angle is the turn of the leaf, so the leaves spread outwards like rays.
  for (let a = -104; a <= 104; a += 13)
    crown.push([C + Math.sin((a * Math.PI) / 180) * 60, 92 - Math.cos((a * Math.PI) / 180) * 44, 74, a]);
  // Turns around 180 hang down, from 200 on the left to 160 on the right, so the beard widens. The
  // last three leaves are shorter and are painted over the seams of the first seven.
  const beard = points(
    '74 190 58 200, 90 202 62 190, 108 208 60 184, 128 210 62 180, 148 208 60 176, 166 202 62 170, 182 190 58 160, 100 190 54 190, 156 190 54 170, 128 192 56 180',
  );
  // The large leaves of the crown are painted before the trunk and show from behind it. The crown
  // is then used again in front: drawn in to 80 % of its width, 16 lower, and with length 38 in
  // place of the stored 74. The brows follow the glare to cover the tops of the eyes, and the
  // beard is last.
  return rimmed(
    sheet,
    pair(points('168 78, 196 46, 214 40, 226 8'), (l) =>
      wood(sheet, tube(l, [15, 11, 8, 3]), { colour: bark, bevel: 7, grain: 0.2 }),
    ) +
      pair(points('206 42, 232 48, 250 30'), (l) =>
        wood(sheet, tube(l, [8, 7, 2]), { colour: bark, bevel: 6, grain: 0.2 }),
      ) +
      leaves(crown, '#3f9c34') +
      wood(sheet, trunk, { colour: bark, bevel: 20, ...grain }) +
      leaves(
        crown.map(([x, y, , a]) => [C + (x - C) * 0.8, y + 16, 38, a]),
        '#6cc23c',
      ) +
      both(points('140 132, 158 112, 190 116, 184 142, 160 150'), (p) => path(smooth(p), '#2a1408')) +
      glare(sheet, 164, 132, 17, 11, '#8dff4a') +
      both(points('134 116, 164 94, 204 100, 198 116, 166 116, 142 132'), (p) =>
        wood(sheet, smooth(p), { colour: shade(bark, 0.05), bevel: 8, grain: 0.2 }),
      ) +
      wood(sheet, smooth(sym(points('128 118, 142 140, 152 170, 128 180'))), {
        colour: shade(bark, 0.05),
        bevel: 11,
        grain: 0.2,
      }) +
      path('M92 188C108 202 148 202 164 188L156 206H100Z', '#2a1408') +
      leaves(beard, '#57ad38'),
    5,
  );
}

export function anubis(sheet: Sheet) {
  const night = '#30386b';
  // This outline serves both as the shape of the cloth and as the clip of its stripes, so a change
  // here keeps the two together.
  const cloth = smooth(sym(points('128 48, 184 62, 216 128, 234 204, 240 262, 128 262')), 0.75);
  // The stripes are 23 apart and arch upwards. A quadratic curve gets halfway to its control
  // point, so the first one starts at y 84 and peaks at 64, not 44. They cross the whole width of
  // the picture and need the clip to end at the cloth.
  const stripes = Array.from(
    { length: 9 },
    (_, i) => `M0 ${84 + i * 23}Q128 ${44 + i * 23} 256 ${84 + i * 23}`,
  ).join('');
  // The ears come before the head, which covers their lower ends; the band, its gem and the collar
  // come after. The eye shape is drawn twice, filled and then as a gold line, so the line is not
  // hidden by the filling. The collar gems follow a shallow curve, with y 248, 250, 252, 250, 248,
  // and alternate in colour.
  return rimmed(
    sheet,
    jewel(sheet, cloth, { colour: '#1b62e0', bevel: 20, shine: 0.3 }) +
      group(path(stripes, 'none', { stroke: '#ffc933', width: 10 }), { clip: sheet.clip(cloth) }) +
      both(points('138 92, 146 40, 176 0, 200 46, 192 110'), (p) =>
        jewel(sheet, smooth(p, 0.7), { colour: night, bevel: 15, shine: 0.5 }),
      ) +
      both(points('158 78, 162 48, 176 22, 186 56, 180 88'), (p) =>
        path(smooth(p, 0.7), sheet.linear(['#ffcf4a', '#d9761a'], { angle: 90 })),
      ) +
      jewel(sheet, smooth(sym(points('128 66, 172 78, 190 116, 164 152, 156 198, 128 222')), 0.8), {
        colour: night,
        bevel: 24,
        shine: 0.5,
      }) +
      both(
        points('134 122, 158 104, 196 104, 176 130, 152 136'),
        (p) => path(smooth(p, 0.7), '#0a0a22') + path(smooth(p, 0.7), 'none', { stroke: GOLD, width: 5 }),
      ) +
      glare(sheet, 162, 119, 15, 8, '#ffb82e') +
      path(smooth(sym(points('128 186, 148 188, 146 204, 128 216'))), '#0a0a22') +
      path('M128 214V226M104 230C116 240 140 240 152 230', 'none', { stroke: '#0a0a22', width: 6 }) +
      metal(sheet, 'M80 90C104 66 152 66 176 90L170 104C148 84 108 84 86 104Z', { colour: GOLD, bevel: 6 }) +
      gemstone(sheet, C, 76, 14, '#e31b3d') +
      metal(sheet, 'M34 230C80 262 176 262 222 230L236 262H20Z', { colour: GOLD, bevel: 8 }) +
      [70, 99, 128, 157, 186]
        .map((x, i) => gemstone(sheet, x, 252 - Math.abs(i - 2) * 2, 6, i % 2 ? '#e31b3d' : '#12c7c0'))
        .join(''),
    5,
  );
}

export function medusa(sheet: Sheet) {
  const skin = '#8fd6a2';
  const scale = '#2fa04a';
  // Each line starts beneath the face and ends where the snake's head goes, so the order of the
  // points matters.
  const snakes = [
    points('150 66, 176 50, 170 22, 196 12'),
    points('164 78, 204 68, 212 42, 238 44'),
    points('172 100, 214 106, 226 84, 246 92'),
    points('172 126, 204 146, 232 128, 246 146'),
    points('166 150, 190 184, 224 176, 236 198'),
  ];
  // The last point of the line becomes the middle of the head, so the line must not be empty. Eyes
  // and tongue are offset by side so that they face outwards: for an end at 196 12 and side 1 the
  // tongue runs from 210 15 to 219 18, and with side -1 it goes the other way. Both eyes are
  // joined into one path string.
  const snake = (l: Point[], side: number) => {
    const [x, y] = l[l.length - 1];
    return (
      jewel(sheet, tube(l, [14, 12, 10, 8]), { colour: scale, bevel: 9, shine: 0.6 }) +
      jewel(sheet, circle(x, y, 15, 12), { colour: shade(scale, 0.06), bevel: 9, shine: 0.6 }) +
      path(circle(x - 3 * side, y - 5, 3.6) + circle(x + 6 * side, y - 3, 3.6), '#ffe84a') +
      path(`M${x + 14 * side} ${y + 3}l${9 * side} 3`, 'none', { stroke: '#ff2d4e', width: 3.5 })
    );
  };
  // The snake on the crown has no partner, so it is drawn directly, with side 1, and looks to the
  // right.
  const top = snake(points('128 60, 112 38, 138 26, 124 10'), 1);
  // The snakes are painted over the neck and collar but before the face, which hides their roots.
  // A brow takes exactly three points: start, control point and end of a quadratic curve, written
  // as M136,106Q160,90 186,96 because an array in a template is joined with commas.
  return rimmed(
    sheet,
    jewel(sheet, smooth(sym(points('128 180, 152 190, 158 216, 214 232, 228 264, 128 264')), 0.8), {
      colour: skin,
      bevel: 18,
      shine: 0.3,
    }) +
      metal(sheet, 'M84 220C104 240 152 240 172 220L188 236C164 262 92 262 68 236Z', {
        colour: GOLD,
        bevel: 7,
      }) +
      gemstone(sheet, C, 243, 10, '#00a85a') +
      snakes.map((l) => pair(l, snake)).join('') +
      top +
      jewel(sheet, smooth(sym(points('128 58, 164 66, 182 104, 174 146, 152 184, 128 204')), 0.9), {
        colour: skin,
        bevel: 20,
        shine: 0.3,
      }) +
      both(points('138 122, 158 108, 184 108, 176 126, 156 132'), (p) => path(smooth(p, 0.8), '#0e2c22')) +
      glare(sheet, 161, 119, 14, 9, '#2dff8a', 0.3) +
      both(points('136 106, 160 90, 186 96'), (p) =>
        path(`M${p[0]}Q${p[1]} ${p[2]}`, 'none', { stroke: '#124a30', width: 7 }),
      ) +
      path('M120 150C124 156 132 156 136 150', 'none', { stroke: '#3f8a62', width: 5 }) +
      path(
        'M104 172C116 164 122 168 128 170C134 168 140 164 152 172C144 188 112 188 104 172Z',
        sheet.linear(['#ff4d6a', '#b3123f'], { angle: 90 }),
      ) +
      path('M106 173Q128 178 150 173', 'none', { stroke: '#5e0a24', width: 3 }) +
      metal(sheet, 'M76 88C96 60 160 60 180 88L174 98C150 78 106 78 82 98Z', { colour: GOLD, bevel: 6 }) +
      gemstone(sheet, C, 74, 14, '#00a85a'),
    5,
  );
}

export function golem(sheet: Sheet) {
  const grey = '#8d96a8';
  // The tint sets depth by lightness: the chest is darkest at -0.07, the shoulders have -0.03, the
  // head is plain and the brow lightest at 0.05, so it seems to stand out.
  const boulder = (points: Point[], r = 14, tint = 0) =>
    stone(sheet, softPolygon(points, r), { colour: shade(grey, tint), bevel: 14, grain: 0.34, height: 1.1 });
  // The three cracks are joined as path data, so one stroke with one glow draws them together.
  const veins =
    crack(60, 200, 30, 244, 3) + crack(196, 200, 232, 240, 5) + crack(106, 62, 94, 96, 7, { steps: 4 });
  const rune = (d: string) => path(d, '#d8ffff', { filter: glow(sheet, '#25e0ff', 7) });
  // The dark disc on the cog has a radius of 22 and the lit diamond reaches 18 from the same
  // height, which leaves a dark margin. Eyes and teeth work alike: a dark hollow first, then the
  // glowing shape within it. The teeth are 9 wide and 15 apart, so gaps of 6 remain, and they span
  // x 101 to 155 in a mouth of 94 to 162. The green patches come last, over stone and cracks.
  return rimmed(
    sheet,
    both(points('176 136, 234 130, 256 176, 256 256, 186 256, 168 196'), (p) => boulder(p, 18, -0.03)) +
      boulder(sym(points('128 150, 180 156, 188 262, 128 262')), 12, -0.07) +
      metal(sheet, cog(C, 218, 9, 32, 9), { colour: METALS.brass, bevel: 6 }) +
      path(circle(C, 218, 22), '#0b2a3c') +
      rune(softPolygon(points('128 200, 146 218, 128 236, 110 218'), 3)) +
      boulder(sym(points('128 22, 176 26, 200 64, 196 136, 172 172, 128 176')), 16) +
      boulder(sym(points('128 74, 196 62, 208 88, 190 104, 128 102')), 9, 0.05) +
      both(points('144 104, 186 102, 182 128, 150 126'), (p) => path(softPolygon(p, 6), '#10222e')) +
      both(points('152 108, 180 107, 177 122, 155 121'), (p) => rune(softPolygon(p, 4))) +
      path(softPolygon(points('94 142, 162 142, 156 160, 100 160'), 5), '#10222e') +
      [104, 119, 134, 149].map((x) => rune(roundRect(x - 3, 146, 9, 9, 2))).join('') +
      path(veins, 'none', { stroke: '#2ddcff', width: 5, opacity: 0.9, filter: glow(sheet, '#25e0ff', 5) }) +
      points('64 54, 192 54')
        .map(([x]) => rivet(sheet, x < C ? 74 : 182, 46, 7, METALS.brass))
        .join('') +
      both(points('176 136, 206 126, 240 132, 250 150, 224 144, 206 156, 188 146'), (p) =>
        path(smooth(p), sheet.linear(['#9fdc4a', '#4b9a2c'], { angle: 80 })),
      ),
    5,
  );
}

export function ziraroz(sheet: Sheet) {
  const hide = '#6a2fb8';
  // The grooves run across the horn, the same distance to both sides of the centre line, and
  // shorten as it tapers: with t 0.25 the factor is 16.5 either way. The slice keeps samples 2 to
  // 9, which leaves the root free.
  const horn = (l: Point[]) =>
    bone(sheet, tube(l, [27, 25, 19, 13, 2]), { colour: '#f0dfb8', bevel: 13, grain: 0.1 }) +
    along(l, 3)
      .slice(2, 10)
      .map(({ x, y, t, left }) =>
        path(
          `M${x + left[0] * 22 * (1 - t)} ${y + left[1] * 22 * (1 - t)}L${x - left[0] * 22 * (1 - t)} ${y - left[1] * 22 * (1 - t)}`,
          'none',
          { stroke: '#7d5f38', width: 3.5, opacity: 0.6 },
        ),
      )
      .join('');
  // The sign of h gives the direction: 84 160 8 30 is an upper fang from y 160 down to 190, and 96
  // 212 7 -24 a lower one from 212 up to 188. The base is twice w wide.
  const fang = (x: number, y: number, w: number, h: number) =>
    path(`M${x - w} ${y}H${x + w}L${x} ${y + h}Z`, '#fff4d6');
  // Horns and ears come before the head, which covers their roots. The inner shadow belongs to the
  // mouth alone; the fangs are separate paths painted afterwards, so they stay bright. The roots
  // of the upper fangs, at y 160, 155 and 154, follow the arch of the mouth. The brows come after
  // the glare and cut it off at the top, which makes the look fierce.
  return rimmed(
    sheet,
    both(points('150 214, 204 188, 256 214, 256 262, 150 262'), (p) =>
      jewel(sheet, smooth(p, 0.7), { colour: shade(hide, -0.08), bevel: 20, shine: 0.3 }),
    ) +
      [204, 232]
        .map((x) =>
          both(
            [
              [x - 10, 204],
              [x + 8, 164],
              [x + 14, 208],
            ],
            (p) => bone(sheet, polygon(p), { colour: '#f0dfb8', bevel: 6, grain: 0 }),
          ),
        )
        .join('') +
      pair(points('172 92, 216 100, 244 70, 236 28, 206 4'), horn) +
      both(points('180 120, 214 110, 240 120, 206 150'), (p) =>
        jewel(sheet, softPolygon(p, 6), { colour: hide, bevel: 9, shine: 0.3 }),
      ) +
      jewel(sheet, smooth(sym(points('128 52, 168 62, 192 104, 186 158, 166 206, 128 236')), 0.9), {
        colour: hide,
        bevel: 26,
        shine: 0.4,
      }) +
      path(
        'M74 162C100 150 156 150 182 162C182 196 160 220 128 222S74 196 74 162Z',
        sheet.radial(['#ff7a2a', '#c2162a', '#3a0414'], { cy: 0.7, r: 0.7 }),
        { filter: innerShadow(sheet, { distance: 4, soft: 4 }) },
      ) +
      points('84 160 8 30, 104 155 7 20, 120 154 6 17, 136 154 6 17, 152 155 7 20, 172 160 8 30')
        .map(([x, y, w, h]) => fang(x, y, w, h))
        .join('') +
      points('96 212 7 -24, 116 221 6 -18, 140 221 6 -18, 160 212 7 -24')
        .map(([x, y, w, h]) => fang(x, y, w, h))
        .join('') +
      path(smooth(sym(points('128 126, 140 134, 144 146, 128 144'))), '#22093f') +
      glare(sheet, 161, 116, 23, 12, '#ff9a1f', 0.9) +
      both(points('130 108, 160 92, 202 74, 200 92, 166 110, 138 124'), (p) =>
        jewel(sheet, smooth(p, 0.8), { colour: shade(hide, -0.1), bevel: 8, shine: 0.3 }),
      ) +
      gemstone(sheet, C, 76, 18, '#e31b3d', '#4a2a7a'),
    5,
  );
}
