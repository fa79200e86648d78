/**
 * What grows, lies and hangs on the edges of frames, panels, islands and letters.
 *
 *   cap(sheet, { x: 20, y: 30, w: 460 }, { colour: '#f3fbff' })        snow, moss, sand or icing on a ledge
 *   fringe(sheet, { x: 20, y: 60, w: 460 }, icicle)                    a row of hanging things
 *   spray(sheet, 40, 40, 60, ['#4f9a34', '#78c043'])                   leaves around a point
 *   vine / mushroom / flower / lantern / coral
 */
import { fade, mix, shade, tones } from '../colour';
import { type SurfaceOptions, surface } from '../light';
import { RECIPES } from '../materials';
import { leaf } from '../motifs';
import type { Point } from '../place';
import { circle, polygon, smooth } from '../shapes';
import { group, path, round, type Sheet, scatter } from '../svg';

/**
 * A soft layer on a ledge, thicker here and thinner there, with drops over its edge.
 * @param ledge y is the ledge's upper edge
 * @param options plain: without the filter, where it would be too small to see
 */
export function cap(
  sheet: Sheet,
  { x, y, w }: { x: number; y: number; w: number },
  {
    colour = '#eef6ff',
    thick = 16,
    drip = 1,
    seed = 1,
    surface: own,
    plain = false,
  }: {
    colour?: string;
    thick?: number;
    drip?: number;
    seed?: number;
    surface?: SurfaceOptions;
    plain?: boolean;
  } = {},
) {
  const next = scatter(seed + 40);
  const count = Math.max(4, Math.round(w / (thick * 1.9)));
  // The two end points lie on the ledge itself and the inner ones rise 0.35 to 0.8 of the
  // thickness above it, so the layer tapers off at both ends.
  const top: Point[] = Array.from({ length: count + 1 }, (_, i) => [
    x + (i / count) * w,
    y - thick * (i === 0 || i === count ? 0 : 0.35 + next() * 0.45),
  ]);
  // Runs from right to left, so that it carries on the outline where the top ended. Points
  // alternate between a shallow 0.25 of the thickness and a drop of 0.6 or more: at thickness 16
  // and drip 1, between 4 pixels and 9.6 to 25.6.
  const under: Point[] = Array.from({ length: count * 2 - 1 }, (_, i) => [
    x + w - ((i + 1) / (count * 2)) * w,
    y + thick * (i % 2 === 0 ? 0.25 : 0.6 + next() * drip),
  ]);
  const d = smooth([...top, [x + w, y + thick * 0.3], ...under, [x, y + thick * 0.3]], 0.95);
  const face = sheet.linear([shade(colour, 0.05), colour, shade(colour, -0.12)], { angle: 90 });
  if (plain) return path(d, face);
  // A darker copy moved by 2 and 5 serves as a shadow beneath the layer. The move is written into
  // the finished markup, so it depends on path returning text that contains '<path'.
  return (
    path(d, shade(colour, -0.3), { opacity: 0.45 }).replace('<path', `<path transform="translate(2 5)"`) +
    path(d, face, {
      filter: surface(sheet, { ...RECIPES.snow, bevel: thick * 0.6, seed, margin: 0.05, ...own }),
    })
  );
}

/** A row of hanging things of uneven length: `thing(sheet, x, y, length, next)`. */
export function fringe(
  sheet: Sheet,
  { x, y, w }: { x: number; y: number; w: number },
  thing: (sheet: Sheet, x: number, y: number, length: number, next: () => number) => string,
  { step = 26, length = 40, seed = 1 }: { step?: number; length?: number; seed?: number } = {},
) {
  const next = scatter(seed + 70);
  const count = Math.max(1, Math.round(w / step));
  // The width is split into equal cells and a thing stands between 0.2 and 0.8 of its own, so the
  // row looks uneven but keeps its order. Lengths vary from 0.3 to 1 of the given one. A width of
  // 460 gives 18 cells of about 25.6.
  return Array.from({ length: count }, (_, i) =>
    thing(sheet, x + ((i + 0.2 + next() * 0.6) / count) * w, y, length * (0.3 + next() * 0.7), next),
  ).join('');
}

/**
 * Has the parameters that fringe passes, so it can be handed over as it is. x, y is the middle of
 * its root and the tip is at y + length; the two sides use different curves to avoid a perfect
 * cone.
 */
export const icicle = (sheet: Sheet, x: number, y: number, length: number) => {
  const w = Math.max(3, length * 0.16);
  return (
    path(
      `M${round(x - w)} ${y}Q${round(x - w * 0.3)} ${round(y + length * 0.6)} ${x} ${round(y + length)}Q${round(x + w * 0.4)} ${round(y + length * 0.5)} ${round(x + w)} ${y}Z`,
      sheet.linear(
        [
          [0, '#ffffff'],
          [0.35, '#bfeeff'],
          [0.7, '#5db9ea'],
          [1, '#dff8ff'],
        ],
        { angle: 0 },
      ),
    ) +
    path(`M${round(x - w * 0.4)} ${y}L${round(x - w * 0.1)} ${round(y + length * 0.6)}`, 'none', {
      stroke: '#ffffff',
      width: Math.max(1, w * 0.3),
      opacity: 0.9,
    })
  );
};

/**
 * Takes the colour first and returns the function that fringe expects, as in fringe(sheet, ledge,
 * drop(colour)).
 */
export const drop = (colour: string) => (sheet: Sheet, x: number, y: number, length: number) => {
  const w = Math.min(10, Math.max(4, length * 0.2));
  const t = tones(colour);
  // The drop spreads to about twice w on either side at the ledge and narrows to a neck 1.7 w
  // wide. The arc's radius of 0.85 w is half of that, so the end is a half circle.
  return (
    path(
      `M${round(x - w * 1.9)} ${y}Q${round(x - w * 0.8)} ${round(y + 3)} ${round(x - w * 0.7)} ${round(y + length * 0.5)}V${round(y + length - w)}a${w * 0.85} ${w * 0.85} 0 0 0 ${round(w * 1.7)} 0V${round(y + length * 0.4)}Q${round(x + w)} ${round(y + 3)} ${round(x + w * 2)} ${y}Z`,
      sheet.linear([t.light, colour, t.dark], { angle: 20 }),
    ) + path(circle(x - w * 0.1, y + length - w * 1.3, w * 0.22, w * 0.45), '#ffffff', { opacity: 0.8 })
  );
};

/**
 * Leaves around a point, the far ones dark.
 * @param colours from dark to light
 */
export function spray(
  sheet: Sheet,
  x: number,
  y: number,
  r: number,
  colours: string[],
  { count = 12, from = 0, to = 360, seed = 1, width = 1 } = {},
) {
  const next = scatter(seed + 9);
  return colours
    .flatMap((colour, layer) => {
      // Rounded for each colour, so the total may differ from count: 12 leaves in 5 colours give 2
      // each, 10 in all.
      const n = Math.round(count / colours.length);
      return Array.from({ length: n }, (_, i) => {
        const angle = from + ((i + 0.2 + next() * 0.6) / n) * (to - from);
        // Later, lighter layers are shorter, so the tips of the dark ones show around them. With
        // three colours and r = 60 the first layer starts from 63 and the last from 46.2, before
        // the random factor of 0.8 to 1.1.
        const length = r * (1.05 - (layer / colours.length) * 0.42) * (0.8 + next() * 0.3);
        return group(leaf(sheet, 0, 0, length, 0, colour), { x, y, turn: angle + 90, scale: [width, 1] });
      });
    })
    .join('');
}

/** A winding stem with leaves on both sides, through points. */
export function vine(
  sheet: Sheet,
  points: Point[],
  { colour = '#4f9a34', stem = '#3d5a24', size = 26, width = 6, seed = 1 } = {},
) {
  const next = scatter(seed + 20);
  // Needs at least one point. A single point gives a path without segments and no leaves.
  let d = `M${points[0].join(' ')}`;
  const leaves = [];
  for (let i = 1; i < points.length; i++) {
    const [ax, ay] = points[i - 1];
    const [bx, by] = points[i];
    // Bends alternate in side, so the stem winds. The control point stands off the middle by 0.22
    // of the segment's length, and the curve itself by half of that: from (0, 0) to (100, 0) the
    // control point is (50, -22) and the curve passes (50, -11).
    const bend = (i % 2 === 0 ? 1 : -1) * 0.22;
    const mx = (ax + bx) / 2 - (by - ay) * bend;
    const my = (ay + by) / 2 + (bx - ax) * bend;
    d += `Q${round(mx)} ${round(my)} ${bx} ${by}`;
    const turn = (Math.atan2(by - ay, bx - ax) * 180) / Math.PI;
    for (const side of [-1, 1]) {
      const k = 0.3 + next() * 0.5;
      // The formula of the same quadratic curve that was just added to d, taken at k, so that the
      // leaf's foot sits on the stem. If the control point above changes, this must use the
      // changed one too.
      const px = (1 - k) ** 2 * ax + 2 * k * (1 - k) * mx + k * k * bx;
      const py = (1 - k) ** 2 * ay + 2 * k * (1 - k) * my + k * k * by;
      leaves.push(
        leaf(
          sheet,
          px,
          py,
          size * (0.75 + next() * 0.5),
          turn + 90 + side * (45 + next() * 30),
          shade(colour, (next() - 0.4) * 0.12),
        ),
      );
    }
  }
  // One path stroked three times: a dark rim 1 pixel wider on each side, the stem, and a thin
  // light streak. The leaves come last and hide their own joins.
  return (
    path(d, 'none', { stroke: shade(stem, -0.1), width: width + 2 }) +
    path(d, 'none', { stroke: stem, width }) +
    path(d, 'none', { stroke: shade(stem, 0.16), width: width * 0.3, opacity: 0.7 }) +
    leaves.join('')
  );
}

/** A toadstool; x, y is its foot. */
export function mushroom(
  sheet: Sheet,
  x: number,
  y: number,
  size: number,
  { colour = '#e2412f', spots = '#fff3dc', stem = '#f0e2c4', turn = 0, glow = '' } = {},
) {
  const s = size;
  const t = tones(colour);
  // Drawn around the foot at 0, 0 with upward as negative y, so that turn tilts it about its foot.
  // The order matters: the halo lies behind, and the cap covers the ellipse beneath it except for
  // a rim about 0.06 of the size high in the middle.
  return group(
    (glow
      ? path(
          circle(0, -s * 0.5, s * 1.1),
          sheet.radial([
            [0, glow, 0.55],
            [1, glow, 0],
          ]),
        )
      : '') +
      path(
        `M${-0.14 * s} 0C${-0.1 * s} ${-0.2 * s} ${-0.1 * s} ${-0.4 * s} ${-0.12 * s} ${-0.55 * s}H${0.12 * s}C${0.1 * s} ${-0.4 * s} ${0.12 * s} ${-0.2 * s} ${0.17 * s} 0Q0 ${0.07 * s} ${-0.14 * s} 0Z`,
        sheet.linear([shade(stem, 0.04), stem, shade(stem, -0.24)], { angle: 0 }),
        { stroke: shade(stem, -0.5), width: s * 0.03 },
      ) +
      path(circle(0, -0.5 * s, 0.5 * s, 0.13 * s), mix(t.deep, stem, 0.28)) +
      path(
        `M${-0.52 * s} ${-0.5 * s}C${-0.52 * s} ${-0.86 * s} ${-0.24 * s} ${-1.02 * s} 0 ${-1.02 * s}C${0.26 * s} ${-1.02 * s} ${0.54 * s} ${-0.84 * s} ${0.52 * s} ${-0.5 * s}Q0 ${-0.36 * s} ${-0.52 * s} ${-0.5 * s}Z`,
        sheet.radial(
          [
            [0, t.glow],
            [0.3, t.light],
            [0.65, colour],
            [1, t.dark],
          ],
          { cx: 0.34, cy: 0.28, r: 0.8 },
        ),
        { stroke: t.deep, width: s * 0.035 },
      ) +
      [
        [-0.26, -0.74, 0.1],
        [0.08, -0.86, 0.085],
        [0.3, -0.64, 0.09],
        [-0.02, -0.6, 0.065],
        [-0.4, -0.54, 0.05],
      ]
        .map(([px, py, r]) => path(circle(px * s, py * s, r * s, r * s * 0.8), spots, { opacity: 0.95 }))
        .join(''),
    { x, y, turn },
  );
}

export function flower(
  sheet: Sheet,
  x: number,
  y: number,
  r: number,
  colour: string,
  { petals = 5, heart = '#ffd84a', turn = 0 } = {},
) {
  const t = tones(colour);
  // A petal is an ellipse above the centre, reaching from 0.12 r to 1.04 r, and is turned into
  // place: five petals stand 72 degrees apart. The heart, painted later with radius 0.3 r, hides
  // their inner ends.
  const leaves = Array.from({ length: petals }, (_, i) =>
    group(
      path(circle(0, -r * 0.58, r * 0.36, r * 0.46), sheet.linear([t.glow, colour, t.dark], { angle: 90 }), {
        stroke: t.deep,
        width: r * 0.05,
      }),
      { turn: (i * 360) / petals },
    ),
  );
  return group(
    [...leaves, path(circle(0, 0, r * 0.3), sheet.radial([shade(heart, 0.12), heart, shade(heart, -0.2)]))],
    { x, y, turn },
  );
}

/** A light that hangs from a point. */
export function lantern(
  sheet: Sheet,
  x: number,
  y: number,
  size: number,
  { colour = '#ffd166', iron = '#4a3222', cord = size } = {},
) {
  const s = size;
  // y is where the cord meets the lantern, not where the cord is fastened. With size 40 and the
  // default cord, the cord runs from y - 40 to y and the body ends at y + 40.
  return group(
    path(`M0 ${-cord}V0`, 'none', { stroke: iron, width: s * 0.07 }) +
      path(
        circle(0, s * 0.55, s * 1.5),
        sheet.radial([
          [0, colour, 0.5],
          [1, colour, 0],
        ]),
      ) +
      path(
        polygon([
          [-0.3 * s, 0.14 * s],
          [0.3 * s, 0.14 * s],
          [0.38 * s, 0.9 * s],
          [-0.38 * s, 0.9 * s],
        ]),
        sheet.radial(['#fffbe6', colour, shade(colour, -0.2)], { cy: 0.55, r: 0.7 }),
        { stroke: iron, width: s * 0.07 },
      ) +
      path(
        `M${-0.42 * s} ${0.16 * s}L0 ${-0.12 * s}L${0.42 * s} ${0.16 * s}ZM${-0.44 * s} ${0.88 * s}h${0.88 * s}v${0.12 * s}h${-0.88 * s}Z`,
        sheet.linear([shade(iron, 0.14), iron]),
        { stroke: shade(iron, -0.2), width: s * 0.03 },
      ) +
      path(`M0 ${0.14 * s}V${0.9 * s}`, 'none', { stroke: iron, width: s * 0.05 }),
    { x, y },
  );
}

/** Branching coral from a foot. */
export function coral(_sheet: Sheet, x: number, y: number, size: number, colour: string, seed = 1) {
  const next = scatter(seed + 31);
  const t = tones(colour);
  // Branches are collected before anything is painted, because draw needs the complete set for
  // each of its layers.
  const lines: [string, number][] = [];
  const grow = (px: number, py: number, angle: number, length: number, width: number) => {
    const qx = px + Math.cos(angle) * length;
    const qy = py + Math.sin(angle) * length;
    lines.push([
      `M${round(px)} ${round(py)}Q${round((px + qx) / 2 + (next() - 0.5) * length * 0.3)} ${round((py + qy) / 2)} ${round(qx)} ${round(qy)}`,
      width,
    ]);
    // Tested after the segment is stored, so the last twig is still drawn. Each fork has 0.62 to
    // 0.76 of its parent's length, which ends the recursion after three to five segments from foot
    // to tip.
    if (length < size * 0.14) return;
    // At least 2, which keeps the division by forks - 1 below valid. Two forks turn by -1 and 1
    // times the spread, three by -1, 0 and 1; the spread is 0.42 to 0.62 radians.
    const forks = next() < 0.35 ? 3 : 2;
    for (let i = 0; i < forks; i++)
      grow(
        qx,
        qy,
        angle + ((i / (forks - 1)) * 2 - 1) * (0.42 + next() * 0.2),
        length * (0.62 + next() * 0.14),
        width * 0.74,
      );
  };
  grow(x, y, -Math.PI / 2 + (next() - 0.5) * 0.3, size * 0.34, size * 0.13);
  const draw = (colour: string, extra: number, dx = 0, dy = 0) =>
    lines
      .map(([d, width]) => path(String(d), 'none', { stroke: colour, width: round(Number(width) + extra) }))
      .join('')
      .replace(/^/, `<g transform="translate(${dx} ${dy})">`)
      .concat('</g>');
  // Whole layers are laid over each other: the dark outlines of all branches, then their bodies,
  // then the light. Outlining branch by branch would leave dark seams at the forks. At size 100
  // the 13 wide foot is stroked at 16.5, 13 and 9.5.
  return (
    draw(t.deep, size * 0.035) +
    draw(colour, 0) +
    draw(fade(t.glow, 0.75), -size * 0.05 > -2 ? -1.5 : -size * 0.035, -size * 0.012, -size * 0.01)
  );
}
