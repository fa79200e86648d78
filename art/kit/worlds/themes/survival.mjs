/** The last camp: a palisade of sharpened logs, rope and watch fires under a storm. */
import { jewel, metal, wood } from '../../materials.mjs';
import { flame, pine, rivet } from '../../motifs.mjs';
import { circle, crack, heart, polygon } from '../../shapes.mjs';
import { group, path, scatter } from '../../svg.mjs';
import { lantern } from '../dressing.mjs';
import { island } from '../islands.mjs';
import { aura, inked } from '../props.mjs';
import { haze, motes, orb, range, sky, stand, vignette } from '../scenery.mjs';

/** A scarred shield with a heart in it. */
const emblem = (sheet) =>
  inked(
    sheet,
    wood(sheet, circle(0, 0, 84), { colour: '#a8703c', bevel: 8, octaves: 3 }) +
      [-30, 0, 30]
        .map((x) =>
          path(`M${x} ${-Math.sqrt(84 * 84 - x * x)}V${Math.sqrt(84 * 84 - x * x)}`, 'none', {
            stroke: '#4a2810',
            width: 4,
          }),
        )
        .join('') +
      metal(sheet, `${circle(0, 0, 92)}${circle(0, 0, 72)}`, {
        colour: '#8a94a4',
        bevel: 8,
        rule: 'evenodd',
      }) +
      Array.from({ length: 8 }, (_, i) =>
        rivet(sheet, Math.cos(i * 0.785 + 0.39) * 82, Math.sin(i * 0.785 + 0.39) * 82, 6),
      ).join('') +
      jewel(sheet, heart(0, 2, 46), { colour: '#e8263c', bevel: 16 }) +
      path(crack(34, -60, 60, -14, 3, { steps: 4 }), 'none', { stroke: '#2c1608', width: 5 }),
    6,
    '#1a0f08',
  );

/** A sharpened log; its foot's middle is the origin. */
const pale = (sheet, w, h) =>
  path(
    polygon([
      [-w / 2, 0],
      [-w / 2, -h + w * 0.9],
      [0, -h],
      [w / 2, -h + w * 0.9],
      [w / 2, 0],
    ]),
    sheet.linear(
      [
        [0, '#a87444'],
        [0.3, '#c08a54'],
        [0.6, '#7f5230'],
        [1, '#4a2c18'],
      ],
      { angle: 0 },
    ),
    { stroke: '#23130a', width: w * 0.09 },
  ) +
  path(
    polygon([
      [-w / 2, -h + w * 0.9],
      [0, -h],
      [w / 2, -h + w * 0.9],
      [0, -h + w * 0.75],
    ]),
    '#e0b47c',
    { stroke: '#23130a', width: w * 0.06 },
  );

const rope = (x1, x2, y, width = 13) => {
  // Strands sit about 0.8 of the width apart, rounded to a whole number that is then spread over
  // the full length. From -4 to 100 at width 15 that is 104 / 12 = 8.67, so 9 strands. They start
  // 0.3 of a step in, because each one leans to the right as it rises.
  const turns = Math.round((x2 - x1) / (width * 0.8));
  return (
    path(`M${x1} ${y}H${x2}`, 'none', { stroke: '#3a2412', width: width + 5 }) +
    path(`M${x1} ${y}H${x2}`, 'none', { stroke: '#d8b276', width }) +
    path(
      Array.from(
        { length: turns },
        (_, i) =>
          `M${Math.round(x1 + ((i + 0.3) / turns) * (x2 - x1))} ${y + width / 2}l${Math.round(width * 0.6)} ${-width}`,
      ).join(''),
      'none',
      { stroke: '#8a6234', width: 2.6 },
    )
  );
};

/**
 * The origin is the middle of the foot, as with the logs. The peak sits a little left of it: a
 * tent of 300 by 200 has its top at -24, -200. The dark opening runs from -72 to 18 at the foot,
 * and the folded flap is painted last over its left part, from -72 to -42. The colour argument
 * replaces only the middle stop of the gradient, so a recoloured tent keeps the same light and
 * shaded ends.
 */
const tent = (sheet, w, h, colour = '#c8a468') =>
  path(
    polygon([
      [-w / 2, 0],
      [-w * 0.08, -h],
      [w / 2, 0],
    ]),
    sheet.linear(['#f0d6a0', colour, '#7a5a34'], { angle: 20 }),
    { stroke: '#2a1a0e', width: w * 0.02 },
  ) +
  path(
    polygon([
      [-w * 0.24, 0],
      [-w * 0.08, -h * 0.9],
      [w * 0.06, 0],
    ]),
    '#2c1a14',
  ) +
  path(
    polygon([
      [-w * 0.24, 0],
      [-w * 0.08, -h * 0.9],
      [-w * 0.14, 0],
    ]),
    '#e8c88c',
    { stroke: '#2a1a0e', width: w * 0.015 },
  );

/**
 * Everything scales with s: at s = 50 the logs are 70 long and 10 thick and the glow has a radius
 * of 100. The glow fades to nothing at its rim, so no edge shows, and it goes first to lie behind
 * the logs. The flame is told to leave out its halo because this glow already does that work.
 */
const fire = (sheet, s) =>
  path(
    circle(0, -s * 0.5, s * 2),
    sheet.radial([
      [0, '#ff9a3a', 0.7],
      [1, '#ff7a1e', 0],
    ]),
  ) +
  [-24, 24, 0]
    .map((turn) =>
      group(
        path(`M${-s * 0.7} ${-s * 0.1}h${s * 1.4}v${s * 0.2}h${-s * 1.4}Z`, '#6a4020', {
          stroke: '#23130a',
          width: s * 0.05,
        }),
        { turn },
      ),
    )
    .join('') +
  flame(sheet, 0, s * 0.04, s * 0.8, { halo: false });

/**
 * The same object colours the island on the map and is handed out as the theme's land, so both
 * stay in step.
 */
const LAND = { rock: '#5c5550', ground: '#6d7a4c', lip: '#565f3c' };

const map = (sheet) =>
  island(
    sheet,
    LAND,
    (at) => {
      // Places a thing by its own origin at the spot that at returns for u and v, which is why
      // logs, tents and fires are drawn with their feet at 0.
      const put = (u, v, thing) => group(thing, at(u, v));
      // Fifteen logs have 14 gaps, so dividing by 14 brings u from -0.95 exactly to 0.95. The row
      // bends: v is -0.95 in the middle and -0.95 + 0.95 * 0.72 = -0.27 at both ends. The
      // remainder of i by 3 repeats the heights 130, 146 and 162, which makes the top uneven
      // without random numbers.
      const fence = Array.from({ length: 15 }, (_, i) => {
        const u = -0.95 + (i / 14) * 1.9;
        return put(u, -0.95 + Math.abs(u) * 0.72, pale(sheet, 36, 130 + (i % 3) * 16));
      });
      // The shield hangs on a post of 250. Scaled by 0.72 its rim has a radius of about 66, so at
      // y = -170 it ends near -236 and the point of the post still shows above it.
      return [
        put(-0.7, -0.7, pine(sheet, 0, 0, 250, { colour: '#2c5a4c' })),
        put(0.66, -0.7, pine(sheet, 0, 0, 270, { colour: '#2c5a4c' })),
        ...fence,
        put(0, -0.5, pale(sheet, 46, 250) + group(emblem(sheet), { y: -170, scale: 0.72 })),
        put(-0.5, 0.1, tent(sheet, 170, 116)),
        put(0.56, 0.04, tent(sheet, 150, 104, '#8fa06a')),
        put(0.06, 0.5, fire(sheet, 50)),
        put(
          -0.8,
          0.36,
          group(pale(sheet, 20, 74), { turn: -24 }) + group(pale(sheet, 20, 74), { turn: 22, x: 14 }),
        ),
        put(
          0.8,
          0.4,
          group(pale(sheet, 20, 70), { turn: -24 }) + group(pale(sheet, 20, 70), { turn: 22, x: 14 }),
        ),
      ];
    },
    { seed: 50 },
  );

/**
 * Adds its layers to the sheet and returns nothing, whereas the other drawing functions here
 * return markup for the caller to place. The scene is laid out for 1920 by 1080.
 */
function background(sheet) {
  // Clouds and rain draw from this one sequence in turn. The clouds take 34 * 4 = 136 numbers
  // before the rain starts, so adding a cloud or another random value to one moves all the rain as
  // well.
  const next = scatter(12);
  const clouds = Array.from({ length: 34 }, () =>
    path(
      circle(next() * 1920, next() * 260, 130 + next() * 120, 50 + next() * 40),
      sheet.linear(['#5a6a84', '#2c3648'], { angle: 90 }),
      { opacity: 0.6 },
    ),
  );
  // The same crack is drawn twice, wide and faint, then narrow and bright. Both calls must keep
  // the same seed and settings, or the glow would follow another path than the bolt.
  const bolt = (x, y, seed) =>
    path(crack(x, y, x + 60, y + 420, seed, { steps: 8, rough: 0.1 }), 'none', {
      stroke: '#9fc8ff',
      width: 16,
      opacity: 0.4,
    }) +
    path(crack(x, y, x + 60, y + 420, seed, { steps: 8, rough: 0.1 }), 'none', {
      stroke: '#f4faff',
      width: 5,
    });
  // Order is depth, from the sky forwards. The ranges step down the picture at 700, 800 and 900
  // and darken as they come nearer. The palisade stands at 1010 and the ground, painted next from
  // 1000, buries the feet of its logs. Logs 46 wide set 43 apart overlap by 3, and the last, at 45
  // * 43 = 1935, carries the fence past the right edge. Rain, sparks and vignette go over it all.
  sheet.add(
    sky(sheet, ['#141c2c', '#2c3c54', '#6a7a88', '#d89a5c']),
    orb(sheet, 1420, 240, 62, '#e4ecff', { halo: 5, strength: 0.6 }),
    ...clouds,
    bolt(430, 130, 5),
    bolt(1500, 170, 9),
    haze(sheet, 440, 820, 620, 260, '#ff9a4a', 0.8),
    range(sheet, 'peaks', { y: 700, height: 220, colour: '#3a4a5c', fog: '#8a7a74', count: 6, seed: 4 }),
    range(sheet, 'pines', { y: 800, height: 270, colour: '#22384a', fog: '#5a6258', count: 24, seed: 3 }),
    range(sheet, 'pines', { y: 900, height: 380, colour: '#14262c', fog: '#3c4638', count: 15, seed: 7 }),
    ...Array.from({ length: 46 }, (_, i) => stand(pale(sheet, 46, 250 + (i % 3) * 26), i * 43, 1010)),
    path('M0 1000H1920V1080H0Z', sheet.linear(['#4a4a30', '#20201a'], { angle: 90 })),
    stand(tent(sheet, 300, 200), 350, 1030),
    stand(fire(sheet, 84), 540, 1020),
    stand(tent(sheet, 280, 190, '#8fa06a'), 1470, 1030),
    path(
      Array.from({ length: 130 }, () => {
        // Streaks start as far out as 1960 because each falls 12 to the left; those that begin
        // just past the right edge still cross into view.
        const x = next() * 1960;
        const y = next() * 1080;
        return `M${Math.round(x)} ${Math.round(y)}l-12 46`;
      }).join(''),
      'none',
      { stroke: '#cfe0f4', width: 2.5, opacity: 0.4 },
    ),
    motes(sheet, '#ffb04a', { count: 50, size: 6, top: 500 }),
    vignette(sheet, '#06080e', 0.64),
  );
}

/** @type {import('../set.mjs').Theme} */
export const survival = {
  walls: {
    material: 'wood',
    colour: '#8f6238',
    second: '#7a5230',
    joint: 'planks',
    length: 1.8,
    gap: '#1f1209',
    surface: { bevel: 12, height: 1.3 },
  },
  beams: {
    material: 'wood',
    colour: '#9a6c40',
    second: '#845a34',
    joint: 'planks',
    gap: '#1f1209',
    surface: { bevel: 8 },
  },
  trim: '#c8a468',
  field: '#121b26',
  edge: '#170e08',
  accent: '#ff8a3a',
  emblem,
  // The ropes land at y = 27, 40 and 53. At width 11 they cover 21.5 to 58.5, just the height of
  // the board from 22 to 58, so they look wound round it. Moving the board means moving this group
  // too.
  corner: (sheet) =>
    group(
      wood(sheet, 'M-14 22H92V58H-14Z', { colour: '#a87444', bevel: 7, octaves: 2 }) +
        path('M-14 22H92V58H-14Z', 'none', { stroke: '#23130a', width: 4 }),
      { turn: 0 },
    ) + group(rope(20, 62, 0, 11) + rope(20, 62, 13, 11) + rope(20, 62, 26, 11), { y: 27 }),
  // One spike for each full 44 of width, but at least 5, each in the middle of an equal share. A
  // box 400 wide gives 9 spikes, the first 22 from the left. They are 32 tall with their feet 16
  // below the box's top, so half of each stands above the ledge.
  ledge: (sheet, box) => {
    const n = Math.max(5, Math.floor(box.w / 44));
    return Array.from({ length: n }, (_, i) =>
      group(pale(sheet, 20, 32), { x: box.x + ((i + 0.5) / n) * box.w, y: box.y + 16 }),
    ).join('');
  },
  // Each binding is three ropes 18 apart; with its outline a rope of 15 is 20 wide, so neighbours
  // overlap and no gap shows. They run from -4 to 100, centred on 48, where the lantern and the
  // shield hang. The fire at the foot is set off to the right, with an extra aura painted behind
  // its own glow.
  pillar: (sheet) =>
    [150, 168, 186].map((y) => rope(-4, 100, y, 15)).join('') +
    lantern(sheet, 48, 330, 58, { iron: '#3a3f48', cord: 130 }) +
    [560, 578, 596].map((y) => rope(-4, 100, y, 15)).join('') +
    group(emblem(sheet), { x: 48, y: 730, scale: 0.5 }) +
    [940, 958, 976].map((y) => rope(-4, 100, y, 15)).join('') +
    group(aura(sheet, 60, '#ff8a2a', 0.6), { x: 140, y: 1456 }) +
    group(fire(sheet, 36), { x: 156, y: 1472 }),
  // Six short logs turned by -84 lie almost flat, so that they stick out sideways instead of
  // standing up.
  behind: (sheet) =>
    [230, 420, 640, 840, 1060, 1260].map((y) => group(pale(sheet, 34, 60), { x: 34, y, turn: -84 })).join(''),
  land: LAND,
  map,
  logo: { material: 'wood', colour: '#d09050', side: '#3a2210', gem: '#e8263c', surface: { grain: 0.35 } },
  background,
};
