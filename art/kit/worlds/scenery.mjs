/**
 * Landscapes, painted from back to front in 1920 × 1080. The game blurs them a little and shows most of them between
 * its panels (x 280 to 600 and 1320 to 1490), so light and silhouettes count, not detail.
 *
 *   sky(sheet, ['#0f2a3f', '#2c8a73', '#ffe9a0'])
 *   range(sheet, 'peaks', { y: 640, height: 260, colour: '#24506b', fog: '#8fd0e8' })
 *   shafts(sheet, '#fff2b0')   motes(sheet, ...)   vignette(sheet)
 */
import { fade, mix, shade } from '../colour.mjs';
import { circle, polygon, smooth } from '../shapes.mjs';
import { group, path, round, scatter } from '../svg.mjs';

/** @typedef {import('../svg.mjs').Sheet} Sheet */

export const SCENE = { width: 1920, height: 1080 };
/**
 * Short names for the path strings below. Silhouettes run from about -100 to W + 100, so their
 * ends stay outside the picture.
 */
const { width: W, height: H } = SCENE;

/**
 * The full picture as one closed path, shared by sky, vignette and veil.
 */
const whole = `M0 0H${W}V${H}H0Z`;

/** @param {Sheet} sheet @param {(string | import('../svg.mjs').Stop)[]} colours from above */
export const sky = (sheet, colours) => path(whole, sheet.linear(colours, { angle: 90 }));

/** A light in the sky with its halo. */
export const orb = (sheet, x, y, r, colour, { halo = 5, strength = 0.7, core = '#ffffff' } = {}) =>
  path(
    circle(x, y, r * halo),
    sheet.radial([
      [0, colour, strength],
      [0.2, colour, strength * 0.5],
      [1, colour, 0],
    ]),
  ) +
  (core
    ? path(
        circle(x, y, r),
        sheet.radial(
          [
            [0, core],
            [0.7, mix(core, colour, 0.35)],
            [1, colour],
          ],
          { fx: 0.4, fy: 0.38 },
        ),
      )
    : '');

/** A wide soft light anywhere. */
export const haze = (sheet, x, y, rx, ry, colour, strength = 0.6) =>
  path(
    circle(x, y, rx, ry),
    sheet.radial([
      [0, colour, strength],
      [0.5, colour, strength * 0.4],
      [1, colour, 0],
    ]),
  );

/**
 * Radii run from half to 1.8 times the size, so the default 2.2 gives about 1.1 to 4. The y option
 * is the lower limit of the stars, not their position.
 */
export function stars(count, { seed = 1, y = 600, colour = '#ffffff', size = 2.2 } = {}) {
  const next = scatter(seed + 3);
  return Array.from({ length: count }, () =>
    path(circle(next() * W, next() * y, size * (0.5 + next() * 1.3)), colour, {
      opacity: 0.35 + next() * 0.65,
    }),
  ).join('');
}

/** Shafts of light from the upper left. */
export function shafts(sheet, colour, { count = 6, seed = 1, strength = 0.3, from = 200 } = {}) {
  // Each helper adds its own number to the seed, so that pictures using the default seed 1
  // everywhere don't repeat one sequence: stars start from 4, shafts from 6, motes from 18.
  const next = scatter(seed + 5);
  return Array.from({ length: count }, (_, i) => {
    // Shafts are spread over 1500 and then jittered by up to 120. With the defaults the first
    // starts between -100 and 20, the sixth between 1150 and 1270.
    const x = from + (i / count) * 1500 + next() * 120 - 300;
    const w = 50 + next() * 130;
    // How far down the shaft ends, and through the factor 0.62 also how far it drifts to the
    // right. With w 100 and reach 1000 it is 100 wide at the top and 280 at the bottom, spanning x
    // + 560 to x + 840.
    const reach = 760 + next() * 260;
    return path(
      polygon([
        [x, -20],
        [x + w, -20],
        [x + w * 2.2 + reach * 0.62, reach],
        [x + reach * 0.62 - w * 0.6, reach],
      ]),
      sheet.linear(
        [
          [0, colour, strength * (0.6 + next() * 0.4)],
          [1, colour, 0],
        ],
        { angle: 90 },
      ),
    );
  }).join('');
}

/** Fireflies, embers, snow, bubbles, dust. */
export function motes(
  sheet,
  colour,
  { count = 60, seed = 1, size = 7, top = 0, bottom = H, halo = true } = {},
) {
  const next = scatter(seed + 17);
  // One gradient is shared by all motes, while each shaft above needs its own because its strength
  // differs.
  const soft = sheet.radial([
    [0, '#ffffff'],
    [0.25, colour],
    [0.4, colour, 0.5],
    [1, colour, 0],
  ]);
  return Array.from({ length: count }, () => {
    // With size 7 this gives 2.8 to 11.2. A halo is drawn at twice that radius, since its outer
    // part fades to nothing; a plain dot gets only 0.6 of it.
    const r = size * (0.4 + next() * 1.2);
    return path(
      circle(next() * W, top + next() * (bottom - top), halo ? r * 2 : r * 0.6),
      halo ? soft : colour,
      { opacity: 0.4 + next() * 0.6 },
    );
  }).join('');
}

/** @type {Record<string, (o: { y: number, height: number, count: number, next: () => number }) => string>} */
const RANGES = {
  // Odd points are crests at 0.55 to 1 of the height, even ones valleys at 0 to 0.35. With y 640
  // and height 260, crests lie between 380 and 497, valleys between 549 and 640. The lower corners
  // sit 200 outside the picture, so any rounding by smooth() stays out of sight.
  hills: ({ y, height, count, next }) =>
    smooth(
      [
        ...line(count, (i) => y - height * (i % 2 ? 0.55 + next() * 0.45 : next() * 0.35)),
        [W + 200, H + 200],
        [-200, H + 200],
      ],
      0.95,
    ),
  // Each dune begins and ends level at y, so neighbours join without a kink. The path is one
  // continuous line, and each turn of the loop must end where the next one begins.
  dunes: ({ y, height, count, next }) => {
    let d = `M-100 ${H}V${y}`;
    for (let i = 0; i < count; i++) {
      const w = (W + 200) / count;
      const x = -100 + i * w;
      const top = y - height * (0.4 + next() * 0.6);
      // The first curve climbs gently and arrives level at the crest, 0.58 of the way along; the
      // second leaves it steeply, which makes the sharp edge. With 8 dunes, w is 265 and the crest
      // lies about 154 from the left foot.
      d += `C${round(x + w * 0.3)} ${y} ${round(x + w * 0.42)} ${round(top)} ${round(x + w * 0.58)} ${round(top)}C${round(x + w * 0.66)} ${round(top + height * 0.3)} ${round(x + w * 0.8)} ${y} ${round(x + w)} ${y}`;
    }
    return `${d}V${H}Z`;
  },
  // Twice the count of steps gives one summit for each count, with a low point on either side. A
  // summit becomes four points, so its flanks look broken. Their sideways offsets are fixed, up to
  // 44, while the points stand 1060 / count apart: 132.5 for 8. Above a count of 24 a flank would
  // pass the next low point.
  peaks: ({ y, height, count, next }) =>
    polygon([
      ...line(count * 2, (i) => y - height * (i % 2 ? 0.5 + next() * 0.5 : next() * 0.3)).flatMap(
        ([x, py], i) =>
          /** @type {[number, number][]} */ (
            i % 2
              ? [
                  [x - 26, py + height * 0.13],
                  [x, py],
                  [x + 20, py + height * 0.08],
                  [x + 44, py + height * 0.24],
                ]
              : [[x, py]]
          ),
      ),
      [W + 100, H],
      [-100, H],
    ]),
  // Every mesa is a closed outline of its own, and the last part is the ground beneath them all.
  // The ground starts 2 above y, overlapping the feet so that no seam shows.
  mesas: ({ y, height, count, next }) => {
    const step = (W + 200) / count;
    return `${Array.from({ length: count }, (_, i) => {
      const x = -100 + (i + next() * 0.4) * step;
      const w = step * (0.5 + next() * 0.5);
      const h = height * (0.4 + next() * 0.6);
      return polygon([
        [x - w * 0.22, y],
        [x, y - h * 0.5],
        [x + w * 0.04, y - h],
        [x + w * 0.7, y - h * 1.02],
        [x + w * 0.76, y - h * 0.46],
        [x + w, y],
      ]);
    }).join('')}M-100 ${y - 2}H${W + 100}V${H}H-100Z`;
  },
  // Thickness and lean follow the height, not the spacing, so a higher count gives a denser wood
  // instead of thinner trees. At height 500 the half-width measure w is 17.5 to 42.5 and the top
  // leans up to 40 either way.
  trunks: ({ y, height, count, next }) => {
    const step = (W + 240) / count;
    // The foot may lie up to 0.06 of the height below y, where the ground covers it. A branch
    // starts at 0.42 to 0.62 of the trunk's height, shifted by the same share of the lean so that
    // it stays attached, and ends 0.34 higher on a random side.
    return `${Array.from({ length: count }, (_, i) => {
      const x = -120 + (i + next() * 0.8) * step;
      const w = height * (0.035 + next() * 0.05);
      const lean = (next() - 0.5) * height * 0.16;
      const foot = y + next() * height * 0.06;
      const branch = (side, at) =>
        `M${round(x + lean * at)} ${round(foot - height * at)}Q${round(x + lean * at + side * w * 1.6)} ${round(foot - height * (at + 0.08))} ${round(x + side * w * 3.2)} ${round(foot - height * (at + 0.34))}L${round(x + side * w * 3)} ${round(foot - height * (at + 0.34))}Q${round(x + side * w)} ${round(foot - height * (at + 0.04))} ${round(x + lean * at)} ${round(foot - height * (at - 0.035))}Z`;
      return `M${round(x - w * 1.7)} ${round(foot + 8)}Q${round(x - w * 0.85)} ${round(foot - height * 0.02)} ${round(x - w * 0.7 + lean * 0.4)} ${round(foot - height * 0.4)}L${round(x - w * 0.5 + lean)} ${round(foot - height)}H${round(x + w * 0.5 + lean)}L${round(x + w * 0.7 + lean * 0.4)} ${round(foot - height * 0.4)}Q${round(x + w * 0.95)} ${round(foot - height * 0.02)} ${round(x + w * 1.9)} ${round(foot + 8)}Z${branch(next() < 0.5 ? 1 : -1, 0.42 + next() * 0.2)}`;
    }).join('')}M-100 ${y - 2}H${W + 100}V${H}H-100Z`;
  },
  pines: ({ y, height, count, next }) => {
    const step = (W + 200) / count;
    // Four triangles start every 0.22 of the tree's height and are 0.34 tall, so each overlaps the
    // next by 0.12 and the last ends exactly at y (0.66 + 0.34). Their half-widths grow from 0.4 w
    // to 1.12 w. For a tree 200 high, w is 44 and the lowest tier reaches 49 to each side.
    return `${Array.from({ length: count }, (_, i) => {
      const x = -100 + (i + next() * 0.7) * step;
      const h = height * (0.5 + next() * 0.5);
      const w = h * 0.22;
      const tiers = [0, 0.22, 0.44, 0.66];
      return tiers
        .map((t, k) =>
          polygon([
            [x, y - h + h * t],
            [x + w * (0.4 + k * 0.24), y - h + h * (t + 0.34)],
            [x - w * (0.4 + k * 0.24), y - h + h * (t + 0.34)],
          ]),
        )
        .join('');
    }).join('')}M-100 ${y - height * 0.06}H${W + 100}V${H}H-100Z`;
  },
  towers: ({ y, height, count, next }) => {
    const step = (W + 200) / count;
    // One number picks the roof: below 0.35 a point, below 0.6 a raised block on the left,
    // otherwise flat. The roof is written in relative steps that must add up to w across and 0
    // down, or the right wall would not match the left. Feet go 4 below y, into the ground.
    return `${Array.from({ length: count }, (_, i) => {
      const x = -100 + i * step;
      const h = height * (0.3 + next() * 0.7);
      const w = step * (0.7 + next() * 0.5);
      const top = next();
      const roof =
        top < 0.35
          ? `l${round(w / 2)} ${round(-w * 0.7)}l${round(w / 2)} ${round(w * 0.7)}`
          : top < 0.6
            ? `v${round(-w * 0.3)}h${round(w * 0.4)}v${round(w * 0.3)}h${round(w * 0.6)}`
            : `h${round(w)}`;
      return `M${round(x)} ${y + 4}V${round(y - h)}${roof}V${y + 4}Z`;
    }).join('')}M-100 ${y}H${W + 100}V${H}H-100Z`;
  },
  columns: ({ y, height, count, next }) => {
    const step = (W + 200) / count;
    // Whole columns all have the full height, so a lintel lies level on its neighbour; broken ones
    // keep 0.35 to 0.65 and carry none. The lintel reaches from 0.3 w before its column to 0.3 w
    // past the left edge of the next shaft, even if that one is broken.
    return `${Array.from({ length: count }, (_, i) => {
      const x = -100 + i * step + step * 0.2;
      const broken = next() < 0.35;
      const h = height * (broken ? 0.35 + next() * 0.3 : 1);
      const w = step * 0.3;
      const lintel =
        !broken && next() < 0.6
          ? `M${round(x - w * 0.3)} ${round(y - h - height * 0.1)}h${round(step + w * 0.6)}v${round(height * 0.1)}h${round(-step - w * 0.6)}Z`
          : '';
      return `M${round(x - w * 0.25)} ${y + 6}v${round(-height * 0.06)}h${round(w * 0.25)}V${round(y - h + height * 0.07)}h${round(-w * 0.25)}L${round(x - w * 0.2)} ${round(y - h)}h${round(w * 1.4)}v${round(height * 0.07)}h${round(-w * 0.2)}V${round(y - height * 0.05)}h${round(w * 0.25)}V${y + 6}Z${lintel}`;
    }).join('')}M-100 ${y}H${W + 100}V${H}H-100Z`;
  },
  spikes: ({ y, height, count, next }) => {
    const step = (W + 200) / count;
    // Two spikes for each count, at half the spacing. The tip leans by up to a quarter of the
    // spike's height, and the foot stays 10 below the ground line.
    return `${Array.from({ length: count * 2 }, (_, i) => {
      const x = -100 + ((i + next()) / 2) * step;
      const h = height * (0.35 + next() * 0.65);
      const w = h * (0.1 + next() * 0.08);
      const lean = (next() - 0.5) * h * 0.5;
      return polygon([
        [x - w, y + 10],
        [x - w * 0.9 + lean * 0.7, y - h * 0.7],
        [x + lean, y - h],
        [x + w * 0.9 + lean * 0.72, y - h * 0.74],
        [x + w, y + 10],
      ]);
    }).join('')}M-100 ${y}H${W + 100}V${H}H-100Z`;
  },
  // Here the land is a wall that starts above the picture, and the arches are holes in it. With 8
  // arches each opening is about 180 wide with 85 of wall between, and its crown lies at 0.95 of
  // the height above y. It uses no random numbers, so the seed changes nothing.
  arches: ({ y, height, count }) => {
    const step = (W + 200) / count;
    const holes = Array.from({ length: count }, (_, i) => {
      const x = -100 + i * step + step * 0.16;
      const w = step * 0.68;
      return `M${round(x)} ${y}V${round(y - height * 0.45)}Q${round(x)} ${round(y - height * 0.8)} ${round(x + w / 2)} ${round(y - height * 0.95)}Q${round(x + w)} ${round(y - height * 0.8)} ${round(x + w)} ${round(y - height * 0.45)}V${y}Z`;
    });
    return `M-100 -100H${W + 100}V${H}H-100Z${holes.join('')}`;
  },
  waves: ({ y, height, count }) => {
    const step = (W + 200) / count;
    // The three curves of a wave rise, curl back and run out. Their steps add up to one spacing
    // across (0.6 - 0.02 + 0.42) and to zero in height (-0.9 + 0.62 + 0.28), so the next wave
    // starts at y again. Change one and another must make up for it.
    return `M-100 ${H}V${y}${Array.from({ length: count }, () => `q${round(step * 0.25)} ${-height} ${round(step * 0.6)} ${round(-height * 0.9)}q${round(-step * 0.16)} ${round(height * 0.3)} ${round(-step * 0.02)} ${round(height * 0.62)}q${round(step * 0.16)} ${round(height * 0.3)} ${round(step * 0.42)} ${round(height * 0.28)}`).join('')}V${H}Z`;
  },
  // Three puffs for each count, with radii of 0.35 to 0.7 of the height. Their centres lie at y or
  // a little below, so the ground hides the lower halves and only the domes show.
  clouds: ({ y, height, count, next }) =>
    `${Array.from({ length: count * 3 }, (_, i) =>
      circle(-60 + (i / (count * 3)) * (W + 160), y + next() * height * 0.3, height * (0.35 + next() * 0.35)),
    ).join('')}M-100 ${y}H${W + 100}V${H}H-100Z`,
  shelves: ({ y, height, count, next }) => {
    const step = (W + 200) / count;
    // Either a flat block or an oval of the same width, 0.8 of the spacing. The oval dips 0.1 h
    // below y so that it grows out of the ground.
    return `${Array.from({ length: count }, (_, i) => {
      const x = -100 + i * step;
      const h = height * (0.4 + next() * 0.6);
      return next() < 0.5
        ? `M${round(x)} ${y}v${round(-h)}h${round(step * 0.8)}v${round(h)}Z`
        : circle(x + step * 0.4, y - h * 0.4, step * 0.4, h * 0.5);
    }).join('')}M-100 ${y - 2}H${W + 100}V${H}H-100Z`;
  },
};

/** @param {number} count @param {(i: number) => number} height @returns {[number, number][]} */
const line = (count, height) =>
  Array.from({ length: count + 1 }, (_, i) => [-100 + (i / count) * (W + 200), height(i)]);

/**
 * A line of one kind of silhouette across the picture, down to its lower edge, with fog at its feet.
 * @param {Sheet} sheet @param {keyof typeof RANGES} kind
 * @param {{ y: number, height: number, colour: string, fog?: string, mist?: number, count?: number, seed?: number }} options
 */
export function range(sheet, kind, { y, height, colour, fog = colour, mist = 0.7, count = 8, seed = 1 }) {
  // RANGES uses line(), which is declared after it; that works because the shapes are only built
  // here, when range() is called.
  const d = RANGES[kind]({ y, height, count, next: scatter(seed + 50) });
  const top = (y - height) / H;
  // The gradient is fixed to the picture, not to the shape's box, which reaches down to the lower
  // edge and would push the fog out of sight. With y 640 and height 260 it runs from 380 to 718
  // and keeps its last colour below. Without a fog colour the silhouette is plain.
  const fill = sheet.def(
    'linearGradient',
    `gradientUnits="userSpaceOnUse" x1="0" y1="${round(top * H)}" x2="0" y2="${round(y + height * 0.3)}"`,
    `<stop offset="0" stop-color="${colour}"/><stop offset="1" stop-color="${mix(colour, fog, mist)}"/>`,
  );
  // The wall and the holes of the arches are drawn in the same direction, so only evenodd leaves
  // the holes open. The other kinds overlap their own parts and need the default rule, or the
  // overlaps would turn into holes.
  return path(d, fill, { rule: kind === 'arches' ? 'evenodd' : undefined });
}

/** Dark towards the corners, where the panels stand. */
export const vignette = (sheet, colour = '#05030f', strength = 0.62) =>
  path(
    whole,
    sheet.radial(
      [
        [0, colour, 0],
        [0.55, colour, 0],
        [1, colour, strength],
      ],
      { cx: 0.5, cy: 0.5, r: 0.74 },
    ),
  );

/** Something drawn around its foot, set into the land. */
export const stand = (markup, x, y, scale = 1, options = {}) => group(markup, { x, y, scale, ...options });

/** Ripples of light on water between two heights. */
export function water(sheet, y, bottom, colour, light, { seed = 1, count = 46 } = {}) {
  const next = scatter(seed + 60);
  const shine = Array.from({ length: count }, () => {
    const t = next();
    // Squaring t crowds the ripples towards the far shore: at t 0.5 one lies only a quarter of the
    // way down. The same t makes near ripples thicker and lets them grow wider, which gives the
    // depth.
    const py = y + 6 + (bottom - y) * t * t;
    const w = 60 + t * 220 * next() + 20;
    const px = next() * W;
    return path(
      `M${round(px - w)} ${round(py)}Q${round(px)} ${round(py - 3 - t * 6)} ${round(px + w)} ${round(py)}Q${round(px)} ${round(py + 3 + t * 5)} ${round(px - w)} ${round(py)}Z`,
      light,
      { opacity: 0.12 + next() * 0.32 },
    );
  });
  // The surface goes first and the ripples on top; it is lightest at the horizon, where colour and
  // light are mixed.
  return (
    path(
      `M0 ${y}H${W}V${bottom}H0Z`,
      sheet.linear([mix(colour, light, 0.35), colour, shade(colour, -0.12)], { angle: 90 }),
    ) + shine.join('')
  );
}

/**
 * An even tint over everything drawn before it, unlike vignette, which leaves the middle clear.
 */
export const veil = (colour, opacity) => path(whole, fade(colour, opacity));
