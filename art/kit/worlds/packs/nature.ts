/** Packs of land, water and sky. */
import { wildFern, wildFir, wildPalm } from '../../backdrops/plants';
import { crystals, leaf, pine, sparkle, tree } from '../../motifs';
import { circle, star } from '../../shapes';
import { group, path } from '../../svg';
import { cap, coral, flower, fringe, icicle, mushroom, vine } from '../dressing';
import { ball, lit, type Pack } from '../pack';
import { palm, snowflake, starfish } from '../props';
import {
  acorn,
  butterfly,
  dinosaur,
  fern,
  MOSS,
  panda,
  penguin,
  SNOW,
  stalks,
  stump,
  submarine,
  sunAndMoon,
  temple,
  wedges,
} from '../signs/nature';
import { bubble, fish, kelp } from '../themes/ocean';

/**
 * Each key maps to one pack, which mixes plain colours and names with functions that return SVG
 * markup as a string. Those functions draw nothing until they are called with s, which they hand
 * on to the fill and motif helpers. Sign and charm art is drawn round 0 0, the charm at about half
 * the size, while grow art stands on y = 0 and rises into negative y. Because the type is a string
 * record, looking up an unknown key can type-check as a Pack and still give undefined at run time.
 */
export const nature: Record<string, Pack> = {
  bamboo: {
    walls: { colour: '#8cc152', second: '#b4d86a', joint: 'bamboo' },
    trim: '#d8c070',
    field: '#14281c',
    accent: '#9be85a',
    rim: 'leaves',
    sign: panda,
    // Four leaves share the point -10 30 and differ in turn. The index picks the shade: -50 and 34
    // are light, -10 and 78 are dark, so neighbours stay distinct where they overlap.
    charm: (s) =>
      [-50, -10, 34, 78].map((turn, i) => leaf(s, -10, 30, 62, turn, i % 2 ? '#4a9a3c' : '#8ad05a')).join(''),
    sky: ['#6ab8b0', '#a8dcc0', '#f0f4c8'],
    land: [
      ['peaks', '#8ac4b0'],
      ['hills', '#5aa884'],
      ['pines', '#2f7a54'],
    ],
    ground: '#7cbc54',
    rock: '#7a7a68',
    grow: [stalks, stalks],
    dust: '#f4ffd0',
    logo: { colour: '#8cd048', gem: '#e31b3d' },
  },
  beach: {
    walls: { material: 'wood', colour: '#e0c498', second: '#c8d8d4', joint: 'boards', gap: '#6a5038' },
    trim: '#ffffff',
    field: '#0c3a4c',
    accent: '#ffd23c',
    // The box and seed come from the caller and go straight through to cap; only the look is fixed
    // here. Keep passing the seed, as it is the one thing besides the box that can tell two ledges
    // apart.
    ledge: (s, box, seed) =>
      cap(s, box, { colour: '#f8e0a4', thick: 10, drip: 0.5, seed, surface: { frequency: 0.3, octaves: 1 } }),
    // White follows each colour and also ends the list, so the alternation holds where the last
    // entry meets the first. Adding a single colour without its white would break that.
    sign: (s) => wedges(s, 88, ['#ff4f5e', '#ffffff', '#ffc93c', '#ffffff', '#2ab0f0', '#ffffff']),
    charm: (s) => starfish(s, 48, '#ff8a4a', 10),
    sky: ['#2a9ae0', '#8adcf4', '#fff0c8'],
    light: '#fffbe0',
    land: [
      ['waves', '#5cc8e4'],
      ['waves', '#1f9fd0'],
      ['dunes', '#f4d896'],
    ],
    ground: '#ffe6a8',
    rock: '#c8a070',
    grow: [(s) => palm(s, 190, { lean: 0.14 }), (s) => palm(s, 160, { lean: -0.16, seed: 4 })],
    wild: [wildPalm('#3f9a4a'), wildFern('#3f9a4a')],
    logo: { colour: '#ff8a5a', gem: '#2ab0f0', side: '#0c6a94' },
  },
  cloud_rainbow: {
    walls: { material: 'snow', colour: '#e8f0ff', second: '#fbe4f4', joint: 'rubble', gap: '#a8b8ec' },
    trim: '#ffb4dc',
    field: '#28306a',
    accent: '#ff8ac8',
    edge: '#3c4890',
    rim: 'scallops',
    // Ring i has radius 90 - 11i and a chord of twice that, so each arc is an exact half circle on
    // y = 40, from radius 90 down to 35. Strokes 12 wide on a step of 11 overlap by 1 and leave no
    // gaps. The clouds come last to hide the cut ends: the rings' feet span 29 to 96 on each side,
    // and the circles centred on 62 cover about 18 to 107 at that height. The right cloud is a
    // shifted copy of the left, not a mirror image.
    sign: (s) =>
      ['#ff5a6a', '#ffa53c', '#ffe14a', '#5ad06a', '#4aa8ff', '#a86aff']
        .map((colour, i) =>
          path(`M${-90 + i * 11} 40A${90 - i * 11} ${90 - i * 11} 0 0 1 ${90 - i * 11} 40`, 'none', {
            stroke: colour,
            width: 12,
          }),
        )
        .join('') +
      [-1, 1]
        .map((k) =>
          path(
            [
              [-24, 54, 24],
              [0, 40, 30],
              [26, 54, 24],
              [6, 62, 26],
            ]
              .map(([x, y, r]) => circle(k * 62 + x, y, r))
              .join(''),
            lit(s, '#f4f8ff', 80),
          ),
        )
        .join(''),
    // The face is painted after the star so that it stays on top. With y running downwards, the
    // mouth's control point at 20 pulls the middle of the curve to 16, below its ends at 12, which
    // makes it a smile.
    charm: (s) =>
      path(star(0, 2, 5, 46, 24), lit(s, '#ffd84a'), { stroke: '#a8640c', width: 4 }) +
      path(circle(-11, 2, 4) + circle(11, 2, 4), '#5a3008') +
      path('M-8 12Q0 20 8 12', 'none', { stroke: '#5a3008', width: 3.5 }),
    sky: ['#5a9cf4', '#a8d4ff', '#ffe4f4'],
    land: [
      ['clouds', '#d4e4ff'],
      ['clouds', '#eef4ff'],
      ['clouds', '#ffffff'],
    ],
    ground: '#f8faff',
    rock: '#a8b4e4',
    // A scene-wide version of the sign's bow, centred on x = 960. Band i is half an ellipse
    // standing on y = 900 with its top at 140 + 34i, so the first peaks at 140 and the last at
    // 310. Width 35 on a step of 34 closes the gaps between bands. The strokes are plain colours,
    // so the function needs no s.
    scenery: () =>
      ['#ff5a6a', '#ffa53c', '#ffe14a', '#5ad06a', '#4aa8ff', '#a86aff']
        .map((colour, i) =>
          path(`M${60 + i * 34} 900A${900 - i * 34} ${760 - i * 34} 0 0 1 ${1860 - i * 34} 900`, 'none', {
            stroke: colour,
            width: 35,
            opacity: 0.6,
          }),
        )
        .join(''),
    logo: { colour: '#ff8ac8', gem: '#4aa8ff', side: '#4a58b4' },
  },
  crystal: {
    walls: { colour: '#1c8fa8', second: '#6af0e0', joint: 'facets' },
    trim: '#d8fff6',
    field: '#06283a',
    accent: '#4af0d8',
    rim: 'crystals',
    sign: (s) => crystals(s, 0, 88, 200, '#3ae0d0', 4, 6),
    // Keeps nearly the sign's proportions at just under half the size: 42 and 94 here against 88
    // and 200 there. Change both together if the two should still match.
    charm: (s) => crystals(s, 0, 42, 94, '#ff8ad8', 3, 4),
    sky: ['#06303c', '#0c6a74', '#5ad8c8'],
    light: '#b0fff0',
    land: [
      ['arches', '#0a4450'],
      ['spikes', '#127a88'],
      ['spikes', '#0a4a5c'],
    ],
    ground: '#4ab8b4',
    rock: '#1c6a80',
    grow: [(s) => crystals(s, 0, 0, 180, '#6a9cff', 5), (s) => crystals(s, 0, 0, 170, '#ff8ad8', 7)],
    dust: '#c0fff4',
    logo: { material: 'jewel', colour: '#3ae0d0', gem: '#ff5fb4' },
  },
  enchanted_forest: {
    walls: { colour: '#4c4a84', joint: 'trunk' },
    beams: { material: 'wood', colour: '#5a5896', joint: 'planks' },
    trim: '#a8f0ff',
    field: '#141038',
    accent: '#7af0ff',
    rim: 'leaves',
    // The order inside the braces matters: colour comes after the MOSS spread and so replaces any
    // colour MOSS carries, while its other settings stay.
    ledge: (s, box, seed) => cap(s, box, { ...MOSS, colour: '#3aa898', seed }),
    sign: butterfly,
    charm: (s) => flower(s, 0, 0, 46, '#b48cff', { petals: 6, heart: '#fff2a0' }),
    // The strand swings between x of about 20 and 75, and the blossoms sit on the side it has
    // swung away from: near y = 240 the strand is at 76 and the blossom at 24. The two lists are
    // not linked, so moving a bend means moving its blossom by hand.
    hang: (s, seed) =>
      vine(
        s,
        [
          [20, 130],
          [76, 240],
          [18, 360],
          [72, 480],
        ],
        { size: 36, width: 7, colour: '#3aa8a0', stem: '#24506a', seed },
      ) +
      [
        [24, 230],
        [70, 330],
        [26, 450],
      ]
        .map(([x, y]) => flower(s, x, y, 15, '#ff9ae0'))
        .join(''),
    sky: ['#140c3c', '#3a2a7c', '#5a7ac8'],
    light: '#9cc8ff',
    land: [
      ['trunks', '#3f4a94'],
      ['trunks', '#2a2f70'],
      ['hills', '#2a5a74'],
    ],
    ground: '#3f8a94',
    rock: '#3f3a6a',
    grow: [
      (s) => tree(s, 0, 0, 190, { colour: '#6a5ad8', bark: '#3a2c5c' }),
      (s) => mushroom(s, 0, 0, 110, { colour: '#4a8cff', glow: '#8ad0ff' }),
    ],
    dust: '#9cf4ff',
    logo: { material: 'wood', colour: '#8a8cf0', gem: '#4af0e0' },
  },
  ice: {
    walls: {
      material: 'plastic',
      colour: '#8fcbe8',
      second: '#d0eefa',
      joint: 'rubble',
      gap: '#2f6fa4',
      surface: { grain: 0.2, frequency: 0.022, bevel: 9 },
    },
    trim: '#ffffff',
    field: '#123456',
    accent: '#9ae8ff',
    rim: 'crystals',
    // Icicles go down first and the snow cap is painted over their roots. The spread makes a new
    // box lowered by 6, leaving the caller's box as it was for the cap that follows. Length scales
    // with the ledge: a box 50 high asks for icicles of 40.
    ledge: (s, box, seed) =>
      fringe(s, { ...box, y: box.y + 6 }, icicle, { step: 34, length: box.h * 0.8, seed }) +
      cap(s, box, { ...SNOW, seed }),
    sign: penguin,
    charm: (s) => snowflake(s, 48),
    // The same layering as the ledge, but with fixed boxes. The snow runs from -6 to 98 and the
    // icicles from 4 to 92, so the cap overhangs them at both ends.
    hang: (s, seed) =>
      fringe(s, { x: 4, y: 60, w: 88 }, icicle, { step: 18, length: 170, seed }) +
      cap(s, { x: -6, y: 58, w: 104 }, { ...SNOW, seed }),
    sky: ['#4a9ad8', '#a8dcf4', '#f4fcff'],
    land: [
      ['peaks', '#9cc8e8'],
      ['mesas', '#bfe4f8'],
      ['hills', '#e8f6ff'],
    ],
    ground: '#f2faff',
    rock: '#6aa8d4',
    grow: [
      (s) => pine(s, 0, 0, 180, { colour: '#4f94a8', snow: 0.8 }),
      (s) => crystals(s, 0, 0, 120, '#6fd0ff', 3),
    ],
    wild: [wildFir('#2f6a80', '#f2faff'), (s) => crystals(s, 0, 0, 120, '#6fd0ff', 3)],
    logo: { colour: '#9adcf8', gem: '#e8384c', side: '#2a6aa8' },
  },
  jungle_temple: {
    walls: {
      material: 'stone',
      colour: '#8a8a62',
      second: '#6f7a50',
      joint: 'blocks',
      gap: '#20281a',
      surface: { grain: 0.65 },
    },
    trim: '#e0b848',
    field: '#12241a',
    accent: '#2af0b0',
    rim: 'leaves',
    ledge: (s, box, seed) => cap(s, box, { ...MOSS, seed }),
    sign: temple,
    // The turns are mirrored about zero but the shades simply alternate, so -70 and 24 are light
    // while -24 and 70 are dark. The flower is added last, to sit over the point where the leaves
    // meet.
    charm: (s) =>
      [-70, -24, 24, 70].map((turn, i) => leaf(s, 0, 36, 62, turn, i % 2 ? '#2f8a3c' : '#6abf46')).join('') +
      flower(s, 0, 26, 18, '#ff6a3c'),
    // Bends alternate between the two sides of the strip, from y = 20 down to 540. No colour or
    // stem is given, so vine falls back on whatever it uses without them.
    hang: (s, seed) =>
      vine(
        s,
        [
          [70, 20],
          [22, 140],
          [74, 270],
          [20, 400],
          [66, 540],
        ],
        { size: 46, width: 10, seed },
      ),
    sky: ['#2a6a5c', '#7ab87a', '#f0ecb0'],
    land: [
      ['trunks', '#5a9a6c'],
      ['columns', '#5c7a54'],
      ['hills', '#3a6a38'],
    ],
    ground: '#6aa044',
    rock: '#6e6a50',
    grow: [(s) => palm(s, 190, { leaf: '#2f8a3c' }), (s) => fern(s)],
    wild: [wildPalm('#2f8a3c'), wildFern('#3f9a4a')],
    logo: { material: 'stone', colour: '#c0c078', gem: '#2af0b0', surface: { grain: 0.4 } },
  },
  prehistoric: {
    walls: { material: 'rock', colour: '#9a7a58', second: '#84684c', joint: 'rubble', gap: '#2c1e14' },
    trim: '#f0e4c4',
    field: '#2a1c14',
    accent: '#ff9a4a',
    rim: 'spikes',
    sign: dinosaur,
    // Passing circle a second radius makes the shell an oval 34 by 44. The spots are flat circles
    // laid on top with no clipping, so a new one must fit inside the oval by its own numbers: the
    // spot at 14 24 reaches x = 20, where the shell is still about 29 wide.
    charm: (s) =>
      path(circle(0, 2, 34, 44), ball(s, '#f4ecd0'), { stroke: '#8a7850', width: 4 }) +
      [
        [-12, -16, 8],
        [12, -4, 10],
        [-10, 18, 9],
        [14, 24, 6],
      ]
        .map(([x, y, r]) => path(circle(x, y, r), '#6ab88a'))
        .join(''),
    sky: ['#e0784a', '#ffb86a', '#fff0b8'],
    land: [
      ['peaks', '#c47a54'],
      ['mesas', '#a86444'],
      ['trunks', '#6a4a34'],
    ],
    ground: '#8aa04c',
    rock: '#8a6a4c',
    grow: [(s) => palm(s, 190, { leaf: '#5a9a3c', bark: '#8a5c34' }), (s) => fern(s)],
    wild: [wildPalm('#5a9a3c'), wildFern('#5a9a3c')],
    logo: { material: 'bone', colour: '#f0e0b4', gem: '#ff7a3c', side: '#6a4a2c' },
  },
  underwater: {
    walls: { colour: '#1f6a84', second: '#2c8a9c', joint: 'tubes', gap: '#c8a04c' },
    trim: '#ffc45a',
    field: '#041c34',
    accent: '#3ad8f0',
    rim: 'knobs',
    sign: submarine,
    charm: (s) => group(fish(s, 46, '#ffb13c'), { x: -8 }),
    // Both fronds are placed at y = 580, the foot of the strip, not hung from its top. Adding 2 to
    // the seed gives the second a different phase from the first whatever the seed is.
    hang: (s, seed) =>
      group(kelp(s, 470, { width: 17, phase: seed }), { x: 32, y: 580 }) +
      group(kelp(s, 380, { width: 15, phase: seed + 2 }), { x: 64, y: 580 }),
    sky: ['#0c5a8a', '#063a6a', '#021a3c'],
    light: '#6ae0ff',
    land: [
      ['mesas', '#0c4a74'],
      ['spikes', '#083a5c'],
      ['hills', '#1a5a6a'],
    ],
    ground: '#c8b078',
    rock: '#1c5068',
    grow: [(s) => coral(s, 0, 0, 170, '#ff6a8a', 3), (s) => kelp(s, 170, { width: 18 })],
    // Three bubbles lie at x 300 to 560 and two at 1380 to 1500, which leaves the middle of the
    // scene clear. Positions are fixed, so the scene takes no seed.
    scenery: (s) =>
      [
        [300, 240, 34],
        [360, 160, 20],
        [560, 320, 26],
        [1380, 200, 36],
        [1500, 300, 22],
      ]
        .map(([x, y, r]) => bubble(s, x, y, r))
        .join(''),
    dust: '#a8f0ff',
    logo: { material: 'metal', colour: '#ffb04a', gem: '#3ad8f0', side: '#0c4a6a' },
  },
  celestial: {
    walls: {
      material: 'stone',
      colour: '#24327c',
      second: '#2c3f94',
      joint: 'plates',
      gap: '#0a0e30',
      surface: { grain: 0.15, shine: 0.35, gloss: 18 },
      // The number of sparkles follows the area: a 200 by 100 piece gets 4, and one under 2500
      // square units rounds to none. Each sparkle draws three values from next, for x, y and size
      // in that order, so an added or reordered call shifts every later sparkle. If next runs from
      // 0 to 1, sizes run from 4 to 12.
      over: (_, { x, y, w, h }, next) =>
        Array.from({ length: Math.round((w * h) / 5000) }, () =>
          sparkle(x + next() * w, y + next() * h, 4 + next() * 8, '#ffe9a0', 0.9),
        ).join(''),
    },
    trim: '#ffcf5a',
    field: '#0c1038',
    accent: '#ffd86a',
    rim: 'spikes',
    medals: true,
    sign: sunAndMoon,
    charm: (s) => path(star(0, 0, 8, 48, 24), lit(s, '#ffd25a'), { stroke: '#7a4c0c', width: 4 }),
    sky: ['#070a2c', '#1c2a74', '#6a6ac8'],
    light: '#ffe4a0',
    land: [
      ['clouds', '#2f3f94'],
      ['clouds', '#4a54b4'],
      ['clouds', '#7a80d8'],
    ],
    ground: '#98a0f0',
    rock: '#3a448c',
    dust: '#fff0b0',
    logo: { material: 'metal', colour: '#ffc94a', gem: '#5a7af0', side: '#1c2460' },
  },
  wood: {
    walls: { material: 'wood', colour: '#a86c38', second: '#8a5428', joint: 'planks', gap: '#2c160a' },
    trim: '#e8c48a',
    field: '#24150c',
    accent: '#ffb45a',
    rim: 'steps',
    sign: stump,
    charm: acorn,
    sky: ['#c8784a', '#f0b46a', '#fff0c0'],
    land: [
      ['hills', '#d08a54'],
      ['trunks', '#a8643c'],
      ['hills', '#8a5a2c'],
    ],
    ground: '#c89a4c',
    rock: '#7a5434',
    grow: [
      (s) => tree(s, 0, 0, 190, { colour: '#e0842c' }),
      (s) => tree(s, 0, 0, 170, { colour: '#d8b03c', seed: 4 }),
    ],
    dust: '#ffc46a',
    logo: { material: 'wood', colour: '#e09848', gem: '#5cb84a', surface: { grain: 0.35 } },
  },
};
