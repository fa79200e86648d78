/*
 * Connects board cells, undo history, toolbar commands and the tree drag to the api. Cell access
 * and dirty marking are the shared actions themselves, whereas history and commands are forwarded
 * to the controllers mounted at the time of the call. The commands' own dependencies are bundled
 * here too, with lookups in place of values so that the bundle can be built before the controllers
 * it needs.
 */
import type { EditorId } from '../../document/types';
import type { EditorTreeDrag } from '../../levels/tree-drag';
import { createEditorBoardCommandsRuntimePorts } from '../command-ports';
import type { EditorBoardCommands, EditorBoardCommandsDeps } from '../commands';
import type { EditorBoardActions } from './actions';
import type { EditorBoardRuntimeApi } from './ports';

/** Reading and writing the selected level's board, its history and the toolbar's commands. */
export interface EditorEditWiring {
  /**
   * Null when there is no key for a selected level, so callers must check before they use it to
   * address cells.
   */
  _editorCurrentLevelKey(): EditorId | null;
  _editorBoardCells: EditorBoardActions['boardCells'];
  _editorBoardCellsForMode: EditorBoardActions['boardCellsForMode'];
  _editorSetBoardCellsForMode: EditorBoardActions['setBoardCellsForMode'];
  _editorWriteBoardCell: EditorBoardActions['writeCell'];
  _editorRecomputeObstacleGravityMetadata(): void;
  _editorPushBoardHistory(): void;
  _editorMarkDirty(): void;
  /**
   * Begin and end belong in pairs: each begun group needs its end, also when the edit in between
   * stops early.
   */
  _editorBeginHistoryGroup(): void;
  _editorEndHistoryGroup(): void;
  _editorUndoBoard(): void;
  _editorRedoBoard(): void;
  _editorResetBoardHistory(): void;
  _handleEditorHistoryShortcut(event: KeyboardEvent): void;
  _editorClearBoard(): void;
  _editorMoveBoard: EditorBoardCommands['moveBoard'];
  /**
   * False also covers the case in which no commands are mounted.
   */
  _editorMoveBoardSelection: EditorBoardCommands['moveSelection'];
  _editorUpdateBoardToolbar(): void;
  _editorRefreshSecretLevelIndicators(): void;
  _startTreePointerDrag: EditorTreeDrag['start'];
  _releaseEditorTreeDrag(): void;
  _editorBoardCommandsDeps: EditorBoardCommandsDeps;
}

export function wireEditorEdits(api: EditorBoardRuntimeApi, actions: EditorBoardActions): EditorEditWiring {
  // Functions rather than stored controllers, since these places are null between visits and
  // filled anew later.
  const boards = () => api._editorLevelBoardControllers.boardDocument;
  const history = () => api._editorLevelBoardControllers.boardHistory;
  const commands = () => api._editorLevelExtraControllers.boardCommands;

  return {
    _editorCurrentLevelKey: actions.currentLevelKey,
    _editorBoardCells: actions.boardCells,
    _editorBoardCellsForMode: actions.boardCellsForMode,
    _editorSetBoardCellsForMode: actions.setBoardCellsForMode,
    _editorWriteBoardCell: actions.writeCell,
    _editorRecomputeObstacleGravityMetadata: actions.recomputeObstacleGravity,

    _editorPushBoardHistory: actions.pushHistory,
    _editorMarkDirty: actions.markDirty,
    // Without a history the group calls do nothing, so editing code can call them without checking
    // for one.
    _editorBeginHistoryGroup: () => history()?.beginGroup(),
    _editorEndHistoryGroup: () => history()?.endGroup(),
    _editorUndoBoard: () => history()?.undo(),
    _editorRedoBoard: () => history()?.redo(),
    _editorResetBoardHistory: () => history()?.reset(),
    // The event is simply dropped when no history is mounted, and the key press keeps its normal
    // course.
    _handleEditorHistoryShortcut: (event) => history()?.handleShortcut(event),

    _editorClearBoard: () => commands()?.clearBoard(),
    _editorMoveBoard: (dr, dc) => commands()?.moveBoard(dr, dc),
    // Forwards the arguments unchanged, so the signature is set by the commands controller alone.
    // The fallback turns an absent controller into false, meaning that no selection was moved.
    _editorMoveBoardSelection: (...move) => commands()?.moveSelection(...move) ?? false,
    _editorUpdateBoardToolbar: actions.updateToolbar,
    _editorRefreshSecretLevelIndicators: () => commands()?.refreshSecretLevelIndicators(),

    // The drag runtime belongs to the panel and is not one of the places that can be null, so no
    // fallback is needed here.
    _startTreePointerDrag: (...drag) => api._editorPanelDragRuntime.startTree(...drag),
    _releaseEditorTreeDrag: () => api._editorPanelDragRuntime.releaseTree(),

    _editorBoardCommandsDeps: createEditorBoardCommandsRuntimePorts({
      document: api.document,
      state: {
        // State is passed as functions, so each command reads the world, selection and column
        // count at the moment it runs.
        currentWorld: () => api._editorDocument.currentWorld,
        currentLevelSelection: () => api._editorPanelNavigation.currentLevel,
        visibleCols: () => api._editorInteractionState.visibleCols,
      },
      controllers: {
        boardHistory: history,
        // Asked at each use, as the history above is, because the grid view may be mounted later
        // than this bundle or be gone again.
        gridView: () => api._editorLevelInteractionViews.gridInteractionView,
      },
      actions: {
        ...actions,
        // The entries from here on come after the spread, so they win over an action of the same
        // name.
        currentLevelModel: () => api._cfgGetCurrentLevel(),
        replaceBoardCells: (cells, key) => boards()?.replaceCells(cells, key),
        // An empty list without a board document, so a loop over the modes runs zero times instead
        // of failing on undefined.
        scopeModes: () => boards()?.modes() ?? [],
        cssAssetUrl: (path) => api.cssAssetUrl(path),
      },
    }),
  };
}
