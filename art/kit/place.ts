/**
 * Placing finished things: turned, scaled, mirrored, in groups.
 *
 *   put(sheet, (s) => items.potion(s), { x: 256, y: 250, size: 300 })   a thing of 256 × 256, its middle at x, y
 *   sym([[128, 10], [200, 90], [128, 240]])                             half an outline and its mirror image
 */

import { group, round, type Sheet } from './svg';

/** x and y; a plain list, so that tables of points need no annotation. */
export type Point = number[];

/** Places as they are written down fastest: `points('128 10, 200 90, 128 240')`. */
export const points = (text: string): Point[] =>
  text.split(',').map((place) => place.trim().split(' ').map(Number));

/**
 * Draws a thing of 256 × 256 at a size; its relief stays as deep as it would be at its own.
 * @param options x, y: its middle
 */
export function put(
  sheet: Sheet,
  draw: (sheet: Sheet) => string,
  {
    x = 128,
    y = 128,
    size = 256,
    turn = 0,
    opacity,
    filter,
  }: { x?: number; y?: number; size?: number; turn?: number; opacity?: number; filter?: string } = {},
) {
  const scale = round(size / 256);
  const markup = draw({ ...sheet, oversample: sheet.oversample * scale });
  return group(group(group(markup, { x: -128, y: -128 }), { scale, turn, x, y }), { opacity, filter });
}

/** Half an outline, from the top of its axis to the foot, clockwise, and its mirror image. */
export const sym = (half: Point[], axis = 128): Point[] => [
  ...half,
  ...half
    .filter(([x]) => x !== axis)
    .map(([x, y]) => [2 * axis - x, y])
    .reverse(),
];

/** The mirror image of an outline. */
export const flip = (outline: Point[], axis = 128): Point[] =>
  outline.map(([x, y]) => [2 * axis - x, y]).reverse();

export function turned(outline: Point[], degrees: number, cx = 128, cy = 128): Point[] {
  const a = (degrees * Math.PI) / 180;
  const [c, s] = [Math.cos(a), Math.sin(a)];
  return outline.map(([x, y]) => [cx + (x - cx) * c - (y - cy) * s, cy + (x - cx) * s + (y - cy) * c]);
}

/** An arrow along a round, from one angle to another; 0 is to the right, -90 up. */
export function arcArrow(cx: number, cy: number, r: number, from: number, to: number, thick = 28, head = 32) {
  const way = Math.sign(to - from);
  const at = (degrees: number, radius: number) => {
    const a = (degrees * Math.PI) / 180;
    return `${round(cx + radius * Math.cos(a))} ${round(cy + radius * Math.sin(a))}`;
  };
  const neck = to - way * ((head * 1.15) / r) * (180 / Math.PI);
  const large = Math.abs(neck - from) > 180 ? 1 : 0;
  const [outer, inner] = [r + thick / 2, r - thick / 2];
  return `M${at(from, outer)}A${outer} ${outer} 0 ${large} ${way > 0 ? 1 : 0} ${at(neck, outer)}L${at(neck, r + head)}L${at(to, r - head * 0.12)}L${at(neck, r - head)}L${at(neck, inner)}A${inner} ${inner} 0 ${large} ${way > 0 ? 0 : 1} ${at(from, inner)}Z`;
}

/** A straight arrow; its tip lies at x, y. */
export function arrow(
  x: number,
  y: number,
  length: number,
  { thick = 0.36, wide = 0.8, turn = 0, head = 0.5 } = {},
): Point[] {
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
 * Points along a soft line through others, each with the direction to its left and how far it has come (0
 * to 1).
 * @param steps between two points
 */
export function along(line: Point[], steps = 8) {
  const at = (i: number) => line[Math.min(line.length - 1, Math.max(0, i))];
  const course: { x: number; y: number; t: number; left: Point }[] = [];
  for (let i = 0; i < line.length - 1; i++) {
    const [a, b, c, d] = [at(i - 1), at(i), at(i + 1), at(i + 2)];
    for (let s = 0; s < steps + (i === line.length - 2 ? 1 : 0); s++) {
      const t = s / steps;
      const spline = (k: number) =>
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

/**
 * A body along a soft line, as thick as the radii say, with round ends: arms, horns, snakes.
 * @returns path data
 */
export function tube(line: Point[], radii: number[]): string {
  const course: { x: number; y: number; t: number; left: Point }[] = along(line);
  const radius = (t: number) => {
    const k = t * (radii.length - 1);
    const i = Math.min(radii.length - 2, Math.floor(k));
    return radii[i] + (radii[i + 1] - radii[i]) * (k - i);
  };
  const side = (way: number) =>
    course.map(
      ({ x, y, t, left }) =>
        `${round(x + way * left[0] * radius(t))} ${round(y + way * left[1] * radius(t))}`,
    );
  const [from, to] = [round(Math.max(0.1, radii[0])), round(Math.max(0.1, radii[radii.length - 1]))];
  const [left, right] = [side(1), side(-1).reverse()];
  return `M${left.join('L')}A${to} ${to} 0 0 1 ${right[0]}L${right.join('L')}A${from} ${from} 0 0 1 ${left[0]}Z`;
}
