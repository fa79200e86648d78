/*
 * Turns edits of a level into writes to each design that the edit scope covers. Single boards lie
 * in the session's `cells` under the level id, co-op boards in the level's co-op settings, and
 * each design's secret in its own settings. An edit copies the board that a design shows, changes
 * the copy and stores it, once per design. The passes over the whole world change stored boards in
 * place instead, and only a pruned secret has to be written back.
 */
import { clampEditorCols } from '../../rules/authored-cell-rules';
import { normalizeBoard, pruneBoard, recomputeBoardGravity } from './board-rules';
import { secretFromGridCells, secretGridCells } from './cell-codec';
import { _editorCloneJson, findLevel, levelsOf, storeBoard } from './records';
import type { EditorDocumentSession } from './session';
import type {
  DesignMode,
  EditorBoard,
  EditorCell,
  EditorId,
  EditorLevel,
  EditorLevelSettings,
  EditScope,
  MissionReader,
} from './types';
import {
  activeDesignMode,
  coopConfig,
  levelVariant,
  mutableLevelVariant,
  scopeModes,
  storedBoard,
  variantCells,
} from './variants';

type MaybeLevel = EditorLevel | null | undefined;

/**
 * The modes and the selection are functions, asked anew on each call, so the controller follows
 * the screen without being rebuilt.
 */
export interface EditorBoardDocumentDeps {
  documentSession: Pick<EditorDocumentSession, 'currentWorld' | 'cells'>;
  campaignMode(): boolean;
  editScope(): EditScope;
  missionArray: MissionReader;
  /** The id of the selected level. */
  currentLevelKey(): EditorId | null;
  isSecretMode(): boolean;
}

/** Reads and writes the single board, the co-op board and the secret layouts of the open world. */
export interface EditorBoardDocument {
  activeMode(): DesignMode;
  /** The designs that one edit writes. */
  modes(): DesignMode[];
  variant<Level extends MaybeLevel>(level: Level, mode?: DesignMode): Level;
  cellsForVariant(level: MaybeLevel, mode?: DesignMode): EditorBoard;
  /** The board, or in secret mode the secret grid. */
  cellsForMode(level: MaybeLevel, mode: DesignMode, secretMode?: boolean): EditorBoard;
  /** What the grid shows of a level, by default of the selected one. */
  boardCells(key?: EditorId | null): EditorBoard;
  /** Stores a copy. */
  setCellsForMode(level: MaybeLevel, mode: DesignMode, cells: EditorBoard | null, secretMode?: boolean): void;
  replaceCells(cells: EditorBoard | null, key?: EditorId | null): void;
  /** Without a value the cell is emptied. */
  writeCell(key: EditorId | null, position: string, value?: EditorCell | null): void;
  pruneToLevelCols(): void;
  recomputeObstacleGravity(): void;
  normalizeForSave(): void;
}

const BOTH_MODES: readonly DesignMode[] = ['single', 'coop'];

/**
 * An empty grid removes the whole secret. Otherwise pattern and rewards are both replaced, even by
 * an empty record, while other fields of the secret stay.
 */
function storeSecret(target: EditorLevelSettings, grid: EditorBoard): void {
  const secret = secretFromGridCells(_editorCloneJson(grid));
  if (secret) target.secret = { ...target.secret, ...secret };
  else delete target.secret;
}

export function createEditorBoardDocumentController(deps: EditorBoardDocumentDeps): EditorBoardDocument {
  const levels = () => levelsOf(deps.documentSession.currentWorld);
  const levelWith = (key: EditorId | null) =>
    key === null || key === '' ? null : findLevel(deps.documentSession.currentWorld, key);
  const boardIn = (level: EditorLevel, mode: DesignMode) =>
    storedBoard(level, mode, deps.documentSession.cells);

  function pruneVariant(level: EditorLevel, mode: DesignMode): void {
    const { cols, secret } = boards.variant(level, mode);
    const width = clampEditorCols(cols);
    // This grid is a temporary one, unlike the board, so its pruned form must be stored again.
    // Rewards sit on it under their column and obey the same width.
    const grid = secretGridCells(secret);
    pruneBoard(boardIn(level, mode) ?? {}, width);
    pruneBoard(grid, width);
    const target = mutableLevelVariant(level, mode);
    if (secret) storeSecret(target, grid);
  }

  const boards: EditorBoardDocument = {
    activeMode: () => activeDesignMode(deps.campaignMode(), deps.editScope()),
    modes: () => scopeModes(deps.campaignMode(), deps.editScope()),
    variant: (level, mode = boards.activeMode()) => levelVariant(level, mode, deps.missionArray),
    cellsForVariant: (level, mode = boards.activeMode()) =>
      variantCells(level, mode, deps.documentSession.cells),
    // The result can share values with the document, so whoever wants to change it copies it
    // first.
    cellsForMode: (level, mode, secretMode = deps.isSecretMode()) =>
      secretMode ? secretGridCells(boards.variant(level, mode)?.secret) : boards.cellsForVariant(level, mode),
    boardCells: (key = deps.currentLevelKey()) => boards.cellsForMode(levelWith(key), boards.activeMode()),

    setCellsForMode(level, mode, cells, secretMode = deps.isSecretMode()) {
      // An id without a level ends here, and nothing is written.
      if (!level) return;
      const target = mutableLevelVariant(level, mode);
      if (secretMode) storeSecret(target, cells ?? {});
      else if (mode === 'coop') target.cells = _editorCloneJson(cells ?? {});
      else storeBoard(deps.documentSession.cells, level.id, _editorCloneJson(cells ?? {}));
    },

    replaceCells(cells, key = deps.currentLevelKey()) {
      for (const mode of boards.modes()) boards.setCellsForMode(levelWith(key), mode, cells);
    },

    // Each design starts from its own cells, so designs that differ keep their differences and
    // change at this one position only.
    writeCell(key, position, value) {
      const level = levelWith(key);
      for (const mode of boards.modes()) {
        const cells = { ...boards.cellsForMode(level, mode) };
        // Only null and undefined empty the cell. The number 0 is a cell value and has to be
        // stored.
        if (value === null || value === undefined) delete cells[position];
        else cells[position] = value;
        boards.setCellsForMode(level, mode, cells);
      }
    },

    pruneToLevelCols() {
      // Fixed to 'all', so the pass does not depend on the scope being edited, though campaign
      // mode still has its say.
      const modes = scopeModes(deps.campaignMode(), 'all');
      for (const level of levels()) for (const mode of modes) pruneVariant(level, mode);
    },

    recomputeObstacleGravity() {
      // Both boards are covered even outside campaign mode. Secret patterns are not touched.
      for (const level of levels())
        for (const mode of BOTH_MODES) recomputeBoardGravity(boardIn(level, mode));
    },

    normalizeForSave() {
      // `valueForSave` keeps the gravity flag it finds without looking at the cell below, so the
      // flags are brought up to date first.
      boards.recomputeObstacleGravity();
      for (const level of levels()) {
        for (const mode of BOTH_MODES) normalizeBoard(boardIn(level, mode));
        // Rewards are keyed by column and patterns by position, which makes no difference here,
        // since `normalizeBoard` never reads the keys.
        for (const secret of [level.secret, coopConfig(level)?.secret]) {
          normalizeBoard(secret?.pattern);
          normalizeBoard(secret?.rewards);
        }
      }
    },
  };
  // The methods call each other through `boards` and not through `this`, so they also work when
  // passed on singly.
  return Object.freeze(boards);
}
