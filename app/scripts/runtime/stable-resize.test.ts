/*
 * Runs the resize session against bare event targets and fake timers, so that the moment of each
 * layout can be checked to the millisecond. The setup installs a session and notes in layouts how
 * long after its start applyScale was called. The tests then send events, move the clock by hand
 * and compare the times.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createStableResizeSession } from './stable-resize';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

function setup() {
  const window = Object.assign(new EventTarget(), { visualViewport: new EventTarget() });
  const layouts: number[] = [];
  const start = Date.now();
  const session = createStableResizeSession({
    window: window as unknown as Window,
    document: new EventTarget() as Document,
    startTimeout: (run, delay) => setTimeout(run, delay) as unknown as number,
    cancelTimeout: (timer) => clearTimeout(timer ?? undefined),
    isMobile: () => false,
    applyScale: () => void layouts.push(Date.now() - start),
    onResize: () => {},
    editorOpen: () => false,
    scheduleEditorResize: () => expect.unreachable('the editor is closed'),
    scheduleCampaignRoute: () => {},
    snapInventorySelection: () => {},
  });
  session.install();
  return { session, window, layouts };
}

test('a burst of resizes is laid out once, five times over, from its last event', () => {
  const { window, layouts } = setup();
  window.dispatchEvent(new Event('resize'));
  vi.advanceTimersByTime(50);
  // The first series has already run its layout at 0 ms; emptying the list leaves just what the
  // second burst causes. Its delays count from 50 ms: 50 + 0, 50 + 60, 50 + 180, 50 + 360 and 50 +
  // 700.
  layouts.length = 0;
  window.dispatchEvent(new Event('resize'));
  window.visualViewport.dispatchEvent(new Event('resize'));
  vi.advanceTimersByTime(2000);
  expect(layouts).toEqual([50, 110, 230, 410, 750]);
});

test('nothing is laid out after release', () => {
  const { session, window, layouts } = setup();
  window.dispatchEvent(new Event('resize'));
  session.release();
  window.dispatchEvent(new Event('resize'));
  expect(vi.getTimerCount()).toBe(0);
  vi.runAllTimers();
  expect(layouts).toEqual([]);
});
