/**
 * Builds the sign-out dialog and keeps one for each document. Mounting returns the dialog that is
 * still in the page or makes a new one, and tells the caller which, so that listeners are bound
 * once. The texts are left empty for the caller to fill in, and the order of the buttons is the
 * order that the caller's indexes count.
 */
const MARKUP = `
<div class="settings-signout-card">
  <svg class="settings-signout-icon" viewBox="0 0 24 24" aria-hidden="true"><path d="M12 3v9M6.5 6.5a8 8 0 1 0 11 0"/></svg>
  <h2 id="settings-signout-title" data-i18n="settings.signOutTitle"></h2>
  <p id="settings-signout-body" data-i18n="settings.signOutWebBody"></p>
  <div class="settings-signout-actions">
    <button type="button" id="btn-settings-signout-confirm" data-i18n="settings.signOutConfirm"></button>
    <button type="button" id="btn-settings-signout-cancel" data-i18n="settings.signOutCancel"></button>
  </div>
</div>`;

/**
 * Weak keys let a discarded document go together with its dialog.
 */
const dialogs = new WeakMap<Document, HTMLElement>();

/** `fresh` is false when the dialog is there already. */
export function mountSignoutView(document: Document): { dialog: HTMLElement; fresh: boolean } {
  const mounted = dialogs.get(document);
  // A dialog that something else took out of the page counts as gone, and the new one replaces its
  // entry.
  if (mounted?.isConnected) return { dialog: mounted, fresh: false };
  const dialog = document.createElement('div');
  dialog.id = 'settings-signout-dialog';
  dialog.setAttribute('role', 'dialog');
  dialog.setAttribute('aria-modal', 'true');
  dialog.setAttribute('aria-labelledby', 'settings-signout-title');
  dialog.setAttribute('aria-describedby', 'settings-signout-body');
  dialog.innerHTML = MARKUP;
  document.body.append(dialog);
  dialogs.set(document, dialog);
  return { dialog, fresh: true };
}

export function releaseSignoutView(document: Document): void {
  dialogs.get(document)?.remove();
  dialogs.delete(document);
}
