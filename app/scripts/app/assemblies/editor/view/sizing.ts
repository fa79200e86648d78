/*
 * Wires the number of columns and the size of the cells. Requests from the interface pass to the
 * column controller, which is looked up at each call, and redrawing the cells is scheduled through
 * the grid resizer. Both functions are defined once and used twice: as actions inside the ports
 * and as entry points for the rest of the editor. This way a change from a handle and one from
 * elsewhere take the same path.
 */
import type { EditorColumnResizeController } from '../../../../editor/grid/column-resize';
import {
  createEditorGridSizingRuntimePorts,
  type EditorGridSizingPorts,
} from '../../../../editor/grid/sizing-ports';
import { MIN_BOARD_COLS } from '../../../../rules/board-tuning';
import type { EditorPorts } from '../ports';
import { pagePorts } from '../shared-bags';

/** How many columns the board has, and how large its cells are drawn. */
export interface EditorSizingWiring {
  _editorGridResizeDeps: EditorGridSizingPorts['gridResize'];
  _editorColumnResizeDeps: EditorGridSizingPorts['columnResize'];
  _editorColumnHandlesDeps: EditorGridSizingPorts['columnHandles'];
  _editorScheduleResizeCells(): void;
  _editorSetVisibleCols: EditorColumnResizeController['setVisible'];
  _editorMinColsForCurrentCells: EditorColumnResizeController['minimumForCurrentCells'];
  _editorSetColsFromUI: EditorColumnResizeController['setFromUI'];
  _bindEditorColsHandles(): void;
}

export function wireEditorSizing(api: EditorPorts): EditorSizingWiring {
  // The controller is built from ports made below, so it is fetched late. Until it stands, setting
  // columns has no effect.
  const columns = () => api._editorBoardFoundation.columnResize;
  const scheduleResizeCells = () => api._editorBoardFoundation.gridResize?.schedule();
  const setColsFromUI: EditorColumnResizeController['setFromUI'] = (cols, options) =>
    columns()?.setFromUI(cols, options);

  const ports = createEditorGridSizingRuntimePorts({
    document: api.document,
    state: { interactionState: api._editorInteractionState },
    platform: { ...pagePorts(api), clientToRenderedBodyPoint: api.clientToRenderedBodyPoint },
    actions: {
      scheduleResizeCells,
      setColsFromUI,
      // The composition wires sizes before the grid, so these two functions may not be on the api
      // yet. Wrapping them puts the lookup off until the first real call.
      initGrid: () => api.initEditorGrid(),
      renderGrid: () => api._renderEditorGrid(),
      updateSliderWarnings: api._updateEditorSliderWarnings,
      updateMaxTypesWarning: api._updateMaxTypesWarning,
      setSliderVisual: api.setSliderVisual,
      currentLevel: api._cfgGetCurrentLevel,
      scopeModes: api._editorScopeModes,
      boardCellsForMode: api._editorBoardCellsForMode,
      setBoardCellsForMode: api._editorSetBoardCellsForMode,
      isReadOnly: api._editorIsReadOnly,
      markDirty: api._editorMarkDirty,
      beginHistoryGroup: api._editorBeginHistoryGroup,
      endHistoryGroup: api._editorEndHistoryGroup,
    },
  });

  return {
    _editorGridResizeDeps: ports.gridResize,
    _editorColumnResizeDeps: ports.columnResize,
    _editorColumnHandlesDeps: ports.columnHandles,
    _editorScheduleResizeCells: scheduleResizeCells,
    // Changing the visible columns does not ask for a redraw unless the caller passes true.
    _editorSetVisibleCols: (cols, rerender = false) => columns()?.setVisible(cols, rerender),
    // Without a controller there are no cells to measure, so the answer is the smallest board the
    // rules allow. A caller can therefore use the result as a lower limit without checking for
    // undefined.
    _editorMinColsForCurrentCells: (side = 'right') =>
      columns()?.minimumForCurrentCells(side) ?? MIN_BOARD_COLS,
    _editorSetColsFromUI: setColsFromUI,
    _bindEditorColsHandles: () => api._editorExtraControllers.columnHandles?.bind(),
  };
}
