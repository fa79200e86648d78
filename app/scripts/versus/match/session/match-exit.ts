/** First whatever could still open a reward, a dialog or an animation. */
const PENDING_WORK = [
  'cancelJackpot',
  'abortExperienceReward',
  'abortSpecialIntro',
  'cancelScoreFlights',
  'releaseHudFlights',
  'clearFloatingTexts',
  'clearVersusMatchCaptureEffects',
  'releaseInventoryTransferEffects',
  'clearBoardClear',
  'clearConnectionTimer',
  'releaseWorldLaunch',
  'clearControlsGuideKey',
  'hideOpponentItems',
  'closeControlsIntro',
] as const;

/**
 * These steps run in list order after the pending work has ended and, unless they are to be kept,
 * the quick messages are cleared.
 */
const MATCH_STATE = [
  'clearLiveRanks',
  'clearWall',
  'clearPieceRain',
  'clearShrinkZone',
  'resetMess',
  'clearParasites',
  'clearInventoryExchange',
  'clearCardExchange',
  'clearBoardExchange',
  'clearXpAttacks',
  'clearInvasion',
  'resetFallSpeed',
  'resetReverseControls',
  'resetTimeSpeed',
  'advanceShrinkZoneGeneration',
  'resetHiddenNext',
  'releaseAttackState',
  'releaseSynchronizedRandom',
  'resetGameplayFlags',
] as const;

/**
 * A group of its own because it runs only after setSocialGameplaySession(false).
 */
const LEVEL_FLOW = ['cancelLevelIntro', 'cancelGameplayTransition', 'resetLevelAdvanceFlags'] as const;

const STAGE = [
  'releasePauseView',
  'hideGamepadDisconnect',
  'hideOverlay',
  'hideGameoverImage',
  'hideLevelCompleteBanner',
  'clearCurrent',
  'resetTimeWarning',
] as const;

/**
 * Removed together from the pause overlay. classList.remove ignores a class that isn't set, so no
 * check is needed for which of them applies.
 */
const PAUSE_MARKERS = ['active', 'versus-live', 'jackpot-pause', 'gamepad-disconnected'];

/**
 * The union of the literal names in the four lists, which "as const" keeps. A name added to a list
 * thereby becomes a function that the deps must provide.
 */
type Step = (typeof PENDING_WORK | typeof MATCH_STATE | typeof LEVEL_FLOW | typeof STAGE)[number];

/**
 * The listed steps are called without arguments and their results are dropped, so a promise that
 * one returns is not awaited.
 */
export interface VersusMatchExitDeps extends Record<Step, () => unknown> {
  document: Pick<Document, 'getElementById'>;
  botRunnerMode(): boolean;
  cancelBotLaunch(): unknown;
  clearQuickMessages(): unknown;
  setSocialGameplaySession(active: boolean): unknown;
  resetGameplayInput(options: { syncGamepadButtons: boolean }): unknown;
}

/**
 * Without this flag stop() clears the quick messages too.
 */
export interface MatchStopOptions {
  preserveQuickMessages?: boolean;
}

export interface VersusMatchExitController {
  /** Stops the game at once, so that nothing of it opens again after the server has ended the match. */
  stop(options?: MatchStopOptions): void;
}

export function createVersusMatchExitController(deps: VersusMatchExitDeps): VersusMatchExitController {
  // Synchronous and in list order. A step that throws ends stop(), and the steps after it don't
  // run.
  function run(steps: readonly Step[]): void {
    for (const step of steps) deps[step]();
  }

  return {
    stop({ preserveQuickMessages = false } = {}) {
      if (deps.botRunnerMode()) deps.cancelBotLaunch();
      run(PENDING_WORK);
      if (!preserveQuickMessages) deps.clearQuickMessages();
      run(MATCH_STATE);
      deps.setSocialGameplaySession(false);
      run(LEVEL_FLOW);
      // A page without the overlay skips this step.
      deps.document.getElementById('pause-overlay')?.classList.remove(...PAUSE_MARKERS);
      run(STAGE);
      deps.resetGameplayInput({ syncGamepadButtons: true });
    },
  };
}
