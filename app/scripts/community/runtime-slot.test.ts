import { expect, test, vi } from 'vitest';
import { createCommunityRuntimeSlot } from './runtime-slot';

function slotOf(loadDomain = async () => {}) {
  const screen = { open: vi.fn(), close: vi.fn(), closeDetail() {}, refreshDetail() {}, detailState: null };
  const createDomain = vi.fn(() => ({ screen, navigation: { inputActive: true } }));
  const logError = vi.fn();
  const slot = createCommunityRuntimeSlot({ loadDomain, createDomain, isAvailable: () => true, logError });
  return { slot, screen, createDomain, logError };
}

test('only the latest opening shows, and a visit lasts until it closes', async () => {
  const { slot, screen, createDomain } = slotOf();
  await Promise.all([slot.open(), slot.open()]);
  expect(screen.open).toHaveBeenCalledTimes(1);
  await slot.open();
  expect(createDomain).toHaveBeenCalledTimes(1);
  slot.close();
  await Promise.all([slot.open(), slot.cancelPending()]);
  expect(slot.mounted).toBe(false);
  await slot.open();
  expect(createDomain).toHaveBeenCalledTimes(2);
});

test('a failed load is reported only while somebody waits for it', async () => {
  const { slot, logError } = slotOf(() => Promise.reject(new Error('gone')));
  await Promise.all([slot.open(), slot.close()]);
  expect(logError).not.toHaveBeenCalled();
  await slot.open();
  expect(logError).toHaveBeenCalledOnce();
});
