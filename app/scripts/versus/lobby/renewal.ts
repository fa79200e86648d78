/** A tick may come a moment early, and the next one is far off. */
const EARLY_TICK_MS = 3000;

/** Whether something that is renewed on an interval's ticks is due; both times are the page's, not the computer's. */
export const isRenewalDue = (now: number, renewedAt: number, everyMs: number): boolean =>
  now - renewedAt >= everyMs - EARLY_TICK_MS;
