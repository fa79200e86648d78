/*
 * Fulfils the level screen's opening and closing steps with calls on the editor's api object.
 * Nearly every step looks up its controller only when it runs, so controllers that were mounted
 * after these ports were made are still found. Optional chains let a close pass over controllers
 * that were not mounted. The parts argument adds the panel view session and the release functions.
 */
import type { EditorPanelViewSession } from '../panel/panel-view-session';
import type { EditorLevelScreenApi } from './composition-ports';
import type { EditorLevelControllerLifecycle } from './controller-lifecycle';
import type { EditorLevelScreenPorts, LevelClosingPorts, LevelOpeningPorts } from './screen-controller';

/** What the level screen's composition has of its own. */
export interface LevelScreenParts extends Omit<EditorLevelControllerLifecycle, 'ensure'> {
  panelView: EditorPanelViewSession;
}

/**
 * Given to the speed, variety and time tooltips and to the tutorial on close, as the screen they
 * belong to is leaving.
 */
const AT_ONCE = { immediate: true };

const openingPorts = (api: EditorLevelScreenApi, { panelView }: LevelScreenParts): LevelOpeningPorts => ({
  ensureDialogs: () => api.ensureEditorSessionDialogs(),
  ensurePanelView: panelView.ensure,
  setAdminWrite(adminWrite) {
    // adminWriteMode follows the argument, but moderationEditing is put to false even when the
    // argument is true.
    api._editorInteractionState.adminWriteMode = adminWrite;
    api._editorInteractionState.moderationEditing = false;
  },
  resetHeaderMap: () => api._resetEditorHeaderMap(),
  beginCampaignLanguage: () => api._campaignEditorLanguage.begin(),
  nextPaint: () => api._nextPaint(),
  initViews() {
    api._alignVolverToChip();
    api.initEditorGrid();
    api.initEditorPalette();
    api._bindEditorColsHandles();
    api._initConfigPanelListeners();
  },
  setReadOnly: (readOnly) => api._editorSetReadOnly(readOnly),
  setCampaignWorldNum(worldNum) {
    // Kept apart from the number that open writes into the documents themselves; clearModel sets
    // this one back to null.
    api._editorMode.campaignWorldNum = worldNum;
  },
  loadWorld: (...request) => api._editorLoadWorld(...request),
  // Called on its owner instead of being passed as a bare function, so `this` stays right and the
  // member is looked up at each call.
  preloadArt: (...request) => api._editorWorldAppearance.preloadWorldAssets(...request),
  showHeaderMap: (world, worldNum) => api._editorExtraControllers.headerMapView?.update(world, worldNum),
  worldName: (world) => api.localizedEditorWorldName(world),
  selectLevel(selection) {
    api._editorPanelNavigation.currentLevel = selection;
  },
  drawWorld(world, level) {
    // The history is reset before anything is drawn. Read-only state and cell sizes come after the
    // renders, because they concern elements which those renders produce.
    api._editorResetBoardHistory();
    api._editorWorldAppearance.applyBiome(world);
    api._editorWorldAppearance.applyAccent();
    api._renderEditorLevels();
    api._renderEditorGrid();
    // The config panel alone is handed the level. The other renders get no argument, which is why
    // showWorld selects the level before it draws.
    api._renderConfigPanel(level);
    api._editorSyncPotionTile();
    api._editorApplyReadOnlyState();
    api._editorScheduleResizeCells();
  },
  scheduleTutorial: () => api._editorTutorialSession.schedule(),
  updateSliderWarnings: () => api._updateEditorSliderWarnings(),
});

const closingPorts = (api: EditorLevelScreenApi, parts: LevelScreenParts): LevelClosingPorts => ({
  // With a worlds lifecycle present the panel navigator is reset and kept; without one its slot is
  // cleared.
  resetControllerNavigation() {
    api._editorWorldsControllers.gamepadModal?.reset();
    // The worlds screen is steered by the same navigator.
    if (api._editorWorldsControllers.lifecycle) api._editorExtraControllers.gamepadPanelNavigation?.reset();
    else api._editorExtraControllers.clear('gamepadPanelNavigation');
  },
  releaseListAndHeader() {
    api._editorLevelInteractionViews.clear('treeView');
    api._editorLevelBoardControllers.levelSuccessBadges?.release();
    // Comes before the view is cleared, while the holder still has it.
    api._resetEditorHeaderMap();
    api._editorExtraControllers.clear('headerMapView');
  },
  endGestures() {
    // A close can come in the middle of a hold or a drag, so these are ended before the model and
    // the views go.
    api._editorInteractionState.moderationEditing = false;
    api._editorLevelInteractionViews.clear('pointerDrag');
    api._editorRecentSession.pointerHold?.cancel();
    api._editorRecentSession.controller?.release();
    api._editorEndVisualDrag();
    api._editorExtraControllers.columnHandles?.release();
  },
  releaseInteractions: parts.releaseInteractions,
  releaseBoardEffects() {
    api._editorBoardFoundation.gridResize?.release();
    api._editorBoardFoundation.breakView?.clear();
    api._editorExtraControllers.clear('levelHintDialog');
    api._stopEditorRandomPreviewAnimation();
  },
  closeGuidesAndTutorial() {
    api._hideEditorSpeedTooltip(AT_ONCE);
    api._hideEditorVarietyTooltip(AT_ONCE);
    api._hideEditorTimeTooltip(AT_ONCE);
    api._editorTutorialSession.close(AT_ONCE);
    api._editorTutorialSession.release();
  },
  deselectLevel() {
    // The selection is null before the panel is rendered with null, so both agree that no level is
    // open.
    api._editorPanelNavigation.currentLevel = null;
    api._editorLevelBoardControllers.boardHistory?.release();
    api._renderConfigPanel(null);
  },
  // Runs after deselectLevel: the config panel has already been rendered without a level when the
  // document is released.
  clearModel() {
    api._editorSaveProgress.release();
    api._editorPanelNavigation.release();
    api._editorMissionModes.reset();
    api._editorDocument.release();
    api._editorInteractionState.release();
    api._editorMode.campaignWorldNum = null;
    api._editorExtraControllers.secretSession?.release();
  },
  forgetRecentBlocks() {
    api._editorRecentSession.history?.reset();
    // The flag matches endGestures, which has already cancelled the hold and released the
    // controller.
    api._editorRecentSession.release({ alreadyReleased: true });
  },
  forgetPlaytests() {
    api._editorLevelFlows.play?.invalidate();
    api._practiceUpgradeMemory.clearEditor();
  },
  releaseViews() {
    // Needs the listeners, so it comes before the release of the session that holds them. The
    // wizard likewise goes before its panel view session.
    api._editorConfigSession.listeners?.setDragActive(false);
    api._editorConfigSession.release();
    parts.panelView.releaseWizard();
    api._coopOwnerGlow.release();
    api._blockVisuals.release();
    parts.panelView.release();
  },
  releaseHelpers: parts.releaseHelpers,
  // Gives undefined when no worlds screen is mounted, and the close then has no promise to look
  // after.
  reloadWorlds: () => api._editorWorldsControllers.screen?.loadAndRender(),
});

/**
 * The document, the abort class, the session generation and the editor document are read once,
 * when the ports are made. A close releases the editor document but does not replace it, and the
 * next open works with the same object.
 */
export const createEditorLevelScreenRuntimePorts = (
  api: EditorLevelScreenApi,
  parts: LevelScreenParts,
): EditorLevelScreenPorts => ({
  document: api.document,
  startTimeout: (step, ms) => api.startTimeout(step, ms),
  cancelTimeout: (timer) => api.cancelTimeout(timer),
  AbortSource: api.AbortSource,
  session: api._editorSessionGeneration,
  editorDocument: api._editorDocument,
  cover: {
    begin: (title, options) => api._beginGameplayTransition(title, options),
    finish: (token, options) => api._finishGameplayTransition(token, options),
    cancel: (token) => api._cancelGameplayTransition(token),
  },
  translate: (key) => api.t(key),
  // Asked at each call, so every step sees the mode of that moment.
  isCampaignMode: () => api._editorMode.campaign,
  settleCampaignLanguage() {
    const language = api._campaignEditorLanguage;
    if (language.setting) language.restore();
    else language.syncButton();
  },
  opening: openingPorts(api, parts),
  closing: closingPorts(api, parts),
});
