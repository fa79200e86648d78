/**
 * Things that the game knows, each drawn into a box of 256 × 256, ready to be put anywhere:
 *
 *   sheet.add(group(items.potion(sheet), { x: 60, y: 80, scale: 1.4 }));
 *   items.chest(sheet, METALS.gold)   items.hourglass(sheet, METALS.silver)   items.skull(sheet, { eyes: '#ff3b2f' })
 *
 * `items` is the table of all of them; what a thing can vary stands at its function.
 */
import { fade, mix, shade, tones } from './colour';
import { lettering } from './lettering';
import { glow, innerShadow, outline, surface } from './light';
import {
  body,
  bone,
  facets,
  glass,
  gleam,
  ice as iceBody,
  jewel,
  leather,
  METALS,
  metal,
  reflect,
  rock,
  stone,
  wood,
} from './materials';
import { rivet, sparkle, treasure } from './motifs';
import type { Point } from './place';
import { circle, cog, corners, crack, polygon, ring, roundRect, smooth, softPolygon, star } from './shapes';
import { group, path, round, type Sheet, scatter } from './svg';

const C = 128;

/** The full tile of the board; its corners are rounded by 12 %. */
const TILE = roundRect(0, 0, 256, 256, 31);

/**
 * The outline is a filter on the group, so it follows the joint silhouette and not each shape
 * inside. No colour is passed here, which leaves it to the default of `outline`; the emblems have
 * their own `rimmed` that passes one.
 */
const rimmed = (sheet: Sheet, markup: string, width = 5) => group(markup, { filter: outline(sheet, width) });

// ---------------------------------------------------------------------------------------------- hazards

const SKULL =
  'M128 22C70 22 34 62 34 112C34 140 46 158 64 168C74 174 74 184 76 196C78 212 86 220 100 220H156C170 220 178 212 180 196C182 184 182 174 192 168C210 158 222 140 222 112C222 62 186 22 128 22Z';

/**
 * The skull alone.
 * @param options eyes: their fire
 */
export function skullHead(
  sheet: Sheet,
  { eyes, colour = '#e8edf5' }: { eyes?: string; colour?: string } = {},
) {
  const socket = '#1a1430';
  // The eye is drawn around the origin and then moved and turned, so `lean` tilts it about its own
  // middle. Without `eyes` the dark socket stays empty; with it, the fire and its glow take that
  // colour. The two calls use 88 and 168 with opposite leans, a mirror image about 128.
  const eye = (x: number, lean: number) =>
    group(
      path(circle(0, 0, 29, 33), socket) +
        (eyes
          ? path(circle(0, 4, 17, 19), sheet.radial(['#fff6c9', eyes, shade(eyes, -0.25)]), {
              filter: glow(sheet, eyes, 7),
            })
          : ''),
      { x, y: 118, turn: lean },
    );
  // The strokes stand 19 apart and end at y 214, just above the lower edge of the jaw at 220, so
  // the teeth stay joined at the bottom.
  const teeth = [100, 119, 138, 157].map((x) =>
    path(`M${x} 192V214`, 'none', { stroke: socket, width: 5, opacity: 0.75 }),
  );
  return (
    bone(sheet, SKULL, { colour, bevel: 20, grain: 0, mottle: 0, shine: 0.2, gloss: 14 }) +
    eye(88, 10) +
    eye(168, -10) +
    path(
      'M128 142C118 156 112 166 118 170C124 173 126 168 128 168C130 168 132 173 138 170C144 166 138 156 128 142Z',
      socket,
    ) +
    teeth.join('')
  );
}

/** The skull block: a dark round stone with the skull on it. */
function skull(sheet: Sheet, { eyes, shield = false }: { eyes?: string; shield?: boolean } = {}) {
  // The same circle is the stone and, for a shield, the shape of the veil and its gleam, so the
  // veil ends exactly at the edge of the stone.
  const round122 = circle(C, C, 122);
  // The shield is asked first: a skull with both a shield and `eyes` gets the blue ground, while
  // its eyes still burn, because they are handed on to `skullHead` in any case.
  const ground = shield ? '#1d5f8c' : eyes ? '#5a1420' : '#353b52';
  // The head is scaled to 0.83, and 22 + 128 × 0.83 puts its middle at about 128. The shield comes
  // last, over the skull; its gradient is clear in the middle and grows to 0.95 at the edge, so
  // the face remains readable.
  return (
    body(sheet, round122, { colour: ground, bevel: 14, height: 1.1 }) +
    path(circle(C, C, 104), shade(ground, -0.09), {
      filter: innerShadow(sheet, { distance: 6, soft: 5, opacity: 0.55 }),
    }) +
    group(skullHead(sheet, { eyes }), { x: 22, y: 26, scale: 0.83 }) +
    (shield
      ? path(
          round122,
          sheet.radial([
            [0, '#7fe9ff', 0],
            [0.66, '#7fe9ff', 0.08],
            [0.88, '#7fe9ff', 0.55],
            [1, '#e6fdff', 0.95],
          ]),
        ) + gleam(sheet, round122, { inset: 14, width: 13, strength: 0.95 })
      : '')
  );
}

/** A round bomb with a burning fuse. */
function bomb(sheet: Sheet, { power = false }: { power?: boolean } = {}) {
  // The ball sits left of and below the middle, from 20 to 212 across and from 52 to 244 down, to
  // leave room for the fuse at the upper right.
  const ball = circle(116, 148, 96);
  // The stripe is drawn from x 0 to x 232, wider than the ball, and this clip gives it the ball's
  // edge.
  const band = sheet.clip(ball);
  const colour = power ? '#c81c3c' : '#566088';
  const stripe = power ? '#ffc928' : '#ff4757';
  // The dark rim of 4 is laid on here, and the pale outline of the return below goes around the
  // result, so the two lines lie one outside the other. Fuse and collar come before the ball,
  // which covers their lower ends; the spark is last and hides the end of the fuse at 224 38.
  const drawn = rimmed(
    sheet,
    path('M182 76C194 52 206 40 224 38', 'none', { stroke: '#c9a06a', width: 12 }) +
      path('M182 76C194 52 206 40 224 38', 'none', { stroke: '#8a6234', width: 3.5, opacity: 0.8 }) +
      metal(
        sheet,
        softPolygon(
          [
            [152, 68],
            [182, 42],
            [212, 76],
            [184, 104],
          ],
          8,
        ),
        { colour: power ? METALS.gold : METALS.iron, bevel: 7 },
      ) +
      jewel(sheet, ball, { colour, bevel: 28, shine: 0.9 }) +
      group(
        path(
          'M0 136Q116 196 232 136V176Q116 236 0 176Z',
          sheet.linear([shade(stripe, 0.08), stripe, shade(stripe, -0.16)], { angle: 20 }),
        ) +
          (power
            ? path(star(112, 182, 5, 30, 13), '#fff7d6') +
              path('M0 136Q116 196 232 136M0 176Q116 236 232 176', 'none', { stroke: '#fff0a0', width: 4 })
            : ''),
        { clip: band },
      ) +
      gleam(sheet, ball, { inset: 14, width: 15 }) +
      path(star(222, 36, 8, 25, 12), power ? '#ffe14a' : '#ff8a2a') +
      path(star(222, 36, 8, 16, 8, -70), '#fffbe0'),
    4,
  );
  // The light of its fuse sets a dark bomb off from the dark plate.
  return group(drawn, { filter: outline(sheet, 5, power ? '#ffe9a0' : '#ffd2a0') });
}

// ---------------------------------------------------------------------------------------------- containers
// The game breaks a round hole (radius 77 of 256) into their middle, so what names them sits near the rim.

function ice(sheet: Sheet) {
  const colour = '#82daf5';
  // The corners at 36 and 220 are also where the four white edge lines end, so the face and those
  // lines have to move together.
  const face = roundRect(36, 36, 184, 184, 16);
  // The upper points form the outer edge of the snow and the rest, read from right to left, its
  // drips. They alternate between about 34 to 44 for the notches and 52 to 62 for the tips.
  const frost = smooth([
    [4, 62],
    [6, 6],
    [128, 3],
    [250, 6],
    [252, 58],
    [226, 44],
    [204, 60],
    [180, 38],
    [150, 52],
    [120, 34],
    [92, 54],
    [62, 38],
    [38, 58],
  ]);
  const tile = sheet.clip(TILE);
  // The gradient stops at 0.4 and 0.42 lie so close that the face gets a sharp line across it,
  // like a reflection. Its stops are partly clear, so the block of ice shows through. The snow is
  // clipped to the tile, since its outline runs close to the rounded corners.
  return (
    iceBody(sheet, TILE, { colour, bevel: 8 }) +
    path('M8 8L36 36M248 8L220 36M8 248L36 220M248 248L220 220', 'none', {
      stroke: '#ffffff',
      width: 4,
      opacity: 0.75,
    }) +
    path(
      face,
      sheet.linear([
        [0, '#ffffff', 0.65],
        [0.4, '#bdeeff', 0.35],
        [0.42, '#6cc6ee', 0.3],
        [1, '#2f8fd0', 0.45],
      ]),
    ) +
    path(face, 'none', { stroke: '#f4fdff', width: 4, opacity: 0.85 }) +
    group(body(sheet, frost, { colour: '#f3fbff', bevel: 9, height: 0.6 }), { clip: tile }) +
    path('M60 196L84 172M64 212L104 172M190 84L206 68', 'none', {
      stroke: '#ffffff',
      width: 5,
      opacity: 0.8,
    }) +
    sparkle(206, 206, 22) +
    sparkle(30, 128, 12)
  );
}

function crate(sheet: Sheet) {
  // The grain runs along the longer side, because the low frequency goes to that axis: a rail of
  // 256 by 40 gets 0.008 across and 0.11 down. A square would count as upright. `seed` changes the
  // grain, so neighbouring boards don't repeat each other.
  const plank = (x: number, y: number, w: number, h: number, seed: number, colour = '#b9793c') =>
    wood(sheet, roundRect(x, y, w, h, 5), {
      colour,
      seed,
      frequency: w > h ? [0.008, 0.11] : [0.11, 0.008],
      mottleFrequency: w > h ? '0.006 0.05' : '0.05 0.006',
      bevel: 5,
    });
  // Boards of 45 set 47 apart stand at 34, 81, 128 and 175. The gaps of 2 let the dark ground
  // through, and the frame of 40 later hides their ends at y 30 and 226.
  const inner = [0, 1, 2, 3].map((i) => plank(34 + i * 47, 30, 45, 196, i + 2, '#96602e'));
  const nails = [
    [22, 22],
    [234, 22],
    [22, 234],
    [234, 234],
    [22, 128],
    [234, 128],
    [128, 20],
    [128, 236],
  ].map(([x, y]) => rivet(sheet, x, y, 6.5, '#6d5a4a'));
  // Painted from the inside out. The diagonal is 300 long, more than the opening of 176 measures
  // from corner to corner, so its cut ends vanish beneath the frame. The level rails come after
  // the uprights and cover them at the corners, and the nails go on top. The clip then rounds the
  // corners of the straight boards.
  return group(
    path(TILE, '#3d220f') +
      inner.join('') +
      group(plank(-150, -21, 300, 42, 9, '#a96c35'), { x: C, y: C, turn: -45 }) +
      path(roundRect(38, 38, 180, 180, 3), 'none', { stroke: '#2a1608', width: 7, opacity: 0.45 }) +
      plank(0, 0, 40, 256, 5) +
      plank(216, 0, 40, 256, 6) +
      plank(0, 0, 256, 40, 7, '#c88645') +
      plank(0, 216, 256, 40, 8, '#ad6e35') +
      nails.join(''),
    { clip: sheet.clip(TILE) },
  );
}

function lavaBlock(sheet: Sheet) {
  // Plates of crust that swim on the melt, large ones at the rim.
  const next = scatter(11);
  // The outer plates run to -10 and 266, past the tile, so that their softened corners fall
  // outside the clip and the crust reaches the rim without a seam. The melt shows wherever the
  // plates leave a gap, so moving a point widens or closes a crack.
  const plates = [
    [
      [-10, -10],
      [92, -10],
      [84, 40],
      [46, 58],
      [34, 92],
      [-10, 98],
    ],
    [
      [104, -10],
      [196, -10],
      [188, 34],
      [146, 50],
      [98, 42],
    ],
    [
      [208, -10],
      [266, -10],
      [266, 84],
      [222, 80],
      [200, 40],
    ],
    [
      [266, 98],
      [266, 180],
      [214, 176],
      [202, 128],
      [222, 94],
    ],
    [
      [-10, 112],
      [36, 106],
      [56, 140],
      [40, 184],
      [-10, 190],
    ],
    [
      [-10, 204],
      [44, 198],
      [78, 216],
      [86, 266],
      [-10, 266],
    ],
    [
      [98, 266],
      [92, 220],
      [134, 202],
      [180, 214],
      [186, 266],
    ],
    [
      [200, 266],
      [194, 212],
      [220, 192],
      [266, 194],
      [266, 266],
    ],
    [
      [66, 66],
      [112, 56],
      [124, 92],
      [96, 122],
      [60, 116],
    ],
    [
      [140, 64],
      [190, 52],
      [206, 86],
      [186, 120],
      [138, 98],
    ],
    [
      [72, 134],
      [110, 128],
      [124, 176],
      [92, 200],
      [56, 186],
    ],
    [
      [128, 118],
      [180, 134],
      [196, 178],
      [146, 190],
      [136, 160],
    ],
  ];
  // The tints are drawn from the generator in the order of the list, so a plate put in between
  // changes the tint of those after it.
  const crust = plates.map((points) => path(softPolygon(points, 12), mix('#4a1b17', '#7a2c1a', next())));
  // The crust is drawn twice in the same place. The first copy throws the red glow into the
  // cracks; the second covers it with the rough relief and leaves the glow visible around the
  // plates.
  return group(
    path(TILE, sheet.radial(['#fff3a6', '#ffb02e', '#ff6a14', '#e23d0c'], { r: 0.75 })) +
      group(crust, { filter: glow(sheet, '#ff3d00', 5, { strength: 0.8, margin: 0.05 }) }) +
      group(crust, {
        filter: surface(sheet, { bevel: 9, height: 1.1, grain: 0.5, octaves: 4, seed: 5, margin: 0.02 }),
      }),
    { clip: sheet.clip(TILE) },
  );
}

/** A stone idol: eyes and headdress above, teeth below. */
function statue(sheet: Sheet, { awake = false }: { awake?: boolean } = {}) {
  const colour = '#94835f';
  const dark = '#3a2f20';
  // A groove is the same line twice: a dark one, then a pale one at 0.4 of its width, moved 2.4 to
  // the right and 3 down. The pale line reads as light on the far edge; for a width of 6 it is 2.4
  // thick.
  const carve = (d: string, width = 6) =>
    path(d, 'none', { stroke: dark, width, opacity: 0.8 }) +
    group(path(d, 'none', { stroke: '#d8c79c', width: width * 0.4, opacity: 0.55 }), { x: 2.4, y: 3 });
  // `side` is -1 for the left eye and 1 for the right one. It picks the outline whose inner corner
  // lies lower, at 52 against 40, so the brows slope towards the nose. For 66 and 190 the two
  // shapes are mirror images about 128.
  const socket = (x: number, side: number) => {
    const d = softPolygon(
      side > 0
        ? [
            [x - 34, 52],
            [x + 36, 40],
            [x + 32, 84],
            [x - 26, 84],
          ]
        : [
            [x - 36, 40],
            [x + 34, 52],
            [x + 26, 84],
            [x - 32, 84],
          ],
      10,
    );
    // Asleep, a lid in nearly the colour of the stone covers the socket down to y 72, and a dark
    // line at 76 remains as the closed slit.
    if (!awake) {
      return (
        path(d, '#5d5038') +
        body(
          sheet,
          softPolygon(
            [
              [x - 30, 50],
              [x + 30, 50],
              [x + 26, 72],
              [x - 26, 72],
            ],
            10,
          ),
          { colour: shade(colour, -0.03), bevel: 7 },
        ) +
        path(`M${x - 27} 76H${x + 27}`, 'none', { stroke: '#241b10', width: 6 })
      );
    }
    // Awake, the burning eye is painted on a dark socket, and the narrow upright pupil goes on
    // last so that the glow does not wash over it.
    return (
      path(d, '#2c0a06') +
      path(circle(x, 64, 23, 16), sheet.radial(['#fffbd0', '#ffc21f', '#ff5a12', '#c21807']), {
        filter: glow(sheet, '#ff4a0a', 8),
      }) +
      path(circle(x, 64, 4, 14), '#5e0d04')
    );
  };
  // `w` is half the width at the gum, and the tooth narrows to 0.6 of it: with 13 and a height of
  // 20 it is 26 wide at y 206 and 15.6 wide at y 226.
  const tooth = (x: number, w: number, h: number) =>
    body(
      sheet,
      softPolygon(
        [
          [x - w, 206],
          [x + w, 206],
          [x + w * 0.6, 206 + h],
          [x - w * 0.6, 206 + h],
        ],
        4,
      ),
      { colour: awake ? '#ffd9a0' : '#d2c6a2', bevel: 4 },
    );
  // The nose lies over the sockets' inner side, and the mouth comes before the teeth. The first
  // and last tooth are 30 long and the four between them 20; the last is found by its index 5, so
  // a longer row needs a new number there. The clip cuts the whole to the rounded tile.
  return group(
    stone(sheet, TILE, { colour, bevel: 12, grain: 0.5, seed: 4 }) +
      // Headdress
      [24, 58, 92, 128, 164, 198, 232]
        .map((x) =>
          body(sheet, roundRect(x - 14, 6, 28, 26, 7), { colour: awake ? '#a14a2c' : '#7d8a5c', bevel: 5 }),
        )
        .join('') +
      carve('M8 36H248') +
      socket(66, -1) +
      socket(190, 1) +
      // Nose and cheeks
      stone(
        sheet,
        softPolygon(
          [
            [112, 60],
            [144, 60],
            [158, 156],
            [98, 156],
          ],
          12,
        ),
        { colour: shade(colour, 0.04), bevel: 10, seed: 9 },
      ) +
      path(circle(116, 148, 6, 5) + circle(140, 148, 6, 5), dark) +
      carve(
        'M20 104C40 108 52 122 48 140C44 156 26 154 28 140M236 104C216 108 204 122 208 140C212 156 230 154 228 140',
        6,
      ) +
      // Mouth
      path(
        softPolygon(
          [
            [22, 190],
            [234, 190],
            [220, 246],
            [36, 246],
          ],
          16,
        ),
        awake ? sheet.linear(['#2a0805', '#d8420c'], { angle: 90 }) : '#2a2115',
      ) +
      [44, 78, 112, 146, 180, 212].map((x, i) => tooth(x, 13, i === 0 || i === 5 ? 30 : 20)).join(''),
    { clip: sheet.clip(TILE) },
  );
}

/** A brass cog with lamps; it looks the same after each quarter turn. */
function gear(sheet: Sheet, { lit = false }: { lit?: boolean } = {}) {
  const brass = lit ? '#e0a83c' : '#b88a3e';
  // The brass setting is 1.45 times as wide as the lamp itself. Unlit, the middle of the gradient
  // is moved to the upper left, which reads as a dull reflection; lit, it is centred and a glow is
  // added.
  const lamp = (x: number, y: number, r: number) =>
    metal(sheet, circle(x, y, r * 1.45), { colour: '#7c5523', bevel: 4 }) +
    path(
      circle(x, y, r),
      lit
        ? sheet.radial(['#ffffff', '#b4fbff', '#16cdf5'])
        : sheet.radial(['#5f6a68', '#333d42'], { fx: 0.35, fy: 0.3 }),
      lit ? { filter: glow(sheet, '#2fe4ff', 10) } : {},
    );
  // Lamps start at -45 and bolts at 0, both on radius 86, so they alternate every 45 degrees. The
  // look after a quarter turn rests on these fours and the 12 teeth of the cog; a count that 4
  // does not divide would break it.
  const lamps = corners(C, C, 4, 86, -45).map(([x, y]) => lamp(x, y, 11));
  const bolts = corners(C, C, 4, 86, 0).map(([x, y]) => rivet(sheet, x, y, 8, '#8c6a35'));
  // The holes have radius 13 at a distance of 46, so they reach from 33 to 59. That keeps them
  // inside the disc of 64 and clear of the middle lamp, whose setting ends at about 25.
  const spokes = corners(C, C, 4, 46, -90)
    .map(([x, y]) => circle(x, y, 13))
    .join('');
  return rimmed(
    sheet,
    metal(sheet, cog(C, C, 12, 102, 20), { colour: brass, bevel: 7 }) +
      path(ring(C, C, 70, 64), '#6d4a1c', { opacity: 0.55 }) +
      metal(sheet, circle(C, C, 64), { colour: shade(brass, -0.05), bevel: 6, angle: 30 }) +
      path(spokes, lit ? '#7a3d0c' : '#3b2a14', { filter: innerShadow(sheet, { distance: 4, soft: 3 }) }) +
      lamps.join('') +
      bolts.join('') +
      lamp(C, C, 17),
    3,
  );
}

function mystery(sheet: Sheet) {
  const colour = '#9a45ee';
  // `y` is the baseline and not the middle of the sign, which is why it lies at 196; a new size
  // needs a new baseline to stay centred.
  const sign = lettering('?', { font: 'nunito-900', size: 190, x: C, y: 196, align: 'middle' });
  // The four small signs are joined into one path, so they are painted by a single call with one
  // colour. Their places at 34 and 222 mirror each other about 128.
  const small = [
    [34, 50],
    [222, 50],
    [34, 234],
    [222, 234],
  ]
    .map(([x, y]) => lettering('?', { font: 'nunito-900', size: 46, x, y, align: 'middle' }).d)
    .join('');
  // The dark outline goes around the large sign alone. The tile itself gets none, as it fills the
  // whole box.
  return (
    body(sheet, TILE, { colour, bevel: 12, height: 1.1 }) +
    path(roundRect(14, 14, 228, 228, 22), 'none', { stroke: '#f3d36b', width: 5 }) +
    path(circle(C, C, 88), sheet.radial(['#7a2fd0', '#4b1596']), {
      filter: innerShadow(sheet, { distance: 7, soft: 6 }),
    }) +
    path(small, '#f7dc82') +
    group(metal(sheet, sign.d, { colour: '#ffd65a', bevel: 7 }), { filter: outline(sheet, 4, '#3a0f78') })
  );
}

// ---------------------------------------------------------------------------------------------- full tiles

function steel(sheet: Sheet) {
  const plate = '#66737f';
  // The first part gives the top and bottom rows, eight studs with the corners among them. The
  // added part gives the sides only their two inner places, so the corners aren't drawn twice; the
  // sum is twelve.
  const studs = [24, 92, 164, 232]
    .flatMap((a) => [
      [a, 22],
      [a, 234],
    ])
    .concat(
      [92, 164].flatMap((a) => [
        [22, a],
        [234, a],
      ]),
    );
  // The inner field has a negative height, which turns its relief round, so that it looks sunken
  // below the frame. The crossed bars end at 46 and 210, within the field of 42 to 214, and the
  // large rivet covers their crossing.
  return (
    metal(sheet, TILE, { colour: plate, bevel: 8, brushed: 0.5, shine: 0.25 }) +
    body(sheet, roundRect(42, 42, 172, 172, 10), { colour: '#4d5965', bevel: 6, height: -1.2 }) +
    metal(
      sheet,
      polygon([
        [46, 64],
        [64, 46],
        [210, 192],
        [192, 210],
      ]) +
        polygon([
          [192, 46],
          [210, 64],
          [64, 210],
          [46, 192],
        ]),
      { colour: '#6f7d8a', bevel: 6, shine: 0.2 },
    ) +
    studs.map(([x, y]) => rivet(sheet, x, y, 9, '#93a3b1')).join('') +
    rivet(sheet, C, C, 13, '#93a3b1')
  );
}

/** A split that runs from a blow to a place on the rim, and narrows on its way. */
function split([x, y]: Point, [toX, toY]: Point, width: number, seed: number) {
  const next = scatter(seed);
  // This length is the divisor of the next step, so the two points must differ; equal points would
  // give NaN throughout the outline.
  const length = Math.hypot(toX - x, toY - y);
  // The unit vector at right angles to the crack. It serves twice, to push the course aside and to
  // give it width.
  const [acrossX, acrossY] = [(y - toY) / length, (toX - x) / length];
  const steps = 5;
  const course = Array.from({ length: steps + 1 }, (_, i) => {
    const t = i / steps;
    // The two ends are not shifted, so the crack leaves exactly from the blow and meets its
    // target. The points between stray by up to 0.13 of the length: for a crack of about 177, no
    // more than 23 to either side.
    const off = i === 0 || i === steps ? 0 : (next() - 0.5) * 0.26 * length;
    // `half` falls from the full width at the blow to 0.3 of it at the end: a width of 8 gives a
    // crack 16 wide at first and 4.8 wide at last.
    return {
      x: x + (toX - x) * t + acrossX * off,
      y: y + (toY - y) * t + acrossY * off,
      half: width * (1 - 0.7 * t),
    };
  });
  const side = (way: number) =>
    course.map((at) => [at.x + acrossX * at.half * way, at.y + acrossY * at.half * way]);
  // Out along one side and back along the other, hence the `reverse`; without it the outline would
  // cross itself between the two sides.
  return polygon([...side(1), ...side(-1).reverse()]);
}

/**
 * The four splits start here and end beyond the tile, at -12, 268 or 270, so the clip in `brick`
 * cuts them off at the rim.
 */
const BLOW = [148, 112];
/** Cracks from the blow to every side, and two corners that have come off. */
const SPLITS = [
  split(BLOW, [22, -12], 8, 3),
  split(BLOW, [270, 62], 9, 8),
  split(BLOW, [204, 268], 10, 9),
  split(BLOW, [-12, 188], 10, 5),
  polygon([
    [-6, -6],
    [50, -6],
    [36, 22],
    [14, 28],
    [-6, 56],
  ]),
  polygon([
    [262, 196],
    [232, 204],
    [222, 236],
    [196, 262],
    [262, 262],
  ]),
].join('');

/**
 * Bricks in running bond.
 * @param options side: the colour of the block's unseen sides; mark: it stands for any colour
 */
function brick(
  sheet: Sheet,
  {
    side = '#5d371d',
    damaged = false,
    mark = false,
  }: { side?: string; damaged?: boolean; mark?: boolean } = {},
) {
  // `side` is the one colour that comes in; the face, the stones, the joints and the breaks are
  // shades of it. The damaged wall starts from a slightly lighter face, against which the dark
  // cracks stand out.
  const face = shade(side, damaged ? 0.24 : 0.2, 1.08);
  const next = scatter(damaged ? 5 : 3);
  // Each row lists the x places of its joints. The middle row has its joints at 40, 128 and 216,
  // between the 82 and 172 of its neighbours, so that no joint runs through. The ends at -40 and
  // 300 lie outside the tile, so the outer bricks look cut off.
  const rows = [
    [-40, 82, 172, 300],
    [-40, 40, 128, 216, 300],
    [-40, 82, 172, 300],
  ];
  // A row of n edges gives n - 1 bricks. As the first edge is sliced off, index `i` points to the
  // left edge of the brick whose right edge is being visited.
  const stones = rows.flatMap((edges, row) =>
    edges.slice(1).map((right, i) => {
      const left = edges[i];
      // The rows start at -20, 86 and 172. With the heights below and the offset of 3 they cover
      // -17 to 83, 89 to 169 and 175 to 275, which leaves level joints of 6; upright joints are 8,
      // from the 4 taken off at either side.
      const y = row * 86 - (row === 0 ? 20 : 0);
      const height = row === 1 ? 80 : 100;
      // A shift of at most 0.03 up or down, drawn once per brick in reading order, keeps the wall
      // from looking flat.
      const tone = shade(face, (next() - 0.5) * 0.06);
      return path(
        roundRect(left + 4, y + 3, right - left - 8, height, 12),
        sheet.linear([shade(tone, 0.07), tone, shade(tone, -0.07)], { angle: 70 }),
      );
    }),
  );
  // This tile lies beneath the stones and shows between them as the mortar. It is not part of the
  // glazed group, so it keeps a plain surface.
  const relief = body(sheet, TILE, { colour: shade(side, -0.05), bevel: 4 });
  // Glazed: the other blocks are glossy, too.
  const wall = group(stones, {
    filter: surface(sheet, {
      bevel: 9,
      height: 1.5,
      grain: 0.06,
      octaves: 2,
      shine: 0.5,
      gloss: 46,
      seed: 8,
      margin: 0.02,
    }),
  });
  // The same cracks are painted twice: a pale copy in place and a dark one moved 3 left and 4 up
  // over it. What stays visible of the pale one is a lit edge at the lower right.
  const breaks = damaged
    ? [
        path(SPLITS, shade(face, 0.26), { opacity: 0.6 }),
        group(path(SPLITS, shade(side, -0.17)), { x: -3, y: -4 }),
      ].join('')
    : '';
  const sign = mark
    ? path(lettering('?', { font: 'nunito-900', size: 170, x: C, y: 188, align: 'middle' }).d, '#ffffff', {
        opacity: 0.55,
      })
    : '';
  // Stones, cracks and broken corners run past the tile, so this clip is what gives the block its
  // edge. The sign comes last and is half clear, so the wall shows through it.
  return group(relief + wall + breaks + sign, { clip: sheet.clip(TILE) });
}

// ---------------------------------------------------------------------------------------------- things

function boot(sheet: Sheet) {
  const colour = '#328dff';
  // Each pair is the foot of one spike: the triangle runs from a to b + 6 with its tip 4 right of
  // the pair's middle. The pair 62 and 84 gives a foot from 62 to 90 and a tip at 77.
  const spikes = [
    [62, 84],
    [96, 118],
    [132, 154],
    [172, 194],
    [208, 230],
  ].map(([a, b]) => [
    [a, 208],
    [b + 6, 208],
    [(a + b) / 2 + 4, 250],
  ]);
  // The spikes start at y 208 and are painted first, so the sole from 194 to 216 hides their tops.
  // The fur goes on last and covers the straight upper edge of the boot at y 40.
  return rimmed(
    sheet,
    spikes.map((s) => metal(sheet, polygon(s), { colour: '#b9c9d8', bevel: 4 })).join('') +
      jewel(
        sheet,
        'M66 40H156V112C158 134 176 140 200 146C228 153 242 168 242 192V204H58C50 150 70 100 66 40Z',
        { colour, bevel: 18, shine: 0.6 },
      ) +
      metal(sheet, roundRect(48, 194, 200, 22, 9), { colour: '#5e6d80', bevel: 5 }) +
      path('M112 84L154 96M110 106L156 118M112 128L166 138', 'none', { stroke: '#dff0ff', width: 8 }) +
      bone(
        sheet,
        smooth([
          [52, 46],
          [50, 22],
          [74, 12],
          [96, 18],
          [116, 8],
          [138, 18],
          [160, 12],
          [174, 30],
          [166, 50],
          [142, 58],
          [116, 52],
          [92, 60],
          [70, 54],
        ]),
        { colour: '#f2f8ff', bevel: 10, grain: 0.3, frequency: 0.09 },
      ),
    4,
  );
}

/** A corked flask. */
function potion(sheet: Sheet, { colour = '#9b59b6' }: { colour?: string } = {}) {
  const flask =
    'M104 48H152V86C188 98 216 126 216 164C216 212 178 242 128 242C78 242 40 212 40 164C40 126 68 98 104 86Z';
  const rich = shade(colour, 0.02, 1.5);
  // The liquid is the whole flask seen through this clip, whose wavy upper edge is its level. It
  // spans the full box from 0 to 256, so the flask's own outline sets the sides; a fill level is
  // changed here and in the light line drawn along the surface.
  const liquid = sheet.clip('M0 134C40 122 84 148 128 136S216 126 256 134V256H0Z');
  // The empty glass is painted first and the coloured flask over it, clipped to the level. The
  // liquid has no shine of its own; the gleam comes at the end and runs over glass and liquid
  // alike. The lip covers the place where the cork enters the neck.
  return rimmed(
    sheet,
    wood(sheet, roundRect(106, 12, 44, 46, 8), { colour: '#c08a52', bevel: 5 }) +
      path(flask, sheet.linear(['#eef4ff', '#b9c6e6', '#8d9cc6'])) +
      group(jewel(sheet, flask, { colour: rich, bevel: 26, shine: 0 }), { clip: liquid }) +
      path('M46 134C80 124 104 146 128 137S184 127 211 134', 'none', { stroke: tones(rich).glow, width: 6 }) +
      [
        [100, 186, 12],
        [140, 206, 8],
        [156, 172, 10],
        [120, 160, 6],
      ]
        .map(
          ([x, y, r]) =>
            path(circle(x, y, r), fade('#ffffff', 0.28)) +
            path(circle(x - r * 0.3, y - r * 0.3, r * 0.3), '#ffffff'),
        )
        .join('') +
      path(roundRect(94, 42, 68, 18, 9), sheet.linear(['#ffffff', '#aebbe0'], { angle: 90 })) +
      gleam(sheet, flask, { inset: 13, width: 13 }),
    4,
  );
}

function earthquake(sheet: Sheet) {
  const colour = '#e67e22';
  // The course of the rift, from above the tile to below it. Both halves, the dark gap and the
  // line of melt are derived from it, so a change here moves them together.
  const rift = [
    [136, -10],
    [112, 44],
    [146, 84],
    [104, 132],
    [142, 176],
    [110, 216],
    [128, 266],
  ];
  // Moves the rift sideways. The halves use 17 to either side, which opens a gap of 34, and the
  // dark ground uses 20, so it reaches 3 under both edges and leaves no bare line between.
  const shift = (dx: number) => rift.map(([x, y]) => [x + dx, y]);
  const left = polygon([[-10, -10], ...shift(-17), [-10, 266]]);
  const right = polygon([...shift(17), [266, 266], [266, -10]]);
  const layer = (y: number, tint: string) =>
    path(
      `M-10 ${y}Q64 ${y - 14} 128 ${y}T266 ${y}V${y + 26}Q196 ${y + 12} 128 ${y + 26}T-10 ${y + 26}Z`,
      tint,
      { opacity: 0.55 },
    );
  const layers = layer(66, '#a9501a') + layer(128, '#ffc06e') + layer(190, '#8c3d14');
  // Two clips are nested: the inner one keeps the bands of earth on their own half, and the outer
  // one rounds the half off at the top, bottom and outer side.
  const side = (d: string, clip: string) =>
    group(
      rock(sheet, d, { colour, bevel: 12, grain: 0.5, seed: 6 }) + group(layers, { clip: sheet.clip(d) }),
      { clip },
    );
  // Two windows of the same size, 24 apart in height: the left half ends at y 232 and the right
  // one starts at y 24, which makes them look pushed against each other. The bands of earth keep
  // the same height on both.
  const upper = sheet.clip(roundRect(4, 0, 248, 232, 30));
  const lower = sheet.clip(roundRect(4, 24, 248, 232, 30));
  const dark = [
    [20, 60, 74, 92, 3],
    [186, 92, 246, 70, 4],
    [176, 196, 240, 214, 5],
    [28, 176, 80, 150, 6],
  ]
    .map(([a, b, c, d, seed]) => crack(a, b, c, d, seed))
    .join('');
  // The line of melt takes the five inner points of the rift and leaves out the two beyond the
  // box. It lies on the dark ground but beneath the halves, which cover whatever strays from the
  // gap.
  return rimmed(
    sheet,
    path(polygon([...shift(-20), ...shift(20).reverse()]), '#34100a', {
      clip: sheet.clip(roundRect(4, 12, 248, 232, 20)),
    }) +
      path(
        `M${rift
          .slice(1, 6)
          .map((p) => p.join(' '))
          .join('L')}`,
        'none',
        { stroke: '#ffd23a', width: 7, filter: glow(sheet, '#ff5a12', 7) },
      ) +
      side(left, upper) +
      side(right, lower) +
      path(dark, 'none', { stroke: '#4d1f0c', width: 6 }),
    3,
  );
}

function goldbag(sheet: Sheet) {
  const gold = '#f1c40f';
  // The inner ring is measured in parts of the radius, from 0.66 to 0.76, so coins of different
  // sizes look alike: at radius 47 it lies between about 31 and 36.
  const coin = (x: number, y: number, r: number) =>
    metal(sheet, circle(x, y, r), { colour: gold, bevel: 6 }) +
    path(ring(x, y, r * 0.76, r * 0.66), shade(gold, -0.2), { opacity: 0.7 });
  // The three loose coins come first, so that the mouth of the bag hides their lower parts. The
  // cord is painted after the mouth and the sack and covers the seam between them at y 84 to 92.
  return rimmed(
    sheet,
    coin(94, 36, 24) +
      coin(164, 38, 24) +
      coin(128, 28, 25) +
      leather(
        sheet,
        smooth([
          [66, 46],
          [96, 58],
          [128, 50],
          [160, 58],
          [190, 46],
          [178, 84],
          [128, 92],
          [78, 84],
        ]),
        { colour: '#b9772e', bevel: 9, grain: 0.1 },
      ) +
      leather(
        sheet,
        'M92 84C42 108 18 166 30 206C40 238 80 244 128 244C176 244 216 238 226 206C238 166 214 108 164 84Z',
        { colour: '#c8842f', bevel: 24, grain: 0.12, shine: 0.25 },
      ) +
      path(roundRect(78, 74, 100, 18, 9), sheet.linear(['#ffe27a', '#c98d12'], { angle: 60 })) +
      coin(128, 168, 47) +
      metal(sheet, star(128, 170, 5, 27, 12), { colour: '#ffdf50', bevel: 4 }),
    4,
  );
}

/** A treasure chest; `open` shows it full of jewels. */
function chest(sheet: Sheet, colour: string = METALS.bronze, { open = false }: { open?: boolean } = {}) {
  // The wood is mixed from the darkened metal and a brown, so a chest differs from the others in
  // its wood as well as in its fittings.
  const panel = mix(shade(colour, -0.2), '#4a2510', 0.35);
  const strap = (x: number, y: number, w: number, h: number) =>
    metal(sheet, roundRect(x, y, w, h, 5), { colour, bevel: 5 });
  // The lower part is the same for an open and a closed chest and is built once. The upper rail
  // comes after the upright bands and covers their tops. The rivets at x 61 and 195 are the
  // middles of bands that start at 46 and 180 and are 30 wide.
  const box =
    wood(sheet, roundRect(22, 124, 212, 108, 12), { colour: panel, bevel: 9, grain: 0.25 }) +
    strap(22, 212, 212, 22) +
    strap(46, 124, 30, 110) +
    strap(180, 124, 30, 110) +
    strap(16, 112, 224, 28) +
    [
      [61, 126],
      [195, 126],
      [61, 222],
      [195, 222],
    ]
      .map(([x, y]) => rivet(sheet, x, y, 6, shade(colour, 0.1)))
      .join('');
  // Reaches from y 104 to 178 and so lies across the seam at the upper rail; it has to be painted
  // after the box. The keyhole is a circle and a wedge joined into one path.
  const lock =
    metal(
      sheet,
      softPolygon(
        [
          [102, 104],
          [154, 104],
          [154, 158],
          [128, 178],
          [102, 158],
        ],
        10,
      ),
      { colour: mix(colour, '#fff3b0', 0.35), bevel: 7 },
    ) + path(`${circle(128, 132, 9)}M123 136L120 158H136L133 136Z`, '#2a1608');
  if (open) {
    // The lid stands behind, then its dark inside, then the treasure. The box comes after the
    // treasure, so its front hides the lower part of the heap and the jewels seem to lie in it.
    return rimmed(
      sheet,
      wood(sheet, 'M30 112V64C30 30 60 14 128 14C196 14 226 30 226 64V112Z', {
        colour: shade(panel, -0.08),
        bevel: 8,
        grain: 0.2,
      }) +
        path('M46 110V68C46 44 70 32 128 32C186 32 210 44 210 68V110Z', '#1c0a30') +
        path('M30 112V64C30 30 60 14 128 14C196 14 226 30 226 64V112', 'none', {
          stroke: shade(colour, 0.08),
          width: 10,
        }) +
        treasure(sheet, 128, 118, 178) +
        box +
        lock,
      4,
    );
  }
  const lid = 'M20 116C20 52 50 26 128 26C206 26 236 52 236 116Z';
  // The bands of the lid meet the edge at 46 to 76 and 180 to 210, the same places as the bands of
  // the box, so they read as one piece. The lid ends at y 116, beneath the upper rail, which
  // begins at 112.
  return rimmed(
    sheet,
    wood(sheet, lid, { colour: shade(panel, 0.04), bevel: 14, grain: 0.25 }) +
      metal(sheet, 'M46 116C46 66 56 44 76 35L104 29C84 40 76 66 76 116Z', { colour, bevel: 5 }) +
      metal(sheet, 'M210 116C210 66 200 44 180 35L152 29C172 40 180 66 180 116Z', { colour, bevel: 5 }) +
      path(lid, 'none', { stroke: shade(colour, 0.05), width: 9 }) +
      box +
      lock,
    4,
  );
}

/** @param colour of its frame */
function hourglass(sheet: Sheet, colour: string = METALS.bronze) {
  const bulbs =
    'M70 42H186C186 96 146 108 140 128C146 148 186 160 186 214H70C70 160 110 148 116 128C110 108 70 96 70 42Z';
  // The sand tells the metals apart where a hole shows nothing else.
  const sand = mix(colour, '#ffffff', 0.5);
  // The sand is drawn wider than the glass, from x 60 to 196 against 70 to 186, and this clip
  // gives it the curve of the bulbs.
  const inside = sheet.clip(bulbs);
  // The posts stand behind the glass. Sand above, heap below and the falling thread share one
  // clip, and the gleam follows so that the sand looks enclosed. The two end plates come late,
  // because they cover the flat ends of the bulbs at y 42 and 214.
  return rimmed(
    sheet,
    [56, 188]
      .map((x) =>
        metal(sheet, roundRect(x - 2, 34, 16, 188, 7), { colour: shade(colour, -0.06), bevel: 5, angle: 0 }),
      )
      .join('') +
      path(bulbs, sheet.linear(['#e8f6ff', '#9db9d8', '#6f8db5'])) +
      group(
        path('M60 78Q128 92 196 78V128H60Z', sheet.linear([sand, shade(colour, -0.04)], { angle: 60 })) +
          path(
            'M60 214C80 176 112 168 128 152C144 168 176 176 196 214Z',
            sheet.linear([sand, shade(colour, -0.04)], { angle: 60 }),
          ) +
          path('M128 120V170', 'none', { stroke: mix(colour, '#ffffff', 0.7), width: 7 }),
        { clip: inside },
      ) +
      gleam(sheet, bulbs, { inset: 8, width: 8, strength: 0.85 }) +
      metal(sheet, roundRect(38, 10, 180, 34, 12), { colour, bevel: 8 }) +
      metal(sheet, roundRect(38, 212, 180, 34, 12), { colour, bevel: 8 }) +
      [128]
        .map(
          (x) =>
            jewel(sheet, circle(x, 27, 9), { colour: '#e31b3d', bevel: 6 }) +
            jewel(sheet, circle(x, 229, 9), { colour: '#e31b3d', bevel: 6 }),
        )
        .join(''),
    4,
  );
}

function sand(sheet: Sheet) {
  const next = scatter(2);
  const heap = smooth(
    [
      [8, 236],
      [14, 190],
      [34, 150],
      [66, 96],
      [98, 48],
      [124, 24],
      [154, 42],
      [184, 92],
      [222, 148],
      [242, 188],
      [248, 236],
      [190, 246],
      [128, 248],
      [62, 246],
    ],
    0.9,
  );
  // For each grain the generator is asked for height, side, size and tint, in this order; asking
  // for one more value or in another order scatters the whole heap anew.
  const dots = Array.from({ length: 90 }, () => {
    const y = 70 + next() * 170;
    // The spread grows with the depth, as the heap does: 20 to either side at y 70 and 105 at y
    // 240. That keeps the grains off the empty corners without a clip.
    const half = (y - 30) * 0.5;
    return path(
      circle(round(128 + (next() * 2 - 1) * half), round(y), round(1.6 + next() * 2.6)),
      next() < 0.5 ? '#fff0c4' : '#a97a34',
      { opacity: 0.8 },
    );
  });
  // A wave from 128 - w to 128 + w: it rises in its left half, and the T command mirrors the bend
  // for the right half. The calls widen from 42 to 96 downwards to follow the slope of the heap.
  const ripple = (y: number, w: number) =>
    path(`M${128 - w} ${y}Q${128 - w / 2} ${y - 18} 128 ${y}T${128 + w} ${y}`, 'none', {
      stroke: '#a9762f',
      width: 6,
      opacity: 0.55,
    });
  return rimmed(
    sheet,
    body(sheet, heap, {
      colour: '#f2d68c',
      bevel: 18,
      height: 0.8,
      grain: 0.16,
      frequency: 0.22,
      octaves: 2,
    }) +
      ripple(120, 42) +
      ripple(164, 70) +
      ripple(208, 96) +
      dots.join(''),
    4,
  );
}

function metalBlock(sheet: Sheet) {
  const d = softPolygon(
    [
      [44, 6],
      [212, 6],
      [250, 44],
      [250, 212],
      [212, 250],
      [44, 250],
      [6, 212],
      [6, 44],
    ],
    8,
  );
  const screw = (x: number, y: number) =>
    metal(sheet, circle(x, y, 15), { colour: '#a9bfcc', bevel: 4 }) +
    path(`M${x - 9} ${y + 5}L${x + 9} ${y - 5}`, 'none', { stroke: '#33434e', width: 5 });
  // The inner plate is brushed more strongly and lit from another angle, which sets it off from
  // the outer one. The screws at 44 and 212 sit in the slanted strips between the two cut corners,
  // where a radius of 15 just fits.
  return rimmed(
    sheet,
    metal(sheet, d, { colour: '#8eaab8', bevel: 9, brushed: 0.55 }) +
      metal(
        sheet,
        softPolygon(
          [
            [72, 42],
            [184, 42],
            [214, 72],
            [214, 184],
            [184, 214],
            [72, 214],
            [42, 184],
            [42, 72],
          ],
          6,
        ),
        { colour: '#a4c0ce', bevel: 7, brushed: 0.9, angle: 118 },
      ) +
      [
        [44, 44],
        [212, 44],
        [44, 212],
        [212, 212],
      ]
        .map(([x, y]) => screw(x, y))
        .join(''),
    3,
  );
}

function anvil(sheet: Sheet) {
  const colour = '#aab3bd';
  // Built from the foot upwards, each part overlapping the one before it: the waist reaches down
  // to y 194 over a foot that starts at 190, and the top block covers the waist's upper edge at
  // 118. The white streak on the face comes last.
  return rimmed(
    sheet,
    metal(
      sheet,
      softPolygon(
        [
          [50, 190],
          [206, 190],
          [224, 236],
          [32, 236],
        ],
        10,
      ),
      { colour: shade(colour, -0.08), bevel: 8 },
    ) +
      metal(sheet, 'M84 118H172C160 142 164 172 188 194H68C92 172 96 142 84 118Z', {
        colour: shade(colour, -0.14),
        bevel: 9,
        angle: 0,
      }) +
      metal(sheet, 'M10 58H176C206 58 232 62 250 70C238 104 204 126 164 128H66C36 124 14 98 10 58Z', {
        colour,
        bevel: 12,
      }) +
      path('M20 62H178C200 62 222 65 240 71L176 76H24Z', '#ffffff', { opacity: 0.65 }),
    4,
  );
}

/** A whirl that spins around its middle. */
function portal(sheet: Sheet, { colour = '#9b59f5' }: { colour?: string } = {}) {
  const t = tones(colour);
  // Builds the arms as one path. `from` and `to` are radii, `sweep` and `lead` are degrees, and
  // `thick` is half the greatest width of an arm.
  const arms = (count: number, from: number, to: number, sweep: number, thick: number, lead = 0) =>
    Array.from({ length: count }, (_, i) => {
      const outer = [];
      const inner = [];
      for (let s = 0; s <= 14; s++) {
        const k = s / 14;
        const r = from + (to - from) * k;
        // The inner end is turned by the full sweep and the outer end by none. With six arms and a
        // sweep of 210, the arm with index 1 starts at 60 + 210 = 270 degrees and unwinds to 60 at
        // the rim. The power 0.8 spreads the turn unevenly along the arm.
        const a = ((i / count) * 360 + lead + sweep * (1 - k) ** 0.8) * (Math.PI / 180);
        // Half the width as an angle. Dividing by `r` turns a length into radians, so the arm does
        // not grow wider just because it is further out: halfway at radius 65 a thickness of 13
        // gives 0.2. The sine tapers both ends, and the factors 0.94 and 0.04 keep it a little
        // above zero there.
        const w = (thick * Math.sin(Math.PI * Math.min(1, k * 0.94 + 0.04))) / r;
        outer.push([C + r * Math.cos(a + w), C + r * Math.sin(a + w)]);
        inner.push([C + r * Math.cos(a - w), C + r * Math.sin(a - w)]);
      }
      // One edge outwards and the other back, so that the points go once around the arm.
      return smooth([...outer, ...inner.reverse()], 0.9);
    }).join('');
  // The pink arms are thinner and turned on by 28 degrees, so they run between the wide ones. The
  // white core covers the wide arms' inner ends at radius 18, and the rim from 109 to 118 covers
  // their outer ends at 112.
  return rimmed(
    sheet,
    path(
      circle(C, C, 118),
      sheet.radial([
        [0, '#ffffff'],
        [0.12, t.pale],
        [0.3, t.light],
        [0.55, shade(colour, -0.18, 1.1)],
        [0.85, '#2a0f63'],
        [1, '#5a2bb0'],
      ]),
    ) +
      path(
        arms(6, 18, 112, 210, 13),
        sheet.radial([
          [0, '#ffffff'],
          [0.5, t.glow],
          [1, colour],
        ]),
      ) +
      path(arms(6, 26, 108, 210, 4.5, 28), '#ff9af0', { opacity: 0.85 }) +
      path(circle(C, C, 22), '#ffffff', { filter: glow(sheet, '#f3d8ff', 9) }) +
      path(
        ring(C, C, 118, 109),
        sheet.radial([
          [0, t.light],
          [0.94, t.light],
          [1, t.glow],
        ]),
      ),
    3,
  );
}

function joker(sheet: Sheet) {
  const pink = '#ff00aa';
  const teal = '#12c7c0';
  const bell = (x: number, y: number) =>
    jewel(sheet, circle(x, y, 20), { colour: '#ffc928', bevel: 13 }) +
    path(`M${x - 10} ${y + 7}H${x + 10}`, 'none', { stroke: '#7a4a00', width: 4 });
  // The middle horn lies over the two side horns, and the gold band, painted later, hides the
  // lower ends of the three. The middle diamond sits 7 lower than its neighbours because the band
  // sags there.
  return rimmed(
    sheet,
    jewel(
      sheet,
      'M92 190C66 150 74 116 36 122C22 124 18 136 22 148C8 96 34 56 78 62C116 66 132 106 136 190Z',
      { colour: teal, bevel: 18, shine: 0.7 },
    ) +
      jewel(
        sheet,
        'M164 190C190 150 182 116 220 122C234 124 238 136 234 148C248 96 222 56 178 62C140 66 124 106 120 190Z',
        { colour: '#7a2be0', bevel: 18, shine: 0.7 },
      ) +
      jewel(sheet, 'M84 194C84 120 102 66 128 34C154 66 172 120 172 194Z', {
        colour: pink,
        bevel: 20,
        shine: 0.8,
      }) +
      bell(24, 150) +
      bell(232, 150) +
      bell(128, 30) +
      metal(sheet, 'M46 186C96 204 160 204 210 186L216 228C160 248 96 248 40 228Z', {
        colour: '#ffc928',
        bevel: 9,
      }) +
      [
        [78, 214],
        [128, 221],
        [178, 214],
      ]
        .map(([x, y], i) =>
          facets(
            sheet,
            [
              [x, y - 14],
              [x + 12, y],
              [x, y + 14],
              [x - 12, y],
            ],
            { colour: i === 1 ? pink : teal, width: 5 },
          ),
        )
        .join(''),
    4,
  );
}

function hook(sheet: Sheet) {
  const colour = '#c0392b';
  const prong =
    'M116 96V164C112 190 86 200 66 182C54 170 52 152 58 138L76 158L82 122L26 118C14 160 26 200 56 222C80 238 112 238 128 222C144 238 176 238 200 222C230 200 242 160 230 118L174 122L180 158L198 138C204 152 202 170 190 182C170 200 144 190 140 164V96Z';
  // The ring ends at y 84 and the hooks begin at 96. The collar from 78 to 106 is painted last and
  // bridges the space between them.
  return rimmed(
    sheet,
    metal(sheet, ring(128, 46, 38, 21), { colour: '#b9c3cf', bevel: 7 }) +
      metal(sheet, prong, { colour, bevel: 9, shine: 0.6 }) +
      metal(sheet, roundRect(104, 78, 48, 28, 9), { colour: '#d9b04a', bevel: 6 }),
    4,
  );
}

function boardClear(sheet: Sheet) {
  const colour = '#55ddf2';
  // One colour per cell, read row by row. Cells that are swept leave theirs unused, but the
  // entries must stay, since a colour is found by its index.
  const gems = [
    '#e31b3d',
    '#f4bd17',
    '#72d12a',
    '#a12bd4',
    '#2686ff',
    '#f5a623',
    '#ee4faf',
    '#00a85a',
    '#22cfe1',
  ];
  const cells = gems.map((gem, i) => {
    const x = 34 + (i % 3) * 66;
    const y = 34 + Math.floor(i / 3) * 66;
    // Column plus row below 2 marks the indices 0, 1 and 3, the upper left corner that the beam
    // has already passed. These cells stay empty and darker.
    const swept = (i % 3) + Math.floor(i / 3) < 2;
    return (
      path(roundRect(x, y, 56, 56, 10), swept ? '#15324d' : '#31465f') +
      (swept ? '' : jewel(sheet, roundRect(x + 7, y + 7, 42, 42, 12), { colour: gem, bevel: 12 }))
    );
  });
  // A curved band from the left edge to the top. Its gradient is clear at the start and brightest
  // at 0.72, so it trails off on the swept side and has a sharp front.
  const sweep = 'M-8 178C60 168 150 96 176 -8L214 -8C204 106 96 212 -8 222Z';
  // The clip repeats the outline of the board, 8 to 248 with corners of 28, because the beam runs
  // out beyond the tile; change both together.
  return rimmed(
    sheet,
    body(sheet, roundRect(8, 8, 240, 240, 28), { colour: '#2a7fa6', bevel: 10 }) +
      path(roundRect(24, 24, 208, 208, 16), '#0d2236') +
      cells.join('') +
      group(
        path(
          sweep,
          sheet.linear([
            [0, colour, 0],
            [0.5, colour, 0.75],
            [0.72, '#ffffff', 1],
            [1, colour, 0.4],
          ]),
        ) +
          sparkle(70, 64, 30) +
          sparkle(120, 118, 20) +
          sparkle(46, 128, 16),
        { clip: sheet.clip(roundRect(8, 8, 240, 240, 28)) },
      ),
    3,
  );
}

function goggles(sheet: Sheet) {
  const colour = '#8b5cf6';
  // The small screws lie at distance 54, the middle of the metal rim between the glass of 46 and
  // the edge of 62.
  const lens = (x: number) =>
    metal(sheet, circle(x, 132, 62), { colour: '#d9a441', bevel: 9 }) +
    jewel(sheet, circle(x, 132, 46), { colour, bevel: 24 }) +
    path(star(x + 8, 140, 4, 20, 6), '#f6eaff', { opacity: 0.95 }) +
    corners(x, 132, 6, 54, 0)
      .map(([a, b]) => path(circle(a, b, 3.6), '#6b4410'))
      .join('');
  return rimmed(
    sheet,
    leather(sheet, 'M2 104C40 84 90 76 128 76S216 84 254 104V158C216 178 170 184 128 184S40 178 2 158Z', {
      colour: '#6a4128',
      bevel: 9,
      grain: 0.2,
    }) +
      metal(sheet, roundRect(112, 116, 32, 26, 10), { colour: '#d9a441', bevel: 6 }) +
      lens(68) +
      lens(188),
    4,
  );
}

/** The cataclysm clock. Its window (x 90 to 165, y 92 to 150) stays empty for two digits. */
function boardFlip(sheet: Sheet) {
  const colour = '#32afff';
  // The arrow is drawn twice, half a turn apart. The frame and the dark window are painted over
  // both, so the arrows can't reach into the place of the digits. The window runs from 88 to 167
  // and from 90 to 152, a little more than the digits are promised.
  return rimmed(
    sheet,
    metal(sheet, circle(C, C, 101), { colour: '#44597a', bevel: 9 }) +
      path(circle(C, C, 88), '#14233d', { filter: innerShadow(sheet, { distance: 5, soft: 4 }) }) +
      jewel(sheet, arrow(0), { colour, bevel: 11, shine: 0.9 }) +
      jewel(sheet, arrow(180), { colour, bevel: 11, shine: 0.9 }) +
      metal(sheet, roundRect(80, 82, 95, 78, 13), { colour: '#7d93b5', bevel: 6 }) +
      path(roundRect(88, 90, 79, 62, 6), '#050b16'),
    3,
  );
}

/** Part of a ring with a head. */
function arrow(turn: number) {
  // Turns an angle in degrees and a radius into a coordinate pair for the path. `turn` is added
  // here, so the outline below is written once and is valid in each position.
  const at = (degrees: number, r: number) => {
    const a = ((degrees + turn) * Math.PI) / 180;
    return `${round(C + r * Math.cos(a))} ${round(C + r * Math.sin(a))}`;
  };
  // The outline runs along the outer arc, around the head and back along the inner arc. The band
  // is 94 - 62 = 32 thick and the head spreads from 46 to 108. Each arc covers 122 degrees, less
  // than a half circle, so the large-arc flag is 0; a longer arrow beyond 180 would need 1.
  return `M${at(-172, 94)}A94 94 0 0 1 ${at(-50, 94)}L${at(-54, 108)}L${at(-14, 76)}L${at(-50, 46)}L${at(-50, 62)}A62 62 0 0 0 ${at(-172, 62)}Z`;
}

const CARD = roundRect(40, 6, 176, 244, 20);

/** An upgrade card, its face or its back. */
function upgradeCard(sheet: Sheet, { back = false }: { back?: boolean } = {}) {
  const colour = '#8b5cf6';
  // Inset by 16 from the card on the four sides. It is the ground of both faces, the clip of the
  // stars and the golden line around them.
  const field = roundRect(56, 22, 144, 212, 11);
  // The back scatters stars in six rows of four, each odd row moved by 24, half the distance of
  // 48. Those at the edge stick out and are clipped. The face shows an arrow with two bars below
  // it, each group with its own violet outline to stand out from the pale ground.
  const inner = back
    ? path(field, sheet.radial(['#5b2fc4', '#2c1178'])) +
      group(
        [0, 1, 2, 3, 4, 5].flatMap((i) =>
          [0, 1, 2, 3].map((j) =>
            path(star(56 + j * 48 + (i % 2) * 24, 22 + i * 42, 4, 12, 4), '#a98bff', { opacity: 0.45 }),
          ),
        ),
        { clip: sheet.clip(field) },
      ) +
      metal(sheet, ring(C, C, 52, 42), { colour: METALS.gold, bevel: 5 }) +
      facets(
        sheet,
        [
          [128, 92],
          [158, 128],
          [128, 164],
          [98, 128],
        ],
        { colour: '#ff5fd0', width: 13 },
      )
    : path(field, sheet.linear(['#fff6d8', '#e2c8ff', '#a87cff'], { angle: 80 })) +
      group(
        jewel(
          sheet,
          softPolygon(
            [
              [128, 44],
              [188, 112],
              [154, 112],
              [154, 152],
              [102, 152],
              [102, 112],
              [68, 112],
            ],
            8,
          ),
          { colour: '#ffb81c', bevel: 15 },
        ),
        { filter: outline(sheet, 4, '#4a1fa8') },
      ) +
      group(
        jewel(
          sheet,
          softPolygon(
            [
              [102, 166],
              [154, 166],
              [154, 184],
              [102, 184],
            ],
            5,
          ) +
            softPolygon(
              [
                [102, 196],
                [154, 196],
                [154, 210],
                [102, 210],
              ],
              5,
            ),
          { colour: '#ffb81c', bevel: 9 },
        ),
        { filter: outline(sheet, 4, '#4a1fa8') },
      );
  // The golden line is drawn after the inside, so it covers the cut edge of the stars. The
  // reflection is last and runs over frame and field as one sheet.
  return rimmed(
    sheet,
    metal(sheet, CARD, { colour, bevel: 8, shine: 0.4 }) +
      inner +
      path(field, 'none', { stroke: '#f6d778', width: 4 }) +
      reflect(sheet, CARD, { inset: 5, strength: 0.35, reach: 0.3 }),
    3,
  );
}

function whale(sheet: Sheet) {
  const colour = '#3f8fe6';
  // Used as the body and as the clip of the belly, whose patch and grooves are drawn past the
  // lower edge.
  const bulk =
    'M20 150C20 96 66 74 112 78C154 82 178 112 196 118C212 122 214 104 208 92C204 82 218 78 226 86C232 74 248 74 248 88C248 108 240 120 238 140C232 194 186 228 122 228C62 228 20 200 20 150Z';
  // The eye is three discs, white, dark and a small glint, and depends on that order. The fin is
  // painted after the belly so that it lies on it, and the glass bubble is last, over the upper
  // end of the spout.
  return rimmed(
    sheet,
    jewel(sheet, bulk, { colour, bevel: 24 }) +
      group(
        path(
          'M14 172C50 190 110 200 168 190C150 226 110 236 70 232C34 226 14 200 14 172Z',
          sheet.linear(['#f2fbff', '#bfe0f6'], { angle: 80 }),
        ) +
          path(
            'M40 190C44 204 54 216 64 222M72 198C76 210 84 220 92 226M104 200C108 210 114 220 120 226',
            'none',
            { stroke: '#8fb9dc', width: 4 },
          ),
        { clip: sheet.clip(bulk) },
      ) +
      path(circle(70, 138, 13, 15), '#ffffff') +
      path(circle(67, 140, 8, 10), '#11203f') +
      path(circle(64, 136, 3), '#ffffff') +
      path('M38 164C52 176 74 178 90 168', 'none', { stroke: '#12336b', width: 6 }) +
      path(circle(98, 160, 10, 7), '#ff8fb0', { opacity: 0.6 }) +
      jewel(sheet, 'M120 172C146 166 168 180 172 208C150 210 128 200 120 172Z', {
        colour: shade(colour, -0.05),
        bevel: 9,
      }) +
      path('M112 76C112 66 108 62 104 58', 'none', { stroke: '#c9f0ff', width: 7 }) +
      glass(sheet, circle(100, 38, 30), { colour: '#8fe4ff', tint: 0.5, rim: 4 }),
    4,
  );
}

// ---------------------------------------------------------------------------------------------- plates

/**
 * The plain plate beneath every symbol: a dark tray, as jewels lie in.
 * @param options covered: its lid is closed
 */
export function plate(sheet: Sheet, { covered = false }: { covered?: boolean } = {}) {
  const rim = '#66718a';
  const ground = body(sheet, TILE, { colour: rim, bevel: 9, height: 0.9 });
  const tray = roundRect(12, 12, 232, 232, 21);
  if (!covered) {
    // The open tray is sunk by an inner shadow, and the ground's bevelled edge of 12 stays visible
    // around it as the rim.
    return (
      ground +
      path(tray, sheet.linear(['#3b445c', '#2a3047']), {
        filter: innerShadow(sheet, { distance: 5, soft: 4, opacity: 0.45 }),
      })
    );
  }
  // Two leaves from 15 to 126 and from 130 to 241 leave a slit of 4 at the middle, where the dark
  // tray shows. The round lock covers the slit at its centre, so it has to follow the leaves.
  return (
    ground +
    path(tray, '#1d2234') +
    body(sheet, `${roundRect(15, 15, 111, 226, 17)}${roundRect(130, 15, 111, 226, 17)}`, {
      colour: '#56617b',
      bevel: 10,
    }) +
    metal(sheet, circle(C, C, 38), { colour: '#a9b4c8', bevel: 6, shine: 0.2 }) +
    path(`${circle(C, 120, 11)}M122 124L117 151H139L134 124Z`, '#1d2234')
  );
}

/**
 * The keys are the function names themselves, so renaming a function renames its entry for whoever
 * looks it up. Each takes the sheet first. The second argument is an options object where there is
 * one, but `chest` and `hourglass` take a colour there, and `chest` has its options third.
 */
export const items = {
  skull,
  bomb,
  ice,
  boot,
  potion,
  earthquake,
  goldbag,
  chest,
  hourglass,
  sand,
  metalBlock,
  anvil,
  mystery,
  portal,
  joker,
  hook,
  boardClear,
  goggles,
  boardFlip,
  upgradeCard,
  statue,
  gear,
  steel,
  lavaBlock,
  crate,
  brick,
  whale,
  plate,
};
