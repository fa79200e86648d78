/*
 * Joins the caller's actions with the parts bound to the editor's state, and gives the same object
 * to the level operations, the delete dialog and the publish dialog. The state is looked up at
 * call time; deleteLevelCells and clearCurrentLevel are the two that write to it.
 */
import { extendPorts } from '../../runtime/extend-ports';
import type { EditorId } from '../document/types';
import type { EditorPublishDialogDeps } from '../persistence/publish-dialog';
import type { EditorDeleteDialogDeps } from '../worlds/delete-dialog';
import { type LevelListReader, type LevelListState, levelListReaders } from './list-ports';
import type { EditorLevelOperationsPorts } from './operations';

/**
 * These names are supplied below, so callers are not asked for them.
 */
type Derived = LevelListReader | 'document' | 'now' | 'deleteLevelCells' | 'clearCurrentLevel';

export interface EditorLevelOperationsRuntimeDeps {
  document: Document;
  state: LevelListState;
  actions: Omit<EditorLevelOperationsPorts & EditorDeleteDialogDeps, Derived>;
}

export function createEditorLevelOperationsRuntimePorts({
  document,
  state,
  actions,
}: EditorLevelOperationsRuntimeDeps): {
  levelOperations: EditorLevelOperationsPorts;
  deleteDialog: EditorDeleteDialogDeps;
  publishDialog: EditorPublishDialogDeps;
} {
  const ports = extendPorts(actions, {
    document,
    ...levelListReaders(state),
    now: () => Date.now(),
    deleteLevelCells(levelId: EditorId) {
      // An id without a board is no error: delete then does nothing.
      delete state.editorDocument.cells[levelId];
    },
    clearCurrentLevel() {
      state.panelNavigation.currentLevel = null;
    },
  });
  return { levelOperations: ports, deleteDialog: ports, publishDialog: ports };
}
