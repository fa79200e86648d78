/** Music is composed two bars at a time, this long before it sounds. */
export const SCHEDULE_CHUNK_BARS = 2;
export const SCHEDULE_LOOKAHEAD_SECONDS = 1.2;

/** Two times this close are the same time; it also puts a note on a chunk's edge into the later chunk. */
export const TIME_TOLERANCE = 0.0005;

/** How far in the past a note or a cursor may lie and still be played. */
export const LATE_TOLERANCE = 0.025;

/** Notes skipped by a late timer resume this long after the present. */
export const CATCH_UP_DELAY = 0.04;

/** One pass of a looping track, in context seconds. No pass is set while the end isn't after the start. */
export interface LoopPass {
  activeLoopStart: number;
  activeLoopEnd: number;
  /** Up to here the loop is scheduled. */
  scheduleCursor: number;
}

export const NO_PASS: LoopPass = { activeLoopStart: 0, activeLoopEnd: 0, scheduleCursor: 0 };

/** The pass and place where the next chunk begins, for a track whose whole loop lasts `length`. */
export function nextChunkPlace(pass: LoopPass, now: number, length: number): LoopPass {
  const { activeLoopStart: start, activeLoopEnd: end, scheduleCursor: cursor } = pass;
  if (end <= start) return passFrom(now + 0.1, length);
  if (now >= end) {
    let caughtUp = start + Math.max(1, Math.floor((now - start) / length)) * length;
    while (caughtUp + length <= now) caughtUp += length;
    return passFrom(caughtUp, length, Math.max(caughtUp, now + CATCH_UP_DELAY));
  }
  if (cursor >= end - TIME_TOLERANCE) return passFrom(end, length);
  if (cursor < now - LATE_TOLERANCE) return { ...pass, scheduleCursor: now + CATCH_UP_DELAY };
  return pass;
}

export function passFrom(start: number, length: number, cursor = start): LoopPass {
  return { activeLoopStart: start, activeLoopEnd: start + length, scheduleCursor: cursor };
}

/** How far into its loop a pass is, 0 to 1. */
export function placeInPass(pass: LoopPass, now: number, fallbackLength: number): number {
  const length = pass.activeLoopEnd - pass.activeLoopStart;
  const loop = length > 0 ? length : fallbackLength;
  const elapsed = (now - pass.activeLoopStart) % loop;
  return (elapsed < 0 ? elapsed + loop : elapsed) / loop;
}
