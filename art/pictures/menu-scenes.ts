/** What stands around the menus: the slab under a dialog, the pointers of the best players, places without a world of their own. */
import { mix } from '../kit/colour';
import { EDGE, emblems } from '../kit/emblems';
import { items } from '../kit/items';
import { blur, outline } from '../kit/light';
import { METALS, metal, stone } from '../kit/materials';
import { cloud, crystals, gemstone, pine, rays, rivet, sparkle, tree } from '../kit/motifs';
import { points, put } from '../kit/place';
import { circle, polygon, roundRect, smooth } from '../kit/shapes';
import { createSheet, type Draw, group, path, type Sheet, scatter } from '../kit/svg';
import { ISLAND, island, type Land } from '../kit/worlds/islands';
import { pointer } from './title';

/** A slab of dark stone in a worked rim; whatever is written on it lies 40 pixels within. */
function stoneDialog() {
  // The same size is written again in the pictures entry at the end, and the two have to agree.
  const [w, h] = [1260, 840];
  const sheet = createSheet(w, h);
  // Four trapezoids, one per side. Neighbours share a slanted edge, such as 0, 0 to 30, 30, so the
  // bars meet in mitred corners without overlapping.
  const bars = [
    [
      [0, 0],
      [w, 0],
      [w - 30, 30],
      [30, 30],
    ],
    [
      [w, 0],
      [w, h],
      [w - 30, h - 30],
      [w - 30, 30],
    ],
    [
      [w, h],
      [0, h],
      [30, h - 30],
      [w - 30, h - 30],
    ],
    [
      [0, h],
      [0, 0],
      [30, 30],
      [30, h - 30],
    ],
  ];
  // Starts at 26 while the bars end at 30, so the field runs 4 pixels beneath them and no gap can
  // open along the rim.
  const field = roundRect(26, 26, w - 52, h - 52, 24);
  const corner =
    metal(sheet, smooth(points('4 4, 128 6, 84 26, 46 32, 32 46, 26 84, 6 128'), 0.7), {
      colour: METALS.gold,
      bevel: 8,
    }) + gemstone(sheet, 27, 27, 11, '#e31b3d');
  // Painted from back to front: field, mist, bars, gold line, corners, rivets. The mist is blurred
  // and therefore clipped to the field. The brown stroke of 8 under the gold one of 5 leaves a
  // dark edge of 1.5 pixels on both sides. The rivets at 15 sit in the middle of the 30 pixel
  // bars.
  sheet.add(
    path(field, sheet.radial(['#43307c', '#2a1a58', '#170c36'], { cy: 0.3, r: 0.8 })),
    group(
      path(
        smooth(points('80 90, 420 60, 800 110, 1190 70, 1160 300, 860 240, 480 330, 110 260')),
        '#7a5cd0',
        { opacity: 0.2, filter: blur(sheet, 40) },
      ),
      { clip: sheet.clip(field) },
    ),
    // Bar by bar: a filter works on the whole box around its shape.
    group(
      bars
        .map((bar) =>
          stone(sheet, polygon(bar), {
            colour: '#6a5a94',
            bevel: 9,
            grain: 0.35,
            octaves: 3,
            margin: 0.01,
          }),
        )
        .join(''),
      { clip: sheet.clip(roundRect(0, 0, w, h, 36)) },
    ),
    path(roundRect(30, 30, w - 60, h - 60, 22), 'none', { stroke: '#6b3a08', width: 8 }),
    path(roundRect(30, 30, w - 60, h - 60, 22), 'none', {
      stroke: sheet.linear(['#fff0b0', '#e9a51f', '#b0640c', '#ffd45a'], { angle: 40 }),
      width: 5,
    }),
    ...points('1 1, -1 1, 1 -1, -1 -1').map(([sx, sy]) =>
      group(corner, { x: sx > 0 ? 0 : w, y: sy > 0 ? 0 : h, scale: [sx, sy] }),
    ),
    ...[0.25, 0.5, 0.75].flatMap((t) => [15, h - 15].map((y) => rivet(sheet, w * t, y, 7, METALS.gold))),
  );
  return sheet.toString();
}

/** Nobody knows where the way leads: every world has left a piece here. */
function randomMap() {
  const sheet = createSheet(ISLAND.width, ISLAND.height);
  const markup = island(
    sheet,
    { rock: '#5a4a86', ground: '#9a6bf0', lip: '#7a4ad8', veins: '#ff9af0' },
    (at) => {
      // The function at() turns a place on the island's ground into pixels, with negative values
      // to the left and to the back. The things are then listed from back to front, so the trees
      // and crystals stand before the portal.
      const [portal, left, right] = [at(0, -0.5), at(-0.72, 0.05), at(0.74, 0.1)];
      return [
        put(sheet, (s) => items.portal(s), { x: portal.x, y: portal.y - 128, size: 330 }),
        pine(sheet, left.x - 6, left.y, 150, { snow: 0.7 }),
        tree(sheet, left.x + 58, left.y + 34, 118),
        crystals(sheet, right.x, right.y + 8, 128, '#35d2ff', 4),
        put(sheet, (s) => emblems.volcano(s), { x: right.x - 62, y: right.y - 10, size: 96 }),
        put(sheet, (s) => emblems.die(s, { colour: '#ff3d55' }), { x: 300, y: 362, size: 172, turn: -8 }),
        sparkle(150, 120, 26) + sparkle(470, 150, 20),
      ];
    },
    { seed: 9 },
  );
  sheet.add(markup);
  return sheet.toString();
}

/** Islands of the worlds around a gate: middle, size, land, what stands on it. */
const ISLANDS: [x: number, y: number, scale: number, land: Land, sign: Draw][] = [
  [330, 330, 0.42, { rock: '#7a6a9a', ground: '#f4e3a0', lip: '#e0b45a' }, emblems.pyramid],
  [
    1590,
    310,
    0.42,
    { rock: '#5a78a8', ground: '#e6f6ff', lip: '#a8dcf7' },
    (s: Sheet) => emblems.snowflake(s),
  ],
  [640, 190, 0.3, { rock: '#6a5a94', ground: '#8fe0d0', lip: '#3fb8a8' }, emblems.shell],
  [1290, 180, 0.3, { rock: '#6a4a5a', ground: '#c0543a', lip: '#8a2a2a', veins: '#ffb02e' }, emblems.volcano],
  [150, 700, 0.6, { rock: '#6b5a4c', ground: '#6cc84a', lip: '#3f9a3a' }, emblems.oak],
  [1770, 690, 0.6, { rock: '#6a5240', ground: '#d8a25a', lip: '#a8642a' }, emblems.cogs],
  [560, 610, 0.36, { rock: '#7a7a6a', ground: '#a8c86a', lip: '#6a9a3a' }, emblems.temple],
  [
    1360,
    600,
    0.36,
    { rock: '#4a3a8a', ground: '#a06bff', lip: '#6a35d8', veins: '#ff9af0' },
    (s: Sheet) => emblems.planet(s, { colour: '#ff5fa8' }),
  ],
];

/** The worlds at dusk, for whatever has no picture of its own. */
function allWorlds() {
  const [w, h] = [1920, 1080];
  const sheet = createSheet(w, h);
  // One run of numbers serves the stars first and the cloud banks after them. The 210 stars take
  // four numbers each, so changing their count also changes the shape of every bank.
  const next = scatter(17);
  const stars = Array.from({ length: 210 }, () =>
    path(circle(next() * w, next() * 700, 0.8 + next() * 2.4), '#ffffff', { opacity: 0.3 + next() * 0.7 }),
  ).join('');
  // Draws an island with its things at full size, then shrinks and moves it so that its point 300,
  // 392 lands on x, y. For the first entry of ISLANDS, at 330, 330 with scale 0.42, the group
  // moves by 330 - 126 = 204 across and 330 - 164.64 = 165.36 down.
  const float = (
    x: number,
    y: number,
    scale: number,
    land: Land,
    things: (sheet: Sheet, at: (u: number, v: number) => { x: number; y: number }) => string[],
    seed: number,
  ) => {
    // A shallow copy that differs only in oversample, set to the scale at which the island finally
    // appears. The spread takes own properties only, so the sheet's methods have to be own
    // properties for this to work.
    const near = { ...sheet, oversample: scale };
    return group(
      island(near, land, (at) => things(near, at), { seed }),
      { x: x - 300 * scale, y: y - 392 * scale, scale },
    );
  };
  // The index sets both the seed and, through the slices further down, the depth. Moving an entry
  // in ISLANDS therefore changes its rock and may put it before or behind a bank of cloud.
  const islands = ISLANDS.map(([x, y, scale, land, sign], i) =>
    float(
      x,
      y,
      scale,
      land,
      (s, at) => [
        path(circle(300, 404, 140, 26), EDGE, { opacity: 0.3 }),
        put(s, sign, { x: 300, y: at(0, 0).y - 134, size: 300 }),
      ],
      i + 2,
    ),
  );
  // The cap and the foot are 64 wide and start 9 pixels to the left, so they stand out evenly from
  // the shaft of 46. Placed at 178 and 376, the two pillars are centred on 201 and 399, evenly
  // around the gate's middle at 300.
  const pillar = (x: number) =>
    path(roundRect(x, 150, 46, 240, 8), sheet.linear(['#c4aaf5', '#6a4ac0', '#2c1a66'], { angle: 0 })) +
    path(
      roundRect(x - 9, 136, 64, 24, 7) + roundRect(x - 9, 376, 64, 22, 6),
      sheet.linear(['#ffe08a', '#c9861f'], { angle: 60 }),
    );
  // Drawn in the unscaled coordinates of an island, whose middle is x 300, because float() shrinks
  // it later with everything else. The arch follows the pillars so that it covers their tops, and
  // one filter outlines the whole gate.
  const gate = group(
    [
      path(
        'M206 390V150C206 30 394 30 394 150V390Z',
        sheet.radial(['#ffffff', '#fff0ff', '#d08aff', '#6a2bd8'], { r: 0.66 }),
      ),
      pillar(178),
      pillar(376),
      path(
        'M166 142C176 10 424 10 434 142H380C370 70 230 70 220 142Z',
        sheet.linear(['#c4aaf5', '#6a4ac0', '#3a2480'], { angle: 60 }),
      ),
      gemstone(sheet, 300, 56, 27, '#e31b3d'),
    ],
    { filter: outline(sheet, 7, EDGE) },
  );
  // Each bank is thirteen overlapping puffs in one path; as separate shapes, their overlaps would
  // show through the opacity. Steps of 165 carry them from about -30 to beyond the right edge at
  // 1920. Nearer banks lie lower and are larger and denser, with opacity 0.62, 0.74 and 0.86.
  const banks = (
    [
      [900, 1, '#b56ac8'],
      [960, 1.25, '#d88ac0'],
      [1030, 1.5, '#f2b0b8'],
    ] satisfies [number, number, string][]
  ).map(([y, size, colour], row) =>
    path(
      Array.from({ length: 13 }, (_, i) =>
        circle(
          i * 165 - 30 + next() * 60,
          Number(y) + 40 + next() * 30,
          (88 + next() * 46) * Number(size),
          (62 + next() * 30) * Number(size),
        ),
      ).join(''),
      sheet.linear(
        [
          [0, mix(String(colour), '#ffffff', 0.3)],
          [0.5, String(colour)],
          [1, '#5a2a8a'],
        ],
        { angle: 90 },
      ),
      { opacity: 0.62 + row * 0.12 },
    ),
  );
  // The order makes the depth. Islands 0 to 3 lie behind the first bank, 6 and 7 between it and
  // the gate, 4 and 5 between the second bank and the last. The final layer darkens only the
  // edges, as its gradient stays clear up to 0.62 of its radius.
  sheet.add(
    path(
      `M0 0H${w}V${h}H0Z`,
      sheet.linear(
        [
          [0, '#140a3c'],
          [0.34, '#3f2096'],
          [0.6, '#a83da8'],
          [0.8, '#ff8a7a'],
          [1, '#ffc48a'],
        ],
        { angle: 90 },
      ),
    ),
    stars,
    rays(sheet, 960, 470, 1150, '#ffe9c8', { count: 22, opacity: 0.42 }),
    path(
      circle(960, 470, 520),
      sheet.radial([
        [0, '#fff6e0', 0.95],
        [0.3, '#ffc0a0', 0.5],
        [1, '#ffc0a0', 0],
      ]),
    ),
    cloud(sheet, 300, 520, 420, { colour: '#ffd0e4', opacity: 0.4 }) +
      cloud(sheet, 1620, 500, 460, { colour: '#ffd0e4', opacity: 0.4 }) +
      cloud(sheet, 960, 190, 300, { colour: '#ffd0e4', opacity: 0.28 }),
    ...islands.slice(0, 4),
    banks[0],
    ...islands.slice(6),
    float(
      960,
      640,
      0.86,
      { rock: '#5a4a86', ground: '#7fd06a', lip: '#4a9f4a', veins: '#ff9af0' },
      (s, at) => [
        gate,
        crystals(s, 112, at(-0.6, 0.2).y, 96, '#35d2ff', 5),
        crystals(s, 490, at(0.6, 0.2).y, 96, '#ff6ff0', 7),
        path('M262 396L338 396L372 474L228 474Z', '#ffe9b8', { opacity: 0.85 }),
      ],
      4,
    ),
    banks[1],
    ...islands.slice(4, 6),
    banks[2],
    path(
      `M0 0H${w}V${h}H0Z`,
      sheet.radial(
        [
          [0, '#0a0420', 0],
          [0.62, '#0a0420', 0],
          [1, '#0a0420', 0.6],
        ],
        { r: 0.74 },
      ),
    ),
  );
  return sheet.toString();
}

/**
 * Builds the entry for one pointer. The colour is held by the svg function, so the three cursors
 * differ in nothing else.
 */
const cursor = (colour: string) => ({ width: 48, height: 48, oversample: 4, svg: () => pointer(colour) });

export const pictures = {
  'stone_dialog.png': { width: 1260, height: 840, svg: stoneDialog },
  'random_map.png': { ...ISLAND, svg: randomMap },
  'campaign-default-background.jpg': { width: 1920, height: 1080, quality: 84, svg: allWorlds },
  'cursor-gold.png': cursor('#ffc21f'),
  'cursor-silver.png': cursor('#c9d6e6'),
  'cursor-bronze.png': cursor('#d8763a'),
};
