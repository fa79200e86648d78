/*
 * Builds the sign-in dialog's markup and keeps at most one mounted dialog for each document.
 * Mounting, finding and releasing share a weak map from document to dialog element, and the button
 * is rendered into whatever dialog that map yields. Mounting only adds the element to the page;
 * showing it and wiring its cancel button are left to the caller. A separate function replaces the
 * whole page with a closing message.
 */
import { en } from '../../i18n/en';

/**
 * The English text is there from the start, and data-i18n keeps the key for a later translation.
 * Values enter the markup unescaped, so pass literals only.
 */
const text = (key: keyof typeof en, tag: string, attributes: string): string =>
  `<${tag} ${attributes} data-i18n="${key}">${en[key]}</${tag}>`;

const PADLOCK = `
<svg class="auth-lock" viewBox="0 0 64 64" aria-hidden="true">
  <path class="auth-lock-shackle" d="M21 29v-9a11 11 0 0 1 22 0v9" />
  <rect class="auth-lock-body" x="12" y="27" width="40" height="31" rx="7" />
  <path class="auth-lock-hole" d="M32 35a4.5 4.5 0 0 0-2.3 8.4L29 50h6l-.7-6.6A4.5 4.5 0 0 0 32 35z" />
</svg>`;

/**
 * The controller finds the cancel button by its id and the subtitle by its class, and
 * aria-labelledby needs the title's id: change them together.
 */
const MARKUP = `
<div id="auth-card" role="dialog" aria-modal="true" aria-labelledby="auth-title">
  ${PADLOCK}
  ${text('auth.modalTitle', 'h2', 'id="auth-title" class="auth-title"')}
  ${text('auth.modalSubtitle', 'p', 'class="auth-subtitle"')}
  <div id="auth-google-btn-wrap"></div>
  ${text('auth.cancel', 'button', 'id="auth-cancel-btn" class="auth-cancel-btn" type="button"')}
</div>`;

const dialogs = new WeakMap<Document, HTMLElement>();

export interface AuthView {
  /** The backdrop with the card on it. */
  modal: HTMLElement;
  /** False when it was mounted before. */
  fresh: boolean;
}

/**
 * An element that something else took off the page counts as not mounted, so the next mount builds
 * a new one.
 */
export function findAuthView(document: Document): HTMLElement | null {
  const modal = dialogs.get(document);
  return modal?.isConnected ? modal : null;
}

/** Where the dialog's sign-in button stands; null while no dialog is mounted. */
export const findButtonHolder = (document: Document): HTMLElement | null =>
  findAuthView(document)?.querySelector('#auth-google-btn-wrap') ?? null;

/**
 * Callers attach listeners only when fresh is true; doing so on a reused dialog would make one
 * click act twice.
 */
export function mountAuthView(document: Document): AuthView {
  const present = findAuthView(document);
  if (present) return { modal: present, fresh: false };
  const modal = document.createElement('div');
  modal.id = 'auth-modal';
  modal.innerHTML = MARKUP;
  document.body.append(modal);
  dialogs.set(document, modal);
  return { modal, fresh: true };
}

export function releaseAuthView(document: Document): void {
  dialogs.get(document)?.remove();
  dialogs.delete(document);
}

/** Puts the game's own button into the dialog; false when none is mounted. */
export function renderGoogleAuthButton(document: Document, label: string, onClick: () => void): boolean {
  const holder = findButtonHolder(document);
  if (!holder) return false;
  const button = document.createElement('button');
  button.type = 'button';
  button.className = 'auth-desktop-google-btn';
  button.innerHTML = '<span class="auth-desktop-google-mark" aria-hidden="true"></span><span></span>';
  // The label goes in as text, so characters such as < are shown and not parsed.
  button.lastElementChild!.textContent = label;
  button.addEventListener('click', () => onClick());
  // Replaces what the holder had, so rendering twice still leaves one button.
  holder.replaceChildren(button);
  return true;
}

/** Leaves nothing on the page but the message. */
export function renderAuthCompleteView(document: Document, message: string): void {
  const panel = document.createElement('main');
  panel.className = 'auth-complete';
  panel.innerHTML = '<h1>Quorravel</h1><p></p>';
  panel.lastElementChild!.textContent = message;
  // This also detaches a mounted dialog, which findAuthView then reports as null.
  document.body.replaceChildren(panel);
}
