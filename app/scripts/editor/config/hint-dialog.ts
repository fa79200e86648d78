/*
 * Lets the designer write, change or delete the hint of one level, and stores the result in each
 * variant that the current scope covers. A single `opening` record holds the view, the level, the
 * language and the initial text; it is null while the dialog is closed, and the handlers check it
 * before they act. Keys are caught on the window for as long as the controller lives, so `destroy`
 * has to be called at the end.
 */
import { isAnotherOverlayOpen } from '../../input/overlay-presence';
import { sameEditorLevelId } from '../../rules/authored-cell-rules';
import { LEVEL_HINT_MAX_LENGTH } from '../../rules/worlds/world-limits';
import { isConfirmKey } from '../../runtime/dialog-keys';
import { returnFocus } from '../../runtime/start-screen';
import { keepTabInDialog } from '../controls/dialogs';
import { clearEditorLocalizedText, setEditorLocalizedText } from '../document/text-edits';
import type { DesignMode, EditorId, EditorLevel, EditorLevelSettings } from '../document/types';
import { levelRow } from '../levels/rows';
import { type HintDialogView, mountHintDialogView } from './hint-dialog-view';

/**
 * Keys are in lower case because the lookup lowers them first, so `D` works like `d`. ArrowUp is
 * missing since it leads back to the field.
 */
const SELECTION_STEPS = new Map([
  ['arrowleft', -1],
  ['a', -1],
  ['arrowright', 1],
  ['d', 1],
  ['arrowdown', 1],
]);

export interface EditorLevelHintDialogPorts {
  document: Document;
  window: Pick<Window, 'addEventListener' | 'removeEventListener'>;
  requestFrame(callback: () => void): unknown;
  isReadOnly(): boolean;
  getCurrentLevelId(): EditorId | null | undefined;
  selectLevel(worldId: EditorId | null, levelId: EditorId): void;
  getHint(worldId: EditorId | null, levelId: EditorId): string;
  levelForHint(worldId: EditorId | null, levelId: EditorId): EditorLevel | null;
  scopeModes(): DesignMode[];
  getLanguage?(): string;
  mutableLevelVariant(level: EditorLevel, mode: DesignMode): EditorLevelSettings;
  markDirty(): void;
  renderLevels(): void;
  applyI18n(): void;
  controlInputSource(): string;
  setGamepadModalRoot(root: HTMLElement): void;
  gamepadModalSetFocus(element: HTMLElement, options: { focusDom: boolean }): void;
  isBackActionKey(event: KeyboardEvent, options: { allowEmptyTypingTarget: boolean }): boolean;
}

/** Where the designer writes the line of advice that a level shows at its start. */
export interface EditorLevelHintDialog {
  open(worldId: EditorId | null, levelId: EditorId): void;
  /** The focus returns to the level's hint button unless told otherwise. */
  close(options?: { restoreFocus?: boolean }): void;
  destroy(): void;
}

interface Opening {
  view: HintDialogView;
  worldId: EditorId | null;
  levelId: EditorId;
  /** The text is stored under this one, whatever the interface speaks by then. */
  language: string;
  /**
   * The text at opening; saving the same text again only closes the dialog and leaves the document
   * unmarked.
   */
  hint: string;
}

export function createEditorLevelHintDialog(ports: EditorLevelHintDialogPorts): EditorLevelHintDialog {
  const { document, window } = ports;
  let opening: Opening | null = null;

  function close({ restoreFocus = true } = {}): void {
    if (!opening) return;
    const { view, worldId, levelId } = opening;
    // Cleared before anything else, so that a second call returns early and a focus request still
    // waiting for its frame finds nothing to do.
    opening = null;
    view.root.remove();
    if (!restoreFocus) return;
    ports.requestFrame(() => {
      const row = levelRow(document, levelId);
      // The row is found by level id alone, so its world is compared too. A null world counts as
      // an empty string, and a missing row fails the comparison as well.
      if (row?.dataset.world !== String(worldId ?? '')) return;
      returnFocus(row.querySelector<HTMLElement>('.hint'));
    });
  }

  const openedLevel = () => opening && ports.levelForHint(opening.worldId, opening.levelId);

  // Writes to the variant of every mode in scope before the document is marked and the list
  // redrawn. Closing comes last, so the hint button that gets the focus is looked up in the
  // redrawn list.
  function edit(level: EditorLevel, write: (variant: EditorLevelSettings) => void): void {
    for (const mode of ports.scopeModes()) write(ports.mutableLevelVariant(level, mode));
    ports.markDirty();
    ports.renderLevels();
    close();
  }

  function save(): void {
    const level = openedLevel();
    if (!opening || !level) return;
    const { view, hint, language } = opening;
    // `maxlength` limits only what a user types, so the text is cut here as well. Trimming comes
    // first: ' Cava ' is stored as 'Cava', and blanks alone end the save with the dialog still
    // open.
    const text = view.input.value.trim().slice(0, LEVEL_HINT_MAX_LENGTH);
    if (!text) return;
    if (text === hint) close();
    else edit(level, (variant) => setEditorLocalizedText(variant, 'hint', text, language));
  }

  function remove(): void {
    const level = openedLevel();
    // No language is passed, so the hint goes as a whole: one written in English is removed even
    // if the dialog was opened in Spanish.
    if (level) edit(level, (variant) => clearEditorLocalizedText(variant, 'hint'));
  }

  function update(): void {
    // Delete depends on the stored hint and not on the field, so emptying the field disables Save
    // but leaves Delete available.
    opening?.view.update({ deletable: ports.getHint(opening.worldId, opening.levelId) !== '' });
  }

  function mount(): HintDialogView {
    const view = mountHintDialogView(document, { update, save, remove, close: () => close() });
    // The new markup carries translation keys without texts, so its title and buttons stay empty
    // until this runs.
    ports.applyI18n();
    return view;
  }

  function takeFocus({ root, input }: HintDialogView): void {
    // The frame may come after the dialog was closed or mounted anew, and a view that is gone must
    // not take the focus.
    if (opening?.view.root !== root) return;
    if (ports.controlInputSource() === 'gamepad') {
      // The on-screen keyboard types over it. `select` would also give the field the focus.
      input.setSelectionRange(0, input.value.length);
      input.blur();
      ports.setGamepadModalRoot(root);
      ports.gamepadModalSetFocus(input, { focusDom: false });
    } else {
      input.focus({ preventScroll: true });
      input.select();
    }
  }

  /** What the key does in place of its default, if anything. */
  function keyAction(view: HintDialogView, event: KeyboardEvent): (() => void) | null {
    // Asked before the field gets its turn, so the back key also closes the dialog while the
    // designer is typing.
    if (ports.isBackActionKey(event, { allowEmptyTypingTarget: true })) return close;
    if (document.activeElement === view.input) {
      if (event.key === 'Enter') return save;
      // Null leaves other keys to the field, so letters such as `a` and `d` are typed there
      // instead of moving the selection.
      return event.key === 'ArrowDown' ? view.focusButtons : null;
    }
    if (event.key === 'ArrowUp') return view.focusInput;
    if (isConfirmKey(event)) return view.press;
    const step = SELECTION_STEPS.get(event.key.toLowerCase());
    return step ? () => view.moveSelection(step) : null;
  }

  function onKey(event: KeyboardEvent): void {
    // The on-screen keyboard over it writes what a real one types.
    if (!opening || isAnotherOverlayOpen(document, 'editor-level-hint-dialog')) return;
    // Stops every key, even one without an action here, so that the editor's shortcuts do not
    // react behind the dialog. The default stays, which lets characters reach the field.
    event.stopImmediatePropagation();
    keepTabInDialog(document, event);
    // While a character is being composed, Enter, Escape and the arrows belong to the input method.
    const action = event.isComposing ? null : keyAction(opening.view, event);
    if (!action) return;
    event.preventDefault();
    action();
  }

  // The capture phase on the window comes before the listeners on the document and its elements.
  // Removal needs the same function and the same flag.
  window.addEventListener('keydown', onKey, true);

  return {
    open(worldId, levelId) {
      if (ports.isReadOnly()) return;
      // A view still in the document is reused, so opening a second level moves the dialog over to
      // it instead of stacking another.
      const view = opening?.view.root.isConnected ? opening.view : mount();
      if (!sameEditorLevelId(ports.getCurrentLevelId(), levelId)) ports.selectLevel(worldId, levelId);
      const hint = ports.getHint(worldId, levelId);
      // Must be set before `update`, which does nothing without it, and before the frame in which
      // the focus is taken.
      opening = { view, worldId, levelId, language: ports.getLanguage?.() ?? 'en', hint };
      view.show(hint);
      update();
      ports.requestFrame(() => takeFocus(view));
    },
    close,
    destroy() {
      window.removeEventListener('keydown', onKey, true);
      // The focus is not returned, because the rows may be going away too.
      close({ restoreFocus: false });
    },
  };
}
