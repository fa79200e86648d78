/** The game's own face: title, app icon, explosion, pointer. */
import { outline } from '../kit/light';
import { body, jewel, metal } from '../kit/materials';
import { sparkle } from '../kit/motifs';
import { circle, ring, roundRect, softPolygon } from '../kit/shapes';
import { createSheet, group, path, scatter } from '../kit/svg';
import { symbol } from '../kit/symbols';
import { TITLE, title } from '../kit/title';

/** Stones that rise behind the word, from its middle outwards. */
const STONES = [
  ['clover', 338, 118, 0.5, -24],
  ['drop', 866, 118, 0.5, 22],
  ['star5', 456, 90, 0.58, -14],
  ['heart', 748, 90, 0.58, 14],
  ['diamond', 602, 82, 0.72, 0],
];

function logo() {
  const sheet = createSheet(TITLE.width, TITLE.height);
  // The inner group brings point 128, 128 of each symbol to the origin, so the outer group turns
  // and scales the stone around that point before it lands on x, y. The clover thus sits at 338,
  // 118 at half size. Rows of STONES mix text and numbers, hence the String and Number calls.
  const stones = STONES.map(([id, x, y, scale, turn]) =>
    group(group(symbol(sheet, String(id)), { x: -128, y: -128 }), {
      x: Number(x),
      y: Number(y),
      turn: Number(turn),
      scale: Number(scale),
    }),
  );
  sheet.add(
    title(sheet, {
      face: (d) => metal(sheet, d, { colour: '#f2b21c', bevel: 9, height: 0.75, angle: 90 }),
      side: '#a34a14',
      edge: '#1c1238',
      gem: '#e31b3d',
      behind: group(stones, { filter: outline(sheet, 10, '#1c1238') }),
      front: sparkle(104, 196, 30) + sparkle(1092, 206, 22) + sparkle(640, 30, 20),
    }),
  );
  return sheet.toString();
}

/** A cartoon explosion from the front: a bang of fire in a ring of smoke. */
function boom() {
  const sheet = createSheet(1024, 1024);
  const C = 512;
  // One generator serves the puffs, then the sparks, then the three bursts, which run only inside
  // sheet.add. An extra draw anywhere shifts everything drawn after it.
  const next = scatter(21);
  /** A burst with uneven tips. */
  const burst = (tips: number, outer: number, inner: number, turn: number) =>
    softPolygon(
      Array.from({ length: tips * 2 }, (_, i) => {
        // Tips and valleys alternate at half steps: 17 tips give 34 points about 10.6 degrees
        // apart. The jitter is at most 3 degrees either way, so neighbours never swap places.
        const a = ((i * 180) / tips + turn + (next() - 0.5) * 6) * (Math.PI / 180);
        // Even points are tips, odd ones valleys. For 470 and 300, tips reach 395 to 470 and
        // valleys 276 to 312, so the star shape survives the jitter.
        const r = i % 2 === 0 ? outer * (0.84 + next() * 0.16) : inner * (0.92 + next() * 0.12);
        return [C + r * Math.cos(a), C + r * Math.sin(a)];
      }),
      14,
    );
  // The puffs start 24 degrees apart and reach at most 340 + 126 = 466 from the middle, just
  // inside the 470 of the longest flames.
  const puffs = Array.from({ length: 15 }, (_, i) => {
    const a = (i / 15) * Math.PI * 2 + next() * 0.2;
    const r = 300 + next() * 40;
    return circle(C + r * Math.cos(a), C + r * Math.sin(a), 92 + next() * 34);
  });
  const sparks = Array.from({ length: 26 }, () => {
    const a = next() * Math.PI * 2;
    const r = 350 + next() * 130;
    const size = 7 + next() * 15;
    return path(
      circle(C + r * Math.cos(a), C + r * Math.sin(a), size),
      ['#ffd23a', '#ff8a1f', '#fff3b0'][Math.floor(next() * 3)],
    );
  });
  // Later entries paint over earlier ones: smoke, three shrinking bursts from red to pale yellow,
  // the white glow, then the sparks.
  sheet.add(
    group(
      [
        body(sheet, puffs.join(''), { colour: '#6a5a72', bevel: 60, height: 0.7, margin: 0.05 }),
        path(
          burst(17, 470, 300, 4),
          sheet.radial([
            [0.45, '#ff9a1f'],
            [0.75, '#f2421b'],
            [1, '#b81a2c'],
          ]),
        ),
        path(
          burst(15, 392, 250, 14),
          sheet.radial([
            [0.4, '#ffd83a'],
            [1, '#ff8a14'],
          ]),
        ),
        path(
          burst(13, 300, 180, 0),
          sheet.radial([
            [0.3, '#fffbe0'],
            [1, '#ffe24a'],
          ]),
        ),
        path(
          circle(C, C, 130),
          sheet.radial([
            [0, '#ffffff'],
            [0.6, '#ffffff', 0.9],
            [1, '#fff6c0', 0],
          ]),
        ),
        ...sparks,
      ],
      { filter: outline(sheet, 13, '#2a1030') },
    ),
  );
  return sheet.toString();
}

/** The ring with the stone from the title, on a tile: still a red stone in gold at 16 pixels. */
function appIcon() {
  const sheet = createSheet(1024, 1024);
  const C = 512;
  const tile = roundRect(40, 40, 944, 944, 210);
  // The centre lies 24 above the middle of the tile, which leaves room for the tail. The hole of
  // 218 is smaller than the stone of 228, so the ring, painted last, covers the stone's edge.
  const d = ring(C, 488, 336, 218);
  const tail =
    'M596 700C660 716 724 772 800 800C834 812 872 800 898 770C896 862 812 908 730 880C640 850 584 784 520 772Z';
  sheet.add(
    body(sheet, tile, { colour: '#5a4bd0', bevel: 44, height: 0.9 }),
    path(
      roundRect(92, 92, 840, 840, 164),
      sheet.radial(['#5b3fd6', '#2a1a86', '#170d52'], { cx: 0.4, cy: 0.36, r: 0.8 }),
    ),
    group(
      [
        metal(sheet, tail, { colour: '#f2b21c', bevel: 34, height: 0.7, angle: 60 }),
        path(circle(C, 488, 240), '#1c1238'),
        jewel(sheet, circle(C, 488, 228), { colour: '#e31b3d', bevel: 92 }),
        metal(sheet, d, { colour: '#f2b21c', bevel: 40, height: 0.7, angle: 60 }),
      ],
      { filter: outline(sheet, 26, '#140a3c') },
    ),
    sparkle(300, 262, 92),
  );
  return sheet.toString();
}

/** The pointer: its tip lies at 13, 12. */
export function pointer(colour = '#8b5cf6') {
  const sheet = createSheet(48, 48, { oversample: 4 });
  // Rounding by 2.2 pulls the corner at 12, 11 inwards, which is why the tip ends up near 13, 12.
  const d = softPolygon(
    [
      [12, 11],
      [38.5, 23.5],
      [27.5, 27.5],
      [22.5, 39],
    ],
    2.2,
  );
  sheet.add(
    group(
      jewel(sheet, d, { colour, bevel: 5, shine: 0.9 }) + path(d, 'none', { stroke: '#fff3c4', width: 1.6 }),
      { filter: outline(sheet, 1.8, '#140a3c') },
    ),
  );
  return sheet.toString();
}

/**
 * Each svg entry is a function, so nothing is drawn on import. Sizes here repeat those given to
 * createSheet and must change together with them; the logo takes both from TITLE.
 */
export const pictures = {
  'logo.png': { ...TITLE, first: true, palette: true, quality: 100, svg: logo },
  'boom.png': { width: 1024, height: 1024, first: true, palette: true, svg: boom },
  'app_icon.png': { width: 1024, height: 1024, svg: appIcon },
  'cursor.png': { width: 48, height: 48, oversample: 4, first: true, svg: () => pointer() },
};
