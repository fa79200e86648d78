import type { TourContext } from './trailer-types';

export const STEP_MS = 16;
const LOOK_MS = 50;
/** Only a broken game needs longer. A slow one may: on a first start, pictures are drawn while the film waits. */
const PATIENCE_MS = 120_000;

type Pace = Pick<TourContext, 'wait' | 'isCurrent'>;

/** An ornament moves for ever. */
export const hasEnd = ({ effect }: Animation): boolean =>
  Number.isFinite(effect?.getComputedTiming().endTime);

/** Waits; false when the capture has ended meanwhile. */
export async function pause(context: Pace, ms: number): Promise<boolean> {
  await context.wait(ms);
  return context.isCurrent();
}

/** False when the patience is used up, or the capture has ended. */
export async function lookFor(context: Pace, isThere: () => unknown, everyMs = LOOK_MS): Promise<boolean> {
  // Counted in looks: a page that stands still for a while loses none of them.
  for (let waitedMs = 0; waitedMs < PATIENCE_MS && context.isCurrent(); waitedMs += everyMs) {
    if (isThere()) return true;
    await context.wait(everyMs);
  }
  return false;
}

/** For what the tour can't go on without. False when the capture has ended meanwhile. */
export async function insistOn(context: Pace, isThere: () => unknown, failure: string): Promise<boolean> {
  const found = await lookFor(context, isThere);
  if (!found && context.isCurrent()) throw new Error(failure);
  return context.isCurrent();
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
