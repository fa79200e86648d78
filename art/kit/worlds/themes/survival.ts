/** The last camp: a palisade of sharpened logs, rope and watch fires under a storm. */
import { survivalBackdrop } from '../../backdrops/survival';
import { jewel, metal, wood } from '../../materials';
import { flame, pine, rivet } from '../../motifs';
import { circle, crack, heart, polygon } from '../../shapes';
import { group, path, type Sheet } from '../../svg';
import { lantern } from '../dressing';
import { island } from '../islands';
import { aura, inked } from '../props';
import type { Theme } from '../set';

/** A scarred shield with a heart in it. */
const emblem = (sheet: Sheet) =>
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
const pale = (sheet: Sheet, w: number, h: number) =>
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

/**
 * Three layers make the rope: a dark line that shows 2.5 beyond the pale one on each side, the
 * pale line itself, and the strands, kept in a single path so that they share one stroke.
 */
const rope = (x1: number, x2: number, y: number, width = 13) => {
  // The count is rounded and the strands are then spaced by the real length, so they stay even for
  // any rope. From 20 to 62 at width 11 that is 42 / 8.8 = 4.77, so 5 strands 8.4 apart. A rope
  // shorter than 0.4 of its width rounds to none.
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
 * The cloth, the dark opening and the turned-back flap are stacked in that order, and all measures
 * are shares of w and h. At 170 by 116 the peak is at about -14, -116 and the opening stops at 0.9
 * of the height, so cloth remains above it. The optional colour is the middle stop between a fixed
 * light and a fixed dark.
 */
const tent = (sheet: Sheet, w: number, h: number, colour = '#c8a468') =>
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
 * The middle log comes last in the list of turns, so it lies across the two slanted ones. The
 * flame starts at s * 0.04, slightly below the origin and within the logs' thickness, so it rises
 * out of the pile. It has no halo of its own since the fading circle painted first, with a radius
 * of 2s, already lights the surroundings.
 */
const fire = (sheet: Sheet, s: number) =>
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
 * Used twice, for the island drawn by map and as the theme's land, so one edit recolours both.
 */
const LAND = { rock: '#5c5550', ground: '#6d7a4c', lip: '#565f3c' };

const map = (sheet: Sheet) =>
  island(
    sheet,
    LAND,
    (at) => {
      // The spot comes from at and the picture from thing, so moving a piece needs only new u and
      // v, as long as it is drawn around its own foot.
      const put = (u: number, v: number, thing: string) => group(thing, at(u, v));
      // The step is 1.9 / 14, about 0.136, so the eighth log falls on u = 0 and the row is
      // symmetrical. Taking the absolute value of u bends it: the middle log has v = -0.95, the
      // outer ones about -0.27. If the number of logs changes, the 14 has to become one less than
      // the new number.
      const fence = Array.from({ length: 15 }, (_, i) => {
        const u = -0.95 + (i / 14) * 1.9;
        return put(u, -0.95 + Math.abs(u) * 0.72, pale(sheet, 36, 130 + (i % 3) * 16));
      });
      // The shield is grouped with its post in one entry, so the two move as one piece and the
      // shield, joined second, lies in front. The fence is spread into the list after the pines
      // and before the post.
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

export const survival: Theme = {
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
  // The outline is a second path over the wood with the same corners, so both strings have to
  // change together. The ropes, at 27, 40 and 53 after the shift, are wound over the board's
  // height of 22 to 58.
  corner: (sheet) =>
    group(
      wood(sheet, 'M-14 22H92V58H-14Z', { colour: '#a87444', bevel: 7, octaves: 2 }) +
        path('M-14 22H92V58H-14Z', 'none', { stroke: '#23130a', width: 4 }),
      { turn: 0 },
    ) + group(rope(20, 62, 0, 11) + rope(20, 62, 13, 11) + rope(20, 62, 26, 11), { y: 27 }),
  ledge: (sheet, box) => {
    // The floor of 5 keeps short ledges from looking bare: a box 150 wide would give 3 but gets 5,
    // each with a share of 30. Below a width of 100 the shares are smaller than the 20 of a spike
    // and the spikes overlap.
    const n = Math.max(5, Math.floor(box.w / 44));
    // Adding 0.5 puts a spike in the middle of its share, which leaves equal margins at both ends.
    // The feet lie 16 under the top of the box, so 16 of the 32 stick out above.
    return Array.from({ length: n }, (_, i) =>
      group(pale(sheet, 20, 32), { x: box.x + ((i + 0.5) / n) * box.w, y: box.y + 16 }),
    ).join('');
  },
  // The heights are fixed, so this drawing does not stretch with a pillar's length. Ropes from -4
  // to 100 are centred on 48, the same x as the lantern and the half-size shield; the aura is
  // joined before the fire so that its light falls behind the flames.
  pillar: (sheet) =>
    [150, 168, 186].map((y) => rope(-4, 100, y, 15)).join('') +
    lantern(sheet, 48, 330, 58, { iron: '#3a3f48', cord: 130 }) +
    [560, 578, 596].map((y) => rope(-4, 100, y, 15)).join('') +
    group(emblem(sheet), { x: 48, y: 730, scale: 0.5 }) +
    [940, 958, 976].map((y) => rope(-4, 100, y, 15)).join('') +
    group(aura(sheet, 60, '#ff8a2a', 0.6), { x: 140, y: 1456 }) +
    group(fire(sheet, 36), { x: 156, y: 1472 }),
  // Each log is 60 long and drawn upright from its foot, then turned by -84 so that it lies nearly
  // level at its own height.
  behind: (sheet) =>
    [230, 420, 640, 840, 1060, 1260].map((y) => group(pale(sheet, 34, 60), { x: 34, y, turn: -84 })).join(''),
  land: LAND,
  map,
  logo: { material: 'wood', colour: '#d09050', side: '#3a2210', gem: '#e8263c', surface: { grain: 0.35 } },
  backdrop: survivalBackdrop,
};
