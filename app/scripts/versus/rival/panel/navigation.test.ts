// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest';
import { createVersusGamepadRoutes } from './gamepad-routes';
import { createVersusOpponentInputController } from './input-controller';
import { matchOf } from './panel.fixture';

// Columns: the watched rival, the key event, who is out, the rival watched afterwards, and whether
// the key was handled. E steps forward and Q back, both wrapping round and passing over rivals who
// are out. A repeated key is handled without a step, and one with Ctrl is left alone.
it.each<[string, KeyboardEventInit, string[], string, boolean]>([
  ['a', { key: 'E' }, [], 'b', true],
  ['c', { key: 'e' }, [], 'a', true],
  ['a', { key: 'q' }, [], 'c', true],
  ['b', { key: 'e' }, ['b'], 'a', true],
  ['b', { key: 'q' }, ['b'], 'c', true],
  ['a', { key: 'e' }, ['b', 'c'], 'a', false],
  ['a', { key: 'e' }, ['me'], 'b', true],
  ['a', { key: 'e', repeat: true }, [], 'a', true],
  ['a', { key: 'e', ctrlKey: true }, [], 'a', false],
])('from rival %s, %o with %o out leads to %s', (from, init, out, to, handled) => {
  let watched = from;
  const [consumeKey, playSound] = [vi.fn(), vi.fn()];
  const input = createVersusOpponentInputController({
    invasionLocked: () => false,
    challenge: () => matchOf(['a', 'b', 'c'], out),
    selfId: () => 'me',
    selected: () => watched,
    watch(id) {
      watched = id;
      return true;
    },
    renderAvatars() {},
    pulse() {},
    playSound,
    isVersus: () => true,
    // Puts the player out of the running match in the row that lists "me", where switching must
    // still work.
    isRunning: () => !out.includes('me'),
    isPaused: () => false,
    consumeKey,
    markKeyboard() {},
  });
  // Array elements are evaluated from left to right, so `watched` is read after the key has been
  // handled.
  expect([input.handleKeyboard(new KeyboardEvent('keydown', init)), watched]).toEqual([handled, to]);
  // A handled key is consumed even if it moves nothing, as the repeated one shows; the sound below
  // is tied to an actual change.
  expect(consumeKey).toHaveBeenCalledTimes(Number(handled));
  expect(playSound).toHaveBeenCalledTimes(Number(from !== to));
});

function controller() {
  const state = { down: [] as number[], key: '', repeatAt: 0 };
  const spies = { pauseSelect: vi.fn(), scrollPauseActiveCards: vi.fn(), activateOpponentSwitch: vi.fn() };
  // Serves as both the edge and the pressed check, so a button listed in `down` counts as newly
  // pressed on each call too. The pad itself is ignored, which is why an empty object will do.
  const isDown = (_: Gamepad, index: number) => state.down.includes(index);
  const routes = createVersusGamepadRoutes({
    ...spies,
    pauseMenuOpen: () => true,
    isVersus: () => true,
    buttonEdge: isDown,
    buttonPressed: isDown,
    hidePauseMenu() {},
    activatePauseItem() {},
    setPauseMenuInputMode() {},
    playAdvanceSound() {},
    markGameplayInput() {},
    pauseSelectedIndex: () => 0,
    menuDirKey: () => state.key,
    setMenuDirKey: (key) => Object.assign(state, { key }),
    menuRepeatAt: () => state.repeatAt,
    setMenuRepeatAt: (repeatAt) => Object.assign(state, { repeatAt }),
  });
  return { ...spies, routes, state, pad: {} as Gamepad };
}

it('repeats the d-pad in the side menu, and leaves the frame to the game', () => {
  const { routes, state, pad, pauseSelect, scrollPauseActiveCards } = controller();
  state.down = [13];
  const movesAfter = (now: number) => {
    expect(routes.handleLiveMenu(pad, now)).toBe(false);
    return pauseSelect.mock.calls.length;
  };
  // The first press moves at once, the next move comes after 320 ms and the one after that 165 ms
  // later, at 485. The times just before, 319 and 484, must add nothing.
  expect([0, 319, 320, 484, 485].map(movesAfter)).toEqual([1, 1, 2, 2, 3]);
  state.down = [13, 15];
  // With 15 down as well, the selection count stays at 3, and these three frames together scroll
  // twice.
  expect([490, 810, 1089].map(movesAfter)).toEqual([3, 3, 3]);
  expect(scrollPauseActiveCards.mock.calls).toEqual([[1], [1]]);
});

it('takes the frame for both triggers at once, but switches only for one', () => {
  const { routes, state, pad, activateOpponentSwitch } = controller();
  // Both triggers return true without a switch, none returns false, and 6 alone switches by -1.
  const taken = [[6, 7], [], [6]].map((down) => {
    state.down = down;
    return routes.handleOpponentSwitch(pad);
  });
  expect(taken).toEqual([true, false, true]);
  expect(activateOpponentSwitch.mock.calls).toEqual([[-1]]);
});
