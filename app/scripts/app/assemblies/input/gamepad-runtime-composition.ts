/*
 * Assembles everything between a connected controller and the game. One device session and one
 * input state are shared by play, menus, editor, versus panel and on-screen keyboard, so they
 * agree on which buttons are new and when a held direction repeats. The router receives all of
 * these as callbacks, and its update function is what the rest of the game gets for reading input.
 * A separate presence part follows controllers as they come and go, and the pointer taking over.
 * Several pieces name others that are declared later, so their callbacks must not run during
 * assembly.
 */
import { createControllerPresenceRuntime } from '../../../input/gamepad/controller-presence-runtime';
import { createGamepadButtonGlyphs } from '../../../input/gamepad/gamepad-button-glyphs';
import { createGamepadDeviceSession } from '../../../input/gamepad/gamepad-device-session';
import { createGamepadDisconnectController } from '../../../input/gamepad/gamepad-disconnect';
import { createGamepadGameplaySession } from '../../../input/gamepad/gamepad-gameplay';
import {
  createGamepadGlobalButtonPorts,
  handleGamepadGlobalButtons,
  isGameInPlay,
} from '../../../input/gamepad/gamepad-global-buttons';
import { createGamepadInputRouter } from '../../../input/gamepad/gamepad-input-router';
import {
  createScreenGamepadNavigation,
  type MenuRepeat,
} from '../../../input/gamepad/screen-gamepad-navigation';
import { createSyntheticGamepadKey } from '../../../input/gamepad/synthetic-gamepad-key';
import { createGameplayInputReset } from '../../../input/gameplay-input-reset';
import { createGameplayKeyboardHoldSession } from '../../../input/gameplay-keyboard-holds';
import { POINTER_AIMS_CLASS } from '../../../input/pointer/mouse-gameplay';
import { createVirtualKeyboardController } from '../../../input/virtual-keyboard/virtual-keyboard';
import { extendPorts } from '../../../runtime/extend-ports';
import { gamepadPrimaryAxis, pressedButtons } from '../../../runtime/gamepad-layout';
import { lobbyChallenges } from '../../../runtime/lobby-window';
import { createVersusGamepadRoutes } from '../../../versus/rival/panel/gamepad-routes';
import type { GamepadRuntimeComposition, GamepadRuntimePorts } from '../engine/player-session-assembly-parts';
import { wireEditorController } from './editor-controller-wiring';

/** How far a stick has to lean to move something, and the right one to choose an item. */
export const GAMEPAD_DEAD_ZONE = 0.42;
/**
 * Higher than the zone for moving: a lean of 0.5 is past 0.42 and can move something, but is not
 * yet enough to choose an item.
 */
const GAMEPAD_ITEM_DEAD_ZONE = 0.55;
/**
 * Sets both the router's check and the interval of the presence part, so the two look for a lost
 * controller at the same pace.
 */
const GAMEPAD_DISCONNECT_CHECK_MS = 100;
/** Between two steps of a held sideways move. */
export const HORIZONTAL_REPEAT_INTERVAL_MS = 120;

/**
 * Everything that a controller does, in the game and on every screen. Built before most of what it reaches, so
 * it looks that up whenever it needs it.
 */
export function createGamepadRuntimeComposition(api: GamepadRuntimePorts): GamepadRuntimeComposition {
  // These three are taken once and kept by most of the parts below. Their fields may change at any
  // time, but the objects themselves must not be replaced.
  const {
    window,
    document,
    _controllerInputState: inputState,
    _runMode: runMode,
    _levelCompletionState: levelCompletion,
  } = api;
  const game = { runMode, levelCompletion };
  const isInPlay = () => isGameInPlay(game);
  // Stricter than being in play: an admin bot, a special intro or the controls guide switches it
  // off. The disconnect controller uses the plain check, so a controller lost during such an intro
  // still counts as lost in play.
  const gameplayControlsActive = () =>
    isInPlay() && !runMode.adminBot && !api._specialIntroSession.active && !api._controlsIntro.active();

  const playMoveSound = () => api.playCampaignPracticeAdvanceSound();
  const hideDisconnectDialog = () => api._hideGamepadDisconnectDialog({ sound: true });
  const isSideMenuOpen = () => api._pauseSessionController.versusPauseOpen;
  const quickMessageSource = () => api._versusQuickMessageInput.source();
  const opponentItemsViewSource = () => api._versusOpponentUiSession.itemsViewSource();
  // Gives a fresh object each time, so changing it has no effect and a new value must go through
  // setRepeat. Screens, keyboard and versus panel all end up at the same two fields, so a
  // direction held while one gives way to another is not timed twice.
  const getRepeat = (): MenuRepeat => ({ key: inputState.menuDirKey, at: inputState.menuRepeatAt });
  const setRepeat = ({ key, at }: MenuRepeat) => {
    inputState.menuDirKey = key;
    inputState.menuRepeatAt = at;
  };

  // Marks the controller as the one being played with as well as switching the mode, so it is
  // meant for input that acts on the game.
  function markGamepadInput(): void {
    inputState.markPlaying();
    api._setControlInputMode('gamepad');
  }

  function markKeyboardInput(): void {
    // The controller loses its hold on play only while a run is going on. The mode and the
    // pointer's aiming class change in either case.
    if (runMode.running) inputState.gameplayInUse = false;
    api._setControlInputMode('keyboard');
    document.body.classList.remove(POINTER_AIMS_CLASS);
  }

  const keyboardHolds = createGameplayKeyboardHoldSession({ window });
  // Every stick direction below is judged by this session, and so with the dead zone of 0.42.
  const devices = createGamepadDeviceSession({ navigator: api.navigator, deadZone: GAMEPAD_DEAD_ZONE });
  // Taken off the session and called on their own from here on, so they must not depend on "this".
  const { buttonEdge, buttonPressed, axisDir } = devices;
  const primaryAxis = (pad: Gamepad) => gamepadPrimaryAxis(pad, axisDir, buttonPressed);
  const glyphs = createGamepadButtonGlyphs({ document, MutationObserver: window.MutationObserver });

  // Names the gameplay session, which is only created after it. That works because the uses sit
  // inside arrows. Passing gameplay.handleDrop directly would throw here.
  const disconnect = createGamepadDisconnectController({
    inputState,
    devices,
    firstConnected: devices.firstConnected,
    setGamepadActive: api._setGamepadActive,
    hideDisconnectDialog,
    quickMessageSource,
    closeQuickMessageWheel: () => api._closeVersusQuickMessageWheel(),
    opponentItemsViewSource,
    // Always closes for the 'gamepad' source, whatever source is active, since it is the
    // controller that has gone.
    closeOpponentItemsView: () => api._setVersusOpponentItemsView('gamepad', false),
    isPlayingWithGamepad: isInPlay,
    isGamepadExpected: () => api._inputModeSession.source() === 'gamepad',
    // Both memories have to go together. The menu repeat lives in the input state, while the item
    // selection belongs to the gameplay session.
    resetNavigationRepeat() {
      inputState.resetRepeat();
      gameplay.resetItemSelection();
    },
    handleHorizontal: (direction, now) => gameplay.handleHorizontal(direction, now),
    handleDrop: (held) => gameplay.handleDrop(held),
    versusMode: () => runMode.versus,
    showPauseMenu: (options) => api.showPauseMenu(options),
  });

  // Knows nothing of the board itself. Moves, drops and holds go out through these callbacks, and
  // most of them look the action up at the time of the call because the game is built later.
  const gameplay = createGamepadGameplaySession({
    horizontalDirection: (direction) => api._versusHorizontalInputDirection(direction),
    // Two places remember a blocked sideways direction. Both are set to 0, no direction, because
    // one left behind would outlive the hold it came from.
    clearBlockedHorizontal() {
      api._horizontalMotionState.pushBlockedTiltHeldDir = 0;
      api._horizontalMotionState.heldBlockedMoveDir = 0;
    },
    setPortalSlideDir: (direction) => api._setPortalSlideDirFromInput(direction),
    moveLeft: (fromBuffer) => api.moveLeft(fromBuffer),
    moveRight: (fromBuffer) => api.moveRight(fromBuffer),
    stopClickMove: () => api._stopClickMove(),
    horizontalRepeatMs: HORIZONTAL_REPEAT_INTERVAL_MS,
    // Only notes that the drop is held. Starting and stopping the fast drop are separate calls.
    setDropHeld(held) {
      api._heldGameplayInput.downHeld = held;
    },
    startFastDrop: () => api.startFastDrop(),
    stopFastDrop: () => api._stopFastDropHold(),
    syncHeldFastDrop: () => api._syncHeldFastDrop(),
    moveItemSelection: api._moveGamepadItemSelection,
  });

  const { dispatch: dispatchKey } = createSyntheticGamepadKey({ document, window });

  // Its key listener comes before the dialogs' and the game's: an open keyboard takes every key.
  const virtualKeyboard = createVirtualKeyboardController({
    document,
    window,
    requestFrame: api.requestFrame,
    getLanguage: () => api._languagePreferences.language,
    getControlInputSource: () => api._inputModeSession.source(),
    setControlInputMode: api._setControlInputMode,
    gamepadButtonEdge: buttonEdge,
    gamepadPrimaryAxis: primaryAxis,
    playMoveSound,
    // The editor is wired after the keyboard, because that wiring reads the keyboard's functions
    // at once. The way back therefore has to be an arrow that looks the editor up later.
    setEditorGamepadFocus: (element, options) => void editor.modal.setFocus(element, options),
    getGamepadRepeatState: getRepeat,
    setGamepadRepeatState: setRepeat,
  });

  // Gets the shared devices and keyboard. Both must exist by now, as their functions are copied
  // into the editor's actions.
  const editor = wireEditorController(api, { devices, virtualKeyboard, primaryAxis, dispatchKey });

  // Covers the side menu and the switch between opponents. It is given the key and the time of the
  // repeat as separate pairs, but they are the same two fields that getRepeat and setRepeat use.
  const versus = createVersusGamepadRoutes({
    pauseMenuOpen: isSideMenuOpen,
    buttonEdge,
    buttonPressed,
    hidePauseMenu: () => api.hidePauseMenu(),
    activatePauseItem: () => api.activatePauseItem(),
    setPauseMenuInputMode: (mode) => api._setPauseMenuInputMode(mode),
    scrollPauseActiveCards: (direction) => api.scrollPauseActiveCards(direction),
    pauseSelect: (index) => api._pauseSelect(index),
    pauseSelectedIndex: () => api._pauseNavigation.selectedIndex,
    playAdvanceSound: playMoveSound,
    menuDirKey: () => inputState.menuDirKey,
    setMenuDirKey(key) {
      inputState.menuDirKey = key;
    },
    menuRepeatAt: () => inputState.menuRepeatAt,
    setMenuRepeatAt(at) {
      inputState.menuRepeatAt = at;
    },
    isVersus: () => runMode.versus,
    activateOpponentSwitch: (direction) => api._activateVersusOpponentSwitch(direction),
    markGameplayInput: markGamepadInput,
  });

  // Receives the same state object as the check for being in play, so both always judge by the
  // same run.
  const globalButtons = createGamepadGlobalButtonPorts({
    state: game,
    actions: {
      gameplayControlsActive,
      buttonEdge,
      showPauseMenu: () => api.showPauseMenu(),
      hidePauseMenu: () => api.hidePauseMenu(),
      dispatchKey,
    },
  });

  // Reads the repeat through the shared pair and turns input into synthetic keys, so a screen that
  // already understands the keyboard needs no controller code of its own.
  const screens = createScreenGamepadNavigation({
    document,
    gameplayControlsActive,
    hasBlockingOverlayOpen: () => api._hasBlockingOverlayOpen(),
    buttonEdge,
    primaryAxis,
    dispatchKey,
    getRepeat,
    setRepeat,
    ensureEditorWorldFocus: () => api._editorEnsureWorldsGamepadFocus(),
    isCampaignPracticeMode: () => api.isCampaignPracticeMode(),
    isAttractorMainMenuEligible: () => api._isAttractorMainMenuEligible(),
  });

  // Gathers every way of holding something, from keyboard to touch, so that one call leaves no
  // input stuck. It names the router before that exists, so it may be called only after the
  // assembly is finished.
  const resetGameplayInput = createGameplayInputReset({
    // The source is a value and not a flag, so it is turned into a plain yes or no.
    isQuickMessageWheelOpen: () => Boolean(quickMessageSource()),
    closeQuickMessageWheel: () => api._closeVersusQuickMessageWheel(),
    stopHeldMove: () => api._stopHeldMove(),
    stopClickMove: () => api._stopClickMove(),
    stopFastDropHold: () => api._stopFastDropHold(),
    stopMouseFastDrop: () => api._stopMouseFastDrop(),
    finishTouchGesture: () => api._finishTouchGameplayGesture(),
    clearBufferedMove: () => api._clearBufferedMove(),
    gamepadGameplay: gameplay,
    resetGamepadRouter: () => router.reset(),
    clearGamepadMenuRepeat: inputState.resetRepeat,
    horizontalMotion: { resetTransient: () => api._horizontalMotionState.resetTransient() },
    // Records what is pressed right now as the previous state. A button that is still down after
    // the reset then doesn't count as newly pressed. If one is held through the reset, it was down
    // before and is down now, so it acts again only after being let go and pressed once more.
    syncGamepadButtons: () => devices.setPreviousButtons(pressedButtons(devices.activeOrFirst())),
  });

  /** A match's room lies over the boss's words and a level's guide. Only the match's own guide lies over the room. */
  const isBehindRoom = () => api._challengePauseSession.isRoomActive();

  // Collects the handlers of every screen that can take the controller. Where a handler's owner
  // may be missing, the fallback is false, which says that the input was not used. Handlers passed
  // without an arrow must exist at this point, and the others are looked up at each call.
  const router = createGamepadInputRouter({
    disconnectCheckMs: GAMEPAD_DISCONNECT_CHECK_MS,
    itemDeadZone: GAMEPAD_ITEM_DEAD_ZONE,
    gameplayInUse: () => inputState.gameplayInUse,
    running: () => runMode.running,
    paused: () => runMode.paused,
    activeOrFirstGamepad: devices.activeOrFirst,
    setActiveGamepadIndex: devices.setActiveIndex,
    gamepadConnected: () => inputState.connected,
    setGamepadActive: api._setGamepadActive,
    // The result is dropped on purpose, so the router goes on without waiting for the disconnect
    // to be dealt with.
    handleDisconnected: (now) => void api._handleGamepadDisconnected(now),
    syncButtonGlyphs: glyphs.sync,
    setControlInputMode: api._setControlInputMode,
    opponentItemsViewSource,
    setOpponentItemsView: (source, active) => api._setVersusOpponentItemsView(source, active),
    hasMeaningfulInput: devices.hasMeaningfulInput,
    buttonPressed,
    buttonEdge,
    axisDir,
    previousButtons: devices.previousButtons,
    setPreviousButtons: devices.setPreviousButtons,

    handleAudioDebug: (pad, now) => api._adminShortcuts.handleAudioGamepad(pad, now),
    disconnectDialogOpen: () => api._pauseSessionController.gamepadDisconnectOpen,
    hideDisconnectDialog,
    // With the room open neither view is asked. Otherwise the victory view comes first, and the
    // intro gets the input only if the victory view did not use it.
    handleInfernoIntro: (pad, edge) =>
      !isBehindRoom() &&
      (api._infernoVictoryView.handleGamepad(pad, edge) || api._infernoIntro.handleGamepad(pad, edge)),
    // Only the 'campaign' guide gives way to the room. With the room open and any other mode the
    // guide still gets the input, and without a room it gets it in every mode.
    handleControlsIntro: (pad, now) =>
      !(isBehindRoom() && api._controlsIntro.mode() === 'campaign') &&
      api._controlsIntro.handleGamepad(pad, now),
    handleChallenge: (pad, now, edge) => lobbyChallenges(window)?.handleGamepad(pad, now, edge) ?? false,
    handleVersusMenu: versus.handleLiveMenu,
    handleOpponentItems: (pad) => api._handleGamepadVersusOpponentItems(pad),
    versusPauseMenuOpen: isSideMenuOpen,
    handleOpponentSwitch: versus.handleOpponentSwitch,
    handleVirtualKeyboard: virtualKeyboard.handleGamepad,
    // Asks the page each time. An overlay that has not been created counts as inactive.
    creatorHintActive: () =>
      document.getElementById('creator-level-hint-overlay')?.classList.contains('active') ?? false,
    continueCreatorHint: () => api._continueCreatorLevelHint(),
    handleEditorRecent: (pad, now) => api._handleEditorRecentGamepadInput(pad, now),
    handleJackpot: (pad) => api._jackpotRoundController.handleGamepad(pad),
    handleEditor: (pad, now) => editor.extraControllers.gamepadPanelNavigation?.handle(pad, now) ?? false,
    // Needs a classic screen that exists and is not inert. If it is missing, the comparison is
    // undefined against false and fails, which is the wanted answer. The lore overlay switches it
    // off merely by being in the page.
    classicGamepadActive: () =>
      document.getElementById('classic-screen')?.inert === false &&
      !document.getElementById('classic-lore-overlay'),
    handleGlobalButtons: (pad) => handleGamepadGlobalButtons(pad, globalButtons),
    handleHeaderFilters: screens.handleHeaderFilters,
    handleInventory: (pad, now) => api._inventorySlot.current?.navigation.handleGamepad(pad, now) ?? false,
    handleRankings: (pad) => api._rankingsScreen.handleGamepad(pad),
    // Settings get the input only if their screen has been built and no blocking overlay lies over
    // it. The conversion to a boolean keeps an empty slot from being returned as undefined or
    // null.
    handleSettings(pad, now) {
      const settings = api._settingsSlot.current;
      return !!settings && !api._hasBlockingOverlayOpen() && settings.navigation.handleGamepad(pad, now);
    },
    handleKeyboardScreen: screens.handle,
    handleVersusQuickMessages: (pad) => api._handleGamepadVersusQuickMessages(pad),

    gameplayControlsActive,
    isCoop: () => runMode.coop,
    markGameplayInput: markGamepadInput,
    handleHorizontal: gameplay.handleHorizontal,
    handleDrop: gameplay.handleDrop,
    handleBrake: gameplay.handleBrake,
    handleItemStick: gameplay.handleItemStick,
    canRotateCurrentBlock: () => api._canRotateCurrentBlock(),
    rotateCurrentBlockClockwise: () => api._rotateCurrentBlockClockwise(),
    hardDrop: () => api.hardDrop(),
    useSelectedItem: api._useSelectedGamepadItem,
  });

  // Works from its own interval and the window, beside the router. It shares the devices and the
  // input state with it, so both see the same active controller.
  const presence = createControllerPresenceRuntime({
    window,
    document,
    performance: api.performance,
    startInterval: api.startInterval,
    cancelInterval: api.cancelInterval,
    intervalMs: GAMEPAD_DISCONNECT_CHECK_MS,
    inputState,
    runMode,
    devices,
    firstConnectedGamepad: devices.firstConnected,
    activeOrFirstGamepad: devices.activeOrFirst,
    setGamepadActive: api._setGamepadActive,
    hideDisconnectDialog,
    handleDisconnected: (now, pad, options) => void api._handleGamepadDisconnected(now, pad, options),
    showPauseMenu: () => api.showPauseMenu(),
    setControlInputMode: api._setControlInputMode,
    rememberPointer: api._inputModeSession.rememberPointer,
    // The editor is told as well, because its panel navigation has to learn that the controller no
    // longer leads.
    setPointerInputActive() {
      api._setPointerInputActive();
      editor.usePointer();
    },
    handlePointerMove(event) {
      // The move is handled before the source is read, since handling it may be what changes the
      // source to the mouse. Reading it first would miss that change. A move that leaves another
      // source in charge does not disturb the editor.
      api._handlePointerMoveInput(event);
      if (api._inputModeSession.source() === 'mouse') editor.usePointer();
    },
    onNativePresence: glyphs.nativePresence,
  });

  // Several members are one function under a public name, so callers share the state of the
  // sessions above and don't get copies of it.
  return {
    GAMEPAD_DEAD_ZONE,
    HORIZONTAL_REPEAT_INTERVAL_MS,
    updateGamepadInput: router.update,
    _gamepadButtonEdge: buttonEdge,
    _gamepadButtonPressed: buttonPressed,
    _gamepadAxisDir: axisDir,
    _gamepadPrimaryAxis: primaryAxis,
    _dispatchGamepadKey: dispatchKey,
    _markGamepadGameplayInput: markGamepadInput,
    _markKeyboardGameplayInput: markKeyboardInput,
    _resetGameplayInputState: resetGameplayInput,
    _clearPhysicalKeyboardGameplayHolds: keyboardHolds.clear,
    _latestPhysicalKeyboardGameplayHold: keyboardHolds.latest,
    _gameplayKeyboardHolds: keyboardHolds,
    _gamepadGameplay: gameplay,
    _gamepadDisconnect: disconnect,
    _gamepadPresence: extendPorts(presence, {
      // Widens the release of the presence part to the on-screen keyboard, so one call ends both.
      // It calls the original object's release and not its own, which would never return.
      release() {
        virtualKeyboard.release();
        presence.release();
      },
    }),
    _virtualKeyboard: virtualKeyboard,
    _virtualKeyboardState: virtualKeyboard.state,
    _openVirtualKeyboard: virtualKeyboard.open,
    _closeVirtualKeyboard: virtualKeyboard.close,
    _isVirtualKeyboardTextTarget: virtualKeyboard.isTextTarget,
    _openControllerFriendlyFile: editor.openFile,
    _controllerFileBrowserBack: editor.fileBrowserBack,
    _closeControllerFileBrowser: editor.closeFileBrowser,
    _hideCwWebControllerTooltip: editor.webTooltip.hide,
    _editorGamepadModal: editor.modal,
    _editorGamepadModalDeps: editor.bundle.modal,
    _editorGamepadModalSetFocus: editor.modal.setFocus,
    _editorGamepadPanelDeps: editor.bundle.panel,
    _editorExtraControllers: editor.extraControllers,
    _editorGamepadIsUsable: editor.isUsable,
    // Once it is cleared, the editor's lookups find no navigation and give their fallback answers:
    // nothing is usable and no input is taken.
    _releaseEditorGamepadPanelNavigation: () => editor.extraControllers.clear('gamepadPanelNavigation'),
  };
}
