import { setKeyedText } from '../../i18n/keyed-text';
import { GRID_CELL_SELECTOR } from '../grid/cells';
import { TILE_CLASS } from '../palette/tiles';
import { buttonById } from '../persistence/buttons';

const STATES = {
  readOnly: {
    badge: 'editor.readOnly',
    reason: 'editor.readOnlyReason',
    button: 'worlds.hide',
    action: 'withdraw',
  },
  supervision: {
    badge: 'editor.readOnly',
    reason: 'editor.supervisionReason',
    button: 'editor.allowEdit',
    action: 'edit',
  },
  moderating: {
    badge: 'editor.moderatingLevel',
    reason: 'editor.moderatingReason',
    button: 'editor.readOnlyMode',
    action: 'readonly',
  },
} as const;

const EDITING_CONTROLS = [
  '#btn-add-level',
  '.editor-cols-handle',
  ...['save', 'discard', 'undo', 'redo', 'clear', 'delete-level', 'tutorial'].map(
    (name) => `#btn-editor-${name}`,
  ),
  ...['up', 'down', 'left', 'right'].map((side) => `#btn-editor-move-${side}`),
  '#cfg-add-mission',
  ...['specials', 'params', 'missions'].flatMap((part) => [`#cfg-copy-${part}`, `#cfg-paste-${part}`]),
  ...['input', 'textarea', 'select'].map((field) => `#cfg-fields ${field}`),
].join();

export interface ReadOnlyBadgeModel {
  adminSupervision: boolean;
  moderating: boolean;
  dirty: boolean;
  translate(key: string): string;
}

/** Says why the world can't be edited, and offers the way out. */
export function renderEditorReadOnlyPopover(
  document: Document,
  { adminSupervision, moderating, dirty, translate }: ReadOnlyBadgeModel,
): void {
  const locked = adminSupervision ? STATES.supervision : STATES.readOnly;
  const state = moderating ? STATES.moderating : locked;
  document.getElementById('editor-screen')?.classList.toggle('is-moderating', moderating);
  setKeyedText(document.getElementById('editor-readonly-badge'), state.badge, translate);
  setKeyedText(document.getElementById('editor-readonly-reason'), state.reason, translate);

  const popover = document.getElementById('editor-readonly-popover');
  popover?.setAttribute('data-i18n-aria', state.badge);
  popover?.setAttribute('aria-label', translate(state.badge));

  const button = buttonById(document, 'btn-editor-withdraw-world');
  if (!button) return;
  setKeyedText(button, state.button, translate);
  button.dataset.readonlyAction = state.action;
  button.disabled = moderating && dirty;
}

/** `onEditable` lets each owner disable again what its own rules forbid. */
export function applyEditorReadOnlyState(
  document: Document,
  readOnly: boolean,
  onEditable: () => void,
): void {
  const all = (selector: string) => document.querySelectorAll<HTMLButtonElement>(selector);
  const setDisabled = (selector: string) => {
    for (const control of all(selector)) control.disabled = readOnly;
  };

  setDisabled(EDITING_CONTROLS);
  if (readOnly) setDisabled('#cfg-fields button, #cfg-specials-list button');
  else onEditable();
  for (const tile of all(`.${TILE_CLASS}, .cfg-special-tile, ${GRID_CELL_SELECTOR}`)) tile.draggable = false;
  setDisabled('.chip-edit, .chip-remove, .ed-tree-btn');
}
