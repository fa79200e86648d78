/*
 * Tables of examples for telling the controller's family, cutting text at button names and
 * printing the names of a family.
 */
import { expect, test } from 'vitest';
import { formatGamepadButtons, gamepadFamily, splitAtButtons } from './gamepad-button-names';

// The desktop's list counts only if each entry is 'playstation', so one 'generic' among them turns
// the answer.
test.each([
  ['DualSense Wireless Controller (STANDARD GAMEPAD Vendor: 054c Product: 0ce6)', [], 'playstation'],
  ['Wireless Controller', [], 'playstation'],
  ['Xbox Wireless Controller (STANDARD GAMEPAD)', [], 'generic'],
  ['Steam Virtual Gamepad', ['playstation'], 'playstation'],
  ['Steam Virtual Gamepad', ['playstation', 'generic'], 'generic'],
  ['', [], 'generic'],
])('%s with %j on the desktop is %s', (id, native, family) => {
  expect(gamepadFamily({ id }, native)).toBe(family);
});

// Ids stand at odd places, so a text that begins with a button begins with an empty piece. Symbols
// come back as letters: ○ gives B.
test.each([
  ['A Open · B Back', ['', 'A', ' Open · ', 'B', ' Back']],
  ['按B返回', ['按', 'B', '返回']],
  ['○ cancels', ['', 'B', ' cancels']],
  ['START or R1', ['', 'START', ' or ', 'R1', '']],
  ['PRESS ANY BUTTON TO CONTINUE', ['PRESS ANY BUTTON TO CONTINUE']],
  ['PULSA PARA AÑADIR', ['PULSA PARA AÑADIR']],
  ['press a or b', ['press a or b']],
])('%s', (text, pieces) => {
  expect(splitAtButtons(text)).toEqual(pieces);
});

test('a PlayStation controller has its own names for four buttons', () => {
  expect(formatGamepadButtons('A B X Y L1 START', 'playstation')).toBe('✕ ○ □ △ L1 START');
  expect(formatGamepadButtons('A B', 'generic')).toBe('A B');
});
