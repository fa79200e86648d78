import type { RuntimeEnvironment, TimerHandle } from '../../../runtime/runtime-environment-types';

const CHECK_MS = 1000;
/** No frame takes so long, unless none is drawn. */
const UNSEEN_MS = 500;

export interface MatchClockDeps extends Pick<RuntimeEnvironment, 'startInterval' | 'cancelInterval'> {
  now(): number;
  /** How long ago the server had all players begin this level. */
  lateMs(): number;
  isVersus(): boolean;
  /** Who is left when the time is up has won. In a race, everybody's time is their own. */
  isShared(): boolean;
  isHidden(): boolean;
  /** It soon comes to an end, and nobody should pay for having won it. */
  isJackpotSeen(): boolean;
  /** Play is held by something that goes on only when frames are drawn. */
  isFrozen(): boolean;
  /** What the level's clock shows; infinite when no clock ends the level. */
  timeLeftMs(): number;
  updateTimer(deltaSeconds: number): void;
  triggerTimeOver(): void;
}

/** The real time of a match: it passes for all players alike, whatever holds up the page of one. */
export interface MatchClock {
  /** A level begins. Its time has run since it began for all, however late this page or its board is. */
  start(): void;
  /** The milliseconds since the last call, whatever has held the game meanwhile. Null where nobody shares the time. */
  takePassedMs(): number | null;
  /** Until the others' time is up; infinite where nobody shares the time. */
  leftMs(): number;
}

export function createMatchClock(deps: MatchClockDeps): MatchClock {
  let timer: TimerHandle | null = null;
  let countedTo = 0;

  function stop(): void {
    deps.cancelInterval(timer);
    timer = null;
  }

  const leftMs = (): number => (deps.isShared() ? deps.timeLeftMs() - (deps.now() - countedTo) : Infinity);

  /** Where no frames are drawn, time runs out all the same: the others would wait for ever. */
  function check(): void {
    const now = deps.now();
    const missedMs = now - countedTo;
    if (!deps.isVersus()) stop();
    else if (deps.isJackpotSeen()) countedTo = now;
    else if (deps.isFrozen()) {
      if (leftMs() <= 0) deps.triggerTimeOver();
    } else if (deps.isHidden() && missedMs > UNSEEN_MS) deps.updateTimer(missedMs / 1000);
    if (!deps.isShared()) countedTo = now;
  }

  return {
    start() {
      stop();
      countedTo = deps.now() - (deps.isShared() ? deps.lateMs() : 0);
      if (deps.isVersus()) timer = deps.startInterval(check, CHECK_MS);
    },
    takePassedMs() {
      const passedMs = deps.now() - countedTo;
      countedTo += passedMs;
      return deps.isShared() ? passedMs : null;
    },
    leftMs,
  };
}
