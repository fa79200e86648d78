import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';
import { findDesktopBridge } from '../desktop-bridge';
import type { GOOGLE_GSI_STATE_KEY } from '../google-sign-in-settings';
import { findAuthView, findButtonHolder, mountAuthView, releaseAuthView } from './auth-view';

export interface AuthModalControllerDeps extends Pick<RuntimeEnvironment, 'window' | 'document'> {
  /** The window's property that holds what the page knows of Google's sign-in. */
  stateKey: typeof GOOGLE_GSI_STATE_KEY;
  isDesktopApp: boolean;
  stopAttractor(): void;
  resetAttractor(): void;
  applyI18n(): void;
  translate(key: string): string;
  language(): string;
  rememberFocus(element: Element | null): void;
  restoreFocus(): void;
  tryRestoreFullscreen(): void;
  isLocalWebOrigin(): boolean;
  canUseDirectLocalGoogleAuth(): boolean;
  /** False when Google's button can't be had. */
  initGoogle(): Promise<boolean>;
  /** False when the browser allowed no window. */
  openLocalWebAuthWindow(): boolean;
  renderLocalWebAuthButton(): unknown;
  clearLocalWebAuth(): void;
}

/** The one sign-in dialog, and the road that an attempt takes. */
export interface AuthModalController {
  /** True once the player has signed in, false when the attempt ends in any other way. */
  open(returnFocusElement?: Element | null): Promise<boolean>;
  /** Doesn't settle the attempt. */
  close(): void;
  cancel(): void;
  settle(isSignedIn: boolean): void;
  /** The dialog's layer, mounted if need be. */
  ensureView(): HTMLElement;
  /** Removes the markup; the attempt goes on. */
  releaseView(): void;
  readonly pending: boolean;
}

export function createAuthModalController(deps: AuthModalControllerDeps): AuthModalController {
  const { window, document } = deps;
  let resolvePending: ((isSignedIn: boolean) => void) | null = null;
  /** Rises with every opening and closing: what answers an earlier one comes too late. */
  let generation = 0;

  function settle(isSignedIn: boolean): void {
    const resolve = resolvePending;
    resolvePending = null;
    resolve?.(Boolean(isSignedIn));
  }

  function ensureView(): HTMLElement {
    const { modal, fresh } = mountAuthView(document);
    if (fresh) {
      modal.querySelector('#auth-cancel-btn')!.addEventListener('click', cancel);
      deps.applyI18n();
    }
    return modal;
  }

  function releaseView(): void {
    const google = window[deps.stateKey];
    if (google && google.renderedWrap === findButtonHolder(document)) google.renderedWrap = null;
    releaseAuthView(document);
  }

  function close(): void {
    generation += 1;
    deps.clearLocalWebAuth();
    findAuthView(document)?.classList.remove('active');
    releaseView();
    deps.resetAttractor();
  }

  function cancel(): void {
    close();
    deps.restoreFocus();
    settle(false);
    deps.tryRestoreFullscreen();
  }

  function showSubtitle(key: string): void {
    const subtitle = findAuthView(document)?.querySelector('.auth-subtitle');
    if (subtitle) subtitle.textContent = deps.translate(key);
  }

  async function signInWithSystemBrowser(attempt: number): Promise<void> {
    releaseView();
    const start = async () => findDesktopBridge(window)?.startGoogleAuth?.(deps.language());
    const hasStarted = await start().catch(() => false);
    if (hasStarted || attempt !== generation) return;
    settle(false);
    deps.restoreFocus();
  }

  function signInWithPopup(): void {
    if (deps.openLocalWebAuthWindow()) {
      releaseView();
      return;
    }
    // A browser that refuses the window now allows it for a click.
    deps.renderLocalWebAuthButton();
    ensureView().classList.add('active');
  }

  async function signInWithGoogleButton(attempt: number): Promise<void> {
    ensureView().classList.add('active');
    // Without a word the player would wait before an empty dialog.
    if (!(await deps.initGoogle()) && attempt === generation) showSubtitle('auth.directError');
  }

  return {
    open(returnFocusElement = document.activeElement) {
      settle(false);
      generation += 1;
      deps.stopAttractor();
      if (!deps.isDesktopApp) ensureView();
      showSubtitle('auth.modalSubtitle');
      deps.rememberFocus(returnFocusElement);

      return new Promise((resolve) => {
        resolvePending = resolve;
        if (deps.isDesktopApp) void signInWithSystemBrowser(generation);
        else if (deps.isLocalWebOrigin() && !deps.canUseDirectLocalGoogleAuth()) signInWithPopup();
        else void signInWithGoogleButton(generation);
      });
    },
    close,
    cancel,
    settle,
    ensureView,
    releaseView,
    get pending() {
      return resolvePending !== null;
    },
  };
}
