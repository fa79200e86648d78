/*
 * Plays pointer input against a simulated board and checks where the piece goes and how it drops.
 * The tests cover clicks, held presses, drags, swipes, a second finger and chorded mouse buttons,
 * and also what takes control away from the pointer: keys, a controller, the bot, reversed
 * controls and release. Time moves only through run, so the expected columns follow from a first
 * step at once and a further one about every 80 ms.
 */
import { expect, test } from 'vitest';
import { CELL_PX, pointerPlayBench } from './pointer-play.fixture';

const EMPTY = '. . . . . . . .';
const TOUCH = { pointerType: 'touch' };

test('a press sends the piece there step by step, then drops it fast until it is let go', () => {
  const { bench, point, run } = pointerPlayBench(EMPTY, { col: 2 });
  expect(point('down', 5)).toBe(true);
  // The first step comes with the press itself, before any time has passed.
  expect(bench.piece.col).toBe(3);
  run(80);
  // The fast drop waits until the piece has reached the pressed column.
  expect(bench.piece).toMatchObject({ col: 4, fastDrop: false });
  run(80);
  expect(bench.piece).toMatchObject({ col: 5, fastDrop: true });
  point('up', 5);
  expect(bench.piece.fastDrop).toBe(false);
});

test('a key that holds the drop keeps it when the pointer lets go', () => {
  const { bench, point, isDropHeld } = pointerPlayBench(EMPTY, { col: 2 });
  point('down', 2);
  expect(bench.piece.fastDrop).toBe(true);
  // Set after the press, so the fast drop began with the pointer and outlives it only because of
  // the key.
  isDropHeld.value = true;
  point('up', 2);
  expect(bench.piece.fastDrop).toBe(true);
});

test('a press that is dragged along takes the piece with it', () => {
  const { bench, point, run } = pointerPlayBench(EMPTY, { col: 2 });
  point('down', 2);
  point('move', 5);
  expect(bench.piece).toMatchObject({ col: 3, fastDrop: false });
  // Two more steps of 80 ms take 160 ms, which leaves a little to spare.
  run(170);
  expect(bench.piece).toMatchObject({ col: 5, fastDrop: true });
});

test('behind a wall the piece waits for the first opening that it passes', () => {
  // Column 3 is walled except in row 12, so the piece can cross only while it passes that row.
  const walled = `${'. . . # . .\n'.repeat(12)}. . . . . .\n. . . # . .`;
  const { bench, point, run } = pointerPlayBench(walled, { col: 2, dropMs: 100 });
  point('down', 4);
  // The click is already over here, yet its target has to stay in force until the opening comes.
  point('up', 4);
  run(1000);
  expect(bench.piece.col).toBe(2);
  run(500);
  expect(bench.piece).toMatchObject({ row: 13, col: 4 });
});

test.each(['key', 'controller'] as const)(
  'a %s takes the piece back from a click that it can’t follow',
  (device) => {
    const { bench, point, run, stepLeft } = pointerPlayBench('. . . # . .\n'.repeat(14), { col: 2 });
    point('down', 4);
    point('up', 4);
    run(200);
    stepLeft[device]();
    run(200);
    expect(bench.piece.col).toBe(1);
  },
);

test.each([
  { hold: 'a click ends with its piece', released: true, col: 0 },
  { hold: 'a press goes on with the next piece', released: false, col: 1 },
])('$hold', ({ released, col }) => {
  const { bench, point, run } = pointerPlayBench(EMPTY, { col: 2 });
  point('down', 6);
  if (released) point('up', 6);
  bench.spawnBlock();
  const { piece } = bench;
  // Puts the new piece away from the target in column 6, so that one step within 80 ms tells a
  // lasting press from a finished click.
  piece.col = 0;
  run(80);
  expect(piece.col).toBe(col);
});

// Each failing row misses in one respect only and is at least as good as the first row in the
// others: 63 px instead of 70 down, 65 px instead of 50 aside, or 600 ms instead of 300.
test.each([
  { swipe: 'steep and quick', down: 70, aside: 50, ms: 300, drops: true },
  { swipe: 'too short', down: 63, aside: 0, ms: 100, drops: false },
  { swipe: 'too flat', down: 70, aside: 65, ms: 300, drops: false },
  { swipe: 'too slow', down: 70, aside: 0, ms: 600, drops: false },
])('a finger swipes $swipe: hard drop $drops', ({ down, aside, ms, drops }) => {
  const { bench, point, run } = pointerPlayBench(EMPTY, { col: 2 });
  // Starts a tenth of a cell inside column 2.
  const clientX = 2.1 * CELL_PX;
  point('down', 2, { ...TOUCH, clientX });
  // The time between press and move is what makes the swipe quick or slow.
  run(ms);
  point('move', 2, { ...TOUCH, clientX: clientX + aside, clientY: down });
  expect(bench.piece.forceDrop).toBe(drops);
});

test('a swipe to a column that is out of reach drops the piece where it can get', () => {
  // Column 4 is walled from top to bottom, so column 3 is the last one the piece can reach on its
  // way to 6.
  const walled = '. . . . # . .\n'.repeat(14);
  const { bench, point, run } = pointerPlayBench(walled, { col: 2 });
  point('down', 2, TOUCH);
  point('move', 6, { ...TOUCH, clientY: 400 });
  run(100);
  expect(bench.piece).toMatchObject({ col: 3, forceDrop: true });
});

test('a second finger pauses and ends what the first one did; a pen does not', () => {
  const { mouse, point, calls, isPointerAiming } = pointerPlayBench(EMPTY, { col: 2 });
  point('down', 2, TOUCH);
  // Not the primary pointer either, so it is the pointer type that keeps the pen from pausing.
  point('down', 4, { pointerType: 'pen', pointerId: 2, isPrimary: false });
  expect(calls).toEqual([]);
  point('down', 4, { ...TOUCH, pointerId: 3, isPrimary: false });
  expect(calls).toEqual(['pause']);
  expect(mouse.fastDropPointerId).toBeNull();
  expect(isPointerAiming()).toBe(false);
});

test('the right button turns the piece and moves nothing', () => {
  const { bench, point, calls } = pointerPlayBench(EMPTY, { col: 2 });
  expect(point('down', 5, { button: 2 })).toBe(true);
  expect(calls).toEqual(['turn']);
  expect(bench.piece.col).toBe(2);
});

// While one button is down, pointer events report a change of another as a move: button names the
// one that changed and buttons is the mask of those held, 1 for left and 2 for right.
test('one button of the mouse is heard while the other is down', () => {
  const { bench, point, calls } = pointerPlayBench(EMPTY, { col: 2 });
  point('down', 2, { button: 2, buttons: 2 });
  point('move', 2, { button: 0, buttons: 3 });
  expect(bench.piece.fastDrop).toBe(true);
  point('move', 2, { button: 0, buttons: 2 });
  expect(bench.piece.fastDrop).toBe(false);
  point('move', 2, { button: 0, buttons: 3 });
  // The right button goes up while the left stays down; pressing it again on the next line makes
  // the second turn.
  point('move', 2, { button: 2, buttons: 1 });
  point('move', 2, { button: 2, buttons: 3 });
  expect(calls).toEqual(['turn', 'turn']);
});

test('reversed controls mirror the board', () => {
  const { bench, point, modes, run } = pointerPlayBench(EMPTY, {
    col: 2,
    ports: { _versusAttackState: { reverseControlsActive: true } },
  });
  modes.versus = true;
  point('down', 0);
  run(400);
  // Column 0 of eight mirrors to 7 − 0 = 7. From column 2 that is five steps, one at once and four
  // within 320 ms.
  expect(bench.piece.col).toBe(7);
});

test('controls that turn around under a held press take the piece and the guide along', () => {
  // Kept in a variable so that the test can turn the controls around in the middle of the press.
  const attack = { reverseControlsActive: false };
  const { bench, mouse, point, pointer, modes, run } = pointerPlayBench(EMPTY, {
    col: 6,
    ports: { _versusAttackState: attack },
  });
  modes.versus = true;
  point('down', 6);
  attack.reverseControlsActive = true;
  // No pointer event arrives here; follow alone has to move the aim from column 6 to 7 − 6 = 1.
  pointer.follow();
  expect(mouse.hoverCol).toBe(1);
  run(400);
  expect(bench.piece.col).toBe(1);
});

test('while the bot plays, a press does nothing and ends what a pointer had begun', () => {
  const { bench, mouse, point, modes, run } = pointerPlayBench(EMPTY, { col: 2 });
  point('down', 5);
  modes.adminBot = true;
  expect(point('down', 6)).toBe(true);
  run(200);
  // The first press had moved the piece one step, from 2 to 3; the 200 ms add none.
  expect(bench.piece.col).toBe(3);
  expect(mouse).toMatchObject({ hoverCol: -1, fastDropPointerId: null });
});

test('a released canvas hears nothing', () => {
  const { bench, point, pointer, isPointerAiming } = pointerPlayBench(EMPTY, { col: 2 });
  // Begins aiming, so that release has something to end.
  point('move', 4);
  pointer.release();
  point('down', 5);
  expect(bench.piece.col).toBe(2);
  expect(isPointerAiming()).toBe(false);
});
