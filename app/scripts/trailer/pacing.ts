import type { TourContext } from './trailer-types';

export const STEP_MS = 16;

type Pace = Pick<TourContext, 'wait' | 'isCurrent'>;

/** Waits; false when the capture has ended meanwhile. */
export async function pause(context: Pace, ms: number): Promise<boolean> {
  await context.wait(ms);
  return context.isCurrent();
}

/** False when the looks are used up, or the capture has ended. */
export async function lookFor(
  context: Pace,
  isThere: () => boolean,
  { everyMs, looks }: { everyMs: number; looks: number },
): Promise<boolean> {
  for (let look = 0; look < looks && context.isCurrent(); look++) {
    if (isThere()) return true;
    await context.wait(everyMs);
  }
  return false;
}

/** Shows every share of the way from 0 to 1, by the clock; false when the capture ended on the way. */
export async function glide(
  context: Pace,
  now: () => number,
  durationMs: number,
  show: (share: number) => void,
): Promise<boolean> {
  const start = now();
  while (context.isCurrent()) {
    const share = Math.min(1, (now() - start) / durationMs);
    show(share);
    if (share === 1) return true;
    await context.wait(STEP_MS);
  }
  return false;
}
