/*
 * Connects the recent-blocks popup, its press-and-hold gesture and its keyboard and gamepad input
 * to the api. One bundle of ports is built from the shared actions, live state and forwarded
 * services, and its parts are published as the dependencies of the session's components. Input
 * handlers go the other way and look up the popup or hold controller when the event arrives. With
 * no controller mounted they report false or null, or ignore the event.
 */
import type { BlockType } from '../../../game/board/types';
import type { EditorRecentPointerHold } from '../../recents/pointer-hold';
import type { EditorRecentPopupController } from '../../recents/popup-controller';
import { createEditorRecentRuntimePorts } from '../../recents/runtime-ports';
import type { EditorRecentBlockSession, EditorRecentDeps } from '../../recents/session';
import type { EditorBoardActions } from './actions';
import type { EditorBoardRuntimeApi } from './ports';

/**
 * The first members are calls into the session, and the deps at the end are what its components
 * are built from.
 */
export interface EditorRecentsWiring {
  _editorRememberRecentBlock: EditorBoardActions['rememberRecentBlock'];
  _editorRecentBlockLabel(type: BlockType): string;
  _editorOpenRecentPopup: EditorRecentPopupController['open'];
  _editorCloseRecentPopup(): void;
  _editorBeginRecentPointerHold: EditorRecentPointerHold['begin'];
  _editorCancelRecentPointerHold(): void;
  _editorInitRecentPointerListeners(): void;
  _releaseEditorRecentSession: EditorRecentBlockSession['release'];
  /**
   * Null both when the popup has no target cell and when there is no popup controller.
   */
  _editorRecentGamepadTargetCell(): HTMLElement | null;
  _handleEditorRecentGamepadInput: EditorRecentPopupController['handleGamepad'];
  _handleEditorRecentPopupKeydown(event: KeyboardEvent): void;
  /**
   * The counterpart of the keydown handler. Both must see the events, since a key handled on the
   * way down could otherwise still act on release.
   */
  _suppressEditorRecentPopupKeyup(event: KeyboardEvent): void;
  _editorRecentHistoryDeps: EditorRecentDeps['history'];
  _editorRecentCellReplacementDeps: EditorRecentDeps['cell'];
  _editorRecentPopupViewDeps: EditorRecentDeps['view'];
  _editorRecentControllerDeps: EditorRecentDeps['controller'];
  _editorRecentPointerHoldDeps: EditorRecentDeps['hold'];
}

export function wireEditorRecents(
  api: EditorBoardRuntimeApi,
  actions: EditorBoardActions,
): EditorRecentsWiring {
  // Asked through the session each time, because the controller and the pointer hold may be null
  // or exchanged between calls.
  const popup = () => api._editorRecentSession.controller;
  const hold = () => api._editorRecentSession.pointerHold;
  const grid = () => api._editorLevelInteractionViews.gridInteractionView;
  const ports = createEditorRecentRuntimePorts({
    ...actions,
    document: api.document,
    window: api.window,
    // State and session are getters so that the bundle, which is built once, follows them. A
    // spread of this object would read them once and break that link.
    get state() {
      return api._editorInteractionState;
    },
    get recentSession() {
      return api._editorRecentSession;
    },
    // An empty list without a grid view, so replacing over a selection finds no positions.
    selectionPositions: (cell) => grid()?.selectionPositions(cell) ?? [],
    // False means that no selection was removed, which leaves the caller free to treat the cell by
    // itself.
    removeSelection: (cell) => grid()?.deleteSelection(cell) ?? false,
    showCursorPreview: (cell) => grid()?.setCursorPreview(cell),
    // Does nothing if the board operations are not mounted, and the result is then undefined.
    removeObject: (row, col) =>
      api._editorLevelInteractionViews.boardOperations?.removeEmbeddedObject(row, col),
    // From here on the api's methods are wrapped one by one, which keeps their receiver and
    // resolves them at the call.
    blockPreviewMarkupForType: (type, options) => api.blockPreviewMarkupForType(type, options),
    tLabel: (block) => api.tLabel(block),
    fixedObstacleLabel: (type) => api.fixedObstacleLabel(type),
    editorRandomBlockLabel: (type) => api.editorRandomBlockLabel(type),
    playLandSound: () => api.playLandSound(),
    isBackActionKey: (event) => api._isBackActionKey(event),
    // Edge and pressed stay separate: an edge suits actions that should happen once for each
    // press, the pressed state suits holding.
    buttonEdge: (pad, button) => api._gamepadButtonEdge(pad, button),
    buttonPressed: (pad, button) => api._gamepadButtonPressed(pad, button),
    primaryAxis: (pad) => api._gamepadPrimaryAxis(pad),
    // The handle from startTimeout is the one to give to cancelTimeout, so the two must stay a
    // matching pair.
    startTimeout: (callback, ms) => api.startTimeout(callback, ms),
    cancelTimeout: (handle) => api.cancelTimeout(handle),
  });

  return {
    _editorRememberRecentBlock: actions.rememberRecentBlock,
    _editorRecentBlockLabel: ports.blockLabel,
    // False also stands for a missing controller, so a caller can go on as if no popup had opened.
    _editorOpenRecentPopup: (cell, options) => popup()?.open(cell, options) ?? false,
    _editorCloseRecentPopup: actions.closeRecentPopup,
    _editorBeginRecentPointerHold: (event, cell) => hold()?.begin(event, cell),
    _editorCancelRecentPointerHold: actions.cancelRecentPointerHold,
    // Needs a mounted pointer hold. A call made too early binds nothing and is not repeated later
    // by itself.
    _editorInitRecentPointerListeners: () => hold()?.init(),
    // Goes to the session itself and not through a controller, so it can also be called when popup
    // and hold are already null.
    _releaseEditorRecentSession: (options) => api._editorRecentSession.release(options),
    _editorRecentGamepadTargetCell: () => popup()?.gamepadTargetCell() ?? null,
    // The caller supplies the time along with the pad. False tells it that the popup did not take
    // the input, so the board may use it.
    _handleEditorRecentGamepadInput: (pad, now) => popup()?.handleGamepad(pad, now) ?? false,
    // Returns nothing, so unlike the gamepad handler it does not tell the caller whether the key
    // was used.
    _handleEditorRecentPopupKeydown: (event) => popup()?.handleKeydown(event),
    _suppressEditorRecentPopupKeyup: (event) => popup()?.suppressKeyup(event),
    _editorRecentHistoryDeps: ports.history,
    _editorRecentCellReplacementDeps: ports.cellReplacement,
    _editorRecentPopupViewDeps: ports.popupView,
    _editorRecentControllerDeps: ports.controller,
    _editorRecentPointerHoldDeps: ports.pointerHold,
  };
}
