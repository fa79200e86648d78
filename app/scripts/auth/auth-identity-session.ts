/*
 * Decides which token a request may carry, and keeps the shared identity, its remembered copy and
 * the display in step. `ensureGoogleToken` takes the first road that fits: the direct
 * distribution's own token, a web player's token as it is, a valid token, a silent attempt, and
 * last the sign-in dialog if the caller allows it. Steam players and saved players enter through
 * `initSteamAuth` and `restoreSavedGoogleSession`, which fill the same identity.
 */
import type { RuntimeEnvironment } from '../runtime/runtime-environment-types';
import type { AuthIdentityState } from './auth-identity-state';
import type { GoogleTokenRequest } from './authenticated-backend-client';
import type { DesktopIdentityBridge } from './desktop-bridge';
import { findGoogleIdentity } from './google-identity';
import type { PlayerRecord } from './identity-types';
import type { RememberedIdentity } from './remembered-identity';

export interface AuthIdentitySessionDeps extends Pick<RuntimeEnvironment, 'window' | 'startTimeout'> {
  identity: AuthIdentityState;
  remembered: RememberedIdentity;
  desktopBridge: DesktopIdentityBridge | undefined;
  isDesktopApp: boolean;
  isDirectDistribution: boolean;
  isSteamActive(): boolean;
  isGoogleValid(): boolean;
  /** Loads Google's sign-in and prepares it. */
  initGoogle(): unknown;
  /** True when the player has signed in. */
  openAuthModal(): Promise<boolean>;
  updateUserChip(): void;
  loadCachedUserState(): unknown;
  clearProfileState(): void;
}

/** Keeps the identity alive between sign-ins. On the web a remembered player stays until the sign-out. */
export interface AuthIdentitySession {
  removeStoredGoogleToken(): void;
  /** Makes the local Steam player the identity, when there is one. */
  initSteamAuth(): Promise<void>;
  /** Forgets a player of the desktop whose credential no longer counts; true when it did. */
  clearInvalidGoogleSession(): boolean;
  trySilentGoogleAuth(timeoutMs?: number): Promise<boolean>;
  isGoogleTokenReallyValid(): boolean;
  ensureGoogleToken(request?: GoogleTokenRequest): Promise<string | null>;
  /** Makes a saved player the identity if the credential rules accept it. */
  restoreSavedGoogleSession(rawUser: string | PlayerRecord | null, token: string | null): boolean;
  /** For the moment when the window regains focus. */
  checkAndRefreshToken(): void;
}

const SILENT_AUTH_MS = 2200;
const SILENT_AUTH_CHECK_MS = 120;

export function createAuthIdentitySession(deps: AuthIdentitySessionDeps): AuthIdentitySession {
  const { identity, remembered, isDesktopApp, isSteamActive, isGoogleValid } = deps;

  const isGoogleTokenReallyValid = () => !isSteamActive() && isGoogleValid();

  function clearInvalidGoogleSession(): boolean {
    // Steam players hold no Google token, and web players keep their identity without a valid one,
    // so neither may be cleared here.
    if (!isDesktopApp || isSteamActive()) return false;
    if (!identity.googleUser && !identity.googleToken) return false;
    if (isGoogleValid()) return false;
    // Emptied before the callbacks run, so that whatever they read from the identity is already
    // nobody.
    Object.assign(identity, { googleUser: null, googleToken: null });
    deps.clearProfileState();
    remembered.forgetUser();
    remembered.forgetToken();
    deps.updateUserChip();
    return true;
  }

  const wait = (ms: number) => new Promise<void>((resolve) => void deps.startTimeout(resolve, ms));

  async function trySilentGoogleAuth(timeoutMs = SILENT_AUTH_MS): Promise<boolean> {
    if (isGoogleValid()) return true;
    if (!findGoogleIdentity(deps.window)) return false;
    try {
      await deps.initGoogle();
      // Looked up again, because loading the sign-in may have changed what the window holds.
      findGoogleIdentity(deps.window)?.prompt();
    } catch {
      // It may still bring a credential.
    }
    // The prompt returns no token, so this can only poll the validity. With a timeout of 300 the
    // waits are 120, 120 and 60; zero or less means no wait at all.
    for (let left = timeoutMs; left > 0 && !isGoogleValid(); left -= SILENT_AUTH_CHECK_MS) {
      await wait(Math.min(left, SILENT_AUTH_CHECK_MS));
    }
    return isGoogleValid();
  }

  // Yields null even after a successful sign-in: the token has to be fetched by a further call.
  async function ensureDirectToken(interactive: boolean): Promise<string | null> {
    const token = await deps.desktopBridge?.directAuth?.getAccessToken?.();
    if (token) return token;
    if (interactive) await deps.openAuthModal();
    return null;
  }

  return {
    removeStoredGoogleToken: remembered.forgetToken,
    clearInvalidGoogleSession,
    trySilentGoogleAuth,
    isGoogleTokenReallyValid,

    async initSteamAuth() {
      let player = null;
      try {
        const steam = deps.desktopBridge?.steam;
        if (!steam?.getPlayer || !(await steam.isAvailable?.())) return;
        player = await steam.getPlayer();
      } catch {
        identity.steamUser = null;
      }
      // Also reached after a failure of the bridge, with `player` still null. Without an id the
      // player in `googleUser` stays.
      if (!player?.steamId) return;
      identity.steamUser = player;
      // Steam players share the field with Google's, and the prefix keeps the ids apart: 42
      // becomes `steam:42`.
      identity.googleUser = {
        provider: 'steam',
        name: player.name,
        sub: `steam:${player.steamId}`,
        picture: player.avatarUrl || '',
        countryCode: player.country || '',
      };
      identity.googleToken = null;
      identity.bumpRevision();
      deps.updateUserChip();
      deps.loadCachedUserState();
    },

    async ensureGoogleToken({ interactive = false, refused = false } = {}) {
      if (deps.isDirectDistribution) return ensureDirectToken(interactive);
      // On the web a known player is enough: the token comes back unchecked, even if it is null,
      // and no dialog opens unless the caller reports a refusal.
      const isWebPlayer = !isDesktopApp && Boolean(identity.googleUser?.sub);
      if (isWebPlayer || isGoogleTokenReallyValid()) {
        // The token is too old for the backend. Whoever it belongs to stays who they are, signed in again or not.
        if (refused && interactive) await deps.openAuthModal();
        return identity.googleToken;
      }
      // On the desktop without Steam the player goes along with the token, so the silent attempt
      // below is left for players who had no token to begin with.
      if (identity.googleToken) {
        identity.googleToken = null;
        remembered.forgetToken();
        clearInvalidGoogleSession();
      }
      if (!isSteamActive() && identity.googleUser && (await trySilentGoogleAuth()))
        return identity.googleToken;
      return interactive && (await deps.openAuthModal()) ? identity.googleToken : null;
    },

    restoreSavedGoogleSession(rawUser, token) {
      // Leaves the current identity alone, unlike a failure further down, which empties it.
      if (!rawUser || (isDesktopApp && !token)) return false;
      const tokenBefore = identity.googleToken;

      // Installs the player before the check, because `isGoogleValid` takes no argument and judges
      // what is current. Storing the player must succeed, too.
      function adopt(user: PlayerRecord): boolean {
        Object.assign(identity, { googleUser: user, googleToken: token || null });
        return isGoogleValid() && remembered.write(user, token);
      }

      let isRestored = false;
      try {
        isRestored = adopt(typeof rawUser === 'string' ? JSON.parse(rawUser) : rawUser);
      } catch {
        // Nobody can be read from it.
      }
      if (!isRestored) {
        Object.assign(identity, { googleUser: null, googleToken: null });
        return false;
      }
      // Restoring the token that was there already is no new credential.
      if (identity.googleToken !== tokenBefore) identity.bumpRevision();
      deps.loadCachedUserState();
      return true;
    },

    checkAndRefreshToken: () => void clearInvalidGoogleSession(),
  };
}
