import type { RuntimeEnvironment, TimerHandle } from '../../../runtime/runtime-environment-types';
import { isUnlimitedTimeMs } from '../unlimited-time';

const COUNT_UP_MS = 1080;
const SLOWEST_TICK_MS = 55;
const FASTEST_TICK_MS = 16;
/** How long the clock stays lit after the last second. */
const AFTERGLOW_MS = 180;

export interface LevelIntroTimeBonusDeps
  extends Pick<
    RuntimeEnvironment,
    'document' | 'startInterval' | 'cancelInterval' | 'startTimeout' | 'cancelTimeout'
  > {
  levelTimeMs(): number | null | undefined;
  /** Adds to the level's clock. */
  addTime(amountMs: number): void;
  updateTimerUI(): void;
  /** Ticks higher, the nearer the progress is to 1. */
  playCount(progress: number): void;
}

/** Seconds that reach the level's clock one by one. */
export interface LevelIntroTimeBonus {
  /** Keeps seconds for the next intro. */
  queue(seconds: unknown): void;
  /** Takes them all. */
  consume(): number;
  /** Puts back what a saved game had kept. */
  restorePending(seconds: unknown): void;
  /** Counts seconds up on the clock, after those still under way. */
  animate(totalSeconds: unknown): void;
  /** Stops a count: the seconds that it still had to add are lost. */
  cancel(options?: { clearPending?: boolean }): void;
  readonly pendingSeconds: number;
  /** A count is under way. */
  readonly active: boolean;
}

function wholeSeconds(value: unknown): number {
  const seconds = Math.floor(Number(value));
  return Number.isFinite(seconds) ? Math.max(0, seconds) : 0;
}

export function createLevelIntroTimeBonus(deps: LevelIntroTimeBonusDeps): LevelIntroTimeBonus {
  let pendingSeconds = 0;
  let interval: TimerHandle | null = null;
  /** Adds what the running count still owes. */
  let finishCount: (() => void) | null = null;
  let glowTimer: TimerHandle | null = null;

  const isUnlimited = () => isUnlimitedTimeMs(deps.levelTimeMs());

  function lightClock(lit: boolean): void {
    deps.document.getElementById('timer-panel')?.classList.toggle('time-bonus-counting', lit);
  }

  function stopCount(): void {
    deps.cancelInterval(interval);
    interval = null;
    finishCount = null;
    deps.cancelTimeout(glowTimer);
  }

  return {
    queue(seconds) {
      if (!isUnlimited()) pendingSeconds += wholeSeconds(seconds);
    },

    consume() {
      const seconds = pendingSeconds;
      pendingSeconds = 0;
      return seconds;
    },

    restorePending(seconds) {
      pendingSeconds = wholeSeconds(seconds);
    },

    animate(totalSeconds) {
      const total = wholeSeconds(totalSeconds);
      if (!total || isUnlimited()) return;
      finishCount?.();
      stopCount();
      lightClock(true);

      let added = 0;
      const addSecond = () => {
        added++;
        deps.addTime(1000);
      };
      const finish = () => {
        stopCount();
        while (added < total) addSecond();
        deps.updateTimerUI();
        glowTimer = deps.startTimeout(() => lightClock(false), AFTERGLOW_MS);
      };
      finishCount = finish;
      const tickMs = Math.floor(COUNT_UP_MS / total);
      interval = deps.startInterval(
        () => {
          addSecond();
          deps.updateTimerUI();
          deps.playCount(added / total);
          if (added === total) finish();
        },
        Math.min(SLOWEST_TICK_MS, Math.max(FASTEST_TICK_MS, tickMs)),
      );
    },

    cancel({ clearPending = false } = {}) {
      if (clearPending) pendingSeconds = 0;
      stopCount();
      lightClock(false);
    },

    get pendingSeconds() {
      return pendingSeconds;
    },
    get active() {
      return interval !== null;
    },
  };
}
