/*
 * Answers whether a block may lie in a cell of the open level, by gathering the cell's
 * surroundings and handing them to the injected rules. Level, cells and secret mode are read anew
 * at each call, so an answer holds only until the board next changes. The drop test joins the
 * other tests: refusals by row, black hole and secret layout come first, then the places inside
 * other blocks, then the demands on an empty cell. It reads the level's data as well as the marks
 * on the grid's elements, so the elements have to be up to date when it is asked.
 */
import type { BlockType } from '../../game/board/types';
import { authoredCellDetails } from '../../rules/authored-cell';
import { BLACK_HOLE_BLOCK_TYPE, BOARD_FLIP_TYPE, POTION_TYPE } from '../../rules/block-table';
import { BOARD_ROWS } from '../../rules/board-tuning';
import { editorBlackHoleFits, editorBlackHoleOwner, isEditorBlackHole } from '../board/black-hole-layout';
import type { EditorBoardPlacementRules } from '../board/placement-rules';
import type { EditorBoard, EditorId } from '../document/types';
import { CELL_MARK, type CellPlace, cellKey, cellPlace, isFilled } from '../grid/cells';
import { sourceKey } from './transfer';
import type { MaybeCell } from './types';

export interface EditorBoardPlacementDeps {
  readonly rules: EditorBoardPlacementRules;
  readonly visibleCols: number;
  currentLevelKey(): EditorId | null;
  boardCells(key: EditorId): EditorBoard;
  isSecretMode(): boolean;
  secretAllowsTypeAtCell(cell: HTMLElement, type: BlockType): boolean;
}

/** `source` is the cell that the block leaves: it is left out of account. */
type CellTest = (cell: MaybeCell, type: BlockType, source?: CellPlace | null) => boolean;

/** The placement rules, applied to the open level and one cell of its grid. */
export interface EditorBoardPlacementController {
  canPlaceAtRow(row: number): boolean;
  canPlaceAtCell(cell: MaybeCell): boolean;
  cellIsEmpty(cell: MaybeCell): boolean;
  touchesSameType: CellTest;
  conflictsSkullSupport: CellTest;
  hasPotion(exceptPosition?: string): boolean;
  potionWouldConflict(cell: MaybeCell, exceptPosition?: string): boolean;
  canSetHiddenReward: CellTest;
  canSetMysteryTarget(cell: MaybeCell, type: BlockType): boolean;
  /** The drop test, which every way of putting a block on the board asks. It never replaces a block. */
  canDropOnCell: CellTest;
  blocksMustNotTouch(type: BlockType): boolean;
  usesGravityRules(type: BlockType): boolean;
}

/**
 * A cell under the dragging mark counts as occupied, so the cell that a held block comes from does
 * not pass for empty during the drag.
 */
const showsNothing = (cell: HTMLElement): boolean =>
  !isFilled(cell) && !cell.classList.contains(CELL_MARK.dragging);

export function createEditorBoardPlacementController(
  deps: EditorBoardPlacementDeps,
): EditorBoardPlacementController {
  /** Null without a level. */
  function layout(): EditorBoard | null {
    const key = deps.currentLevelKey();
    return key === null || key === '' ? null : deps.boardCells(key);
  }

  /** What the rules want to know of a cell; null without a level or a cell. */
  function situation(cell: MaybeCell) {
    const cells = layout();
    // The callers turn this null into false: without a level nothing conflicts, but no hidden
    // reward or mystery target can be set either.
    if (!cells || !cell) return null;
    const { r: row, c: col } = cellPlace(cell);
    return { cells, row, col, secretMode: deps.isSecretMode(), placeable: canPlaceAtRow(row) };
  }

  const canPlaceAtRow = (row: number): boolean => deps.rules.canPlaceAtRow(row, deps.isSecretMode());

  const canPlaceAtCell = (cell: MaybeCell): boolean => (cell ? canPlaceAtRow(cellPlace(cell).r) : false);

  function liesUnderBlackHole(cell: HTMLElement, cells: EditorBoard, except = ''): boolean {
    const { r, c } = cellPlace(cell);
    return Boolean(editorBlackHoleOwner(cells, r, c, BOARD_ROWS, deps.visibleCols, except));
  }

  /** `moved` is the position of the hole that is being moved, empty for a new one. */
  function blackHoleFits(cell: HTMLElement, cells: EditorBoard, moved: string): boolean {
    // The hole is split off from a copy, so that its old square does not stand in its own way; the
    // level's own cells are not changed.
    const { [moved]: hole, ...others } = cells;
    // An absent, zero or unreadable size counts as 1, and a negative one is raised to 1: 3 stays
    // 3, while 0 and -2 both give 1.
    const size = Math.max(1, Number(authoredCellDetails(hole)?.blackHoleSize) || 1);
    return editorBlackHoleFits(others, cellKey(cell), size, BOARD_ROWS, deps.visibleCols);
  }

  const touchesSameType: CellTest = (cell, blockType, sourceCell) => {
    const at = situation(cell);
    return !!at && deps.rules.touchesSameType({ ...at, blockType, sourceCell, columns: deps.visibleCols });
  };

  const conflictsSkullSupport: CellTest = (cell, blockType, sourceCell) => {
    const at = situation(cell);
    return !!at && deps.rules.conflictsSkullSupport({ ...at, blockType, sourceCell });
  };

  function potionWouldConflict(cell: MaybeCell, exceptPosition = ''): boolean {
    const at = situation(cell);
    return !!at && deps.rules.potionWouldConflict({ ...at, exceptPosition });
  }

  const canSetHiddenReward: CellTest = (cell, blockType, source) => {
    const at = situation(cell);
    // This rule takes the source as a position key, not as a place; a drag from the palette passes
    // an empty string.
    return !!at && deps.rules.canSetHiddenReward({ ...at, blockType, sourcePosition: sourceKey(source) });
  };

  const canSetMysteryTarget: CellTest = (cell, blockType) => {
    const at = situation(cell);
    return !!at && deps.rules.canSetMysteryTarget({ ...at, blockType });
  };

  const canDropOnCell: CellTest = (cell, type, source) => {
    if (!cell || !canPlaceAtCell(cell)) return false;
    const cells = layout() ?? {};
    const from = sourceKey(source);
    const isHole = type === BLACK_HOLE_BLOCK_TYPE;
    // Only a hole that stands in the source cell itself is left out below. One from the palette,
    // or one held inside another block, has no square on the board yet.
    const movedHole = isHole && isEditorBlackHole(cells[from]) ? from : '';

    // The moved hole is excepted here, since its new core may lie within the square that it covers
    // now.
    if (liesUnderBlackHole(cell, cells, movedHole)) return false;
    if (isHole && !blackHoleFits(cell, cells, movedHole)) return false;
    if (deps.isSecretMode() && cell.classList.contains(CELL_MARK.designUnbreakable)) return false;
    if (!deps.secretAllowsTypeAtCell(cell, type)) return false;
    // This yes has to come before the last test, because a cell whose block can take something in
    // is filled and would fail it. It also spares what goes inside another block the tests for
    // potions, board flips and neighbours.
    if (canSetHiddenReward(cell, type, source) || canSetMysteryTarget(cell, type)) return true;
    // Both single-block tests get the source position, so that a potion or a board flip that only
    // moves is not refused on its own account.
    if (type === POTION_TYPE && potionWouldConflict(cell, from)) return false;
    if (type === BOARD_FLIP_TYPE && deps.rules.hasBoardFlip({ cells, exceptPosition: from })) return false;
    return (
      showsNothing(cell) && !touchesSameType(cell, type, source) && !conflictsSkullSupport(cell, type, source)
    );
  };

  return Object.freeze<EditorBoardPlacementController>({
    canPlaceAtRow,
    canPlaceAtCell,
    // No hole is excepted here: a cell under a black hole is not empty, even while that hole is
    // being moved.
    cellIsEmpty: (cell) =>
      !!cell && canPlaceAtCell(cell) && !liesUnderBlackHole(cell, layout() ?? {}) && showsNothing(cell),
    touchesSameType,
    conflictsSkullSupport,
    hasPotion(exceptPosition = '') {
      // In secret mode the answer is false without asking the rules, which is why they can be
      // given a fixed `secretMode` below.
      const cells = deps.isSecretMode() ? null : layout();
      return !!cells && deps.rules.hasPotion({ cells, exceptPosition, secretMode: false });
    },
    potionWouldConflict,
    canSetHiddenReward,
    canSetMysteryTarget,
    canDropOnCell,
    blocksMustNotTouch: (type) => deps.rules.blocksMustNotTouch(type),
    usesGravityRules: (type) => deps.rules.usesGravityRules(type),
  });
}
