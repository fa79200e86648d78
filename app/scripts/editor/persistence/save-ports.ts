/*
 * Connects the save controller to the editor's session, board, history and progress display. State
 * is read from the session at each call, so the controller sees the world that is open at that
 * moment and not the one open when the ports were made. Before a save the ports bring the document
 * into shape, and after it they hand the result to the session first and then to what depends on
 * it.
 */
import type { EditorBoardDocument } from '../document/board-document';
import type { EditorBoardHistory } from '../document/history';
import type { EditorBoardHistoryRuntime } from '../document/history-runtime';
import { levelsOf } from '../document/records';
import type { EditorDocumentSession } from '../document/session';
import { isLevelListInHand } from '../levels/rows';
import type { EditorSavePorts } from './save-controller';
import { pendingEditorSaveLevelIds } from './save-merge';
import type { EditorSaveProgressSession } from './save-progress';
import type { EditorWorldDocumentService } from './world-loading';

export interface EditorSaveRuntimeDeps
  extends Pick<
    EditorSavePorts,
    'apiUrl' | 'fetchWorlds' | 'confirmOverwrite' | 'saves' | 'translate' | 'alertUser' | 'reportError'
  > {
  document: Document;
  documentSession: Omit<EditorDocumentSession, 'preview'> & { preview: boolean | null };
  boardDocument: Pick<EditorBoardDocument, 'pruneToLevelCols' | 'normalizeForSave'>;
  history: Pick<EditorBoardHistory, 'syncCurrentSnapshot' | 'recomputeDirty'>;
  progress: Pick<EditorSaveProgressSession, 'begin' | 'finish' | 'isSaving'>;
  captureSnapshot: EditorBoardHistoryRuntime['capture'];
  syncSavedCampaignWorld: EditorWorldDocumentService['syncSavedCampaignWorld'];
  isReadOnly(): boolean;
  language(): string;
  /** Administrator's write mode and moderation editing are both on. */
  isAdminModeration(): boolean;
  /** Reads the configuration panel into the level. */
  flushPanel(): void;
  /** Checks the world; true when it found issues and shows them. */
  showConsistencyIssues(): boolean;
  renderLevels(): void;
  renderGrid(): void;
  updateActionButtons(): void;
}

export function createEditorSaveRuntimePorts(deps: EditorSaveRuntimeDeps): EditorSavePorts {
  const { apiUrl, fetchWorlds, confirmOverwrite, translate, alertUser, reportError, captureSnapshot } = deps;
  return {
    apiUrl,
    fetchWorlds,
    confirmOverwrite,
    // A getter, so deps.saves is looked up at each use, while the members destructured above are
    // fixed at creation.
    get saves() {
      return deps.saves;
    },
    translate,
    alertUser,
    reportError,
    captureSnapshot,
    // Each call builds a new object. The controller keeps the one from the start of a save and
    // compares its worldId with a later one to notice that another world has been opened.
    getState: () => ({
      readOnly: deps.isReadOnly() || Boolean(deps.documentSession.preview),
      inFlight: deps.progress.isSaving(),
      dirty: deps.documentSession.dirty,
      worldId: deps.documentSession.currentWorldId,
      levelCount: levelsOf(deps.documentSession.currentWorld).length,
      language: deps.language(),
      adminModeration: deps.isAdminModeration(),
    }),
    // The panel goes first, so that values still in its fields are pruned, normalized and checked
    // with the rest. The result is inverted: issues found mean false, and the save stops.
    prepare() {
      deps.flushPanel();
      deps.boardDocument.pruneToLevelCols();
      deps.boardDocument.normalizeForSave();
      return !deps.showConsistencyIssues();
    },
    // The controller asks after prepare, so the comparison sees the normalized cells.
    pendingLevelIds() {
      const { currentWorld, savedWorld, cells, savedCells } = deps.documentSession;
      return pendingEditorSaveLevelIds(currentWorld, savedWorld, cells, savedCells);
    },
    begin: (levelIds) => deps.progress.begin(levelIds),
    // The session takes the merged world as its content and the stored one as its baseline.
    // History follows, since its snapshot and the dirty flag are worked out from the session.
    commit(world, savedWorld, savedCells) {
      deps.documentSession.commit(world, savedWorld, savedCells);
      deps.syncSavedCampaignWorld(savedWorld, savedCells);
      deps.history.syncCurrentSnapshot();
      deps.history.recomputeDirty();
    },
    doubtBaseline() {
      deps.documentSession.baselineDoubted = true;
    },
    repaint() {
      deps.history.syncCurrentSnapshot({ clearPrePush: true });
      // Both end with a list drawn anew.
      if (!isLevelListInHand(deps.document)) deps.renderLevels();
      deps.renderGrid();
    },
    // Progress ends first, so isSaving already answers false when the buttons are updated.
    finish(saved) {
      deps.progress.finish(saved);
      deps.updateActionButtons();
    },
  };
}
