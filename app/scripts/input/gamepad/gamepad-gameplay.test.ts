import { expect, test } from 'vitest';
import type { MoveDirection } from '../../game/piece/types';
import { createGamepadGameplaySession } from './gamepad-gameplay';

function setup() {
  const calls: string[] = [];
  const note = (call: string) => () => void calls.push(call);
  const gamepad = createGamepadGameplaySession({
    horizontalDirection: (direction) => direction as MoveDirection,
    clearBlockedHorizontal: note('unblocked'),
    setPortalSlideDir() {},
    moveLeft: (fromBuffer) => void calls.push(fromBuffer ? 'left again' : 'left'),
    moveRight: (fromBuffer) => void calls.push(fromBuffer ? 'right again' : 'right'),
    stopClickMove() {},
    horizontalRepeatMs: 120,
    setDropHeld: (held) => void calls.push(`held ${held}`),
    startFastDrop: note('fast'),
    stopFastDrop: note('slow'),
    syncHeldFastDrop: note('still fast'),
    moveItemSelection: (dx, dy) => void calls.push(`item ${dx},${dy}`),
  });
  return { gamepad, take: () => calls.splice(0) };
}

test('a held direction moves at once, then 120 ms after each move', () => {
  const { gamepad, take } = setup();
  // The late move at 1121 puts the next one at 1241, so 1240 is too early: the wait counts from
  // the move made, not from a fixed grid.
  for (const now of [1000, 1100, 1119, 1121, 1240, 1241]) gamepad.handleHorizontal(-1, now);
  expect(take()).toEqual(['left', 'left again', 'left again']);
  gamepad.handleHorizontal(1, 1242);
  expect(take()).toEqual(['right']);
  // Letting go forgets the direction, so 1244 is a first move again, without the 120 ms wait.
  gamepad.handleHorizontal(0, 1243);
  gamepad.handleHorizontal(1, 1244);
  expect(take()).toEqual(['unblocked', 'right']);
});

test('a controller at rest leaves the keyboard alone', () => {
  const { gamepad, take } = setup();
  for (const now of [0, 16, 33]) {
    gamepad.handleHorizontal(0, now);
    gamepad.handleDrop(false);
  }
  expect(take()).toEqual([]);
});

test('a drop that is held reaches each new piece', () => {
  const { gamepad, take } = setup();
  for (const held of [true, true, false, false]) gamepad.handleDrop(held);
  // The last false adds nothing, because the release before it has already cleared dropHeld.
  expect(take()).toEqual(['held true', 'fast', 'held true', 'still fast', 'slow']);
});

test('the item selection moves at once and then every 260 ms', () => {
  const { gamepad, take } = setup();
  for (const now of [0, 259, 260]) gamepad.handleItemStick(1, 0, now);
  // A changed direction doesn't wait for 520, and after the rest at 280 even the same one moves at
  // once.
  gamepad.handleItemStick(1, 1, 270);
  gamepad.handleItemStick(0, 0, 280);
  gamepad.handleItemStick(1, 1, 290);
  expect(take()).toEqual(['item 1,0', 'item 1,0', 'item 1,1', 'item 1,1']);
});

test('a reset forgets everything and moves nothing', () => {
  const { gamepad, take } = setup();
  gamepad.handleHorizontal(1, 0);
  gamepad.handleDrop(true);
  gamepad.handleBrake(true);
  take();
  gamepad.reset();
  expect(gamepad).toMatchObject({ moveDir: 0, dropHeld: false, brakeHeld: false });
  expect(take()).toEqual([]);
});
