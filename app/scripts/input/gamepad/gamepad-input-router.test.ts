/*
 * Drives the input router frame by frame with a fake controller and checks who gets each frame and
 * what reaches the falling piece. The device session is the real one, so presses, edges and dead
 * zones come from it, while a proxy answers for the other dependencies. It sorts them into
 * questions, noted in one list, and commands, noted in another that each frame hands back. Tests
 * change the answers between frames to open and close dialogs. The last table leaves the router
 * out and checks Start and B on the global button handler directly.
 */
import { describe, expect, test } from 'vitest';
import { fakeGamepad } from './gamepad.fixture';
import { createGamepadDeviceSession } from './gamepad-device-session';
import { createGamepadGlobalButtonPorts, handleGamepadGlobalButtons } from './gamepad-global-buttons';
import { createGamepadInputRouter, type GamepadInputRouterDeps } from './gamepad-input-router';

type Name = keyof GamepadInputRouterDeps;

/** Asked on every frame, whoever takes it: not worth noting. */
const QUIET = /^(syncButtonGlyphs|setActiveGamepadIndex|setControlInputMode|opponentItemsViewSource)$/;
/** Called on every frame with nothing held. */
const AT_REST = new Set([
  'handleHorizontal 0',
  'handleDrop false',
  'handleBrake false',
  'handleItemStick 0 0',
]);

/** A running game with one controller. `answers` holds what the others say when asked. */
function setup(answers: Partial<Record<Name, unknown>> = {}) {
  const controller = fakeGamepad();
  const devices = createGamepadDeviceSession({
    navigator: { getGamepads: () => [controller.pad] },
    deadZone: 0.42,
  });
  const asked: string[] = [];
  const done: string[] = [];
  const state: Partial<Record<Name, unknown>> = {
    running: true,
    gamepadConnected: true,
    gameplayControlsActive: true,
    canRotateCurrentBlock: true,
    ...answers,
  };
  // These win over `answers`, because the proxy looks here first: a test can't replace a device
  // method through setup.
  const own: Partial<GamepadInputRouterDeps> = {
    ...devices,
    disconnectCheckMs: 100,
    itemDeadZone: 0.55,
    activeOrFirstGamepad: devices.activeOrFirst,
  };
  const deps = new Proxy({} as GamepadInputRouterDeps, {
    // Any dependency that isn't listed above becomes a function here, so a new one in the router
    // needs no entry unless its name is sorted wrongly.
    get(_, name: Name) {
      if (name in own) return own[name];
      return (...values: unknown[]) => {
        if (name in state) {
          asked.push(name);
          return state[name];
        }
        // Sorted by name alone. The handlers in the lookahead are commands despite their prefix,
        // and what matches is answered with false, so that nobody takes the frame unless a test
        // says so.
        const isQuestion =
          /^(handle(?!Horizontal|Drop|Brake|ItemStick|Disconnected)|is|has|gameplayInUse|paused)|(Open|Active)$/;
        if (isQuestion.test(name)) {
          asked.push(name);
          return false;
        }
        // Controllers are dropped from the note, and so is the time that comes last for the
        // direction and the item stick. Other times stay: a loss is noted as 'handleDisconnected
        // 116'.
        const numbers = values.filter((value) => typeof value !== 'object');
        const call = [name, ...(/Horizontal|ItemStick/.test(name) ? numbers.slice(0, -1) : numbers)].join(
          ' ',
        );
        if (!QUIET.test(name) && !AT_REST.has(call)) done.push(call);
      };
    },
  });
  const router = createGamepadInputRouter(deps);
  let now = 0;
  return {
    ...controller,
    state,
    router,
    devices,
    /** What the next frame does. */
    frame(ms = 16) {
      now += ms;
      // Emptied in place, because tests hold on to this same array.
      asked.length = 0;
      router.update(now);
      return done.splice(0);
    },
    /** Who was asked in the last frame. */
    asked,
  };
}

/**
 * Has to follow the order in which the router asks. handleOpponentItems isn't in it, since its
 * answer doesn't end the frame.
 */
const PRIORITY = [
  'handleAudioDebug',
  'disconnectDialogOpen',
  'handleInfernoIntro',
  'handleControlsIntro',
  'handleChallenge',
  'handleVersusMenu',
  'versusPauseMenuOpen',
  'handleOpponentSwitch',
  'handleVirtualKeyboard',
  'creatorHintActive',
  'handleEditorRecent',
  'handleJackpot',
  'handleEditor',
  'classicGamepadActive',
  'handleGlobalButtons',
  'handleHeaderFilters',
  'handleInventory',
  'handleRankings',
  'handleSettings',
  'handleKeyboardScreen',
  'handleVersusQuickMessages',
] as const satisfies readonly Name[];

test.each(PRIORITY.map((owner, place) => ({ owner, later: PRIORITY.slice(place + 1) })))(
  '$owner keeps the frame from everyone after it, and from the piece',
  ({ owner, later }) => {
    const { press, frame, asked, state, devices, pad } = setup({ [owner]: true });
    press('a');
    expect(frame()).not.toContain('hardDrop');
    expect(asked).toContain(owner);
    // The router stops at the first yes, so nobody further down the list may even be asked.
    expect(asked.filter((name) => (later as readonly string[]).includes(name))).toEqual([]);
    // The same press means nothing to the next owner.
    expect(devices.buttonEdge(pad, 0)).toBe(false);
    // A is still down, but the owner's frame stored it as a previous button. Without that, the
    // drop would come as soon as the owner steps aside.
    state[owner] = false;
    expect(frame()).not.toContain('hardDrop');
  },
);

describe('the piece', () => {
  // Values to lean are left x, left y, right x and right y. 0.42 is exactly the dead zone and
  // already counts; the item stick needs 0.55. In the last row the item is chosen before it is
  // used.
  test.each<{ hold: Parameters<ReturnType<typeof fakeGamepad>['press']>; lean?: number[]; does: string[] }>([
    { hold: ['left'], does: ['handleHorizontal -1'] },
    { hold: [], lean: [0.42], does: ['handleHorizontal 1'] },
    { hold: ['down'], does: ['handleDrop true'] },
    { hold: ['up'], does: ['rotateCurrentBlockClockwise'] },
    { hold: ['y'], does: ['rotateCurrentBlockClockwise'] },
    { hold: ['a'], does: ['hardDrop'] },
    { hold: ['x'], lean: [0, 0, 0, 0.6], does: ['handleItemStick 0 1', 'useSelectedItem'] },
  ])('$hold $lean: $does', ({ hold, lean = [], does }) => {
    const game = setup();
    game.press(...hold);
    game.lean(...lean);
    // The whole list is compared, so a row also proves that nothing else happened; calls at rest
    // are left out by setup.
    expect(game.frame()).toEqual(['markGameplayInput', ...does]);
  });

  test('brakes with B in co-op, and only while it is held there', () => {
    const { press, frame, state } = setup({ isCoop: true });
    press('b');
    expect(frame()).toContain('handleBrake true');
    state.handleControlsIntro = true;
    // B is still down. The brake is let go at the start of every update, before anyone is asked,
    // and that call counts as at rest.
    expect(frame()).toEqual([]);
    state.handleControlsIntro = false;
    state.isCoop = false;
    expect(frame()).toEqual([]);
  });

  test('is not turned by a direction that was held into a dialog', () => {
    const { press, frame, state } = setup({ handleControlsIntro: true });
    // The router follows up even while a dialog takes the frame, so afterwards it counts as held
    // and not as newly pressed.
    press('up');
    frame();
    state.handleControlsIntro = false;
    expect(frame()).toEqual([]);
    press();
    frame();
    press('up');
    expect(frame()).toContain('rotateCurrentBlockClockwise');
  });

  test('is not steered by the direction that was the last answer to the boss until it is let go', () => {
    const { press, frame, state } = setup({ handleInfernoIntro: true });
    press('right');
    frame();
    // Only buttons that are new in a frame count as the answer, so left replaces right as the last
    // one. Right may steer at once, while left stays blocked although it is read first.
    press('right', 'left');
    frame();
    state.handleInfernoIntro = false;
    expect(frame()).toContain('handleHorizontal 1');
    press('left');
    // Left has been down all along, so it still steers nothing. Only a frame without it lifts the
    // block.
    expect(frame()).toEqual([]);
    press();
    frame();
    press('left');
    expect(frame()).toContain('handleHorizontal -1');
  });

  test.each(['paused', 'handleVersusMenu', 'handleControlsIntro'])(
    'is not dropped by an A that was pressed twice on the way back to it: %s',
    (menu) => {
      const { press, frame, state } = setup({ [menu]: true, gameplayControlsActive: false });
      press('a');
      frame();
      Object.assign(state, { [menu]: false, gameplayControlsActive: true });
      // Two frames: one with A let go, which is needed for a new edge, and 16 ms later one with A
      // down.
      const pressAgain = (afterMs: number) => {
        press();
        frame(afterMs);
        press('a');
        return frame();
      };
      // The menu was answered at 16 and this press comes at 132, 116 ms later, which is within the
      // double press time. The next comes at 348, 332 ms after the answer: a press that was held
      // back doesn't start the wait anew.
      expect(pressAgain(100)).toEqual([]);
      expect(pressAgain(200)).toContain('hardDrop');
    },
  );

  test('is still steered by the left stick while the side menu has the buttons', () => {
    const { press, lean, frame } = setup({ versusPauseMenuOpen: true });
    press('a', 'left');
    lean(1, -1);
    // A and left on the pad belong to the menu, so the piece goes right with the stick and isn't
    // dropped. The stick held up turns it once, hence no turn in the second frame.
    expect(frame()).toEqual(['markGameplayInput', 'handleHorizontal 1', 'rotateCurrentBlockClockwise']);
    expect(frame()).toEqual(['markGameplayInput', 'handleHorizontal 1']);
  });
});

test('a lost controller is reported at most every 100 ms', () => {
  const { unplug, frame } = setup();
  frame();
  unplug();
  expect(frame(50)).toEqual([]);
  // The frame at 16 still saw the controller and set the next check to 116. So 66 is too early,
  // 116 reports, and the one after that is due at 216.
  expect(frame(50)).toEqual(['handleDisconnected 116']);
  expect(frame(50)).toEqual([]);
  expect(frame(50)).toEqual(['handleDisconnected 216']);
});

test("any button that wasn't down before goes on from the creator's hint", () => {
  const { press, frame, state } = setup({ handleControlsIntro: true });
  press('a');
  frame();
  state.handleControlsIntro = false;
  state.creatorHintActive = true;
  // A was held into the hint from the dialog before it. The hint keeps the frame but waits for a
  // button that is new, here l1.
  expect(frame()).toEqual([]);
  press('a', 'l1');
  expect(frame()).toEqual(['continueCreatorHint']);
});

// A demo runs but can't be paused, so Start means Enter there. B is left to the game while it
// runs.
test.each<{ mode: object; press: 'start' | 'b'; does: string[] }>([
  { mode: { running: true }, press: 'start', does: ['show'] },
  { mode: { paused: true }, press: 'start', does: ['hide'] },
  { mode: {}, press: 'start', does: ['Enter'] },
  { mode: { running: true, demo: true }, press: 'start', does: ['Enter'] },
  { mode: {}, press: 'b', does: ['Escape'] },
  { mode: { running: true }, press: 'b', does: [] },
])('$press with $mode: $does', ({ mode, press, does }) => {
  const { pad, ...controller } = fakeGamepad();
  const runMode = { running: false, paused: false, demo: false, ...mode };
  // No controller list is needed, since the controller is handed over directly.
  const { buttonEdge } = createGamepadDeviceSession({ navigator: {}, deadZone: 0.42 });
  const calls: string[] = [];
  const ports = createGamepadGlobalButtonPorts({
    state: { runMode, levelCompletion: { waitingForSpace: false } },
    actions: {
      gameplayControlsActive: () => runMode.running,
      buttonEdge,
      showPauseMenu: () => void calls.push('show'),
      hidePauseMenu: () => void calls.push('hide'),
      dispatchKey: (key) => void calls.push(key),
    },
  });
  controller.press(press);
  // The handler reports a press as taken exactly when it did something, so B during play must give
  // false and stay free for others.
  expect(handleGamepadGlobalButtons(pad, ports)).toBe(does.length > 0);
  expect(calls).toEqual(does);
});
