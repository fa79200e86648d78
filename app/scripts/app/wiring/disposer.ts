/*
 * Gathers what a game instance has to give back and turns it into a single release function. The
 * handles are sorted into groups for the game, the editor, versus play, the menu, the app and
 * closing actions, and createRuntimeDisposer receives them as one object. Plain entries are read
 * from the game ports as createDisposer runs, so those ports must be filled in by then. Entries
 * written as arrow functions look up their port only when they are called. Nothing is released
 * while the object is being built; that waits for the returned function.
 */
import type { SoloResumeRuntime } from '../../game/outcome/solo-save/solo-resume-runtime';
import type { SplashController } from '../../menu/title/splash-controller';
import type { RuntimeEnvironmentOverrides } from '../../runtime/runtime-environment';
import type { BootSequence } from '../boot-sequence';
import type { GamePorts } from '../ports/game-ports';
import { createRuntimeDisposer } from '../runtime-disposer';
import type { RuntimePlatform } from '../runtime-platform';
import type { PageGuards } from './boot';

/**
 * Handles that the caller passes in beside the game ports. None is optional, so the splash, the
 * boot sequence, the page guards and the solo resume runtime have to exist before a disposer can
 * be made.
 */
export interface DisposerParts {
  overrides: RuntimeEnvironmentOverrides;
  platform: RuntimePlatform<unknown>;
  boot: BootSequence;
  splash: SplashController;
  soloResume: SoloResumeRuntime;
  pageGuards: PageGuards;
}

/** Everything of an instance that has to be given back, where its release begins. */
export const createDisposer = (
  game: GamePorts,
  { overrides, platform, boot, splash, soloResume, pageGuards }: DisposerParts,
): (() => void) =>
  createRuntimeDisposer({
    document: game.document,
    window: game.window,
    runtimeEnvironment: overrides,
    game: {
      frameSlot: game._gameplayFrameSlot,
      sessionExit: game._gameSessionExit,
      soloResumeRuntime: soloResume,
      adminBotMode: game._adminBotModeController,
      // The arrow keeps game as the receiver and finds the method at release time, so a port that
      // is replaced after wiring is still the one that runs.
      abortSpecialIntro: () => game._abortSpecialIntroForMatchEnd(),
      introSlot: game._gameplayIntroSlot,
      audio: game._appAudio,
      frameClock: game._appFrameScheduler,
      modeSession: game._gameplayModeSession,
      runMode: game._runMode,
      horizontalInput: game._horizontalInputSession,
      controllerInput: game._controllerInputState,
      resetInput: () => game._resetGameplayInputState(),
      releaseFrameSession: () => game._releaseGameplayFrameSession(),
      anvilChains: game._anvilChains,
      demoExitInput: game._demoExitInput,
      keyboardRouter: game._gameKeyboardRouter,
    },
    editor: {
      globalDialogs: game._editorGlobalDialogs,
      releaseTutorial: () => game._releaseEditorTutorial(),
      worldsScreenLauncher: game._worldsScreenLauncher,
      levelEntry: game._editorLevelEntry,
      worldsControllers: {
        // Both lookups happen inside the arrow. The worlds controllers may therefore be swapped
        // after the disposer is built, and the release reaches the set that is in place at that
        // moment.
        releaseControllerModal: () => game._editorWorldsControllers.releaseGamepadModal(),
      },
      slots: { release: () => game._editorSlots.releaseAll() },
      mode: game._editorMode,
      styles: game._editorStyles,
    },
    versus: {
      botTransport: game._versusBotTransport,
      rules: game._versusRules,
      challengePause: game._challengePauseSession,
      invitationAudio: game._versusInvitationAudioUnlock,
    },
    menu: {
      legendaryCollection: game._legendaryCollection,
      attractor: game._menuAttractor,
      carousel: game.StartCarousel,
      cubes: { release: game.releaseStartCubes },
      errorLog: game._clientErrorLog,
      splash,
      music: game._menuMusicSession,
      credits: game._creditsScreen,
      rankingCursor: game._rankingCursorController,
      rankingsStore: game._eloRankingsStore,
    },
    app: {
      botDebug: game._botDebugApi,
      networkAvailability: game._networkAvailability,
      releaseDesktopApiFetchBridge: platform.releaseDesktopApiFetchBridge,
      desktopCredentialBridge: game._desktopGoogleCredentialBridge,
      adminAccess: game._adminAccess,
      adminShortcuts: game._adminShortcuts,
      pageGuards,
      stableResize: game._stableResizeSession,
      bootSequence: boot,
      backHeaderAlignment: game._sharedBackHeaderAlignment,
      globalDialogs: game._globalDialogRuntime,
      keyboardGuards: game._keyboardGuards,
      controllerPresence: game._gamepadPresence,
      playStatistics: game._gameplayStats,
      communityPlayTime: game._communityPlayTime,
      signIn: game._authDomain,
      focusListeners: game._appFocusListeners,
      focusSession: game._appFocusSession,
    },
    actions: {
      // These wrappers pass no arguments on, so the disposer can't hand options to the screens it
      // closes. The trailer entry at the end differs: its value is taken from the game once, when
      // the disposer is built.
      resetCampaignWorldsScreenState: () => game.resetCampaignWorldsScreenState(),
      closePracticeUpgrades: () => game._closePracticeUpgradeDialog(),
      closeRankings: () => game.closeRankings(),
      closeInventory: () => game.closeInventoryScreen(),
      closeOnline: () => game.closeOnlineScreen(),
      closeSettings: () => game.closeSettings(),
      cancelTrailer: game._cancelTrailerCaptureState,
    },
  });
