/**
 * The frames of the cards, one metal for each rarity. They lie over picture and texts, so everything within their band
 * is clear; the band covers the outer 4 % of the width, and the corners are rounded like the card's.
 */
import { CARD } from '../kit/card-ground';
import { mix, shade, tones } from '../kit/colour';
import { EDGE, emblems, wing } from '../kit/emblems';
import { outline } from '../kit/light';
import { jewel, metal } from '../kit/materials';
import { gemstone, rivet } from '../kit/motifs';
import { points, put } from '../kit/place';
import { polygon, roundRect, smooth, softPolygon } from '../kit/shapes';
import { createSheet, group, path, type Sheet } from '../kit/svg';

/**
 * The sheet is made from the same CARD that the exported entries spread, so drawing and picture
 * keep one size.
 */
const { width: W, height: H } = CARD;

/** rank: 0 plain to 3 rich */
export type Look = { metal: string; gem: string; inlay: string; rank: number };

/**
 * The key goes into the file name. The rank decides which ornaments appear and how far they
 * spread.
 */
const RARITIES: Record<string, Look> = {
  common: { metal: '#7fb9bf', gem: '#35d2c8', inlay: '#17444d', rank: 0 },
  rare: { metal: '#a45cff', gem: '#ff6ff0', inlay: '#32106e', rank: 1 },
  epic: { metal: '#ef3868', gem: '#ffc21f', inlay: '#5c0a26', rank: 2 },
  legendary: { metal: '#f4c64a', gem: '#e8f8ff', inlay: '#6a3a08', rank: 3 },
};

/** A band of an even width along the card's edge. */
const band = (from: number, to: number) =>
  roundRect(from, from, W - 2 * from, H - 2 * from, Math.max(4, 31 - from * 0.7)) +
  roundRect(to, to, W - 2 * to, H - 2 * to, Math.max(4, 31 - to * 0.7));

/** The ornament of the upper left corner. */
function corner(sheet: Sheet, { metal: colour, gem, rank }: Look) {
  // How far the ornament runs along the two edges: 73, 84 and 95 for the ranks 1 to 3. The plain
  // corner of rank 0 has fixed points instead.
  const reach = 62 + rank * 11;
  // Mirrored about the diagonal: [reach, 8] answers to [8, reach], and [44, 30] to [30, 44].
  // Points have to be changed in pairs to keep both arms alike.
  const leaf = [
    [6, 6],
    [reach, 8],
    [reach * 0.82, 26],
    [44, 30],
    [30, 44],
    [26, reach * 0.82],
    [8, reach],
  ];
  // Reaches a little further than the leaf, 98.8 against 95 at rank 3, so its tips show from
  // beneath.
  const curl = [
    [34, 34],
    [reach * 0.86, 30],
    [reach * 1.04, 40],
    [reach * 0.7, 42],
    [46, 46],
    [42, reach * 0.7],
    [40, reach * 1.04],
    [30, reach * 0.86],
  ];
  // The curl comes first to lie under the leaf. Rank 0 has no curl, and a rivet in place of the
  // gem.
  return (
    (rank > 0
      ? metal(sheet, smooth(curl), {
          colour: shade(colour, -0.05),
          bevel: 4,
        })
      : '') +
    metal(sheet, rank > 0 ? smooth(leaf, 0.7) : softPolygon(points('4 4, 66 4, 52 27, 27 52, 4 66'), 5), {
      colour: shade(colour, 0.05),
      bevel: 7,
    }) +
    (rank > 0 ? gemstone(sheet, 25, 25, 9 + rank, gem, shade(colour, 0.06)) : rivet(sheet, 21, 21, 7, colour))
  );
}

/** What crowns the frame; it hangs a little into the picture. */
function crest(sheet: Sheet, { metal: colour, gem, rank }: { metal: string; gem: string; rank: number }) {
  const x = W / 2;
  // The plain crest is finished here; what follows may count on a rank of at least 1.
  if (rank === 0)
    return (
      metal(
        sheet,
        softPolygon(
          [
            [x - 54, 3],
            [x + 54, 3],
            [x + 38, 29],
            [x - 38, 29],
          ],
          5,
        ),
        { colour: shade(colour, 0.05), bevel: 6 },
      ) + gemstone(sheet, x, 16, 7, gem, colour)
    );
  // Grows with the rank in both directions: the half width goes from 100 to 116 and the depth from
  // 50 to 58 between ranks 1 and 3.
  const plate = metal(
    sheet,
    smooth(
      [
        [x - 92 - rank * 8, 8],
        [x - 40, 4],
        [x, 2],
        [x + 40, 4],
        [x + 92 + rank * 8, 8],
        [x + 46, 24],
        [x + 24, 38 + rank * 3],
        [x, 46 + rank * 4],
        [x - 24, 38 + rank * 3],
        [x - 46, 24],
      ],
      0.8,
    ),
    { colour: shade(colour, 0.04), bevel: 8 },
  );
  const stone = put(
    sheet,
    (s) =>
      rank === 1
        ? emblems.shield(s, { colour: gem, trim: colour })
        : jewel(s, polygon(points('128 6, 226 104, 128 250, 30 104')), { colour: gem, bevel: 30 }),
    { x, y: 26, size: rank === 1 ? 1 : 40 },
  );
  // One wing drawn twice. The negative horizontal scale mirrors it, and shift and turn change
  // their sign with it.
  const wings =
    rank === 3
      ? [1, -1]
          .map((side) =>
            group(wing(sheet, { colour: '#fff6d0', accent: '#f2b21c' }), {
              x: x + side * 20,
              y: 28,
              scale: [side * 0.46, 0.36],
              turn: side * 12,
            }),
          )
          .join('')
      : '';
  // The wings come first, so that the plate covers their roots.
  return (
    wings +
    plate +
    (rank === 1 ? gemstone(sheet, x, 23, 13, gem, colour) : group(stone, { filter: outline(sheet, 3, EDGE) }))
  );
}

function frame(look: Look) {
  const sheet = createSheet(W, H);
  const { metal: colour, inlay, rank } = look;
  const t = tones(colour);
  // Drawn once and placed four times, so its definitions enter the sheet a single time.
  const turnedCorner = corner(sheet, look);
  // The signs tell which way to mirror, and the origin moves to the matching corner of the card.
  // The lower two are also shrunk to 0.8, so a reach of 95 becomes 76 there.
  const corners = points('1 1, -1 1, 1 -1, -1 -1').map(([sx, sy]) =>
    group(turnedCorner, {
      x: sx > 0 ? 0 : W,
      y: sy > 0 ? 0 : H,
      scale: sy > 0 ? [sx, sy] : [sx * 0.8, sy * 0.8],
    }),
  );
  // The slice keeps just the inner outline of the band, at 24, which relies on roundRect writing
  // one capital M per shape. Together with the full rectangle and the even-odd rule it fills
  // everything from the card's square edge to that line. The two metal bands then leave the dark
  // inlay bare between 15 and 19.
  const body =
    path(
      `M0 0H${W}V${H}H0Z${band(12, 24).slice(band(12, 24).lastIndexOf('M'))}`,
      mix(inlay, '#0a0414', 0.35),
      { rule: 'evenodd' },
    ) +
    metal(sheet, band(0, 15), { colour, bevel: 6, rule: 'evenodd', angle: 64 }) +
    metal(sheet, band(19, 26), {
      colour: rank > 0 ? '#f2c14a' : shade(colour, 0.04),
      bevel: 3,
      rule: 'evenodd',
      angle: 64,
    });
  // The list holds heights as fractions of the card; each gives one lozenge on either side. They
  // span 3 to 25 from the edge and so stay on the band, which ends at 26.
  const side = [0.5].flatMap((y) =>
    [14, W - 14].map(
      (x) =>
        metal(
          sheet,
          softPolygon(
            [
              [x, H * y - 44],
              [x + 11, H * y],
              [x, H * y + 44],
              [x - 11, H * y],
            ],
            3,
          ),
          { colour: shade(colour, 0.05), bevel: 5 },
        ) + (rank > 1 ? gemstone(sheet, x, H * y, 6, look.gem, colour) : ''),
    ),
  );
  const low =
    metal(
      sheet,
      softPolygon(
        [
          [W / 2 - 70, H - 4],
          [W / 2 - 48, H - 24],
          [W / 2, H - 30],
          [W / 2 + 48, H - 24],
          [W / 2 + 70, H - 4],
        ],
        4,
      ),
      { colour: shade(colour, 0.03), bevel: 6 },
    ) + gemstone(sheet, W / 2, H - 15, 7, look.gem, colour);
  // Both shadows start at 25, one pixel under the band, so no gap can show. Where they overlap, up
  // to 28.5, they add up to an opacity of 0.7, and beyond that 0.4 remains, which passes for a
  // soft edge. The glowing line from 15.5 to 18.5 leaves half a pixel of inlay on both sides. The
  // ornaments follow last, each with its own dark outline to part it from the band.
  sheet.add(
    // The shadow that the band throws on the picture.
    path(band(25, 32), '#05020c', { rule: 'evenodd', opacity: 0.4 }),
    path(band(25, 28.5), '#05020c', { rule: 'evenodd', opacity: 0.5 }),
    body,
    path(band(15.5, 18.5), t.glow, { rule: 'evenodd', opacity: rank > 1 ? 0.9 : 0.5 }),
    ...[...side, low, ...corners, crest(sheet, look)].map((ornament) =>
      group(ornament, { filter: outline(sheet, 3, mix(inlay, '#0a0414', 0.5)) }),
    ),
  );
  return sheet.toString();
}

/**
 * One file for each rarity, drawn when svg is called.
 */
export const pictures = Object.fromEntries(
  Object.entries(RARITIES).map(([name, look]) => [
    `cards/card_frame_${name}.png`,
    { ...CARD, svg: () => frame(look) },
  ]),
);
