import { isRecord } from '../../../rules/is-record';
import { clamp } from '../../../rules/numbers';
import type { RuntimeEnvironment } from '../../../runtime/runtime-environment-types';
import { isFiniteNumber } from '../wire-values';

const SHORTEST_WAIT_MS = 1000;
const LONGEST_WAIT_MS = 60_000;
/** From here on the waits of a match's reports grow no longer: about 8 s. */
const LAST_LONGER_RETRY = 3;
const TOO_MANY_REQUESTS = 429;
/** Refusals that say "not now"; every other one would be given again. */
const PASSING_REFUSALS = [408, 425, TOO_MANY_REQUESTS];

/** 1 s, doubled with every attempt up to a minute. */
export const backoffMs = (attempt: number): number =>
  Math.min(LONGEST_WAIT_MS, SHORTEST_WAIT_MS * 2 ** clamp(attempt, 0, 6));

/** The milliseconds to wait before a failed social request is sent again. */
export function socialRetryDelay(
  attempt: number,
  error?: unknown,
  random: () => number = Math.random,
): number {
  if (isRecord(error) && error.status === TOO_MANY_REQUESTS) {
    const hint = error.retryAfterMs;
    return isFiniteNumber(hint) && hint > 0
      ? clamp(hint, SHORTEST_WAIT_MS, LONGEST_WAIT_MS)
      : LONGEST_WAIT_MS;
  }
  const base = backoffMs(attempt);
  return Math.min(LONGEST_WAIT_MS, base + Math.floor(random() * Math.min(1000, base / 4)));
}

function isFinalRefusal(error: unknown): boolean {
  const status = isRecord(error) && error.status;
  return isFiniteNumber(status) && status >= 400 && status < 500 && !PASSING_REFUSALS.includes(status);
}

/**
 * True after the wait, when the request is worth another try; false as soon as it isn't. A service that comes back
 * after a long absence calls off the match of those it doesn't hear from soon.
 */
export function waitForSocialRetry(
  timers: Pick<RuntimeEnvironment, 'startTimeout' | 'cancelTimeout'>,
  attempt: number,
  error: unknown,
  signal?: AbortSignal,
): Promise<boolean> {
  if (signal?.aborted || isFinalRefusal(error)) return Promise.resolve(false);
  return new Promise((resolve) => {
    const timer = timers.startTimeout(finish, socialRetryDelay(Math.min(attempt, LAST_LONGER_RETRY), error));
    signal?.addEventListener('abort', finish);

    function finish(): void {
      timers.cancelTimeout(timer);
      signal?.removeEventListener('abort', finish);
      resolve(!signal?.aborted);
    }
  });
}
