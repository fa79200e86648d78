/** The things of the main menu. */
import { shade } from '../colour';
import { innerShadow, outline } from '../light';
import { body, gleam, jewel, leather, METALS, metal, paper } from '../materials';
import { gemstone } from '../motifs';
import { piece } from '../pieces';
import { type Point, points } from '../place';
import { circle, cog, polygon, ring, roundRect, smooth, softPolygon, starCorners } from '../shapes';
import { group, path, type Sheet } from '../svg';
import { symbol } from '../symbols';
import { C, EDGE, GOLD, rimmed, spin } from './rim';

/** A folded map with a route. */
export function map(sheet: Sheet) {
  const sea = '#3fb3e8';
  // Takes corner points already parsed by the caller; inside this helper the parameter `points`
  // hides the imported function of the same name, so text such as '14 62, 90 36' can't be parsed
  // here. Bevel and height stay the same for the three panels, so the tint alone tells lit from
  // shaded.
  const fold = (points: Point[], tint: string) =>
    body(sheet, polygon(points), { colour: tint, bevel: 6, height: 0.6 });
  // The land runs from x 44 to x 214 and so crosses both creases, at 90 and 166. That is why the
  // middle panel's shade is painted a second time after it.
  const land = smooth(
    points('44 96, 82 74, 118 92, 150 88, 196 84, 214 112, 200 158, 158 176, 118 160, 76 188, 46 166'),
  );
  // Later markup paints over earlier markup: paper, sea, shade of the middle panel, land, then a
  // lighter shade so that the fold shows across the land too. The route gets its dashes by
  // replacing the first '/>' in what `path` returns; if that ending changed, the replacement would
  // do nothing and the route would become a solid line. The pin has its own outline inside the
  // group, because the outer rim follows the whole map and would leave the pin without an edge
  // against the land.
  return rimmed(
    sheet,
    fold(points('14 62, 90 36, 90 208, 14 234'), '#efdcae') +
      fold(points('90 36, 166 62, 166 234, 90 208'), '#d9bd84') +
      fold(points('166 62, 242 36, 242 208, 166 234'), '#efdcae') +
      path(polygon(points('28 74, 90 52, 166 78, 228 56, 228 196, 166 218, 90 192, 28 214')), sea) +
      path(polygon(points('90 52, 166 78, 166 218, 90 192')), '#1d7fc0', { opacity: 0.55 }) +
      path(land, '#7ac943') +
      path(polygon(points('90 52, 166 78, 166 218, 90 192')), '#0c3a5c', { opacity: 0.2 }) +
      path('M58 158C86 128 104 160 128 138S160 106 184 112', 'none', { stroke: '#ffffff', width: 9 }).replace(
        '/>',
        ' stroke-dasharray="1 18"/>',
      ) +
      group(
        jewel(sheet, 'M186 116C164 84 152 68 152 46A34 34 0 0 1 220 46C220 68 208 84 186 116Z', {
          colour: '#ff2d4e',
          bevel: 14,
        }) + path(circle(186, 46, 12), '#ffffff'),
        { filter: outline(sheet, 4, EDGE) },
      ),
    6,
  );
}

/** A target with an arrow in it. */
export function target(sheet: Sheet) {
  // The radii must fall from 104 to 34, since each smaller disc is painted over the larger one and
  // leaves a band of it in view: 22, 24 and 24 units wide. The first disc alone gets a bevelled
  // body; the others are flat gradients lying on it. `satisfies` keeps each pair a tuple, so that
  // `r` is a number and `colour` a string after the destructuring.
  const rings = (
    [
      [104, '#f4f1ff'],
      [82, '#f0263f'],
      [58, '#f4f1ff'],
      [34, '#f0263f'],
    ] satisfies [number, string][]
  ).map(([r, colour], i) =>
    i === 0
      ? body(sheet, circle(112, 144, r), { colour, bevel: 12 })
      : path(circle(112, 144, r), sheet.linear([shade(colour, 0.03), shade(colour, -0.06)])),
  );
  // The shaft starts at 112 144, the middle of the rings, so the two must move together. It is
  // drawn before the feathers, which cover its outer end, and the whole arrow has an outline of
  // its own to stand out from the red and white bands.
  return rimmed(
    sheet,
    rings.join('') +
      group(
        path('M112 144L204 52', 'none', { stroke: '#b06a22', width: 15 }) +
          path('M110 140L200 50', 'none', { stroke: '#f0b060', width: 5 }) +
          jewel(sheet, softPolygon(points('186 70, 184 34, 214 6, 220 36, 250 42, 222 72'), 5), {
            colour: '#2f9bff',
            bevel: 9,
          }),
        { filter: outline(sheet, 4, EDGE) },
      ),
    6,
  );
}

/** A sword, its tip upwards. */
export function sword(sheet: Sheet, { gem = '#e31b3d' }: { gem?: string } = {}) {
  // The blade is two halves that meet at x 128, the left one pale and the right one dark, which
  // makes the ridge. Order hides the joints: the blade ends at y 172 and the grip begins at 184,
  // and the guard, painted after both, covers y 160 to 192. The gem comes last and sits on the
  // lower end of the grip.
  return rimmed(
    sheet,
    path('M128 0L154 62V172H128Z', sheet.linear(['#c3d2e6', '#7f93b3'], { angle: 90 })) +
      path('M128 0L102 62V172H128Z', sheet.linear(['#ffffff', '#cfdcee'], { angle: 90 })) +
      path('M128 40V168', 'none', { stroke: '#6d81a2', width: 5, opacity: 0.7 }) +
      leather(sheet, roundRect(116, 184, 24, 44, 5), { colour: '#7b3f24', bevel: 5, grain: 0.1 }) +
      metal(
        sheet,
        'M70 160C90 172 166 172 186 160C196 168 194 186 182 188C160 192 96 192 74 188C62 186 60 168 70 160Z',
        { colour: GOLD, bevel: 8 },
      ) +
      gemstone(sheet, C, 234, 13, gem, GOLD),
    5,
  );
}

/**
 * Each sword brings its own rim, so the dark line of the upper one stays visible where they cross;
 * a single rim around both would lose it. The second in the sum lies on top, here the one with the
 * default gem. The turns are equal and opposite, so the pair stays balanced.
 */
export const swords = (sheet: Sheet) =>
  spin(sword(sheet, { gem: '#2f9bff' }), -43, 1.16, 128, 132) + spin(sword(sheet), 43, 1.16, 128, 132);

/** Two pawns side by side. */
export const together = (sheet: Sheet) =>
  group(piece(sheet, 'pawn', 'blue', { rim: 9 }), { x: -4, y: -14, scale: 0.64 }) +
  group(piece(sheet, 'pawn', 'red', { rim: 9 }), { x: 96, y: 4, scale: 0.64 });

/** A world with a ring of gold. */
export function globe(sheet: Sheet) {
  // One outline serves as the ball's body, as the clip for the land and as the path of the gleam,
  // so a change of radius keeps the three in step. With radius 92 it spans 36 to 220, and the
  // orbit from 18 to 236 sticks out on both sides.
  const ball = circle(C, C, 92);
  // Both halves of the orbit share the end points 18 172 and 236 84, which closes the ring. It is
  // split in two so that the back can be painted before the ball and the front after it; changing
  // an end in one string means changing it in the other.
  const orbit = (front: boolean) =>
    path(front ? 'M18 172C52 196 176 158 236 84' : 'M18 172C4 150 60 110 128 84S226 56 236 84', 'none', {
      stroke: GOLD,
      width: 15,
    }) + path(front ? 'M24 170C60 188 172 152 230 86' : '', 'none', { stroke: '#fff0a8', width: 4 });
  // Order makes the depth: back of the orbit, ball, clipped land, gleam over the land, front of
  // the orbit. The moon at 224 92 comes last; its radius of 17 covers the place at 236 84 where
  // the halves meet, about 14 units away.
  return rimmed(
    sheet,
    orbit(false) +
      jewel(sheet, ball, { colour: '#1f8df2', bevel: 30 }) +
      group(
        path(
          smooth(points('64 66, 104 44, 138 52, 130 80, 104 92, 100 118, 72 122, 46 104')) +
            smooth(points('146 96, 186 84, 214 108, 206 146, 180 178, 154 160, 158 130, 140 118')) +
            smooth(points('78 150, 110 146, 124 170, 108 206, 88 196')),
          sheet.linear(['#b2ee4e', '#2fae45']),
        ),
        { clip: sheet.clip(ball) },
      ) +
      gleam(sheet, ball, { inset: 12, width: 11, strength: 0.8 }) +
      orbit(true) +
      jewel(sheet, circle(224, 92, 17), { colour: '#ff4d6a', bevel: 10 }),
    6,
  );
}

/** The stick of an old machine. */
export const joystick = (sheet: Sheet) =>
  rimmed(
    sheet,
    metal(sheet, 'M116 92H140L144 186H112Z', { colour: METALS.silver, bevel: 6, angle: 0 }) +
      jewel(sheet, circle(C, 62, 54), { colour: '#f0203f', bevel: 28 }) +
      body(sheet, 'M44 168C44 152 212 152 212 168L238 226C240 240 226 246 212 246H44C30 246 16 240 18 226Z', {
        colour: '#5b42c8',
        bevel: 14,
      }) +
      path(circle(C, 176, 42, 13), '#1b0f45') +
      metal(sheet, 'M116 120H140L142 180C136 186 120 186 114 180Z', {
        colour: METALS.silver,
        bevel: 6,
        angle: 0,
      }) +
      (
        [
          [62, 212, '#ffd23a'],
          [194, 212, '#2fd4e8'],
        ] satisfies [number, number, string][]
      )
        .map(([x, y, c]) => jewel(sheet, circle(x, y, 18, 14), { colour: c, bevel: 9 }))
        .join(''),
    6,
  );

/** A traveller's bag. */
export function backpack(sheet: Sheet) {
  const brown = '#c26a2a';
  // `x` is the left edge of a strap 24 wide. The buckle is 34 wide and overhangs it by 5 on either
  // side. Its second rectangle becomes a hole through the 'evenodd' rule; without that the buckle
  // would be a full plate. The calls with 66 and 166 give 66 to 90 and 166 to 190, mirrored about
  // 128.
  const strap = (x: number) =>
    leather(sheet, roundRect(x, 96, 24, 132, 7), { colour: '#7a3a1c', bevel: 5, grain: 0.08 }) +
    metal(sheet, roundRect(x - 5, 138, 34, 28, 6) + roundRect(x + 5, 146, 14, 12, 2), {
      colour: GOLD,
      bevel: 4,
      rule: 'evenodd',
    });
  // Painted from back to front: the handle and side pockets come first so that the main bag hides
  // the handle's ends and the pockets' inner 20 units. The flap then covers the top of the bag,
  // and the straps run over the flap.
  return rimmed(
    sheet,
    path('M94 62C94 10 162 10 162 62', 'none', { stroke: '#7a3a1c', width: 16 }) +
      leather(sheet, roundRect(10, 130, 50, 86, 20) + roundRect(196, 130, 50, 86, 20), {
        colour: shade(brown, -0.08),
        bevel: 12,
        grain: 0.08,
      }) +
      leather(
        sheet,
        'M40 112C40 62 74 44 128 44S216 62 216 112V216C216 238 204 246 186 246H70C52 246 40 238 40 216Z',
        { colour: brown, bevel: 18, grain: 0.08 },
      ) +
      leather(sheet, 'M36 118C36 62 74 40 128 40S220 62 220 118C220 142 176 152 128 152S36 142 36 118Z', {
        colour: shade(brown, 0.07),
        bevel: 15,
        grain: 0.06,
      }) +
      strap(66) +
      strap(166) +
      leather(sheet, roundRect(96, 172, 64, 56, 14), { colour: shade(brown, 0.05), bevel: 9, grain: 0.06 }) +
      group(symbol(sheet, 'rhombus', '#22cfe1'), { x: 105, y: 80, scale: 0.18 }),
    6,
  );
}

/** A medal with a star, on a ribbon. */
export const medal = (sheet: Sheet) =>
  rimmed(
    sheet,
    path(
      polygon(points('44 4, 104 4, 150 112, 104 128')),
      sheet.linear(['#ff4b5f', '#c3123c'], { angle: 70 }),
    ) +
      path(
        polygon(points('212 4, 152 4, 106 112, 152 128')),
        sheet.linear(['#4f9bff', '#1c4fc4'], { angle: 70 }),
      ) +
      metal(sheet, polygon(starCorners(C, 164, 16, 88, 78)), { colour: GOLD, bevel: 9, height: 0.9 }) +
      path(circle(C, 164, 62), '#5326c4', {
        filter: innerShadow(sheet, { distance: 5, soft: 4, opacity: 0.5 }),
      }) +
      metal(sheet, softPolygon(starCorners(C, 167, 5, 60, 28), 5), { colour: '#ffe45a', bevel: 10 }),
    6,
  );

/**
 * `colour` drives the cup, its handles, lip, foot and the setting of the gem through small shades,
 * while the base stays violet for each metal. The handles are painted first so that the cup hides
 * their inner ends, and the base from y 206 covers the lower edge of the foot.
 */
export const trophy = (
  sheet: Sheet,
  { colour = GOLD, gem = '#e31b3d' }: { colour?: string; gem?: string } = {},
) =>
  rimmed(
    sheet,
    metal(
      sheet,
      'M62 40H30C14 40 10 54 12 68C16 108 46 132 84 136L80 114C54 110 36 92 34 62H62ZM194 40H226C242 40 246 54 244 68C240 108 210 132 172 136L176 114C202 110 220 92 222 62H194Z',
      { colour: shade(colour, -0.03), bevel: 7 },
    ) +
      metal(sheet, 'M54 14H202C204 88 186 142 146 152V196H110V152C70 142 52 88 54 14Z', {
        colour,
        bevel: 14,
        height: 0.9,
        angle: 10,
      }) +
      metal(sheet, roundRect(44, 8, 168, 24, 12), { colour: shade(colour, 0.05), bevel: 7 }) +
      metal(sheet, 'M84 190H172L186 212H70Z', { colour, bevel: 6 }) +
      jewel(sheet, roundRect(54, 206, 148, 42, 10), { colour: '#5b34c9', bevel: 12, shine: 0.5 }) +
      gemstone(sheet, C, 84, 25, gem, shade(colour, 0.05)),
    6,
  );

/**
 * These are concentric layers, so the radii depend on each other: the gold ring from 44 to 60 lies
 * over the edge of the dark disc of 58, and the gem of 43 leaves a thin dark line inside the ring.
 */
export const settings = (sheet: Sheet) =>
  rimmed(
    sheet,
    metal(sheet, cog(C, C, 8, 88, 34), { colour: '#b9c8dc', bevel: 13, height: 0.9 }) +
      path(circle(C, C, 58), '#3a4a6b', { filter: innerShadow(sheet, { distance: 5, soft: 4 }) }) +
      metal(sheet, ring(C, C, 60, 44), { colour: GOLD, bevel: 7 }) +
      jewel(sheet, circle(C, C, 43), { colour: '#2f9bff', bevel: 22 }),
    6,
  );

/**
 * The pencil is drawn upright with its point at 128 252 and turned after it has its rim. The three
 * painted strips lie over the wood and leave it bare below their ragged ends; the metal band hides
 * their upper edge at y 60, and the rubber overlaps the band by 2.
 */
export const pencil = (sheet: Sheet, turn = 45) =>
  spin(
    rimmed(
      sheet,
      path('M104 190L128 252L152 190Z', '#f4cf9a') +
        path('M119 229L128 252L137 229Z', EDGE) +
        path('M104 60H120V196L104 190Z', '#ffe069') +
        path('M120 60H138V196L128 190L120 196Z', '#ffb81c') +
        path('M138 60H152V190L138 196Z', '#d97f0e') +
        metal(sheet, roundRect(100, 36, 56, 28, 4), { colour: METALS.silver, bevel: 5, angle: 0 }) +
        jewel(sheet, 'M104 38V20C104 0 152 0 152 20V38Z', { colour: '#ff6f91', bevel: 11 }),
      5,
    ),
    turn,
  );

/** Four blocks and a pencil. */
export const levelEditor = (sheet: Sheet) => {
  // A box of 256 at scale 0.29 is about 74 wide, and an inset of 11 on either side brings it to
  // the 96 of the tile. A change of one of these numbers needs the others to follow.
  const cell = (x: number, y: number, id: string) =>
    body(sheet, roundRect(x, y, 96, 96, 15), { colour: '#4a5675', bevel: 8 }) +
    group(symbol(sheet, id), { x: x + 11, y: y + 11, scale: 0.29 });
  // Four tiles of 96 at 8 and 108 leave a gap of 4 and share one rim. The pencil stays outside
  // that call because it brings its own rim, which its scale thins from 5 to 3.6.
  return (
    rimmed(
      sheet,
      cell(8, 48, 'heart') + cell(108, 48, 'star8') + cell(8, 148, 'clover') + cell(108, 148, 'crown'),
      6,
    ) + group(pencil(sheet, 40), { x: 92, y: -6, scale: 0.72 })
  );
};

/**
 * The pencil has the same turn, place and scale as in `levelEditor`, so the two signs match as a
 * pair; change them together. The map and the pencil are already rimmed, so no rim is added here.
 */
export const campaignEditor = (sheet: Sheet) =>
  group(map(sheet), { x: -6, y: 26, scale: 0.88 }) + group(pencil(sheet, 40), { x: 92, y: -6, scale: 0.72 });

/** A written scroll with a heart. */
export const credits = (sheet: Sheet) =>
  rimmed(
    sheet,
    paper(sheet, 'M52 30H204V214H52Z', { colour: '#f3e2b4', bevel: 5, grain: 0.05 }) +
      paper(sheet, roundRect(30, 12, 196, 34, 17) + roundRect(30, 210, 196, 34, 17), {
        colour: '#dcb978',
        bevel: 10,
        grain: 0.05,
      }) +
      jewel(
        sheet,
        'M128 132C96 112 80 94 80 78C80 50 118 48 128 72C138 48 176 50 176 78C176 94 160 112 128 132Z',
        { colour: '#f0304c', bevel: 13 },
      ) +
      path('M78 158H178M92 184H164', 'none', { stroke: '#8a6234', width: 11 }),
    6,
  );
