import type { RuntimeWindow } from '../runtime/runtime-environment-types';

/** What is used of Google's sign-in client, once its script has loaded. */
export interface GoogleIdentityClient {
  initialize(options: Record<string, unknown>): void;
  renderButton(parent: HTMLElement, options: Record<string, unknown>): void;
  /** Offers the accounts that it knows, without the player's asking. */
  prompt(): void;
  /** It no longer picks an account by itself. */
  disableAutoSelect(): void;
}

export const findGoogleIdentity = (window: RuntimeWindow): GoogleIdentityClient | undefined =>
  window.google?.accounts?.id;
