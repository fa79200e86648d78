/*
 * Writes block pictures into grid cells and keeps the cells' marker classes in step with what they
 * hold. The previewing class is the shared state: showing a target sets it, drawing a stored block
 * takes it off, and clearing a target empties the cell only while it is there. Pictures of stored
 * blocks come from the injected renderer, fed with details read from the authored value, while
 * preview markup arrives ready-made.
 */
import { isHiddenRewardContainerType } from '../../game/blocks/hidden-reward/containers';
import type { PieceDetails } from '../../game/piece/types';
import type { BlockPreviewMarkup } from '../../game/render/block-preview-markup';
import { authoredCellDetails } from '../../rules/authored-cell';
import { cellHiddenRewardType, cellMysteryTargetType, editorCellType } from '../../rules/authored-cell-rules';
import { BLACK_HOLE_BLOCK_TYPE } from '../../rules/block-table';
import type { EditorCell } from '../document/types';
import { sizeEditorBlackHolePreview } from './black-hole-preview';
import { CELL_MARK, emptyCell } from './cells';

export type EditorGridCellViewDeps = Pick<BlockPreviewMarkup, 'blockPreviewMarkupForType'>;

export interface ClearTargetOptions {
  /** Leave the marks of a drop target on. */
  keepActive?: boolean;
  renderSecretReward?(cell: HTMLElement): unknown;
}

/** Draws into single cells. Its callers decide when. */
export interface EditorGridCellView {
  /** A block that nobody knows leaves the cell as it is. */
  render(cell: HTMLElement, cellValue: EditorCell): void;
  /** Shows faintly what would be placed. */
  showTargetPreview(cell: HTMLElement, markup: string): void;
  clearTargetPreview(cell: HTMLElement | null | undefined, options?: ClearTargetOptions): void;
  /** Empties the cell whose block was moved away. */
  clearDragSource(cell: HTMLElement | null | undefined): void;
}

/**
 * An interval of 'random' has no number to draw, so it goes on as undefined. The hidden reward is
 * looked up just for types that can contain one and is null for the rest.
 */
function pictureDetails(value: EditorCell): PieceDetails {
  const { brickColor, boardFlipIntervalMs } = authoredCellDetails(value) ?? {};
  return {
    brickColor,
    boardFlipIntervalMs: boardFlipIntervalMs === 'random' ? undefined : boardFlipIntervalMs,
    hiddenRewardType: isHiddenRewardContainerType(editorCellType(value)) ? cellHiddenRewardType(value) : null,
    mysteryTargetType: cellMysteryTargetType(value),
  };
}

export const createEditorGridCellView = (deps: EditorGridCellViewDeps): EditorGridCellView => ({
  render(cell, cellValue) {
    const type = editorCellType(cellValue);
    const markup = deps.blockPreviewMarkupForType(type, {
      revealHidden: true,
      details: pictureDetails(cellValue),
    });
    if (!markup) return;
    // If this mark stayed on, a later clearTargetPreview would take the stored block for a preview
    // and wipe it.
    cell.classList.remove(CELL_MARK.previewing);
    cell.innerHTML = markup;
    cell.classList.add(CELL_MARK.filled);
    cell.draggable = false;
    if (type === BLACK_HOLE_BLOCK_TYPE)
      sizeEditorBlackHolePreview(cell, authoredCellDetails(cellValue)?.blackHoleSize);
  },

  // Overwrites the cell's content without keeping it, so clearing later leaves the cell empty
  // rather than bringing back what stood there.
  showTargetPreview(cell, markup) {
    cell.classList.add(CELL_MARK.previewing);
    cell.innerHTML = markup;
  },

  clearTargetPreview(cell, { keepActive = false, renderSecretReward } = {}) {
    if (!cell) return;
    if (!keepActive) cell.classList.remove(CELL_MARK.dragOver, CELL_MARK.invalidDrop);
    // Without a preview the content may be a stored block, which the emptying below would erase
    // from view.
    if (!cell.classList.contains(CELL_MARK.previewing)) return;
    cell.classList.remove(CELL_MARK.previewing);
    cell.replaceChildren();
    // Comes after the emptying, so that what it draws into the cell survives.
    renderSecretReward?.(cell);
  },

  clearDragSource(cell) {
    if (!cell) return;
    cell.classList.remove(CELL_MARK.dragging);
    emptyCell(cell);
  },
});
