/*
 * Maps the clean-up and set-up before a game onto the runtime's `api`, plus one call from `parts`,
 * which supplies the end of a death announcement. Much of it resets state that outlives a single
 * game: results, hazards, input, helps and the pause overlay. The rest resolves the session,
 * mounts frame and HUD and installs the versus mode. The order of the steps is up to the caller;
 * the closures here hold no state and look at `api` when called.
 */
import type { LaunchRuntimeParts } from '../../app/assemblies/flow/launch-runtime-composition-parts';
import { mountGameplayHudView } from '../stage/hud/gameplay-hud-view';
import type { GameplayStartPorts } from './launch-runtime-state';
import { resolveGameplaySession } from './session-options';
import type { GameplayStartPreparationServices } from './start-preparation';

/** Where each step of the preparation finds what it clears. */
export const launchPreparationServices = (
  api: GameplayStartPorts,
  parts: LaunchRuntimeParts,
): GameplayStartPreparationServices => ({
  // Two things can linger from the last game: the announcement on the page and the transition to
  // the ranking. Both must go, or they would run on into the new one.
  cancelPreviousResult() {
    parts.cancelDeathAnnouncement(api.document);
    api._postGameRankingTransition.cancel();
  },
  // Its place may still be looked up, and the answer would lie over the game.
  releaseHighscorePrompt: () => void api._putRecordAside(),
  cancelSkullDeath: () => api._skullDeathSequence.cancel(),
  resolveSession: resolveGameplaySession,
  // Undefined while no user is signed in.
  userSub: () => api._identity.googleUser?.sub,
  resetHorizontalMotion: () => api._horizontalMotionState.reset(),
  mountFrame: api._mountGameplayFrameSession,
  beginVersusCapture: (options) => api._versusMatchCaptureEffects.begin(options),
  resetVersusBoardSnapshot: () => api._versusBoardSnapshot.reset(),
  ensureRenderer: api._ensureGameplayRenderer,
  botRunnerMode: () => api._botRunnerMode,
  warmVersusGpuTextures: api._warmVersusGpuTextures,
  // Passes on just whether the HUD was newly mounted, not the view itself.
  mountHud: () => mountGameplayHudView(api.document).fresh,
  applyI18n: api.applyI18n,
  resetAdminBot: api._resetAdminBotState,
  clearInvasion: api._clearVersusInvasionState,
  resetCoopRuntime: api._resetCoopRuntime,
  // Unlike the activator's `setRunning`, this names no 'menu' to go along with the change. The
  // result is dropped, so the caller doesn't wait for it.
  setRunning: (running) => void api._playGate.setRunning(running),
  resetHighscoreDuration: api._resetHighscoreRunDuration,
  resetLegendaryResonance: api._resetLegendaryResonance,
  clearMainMenuMusicTimer: api.clearMainMenuMusicTimer,
  cancelLevelIntro: api._cancelLevelIntro,
  cancelDemoAutoExit: api._demoExitInput.cancelAutoExit,
  resetSurvivalProgress: () => api._survivalProgress.reset(),
  resetSurvivalHazards: () => api._survivalHazards.reset(),
  resetBombDrought: () => api._bombDrought.reset(),
  // Later steps depend on this value: the coordinator's `prepareBoardArrival`, for one, skips its
  // work when `versus` is set.
  installVersusMode(versus) {
    api._runMode.versus = versus;
  },
  activateModeViews: (game) => api._gameplayModeViews.activateViews(game),
  clearVersusRank: () => api._versusLiveRankSession.clear(),
  configureVersusPieceSequence: api._configureVersusPieceSequence,
  configureVersusMissionRules: api._configureVersusMissionRules,
  // Takes the maximum health from the rules as they stand at the call, so rules for this match
  // have to be in place before it.
  resetDeathmatch: () => api._deathmatchRunState.reset(api._versusRules.deathmatchMaxHealth),
  isDeathmatch: api._isDeathmatchMode,
  // The rule is a percentage and the music takes a fraction: 150 percent becomes 1.5.
  setDeathmatchMusicIntensity() {
    api.ZUZeziz.setAdaptiveIntensity(api._versusRules.deathmatchInitialSpeedPercent / 100);
  },
  setBodyModes: (modes) => api._gameplayModeViews.setBodyModes(modes),
  clearQuickMessages: api._clearVersusQuickMessagesUI,
  // Forgets both that a gamepad was in use and which one was replaced, so the new game starts
  // without a link to an earlier controller.
  resetGamepadState() {
    api._controllerInputState.gameplayInUse = false;
    api._controllerInputState.replacedIndex = null;
  },
  hideGamepadDisconnectDialog: () => api._hideGamepadDisconnectDialog(),
  resetHelperSession: () => api._gameplayHelperSession.reset(),
  // Clears the same flag as the activator's step of that name, here during preparation and there
  // when the level goes live.
  clearDemoAudioPending() {
    api._runMode.demoAudioPendingOnFocus = false;
  },
  setDemoPromptVisible: api._setDemoPromptVisible,
  trailerActive: () => api._trailerCapture.active,
  resetPotionCompletion: () => api._potionLevelCompletion.reset(),
  resetGameplayInput: () => api._resetGameplayInputState({ syncGamepadButtons: true }),
  clearBufferedMove: api._clearBufferedMove,
  hideLevelCompleteBanner: api.hideLevelCompleteBanner,
  // The versus flag and the visible overlay are kept apart, so both are reset; clearing one would
  // leave the other claiming an open pause.
  closePauseOverlay() {
    api._pauseSessionController.versusPauseOpen = false;
    api._pauseViewController.resetVisibility();
  },
});
