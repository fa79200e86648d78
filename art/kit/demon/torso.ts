/** His chest, open to the lights that he has stolen, and his wings. */
import { mix, shade } from '../colour';
import { surface } from '../light';
import type { Point } from '../place';
import { circle, smooth } from '../shapes';
import { group, path, round, type Sheet } from '../svg';
import { EMBER, HIDE, HORN, HOT, LINE, PLATE, STOLEN } from './colours';
import type { Anatomy } from './limbs';
import { bow, mid, taper, tube } from './lines';

/** The open ribs, and what burns behind them. */
export function chest(
  sheet: Sheet,
  { flesh, plate, bone, ember }: Anatomy,
  { breath, furnace, phase }: { breath: number; furnace: number; phase: number },
) {
  // The breath widens the body around x 0, so both sides move alike: a breath of 1 turns 206 into
  // about 211.8.
  const wide = 1 + breath * 0.028;
  const w = (x: number) => x * wide;
  // Draws a part for the left and then for the right. The parts below multiply their x by the
  // number they get, which makes one the mirror image of the other.
  const both = (draw: (n: number) => string) => draw(-1) + draw(1);
  // Points that go through w swell with the breath, while those from y 190 down hold still. The
  // same outline later clips the halo and the shadow, so both follow the breath too.
  const outlineOfTrunk = smooth([
    [0, -160],
    [w(110), -150],
    [w(206), -90],
    [w(212), 0],
    [w(168), 96],
    [122, 190],
    [104, 290],
    [70, 400],
    [-70, 400],
    [-104, 290],
    [-122, 190],
    [w(-168), 96],
    [w(-212), 0],
    [w(-206), -90],
    [w(-110), -150],
  ]);
  const neck = flesh(
    smooth([
      [-78, -190],
      [78, -190],
      [96, -110],
      [60, -60],
      [-60, -60],
      [-96, -110],
    ]),
    { bevel: 26, colour: shade(HIDE, -0.06) },
  );
  const trunk = flesh(outlineOfTrunk, { bevel: 44, deep: 0.2 });
  // The opening widens by the same factor as the trunk, or its edge would slide over the skin with
  // each breath.
  const hollow = smooth([
    [0, -44],
    [w(58), -24],
    [w(104), 40],
    [w(98), 118],
    [62, 196],
    [0, 262],
    [-62, 196],
    [w(-98), 118],
    [w(-104), 40],
    [w(-58), -24],
  ]);
  // The lights stand on a ring around (0, 96), an eighth of a turn apart, the odd ones nearer the
  // middle line. Drift runs through a full turn while phase goes from 0 to 1, so the last frame
  // joins the first. For i = 0 and phase 0 the angle is 0.3 and the light stands at about (59,
  // 131) with radius 15. Each is a wide, fading glow below a small bright core.
  const lights = STOLEN.map((colour, i) => {
    const a = (i / 8) * Math.PI * 2 + 0.3;
    const drift = phase * Math.PI * 2 + i * 2.4;
    const x = Math.cos(a) * (i % 2 ? 34 : 62) + 7 * Math.sin(drift);
    const y = 96 + Math.sin(a) * 88 + 9 * Math.cos(drift);
    const r = 15 + 2 * Math.sin(drift + i);
    return (
      path(
        circle(x, y, r * 2.4),
        sheet.radial([
          [0, colour, 0.95],
          [0.4, colour, 0.5],
          [1, colour, 0],
        ]),
      ) +
      path(
        circle(x, y, r),
        sheet.radial(['#ffffff', mix(colour, '#ffffff', 0.5), colour], { cx: 0.42, cy: 0.4 }),
      )
    );
  }).join('');
  // Furnace may rise above 1, but opacity has no use for more, so the fire and the lights stop
  // growing there.
  const burning = Math.min(1, furnace);
  // The dark hollow with its line comes first and stays visible when the furnace is at 0, where
  // the fire keeps an opacity of 0.2 and the lights 0.4. The clip keeps the glows, 2.4 times as
  // wide as their cores, from spilling onto the skin.
  const fire =
    path(hollow, '#1a0510', { stroke: LINE, width: 12 }) +
    group(
      path(
        hollow,
        sheet.radial(
          [
            [0, HOT],
            [0.3, EMBER],
            [0.62, '#b32a1c'],
            [1, '#3a0a1c'],
          ],
          { cx: 0.5, cy: 0.86, r: 0.8 },
        ),
        { opacity: 0.2 + 0.8 * burning },
      ) + group(lights, { opacity: 0.4 + 0.6 * burning }),
      { clip: sheet.clip(hollow) },
    );
  // Five pairs, 47 apart from y -4 to 184. Only the upper three reach out with the breath, like
  // the outline beside them. The inner ends stop 16 to 20 short of the middle line, which leaves
  // the gap that the fire shows through. Bow and taper get the same count, 6; change them
  // together.
  const ribs = [0, 1, 2, 3, 4]
    .map((i) =>
      both((side) => {
        const y = -4 + i * 47;
        const reach = [w(112), w(124), w(118), 98, 74][i];
        return bone(
          tube(
            bow([side * reach, y - 30], [side * reach * 0.74, y + 28], [side * (16 + i), y + 30], 6),
            taper(18 - i * 1.5, 3, 6),
          ),
          { bevel: 9, colour: mix(HORN, '#8a5a50', 0.25) },
        );
      }),
    )
    .join('');
  // The outer points breathe with the trunk, while those at 14 and 52 keep their distance from the
  // middle line.
  const pecs = both((side) =>
    flesh(
      smooth([
        [side * 14, -106],
        [side * w(100), -134],
        [side * w(196), -88],
        [side * w(190), -14],
        [side * w(124), 8],
        [side * 52, -34],
      ]),
      { bevel: 34, colour: shade(HIDE, 0.02) },
    ),
  );
  // Three muscles a side, each lower one nearer the middle: the upper outer corner goes from (172,
  // 26) to (128, 138).
  const flank = both((side) =>
    [0, 1, 2]
      .map((i) =>
        flesh(
          smooth([
            [side * (172 - i * 22), 26 + i * 56],
            [side * (126 - i * 16), 34 + i * 56],
            [side * (116 - i * 14), 74 + i * 54],
            [side * (150 - i * 22), 84 + i * 54],
          ]),
          { bevel: 15, colour: shade(HIDE, -0.03) },
        ),
      )
      .join(''),
  );
  const collar = both((side) =>
    plate(
      smooth([
        [side * 6, -92],
        [side * 60, -132],
        [side * 140, -158],
        [side * 206, -128],
        [side * 140, -118],
        [side * 70, -90],
        [side * 16, -50],
      ]),
      { bevel: 12 },
    ),
  );
  // The second line starts at (66, -74), a point of the first, so that it branches off; move both
  // together. Ember gets the furnace as it is, without the limit of 1.
  const cracks = both((side) =>
    ember(
      [
        [
          [side * 40, -52],
          [side * 66, -74],
          [side * 88, -68],
          [side * 124, -90],
          [side * 150, -84],
        ],
        [
          [side * 66, -74],
          [side * 70, -92],
          [side * 86, -108],
        ],
        [
          [side * 104, 148],
          [side * 124, 166],
          [side * 112, 190],
          [side * 122, 214],
        ],
        [
          [side * 22, 262],
          [side * 42, 284],
          [side * 34, 310],
          [side * 50, 340],
        ],
      ],
      4.5,
      furnace,
    ),
  );
  const clip = sheet.clip(outlineOfTrunk);
  // The circle is wider than the trunk and needs the clip. Its opacity is full at a furnace of
  // 1.25, later than the fire's.
  const halo = path(
    circle(0, 108, 230),
    sheet.radial([
      [0, EMBER, 0.6],
      [0.5, EMBER, 0.24],
      [1, EMBER, 0],
    ]),
    { opacity: Math.min(1, furnace * 0.8) },
  );
  // The head stands between the light and the chest.
  const shadow = path(
    circle(26, -92, 150, 74),
    sheet.radial([
      [0, '#0d0418', 0.85],
      [0.6, '#0d0418', 0.5],
      [1, '#0d0418', 0],
    ]),
  );
  // What comes later covers what came before. The halo must follow trunk and flank to light them,
  // the ribs must follow the fire to stand before it, and the collar hides where the neck meets
  // the chest. The shadow comes last, to darken whatever lies within the trunk.
  return (
    trunk +
    flank +
    group(halo, { clip }) +
    fire +
    ribs +
    pecs +
    cracks +
    neck +
    collar +
    group(shadow, { clip })
  );
}

/**
 * Draws one wing from its root, with side -1 for left and 1 for right. Nearly all points are given
 * as if the wing were open, and `at` folds, mirrors and lifts them together, so skin and bones
 * stay joined.
 */
export function wing(
  sheet: Sheet,
  { flesh, bone }: Anatomy,
  side: number,
  root: Point,
  spread: number,
  beat: number,
) {
  const open = spread + beat * 0.05;
  const width = side > 0 ? 0.78 : 1;
  // Folding draws the points in to 42 % of their reach and lowers them by 130. With side 1 and no
  // beat, the wrist lies at (185.6, -330) from the root at spread 1, and at (78, -200) at spread
  // 0.
  const at = (x: number, y: number) => [
    root[0] + side * x * width * (0.42 + 0.58 * open),
    root[1] + y + (1 - open) * 130 - beat * 12,
  ];
  const wrist = at(238, -330);
  const tips = [at(392, -250), at(404, 20), at(330, 210), at(206, 330)];
  // Gives the control point for the edge between two tips, moved by the share k towards the wrist,
  // so that the skin hangs inwards. A quadratic curve doesn't reach its control point, so the dip
  // is shallower than k.
  const dip = (a: Point, b: Point, k: number) => {
    const m = mid(a, b);
    return [m[0] + (wrist[0] - m[0]) * k, m[1] + (wrist[1] - m[1]) * k];
  };
  const p = (point: Point) => point.map(round).join(' ');
  // From the root up to the wrist, out to the first tip, down from tip to tip, and back below the
  // root.
  const skin = `M${p(root)}Q${p(at(90, -220))} ${p(wrist)}Q${p(mid(wrist, tips[0], 0.6))} ${p(tips[0])}Q${p(dip(tips[0], tips[1], 0.34))} ${p(tips[1])}Q${p(dip(tips[1], tips[2], 0.36))} ${p(tips[2])}Q${p(dip(tips[2], tips[3], 0.3))} ${p(tips[3])}Q${p(at(120, 170))} ${p(at(20, 190))}Z`;
  const membrane = path(
    skin,
    sheet.linear(['#8a2f6c', '#54205c', '#b8342c'], { angle: side > 0 ? 60 : 110 }),
    { filter: surface(sheet, { bevel: 10, grain: 0.3, frequency: 0.02, mottle: 0.3, height: 0.8 }) },
  );
  // The middle of each finger is pushed 26 outwards and 12 up, which bends it. They get thinner
  // from the first, 12, to the last, 9.
  const fingers = tips.map((tip, i) =>
    flesh(
      tube(
        bow(
          wrist,
          mid(wrist, tip, 0.5).map((v, k) => v + (k === 0 ? side * 26 : -12)),
          tip,
        ),
        taper(12 - i, 3),
      ),
      { bevel: 8, colour: PLATE },
    ),
  );
  const arm = flesh(tube(bow(root, at(96, -210), wrist), taper(28, 16)), {
    bevel: 16,
    colour: shade(PLATE, 0.05),
  });
  const spur = bone(tube(bow(wrist, at(252, -372), at(226, -408), 5), taper(13, 1, 5)), { bevel: 7 });
  // The bones lie on the skin, and the arm comes after the fingers to cover their roots at the
  // wrist.
  return membrane + fingers.join('') + arm + spur;
}
