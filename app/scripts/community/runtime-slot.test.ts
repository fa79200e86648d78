/*
 * Checks what the slot does when openings, closings and failed loads overlap. slotOf builds a slot
 * around a mocked screen and keeps the current cover in a set, so its size tells whether the wait
 * is covered.
 */
import { expect, test, vi } from 'vitest';
import { createCommunityRuntimeSlot } from './runtime-slot';

function slotOf(loadDomain = async () => {}) {
  const screen = {
    open: vi.fn(),
    close: vi.fn(),
    closeDetail() {},
    refreshDetail() {},
    refreshReader() {},
    detailState: null,
  };
  const createDomain = vi.fn(() => ({ screen, navigation: { inputActive: true } }));
  const logError = vi.fn();
  const covers = new Set<object>();
  const slot = createCommunityRuntimeSlot({
    loadDomain,
    createDomain,
    isAvailable: () => true,
    coverWait() {
      const cover = {};
      // A new cover replaces the former one, and ending the former later leaves the new one in
      // place.
      covers.clear();
      covers.add(cover);
      return () => void covers.delete(cover);
    },
    logError,
  });
  return { slot, screen, createDomain, covers, logError };
}

test('only the latest opening shows, and a visit lasts until it closes', async () => {
  const { slot, screen, createDomain } = slotOf();
  // The second call raises the generation before the first load resolves, so the first gives up
  // after its await.
  await Promise.all([slot.open(), slot.open()]);
  expect(screen.open).toHaveBeenCalledTimes(1);
  await slot.open();
  expect(createDomain).toHaveBeenCalledTimes(1);
  slot.close();
  // cancelPending runs while the load is still pending, so no visit is created.
  await Promise.all([slot.open(), slot.cancelPending()]);
  expect(slot.mounted).toBe(false);
  await slot.open();
  expect(createDomain).toHaveBeenCalledTimes(2);
});

test('the wait is covered until the screen stands, or something else has been opened', async () => {
  const { slot, covers } = slotOf();
  const opening = slot.open();
  expect(covers.size).toBe(1);
  await opening;
  expect(covers.size).toBe(0);
  const overtaken = slot.open();
  slot.cancelPending();
  expect(covers.size).toBe(0);
  await overtaken;
});

test('a failed load is reported only while somebody waits for it', async () => {
  const { slot, logError } = slotOf(() => Promise.reject(new Error('gone')));
  // Closing has made the opening outdated by the time its rejection arrives.
  await Promise.all([slot.open(), slot.close()]);
  expect(logError).not.toHaveBeenCalled();
  await slot.open();
  expect(logError).toHaveBeenCalledOnce();
});
