import type { RuntimeEnvironment, TimerHandle } from '../../runtime/runtime-environment-types';
import type { Mission } from '../outcome/types';

/** After this time a potion's level is completed, whatever has become of its animation. */
const SAFETY_MS = 8000;

/** An accepted potion whose animation still runs. A game that is set aside keeps it. */
export interface PotionFeedbackToken {
  generation: number;
  finish(): void;
}

export interface PotionLevelCompletionDeps<Source>
  extends Pick<RuntimeEnvironment, 'requestFrame' | 'startTimeout' | 'cancelTimeout'> {
  /** Whether the won level waits for the board to finish its cascade. */
  levelCompletePendingCascade(): boolean;
  pendingLevelAdvance(): unknown;
  missionsComplete(): boolean;
  /** Finishes a level that is already won; `source` names the caller in the log. */
  completeFinishedMissionsBeforeResume(source: string): unknown;
  currentMissions(): readonly Mission[];
  /** True when the level has advanced. */
  advanceLevelFromMissions(): boolean;
  updateMissionUI(): void;
  resetTimeWarningState(): void;
  cancelSkullDeath(): void;
  cancelDeathFlowForAutoPotion(): void;
  pauseGameplayForAutoPotion(): void;
  /** Flies the potion from its slot. */
  playPotionUseFeedback(source: Source | null, onDone: () => void): void;
  playAutoPotionCardConsumeFeedback(onDone: () => void, onCancel: () => void): void;
  resumeGameplayIfNotPaused(): void;
  resolveComboIfSettled(): void;
  reportError?(message: string, error: unknown): void;
}

/** Lets a potion win the present level. */
export interface PotionLevelCompletion<Source> {
  /** Always true: the request is taken care of. With `auto` it rescues a game that was just lost. */
  complete(source?: Source | null, options?: { auto?: boolean }): boolean;
  /** Forgets a completion under way. */
  reset(): void;
  snapshotToken(): PotionFeedbackToken | null;
  restoreToken(token: PotionFeedbackToken | null | undefined): void;
  /** From a potion's acceptance until its animation has ended. The board resolves nothing meanwhile. */
  usePending: boolean;
  /** While an automatic rescue plays. */
  autoRescueActive: boolean;
}

export function createPotionLevelCompletion<Source>(
  deps: PotionLevelCompletionDeps<Source>,
): PotionLevelCompletion<Source> {
  let generation = 0;
  /** The potion that may still finish, 0 for none. */
  let activeGeneration = 0;
  let usePending = false;
  let autoRescueActive = false;
  let activeFeedback: PotionFeedbackToken | null = null;
  let safetyTimer: TimerHandle | null = null;

  function report(message: string, error: unknown): void {
    if (deps.reportError) deps.reportError(message, error);
    else console.error(message, error);
  }

  /** What is only shown must never cost the player the level. */
  function present(step: () => void): void {
    try {
      step();
    } catch (error) {
      report('Potion presentation failed; preserving completion', error);
    }
  }

  function clearFeedback(): void {
    if (safetyTimer !== null) deps.cancelTimeout(safetyTimer);
    safetyTimer = null;
    activeFeedback = null;
  }

  function awaitFeedback(token: PotionFeedbackToken): void {
    clearFeedback();
    activeFeedback = token;
    safetyTimer = deps.startTimeout(token.finish, SAFETY_MS);
  }

  function commitLevel(): boolean {
    try {
      for (const mission of deps.currentMissions()) mission.completed = mission.count;
      present(deps.updateMissionUI);
      return deps.advanceLevelFromMissions();
    } catch (error) {
      report('Potion level transition interrupted; retrying completion', error);
      return false;
    }
  }

  /** The board may have come to rest while the potion held it back. */
  function resumeCascade(own: number): void {
    deps.resumeGameplayIfNotPaused();
    const resolve = () => {
      if (activeGeneration === own) deps.resolveComboIfSettled();
    };
    deps.requestFrame(() => {
      resolve();
      deps.requestFrame(resolve);
    });
  }

  function start(source: Source | null, auto: boolean): void {
    const own = ++generation;
    activeGeneration = own;
    usePending = true;
    if (auto) {
      autoRescueActive = true;
      deps.pauseGameplayForAutoPotion();
      present(deps.cancelDeathFlowForAutoPotion);
    }
    present(deps.resetTimeWarningState);
    present(deps.cancelSkullDeath);

    let advanced = !auto && commitLevel();
    let finished = false;
    function finish(): void {
      if (finished || activeGeneration !== own) return;
      finished = true;
      clearFeedback();
      if (auto) advanced = commitLevel();
      usePending = false;
      autoRescueActive = false;
      if (!advanced) {
        deps.completeFinishedMissionsBeforeResume(auto ? 'auto-potion-feedback' : 'potion-feedback');
      } else if (deps.levelCompletePendingCascade()) {
        resumeCascade(own);
      }
    }

    function flyPotion(): void {
      try {
        deps.playPotionUseFeedback(source, finish);
      } catch (error) {
        report('Potion feedback failed; completing level', error);
        finish();
      }
    }

    awaitFeedback({ generation: own, finish });
    if (!auto) {
      flyPotion();
      return;
    }
    try {
      deps.playAutoPotionCardConsumeFeedback(flyPotion, finish);
    } catch (error) {
      report('Auto Potion feedback failed; completing level', error);
      finish();
    }
  }

  return {
    complete(source = null, { auto = false } = {}) {
      if (usePending) return true;
      if (deps.levelCompletePendingCascade() || deps.pendingLevelAdvance() || deps.missionsComplete()) {
        deps.completeFinishedMissionsBeforeResume(auto ? 'auto-potion' : 'potion');
      } else {
        start(source, auto);
      }
      return true;
    },
    reset() {
      clearFeedback();
      activeGeneration = 0;
      usePending = false;
      autoRescueActive = false;
    },
    snapshotToken: () => activeFeedback,
    restoreToken(token) {
      clearFeedback();
      const accepted =
        token && Number.isSafeInteger(token.generation) && token.generation > 0 && token.finish;
      activeGeneration = accepted ? token.generation : 0;
      if (accepted) awaitFeedback(token);
    },
    get usePending() {
      return usePending;
    },
    set usePending(value) {
      usePending = Boolean(value);
    },
    get autoRescueActive() {
      return autoRescueActive;
    },
    set autoRescueActive(value) {
      autoRescueActive = Boolean(value);
    },
  };
}
