/*
 * Runs the real backend client against a request function whose promise never settles, so a test
 * sees just what the client's own waits and timeouts do. It must be called inside a running test,
 * because the real timers are put back through `onTestFinished`.
 */
import { onTestFinished, vi } from 'vitest';
import { createAuthenticatedBackendClient } from './authenticated-backend-client';

/** The player's way to a backend that takes every request and answers none. Time passes by `vi` alone. */
export function createSilentBackend({
  signIn = (): Promise<unknown> => Promise.resolve(),
  onNetworkFailure = vi.fn(),
} = {}) {
  // Must come before the client is made: `Date.now` is handed over below as a value, and has to be
  // the fake clock's.
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const sent = vi.fn();
  const { request } = createAuthenticatedBackendClient({
    now: Date.now,
    wait: (ms) => new Promise((resolve) => setTimeout(resolve, ms)),
    startTimeout: (step, ms) => Number(setTimeout(step, ms)),
    cancelTimeout: (timer) => clearTimeout(timer ?? undefined),
    request(url) {
      sent(url);
      return new Promise(() => {});
    },
    offline: () => false,
    onNetworkFailure,
    steamActive: () => false,
    getSteamTicket: () => null,
    directDistribution: false,
    directAccessToken: () => null,
    refreshDirectAccessToken: () => null,
    ensureGoogleToken: signIn,
    googleToken: () => 'token',
    isOtherPlayer: () => false,
    onDirectUnauthorized() {},
  });
  return { request, sent, onNetworkFailure };
}
