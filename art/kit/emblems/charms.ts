/** What protects, shows and opens. */
import { mix, shade } from '../colour';
import { lettering } from '../lettering';
import { innerShadow } from '../light';
import { body, glass, gleam, jewel, METALS, metal, reflect, wood } from '../materials';
import { gemstone, rivet } from '../motifs';
import { points, put } from '../place';
import { circle, corners, ring, roundRect, smooth, softPolygon } from '../shapes';
import { group, path, type Sheet } from '../svg';
import { symbol } from '../symbols';
import { C, EDGE, GOLD, rimmed, spin } from './rim';

/**
 * Used twice by the shield: once for the metal trim, and once more at 0.8 of the size for the
 * coloured face. Its width of 212 shrinks to about 170, and what remains uncovered is the border.
 * A change here therefore reshapes both, and they can't drift apart.
 */
const SHIELD = 'M128 8C164 26 200 32 234 32C240 128 212 204 128 250C44 204 16 128 22 32C56 32 92 26 128 8Z';

/** @param options sign: what it shows */
export const shield = (
  sheet: Sheet,
  {
    colour = '#2368e8',
    trim = METALS.silver,
    sign,
    size = 150,
  }: { colour?: string; trim?: string; sign?: (sheet: Sheet) => string; size?: number } = {},
) =>
  rimmed(
    sheet,
    metal(sheet, SHIELD, { colour: trim, bevel: 11 }) +
      spin(jewel(sheet, SHIELD, { colour, bevel: 18, shine: 0.6 }), 0, 0.8, C, 122) +
      (sign ? put(sheet, sign, { x: C, y: 118, size }) : ''),
    5,
  );

export function eye(sheet: Sheet, { colour = '#22b8e8' }: { colour?: string } = {}) {
  const lid = 'M6 128C44 66 88 44 128 44S212 66 250 128C212 190 168 212 128 212S44 190 6 128Z';
  // The white is an outline of its own, from x 26 to 230 within the lid's 6 to 250, so 20 of gold
  // show at each corner. Iris and pupil follow. The iris has its own shine turned off, because the
  // two white spots take its place: a large one at the upper left and a fainter one opposite.
  return rimmed(
    sheet,
    metal(sheet, lid, { colour: GOLD, bevel: 10 }) +
      group(
        path(
          'M26 128C56 80 94 62 128 62S200 80 230 128C200 176 162 194 128 194S56 176 26 128Z',
          sheet.radial(['#ffffff', '#f4f0ff', '#a99fd0']),
          { filter: innerShadow(sheet, { distance: 6, soft: 5, opacity: 0.55 }) },
        ),
      ) +
      jewel(sheet, circle(C, C, 58), { colour, bevel: 26, shine: 0 }) +
      path(circle(C, C, 27), '#0d0722') +
      path(circle(106, 104, 14), '#ffffff') +
      path(circle(146, 152, 6), '#ffffff', { opacity: 0.7 }),
    5,
  );
}

/** @param options text: on its face, instead of hands */
export function clock(sheet: Sheet, { colour = GOLD, text }: { colour?: string; text?: string } = {}) {
  // Twelve marks at a radius of 74, within the face of 86. Each third one, beginning with the
  // first, is larger, which marks the quarters.
  const ticks = corners(C, 142, 12, 74).map(([x, y], i) => path(circle(x, y, i % 3 ? 3.5 : 6), '#4a3a78'));
  // The knobs come first, and the case hides their lower ends: the stem reaches down to y 46 and
  // the case starts at y 36. The small side knob is the same kind of piece, turned by 42 degrees
  // around the middle of the case. A text replaces both marks and hands; an empty one counts as
  // none. Without it, the long hand points straight up and the shorter one 30 degrees below the
  // horizontal, so the clock shows four. The reflection lies over either.
  return rimmed(
    sheet,
    metal(sheet, roundRect(112, 14, 32, 32, 6), { colour: shade(colour, -0.06), bevel: 6 }) +
      metal(sheet, roundRect(98, 4, 60, 24, 11), { colour, bevel: 7 }) +
      spin(metal(sheet, roundRect(112, 22, 32, 24, 8), { colour, bevel: 6 }), 42, 1, C, 142) +
      metal(sheet, circle(C, 142, 106), { colour, bevel: 13 }) +
      path(
        circle(C, 142, 86),
        sheet.radial(['#ffffff', '#f6f0ff', '#c4b6ea'], { cx: 0.42, cy: 0.4, r: 0.7 }),
        { filter: innerShadow(sheet, { distance: 6, soft: 5, opacity: 0.5 }) },
      ) +
      (text
        ? path(
            lettering(text, { font: 'nunito-900', size: 84, x: C - 4, y: 171, align: 'middle', tracking: -2 })
              .d,
            '#d5162f',
          )
        : ticks.join('') +
          path('M128 142V84', 'none', { stroke: EDGE, width: 13 }) +
          path('M128 142L166 164', 'none', { stroke: '#e0163f', width: 11 }) +
          path(circle(C, 142, 11), EDGE)) +
      reflect(sheet, circle(C, 142, 86), { inset: 6, strength: 0.6, reach: 0.3 }),
    5,
  );
}

/** A seer's ball; what it shows is drawn small into it. */
export function crystalBall(
  sheet: Sheet,
  { shows = (s) => symbol(s, 'diamond') }: { shows?: (sheet: Sheet) => string } = {},
) {
  // One outline for the colour, the glass and the gleam, so that they stay flush when the ball is
  // moved or resized.
  const ball = circle(C, 108, 98);
  // The stand starts at y 184 and the ball reaches down to 206, so the ball seems to sink into it.
  // The pale mist lies behind what the ball shows, to set it off from the dark. The glass must
  // come after it, or the thing would seem to float in front of the ball.
  return rimmed(
    sheet,
    metal(sheet, 'M66 184C92 206 164 206 190 184L214 232C216 246 204 250 190 250H66C52 250 40 246 42 232Z', {
      colour: GOLD,
      bevel: 11,
    }) +
      path(ball, sheet.radial(['#ffc8ff', '#c85cff', '#6420c8', '#2a0b78'], { cx: 0.5, cy: 0.56, r: 0.56 })) +
      path(
        circle(C, 122, 64, 54),
        sheet.radial([
          [0, '#ffffff', 0.9],
          [1, '#ffffff', 0],
        ]),
      ) +
      put(sheet, shows, { x: C, y: 116, size: 104 }) +
      glass(sheet, ball, { colour: '#f3c8ff', tint: 0.18, rim: 5 }) +
      gleam(sheet, ball, { inset: 14, width: 14 }),
    5,
  );
}

/**
 * The key is drawn upright, where its parts are easy to place, and turned by 32 degrees as a
 * whole, with its dark line already around it. The even-odd rule turns the two small circles in
 * the head into holes. The shaft runs up into the head, and the collar at y 108 and the stone
 * cover the joins.
 */
export const key = (sheet: Sheet, { colour = GOLD }: { colour?: string } = {}) =>
  spin(
    rimmed(
      sheet,
      metal(sheet, 'M114 104H142V244H114Z', { colour, bevel: 8, angle: 0 }) +
        metal(
          sheet,
          softPolygon(points('140 176, 186 176, 186 198, 166 198, 166 212, 186 212, 186 238, 140 238'), 4),
          { colour, bevel: 7 },
        ) +
        metal(sheet, `${circle(C, 62, 56)}${circle(92, 62, 12)}${circle(164, 62, 12)}`, {
          colour,
          bevel: 10,
          rule: 'evenodd',
        }) +
        metal(sheet, roundRect(100, 108, 56, 18, 9), { colour, bevel: 6 }) +
        gemstone(sheet, C, 62, 21, '#22cfe1', shade(colour, 0.04)),
      5,
    ),
    32,
  );

/**
 * The shackle is one closed shape, out along its outer curve and back along the inner one. Its
 * legs end at y 126, and the body, which starts at y 110, is drawn over them. The four rivets sit
 * 24 in from the nearest edges of the body; if it changes size, they have to move along.
 */
export const padlock = (sheet: Sheet, { colour = GOLD }: { colour?: string } = {}) =>
  rimmed(
    sheet,
    metal(sheet, 'M58 126V84C58 -14 198 -14 198 84V126H166V84C166 28 90 28 90 84V126Z', {
      colour: METALS.silver,
      bevel: 10,
      angle: 0,
    }) +
      metal(sheet, roundRect(28, 110, 200, 138, 26), { colour, bevel: 15, height: 0.9 }) +
      path(`${circle(C, 166, 21)}M118 176L110 218H146L138 176Z`, EDGE) +
      rivet(sheet, 52, 134, 7, colour) +
      rivet(sheet, 204, 134, 7, colour) +
      rivet(sheet, 52, 224, 7, colour) +
      rivet(sheet, 204, 224, 7, colour),
    5,
  );

/** @param options what lies beneath the lens */
export function magnifier(sheet: Sheet, { shows }: { shows?: (sheet: Sheet) => string } = {}) {
  const lens = circle(104, 104, 76);
  // The handle is drawn hanging down from the lens's middle and then turned by -45 degrees, which
  // brings it to the lower right. What the lens shows is put into a box of 116, whose corners lie
  // 82 from the middle, beyond the radius of 76, so it is clipped. The metal ring has that same 76
  // as its inner radius: it hides the edge of the glass and the top of the handle.
  return rimmed(
    sheet,
    group(
      wood(sheet, roundRect(-18, 92, 36, 96, 15), { colour: '#b0562a', bevel: 9, grain: 0.15 }) +
        metal(sheet, roundRect(-15, 80, 30, 26, 5), { colour: GOLD, bevel: 6 }),
      { x: 104, y: 104, turn: -45 },
    ) +
      path(lens, sheet.radial(['#f2fdff', '#a4e2f7', '#4ba6d8'])) +
      (shows ? group(put(sheet, shows, { x: 104, y: 104, size: 116 }), { clip: sheet.clip(lens) }) : '') +
      glass(sheet, lens, { tint: 0.1, rim: 3 }) +
      metal(sheet, ring(104, 104, 96, 76), { colour: GOLD, bevel: 9 }) +
      gleam(sheet, lens, { inset: 9, width: 10, strength: 0.8 }),
    5,
  );
}

/** A lady's mirror with a light in it. */
export function mirror(sheet: Sheet) {
  // The face measures 66 by 70 and the frame 90 by 94, which leaves 24 of gold all around.
  const face = circle(C, 100, 66, 70);
  // The grip goes behind the frame. The two slanting streaks run past the glass and are cut off by
  // the clip. As the frame is taller than wide, its middle line lies 78 from the centre sideways
  // but 82 up and down; hence two of the four stones, set at 79, are moved by 3.
  return rimmed(
    sheet,
    metal(sheet, 'M112 166H144L150 226C150 254 106 254 106 226Z', { colour: GOLD, bevel: 9, angle: 0 }) +
      metal(sheet, circle(C, 100, 90, 94), { colour: GOLD, bevel: 12 }) +
      path(face, sheet.linear(['#f4feff', '#8fd8fa', '#3c8de0', '#9fe8ff'])) +
      group(path('M40 120L130 0H160L60 150ZM92 170L200 30H214L110 184Z', '#ffffff', { opacity: 0.7 }), {
        clip: sheet.clip(face),
      }) +
      corners(C, 100, 4, 79, 0)
        .map(([x, y], i) =>
          gemstone(sheet, x, y + (i === 1 ? 3 : i === 3 ? -3 : 0), 8, i % 2 ? '#e31b3d' : '#a12bd4', GOLD),
        )
        .join(''),
    5,
  );
}

/** Lightning. */
export const bolt = (sheet: Sheet, { colour = '#ffd21f' }: { colour?: string } = {}) =>
  rimmed(
    sheet,
    jewel(sheet, softPolygon(points('150 4, 46 146, 116 146, 84 252, 214 98, 142 98, 186 4'), 6), {
      colour,
      bevel: 14,
    }),
    5,
  );

/** A feathered wing that spreads to the right from x 0. */
export function wing(sheet: Sheet, { colour = '#f4f6ff', accent = '#a9b8ea', scale = 1 } = {}) {
  // Three numbers a feather: turn, length and width. Each is drawn along the x axis from 0 and
  // then turned, from -34 to 28 degrees, so that they fan out from one point. The further down,
  // the shorter they are and the more they take on the accent: the last has 62/90 of it, about
  // 0.69.
  const feathers = points('0 178 26, 14 168 27, 29 148 27, 45 122 26, 62 94 24').map(([turn, length, w]) =>
    group(
      body(
        sheet,
        `M0 ${-w * 0.5}C${length * 0.4} ${-w} ${length * 0.85} ${-w * 0.9} ${length} 0C${length * 0.8} ${w * 0.9} ${length * 0.4} ${w * 0.8} 0 ${w * 0.5}Z`,
        { colour: mix(colour, accent, turn / 90), bevel: 8 },
      ),
      { turn: turn - 34 },
    ),
  );
  // Reversed, so that the top feather is drawn last and overlaps the ones below. This turns the
  // array itself around, which does no harm as it isn't used again. The shoulder then covers the
  // point where the feathers meet.
  return group(
    feathers.reverse().join('') +
      jewel(sheet, smooth(points('-10 -16, 34 -44, 74 -46, 84 -26, 58 4, 22 34, -8 26')), {
        colour,
        bevel: 14,
        shine: 0.4,
      }),
    { scale },
  );
}

/** A spread pair of wings behind a thing whose middle is the box's. */
export const wings = (sheet: Sheet, options?: { colour: string; accent: string }) =>
  rimmed(
    sheet,
    group(wing(sheet, options), { x: 150, y: 128, scale: 0.62 }) +
      group(wing(sheet, options), { x: 106, y: 128, scale: [-0.62, 0.62] }),
    4,
  );

/** A flag on its staff. */
export const flag = (sheet: Sheet, { colour = '#f0263f' }: { colour?: string } = {}) =>
  rimmed(
    sheet,
    jewel(sheet, 'M70 26C110 6 142 54 234 28C214 60 214 90 234 130C150 154 112 108 70 130Z', {
      colour,
      bevel: 16,
      shine: 0.5,
    }) +
      metal(sheet, roundRect(50, 14, 20, 236, 8), { colour: '#c98a4a', bevel: 6, angle: 0 }) +
      metal(sheet, circle(60, 18, 16), { colour: GOLD, bevel: 8 }),
    5,
  );

/** A flame as a sign. */
export const fire = (sheet: Sheet) =>
  rimmed(
    sheet,
    jewel(
      sheet,
      'M128 250C62 250 26 206 34 152C40 116 66 104 70 66C92 80 100 96 102 116C118 88 122 44 104 6C168 30 178 78 176 112C186 104 190 92 188 78C218 104 226 132 224 160C222 212 188 250 128 250Z',
      { colour: '#ff5a1f', bevel: 22 },
    ) +
      path(
        'M128 240C92 240 76 210 86 182C94 160 116 152 122 118C148 138 152 158 150 174C158 170 162 162 162 154C182 188 170 240 128 240Z',
        sheet.linear(['#ffd23a', '#fff6b0'], { angle: 90 }),
      ),
    5,
  );
