/*
 * Keeps the state of a running save and mirrors it in the page: busy attributes, disabled buttons,
 * marked level rows and the label of the save button. Beginning and finishing both go through one
 * function that sets the flag and the marked ids before it touches the page. The ids are kept
 * because a redrawn level list has lost its marks and needs them applied again. A timer puts the
 * button's usual label back after a successful save.
 */
import type { EditorId } from '../document/types';
import { buttonById } from './buttons';

const SAVED_LABEL_MS = 1400;

export interface EditorSaveProgressDeps {
  document: Document;
  translate(key: string): string;
  isReadOnly(): boolean;
  isDirty(): boolean;
  startTimeout(callback: () => void, ms: number): number;
  cancelTimeout(handle: number): void;
}

/** Shows a running save on the screen, on its buttons and on the levels concerned. */
export interface EditorSaveProgressSession {
  begin(levelIds?: readonly EditorId[]): void;
  finish(saved: boolean): void;
  setProgress(active: boolean, levelIds?: readonly EditorId[]): void;
  /** To be called after each render of the level list. */
  refreshLevelIndicators(): void;
  /** Stops the timer of the "Saved" label. */
  clearSavedLabel(): void;
  release(): void;
  isSaving(): boolean;
}

export function createEditorSaveProgressSession(deps: EditorSaveProgressDeps): EditorSaveProgressSession {
  let inFlight = false;
  let markedIds = new Set<string | undefined>();
  let labelTimer: number | null = null;

  const saveButton = () => buttonById(deps.document, 'btn-editor-save');

  function label(button: HTMLElement | null, key: string): void {
    // The timer may fire after the button has left the page, in which case nothing is written.
    if (button?.isConnected) button.textContent = deps.translate(key);
  }

  function disable(id: string, disabled: boolean): void {
    const button = buttonById(deps.document, id);
    if (button) button.disabled = disabled;
  }

  function clearSavedLabel(): void {
    if (labelTimer !== null) deps.cancelTimeout(labelTimer);
    labelTimer = null;
  }

  function refreshLevelIndicators(): void {
    for (const item of deps.document.querySelectorAll<HTMLElement>('#editor-tree .editor-level-item')) {
      // Ids are kept as strings to match the data attribute. A row without that attribute gives
      // undefined, which is not in the set.
      const saving = markedIds.has(item.dataset.level);
      const number = item.querySelector('.editor-level-num');
      item.classList.toggle('is-saving', saving);
      number?.classList.toggle('is-saving', saving);
      for (const attribute of ['aria-label', 'title']) {
        if (saving) number?.setAttribute(attribute, deps.translate('editor.savingLevel'));
        else number?.removeAttribute(attribute);
      }
    }
  }

  function setProgress(active: boolean, levelIds: readonly EditorId[] = []): void {
    inFlight = active;
    markedIds = new Set(active ? levelIds.map(String) : []);
    const screen = deps.document.getElementById('editor-screen');
    screen?.classList.toggle('is-saving', active);
    for (const element of [screen, saveButton()]) element?.setAttribute('aria-busy', String(active));
    // Save and discard stay disabled after a save that left nothing dirty, whereas the third
    // button depends on the save alone.
    const nothingToDo = active || deps.isReadOnly() || !deps.isDirty();
    disable('btn-editor-save', nothingToDo);
    disable('btn-editor-discard', nothingToDo);
    disable('btn-editor-volver', active);
    refreshLevelIndicators();
  }

  return Object.freeze({
    begin(levelIds?: readonly EditorId[]) {
      // Without this, the timer of a save finished less than 1400 ms ago would still be running
      // during this one.
      clearSavedLabel();
      label(saveButton(), 'editor.save');
      setProgress(true, levelIds);
    },
    finish(saved: boolean) {
      // After release the flag is down, so a save that ends later changes no label and starts no
      // timer.
      if (!inFlight) return;
      setProgress(false);
      const button = saveButton();
      // Edits made during the save leave the document dirty, so the button does not claim that
      // everything is saved.
      const clean = saved && !deps.isDirty();
      label(button, clean ? 'editor.saved' : 'editor.save');
      if (clean) labelTimer = deps.startTimeout(() => label(button, 'editor.save'), SAVED_LABEL_MS);
    },
    setProgress,
    refreshLevelIndicators,
    clearSavedLabel,
    release() {
      clearSavedLabel();
      setProgress(false);
    },
    isSaving: () => inFlight,
  });
}
