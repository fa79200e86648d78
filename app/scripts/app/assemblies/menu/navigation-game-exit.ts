/*
 * Gathers the teardown of a finished or abandoned game into one exit object, made of plain
 * callbacks handed to three factories. The versus cleanup and the state resets are built first,
 * and both feed the final createGameSessionExit call beside direct calls on api. Where a target
 * may be built after the navigation, the callback is an arrow that looks it up on api when called,
 * since reading it during the build would fail. The run mode object is shared between the state
 * resets and the callbacks here, so a flag cleared by one step is seen by the steps after it.
 */
import { createGameSessionExit, type GameSessionExit } from '../../../game/outcome/game-exit';
import { createGameSessionExitState } from '../../../game/outcome/game-exit-state';
import { isJackpotUnderWay } from '../../../game/rewards/jackpot-runtime-state';
import { releaseGameplayHudView } from '../../../game/stage/hud/gameplay-hud-view';
import { findStartScreen } from '../../../menu/child-screens';
import { releaseSplashPromptView } from '../../../menu/title/splash-prompt-view';
import { forgetMatch, lobbyChallenges } from '../../../runtime/lobby-window';
import {
  createVersusSessionCleanup,
  type VersusSessionCleanup,
} from '../../../versus/versus-session-cleanup';
import type {
  NavigationRuntimeAssembly,
  NavigationRuntimeAssemblyPorts,
} from '../../ports/navigation-runtime';

/** What the navigation has of its own. */
export type NavigationGameExitOwn = Pick<
  NavigationRuntimeAssembly,
  | '_settingsSlot'
  | '_communitySlot'
  | '_attractorSchedule'
  | '_attractorTick'
  | '_alignVolverToChip'
  | 'ATTRACTOR_MAIN_IDLE_MS'
  | 'closeRankings'
  | 'closeSettings'
>;

/**
 * Keep these as arrows. Passing api._gameplayModeViews.releaseVersus itself, for instance, would
 * read _gameplayModeViews while the navigation is being built, when it doesn't exist yet, and
 * would also detach the method from its object.
 */
const createVersusCleanup = (api: NavigationRuntimeAssemblyPorts): VersusSessionCleanup =>
  createVersusSessionCleanup({
    console,
    releaseRandom: () => api._versusRandom.release(),
    releaseAttackState: () => api._versusAttackState.release(),
    clearWall: () => api._clearVersusWallAttackState(),
    clearShrinkZone: () => api._clearVersusShrinkZoneAttackState(),
    resetMess: () => api._resetVersusMessAttackForLevel(),
    clearParasites: () => api._clearVersusParasiteState(),
    clearInventoryExchange: () => api._clearVersusInventoryExchangeState(),
    clearCardExchange: () => api._clearVersusCardExchangeState(),
    clearWorldShift: () => api._versusWorldShift.clear(),
    clearHallucinations: () => api._versusHallucinations.clear(),
    clearPieceRain: () => api._versusPieceRain.stop(),
    // The options are passed on as they come; on the way back to the menu they are { notify: true
    // }, which the navigation test expects.
    clearInvasion: (options) => api._clearVersusInvasionState(options),
    clearMessages: () => api._clearVersusQuickMessagesUI(),
    releaseViews: () => api._gameplayModeViews.releaseVersus(),
  });

/** Binds the one way out of a game to everything that a game may have left behind. */
export function createNavigationGameExit(
  api: NavigationRuntimeAssemblyPorts,
  own: NavigationGameExitOwn,
): GameSessionExit {
  const { document } = api;
  const runMode = api._runMode;
  const versus = createVersusCleanup(api);
  // Reads both flags afresh at each call. With versus false and coop true it gives true, and after
  // stopCoopMode the same call gives false, so the answer depends on how far the exit has come.
  const multiplayerActive = () => runMode.versus || runMode.coop;

  // The objects named directly here are read at once, so they must exist before the navigation is
  // built. A part that comes later has to be reached through an arrow, as the gameplay input reset
  // is.
  const state = createGameSessionExitState({
    runMode,
    survivalRun: api._survivalRun,
    bombDrought: api._bombDrought,
    horizontalMotion: api._horizontalMotionState,
    resetGameplayInput: (options) => api._resetGameplayInputState(options),
    campaignSession: api._campaignSession,
    setDemoPromptVisible: (visible) => api._setDemoPromptVisible(visible),
    editorMode: api._editorMode,
    settingsSlot: own._settingsSlot,
    completion: api._levelCompletionState,
    potion: api._potionLevelCompletion,
  });

  return createGameSessionExit({
    document,
    console,

    cancelUnfinishedGame: () => api._gameplayStats.abandon(),
    // A single step calls off the gameplay transition and then the campaign departure; if the
    // first call throws, the second isn't reached.
    cancelGameplayTransition() {
      api._cancelGameplayTransition();
      api.cancelCampaignDeparture();
    },
    releaseInterruptedGame: () => api._versusInterruptedGameSession.release(),
    cancelLevelActivation: () => api._levelActivation.cancel(),
    closePracticeUpgrade: () => api._closePracticeUpgradeDialog(null),
    cancelLevelIntro: () => api._cancelLevelIntro(),
    cancelMissionAnimations: () => api._cancelMissionDoneAnimations(),
    resetCoopMissionCards: () => api._coopMissionPlayerCards.reset(),
    clearFloatingTexts: () => api._clearFloatingTexts(),
    clearVersusMatchCaptureEffects() {
      api._versusMatchCaptureEffects.clear();
      api._versusBoardSnapshot.reset();
    },
    abortExperienceReward: () => api._abortExperienceRewardFlowForMatchEnd(),
    abortSpecialIntro: () => api._abortSpecialIntroForMatchEnd(),
    multiplayerActive,
    leaveOnlineMatch() {
      // Without a lobby, or in a lobby that has no match, the chain ends in undefined and nothing
      // is sent; the bots' transport is still closed if there is one.
      lobbyChallenges(api.globalWindow)?.match?.leave({ notify: true });
      // The bots go with their host, and no snapshot will come to say so.
      api._versusBotTransport?.close();
    },
    releaseVersusSession() {
      // First: it still tells the rival of an invasion that ends.
      versus.release();
      // Asked after the release, when the run mode must still say versus or coop: were the flags
      // cleared before this step, the match would stay remembered. In a solo game both are false
      // and forgetMatch is skipped.
      if (multiplayerActive()) forgetMatch(api.globalWindow);
    },
    resetAdminBot: () => api._resetAdminBotState(),
    setSocialGameplaySession: (active) => api._setSocialGameplaySession(active),
    jackpotActive: () => isJackpotUnderWay(api._jackpotRuntimeState),
    cancelJackpot: () => api._cancelJackpotSequenceForExit(),
    stopGameplayState: state.stopGameplay,
    releaseDeathmatchRunState: () => api._deathmatchRunState.release(),
    cancelSkullDeath: () => api._skullDeathSequence.cancel(),
    resetGameplayInput: state.resetInput,
    releaseGameplayFrame: () => api._releaseGameplayFrameSession(),
    hideLevelCompleteBanner: () => api.hideLevelCompleteBanner(),
    resetScoreDisplay: () => api.resetScoreDisplay(),
    resetLegendaryResonance: () => api._resetLegendaryResonance(),
    hideGamepadDisconnect: () => api._hideGamepadDisconnectDialog(),
    stopDemo: () => api._setDemoMode(false),
    releaseMouseAim: () => api._releaseMouseAimSessionView(),
    resetSoloModes: state.resetSoloModes,
    releaseVersusViewSession: versus.releaseViews,
    // Clears the flag alone; the state behind it goes with resetCoopRuntime. From here on
    // multiplayerActive answers for versus only, so a step that needs to know of a coop game has
    // to run before this one.
    stopCoopMode() {
      runMode.coop = false;
    },
    resetCoopRuntime: () => api._resetCoopRuntime(),
    resetCards: () => api._resetCards(),
    clearItemSlots: () => api._inventoryState.clear(),
    clearCurrent: () => api.clearCurrent(),
    resetGrid: () => api.resetGrid(),
    releaseBoardResetController: () => api._boardResetSlot.clear(),
    releaseCoopGlow: () => api._coopOwnerGlow.release(),
    releaseBlockVisuals: () => api._blockVisuals.release(),
    releaseWorldUi: () => api._worldUi.release(),
    clearGameplayLayout: () => api._gameplayModeViews.clearBodyModes(),
    resize: () => api.onResize(),
    resetReturnState: state.resetReturnState,
    resetTimeWarning: () => api.resetTimeWarningState(),
    resetCampaignMap: () => api.resetCampaignWorldsScreenState(),
    bootPreloadActive: () => api._bootPreloadIsActive(),
    appAudioActive: () => api.isAppAudioActive(),
    // Overtime is switched off before the choice, so it ends in both cases. With editor-open on
    // the start screen the music stops; without that class, or without a start screen at all, the
    // main track plays.
    playMainMusic() {
      api.ZUZeziz.setOvertime(false);
      // The editor, which stays open behind a match and behind the lobby, has none.
      if (findStartScreen(document)?.classList.contains('editor-open')) api.ZUZeziz.stop();
      else api.ZUZeziz.play('main');
    },
    pauseMusic: () => api.ZUZeziz.pause(),
    hideOverlay: () => api.hideOverlay(),
    hideGameoverImage: () => api.hideGameoverImg(),
    // Both controllers are among the parts built after the navigation, so they may be read inside
    // this method but not captured outside it.
    closePauseMenu() {
      api._pauseSessionController.versusPauseOpen = false;
      api._pauseViewController.resetVisibility();
      api._releasePauseView();
    },

    closeRankings: own.closeRankings,
    // While current is empty there are no settings to send back, and nothing happens. Asking for
    // current instead of ensure keeps the exit from building the settings just to close them.
    forceSettingsMenuReturn: () => own._settingsSlot.current?.screen.forceMenuReturn(),
    closeSettings: own.closeSettings,
    releaseSplashPrompt: () => releaseSplashPromptView(document),
    closeInventory: () => api.closeInventoryScreen(),
    alignCommunityBack: own._alignVolverToChip,
    resumeStartCubes: () => api.resumeStartCubes(),
    // The idle time is 5000 ms, so the attractor's tick is asked for five seconds after this step.
    scheduleAttractor: () => own._attractorSchedule(own.ATTRACTOR_MAIN_IDLE_MS, own._attractorTick),
    refreshCommunityDetail: () => own._communitySlot.refreshDetail(),

    releaseGameplayHud: () => releaseGameplayHudView(document),
    clearOnlineWorld: () => api._worldRunContent.clearOnlineWorld(),
    releasePreparedVersusWorld: () => api._versusWorldLaunch.releasePrepared(),
    releaseRenderer: () => api._releaseGameplayRenderer(),
    releaseGameplayStage: () => api._releaseGameplayStage(),
    resetGameplayLeaderboard: () => api._gameplayLeaderboard.reset(),
    releaseDecodedGameplayImages: () => api._decodedImageCache.releaseGameplay(),
    // The navigation test pins this as the last recorded call of the whole return, so a recorded
    // step that runs after it makes that test fail.
    releaseGameplayIntro: () => api._gameplayIntroSlot.clear(),
  });
}
