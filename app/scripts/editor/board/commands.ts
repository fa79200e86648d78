/*
 * Carries out the edits that touch many cells at once, clearing the board and moving all or some
 * of its blocks, and keeps the toolbar and the secret marks up to date. A move is first planned
 * for each design in the edit scope, and is written only if none refuses. Writing goes through
 * `commit`, which makes one undo step and redraws. A refused move shakes the blocks instead. The
 * shared state is small: the running shakes and the cached clue address, both dropped by
 * `release`.
 */
import { clampEditorCols } from '../../rules/authored-cell-rules';
import { BOARD_ROWS } from '../../rules/board-tuning';
import type { EditorBoardDocument } from '../document/board-document';
import { EDITOR_MIN_WORLD_LEVELS } from '../document/limits';
import { cellPosition, findLevel, levelsOf } from '../document/records';
import type {
  DesignMode,
  EditorBoard,
  EditorId,
  EditorLevel,
  EditorLevelSelection,
  EditorWorld,
} from '../document/types';
import { showSecretClueImage } from '../grid/cells';
import { levelList, levelRows } from '../levels/rows';
import { createBlockedMoveNudge } from './blocked-move-nudge';
import { editorLevelHasSecret } from './level-secret';
import {
  type BoardLimits,
  fitsBoard,
  type MoveLimits,
  type MovePlan,
  planEditorAreaMove,
  planEditorBoardMove,
} from './moves';
import { drawBoardToolbar } from './toolbar';

export interface EditorBoardCommandsDeps {
  document: Document;
  translate(key: string): string;
  currentWorld(): EditorWorld | null;
  currentLevelSelection(): EditorLevelSelection | null;
  currentLevelModel(): EditorLevel | null;
  currentLevelKey(): EditorId | null;
  levelVariant: EditorBoardDocument['variant'];
  boardCells(key: EditorId | null): EditorBoard;
  replaceBoardCells: EditorBoardDocument['replaceCells'];
  scopeModes(): DesignMode[];
  boardCellsForMode: EditorBoardDocument['cellsForMode'];
  setBoardCellsForMode: EditorBoardDocument['setCellsForMode'];
  hasBoardSelection(): boolean;
  isReadOnly(): boolean;
  isSecretMode(): boolean;
  visibleCols(): number;
  canPlaceAtRow(row: number): boolean;
  canUndo(): boolean;
  canRedo(): boolean;
  pushHistory(): void;
  markDirty(): void;
  renderGrid(): void;
  syncPotionTile(): void;
  createCluePreviewUrl(): string;
  cssAssetUrl(path: string): string;
}

/** Edits of the whole board or an area, each one undo step in all designs of the edit scope, or in none. */
export interface EditorBoardCommands {
  /** The address of the glint that marks a secret. */
  clueImageUrl(): string;
  /** Marks the levels of the list that have a secret. */
  refreshSecretLevelIndicators(): void;
  updateToolbar(): void;
  clearBoard(): void;
  moveBoard(dr: number, dc: number): void;
  /** Answers whether the blocks moved; with `preview`, whether they would. */
  moveSelection(
    positions: readonly string[],
    dr: number,
    dc: number,
    options?: { preview?: boolean },
  ): boolean;
  release(): void;
}

interface LayoutPlan {
  mode: DesignMode;
  cells: EditorBoard;
  /**
   * False when the plan was accepted but changes nothing in this design.
   */
  moved: boolean;
}

export function createEditorBoardCommands(deps: EditorBoardCommandsDeps): EditorBoardCommands {
  const { document } = deps;
  const nudge = createBlockedMoveNudge(document);
  let clueUrl: string | null = null;

  const hasLevel = () => deps.currentLevelSelection() !== null;
  const hasBlocks = () => hasLevel() && Object.keys(deps.boardCells(deps.currentLevelKey())).length > 0;

  // Looks the level up in the current world each time; null when nothing is selected.
  function selectedLevel(): EditorLevel | null {
    const selection = deps.currentLevelSelection();
    return selection && findLevel(deps.currentWorld(), selection.levelId);
  }

  const limitsFor = (cols: number): BoardLimits => ({
    rows: BOARD_ROWS,
    cols,
    canPlaceAtRow: deps.canPlaceAtRow,
    secretMode: deps.isSecretMode(),
  });

  /** Null when one of the layouts refuses. */
  function planLayouts(
    level: EditorLevel,
    plan: (cells: EditorBoard, limits: MoveLimits) => MovePlan,
  ): LayoutPlan[] | null {
    const layouts: LayoutPlan[] = [];
    for (const mode of deps.scopeModes()) {
      // Each design may have its own width; the visible width serves only where none is stored.
      const cols = clampEditorCols(deps.levelVariant(level, mode).cols ?? deps.visibleCols());
      // The negated flag fetches the other layer: the ordinary blocks while a secret is edited,
      // and the secret while the blocks are. The planner needs it to keep secrets and steel apart.
      const otherCells = deps.boardCellsForMode(level, mode, !deps.isSecretMode());
      const planned = plan(deps.boardCellsForMode(level, mode), { ...limitsFor(cols), otherCells });
      // Nothing has been written so far, so one refusal can drop the plans of all designs without
      // any undoing.
      if (!planned) return null;
      layouts.push({ mode, ...planned });
    }
    return layouts;
  }

  // The order matters: the history step must be taken before the write, or undo would bring back
  // the changed board. The grid and toolbar come after it, so that they show the new state.
  function commit(write: () => void): void {
    deps.pushHistory();
    write();
    deps.renderGrid();
    deps.markDirty();
    deps.syncPotionTile();
    commands.updateToolbar();
  }

  // All designs are written inside one `commit`, so a single undo takes the move back in each of
  // them.
  const commitLayouts = (level: EditorLevel, layouts: LayoutPlan[]) =>
    commit(() => {
      for (const { mode, cells } of layouts) deps.setBoardCellsForMode(level, mode, cells);
    });

  const commands: EditorBoardCommands = {
    clueImageUrl() {
      // The clue is drawn once and its address kept until `release`.
      clueUrl ??= deps.cssAssetUrl(deps.createCluePreviewUrl());
      return clueUrl;
    },

    refreshSecretLevelIndicators() {
      const list = levelList(document);
      const world = deps.currentWorld();
      if (!list || !world) return;
      let anySecret = false;
      for (const row of levelRows(document)) {
        const hasSecret = editorLevelHasSecret(findLevel(world, row.dataset.level));
        row.querySelector('.editor-level-num')?.classList.toggle('has-secret', hasSecret);
        anySecret ||= hasSecret;
      }
      // One image is set on the list for all marked rows; an empty address takes it away when no
      // level has a secret.
      showSecretClueImage(list, anySecret ? commands.clueImageUrl() : '');
    },

    updateToolbar() {
      commands.refreshSecretLevelIndicators();
      const state = {
        hasLevel: hasLevel(),
        hasBlocks: hasBlocks(),
        hasSecret: editorLevelHasSecret(deps.levelVariant(deps.currentLevelModel())),
        hasSelection: deps.hasBoardSelection(),
        readOnly: deps.isReadOnly(),
        atMinimumLevels: levelsOf(deps.currentWorld()).length <= EDITOR_MIN_WORLD_LEVELS,
        canUndo: deps.canUndo(),
        canRedo: deps.canRedo(),
      };
      drawBoardToolbar(document, state, deps.translate);
    },

    clearBoard() {
      // An empty board is left alone, as clearing it would add an undo step that changes nothing.
      if (!deps.isReadOnly() && hasBlocks()) commit(() => deps.replaceBoardCells({}, deps.currentLevelKey()));
    },

    moveBoard(dr, dc) {
      const level = selectedLevel();
      if (deps.isReadOnly() || !level) return;
      const layouts = planLayouts(level, (cells, limits) => planEditorBoardMove(cells, dr, dc, limits));
      // Three outcomes: a refusal shakes the blocks, a plan in which no design moves does nothing,
      // and any real move is committed.
      if (!layouts) nudge.nudgeBlockedMove(dr, dc);
      else if (layouts.some(({ moved }) => moved)) commitLayouts(level, layouts);
    },

    moveSelection(positions, dr, dc, { preview = false } = {}) {
      if (deps.isReadOnly() || positions.length === 0) return false;
      if (!Number.isInteger(dr) || !Number.isInteger(dc)) return false;
      // A step of 0,0 is possible but moves nothing, so a preview gets true and a real move false.
      if (dr === 0 && dc === 0) return preview;
      const level = selectedLevel();
      if (!level) return false;

      // Checked against the grid on screen, before each design is checked by its own width. With
      // dr 0 and dc 1, a block at '4,3' is tested at row 4, column 4. One block that does not fit
      // refuses the whole selection.
      const grid = limitsFor(deps.visibleCols());
      const staysOnGrid = positions
        .map(cellPosition)
        .every(({ row, col }) => fitsBoard(row + dr, col + dc, grid));
      const layouts = staysOnGrid
        ? planLayouts(level, (cells, limits) => planEditorAreaMove(cells, positions, dr, dc, limits))
        : null;
      if (!layouts) {
        // A preview reports the refusal without shaking anything.
        if (!preview) nudge.nudgeBlockedMove(dr, dc, positions);
        return false;
      }
      // Designs that accept the step without any change do not count as a move, so no empty undo
      // step is made.
      if (!layouts.some(({ moved }) => moved)) return false;
      if (!preview) commitLayouts(level, layouts);
      return true;
    },

    // Ends running shakes and takes the clue image off the list. The commands still work
    // afterwards; the next request for the clue address draws it anew.
    release() {
      nudge.stop();
      clueUrl = null;
      const list = levelList(document);
      if (list) showSecretClueImage(list, '');
    },
  };
  return commands;
}
