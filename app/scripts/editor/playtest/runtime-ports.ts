/*
 * Connects the playtest's start and its return to the editor's level screen. Functions named
 * directly are fixed when the ports are built, while the entries written as arrows read the
 * screen's state at each call. Both sides work on the same editor mode object: the start sets its
 * playtest flag and context, and the return clears them. The return's larger steps are groups of
 * calls that the return controller runs in its own order.
 */
import { releaseGameplayHudView } from '../../game/stage/hud/gameplay-hud-view';
import { releaseSplashPromptView } from '../../menu/title/splash-prompt-view';
import type { EditorLevelScreenApi } from '../visit/composition-ports';
import type { EditorPlayFlowPorts } from './play-flow';
import type { EditorPlayReturnPorts } from './play-return';

const playFlowPorts = (api: EditorLevelScreenApi): EditorPlayFlowPorts => ({
  // A function and not a value, because the flow asks again after its dialog, when a save may have
  // put another record in place.
  currentWorld: () => api._editorDocument.currentWorld,
  flushPanel: api._readConfigPanel,
  recomputeObstacleGravity: api._editorRecomputeObstacleGravityMetadata,
  isCampaignMode: () => api._editorMode.campaign,
  isSecretMode: api._editorIsSecretMode,
  editScope: () => api._editorMissionModes.editScope,
  missionMode: () => api._editorMissionModes.missionMode,
  levelVariant: api._editorLevelVariant,
  variantCells: api._editorVariantCells,

  worldName: api.localizedEditorWorldName,
  officialLevelName: api._officialLevelDisplayName,
  levelName: api._levelDisplayName,
  localizedText: api.localizedContentText,
  mapUrl: api.communityMapUrl,

  legendaryCardIds: api._editorCampaignLegendaryCardIds,
  rememberedCards: api._practiceUpgradeMemory.getEditor,
  rememberCards: api._practiceUpgradeMemory.rememberEditor,
  showPracticeUpgradesDialog: api.showPracticeUpgradesDialog,
  cancelPracticeUpgradesDialog: api.cancelPracticeUpgradesDialog,

  ensureAudio: api.getAudioCtx,
  launch: api._launchPreparedGameplay,
  // Both fields change together, so that the flag is true exactly when a context is set through
  // here.
  setPlayContext(context) {
    api._editorMode.playtest = context !== null;
    api._editorMode.playContext = context;
  },
  // By now the flow has already set the context back to null; what is left is to log the error.
  reportError: (error) => api.console.error('Editor level launch failed', error),
});

const playReturnPorts = (api: EditorLevelScreenApi): EditorPlayReturnPorts => ({
  document: api.document,
  requestFrame: api.requestFrame,
  cancelFrame: api.cancelFrame,
  editorMode: api._editorMode,
  // Runs while the playtest flag is still set; the return clears it straight afterwards.
  cancelGameEffects() {
    api._cancelGameplayTransition();
    api._setSocialGameplaySession(false);
    api._cancelMissionDoneAnimations();
    api._coopMissionPlayerCards.reset();
  },
  stopGameplay() {
    api._runMode.running = false;
    // A game can be left from its pause, so this flag is cleared along with the running one.
    api._runMode.paused = false;
    api._levelCompletionState.reset();
    api._skullDeathSequence.cancel();
    // A button that is still held doesn't act in the editor.
    api._resetGameplayInputState({ syncGamepadButtons: true });
  },
  hideGame() {
    api._releaseGameplayFrameSession();
    api.hideLevelCompleteBanner();
    api.resetScoreDisplay();
    api.hideOverlay();
    api.hideGameoverImg();
  },
  releasePauseView: api._releasePauseView,
  // Comes after hideGame, which has released the frame session, so the board, renderer and stage
  // are taken down with no frame loop at work on them.
  releaseGame() {
    api._resetCards();
    api._inventoryState.clear();
    api.clearCurrent();
    api.resetGrid();
    releaseGameplayHudView(api.document);
    // The menu's maps and dialogs read the world of the last game.
    api._worldRunContent.clearOnlineWorld();
    api._blockVisuals.release();
    api._worldUi.release();
    api._releaseGameplayRenderer();
    api._releaseGameplayStage();
    api.clearMainMenuMusicTimer();
    api.ZUZeziz.stop();
  },
  releaseSplashPrompt: () => releaseSplashPromptView(api.document),
  startRandomPreviews: api._ensureEditorRandomPreviewAnimation,
  alignBackButton: api._alignVolverToChip,
  // Called one frame after the level screen is shown, and only if that screen is still open then.
  resize() {
    api.onResize();
    api._editorScheduleResizeCells();
  },
});

/** For one visit: the operations are taken as they stand when it mounts. */
export const createEditorPlayRuntimePorts = (
  api: EditorLevelScreenApi,
): { playFlow: EditorPlayFlowPorts; playReturn: EditorPlayReturnPorts } => ({
  playFlow: playFlowPorts(api),
  playReturn: playReturnPorts(api),
});
