/*
 * Builds the level grid's cells and redraws them from a model that is handed in with each render.
 * Building and drawing are separate steps: init creates cells for the visible columns and binds
 * their listeners, while render repaints the cells it finds, so a new column count needs init
 * first. Dragging, pointer input, the cursor preview and the selection live in helpers created
 * here, which share the ports and ask each other for their state through callbacks. A redraw
 * resets the cells, so selection and cursor are painted again at its end.
 */
import { editorCellType } from '../../rules/authored-cell-rules';
import { STEEL_BLOCK_TYPE } from '../../rules/block-table';
import { BOARD_ROWS } from '../../rules/board-tuning';
import { pickMembers } from '../../runtime/pick-members';
import { EDITOR_SECRET_REWARD_ROW } from '../document/limits';
import type { EditorBoard, EditorLevel } from '../document/types';
import { drawColumnLabels, drawRowLabels } from './axis-labels';
import { createCellPointer } from './cell-pointer';
import {
  CELL_MARK,
  cellKey,
  cellPlace,
  editorGrid,
  GRID_CELL_CLASS,
  gridCells,
  resetCell,
  SELECTION_FRAME_CLASS,
  setGridColumns,
  showSecretClueImage,
} from './cells';
import { createCursorPreview } from './cursor-preview';
import type { EditorGridInteractionPorts } from './interaction-ports';
import { createGridNativeDrag } from './native-drag';
import type {
  EditorGridSelection,
  EditorGridSelectionHost,
  EditorGridSelectionOperations,
} from './selection-contract';

export interface EditorGridModel {
  levelTitle: string;
  level: EditorLevel | null;
  /** The layout that is edited. */
  cells: EditorBoard;
  /**
   * True while cells holds the secret layout. It turns on the reward row's mark and the
   * aria-disabled state.
   */
  secretMode: boolean;
  /** Over the normal layout: the secret pattern, to be marked with clues. */
  secretPositions: EditorBoard;
  /** Under the secret layout: the normal one. */
  designCells: EditorBoard;
  clueImageUrl: string;
}

export interface EditorGridInteractionDeps extends EditorGridInteractionPorts {
  createSelection(host: EditorGridSelectionHost): EditorGridSelection;
}

/** The board on the level screen. It holds no board data. */
export interface EditorGridInteractionView extends EditorGridSelectionOperations {
  /** Builds empty cells for the visible columns. */
  init(): void;
  render(model: EditorGridModel): void;
  setCursorPreview(cell: HTMLElement | null): void;
  clearCursorPreview(): void;
  /** Whether the grid is on the page. */
  exists(): boolean;
  release(): void;
}

/**
 * The part of the selection that the view passes on to its callers. Its gesture state, its
 * painting and its preserve question are used inside this view and stay out of the list.
 */
const SELECTION_OPERATIONS = [
  'clearSelection',
  'selectCell',
  'extendSelection',
  'finishSelectionExtension',
  'moveSelection',
  'selectionPositions',
  'deleteSelection',
  'hasSelection',
  'cancelGesture',
] as const satisfies readonly (keyof EditorGridSelectionOperations)[];

/**
 * Sets each mark with an explicit boolean, so a redraw also takes away marks that no longer apply.
 * A steel block on 13,0 of the normal layout, for example, makes that cell aria-disabled while the
 * secret is edited.
 */
function markSecretLayers(cell: HTMLElement, model: EditorGridModel): void {
  const position = cellKey(cell);
  const design = model.designCells[position];
  const unbreakable = editorCellType(design) === STEEL_BLOCK_TYPE;
  cell.classList.toggle(
    CELL_MARK.secretReward,
    model.secretMode && cellPlace(cell).r === EDITOR_SECRET_REWARD_ROW,
  );
  // The presence of the key decides, whatever value is stored under it.
  cell.classList.toggle(CELL_MARK.secretClue, position in model.secretPositions);
  cell.classList.toggle(CELL_MARK.designOccupied, design !== undefined);
  cell.classList.toggle(CELL_MARK.designUnbreakable, unbreakable);
  if (model.secretMode) cell.setAttribute('aria-disabled', String(unbreakable));
  else cell.removeAttribute('aria-disabled');
}

export function createEditorGridInteractionView(deps: EditorGridInteractionDeps): EditorGridInteractionView {
  const { document } = deps;
  let frame: HTMLElement | null = null;

  // Cursor and selection need each other. The callback reads selection when it is called, so it
  // must not run before the constant below is set, or it would throw.
  const cursor = createCursorPreview(
    deps,
    () => selection.hasSelection() || selection.gesture() === 'active',
  );
  const selection: EditorGridSelection = deps.createSelection({
    // Handed over as a function because init replaces the frame and release sets it to null.
    frame: () => frame,
    refreshCursorPreview: cursor.refresh,
  });
  const nativeDrag = createGridNativeDrag(deps, () => selection.gesture() !== null);
  const pointer = createCellPointer(deps, selection, cursor);

  function dropSelection(): void {
    selection.cancelGesture();
    selection.clearSelection();
  }

  const markLocked = (cell: HTMLElement) =>
    cell.classList.toggle(CELL_MARK.locked, !deps._editorCanPlaceAtRow(cellPlace(cell).r));

  // The listeners belong to the cell and go with it when init replaces the grid's children, so a
  // cell is bound once, here. The tabIndex of -1 lets code focus it but keeps it out of the tab
  // order.
  function createCell(row: number, col: number): HTMLElement {
    const cell = document.createElement('div');
    cell.className = GRID_CELL_CLASS;
    cell.dataset.r = String(row);
    cell.dataset.c = String(col);
    cell.tabIndex = -1;
    cell.draggable = false;
    markLocked(cell);
    nativeDrag.bindCell(cell);
    pointer.bind(cell);
    return cell;
  }

  function createFrame(): HTMLElement {
    const element = document.createElement('div');
    element.className = SELECTION_FRAME_CLASS;
    element.hidden = true;
    element.setAttribute('aria-hidden', 'true');
    return element;
  }

  // The reset comes first because the marks and the block are put on top of it. A position without
  // a value stays an empty cell, though it still gets its marks and the reward preview.
  function drawCell(cell: HTMLElement, model: EditorGridModel): void {
    const { r, c } = cellPlace(cell);
    const value = model.cells[cellKey(cell)];
    resetCell(cell);
    markLocked(cell);
    markSecretLayers(cell, model);
    if (value !== undefined) deps._setCellBlock(cell, value);
    deps._editorRenderSecretRewardPreview(cell, r, c, model.level);
  }

  return {
    ...pickMembers(selection, SELECTION_OPERATIONS),
    clearCursorPreview: cursor.clear,
    setCursorPreview(cell) {
      // Dropping the remembered hover first lets the cursor set from outside take over from the
      // pointer.
      pointer.forgetHover();
      cursor.moveTo(cell);
    },
    exists: () => editorGrid(document) !== null,

    init() {
      const grid = editorGrid(document);
      if (!grid) return;
      // Read once, so that the grid's columns, the labels and the cells agree on the same width.
      const cols = deps.interactionState.visibleCols;
      // Done while the old cells are still in the grid, since they are about to be thrown away.
      dropSelection();
      deps._editorEnsureDragListeners();
      deps._editorInitRecentPointerListeners();
      grid.replaceChildren();
      setGridColumns(grid, cols);
      deps._editorSyncSecretMode();
      drawRowLabels(document, deps._editorCanPlaceAtRow);
      drawColumnLabels(document, cols);
      nativeDrag.bindGrid(grid);
      for (let row = 0; row < BOARD_ROWS; row++) {
        for (let col = 0; col < cols; col++) grid.append(createCell(row, col));
      }
      frame = createFrame();
      // The old frame went with the replaced children, so a new one follows the cells each time.
      grid.append(frame);
    },

    render(model) {
      const grid = editorGrid(document);
      if (!grid) return;
      // The selection itself decides whether it survives a redraw. Otherwise a running gesture is
      // cancelled as well.
      if (!selection.preserveSelectionOnRender()) dropSelection();
      const title = document.getElementById('editor-grid-level-title');
      if (title) title.textContent = model.levelTitle;
      showSecretClueImage(grid, model.clueImageUrl);
      drawRowLabels(document, deps._editorCanPlaceAtRow);
      for (const cell of gridCells(grid)) drawCell(cell, model);
      // The cell under the pointer has lost its preview, too.
      pointer.forgetHover();
      deps._editorUpdateBoardToolbar();
      deps._editorApplyReadOnlyState();
      // Must follow the loop over the cells, which resets them.
      selection.paintSelection();
      cursor.refresh();
    },

    // Cells and listeners stay on the page. Only the cursor, the selection and the reference to
    // the frame are given up.
    release() {
      cursor.clear();
      dropSelection();
      frame = null;
    },
  };
}
