/**
 * Placing finished things: turned, scaled, mirrored, in groups.
 *
 *   put(sheet, (s) => items.potion(s), { x: 256, y: 250, size: 300 })   a thing of 256 × 256, its middle at x, y
 *   sym([[128, 10], [200, 90], [128, 240]])                             half an outline and its mirror image
 */
import { group, round } from './svg.mjs';

/** @typedef {import('./svg.mjs').Sheet} Sheet */
/** @typedef {[number, number]} Point */

/**
 * Places as they are written down fastest: `points('128 10, 200 90, 128 240')`.
 * @param {string} text @returns {Point[]}
 */
export const points = (text) =>
  /** @type {Point[]} */ (text.split(',').map((place) => place.trim().split(' ').map(Number)));

/**
 * Draws a thing of 256 × 256 at a size; its relief stays as deep as it would be at its own.
 * @param {Sheet} sheet @param {(sheet: Sheet) => string} draw
 * @param {{ x?: number, y?: number, size?: number, turn?: number, opacity?: number, filter?: string }} [options] x, y: its middle
 */
export function put(sheet, draw, { x = 128, y = 128, size = 256, turn = 0, opacity, filter } = {}) {
  const scale = round(size / 256);
  const markup = draw({ ...sheet, oversample: sheet.oversample * scale });
  return group(group(group(markup, { x: -128, y: -128 }), { scale, turn, x, y }), { opacity, filter });
}

/** Half an outline, from the top of its axis to the foot, clockwise, and its mirror image. @param {Point[]} half @returns {Point[]} */
export const sym = (half, axis = 128) => [
  ...half,
  .../** @type {Point[]} */ (half.filter(([x]) => x !== axis).map(([x, y]) => [2 * axis - x, y])).reverse(),
];

/** The mirror image of an outline. @param {Point[]} outline @returns {Point[]} */
export const flip = (outline, axis = 128) =>
  /** @type {Point[]} */ (outline.map(([x, y]) => [2 * axis - x, y])).reverse();

/** @param {Point[]} outline @returns {Point[]} */
export function turned(outline, degrees, cx = 128, cy = 128) {
  const a = (degrees * Math.PI) / 180;
  const [c, s] = [Math.cos(a), Math.sin(a)];
  return outline.map(([x, y]) => [cx + (x - cx) * c - (y - cy) * s, cy + (x - cx) * s + (y - cy) * c]);
}

/** An arrow along a round, from one angle to another; 0 is to the right, -90 up. */
export function arcArrow(cx, cy, r, from, to, thick = 28, head = 32) {
  const way = Math.sign(to - from);
  const at = (degrees, radius) => {
    const a = (degrees * Math.PI) / 180;
    return `${round(cx + radius * Math.cos(a))} ${round(cy + radius * Math.sin(a))}`;
  };
  const neck = to - way * ((head * 1.15) / r) * (180 / Math.PI);
  const large = Math.abs(neck - from) > 180 ? 1 : 0;
  const [outer, inner] = [r + thick / 2, r - thick / 2];
  return `M${at(from, outer)}A${outer} ${outer} 0 ${large} ${way > 0 ? 1 : 0} ${at(neck, outer)}L${at(neck, r + head)}L${at(to, r - head * 0.12)}L${at(neck, r - head)}L${at(neck, inner)}A${inner} ${inner} 0 ${large} ${way > 0 ? 0 : 1} ${at(from, inner)}Z`;
}

/** A straight arrow; its tip lies at x, y. @returns {Point[]} */
export function arrow(x, y, length, { thick = 0.36, wide = 0.8, turn = 0, head = 0.5 } = {}) {
  const [t, w, h] = [(length * thick) / 2, (length * wide) / 2, length * head];
  return turned(
    [
      [x, y],
      [x + w, y + h],
      [x + t, y + h],
      [x + t, y + length],
      [x - t, y + length],
      [x - t, y + h],
      [x - w, y + h],
    ],
    turn,
    x,
    y + length / 2,
  );
}

/**
 * Points along a soft line through others, each with the direction to its left and how far it has come (0 to 1).
 * @param {Point[]} line @param {number} [steps] between two points
 */
export function along(line, steps = 8) {
  const at = (i) => line[Math.min(line.length - 1, Math.max(0, i))];
  const course = [];
  for (let i = 0; i < line.length - 1; i++) {
    const [a, b, c, d] = [at(i - 1), at(i), at(i + 1), at(i + 2)];
    for (let s = 0; s < steps + (i === line.length - 2 ? 1 : 0); s++) {
      const t = s / steps;
      const spline = (k) =>
        0.5 *
        (2 * b[k] +
          (c[k] - a[k]) * t +
          (2 * a[k] - 5 * b[k] + 4 * c[k] - d[k]) * t * t +
          (3 * b[k] - a[k] - 3 * c[k] + d[k]) * t ** 3);
      course.push({ x: spline(0), y: spline(1), t: (i + t) / (line.length - 1), left: [0, 0] });
    }
  }
  course.forEach((point, i) => {
    const [before, after] = [course[Math.max(0, i - 1)], course[Math.min(course.length - 1, i + 1)]];
    const length = Math.hypot(after.x - before.x, after.y - before.y) || 1;
    point.left = [(after.y - before.y) / length, -(after.x - before.x) / length];
  });
  return course;
}

/** A body along a soft line, as thick as the radii say, with round ends: arms, horns, snakes. @param {Point[]} line @param {number[]} radii @returns {string} path data */
export function tube(line, radii) {
  const course = along(line);
  const radius = (t) => {
    const k = t * (radii.length - 1);
    const i = Math.min(radii.length - 2, Math.floor(k));
    return radii[i] + (radii[i + 1] - radii[i]) * (k - i);
  };
  const side = (way) =>
    course.map(
      ({ x, y, t, left }) =>
        `${round(x + way * left[0] * radius(t))} ${round(y + way * left[1] * radius(t))}`,
    );
  const [from, to] = [round(Math.max(0.1, radii[0])), round(Math.max(0.1, radii[radii.length - 1]))];
  const [left, right] = [side(1), side(-1).reverse()];
  return `M${left.join('L')}A${to} ${to} 0 0 1 ${right[0]}L${right.join('L')}A${from} ${from} 0 0 1 ${left[0]}Z`;
}
