/*
 * Connects the read-only state and the secret layout to the api. The read-only controller and its
 * view session are built at once and live as long as the wiring, while the secret session is
 * mounted with the level screen and looked up at each call. The controller draws through the
 * view's functions and reaches the rest of the screen through callbacks. The secret session takes
 * its dependencies from a separate factory.
 */
import { extendPorts } from '../../../runtime/extend-ports';
import {
  createEditorReadOnlyController,
  createEditorReadOnlyViewSession,
  type EditorReadOnlyController,
  type EditorReadOnlyViewSession,
} from '../read-only';
import type { EditorSecretModeController, EditorSecretModeDeps } from '../secret-mode';
import type { EditorBoardActions } from './actions';
import type { EditorBoardRuntimeApi } from './ports';

/** The level screen's two modes: read-only, and the secret layout. */
export interface EditorModeWiring {
  _editorIsReadOnly(): boolean;
  _editorIsAdminSupervision(): boolean;
  _editorSyncReadOnlyPopover(): void;
  _editorApplyReadOnlyState(): void;
  /**
   * Taken from the controller that is built at wiring, so it can be called with no level screen
   * mounted.
   */
  _editorSetReadOnly: EditorReadOnlyController['setReadOnly'];
  _editorReadOnlyView: EditorReadOnlyViewSession;
  _editorIsSecretMode(): boolean;
  _editorSyncSecretMode(): void;
  _editorToggleSecretMode(): void;
  _editorSyncSecretPalette(): void;
  /**
   * Gives back the row it was asked about when no secret session is mounted.
   */
  _editorNavigableRow: EditorSecretModeController['navigableRow'];
  _editorSecretAllowsTypeAtCell: EditorSecretModeController['allowsTypeAtCell'];
  _editorSecretPaletteTypeDisabled: EditorSecretModeController['paletteTypeDisabled'];
  _editorSecretSessionDeps: EditorSecretModeDeps;
}

/**
 * An object literal and not a second spread, so that the state getter stays live for the session
 * that receives it.
 */
export const createEditorSecretSessionRuntimePorts = (
  api: EditorBoardRuntimeApi,
  actions: EditorBoardActions,
): EditorSecretModeDeps => ({
  ...actions,
  document: api.document,
  get state() {
    return api._editorInteractionState;
  },
  currentLevel: () => api._cfgGetCurrentLevel(),
  // The level is read at the call and passed on even when it is null, so levelVariant has to
  // accept null.
  currentLevelVariant: () => actions.levelVariant(api._cfgGetCurrentLevel()),
  // Undefined when the mission availability is not mounted, which callers must treat apart from a
  // real state.
  specialMissionState: (id) => api._editorLevelInteractionViews.missionAvailability?.specialMissionState(id),
  // A drag can be known in two ways: the pointer drag holds one, or the interaction state says
  // that it came from the grid. Either is enough, so both must be cleared when a drag ends.
  isDragging: () =>
    Boolean(api._editorLevelInteractionViews.pointerDrag?.drag) || api._editorInteractionState.dragFromGrid,
  clearBoardFocus: () => api.clearBoardFocus(),
  // Does nothing without a history controller. The navigation is not kept for one that is mounted
  // later.
  setBoardNavigation: (navigation) =>
    api._editorLevelBoardControllers.boardHistory?.setNavigation(navigation),
  tooltipTarget: () => api.actionTooltipTarget(),
  showTooltip: (target) => api.showActionTooltip(target),
});

export function wireEditorModes(api: EditorBoardRuntimeApi, actions: EditorBoardActions): EditorModeWiring {
  const secret = () => api._editorLevelExtraControllers.secretSession;
  // The controller and the returned view must be this same session. With a second one, the popover
  // and the view state would be drawn in one place and looked up in another.
  const view = createEditorReadOnlyViewSession();
  const readOnly = createEditorReadOnlyController(
    extendPorts(actions, {
      document: api.document,
      // The flags are read through the getter at each use, so the controller keeps no copy that
      // could fall behind the interaction state.
      get state() {
        return api._editorInteractionState;
      },
      get documentSession() {
        return api._editorDocument;
      },
      renderPopover: view.renderPopover,
      applyView: view.applyView,
      updateButtons: actions.updateActionButtons,
      updateBoardToolbar: actions.updateToolbar,
      updateAddMissionButton: () => api.updateAddMissionButton(),
      syncClipboardButtons: () => api.syncClipboardButtons(),
      refreshSpecialPercentControls: () => api.refreshSpecialPercentControls(),
      // Tree drags and mission drags are released by different methods of one runtime, so a change
      // of mode that has to stop both needs both callbacks.
      releaseTreeDrag: () => api._editorPanelDragRuntime.releaseTree(),
      releaseMissionDrag: () => api._editorPanelDragRuntime.release(),
      // The void drops whatever clearSelection returns, so that the port yields nothing, with or
      // without a grid view.
      clearSelection: () => void api._editorLevelInteractionViews.gridInteractionView?.clearSelection(),
      switchTab: (name: string) => api._editorSwitchTab(name),
      refreshWorldDialogMode: () => api.refreshWorldDialogMode(),
    }),
  );

  return {
    _editorIsReadOnly: readOnly.isReadOnly,
    _editorIsAdminSupervision: readOnly.isAdminSupervision,
    _editorSyncReadOnlyPopover: readOnly.syncPopover,
    _editorApplyReadOnlyState: readOnly.applyState,
    _editorSetReadOnly: readOnly.setReadOnly,
    _editorReadOnlyView: view,

    _editorIsSecretMode: actions.isSecretMode,
    _editorSyncSecretMode() {
      // Syncs only when a placement controller is mounted and a world is open. The secret session
      // might be there already while one of these is still missing, and its sync would then work
      // on a half-filled screen.
      if (api._editorLevelBoardControllers.placement && api._editorDocument.currentWorld) secret()?.sync();
    },
    _editorToggleSecretMode: () => secret()?.toggle(),
    _editorSyncSecretPalette: () => secret()?.syncPalette(),
    // Falls back to the given row: asked about row 4 without a session, it answers 4, so
    // navigation goes on as if no row were barred.
    _editorNavigableRow: (row, direction) => secret()?.navigableRow(row, direction) ?? row,
    _editorSecretAllowsTypeAtCell: actions.secretAllowsTypeAtCell,
    _editorSecretPaletteTypeDisabled: actions.secretDisablesType,
    _editorSecretSessionDeps: createEditorSecretSessionRuntimePorts(api, actions),
  };
}
