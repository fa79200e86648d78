/*
 * Drives the monitor with fake timers and a list of devices that changes, fails and finally hangs.
 */
import { expect, it, onTestFinished, vi } from 'vitest';
import { createGamepadPresenceMonitor, type ListHidDevices } from './gamepad-presence';

it('pushes changes only, and takes a failed scan for none', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  // The first device counts by its usage and the third by its maker's name; the keyboard matches
  // neither.
  const list = vi
    .fn<ListHidDevices>()
    .mockResolvedValue([
      { usagePage: 1, usage: 5, vendorId: 0x054c },
      { usagePage: 1, usage: 6, product: 'Keyboard' },
      { manufacturer: '8BitDo' },
    ]);
  const push = vi.fn();
  const monitor = createGamepadPresenceMonitor(list, push);
  monitor.startNativeGamepadPresenceMonitor();
  const plugged = { connected: true, count: 2, controllerTypes: ['playstation', 'generic'] };
  expect(await monitor.getNativeGamepadPresence()).toEqual({ ...plugged, available: true });

  // One scan fails and the next ones find the same devices, so nothing is pushed until the list is
  // empty.
  list.mockRejectedValueOnce(new Error('busy'));
  await vi.advanceTimersByTimeAsync(3000);
  list.mockResolvedValue([]);
  await vi.advanceTimersByTimeAsync(3000);
  expect(push.mock.calls).toEqual([[plugged], [{ connected: false, count: 0, controllerTypes: [] }]]);

  // A scan that never ends must keep later ticks from starting another, hence one call in three
  // seconds.
  list.mockClear().mockReturnValue(new Promise(() => {}));
  await vi.advanceTimersByTimeAsync(3000);
  expect(list).toHaveBeenCalledOnce();
  monitor.stopNativeGamepadPresenceMonitor();
  expect(vi.getTimerCount()).toBe(0);
});
