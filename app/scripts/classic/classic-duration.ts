const TICKS_PER_SECOND = 18.2065;
/** The BIOS clock starts again at midnight. */
const TICKS_PER_DAY = 1_573_040;

/** The time between two readings of the BIOS clock. */
export function classicElapsedSeconds(start: number, end: number): number {
  const ticks = (((end - start) % TICKS_PER_DAY) + TICKS_PER_DAY) % TICKS_PER_DAY;
  return Math.max(1, Math.round(ticks / TICKS_PER_SECOND));
}
