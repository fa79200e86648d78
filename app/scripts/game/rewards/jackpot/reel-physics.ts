import type { JackpotReel } from './jackpot-types';

export const REEL_STOP_MS = 330;

/** The longest step of a spinning reel, in seconds. */
const MAX_STEP = 0.05;
const OVERSHOOT = 1.70158;

export const wrapIndex = (index: number, length: number): number => ((index % length) + length) % length;

/** Runs a tenth of the way past its end and settles back, as heavy things do. */
function settlingEase(t: number): number {
  const rest = t - 1;
  return 1 + (OVERSHOOT + 1) * rest ** 3 + OVERSHOOT * rest ** 2;
}

/** The position nearest to `phase` at which a symbol of the strip is centred; it may lie behind. */
export const nearestOccurrence = (phase: number, symbolIndex: number, count: number): number =>
  symbolIndex + Math.round((phase - symbolIndex) / count) * count;

const MOTIONS = ['spinning', 'stopping', 'stopped'] as const;

/** The element carries the motion as a class. */
export function setReelMotion(reel: JackpotReel, motion: (typeof MOTIONS)[number]): void {
  for (const name of MOTIONS) {
    reel[name] = name === motion;
    reel.el.classList.toggle(name, name === motion);
  }
}

/** Lets a reel run out from where it is onto a whole position. */
export function settleReel(reel: JackpotReel, stopTo: number, now: number): void {
  reel.stopFrom = reel.phase;
  reel.stopTo = stopTo;
  reel.stopStartedAt = now;
  reel.stopDuration = REEL_STOP_MS;
  setReelMotion(reel, 'stopping');
}

export function moveReel(reel: JackpotReel, now: number, elapsedSeconds: number): void {
  if (reel.spinning) {
    reel.phase += reel.speed * Math.min(MAX_STEP, Math.max(0, elapsedSeconds));
    return;
  }
  if (!reel.stopping) return;
  // A frame may carry a time from before the stop.
  const t = Math.min(1, Math.max(0, (now - reel.stopStartedAt) / reel.stopDuration));
  if (t < 1) {
    reel.phase = reel.stopFrom + (reel.stopTo - reel.stopFrom) * settlingEase(t);
    return;
  }
  reel.phase = reel.stopTo;
  setReelMotion(reel, 'stopped');
}
