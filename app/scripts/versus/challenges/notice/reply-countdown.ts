/** An invitation that has been on screen for half a minute without a reply declines itself. */
import type { TimerHandle } from '../../../runtime/runtime-environment-types';
import type { ChallengeEnvironment } from '../challenge-types';

export const INVITATION_REPLY_MS = 30_000;
/**
 * After a refusal that failed, the player has this long to answer before the next attempt.
 */
const RETRY_MS = 5000;
const TICK_MS = 200;

export interface ReplyCountdownPorts {
  environment: ChallengeEnvironment;
  /** A reply to this invitation is on its way. */
  replying(challengeId: string): boolean;
  decline(challengeId: string): Promise<boolean>;
  render(): void;
}

export interface ReplyCountdown {
  /** Counts for this invitation alone; the others keep the time that they have left. */
  run(challengeId: string | null): void;
  forget(challengeId: string): void;
  reset(): void;
}

interface Countdown {
  /**
   * The time left when the countdown last started or paused. While it runs, the time since `since`
   * still has to be taken off.
   */
  remainingMs: number;
  /**
   * The automatic refusal is on its way, and `run` starts no ticker until it has been settled.
   */
  declining: boolean;
}

export function createReplyCountdown({
  environment,
  replying,
  decline,
  render,
}: ReplyCountdownPorts): ReplyCountdown {
  const countdowns = new Map<string, Countdown>();
  let running: { id: string; countdown: Countdown; since: number; ticker: TimerHandle } | null = null;

  // Time on a hidden page doesn't count, nor does the time in which a reply is being sent.
  const mayRun = (id: string) => !environment.document.hidden && !replying(id);
  const remainingMs = () =>
    running ? running.countdown.remainingMs - (environment.performance.now() - running.since) : 0;

  function pause(): void {
    if (!running) return;
    // Writes the elapsed time back: 30,000 ms running for 12,000 ms leaves 18,000 for the next
    // run.
    running.countdown.remainingMs = Math.max(0, remainingMs());
    environment.cancelInterval(running.ticker);
    running = null;
  }

  async function expire(id: string, countdown: Countdown): Promise<void> {
    pause();
    countdown.declining = true;
    const declined = await decline(id);
    // During the wait `forget` or `reset` may have dropped this countdown, and `run` may have made
    // a new one under the same id. The outcome then no longer concerns what is stored.
    if (countdowns.get(id) !== countdown) return;
    if (declined) {
      countdowns.delete(id);
      return;
    }
    // A new countdown that isn't declining. It stands still until `run` is called for this
    // invitation again.
    countdowns.set(id, { remainingMs: RETRY_MS, declining: false });
    render();
  }

  function tick(): void {
    if (!running || !mayRun(running.id)) pause();
    else if (remainingMs() <= 0) void expire(running.id, running.countdown);
  }

  return {
    run(id) {
      const counts = id !== null && mayRun(id);
      // Calling `run` again for the invitation that already counts leaves its ticker alone, so
      // repeated calls don't prolong the time.
      if (!counts || running?.id !== id) pause();
      const answered = id !== null && replying(id) && countdowns.get(id);
      // Should the answer fail, the player has time for another.
      if (answered) answered.remainingMs = Math.max(RETRY_MS, answered.remainingMs);
      if (!counts || running) return;
      const countdown = countdowns.get(id) ?? { remainingMs: INVITATION_REPLY_MS, declining: false };
      countdowns.set(id, countdown);
      if (countdown.declining) return;
      running = {
        id,
        countdown,
        since: environment.performance.now(),
        ticker: environment.startInterval(tick, TICK_MS),
      };
    },
    forget(id) {
      if (running?.id === id) pause();
      countdowns.delete(id);
    },
    reset() {
      pause();
      countdowns.clear();
    },
  };
}
