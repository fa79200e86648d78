/*
 * Restores the remembered player at start, on one of three roads: the web page, the desktop build
 * with direct accounts, or the Steam build. A road first settles who is signed in, then refreshes
 * the user chip and starts the online check, and after that brings the profile up to date and
 * flushes the queue. The shared state is identity, which the session and account calls may change,
 * so it is read again after them.
 */
import type { AuthIdentitySession } from './auth-identity-session';
import type { AuthIdentityState } from './auth-identity-state';
import type { DesktopIdentityBridge } from './desktop-bridge';
import type { DirectAccountSession } from './direct-account-session';
import type { RememberedIdentity } from './remembered-identity';

export interface RememberedSessionLoaderDeps {
  botRunner: boolean;
  isDesktopApp: boolean;
  isDirectDistribution: boolean;
  identity: AuthIdentityState;
  remembered: RememberedIdentity;
  desktopBridge: DesktopIdentityBridge | undefined;
  session: Pick<
    AuthIdentitySession,
    'initSteamAuth' | 'restoreSavedGoogleSession' | 'removeStoredGoogleToken'
  >;
  directAccount: DirectAccountSession;
  isSteamActive(): boolean;
  updateUserChip(): void;
  /** Asks whether the backend lets the player play online. */
  validateOnline(options: { force: true }): unknown;
  syncProfile(): unknown;
  loadProfile(options: { force: true }): unknown;
  flushQueue(): unknown;
}

/** Brings back, once per runtime instance, the player who was signed in when the game was closed. */
export interface RememberedSessionLoader {
  /** Settles when the player's profile is up to date, too. */
  restore(): Promise<void>;
}

/**
 * The action is called inside the try, so a synchronous throw is swallowed like a rejected
 * promise, and the steps that follow still run.
 */
async function quietly(action: () => unknown): Promise<void> {
  try {
    await action();
  } catch {
    // The profile is brought up to date again at the next start.
  }
}

export function createRememberedSessionLoader(deps: RememberedSessionLoaderDeps): RememberedSessionLoader {
  const { identity, remembered, session } = deps;

  // The online check isn't awaited: restore() can settle before its answer is there.
  function refreshOnlineStatus(): void {
    deps.updateUserChip();
    void quietly(() => deps.validateOnline({ force: true }));
  }

  // The steps run one after another, and a failed one doesn't hold up the next. Without a player
  // there is nothing to bring up to date.
  async function syncDesktopProfile(): Promise<void> {
    if (!identity.googleUser) return;
    await quietly(deps.syncProfile);
    await quietly(() => deps.loadProfile({ force: true }));
    await quietly(deps.flushQueue);
  }

  async function restoreDirectPlayer(): Promise<void> {
    const directAuth = deps.desktopBridge?.directAuth;
    if (!directAuth?.restore) return deps.updateUserChip();
    // Taken before the wait. If it has changed afterwards, the restored account is neither
    // accepted nor rejected, and the newer sign-in stands.
    const { revision } = identity;
    try {
      const account = await directAuth.restore();
      // Somebody may have signed in while this took its time.
      if (identity.revision === revision && !deps.directAccount.accept(account)) deps.directAccount.reject();
      session.removeStoredGoogleToken();
      refreshOnlineStatus();
    } catch {
      // After a failure the chip is still drawn, but neither the online check nor the profile
      // steps run.
      return deps.updateUserChip();
    }
    await syncDesktopProfile();
  }

  async function restoreSteamBuildPlayer(): Promise<void> {
    await quietly(session.initSteamAuth);
    const { user, token } = remembered.read();
    // Steam goes first, so this has to come after initSteamAuth. A saved Google player needs both
    // user and token here, while the web page tries with the user alone.
    if (!deps.isSteamActive() && user && token) session.restoreSavedGoogleSession(user, token);
    refreshOnlineStatus();
    await syncDesktopProfile();
  }

  async function restoreWebPlayer(): Promise<void> {
    const { user, token } = remembered.read();
    if (user) session.restoreSavedGoogleSession(user, token);
    refreshOnlineStatus();
    // A player restored without a token stays in identity, but the profile isn't loaded and the
    // queue isn't flushed.
    if (!identity.googleToken || !identity.googleUser) return;
    await quietly(() => deps.loadProfile({ force: true }));
    await quietly(deps.flushQueue);
  }

  return {
    async restore() {
      if (deps.botRunner) return;
      if (!deps.isDesktopApp) return restoreWebPlayer();
      // Lets the caller's synchronous code finish before a desktop road begins; the web road
      // starts within the call itself.
      await undefined;
      return deps.isDirectDistribution ? restoreDirectPlayer() : restoreSteamBuildPlayer();
    },
  };
}
