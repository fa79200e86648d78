/** What the packs of land, water and sky show. Each is drawn around the origin, a sign 200 and a charm 100 wide and high. */
import { leaf } from '../../motifs';
import { circle, roundRect, smooth, star } from '../../shapes';
import { group, path, type Sheet } from '../../svg';
import { ball, lit, part, wire } from '../pack';

/**
 * This carries a surface but no drip, while SNOW has a drip but no surface, so code that accepts
 * either must treat both fields as optional.
 */
export const MOSS = { colour: '#6fa83e', thick: 12, surface: { grain: 0.5, frequency: 0.16, octaves: 2 } };
export const SNOW = { colour: '#f6fbff', thick: 17, drip: 0.7 };

/** A ball of coloured wedges. */
export const wedges = (sheet: Sheet, r: number, colours: string[], x = -0.16, y = -0.3) => {
  // At least two colours are needed for wedges to fill the ball: the arcs take the short way round
  // and cannot span a full turn. An empty list leaves only the shading and the highlight.
  const n = colours.length;
  // Gives the rim point where wedge i begins, 0.4 radians back from the right-hand side and going
  // clockwise on screen. The angle for i = n is a full turn past that for 0, so the last wedge
  // closes against the first.
  const at = (i: number) => [
    Math.cos((i / n) * Math.PI * 2 - 0.4) * r,
    Math.sin((i / n) * Math.PI * 2 - 0.4) * r,
  ];
  // The order matters: flat wedges, then a light and shadow gradient across the whole ball, then a
  // small white cap over the spot where the wedges meet. With r 100 and the default offsets that
  // spot is (-16, -30).
  return (
    colours
      .map((colour, i) => {
        // The end of one wedge is the start of the next, so neighbours share their rim points.
        const [a, b] = [at(i), at(i + 1)];
        // Each side bends because its control point is the midpoint between hub and rim, pushed
        // sideways by 0.12 of the rim vector. For r 100 and a rim point (100, 0), the midpoint
        // (42, -15) becomes (42, -27). Both sides use the same formula, so touching wedges follow
        // one curve and leave no slit.
        return path(
          `M${x * r} ${y * r}Q${(a[0] + x * r) / 2 + a[1] * 0.12} ${(a[1] + y * r) / 2 - a[0] * 0.12} ${a[0]} ${a[1]}A${r} ${r} 0 0 1 ${b[0]} ${b[1]}Q${(b[0] + x * r) / 2 + b[1] * 0.12} ${(b[1] + y * r) / 2 - b[0] * 0.12} ${x * r} ${y * r}Z`,
          colour,
        );
      })
      .join('') +
    path(
      circle(0, 0, r),
      sheet.radial(
        [
          [0, '#ffffff', 0.55],
          [0.4, '#ffffff', 0],
          [0.7, '#1a1030', 0],
          [1, '#1a1030', 0.5],
        ],
        { fx: 0.32, fy: 0.28, r: 0.56 },
      ),
    ) +
    path(circle(x * r, y * r, r * 0.13), '#ffffff', { stroke: '#00000055', width: 2 })
  );
};

/**
 * Ears go under the head, and the bamboo goes over everything. Multiplying offsets and turn by k
 * mirrors the eyes, so both pupils shift towards the nose.
 */
export const panda = (s: Sheet) =>
  [-1, 1].map((k) => path(circle(k * 58, -58, 27), ball(s, '#3a3f4c'))).join('') +
  path(circle(0, 4, 84, 76), ball(s, '#eef2f4')) +
  [-1, 1]
    .map((k) =>
      group(
        path(circle(0, 0, 20, 27), '#2c303c') +
          path(circle(k * -3, 0, 8), '#ffffff') +
          path(circle(k * -4, 1, 5), '#0a0c14'),
        { x: k * 32, y: -2, turn: k * 28 },
      ),
    )
    .join('') +
  path(
    smooth([
      [-13, 26],
      [13, 26],
      [0, 40],
    ]),
    '#2c303c',
  ) +
  path('M0 38V46M-16 48Q-6 58 0 46Q6 58 16 48', 'none', { stroke: '#2c303c', width: 4.5 }) +
  group(leaf(s, 0, 0, 62, 40, '#5cb84a') + leaf(s, 0, 0, 52, 84, '#3f9a3c'), { x: 34, y: 74 }) +
  wire('M6 80L70 54', '#7ec850', 8);

/**
 * The stalks grow up from y 0 and get shorter by 26: 170, 144, 118. The joints are fractions of
 * that height, the first stalk's lowest being at -51, so the height formula must stay the same in
 * both places. The left leaf springs 20 below each tip.
 */
export const stalks = (s: Sheet) =>
  [-20, 6, 30]
    .map(
      (x, i) =>
        wire(`M${x} 0V${-170 + i * 26}`, i % 2 ? '#7ec850' : '#5aa83e', 12) +
        [0.3, 0.6, 0.85]
          .map((k) => path(`M${x - 9} ${-k * (170 - i * 26)}h18`, 'none', { stroke: '#2c6a24', width: 4 }))
          .join('') +
        leaf(s, x, -130 + i * 30, 54, 50 + i * 20, '#4a9a3c') +
        leaf(s, x, -150 + i * 26, 50, -60, '#7ac050'),
    )
    .join('');

/**
 * The right wings are drawn once and mirrored. They stop 4 to 6 units from the middle, and the
 * body painted afterwards covers that gap.
 */
export const butterfly = (s: Sheet) =>
  [-1, 1]
    .map((k) =>
      group(
        part(s, 'M4 -4C30 -70 84 -98 94 -70C102 -36 60 -4 6 8Z', '#7a8cff') +
          part(s, 'M6 6C48 4 82 24 74 56C62 86 20 66 4 18Z', '#c46aff') +
          path(circle(62, -52, 13), '#fff6b0') +
          path(circle(46, 40, 10), '#9ff4ff') +
          path('M12 -6Q50 -50 82 -64M12 12Q40 30 62 60', 'none', {
            stroke: '#ffffff',
            width: 3,
            opacity: 0.6,
          }),
        { scale: [k, 1] },
      ),
    )
    .join('') +
  part(s, 'M0 -34Q10 -10 6 30Q0 62 -6 30Q-10 -10 0 -34Z', '#3a2c6a') +
  path('M-2 -34Q-10 -66 -26 -74M2 -34Q10 -66 26 -74', 'none', { stroke: '#3a2c6a', width: 5 });

/**
 * The eye patches share the belly's pale colour, so together they read as one face. The scarf is
 * painted after both and crosses them.
 */
export const penguin = (s: Sheet) =>
  part(s, 'M-46 84Q-64 60 -54 10Q-52 -86 0 -92Q52 -86 54 10Q64 60 46 84Q0 98 -46 84Z', '#2f4a78') +
  part(s, 'M-50 0Q-84 26 -74 56Q-56 48 -46 34ZM50 0Q84 26 74 56Q56 48 46 34Z', '#26406c') +
  path('M0 -26Q40 -40 38 20Q36 78 0 82Q-36 78 -38 20Q-40 -40 0 -26Z', ball(s, '#f4f8fc')) +
  path(circle(-17, -46, 14) + circle(17, -46, 14), '#f4f8fc') +
  path(circle(-14, -45, 6) + circle(14, -45, 6), '#0f1830') +
  part(s, 'M-14 -32L14 -32L0 -14Z', '#ffa52e') +
  part(s, 'M-50 -16Q0 6 50 -16L52 2Q0 26 -52 2Z', '#e8384c') +
  part(s, 'M26 6L44 0L48 40L28 42Z', '#e8384c') +
  part(s, 'M-40 82Q-20 72 -8 88Q-24 98 -44 92ZM40 82Q20 72 8 88Q24 98 44 92Z', '#ffa52e');

/**
 * Each tier starts 20 further in and is 40 narrower, which keeps it centred, and rises by its own
 * height of 34, so the tiers touch. The fourth spans -34 to 34 with its top at -42, exactly where
 * the shrine stands. The stair goes over the tiers, with its treads on top.
 */
export const temple = (s: Sheet) =>
  [0, 1, 2, 3]
    .map((i) =>
      part(s, roundRect(-94 + i * 20, 60 - i * 34, 188 - i * 40, 34, 4), i % 2 ? '#a8a07c' : '#97906c'),
    )
    .join('') +
  part(s, 'M-34 -42H34V-78H-34Z', '#b4ac86') +
  part(s, 'M-44 -76H44L34 -94H-34Z', '#8f8862') +
  path('M-12 -42V-64H12V-42Z', '#2af0b0', { stroke: '#2c2a1c', width: 4 }) +
  part(s, 'M-16 94L-12 -40H12L16 94Z', '#cfc7a0') +
  [-20, 0, 20, 40, 60, 80]
    .map((y) => path(`M-14 ${y}H14`, 'none', { stroke: '#6a6446', width: 4 }))
    .join('') +
  group(leaf(s, 0, 0, 52, -50, '#4a9a3c') + leaf(s, 0, 0, 46, -100, '#2f7a34'), { x: 92, y: 92 }) +
  group(leaf(s, 0, 0, 50, 50, '#4a9a3c'), { x: -92, y: 92 });

/**
 * The belly patch begins and ends at (-44, 54) and (44, 50), which are corners of the body's
 * outline, so reshaping one means reshaping the other.
 */
export const dinosaur = (s: Sheet) =>
  part(
    s,
    'M-98 72Q-80 20 -40 6Q0 -8 22 -22Q34 -60 36 -76Q48 -100 78 -92Q100 -84 92 -68Q80 -58 62 -62Q62 -30 58 0Q62 36 44 50V92H18V62H-18V92H-44V54Q-70 52 -98 72Z',
    '#5cb86a',
  ) +
  path('M-44 54Q-10 70 44 50Q50 26 20 30Q-20 36 -44 54Z', '#d8f0a0') +
  path(circle(70, -80, 6), '#16301c') +
  path(circle(68, -82, 2), '#ffffff') +
  [
    [-50, 24, 9],
    [-24, 12, 11],
    [4, 4, 9],
    [40, -30, 7],
  ]
    .map(([x, y, r]) => path(circle(x, y, r), '#2f8a50', { opacity: 0.8 }))
    .join('');

/**
 * The fronds fan out from the origin and shorten as they lean: 111 long at 18 degrees, 97 at 46
 * and 83 at 74. Only the outer pair passes 50 and takes the darker green.
 */
export const fern = (s: Sheet) =>
  [-74, -46, -18, 18, 46, 74]
    .map((turn) =>
      leaf(s, 0, 0, 120 - Math.abs(turn) * 0.5, turn, Math.abs(turn) > 50 ? '#2f7a3c' : '#5aa844'),
    )
    .join('');

/**
 * Tower and propeller are painted first so that the hull covers their joints. Portholes list only
 * x and glass radius; the rim is 5 wider and the height fixed at -2.
 */
export const submarine = (s: Sheet) =>
  part(s, 'M-14 -40V-74H34V-40Z', '#ff7a4a') +
  wire('M14 -74V-94H32', '#ffd27a', 8) +
  part(s, 'M78 0L98 -26V38L78 14Z', '#ffd27a') +
  part(
    s,
    'M-92 8C-92 -34 -50 -46 0 -46C52 -46 86 -26 86 6C86 42 50 60 0 60C-50 60 -92 46 -92 8Z',
    '#ff7a4a',
  ) +
  path('M-88 20Q0 44 84 20Q70 58 0 58Q-74 58 -88 20Z', '#c8402c', { opacity: 0.8 }) +
  [
    [-46, 20],
    [4, 18],
    [46, 14],
  ]
    .map(
      ([x, r]) =>
        path(circle(x, -2, r + 5), '#ffd27a', { stroke: '#5a2410', width: 3 }) +
        path(circle(x, -2, r), ball(s, '#5ad8f0')),
    )
    .join('');

/**
 * The crescent lies between two arcs that join (10, -60) and (10, 60) and both bulge right: the
 * outer to about x 82, the inner to about 44. Swapping an arc flag would change its shape
 * completely.
 */
export const sunAndMoon = (s: Sheet) =>
  path(star(0, 0, 16, 98, 68), lit(s, '#f2b63c'), { stroke: '#6a4210', width: 4 }) +
  path(circle(0, 0, 62), ball(s, '#ffcf4a'), { stroke: '#6a4210', width: 4 }) +
  path('M10 -60A61 61 0 1 1 10 60A70 70 0 0 0 10 -60Z', lit(s, '#5a7af0'), { stroke: '#1a2460', width: 4 }) +
  path(star(42, 0, 5, 16, 7), '#ffffff') +
  path(star(24, -30, 4, 9, 3) + star(26, 34, 4, 9, 3), '#ffffff');

/**
 * The growth rings are flattened by 0.38, close to the 28 to 72 of the cut face, so they lie in
 * the same plane. The axe is drawn upright, then turned and shrunk as one group.
 */
export const stump = (s: Sheet) =>
  part(s, 'M-70 20L-92 86Q-50 74 -40 92Q-10 76 10 94Q30 76 52 90Q70 76 94 84L70 20Z', '#9a6436') +
  part(s, circle(0, 18, 72, 28), '#e8bf86') +
  [50, 32, 16]
    .map((r) => path(circle(0, 18, r, r * 0.38), 'none', { stroke: '#a8743c', width: 4 }))
    .join('') +
  group(
    wire('M0 50V-92', '#b87840', 13) + part(s, 'M-8 -92H16L60 -106Q68 -70 54 -44L16 -60H-8Z', '#c3cedc'),
    { x: 6, y: -8, turn: 24, scale: 0.82 },
  );

/**
 * The cap is painted after the nut and droops below its top edge, hiding the join.
 */
export const acorn = (s: Sheet) =>
  part(s, 'M-28 -4Q-26 34 0 46Q26 34 28 -4Z', '#d8944a') +
  part(s, 'M-36 0Q-36 -34 0 -34Q36 -34 36 0Q0 12 -36 0Z', '#8a5a2e') +
  wire('M0 -34Q2 -44 10 -46', '#6a4220', 6);
