import type { AdvancePlan, Mission } from '../types';

/** The run at the moment of the question. */
export interface MissionCompletionSnapshot {
  demo: boolean;
  versus: boolean;
  pendingCascade: boolean;
  pendingAdvance: AdvancePlan | null;
  waitingForSpace: boolean;
  transitionStarted: boolean;
  /** An administrator skips the level. */
  testingLevelSkip: boolean;
  potionEffectPending: boolean;
  /** Something holds play. */
  held: boolean;
}

/** Where a teleported or thrown-back player of a versus match stands. */
export interface WorldShift {
  kind: 'back' | 'teleport';
  phase: 'transition' | 'playing' | 'replaying';
}

export interface MissionCompletionCoordinatorApi {
  missions(): readonly Mission[];
  infernoMode(): boolean;
  worldShift(): WorldShift | null;
  /** Takes the player back to the level that they were thrown out of. */
  replayBackLevel(): boolean;
  state(): MissionCompletionSnapshot;
  freezeTimer(): void;
  /** True while earned card choices hold the completion. */
  holdForXPReward(): boolean;
  /** Removes the falling piece, except one that drops through a portal. */
  clearCurrentUnlessPortal(): void;
  /** The board's cascade ends the level, so there has to be one. */
  ensureCascade(): void;
  /** Asks for play to go on. */
  resumeLoop(): void;
  resetMissionProgress(): void;
  updateMissionUI(): void;
  /** From here on the completion is under way. */
  commitTransition(): void;
  resetTimeWarning(): void;
  reportLevelFinished(): void;
  incrementCompletedLevels(): void;
  planAdvance(): AdvancePlan;
  setPendingAdvance(plan: AdvancePlan): void;
  setPendingCascade(): void;
  reportVersusLevelFinished(plan: AdvancePlan): void;
  logger?: Pick<Console, 'warn'>;
}

/** Ends a level whose missions are met: once, however many ask for it. */
export interface MissionCompletionCoordinator {
  /** A level without missions is never complete. */
  missionsComplete(): boolean;
  /** Drives a committed completion through its last cascade. False when none waits. */
  nudgePendingLevelCompletion(): boolean;
  /** Commits the completion. True when the level is won, so that play must not go on. */
  advanceLevelFromMissions(): boolean;
}

export function createMissionCompletionCoordinator(
  api: MissionCompletionCoordinatorApi,
): MissionCompletionCoordinator {
  const logger = api.logger ?? console;

  function missionsComplete(): boolean {
    const missions = api.missions();
    return missions.length > 0 && missions.every(({ completed, count }) => completed >= count);
  }

  function nudgePendingLevelCompletion(): boolean {
    const run = api.state();
    if (!run.pendingCascade || !run.pendingAdvance || run.waitingForSpace) return false;
    api.freezeTimer();
    if (api.holdForXPReward() || run.potionEffectPending || run.held) return true;
    api.clearCurrentUnlessPortal();
    api.ensureCascade();
    api.resumeLoop();
    return true;
  }

  /** A failed report must not cost the player the level. */
  function reportFinished(): void {
    try {
      api.reportLevelFinished();
    } catch (error) {
      logger.warn('Level completion telemetry failed', error);
    }
  }

  function commit(run: MissionCompletionSnapshot): void {
    // First of all: whatever fails below leaves a mark that the next frame finds.
    api.commitTransition();
    api.freezeTimer();
    api.clearCurrentUnlessPortal();
    api.resetTimeWarning();
    if (!run.testingLevelSkip) reportFinished();
    api.incrementCompletedLevels();
    const plan = api.planAdvance();
    api.setPendingAdvance(plan);
    api.setPendingCascade();
    if (run.versus) api.reportVersusLevelFinished(plan);
    api.ensureCascade();
    nudgePendingLevelCompletion();
  }

  return {
    missionsComplete,
    nudgePendingLevelCompletion,
    advanceLevelFromMissions() {
      if (api.infernoMode() || !missionsComplete()) return false;
      const run = api.state();
      const shift = run.versus ? api.worldShift() : null;
      // The match counts the level that the player was thrown out of, not the one won on the way back.
      if (shift?.kind === 'back') return shift.phase === 'playing' ? api.replayBackLevel() : true;
      if (run.demo) {
        api.resetMissionProgress();
        api.updateMissionUI();
        return false;
      }
      if (!run.pendingCascade && !run.transitionStarted) commit(run);
      return true;
    },
  };
}
