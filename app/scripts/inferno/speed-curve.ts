const START_PERCENT = 30;
const PERCENT_PER_MINUTE = 6;
const TOP_PERCENT = 90;

/** Cells per second at 100 percent. */
const FULL_SPEED = 16;
const SLOWEST_SPEED = 2;

/** The fight gets faster with every minute of play. */
export const infernoSpeedPercent = (elapsedSeconds: number): number =>
  Math.min(
    TOP_PERCENT,
    START_PERCENT + PERCENT_PER_MINUTE * Math.floor(Math.max(0, Number(elapsedSeconds) || 0) / 60),
  );

/** Milliseconds per cell. */
export function infernoFallMs(speedPercent: number): number {
  const speed = (FULL_SPEED * speedPercent) / 100;
  return Math.round(1000 / Math.min(FULL_SPEED, Math.max(SLOWEST_SPEED, speed)));
}
