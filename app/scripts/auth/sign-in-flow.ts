/*
 * Takes a sign-in credential along one of three paths. On the page opened for the desktop app it
 * is handed on and nothing here changes; in the direct distribution it is exchanged for an account
 * asynchronously; otherwise its token is parsed and becomes the live identity at once. The last
 * two paths meet in one closing sequence, which refreshes the online state, closes the dialog and
 * starts a profile sync that nobody waits for. The identity object is shared and changed in place,
 * so it must be set before the steps that follow from it.
 */
import type { AuthIdentityState } from './auth-identity-state';
import type { DirectAccount } from './desktop-bridge';
import type { DirectAccessState } from './direct-access-state';
import type { DirectAccountSession } from './direct-account-session';
import { parseJwt } from './google-token';
import type { PlayerRecord } from './identity-types';
import type { ProfileStateSession } from './profile-state-session';
import type { RememberedIdentity } from './remembered-identity';

export interface GoogleSignInFlowDeps {
  identity: AuthIdentityState;
  directAccess: DirectAccessState;
  directAccount: DirectAccountSession;
  remembered: RememberedIdentity;
  profileState: Pick<ProfileStateSession, 'state' | 'loadedSub'>;
  isDirectDistribution: boolean;
  /** The page was opened for the desktop app: the credential is for the app. */
  isDesktopSignInPage(): boolean;
  redirectDesktopSignIn(credential: string): boolean;
  exchangeDirectCredential(credential: string): Promise<DirectAccount | undefined>;
  loadCachedUserState(): unknown;
  updateUserChip(): void;
  validateOnline(options: { force: true }): unknown;
  /** Ends what the menu shows by itself while nobody plays. */
  returnFromAttractor(): unknown;
  closeAuthModal(): void;
  restoreFocus(): void;
  settleAuthModal(isSignedIn: boolean): void;
  restoreFullscreen(): void;
  ensureAuthView(): Pick<HTMLElement, 'querySelector' | 'classList'> | null;
  renderDesktopAuthButton(): unknown;
  syncProfile(): Promise<void>;
  flushQueue(): Promise<void>;
  translate(key: string): string;
  warn(message: string, error: unknown): void;
}

/** Turns a credential into the live identity, and brings everything that depends on it up to date. */
export interface GoogleSignInFlow {
  /** True when the credential was taken, also while the direct distribution still exchanges it. */
  complete(credential: string): boolean;
  completeDirect(credential: string): Promise<void>;
}

export function createGoogleSignInFlow(deps: GoogleSignInFlowDeps): GoogleSignInFlow {
  const { identity, remembered, profileState } = deps;

  /** For a token that names no picture: the one that this same player had. */
  function knownPicture(sub: string | undefined): string {
    // Both sources count only if they belong to the same `sub`, so one player's picture can't pass
    // to another. The live identity goes first, then the loaded profile, then an empty string.
    const held = identity.googleUser?.sub === sub ? identity.googleUser?.picture : '';
    const profile = profileState.loadedSub === sub ? profileState.state?.profile : null;
    return held || profile?.picture || '';
  }

  async function bringProfileUpToDate(): Promise<void> {
    try {
      // The queue is flushed only after a successful sync; if the sync fails, the flush isn't
      // tried in this round.
      await deps.syncProfile();
      await deps.flushQueue();
    } catch {
      // What couldn't be sent stays in the queue.
    }
  }

  function welcome(): void {
    // The async wrapper turns a synchronous throw into a rejection too, so neither kind of failure
    // stops the steps below.
    void (async () => deps.validateOnline({ force: true }))().catch(() => {});
    deps.returnFromAttractor();
    deps.closeAuthModal();
    deps.restoreFocus();
    deps.settleAuthModal(true);
    void bringProfileUpToDate();
    deps.restoreFullscreen();
  }

  function showDirectError(): void {
    const dialog = deps.ensureAuthView();
    const subtitle = dialog?.querySelector('.auth-subtitle');
    if (subtitle) subtitle.textContent = deps.translate('auth.directError');
    dialog?.classList.add('active');
    deps.renderDesktopAuthButton();
  }

  async function completeDirect(credential: string): Promise<void> {
    try {
      const account = await deps.exchangeDirectCredential(credential);
      // A refused account is thrown so that it ends in the same catch as a failed exchange. The
      // remembered token is forgotten only after this check, so a refusal leaves it in place.
      if (!deps.directAccount.accept(account)) throw new Error('DIRECT_SESSION_REJECTED');
      remembered.forgetToken();
      deps.updateUserChip();
      welcome();
    } catch (error) {
      deps.warn('Direct sign-in failed', error);
      deps.directAccess.setAuthenticated(false);
      showDirectError();
      deps.settleAuthModal(false);
      deps.updateUserChip();
    }
  }

  return {
    completeDirect,

    complete(credential) {
      if (!credential) return false;
      // This comes before anything touches the identity: the credential is for the app, and the
      // page itself signs nobody in.
      if (deps.isDesktopSignInPage()) return deps.redirectDesktopSignIn(credential);
      if (deps.isDirectDistribution) {
        // The caller gets true before the exchange ends. The outcome is reported later, through
        // `settleAuthModal`.
        void completeDirect(credential);
        return true;
      }
      const { name, email, sub = '', picture } = parseJwt(credential);
      // The picture must be looked up before the identity is replaced below, since `knownPicture`
      // reads the player held until now.
      const player: PlayerRecord = { name, email, sub, picture: picture || knownPicture(sub) };
      const before = identity.googleUser?.sub;
      // Keeps the first player of a chain: going from a to b gives a, and going on from b to c
      // still gives a. With nobody signed in before, it is empty.
      const formerSub = before ? identity.formerSub || before : '';
      Object.assign(identity, { googleUser: player, googleToken: credential, formerSub });
      identity.bumpRevision();
      remembered.write(player, credential);
      deps.loadCachedUserState();
      deps.updateUserChip();
      welcome();
      return true;
    },
  };
}
