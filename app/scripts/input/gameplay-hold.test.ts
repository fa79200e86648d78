/*
 * Tests the hold runtime together with a keyboard hold session that listens on a bare EventTarget
 * instead of a real window. `setup` feeds the session's `latest` and `control` into the runtime,
 * and most stubs note their call as a word in one list. `take` empties that list, so an
 * expectation sees only what happened since the take before it. Tests change `runMode`,
 * `gameBoard` and the motion objects in place, because the runtime holds the same objects.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { FallingPiece, MoveDirection } from '../game/piece/types';
import { createGameplayHoldRuntime, type GameplayHoldOptions } from './gameplay-hold-runtime';
import { createGameplayKeyboardHoldSession } from './gameplay-keyboard-holds';

// Comes before any `setup`, so that the repeat intervals run on the fake clock and
// `advanceTimersByTime` can drive them.
beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

/**
 * The options are spread last and replace a default stub. The objects returned are still the
 * defaults, so a test that passes its own `gameBoard` or `runMode` must keep its own reference to
 * it.
 */
function setup(options: Partial<GameplayHoldOptions> = {}) {
  const window = new EventTarget();
  const holds = createGameplayKeyboardHoldSession({ window: window as unknown as Window });
  holds.bind();
  const calls: string[] = [];
  const runMode = { running: true, paused: false, adminBot: false, demo: false };
  // Only the two flags that the tests look at. `iceSlide` is left undefined, which `syncFastDrop`
  // takes as no slide.
  const gameBoard = { current: { fastDrop: false, forceDrop: false } as FallingPiece };
  const horizontalMotion = {
    heldBlockedMoveDir: 1 as MoveDirection,
    pushBlockedTiltHeldDir: 1 as MoveDirection,
  };
  const gamepadGameplay = { moveDir: 0 as MoveDirection, reset: () => void calls.push('gamepad reset') };
  const hold = createGameplayHoldRuntime({
    // Node's timers are objects that convert to a numeric id; `clearInterval` accepts that id, so
    // the handle can be kept as a number.
    startInterval: (callback, ms) => Number(setInterval(callback, ms)),
    cancelInterval: (handle) => clearInterval(Number(handle)),
    repeatMs: 120,
    runMode,
    gameBoard,
    horizontalMotion,
    gamepadGameplay,
    invasionState: { outbound: null },
    earthquakeSession: { state: null },
    bombEarthquakeQueue: { state: () => null },
    // The flag tells a repeat from a single step: 'left again' comes from the interval, 'left'
    // from restoring a key.
    moveLeft: (fromBuffer) => void calls.push(fromBuffer ? 'left again' : 'left'),
    moveRight: (fromBuffer) => void calls.push(fromBuffer ? 'right again' : 'right'),
    stopClickMove() {},
    latestPhysicalHold: holds.latest,
    choosesMessage: holds.control,
    horizontalDirection: (direction) => direction,
    setPortalSlideDir() {},
    startFastDrop: () => void calls.push('fast'),
    markKeyboardInput() {},
    sendInvasionControl: (action) => void calls.push(action),
    clearBufferedMove: () => void calls.push('buffer cleared'),
    pointerDrops: () => false,
    ...options,
  });
  return {
    hold,
    holds,
    runMode,
    gameBoard,
    horizontalMotion,
    gamepadGameplay,
    take: () => calls.splice(0),
    // A plain Event has no key fields, so they are assigned onto it. `details` comes last and can
    // replace the empty `code` or add a modifier or the synthetic mark.
    key(type: 'down' | 'up', key: string, details: object = {}) {
      window.dispatchEvent(Object.assign(new Event(`key${type}`), { key, code: '', ...details }));
    },
  };
}

test('a held direction repeats every 120 ms, and waits out an interruption', () => {
  const { hold, runMode, take } = setup();
  hold.startMove(-1);
  vi.advanceTimersByTime(119);
  expect(take()).toEqual([]);
  // 119 + 121 = 240 ms since the start, so the ticks at 120 and 240 have both fired.
  vi.advanceTimersByTime(121);
  expect(take()).toEqual(['left again', 'left again']);
  // The interval isn't stopped by the interruption; its ticks at 360 and 480 ms just move nothing.
  // That is why one more step comes exactly 120 ms after running resumes, at 600.
  runMode.running = false;
  vi.advanceTimersByTime(240);
  expect(take()).toEqual([]);
  runMode.running = true;
  vi.advanceTimersByTime(120);
  expect(take()).toEqual(['left again']);
  hold.stopMove();
  vi.advanceTimersByTime(500);
  expect(take()).toEqual([]);
  expect(vi.getTimerCount()).toBe(0);
});

test('the last direction pressed wins, and the one before it comes back', () => {
  const { hold, key, take } = setup();
  key('down', 'a', { code: 'KeyA' });
  key('down', 'ArrowRight');
  // The automatic repeat of a key that is already down mustn't make it the latest press, or the
  // restore below would go left instead of right.
  key('down', 'a', { code: 'KeyA', repeat: true });
  hold.restorePhysical();
  key('up', 'ArrowRight');
  hold.restorePhysical();
  expect(take()).toEqual(['right', 'left']);
  // The hold is still there, so the answer is true, but left is already repeating and no extra
  // step is made.
  expect(hold.restorePhysical()).toBe(true);
  expect(take()).toEqual([]);
  expect(hold.input.repeating(-1)).toBe(true);
});

test('a key that types something else by its release is let go all the same', () => {
  const { holds, key } = setup();
  // The press is understood by its `key`, the release is matched by its `code`. With a different
  // character at the release, a match by `key` would leave the direction held for good.
  key('down', 'a', { code: 'KeyQ' });
  expect(holds.latest('horizontal')).toMatchObject({ direction: -1 });
  key('up', 'æ', { code: 'KeyQ' });
  expect(holds.latest('horizontal')).toBeNull();
  // The same mark that `createSyntheticGamepadKey` puts on its events, so a controller's menu keys
  // don't count as physical holds.
  key('down', 'ArrowLeft', { _qvGamepadSynthetic: true });
  expect(holds.latest('horizontal')).toBeNull();
});

test('a key of a shortcut whose release macOS keeps back counts no longer than Command', () => {
  const { holds, key } = setup();
  key('down', 'Meta', { code: 'MetaLeft' });
  key('down', 'a', { code: 'KeyA', metaKey: true });
  // No keyup for `a` is ever sent; the release of Meta alone has to end its hold.
  key('up', 'Meta', { code: 'MetaLeft' });
  expect(holds.latest('horizontal')).toBeNull();
});

test('keys held through an interruption act again, but not behind a pause, a bot or the demo', () => {
  const { hold, key, runMode, take } = setup();
  key('down', 's');
  for (const state of [{ running: false }, { paused: true }, { adminBot: true }, { demo: true }]) {
    // The defaults are written first, so each round has exactly one reason to refuse. The last
    // round leaves `demo` set, which is why only that flag is reset after the loop.
    Object.assign(runMode, { running: true, paused: false, adminBot: false, demo: false }, state);
    expect(hold.restorePhysical()).toBe(false);
  }
  runMode.demo = false;
  expect(hold.restorePhysical()).toBe(true);
  expect(hold.input.downHeld).toBe(true);
  // A single 'fast' also shows that the four refused restores started nothing.
  expect(take()).toEqual(['fast']);
});

test('keys that choose a message with Ctrl leave the piece alone after an interruption, until Ctrl is up', () => {
  const { hold, key, take } = setup();
  key('down', 'Control', { ctrlKey: true });
  key('down', 'ArrowLeft', { ctrlKey: true });
  // Array elements are evaluated from left to right, so `take` runs after the restore and sees
  // what it did.
  expect([hold.restorePhysical(), take()]).toEqual([false, []]);
  key('up', 'Control', { ctrlKey: false });
  // The arrow was never released, so it acts as soon as Ctrl no longer turns it into a choice of
  // message.
  expect([hold.restorePhysical(), take()]).toEqual([true, ['left']]);
});

test('a held drop acts on every new piece until it is let go; a hard drop goes on', () => {
  const { hold, gameBoard } = setup();
  // Nothing is held yet, so this call must leave the piece alone.
  hold.syncFastDrop();
  expect(gameBoard.current.fastDrop).toBe(false);
  hold.input.downHeld = true;
  hold.syncFastDrop();
  expect(gameBoard.current.fastDrop).toBe(true);
  gameBoard.current.forceDrop = true;
  hold.stopFastDrop();
  expect(gameBoard.current).toMatchObject({ fastDrop: false, forceDrop: true });
  expect(hold.input.downHeld).toBe(false);
});

test('a key that is let go leaves the piece to a pointer that still drops it', () => {
  const pointer = { drops: true };
  const { hold, gameBoard } = setup({ pointerDrops: () => pointer.drops });
  // The first round ends with `fastDrop` still true because the pointer keeps it; in the second
  // nothing does, and the release clears it.
  for (const drops of [true, false]) {
    pointer.drops = drops;
    hold.input.downHeld = true;
    hold.syncFastDrop();
    hold.stopFastDrop();
    expect(gameBoard.current.fastDrop).toBe(drops);
  }
});

// Each row replaces one of the two stubs and leaves the other at null, so either state alone must
// be enough.
test.each([
  ['an earthquake', { earthquakeSession: { state: {} } }],
  ['a bomb that brings one', { bombEarthquakeQueue: { state: () => ({}) } }],
])('%s holds the drop back', (_, options) => {
  const { hold, gameBoard } = setup(options);
  hold.input.downHeld = true;
  hold.syncFastDrop();
  expect(gameBoard.current.fastDrop).toBe(false);
});

test("the drop steers a piece on a rival's board instead", () => {
  const { hold, gameBoard, take } = setup({ invasionState: { outbound: { phase: 'controlling' } } });
  hold.input.downHeld = true;
  hold.syncFastDrop();
  hold.stopFastDrop();
  expect(take()).toEqual(['fast_on', 'fast_off']);
  // `syncFastDrop` returns once it has sent the action, so the piece on this board never got the
  // flag.
  expect(gameBoard.current.fastDrop).toBe(false);
});

test('letting go of a key forgets where it was blocked, unless the controller still pushes', () => {
  const { hold, horizontalMotion, gamepadGameplay } = setup();
  // `setup` starts both directions at 1, so the expected 1 is the value that was kept, not a new
  // one.
  gamepadGameplay.moveDir = 1;
  hold.stopMove();
  expect(horizontalMotion).toEqual({ heldBlockedMoveDir: 1, pushBlockedTiltHeldDir: 0 });
  gamepadGameplay.moveDir = 0;
  hold.stopMove();
  expect(horizontalMotion.heldBlockedMoveDir).toBe(0);
});

test('the bot takes over from all keys', () => {
  const { hold, gameBoard, take } = setup();
  hold.startMove(1);
  Object.assign(gameBoard.current, { fastDrop: true, forceDrop: true });
  hold.cancelForAdminBot();
  // A repeat still running would tick at 120, 240, 360 and 480 ms and add 'right again' to the
  // list.
  vi.advanceTimersByTime(500);
  expect(take()).toEqual(['buffer cleared', 'gamepad reset']);
  expect(gameBoard.current).toEqual({ fastDrop: false, forceDrop: false });
});
