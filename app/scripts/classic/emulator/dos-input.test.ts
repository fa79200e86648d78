// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { PAD_BUTTON } from '../../runtime/gamepad-layout';
import { createDosInput, type DosInput } from './dos-input';
import { dosKeyCode } from './dos-key-codes';

/**
 * Everything that reached DOS, in order: '+263' and '-263' for a key, 'press 0' and 'release 0'
 * for a mouse button.
 */
let sent: string[];
let input: DosInput;
let canvas: HTMLCanvasElement;
/**
 * The callback last given to requestAnimationFrame. It runs when padFrame calls it, so a test
 * decides when the controller is read.
 */
let nextFrame: FrameRequestCallback;

function padFrame(buttons: number[], axes = [0, 0]): void {
  const pad = {
    index: 0,
    connected: true,
    axes,
    buttons: Array.from({ length: 16 }, (_, index) => ({ pressed: buttons.includes(index) })),
  };
  // An empty slot comes before the controller, so the reading code has to get past a null.
  Object.assign(navigator, { getGamepads: () => [null, pad] });
  nextFrame(0);
}
const key = (type: string, code: string, more = {}) =>
  window.dispatchEvent(new KeyboardEvent(type, { code, ...more }));

beforeEach(() => {
  sent = [];
  // The gamepad counts as active only while the document has the focus.
  vi.spyOn(document, 'hasFocus').mockReturnValue(true);
  vi.spyOn(window, 'requestAnimationFrame').mockImplementation((callback) => {
    nextFrame = callback;
    return 0;
  });
  const instance = {
    sendKeyEvent: (number: number, pressed: boolean) => void sent.push(`${pressed ? '+' : '-'}${number}`),
    // Motion isn't logged, so the position sent with each press doesn't show in the expected
    // lists.
    sendMouseMotion() {},
    sendMouseButton: (button: number, pressed: boolean) =>
      void sent.push(`${pressed ? 'press' : 'release'} ${button}`),
  };
  canvas = document.createElement('canvas');
  input = createDosInput(window, canvas, instance, { resume() {} });
});
// Closing takes the listeners off the window, which the tests share; an old input would otherwise
// answer the next test's events.
afterEach(() => input.close());

test('keys have the emulator’s numbers', () => {
  // The letter and the digit give their character codes, F12 gives 289 + 12 = 301, and the last
  // two have no number.
  expect(['KeyA', 'Digit9', 'F12', 'F13', 'NumpadEnter'].map(dosKeyCode)).toEqual([65, 57, 301, null, null]);
});

test('a key that two sources hold goes down once, and up with the last', () => {
  // Shows the controller at rest first, because a button that is down from the first frame on
  // doesn't count, as the next test shows.
  padFrame([]);
  key('keydown', 'ArrowLeft');
  padFrame([PAD_BUTTON.left]);
  // The controller still holds the arrow, so this release sends nothing.
  key('keyup', 'ArrowLeft');
  expect(sent).toEqual(['+263']);
  padFrame([]);
  expect(sent).toEqual(['+263', '-263']);
});

test('the button that opened the cabinet, the ways back and a slight tilt never reach DOS', () => {
  padFrame([PAD_BUTTON.a]);
  padFrame([PAD_BUTTON.a]);
  padFrame([]);
  // A tilt of 0.41 is still too slight; 0.42, further down, is enough.
  padFrame([PAD_BUTTON.b], [0.41, 0]);
  // Left and right cancel each other out, even with the stick pushed to the right.
  padFrame([PAD_BUTTON.left, PAD_BUTTON.right], [1, 0]);
  key('keydown', 'Backspace');
  key('keydown', 'ArrowLeft', { altKey: true });
  expect(sent).toEqual([]);
  padFrame([PAD_BUTTON.a], [0.42, 0]);
  // 262 is the right arrow from the stick, 257 is Enter from the button.
  expect(sent).toEqual(['+262', '+257']);
});

test('a pause lets go of the keys and the mouse, and takes no new keys', () => {
  key('keydown', 'KeyA');
  canvas.dispatchEvent(new PointerEvent('pointerdown'));
  input.setPaused(true);
  key('keydown', 'KeyD');
  input.setPaused(false);
  // A repeat doesn't count as a press, so a key held through the pause stays up until it is
  // pressed anew.
  key('keydown', 'KeyD', { repeat: true });
  expect(sent).toEqual(['+65', 'press 0', '-65', 'release 0']);
});

test('two mouse buttons that were down together are both up after the last', () => {
  canvas.dispatchEvent(new PointerEvent('pointerdown', { button: 0 }));
  // Button 2 had no pointerdown of its own; its release is sent along with that of button 0.
  window.dispatchEvent(new PointerEvent('pointerup', { button: 2 }));
  expect(sent).toEqual(['press 0', 'release 0', 'release 2']);
});

test('a second finger presses anew, and the press lasts as long as either', () => {
  for (const pointerId of [1, 2]) canvas.dispatchEvent(new PointerEvent('pointerdown', { pointerId }));
  window.dispatchEvent(new PointerEvent('pointerup', { pointerId: 1 }));
  // The second finger's press first releases the button, and lifting the first finger adds
  // nothing.
  expect(sent).toEqual(['press 0', 'release 0', 'press 0']);
  window.dispatchEvent(new PointerEvent('pointerup', { pointerId: 2 }));
  expect(sent.slice(3)).toEqual(['release 0']);
});
