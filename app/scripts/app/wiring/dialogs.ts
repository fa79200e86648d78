/*
 * Builds three groups of ports from the game's own: what keys mean, the guard of open dialogs, and
 * the kind of game being played. Each creator makes one session or runtime and publishes it whole,
 * together with some of its operations under separate names. State is passed in as functions that
 * read the game when asked, so answers follow the current run. The order matters between the first
 * two: the dialog guard takes two of the keyboard ports while it is being created.
 */
import { createGameplayModeSession, type GameplayModeSession } from '../../game/engine/gameplay-mode-session';
import { createGlobalDialogRuntime, type GlobalDialogRuntime } from '../../input/global-dialog-runtime';
import { createKeyboardGuards, type KeyboardGuards } from '../../input/keyboard-guards';
import { publishedLobby } from '../../runtime/lobby-window';
import type { GamePorts } from '../ports/game-ports';

/** What keys mean on this page, each under the name by which others reach it. */
export interface KeyboardPorts {
  /**
   * The whole object, for those who need more than one operation or its lifecycle. The members
   * below are typed from it, so a changed signature there shows up here without an edit.
   */
  _keyboardGuards: KeyboardGuards;
  _consumeGameplayKey: KeyboardGuards['consumeGameplayKey'];
  _handleFullscreenShortcut: KeyboardGuards['handleFullscreenShortcut'];
  _isAdminBotGameplayKey: KeyboardGuards['isAdminBotGameplayKey'];
  _isAdminSilentPauseKey: KeyboardGuards['isAdminSilentPauseKey'];
  _isBackActionKey: KeyboardGuards['isBackActionKey'];
  _isBackKey: KeyboardGuards['isBackKey'];
  _isEscapeBackKey: KeyboardGuards['isEscapeBackKey'];
  _isFullscreenActive: KeyboardGuards['isFullscreenActive'];
  _isGameplayPauseKey: KeyboardGuards['isGameplayPauseKey'];
  _isTypingTarget: KeyboardGuards['isTypingTarget'];
  _requestFullscreenRoot: KeyboardGuards['requestFullscreenRoot'];
}

/**
 * The ports hold the same functions as the guards object, not wrappers, so a call by either route
 * reaches the same instance. They are taken off that object and called without it, and so must not
 * rely on it as their receiver.
 */
export function createKeyboardPorts(game: GamePorts): KeyboardPorts {
  const guards = createKeyboardGuards({
    window: game.window,
    document: game.document,
    navigator: game.navigator,
    isDesktopApp: () => game.IS_DESKTOP_APP,
    // Shortcuts are held back in a demo run and also while a special block is being introduced.
    // Either one is enough.
    isShortcutBlocked: () => game._runMode.demo || game._specialIntroSession.active,
    canUseTestingShortcuts: () => game._canUseTestingShortcuts(),
    isPlaying: () => game._runMode.running,
  });
  return {
    _keyboardGuards: guards,
    _consumeGameplayKey: guards.consumeGameplayKey,
    _handleFullscreenShortcut: guards.handleFullscreenShortcut,
    _isAdminBotGameplayKey: guards.isAdminBotGameplayKey,
    _isAdminSilentPauseKey: guards.isAdminSilentPauseKey,
    _isBackActionKey: guards.isBackActionKey,
    _isBackKey: guards.isBackKey,
    _isEscapeBackKey: guards.isEscapeBackKey,
    _isFullscreenActive: guards.isFullscreenActive,
    _isGameplayPauseKey: guards.isGameplayPauseKey,
    _isTypingTarget: guards.isTypingTarget,
    _requestFullscreenRoot: guards.requestFullscreenRoot,
  };
}

export interface DialogPorts {
  _globalDialogRuntime: GlobalDialogRuntime;
  /** Whether a dialog or an intro has the player's attention. */
  _hasBlockingOverlayOpen(): boolean;
}

/** The guard of open dialogs. Gameplay control installs it, before the board's own keys. */
export function createDialogPorts(game: GamePorts): DialogPorts {
  // The two key tests, _isTypingTarget and _isBackActionKey, are read right here and not on each
  // use, so the keyboard ports must already be on the game. Created the other way round, this
  // runtime would keep undefined in their place. The run mode is also taken now, as an object
  // whose fields change later, so it has to stay the same object.
  const runtime = createGlobalDialogRuntime({
    document: game.document,
    window: game.window,
    runMode: game._runMode,
    // The intro is asked through a method, while the special intro below exposes a plain property.
    // Both end up as functions that answer for the moment of the call.
    controlsIntroActive: () => game._controlsIntro.active(),
    specialIntroActive: () => game._specialIntroSession.active,
    gamepadDisconnectDialogOpen: () => game._pauseSessionController.gamepadDisconnectOpen,
    canUseTestingShortcuts: () => game._canUseTestingShortcuts(),
    isTypingTarget: game._isTypingTarget,
    isBackActionKey: game._isBackActionKey,
    // Handed over as a getter, so overlays that appear or go away after the wiring are found as
    // they are then.
    getAdminShortcuts: () => game._adminShortcuts,
    isAdminModeToggleEvent: (event) => game._isAdminModeToggleEvent(event),
    toggleAdminAccessMode: () => game._toggleAdminAccessMode(),
    closeAdminShortcutsOverlay: () => game._closeAdminShortcutsOverlay(),
    cycleAdminBotMode: () => game._cycleAdminBotMode(),
    cycleAdminLanguage: () => game._cycleAdminLanguage(),
    continueCreatorLevelHint: () => game._continueCreatorLevelHint(),
    setControlInputMode: (mode) => game._setControlInputMode(mode),
    controllerFileBrowserBack: () => game._controllerFileBrowserBack(),
    getEditorGamepadModal: () => game._editorGamepadModal,
    // The arguments are forwarded as they come, so the port's own signature stays the only place
    // that defines them.
    editorGamepadModalSetFocus: (...focus) => game._editorGamepadModalSetFocus(...focus),
    isVersusPauseOpen: () => game._pauseSessionController.versusPauseOpen,
    jackpotState: () => game._jackpotRuntimeState.round,
    adminForceJackpotOutcome: (digit) => game._adminForceJackpotOutcome(digit),
    jackpotStopNextReel: () => game._jackpotStopNextReel(),
    showPauseMenu: (options) => game.showPauseMenu(options),
    closeSettingsSignOutDialog: () => game._closeSettingsSignOutDialog(),
    getSettingsSignOutDialogSelection: () => game._getSettingsSignOutDialogSelection(),
    setSettingsSignOutDialogSelection: (index) => game._setSettingsSignOutDialogSelection(index),
    settingsSignOutDialogButtons: () => game._settingsSignOutDialogButtons(),
  });
  return {
    _globalDialogRuntime: runtime,
    _hasBlockingOverlayOpen: runtime.overlayPresence.hasBlockingOverlayOpen,
  };
}

/**
 * Each name is typed from the session's member behind it. The names differ from those members, for
 * example statsCategory is reached as gameplayStatsCategory.
 */
export interface GameplayModePorts {
  _gameplayModeSession: GameplayModeSession;
  gameplayMode: GameplayModeSession['mode'];
  gameplayStatsCategory: GameplayModeSession['statsCategory'];
  _socialPresenceActivity: GameplayModeSession['activity'];
  _setSocialGameplaySession: GameplayModeSession['setSocialGameplay'];
  _shouldPersistGameplayHelperSeen: GameplayModeSession['shouldPersistHelperSeen'];
}

/** What kind of game is being played, for everybody who counts or reports it. */
export function createGameplayModePorts(game: GamePorts): GameplayModePorts {
  const session = createGameplayModeSession({
    // A fresh record is made on every read, gathered from the run mode, the editor, the world
    // content, the trailer capture and the versus rules. The session therefore needs no notice
    // when one of them changes, and a record kept from an earlier read does not follow later
    // changes.
    read: () => ({
      versus: game._runMode.versus,
      coop: game._runMode.coop,
      survival: game._runMode.survival,
      demo: game._runMode.demo,
      practice: game._runMode.practice,
      recording: game._runMode.videoRecording,
      editorPlay: game._editorMode.playtest,
      onlineWorld: Boolean(game._worldRunContent.onlineWorld),
      trailer: game._trailerCapture.active,
      admin: game._isAdminModeActive(),
      versusMissionsMode: game._versusRules.missionsMode,
    }),
    // The lobby is looked up on each call, since it may be published or withdrawn while the
    // session lives. Without a lobby, or with one that has no syncSession, the call does nothing.
    syncSocialSession: () => publishedLobby(game.window)?.syncSession?.(),
  });
  return {
    _gameplayModeSession: session,
    gameplayMode: session.mode,
    gameplayStatsCategory: session.statsCategory,
    _socialPresenceActivity: session.activity,
    _setSocialGameplaySession: session.setSocialGameplay,
    _shouldPersistGameplayHelperSeen: session.shouldPersistHelperSeen,
  };
}
