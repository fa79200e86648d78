/** The signs of the eight worlds. */
import { tones } from '../colour';
import { glow } from '../light';
import { facets, jewel, metal, stone, wood } from '../materials';
import { gemstone, rivet, sparkle } from '../motifs';
import { points } from '../place';
import { circle, cog, corners, roundRect, smooth } from '../shapes';
import { group, path, type Sheet } from '../svg';
import { C, rimmed } from './rim';

export function oak(sheet: Sheet) {
  const green = '#3fae3a';
  const puff = smooth(
    points(
      '128 8, 176 18, 206 48, 238 74, 236 118, 204 146, 160 152, 128 160, 92 152, 50 146, 20 116, 22 72, 52 46, 82 18',
    ),
  );
  // The crown is painted after the trunk and hides its flat top at y 130. The fruits take their
  // colours by index from a list of four, so a fifth point would need a fifth colour.
  return rimmed(
    sheet,
    wood(
      sheet,
      'M104 130H152C150 180 160 214 194 242C166 238 150 244 128 248C106 244 90 238 62 242C96 214 106 180 104 130Z',
      { colour: '#9a5f2c', bevel: 11, grain: 0.25, frequency: [0.08, 0.01] },
    ) +
      jewel(sheet, puff, { colour: green, bevel: 34, shine: 0.5 }) +
      points('74 74, 150 54, 196 102, 112 116')
        .map(([x, y], i) =>
          jewel(sheet, circle(x, y, 13), {
            colour: ['#ff3d55', '#ffd23a', '#ff3d55', '#ffd23a'][i],
            bevel: 8,
          }),
        )
        .join(''),
    5,
  );
}

/**
 * The sun comes first so that the pyramid stands before it. The two faces share the edge from 108
 * 40 to 138 232, and the pale cap is last, to cover the upper ends of both.
 */
export const pyramid = (sheet: Sheet) =>
  rimmed(
    sheet,
    path(circle(186, 70, 50), sheet.radial(['#fffbd0', '#ffd23a', '#ff9a1f'])) +
      path('M108 40L10 232H138Z', sheet.linear(['#ffe3a0', '#e8b258'], { angle: 80 })) +
      path('M108 40L138 232H246Z', sheet.linear(['#c98a3a', '#8f5420'], { angle: 80 })) +
      path('M84 88L124 90L158 88M60 136L130 140L190 136M36 184L135 190L218 184', 'none', {
        stroke: '#8f5420',
        width: 5,
        opacity: 0.6,
      }) +
      path('M108 40L88 80L113 82L132 78Z', '#fff8d0'),
    5,
  );

/**
 * `colour` reaches only the wide dark stroke under the arms; the pale stroke and the middle stone
 * keep fixed colours.
 */
export const snowflake = (sheet: Sheet, { colour = '#9fe6ff' } = {}) => {
  // One arm is drawn from the origin upwards, then moved to the middle and turned in steps of 60.
  // Its path carries no stroke, because it inherits one from the group it is put into.
  const arm = [0, 60, 120, 180, 240, 300]
    .map((a) =>
      group('<path d="M0 0V-112M0 -62L-30 -90M0 -62L30 -90M0 -34L-22 -54M0 -34L22 -54"/>', {
        x: C,
        y: C,
        turn: a,
      }),
    )
    .join('');
  // The same arms are used twice: 24 wide and dark, then 13 wide and pale, which leaves an edge of
  // 5.5 on either side. The facets hide the crossing in the middle.
  return rimmed(
    sheet,
    `<g fill="none" stroke="${tones(colour).dark}" stroke-width="24" stroke-linecap="round">${arm}</g><g fill="none" stroke="#f4fdff" stroke-width="13" stroke-linecap="round">${arm}</g>${facets(sheet, corners(C, C, 6, 30), { colour: '#4fc3ff', width: 10 })}`,
    5,
  );
};

export function shell(sheet: Sheet) {
  const d = smooth(
    points(
      '128 244, 94 226, 30 182, 10 122, 30 62, 78 24, 128 12, 178 24, 226 62, 246 122, 226 182, 162 226',
    ),
    0.9,
  );
  // Each rib starts at 128 236, with its control point halfway across: the one for x 24 is 'M128
  // 236Q76 130 24 90'. The clip cuts the ribs that end above the outline, and the pearl covers the
  // place where they meet.
  return rimmed(
    sheet,
    jewel(sheet, d, { colour: '#ff7a9e', bevel: 24 }) +
      group(
        path(
          [24, 62, 106, 150, 194, 232]
            .map((x, i) => `M128 236Q${(x + 128) / 2} 130 ${x} ${[90, 34, 8, 8, 34, 90][i]}`)
            .join(''),
          'none',
          { stroke: '#b8235e', width: 7, opacity: 0.75 },
        ),
        { clip: sheet.clip(d) },
      ) +
      jewel(sheet, circle(C, 206, 36), { colour: '#e8f4ff', bevel: 20 }),
    5,
  );
}

export function volcano(sheet: Sheet) {
  // The hill is both the painted stone and the clip of the lava, so the streams and their glow end
  // at its slopes.
  const hill = 'M90 78H168L246 236C180 250 76 250 10 236Z';
  // The flames reach down to y 92 and are painted before the hill, whose top at 78 hides their
  // lower edge.
  return rimmed(
    sheet,
    jewel(
      sheet,
      'M84 92C66 70 62 44 44 30C72 30 88 40 98 54C104 34 112 16 132 2C138 20 148 32 156 50C168 34 186 28 208 30C190 46 186 72 172 92Z',
      { colour: '#ff6a14', bevel: 14, shine: 0.4 },
    ) +
      path(
        'M100 90C92 72 100 62 110 66C114 50 122 44 130 36C134 50 144 56 146 68C156 62 162 74 156 90Z',
        '#ffe45a',
      ) +
      stone(sheet, hill, { colour: '#6b3b46', bevel: 14, grain: 0.35 }) +
      group(
        path(
          'M88 76H170C172 104 178 120 196 142C186 150 178 142 168 128C160 160 166 184 176 212C162 222 152 206 146 180C140 150 132 132 122 128C112 146 110 172 96 180C88 174 92 150 96 128C84 140 74 146 66 140C80 120 88 100 88 76Z',
          sheet.linear(['#fff07a', '#ffab1f', '#f2330f'], { angle: 90 }),
          { filter: glow(sheet, '#ff5a12', 5) },
        ),
        { clip: sheet.clip(hill) },
      ),
    5,
  );
}

/**
 * The dark path fills exactly the gaps between the pillars, such as 62 to 87, so moving a pillar
 * means changing that path too. Roof and steps are painted later and overlap the pillars' ends.
 */
export const temple = (sheet: Sheet) =>
  rimmed(
    sheet,
    [34, 87, 141, 194]
      .map((x) => stone(sheet, roundRect(x, 92, 28, 116, 5), { colour: '#d8c9a6', bevel: 8, grain: 0.12 }))
      .join('') +
      path('M62 92H87V208H62ZM115 92H141V208H115ZM169 92H194V208H169Z', '#2b4a3c') +
      stone(sheet, 'M128 14L244 78V98H12V78Z', { colour: '#e6d7b0', bevel: 9, grain: 0.14 }) +
      gemstone(sheet, C, 66, 14, '#00a85a') +
      stone(sheet, roundRect(20, 204, 216, 20, 4) + roundRect(8, 224, 240, 22, 5), {
        colour: '#cbb98f',
        bevel: 7,
        grain: 0.14,
      }) +
      group(
        path('M20 98C34 120 26 140 40 160M226 98C220 116 232 130 222 146', 'none', {
          stroke: '#4fb33a',
          width: 11,
        }),
      ),
    5,
  );

/**
 * The inner circles become holes through the 'evenodd' rule. The small cog is painted second and
 * lies over the large one where they mesh.
 */
export const cogs = (sheet: Sheet) =>
  rimmed(
    sheet,
    metal(sheet, cog(98, 150, 10, 72, 20) + circle(98, 150, 24), {
      colour: '#d99a2e',
      bevel: 9,
      rule: 'evenodd',
    }) +
      metal(sheet, cog(188, 68, 8, 44, 16) + circle(188, 68, 14), {
        colour: '#c8643c',
        bevel: 7,
        rule: 'evenodd',
      }) +
      path(circle(98, 150, 44), 'none', { stroke: '#7c4a14', width: 6, opacity: 0.6 }) +
      corners(98, 150, 5, 48)
        .map(([x, y]) => rivet(sheet, x, y, 6, '#ffd98a'))
        .join(''),
    5,
  );

/** A planet of crystal with its ring. */
export const planet = (sheet: Sheet, { colour = '#8f3df0' }: { colour?: string } = {}) => {
  const ball = circle(C, C, 78);
  // The ends are cut off square, since the two halves of the ring meet end to end and longer caps
  // would show there.
  const band = (d: string) =>
    path(d, 'none', { stroke: '#ffb04a', width: 20, cap: 'butt' }) +
    path(d, 'none', { stroke: '#ffe9a8', width: 7, cap: 'butt' });
  // The two arcs differ in their sweep flag: the upper half goes behind the ball and the lower one
  // before it. The stripes are turned in an inner group and clipped in an outer one, because the
  // clip is given in coordinates of the box.
  return rimmed(
    sheet,
    group(band('M-122 0A122 34 0 0 1 122 0'), { x: C, y: C, turn: -22 }) +
      jewel(sheet, ball, { colour, bevel: 30 }) +
      group(
        group(
          path('M-90 -34Q0 -10 90 -34V-18Q0 8 -90 -18ZM-90 30Q0 52 90 30V40Q0 66 -90 40Z', '#ffb0ff', {
            opacity: 0.5,
          }),
          { x: C, y: C, turn: -22 },
        ),
        { clip: sheet.clip(ball) },
      ) +
      group(band('M-122 0A122 34 0 0 0 122 0'), { x: C, y: C, turn: -22 }) +
      sparkle(38, 40, 22) +
      sparkle(216, 214, 17),
    5,
  );
};
