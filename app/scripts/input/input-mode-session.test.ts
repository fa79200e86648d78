// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest';
import { createInputModeSession } from './input-mode-session';

it("ends a pointer's drag on the editor's board when a controller takes over, not at each of its presses", () => {
  const endEditorVisualDrag = vi.fn();
  const session = createInputModeSession({
    document,
    performance,
    enqueueMicrotask: queueMicrotask,
    virtualKeyboardActive: () => false,
    suppressFocusOpenUntil: () => 0,
    isVirtualKeyboardTextTarget: () => false,
    openVirtualKeyboard: () => false,
    endEditorVisualDrag,
    jackpotActive: () => false,
    updateJackpotInstruction: () => {},
  });
  const press = () => session.setControlInputMode('gamepad');
  // A session starts in keyboard mode, so this press is a change and ends the drag. The next one
  // finds the controller already in charge.
  press();
  press();
  expect(endEditorVisualDrag).toHaveBeenCalledOnce();
  // Puts the mode back to keyboard, so the third press is a takeover again and makes the second
  // call.
  session.setPointerInputActive();
  press();
  expect(endEditorVisualDrag).toHaveBeenCalledTimes(2);
});
