import type { ButtonTest, PadDirection } from '../../runtime/gamepad-layout';
import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';
import type { MenuRepeat } from '../gamepad/screen-gamepad-navigation';

export interface VirtualKeyboardDeps
  extends Pick<RuntimeEnvironment, 'document' | 'window' | 'requestFrame'> {
  getLanguage(): string;
  getControlInputSource(): 'keyboard' | 'gamepad' | 'mouse';
  setControlInputMode(mode: 'gamepad'): void;
  gamepadButtonEdge: ButtonTest;
  gamepadPrimaryAxis(pad: Gamepad): PadDirection;
  playMoveSound(): void;
  /** The focus of the editor's dialogs, which the page's own focus need not follow. */
  setEditorGamepadFocus(element: Element, options: { focusDom: boolean }): void;
  getGamepadRepeatState(): MenuRepeat;
  setGamepadRepeatState(repeat: MenuRepeat): void;
}

export interface VirtualKeyboardState {
  active: boolean;
  /** The field that is edited. */
  target: HTMLElement | null;
  originalValue: string;
  value: string;
  /** The caret's place in the value. */
  cursor: number;
  /** Where the selection begins that ends at the caret; the caret's own place without one. */
  anchor: number;
  /** The selected key. */
  row: number;
  col: number;
  /** The next letter is a capital. */
  shift: boolean;
  symbols: boolean;
}

/** Lets a controller type. */
export interface VirtualKeyboardController {
  readonly state: VirtualKeyboardState;
  /** Until then, a focused text field doesn't open the keyboard. Milliseconds. */
  getSuppressFocusOpenUntil(): number;
  resetSuppressFocusOpen(): void;
  isTextTarget(element: Element | null): boolean;
  /** True when it opened. */
  open(target: Element): boolean;
  close(options?: { accept?: boolean }): void;
  /** True while it is open. */
  handleGamepad(pad: Gamepad, now: number): boolean;
  release(): void;
}
