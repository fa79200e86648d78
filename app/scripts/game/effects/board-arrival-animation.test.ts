/*
 * Drives the arrival animation by hand, with a clock fixed at 1000 and a map in place of the
 * browser's frames. setup draws a board and gives its objects resting heights; each frame call
 * then runs the waiting callback at a chosen time.
 */
import { expect, test } from 'vitest';
import { drawnBoard } from '../board/board-drawing.fixture';
import { createBoardArrivalAnimation } from './board-arrival-animation';

function setup() {
  const grid = drawnBoard(`
    a .
    . .
    b c
  `);
  const [top] = grid[11]!;
  const [low, hidden] = grid[13]!;
  for (const cell of [top, low, hidden]) cell!.obj.position.y = cell === top ? -4.5 : -6.5;
  hidden!.obj.visible = false;
  const frames = new Map<number, (time: number) => void>();
  const arrival = createBoardArrivalAnimation({
    grid: () => grid,
    rows: 14,
    now: () => 1000,
    requestFrame: (callback) => frames.set(frames.size + 1, callback).size,
    cancelFrame: (handle) => void frames.delete(handle),
  });
  function frame(time: number) {
    // Taken out before it runs, so that afterwards the map holds only a newly requested frame.
    const [[handle, callback]] = frames;
    frames.delete(handle);
    callback(time);
  }
  return { arrival, frame, frames, top: top!.obj, low: low!.obj, hidden: hidden!.obj };
}

test('rows fall in from above, the lowest first, empty ones without a wait', () => {
  const { arrival, frame, frames, top, low, hidden } = setup();
  arrival.prepare();
  expect([top.visible, low.visible]).toEqual([false, false]);
  arrival.play();
  arrival.play();
  expect(frames.size).toBe(1);
  // The empty row between adds no delay, so the top row starts at 55 ms, where its progress is
  // still 0.
  frame(1055);
  expect([top.visible, low.visible, hidden.visible]).toEqual([false, true, false]);
  frame(1360);
  expect(low.position.y).toBe(-6.5);
  expect(top.position.y).toBeGreaterThan(-4.5);
  frame(1415);
  expect(top.position.y).toBe(-4.5);
  expect(frames.size).toBe(0);
});

test('a fall that is cut short leaves everything in its place', () => {
  const { arrival, frame, frames, top, low, hidden } = setup();
  arrival.prepare();
  arrival.play();
  frame(1100);
  // Preparing again in mid-fall must first restore the resting heights, or the halfway ones would
  // be recorded as targets.
  arrival.prepare();
  arrival.finish();
  expect([top.position.y, low.position.y]).toEqual([-4.5, -6.5]);
  expect([top.visible, low.visible, hidden.visible]).toEqual([true, true, false]);
  expect(frames.size).toBe(0);
});
