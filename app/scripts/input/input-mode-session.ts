import { HIDDEN_POINTER_CLASS, isPointerHidden } from '../runtime/hidden-pointer';
import type { BodyPoint } from '../runtime/logical-viewport';
import type { RuntimeEnvironment } from '../runtime/runtime-environment-types';
import { isLevelScreenShown } from '../runtime/start-screen';

export interface InputModeSessionDeps
  extends Pick<RuntimeEnvironment, 'document' | 'performance' | 'enqueueMicrotask'> {
  virtualKeyboardActive(): boolean;
  /** Until then, a focused text field doesn't open the on-screen keyboard. */
  suppressFocusOpenUntil(): number;
  isVirtualKeyboardTextTarget(element: Element | null): boolean;
  openVirtualKeyboard(element: Element): unknown;
  endEditorVisualDrag(): void;
  jackpotActive(): boolean;
  updateJackpotInstruction(): void;
}

/** Which device plays: the page's hints and the pointer follow it. */
export interface InputModeSession {
  source(): 'keyboard' | 'gamepad' | 'mouse';
  setCursorHidden(hidden: boolean): void;
  setControlInputMode(mode: string, options?: { pointer?: boolean }): void;
  setPointerInputActive(): void;
  /** Its controller is gone. Until the player takes up another device, he is expected back with it. */
  hideControllerHints(): void;
  rememberPointer(event: PointerEvent): void;
  handlePointerMove(event: PointerEvent): void;
}

/** How far the mouse has to move before its pointer is back, in pixels, and how long after it was hidden. */
const POINTER_RETURN_DISTANCE_PX = 12;
const POINTER_RETURN_DELAY_MS = 500;

const CONTROLLER_CLASS = 'gamepad-active';

function togglePointer({ documentElement, body }: Document, hidden: boolean): void {
  for (const { classList, style } of [documentElement, body]) {
    classList.toggle(HIDDEN_POINTER_CLASS, hidden);
    style.cursor = hidden ? 'none' : '';
  }
}

/** The editor needs the pointer, unless a controller works it. */
export function showEditorPointerForKeyboard(document: Document): void {
  if (!document.body.classList.contains(CONTROLLER_CLASS)) togglePointer(document, false);
}

export function createInputModeSession(deps: InputModeSessionDeps): InputModeSession {
  const { document, performance } = deps;
  let mode: 'keyboard' | 'gamepad' = 'keyboard';
  let source: ReturnType<InputModeSession['source']> = 'keyboard';
  let hiddenAt = 0;
  let pointer: BodyPoint | null = null;

  function setCursorHidden(wanted: boolean): void {
    const hidden = wanted && (mode === 'gamepad' || !isLevelScreenShown(document));
    togglePointer(document, hidden);
    if (!hidden) return;
    hiddenAt = performance.now();
    pointer = null;
  }

  /** A field marked "confirm" gets the keyboard only when the player asks for it. */
  const needsVirtualKeyboard = (field: Element): boolean =>
    mode === 'gamepad' &&
    !deps.virtualKeyboardActive() &&
    field.getAttribute('data-gamepad-keyboard') !== 'confirm' &&
    performance.now() >= deps.suppressFocusOpenUntil() &&
    deps.isVirtualKeyboardTextTarget(field);

  function openKeyboardForFocusedField(): void {
    const field = document.activeElement;
    if (!field || !needsVirtualKeyboard(field)) return;
    deps.enqueueMicrotask(() => {
      if (document.activeElement === field && field.isConnected && needsVirtualKeyboard(field)) {
        deps.openVirtualKeyboard(field);
      }
    });
  }

  function setControlInputMode(next: string, { pointer: byPointer = false } = {}): void {
    const before = mode;
    mode = next === 'gamepad' ? 'gamepad' : 'keyboard';
    source = mode === 'keyboard' && byPointer ? 'mouse' : mode;
    document.body.classList.toggle(CONTROLLER_CLASS, mode === 'gamepad');
    setCursorHidden(!byPointer);
    if (mode === 'gamepad') {
      // Every press comes here: only the first takes a drag from the pointer, the others leave the cursor's marks alone.
      if (before !== 'gamepad') deps.endEditorVisualDrag();
      openKeyboardForFocusedField();
    }
    if (deps.jackpotActive()) deps.updateJackpotInstruction();
  }

  const setPointerInputActive = (): void => setControlInputMode('keyboard', { pointer: true });

  function rememberPointer({ clientX, clientY }: PointerEvent): void {
    pointer = { x: clientX || 0, y: clientY || 0 };
  }

  /** Whether the pointer is hidden and a move from here to there leaves it so. */
  function staysHidden(event: PointerEvent): boolean {
    if (!isPointerHidden(document)) return false;
    if (!pointer) {
      rememberPointer(event);
      return true;
    }
    return (
      // Measured from where it was hidden: a slow drift adds up.
      Math.hypot(event.clientX - pointer.x, event.clientY - pointer.y) < POINTER_RETURN_DISTANCE_PX ||
      performance.now() - hiddenAt < POINTER_RETURN_DELAY_MS
    );
  }

  return {
    source: () => source,
    setCursorHidden,
    setControlInputMode,
    setPointerInputActive,
    hideControllerHints: () => document.body.classList.remove(CONTROLLER_CLASS),
    rememberPointer,
    handlePointerMove(event) {
      if (event.pointerType && event.pointerType !== 'mouse') return;
      if (Number.isFinite(event.clientX) && Number.isFinite(event.clientY)) {
        if (staysHidden(event)) return;
        rememberPointer(event);
      }
      setPointerInputActive();
    },
  };
}
