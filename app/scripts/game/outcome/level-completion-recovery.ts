export interface LevelCompletionSnapshot {
  demo: boolean;
  dismissed: boolean;
  transitionStarted: boolean;
  pendingCascade: boolean;
  pendingAdvance: unknown;
  waitingForSpace: boolean;
  waitingForXP: boolean;
  advancingThroughMap: boolean;
}

export interface LevelCompletionRecoveryDeps {
  document: Pick<Document, 'getElementById'>;
  /** Read again after every operation: each of them may change the gates. */
  state(): LevelCompletionSnapshot;
  setTransitionStarted(started: boolean): void;
  /** Stops the level clock and the run. */
  freeze(): void;
  /** Commits the completed level. */
  advance(): unknown;
  missionsComplete(): boolean;
  /** Drives a committed completion through its cascade. */
  nudgePending(): boolean;
  continueAfterXP(): boolean;
  /** True while earned card choices hold the completion. */
  holdForXP(): boolean;
  present(): boolean;
  logger?: Pick<Console, 'warn' | 'error'>;
}

/** Sees to it that a won level reaches its presentation, whatever interrupted it. */
export interface LevelCompletionRecovery {
  hasCommittedState(): boolean;
  /** True when the level is won, so that play must not resume. `source` names the caller in the log. */
  completeBeforeResume(source?: string): boolean;
  /** The same check, made on every frame. */
  reconcile(): boolean;
}

export function createLevelCompletionRecovery(deps: LevelCompletionRecoveryDeps): LevelCompletionRecovery {
  const logger = deps.logger ?? console;

  const shows = (id: string, className: string) =>
    Boolean(deps.document.getElementById(id)?.classList.contains(className));
  const bannerShows = () => shows('level-complete-banner', 'show');
  const resultCardShows = () => shows('overlay-card', 'active-overlay');

  function hasCommittedState(): boolean {
    const gates = deps.state();
    return (
      gates.advancingThroughMap ||
      gates.pendingCascade ||
      Boolean(gates.pendingAdvance) ||
      gates.waitingForSpace ||
      gates.waitingForXP ||
      bannerShows() ||
      resultCardShows()
    );
  }

  function isWon(): boolean {
    const { dismissed, advancingThroughMap, demo } = deps.state();
    return !dismissed && !advancingThroughMap && !demo && deps.missionsComplete();
  }

  /** A committed advance with nothing on screen and nothing left to wait for is presented again. */
  function recoverCommittedPresentation(): boolean {
    const gates = deps.state();
    if (!gates.pendingAdvance || gates.pendingCascade || gates.waitingForXP || gates.waitingForSpace)
      return false;
    if (bannerShows() || resultCardShows()) return false;
    deps.freeze();
    return deps.holdForXP() || deps.present();
  }

  function commit(source: string) {
    try {
      deps.advance();
    } catch (error) {
      deps.setTransitionStarted(false);
      logger.error(`Level completion recovery failed after ${source}`, error);
    }
  }

  function completeBeforeResume(source = 'interruption'): boolean {
    if (!isWon()) return false;
    // Once the last mission is met, nothing that ends late may start the clock again.
    deps.freeze();
    if (deps.state().transitionStarted && !hasCommittedState()) {
      logger.warn(`Recovering an uncommitted level completion after ${source}`);
      deps.setTransitionStarted(false);
    }
    if (!deps.state().transitionStarted) commit(source);

    const gates = deps.state();
    if (gates.pendingCascade) {
      deps.freeze();
      deps.nudgePending();
    } else if (gates.waitingForXP) {
      deps.continueAfterXP();
    } else {
      recoverCommittedPresentation();
    }
    return true;
  }

  return {
    hasCommittedState,
    completeBeforeResume,
    reconcile() {
      if (!isWon()) return false;
      const gates = deps.state();
      if (!gates.transitionStarted || !hasCommittedState()) {
        return resultCardShows() ? false : completeBeforeResume('frame');
      }
      if (gates.pendingCascade) return deps.nudgePending();
      if (gates.waitingForXP) return deps.continueAfterXP();
      recoverCommittedPresentation();
      return true;
    },
  };
}
