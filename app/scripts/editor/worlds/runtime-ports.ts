/*
 * Translates the editor's wide `api` into the narrow port objects that the worlds screen, its
 * lifecycle, its list and the header map take. Ports written as arrow functions look up their
 * controller, mode or state at each call, while those passed as plain references are fixed when
 * the bag is built. The turns of `_worldSaves` under one shared key link two of the bags: the
 * order save takes a turn, and the list request waits for it.
 */
import { withinTime } from '../../runtime/time-limit';
import type { EditorWorld } from '../document/types';
import { saveWorldOrder } from '../persistence/world-order';
import { ANSWER_LIMIT_MS } from '../persistence/world-requests';
import type { EditorWorldsPorts } from './composition-ports';
import type { WorldsScreenPorts } from './controller-session';
import type { EditorWorldsLifecycleDeps } from './lifecycle';
import type { VisitDeps } from './modules';
import type { EditorWorldsReturnFrame } from './return-frame';
import { isWorldsScreenOpen } from './screen-marks';

/** Has its turns among the saves of worlds, and is no world's id. */
const WORLDS_ORDER = 'order';

/**
 * Shared by the screen and the lifecycle's entry check, so a blocked designer gets the same notice
 * from both.
 */
const blockedNotice = (api: EditorWorldsPorts) => (access: Record<string, unknown>) =>
  api.showImageModerationDialog(access, { blockedOnly: true });

export const createEditorWorldsScreenRuntimePorts = (
  api: EditorWorldsPorts,
  renderWorldCards: WorldsScreenPorts['renderWorldCards'],
): WorldsScreenPorts => ({
  document: api.document,
  AbortSource: api.AbortSource,
  translate: api.t,
  apiUrl: api.WORLDS_API,
  // An empty job under the order's key completes once the order saves queued before it are done.
  async fetchWorlds(url, init) {
    // The list would come with half of an order that is being stored. A slow service may need minutes for it.
    const orderStored = () => api._worldSaves.contentInTurn(WORLDS_ORDER, async () => {});
    // Running out of time or a failed save is swallowed, so the list is still requested, at worst
    // with the old order. Requests to other addresses don't wait.
    if (url === api.WORLDS_API) await withinTime(api, ANSWER_LIMIT_MS, orderStored).catch(() => {});
    return api._editorFetch(url, init);
  },
  // A function, because the mode may change after the ports are built.
  campaignMode: () => api._editorMode.campaign,
  isSteamSessionActive: api._isSteamSessionActive,
  isSignInUsable: api._isGoogleSessionValid,
  openAuthModal: () => api.openAuthModal(),
  isAdminModeActive: api._isAdminModeActive,
  showBlocked: blockedNotice(api),
  applyTermsStatus: api._applyEditorTermsStatus,
  showTermsDialog: api.showEditorTermsDialog,
  renderWorldCards,
  // Does nothing when no card drag controller is mounted.
  endCardDrag: () => api._editorWorldsControllers.cardDrag?.destroy(),
  awardAchievement: api._steamAchievement,
  refreshModerationBadge: api._refreshModerationBadge,
  playAdvanceSound: api.playCampaignPracticeAdvanceSound,
  assetUrl: api.communityAssetUrl,
  mapUrl: api.communityMapUrl,
  worldName: api.localizedContentText,
  clientToBodyPoint: api.clientToBodyPoint,
  openFile: api._openControllerFriendlyFile,
});

/**
 * The editor's part of the lifecycle ports, mostly ways to stop or release what a visit started.
 * Many steps use `?.` because a visit may end before that controller was created.
 */
function editorPorts(api: EditorWorldsPorts): EditorWorldsLifecycleDeps['editor'] {
  const visit = api._editorWorldsControllers;
  return {
    resetMissionMode() {
      api._editorMissionModes.missionMode = 'single';
    },
    ensureDialogs: api.ensureEditorSessionDialogs,
    bindView: api.bindEditorWorldsView,
    placeWorldDialogOverlays: api._syncCreateWorldResponsiveOverlays,
    stopRandomPreviews: api._stopEditorRandomPreviewAnimation,
    // While a campaign language is set, the earlier one is restored. Otherwise the button is just
    // brought up to date.
    settleCampaignLanguage() {
      if (api._campaignEditorLanguage.setting) api._restoreCampaignEditorLanguage();
      else api._syncCampaignEditorLanguageButton();
    },
    isSaving: () => api._editorSaveProgress.isSaving(),
    hasOpenWorld: () => Boolean(api._editorDocument.currentWorld),
    // Invalidates the level entry and the editor session, so asynchronous work begun under them
    // can tell that it is out of date.
    stopPendingWork() {
      api._editorLevelEntry.invalidate();
      api._editorSessionGeneration.invalidate();
      visit.gamepadModal?.reset();
      // Clearing the slot lets the next mount create this navigation anew, as it is filled with
      // `??=`.
      api._editorExtraControllers.clear('gamepadPanelNavigation');
    },
    cancelPlaytestResize: () => api._editorLevelFlows.playReturn?.cancelPendingResize(),
    releaseSuccessBadges: () => api._editorLevelBoardControllers.levelSuccessBadges?.release(),
    closeImportDialog: api._editorCloseJsonImportDialog,
    closeExitDialog: api.closeEditorExitDialog,
    closeLevelNow: api._closeEditorNow,
    closeWorldDialog: api.closeCreateWorldModal,
    releaseViews() {
      // The pending overlay update is cancelled before the view is released, so it can't run on a
      // released view.
      visit.modalScreen?.cancelResponsiveOverlays();
      api._worldModalMedia.releaseMusicSelector();
      visit.modalScreen?.releaseView();
      api._releaseMissionWizard();
      api._releaseEditorInteractionListeners();
      api._releaseEditorPanelView();
      api._editorBoardFoundation.gridResize?.release();
      api._hideEditorLevelActionPortalTooltip();
    },
    releaseDialogsView: () => visit.dialogsView?.releaseEditorSessionDialogsView(api.document),
    // Drops a playtest in progress as well as the upgrades remembered for the editor's practice.
    forgetPlaytests() {
      api._editorLevelFlows.play?.invalidate();
      api._practiceUpgradeMemory.clearEditor();
    },
  };
}

export const createEditorWorldsLifecyclePorts = (
  api: EditorWorldsPorts,
  returnFrame: EditorWorldsReturnFrame,
): EditorWorldsLifecycleDeps => ({
  document: api.document,
  window: api.window,
  AbortSource: api.AbortSource,
  editorMode: api._editorMode,
  visit: api._editorWorldsControllers,
  returnFrame,
  translate: api.t,
  translateMountedViews: api.applyI18n,
  // Asked at each call, since a player may switch between controller and keyboard during a visit.
  usesController: () => api._inputModeSession.source() === 'gamepad',
  entry: {
    isNetworkAvailable: api._isOnlineFeatureAvailable,
    // Returns the current state object, so a change of access after wiring is seen.
    access: () => api._editorAccess.state,
    showBlocked: blockedNotice(api),
    ensureTermsStatus: api._ensureEditorTermsStatus,
    hasAcceptedTerms: api._hasAcceptedCurrentEditorTerms,
    showTermsDialog: api.showEditorTermsDialog,
  },
  keys: {
    useKeyboard: () => api._inputModeSession.setControlInputMode('keyboard'),
    exitDialogBack: api.handleEditorExitDialogBack,
    worldDialogBack: api.handleCreateWorldModalBack,
    exitDialog: api.handleEditorExitDialogKeydown,
    deleteDialog: api.handleEditorDeleteDialogKeydown,
  },
  menu: {
    // Stops the attractor as well, or its idle timer could go off while the editor is open.
    silence() {
      api._attractorStop();
      api.ZUZeziz.stop();
    },
    alignBackButton: api._alignVolverToChip,
    // The menu is mounted before its music and the idle countdown start again.
    resume() {
      api._menuRuntimeShell.ensureMounted();
      api.playMainMenuMusic();
      api._attractorSchedule(api.ATTRACTOR_MAIN_IDLE_MS, api._attractorTick);
    },
  },
  editor: editorPorts(api),
});

/**
 * The ports of the controllers that work on the list of cards. Dragging queues an order, the order
 * is stored through `_worldSaves`, and a reload goes back through the screen.
 */
export function createEditorWorldListRuntimePorts(
  api: EditorWorldsPorts,
): Pick<VisitDeps, 'navigation' | 'orderSave' | 'cardDrag'> {
  const { document, window, _editorWorldsControllers: visit } = api;
  return {
    navigation: {
      document,
      window,
      getCampaignMode: () => api._editorMode.campaign,
      getComputedStyle: api.computedStyle,
      playAdvanceSound: api.playCampaignPracticeAdvanceSound,
    },
    orderSave: {
      // Uses the same key as `fetchWorlds` above. With a different key, the list could be read
      // halfway through a stored order.
      save: (changed) =>
        api._worldSaves.contentInTurn(WORLDS_ORDER, () =>
          saveWorldOrder(changed, { fetchWorlds: api._editorFetch, worldsApi: api.WORLDS_API }),
        ),
      // The screen is mounted after the order save, so it has to be looked up when the reload
      // happens.
      reload: () => visit.screen?.loadAndRender(),
      isScreenActive: () => isWorldsScreenOpen(document),
      logError: (error) => api.console.error('Failed to save world order', error),
    },
    cardDrag: {
      document,
      window,
      requestFrame: api.requestFrame,
      cancelFrame: api.cancelFrame,
      rectToRenderedBodyRect: api.rectToRenderedBodyRect,
      clientToRenderedBodyPoint: api.clientToRenderedBodyPoint,
      // Passes the previous order along with the new one, so the save can work out what has
      // changed.
      queueOrderSave: (order, previous) => visit.orderSave?.queue(order, previous),
    },
  };
}

export interface EditorHeaderMapPorts {
  document: Document;
  mapUrl: EditorWorldsPorts['_editorHeaderMapUrl'];
  worldName(world: EditorWorld | null): string;
  useFallbackMap(world: EditorWorld | null): boolean;
}

export const createEditorHeaderMapRuntimePorts = (api: EditorWorldsPorts): EditorHeaderMapPorts => ({
  document: api.document,
  // Wrapped so that the port is called on `api` with exactly these two arguments.
  mapUrl: (world, campaignWorldNum) => api._editorHeaderMapUrl(world, campaignWorldNum),
  worldName: (world) => api.localizedEditorWorldName(world),
  // True outside campaign mode for a world without a map of its own, and for no world at all: a
  // null world there gives true, a world with `mapCustom` gives false.
  useFallbackMap: (world) => !api._editorMode.campaign && !world?.mapCustom,
});
