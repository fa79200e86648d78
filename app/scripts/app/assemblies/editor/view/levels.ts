/*
 * Wires the list of levels: the operations on them, the dialogs asked first, the hints and the
 * success badges. One small state object and one function for redrawing the list serve both the
 * operations and the list, so a change made by one shows in the other. The results are
 * dependencies for views and dialogs, plus short commands that reach the current level operations
 * and do nothing while there are none. The panel navigation must exist before this runs, because
 * its method for selecting a level is read straight away.
 */
import type { EditorLevelHintDialogPorts } from '../../../../editor/config/hint-dialog';
import { createEditorLevelHintReader } from '../../../../editor/levels/hint-reader';
import { createEditorLevelListRuntimePorts } from '../../../../editor/levels/list-ports';
import type { EditorLevelOperations, EditorLevelOperationsPorts } from '../../../../editor/levels/operations';
import { createEditorLevelOperationsRuntimePorts } from '../../../../editor/levels/operations-ports';
import type { EditorLevelSuccessBadgesPorts } from '../../../../editor/levels/success-badges';
import type { EditorTreeViewPorts } from '../../../../editor/levels/tree-view';
import type { EditorPanelNavigation } from '../../../../editor/panel/navigation';
import type { EditorPublishDialogDeps } from '../../../../editor/persistence/publish-dialog';
import type { EditorDeleteDialogDeps } from '../../../../editor/worlds/delete-dialog';
import { LEVEL_HINT_MAX_LENGTH } from '../../../../rules/worlds/world-limits';
import { extendPorts } from '../../../../runtime/extend-ports';
import type { EditorPorts } from '../ports';
import { pagePorts } from '../shared-bags';

/** The list of levels, what can be done to them, and the questions asked first. */
export interface EditorLevelsWiring {
  _editorLevelOperationsDeps: EditorLevelOperationsPorts;
  _editorDeleteDialogDeps: EditorDeleteDialogDeps;
  _editorPublishDialogDeps: EditorPublishDialogDeps;
  _editorLevelSuccessBadgesDeps: EditorLevelSuccessBadgesPorts;
  _editorTreeViewDeps: EditorTreeViewPorts;

  _editorAddLevel(): void;
  _editorRenumberLevels(): void;
  _editorDeleteCurrentLevel(): void;
  _editorPerformDeleteLevel: EditorLevelOperations['performDelete'];
  _editorSelectLevel: EditorPanelNavigation['selectLevel'];
  _renderEditorLevels(): void;
}

export function wireEditorLevels(api: EditorPorts): EditorLevelsWiring {
  // The containers are taken once here, while a dialog inside them is looked up only when it is to
  // open.
  const { document, _editorWorldsControllers: dialogs, _editorPanelNavigation: navigation } = api;
  const state = {
    editorDocument: api._editorDocument,
    panelNavigation: navigation,
    editorMode: api._editorMode,
  };
  // The operations and the tree are built from ports that this very function produces, so they
  // cannot be fetched yet and are looked up at each call.
  const operations = () => api._editorLevelBoardControllers.levelOperations;
  const tree = () => api._editorLevelInteractionViews.treeView;
  const renderLevels = () => tree()?.render();
  const getLanguage = () => api._languagePreferences.language;
  const shared = {
    ...pagePorts(api),
    renderLevels,
    selectLevel: navigation.selectLevel,
    isReadOnly: api._editorIsReadOnly,
    markDirty: api._editorMarkDirty,
  };

  const operationPorts = createEditorLevelOperationsRuntimePorts({
    document,
    state,
    actions: {
      ...shared,
      isAutoLevelName: api._isAutoLevelName,
      updateBoardToolbar: api._editorUpdateBoardToolbar,
      // The wiring of the grid runs after this one and its results reach the caller only with the
      // whole composition, so the grid's drawing function is looked up at the call. The same holds
      // for the configuration panel, which stands later still.
      renderGrid: () => api._renderEditorGrid(),
      renderConfig: (level) => api._renderConfigPanel(level),
      // The callback runs only if there is a grid resizer to take it; otherwise it is dropped.
      afterPaint: (callback) => api._editorBoardFoundation.gridResize?.afterPaint(callback),
      startLevelRename: (...row) => tree()?.startRename(...row),
      // Opens nothing while the delete dialog is missing, so it has to exist before a request is
      // sent. The next entry is the port for having the session's dialogs made.
      openDeleteDialog: (request) => dialogs.deleteDialog?.open(request),
      ensureDialogs: () => api.ensureEditorSessionDialogs(),
    },
  });

  // One reader serves both the hint dialog and the list, so both find a level's hint by the same
  // rules for variant and language.
  const hints = createEditorLevelHintReader({
    editorDocument: api._editorDocument,
    maxLength: () => LEVEL_HINT_MAX_LENGTH,
    levelVariant: api._editorLevelVariant,
    localize: api.localizedContentText,
  });
  // Kept as one object for the whole wiring and passed along each time the dialog is asked for, so
  // a later opening brings the same ports as the first.
  const hintDialogPorts: EditorLevelHintDialogPorts = {
    ...shared,
    getLanguage,
    getHint: hints.getLevelHint,
    levelForHint: hints.levelForHint,
    getCurrentLevelId: api._editorCurrentLevelKey,
    scopeModes: api._editorScopeModes,
    mutableLevelVariant: api._editorMutableLevelVariant,
    applyI18n: api.applyI18n,
    controlInputSource: () => api._inputModeSession.source(),
    setGamepadModalRoot: api._editorGamepadModal.setRoot,
    gamepadModalSetFocus: api._editorGamepadModalSetFocus,
    isBackActionKey: api._isBackActionKey,
  };

  const listActions = {
    getLanguage,
    campaignGlobalLevel: api._campaignGlobalLevelForEditor,
    _editorGetLevelHint: hints.getLevelHint,
    // The dialog is requested at the moment of opening, not during the wiring. If none comes back,
    // the click has no effect.
    _editorOpenLevelHintDialog: (worldId, levelId) =>
      api._editorExtraControllers.ensureLevelHintDialog(hintDialogPorts)?.open(worldId, levelId),
    renewHighlight: () => api._editorExtraControllers.gamepadPanelNavigation?.renewHighlight(),
    // The check below holds these names against the port types without widening the object, so a
    // misspelt entry fails to compile and the parameters still get their types.
    _updateEditorLevelSuccessBadges: () => api._editorLevelBoardControllers.levelSuccessBadges?.update(),
  } satisfies Partial<EditorTreeViewPorts & EditorLevelSuccessBadgesPorts>;
  const listPorts = createEditorLevelListRuntimePorts({
    document,
    state,
    constants: { statsApi: () => api.STATS_API },
    actions: extendPorts(api, listActions),
  });

  return {
    _editorLevelOperationsDeps: operationPorts.levelOperations,
    _editorDeleteDialogDeps: operationPorts.deleteDialog,
    _editorPublishDialogDeps: operationPorts.publishDialog,
    _editorLevelSuccessBadgesDeps: listPorts.badges,
    _editorTreeViewDeps: listPorts.tree,

    // Each command looks up the operations anew and ends quietly when there are none.
    _editorAddLevel: () => operations()?.add(),
    _editorRenumberLevels: () => operations()?.renumber(),
    _editorDeleteCurrentLevel: () => operations()?.deleteCurrent(),
    _editorPerformDeleteLevel: (worldId, levelId) => operations()?.performDelete(worldId, levelId),
    _editorSelectLevel: navigation.selectLevel,
    _renderEditorLevels: renderLevels,
  };
}
