/*
 * Drives the boot loading controller through a fake page, fake desktop updater and fake clock. One
 * test follows the bar's animation, the other the wait for an update; both read the label's text
 * and the bar's classes for the result.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createBootLoadingController, type DesktopUpdateStatus } from './boot-loading';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

function setup() {
  const classes = new Set<string>();
  const bar = {
    classList: { add: (name: string) => classes.add(name), remove: (name: string) => classes.delete(name) },
    style: { setProperty: vi.fn(), removeProperty: vi.fn() },
  };
  const label = { textContent: '' };
  let send: (status: DesktopUpdateStatus) => void = () => {};
  const unsubscribe = vi.fn();
  const controller = createBootLoadingController({
    document: {
      // Every id other than the spinner's yields the label, so text and bar can be checked apart.
      getElementById: (id: string) => (id === 'loading-spinner' ? bar : label),
    } as unknown as Document,
    window: {
      requestAnimationFrame: (run) => setTimeout(() => run(Date.now()), 16) as unknown as number,
      cancelAnimationFrame: (frame) => clearTimeout(frame),
      performance: { now: () => Date.now() } as Performance,
      QuorravelDesktop: {
        updates: {
          // Since this promise stays pending, the wait can end only through a status sent by the
          // test or through the timeout.
          start: () => new Promise(() => {}),
          onStatus: (listener: typeof send) => {
            send = listener;
            return unsubscribe;
          },
        },
      },
    },
    buildInfo: { distribution: 'direct', selfUpdates: true },
    translate: (key) => key.replace('boot.', ''),
    startTimeout: (run, delay) => setTimeout(run, delay) as unknown as number,
    cancelTimeout: (timer) => clearTimeout(timer ?? undefined),
  });
  // The wrapper looks up `send` at each call, because the listener replaces the empty function
  // only once the update check subscribes.
  return { controller, classes, label, unsubscribe, send: (status: DesktopUpdateStatus) => send(status) };
}

test('the bar glides to its percent, and a new goal ends the wait for the old one', async () => {
  const { controller, classes, label } = setup();
  const first = controller.progress(50, 'Loading');
  const second = controller.progress(140, 'Loading');
  await first;
  expect(label.textContent).toBe('Loading 0%');
  // Frames come every 16 ms, so the 19th, at 304 ms, is the first past the 300 ms of the
  // animation. The fallback timer of 600 ms must be cancelled by then, hence the count of 0.
  await vi.advanceTimersByTimeAsync(320);
  await second;
  expect([label.textContent, classes.has('determinate'), vi.getTimerCount()]).toEqual([
    'Loading 100%',
    true,
    0,
  ]);
});

test('a silent updater holds the start for 15 seconds, one that found something for as long as it takes', async () => {
  const silent = setup();
  const given = vi.fn();
  silent.controller.checkDesktopUpdate().then(given);
  await vi.advanceTimersByTimeAsync(14999);
  expect(given).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1);
  expect([given.mock.calls.length, silent.unsubscribe.mock.calls.length]).toEqual([1, 1]);

  const busy = setup();
  const done = vi.fn();
  busy.controller.checkDesktopUpdate().then(done);
  busy.send({ phase: 'checking' });
  expect([busy.label.textContent, busy.classes.size]).toEqual(['checkingUpdate', 0]);
  // Reported as 0, 60, 40, the progress counts as 1, 60, 60: it doesn't run backwards, and the
  // later `checking` doesn't replace the text.
  for (const percent of [0, 60, 40]) busy.send({ phase: 'downloading', percent });
  busy.send({ phase: 'checking' });
  await vi.advanceTimersByTimeAsync(60000);
  expect(busy.label.textContent).toBe('downloadingUpdate 60%');
  expect(done).not.toHaveBeenCalled();
  busy.send({ phase: 'error' });
  await vi.advanceTimersByTimeAsync(0);
  expect(done).toHaveBeenCalled();
});
