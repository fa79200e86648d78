/*
 * Assembles the dependencies of the board commands from the page, the editor state and the
 * controllers. Actions and state readers are passed on as they are, while the questions about
 * undo, redo and selection are answered here.
 */
import { createSecretClueCanvas } from '../../game/outcome/secrets/clue-canvas';
import type { EditorBoardHistory } from '../document/history';
import type { EditorGridSelectionOperations } from '../grid/selection-contract';
import type { EditorBoardCommandsDeps } from './commands';

type StateName = 'currentWorld' | 'currentLevelSelection' | 'visibleCols';
type DerivedName = 'document' | 'canUndo' | 'canRedo' | 'hasBoardSelection' | 'createCluePreviewUrl';

export interface EditorBoardCommandsInputs {
  document: Document;
  state: Pick<EditorBoardCommandsDeps, StateName>;
  /** Null while no level screen is open. */
  controllers: {
    boardHistory(): Pick<EditorBoardHistory, 'canUndo' | 'canRedo'> | null;
    gridView(): Pick<EditorGridSelectionOperations, 'hasSelection'> | null;
  };
  /**
   * A new member of the commands' dependencies is demanded here as an action unless it is added to
   * one of the two name lists.
   */
  actions: Omit<EditorBoardCommandsDeps, StateName | DerivedName>;
}

export const createEditorBoardCommandsRuntimePorts = ({
  document,
  state,
  controllers,
  actions,
}: EditorBoardCommandsInputs): EditorBoardCommandsDeps => ({
  ...actions,
  ...state,
  document,
  // The controller is looked up at each call, so a level screen opened or closed later is noticed;
  // without one the answer is false.
  canUndo: () => controllers.boardHistory()?.canUndo() ?? false,
  canRedo: () => controllers.boardHistory()?.canRedo() ?? false,
  hasBoardSelection: () => controllers.gridView()?.hasSelection() ?? false,
  createCluePreviewUrl: () => createSecretClueCanvas(document).toDataURL(),
});
