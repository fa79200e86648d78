/*
 * Fits the editor's shared ports to the names and shapes that the board's runtime asks for. The
 * added members are laid over `api` by `extendPorts`. Arrows and the getter look their target up
 * when used, so it may be built after the board. Members copied straight from `api` are read at
 * once and must be there already.
 */
import type { EditorBoardRuntimeApi } from '../../../editor/board/runtime/ports';
import { isWorldModalShown } from '../../../editor/world-dialog/elements';
import { extendPorts } from '../../../runtime/extend-ports';
import type { EditorPorts } from './ports';

/**
 * Holds just what the board needs and `EditorPorts` lacks by name, so a new need of the board is a
 * type error here until it is mapped.
 */
type Renamed = Omit<EditorBoardRuntimeApi, keyof EditorPorts>;

/** The board is built first: it reaches views, configuration and screens only when it runs. */
export function createEditorBoardRuntimePorts(api: EditorPorts): EditorBoardRuntimeApi {
  const renamed: Renamed = {
    _editorLevelExtraControllers: api._editorExtraControllers,
    // A plain property would read the panel drag while this object is being built; the getter
    // waits until somebody asks.
    get _editorPanelDragRuntime() {
      return api._editorPanelDrag;
    },
    runMode: api._runMode,
    levelCompletion: api._levelCompletionState,
    getComputedStyle: api.computedStyle,
    cssAssetUrl: api._cssAssetUrl,
    isTypingTarget: api._isTypingTarget,
    hasBlockingOverlayOpen: api._hasBlockingOverlayOpen,
    language: () => api._languagePreferences.language,
    isCampaignMode: () => api._editorMode.campaign,
    isPlayMode: () => api._editorMode.playtest,

    getCampaignData: () => api._worldRunContent.campaignData,
    setCampaignData(data) {
      api._worldRunContent.campaignData = data;
    },
    writeCampaignDataCache: api._writeCampaignDataCache,

    showConsistencyIssues: () => api._showEditorConsistencyIssues(api._editorWorldConsistencyIssues()),
    updateAddMissionButton: () => api._updateAddMissionButtonState(),
    updateSliderWarnings: () => api._updateEditorSliderWarnings(),
    refreshSpecialPercentControls: () => api._cfgRefreshSpecialPercentControls(),
    syncClipboardButtons: () => api._cfgSyncClipboardButtons(),
    actionTooltipTarget: () => api._editorLevelInteractionViews.levelActionTooltip?.getTarget() ?? null,
    showActionTooltip: (target) => api._showEditorLevelActionPortalTooltip(target),
    clearBoardFocus: () => api._editorExtraControllers.gamepadPanelNavigation?.clearLastFocus('board'),
    renewHighlight: () => api._editorExtraControllers.gamepadPanelNavigation?.renewHighlight(),

    refreshWorldDialogMode() {
      const { world } = api._cwSession;
      if (world && isWorldModalShown(api.document)) api._worldModalRuntimePolicy.setMode(true, world);
    },
    // The notice view is looked up after the wait and after the dialogs have been ensured, not
    // before, since either may change what is there. If there is still no view, the message is
    // dropped without an error.
    async alertUser(message) {
      await api._untilEditorMaySpeak();
      api.ensureEditorSessionDialogs();
      api._editorWorldsControllers.dialogsView?.showEditorNotice(api.document, message);
    },
    reportError: (message, error) => api.console.error(message, error),
  };
  return extendPorts(api, renamed);
}
