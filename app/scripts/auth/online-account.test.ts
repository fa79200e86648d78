/*
 * Checks what the online account concludes from the backend's answers, and what it then tells the
 * lobby. Each test gets its own session over a changeable revision and connection flag, with a
 * mocked request that succeeds by default. Tests alter these around validate() and then read the
 * state.
 */
import { expect, it, vi } from 'vitest';
import type { AuthenticatedBackendClient } from './authenticated-backend-client';
import { createVersusOnlineAuthSession } from './online-account';
import { createSilentBackend } from './silent-backend.fixture';

function account() {
  const now = { revision: 1, online: true };
  const fetch = vi.fn<AuthenticatedBackendClient['request']>(async () => new Response('{}'));
  const lobby = { syncSession: vi.fn(), preparing: () => true, completePreparation: vi.fn(), close: vi.fn() };
  const session = createVersusOnlineAuthSession({
    getUser: () => ({ sub: 'ana' }),
    getRevision: () => now.revision,
    isOnlineAvailable: () => now.online,
    updateModeButton() {},
    getLobby: () => lobby,
    fetch,
    endpoint: '',
  });
  return { now, fetch, lobby, session };
}

it('shares one check, and wakes the lobby', async () => {
  const { session, fetch, lobby } = account();
  expect(await Promise.all([session.validate({ force: true }), session.validate({ force: true })])).toEqual([
    true,
    true,
  ]);
  // Both forced calls joined one request, and the lobby is synced once, on the change to accepted.
  expect([fetch.mock.calls.length, lobby.syncSession.mock.calls]).toEqual([1, [[true]]]);
});

it('holds the account through a lost request, but not through a new credential', async () => {
  const { session, fetch, now } = account();
  await session.validate();
  fetch.mockRejectedValue(new TypeError('lost'));
  await session.validate({ force: true });
  now.online = false;
  // The state keeps the verdict, while authenticated() also asks for the connection, so it turns
  // true again without a new check.
  expect([session.state, session.authenticated()]).toEqual(['authenticated', false]);
  now.online = true;
  expect(session.authenticated()).toBe(true);
  // The account key goes from 'ana:1' to 'ana:2' and no longer matches the accepted one.
  now.revision += 1;
  expect(session.authenticated()).toBe(false);
});

it.each([
  [502, 'authenticated'],
  [429, 'authenticated'],
  [403, 'unavailable'],
])('after a second check that is answered %i, the account is %s', async (status, state) => {
  const { session, fetch } = account();
  await session.validate();
  fetch.mockResolvedValue(new Response('', { status }));
  expect([await session.validate({ force: true }), session.state]).toEqual([false, state]);
});

it('asks anew after a check that was never answered', async () => {
  const { session, fetch } = account();
  fetch.mockImplementationOnce(createSilentBackend().request);
  const lost = session.validate();
  await vi.runAllTimersAsync();
  // The elements are evaluated in order: the lost check's result and state are read before the
  // second check gets the default answer.
  expect([await lost, session.state, await session.validate()]).toEqual([false, 'unavailable', true]);
});

it('ignores an answer about an earlier credential', async () => {
  const { session, now } = account();
  const outcome = session.validate();
  // The request left under 'ana:1', so its answer is dropped.
  now.revision += 1;
  expect([await outcome, session.state]).toEqual([false, 'checking']);
});

it("fails the lobby's preparation when the player is refused", async () => {
  const { session, fetch, lobby } = account();
  fetch.mockResolvedValue(new Response('', { status: 401 }));
  await session.validate();
  // preparing() is true here, so the preparation is completed with false and the lobby isn't
  // closed.
  expect([session.state, lobby.completePreparation.mock.calls, lobby.close.mock.calls]).toEqual([
    'rejected',
    [[false]],
    [],
  ]);
});
