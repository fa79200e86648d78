/*
 * Builds the desktop quit dialog and remembers it for its document, so that repeated mounts share
 * one element. Mounting hands back the connected dialog or appends a new one; `fresh` tells the
 * caller which, and a fresh one has no listeners yet. Releasing removes and forgets it, so the
 * next mount starts anew.
 */
import { en } from '../i18n/en';

const text = (key: keyof typeof en, tag: string, attributes = ''): string =>
  `<${tag} ${attributes} data-i18n="${key}">${en[key]}</${tag}>`;

const MARKUP = `
<div class="editor-exit-card desktop-quit-card" role="dialog" aria-modal="true" aria-labelledby="desktop-quit-title" aria-describedby="desktop-quit-body">
  <button id="btn-desktop-quit-close" class="editor-exit-close" type="button" data-i18n-aria="ui.close" aria-label="${en['ui.close']}">×</button>
  ${text('desktop.quit.title', 'h2', 'id="desktop-quit-title"')}
  ${text('desktop.quit.body', 'p', 'id="desktop-quit-body"')}
  <div class="editor-exit-btns">
    ${text('desktop.quit.cancel', 'button', 'id="btn-desktop-quit-cancel" type="button"')}
    ${text('desktop.quit.exit', 'button', 'id="btn-desktop-quit-confirm" type="button"')}
  </div>
</div>`;

const dialogs = new WeakMap<Document, HTMLElement>();

export interface DesktopQuitView {
  /** The backdrop with the card on it. */
  dialog: HTMLElement;
  /** False when it was mounted before. */
  fresh: boolean;
}

export function mountDesktopQuitView(document: Document): DesktopQuitView {
  const present = dialogs.get(document);
  // A remembered dialog counts only while it is still in the page. If it was taken out by other
  // means, a new one is built and takes its place in the map.
  if (present?.isConnected) return { dialog: present, fresh: false };
  const dialog = document.createElement('div');
  dialog.id = 'desktop-quit-dialog';
  dialog.innerHTML = MARKUP;
  document.body.append(dialog);
  dialogs.set(document, dialog);
  return { dialog, fresh: true };
}

export function releaseDesktopQuitView(document: Document): void {
  dialogs.get(document)?.remove();
  dialogs.delete(document);
}
