import type { GamePorts } from '../../app/ports/game-ports';
import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';
import type { VirtualKeyboardController } from '../virtual-keyboard/virtual-keyboard-types';
import type { ControllerInputState } from './controller-input-state';
import type { GamepadDeviceSession } from './gamepad-device-session';

interface FocusOptions {
  /** Without it, the page's own focus stays where it is. */
  focusDom?: boolean;
}

/** Walks the panels of the editor's level screen; there is one while that screen is open. */
export interface EditorPanelNavigation {
  handle(pad: Gamepad, now: number): boolean;
  isOpen(): boolean;
  isUsable(element: Element | null): boolean;
  setFocus(element: Element, options?: FocusOptions): boolean;
  adjustControl(element: Element, direction: number): boolean;
  /** Hides its highlight: the mouse has taken over. */
  usePointer(): void;
  reset(): void;
}

/** What the level screen mounts when it needs it. */
export interface EditorLevelExtraControllers {
  gamepadPanelNavigation: EditorPanelNavigation | null;
  /** Releases one of them and forgets it. */
  clear(name: string): void;
}

/** Walks the controls of the editor's open dialog. */
export interface EditorGamepadModal {
  handle(pad: Gamepad, now: number): boolean;
  setFocus(element: Element | null, options?: FocusOptions): boolean;
  candidates(root: Element): HTMLElement[];
  move(root: Element, dx: number, dy: number): boolean;
  activate(element: Element): boolean;
  isUsable(element: Element | null): boolean;
  focusedElement(): HTMLElement | null;
  setRoot(root: Element | null): void;
  setFocusedElement(element: Element | null): void;
  clearRoot(root: Element): void;
  clearFocusedWithin(root: Element): boolean;
  reset(): void;
}

export interface EditorGamepadBundleDeps extends Pick<RuntimeEnvironment, 'document'> {
  rows: number;
  inputState: ControllerInputState;
  gamepadDevices: GamepadDeviceSession;
  virtualKeyboard: VirtualKeyboardController;
  /** Records that change with every visit to the editor, read when needed. */
  state: Pick<
    GamePorts,
    | '_editorDocument'
    | '_editorInteractionState'
    | '_editorLevelInteractionViews'
    | '_editorMode'
    | '_editorPanelNavigation'
    | '_editorRecentSession'
    | '_runMode'
  >;
  actions: object;
}

/** What the two navigations above are built from. */
export interface EditorGamepadBundle {
  modal: object;
  panel: object;
}

export interface WebControllerTooltipDeps
  extends Pick<RuntimeEnvironment, 'document' | 'window'>,
    Pick<GamePorts, 'rectToBodyRect'> {
  translate: GamePorts['t'];
  hasNativeFileBrowser(): boolean;
}

/** Says that a file needs the mouse. */
export interface WebControllerTooltip {
  show(origin: Element | null): boolean;
  hide(options?: { immediate?: boolean }): void;
}
