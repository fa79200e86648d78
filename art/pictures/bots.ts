/** The three machines that play against people: a toy, a duellist, a mastermind. */

import { shade } from '../kit/colour';
import { EDGE, emblems } from '../kit/emblems';
import { glow, innerShadow, outline } from '../kit/light';
import { facets, gleam, jewel, METALS, metal } from '../kit/materials';
import { gemstone, rays, rivet } from '../kit/motifs';
import { points, put, sym, tube } from '../kit/place';
import { circle, corners, roundRect, smooth, softPolygon } from '../kit/shapes';
import { createSheet, type Draw, group, path, type Sheet } from '../kit/svg';
import { symbol } from '../kit/symbols';

const SIZE = 256;
const C = 128;
/**
 * A shape that shines: the glow takes the colour of the fill.
 */
const lit = (sheet: Sheet, d: string, colour: string, radius = 6) =>
  path(d, colour, { filter: glow(sheet, colour, radius) });

/** Round, tinny and proud of every block. */
function beginner(sheet: Sheet) {
  const tin = '#ffb224';
  // The pupil is moved 2 to the right and the highlight 3 to the left in both eyes alike.
  // Mirroring them would make the robot squint.
  const eye = (x: number) =>
    path(circle(x, 110, 21), '#e6fff4') +
    path(circle(x + 2, 112, 12), '#0c3a34') +
    path(circle(x - 3, 106, 4.5), '#ffffff');
  // From back to front. The head comes after neck and ears and hides their inner parts: the left
  // ear spans 18 to 58, the head begins at 38, so 20 stay in sight. The body runs down to 270,
  // past the sheet's edge at 256, so that its lower rim is cut off. The gleam repeats the outline
  // of the dark face and must follow it, and it comes last to lie over eyes and mouth like glass.
  return (
    metal(sheet, roundRect(122, 14, 12, 40, 4), { colour: METALS.silver, bevel: 4, angle: 0 }) +
    jewel(sheet, circle(C, 18, 16), { colour: '#ff3d5e', bevel: 10 }) +
    jewel(sheet, smooth(sym(points('128 188, 176 192, 206 216, 214 270, 128 270')), 0.8), {
      colour: '#2fb4a0',
      bevel: 16,
    }) +
    group(symbol(sheet, 'heart'), { x: 106, y: 206, scale: 0.18 }) +
    metal(sheet, roundRect(100, 176, 56, 22, 6), { colour: METALS.silver, bevel: 5 }) +
    jewel(sheet, circle(38, 114, 20, 26) + circle(218, 114, 20, 26), { colour: '#ff6a3d', bevel: 12 }) +
    jewel(sheet, roundRect(38, 44, 180, 142, 58), { colour: tin, bevel: 26 }) +
    path(roundRect(60, 74, 136, 88, 38), '#0f4a48', {
      filter: innerShadow(sheet, { distance: 5, soft: 5 }),
    }) +
    eye(98) +
    eye(158) +
    path('M108 140Q128 158 148 140', 'none', { stroke: '#5affc8', width: 7 }) +
    path(circle(78, 134, 8, 5) + circle(178, 134, 8, 5), '#ff7a9a') +
    gleam(sheet, roundRect(60, 74, 136, 88, 38), { inset: 7, width: 6, strength: 0.45 })
  );
}

/** A knight's bucket helmet with a plume, and a blade at hand. */
function intermediate(sheet: Sheet) {
  const steel = '#6f9ad8';
  // The points give the right half, from the middle line at 128 and back to it; sym supplies the
  // other half.
  const helmet = softPolygon(sym(points('128 40, 184 50, 196 96, 188 196, 128 216')), 16);
  // The sword comes first and so stands behind the helmet. Both plumes start at y = 54, under the
  // helmet's top at 40, which hides their roots; the yellow one lies over the orange. The golden
  // upright covers 118 to 138 and crosses the slit between the eyes, which end at 111 and begin
  // again at 145, so it must not grow much wider.
  return (
    put(sheet, (s) => emblems.sword(s, { gem: '#22cfe1' }), { x: 222, y: 120, size: 250, turn: 14 }) +
    [points('128 54, 112 16, 64 8, 30 38, 14 90'), points('128 54, 120 28, 80 28, 52 58, 42 104')]
      .map((l, i) =>
        jewel(sheet, tube(l, [10, 20, 21, 15, 3]), {
          colour: i ? '#ffd23a' : '#f08a1c',
          bevel: 12,
          shine: 0.5,
        }),
      )
      .join('') +
    metal(sheet, smooth(sym(points('128 196, 180 200, 232 222, 246 270, 128 270')), 0.8), {
      colour: shade(steel, -0.08),
      bevel: 14,
    }) +
    metal(sheet, helmet, { colour: steel, bevel: 15, angle: 10 }) +
    path(softPolygon(points('70 96, 186 96, 184 128, 72 128'), 9), '#140a2c', {
      filter: innerShadow(sheet, { distance: 4, soft: 3 }),
    }) +
    lit(sheet, circle(100, 112, 11) + circle(156, 112, 11), '#7dff9a', 5) +
    path(circle(97, 109, 4) + circle(153, 109, 4), '#ffffff') +
    metal(
      sheet,
      softPolygon(points('118 42, 138 42, 138 214, 118 214'), 4) +
        softPolygon(points('62 134, 194 134, 193 152, 63 152'), 4),
      { colour: '#f2b21c', bevel: 6 },
    ) +
    points('84 170, 102 170, 84 188, 102 188, 154 170, 172 170, 154 188, 172 188')
      .map(([x, y]) => path(circle(x, y, 5), '#140a2c'))
      .join('') +
    points('128 143, 74 143, 182 143, 128 58')
      .map(([x, y]) => rivet(sheet, x, y, 5, '#ffe08a'))
      .join('')
  );
}

/** A thinking stone in a golden setting, under a crown of its own. */
function expert(sheet: Sheet) {
  const violet = '#a12bd4';
  // Kept as points because facets works on corners and not on a path. The golden setting below has
  // the same middle and start angle with a radius of 100, so an even rim is left round the stone.
  const stoneFace = corners(C, 128, 8, 84, -112.5);
  // With a side of 1 or -1 the same four corners serve both eyes, mirrored about C. The upper edge
  // falls from 108 outside to 122 inside, which gives the stern look. The glowing pupils, 36 from
  // the middle, lie within it.
  const lid = (side: number) =>
    softPolygon(
      [
        [C + side * 14, 122],
        [C + side * 54, 108],
        [C + side * 50, 132],
        [C + side * 20, 138],
      ],
      5,
    );
  // The setting must come before the stone, which would otherwise be covered. The mouth is drawn
  // twice, a dark stroke of 8 and a light one of 3 over it, so 2.5 of dark remain above and below.
  // The crown, 256 × 0.345 = 88 wide, starts at 84 and is thereby centred. Of the four loose
  // stones, those on the left are pink and those on the right blue, by their odd or even place in
  // the list.
  return (
    jewel(sheet, smooth(sym(points('128 208, 172 212, 232 232, 246 272, 128 272')), 0.8), {
      colour: '#2c2a52',
      bevel: 16,
    }) +
    metal(sheet, 'M76 204H180L192 232C160 250 96 250 64 232Z', { colour: '#f2b21c', bevel: 9 }) +
    gemstone(sheet, C, 228, 10, '#22cfe1') +
    metal(sheet, softPolygon(corners(C, 128, 8, 100, -112.5), 9), { colour: '#f2b21c', bevel: 10 }) +
    facets(sheet, stoneFace, { colour: violet, width: 26 }) +
    path(lid(1) + lid(-1), '#1c0536') +
    lit(sheet, circle(C + 36, 122, 8) + circle(C - 36, 122, 8), '#fff07a', 5) +
    path('M104 164H152', 'none', { stroke: '#1c0536', width: 8 }) +
    path('M108 164H148', 'none', { stroke: '#ff9af0', width: 3 }) +
    group(symbol(sheet, 'crown'), { x: 84, y: -1, scale: 0.345 }) +
    points('20 74, 236 74, 14 168, 242 168')
      .map(([x, y], i) =>
        facets(
          sheet,
          [
            [x, y - 17],
            [x + 11, y],
            [x, y + 17],
            [x - 11, y],
          ],
          { colour: i % 2 ? '#22cfe1' : '#ff5fd0', width: 5 },
        ),
      )
      .join('')
  );
}

/**
 * The key goes into the file name, and the colour tints the ground behind the bot, not the bot
 * itself.
 */
const BOTS: Record<string, [colour: string, draw: Draw]> = {
  beginner: ['#3fc27a', beginner],
  intermediate: ['#c0482a', intermediate],
  expert: ['#1f5fb8', expert],
};

export const pictures = Object.fromEntries(
  Object.entries(BOTS).map(([level, [colour, draw]]) => [
    `bot_${level}.jpg`,
    {
      width: SIZE,
      height: SIZE,
      oversample: 2,
      quality: 90,
      // The files are JPEGs, which have no transparency, so the ground has to fill the whole
      // sheet.
      svg: () => {
        const sheet = createSheet(SIZE, SIZE, { oversample: 2 });
        const all = 'M0 0H256V256H0Z';
        // Ground, then rays, then the bot. The rays reach 190 because the corners lie 181 from the
        // middle. The outline is put on the group, so it follows the bot's silhouette and not its
        // single parts.
        sheet.add(
          path(all, sheet.radial([shade(colour, 0.16), colour, shade(colour, -0.26)], { r: 0.74 })),
          rays(sheet, C, C, 190, '#ffffff', { count: 14, opacity: 0.3 }),
          group(draw(sheet), { filter: outline(sheet, 5, EDGE) }),
        );
        return sheet.toString();
      },
    },
  ]),
);
