/*
 * Plays through the loss and return of controllers with the real input state, device session,
 * disconnect controller and presence runtime wired together. Only the edges are faked: the
 * controllers, the window, the desktop bridge, the interval and the screens. Most callbacks write
 * a word into one shared list, which `take` returns and empties, so an expectation covers what has
 * happened since the last `take`. Browser events, desktop reports and interval checks are sent by
 * hand, so no test waits for a clock.
 */
import { describe, expect, test } from 'vitest';
import type { RuntimeWindow } from '../../runtime/runtime-environment-types';
import { createControllerInputState } from './controller-input-state';
import { createControllerPresenceRuntime } from './controller-presence-runtime';
import { fakeGamepad } from './gamepad.fixture';
import { createGamepadDeviceSession } from './gamepad-device-session';
import { createGamepadDisconnectController } from './gamepad-disconnect';
import type { NativeGamepadPresence } from './gamepad-presence-session';

/** A game that three controllers can play, with the page and the desktop that report them. */
function setup({ versus = false, desktop = true } = {}) {
  const controllers = [0, 1, 2].map((index) => fakeGamepad({ index }));
  // The fakes start out connected. Unplugged, they keep their places in the list but are passed
  // over until a test plugs them in.
  for (const { unplug } of controllers) unplug();
  const calls: string[] = [];
  const note = (name: string) => () => void calls.push(name);
  const runMode = { running: true, paused: false, demo: false };
  const inputState = createControllerInputState();
  // Without this the controller would not be expected, and its loss would not count as one.
  inputState.markPlaying();
  const devices = createGamepadDeviceSession({
    navigator: { getGamepads: () => controllers.map(({ pad }) => pad) },
    deadZone: 0.42,
  });
  const setGamepadActive = (active: boolean) => {
    inputState.connected = active;
  };
  // The real controller for losses, so that the tests cover how it and the presence runtime change
  // the same state.
  const loss = createGamepadDisconnectController({
    inputState,
    devices,
    firstConnected: devices.firstConnected,
    setGamepadActive,
    hideDisconnectDialog: note('back again'),
    quickMessageSource: () => 'gamepad',
    closeQuickMessageWheel: note('wheel closes'),
    opponentItemsViewSource: () => 'keyboard',
    closeOpponentItemsView: note('items close'),
    isPlayingWithGamepad: () => runMode.running,
    isGamepadExpected: () => inputState.gameplayInUse,
    resetNavigationRepeat() {},
    handleHorizontal: () => {},
    handleDrop: () => {},
    versusMode: () => versus,
    showPauseMenu({ gamepadDisconnected }) {
      // Stops the game as the real menu would, so that later steps find it no longer running.
      runMode.running = false;
      calls.push(gamepadDisconnected ? 'pause: lost' : 'pause');
    },
  });

  const window = new EventTarget() as RuntimeWindow;
  // Every id finds this one element. Hidden, it means that the game is shown; a test that empties
  // `display` brings the menu up.
  const menu = { style: { display: 'none' } };
  const document = Object.assign(new EventTarget(), { getElementById: () => menu }) as unknown as Document;
  // Both do nothing until the runtime subscribes to the desktop and asks it, which puts the real
  // callbacks in their place.
  let reportNative = (_: NativeGamepadPresence): void => {};
  let answerQuery = (_: NativeGamepadPresence): void => {};
  if (desktop) {
    Object.assign(window, {
      QuorravelDesktop: {
        onNativeGamepadPresence(callback: typeof reportNative) {
          reportNative = callback;
          return note('unsubscribed');
        },
        getNativeGamepadPresence: () =>
          new Promise<NativeGamepadPresence>((resolve) => {
            // The question stays open until a test answers it, so that an answer can come after
            // the release.
            answerQuery = resolve;
          }),
      },
    });
  }
  // Null when no interval runs, which is what `isChecking` tells.
  let check: (() => void) | null = null;
  const presence = createControllerPresenceRuntime({
    window,
    document,
    performance: { now: () => 0 },
    startInterval(callback) {
      check = callback;
      return 1;
    },
    cancelInterval() {
      check = null;
    },
    intervalMs: 100,
    inputState,
    runMode,
    devices,
    firstConnectedGamepad: devices.firstConnected,
    activeOrFirstGamepad: devices.activeOrFirst,
    setGamepadActive,
    hideDisconnectDialog: note('back again'),
    handleDisconnected: loss.handle,
    showPauseMenu: note('pause'),
    setControlInputMode: note('keys'),
    rememberPointer() {},
    setPointerInputActive: note('mouse'),
    handlePointerMove() {},
    onNativePresence() {},
  });
  // The fake changes before its event is sent, so the handlers already find the new state in the
  // browser's list.
  const report = (type: string, pad: number) =>
    window.dispatchEvent(Object.assign(new Event(type), { gamepad: controllers[pad].pad }));

  return {
    presence,
    loss,
    devices,
    inputState,
    runMode,
    menu,
    plugIn(pad: number) {
      controllers[pad].plugIn();
      report('gamepadconnected', pad);
    },
    unplug(pad: number) {
      controllers[pad].unplug();
      report('gamepaddisconnected', pad);
    },
    /** Gone without a word. */
    vanish: (pad: number) => controllers[pad].unplug(),
    check: () => check?.(),
    isChecking: () => check !== null,
    native: (connected: boolean) => reportNative({ connected, controllerTypes: [] }),
    answerQuery: (connected: boolean) => answerQuery({ connected }),
    send: (type: string, details: object) =>
      void document.dispatchEvent(Object.assign(new Event(type), details)),
    // Empties the list as it returns it.
    take: () => calls.splice(0),
  };
}

describe('a lost controller', () => {
  test('pauses the game behind its dialog, which the same controller ends', () => {
    const game = setup();
    game.plugIn(0);
    game.take();
    game.unplug(0);
    expect(game.take()).toEqual(['wheel closes', 'pause: lost']);
    expect(game.inputState.connected).toBe(false);
    expect(game.devices.activeIndex()).toBeNull();
    game.plugIn(0);
    expect(game.take()).toEqual(['back again']);
    // The return ends the dialog but not the pause.
    expect(game.runMode.running).toBe(false);
  });

  test('hands over to another one', () => {
    const game = setup();
    game.plugIn(0);
    game.plugIn(1);
    game.devices.setActiveIndex(0);
    game.take();
    game.unplug(0);
    // No pause here: slot 1 is still connected and becomes the active one.
    expect(game.take()).toEqual(['back again']);
    expect(game.devices.activeIndex()).toBe(1);
  });

  test('that did not play leaves the game to the one that does', () => {
    const game = setup();
    for (const pad of [0, 1, 2]) game.plugIn(pad);
    game.devices.setActiveIndex(1);
    game.unplug(2);
    expect(game.devices.activeIndex()).toBe(1);
  });

  test('that comes back plays on, unless the other one has played meanwhile, and takes the menu', () => {
    const game = setup();
    game.plugIn(0);
    game.plugIn(1);
    game.unplug(0);
    game.plugIn(0);
    expect(game.devices.activeIndex()).toBe(0);
    game.unplug(0);
    // The second controller has now played, which clears `replacedIndex`. When slot 0 returns, it
    // is just another arrival and slot 1 stays active.
    game.inputState.markPlaying();
    game.plugIn(0);
    expect(game.devices.activeIndex()).toBe(1);
    game.unplug(1);
    game.plugIn(1);
    expect(game.devices.activeIndex()).toBe(1);
    // In the menu nobody holds the game, so the first connected controller in the list becomes
    // active, here slot 0.
    game.menu.style.display = '';
    game.plugIn(0);
    expect(game.devices.activeIndex()).toBe(0);
  });

  test('does not stop a match', () => {
    const game = setup({ versus: true });
    game.plugIn(0);
    game.take();
    game.unplug(0);
    expect(game.take()).toEqual(['wheel closes']);
  });

  test('is still missed when the game goes on, unless the player has found something to play with', () => {
    const game = setup();
    const losePad = () => {
      game.plugIn(0);
      game.unplug(0);
    };
    game.runMode.running = false;
    losePad();
    expect(game.take()).not.toContain('pause: lost');
    // A loss while the game stood still causes no pause at once. It is kept and told one time, so
    // the second question gets false.
    expect([game.loss.takeMissed(), game.loss.takeMissed()]).toEqual([true, false]);
    losePad();
    game.plugIn(0);
    expect(game.loss.takeMissed()).toBe(false);
    losePad();
    // The player has moved on to another device, so no controller is expected and none is missed.
    game.inputState.gameplayInUse = false;
    expect(game.loss.takeMissed()).toBe(false);
  });

  test('is noticed without a word from the browser, and without a frame', () => {
    const game = setup();
    game.plugIn(0);
    game.take();
    game.check();
    expect(game.take()).toEqual([]);
    // Only the list changes and no event is sent, so the check alone can find the loss.
    game.vanish(0);
    game.check();
    expect(game.take()).toContain('pause: lost');
    // The loss has set `connected` to false, so a further check does not report it again.
    game.check();
    expect(game.take()).toEqual([]);
  });

  test('is lost when the desktop says so, whatever the browser lists', () => {
    const game = setup();
    game.plugIn(0);
    game.take();
    // Slot 0 is still connected in the browser's list, yet the desktop's word is enough.
    game.native(false);
    expect(game.take()).toContain('pause: lost');
  });
});

test('a controller that the browser does not list yet is not lost', () => {
  const game = setup();
  // The desktop alone reports it; all three browser slots are still unplugged.
  game.native(true);
  expect(game.inputState.connected).toBe(true);
  game.check();
  expect(game.take()).not.toContain('pause: lost');
  expect(game.runMode.running).toBe(true);
});

test("Steam's shortcut pauses once, and every real key ends the controller's turn", () => {
  const game = setup();
  const tab = { key: 'Tab', shiftKey: true };
  game.send('keydown', tab);
  game.send('keydown', { ...tab, repeat: true });
  // The first press gives 'pause' and 'keys', the repeated one only 'keys'. `showPauseMenu` leaves
  // `runMode` running here, so it is the `repeat` flag that prevents a second pause.
  expect(game.take()).toEqual(['pause', 'keys', 'keys']);
  // A key event that carries this mark comes from the controller and does not switch to the
  // keyboard.
  game.send('keydown', { key: 'Enter', _qvGamepadSynthetic: true });
  expect(game.take()).toEqual([]);
});

test('only the mouse takes over from a controller', () => {
  const game = setup();
  for (const pointerType of ['touch', 'pen', 'mouse', '']) game.send('pointerdown', { pointerType });
  // The two entries come from 'mouse' and from the empty type, which is treated as a mouse.
  expect(game.take()).toEqual(['mouse', 'mouse']);
});

test('after the release nothing is heard any more, late answers included', async () => {
  const game = setup();
  game.presence.release();
  expect(game.take()).toEqual(['unsubscribed']);
  expect([game.presence.active, game.isChecking()]).toEqual([false, false]);
  game.plugIn(0);
  game.send('keydown', { key: 'a' });
  // The question was asked before the release and is answered only now.
  game.answerQuery(true);
  // Promise callbacks run in later microtasks. Two turns give a late answer the time to do harm,
  // if it could.
  await Promise.resolve();
  await Promise.resolve();
  expect(game.take()).toEqual([]);
  expect(game.inputState.connected).toBe(false);
});
