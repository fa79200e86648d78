/** The levels behind each of the portals. */
const PORTAL_LEVELS = [10, 8, 10, 10];
const SECONDS_PER_LEVEL = 90;

const wholeFrom1 = (value: unknown): number => Math.max(1, Math.floor(Number(value)) || 1);

/** How long a game to a level lasts, for records that don't say it. */
export function classicEstimatedDurationSeconds(world: unknown, level: unknown): number {
  const portal = Math.min(PORTAL_LEVELS.length, wholeFrom1(world));
  const before = PORTAL_LEVELS.slice(0, portal - 1).reduce((sum, count) => sum + count, 0);
  return (before + wholeFrom1(level)) * SECONDS_PER_LEVEL;
}
