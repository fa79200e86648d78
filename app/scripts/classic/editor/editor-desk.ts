import type { EditorActionDialog } from '../../editor/dialogs/action-dialog';
import { CLASSIC_MAX_LEVELS } from '../../rules/classic/dos-formats';
import type { ClassicPage } from '../stage/stage-types';
import type { ClassicEditorCopy } from './editor-copy';
import type { EditorDraft } from './editor-draft';
import { createEditorDrawing, type EditorDrawing } from './editor-drawing';
import type { ClassicEditorView, EditorTool } from './editor-view';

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

  /** The control that has the keys, or had them before a publication took them all. */
  let place = view.root;

  /** Disabled, the button that has the keys would lose them. It is only dimmed until they have gone on. */
  function enable(tool: EditorTool, isEnabled: boolean): void {
    const button = view.action(tool);
    button.setAttribute('aria-disabled', String(!isEnabled));
    button.disabled = !isEnabled && button !== place;
  }

  function followFocus({ target }: FocusEvent): void {
    const left = place;
    place = target as HTMLElement;
    if (left !== place && left.matches('[aria-disabled="true"]')) (left as HTMLButtonElement).disabled = true;
  }

  /** The keys are heard on the overlay, and a button that is gone hears none. */
  function keepFocus(): void {
    if (document.activeElement !== document.body) return;
    const next = place.isConnected ? place : view.find('[data-level][aria-pressed="true"]');
    next.focus({ preventScroll: true });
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
      enable('save', hasChanges && desk.invalidInput() === undefined);
      enable('discard', hasChanges);
      enable('undo', draft.state.undo.length > 0);
      enable('redo', draft.state.redo.length > 0);
      enable('add', count < CLASSIC_MAX_LEVELS);
      enable('remove', count > 1);
      enable('up', draft.selection.level > 0);
      enable('down', draft.selection.level < count - 1);
      keepFocus();
    },
    showStatus(text, { failed = false } = {}) {
      const status = view.find('.ce-status');
      status.textContent = text;
      status.classList.toggle('ce-error', failed);
    },
  };
  view.root.addEventListener('focusin', followFocus, { signal: parts.signal });
  return desk;
}
