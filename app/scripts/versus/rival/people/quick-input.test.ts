// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { matchAgainst } from './people.fixture';
import type { VersusQuickMessageInput } from './quick-input';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** "+" presses a key and "-" releases it; Ctrl counts as held. */
const type = (input: VersusQuickMessageInput, strokes: string) =>
  strokes.split(' ').map((stroke) => {
    // The sign is cut off and the rest is the key's code. "+ControlLeft" becomes the code
    // ControlLeft with the key "Control".
    const code = stroke.slice(1);
    const event = new KeyboardEvent('key', {
      code,
      key: code.replace(/^Control.*/, 'Control'),
      ctrlKey: true,
    });
    // The result says whether the input took the key for itself.
    return stroke.startsWith('+') ? input.handleKeyDown(event) : input.handleKeyUp(event);
  });

const padOf = (axes: readonly number[], held: readonly number[]) =>
  ({
    axes,
    buttons: Array.from({ length: 16 }, (_, at) => ({ pressed: held.includes(at) })),
  }) as object as Gamepad;

test.each([
  ['+2 +3', [1]],
  ['+Control +ArrowLeft +ArrowUp -ArrowUp -Control', [3]],
  ['+Control +ArrowUp -ArrowUp -Control', []],
  ['+ControlLeft +ControlRight +ArrowUp -ControlLeft +ArrowDown -ControlRight', [2]],
])('%s sends %j', (strokes, slots) => {
  // Slots count from 0, so key 2 sends slot 1, and key 3 right after it falls into the wait. With
  // two Ctrl keys down, releasing one sends nothing yet; the later arrow counts when the second
  // goes up.
  const { quick, sendMessage } = matchAgainst('a');
  type(quick.input, strokes);
  expect(sendMessage.mock.calls.flat()).toEqual(slots);
  expect(document.querySelector('.is-open')).toBeNull();
});

test('only a message that went out starts the wait', () => {
  const { quick, sendMessage } = matchAgainst('a');
  sendMessage.mockReturnValueOnce(false);
  // Key 3 fails, so key 1 goes out at once and starts the wait. Key 2 comes after 649 ms and is
  // lost; one millisecond later key 4 is sent.
  type(quick.input, '+3 +1');
  vi.advanceTimersByTime(649);
  type(quick.input, '+2');
  vi.advanceTimersByTime(1);
  type(quick.input, '+4');
  expect(sendMessage.mock.calls.flat()).toEqual([2, 0, 3]);
});

test.each(['versus', 'coop'])('an arrow that is still held goes back to the piece in %s', (mode) => {
  const { quick, state, startHeldMove } = matchAgainst('a');
  Object.assign(state.mode, { versus: false, coop: false, [mode]: true });
  type(quick.input, '+Control +ArrowLeft -Control +Control +ArrowDown -Control');
  // The fixture's reversed controls turn left into 1. The move is started once, although the wheel
  // opens and closes twice.
  expect(startHeldMove.mock.calls).toEqual([[1]]);
  expect(state.downHeld).toBe(true);
});

test('the wheel leaves the keys alone in a pause, and speaks the language of the player', () => {
  const { quick, state } = matchAgainst('a');
  state.mode.paused = true;
  expect(type(quick.input, '+Control +ArrowUp +1')).toEqual([false, false, false]);
  state.mode.paused = false;
  type(quick.input, '+Control');
  const texts = [...document.querySelectorAll('.is-open b')].map(({ textContent }) => textContent);
  expect(texts).toEqual(['Hi', 'Bien', '—', 'Bye']);
});

test.each([
  [[0.6, -0.6], [], [0]],
  [[0.3, 0.3], [], []],
  [[0, 0.5], [14], [3]],
  [[0, 1], [14], [2]],
])('R1 with the stick at %j and buttons %j sends %j', (axes, buttons, slots) => {
  // In the second row neither axis reaches the dead zone of 0.42, so nothing is sent. Button 14
  // decides against a stick at 0.5, but not against one at 1.
  const { quick, sendMessage } = matchAgainst('a');
  // Button 5 is held in the first frame and up in the next two. The second frame still belongs to
  // the wheel, which closes in it; the third is free again.
  const frames = [[5, ...buttons], [], []].map((held) => quick.input.handleGamepad(padOf(axes, held)));
  expect(frames).toEqual([true, true, false]);
  expect(sendMessage.mock.calls.flat()).toEqual(slots);
});
