/*
 * Drives the scroller with a fake list and a clock moved by hand, so that the list's place can be
 * checked at exact moments of a 150 ms movement. Items measure themselves against the list's
 * current scrollTop, and `frame` moves the clock before it runs the queued steps.
 */
import { expect, test } from 'vitest';
import { createNavigationScroll, type NavigationScrollOptions } from './navigation-scroll';

/** A list of 400 px that shows a part of 1000 px, on a page of any scale. */
function createList(scale = 1, scrollTop = 100) {
  const clock = { ms: 0, frames: [] as (() => void)[] };
  const list = {
    isConnected: true,
    offsetHeight: 404,
    clientHeight: 400,
    clientTop: 2,
    scrollHeight: 1000,
    scrollTop,
    getBoundingClientRect: () => ({ top: 50 * scale, height: 404 * scale }),
  };
  /** An item by its place in the whole list. */
  const item = (top: number, height = 60) => ({
    getBoundingClientRect: () => {
      // The list's edge lies at 50 and its border takes 2 more, which the scroller takes off again
      // through clientTop.
      const y = 50 + 2 + top - list.scrollTop;
      return { top: y * scale, bottom: (y + height) * scale };
    },
  });
  const scroll = createNavigationScroll({
    requestAnimationFrame: (callback: FrameRequestCallback) =>
      clock.frames.push(callback as unknown as () => void),
    cancelAnimationFrame: () => void clock.frames.splice(0),
    performance: { now: () => clock.ms },
  });
  const frame = (ms: number) => {
    clock.ms += ms;
    // The queue is emptied first, so a step that asks for another frame waits for the next call.
    for (const step of clock.frames.splice(0)) step();
  };
  return {
    list,
    clock,
    item,
    frame,
    to: (target: unknown, options?: NavigationScrollOptions) =>
      scroll.to(target as Element, list as unknown as HTMLElement, options),
  };
}

// With the list at 100, the item at 600 spans 500 to 560 of the view: 560 - 400 + 24 = 184 more
// gives 284, and centred, (500 + 560 - 400) / 2 = 330 more gives 430. The last case would reach
// 770 but ends at 1000 - 400 = 600.
test.each<[string, number, NavigationScrollOptions, number]>([
  ['what is in view stays', 200, { padding: 24 }, 100],
  ['below', 600, { padding: 24 }, 284],
  ['above', 40, { padding: 24 }, 16],
  ['the middle', 600, { center: true }, 430],
  ['no further than the list goes', 940, { center: true }, 600],
])('%s', (_, top, options, expected) => {
  for (const scale of [1, 0.5]) {
    const { list, item, frame, to } = createList(scale);
    to(item(top), options);
    frame(60);
    frame(90);
    expect(list.scrollTop).toBeCloseTo(expected);
  }
});

test('a heading comes into view with the first item below it', () => {
  const { list, item, frame, to } = createList();
  to(item(90), { heading: item(30) as unknown as Element });
  frame(150);
  expect(list.scrollTop).toBeCloseTo(30);
});

test('it slows down on the way, and ends when nobody waits for it', () => {
  const { list, clock, item, frame, to } = createList(1, 0);
  let isCurrent = true;
  to(item(540), { isCurrent: () => isCurrent });
  frame(75);
  // Half the time covers 1 - 0.5 ** 3 = 0.875 of the 200 px.
  expect(list.scrollTop).toBe(175);
  isCurrent = false;
  frame(75);
  expect([list.scrollTop, clock.frames.length]).toEqual([175, 0]);
  // From 175 the target is still 200; without a distance left, no frame would be queued for the
  // disconnected list to end.
  to(item(540));
  list.isConnected = false;
  frame(75);
  expect([list.scrollTop, clock.frames.length]).toEqual([175, 0]);
});
