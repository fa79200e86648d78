/*
 * Checks how a desktop player without Steam gets, loses and regains a Google token. The host built
 * by `desktopSession` runs its timers at once and notes their lengths, so the tests read the
 * silent attempt off `waits` instead of sitting it out. Session and tests share one identity
 * object, whose token decides whether the credential counts.
 */
import { expect, test, vi } from 'vitest';
import type { RuntimeWindow } from '../runtime/runtime-environment-types';
import { createAuthIdentitySession } from './auth-identity-session';
import { createAuthIdentityState } from './auth-identity-state';

/** A session on the desktop whose credential counts exactly while the token is "good". Waits pass at once. */
function desktopSession({ hasGoogle = true, signsIn = false } = {}) {
  const identity = createAuthIdentityState();
  identity.googleUser = { sub: 'ada' };
  const waits: number[] = [];
  const state = { goodAfterWaits: Number.POSITIVE_INFINITY };
  // Throws on purpose: the silent attempt has to survive a refused prompt and go on polling.
  const prompt = vi.fn(() => {
    throw new Error('refused');
  });
  const openAuthModal = vi.fn(async () => {
    if (signsIn) identity.googleToken = 'good';
    return signsIn;
  });
  const forgetUser = vi.fn();
  const session = createAuthIdentitySession({
    identity,
    remembered: {
      read: () => ({ user: null, token: null }),
      write: () => true,
      forgetUser,
      forgetToken() {},
    },
    window: (hasGoogle ? { google: { accounts: { id: { prompt } } } } : {}) as unknown as RuntimeWindow,
    startTimeout(callback, ms = 0) {
      waits.push(ms);
      // Counts this wait too, so with 3 the token turns good during the third one and the polling
      // ends there.
      if (waits.length >= state.goodAfterWaits) identity.googleToken = 'good';
      callback();
      return 1;
    },
    desktopBridge: undefined,
    isDesktopApp: true,
    isDirectDistribution: false,
    isSteamActive: () => false,
    isGoogleValid: () => identity.googleToken === 'good',
    initGoogle() {},
    openAuthModal,
    updateUserChip() {},
    loadCachedUserState() {},
    clearProfileState() {},
  });
  return { ...session, identity, waits, state, openAuthModal, forgetUser };
}

test('a player without a token gets one quietly, if Google gives it in time', async () => {
  const lucky = desktopSession();
  lucky.state.goodAfterWaits = 3;
  expect(await lucky.ensureGoogleToken()).toBe('good');
  expect(lucky.waits).toEqual([120, 120, 120]);

  const unlucky = desktopSession();
  expect(await unlucky.ensureGoogleToken()).toBeNull();
  // 18 waits of 120 make 2160, and the last is cut to the 40 that remain.
  expect(unlucky.waits.reduce((sum, ms) => sum + ms, 0)).toBe(2200);
  expect(unlucky.openAuthModal).not.toHaveBeenCalled();

  const without = desktopSession({ hasGoogle: false });
  expect([await without.trySilentGoogleAuth(), without.waits]).toEqual([false, []]);
});

test('a token that no longer fits is forgotten with its player, and the sign-in asks for another', async () => {
  const { ensureGoogleToken, identity, forgetUser, openAuthModal } = desktopSession({ signsIn: true });
  identity.googleToken = 'bad';
  // The token takes the player with it, which leaves nobody for a silent attempt, so this call
  // ends without a wait or a dialog.
  expect(await ensureGoogleToken()).toBeNull();
  expect([identity.googleUser, forgetUser.mock.calls.length]).toEqual([null, 1]);
  expect(await ensureGoogleToken({ interactive: true })).toBe('good');
  // Served from the token that the call before obtained.
  expect(await ensureGoogleToken({ interactive: true })).toBe('good');
  expect(openAuthModal).toHaveBeenCalledOnce();
});
