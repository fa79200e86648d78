/*
 * Draws the countdown bar for the next reel and announces each part of it that runs out. A call
 * works from the round's deadline and the time it is given, so the bar moves only as calls repeat.
 * The number of segments already announced is kept on the round itself, which makes drawing also a
 * change of state.
 */
import { JACKPOT_REEL_COUNT, type JackpotRound } from './jackpot-types';

const MAX_SEGMENTS = 4;
const WARNING_MS = 2000;
const DANGER_MS = 1000;

export interface JackpotReelTimerOptions {
  /**
   * Must be above zero, since the fills and the spent count are divided by it.
   */
  segmentMs: number;
  /** Told once for each segment that has just run out. */
  onConsumed(): void;
}

/** How full each segment is, from 0 to 1. The last one runs out first. */
export const segmentFills = (remainingMs: number, count: number, segmentMs: number): number[] =>
  Array.from({ length: count }, (_, index) =>
    Math.min(1, Math.max(0, (remainingMs - index * segmentMs) / segmentMs)),
  );

/**
 * A deadline of 0 counts as not set and hides the bar.
 */
const isShown = (round: JackpotRound | null): round is JackpotRound =>
  Boolean(
    round?.active &&
      round.started &&
      round.reelTimerEnabled &&
      round.reelDeadline &&
      !round.resolved &&
      !round.resultScheduled &&
      round.nextReel < JACKPOT_REEL_COUNT,
  );

/** Announces what has run out since the last call. */
function consumeSegments(
  round: JackpotRound,
  remaining: number,
  count: number,
  { segmentMs, onConsumed }: JackpotReelTimerOptions,
): void {
  const limit = Math.max(segmentMs, round.reelTimeLimitMs);
  // With a limit of 3000, segments of 1000 and 1900 left, 1100 has passed and one segment is
  // spent.
  const spent = Math.min(count, Math.max(0, Math.floor((limit - remaining) / segmentMs)));
  // Starting at the stored count keeps repeated frames silent, while one late frame announces
  // several segments.
  for (let index = round.reelTimerConsumedSegments; index < spent; index += 1) onConsumed();
  round.reelTimerConsumedSegments = spent;
}

/** Draws the time that is left to stop the next reel. */
export function renderJackpotReelTimer(
  document: Document,
  round: JackpotRound | null,
  now: number,
  options: JackpotReelTimerOptions,
): void {
  const timer = document.getElementById('jackpot-reel-timer');
  const segments = document.getElementById('jackpot-reel-timer-segments');
  if (!timer || !segments) return;
  const shown = isShown(round);
  timer.classList.toggle('visible', shown);
  timer.setAttribute('aria-hidden', String(!shown));
  if (!shown) return;

  const remaining = Math.max(0, round.reelDeadline - now);
  const count = Math.min(MAX_SEGMENTS, Math.max(1, round.reelTimeSegmentCount));
  // The spans are rebuilt only when their number changes; other frames just restyle them.
  if (segments.childElementCount !== count) {
    timer.dataset.segments = String(count);
    segments.replaceChildren(
      ...Array.from({ length: count }, () => {
        const segment = document.createElement('span');
        segment.className = 'jackpot-reel-timer-segment';
        const fill = document.createElement('span');
        fill.className = 'jackpot-reel-timer-segment-fill';
        segment.append(fill);
        return segment;
      }),
    );
  }
  consumeSegments(round, remaining, count, options);
  segmentFills(remaining, count, options.segmentMs).forEach((fill, index) => {
    const segment = segments.children[index];
    // The clamp in `segmentFills` yields exactly 0 for a spent segment, so the strict comparison
    // holds.
    segment.classList.toggle('consumed', fill === 0);
    (segment.firstElementChild as HTMLElement).style.transform = `scaleX(${fill.toFixed(4)})`;
  });
  timer.classList.toggle('warning', remaining > DANGER_MS && remaining <= WARNING_MS);
  timer.classList.toggle('danger', remaining <= DANGER_MS);
}
