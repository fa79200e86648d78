/*
 * Runs an import from the chosen or dropped file to the changed world. importFile reads and parses
 * the file, keeps the result as pending and opens the dialog; applyPending puts it into the world
 * once the user confirms. Closing the dialog or showing an error drops the pending import. Because
 * reading and loading take time, the visit and the world are compared again after each wait. bind
 * must run once before the page's controls work, and release ends the controller for good.
 */
import type { OpenControllerFriendlyFile } from '../../input/gamepad/controller-file-runtime';
import { isAnotherOverlayOpen } from '../../input/overlay-presence';
import { consumeKey } from '../../runtime/dialog-keys';
import { returnFocus } from '../../runtime/start-screen';
import { focusedElement } from '../dialogs/focus';
import { noteTextLanguage } from '../document/text-edits';
import type { EditorCells, EditorId, EditorWorld } from '../document/types';
import { coopConfig } from '../document/variants';
import { levelRow } from '../levels/rows';
import { type EditorJsonImportDialogView, isJsonImportDialogOpen } from './dialog-view';
import { bindFileDrop } from './file-drop';
import type { EditorPackageParser, ImportedLevel } from './parser';
import type { WorldPatch } from './world-patch';

/** What an import reads of the editor, and changes in it. */
export interface EditorJsonImportPorts {
  document: Document;
  AbortSource: typeof AbortController;
  maxBytes: number;
  translate(key: string): string;
  /** Changes with every visit of the level screen. */
  sessionSequence(): number;
  editorIsOpen(): boolean;
  canImport(): boolean;
  currentWorld(): EditorWorld | null;
  setCells(cells: EditorCells): void;
  clearSelectedLevel(): void;
  markDirty(): void;
  renderLevels(): void;
  selectLevel(levelId: EditorId): void;
  worldName(world: EditorWorld): string;
  language(): string;
  applyAccent(): void;
  applyBiome(): void;
  openFile: OpenControllerFriendlyFile;
  isBackActionKey(event: KeyboardEvent): boolean;
}

export interface EditorJsonImportControllerDeps extends EditorJsonImportPorts {
  view: EditorJsonImportDialogView;
  /** Null when a reset overtook the load. */
  loadParser(): Promise<EditorPackageParser | null>;
  resetParser(): void;
}

export interface EditorJsonImportController {
  bind(): void;
  release(): void;
  /** Closes the dialog, and drops the import that it asked about. */
  close(): void;
  /** Reads a package and asks; nothing changes before the answer. */
  importFile(file: File | null | undefined): Promise<void>;
  readonly ready: boolean;
}

/**
 * Both parts come from the same payload and are applied or dropped together.
 */
interface PendingImport {
  imported: ImportedLevel[];
  worldPatch: WorldPatch;
}

const BOUND_MARK = 'data-json-import-bound';

/**
 * "Levels.JSON" passes by its ending, and a file without that ending still passes by its media
 * type.
 */
const isJsonFile = (file: File): boolean => /\.json$/i.test(file.name) || file.type === 'application/json';

export function createEditorJsonImportController(
  deps: EditorJsonImportControllerDeps,
): EditorJsonImportController {
  const { document, view } = deps;
  const byId = (id: string) => document.getElementById(id);
  // One controller carries the signal for all listeners, so a single abort removes them together.
  let listeners: AbortController | null = null;
  // Never goes back to false, so imports still in flight can tell that they are too late.
  let released = false;
  let pending: PendingImport | null = null;
  /** It gets the focus back once the dialog has its answer. */
  let opener: HTMLElement | null = null;

  function close() {
    pending = null;
    view.close();
  }

  // For when the user is done with the dialog. Plain close leaves the focus alone, as release
  // needs.
  function leave() {
    close();
    returnFocus(opener);
  }

  // While the dialog is open, the focus may be on one of its own buttons, so the opener noted
  // earlier is kept.
  function noteOpener() {
    if (!isJsonImportDialogOpen(document)) opener = focusedElement(document);
  }

  function showError(message: string) {
    pending = null;
    noteOpener();
    view.showError(message);
  }

  async function importFile(file: File | null | undefined) {
    if (!file || !deps.canImport()) return;
    const sequence = deps.sessionSequence();
    const world = deps.currentWorld();
    // Valid means the same visit and the same world object, with the editor still open. An error
    // may be shown on that alone, while going on with the import also needs canImport to hold
    // still.
    const isValid = () =>
      !released &&
      deps.sessionSequence() === sequence &&
      deps.currentWorld() === world &&
      deps.editorIsOpen();
    const isWanted = () => isValid() && deps.canImport();

    // Tested before the file is read into memory. The message names the limit in words, so it has
    // to change together with maxBytes.
    if (file.size > deps.maxBytes) return showError('File is larger than 2 MB.');
    try {
      const payload: unknown = JSON.parse(await file.text());
      // The user may have left or switched worlds while the file was read; then the import ends
      // without a word.
      if (!isWanted()) return;
      const parser = await deps.loadParser();
      // A release during the load has done its own reset before the parser arrived, so the reset
      // is repeated here.
      if (released) deps.resetParser();
      if (!parser || !isWanted()) return;
      // Both calls must succeed before pending is set, so half a package never waits for an
      // answer.
      pending = { imported: parser.prepare(payload), worldPatch: parser.worldPatch(payload) };
      noteOpener();
      view.open(pending.imported, pending.worldPatch, world);
    } catch (error) {
      // A failure that belongs to an earlier visit or another world is dropped, so that no dialog
      // opens over the wrong screen.
      if (isValid()) showError(error instanceof Error ? error.message : String(error));
    }
  }

  // Takes exactly one file. None, several or one of another kind all lead to the same message.
  function importDropped([file, ...more]: File[]) {
    if (file && more.length === 0 && isJsonFile(file)) void importFile(file);
    else showError('Select a single .json file.');
  }

  function applyPending() {
    const world = deps.currentWorld();
    // Asked again because the world or the permission may have changed while the dialog was open.
    // In that case confirming does nothing.
    if (!pending || !world || !deps.canImport()) return;
    const { imported, worldPatch } = pending;
    // Relies on at least one level. With none this throws, but before anything in the world has
    // been replaced.
    const firstId = imported[0]!.level.id;

    world.levels = imported.map(({ level }) => level);
    // Replaces the cells of all levels at once, keyed by level id, so none of the old levels'
    // cells are carried over.
    deps.setCells(Object.fromEntries(imported.map(({ level, cells }) => [level.id, cells])));
    Object.assign(world, worldPatch);
    noteTextLanguage(world, worldPatch, deps.language());
    // A level's co-op settings have texts of their own, where they exist, and these are noted in
    // the same language.
    for (const { level } of imported)
      for (const texts of [level, coopConfig(level)])
        if (texts) noteTextLanguage(texts, texts, deps.language());
    // Or the panel, which still shows the old level, would write its values into a new one of the same id.
    deps.clearSelectedLevel();
    // Clears pending, which is why both parts were taken out of it above.
    leave();
    deps.markDirty();

    deps.renderLevels();
    // Comes after the rendering, and the scrolling at the end in turn looks for the row that was
    // rendered.
    deps.selectLevel(firstId);
    byId('editor-world-title')?.replaceChildren(deps.worldName(world) || deps.translate('editor.title'));
    deps.applyAccent();
    deps.applyBiome();
    levelRow(document, firstId)?.scrollIntoView({ block: 'nearest', behavior: 'smooth' });
  }

  // Back always leaves. Enter confirms a waiting import, but on an error, with nothing pending, it
  // only closes. Other keys pass through untouched.
  function onKey(event: KeyboardEvent) {
    if (!isJsonImportDialogOpen(document)) return;
    const back = deps.isBackActionKey(event);
    if (!back && event.key !== 'Enter') return;
    consumeKey(event);
    if (back || !pending) leave();
    else applyPending();
  }

  function bindFileChoice(signal: AbortSignal) {
    const button = byId('btn-editor-import-json');
    const input = document.querySelector<HTMLInputElement>('#editor-json-file-input');
    const choose = () => deps.canImport() && deps.openFile('json', importFile, input, button);
    button?.addEventListener('click', choose, { signal });
    input?.addEventListener(
      'change',
      () => {
        // The file is taken out first, because clearing the input also empties its list of files.
        const file = input.files?.[0];
        // So that the same file can be chosen again.
        input.value = '';
        void importFile(file);
      },
      { signal },
    );
  }

  return {
    bind() {
      const screen = byId('editor-screen');
      // A second call finds the listeners and returns, so nothing is bound twice. They are not
      // cleared on release, so a later bind does nothing either.
      if (!screen || listeners) return;
      listeners = new deps.AbortSource();
      const { signal } = listeners;
      screen.setAttribute(BOUND_MARK, '1');
      byId('btn-json-import-close')?.addEventListener('click', leave, { signal });
      byId('btn-json-import-cancel')?.addEventListener('click', leave, { signal });
      byId('btn-json-import-confirm')?.addEventListener('click', applyPending, { signal });
      bindFileChoice(signal);
      const { editorIsOpen } = deps;
      // A question that is open has the keys, and must have its answer first. So has the guided tour.
      const canImport = () =>
        deps.canImport() &&
        !isAnotherOverlayOpen(document, 'editor-json-import-dialog') &&
        byId('editor-tutorial-layer')?.hidden !== false;
      // Drops get the stricter canImport from above; the import button asks only the editor's own.
      bindFileDrop({ document, screen, signal, editorIsOpen, canImport, onDrop: importDropped });
      // Listens in the capture phase, so the dialog gets its keys before handlers further down the
      // page.
      document.addEventListener('keydown', onKey, { capture: true, signal });
    },
    release() {
      // Set before the rest, so that an import resuming later finds it and stops.
      released = true;
      listeners?.abort();
      byId('editor-screen')?.removeAttribute(BOUND_MARK);
      close();
      deps.resetParser();
    },
    close,
    importFile,
    get ready() {
      return listeners !== null && !listeners.signal.aborted;
    },
  };
}
