/*
 * Keeps the hover preview on the cell where the keyboard or controller cursor stands. The
 * remembered cell counts as shown only while it is in the page and carries the cursor class, so a
 * caller has to set that class before moveTo, or nothing is drawn.
 */
import { CELL_MARK, editorGrid, gridCells } from './cells';
import type { EditorGridInteractionPorts } from './interaction-ports';

/** The hover preview under the keyboard or controller cursor. */
export interface CursorPreview {
  moveTo(cell: HTMLElement | null): void;
  isAt(cell: HTMLElement): boolean;
  /** Whether the keyboard or the controller is in use on the board. */
  isShown(): boolean;
  refresh(): void;
  clear(): void;
}

export function createCursorPreview(
  ports: Pick<
    EditorGridInteractionPorts,
    'document' | '_editorShowHoverPreview' | '_editorClearHoverPreview'
  >,
  isSelecting: () => boolean,
): CursorPreview {
  let cursorPreviewCell: HTMLElement | null = null;

  const shownCell = () =>
    cursorPreviewCell?.isConnected && cursorPreviewCell.classList.contains(CELL_MARK.cursor)
      ? cursorPreviewCell
      : null;

  function refresh(): void {
    const cell = shownCell();
    if (!cell) return;
    ports._editorClearHoverPreview(cell);
    // While an area is being selected the old preview is still cleared, but no new one appears.
    if (!isSelecting()) ports._editorShowHoverPreview(cell);
  }

  function clear(): void {
    if (cursorPreviewCell) ports._editorClearHoverPreview(cursorPreviewCell);
    cursorPreviewCell = null;
  }

  return {
    refresh,
    clear,
    isShown: () => shownCell() !== null,
    isAt: (cell) => cell === cursorPreviewCell,
    moveTo(cell) {
      clear();
      // Also sweeps away previews that were drawn elsewhere without this cursor, so two don't show
      // at once.
      for (const other of gridCells(editorGrid(ports.document))) {
        if (other.classList.contains(CELL_MARK.previewing)) ports._editorClearHoverPreview(other);
      }
      cursorPreviewCell = cell;
      refresh();
    },
  };
}
