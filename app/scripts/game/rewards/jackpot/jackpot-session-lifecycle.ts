import type { RuntimeEnvironment } from '../../../runtime/runtime-environment-types';
import { JACKPOT_REEL_COUNT, type JackpotRound } from './jackpot-types';

const FIRST_AUTO_STOP_MS = 180;
const NEXT_AUTO_STOP_MS = 230;
/** How soon a stop that fell into a pause tries again. */
export const PAUSED_STOP_RETRY_MS = 140;

export interface JackpotSessionLifecyclePorts
  extends Pick<RuntimeEnvironment, 'startTimeout' | 'cancelTimeout' | 'cancelFrame'> {
  getState(): JackpotRound | null;
  getExitTimer(): number | null;
  setExitTimer(timer: number | null): void;
  /** Forgets the round and its sequence. */
  clearSession(): void;
  renderReelTimer(): void;
  reelTimeSegmentCount(): number;
  reelTimeLimitMs(): number;
  playTimerSegmentSpentSound(): void;
  stopNextReel(forcedKey?: string | null, allowWithoutInput?: boolean): boolean;
  now(): number;
  stopReelSounds(immediate: boolean): void;
  startReelSounds(): void;
  updateInstruction(): void;
  /** Dims the machine behind the pause menu. */
  setViewPaused(paused: boolean): void;
  releaseView(): void;
}

/** The timers of a round, and how the pause menu and the end of a game take hold of it. */
export interface JackpotSessionLifecycle {
  /** These four act on the current round when none is given. */
  clearReelTimer(round?: JackpotRound | null): void;
  /** Gives the next reel its whole time. */
  startReelTimer(round?: JackpotRound | null): void;
  clearAutoStopTimers(round?: JackpotRound | null): void;
  /** Ends everything of the round that moves or sounds. */
  clearStateTimers(round?: JackpotRound | null): void;
  /** For a round that plays itself. */
  scheduleNextAutoStop(round: JackpotRound, delay?: number): void;
  /** False when there is nothing to hold, or the result is already on its way. */
  pause(): boolean;
  resume(): boolean;
  /** Ends the jackpot without what would follow it. */
  cancel(): void;
  /** Takes the machine off the page and leaves the records as they are. */
  suspend(): void;
}

export function createJackpotSessionLifecycle(ports: JackpotSessionLifecyclePorts): JackpotSessionLifecycle {
  const { getState, startTimeout, cancelTimeout } = ports;

  const isRunning = (round: JackpotRound): boolean => getState() === round && round.active && !round.resolved;
  const awaitsStop = (round: JackpotRound): boolean =>
    isRunning(round) &&
    round.reelTimerEnabled &&
    !round.resultScheduled &&
    round.nextReel < JACKPOT_REEL_COUNT;

  function clearReelTimer(round = getState()): void {
    if (round) {
      cancelTimeout(round.reelTimerId);
      round.reelTimerId = 0;
      round.reelDeadline = 0;
      round.reelTimeLimitMs = 0;
      round.reelTimeSegmentCount = 0;
      round.reelTimerConsumedSegments = 0;
    }
    ports.renderReelTimer();
  }

  function onTimeUp(round: JackpotRound): void {
    if (!awaitsStop(round)) return;
    round.reelTimerId = 0;
    if (round.reelTimerConsumedSegments < round.reelTimeSegmentCount) {
      round.reelTimerConsumedSegments = round.reelTimeSegmentCount;
      ports.playTimerSegmentSpentSound();
    }
    ports.stopNextReel(null, true);
  }

  function startReelTimer(round = getState()): void {
    clearReelTimer(round);
    if (!round || !awaitsStop(round)) return;
    round.reelTimeSegmentCount = ports.reelTimeSegmentCount();
    round.reelTimeLimitMs = ports.reelTimeLimitMs();
    round.reelDeadline = ports.now() + round.reelTimeLimitMs;
    // Who only watches waits for the owner's stop.
    if (!round.spectator) {
      round.reelTimerId = startTimeout(() => onTimeUp(round), round.reelTimeLimitMs);
    }
    ports.renderReelTimer();
  }

  function scheduleNextAutoStop(round: JackpotRound, delay = FIRST_AUTO_STOP_MS): void {
    const timer = startTimeout(() => {
      round.autoStopTimers = round.autoStopTimers.filter((entry) => entry !== timer);
      if (!isRunning(round)) return;
      if (round.paused) {
        scheduleNextAutoStop(round, PAUSED_STOP_RETRY_MS);
        return;
      }
      ports.stopNextReel(round.targetKey);
      if (round.nextReel < JACKPOT_REEL_COUNT) scheduleNextAutoStop(round, NEXT_AUTO_STOP_MS);
    }, delay);
    round.autoStopTimers.push(timer);
  }

  function clearAutoStopTimers(round = getState()): void {
    if (!round) return;
    for (const timer of round.autoStopTimers) cancelTimeout(timer);
    round.autoStopTimers = [];
  }

  function clearStateTimers(round = getState()): void {
    if (round) {
      for (const name of ['startTimer', 'resolveTimer', 'holdTimer'] as const) {
        cancelTimeout(round[name]);
        round[name] = 0;
      }
      ports.cancelFrame(round.raf);
      round.raf = 0;
      clearReelTimer(round);
      clearAutoStopTimers(round);
    }
    ports.stopReelSounds(true);
  }

  function suspend(): void {
    cancelTimeout(ports.getExitTimer());
    ports.setExitTimer(null);
    clearStateTimers();
    ports.releaseView();
  }

  return {
    clearReelTimer,
    startReelTimer,
    scheduleNextAutoStop,
    clearAutoStopTimers,
    clearStateTimers,
    pause() {
      const round = getState();
      if (!round?.active || round.resultScheduled || round.resolved) return false;
      if (round.paused) return true;
      round.paused = true;
      round.inputReady = false;
      ports.stopReelSounds(true);
      ports.setViewPaused(true);
      ports.updateInstruction();
      return true;
    },
    resume() {
      const round = getState();
      if (!round?.active || !round.paused) return false;
      round.paused = false;
      round.inputReady = round.started && !round.autoPerfect && !round.spectator && !round.forcedKeys;
      ports.setViewPaused(false);
      ports.updateInstruction();
      if (round.started) ports.startReelSounds();
      return true;
    },
    cancel() {
      suspend();
      ports.clearSession();
    },
    suspend,
  };
}
