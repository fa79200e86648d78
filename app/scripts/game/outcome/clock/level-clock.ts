import type { GameplayTiming, RunMode, RunProgress } from '../../engine/types';
import { isUnlimitedTimeMs } from '../../launch/unlimited-time';
import type { LevelCompletionState } from '../types';
import {
  createGameTimerView,
  type GameTimerView,
  type GameTimerViewDeps,
  type LevelClockWarningReading,
} from './level-clock-view';
import type { CampaignOvertimeController } from './overtime-controller';

export interface LevelClockState extends LevelClockWarningReading {
  /** In versus, and against the boss. */
  versusMode: boolean;
  /** 0.5 makes the clock run half as fast again. */
  versusTimeSpeedAttackBonus: number;
}

interface LevelEnd {
  missionsComplete(): boolean;
  /** Commits the completion, or mends one that got stuck. */
  completeFinishedMissions(source: string): unknown;
  triggerTimeOver(): void;
}

export interface GameplayTimerSessionDeps extends GameTimerViewDeps, LevelEnd {
  readState(): Readonly<LevelClockState>;
  setTimeLeft(ms: number): void;
}

/** The level clock on the HUD. */
export interface GameTimerSession extends Pick<GameTimerView, 'reset' | 'freeze' | 'state' | 'restore'> {
  update(deltaSeconds: number): void;
  render(): void;
  updateWarning(): void;
}

const isClockCounting = ({ timerFrozen, timeMs }: Readonly<LevelClockState>): boolean =>
  !timerFrozen && !isUnlimitedTimeMs(timeMs);

const clockSpeed = ({ versusMode, versusTimeSpeedAttackBonus }: Readonly<LevelClockState>): number =>
  versusMode ? 1 + versusTimeSpeedAttackBonus : 1;

export function createGameplayTimerSession(deps: GameplayTimerSessionDeps): GameTimerSession {
  const { readState } = deps;
  const view = createGameTimerView(deps);

  const render = () => view.render(readState());
  const updateWarning = () => view.updateWarning(readState());

  return {
    update(deltaSeconds) {
      const state = readState();
      if (!state.running) return;
      const won = !state.demoMode && deps.missionsComplete();
      if (won) deps.completeFinishedMissions('timer');
      const counts = !won && isClockCounting(state);
      if (counts) deps.setTimeLeft(Math.max(0, state.timeLeftMs - deltaSeconds * 1000 * clockSpeed(state)));
      render();
      updateWarning();
      if (counts && readState().timeLeftMs === 0) deps.triggerTimeOver();
    },
    render,
    updateWarning,
    reset: view.reset,
    freeze: view.freeze,
    state: view.state,
    restore: view.restore,
  };
}

export interface GameTimerDomainDeps extends GameTimerViewDeps, LevelEnd {
  runMode: RunMode;
  levelCompletionState: LevelCompletionState;
  runProgress: RunProgress;
  gameplayTiming: GameplayTiming;
  versusAttackState: { readonly timeSpeedAttackBonus: number };
  setOvertimeMusic(active: boolean): void;
  overtime: Pick<CampaignOvertimeController, 'tick'>;
  /** The level's fall speed on the scale from 1 to 100. */
  dropSpeed(): number;
  /** The real time since the last call, where all players share it; null in every other game. */
  takeMatchMs(): number | null;
}

export interface GameTimerDomain {
  readonly session: GameTimerSession;
  reset(): void;
  /** Once per frame, in seconds. */
  update(deltaSeconds: number): void;
}

/** The clock, and the overtime that counts the same frames. */
export function createGameplayTimerRuntimeDomain(deps: GameTimerDomainDeps): GameTimerDomain {
  const { runMode, levelCompletionState, runProgress, gameplayTiming, versusAttackState, overtime } = deps;

  // One record for all frames; it reads through to the owners.
  const state: Readonly<LevelClockState> = {
    get running() {
      return runMode.running;
    },
    get timerFrozen() {
      return levelCompletionState.timerFrozen;
    },
    get paused() {
      return runMode.paused;
    },
    get demoMode() {
      return runMode.demo;
    },
    get timeMs() {
      return runProgress.activeLevelConfig.timeMs;
    },
    get timeLeftMs() {
      return gameplayTiming.timeLeftMs;
    },
    get versusMode() {
      return runMode.versus || runMode.inferno;
    },
    get versusTimeSpeedAttackBonus() {
      return versusAttackState.timeSpeedAttackBonus;
    },
  };
  const session = createGameplayTimerSession({
    document: deps.document,
    setHurry: deps.setHurry,
    playWarningSound: deps.playWarningSound,
    missionsComplete: deps.missionsComplete,
    completeFinishedMissions: deps.completeFinishedMissions,
    triggerTimeOver: deps.triggerTimeOver,
    readState: () => state,
    setTimeLeft(ms) {
      gameplayTiming.timeLeftMs = ms;
    },
  });

  return Object.freeze({
    session,
    reset() {
      session.reset();
      if (!runMode.running) deps.setOvertimeMusic(false);
    },
    update(deltaSeconds: number) {
      const counts = state.running && isClockCounting(state) && !deps.missionsComplete();
      const matchMs = state.running ? deps.takeMatchMs() : null;
      if (counts && matchMs !== null) {
        // The clocks of all players run out together, so what the frames of this one have missed comes off it.
        gameplayTiming.timeLeftMs = Math.max(0, gameplayTiming.timeLeftMs - matchMs + deltaSeconds * 1000);
      }
      session.update(deltaSeconds);
      if (counts && state.running) overtime.tick(deltaSeconds * 1000, deps.dropSpeed());
    },
  });
}
