import type { RuntimeEnvironment } from '../runtime/runtime-environment-types';
import type { DesktopIdentityBridge } from './desktop-bridge';
import { isDesktopSignInAddress } from './desktop-sign-in-address';
import { renderAuthCompleteView, renderGoogleAuthButton } from './dialog/auth-view';
import type { PlayerRecord, SteamPlayer } from './identity-types';
import type { PublicProfile } from './profile-state';

export interface AuthViewHelpersDeps extends Pick<RuntimeEnvironment, 'window' | 'document'> {
  isDesktopApp: boolean;
  desktopBridge: DesktopIdentityBridge | undefined;
  translate(key: string): string;
  language(): string;
  steamUser(): SteamPlayer | null;
  googleUser(): PlayerRecord | null;
  profile(): PublicProfile | null | undefined;
  /** True when the browser allowed the window. */
  openWebPopup(): boolean;
  releaseDialogMarkup(): void;
  restoreWebSplashView(document: Document): unknown;
}

/** Small things that the identity shows, and what the page's address says about the sign-in. */
export interface AuthViewHelpers {
  /** The desktop app opened this page in the system's browser, for its sign-in. */
  isDesktopSignInPageRequest(): boolean;
  /** Google's own button works here. */
  canUseDirectLocalGoogleAuth(): boolean;
  renderLocalWebAuthButton(): boolean;
  renderDesktopAuthButton(): boolean;
  profilePictureUrl(): string;
  avatarDisplayUrl(): string;
  /** Hands the credential to the desktop app; false when it isn't for the app, or can't get there. */
  redirectDesktopSignInCredential(credential: string): boolean;
  restoreWebSplashOnBoot(): void;
}

/** Where developers serve the game; Google knows the address. */
const DEVELOPMENT_ORIGIN = 'http://localhost:8765';
const BASE64 = /^[A-Za-z0-9+/=]+$/;

export function createAuthViewHelpers(deps: AuthViewHelpersDeps): AuthViewHelpers {
  const { window, document, isDesktopApp } = deps;

  function isDesktopSignInPageRequest(): boolean {
    try {
      return isDesktopSignInAddress(window.location);
    } catch {
      return false;
    }
  }

  const renderButton = (onClick: () => void): boolean =>
    renderGoogleAuthButton(document, deps.translate('auth.googleDesktop'), onClick);

  async function startSystemBrowser(): Promise<void> {
    try {
      await deps.desktopBridge?.startGoogleAuth?.(deps.language());
    } catch {
      // The button is still there.
    }
  }

  function profilePictureUrl(): string {
    const steam = deps.steamUser();
    const own = steam ? steam.avatarUrl : deps.googleUser()?.picture;
    return String(own || deps.profile()?.picture || '').trim();
  }

  return {
    isDesktopSignInPageRequest,
    profilePictureUrl,

    canUseDirectLocalGoogleAuth: () => !isDesktopApp && window.location.origin === DEVELOPMENT_ORIGIN,

    renderLocalWebAuthButton: () =>
      renderButton(() => {
        if (deps.openWebPopup()) deps.releaseDialogMarkup();
      }),

    renderDesktopAuthButton: () => isDesktopApp && renderButton(() => void startSystemBrowser()),

    avatarDisplayUrl() {
      const portrait = deps.profile()?.avatarJpeg;
      if (!deps.steamUser()?.avatarUrl && portrait && BASE64.test(portrait)) {
        return `data:image/jpeg;base64,${portrait}`;
      }
      return profilePictureUrl();
    },

    redirectDesktopSignInCredential(credential) {
      if (!credential || !isDesktopSignInPageRequest()) return false;
      try {
        window.location.href = `quorravel://auth?credential=${encodeURIComponent(credential)}`;
      } catch {
        return false;
      }
      renderAuthCompleteView(document, deps.translate('auth.loginComplete'));
      return true;
    },

    restoreWebSplashOnBoot() {
      if (!isDesktopApp && !isDesktopSignInPageRequest()) deps.restoreWebSplashView(document);
    },
  };
}
