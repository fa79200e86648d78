/*
 * Follows one slot through making, closing and replacing its domain, with numbered domains that
 * show which one is held and how many were made.
 */
import { expect, test, vi } from 'vitest';
import { createRuntimeDomainSlot } from './runtime-domain-slot';

const numberedSlot = () => {
  let made = 0;
  return createRuntimeDomainSlot(() => ({ id: ++made }));
};

test('closing releases the held domain once and spares one made meanwhile', () => {
  const slot = numberedSlot();
  const close = vi.fn((domain: { id: number }, reason: string) => `${domain.id} ${reason}`);
  expect(slot.close(close, 'early')).toBeUndefined();
  slot.ensure();
  expect(slot.close(close, 'exit')).toBe('1 exit');
  expect(slot.current).toBeNull();
  expect(close).toHaveBeenCalledTimes(1);

  slot.ensure();
  // The callback puts domain 3 in the slot while 2 is being closed; `close` forgets only the
  // domain it was called for.
  slot.close(() => slot.replace());
  expect(slot.current).toEqual({ id: 3 });
});

test('a domain that fails to close stays; one that fails to make way does not', () => {
  const slot = numberedSlot();
  const fail = () => {
    throw new Error('no');
  };
  slot.ensure();
  expect(() => slot.close(fail)).toThrow('no');
  expect(slot.current).toEqual({ id: 1 });
  // `replace` empties the slot before it releases, so the failure leaves nothing held and the next
  // call has nothing to release.
  expect(() => slot.replace(fail)).toThrow('no');
  expect(slot.current).toBeNull();
  const release = vi.fn();
  expect(slot.replace(release)).toEqual({ id: 2 });
  expect(release).not.toHaveBeenCalled();
});
