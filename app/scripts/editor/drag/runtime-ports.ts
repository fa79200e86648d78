/*
 * Joins the editor's inputs with the calls that the drag's pieces make on each other, and hands
 * the result out as the ports of all four pieces. The pieces thus reach each other through the
 * inputs and need not exist in any order when the ports are made. A call to a view or controller
 * that is absent does nothing or gives a neutral answer.
 */
import { extendPorts } from '../../runtime/extend-ports';
import type { EditorGridCellView } from '../grid/cell-view';
import type { EditorBoardDragView, EditorBoardDragViewDeps } from './drag-view';
import type { EditorDropTargetDeps } from './drop-target';
import { type EditorBoardHoverController, type EditorBoardHoverDeps, NO_TARGET } from './hover-controller';
import type { EditorPointerDragDeps } from './pointer-drag';
import type { EditorDragState } from './types';

export interface EditorBoardDragRuntimePorts {
  boardHover: EditorBoardHoverDeps;
  boardDragView: EditorBoardDragViewDeps;
  pointerDrag: EditorPointerDragDeps;
  dropTarget: EditorDropTargetDeps;
}

type AllDeps = EditorBoardHoverDeps & EditorBoardDragViewDeps & EditorPointerDragDeps & EditorDropTargetDeps;

/** What the drag's pieces answer for each other. */
type Mutual = 'setActiveCell' | 'activeCell' | 'applyTargetState' | 'setLastDragged' | 'clearDragSource';

/** Read at each call. The three views are null while no level screen is open. */
export interface EditorBoardDragInputs extends Omit<AllDeps, Mutual | 'state' | 'cellView' | 'dragView'> {
  readonly state: EditorDragState;
  readonly cellView: EditorGridCellView | null;
  readonly dragView: EditorBoardDragView | null;
  readonly hoverController: EditorBoardHoverController | null;
}

export function createEditorBoardDragRuntimePorts(
  inputs: EditorBoardDragInputs,
): EditorBoardDragRuntimePorts {
  const mutual: Pick<AllDeps, Mutual> = {
    // The view is looked up inside the function: one that is opened or replaced later is reached
    // without making new ports.
    setActiveCell: (cell, invalid) => inputs.dragView?.setActiveCell(cell, invalid),
    activeCell: () => inputs.dragView?.activeCell() ?? null,
    // The fallback gives the caller a target state to work with even when no hover controller
    // exists.
    applyTargetState: (...target) => inputs.hoverController?.applyTargetState(...target) ?? NO_TARGET,
    setLastDragged: (type, options) => inputs.hoverController?.setLastDragged(type, options),
    clearDragSource: (cell) => inputs.cellView?.clearDragSource(cell),
  };
  const ports = extendPorts(inputs, mutual);
  // One object serves under all four names, so its type has to meet the needs of all the pieces at
  // once.
  return { boardHover: ports, boardDragView: ports, pointerDrag: ports, dropTarget: ports };
}
