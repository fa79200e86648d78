const SHARDS = 14;
const SHARD_COLORS = ['#a8b1bd', '#c7d0da', '#6e7886'];
const BREAK_SECONDS = 0.62;

/** A 24-bit colour as a style. */
export const cssColor = (color: number): string => `#${color.toString(16).padStart(6, '0')}`;

/** The burst's look, the same for every block that breaks on a canvas. */
export const shardAngle = (shard: number): number => (2 * Math.PI * shard) / SHARDS;
export const shardStart = (shard: number): number => 0.08 + 0.035 * (shard % 4);
export const shardSpeed = (shard: number): number => 0.48 + 0.08 * (shard % 5);
export const shardColor = (shard: number, blockColor: string): string =>
  SHARD_COLORS[shard % 4] ?? blockColor;

export const burstOpacity = (progress: number): number => Math.max(0, 1 - progress ** 1.35);
export const burstSize = (progress: number): number =>
  Math.max(0, 1 + 0.45 * Math.sin(Math.PI * progress) - 0.55 * progress);
/** How far the shards have sunk by then, in cells. */
export const burstSink = (progress: number): number =>
  0.6 * BREAK_SECONDS * (progress ** 2 - progress ** 3 / 3);

/**
 * Draws a linked block breaking, around the context's origin: whole at 0, gone at 1. Save the context before
 * and restore it after: opacity and scale stay changed.
 */
export function drawMatchBreak(
  context: CanvasRenderingContext2D,
  color: number,
  progress: number,
  cellSize: number,
): void {
  if (progress >= 1) return;
  const seconds = progress * BREAK_SECONDS;
  const side = 0.18 * cellSize * burstSize(progress);
  const blockColor = cssColor(color);
  const swell = 1 + 0.12 * Math.sin(Math.PI * progress);
  context.globalAlpha *= burstOpacity(progress);
  context.scale(swell, swell);

  for (let shard = 0; shard < SHARDS; shard++) {
    const angle = shardAngle(shard);
    const along = shardStart(shard) + shardSpeed(shard) * 1.08 * seconds;
    const rise = 0.22 * 1.08 * seconds - burstSink(progress);
    context.save();
    context.translate(Math.cos(angle) * along * cellSize, -(Math.sin(angle) * along + rise) * cellSize);
    context.rotate(-(0.31 * shard + (0.09 + 0.007 * shard) * 60 * seconds));
    context.fillStyle = shardColor(shard, blockColor);
    context.fillRect(-side / 2, -side / 2, side, side);
    context.fillStyle = 'rgb(255 255 255 / 30%)';
    context.fillRect(-side / 2, -side / 2, side, side / 5);
    context.fillStyle = 'rgb(0 0 0 / 25%)';
    context.fillRect(side / 2 - side / 5, -side / 2, side / 5, side);
    context.restore();
  }
}
