import type { EditorDocumentSession } from '../document/session';
import { CELL_MARK, editorGrid, gridCells } from '../grid/cells';
import type * as ReadOnlyViewModule from './read-only-view';

type ViewModule = typeof ReadOnlyViewModule;

/** Holds the view's module while a level screen is open. */
export interface EditorReadOnlyViewSession {
  mount(module: ViewModule): void;
  release(): void;
  loaded(): boolean;
  renderPopover(): ViewModule['renderEditorReadOnlyPopover'] | undefined;
  applyView(): ViewModule['applyEditorReadOnlyState'] | undefined;
}

export function createEditorReadOnlyViewSession(): EditorReadOnlyViewSession {
  let held: ViewModule | null = null;
  return {
    mount(module) {
      held = module;
    },
    release() {
      held = null;
    },
    loaded: () => held !== null,
    renderPopover: () => held?.renderEditorReadOnlyPopover,
    applyView: () => held?.applyEditorReadOnlyState,
  };
}

export interface ReadOnlyState {
  readOnly: boolean;
  /** An administrator has opened the world with write access. */
  readonly adminWriteMode: boolean;
  readonly moderationEditing: boolean;
}

export interface EditorReadOnlyDeps extends Pick<EditorReadOnlyViewSession, 'renderPopover' | 'applyView'> {
  readonly document: Document;
  readonly state: ReadOnlyState;
  readonly documentSession: Pick<EditorDocumentSession, 'currentWorld' | 'dirty'>;
  isCampaignMode(): boolean;
  translate(key: string): string;
  updateButtons(): void;
  updateBoardToolbar(): void;
  updateAddMissionButton(): void;
  syncClipboardButtons(): void;
  refreshSpecialPercentControls(): void;
  closeRecentPopup(): void;
  cancelRecentPointerHold(): void;
  releaseTreeDrag(): void;
  releaseMissionDrag(): void;
  endVisualDrag(): void;
  clearSelection(): void;
  clearHoverPreview(cell: HTMLElement): void;
  switchTab(name: string): void;
  /** If the world dialog is open with a world in it, gives it its edit mode again. */
  refreshWorldDialogMode(): void;
}

/** A published world is only shown, until it is retired or an administrator moderates it. */
export interface EditorReadOnlyController {
  isReadOnly(): boolean;
  /** An administrator has opened a public community world. */
  isAdminSupervision(): boolean;
  /** Draws the badge and its popover. */
  syncPopover(): void;
  /** Enables or disables the controls; to be called after they are built anew. */
  applyState(): void;
  setReadOnly(readOnly: boolean, options?: { preserveDirty?: boolean }): void;
}

export function createEditorReadOnlyController(deps: EditorReadOnlyDeps): EditorReadOnlyController {
  const { document } = deps;
  const isReadOnly = () => deps.state.readOnly;
  const isAdminSupervision = () =>
    deps.state.adminWriteMode &&
    !deps.isCampaignMode() &&
    Boolean(deps.documentSession.currentWorld?.isPublic);

  function syncPopover(): void {
    const adminSupervision = isAdminSupervision();
    deps.renderPopover()?.(document, {
      adminSupervision,
      moderating: adminSupervision && deps.state.moderationEditing && !isReadOnly(),
      dirty: deps.documentSession.dirty,
      translate: (key) => deps.translate(key),
    });
  }

  function applyState(): void {
    deps.applyView()?.(document, isReadOnly(), () => {
      deps.updateButtons();
      deps.updateBoardToolbar();
      deps.updateAddMissionButton();
      deps.syncClipboardButtons();
      deps.refreshSpecialPercentControls();
    });
  }

  function stopEditing(preserveDirty: boolean): void {
    deps.closeRecentPopup();
    deps.cancelRecentPointerHold();
    if (!preserveDirty) deps.documentSession.dirty = false;
    deps.releaseTreeDrag();
    deps.releaseMissionDrag();
    deps.endVisualDrag();
    // No click takes it back any more.
    deps.clearSelection();
    for (const cell of gridCells(editorGrid(document))) {
      if (cell.classList.contains(CELL_MARK.previewing)) deps.clearHoverPreview(cell);
    }
    deps.switchTab('config');
    // The art pack's picker follows the buttons.
    deps.updateButtons();
  }

  return {
    isReadOnly,
    isAdminSupervision,
    syncPopover,
    applyState,
    setReadOnly(readOnly, { preserveDirty = false } = {}) {
      deps.state.readOnly = readOnly;
      document.getElementById('editor-screen')?.classList.toggle('is-readonly', readOnly);
      if (readOnly) stopEditing(preserveDirty);
      applyState();
      syncPopover();
      deps.refreshWorldDialogMode();
    },
  };
}
