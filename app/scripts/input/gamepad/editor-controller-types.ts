import type { GamePorts } from '../../app/ports/game-ports';
import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';

interface FocusOptions {
  /** Without it, the page's own focus stays where it is. */
  focusDom?: boolean;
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
