/**
 * Outlines as path data. Angles in degrees, 0 to the right, -90 up.
 *
 *   roundRect(8, 8, 240, 240, 30)   star(128, 128, 5, 110, 50)   polygon([[0, 0], [9, 0], [4, 8]])
 *   smooth(points)                  a soft closed curve through points: clouds, stones, puddles
 *   wobble(cx, cy, r, seed)         an uneven round: boulder, island, splash
 */

import type { Point } from './place';
import { round, scatter } from './svg';

export const circle = (cx: number, cy: number, r: number, ry: number = r) =>
  `M${round(cx - r)} ${round(cy)}a${round(r)} ${round(ry)} 0 1 1 ${round(2 * r)} 0a${round(r)} ${round(ry)} 0 1 1 ${round(-2 * r)} 0Z`;

/** A ring; fill it with the rule evenodd, or rely on the inner round running backwards. */
export const ring = (cx: number, cy: number, outer: number, inner: number) =>
  `${circle(cx, cy, outer)}M${round(cx - inner)} ${cy}a${inner} ${inner} 0 1 0 ${2 * inner} 0a${inner} ${inner} 0 1 0 ${-2 * inner} 0Z`;

export function roundRect(x: number, y: number, w: number, h: number, r = 0) {
  const q = Math.min(r, w / 2, h / 2);
  if (q <= 0) return `M${x} ${y}h${w}v${h}h${-w}Z`;
  return `M${x + q} ${y}h${w - 2 * q}a${q} ${q} 0 0 1 ${q} ${q}v${h - 2 * q}a${q} ${q} 0 0 1 ${-q} ${q}h${2 * q - w}a${q} ${q} 0 0 1 ${-q} ${-q}v${2 * q - h}a${q} ${q} 0 0 1 ${q} ${-q}Z`;
}

export const polygon = (points: Point[]) =>
  `M${points.map(([x, y]) => `${round(x)} ${round(y)}`).join('L')}Z`;

/** A polygon whose corners are rounded by r. */
export function softPolygon(points: Point[], r: number) {
  const parts = points.map((p, i) => {
    const before = points[(i + points.length - 1) % points.length];
    const after = points[(i + 1) % points.length];
    const towards = (to: Point) => {
      const length = Math.hypot(to[0] - p[0], to[1] - p[1]);
      const t = Math.min(r, length / 2) / length;
      return `${round(p[0] + (to[0] - p[0]) * t)} ${round(p[1] + (to[1] - p[1]) * t)}`;
    };
    return `${i === 0 ? 'M' : 'L'}${towards(before)}Q${round(p[0])} ${round(p[1])} ${towards(after)}`;
  });
  return `${parts.join('')}Z`;
}

/** The corners of a regular polygon. */
export function corners(cx: number, cy: number, n: number, r: number, turn = -90): Point[] {
  return Array.from({ length: n }, (_, i) => {
    const a = ((turn + (i * 360) / n) * Math.PI) / 180;
    return [cx + r * Math.cos(a), cy + r * Math.sin(a)];
  });
}

/** The corners of a star, tips first. */
export function starCorners(
  cx: number,
  cy: number,
  n: number,
  outer: number,
  inner: number,
  turn = -90,
): Point[] {
  const tips = corners(cx, cy, n, outer, turn);
  const dents = corners(cx, cy, n, inner, turn + 180 / n);
  return tips.flatMap((tip, i) => [tip, dents[i]]);
}

export const star = (cx: number, cy: number, n: number, outer: number, inner: number, turn = -90) =>
  polygon(starCorners(cx, cy, n, outer, inner, turn));

/** A closed curve through the points (Catmull-Rom). */
export function smooth(points: Point[], tension = 1) {
  const n = points.length;
  const at = (i: number) => points[(i + n) % n];
  let d = `M${round(points[0][0])} ${round(points[0][1])}`;
  for (let i = 0; i < n; i++) {
    const [p0, p1, p2, p3] = [at(i - 1), at(i), at(i + 1), at(i + 2)];
    const c1 = [p1[0] + ((p2[0] - p0[0]) / 6) * tension, p1[1] + ((p2[1] - p0[1]) / 6) * tension];
    const c2 = [p2[0] - ((p3[0] - p1[0]) / 6) * tension, p2[1] - ((p3[1] - p1[1]) / 6) * tension];
    d += `C${[...c1, ...c2, ...p2].map(round).join(' ')}`;
  }
  return `${d}Z`;
}

/**
 * An uneven round.
 * @param rough 0 to 1
 */
export function wobble(
  cx: number,
  cy: number,
  r: number,
  seed = 1,
  { points = 10, rough = 0.15, squash = 1 } = {},
) {
  const next = scatter(seed);
  return smooth(
    corners(0, 0, points, 1, next() * 360).map(([x, y]) => {
      const k = r * (1 + (next() - 0.5) * 2 * rough);
      return [cx + x * k, cy + y * k * squash];
    }),
  );
}

/** A cog: n teeth, each `tooth` high, around a body of radius r. */
export function cog(cx: number, cy: number, n: number, r: number, tooth: number) {
  const points: Point[] = [];
  for (let i = 0; i < n; i++) {
    for (const [offset, radius] of [
      [-0.32, r],
      [-0.2, r + tooth],
      [0.2, r + tooth],
      [0.32, r],
    ]) {
      const a = (((i + offset) * 360) / n - 90) * (Math.PI / 180);
      points.push([cx + radius * Math.cos(a), cy + radius * Math.sin(a)]);
    }
  }
  return polygon(points);
}

/** A jagged open line from one point to another: cracks, lightning. */
export function crack(
  x1: number,
  y1: number,
  x2: number,
  y2: number,
  seed = 1,
  { steps = 6, rough = 0.14 } = {},
) {
  const next = scatter(seed);
  const length = Math.hypot(x2 - x1, y2 - y1);
  const nx = -(y2 - y1) / length;
  const ny = (x2 - x1) / length;
  let d = `M${round(x1)} ${round(y1)}`;
  for (let i = 1; i <= steps; i++) {
    const off = i === steps ? 0 : (next() - 0.5) * 2 * rough * length;
    const t = i / steps;
    d += `L${round(x1 + (x2 - x1) * t + nx * off)} ${round(y1 + (y2 - y1) * t + ny * off)}`;
  }
  return d;
}

export const heart = (cx: number, cy: number, s: number) =>
  `M${round(cx)} ${round(cy + 0.92 * s)}C${[cx - 0.35 * s, cy + 0.62 * s, cx - 1.06 * s, cy + 0.2 * s, cx - 1.06 * s, cy - 0.32 * s].map(round).join(' ')}C${[cx - 1.06 * s, cy - 0.72 * s, cx - 0.78 * s, cy - 0.92 * s, cx - 0.52 * s, cy - 0.92 * s].map(round).join(' ')}C${[cx - 0.26 * s, cy - 0.92 * s, cx - 0.08 * s, cy - 0.76 * s, cx, cy - 0.55 * s].map(round).join(' ')}C${[cx + 0.08 * s, cy - 0.76 * s, cx + 0.26 * s, cy - 0.92 * s, cx + 0.52 * s, cy - 0.92 * s].map(round).join(' ')}C${[cx + 0.78 * s, cy - 0.92 * s, cx + 1.06 * s, cy - 0.72 * s, cx + 1.06 * s, cy - 0.32 * s].map(round).join(' ')}C${[cx + 1.06 * s, cy + 0.2 * s, cx + 0.35 * s, cy + 0.62 * s, cx, cy + 0.92 * s].map(round).join(' ')}Z`;
