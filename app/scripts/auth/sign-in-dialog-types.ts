import type { RuntimeEnvironment, RuntimeWindow } from '../runtime/runtime-environment-types';

/** The one sign-in dialog, and the road that an attempt takes. */
export interface AuthModalController {
  /** True once the player has signed in, false when the attempt ends in any other way. */
  open(returnFocusElement?: Element | null): Promise<boolean>;
  /** Doesn't settle the attempt. */
  close(): void;
  cancel(): void;
  settle(isSignedIn: boolean): void;
  /** The dialog's layer, mounted if need be. */
  ensureView(): HTMLElement | null;
  /** Removes the markup; the attempt goes on. */
  releaseView(): void;
  readonly pending: boolean;
}

/** Google's own button. */
export interface GoogleIdentityButton {
  /** False when Google's script couldn't be loaded. */
  initialize(): Promise<boolean>;
  readonly initialized: boolean;
}

export interface AuthWindowControllerDeps
  extends Pick<RuntimeEnvironment, 'window' | 'document' | 'startTimeout'> {
  isDesktopApp: boolean;
  isFullscreenActive(): boolean;
  requestFullscreenRoot(): unknown;
}

/** Gives focus and fullscreen back after a sign-in outside the page. */
export interface AuthWindowController {
  remember(element?: Element | null): void;
  restoreFocus(element?: Element | null): void;
  tryRestoreFullscreen(): void;
}

export interface WebAuthBridgeDeps extends Pick<RuntimeEnvironment, 'window' | 'crypto'> {
  PageBroadcastChannel: RuntimeWindow['BroadcastChannel'];
  language(): string;
  isDesktopApp: boolean;
  onCredential(credential: string): unknown;
  onCancelled(): void;
}

/** The sign-in in a window of its own, for a game that is served from this machine. */
export interface WebAuthBridge {
  /** False when the browser allowed no window. */
  open(): boolean;
  /** Ends the attempt. */
  clear(): void;
  /** The page's own origin when none is given. */
  isLocalOrigin(origin?: string): boolean;
  release(): void;
}

export interface SignInDialogParts {
  createAuthModalController(deps: object): AuthModalController;
  createGoogleIdentityButton(deps: object): GoogleIdentityButton;
  createAuthWindowController(deps: AuthWindowControllerDeps): AuthWindowController;
  createWebAuthBridge(deps: WebAuthBridgeDeps): WebAuthBridge;
  /** Puts the custom button into the dialog; false when none is mounted. */
  renderGoogleAuthButton(document: RuntimeWindow['document'], label: string, onClick: () => void): boolean;
  /** Leaves nothing on the page but the message. */
  renderAuthCompleteView(document: RuntimeWindow['document'], message: string): void;
}
