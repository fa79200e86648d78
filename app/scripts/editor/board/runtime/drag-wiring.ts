/*
 * Connects dragging, dropping and hover previews to the api, along with the rules for where a
 * block may go. Questions about placement go to the shared actions, while visual work goes to the
 * drag view, hover controller or pointer drag that is mounted at the time of the call. The same
 * lookups feed the port bundles from which those controllers take their dependencies. When a
 * controller is absent, queries give null or false and commands do nothing.
 */
import type { BlockType } from '../../../game/board/types';
import type { EditorBreakViewDeps } from '../../drag/break-view';
import type { EditorBoardDragView } from '../../drag/drag-view';
import type { EditorBoardPlacementDeps } from '../../drag/placement-controller';
import type { EditorPointerBlockDrag } from '../../drag/pointer-drag';
import {
  createEditorBoardDragRuntimePorts,
  type EditorBoardDragRuntimePorts,
} from '../../drag/runtime-ports';
import type { MaybeCell } from '../../drag/types';
import type { CellPlace } from '../../grid/cells';
import type { GridActions } from '../../grid/interaction-ports';
import { createEditorBreakViewRuntimePorts } from '../../grid/runtime-bundle';
import { createEditorBoardPlacementRules } from '../placement-rules';
import type { EditorBoardActions } from './actions';
import type { EditorBoardRuntimeApi } from './ports';

/** Where a block may go, and its way there. */
export interface EditorDragWiring {
  /**
   * Looks at the row alone. Whether a given block fits a given cell is answered by the drop check
   * that follows.
   */
  _editorCanPlaceAtRow(row: number): boolean;
  /** By default for the block that is being dragged, from the cell that it left. */
  _editorCanDropOnCell(cell: MaybeCell, type?: BlockType | null, sourceCell?: CellPlace | null): boolean;
  _editorCanSetBrickHiddenReward: EditorBoardActions['canSetHiddenReward'];
  _editorCanSetMysteryTarget: EditorBoardActions['canSetMysteryTarget'];
  _editorLevelHasPotion: EditorBoardActions['hasPotion'];
  _editorPotionWouldConflict: EditorBoardActions['potionWouldConflict'];
  /**
   * Does nothing while no drag view is mounted, as do the visual update and the binding of
   * listeners.
   */
  _editorUseBlockDragImage: EditorBoardDragView['useDragImage'];
  _editorCellFromPoint: EditorBoardDragView['cellFromPoint'];
  _editorUpdateVisualDrag: EditorBoardDragView['update'];
  _editorEndVisualDrag(): void;
  _editorEnsureDragListeners(): void;
  _editorPointerDragPayloadFromCell: EditorPointerBlockDrag['payloadFromCell'];
  _editorBeginPointerBlockDrag: EditorPointerBlockDrag['begin'];
  _editorDropBlockOnCell: EditorBoardActions['dropBlockOnCell'];
  _editorShowHoverPreview(cell: MaybeCell): void;
  _editorClearHoverPreview(cell: MaybeCell): void;
  _editorSetLastDragged: EditorBoardActions['setLastDragged'];
  _editorBreakCellVisual: GridActions['_editorBreakCellVisual'];
  /**
   * The ports bundles from here on are consumed by the controllers. They exist from wiring onward,
   * before any controller does.
   */
  _editorPlacementDeps: EditorBoardPlacementDeps;
  _editorBoardHoverDeps: EditorBoardDragRuntimePorts['boardHover'];
  _editorBoardDragViewDeps: EditorBoardDragRuntimePorts['boardDragView'];
  _editorPointerDragDeps: EditorBoardDragRuntimePorts['pointerDrag'];
  _editorDropTargetDeps: EditorBoardDragRuntimePorts['dropTarget'];
  _editorBreakViewDeps: EditorBreakViewDeps;
}

export function wireEditorDrag(api: EditorBoardRuntimeApi, actions: EditorBoardActions): EditorDragWiring {
  const { document } = api;
  // Looked up afresh at each use, because the drag view, hover controller and pointer drag change
  // with the visits of the level screen.
  const dragView = () => api._editorLevelExtraControllers.boardDragView;
  const hover = () => api._editorLevelExtraControllers.boardHoverController;
  const pointerDrag = () => api._editorLevelInteractionViews.pointerDrag;
  // Wrapped so that it runs as a method of the api. Passing the bare function would lose its
  // receiver. Both port bundles below share this one wrapper.
  const getComputedStyle = (element: Element) => api.getComputedStyle(element);

  const ports = createEditorBoardDragRuntimePorts({
    ...actions,
    document,
    getComputedStyle,
    window: api.window,
    // The getters here are evaluated when a port is read, so the drag controllers see the present
    // state and views even though the bundle is built once.
    get state() {
      return api._editorInteractionState;
    },
    get cellView() {
      return api._editorLevelBoardControllers.gridCellView;
    },
    // Lets the ports reach the drag view although they are built before it. Reading this at wiring
    // time would typically give null.
    get dragView() {
      return dragView();
    },
    get hoverController() {
      return hover();
    },
    blockPreviewMarkupForType: (type, options) => api.blockPreviewMarkupForType(type, options),
    // The drag ports get the conversions to the rendered body, while the break view further down
    // gets the plain body ones. They are different api methods, so do not swap them.
    clientToRenderedBodyPoint: (x, y) => api.clientToRenderedBodyPoint(x, y),
    rectToRenderedBodyRect: (rect) => api.rectToRenderedBodyRect(rect),
    requestFrame: (callback) => api.requestFrame(callback),
    cancelFrame: (frame) => api.cancelFrame(frame),
  });

  return {
    _editorCanPlaceAtRow: actions.canPlaceAtRow,
    // Defaults fill in only for undefined and are worked out at each call. An explicit null type
    // stays null and gives false, and an explicit null source stays null instead of becoming the
    // dragged cell's origin. The typeof test also lets type 0 through, which a truth test would
    // refuse. With no drag view and no type given, the answer is false before the action is asked.
    _editorCanDropOnCell: (
      cell,
      type = dragView()?.blockIdx(),
      source = api._editorInteractionState.dragSourceCell,
    ) => typeof type === 'number' && actions.canDropOnCell(cell, type, source),
    _editorCanSetBrickHiddenReward: actions.canSetHiddenReward,
    _editorCanSetMysteryTarget: actions.canSetMysteryTarget,
    _editorLevelHasPotion: actions.hasPotion,
    _editorPotionWouldConflict: actions.potionWouldConflict,

    _editorUseBlockDragImage: (...drag) => dragView()?.useDragImage(...drag),
    // Null stands both for a point over no cell and for a missing view, so callers need only one
    // check.
    _editorCellFromPoint: (x, y) => dragView()?.cellFromPoint(x, y) ?? null,
    _editorUpdateVisualDrag: (event, cell) => dragView()?.update(event, cell),
    _editorEndVisualDrag: actions.endVisualDrag,
    _editorEnsureDragListeners: () => dragView()?.bindListeners(),
    // A null payload means that there is nothing to drag, which is also the answer when no pointer
    // drag is mounted.
    _editorPointerDragPayloadFromCell: (cell) => pointerDrag()?.payloadFromCell(cell) ?? null,
    _editorBeginPointerBlockDrag: (press, payload) => pointerDrag()?.begin(press, payload),
    _editorDropBlockOnCell: actions.dropBlockOnCell,
    _editorShowHoverPreview: (cell) => hover()?.showHoverPreview(cell),
    _editorClearHoverPreview: actions.clearHoverPreview,
    _editorSetLastDragged: actions.setLastDragged,
    // Callers give x and y while the action expects clientX and clientY, so { x: 12, y: 30 }
    // becomes { clientX: 12, clientY: 30 }. An omitted point is passed on as it is, not turned
    // into an object with undefined coordinates.
    _editorBreakCellVisual: (cell, type, point) =>
      actions.breakCellVisual(cell, type, point && { clientX: point.x, clientY: point.y }),

    _editorPlacementDeps: {
      ...actions,
      // Prefers the rules of the mounted foundation. Without one, each read builds a new default
      // set, so do not compare the result by identity or keep state in it.
      get rules() {
        return api._editorBoardFoundation.placementRules ?? createEditorBoardPlacementRules();
      },
      // Live, because the number of visible columns can change while the placement controller
      // keeps these deps.
      get visibleCols() {
        return api._editorInteractionState.visibleCols;
      },
    },
    _editorBoardHoverDeps: ports.boardHover,
    _editorBoardDragViewDeps: ports.boardDragView,
    _editorPointerDragDeps: ports.pointerDrag,
    _editorDropTargetDeps: ports.dropTarget,
    _editorBreakViewDeps: createEditorBreakViewRuntimePorts({
      document,
      getComputedStyle,
      // Wrapped like the other api calls here, so that the receiver is kept and a method replaced
      // later is still found.
      clientToBodyPoint: (x, y) => api.clientToBodyPoint(x, y),
      rectToBodyRect: (rect) => api.rectToBodyRect(rect),
      playMatchSound: () => api.playMatchSound(),
    }),
  };
}
