/** His horned head, with a jaw that drops. */
import { mix, shade } from '../colour';
import { blur, glow } from '../light';
import { polygon, smooth } from '../shapes';
import { group, path, round, type Sheet } from '../svg';
import { EMBER, HIDE, HOT, PLATE, WHITE_HOT } from './colours';
import type { Anatomy } from './limbs';
import { bow, taper, tube } from './lines';

/**
 * All points are measured from the neck, with y negative upwards; drawDemon moves and turns the
 * finished group. Left and right parts come from the same numbers, with x multiplied by side.
 */
export function head(
  sheet: Sheet,
  kit: Anatomy,
  { jaw, eyes, phase }: { jaw: number; eyes: number; phase: number },
) {
  // Whatever hangs on the jaw adds `drop` to its y: -24 when shut, 60 at a full roar, about -14
  // for STANDING. The skull, cheeks, snout and fangs never use it, so they stay still while the
  // mouth opens.
  const { flesh, plate, bone, ember } = kit;
  const drop = jaw * 84 - 24;
  const both = (draw: (n: number) => string) => draw(-1) + draw(1);

  // Two curves joined into ten points. The second drops its first point, as it is the first
  // curve's last and would double it. The radii are made from the line's length, one for each
  // point. Each ring takes its direction from the point before, ends just inside the horn's edge
  // and bows back towards the root.
  const horn = (side: number) => {
    const low = bow([side * 66, -190], [side * 196, -196], [side * 206, -282], 6);
    const line = [...low, ...bow([side * 206, -282], [side * 206, -344], [side * 140, -372], 5).slice(1)];
    const radii = taper(46, 2, line.length, 0.95);
    const rings = [1, 2, 3, 4, 5, 6].map((i) => {
      const [x, y] = line[i];
      const [px, py] = line[i - 1];
      const l = Math.hypot(x - px, y - py);
      const [ux, uy] = [(x - px) / l, (y - py) / l];
      const r = radii[i] * 0.96;
      const d = `M${[x - uy * r, y + ux * r].map(round).join(' ')}Q${[x - ux * 14, y - uy * 14, x + uy * r, y - ux * r].map(round).join(' ')}`;
      return path(d, 'none', { stroke: '#3a2a2c', width: 5, opacity: 0.6 });
    });
    // The same outline as the horn, laid over it to darken it along its length. The angle is
    // mirrored with the side, so both horns darken alike.
    const shadow = path(
      tube(line, radii),
      sheet.linear(
        [
          [0, '#3a1a2c', 0],
          [0.55, '#3a1a2c', 0.1],
          [1, '#2a1024', 0.85],
        ],
        { angle: side > 0 ? 120 : 60 },
      ),
    );
    const small = (x: number, y: number, size: number) =>
      bone(
        tube(
          bow([side * x, y], [side * (x + size), y + 6], [side * (x + size * 1.1), y - size * 0.9], 6),
          taper(size * 0.3, 1, 6),
        ),
        { colour: '#85705f', bevel: 8 },
      );
    return (
      small(98, -118, 46) +
      small(96, -158, 62) +
      bone(tube(line, radii), { bevel: 26 }) +
      shadow +
      rings.join('')
    );
  };

  // The upper edge is fixed and the lower one follows the jaw, so the hole grows with it.
  const throat = smooth([
    [-70, -78],
    [0, -86],
    [70, -78],
    [60, -24 + drop],
    [0, 2 + drop],
    [-60, -24 + drop],
  ]);
  // The wider the jaw, the hotter the throat; the share is capped at 1 for poses that go further.
  const mouth =
    path(throat, '#1c0610') +
    path(
      throat,
      sheet.radial(
        [
          [0, mix('#a32418', HOT, Math.min(1, jaw))],
          [0.45, mix('#6a1218', EMBER, Math.min(1, jaw))],
          [1, '#2a0812'],
        ],
        { cx: 0.5, cy: 0.6, r: 0.6 },
      ),
    );
  // Out along the lower edge, then back along the upper one. The two hinge points at y -106 never
  // move, their neighbours take 0.55 or 0.72 of the drop and the chin takes all of it, so the jaw
  // swings instead of sliding down. At a full roar the chin is at 100 and the outer corner at -13.
  const chin = [
    [-100, -106],
    [-94, -46 + drop * 0.55],
    [-58, 12 + drop],
    [-22, 34 + drop],
    [0, 40 + drop],
    [22, 34 + drop],
    [58, 12 + drop],
    [94, -46 + drop * 0.55],
    [100, -106],
    [70, -50 + drop * 0.72],
    [34, -8 + drop],
    [0, -2 + drop],
    [-34, -8 + drop],
    [-70, -50 + drop * 0.72],
  ];
  // The root follows the whole drop, the tip 0.86 of it, so the tusk reaches up a little longer as
  // the mouth opens.
  const tusk = (side: number) =>
    bone(
      tube(
        bow([side * 52, 2 + drop], [side * 84, -30 + drop], [side * 74, -92 + drop * 0.86], 6),
        taper(15, 1, 6),
      ),
      { bevel: 8 },
    );
  const beard = [-40, -14, 14, 40]
    .map((x) =>
      bone(
        tube(
          [
            [x, 14 + drop],
            [x * 1.06, 44 + drop],
            [x * 1.02, (Math.abs(x) > 20 ? 66 : 84) + drop],
          ],
          [12, 9, 1],
        ),
        { colour: '#85705f', bevel: 7 },
      ),
    )
    .join('');
  const lowTeeth = [-24, -8, 8, 24]
    .map((x) =>
      bone(
        polygon([
          [x - 7, 0 + drop],
          [x + 7, 0 + drop],
          [x, -28 + drop],
        ]),
        { bevel: 4 },
      ),
    )
    .join('');
  // Beard and teeth lie under the flesh, which hides their roots; the tusks stand in front of it.
  const lowerJaw =
    beard + lowTeeth + flesh(smooth(chin), { bevel: 15, colour: shade(HIDE, -0.03) }) + both(tusk);
  // Fixed to the skull, which is drawn later and covers their roots. The pair at 38 is the
  // longest, down to -24.
  const fangs = [-56, -38, -19, 0, 19, 38, 56]
    .map((x) =>
      bone(
        polygon([
          [x - 9, -84],
          [x + 9, -84],
          [x, Math.abs(x) === 38 ? -24 : -50],
        ]),
        { bevel: 5 },
      ),
    )
    .join('');

  const skull = flesh(
    smooth([
      [0, -246],
      [62, -236],
      [104, -196],
      [116, -142],
      [110, -100],
      [76, -78],
      [34, -84],
      [0, -80],
      [-34, -84],
      [-76, -78],
      [-110, -100],
      [-116, -142],
      [-104, -196],
      [-62, -236],
    ]),
    { bevel: 30 },
  );
  const cheek = (side: number) =>
    flesh(
      smooth([
        [side * 40, -112],
        [side * 84, -118],
        [side * 122, -146],
        [side * 124, -112],
        [side * 98, -82],
        [side * 62, -74],
        [side * 40, -84],
      ]),
      { bevel: 13, colour: shade(HIDE, 0.03) },
    );
  // A soft shadow under the eye; cheeks and brows come later and cover its rim.
  const socket = (side: number) =>
    path(
      smooth([
        [side * 18, -128],
        [side * 54, -166],
        [side * 112, -176],
        [side * 110, -128],
        [side * 62, -106],
      ]),
      '#12061c',
      { filter: blur(sheet, 5), opacity: 0.85 },
    );
  const brow = (side: number) =>
    plate(
      smooth(
        [
          [side * 2, -126],
          [side * 34, -146],
          [side * 78, -168],
          [side * 136, -196],
          [side * 112, -218],
          [side * 60, -212],
          [side * 22, -192],
          [side * 2, -176],
        ],
        0.8,
      ),
      { bevel: 15 },
    );
  // Lies over the seam where the two brows nearly meet.
  const crest = plate(
    smooth(
      [
        [0, -122],
        [20, -160],
        [26, -214],
        [0, -268],
        [-26, -214],
        [-20, -160],
      ],
      0.8,
    ),
    { bevel: 13, colour: shade(PLATE, 0.05) },
  );
  const snout =
    flesh(
      smooth([
        [-17, -134],
        [17, -134],
        [26, -106],
        [40, -88],
        [26, -76],
        [-26, -76],
        [-40, -88],
        [-26, -106],
      ]),
      { bevel: 13 },
    ) +
    both((side) =>
      path(
        polygon([
          [side * 8, -86],
          [side * 25, -92],
          [side * 19, -80],
        ]),
        '#160818',
        { stroke: '#160818', width: 4 },
      ),
    );
  // Opacity can't pass 1, so anything above that goes into the glow's size alone: 13 at 1, 16.5 at
  // 1.5.
  const heat = Math.min(1, eyes);
  const eye = (side: number) => {
    const big = polygon([
      [side * 24, -124],
      [side * 58, -145],
      [side * 98, -158],
      [side * 84, -134],
      [side * 50, -119],
    ]);
    const small = polygon([
      [side * 74, -110],
      [side * 102, -124],
      [side * 96, -108],
    ]);
    const light = path(big + small, sheet.linear([WHITE_HOT, HOT, EMBER], { angle: 90 }), { opacity: heat });
    // An eye that is nearly out gets no light and no filter; the dark slit below is drawn all the
    // same.
    const lit =
      heat > 0.04
        ? group(light, { filter: glow(sheet, EMBER, 6 + 7 * eyes, { strength: 0.9 * heat, margin: 1.2 }) })
        : '';
    return path(big + small, '#15060f', { stroke: '#15060f', width: 7 }) + lit;
  };
  // Pulses once a breath between 0.6 and 1 of the eyes' heat, and goes dark with them.
  const sign = ember(
    [
      [
        [0, -244],
        [1, -214],
        [0, -178],
      ],
      [
        [-15, -220],
        [-6, -206],
        [0, -198],
      ],
      [
        [15, -220],
        [6, -206],
        [0, -198],
      ],
    ],
    4,
    heat * (0.8 + 0.2 * Math.sin(phase * 2 * Math.PI)),
  );
  // Back to front. The skull has to follow the fangs and the jaw to hide where they join, and the
  // eyes have to follow sockets and cheeks to shine over them.
  return [
    both(horn),
    mouth,
    fangs,
    lowerJaw,
    skull,
    both(socket),
    both(cheek),
    snout,
    both(eye),
    both(brow),
    crest,
    sign,
  ].join('');
}
