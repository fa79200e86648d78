import { type EditorOverlayId, isAnotherOverlayOpen } from '../../input/overlay-presence';
import { consumeKey, isConfirmKey } from '../../runtime/dialog-keys';
import { isControllerKeyEvent } from '../../runtime/gameplay-keys';
import { isLevelScreenShown } from '../../runtime/start-screen';
import { enclosing } from '../events';
import { findAll, findOne, isUsable, openAssetPicker, removeMarks } from './elements';

export const FILE_BROWSER_ID = 'controller-file-browser';
export const CAMPAIGN_DIALOG_ID = 'editor-campaign-dialog';
export const WIZARD_ID = 'mission-wizard';
export const ASSET_PICKER_ID = 'editor-asset-picker';

export interface OpenDialog {
  root: HTMLElement;
  /** The id of the button that B presses. */
  close?: string;
  /** Finds what is focused first; without it, the first control is. */
  first?: string;
}

/** Of two that are open, the earlier one lies on top. */
const DIALOGS: readonly ({ open: string } & Omit<OpenDialog, 'root'>)[] = [
  {
    open: '#image-moderation-dialog.open',
    close: 'btn-image-moderation-close',
    first: '#btn-image-moderation-ok',
  },
  { open: '#editor-notice-dialog.open', close: 'btn-editor-notice-close' },
  {
    open: `#${FILE_BROWSER_ID}.active`,
    first: `.${FILE_BROWSER_ID}-entry, #${FILE_BROWSER_ID}:not(:has(.${FILE_BROWSER_ID}-entry)) button`,
  },
  { open: `#${CAMPAIGN_DIALOG_ID}.active`, close: 'btn-campaign-cancel' },
  // The world dialog stays open under its two questions.
  { open: '#editor-delete-level-dialog.open', close: 'btn-delete-level-close' },
  { open: '#editor-publish-world-dialog.open', close: 'btn-publish-world-close' },
  { open: '#create-world-modal.active', close: 'btn-cw-close', first: '#cw-name' },
  {
    open: '#editor-level-hint-dialog.open',
    close: 'btn-level-hint-close',
    first: '#editor-level-hint-input',
  },
  {
    open: `#${WIZARD_ID}.mw-active`,
    close: 'mw-close',
    first: '.mw-type-item, .mw-block-card, .mw-pill, #mw-btn-next, #mw-btn-confirm',
  },
  { open: '#editor-exit-dialog.open', close: 'btn-exit-close' },
  { open: '#editor-json-import-dialog.open', close: 'btn-json-import-close' },
];

export const DIALOG_CONTROLS = [
  'button',
  'input:not([type="file"])',
  'textarea',
  'select',
  '[role="button"]',
  '.create-world-bg-preview',
  '.create-world-color-swatch',
  '.cw-music-option',
  '.mw-type-item',
  '.mw-block-card',
  '.mw-pill',
].join();

/** The dialog that the controller drives now. */
export function activeDialog(document: Document): OpenDialog | null {
  for (const { open, close, first } of DIALOGS) {
    const root = findOne(document, open);
    if (root) return { root, close, first };
  }
  // A picker that the mouse has opened is left to the mouse.
  const picker = document.body.classList.contains('gamepad-active') ? openAssetPicker(document) : null;
  return picker && { root: picker, first: '#editor-asset-packs button' };
}

export const closeButtonOf = ({ root, close }: OpenDialog): HTMLElement | null =>
  (close ? root.ownerDocument.getElementById(close) : null) ??
  findOne(root, '[aria-label="Close"], [aria-label="Cancel"], .mw-close');

/** On the control of a dialog that a controller stands on. */
export const MODAL_FOCUS_MARK = 'editor-gamepad-modal-focus';

/**
 * The editor's questions have a choice of their own for the keys, which isn't seen beside a controller's mark. So the
 * first key after a controller presses what is marked, or takes the mark away.
 */
export function pressMarkedAnswer(document: Document, event: KeyboardEvent, useKeyboard: () => void): void {
  if (event.repeat || isControllerKeyEvent(event)) return;
  const marked = findOne(document, `.editor-session-dialog.open .${MODAL_FOCUS_MARK}`);
  if (!marked) return;
  // The question keeps the key from whoever notes the device.
  useKeyboard();
  if (!isConfirmKey(event)) {
    removeMarks(document, MODAL_FOCUS_MARK);
    // The mark has taken the focus from the question, which hears the next key only with it.
    const question = enclosing(marked, '.editor-session-dialog');
    if (!question?.contains(document.activeElement)) question?.focus({ preventScroll: true });
    return;
  }
  consumeKey(event);
  marked.click();
}

/**
 * A controller only marks a dialog's first control, and every text field. The first key after it finds the focus there:
 * a press presses it, and what is typed stands in the field.
 */
export function focusMarkedControl(document: Document, event: KeyboardEvent, useKeyboard: () => void): void {
  if (event.repeat || isControllerKeyEvent(event)) return;
  const root = activeDialog(document)?.root;
  // The browser of local files has keys of its own.
  if (!root || root.id === FILE_BROWSER_ID || isAnotherOverlayOpen(document, root.id as EditorOverlayId))
    return;
  const marked = root.contains(document.activeElement) ? null : findOne(root, `.${MODAL_FOCUS_MARK}`);
  if (!marked) return;
  // Else the field would open the on-screen keyboard.
  useKeyboard();
  marked.focus({ preventScroll: true });
  // While a world is being published, for one, its dialog takes neither text nor presses.
  if (document.activeElement !== marked) return;
  if (marked.matches('input, textarea, select')) {
    // All hear the key from the field: Enter does what it does there, and Backspace erases instead of going back.
    event.stopImmediatePropagation();
    const Press = event.constructor as typeof KeyboardEvent;
    if (!marked.dispatchEvent(new Press(event.type, event))) event.preventDefault();
  } else if (isConfirmKey(event)) {
    consumeKey(event);
    marked.click();
  }
}

/** Tab goes round in the open dialog, never on to what lies behind it. Inside, the browser knows the way. */
export function keepTabInDialog(document: Document, event: KeyboardEvent): void {
  if (event.key !== 'Tab' || event.defaultPrevented || event.isComposing) return;
  const root =
    activeDialog(document)?.root ?? (isLevelScreenShown(document) ? openAssetPicker(document) : null);
  if (!root || isAnotherOverlayOpen(document, root.id as EditorOverlayId)) return;
  const stops = findAll(root, 'a, button, input, select, summary, textarea, [tabindex]').filter(
    (control) => control.tabIndex >= 0 && isUsable(control),
  );
  const ahead = event.shiftKey ? root.DOCUMENT_POSITION_PRECEDING : root.DOCUMENT_POSITION_FOLLOWING;
  // A list that scrolls takes the focus, too, though it is no stop itself.
  const focused = root.contains(document.activeElement) ? document.activeElement : null;
  if (focused && stops.some((stop) => focused.compareDocumentPosition(stop) & ahead)) return;
  event.preventDefault();
  stops.at(event.shiftKey ? -1 : 0)?.focus();
}
