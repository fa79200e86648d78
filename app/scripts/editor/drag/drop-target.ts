/*
 * Turns a drop on a grid cell into changes of the board. `drop` reads what was dragged, makes
 * every check that can refuse it, and only then selects the block, opens an undo step, empties the
 * source and fills the target. The target either takes the type inside, through `putInside`, or
 * gets it as a block of its own. This order keeps a refused drop free of side effects and a move
 * within one undo step.
 */
import type { BlockType } from '../../game/board/types';
import { authoredCellDetails } from '../../rules/authored-cell';
import type { EditorBoardOperations } from '../board/operations';
import type { EditorBoardDocument } from '../document/board-document';
import { valueForSave } from '../document/cell-codec';
import type { EditorId } from '../document/types';
import { type CellPlace, cellKey, cellPlace, editorGrid, gridCellAt } from '../grid/cells';
import type { EditorBoardHoverController } from './hover-controller';
import type { EditorBoardPlacementController } from './placement-controller';
import { type DropEvent, readTransfer, sourceKey } from './transfer';
import type { EditorDragState, MaybeCell } from './types';

export interface EditorDropTargetDeps
  extends Pick<EditorBoardDocument, 'boardCells' | 'writeCell'>,
    Pick<EditorBoardOperations, 'placeBlock' | 'setBrickHiddenReward' | 'setMysteryTarget'>,
    Pick<EditorBoardHoverController, 'setLastDragged'>,
    Pick<
      EditorBoardPlacementController,
      'canPlaceAtCell' | 'canDropOnCell' | 'canSetHiddenReward' | 'canSetMysteryTarget'
    > {
  readonly document: Document;
  readonly state: Pick<EditorDragState, 'dragSourceCell'>;
  isReadOnly(): boolean;
  pushHistory(): void;
  currentLevelKey(): EditorId | null;
  clearDragSource(cell: HTMLElement): void;
}

export interface EditorDropTargetController {
  /** False when the drop is refused; a block that is put back on its own cell counts as handled. */
  drop(event: DropEvent, cell: MaybeCell): boolean;
}

export function createEditorDropTargetController(deps: EditorDropTargetDeps): EditorDropTargetController {
  // Calling `writeCell` without a value empties the cell. The document is written even if the grid
  // has no element for the place.
  function vacate(source: CellPlace): void {
    const cell = gridCellAt(editorGrid(deps.document), source.r, source.c);
    if (cell) deps.clearDragSource(cell);
    deps.writeCell(deps.currentLevelKey(), sourceKey(source));
  }

  /** False when the cell holds nothing that takes the type in. */
  function putInside(cell: HTMLElement, type: BlockType, sourceCell: CellPlace | null): boolean {
    const { r, c } = cellPlace(cell);
    // The source goes along so that the rule can allow for the place the type comes from.
    // Whichever setter runs does the whole job, and `placeBlock` is then skipped.
    if (deps.canSetHiddenReward(cell, type, sourceCell)) {
      deps.setBrickHiddenReward(cell, r, c, type, { sourceCell });
    } else if (deps.canSetMysteryTarget(cell, type)) {
      deps.setMysteryTarget(cell, r, c, type);
    } else {
      return false;
    }
    return true;
  }

  function drop(event: DropEvent, cell: MaybeCell): boolean {
    if (deps.isReadOnly() || !cell || !deps.canPlaceAtCell(cell)) return false;
    const dragged = readTransfer(event.dataTransfer);
    if (!dragged) return false;
    const { type, takenOut } = dragged;
    // Two notions of origin: `source` is where the type came from and serves the rules, while
    // `movedFrom` is a cell to be emptied. Something taken out of a brick has the first but not
    // the second, because the brick stays.
    const source = dragged.source ?? deps.state.dragSourceCell;
    const movedFrom = takenOut ? null : dragged.source;
    if (sourceKey(movedFrom) === cellKey(cell)) return true;
    if (!deps.canDropOnCell(cell, type, source)) return false;

    // Must be read before `vacate`, which removes the value.
    const moving = movedFrom ? deps.boardCells(deps.currentLevelKey())[sourceKey(movedFrom)] : undefined;
    const brickColor = dragged.brickColor || authoredCellDetails(moving)?.brickColor;
    const details = brickColor ? { brickColor } : null;
    deps.setLastDragged(type, { details });
    // Taking something out of its cell has opened the undo step already.
    if (!takenOut) deps.pushHistory();
    // Follows `pushHistory`, so that the undo step still holds the block at its old place.
    if (movedFrom) vacate(movedFrom);
    if (putInside(cell, type, source)) return true;

    const { r, c } = cellPlace(cell);
    // The checks and the history entry are already done, hence the skips. A moved block keeps its
    // whole saved value: a hole of size 2 dragged from 8,3 to 8,4 is still of size 2. A new one
    // gets at most a colour.
    deps.placeBlock(cell, r, c, type, {
      skipHiddenReward: true,
      skipHistory: true,
      skipValidation: true,
      ...(moving === undefined ? { details } : { cellValue: valueForSave(moving) }),
    });
    return true;
  }

  return { drop };
}
