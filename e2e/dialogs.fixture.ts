import { mountCampaignDialog } from '../app/scripts/editor/campaigns/dialog-markup';
import { createRunModeState } from '../app/scripts/game/engine/run-mode-state';
import * as helpers from '../app/scripts/game/launch/intros/helper-keys';
import { TRANSLATIONS, type TranslationKey } from '../app/scripts/i18n/tables';
import { translateMountedDom } from '../app/scripts/i18n/translate-mounted-dom';
import { type ControlsIntroDeps, createControlsIntroController } from '../app/scripts/input/controls-intro';
import {
  type CrossDialogKeyboardDeps,
  createCrossDialogKeyboardRouter,
} from '../app/scripts/input/cross-dialog-keyboard';
import { createControllerInputState } from '../app/scripts/input/gamepad/controller-input-state';
import { createGamepadDeviceSession } from '../app/scripts/input/gamepad/gamepad-device-session';
import { createSyntheticGamepadKey } from '../app/scripts/input/gamepad/synthetic-gamepad-key';
import { isAdminModeToggleEvent } from '../app/scripts/input/global-dialog-keyboard';
import {
  createGlobalDialogRuntime,
  type GlobalDialogRuntimeDeps,
} from '../app/scripts/input/global-dialog-runtime';
import { createInputModeSession } from '../app/scripts/input/input-mode-session';
import { createKeyboardGuards } from '../app/scripts/input/keyboard-guards';
import { createVirtualKeyboardController } from '../app/scripts/input/virtual-keyboard/virtual-keyboard';
import type { VirtualKeyboardController } from '../app/scripts/input/virtual-keyboard/virtual-keyboard-types';
import { createZoomGuards } from '../app/scripts/input/zoom-guards';
import { gamepadPrimaryAxis, pressedButtons } from '../app/scripts/runtime/gamepad-layout';
import { isControllerKeyEvent } from '../app/scripts/runtime/gameplay-keys';
import type { RuntimeWindow } from '../app/scripts/runtime/runtime-environment-types';

/** Questions are asked all the time; only what happens is written down. */
const QUESTION =
  /^(is|has|get|can|should|pending|action|experience|overlay|secondary|special|controls|game|gamepad|gameplay|jackpotState)(?![a-z])/;

/**
 * Runs in the page: everything that stands between a key and the game, bound in the game's own order. Whatever
 * it would change is written down instead.
 */
function createDialogsBench(language: keyof typeof TRANSLATIONS = 'en') {
  const page = window as unknown as RuntimeWindow;
  const calls: string[] = [];
  /** What a question or an operation gives back, by name. */
  const answers: Record<string, unknown> = {};
  const runMode = createRunModeState();
  const repeat = createControllerInputState();
  // The state of buttons between frames lives here and is used by both the guide and the on-screen
  // keyboard.
  const devices = createGamepadDeviceSession({ navigator, deadZone: 0.42 });

  /** These members, and for any other name an operation that writes itself down. */
  const withCalls = <Deps extends object>(own: Partial<Deps>) =>
    new Proxy(own, {
      // Real members win. Other names become a function, so a module may call anything without the
      // bench having to know it.
      get(target, name: string) {
        if (name in target) return target[name as keyof typeof target];
        return (...values: unknown[]) => {
          // Elements, events and functions are left out of the log. A call of `closeHighscore`
          // with 'skipped' reads 'closeHighscore skipped'.
          const shown = values.filter((value) => /string|number/.test(typeof value));
          if (!QUESTION.test(name)) calls.push([name, ...shown].join(' '));
          // Undefined unless a test has set it, and whatever the test has set otherwise, even a
          // function that the caller then runs.
          return answers[name];
        };
      },
    }) as Deps;

  const guards = createKeyboardGuards({
    isPlaying: () => false,
    window: page,
    document,
    navigator,
    isDesktopApp: () => Boolean(answers.isDesktopApp),
    isShortcutBlocked: () => false,
    // Read at each call, so a test can grant or withdraw the right halfway.
    canUseTestingShortcuts: () => Boolean(answers.canUseTestingShortcuts),
  });
  const { isBackActionKey, isTypingTarget } = guards;

  // The input mode and the on-screen keyboard need each other. The mode is made first and reads
  // this variable when asked; until it is filled, the keyboard counts as closed.
  let keyboard: VirtualKeyboardController | null = null;
  const inputMode = createInputModeSession({
    document,
    performance,
    enqueueMicrotask: queueMicrotask.bind(window),
    virtualKeyboardActive: () => keyboard?.state.active ?? false,
    suppressFocusOpenUntil: () => keyboard?.getSuppressFocusOpenUntil() ?? 0,
    isVirtualKeyboardTextTarget: (element) => keyboard?.isTextTarget(element) ?? false,
    openVirtualKeyboard: (element) => keyboard?.open(element),
    endEditorVisualDrag() {},
    jackpotActive: () => false,
    updateJackpotInstruction() {},
  });
  // Translates between the names the modules use and those of the shared repeat state. Guide and
  // keyboard get the same pair, so a held direction has one rhythm in both.
  const getRepeat = () => ({ key: repeat.menuDirKey, at: repeat.menuRepeatAt });
  const setRepeat = ({ key, at }: { key: string; at: number }) =>
    Object.assign(repeat, { menuDirKey: key, menuRepeatAt: at });

  const dialogs = createGlobalDialogRuntime(
    withCalls<GlobalDialogRuntimeDeps>({
      document,
      window: page,
      runMode,
      isBackActionKey,
      isTypingTarget,
      isAdminModeToggleEvent,
      // `controlsIntro` is declared further down. That works because the function runs when a key
      // comes; called during the setup it would throw.
      controlsIntroActive: () => controlsIntro.active(),
      setControlInputMode: inputMode.setControlInputMode,
      getAdminShortcuts: () =>
        withCalls<ReturnType<GlobalDialogRuntimeDeps['getAdminShortcuts']>>({
          // Given as a member because its name isn't one of the questions above, and the log would
          // otherwise fill with it.
          audioOpen: () => Boolean(answers.audioOpen),
        }),
      getEditorGamepadModal: () =>
        withCalls<ReturnType<GlobalDialogRuntimeDeps['getEditorGamepadModal']>>({
          // With no focused element reported, the dialog code has to keep its own place among
          // these buttons.
          candidates: (root: Element) => [...root.querySelectorAll('button')],
          focusedElement: () => null,
          activate(element: Element) {
            calls.push(`activate ${element.textContent}`);
            return true;
          },
        }),
      editorGamepadModalSetFocus(element) {
        (element as HTMLElement).focus();
        return true;
      },
      settingsSignOutDialogButtons: () =>
        document.querySelectorAll<HTMLElement>('#settings-signout-dialog button'),
    }),
  );

  const controlsIntro = createControlsIntroController(
    withCalls<ControlsIntroDeps>({
      ...helpers,
      document,
      window: page,
      // A key without a translation shows as itself.
      translate: (key) => TRANSLATIONS[language][key as TranslationKey] ?? key,
      translateMountedDom,
      isBackActionKey,
      getCoopMode: () => Boolean(answers.getCoopMode),
      hasSeenHelper: () => Boolean(answers.hasSeenHelper),
      setControlInputMode: inputMode.setControlInputMode,
      resetGamepadMenuRepeat: repeat.resetRepeat,
      gamepad: { ...devices, playMoveSound: () => void calls.push('move'), getRepeat, setRepeat },
    }),
  );

  keyboard = createVirtualKeyboardController({
    document,
    window: page,
    requestFrame: requestAnimationFrame.bind(window),
    getLanguage: () => language,
    getControlInputSource: inputMode.source,
    setControlInputMode: inputMode.setControlInputMode,
    gamepadButtonEdge: devices.buttonEdge,
    gamepadPrimaryAxis: (pad) => gamepadPrimaryAxis(pad, devices.axisDir, devices.buttonPressed),
    // Silent on purpose of the log: moving about on the on-screen keyboard leaves no entries,
    // unlike the guide's 'move'.
    playMoveSound() {},
    setEditorGamepadFocus() {},
    getGamepadRepeatState: getRepeat,
    setGamepadRepeatState: setRepeat,
  });

  window.addEventListener('keydown', (event) => {
    // Keys made from controller buttons are events too, and must not switch the mode to the
    // keyboard.
    if (!isControllerKeyEvent(event)) inputMode.setControlInputMode('keyboard');
  });
  // In the capture phase at the window, moves are seen before a dialog can stop them.
  window.addEventListener('pointermove', inputMode.handlePointerMove, true);

  guards.bind();
  dialogs.install();
  const crossDialogs = createCrossDialogKeyboardRouter(
    withCalls<CrossDialogKeyboardDeps>({ document, isBackActionKey }),
  );
  // Capturing at the document puts this ahead of listeners on the elements themselves.
  document.addEventListener(
    'keydown',
    (event) => {
      // Stands where the game's own keys would be handled. An entry such as 'game x' means that no
      // dialog took the key.
      if (!crossDialogs.handle(event)) calls.push(`game ${event.key}`);
    },
    true,
  );
  const zoomGuards = createZoomGuards(document);
  zoomGuards.bind();

  return {
    answers,
    runMode,
    inputMode,
    controlsIntro,
    keyboard,
    hasBlockingOverlayOpen: dialogs.overlayPresence.hasBlockingOverlayOpen,
    /** A controller's button as a key, as menus get it. */
    pressAsKey: createSyntheticGamepadKey({ document, window: page }).dispatch,
    /** One frame of a controller that holds these buttons. */
    frame(time: number, ...held: number[]) {
      // An index in `held` is pressed, the others are released, so a frame without arguments lets
      // everything go.
      const buttons = Array.from({ length: 17 }, (_, index) => ({ pressed: held.includes(index) }));
      const pad = { index: 0, connected: true, buttons, axes: [0, 0, 0, 0] } as unknown as Gamepad;
      // The guide comes first. If it takes the frame, the keyboard isn't asked.
      const isTaken = controlsIntro.handleGamepad(pad, time) || keyboard.handleGamepad(pad, time);
      // Must come last: a press is recognised by comparing with the frame before, and storing this
      // one earlier would hide it.
      devices.setPreviousButtons(pressedButtons(pad));
      return isTaken;
    },
    // Labels are the bare translation keys. The dialog is handed back and the test puts it into
    // the page.
    campaignDialog: () => mountCampaignDialog(document, (key) => key, false),
    /** What has happened since the last time. */
    take: () => calls.splice(0),
    // Unbinds the guards, the dialogs and the zoom guards, for tests that check what stays behind.
    release() {
      guards.release();
      dialogs.release();
      zoomGuards.release();
    },
  };
}

export type DialogsBench = ReturnType<typeof createDialogsBench>;

// The bundle runs as a plain script in the page, so the window is where tests find it.
Object.assign(window, { createDialogsBench });
