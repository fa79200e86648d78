import type { SignInDialogParts } from '../../auth/sign-in-dialog-types';

/** Stands in for the sign-in dialog until it is built: nobody signs in, everyone plays as a guest. */
export const ABSENT_SIGN_IN_DIALOG: SignInDialogParts = {
  createAuthModalController: () => ({
    open: async () => false,
    close() {},
    cancel() {},
    settle() {},
    ensureView: () => null,
    releaseView() {},
    pending: false,
  }),
  createGoogleIdentityButton: () => ({ initialize: async () => false, initialized: false }),
  createAuthWindowController: () => ({ remember() {}, restoreFocus() {}, tryRestoreFullscreen() {} }),
  createWebAuthBridge: () => ({ open: () => false, clear() {}, isLocalOrigin: () => false, release() {} }),
  renderGoogleAuthButton: () => false,
  renderAuthCompleteView() {},
};

/** The settings and the main menu don't offer what doesn't open. */
export function hideSignInButton(settings: HTMLElement): void {
  settings.querySelector<HTMLElement>('#settings-session-btn')?.style.setProperty('display', 'none');
}

export function withoutSignInFooter(menu: HTMLElement): HTMLElement {
  menu.querySelector('#start-footer')?.remove();
  return menu;
}
