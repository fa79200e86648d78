/** The ancient ruins: carved masonry, ivy, masks with a green glow. */
import { ruinsBackdrop } from '../../backdrops/ruins';
import { jewel, stone as stoneBody } from '../../materials';
import { circle, polygon, roundRect } from '../../shapes';
import { group, path, type Sheet } from '../../svg';
import type { Box } from '../course';
import { cap, flower, spray, vine } from '../dressing';
import { island } from '../islands';
import { aura, clasp, column, inked, palm } from '../props';
import type { Theme } from '../set';

/**
 * One glow colour for the mask's eyes, the temple's doorway and roof disc on the map, and the halo
 * on the pillar, so changing it here changes all of them together.
 */
const GLOW = '#19e0a8';
const IVY = ['#274f2c', '#3f7a38', '#74a84a'];

/** A mask of stone whose eyes are alight. */
const mask = (sheet: Sheet) => {
  // The outline mirrors itself about x = 0, from -72 to 72, so the mask can be placed by its
  // middle wherever it is scaled down, as on the map and the pillar.
  const face = 'M-64 -70Q0 -96 64 -70L72 -10Q66 62 0 94Q-66 62 -72 -10Z';
  // The shape is drawn for the left eye, with its inner end raised, and is flipped sideways when x
  // is not negative. Its corner at 20 lands at -31 + 20 = -11 on the left and 31 - 20 = 11 on the
  // right, so the two eyes slant towards each other.
  const eye = (x: number) =>
    group(
      path('M-22 -2L20 -14L16 10L-16 14Z', '#0d2a24') +
        path('M-15 -1L14 -9L11 7L-11 9Z', sheet.radial(['#f0fff4', GLOW, '#0a9a78'])),
      { x, y: -12, scale: [x < 0 ? 1 : -1, 1] },
    );
  // Strings joined later are painted on top: the six crest plates come first so that the face
  // hides their feet at y = -62. The plates are tallest in the middle, since index 2 gives -92 +
  // 0.5 * 7 = -88.5 and index 0 gives -92 + 2.5 * 7 = -74.5.
  return inked(
    sheet,
    [-58, -34, -12, 12, 34, 58]
      .map((x, i) =>
        path(
          polygon([
            [x - 11, -62],
            [x - 15, -92 + Math.abs(i - 2.5) * 7],
            [x + 15, -92 + Math.abs(i - 2.5) * 7],
            [x + 11, -62],
          ]),
          i % 2 ? '#b59a62' : '#8a744c',
          { stroke: '#4a3c28', width: 3 },
        ),
      )
      .join('') +
      stoneBody(sheet, face, { colour: '#b9a985', bevel: 12 }) +
      group(
        jewel(
          sheet,
          polygon([
            [0, -64],
            [13, -48],
            [0, -32],
            [-13, -48],
          ]),
          { colour: '#00b894', bevel: 7 },
        ),
      ) +
      eye(-31) +
      eye(31) +
      path('M-10 -2L-15 34H15L10 -2Z', '#9a8a68', { stroke: '#5a4a32', width: 4 }) +
      path('M-38 52Q0 40 38 52L30 70Q0 60 -30 70Z', '#2e2618') +
      [-20, -7, 7, 20].map((x) => path(roundRect(x - 5, 49, 10, 13, 2), '#d8cba4')).join(''),
    6,
    '#2a2216',
  );
};

/** A meander cut into the lying stones. */
const meander = (_sheet: Sheet, { x, y, w, h }: Box) => {
  // Upright or thin boxes get no carving. The limit of 60 also keeps s at 12 or more, which the
  // fit of the last figure below depends on.
  if (w < h || h < 60) return '';
  // Each figure is 2.2s wide and starts 3.4s after the one before, leaving a gap of 1.2s. That gap
  // is at least 14.4, more than the 14 of left margin, so the last figure still ends inside the
  // box. A box of 400 by 100 gives s = 20, a pitch of 68 and 5 figures, the last ending 330 from
  // the left.
  const s = h * 0.2;
  const units = Math.floor(w / (s * 3.4));
  const d = Array.from(
    { length: units },
    (_, i) =>
      `M${x + 14 + i * s * 3.4} ${y + h / 2 + s}v${-2 * s}h${2.2 * s}v${1.4 * s}h${-1.2 * s}v${-0.6 * s}`,
  ).join('');
  // The pale copy is painted first and moved by 2 each way, so it shows as a lit edge beside the
  // dark groove. The move is made by editing the markup: replace touches the first '<path' only,
  // so d has to stay one single path for the whole pattern to shift.
  return (
    path(d, 'none', { stroke: '#fff6da', width: 4, opacity: 0.35 }).replace(
      '<path',
      '<path transform="translate(2 2)"',
    ) + path(d, 'none', { stroke: '#4a3d2a', width: 4.5, opacity: 0.7 })
  );
};

/**
 * The beams spread this object and override only the colour, so a change to the joint, gap or
 * surface reaches both walls and beams. The const assertions keep 'stone' and 'blocks' as literal
 * types, which would otherwise widen to string because the object has no type of its own.
 */
const WALL = {
  material: 'stone' as const,
  colour: '#a3967a',
  second: '#8a8068',
  joint: 'blocks' as const,
  gap: '#322a1e',
  surface: { bevel: 8, grain: 0.6 },
};
const LAND = { rock: '#7d715c', ground: '#86a552', lip: '#6f9044', air: '#7fb08c' };

const map = (sheet: Sheet) =>
  island(
    sheet,
    LAND,
    (at) => {
      // Things are drawn around their own origin and then moved to the spot that at gives for u
      // and v, so a piece's foot should lie at 0, 0.
      const put = (u: number, v: number, thing: string) => group(thing, at(u, v));
      // A slab centred on x = 0 that rises h from y. The two calls stack: 24 high from 0, then 22
      // high from -24, which puts the top at -46, where the columns and the doorway start.
      const step = (w: number, h: number, y: number) =>
        path(
          `M${-w / 2} ${y}v${-h}h${w}v${h}Z`,
          sheet.linear(['#e0d3ac', '#b8a880', '#94845f'], { angle: 60 }),
          { stroke: '#5a4c34', width: 3.5 },
        );
      // Heights in the temple depend on one another. Columns of 170 standing at -46 reach -216,
      // and the lintel is painted later from -212 to -238, so it covers their tops; the gable then
      // starts at -238. The lintel ends at x = 78, so it rests on three columns and leaves the
      // broken one at 112 free.
      return [
        put(-0.7, -0.2, palm(sheet, 170, { leaf: '#4a8a3c', lean: -0.14 })),
        put(
          0.04,
          0.04,
          step(330, 24, 0) +
            step(292, 22, -24) +
            group(
              [-112, -38, 38, 112]
                .map((x) =>
                  group(column(sheet, 170, { colour: '#d8cba4', broken: x === 112 }), { x, y: -46 }),
                )
                .join(''),
            ) +
            path('M-26 -46V-132a26 26 0 0 1 52 0V-46Z', sheet.radial(['#eafff4', GLOW, '#0a5a4a']), {
              stroke: '#3a3222',
              width: 5,
            }) +
            path('M-146 -212H78L70 -238H-146Z', sheet.linear(['#e6d9b2', '#a8976e'], { angle: 80 }), {
              stroke: '#5a4c34',
              width: 4,
            }) +
            path(
              'M-140 -238L-34 -300L58 -250L68 -238Z',
              sheet.linear(['#e0d2aa', '#a08f68'], { angle: 70 }),
              { stroke: '#5a4c34', width: 4 },
            ) +
            path(circle(-34, -258, 15), GLOW, { stroke: '#3a3222', width: 4 }) +
            vine(
              sheet,
              [
                [-140, -228],
                [-118, -170],
                [-136, -110],
                [-112, -50],
              ],
              { size: 24, width: 5 },
            ),
        ),
        put(0.82, 0.02, column(sheet, 120, { colour: '#c4b68e', broken: true })),
        put(-0.62, 0.42, group(mask(sheet), { y: -42, scale: 0.5, turn: -10 })),
        put(
          0.5,
          0.6,
          group(column(sheet, 90, { colour: '#c4b68e', broken: true }), { turn: 82, x: -30, y: -10 }),
        ),
        put(0.78, 0.32, spray(sheet, 0, 0, 34, IVY, { count: 9, from: 190, to: 350 })),
        put(-0.1, 0.76, flower(sheet, 0, 0, 9, '#ffe27a') + flower(sheet, 24, -4, 7, '#ff9ac0')),
      ];
    },
    { seed: 21 },
  );

export const ruins: Theme = {
  walls: WALL,
  beams: { ...WALL, colour: '#b3a688', length: 1.5, over: meander },
  capital: { material: 'stone', colour: '#c4b694', joint: 'solid', surface: { bevel: 9 } },
  trim: '#d8c48a',
  field: '#1a2420',
  edge: '#211b12',
  accent: '#00b894',
  emblem: mask,
  // The seed varies both parts: it feeds the spray and turns the flower by 9 per step, so seed 3
  // gives a turn of 27.
  corner: (sheet, seed) =>
    spray(sheet, 34, 32, 46, IVY, { count: 15, seed, width: 1.2 }) +
    flower(sheet, 36, 34, 11, '#fff1c9', { turn: seed * 9 }),
  // Two patches of moss with bare stone between them. For a box 500 wide they run from 20 to 200
  // and from 310 to 460. Because the first has a fixed inset of 20, they would meet in boxes
  // narrower than about 77. The second uses seed + 2 so that it does not repeat the first.
  ledge: (sheet, box, seed) =>
    cap(
      sheet,
      { x: box.x + 20, y: box.y, w: box.w * 0.36 },
      { colour: '#7d9a48', thick: 12, seed, surface: { grain: 0.5, frequency: 0.16, octaves: 2 } },
    ) +
    cap(
      sheet,
      { x: box.x + box.w * 0.62, y: box.y, w: box.w * 0.3 },
      { colour: '#7d9a48', thick: 10, seed: seed + 2, surface: { grain: 0.5, frequency: 0.16, octaves: 2 } },
    ),
  // The pieces share the middle line x = 48. The aura is joined before the mask so that the glow
  // lies behind it, and the two clasps at 560 and 794 frame the mask at 690. The lower vine is
  // listed from the bottom upwards, the reverse of the upper one.
  pillar: (sheet, seed) =>
    vine(
      sheet,
      [
        [70, 80],
        [20, 200],
        [72, 320],
        [24, 450],
      ],
      { size: 34, width: 7, colour: '#5c9040', seed },
    ) +
    clasp(sheet, -6, 560, 108, 26, '#b39a5c') +
    group(aura(sheet, 76, GLOW, 0.5) + group(mask(sheet), { scale: 0.52 }), { x: 48, y: 690 }) +
    clasp(sheet, -6, 794, 108, 26, '#b39a5c') +
    vine(
      sheet,
      [
        [30, 1310],
        [74, 1200],
        [22, 1080],
        [66, 960],
      ],
      { size: 34, width: 7, colour: '#5c9040', seed: seed + 3 },
    ) +
    spray(sheet, 64, 1484, 60, IVY, { count: 14, from: 190, to: 350, seed }) +
    flower(sheet, 70, 1466, 13, '#fff1c9'),
  // Adding the index to the seed gives the four sprays different leaves while the same seed still
  // draws the same set.
  behind: (sheet, seed) =>
    [210, 540, 860, 1150]
      .map((y, i) => spray(sheet, 12, y, 36, IVY, { count: 7, from: 180, to: 320, seed: seed + i }))
      .join(''),
  land: LAND,
  map,
  stone: (sheet) =>
    group(column(sheet, 42, { colour: '#c4b68e', broken: true }), { x: 34, y: 68 }) +
    spray(sheet, 214, 72, 18, IVY, { count: 6, from: 190, to: 350 }),
  logo: {
    material: 'stone',
    colour: '#d8c596',
    side: '#5a4c34',
    gem: '#00b894',
    surface: { grain: 0.4 },
    // The two sprays mirror each other about x = 700. A mirrored angle is 180 minus the angle, so
    // 160 to 330 becomes -150 to 20, written as 210 to 380 to keep from below to.
    front: (sheet) =>
      spray(sheet, 92, 44, 34, IVY, { count: 9, from: 160, to: 330 }) +
      spray(sheet, 1308, 44, 34, IVY, { count: 9, from: 210, to: 380, seed: 3 }),
  },
  backdrop: ruinsBackdrop,
};
