/*
 * Builds the hint dialog's elements and reports clicks and typing through four callbacks, while
 * storing nothing itself. One variable holds the selected button, and pointer, focus and arrow
 * keys all go through the same function to change it, so the mark stays on one button at most. The
 * owner calls `show` and then `update`, because the counter and the disabled states are worked out
 * only in `update`.
 */
import { LEVEL_HINT_MAX_LENGTH } from '../../rules/worlds/world-limits';
import { onPointed } from '../../runtime/hidden-pointer';
import { editorIcon } from '../panel/icons';

const MARKUP = `
  <div class="ed-dialog editor-level-hint-card">
    <button id="btn-level-hint-close" class="ed-dialog-close" type="button" data-i18n-aria="editor.cancel">×</button>
    ${editorIcon('bulb')}
    <h2 id="editor-level-hint-title" class="ed-dialog-title" data-i18n="editor.levelHintTitle"></h2>
    <input id="editor-level-hint-input" class="ed-input" type="text" maxlength="${LEVEL_HINT_MAX_LENGTH}"
      autocomplete="off" spellcheck="true" aria-labelledby="editor-level-hint-title"
      data-i18n-ph="editor.levelHintPlaceholder">
    <div id="editor-level-hint-count">0/${LEVEL_HINT_MAX_LENGTH}</div>
    <div class="ed-dialog-actions">
      <button id="btn-level-hint-delete" class="ed-btn danger" type="button" data-i18n="editor.levelHintDelete"></button>
      <button id="btn-level-hint-save" class="ed-btn primary" type="button" data-i18n="editor.levelHintSave"></button>
    </div>
  </div>`;

export interface HintDialogView {
  root: HTMLElement;
  input: HTMLInputElement;
  show(hint: string): void;
  /** Counts the text, and enables the buttons that make sense. */
  update(state: { deletable: boolean }): void;
  focusInput(): void;
  /** Save, if it can be pressed. */
  focusButtons(): void;
  /** Among the enabled buttons, around the ends. */
  moveSelection(step: number): void;
  /** Clicks the focused button, else the selected one, else Save. */
  press(): void;
}

export function mountHintDialogView(
  document: Document,
  actions: Record<'update' | 'save' | 'remove' | 'close', () => void>,
): HintDialogView {
  const root = document.createElement('div');
  root.id = 'editor-level-hint-dialog';
  root.className = 'ed-backdrop';
  root.setAttribute('role', 'dialog');
  root.setAttribute('aria-modal', 'true');
  root.setAttribute('aria-labelledby', 'editor-level-hint-title');
  root.innerHTML = MARKUP;

  const part = <Part extends HTMLElement>(id: string) => root.querySelector(`#${id}`) as Part;
  const input = part<HTMLInputElement>('editor-level-hint-input');
  const counter = part('editor-level-hint-count');
  const closeButton = part<HTMLButtonElement>('btn-level-hint-close');
  const deleteButton = part<HTMLButtonElement>('btn-level-hint-delete');
  const saveButton = part<HTMLButtonElement>('btn-level-hint-save');
  // Display order, which is also the order for arrow keys. The close button is left out, so it can
  // hold the focus but is never marked.
  const buttons = [deleteButton, saveButton];
  let selected: HTMLButtonElement | undefined;

  const enabledButtons = () => buttons.filter((button) => !button.disabled);

  function select(wanted: HTMLButtonElement | undefined, { focus = false } = {}): void {
    // A disabled button cannot be selected: the first enabled one takes its place, or none. With a
    // blank field over a stored hint, asking for Save therefore selects Delete.
    selected = wanted?.disabled ? enabledButtons()[0] : wanted;
    for (const button of buttons) button.classList.toggle('editor-exit-kb-selected', button === selected);
    if (focus) selected?.focus({ preventScroll: true });
  }

  input.addEventListener('input', actions.update);
  closeButton.addEventListener('click', actions.close);
  deleteButton.addEventListener('click', actions.remove);
  saveButton.addEventListener('click', actions.save);
  for (const button of buttons) {
    button.addEventListener('focus', () => select(button));
    // When the focus passes between the two buttons, blur clears the selection first and the focus
    // event then sets it to the new button.
    button.addEventListener('blur', () => select(undefined));
    onPointed(button, () => select(button));
  }
  // Handlers further up that listen for bubbling presses do not see those made in the dialog.
  root.addEventListener('pointerdown', (event) => event.stopPropagation());
  document.body.append(root);

  return {
    root,
    input,
    show(hint) {
      // Setting the value from script raises no `input` event, so the counter keeps its old text
      // until `update` runs.
      input.value = hint;
      select(undefined);
      root.classList.add('open');
    },
    update({ deletable }) {
      counter.textContent = `${input.value.length}/${LEVEL_HINT_MAX_LENGTH}`;
      // Length is counted in UTF-16 units, as `maxlength` counts it, so the limit mark appears
      // just when no more can be typed.
      counter.classList.toggle('is-limit', input.value.length >= LEVEL_HINT_MAX_LENGTH);
      saveButton.disabled = input.value.trim() === '';
      deleteButton.disabled = !deletable;
      // Selects again after the disabled states have changed: if the selected button has just been
      // disabled, the mark moves to one that can still be pressed.
      select(selected);
    },
    focusInput() {
      select(undefined);
      input.focus({ preventScroll: true });
    },
    focusButtons: () => select(saveButton, { focus: true }),
    moveSelection(step) {
      const enabled = enabledButtons();
      // With Delete and Save enabled, a step of 1 from Save gives (1 + 1) % 2 = 0, Delete; a step
      // of -1 from Delete gives -1, which `at` reads as the last one, Save. Without a selection
      // the first enabled button is taken.
      const next = selected ? (enabled.indexOf(selected) + step) % enabled.length : 0;
      select(enabled.at(next), { focus: true });
    },
    press() {
      const focused = [closeButton, ...enabledButtons()].find((button) => button === document.activeElement);
      // If Save is the fallback while disabled, `click` does nothing, so a blank text is not saved
      // this way.
      (focused ?? selected ?? saveButton).click();
    },
  };
}
