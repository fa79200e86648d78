import type { EditorBoardHistory } from '../document/history';
import { type EditorBoardHistoryRuntimeDeps, selectionOrFirst } from '../document/history-runtime';
import type { EditorDocumentSession } from '../document/session';

export interface EditorDiscardPorts
  extends Pick<EditorBoardHistory, 'syncCurrentSnapshot'>,
    Pick<EditorBoardHistoryRuntimeDeps, 'currentLevelKey' | 'setCurrentLevel'> {
  readonly documentSession: Pick<
    EditorDocumentSession,
    'dirty' | 'discard' | 'currentWorld' | 'currentWorldId'
  >;
  isReadOnly(): boolean;
  pushHistory(): void;
  updateActionButtons(): void;
  renderWorldTitle(): void;
  renderLevels(): void;
  renderGrid(): void;
  /** For the selected level. */
  renderConfig(): void;
  syncPotionTile(): void;
}

export interface EditorDiscardFlow {
  /** Returns to the saved design, as a step that can be undone. False when there is nothing to discard. */
  discard(): boolean;
}

export const createEditorDiscardFlow = (ports: EditorDiscardPorts): EditorDiscardFlow =>
  Object.freeze({
    discard() {
      if (ports.isReadOnly() || !ports.documentSession.dirty) return false;
      ports.pushHistory();
      ports.documentSession.discard();
      // A level that was never saved has just gone.
      ports.setCurrentLevel(selectionOrFirst(ports.documentSession, ports.currentLevelKey()));
      ports.syncCurrentSnapshot({ clearPrePush: true });
      ports.updateActionButtons();
      ports.renderWorldTitle();
      ports.renderLevels();
      ports.renderGrid();
      ports.renderConfig();
      ports.syncPotionTile();
      return true;
    },
  });
