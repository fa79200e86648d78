/** Packs of buildings, machines and lights. */
import { METALS } from '../../materials';
import { chain } from '../../motifs';
import { circle, polygon, roundRect } from '../../shapes';
import { group, path } from '../../svg';
import { drop, fringe, lantern } from '../dressing';
import { ball, lit, type Pack, part, wire } from '../pack';
import { gauge, planet, tower, wheel } from '../props';
import { inlay } from '../signs/materials';
import {
  atom,
  bat,
  chip,
  cityLights,
  diode,
  egg,
  eye,
  fan,
  flask,
  gothicWindow,
  hat,
  hazard,
  hazardStripes,
  helmet,
  key,
  neonSign,
  neonTriangle,
  nut,
  pan,
  pumpkin,
  quatrefoil,
  tomato,
  traces,
  tube,
} from '../signs/places';
import { bubble } from '../themes/ocean';

/**
 * Supplies the look of each world pack as one record: plain settings such as colours, joints and
 * land layers sit beside functions that draw. Those functions build SVG markup as strings and join
 * them with +, so whatever is joined later paints over what came before. They are stored rather
 * than called, apart from the inlay helpers, which build their overlay functions as the module
 * loads. Small motifs are drawn around the origin, which lets a group move, turn and scale the
 * same drawing as a charm or a growth. Growths stand on y = 0 and rise towards negative y, while
 * hangings run downwards from the top.
 */
export const places: Record<string, Pack> = {
  alien_biomech: {
    walls: { colour: '#5c4470', joint: 'trunk', surface: { shine: 0.5, gloss: 20, bevel: 13 } },
    beams: { material: 'slime', colour: '#6a4e80', joint: 'scales', gap: '#1c0c24' },
    trim: '#a8f04a',
    field: '#150c1e',
    accent: '#a8ff4a',
    rim: 'spikes',
    sign: eye,
    charm: egg,
    // The box leaves a margin on the left and spans x 8 to 88, so its middle is x = 48, the axis
    // that other hangings here are balanced on. The caller's seed is handed on to the fringe
    // instead of a number being picked here, so any variation stays under the caller's control.
    hang: (s, seed) => fringe(s, { x: 8, y: 0, w: 80 }, drop('#9af03c'), { step: 26, length: 360, seed }),
    sky: ['#10081c', '#2c3a34', '#8ac84a'],
    light: '#c0ff5a',
    land: [
      ['arches', '#2c1c3c'],
      ['spikes', '#3f2c54'],
      ['spikes', '#24142f'],
    ],
    ground: '#5a7a34',
    rock: '#4a3858',
    grow: [
      (s) =>
        group(
          part(s, 'M-30 0Q-20 -70 -40 -130Q0 -180 50 -150Q20 -130 24 -80Q28 -30 34 0Z', '#6a4a84') +
            path(circle(4, -120, 18), ball(s, '#b8ff4a')),
        ),
      (s) => group(egg(s), { y: -60, scale: 1.4 }),
    ],
    dust: '#c0ff6a',
    logo: { material: 'slime', colour: '#a888d0', gem: '#a8f03c', side: '#2c1440' },
  },
  art_deco: {
    walls: {
      material: 'stone',
      colour: '#1f3a42',
      joint: 'solid',
      surface: { grain: 0.08, shine: 0.4, gloss: 18, mottle: 0.18 },
      over: inlay(
        (_s) =>
          path('M-36 34L0 -2L36 34M-36 14L0 -22L36 14M-36 -6L0 -42L36 -6', 'none', {
            stroke: '#e8bc5a',
            width: 6,
          }),
        0.95,
      ),
    },
    trim: '#f0c864',
    field: '#0c1a20',
    accent: '#f0c864',
    edge: '#080f14',
    rim: 'steps',
    sign: fan,
    // Two lozenges share one centre, and the order makes the frame: the gold one, 60 by 92, goes
    // down first and the teal one, 32 by 52, covers its middle. What stays visible is a gold
    // border, 14 units across at the side points and 20 at the top and bottom ones. Swapping the
    // two parts would hide the teal completely.
    charm: (s) =>
      part(
        s,
        polygon([
          [0, -46],
          [30, 0],
          [0, 46],
          [-30, 0],
        ]),
        '#e8bc5a',
      ) +
      part(
        s,
        polygon([
          [0, -26],
          [16, 0],
          [0, 26],
          [-16, 0],
        ]),
        '#0f6a6c',
      ),
    sky: ['#0a1a28', '#1c4a54', '#e0b46a'],
    land: [
      ['towers', '#3a6468'],
      ['towers', '#1f444c'],
      ['towers', '#10282f'],
    ],
    ground: '#c8a04c',
    rock: '#2c4c54',
    // City lights go down first, so the four beams shine over them. Each beam is a trapezoid
    // standing on its own origin, 24 wide at the base and 180 wide 900 units up. Moving it to y =
    // 900 puts the narrow end low in the scene, and an unturned beam would reach y = 0. The signs
    // of the turns alternate, so the beams at 300 and 620 tilt opposite ways, as do those at 1360
    // and 1560. The third value of a gradient stop is its opacity, which runs from 0 to 0.5 along
    // the beam.
    scenery: (s) =>
      cityLights('#ffd88a') +
      [
        [300, 18],
        [620, -14],
        [1360, 12],
        [1560, -16],
      ]
        .map(([x, turn]) =>
          group(
            path(
              polygon([
                [-12, 0],
                [12, 0],
                [90, -900],
                [-90, -900],
              ]),
              s.linear(
                [
                  [0, '#fff0c0', 0],
                  [1, '#fff0c0', 0.5],
                ],
                { angle: 90 },
              ),
            ),
            { x, y: 900, turn },
          ),
        )
        .join(''),
    grow: [
      (s) =>
        [
          [60, 0, 90],
          [44, -90, 50],
          [28, -140, 34],
        ]
          .map(([w, y, h]) => part(s, roundRect(-w / 2, y - h, w, h, 2), '#2c5a62'))
          .join('') +
        part(
          s,
          polygon([
            [-8, -174],
            [0, -200],
            [8, -174],
          ]),
          '#e8bc5a',
        ),
    ],
    logo: { material: 'metal', colour: '#e8bc5a', gem: '#12a09c', side: '#10303a' },
  },
  gothic: {
    walls: {
      material: 'stone',
      colour: '#6a6480',
      second: '#585270',
      joint: 'blocks',
      gap: '#14101f',
      surface: { bevel: 9 },
    },
    trim: '#a83a4c',
    field: '#150f20',
    accent: '#e04a64',
    rim: 'spikes',
    sign: gothicWindow,
    charm: quatrefoil,
    sky: ['#0f0c20', '#3c2a54', '#a86a7c'],
    light: '#e8c8ff',
    land: [
      ['arches', '#2c2440'],
      ['spires', '#3a3050'],
      ['spikes', '#1f1830'],
    ],
    ground: '#5c5670',
    rock: '#4a4458',
    grow: [
      (s) => tower(s, 200, { wall: '#7a7490', roof: '#3a2c54', window: '#ffce6a', width: 0.22 }),
      (s) => lantern(s, 0, -150, 50, { iron: '#1c1828', cord: 0 }) + wire('M0 0V-100', '#3a3448', 8),
    ],
    logo: { material: 'stone', colour: '#b0a8c8', gem: '#e8384c', side: '#2c2440' },
  },
  haunted: {
    walls: { material: 'wood', colour: '#5a4a6c', second: '#48405c', joint: 'boards', gap: '#120c1c' },
    trim: '#ff9a2e',
    field: '#160e24',
    accent: '#ff8a1e',
    rim: 'spikes',
    sign: pumpkin,
    charm: bat,
    // Each row holds three points: the corner a web hangs from, the far end of its sagging top
    // thread, and the end of its long side strand. The other threads are worked out from these.
    // For the first row the sag bends through control point (48, 44), the side strand drops to (8,
    // 100), and a diagonal ends at (48, 80), which is halfway across and 0.8 of the way down.
    // Changing one number therefore moves several threads together. The strokes use flat colour,
    // so no style argument is taken.
    hang: () =>
      [
        [8, 10, 88, 10, 8, 100],
        [88, 10, 8, 10, 88, 70],
      ]
        .map(([a, b, c, d, e, f]) =>
          path(
            `M${a} ${b}Q${(a + c) / 2} ${b + 34} ${c} ${d}M${a} ${b}L${e} ${f}M${a} ${b}L${(c + e) / 2} ${f * 0.8}M${a} ${b + 34}Q${(a + c) / 2 - 12} ${b + 50} ${(a + c) / 2} ${d + 20}`,
            'none',
            { stroke: '#d8d0e8', width: 2.5, opacity: 0.7 },
          ),
        )
        .join(''),
    sky: ['#120a2c', '#3c1f5c', '#e0703c'],
    light: '#ffc87a',
    land: [
      ['trunks', '#3c2454'],
      ['spires', '#281a3c'],
      ['trunks', '#1a102a'],
    ],
    ground: '#5a4a6a',
    rock: '#403450',
    // The moon has to come first, because two of the bats are meant to show against it. It is
    // centred on (470, 260) with radius 120, so the bat at (420, 240) lies well inside the disc,
    // the one at (560, 340) is centred almost on its edge, and the third flies far off at x =
    // 1400. They reuse the bat that also serves as the charm, enlarged by 1.2 to 1.8.
    scenery: (s) =>
      path(circle(470, 260, 120), ball(s, '#ffe9b0')) +
      [
        [420, 240, 1.6],
        [560, 340, 1.2],
        [1400, 240, 1.8],
      ]
        .map(([x, y, scale]) => group(bat(s), { x, y, scale }))
        .join(''),
    grow: [
      (s) =>
        part(s, 'M-50 0V-90L-60 -94L-8 -150L-4 -176L10 -150L60 -90L50 -88V0Z', '#4a3c64') +
        part(s, roundRect(-12, -42, 24, 42, 10), '#1c1028') +
        path(roundRect(-36, -78, 18, 22, 2) + roundRect(18, -78, 18, 22, 2), '#ffc84a'),
      (s) =>
        part(s, 'M-34 0V-60Q-34 -96 0 -96Q34 -96 34 -60V0Z', '#8a84a0') +
        wire('M0 -74V-34M-14 -58H14', '#4a4460', 5),
    ],
    dust: '#ffb45a',
    logo: { material: 'wood', colour: '#ff9a3c', gem: '#8a4af0', side: '#3c1c54' },
  },
  industrial: {
    walls: {
      material: 'metal',
      colour: '#6a7484',
      joint: 'plates',
      gap: '#14161c',
      surface: { mottle: 0.2 },
    },
    beams: hazardStripes,
    trim: '#ffc41f',
    field: '#171a20',
    accent: '#ffc41f',
    rim: 'steps',
    sign: hazard,
    charm: nut,
    // Repeating the x value for both ends keeps a chain vertical. Both start at y = 20 and sit 18
    // units either side of x = 48, but they end at 500 and 380, so the pair looks uneven. Moving a
    // chain sideways means changing both of its x values, or it will slant.
    hang: (s) => chain(s, 30, 20, 30, 500, 22, METALS.iron) + chain(s, 66, 20, 66, 380, 22, METALS.iron),
    sky: ['#3a4a5c', '#8a94a0', '#f4c88a'],
    land: [
      ['towers', '#8a8c94'],
      ['towers', '#5a6070'],
      ['towers', '#343a48'],
    ],
    ground: '#8a8478',
    rock: '#5a5c68',
    grow: [
      (s) =>
        wire('M0 0V-170H-90M0 -170L40 -130H0M-76 -170V-110', '#f0a81c', 11) +
        part(s, roundRect(-92, -110, 32, 28, 4), '#5a6474'),
      (s) =>
        [0, 36]
          .map((x) =>
            part(
              s,
              polygon([
                [x - 14, 0],
                [x - 10, -140 + x],
                [x + 10, -140 + x],
                [x + 14, 0],
              ]),
              '#a85a44',
            ),
          )
          .join(''),
    ],
    logo: { material: 'metal', colour: '#ffc02c', gem: '#3aa8f0', side: '#2c2e38' },
  },
  kitchen: {
    walls: { material: 'wood', colour: '#d8a468', joint: 'planks', gap: '#5a3418' },
    beams: {
      material: 'plastic',
      colour: '#f8f4ec',
      second: '#e8564a',
      joint: 'checks',
      gap: '#c8b8a0',
      surface: { bevel: 4 },
    },
    trim: '#f4f4ec',
    field: '#2c1a14',
    accent: '#ff7a4a',
    rim: 'knobs',
    sign: pan,
    charm: tomato,
    // Each row gives a ladle's x, a drop and a colour. The handle runs from y = 20 to the drop
    // plus 110, and the bowl, an ellipse 28 high from its centre, sits at the drop plus 130. With
    // a drop of 120 the handle ends at 230 while the bowl begins at 222, so the bowl, painted
    // later, covers the join. The satisfies clause makes the compiler read each row as a fixed
    // tuple; without it x and y would be typed as string or number and the sums would not compile.
    hang: (s) =>
      (
        [
          [24, 120, '#c8d0dc'],
          [70, 60, '#c8d0dc'],
        ] satisfies [number, number, string][]
      )
        .map(
          ([x, y, colour]) =>
            wire(`M${x} 20V${y + 110}`, colour, 7) +
            path(circle(x, y + 130, 20, 28), lit(s, colour), {
              stroke: '#3c4454',
              width: 4,
            }),
        )
        .join(''),
    sky: ['#f0d8a8', '#f8e8cc', '#fff8e8'],
    land: [
      ['shelves', '#e0b888'],
      ['shelves', '#c89060'],
    ],
    ground: '#f0c890',
    rock: '#b07a4c',
    grow: [
      (s) =>
        part(s, roundRect(-48, -80, 96, 80, 10), '#e85a4a') +
        part(s, roundRect(-56, -92, 112, 16, 7), '#f4f0e8') +
        part(s, circle(0, -100, 10), '#3a3c44'),
      (s) => part(s, 'M-30 0V-90Q-30 -104 -16 -108V-136H16V-108Q30 -104 30 -90V0Z', '#5aa84a'),
    ],
    dust: '#fff0d0',
    logo: { colour: '#ff6a4a', gem: '#ffc41f', side: '#8a2418' },
  },
  laboratory: {
    walls: { colour: '#9cc8d8', second: '#d8eef4', joint: 'tubes', gap: '#e8f4f8' },
    trim: '#3ad87a',
    field: '#0c2630',
    accent: '#3af08a',
    edge: '#173a48',
    sign: flask,
    charm: atom,
    // The glass spans x 26 to 70 and y 40 to 460, with a corner radius of half its width, which
    // gives it round ends. The liquid is inset by 6 at the sides and the bottom, and is painted
    // over the half-clear glass, with the bubbles last. To alter the level, change the liquid's y
    // and height together so that they still add up to 454. Bubbles must stay inside x 32 to 64
    // and below the surface at y = 200; the widest, at x = 42 with radius 8, reaches x = 34.
    hang: (s) =>
      path(
        roundRect(26, 40, 44, 420, 22),
        s.linear(
          [
            [0, '#ffffff', 0.8],
            [0.3, '#c8f4ff', 0.35],
            [1, '#8ad0e8', 0.6],
          ],
          { angle: 0 },
        ),
        { stroke: '#3c6a7c', width: 4 },
      ) +
      path(roundRect(32, 200, 32, 254, 16), lit(s, '#3ad87a', 0)) +
      [
        [44, 240, 7],
        [52, 300, 5],
        [42, 360, 8],
        [54, 410, 5],
      ]
        .map(([x, y, r]) => bubble(s, x, y, r))
        .join(''),
    sky: ['#b8e0ec', '#e0f4f8', '#ffffff'],
    land: [
      ['shelves', '#a8ccd8'],
      ['shelves', '#7ab0c0'],
      ['shelves', '#5a98ac'],
    ],
    ground: '#c8e8f0',
    rock: '#7a98a8',
    grow: [
      (s) => group(flask(s), { y: -60, scale: 0.62 }),
      (s) =>
        part(s, 'M-18 0Q-24 -4 -22 -20V-140H22V-20Q24 -4 18 0Z', '#d8f0f8') +
        part(s, 'M-18 0Q-24 -4 -22 -20V-80H22V-20Q24 -4 18 0Z', '#ff6a9a'),
    ],
    logo: { colour: '#5ad8e8', gem: '#3ad87a', side: '#1c5a74' },
  },
  space_station: {
    walls: {
      material: 'metal',
      colour: '#a8b4c8',
      second: '#8c9ab0',
      joint: 'plates',
      gap: '#1c2438',
      surface: { shine: 0.3 },
      over: inlay(
        (_s, i) =>
          i % 2 ? path(roundRect(-8, -30, 16, 60, 8), '#5ad8ff', { stroke: '#1c3a5c', width: 5 }) : '',
        1.2,
      ),
    },
    trim: '#5ad8ff',
    field: '#0b1428',
    accent: '#5ad8ff',
    rim: 'steps',
    sign: helmet,
    // Both solar wings are a single bar, 92 wide, that passes behind the body. Painting the ball
    // last hides the middle of the bar and most of the two inner cell lines at x = -15 and 15, so
    // the wings need no separate joints. If the ball shrinks, those lines will show more and may
    // need moving outwards.
    charm: (s) =>
      part(s, roundRect(-46, -13, 92, 26, 3), '#3a6ae0') +
      path('M-30 -13V13M-15 -13V13M15 -13V13M30 -13V13M-46 0H46', 'none', { stroke: '#c8dcff', width: 2.5 }) +
      path(circle(0, 0, 17), ball(s, '#e8eef8'), { stroke: '#4a5a7a', width: 4 }),
    sky: ['#03060f', '#0c1c3c', '#2c5a94'],
    light: '#9cd0ff',
    land: [
      ['towers', '#3c4c6c'],
      ['towers', '#1c2840'],
    ],
    ground: '#8a98b0',
    rock: '#5a6880',
    // The planet is drawn about its own origin and then moved, so its size and its place can be
    // changed separately. With a radius of 150 at (440, 300), the body without its ring covers x
    // 290 to 590 and y 150 to 450.
    scenery: (s) => group(planet(s, 150, { colour: '#3a8ce0', ringColour: '#d8e8ff' }), { x: 440, y: 300 }),
    grow: [
      (s) =>
        wire('M0 0V-100', '#a8b4c8', 10) +
        group(
          part(s, 'M-60 0A60 60 0 0 0 60 0Q0 20 -60 0Z', '#e8eef8') +
            wire('M0 6V-34', '#a8b4c8', 5) +
            path(circle(0, -38, 8), '#ff5a5a'),
          { y: -124, turn: 24 },
        ),
      (s) =>
        part(s, 'M-56 0A56 56 0 0 1 56 0Z', '#d8e2f0') +
        path(roundRect(-12, -34, 24, 34, 10), '#5ad8ff', { stroke: '#3c4c6c', width: 4 }),
    ],
    logo: { material: 'metal', colour: '#d8e4f4', gem: '#3ac8ff', side: '#2a4474' },
  },
  electronic_circuit: {
    walls: {
      material: 'plastic',
      colour: '#0f7a50',
      joint: 'solid',
      gap: '#04281a',
      surface: { bevel: 4, shine: 0.2 },
      over: traces,
    },
    trim: '#e8d08a',
    field: '#061f18',
    accent: '#3af0a0',
    rim: 'pixels',
    sign: chip,
    charm: diode,
    sky: ['#02140e', '#0a4a34', '#2ac884'],
    light: '#9affd0',
    land: [
      ['towers', '#0c5a40'],
      ['towers', '#084030'],
      ['towers', '#052a20'],
    ],
    ground: '#1c9a68',
    rock: '#0c5a44',
    // The arrow delays the call until the scene is drawn and drops the style argument, since a
    // fixed colour is enough. That colour matches this pack's dust, so change the two together to
    // keep them alike.
    scenery: () => cityLights('#7affc0'),
    grow: [
      (s) =>
        part(s, roundRect(-30, -120, 60, 110, 10), '#3a5ac8') +
        path('M12 -118V-14', 'none', { stroke: '#e8eef8', width: 12 }) +
        part(s, circle(0, -118, 30, 10), '#c8d4e4'),
      (s) => group(diode(s), { y: -70, scale: 1.5 }),
    ],
    dust: '#7affc0',
    logo: { colour: '#2ad890', gem: '#ff4a5a', side: '#06402c' },
  },
  steampunk: {
    walls: { material: 'wood', colour: '#6a4230', second: '#5a3626', joint: 'planks', gap: '#1c0e08' },
    beams: { colour: '#c8943c', second: '#b8643a', joint: 'tubes', gap: '#e0b45a' },
    trim: '#e0ac4a',
    field: '#1f1512',
    accent: '#3ad0c0',
    rim: 'knobs',
    medals: true,
    sign: hat,
    charm: key,
    // These parts are placed by absolute numbers and do not follow one another. The gauge, of size
    // 40 at y = 130, ends near 170, just above the pipe's start at 176. The pipe falls to 290,
    // steps left to x = 20 and stops at 430, a little above the wheel, whose size of 44 about y =
    // 490 puts its top near 446. Moving the gauge or the wheel means editing the pipe as well.
    hang: (s) =>
      group(gauge(s, 40, { needle: -40 }), { x: 48, y: 130 }) +
      wire('M48 176V290M48 290H20V430', '#c8783c', 14) +
      group(wheel(s, 44, { teeth: 10 }), { x: 50, y: 490 }),
    sky: ['#5a7a84', '#c0a888', '#ffdca0'],
    land: [
      ['clouds', '#d8bc98'],
      ['towers', '#9a7458'],
      ['towers', '#6a4a3a'],
    ],
    ground: '#b8885a',
    rock: '#7a5844',
    // The order hides the joints of the airship. The struts come first, then the gondola covers
    // their lower ends at y = 100, its top being at 96. The balloon follows and covers their upper
    // ends: at x = 60 its ellipse reaches down to about y = 69, past the strut tops at 60. The
    // gold bands end on the ellipse, so changing its 170 by 74 radii means moving their end points
    // too. The second ship repeats the whole drawing at 0.8, 272 wide instead of 340.
    scenery: (s) =>
      [
        [420, 260, 1],
        [1440, 330, 0.8],
      ]
        .map(([x, y, scale]) =>
          group(
            wire('M-60 60L-34 100M60 60L34 100', '#5a3a24', 4) +
              part(s, roundRect(-50, 96, 100, 30, 12), '#8a5a34') +
              path(circle(0, 0, 170, 74), ball(s, '#c8643c'), { stroke: '#3a1a0c', width: 5 }) +
              path('M-168 -10Q0 30 168 -10M-120 -52Q0 -20 120 -52M-120 52Q0 76 120 52', 'none', {
                stroke: '#ffd88a',
                width: 6,
              }),
            { x, y, scale },
          ),
        )
        .join(''),
    grow: [
      (s) => group(wheel(s, 66, { teeth: 12 }), { y: -56 }),
      (s) =>
        part(
          s,
          polygon([
            [-20, 0],
            [-14, -150],
            [14, -150],
            [20, 0],
          ]),
          '#a8643c',
        ) + part(s, roundRect(-22, -160, 44, 16, 4), '#e0ac4a'),
    ],
    logo: { material: 'metal', colour: '#d8a03c', gem: '#2ac0b0', side: '#4a2a1c' },
  },
  neon: {
    walls: {
      material: 'plastic',
      colour: '#2a1450',
      joint: 'solid',
      surface: { shine: 0.2 },
      // Lays two glowing tubes along the longer side of a wall box, at 0.3 and 0.68 of its
      // thickness m. A box 300 wide and 60 high gets horizontal tubes at y + 18 and y + 40.8, each
      // 4.2 wide. A box taller than it is wide gets vertical ones, and a square counts as
      // horizontal because the test is strict. The floor of 3 keeps tubes visible on walls thinner
      // than about 43 units, where 7 percent would fall below it.
      over: (_, { x, y, w, h }) => {
        const v = h > w;
        const m = Math.min(w, h);
        return (
          tube(
            v ? `M${x + m * 0.3} ${y}V${y + h}` : `M${x} ${y + m * 0.3}H${x + w}`,
            '#ff3ca8',
            Math.max(3, m * 0.07),
          ) +
          tube(
            v ? `M${x + m * 0.68} ${y}V${y + h}` : `M${x} ${y + m * 0.68}H${x + w}`,
            '#3af0ff',
            Math.max(3, m * 0.07),
          )
        );
      },
    },
    trim: '#ff5ac0',
    field: '#10062a',
    accent: '#ff3ca8',
    edge: '#08031a',
    sign: neonSign,
    charm: neonTriangle,
    sky: ['#0c0428', '#4a0f6a', '#ff4a9a'],
    light: '#ffb04a',
    land: [
      ['towers', '#3a0f60'],
      ['towers', '#24084a'],
      ['towers', '#150530'],
    ],
    ground: '#5a1f94',
    rock: '#301060',
    // The sun is sliced by painting bars over it, not by cutting its shape. The bars grow by 3
    // each time, from 8 to 17 high, while the gaps between them shrink from 28 to 23 to 18, which
    // gives the sunset stripes. They use the middle sky colour so that they read as openings, and
    // must follow it if the sky changes. They run from x 240 to 640, 10 past the sun on either
    // side, so no sliver of disc is left at the ends.
    scenery: (s) =>
      path(circle(440, 470, 190), s.linear(['#ffe14a', '#ff4a9a', '#a82ce0'], { angle: 90 })) +
      [520, 556, 590, 622].map((y, i) => path(roundRect(240, y, 400, 8 + i * 3, 0), '#4a0f6a')).join('') +
      cityLights('#3af0ff'),
    grow: [
      () =>
        tube(
          'M0 0Q4 -80 -14 -130M-14 -130Q-50 -150 -70 -120M-14 -130Q-40 -180 -72 -164M-14 -130Q0 -182 36 -176M-14 -130Q30 -150 52 -112',
          '#3af0ff',
          6,
        ),
      () => tube('M-34 0V-90H34V0M-34 -46H34', '#ffe14a', 5),
    ],
    dust: '#ff9ae0',
    logo: { colour: '#ff4ab4', gem: '#3af0ff', side: '#3a0f7a' },
  },
};
