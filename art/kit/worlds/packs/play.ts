/*
 * Describes a set of playful looks as one table from a name to wall materials, colours and small
 * drawing functions. Most of an entry is plain data; the functions run when called, usually take
 * the sheet first, and return SVG markup as a string. They build it by joining pieces, so order
 * matters: a later piece is painted over an earlier one. Helpers given just a colour, such as pawn
 * or paperStar, run once at load and return the drawing function itself, which is why the code
 * writes paperStar(colour)(s) wherever it needs the markup at once. Nothing here keeps state
 * between calls.
 */
import { metal } from '../../materials';
import { rays } from '../../motifs';
import { circle, polygon, roundRect } from '../../shapes';
import { group, path } from '../../svg';
import { cap, drop, fringe } from '../dressing';
import { ball, lit, type Pack, part, readable, wire } from '../pack';
import { planet } from '../props';
import {
  basketball,
  block,
  boltSign,
  cabinet,
  crane,
  dots,
  flags,
  grid,
  knight,
  lollipop,
  lolly,
  paperBoat,
  paperStar,
  pawn,
  pixelHeart,
  rocket,
  sweet,
  teddy,
  tire,
  trophy,
  zap,
} from '../signs/play';

/**
 * The drawings rely on shared coordinates. Those under hang keep to a narrow strip around x = 48
 * and run downwards from the top. Those under grow that are written out here stand on about y = 0
 * and rise into negative y, so a new one drawn downwards would sink below its foot. Scenery uses
 * coordinates of the whole picture. Since the key type is string, a misspelt name compiles and
 * gives undefined at run time, unless the compiler is set to check indexed access.
 */
export const play: Record<string, Pack> = {
  candy: {
    walls: {
      material: 'plastic',
      colour: '#ff6aa8',
      second: '#fff4f8',
      joint: 'stripes',
      gap: '#a82c64',
      surface: { bevel: 5 },
    },
    trim: '#8af0e0',
    field: '#4a1438',
    accent: '#ff8ac4',
    edge: '#5c1440',
    rim: 'scallops',
    // The fringe comes first so that the cap covers its upper ends. It gets a copy of the box
    // moved down by 4, which leaves the caller's box unchanged for the cap. Its length follows the
    // box: at a height of 50 the fringe is given 40. Both get the same seed, so one ledge depends
    // on one number.
    ledge: (s, box, seed) =>
      fringe(s, { ...box, y: box.y + 4 }, drop('#fff0f6'), { step: 40, length: box.h * 0.8, seed }) +
      cap(s, box, { colour: '#fff4f8', thick: 15, drip: 0.6, seed, surface: { shine: 0.5, gloss: 26 } }),
    sign: lollipop,
    charm: sweet,
    // Three balls of radius 36 sit 140 apart, which leaves 68 between them: the first ends at y =
    // 146, the next begins at 214. The index picks the colour, so a fourth height needs a fourth
    // colour or ball would receive undefined. The white spot lies 12 to the left of and above the
    // middle and must follow the ball to stay visible.
    hang: (s) =>
      [110, 250, 390]
        .map(
          (y, i) =>
            path(circle(48, y, 36), ball(s, ['#5ad8c8', '#ffd23c', '#a86af0'][i]), {
              stroke: '#5c1440',
              width: 4,
            }) + path(circle(36, y - 12, 8, 5), '#ffffff'),
        )
        .join(''),
    sky: ['#ff9ac8', '#ffcce0', '#fff4e4'],
    land: [
      ['clouds', '#ffd8ec'],
      ['hills', '#ffaad0'],
      ['hills', '#b8f0dc'],
    ],
    ground: '#fff0f6',
    rock: '#a86444',
    grow: [lolly('#ff5a94'), lolly('#ffc83c', 140)],
    logo: { colour: '#ff6ab0', gem: '#5ad8c8', side: '#9c2464' },
  },
  cardboard_space: {
    walls: {
      material: 'paper',
      colour: '#c89a64',
      joint: 'plates',
      length: 1.2,
      gap: '#5a3c1c',
      surface: { mottle: 0.16 },
      // Lays strips across the masonry, about one for each 260 of the longer side: a beam 1040
      // long gets four, one shorter than 130 gets none and the result is an empty string. Each
      // strip takes one value from next, so their places follow that sequence. For values from 0
      // to 1, the factor 0.85 keeps a strip's start away from the far end; from a length of 227
      // on, the whole 34 fits inside.
      over: (_, { x, y, w, h }, next) =>
        Array.from({ length: Math.round(Math.max(w, h) / 260) }, () => {
          // A strip always crosses the short way. In a pillar 60 wide and 520 high it spans the
          // full 60 and is 34 high; with u = 0.5 it starts 260 below the top. In a beam the roles
          // of the sides swap, and a square box counts as a beam.
          const v = h > w;
          const u = next() * 0.85;
          return path(v ? roundRect(x, y + u * h, w, 34, 1) : roundRect(x + u * w, y, 34, h, 1), '#f0e4b8', {
            opacity: 0.75,
          });
        }).join(''),
    },
    trim: '#f4e8c8',
    field: '#141f44',
    accent: '#ffb84a',
    rim: 'steps',
    sign: rocket,
    charm: paperStar('#ffd23c'),
    // Each thread runs from the top edge down to y, and its star is centred 30 lower: the first
    // thread ends at 180, its star sits at 210. The satisfies clause keeps the rows as tuples;
    // without it x, y and colour would each be typed as string or number, and the arithmetic on y
    // would not compile.
    hang: (s) =>
      (
        [
          [30, 180, '#ffd23c'],
          [66, 280, '#ff8a5a'],
          [34, 380, '#8ad0e8'],
        ] satisfies [number, number, string][]
      )
        .map(
          ([x, y, colour]) =>
            path(`M${x} 0V${y}`, 'none', { stroke: '#f4f0e0', width: 3 }) +
            group(paperStar(colour)(s), { x: x, y: y + 30, scale: 0.7 }),
        )
        .join(''),
    sky: ['#0f1a44', '#24387c', '#4a6ab8'],
    light: '#a8c4ff',
    land: [
      ['hills', '#34509c'],
      ['peaks', '#a87c4c'],
      ['hills', '#8a643c'],
    ],
    ground: '#d8ac74',
    rock: '#a07848',
    // The threads start at y = -10, above the picture, so their cut ends don't show. Each stops at
    // y - r, the top of its planet: 250 - 90 = 160 for the first, 300 - 70 = 230 for the second.
    // Changing a radius therefore shortens or lengthens the thread by itself.
    scenery: (s) =>
      (
        [
          [420, 250, '#ff9a5a', 90],
          [1430, 300, '#8ad0e8', 70],
        ] satisfies [number, number, string, number][]
      )
        .map(
          ([x, y, colour, r]) =>
            path(`M${x} -10V${y - r}`, 'none', { stroke: '#f4f0e0', width: 4 }) +
            group(planet(s, r, { colour: colour, ringColour: '#e0b47c' }), {
              x: x,
              y: y,
            }),
        )
        .join(''),
    grow: [
      (s) =>
        part(s, roundRect(-50, -90, 100, 90, 3), '#c89a64') +
        part(
          s,
          polygon([
            [-50, -90],
            [-80, -116],
            [-10, -110],
            [0, -90],
          ]),
          '#e0b47c',
        ) +
        part(
          s,
          polygon([
            [50, -90],
            [80, -116],
            [10, -110],
            [0, -90],
          ]),
          '#e0b47c',
        ),
    ],
    logo: { material: 'paper', colour: '#e0a860', gem: '#ff6a4a', side: '#5c3c1c' },
  },
  chess: {
    walls: {
      material: 'stone',
      colour: '#f4e8d0',
      second: '#3c2c30',
      joint: 'checks',
      gap: '#1c1418',
      surface: { bevel: 5, grain: 0.2, shine: 0.3 },
    },
    trim: '#d8a44a',
    field: '#1c1418',
    accent: '#e8b84a',
    rim: 'steps',
    sign: knight('#f0e0c0'),
    charm: pawn('#5a4450'),
    sky: ['#2c2430', '#7a6470', '#e8d0a8'],
    land: [
      ['spires', '#6a5560'],
      ['columns', '#4c3c46'],
      ['hills', '#34282f'],
    ],
    ground: '#d8c4a0',
    rock: '#6a5058',
    grow: [
      (s) =>
        part(s, 'M-26 0L-20 -96H20L26 0Z', '#f0e0c0') +
        part(s, 'M-34 -96V-134H-18V-120H-8V-134H8V-120H18V-134H34V-96Z', '#f0e0c0') +
        part(s, roundRect(-40, -14, 80, 16, 5), '#f0e0c0'),
      (s) => group(pawn('#5a4450')(s), { y: -80, scale: 1.7 }),
    ],
    logo: { material: 'stone', colour: '#f0dcb4', gem: '#c83c3c', side: '#3c2a30', surface: { grain: 0.15 } },
  },
  comic_pop: {
    walls: {
      material: 'plastic',
      colour: '#ffe11f',
      joint: 'solid',
      gap: '#1a1a2c',
      surface: { bevel: 3, height: 0.5 },
      over: dots('#ff8a1e'),
    },
    beams: {
      material: 'plastic',
      colour: '#2ab8f0',
      joint: 'solid',
      surface: { bevel: 3, height: 0.5 },
      over: dots('#1c6ad8'),
    },
    trim: '#ff3c4c',
    field: '#1a1a3c',
    accent: '#ffe11f',
    edge: '#14142a',
    rim: 'spikes',
    sign: zap,
    charm: boltSign,
    sky: ['#2ab8f0', '#7ae0ff', '#ffffff'],
    light: '#ffffff',
    land: [
      ['towers', '#2a6ae0'],
      ['towers', '#1c3ca8'],
      ['clouds', '#ffffff'],
    ],
    ground: '#ffe11f',
    rock: '#ff5a4c',
    // The centre at x = 960 is the middle of a picture 1920 wide. From there the upper corners are
    // about 1143 away, so a reach of 1300 goes past them. At an opacity of 0.6 the sky still shows
    // through the yellow.
    scenery: (s) => rays(s, 960, 620, 1300, '#ffe11f', { count: 18, opacity: 0.6 }),
    grow: [
      (s) =>
        [
          [0, 60, 130],
          [-46, 40, 90],
          [44, 40, 104],
        ]
          .map(
            ([x, w, h], i) =>
              part(s, roundRect(x - w / 2, -h, w, h, 2), ['#ff5a6a', '#2ab8f0', '#a86af0'][i]) +
              path(
                [0, 1, 2]
                  .map(
                    (k) =>
                      roundRect(x - 12, -h + 12 + k * 24, 9, 13, 0) +
                      roundRect(x + 4, -h + 12 + k * 24, 9, 13, 0),
                  )
                  .join(''),
                '#fff4a0',
              ),
          )
          .join(''),
    ],
    logo: { colour: '#ff3c4c', gem: '#ffe11f', side: '#14142a' },
  },
  origami: {
    walls: { colour: '#e88a9c', second: '#fff0f0', joint: 'facets' },
    trim: '#ffffff',
    field: '#3c1c38',
    accent: '#ff9ab0',
    edge: '#5c2c48',
    rim: 'spikes',
    sign: crane,
    charm: paperBoat('#5ab4e8'),
    // The threads alternate between the left and the right of the strip, so neighbouring cranes at
    // different heights don't crowd each other. The crane is the same drawing as the sign, shrunk
    // to 0.3: what is 200 wide there becomes 60 here. Each hangs 16 below its thread's end and is
    // turned 6 degrees further than the one before, from 0 to 18.
    hang: (s) =>
      [
        [28, 140],
        [68, 250],
        [30, 360],
        [66, 460],
      ]
        .map(
          ([x, y], i) =>
            path(`M${x} 0V${y}`, 'none', { stroke: '#ffffff', width: 2.5 }) +
            group(crane(s), { x, y: y + 16, scale: 0.3, turn: i * 6 }),
        )
        .join(''),
    sky: ['#8ac4e8', '#d0e8f4', '#fff0e8'],
    land: [
      ['peaks', '#b4c8e8'],
      ['peaks', '#f0b8c0'],
      ['peaks', '#8ac4b0'],
    ],
    ground: '#f4e4d8',
    rock: '#c88a9c',
    grow: [
      (s) =>
        [0, 1, 2]
          .map(
            (i) =>
              part(
                s,
                polygon([
                  [-60 + i * 12, -i * 44],
                  [0, -70 - i * 46],
                  [0, -i * 44],
                ]),
                '#7ad0a8',
              ) +
              part(
                s,
                polygon([
                  [60 - i * 12, -i * 44],
                  [0, -70 - i * 46],
                  [0, -i * 44],
                ]),
                '#3c9a78',
              ),
          )
          .join(''),
      (s) =>
        part(
          s,
          polygon([
            [0, 0],
            [-40, -50],
            [0, -110],
          ]),
          '#ffc86a',
        ) +
        part(
          s,
          polygon([
            [0, 0],
            [40, -50],
            [0, -110],
          ]),
          '#f0943c',
        ),
    ],
    logo: { material: 'paper', colour: '#ff8aa4', gem: '#5ab4e8', side: '#8a3c5c' },
  },
  racing_circuit: {
    walls: {
      material: 'plastic',
      colour: '#e8303c',
      second: '#f8f8fc',
      joint: 'planks',
      length: 0.8,
      gap: '#1c1e28',
      surface: { bevel: 7 },
    },
    beams: {
      material: 'plastic',
      colour: '#f8f8fc',
      second: '#1c1e28',
      joint: 'checks',
      surface: { bevel: 3 },
    },
    trim: '#ffc41f',
    field: '#14161f',
    accent: '#ff4a3c',
    rim: 'steps',
    sign: flags,
    charm: tire,
    // The housing spans y = 60 to 430 and must be drawn before the lamps. Their centres step by 72
    // from 100 to 388, so the last one, with radius 23, ends at 411 and still fits. A sixth would
    // be centred at 460, outside the housing, which would have to grow with the list.
    hang: (s) =>
      part(s, roundRect(18, 60, 60, 370, 16), '#24262f') +
      ['#e8303c', '#e8303c', '#e8303c', '#ffc41f', '#3ad85a']
        .map((colour, i) =>
          path(circle(48, 100 + i * 72, 23), ball(s, colour), { stroke: '#0c0d12', width: 4 }),
        )
        .join(''),
    sky: ['#2a7ad0', '#8ac8f0', '#ffe8c8'],
    land: [
      ['hills', '#7ab07a'],
      ['pines', '#8a94a8'],
      ['hills', '#4a9a4c'],
    ],
    ground: '#5ab04c',
    rock: '#6a6c78',
    // The road overshoots the picture by 20 on both sides, so its ends stay hidden. The dashed
    // line follows the middle between its two edges: 980 between 900 and 1060 at the left, 885
    // between 830 and 940 at the centre, 830 between 760 and 900 at the right. Move all three
    // curves together. The dashes are put in by replacing the first '/>' of the markup; if path
    // ever closed its tag differently, nothing would be replaced and the line would turn solid.
    scenery: () =>
      path('M-20 900Q500 700 960 830T1940 760V900Q1400 960 960 940T-20 1060Z', '#4a4c58') +
      path('M-20 980Q500 790 960 885T1940 830', 'none', {
        stroke: '#ffffff',
        width: 9,
        opacity: 0.8,
      }).replace('/>', ' stroke-dasharray="60 44"/>'),
    grow: [
      (_s) =>
        wire('M0 0V-140', '#c8d0dc', 8) +
        Array.from({ length: 12 }, (_, i) =>
          path(
            roundRect(2 + (i % 4) * 20, -140 + Math.floor(i / 4) * 20, 20, 20, 0),
            (i + Math.floor(i / 4)) % 2 ? '#f8f8fc' : '#1c1e28',
          ),
        ).join(''),
      (s) => [0, 1, 2].map((i) => group(tire(s), { y: -26 - i * 44, scale: [1, 0.56] })).join(''),
    ],
    logo: { colour: '#ff3c34', gem: '#ffc41f', side: '#1c1e28' },
  },
  retro_arcade: {
    walls: {
      material: 'plastic',
      colour: '#5a2cd0',
      second: '#2c8af0',
      joint: 'checks',
      gap: '#14082c',
      surface: { bevel: 4 },
    },
    trim: '#ffe11f',
    field: '#0c0a24',
    accent: '#ff4a94',
    edge: '#0a061c',
    rim: 'pixels',
    sign: cabinet,
    charm: pixelHeart('#ff3c5a'),
    // Each figure is a list of filled cells as column and row, six by six; the two cells left out
    // of the third row are its eyes. Cells are 11 apart but 11.4 wide, so they overlap slightly
    // and leave no seams. A figure covers x = 15 to 81.4 and is 66.4 high, well within the step of
    // 120 to the next. All its cells are joined into a single path.
    hang: () =>
      (
        [
          ['#3af0a0', 60],
          ['#ffe11f', 180],
          ['#ff4a94', 300],
          ['#3ac8ff', 420],
        ] satisfies [string, number][]
      )
        .map(([colour, y]) =>
          path(
            [
              [1, 0],
              [4, 0],
              [0, 1],
              [1, 1],
              [2, 1],
              [3, 1],
              [4, 1],
              [5, 1],
              [0, 2],
              [2, 2],
              [3, 2],
              [5, 2],
              [0, 3],
              [1, 3],
              [2, 3],
              [3, 3],
              [4, 3],
              [5, 3],
              [1, 4],
              [4, 4],
              [0, 5],
              [5, 5],
            ]
              .map(([x, dy]) => roundRect(15 + x * 11, y + dy * 11, 11.4, 11.4, 0))
              .join(''),
            colour,
            { stroke: '#0a061c', width: 1 },
          ),
        )
        .join(''),
    sky: ['#0a0624', '#2c1470', '#a82c9c'],
    light: '#ff8ad0',
    land: [
      ['towers', '#3a1c84'],
      ['towers', '#24105c'],
    ],
    ground: '#3ac8a0',
    rock: '#4a2c94',
    // Unlike pawn or paperStar, grid returns the finished markup and not a function that still
    // wants the sheet, so it is wrapped here and called anew for each scene.
    scenery: () => grid('#ff4ac8'),
    grow: [
      (s) =>
        path(
          [
            [2, 0],
            [1, 1],
            [2, 1],
            [3, 1],
            [0, 2],
            [1, 2],
            [2, 2],
            [3, 2],
            [4, 2],
            [1, 3],
            [2, 3],
            [3, 3],
            [0, 4],
            [1, 4],
            [2, 4],
            [3, 4],
            [4, 4],
            [2, 5],
          ]
            .map(([x, y]) => roundRect(-50 + x * 20, -126 + y * 21, 20.5, 21.5, 0))
            .join(''),
          lit(s, '#3ad86a'),
          { stroke: '#0c4a24', width: 2 },
        ),
    ],
    dust: '#ffa8f0',
    logo: { colour: '#ff4ab0', gem: '#3af0a0', side: '#2c1080' },
  },
  sports: {
    walls: {
      material: 'wood',
      colour: '#e0a860',
      joint: 'boards',
      gap: '#6a4018',
      surface: { grain: 0.3, shine: 0.25 },
    },
    beams: {
      material: 'plastic',
      colour: '#2a7a3c',
      joint: 'solid',
      // A white line along the middle of a beam, from end to end. It takes a tenth of the height
      // but never less than 4: a beam 60 high gets 6, one 30 high gets 4 instead of 3. It runs
      // only horizontally, which suits beams but would cut across a pillar.
      over: (_, { x, y, w, h }) =>
        path(`M${x} ${y + h * 0.5}H${x + w}`, 'none', {
          stroke: '#ffffff',
          width: Math.max(4, h * 0.1),
          opacity: 0.9,
        }),
    },
    trim: '#ffffff',
    field: '#0f2a1c',
    accent: '#ffb42c',
    rim: 'steps',
    sign: trophy,
    charm: basketball,
    // The net is one path of separate strokes, narrowing from 68 wide at y = 60 to 36 at y = 220.
    // The ring comes after it and reaches down to 62, so it hides the net's upper ends; in the
    // other order they would lie on top of the metal. The ball hangs clear below, around y = 300.
    hang: (s) =>
      path(
        'M14 60H82L66 220H30ZM22 60L44 220M40 60L58 220M58 60L34 220M74 60L50 220M16 100H80M20 140H76M24 180H72',
        'none',
        { stroke: '#ffffff', width: 4 },
      ) +
      metal(s, roundRect(4, 44, 88, 18, 8), { colour: '#f0602c', bevel: 6 }) +
      group(basketball(s), { x: 48, y: 300, scale: 0.8 }),
    sky: ['#2a8ad8', '#8ad0f0', '#f4f8ff'],
    land: [
      ['pines', '#8aa4c0'],
      ['hills', '#4aa84c'],
    ],
    ground: '#5ac04c',
    rock: '#a87a4c',
    grow: [
      (s) =>
        wire('M0 0V-130', '#a8b4c4', 9) +
        part(s, roundRect(-46, -170, 92, 56, 6), '#e8eef8') +
        path(
          [0, 1, 2, 3, 4, 5, 6, 7]
            .map((i) => circle(-34 + (i % 4) * 23, -156 + Math.floor(i / 4) * 26, 8))
            .join(''),
          '#fff4b0',
          { stroke: '#8a94a4', width: 3 },
        ),
      (s) => group(basketball(s), { y: -44 }),
    ],
    logo: { material: 'metal', colour: '#ffc42c', gem: '#ff7a2c', side: '#1c5a34' },
  },
  toybox: {
    walls: {
      material: 'wood',
      colour: '#f0645a',
      second: '#4ab0e0',
      joint: 'planks',
      length: 0.75,
      gap: '#5a3a24',
      surface: { grain: 0.2, bevel: 9, shine: 0.25 },
    },
    trim: '#ffd23c',
    field: '#2c1f4c',
    accent: '#ffc83c',
    rim: 'knobs',
    sign: teddy,
    charm: block('Q', '#4ab0e0'),
    // The only hang in this table that uses the seed: readable gets it along with the placement,
    // where the other drawings hand theirs to group. The blocks are 100 apart and sway by turns,
    // the even ones at x = 44 turned by -5, the odd ones at x = 52 turned by 5.
    hang: (s, seed) =>
      (
        [
          ['A', '#e8505c', 90],
          ['B', '#3ab86a', 190],
          ['C', '#f0a02c', 290],
          ['D', '#8a5ae0', 390],
        ] satisfies [string, string, number][]
      )
        .map(([letter, colour, y], i) =>
          readable(block(String(letter), colour)(s), seed, {
            x: 48 + (i % 2 ? 4 : -4),
            y: y,
            scale: 0.92,
            turn: i % 2 ? 5 : -5,
          }),
        )
        .join(''),
    sky: ['#8ac8f0', '#d0e8f4', '#fff0d8'],
    land: [
      ['shelves', '#b8d0e4'],
      ['shelves', '#f0b8a0'],
      ['hills', '#f4d890'],
    ],
    ground: '#f0c890',
    rock: '#b07a54',
    grow: [
      (s) =>
        (
          [
            ['#e8505c', 60],
            ['#ffd23c', 50],
            ['#3ab86a', 40],
            ['#4ab0e0', 30],
          ] satisfies [string, number][]
        )
          .map(([colour, w], i) =>
            part(s, roundRect(-Number(w), -30 - i * 30, Number(w) * 2, 28, 13), colour),
          )
          .join('') + path(circle(0, -132, 15), ball(s, '#e8505c')),
      (s) =>
        part(s, roundRect(-56, -70, 70, 52, 8), '#4ab0e0') +
        part(s, roundRect(10, -104, 46, 86, 6), '#e8505c') +
        part(s, roundRect(-46, -100, 20, 34, 4), '#ffd23c') +
        [-34, 4, 40].map((x) => path(circle(x, -14, 16), ball(s, '#3c3c4c'))).join(''),
    ],
    logo: { material: 'wood', colour: '#ffb43c', gem: '#e8505c', side: '#3a5aa8', surface: { grain: 0.15 } },
  },
};
