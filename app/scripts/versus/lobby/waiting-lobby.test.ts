import { expect, test, vi } from 'vitest';
import { createWaitingLobby } from './waiting-lobby';

function bench(signedIn = true) {
  const real = { open: vi.fn(() => true), syncSession: vi.fn(async () => {}) };
  const deps = {
    isSignedIn: vi.fn(() => signedIn),
    load: vi.fn(async () => {}),
    create: vi.fn(() => real),
    onError: vi.fn(),
  };
  return { real, deps, lobby: createWaitingLobby(deps) };
}

test('a guest loads nothing; after the sign-in the lobby is made once', async () => {
  const { real, deps, lobby } = bench(false);
  await lobby.syncSession?.();
  expect([lobby.open?.(), deps.load.mock.calls]).toEqual([false, []]);

  deps.isSignedIn.mockReturnValue(true);
  // Both calls share one pending load, so the lobby isn't created twice.
  await Promise.all([lobby.syncSession?.(), lobby.syncSession?.()]);
  expect(deps.create).toHaveBeenCalledOnce();
  expect(real.syncSession).toHaveBeenCalledWith(true);
  // The guest's earlier open was refused, and nothing of it is remembered.
  expect(real.open).not.toHaveBeenCalled();
});

test.each([
  [null, [[{ mode: 'coop' }]]],
  ['close', []],
  ['release', []],
] as const)('opened while it loads, and then %s', async (interruption, opened) => {
  const { real, lobby } = bench();
  lobby.open?.({ mode: 'coop' });
  // The load settles only after this synchronous step: close withdraws the wish, while release
  // prevents the creation itself.
  if (interruption) lobby[interruption]?.();
  await lobby.syncSession?.();
  expect(real.open.mock.calls).toEqual(opened);
});

test('a failed load brings back who made way, and is tried again without opening what was asked for long ago', async () => {
  const { real, deps, lobby } = bench();
  deps.load.mockRejectedValueOnce(new Error('offline'));
  const onClose = vi.fn();
  lobby.open?.({ onClose });
  await lobby.syncSession?.();
  expect(deps.onError).toHaveBeenCalledOnce();
  expect(onClose).toHaveBeenCalledOnce();

  // The failure cleared both the pending load and the wish, so this loads afresh and opens
  // nothing.
  await lobby.syncSession?.();
  expect(deps.create).toHaveBeenCalledOnce();
  expect(real.open).not.toHaveBeenCalled();
});
