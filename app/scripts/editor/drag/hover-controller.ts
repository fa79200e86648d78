/*
 * Judges whether a type may land on a cell, shows the answer there, and keeps the selected block
 * in the shared `state`. `targetState` only judges; `applyTargetState` also moves the active mark
 * and draws or removes the preview, and hovering goes through it with the selected block.
 * `setLastDragged` stores a new choice first and then redraws the open previews, which read that
 * choice back. Which cells are previewed is read from their marks on the page, so there is no
 * second list to keep in step.
 */
import type { BlockType } from '../../game/board/types';
import type { BlockPreviewMarkup } from '../../game/render/block-preview-markup';
import { isBrickBlockType } from '../../rules/block-table';
import { normalizeBrickColor } from '../../rules/brick-colors';
import type { EditorGridCellView } from '../grid/cell-view';
import { CELL_MARK, type CellPlace, editorGrid, gridCells, isFilled } from '../grid/cells';
import { markSelectedTiles } from '../palette/tiles';
import type { BlockDetails, MaybeCell, SelectedBlockState } from './types';

/** Both false when there is nothing to judge. */
export interface TargetState {
  readonly canDrop: boolean;
  readonly invalid: boolean;
}

/**
 * One frozen object serves every such answer, so no caller can change it for the others.
 */
export const NO_TARGET: TargetState = Object.freeze({ canDrop: false, invalid: false });

export interface SelectBlockOptions {
  details?: BlockDetails | null;
  /** False keeps the choice out of the recent blocks. */
  remember?: boolean;
}

export interface EditorBoardHoverDeps extends Pick<BlockPreviewMarkup, 'blockPreviewMarkupForType'> {
  readonly document: Document;
  readonly state: SelectedBlockState;
  /**
   * Without a view, judging gives `NO_TARGET` and choosing a block does nothing.
   */
  readonly cellView: Pick<EditorGridCellView, 'showTargetPreview' | 'clearTargetPreview'> | null;
  canDropOnCell(cell: HTMLElement, type: BlockType, source: CellPlace | null): boolean;
  setActiveCell(cell: HTMLElement | null, invalid?: boolean): void;
  activeCell(): HTMLElement | null;
  renderSecretRewardPreview(cell: HTMLElement): boolean;
  isReadOnly(): boolean;
  /** The secret layout is being edited, and has no place for this type. */
  secretDisablesType(type: BlockType): boolean;
  rememberRecentBlock(type: BlockType, details: BlockDetails | null): void;
}

type MaybeType = BlockType | null | undefined;

/** Shows how a block would land before it does, and owns the selected block. */
export interface EditorBoardHoverController {
  targetState(cell: MaybeCell, type: MaybeType, source?: CellPlace | null): TargetState;
  /** Makes the cell the active drop cell. */
  applyTargetState(
    cell: MaybeCell,
    type: MaybeType,
    source?: CellPlace | null,
    showPreview?: boolean,
    details?: BlockDetails | null,
  ): TargetState;
  /** Of the selected block. */
  showHoverPreview(cell: MaybeCell): void;
  /** Removes the preview and, unless `keepActive`, the drop marks. */
  clearTargetState(cell: MaybeCell, options?: { keepActive?: boolean }): void;
  clearHoverPreview(cell: MaybeCell): void;
  /** Makes the type the selected block. */
  setLastDragged(type: MaybeType, options?: SelectBlockOptions): void;
  /**
   * Takes the previews and the active mark off the page. The selected block and the kept colours
   * stay.
   */
  release(): void;
}

/**
 * A type is a number and may be 0, so a plain truth test would turn away a real block. Null,
 * undefined and NaN fail here.
 */
const isType = (type: MaybeType): type is BlockType => Number.isFinite(type);

export function createEditorBoardHoverController(deps: EditorBoardHoverDeps): EditorBoardHoverController {
  // Gives a new array, so a loop over it is not disturbed when the marks it was chosen by are
  // removed.
  const markedCells = (mark: string) =>
    gridCells(editorGrid(deps.document)).filter((cell) => cell.classList.contains(mark));

  function targetState(cell: MaybeCell, type: MaybeType, source: CellPlace | null = null): TargetState {
    if (!deps.cellView || !cell || !isType(type)) return NO_TARGET;
    const canDrop = deps.canDropOnCell(cell, type, source);
    return { canDrop, invalid: !canDrop };
  }

  function clearTargetState(cell: MaybeCell, { keepActive = false } = {}): void {
    if (!cell) return;
    deps.cellView?.clearTargetPreview(cell, {
      keepActive,
      // The preview may have covered the cell's secret reward, so that is drawn again once the
      // cell is cleared.
      renderSecretReward: (cleared) => deps.renderSecretRewardPreview(cleared),
    });
  }

  function applyTargetState(
    cell: MaybeCell,
    type: MaybeType,
    source: CellPlace | null = null,
    showPreview = false,
    details: BlockDetails | null = null,
  ): TargetState {
    const { cellView } = deps;
    if (!cellView) return NO_TARGET;
    const state = targetState(cell, type, source);
    // Runs for a missing cell too: null then takes the active mark off the last cell, and
    // `invalid` is false.
    deps.setActiveCell(cell ?? null, state.invalid);
    // A filled cell keeps its own picture, and so does the one being dragged from; both still get
    // the marks that show whether the drop is allowed.
    const isFree = cell && !isFilled(cell) && !cell.classList.contains(CELL_MARK.dragging);
    if (showPreview && isFree && isType(type)) {
      cellView.showTargetPreview(cell, deps.blockPreviewMarkupForType(type, { details }));
    } else {
      // Removes an older preview but keeps the marks that `setActiveCell` has just set; without
      // `keepActive` they would go at once.
      clearTargetState(cell, { keepActive: true });
    }
    return state;
  }

  function showHoverPreview(cell: MaybeCell): void {
    const { lastDraggedBlock, lastDraggedDetails } = deps.state;
    if (deps.isReadOnly() || lastDraggedBlock === null) return;
    // A null source means that the block is judged as a new one, not as one moved from elsewhere
    // on the board.
    applyTargetState(cell, lastDraggedBlock, null, true, lastDraggedDetails);
  }

  function clearHoverPreview(cell: MaybeCell): void {
    clearTargetState(cell);
    // Another cell may have become active in the meantime, and leaving this one must not take the
    // mark from it.
    if (cell && cell === deps.activeCell()) deps.setActiveCell(null);
  }

  function redrawPreviews(): void {
    // The cursor cell gets a preview of the new block even if it had none, but not while a cell is
    // selected.
    const cursor = markedCells(CELL_MARK.selected).length > 0 ? [] : markedCells(CELL_MARK.cursor);
    // The cells are collected before the loop, since clearing removes the mark they are found by.
    // The set keeps a cell that is both previewed and under the cursor from being drawn twice.
    for (const cell of new Set([...markedCells(CELL_MARK.previewing), ...cursor])) {
      clearHoverPreview(cell);
      showHoverPreview(cell);
    }
  }

  /** Each of the two bricks keeps the colour in which it was last chosen. */
  function chooseBrickColor(type: BlockType, details: BlockDetails | null): BlockDetails {
    const colors = deps.state.brickColorByType;
    // A colour given now wins over the kept one, and `normalizeBrickColor` settles the case of
    // neither. After navy for one brick, choosing the other without a colour gives `default`, and
    // the first still has navy.
    const brickColor = normalizeBrickColor(details?.brickColor ?? colors[type]);
    colors[type] = brickColor;
    return { brickColor };
  }

  function setLastDragged(type: MaybeType, { details = null, remember = true }: SelectBlockOptions = {}) {
    if (!deps.cellView || deps.isReadOnly() || !isType(type)) return;
    const { state } = deps;
    // Such a type leaves nothing selected rather than the previous block, and it is not remembered
    // as recent.
    if (deps.secretDisablesType(type)) {
      state.lastDraggedBlock = null;
      state.lastDraggedDetails = null;
      markSelectedTiles(deps.document, null);
      return;
    }
    state.lastDraggedBlock = type;
    // Both fields must be set before `redrawPreviews`, which judges and draws from them.
    state.lastDraggedDetails = isBrickBlockType(type) ? chooseBrickColor(type, details) : details;
    if (remember) deps.rememberRecentBlock(type, state.lastDraggedDetails);
    markSelectedTiles(deps.document, type);
    redrawPreviews();
  }

  return {
    targetState,
    applyTargetState,
    showHoverPreview,
    clearTargetState,
    clearHoverPreview,
    setLastDragged,
    release() {
      for (const cell of markedCells(CELL_MARK.previewing)) clearTargetState(cell);
      deps.setActiveCell(null);
    },
  };
}
