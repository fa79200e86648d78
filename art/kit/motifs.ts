/**
 * Small ornaments that return to many pictures. Each takes the sheet, a place and a size, and returns markup.
 *
 *   rivet(sheet, 20, 20, 7)                 a screwed-in stud
 *   sparkle(120, 40, 18)                    a four-pointed glint
 *   flame(sheet, 60, 200, 40)               burning, its foot at the point
 *   gemstone(sheet, 128, 30, 14, '#e31b3d') a set stone with a metal rim
 *   crystal(sheet, 40, 200, 30, 90, '#82daf5', 12)   a standing spike, leaning by 12 degrees
 *   leaf / tree / pine / cloud / ridge / chain       for landscapes and frames
 */
import { foliage, ribbon } from './backdrops/plants';
import { fade, mix, shade, tones } from './colour';
import { glow } from './light';
import { facets, jewel, METALS, metal } from './materials';
import type { Point } from './place';
import { circle, polygon, star } from './shapes';
import { group, path, round, type Sheet, scatter } from './svg';

/**
 * The dark disc goes first, larger and shifted down to the right, so that it shows as a shadow.
 * The gradient's focus at 0.32, 0.3 puts the pale spot at the upper left, opposite that shadow.
 */
export function rivet(sheet: Sheet, x: number, y: number, r: number, colour = METALS.steel) {
  const t = tones(colour);
  return (
    path(circle(x + r * 0.18, y + r * 0.22, r * 1.15), t.deep, { opacity: 0.55 }) +
    path(
      circle(x, y, r),
      sheet.radial([t.pale, t.light, t.dark], { cx: 0.5, cy: 0.5, r: 0.62, fx: 0.32, fy: 0.3 }),
    )
  );
}

export const sparkle = (x: number, y: number, r: number, colour = '#ffffff', opacity = 1) =>
  path(star(x, y, 4, r, r * 0.16), colour, { opacity }) + path(circle(x, y, r * 0.2), colour, { opacity });

/**
 * Two copies of one outline share the foot at x, y: the outer at full size, the inner at 0.58 of
 * it, painted later so that it lies on top. Without a halo the bare paths come back, ungrouped.
 */
export function flame(
  sheet: Sheet,
  x: number,
  y: number,
  size: number,
  { outer = '#ff5a1f', inner = '#ffe36b', halo = true } = {},
) {
  // Each curve starts where the last one ended, and every offset is a multiple of k, so k scales
  // the flame about its foot. At 60, 200 with k = 40 the tip lies at 64.8, 140.
  const shape = (k: number) =>
    `M${x} ${y}C${[x - 0.62 * k, y - 0.05 * k, x - 0.6 * k, y - 0.62 * k, x - 0.22 * k, y - 0.95 * k].map(round).join(' ')}C${[x - 0.2 * k, y - 0.78 * k, x - 0.06 * k, y - 0.74 * k, x - 0.02 * k, y - 0.86 * k].map(round).join(' ')}C${[x + 0.04 * k, y - 1.1 * k, x - 0.08 * k, y - 1.3 * k, x + 0.12 * k, y - 1.5 * k].map(round).join(' ')}C${[x + 0.12 * k, y - 1.1 * k, x + 0.62 * k, y - 0.9 * k, x + 0.52 * k, y - 0.4 * k].map(round).join(' ')}C${[x + 0.46 * k, y - 0.1 * k, x + 0.24 * k, y, x, y].map(round).join(' ')}Z`;
  const body =
    path(shape(size), sheet.linear([shade(outer, -0.06), outer, mix(outer, inner, 0.5)], { angle: 90 })) +
    path(shape(size * 0.58), sheet.linear([mix(outer, inner, 0.6), inner, '#fffbe0'], { angle: 90 }));
  // The glow is set on the group, so both copies share one halo instead of the inner one casting
  // its own over the outer.
  return halo ? group(body, { filter: glow(sheet, outer, size * 0.16, { strength: 0.55 }) }) : body;
}

/**
 * The setting is painted first and the stone covers its middle. With r = 14 the metal reaches
 * 18.48, which leaves a rim of 4.48.
 */
export const gemstone = (
  sheet: Sheet,
  x: number,
  y: number,
  r: number,
  colour: string,
  setting = METALS.gold,
) =>
  metal(sheet, circle(x, y, r * 1.32), { colour: setting, bevel: r * 0.4 }) +
  jewel(sheet, circle(x, y, r), { colour, bevel: r * 0.7 });

/**
 * All points are measured from a foot at 0, 0, with up as negative y. Only the group at the end
 * moves the spike to x, y and leans it, so the points must stay free of x and y.
 */
export function crystal(
  sheet: Sheet,
  x: number,
  y: number,
  width: number,
  height: number,
  colour: string,
  lean = 0,
) {
  const w = width / 2;
  const t = tones(colour);
  // Both faces share the ridge that runs from the foot up to the tip, left of the middle: for a
  // width of 30 it stands at -3, leaving 12 on the pale side and 18 on the dark. Move it in one
  // face and a gap or an overlap appears.
  const faces = (
    [
      [
        [
          [-w, 0],
          [-w, -height * 0.72],
          [0, -height],
          [-w * 0.2, -height * 0.66],
          [-w * 0.2, 0],
        ],
        [t.glow, t.light],
      ],
      [
        [
          [-w * 0.2, 0],
          [-w * 0.2, -height * 0.66],
          [0, -height],
          [w, -height * 0.76],
          [w, 0],
        ],
        [colour, t.dark],
      ],
    ] satisfies [Point[], string[]][]
  ).map(([points, colours]) => path(polygon(points), sheet.linear(colours, { angle: 90 })));
  // Retraces the shared ridge, so its numbers must follow those of the faces. It is never thinner
  // than 1.
  const edge = path(`M${-w * 0.2} 0V${-height * 0.66}L0 ${-height}`, 'none', {
    stroke: t.pale,
    width: Math.max(1, width * 0.05),
    opacity: 0.8,
  });
  return group([...faces, edge], { x, y, turn: lean });
}

/** A cluster of crystals around a foot. */
export function crystals(
  sheet: Sheet,
  x: number,
  y: number,
  size: number,
  colour: string,
  seed = 1,
  count = 5,
) {
  // One seed gives one cluster. Each spike draws its height first and its width second, so another
  // draw in between would change every cluster.
  const next = scatter(seed);
  const spikes = Array.from({ length: count }, (_, i) => {
    // Runs from -1 at the left to 1 at the right: five spikes get -1, -0.5, 0, 0.5 and 1. A single
    // spike stands in the middle, as the division would otherwise be by zero.
    const side = count === 1 ? 0 : (i / (count - 1)) * 2 - 1;
    return {
      side,
      height: size * (1 - 0.5 * Math.abs(side)) * (0.8 + next() * 0.35),
      width: size * (0.2 + next() * 0.1),
    };
  });
  // The tallest are painted first, so the shorter ones stand in front of them. The outermost lean
  // by 32 degrees, away from the middle.
  return spikes
    .sort((a, b) => b.height - a.height)
    .map((s) => crystal(sheet, x + s.side * size * 0.28, y, s.width, s.height, colour, s.side * 32))
    .join('');
}

/**
 * Grows upwards from its stalk at 0, 0, which group then places at x, y. The curves reach only
 * three quarters of the way to their control points: a length of 40 gives w = 12 and a bulge of 9
 * to each side.
 */
export function leaf(sheet: Sheet, x: number, y: number, length: number, turn = 0, colour = '#4f9a34') {
  const l = length;
  const w = l * 0.3;
  const t = tones(colour);
  return group(
    path(
      `M0 0C${-w} ${-l * 0.3} ${-w} ${-l * 0.7} 0 ${-l}C${w} ${-l * 0.7} ${w} ${-l * 0.3} 0 0Z`,
      sheet.linear([t.light, colour, t.dark], { angle: 10 }),
    ) + path(`M0 0V${-l * 0.86}`, 'none', { stroke: t.dark, width: Math.max(1, l * 0.04), opacity: 0.7 }),
    { x, y, turn },
  );
}

/** A leafy tree; x, y is the foot of its trunk. */
export function tree(
  sheet: Sheet,
  x: number,
  y: number,
  size: number,
  { colour = '#3f8a3a', bark = '#6b4426', seed = 1 } = {},
) {
  const next = scatter(seed);
  const t = tones(colour);
  // Each row holds the place across, the height and the radius as shares of the size; the draws
  // then nudge the place across. The order is the order of painting, so the middle bough comes
  // last and covers the others.
  const boughs = [
    [0.02, 0.84, 0.21],
    [-0.2, 0.73, 0.19],
    [0.22, 0.7, 0.19],
    [-0.27, 0.54, 0.16],
    [0.27, 0.52, 0.15],
    [0, 0.62, 0.2],
  ].map(([across, up, r]) => [x + size * (across + next() * 0.06 - 0.03), y - size * up, size * r]);
  // The fifth power keeps the flare close to the foot: 0.16 of the size at the bottom, about 0.073
  // halfway and 0.07 at the top. The seed also shifts the phase of the bend.
  const trunk = ribbon(
    (along) => [x + Math.sin(along * 5 + seed) * size * 0.02, y - along * size * 0.6],
    (along) => size * (0.07 + 0.09 * (1 - along) ** 5),
  );
  // The trunk goes first, so the boughs hide its upper end. Under the foliage of each bough lies a
  // dark ellipse set a little lower, which remains visible as its shaded underside.
  return (
    path(trunk, sheet.linear([shade(bark, 0.08), shade(bark, -0.1)], { angle: 0 })) +
    boughs
      .map(
        ([bx, by, r]) =>
          path(circle(bx, by + r * 0.12, r, r * 0.76), t.dark) +
          foliage(bx, by - r * 0.1, r * 0.95, r * 0.68, colour, size * 0.066),
      )
      .join('')
  );
}

/** A conifer; x, y is its foot. `snow` whitens its upper left. */
export function pine(
  sheet: Sheet,
  x: number,
  y: number,
  size: number,
  { colour = '#2c6b45', snow = 0 } = {},
) {
  const t = tones(colour);
  // Tiers are counted from the top. For a size of 100 their tips stand 100, 83, 66 and 49 above
  // the foot and their half widths are 13, 20.5, 28 and 35.5; each is 36 high, so neighbours
  // overlap.
  const tiers = [0, 1, 2, 3].map((i) => {
    const top = y - size + i * size * 0.17;
    const w = size * (0.13 + i * 0.075);
    const h = size * 0.36;
    const light = snow > 0 ? mix(t.light, '#ffffff', snow) : t.light;
    return path(
      polygon([
        [x, top],
        [x + w, top + h],
        [x, top + h * 0.9],
        [x - w, top + h],
      ]),
      sheet.linear(
        [
          [0, light],
          [0.5, colour],
          [1, t.deep],
        ],
        { angle: 20 },
      ),
    );
  });
  // The lowest tier is painted first, so each higher one overlaps the one beneath. The trunk runs
  // up behind the lowest tier, which leaves no gap between them.
  return (
    path(`M${x - size * 0.035} ${y}V${y - size * 0.25}h${size * 0.07}V${y}Z`, '#4b3222') +
    tiers.reverse().join('')
  );
}

export function cloud(
  sheet: Sheet,
  x: number,
  y: number,
  width: number,
  { colour = '#ffffff', opacity = 0.9 } = {},
) {
  const w = width;
  // Puffs as shares of the width: two offsets and a radius. Joined into one path they take a
  // single gradient across the whole cloud, not one for each puff.
  const d = [
    [0, 0, 0.2],
    [-0.26, 0.05, 0.14],
    [0.25, 0.04, 0.16],
    [0.1, -0.07, 0.17],
    [-0.12, -0.04, 0.15],
    [0.4, 0.09, 0.09],
    [-0.4, 0.1, 0.08],
  ]
    .map(([dx, dy, r]) => circle(x + dx * w, y + dy * w, r * w))
    .join('');
  // Cuts the cloud flat at 0.15 of its width below y. The largest puff would reach 0.2, so its
  // lowest part goes; the other sides lie too far out to touch anything.
  const cut = sheet.clip(`M${x - w} ${y - w}h${2 * w}V${y + w * 0.15}h${-2 * w}Z`);
  return group(path(d, sheet.linear([colour, colour, mix(colour, '#5c76b5', 0.28)], { angle: 80 })), {
    clip: cut,
    opacity,
  });
}

/** A chain from one point to another. */
export function chain(
  sheet: Sheet,
  x1: number,
  y1: number,
  x2: number,
  y2: number,
  size: number,
  colour = METALS.iron,
) {
  const length = Math.hypot(x2 - x1, y2 - y1);
  const turn = (Math.atan2(y2 - y1, x2 - x1) * 180) / Math.PI;
  // Rounding makes the links fill the length evenly: 100 at size 10 gives 8 links, 12.5 apart.
  // Each is 17 long, so they interlock. Two equal points still give one link.
  const count = Math.max(1, Math.round(length / (size * 1.25)));
  const links = Array.from({ length: count }, (_, i) => {
    const x = ((i + 0.5) / count) * length;
    // Even links face the viewer: the second ellipse becomes a hole through the evenodd rule. Odd
    // links are seen from the side, as one thin ellipse.
    const link =
      i % 2 === 0
        ? `${circle(x, 0, size * 0.85, size * 0.55)}${circle(x, 0, size * 0.5, size * 0.22)}`
        : `${circle(x, 0, size * 0.85, size * 0.22)}`;
    return metal(sheet, link, { colour, bevel: size * 0.25, rule: 'evenodd' });
  });
  return group(links, { x: x1, y: y1, turn });
}

/** A heap of coins and stones: treasure. Fills the width, x, y is the middle of its foot. */
export function treasure(
  sheet: Sheet,
  x: number,
  y: number,
  width: number,
  { coins = METALS.gold, seed = 4, gems = ['#e31b3d', '#22cfe1', '#00a85a', '#a12bd4'] } = {},
) {
  const next = scatter(seed);
  const parts = [];
  // From the top row of 4 pieces down to the bottom row of 7, so the nearer, lower rows cover the
  // ones behind.
  for (let row = 3; row >= 0; row--) {
    const n = 7 - row;
    for (let i = 0; i < n; i++) {
      // Spreads the row evenly about x, narrower the higher it lies. The shake of the hand is in
      // plain units and does not grow with the width.
      const px = x + ((i + 0.5) / n - 0.5) * width * (1 - row * 0.17) + (next() - 0.5) * 6;
      const py = y - row * width * 0.075 + (next() - 0.5) * 4;
      const r = width * 0.085;
      // More gem colours mean more gems: four give a share of 0.36. An empty list gives none, so
      // the pick below never meets it. A gem takes one more draw than a coin, which shifts
      // everything after it.
      if (next() < gems.length * 0.09) {
        const g = gems[Math.floor(next() * gems.length)];
        parts.push(
          facets(
            sheet,
            [
              [px - r * 0.6, py - r],
              [px + r * 0.6, py - r],
              [px + r, py],
              [px, py + r],
              [px - r, py],
            ],
            { colour: g, width: r * 0.4 },
          ),
        );
      } else {
        // A darker disc set lower makes the coin's thickness, then come its face and an engraved
        // ring.
        parts.push(
          path(circle(px, py + r * 0.2, r, r * 0.72), shade(coins, -0.22)),
          path(
            circle(px, py, r, r * 0.72),
            sheet.linear([mix(coins, '#fff', 0.6), coins, shade(coins, -0.1)]),
          ),
          path(circle(px, py, r * 0.62, r * 0.42), 'none', {
            stroke: fade(shade(coins, -0.2), 0.7),
            width: r * 0.12,
          }),
        );
      }
    }
  }
  return parts.join('');
}

/** Light rays behind something festive. */
export function rays(
  sheet: Sheet,
  cx: number,
  cy: number,
  r: number,
  colour = '#fff2b0',
  { count = 14, opacity = 0.5 } = {},
) {
  const beams = Array.from({ length: count }, (_, i) => {
    const a = (i / count) * Math.PI * 2;
    // Half the width of a beam as an angle. With 14 beams each is about 12.9 degrees wide and the
    // gap beside it is the same.
    const w = (Math.PI / count) * 0.5;
    return polygon([
      [cx, cy],
      [cx + r * Math.cos(a - w), cy + r * Math.sin(a - w)],
      [cx + r * Math.cos(a + w), cy + r * Math.sin(a + w)],
    ]);
  });
  // Measured in the units of the sheet, so the fade is centred on cx, cy whatever box the beams
  // fill. It reaches nothing at r, which hides their straight outer ends.
  const fadeOut = sheet.def(
    'radialGradient',
    `gradientUnits="userSpaceOnUse" cx="${cx}" cy="${cy}" r="${r}"`,
    `<stop offset="0" stop-color="${colour}" stop-opacity="${opacity}"/><stop offset="1" stop-color="${colour}" stop-opacity="0"/>`,
  );
  return path(beams.join(''), fadeOut);
}
