/*
 * Turns a finished set of mode flags into the dialog's title, footer buttons and disabled
 * controls. It decides nothing about rights and keeps no state; the caller works out the flags.
 * Setting the mode updates the buttons first and ends with the read-only pass, which can also be
 * run alone when just the lock changes.
 */
import { setKeyedText } from '../../i18n/keyed-text';
import { buttonById } from '../persistence/buttons';
import { worldModal } from './elements';

export interface WorldModalMode {
  edit: boolean;
  isCampaign: boolean;
  isPublished: boolean;
  adminPendingReview: boolean;
  locked: boolean;
  /** The editor has unsaved changes. */
  dirty: boolean;
}

export interface WorldModalModeViewDeps {
  document: Document;
  translate(key: string): string;
  closeColorPalette(): void;
}

/** The title, the footer and the read-only look of the world dialog. */
export interface WorldModalModeView {
  setMode(mode: WorldModalMode): void;
  applyReadOnly(locked: boolean, adminPendingReview: boolean): void;
}

/**
 * The Delete button is left out because its lock has an exception, handled separately. The options
 * in the strips are matched by class, so those added after a pass stay enabled until the next one.
 */
const LOCKED_CONTROLS = `#cw-name, #cw-description, #cw-accent, #cw-color-swatch, #cw-bg-file, #cw-map-file,
  #cw-is-campaign, #cw-music-left, #cw-music-right, #cw-assets-left, #cw-assets-right,
  .cw-music-option, .cw-asset-help-btn, .cw-color-option, .cw-asset-option, #btn-cw-create`;

export function createWorldModalModeView(deps: WorldModalModeViewDeps): WorldModalModeView {
  const { document, translate } = deps;

  // Also resets the disabled state, to enabled unless told otherwise, so any lock on a button has
  // to be applied after this call.
  function showButton(id: string, shown: boolean, key: string, disabled = false): void {
    const button = buttonById(document, id);
    if (!button) return;
    button.style.display = shown ? '' : 'none';
    button.disabled = disabled;
    setKeyedText(button, key, translate);
  }

  function applyReadOnly(locked: boolean, adminPendingReview: boolean): void {
    const modal = worldModal(document);
    if (!modal) return;
    modal.classList.toggle('readonly-mode', locked);
    for (const control of modal.querySelectorAll(LOCKED_CONTROLS))
      control.toggleAttribute('disabled', locked);
    // The previews are divs, on which a disabled attribute has no effect, so they are marked for
    // assistive technology and taken out of the tab order instead.
    for (const picker of modal.querySelectorAll('#cw-color-swatch, #cw-bg-preview, #cw-map-preview')) {
      picker.setAttribute('aria-disabled', String(locked));
      picker.setAttribute('tabindex', locked ? '-1' : '0');
    }
    // An open palette would otherwise stay on screen over a locked dialog.
    if (locked) deps.closeColorPalette();
    // Delete stays usable for a world that awaits an admin's review: locked true and pending true
    // give disabled false, while locked true and pending false give true.
    buttonById(modal, 'btn-cw-delete')?.toggleAttribute('disabled', locked && !adminPendingReview);
  }

  function setMode({
    edit,
    isCampaign,
    isPublished,
    adminPendingReview,
    locked,
    dirty,
  }: WorldModalMode): void {
    const modal = worldModal(document);
    if (!modal) return;
    const titleKey = edit ? 'createWorld.editTitle' : 'createWorld.title';
    modal.classList.toggle('edit-mode', edit);
    // Key and label change together, so a later translation pass that reads the data attribute
    // finds the title of the current mode.
    modal.dataset.i18nAria = titleKey;
    modal.setAttribute('aria-label', translate(titleKey));
    setKeyedText(modal.querySelector('.create-world-title'), titleKey, translate);
    const campaignRow = document.getElementById('cw-campaign-row');
    if (campaignRow) campaignRow.style.display = edit ? 'none' : '';

    // Review replaces the usual footer: Create and Publish give way to Reject and Approve.
    const inReview = edit && adminPendingReview;
    showButton('btn-cw-create', !inReview, edit ? 'createWorld.save' : 'createWorld.create');
    showButton('btn-cw-cancel', !edit, 'createWorld.cancel');
    showButton('btn-cw-delete', edit && !isCampaign, 'editor.deleteWorldConfirm');
    showButton(
      'btn-cw-publish',
      edit && !isCampaign && !inReview,
      isPublished ? 'worlds.hide' : 'worlds.publish',
    );
    buttonById(modal, 'btn-cw-publish')?.classList.toggle('is-withdraw', isPublished);
    showButton('btn-cw-reject', inReview, 'worlds.reject');
    // Approve is disabled while there are unsaved changes.
    showButton('btn-cw-approve', inReview, 'worlds.approve', inReview && dirty);
    // Must come last, because showing the Create and Delete buttons has just cleared their
    // disabled state.
    applyReadOnly(locked, adminPendingReview);
  }

  return { setMode, applyReadOnly };
}
