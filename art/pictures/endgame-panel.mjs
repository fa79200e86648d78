/** The panel of the last pages: a slab of night in a golden frame, with the lights of all eight worlds set in it. */
import { fade, mix, shade } from '../kit/colour.mjs';
import { blur, dropShadow, glow, innerShadow } from '../kit/light.mjs';
import { METALS, metal, stone } from '../kit/materials.mjs';
import { gemstone } from '../kit/motifs.mjs';
import { circle, polygon, ring, roundRect, smooth } from '../kit/shapes.mjs';
import { createSheet, group, path, scatter } from '../kit/svg.mjs';

const WIDTH = 1500;
const HEIGHT = 940;
const MIDDLE = WIDTH / 2;

/**
 * The row of lights in panel() is laid out for exactly eight entries: it centres on index 3.5 and
 * opens its gap after index 3. Adding or removing a colour would push the row off the middle
 * unless that sum changes too.
 */
const WORLD_LIGHTS = ['#57d957', '#ffb52e', '#5fdcff', '#ff5fa8', '#a06bff', '#f4f7ff', '#3f8dff', '#ff8a2e'];

/** One corner's ornament, for the upper left; the others mirror it. */
function corner(sheet) {
  // Points are in sheet pixels measured from the upper left corner of the picture. That origin
  // lets panel() mirror the finished ornament with a negative scale instead of drawing four.
  const leaf = smooth([
    [40, 40],
    [150, 34],
    [214, 62],
    [150, 66],
    [96, 74],
    [74, 96],
    [66, 150],
    [62, 214],
    [34, 150],
  ]);
  const tendril = smooth([
    [84, 84],
    [132, 78],
    [168, 92],
    [134, 90],
    [96, 96],
    [90, 134],
    [92, 168],
    [78, 132],
  ]);
  return (
    metal(sheet, leaf, { colour: METALS.gold, bevel: 9 }) +
    metal(sheet, tendril, { colour: shade(METALS.gold, -0.08), bevel: 4 }) +
    gemstone(sheet, 66, 66, 17, '#e0163f')
  );
}

function panel() {
  const sheet = createSheet(WIDTH, HEIGHT);
  const slab = roundRect(44, 58, WIDTH - 88, HEIGHT - 100, 34);
  // The stars share one run of numbers and take five each, in this order: x, y, radius, colour,
  // opacity. An extra call to next() anywhere in the loop shifts every star after it.
  const next = scatter(11);
  const stars = Array.from({ length: 130 }, () => {
    const [x, y, r] = [80 + next() * (WIDTH - 160), 90 + next() * (HEIGHT - 170), 0.7 + next() * 1.7];
    return path(circle(x, y, r), next() > 0.7 ? '#ffe7ad' : '#cdb2ff', { opacity: 0.15 + next() * 0.45 });
  }).join('');
  const night = path(
    slab,
    sheet.linear(
      [
        [0, '#241545'],
        [0.5, '#160c2f'],
        [1, '#0d0620'],
      ],
      { angle: 90 },
    ),
  );
  const haze =
    path(
      circle(MIDDLE, 120, 620, 240),
      sheet.radial([
        [0, '#6a3fc4', 0.5],
        [1, '#6a3fc4', 0],
      ]),
    ) +
    path(
      circle(MIDDLE, HEIGHT - 60, 700, 210),
      sheet.radial([
        [0, '#b3264a', 0.28],
        [1, '#b3264a', 0],
      ]),
    );
  // The clip has to sit inside the filter. The haze ellipses reach beyond the slab, the upper one
  // from y -120 to 360 while the slab begins at 58. Cut first, they leave the slab's own outline
  // for the inner shadow to follow.
  const field = group(group([night, haze, stars], { clip: sheet.clip(slab) }), {
    filter: innerShadow(sheet, { distance: 4, soft: 26, opacity: 0.85 }),
  });

  // Draws a band by putting two rounded rectangles in one path, where evenodd turns the inner one
  // into a hole. With inset 20 and width 11 the outer edge runs from x 20 to 1480 and the inner
  // from 31 to 1469, so the band is 11 wide on each side.
  const frame = (inset, width, colour, bevel) => {
    const outer = roundRect(inset, inset + 14, WIDTH - 2 * inset, HEIGHT - 2 * inset - 12, 50 - inset * 0.3);
    const inner = roundRect(
      inset + width,
      inset + 14 + width,
      WIDTH - 2 * (inset + width),
      HEIGHT - 2 * (inset + width) - 12,
      44 - inset * 0.3,
    );
    return metal(sheet, outer + inner, { colour, bevel, rule: 'evenodd', angle: 70 });
  };
  // The stone band spans 26 to 58 from the left edge. The gold frames lie at 20 to 31 and 56 to
  // 62, so they cover both of its edges and must be painted after it.
  const rim =
    stone(
      sheet,
      roundRect(26, 40, WIDTH - 52, HEIGHT - 64, 44) + roundRect(58, 72, WIDTH - 116, HEIGHT - 128, 28),
      { colour: '#3a2a5c', rule: 'evenodd', bevel: 8 },
    ) +
    frame(20, 11, METALS.gold, 6) +
    frame(56, 6, shade(METALS.gold, -0.05), 4);

  const ornament = corner(sheet);
  // Each pair gives the mirroring in x and y. A mirrored copy starts from the far edge: the gem at
  // x 66 lands at 60.7 on the left and at 1500 - 60.7 = 1439.3 on the right.
  const corners = [
    [1, 1],
    [-1, 1],
    [1, -1],
    [-1, -1],
  ].map(([sx, sy]) =>
    group(ornament, { x: sx > 0 ? 0 : WIDTH, y: sy > 0 ? 14 : HEIGHT - 4, scale: [sx * 0.92, sy * 0.92] }),
  );

  // The lights stand along the lower edge, four on each side of the middle.
  const lights = WORLD_LIGHTS.map((colour, i) => {
    // Lights stand 84 apart, with 22 more on either side of the middle. Index 3 lands at 686 and
    // index 4 at 814, which keeps the halos of radius 30 clear of the foot ornament between 720
    // and 780.
    const x = MIDDLE + (i - 3.5) * 84 + (i > 3 ? 22 : -22);
    const y = HEIGHT - 40;
    return group(
      path(
        circle(x, y, 30),
        sheet.radial([
          [0, colour, 0.8],
          [1, fade(colour, 0), 0],
        ]),
      ) + gemstone(sheet, x, y, 13, colour),
      {},
    );
  });
  // The red halo comes after the gold and before the gemstone, so it tints the metal around the
  // stone but not the stone itself.
  const crown =
    metal(
      sheet,
      smooth([
        [MIDDLE - 210, 44],
        [MIDDLE - 120, 22],
        [MIDDLE - 62, 30],
        [MIDDLE, 4],
        [MIDDLE + 62, 30],
        [MIDDLE + 120, 22],
        [MIDDLE + 210, 44],
        [MIDDLE + 110, 60],
        [MIDDLE, 76],
        [MIDDLE - 110, 60],
      ]),
      { colour: METALS.gold, bevel: 11 },
    ) +
    metal(sheet, ring(MIDDLE, 42, 36, 27), { colour: METALS.gold, bevel: 5 }) +
    path(
      circle(MIDDLE, 42, 70),
      sheet.radial([
        [0, '#ff2d55', 0.75],
        [1, '#ff2d55', 0],
      ]),
    ) +
    gemstone(sheet, MIDDLE, 42, 24, '#e0163f');
  const foot = metal(
    sheet,
    polygon([
      [MIDDLE - 30, HEIGHT - 40],
      [MIDDLE, HEIGHT - 58],
      [MIDDLE + 30, HEIGHT - 40],
      [MIDDLE, HEIGHT - 22],
    ]),
    { colour: mix(METALS.gold, '#ffffff', 0.1), bevel: 6 },
  );

  // Arguments are painted from back to front. The blurred dark slab goes first as the panel's
  // shadow, and the crown and foot go last because they overlap the rim.
  sheet.add(
    path(roundRect(30, 50, WIDTH - 60, HEIGHT - 76, 44), '#05020d', {
      filter: blur(sheet, 13),
      opacity: 0.85,
    }),
    field,
    group(rim, { filter: dropShadow(sheet, { distance: 7, soft: 6 }) }),
    ...corners,
    group(lights, { filter: glow(sheet, '#ffffff', 2, { strength: 0.2 }) }),
    group(crown + foot, { filter: dropShadow(sheet, { distance: 5 }) }),
  );
  return sheet.toString();
}

/**
 * The key is the path of the picture, and svg is a function, so nothing is drawn until it is
 * called.
 */
export const pictures = {
  'levels/campaign/endgame_panel.png': { width: WIDTH, height: HEIGHT, svg: panel },
};
