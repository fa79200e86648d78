/** The Hall of Fame: a hall with three plinths, a wall with seven places of honour, and the cups of the first three. */
import { mix, shade, tones } from '../kit/colour';
import { EDGE, emblems, rimmed } from '../kit/emblems';
import { skullHead } from '../kit/items';
import { lettering } from '../kit/lettering';
import { dropShadow, innerShadow, outline } from '../kit/light';
import { METALS, metal, stone } from '../kit/materials';
import { gemstone, rays, rivet, sparkle } from '../kit/motifs';
import { put } from '../kit/place';
import { circle, roundRect, softPolygon, starCorners } from '../kit/shapes';
import { createSheet, group, path, round, type Sheet, scatter } from '../kit/svg';

/**
 * Colour tints the hall, the wall and the cloth; sign draws the board's emblem on whatever sheet
 * it is given.
 */
export type Board = { colour: string; sign: (sheet: Sheet) => string };

/**
 * The keys become part of the file names, two pictures for each board.
 */
const BOARDS: Record<string, Board> = {
  campaign: { colour: '#7a3cff', sign: emblems.map },
  versus: { colour: '#e0263f', sign: emblems.swords },
  coop: { colour: '#2383f0', sign: emblems.together },
  survival: { colour: '#e8641a', sign: (s) => rimmed(s, skullHead(s), 7) },
};

/**
 * Ordered by rank: first, second, third. PLINTHS and PRIZES both read it by index.
 */
const PLACES = [METALS.gold, '#c3cedd', '#c9763a'];

// ------------------------------------------------------------------------------------------------ the hall

const HALL = { width: 1840, height: 820 };
/**
 * The height where the wall ends and the floor begins. The arch path has the same 640 written into
 * it, so it has to be changed along with this.
 */
const FLOOR = 640;

/** Middle, width and top of each plinth; its metal. */
const PLINTHS: [x: number, width: number, top: number, metal: string][] = [
  [390, 460, 424, PLACES[1]],
  [1450, 460, 464, PLACES[2]],
  [920, 500, 344, PLACES[0]],
];
/**
 * The top of the long step that carries the plinths. Each plinth reaches down to it, so its height
 * is STEP minus its top: 420 for the first place, 340 for the second and 300 for the third.
 */
const STEP = 764;

/** A fluted column with a capital, its foot at x and the floor. */
function pillar(sheet: Sheet, x: number, w: number, top: number, foot: number) {
  const t = tones('#8d7bd0');
  const shaft = sheet.linear(
    [
      [0, '#2a1c5c'],
      [0.22, t.light],
      [0.4, '#8d7bd0'],
      [0.75, '#43307e'],
      [1, '#1a1040'],
    ],
    { angle: 0 },
  );
  const gold = sheet.linear(['#7a4a0c', '#ffe79a', '#e0a028', '#8a560e'], { angle: 0 });
  // Each flute lies at a share of the width, from 0.2 to 0.84. For x 210 and width 74 the first is
  // at 210 - 37 + 14.8 = 187.8.
  const flutes = [0.2, 0.36, 0.52, 0.68, 0.84].map((k) =>
    path(`M${round(x - w / 2 + w * k)} ${top + 60}V${foot - 50}`, 'none', {
      stroke: '#1c1244',
      width: 4,
      opacity: 0.5,
    }),
  );
  // The gold bands and the base come after the shaft because they cover its ends. They are wider
  // than the shaft by factors of 1.2 and 1.44, and the base ends 4 pixels below the given foot.
  return [
    path(roundRect(x - w / 2, top + 30, w, foot - top - 50, 4), shaft),
    ...flutes,
    path(roundRect(x - w * 0.72, top, w * 1.44, 30, 6), gold, { stroke: '#4a2c08', width: 2 }),
    path(roundRect(x - w * 0.6, top + 30, w * 1.2, 16, 6), gold, { stroke: '#4a2c08', width: 2 }),
    path(roundRect(x - w * 0.6, foot - 44, w * 1.2, 18, 6), gold, { stroke: '#4a2c08', width: 2 }),
    path(roundRect(x - w * 0.72, foot - 26, w * 1.44, 30, 5), shaft, { stroke: '#150c34', width: 2 }),
  ].join('');
}

/** A cloth in the board's colour with its sign. */
function flag(sheet: Sheet, x: number, y: number, w: number, h: number, { colour, sign }: Board) {
  const t = tones(colour);
  // The cloth hangs from its own origin, the middle of the pole, and is moved into place by the
  // group at the end. At 150 by 400 its sides end at 355 and the point at 400.
  const d = `M${-w / 2} 0H${w / 2}V${h - w * 0.3}L0 ${h}L${-w / 2} ${h - w * 0.3}Z`;
  const cloth = sheet.linear(
    [
      [0, t.dark],
      [0.18, t.light],
      [0.42, colour],
      [0.6, t.dark],
      [0.8, colour],
      [1, t.deep],
    ],
    { angle: 0 },
  );
  // Follows the cloth's edge a little further in: 344.5 at the sides and 382 at the point. The
  // path is left open at the top, where the pole runs across.
  const trim = `M${-w * 0.42} 0V${h - w * 0.37}L0 ${h - w * 0.12}L${w * 0.42} ${h - w * 0.37}V0`;
  return group(
    path(d, cloth, { stroke: '#2a1606', width: 3 }) +
      path(trim, 'none', { stroke: '#ffd76a', width: 5 }) +
      metal(sheet, roundRect(-w * 0.6, -12, w * 1.2, 20, 10), { colour: METALS.gold, bevel: 6 }) +
      put(sheet, sign, { x: 0, y: h * 0.42, size: w * 0.68 }),
    { x, y, filter: dropShadow(sheet, { distance: 12, soft: 10, opacity: 0.6 }) },
  );
}

function plinth(sheet: Sheet, [x, w, top, trim]: [number, number, number, string], colour: string) {
  const left = x - w / 2;
  // Only the top differs between the places. The height follows from it, so all three plinths end
  // at the step however high they stand.
  const h = STEP - top;
  const body = mix('#3a2a78', colour, 0.14);
  const face = roundRect(left + 24, top + 62, w - 48, h - 92, 14);
  // The stone begins 14 pixels below the top and is covered there by the metal plate, which is 36
  // high and 18 wider on each side. One shadow is cast by the whole group, so the parts do not
  // shade each other.
  return group(
    stone(sheet, roundRect(left, top + 14, w, h - 8, 8), {
      colour: body,
      bevel: 10,
      grain: 0.22,
      octaves: 3,
      mottle: 0.2,
    }) +
      path(face, sheet.linear(['#0d0624', '#1b1040'], { angle: 90 }), {
        filter: innerShadow(sheet, { distance: 8, soft: 8, opacity: 0.8 }),
      }) +
      path(face, 'none', { stroke: sheet.linear([tones(trim).glow, trim, tones(trim).dark]), width: 4 }) +
      metal(sheet, roundRect(left - 18, top, w + 36, 36, 9), { colour: trim, bevel: 9 }) +
      metal(sheet, roundRect(left - 12, STEP - 20, w + 24, 24, 7), { colour: trim, bevel: 7 }),
    { filter: dropShadow(sheet, { distance: 14, soft: 14, opacity: 0.6 }) },
  );
}

/** The hall fades into the page at its sides. */
function fadedEdges(sheet: Sheet) {
  // In the mask, white shows the hall and black hides it. The sides reach full strength after 13
  // percent of the width, which is about 239 pixels of 1840.
  const sides = sheet.linear(
    [
      [0, '#000000'],
      [0.13, '#ffffff'],
      [0.87, '#ffffff'],
      [1, '#000000'],
    ],
    { angle: 0 },
  );
  // Laid over the sides, so this gradient must be transparent in the middle and can only darken.
  // With solid white there it would wipe out the fading at the left and right.
  const ends = sheet.linear(
    [
      [0, '#000000', 1],
      [0.16, '#000000', 0],
      [0.86, '#000000', 0],
      [1, '#000000', 1],
    ],
    { angle: 90 },
  );
  const whole = `M0 0H${HALL.width}V${HALL.height}H0Z`;
  return sheet.mask(path(whole, sides) + path(whole, ends));
}

function podium(board: Board) {
  const { colour } = board;
  const { width: w, height: h } = HALL;
  const sheet = createSheet(w, h);
  const t = tones(colour);
  const wall = path(
    `M0 0H${w}V${FLOOR}H0Z`,
    sheet.linear(['#1c1048', mix('#2a1a5e', colour, 0.2), '#150b34'], { angle: 90 }),
  );
  // Used as fill, as clip and for two strokes. It is symmetrical about x 920, the middle of the
  // hall, where the panes, the rays and the highest plinth are centred too.
  const arch = 'M700 640V250C700 90 800 20 920 20C1040 20 1140 90 1140 250V640Z';
  const panes = [772, 846, 920, 994, 1068].map((x) =>
    path(`M${x} 30V${FLOOR}`, 'none', { stroke: '#1b1040', width: 7 }),
  );
  // The curved bars run from 690 to 1150, beyond the arch at 700 to 1140, and the clip trims them
  // and the panes to its shape.
  const window = group(
    path(arch, sheet.radial([mix(t.pale, '#fff6d8', 0.4), t.glow, colour, t.deep], { cy: 0.42, r: 0.72 })) +
      panes.join('') +
      [150, 290, 430, 570]
        .map((y) => path(`M690 ${y}Q920 ${y - 46} 1150 ${y}`, 'none', { stroke: '#1b1040', width: 7 }))
        .join(''),
    { clip: sheet.clip(arch) },
  );
  // The carpet widens from 320 pixels at the wall to 640 at the front, which gives the floor its
  // depth. The lines fall at about 662, 701 and 752, further apart the nearer they come.
  const floor =
    path(`M0 ${FLOOR}H${w}V${h}H0Z`, sheet.linear(['#38276e', '#120a2c'], { angle: 90 })) +
    path(`M760 ${FLOOR}H1080L1240 ${h}H600Z`, sheet.linear([t.dark, t.deep], { angle: 90 }), {
      opacity: 0.9,
    }) +
    [0.12, 0.34, 0.62]
      .map((k) => path(`M0 ${FLOOR + k * 180}H${w}`, 'none', { stroke: '#9a86e0', width: 2, opacity: 0.16 }))
      .join('');
  // A fixed seed gives every board's hall the same dust. Each grain takes four numbers: x, y,
  // radius and opacity.
  const next = scatter(5);
  const dust = Array.from({ length: 70 }, () =>
    path(circle(200 + next() * 1440, next() * 620, 1 + next() * 2.6), '#fff0c0', {
      opacity: 0.2 + next() * 0.6,
    }),
  );
  // Only the background goes through the mask. The flags hang 84 pixels from the sides, where the
  // hall has almost faded, so they are added outside it, as are the step and the plinths. The wide
  // gold stroke precedes the window, which covers its inner half; the thin bright one follows and
  // hides the seam.
  sheet.add(
    group(
      [
        wall,
        path(arch, 'none', { stroke: '#e0a83a', width: 26 }),
        window,
        path(arch, 'none', { stroke: sheet.linear(['#fff0b4', '#d9982a', '#7a4a0c']), width: 12 }),
        rays(sheet, 920, 230, 900, mix(t.glow, '#fff4cc', 0.6), { count: 18, opacity: 0.32 }),
        floor,
        ...[210, 640, 1200, 1630].map((x) => pillar(sheet, x, 74, 30, FLOOR + 20)),
        ...dust,
      ],
      { mask: fadedEdges(sheet) },
    ),
    flag(sheet, 84, 120, 150, 400, board),
    flag(sheet, 1756, 120, 150, 400, board),
    group(
      stone(sheet, roundRect(96, STEP, 1648, 46, 14), {
        colour: '#5a48a0',
        bevel: 10,
        grain: 0.2,
        octaves: 3,
      }) + path(`M112 ${STEP + 6}H1728`, 'none', { stroke: '#ffd76a', width: 4 }),
      { filter: dropShadow(sheet, { distance: 8, soft: 12, opacity: 0.7 }) },
    ),
    ...PLINTHS.map((place) => plinth(sheet, place, colour)),
  );
  return sheet.toString();
}

// ------------------------------------------------------------------------------------------------ the wall

const WALL = { width: 1760, height: 850 };

/** The seven places: left, top, width, height. */
const NICHES: [number, number, number, number][] = [
  ...[0, 1, 2].map((i) => [110 + i * 520, 172, 500, 282] as [number, number, number, number]),
  ...[0, 1, 2, 3].map((i) => [110 + i * 390, 486, 370, 282] as [number, number, number, number]),
];

function bricks(sheet: Sheet, colour: string) {
  const next = scatter(11);
  const rows = [];
  // Twelve rows, from y 60 to 742. Odd rows start 62 pixels further left, half of the 124 pixel
  // step, so the joints are staggered. They begin at -42 and overrun the slab, which is why
  // eliteWall() clips the result.
  for (let y = 60, row = 0; y < 800; y += 62, row++) {
    for (let x = 20 - (row % 2) * 62; x < 1740; x += 124) {
      // Varies the brightness by at most 0.035 either way, so that the bricks differ without
      // looking spotted.
      const tone = shade(mix('#3b2d6e', colour, 0.1), (next() - 0.5) * 0.07);
      rows.push(path(roundRect(x + 3, y + 3, 118, 56, 9), tone));
    }
  }
  // All the bricks share one lighting filter instead of 174 separate ones. It blurs their outlines
  // into a soft relief, lights that from the upper left and multiplies the light with each brick's
  // own colour.
  return stoneLight(sheet, rows.join(''));
}

/** Many stones lit at once. */
const stoneLight = (sheet: Sheet, markup: string) =>
  group(markup, {
    filter: sheet.filter(
      `<feGaussianBlur in="SourceAlpha" stdDeviation="3" result="a"/><feDiffuseLighting in="a" surfaceScale="3" diffuseConstant="1.25" lighting-color="#ffffff" result="l"><feDistantLight azimuth="225" elevation="52"/></feDiffuseLighting><feComposite in="SourceGraphic" in2="l" operator="arithmetic" k1="1" k2="0" k3="0" k4="0"/>`,
      { margin: 0.01 },
    ),
  });

function eliteWall(board: Board) {
  const { colour, sign } = board;
  const { width: w, height: h } = WALL;
  const sheet = createSheet(w, h);
  const t = tones(colour);
  const slab = roundRect(30, 54, w - 60, h - 84, 26);
  const gold = METALS.gold;
  // Draws one place: a sunken field, a gold line and a gem in each corner. The comparison with x
  // and y tells which corner it is and moves the gem 8 pixels inwards; for the first place, 110
  // wide to 610, the gems stand at 118 and 602.
  const niche = ([x, y, nw, nh]: number[]) =>
    path(roundRect(x, y, nw, nh, 20), sheet.linear([mix('#160c36', colour, 0.1), '#0b0520'], { angle: 90 }), {
      filter: innerShadow(sheet, { distance: 12, soft: 12, opacity: 0.9 }),
    }) +
    path(roundRect(x, y, nw, nh, 20), 'none', {
      stroke: sheet.linear(['#fff0b4', '#dca02e', '#7a4a0c', '#e9b648']),
      width: 6,
    }) +
    [
      [x, y],
      [x + nw, y],
      [x, y + nh],
      [x + nw, y + nh],
    ]
      .map(([cx, cy]) => gemstone(sheet, cx + (cx === x ? 8 : -8), cy + (cy === y ? 8 : -8), 9, colour, gold))
      .join('');
  const plate = 'M590 26H1170L1206 76L1170 128H590L554 76Z';
  // The slab is drawn alone first, to cast the shadow, then the clipped bricks cover it. The
  // radial layer lightens the middle and darkens the edges of the wall. The brown stroke of 24
  // shows 4 pixels on both sides of the gold one of 16. The name plate comes after the rim because
  // it lies across the upper edge.
  sheet.add(
    path(slab, '#150c34', { filter: dropShadow(sheet, { distance: 16, soft: 18, opacity: 0.7 }) }),
    group(bricks(sheet, colour), { clip: sheet.clip(slab) }),
    path(
      slab,
      sheet.radial(
        [
          [0, t.light, 0.22],
          [0.6, colour, 0.05],
          [1, '#05020f', 0.62],
        ],
        { r: 0.72 },
      ),
    ),
    path(slab, 'none', { stroke: '#4a2c08', width: 24 }),
    path(slab, 'none', {
      stroke: sheet.linear(['#ffe9a0', '#d9982a', '#8a560e', '#ffd45a'], { angle: 40 }),
      width: 16,
    }),
    ...[0.14, 0.32, 0.68, 0.86].map((k) => rivet(sheet, w * k, h - 30, 8, gold)),
    ...NICHES.map(niche),
    metal(sheet, plate, { colour: gold, bevel: 10 }),
    path('M606 40H1154L1182 76L1154 114H606L578 76Z', sheet.linear([t.dark, t.deep], { angle: 90 }), {
      filter: innerShadow(sheet, { distance: 6, soft: 6, opacity: 0.7 }),
    }),
    put(sheet, sign, { x: 478, y: 84, size: 128 }),
    put(sheet, sign, { x: 1282, y: 84, size: 128 }),
  );
  return sheet.toString();
}

// ------------------------------------------------------------------------------------------------ the cups

/** Half a wreath, from the foot up. */
function branch(sheet: Sheet, colour: string) {
  const t = tones(colour);
  // A leaf grows upwards from the origin, its stalk end, to a tip at 1.6 times the size. Turning
  // it therefore swings it about the point where it joins the stem.
  const leaf = (x: number, y: number, turn: number, size: number) =>
    group(
      path(
        `M0 0C${size * 0.46} ${-size * 0.36} ${size * 0.36} ${-size * 1.1} 0 ${-size * 1.6}C${-size * 0.36} ${-size * 1.1} ${-size * 0.46} ${-size * 0.36} 0 0Z`,
        sheet.linear([t.glow, t.light, colour, t.dark], { angle: 20 }),
        { stroke: t.deep, width: 1.5 },
      ) + path(`M0 ${-size * 0.1}V${-size * 1.3}`, 'none', { stroke: t.deep, width: 2, opacity: 0.6 }),
      { x, y, turn },
    );
  // Turns an angle in degrees and a radius into a point around 160, 170, the middle of the wreath.
  // With y pointing down, 90 is the bottom and 180 the left, so at(180, 132) gives 28, 170.
  const at = (angle: number, r: number): [x: number, y: number] => {
    const a = (angle * Math.PI) / 180;
    return [round(160 + r * Math.cos(a)), round(170 + r * Math.sin(a))];
  };
  // The arc runs from 100 to 226 degrees, a sweep of 126. Its flags choose the shorter arc, so a
  // branch of more than 180 degrees would need the large arc flag set.
  const stem = path(`M${at(100, 132).join(' ')}A132 132 0 0 1 ${at(226, 132).join(' ')}`, 'none', {
    stroke: t.dark,
    width: 7,
  });
  const leaves = [];
  // Eight pairs of leaves, from 106 to 218 degrees, shrinking from 33 to 22.5 towards the tip.
  for (let i = 0; i < 8; i++) {
    const angle = 106 + i * 16;
    const size = 33 - i * 1.5;
    const [x, y] = at(angle, 132);
    // A turn of angle + 180 would point along the stem. The first leaf leans 22 degrees outwards
    // from that and the second 32 inwards, so the pair opens like a fork.
    leaves.push(leaf(x, y, angle + 158, size * 0.92), leaf(x, y, angle + 212, size));
  }
  leaves.push(leaf(...at(232, 132), 322, 20));
  return stem + leaves.join('');
}

/** A cup in its wreath; the round plate on it waits for the rank. */
function cup(colour: string, enamel: string) {
  const sheet = createSheet(320, 330, { oversample: 2 });
  // Only the left half of the wreath is drawn. The copy is mirrored about x 160 by a scale of -1
  // from the right edge, 320, so both halves stay alike.
  const half = branch(sheet, mix(colour, '#f0c850', 0.35));
  const plate = circle(160, 118, 47);
  // Back to front: halo, wreath, cup, then the plate. The dark circle of radius 47 under the
  // enamel of 43 leaves a ring of 4 pixels that sets it off from the metal. The enamel itself is
  // left empty, since the rank is written there later.
  sheet.add(
    path(
      circle(160, 150, 156),
      sheet.radial([
        [0, tones(colour).glow, 0.55],
        [1, colour, 0],
      ]),
    ),
    group(half + group(half, { x: 320, scale: [-1, 1] }), { filter: outline(sheet, 4, EDGE) }),
    put(sheet, (s) => emblems.trophy(s, { colour }), { x: 160, y: 188, size: 266 }),
    group(
      metal(sheet, softPolygon(starCorners(160, 118, 16, 56, 50), 4), {
        colour: shade(colour, 0.03),
        bevel: 7,
      }) +
        path(plate, '#3a1a04', { opacity: 0.6 }) +
        path(
          circle(160, 118, 43),
          sheet.radial([shade(enamel, 0.12), enamel, shade(enamel, -0.14)], { fx: 0.35, fy: 0.3 }),
        ),
      { filter: outline(sheet, 4, EDGE) },
    ),
    sparkle(76, 66, 17) + sparkle(252, 92, 12),
  );
  return sheet.toString();
}

/** The sign of a place among the first three, clear at the height of a line. */
function medal(colour: string, enamel: string, place: string) {
  const sheet = createSheet(192, 192, { oversample: 2 });
  // The digit is used as path data, through digit.d, so the picture holds a shape and no text that
  // would need the font. Centred on x 96, it stands in the middle of the 192 pixel sheet.
  const digit = lettering(place, { font: 'nunito-900', size: 112, x: 96, y: 136, align: 'middle' });
  sheet.add(
    group(
      metal(sheet, softPolygon(starCorners(96, 96, 14, 88, 78), 7), { colour, bevel: 12 }) +
        path(
          circle(96, 96, 60),
          sheet.radial([shade(enamel, 0.14), enamel, shade(enamel, -0.14)], { fx: 0.34, fy: 0.3 }),
          {
            filter: innerShadow(sheet, { distance: 5, soft: 4, opacity: 0.7 }),
          },
        ) +
        path(digit.d, '#fffbe6', { filter: dropShadow(sheet, { distance: 4, soft: 3, opacity: 0.8 }) }),
      { filter: outline(sheet, 5, EDGE) },
    ),
  );
  return sheet.toString();
}

/** Metal and enamel of each place. */
const PRIZES = {
  gold: [PLACES[0], '#b8123c'],
  silver: [PLACES[1], '#2450b8'],
  bronze: [PLACES[2], '#7a3a1a'],
};

/**
 * Joins eight board pictures with six for the prizes. The digit on a medal is i + 1, so the order
 * of the keys in PRIZES decides it: gold 1, silver 2, bronze 3. Sizes and oversample for cups and
 * medals repeat what cup() and medal() pass to createSheet and have to match them.
 */
export const pictures = {
  ...Object.fromEntries(
    Object.entries(BOARDS).flatMap(([name, board]) => [
      [`halloffame_podium_${name}.png`, { ...HALL, svg: () => podium(board) }],
      [`halloffame_elite_${name}_wall.png`, { ...WALL, svg: () => eliteWall(board) }],
    ]),
  ),
  ...Object.fromEntries(
    Object.entries(PRIZES).flatMap(([name, [colour, enamel]], i) => [
      [
        `halloffame_trophy_${name}.png`,
        { width: 320, height: 330, oversample: 2, svg: () => cup(colour, shade(enamel, -0.1)) },
      ],
      [
        `halloffame_medal_${name}.png`,
        { width: 192, height: 192, oversample: 2, svg: () => medal(colour, enamel, String(i + 1)) },
      ],
    ]),
  ),
};
