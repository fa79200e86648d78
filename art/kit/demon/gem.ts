/*
 * Draws a cut gem as flat facets between three rings of eight corners, with a glowing middle on
 * top. Each facet gets a level from the way it faces, and that level picks two neighbouring reds
 * for its gradient. The facets go in first, then the middle covers the inner ring, and one glow
 * wraps them all.
 */
import { glow } from '../light';
import type { Point } from '../place';
import { corners } from '../shapes';
import { group, path, type Sheet } from '../svg';

/** Of the square that the gem fills. */
export const GEM_SIZE = 512;

/** Ziraroz's ruby, cut to eight sides, with all that he has taken burning inside. */
export function ruby(sheet: Sheet) {
  const middle = GEM_SIZE / 2;
  const outer = corners(middle, middle, 8, 206, -90 + 22.5);
  // Turned by half a step against the other two rings, so each of its corners lies between two of
  // theirs.
  const girdle = corners(middle, middle, 8, 146, -90);
  const table = corners(middle, middle, 8, 92, -90 + 22.5);
  const tone = ([ax, ay]: Point, [bx, by]: Point) => {
    const a = Math.atan2((ay + by) / 2 - middle, (ax + bx) / 2 - middle);
    // 1 towards the upper left, -1 towards the lower right. The same corner given twice yields
    // that corner's own tone.
    return Math.cos(a + Math.PI * 0.75);
  };
  const face = (points: Point[], level: number) => {
    const ramp = ['#5c0320', '#a80a30', '#e0163f', '#ff4a62', '#ff9a9a', '#ffe3dc'];
    // Held at 4.99 at most, so that the step above still exists. A level of 0.78 gives 3.9:
    // colours 4 and 3.
    const at = Math.min(ramp.length - 1.01, Math.max(0, level * (ramp.length - 1)));
    const d = `M${points.map((p) => p.map((v) => v.toFixed(1)).join(' ')).join('L')}Z`;
    return path(d, sheet.linear([ramp[Math.floor(at) + 1], ramp[Math.floor(at)]], { angle: 65 }), {
      stroke: ramp[Math.floor(at)],
      width: 1.5,
    });
  };
  const faces = outer.flatMap((corner, i) => {
    const next = outer[(i + 1) % 8];
    const knee = girdle[(i + 1) % 8];
    const kneeBefore = girdle[i];
    const lit = tone(corner, next);
    const top = [table[i], table[(i + 1) % 8]];
    return [
      face([corner, next, knee], 0.44 + 0.34 * lit),
      face([kneeBefore, corner, knee], 0.36 + 0.42 * tone(corner, knee)),
      face([knee, top[0], top[1]], 0.5 + 0.3 * lit),
      face([corner, knee, table[i], kneeBefore], 0.4 + 0.4 * tone(corner, corner)),
    ];
  });
  const heart = path(
    `M${table.map((p) => p.join(' ')).join('L')}Z`,
    sheet.radial(['#fff6dc', '#ffb05a', '#ff3d5e', '#c00d38'], {
      cx: 0.5,
      cy: 0.5,
      r: 0.6,
      fx: 0.38,
      fy: 0.36,
    }),
    { stroke: '#ffd0c4', width: 3 },
  );
  return group([...faces, heart].join(''), { filter: glow(sheet, '#ff1f4b', 15, { strength: 0.8 }) });
}
