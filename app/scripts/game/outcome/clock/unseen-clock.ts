import type { RuntimeEnvironment, TimerHandle } from '../../../runtime/runtime-environment-types';

const CHECK_MS = 1000;

export interface UnseenClockDeps
  extends Pick<RuntimeEnvironment, 'document' | 'startInterval' | 'cancelInterval'> {
  isDeathmatch(): boolean;
  updateTimer(deltaSeconds: number): void;
}

/** A hidden page draws no frames. The time of a deathmatch runs out there all the same. */
export function createUnseenClock(deps: UnseenClockDeps) {
  let timer: TimerHandle | null = null;

  function stop(): void {
    deps.cancelInterval(timer);
    timer = null;
  }

  function check(): void {
    if (!deps.isDeathmatch()) stop();
    else if (deps.document.hidden) deps.updateTimer(0);
  }

  return {
    /** Ends by itself, with the deathmatch. */
    start(): void {
      stop();
      timer = deps.startInterval(check, CHECK_MS);
    },
  };
}
