/** Lines that limbs, horns and wings follow. */

import type { Point } from '../place';
import { smooth } from '../shapes';

export const mid = ([ax, ay]: Point, [bx, by]: Point, t = 0.5) => [ax + (bx - ax) * t, ay + (by - ay) * t];

/** A tapering body along a line: horns, fingers, bones. */
export function tube(line: Point[], radii: number[]) {
  const left: Point[] = [];
  const right: Point[] = [];
  line.forEach(([x, y], i) => {
    const [ax, ay] = line[Math.max(0, i - 1)];
    const [bx, by] = line[Math.min(line.length - 1, i + 1)];
    const l = Math.hypot(bx - ax, by - ay) || 1;
    const [nx, ny] = [(-(by - ay) / l) * radii[i], ((bx - ax) / l) * radii[i]];
    left.push([x + nx, y + ny]);
    right.unshift([x - nx, y - ny]);
  });
  return smooth([...left, ...right]);
}

/** Points on a quadratic curve. */
export const bow = (a: Point, b: Point, c: Point, n = 7): Point[] =>
  Array.from({ length: n }, (_, i) => {
    const t = i / (n - 1);
    return mid(mid(a, b, t), mid(b, c, t), t);
  });

export const taper = (from: number, to: number, n = 7, power = 1) =>
  Array.from({ length: n }, (_, i) => from + (to - from) * (i / (n - 1)) ** power);

/** Where the elbow of an arm is whose bones are a and b long. `bend` is 1 to the left of the way to the hand, -1 to its right, 0 straight. */
export function elbow([sx, sy]: Point, [hx, hy]: Point, a: number, b: number, bend: number) {
  const d = Math.min(Math.hypot(hx - sx, hy - sy), a + b - 1);
  const along = (a * a - b * b + d * d) / (2 * d);
  const off = Math.sqrt(Math.max(0, a * a - along * along)) * bend;
  const l = Math.hypot(hx - sx, hy - sy) || 1;
  const [ux, uy] = [(hx - sx) / l, (hy - sy) / l];
  return [sx + ux * along - uy * off, sy + uy * along + ux * off];
}
