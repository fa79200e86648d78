/*
 * Builds the HTML of the session dialogs as one string when the module loads. Small helpers make a
 * text element, a button and a card, and the constants below fill one card for each dialog. The
 * texts start in English and carry their translation key, so a later pass can replace them. The
 * view finds the parts by their ids, which must therefore match on both sides.
 */
import { en } from '../../i18n/en';

/**
 * Limits the helpers to existing keys, so a misspelt one fails the type check.
 */
type TextKey = keyof typeof en;

const english = (key: TextKey): string => en[key];

/**
 * Nothing is escaped: attributes, key and English text go into the HTML as they are, so all of
 * them must be valid markup.
 */
const text = (tag: string, attributes: string, key: TextKey): string =>
  `<${tag} ${attributes} data-i18n="${key}">${english(key)}</${tag}>`;

/**
 * The look becomes the end of the class name: "danger" gives editor-action-danger.
 */
const button = (id: string, look: 'primary' | 'danger' | 'cancel', key: TextKey): string =>
  text('button', `id="${id}" class="editor-action-${look}" type="button"`, key);

/**
 * The close button comes first, ahead of the content and the answers, and so does it in the tab
 * order. Its label has a key of its own, because the visible sign is not a text to translate.
 */
const card = (
  closeId: string,
  content: string,
  buttons: string[],
  closeKey: TextKey = 'ui.close',
): string => `
  <div class="editor-exit-card">
    <button id="${closeId}" class="editor-exit-close" type="button" aria-label="${english(closeKey)}"
      data-i18n-aria="${closeKey}">×</button>
    ${content}
    <div class="editor-exit-btns">${buttons.join('')}</div>
  </div>`;

/**
 * The body stays empty here; showEditorNotice() puts the message in. Both buttons only close the
 * notice.
 */
const NOTICE = card(
  'btn-editor-notice-close',
  `${text('h2', 'id="editor-notice-title"', 'editor.saveErrorTitle')}<p id="editor-notice-body"></p>`,
  [button('btn-editor-notice-ok', 'primary', 'editor.accept')],
);

/**
 * The texts need no ids, as no label refers to them, so their attributes are empty.
 */
const EXIT = card('btn-exit-close', text('h2', '', 'editor.exit.title') + text('p', '', 'editor.exit.body'), [
  button('btn-exit-discard', 'cancel', 'editor.exit.discard'),
  button('btn-exit-save', 'primary', 'editor.exit.save'),
]);

/**
 * The order of the answers matches the indexes of focusDelete: cancel is 0, confirm is 1.
 */
const DELETE = card(
  'btn-delete-level-close',
  text('h2', 'id="editor-delete-dialog-title"', 'editor.deleteLevelDialogTitle') +
    text('p', 'id="editor-delete-dialog-body"', 'editor.deleteLevelDialogBody'),
  [
    button('btn-delete-level-cancel', 'cancel', 'editor.cancel'),
    button('btn-delete-level-confirm', 'danger', 'editor.deleteLevelConfirm'),
  ],
);

/**
 * The list of levels and the error start empty, the error hidden as well. The close button is
 * labelled as a cancel instead of the default.
 */
const IMPORT = card(
  'btn-json-import-close',
  `${text('h2', 'id="editor-json-import-title"', 'editor.jsonImportTitle')}
    <div id="editor-json-import-levels" class="editor-json-import-levels"></div>
    <div id="editor-json-import-error" hidden></div>
    ${text('p', 'id="editor-json-import-warning"', 'editor.jsonImportWarning')}`,
  [
    button('btn-json-import-cancel', 'cancel', 'editor.cancel'),
    button('btn-json-import-confirm', 'primary', 'editor.jsonImportConfirm'),
  ],
  'editor.cancel',
);

/**
 * The title and body ids begin with world-confirm, unlike the buttons, so look them up by that
 * name.
 */
const PUBLISH = card(
  'btn-publish-world-close',
  text('h2', 'id="world-confirm-dialog-title"', 'worlds.publishDialogTitle') +
    text('p', 'id="world-confirm-dialog-body"', 'worlds.publishDialogBody'),
  [
    button('btn-publish-world-cancel', 'cancel', 'editor.cancel'),
    button('btn-publish-world-confirm', 'primary', 'editor.accept'),
  ],
);

/** Each dialog shows while it has the class `open`. */
export const SESSION_DIALOGS_MARKUP = `
  <div id="editor-level-action-portal-tooltip" role="tooltip" aria-hidden="true" hidden></div>
  <div id="editor-notice-dialog" class="editor-session-dialog" role="alertdialog" aria-modal="true"
    aria-labelledby="editor-notice-title" aria-describedby="editor-notice-body" tabindex="-1">${NOTICE}</div>
  <div id="editor-exit-dialog" class="editor-session-dialog">${EXIT}</div>
  <div id="editor-delete-level-dialog" class="editor-session-dialog" role="dialog" aria-modal="true"
    aria-labelledby="editor-delete-dialog-title" tabindex="-1">${DELETE}</div>
  <div id="editor-json-import-dialog" class="editor-session-dialog" role="dialog" aria-modal="true"
    aria-labelledby="editor-json-import-title">${IMPORT}</div>
  <div id="editor-publish-world-dialog" class="editor-session-dialog" tabindex="-1">${PUBLISH}</div>`;
