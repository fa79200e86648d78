/** Packs named for what they are made of. */
import { METALS, metal } from '../../materials';
import { crystals, pine, rivet, treasure, tree } from '../../motifs';
import { circle, polygon, ring, roundRect, star } from '../../shapes';
import { group, path } from '../../svg';
import { cap, drop, flower, fringe } from '../dressing';
import { ball, lit, type Pack, part, wire } from '../pack';
import { column, tower } from '../props';
import {
  bars,
  bell,
  blob,
  bones,
  bubbles,
  button,
  chalice,
  cushion,
  dagger,
  duck,
  GLASS,
  gemRing,
  house,
  inlay,
  plane,
  ram,
  roseWindow,
  satchel,
  smallGem,
  snail,
  stitches,
  trowel,
  vase,
} from '../signs/materials';
import { bubble } from '../themes/ocean';

/**
 * Each entry mixes plain settings with functions that return SVG text when given the sheet. The
 * pieces follow shared frames: a sign is drawn about 0,0 to roughly 100 each way, a charm to
 * roughly 50, and a grow piece stands on y 0 and rises into negative y. A large sign reused in
 * grow is therefore scaled and lifted. The keys are typed as any string, so the compiler won't
 * catch a misspelt pack name; the lookup yields undefined.
 */
export const materialPacks: Record<string, Pack> = {
  base: {
    walls: { material: 'stone', colour: '#7a6f9c', second: '#665c8a', joint: 'blocks', gap: '#1c1630' },
    beams: { material: 'stone', colour: '#8a7eac', joint: 'blocks', length: 1.5, gap: '#1c1630' },
    trim: '#f2b84a',
    field: '#17112c',
    accent: '#a050ff',
    rim: 'steps',
    medals: true,
    sign: gemRing,
    charm: smallGem('#22cfe1'),
    sky: ['#1c1444', '#5a3f94', '#e0a0b4'],
    light: '#ffd0b0',
    land: [
      ['columns', '#7a5ca0'],
      ['columns', '#523c80'],
      ['hills', '#3c2c60'],
    ],
    ground: '#8a80b8',
    rock: '#5c5280',
    grow: [
      (s) => column(s, 190, { colour: '#a89cc8' }),
      (s) => column(s, 170, { colour: '#9a8ebc', broken: true }),
    ],
    dust: '#f0d8ff',
    logo: { material: 'metal', colour: '#f2b21c', gem: '#e31b3d', side: '#8a4414' },
  },
  bone: {
    walls: {
      material: 'bone',
      colour: '#e4d8b8',
      second: '#d0c09a',
      joint: 'planks',
      length: 0.8,
      gap: '#2c1f18',
      surface: { bevel: 16 },
    },
    trim: '#c86a3c',
    field: '#241712',
    accent: '#ff9a4a',
    rim: 'scallops',
    sign: ram,
    charm: bones,
    sky: ['#3c2c3c', '#a8604a', '#f0c088'],
    land: [
      ['mesas', '#8a5848'],
      ['spikes', '#d8c49c'],
      ['dunes', '#9a6a48'],
    ],
    ground: '#d8b88a',
    rock: '#8a6a50',
    grow: [
      (_s) =>
        [0, 1, 2]
          .map((i) =>
            wire(`M${-40 + i * 34} 0Q${-90 + i * 34} ${-90} ${-10 + i * 34} ${-150 + i * 20}`, '#efe4c6', 14),
          )
          .join(''),
      (s) => group(ram(s), { y: -60, scale: 0.7 }),
    ],
    logo: { material: 'bone', colour: '#f4e8c8', gem: '#ff7a3c', side: '#6a4a34' },
  },
  brick: {
    walls: {
      material: 'clay',
      colour: '#b8482e',
      second: '#d0653f',
      joint: 'bricks',
      gap: '#e0d0bc',
      surface: { bevel: 5, grain: 0.4, frequency: 0.08 },
    },
    trim: '#f4e4c8',
    field: '#28130f',
    accent: '#ff9a5a',
    rim: 'steps',
    sign: trowel,
    // A brick seen from one corner: top, front and right side. The back edges are the front ones
    // shifted by 24 and -20, for example 20,-8 to 44,-28, so a new depth has to go into both
    // polygons.
    charm: (s) =>
      part(
        s,
        polygon([
          [-44, -8],
          [-20, -28],
          [44, -28],
          [20, -8],
        ]),
        '#e88a64',
      ) +
      part(s, roundRect(-44, -8, 64, 36, 3), '#c8523a') +
      part(
        s,
        polygon([
          [20, -8],
          [44, -28],
          [44, 8],
          [20, 28],
        ]),
        '#8a3020',
      ),
    sky: ['#5a94c8', '#a8d0e4', '#ffe8c4'],
    land: [
      ['towers', '#c08870'],
      ['towers', '#a8624a'],
      ['towers', '#7a3c2c'],
    ],
    ground: '#c8a888',
    rock: '#8a5a48',
    grow: [house('#c8553a', '#5a6a84'), house('#d8785a', '#7a3c2c')],
    logo: { material: 'clay', colour: '#e0683f', gem: '#5ab0f0', side: '#6a2014' },
  },
  ceramic: {
    walls: {
      material: 'plastic',
      colour: '#f4f7fc',
      second: '#3a6ae0',
      joint: 'checks',
      gap: '#c8b890',
      surface: { bevel: 5 },
    },
    trim: '#e0b04a',
    field: '#12234c',
    accent: '#6a9cff',
    edge: '#1c2c5c',
    sign: vase,
    // A square tile centred on 0,0, with the flower painted over it. The flower's size of 34 is
    // kept under the tile's half side of 42 so that a white border remains.
    charm: (s) =>
      part(s, roundRect(-42, -42, 84, 84, 10), '#f4f7fc') +
      flower(s, 0, 0, 34, '#3a6ae0', { petals: 8, heart: '#ffc84a' }),
    sky: ['#4a8ce0', '#b0d8f8', '#ffffff'],
    land: [
      ['hills', '#a8c8f0'],
      ['hills', '#7aa4e4'],
    ],
    ground: '#e8eefa',
    rock: '#b07050',
    grow: [
      (s) => tree(s, 0, 0, 170, { colour: '#4a80e0', bark: '#e8eefa' }),
      (s) => group(vase(s), { y: -60, scale: 0.62 }),
    ],
    logo: { colour: '#4a80f0', gem: '#ffc84a', side: '#1c2c6c' },
  },
  clay: {
    walls: {
      material: 'clay',
      colour: '#e8845a',
      second: '#f0a070',
      joint: 'rubble',
      gap: '#8a3c24',
      surface: { bevel: 14, grain: 0.22 },
    },
    trim: '#5ac8b4',
    field: '#34160f',
    accent: '#ffc05a',
    rim: 'scallops',
    sign: snail,
    // No petal count is given, so the helper's own default applies. The same helper makes the
    // second grow piece below, where replace with an empty match at the start puts the stem in
    // front of the flower's markup; SVG paints in order, so the stem ends up behind the bloom.
    charm: (s) => flower(s, 0, 0, 46, '#5ac8e0', { heart: '#ffd25a' }),
    sky: ['#6ac4e0', '#b8e8e4', '#ffe8c8'],
    land: [
      ['hills', '#a8d890'],
      ['hills', '#f0b46a'],
      ['hills', '#e8845a'],
    ],
    ground: '#a8d060',
    rock: '#c0684a',
    grow: [
      (s) => tree(s, 0, 0, 180, { colour: '#5ac07a', bark: '#c8784a' }),
      (s) => flower(s, 0, -70, 44, '#ff7aa8').replace(/^/, wire('M0 0V-60', '#5aa84a', 12)),
    ],
    logo: { material: 'clay', colour: '#ff9a5a', gem: '#5ac8e0', side: '#8a3418' },
  },
  copper: {
    walls: {
      material: 'metal',
      colour: '#b8623a',
      second: '#a85834',
      joint: 'plates',
      gap: '#2a120a',
      surface: { mottle: 0.2, mottleFrequency: 0.02 },
      // The number of patches grows with the area: 400 by 50 gives round(1.43) + 1 = 2, and the
      // added 1 means even a tiny box gets a patch. Each takes four values from next in a fixed
      // order, for x, y, width and height, so an extra call would change every later patch.
      // Centres fall inside the box, but a patch up to 32 by 18 in radius can reach over its edge.
      over: (_, { x, y, w, h }, next) =>
        Array.from({ length: Math.round((w * h) / 14000) + 1 }, () =>
          path(circle(x + next() * w, y + next() * h, 10 + next() * 22, 6 + next() * 12), '#4ab8a0', {
            opacity: 0.35,
          }),
        ).join(''),
    },
    trim: '#5ad0b4',
    field: '#0f2824',
    accent: '#5ad0b4',
    rim: 'knobs',
    sign: bell,
    // Five rivets stand 72 degrees apart on radius 34, midway between the ring's 22 and 46.
    // Dividing by 57.3 turns degrees into radians: 72 gives a cosine near 0.31 and a sine near
    // 0.95, so that rivet lands at about 10.5, 32.3.
    charm: (s) =>
      metal(s, ring(0, 0, 46, 22), { colour: '#d0784a', bevel: 9 }) +
      [0, 72, 144, 216, 288]
        .map((a) => rivet(s, Math.cos(a / 57.3) * 34, Math.sin(a / 57.3) * 34, 5, '#e8a068'))
        .join(''),
    sky: ['#2c5a5c', '#6aa894', '#f4d0a0'],
    land: [
      ['spires', '#5a9a8a'],
      ['spires', '#8a5a44'],
      ['hills', '#4a7a6c'],
    ],
    ground: '#78b8a0',
    rock: '#8a5238',
    grow: [
      (s) => tower(s, 190, { wall: '#d0825a', roof: '#4ab8a0' }),
      (s) => tower(s, 160, { wall: '#c0724a', roof: '#4ab8a0' }),
    ],
    logo: { material: 'metal', colour: '#d8784a', gem: '#4ad0b0' },
  },
  gold: {
    walls: {
      material: 'metal',
      colour: '#c8901c',
      joint: 'solid',
      gap: '#4a2a04',
      surface: { mottle: 0.1 },
      over: inlay(
        (s) =>
          part(
            s,
            polygon([
              [0, -34],
              [26, 0],
              [0, 34],
              [-26, 0],
            ]),
            '#ffe07a',
          ) + path(circle(0, 0, 9), '#e31b3d'),
        1.6,
      ),
    },
    trim: '#fff0b0',
    field: '#2c1604',
    accent: '#ffd23c',
    edge: '#3c2004',
    medals: true,
    sign: bars,
    // A coin built from the outside in: disc, inner rim line at 31, then a star whose points reach
    // 20 and so stay clear of that line. The disc has to come first or it would cover the rest.
    charm: (s) =>
      path(circle(0, 0, 44), ball(s, '#ffc41f'), { stroke: '#7a4a04', width: 4 }) +
      path(circle(0, 0, 31), 'none', { stroke: '#a8700c', width: 4 }) +
      path(star(0, 0, 5, 20, 9), '#fff4c0', { stroke: '#a8700c', width: 3 }),
    sky: ['#3c1c08', '#a8641c', '#ffe08a'],
    light: '#fff0a0',
    land: [
      ['arches', '#5a300c'],
      ['columns', '#b87a1c'],
      ['hills', '#d89a24'],
    ],
    ground: '#f0c03c',
    rock: '#9a6a1c',
    grow: [(s) => column(s, 190, { colour: '#f0c040' }), (s) => treasure(s, 0, 0, 150)],
    dust: '#ffe88a',
    logo: { material: 'metal', colour: '#ffc41f', gem: '#e31b3d' },
  },
  silver: {
    walls: {
      material: 'metal',
      colour: '#98a4b8',
      joint: 'solid',
      gap: '#2a3040',
      surface: { mottle: 0.08 },
      over: inlay(
        (_s) =>
          path('M0 -30C26 -30 26 0 0 0C-26 0 -26 30 0 30', 'none', { stroke: '#3c4660', width: 9 }) +
          path('M0 -30C26 -30 26 0 0 0C-26 0 -26 30 0 30', 'none', { stroke: '#f4f8ff', width: 4.5 }),
        1.1,
      ),
    },
    trim: '#f0f6ff',
    field: '#141c30',
    accent: '#a8c4ff',
    medals: true,
    rim: 'knobs',
    sign: chalice,
    charm: smallGem('#6a94ff'),
    sky: ['#141c3c', '#4a5c8a', '#c0d0e8'],
    light: '#e8f0ff',
    land: [
      ['peaks', '#5a6c98'],
      ['columns', '#7a8ab0'],
      ['hills', '#8a9abc'],
    ],
    ground: '#b8c8e0',
    rock: '#6a7690',
    grow: [
      (s) => column(s, 190, { colour: '#c8d4e8' }),
      (s) => pine(s, 0, 0, 170, { colour: '#6a84a8', snow: 0.6 }),
    ],
    dust: '#ffffff',
    logo: { material: 'metal', colour: '#d0dae8', gem: '#4a7af0', side: '#3c4868' },
  },
  leather: {
    walls: { material: 'leather', colour: '#8a5230', joint: 'solid', over: stitches('#f0d0a0') },
    beams: { material: 'leather', colour: '#9a5e38', joint: 'solid', over: stitches('#f0d0a0') },
    trim: '#d8a44a',
    field: '#21120b',
    accent: '#e8a45a',
    sign: satchel,
    // The second rectangle becomes the buckle's opening through the evenodd rule, leaving a frame
    // 18 wide at the sides and 17 above and below. The prong is painted last so that it crosses
    // the left bar; it ends at x 18, 6 short of the opening's right edge.
    charm: (s) =>
      metal(s, `${roundRect(-42, -34, 84, 68, 14)}${roundRect(-24, -17, 48, 34, 5)}`, {
        colour: METALS.brass,
        bevel: 9,
        rule: 'evenodd',
      }) + part(s, roundRect(-34, -5, 52, 10, 4), '#e8c060'),
    sky: ['#4a2c20', '#a8683c', '#f0c888'],
    land: [
      ['mesas', '#7a4a30'],
      ['mesas', '#8a5634'],
      ['hills', '#6a4028'],
    ],
    ground: '#c08a54',
    rock: '#7a5238',
    grow: [
      (s) =>
        part(
          s,
          polygon([
            [-60, 0],
            [0, -140],
            [60, 0],
          ]),
          '#d8a870',
        ) +
        part(
          s,
          polygon([
            [-18, 0],
            [0, -80],
            [18, 0],
          ]),
          '#4a2c1c',
        ),
      (s) => group(satchel(s), { y: -60, scale: 0.6 }),
    ],
    logo: { material: 'leather', colour: '#d08a4c', gem: '#3ab0a0', surface: { grain: 0.3, frequency: 0.2 } },
  },
  obsidian: {
    walls: { colour: '#1a1428', second: '#54467c', joint: 'facets' },
    trim: '#c86aff',
    field: '#0d0816',
    accent: '#c05aff',
    edge: '#07040e',
    rim: 'crystals',
    sign: dagger,
    // The cluster is set at y 42, where the grow pieces below use 0, because a charm is laid out
    // around its middle while a grow piece stands on the ground.
    charm: (s) => crystals(s, 0, 42, 92, '#5a3c94', 4, 4),
    sky: ['#0a0614', '#2c1a4c', '#8a3c9c'],
    light: '#c86aff',
    land: [
      ['peaks', '#2c1c48'],
      ['spikes', '#1f1434'],
      ['spikes', '#140c24'],
    ],
    ground: '#4a3a70',
    rock: '#2a1f40',
    grow: [(s) => crystals(s, 0, 0, 150, '#3c2c64', 4), (s) => crystals(s, 0, 0, 150, '#6a3cb0', 7)],
    dust: '#e0a0ff',
    logo: { material: 'jewel', colour: '#7a5cb8', gem: '#e04aff', side: '#1a1030' },
  },
  paper: {
    walls: {
      material: 'paper',
      colour: '#f4ecd8',
      joint: 'solid',
      gap: '#8a9cc0',
      // Ruled lines stay horizontal on both kinds of strip; only the spacing changes, 26 on tall
      // ones and 18 on the others. Rounding the count down keeps the last line at least 6 above
      // the bottom edge: a tall strip of 130 gets five, at 20, 46, 72, 98 and 124. A wide strip
      // under 18 high gets none.
      over: (_, { x, y, w, h }) =>
        path(
          h > w
            ? Array.from({ length: Math.floor(h / 26) }, (__, i) => `M${x} ${y + 20 + i * 26}h${w}`).join('')
            : Array.from({ length: Math.floor(h / 18) }, (__, i) => `M${x} ${y + 12 + i * 18}h${w}`).join(''),
          'none',
          { stroke: '#6a9ae0', width: 2.5, opacity: 0.5 },
        ),
    },
    trim: '#e8505c',
    field: '#1f2c4c',
    accent: '#ff7a6a',
    edge: '#3c4868',
    sign: plane,
    // A paper clip bent from one line. Each arc radius is half the distance between the legs it
    // joins: 14 for -14 to 14, and 22 for 14 to -30. Move a leg and its radius must change too.
    // The sheet is unused, as the wire takes a plain colour.
    charm: (_s) => wire('M-14 30V-22A14 14 0 0 1 14 -22V30A22 22 0 0 1 -30 30V-14', '#8aa4c8', 7),
    sky: ['#a8d0f0', '#d8ecf8', '#fff8e8'],
    land: [
      ['hills', '#c8dcec'],
      ['hills', '#a8c8b4'],
      ['hills', '#f0d8a0'],
    ],
    ground: '#fdf6e4',
    rock: '#c8b898',
    grow: [
      (s) =>
        part(
          s,
          polygon([
            [-44, -20],
            [0, -160],
            [44, -20],
          ]),
          '#8ac49a',
        ) + part(s, roundRect(-8, -22, 16, 22, 1), '#c8a078'),
      (s) =>
        part(
          s,
          polygon([
            [-36, -16],
            [0, -130],
            [36, -16],
          ]),
          '#f0b45a',
        ) + part(s, roundRect(-7, -18, 14, 18, 1), '#c8a078'),
    ],
    logo: { material: 'paper', colour: '#f8b84a', gem: '#e8505c', side: '#3c5c94' },
  },
  rubber: {
    walls: {
      material: 'plastic',
      colour: '#3ac0d8',
      second: '#ff6aa0',
      joint: 'planks',
      length: 0.62,
      gap: '#14506a',
      surface: { bevel: 18, height: 1.2 },
    },
    trim: '#ffe14a',
    field: '#0c3650',
    accent: '#ffd21f',
    rim: 'scallops',
    sign: duck,
    // The star is painted over the ball and slightly transparent, so the shading shows through;
    // its points reach 22, half the ball's radius.
    charm: (s) =>
      path(circle(0, 0, 44), ball(s, '#ff6aa0'), { stroke: '#7a1c44', width: 4 }) +
      path(star(0, 0, 5, 22, 11), '#ffffff', { opacity: 0.9 }),
    sky: ['#8ae0f4', '#c8f4f8', '#fff4fa'],
    land: [
      ['clouds', '#d8f4fc'],
      ['waves', '#6ad4ec'],
      ['waves', '#3ab8e0'],
    ],
    ground: '#7ae0f0',
    rock: '#3a9ac0',
    grow: [
      (s) => group(duck(s), { y: -50, scale: 0.56 }),
      (s) =>
        [
          [0, -40, 40],
          [36, -90, 24],
          [-30, -100, 18],
        ]
          .map(([x, y, r]) => bubble(s, x, y, r))
          .join(''),
    ],
    logo: { colour: '#ffd21f', gem: '#ff5a94', side: '#c0701c' },
  },
  slime: {
    walls: {
      material: 'slime',
      colour: '#4f9c24',
      second: '#6ab82c',
      joint: 'rubble',
      gap: '#143808',
      surface: { bevel: 13 },
    },
    trim: '#c8ff4a',
    field: '#0f2410',
    accent: '#a0ff3c',
    rim: 'scallops',
    // The drips are painted first and the cap over them, so that their tops are hidden. They start
    // 2 lower than the ledge, on a copy of the box, which leaves the caller's box unchanged for
    // the cap. Their length follows the ledge, 42 for a height of 40, and both layers get the same
    // seed.
    ledge: (s, box, seed) =>
      fringe(s, { ...box, y: box.y + 2 }, drop('#7ae02c'), { step: 34, length: box.h * 1.05, seed }) +
      cap(s, box, {
        colour: '#8af03c',
        thick: 12,
        drip: 0.4,
        seed,
        surface: { shine: 0.7, gloss: 30, grain: 0 },
      }),
    sign: blob,
    // A drop with its tip at y -46. The arc joins 34,18 to -34,18 with radius 34, exactly half
    // that distance, so the bottom is a true half circle ending at y 52.
    charm: (s) =>
      path('M0 -46Q38 0 34 18A34 34 0 0 1 -34 18Q-38 0 0 -46Z', ball(s, '#8af03c'), {
        stroke: '#1f5a0a',
        width: 4,
      }) + path(circle(-10, 8, 6, 10), '#ffffff', { opacity: 0.8 }),
    // Unlike the ledge, this fringe has a fixed length of 420 and a fixed strip from x 10 to 86.
    // It begins 4 above y 0, and the seed passes straight through, so the caller decides which
    // drips appear.
    hang: (s, seed) => fringe(s, { x: 10, y: -4, w: 76 }, drop('#7ae02c'), { step: 24, length: 420, seed }),
    sky: ['#102c14', '#2c6a24', '#b0e85a'],
    light: '#d0ff7a',
    land: [
      ['arches', '#1c4a1c'],
      ['spikes', '#2f6a24'],
      ['hills', '#3c8a24'],
    ],
    ground: '#7ad02c',
    rock: '#3f5a34',
    grow: [(s) => group(blob(s), { y: -56, scale: 0.6 }), (s) => group(blob(s), { y: -40, scale: 0.42 })],
    dust: '#c8ff6a',
    logo: { material: 'slime', colour: '#8ae82c', gem: '#e04aff', side: '#1f5a0c' },
  },
  soap_bubbles: {
    walls: {
      material: 'plastic',
      colour: '#c8b4f4',
      second: '#a8e4f4',
      joint: 'planks',
      length: 0.6,
      gap: '#8a80d0',
      surface: { bevel: 18 },
    },
    trim: '#ffffff',
    field: '#2c2a60',
    accent: '#ff9ae0',
    edge: '#4a4490',
    rim: 'scallops',
    sign: bubbles,
    // The same bubble helper serves charm, grow and scenery in this pack; only the position and
    // radius differ, so a change to the helper reaches all three.
    charm: (s) => bubble(s, 0, 0, 42),
    sky: ['#a8b4f8', '#f0c8f4', '#fff4fc'],
    land: [
      ['clouds', '#e0d4fc'],
      ['clouds', '#f4e4fc'],
      ['hills', '#b4e4f4'],
    ],
    ground: '#d4f4f8',
    rock: '#a8a0e0',
    grow: [
      (s) =>
        [
          [0, -60, 56],
          [46, -130, 30],
        ]
          .map(([x, y, r]) => bubble(s, x, y, r))
          .join(''),
      (s) =>
        [
          [0, -50, 46],
          [-40, -110, 26],
          [24, -130, 18],
        ]
          .map(([x, y, r]) => bubble(s, x, y, r))
          .join(''),
    ],
    // Each row is x, y and radius on the whole scene. The grow pieces above use the same row shape
    // but count from their own foot at y 0, so rows cannot be moved between the two lists
    // unchanged.
    scenery: (s) =>
      [
        [330, 260, 90],
        [520, 420, 60],
        [300, 520, 44],
        [1390, 240, 100],
        [1500, 470, 56],
      ]
        .map(([x, y, r]) => bubble(s, x, y, r))
        .join(''),
    logo: { colour: '#ff9ad8', gem: '#6ad8f4', side: '#6a5cc0' },
  },
  stained_glass: {
    walls: {
      material: 'plastic',
      colour: '#2a8cf0',
      joint: 'solid',
      // Fills the strip with slanted panes of coloured glass. It works in a flat frame, with u
      // along the length and v across the thickness, and turns the corners to the real direction
      // at the end.
      over: (s, { x, y, w, h }, next) => {
        // Length first, thickness second, whichever way the strip runs; a square is treated as
        // flat.
        const [l, t] = h > w ? [h, w] : [w, h];
        // Panes are aimed at three quarters of the thickness in length, with at least two. A strip
        // 300 by 50 gives 300 / 37.5 = 8. The thickness divides here, so it must be above zero.
        const n = Math.max(2, Math.round(l / (t * 0.75)));
        return Array.from({ length: n }, (_, i) => {
          // Each pane ends where the next begins, so rounding the count leaves no gap at the end.
          // With 8 panes on 300, pane 1 runs from 37.5 to 75.
          const [a, b] = [(i / n) * l, ((i + 1) / n) * l];
          // The sign flips from pane to pane, so neighbouring joints slope opposite ways; for a
          // thickness of 50 the shift is 12.5 each way.
          const lean = (i % 2 ? 0.25 : -0.25) * t;
          // Shared edges meet because the sign flips while the left and right formulas are
          // mirrored. In the 300 by 50 case, pane 0 leans -12.5 and its right edge goes from 50 at
          // the top to 25 at the bottom; pane 1 leans +12.5 and its left edge gives the same 50
          // and 25. The first and last outer edges skip the lean to stay square with the strip.
          // The final map swaps u and v on upright strips.
          const quad = [
            [a + (i ? lean : 0), 0],
            [b - (i < n - 1 ? lean : 0), 0],
            [b + (i < n - 1 ? lean : 0), t],
            [a - (i ? lean : 0), t],
          ].map(([u, v]) => (h > w ? [x + v, y + u] : [x + u, y + v]));
          // One random value is drawn per pane, and it must stay below 1 for the index to remain
          // within the six colours. Neighbours may get the same colour, which the dark outline
          // keeps apart.
          return path(polygon(quad), lit(s, GLASS[Math.floor(next() * 6)]), {
            stroke: '#1a1626',
            width: 6,
          });
        }).join('');
      },
    },
    trim: '#c8b060',
    field: '#1a1230',
    accent: '#ffc84a',
    edge: '#120e1e',
    sign: roseWindow,
    // Four petals a quarter turn apart take the first four glass colours. Each starts at 0,0, so
    // the yellow disc is painted last to cover the point where they meet.
    charm: (s) =>
      Array.from({ length: 4 }, (_, i) =>
        group(path('M0 0Q-24 -20 0 -46Q24 -20 0 0Z', lit(s, GLASS[i]), { stroke: '#1a1626', width: 4 }), {
          turn: i * 90,
        }),
      ).join('') + path(circle(0, 0, 9), '#ffe27a'),
    sky: ['#2c1a5c', '#8a4aa8', '#ffcf8a'],
    light: '#ffe0a0',
    land: [
      ['arches', '#2a2040'],
      ['columns', '#3c3058'],
      ['hills', '#2f264a'],
    ],
    ground: '#7a6aa8',
    rock: '#5a5070',
    grow: [(s) => column(s, 190, { colour: '#b8acd0' }), (s) => crystals(s, 0, 0, 110, '#ff8a4a', 5)],
    logo: { material: 'jewel', colour: '#ffb02e', gem: '#2a8cf0', side: '#5a1c6a' },
  },
  patchwork: {
    walls: {
      material: 'cloth',
      colour: '#e8647c',
      second: '#5ab4c8',
      joint: 'planks',
      length: 0.6,
      gap: '#4a2438',
      over: stitches('#fff0d0', 0.1),
      surface: { bevel: 10, grain: 0.35 },
    },
    trim: '#ffd27a',
    field: '#34182c',
    accent: '#ff8aa4',
    rim: 'scallops',
    sign: cushion,
    // The wrapper supplies the colour, which button takes as its second argument; set directly as
    // the charm, button would get no colour of its own choosing from here.
    charm: (s) => button(s, '#ffb84a'),
    sky: ['#7ac0d8', '#c8e4d8', '#ffeccc'],
    land: [
      ['hills', '#a8c890'],
      ['hills', '#f0a878'],
      ['hills', '#c87a94'],
    ],
    ground: '#b8d07a',
    rock: '#a8607a',
    grow: [
      (s) => tree(s, 0, 0, 180, { colour: '#f08a9c', bark: '#a8744c' }),
      (s) => tree(s, 0, 0, 150, { colour: '#5ab4c8', bark: '#a8744c', seed: 3 }),
    ],
    logo: { material: 'cloth', colour: '#ff7a94', gem: '#5ab4c8', side: '#7a2444' },
  },
};
