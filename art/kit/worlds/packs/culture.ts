/*
 * Builds a lookup table of nine themed looks, each a record mixing plain data (colours, materials,
 * land layers) with drawing functions. The functions take the drawing context s and return SVG
 * markup as a string, joining the output of shared helpers with +, so whatever is concatenated
 * later paints over what came earlier. Factories such as note, splash, wildPalm and inlay run once
 * when the module loads, and their results are stored in the record, while the arrow functions do
 * nothing until a renderer calls them. The table keeps no mutable state of its own, so variation
 * comes only through arguments such as seed.
 */
import { wildFern, wildPalm } from '../../backdrops/plants';
import { flame, pine, treasure } from '../../motifs';
import { circle, polygon, roundRect, smooth, star } from '../../shapes';
import { group, path } from '../../svg';
import { flower, lantern } from '../dressing';
import { ball, type Pack, part, wire } from '../pack';
import { banner, beads, cactus, column, palm } from '../props';
import {
  anchor,
  ankh,
  bigTop,
  blossom,
  clapper,
  curtain,
  helm,
  horseshoe,
  keys,
  lyre,
  marigold,
  note,
  palette,
  paperCut,
  popcorn,
  scarab,
  sheriff,
  splash,
  strokes,
  sugarSkull,
  torii,
} from '../signs/culture';
import { inlay } from '../signs/materials';
import { wedges } from '../signs/nature';

/**
 * Keys are plain strings, so a misspelt theme name still compiles and yields undefined at run
 * time. Two coordinate habits run through the entries: hang pieces sit in a narrow strip centred
 * near x 48 and run downwards from about y 20, while the shapes drawn inline for grow stand on y 0
 * and rise into negative y. A new piece that ignores these would be misplaced beside its
 * neighbours.
 */
export const culture: Record<string, Pack> = {
  cinema: {
    walls: {
      material: 'plastic',
      colour: '#22242e',
      joint: 'solid',
      surface: { shine: 0.2 },
      // Punches two rows of rounded holes along the long edges of a wall piece, whichever way it
      // lies. All holes are joined into one path string, so the whole piece costs a single element
      // with a single fill.
      over: (_, { x, y, w, h }) => {
        // A square piece counts as horizontal, because the comparison is strict.
        const v = h > w;
        // From here l is the longer side and t the shorter, so the spacing below is worked out
        // once for both directions; only the roundRect calls need to know which axis is which.
        const [l, t] = v ? [h, w] : [w, h];
        // Aims at one hole per 0.34 of the thickness, rounded down to a whole number. A 400 by 100
        // piece gives 400 / 34 = 11.76, so 11 holes. Since l is at least t, any piece with
        // positive sides gets at least 2. The shorter side must be above zero, because it is the
        // divisor and the result becomes an array length.
        const n = Math.floor(l / (t * 0.34));
        // Dividing l by the rounded n stretches the pitch so the holes fill the length exactly.
        // Each hole covers the middle half of its pitch, from 0.25 to 0.75, which leaves equal
        // quarter gaps at both ends. For 400 by 100 the pitch is 36.4, the first hole starts at
        // 9.1 and is 18.2 long. Across the thickness the rows cover 9 to 25 and 75 to 91, so both
        // margins are 9.
        return path(
          Array.from({ length: n }, (__, i) =>
            [0.09, 0.75]
              .map((k) =>
                v
                  ? roundRect(x + t * k, y + ((i + 0.25) * l) / n, t * 0.16, (l / n) * 0.5, 3)
                  : roundRect(x + ((i + 0.25) * l) / n, y + t * k, (l / n) * 0.5, t * 0.16, 3),
              )
              .join(''),
          ).join(''),
          '#f0e8d8',
        );
      },
    },
    trim: '#e8b84a',
    field: '#1c0c14',
    accent: '#ff4a5a',
    medals: true,
    sign: clapper,
    charm: popcorn,
    // The star is drawn around 0,0 and handed to banner as ready markup; the group then moves
    // banner and star together, so they stay aligned if the position changes.
    hang: (s) =>
      group(banner(s, 80, 430, '#b81c34', path(star(0, 0, 5, 70, 30), '#ffd25a')), { x: 48, y: 40 }),
    sky: ['#1c0814', '#5a1428', '#c83c3c'],
    light: '#ffe8b0',
    land: [
      ['arches', '#5c1828'],
      ['hills', '#3c0f1c'],
    ],
    ground: '#8a2c3c',
    rock: '#4a2c38',
    // The wrapper exists to fix the colour, since curtain needs one besides s.
    scenery: (s) => curtain(s, '#c8203c'),
    grow: [
      (s) =>
        wire('M0 -60L-30 0M0 -60L30 0M0 -60V0', '#5a6070', 8) +
        part(s, roundRect(-44, -118, 76, 58, 8), '#3c4454') +
        part(s, circle(-24, -132, 24) + circle(18, -132, 20), '#5a6478') +
        part(
          s,
          polygon([
            [32, -100],
            [58, -112],
            [58, -66],
            [32, -78],
          ]),
          '#8a94a8',
        ),
      (s) => group(popcorn(s), { y: -66, scale: 1.4 }),
    ],
    dust: '#ffe0a0',
    logo: { material: 'metal', colour: '#f0b83c', gem: '#e8303c', side: '#6a1424' },
  },
  circus: {
    walls: { material: 'wood', colour: '#e8303c', second: '#fff0d8', joint: 'stripes', gap: '#5a0c18' },
    trim: '#ffc83c',
    field: '#2c0c1c',
    accent: '#ffc83c',
    rim: 'scallops',
    sign: bigTop,
    // Yellow appears twice, at the second and last places, so no two neighbours in the list match,
    // even when wrapping from the last colour to the first. Keep that in mind when reordering.
    charm: (s) => wedges(s, 44, ['#2a8cf0', '#ffd23c', '#e8303c', '#ffffff', '#3ab85a', '#ffd23c']),
    // The context is unused but must stay as a parameter, because seed is passed second. The
    // strands at x 20 and x 76 receive different seeds, seed and seed + 2, and start their colour
    // lists differently.
    hang: (_s, seed) =>
      beads(20, 20, 420, ['#ffd23c', '#ff5a6a', '#3ac8f0', '#7ae05a'], 9, seed) +
      beads(76, 20, 320, ['#3ac8f0', '#ffd23c', '#ff5a6a'], 9, seed + 2),
    sky: ['#2c1c5c', '#8a3c84', '#ffb07a'],
    land: [
      ['peaks', '#b8406a'],
      ['hills', '#7a2c5c'],
      ['hills', '#5a2048'],
    ],
    ground: '#f0c070',
    rock: '#9a4a50',
    grow: [
      (s) => group(bigTop(s), { y: -76, scale: 0.84 }),
      (s) =>
        (
          [
            [-20, '#ff5a6a'],
            [14, '#ffd23c'],
            [40, '#3ac8f0'],
          ] satisfies [number, string][]
        )
          .map(
            ([x, colour], i) =>
              path(`M${x} ${-120 - i * 14}Q0 -60 4 0`, 'none', { stroke: '#f4e8d0', width: 3 }) +
              path(circle(x, -130 - i * 14, 24, 29), ball(s, colour)),
          )
          .join(''),
    ],
    logo: { material: 'plastic', colour: '#ff4a54', gem: '#ffc83c', side: '#7a0c2c' },
  },
  day_of_the_dead: {
    walls: {
      material: 'clay',
      colour: '#8a2c84',
      second: '#1c7a94',
      joint: 'planks',
      length: 0.8,
      gap: '#2a0c30',
      over: inlay(
        (s, i) => flower(s, 0, 0, 34, ['#ffb41f', '#ff4a94', '#3ad0c8'][i % 3], { petals: 7 }),
        1.3,
      ),
    },
    trim: '#ffb41f',
    field: '#200c30',
    accent: '#ff7a1e',
    rim: 'scallops',
    sign: sugarSkull,
    charm: marigold,
    // The list length sets how far the string hangs: sheets are placed every 122 units, at y 40,
    // 162, 284 and 406. A fifth colour would land at 528.
    hang: (s) =>
      ['#ff4a94', '#ffb41f', '#3ad0c8', '#8a4af0']
        .map((colour, i) => group(paperCut(s, 84, colour), { x: 48, y: 40 + i * 122 }))
        .join(''),
    sky: ['#1c0a3c', '#6a1f6a', '#ff8a4a'],
    light: '#ffc86a',
    land: [
      ['spires', '#4c1c5c'],
      ['hills', '#6a2c5c'],
    ],
    ground: '#ff9a3c',
    rock: '#7a3c6a',
    // Eleven sheets spaced 174 apart span x 90 to 1830, so adding or removing a colour changes how
    // far the row reaches. The sine keeps y between 70 and 150; its 1.1 radian step is no simple
    // fraction of a full turn, so the heights do not fall into a short repeat. The first three
    // come out at about 110, 146 and 142.
    scenery: (s) =>
      [
        '#ff4a94',
        '#ffb41f',
        '#3ad0c8',
        '#8a4af0',
        '#7ad83c',
        '#ff7a1e',
        '#ff4a94',
        '#3ad0c8',
        '#ffb41f',
        '#8a4af0',
        '#7ad83c',
      ]
        .map((colour, i) =>
          group(paperCut(s, 150, colour), { x: 90 + i * 174, y: 110 + Math.sin(i * 1.1) * 40 }),
        )
        .join(''),
    grow: [
      (s) => cactus(s, 180, { flower: '#ff4a94' }),
      (s) =>
        [
          [-26, 70],
          [0, 100],
          [26, 60],
        ]
          .map(([x, h]) => part(s, roundRect(x - 11, -h, 22, h, 4), '#fff0d8') + flame(s, x, -h, 22))
          .join(''),
    ],
    dust: '#ffb84a',
    logo: { colour: '#ff5a9c', gem: '#ffb41f', side: '#4a1470' },
  },
  egyptian: {
    walls: {
      material: 'sandstone',
      colour: '#e0b870',
      joint: 'blocks',
      length: 1.4,
      gap: '#6a4014',
      over: inlay(
        (_s, i) =>
          i % 2
            ? path('M-30 0Q0 -26 30 0Q0 22 -30 0ZM-6 12L-14 34M10 10Q16 30 34 26', 'none', {
                stroke: '#1c4a9c',
                width: 7,
              }) + path(circle(0, -1, 8), '#1c4a9c')
            : path('M-24 -26H24M-24 -8H24M-24 10H24M-24 28H24', 'none', { stroke: '#a8441c', width: 8 }),
        1.5,
      ),
    },
    beams: { material: 'sandstone', colour: '#2a5ac0', second: '#e8b43c', joint: 'stripes', gap: '#1c2c5c' },
    trim: '#f0b83c',
    field: '#1c1a34',
    accent: '#f0b83c',
    rim: 'steps',
    medals: true,
    sign: scarab,
    charm: ankh,
    sky: ['#1c4a8a', '#8ac0d0', '#ffd890'],
    land: [
      ['pyramids', '#e8b070'],
      ['dunes', '#c88a4c'],
      ['dunes', '#e0a858'],
    ],
    ground: '#f4d08a',
    rock: '#b8834c',
    grow: [(s) => column(s, 190, { colour: '#e8c484' }), (s) => palm(s, 180, { lean: 0.12 })],
    wild: [(s) => column(s, 190, { colour: '#e8c484' }), wildPalm('#3f9a4a')],
    logo: { material: 'metal', colour: '#f4b83c', gem: '#2a6ae0', side: '#1c3a8a' },
  },
  japanese: {
    walls: {
      material: 'wood',
      colour: '#c02c28',
      joint: 'planks',
      length: 2.4,
      gap: '#240808',
      surface: { grain: 0.25, shine: 0.25 },
    },
    beams: { material: 'wood', colour: '#34303c', joint: 'planks', length: 2, gap: '#0c0a10' },
    trim: '#f0c04a',
    field: '#1c1018',
    accent: '#ff8ab0',
    rim: 'steps',
    sign: torii,
    charm: blossom,
    // Each y is the top of one lantern, and every other height is an offset from it. The body
    // spans y + 8 to y + 124, and the caps are painted last to cover both of its ends. Ribs shrink
    // with distance from the body's middle at y + 66: at dy 30 the inset is 36 * 0.16 = 5.76, so
    // the rib runs from x 17.76 to 78.24 and stays inside the curved outline. Changing the body
    // radii means retuning 0.16. The lower cord starts at 240, clear of the upper lantern's end at
    // 212.
    hang: (s) =>
      [80, 300]
        .map(
          (y) =>
            wire(`M48 ${y - 60}V${y}`, '#2c2a34', 4) +
            path(circle(48, y + 66, 40, 58), ball(s, '#ff5a3c'), { stroke: '#5a0c08', width: 4 }) +
            [30, 54, 78, 100]
              .map((dy) =>
                path(
                  `M${12 + Math.abs(66 - dy) * 0.16} ${y + dy}Q48 ${y + dy + 7} ${84 - Math.abs(66 - dy) * 0.16} ${y + dy}`,
                  'none',
                  { stroke: '#a8200c', width: 3 },
                ),
              )
              .join('') +
            part(s, roundRect(28, y, 40, 12, 3) + roundRect(28, y + 120, 40, 12, 3), '#2c2a34'),
        )
        .join(''),
    sky: ['#f08a9c', '#ffc4b0', '#fff0dc'],
    light: '#ffe0d0',
    land: [
      ['peaks', '#a8a4cc'],
      ['pines', '#8a6a8c'],
      ['hills', '#7a4a6a'],
    ],
    ground: '#a8c07a',
    rock: '#7a7080',
    // One large disc, 260 across, whose strong red stands out against the pale pinks of this
    // theme's sky.
    scenery: (s) => path(circle(470, 330, 130), ball(s, '#f0443c')),
    grow: [
      (s) =>
        wire('M0 0Q-10 -60 10 -100M4 -70Q30 -90 46 -110M4 -80Q-30 -96 -46 -118', '#5a3c34', 11) +
        [
          [10, -126, 38],
          [50, -118, 30],
          [-46, -124, 32],
          [-16, -148, 30],
          [30, -154, 28],
        ]
          .map(([x, y, r]) => path(circle(x, y, r), ball(s, '#ffa8c4')))
          .join(''),
      (s) =>
        part(
          s,
          polygon([
            [-26, 0],
            [-20, -56],
            [20, -56],
            [26, 0],
          ]),
          '#a8a4b0',
        ) +
        part(
          s,
          polygon([
            [-44, -56],
            [0, -92],
            [44, -56],
          ]),
          '#8a8694',
        ) +
        path(roundRect(-11, -44, 22, 26, 3), '#ffd86a'),
    ],
    dust: '#ffb8d0',
    logo: { colour: '#f03c34', gem: '#ffa8c8', side: '#3c1420' },
  },
  pirate: {
    walls: { material: 'wood', colour: '#8a5a34', second: '#74482a', joint: 'boards', gap: '#1c0f08' },
    trim: '#e0ac4a',
    field: '#14202c',
    accent: '#f0c04a',
    rim: 'knobs',
    sign: helm,
    charm: anchor,
    // Nine rungs 54 apart run from y 40 to 472, inside the side ropes that end at 520. The lantern
    // comes last so that it hangs in front of the rungs.
    hang: (s) =>
      wire('M20 0V520M76 0V520', '#c8a068', 7) +
      Array.from({ length: 9 }, (_, i) => wire(`M20 ${40 + i * 54}H76`, '#c8a068', 5)).join('') +
      lantern(s, 48, 420, 54, { cord: 40 }),
    sky: ['#1c5a8a', '#6ac0d0', '#ffe0a0'],
    land: [
      ['waves', '#3a9ab8'],
      ['waves', '#1c7a9c'],
      ['dunes', '#e8c480'],
    ],
    ground: '#f4dc9c',
    rock: '#8a7058',
    // Each ship is drawn around its own origin, then placed and scaled by its row in the list.
    // Order matters: sails go over the masts, and the hull comes last because the masts end at y
    // 0, below its deck edge at -20, so their feet stay hidden. The second ship is smaller, 0.4
    // against 0.62, and sits 6 units higher, which makes it look further off.
    scenery: (s) =>
      [
        [700, 690, 0.62],
        [1180, 684, 0.4],
      ]
        .map(([x, y, scale]) =>
          group(
            wire('M0 0V-330M-110 0V-250M104 0V-230', '#5a3820', 9) +
              part(
                s,
                'M-70 -300Q0 -250 70 -300V-190Q0 -150 -70 -190ZM-160 -230Q-110 -190 -60 -230V-130Q-110 -100 -160 -130Z',
                '#f0e4c8',
              ) +
              part(s, 'M60 -210Q104 -180 150 -210V-110Q104 -90 60 -110Z', '#f0e4c8') +
              part(s, 'M0 -330L60 -346V-310L0 -304Z', '#2c2a34') +
              part(s, 'M-200 -40L-170 60H140L210 -60L150 -20H-160Z', '#8a5430'),
            { x, y, scale },
          ),
        )
        .join(''),
    grow: [(s) => palm(s, 200, { lean: 0.18 }), (s) => treasure(s, 0, 0, 130)],
    wild: [wildPalm('#3f9a4a'), wildFern('#3f9a4a')],
    logo: { material: 'wood', colour: '#d89a4c', gem: '#2ab8c8', side: '#3c2010' },
  },
  western: {
    walls: {
      material: 'wood',
      colour: '#b8845a',
      second: '#a07048',
      joint: 'boards',
      gap: '#2c180c',
      surface: { grain: 0.65 },
    },
    trim: '#f0b83c',
    field: '#2a160c',
    accent: '#ffa53c',
    rim: 'spikes',
    sign: sheriff,
    charm: horseshoe,
    // The same path is stroked twice, dark at 15 and light at 9, leaving a 3 unit outline on each
    // side; edit both copies together or the outline slips. The loop's arc ends at x 47 rather
    // than its starting 48 because SVG drops an arc whose endpoints coincide. The large-arc flag
    // then takes it the long way round, almost a full ellipse.
    hang: () =>
      path('M48 20Q96 60 48 110Q0 160 48 210Q96 260 48 310M48 330A34 50 0 1 1 47 330', 'none', {
        stroke: '#4a2c14',
        width: 15,
      }) +
      path('M48 20Q96 60 48 110Q0 160 48 210Q96 260 48 310M48 330A34 50 0 1 1 47 330', 'none', {
        stroke: '#d8ac70',
        width: 9,
      }),
    sky: ['#c8542c', '#f09a4a', '#ffe09c'],
    light: '#fff0b0',
    land: [
      ['mesas', '#c8683c'],
      ['mesas', '#a84c2c'],
      ['dunes', '#c87a44'],
    ],
    ground: '#e8b070',
    rock: '#a8643c',
    grow: [
      (s) => cactus(s, 180),
      (s) =>
        part(s, roundRect(-60, -110, 120, 110, 2), '#c88a54') +
        part(s, roundRect(-68, -140, 136, 42, 3), '#a86a3c') +
        part(s, roundRect(-16, -54, 32, 54, 2), '#5a3018') +
        path(roundRect(-48, -80, 22, 26, 2) + roundRect(26, -80, 22, 26, 2), '#ffe08a'),
    ],
    dust: '#ffe0b0',
    logo: { material: 'wood', colour: '#e0a05a', gem: '#e8502c', side: '#4a2410' },
  },
  musical: {
    walls: { material: 'plastic', colour: '#1c1a24', joint: 'solid', over: keys },
    trim: '#e8ac3c',
    field: '#170f28',
    accent: '#ff6ad0',
    rim: 'plain',
    medals: true,
    sign: lyre,
    charm: note('#ffb84a'),
    // Five copies of one curve, shifted 14 units each, stay evenly spaced all the way down. T
    // mirrors the previous control point, so a line that bows 7 units right at y 160 bows equally
    // left further down. Calling note with a colour returns a drawing function, hence the second
    // call with s. Note colours are picked by index, so that list needs at least as many entries
    // as the positions.
    hang: (s) =>
      path([20, 34, 48, 62, 76].map((x) => `M${x} 20Q${x + 14} 160 ${x} 300T${x} 560`).join(''), 'none', {
        stroke: '#e8ac3c',
        width: 4,
      }) +
      [
        [30, 100],
        [66, 220],
        [34, 350],
        [64, 470],
      ]
        .map(([x, y], i) =>
          group(note(['#ff6ad0', '#5ad8f0', '#ffd23c', '#8af05a'][i])(s), { x, y, scale: 0.7 }),
        )
        .join(''),
    sky: ['#1c0f3c', '#5a2c84', '#ff8ac0'],
    light: '#ffc8f0',
    land: [
      ['waves', '#5a3090'],
      ['hills', '#3c1f6a'],
    ],
    ground: '#a06ad8',
    rock: '#4c3470',
    grow: [
      (s) =>
        part(s, roundRect(-40, -150, 80, 150, 8), '#3c3450') +
        path(circle(0, -104, 26) + circle(0, -40, 32), ball(s, '#7a6a9c'), { stroke: '#14101f', width: 4 }),
      (s) => group(note('#5ad8f0')(s), { y: -80, scale: 1.9 }),
    ],
    dust: '#ffc0f0',
    logo: { material: 'metal', colour: '#f0b84a', gem: '#e84ac0', side: '#3c1c5c' },
  },
  painting: {
    walls: {
      material: 'metal',
      colour: '#b8863c',
      joint: 'solid',
      surface: { mottle: 0.14 },
      over: inlay(
        (s) =>
          part(
            s,
            'M-38 0C-38 -26 -8 -30 0 -8C8 -30 38 -26 38 0C38 26 8 30 0 8C-8 30 -38 26 -38 0Z',
            '#e8c06a',
          ),
        1.15,
      ),
    },
    trim: '#fff0c8',
    field: '#1c2038',
    accent: '#ff8a4a',
    rim: 'scallops',
    sign: palette,
    charm: splash('#2a8cf0'),
    // The satisfies clause keeps each row typed as a tuple, so colour is a string while x and y
    // are numbers; without it every item would widen to string or number and the calls would not
    // type-check. As with note, splash returns a function that still needs s, which is why charm
    // can store its result directly.
    hang: (s) =>
      (
        [
          ['#e8303c', 40, 120],
          ['#ffc41f', 60, 250],
          ['#3ab85a', 34, 380],
          ['#a84af0', 62, 500],
        ] satisfies [string, number, number][]
      )
        .map(([colour, x, y]) => group(splash(colour)(s), { x: x, y: y, scale: 0.8 }))
        .join(''),
    sky: ['#2c5ab0', '#7ab4e8', '#ffe4a0'],
    land: [
      ['hills', '#7a9ac8'],
      ['hills', '#5aa878'],
      ['hills', '#e0a84a'],
    ],
    ground: '#8ac45a',
    rock: '#9a7a5c',
    scenery: strokes,
    grow: [
      (s) =>
        wire('M0 -150L-40 0M0 -150L40 0M0 -150L6 0', '#9a6434', 9) +
        part(s, roundRect(-50, -140, 100, 84, 3), '#fff8e8') +
        path(circle(18, -112, 13), '#ffc41f') +
        path(
          smooth([
            [-46, -62],
            [-24, -92],
            [0, -78],
            [24, -96],
            [46, -62],
          ]),
          '#3ab85a',
        ),
      (s) => pine(s, 0, 0, 180, { colour: '#2c6a5a' }),
    ],
    logo: { colour: '#ff7a3c', gem: '#2a8cf0', side: '#7a2c5c' },
  },
};
