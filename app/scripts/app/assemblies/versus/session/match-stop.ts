/*
 * Gathers the clean-up work of a finished match into named callbacks, hands them to the match exit
 * controller and wraps the stop function it returns in a guard. Callbacks that go through `api`
 * look up their target when the match ends, so they see the state of that moment, while the
 * functions taken from `parts` are picked once, when the controller is built. The guard reads the
 * interrupted solo game at every stop, because that decides whether there is a match to clean up
 * yet.
 */
import {
  createVersusMatchExitController,
  type VersusMatchExitController,
} from '../../../../versus/match/session/match-exit';
import type { VersusSessionAssemblyPorts } from '../../../ports/versus-session';
import type { SessionParts } from './session-parts';

/** Everything that a match may leave running, and what ends it. The order is the exit controller's. */
export function createMatchStop(
  api: VersusSessionAssemblyPorts,
  parts: SessionParts & { cancelBotLaunch(): void },
): VersusMatchExitController {
  const { stop } = createVersusMatchExitController({
    document: api.document,
    // A function rather than a value, because the mode may change between building the controller
    // and ending a match.
    botRunnerMode: () => api._botRunnerMode,
    cancelBotLaunch: parts.cancelBotLaunch,
    cancelJackpot: () => api._cancelJackpotSequenceForExit(),
    abortExperienceReward: () => api._abortExperienceRewardFlowForMatchEnd(),
    abortSpecialIntro: () => api._abortSpecialIntroForMatchEnd(),
    cancelScoreFlights: () => api._hudAwards.cancelFlights(),
    releaseHudFlights: () => api._hudAwards.releaseFlights(),
    clearFloatingTexts: () => api._clearFloatingTexts(),
    clearVersusMatchCaptureEffects() {
      api._versusMatchCaptureEffects.clear();
      api._versusBoardSnapshot.reset();
    },
    releaseInventoryTransferEffects: () => api._versusInventoryTransferEffects.release(),
    clearBoardClear: () => api._clearBoardClearState(),
    clearConnectionTimer: parts.connectionGuard.clear,
    releaseWorldLaunch: parts.worldLaunch.release,
    clearControlsGuideKey: parts.controlsGuide.reset,
    hideOpponentItems() {
      // No source means that no opponent's items are on view, and then there is nothing to hide.
      const source = api._versusOpponentUiSession.itemsViewSource();
      if (source) api._setVersusOpponentItemsView(source, false);
    },
    closeControlsIntro() {
      const intro = api._controlsIntro;
      // An introduction shown for another mode stays open, since it doesn't belong to the match
      // being stopped.
      const isOfMatch = intro.mode() === 'versus' || intro.mode() === 'coop';
      if (intro.active() && isOfMatch) api._closeControlsIntro({ synchronized: true });
    },

    clearQuickMessages: () => api._clearVersusQuickMessagesUI(),
    clearLiveRanks: () => api._versusLiveRankSession.clear(),
    clearWall: () => api._clearVersusWallAttackState(),
    clearPieceRain: () => api._versusPieceRain.stop(),
    clearShrinkZone: () => api._clearVersusShrinkZoneAttackState(),
    resetMess: () => api._resetVersusMessAttackForLevel(),
    clearParasites: () => api._clearVersusParasiteState(),
    clearInventoryExchange: () => api._clearVersusInventoryExchangeState(),
    clearCardExchange: () => api._clearVersusCardExchangeState(),
    clearBoardExchange: () => api._clearVersusBoardExchangeState(),
    clearXpAttacks: () => api._clearVersusXPAttackState(),
    clearInvasion: () => api._clearVersusInvasionState(),
    resetFallSpeed: () => api._resetVersusFallSpeedAttackForLevel(),
    resetReverseControls: () => api._resetVersusReverseControlsForLevel(),
    resetTimeSpeed: () => api._resetVersusTimeSpeedAttackForLevel(),
    resetHiddenNext: () => api._resetVersusHideNextForLevel(),
    advanceShrinkZoneGeneration() {
      // Counted up rather than set back to 0: whoever remembered generation 3 finds 4 here and can
      // tell that its level is over.
      api._versusAttackState.shrinkZoneLevelGeneration += 1;
    },
    releaseAttackState: () => api._versusAttackState.release(),
    releaseSynchronizedRandom: () => api._versusRandom.release(),

    resetGameplayFlags() {
      // The pause session counts an interrupted game as starting only while this flag is set and a
      // snapshot exists, so clearing it ends that state even if the snapshot stays.
      parts.interrupted.setStarting(false);
      api._runMode.running = false;
      api._runMode.paused = false;
      parts.pause.clearPausedGame();
      api._pauseSessionController.versusPauseOpen = false;
      api._skullDeathSequence.cancel();
    },
    setSocialGameplaySession: (active) => api._setSocialGameplaySession(active),
    cancelLevelIntro: () => api._cancelLevelIntro(),
    cancelGameplayTransition() {
      api._cancelGameplayTransition();
      // Everything below concerns the campaign map of a race, so a co-op match ends here with its
      // transition cancelled.
      if (!api._runMode.versus) return;
      // A race may end on its map, or while that gives way to the next level.
      api.cancelCampaignDeparture();
      // The start screen is hidden only if it is up as the map between two levels. Otherwise it
      // stays as it is.
      if (api._levelCompletionState.advancingThroughMap) api.hideStartScreen();
    },
    resetLevelAdvanceFlags() {
      const completion = api._levelCompletionState;
      // Left in place, these flags would let the next game inherit a level change that the ended
      // match was still waiting for.
      completion.pendingAdvance = null;
      completion.waitingForSpace = false;
      completion.pendingCascade = false;
      completion.waitingForXPReward = false;
      api._potionLevelCompletion.reset();
    },

    releasePauseView: () => api._releasePauseView(),
    hideGamepadDisconnect: () => api._hideGamepadDisconnectDialog(),
    hideOverlay: () => api.hideOverlay(),
    hideGameoverImage: () => api.hideGameoverImg(),
    hideLevelCompleteBanner: () => api.hideLevelCompleteBanner(),
    clearCurrent: () => api.clearCurrent(),
    resetTimeWarning: () => api.resetTimeWarningState(),
    resetGameplayInput: (options) => api._resetGameplayInputState(options),
  });
  return {
    stop(options) {
      // Without a snapshot the stop goes ahead, as it does with one whose `detached` is true. With
      // a snapshot that isn't detached nothing is stopped, and `options` go unused.
      const soloGame = parts.interrupted.snapshot;
      // Called off before its first world: what it would stop is still the player's own game.
      if (!soloGame || soloGame.detached) stop(options);
    },
  };
}
