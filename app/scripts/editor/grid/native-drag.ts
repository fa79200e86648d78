/*
 * Handles the browser's drag events for blocks that are picked up from, moved over or dropped on
 * the grid. A dragstart notes the source in the shared interaction state and in the event's
 * transfer data, and a timeout then changes the source cell. A drop on a cell marks itself as
 * handled and passes the block on. The closing dragend reads that mark: a block that was not
 * dropped on a cell is removed from the board. A hidden reward takes another path, as it leaves
 * its brick soon after the start.
 */
import { editorCellType } from '../../rules/authored-cell-rules';
import { brickDetailsOf, contentOf } from '../board/cell-values';
import type { EditorCell } from '../document/types';
import { CELL_MARK, cellKey, cellPlace, isFilled } from './cells';
import type { EditorGridInteractionPorts } from './interaction-ports';

/** Marks a grid that listens for drags already. */
const GRID_BOUND = 'data-drag-bound';

/** The browser's own drag and drop on the grid. */
export interface GridNativeDrag {
  bindGrid(grid: HTMLElement): void;
  bindCell(cell: HTMLElement): void;
}

export function createGridNativeDrag(
  ports: EditorGridInteractionPorts,
  hasPointerGesture: () => boolean,
): GridNativeDrag {
  // Reads the board data anew at each call, not the cell element, so a write or a removal shows at
  // once.
  const valueIn = (cell: HTMLElement) =>
    ports._editorBoardCells(ports._editorCurrentLevelKey())[cellKey(cell)];
  const cellUnder = (event: DragEvent) => ports._editorCellFromPoint(event.clientX, event.clientY);

  function redraw(cell: HTMLElement): void {
    const { r, c } = cellPlace(cell);
    ports._editorRefreshCellFromState(cell, r, c);
  }

  /** Changing the source within the starting event would make the browser call the drag off. */
  function liftAfterStart(cell: HTMLElement, emptied: EditorCell | undefined): void {
    const visit = ports.sessionGeneration.sequence();
    ports.startTimeout(() => {
      // The timeout may fire after another visit has begun or after init has replaced the cells.
      // Writing then would touch a board that this drag does not belong to.
      if (visit !== ports.sessionGeneration.sequence() || !cell.isConnected) return;
      // Defined when a reward is lifted. It is the brick without its content, so a brick with a
      // potion becomes a plain brick here.
      if (emptied !== undefined) {
        ports._editorWriteBoardCell(ports._editorCurrentLevelKey(), cellKey(cell), emptied);
        redraw(cell);
        ports._editorMarkDirty();
        ports._editorSyncPotionTile();
        ports._editorUpdateBoardToolbar();
      }
      const source = ports.interactionState.dragSourceCell;
      const { r, c } = cellPlace(cell);
      // The drag may have ended already, and dragend clears the source. Without the comparison the
      // mark would be added afterwards and stay.
      if (source?.r === r && source.c === c) cell.classList.add(CELL_MARK.dragging);
    }, 0);
  }

  /** Answers whether the drag may start. */
  function start(event: DragEvent, cell: HTMLElement): boolean {
    if (hasPointerGesture()) return false;
    ports._editorCancelRecentPointerHold();
    ports._editorCloseRecentPopup();
    const value = valueIn(cell);
    if (ports._editorIsReadOnly() || !isFilled(cell) || value === undefined) return false;

    // The content takes precedence over its container: a brick with a potion starts a drag of the
    // potion, and the next drag takes the brick.
    const content = contentOf(value);
    const type = content?.type ?? editorCellType(value);
    const details = content ? null : brickDetailsOf(value);
    const state = ports.interactionState;
    state.draggingHiddenReward = content !== null;
    state.dragFromGrid = true;
    state.dragSourceCell = cellPlace(cell);

    const transfer = event.dataTransfer;
    transfer?.setData('blockType', String(type));
    transfer?.setData('gridSource', cellKey(cell));
    if (details) transfer?.setData('brickColor', details.brickColor);
    if (content) {
      transfer?.setData('hiddenRewardSource', '1');
      // Stored before the timeout empties the brick, so that an undo restores the reward. A block
      // without content changes nothing at this point and stores nothing.
      ports._editorPushBoardHistory();
    }
    if (transfer) transfer.effectAllowed = 'all';
    ports._editorUseBlockDragImage(event, type, details);
    liftAfterStart(cell, content?.emptied);
    return true;
  }

  function throwAway({ clientX: x, clientY: y }: DragEvent, cell: HTMLElement): void {
    const { r, c } = cellPlace(cell);
    // The break effect needs the block's type from the board, so it has to come before the
    // removal. A position of 0,0 counts as none and is passed as null.
    ports._editorBreakCellVisual(cell, editorCellType(valueIn(cell)), x === 0 && y === 0 ? null : { x, y });
    ports._editorRemoveBlock(r, c);
  }

  function end(event: DragEvent, cell: HTMLElement): void {
    const state = ports.interactionState;
    cell.classList.remove(CELL_MARK.dragging);
    ports._editorEndVisualDrag();
    if (!ports._editorIsReadOnly()) {
      state.dragFromGrid = false;
      // The timeout has already taken the reward out of the data, so a redraw is enough. Removing
      // the block here would throw the brick away too.
      if (state.draggingHiddenReward) redraw(cell);
      else if (!state.dropWasHandled && isFilled(cell)) throwAway(event, cell);
    }
    state.draggingHiddenReward = false;
    state.dragSourceCell = null;
  }

  function hover(event: DragEvent, cell: HTMLElement | null): void {
    // Browsers accept a drop only where dragover was cancelled.
    event.preventDefault();
    ports._editorUpdateVisualDrag(event, cell);
    if (event.dataTransfer)
      event.dataTransfer.dropEffect = ports.interactionState.dragFromGrid ? 'move' : 'copy';
  }

  return {
    bindGrid(grid) {
      // The grid element outlasts its cells, and init binds it each time. The attribute keeps a
      // second set of listeners off, so the first binding's ports stay in use.
      if (grid.hasAttribute(GRID_BOUND)) return;
      grid.setAttribute(GRID_BOUND, '');
      grid.addEventListener('dragover', (event) => {
        if (!ports._editorIsReadOnly() && ports.draggedType() !== null) hover(event, cellUnder(event));
      });
      grid.addEventListener('drop', (event) => {
        // The transfer data can be read on drop but not during dragover, which is why the handler
        // above relies on draggedType alone.
        const carriesBlock = ports.draggedType() !== null || event.dataTransfer?.getData('blockType');
        if (ports._editorIsReadOnly() || !carriesBlock) return;
        event.preventDefault();
        ports._editorDropBlockOnCell(event, cellUnder(event));
      });
    },

    bindCell(cell) {
      cell.addEventListener('dragstart', (event) => {
        if (!start(event, cell)) event.preventDefault();
      });
      cell.addEventListener('dragend', (event) => end(event, cell));
      cell.addEventListener('dragover', (event) => {
        if (!ports._editorIsReadOnly()) hover(event, cell);
      });
      cell.addEventListener('drop', (event) => {
        if (ports._editorIsReadOnly()) return;
        event.preventDefault();
        // Keeps the grid's own drop listener from placing the same block a second time.
        event.stopPropagation();
        ports.interactionState.dropWasHandled = true;
        ports._editorDropBlockOnCell(event, cell);
      });
    },
  };
}
