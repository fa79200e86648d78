/*
 * Collects what the grid's views need to know and do into one bundle, and hands out its four parts
 * as dependencies. Beside them it offers entry points such as placing a block or drawing the grid,
 * which forward to the view that stands at the time of the call. While that view is missing, an
 * entry point does nothing or gives a fixed answer, so callers need not check first. The container
 * of views is taken once and its members are read afresh, so views may be replaced inside it but
 * the container itself must stay the same object.
 */
import type { EditorBoardOperations } from '../../../../editor/board/operations';
import type { EditorCell } from '../../../../editor/document/types';
import {
  createEditorGridRuntimeBundle,
  type EditorGridRuntimeBundle,
} from '../../../../editor/grid/runtime-bundle';
import { extendPorts } from '../../../../runtime/extend-ports';
import type { EditorPorts } from '../ports';
import { pagePorts } from '../shared-bags';

/** The board's grid, and the edits of its cells. */
export interface EditorGridWiring {
  _editorGridInteractionDeps: EditorGridRuntimeBundle['interaction'];
  _editorGridPresenterDeps: EditorGridRuntimeBundle['presenter'];
  _editorGridCellViewDeps: EditorGridRuntimeBundle['cellView'];
  _editorBoardOperationsDeps: EditorGridRuntimeBundle['boardOperations'];
  initEditorGrid(): void;
  _renderEditorGrid(): void;
  _editorPlaceBlock: EditorBoardOperations['placeBlock'];
  _editorRemoveBlock: EditorBoardOperations['removeBlock'];
  _editorRemoveEmbeddedObject: EditorBoardOperations['removeEmbeddedObject'];
  _editorRefreshCellFromState: EditorBoardOperations['refreshCellFromState'];
  _editorRenderSecretRewardPreview: EditorBoardOperations['renderSecretRewardPreview'];
  _editorSyncPotionTile(): void;
}

export function wireEditorGrid(api: EditorPorts): EditorGridWiring {
  const views = api._editorLevelInteractionViews;
  // Asked again at each use, since the popup's controller can be absent or replaced between two
  // calls.
  const recentPopup = () => api._editorRecentSession.controller;

  // Entries given as functions follow the current state. The interaction state and the session
  // generation are handed over as they are during the wiring.
  const bundle = createEditorGridRuntimeBundle({
    ...pagePorts(api),
    state: {
      interactionState: api._editorInteractionState,
      sessionGeneration: api._editorSessionGeneration,
      currentWorld: () => api._editorDocument.currentWorld,
      campaignMode: () => api._editorMode.campaign,
      currentLevelSelection: () => api._editorPanelNavigation.currentLevel,
      gridView: () => views.gridInteractionView,
      boardCommands: () => api._editorExtraControllers.boardCommands,
      recentPopupIsOpen: () => Boolean(recentPopup()?.popup()),
      setRecentAnchor: (cell) => recentPopup()?.setAnchor(cell),
      // Null stands for no drag. The operator replaces only null and undefined, so an index of 0
      // would come through as 0.
      draggedType: () => api._editorExtraControllers.boardDragView?.blockIdx() ?? null,
      // The payload is worked out from the cell before the drag begins, so it describes the cell
      // as it was at the press.
      beginPointerDrag: (press, cell) =>
        api._editorBeginPointerBlockDrag(press, api._editorPointerDragPayloadFromCell(cell)),
      // With no pointer drag the limit is 0, a moment already past, so no click is held back.
      pointerDragSuppressClickUntil: () => views.pointerDrag?.suppressClickUntil ?? 0,
    },
    actions: extendPorts(api, {
      _setCellBlock: (cell: HTMLElement, value: EditorCell) =>
        api._editorLevelBoardControllers.gridCellView?.render(cell, value),
      updateHeaderMapWorldTitle: () => api._updateEditorHeaderMapWorldTitle(),
      renewHighlight: () => api._editorExtraControllers.gamepadPanelNavigation?.renewHighlight(),
    }),
  });

  return {
    _editorGridInteractionDeps: bundle.interaction,
    _editorGridPresenterDeps: bundle.presenter,
    _editorGridCellViewDeps: bundle.cellView,
    _editorBoardOperationsDeps: bundle.boardOperations,
    initEditorGrid: () => views.gridInteractionView?.init(),
    _renderEditorGrid: () => views.gridPresenter?.render(),
    _editorPlaceBlock: (...edit) => views.boardOperations?.placeBlock(...edit),
    _editorRemoveBlock: (...edit) => views.boardOperations?.removeBlock(...edit),
    // Answers false without board operations, so a caller learns that nothing was removed.
    _editorRemoveEmbeddedObject: (row, col) => views.boardOperations?.removeEmbeddedObject(row, col) ?? false,
    _editorRefreshCellFromState: (...cell) => views.boardOperations?.refreshCellFromState(...cell),
    _editorRenderSecretRewardPreview: (...cell) =>
      views.boardOperations?.renderSecretRewardPreview(...cell) ?? false,
    _editorSyncPotionTile: () => views.boardOperations?.syncPotionTile(),
  };
}
