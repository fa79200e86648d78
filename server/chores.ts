/*
 * Runs chores at fixed intervals and logs their failures, so that a failed run doesn't prevent the
 * next.
 */
import type { Logger } from 'pino';

export interface Chores {
  every(intervalMs: number, chore: () => Promise<unknown>): void;
  /** Completes when the chores under way have ended, so that the database can close. */
  stop(): Promise<void>;
}

export function createChores(log: Logger): Chores {
  const timers: NodeJS.Timeout[] = [];
  const running = new Map<unknown, Promise<unknown>>();
  return {
    every(intervalMs, chore) {
      const run = () => {
        // A chore that takes longer than its interval skips a turn instead of overlapping itself.
        if (running.has(chore)) return;
        const finished = chore()
          .catch((error) => log.error(error, 'A chore failed'))
          .finally(() => running.delete(chore));
        running.set(chore, finished);
      };
      // An unreferenced timer doesn't keep the process alive.
      timers.push(setInterval(run, intervalMs).unref());
    },
    async stop() {
      // Timers go first, so that no run starts during the wait.
      for (const timer of timers) clearInterval(timer);
      await Promise.all(running.values());
    },
  };
}
