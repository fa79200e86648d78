import type { StagePoint } from '../../game/render/stage-projection';

/** A bend never takes more than this part of the shorter way that leads to it. */
const LARGEST_BEND = 0.42;
/** Too short to bend. */
const SHORTEST_SEGMENT = 0.5;

const place = ({ x, y }: StagePoint): string => `${x.toFixed(2)} ${y.toFixed(2)}`;

/** SVG path data through the points, with round corners. Empty for fewer than two points. */
export function roundedMouseAimPath(points: readonly StagePoint[], radius: number): string {
  if (points.length < 2) return '';
  const data = [`M ${place(points[0])}`];
  for (let index = 1; index < points.length - 1; index++) {
    const corner = points[index];
    const before = points[index - 1];
    const after = points[index + 1];
    const inLength = Math.hypot(corner.x - before.x, corner.y - before.y);
    const outLength = Math.hypot(after.x - corner.x, after.y - corner.y);
    if (inLength < SHORTEST_SEGMENT || outLength < SHORTEST_SEGMENT) continue;
    const bend = Math.min(radius, LARGEST_BEND * inLength, LARGEST_BEND * outLength);
    const towards = (to: StagePoint, length: number): StagePoint => ({
      x: corner.x + ((to.x - corner.x) * bend) / length,
      y: corner.y + ((to.y - corner.y) * bend) / length,
    });
    data.push(`L ${place(towards(before, inLength))}`);
    data.push(`Q ${place(corner)} ${place(towards(after, outLength))}`);
  }
  data.push(`L ${place(points[points.length - 1])}`);
  return data.join(' ');
}
