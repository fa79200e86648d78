/** The administrators' editor of the classic campaign: its opening, its closing and the test play between. */
import sheet from '../../../styles/classic/editor.css?inline';
import { buildElement } from '../../editor/build-element';
import { createEditorActionDialog } from '../../editor/dialogs/action-dialog';
import {
  type ClassicCampaign,
  type ClassicStart,
  classicCampaignSignature,
  cloneClassicLevels,
  loadClassicDraft,
} from '../../rules/classic/campaign-file';
import { TILE_BRICK } from '../../rules/classic/dos-formats';
import type { ClassicLevelStore, LoadedClassicLevels } from '../level-store';
import type { ClassicPage } from '../stage/stage-types';
import { classicEditorCopy } from './editor-copy';
import { createEditorDesk, type EditorDesk } from './editor-desk';
import { baselineOf, createEditorDraft, type DraftState, type EditorSelection } from './editor-draft';
import { type EditorTools, installEditorTools } from './editor-tools';
import { mountClassicEditor } from './editor-view';

export interface ClassicEditor {
  open(parent: HTMLElement): Promise<void>;
  /**
   * True once it is closed. Without force it asks about unsaved changes, and may stay. With `keepDraft`, the next
   * opening goes on with them.
   */
  close(options?: { force?: boolean; restoreFocus?: boolean; keepDraft?: boolean }): Promise<boolean>;
  /** Also while it loads, and while it tells that it couldn't. */
  isOpen(): boolean;
}

export interface ClassicEditorDeps extends ClassicPage {
  isAdmin(): boolean;
  levelStore: ClassicLevelStore;
  onOpen(): void;
  onClose(options: { restoreFocus: boolean }): void;
  onPlay(levels: ClassicCampaign, start: ClassicStart): void;
}

/**
 * What exists only while the editor shows; `remove` takes it off the page again.
 */
interface Overlay {
  desk: EditorDesk;
  tools: EditorTools;
  remove(): void;
}

/**
 * Three variables carry the state: `opening` while the levels load, `overlay` while the editor
 * shows, and `keptDraft` between a test play and the next opening. An `await` may let another call
 * change them, so `open` and `close` compare them again afterwards.
 */
export function createClassicEditor(deps: ClassicEditorDeps): ClassicEditor {
  const { window, document, isAdmin, levelStore } = deps;
  const copy = classicEditorCopy(window);
  const dialog = createEditorActionDialog<string>({ document, window });
  const selection: EditorSelection = { world: 0, level: 0, tile: TILE_BRICK };
  let overlay: Overlay | null = null;
  /** The loads of the open that is under way. Those of any other are dropped. */
  let opening: Promise<unknown> | null = null;
  /** What the editor comes back to, as after a test play. */
  let keptDraft: DraftState | null = null;
  /** The cabinet, over which it was last opened. */
  let cabinet: HTMLElement | null = null;

  // A kept draft that was edited back to its baseline has an equal signature and counts as saved.
  const hasUnsavedDraft = () =>
    keptDraft !== null && classicCampaignSignature(keptDraft.campaign) !== keptDraft.baseline.signature;

  /** Whoever closes the page or the desktop's window is asked whether to leave. */
  function holdUnsavedPage(event: Event): void {
    if (overlay ? overlay.desk.isDirty() : hasUnsavedDraft()) event.preventDefault();
  }

  // Called after `overlay` or `keptDraft` has changed. Adding the same listener twice has no
  // effect, so it needs no record of its own.
  function watchPage(): void {
    if (overlay || keptDraft) window.addEventListener('beforeunload', holdUnsavedPage);
    else window.removeEventListener('beforeunload', holdUnsavedPage);
  }

  function readLocalCopy(fallback: ClassicCampaign): ClassicCampaign | null {
    try {
      return loadClassicDraft(window, fallback);
    } catch {
      // `show` then starts from a clone of the published levels and says that the copy is invalid.
      return null;
    }
  }

  function show(
    parent: HTMLElement,
    { data, revision }: LoadedClassicLevels,
    shipped: ClassicCampaign,
  ): void {
    const local = readLocalCopy(data);
    const fresh = { campaign: local ?? cloneClassicLevels(data), baseline: baselineOf(data, revision) };
    // A kept draft wins over freshly loaded levels, and brings its own baseline and history.
    const draft = createEditorDraft(keptDraft ?? { ...fresh, undo: [], redo: [] }, selection);
    keptDraft = null;

    const life = new window.AbortController();
    const style = buildElement(document, 'style', {}, sheet);
    const view = mountClassicEditor(document, copy);
    const desk = createEditorDesk({
      window,
      document,
      copy,
      dialog,
      view,
      draft,
      isAdmin,
      signal: life.signal,
    });

    function testPlay(start: ClassicStart): void {
      // Forced, `close` meets no `await` and has finished when it returns: the draft is kept and
      // the overlay gone before the play starts.
      void close({ force: true, restoreFocus: false, keepDraft: true });
      deps.onPlay(cloneClassicLevels(draft.state.campaign), start);
    }

    overlay = {
      desk,
      tools: installEditorTools(desk, { levelStore, shipped, close, testPlay }),
      remove() {
        // Ends what was registered with the signal; a save that succeeds later doesn't draw any
        // more.
        life.abort();
        view.root.remove();
        style.remove();
      },
    };
    watchPage();
    document.head.append(style);
    parent.append(view.root);
    deps.onOpen();
    desk.draw();
    if (!local) desk.showStatus(copy.invalid, { failed: true });
    view.action('close').focus({ preventScroll: true });
  }

  async function open(parent: HTMLElement): Promise<void> {
    if (!isAdmin() || overlay || opening) return;
    cabinet = parent;
    const loads = Promise.all([levelStore.load(), levelStore.bundled()]);
    // Marks this open as the current one; `close` clears it, and the loads then end without
    // effect.
    opening = loads;
    try {
      const [loaded, shipped] = await loads;
      // The loads took time: the editor may have been closed, the parent removed, or the rights
      // lost.
      if (opening === loads && parent.isConnected && isAdmin()) show(parent, loaded, shipped);
    } catch (failure) {
      if (opening !== loads) return;
      console.error('Classic editor failed', failure);
      const choices = [{ value: 'accept', label: copy.accept, primary: true }];
      void dialog.ask({ title: copy.errorTitle, message: copy.error, closeLabel: copy.cancel, choices });
    } finally {
      // Another open may have put its own loads here by now.
      if (opening === loads) opening = null;
    }
  }

  async function mayLeaveChanges({ desk, tools }: Overlay): Promise<boolean> {
    const answer = await dialog.ask({
      owner: desk.view.root,
      title: copy.exitTitle,
      message: copy.leave,
      closeLabel: copy.cancel,
      choices: [
        { value: 'discard', label: copy.discard },
        { value: 'save', label: copy.saveExit, primary: true },
      ],
      focus: 1,
    });
    // A forced close came while the question was open, so its answer must not publish anything.
    if (desk.signal.aborted) return false;
    // Saving lets the editor close only if the publication succeeded; a dismissed question means
    // stay.
    return answer === 'save' ? tools.publish() : answer === 'discard';
  }

  /** Asked of whoever leaves the cabinet from a test play, where nothing shows that there are changes. */
  async function mayDropDraft(): Promise<boolean> {
    const answer = await dialog.ask({
      owner: cabinet,
      title: copy.exitTitle,
      message: copy.leave,
      closeLabel: copy.cancel,
      choices: [
        { value: 'cancel', label: copy.cancel },
        { value: 'discard', label: copy.discard, danger: true },
      ],
    });
    return answer === 'discard';
  }

  async function close({ force = false, restoreFocus = true, keepDraft = false } = {}): Promise<boolean> {
    // A forced close takes down the question of another close as well; without force, a save or an
    // open dialog refuses the call.
    if (force) dialog.close(null, { restoreFocus: false });
    else if (overlay?.desk.isSaving || dialog.isOpen()) return false;
    opening = null;
    if (!force && !overlay && hasUnsavedDraft() && !(await mayDropDraft())) return false;
    // With `keepDraft` the state object itself is kept, not a clone, so its undo steps and a
    // baseline set by a later save go with it.
    if (!keepDraft) keptDraft = null;
    else if (overlay) keptDraft = overlay.desk.draft.state;
    const closing = overlay;
    if (!closing) {
      watchPage();
      return true;
    }

    // Comes before the check for changes, so that a gesture under way is closed first.
    closing.tools.endGestures();
    const mayLeave = force || !closing.desk.isDirty() || (await mayLeaveChanges(closing));
    // While the question was open, a forced close may have removed this overlay: then the editor
    // is closed, and the answer is true. If the user chose to stay, the overlay is still there and
    // it is false.
    if (overlay !== closing || !mayLeave) return overlay === null;
    // Cleared before `watchPage`, which decides by it.
    overlay = null;
    watchPage();
    closing.remove();
    deps.onClose({ restoreFocus });
    return true;
  }

  return Object.freeze({
    open,
    close,
    isOpen: () => overlay !== null || opening !== null || dialog.isOpen(),
  });
}
