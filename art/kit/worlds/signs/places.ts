/** What the packs of buildings, machines and lights show. Each is drawn around the origin, a sign 200 and a charm 100 wide and high. */
import { METALS, metal } from '../../materials';
import { circle, cog, polygon, ring, roundRect, smooth, softPolygon, star } from '../../shapes';
import { group, path, type Sheet } from '../../svg';
import type { Box } from '../course';
import { ball, lit, part, wire } from '../pack';

/**
 * The ten spikes start at 18 degrees and stand 36 apart. Their bases at 58 lie inside the ball of
 * radius 70 painted next, so only the points show. An even count lets the two colours alternate
 * all the way round.
 */
export const eye = (s: Sheet) =>
  Array.from({ length: 10 }, (_, i) =>
    group(part(s, 'M-14 -58L0 -98L14 -58Z', i % 2 ? '#6a4a84' : '#84609c'), { turn: i * 36 + 18 }),
  ).join('') +
  path(circle(0, 0, 70), ball(s, '#7a5494'), { stroke: '#24102c', width: 4 }) +
  path('M-62 0Q0 -62 62 0Q0 62 -62 0Z', ball(s, '#d0ff5a'), { stroke: '#24102c', width: 5 }) +
  path('M0 -38Q17 0 0 38Q-17 0 0 -38Z', '#14240a') +
  path(circle(-18, -14, 8, 6), '#ffffff');

/**
 * The lower half is half an ellipse, 30 wide to either side and 32 deep, which takes the shell
 * from its point at -46 down to 44.
 */
export const egg = (s: Sheet) =>
  path('M0 -46Q32 -12 30 12A30 32 0 0 1 -30 12Q-32 -12 0 -46Z', ball(s, '#8ad84a'), {
    stroke: '#24400c',
    width: 4,
  }) + path('M-18 -6Q0 10 18 -6M-26 16Q0 32 26 16', 'none', { stroke: '#4a8a1c', width: 5 });

/**
 * Nine blades of 20 degrees fill the half turn from -180 to 0. Being odd in number, they begin and
 * end on the same gold.
 */
export const fan = (s: Sheet) =>
  Array.from({ length: 9 }, (_, i) => {
    // Dividing by 57.2958 turns degrees into radians. The next line's angle is 20 degrees further
    // on, the same as the following blade's start, so blades meet edge to edge.
    const a = (-180 + i * 20) / 57.2958;
    const b = (-160 + i * 20) / 57.2958;
    // The middle point reaches further out than the two corners, which gives each blade its peak.
    // For i = 4 the angles are -100 and -80: the corners lie near y -74 and the tip at 74 - 160 =
    // -86.
    return part(
      s,
      polygon([
        [0, 74],
        [Math.cos(a) * 96, 74 + Math.sin(a) * 150],
        [Math.cos((a + b) / 2) * 100, 74 + Math.sin((a + b) / 2) * 160],
        [Math.cos(b) * 96, 74 + Math.sin(b) * 150],
      ]),
      i % 2 ? '#0f6a6c' : '#e8bc5a',
    );
  }).join('') +
  [56, 36]
    .map((r, i) =>
      path(`M${-r} 74A${r} ${r} 0 0 1 ${r} 74Z`, lit(s, i ? '#f4e0a8' : '#16303a'), {
        stroke: '#e8bc5a',
        width: 5,
      }),
    )
    .join('') +
  part(s, roundRect(-98, 72, 196, 18, 3), '#e8bc5a');

/**
 * The tracery has the frame's colour so the two look like one piece of stone. The warm pane is
 * painted last and is see-through, tinting the glass at the lower left without hiding it.
 */
export const gothicWindow = (s: Sheet) =>
  part(s, 'M-64 94V-10Q-60 -70 0 -98Q60 -70 64 -10V94Z', '#8a84a0') +
  path('M-46 84V-4Q-42 -48 0 -72Q42 -48 46 -4V84Z', lit(s, '#4a5cd8'), { stroke: '#1c1830', width: 5 }) +
  path('M0 84V-8M-46 34H46M-46 -4Q-22 -24 0 -4Q22 -24 46 -4', 'none', { stroke: '#8a84a0', width: 8 }) +
  path(circle(0, -36, 19), '#8a84a0') +
  path(circle(0, -36, 13), ball(s, '#e8384c')) +
  path('M-34 84V40H-8V84Z', '#e8b84a', { opacity: 0.45 });

/**
 * One lobe above the centre is repeated at quarter turns. Neighbouring centres are about 30 apart
 * and the radius is 20, so the lobes overlap, and the disc painted last covers the crowded middle.
 */
export const quatrefoil = (s: Sheet) =>
  [0, 90, 180, 270]
    .map((turn) =>
      group(path(circle(0, -21, 20), lit(s, '#a49ebc'), { stroke: '#2a2440', width: 4 }), { turn }),
    )
    .join('') + path(circle(0, 0, 17), ball(s, '#e8384c'), { stroke: '#2a2440', width: 4 });

/**
 * The ribs run from the outside in so that the middle one lies on top. They shrink with distance
 * from the centre: 44 by 66 at x 0, 39.2 by 60 at 30 and about 35 by 55 at 56. The face is a
 * single path, so eyes and mouth share one fill.
 */
export const pumpkin = (s: Sheet) =>
  wire('M0 -52Q-4 -80 18 -90', '#5a7a2c', 14) +
  [-56, 56, -30, 30, 0]
    .map((x) =>
      path(circle(x, 16, 44 - Math.abs(x) * 0.16, 66 - Math.abs(x) * 0.2), ball(s, '#ff8a1e'), {
        stroke: '#6a2804',
        width: 4,
      }),
    )
    .join('') +
  path(
    'M-54 -2L-16 -2L-34 -32ZM54 -2L16 -2L34 -32ZM-58 26Q0 50 58 26Q44 66 20 58L14 46L4 62L-10 60L-16 46L-26 56Q-48 50 -58 26Z',
    s.radial(['#fffbd0', '#ffd84a', '#ffa51e']),
    { stroke: '#5a2004', width: 4 },
  );

/**
 * The right half is written out first and the left repeats it with x negated in reverse order, so
 * a change to one wing has to be made in the other.
 */
export const bat = (s: Sheet) =>
  part(
    s,
    'M0 -14Q8 -22 14 -20L12 -8Q30 -34 48 -24Q40 -8 44 10Q32 2 26 12Q14 6 0 26Q-14 6 -26 12Q-32 2 -44 10Q-40 -8 -48 -24Q-30 -34 -12 -8L-14 -20Q-8 -22 0 -14Z',
    '#6a4a94',
  ) + path(circle(-6, -4, 3.5) + circle(6, -4, 3.5), '#ffe14a');

/**
 * The yellow triangle lies on a larger dark one, which shows as a border, 14 deep along the
 * bottom. The smaller corner radius goes with the smaller triangle.
 */
export const hazard = (s: Sheet) =>
  part(
    s,
    softPolygon(
      [
        [0, -98],
        [98, 78],
        [-98, 78],
      ],
      16,
    ),
    '#2a2c34',
  ) +
  part(
    s,
    softPolygon(
      [
        [0, -74],
        [76, 64],
        [-76, 64],
      ],
      10,
    ),
    '#ffc41f',
  ) +
  part(
    s,
    polygon([
      [14, -44],
      [-28, 22],
      [-2, 22],
      [-16, 58],
      [34, 0],
      [6, 0],
      [24, -44],
    ]),
    '#2a2c34',
  );

/**
 * The circle shares a path with the cog, and evenodd cuts it out as a real hole instead of a
 * painted disc.
 */
export const nut = (s: Sheet) =>
  metal(s, `${cog(0, 0, 6, 34, 11)}${circle(0, 0, 17)}`, { colour: '#a8b4c4', bevel: 8, rule: 'evenodd' });

/**
 * The handle is laid along the x axis and then turned to point up and right. Its inner end lies
 * inside the pan's circle, so the pan must be painted after it.
 */
export const pan = (s: Sheet) =>
  group(part(s, roundRect(54, -12, 60, 24, 11), '#8a4a2c'), { turn: -38 }) +
  path(circle(-10, 12, 78), lit(s, '#4a5060'), { stroke: '#14161c', width: 4 }) +
  path(circle(-10, 12, 62), s.radial(['#5a6070', '#2a2e3a'])) +
  path(
    smooth([
      [-58, 12],
      [-44, -24],
      [-10, -36],
      [24, -28],
      [40, 2],
      [26, 38],
      [-8, 52],
      [-40, 42],
    ]),
    ball(s, '#f8f8f0'),
    { stroke: '#c8c4b0', width: 3 },
  ) +
  path(circle(-8, 6, 22), ball(s, '#ffb41f'), { stroke: '#c87a0c', width: 3 });

/**
 * The leaves are centred near the top of the fruit, so some points stand clear of it while others
 * lie on its skin.
 */
export const tomato = (s: Sheet) =>
  path(circle(0, 6, 42, 38), ball(s, '#f0442c'), { stroke: '#6a1208', width: 4 }) +
  path(star(0, -26, 5, 26, 9), lit(s, '#5ab83c'), { stroke: '#1f4a10', width: 3 });

/**
 * The bubbles are centre and radius and are not clipped, so they must stay below the liquid's
 * surface by their own numbers. The long glint comes last because it runs over both glass and
 * liquid.
 */
export const flask = (s: Sheet) =>
  path('M-20 -92H20V-36L76 62Q88 92 58 94H-58Q-88 92 -76 62L-20 -36Z', lit(s, '#d8f4fa'), {
    stroke: '#2a4a5c',
    width: 5,
  }) +
  path('M-44 16Q0 4 44 16L68 64Q76 84 54 86H-54Q-76 84 -68 64Z', lit(s, '#3ad87a'), {
    stroke: '#0f6a34',
    width: 3,
  }) +
  [
    [-20, 44, 12],
    [16, 60, 9],
    [26, 30, 8],
    [-2, 22, 6],
  ]
    .map(([x, y, r]) => path(circle(x, y, r), '#d0ffe0', { opacity: 0.85 }))
    .join('') +
  part(s, roundRect(-28, -98, 56, 16, 7), '#a8c8d8') +
  path('M-10 -78V-34L-52 40', 'none', { stroke: '#ffffff', width: 7, opacity: 0.75 });

/**
 * An ellipse looks the same after half a turn, so 0, 60 and 120 degrees give evenly spread orbits.
 * Each is stroked 10 wide in dark and then 5 in light, leaving an outline of 2.5 on both sides
 * that also separates the orbits where they cross.
 */
export const atom = (s: Sheet) =>
  [0, 60, 120]
    .map((turn) =>
      group(
        path(circle(0, 0, 46, 17), 'none', { stroke: '#1c5a7a', width: 10 }) +
          path(circle(0, 0, 46, 17), 'none', { stroke: '#5ad8f0', width: 5 }),
        { turn },
      ),
    )
    .join('') + path(circle(0, 0, 12), ball(s, '#ff5a6a'), { stroke: '#5a1020', width: 3 });

/**
 * The dark glass is the visor frame moved in by 10 on every side. The ear pieces are centred on x
 * -88 and 88, the edge of the shell, and painted over it.
 */
export const helmet = (s: Sheet) =>
  part(s, 'M-66 60H66V92H-66Z', '#c8d4e4') +
  path(circle(0, -4, 88), ball(s, '#e8eef8'), { stroke: '#4a5a7a', width: 4 }) +
  path(roundRect(-62, -48, 124, 88, 42), lit(s, '#ffb43c'), { stroke: '#4a5a7a', width: 7 }) +
  path(roundRect(-52, -38, 104, 68, 34), s.linear(['#2a3c8a', '#14204a', '#5a3c9c']), {}) +
  path('M-38 -16Q-30 -30 -8 -30', 'none', { stroke: '#ffffff', width: 9, opacity: 0.85 }) +
  path(star(22, 6, 4, 12, 3) + star(0, -10, 4, 7, 2), '#ffffff') +
  [-1, 1].map((k) => part(s, roundRect(k * 88 - 12, -24, 24, 40, 8), '#e8505c')).join('');

/**
 * Four pins are repeated for each side by quarter turns, sixteen in all. They reach in to 60 while
 * the body starts at 70, so it hides their inner 10 units and has to follow them.
 */
export const chip = (s: Sheet) =>
  [-54, -18, 18, 54]
    .map((x) =>
      [0, 90, 180, 270]
        .map((turn) => group(part(s, roundRect(x - 7, -96, 14, 36, 3), '#e8d08a'), { turn }))
        .join(''),
    )
    .join('') +
  part(s, roundRect(-70, -70, 140, 140, 12), '#2a3440') +
  part(s, roundRect(-42, -42, 84, 84, 8), '#14202a') +
  path('M-22 -22H8V-4H22V22H-22Z', 'none', { stroke: '#3af0a0', width: 6 }) +
  path(circle(-22, -22, 7) + circle(22, 22, 7), '#b0ffd8') +
  path(circle(-54, -54, 6), '#e8d08a');

/**
 * The legs differ in length, ending at 46 and 40. The collar is painted last, over both the tops
 * of the legs and the flat edge of the dome.
 */
export const diode = (s: Sheet) =>
  wire('M-12 20V46M12 20V40', '#c8d0d8', 5) +
  path('M-26 20V-14A26 26 0 0 1 26 -14V20Z', ball(s, '#ff4a5a'), { stroke: '#5a0c1c', width: 4 }) +
  part(s, roundRect(-32, 14, 64, 12, 5), '#c82c40');

/**
 * The lens radius of 18 slightly overlaps the ring's inner 17, closing the gap between glass and
 * brass. The strap is drawn before the goggles so that it passes behind them.
 */
export const hat = (s: Sheet) =>
  part(s, 'M-96 66Q0 102 96 66Q92 46 60 48H-60Q-92 46 -96 66Z', '#4a3028') +
  part(s, 'M-56 56L-64 -78Q0 -98 64 -78L56 56Q0 74 -56 56Z', '#5c3c30') +
  path('M-60 10Q0 28 60 10L58 44Q0 62 -58 44Z', lit(s, '#c8783c'), { stroke: '#2c160c', width: 4 }) +
  wire('M-60 26Q0 44 60 26', '#7a4a2c', 9) +
  [-28, 28]
    .map(
      (x) =>
        metal(s, ring(x, 26, 27, 17), { colour: METALS.brass, bevel: 7 }) +
        path(circle(x, 26, 18), lit(s, '#3ad0c0'), { stroke: '#2c160c', width: 3 }) +
        path(circle(x - 6, 20, 5, 4), '#ffffff'),
    )
    .join('');

/**
 * The shank starts at -4, above the bow's lowest point at -2, so the two pieces overlap instead of
 * merely touching.
 */
export const key = (s: Sheet) =>
  metal(s, `${circle(0, -24, 22)}${circle(0, -24, 11)}`, {
    colour: METALS.brass,
    bevel: 6,
    rule: 'evenodd',
  }) + part(s, 'M-5 -4H5V24H20V32H5V38H16V46H-5Z', METALS.brass);

/** A tube of light. */
export const tube = (d: string, colour: string, width = 6) =>
  path(d, 'none', { stroke: colour, width: width * 3.4, opacity: 0.3 }) +
  path(d, 'none', { stroke: colour, width: width * 1.5 }) +
  path(d, 'none', { stroke: '#ffffff', width: width * 0.55 });

/**
 * The dark bars over the sun grow towards the bottom, 4, 6 and 8 high. Trunk and fronds are one
 * path, so tube lays the glow of the whole palm before any bright core; split up, a later frond's
 * glow would dim the trunk's core.
 */
export const neonSign = (s: Sheet) =>
  path(circle(0, 0, 92), s.linear(['#2a0f4c', '#12062c'], { angle: 90 })) +
  path(circle(0, 4, 52), s.linear(['#ffe14a', '#ff5a9a', '#c82ce0'], { angle: 90 })) +
  [18, 31, 43].map((y, i) => path(roundRect(-56, y, 112, 4 + i * 2, 0), '#1c0a38')).join('') +
  tube(circle(0, 0, 90), '#ff3ca8', 5) +
  tube(
    'M34 62Q30 10 14 -14M14 -14Q-10 -26 -26 -8M14 -14Q-4 -44 -26 -38M14 -14Q20 -48 44 -46M14 -14Q44 -26 58 -4',
    '#3af0ff',
    5,
  );

/**
 * No sheet is needed because tube uses plain strokes and no gradients. The inner triangle's width
 * of 4 gives strokes of 13.6, 6 and 2.2.
 */
export const neonTriangle = () =>
  tube(
    polygon([
      [0, -40],
      [40, 32],
      [-40, 32],
    ]),
    '#3af0ff',
    5,
  ) +
  tube(
    polygon([
      [0, -10],
      [16, 19],
      [-16, 19],
    ]),
    '#ff3ca8',
    4,
  );

/** Copper lines that turn by 45 degrees, with their eyes. */
export const traces = (_: Sheet, { x, y, w, h }: Box, next: () => number) => {
  // Everything below is worked out as u along the strip and v across it, and put alone knows which
  // of them is x.
  const standing = h > w;
  const [length, thick] = standing ? [h, w] : [w, h];
  // The result is "x y" in whole numbers. The eyes further down split on that single space, so the
  // format is relied on twice.
  const put = (u: number, v: number) =>
    standing ? `${Math.round(x + v)} ${Math.round(y + u)}` : `${Math.round(x + u)} ${Math.round(y + v)}`;
  // About one line is laid per 60 units of length: 10 on a strip of 600, none on one shorter than
  // 30. Each line takes three numbers from next in the order u, v, du; changing that order changes
  // the pattern for the same sequence.
  const runs = Array.from({ length: Math.round(length / 60) }, () => {
    const u = next() * length * 0.9;
    // Taking next as a fraction from 0 to 1, this lies between 0.15 and 0.65 of the thickness. The
    // later shift of 0.2 brings the most to 0.85, so the line stays inside the strip's long edges.
    const v = thick * (0.15 + next() * 0.5);
    const du = 40 + next() * 80;
    // The bend adds the same amount to u and v, which makes it 45 degrees apart from rounding. On
    // a strip of 600 by 50 with next giving 0.5 each time, the points are (270, 20), (302, 20),
    // (312, 30) and (360, 30).
    return {
      d: `M${put(u, v)}L${put(u + du * 0.4, v)}L${put(u + du * 0.4 + thick * 0.2, v + thick * 0.2)}L${put(u + du + thick * 0.2, v + thick * 0.2)}`,
      ends: [put(u, v), put(u + du + thick * 0.2, v + thick * 0.2)],
    };
  });
  // All lines go into one path, and the eyes follow so that they cover the line ends.
  return (
    path(runs.map((run) => run.d).join(''), 'none', { stroke: '#5af0a8', width: 3.5, opacity: 0.85 }) +
    runs
      .flatMap((run) => run.ends)
      .map((p) => {
        // Reading the coordinates back from the text puts each eye on the same rounded point as
        // its line's end.
        const [px, py] = p.split(' ').map(Number);
        return path(circle(px, py, 5.5), '#e8d08a', { stroke: '#0c3a28', width: 2.5 });
      })
      .join('')
  );
};

/**
 * The as const marks keep these words as literal types instead of string, so the object still fits
 * where only certain names are accepted.
 */
export const hazardStripes = {
  material: 'metal' as const,
  colour: '#f0b41c',
  second: '#2a2c34',
  joint: 'stripes' as const,
  surface: { mottle: 0.14, shine: 0.2 },
};

/**
 * The scatter is arithmetic, not random, so it is the same on every call. Steps of 97 modulo 380
 * and 61 modulo 360 spread the windows without repeating a place, and odd ones move 1060 to the
 * right to form a second cluster: i = 1 lands at (1407, 481), i = 2 at (444, 542). These are fixed
 * coordinates, not drawn around the origin.
 */
export const cityLights = (colour: string) =>
  path(
    Array.from({ length: 70 }, (_, i) =>
      roundRect(250 + ((i * 97) % 380) + (i % 2 ? 1060 : 0), 420 + ((i * 61) % 360), 9, 15, 2),
    ).join(''),
    colour,
    { opacity: 0.75 },
  );
