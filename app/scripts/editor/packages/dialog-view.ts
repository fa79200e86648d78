/*
 * Shows the import dialog in one of two forms: a question that lists the levels to be imported, or
 * an error with its message. Both go through show, which fills the existing markup, opens the
 * dialog and moves the focus in the next frame. The only state kept is the number of that frame,
 * so that closing or showing again can cancel it. Elements are looked up at each use, and a
 * missing one is skipped.
 */
import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';
import { buildElement } from '../build-element';
import type { EditorWorld } from '../document/types';
import type { ImportedLevel } from './parser';
import type { WorldPatch } from './world-patch';

export interface EditorJsonImportDialogViewDeps
  extends Pick<RuntimeEnvironment, 'document' | 'requestFrame' | 'cancelFrame'> {
  localizedContentText(value: EditorWorld['name']): string;
  translate(key: string): string;
}

/** Fills the import dialog, whose markup stands among the dialogs of the visit. */
export interface EditorJsonImportDialogView {
  /** Asks whether these levels are to replace the world's. */
  open(imported: readonly ImportedLevel[], worldPatch: WorldPatch, currentWorld: EditorWorld | null): void;
  showError(message: string): void;
  close(): void;
  release(): void;
  /** A button waits for the next frame to take the focus. */
  readonly focusPending: boolean;
}

const DIALOG = 'editor-json-import-dialog';
/**
 * Shown for a question and hidden for an error, which leaves nothing to confirm.
 */
const QUESTION_PARTS = ['editor-json-import-levels', 'editor-json-import-warning', 'btn-json-import-confirm'];

/**
 * Read from the page and not from a view, so the controller can ask with just the document.
 * Without the dialog's markup the answer is no.
 */
export const isJsonImportDialogOpen = (document: Document): boolean =>
  document.getElementById(DIALOG)?.classList.contains('open') ?? false;

export function createEditorJsonImportDialogView(
  deps: EditorJsonImportDialogViewDeps,
): EditorJsonImportDialogView {
  const { document } = deps;
  const byId = (id: string) => document.getElementById(id);
  let focusFrame: number | null = null;

  function cancelFocus() {
    // Compared with null and not tested for truth, so a frame numbered 0 would be cancelled too.
    if (focusFrame !== null) deps.cancelFrame(focusFrame);
    focusFrame = null;
  }

  function levelRow({ level }: ImportedLevel, index: number) {
    // A level without a mission list counts as 0. Only 1 takes the singular text; 0 and 2 both
    // take the plural.
    const missions = level.missions?.length ?? 0;
    const unit = missions === 1 ? 'editor.jsonImportMissionCountOne' : 'editor.jsonImportMissionCount';
    const part = (name: string, text: string) =>
      buildElement(document, 'span', { class: `editor-json-import-level-${name}` }, text);
    return buildElement(
      document,
      'div',
      { class: 'editor-json-import-level' },
      part('num', String(index + 1)),
      part('name', level.title),
      part('meta', `${missions} ${deps.translate(unit)}`),
    );
  }

  // The error decides the form: null asks the question, and any string, even an empty one, shows
  // the error.
  function show(title: string, error: string | null) {
    const heading = byId('editor-json-import-title');
    // A translation of the page would put the dialog's own title in place of the world's name.
    heading?.removeAttribute('data-i18n');
    heading?.replaceChildren(title);
    byId('editor-json-import-error')?.replaceChildren(error ?? '');
    byId('editor-json-import-error')?.toggleAttribute('hidden', error === null);
    for (const id of QUESTION_PARTS) byId(id)?.toggleAttribute('hidden', error !== null);
    byId(DIALOG)?.classList.add('open');
    // They would stand where the last package was left. While they are closed, they can't be scrolled.
    for (const id of ['editor-json-import-levels', 'editor-json-import-error']) {
      const part = byId(id);
      if (part) part.scrollTop = 0;
    }

    // Showing twice within one frame would otherwise leave two requests, and the first could focus
    // the button of the earlier form.
    cancelFocus();
    focusFrame = deps.requestFrame(() => {
      // Cleared first, so that focusPending is already false when the focus moves.
      focusFrame = null;
      // The confirm button is hidden on an error and couldn't take the focus, so cancel gets it.
      const button = byId(error === null ? 'btn-json-import-confirm' : 'btn-json-import-cancel');
      if (isJsonImportDialogOpen(document)) button?.focus({ preventScroll: true });
    });
  }

  // Only takes the class away; the texts stay until the next show replaces them.
  function close() {
    cancelFocus();
    byId(DIALOG)?.classList.remove('open');
  }

  return {
    open(imported, worldPatch, currentWorld) {
      byId('editor-json-import-levels')?.replaceChildren(...imported.map(levelRow));
      // The heading is the package's world name if it brings one, otherwise the current world's,
      // and empty without either.
      show(deps.localizedContentText(worldPatch.name || currentWorld?.name || ''), null);
    },
    showError: (message) =>
      show(
        deps.translate('editor.jsonImportTitle'),
        `${deps.translate('editor.jsonImportInvalid')}\n${message}`,
      ),
    close,
    release: close,
    get focusPending() {
      return focusFrame !== null;
    },
  };
}
