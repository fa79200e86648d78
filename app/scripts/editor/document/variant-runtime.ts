/*
 * Each question goes to the board document first; when that is absent or gives null or undefined,
 * the functions of `variants` work the answer out from the campaign mode, the edit scope and the
 * live boards. The deps are read on every call and nothing is kept here, so mounting or unmounting
 * the board document takes effect at the next question.
 */
import type { EditorBoardDocument } from './board-document';
import type { DesignMode, EditorBoard, EditorCells, EditScope, MissionReader } from './types';
import { activeDesignMode, levelVariant, scopeModes, variantCells } from './variants';

export interface EditorVariantRuntimeDeps {
  /** Null while the level screen isn't mounted. */
  boardDocument(): EditorBoardDocument | null | undefined;
  campaignMode(): boolean;
  editScope(): EditScope;
  missionArray: MissionReader;
  cells(): EditorCells;
}

/** Answers the questions about variants whether or not the board document is mounted. */
export interface EditorVariantRuntime {
  activeMode(): DesignMode;
  scopeModes(): DesignMode[];
  levelVariant: EditorBoardDocument['variant'];
  variantCells: EditorBoardDocument['cellsForVariant'];
}

export function createEditorVariantRuntime(deps: EditorVariantRuntimeDeps): EditorVariantRuntime {
  const activeMode = () =>
    deps.boardDocument()?.activeMode() ?? activeDesignMode(deps.campaignMode(), deps.editScope());

  return {
    activeMode,
    scopeModes: () => deps.boardDocument()?.modes() ?? scopeModes(deps.campaignMode(), deps.editScope()),
    levelVariant: (level, mode = activeMode()) =>
      deps.boardDocument()?.variant(level, mode) ?? levelVariant(level, mode, deps.missionArray),
    // Without a level the fallback gives an empty board. For a co-op variant without a board it
    // gives a fresh copy of the single one, so writes to that copy reach no stored board.
    variantCells: (level, mode = activeMode()): EditorBoard =>
      deps.boardDocument()?.cellsForVariant(level, mode) ?? variantCells(level, mode, deps.cells()),
  };
}
