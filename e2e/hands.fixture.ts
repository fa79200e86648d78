/*
 * Joins the real gamepad composition and the real gameplay control assembly inside the page, over
 * ports that mostly just note that they were called. A port found in the records gives its small
 * fixed or live value, and any other name turns into a function that writes that name into one
 * shared list. The two assemblies refer to each other, so the gamepad is built first with getters
 * that reach the control assembly later, and the control assembly then gets the gamepad among its
 * ports. A test causes input and calls take, which empties the list, so each answer holds only
 * what came since the last one.
 */
import { createGameplayControlAssembly } from '../app/scripts/app/assemblies/engine/gameplay-control-assembly';
import type { GamepadRuntimePorts } from '../app/scripts/app/assemblies/engine/player-session-assembly-parts';
import { createGamepadRuntimeComposition } from '../app/scripts/app/assemblies/input/gamepad-runtime-composition';
import { createGameBoardState } from '../app/scripts/game/board/game-board';
import { createRunModeState } from '../app/scripts/game/engine/run-mode-state';
import { createLevelCompletionRuntimeState } from '../app/scripts/game/outcome/level-completion-state';
import { createControllerInputState } from '../app/scripts/input/gamepad/controller-input-state';
import { extendPorts } from '../app/scripts/runtime/extend-ports';

/**
 * Ports that may not be read while the gamepad composition is being built: the proxy throws for
 * these names until isControllerBuilt is true. Reading them later, from inside a callback, is
 * fine.
 */
const BUILT_AFTER_THE_CONTROLLER = new Set([
  '_adminShortcuts',
  '_horizontalMotionState',
  '_jackpotRoundController',
  '_rankingsScreen',
  '_settingsSlot',
]);

/**
 * Runs in the page: the real way of keys, pointers and controllers into a game that only writes down what they
 * make it do.
 */
function createHandsBench() {
  const calls: string[] = [];
  const runMode = createRunModeState();
  runMode.running = true;
  const inputState = createControllerInputState();
  let inputSource = 'keyboard';
  const no = () => false;
  // Gives back an installer, so the listener exists only once an assembly calls it. Listening in
  // the capture phase puts it ahead of listeners on the focused element. With an element of id
  // dialog present, the dialog's listener stops the event, and listeners added after it on the
  // document hear nothing.
  const listen = (name: string) => () =>
    document.addEventListener(
      'keydown',
      (event) => {
        calls.push(name);
        const isTaken = name === 'dialog' && document.getElementById('dialog');
        if (isTaken) event.stopImmediatePropagation();
      },
      true,
    );

  const records = {
    window,
    document,
    navigator,
    performance,
    requestFrame: requestAnimationFrame.bind(window),
    cancelFrame: cancelAnimationFrame.bind(window),
    startInterval: setInterval.bind(window),
    cancelInterval: clearInterval.bind(window),
    startTimeout: setTimeout.bind(window),
    cancelTimeout: clearTimeout.bind(window),
    t: (key: string) => key,
    _runMode: runMode,
    _controllerInputState: inputState,
    _levelCompletionState: createLevelCompletionRuntimeState(),
    _gameBoard: createGameBoardState(),
    _boardDimensions: { cols: 8, halfWidth: 4 },
    _horizontalMotionState: { resetTransient() {} },
    _earthquakeSession: { state: null },
    _bombEarthquakeQueue: { state: () => null },
    _specialIntroSession: { active: false },
    _controlsIntro: { active: no, handleGamepad: no },
    _challengePauseSession: { isRoomActive: no },
    _infernoIntro: { handleGamepad: no },
    _infernoVictoryView: { handleGamepad: no },
    _adminShortcuts: { handleAudioGamepad: no },
    _jackpotRoundController: { handleGamepad: no },
    _jackpotRuntimeState: { round: null },
    _rankingsScreen: { handleGamepad: no },
    _inventorySlot: { current: null },
    _settingsSlot: { current: null },
    _editorMode: { playtest: false },
    _bonusSequence: { phase: null },
    _versusInvasionState: { outbound: null },
    _versusQuickMessageInput: { source: () => '' },
    _versusOpponentUiSession: { itemsViewSource: () => '', sample: () => null },
    _appAudio: { context: () => null },
    ZUZeziz: { pause() {}, resume() {}, isPaused: () => true },
    _inputModeSession: { source: () => inputSource, rememberPointer() {} },
    // Keeps the mode in the variable that _inputModeSession.source reads, so a switch of input is
    // seen at the next question.
    _setControlInputMode(mode: string) {
      inputSource = mode;
    },
    _setGamepadActive(active: boolean) {
      inputState.connected = active;
    },
    _versusHorizontalInputDirection: (direction: number) => direction,
    _canRotateCurrentBlock: () => true,
    _isBackKey: ({ key }: KeyboardEvent) => key === 'Backspace',
    _isBackActionKey: ({ key }: KeyboardEvent) => key === 'Backspace' || key === 'Escape',
    _isGameplayPauseKey: ({ key }: KeyboardEvent) => key === 'Escape',
    _keyboardGuards: { bind: listen('guards') },
    _globalDialogRuntime: { install: listen('dialog') },
  };
  let isControllerBuilt = false;
  // The test for a name is whether it is in the records, not whether its value is truthy, so ports
  // that hold null or false keep that value. An unlisted port gives a new function at each read,
  // which returns undefined.
  const ports = new Proxy(records, {
    get(target, name: string) {
      if (!isControllerBuilt && BUILT_AFTER_THE_CONTROLLER.has(name))
        throw new Error(`Read too early: ${name}`);
      return name in target ? target[name as keyof typeof target] : () => void calls.push(name);
    },
  });

  const gamepad = createGamepadRuntimeComposition(
    extendPorts(ports, {
      // These have to be getters: control is a const that is assigned further down, and reading it
      // before then throws a ReferenceError.
      get _pauseSessionController() {
        return control._pauseSessionController;
      },
      get _heldGameplayInput() {
        return control._heldGameplayInput;
      },
    }) as unknown as GamepadRuntimePorts,
  );
  // Set before the control assembly is built, which may therefore read the late ports at once.
  isControllerBuilt = true;
  const control = createGameplayControlAssembly(
    extendPorts(ports, gamepad) as unknown as Parameters<typeof createGameplayControlAssembly>[0],
  );

  return {
    runMode,
    gamepad,
    control,
    /** What has been called since the last time, without what happens all the time. */
    take: () => calls.splice(0).filter((name) => !/^(_mark|_consume|_is|_set|_handle|getAudio)/.test(name)),
  };
}

export type HandsBench = ReturnType<typeof createHandsBench>;

Object.assign(window, { createHandsBench });
