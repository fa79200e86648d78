import { clampEditorCols } from '../../rules/authored-cell-rules';
import { BOARD_ROWS, MIN_BOARD_COLS } from '../../rules/board-tuning';
import { editorBlackHoleLayoutIsClear } from '../board/black-hole-layout';
import { MIN_BLOCK_VARIETY } from '../config/model';
import type { EditorBoardDocument } from '../document/board-document';
import { cellPosition } from '../document/records';
import type { DesignMode, EditorBoard, EditorLevel } from '../document/types';
import { mutableLevelVariant } from '../document/variants';
import { editorGrid, gridCells, positionKey, setGridColumns } from './cells';

export type ColumnSide = 'left' | 'right';

export interface EditorColumnResizeDeps {
  document: Document;
  visibleCols(): number;
  setVisibleCols(count: number): void;
  initGrid(): void;
  renderGrid(): void;
  scheduleResizeCells(): void;
  updateSliderWarnings(): void;
  updateMaxTypesWarning(): void;
  setSliderVisual(slider: HTMLInputElement): void;
  currentLevel(): EditorLevel | null;
  scopeModes(): DesignMode[];
  boardCellsForMode: EditorBoardDocument['cellsForMode'];
  setBoardCellsForMode: EditorBoardDocument['setCellsForMode'];
  isReadOnly(): boolean;
  markDirty(): void;
}

/** The board's width. No change of it ever loses a block. */
export interface EditorColumnResizeController {
  /** Shows that many columns without touching the level. */
  setVisible(count: unknown, rerender?: boolean): void;
  /** The fewest columns that keep every block when columns go on that side. */
  minimumForCurrentCells(side?: ColumnSide): number;
  /** Gives the level the allowed count nearest to the designer's. */
  setFromUI(count: number, options?: { markDirty?: boolean; side?: ColumnSide }): void;
}

interface Layout {
  mode: DesignMode;
  secretMode: boolean;
  cells: EditorBoard;
}

/** The plain clamp takes 0 for "not set". */
const nearestCount = (count: number) => clampEditorCols(Math.max(MIN_BOARD_COLS, count));

const usedColumns = (layouts: Layout[]) =>
  layouts.flatMap(({ cells }) => Object.keys(cells).map((key) => cellPosition(key).col));

const shifted = (cells: EditorBoard, delta: number): EditorBoard =>
  Object.fromEntries(
    Object.entries(cells).map(([key, value]) => {
      const { row, col } = cellPosition(key);
      return [positionKey(row, col + delta), value];
    }),
  );

export function createEditorColumnResizeController(
  deps: EditorColumnResizeDeps,
): EditorColumnResizeController {
  const editedLayouts = (): Layout[] =>
    deps.scopeModes().flatMap((mode) =>
      [false, true].map((secretMode) => ({
        mode,
        secretMode,
        cells: deps.boardCellsForMode(deps.currentLevel(), mode, secretMode),
      })),
    );

  function setVisible(count: unknown, rerender = false): void {
    const cols = clampEditorCols(count);
    deps.setVisibleCols(cols);
    const grid = editorGrid(deps.document);
    if (grid) setGridColumns(grid, cols);
    if (rerender) {
      // Cells that can stay do: one of them may hold the keyboard's or the controller's cursor.
      if (gridCells(grid).length !== cols * BOARD_ROWS) deps.initGrid();
      deps.renderGrid();
    }
    deps.scheduleResizeCells();
    deps.updateSliderWarnings();
  }

  function minimumForCurrentCells(side: ColumnSide = 'right'): number {
    const used = usedColumns(editedLayouts());
    const visible = deps.visibleCols();
    return nearestCount(side === 'left' ? visible - Math.min(visible, ...used) : Math.max(0, ...used) + 1);
  }

  /** A wall that closes in pushes a black hole's square inwards, perhaps over another block. */
  const crowdsBlackHole = (cells: EditorBoard, shift: number, cols: number) =>
    editorBlackHoleLayoutIsClear(cells, BOARD_ROWS, deps.visibleCols()) &&
    !editorBlackHoleLayoutIsClear(shifted(cells, shift), BOARD_ROWS, cols);

  function syncVariety(level: EditorLevel): void {
    const slider = deps.document.querySelector<HTMLInputElement>('#cfg-max-types');
    if (slider) {
      slider.min = String(MIN_BLOCK_VARIETY);
      deps.setSliderVisual(slider);
      for (const mode of deps.scopeModes())
        mutableLevelVariant(level, mode).maxTypes = Number.parseInt(slider.value, 10);
    }
    deps.updateMaxTypesWarning();
  }

  return {
    setVisible,
    minimumForCurrentCells,
    setFromUI(count, { markDirty = true, side = 'right' } = {}) {
      const level = deps.currentLevel();
      if (deps.isReadOnly() || !level) return;
      const visible = deps.visibleCols();
      // All are read before one is written: a co-op design without a board of its own shows the single one.
      const layouts = editedLayouts();
      const shiftFor = (cols: number) => (side === 'left' ? cols - visible : 0);
      function fits(cols: number): boolean {
        const shift = shiftFor(cols);
        const losesBlock = (col: number) => col + shift < 0 || col + shift >= cols;
        if (side === 'left' && usedColumns(layouts).some(losesBlock)) return false;
        return !layouts.some(({ cells }) => crowdsBlackHole(cells, shift, cols));
      }

      // A quick hand asks for many columns at once, and gets as many as a slow one.
      let next = Math.max(minimumForCurrentCells(side), nearestCount(count));
      while (next !== visible && !fits(next)) next += Math.sign(visible - next);
      if (next === visible) return;

      if (side === 'left') {
        for (const { mode, secretMode, cells } of layouts)
          deps.setBoardCellsForMode(level, mode, shifted(cells, shiftFor(next)), secretMode);
      }
      for (const mode of deps.scopeModes()) mutableLevelVariant(level, mode).cols = next;
      setVisible(next, true);
      syncVariety(level);
      if (markDirty) deps.markDirty();
    },
  };
}
