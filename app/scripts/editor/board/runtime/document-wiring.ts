/*
 * Connects loading, history, saving and discarding of a world to the api. A shared set of ports,
 * built from the actions plus the world address and the document session, is extended separately
 * for each of these jobs. The world service is built before the save ports because they take its
 * function for syncing the saved campaign world, and the history runtime likewise supplies the
 * snapshot capture that saving uses. Controllers of the level screen are looked up at call time,
 * so calls between visits fall back to false or do nothing.
 */
import type { CampaignData } from '../../../campaign/campaign-data-types';
import { extendPorts } from '../../../runtime/extend-ports';
import type { EditorBoardDocumentDeps } from '../../document/board-document';
import type { EditorBoardHistoryPorts } from '../../document/history';
import {
  createEditorBoardHistoryRuntime,
  createEditorBoardHistoryRuntimePorts,
} from '../../document/history-runtime';
import type { EditorLevelSelection } from '../../document/types';
import { revealLevelRow } from '../../levels/rows';
import { ensureWorldMissionModes } from '../../missions/level-lists';
import type { EditorSavePorts } from '../../persistence/save-controller';
import { createEditorSaveRuntimePorts } from '../../persistence/save-ports';
import {
  createEditorWorldDocumentService,
  type EditorWorldDocumentService,
} from '../../persistence/world-loading';
import type { FetchWorlds } from '../../persistence/world-requests';
import { createEditorDiscardFlow } from '../discard-flow';
import type { EditorBoardActions } from './actions';
import type { EditorBoardRuntimeApi } from './ports';

/** Loading, undoing, saving and discarding the open world. */
export interface EditorDocumentWiring {
  /**
   * Taken straight from the world service, which is built at wiring, so loading does not depend on
   * a mounted controller.
   */
  _editorLoadWorld: EditorWorldDocumentService['loadWorld'];
  /**
   * Resolves to false when no save controller is mounted, so a caller cannot tell that case from a
   * save that returned false.
   */
  _editorSave(): Promise<boolean>;
  _editorDiscard(): boolean;
  _editorRefreshSavingLevelIndicators(): void;
  _editorBoardDocumentDeps: EditorBoardDocumentDeps;
  _editorBoardHistoryDeps: EditorBoardHistoryPorts;
  _editorSaveControllerDeps: EditorSavePorts;
}

export function wireEditorDocument(
  api: EditorBoardRuntimeApi,
  actions: EditorBoardActions,
): EditorDocumentWiring {
  // These lookups are functions because the holders are empty between visits. A controller stored
  // in a constant here would be null, or belong to an earlier visit.
  const boards = () => api._editorLevelBoardControllers.boardDocument;
  const history = () => api._editorLevelBoardControllers.boardHistory;
  const secret = () => api._editorLevelExtraControllers.secretSession;
  const shared = extendPorts(actions, {
    apiUrl: api.WORLDS_API,
    campaignMode: actions.isCampaignMode,
    // Writes through to the panel navigation that the rest of the editor reads, so a selection
    // made while loading or discarding is seen there at once.
    setCurrentLevel(selection: EditorLevelSelection | null) {
      api._editorPanelNavigation.currentLevel = selection;
    },
    // A getter, since a plain property would keep the session that the api held at wiring time.
    get documentSession() {
      return api._editorDocument;
    },
  });

  const loadPorts = extendPorts(shared, {
    AbortSource: api.AbortSource,
    ensureWorldMissionModes,
    // Read anew at each access, so code that awaits a request can compare the generation before
    // and after it.
    get sessionGeneration() {
      return api._editorSessionGeneration;
    },
    fetchWorld: (...request: Parameters<FetchWorlds>) => api._editorFetch(...request),
    releaseSecretSession: () => secret()?.release(),
    resetMissionModes: () => api._editorMissionModes.reset(),
    // Closes the popup and cancels a pending hold before the history is reset, so neither is still
    // open over entries that are gone. The anchor is cleared last, and a missing history is
    // skipped while the other steps still run.
    resetRecentBlocks() {
      actions.closeRecentPopup();
      actions.cancelRecentPointerHold();
      api._editorRecentSession.history?.reset();
      actions.setRecentAnchor(null);
    },
    getCampaignData: () => api.getCampaignData(),
    setCampaignData: (data: CampaignData) => api.setCampaignData(data),
    writeCampaignDataCache: (data: CampaignData) => api.writeCampaignDataCache(data),
  });
  const worlds = createEditorWorldDocumentService(loadPorts);

  const runtime = createEditorBoardHistoryRuntime(
    extendPorts(shared, {
      // Without a history controller nothing can be restoring, hence false rather than undefined.
      isRestoring: () => history()?.isRestoring() ?? false,
      setSecretMode: (active: boolean) => secret()?.setActive(active),
    }),
  );

  // Gives the history a narrow view of the document session, the conditions under which it may
  // act, and the refreshes to run after a step.
  const historyPorts = createEditorBoardHistoryRuntimePorts({
    runtime,
    document: api.document,
    state: {
      documentSession: {
        savedSnapshot: () => api._editorDocument.savedSnapshot(),
        get baselineDoubted() {
          return api._editorDocument.baselineDoubted;
        },
        get dirty() {
          return api._editorDocument.dirty;
        },
        // The setter passes the flag on to the document session. With the getter alone, an
        // assignment to this object would not reach the session that saving and discarding read.
        set dirty(dirty) {
          api._editorDocument.dirty = dirty;
        },
      },
      isReadOnly: actions.isReadOnly,
      isPlayMode: () => api.isPlayMode(),
      isRunning: () => api.runMode.running,
      isPaused: () => api.runMode.paused,
      isLevelCompleteWaiting: () => api.levelCompletion.waitingForSpace,
      isTypingTarget: (target) => api.isTypingTarget(target),
      hasBlockingOverlayOpen: () => api.hasBlockingOverlayOpen(),
      tutorialIsOpen: () => api._editorTutorialIsOpen(),
      // Turns whatever popup() returns into a plain yes or no, and a missing controller counts as
      // closed.
      recentPopupIsOpen: () => Boolean(api._editorRecentSession.controller?.popup()),
    },
    actions: {
      ...actions,
      // Replaces the renderLevels that came with the spread actions, so it must follow the spread.
      // The inner call goes to the original action and not back to this method. Rows are drawn
      // first because the row to reveal has to exist in the fresh list.
      renderLevels() {
        actions.renderLevels();
        // The step may have been made in a level that the list has scrolled away.
        const levelId = actions.currentLevelKey();
        // Compared with null rather than tested for truth, so a falsy key such as 0 would still be
        // revealed.
        if (levelId !== null) revealLevelRow(api.document, levelId);
      },
      refreshPotionTile: actions.syncPotionTile,
      refreshToolbar: actions.updateToolbar,
      refreshSliderWarnings: () => api.updateSliderWarnings(),
      refreshSpecialPercents: () => api.refreshSpecialPercentControls(),
    },
  });

  const savePorts = createEditorSaveRuntimePorts(
    extendPorts(shared, {
      document: api.document,
      captureSnapshot: runtime.capture,
      syncSavedCampaignWorld: worlds.syncSavedCampaignWorld,
      // Kept as a getter for the same reason as the document session: progress is read when saving
      // asks for it.
      get progress() {
        return api._editorSaveProgress;
      },
      boardDocument: {
        // Does nothing when no board document is mounted, and so do the normalizing and the
        // recount of the dirty flag below.
        pruneToLevelCols: () => boards()?.pruneToLevelCols(),
        normalizeForSave: () => boards()?.normalizeForSave(),
      },
      history: {
        syncCurrentSnapshot: actions.syncCurrentSnapshot,
        recomputeDirty: () => history()?.recomputeDirty(),
      },
      fetchWorlds: (...request: Parameters<FetchWorlds>) => api._editorFetch(...request),
      get saves() {
        return api._worldSaves;
      },
      // The dialog is looked up only after the wait, because the screen may have changed
      // meanwhile. If no dialog is there by then, the answer is false, which means that nobody
      // agreed to overwrite.
      async confirmOverwrite() {
        await api._untilEditorMaySpeak();
        return (await api._editorWorldsControllers.publishDialog?.confirmOverwrite()) ?? false;
      },
      alertUser: (message: string) => api.alertUser(message),
      reportError: (message: string, error: unknown) => api.reportError(message, error),
      language: () => api.language(),
      showConsistencyIssues: () => api.showConsistencyIssues(),
      // Both flags must be set. With adminWriteMode true and moderationEditing false the result is
      // false, so write mode alone is not enough.
      isAdminModeration: () =>
        api._editorInteractionState.adminWriteMode && api._editorInteractionState.moderationEditing,
    }),
  );

  const missionArray: EditorBoardDocumentDeps['missionArray'] = (level, mode) =>
    api._editorMissionArray(level, mode);

  return {
    _editorLoadWorld: worlds.loadWorld,
    // The inner await lets the fallback apply to the absent controller's undefined. Without it, ??
    // would test the promise, which is never null, and undefined would get through to the caller.
    _editorSave: async () => (await api._editorLevelFlows.save?.save()) ?? false,
    _editorDiscard: createEditorDiscardFlow(shared).discard,
    _editorRefreshSavingLevelIndicators: () => api._editorSaveProgress.refreshLevelIndicators(),
    _editorBoardDocumentDeps: extendPorts(shared, {
      missionArray,
      // Read at each call because the scope can change while the board document stays the same.
      editScope: () => api._editorMissionModes.editScope,
    }),
    _editorBoardHistoryDeps: historyPorts,
    _editorSaveControllerDeps: savePorts,
  };
}
