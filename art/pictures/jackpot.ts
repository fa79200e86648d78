/**
 * The jackpot's machine from the front. Three windows are open, and two places stay empty for the game: the velvet in
 * the ring on top, where the symbol to hit lies, and the panel below the windows, for what the machine says.
 */
import { mix, shade } from '../kit/colour';
import { EDGE, wing } from '../kit/emblems';
import { innerShadow, outline } from '../kit/light';
import { jewel, METALS, metal } from '../kit/materials';
import { crystals, gemstone, rivet } from '../kit/motifs';
import { along, points } from '../kit/place';
import { circle, polygon, ring, roundRect, smooth, softPolygon } from '../kit/shapes';
import { createSheet, group, path, type Sheet } from '../kit/svg';
import type { Box } from '../kit/worlds/course';

const SIZE = 1024;
const GOLD = '#f2b21c';
const TARGET = { x: 512, y: 150, r: 92 };
const PANEL = { x: 166, y: 708, w: 692, h: 166 };
/**
 * Windows are 210 wide with gaps of 25, and the row is centred on x 512, as 172 and 1024 - 852
 * show. The holes, the rims and the mask are derived from this list, but the pointers and the
 * small gems below have coordinates of their own.
 */
const WINDOWS = [172, 407, 642].map((x) => ({ x, y: 300, w: 210, h: 340 }));

/** A rectangle grown by so many pixels. */
const grown = ({ x, y, w, h }: Box, by: number, r: number) =>
  roundRect(x - by, y - by, w + 2 * by, h + 2 * by, r + by);
/**
 * The windows as one string of path data. It is joined to the body, the enamel and the mask, each
 * filled by evenodd, so that the same openings are cut through all of them.
 */
const HOLES = WINDOWS.map((window) => grown(window, 0, 20)).join('');

const BODY =
  'M92 884V366C92 284 160 262 252 250C338 238 368 204 380 156A134 134 0 0 1 644 156C656 204 686 238 772 250C864 262 932 284 932 366V884Q932 938 874 938H150Q92 938 92 884Z';
/**
 * Lies about 30 pixels inside BODY, which leaves a gold border standing around the enamel: the
 * left side is at 124 against 92, the bottom at 908 against 938.
 */
const FIELD =
  'M124 872V372C124 314 176 294 262 282C356 270 396 232 408 176H616C628 232 668 270 762 282C848 294 900 314 900 372V872Q900 908 864 908H160Q124 908 124 872Z';

/** Lamps along the upper edge of the body. */
const LAMPS = along(
  points('108 880, 108 748, 108 616, 108 484, 112 362, 176 282, 266 266, 344 240, 384 196'),
  6,
).filter((_, i) => i % 2 === 0);

function machine() {
  const sheet = createSheet(SIZE, SIZE);
  // Three layers from back to front: a soft halo, a dark socket of radius 11 and a bulb of 8.5, so
  // 2.5 pixels of socket stay visible. The bulb's gradient is set off centre to make it look
  // round.
  const lamp = (x: number, y: number, colour: string) =>
    path(
      circle(x, y, 21),
      sheet.radial([
        [0.3, colour, 0.6],
        [1, colour, 0],
      ]),
    ) +
    path(circle(x, y, 11), '#6b3208') +
    path(circle(x, y, 8.5), sheet.radial(['#ffffff', '#fff3b0', colour], { cx: 0.42, cy: 0.4, r: 0.62 }));
  // LAMPS holds the left edge only. Each point also gives a lamp at SIZE - x, so 108 is paired
  // with 916. Both take their colour from the same index, which keeps the two sides alike.
  const lamps = LAMPS.flatMap(({ x, y }, i) =>
    [x, SIZE - x].map((px) => lamp(px, y, i % 2 ? '#ff9a2e' : '#ffd23a')),
  );
  const lever =
    metal(sheet, 'M918 520H962V380H986V536C986 560 972 572 950 572H918Z', {
      colour: METALS.silver,
      bevel: 9,
    }) +
    metal(sheet, roundRect(908, 494, 42, 104, 12), { colour: GOLD, bevel: 9 }) +
    jewel(sheet, circle(974, 346, 42), { colour: '#f0203f', bevel: 24 });
  // A filter works on the whole box around its group: small groups are far quicker than one large one.
  const rimmed = (markup: string) => group(markup, { filter: outline(sheet, 6, EDGE) });
  // Side 1 stands at x 624 and side -1 at 400. Scale and turn both change sign with the side; if
  // only one did, the wings would not mirror each other.
  const wings = [1, -1].map((side) =>
    rimmed(
      group(wing(sheet, { colour: '#fff0b8', accent: '#f08a1c' }), {
        x: 512 + side * 112,
        y: 176,
        scale: [side * 1.3, 1.06],
        turn: side * -10,
      }),
    ),
  );
  const stones = [
    crystals(sheet, 128, 330, 190, '#a45cff', 3),
    crystals(sheet, 896, 330, 190, '#a45cff', 6),
    crystals(sheet, 98, 950, 146, '#22cfe1', 4),
    crystals(sheet, 926, 950, 146, '#22cfe1', 8),
  ].map(rimmed);
  // The dark ring reaches 18 pixels out and the gold one laid over it 15, so a dark line of 3
  // pixels remains around the gold. Evenodd keeps the window itself open in both.
  const windows = WINDOWS.map((window) => {
    const rim = grown(window, 15, 20) + grown(window, 0, 20);
    return (
      path(grown(window, 18, 20) + grown(window, 0, 20), '#2a0a5c', { rule: 'evenodd', opacity: 0.8 }) +
      metal(sheet, rim, { colour: GOLD, bevel: 7, rule: 'evenodd' })
    );
  });
  // An arrow on each side shows the row that counts.
  const pointers = points('150 1, 874 -1').map(([x, side]) =>
    jewel(
      sheet,
      softPolygon(
        [
          [x - 18 * side, 442],
          [x + 22 * side, 470],
          [x - 18 * side, 498],
        ],
        5,
      ),
      { colour: '#ff2d4e', bevel: 10 },
    ),
  );
  // The dark field is grown by one pixel so that it laps over the inner edge of the gold frame and
  // no seam shows between them. The rivets come last, centred on the corners of PANEL.
  const panel =
    metal(sheet, grown(PANEL, 15, 22) + grown(PANEL, 0, 22), { colour: GOLD, bevel: 8, rule: 'evenodd' }) +
    path(grown(PANEL, 1, 22), sheet.linear(['#2b0f66', '#14062f'], { angle: 90 }), {
      filter: innerShadow(sheet, { distance: 8, soft: 9, opacity: 0.9 }),
    }) +
    [
      [PANEL.x, PANEL.y],
      [PANEL.x + PANEL.w, PANEL.y],
      [PANEL.x, PANEL.y + PANEL.h],
      [PANEL.x + PANEL.w, PANEL.y + PANEL.h],
    ]
      .map(([x, y]) => rivet(sheet, x, y, 9, GOLD))
      .join('');
  // The gem colours are looked up by index and read the same from both ends. The two lists must
  // stay equally long, since a sixth x would find no colour.
  const foot =
    metal(sheet, softPolygon(points('66 930, 958 930, 988 1000, 36 1000'), 16), {
      colour: GOLD,
      bevel: 13,
      height: 0.9,
      angle: 80,
    }) +
    [220, 366, 512, 658, 804]
      .map((x, i) =>
        gemstone(
          sheet,
          x,
          966,
          i === 2 ? 21 : 15,
          ['#22cfe1', '#72d12a', '#e31b3d', '#72d12a', '#22cfe1'][i],
          shade(GOLD, 0.04),
        ),
      )
      .join('');
  const { x, y, r } = TARGET;
  // The disc is one pixel wider than the ring's opening, so the two meet without a gap. The game
  // lays its symbol here, which is why nothing else is drawn on the velvet.
  const target =
    metal(sheet, ring(x, y, r + 32, r), { colour: GOLD, bevel: 13, height: 0.9 }) +
    path(circle(x, y, r + 1), sheet.radial(['#7a3ff0', '#3a1390', '#160638']), {
      filter: innerShadow(sheet, { distance: 7, soft: 8, opacity: 0.85 }),
    }) +
    [-90, 30, 150]
      .map((turn) => {
        // Angles grow clockwise because y points down, so -90 is the top. At r + 16 = 108 the gem
        // sits in the middle of the 32 pixel band: the first one lands at 512, 42.
        const a = (turn * Math.PI) / 180;
        return gemstone(
          sheet,
          x + Math.cos(a) * (r + 16),
          y + Math.sin(a) * (r + 16),
          11,
          '#e31b3d',
          shade(GOLD, 0.05),
        );
      })
      .join('');
  const stars = points('268 666, 394 666, 512 672, 630 666, 756 666')
    .map(([sx, sy], i) => gemstone(sheet, sx, sy, i === 2 ? 12 : 8, i % 2 ? '#22cfe1' : '#ffd23a', GOLD))
    .join('');

  // The mask is white with the windows cut out, so whatever crosses them is removed and they stay
  // transparent. Inside it the order is the depth: the lever and the foot go behind the body, the
  // ring on top goes last. BODY's dark stroke of 16 is painted before the metal, which hides its
  // inner half and leaves 8 pixels as an outline.
  sheet.add(
    group(
      [
        ...wings,
        ...stones,
        rimmed(lever),
        path(BODY, 'none', { stroke: EDGE, width: 16 }),
        rimmed(foot),
        metal(sheet, BODY + HOLES, {
          colour: GOLD,
          bevel: 16,
          height: 0.85,
          rule: 'evenodd',
          angle: 70,
          margin: 0.01,
        }),
        jewelField(sheet),
        ...windows,
        ...pointers,
        stars,
        panel,
        ...lamps,
        rimmed(target),
      ],
      { mask: sheet.mask(path(`M0 0H${SIZE}V${SIZE}H0Z${HOLES}`, '#ffffff', { rule: 'evenodd' })) },
    ),
  );
  return sheet.toString();
}

/** The enamel between the gold. */
function jewelField(sheet: Sheet) {
  const violet = '#7a2be0';
  // Nine wedges fan out from the centre of the ring on top. At y 960 each is 64 wide and the next
  // begins 128 further on, so light and gap are equal there. They are joined into one path so that
  // a single opacity covers them all.
  const shine = Array.from({ length: 9 }, (_, i) =>
    polygon([
      [512, 150],
      [i * 128 - 30, 960],
      [i * 128 + 34, 960],
    ]),
  ).join('');
  // The shine is clipped with the same outline and the same evenodd rule as the enamel. Otherwise
  // its outer wedges, which run from -30 to 1058, would spill over the gold and into the windows.
  return (
    path(
      FIELD + HOLES,
      sheet.linear([shade(violet, 0.08), violet, mix(violet, '#1c0850', 0.6)], { angle: 80 }),
      { rule: 'evenodd', filter: innerShadow(sheet, { distance: 7, soft: 7, opacity: 0.75 }) },
    ) +
    group(path(shine, '#ff9af0', { opacity: 0.13 }), { clip: sheet.clip(FIELD + HOLES, 'evenodd') }) +
    path(smooth(points('150 330, 210 306, 300 292, 214 318, 160 346')), '#ffffff', { opacity: 0.35 })
  );
}

export const pictures = { 'jackpot.png': { width: SIZE, height: SIZE, svg: machine } };
