import { editorCellType } from '../../rules/authored-cell-rules';
import { brickDetailsOf } from '../board/cell-values';
import { consume } from '../events';
import { cellKey, cellPlace, isFilled } from './cells';
import type { CursorPreview } from './cursor-preview';
import type { EditorGridInteractionPorts } from './interaction-ports';
import type { EditorGridSelection } from './selection-contract';

const MAIN_BUTTON = 0;

/** The mouse, a finger or a pen on the board's cells. */
export interface CellPointer {
  /** Makes the cell listen to presses, clicks and hovering. */
  bind(cell: HTMLElement): void;
  /** The keyboard or the controller has taken over: the pointer hovers again as soon as it moves. */
  forgetHover(): void;
}

export function createCellPointer(
  ports: EditorGridInteractionPorts,
  selection: EditorGridSelection,
  cursor: CursorPreview,
): CellPointer {
  let hovered: HTMLElement | null = null;

  /** Four gestures begin alike; how far and how long the pointer goes decides between them. */
  function press(event: PointerEvent, cell: HTMLElement): void {
    if (selection.beginAreaSelection(event, cell)) {
      if (!event.shiftKey) ports._editorBeginRecentPointerHold(event, cell);
      return;
    }
    if (event.button === MAIN_BUTTON && (event.ctrlKey || event.metaKey)) return;
    const dragsSelection = selection.beginSelectionDrag(event, cell);
    ports._editorBeginRecentPointerHold(event, cell);
    if (!dragsSelection) ports.beginPointerDrag(event, cell);
  }

  /** The browser sends a click after every gesture. Only a pointer's has a count, no key's or controller's. */
  const clickBelongsToGesture = (click: MouseEvent) =>
    ports.recentPopupIsOpen() ||
    selection.gestureEndedWith(click) ||
    (click.detail > 0 &&
      ports.now() <
        Math.max(
          selection.selectionSuppressClickUntil(),
          ports.interactionState.recentSuppressClickUntil,
          ports.pointerDragSuppressClickUntil(),
        ));

  function placeChosenBlock(cell: HTMLElement): void {
    const { lastDraggedBlock: type, lastDraggedDetails: details } = ports.interactionState;
    if (type === null || !ports._editorCanDropOnCell(cell, type, null)) return;
    const { r, c } = cellPlace(cell);
    ports._editorClearHoverPreview(cell);
    ports._editorPlaceBlock(cell, r, c, type, { details });
  }

  function click(event: MouseEvent, cell: HTMLElement): void {
    if (clickBelongsToGesture(event)) {
      consume(event);
      return;
    }
    if (ports._editorIsReadOnly()) return;
    const toggles = event.ctrlKey || event.metaKey;
    if (event.button === MAIN_BUTTON && (toggles || event.shiftKey)) {
      consume(event);
      if (isFilled(cell)) selection.selectByClick(cell, toggles);
    } else if (selection.hasSelection()) {
      consume(event);
      selection.clearSelection();
      ports._editorClearHoverPreview(cell);
    } else {
      placeChosenBlock(cell);
    }
  }

  function chooseBlockOf(event: MouseEvent, cell: HTMLElement): void {
    const levelKey = ports._editorCurrentLevelKey();
    if (ports._editorIsReadOnly() || levelKey === null || !isFilled(cell)) return;
    consume(event);
    const value = ports._editorBoardCells(levelKey)[cellKey(cell)];
    ports._editorSetLastDragged(editorCellType(value), { details: brickDetailsOf(value) });
  }

  function openRecentBlocks(event: MouseEvent, cell: HTMLElement): void {
    event.preventDefault();
    // It would stay open over the cell that a held block leaves.
    const isDragging = ports.draggedType() !== null || selection.gesture() === 'active';
    if (ports._editorIsReadOnly() || isDragging) return;
    ports.setRecentAnchor(cell);
    ports._editorOpenRecentPopup(cell, { source: 'pointer' });
  }

  /** A mouse that only lies there also enters what moves under it, and takes nothing from the cursor. */
  function hover(cell: HTMLElement): void {
    if (cell === hovered || selection.gesture() === 'active' || cursor.isShown()) return;
    // A controller in use has hidden the mouse.
    if (cell.ownerDocument.body.classList.contains('gamepad-active')) return;
    hovered = cell;
    ports.setRecentAnchor(cell);
    ports._editorShowHoverPreview(cell);
  }

  function leave(cell: HTMLElement): void {
    hovered = null;
    ports._editorClearHoverPreview(cell);
    if (cursor.isAt(cell)) cursor.refresh();
  }

  return {
    forgetHover() {
      hovered = null;
    },
    bind(cell) {
      cell.addEventListener('pointerdown', (event) => press(event, cell));
      cell.addEventListener('click', (event) => click(event, cell));
      cell.addEventListener('dblclick', (event) => chooseBlockOf(event, cell));
      cell.addEventListener('contextmenu', (event) => openRecentBlocks(event, cell));
      cell.addEventListener('pointerenter', () => hover(cell));
      cell.addEventListener('pointermove', () => hover(cell));
      cell.addEventListener('pointerleave', () => leave(cell));
    },
  };
}
