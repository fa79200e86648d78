import { clampEditorCols } from '../../rules/authored-cell-rules';
import { cellPosition } from '../document/records';
import { clamp } from '../edges';
import { enclosing } from '../events';
import { cellOwnerKey, cellPlace, editorGrid, GRID_CELL_SELECTOR, gridCellAt } from '../grid/cells';
import { findOne, isUsable } from './elements';
import type { EditorFocus, NavigationState } from './focus';
import type { EditorGamepadPanelDeps } from './ports';
import type { Step } from './steps';
import { handleSelector, handleSide } from './zones';

export interface CursorStepOptions {
  /** Stretches the selection to the cell reached. */
  extend?: boolean;
  /** Takes the block under the cursor along. */
  grab?: boolean;
}

/** The focus on the board and on the two handles beside it. */
export interface BoardCursor {
  focusedCell(): HTMLElement | null;
  defaultFocus(): HTMLElement | null;
  /** The board was drawn again, perhaps with other cells, or with other rows that take blocks. */
  renew(): void;
  isOnTopRow(): boolean;
  hasSelection(): boolean;
  /** Selected blocks go along; when they can't, the cursor stays too. */
  move(step: Step, options?: CursorStepOptions): boolean;
  /** As a click on it. */
  activate(cell: HTMLElement | null): void;
  /** The selection if there is one, else the cell's hidden reward, else its block. */
  remove(cell: HTMLElement | null): void;
  /** Sideways pulls the focused handle; up and down choose the left and the right one. */
  moveColumns(step: Step): boolean;
}

export function createBoardCursor(
  deps: EditorGamepadPanelDeps,
  state: NavigationState,
  focus: EditorFocus,
): BoardCursor {
  const { document } = deps;
  const focusedCell = () => enclosing(state.focused, GRID_CELL_SELECTOR);
  const hasSelection = () => deps.gridView()?.hasSelection() ?? false;
  const cellAt = (row: number, col: number) =>
    gridCellAt(editorGrid(document), row, clamp(col, 0, deps.visibleCols() - 1));

  function defaultFocus(): HTMLElement | null {
    const { r, c } = state.boardCell;
    return cellAt(deps._editorNavigableRow(r), c) ?? deps._editorRecentGamepadTargetCell();
  }

  /** Passes over cells that take no focus: steel, under a secret. At the board's edge it stays. */
  function cellAhead(start: HTMLElement, { dx, dy }: Step): HTMLElement {
    for (let from = start; ; ) {
      const { r, c } = cellPlace(from);
      const next = cellAt(deps._editorNavigableRow(r + dy, dy || 1), c + dx);
      if (!next || next === from) return start;
      if (isUsable(next)) return next;
      from = next;
    }
  }

  function changeColumns(delta: number): boolean {
    if (deps._editorIsReadOnly()) return false;
    const side = handleSide(state.focused);
    const current = deps.visibleCols();
    const wanted = clampEditorCols(current + (side === 'left' ? -delta : delta));
    const count = Math.max(deps._editorMinColsForCurrentCells(side), wanted);
    if (count !== current) {
      deps._editorSetColsFromUI(count, { side });
      focus.set(findOne(document, handleSelector(side)), { focusDom: false });
    }
    return true;
  }

  return {
    focusedCell,
    defaultFocus,
    hasSelection,

    renew() {
      const cell = focusedCell();
      const place = cell && defaultFocus();
      const hadFocus = document.activeElement === cell || document.activeElement === document.body;
      if (place !== cell) focus.set(place, { focusDom: hadFocus });
    },

    isOnTopRow: () => deps._editorNavigableRow(state.boardCell.r - 1, -1) >= state.boardCell.r,

    move({ dx, dy }, { extend = false, grab = false } = {}) {
      const focused = focusedCell();
      const start = focused?.isConnected ? focused : defaultFocus();
      if (!start) return false;
      const target = cellAhead(start, { dx, dy });
      const grid = deps.gridView();
      if (extend) {
        grid?.extendSelection(start, target);
      } else {
        grid?.finishSelectionExtension();
        if (grab) grid?.selectCell(start, { preserve: true });
        if (grid?.hasSelection() && !grid.moveSelection(dy, dx)) return false;
      }
      focus.set(target);
      return true;
    },

    activate(cell) {
      if (!cell || deps._editorIsReadOnly()) return;
      cell.click();
      deps.gridView()?.setCursorPreview(cell);
    },

    remove(cell) {
      if (!cell || deps._editorIsReadOnly()) return;
      if (hasSelection()) {
        deps.gridView()?.deleteSelection();
        return;
      }
      const { row, col } = cellPosition(cellOwnerKey(cell));
      if (!deps._editorRemoveEmbeddedObject(row, col)) deps._editorRemoveBlock(row, col);
      deps.gridView()?.setCursorPreview(cell);
    },

    moveColumns: ({ dx, dy }) =>
      dx ? changeColumns(dx) : focus.set(findOne(document, handleSelector(dy < 0 ? 'left' : 'right'))),
  };
}
