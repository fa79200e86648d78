import type { EditorActionDialog } from '../../editor/dialogs/action-dialog';
import { CLASSIC_MAX_LEVELS } from '../../rules/classic/dos-formats';
import type { ClassicPage } from '../stage/stage-types';
import type { ClassicEditorCopy } from './editor-copy';
import type { EditorDraft } from './editor-draft';
import { createEditorDrawing, type EditorDrawing } from './editor-drawing';
import type { ClassicEditorView } from './editor-view';

export interface EditorDeskParts extends ClassicPage {
  copy: ClassicEditorCopy;
  dialog: EditorActionDialog<string>;
  view: ClassicEditorView;
  draft: EditorDraft;
  /** Aborted when this overlay closes. Whoever has waited looks at it before going on. */
  signal: AbortSignal;
  isAdmin(): boolean;
}

/** One open overlay, as its tools see it. */
export interface EditorDesk extends EditorDeskParts {
  drawing: EditorDrawing;
  isSaving: boolean;
  invalidInput(): HTMLInputElement | undefined;
  isDirty(): boolean;
  /** Draws everything and empties the status line. */
  draw(): void;
  /** One undo step, drawn. */
  change(edit: () => void): void;
  /** Enables the tools that have something to do. */
  refreshActions(): void;
  showStatus(text: string, options?: { failed?: boolean }): void;
}

export function createEditorDesk(parts: EditorDeskParts): EditorDesk {
  const { document, view, copy, draft } = parts;
  const inputs = view.findAll<HTMLInputElement>('[data-setting]');

  /** The keys are heard on the overlay, and a button that is disabled or gone hears none. */
  function keepFocus(): void {
    const focused = document.activeElement;
    if (focused === document.body || focused?.matches(':disabled')) view.root.focus({ preventScroll: true });
  }

  const desk: EditorDesk = {
    ...parts,
    drawing: createEditorDrawing(view, copy, draft),
    isSaving: false,
    invalidInput: () => inputs.find((input) => !input.validity.valid),
    isDirty: () => desk.invalidInput() !== undefined || draft.differsFromBaseline(),
    draw() {
      desk.drawing.all();
      desk.showStatus('');
      desk.refreshActions();
    },
    change(edit) {
      draft.change(edit);
      desk.draw();
    },
    refreshActions() {
      const count = draft.levels().length;
      const hasChanges = !desk.isSaving && desk.isDirty();
      view.action('save').disabled = !hasChanges || desk.invalidInput() !== undefined;
      view.action('discard').disabled = !hasChanges;
      view.action('undo').disabled = draft.state.undo.length === 0;
      view.action('redo').disabled = draft.state.redo.length === 0;
      view.action('add').disabled = count >= CLASSIC_MAX_LEVELS;
      view.action('remove').disabled = count === 1;
      view.action('up').disabled = draft.selection.level === 0;
      view.action('down').disabled = draft.selection.level === count - 1;
      keepFocus();
    },
    showStatus(text, { failed = false } = {}) {
      const status = view.find('.ce-status');
      status.textContent = text;
      status.classList.toggle('ce-error', failed);
    },
  };
  return desk;
}
