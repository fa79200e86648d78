/*
 * Translates the wide `api` into the two small sets of ports used by the exit runtime and the exit
 * dialog. Both share the same document and the same answers on saving and unsaved changes, so they
 * cannot disagree. Nearly everything is looked up at the call, since controllers come and go with
 * each visit.
 */
import type { EditorLevelScreenApi } from './composition-ports';
import type { EditorExitDialogPorts } from './exit-dialog';
import type { EditorExitRuntimePorts } from './exit-runtime';
import type { LevelScreenParts } from './screen-ports';

interface ExitParts extends LevelScreenParts {
  invalidateEntry(): void;
  closeNow(): void;
}

export function createEditorExitRuntimePorts(
  api: EditorLevelScreenApi,
  parts: ExitParts,
): { runtime: EditorExitRuntimePorts; dialog: EditorExitDialogPorts } {
  const worlds = () => api._editorWorldsControllers;
  const shared = {
    document: api.document,
    isSaving: () => api._editorSaveProgress.isSaving(),
    isDirty: () => api._editorDocument.dirty,
  };

  return {
    runtime: {
      ...shared,
      invalidateEntry: parts.invalidateEntry,
      takeScreen: () => api._editorLevelFlows.takeScreen(),
      // The interactions go before the config and recent sessions, because releasing them still
      // calls into both. The helpers come after the panel view.
      releasePartialVisit() {
        api._editorSessionGeneration.invalidate();
        parts.releaseInteractions();
        api._editorConfigSession.release();
        api._editorRecentSession.release();
        parts.panelView.release();
        parts.releaseHelpers();
        api._editorTutorialSession.release();
      },
      hasWorldsLifecycle: () => Boolean(worlds().lifecycle),
      releaseStyles: () => api._editorStyles.release(),
      ensureDialogs: () => api.ensureEditorSessionDialogs(),
      // Empty until the extra controllers are mounted, so the runtime calls it with `?.`.
      exitDialog: () => api._editorExtraControllers.exitDialog,
      deleteDialog: () => worlds().deleteDialog,
      dialogsView: () => worlds().dialogsView,
      isBackKey: (event) => api._isBackActionKey(event),
      closePublish: () => worlds().publishDialog?.close(false),
      closeDelete: () => worlds().deleteDialog?.close(),
    },
    dialog: {
      ...shared,
      defaultAction: parts.closeNow,
      save: () => api._editorSave(),
      // Read once before the save and once after it; a different number means the pending action
      // is dropped.
      visit: () => api._editorSessionGeneration.sequence(),
      setDirty(dirty) {
        api._editorDocument.dirty = dirty;
      },
    },
  };
}
