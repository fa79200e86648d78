import type { RuntimeEnvironment, TimerHandle } from './runtime-environment-types';

/** Decides when a frame happens: with the display, or 30 times a second in a headless bot runtime. */
export interface AppFrameScheduler {
  readonly active: boolean;
  /** Runs `callback` with the time in ms on every frame. Ignored while the clock runs. */
  start(callback: (now: number) => void): void;
  stop(): void;
}

export interface AppFrameSchedulerDeps
  extends Pick<RuntimeEnvironment, 'requestFrame' | 'cancelFrame' | 'startTimeout' | 'cancelTimeout'> {
  now: () => number;
  isBot: () => boolean;
}

const BOT_FRAME_MS = 1000 / 30;

export function createAppFrameScheduler(deps: AppFrameSchedulerDeps): AppFrameScheduler {
  let callback: ((now: number) => void) | null = null;
  let active = false;
  let frame: number | null = null;
  let timer: TimerHandle | null = null;

  // The next frame is asked for before the callback runs, so that a failing callback can't stop the clock.
  function schedule(botDelay: number) {
    if (!active) return;
    if (deps.isBot()) {
      timer = deps.startTimeout(() => {
        timer = null;
        run(deps.now());
      }, botDelay);
    } else {
      frame = deps.requestFrame((now) => {
        frame = null;
        run(now);
      });
    }
  }

  function run(now: number) {
    if (!active) return;
    const current = callback;
    schedule(BOT_FRAME_MS);
    current?.(now);
  }

  return Object.freeze({
    get active() {
      return active;
    },
    start(next: (now: number) => void) {
      if (active) return;
      callback = next;
      active = true;
      schedule(0);
    },
    stop() {
      active = false;
      if (frame !== null) deps.cancelFrame(frame);
      if (timer !== null) deps.cancelTimeout(timer);
      frame = null;
      timer = null;
      callback = null;
    },
  });
}
