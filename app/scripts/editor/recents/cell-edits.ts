/*
 * Holds what the popup's edits have in common: reading the value under a cell element, recolouring
 * a brick and writing values to the level. The writer takes a map from position to value, so one
 * cell and a whole selection follow the same path. Callers do their own checks first, as nothing
 * here asks whether the level is read-only.
 */
import { authoredCellDetails } from '../../rules/authored-cell';
import { editorCellType } from '../../rules/authored-cell-rules';
import { blockIndexToId } from '../../rules/block-table';
import type { EditorBoardOperations } from '../board/operations';
import { valueForSave } from '../document/cell-codec';
import { cellPosition } from '../document/records';
import type { EditorBoard, EditorCell, EditorId } from '../document/types';
import type { EditorBoardHoverController } from '../drag/hover-controller';
import { cellKey, editorGrid, gridCellAt } from '../grid/cells';

/** What every change from the popup needs. */
export interface CellEditPorts
  extends Pick<EditorBoardOperations, 'refreshCellFromState'>,
    Pick<EditorBoardHoverController, 'setLastDragged'> {
  readonly document: Document;
  isReadOnly(): boolean;
  currentLevelKey(): EditorId | null;
  /** Of the selected level; empty without one. */
  boardCells(): EditorBoard;
  writeCell(key: EditorId | null, position: string, value: EditorCell): void;
  pushHistory(): void;
  markDirty(): void;
}

/**
 * Undefined for an empty cell, and for any cell while no level is selected.
 */
export const valueInCell = (
  ports: Pick<CellEditPorts, 'boardCells'>,
  cell: HTMLElement,
): EditorCell | undefined => ports.boardCells()[cellKey(cell)];

/**
 * Builds a new value and leaves the brick alone. The stored details come first, so the type and
 * the new colour win over theirs while the rest is kept.
 */
export const recoloured = (brick: EditorCell, brickColor: string): EditorCell => ({
  ...authoredCellDetails(valueForSave(brick)),
  type: blockIndexToId(editorCellType(brick)),
  brickColor,
});

/** Stores the values in their saved form and draws them, all as one undo step. */
export function writeCells(ports: CellEditPorts, changes: EditorBoard): void {
  // Once and before the first write, so that a single undo brings back the board as it was before
  // all the changes.
  ports.pushHistory();
  for (const [position, value] of Object.entries(changes)) {
    const { row, col } = cellPosition(position);
    ports.writeCell(ports.currentLevelKey(), position, valueForSave(value));
    // Draws from the stored state, so it has to follow the write.
    ports.refreshCellFromState(gridCellAt(editorGrid(ports.document), row, col), row, col);
  }
  ports.markDirty();
}
