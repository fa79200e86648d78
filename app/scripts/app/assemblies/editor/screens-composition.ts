/*
 * Builds the editor's screens and dialogs in a fixed order over one growing set of ports: worlds,
 * level screen, world modal, and last the global and session dialogs. Each finished part is added
 * to the ports, where the parts after it find it, and is also spread into the result. An earlier
 * part can reach a later one only when it runs, not while it is being built. The session dialogs
 * get their own small set of ports, which mostly looks up the current dialog at each call.
 */
import {
  createEditorGlobalDialogRuntimePorts,
  type EditorGlobalDialogPorts,
} from '../../../editor/dialogs/global-dialog-ports';
import {
  createEditorGlobalDialogSession,
  type EditorGlobalDialogSession,
} from '../../../editor/dialogs/global-dialog-session';
import {
  createEditorSessionDialogsController,
  type EditorSessionDialogsController,
  type EditorSessionDialogsPorts,
} from '../../../editor/dialogs/session-dialogs-controller';
import {
  createEditorLevelScreenComposition,
  type EditorLevelScreenComposition,
} from '../../../editor/visit/composition';
import type { EditorLevelScreenApi } from '../../../editor/visit/composition-ports';
import {
  createEditorWorldModalComposition,
  type EditorWorldModalComposition,
} from '../../../editor/world-dialog/composition';
import type { EditorWorldModalPorts } from '../../../editor/world-dialog/composition-ports';
import {
  createEditorWorldsRuntimeComposition,
  type EditorWorldsRuntimeComposition,
} from '../../../editor/worlds/composition';
import type { EditorWorldsPorts } from '../../../editor/worlds/composition-ports';
import { createGrowingPorts } from '../../../runtime/growing-ports';

/** The editor's screens and dialogs. Building them changes nothing in the page: a visit does. */
export interface EditorScreensRuntimeComposition
  extends EditorWorldsRuntimeComposition,
    EditorLevelScreenComposition,
    EditorWorldModalComposition {
  _editorGlobalDialogs: EditorGlobalDialogSession;
  _editorSessionDialogs: EditorSessionDialogsController;
}

/** All that the screens ask for and don't give each other. */
export type EditorScreensPorts = Omit<
  EditorLevelScreenApi & EditorWorldsPorts & EditorWorldModalPorts & EditorGlobalDialogPorts,
  keyof EditorScreensRuntimeComposition
> & { _editorPerformDeleteLevel: EditorSessionDialogsPorts['deleteLevel'] };

/**
 * The type promises every screen from the start, though at run time a member is there only after
 * its `add`. The compiler won't notice a read that comes too early.
 */
type JoinedPorts = EditorScreensPorts & EditorScreensRuntimeComposition;

function sessionDialogsPorts(api: JoinedPorts): EditorSessionDialogsPorts {
  // The container is taken once, its members at each call. A visit may therefore put in or remove
  // a dialog, but the container itself must stay the same object.
  const { _editorWorldsControllers: visit } = api;
  // Looked up per call, so with no exit dialog both discarding and saving do nothing and give
  // undefined.
  const exitDialog = () => api._editorExtraControllers.exitDialog;
  return {
    document: api.document,
    dialogsView: () => visit.dialogsView,
    deleteDialog: () => visit.deleteDialog,
    discardExit: () => exitDialog()?.discard(),
    saveExit: () => exitDialog()?.saveAndExit(),
    closeExit: api.closeEditorExitDialog,
    closeDelete: () => visit.deleteDialog?.close(),
    focusDelete: (index) => visit.deleteDialog?.setFocus(index),
    deleteWorld: api._performDeleteWorldById,
    // Deleting a level goes through an arrow and is looked up when it happens. `closeExit` and
    // `deleteWorld` are read while this object is built, so their ports must have been filled by
    // then.
    deleteLevel: (worldId, levelId) => api._editorPerformDeleteLevel(worldId, levelId),
    closePublish: (result) => visit.publishDialog?.close(result),
    isBackKey: (event) => api._isBackActionKey(event),
    applyI18n: () => api.applyI18n(),
  };
}

export function createEditorScreensRuntimeComposition(
  api: EditorScreensPorts,
): EditorScreensRuntimeComposition {
  const { ports, add } = createGrowingPorts<JoinedPorts>(api);
  // The spreads are evaluated from top to bottom, and that sets the building order. The two dialog
  // objects share the last `add`, so neither is on the ports while the other is being created.
  return {
    ...add(createEditorWorldsRuntimeComposition(ports)),
    ...add(createEditorLevelScreenComposition(ports)),
    ...add(createEditorWorldModalComposition(ports)),
    ...add({
      _editorGlobalDialogs: createEditorGlobalDialogSession(createEditorGlobalDialogRuntimePorts(ports)),
      _editorSessionDialogs: createEditorSessionDialogsController(sessionDialogsPorts(ports)),
    }),
  };
}
